/*
 * Works on paths as text and on the files behind them: splitting and joining names, copying,
 * deleting and setting attributes, testing names and file types, and wording the message for a
 * file that won't open. The functions that split a path accept both "/" and "\" and rest on
 * beginNaam, which finds where the file name starts. Disk work goes mainly through Bestandssysteem
 * and Bestandsstroom. Whole folders are handled by functions that call themselves for what lies
 * inside and stop as soon as the outcome is known.
 */
#include "nsBestand.h"
#include "clsVertaler.h"
#include "logboek.h"
#include "nsKwistel.h"
#include "nsStringtool.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/metreden.h"
#include "platform/nsTekst.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include <QDir>
#include <algorithm>
#include <cerrno>
#include <cstring>

namespace
{
using Bestandssysteem::Ingang;

bool isScheider(QChar c)
{
    return c == u'/' || c == u'\\';
}

bool heeftSchijfletter(QStringView pad) // a picture may be called "B: oma.jpg"
{
    // Behind the colon must come a separator or nothing: "C:" and "C:/x" have a drive letter, "B:
    // oma.jpg" and "C:x" haven't.
    return pad.size() >= 2 && pad[1] == u':' && (pad.size() == 2 || isScheider(pad[2])) &&
           NsTekst::hoofdletter(pad[0].unicode()) >= u'A' && NsTekst::hoofdletter(pad[0].unicode()) <= u'Z';
}

// The index just behind the last separator or the drive.
qsizetype beginNaam(QStringView pad)
{
    // Searched from the end: "/a/b.jpg" gives 3, a bare "C:" gives 2 and "b.jpg" gives 0.
    for (qsizetype i = pad.size(); i > 0; --i)
        if (isScheider(pad[i - 1]))
            return i;
    return heeftSchijfletter(pad) ? 2 : 0;
}

QChar scheiderVan(const QString& pad)
{
    // A backslash only when the path has no other kind; a mixed path, or one without separators,
    // gets "/".
    return pad.contains(u'\\') && !pad.contains(u'/') ? u'\\' : u'/';
}

QString in(const QString& map, const QString& naam)
{
    return NsBestand::metScheider(map) + naam;
}

// The length of "C:" or "\\server\share" at the start of a path.
qsizetype schijfdeel(QStringView pad)
{
    if (heeftSchijfletter(pad))
        return 2;
    if (!pad.startsWith(u"\\\\"))
        return 0;
    const qsizetype map = pad.indexOf(u'\\', 2);
    const qsizetype einde = map < 0 ? -1 : pad.indexOf(u'\\', map + 1);
    // In "\\server\share\x" the separator behind the share is at 14, the length wanted. Without
    // one the whole path is returned as the drive part.
    return einde < 0 ? pad.size() : einde;
}

QString attribuutnamen(unsigned attributen)
{
    static constexpr struct {
        unsigned bit;
        const char* naam;
    } namen[] = {{0x80, "lezen-schrijven "}, {0x01, "alleen-lezen "}, {0x20, "archief "},   {0x02, "verborgen "},
                 {0x1000, "offline "},       {0x04, "system "},       {0x100, "tijdelijk "}};
    QString uit;
    for (const auto& rij : namen)
        if (attributen & rij.bit)
            uit += QLatin1String(rij.naam);
    return uit;
}
} // namespace

bool NsBestand::verwijderBestand(const QString& pad)
{
    const bool gelukt = Bestandssysteem::verwijder(pad);
    const int fout = errno; // for the caller
    Logboek::schrijfUitgebreid(
        gelukt ? QStringLiteral("Verwijder bestand ") + pad
               : metReden(QStringLiteral("FOUT: Verwijderen bestand %1 is niet gelukt").arg(pad), fout));
    // Logging may do work that changes errno, so the value left by the deletion is put back last.
    errno = fout;
    return gelukt;
}

