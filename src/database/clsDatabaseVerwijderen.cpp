/*
 * Deletes a person together with the records that hang on him, from births and facts to links and
 * group conditions. verwijderPersoon leads: it queues the brothers and sisters, fixes the members
 * of groups that are about him, has verwijderPersoonsgegevens do the deleting and then tells the
 * rest of the program. The parts that delete linked records read the links first, because
 * afterwards nothing tells what he was linked to. vrijNummer stands apart and finds a number that
 * no link or index names.
 */
#include "database/boomsignalen.h"
#include "database/boomvensters.h"
#include "database/groepsleden.h"
#include "database/indexfamilie.h"
#include "database/onlineWachtrij.h"
#include "database/recordbestanden.h"
#include "database/stappen.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include <algorithm>

namespace
{
using namespace Qt::StringLiterals;

// Searching the whole file also finds a link that has lost its other half. A bulk job does that once, at its end: see
// personenVerwijderen.cpp.
template <class T> void ontkoppelPersoon(ClsBestandMetJoinrecords<T>& bestand, std::uint32_t id, bool inBulk)
{
    if (!inBulk) {
        bestand.verwijderKoppelingenVan(id, itemPersoon);
        return;
    }
    // In a bulk job only the links that can be read from this person are taken. They are collected
    // before the first one goes, so the loop doesn't walk over a file that changes under it.
    std::vector<T> koppelingen;
    bestand.leesKoppelingen(id, itemPersoon, koppelingen);
    // Each link is deleted twice, as read and after draaiOm, so that both its halves go.
    for (T& koppeling : koppelingen) {
        bestand.verwijderJoinrecord(koppeling, true);
        T::draaiOm(koppeling);
        bestand.verwijderJoinrecord(koppeling, true);
    }
}
// Of a group that is about this person only the members stay: nothing can tell any more who they would be.
void legLedenVast(ClsDatabase& boom, std::uint32_t persoonId)
{
    std::vector<ClsConditie> condities;
    boom.leesCondities(0, condities);
    std::map<std::uint32_t, bool> alleenHij; // by group
    for (const ClsConditie& conditie : condities)
        if (conditie.soortGet() == csPersoon) {
            // try_emplace starts a group at true and leaves a known group alone, so one condition
            // on somebody else makes it false for good. For person 7, conditions on 7, 9 and 7
            // give true, false, false. Conditions of another kind don't count either way.
            const auto plaats = alleenHij.try_emplace(conditie.groepIdGet(), true).first;
            plaats->second = plaats->second && conditie.persoonGet() == persoonId;
        }
    // The members are worked out here from the conditions, so this must run while the person and
    // his conditions still exist.
    for (const auto& [groep, alleen] : alleenHij)
        if (alleen)
            vervangGroepsleden(boom, groep, geefPersonenInGroep(boom, groep));
}
} // namespace

bool ClsDatabase::verwijderPersoon(const ClsPersoon& gegeven)
{
    // A copy read by id: the caller's object only has to carry the right id, and this one stays
    // usable after the list has freed its own. Id 0 ends the work before anything has changed.
    const ClsPersoon persoon = geefPersoon(gegeven.idGet());
    const std::uint32_t id = persoon.idGet();
    if (id == 0)
        return false;
    Logboek::schrijfLogregel(QStringLiteral("Persoon verwijderen (%1)").arg(id));
    QString rest; // why not everything has gone with the person
    {
        // Lives until the end of this block, so it is gone before vernieuwGroepsvenster is called.
        const Groepsrust rust;
        // Brothers and sisters are found through the parents, which works only while his links are
        // still there. He can turn up among them himself and is then passed over.
        ClsPersoonKoppelingen ouders, familie;
        zoekGekoppeldePersonen(id, ktOuder, false, ouders);
        zoekBroersEnZusters(ouders, familie, false);
        for (const ClsPersoonKoppeling& broerOfZus : familie)
            if (broerOfZus.persoon.idGet() != id)
                voegOnlineVerzoekToe(broerOfZus.persoon.idGet(), orGewijzigd, ovBroerOfZus);
        Q_EMIT boomsignalen().persoonWordtVerwijderd(persoon);
        try {
            legLedenVast(*this, id);
            verwijderPersoonsgegevens(persoon);
        } catch (const std::exception& e) {
            // Still in the list means that he himself hasn't been deleted, so the caller gets the
            // exception. Once he is out of it he counts as deleted, and the text waits until the
            // signal has gone out.
            if (personenlijst.bevat(id))
                throw;
            rest = QString::fromUtf8(e.what());
        }
    }
    vernieuwGroepsvenster();
    // verwijderPersoonsgegevens also returns quietly when his record can't be deleted; he is then
    // still listed and no persoonVerwijderd may follow.
    if (personenlijst.bevat(id))
        return false;
    Q_EMIT boomsignalen().persoonVerwijderd(id);
    if (!rest.isEmpty())
        toonFout(vertaald(u"De persoon is verwijderd, maar niet alles wat bij hem hoorde. Controleer en repareer het "
                          u"bestand als de schijf weer werkt."_s) +
                 u"\r\n\r\n"_s + rest);
    return true;
}

