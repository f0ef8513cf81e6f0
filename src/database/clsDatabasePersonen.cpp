/*
 * Keeps the persons in memory (personenlijst) in step with their records on disk (personen), and
 * stores births and deaths in record files reached through an index on person id. A person is
 * written to disk first, then put in the list, and last reported by meldPersoonGewijzigd, so a
 * failed write leaves the list as it was. While bulkdiepte is above 0, sorted insertion and change
 * signals are skipped. geefPersoon, leesGeboorte and leesOverlijden apply the privacy rules;
 * geefPersoonPointer does not.
 */
#include "database/boomsignalen.h"
#include "database/indexfamilie.h"
#include "database/recordbestanden.h"
#include "dates/clsDatumEnTijd.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "settings/nsProgrammaInstellingen.h"

using namespace Qt::StringLiterals;

// Returns the number of the stored person, or 0 after a refusal. A given id of 0 asks for a free
// number; any other id is kept, provided the list does not hold it yet.
std::uint32_t ClsDatabase::voegPersoonToe(const ClsPersoon& gegeven)
{
    std::uint32_t id = gegeven.idGet();
    // Captures id by reference, so the log shows the number as it stands at the refusal: a person
    // passed with 0 who was then given 812 is logged as 812.
    const auto weiger = [&](const QString& logtekst, const QString& melding) {
        Logboek::schrijfLogregel(u"Persoon toevoegen (%1): [FOUT] "_s.arg(id) + logtekst);
        toonFout(melding);
        return 0u;
    };
    std::unique_ptr<ClsPersoon> persoon(new (std::nothrow) ClsPersoon(gegeven));
    if (!persoon)
        return weiger(u"Te weinig geheugen."_s, u"Te weinig geheugen."_s);
    if (id == 0) {
        id = vrijNummer(itemPersoon, personenlijst.volgendeId());
        persoon->idSet(id);
    }
    if (id == 0) // the count has wrapped around
        return weiger(u"geen intern nummer meer vrij."_s,
                      u"Er kan geen persoon meer bij, want een persoon heeft het hoogst mogelijke interne nummer. De "
                      "stamboom is waarschijnlijk beschadigd. Zet een recente veiligheidskopie terug."_s);
    if (personenlijst.zoek(id))
        return weiger(u"intern nummer is niet uniek."_s, u"Intern nummer is niet uniek."_s);
    // A creation date that came along is kept. Date and time are taken from one clock reading, so
    // they belong together even around midnight.
    if (persoon->aanmaakdatumGet() == 0 && persoon->aanmaaksoortGet() != amZonderStempel) {
        const ClsDatumEnTijd nu;
        persoon->aanmaakdatumSet(nu.datum.waarde());
        persoon->aanmaaktijdSet(nu.tijd.waarde());
    }
    if (persoon->aanmaaksoortGet() == amOnbekend)
        persoon->aanmaaksoortSet(amIngevoerd);
    // The count before appending is the new record's number, so it has to be taken before the
    // write: with 120 records in the file the person gets 120.
    persoon->recordnummerSet(personen.aantalRecords());
    // On disk first: a listed person without a record would lend its number to the next one.
    if (!personen.voegNieuwRecordToeAanHetEindeVanHetDatabestand(*persoon, true))
        return weiger(u"Kwistel kan record niet schrijven."_s, u"Kwistel kan record niet schrijven."_s);
    // The pointer is handed over in both branches; from here on only id may be used.
    if (bulkdiepte > 0)
        personenlijst.voegToe(std::move(persoon));
    else
        personenlijst.plaatsInSortering(std::move(persoon));
    meldPersoonGewijzigd(id);
    return id;
}

// Returns true without writing when the database is closed or nothing changed, and false when oud
// has no number, the ids differ, the person is gone from the list or the write fails.
bool ClsDatabase::schrijfPersoon(const ClsPersoon& oud, const ClsPersoon& nieuw, bool stempel)
{
    if (!geopend)
        return true;
    if (oud.idGet() == 0)
        return false;
    if (oud == nieuw)
        return true;
    const ClsPersoon* const eigen = personenlijst.zoek(oud.idGet());
    if (!eigen || nieuw.idGet() != oud.idGet())
        return false; // deleted in the meantime
    const std::uint32_t id = nieuw.idGet();
    auto persoon = std::make_unique<ClsPersoon>(nieuw);
    // The list knows where the person's record is; a number carried by nieuw is overwritten, so
    // the write cannot land on another record.
    persoon->recordnummerSet(eigen->geefRecordnummer());
    if (stempel) {
        const ClsDatumEnTijd nu;
        persoon->wijzigingsdatumSet(nu.datum.waarde());
        persoon->wijzigingstijdSet(nu.tijd.waarde());
    }
    // On disk first: what could not be written must not look changed.
    if (!personen.Write(*persoon, persoon->geefRecordnummer(), stempel)) {
        toonFout(u"Kwistel kan het record niet schrijven."_s);
        return false;
    }
    if (bulkdiepte > 0)
        personenlijst.wijzig(*persoon);
    else
        personenlijst.plaatsInSortering(std::move(persoon));
    meldPersoonGewijzigd(id);
    return true;
}

