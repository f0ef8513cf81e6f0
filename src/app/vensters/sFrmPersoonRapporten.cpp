/*
 * Connects the main window to the reports: a menu, toolbar buttons, shortcut keys and a popup menu
 * on the reports button. TFrmPersoon::bouwRapporten creates all of this, and the helpers above it
 * run later, when a command is chosen, a menu opens or the command state is updated. A report is
 * started by ending the field edit, checking huidigePersoon and then handing a copy of that person
 * to NsRapportHelper. The fixed reports come from one table, so their captions and templates
 * follow the settings.
 */
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/vensters/componenten.h"
#include "platform/vensters/veilig.h"
#include "reports/sFrmRapporten.h"
#include "reports/vensters/rapportmenus.h"
#include "reports/vensters/rapportstart.h"
#include "reports/wizard/sDlgWizardRapport.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "services/nsBestand.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
// The reports that have a command of their own. The settings say which template each runs, and it is named after that.
constexpr struct {
    const char* opdracht;
    const char* knop;
    const char* sneltoets;
    const char* pictogram;
    // A pointer to the setting, not its value, so each start and each renaming reads the template
    // that is set at that moment.
    Instellingen::Tekst* sjabloon;
} vasteRapporten[] = {
    {"ActOvzKSTekst", "ButPrnKwartier", "Alt+F1", "voorgeslacht", &PreferencesReportPath.TextAncestor},
    {"ActOvzPRS", "ButPrnPersoon", "Alt+F2", "persoonskaart", &PreferencesReportPath.TextTreeRoot},
    {"ActOvzGENTekst", "ButPreview", "Alt+F3", "nageslacht", &PreferencesReportPath.TextDecendant},
    {"ActOvzKSGrafisch", "ButPrnGKwartier", nullptr, "voorgeslachtgrafisch", &PreferencesReportPath.GraphicAncestor},
    {"ActOvzGENGrafisch", "ButPrnGGenealogie", nullptr, "nageslachtgrafisch", &PreferencesReportPath.GraphicDecendant},
};

// Standard reports that follow the male or the female line only, and so need a man or a woman to start with. They come
// with a report package; the program ships none of them.
constexpr struct {
    QStringView naam;
    int geslacht;
} lijnrapporten[] = {{u"Genealogie", gsMan},
                     {u"Genealogie (Grafisch)", gsMan},
                     {u"Nageslacht vrouwelijke lijn", gsVrouw},
                     {u"Nageslacht vrouwelijke lijn (Grafisch)", gsVrouw}};

// Enables each line report only if the person's sex matches its table entry. For a man,
// "Genealogie" is enabled and "Nageslacht vrouwelijke lijn" is disabled; a value that is neither
// gsMan nor gsVrouw disables all four. Reports outside the table keep their state.
void schakelLijnrapporten(const QMenu* menu, int geslacht)
{
    // findChildren searches recursively, so entries in submenus are reached too. The tag then
    // leaves out actions that are not text or graphic reports.
    for (QAction* ingang : menu->findChildren<QAction*>()) {
        if (tagVan(ingang) != NsRapportHelper::rpTekst && tagVan(ingang) != NsRapportHelper::rpGrafisch)
            continue;
        const QString naam = NsBestand::bestandsnaamUitPad(NsRapportHelper::geefMenupad(ingang));
        for (const auto& rapport : lijnrapporten)
            if (naam.compare(rapport.naam, Qt::CaseInsensitive) == 0)
                ingang->setEnabled(geslacht == rapport.geslacht);
    }
}

// Notes that a command is being carried out by its key. The Alt of Alt+F1 is still down then, but asks for nothing.
class Sneltoetswacht : public QObject
{
public:
    using QObject::QObject;
    static inline bool bezig = false;

    bool eventFilter(QObject* opdracht, QEvent* gebeurtenis) override
    {
        if (gebeurtenis->type() != QEvent::Shortcut)
            return false;
        // The action emits its signal inside event(), so the handler still sees bezig as true. The
        // old value comes back on return, also after an exception.
        const QScopedValueRollback metToets(bezig, true);
        // The event is delivered here by hand. Passing on a true result stops Qt from delivering
        // it again, which would start the report twice.
        return opdracht->event(gebeurtenis);
    }
};

void benoemRapporten(TFrmPersoon& hoofdvenster)
{
    for (const auto& rapport : vasteRapporten) {
        const QString naam = NsRapportHelper::geefRapportnaam(*rapport.sjabloon);
        QAction* opdracht = hoofdvenster.actie(rapport.opdracht);
        opdracht->setText(alsBijschrift(naam));
        opdracht->setToolTip(naam);
        opdracht->setStatusTip(u"3"_s); // the status bar then shows the right mouse button
    }
}

void Rapporten1Click(TFrmPersoon& hoofdvenster)
{
    hoofdvenster.veldVastleggen();
    auto* venster = vensterverwijzingen.zoekOfMaak<TFrmRapporten>(eVenstersoort::rapporten, &hoofdvenster);
    haalNaarVoren(venster);
}

void SjabloonWizard1Click(TFrmPersoon& hoofdvenster)
{
    (new TDlgWizardRapport(&hoofdvenster))->ShowModal();
}

