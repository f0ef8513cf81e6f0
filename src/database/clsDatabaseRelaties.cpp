/*
 * Stores relations in a record file that is reached through relatieIndex by relation id, and hands
 * out new ids. Adding, changing or deleting a relation also stamps its two partners, by way of
 * zetWijzigingsstempel. Reading can hold back details when one of the partners is hidden by the
 * privacy rules. The last methods repair an id that stands in the index twice: they choose the
 * poorer record, log its contents and remove it by position.
 */
#include "database/gezinnen.h"
#include "database/indexfamilie.h"
#include "database/onlineWachtrij.h"
#include "database/recordbestanden.h"
#include "dates/clsDatum.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/programmahulp.h"
#include "settings/nsInstellingen.h"

using namespace Qt::StringLiterals;

// An id that is already in the index gives true, but the passed data is not written and the
// partners get no stamp.
bool ClsDatabase::voegRelatieToe(const ClsRelatieRecord& relatie, bool stempel)
{
    ClsRelatieIndexRecord ingang(relatie.relatieId);
    if (relatieIndex.zoekPositie(ingang) >= 0)
        return true;
    // The lookup needs only the id; the partners must be filled in before the entry is stored.
    ingang.persoon1 = relatie.persoon1;
    ingang.persoon2 = relatie.persoon2;
    if (!voegToeMetIngang(relaties, relatie, relatieIndex, ingang, vergelijkRelatieSleutel))
        return false;
    meldRelatieGewijzigd(relatie.persoon1, relatie.persoon2, stempel);
    return true;
}

// Both partners changed with their relation.
void ClsDatabase::meldRelatieGewijzigd(std::uint32_t persoon1, std::uint32_t persoon2, bool stempel)
{
    for (const std::uint32_t id : {persoon1, persoon2})
        zetWijzigingsstempel(id, itemPersoon, stempel);
}

// The record is found by relatieId alone; the two partner ids passed are not used. When nothing
// can be read, uit keeps the caller's data with the type set to unknown.
void ClsDatabase::leesRelatie(std::uint32_t relatieId, std::uint32_t, std::uint32_t, ClsRelatieRecord& uit,
                              bool filter) const
{
    uit.typeSet(rvOnbekend);
    ClsRelatieRecord relatie;
    if (!leesViaIndex(relaties, relatieIndex, ClsRelatieIndexRecord(relatieId), relatie))
        return;
    // Read into a local record first, so details of a hidden relation never reach the caller. Both
    // partners must be publishable for the complete record.
    if (!filter || (magPersoonPubliceren(relatie.persoon1) && magPersoonPubliceren(relatie.persoon2))) {
        uit = relatie;
        return;
    }
    // The same test as in schermPersoonAf: where the settings hide a person completely, the
    // relation stays hidden too.
    const auto& privacy = PreferencesPrivacy;
    if (privacy.PublishNothing || !(privacy.PublishName || privacy.PublishText))
        return;
    // Enough to connect the partners; dates, places, sources and the note are not copied.
    uit.relatieId = relatie.relatieId;
    uit.persoon1 = relatie.persoon1;
    uit.persoon2 = relatie.persoon2;
    uit.vorm = relatie.vorm;
}

void ClsDatabase::leesRelatieRecord(ClsRelatieRecord& relatie) const
{
    // The ids are passed by value, so the same record can serve as key and as result.
    leesRelatie(relatie.relatieId, relatie.persoon1, relatie.persoon2, relatie, true);
}

bool ClsDatabase::schrijfRelatie(const ClsRelatieRecord& relatie, bool stempel)
{
    const Schrijfresultaat uitkomst =
        schrijfViaIndex(relaties, relatieIndex, ClsRelatieIndexRecord(relatie.relatieId), relatie);
    // voegRelatieToe stamps the partners itself, so this path returns at once.
    if (uitkomst == Schrijfresultaat::afwezig)
        return voegRelatieToe(relatie, stempel);
    // After a failed write the partners must not look changed, so they get no request and no
    // stamp.
    if (uitkomst == Schrijfresultaat::geschreven) {
        for (const std::uint32_t id : {relatie.persoon1, relatie.persoon2})
            voegOnlineVerzoekToeMetFamilie(id, orGewijzigd);
        meldRelatieGewijzigd(relatie.persoon1, relatie.persoon2, stempel);
    }
    return uitkomst != Schrijfresultaat::mislukt;
}

// The partners are not read from the record: the caller must pass those of this relation, as they
// get the stamp. If the id is not in the index, that is only logged and nobody is stamped.
void ClsDatabase::verwijderRelatie(std::uint32_t persoon1, std::uint32_t persoon2, std::uint32_t relatieId)
{
    Logboek::schrijfLogregel(u"Verwijder huwelijk ID %1"_s.arg(relatieId));
    const ClsRelatieIndexRecord sleutel(relatieId);
    if (relatieIndex.zoekPositie(sleutel) < 0)
        return Logboek::schrijfLogregel(u"Niet gevonden"_s);
    verwijderViaIndex(relaties, relatieIndex, sleutel);
    meldRelatieGewijzigd(persoon1, persoon2, true);
}

std::uint32_t ClsDatabase::nieuwRelatieId()
{
    // Families of children have ids of this kind too, without a relation. The numbers of a run differ from each other
    // and begin at the clock's time: only links and pictures from earlier runs that went ahead of it, as after an
    // import, can have one.
    if (!idsVoorUitDeTijd)
        idsVoorUitDeTijd = relatienummersInGebruik(*this, volgendUniekNummer());
    // Numbers are drawn until one is free. If 1001 is in the set and 1002 in the index, a draw
    // that starts at 1001 ends with 1003. The result is not reserved in the index; it stays unique
    // because the next draw gives another number.
    std::uint32_t id;
    do
        id = volgendUniekNummer();
    while (id == 0 || idsVoorUitDeTijd->contains(id) || relatieIndex.zoekPositie(ClsRelatieIndexRecord(id)) >= 0);
    return id;
}

