/*
 * Keeps the online matches of persons and the value adds that belong to them. A match is found
 * through matchIndex by person and dienst, a value add through valueAddIndex by the same two plus
 * its match type; the index entry leads to the record in the data file. Deletion goes through the
 * index first and the data after it, so that no entry is left pointing at a deleted record.
 * Removing a match takes its value adds along, and verwijderOnlineResultaten empties the whole set
 * and the traces of it in the persons.
 */
#include "database/indexfamilie.h"
#include "database/recordbestanden.h"
#include "platform/bestandssysteem.h"
#include "services/nsBestand.h"

// Gives no separate sign when there is no match: the outcome of leesViaIndex isn't passed on, so a
// caller has to judge by the record.
ClsMyHeritageMatchRecord ClsDatabase::leesMatchRecord(std::uint32_t persoonId, int dienst) const
{
    ClsMyHeritageMatchRecord match;
    leesViaIndex(matches, matchIndex, {persoonId, dienst, 0}, match);
    return match;
}

// A matchType of 0 gives the value adds of all types. The index search isn't told the type; the
// filter looks at each record after it has been read, and entries without a readable record are
// left out.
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

// Uses only persoonId and dienst of the key; its other fields may be empty.
ClsMyHeritageMatchRecord ClsDatabase::zoekMatchRecord(const ClsMyHeritageMatchRecord& sleutel) const
{
    return leesMatchRecord(sleutel.persoonId, sleutel.dienst);
}

// One match per person and dienst. When there is one already it stays as it is and the answer is
// still true; schrijfMatchRecord is the way to change it.
bool ClsDatabase::voegMatchRecordToe(const ClsMyHeritageMatchRecord& record)
{
    const ClsMyHeritageMatchIndexRecord ingang{record.persoonId, record.dienst, 0};
    if (!matchIndex.zoekIngang(ingang))
        voegToeMetIngang(matches, record, matchIndex, ingang, vergelijkMatchSleutel);
    return true;
}

bool ClsDatabase::schrijfMatchRecord(const ClsMyHeritageMatchRecord& record)
{
    // A record that was already equal counts as success; the other outcomes answer false.
    const auto resultaat = schrijfViaIndex(matches, matchIndex, {record.persoonId, record.dienst, 0}, record);
    return resultaat == Schrijfresultaat::geschreven || resultaat == Schrijfresultaat::onveranderd;
}

bool ClsDatabase::voegValueAddToe(const ClsMyHeritageValueAddRecord& record)
{
    voegToeMetIngang(valueAdds, record, valueAddIndex, {record.persoonId, record.dienst, record.matchType, 0},
                     vergelijkValueAddSleutel);
    return true;
}

// Answers whether there was anything to remove, so false isn't a failure. The entries are fetched
// beforehand because the second loop needs their record numbers when the index no longer has them.
bool ClsDatabase::verwijderValueAdds(const ClsMyHeritageMatchRecord& sleutel)
{
    const auto ingangen =
        valueAddIndex.leesGelijke({sleutel.persoonId, sleutel.dienst, -1, 0}, vergelijkValueAddEigenaar);
    {
        // The block ends the Bundel before the first data record is deleted.
        const ClsIndexbestand::Bundel samen(valueAddIndex);
        for (const ClsMyHeritageValueAddIndexRecord& ingang : ingangen)
            valueAddIndex.verwijderRecord(ingang, true);
    }
    for (const ClsMyHeritageValueAddIndexRecord& ingang : ingangen)
        valueAdds.verwijderRecordUitDatabestand(ingang.recordnummer, true);
    return !ingangen.empty();
}

// The value adds go only after the match itself was found and removed. A match without value adds
// still gives true.
bool ClsDatabase::verwijderMatchRecord(const ClsMyHeritageMatchRecord& sleutel)
{
    if (!verwijderViaIndex(matches, matchIndex, {sleutel.persoonId, sleutel.dienst, 0}))
        return false;
    verwijderValueAdds(sleutel);
    return true;
}

void ClsDatabase::verwijderOnlineResultaten()
{
    for (const std::uint32_t id : personenlijst.alleIds()) {
        // Works on copies, since schrijfPersoon needs the old state beside the new one.
        const ClsPersoon oud = personenlijst.geefKopie(id);
        ClsPersoon nieuw = oud;
        nieuw.onlineGezochtSet(0);
        nieuw.onlineFoutSet(0);
        nieuw.onlineVlagSet(0);
        nieuw.onlineMatchstatusSet(0);
        nieuw.aantalOnlineAanvullingenSet(0);
        schrijfPersoon(oud, nieuw, false);
    }
    // The indexes go first, so that no entry ever names a record that isn't there.
    for (const eKwistelbestand soort : {kbMyHeritageMatchIndex, kbMyHeritageValueAddIndex, kbMyHeritageMatch,
                                        kbMyHeritageValueAdd, kbMyHeritageMatchUrlPrefix}) {
        // Fetched before closing, because the same path is needed to delete the file and to set it
        // up again.
        const QString pad = bestand(soort).bestandspad;
        bestand(soort).sluit();
        // Windows refuses to delete a read-only file, so the attribute goes first.
        NsBestand::zetBestandsattribuut(pad, Bestandssysteem::normaal);
        NsBestand::verwijderBestand(pad);
        bestand(soort).initialiseer(pad);
    }
    // Set here because the files were replaced as a whole, not changed record by record.
    gewijzigd = true;
}
