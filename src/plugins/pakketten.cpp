/*
 * Reads, writes and compares plug-in descriptions, for parts already on disk and for packages on
 * offer. An offer starts in leesBeschrijvingVan, which turns a package, a description file or a
 * web address into a ClsPlugin with a target folder and a download. magInstalleren then tests that
 * result against the installed parts, so it relies on the folder names checked before. The
 * program's own parts follow one table, whose order is also the order of the list that
 * leesProgrammadelen returns. Removal works from the record of delivered files and stays below the
 * plug-ins folder.
 */
#include "pakketten.h"
#include "clsWwwWrapper.h"
#include "dates/clsDatum.h"
#include "dates/nsDatum.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"
#include "platform/zipArchief.h"
#include "services/beschrijvingsregels.h"
#include "services/clsVertaler.h"
#include "services/leverlijst.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/websites.h"
#include "versie.h"
#include <QDirIterator>
#include <future>

using namespace Qt::StringLiterals;
using namespace NsBestand;
using NsKwistelFolder::geefInvoegtoepassingenFolder;
using NsKwistelFolder::geefProgrammaFolder;

namespace
{
// Keep the order and the lower case: TFrmPluginNieuw picks a picture by position in the list made
// from this table, and isNaamVanProgrammadeel compares these names with a name it has put in lower
// case.
const struct Programmadeel {
    ClsPlugin::Soort soort;
    QString bestand; // its description with ".kplg", its version file with ".html"
    QString naam;
} programmadelen[] = {{ClsPlugin::programma, u"kwistel"_s, u"Kwistel"_s},
                      {ClsPlugin::help, u"help"_s, u"Help"_s},
                      {ClsPlugin::rapporten, u"rapporten"_s, u"Rapporten"_s}};
const QString extensie = u".kplg"_s;
// 1 << 20 is 1,048,576; it is the limit handed to ZipLezer when a description is read out of a
// package.
constexpr qint64 langsteBeschrijving = 1 << 20;

// The folder of the program file need not be the one with its settings and templates.
QString mapVanProgrammabestand()
{
    return mapUitPad(buitenwereld().programmabestand());
}

// Only the program's own description may lie beside the program file, and there it goes before the
// one in the settings folder. The path returned need not exist: callers test it, and
// plaatsProgrammabeschrijvingen creates the file there.
QString beschrijvingVan(const Programmadeel& deel)
{
    const QString naast = Bestandssysteem::zoekBestand(mapVanProgrammabestand() + deel.bestand + extensie);
    if (deel.soort == ClsPlugin::programma && Bestandssysteem::bestaat(naast))
        return naast;
    return Bestandssysteem::zoekBestand(geefProgrammaFolder() + deel.bestand + extensie);
}

// A description without a name is called after its file, as it will be once it is installed.
bool leesUitPakket(const QString& pad, ClsPlugin& pakket)
{
    const ZipLezer zip(pad);
    // The first entry with the right extension decides; later ones are not looked at. The name is
    // set before the description is read, so that a name in the description can still replace it.
    for (int i = 0; i < int(zip.ingangen().size()); ++i)
        if (const QString& naam = zip.ingangen()[size_t(i)].naam; isBeschrijvingsnaam(naam)) {
            pakket.naam = zonderExtensie(bestandsnaamUitPad(naam));
            return pakket.leesBeschrijving(regelsUitBytes(zip.lees(i, langsteBeschrijving)));
        }
    return false;
}

// On a thread of its own, because a request on the main thread would let the user's clicks through meanwhile.
QStringList regelsVanWeb(const QString& adres)
{
    if (adres.isEmpty() || !ClsWwwWrapper::isVerbonden())
        return {};
    // get() waits for the thread, so `adres` can be captured by reference, and an exception from
    // the request is raised again here, in the caller's thread.
    return std::async(std::launch::async, [&] { return ClsWwwWrapper().leesRegels(adres); }).get();
}

// The name is pasted behind the plug-ins folder, so it must not lead out of it: "a/b", "a\b" and
// ".." are all refused.
bool isMapnaam(const QString& naam)
{
    return !naam.contains(u'/') && !naam.contains(u'\\') && !naam.startsWith(u'.') && isGeldigeBestandsnaam(naam);
}

bool vergelijkMetGeinstalleerd(const ClsPlugin& pakket, const ClsPlugin& aanwezig)
{
    const QString metVersie = pakket.naam + u' ' + pakket.versie.alsVersienummer() + u' ';
    // The order counts: a part that updates itself is only mentioned, and versions are compared
    // only when both name the same version file. With 2.1 installed, an offered 2.1 or 2.0 is
    // refused with a message of its own, and 2.2 gives true.
    if (aanwezig.automatischBijwerken)
        toonInformatie(pakket.naam + vertaald(u" is reeds geïnstalleerd en wordt automatisch bijgewerkt."));
    else if (aanwezig.versiebestand != pakket.versiebestand)
        toonFout(pakket.naam + u' ' + vertaald(u"komt van een andere locatie dan de geïnstalleerde versie.") +
                 u"\r\n"_s +
                 vertaald(u"Uit veiligheidsoverweging wordt de geïnstalleerde invoegtoepassing niet overschreven."));
    else if (aanwezig.versie == pakket.versie)
        toonFout(metVersie + vertaald(u"is al geïnstalleerd."));
    else if (aanwezig.versie > pakket.versie)
        toonFout(metVersie + vertaald(u"is ouder dan de geïnstalleerde versie."));
    else
        return true;
    return false;
}

// A folder that is there already is emptied by the installation: it must hold this plug-in, by the same author.
bool magMapGebruiken(const QString& map, const ClsPlugin& pakket, const Pakketlijst& geinstalleerd)
{
    if (!Bestandssysteem::mapBestaat(map))
        return true;
    // Name and folder must both match: a plug-in of the same name in another folder gives no right
    // to empty this one.
    const auto bewoner = std::find_if(geinstalleerd.begin(), geinstalleerd.end(), [&](const ClsPlugin& aanwezig) {
        return aanwezig.naam.compare(pakket.naam, Qt::CaseInsensitive) == 0 &&
               Bestandssysteem::zelfdeBestand(aanwezig.installatiemap, map);
    });
    if (bewoner != geinstalleerd.end() && bewoner->auteur.compare(pakket.auteur, Qt::CaseInsensitive) == 0)
        return true;
    toonFout(vertaald(u"De map") + u' ' + zonderScheider(map) + u' ' +
             vertaald(bewoner == geinstalleerd.end()
                          ? u"is in gebruik, maar bevat geen invoegtoepassing."
                          : u"bevat een invoegtoepassing die door iemand anders is gemaakt.") +
             u"\r\n\r\n"_s + vertaald(u"Hernoem of verwijder deze map om de invoegtoepassing te kunnen installeren."));
    return false;
}
} // namespace

