/*
 * Frames one TCmpPersonenlijst as a window and lets it follow the person that the main window
 * shows. toonPersoon loads the rows again, while the signal only passes the person on to the list
 * as it stands. The place is restored on showing and stored on hiding; a flag in Database tells
 * whether this window is the active one.
 */
#include "sFrmPersonenlijst.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "platform/vensters/veilig.h"
#include "sCmpPersonenlijst.h"
#include "services/vensters/vensterplaats.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QVBoxLayout>

TFrmPersonenlijst::TFrmPersonenlijst(QWidget* eigenaar) : ClsVensterbasis(eigenaar), lijst(new TCmpPersonenlijst(this))
{
    setObjectName(QStringLiteral("FrmPersonenlijst"));
    setProperty("HelpContext", 10020000);
    setWindowTitle(QStringLiteral("Personenlijst"));
    zetVenstersoort(eVenstersoort::personenlijst);
    auto* indeling = new QVBoxLayout(this);
    indeling->setContentsMargins({});
    indeling->addWidget(lijst);
    werkAf();
    connect(&boomsignalen(), &Boomsignalen::persoonGetoond, this,
            veilig("TFrmPersonenlijst::toonPersoon", [this](std::uint32_t id) {
                // Hidden, the list does not follow; toonPersoon gives it the person along with the
                // new rows.
                if (isVisible())
                    lijst->volgPersoon(id);
            }));
}

void TFrmPersonenlijst::toonPersoon(std::uint32_t id)
{
    lijst->laadLijst(id);
}

void TFrmPersonenlijst::FormShow()
{
    zetOpPlaats(this, NsProgrammaSettings::PersonsList);
}

void TFrmPersonenlijst::FormHide()
{
    onthoudPlaats(this, NsProgrammaSettings::PersonsList);
}

void TFrmPersonenlijst::FormActivate()
{
    // Without a Database there is nothing to mark.
    if (Database)
        Database->personenlijstvensterActief = true;
}

void TFrmPersonenlijst::FormDeactivate()
{
    if (Database)
        Database->personenlijstvensterActief = false;
}
