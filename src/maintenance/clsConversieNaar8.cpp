/*
 * Converts a tree file to the layout of version 8. It is unpacked into a scratch folder, where the
 * two media files are rewritten in place with new records; then everything is packed under a new
 * header, and only as the last action does the result replace the original. Each step reports
 * failure by an exception, which Execute turns into a log line, a message and false. The steps
 * share the scratch path in werkpad, so unpacking must come first. The window is optional and is
 * tested before each use.
 */
#include "maintenance/clsConversieNaar8.h"
#include "database/recordbestanden.h"
#include "database/vervanging.h"
#include "dates/clsDatum.h"
#include "dates/clsTijd.h"
#include "maintenance/recordsVersie72.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "platform/zipArchief.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/nsDeelbestanden.h"
#include "storage/nsInpakken.h"
#include "templates/eSjabloon.h"
#include <QUuid>

using namespace Qt::StringLiterals;

namespace
{
// Makes room for the file of the same name in the new layout.
void verwijderOud(ClsBestandbasis& bestand)
{
    // An open or read-only file can't be deleted on Windows, so it is closed and its attributes
    // are reset first.
    bestand.sluit();
    Bestandssysteem::zetAttributen(bestand.bestandspad, Bestandssysteem::normaal);
    if (!Bestandssysteem::verwijder(bestand.bestandspad))
        throw EBestandsfout(metReden(vertaald(u"Kan bestand niet vervangen: "_s) + bestand.bestandspad));
}

// The id is taken over unchanged, as are the ids in the links, so that the two still fit each
// other after the conversion.
ClsMateriaalRecord naarVersie8(const ClsMateriaalRecordVersie72& oud)
{
    ClsMateriaalRecord nieuw(oud.id);
    nieuw.pad = oud.pad;
    nieuw.omschrijving = oud.omschrijving;
    nieuw.publiceren = oud.geefPubliceren();
    nieuw.type = oud.type;
    nieuw.recordnummer = oud.recordnummer;
    return nieuw;
}

// Media used to belong to the person as a whole, never to one of his events.
ClsMateriaalJoinRecord naarVersie8(const ClsMateriaalJoinRecordVersie72& oud)
{
    ClsMateriaalJoinRecord nieuw;
    // Copies only the part that both layouts share, with the kinds and ids of the two sides. The
    // fields of the media link itself follow one by one.
    static_cast<ClsJoinRecord&>(nieuw) = oud;
    nieuw.Volgorde = oud.Volgorde;
    nieuw.omschrijving = oud.omschrijving;
    nieuw.publiceren = oud.geefPubliceren();
    nieuw.MateriaalGebeurtenis = tkPERS;
    // The event gets the id of the person, on whichever side of the link he stands: with a person
    // as soort2 and id2 = 12 it becomes 12. A link without a person gets 0.
    nieuw.GebeurtenisId = oud.soort2 == itemPersoon ? oud.id2 : oud.soort1 == itemPersoon ? oud.id1 : 0;
    return nieuw;
}
} // namespace

// The path "/map/oma.kwsb" gives the basis "/map/oma" and the name "oma". Each member is made from
// the one before it, so the class must declare them in this order.
ClsConversieNaar8::ClsConversieNaar8(const QString& stamboompad, IConversievenster* venster)
    : pad(stamboompad), basis(pad.chopped(NsBestand::extensieUitPad(pad).size())),
      naam(NsBestand::bestandsnaamUitPad(basis)), venster(venster)
{
}

ClsConversieNaar8::~ClsConversieNaar8() = default;

bool ClsConversieNaar8::Execute()
{
    bool gelukt = false;
    try {
        converteer();
        gelukt = true;
    } catch (const std::exception& fout) {
        const QString melding =
            u"Kan het bestand %1 niet converteren naar versie 8 (%2)"_s.arg(pad, QString::fromUtf8(fout.what()));
        schrijfLog(melding);
        Diagnose::uitzondering(u" TDlgConversieNaar8::Execute conversie "_s, fout);
        toonFout(melding);
    }
    // The log is closed after success and failure alike. Where something was set aside is known
    // only if the conversion got as far as that step.
    logbestand.reset();
    AchtergeblevenWerkmap::meld(terzijde);
    return gelukt;
}