// ---- what is installed

bool isBeschrijvingsnaam(const QString& bestandsnaam)
{
    return bestandsnaam.endsWith(extensie, Qt::CaseInsensitive);
}

bool isNaamVanProgrammadeel(const QString& bestandsnaam)
{
    return std::any_of(std::begin(programmadelen), std::end(programmadelen),
                       [&](const Programmadeel& deel) { return bestandsnaam.toLower() == deel.bestand + extensie; });
}

// Name, folder and description path are set before the file is read, so they survive a failure.
// The path matters most: the manager finds a part by it, and a removal deletes it.
ClsPlugin leesPakketbeschrijving(const QString& pad)
{
    ClsPlugin onderdeel(zonderExtensie(bestandsnaamUitPad(pad)), mapUitPad(pad));
    onderdeel.beschrijvingspad = pad;
    try {
        onderdeel.leesBeschrijving(regelsUitBestand(pad));
    } catch (const Exception& fout) {
        Logboek::schrijfLogregel(u"[FOUT] %1: %2"_s.arg(pad, fout.Message));
    }
    return onderdeel;
}

Pakketlijst leesProgrammadelen()
{
    Pakketlijst lijst;
    for (const Programmadeel& deel : programmadelen) {
        const QString pad = beschrijvingVan(deel);
        if (!Bestandssysteem::bestaat(pad))
            continue;
        ClsPlugin& onderdeel = lijst.emplace_back(leesPakketbeschrijving(pad));
        onderdeel.soort = deel.soort;
        // The program is installed where its file runs, even when its description was found in the
        // settings folder.
        if (deel.soort == ClsPlugin::programma)
            onderdeel.installatiemap = mapVanProgrammabestand();
        if (onderdeel.versiebestand.isEmpty())
            onderdeel.versiebestand = downloadpagina(deel.bestand + u".html"_s);
    }
    return lijst;
}

