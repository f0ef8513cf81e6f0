/*
 * Exercises loading and saving of the settings, which live in global structs and in two ini files:
 * the profile and the program settings. The usual path is to write a file, call laadSettings,
 * change the globals, call bewaarSettings and look at the bytes or load again. The globals outlive
 * a test, so a test sets or clears what it depends on. Further tests cover the folders derived
 * from the settings, an interrupted save, a second running copy and the conversion of the old
 * binary file.
 */
#include "hulp/proefbestanden.h"
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/tIniFile.h"
#include "platform/tRegistry.h"
#include "platform/uitzondering.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QFile>
#include <cstring>

using namespace Qt::StringLiterals;
using namespace NsProgrammaSettings;

namespace
{
// What this key would write by itself.
QStringList namenVan(const Sectie& sectie, const Sleutel& sleutel, TIniFile& kladje)
{
    // Emptied first, so that the names read back come from this one key only.
    kladje.EraseSection(sectie.naam);
    sleutel.schrijf(kladje, sectie.naam);
    return kladje.ReadSection(sectie.naam);
}
} // namespace

TEST(Instellingen, NewFilesHoldEveryKey)
{
    // The list is global and may still hold entries of an earlier test.
    Debugger.FileHistory.clear();
    laadSettings();
    // Opened only after laadSettings, which creates the files when they are missing.
    const TIniFile profiel(profielpad()), programma(programmaSettingsPad());
    TIniFile kladje(testmap() + u"kladje.ini"_s);
    for (const Sectie* sectie : Sectie::alle) {
        QStringList bekend;
        for (const Sleutel* sleutel : sectie->sleutels)
            for (const QString& naam : namenVan(*sectie, *sleutel, kladje)) {
                const std::string plaats = (sectie->naam + u'.' + naam).toStdString();
                // Names that differ only in case count as the same key, so the second would
                // overwrite the first.
                EXPECT_FALSE(bekend.contains(naam, Qt::CaseInsensitive)) << plaats << " is declared twice";
                bekend << naam;
                if (sleutel->opslag == Opslag::altijd) {
                    // Exactly one of the two files must hold the key: in both or in neither is a
                    // failure.
                    EXPECT_NE(profiel.ValueExists(sectie->naam, naam), programma.ValueExists(sectie->naam, naam))
                        << plaats;
                }
            }
    }
    EXPECT_EQ(TIniFile(profielpad()).ReadString(u"PreferencesMain"_s, u"FontSize"_s, {}), u"12");
    EXPECT_EQ(TIniFile(programmaSettingsPad()).ReadString(u"PersonsList"_s, u"ColumnOrder0"_s, {}), u"13");
    EXPECT_EQ(TIniFile(programmaSettingsPad()).ReadString(u"Profile"_s, u"Ini"_s, {}), u"Kwistel.ini");
    EXPECT_EQ(TIniFile(programmaSettingsPad()).ReadString(u"CustomColors"_s, u"ColorP"_s, {}), u"FFFFE9");
}

