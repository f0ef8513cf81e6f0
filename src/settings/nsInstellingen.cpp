/*
 * Holds the preference sections and moves them between memory and a profile file. Reading and
 * writing both run through `secties`, and both use vastePaden to keep usual folders and templates
 * empty in the file but complete in memory. What is known of a file is kept by path in `bekend`,
 * which leesIni and schrijfIni share. The diagnostic switches elsewhere in the program follow
 * these settings only when leidDiagnoseAf is called.
 */
#include "nsInstellingen.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/tIniFile.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include <QScopeGuard>

using namespace Qt::StringLiterals;

NsInstellingen::SectiePreferencesMain PreferencesMain{{"PreferencesMain"}};
NsInstellingen::SectiePreferencesReport PreferencesReport{{"PreferencesReport"}};
NsInstellingen::SectiePreferencesReportPath PreferencesReportPath{{"PreferencesReportPath"}};
NsInstellingen::SectiePreferencesReportGraphic PreferencesReportGraphic{{"PreferencesReportGraphic"}};
NsInstellingen::SectiePreferencesReportText PreferencesReportText{{"PreferencesReportText"}};
NsInstellingen::SectiePreferencesScreen PreferencesScreen{{"PreferencesScreen"}};
NsInstellingen::SectiePreferencesScreenMain PreferencesScreenMain{{"PreferencesScreenMain"}};
NsInstellingen::SectiePreferencesScreenSource PreferencesScreenSource{{"PreferencesScreenSource"}};
NsInstellingen::SectiePreferencesScreenCalendar PreferencesScreenCalendar{{"PreferencesScreenCalendar"}};
NsInstellingen::SectiePreferencesPrivacy PreferencesPrivacy{{"PreferencesPrivacy"}};
NsInstellingen::SectiePreferencesGedcom PreferencesGedcom{{"PreferencesGedcom"}};
NsInstellingen::SectiePreferencesBackup PreferencesBackup{{"PreferencesBackup"}};
NsInstellingen::SectiePreferencesOnlineServices PreferencesOnlineServices{{"PreferencesOnlineServices"}};
NsInstellingen::SectiePreferencesOnlineServicesMyHeritage PreferencesOnlineServicesMyHeritage{
    {"PreferencesOnlineServicesMyHeritage"}};
NsInstellingen::SectiePreferencesUser PreferencesUser{{"PreferencesUser"}};
NsInstellingen::SectiePreferencesTest PreferencesTest{{"PreferencesTest"}};
NsInstellingen::SectieMystery Mystery{{"Mystery"}};

namespace
{
// In the order of the file.
Instellingen::Sectie* const secties[] = {
    &PreferencesMain,
    &PreferencesReport,
    &PreferencesReportPath,
    &PreferencesReportGraphic,
    &PreferencesReportText,
    &PreferencesScreen,
    &PreferencesScreenMain,
    &PreferencesScreenSource,
    &PreferencesScreenCalendar,
    &PreferencesPrivacy,
    &PreferencesGedcom,
    &PreferencesBackup,
    &PreferencesOnlineServices,
    &PreferencesOnlineServicesMyHeritage,
    &PreferencesUser,
    &PreferencesTest,
    &Mystery,
};

// TIniFile gets a pointer into this map. A std::map leaves its elements in place when others are
// added, so that pointer stays good when a second path comes in.
std::map<QString, TIniFile::Stand> bekend; // by path: there may be a second copy of the program
} // namespace

QString NsInstellingen::zekerheidstekst(int graad)
{
    // The index must be 0 to 3. Degree 0 has no text, and 2 and 3 share one.
    const QString teksten[] = {{}, u"waarschijnlijk"_s, u"misschien"_s, u"misschien"_s};
    return ClsVertaler::vertaal(teksten[graad]);
}

std::function<QString()> NsInstellingen::tekstrapport(const char16_t* bestand)
{
    // The folder is asked for when the function is called, not when the global sections are
    // constructed.
    return [bestand] { return NsKwistelFolder::geefRapportenFolder() + QString::fromUtf16(bestand); };
}

std::function<QString()> NsInstellingen::grafischRapport(const char16_t* bestand)
{
    return [bestand] { return NsKwistelFolder::geefGrafischeRapportenFolder() + QString::fromUtf16(bestand); };
}

