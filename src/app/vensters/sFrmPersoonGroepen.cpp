/*
 * Ties groups of persons to the main window: it opens the groups window, adds persons to a new or
 * existing group and searches the tree with a condition. Adding persons and making a group from a
 * search result both end in openGroepVenster, which shows the group concerned. The groups window
 * is shared through vensterverwijzingen, whereas each successful search gets a result window of
 * its own. bouwGroepen registers the commands, menus and tab page, and the lists of existing
 * groups are made when a menu opens.
 */
#include "database/boomsignalen.h"
#include "database/clsPersonenLijst.h"
#include "lists/sCmpPersonenlijst.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "selection/nsGroepen.h"
#include "selection/rubrieken.h"
#include "selection/sCmpPaginaGroepen.h"
#include "selection/sDlgGroepSelectie.h"
#include "selection/sDlgSelectie.h"
#include "selection/sFrmGroep.h"
#include "selection/sFrmZoekresultaat.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sFrmPersoon.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;
using NsProgrammaSettings::MainScreen;

namespace
{
// ---- the groups window

// Made when there is none, but not shown.
TFrmGroep* groepVenster(TFrmPersoon& hoofdvenster)
{
    // Looked up before zoekOfMaak, because afterwards there always is a window. The signals are
    // connected only for a new one; connecting on every call would make one signal run its handler
    // several times.
    const bool isNieuw = !vensterverwijzingen.zoek(eVenstersoort::groepen);
    auto* venster = vensterverwijzingen.zoekOfMaak<TFrmGroep>(eVenstersoort::groepen, &hoofdvenster);
    if (!isNieuw)
        return venster;
    QObject::connect(venster, &TFrmGroep::splitsenGevraagd, &hoofdvenster,
                     veilig("TFrmPersoon::bewaarAls", [&hoofdvenster](const QString& pad, const QString& materiaalmap) {
                         hoofdvenster.bewaarAls(pad, materiaalmap, false);
                     }));
    QObject::connect(venster, &TFrmGroep::selectieGewijzigd, &hoofdvenster,
                     veilig("TFrmPersoon::selectieGewijzigd", [&hoofdvenster] {
                         // findChildren searches through all levels, so person lists inside child
                         // windows are renewed too.
                         for (auto* lijst : hoofdvenster.findChildren<TCmpPersonenlijst*>())
                             lijst->vernieuwLijst();
                         hoofdvenster.vensterVernieuwen();
                     }));
    return venster;
}

void ActVensterGroepExecute(TFrmPersoon& hoofdvenster)
{
    hoofdvenster.veldVastleggen();
    TFrmGroep* const venster = groepVenster(hoofdvenster);
    venster->vernieuw();
    haalNaarVoren(venster);
}

void openGroepVenster(TFrmPersoon& hoofdvenster, std::uint32_t groepId)
{
    // Fills the window for this group first; the call after it finds the same window again and
    // brings it to the front.
    groepVenster(hoofdvenster)->vulGroepen(groepId);
    ActVensterGroepExecute(hoofdvenster);
}

// ---- adding persons to a group

// Group 0: a new one.
void voegToeAanGroep(TFrmPersoon& hoofdvenster, const std::vector<std::uint32_t>& personen, std::uint32_t groepId)
{
    hoofdvenster.veldVastleggen();
    // One person is named in the dialog, more are counted, as in "12 personen".
    const QString wie = personen.size() == 1
                            ? Database->geefPersoonOmschrijving(Database->geefPersoon(personen[0]), false, false)
                            : ClsVertaler::vertaal(u"%1 personen"_s).arg(personen.size());
    TDlgGroepSelectie dialoog(&hoofdvenster, wie, groepId == 0);
    if (dialoog.ShowModal() != ClsVensterbasis::mrOk)
        return;
    const Zandloper wacht;
    if (groepId != 0) {
        NsGroepen::voegPersonenToe(*Database, groepId, personen, dialoog.geefKeuzes());
    } else {
        std::vector<ClsConditie> condities;
        // A new group is built from conditions, one for each person: three persons give three
        // conditions with the same choices from the dialog.
        for (const std::uint32_t id : personen)
            condities.emplace_back(0, id, dialoog.geefKeuzes());
        // From here on groepId is the new group, so that the last line opens that one and not 0.
        groepId = NsGroepen::maakGroep(*Database, dialoog.groepsnaam(), grSamengesteld, condities);
    }
    hoofdvenster.vensterVernieuwen();
    openGroepVenster(hoofdvenster, groepId);
}

// The list must hold at least one id, because front is read without a test. An id of 0 in front
// stands for no current person and leaves the menu empty.
void vulGroepenMenu(TFrmPersoon& hoofdvenster, QMenu* menu, const std::vector<std::uint32_t>& personen)
{
    // The menu in the menu bar is filled again each time, so the entries of the time before have
    // to go.
    menu->clear();
    if (Database && !alleenLezenModus && personen.front() != 0)
        for (auto groep : Database->vulGroepenMenu(0, false))
            QObject::connect(menu->addAction(alsBijschrift(groep.first)), &QAction::triggered, &hoofdvenster,
                             veilig("TFrmPersoon::voegToeAanGroepClick", [&hoofdvenster, personen, id = groep.second] {
                                 // Persons and id were captured by value, since this runs long
                                 // after the function that filled the menu has returned.
                                 voegToeAanGroep(hoofdvenster, personen, id);
                             }));
    menu->setEnabled(!menu->isEmpty());
}

void PupGroepPopup(TFrmPersoon& hoofdvenster, QMenu& menu, std::uint32_t persoonId, const ClsGroepRecord& groep)
{
    if (!persoonId)
        return;
    hoofdvenster.voegGroepopdrachtenToe(&menu, {persoonId}, u"Persoon toevoegen aan bestaande groep"_s);
    menu.addSeparator();
    QAction* const MitGroepVerversen = menu.addAction(ClsVertaler::vertaal(u"Groep vernieuwen"_s));
    // A group of the kind grVast is not recalculated, nor is any group in read-only mode.
    MitGroepVerversen->setEnabled(groep.groepsoort() != grVast && !alleenLezenModus);
    // Captures only the id, because the record is a reference that need not last until the click.
    QObject::connect(MitGroepVerversen, &QAction::triggered, &hoofdvenster,
                     veilig("TFrmPersoon::MitGroepVerversenClick", [&hoofdvenster, id = groep.id] {
                         // Uses the groups window for the calculation, made if need be but not
                         // brought to the front.
                         groepVenster(hoofdvenster)->herberekenGroep(id);
                         hoofdvenster.vensterVernieuwen();
                     }));
}

// ---- searching

// The dialog starts from this rule, and it becomes the one that the user made.
void ActStamboomZoekenExecute(TFrmPersoon& hoofdvenster, ClsConditieData& regel)
{
    hoofdvenster.veldVastleggen();
    {
        // The block ends the dialog's life before the search begins.
        TDlgSelectie dialoog(&hoofdvenster, regel);
        if (dialoog.ShowModal() != ClsVensterbasis::mrOk)
            return;
        // Only reached after OK, so a cancelled dialog leaves the previous rule for the next time.
        regel = dialoog.conditie;
    }
    std::vector<std::uint32_t> gevonden = NsGroepen::zoekPersonen(*Database, regel);
    if (gevonden.empty())
        return toonInformatie(u"Geen personen gevonden"_s);
    auto* venster = new TFrmZoekresultaat(&hoofdvenster); // frees itself
    QObject::connect(venster, &TFrmZoekresultaat::groepGemaakt, &hoofdvenster,
                     veilig("TFrmPersoon::openGroepVenster",
                            [&hoofdvenster](std::uint32_t groepId) { openGroepVenster(hoofdvenster, groepId); }));
    venster->zetConditie(regel);
    venster->vulLijst(std::move(gevonden));
    haalNaarVoren(venster);
}
} // namespace

