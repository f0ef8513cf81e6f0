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

void TFrmPersoon::bouwGroepen()
{
    constexpr auto personen = [](const Toestand& s) { return s.personen; };
    const auto laatsteZoekregel = std::make_shared<ClsConditieData>(standaardZoekregel());
    connect(&boomsignalen(), &Boomsignalen::stamboomGeopend, this,
            [laatsteZoekregel] { *laatsteZoekregel = standaardZoekregel(); });
    voegOpdrachtenToe(
        "MenuStamboom", "MenuVensterGanaar",
        {{"ActStamboomZoeken", u"&Zoeken...", "Ctrl+F", "uitzoeken",
          [laatsteZoekregel](TFrmPersoon& venster) { venster.ActStamboomZoekenExecute(*laatsteZoekregel); },
          personen}});
    voegKnoppenbalkToe({"TBZoek", u"Zoek", &MainScreen.ToolBarSearchVisible, &MainScreen.ToolBarSearchLeft,
                        &MainScreen.ToolBarSearchTop},
                       "TBHelp");
    voegKnoppenToe("TBZoek", {{"ButZoek", "ActStamboomZoeken"}});

    voegOpdrachtenToe("MenuBeeld", "ActVensterMateriaal",
                      {{"ActVensterGroep", u"&Groepen...", "Ctrl+Shift+G", "groepen",
                        &TFrmPersoon::ActVensterGroepExecute, personen}});
    voegKnoppenToe("TBVenster", {{"ButGroep", "ActVensterGroep"}}, "ActVensterMateriaal");
    heropenMetStamboom(eVenstersoort::groepen, NsProgrammaSettings::Group.Visible, "ActVensterGroep");

    QMenu* const groep = voegMenuToe("MitPersoonGroep", u"Groe&p", "MenuPersoon", "Referentiepersoon2");
    voegOpdrachtenToe("MenuPersoon", "Referentiepersoon2", {lijn});
    voegOpdrachtenToe("MitPersoonGroep", nullptr,
                      {{"MitSelectieAanNieuweGroep", u"Toevoegen aan &nieuwe groep...", nullptr, nullptr,
                        [](TFrmPersoon& venster) { venster.voegToeAanGroep({huidigePersoon->persoonId}, 0); },
                        [](const Toestand& s) { return s.huidig && !s.alleenLezen; }}});
    QMenu* const bestaand = groep->addMenu(u"Toevoegen aan &bestaande groep"_s);
    bestaand->setObjectName(u"MitSelectieAanBestaandeGroep"_s);
    connect(groep, &QMenu::aboutToShow, this, veilig("TFrmPersoon::MenuPersoonClick", [this, bestaand] {
                vulGroepenMenu(bestaand, {huidigePersoon ? huidigePersoon->persoonId : 0});
            }));

    auto* const pagina = new TCmpPaginaGroepen(ui->PageMain, ui->TabGroep);
    connect(pagina, &TCmpPaginaGroepen::menuGevraagd, this,
            veilig("TFrmPersoon::PupGroepPopup",
                   [this, pagina](const QPoint& plaats) { PupGroepPopup(plaats, pagina->gekozenGroep()); }));
}

void TFrmPersoon::ActStamboomZoekenExecute(ClsConditieData& regel)
{
    veldVastleggen();
    {
        TDlgSelectie dialoog(this, regel);
        if (dialoog.ShowModal() != mrOk)
            return;
        regel = dialoog.conditie;
    }
    std::vector<std::uint32_t> gevonden = NsGroepen::zoekPersonen(*Database, regel);
    if (gevonden.empty())
        return toonInformatie(u"Geen personen gevonden"_s);
    auto* venster = new TFrmZoekresultaat(this); // frees itself
    connect(venster, &TFrmZoekresultaat::groepGemaakt, this,
            veilig("TFrmPersoon::openGroepVenster", [this](std::uint32_t groepId) { openGroepVenster(groepId); }));
    venster->zetConditie(regel);
    venster->vulLijst(std::move(gevonden));
    haalNaarVoren(venster);
}

// ---- the groups window

