#pragma once
#include <QColor>
#include <QFont>
#include <QIcon>

class QWidget;

// The look of the program. One font size, chosen by the user, steers fonts, row heights and sizes everywhere; the
// colours of the interface have their names here and are used by these names.
namespace NsStyle
{
int geefLettergrootte(); // the setting, 8 to 15
int geefLetterhoogte();  // minus the setting: "as high as the setting says, whatever the typeface"
constexpr int geefKopLettergrootte()
{
    return 14;
} // of headings; scale it
double geefSchaalfactor(); // 1.2 at the default of 12

// A length that is drawn for font size 10, as it is now.
int schaal(double lengte);
// The program's typeface at a size in the measure of the setting.
QFont lettertype(double grootte);
QFont kopLettertype(); // of the body text, bold
int rijhoogte();       // of rows in lists and trees

// Font, palette and drawing style of the whole program; at start-up, before the first window.
void pasUiterlijkToe();

// Gives every control in a component the body font again; a control keeps its bold or italic.
void pasStijlToe(QObject* component);
// Scales what was drawn for another font size: positions and sizes outside a layout, fixed limits inside one.
void schaalComponenten(QObject* component, int ontwerpgrootte);
void zetAfmetingen(QWidget* control, int links, int boven, int hoogte, int breedte);
} // namespace NsStyle

// The colours of the interface. What the user can set has its colours in the settings.
namespace Kleur
{
inline const QColor venster(0xF4F4F2);   // behind the panels
inline const QColor balk(0xFBFBFA);      // tool bars
inline const QColor paneel(0xFFFFFF);    // panels, pages and lists
inline const QColor kop(0xF7F7F5);       // headings of panels and lists
inline const QColor veld(0xFFFDF6);      // where the user writes
inline const QColor lijn(0xDCDCD6);      // around and between panels
inline const QColor dunneLijn(0xE8E8E3); // between rows
inline const QColor veldlijn(0xCFCFC9);  // around fields and buttons
inline const QColor tekst(0x22282B);
inline const QColor zachteTekst(0x6B7276); // captions, years, what matters less
inline const QColor uitTekst(0xA3A8A8);    // what can't be used now
inline const QColor accent(0x2F7D66);
inline const QColor accentDonker(0x27695A);
inline const QColor gekozen(0xDCEBE6);    // the selected row
inline const QColor aangewezen(0xEDF3F0); // under the mouse
inline const QColor link(0x2F6EA5);
inline const QColor man(0x2F6EA5);
inline const QColor vrouw(0xB0346E);
inline const QColor fout(0xB3392F);
inline const QColor voortgang(0x06B025);
} // namespace Kleur
