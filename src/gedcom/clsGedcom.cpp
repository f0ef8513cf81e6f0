/*
 * Runs a GEDCOM import from start to end and holds the helpers that the converters of its records
 * share. Import sets up the state of one run, and verwerkBestand takes the file in passes: the
 * header, the families, the links collected from them, the persons, and then the closing messages
 * for the log. In both record passes werkAf jumps to a head line and lets a member function read
 * on from there. The helpers store texts in the tree's lists, and what a field has no room for
 * goes into a note. Import clears the state of the run at the end, also after an exception.
 */
#include "clsGedcom.h"
#include "database/bulkwijziging.h"
#include "database/gezinnen.h"
#include "database/recordbestanden.h"
#include "dates/clsDatum.h"
#include "dates/clsTijd.h"
#include "platform/diagnose.h"
#include "platform/groteBladen.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"

using namespace Qt::StringLiterals;

namespace
{
// Nothing is queued for online matching during an import; its settings are applied to the tree afterwards.
class ZonderOnline
{
public:
    // The old setting is saved in the same step that switches it off, and the destructor puts it
    // back, also when an exception ends the import.
    explicit ZonderOnline(ClsDatabase& stamboom) : boom(stamboom), was(std::exchange(boom.onlineActief, false)) {}
    ~ZonderOnline() { boom.onlineActief = was; }

private:
    // Must stay declared before the flag, whose initialiser reads through this reference.
    ClsDatabase& boom;
    const bool was;
};
} // namespace

bool ClsGedcom::Import(ClsDatabase& boom, std::uint32_t eerstePersoonId)
{
    stamboom = &boom;
    log(u"Initialiseer GEDCOM-import"_s);
    begonnen = ClsDatumEnTijd();
    volgendePersoonId = eerstePersoonId;
    aantalGezinnen = 0;
    // Looks up stamboom at each call, so it can only be used until Import clears that pointer.
    nieuwRelatieId = [this] { return stamboom->nieuwRelatieId(); };
    log(u"Initialiseer GEDCOM-import gereed"_s);
    bool gelukt = false;
    try {
        controleerKarakterset();
        const GroteBladenVoorBlokken geheugen(8 * std::size_t(tekstlengte())); // about what a tree takes
        controleerBestand();
        verwerkBestand();
        // verwerkBestand returns nothing, also when it breaks off, so a stop is recognised here by
        // the status.
        gelukt = status != stoppen;
        if (gelukt) // whoever wants to stop it now comes too late, and must not be asked
            status = rust;
    } catch (const std::exception& fout) {
        Diagnose::uitzondering(u"ClsGedcom::Import"_s, fout);
        const bool geheugenVol = dynamic_cast<const std::bad_alloc*>(&fout);
        log(geheugenVol ? u"Onvoldoende geheugen"_s : QString::fromUtf8(fout.what()), true);
        // When the current line has no number, the count of lines read so far tells roughly where
        // it went wrong.
        const std::uint32_t nummer = regel().regelnummer ? regel().regelnummer : gelezenRegels();
        log(u"Het importeren van de GEDCOM is gestopt op regel %1"_s.arg(nummer), true);
    }
    if (opVoortgang)
        opVoortgang(0, 0);
    // Assigns an empty value to each: containers lose their contents, numbers become 0, pointers
    // null, and the options return to their defaults, so tussenvoegselsApart is true again. A new
    // member that belongs to one import must be added here, or it leaks into the next.
    // aantalGezinnen is left out because the caller reads it afterwards.
    const auto vergeet = [](auto&... lijsten) { ((lijsten = {}), ...); };
    vergeet(opties, koppelingen, partners, gezinsnotities, gesplitsteNamen, recordteksten[0], recordteksten[1],
            recordmateriaal, isProGen, samenlevenGemeld, diepte, ontbrekendeRecords, isEigenBestand, eigenVolgordes,
            vastgehouden, opgehaald, inkortenGemeld, overigMateriaal, gemist, eersteNieuwe, nummersVanEenOuder,
            stamboom, overWie);
    leeg();
    return gelukt;
}

