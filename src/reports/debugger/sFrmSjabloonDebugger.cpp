/*
 * Builds the window around one table of commands: the constructor turns each entry into an action,
 * and the menus and toolbars then look those actions up by object name, so the actions must exist
 * first. Control runs from a triggered action through its table entry to a handler, after which
 * werkActiesBij gathers the state again and sets what is enabled. Layout and ticks travel the
 * other way round: herstelIndeling copies the Debugger settings into the controls when the window
 * shows, and bewaarDeScherminstellingen copies them back on hiding and after dragging. Both
 * directions walk the same small tables, so a control added there is restored as well as saved.
 */
#include "reports/debugger/sFrmSjabloonDebugger.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "platform/bestandssysteem.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/veilig.h"
#include "reports/debugger/sDlgMemoZoeken.h"
#include "reports/debugger/vensters/sjabloonmemo.h"
#include "reports/vensters/logvak.h"
#include "reports/vensters/rapportmenus.h"
#include "services/clsVertaler.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sFrmSjabloonDebugger.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::Debugger;

namespace
{
// Stands for a separator in the lists given to maakMenu, which compares the pointer and not the
// text.
constexpr const char* lijn = nullptr;
constexpr int tweedePaneelbreedte = 100, knopgrootte = 17;
constexpr QSize bezigmaat(40, 10);

// Pairs each tick box with its setting. The pointers belong to the form and the settings; the
// array itself is a fresh copy at each call.
auto vinkjes(const Ui::FrmSjabloonDebugger& ui)
{
    return std::to_array<std::pair<QCheckBox*, Instellingen::Vlag*>>(
        {{ui.chkFouten, &Debugger.FailureMessage},
         {ui.chkWaarschuwingen, &Debugger.WarningMessage},
         {ui.chkInformatie, &Debugger.InformationMessage},
         {ui.chkGedetailleerdeStappen, &Debugger.DetailedSteps},
         {ui.chkBreekpuntActief, &Debugger.BreakpointActive},
         {ui.chkUitvoer, &Debugger.ShowOutput},
         {ui.chkStopDebuggerAutomatisch, &Debugger.StopAutomatic}});
}

// Ties one grid column, counted from 0, to the setting that keeps its width.
struct Kolom {
    Rooster* rooster;
    int kolom;
    Instellingen::Getal* breedte;
};

// A column that is missing here is neither restored nor saved.
auto kolommen(const Ui::FrmSjabloonDebugger& ui)
{
    return std::to_array<Kolom>({{ui.gridIdentifiers, 0, &Debugger.IdentifierColumn0Width},
                                 {ui.gridIdentifiers, 1, &Debugger.IdentifierColumn1Width},
                                 {ui.gridBreekpunten, 0, &Debugger.BreakPointColumn0Width},
                                 {ui.gridInhoud, 0, &Debugger.ContentColumn0Width},
                                 {ui.gridMeldingen, 0, &Debugger.MessageColumn0Width},
                                 {ui.gridMeldingen, 1, &Debugger.MessageColumn1Width},
                                 {ui.gridMeldingen, 2, &Debugger.MessageColumn2Width}});
}

// The defaults of the settings leave the editor some twenty characters a line. Settings that were never changed give
// way to these.
void verruimEersteIndeling()
{
    // These values are taken together or not at all, because the sizes are meant to fit one
    // another.
    const std::pair<Instellingen::Getal*, int> ruimer[] = {{&Debugger.Width, 1100},
                                                           {&Debugger.Height, 680},
                                                           {&Debugger.VerticaleSplitter, 740},
                                                           {&Debugger.HorizontaleSplitterLinks, 400},
                                                           {&Debugger.HorizontaleSplitterRechts, 200},
                                                           {&Debugger.HorizontaleSplitterIdentifier, 150},
                                                           {&Debugger.BreakPointColumn0Width, 220},
                                                           {&Debugger.MessageColumn0Width, 30},
                                                           {&Debugger.MessageColumn1Width, 140},
                                                           {&Debugger.MessageColumn2Width, 60},
                                                           {&Debugger.IdentifierColumn1Width, 160}};
    // One changed value is enough to keep them all: with a Width of 900 set by the user, a Height
    // that is still at its default does not become 680.
    for (const auto& [instelling, waarde] : ruimer)
        if (*instelling != instelling->standaardwaarde())
            return;
    for (const auto& [instelling, waarde] : ruimer)
        *instelling = waarde;
}

// The last part gets what is left.
void verdeel(QSplitter* splitter, QList<int> maten)
{
    // Takes the length along the direction in which the parts lie, so the splitter must already
    // have its real size when this is called.
    const int geheel = splitter->orientation() == Qt::Horizontal ? splitter->width() : splitter->height();
    // With n sizes given there are n + 1 parts and so n handles. The sum starts with the room for
    // those handles: for {740} and a handle of 5 it comes to 745.
    const int bezet = std::accumulate(maten.begin(), maten.end(), int(maten.size()) * splitter->handleWidth());
    // In a splitter 1100 wide the last part then gets 1100 - 745 = 355. It never drops below 1,
    // because a size of 0 makes QSplitter hide the part. The list was passed by value, so
    // appending leaves the caller's list alone.
    splitter->setSizes(maten << std::max(geheel - bezet, 1));
}

// Gives a control a menu on the right mouse button.
void zetSnelmenu(QWidget* control, QMenu* menu)
{
    control->setContextMenuPolicy(Qt::CustomContextMenu);
    // The signal carries a position within the control, while popup wants one on the screen; the
    // cursor position gives that directly. With the menu as context, the connection ends when the
    // menu is deleted.
    QObject::connect(control, &QWidget::customContextMenuRequested, menu, [menu] { menu->popup(QCursor::pos()); });
}
} // namespace