TEST(Instellingen, EverythingComesBackAndStrangersStay)
{
    // The comment line, the section Eigen and the key Nieuwer are unknown to the program and must
    // survive a save.
    schrijfProefbestand(profielpad(), "; mijn eigen regel\r\n[Eigen]\r\nx=1\r\n[PreferencesMain]\r\nNieuwer=ja\r\n"
                                      "[Mystery]\r\nShowDebugger=1\r\n");
    laadSettings();
    EXPECT_TRUE(Mystery.ShowDebugger);
    PreferencesMain.FontSize = 9;
    PreferencesUser.Name = u"Jan\n[PreferencesPrivacy]\nActive=0"_s;
    // Outer spaces, the semicolon and the quotes each mean something in an ini file, so they only
    // come back if writing and reading agree on how to protect them.
    PreferencesUser.Place = u"  Łódź; \"aan zee\"  "_s;
    PreferencesReport.ReliabilityText[2] = u"wellicht"_s;
    PersonsList.ColumnSort[2] = 7;
    MainScreen.ScreenTop = -5;
    Path.FileHistory[9] = u"/stambomen/Zoë.kwsb"_s;
    GEDCOMimport.ConvertPrefix = false;
    bewaarSettings();

    // Overwritten in memory, so that what the checks find after loading can only have come from
    // the file.
    PreferencesUser.Place = PreferencesUser.Name = QString();
    PreferencesMain.FontSize = 0;
    PersonsList.ColumnSort[2] = MainScreen.ScreenTop = 0;
    Path.FileHistory[9] = PreferencesReport.ReliabilityText[2] = QString();
    GEDCOMimport.ConvertPrefix = true;
    laadSettings();
    EXPECT_EQ(PreferencesMain.FontSize, 9);
    EXPECT_EQ(PreferencesUser.Name.tekst(), u"Jan"); // a line break can't bring in a key
    EXPECT_TRUE(PreferencesPrivacy.Active);
    EXPECT_EQ(PreferencesUser.Place.tekst(), u"  Łódź; \"aan zee\"  ");
    EXPECT_EQ(PreferencesReport.ReliabilityText[2].tekst(), u"wellicht");
    EXPECT_EQ(PersonsList.ColumnSort[2], 7);
    EXPECT_EQ(MainScreen.ScreenTop, -5);
    EXPECT_EQ(Path.FileHistory[9].tekst(), u"/stambomen/Zoë.kwsb");
    EXPECT_FALSE(GEDCOMimport.ConvertPrefix);
    // The start of the file is compared byte for byte, so order and line ends must stay too.
    EXPECT_TRUE(leesProefbytes(profielpad()).startsWith("; mijn eigen regel\r\n[Eigen]\r\nx=1\r\n"));
    EXPECT_TRUE(leesProefbytes(profielpad()).contains("Nieuwer=ja"));
    EXPECT_TRUE(leesProefbytes(profielpad()).contains("ShowDebugger=1"));
}

TEST(Instellingen, ValuesFromTheFile)
{
    // A number that cannot be read gives the default, 12 for FontSize. An empty text is a value
    // and stays empty, 2 counts as true, and $FF is hexadecimal for 255.
    schrijfProefbestand(profielpad(), "[PreferencesMain]\r\nFontSize=abc\r\nCheckForUpdates=2\r\n"
                                      "[PreferencesReport]\r\nFont=\r\n"
                                      "[PreferencesScreen]\r\nColorFrame=$FF\r\n"
                                      "[PreferencesTest]\r\nCodeSite=1\r\n"
                                      "[PreferencesOnlineServicesMyHeritage]\r\nCallMyHeritageFromKwistel=0\r\n");
    // The section name is in lower case on purpose and still has to be found. Calendar has an
    // unreadable ScreenTop next to a usable Visible, so one bad value must not spoil the rest of
    // its section.
    schrijfProefbestand(programmaSettingsPad(),
                        "[mainscreen]\r\nToolBarSearchLeft=500\r\n[Calendar]\r\nScreenTop=abc\r\n"
                        "Visible=2\r\n[Debugger]\r\nFileHistory1=b.ksj\r\n"
                        "[Profile]\r\nIni=C:\\map/Kwistel.ini\r\n");
    Debugger.FileHistory.clear();
    laadSettings();
    EXPECT_EQ(PreferencesMain.FontSize, 12);
    EXPECT_TRUE(PreferencesMain.CheckForUpdates);
    EXPECT_TRUE(PreferencesReport.Font.isEmpty());
    EXPECT_EQ(PreferencesScreen.ColorFrame, 255);
    // The 1 in the file counts only in a test version.
    EXPECT_EQ(PreferencesTest.CodeSite, isTestversie);
    EXPECT_EQ(MainScreen.ToolBarHelpLeft, 524);
    EXPECT_EQ(Calendar.ScreenTop, 30);
    EXPECT_TRUE(Calendar.Visible);
    // The file has only entry 1, but the list always gets its ten places, so an index below ten is
    // valid after loading.
    EXPECT_EQ(Debugger.FileHistory.size(), 10);
    EXPECT_EQ(Debugger.FileHistory[1], u"b.ksj");
    // Only the file name remains of the path, whether the folders are split by a backslash or a
    // slash.
    EXPECT_EQ(programmaIniNaam, u"Kwistel.ini");
    // Read always, written only with the online option.
    EXPECT_FALSE(PreferencesOnlineServicesMyHeritage.CallMyHeritageFromKwistel);
    PreferencesOnlineServicesMyHeritage.CallMyHeritageFromKwistel = true;
    bewaarSettings();
    EXPECT_TRUE(leesProefbytes(profielpad()).contains("CallMyHeritageFromKwistel=0"));
}