void ClsGedcom::verwerkBestand()
{
    log(u"GEDCOM-bestand verwerken"_s);
    if (opStatus)
        opStatus(ClsVertaler::vertaal(u"GEDCOM-bestand verwerken"_s));
    if (aantalRegels() == 0)
        return log(u"Kan GEDCOM-bestand niet verwerken"_s, true);
    // A negative head line becomes 0 first; cast to unsigned as it is, -1 would turn into
    // 4294967295.
    gaNaar(std::uint32_t(std::max<std::int64_t>(headregel(), 0)));
    if (volgendeRegel() && regel().tag == gtHEAD)
        verwerkHead();
    else
        log(u"GEDCOM-bestand heeft geen HEADER record"_s, true);

    // Reads recordkop when it is called, so the answer follows the record that werkAf has reached.
    overWie = [this] { return wie(recordkop); };
    // Both guards last until this function is left, by whatever way. The bulk change ends first,
    // while online matching is still off.
    const ZonderOnline zonderOnline(*stamboom);
    const Bulkwijziging bulk(*stamboom);
    koppelingen.reserve(aantalKoppelingen());
    // Shared by both passes, so progress runs on: with 100 families and 300 persons the second
    // pass starts at 100 of 400.
    int gedaan = 0;
    if (!werkAf(famrecords(), gedaan, &ClsGedcom::verwerkFam))
        return;
    bewaarKoppelingen();
    if (!werkAf(indirecords(), gedaan, &ClsGedcom::verwerkIndi))
        return;
    bewaarEigenVolgordes();
    // The test also protects front(), which may not be called on an empty list.
    if (!indirecords().empty()) // some files give each parent a family of his own with the same children
        voegBijRelatieVanOuders(*stamboom, kinderenBuitenRelatie(*stamboom, indirecords().front().id));
    if (ontbrekendeRecords > 0)
        log(u"Verwijzingen naar records die niet in het bestand staan: %1"_s.arg(ontbrekendeRecords), true);
    meldOngebruikteRecords();
    meldGemis();
    if (!isCompleet())
        log(u"Het bestand is niet compleet: het einde ontbreekt, en daarmee misschien personen en gezinnen"_s, true);
    log(u"GEDCOM-bestand verwerken gereed"_s);
}

// Notes, sources and media are read where a line points at them.
void ClsGedcom::meldOngebruikteRecords()
{
    std::uint32_t aantal = 0;
    for (const ClsGedcomXreference& record : xreferences()) {
        // A text record can be fetched as a note or as a source, so it counts as unused only when
        // neither list knows its head line. Records of persons and families add 0.
        const bool isTekst = record.soort == gtNoterecord || record.soort == gtSourrecord;
        aantal += isTekst ? !recordteksten[notitietekst].contains(record.regel) &&
                                !recordteksten[brontekst].contains(record.regel)
                          : record.soort == gtObjerecord && !recordmateriaal.contains(record.regel);
    }
    if (aantal > 0)
        log(u"Niet ingelezen, omdat niets ernaar verwijst: %1 notities, bronnen en materiaal"_s.arg(aantal), true);
}

bool ClsGedcom::werkAf(const std::vector<Record>& records, int& gedaan, void (ClsGedcom::*verwerk)(std::uint32_t))
{
    const int maximum = int(indirecords().size() + famrecords().size());
    for (const Record& record : records) {
        // Reports at 0, 128, 256 and so on, to keep the callback cheap. The status is tested after
        // it, so a stop set during the callback takes effect before the next record is read.
        if (opVoortgang && gedaan % 128 == 0)
            opVoortgang(maximum, gedaan);
        if (status == stoppen)
            return false;
        gaNaar(recordkop = record.regel);
        // Counts what pointers fetch for one record, so each record starts at 0.
        opgehaald = 0;
        if (volgendeRegel())
            (this->*verwerk)(record.id);
        ++gedaan;
    }
    if (opVoortgang)
        opVoortgang(maximum, gedaan);
    // Catches a stop that came during the last record or the last report, after the test in the
    // loop.
    return status != stoppen;
}

// ---- the header

void ClsGedcom::verwerkHead()
{
    // Copied before the loop, because reading on replaces the current line and its level.
    const std::uint32_t niveau = regel().niveau;
    while (volgendeOnder(niveau)) {
        if (regel().tag == gtSOUR)
            verwerkHeadSour();
        else if (regel().tag == gtGEDC)
            verwerkHeadGedc();
    }
}

void ClsGedcom::verwerkHeadGedc()
{
    const std::uint32_t niveau = regel().niveau;
    while (volgendeOnder(niveau))
        if (regel().tag == gtVERS)
            log(u"GEDCOM-versie "_s + regel().waarde);
}