// Only the global Database signals. Another ClsDatabase object stays silent, as its numbers would
// mean other persons to the listeners.
void ClsDatabase::meldPersoonGewijzigd(std::uint32_t id) const
{
    if (bulkdiepte == 0 && this == Database)
        Q_EMIT boomsignalen().persoonGewijzigd(id);
}

// The stamp is the only difference between oud and nieuw. schrijfPersoon stops without writing if
// the two compare equal, and otherwise stamps again from its own clock reading.
void ClsDatabase::zetWijzigingsstempel(std::uint32_t eigenaarId, int eigenaarSoort, bool stempel)
{
    if (eigenaarSoort != itemPersoon || !stempel)
        return;
    const ClsPersoon oud = personenlijst.geefKopie(eigenaarId); // as stored, whatever this thread may see
    ClsPersoon nieuw = oud;
    const ClsDatumEnTijd nu;
    nieuw.wijzigingsdatumSet(nu.datum.waarde());
    nieuw.wijzigingstijdSet(nu.tijd.waarde());
    schrijfPersoon(oud, nieuw, true);
}

// The rules may strip or empty the copy, so the caller looks at what is left in it and the result
// of magPubliceren is not needed.
ClsPersoon ClsDatabase::geefPersoon(std::uint32_t id) const
{
    ClsPersoon persoon = personenlijst.geefKopie(id);
    magPubliceren(persoon, true);
    return persoon;
}

ClsPersoon* ClsDatabase::geefPersoonPointer(std::uint32_t id) const
{
    return personenlijst.zoek(id);
}

int ClsDatabase::positieInPersonenlijst(std::uint32_t id) const
{
    return personenlijst.positieVan(id);
}

// An order by generations can shift for persons who were not written themselves, so placing one
// person anew is not enough.
void ClsDatabase::meldPersonenlijstGewijzigd()
{
    if (bulkdiepte == 0 && ClsPersoonVergelijk::rustOpGeneraties())
        personenlijst.sorteer(true);
}

void ClsDatabase::herlaadPersonen(const std::map<std::uint32_t, ClsPersoon>& zonder1,
                                  const std::map<std::uint32_t, ClsPersoon>& zonder2)
{
    personenlijst.kopieerLijst();
    for (const auto* zonder : {&zonder1, &zonder2})
        for (const auto& [id, persoon] : *zonder)
            personenlijst.verwijderUitSelectie(persoon);
}

// ---- births and deaths

bool ClsDatabase::voegGeboorteToe(const ClsGeboorteRecord& geboorte)
{
    // A birth that is already there counts as success and keeps its old contents.
    // voegOverlijdenToe returns false in the same situation.
    const ClsGeboorteIndexRecord ingang{geboorte.persoonId, 0};
    if (geboorteIndex.zoekPositie(ingang) >= 0)
        return true;
    if (!voegToeMetIngang(geboorten, geboorte, geboorteIndex, ingang, vergelijkGeboorteSleutel))
        return false;
    return true;
}

// When the person may not be published, uit stays as the caller passed it, so pass a fresh record.
void ClsDatabase::leesGeboorte(const ClsPersoon& persoon, ClsGeboorteRecord& uit) const
{
    if (magPersoonPubliceren(persoon.idGet()))
        leesViaIndex(geboorten, geboorteIndex, {persoon.idGet(), 0}, uit);
}

// Only an absent entry leads to adding; a failed write is reported and not tried again as an
// addition, which could leave a second record.
bool ClsDatabase::schrijfGeboorte(const ClsGeboorteRecord& geboorte)
{
    const Schrijfresultaat uitkomst = schrijfViaIndex(geboorten, geboorteIndex, {geboorte.persoonId, 0}, geboorte);
    if (uitkomst == Schrijfresultaat::afwezig)
        return voegGeboorteToe(geboorte);
    return uitkomst != Schrijfresultaat::mislukt;
}

bool ClsDatabase::voegOverlijdenToe(const ClsOverlijdenRecord& overlijden)
{
    const ClsOverlijdenIndexRecord ingang{overlijden.persoonId, 0};
    if (overlijdenIndex.zoekPositie(ingang) >= 0 ||
        !voegToeMetIngang(overlijdens, overlijden, overlijdenIndex, ingang, vergelijkOverlijdenSleutel))
        return false;
    return true;
}

void ClsDatabase::leesOverlijden(const ClsPersoon& persoon, ClsOverlijdenRecord& uit) const
{
    if (magPersoonPubliceren(persoon.idGet()))
        leesViaIndex(overlijdens, overlijdenIndex, {persoon.idGet(), 0}, uit);
}

bool ClsDatabase::schrijfOverlijden(const ClsOverlijdenRecord& overlijden)
{
    const Schrijfresultaat uitkomst =
        schrijfViaIndex(overlijdens, overlijdenIndex, {overlijden.persoonId, 0}, overlijden);
    if (uitkomst == Schrijfresultaat::afwezig)
        return voegOverlijdenToe(overlijden);
    return uitkomst != Schrijfresultaat::mislukt;
}
