/*
 * Carries a tree from its work folder into one tree file and back. Packing writes all parts to a
 * temporary file beside the target, checks the sizes, brings it to disk and only then lets it take
 * the target's place. Unpacking reads the stream once from front to back, each part's name and
 * lengths telling where the next one starts, and brings the files to disk at the end. Checksums
 * gathered while copying in go last into the tree file and are compared with what comes out. A
 * failed packing step travels as InpakkenMislukt up to pakStamboomIn; a failed unpacking step
 * comes back as false with a reason.
 */
#include "nsInpakken.h"
#include "clsDatabaseHeader.h"
#include "clsKwistelVersie.h"
#include "nsDeelbestanden.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
#include "platform/nsTekst.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "services/voortgang.h"
#include "storage/keursommen.h"
#include <QtEndian>
#include <vector>
#include <zlib.h>

// A tree file: the tree record, then for each file a 32-bit length of its name in characters, the name in UTF-16 (in
// old trees single bytes), a 32-bit length of its content in bytes, and the content. In a name "file" stands for the
// tree.

namespace
{
const QString plaatshouder = QStringLiteral("file");

// Stays empty until zetInpakvenster is called; a run then simply works without a window.
NsBestand::Inpakvenster inpakvenster;

// The window of one run, when there is one.
class Voortgang
{
public:
    // Both an empty maker and a maker that answers null leave `venster` null, so stap() tests it
    // at each call.
    explicit Voortgang(const QString& titel) : venster(inpakvenster ? inpakvenster(titel) : nullptr)
    {
        if (venster)
            venster->zetMaximum(41);
    }
    void stap()
    {
        if (venster)
            venster->stap();
    }

private:
    std::unique_ptr<IVoortgang> venster;
};

// Case doesn't matter and only the first occurrence goes: with tree name "Test", "testx.kwr"
// becomes "filex.kwr". An empty `zoek` would be found at 0 and put the replacement in front, so it
// counts as not found.
QString vervangEerste(QString tekst, const QString& zoek, const QString& vervanging)
{
    const qsizetype plaats = zoek.isEmpty() ? -1 : tekst.indexOf(zoek, 0, Qt::CaseInsensitive);
    return plaats < 0 ? tekst : tekst.replace(plaats, zoek.size(), vervanging);
}

// Uitpakker::verslag and NsBestand::vingerafdruk both end here, because their answers are compared
// as plain bytes: the size in decimal, a space, the sum in hexadecimal. Size 4096 with sum 255
// gives "4096 ff".
QByteArray alsVingerafdruk(qint64 grootte, quint64 som)
{
    return QByteArray::number(grootte) + ' ' + QByteArray::number(som, 16);
}

// ---- packing

// The step that failed, as the user reads it.
struct InpakkenMislukt {
    // Translated already, with the path or the reason behind it.
    QString melding;
};

// Only the fixed text goes through the translator; `waarbij` holds paths and system messages and
// is put behind the translation.
[[noreturn]] void mislukt(const QString& melding, const QString& waarbij = {})
{
    throw InpakkenMislukt{ClsVertaler::vertaal(QStringLiteral("Stamboombestand bewaren: [FOUT] ") + melding) + waarbij};
}

// Turns an Exception from `werk` into an InpakkenMislukt that carries a text for the user, and
// puts the step number in the diagnosis. Other kinds of exception pass through, up to the last
// catch in pakStamboomIn.
template <typename Werk> void bewaakteStap(int nummer, const QString& melding, const QString& waarbij, Werk&& werk)
{
    try {
        werk();
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("TDlgSave::deelbestandenInpakken (%1)").arg(nummer), e);
        mislukt(melding, waarbij + QStringLiteral(" (%1)").arg(e.Message));
    }
}

// Numbers lie little-endian in the tree file on every machine; Uitpakker::leesGetal turns them
// back.
void schrijfGetal(Stroom& naar, quint32 getal)
{
    getal = qToLittleEndian(getal);
    naar.schrijfPrecies(&getal, sizeof getal);
}

