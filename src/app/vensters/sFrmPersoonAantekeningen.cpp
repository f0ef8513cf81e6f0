#include "lists/sFrmAantekening.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QAction>

// The window with the free notes of the tree.

void TFrmPersoon::bouwAantekeningen()
{
    voegOpdrachtenToe("MenuBeeld", "ActVensterVenster",
                      {{"MenuExtraNotities", u"&Aantekeningen...", "Ctrl+Shift+A", "notitie",
                        &TFrmPersoon::MenuExtraNotitiesClick, [](const Toestand& s) { return s.boom; }},
                       lijn});
    heropenMetStamboom(eVenstersoort::aantekeningen, NsProgrammaSettings::Note.Visible, "MenuExtraNotities");
}

void TFrmPersoon::MenuExtraNotitiesClick()
{
    const bool isNieuw = !vensterverwijzingen.zoek(eVenstersoort::aantekeningen);
    auto* venster = vensterverwijzingen.zoekOfMaak<TFrmAantekening>(eVenstersoort::aantekeningen, this);
    if (isNieuw) {
        connect(venster, &TFrmAantekening::gewijzigd, this, &TFrmPersoon::menuStatusBijwerken);
        venster->addAction(actie("ActBestandSave")); // its key works while the user writes
    }
    venster->toon();
}