void ClsGedcom::verwerkHeadSour()
{
    const std::uint32_t niveau = regel().niveau;
    // Kept as a copy, since the loop below moves on to other lines while the name is still needed
    // for the two flags.
    const QString programma = regel().waarde.isEmpty() ? u"onbekend programma"_s : regel().waarde;
    QString melding = u"GEDCOM gemaakt met "_s + programma;
    while (volgendeOnder(niveau))
        if (regel().tag == gtVERS)
            melding += u' ' + regel().waarde;
    log(melding);
    isProGen = programma.compare(u"PRO-GEN"_s, Qt::CaseInsensitive) == 0;
    isEigenBestand = programma == u"KWISTEL";
}

// ---- texts

std::uint32_t ClsGedcom::bewaar(ClsTekstlijst& lijst, const QString& text)
{
    // Id 0 stands for no text; callers test for it.
    if (text.isEmpty())
        return 0;
    // The count is taken before the text is added. Only when the list has grown was the text new,
    // and only then does it count towards the limit.
    const std::uint32_t aantal = lijst.aantal(), id = lijst.voegTekstToe(text, true);
    if (lijst.aantal() > aantal) {
        houdVast(text.size());
        // Keeps the first id of each list; later texts leave the entry as it is.
        eersteNieuwe.try_emplace(&lijst, id);
    }
    return id;
}

// New texts get higher ids than all before them.
bool ClsGedcom::isNieuw(const ClsTekstlijst& lijst, std::uint32_t id) const
{
    const auto eerste = eersteNieuwe.find(&lijst);
    // A list without an entry gained nothing in this import. If its first new id is 501, then 500
    // is old and 501 is new.
    return eerste != eersteNieuwe.end() && id >= eerste->second;
}

qint64 ClsGedcom::toegestaneGroei() const
{
    // A file of 10,000 characters gives 250,000 + 50 * 10,000 = 750,000, and houdVast raises above
    // twice that, 1,500,000.
    constexpr qint64 altijdToegestaan = 250'000, veelvoud = 50;
    return altijdToegestaan + veelvoud * tekstlengte();
}

// Repeated notes and sources are shortened long before this limit. It stops the other ways in which a small file can
// fill a disk: a text that is stored anew for every line that adds to it, or many files that many persons all point at.
void ClsGedcom::houdVast(qint64 tekens)
{
    vastgehouden += tekens;
    if (vastgehouden > 2 * toegestaneGroei())
        throw Exception(u"Het bestand herhaalt gegevens zo vaak dat de stamboom te groot zou worden."_s);
}

void ClsGedcom::vervangTekst(ClsTekstlijst& lijst, std::uint32_t& veld, const QString& text, QString& notitie,
                             const QString& woord)
{
    const std::uint32_t nieuw = bewaar(lijst, text);
    if (nieuw == 0)
        return;
    // Equal ids mean the same text, so a repeated line leaves no trace in the note. Otherwise the
    // old text moves there and the last one read takes the field.
    if (veld && veld != nieuw)
        voegRegelToe(notitie, lijst.leesTekst(veld), label(woord));
    veld = nieuw;
}

void ClsGedcom::vervangGetal(std::uint32_t& veld, QString& notitie, const QString& woord)
{
    // An empty or unreadable number falls back on the present value, so neither the field nor the
    // note changes.
    const std::uint32_t nieuw = leesGetal().value_or(veld);
    if (veld && veld != nieuw)
        voegRegelToe(notitie, QString::number(veld), label(woord));
    veld = nieuw;
}

void ClsGedcom::vervangTijd(std::uint32_t& veld, QString& notitie)
{
    constexpr int metMinuten = 1;
    const std::uint32_t nieuw = ClsTijd(0u).tekstNaarTijd(regel().waarde).waarde();
    if (nieuw == 0) // not a time that the field can hold
        return voegRegelToe(notitie, regel().waarde, label(u"Tijd"_s));
    if (veld && veld != nieuw)
        voegRegelToe(notitie, ClsTijd(veld).tijdNaarTekst(metMinuten), label(u"Tijd"_s));
    veld = nieuw;
}

bool ClsGedcom::zegtIets(const QString& waarde)
{
    return !waarde.isEmpty() && waarde.compare(u"Y"_s, Qt::CaseInsensitive) != 0;
}

void ClsGedcom::neemEigenTekst(QString& notitie)
{
    if (zegtIets(regel().waarde))
        voegRegelToe(notitie, regel().waarde);
}