bool NsBestand::zetBestandsattribuut(const QString& pad, unsigned attributen)
{
    if (uitgebreidLoggen && Bestandssysteem::attributen(pad) == Bestandssysteem::ontbreekt)
        return true; // nothing to tell
    const bool gelukt = Bestandssysteem::zetAttributen(pad, attributen);
    const int foutnummer = errno;
    if (uitgebreidLoggen) {
        const QString regel =
            QStringLiteral("Zet attribuut ") + pad + QStringLiteral(" op ") + attribuutnamen(attributen);
        Logboek::schrijfUitgebreid(
            gelukt ? regel : QStringLiteral("FOUT: ") + regel + QStringLiteral(" is niet gelukt (%1)").arg(foutnummer));
    }
    return gelukt;
}

bool NsBestand::kopieerBestand(const QString& bron, const QString& doel, bool nietOverschrijven)
{
    // A read-only target could refuse the copy. The result is ignored, since there may be no
    // target yet.
    zetBestandsattribuut(doel, Bestandssysteem::normaal);
    return Bestandssysteem::kopieer(bron, doel, nietOverschrijven);
}

bool NsBestand::hernoemBestand(const QString& oud, const QString& nieuw)
{
    return Bestandssysteem::hernoem(oud, nieuw);
}

std::int64_t NsBestand::bestandsgrootte(const QString& pad)
{
    return Bestandssysteem::bestaat(pad) ? Bestandsstroom(pad, Bestandsstroom::lezen).grootte() : 0;
}

std::int64_t NsBestand::vrijeSchijfruimte(const QString& pad)
{
    return pad.isEmpty() ? -1 : buitenwereld().vrijeRuimte(pad);
}

bool NsBestand::bestandInGebruik(const QString& pad)
{
    return Bestandssysteem::inGebruik(pad);
}

QString NsBestand::naarBackslash(const QString& pad)
{
    return QString(pad).replace(u'/', u'\\');
}
QString NsBestand::bestandsnaamUitPad(const QString& pad)
{
    return pad.mid(beginNaam(pad));
}
QString NsBestand::mapUitPad(const QString& pad)
{
    return pad.left(beginNaam(pad));
}

QString NsBestand::extensieUitPad(const QString& pad)
{
    const qsizetype punt = pad.lastIndexOf(u'.');
    // The dot must lie in the file name itself: "/a.b/c" has no extension. The dot is part of the
    // result, and a name like ".x" is all extension.
    return punt >= beginNaam(pad) ? pad.mid(punt) : QString();
}

QString NsBestand::zonderExtensie(const QString& text)
{
    const qsizetype punt = text.lastIndexOf(u'.');
    return punt < 0 || punt == text.size() - 1 ? text : text.left(punt);
}

QString NsBestand::bovenliggendeMap(const QString& pad)
{
    QStringView rest(pad);
    // Without this "/a/b/" would give itself back; now it gives "/a/". For "/", "C:\" and a bare
    // name the result is empty.
    if (!rest.isEmpty() && isScheider(rest.back()))
        rest.chop(1);
    const qsizetype begin = beginNaam(rest);
    return begin > 0 && isScheider(rest[begin - 1]) ? rest.left(begin).toString() : QString();
}

QString NsBestand::volledigPad(const QString& pad)
{
    if (heeftSchijfletter(pad) || (!pad.isEmpty() && isScheider(pad[0])))
        return pad;
    return in(QDir::currentPath(), pad);
}

QString NsBestand::metScheider(const QString& map)
{
    // An empty folder stays empty; a separator would turn it into the root.
    return map.isEmpty() || isScheider(map.back()) ? map : map + scheiderVan(map);
}

QString NsBestand::zonderScheider(const QString& map)
{
    // "/" and "C:\" would mean something else without their separator, so they keep it.
    const bool isWortel = map.size() == 1 || (map.size() == 3 && heeftSchijfletter(map));
    return !map.isEmpty() && isScheider(map.back()) && !isWortel ? map.chopped(1) : map;
}

