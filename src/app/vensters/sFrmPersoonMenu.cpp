#include "bladwijzerstrook.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/nsEigenschappen.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/vensters/componenten.h"
#include "platform/vensters/pictogram.h"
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

// The menus of the window with the commands on the tree and the current person, and when each can be used. Other
// subjects add their own rows: see bouwOnderwerpen.
const std::vector<TFrmPersoon::Menutabel>& TFrmPersoon::menutabellen()
{
    using T = TFrmPersoon;
    using Stand = const Toestand&;
    constexpr auto schrijfbaar = [](Stand s) { return !s.alleenLezen; };
    constexpr auto boom = [](Stand s) { return s.boom; };
    constexpr auto personen = [](Stand s) { return s.personen; };
    constexpr auto wijzigbaar = [](Stand s) { return s.huidig && !s.alleenLezen; };
    constexpr auto partnerErbij = [](Stand s) { return s.huidig && !s.alleenLezen && !s.ongehuwd; };
    // Whoever is marked so by mistake can get a family from the other side, and lose the mark then.
    constexpr auto ongehuwd = [](Stand s) { return s.huidig && !s.alleenLezen && (!s.partner || s.ongehuwd); };
    constexpr auto kinderloos = [](Stand s) { return s.huidig && !s.alleenLezen && (!s.kind || s.kinderloos); };
    constexpr auto kindErbij = [](Stand s) { return s.huidig && !s.alleenLezen && !s.kinderloos; };
    constexpr auto ouders = [](Stand s) { return (s.vader || s.moeder) && !s.alleenLezen; };
    constexpr auto huwelijk = [](Stand s) { return s.huwelijk && !s.alleenLezen; };

    static const std::vector<Menutabel> tabellen = {
        {"MenuBestand",
         u"&Bestand",
         nullptr,
         {{"ActBestandNieuw", u"&Nieuw...", nullptr, "nieuw", &T::MenuBestandNieuwClick, schrijfbaar,
           u"Nieuwe stamboom..."},
          {"ActBestandOpen", u"&Open...", "Ctrl+O", "openen", &T::MenuBestandOpenClick, nullptr, u"Open stamboom..."},
          {"menuBestandSluiten", u"&Sluiten", nullptr, nullptr, &T::menuBestandSluitenClick, boom},
          lijn,
          {"ActBestandSave", u"O&pslaan", "Ctrl+S", "opslaan", &T::MitOpslaanClick,
           [](Stand s) { return s.personen && s.gewijzigd && !s.alleenLezen; }},
          {"MitOpslaanAls", u"Opslaan &als...", nullptr, nullptr, &T::MitOpslaanAlsClick, boom},
          lijn,
          {"ActBestandAfsluiten", u"A&fsluiten", "Ctrl+Q", nullptr, &T::MenuBestandAfsluitenClick, nullptr,
           u"Programma afsluiten"}}},
        {"MenuBewerken",
         u"B&ewerken",
         nullptr,
         {{"ActEditUndo", u"&Ongedaan maken", "Ctrl+Z", nullptr, &T::ActEditUndoClick, nullptr},
          lijn,
          {"ActEditCut", u"K&nippen", "Ctrl+X", nullptr, &T::ActEditCutClick, nullptr, u"Knip tekst"},
          {"ActEditCopy", u"&Kopiëren", "Ctrl+C", nullptr, &T::ActEditCopyClick, nullptr, u"Kopieer tekst"},
          {"ActEditPaste", u"&Plakken", "Ctrl+V", nullptr, &T::ActEditPasteClick, nullptr, u"Plak tekst"},
          {"ActEditDelete", u"&Verwijderen", nullptr, nullptr, &T::ActEditDeleteClick, nullptr, u"Verwijder tekst"},
          lijn,
          {"ActEditSelectAll", u"&Alles selecteren", "Ctrl+A", nullptr, &T::ActEditSelectAllClick, nullptr}}},
        {"MenuStamboom", u"&Stamboom", nullptr, {}},
        {"MenuVensterGanaar",
         u"&Ga naar",
         "MenuStamboom",
         {{"ActGotoVorige", u"V&orige persoon in venster", "Ctrl+Left", "vorige", &T::ButPrevClick,
           [](Stand s) { return s.vorige; }, u"Vorige persoon"},
          {"ActGotoVolgende", u"Vo&lgende persoon in venster", "Ctrl+Right", "volgende", &T::ButNextClick,
           [](Stand s) { return s.volgende; }, u"Volgende persoon"},
          {"ActGotoReferentie", u"&Referentiepersoon", "Ctrl+Home", "referentie", &T::ButHomeClick,
           [](Stand s) { return s.huidig && s.referentie; }, u"Ga naar referentiepersoon"},
          lijn,
          {"ActGotoVader", u"&Vader", "F2", "vader", &T::ButGotoVaderClick, [](Stand s) { return s.vader; },
           u"Ga naar vader (F2)"},
          {"ActGotoMoeder", u"&Moeder", "F3", "moeder", &T::ButGotoMoederClick, [](Stand s) { return s.moeder; },
           u"Ga naar moeder (F3)"}}},
        {"PupGotoGezin2", u"&Gezin", "MenuVensterGanaar", {}},
        {"PupGotoPartner2", u"&Partner", "MenuVensterGanaar", {}},
        {"PupGotoKind2", u"&Kind", "MenuVensterGanaar", {}},
        {"MenuVensterGanaar",
         nullptr,
         nullptr,
         {lijn,
          {"ActGotoVorigePersoon", u"Vor&ige persoon in personenlijst", "Ctrl+Up", nullptr,
           &T::ActGotoVorigePersoonExecute, [](Stand s) { return s.vorigeInLijst; }},
          {"ActGotoVolgendePersoon", u"Volg&ende persoon in personenlijst", "Ctrl+Down", nullptr,
           &T::ActGotoVolgendePersoonExecute, [](Stand s) { return s.volgendeInLijst; }}}},
        {"MenuStamboom",
         nullptr,
         nullptr,
         {lijn,
          {"Alletabsverwijderen1", u"&Alle bladwijzers verwijderen", nullptr, nullptr, &T::Alletabsverwijderen1Click,
           [](Stand s) { return s.bladwijzers && !s.alleenLezen; }},
          lijn,
          {"Eigenschappen1", u"&Eigenschappen...", "Ctrl+E", "eigenschappen", &T::Eigenschappen1Click, boom}}},
        {"MenuPersoon",
         u"&Persoon",
         nullptr,
         {{"ActPersoonNieuw", u"&Nieuw... ", "Ctrl+N", "persoonnieuw", &T::nieuwePersoon,
           [](Stand s) { return s.boom && !s.alleenLezen; }, u"Nieuwe persoon..."},
          {"ActPersoonVerwijder", u"&Verwijder...", nullptr, "persoonweg", &T::MenuPersoonVerwijderClick, wijzigbaar,
           u"Verwijder persoon..."},
          {"ActGeslacht", u"Geslacht &wijzigen", "Ctrl+G", nullptr, &T::wisselGeslacht, wijzigbaar},
          lijn}},
        {"Gezin1", u"&Gezin", "MenuPersoon", {}},
        {"MenuPartner",
         u"&Partner",
         "Gezin1",
         {{"RelatieNieuw", u"&Partner toevoegen...", nullptr, "partner", &T::RelatieNieuw, partnerErbij},
          {"RelatieKoppelen", u"Partner &koppelen...", nullptr, nullptr, &T::koppelAls<ktPartner, false, gsOnbekend>,
           partnerErbij},
          {"RelatieVerwijderen", u"Partner &ontkoppelen...", nullptr, nullptr, &T::RelatieVerwijderen,
           [](Stand s) { return s.partner && !s.alleenLezen; }},
          lijn,
          {"_RELALESS", u"Ongeh&uwd", nullptr, nullptr, &T::OngehuwdClick, ongehuwd}}},
        {"MenuRelatievorm", u"&Relatievorm", "MenuPartner", {}},
        {"MenuKind",
         u"&Kind",
         "Gezin1",
         {{"Zoontoevoegen1", u"&Zoon toevoegen...", nullptr, "kind", &T::koppelAls<ktKind, true, gsMan>, kindErbij},
          {"Dochter1", u"&Dochter toevoegen...", nullptr, nullptr, &T::koppelAls<ktKind, true, gsVrouw>, kindErbij},
          {"KindKoppelen", u"Kind &koppelen...", nullptr, nullptr, &T::koppelAls<ktKind, false, gsOnbekend>, kindErbij},
          {"KindVerwijderen", u"Kind &ontkoppelen...", nullptr, nullptr, &T::KindVerwijderen,
           [](Stand s) { return s.kind && !s.alleenLezen; }},
          lijn,
          {"_CHILLESS", u"K&inderloos", nullptr, nullptr, &T::KinderloosClick, kinderloos}}},
        {"MenuOuder",
         u"&Ouder",
         "Gezin1",
         {{"Vader1", u"&Vader toevoegen...", nullptr, "vader", &T::koppelAls<ktOuder, true, gsMan>, wijzigbaar},
          {"Moeder1", u"&Moeder toevoegen...", nullptr, "moeder", &T::koppelAls<ktOuder, true, gsVrouw>, wijzigbaar},
          {"VaderKoppelen", u"Vader &koppelen...", nullptr, nullptr, &T::koppelAls<ktOuder, false, gsMan>, wijzigbaar},
          {"MoederKoppelen", u"Moeder k&oppelen...", nullptr, nullptr, &T::koppelAls<ktOuder, false, gsVrouw>,
           wijzigbaar},
          {"Ouderverwijderen1", u"Ouder on&tkoppelen...", nullptr, nullptr, &T::Ouderverwijderen1, ouders}}},
        {"Gezin1",
         nullptr,
         nullptr,
         {lijn,
          {"GezinBroer", u"&Broer toevoegen...", nullptr, "gezin", &T::GezinNieuwAls<gsMan>, ouders},
          {"GezinZuster", u"&Zuster toevoegen...", nullptr, nullptr, &T::GezinNieuwAls<gsVrouw>, ouders},
          lijn}},
        {"MenuGetuige",
         u"&Getuige",
         "Gezin1",
         {{"GetuigeGNieuw", u"Toevoegen bij &geboorte...", nullptr, nullptr,
           &T::GetuigeNieuwVan<Familielijst::geboortegetuigen, true>, wijzigbaar},
          {"GetuigeHNieuw", u"Toevoegen bij &huwelijk...", nullptr, nullptr,
           &T::GetuigeNieuwVan<Familielijst::relatiegetuigen, true>, huwelijk},
          {"GetuigeONieuw", u"Toevoegen bij &overlijden...", nullptr, nullptr,
           &T::GetuigeNieuwVan<Familielijst::overlijdensgetuigen, true>, wijzigbaar},
          lijn,
          {"GetuigeGKoppelen", u"Koppelen bij g&eboorte...", nullptr, nullptr,
           &T::GetuigeNieuwVan<Familielijst::geboortegetuigen, false>, wijzigbaar},
          {"GetuigeHKoppelen", u"Koppelen bij h&uwelijk...", nullptr, nullptr,
           &T::GetuigeNieuwVan<Familielijst::relatiegetuigen, false>, huwelijk},
          {"GetuigeOKoppelen", u"Koppelen bij o&verlijden...", nullptr, nullptr,
           &T::GetuigeNieuwVan<Familielijst::overlijdensgetuigen, false>, wijzigbaar}}},
        {"Referentiepersoon2",
         u"&Referentiepersoon",
         "MenuPersoon",
         {{"ActPersoonReferentieSet", u"&Maak referentiepersoon", "Ctrl+R", "referentie",
           &T::MenuPersoonMaakReferentiepersoonClick, wijzigbaar},
          {"ActReferentieOpheffen", u"&Referentie opheffen", "Ctrl+Alt+R", nullptr,
           &T::MenuStamboomReferentieOpheffenClick, [](Stand s) { return s.referentie && !s.alleenLezen; }}}},
        {"Bladwijzer1",
         u"&Bladwijzer",
         "MenuPersoon",
         {{"MenuPersoonMaakTab", u"Bladwijzer &toevoegen", "Ctrl+T", nullptr, &T::MenuPersoonMaakTabClick,
           [](Stand s) { return s.huidig && !s.alleenLezen && !s.bladwijzer; }},
          {"MenuPersoonVerwijderTabNiet", u"Bladwijzer &niet verwijderen", "Ctrl+Alt+V", nullptr,
           &T::MenuPersoonVerwijderTabNietClick, [](Stand s) { return s.bladwijzer && !s.alleenLezen; }},
          {"MenuPersoonBewerkTab", u"Bladwijzer &bewerken", "Ctrl+Alt+B", nullptr, &T::MenuPersoonBewerkTabClick,
           [](Stand s) { return s.bladwijzer && !s.alleenLezen; }},
          {"MenuPersoonVerwijderTab", u"Bladwijzer &verwijderen", "Ctrl+Alt+T", nullptr,
           &T::MenuPersoonVerwijderTabClick,
           [](Stand s) { return s.bladwijzer && !s.bladwijzerVast && !s.alleenLezen; }}}},
        {"MenuBeeld",
         u"&Tonen",
         nullptr,
         {{"ActVensterVenster", u"V&ensters...", "F9", "vensters", &T::Venster1Click, personen}, lijn}},
        {"MenuHoofdvenster", u"&Hoofdvenster", "MenuBeeld", {}},
        {"Knoppenbalk1", u"&Knoppenbalk", "MenuHoofdvenster", {}},
        {"MenuHoofdvenster",
         nullptr,
         nullptr,
         {{"MitToonNotitie", u"&Notitie", "Alt+Shift+N", nullptr, &T::MitToonNotitieClick, personen},
          lijn,
          {"ActVensterStandaardInstelling", u"&Standaardinstelling", "F11", nullptr,
           &T::StandaardformaatHoofdschermClick, personen, u"Standaard schermindeling"}}},
        {"MenuExtra",
         u"E&xtra",
         nullptr,
         {{"ActBestandInstellingen", u"&Instellingen...", "Ctrl+I", "instellingen", &T::MitVoorkeurenClick, nullptr},
          lijn,
          {"MitPrivacyFilter", u"Algemeen privacyfilter", "Alt+Shift+P", nullptr, &T::MitPrivacyFilterClick, personen},
          {"mitAutoComplete", u"Automatisch aanvullen", "Alt+Shift+A", nullptr, &T::mitAutoCompleteClick, personen}}},
        {"MenuVenster", u"&Venster", nullptr, {}},
        {"MenuTaal", u"Taa&l", nullptr, {}},
        {"MenuHelp",
         u"&Help",
         nullptr,
         {{"ActHelp", u"&Inhoud", "F1", "help", &T::MenuHelpDocumentatieClick, nullptr, u"Help..."},
          lijn,
          {"ActInformatie", u"In&formatie...", nullptr, "informatie", &T::MenuHelpInformatieClick, nullptr}}},
        // On a tool bar or a key only.
        {nullptr,
         nullptr,
         nullptr,
         {{"mitReadOnly", u"A&lleen-lezen-modus", "Alt+Shift+R", nullptr, &T::mitReadOnlyClick,
           [](Stand s) { return s.personen || s.alleenLezen; }}, // what is on can be switched off
          {"ActGotoGezin", u"Ga naar broer/zuster", nullptr, "gezin", &T::ButGotoGezinClick,
           [](Stand s) { return s.gezin; }},
          {"ActGotoPartner", u"Ga naar partner", nullptr, "partner", &T::ButGotoPartnerClick,
           [](Stand s) { return s.partner; }},
          {"ActGotoKind", u"Ga naar kind", nullptr, "kind", &T::ButGotoKindClick, [](Stand s) { return s.kind; }}}},
    };
    return tabellen;
}