// The person's own record goes first: when the disk refuses that, nothing has changed. When the rest is cut short, the
// next start finds what still names him and takes it out (clsDatabaseHerstel.cpp).
void ClsDatabase::verwijderPersoonsgegevens(const ClsPersoon& persoon)
{
    // The steps below work with this number alone, since the person may be freed halfway.
    const std::uint32_t id = persoon.idGet();
    const ClsPersoon* const eigen = personenlijst.zoek(id);
    if (!eigen || !personen.verwijderRecordUitDatabestand(eigen->geefRecordnummer(), true))
        return;
    personenlijst.verwijder(*eigen); // `persoon` may be the same object

    Stappen stappen;
    stappen.doe([&] { verwijderViaIndex(geboorten, geboorteIndex, {id, 0}); });
    stappen.doe([&] { verwijderViaIndex(overlijdens, overlijdenIndex, {id, 0}); });
    stappen.doe([&] { verwijderFeitenVan(id); });
    stappen.doe([&] { verwijderMateriaalVan(id); });
    stappen.doe([&] { verwijderUitGroepen(id); });
    stappen.doe([&] { verwijderKoppelingenVan(id); });
    stappen.doe([&] {
        if (const ClsMyHeritageMatchRecord match = leesMatchRecord(id, 1); match.persoonId)
            verwijderMatchRecord(match);
    });
    stappen.rondAf();
}

void ClsDatabase::verwijderMateriaalVan(std::uint32_t persoonId)
{
    // Read before unlinking; ruimMateriaalOp then gets each medium when his link to it has already
    // gone.
    std::vector<ClsMateriaalJoinRecord> media;
    materiaalkoppelingen.leesKoppelingen(persoonId, itemPersoon, media);
    ontkoppelPersoon(materiaalkoppelingen, persoonId, bulkdiepte > 0);
    Stappen stappen;
    for (const ClsMateriaalJoinRecord& join : media)
        stappen.doe([&] { ruimMateriaalOp(join.id2); });
    stappen.rondAf();
}

void ClsDatabase::verwijderUitGroepen(std::uint32_t persoonId)
{
    ontkoppelPersoon(groepkoppelingen, persoonId, bulkdiepte > 0);
    std::vector<ClsConditie> alleCondities;
    leesCondities(0, alleCondities);
    Stappen stappen;
    for (const ClsConditie& conditie : alleCondities)
        if (conditie.soortGet() == csPersoon && conditie.persoonGet() == persoonId)
            stappen.doe([&] { verwijderConditie(conditie.groepIdGet(), conditie.recordnummer); });
    // Stands before rondAf, so that the window is renewed even if rondAf raises.
    vernieuwGroepsvenster();
    stappen.rondAf();
}

// Facts that somebody else has too stay.
void ClsDatabase::verwijderFeitenVan(std::uint32_t persoonId)
{
    std::vector<ClsFeitJoinRecord> joins;
    feitkoppelingen.leesKoppelingen(persoonId, itemPersoon, joins);
    ontkoppelPersoon(feitkoppelingen, persoonId, bulkdiepte > 0);
    Stappen stappen;
    for (const ClsFeitJoinRecord& join : joins) {
        const ClsFeitRecord* const feit = feitenlijst.zoek(join.id2);
        // His own links are gone by now, so what is counted belongs to others: a fact shared by
        // two persons still has 1 and stays, a fact of his alone has 0 and goes.
        if (!feit || feitkoppelingen.telKoppelingen(join.id2, itemFeit) > 0)
            continue;
        // The record number is read through `feit`, so the fact may leave feitenlijst only after
        // this step.
        stappen.doe([&] { feiten.verwijderRecordUitDatabestand(feit->recordnummer, true); });
        feitenlijst.verwijder(join.id2);
    }
    stappen.rondAf();
}

// Counts up to the first number that nothing names, because a new item would otherwise take over
// the links left behind under its number. With links to 12 and 13, asking for 12 gives 14. A 0
// comes back as 0, and so does a count that runs past the highest number.
std::uint32_t ClsDatabase::vrijNummer(int soort, std::uint32_t nummer) const
{
    const auto isGenoemd = [&] {
        return feitkoppelingen.telKoppelingen(nummer, soort) || materiaalkoppelingen.telKoppelingen(nummer, soort) ||
               groepkoppelingen.telKoppelingen(nummer, soort) ||
               (soort == itemGroep && conditieIndex.zoekPositie({nummer, 0}) >= 0) ||
               (soort == itemPersoon &&
                (koppelingen.zoekPositie(ClsKoppelingRecord(nummer)) >= 0 ||
                 geboorteIndex.zoekPositie({nummer, 0}) >= 0 || overlijdenIndex.zoekPositie({nummer, 0}) >= 0));
    };
    while (nummer != 0 && isGenoemd())
        ++nummer;
    return nummer;
}
