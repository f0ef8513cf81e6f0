/*
 * Installs the packages of the list one after another, and a package that fails doesn't stop the
 * next. Each is fetched, checked against its checksum and unpacked into the hidden folder of a
 * `Bestandswissel`; only then are the old files moved out and the new ones moved in. Until
 * `bevestig`, an exception from any step makes the destructor of that object put the old files
 * back. The helpers therefore report trouble by raising, and `installeer` turns that into a flag,
 * a reason and a log line.
 */
#include "bestandswissel.h"
#include "clsThreadPlugin.h"
#include "pakketten.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/metreden.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "platform/webclient.h"
#include "platform/zipArchief.h"
#include "services/clsVertaler.h"
#include "services/leverlijst.h"
#include "services/logboek.h"
#include "services/nsBestand.h"
#include <QCryptographicHash>
#include <QDirIterator>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using namespace NsBestand;
using Logboek::schrijfLogregel;

namespace
{
constexpr int stappenPerPakket = 2; // of the bar that counts packages: fetched, and installed
[[noreturn]] void weiger(const char16_t* reden)
{
    throw Exception(vertaald(reden));
}

// The standard reports lie in a folder where users have templates too.
QString mapMetSjablonen(const ClsPlugin& onderdeel)
{
    return onderdeel.soort == ClsPlugin::rapporten ? u"Kwistel-sjablonen/"_s : QString();
}

// What an earlier installation brought, and nobody changed since: whole paths.
QStringList eerderGeleverd(const ClsPlugin& onderdeel)
{
    // Only plug-ins and reports have such lists. Settings are left out, and so is a file that
    // differs from what was delivered, so neither is removed as old.
    QStringList uit;
    if (onderdeel.soort != ClsPlugin::invoegtoepassing && onderdeel.soort != ClsPlugin::rapporten)
        return uit;
    const QString map = metScheider(onderdeel.installatiemap) + mapMetSjablonen(onderdeel);
    for (const QString& naam : {pakketlijst, QString()}) { // without a name: what the program itself puts there
        const Leverlijst lijst(map, naam);
        for (const QString& bestand : lijst.namen())
            if (!isInstelling(bestand) && lijst.isOngewijzigd(bestand))
                uit << map + bestand;
    }
    return uit;
}

QStringList bestandenIn(const QString& map)
{
    QStringList uit;
    // The names are relative to `map`, so that the same list serves for the hidden folder and for
    // the target. Hidden files must be named in the filter, or files that begin with a dot would
    // be missed.
    for (QDirIterator i(map, QDir::Files | QDir::Hidden | QDir::System, QDirIterator::Subdirectories); i.hasNext();)
        uit << QDir(map).relativeFilePath(i.next());
    return uit;
}

// It is put in place together with the files that are on it.
void schrijfLijst(const QString& map)
{
    Leverlijst lijst(map, pakketlijst);
    for (const QString& bestand : bestandenIn(map))
        lijst.neemOp(bestand);
    lijst.bewaar();
}

void controleerDoel(const ClsPlugin& onderdeel)
{
    // Every kind needs a target folder. A plug-in also needs one of its own, because its files are
    // removed and replaced there as a set.
    if (onderdeel.installatiemap.isEmpty() ||
        (onderdeel.soort == ClsPlugin::invoegtoepassing && !isMapVanInvoegtoepassing(onderdeel.installatiemap)))
        weiger(u"De invoegtoepassing heeft geen eigen map in de map met invoegtoepassingen.");
    // What lies there is kept by the system's own package manager.
    if (onderdeel.soort == ClsPlugin::programma && Bestandssysteem::ligtIn(onderdeel.installatiemap, u"/usr"_s))
        throw Exception(u"Invoegtoepassing %1 kan niet in de map %2 worden geïnstalleerd"_s.arg(
            onderdeel.naam, bovenliggendeMap(onderdeel.installatiemap)));
}

void controleerSom(const ClsPlugin& onderdeel, const QString& pakket)
{
    if (onderdeel.sha256.isEmpty()) {
        // A path that differs from `download` means that the package was fetched. A program
        // package that was already on disk may go without a checksum; a fetched one may not.
        if (onderdeel.soort == ClsPlugin::programma && pakket != onderdeel.download)
            weiger(u"Het controlegetal van het pakket ontbreekt.");
        return;
    }
    QFile bestand(QString::fromUtf8(Bestandssysteem::systeempad(pakket)));
    QCryptographicHash som(QCryptographicHash::Sha256);
    // `toHex` gives small letters, so the digits of the description are made small too. A file
    // that cannot be opened or read is refused in the same way as a wrong sum.
    if (!bestand.open(QIODevice::ReadOnly) || !som.addData(&bestand) ||
        som.result().toHex() != onderdeel.sha256.toLower().toLatin1())
        weiger(u"Het controlegetal van het pakket klopt niet.");
}

void eisVrij(const QStringList& bestanden)
{
    // The read-only attribute goes first, then the file is tested. This has to run before the
    // first file is moved, so that one file in use ends the installation with the old set still in
    // place.
    for (const QString& pad : bestanden)
        if (!zetBestandsattribuut(pad, Bestandssysteem::normaal) || bestandInGebruik(pad))
            throw EInGebruik(pad);
}

// A running program file cannot be overwritten, but it can be renamed. That happens only now that the new one is whole.
void wisselProgramma(Bestandswissel& wissel)
{
    const QString programma = buitenwereld().programmabestand();
    const QString nieuw = Bestandssysteem::zoekBestand(wissel.nieuweMap() + bestandsnaamUitPad(programma));
    if (Bestandssysteem::grootte(nieuw) <= 0 || !Bestandssysteem::bestaat(nieuw))
        weiger(u"Het pakket bevat geen programma.");
    // The rights are read from the old program, so this must come before it is moved aside.
    if (!Bestandssysteem::kopieerRechten(programma, nieuw)) // the right to run it
        throw Exception(metReden(vertaald(u"Het nieuwe programma kan niet uitvoerbaar worden gemaakt.")));
    // Both moves are recorded in `wissel`, so a failure further on brings the old program back.
    // The new one leaves the hidden folder here, and `plaatsIn` no longer meets it.
    wissel.verplaats(programma, opzijgezetProgrammapad());
    wissel.verplaats(nieuw, programma);
}

bool isMachinecode(const QString& pad)
{
    // The first four bytes of an ELF file. The octal form matters: an escape takes at most three
    // octal digits, while a hexadecimal one would swallow the E as a digit.
    const QByteArray merk = "\177ELF";
    // Filled with zeros, so that bytes that were not read cannot match.
    QByteArray begin(merk.size(), '\0');
    Bestandsstroom(pad, Bestandsstroom::lezen).lees(begin.data(), begin.size());
    return begin == merk;
}

// Help and reports are unpacked beside the program and need no checksum, so they may not bring program code. Qt loads
// libraries of any name from subfolders there, and from the folder that "qt.conf" names. The program's description
// says where its next version comes from.
void weigerProgrammacode(const QString& map, bool bovenaan = true)
{
    const QStringList vanProgramma = {bestandsnaamUitPad(buitenwereld().programmabestand()), u"kwistel.kplg"_s,
                                      u"qt.conf"_s};
    for (const auto& ingang : Bestandssysteem::inhoudVanMap(map)) {
        // The names in `vanProgramma` are refused at the top only; the recursion passes false for
        // `bovenaan`. The ending ".so" is refused at every depth, for folders as well as files.
        if ((bovenaan && vanProgramma.contains(ingang.naam, Qt::CaseInsensitive)) ||
            ingang.naam.endsWith(u".so", Qt::CaseInsensitive) || (!ingang.isMap && isMachinecode(map + ingang.naam)))
            weiger(u"Het pakket bevat programmabestanden die er niet in horen.");
        if (ingang.isMap)
            weigerProgrammacode(map + ingang.naam + u'/', false);
    }
}

// The old files are deleted soon afterwards: a power cut must not leave empty ones in their place.
void schrijfNaarSchijf(const QString& map)
{
    for (const auto& ingang : Bestandssysteem::inhoudVanMap(map)) {
        if (ingang.isMap)
            schrijfNaarSchijf(map + ingang.naam + u'/');
        else
            Bestandsstroom(map + ingang.naam, Bestandsstroom::lezen).naarSchijf();
    }
}
} // namespace