// Sums exactly the bytes that it writes, so the checksum needs no second reading. Memory stays at
// 1 MiB however large the file is; an empty file skips the loop and gives an empty Keursom.
Keursom kopieer(Bestandsstroom& bron, Bestandsstroom& naar)
{
    Keursom uit;
    QByteArray blok(std::min<qint64>(bron.grootte(), 1 << 20), Qt::Uninitialized);
    for (qint64 rest = bron.grootte(), n; rest > 0; rest -= n) {
        n = std::min<qint64>(rest, blok.size());
        bron.leesPrecies(blok.data(), n);
        naar.schrijfPrecies(blok.constData(), n);
        uit.voegToe(blok.constData(), n);
    }
    return uit;
}

// Answers how many bytes came in front of the content.
qint64 pakBestandIn(Bestandsstroom& naar, const KwistelbestandInformatie& deel, const QString& opgeslagen,
                    Keursommen& sommen)
{
    // Declared outside the step, because the later steps read from it.
    std::unique_ptr<Bestandsstroom> bron;
    bewaakteStap(3, QStringLiteral("Kan bestand niet openen "), deel.pad,
                 [&] { bron = std::make_unique<Bestandsstroom>(deel.pad, Bestandsstroom::lezen); });

    Logboek::schrijfUitgebreid(
        QStringLiteral("Lengte bestandsnaam%1 schrijven (%2)").arg(opgeslagen).arg(opgeslagen.size()));
    bewaakteStap(4, QStringLiteral("Kan lengte bestandsnaam niet naar tijdelijk bestand schrijven "), opgeslagen,
                 [&] { schrijfGetal(naar, quint32(opgeslagen.size())); });
    Logboek::schrijfUitgebreid(QStringLiteral("Bestandsnaam %1 schrijven").arg(opgeslagen));
    // The length before it counts characters, while here the bytes are counted, two for each.
    bewaakteStap(5, QStringLiteral("Kan bestandsnaam niet naar tijdelijk bestand schrijven "), opgeslagen,
                 [&] { naar.schrijfPrecies(opgeslagen.utf16(), opgeslagen.size() * 2); });

    // Goes in front of the content, so it must be known before the copying starts; the last step
    // checks that it came true.
    const auto lengte = quint32(bron->grootte());
    Logboek::schrijfUitgebreid(QStringLiteral("Lengte bestand %1 schrijven (%2)").arg(opgeslagen).arg(lengte));
    bewaakteStap(6, QStringLiteral("Kan lengte bestand niet naar tijdelijk bestand schrijven "), opgeslagen,
                 [&] { schrijfGetal(naar, lengte); });
    Logboek::schrijfUitgebreid(QStringLiteral("Bestand %1 schrijven").arg(opgeslagen));
    bewaakteStap(7, QStringLiteral("Kan inhoud bestand niet naar tijdelijk bestand schrijven "), opgeslagen, [&] {
        const Keursom keursom = kopieer(*bron, naar);
        // Two comparisons: the bytes copied against the length already written, and that length
        // against what the open tree expects. A record file of 1200 bytes where the tree expects
        // 1260 stops the packing here, and the old tree file stays.
        if (keursom.grootte != lengte || lengte != deel.grootte)
            throw Exception(QStringLiteral("Schrijffout"));
        if (const auto soort = NsBestand::gekeurdDeel(opgeslagen))
            sommen[*soort] = keursom;
    });
    // A name of 10 characters gives 4 + 20 + 4 = 28. The caller adds the content itself, from the
    // size that the tree expects.
    return 4 + opgeslagen.size() * 2 + 4;
}

// Laid out like any other part, so that a reader can step over it by its lengths. Unlike
// pakBestandIn it answers the size of the whole part, content included, since no expected size for
// it exists elsewhere.
qint64 pakKeursommenIn(Bestandsstroom& naar, const Keursommen& sommen)
{
    const qint64 begin = naar.positie();
    const QByteArray bytes = NsBestand::alsBytes(sommen);
    bewaakteStap(7, QStringLiteral("Kan inhoud bestand niet naar tijdelijk bestand schrijven "), NsBestand::keursomnaam,
                 [&] {
                     schrijfGetal(naar, quint32(NsBestand::keursomnaam.size()));
                     naar.schrijfPrecies(NsBestand::keursomnaam.utf16(), NsBestand::keursomnaam.size() * 2);
                     schrijfGetal(naar, quint32(bytes.size()));
                     naar.schrijfPrecies(bytes.constData(), bytes.size());
                 });
    return naar.positie() - begin;
}