namespace
{
QString tekst(const char16_t* text)
{
    return QString::fromUtf16(text);
}
} // namespace

QAction* TFrmPersoon::actie(const char* naam) const
{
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
    if (!naam)
        return nullptr;
    const QMenu* menu = menuVan(naam);
    return menu ? menu->menuAction() : actie(naam);
}

QMenu* TFrmPersoon::voegMenuToe(const char* naam, const char16_t* bijschrift, const char* in, const char* voor)
{
    QWidget* ouder = in ? static_cast<QWidget*>(menuVan(in)) : kader->menuBar();
    auto* menu = new QMenu(tekst(bijschrift), ouder);
    menu->setObjectName(QLatin1String(naam));
    menu->menuAction()->setObjectName(QLatin1String(naam) + u"Actie"_s);
    ouder->insertAction(menurij(voor), menu->menuAction());
    menus.push_back(menu);
    return menu;
}

void TFrmPersoon::voegOpdrachtenToe(const char* menunaam, const char* voor, const std::vector<Opdracht>& rijen)
{
    QMenu* menu = menunaam ? menuVan(menunaam) : nullptr;
    QAction* plaats = menurij(voor);
    for (const Opdracht& opdracht : rijen) {
        if (!opdracht.naam) {
            menu->insertSeparator(plaats);
            continue;
        }
        auto* nieuw = new QAction(tekst(opdracht.bijschrift), this);
        nieuw->setObjectName(QLatin1String(opdracht.naam));
        opdrachten.emplace_back(nieuw, opdracht.kan);
        if (opdracht.sneltoets)
            nieuw->setShortcut(QKeySequence(QLatin1String(opdracht.sneltoets)));
        if (opdracht.pictogram)
            nieuw->setIcon(pictogram(opdracht.pictogram));
        if (opdracht.hint)
            nieuw->setToolTip(tekst(opdracht.hint));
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

void TFrmPersoon::bouwMenus()
{
    for (const Menutabel& tabel : menutabellen()) {
        if (tabel.bijschrift)
            voegMenuToe(tabel.naam, tabel.bijschrift, tabel.in, nullptr);
        voegOpdrachtenToe(tabel.naam, nullptr, tabel.opdrachten);
    }
    const auto personen = [this](const char* menu, const char* beeld,
                                 ClsPersoonKoppelingen ClsPersoonHoofdvenster::*lijst) {
        auto* lijstmenu = menuVan(menu);
        lijstmenu->setIcon(pictogram(beeld));
        connect(lijstmenu, &QMenu::aboutToShow, this, veilig(menu, [this, lijstmenu, lijst] {
                    if (huidigePersoon)
                        vulPersonenmenu(lijstmenu, (*huidigePersoon).*lijst);
                }));
    };
    personen("PupGotoGezin2", "gezin", &ClsPersoonHoofdvenster::gezin);
    personen("PupGotoPartner2", "partner", &ClsPersoonHoofdvenster::partners);
    personen("PupGotoKind2", "kind", &ClsPersoonHoofdvenster::kinderen);
    auto* relatievorm = menuVan("MenuRelatievorm");
    connect(relatievorm, &QMenu::aboutToShow, this,
            veilig("TFrmPersoon::PupPartnerPopup", [this, relatievorm] { vulRelatievormen(relatievorm); }));
    connect(menuVan("MenuBewerken"), &QMenu::aboutToShow, this,
            veilig("TFrmPersoon::EditChange", [this] { EditChange(); }));
    auto* knoppenbalken = menuVan("Knoppenbalk1");
    connect(knoppenbalken, &QMenu::aboutToShow, this,
            veilig("TFrmPersoon::Knoppenbalk1Click", [this, knoppenbalken] { bouwKnoppenbalkmenu(knoppenbalken); }));
}

QToolBar* TFrmPersoon::voegKnoppenbalkToe(const Knoppenbalk& balk, const char* voor)
{
    auto* knoppen = new QToolBar(tekst(balk.bijschrift), kader);
    knoppen->setObjectName(QLatin1String(balk.naam));
    knoppen->setAllowedAreas(Qt::TopToolBarArea); // where its place is remembered
    knoppen->setFloatable(false);
    knoppen->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(knoppen, &QWidget::customContextMenuRequested, this,
            veilig("TFrmPersoon::PupTBPopup", [this, knoppen](const QPoint& plaats) {
                QMenu menu;
                bouwKnoppenbalkmenu(&menu);
                menu.exec(knoppen->mapToGlobal(plaats));
            }));
    const auto isVolgende = [voor](const Knoppenbalk& ander) { return qstrcmp(ander.naam, voor) == 0; };
    balken.insert(std::find_if(balken.begin(), balken.end(), isVolgende), balk);
    return knoppen;
}

void TFrmPersoon::voegKnoppenToe(const char* balk, const std::vector<Knop>& nieuwe, const char* voor)
{
    auto* knoppen = kader->findChild<QToolBar*>(QLatin1String(balk));
    for (const Knop& knop : nieuwe) {
        knoppen->insertAction(voor ? actie(voor) : nullptr, actie(knop.opdracht));
        knoppen->widgetForAction(actie(knop.opdracht))->setObjectName(QLatin1String(knop.naam));
    }
}

void TFrmPersoon::bouwKnoppenbalken()
{
    auto& m = NsProgrammaSettings::MainScreen;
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
    voegKnoppenToe("TBExtra", {{"ButInstellingen", "ActBestandInstellingen"}});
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
    connect(recent, &QMenu::aboutToShow, this,
            veilig("TFrmPersoon::PupBestandenlijstPopup", [this, recent] { PupBestandenlijstPopup(recent); }));
    knopVan("ButOpen")->setMenu(recent);
    knopVan("ButOpen")->setPopupMode(QToolButton::MenuButtonPopup);

    auto* profielen = new QMenu(this);
    profielen->setObjectName(u"PupIniFile"_s);
    connect(profielen, &QMenu::aboutToShow, this,
            veilig("TFrmPersoon::PupIniFilePopup", [this, profielen] { PupIniFilePopup(profielen); }));
    zetProfielknop();
    auto* extra = menuVan("MenuExtra");
    connect(extra, &QMenu::aboutToShow, this, veilig("TFrmPersoon::MenuExtraClick", [this] { MenuExtraClick(); }));
    for (const char* naam : {"mitReadOnly", "MenuPersoonVerwijderTabNiet", "MitToonNotitie", "_RELALESS", "_CHILLESS"})
        actie(naam)->setCheckable(true);

    // The left button goes to a person at once, the right one lets the user choose.
    struct Keuze {
        const char* knop;
        ClsPersoonKoppelingen ClsPersoonHoofdvenster::*lijst;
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
                    if (!menu.isEmpty())
                        menu.exec(knop->mapToGlobal(plaats));
                }));
    }

    // In a window with nothing to show, what can be done first.
    auto* leeg = ui->PnlLeegKnoppen->layout();
    for (const char* opdracht : {"ActBestandNieuw", "ActBestandOpen", "ActPersoonNieuw"}) {
        auto* knop = new QPushButton(ui->PnlLeegKnoppen);
        knop->setObjectName(u"But"_s + QLatin1String(opdracht));
        knop->setText(actie(opdracht)->toolTip());
        connect(knop, &QPushButton::clicked, actie(opdracht), &QAction::trigger);
        connect(actie(opdracht), &QAction::enabledChanged, knop, &QWidget::setEnabled);
        leeg->addWidget(knop);
    }
}

