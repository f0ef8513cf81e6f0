/*
 * Turns folders of report templates into a menu tree, finds the file behind a menu path again, and
 * keeps the list of reports used last. The tree holds paths without root and extension; the kind
 * stored with each report decides which root and extension are put back, so reading and finding
 * must agree on both. The recent list lives in the program settings. Its filled entries stand at
 * the front and the first empty one ends it, which searching, adding and striking all rely on.
 */
#include "reports/nsRapportHelper.h"
#include "platform/bestandssysteem.h"
#include "services/clsVertaler.h"
#include "services/nsBestand.h"
#include "services/nsLink.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"

using namespace Qt::StringLiterals;
using namespace NsKwistelFolder;

namespace NsRapportHelper
{
namespace
{
auto& recent = NsProgrammaSettings::Path.RecentReports;
// Searching returns this number when the list is full and holds no match, so a result must be
// checked or clipped before it serves as an index.
constexpr size_t meesteRecente = 10;

bool gelijk(const QString& a, const QString& b)
{
    return a.compare(b, Qt::CaseInsensitive) == 0;
}

bool hoortErbij(const QString& naam, int modus)
{
    // These names are left out in every mode, zmAlles included, and so at every depth.
    if (naam.startsWith(u'-') || gelijk(naam, u"lib Kwistel"_s) || gelijk(naam, u"lib User"_s))
        return false;
    const bool tekst = naam.contains(u"Kwistel-rapporten") || naam.contains(bureauset);
    const bool grafisch = naam.contains(u"Grafische rapporten");
    switch (modus) {
    case zmTekst:
        return tekst;
    case zmGrafisch:
        return grafisch;
    // leesMap passes this mode for what lies below a folder, so the choice between text, graphic
    // and other falls on the names of the top level alone.
    case zmAlles:
        return true;
    default:
        return !tekst && !grafisch;
    }
}

void leesMap(std::vector<Rapportingang>& lijst, const QString& map, const QString& menupad, int modus, int soort)
{
    for (const auto& ingang : Bestandssysteem::leesbareInhoud(map)) {
        if (ingang.isVerborgen || !hoortErbij(ingang.naam, modus))
            continue;
        // The contents of a graphic folder go straight into the current list with the menu path
        // unchanged, so the folder itself gets no entry and its name is no part of the paths.
        if (ingang.isMap && modus == zmGrafisch) {
            leesMap(lijst, map + ingang.naam + u'/', menupad, zmAlles, soort);
        } else if (ingang.isMap) {
            // Only the caption is translated; the path keeps the names on disk, since it must lead
            // back to the file. Folder "A" with "B.ksj" gives the path "A" and, within it, "A/B".
            Rapportingang submap{ClsVertaler::vertaal(ingang.naam), menupad + ingang.naam, soort, {}};
            leesMap(submap.inhoud, map + ingang.naam + u'/', submap.pad + u'/', zmAlles, soort);
            // An entry without contents counts as a report, so a folder in which nothing was found
            // may not enter the list.
            if (!submap.inhoud.empty())
                lijst.push_back(std::move(submap));
        } else {
            // A shortcut gets its own kind instead of that of the caller, because
            // geefRapportbestand picks the extension by kind. Files with another extension are
            // passed over.
            const std::map<QString, int> soorten{
                {u".ksj"_s, soort}, {u".lnk"_s, rpSnelkoppeling}, {u".klnk"_s, rpKoppeling}};
            const QString naam = NsBestand::zonderExtensie(ingang.naam);
            if (const auto i = soorten.find(NsBestand::extensieUitPad(ingang.naam).toLower()); i != soorten.end())
                lijst.push_back({ClsVertaler::vertaal(naam), menupad + naam, i->second, {}});
        }
    }
    // False sorts before true, so entries with contents, the folders, come first. Equal captions
    // keep the order in which they were read.
    std::stable_sort(lijst.begin(), lijst.end(), [](const Rapportingang& a, const Rapportingang& b) {
        return std::pair(a.inhoud.empty(), a.bijschrift.toLower()) <
               std::pair(b.inhoud.empty(), b.bijschrift.toLower());
    });
}

QString wortelVan(int soort)
{
    return soort == rpTekst      ? geefSjablonenFolder()
           : soort == rpGrafisch ? geefGrafischeRapportenFolder()
                                 : geefInvoegtoepassingenFolder();
}

// Empty for a template outside both folders.
QString plaatsVan(const QString& sjabloon)
{
    // All three paths get the same slashes, for the folders are compared as plain text. Below the
    // plug-in folder "-Alle sjablonen/A/B.ksj" becomes "A > B".
    const QString pad = Bestandssysteem::metSchuineStrepen(NsBestand::zonderExtensie(sjabloon));
    const QString plugins = Bestandssysteem::metSchuineStrepen(geefInvoegtoepassingenFolder());
    const QString sjablonen = Bestandssysteem::metSchuineStrepen(geefSjablonenFolder());
    QString plaats;
    if (pad.startsWith(plugins, Qt::CaseInsensitive))
        plaats = pad.mid(plugins.size()).remove(u"-Alle sjablonen/"_s, Qt::CaseInsensitive);
    else if (pad.startsWith(sjablonen, Qt::CaseInsensitive))
        plaats = pad.mid(sjablonen.size());
    return plaats.replace(u'/', u" > "_s);
}

// The place of a path in the recent list, or else that of the first empty entry, or else the length of the list.
size_t zoekInRecent(const QString& sjabloon)
{
    size_t i = 0;
    while (i < meesteRecente && !recent[i].isEmpty() && !gelijk(recent[i], sjabloon))
        ++i;
    return i;
}

void schrapUitRecent(size_t index)
{
    // Later entries move up one place and the last becomes empty. An index equal to the length of
    // the list, or that of the first empty entry, changes nothing, so the result of zoekInRecent
    // can be passed on unchecked.
    for (size_t i = index; i < meesteRecente; ++i)
        recent[i] = i + 1 < meesteRecente ? recent[i + 1].tekst() : QString();
}
} // namespace

std::vector<Rapportingang> leesRapporten(const QString& map, int modus, int soort)
{
    std::vector<Rapportingang> lijst;
    leesMap(lijst, NsBestand::metScheider(map), {}, modus, soort);
    return lijst;
}

QString geefRapportbestand(const QString& menupad, int soort, int index)
{
    const auto bestand = [&](QStringView extensie) {
        return Bestandssysteem::zoekBestand(wortelVan(soort) + menupad + extensie.toString());
    };
    switch (soort) {
    case rpTekst:
    case rpGrafisch:
    case rpOverig:
        return bestand(u".ksj");
    case rpSnelkoppeling:
        return NsBestand::ResolveShortCut(bestand(u".lnk"));
    case rpKoppeling:
        return NsBestand::ResolveShortCut(bestand(u".klnk"));
    case rpRecent:
        // A negative index becomes a huge number by the cast and thus also gives an empty path.
        return size_t(index) < meesteRecente ? recent[size_t(index)].tekst() : QString();
    default:
        return menupad;
    }
}

QString inEigenTaal(const QString& zonderExtensie)
{
    // For language number 2 and a path ending in "Parenteel" this looks for "Parenteel(2).html",
    // and failing that for "Parenteel.html". The number is filled into the literal before joining,
    // so a percent sign in the path does no harm.
    const QString vertaald =
        Bestandssysteem::zoekBestand(zonderExtensie + u"(%1).html"_s.arg(ClsVertaler::taalnummer()));
    return Bestandssysteem::bestaat(vertaald) ? vertaald : Bestandssysteem::zoekBestand(zonderExtensie + u".html"_s);
}

QString geefInformatiepagina(const QString& menupad, int soort, bool isMap)
{
    // The page of a folder lies inside it and bears its name: "A/B" leads to "A/B/B.html". That of
    // a report lies beside its file, for a shortcut beside the target.
    if (isMap)
        return inEigenTaal(wortelVan(soort) + menupad + u'/' + NsBestand::bestandsnaamUitPad(menupad));
    return inEigenTaal(NsBestand::zonderExtensie(geefRapportbestand(menupad, soort)));
}

QString geefInvoegtoepassingsmap(const QString& sjabloon)
{
    const QString plugins = Bestandssysteem::canoniek(geefInvoegtoepassingenFolder());
    QDir map(Bestandssysteem::canoniek(NsBestand::mapUitPad(sjabloon)));
    // Climbs from the folder of the template until one holds a .kplg file. The plug-in root ends
    // the search before it is looked into, and a template elsewhere climbs to the root of the
    // disk. Both paths are made canonical first, or the comparison could miss.
    do {
        if (map == QDir(plugins))
            break;
        if (!map.entryList({u"*.kplg"_s}, QDir::Files).isEmpty())
            return NsBestand::metScheider(map.path()) + u"Lib"_s;
    } while (!map.isRoot() && map.cdUp());
    return {};
}

QString geefRapportnaam(const QString& sjabloon)
{
    return ClsVertaler::vertaal(NsBestand::zonderExtensie(NsBestand::bestandsnaamUitPad(sjabloon)));
}

std::vector<RecentRapport> geefRecenteRapporten()
{
    std::vector<RecentRapport> lijst;
    // The size of the result is also the index under inspection. Striking brings the next entry to
    // that same index, so it must not advance then. With A, a, B the second is struck as double
    // and B is judged at place 1.
    while (lijst.size() < meesteRecente && !recent[lijst.size()].isEmpty()) {
        const QString bestand = recent[lijst.size()], plaats = plaatsVan(bestand);
        if (plaats.isEmpty() || isDubbelInRecent(bestand, int(lijst.size())) ||
            !Bestandssysteem::bestaat(Bestandssysteem::zoekBestand(bestand)))
            schrapUitRecent(lijst.size());
        else
            lijst.push_back({bestand, geefRapportnaam(bestand), plaats});
    }
    return lijst;
}

void voegToeAanRecent(const QString& sjabloon)
{
    // The entries before the place found move down over it, so a known report comes to the front
    // without doubling: adding C to A, B, C gives C, A, B. In a full list without a match the
    // place is clipped to the last, which drops off.
    for (size_t i = std::min(zoekInRecent(sjabloon), meesteRecente - 1); i > 0; --i)
        recent[i] = recent[i - 1];
    recent[0] = sjabloon;
}

void verwijderUitRecent(const QString& sjabloon)
{
    schrapUitRecent(zoekInRecent(sjabloon));
}

bool isDubbelInRecent(const QString& sjabloon, int index)
{
    // The search may also end at an empty entry or past the list; neither is a match, hence the
    // two further tests.
    const size_t eerste = zoekInRecent(sjabloon);
    return int(eerste) < index && eerste < meesteRecente && !recent[eerste].isEmpty();
}
} // namespace NsRapportHelper