// A family's history stays as private as its owner made it.
std::unique_ptr<Bestandsstroom> maakTijdelijk(const QString& tijdelijk, const QString& doel)
{
    // The file has to exist before it can take over the rights of `doel`, so the stream is made
    // first.
    auto stroom = std::make_unique<Bestandsstroom>(tijdelijk, Bestandsstroom::eigen);
    if (Bestandssysteem::kopieerRechten(doel, tijdelijk))
        NsBestand::zetBestandsattribuut(tijdelijk, Bestandssysteem::normaal);
    return stroom;
}

// Writes the tree record, the files in the order of geefDeelbestanden and then the checksums.
// Returning means that the file is complete and closed, since the stream is local.
// geefDeelbestanden stands outside the guarded steps: an unreadable INI file leaves as an ordinary
// exception, not as InpakkenMislukt.
void deelbestandenInpakken(const NsBestand::Inpakgegevens& stamboom, const QString& bron, const QString& naam,
                           const QString& doel, const QString& tijdelijk, Voortgang& voortgang)
{
    std::unique_ptr<Bestandsstroom> naar;
    bewaakteStap(1, QStringLiteral("Kan attribuut van _tmp bestand niet aanpassen "), tijdelijk,
                 [&] { naar = maakTijdelijk(tijdelijk, doel); });

    // `record` is a reference, so this changes the record of the open tree itself, although
    // `stamboom` is const. It has to happen before the record is written below.
    stamboom.record.magic = ClsDatabaseHeader::magicHuidig;
    stamboom.record.programmaversie = ClsKwistelVersie::vanProgramma().alsGetal();
    stamboom.record.persoonsaantal = stamboom.aantalPersonen;
    Logboek::schrijfUitgebreid(QStringLiteral("Stamboomrecord schrijven"));
    bewaakteStap(2, QStringLiteral("Kan stamboomrecord niet naar tijdelijk bestand schrijven"), {},
                 [&] { naar->schrijfPrecies(&stamboom.record, sizeof stamboom.record); });
    voortgang.stap();

    // Whatever was copied must add up to what the open tree says it holds.
    qint64 verwacht = sizeof stamboom.record;
    Keursommen sommen;
    // A copy of each entry, because the INI file may be exchanged for another one below.
    for (KwistelbestandInformatie deel : NsBestand::geefDeelbestanden(bron, naam, stamboom.grootteVan)) {
        // Taken from the path in the work folder, before `deel` can change: an INI file from
        // elsewhere is still stored under the tree's own INI name.
        const QString opgeslagen = vervangEerste(NsBestand::bestandsnaamUitPad(deel.pad), naam, plaatshouder);
        if (!stamboom.eigenschappen.isEmpty() && deel.pad.endsWith(u".ini"))
            deel = {stamboom.eigenschappen, std::uint32_t(NsBestand::bestandsgrootte(stamboom.eigenschappen))};
        // Counts the expected size and not the copied one; pakBestandIn has raised already when
        // they differ.
        verwacht += pakBestandIn(*naar, deel, opgeslagen, sommen) + deel.grootte;
        voortgang.stap();
    }
    if (stamboom.metKeursommen)
        verwacht += pakKeursommenIn(*naar, sommen);
    // Must come before the renaming in pakStamboomIn, or a power cut could leave the new name on
    // content that never reached the disk.
    try {
        naar->naarSchijf();
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("TDlgSave::deelbestandenInpakken"), e);
        mislukt(QStringLiteral("Niet alle data is weggeschreven."), QStringLiteral(" (%1)").arg(e.Message));
    }
    if (naar->grootte() != verwacht)
        mislukt(QStringLiteral("Niet alle data is weggeschreven."));
}

// Each way in which pakStamboomIn answers false passes here, which keeps the promise that the user
// has been told.
void inpakkenMislukt(const QString& melding)
{
    Logboek::schrijfLogregel(melding);
    toonFout(melding);
}

// ---- unpacking

// One file of the tree file. Everything in it may have been made up by somebody else.
class Uitpakker
{
public:
    // `doel` gets its closing separator here, so that a name can be put straight behind it. `bron`
    // is only referred to and must outlive this object.
    Uitpakker(Stroom& bron, bool utf16Namen, const QString& naam, const QString& doel)
        : bron(bron), utf16Namen(utf16Namen), stamboomnaam(naam), doel(NsBestand::metScheider(doel))
    {
    }