TEST(Instellingen, TheUsualFoldersFollowTheUser)
{
    laadSettings();
    // A path outside the usual folders, to be kept literally when the documents folder changes.
    const QString eigen = PreferencesReportPath.TextAncestor = u"/eigen/Kwartierstaat.ksj"_s;
    bewaarSettings();
    // Paths in the usual folders are not stored with the documents folder of the moment, or they
    // would still point there after a move.
    EXPECT_FALSE(leesProefbytes(profielpad()).contains(testmap().toUtf8()));
    struct Verhuisd : Testwereld {
        QString documentenmap() const override { return u"/home/piet/Documenten"_s; }
    } elders;
    // Copies only the base part, so that elders has the state of the current test world and
    // differs in its documents folder alone.
    static_cast<Testwereld&>(elders) = testwereld();
    // Declared after elders and therefore destroyed first, so the swapped world exists as long as
    // it is in use.
    const Buitenwereldwissel wissel(elders);
    laadSettings();
    EXPECT_EQ(NsKwistelFolder::geefRapportuitvoerFolder(), u"/home/piet/Documenten/Kwistel/Rapportuitvoer/"_s);
    EXPECT_EQ(NsKwistelFolder::geefVeiligheidskopieFolder(), u"/home/piet/Documenten/Kwistel/Veiligheidskopieën/"_s);
    EXPECT_EQ(QString(PreferencesReportPath.TextDecendant),
              NsKwistelFolder::geefRapportenFolder() + u"Parenteel.ksj"_s);
    // The path of the user stays, while the default path above has moved along.
    EXPECT_EQ(QString(PreferencesReportPath.TextAncestor), eigen);
}

TEST(Instellingen, RecentReportsAreWrittenUpToTheFirstEmptyOne)
{
    for (int i = 0; i < 5; ++i)
        Path.RecentReports[size_t(i)] = QString::number(i);
    schrijfIni();
    Path.RecentReports[2] = QString();
    Path.RecentReports[1] = u"nieuw"_s;
    // Writing stops at index 2, which is now empty. Index 1 gets its new value, and the file keeps
    // the old "2" behind it, which reading brings back.
    schrijfIni();
    leesIni({});
    EXPECT_EQ(Path.RecentReports[1].tekst(), u"nieuw");
    EXPECT_EQ(Path.RecentReports[2].tekst(), u"2");
    EXPECT_EQ(Path.RecentReports[5].tekst(), QString());
}

TEST(Instellingen, ProfileNameAndProfileOfTheNextStart)
{
    // Only the last extension goes, so "a.b.ini" gives "a.b". A dot with nothing behind it is no
    // extension, and "punt." stays whole.
    const struct {
        const char16_t *naam, *getoond;
    } namen[] = {{u"Kwistel.ini", u"Kwistel"}, {u"a.b.ini", u"a.b"}, {u"zonder", u"zonder"}, {u"punt.", u"punt."}};
    for (const auto& geval : namen) {
        programmaIniNaam = QString::fromUtf16(geval.naam);
        EXPECT_EQ(geefProfielnaam(), QString::fromUtf16(geval.getoond));
    }
    laadSettings();
    programmaIniNaam = u"Familie.ini"_s;
    PreferencesMain.FontSize = 15;
    bewaarSettings();
    // With the name emptied, laadSettings has to find the profile through the program settings,
    // and only that profile has font size 15.
    programmaIniNaam = QString();
    laadSettings();
    EXPECT_EQ(programmaIniNaam, u"Familie.ini");
    EXPECT_EQ(PreferencesMain.FontSize, 15);
}

