#include "platform/vensters/veilig.h"
#include "reports/sFrmPreview.h"
#include "reports/standaardsjablonen.h"
#include "sFrmPersoon.h"
#include "services/nsBestand.h"
#include "services/voorbeeld.h"
#include <QTimer>

void TFrmPersoon::rapportenOpstarten()
{
    zetOverzichtstoner([this](const QString& bestand) {
        auto voorbeeld = std::make_unique<TFrmPreview>(this);
        voorbeeld->toonIntern(bestand);
        voorbeeld.release()->show();
    });
    connect(this, &QObject::destroyed, [] { zetOverzichtstoner({}); });
    voerVeiligUit("plaatsStandaardsjablonen", [] { plaatsStandaardsjablonen(); });
}

void TFrmPersoon::openOverzicht(const QString& pad)
{
    auto voorbeeld = std::make_unique<TFrmPreview>(this);
    voorbeeld->toon(pad, NsBestand::extensieUitPad(pad).mid(1).toLower(), false, false, false);
    if (isVisible())
        voorbeeld.release()->show();
    else // named on the command line: in front of the main window, which comes in a moment
        QTimer::singleShot(0, voorbeeld.release(), &QWidget::show);
}