void ClsConversieNaar8::converteer()
{
    // This test comes before the log is opened, since that already writes next to the tree. The
    // refusal itself therefore reaches the user but not the log.
    if (!magWijzigen())
        throw Exception(vertaald(u"Kwistel staat in de alleen-lezen-modus"_s));
    openLog();
    schrijfLog(u"Start conversie "_s + pad);
    schrijfLog();

    stap(u"Open huidige bestand"_s);
    schrijfLog();
    AchtergeblevenWerkmap achtergebleven(pad);
    const Kladmap klad(basis + kladConversie + u".kwsb"_s);
    werkpad = klad.pad + naam;
    ClsDatabaseHeader oud;
    NsBestand::Uitpakverslag verslag;
    // The reason may be empty; trimming then removes the space at the end.
    if (!NsBestand::pakStamboomUit(oud, pad, naam, klad.pad, &verslag))
        throw Exception((u"Kan het bestand niet uitpakken. "_s + verslag.fout).trimmed());
    stap(u"Lees eigenschappen van stamboom"_s);
    schrijfLog();
    // Accepts the magic numbers from magicUtf16Namen up to, but not including, the current one. A
    // tree that has been converted already is thus refused here.
    if (oud.magic < ClsDatabaseHeader::magicUtf16Namen || oud.magic >= ClsDatabaseHeader::magicHuidig)
        throw Exception(u"Kan de eigenschappen van de stamboom niet lezen"_s); // another session was first
    stap(u"Maak veiligheidskopie"_s);
    schrijfLog();
    // The copy is made before any converting, and if it fails the conversion stops.
    maakVeiligheidskopie();
    stap(u"Maak nieuw stamboombestand"_s);
    schrijfLog();
    controleerDeelbestanden();
    stap(u"Bewaar eigenschappen in nieuwe stamboom"_s);
    ClsDatabaseHeader header = nieuweHeader(oud);
    stap(u"Converteer bestanden"_s);
    stap(u"Kopieer bestanden"_s);
    converteerMateriaal();
    converteerMateriaalkoppelingen();

    stap(u" Afsluiten "_s);
    // The sizes are measured on request, while packing. By then both media files have been
    // rewritten, so their new sizes count.
    const auto grootte = [this](eKwistelbestand soort) {
        return std::uint32_t(Bestandssysteem::grootte(NsBestand::deelbestand(werkpad, soort)));
    };
    const QString nieuw = klad.pad + naam + u".kwsb"_s;
    // Nobody knows yet whether the old files were whole: the trial looks at what they say of each other.
    if (!NsBestand::pakStamboomIn({.record = header,
                                   .aantalPersonen = oud.persoonsaantal,
                                   .grootteVan = grootte,
                                   .isEigenBestand = false,
                                   .metKeursommen = false},
                                  klad.pad, naam, nieuw))
        throw Exception(u"Kan het stamboombestand niet onder een andere naam bewaren"_s);
    // The new file is examined while the original is still in its place, so a failure here doesn't
    // cost the user his tree.
    eisHeleStamboom(nieuw);
    terzijde = achtergebleven.ruimOp(); // its media files would be read in the new layout
    if (terzijde.endsWith(u".kwsb"))    // a tree of the old version too
        Bestandsstroom(terzijde, Bestandsstroom::schrijven).schrijfPrecies(&oud.magic, sizeof oud.magic);
    zetOpZijnPlaats(pad, nieuw);
    stap(u" Gereed "_s);
}

// ---- the log: UTF-16 without a byte-order mark

void ClsConversieNaar8::openLog()
{
    const QString logpad = basis + u" conversie.log"_s;
    try {
        logbestand = std::make_unique<Bestandsstroom>(
            logpad, Bestandssysteem::bestaat(logpad) ? Bestandsstroom::schrijven : Bestandsstroom::maken);
        // Writing goes on at the end of an existing log, at an even position: with a size of 101
        // bytes it starts at 100, so the characters of two bytes stay aligned. Failing to open the
        // log stops the conversion, unlike a line that fails later.
        logbestand->zoek(logbestand->grootte() & ~qint64(1)); // over half a character, after a crash
    } catch (const Exception&) {
        throw Exception(metReden(u"Kan het logbestand niet openen"_s));
    }
}

