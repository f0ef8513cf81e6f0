#include "dates/vensters/datumveld.h"
#include "dates/datuminvoer.h"
#include "platform/uitzondering.h"
#include <QLineEdit>

std::uint32_t leesDatumveld(QLineEdit* veld)
{
    try {
        return leesGetypteDatum(veld->text());
    } catch (const EConvertError&) {
        veld->setFocus();
        veld->selectAll();
        throw;
    }
}