    // `naamlengte` has been read already.
    bool pakBestandUit(quint32 naamlengte);
    // Until then a power cut could leave files that look complete and are empty.
    bool legVast();
    NsBestand::Uitpakverslag verslag() const;
    const QString& reden() const { return fout; }

private:
    void maakBestand(quint32 naamlengte);
    void vulBestand();
    void leesKeursommen();
    void leesPrecies(void* doel, qint64 aantal);
    QString leesNaam(quint32 lengte);
    quint32 leesGetal();
    bool meld(int stap, const Exception& e, const QString& wat);
    QString fout;

    Stroom& bron;
    const bool utf16Namen;
    const QString stamboomnaam, doel;
    QString bestandsnaam; // of the present file, or of the one before
    quint32 lengte = 0;
    // The streams stay open until this object goes, because legVast still has to bring them to
    // disk.
    std::vector<std::unique_ptr<Bestandsstroom>> gemaakt;
    std::optional<eKwistelbestand> soort; // of the present file, when it has a checksum
    Keursommen verwacht, gevonden;
    Keursom inhoud, geheel; // of the present file, and of all that was read
};

// What is read here also counts for the fingerprint. The length of a name and the content of a
// file come in by other ways, and pakBestandUit adds those itself.
void Uitpakker::leesPrecies(void* doel, qint64 aantal)
{
    if (bron.lees(doel, aantal) != aantal)
        throw Exception(QStringLiteral("Leesfout"));
    geheel.voegToe(static_cast<const char*>(doel), aantal);
}

quint32 Uitpakker::leesGetal()
{
    quint32 getal = 0;
    leesPrecies(&getal, sizeof getal);
    return qFromLittleEndian(getal);
}

// The limit is tested before the memory is asked for: a made-up length never costs more than 518
// bytes, and doubling it cannot overflow.
QString Uitpakker::leesNaam(quint32 aantal)
{
    if (aantal > NsBestand::langsteNaam)
        throw Exception(QStringLiteral("Leesfout"));
    QByteArray bytes(utf16Namen ? aantal * 2 : aantal, Qt::Uninitialized);
    leesPrecies(bytes.data(), bytes.size());
    return utf16Namen ? QString(reinterpret_cast<const QChar*>(bytes.constData()), aantal) : NsTekst::vanAnsi(bytes);
}

// Reads the name and the length of the content and opens the file that vulBestand fills. The tests
// look at the name after the replacement, since that is what gets joined to the folder: for the
// tree "Test", "filex.kwr" is tested as "Testx.kwr".
void Uitpakker::maakBestand(quint32 naamlengte)
{
    const QString opgeslagen = leesNaam(naamlengte);
    Logboek::schrijfUitgebreid(QStringLiteral("Bestandsnaam uitgepakt (%1)").arg(opgeslagen));
    bestandsnaam = vervangEerste(opgeslagen, plaatshouder, stamboomnaam);
    Logboek::schrijfUitgebreid(QStringLiteral("Bestandsnaam bepaald (%1)").arg(bestandsnaam));
    // A bare name: nothing may come outside the folder.
    if (bestandsnaam.isEmpty() || bestandsnaam == u"." || bestandsnaam == u".." || bestandsnaam.contains(u'/') ||
        bestandsnaam.contains(u'\\') || bestandsnaam.contains(u':') || bestandsnaam.contains(QChar(0)))
        throw Exception(QStringLiteral("Ongeldige bestandsnaam"));
    lengte = leesGetal();
    Logboek::schrijfUitgebreid(QStringLiteral("Lengte bestand uitgepakt (%1)").arg(lengte));
    // Compared as stored; in `bestandsnaam` "file" has made way for the tree's name. `soort` stays
    // empty on this path, so the checksums are not counted as a record file.
    if (opgeslagen == NsBestand::keursomnaam)
        return leesKeursommen();
    soort = NsBestand::gekeurdDeel(opgeslagen);
    const QString pad = doel + bestandsnaam;
    // A file left by an earlier unpacking is read-only, as pakBestandUit makes it, and would
    // refuse to be made anew.
    NsBestand::zetBestandsattribuut(pad, Bestandssysteem::normaal);
    gemaakt.push_back(std::make_unique<Bestandsstroom>(pad, Bestandsstroom::maken));
    Logboek::schrijfUitgebreid(QStringLiteral("Bestand %1 gemaakt").arg(pad));
}