void ClsThreadPlugin::installeer()
{
    // Two steps for each package: with three packages the bar runs to 6, and the second one starts
    // at 2, shows 3 when it has been fetched and 4 when it is done, also when it failed.
    const qint64 maximum = stappenPerPakket * qint64(lijst.size());
    qint64 positie = 0;
    venster.pakketVoortgang.OnProgress(positie, maximum);
    for (ClsPlugin& onderdeel : lijst) {
        onderdeel.installatieFout = true; // until it has succeeded
        // No `break`: the packages that are left must get their `installatieFout` too.
        if (Terminated())
            continue;
        const QString kop = u"Invoegtoepassing "_s + onderdeel.naam;
        try {
            installeerPakket(onderdeel, positie);
            onderdeel.installatieFout = false;
            schrijfLogregel(kop + u" geïnstalleerd"_s);
        } catch (const EInGebruik&) {
            // `foutreden` is left alone here: an empty reason beside `installatieFout` stands for
            // files in use.
            schrijfLogregel(u"[FOUT] "_s + kop +
                            u" kan niet worden geïnstalleerd (er zijn nog één of meer bestanden in gebruik)"_s);
        } catch (const Exception& fout) {
            onderdeel.foutreden = fout.Message;
            schrijfLogregel(u"[FOUT] "_s + kop + u" kan niet worden geïnstalleerd: "_s + fout.Message);
        }
        venster.pakketVoortgang.OnProgress(positie += stappenPerPakket, maximum);
    }
}

