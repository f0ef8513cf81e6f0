#pragma once
#include "services/instelling.h"
#include "settings/personenkolom.h"
#include <QStringList>

// What the program remembers by itself between two runs: window places, list columns, the options last chosen in a
// dialog, the last folders and files. [Calendar] ScreenTop of the program-settings file reads
// NsProgrammaSettings::Calendar.ScreenTop in code. Here too are the load at start and the save of everything.
namespace NsProgrammaSettings
{
using namespace Instellingen;

struct SectieCalendar : Vensterplaats {
    Vlag Visible{this, "Visible", false};
};

struct SectieCheck : Vensterplaats {
    Vlag NoRelation{this, "NoRelation", false};
    Vlag Double{this, "Double", false};
    Vlag Loop{this, "Loop", false};
    Getal MinimalSimilarity{this, "MinimalSimilarity", 85}; // percent
    Vlag Database{this, "Database", false};
    Vlag Age{this, "Age", false};
    Vlag Gender{this, "Gender", false};
    Vlag Stillborn{this, "Stillborn", false};
    Vlag DateOrder{this, "DateOrder", false};
    Vlag Person{this, "Person", false};
    Vlag Partner{this, "Partner", false};
    Vlag Child{this, "Child", false};
    Vlag Parent{this, "Parent", false};
    Vlag Fact{this, "Fact", false};
    Vlag Excluded{this, "Excluded", false};
    Vlag Mark{this, "Mark", false};
    Vlag DoubleMaterial{this, "DoubleMaterial", false};
    Getal AgeLimit{this, "AgeLimit", 100};
};

struct SectieGroup : Vensterplaats {
    Vlag Visible{this, "Visible", false};
    Getal PanleLeftWidth{this, "PanleLeftWidth", 300};
};

struct SectieGroupSelection : Sectie {
    Vlag Person{this, "Person", true};
    Vlag Ancestor{this, "Ancestor", false};
    Vlag Lineage{this, "Lineage", false};
    Vlag Matrilineal{this, "Matrilineal", false};
    Vlag AncestorAndDescendant{this, "AncestorAndDescendant", false};
    Vlag Descendant{this, "Descendant", false};
    Vlag Genealogy{this, "Genealogy", false};
    Vlag DescendantFemale{this, "DescendantFemale", false};
    Vlag Relationship{this, "Relationship", false};
    Getal RelationshipGenerations{this, "RelationshipGenerations", 3};
    Vlag Parent{this, "Parent", false};
    Vlag Sibling{this, "Sibling", false};
    Vlag SiblingPartner{this, "SiblingPartner", false};
    Vlag SiblingParentPartner{this, "SiblingParentPartner", false};
    Vlag Partner{this, "Partner", false};
    Vlag PartnerParent{this, "PartnerParent", false};
    Vlag Child{this, "Child", false};
    Vlag ChildPartner{this, "ChildPartner", false};
    Vlag ChildPartnerParent{this, "ChildPartnerParent", false};
    Vlag Witness{this, "Witness", false};
    Vlag Connections{this, "Connections", false};
};

struct SectieMain : Sectie {
    Tekst Recent{this, "Recent"}; // the last opened tree
    Vlag BigFont{this, "BigFont", false};
    Vlag NotAutoComplete{this, "NotAutoComplete", false};
    Getal ShowAutoUpdate{this, "ShowAutoUpdate", 0}; // a packed date: no offer of updates before it
    Tekst Language{this, "Language", QStringLiteral("nederlands")};
    Getal PackFactor{this, "PackFactor", 10}; // percent
    Getal PackMinimum{this, "PackMinimum", 10};
};

struct SectieMainScreen : Vensterplaats { // ScreenTop holds the left edge and ScreenLeft the top edge
    Vlag Maximized{this, "Maximized", false};
    Getal MaterialWidth{this, "MaterialWidth", 240};
    Getal PanelFotoTitleHeight{this, "PanelFotoTitleHeight", 30};
    Getal PanelLeftWidth{this, "PanelLeftWidth", 200};
    Getal PanelLeftHeight{this, "PanelLeftHeight", 900};
    Getal MdPartnerPos{this, "MdPartnerPos", 0};
    Getal MdPartnerHeight{this, "MdPartnerHeight", 75};
    Getal MdChildPos{this, "MdChildPos", 75};
    Getal MdChildHeight{this, "MdChildHeight", 75};
    Getal MdParentPos{this, "MdParentPos", 150};
    Getal MdParentHeight{this, "MdParentHeight", 75};
    Getal MdSiblingPos{this, "MdSiblingPos", 225};
    Getal MdSiblingHeight{this, "MdSiblingHeight", 75};
    Getal PanelCenterWidth{this, "PanelCenterWidth", 350};
    Getal RelationshipWidth{this, "RelationshipWidth", 75};
    Getal ToolBarFileLeft{this, "ToolBarFileLeft", 11};
    Getal ToolBarFileTop{this, "ToolBarFileTop", 2};
    Getal ToolBarGoToLeft{this, "ToolBarGoToLeft", 227};
    Getal ToolBarGoToTop{this, "ToolBarGoToTop", 2};
    Getal ToolBarFamilyLeft{this, "ToolBarFamilyLeft", 593};
    Getal ToolBarFamilyTop{this, "ToolBarFamilyTop", 2};
    Getal ToolBarReportLeft{this, "ToolBarReportLeft", 415};
    Getal ToolBarReportTop{this, "ToolBarReportTop", 2};
    Getal ToolBarSearchLeft{this, "ToolBarSearchLeft", 721};
    Getal ToolBarSearchTop{this, "ToolBarSearchTop", 2};
    Getal ToolBarHelpLeft{this, "ToolBarHelpLeft", [this] { return ToolBarSearchLeft + 24; }};
    Getal ToolBarHelpTop{this, "ToolBarHelpTop", 2};
    Vlag ToolBarFileVisible{this, "ToolBarFileVisible", true};
    Vlag ToolBarPersonVisible{this, "ToolBarPersonVisible", true};
    Vlag ToolBarExtraVisible{this, "ToolBarExtraVisible", true};
    Vlag ToolBarGotoVisible{this, "ToolBarGotoVisible", true};
    Vlag ToolBarScreenVisible{this, "ToolBarScreenVisible", true};
    Vlag ToolBarReportVisible{this, "ToolBarReportVisible", true};
    Vlag ToolBarFamilyVisible{this, "ToolBarFamilyVisible", true};
    Vlag ToolBarSearchVisible{this, "ToolBarSearchVisible", true};
    Vlag ToolBarHelpVisible{this, "ToolBarHelpVisible", true};
    Getal TabMarriage{this, "TabMarriage", 0};
    Getal TabRegistration{this, "TabRegistration", 0};
    Getal TabLivingTogether{this, "TabLivingTogether", 0};
    Getal TabCurrent{this, "TabCurrent", 0};
    Getal RelationshipLeftWidth{this, "RelationshipLeftWidth", 209};
    Getal RelationshipLeftColumnWidth{this, "RelationshipLeftColumnWidth", 75};
    Getal RelationshipRightColumnWidth{this, "RelationshipRightColumnWidth", 75};
    Getal ChronologyColumnWidth{this, "ChronologyColumnWidth", 45};
    Getal FactColumn0Width{this, "FactColumn0Width", 95};
    Getal FactColumn1Width{this, "FactColumn1Width", 85};
    Getal FactColumn2Width{this, "FactColumn2Width", 100};
    Getal FactColumn3Width{this, "FactColumn3Width", 100};
    Getal PersonPanelTop{this, "PersonPanelTop", 270};
    Getal BirthPanelTop{this, "BirthPanelTop", 400};
    Getal MarriagePanelTop{this, "MarriagePanelTop", 400};
    Getal DeathPanelTop{this, "DeathPanelTop", 400};
    Getal FactPanelTop{this, "FactPanelTop", 233};
    Getal RelationshipPanelTop{this, "RelationshipPanelTop", 243};
    Getal GroupPanelTop{this, "GroupPanelTop", 200};
};

struct SectieMaintenance : Vensterplaats {
    Vlag Visible{this, "Visible", false};
    Getal ListWidth{this, "ListWidth", 400};
    Getal ColumnWidthList{this, "ColumnWidthList", 200};
    Getal ColumnWidthResult{this, "ColumnWidthResult", 100};
    Getal Last{this, "Last", 0};
};

struct SectieNote : Vensterplaats {
    Vlag Visible{this, "Visible", false};
};

int halveSchermbreedte();
int halveSchermhoogte();
struct SectieComposedDialog : Sectie {
    Getal ScreenHorizontalCentre{this, "ScreenHorizontalCentre", halveSchermbreedte};
    Getal ScreenVerticalCentre{this, "ScreenVerticalCentre", halveSchermhoogte};
};

struct SectiePath : Sectie {
    Tekst GedcomImport{this, "GedcomImport"};
    Tekst GedcomExport{this, "GedcomExport"};
    Tekst ReportSave{this, "ReportSave"};
    Tekst FileNew{this, "FileNew"};
    Tekst FileOpen{this, "FileOpen"};
    Tekst Files{this, "Files"};
    Reeks<QString, 10> FileHistory{this, "FileHistory0"}; // trees, the last opened first
    Reeks<QString, 10> RecentReports{this, "RecentReports0", {}, Opslag::schrijvenTotLege};
};

// ColumnOrder: the column at each position. ColumnWidth: the width that a hidden column gets back. ColumnVWidth: the
// width now, 0 when hidden. ColumnSort: 1 + the column of each sort key, ended by 0.
int breedtePersonenkolom(int kolom);
int zichtbareBreedtePersonenkolom(int kolom);
int personenkolomOpPlaats(int plaats);
struct SectiePersonsList : Vensterplaats {
    Vlag Visible{this, "Visible", false};
    using PerKolom = Reeks<int, Personenkolom::aantal>;
    PerKolom ColumnOrder{this, "ColumnOrder0", personenkolomOpPlaats};
    PerKolom ColumnWidth{this, "ColumnWidth0", breedtePersonenkolom};
    PerKolom ColumnVWidth{this, "ColumnVWidth0", zichtbareBreedtePersonenkolom};
    PerKolom ColumnSort{
        this, "ColumnSort0", {sorteersleutel(Personenkolom::achternaam), sorteersleutel(Personenkolom::voornaam)}};
    Vlag LockSort{this, "LockSort", false};
    Getal Sort{this, "Sort", 1};
};

struct SectieRelationship : Vensterplaats {
    Vlag Visible{this, "Visible", false};
    Getal SplitHorizontal{this, "SplitHorizontal", 325};
    Getal SplitVertical{this, "SplitVertical", 300};
    Vlag AutomaticCalculation{this, "AutomaticCalculation", false};
};

struct SectieReportDialog : Vensterplaats { // ScreenTop holds the left edge and ScreenLeft the top edge
    Vlag ShowDetails{this, "ShowDetails", false};
};

struct SectieReportScreen : Vensterplaats { // ScreenTop holds the left edge and ScreenLeft the top edge
    Vlag Visible{this, "Visible", false};
    Getal SplitHorizontal{this, "SplitHorizontal", 200};
};

struct SectieScreens : Vensterplaats {
    Vlag Visible{this, "Visible", true};
    Vlag Pin{this, "Pin", true};
};

struct SectieGEDCOMimport : Sectie {
    Vlag InCurrenTree{this, "InCurrenTree", false};
    Vlag UnknownToNote{this, "UnknownToNote", false};
    Vlag ConvertPrefix{this, "ConvertPrefix", true};
    Vlag NameUpperAndLowercase{this, "NameUpperAndLowercase", true};
};

struct SectieMaterial : Vensterplaats {
    Getal PanelRT{this, "PanelRT", 290};
    Getal PanelRTT{this, "PanelRTT", 203};
    Getal PanelLeftWidth{this, "PanelLeftWidth", 300};
    Getal GrdPersonenColumnWidth1{this, "GrdPersonenColumnWidth1", 300};
    Getal GrdPersonenColumnWidth2{this, "GrdPersonenColumnWidth2", 300};
};

struct SectieMaterialList : Sectie {
    Vlag Visible{this, "Visible", false};
    Reeks<int, 8> ColumnOrder{this, "ColumnOrder0", {3, 4, 2, 1, 5, 6, 0, 7}};
    Reeks<int, 8> ColumnWidth{this, "ColumnWidth0", {85, 65, 125, 130, 115, 80, 95, 80}};
    Reeks<int, 8> ColumnVWidth{this, "ColumnVWidth0", {0, 65, 125, 130, 115, 80, 95, 80}};
    Reeks<int, 8> ColumnSort{this, "ColumnSort0", {4}};
    Vlag SortLock{this, "SortLock", false};
};

// The lists of facts and of sources are shown by no window; their keys live on in the file.
struct SectieFactList : Sectie {
    Reeks<int, 7> ColumnOrder{this, "ColumnOrder0", {1, 2, 3, 5, 4, 6}};
    Reeks<int, 7> ColumnWidth{this, "ColumnWidth0", {55, 75, 75, 125, 100, 100}};
    Reeks<int, 7> ColumnVWidth{this, "ColumnVWidth0", {0, 75, 75, 125, 100, 100}};
    Reeks<int, 7> ColumnSort{this, "ColumnSort0", {0, 1, 2, 3, 4, 5, 6}};
    Vlag SortLock{this, "SortLock", false};
};

struct SectieSourceList : Sectie {
    Vlag Visible{this, "Visible", false};
    Reeks<int, 5> ColumnOrder{this, "ColumnOrder0", {0, 1, 2, 3, 4}};
    Reeks<int, 5> ColumnWidth{this, "ColumnWidth0", {60, 100, 150, 75, 640}};
    Reeks<int, 5> ColumnVWidth{this, "ColumnVWidth0", {0, 100, 150, 75, 640}};
    Reeks<int, 5> ColumnSort{this, "ColumnSort0", {2, 5}};
    Vlag SortLock{this, "SortLock", false};
};

struct SectieFileSearch : Sectie {
    Getal Top{this, "Top", 10};
    Getal Left{this, "Left", 10};
    Getal Height{this, "Height", 600};
    Getal Width{this, "Width", 400};
    Reeks<int, 6> ColumnWidth{this, "ColumnWidth0", {90, 80, 50, 64, 100, 300}};
};

struct SectieSystem : Sectie {
    Getal Dk{this, "Dk", 0}; // a packed date: the last donation reminder
};

// The debugger's recent template files. Reading appends ten entries, also when they are empty.
class Debuggerbestanden : public QStringList, public Sleutel
{
public:
    explicit Debuggerbestanden(Sectie* sectie) : Sleutel(sectie, Opslag::altijd) {}
    using QStringList::operator=;
    void lees(const TIniFile& ini, const QString& sectie) override;
    void schrijf(TIniFile& ini, const QString& sectie) const override;
};

struct SectieDebugger : Sectie {
    Vlag Visible{this, "Visible", false};
    Getal Top{this, "Top", 30};
    Getal Left{this, "Left", 30};
    Getal Height{this, "Height", 500};
    Getal Width{this, "Width", 640};
    Getal VerticaleSplitter{this, "VerticaleSplitter", 320};
    Getal HorizontaleSplitterLinks{this, "HorizontaleSplitterLinks", 250};
    Getal HorizontaleSplitterIdentifier{this, "HorizontaleSplitterIdentifier", 100};
    Getal HorizontaleSplitterRechts{this, "HorizontaleSplitterRechts", 250};
    Getal TabIndex{this, "TabIndex", 1};
    Getal IdentifierColumn0Width{this, "IdentifierColumn0Width", 50};
    Getal IdentifierColumn1Width{this, "IdentifierColumn1Width", 100};
    Getal BreakPointColumn0Width{this, "BreakPointColumn0Width", 50};
    Getal ContentColumn0Width{this, "ContentColumn0Width", 50};
    Getal MessageColumn0Width{this, "MessageColumn0Width", 22};
    Getal MessageColumn1Width{this, "MessageColumn1Width", 50};
    Getal MessageColumn2Width{this, "MessageColumn2Width", 50};
    Getal ToolbarFilesLeft{this, "ToolbarFilesLeft", 11, Opslag::nooitSchrijven};
    Getal ToolbarDebuggerLeft{this, "ToolbarDebuggerLeft", 146, Opslag::nooitSchrijven};
    Getal ToolbarCrumblesLeft{this, "ToolbarCrumblesLeft", 259, Opslag::nooitSchrijven};
    Getal ActualTab{this, "ActualTab", 0};
    Vlag Trace{this, "Trace", false};
    Vlag Preproces{this, "Preproces", false};
    Vlag Proces{this, "Proces", true};
    Vlag FailureMessage{this, "FailureMessage", true};
    Vlag WarningMessage{this, "WarningMessage", true};
    Vlag InformationMessage{this, "InformationMessage", true};
    Vlag DetailedSteps{this, "DetailedSteps", true};
    Vlag BreakpointActive{this, "BreakpointActive", true};
    Vlag ShowOutput{this, "ShowOutput", true};
    Vlag StopAutomatic{this, "StopAutomatic", true};
    Tekst LastChecked{this, "LastChecked"};
    Tekst LastOpen{this, "LastOpen"};
    Debuggerbestanden FileHistory{this};
};

struct SectieCustomColors : Sectie { // six hexadecimal digits each: blue, green, red
    Reeks<QString, 16> Color{this, "ColorA", eigenKleur};
    static QString eigenKleur(int nummer);
};

// Web services that are opened in the browser with a name of the tree; the program adds path and query.
struct SectieWebAddress : Sectie {
    Tekst Map{this, "Map", QStringLiteral("https://www.google.com"), Opslag::nooitSchrijven};
    Tekst Genealogy{this, "Genealogy", QStringLiteral("https://www.openarchieven.nl"), Opslag::nooitSchrijven};
    Tekst Surnames{this, "Surnames", QStringLiteral("https://www.cbgfamilienamen.nl"), Opslag::nooitSchrijven};
    Tekst FirstNames{this, "FirstNames", QStringLiteral("https://www.meertens.knaw.nl"), Opslag::nooitSchrijven};
    Tekst MyHeritage{this, "MyHeritage", QString(), Opslag::nooitSchrijven}; // gets family data; empty: nobody does
    Tekst MyHeritageKey{this, "MyHeritageKey", QString(), Opslag::nooitSchrijven}; // names the program there
    Tekst Forum{this, "Forum", QString(), Opslag::nooitSchrijven}; // support and donations; empty: there is none
    Tekst TestForum{this, "TestForum", QString(), Opslag::nooitSchrijven};
    Tekst LocalService{this, "LocalService", QStringLiteral("http://localhost:49874"), Opslag::nooitSchrijven};
    Tekst Program{this, "Program", QString(),
                  Opslag::nooitSchrijven}; // pages of the program itself; empty: there are none
};

extern SectieCalendar Calendar;
extern SectieCheck Check;
extern Vensterplaats Connect;
extern SectieGroup Group;
extern SectieGroupSelection GroupSelection;
using Instellingen::Help;
extern Vensterplaats ImageViewer;
extern SectieMain Main;
extern SectieMainScreen MainScreen;
extern SectieMaintenance Maintenance;
extern SectieNote Note;
extern Dialoogplaats PrivacyFilterDialog;
extern Dialoogplaats QuestionDialog;
extern SectieComposedDialog ComposedDialog;
extern SectiePath Path;
extern SectiePersonsList PersonsList;
extern Vensterplaats Plugin;
extern SectieRelationship Relationship;
extern SectieReportDialog ReportDialog;
extern SectieReportScreen ReportScreen;
extern SectieScreens Screens;
extern Vensterplaats TextViewer;
extern SectieGEDCOMimport GEDCOMimport; // [GEDCOM import]
extern SectieMaterial Material;
extern SectieMaterialList MaterialList;
extern Vensterplaats Fact; // used by no window, as Source
extern SectieFactList FactList;
extern Vensterplaats Source;
extern SectieSourceList SourceList;
extern SectieFileSearch FileSearch;
extern SectieSystem System;
extern SectieDebugger Debugger;
extern SectieCustomColors CustomColors;
extern SectieWebAddress WebAddress;

// The program-settings file, beside the program file. [Profile] Ini is programmaIniNaam of nsKwistel.h.
QString programmaSettingsPad();
// The file of the profile in use.
QString profielpad();
// Its name as the user knows it: "Kwistel" for "Kwistel.ini".
QString geefProfielnaam();

// Reads everything once at start, after the conversion of an old settings file. Raises when that can't be read or a
// new file can't be written.
void laadSettings();
// Writes all settings: the program's own and the profile.
void bewaarSettings();

void leesIni(const QString& bestand); // empty: the program-settings file
void schrijfIni();

// The settings file of older versions, of exactly this size, is converted at start and then deleted.
constexpr qint64 oudeInstellingenGrootte = 10900;
QString oudeInstellingenPad();
void leesCfg();

// The layout of a first start, for the command of the column menu. Nothing is saved.
void standaardKolommenPersonenlijst();
void standaardKolommenMateriaallijst();
} // namespace NsProgrammaSettings