// Copies `lengte` bytes into the file that maakBestand opened last, so it may only run after a
// part that really made one.
void Uitpakker::vulBestand()
{
    // The block follows the stated length only up to 1 MiB. A part that claims 4 GB in a short
    // tree file takes no more memory than that and ends in "Leesfout".
    QByteArray blok(std::min<qint64>(lengte, 1 << 20), Qt::Uninitialized);
    for (qint64 rest = lengte; rest > 0;) {
        // May give less than was asked; the loop goes on with the rest.
        const qint64 n = bron.lees(blok.data(), std::min<qint64>(rest, blok.size()));
        gemaakt.back()->schrijfPrecies(blok.constData(), n);
        // The source ended before the stated length. Without this `rest` would never fall and the
        // loop would not end.
        if (n == 0)
            throw Exception(QStringLiteral("Leesfout"));
        inhoud.voegToe(blok.constData(), n);
        rest -= n;
    }
    Logboek::schrijfUitgebreid(QStringLiteral("Bestand %1 uitgepakt").arg(bestandsnaam));
}

// They are for this moment only, and no file in the work folder.
void Uitpakker::leesKeursommen()
{
    // Unlike a record file, the checksums are read in one piece, so their stated length is limited
    // before memory is taken.
    constexpr quint32 langste = 1 << 16;
    if (lengte > langste)
        throw Exception(QStringLiteral("Leesfout"));
    QByteArray bytes(lengte, Qt::Uninitialized);
    leesPrecies(bytes.data(), bytes.size());
    verwacht = NsBestand::keursommenUit(bytes);
    // The content has been read. With a length left, pakBestandUit would call vulBestand, which
    // would write the next bytes of the source into the previous file.
    lengte = 0;
}

// Makes sense only after the last part, since the checksums come at the end. Damaged is a file
// whose sum differs from the stated one, or for which a sum is stated but no file came.
NsBestand::Uitpakverslag Uitpakker::verslag() const
{
    NsBestand::Uitpakverslag uit;
    // The tree record counts for the size but not for the sum, just as in vingerafdruk; otherwise
    // the same file would get two different fingerprints.
    uit.vingerafdruk = alsVingerafdruk(sizeof(ClsDatabaseHeader) + geheel.grootte, geheel.som);
    uit.gekeurd = !verwacht.empty();
    for (const auto& [bestand, keursom] : verwacht)
        if (const auto dit = gevonden.find(bestand); dit == gevonden.end() || dit->second != keursom)
            uit.beschadigd.insert(bestand);
    // Needs no checksums: a kind of record file that didn't come out counts as damaged in older
    // tree files too.
    for (const Bestandsoort& deel : bestandsoorten)
        if (!gevonden.contains(deel.soort))
            uit.beschadigd.insert(deel.soort);
    return uit;
}

// Keeps the reason for reden() and always answers false, so that a caller can return it at once.
bool Uitpakker::meld(int stap, const Exception& e, const QString& wat)
{
    fout = e.Message;
    Diagnose::uitzondering(QStringLiteral("TDlgSave::deelbestandenUitpakken (%1)").arg(stap), e);
    Logboek::schrijfLogregel(
        QStringLiteral("Stamboombestand openen: [FOUT] Kan bestand [%1] %2").arg(bestandsnaam, wat));
    return false;
}

// Handles one part, from its name to its checksum. The present file's fields are cleared first, or
// the sum of the file before would run on into this one. Errors in making and in filling are
// caught apart, so that the log can tell which it was.
bool Uitpakker::pakBestandUit(quint32 naamlengte)
{
    Logboek::schrijfUitgebreid(QStringLiteral("Lengte bestandsnaam uitgepakt (%1)").arg(naamlengte));
    // The caller has turned the number into the machine's order; the fingerprint needs the bytes
    // as they lie in the file.
    const quint32 gelezen = qToLittleEndian(naamlengte);
    geheel.voegToe(reinterpret_cast<const char*>(&gelezen), sizeof gelezen);
    inhoud = {};
    soort.reset();
    try {
        maakBestand(naamlengte);
    } catch (const Exception& e) {
        return meld(2, e, QStringLiteral("niet aanmaken"));
    }
    try {
        if (lengte > 0)
            vulBestand();
    } catch (const Exception& e) {
        return meld(3, e, QStringLiteral("niet wegschrijven"));
    }
    // Joins the finished sum of the content to the whole, so that its bytes aren't summed twice.
    // The order counts: name length, name and content length are in it already, as in the file.
    geheel.voegToe(inhoud);
    // Reached only when all of the content came in; a file that broke off gets no place among
    // those found.
    if (soort)
        gevonden[*soort] = inhoud;
    NsBestand::zetBestandsattribuut(doel + bestandsnaam, Bestandssysteem::alleenLezen);
    return true;
}

