/*
 * Builds the menus, commands and tool bars of the person window and decides what can be chosen.
 * voegOpdrachtenToe turns each Opdracht into a QAction with the name of that row, and menus and
 * buttons find it by that name, so an action must exist before something refers to it. bouwMenus
 * therefore comes before bouwKnoppenbalken. Actions are kept in opdrachten with their rules, and
 * menus in menus. menuStatusBijwerken takes one Toestand, applies the rules to it, sends
 * opdrachtenBijgewerkt so that other parts can adjust theirs, and sets the menus last.
 */
#include "bladwijzerstrook.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/nsEigenschappen.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/vensters/componenten.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include "sDlgInformatie.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/sFrmLog.h"
#include "services/vensters/clsKwistelHelp.h"
#include "services/vensters/nsStyle.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sFrmPersoon.h"
#include <QtWidgets>
#include <map>

using namespace Qt::StringLiterals;

namespace
{
QString tekst(const char16_t* text)
{
    return QString::fromUtf16(text);
}

// The field that the user is in. The menu bar has the focus itself when it is walked with Alt and the arrows.
QWidget* huidigVeld(const TFrmPersoon& venster)
{
    // One memory for all windows. The QPointer becomes null by itself when the field is deleted.
    static QPointer<QWidget> voorMenubalk;
    // The connection is made at the first call and never again. Focus changes before that are not
    // seen, which is why bouwMenus calls this function once.
    static const auto volgt =
        QObject::connect(qApp, &QApplication::focusChanged, [](QWidget* oud, const QWidget* nieuw) {
            if (qobject_cast<const QMenuBar*>(nieuw))
                voorMenubalk = oud;
        });
    QWidget* const veld = venster.focusWidget();
    // May be null, when nothing had the focus or the remembered field is gone. The callers pass it
    // to qobject_cast, which gives null for null.
    return volgt && qobject_cast<QMenuBar*>(veld) ? voorMenubalk.data() : veld;
}

// The commands of the menu "Bewerken" belong to the field with the focus. Only when it opens: another program, which
// may be slow, is asked whether it has a text to paste.
void EditChange(const TFrmPersoon& venster)
{
    // At most one of regel and memo is set. With any other widget both are null, and each test
    // below gives false.
    const auto* regel = qobject_cast<const QLineEdit*>(huidigVeld(venster));
    const auto* memo = qobject_cast<const QPlainTextEdit*>(huidigVeld(venster));
    const bool schrijfbaar = regel ? !regel->isReadOnly() : memo && !memo->isReadOnly();
    const bool selectie = regel ? regel->hasSelectedText() : memo && memo->textCursor().hasSelection();
    const bool gevuld = regel ? !regel->text().isEmpty() : memo && !memo->document()->isEmpty();
    const QMimeData* klembord = schrijfbaar ? QGuiApplication::clipboard()->mimeData() : nullptr;
    const bool terug = regel ? regel->isUndoAvailable() : memo && memo->document()->isUndoAvailable();
    venster.actie("ActEditUndo")->setEnabled(schrijfbaar && terug);
    venster.actie("ActEditCut")->setEnabled(schrijfbaar && selectie);
    // Copying and selecting all change nothing, so they also work in a read-only field; the others
    // need schrijfbaar.
    venster.actie("ActEditCopy")->setEnabled(selectie);
    venster.actie("ActEditPaste")->setEnabled(klembord && klembord->hasText());
    venster.actie("ActEditDelete")->setEnabled(schrijfbaar && selectie);
    venster.actie("ActEditSelectAll")->setEnabled(gevuld);
}

// A command that does "cut", "copy", ... on the field with the focus.
auto bewerk(const char* handeling)
{
    // undo, cut, copy, paste and selectAll are slots of both classes under the same name, so they
    // can be called by name without a cast. The lambda keeps only the pointer, so handeling has to
    // be a literal.
    return [handeling](const TFrmPersoon& venster) {
        QWidget* veld = huidigVeld(venster);
        if (qobject_cast<QLineEdit*>(veld) || qobject_cast<QPlainTextEdit*>(veld))
            QMetaObject::invokeMethod(veld, handeling);
    };
}

// Without a selection del() would remove the character after the cursor, hence the test. A
// QPlainTextEdit has no such slot; textCursor() returns a copy, but removing through it changes
// the document itself. That also works in a read-only memo, so that is tested first.
void ActEditDeleteClick(const TFrmPersoon& venster)
{
    if (auto* regel = qobject_cast<QLineEdit*>(huidigVeld(venster)); regel && regel->hasSelectedText())
        regel->del();
    else if (auto* memo = qobject_cast<QPlainTextEdit*>(huidigVeld(venster)); memo && !memo->isReadOnly())
        memo->textCursor().removeSelectedText();
}

void Venster1Click(TFrmPersoon&)
{
    if (FrmVensters)
        FrmVensters->brengVensterNaarVoren();
}

void MenuHelpDocumentatieClick(TFrmPersoon& venster)
{
    // The shortcut of this command also catches F1 in the small floating windows.
    const QWidget* actief = QApplication::activeWindow() ? QApplication::activeWindow() : &venster;
    // Asks for help on the field with the focus, or on the window as a whole when no field has it.
    ClsKwistelHelp::instantie().toonHelpVoorControl(actief->focusWidget() ? actief->focusWidget() : actief);
}

void MenuHelpInformatieClick(TFrmPersoon& venster)
{
    (new TDlgInformatie(&venster))->ShowModal(); // frees itself
}
} // namespace