// What decides which commands can be used. Without a page only a run can still be driven.
struct TFrmSjabloonDebugger::Toestand {
    // The initial values describe a window without a page and without a run. Nothing clears
    // altijd, so commands that point at it stay enabled.
    bool altijd = true, pagina = false, tekst = false, selectie = false;
    bool loopt = false, geenLoop = false, gewijzigd = false, ietsGewijzigd = false, bewaarAls = false;
    bool ongedaan = false, opnieuw = false, knippen = false, plakken = false, zoekVolgende = false;
    bool uitvoeren = false, zonderDebugger = false, kruimels = false, breekpunten = false, identifiers = false;
};

// One command as data. Actions keep pointers to these entries, so an entry must outlive the window
// and stay where it is in memory.
struct TFrmSjabloonDebugger::Opdracht {
    // Becomes the object name of the action, by which actie finds it. A name that starts with
    // ActEdit also gets a narrower shortcut context in the constructor.
    const char* naam;
    const char16_t* bijschrift;
    // Null means no shortcut: it becomes an empty key sequence.
    const char* sneltoets;
    // Null means no icon.
    const char* pictogram;
    std::function<void(TFrmSjabloonDebugger&)> uitvoeren;
    // Points at the member of Toestand that decides whether the command is enabled, so a new
    // condition needs a member there and a line in werkActiesBij.
    bool Toestand::*kan;
};