// Two rounds: the writing is begun for all files before the first one is finished, so that they
// don't wait for each other one by one.
bool Uitpakker::legVast()
{
    try {
        for (const auto& bestand : gemaakt)
            bestand->beginNaarSchijf();
        for (const auto& bestand : gemaakt)
            bestand->naarSchijf();
        return true;
    } catch (const Exception& e) {
        return meld(3, e, QStringLiteral("niet wegschrijven"));
    }
}

// Reads the record and then part after part until the source ends. There is no count of parts in
// the file, so true says only that each part present was whole. A file that stops neatly after ten
// parts also gives true; the missing record files are then in `beschadigd`.
bool deelbestandenUitpakken(ClsDatabaseHeader& record, Stroom& bron, const QString& naam, const QString& doel,
                            Voortgang& voortgang, NsBestand::Uitpakverslag* verslag)
{
    Logboek::schrijfUitgebreid(QStringLiteral("Stamboomrecord lezen"));
    bron.lees(&record, sizeof record);
    voortgang.stap();

    // The magic of the record just read decides whether names are UTF-16 or single bytes, so the
    // record must come first.
    Uitpakker uitpakker(bron, record.magic >= ClsDatabaseHeader::magicUtf16Namen, naam, doel);
    const auto mislukt = [&] {
        if (verslag)
            verslag->fout = uitpakker.reden();
        return false;
    };
    for (;;) {
        quint32 naamlengte = 0;
        const qint64 gelezen = bron.lees(&naamlengte, sizeof naamlengte);
        // Nothing left exactly where a part would begin: the normal end. One to three bytes mean
        // that the file broke off inside a length, and that raises below.
        if (gelezen == 0) {
            if (verslag)
                *verslag = uitpakker.verslag();
            // The report was filled just before; when legVast fails, mislukt adds the reason to
            // it.
            return uitpakker.legVast() || mislukt();
        }
        if (gelezen != sizeof naamlengte)
            throw Exception(QStringLiteral("Leesfout"));
        if (!uitpakker.pakBestandUit(qFromLittleEndian(naamlengte)))
            return mislukt();
        voortgang.stap();
    }
}
} // namespace

void NsBestand::zetInpakvenster(Inpakvenster maker)
{
    inpakvenster = std::move(maker);
}

bool NsBestand::pakStamboomIn(const Inpakgegevens& stamboom, const QString& bron, const QString& naam,
                              const QString& doel)
{
    Logboek::schrijfUitgebreid(naam + QStringLiteral(".kwsb inpakken"));
    if (!magWijzigen()) {
        // The record files don't tell their sizes now, and what is in memory could not be saved.
        inpakkenMislukt(ClsVertaler::vertaal(
            QStringLiteral("De stamboom kan niet worden bewaard zolang de alleen-lezen-modus aan staat.")));
        return false;
    }
    // A link to a tree file stays a link, and the new file must lie on the same disk as the old one.
    const QString echt = Bestandssysteem::bestaat(doel) ? Bestandssysteem::canoniek(doel) : doel;
    const QString tijdelijk = echt + QStringLiteral("_tmp");
    {
        // The block ends the window before `voorVervangen` runs and the files change places.
        Voortgang voortgang(naam + QStringLiteral(".kwsb ") + ClsVertaler::vertaal(QStringLiteral("inpakken")));
        try {
            deelbestandenInpakken(stamboom, bron, naam, echt, tijdelijk, voortgang);
        } catch (const InpakkenMislukt& e) {
            // `doel` hasn't been touched yet, so removing the half-made copy restores everything
            // on disk.
            verwijderBestand(tijdelijk);
            inpakkenMislukt(e.melding);
            return false;
        } catch (...) {
            // For errors that are no failed step, such as an unreadable INI file: the copy goes as
            // well, but the caller gets the exception.
            verwijderBestand(tijdelijk);
            throw;
        }
    }
    if (stamboom.voorVervangen)
        stamboom.voorVervangen(tijdelijk);
    // The old tree file may be read-only, which could keep it from being replaced.
    zetBestandsattribuut(echt, Bestandssysteem::normaal);
    if (!Bestandssysteem::vervangDoor(echt, tijdelijk)) {
        const QString waarbij = metReden(tijdelijk);
        // The new copy is complete: it stays beside the old one.
        inpakkenMislukt(ClsVertaler::vertaal(
                            QStringLiteral("Stamboombestand bewaren: [FOUT] Kan tijdelijk bestand niet hernoemen ")) +
                        waarbij);
        return false;
    }
    // Read-only marks a work file without unsaved changes, as after unpacking. It is set only now
    // that the new file is in place, so a failed save keeps the marks.
    if (stamboom.isEigenBestand)
        zetAttribuutRecursief(bron, Bestandssysteem::alleenLezen);
    Logboek::schrijfLogregel(QStringLiteral("Stamboombestand bewaard."));
    return true;
}

