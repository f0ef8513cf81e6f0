#include "nsStyle.h"
#include "settings/nsInstellingen.h"
#include <QtWidgets>
#include <cmath>

namespace
{
// The height of a line in the measure of the setting, as a multiple of the size of its letters.
constexpr double regelOpLetter = 1.2;

QPalette palet()
{
    QPalette p(Kleur::tekst, Kleur::venster);
    const std::pair<QPalette::ColorRole, QColor> rollen[] = {
        {QPalette::Window, Kleur::venster},
        {QPalette::WindowText, Kleur::tekst},
        {QPalette::Base, Kleur::paneel},
        {QPalette::AlternateBase, Kleur::kop},
        {QPalette::Text, Kleur::tekst},
        {QPalette::PlaceholderText, Kleur::uitTekst},
        {QPalette::Button, Kleur::balk},
        {QPalette::ButtonText, Kleur::tekst},
        {QPalette::BrightText, Kleur::fout},
        {QPalette::Highlight, Kleur::gekozen},
        {QPalette::HighlightedText, Kleur::tekst},
        {QPalette::Link, Kleur::accent},
        {QPalette::LinkVisited, Kleur::accentDonker},
        {QPalette::ToolTipBase, Kleur::paneel},
        {QPalette::ToolTipText, Kleur::tekst},
        {QPalette::Light, Kleur::paneel},
        {QPalette::Midlight, Kleur::kop},
        {QPalette::Mid, Kleur::lijn},
        {QPalette::Dark, Kleur::veldlijn},
        {QPalette::Shadow, Kleur::zachteTekst},
    };
    for (const auto& [rol, kleur] : rollen)
        p.setColor(rol, kleur);
    for (const auto rol : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText, QPalette::HighlightedText})
        p.setColor(QPalette::Disabled, rol, Kleur::uitTekst);
    return p;
}
} // namespace

int NsStyle::geefLettergrootte()
{
    const int grootte = PreferencesMain.FontSize;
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
    return qRound(lengte * geefSchaalfactor());
}
int NsStyle::rijhoogte()
{
    return geefLettergrootte() * 15 / 10 + 2;
}

QFont NsStyle::lettertype(double grootte)
{
    QFont font = QApplication::font();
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
    QApplication::setStyle(QStringLiteral("fusion"));
    QApplication::setPalette(palet());
    QApplication::setFont(lettertype(geefLettergrootte()));
    // What belongs to the screen rather than to a window has a size of its own.
    QFont schermfont = QApplication::font();
    schermfont.setPointSize(geefLettergrootte() * 9 / 10);
    for (const char* klasse : {"QMenuBar", "QMenu", "QTipLabel", "QMessageBox", "QDockWidget"})
        QApplication::setFont(schermfont, klasse);
}

void NsStyle::pasStijlToe(QObject* component)
{
    if (!component)
        return;
    const double grootte = lettertype(geefLettergrootte()).pointSizeF();
    for (QObject* kind : component->children()) {
        auto* control = qobject_cast<QWidget*>(kind);
        if (control && control->testAttribute(Qt::WA_SetFont) && control->font().pointSizeF() != grootte) {
            QFont font = control->font();
            font.setPointSizeF(grootte);
            control->setFont(font);
        }
        pasStijlToe(kind);
    }
}

void NsStyle::zetAfmetingen(QWidget* control, int links, int boven, int hoogte, int breedte)
{
    control->setGeometry(links, boven, breedte, hoogte);
}

void NsStyle::schaalComponenten(QObject* component, int ontwerpgrootte)
{
    if (!component)
        return;
    const double factor = ontwerpgrootte ? double(geefLettergrootte()) / ontwerpgrootte : 1.0;
    const auto groter = [factor](int lengte) {
        return lengte <= 0 || lengte >= QWIDGETSIZE_MAX ? lengte : int(std::ceil(lengte * factor));
    };
    for (QObject* kind : component->children()) {
        auto* control = qobject_cast<QWidget*>(kind);
        if (!control || control->isWindow()) {
            continue;
        }
        control->setMinimumSize(groter(control->minimumWidth()), groter(control->minimumHeight()));
        control->setMaximumSize(groter(control->maximumWidth()), groter(control->maximumHeight()));
        schaalComponenten(control, ontwerpgrootte);
    }
}