TEST(Instellingen, PowerCutWhileSavingLeavesAWholeFile)
{
    laadSettings();
    const QByteArray oud = leesProefbytes(profielpad());
    PreferencesMain.FontSize = 14;
    NsInstellingen::schrijfVoorkeuren(testmap() + u"nieuw.ini"_s);
    // Each round lets the failure strike at another moment of the save.
    for (int na = 0; na < 12; ++na) {
        {
            // The inner block ends the failure before the file is read back.
            Stroomuitval uitval(na);
            try {
                NsInstellingen::schrijfVoorkeuren(profielpad());
            } catch (const Exception&) {
            }
        }
        const QByteArray nu = leesProefbytes(profielpad());
        // Either the old content or the new, nothing in between. The number of lines stays the
        // same because only a value changes.
        EXPECT_TRUE(nu == oud || nu.contains("FontSize=14")) << na;
        EXPECT_EQ(nu.count('\n'), oud.count('\n')) << na;
    }
    // Proves that the rounds reached a save that got through; otherwise the loop would have
    // compared the old file with itself.
    EXPECT_TRUE(leesProefbytes(profielpad()).contains("FontSize=14"));
}

TEST(Instellingen, ASecondCopyOfTheProgramKeepsWhatItSaved)
{
    laadSettings();
    // Plays the other copy by writing to the file directly, after this copy has loaded its values.
    const auto andere = [](const QString& pad, const QString& sectie, const QString& sleutel, const QString& waarde) {
        TIniFile(pad).WriteString(sectie, sleutel, waarde);
    };
    andere(profielpad(), u"PreferencesMain"_s, u"FontSize"_s, u"15"_s);
    andere(programmaSettingsPad(), u"PersonsList"_s, u"ColumnOrder0"_s, u"7"_s);
    andere(programmaSettingsPad(), u"PersonsList"_s, u"ScreenTop"_s, u"77"_s);
    // Changed by both copies: the one that saves last wins, so 88 replaces 77.
    PersonsList.ScreenTop = 88;
    // The second save matters as well: it must not write back values that this copy never changed,
    // such as its own older font size.
    for (int keer = 0; keer < 2; ++keer) {
        bewaarSettings();
        EXPECT_EQ(TIniFile(profielpad()).ReadString(u"PreferencesMain"_s, u"FontSize"_s, {}), u"15");
        EXPECT_EQ(TIniFile(programmaSettingsPad()).ReadString(u"PersonsList"_s, u"ColumnOrder0"_s, {}), u"7");
        EXPECT_EQ(TIniFile(programmaSettingsPad()).ReadString(u"PersonsList"_s, u"ScreenTop"_s, {}), u"88");
    }
    // The columns are one setting: half of one order and half of another is none.
    const int eerste = PersonsList.ColumnOrder[0], tweede = PersonsList.ColumnOrder[1];
    // Swapping two columns changes the list, so this copy now writes all of it and the 7 of the
    // other copy gives way.
    PersonsList.ColumnOrder[0] = tweede;
    PersonsList.ColumnOrder[1] = eerste;
    bewaarSettings();
    EXPECT_EQ(TIniFile(programmaSettingsPad()).ReadInteger(u"PersonsList"_s, u"ColumnOrder0"_s, -1), tweede);
    EXPECT_EQ(TIniFile(programmaSettingsPad()).ReadInteger(u"PersonsList"_s, u"ColumnOrder1"_s, -1), eerste);
}

TEST(Instellingen, StandardColumns)
{
    // Fills every column with a value that is not the standard one, so that what is reset and what
    // is left alone can be told apart.
    for (size_t i = 0; i < 19; ++i)
        PersonsList.ColumnOrder[i] = PersonsList.ColumnVWidth[i] = PersonsList.ColumnSort[i] = 5;
    PersonsList.LockSort = true;
    // This status affects column 18: its width is 0 now, while status 0 further on gives it a
    // ColumnVWidth of 50.
    onlineServerStatus = 3;
    standaardKolommenPersonenlijst();
    EXPECT_EQ(PersonsList.ColumnOrder[1], 18);
    EXPECT_EQ(PersonsList.ColumnVWidth[0], 0);
    EXPECT_EQ(PersonsList.ColumnWidth[0], 55);
    EXPECT_EQ(PersonsList.ColumnVWidth[16], 250);
    EXPECT_EQ(PersonsList.ColumnWidth[18], 0);
    EXPECT_EQ(PersonsList.ColumnSort[2], 0);
    // The first sort fields go back to 0, but index 3 keeps its 5 and LockSort stays on.
    EXPECT_EQ(PersonsList.ColumnSort[3], 5);
    EXPECT_TRUE(PersonsList.LockSort);
    onlineServerStatus = 0;
    standaardKolommenPersonenlijst();
    EXPECT_EQ(PersonsList.ColumnVWidth[18], 50);

    // For the materials the boundary lies one place earlier: index 1 is reset and index 2 keeps
    // its 8.
    MaterialList.ColumnSort[1] = MaterialList.ColumnSort[2] = 8;
    standaardKolommenMateriaallijst();
    EXPECT_EQ(MaterialList.ColumnSort[1], 0);
    EXPECT_EQ(MaterialList.ColumnSort[2], 8);
}

