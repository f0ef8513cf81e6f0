// The settings file of older versions: fixed-size records in the old code page. The places below count from the start
// of the settings record.
#include "nsInstellingen.h"
#include "nsProgrammaInstellingen.h"
#include "platform/nsTekst.h"
#include "platform/stroom.h"
#include "platform/tRegistry.h"
#include "platform/uitzondering.h"
#include "services/nsKwistel.h"
#include <cstring>

using namespace Qt::StringLiterals;
using namespace NsProgrammaSettings;

namespace
{
// These three count from the start of the file, unlike the places in the tables further down. They
// adjoin: the path at 24 takes 260 bytes and ends at 284, and the four-byte sort value there ends
// at 288, where the record begins.
constexpr qint64 plaatsRecent = 24, plaatsSort = 284, plaatsRecord = 288;
// The record ends at byte 288 + 10364 = 10652 of a file of 10900 bytes; the tail is not read. The
// last row of getallen(), two numbers from 10356, ends exactly at 10364, so no place in the tables
// may go beyond that.
constexpr int padlengte = 260, recordlengte = 10364;

using Vlagwaarde = Waarde<bool>*;
using Getalwaarde = Waarde<int>*;
using Tekstwaarde = Waarde<QString>*;

// Consecutive fields, from the given place on.
struct Getallen {
    // Number i is the four bytes at plaats + 4 * i, so a row may only hold values that adjoin in
    // the record.
    int plaats;
    // Pointers to the global settings themselves: leesRecord() assigns through them, and the row
    // owns nothing.
    std::vector<Getalwaarde> velden;
};
// One byte for each flag: flag i is at plaats + i, and a byte other than zero means true.
struct Vlaggen {
    int plaats;
    std::vector<Vlagwaarde> velden;
};
// Text i starts at plaats + i * lengte, whatever the length of the text before it, because each
// one fills its whole field.
struct Teksten {
    int plaats;
    int lengte; // of each text
    std::vector<Tekstwaarde> velden;
};
// Consecutive bits of the word at a place, from the given bit on.
struct Bits {
    // The place of a four-byte word, which stays the same for the whole run; only the bit number
    // goes up.
    int plaats;
    // Bit 0 is the least significant. The first bit plus the number of fields may not exceed 32,
    // since Oudbestand::bit() shifts within one word.
    int eerste;
    std::vector<Vlagwaarde> velden;
};

// The person list had 19 columns then.
Getallen kolommen(int plaats, SectiePersonsList::PerKolom& reeks)
{
    Getallen uit{plaats, {}};
    // The bound is the old number of columns and not Personenkolom::aantal: 19 numbers from 844
    // end at 920, just before the next series at 924. With a larger bound, bytes of other settings
    // would be taken for columns. Columns from 19 on keep the value they had.
    for (std::size_t kolom = 0; kolom < 19; ++kolom)
        uit.velden.push_back(&reeks[kolom]);
    return uit;
}

// The number of texts follows from the size of the array, so a larger array reads more of the
// record. FileHistory has 10 paths of 260 bytes and covers 3245 up to 5845; with more entries it
// would read on into bytes that are not part of that list.
template <size_t N> Teksten rij(int plaats, int lengte, std::array<Waarde<QString>, N>& reeks)
{
    Teksten uit{plaats, lengte, {}};
    for (Waarde<QString>& waarde : reeks)
        uit.velden.push_back(&waarde);
    return uit;
}

// Windows differ in whether the height or the width comes first.
Getallen hoogteEerst(int plaats, Vensterplaats& v)
{
    // The order of the pointers is the order in the record and takes 16 bytes: MainScreen at 6992
    // ends where PersonsList starts, at 7008.
    return {plaats, {&v.ScreenTop, &v.ScreenLeft, &v.ScreenHeight, &v.ScreenWidth}};
}
Getallen breedteEerst(int plaats, Vensterplaats& v)
{
    // Only the last two differ from hoogteEerst(). With the wrong one of the two, a window gets
    // its height and width exchanged, without any error.
    return {plaats, {&v.ScreenTop, &v.ScreenLeft, &v.ScreenWidth, &v.ScreenHeight}};
}

// Second in the row at 6592 is PanelCenterWidth, so it comes from file byte 288 + 6592 + 4 = 6884.
// The ten numbers of that row end at 6632, where teksten() goes on with BackupFolder. A new row
// begins where bytes are skipped or belong to another table. A field inserted or removed within a
// row moves all later ones of that row to wrong bytes.
std::vector<Getallen> getallen()
{
    auto& Graphic = PreferencesReportGraphic;
    return {
        {4, {&PreferencesReport.GenerationAmount}},
        {276, {&PreferencesScreenCalendar.BornAfter}},
        {284, {&PreferencesScreenCalendar.DiedAfter}},
        {288, {&PreferencesScreen.ColorStandard}},
        {300,
         {&PreferencesScreen.ColorAncestors, &PreferencesScreen.ColorDescendants, &PreferencesScreen.ColorTreeRoot}},
        kolommen(844, PersonsList.ColumnVWidth),
        kolommen(924, PersonsList.ColumnOrder),
        kolommen(1084, PersonsList.ColumnWidth),
        {6448, {&PreferencesReport.FontSize}},
        {6592,
         {&MainScreen.MaterialWidth, &MainScreen.PanelCenterWidth, &MainScreen.ToolBarFileLeft,
          &MainScreen.ToolBarFileTop, &MainScreen.ToolBarGoToLeft, &MainScreen.ToolBarGoToTop,
          &MainScreen.ToolBarFamilyLeft, &MainScreen.ToolBarFamilyTop, &MainScreen.ToolBarReportLeft,
          &MainScreen.ToolBarReportTop}},
        {6892, {&PreferencesReportText.ImageWidth, &PreferencesReportText.ImageHeight, &Graphic.ImageWidth}},
        kolommen(6908, PersonsList.ColumnSort),
        hoogteEerst(6992, MainScreen),
        hoogteEerst(7008, PersonsList),
        breedteEerst(7024, ImageViewer),
        breedteEerst(7040, TextViewer),
        breedteEerst(7072, Maintenance),
        breedteEerst(7088, Screens),
        breedteEerst(7104, Calendar),
        {7164, {&PreferencesBackup.BackupMaximum}},
        hoogteEerst(7188, Check),
        hoogteEerst(7204, Note),
        {8904, {&Check.AgeLimit}},
        {8912, {&PreferencesReportText.CheckDeathAge}},
        breedteEerst(9176, Connect),
        {9192, {&PreferencesScreen.ColorSelection, &PreferencesScreen.ColorFrame, &PreferencesScreen.ColorSecondary}},
        {9208, {&PreferencesScreen.ColorPrimary}},
        {9216,
         {&PreferencesPrivacy.YearsAfterBirth, &PreferencesPrivacy.YearsAfterRelation,
          &PreferencesPrivacy.YearsAfterDeath}},
        breedteEerst(9308, Relationship),
        {9324, {&Relationship.SplitHorizontal, &Relationship.SplitVertical}},
        hoogteEerst(9340, Group),
        breedteEerst(9392, ReportScreen),
        {9408, {&ReportScreen.SplitHorizontal, &MainScreen.RelationshipWidth}},
        {9424, {&GroupSelection.RelationshipGenerations}},
        {9428,
         {&MainScreen.ToolBarSearchLeft, &MainScreen.ToolBarSearchTop, &MainScreen.RelationshipLeftColumnWidth,
          &MainScreen.RelationshipRightColumnWidth, &MainScreen.ChronologyColumnWidth, &MainScreen.FactColumn0Width,
          &MainScreen.FactColumn1Width}},
        hoogteEerst(9476, Plugin),
        {10012,
         {&Graphic.ColorMale, &Graphic.ColorFemale, &Graphic.ColorUnknown, &Graphic.AncestorsGenerations,
          &Graphic.DescendantGenerations}},
        {10044, {&Maintenance.ListWidth, &Maintenance.ColumnWidthList, &Maintenance.ColumnWidthResult}},
        hoogteEerst(10076, Help),
        {10356,
         {&PreferencesOnlineServicesMyHeritage.MinimalConfidence,
          &PreferencesOnlineServicesMyHeritage.MyHeritageError}},
    };
}

std::vector<Vlaggen> vlaggen()
{
    // Within this function Main is PreferencesScreenMain and hides the Main of the program
    // settings. In bits() there is no such alias, so Main.BigFont there is the program setting.
    auto& Main = PreferencesScreenMain;
    auto& Privacy = PreferencesPrivacy;
    // The fields of GroupSelection follow the record here, not their declaration: Lineage,
    // Matrilineal, Genealogy and DescendantFemale are in the row at 10032, and Witness and
    // Connections in the one at 9456.
    auto& Groep = GroupSelection;
    return {
        {1164, {&Main.ShowBaptismAndBurialDate}},
        {8908, {&PreferencesReportText.CheckDeath}},
        {9172, {&Main.ChronologyVisible, &Main.AutomaticTab}},
        {9212, {&PreferencesScreen.ColorIncludeLists}},
        {9228, {&Privacy.Active, &Privacy.PublishNothing, &Privacy.PublishName, &Privacy.PublishText}},
        {9297, {&PreferencesReportText.PublishSecretText}},
        {9356,
         {&Groep.Person, &Groep.Ancestor, &Groep.AncestorAndDescendant, &Groep.Descendant, &Groep.PartnerParent,
          &Groep.Parent, &Groep.Sibling, &Groep.Partner, &Groep.Child, &Groep.ChildPartner, &Groep.ChildPartnerParent,
          &Groep.SiblingPartner, &Groep.SiblingParentPartner}},
        {9456, {&Main.ShowImages, &Main.ShowNote, &Groep.Witness, &Groep.Connections}},
        {10032,
         {&PreferencesReportGraphic.PublishGender, &Groep.Lineage, &Groep.Matrilineal, &Groep.Genealogy,
          &Groep.DescendantFemale}},
        {10056, {&PreferencesReportText.PedigreeRepeat}},
    };
}

// Texts need no alignment, hence odd places such as 1165. The lengths are part of the layout: ten
// fields of 64 bytes from 7220 end at 7860, where the next row starts, and User.Zip, the third, is
// at 7220 + 2 * 64 = 7348.
std::vector<Teksten> teksten()
{
    auto& User = PreferencesUser;
    auto& Rapport = PreferencesReportPath;
    return {
        {1165, padlengte, {&Path.GedcomImport, &Path.GedcomExport, &Rapport.Report}},
        {2205, padlengte, {&Path.FileNew, &Path.FileOpen}},
        rij(3245, padlengte, Path.FileHistory),
        {6384, 64, {&PreferencesReport.Font}},
        rij(6452, 32, PreferencesReport.ReliabilityText),
        {6632, padlengte, {&PreferencesBackup.BackupFolder}},
        {7220,
         64,
         {&User.Name, &User.Street, &User.Zip, &User.Place, &User.County, &User.Land, &User.Telephone, &User.Fax,
          &User.Email, &User.WWW}},
        {7860, padlengte, {&Rapport.TextAncestor, &Rapport.TextTreeRoot, &Rapport.TextDecendant}},
        {8644, padlengte, {&Rapport.ReportAndPlugin}},
        {8916, 256, {&PreferencesReportText.CheckDeathText}},
        {9232, 65, {&PreferencesPrivacy.TextToPublish}},
        {9492, padlengte, {&Rapport.GraphicAncestor, &Rapport.GraphicDecendant}},
    };
}

// A word has several rows where bits between the runs are skipped or read elsewhere. The word at 8
// gives bits 0 to 7, 9 to 21, 23 to 25 and 27. In the words at 9416 and 9420, leesRecord() itself
// takes bit 31 of the first and bits 0, 1, 14 and 22 to 24 of the second, so no row may claim
// those.
std::vector<Bits> bits()
{
    auto& Rapport = PreferencesReport;
    auto& Tekst = PreferencesReportText;
    auto& Grafisch = PreferencesReportGraphic;
    auto& Scherm = PreferencesScreen;
    auto& Gedcom = PreferencesGedcom;
    auto& MyHeritage = PreferencesOnlineServicesMyHeritage;
    return {
        {0,
         5,
         {&Rapport.NumberingConsecutive, &Rapport.NumberingSub, &Rapport.NumberingRomain, &Rapport.LineMale,
          &Rapport.LineFemale, &Tekst.PublishNotePerson, &Tekst.PublishNoteBirth, &Tekst.PublishNoteMarriage,
          &Tekst.PublishNoteDeath, &Tekst.PublishChildren, &Tekst.PublishSource, &Tekst.PublishImage,
          &Rapport.GenerationLimit, &PreferencesScreenMain.ShowHint}},
        {8,
         0,
         {&PreferencesScreenMain.ShowReliability, &Tekst.PublishReligion, &Tekst.PublishOccupation,
          &Tekst.PublishAddress, &Tekst.PublishAdditional, &PreferencesScreenMain.ShowGender, &Tekst.PublishWitness,
          &Relationship.AutomaticCalculation}},
        {8,
         9,
         {&Rapport.PublishCode, &Scherm.ShowTabNote, &Scherm.ShowTabFile, &Scherm.ShowTabFact, &Scherm.ShowTabTodo,
          &Scherm.ShowListNote, &Scherm.ShowListFile, &Scherm.ShowListFact, &Scherm.ShowListTodo,
          &Scherm.ShowPersonNote, &Scherm.ShowPersonFile, &Scherm.ShowPersonFact, &Scherm.ShowPersonTodo}},
        {8, 23, {&Rapport.PublishIndex, &Tekst.NameOfDay, &Tekst.NameOfMonth}},
        {8, 27, {&PreferencesBackup.BackupOnExit}},
        {6580, 13, {&PreferencesMain.CheckForUpdates, &Rapport.Gendex}},
        {6580, 18, {&MyHeritage.MatchesPending, &MyHeritage.MatchesConfirmed, &MyHeritage.MatchesRejected}},
        {7120,
         0,
         {&MainScreen.ToolBarFileVisible, &MainScreen.ToolBarExtraVisible, &MainScreen.ToolBarPersonVisible,
          &MainScreen.ToolBarGotoVisible, &MainScreen.ToolBarScreenVisible, &MainScreen.ToolBarReportVisible,
          &MainScreen.ToolBarFamilyVisible, &MainScreen.ToolBarHelpVisible}},
        {7120, 12, {&PreferencesBackup.Files, &PreferencesBackup.Reindex}},
        {7120,
         16,
         {&Tekst.DescendentsGeneration, &Tekst.DescendentsBranch, &Screens.Visible, &Screens.Pin,
          &Tekst.PublishSingleImage}},
        {7120, 22, {&ReportDialog.ShowDetails, &Main.BigFont}},
        {7120, 26, {&PersonsList.LockSort, &Main.NotAutoComplete}},
        {9416, 0, {&Tekst.PublishLordship,       &Tekst.PublishFunction,      &Tekst.PublishEducation,
                   &Tekst.PublishDecoration,     &Tekst.PublishPredicate,     &Tekst.PublishTitle,
                   &Tekst.PublishMention,        &Tekst.PublishNotePublish,   &Gedcom.ExportFactAddress,
                   &Gedcom.ExportFactOccupation, &Gedcom.ExportFactFunction,  &Gedcom.ExportFactLordship,
                   &Gedcom.ExportFactDecoration, &Gedcom.ExportFactEducation, &Gedcom.ExportFactPredicate,
                   &Gedcom.ExportFactReligion,   &Gedcom.ExportFactTitle,     &Gedcom.ExportFactMention,
                   &Gedcom.ExportFactAdditional, &Gedcom.ExportSecretText,    &Gedcom.ExportSource,
                   &Gedcom.ExportCode,           &Gedcom.ExportWitness,       &Gedcom.ExportChild,
                   &Gedcom.ExportImage,          &Gedcom.ExportNotePublish,   &Gedcom.ExportNoteBirth,
                   &Gedcom.ExportNoteDeath,      &Gedcom.ExportNotePerson,    &Gedcom.ExportNoteRelation,
                   &Gedcom.ExportNonStandardTags}},
        {9420,
         2,
         {&Rapport.PresentToPast, &Rapport.PastToPresent, &Rapport.PublishReliability, &Tekst.PublishImagePartner,
          &GroupSelection.Relationship, &MainScreen.ToolBarSearchVisible,
          &PreferencesScreenMain.ShowRelationshipWithoutDescription, &Grafisch.PublishPedigreeNumber,
          &Grafisch.PublishPedigreeRepeat, &Grafisch.PublishRegisteredAncestors}},
        {9420,
         15,
         {&Grafisch.PublishDescendantDateAndPlace, &Gedcom.ImageOne, &Gedcom.ImagePublic, &Gedcom.ImageCopy,
          &Gedcom.UseSpfx, &MyHeritage.MyHeritageOffline}},
        {9420, 25, {&PreferencesOnlineServices.PrivacyFilter}},
    };
}

// Holds the start of the old file in memory and decodes values at places counted from the start of
// the file. Callers add plaatsRecord for anything in the record, and must keep place plus size
// within the 10652 bytes, because the number readers don't check it.
class Oudbestand
{
public:
    explicit Oudbestand(const QString& pad)
    {
        Bestandsstroom stroom(pad, Bestandsstroom::lezen);
        inhoud.resize(plaatsRecord + recordlengte);
        // A file that is too short ends in an exception here, so an object that exists has all its
        // bytes and the readers below need no error result.
        if (stroom.lees(inhoud.data(), inhoud.size()) != inhoud.size())
            throw Exception(u"Kan Kwistel.cfg niet lezen"_s);
    }
    int getal(qint64 plaats) const
    {
        qint32 waarde;
        // Copies the bytes instead of casting the pointer, since a place in the buffer need not be
        // aligned for an int. The bytes are taken in the order of the machine.
        std::memcpy(&waarde, inhoud.constData() + plaats, sizeof waarde);
        return waarde;
    }
    // Signed: a byte of 0xFF gives -1, not 255. For flags this makes no difference, but the tab
    // numbers are stored as they come.
    int klein(qint64 plaats) const { return qint8(inhoud[plaats]); }
    bool bit(qint64 plaats, int nummer) const { return (quint32(getal(plaats)) >> nummer) & 1; }
    QString tekst(qint64 plaats, int lengte) const
    {
        const QByteArrayView veld = QByteArrayView(inhoud).sliced(plaats, lengte);
        // The text ends at the first zero byte, and what follows in the field is ignored. Without
        // a zero the text fills the whole field, so the search must not go past lengte.
        const qsizetype einde = veld.indexOf('\0');
        return NsTekst::vanAnsi(einde < 0 ? veld : veld.first(einde));
    }

private:
    QByteArray inhoud;
};

// Walks the four tables and assigns straight to the global settings, then handles the values that
// fit none of the tables. Nothing is undone if a step raises.
void leesRecord(const Oudbestand& oud)
{
    for (const Getallen& rij : getallen())
        for (size_t i = 0; i < rij.velden.size(); ++i)
            *rij.velden[i] = oud.getal(plaatsRecord + rij.plaats + 4 * qint64(i));
    for (const Vlaggen& rij : vlaggen())
        for (size_t i = 0; i < rij.velden.size(); ++i)
            *rij.velden[i] = oud.klein(plaatsRecord + rij.plaats + qint64(i)) != 0;
    // The step is the field length of the row: the second path of the row at 2205, FileOpen, is
    // read from 288 + 2205 + 260 = 2753.
    for (const Teksten& rij : teksten())
        for (size_t i = 0; i < rij.velden.size(); ++i)
            *rij.velden[i] = oud.tekst(plaatsRecord + rij.plaats + rij.lengte * qint64(i), rij.lengte);
    // Here the place stays and the bit advances: ShowTabNote, second in the row {8, 9}, is bit 10
    // of the word at 288 + 8 = 296.
    for (const Bits& rij : bits())
        for (size_t i = 0; i < rij.velden.size(); ++i)
            *rij.velden[i] = oud.bit(plaatsRecord + rij.plaats, rij.eerste + int(i));

    // These three bytes directly follow the three paths from 7860, as 7860 + 3 * 260 = 8640. They
    // are numbers and not flags, so they can't go in vlaggen().
    MainScreen.TabMarriage = oud.klein(plaatsRecord + 8640);
    MainScreen.TabRegistration = oud.klein(plaatsRecord + 8641);
    MainScreen.TabLivingTogether = oud.klein(plaatsRecord + 8642);
    // The record has one width for what are now two columns, so each gets half. Integer division
    // drops an odd pixel: 201 gives 100 and 100.
    MainScreen.FactColumn2Width = MainScreen.FactColumn3Width = oud.getal(plaatsRecord + 10040) / 2;

    // Three bits with a sign.
    const int soort = (oud.getal(plaatsRecord + 9420) >> 22) & 7;
    // Two's complement in three bits: 0 to 3 stay as they are and 4 to 7 become -4 to -1, so 7
    // gives 7 - 8 = -1.
    PreferencesOnlineServicesMyHeritage.Type = soort < 4 ? soort : soort - 8;

    // One bit for each character set; without any the setting stays as it was.
    const struct {
        // The index in this array is the value that CharacterSet gets, so the order of the entries
        // matters.
        int plaats, bit;
    } karaktersets[] = {{9420, 1}, {9420, 0}, {9416, 31}, {9420, 14}};
    // The loop doesn't stop at the first match: if more than one bit is set, the highest index
    // wins. With the bits of 0 and 2 both set, the result is 2.
    for (int set = 0; set < 4; ++set)
        if (oud.bit(plaatsRecord + karaktersets[set].plaats, karaktersets[set].bit))
            PreferencesGedcom.CharacterSet = set;
}

// What the old version did not have, or kept elsewhere.
void zetVasteWaarden()
{
    // The language comes from the registry and not from the old file. Lower case matches the form
    // of the default, which also serves when the registry gives nothing.
    const QString taal = TRegistry::leesTekst(u"\\Software\\Stichting Kwistel\\Kwistel"_s, u"Language"_s, {}).toLower();
    Main.Language = taal.isEmpty() ? u"nederlands"_s : taal;
    // Differs from the default of 200 that the header gives this width, so a converted
    // installation starts with a narrower left panel than a new one.
    MainScreen.PanelLeftWidth = 185;
    MainScreen.PanelLeftHeight = 900;
    // Uses the position that leesRecord() has just read, so this must run after it: 721 gives 745.
    // It is the same distance as in the default of the header.
    MainScreen.ToolBarHelpLeft = MainScreen.ToolBarSearchLeft + 24;
    MainScreen.ToolBarHelpTop = 2;
    // Both main switches go off whatever the old file held, though leesRecord() does carry over
    // details such as PrivacyFilter and the MyHeritage choices.
    PreferencesOnlineServices.UseOnlineServices = false;
    PreferencesOnlineServices.UseMyHeritage = false;
    PreferencesReport.IECompatibilityMode = 7;
    PreferencesMain.FontSize = 12;
    PreferencesGedcom.ExportSecretTextWithoutMarks = false;
    // The material window takes over the place and size of the person list, also just read from
    // the record; before leesRecord() these four would copy the values from before the conversion.
    Material.ScreenTop = PersonsList.ScreenTop;
    Material.ScreenLeft = PersonsList.ScreenLeft;
    Material.ScreenHeight = PersonsList.ScreenHeight;
    Material.ScreenWidth = PersonsList.ScreenWidth;
    MaterialList.ColumnOrder.zetStandaard();
    MaterialList.ColumnSort.zetStandaard(0, 2);
    System.Dk = 0;
    programmaIniNaam = u"Kwistel.ini"_s;
}
} // namespace

// The order counts. The file is read completely before the first assignment, so one that is too
// short raises with all settings untouched. zetVasteWaarden() comes last because it builds on
// values from the record. The exact size of the file is not checked here, nor is the file deleted
// or anything saved: that is left to the caller.
void NsProgrammaSettings::leesCfg()
{
    const Oudbestand oud(oudeInstellingenPad());
    // This path and the sort value below precede the record, so they are read without adding
    // plaatsRecord.
    Main.Recent = oud.tekst(plaatsRecent, padlengte);
    PersonsList.Sort = oud.getal(plaatsSort);
    leesRecord(oud);
    zetVasteWaarden();
}