// A line that the disk refuses does not decide how the conversion ends.
void ClsConversieNaar8::schrijfLog(const QString& text)
{
    // A text takes two lines, the date and time and then the text itself; an empty text gives one
    // blank line. The length is doubled below because it counts UTF-16 units of two bytes.
    QString regels = text + u"\r\n"_s;
    if (!text.isEmpty())
        regels.prepend(ClsDatum(ClsDatum::vandaag()).datumNaarTekst() + u' ' + ClsTijd().tijdNaarTekst(tfHonderdsten) +
                       u"\r\n"_s);
    try {
        if (logbestand)
            logbestand->schrijfPrecies(regels.utf16(), regels.size() * 2);
    } catch (const Exception& fout) {
        Diagnose::uitzondering(u"ClsConversieNaar8::schrijfLog"_s, fout);
        // After one failure the log stays closed, and later lines are skipped without a new
        // report.
        logbestand.reset();
    }
}

// Each step goes both to the window and to the log, translated and with a blank line before it in
// the log.
void ClsConversieNaar8::stap(const QString& text)
{
    if (venster)
        venster->toonStap(vertaald(text));
    schrijfLog();
    schrijfLog(vertaald(text));
}

// ---- the steps

void ClsConversieNaar8::maakVeiligheidskopie() const
{
    // Compared without regard to case, so "OMA.KWSB" passes too. Any other extension stops the
    // conversion.
    if (!pad.endsWith(u".kwsb", Qt::CaseInsensitive))
        throw Exception(u"Kan geen kopie maken van "_s + basis + u".kwsb"_s);
    const QString toevoeging = u" - voor conversie vs 8"_s;
    // For "oma.kwsb" this makes "oma - voor conversie vs 8.kwx" in the same folder. Inside, the
    // tree and its log bear the same addition, so unpacking them there doesn't overwrite the
    // current files.
    ZipSchrijver zip(basis + toevoeging + u".kwx"_s);
    zip.voegToe(naam + toevoeging + u".kwsb"_s, pad);
    if (const QString log = basis + u".log"_s; Logboek::isLogbestand(log))
        zip.voegToe(naam + toevoeging + u".log"_s, log);
    // The part done is a fraction: 0.254 is shown as 25 of 100.
    zip.sluit([this](double deel) {
        if (venster)
            venster->toonVoortgang(qRound(deel * 100), 100);
    });
}

ClsDatabaseHeader ClsConversieNaar8::nieuweHeader(const ClsDatabaseHeader& oud)
{
    ClsDatabaseHeader header;
    // The whole record is cleared, padding included, so whatever isn't set below is zero rather
    // than chance memory.
    std::memset(static_cast<void*>(&header), 0, sizeof header);
    const QUuid guid = QUuid::createUuid();
    static_assert(sizeof guid == sizeof header.stamboomGuid);
    // The tree gets a new identity. The bytes are copied as they lie in memory, which the
    // assertion on equal sizes allows.
    std::memcpy(header.stamboomGuid, &guid, sizeof guid);
    // The header holds the sort order one higher than the setting does: setting 0 becomes 1.
    header.persoonslijstSortering = std::uint32_t(NsProgrammaSettings::PersonsList.Sort + 1);
    header.huidigePersoon = oud.huidigePersoon;
    return header;
}

// All files but the two of the media go into the new tree as they are. A tree file that was cut short lacks some.
void ClsConversieNaar8::controleerDeelbestanden() const
{
    QStringList nodig = {werkpad + u".ini"_s};
    for (const Bestandsoort& bestand : bestandsoorten)
        if (bestand.soort != kbMateriaal && bestand.soort != kbMateriaalKoppelingen)
            nodig << NsBestand::deelbestand(werkpad, bestand.soort);
    // The first file that is missing ends the conversion and is named in the message.
    for (const QString& deel : std::as_const(nodig))
        if (!Bestandssysteem::bestaat(deel))
            throw Exception(u"Bestand "_s + deel + u" niet gekopieerd"_s);
}

// The log gets its line as it is given, while the window shows the name of the file translated.
void ClsConversieNaar8::beginBestand(const QString& logregel, const QString& bestand)
{
    schrijfLog();
    schrijfLog(logregel);
    if (venster)
        venster->toonBestand(vertaald(u"Bestand"_s) + u": "_s + vertaald(bestand));
}