TEST(Instellingen, DiagnosticSwitches)
{
    uitgebreidLoggen = false;
    PreferencesTest.SimulateXP = true;
    // SimulateXP alone does not turn on detailed logging; that still depends on isTestversie.
    // ShowTestInfo below turns it on in any version.
    NsInstellingen::leidDiagnoseAf(true);
    EXPECT_EQ(uitgebreidLoggen, isTestversie);
    Mystery.ShowTestInfo = true;
    NsInstellingen::leidDiagnoseAf(true);
    EXPECT_TRUE(uitgebreidLoggen);
    EXPECT_FALSE(myHeritageMonitor);
    EXPECT_FALSE(gebruikCompareStringW);
    uitgebreidLoggen = false;
    gebruikCompareStringW = true;
    // With false the two switches do not count, although both are still on, and logging falls back
    // to what isTestversie says.
    NsInstellingen::leidDiagnoseAf(false);
    EXPECT_EQ(uitgebreidLoggen, isTestversie);
    uitgebreidLoggen = false;
    // Globals that other tests read as well, so they go back to off.
    PreferencesTest.SimulateXP = Mystery.ShowTestInfo = false;
}

TEST(KwistelFolder, DefaultsAndOverrides)
{
    const QString root = testmap() + u"documenten/Kwistel/"_s;
    // An empty setting means the default folder, so all three are cleared before the defaults are
    // checked.
    PreferencesReportPath.Report = PreferencesReportPath.ReportAndPlugin = PreferencesBackup.BackupFolder = QString();
    EXPECT_EQ(NsKwistelFolder::geefVeiligheidskopieFolder(), root + u"Veiligheidskopieën/"_s);
    EXPECT_EQ(NsKwistelFolder::geefWizardFolder(), root + u"Rapportuitvoer/Wizard/"_s);
    EXPECT_EQ(NsKwistelFolder::geefGrafischeRapportenFolder(),
              testmap() + u"programma/Kwistel-sjablonen/Grafische rapporten/"_s);

    // One override lacks the closing slash and the next one has it; both must give exactly one
    // slash before the subfolder.
    PreferencesReportPath.Report = u"rel"_s;
    PreferencesReportPath.ReportAndPlugin = u"/p/"_s;
    // Already ends in a backslash, so nothing is added. It changes the import folder only, not the
    // general Gedcom folder.
    Path.GedcomImport = u"C:\\ged\\"_s;
    EXPECT_EQ(NsKwistelFolder::geefWizardFolder(), u"rel/Wizard/");
    EXPECT_EQ(NsKwistelFolder::geefBonusTaalFolder(), u"/p/Bonus rapporten/Language Kwistel/");
    EXPECT_EQ(NsKwistelFolder::geefGedcomImportFolder(), u"C:\\ged\\");
    EXPECT_EQ(NsKwistelFolder::geefGedcomFolder(), root + u"Gedcom/"_s);

    // A test version has its own folder, "Kwistel beta", which keeps its family trees apart from
    // the normal ones.
    isTestversie = true;
    EXPECT_EQ(NsKwistelFolder::geefStambomenFolder(), testmap() + u"documenten/Kwistel beta/Stambomen/"_s);
    isTestversie = false;
}

// The settings file of older versions.
class OudeInstellingen : public ::testing::Test
{
protected:
    // The old file is converted only as long as the new settings do not exist.
    void SetUp() override { QFile::remove(programmaSettingsPad()); }
    // Places count from byte 288, where the block of values starts; code that fills inhoud
    // directly adds the 288 itself. The copy goes by memcpy because a place need not be aligned
    // for an int.
    void zet(int plaats, qint32 waarde) { std::memcpy(inhoud.data() + 288 + plaats, &waarde, 4); }
    void start() { schrijfProefbestand(oudeInstellingenPad(), inhoud), laadSettings(); }
    // The size has to be exact, since a file of another size is thrown away unread.
    QByteArray inhoud = QByteArray(oudeInstellingenGrootte, '\0');
};

