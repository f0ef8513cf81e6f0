/*
 * Writes the titles of the partner and children panels from the model of the current person, which
 * must exist by then.
 */
#include "app/vensters/sFrmPersoon.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "services/clsVertaler.h"
#include "ui_sFrmPersoon.h"

using namespace Qt::StringLiterals;

void TFrmPersoon::toonPersoon(bool)
{
    const ClsPersoonHoofdvenster& p = *huidigePersoon;
    // Three children give "Kinderen (3)"; with none the number is left out.
    const auto metAantal = [](const QString& text, int aantal) {
        return ClsVertaler::vertaal(text) + (aantal > 0 ? u" (%1)"_s.arg(aantal) : QString());
    };
    ui->PnlPartner->setTitle(p.partnerTekst());
    ui->PnlKinderen->setTitle(
        metAantal(p.persoon.kinderloosGet() ? u"Kinderloos"_s : u"Kinderen"_s, p.kinderen.aantal()));
}
