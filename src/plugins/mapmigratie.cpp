/*
 * Brings the folders of older versions to the present layout, and makes the folders that a user
 * needs. `migreerMappen` leads: it removes the program that an update set aside, then deals with
 * the old data folder and the old templates folder, each only if it is there. Work that may be the
 * user's isn't deleted but moved by `bergSjablonenOp` to a folder for old templates. The steps
 * test what is on disk, so a second run finds nothing left of what was moved.
 */
#include "mapmigratie.h"
#include "pakketten.h"
#include "platform/bestandssysteem.h"
#include "services/nsBestand.h"
#include "settings/bureauset.h"
#include "settings/nsInstellingen.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/websites.h"

using namespace Qt::StringLiterals;
using namespace NsKwistelFolder;
using Bestandssysteem::bestaat;
using Bestandssysteem::mapBestaat;

namespace
{
const QString oudeBureauset = u"Bureau rapporten"_s;

void verwijder(const QString& map, const QStringList& namen)
{
    for (const QString& naam : namen)
        if (bestaat(map + naam)) {
            // The attribute is reset first, because a read-only file may refuse to be deleted.
            NsBestand::zetBestandsattribuut(map + naam, Bestandssysteem::normaal);
            NsBestand::verwijderBestand(map + naam);
        }
}

void voegSamen(const QString& van, const QString& naar)
{
    Bestandssysteem::maakMappen(naar);
    // Folders that exist on both sides are merged level by level, and files are moved one at a
    // time. Renaming the whole folder would not do when the target is already there.
    for (const Bestandssysteem::Ingang& ingang : Bestandssysteem::inhoudVanMap(van)) {
        const QString oud = van + u'/' + ingang.naam, nieuw = naar + u'/' + ingang.naam;
        if (ingang.isMap)
            voegSamen(oud, nieuw);
        else
            NsBestand::hernoemBestand(oud, nieuw);
    }
    Bestandssysteem::verwijderMap(van);
}

// Beside what is there: what has the name of a present file is put away.
void verhuis(const QString& van, const QString& naar)
{
    if (!mapBestaat(van))
        return;
    voegSamen(van, NsBestand::zonderScheider(naar));
    // Does nothing when `voegSamen` has left no folder behind; otherwise the remainder moves to
    // the old templates under a free name.
    bergSjablonenOp(van);
}

void migreerBonusrapporten(const QString& gegevens)
{
    // Must precede `ruimGegevensOp`, which clears the folder that the languages are taken from.
    verhuis(gegevens + u"Language Kwistel"_s, geefBonusTaalFolder());
    const QString bonus = geefSjablonenFolder() + bonusrapporten;
    // The bonus reports are set aside only if they have the old "Lib Bonus" folder and no
    // "bonus.kplg", and only if nothing was set aside before, so an earlier copy isn't mixed with
    // a later one.
    if (!mapBestaat(oudeBonusmap()) && mapBestaat(bonus + u"/Lib Bonus"_s) && !bestaat(bonus + u"/bonus.kplg"_s))
        NsBestand::hernoemBestand(bonus, oudeBonusmap());
}

void ruimGegevensOp(const QString& map)
{
    constexpr int oudeAfbeeldingen = 20, oudeSjablonen = 8;
    QStringList namen = {u"foutbestand.bmp"_s, u"geenbestand.bmp"_s, u"noreportinfo.html"_s};
    // The pictures count from 0 and the templates from 1: "0.bmp" to "19.bmp", and "sj1.dat" to
    // "sj8.dat".
    for (int i = 0; i < oudeAfbeeldingen; ++i)
        namen << u"%1.bmp"_s.arg(i);
    for (int i = 1; i <= oudeSjablonen; ++i)
        namen << u"sj%1.dat"_s.arg(i);
    verwijder(map, namen);

    const QString rubriek = u"rubriek.dat"_s, kopie = geefProgrammaFolder() + rubriek;
    if (bestaat(map + rubriek)) {
        NsBestand::zetBestandsattribuut(map + rubriek, Bestandssysteem::normaal);
        NsBestand::kopieerBestand(map + rubriek, kopie, true);
        // The original goes only when the copy is really there, so a failed copy loses nothing.
        if (bestaat(kopie))
            verwijder(map, {rubriek});
    }
    Bestandssysteem::verwijderMap(map);
}

void vervangMap(Instellingen::Tekst& instelling, const QString& oud, const QString& nieuw)
{
    QString pad = instelling;
    // A stored path may hold either separator. "Kwistel sjablonen/Kwistel rapporten" becomes
    // "Kwistel-sjablonen/Kwistel-rapporten"; a path without the old folder names is stored again
    // as it was.
    for (const QChar scheider : {u'\\', u'/'})
        pad.replace(u"Kwistel sjablonen"_s + scheider + oud, u"Kwistel-sjablonen"_s + scheider + nieuw);
    instelling = pad;
}

void verhuisSjablonen(const QString& map)
{
    // The reports of older versions, with what the user may have made or changed among them.
    const QString grafisch = u"Grafische rapporten"_s;
    // These go aside before `verhuis`, or they would be merged into the present templates folder.
    // What remains in `map` after that is moved there.
    for (const QString& naam :
         {u"Standaard Kwistel rapporten"_s, u"Standaard "_s + oudeBureauset, u"Kwistel rapporten"_s, oudeBureauset,
          grafisch, u"Lib Kwistel"_s, u"kwistel.css"_s, u"Grafische rapporten.html"_s, u"Grafischerapporten.png"_s,
          u"Hooks.html"_s, u"Standaard rapporten.html"_s, u"Tekstrapporten.png"_s})
        bergSjablonenOp(map + naam);
    verhuis(map, geefSjablonenFolder());

    auto& paden = PreferencesReportPath;
    for (Instellingen::Tekst* pad : {&paden.TextAncestor, &paden.TextTreeRoot, &paden.TextDecendant}) {
        vervangMap(*pad, u"Kwistel rapporten"_s, u"Kwistel-rapporten"_s);
        vervangMap(*pad, oudeBureauset, bureauset);
    }
    // The last folder keeps its name here; only the folder above it gets the hyphen.
    for (Instellingen::Tekst* pad : {&paden.GraphicAncestor, &paden.GraphicDecendant})
        vervangMap(*pad, grafisch, grafisch);
    // Saved at once, since the folders have already moved and the old paths in the profile no
    // longer fit.
    NsInstellingen::schrijfVoorkeuren(NsProgrammaSettings::profielpad());
}
} // namespace

