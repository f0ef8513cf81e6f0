#include "database/recordbestanden.h"

void ClsDatabase::leesFeiten(std::uint32_t eigenaarId, int eigenaarSoort, std::vector<ClsFeitRecord>& uit, int soort,
                             bool opRecord) const
{
    uit.clear();
    if (!magPersoonPubliceren(eigenaarId))
        return;
    std::vector<ClsFeitJoinRecord> koppelingenVanEigenaar;
    feitkoppelingen.leesKoppelingen(eigenaarId, eigenaarSoort, koppelingenVanEigenaar);
    for (const ClsFeitJoinRecord& koppeling : koppelingenVanEigenaar) {
        const ClsFeitRecord feit = feitenlijst.geefKopie(koppeling.id2);
        if (soort == -1 || feit.soort == soort)
            uit.push_back(feit);
    }
    if (opRecord)
        std::sort(uit.begin(), uit.end(), ClsFeitVergelijkRecord());
    else
        std::sort(uit.begin(), uit.end(), ClsFeitVergelijkDatum());
}

bool ClsDatabase::heeftFeiten(const ClsPersoon& persoon) const
{
    std::vector<ClsFeitRecord> gevonden;
    leesFeiten(persoon.idGet(), itemPersoon, gevonden, -1, true);
    return !gevonden.empty();
}