// Only a failure to open is caught here; a tree file that breaks off inside a length raises
// through to the caller.
bool NsBestand::pakStamboomUit(ClsDatabaseHeader& record, const QString& bron, const QString& naam, const QString& doel,
                               Uitpakverslag* verslag)
{
    Logboek::schrijfUitgebreid(bron + QStringLiteral(" uitpakken"));
    std::unique_ptr<Bestandsstroom> stroom;
    try {
        stroom = std::make_unique<Bestandsstroom>(bron, Bestandsstroom::lezen);
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("TDlgSave::deelbestandenUitpakken (1)"), e);
        if (verslag)
            verslag->fout = e.Message;
        return false;
    }
    Voortgang voortgang(naam + extensieUitPad(bron) + u' ' + ClsVertaler::vertaal(QStringLiteral("uitpakken")));
    const bool gelukt = deelbestandenUitpakken(record, *stroom, naam, doel, voortgang, verslag);
    Logboek::schrijfUitgebreid(gelukt ? QStringLiteral("Stamboom uitgepakt")
                                      : QStringLiteral("Stamboom niet correct uitgepakt"));
    return gelukt;
}

// Wants the name as stored, not as it is in the work folder, and compares exactly, capitals
// included. The INI file and the checksums give nothing.
std::optional<eKwistelbestand> NsBestand::soortVanOpgeslagenNaam(const QString& naam)
{
    for (const Bestandsoort& soort : bestandsoorten)
        if (naam == plaatshouder + QStringView(soort.achtervoegsel).toString() + QStringLiteral(".kwr"))
            return soort.soort;
    return {};
}

// First walks over the lengths alone to see whether the parts fill the file exactly, and only then
// reads everything for the sum. An error on the way also gives an empty answer.
QByteArray NsBestand::vingerafdruk(const QString& pad)
{
    try {
        Bestandsstroom bron(pad, Bestandsstroom::lezen);
        const qint64 grootte = bron.grootte();
        qint64 plaats = sizeof(ClsDatabaseHeader);
        std::size_t delen = 0;
        for (; plaats < grootte; ++delen)
            for (const int breedte : {2, 1}) { // over the name, and over the content
                quint32 lengte = 0;
                bron.zoek(plaats);
                bron.leesPrecies(&lengte, sizeof lengte);
                plaats += qint64(sizeof lengte) + qint64(qFromLittleEndian(lengte)) * breedte;
            }
        // A walk that ends past the file has met a wrong length. There must be more parts than
        // kinds of record files, because the INI file is there too.
        if (plaats != grootte || delen <= bestandsoorten.size())
            return {};
        QByteArray blok(1 << 18, Qt::Uninitialized);
        uLong som = 0;
        // Back to just behind the tree record, which stays out of the sum because it changes at
        // every close.
        bron.zoek(sizeof(ClsDatabaseHeader));
        for (qint64 n; (n = bron.lees(blok.data(), blok.size())) > 0;)
            som = ::crc32(som, reinterpret_cast<const Bytef*>(blok.constData()), uInt(n));
        return alsVingerafdruk(grootte, som);
    } catch (const Exception&) {
        return {};
    }
}
