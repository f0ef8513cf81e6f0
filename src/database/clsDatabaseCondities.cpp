/*
 * Stores the conditions of groups in a data file and finds them through an index that lies sorted
 * by group. Adding writes a record together with its entry, reading goes from the entries to the
 * records, and removing takes out the entry before its record. The lock on the data file spans a
 * whole operation, so that the record numbers in the index go on fitting the file until it is
 * done.
 */
#include "database/indexfamilie.h"
#include "database/recordbestanden.h"

bool ClsDatabase::voegConditieToe(ClsConditie& conditie)
{
    const clsLock vast(condities.bestandsmutex);
    // Record numbers count from 0, so the number of records is that of the next one: with 3
    // present the new one gets 3. Without the lock another writer could take it first.
    conditie.recordnummer = condities.aantalRecords();
    return voegToeMetIngang(condities, conditie, conditieIndex, {conditie.groepId, 0}, vergelijkCondities);
}

bool ClsDatabase::voegPersoonConditieToe(std::uint32_t groepId, std::uint32_t persoonId,
                                         const ClsConditiePersoon& samenstelling)
{
    ClsConditie conditie(groepId, persoonId, samenstelling);
    return voegConditieToe(conditie);
}

void ClsDatabase::leesCondities(std::uint32_t groepId, std::vector<ClsConditie>& uit) const
{
    const clsLock vast(condities.bestandsmutex); // packing gives file and index other numbers under it
    uit.clear();
    // Group 0 stands for the conditions of all groups.
    for (const ClsConditieIndexRecord& ingang :
         groepId ? conditieIndex.leesGelijke({groepId, 0}, vergelijkConditieSleutel) : conditieIndex.leesAlle()) {
        ClsConditie conditie;
        // An entry whose record isn't live is skipped.
        if (condities.leesRecordUitDataBestand(conditie, ingang.recordnummer) == lrLevend)
            uit.push_back(conditie);
    }
}

// In both the entries go first: one that names a deleted record would name the next that is written there.

bool ClsDatabase::verwijderCondities(std::uint32_t groepId)
{
    const clsLock vast(condities.bestandsmutex);
    const auto ingangen = conditieIndex.leesGelijke({groepId, 0}, vergelijkConditieSleutel);
    if (ingangen.empty())
        return true;
    // The entries of a group lie side by side, so the first position and their number make the
    // range: 3 entries from position 7 on give 7 and 10.
    const auto eerste = static_cast<std::uint32_t>(conditieIndex.zoekPositie({groepId, 0}));
    if (!conditieIndex.verwijderBereik(eerste, eerste + static_cast<std::uint32_t>(ingangen.size()), true))
        return false;
    for (const ClsConditieIndexRecord& ingang : ingangen)
        condities.verwijderRecordUitDatabestand(ingang.recordnummer, true);
    return true;
}

bool ClsDatabase::verwijderConditie(std::uint32_t groepId, std::uint32_t recordnummer)
{
    const clsLock vast(condities.bestandsmutex);
    const auto ingangen = conditieIndex.leesGelijke({groepId, 0}, vergelijkConditieSleutel);
    // The record has to belong to this group, else nothing is removed and the result is false. Its
    // place in `ingangen` is added to the position of the group's first entry.
    const auto gevonden = std::find(ingangen.begin(), ingangen.end(), ClsConditieIndexRecord{groepId, recordnummer});
    return gevonden != ingangen.end() &&
           conditieIndex.verwijderRecordUitIndexbestand(conditieIndex.zoekPositie({groepId, 0}) +
                                                            static_cast<std::int32_t>(gevonden - ingangen.begin()),
                                                        true) &&
           condities.verwijderRecordUitDatabestand(recordnummer, true);
}
