/*
 * Reads the biological parents and the sex of persons from the tree on first request and answers
 * from its cache afterwards. One constructor fills the cache beforehand and then lets go of the
 * tree.
 */
#include "kinship/ouders.h"
#include "database/clsDatabase.h"
#include "database/records/clsPersoonKoppeling.h"
#include <algorithm>

ClsOuders::ClsOuders(const ClsDatabase& boom, std::vector<std::uint32_t> personen, unsigned generaties)
    : stamboom(&boom)
{
    for (const std::uint32_t id : personen)
        geslacht(id);
    // The persons themselves are the first generation, so a limit of 1 reads no parents. Somebody
    // whose parents are cached is not walked again, which also ends a circle.
    for (unsigned generatie = 1; !personen.empty() && (generaties == 0 || generatie < generaties); ++generatie) {
        std::vector<std::uint32_t> volgende;
        for (const std::uint32_t id : personen)
            if (!ouders.contains(id))
                for (const Ouder& ouder : van(id))
                    volgende.push_back(ouder.id);
        personen = std::move(volgende);
    }
    // From here on, somebody who was not read has no parents and an unknown sex.
    stamboom = nullptr;
}

const std::vector<ClsOuders::Ouder>& ClsOuders::van(std::uint32_t persoonId) const
{
    const auto [plaats, nieuw] = ouders.try_emplace(persoonId);
    if (!nieuw || !stamboom)
        return plaats->second;
    ClsPersoonKoppelingen gevonden;
    stamboom->zoekGekoppeldePersonen(persoonId, ktOuder, false, gevonden);
    std::vector<Ouder>& uit = plaats->second;
    const auto bezet = [&](bool moeder) {
        return std::any_of(uit.begin(), uit.end(), [&](const Ouder& ouder) { return ouder.moeder == moeder; });
    };
    // The first pass gives free places to parents of known sex, so that one of unknown sex cannot
    // take them. In the second pass the second of two mothers finds her place taken and gets the
    // father's; a third parent is added behind the holder of a place.
    const auto neemOp = [&](bool opEigenPlaats) {
        for (const ClsPersoonKoppeling& ouder : gevonden) {
            const unsigned geslacht = ouder.persoon.geslachtGet();
            const std::uint32_t id = ouder.persoon.idGet();
            if (id == 0 || ouder.koppeling.subsoort != ksBiologisch ||
                std::any_of(uit.begin(), uit.end(), [&](const Ouder& bekend) { return bekend.id == id; }))
                continue;
            bool moeder = geslacht == gsVrouw;
            if (opEigenPlaats && (geslacht >= gsOnbekend || bezet(moeder)))
                continue;
            if (bezet(moeder) && !bezet(!moeder))
                moeder = !moeder;
            uit.push_back({id, moeder, ouder.koppeling.betrouwbaarheid});
        }
    };
    neemOp(true);
    neemOp(false); // those of unknown sex, and the second of two mothers or fathers
    // Stable, so that eerste() finds the first holder of a place before a later one.
    std::stable_sort(uit.begin(), uit.end(), [](const Ouder& a, const Ouder& b) { return a.moeder < b.moeder; });
    return uit;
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
