// Online matching in the main window: its commands, the result button, the page, and the step that sends requests.
#include "database/boomsignalen.h"
#include "database/recordbestanden.h"
#include "lists/personenkolommen.h"
#include "lists/sCmpPersonenlijst.h"
#include "online/clsOnlineMatching.h"
#include "online/matchteksten.h"
#include "online/sCmpOnline.h"
#include "online/sFrmMyHeritageMonitor.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/buitenwereld.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "services/vensters/clsKwistelHelp.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sFrmPersoon.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

struct TFrmPersoon::Online {
    ~Online()
    {
        if (auto* toepassing = Toepassing::huidige())
            toepassing->zetIdleAltijd(this, {});
    }
    ClsOnlineMatching matching;
    Resultaatknop* ButOnlineResult = nullptr;
    TCmpOnline* TabOnlineInformatie = nullptr;
    QLabel* statuspaneel = nullptr;
    TFrmMyHeritageMonitor* monitor = nullptr; // made when it is switched on
};

namespace
{
ClsMyHeritageMatchRecord huidigeMatch()
{
    return Database && huidigePersoon ? Database->leesMatchRecord(huidigePersoon->persoonId, dienstMyHeritage)
                                      : ClsMyHeritageMatchRecord();
}

// Only these fields of the persons shown are read anew, so that an answer never disturbs what the user is typing.
void laadOnlineGegevens(ClsPersoonHoofdvenster& model)
{
    const auto laad = [](ClsPersoon& getoond) {
        const ClsPersoon opgeslagen = Database->geefPersoon(getoond.idGet());
        getoond.onlineGezochtSet(opgeslagen.onlineGezochtGet());
        getoond.onlineFoutSet(opgeslagen.heeftOnlineFout());
        getoond.onlineVlagSet(opgeslagen.onlineVlagGet());
        getoond.onlineMatchstatusSet(opgeslagen.geefOnlineMatchstatus());
        getoond.aantalOnlineAanvullingenSet(opgeslagen.aantalOnlineAanvullingenGet());
    };
    laad(model.persoon);
    for (ClsPersoonKoppelingen* lijst : {&model.ouders, &model.partners, &model.kinderen, &model.gezin})
        for (ClsPersoonKoppeling& verwant : *lijst)
            laad(verwant.persoon);
}
} // namespace

void TFrmPersoon::bouwOnline()
{
    online = std::make_shared<Online>();
    online->ButOnlineResult = new Resultaatknop(ui->PnlLeftTop);
    ui->PnlLeftTop->findChild<QHBoxLayout*>(u"rijGeslacht"_s)->addWidget(online->ButOnlineResult);
    online->TabOnlineInformatie = new TCmpOnline;
    online->TabOnlineInformatie->setObjectName(u"TabOnlineInformatie"_s);
    ui->PageMain->addTab(online->TabOnlineInformatie, u"Online informatie"_s);
    online->statuspaneel = new QLabel(StatusBar);
    online->statuspaneel->setObjectName(u"Online"_s);
    StatusBar->addPermanentWidget(online->statuspaneel);
    for (const Familielijst lijst : {Familielijst::ouders, Familielijst::partners, Familielijst::kinderen,
                                     Familielijst::gezin, Familielijst::geboortegetuigen, Familielijst::relatiegetuigen,
                                     Familielijst::overlijdensgetuigen, Familielijst::getuigenissen})
        metMatchlinks(familierooster(lijst));
    bouwOnlineOpdrachten();
    volgOnline();
    onlineDienstenInstellen();
}

void TFrmPersoon::bouwOnlineOpdrachten()
{
    voegOpdrachtenToe("MenuPersoon", nullptr,
                      {{"MenuPersoonOnlineZoekresultaat", u"&Online zoekresultaat", "Ctrl+Alt+F", "browser",
                        [](TFrmPersoon&) { openOnlineZoekresultaat(*Database, huidigeMatch()); },
                        [](const Toestand& s) { return s.huidig && huidigeMatch().aantal() != 0; }}});
    voegOpdrachtenToe("MenuExtra", "mitAutoComplete",
                      {{"MitPrivacyFilterMH", u"Online privacyfilter", nullptr, nullptr,
                        &TFrmPersoon::MitPrivacyFilterMHClick, [](const Toestand& s) { return s.personen; }}});
    voegOpdrachtenToe("MenuBeeld", "ActVensterVenster",
                      {{"MitMyHeritageMonitor", u"M&yHeritage Monitor...", nullptr, nullptr,
                        [](TFrmPersoon& venster) { haalNaarVoren(venster.online->monitor); },
                        [](const Toestand&) { return myHeritageMonitor.load(); }}});
    voegOpdrachtenToe("menuKwistel", nullptr,
                      {{"MitPauzeerMatches", u"Pauzeer matches", nullptr, nullptr, &TFrmPersoon::MitPauzeerMatchesClick,
                        [](const Toestand&) { return onlineServerStatus != osUitgeschakeld; }},
                       {"MitDropMatches", u"Drop matches", nullptr, nullptr, &TFrmPersoon::MitDropMatchesClick,
                        [](const Toestand& s) { return s.boom && !s.alleenLezen; }}});
}