QAction* TFrmPersoon::actie(const char* naam) const
{
    // The object name is the key of a command. An unknown name gives null; with two of the same
    // name only one can be found.
    return findChild<QAction*>(QLatin1String(naam));
}

QToolButton* TFrmPersoon::knopVan(const char* naam) const
{
    return findChild<QToolButton*>(QLatin1String(naam));
}

QMenu* TFrmPersoon::menuVan(const char* naam) const
{
    return findChild<QMenu*>(QLatin1String(naam));
}

// A submenu is found by the name of the menu.
QAction* TFrmPersoon::menurij(const char* naam) const
{
    // No name means "at the end": Qt's insertAction appends when the place is null.
    if (!naam)
        return nullptr;
    // The menu is tried first, since the action of a menu has another name: that of "Bestand1" is
    // called "Bestand1Actie".
    const QMenu* menu = menuVan(naam);
    return menu ? menu->menuAction() : actie(naam);
}

QMenu* TFrmPersoon::voegMenuToe(const char* naam, const char16_t* bijschrift, const char* in, const char* voor)
{
    // Without in the menu goes on the menu bar. Otherwise the menu named by in must exist already.
    QWidget* ouder = in ? static_cast<QWidget*>(menuVan(in)) : kader->menuBar();
    auto* menu = new QMenu(tekst(bijschrift), ouder);
    menu->setObjectName(QLatin1String(naam));
    menu->menuAction()->setObjectName(QLatin1String(naam) + u"Actie"_s);
    ouder->insertAction(menurij(voor), menu->menuAction());
    // A menu can only be made after the one it lies in, so parents come before their submenus in
    // this list. zetMenus relies on that order.
    menus.push_back(menu);
    return menu;
}

