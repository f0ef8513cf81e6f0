/*
 * Ties the relatives, the life course, the kinship window and the calendar to the main window.
 * bouwVerwanten makes the commands and the page; after that a signal of boomsignalen hands over
 * the id of each person shown, and TCmpVerwanten reports its progress back to the status bar. The
 * two windows are fetched through vensterverwijzingen, which finds the one that exists or makes
 * it. Both commands record the field being edited before they open their window.
 */
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/nsEigenschappen.h"
#include "kinship/sCmpVerwanten.h"
#include "kinship/sFrmVerwantschap.h"
#include "lists/sCmpKalender.h"
#include "lists/sFrmKalender.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "persons/vensters/zweefsamenvatting.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sFrmPersoon.h"
#include <QAction>

using namespace Qt::StringLiterals;

// The page with the relatives, the life course on the first page, the kinship window and the calendar.

namespace
{
// Only the setting is turned round here; the refresh that follows makes the window show it.
void MitToonLeeftijdoverzichtClick(TFrmPersoon& hoofdvenster)
{
    PreferencesScreenMain.ChronologyVisible = !PreferencesScreenMain.ChronologyVisible;
    hoofdvenster.vensterVernieuwen();
}

void Kalender1Click(TFrmPersoon& hoofdvenster)
{
    hoofdvenster.veldVastleggen();
    // This must be asked before zoekOfMaak, because afterwards there is always a calendar to be
    // found. The answer keeps the summaries from being attached to the same grid again at each
    // click.
    const bool isNieuw = !vensterverwijzingen.zoek(eVenstersoort::kalender);
    auto* venster = vensterverwijzingen.zoekOfMaak<TFrmKalender>(eVenstersoort::kalender, &hoofdvenster);
    if (const TCmpKalender* kalender = venster->cmpKalender; isNieuw) {
        metSamenvatting(kalender->rooster(), [kalender](int rij) { return kalender->persoonOpRij(rij); });
        laatSamenvattingStaan(kalender->rooster());
    }
    haalNaarVoren(venster);
}
} // namespace

void TFrmPersoon::bouwVerwanten()
{
    // These commands share one condition, the personen field of the state.
    constexpr auto personen = [](const Toestand& s) { return s.personen; };
    voegOpdrachtenToe("MenuBeeld", "ActVensterVenster",
                      {{"ActVensterVerwantschap", u"&Verwantschap...", "Ctrl+Shift+V", "verwantschap",
                        &TFrmPersoon::MitVerwantschapClick, personen},
                       {"ActVensterKalender", u"&Kalender...", "Ctrl+Shift+K", "kalender", Kalender1Click, personen},
                       lijn});
    voegKnoppenToe("TBVenster", {{"ButVerwantschap", "ActVensterVerwantschap"}, {"Butkalender", "ActVensterKalender"}});
    heropenMetStamboom(eVenstersoort::kalender, NsProgrammaSettings::Calendar.Visible, "ActVensterKalender");
    heropenMetStamboom(eVenstersoort::verwantschap, NsProgrammaSettings::Relationship.Visible,
                       "ActVensterVerwantschap");
    voegOpdrachtenToe("MenuHoofdvenster", "MitToonNotitie",
                      {{"MitToonLeeftijdoverzicht", u"&Leeftijdoverzicht", "Alt+Shift+L", nullptr,
                        MitToonLeeftijdoverzichtClick, personen}});
    actie("MitToonLeeftijdoverzicht")->setCheckable(true);

    // The life course grid stands on another page and is looked up by its object name. If it is
    // renamed in the form, findChild gives null and the compiler does not notice.
    verwanten = new TCmpVerwanten(ui->TabVerwanten, ui->TabPersoon->findChild<Rooster*>(u"GrdLevensloop"_s));
    auto* indeling = new QVBoxLayout(ui->TabVerwanten);
    indeling->setContentsMargins({});
    indeling->addWidget(verwanten);
    connect(&boomsignalen(), &Boomsignalen::persoonGetoond, this,
            veilig("TFrmPersoon::toonVerwantenTab", [this](std::uint32_t id) { verwanten->toonVerwantenTab(id); }));
    // Each report sets the range again as well as the position, so no separate start is needed: a
    // report of 200 and 50 shows the bar at a quarter. The bar stays until voortgangKlaar hides
    // it.
    connect(verwanten, &TCmpVerwanten::voortgang, this, [this](int maximum, int positie) {
        startVoortgang(maximum);
        zetVoortgang(positie);
    });
    connect(verwanten, &TCmpVerwanten::voortgangKlaar, this, &TFrmPersoon::stopVoortgang);
}

// It opens on the current person and the selected relative, or on the reference person and the current one.
void TFrmPersoon::MitVerwantschapClick()
{
    veldVastleggen();
    // An id of 0 stands for no current person.
    const std::uint32_t huidige = huidigePersoon ? huidigePersoon->persoonId : 0;
    const std::uint32_t verwant = verwanten->gekozenVerwant();
    const auto referentie = std::uint32_t(NsEigenschappen::waarden.Reference);
    auto* venster = vensterverwijzingen.zoekOfMaak<TFrmVerwantschap>(eVenstersoort::verwantschap, this);
    venster->show(); // first, so that the lists know their size when they scroll to a person
    // With 12 as the current person and 40 as the selected relative it opens on 12 and 40, and
    // with no relative on 12 and 12. If the relative is 12 too, or another page is in front, the
    // reference person is used: 7 and 12, or 12 and 12 when the list does not contain 7.
    if (ui->PageMain->currentWidget() == ui->TabVerwanten && verwant != huidige)
        venster->kiesPersonen(huidige, verwant ? verwant : huidige);
    else
        venster->kiesPersonen(Database->personenlijst.bevat(referentie) ? referentie : huidige, huidige);
    haalNaarVoren(venster);
}
