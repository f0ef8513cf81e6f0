#include "database/indexfamilie.h"
#include "database/recordbestanden.h"

ClsMyHeritageMatchRecord ClsDatabase::leesMatchRecord(std::uint32_t persoonId, int dienst) const
{
    ClsMyHeritageMatchRecord match;
    leesViaIndex(matches, matchIndex, {persoonId, dienst, 0}, match);
    return match;
}

std::vector<ClsMyHeritageValueAddRecord> ClsDatabase::leesValueAdds(const ClsMyHeritageMatchRecord& sleutel,
                                                                    int matchType) const
{
    std::vector<ClsMyHeritageValueAddRecord> uit;
    for (const ClsMyHeritageValueAddIndexRecord& ingang :
         valueAddIndex.leesGelijke({sleutel.persoonId, sleutel.dienst, -1, 0}, vergelijkValueAddEigenaar)) {
        ClsMyHeritageValueAddRecord record;
        if (valueAdds.leesRecordUitDataBestand(record, ingang.recordnummer) == 1 &&
            (matchType == 0 || record.matchType == matchType))
            uit.push_back(record);
    }
    return uit;
}

bool ClsDatabase::verwijderValueAdds(const ClsMyHeritageMatchRecord& sleutel)
{
    const auto ingangen =
        valueAddIndex.leesGelijke({sleutel.persoonId, sleutel.dienst, -1, 0}, vergelijkValueAddEigenaar);
    {
        const ClsIndexbestand::Bundel samen(valueAddIndex);
        for (const ClsMyHeritageValueAddIndexRecord& ingang : ingangen)
            valueAddIndex.verwijderRecord(ingang, true);
    }
    for (const ClsMyHeritageValueAddIndexRecord& ingang : ingangen)
        valueAdds.verwijderRecordUitDatabestand(ingang.recordnummer, true);
    return !ingangen.empty();
}

bool ClsDatabase::verwijderMatchRecord(const ClsMyHeritageMatchRecord& sleutel)
{
    if (!verwijderViaIndex(matches, matchIndex, {sleutel.persoonId, sleutel.dienst, 0}))
        return false;
    verwijderValueAdds(sleutel);
    if (const ClsPersoon persoon = personenlijst.geefKopie(sleutel.persoonId); persoon.idGet())
        werkAutomatischeGroepenBijVoorPersoon(persoon);
    return true;
}
