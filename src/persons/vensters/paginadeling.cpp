/*
 * Divides the page anew at each resize, so the fields keep their height and the note takes up the
 * difference. The setting is held by pointer and must outlive its use here.
 */
#include "paginadeling.h"
#include "services/vensters/nsStyle.h"
#include <QScrollArea>

void Paginadeling::onthoudIn(Instellingen::Getal& waar, int procent)
{
    procentBoven = procent;
    hoogte = &waar;
    connect(this, &QSplitter::splitterMoved, this, [this](int plaats) { *hoogte = plaats; });
}

void Paginadeling::deelIn()
{
    if (!hoogte || count() < 2 || widget(1)->isHidden())
        return;
    const int ruimte = height() - handleWidth();
    int velden = *hoogte;
    // Until the user chooses another height, all fields are in sight when some lines of the note are left.
    if (velden == hoogte->standaardwaarde()) {
        if (const auto* rol = qobject_cast<const QScrollArea*>(widget(0)))
            velden =
                std::min(std::max(velden, rol->widget()->minimumSizeHint().height()), ruimte - NsStyle::schaal(80));
        else
            velden = std::max(velden, ruimte * procentBoven / 100);
    }
    // With 600 to divide, a default of 200 and 70 percent, lists get 420 and the note 180. A size
    // of 0 would collapse a part.
    setSizes({std::max(1, velden), std::max(1, ruimte - velden)});
}

void Paginadeling::resizeEvent(QResizeEvent* gebeurtenis)
{
    QSplitter::resizeEvent(gebeurtenis);
    deelIn();
}
