#include "database/recordbestanden.h"

void ClsDatabase::leesCondities(std::uint32_t groepId, std::vector<ClsConditie>& uit) const
{
    uit.clear();
    std::vector<ClsConditieIndexRecord> ingangen;
    if (groepId)
        ingangen = conditieIndex.leesGelijke({groepId, 0}, vergelijkConditieSleutel);
    else
        for (std::uint32_t i = 0; i < conditieIndex.aantal(); ++i)
            ingangen.push_back(conditieIndex[i]);
    for (const ClsConditieIndexRecord& ingang : ingangen) {
        ClsConditie conditie;
        if (condities.leesRecordUitDataBestand(conditie, ingang.recordnummer) == 1)
            uit.push_back(conditie);
    }
}
