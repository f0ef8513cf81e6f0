/*
 * Describes the preferences as one struct for each section of the profile, with a field for each
 * key. A field passes `this` to its constructor along with its key, its default and sometimes a
 * storage mode, so that the base Sectie can read and write all its fields without code in the
 * struct. The key is the text in the file: changing it makes existing profiles fall back to the
 * default. A new section needs a struct, an object, an extern line and a place in `secties` of
 * nsInstellingen.cpp; without the last it is neither read nor written.
 */
#pragma once
#include "nsKwistelFolder.h"
#include "services/instelling.h"

// What the user chooses in the settings dialog, kept in the profile in use. [PreferencesScreen] ColorSelection of the
// file reads PreferencesScreen.ColorSelection in code. Colours are numbers with red in the lowest byte, dates the
// packed word of ClsDatum. Before the first read everything is 0 or empty.
namespace NsInstellingen
{
using namespace Instellingen;

// Computed defaults.
QString zekerheidstekst(int graad);
// The returned function keeps the pointer and does not copy the name, so `bestand` has to outlive
// it. The string literals below do.
std::function<QString()> tekstrapport(const char16_t* bestand);
// As tekstrapport, but for the folder of graphic reports; the same rule holds for the lifetime of
// `bestand`.
std::function<QString()> grafischRapport(const char16_t* bestand);

// Settings of the program as a whole. Keys need to be unique only within their section: FontSize
// occurs here and in the reports.
struct SectiePreferencesMain : Sectie {
    Getal Tab{this, "Tab", 0};
    Vlag CheckForUpdates{this, "CheckForUpdates", true};
    // Instellingen::lettergrootte points at this field, so code that does not know this header
    // reads the size through it.
    Getal FontSize{this, "FontSize", 12};
};

// Choices for reports. The flags are stored independently: nothing here stops two that contradict
// each other from both being on.
struct SectiePreferencesReport : Sectie {
    Vlag PublishCode{this, "PublishCode", false};
    Vlag PublishIndex{this, "PublishIndex", false};
    Tekst Font{this, "Font", QStringLiteral("Verdana")};
    Getal FontSize{this, "FontSize", 10};
    Vlag PublishReliability{this, "PublishReliability", true};
    // The default of each text comes from zekerheidstekst: none for the first, "waarschijnlijk"
    // for the second and "misschien" for the last two, in the language of the program.
    Reeks<QString, 4> ReliabilityText{this, "ReliabilityText0", zekerheidstekst}; // certain to unreliable
    Vlag NumberingConsecutive{this, "NumberingConsecutive", false};
    Vlag NumberingSub{this, "NumberingSub", true};
    Vlag NumberingRomain{this, "NumberingRomain", false};
    // Stored apart from PastToPresent; by default only this direction is on.
    Vlag PresentToPast{this, "PresentToPast", true};
    Vlag PastToPresent{this, "PastToPresent", false};
    Vlag LineMale{this, "LineMale", true};
    Vlag LineFemale{this, "LineFemale", true};
    Vlag GenerationLimit{this, "GenerationLimit", false};
    // Kept also while GenerationLimit is off, so the number is still there when the user turns the
    // limit on again.
    Getal GenerationAmount{this, "GenerationAmount", 3};
    Vlag Gendex{this, "Gendex", false};
    Getal IECompatibilityMode{this, "IECompatibilityMode", 7};
};

// Paths for reports. Each of these fields is also in vastePaden of nsInstellingen.cpp, which
// writes an empty text while the path is the usual one. A new path with a fixed usual place has to
// be added there too, or its full path ends up in the file.
struct SectiePreferencesReportPath : Sectie {
    // The default function reads this same field: filled, it gives the user's folder, and empty,
    // the usual one under Documents.
    Tekst Report{this, "Report", NsKwistelFolder::geefRapportuitvoerFolder};
    Tekst ReportAndPlugin{this, "ReportAndPlugin", NsKwistelFolder::geefInvoegtoepassingenFolder};
    Tekst TextAncestor{this, "TextAncestor", tekstrapport(u"Kwartierstaat.ksj")};
    Tekst TextTreeRoot{this, "TextTreeRoot", tekstrapport(u"Persoonskaart.ksj")};
    // The key is spelt this way in the profiles; under another spelling the stored choice would
    // not be found.
    Tekst TextDecendant{this, "TextDecendant", tekstrapport(u"Parenteel.ksj")};
    Tekst GraphicAncestor{this, "GraphicAncestor", grafischRapport(u"Kwartierstaat (Grafisch).ksj")};
    Tekst GraphicDecendant{this, "GraphicDecendant", grafischRapport(u"Parenteel (Grafisch).ksj")};
};

// Colours and contents of graphic reports.
struct SectiePreferencesReportGraphic : Sectie {
    // With red in the lowest byte, 0xCCFFFF is red FF, green FF and blue CC, a light yellow. Read
    // as an HTML colour the same digits would give light blue.
    Getal ColorMale{this, "ColorMale", 0xCCFFFF};
    Getal ColorFemale{this, "ColorFemale", 0xFFCCFF};
    Getal ColorUnknown{this, "ColorUnknown", 0xFFFFFF};
    Getal ImageWidth{this, "ImageWidth", 18};
    Vlag PublishGender{this, "PublishGender", false};
    Vlag PublishRegisteredAncestors{this, "PublishRegisteredAncestors", false};
    Getal AncestorsGenerations{this, "AncestorsGenerations", 5};
    Vlag PublishDescendantDateAndPlace{this, "PublishDescendantDateAndPlace", false};
    Getal DescendantGenerations{this, "DescendantGenerations", 5};
    Vlag PublishPedigreeRepeat{this, "PublishPedigreeRepeat", false};
    Vlag PublishPedigreeNumber{this, "PublishPedigreeNumber", false};
};

// Contents of text reports. Most flags start off, so a kind of information appears only after the
// user asks for it; a new flag with default true would change the reports of everybody whose
// profile lacks the key.
struct SectiePreferencesReportText : Sectie {
    Vlag PublishAgeSummary{this, "PublishAgeSummary", true};
    Vlag PublishSecretText{this, "PublishSecretText", false};
    Vlag PublishSource{this, "PublishSource", false};
    Vlag PublishWitness{this, "PublishWitness", false};
    Vlag PublishChildren{this, "PublishChildren", false};
    Vlag PublishImage{this, "PublishImage", false};
    Vlag PublishSingleImage{this, "PublishSingleImage", false};
    Vlag PublishImagePartner{this, "PublishImagePartner", true};
    Vlag PublishNoteBirth{this, "PublishNoteBirth", false};
    Vlag PublishNoteDeath{this, "PublishNoteDeath", false};
    Vlag PublishNotePerson{this, "PublishNotePerson", false};
    Vlag PublishNotePublish{this, "PublishNotePublish", false};
    Vlag PublishNoteMarriage{this, "PublishNoteMarriage", false};
    Vlag CheckDeath{this, "CheckDeath", false};
    // The age and the text below are kept whether CheckDeath is on or off.
    Getal CheckDeathAge{this, "CheckDeathAge", 100};
    // The section is a global, constructed before main, so the text goes to laterVertaald and is
    // not translated on the spot.
    Tekst CheckDeathText{this, "CheckDeathText", laterVertaald(u"is overleden")};
    // The eleven kinds of fact from here to PublishAdditional match the ExportFact flags of
    // SectiePreferencesGedcom. Here they start off, there on.
    Vlag PublishAddress{this, "PublishAddress", false};
    Vlag PublishOccupation{this, "PublishOccupation", false};
    Vlag PublishFunction{this, "PublishFunction", false};
    Vlag PublishLordship{this, "PublishLordship", false};
    Vlag PublishDecoration{this, "PublishDecoration", false};
    Vlag PublishEducation{this, "PublishEducation", false};
    Vlag PublishPredicate{this, "PublishPredicate", false};
    Vlag PublishReligion{this, "PublishReligion", false};
    Vlag PublishTitle{this, "PublishTitle", false};
    Vlag PublishMention{this, "PublishMention", false};
    Vlag PublishAdditional{this, "PublishAdditional", false};
    Vlag DescendentsGeneration{this, "DescendentsGeneration", false};
    Vlag DescendentsBranch{this, "DescendentsBranch", true};
    Vlag NameOfDay{this, "NameOfDay", false};
    Vlag NameOfMonth{this, "NameOfMonth", false};
    Getal ImageHeight{this, "ImageHeight", 10};
    // [PreferencesReportGraphic] has a key of the same name with another default; the section
    // keeps them apart.
    Getal ImageWidth{this, "ImageWidth", 10};
    Vlag PedigreeRepeat{this, "PedigreeRepeat", false};
};

struct SectiePreferencesScreen : Sectie {
    Getal ColorStandard{this, "ColorStandard", 0x000000};
    // Red 3C, green 00 and blue 77: a purple.
    Getal ColorAncestors{this, "ColorAncestors", 0x77003C};
    // Only the lowest byte is filled, so this is pure red.
    Getal ColorTreeRoot{this, "ColorTreeRoot", 0x0000FF};
    Getal ColorDescendants{this, "ColorDescendants", 0x000000};
    Getal ColorSelection{this, "ColorSelection", 0xE8E8E8};
    Getal ColorFrame{this, "ColorFrame", 0xD3D9DC};
    Getal ColorPrimary{this, "ColorPrimary", 0xFFFFFF};
    // Red FF, green FB and blue F0: a cream that differs little from the white of ColorPrimary.
    Getal ColorSecondary{this, "ColorSecondary", 0xF0FBFF};
    Vlag ColorIncludeLists{this, "ColorIncludeLists", false};
    Vlag ShowTabNote{this, "ShowTabNote", true};
    Vlag ShowTabFile{this, "ShowTabFile", true};
    Vlag ShowTabFact{this, "ShowTabFact", true};
    Vlag ShowTabTodo{this, "ShowTabTodo", true};
    Vlag ShowListNote{this, "ShowListNote", true};
    Vlag ShowListFile{this, "ShowListFile", true};
    Vlag ShowListFact{this, "ShowListFact", true};
    Vlag ShowListTodo{this, "ShowListTodo", true};
    Vlag ShowPersonNote{this, "ShowPersonNote", true};
    Vlag ShowPersonFile{this, "ShowPersonFile", true};
    Vlag ShowPersonFact{this, "ShowPersonFact", true};
    Vlag ShowPersonTodo{this, "ShowPersonTodo", true};
};

// What the main window shows. Except ShowPersons and AutomaticTab everything starts visible or on.
struct SectiePreferencesScreenMain : Sectie {
    Vlag ShowHint{this, "ShowHint", true};
    Vlag ShowReliability{this, "ShowReliability", true};
    Vlag ShowGender{this, "ShowGender", true};
    Vlag ShowBaptismAndBurialDate{this, "ShowBaptismAndBurialDate", true};
    Vlag ChronologyVisible{this, "ChronologyVisible", true};
    Vlag ShowImages{this, "ShowImages", true};
    Vlag ShowThumbnail{this, "ShowThumbnail", true};
    Vlag ShowPersons{this, "ShowPersons", false};
    Vlag ShowNote{this, "ShowNote", true};
    Vlag AutomaticTab{this, "AutomaticTab", false};
    Vlag ShowRelationshipWithoutDescription{this, "ShowRelationshipWithoutDescription", true};
};

struct SectiePreferencesScreenSource : Sectie {
    Vlag ShowSources{this, "ShowSources", true};
};

// Both hold the packed word of a date and not a year, so a plain number such as 1900 does not mean
// that year here.
struct SectiePreferencesScreenCalendar : Sectie {
    Getal BornAfter{this, "BornAfter", 0};
    Getal DiedAfter{this, "DiedAfter", 0};
};

// When which data of persons may be published. By default the filter is active and PublishNothing
// is on, with name and text off, so a profile without these keys falls on the side of publishing
// less. Changing a default here changes what such profiles let through.
struct SectiePreferencesPrivacy : Sectie {
    Vlag Active{this, "Active", true};
    Getal YearsAfterDeath{this, "YearsAfterDeath", 0};
    Getal YearsAfterRelation{this, "YearsAfterRelation", 75};
    Getal YearsAfterBirth{this, "YearsAfterBirth", 100};
    Vlag PublishNothing{this, "PublishNothing", true};
    Vlag PublishName{this, "PublishName", false};
    Vlag PublishText{this, "PublishText", false};
    // Kept also while PublishText is off.
    Tekst TextToPublish{this, "TextToPublish", laterVertaald(u"Niet publiceren")};
};

// What a GEDCOM export contains. An export starts nearly complete: only the 5.5.1 format, the two
// flags for secret text, ImageOne and ImageCopy are off by default.
struct SectiePreferencesGedcom : Sectie {
    Vlag ExportAs551{this, "ExportAs551", false};
    Vlag ExportNonStandardTags{this, "ExportNonStandardTags", true};
    Vlag ExportSecretText{this, "ExportSecretText", false};
    // A separate flag from ExportSecretText; nothing here ties the two together.
    Vlag ExportSecretTextWithoutMarks{this, "ExportSecretTextWithoutMarks", false};
    Vlag ExportSource{this, "ExportSource", true};
    Vlag ExportCode{this, "ExportCode", true};
    Vlag ExportWitness{this, "ExportWitness", true};
    Vlag ExportChild{this, "ExportChild", true};
    Vlag ExportImage{this, "ExportImage", true};
    Vlag ImagePublic{this, "ImagePublic", true};
    Vlag ImageOne{this, "ImageOne", false};
    Vlag ImageCopy{this, "ImageCopy", false};
    Vlag ExportNoteBirth{this, "ExportNoteBirth", true};
    Vlag ExportNoteDeath{this, "ExportNoteDeath", true};
    Vlag ExportNotePerson{this, "ExportNotePerson", true};
    Vlag ExportNotePublish{this, "ExportNotePublish", true};
    Vlag ExportNoteRelation{this, "ExportNoteRelation", true};
    Vlag UseSpfx{this, "UseSpfx", true};
    Vlag ExportFactAddress{this, "ExportFactAddress", true};
    Vlag ExportFactOccupation{this, "ExportFactOccupation", true};
    Vlag ExportFactFunction{this, "ExportFactFunction", true};
    Vlag ExportFactLordship{this, "ExportFactLordship", true};
    Vlag ExportFactDecoration{this, "ExportFactDecoration", true};
    Vlag ExportFactEducation{this, "ExportFactEducation", true};
    Vlag ExportFactPredicate{this, "ExportFactPredicate", true};
    Vlag ExportFactReligion{this, "ExportFactReligion", true};
    Vlag ExportFactTitle{this, "ExportFactTitle", true};
    Vlag ExportFactMention{this, "ExportFactMention", true};
    Vlag ExportFactAdditional{this, "ExportFactAdditional", true};
    Getal CharacterSet{this, "CharacterSet", 3};
};

// Making safety copies.
struct SectiePreferencesBackup : Sectie {
    // Also in vastePaden, though it stands in another section than the other paths: the file has
    // an empty text while this is the usual folder.
    Tekst BackupFolder{this, "BackupFolder", NsKwistelFolder::geefVeiligheidskopieFolder};
    Vlag Reindex{this, "Reindex", false};
    Vlag Files{this, "Files", false};
    Vlag BackupOnExit{this, "BackupOnExit", true};
    Getal BackupMaximum{this, "BackupMaximum", 7};
};

// Both services start off, so nothing is turned on until the user chooses it; the privacy filter
// starts on.
struct SectiePreferencesOnlineServices : Sectie {
    Vlag PrivacyFilter{this, "PrivacyFilter", true};
    Vlag UseOnlineServices{this, "UseOnlineServices", false};
    Vlag UseMyHeritage{this, "UseMyHeritage", false};
};

// Choices for matching. The last three fields have the storage mode schrijvenAlsOnline, the others
// the ordinary one.
struct SectiePreferencesOnlineServicesMyHeritage : Sectie {
    Getal Type{this, "Type", 0};
    Vlag MatchesConfirmed{this, "MatchesConfirmed", false};
    Vlag MatchesPending{this, "MatchesPending", true};
    Vlag MatchesRejected{this, "MatchesRejected", false};
    Getal MinimalConfidence{this, "MinimalConfidence", 10};
    Vlag CallMyHeritageFromKwistel{this, "CallMyHeritageFromKwistel", true, Opslag::schrijvenAlsOnline};
    Vlag MyHeritageOffline{this, "MyHeritageOffline", false, Opslag::schrijvenAlsOnline};
    Getal MyHeritageError{this, "MyHeritageError", 200, Opslag::schrijvenAlsOnline};
};

// The user's own details. No default is passed, since nothing sensible can be filled in for him.
struct SectiePreferencesUser : Sectie {
    Tekst Name{this, "Name"};
    Tekst Street{this, "Street"};
    Tekst Zip{this, "Zip"};
    Tekst Place{this, "Place"};
    Tekst County{this, "County"};
    Tekst Land{this, "Land"};
    Tekst Telephone{this, "Telephone"};
    Tekst Fax{this, "Fax"};
    Tekst Email{this, "Email"};
    Tekst WWW{this, "WWW"};
};

// Switches for developers. Changing one has no effect on logging, monitor or order of texts until
// leidDiagnoseAf copies them to the variables that the program looks at.
struct SectiePreferencesTest : Sectie {
    // Also turns off what CodeSite and MyHeritageMonitor ask for, even when those are on.
    Vlag SimulatieProduction{this, "SimulatieProduction", false, Opslag::alleenTestversie};
    Vlag SimulateXP{this, "SimulateXP", false, Opslag::alleenTestversie};
    Vlag CodeSite{this, "CodeSite", false, Opslag::alleenTestversie};
    Vlag MyHeritageMonitor{this, "MyHeritageMonitor", false, Opslag::alleenTestversie};
};

// Switches with the storage mode nooitSchrijven. ShowTestInfo opens leidDiagnoseAf to a program
// that is not a test build, at start only.
struct SectieMystery : Sectie {
    Vlag ShowDebugger{this, "ShowDebugger", false, Opslag::nooitSchrijven};
    Vlag TreatParserErrorAsWarning{this, "TreatParserErrorAsWarning", false, Opslag::nooitSchrijven};
    Vlag ShowTestInfo{this, "ShowTestInfo", false, Opslag::nooitSchrijven};
};

// Reads the profile; one that does not exist is made, with every default. An empty path does nothing.
void leesVoorkeuren(const QString& pad);
// Passes the path on to schrijfIni, unless it is empty.
void schrijfVoorkeuren(const QString& pad);
// The step below leesVoorkeuren: it does not check for an empty path and does not write a missing
// profile. Afterwards the usual folders and templates stand in memory with their full paths.
void leesIni(const QString& pad);
// Empties the usual paths in memory while it writes and restores them before it returns, so no
// other code may use the settings in between.
void schrijfIni(const QString& pad);

// Sets detailed logging, the developers' notes, the matching monitor and the order of texts from [PreferencesTest]: at
// start in a test build or with [Mystery] ShowTestInfo, later, when changed settings are applied, in a test build only.
void leidDiagnoseAf(bool bijStart);
} // namespace NsInstellingen