// Old and new records share one file name, so all old ones are read into memory first, then the
// old file is deleted and the new one written.
void ClsConversieNaar8::converteerMateriaal()
{
    beginBestand(u"Materiaal: begin conversie"_s, u"materiaal"_s);
    const QString weergavenaam = vertaald(u"Materiaal"_s), bestand = NsBestand::deelbestand(werkpad, kbMateriaal);
    // The texts are opened only to look up paths. The media records keep their references to them,
    // so this file must stay as it is.
    ClsTekstlijst teksten(weergavenaam, kbMateriaalTekst, true, ClsBestandbasis::opSchijf);
    teksten.initialiseer(NsBestand::deelbestand(werkpad, kbMateriaalTekst));
    ClsBestandMetDatarecords<ClsMateriaalRecordVersie72> oud(weergavenaam, kbMateriaal, ClsBestandbasis::opSchijf);
    oud.initialiseer(bestand);
    std::vector<ClsMateriaalRecord> records;
    for (std::uint32_t nummer = 0, aantal = oud.aantalRecords(); nummer < aantal; ++nummer) {
        ClsMateriaalRecordVersie72 record;
        const eLeesresultaat gelezen = oud.leesRecordUitDataBestand(record, nummer);
        // A deleted record is a normal find and is left out below. Every other result than these
        // two stops the conversion, so no record is lost in silence.
        if (gelezen != lrLevend && gelezen != lrVerwijderd)
            throw Exception(vertaald(u"Leesfout in bestand "_s) + weergavenaam);
        // A live record whose path is empty points to no file and is dropped as well.
        if (gelezen == lrLevend && !teksten.leesTekst(record.pad).isEmpty())
            records.push_back(naarVersie8(record));
        if (venster)
            venster->toonVoortgang(int(nummer + 1), int(aantal));
    }
    // Not before the loop has ended, as records are read from this file, and not after the new
    // file is opened under the same name.
    verwijderOud(oud);

    ClsBestandMetDatarecords<ClsMateriaalRecord> nieuw(weergavenaam, kbMateriaal, ClsBestandbasis::inGeheugen);
    nieuw.initialiseer(bestand);
    for (const ClsMateriaalRecord& record : records)
        if (!nieuw.voegNieuwRecordToeAanHetEindeVanHetDatabestand(record, true))
            throw Exception(u"Kan record niet toevoegen aan "_s + weergavenaam);
    nieuw.bewaar();
    // Checks on disk that all has been written: three records must give the file header plus three
    // times the record length.
    if (Bestandssysteem::grootte(bestand) !=
        qint64(sizeof(ClsBestandHeader)) + qint64(records.size()) * nieuw.recordlengte())
        throw Exception(u"Kan record niet toevoegen aan "_s + weergavenaam);
    schrijfLog(u"Materiaal: einde conversie"_s);
    if (venster)
        venster->bestandGereed();
}

// Works as for the media themselves: read everything, delete the old file, write the new one under
// its name.
void ClsConversieNaar8::converteerMateriaalkoppelingen()
{
    using Oud = ClsMateriaalJoinRecordVersie72;
    beginBestand(u"Materiaalkoppeling: begin conversie"_s, u"materiaalkoppeling"_s);
    const QString weergavenaam = vertaald(u"Materiaalkoppelingen"_s),
                  bestand = NsBestand::deelbestand(werkpad, kbMateriaalKoppelingen);
    ClsBestandMetIndexrecords<Oud> oud(weergavenaam, kbMateriaalKoppelingen, Oud::vergelijk, Oud::vergelijk,
                                       ClsBestandbasis::opSchijf);
    oud.initialiseer(bestand);
    if (!oud.leesIndexbestand())
        throw Exception(u"Kan informatie van bestand "_s + weergavenaam + u" niet lezen"_s);
    std::vector<ClsMateriaalJoinRecord> koppelingen;
    for (std::uint32_t i = 0, aantal = oud.aantal(); i < aantal; ++i) {
        // Each link stands there twice; adding one half adds the other.
        if (const Oud& k = oud[i]; k.soort1 < k.soort2 && k.id1 && k.soort1 && k.id2 && k.soort2)
            koppelingen.push_back(naarVersie8(k));
        if (venster)
            venster->toonVoortgang(int(i + 1), int(aantal));
    }
    verwijderOud(oud);

    ClsBestandMetJoinrecords<ClsMateriaalJoinRecord> nieuw(weergavenaam, kbMateriaalKoppelingen,
                                                           ClsBestandbasis::inGeheugen);
    nieuw.initialiseer(bestand);
    nieuw.voegMeerdereToe(koppelingen);
    // Both halves must be there: five links give a count of ten, and any other count stops the
    // conversion before the index is saved.
    if (nieuw.aantal() != 2 * koppelingen.size() || !nieuw.bewaarIndexbestand(true))
        throw Exception(metReden(u"Kan record niet toevoegen aan "_s + weergavenaam, nieuw.schrijffout()));
    if (venster)
        venster->bestandGereed();
}