bool ClsDatabase::heeftKoppelingen(const ClsPersoon& persoon) const
{
    return koppelingen.zoekPositie(ClsKoppelingRecord(persoon.idGet())) >= 0;
}

// ---- one relation id that stands in the index twice

bool ClsDatabase::herstelDubbeleRelatie(std::uint32_t positieA, std::uint32_t positieB)
{
    // Takes positions in the index, not ids, since both entries have the same id. Unless both
    // records can be read as living ones, nothing is removed and the result is false.
    ClsRelatieRecord a, b;
    if (relaties.leesRecordUitDataBestand(a, relatieIndex[positieA].recordnummer) != lrLevend ||
        relaties.leesRecordUitDataBestand(b, relatieIndex[positieB].recordnummer) != lrLevend)
        return false;
    const bool onbekendA = a.typeGet() == rvOnbekend, onbekendB = b.typeGet() == rvOnbekend;
    // True means A goes. Of equal records A goes; if just one has an unknown type, that one goes,
    // however much it holds; otherwise the one with fewer filled fields goes, A in a tie. With 5
    // fields in A and 8 in B, A is removed.
    const bool kiesA =
        a == b || (onbekendA != onbekendB ? onbekendA : a.aantalIngevuldeVelden() <= b.aantalIngevuldeVelden());
    // Logged before the removal, so the user can still enter the lost details by hand.
    meldVerwijderdRelatierecord(kiesA ? a : b);
    verwijderRelatieOpPositie(kiesA ? positieA : positieB);
    return true;
}

void ClsDatabase::verwijderRelatieOpPositie(std::uint32_t positie)
{
    // The record number is copied first, because the entry that holds it disappears. The record is
    // deleted only once the entry is gone; the other way round, a failure would leave an entry
    // pointing to a deleted record.
    const std::uint32_t nummer = relatieIndex[positie].recordnummer;
    if (relatieIndex.verwijderRecordOpPositie(static_cast<std::int32_t>(positie), true))
        relaties.verwijderRecordUitDatabestand(nummer, true);
}

void ClsDatabase::meldVerwijderdRelatierecord(const ClsRelatieRecord& relatie) const
{
    static const QString vormen[] = {u"huwelijk"_s,     u"geregistreerd partnerschap"_s, u"samenleven"_s, u"overig"_s,
                                     u"geen relatie"_s, u"onbekende relatievorm"_s};
    static const QString scheidingen[] = {{}, u"scheiding uitgesproken"_s, u"scheiding geregistreerd"_s};
    // A number outside the table gives an empty text, since a damaged record can hold any value:
    // vormen has entries 0 to 5, so 6 yields nothing.
    const auto woord = [](const auto& woorden, unsigned i) {
        return i < std::size(woorden) ? ClsVertaler::vertaal(woorden[i]) : QString();
    };
    const auto datum = [](std::uint32_t waarde) { return ClsDatum(waarde).datumNaarTekst(0, false); };
    // Id 0 means that no text was entered, so the list is not consulted.
    const auto tekst = [](const ClsTekstlijst& lijst, std::uint32_t id) {
        return id ? lijst.leesTekst(id) : QString();
    };
    const std::pair<QString, QString> regels[] = {
        {u"relatie id: "_s, QString::number(relatie.relatieId)},
        {u"persoon 1: "_s, QString::number(relatie.persoon1)},
        {u"persoon 2: "_s, QString::number(relatie.persoon2)},
        {u"type: "_s, woord(vormen, relatie.typeGet())},
        {u"kinderloos: "_s, relatie.kinderloosGet() ? u"ja"_s : u"nee"_s},
        {u"datum: "_s, datum(relatie.burgerlijkDatum)},
        {u"plaats: "_s, tekst(plaatsen, relatie.burgerlijkPlaats)},
        {u"bron: "_s, tekst(bronnen, relatie.burgerlijkBron)},
        {u"ondertrouw datum: "_s, datum(relatie.ondertrouwDatum)},
        {u"ondertrouw plaats: "_s, tekst(plaatsen, relatie.ondertrouwPlaats)},
        {u"ondertrouw bron: "_s, tekst(bronnen, relatie.ondertrouwBron)},
        {u"kerkelijk huwelijk datum: "_s, datum(relatie.kerkelijkDatum)},
        {u"kerkelijk huwelijk plaats: "_s, tekst(plaatsen, relatie.kerkelijkPlaats)},
        {u"kerkelijk huwelijk bron: "_s, tekst(bronnen, relatie.kerkelijkBron)},
        {u"scheiding datum: "_s, datum(relatie.scheidingDatum)},
        {u"scheiding plaats: "_s, tekst(plaatsen, relatie.scheidingPlaats)},
        {u"scheiding bron: "_s, tekst(bronnen, relatie.scheidingBron)},
        {u"scheiding reden: "_s, tekst(redenenScheiding, relatie.scheidingReden)},
        {u"scheiding type: "_s, woord(scheidingen, relatie.scheidingstypeGet())},
        {u"notitie: "_s, tekst(notities, relatie.notitie)}};
    // Built as one message, so the lines of a record stay together in the log. Empty fields are
    // listed too.
    QString melding = u"Het volgende relatierecord is tijdens het bestandscontrole en -reparatie verwijderd:"_s;
    for (const auto& [kop, waarde] : regels)
        melding += u"\r\n"_s + kop + waarde;
    Logboek::schrijfLogregel(melding);
}