// Holds every command that has an entry of its own, with caption, key, icon, handler and
// condition.
const std::vector<TFrmSjabloonDebugger::Opdracht>& TFrmSjabloonDebugger::opdrachtentabel()
{
    using D = TFrmSjabloonDebugger;
    using T = Toestand;
    // Turns a member function that wants a page into a command on the active page. The result of
    // the function, such as false after a cancel, is dropped.
    const auto opPagina = [](auto handeling) {
        return [handeling](D& venster) { (venster.*handeling)(venster.actieveMemo()); };
    };
    // Calls the editor without testing for null. Entries made this way must therefore name a
    // condition that werkActiesBij sets inside its test for an active page, as ongedaan, knippen
    // and plakken are.
    const auto inMemo = [](auto handeling) {
        return [handeling](D& venster) { (venster.actieveMemo()->*handeling)(); };
    };
    // Static, so it is built once, at the first call, and its entries keep their addresses for all
    // the actions that refer to them.
    static const std::vector<Opdracht> tabel = {
        {"ActBestandNieuw", u"&Nieuw", "Ctrl+N", "nieuw", &D::MitBestandNieuwClick, &T::altijd},
        {"ActBestandOpen", u"&Open...", "Ctrl+O", "openen", &D::MitBestandOpenClick, &T::altijd},
        {"ActBestandOpslaan", u"&Bewaar", "Ctrl+S", "opslaan", opPagina(&D::bewaarBestand), &T::gewijzigd},
        {"ActBestandOpslaanAls", u"Bewaar &als...", nullptr, nullptr, opPagina(&D::bewaarAls), &T::bewaarAls},
        {"ActBestandAllesOpslaan", u"Alles opslaan", "Shift+Alt+S", nullptr, &D::bewaarAlles, &T::ietsGewijzigd},
        {"ActControleerMap", u"Controleer map...", nullptr, nullptr, &D::ActControleerMapExecute, &T::geenLoop},
        {"ActSluitTabblad", u"Sluit tabblad", nullptr, nullptr, opPagina(&D::sluitPagina), &T::pagina},
        {"ActSluitDeAndereTabbladen", u"Sluit de andere tabbladen", nullptr, nullptr,
         &D::ActSluitDeAndereTabbladenExecute, &T::pagina},

        {"ActEditOngedaanMaken", u"&Ongedaan maken", "Ctrl+Z", nullptr, inMemo(&Sjabloonmemo::undo), &T::ongedaan},
        {"ActEditOpnieuw", u"Opnieuw &uitvoeren", "Ctrl+Shift+Z", nullptr, inMemo(&Sjabloonmemo::redo), &T::opnieuw},
        {"ActEditKnippen", u"&Knip", "Ctrl+X", nullptr, inMemo(&Sjabloonmemo::cut), &T::knippen},
        {"ActEditKopieren", u"Kopiee&r", "Ctrl+C", nullptr, inMemo(&Sjabloonmemo::copy), &T::selectie},
        {"ActEditPlakken", u"&Plakken", "Ctrl+V", nullptr, inMemo(&Sjabloonmemo::paste), &T::plakken},
        {"ActEditVerwijderen", u"&Verwijderen", nullptr, nullptr, inMemo(&Sjabloonmemo::removeSelectedText),
         &T::knippen},
        {"ActEditAllesSelecteren", u"Selecteer &alles", "Ctrl+A", nullptr, [](D& v) { v.actieveMemo()->selectAll(); },
         &T::tekst},

        {"ActZoek", u"&Zoek...", "Ctrl+F", nullptr, [](D& v) { v.MemoFindDialog->toon(false); }, &T::tekst},
        {"ActZoekVolgende", u"Zoek volgende", "F3", nullptr, [](D& v) { v.MemoFindDialog->zoekVolgende(); },
         &T::zoekVolgende},
        {"ActVervang", u"&Vervang", nullptr, nullptr, [](D& v) { v.MemoFindDialog->toon(true); }, &T::tekst},

        {"ActDebugUitvoeren", u"&Uitvoeren", "F9", "debuguitvoeren", &D::MitUitvoerenClick, &T::uitvoeren},
        {"ActDebugUitvoerenZonderDebugger", u"Uitvoeren &zonder debugger", "Shift+F9", nullptr,
         &D::ActDebugUitvoerenZonderDebuggerExecute, &T::zonderDebugger},
        {"ActDebugStap", u"&Stap", "F8", "debugstap", &D::MitStapClick, &T::uitvoeren},
        {"ActDebugStop", u"Sto&p", "Ctrl+F2", "debugstop", &D::StopClick, &T::loopt},
        {"ActDebugBreekpuntSchakelen", u"&Breekpunt schakelen", "F5", nullptr,
         [](D& v) { v.schakelBreekpunt(v.actieveMemo(), v.actieveMemo()->cursorregel()); }, &T::tekst},
        {"ActDebugGaNaarDefinitie", u"Ga naar &definitie", "Ctrl+D", nullptr, &D::MitGaNaarDefinitie2Click, &T::loopt},
        {"ActDebugGaNaarRegel", u"Ga naar &regel...", "Ctrl+G", nullptr, &D::MitGaNaarRegelClick, &T::tekst},
        {"ActDebugInspecteer", u"Inspecteer", "Ctrl+I", "debuginspecteer", &D::inspecteer, &T::loopt},
        {"ActKruimelpadTerug", u"Terug", nullptr, "vorige", &D::ActKruimelpadTerugExecute, &T::kruimels},

        {"ActVerwijderBreekpunt", u"Verwijder breekpunt", nullptr, nullptr, &D::ActVerwijderBreekpuntExecute,
         &T::breekpunten},
        {"ActVerwijderAlleBreekpunten", u"Verwijder alle breekpunten", nullptr, nullptr,
         &D::ActVerwijderAlleBreekpuntenExecute, &T::breekpunten},
        {"ActVerwijderIdentifier", u"Verwijder identifier", nullptr, nullptr, &D::verwijderIdentifier, &T::identifiers},
        {"ActVerwijderAlleIdentifiers", u"Verwijder alle identifiers", nullptr, nullptr, &D::verwijderAlleIdentifiers,
         &T::identifiers},
    };
    return tabel;
}

