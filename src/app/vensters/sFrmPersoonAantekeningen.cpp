/*
 * Opens the window with the tree's notes from the menu, making it at the first use and showing it
 * again after that; its changes update the menu state of the main window.
 */
#include "lists/sFrmAantekening.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QAction>

// The window with the free notes of the tree.

namespace
{
void MenuExtraNotitiesClick(TFrmPersoon& hoofdvenster)
{
    // Asked before zoekOfMaak, since afterwards the window is there in either case. Connecting
    // again at each click would run menuStatusBijwerken several times for one change.
    const bool isNieuw = !vensterverwijzingen.zoek(eVenstersoort::aantekeningen);
    auto* venster = vensterverwijzingen.zoekOfMaak<TFrmAantekening>(eVenstersoort::aantekeningen, &hoofdvenster);
    if (isNieuw) {
        QObject::connect(venster, &TFrmAantekening::gewijzigd, &hoofdvenster, &TFrmPersoon::menuStatusBijwerken);
        venster->addAction(hoofdvenster.actie("ActBestandSave")); // its key works while the user writes
    }
    venster->toon();
}
} // namespace

void TFrmPersoon::bouwAantekeningen()
{
    voegOpdrachtenToe("MenuBeeld", "ActVensterVenster",
                      {{"MenuExtraNotities", u"&Aantekeningen...", "Ctrl+Shift+A", "notitie", MenuExtraNotitiesClick,
                        [](const Toestand& s) { return s.boom; }},
                       lijn});
    heropenMetStamboom(eVenstersoort::aantekeningen, NsProgrammaSettings::Note.Visible, "MenuExtraNotities");
}
