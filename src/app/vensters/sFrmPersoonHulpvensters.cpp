#include "lists/sFrmPersonenlijst.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "persons/sFrmSamenvatting.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sFrmPersoon.h"
#include <QTimer>
#include <algorithm>
#include <array>

// ---- which tool windows were open when the tree was closed

void TFrmPersoon::heropenMetStamboom(eVenstersoort soort, Instellingen::Vlag& wasOpen, const char* opdracht)
{
    // In this order they come back, so the last one lies on top.
    using enum eVenstersoort;
    static constexpr std::array volgorde = {personenlijst, kalender,  rapporten,    groepen,         materiaal,
                                            aantekeningen, onderhoud, verwantschap, sjabloondebugger};
    hulpvensters.push_back({soort, &wasOpen, opdracht});
    std::ranges::stable_sort(hulpvensters, {},
                             [](const Hulpvenster& venster) { return std::ranges::find(volgorde, venster.soort); });
}

void TFrmPersoon::openVenstersOnthouden()
{
    for (const Hulpvenster& hulpvenster : hulpvensters) {
        const ClsVensterbasis* venster = vensterverwijzingen.zoek(hulpvenster.soort);
        *hulpvenster.wasOpen = venster && venster->isVisible();
    }
}

void TFrmPersoon::openVenstersHerstellen()
{
    if (const int pagina = NsProgrammaSettings::MainScreen.TabCurrent;
        ui->PageMain->isTabVisible(pagina) && ui->PageMain->isTabEnabled(pagina))
        ui->PageMain->setCurrentIndex(pagina);
    bool komenTerug = false;
    for (const Hulpvenster& hulpvenster : hulpvensters)
        if (*hulpvenster.wasOpen) {
            actie(hulpvenster.opdracht)->trigger(); // does nothing where this tree has nothing to show in it
            komenTerug = true;
        }
    // The user goes on here, but the desktop gives the keyboard to each of them once more when it has appeared.
    if (komenTerug)
        QTimer::singleShot(std::chrono::milliseconds(300), this, [this] { haalNaarVoren(this); });
}

// ---- the person list and the summary

namespace
{
// The current person in a window of its own, which stays when the user goes on to others.
void MenuVensterSamenvattingClick(TFrmPersoon& hoofdvenster)
{
    hoofdvenster.veldVastleggen();
    if (!huidigePersoon)
        return;
    auto* venster = new TFrmSamenvatting(&hoofdvenster);
    venster->vulSamenvatting(5, 5, huidigePersoon->persoonId);
    // The list of windows stays on top of everything, and shows itself because there is a window more.
    if (FrmVensters && FrmVensters->isVisible())
        if (const QRect lijst = FrmVensters->frameGeometry(); lijst.intersects(venster->frameGeometry()))
            venster->move(lijst.right() + 10, FrmVensters->geometry().top()); // its title bar stays on the screen
    haalNaarVoren(venster);
}
} // namespace

void TFrmPersoon::bouwPersoonvensters()
{
    voegOpdrachtenToe("MenuBeeld", "ActVensterVenster",
                      {{"ActVensterPersonenlijst", u"&Personenlijst...", "Ctrl+Shift+P", "personenlijst",
                        &TFrmPersoon::MenuVensterPersonenlijstClick, [](const Toestand& s) { return s.personen; }},
                       {"ActVensterSamenvatting", u"&Samenvatting...", "Ctrl+K", nullptr, MenuVensterSamenvattingClick,
                        [](const Toestand& s) { return s.huidig; }}});
    voegKnoppenToe("TBVenster", {{"ButIndex", "ActVensterPersonenlijst"}});
    heropenMetStamboom(eVenstersoort::personenlijst, NsProgrammaSettings::PersonsList.Visible,
                       "ActVensterPersonenlijst");
}

void TFrmPersoon::MenuVensterPersonenlijstClick()
{
    veldVastleggen();
    const bool isNieuw = !vensterverwijzingen.zoek(eVenstersoort::personenlijst);
    auto* venster = vensterverwijzingen.zoekOfMaak<TFrmPersonenlijst>(eVenstersoort::personenlijst, this);
    if (isNieuw)
        volgPersonenlijst(venster->lijst);
    venster->show();
    venster->toonPersoon(huidigePersoon ? huidigePersoon->persoonId : 0);
    haalNaarVoren(venster);
}