// The order counts: actions first, then the menus and bars that look them up by name.
TFrmSjabloonDebugger::TFrmSjabloonDebugger(QWidget* eigenaar, const ClsPersoon& persoon)
    : ClsVensterbasis(eigenaar), ui(new Ui::FrmSjabloonDebugger), persoon(persoon)
{
    zetVenstersoort(eVenstersoort::sjabloondebugger);
    bouw(*ui);
    for (const Opdracht& opdracht : opdrachtentabel()) {
        auto* nieuw = new QAction(QString::fromUtf16(opdracht.bijschrift), this);
        nieuw->setObjectName(QLatin1String(opdracht.naam));
        // QLatin1String accepts a null pointer and gives an empty text, so entries without a key
        // need no test here.
        nieuw->setShortcut(QKeySequence(QLatin1String(opdracht.sneltoets)));
        if (opdracht.pictogram)
            nieuw->setIcon(pictogram(opdracht.pictogram));
        // The editor, the output and the lists each have the keys for editing themselves.
        if (nieuw->objectName().startsWith(u"ActEdit"))
            nieuw->setShortcutContext(Qt::WidgetShortcut);
        // The capture refers to the entry in the static table and not to the loop variable, so it
        // stays valid after the loop. A command can change the page, the selection or the run,
        // which is why the conditions are gathered again afterwards.
        connect(nieuw, &QAction::triggered, this, [this, &opdracht] {
            voerVeiligUit(opdracht.naam, [&] { opdracht.uitvoeren(*this); });
            werkActiesBij();
        });
        // werkActiesBij walks these pairs to find the condition that goes with each action.
        acties.emplace_back(nieuw, &opdracht);
    }
    bouwMenus();
    bouwKnoppenbalken();
    bouwEditor();
    bouwBreekpunten();
    bouwMeldingen();
    bouwIdentifiers();
    bouwKeuzes();

    for (QPlainTextEdit* vak : {ui->MemoTrace, ui->MemoFlowParser, ui->MemoUitvoer})
        vak->setFont(vasteLetter());
    ui->CircularProgress->setFixedSize(bezigmaat);
    ui->CircularProgress->hide();
    statuspaneel = new QLabel;
    statuspaneel->setObjectName(u"LblPositie"_s);
    statuspaneel->setTextFormat(Qt::PlainText);
    // Ignoring the width that the text asks for keeps a long message from widening the window; the
    // stretch of 1 gives the label the room that is left.
    statuspaneel->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    ui->StatusBar->addWidget(statuspaneel, 1);
    auto* tweedePaneel = new QLabel;
    tweedePaneel->setFixedWidth(tweedePaneelbreedte);
    ui->StatusBar->addWidget(tweedePaneel);

    // Showing another person ends the run, because the template was running for the previous one.
    connect(&boomsignalen(), &Boomsignalen::persoonGetoond, this,
            veilig("TFrmSjabloonDebugger::wisDebugInformatie",
                   [this](std::uint32_t id) { wisDebugInformatie(Database->personenlijst.geefKopie(id)); }));
    connect(&boomsignalen(), &Boomsignalen::stamboomSluit, this,
            veilig("TFrmSjabloonDebugger::StopClick", [this] { StopClick(); }));
}

TFrmSjabloonDebugger::~TFrmSjabloonDebugger()
{
    // The run and the controls call this window while they are taken down, so they go while it is whole.
    debugActief = false;
    // Goes before the disconnecting below, while the lists and controls that a run writes to still
    // exist.
    rapportVenster.reset();
    // The base class deletes the children after the members of this class are gone. A signal sent
    // at that point would reach a handler that uses a destroyed ui or list, so the connections to
    // this window are cut first.
    for (QObject* kind : findChildren<QObject*>())
        kind->disconnect(this);
    // Must happen here, as the pages are found through members that no longer exist once this
    // destructor has ended.
    qDeleteAll(paginas());
}

