/*
 * Frames one TCmpKalender as a window that it fills to the edges. Each showing restores the place,
 * reads the calendar again and puts the focus in its grid, in that order. Hiding and losing the
 * focus both store the place.
 */
#include "lists/sFrmKalender.h"
#include "database/boomsignalen.h"
#include "lists/sCmpKalender.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/vensterplaats.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QVBoxLayout>

TFrmKalender::TFrmKalender(QWidget* eigenaar) : ClsVensterbasis(eigenaar), cmpKalender(new TCmpKalender(this))
{
    setObjectName(QStringLiteral("FrmKalender"));
    setWindowTitle(QStringLiteral("Kalender"));
    setProperty("HelpContext", cmpKalender->property("HelpContext"));
    zetVenstersoort(eVenstersoort::kalender);
    auto* indeling = new QVBoxLayout(this);
    indeling->setContentsMargins({});
    indeling->addWidget(cmpKalender);
    werkAf();
    connect(&boomsignalen(), &Boomsignalen::persoonGetoond, this, veilig("TFrmKalender::verversKalender", [this] {
        // A hidden calendar can skip this, because FormShow refreshes it anyway.
        if (isVisible())
            cmpKalender->volgHoofdvenster();
    }));
}

void TFrmKalender::verversKalender()
{
    cmpKalender->ververs();
}

void TFrmKalender::FormShow()
{
    constexpr int ontwerpbreedte = 648; // shows all feast days, until the user chooses another width
    // Only a width that still equals its default is replaced. The scaled value goes into the
    // setting itself, since zetOpPlaats takes the size from there.
    if (auto& breedte = NsProgrammaSettings::Calendar.ScreenWidth; breedte == breedte.standaardwaarde())
        breedte = NsStyle::schaal(ontwerpbreedte);
    zetOpPlaats(this, NsProgrammaSettings::Calendar);
    verversKalender();
    cmpKalender->rooster()->setFocus();
}

void TFrmKalender::FormHide()
{
    onthoudPlaats(this, NsProgrammaSettings::Calendar);
}

void TFrmKalender::FormDeactivate()
{
    onthoudPlaats(this, NsProgrammaSettings::Calendar);
}