QString NsBestand::vrijeNaam(const QString& pad)
{
    const QString extensie = extensieUitPad(pad), begin = pad.chopped(extensie.size());
    QString uit = pad;
    // "foto.jpg" becomes "foto_2.jpg", then "foto_3.jpg", until the name is free. A link keeps a
    // name taken even if attributen finds nothing there.
    for (int nummer = 2;
         Bestandssysteem::attributen(uit) != Bestandssysteem::ontbreekt || Bestandssysteem::isKoppeling(uit); ++nummer)
        uit = begin + u'_' + QString::number(nummer) + extensie;
    return uit;
}

bool NsBestand::zetAttribuutRecursief(const QString& map, unsigned attributen)
{
    if (map.isEmpty())
        return true;
    // The folder comes before its contents. The first refusal ends the walk, and what was set up
    // to then stays set.
    if (!zetBestandsattribuut(zonderScheider(map), attributen))
        return false;
    const auto inhoud = Bestandssysteem::leesbareInhoud(map);
    return std::all_of(inhoud.begin(), inhoud.end(), [&](const Ingang& ingang) {
        return ingang.isKoppeling ||
               zetAttribuutRecursief(in(map, ingang.naam), attributen); // a link's target is not ours
    });
}

bool NsBestand::kopieerMap(const QString& bron, const QString& doel)
{
    // Into itself there would be no end to it, and its callers delete the source afterwards.
    if (bron.isEmpty() || Bestandssysteem::zelfdeBestand(bron, doel) || Bestandssysteem::ligtIn(doel, bron) ||
        !Bestandssysteem::maakMappen(doel))
        return false;
    const auto inhoud = Bestandssysteem::inhoudVanMap(bron);
    // Stops at the first entry that fails and leaves what was copied, so a caller must not delete
    // the source after false. Files already in `doel` are to be overwritten.
    return std::all_of(inhoud.begin(), inhoud.end(), [&](const Ingang& ingang) {
        const QString van = in(bron, ingang.naam), naar = in(doel, ingang.naam);
        return ingang.isMap ? kopieerMap(van, naar) : kopieerBestand(van, naar, false);
    });
}

bool NsBestand::bestandInGebruikInMap(const QString& map)
{
    if (map.isEmpty())
        return false;
    const auto inhoud = Bestandssysteem::inhoudVanMap(map);
    return std::any_of(inhoud.begin(), inhoud.end(), [&](const Ingang& ingang) {
        const QString pad = in(map, ingang.naam);
        return ingang.isMap ? bestandInGebruikInMap(pad) : bestandInGebruik(pad);
    });
}

bool NsBestand::padLengteGeldig(const QString& stamboompad)
{
    const QString naam = bestandsnaamUitPad(zonderExtensie(stamboompad) + QStringLiteral(".kwsb"));
    constexpr qsizetype langstePad = 260, voorWerkmap = 20; // what the work folder and a suffix add
    // The name counts twice, in the path and with its new extension: "/home/a/tree.ged" makes 16 +
    // 9 + 20 = 45. Path and name together may have at most 239 characters.
    return stamboompad.size() + naam.size() + voorWerkmap < langstePad;
}

bool NsBestand::isGeldigeBestandsnaam(const QString& gegeven)
{
    // A whole path of this system; in any other text a slash is a character that a name may not have.
    const QString pad = gegeven.startsWith(u'/') ? naarBackslash(gegeven) : gegeven;
    // The drive and one separator go first, or the colon of "C:\foto.jpg" would be refused below.
    QString rest = pad.mid(schijfdeel(pad));
    if (rest.startsWith(u'\\'))
        rest.remove(0, 1);
    if (NsTekst::trim(rest).isEmpty())
        return false;
    if (std::any_of(rest.begin(), rest.end(),
                    [](QChar c) { return c < u' ' || QStringView(u"\"*/<>?|:").contains(c); }))
        return false;
    // Windows drops a blank or a dot at the end of a name, and a path that ends in a separator
    // names no file. `rest` can't be empty here, which back() needs.
    if (QStringView(u" .\\").contains(rest.back()))
        return false;
    const QString naam = bestandsnaamUitPad(rest);
    // Something must stand before the extension: ".jpg" has 4 characters and an extension of 4, so
    // it is refused.
    if (NsTekst::trim(naam).size() <= extensieUitPad(pad).size())
        return false;
    // Windows reserves device names with an extension too, so "nul.txt" and "com1.jpg" are
    // refused. COM and LPT count only with one digit from 1 to 9: "COM10" passes.
    const QString kaal = NsTekst::hoofdletters(zonderExtensie(naam));
    static const QStringList apparaten = {QStringLiteral("AUX"), QStringLiteral("CON"), QStringLiteral("NUL"),
                                          QStringLiteral("PRN")};
    const bool genummerd =
        kaal.size() == 4 && (kaal.startsWith(u"COM") || kaal.startsWith(u"LPT")) && kaal[3] >= u'1' && kaal[3] <= u'9';
    return !genummerd && !apparaten.contains(kaal);
}