// Finds an action by the name in the command table. A misspelled name gives null, so names in the
// menu lists must match the table letter for letter.
QAction* TFrmSjabloonDebugger::actie(const char* naam) const
{
    return findChild<QAction*>(QLatin1String(naam), Qt::FindDirectChildrenOnly);
}

// Puts existing actions in a new menu. The same action can sit in several menus and bars, and
// enabling it once changes it in all of them.
QMenu* TFrmSjabloonDebugger::maakMenu(const char* naam, const char16_t* bijschrift,
                                      std::initializer_list<const char*> opdrachten)
{
    auto* menu = new QMenu(QString::fromUtf16(bijschrift), this);
    menu->setObjectName(QLatin1String(naam));
    for (const char* opdracht : opdrachten) {
        // Tests for the null pointer, so this must come before the name is looked up.
        if (opdracht == lijn)
            menu->addSeparator();
        else
            menu->addAction(actie(opdracht));
    }
    // A selection can change without a command being run, so the conditions are gathered again
    // just before the menu appears.
    connect(menu, &QMenu::aboutToShow, this, [this] { werkActiesBij(); });
    return menu;
}

void TFrmSjabloonDebugger::bouwMenus()
{
    auto* balk = new QMenuBar(this);
    layout()->setMenuBar(balk);
    balk->addMenu(maakMenu("MenuBestand", u"&Sjabloonbestand",
                           {"ActBestandNieuw", "ActBestandOpen", lijn, "ActBestandOpslaan", "ActBestandOpslaanAls",
                            lijn, "ActControleerMap", lijn, "ActBestandAllesOpslaan"}));
    QMenu* bewerken = maakMenu("MenuBewerken", u"&Bewerken",
                               {"ActEditOngedaanMaken", "ActEditOpnieuw", lijn, "ActEditKnippen", "ActEditKopieren",
                                "ActEditPlakken", "ActEditVerwijderen", lijn, "ActEditAllesSelecteren"});
    balk->addMenu(bewerken);
    balk->addMenu(maakMenu("MenuZoeken", u"&Zoeken", {"ActZoek", "ActZoekVolgende", lijn, "ActVervang"}));
    balk->addMenu(maakMenu("MenuDebug", u"&Debug",
                           {"ActDebugUitvoeren", "ActDebugUitvoerenZonderDebugger", lijn, "ActDebugStap", lijn,
                            "ActDebugBreekpuntSchakelen", lijn, "ActDebugGaNaarDefinitie", "ActDebugGaNaarRegel", lijn,
                            "ActDebugInspecteer", lijn, "ActDebugStop"}));

    // Starts without actions of its own, to be filled with a debug submenu and the whole edit
    // menu.
    MenuMemoLijst = maakMenu("MenuMemoLijst", u"", {});
    MenuMemoLijst->addMenu(maakMenu(
        "MenuMemoDebug", u"&Debug",
        {"ActDebugBreekpuntSchakelen", "ActDebugGaNaarDefinitie", "ActDebugGaNaarRegel", "ActDebugInspecteer"}));
    MenuMemoLijst->addSeparator();
    // Copies the pointers, separators included, so the edit menu must be complete by now; what is
    // added to it later does not appear here.
    MenuMemoLijst->addActions(bewerken->actions());

    zetSnelmenu(ui->MemoTabbladen,
                maakMenu("MenuMemoTabbladen", u"", {"ActSluitTabblad", "ActSluitDeAndereTabbladen"}));
    zetSnelmenu(ui->gridBreekpunten,
                maakMenu("MenuBreekpuntlijst", u"", {"ActVerwijderBreekpunt", "ActVerwijderAlleBreekpunten"}));
    zetSnelmenu(ui->gridIdentifiers,
                maakMenu("MenuIdentifierlijst", u"", {"ActVerwijderIdentifier", "ActVerwijderAlleIdentifiers"}));
}