void plaatsProgrammabeschrijvingen()
{
    const QString versie = QStringLiteral(KWISTEL_VERSIE);
    for (const Programmadeel& deel : programmadelen) {
        const QString pad = beschrijvingVan(deel);
        QStringList regels;
        if (Bestandssysteem::bestaat(pad)) {
            // An existing description of the help or the reports is left alone. That of the
            // program is rewritten only when it lags behind: with program 3.2, a description of
            // 3.1 is renewed and one of 3.2 stays.
            if (deel.soort != ClsPlugin::programma ||
                ClsKwistelVersie::vanProgramma() <= leesPakketbeschrijving(pad).versie)
                continue;
            // The program file was replaced without its description. The other lines still hold.
            for (const auto& [sleutel, waarde] : leesBeschrijvingsregels(regelsUitBestand(pad)))
                if (sleutel != u"version")
                    regels << sleutel + u'=' + waarde;
        }
        // Reached with no lines when the file is missing, or when it held nothing but a version. A
        // new description gets the version of the running program, for help and reports too.
        if (regels.isEmpty())
            regels = {u"pluginname="_s + deel.naam, u"checkautoupdate=true"_s};
        regels << u"version="_s + versie;
        Bestandssysteem::vervangBestand(pad, NsTekst::naarAnsi(regels.join(u'\n') + u'\n'), false);
    }
}

bool isInstelling(const QString& bestandsnaam)
{
    return isBeschrijvingsnaam(bestandsnaam) || bestandsnaam.endsWith(u".cfg", Qt::CaseInsensitive);
}

bool isMapVanInvoegtoepassing(const QString& map)
{
    return !map.isEmpty() && Bestandssysteem::ligtIn(map, geefInvoegtoepassingenFolder()) &&
           !Bestandssysteem::zelfdeBestand(map, geefInvoegtoepassingenFolder());
}

// Three cases: a plug-in with a folder of its own is cleared through its delivery list; a
// description in the plug-ins folder without such a folder loses only that file; anything
// described elsewhere is not touched, and the result tells whether its description is already
// gone.
bool verwijderInvoegtoepassing(const ClsPlugin& onderdeel)
{
    QStringList eigen = {onderdeel.beschrijvingspad}, vanGebruiker;
    const QString map = metScheider(onderdeel.installatiemap);
    if (isMapVanInvoegtoepassing(map)) {
        Leverlijst geleverd(map, pakketlijst);
        for (const QString& naam : geleverd.namen())
            geleverd.verwijder(naam);
        geleverd.bewaar();
        QStringList instellingen;
        // Runs after the delivered files were handled, so it sees what was left. Settings are kept
        // apart from the user's other files, because whether they may go depends on whether such
        // files turn up.
        for (QDirIterator i(map, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); i.hasNext();)
            (isInstelling(i.next()) ? instellingen : vanGebruiker) << i.filePath();
        if (vanGebruiker.isEmpty()) // else they may be those of his templates
            eigen += instellingen;
    } else if (!Bestandssysteem::ligtIn(onderdeel.beschrijvingspad, geefInvoegtoepassingenFolder())) {
        return !Bestandssysteem::bestaat(onderdeel.beschrijvingspad);
    }
    for (const QString& pad : eigen) {
        // The description may be gone already, or occur twice: once by itself and once among the
        // settings found in the folder.
        if (Bestandssysteem::bestaat(pad)) {
            // A read-only file could not be deleted on Windows.
            zetBestandsattribuut(pad, Bestandssysteem::normaal);
            if (!verwijderBestand(pad))
                return false;
        }
        // Climbs from the deleted file and removes each folder until one can't be removed or the
        // plug-ins folder itself is reached. After the last file in a/b this takes b first, then
        // a.
        for (QString leeg = mapUitPad(pad); isMapVanInvoegtoepassing(leeg) && Bestandssysteem::verwijderMap(leeg);)
            leeg = bovenliggendeMap(leeg);
    }
    if (!vanGebruiker.isEmpty())
        toonInformatie(vertaald(u"De invoegtoepassing is verwijderd. Wat u zelf in deze map hebt gemaakt of gewijzigd, "
                                "staat er nog:") +
                       u"\r\n"_s + map);
    return true;
}