void TFrmPersoon::volgOnline()
{
    const Boomsignalen* boom = &boomsignalen();
    connect(boom, &Boomsignalen::stamboomGeopend, this, veilig("TFrmPersoon::onlineDienstenInstellen", [this] {
                onlineDienstenInstellen();
                toonOnlineInformatie(orControle);
            }));
    connect(boom, &Boomsignalen::stamboomSluit, this, [this] { online->matching.afbreken(); });
    connect(boom, &Boomsignalen::persoonGetoond, this,
            veilig("TFrmPersoon::toonOnlineInformatie", [this] { toonOnlineInformatie(orControle); }));
    connect(this, &TFrmPersoon::opdrachtenBijgewerkt, this, [this] { toonOnlineStand(); });
    // The user may come back from the browser into any window of the program.
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this,
            veilig("TFrmPersoon::AppOnActivate", [this](Qt::ApplicationState stand) {
                if (stand == Qt::ApplicationActive && !stilleModus && Database && Database->geopend)
                    vraagGeopendePaginasOpnieuw();
            }));
    // As an event of its own it is followed by an idle pass, which sends the next request.
    connect(&online->matching, &ClsOnlineMatching::bijgewerkt, this,
            veilig("TFrmPersoon::onlineResultaatBijwerken", [this](std::uint32_t id) { onlineResultaatBijwerken(id); }),
            Qt::QueuedConnection);
    connect(online->ButOnlineResult, &QToolButton::clicked, this,
            veilig("TFrmPersoon::ButOnlineResultClick", [this] { ButOnlineResultClick(); }));
    connect(online->TabOnlineInformatie->matchknop(), &QToolButton::clicked, this,
            veilig("TFrmPersoon::ButVuskoMatchClick", [this] { ButVuskoMatchClick(); }));

    // Dialogs and long jobs work on persons that they have read before.
    online->matching.isBezet = [this] { return !isEnabled() || QApplication::activeModalWidget(); };
    if (auto* toepassing = Toepassing::huidige())
        toepassing->zetIdleAltijd(online.get(), [this] { onlineStap(); });
}

void TFrmPersoon::onlineDienstenInstellen()
{
    online->matching.onlineDienstenInstellen();
    auto& lijst = NsProgrammaSettings::PersonsList;
    const int breedte = NsProgrammaSettings::breedtePersonenkolom(Personenkolom::match); // 0 while matching is off
    lijst.ColumnWidth[Personenkolom::match] = breedte;
    lijst.ColumnVWidth[Personenkolom::match] = breedte;
    for (auto* personen : findChildren<TCmpPersonenlijst*>())
        personen->schaalKolommen();
    toonOnlineStand();
}

// At every idle pass, while one of the program's windows is the active one.
void TFrmPersoon::onlineStap()
{
    const QWidget* help = ClsKwistelHelp::instantie().venster();
    if (QApplication::activeWindow() && !(help && help->isVisible() && help->isMinimized()))
        online->matching.verwerkOnlineVerzoek();
    if (online->monitor && online->monitor->isVisible())
        online->monitor->toonGegevens(online->matching);
}

// The user may have confirmed or rejected matches in the browser.
void TFrmPersoon::vraagGeopendePaginasOpnieuw()
{
    online->matching.wachtrij.vraagGeopendePaginasOpnieuw();
}

// ---- showing