namespace
{
// Folders and templates that stand where they always do. The file has an empty text for these: a full path would lead
// to the old place when somebody takes his settings to another user name or computer.
struct Vastpad {
    // Points at a field of a global section; not owned.
    Instellingen::Tekst* waarde;
    QString standaard;
};

std::vector<Vastpad> vastePaden()
{
    const QString map = NsKwistelFolder::geefGebruikersFolder();
    auto& pad = PreferencesReportPath;
    // These three are built from the user folder and not from their getters:
    // geefRapportuitvoerFolder and the like give the user's own choice first, so a moved folder
    // would pass for the usual one.
    std::vector<Vastpad> uit = {{&pad.Report, map + u"Rapportuitvoer/"_s},
                                {&pad.ReportAndPlugin, map + u"Invoegtoepassingen/"_s},
                                {&PreferencesBackup.BackupFolder, map + u"Veiligheidskopieën/"_s}};
    // The templates stand in the program folder, which does not depend on their own setting, so
    // their default can be asked directly.
    for (Instellingen::Tekst* sjabloon :
         {&pad.TextAncestor, &pad.TextTreeRoot, &pad.TextDecendant, &pad.GraphicAncestor, &pad.GraphicDecendant})
        uit.push_back({sjabloon, sjabloon->standaardwaarde()});
    return uit;
}
} // namespace

void NsInstellingen::leesVoorkeuren(const QString& pad)
{
    if (pad.isEmpty())
        return;
    const bool bestond = Bestandssysteem::bestaat(pad);
    leesIni(pad);
    if (!bestond)
        schrijfIni(pad);
}

void NsInstellingen::schrijfVoorkeuren(const QString& pad)
{
    if (!pad.isEmpty())
        schrijfIni(pad);
}

void NsInstellingen::leesIni(const QString& pad)
{
    TIniFile ini(pad, &bekend[pad]);
    for (Sectie* sectie : secties)
        sectie->lees(ini);
    // Has to come before the loop that fills the empty paths. Otherwise ini would get the full
    // paths, where the file has an empty text.
    for (const Sectie* sectie : secties)
        sectie->schrijf(ini);
    ini.isAlsGelezen();
    for (const Vastpad& vast : vastePaden())
        if (vast.waarde->isEmpty())
            *vast.waarde = vast.standaard;
}

void NsInstellingen::schrijfIni(const QString& pad)
{
    std::vector<Vastpad> leeg = vastePaden();
    // Keeps only the paths that equal the usual one. A backup folder moved to "D:/Kopie/" drops
    // out of the list and is written in full; an unmoved one is written empty.
    std::erase_if(leeg, [](const Vastpad& vast) { return vast.waarde->tekst() != vast.standaard; });
    for (const Vastpad& vast : leeg)
        *vast.waarde = QString();
    // Puts the paths back however the function ends, also by an exception. `ini` is made after
    // this guard and so destroyed before it, while `leeg` still exists when the guard runs.
    const auto terug = qScopeGuard([&] {
        for (const Vastpad& vast : leeg)
            *vast.waarde = vast.standaard;
    });
    TIniFile ini(pad, &bekend[pad]);
    for (const Sectie* sectie : secties)
        sectie->schrijf(ini);
    ini.UpdateFile();
}

void NsInstellingen::leidDiagnoseAf(bool bijStart)
{
    if (!isTestversie && !(bijStart && Mystery.ShowTestInfo))
        return;
    // SimulatieProduction overrules the two switches below: when it is on, the monitor and
    // Diagnose go off, whatever their own settings say. The order of texts depends on SimulateXP
    // alone.
    uitgebreidLoggen = !PreferencesTest.SimulatieProduction;
    myHeritageMonitor = uitgebreidLoggen && PreferencesTest.MyHeritageMonitor;
    Diagnose::zetActief(uitgebreidLoggen && PreferencesTest.CodeSite);
    gebruikCompareStringW = !PreferencesTest.SimulateXP;
}

// The bool serves only to have the assignment run during static initialisation; lettergrootte then
// points at the live field, so it follows later changes of the font size.
[[maybe_unused]] static const bool lettergrootteBekend = (Instellingen::lettergrootte = &PreferencesMain.FontSize);