// Nothing that is installed is touched before the whole package has been unpacked beside it.
void ClsThreadPlugin::installeerPakket(const ClsPlugin& onderdeel, qint64 pakketPositie)
{
    // An empty `std::function` raises when it is called, hence the test before the main thread is
    // asked.
    if (venster.statusTekst)
        synchroniseer([&] { venster.statusTekst(onderdeel.naam); });
    venster.downloadVoortgang.OnProgress(0, 1);
    venster.bestandVoortgang.OnProgress(0, 1);
    const QString doel = onderdeel.installatiemap;
    for (const QString& regel : {u"*** invoegtoepassing installeren ***"_s, u"Invoegtoepassing "_s + onderdeel.naam,
                                 u"Type %1"_s.arg(onderdeel.soort),
                                 u"Bron "_s + Webclient::zonderGeheimen(QUrl(onderdeel.download)), u"Doel "_s + doel})
        schrijfLogregel(regel);
    controleerDoel(onderdeel);

    // Must live until the package has been unpacked, for its destructor deletes the folder. When
    // it could not be made, the path stays empty: a download is then refused, but a package on
    // disk still installs.
    const QTemporaryDir downloads;
    const QString pakket = haalPakket(onderdeel, downloads.isValid() ? downloads.path() : QString());
    controleerSom(onderdeel, pakket);
    venster.downloadVoortgang.OnProgress(1, 1);
    venster.pakketVoortgang.OnProgress(pakketPositie + 1, stappenPerPakket * qint64(lijst.size()));

    const bool isInvoegtoepassing = onderdeel.soort == ClsPlugin::invoegtoepassing;
    const QString kop = u"Invoegtoepassing "_s + bestandsnaamUitPad(pakket);
    schrijfLogregel(kop + u" uitpakken in "_s + doel);
    // The folder of a plug-in may not exist yet, and may vanish when its old files go, so its
    // hidden folder lies one level higher. The other kinds have it in the target itself.
    Bestandswissel wissel(isInvoegtoepassing ? mapUitPad(zonderScheider(doel)) : doel);
    pakUit(pakket, wissel.nieuweMap());
    if (!isInvoegtoepassing && onderdeel.soort != ClsPlugin::programma)
        weigerProgrammacode(wissel.nieuweMap());
    schrijfNaarSchijf(wissel.nieuweMap());

    // `nieuw` holds relative names and `oud` whole paths. It is read before `schrijfLijst` adds
    // its own file to the folder, so `nieuw` is what the package brought and no more.
    const QStringList nieuw = bestandenIn(wissel.nieuweMap()), oud = eerderGeleverd(onderdeel);
    QStringList vervangen;
    for (const QString& bestand : nieuw)
        vervangen << Bestandssysteem::zoekBestand(metScheider(doel) + bestand);
    // The running program is in use by nature and would make `eisVrij` raise; `wisselProgramma`
    // renames it instead.
    if (onderdeel.soort == ClsPlugin::programma)
        vervangen.removeOne(buitenwereld().programmabestand());
    schrijfLogregel(u"Status Alleen-lezen opheffen"_s);
    // Has to come before `eisVrij`, which would find an opened help file in use.
    if (onderdeel.soort == ClsPlugin::help && venster.sluitHelp)
        synchroniseer(venster.sluitHelp);
    eisVrij(oud + vervangen);
    if (const QString map = wissel.nieuweMap() + mapMetSjablonen(onderdeel);
        (isInvoegtoepassing || onderdeel.soort == ClsPlugin::rapporten) && Bestandssysteem::mapBestaat(map)) {
        // The list must be written before `plaatsIn`, to be moved along with the files it
        // describes.
        schrijfLijst(map);
        // Unchanged files of an earlier delivery are already gone when this is asked, so what is
        // in the way was changed or came from elsewhere. It is kept when its content differs from
        // the new file; an equal copy, a setting or a delivery list is not.
        wissel.isVanGebruiker = [](const QString& pad, const QString& nieuw) {
            return !isInstelling(pad) && !bestandsnaamUitPad(pad).startsWith(u".geleverd") &&
                   Bestandssysteem::inhoudVanBestand(pad) != Bestandssysteem::inhoudVanBestand(nieuw);
        };
    }
    for (const QString& bestand : oud)
        wissel.verwijder(bestand);
    // Before `plaatsIn`, which would otherwise find the new program in the hidden folder and the
    // running one in its way.
    if (onderdeel.soort == ClsPlugin::programma)
        wisselProgramma(wissel);
    wissel.plaatsIn(doel);
    // From here on nothing goes back. What follows is tidying and doesn't decide whether the new
    // files stay.
    wissel.bevestig();
    schrijfLogregel(kop + u" uitgepakt"_s);
    if (pakket != onderdeel.download && verwijderBestand(pakket))
        schrijfLogregel(pakket + u" verwijderd"_s);

    schrijfLogregel(u"Status Alleen-lezen zetten"_s);
    // Help and reports become read-only as a whole, of the program only its descriptions, and
    // plug-ins stay writable. `eisVrij` lifts the attribute again at the next installation.
    for (const QString& bestand : nieuw)
        if (!isInvoegtoepassing && (onderdeel.soort != ClsPlugin::programma || isBeschrijvingsnaam(bestand)))
            zetBestandsattribuut(Bestandssysteem::zoekBestand(metScheider(doel) + bestand),
                                 Bestandssysteem::alleenLezen);
}