void TFrmPersoon::voegOpdrachtenToe(const char* menunaam, const char* voor, const std::vector<Opdracht>& rijen)
{
    // Without a menu name the commands still exist, for buttons and keys. The row lijn needs a
    // menu, as it goes straight into it.
    QMenu* menu = menunaam ? menuVan(menunaam) : nullptr;
    // The place stays the same for all rows, so they keep their order: A and B put before X become
    // A, B, X.
    QAction* plaats = menurij(voor);
    for (const Opdracht& opdracht : rijen) {
        if (!opdracht.naam) {
            menu->insertSeparator(plaats);
            continue;
        }
        auto* nieuw = new QAction(tekst(opdracht.bijschrift), this);
        nieuw->setObjectName(QLatin1String(opdracht.naam));
        // A rule may be empty. menuStatusBijwerken reads that as "can always be done".
        opdrachten.emplace_back(nieuw, opdracht.kan);
        if (opdracht.sneltoets)
            nieuw->setShortcut(QKeySequence(QLatin1String(opdracht.sneltoets)));
        if (opdracht.pictogram)
            nieuw->setIcon(pictogram(opdracht.pictogram));
        if (opdracht.hint)
            nieuw->setToolTip(tekst(opdracht.hint));
        // uitvoeren is copied into the handler, because the rows are gone by the time the user
        // chooses the command.
        connect(nieuw, &QAction::triggered, this,
                veilig(opdracht.naam, [this, uitvoeren = opdracht.uitvoeren] { uitvoeren(*this); }));
        // Its key works wherever the focus is. Fields and lists have the keys of this one menu themselves.
        if (menu && menu->objectName() == u"MenuBewerken"_s && QByteArray(opdracht.naam).startsWith("ActEdit"))
            nieuw->setShortcutContext(Qt::WidgetShortcut);
        else
            addAction(nieuw);
        if (menu)
            menu->insertAction(plaats, nieuw);
    }
}

// The menus, with the commands on the window itself. The subjects add theirs.
void TFrmPersoon::bouwMenus()
{
    // Each menu is put at the end, so this order is the order on the bar.
    voegMenuToe("MenuBestand", u"&Bestand", nullptr, nullptr);
    voegMenuToe("MenuBewerken", u"B&ewerken", nullptr, nullptr);
    voegMenuToe("MenuStamboom", u"&Stamboom", nullptr, nullptr);
    voegMenuToe("MenuPersoon", u"&Persoon", nullptr, nullptr);
    voegMenuToe("MenuBeeld", u"&Tonen", nullptr, nullptr);
    voegMenuToe("MenuExtra", u"E&xtra", nullptr, nullptr);
    voegMenuToe("MenuVenster", u"&Venster", nullptr, nullptr);
    voegMenuToe("MenuTaal", u"Taa&l", nullptr, nullptr);
    voegMenuToe("MenuHelp", u"&Help", nullptr, nullptr);

    // These rows have no rule, so menuStatusBijwerken leaves them switched on. EditChange sets
    // their real state each time the menu opens.
    voegOpdrachtenToe(
        "MenuBewerken", nullptr,
        {{"ActEditUndo", u"&Ongedaan maken", "Ctrl+Z", nullptr, bewerk("undo"), nullptr},
         lijn,
         {"ActEditCut", u"K&nippen", "Ctrl+X", nullptr, bewerk("cut"), nullptr, u"Knip tekst"},
         {"ActEditCopy", u"&Kopiëren", "Ctrl+C", nullptr, bewerk("copy"), nullptr, u"Kopieer tekst"},
         {"ActEditPaste", u"&Plakken", "Ctrl+V", nullptr, bewerk("paste"), nullptr, u"Plak tekst"},
         {"ActEditDelete", u"&Verwijderen", nullptr, nullptr, ActEditDeleteClick, nullptr, u"Verwijder tekst"},
         lijn,
         {"ActEditSelectAll", u"&Alles selecteren", "Ctrl+A", nullptr, bewerk("selectAll"), nullptr}});
    huidigVeld(*this); // from now on it knows
    connect(menuVan("MenuBewerken"), &QMenu::aboutToShow, this,
            veilig("TFrmPersoon::EditChange", [this] { EditChange(*this); }));

    constexpr auto personen = [](const Toestand& s) { return s.personen; };
    voegOpdrachtenToe("MenuBeeld", nullptr,
                      {{"ActVensterVenster", u"V&ensters...", "F9", "vensters", Venster1Click, personen}, lijn});
    voegMenuToe("MenuHoofdvenster", u"&Hoofdvenster", "MenuBeeld", nullptr);
    // Filled only when it opens, so its ticks show how the bars are at that moment.
    QMenu* knoppenbalken = voegMenuToe("Knoppenbalk1", u"&Knoppenbalk", "MenuHoofdvenster", nullptr);
    connect(knoppenbalken, &QMenu::aboutToShow, this,
            veilig("TFrmPersoon::Knoppenbalk1Click", [this, knoppenbalken] { bouwKnoppenbalkmenu(knoppenbalken); }));
    voegOpdrachtenToe(
        "MenuHoofdvenster", nullptr,
        {{"MitToonNotitie", u"&Notitie", "Alt+Shift+N", nullptr, &TFrmPersoon::MitToonNotitieClick, personen},
         lijn,
         {"ActVensterStandaardInstelling", u"&Standaardinstelling", "F11", nullptr,
          &TFrmPersoon::StandaardformaatHoofdschermClick, personen, u"Standaard schermindeling"}});
    voegOpdrachtenToe("MenuHelp", nullptr,
                      {{"ActHelp", u"&Inhoud", "F1", "help", MenuHelpDocumentatieClick, nullptr, u"Help..."},
                       lijn,
                       {"ActInformatie", u"In&formatie...", nullptr, "informatie", MenuHelpInformatieClick, nullptr}});

    // The subjects that the tool bars need. The others follow in bouwOnderwerpen.
    bouwNavigatie();
    bouwKoppelen();
    bouwReferentie();
    bouwBestand(); // the properties come last in the menu of the tree
}