// The objects stand outside the namespace, so code names them without a prefix. They are globals
// of one source file: the constructor of a global in another file cannot count on them being
// ready.
extern NsInstellingen::SectiePreferencesMain PreferencesMain;
extern NsInstellingen::SectiePreferencesReport PreferencesReport;
extern NsInstellingen::SectiePreferencesReportPath PreferencesReportPath;
extern NsInstellingen::SectiePreferencesReportGraphic PreferencesReportGraphic;
extern NsInstellingen::SectiePreferencesReportText PreferencesReportText;
extern NsInstellingen::SectiePreferencesScreen PreferencesScreen;
extern NsInstellingen::SectiePreferencesScreenMain PreferencesScreenMain;
extern NsInstellingen::SectiePreferencesScreenSource PreferencesScreenSource;
extern NsInstellingen::SectiePreferencesScreenCalendar PreferencesScreenCalendar;
extern NsInstellingen::SectiePreferencesPrivacy PreferencesPrivacy;
extern NsInstellingen::SectiePreferencesGedcom PreferencesGedcom;
extern NsInstellingen::SectiePreferencesBackup PreferencesBackup;
extern NsInstellingen::SectiePreferencesOnlineServices PreferencesOnlineServices;
extern NsInstellingen::SectiePreferencesOnlineServicesMyHeritage PreferencesOnlineServicesMyHeritage;
extern NsInstellingen::SectiePreferencesUser PreferencesUser;
extern NsInstellingen::SectiePreferencesTest PreferencesTest;
extern NsInstellingen::SectieMystery Mystery;
