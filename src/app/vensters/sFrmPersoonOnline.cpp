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

// Connects the main window to ClsOnlineMatching. Showing a person or opening a tree queues
// requests, the idle pass hands them to matching one step at a time, and its bijgewerkt signal
// comes back through onlineResultaatBijwerken, which refreshes the model, the page and the lists.
// toonOnlineStand derives buttons, menu rows, icons and the tab from the settings and the queue,
// and keeps no state of its own besides the monitor window. The constructor must create the
// widgets and commands before the first call of toonOnlineStand, which uses them all.
class TFrmPersoon::Online
{
public:
    explicit Online(TFrmPersoon& hoofdvenster);
    ~Online()
    {
        // The idle callback holds this object's address, so it is withdrawn under the same key
        // with an empty function. At the end of the program there may be no Toepassing any more.
        if (auto* toepassing = Toepassing::huidige())
            toepassing->zetIdleAltijd(this, {});
    }
    void onlineDienstenInstellen();

    ClsOnlineMatching matching;

private:
    void bouwOpdrachten();
    void volg();
    void stap();
    void toonOnlineStand();
    void toonOnlineInformatie(int reden);
    void onlineResultaatBijwerken(std::uint32_t persoonId);
    void vernieuwPersoonVensters();
    void ButOnlineResultClick();
    void ButVuskoMatchClick();

    TFrmPersoon& venster;
    Resultaatknop* ButOnlineResult = nullptr;
    TCmpOnline* TabOnlineInformatie = nullptr;
    QLabel* statuspaneel = nullptr;
    // Stays null until toonOnlineStand finds myHeritageMonitor on. After that the window is kept,
    // also when the setting goes off again.
    TFrmMyHeritageMonitor* monitor = nullptr; // made when it is switched on
};