// The suffix comes behind the whole name: x.exe becomes x.exe.exeold.
QString opzijgezetProgrammapad()
{
    return buitenwereld().programmabestand() + u".exeold"_s;
}

// An older file still set aside occupies the name that the running one would need, so no
// replacement is possible until it is gone.
bool kanProgrammaVervangen()
{
    return !Bestandssysteem::bestaat(opzijgezetProgrammapad()) && QFileInfo(mapVanProgrammabestand()).isWritable();
}

// ---- what is offered

void stelUpdatesUit()
{
    ClsDatum morgen;
    morgen.telDagenOp(1);
    NsProgrammaSettings::Main.ShowAutoUpdate = int(morgen.waarde());
}

// Packed dates do not follow the calendar as numbers.
bool zijnUpdatesUitgesteld()
{
    const int tot = NsProgrammaSettings::Main.ShowAutoUpdate;
    // Zero means nothing was postponed. The stored day itself no longer counts: postponed on 5
    // May, the value is 6 May, so offers stay away on the 5th and return on the 6th.
    return tot != 0 && NsDatum::vergelijkDatums(ClsDatum::vandaag(), std::uint32_t(tot)) < 0;
}

std::optional<ClsPlugin> leesBeschrijvingVan(const QString& locatie)
{
    // An existing file goes before a web address, and its content, not its extension, decides
    // whether it is a package, as far as isZipBestand tells.
    const bool isBestand = Bestandssysteem::bestaat(locatie), isPakket = isBestand && isZipBestand(locatie);
    const QString bestandsnaam = isBestand ? zonderExtensie(bestandsnaamUitPad(locatie)) : QString();
    ClsPlugin pakket(bestandsnaam, {});
    if (isPakket ? !leesUitPakket(locatie, pakket)
                 : !pakket.leesBeschrijving(isBestand ? regelsUitBestand(locatie) : regelsVanWeb(locatie)))
        return {};
    const QString mapnaam = isPakket ? bestandsnaam : pakket.naam;
    // Both names are tested because magInstalleren builds a folder path from each of them.
    if (!isMapnaam(pakket.naam) || !isMapnaam(mapnaam))
        return {};
    pakket.installatiemap = Bestandssysteem::zoekBestand(geefInvoegtoepassingenFolder() + mapnaam) + u'/';
    if (isPakket) {
        // The package is its own download, whatever address its description gives.
        pakket.download = locatie;
        pakket.sha256.clear(); // a package cannot hold its own checksum
    }
    // A description that names no download offers nothing that could be installed.
    if (pakket.download.isEmpty())
        return {};
    return pakket;
}

bool magInstalleren(const ClsPlugin& pakket, const Pakketlijst& geinstalleerd)
{
    if (!pakket.pastBijProgramma()) {
        toonFout(vertaald(u"Deze invoegtoepassing is alleen geschikt vanaf Kwistelversie") + u' ' +
                 pakket.vanafKwistelversie.alsVersienummer());
        return false;
    }
    // Only a part of exactly this name is compared by version; without one, the folders alone
    // decide.
    const auto naamgenoot = std::find_if(geinstalleerd.begin(), geinstalleerd.end(),
                                         [&](const ClsPlugin& aanwezig) { return aanwezig.naam == pakket.naam; });
    if (naamgenoot != geinstalleerd.end() && !vergelijkMetGeinstalleerd(pakket, *naamgenoot))
        return false;
    // A package file goes to a folder named after that file, which need not be the folder of its name.
    return magMapGebruiken(Bestandssysteem::zoekBestand(geefInvoegtoepassingenFolder() + pakket.naam), pakket,
                           geinstalleerd) &&
           magMapGebruiken(pakket.installatiemap, pakket, geinstalleerd);
}