QToolBar* TFrmPersoon::voegKnoppenbalkToe(const Knoppenbalk& balk, const char* voor)
{
    // Only makes the bar and registers it; giving it a place in the frame is not done here.
    auto* knoppen = new QToolBar(tekst(balk.bijschrift), kader);
    knoppen->setObjectName(QLatin1String(balk.naam));
    knoppen->setAllowedAreas(Qt::TopToolBarArea); // where its place is remembered
    knoppen->setFloatable(false);
    knoppen->setContextMenuPolicy(Qt::CustomContextMenu);
    // Replaces the standard context menu with the list of bars, built anew for each click.
    connect(knoppen, &QWidget::customContextMenuRequested, this,
            veilig("TFrmPersoon::PupTBPopup", [this, knoppen](const QPoint& plaats) {
                QMenu menu;
                bouwKnoppenbalkmenu(&menu);
                menu.exec(knoppen->mapToGlobal(plaats));
            }));
    // Without voor no name is equal, find_if gives end() and the bar comes last. The order in
    // balken is also the order in bouwKnoppenbalkmenu.
    const auto isVolgende = [voor](const Knoppenbalk& ander) { return qstrcmp(ander.naam, voor) == 0; };
    balken.insert(std::find_if(balken.begin(), balken.end(), isVolgende), balk);
    return knoppen;
}

void TFrmPersoon::voegKnoppenToe(const char* balk, const std::vector<Knop>& nieuwe, const char* voor)
{
    auto* knoppen = kader->findChild<QToolBar*>(QLatin1String(balk));
    for (const Knop& knop : nieuwe) {
        // The action must have been made before, as it is used here without a test.
        knoppen->insertAction(voor ? actie(voor) : nullptr, actie(knop.opdracht));
        // The tool bar makes the button itself when the action is inserted. Only with this name
        // can knopVan find it, as is done below for "ButOpen".
        knoppen->widgetForAction(actie(knop.opdracht))->setObjectName(QLatin1String(knop.naam));
    }
}