// The file may be somebody else's: a text that the tree had stays sorted as its user wants it.
void ClsGedcom::sorteerAls(ClsTekstlijst& lijst, std::uint32_t id, const QString& text)
{
    // For an old text bewaar isn't even called, so its sort text doesn't end up in the list
    // either.
    if (const std::uint32_t sorteerId = isNieuw(lijst, id) ? bewaar(lijst, text) : 0)
        lijst.zetSorteerId(id, sorteerId, true);
}

void ClsGedcom::zetSorteertekst(ClsTekstlijst& lijst, std::uint32_t id)
{
    sorteerAls(lijst, id, regel().waarde);
}

void ClsGedcom::voegRegelToe(QString& text, const QString& regel, const QString& kop)
{
    // A line of only spaces adds nothing, not even its heading. With "a" in the text, " b " under
    // the heading "Plaats: " gives "a", a line break and "Plaats: b".
    const QString nieuw = NsTekst::trim(regel);
    if (nieuw.isEmpty())
        return;
    controleerLengte(text.size() + nieuw.size());
    if (text.isEmpty())
        text = NsTekst::trim(kop + nieuw);
    else
        text += u"\r\n"_s + kop + nieuw;
}

void ClsGedcom::controleerLengte(qsizetype lengte)
{
    // A length of exactly this many characters still passes. voegRegelToe tests before it appends,
    // so the text itself isn't changed when this raises.
    constexpr qsizetype maximum = 50'000'000;
    if (lengte > maximum)
        throw Exception(u"Een notitie of bron is te lang."_s);
}

QString ClsGedcom::label(const QString& woord)
{
    return ClsVertaler::vertaal(woord) + u": "_s;
}

// ---- values

std::optional<std::uint32_t> ClsGedcom::leesGetal()
{
    // An empty value is no mistake and stays out of the log; a value that isn't a number is logged
    // below.
    if (regel().waarde.isEmpty())
        return std::nullopt;
    if (const auto getal = NsTekst::probeerGetal(regel().waarde))
        return std::uint32_t(*getal);
    log(u"Regel %1 niet begrepen, getal verwacht: %2 %3"_s.arg(regel().regelnummer)
            .arg(regel().tagtekst, regel().waarde),
        true);
    return std::nullopt;
}

// The first DATE of an event counts, and of a period its begin; what that leaves out goes into the note. The program's
// own form is exact.
void ClsGedcom::zetDatum(std::uint32_t& datum, QString& notitie)
{
    const std::uint32_t begin = regel().datum1, einde = regel().datum2;
    // This tag overwrites a date that was read before, while the other only fills a field that is
    // still 0.
    if (regel().tag == gt_DATE) {
        datum = begin;
        return;
    }
    if (datum == 0)
        datum = begin;
    // The line is kept in the note when it gave no date, differs from the date in use, ends on
    // another day than it begins, or says more than the dates hold. After 1900 a second DATE of
    // 1901 goes there; 1900 once more does not.
    if (begin == 0 || begin != datum || (einde != 0 && einde != begin) || regel().datumZegtMeer)
        voegRegelToe(notitie, regel().waarde, label(u"Datum"_s));
}

void ClsGedcom::zetPlaats(std::uint32_t& plaats, QString& notitie)
{
    const std::uint32_t nieuw = bewaar(stamboom->plaatsen, regel().waarde);
    // The first place stays. An empty value gives id 0, and voegRegelToe then skips the empty
    // text.
    if (plaats == 0)
        plaats = nieuw;
    else if (plaats != nieuw) // a second birth, say: its date isn't used either
        voegRegelToe(notitie, regel().waarde, label(u"Plaats"_s));
}

const ClsGedcomXreference* ClsGedcom::zoekRecord(std::initializer_list<eGedcomTag> soorten)
{
    // A record of another kind than the caller accepts is treated the same as one that isn't
    // there.
    const ClsGedcomXreference* record = zoekXreference(regel().wijzer);
    if (record && std::find(soorten.begin(), soorten.end(), record->soort) != soorten.end())
        return record;
    constexpr std::uint32_t maximum = 25; // a file without its sources has thousands
    // The count goes on after the log falls silent: 30 missing records give 25 lines here and the
    // total of 30 at the end of verwerkBestand.
    if (++ontbrekendeRecords <= maximum)
        log(u"Regel %1: %2 verwijst naar %3, maar dat record staat niet in het bestand"_s.arg(regel().regelnummer)
                .arg(regel().tagtekst, regel().wijzer),
            true);
    return nullptr;
}
