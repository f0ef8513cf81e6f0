/*
 * Turns the one font size of the settings into fonts, row heights and lengths, and puts these on
 * the program and its controls. The sizes start from geefLettergrootte, which reads the setting
 * anew at each call. Controls that exist already have to be told of another size: pasStijlToe
 * renews their fonts, and schaalComponenten their positions and limits, noting on each control the
 * size it was scaled to.
 */
#include "nsStyle.h"
#include "kwistelStijl.h"
#include "platform/vensters/componenten.h"
#include "platform/vensters/pictogram.h"
#include "services/instelling.h"
#include <QtWidgets>
#include <cmath>

namespace
{
// The height of a line in the measure of the setting, as a multiple of the size of its letters.
constexpr double regelOpLetter = 1.2;
} // namespace

int NsStyle::geefLettergrootte()
{
    const int grootte = Instellingen::lettergrootte ? int(*Instellingen::lettergrootte) : 0;
    return grootte > 0 ? grootte : 12; // nothing has been read yet
}

int NsStyle::geefLetterhoogte()
{
    return -geefLettergrootte();
}
double NsStyle::geefSchaalfactor()
{
    return geefLettergrootte() * 0.1;
}
int NsStyle::schaal(double lengte)
{
    // Rounded to the nearest whole number: at 12 the factor is 1.2, so 8 becomes 9.6 and then 10.
    return qRound(lengte * geefSchaalfactor());
}
int NsStyle::rijhoogte()
{
    return QFontMetrics(lettertype(geefLettergrootte())).height() + schaal(8);
}

QFont NsStyle::lettertype(double grootte)
{
    QFont font = QApplication::font();
    // The setting measures a line, a font its letters: 12 gives 12 / 1.2 = 10 points.
    font.setPointSizeF(grootte / regelOpLetter);
    return font;
}

QFont NsStyle::kopLettertype()
{
    QFont font = lettertype(geefLettergrootte());
    font.setBold(true);
    return font;
}

void NsStyle::pasUiterlijkToe()
{
    // The style comes first, since the palette is asked of it. The font is set before a copy of it
    // is made below.
    QApplication::setStyle(new KwistelStijl);
    QApplication::setPalette(QApplication::style()->standardPalette());
    QApplication::setFont(lettertype(geefLettergrootte()));
    QApplication::setWindowIcon(pictogram("kwistel"));
    // What belongs to the screen rather than to a window has a size of its own.
    QFont schermfont = QApplication::font();
    // Whole-number division drops the rest: 12 gives 10 points, 15 gives 13.
    schermfont.setPointSize(geefLettergrootte() * 9 / 10);
    for (const char* klasse : {"QMenuBar", "QMenu", "QTipLabel", "QMessageBox", "QDockWidget"})
        QApplication::setFont(schermfont, klasse);
}

void NsStyle::pasStijlToe(QObject* component)
{
    const double grootte = lettertype(geefLettergrootte()).pointSizeF();
    for (QObject* deel : componentenVan(component)) {
        auto* control = qobject_cast<QWidget*>(deel);
        if (!control || !control->testAttribute(Qt::WA_SetFont) || control->font().pointSizeF() == grootte)
            continue; // has the font of what it lies in
        QFont font = control->font();
        font.setPointSizeF(grootte);
        control->setFont(font);
    }
}

// Height comes before width here, the other way round than in setGeometry.
void NsStyle::zetAfmetingen(QWidget* control, int links, int boven, int hoogte, int breedte)
{
    control->setGeometry(links, boven, breedte, hoogte);
}

void NsStyle::schaalComponenten(QObject* component, int ontwerpgrootte)
{
    const int nu = geefLettergrootte();
    for (QObject* deel : componentenVan(component)) {
        auto* control = qobject_cast<QWidget*>(deel);
        if (!control || control->isWindow())
            continue;
        // A frame that scaled itself is not scaled again by the window around it.
        const QVariant eigen = control->property("_ontwerpgrootte");
        const int van = eigen.isValid() ? eigen.toInt() : ontwerpgrootte;
        // Nothing to do, or a size of 0, by which the next step can't divide.
        if (van == nu || van == 0)
            continue;
        // Rounds up: from 10 to 12, a length of 101 becomes 121.2 and then 122.
        const auto groter = [&](int lengte) { return int(std::ceil(lengte * (double(nu) / van))); };
        // QWIDGETSIZE_MAX stands for "no limit" and has to stay as it is.
        const auto grens = [&](int lengte) { return lengte < QWIDGETSIZE_MAX ? groter(lengte) : lengte; };
        control->setMinimumSize(grens(control->minimumWidth()), grens(control->minimumHeight()));
        control->setMaximumSize(grens(control->maximumWidth()), grens(control->maximumHeight()));
        // A parent is sure to exist: a widget without one is a window, and was passed over above.
        if (!control->parentWidget()->layout()) {
            const QRect plaats = control->geometry();
            zetAfmetingen(control, groter(plaats.left()), groter(plaats.top()), groter(plaats.height()),
                          groter(plaats.width()));
        }
        // The next call starts from here: after 10 to 12, a setting of 15 scales by 15 / 12.
        control->setProperty("_ontwerpgrootte", nu);
    }
}