void TFrmPersoon::bouwKnoppenbalken()
{
    auto& m = NsProgrammaSettings::MainScreen;
    // The rows hold pointers into the settings and not copies of them. Three bars have only a
    // setting for being visible and none for their place.
    for (const Knoppenbalk& balk : std::initializer_list<Knoppenbalk>{
             {"TBBestand", u"Bestand", &m.ToolBarFileVisible, &m.ToolBarFileLeft, &m.ToolBarFileTop},
             {"TBExtra", u"Overig", &m.ToolBarExtraVisible},
             {"TBPersoon", u"Persoon", &m.ToolBarPersonVisible},
             {"TBGoto", u"Ga naar", &m.ToolBarGotoVisible, &m.ToolBarGoToLeft, &m.ToolBarGoToTop},
             {"TBVenster", u"Vensters", &m.ToolBarScreenVisible},
             {"TBFamilie", u"Relaties", &m.ToolBarFamilyVisible, &m.ToolBarFamilyLeft, &m.ToolBarFamilyTop},
             {"TBHelp", u"Help", &m.ToolBarHelpVisible, &m.ToolBarHelpLeft, &m.ToolBarHelpTop}})
        voegKnoppenbalkToe(balk);
    voegKnoppenToe(
        "TBBestand",
        {{"ButNew", "ActBestandNieuw"}, {"ButOpen", "ActBestandOpen"}, {"butBestandBewaren", "ActBestandSave"}});
    voegKnoppenToe("TBPersoon",
                   {{"ButNieuwPersoon", "ActPersoonNieuw"}, {"ButVerwijderPersoon", "ActPersoonVerwijder"}});
    voegKnoppenToe("TBGoto",
                   {{"ButPrev", "ActGotoVorige"}, {"ButNext", "ActGotoVolgende"}, {"ButHome", "ActGotoReferentie"}});
    voegKnoppenToe("TBFamilie", {{"ButGotoVader", "ActGotoVader"},
                                 {"ButGotoMoeder", "ActGotoMoeder"},
                                 {"ButGotoGezin", "ActGotoGezin"},
                                 {"ButGotoPartner", "ActGotoPartner"},
                                 {"ButGotoKind", "ActGotoKind"}});
    voegKnoppenToe("TBHelp", {{"ButHelp", "ActHelp"}});

    auto* recent = new QMenu(this);
    recent->setObjectName(u"PupBestandenlijst"_s);
    // The list is made when it opens, so it is never older than the click.
    connect(recent, &QMenu::aboutToShow, this,
            veilig("TFrmPersoon::PupBestandenlijstPopup", [this, recent] { PupBestandenlijstPopup(recent); }));
    knopVan("ButOpen")->setMenu(recent);
    // A click on the button itself still runs ActBestandOpen; only the arrow beside it opens the
    // list.
    knopVan("ButOpen")->setPopupMode(QToolButton::MenuButtonPopup);

    for (const char* naam : {"MitToonNotitie", "_RELALESS", "_CHILLESS"})
        actie(naam)->setCheckable(true);

    // The left button goes to a person at once, the right one lets the user choose.
    struct Keuze {
        const char* knop;
        // Says which list of a person to use and not whose: the handler applies it to whoever is
        // huidigePersoon at the click.
        ClsPersoonKoppelingen ClsPersoonHoofdvenster::*lijst;
        // Passed on to vulPersonenmenu. Father and mother share the list ouders and are told apart
        // by 1 and 0; the other three buttons pass -1.
        int geslacht;
    };
    using M = ClsPersoonHoofdvenster;
    for (const Keuze& keuze : {Keuze{"ButGotoVader", &M::ouders, 1}, Keuze{"ButGotoMoeder", &M::ouders, 0},
                               Keuze{"ButGotoGezin", &M::gezin, -1}, Keuze{"ButGotoPartner", &M::partners, -1},
                               Keuze{"ButGotoKind", &M::kinderen, -1}}) {
        QToolButton* knop = knopVan(keuze.knop);
        knop->setContextMenuPolicy(Qt::CustomContextMenu);
        connect(knop, &QWidget::customContextMenuRequested, this,
                veilig(keuze.knop, [this, knop, keuze](const QPoint& plaats) {
                    QMenu menu;
                    if (huidigePersoon)
                        vulPersonenmenu(&menu, (*huidigePersoon).*keuze.lijst, keuze.geslacht);
                    // Without a person, or without anyone in the list, there is no menu instead of
                    // an empty one.
                    if (!menu.isEmpty())
                        menu.exec(knop->mapToGlobal(plaats));
                }));
    }

    // In a window with nothing to show, what can be done first.
    auto* leeg = ui->PnlLeegKnoppen->layout();
    for (const char* opdracht : {"ActBestandNieuw", "ActBestandOpen", "ActPersoonNieuw"}) {
        auto* knop = new QPushButton(ui->PnlLeegKnoppen);
        // Gives "ButActBestandNieuw" and the like, the names under which toonPanelen looks for
        // these buttons.
        knop->setObjectName(u"But"_s + QLatin1String(opdracht));
        // toolTip() gives the hint, or the caption without its & mark when there is no hint.
        knop->setText(actie(opdracht)->toolTip());
        connect(knop, &QPushButton::clicked, actie(opdracht), &QAction::trigger);
        // Keeps the button in step with its action. Both start switched on, so passing on the
        // changes is enough.
        connect(actie(opdracht), &QAction::enabledChanged, knop, &QWidget::setEnabled);
        leeg->addWidget(knop);
    }
}