// The package file: the one that the record names, or a download into `map`.
QString ClsThreadPlugin::haalPakket(const ClsPlugin& onderdeel, const QString& map)
{
    if (Bestandssysteem::bestaat(onderdeel.download))
        return onderdeel.download;
    schrijfLogregel(u"Invoegtoepassing "_s + onderdeel.naam + u" downloaden"_s);
    // The name comes from the address and must be usable on disk. A leading dot, an empty name and
    // any other character than a letter, digit, underscore, space, dot or hyphen become "_":
    // ".x+y.zip" gives "_x_y.zip".
    static const QRegularExpression vreemd(u"^[.]|^$|[^\\w .-]"_s);
    constexpr int langsteNaam = 100;
    // The end of a long name is kept, and with it the extension. Cutting comes before replacing,
    // so a dot that ends up in front is caught as well.
    const QString pad = map + u'/' + QUrl(onderdeel.download).fileName().right(langsteNaam).replace(vreemd, u"_"_s);
    QString reden;
    try {
        if (!map.isEmpty() && !onderdeel.download.isEmpty() && ClsWwwWrapper::isVerbonden()) {
            ClsWwwWrapper().downloadBestand(onderdeel.download, pad, venster.downloadVoortgang);
            return pad;
        }
    } catch (const Exception& fout) {
        schrijfLogregel(fout.Message);
        // The reason goes into the exception below. When no download was tried at all, it stays
        // empty and the general message stands alone.
        reden = u": "_s + fout.Message; // the disk may be full
    }
    schrijfLogregel(u"FOUT: Downloaden is niet gelukt"_s);
    throw Exception(vertaald(u"Downloaden is niet gelukt") + reden);
}

void ClsThreadPlugin::pakUit(const QString& pakket, const QString& map)
{
    const ZipLezer zip(pakket);
    const int aantal = int(zip.ingangen().size());
    if (aantal == 0)
        weiger(u"Het pakket is leeg.");
    // A small package may hold enough to fill the disk on which the open tree has to be saved.
    double nodig = 0;
    // Added up as `double`, because a sum of 64-bit integers could wrap round to a small number. A
    // negative size turns huge through the cast, -1 into about 1.8e19, and so fails the test on
    // space.
    for (const ZipLezer::Ingang& ingang : zip.ingangen())
        nodig += double(quint64(ingang.grootte));
    // A negative `vrij` is no amount of space; the test is then skipped and unpacking goes ahead.
    if (const qint64 vrij = vrijeSchijfruimte(map); vrij >= 0 && nodig > double(vrij))
        weiger(u"Er is niet genoeg ruimte op de schijf.");
    for (int i = 0; i < aantal; ++i) {
        zip.pakUit(i, map, true);
        venster.bestandVoortgang.OnProgress(i + 1, aantal);
    }
}