namespace
{
ClsMyHeritageMatchRecord huidigeMatch()
{
    // Without a tree or a person an empty record is returned, so callers can go straight to
    // aantal().
    return Database && huidigePersoon ? Database->leesMatchRecord(huidigePersoon->persoonId, dienstMyHeritage)
                                      : ClsMyHeritageMatchRecord();
}

// Only these fields of the persons shown are read anew, so that an answer never disturbs what the user is typing.
void laadOnlineGegevens(ClsPersoonHoofdvenster& model)
{
    // Copies just these fields from the stored person into the one on screen. Replacing the whole
    // object would also overwrite fields that the user has changed but not yet stored.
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

void MitPrivacyFilterMHClick(TFrmPersoon& venster)
{
    // A switch: the new value is written to the profile first, then the window is refreshed with
    // it.
    PreferencesOnlineServices.PrivacyFilter = !PreferencesOnlineServices.PrivacyFilter;
    NsInstellingen::schrijfVoorkeuren(NsProgrammaSettings::profielpad());
    venster.vensterVernieuwen();
}
} // namespace

void TFrmPersoon::bouwOnline()
{
    // The shared pointer remembers how to delete the object, so the class can stay private to this
    // source. During the constructor online is still empty; code that runs from there must not go
    // through venster.online.
    online = std::make_shared<Online>(*this);
}

void TFrmPersoon::onlineDienstenInstellen()
{
    online->onlineDienstenInstellen();
}

// The user may have confirmed or rejected matches in the browser.
void TFrmPersoon::vraagGeopendePaginasOpnieuw()
{
    online->matching.wachtrij.vraagGeopendePaginasOpnieuw();
}

TFrmPersoon::Online::Online(TFrmPersoon& hoofdvenster) : venster(hoofdvenster)
{
    ButOnlineResult = new Resultaatknop(venster.ui->PnlLeftTop);
    // The row is found by its object name in the form; a different name there would give a null
    // pointer here.
    venster.ui->PnlLeftTop->findChild<QHBoxLayout*>(u"rijGeslacht"_s)->addWidget(ButOnlineResult);
    TabOnlineInformatie = new TCmpOnline;
    TabOnlineInformatie->setObjectName(u"TabOnlineInformatie"_s);
    venster.ui->PageMain->addTab(TabOnlineInformatie, u"Online informatie"_s);
    statuspaneel = new QLabel(venster.StatusBar);
    statuspaneel->setObjectName(u"Online"_s);
    venster.StatusBar->addPermanentWidget(statuspaneel);
    for (const Familielijst lijst : {Familielijst::ouders, Familielijst::partners, Familielijst::kinderen,
                                     Familielijst::gezin, Familielijst::geboortegetuigen, Familielijst::relatiegetuigen,
                                     Familielijst::overlijdensgetuigen, Familielijst::getuigenissen})
        metMatchlinks(venster.familierooster(lijst));
    // The commands have to exist before onlineDienstenInstellen, because that ends in
    // toonOnlineStand, which looks them up by name.
    bouwOpdrachten();
    volg();
    onlineDienstenInstellen();
}

void TFrmPersoon::Online::bouwOpdrachten()
{
    // The test reads the match record of the present person at each status update. s.huidig comes
    // first, so that nothing is read when there is no person.
    venster.voegOpdrachtenToe("MenuPersoon", nullptr,
                              {{"MenuPersoonOnlineZoekresultaat", u"&Online zoekresultaat", "Ctrl+Alt+F", "browser",
                                [](TFrmPersoon&) { openOnlineZoekresultaat(*Database, huidigeMatch()); },
                                [](const Toestand& s) { return s.huidig && huidigeMatch().aantal() != 0; }}});
    venster.voegOpdrachtenToe("MenuExtra", "mitAutoComplete",
                              {{"MitPrivacyFilterMH", u"Online privacyfilter", nullptr, nullptr,
                                MitPrivacyFilterMHClick, [](const Toestand& s) { return s.personen; }}});
    // The monitor window is fetched when the command is chosen and not when it is registered, as
    // it is made later.
    venster.voegOpdrachtenToe("MenuBeeld", "ActVensterVenster",
                              {{"MitMyHeritageMonitor", u"M&yHeritage Monitor...", nullptr, nullptr,
                                [](TFrmPersoon& venster) { haalNaarVoren(venster.online->monitor); },
                                [](const Toestand&) { return myHeritageMonitor.load(); }}});
    // One command for both directions: any status but osOffline pauses, osOffline starts again.
    // toonOnlineStand then changes the caption to match.
    const auto pauzeer = [this](TFrmPersoon&) {
        matching.pauzeer(onlineServerStatus != osOffline);
        toonOnlineStand();
    };
    const auto verwijder = [this](TFrmPersoon&) {
        const Zandloper bezig;
        matching.verwijderOnlineResultaten();
        venster.vensterVernieuwen();
    };
    venster.voegOpdrachtenToe("menuKwistel", nullptr,
                              {{"MitPauzeerMatches", u"Pauzeer matches", nullptr, nullptr, pauzeer,
                                [](const Toestand&) { return onlineServerStatus != osUitgeschakeld; }},
                               {"MitDropMatches", u"Drop matches", nullptr, nullptr, verwijder,
                                [](const Toestand& s) { return s.boom && !s.alleenLezen; }}});
}

void TFrmPersoon::Online::volg()
{
    const Boomsignalen* boom = &boomsignalen();
    QObject::connect(boom, &Boomsignalen::stamboomGeopend, &venster,
                     veilig("TFrmPersoon::onlineDienstenInstellen", [this] {
                         // The services are set up first, because toonOnlineInformatie returns at
                         // once while the status is osUitgeschakeld and would then queue nothing
                         // for the person on screen.
                         onlineDienstenInstellen();
                         toonOnlineInformatie(orControle);
                     }));
    QObject::connect(boom, &Boomsignalen::stamboomSluit, &venster, [this] { matching.afbreken(); });
    QObject::connect(boom, &Boomsignalen::persoonGetoond, &venster,
                     veilig("TFrmPersoon::toonOnlineInformatie", [this] { toonOnlineInformatie(orControle); }));
    QObject::connect(&venster, &TFrmPersoon::opdrachtenBijgewerkt, &venster, [this] { toonOnlineStand(); });
    // The user may come back from the browser into any window of the program.
    QObject::connect(qGuiApp, &QGuiApplication::applicationStateChanged, &venster,
                     veilig("TFrmPersoon::AppOnActivate", [this](Qt::ApplicationState stand) {
                         // Becoming inactive is reported by the same signal and is ignored. In
                         // silent mode, or without an open tree, the queue is left alone.
                         if (stand == Qt::ApplicationActive && !stilleModus && Database && Database->geopend)
                             matching.wachtrij.vraagGeopendePaginasOpnieuw();
                     }));
    // As an event of its own it is followed by an idle pass, which sends the next request.
    QObject::connect(
        &matching, &ClsOnlineMatching::bijgewerkt, &venster,
        veilig("TFrmPersoon::onlineResultaatBijwerken", [this](std::uint32_t id) { onlineResultaatBijwerken(id); }),
        Qt::QueuedConnection);
    QObject::connect(ButOnlineResult, &QToolButton::clicked, &venster,
                     veilig("TFrmPersoon::ButOnlineResultClick", [this] { ButOnlineResultClick(); }));
    QObject::connect(TabOnlineInformatie->matchknop(), &QToolButton::clicked, &venster,
                     veilig("TFrmPersoon::ButVuskoMatchClick", [this] { ButVuskoMatchClick(); }));

    // Dialogs and long jobs work on persons that they have read before.
    matching.isBezet = [this] { return !venster.isEnabled() || QApplication::activeModalWidget(); };
    // The address of this object serves as the key under which the destructor removes the
    // callback.
    if (auto* toepassing = Toepassing::huidige())
        toepassing->zetIdleAltijd(this, [this] { stap(); });
}

void TFrmPersoon::Online::onlineDienstenInstellen()
{
    matching.onlineDienstenInstellen();
    auto& lijst = NsProgrammaSettings::PersonsList;
    // The one width goes to both settings, so that the match column disappears from the person
    // lists when matching is off and returns when it is on. The lists that exist already must be
    // rescaled to show it.
    const int breedte = NsProgrammaSettings::breedtePersonenkolom(Personenkolom::match); // 0 while matching is off
    lijst.ColumnWidth[Personenkolom::match] = breedte;
    lijst.ColumnVWidth[Personenkolom::match] = breedte;
    for (auto* personen : venster.findChildren<TCmpPersonenlijst*>())
        personen->schaalKolommen();
    toonOnlineStand();
}

// At every idle pass, while one of the program's windows is the active one.
void TFrmPersoon::Online::stap()
{
    const QWidget* help = ClsKwistelHelp::instantie().venster();
    // A request is handled only while the program has an active window, and not while the help
    // window is minimized; Qt calls a minimized window visible too, hence both tests. The monitor
    // below is updated regardless.
    if (QApplication::activeWindow() && !(help && help->isVisible() && help->isMinimized()))
        matching.verwerkOnlineVerzoek();
    if (monitor && monitor->isVisible())
        monitor->toonGegevens(matching);
}

// ---- showing

// What follows from the settings, the state and the queue.
void TFrmPersoon::Online::toonOnlineStand()
{
    const bool aan = onlineServerStatus != osUitgeschakeld;
    if (myHeritageMonitor && !monitor)
        monitor = new TFrmMyHeritageMonitor(&venster);
    // This comes before the menu row, which copies its visibility from the button. isHidden() is
    // used because isVisible() is also false as long as the main window itself has not been shown,
    // as during construction.
    ButOnlineResult->toon(Database, huidigePersoon ? huidigePersoon->persoonId : 0);
    venster.actie("MenuPersoonOnlineZoekresultaat")->setVisible(!ButOnlineResult->isHidden());
    venster.actie("MitMyHeritageMonitor")->setVisible(myHeritageMonitor);
    venster.actie("MitDropMatches")->setVisible(aan);
    venster.actie("MitPrivacyFilterMH")->setVisible(aan);
    venster.actie("MitPauzeerMatches")
        ->setText(ClsVertaler::vertaal(onlineServerStatus == osOffline ? u"Start matches"_s : u"Pauzeer matches"_s));

    // Waiting requests go before the status: with 3 in the queue the icon is herberekenen, even
    // when online. With an empty queue and any status but osOnline there is no icon.
    const QIcon teken = matching.wachtrij.aantal() > 0   ? pictogram("herberekenen")
                        : onlineServerStatus == osOnline ? pictogram("browser")
                                                         : QIcon();
    const int pagina = venster.ui->PageMain->indexOf(TabOnlineInformatie);
    // This runs after every update of the commands, so the tab is touched only when its visibility
    // really differs. It takes both the switch and a status other than osUitgeschakeld to show it.
    if (venster.ui->PageMain->isTabVisible(pagina) != (onlineSchakelaar && aan))
        venster.ui->PageMain->setTabVisible(pagina, onlineSchakelaar && aan);
    if (onlineSchakelaar)
        venster.ui->PageMain->setTabIcon(pagina, teken);
    statuspaneel->setVisible(Database && uitgebreidLoggen);
    // Without an icon the pixmap is empty, which clears the label.
    if (uitgebreidLoggen)
        statuspaneel->setPixmap(teken.pixmap(statuspaneel->fontMetrics().height()));
}

// A reason other than 0 also queues the current person with the family.
void TFrmPersoon::Online::toonOnlineInformatie(int reden)
{
    if (!Database || !huidigePersoon || onlineServerStatus == osUitgeschakeld)
        return;
    // Answers come in through onlineResultaatBijwerken with reason 0. If they queued the person
    // again, each answer would lead to a new request.
    if (reden != 0)
        Database->voegOnlineVerzoekToeMetFamilie(huidigePersoon->persoonId, reden);
    if (onlineSchakelaar)
        TabOnlineInformatie->toon(*Database, huidigePersoon->persoonId);
    toonOnlineStand();
}

// The page is filled anew only for its own person, or for 0: the user may be selecting a text in it.
void TFrmPersoon::Online::onlineResultaatBijwerken(std::uint32_t persoonId)
{
    if (!Database || !huidigePersoon)
        return;
    // The model gets the new values before anything is drawn. For an answer about person 12 while
    // 40 is on screen, 12 may still be one of the relatives, so the fields and lists are refreshed
    // and only the page is left alone.
    laadOnlineGegevens(*huidigePersoon);
    if (persoonId == 0 || persoonId == huidigePersoon->persoonId)
        toonOnlineInformatie(0);
    vernieuwPersoonVensters();
    venster.menuStatusBijwerken();
}

// Every list of persons, here and in the tool windows, draws the number of matches or a question mark.
void TFrmPersoon::Online::vernieuwPersoonVensters()
{
    // findChildren also finds grids in windows that belong to the main window; the test on
    // window() leaves those to FrmVensters, which may not exist yet.
    for (Rooster* rooster : venster.findChildren<Rooster*>())
        if (rooster->window() == &venster)
            rooster->vernieuw();
    if (FrmVensters)
        FrmVensters->verversLijstvensters();
}

// ---- commands

void TFrmPersoon::Online::ButOnlineResultClick()
{
    if (!Database || !huidigePersoon)
        return;
    // The error is read from the stored person, not from the model on screen. An error makes the
    // click a new, forced request for the whole family; otherwise the matches are opened, and with
    // neither only the display is refreshed.
    if (Database->geefPersoon(huidigePersoon->persoonId).heeftOnlineFout())
        Database->voegOnlineVerzoekToeMetFamilie(huidigePersoon->persoonId, orGeforceerd, true);
    else if (const ClsMyHeritageMatchRecord match = huidigeMatch(); match.aantal() != 0)
        openOnlineZoekresultaat(*Database, match);
    onlineResultaatBijwerken(huidigePersoon->persoonId);
}

void TFrmPersoon::Online::ButVuskoMatchClick()
{
    if (!Database || !huidigePersoon)
        return;
    // Whatever is still in the field being edited is stored first, so that the request is queued
    // after the latest input has been recorded.
    venster.veldVastleggen();
    // Shift asks for an ordinary check, a plain click forces the request. Unlike the result
    // button, this queues the person alone, without the family.
    const int reden = buitenwereld().toetsen() & Qt::ShiftModifier ? orControle : orGeforceerd;
    Database->voegOnlineVerzoekToe(huidigePersoon->persoonId, reden, ovGevraagd);
    onlineResultaatBijwerken(huidigePersoon->persoonId);
}