TFrmGroep* TFrmPersoon::groepVenster()
{
    const bool isNieuw = !vensterverwijzingen.zoek(eVenstersoort::groepen);
    auto* venster = vensterverwijzingen.zoekOfMaak<TFrmGroep>(eVenstersoort::groepen, this);
    if (!isNieuw)
        return venster;
    connect(venster, &TFrmGroep::splitsenGevraagd, this,
            veilig("TFrmPersoon::bewaarAls",
                   [this](const QString& pad, const QString& materiaalmap) { bewaarAls(pad, materiaalmap, false); }));
    connect(venster, &TFrmGroep::selectieGewijzigd, this, veilig("TFrmPersoon::selectieGewijzigd", [this] {
                for (auto* lijst : findChildren<TCmpPersonenlijst*>())
                    lijst->vernieuwLijst();
                vensterVernieuwen();
            }));
    return venster;
}

void TFrmPersoon::ActVensterGroepExecute()
{
    veldVastleggen();
    TFrmGroep* const venster = groepVenster();
    venster->vernieuw();
    haalNaarVoren(venster);
}

void TFrmPersoon::openGroepVenster(std::uint32_t groepId)
{
    groepVenster()->vulGroepen(groepId);
    ActVensterGroepExecute();
}

// ---- adding persons to a group

void TFrmPersoon::voegToeAanGroep(const std::vector<std::uint32_t>& personen, std::uint32_t groepId)
{
    veldVastleggen();
    const QString wie = personen.size() == 1
                            ? Database->geefPersoonOmschrijving(Database->geefPersoon(personen[0]), false, false)
                            : ClsVertaler::vertaal(u"%1 personen"_s).arg(personen.size());
    TDlgGroepSelectie dialoog(this, wie, groepId == 0);
    if (dialoog.ShowModal() != mrOk)
        return;
    const Zandloper wacht;
    if (groepId != 0) {
        NsGroepen::voegPersonenToe(*Database, groepId, personen, dialoog.geefKeuzes());
    } else {
        std::vector<ClsConditie> condities;
        for (const std::uint32_t id : personen)
            condities.emplace_back(0, id, dialoog.geefKeuzes());
        groepId = NsGroepen::maakGroep(*Database, dialoog.groepsnaam(), grSamengesteld, condities);
    }
    vensterVernieuwen();
    openGroepVenster(groepId);
}

void TFrmPersoon::vulGroepenMenu(QMenu* menu, const std::vector<std::uint32_t>& personen)
{
    menu->clear();
    if (Database && !alleenLezenModus && personen.front() != 0)
        for (auto groep : Database->vulGroepenMenu(0, false))
            connect(menu->addAction(alsBijschrift(groep.first)), &QAction::triggered, this,
                    veilig("TFrmPersoon::voegToeAanGroepClick",
                           [this, personen, id = groep.second] { voegToeAanGroep(personen, id); }));
    menu->setEnabled(!menu->isEmpty());
}

void TFrmPersoon::voegGroepopdrachtenToe(QMenu* menu, const std::vector<std::uint32_t>& personen,
                                         const QString& bestaand)
{
    QAction* const nieuw = menu->addAction(ClsVertaler::vertaal(u"Toevoegen aan nieuwe groep..."_s));
    nieuw->setEnabled(!alleenLezenModus);
    connect(nieuw, &QAction::triggered, this,
            veilig("TFrmPersoon::MitSelectieAanNieuweGroepClick", [this, personen] { voegToeAanGroep(personen, 0); }));
    vulGroepenMenu(menu->addMenu(ClsVertaler::vertaal(bestaand)), personen);
}

void TFrmPersoon::PupGroepPopup(const QPoint& plaats, const ClsGroepRecord& groep)
{
    if (!huidigePersoon)
        return;
    QMenu menu(this);
    voegGroepopdrachtenToe(&menu, {huidigePersoon->persoonId}, u"Persoon toevoegen aan bestaande groep"_s);
    menu.addSeparator();
    QAction* const MitGroepVerversen = menu.addAction(ClsVertaler::vertaal(u"Groep vernieuwen"_s));
    MitGroepVerversen->setEnabled(groep.moetHerberekend() && !alleenLezenModus);
    if (menu.exec(plaats) != MitGroepVerversen)
        return;
    groepVenster()->herberekenGroep(groep.id);
    vensterVernieuwen();
}