void TFrmSjabloonDebugger::bouwKnoppenbalken()
{
    // Adds the action and names the button that the bar made for it. For an ordinary action
    // QToolBar makes a QToolButton, which is what the cast relies on; a QWidgetAction would break
    // it.
    const auto knop = [](QToolBar* balk, const char* naam, QAction* opdracht) {
        balk->addAction(opdracht);
        auto* nieuw = static_cast<QToolButton*>(balk->widgetForAction(opdracht));
        nieuw->setObjectName(QLatin1String(naam));
        return nieuw;
    };
    knop(ui->TBBestanden, "butBestandNieuw", actie("ActBestandNieuw"));
    // Stays empty until it is opened; the handler below fills it anew each time.
    QMenu* bestanden = maakMenu("MenuBestandenlijst", u"", {});
    connect(bestanden, &QMenu::aboutToShow, this,
            veilig("MenuBestandenlijstPopup", [this, bestanden] { MenuBestandenlijstPopup(bestanden); }));
    QToolButton* open = knop(ui->TBBestanden, "butBestandOpen", actie("ActBestandOpen"));
    open->setMenu(bestanden);
    // The button itself opens the file dialog, and the arrow beside it shows the list of recent
    // files.
    open->setPopupMode(QToolButton::MenuButtonPopup);

    QMenu* rapporten = maakMenu("MenuRapportenkiezer", u"", {});
    NsRapportHelper::voegRapportmenusToe(
        rapporten, [this](QAction* ingang) { openEnOnthoud(NsRapportHelper::geefRapportbestand(ingang)); });
    // Puts a line before the third and each later entry: A, B, C, D becomes A, B, line, C, line,
    // D. The loop runs over a copy of the list, so inserting does not disturb it, and with two
    // entries or fewer nothing happens.
    for (QAction* wortel : rapporten->actions().mid(2))
        rapporten->insertSeparator(wortel);
    // This action is not in the command table, so werkActiesBij leaves it enabled. Clicking opens
    // the menu at once.
    QToolButton* kies =
        knop(ui->TBBestanden, "ButRapportKiezen", new QAction(pictogram("rapport"), u"Rapport kiezen"_s, this));
    kies->setMenu(rapporten);
    kies->setPopupMode(QToolButton::InstantPopup);
    knop(ui->TBBestanden, "butBestandOpslaan", actie("ActBestandOpslaan"));

    ui->TBDebug->addActions({actie("ActDebugUitvoeren"), actie("ActDebugStap"), actie("ActDebugStop")});
    ui->TBDebug->addSeparator();
    ui->TBDebug->addAction(actie("ActDebugInspecteer"));
    knop(ui->TBKruimelpad, "ButKruimelterug", actie("ActKruimelpadTerug"));

    // The bars stand side by side, in the order of their left edges; the last one fills the row.
    const std::multimap<int, QToolBar*> balken = {{Debugger.ToolbarFilesLeft, ui->TBBestanden},
                                                  {Debugger.ToolbarDebuggerLeft, ui->TBDebug},
                                                  {Debugger.ToolbarCrumblesLeft, ui->TBKruimelpad}};
    // A multimap sorts by left edge and keeps bars with an equal one in the order listed. With
    // 300, 0 and 0 the row becomes debugging, breadcrumbs, files.
    for (const auto& [links, balk] : balken) {
        balk->setIconSize(QSize(1, 1) * NsStyle::schaal(knopgrootte));
        ui->knoppenbalken->removeWidget(balk);
        // Taking a bar out and adding it again moves it to the end, so the loop leaves them in
        // sorted order. The comparison serves as the stretch factor: 1 for the last bar, 0 for the
        // others.
        ui->knoppenbalken->addWidget(balk, balk == balken.rbegin()->second);
    }
}

// Rebuilds the list of recent files at each opening, so files that have vanished or come back
// since are treated correctly.
void TFrmSjabloonDebugger::MenuBestandenlijstPopup(QMenu* menu)
{
    // Also deletes the old entries that the menu owns, and their connections with them.
    menu->clear();
    for (const QString& bestand : std::as_const(Debugger.FileHistory)) {
        // The first empty place ends the list; anything behind it is not shown.
        if (bestand.isEmpty())
            break;
        // A missing file is passed over but stays in the history, so it returns to the menu once
        // it can be found again.
        if (Bestandssysteem::bestaat(bestand))
            connect(menu->addAction(alsBijschrift(bestand)), &QAction::triggered, this,
                    veilig("BestandenlijstClick", [this, bestand] { openEnOnthoud(bestand); }));
    }
}

