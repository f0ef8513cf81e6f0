/*
 * Adds the command for the template debugger and hands that window the current person. The field
 * being edited is stored first, so the debugger gets the person with the latest input. Whether the
 * command is visible follows Mystery.ShowDebugger, and bewaarSjablonenMetVraag lets the window ask
 * about saving.
 */
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "reports/debugger/sFrmSjabloonDebugger.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QAction>

namespace
{
void MitDebugvensterClick(TFrmPersoon& hoofdvenster)
{
    hoofdvenster.veldVastleggen();
    if (!huidigePersoon)
        return;
    auto* venster =
        vensterverwijzingen.zoekOfMaak<TFrmSjabloonDebugger>(eVenstersoort::sjabloondebugger, &hoofdvenster);
    venster->wisDebugInformatie(Database->personenlijst.geefKopie(huidigePersoon->persoonId));
    haalNaarVoren(venster);
}
} // namespace

void TFrmPersoon::bouwDebugger()
{
    constexpr auto huidig = [](const Toestand& s) { return s.huidig; };
    voegOpdrachtenToe(
        "MenuBeeld", "ActVensterVenster",
        {{"MitDebugvenster", u"&Debugvenster...", "Ctrl+Shift+D", "debuginspecteer", MitDebugvensterClick, huidig}});
    const auto toonOpdracht = [this] { actie("MitDebugvenster")->setVisible(Mystery.ShowDebugger); };
    // The setting is looked at again after each update of the commands; the direct call below
    // covers the time before the first one.
    connect(this, &TFrmPersoon::opdrachtenBijgewerkt, this, toonOpdracht);
    toonOpdracht();
    heropenMetStamboom(eVenstersoort::sjabloondebugger, NsProgrammaSettings::Debugger.Visible, "MitDebugvenster");
}

// The debugger goes with the tree, and its pages with it, also when its window is hidden.
bool TFrmPersoon::bewaarSjablonenMetVraag()
{
    auto* venster = static_cast<TFrmSjabloonDebugger*>(vensterverwijzingen.zoek(eVenstersoort::sjabloondebugger));
    // Without a debugger window there is nothing to ask, and the answer is true.
    return !venster || venster->vraagOmTeBewaren();
}
