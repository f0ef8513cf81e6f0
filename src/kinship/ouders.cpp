#include "kinship/ouders.h"
#include "database/clsDatabase.h"
#include "database/records/clsPersoonKoppeling.h"

ClsOuders::ClsOuders(const ClsDatabase& boom, std::vector<std::uint32_t> personen, unsigned generaties)
    : stamboom(&boom)
{
    for (const std::uint32_t id : personen)
        geslacht(id);
    for (unsigned generatie = 1; !personen.empty() && (generaties == 0 || generatie < generaties); ++generatie) {
        std::vector<std::uint32_t> volgende;
        for (const std::uint32_t id : personen)
            if (!ouders.contains(id))
                for (const Ouder& ouder : van(id))
                    volgende.push_back(ouder.id);
        personen = std::move(volgende);
    }
    stamboom = nullptr;
}

const std::vector<ClsOuders::Ouder>& ClsOuders::van(std::uint32_t persoonId) const
{
    const auto [plaats, nieuw] = ouders.try_emplace(persoonId);
    if (nieuw && stamboom) {
        ClsPersoonKoppelingen gevonden;
        stamboom->zoekGekoppeldePersonen(persoonId, ktOuder, false, gevonden);
        for (const ClsPersoonKoppeling& ouder : gevonden)
            if (ouder.koppeling.subsoort == ksBiologisch && ouder.persoon.geslachtGet() < gsOnbekend)
                plaats->second.push_back(
                    {ouder.persoon.idGet(), ouder.persoon.geslachtGet() == gsVrouw, ouder.koppeling.betrouwbaarheid});
    }
    return plaats->second;
}

const ClsOuders::Ouder* ClsOuders::eerste(std::uint32_t persoonId, bool moeder) const
{
    for (const Ouder& ouder : van(persoonId))
        if (ouder.moeder == moeder)
            return &ouder;
    return nullptr;
}

unsigned ClsOuders::geslacht(std::uint32_t persoonId) const
{
    const auto [plaats, nieuw] = geslachten.try_emplace(persoonId, gsOnbekend);
    if (nieuw && stamboom)
        plaats->second = stamboom->geefPersoon(persoonId).geslachtGet();
    return plaats->second;
}