// One item for each tool bar, ticked when it is shown.
void TFrmPersoon::bouwKnoppenbalkmenu(QMenu* menu)
{
    // The menu Knoppenbalk1 is the same object at each opening and would otherwise grow by a full
    // set each time.
    menu->clear();
    for (const Knoppenbalk& balk : balken) {
        auto* knoppen = kader->findChild<QToolBar*>(QLatin1String(balk.naam));
        QAction* keuze = menu->addAction(ClsVertaler::vertaal(tekst(balk.bijschrift)));
        keuze->setCheckable(true);
        // isHidden() and not isVisible(): a bar in a window that is not on the screen is not
        // visible, though nobody hid it.
        keuze->setChecked(!knoppen->isHidden());
        // triggered carries the new tick, which goes straight to setVisible.
        connect(keuze, &QAction::triggered, knoppen, &QWidget::setVisible);
    }
}

// ---- when what can be done

TFrmPersoon::Toestand TFrmPersoon::toestand() const
{
    Toestand stand;
    stand.alleenLezen = alleenLezenModus;
    // Each of these leans on the one before: Database is only read further when boom holds, and a
    // person only counts when personen does.
    stand.boom = Database && Database->geopend;
    stand.personen = stand.boom && Database->personenlijst.aantalPersonen() > 0;
    // A person with id 0 does not count as the current one.
    stand.huidig = stand.personen && huidigePersoon && huidigePersoon->persoon.idGet() != 0;
    stand.gewijzigd = stand.boom && isGewijzigd();
    stand.referentie = stand.boom && NsEigenschappen::waarden.Reference != 0;
    // What follows reads huidigePersoon without testing it. Without a current person those fields
    // keep the values that a new Toestand has.
    if (!stand.huidig)
        return stand;
    stand.bladwijzers = !NsEigenschappen::waarden.bladwijzers.empty();
    const ClsBladwijzer* bladwijzer = zoekBladwijzer(huidigePersoon->persoonId);
    stand.bladwijzer = bladwijzer;
    stand.bladwijzerVast = bladwijzer && bladwijzer->vast;
    stand.vorige = !vorigePersonen.empty();
    stand.volgende = !volgendePersonen.empty();
    // In a list of five, position 4 has a previous person but no next one, as 4 + 1 is not below
    // 5. A negative position, for someone who is not in the list, gives neither.
    const int positie = Database->positieInPersonenlijst(huidigePersoon->persoonId);
    stand.vorigeInLijst = positie > 0;
    stand.volgendeInLijst = positie >= 0 && positie + 1 < Database->personenlijst.aantal();
    // Picks the field to set: moeder for gsVrouw and vader for every other value. The two stay as
    // they were when there are no parents.
    for (const ClsPersoonKoppeling& ouder : huidigePersoon->ouders)
        (ouder.persoon.geslachtGet() == gsVrouw ? stand.moeder : stand.vader) = true;
    stand.ongehuwd = huidigePersoon->veldVlag(u"_RELALESS");
    stand.kinderloos = huidigePersoon->veldVlag(u"_CHILLESS");
    stand.partner = !huidigePersoon->partners.isLeeg();
    stand.kind = !huidigePersoon->kinderen.isLeeg();
    // Here one entry is not enough, while for partner and kind it is.
    stand.gezin = huidigePersoon->gezin.aantal() > 1;
    // A row below 0 means that no parent is selected in the list.
    stand.gekozenOuder = familierooster(Familielijst::ouders)->huidigeRij() >= 0;
    stand.gekozenKind = familierooster(Familielijst::kinderen)->huidigeRij() >= 0;
    stand.huwelijk = huidigePersoon->veldVlag(u"_MARR") || huidigePersoon->veldVlag(u"_REGI");
    return stand;
}