bool NsBestand::isAfbeelding(const QString& pad)
{
    static const QStringList extensies = {QStringLiteral(".bmp"), QStringLiteral(".gif"),  QStringLiteral(".ico"),
                                          QStringLiteral(".jpg"), QStringLiteral(".jpeg"), QStringLiteral(".png"),
                                          QStringLiteral(".tif"), QStringLiteral(".tiff"), QStringLiteral(".wdp"),
                                          QStringLiteral(".webp")};
    // Judged by the extension alone, in upper or lower case; the content isn't read.
    return extensies.contains(NsTekst::kleineLetters(extensieUitPad(pad)));
}

bool NsBestand::isGeanimeerdeGif(const QString& pad)
try {
    Bestandsstroom bestand(pad, Bestandsstroom::lezen);
    QByteArray inhoud(bestand.grootte(), Qt::Uninitialized);
    // Cut to what was really read, or the search would run through uninitialised bytes.
    inhoud.truncate(bestand.lees(inhoud.data(), inhoud.size()));
    // Only the first application block counts, and a byte that broke off a match is not looked at again.
    for (qsizetype i = 0; i + 2 < inhoud.size(); ++i) {
        if (inhoud[i] != '\x21' || inhoud[++i] != '\xFF' || inhoud[++i] != '\x0B')
            continue;
        // `i` is at the length byte, 0x0B or 11, and the 11 bytes behind it are the name. Near the
        // end of the file mid gives fewer and the comparison fails.
        return inhoud.mid(i + 1, 11).toUpper() == "NETSCAPE2.0";
    }
    return false;
} catch (const EBestandsfout&) {
    return false;
}

bool NsBestand::isZipBestand(const QString& pad)
{
    char begin[4];
    // A file shorter than 4 bytes is no zip file. Nothing is caught here, so an exception from the
    // stream reaches the caller.
    return Bestandsstroom(pad, Bestandsstroom::lezen).lees(begin, 4) == 4 && std::memcmp(begin, "PK\3\4", 4) == 0;
}

QString NsBestand::foutmeldingBestandOpenen(const QString& pad, const QString& omschrijving, const QString& map,
                                            int fout)
{
    const auto v = [](const char* text) { return ClsVertaler::vertaal(QString::fromLatin1(text)); };
    QString melding = v("Het bestand") + u' ';
    melding += omschrijving.isEmpty() ? pad + u' ' : omschrijving + QStringLiteral(" (") + pad + QStringLiteral(") ");
    if (!Bestandssysteem::bestaat(pad))
        return melding + v("bestaat niet.");
    // EWOULDBLOCK points to a lock, so it goes on to the check whether the file is in use; another
    // error number is reported at once as the reason. With zero there is no number to explain, and
    // a file that isn't in use gets the text about an unknown reason.
    if ((fout != 0 && fout != EWOULDBLOCK) || !bestandInGebruik(pad)) // a disk that fails has no file free
        return fout ? metReden(melding + v("kan niet geopend worden"), fout)
                    : melding + v("kan om een onbekende reden niet geopend worden.");
    melding += v("wordt door een ander proces gebruikt.");
    if (!map.isEmpty())
        melding += QStringLiteral("\r\n\r\n") +
                   v("Schakel automatische backup- en synchronisatieprocessen uit voor de map") + u' ' + map;
    return melding;
}
