#include "database/boomsignalen.h"
#include "database/boomvensters.h"
#include "database/indexfamilie.h"
#include "database/onlineWachtrij.h"
#include "database/recordbestanden.h"
#include "services/logboek.h"
#include <algorithm>

namespace
{
// Searching the whole file also finds a link that has lost its other half. A bulk job does that once, at its end: see
// personenVerwijderen.cpp.
template <class T> void ontkoppelPersoon(ClsBestandMetJoinrecords<T>& bestand, std::uint32_t id, bool inBulk)
{
    if (!inBulk) {
        bestand.verwijderKoppelingenVan(id, itemPersoon);
        return;
    }
    std::vector<T> koppelingen;
    bestand.leesKoppelingen(id, itemPersoon, koppelingen);
    for (T& koppeling : koppelingen) {
        bestand.verwijderJoinrecord(koppeling, true);
        T::draaiOm(koppeling);
        bestand.verwijderJoinrecord(koppeling, true);
    }
}
} // namespace

bool ClsDatabase::verwijderPersoon(const ClsPersoon& gegeven)
{
    const ClsPersoon persoon = geefPersoon(gegeven.idGet());
    const std::uint32_t id = persoon.idGet();
    if (id == 0)
        return false;
    Logboek::schrijfLogregel(QStringLiteral("Persoon verwijderen (%1)").arg(id));
    {
        const Groepsrust rust;
        ClsPersoonKoppelingen ouders, familie;
        zoekGekoppeldePersonen(id, ktOuder, false, ouders);
        zoekBroersEnZusters(ouders, familie, false);
        for (const ClsPersoonKoppeling& broerOfZus : familie)
            if (broerOfZus.persoon.idGet() != id)
                voegOnlineVerzoekToe(broerOfZus.persoon.idGet(), orGewijzigd, ovBroerOfZus);
        Q_EMIT boomsignalen().persoonWordtVerwijderd(persoon);
        verwijderPersoonsgegevens(persoon);
    }
    vernieuwGroepsvenster();
    if (personenlijst.bevat(id))
        return false;
    Q_EMIT boomsignalen().persoonVerwijderd(id);
    return true;
}

// The person's own record goes first. When the rest is cut short, the next start finds what still names him and takes
// it out (clsDatabaseHerstel.cpp).
void ClsDatabase::verwijderPersoonsgegevens(const ClsPersoon& persoon)
{
    const std::uint32_t id = persoon.idGet();
    const ClsPersoon* const eigen = personenlijst.zoek(id);
    if (!eigen || !personen.verwijderRecordUitDatabestand(eigen->geefRecordnummer(), true))
        return;
    personenlijst.verwijder(*eigen); // `persoon` may be the same object

    verwijderViaIndex(geboorten, geboorteIndex, {id, 0});
    verwijderViaIndex(overlijdens, overlijdenIndex, {id, 0});
    verwijderFeitenVan(id);
    std::vector<ClsMateriaalJoinRecord> media;
    materiaalkoppelingen.leesKoppelingen(id, itemPersoon, media);
    ontkoppelPersoon(materiaalkoppelingen, id, bulkdiepte > 0);
    for (const ClsMateriaalJoinRecord& join : media)
        ruimMateriaalOp(join.id2);

    std::vector<ClsConditie> alleCondities;
    leesCondities(0, alleCondities);
    for (const ClsConditie& conditie : alleCondities)
        if (conditie.soortGet() == csPersoon && conditie.persoonGet() == id)
            verwijderConditie(conditie.groepIdGet(), conditie.recordnummer);
    ontkoppelPersoon(groepkoppelingen, id, bulkdiepte > 0);
    vernieuwGroepsvenster();

    verwijderKoppelingenVan(id);
    if (const ClsMyHeritageMatchRecord match = leesMatchRecord(id, 1); match.persoonId)
        verwijderMatchRecord(match);
    meldPersonenlijstGewijzigd();
}

// Facts that somebody else has too stay.
void ClsDatabase::verwijderFeitenVan(std::uint32_t persoonId)
{
    std::vector<ClsFeitJoinRecord> joins;
    feitkoppelingen.leesKoppelingen(persoonId, itemPersoon, joins);
    ontkoppelPersoon(feitkoppelingen, persoonId, bulkdiepte > 0);
    for (const ClsFeitJoinRecord& join : joins) {
        const ClsFeitRecord* const feit = feitenlijst.zoek(join.id2);
        if (!feit || feitkoppelingen.telKoppelingen(join.id2, itemFeit) > 0)
            continue;
        feiten.verwijderRecordUitDatabestand(feit->recordnummer, true);
        feitenlijst.verwijder(join.id2);
    }
}
