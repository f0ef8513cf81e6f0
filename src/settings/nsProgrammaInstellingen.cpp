/*
 * Holds the settings of the program itself, apart from the preferences in a profile, and loads and
 * saves both. laadSettings first converts an old settings file if there is one, then reads the
 * program settings and last the profile that they name. That order matters, because profielpad
 * depends on programmaIniNaam, which leesIni fills. bewaarSettings writes both files again.
 */
#include "nsProgrammaInstellingen.h"
#include "nsInstellingen.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/tIniFile.h"
#include "sectieOwnFolders.h"
#include "services/logboek.h"
#include "services/nsKwistel.h"
#include <QFile>
#include <QFileInfo>
#include <QGuiApplication>
#include <QScreen>

using namespace Qt::StringLiterals;

namespace NsProgrammaSettings
{
// Each of these sections also has to be in `secties` below; one that is not there is neither read
// nor written.
SectieCalendar Calendar{{"Calendar"}};
SectieCheck Check{{"Check"}};
Vensterplaats Connect{"Connect"};
SectieGroup Group{{"Group"}};
SectieGroupSelection GroupSelection{{"GroupSelection"}};
Vensterplaats ImageViewer{"ImageViewer"};
SectieMain Main{{"Main"}};
SectieMainScreen MainScreen{{"MainScreen", 10, 10, 724, 1000}};
SectieMaintenance Maintenance{{"Maintenance"}};
SectieNote Note{{"Note"}};
Dialoogplaats PrivacyFilterDialog{{"PrivacyFilterDialog"}};
Dialoogplaats QuestionDialog{{"QuestionDialog"}};
SectieComposedDialog ComposedDialog{{"ComposedDialog"}};
SectiePath Path{{"Path"}};
SectiePersonsList PersonsList{{"PersonsList"}};
Vensterplaats Plugin{"Plugin"};
SectieRelationship Relationship{{"Relationship"}};
SectieReportDialog ReportDialog{{"ReportDialog", 328, 477, 390, 386}};
SectieReportScreen ReportScreen{{"ReportScreen"}};
SectieScreens Screens{{"Screens", 30, 30, 150, 150}};
Vensterplaats TextViewer{"TextViewer", 30, 30, 800, 300};
// The text is the section's name in the file and may differ from the C++ name, as here with a
// space.
SectieGEDCOMimport GEDCOMimport{{"GEDCOM import"}};
SectieMaterial Material{{"Material"}};
SectieMaterialList MaterialList{{"MaterialList"}};
Vensterplaats Fact{"Fact"};
SectieFactList FactList{{"FactList"}};
Vensterplaats Source{"Source"};
SectieSourceList SourceList{{"SourceList"}};
SectieFileSearch FileSearch{{"FileSearch"}};
SectieSystem System{{"System"}};
SectieDebugger Debugger{{"Debugger"}};
SectieCustomColors CustomColors{{"CustomColors"}};
SectieWebAddress WebAddress{{"WebAddress"}};
SectieOwnFolders OwnFolders{{"OwnFolders"}};

namespace
{
// In the order of the file.
Sectie* const secties[] = {
    &Calendar,       &Check,          &Connect,      &Group,       &GroupSelection, &Help,
    &ImageViewer,    &Main,           &MainScreen,   &Maintenance, &Note,           &PrivacyFilterDialog,
    &QuestionDialog, &ComposedDialog, &Path,         &PersonsList, &Plugin,         &Relationship,
    &ReportDialog,   &ReportScreen,   &Screens,      &TextViewer,  &GEDCOMimport,   &Material,
    &MaterialList,   &Fact,           &FactList,     &Source,      &SourceList,     &FileSearch,
    &System,         &Debugger,       &CustomColors, &WebAddress,  &OwnFolders,
};

// By the number of the column.
constexpr struct {
    // A column that is hidden by default keeps its width here, for when the user shows it.
    int breedte;
    bool isZichtbaar = true;
} personenkolommen[] = {{55, false}, {125},       {125},       {75, false}, {70},        {110},        {60, false},
                        {70},        {110},       {60, false}, {55},        {25, false}, {100, false}, {100},
                        {140},       {70, false}, {250},       {75, false}, {50}};
// Guards the number of entries only. The order has to follow the column numbers by hand.
static_assert(std::size(personenkolommen) == Personenkolom::aantal);

// From left to right. A new column goes last: the settings of before have a place for the others only.
constexpr int kolomvolgorde[] = {
    Personenkolom::symbolen,   Personenkolom::match,         Personenkolom::nummer,    Personenkolom::code,
    Personenkolom::geslacht,   Personenkolom::tussenvoegsel, Personenkolom::generatie, Personenkolom::achternaam,
    Personenkolom::voornaam,   Personenkolom::roepnaam,      Personenkolom::geboren,   Personenkolom::geborenTe,
    Personenkolom::relatie,    Personenkolom::vervallen6,    Personenkolom::overleden, Personenkolom::overledenTe,
    Personenkolom::vervallen9, Personenkolom::uitzoeken,     Personenkolom::gewijzigd};
// Counts the entries, but does not notice a column that is there twice while another is missing.
static_assert(std::size(kolomvolgorde) == Personenkolom::aantal);
} // namespace

int halveSchermbreedte()
{
    const QScreen* scherm = QGuiApplication::primaryScreen();
    // A screen 1920 wide gives 960; without a screen, as in a program without a window, the answer
    // is 0.
    return scherm ? scherm->geometry().width() / 2 : 0;
}

int halveSchermhoogte()
{
    const QScreen* scherm = QGuiApplication::primaryScreen();
    return scherm ? scherm->geometry().height() / 2 : 0;
}

int breedtePersonenkolom(int kolom)
{
    // Without online services there are no matches to show, so the column gets no width, and
    // neither does zichtbareBreedtePersonenkolom give it one.
    if (kolom == Personenkolom::match && onlineServerStatus == osUitgeschakeld)
        return 0;
    return personenkolommen[kolom].breedte;
}

int zichtbareBreedtePersonenkolom(int kolom)
{
    // Column 0 is 55 wide but hidden by default, so this gives 0 for it and breedtePersonenkolom
    // gives 55.
    return personenkolommen[kolom].isZichtbaar ? breedtePersonenkolom(kolom) : 0;
}

int personenkolomOpPlaats(int plaats)
{
    // Takes a place counted from 0 at the left and gives the column number; `plaats` must be below
    // Personenkolom::aantal.
    return kolomvolgorde[plaats];
}

// `nummer` must be 0 to 15. The first six have the same digits as defaults in
// PreferencesReportGraphic and PreferencesScreen.
QString SectieCustomColors::eigenKleur(int nummer)
{
    static const char* const kleuren[] = {"CCFFFF", "FFCCFF", "77003C", "E8E8E8", "D3D9DC", "F0FBFF",
                                          "99FFFF", "FFFFCC", "FFFF66", "CCFFCC", "FFFF99", "66FFFF",
                                          "99FFCC", "CCFF99", "33FFFF", "FFFFE9"};
    return QString::fromLatin1(kleuren[nummer]);
}

void Debuggerbestanden::lees(const TIniFile& ini, const QString& sectie)
{
    // A missing key gives an empty entry and is not skipped, so the place in the list stays equal
    // to the number in the key.
    for (int i = 0; i < 10; ++i)
        append(ini.ReadString(sectie, u"FileHistory"_s + QString::number(i), {}));
}

void Debuggerbestanden::schrijf(TIniFile& ini, const QString& sectie) const
{
    for (int i = 0; i < size(); ++i)
        ini.WriteString(sectie, u"FileHistory"_s + QString::number(i), at(i));
}

QString programmaSettingsPad()
{
    // Follows the name of the program file: "Kwistel 2.exe" uses "Kwistel 2.iniprogram", so a
    // renamed copy in the same folder has its own settings.
    return buitenwereld().programmamap() + QFileInfo(buitenwereld().programmabestand()).completeBaseName() +
           u".iniprogram"_s;
}

QString oudeInstellingenPad()
{
    return buitenwereld().programmamap() + QFileInfo(buitenwereld().programmabestand()).completeBaseName() + u".cfg"_s;
}

QString profielpad()
{
    // Valid only after leesIni has set programmaIniNaam.
    return buitenwereld().programmamap() + programmaIniNaam;
}

QString geefProfielnaam()
{
    const qsizetype punt = programmaIniNaam.lastIndexOf(u'.');
    // "Kwistel.ini" gives "Kwistel"; a name without a dot, or with the dot at its end, stays
    // whole.
    return punt < 0 || punt == programmaIniNaam.size() - 1 ? programmaIniNaam : programmaIniNaam.left(punt);
}

static std::map<QString, TIniFile::Stand> bekend; // by path: there may be a second copy of the program

// Only fills `ini`. The caller decides what follows: leesIni calls isAlsGelezen, schrijfIni calls
// UpdateFile.
static void schrijfAlles(TIniFile& ini)
{
    for (const Sectie* sectie : secties) {
        sectie->schrijf(ini);
        if (sectie == &Material) // an older name of the same lock
            ini.WriteBool(u"Material"_s, u"LockSort"_s, MaterialList.SortLock);
    }
    ini.WriteString(u"Profile"_s, u"Ini"_s, programmaIniNaam);
}

void leesIni(const QString& bestand)
{
    // Only the conversion in laadSettings names a file; an empty text means the program's own.
    const QString pad = bestand.isEmpty() ? programmaSettingsPad() : bestand;
    TIniFile ini(pad, &bekend[pad]);
    for (Sectie* sectie : secties)
        sectie->lees(ini);

    // A bare name, whatever a hand put there: profiles live in the program folder.
    QString naam = ini.ReadString(u"Profile"_s, u"Ini"_s, {});
    // "C:\Data\Jan.ini" becomes "Jan.ini". Without a separator lastIndexOf gives -1, so mid starts
    // at 0 and keeps everything. A text that ends in a separator becomes empty and gets the usual
    // name.
    for (const QChar scheider : {u'\\', u':', u'/'})
        naam = naam.mid(naam.lastIndexOf(scheider) + 1);
    programmaIniNaam = naam.isEmpty() ? u"Kwistel.ini"_s : naam;
    schrijfAlles(ini);
    ini.isAlsGelezen();
}

void schrijfIni()
{
    // Always the program's own file, also when leesIni was given another; the conversion depends
    // on this.
    TIniFile ini(programmaSettingsPad(), &bekend[programmaSettingsPad()]);
    schrijfAlles(ini);
    ini.UpdateFile();
}

void laadSettings()
{
    const QString oud = oudeInstellingenPad();
    if (Bestandssysteem::bestaat(oud)) {
        // Only a file of exactly this size is converted. One of another size is removed below
        // without being read.
        if (Bestandssysteem::grootte(oud) == oudeInstellingenGrootte) {
            // The conversion reads Kwistel.ini first and the old file after it, then writes both
            // new files. This happens before the old file is removed, so the normal reading
            // further on finds the converted values.
            leesIni(buitenwereld().programmamap() + u"Kwistel.ini"_s);
            leesCfg();
            schrijfIni();
            NsInstellingen::schrijfVoorkeuren(profielpad());
        }
        // On Windows a file that is marked read-only cannot be deleted.
        Bestandssysteem::zetAttributen(oud, Bestandssysteem::normaal);
        if (!Bestandssysteem::verwijder(oud)) // it will be converted again, over newer settings
            Logboek::schrijfLogregel(u"[FOUT] Kan het oude instellingenbestand niet verwijderen: "_s + oud);
    }
    leesIni({});
    // Mode 0600 lets only the owner read and write the file.
    if (!QString(WebAddress.MyHeritageKey).isEmpty()) // a secret; rewriting the file keeps its permissions
        buitenwereld().zetRechten(QFile::encodeName(programmaSettingsPad()), 0600);
    NsInstellingen::leesVoorkeuren(profielpad());
    // At a first start this puts the defaults and the name of the profile in a new file.
    if (!Bestandssysteem::bestaat(programmaSettingsPad()))
        schrijfIni();
}

void bewaarSettings()
{
    schrijfIni();
    NsInstellingen::schrijfVoorkeuren(profielpad());
}

// Changes the section in memory only; the file follows at the next schrijfIni.
void standaardKolommenPersonenlijst()
{
    PersonsList.ColumnOrder.zetStandaard();
    PersonsList.ColumnWidth.zetStandaard();
    PersonsList.ColumnVWidth.zetStandaard();
    PersonsList.ColumnSort.zetStandaard(0, 3); // the 0 at the third place ends the sort keys
}

void standaardKolommenMateriaallijst()
{
    MaterialList.ColumnOrder.zetStandaard();
    MaterialList.ColumnWidth.zetStandaard();
    MaterialList.ColumnVWidth.zetStandaard();
    MaterialList.ColumnSort.zetStandaard(0, 2);
}
} // namespace NsProgrammaSettings