// One item for each tool bar, ticked when it is shown.
void TFrmPersoon::bouwKnoppenbalkmenu(QMenu* menu)
{
    menu->clear();
    for (const Knoppenbalk& balk : balken) {
        auto* knoppen = kader->findChild<QToolBar*>(QLatin1String(balk.naam));
        QAction* keuze = menu->addAction(ClsVertaler::vertaal(tekst(balk.bijschrift)));
        keuze->setCheckable(true);
        keuze->setChecked(!knoppen->isHidden());
        connect(keuze, &QAction::triggered, knoppen, &QWidget::setVisible);
    }
}

// ---- when what can be done

TFrmPersoon::Toestand TFrmPersoon::toestand() const
{
    Toestand stand;
    stand.alleenLezen = alleenLezenModus;
    stand.boom = Database && Database->geopend;
    stand.personen = stand.boom && Database->personenlijst.aantalPersonen() > 0;
    stand.huidig = stand.personen && huidigePersoon && huidigePersoon->persoon.idGet() != 0;
    stand.gewijzigd = stand.boom && isGewijzigd();
    stand.referentie = stand.boom && NsEigenschappen::waarden.Reference != 0;
    if (!stand.huidig)
        return stand;
    stand.bladwijzers = !NsEigenschappen::waarden.bladwijzers.empty();
    const ClsBladwijzer* bladwijzer = zoekBladwijzer(huidigePersoon->persoonId);
    stand.bladwijzer = bladwijzer;
    stand.bladwijzerVast = bladwijzer && bladwijzer->vast;
    stand.vorige = !vorigePersonen.empty();
    stand.volgende = !volgendePersonen.empty();
    const int positie = Database->positieInPersonenlijst(huidigePersoon->persoonId);
    stand.vorigeInLijst = positie > 0;
    stand.volgendeInLijst = positie >= 0 && positie + 1 < Database->personenlijst.aantal();
    for (const ClsPersoonKoppeling& ouder : huidigePersoon->ouders)
        (ouder.persoon.geslachtGet() == gsVrouw ? stand.moeder : stand.vader) = true;
    stand.ongehuwd = huidigePersoon->veldVlag(u"_RELALESS");
    stand.kinderloos = huidigePersoon->veldVlag(u"_CHILLESS");
    stand.partner = !huidigePersoon->partners.isLeeg();
    stand.kind = !huidigePersoon->kinderen.isLeeg();
    stand.gezin = huidigePersoon->gezin.aantal() > 1;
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
    for (auto dit = menus.rbegin(); dit != menus.rend(); ++dit) { // what a menu is part of stands before it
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
    const Toestand stand = toestand();
    toonPanelen(stand);
    for (const auto& [opdracht, kan] : opdrachten)
        opdracht->setEnabled(!kan || kan(stand));
    actie("mitReadOnly")->setChecked(alleenLezenModus);
    pagTabPersoon->setMovable(!alleenLezenModus);
    actie("MenuPersoonVerwijderTabNiet")->setChecked(stand.bladwijzerVast);
    actie("_RELALESS")->setChecked(stand.ongehuwd);
    actie("_CHILLESS")->setChecked(stand.kinderloos);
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
    for (const char* naam : {"ButActBestandNieuw", "ButActBestandOpen"})
        findChild<QPushButton*>(QLatin1String(naam))->setVisible(!stand.boom);
    findChild<QPushButton*>(u"ButActPersoonNieuw"_s)->setVisible(stand.boom);
    ui->PnlLinks->setVisible(stand.personen && PreferencesScreenMain.ShowPersons);
    if (ui->Splitter2->isHidden() != stand.personen)
        return;
    if (ui->PnlAlignRechts->isVisible())
        indelingOnthouden();
    ui->PnlInvisible->setVisible(!stand.personen);
    ui->Splitter2->setVisible(stand.personen);
    if (stand.personen)
        indelingToepassen();
}

// ---- small commands

// The commands of the menu "Bewerken" belong to the field with the focus. Only when it opens: another program, which
// may be slow, is asked whether it has a text to paste.
void TFrmPersoon::EditChange()
{
    const auto* regel = qobject_cast<const QLineEdit*>(focusWidget());
    const auto* memo = qobject_cast<const QPlainTextEdit*>(focusWidget());
    const bool schrijfbaar = regel ? !regel->isReadOnly() : memo && !memo->isReadOnly();
    const bool selectie = regel ? regel->hasSelectedText() : memo && memo->textCursor().hasSelection();
    const bool gevuld = regel ? !regel->text().isEmpty() : memo && !memo->document()->isEmpty();
    const QMimeData* klembord = schrijfbaar ? QGuiApplication::clipboard()->mimeData() : nullptr;
    const bool terug = regel ? regel->isUndoAvailable() : memo && memo->document()->isUndoAvailable();
    actie("ActEditUndo")->setEnabled(schrijfbaar && terug);
    actie("ActEditCut")->setEnabled(schrijfbaar && selectie);
    actie("ActEditCopy")->setEnabled(selectie);
    actie("ActEditPaste")->setEnabled(klembord && klembord->hasText());
    actie("ActEditDelete")->setEnabled(schrijfbaar && selectie);
    actie("ActEditSelectAll")->setEnabled(gevuld);
}

void TFrmPersoon::bewerkVeld(const char* handeling)
{
    QWidget* veld = focusWidget();
    if (qobject_cast<QLineEdit*>(veld) || qobject_cast<QPlainTextEdit*>(veld))
        QMetaObject::invokeMethod(veld, handeling);
}

void TFrmPersoon::ActEditDeleteClick()
{
    if (auto* regel = qobject_cast<QLineEdit*>(focusWidget()); regel && regel->hasSelectedText())
        regel->del();
    else if (auto* memo = qobject_cast<QPlainTextEdit*>(focusWidget()); memo && !memo->isReadOnly())
        memo->textCursor().removeSelectedText();
}

void TFrmPersoon::Venster1Click()
{
    if (FrmVensters)
        FrmVensters->brengVensterNaarVoren();
}

void TFrmPersoon::MenuHelpDocumentatieClick()
{
    // The shortcut of this command also catches F1 in the small floating windows.
    const QWidget* actief = QApplication::activeWindow() ? QApplication::activeWindow() : this;
    ClsKwistelHelp::instantie().toonHelpVoorControl(actief->focusWidget() ? actief->focusWidget() : actief);
}

void TFrmPersoon::MenuHelpInformatieClick()
{
    (new TDlgInformatie(this))->ShowModal(); // frees itself
}

void TFrmPersoon::mitLogClick()
{
    if (FrmLog)
        FrmLog->toon();
}