// What the user can tick and drag.
void TFrmSjabloonDebugger::bouwKeuzes()
{
    // The report thread must not read widgets, so the ticks are copied to atomics that debugstand
    // hands out. One tick among errors, warnings and information is enough to want messages.
    const auto spiegel = [this] {
        wilMeldingen =
            ui->chkFouten->isChecked() || ui->chkWaarschuwingen->isChecked() || ui->chkInformatie->isChecked();
        wilUitvoer = ui->chkUitvoer->isChecked();
    };
    for (const auto& [vinkje, instelling] : vinkjes(*ui))
        connect(vinkje, &QCheckBox::toggled, this, spiegel);
    // Run once by hand, because toggled is not sent for the state in which the boxes start.
    spiegel();
    const auto bewaar = [this] { bewaarDeScherminstellingen(); };
    for (QSplitter* splitter : {ui->SplitterVerticaal, ui->SplitterLinks, ui->SplitterRechts}) {
        // When the window grows, the first part takes the extra room.
        splitter->setStretchFactor(0, 1);
        connect(splitter, &QSplitter::splitterMoved, this, bewaar);
    }
    for (Rooster* rooster : {ui->gridMeldingen, ui->gridBreekpunten, ui->gridIdentifiers, ui->gridInhoud}) {
        rooster->zetRijhoogte(NsStyle::rijhoogte());
        rooster->zetRekkolom(rooster->aantalKolommen() - 1);
        connect(rooster, &Rooster::kolombreedteGewijzigd, this, bewaar);
    }
}

// Works from the outside in, since the size of each inner part follows from the one around it.
void TFrmSjabloonDebugger::herstelIndeling()
{
    verruimEersteIndeling();
    setGeometry(Debugger.Left, Debugger.Top, Debugger.Width, Debugger.Height);
    corrigeerVensterpositie(this);
    // Lays the window out now instead of at the next event; otherwise verdeel would divide the old
    // size of the splitter.
    layout()->activate();
    verdeel(ui->SplitterVerticaal, {Debugger.VerticaleSplitter});
    // The vertical splitter has just changed the width of its parts, so the layout on the right is
    // brought up to date before its splitter is divided.
    ui->rechts->activate();
    verdeel(ui->SplitterLinks, {Debugger.HorizontaleSplitterLinks});
    verdeel(ui->SplitterRechts, {Debugger.HorizontaleSplitterRechts, Debugger.HorizontaleSplitterIdentifier});
    ui->PageControl->setCurrentIndex(Debugger.ActualTab);
    for (const Kolom& kolom : kolommen(*ui)) { // a heading stays whole in a larger letter too
        const int kop = kolom.rooster->horizontalHeader()->sectionSizeHint(kolom.kolom);
        // The larger of the two wins: a stored width of 30 under a heading that needs 48 gives 48.
        kolom.rooster->zetKolombreedte(kolom.kolom, std::max<int>(*kolom.breedte, kop));
        kolom.rooster->zetRekkolom(kolom.rooster->aantalKolommen() - 1);
    }
    // A box that changes here sends toggled, which also brings the copies for the report thread up
    // to date.
    for (const auto& [vinkje, instelling] : vinkjes(*ui))
        vinkje->setChecked(*instelling);
}

// Writes everything at once, whichever part was dragged.
void TFrmSjabloonDebugger::bewaarDeScherminstellingen()
{
    // A maximized, minimized or full-screen window has sizes that don't belong to its normal
    // state, so the stored ones are kept. The tab, column widths and ticks below are saved
    // regardless.
    if (!(windowState() & (Qt::WindowMaximized | Qt::WindowMinimized | Qt::WindowFullScreen))) {
        Debugger.Left = geometry().left();
        Debugger.Top = geometry().top();
        Debugger.Width = width();
        Debugger.Height = height();
        // Stores the size of the first part, which is exactly what verdeel expects back; the last
        // part is not stored, as it follows from the rest.
        Debugger.VerticaleSplitter = ui->SplitterLinks->width();
        Debugger.HorizontaleSplitterLinks = ui->PnlEditor->height();
        Debugger.HorizontaleSplitterRechts = ui->PnlUitvoer->height();
        Debugger.HorizontaleSplitterIdentifier = ui->PnlIdentifiers->height();
    }
    Debugger.ActualTab = ui->PageControl->currentIndex();
    for (const Kolom& kolom : kolommen(*ui))
        *kolom.breedte = kolom.rooster->kolombreedte(kolom.kolom);
    for (const auto& [vinkje, instelling] : vinkjes(*ui))
        *instelling = vinkje->isChecked();
}

