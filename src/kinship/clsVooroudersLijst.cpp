#include "kinship/clsVooroudersLijst.h"
#include <algorithm>

struct ClsVooroudersLijst::Wandeling {
    const ClsOuders& ouders;
    unsigned generaties;
    bool allePaden;
    const ClsVooroudersLijst* beperking;
    std::vector<std::uint32_t> pad; // the persons below the one that is being visited
};

ClsVooroudersLijst::ClsVooroudersLijst(const ClsOuders& ouders, std::uint32_t persoonId, unsigned generaties,
                                       bool allePaden, const ClsVooroudersLijst* beperking)
{
    Wandeling wandeling{ouders, generaties, allePaden, beperking, {}};
    stelSamen(wandeling, persoonId, 1, 0);
}

std::uint32_t ClsVooroudersLijst::zekerheid(std::uint64_t nummer) const
{
    const auto gevonden = zekerheidVanNummer.find(nummer);
    return gevonden == zekerheidVanNummer.end() ? 0 : gevonden->second;
}

std::uint64_t ClsVooroudersLijst::nummer(std::uint32_t persoonId) const
{
    const auto gevonden = nummerVanPersoon.find(persoonId);
    return gevonden == nummerVanPersoon.end() ? 0 : gevonden->second;
}

void ClsVooroudersLijst::neemOp(std::uint32_t persoonId, std::uint64_t nummer, std::uint32_t zekerheid)
{
    persoonVanNummer[nummer] = persoonId;
    zekerheidVanNummer[nummer] = zekerheid;
    nummerVanPersoon[persoonId] = nummer;
}

void ClsVooroudersLijst::stelSamen(Wandeling& wandeling, std::uint32_t persoonId, std::uint64_t n,
                                   std::uint32_t zwakste)
{
    if (persoonId == 0 || bevatNummer(n))
        return;
    if (const std::uint64_t eerder = nummer(persoonId); eerder && !wandeling.allePaden) {
        if (eerder > n)
            neemOp(persoonId, n, zekerheid(eerder));
        return;
    }
    const unsigned generatie = generatieVanNummer(n);
    if (wandeling.generaties && generatie >= wandeling.generaties)
        return;
    auto& pad = wandeling.pad;
    if (std::find(pad.begin(), pad.end(), persoonId) != pad.end()) // recorded as his own ancestor
        return;
    if (!wandeling.beperking || wandeling.beperking->bevatPersoon(persoonId)) {
        neemOp(persoonId, n, zwakste);
        if (wandeling.beperking && !wandeling.allePaden)
            return;
    }
    if (generatie == diepsteGeneratie)
        return;
    pad.push_back(persoonId);
    for (const ClsOuders::Ouder& ouder : wandeling.ouders.van(persoonId))
        stelSamen(wandeling, ouder.id, 2 * n + ouder.moeder, std::max(zwakste, ouder.zekerheid));
    pad.pop_back();
}