// What follows from the settings, the state and the queue.
void TFrmPersoon::toonOnlineStand()
{
    const bool aan = onlineServerStatus != osUitgeschakeld;
    if (myHeritageMonitor && !online->monitor)
        online->monitor = new TFrmMyHeritageMonitor(this);
    online->ButOnlineResult->toon(Database, huidigePersoon ? huidigePersoon->persoonId : 0);
    actie("MenuPersoonOnlineZoekresultaat")->setVisible(!online->ButOnlineResult->isHidden());
    actie("MitMyHeritageMonitor")->setVisible(myHeritageMonitor);
    actie("MitDropMatches")->setVisible(aan);
    actie("MitPrivacyFilterMH")->setVisible(aan);
    actie("MitPauzeerMatches")
        ->setText(ClsVertaler::vertaal(onlineServerStatus == osOffline ? u"Start matches"_s : u"Pauzeer matches"_s));

    const QIcon teken = online->matching.wachtrij.aantal() > 0 ? pictogram("herberekenen")
                        : onlineServerStatus == osOnline       ? pictogram("browser")
                                                               : QIcon();
    const int pagina = ui->PageMain->indexOf(online->TabOnlineInformatie);
    if (ui->PageMain->isTabVisible(pagina) != (onlineSchakelaar && aan))
        ui->PageMain->setTabVisible(pagina, onlineSchakelaar && aan);
    if (onlineSchakelaar)
        ui->PageMain->setTabIcon(pagina, teken);
    online->statuspaneel->setVisible(Database && uitgebreidLoggen);
    if (uitgebreidLoggen)
        online->statuspaneel->setPixmap(teken.pixmap(online->statuspaneel->fontMetrics().height()));
}

// A reason other than 0 also queues the current person with the family.
void TFrmPersoon::toonOnlineInformatie(int reden)
{
    if (!Database || !huidigePersoon || onlineServerStatus == osUitgeschakeld)
        return;
    if (reden != 0)
        Database->voegOnlineVerzoekToeMetFamilie(huidigePersoon->persoonId, reden);
    if (onlineSchakelaar)
        online->TabOnlineInformatie->toon(*Database, huidigePersoon->persoonId);
    toonOnlineStand();
}

// The page is filled anew only for its own person, or for 0: the user may be selecting a text in it.
void TFrmPersoon::onlineResultaatBijwerken(std::uint32_t persoonId)
{
    if (!Database || !huidigePersoon)
        return;
    laadOnlineGegevens(*huidigePersoon);
    if (persoonId == 0 || persoonId == huidigePersoon->persoonId)
        toonOnlineInformatie(0);
    vernieuwPersoonVensters();
    menuStatusBijwerken();
}

// Every list of persons, here and in the tool windows, draws the number of matches or a question mark.
void TFrmPersoon::vernieuwPersoonVensters()
{
    for (Rooster* rooster : findChildren<Rooster*>())
        if (rooster->window() == this)
            rooster->vernieuw();
    if (FrmVensters)
        FrmVensters->verversLijstvensters();
}

// ---- commands

void TFrmPersoon::ButOnlineResultClick()
{
    if (!Database || !huidigePersoon)
        return;
    if (Database->geefPersoon(huidigePersoon->persoonId).heeftOnlineFout())
        Database->voegOnlineVerzoekToeMetFamilie(huidigePersoon->persoonId, orGeforceerd, true);
    else if (const ClsMyHeritageMatchRecord match = huidigeMatch(); match.aantal() != 0)
        openOnlineZoekresultaat(*Database, match);
    onlineResultaatBijwerken(huidigePersoon->persoonId);
}

void TFrmPersoon::ButVuskoMatchClick()
{
    if (!Database || !huidigePersoon)
        return;
    veldVastleggen();
    const int reden = buitenwereld().toetsen() & Qt::ShiftModifier ? orControle : orGeforceerd;
    Database->voegOnlineVerzoekToe(huidigePersoon->persoonId, reden, ovGevraagd);
    onlineResultaatBijwerken(huidigePersoon->persoonId);
}

void TFrmPersoon::MitPrivacyFilterMHClick()
{
    PreferencesOnlineServices.PrivacyFilter = !PreferencesOnlineServices.PrivacyFilter;
    NsInstellingen::schrijfVoorkeuren(NsProgrammaSettings::profielpad());
    vensterVernieuwen();
}

void TFrmPersoon::MitPauzeerMatchesClick()
{
    online->matching.pauzeer(onlineServerStatus != osOffline);
    toonOnlineStand();
}

void TFrmPersoon::MitDropMatchesClick()
{
    const Zandloper bezig;
    online->matching.verwijderOnlineResultaten();
    vensterVernieuwen();
}