// Restores the layout first, and opens the last file when the window has its size and state.
void TFrmSjabloonDebugger::FormShow()
{
    herstelIndeling();
    werkActiesBij();
    pasOpmaakAan();
    openEnOnthoud(Debugger.LastOpen);
}

void TFrmSjabloonDebugger::FormHide()
{
    // The search window is not modal and would otherwise remain without an editor to work on.
    MemoFindDialog->hide();
    bewaarDeScherminstellingen();
}

// Closing ends the run, and the requested way of closing is left unchanged.
void TFrmSjabloonDebugger::FormClose(Sluitactie&)
{
    StopClick();
}

// Here F9 means "run". On a page that can't be run it must not bring up the list of windows, as it does elsewhere.
void TFrmSjabloonDebugger::FormKeyDown(QKeyEvent* toets)
{
    if (toets->key() == Qt::Key_F9)
        toets->accept();
}

// Gathers all conditions in one go from the run, the active page and the lists, then applies them
// to every command. Conditions that are not set keep the initial value from Toestand.
void TFrmSjabloonDebugger::werkActiesBij()
{
    Toestand nu;
    nu.loopt = debugActief;
    nu.geenLoop = !debugActief;
    // During a run these commands let it go on, even without a page. A check of a whole folder
    // runs by itself and can't be driven this way.
    nu.uitvoeren = debugActief && !mapcontroleBezig;
    if (const Sjabloonmemo* memo = actieveMemo()) {
        nu.pagina = true;
        nu.tekst = memo->length() > 0;
        nu.selectie = memo->hasSelectedText();
        nu.gewijzigd = memo->isGewijzigd();
        nu.ietsGewijzigd = isErGewijzigd();
        nu.bewaarAls = !debugActief;
        nu.ongedaan = memo->isUndoAvailable();
        nu.opnieuw = memo->isRedoAvailable();
        nu.knippen = nu.selectie && !memo->isReadOnly();
        nu.plakken = !memo->isReadOnly();
        nu.zoekVolgende = nu.tekst && MemoFindDialog->heeftZoektekst();
        // Needs a page with text, a file name that counts as a template, and no run in progress.
        nu.zonderDebugger = nu.tekst && NsSjabloonDebugger::isSjabloon(memo->bestandsnaam()) && !debugActief;
        // Adds starting to the continuing allowed above. With a template open and no run, both
        // ways of running are enabled; during an ordinary run only the one with the debugger is.
        nu.uitvoeren |= nu.zonderDebugger;
        nu.kruimels = !kruimelpad.empty();
        nu.breekpunten = !breekpunten.empty();
        nu.identifiers = !identifiers.empty();
    }
    // The arrow binds before the pointer to member, so this reads the member of nu that the entry
    // points at.
    for (const auto& [knop, opdracht] : acties)
        knop->setEnabled(nu.*opdracht->kan);
    // The tick box is not an action, so the loop above does not reach it.
    ui->chkBreekpuntActief->setEnabled(nu.breekpunten);
}

void TFrmSjabloonDebugger::pasOpmaakAan()
{
    // Translates the bare name and adds the number afterwards, so the translation needs no entry
    // for each count. With 3 the tab ends in (3); with 0 or less there is no number. The tab is
    // found by its widget, which keeps working if the order changes.
    const auto benoem = [this](QWidget* blad, const QString& naam, int aantal) {
        const QString tekst = ClsVertaler::vertaal(naam) + (aantal > 0 ? u" (%1)"_s.arg(aantal) : QString());
        ui->PageControl->setTabText(ui->PageControl->indexOf(blad), tekst);
    };
    // Counts one less than the rows of the grid: 5 rows show (4), and a single row shows no
    // number.
    benoem(ui->TabMeldingen, u"Meldingen"_s, ui->gridMeldingen->aantalRijen() - 1);
    benoem(ui->TabBreekpunten, u"Breekpunten"_s, int(breekpunten.size()));
}