void startVastRapport(TFrmPersoon& hoofdvenster, const QString& sjabloon)
{
    hoofdvenster.veldAfronden();
    // Tested after veldAfronden, so that the check and the copy both use the current person as
    // that call leaves it.
    if (!huidigePersoon)
        return;
    const ClsPersoon persoon = Database->personenlijst.geefKopie(huidigePersoon->persoonId);
    // When started by key, the last three arguments are given explicitly, so that the Alt of the
    // shortcut has no say in them.
    if (Sneltoetswacht::bezig)
        NsRapportHelper::startRapport(&hoofdvenster, persoon, sjabloon, nullptr, false, false, false);
    else
        NsRapportHelper::startRapport(&hoofdvenster, persoon, sjabloon);
}

void MenuRapportClick(TFrmPersoon& hoofdvenster, QAction* ingang)
{
    hoofdvenster.veldAfronden();
    if (huidigePersoon)
        NsRapportHelper::startRapportVanMenu(&hoofdvenster,
                                             Database->personenlijst.geefKopie(huidigePersoon->persoonId), ingang);
}
} // namespace

void TFrmPersoon::bouwRapporten()
{
    using NsProgrammaSettings::MainScreen;
    constexpr auto huidig = [](const Toestand& s) { return s.huidig; };
    voegOpdrachtenToe("MenuBeeld", "MitMyHeritageMonitor",
                      {{"ActVensterRapporten", u"&Rapporten...", "Ctrl+Shift+R", "rapport", Rapporten1Click, huidig},
                       {"ActVenserWizard", u"Rapportage &Wizard...", "Ctrl+Shift+W", nullptr, SjabloonWizard1Click,
                        [](const Toestand& s) { return s.personen; }},
                       lijn});
    // The toolbar has to exist before the voegKnoppenToe calls below put buttons on it.
    voegKnoppenbalkToe({"TBOverzicht", u"Rapport", &MainScreen.ToolBarReportVisible, &MainScreen.ToolBarReportLeft,
                        &MainScreen.ToolBarReportTop},
                       "TBFamilie");
    voegKnoppenToe("TBOverzicht", {{"ButRapporten", "ActVensterRapporten"}});

    QMenu* menu = voegMenuToe("Rapporten2", u"R&apporten", "MenuPersoon", "MenuPersoonControleer");
    auto* wacht = new Sneltoetswacht(this);
    for (const auto& rapport : vasteRapporten) {
        // Capturing by reference is sound here: rapport refers to an element of the static table,
        // which outlives the loop and the window.
        const auto start = [&rapport](TFrmPersoon& venster) { startVastRapport(venster, *rapport.sjabloon); };
        voegOpdrachtenToe("Rapporten2", nullptr,
                          {{rapport.opdracht, u"", rapport.sneltoets, rapport.pictogram, start, huidig}});
        voegKnoppenToe("TBOverzicht", {{rapport.knop, rapport.opdracht}});
        actie(rapport.opdracht)->installEventFilter(wacht);
    }
    menu->addSeparator();
    const auto klik = [this](QAction* ingang) { MenuRapportClick(*this, ingang); };
    NsRapportHelper::voegRapportmenusToe(menu, klik);

    auto* PupRapport = new QMenu(this);
    PupRapport->setObjectName(u"PupRapport"_s);
    NsRapportHelper::voegRapportmenusToe(PupRapport, klik);
    // Qt calls slots in the order they were connected. The menus are therefore filled first, and
    // only then are the line reports switched. Without a current person the entries stay as they
    // are.
    for (QMenu* rapporten : {menu, PupRapport}) // after the connections that fill them
        connect(rapporten, &QMenu::aboutToShow, this, veilig("TFrmPersoon::PupRapportPopup", [rapporten] {
                    if (huidigePersoon)
                        schakelLijnrapporten(
                            rapporten, Database->personenlijst.geefKopie(huidigePersoon->persoonId).geslachtGet());
                }));
    QToolButton* knop = knopVan("ButRapporten");
    knop->setContextMenuPolicy(Qt::CustomContextMenu);
    // The signal gives a position within the button, while popup expects screen coordinates.
    connect(knop, &QWidget::customContextMenuRequested, this,
            [knop, PupRapport](const QPoint& plaats) { PupRapport->popup(knop->mapToGlobal(plaats)); });

    connect(this, &TFrmPersoon::opdrachtenBijgewerkt, this, [this, menu](const Toestand& stand) {
        benoemRapporten(*this);
        // Only the top submenus are switched, which leaves the state that schakelLijnrapporten
        // gave to single entries untouched.
        for (QMenu* wortel : menu->findChildren<QMenu*>(Qt::FindDirectChildrenOnly))
            wortel->setEnabled(stand.huidig);
    });
    // Needed once here as well, since the connection above only acts at the next update. The
    // actions must exist by now, because benoemRapporten looks each one up.
    benoemRapporten(*this);
    heropenMetStamboom(eVenstersoort::rapporten, NsProgrammaSettings::ReportScreen.Visible, "ActVensterRapporten");
}