void TFrmPersoon::voegGroepopdrachtenToe(QMenu* menu, const std::vector<std::uint32_t>& personen,
                                         const QString& bestaand)
{
    QAction* const nieuw = menu->addAction(ClsVertaler::vertaal(u"Toevoegen aan nieuwe groep..."_s));
    nieuw->setEnabled(!alleenLezenModus);
    connect(nieuw, &QAction::triggered, this, veilig("TFrmPersoon::MitSelectieAanNieuweGroepClick", [this, personen] {
                voegToeAanGroep(*this, personen, 0);
            }));
    // Filled at once and not on opening, as this menu is itself built for a single popup.
    vulGroepenMenu(*this, menu->addMenu(ClsVertaler::vertaal(bestaand)), personen);
}

void TFrmPersoon::bouwGroepen()
{
    constexpr auto personen = [](const Toestand& s) { return s.personen; };
    // Shared by two lambdas: the search command changes the rule, and opening another tree puts
    // the standard rule back. The shared_ptr keeps it alive after this method has ended.
    const auto laatsteZoekregel = std::make_shared<ClsConditieData>(standaardZoekregel());
    connect(&boomsignalen(), &Boomsignalen::stamboomGeopend, this,
            [laatsteZoekregel] { *laatsteZoekregel = standaardZoekregel(); });
    voegOpdrachtenToe(
        "MenuStamboom", "MenuVensterGanaar",
        {{"ActStamboomZoeken", u"&Zoeken...", "Ctrl+F", "uitzoeken",
          [laatsteZoekregel](TFrmPersoon& venster) { ActStamboomZoekenExecute(venster, *laatsteZoekregel); },
          personen}});
    voegKnoppenbalkToe({"TBZoek", u"Zoek", &MainScreen.ToolBarSearchVisible, &MainScreen.ToolBarSearchLeft,
                        &MainScreen.ToolBarSearchTop},
                       "TBHelp");
    voegKnoppenToe("TBZoek", {{"ButZoek", "ActStamboomZoeken"}});

    voegOpdrachtenToe(
        "MenuBeeld", "ActVensterMateriaal",
        {{"ActVensterGroep", u"&Groepen...", "Ctrl+Shift+G", "groepen", ActVensterGroepExecute, personen}});
    voegKnoppenToe("TBVenster", {{"ButGroep", "ActVensterGroep"}}, "ActVensterMateriaal");
    // When a tree opens again, a set flag brings the window back by triggering this action.
    heropenMetStamboom(eVenstersoort::groepen, NsProgrammaSettings::Group.Visible, "ActVensterGroep");

    QMenu* const groep = voegMenuToe("MitPersoonGroep", u"Groe&p", "MenuPersoon", "Referentiepersoon2");
    voegOpdrachtenToe("MenuPersoon", "Referentiepersoon2", {lijn});
    // The command reads huidigePersoon without a test and counts on its rule, which demands a
    // current person.
    voegOpdrachtenToe("MitPersoonGroep", nullptr,
                      {{"MitSelectieAanNieuweGroep", u"Toevoegen aan &nieuwe groep...", nullptr, nullptr,
                        [](TFrmPersoon& venster) { voegToeAanGroep(venster, {huidigePersoon->persoonId}, 0); },
                        [](const Toestand& s) { return s.huidig && !s.alleenLezen; }}});
    QMenu* const bestaand = groep->addMenu(u"Toevoegen aan &bestaande groep"_s);
    bestaand->setObjectName(u"MitSelectieAanBestaandeGroep"_s);
    // Connected to the parent menu and not to the submenu itself: filling also decides whether the
    // submenu is enabled, and a disabled one would never open to be filled.
    connect(groep, &QMenu::aboutToShow, this, veilig("TFrmPersoon::MenuPersoonClick", [this, bestaand] {
                vulGroepenMenu(*this, bestaand, {huidigePersoon ? huidigePersoon->persoonId : 0});
            }));

    auto* const pagina = new TCmpPaginaGroepen(ui->PageMain, ui->TabGroep);
    // The chosen group is asked for when the menu opens, so it is the one selected at that moment.
    connect(pagina, &TCmpPaginaGroepen::menuOpent, this,
            veilig("TFrmPersoon::PupGroepPopup", [this, pagina](QMenu& menu, std::uint32_t persoonId) {
                PupGroepPopup(*this, menu, persoonId, pagina->gekozenGroep());
            }));
}