void migreerMappen()
{
    // The folder is empty here because the name is already a whole path.
    verwijder({}, {opzijgezetProgrammapad()});
    const QString gegevens = geefProgrammaFolder() + u"Kwistel bestanden/"_s;
    const QString sjablonen = geefProgrammaFolder() + u"Kwistel Sjablonen/"_s;
    verwijder(gegevens, {u"categorie.dat"_s});
    migreerBonusrapporten(gegevens);
    if (mapBestaat(gegevens))
        ruimGegevensOp(gegevens);
    // A user may have made the old name a link to the present folder.
    if (mapBestaat(sjablonen) && !Bestandssysteem::zelfdeBestand(sjablonen, geefSjablonenFolder()))
        verhuisSjablonen(sjablonen);
}

void maakGebruikersmappen()
{
    Bestandssysteem::maakMappen(geefGebruikersFolder()); // not every system has a Documents folder
    for (const QString& map : {geefGedcomFolder(), geefRapportuitvoerFolder(), geefStambomenFolder(),
                               geefVeiligheidskopieFolder(), geefGebruikersFolder() + u"Materiaal"_s})
        Bestandssysteem::maakMap(map);
}

void bergSjablonenOp(const QString& pad)
{
    if (!bestaat(pad) && !mapBestaat(pad))
        return;
    const QString weg = geefSjablonenFolder() + u"-Oude sjablonen/"_s; // no report menu shows such a name
    Bestandssysteem::maakMappen(weg);
    // The separator at the end is taken off first, or a folder would have no name left to keep.
    // `vrijeNaam` lets items of the same name from several runs lie side by side.
    NsBestand::hernoemBestand(
        pad, NsBestand::vrijeNaam(weg + NsBestand::bestandsnaamUitPad(NsBestand::zonderScheider(pad))));
}

QString oudeBonusmap()
{
    return geefSjablonenFolder() + u"-Oude bonus rapporten"_s;
}

ClsPlugin bonuspakket()
{
    // `soort` keeps its default, so the package is installed as a plug-in, with the lists and the
    // care for changed files that go with it.
    ClsPlugin pakket(bonusrapporten, geefBonusRapportenFolder());
    pakket.download = downloadpagina(u"bonus.zip"_s);
    return pakket;
}
