/*
 * Shows reports in preview windows that belong to the person window: overviews that the program
 * makes itself arrive through a handler, other files by their path.
 */
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "reports/sFrmPreview.h"
#include "reports/standaardsjablonen.h"
#include "sFrmPersoon.h"
#include "services/nsBestand.h"
#include "services/vensters/schermhulp.h"
#include "services/voorbeeld.h"

void TFrmPersoon::rapportenOpstarten()
{
    zetOverzichtstoner([this](const QString& bestand) {
        // The unique_ptr deletes the window if loading throws; after release() its Qt parent owns
        // it.
        auto voorbeeld = std::make_unique<TFrmPreview>(this);
        voorbeeld->toonIntern(bestand);
        haalNaarVoren(voorbeeld.release());
    });
    // The handler holds `this`, so it has to go when this window is destroyed.
    connect(this, &QObject::destroyed, [] { zetOverzichtstoner({}); });
    voerVeiligUit("plaatsStandaardsjablonen", [] { plaatsStandaardsjablonen(); });
}

void TFrmPersoon::openOverzicht(const QString& pad)
{
    auto voorbeeld = std::make_unique<TFrmPreview>(this);
    voorbeeld->toon(pad, NsBestand::extensieUitPad(pad).mid(1).toLower(), false, false, false);
    auto* const venster = voorbeeld.release();
    if (isVisible())
        haalNaarVoren(venster);
    else // named on the command line: in front of the main window, which comes in a moment
        Toepassing::zodraVrij(venster, "TFrmPersoon::openOverzicht", [venster] { haalNaarVoren(venster); });
}