namespace
{
// A menu in which nothing can be chosen does not open. Those with a rule of their own are filled when they open.
void zetMenus(const std::vector<QMenu*>& menus, const std::map<QString, bool>& eigenRegels)
{
    for (QMenu* menu : menus) // what lies in a menu that is off can't be switched on
        menu->setEnabled(true);
    // A submenu counts in its parent through its menuAction, so its state must be settled first.
    // Going backwards, Knoppenbalk1 comes before MenuHoofdvenster, and that before MenuBeeld.
    for (auto dit = menus.rbegin(); dit != menus.rend(); ++dit) { // what a menu is part of stands before it
        // An empty menu stays on, because it may be one like Knoppenbalk1 that gets its items only
        // when it opens. Switched off it would never open and so never be filled.
        const QList<QAction*> keuzen = (*dit)->actions();
        const auto regel = eigenRegels.find((*dit)->objectName());
        (*dit)->setEnabled(regel != eigenRegels.end()
                               ? regel->second
                               : keuzen.isEmpty() || std::ranges::any_of(keuzen, [](auto* keuze) {
                                     return keuze->isEnabled() && !keuze->isSeparator();
                                 }));
    }
}
} // namespace

void TFrmPersoon::menuStatusBijwerken()
{
    // One snapshot for everything below, so that panels, commands and menus agree with each other.
    const Toestand stand = toestand();
    toonPanelen(stand);
    for (const auto& [opdracht, kan] : opdrachten)
        opdracht->setEnabled(!kan || kan(stand));
    // setChecked does not emit triggered, so showing the state does not run the command.
    actie("mitReadOnly")->setChecked(alleenLezenModus);
    actie("_RELALESS")->setChecked(stand.ongehuwd);
    actie("_CHILLESS")->setChecked(stand.kinderloos);
    // Sent after the rules and before zetMenus: a receiver may still switch actions off, and a
    // menu has to count with the result.
    Q_EMIT opdrachtenBijgewerkt(stand);
    zetMenus(menus, {{u"PupGotoGezin2"_s, stand.gezin},
                     {u"PupGotoPartner2"_s, stand.partner},
                     {u"PupGotoKind2"_s, stand.kind},
                     {u"MenuRelatievorm"_s, stand.partner && !stand.alleenLezen},
                     {u"MenuPersoon"_s, stand.boom},
                     {u"MenuBewerken"_s, stand.huidig},
                     {u"MenuVensterGanaar"_s, stand.huidig}});
    if (!stand.personen)
        toonStatusbalk();
}

void TFrmPersoon::toonPanelen(const Toestand& stand)
{
    ui->lblLeeg->setText(
        ClsVertaler::vertaal(stand.boom ? u"Deze stamboom heeft nog geen personen"_s : u"Geen stamboom open"_s));
    // Needs the buttons from bouwKnoppenbalken. Without a tree one can be made or opened; with a
    // tree the button for a new person takes their place.
    for (const char* naam : {"ButActBestandNieuw", "ButActBestandOpen"})
        findChild<QPushButton*>(QLatin1String(naam))->setVisible(!stand.boom);
    findChild<QPushButton*>(u"ButActPersoonNieuw"_s)->setVisible(stand.boom);
    ui->PnlLinks->setVisible(stand.personen && PreferencesScreenMain.ShowPersons);
    // Unequal means that the window is already as it should be: Splitter2 is hidden and there are
    // no persons, or it is shown and there are. Only a real change goes on, so indelingToepassen
    // does not undo the user's layout at each update of the menus.
    if (ui->Splitter2->isHidden() != stand.personen)
        return;
    ui->PnlInvisible->setVisible(!stand.personen);
    ui->Splitter2->setVisible(stand.personen);
    if (stand.personen)
        indelingToepassen();
}
