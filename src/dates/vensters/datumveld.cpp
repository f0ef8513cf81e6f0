/*
 * Gives a field its help number as a property, and a line edit also a Veldwacht built on
 * leesGetypteDatum.
 */
#include "dates/vensters/datumveld.h"
#include "dates/datuminvoer.h"
#include "services/vensters/veldwacht.h"
#include <QLineEdit>

Veldwacht* maakDatumveld(QLineEdit* veld)
{
    zetDatumhulp(veld);
    return new Veldwacht(veld, leesGetypteDatum);
}

void zetDatumhulp(QWidget* veld)
{
    constexpr int helpDatums = 11420000;
    veld->setProperty("HelpContext", helpDatums);
}