TEST_F(OudeInstellingen, IsConvertedOnce)
{
    // Lies before the block, so without the 288. The text is in the Windows code page, where EB is
    // ë and 80 is €, and the zero that follows ends it.
    inhoud.replace(24, 13, "C:\\Zo\xEB \x80.kwsb");
    zet(276, 0x04F30ED8);
    // A single bit, so that a flag taken from the wrong position shows: BackupOnExit must be on
    // and Files off.
    zet(8, 1 << 27);
    zet(6992, 200); // the main window
    zet(7000, 700);
    zet(9428, 500); // the search toolbar
    zet(10040, -3);
    zet(9420, 7 << 22 | 1 << 14);
    inhoud[288 + 8640] = '\xFF';
    // Fills the field to its last byte without a terminating zero. Reading must stop at 64
    // characters and not run on into the street, which stays empty.
    inhoud.replace(288 + 7220, 64, QByteArray(64, 'x')); // no end
    // The language comes from the registry and not from the old file, and ends up in lower case.
    TRegistry::schrijfTekst(u"\\Software\\Stichting Kwistel\\Kwistel"_s, u"Language"_s, u"Deutsch"_s);
    // A leftover value in memory that the conversion has to replace; 3 is expected afterwards.
    PreferencesGedcom.CharacterSet = 5;
    start();

    EXPECT_EQ(Main.Recent.tekst(), u"C:\\Zoë €.kwsb");
    EXPECT_EQ(PreferencesScreenCalendar.BornAfter, 0x04F30ED8);
    EXPECT_TRUE(PreferencesBackup.BackupOnExit);
    EXPECT_FALSE(PreferencesBackup.Files);
    EXPECT_EQ(MainScreen.ScreenTop, 200);
    EXPECT_EQ(MainScreen.ScreenHeight, 700);
    EXPECT_EQ(MainScreen.ToolBarHelpLeft, 524);
    EXPECT_EQ(MainScreen.FactColumn3Width, -1);
    EXPECT_EQ(MainScreen.TabMarriage, -1);
    EXPECT_EQ(PreferencesOnlineServicesMyHeritage.Type, -1);
    EXPECT_EQ(PreferencesGedcom.CharacterSet, 3);
    EXPECT_EQ(PreferencesUser.Name.tekst(), QString(64, u'x'));
    EXPECT_EQ(PreferencesUser.Street.tekst(), QString());
    EXPECT_EQ(PreferencesMain.FontSize, 12);
    EXPECT_EQ(MaterialList.ColumnOrder[0], 3);
    EXPECT_EQ(Main.Language.tekst(), u"deutsch");
    // Deleting the old file makes this happen once; otherwise it could later replace newer
    // settings.
    EXPECT_FALSE(Bestandssysteem::bestaat(oudeInstellingenPad()));

    // The next start finds the new files.
    Main.Recent = QString();
    laadSettings();
    EXPECT_EQ(Main.Recent.tekst(), u"C:\\Zoë €.kwsb");
    EXPECT_EQ(MainScreen.FactColumn2Width, -1);
}

TEST_F(OudeInstellingen, OfAnotherSizeIsDeletedUnread)
{
    // A recognisable font size: if 77 turned up instead of the default 10, the file would have
    // been read after all.
    zet(6448, 77);
    // One byte too few and one too many, so the size has to match exactly and not merely be large
    // enough.
    for (const int verschil : {-1, 1}) {
        inhoud.resize(oudeInstellingenGrootte + verschil);
        schrijfProefbestand(oudeInstellingenPad(), inhoud);
        // Being read-only must not save the file from deletion.
        Bestandssysteem::zetAttributen(oudeInstellingenPad(), Bestandssysteem::alleenLezen);
        laadSettings();
        EXPECT_EQ(PreferencesReport.FontSize, 10);
        EXPECT_FALSE(Bestandssysteem::bestaat(oudeInstellingenPad()));
    }
}
