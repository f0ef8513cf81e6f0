/*
 * Draws the program's controls in its own flat look, as a layer over Qt's Fusion style. Qt first
 * asks for measures, through pixelMetric, sizeFromContents and the two functions for rectangles,
 * and later has the control painted by drawPrimitive, drawControl or drawComplexControl, which
 * take their places from the same rectangles. A margin that is changed in the measuring must
 * therefore be changed in the placing too, or text gets cut off. The style keeps no state: what a
 * control looks like follows from the option that comes with each call, the colours of Kleur and
 * the lengths of NsStyle. What isn't handled here goes on to Fusion.
 */
#include "kwistelStijl.h"
#include "nsStyle.h"
#include "platform/vensters/pictogram.h"
#include <QtWidgets>

namespace
{
// In pixels, and not scaled with the font. A shape that lies inside another takes the inset off
// this radius, so that the two curves run parallel.
constexpr double hoek = 4; // of fields, buttons and panels
int tekstmarge()
{
    // sizeFromContents adds this to the width of combo and spin boxes, and subControlRect and
    // subElementRect move the text by it. They must go on using the same value.
    return NsStyle::schaal(2.5);
} // beside the text of a field

// The painter as it was, whatever is drawn meanwhile.
struct Penseel {
    // Needs a name where it is used: an unnamed one would restore the painter in the same
    // statement. The destructor makes it fit for functions that return halfway. A copy would
    // restore twice for one save.
    explicit Penseel(QPainter* p) : p(p)
    {
        p->save();
        p->setRenderHint(QPainter::Antialiasing);
    }
    ~Penseel() { p->restore(); }
    QPainter* p;
};

// A thin line around an area, exactly on the pixels.
void tekenVlak(QPainter* painter, const QRect& r, const QBrush& vulling, const QColor& lijn, double straal = hoek)
{
    // An invalid colour, QColor(), means no line; the callers use that for plain fills.
    const Penseel p(painter);
    painter->setBrush(vulling);
    painter->setPen(lijn.isValid() ? QPen(lijn, 1) : QPen(Qt::NoPen));
    // A pen of 1 lies half on either side of its path. Moved inwards by 0.5, the line around a
    // rectangle of 10 by 10 runs from 0.5 to 9.5 and fills whole pixels; without the shift it
    // would be smeared over two. A fill without a line needs the full area.
    const double half = lijn.isValid() ? 0.5 : 0;
    painter->drawRoundedRect(QRectF(r).adjusted(half, half, -half, -half), straal, straal);
}

// "v", "^", "<" or ">" as a thin line.
void tekenPijl(QPainter* painter, const QRect& r, Qt::ArrowType richting, const QColor& kleur)
{
    const Penseel p(painter);
    // Half the width of the arrow, which is half as high as it is wide. In a small rectangle it
    // shrinks along. The factor 1.0 makes the last value a double, because std::min wants one type
    // for its whole list.
    const double b = std::min({r.width() / 2.0, r.height() / 2.0, NsStyle::schaal(3.2) * 1.0});
    painter->translate(QRectF(r).center());
    // The points below form a "v" around the origin. A positive angle turns clockwise on the
    // screen, so 90 brings the tip from the bottom to the left.
    painter->rotate(richting == Qt::DownArrow   ? 0
                    : richting == Qt::UpArrow   ? 180
                    : richting == Qt::LeftArrow ? 90
                                                : -90);
    painter->setPen(QPen(kleur, 1.4, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter->drawPolyline(QPolygonF({{-b, -b / 2}, {0, b / 2}, {b, -b / 2}}));
}

void tekenVinkje(QPainter* painter, const QRect& r, const QColor& kleur)
{
    const Penseel p(painter);
    // All points are fractions of the width, so the rectangle has to be square. With a width of 16
    // the pen is 2 thick and the mark goes from (4.2, 8.3) through (6.9, 11.0) to (12, 5.3).
    const double m = r.width();
    painter->translate(r.topLeft());
    painter->setPen(QPen(kleur, m / 8, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter->drawPolyline(QPolygonF({{m * 0.26, m * 0.52}, {m * 0.43, m * 0.69}, {m * 0.75, m * 0.33}}));
}

QFont vet(QFont font)
{
    font.setBold(true);
    return font;
}

bool heeft(const QStyleOption* optie, QStyle::StateFlag vlag)
{
    return optie->state & vlag;
}
bool isBruikbaar(const QStyleOption* optie)
{
    return heeft(optie, QStyle::State_Enabled);
}
bool isAangewezen(const QStyleOption* optie)
{
    // The mouse can be over a control that is disabled. Asking for both keeps such a control from
    // lighting up, and heeftFocus does the same for the focus.
    return isBruikbaar(optie) && heeft(optie, QStyle::State_MouseOver);
}
bool heeftFocus(const QStyleOption* optie)
{
    return isBruikbaar(optie) && heeft(optie, QStyle::State_HasFocus);
}

QColor veldrand(const QStyleOption* optie)
{
    // The focus goes before the mouse, so a field in use keeps its accent line when the mouse
    // passes over it.
    return heeftFocus(optie) ? Kleur::accent : isAangewezen(optie) ? Kleur::veldlijn.darker(112) : Kleur::veldlijn;
}

// A field that can't be used, or only read, has the colour of its surroundings.
QBrush veldvulling(const QStyleOption* optie, bool alleenLezen = false)
{
    // The usable field takes its colour from the option's palette and not from Kleur, so a control
    // that was given a colour of its own keeps it until it is disabled or read-only.
    return isBruikbaar(optie) && !alleenLezen ? optie->palette.brush(QPalette::Base) : QBrush(Kleur::kop);
}

// There are three kinds, in this order: a flat button at rest, of which nothing is drawn, the
// default button in the accent colour, and all others. An option that is not a button option
// leaves knop null and is drawn as an ordinary button.
void tekenKnop(const QStyleOption* optie, QPainter* p)
{
    const auto* knop = qstyleoption_cast<const QStyleOptionButton*>(optie);
    // State_On is that of a button that stays down, so a switched-on button looks as if it is
    // being pressed.
    const bool ingedrukt = heeft(optie, QStyle::State_Sunken) || heeft(optie, QStyle::State_On);
    if (knop && knop->features & QStyleOptionButton::Flat && !ingedrukt && !isAangewezen(optie) && !heeftFocus(optie))
        return;
    // A disabled default button falls through to the ordinary look. The label in drawControl tests
    // the same two things before it turns white; if they differ, white text lands on a light
    // button.
    if (knop && knop->features & QStyleOptionButton::DefaultButton && isBruikbaar(optie)) {
        const QColor kleur = ingedrukt || isAangewezen(optie) ? Kleur::accentDonker : Kleur::accent;
        tekenVlak(p, optie->rect, kleur, kleur);
        // The usual sign of focus, a line in the accent colour, would not show on a button that is
        // already filled with it. Hence a light ring, two pixels inwards.
        if (heeftFocus(optie))
            tekenVlak(p, optie->rect.adjusted(2, 2, -2, -2), Qt::NoBrush, QColor(255, 255, 255, 170), hoek - 2);
        return;
    }
    // Pressed is tested before disabled, so a switched-on button still shows that it is on when it
    // can't be used.
    const QColor vulling = ingedrukt             ? Kleur::gekozen
                           : !isBruikbaar(optie) ? Kleur::kop
                           : isAangewezen(optie) ? Kleur::aangewezen
                                                 : optie->palette.color(QPalette::Button);
    tekenVlak(p, optie->rect, vulling, veldrand(optie));
}

void tekenWerkbalkknop(const QStyleOption* optie, QPainter* p)
{
    if (heeft(optie, QStyle::State_Sunken) || heeft(optie, QStyle::State_On))
        tekenVlak(p, optie->rect, Kleur::gekozen, QColor());
    else if (isAangewezen(optie))
        tekenVlak(p, optie->rect, Kleur::dunneLijn, QColor());
}

void tekenKeuzevak(const QStyleOption* optie, QPainter* p, bool rond)
{
    const QRect r = optie->rect;
    // Half the width makes a circle of the square. The other divisor gives a box of 16 a radius of
    // about 2.9.
    const double straal = r.width() / (rond ? 2.0 : 5.5);
    const bool aan = heeft(optie, QStyle::State_On), half = heeft(optie, QStyle::State_NoChange);
    if (!aan && !half) {
        tekenVlak(p, r, veldvulling(optie), veldrand(optie), straal);
        return;
    }
    // Checked and partly checked share this filled box; only the white sign on it differs. A
    // disabled one keeps its sign, on the colour of a field's line.
    const QColor kleur = isBruikbaar(optie) ? Kleur::accent : Kleur::veldlijn;
    tekenVlak(p, r, kleur, kleur, straal);
    // Whole numbers, rounded towards zero on both sides, keep the sign in the middle: with 16 the
    // dot is inset by 4 and is 8 wide, and the dash starts at 4 and is 8 wide and 2 high. The
    // radius of the dot is larger than the dot needs, but drawRoundedRect limits it to half the
    // side.
    const int m = r.width();
    if (rond)
        tekenVlak(p, r.adjusted(m * 3 / 10, m * 3 / 10, -m * 3 / 10, -m * 3 / 10), Qt::white, QColor(), straal);
    else if (half)
        tekenVlak(p, QRect(r.left() + m / 4, r.center().y(), m - m / 4 * 2, 2), Qt::white, QColor(), 1);
    else
        tekenVinkje(p, r, Qt::white);
}

// The frame of lists, texts and panels. The inside is the business of what lies in it.
void tekenRand(const QStyleOption* optie, QPainter* p, const QWidget* control)
{
    const auto* lijst = qobject_cast<const QAbstractScrollArea*>(control);
    // The frame is 2 wide by pixelMetric and the line takes 1, so a strip is left between the line
    // and the content. It gets the colour of the viewport, as if the content ran up to the line.
    const QBrush vulling =
        lijst ? lijst->viewport()->palette().brush(lijst->viewport()->backgroundRole()) : QBrush(Qt::NoBrush);
    // Asked by class name. A text editor gets the line of an input field, which also reacts to the
    // mouse; other scroll areas show only the focus, and a plain panel shows neither.
    const bool schrijfbaar = control && (control->inherits("QPlainTextEdit") || control->inherits("QTextEdit"));
    tekenVlak(p, optie->rect, vulling,
              schrijfbaar                  ? veldrand(optie)
              : lijst && heeftFocus(optie) ? Kleur::accent
                                           : Kleur::lijn);
}

void tekenTab(const QStyleOptionTab* tab, QPainter* p)
{
    const bool gekozen = heeft(tab, QStyle::State_Selected);
    // The other tabs have no shape of their own, so the chosen one is the only one that seems
    // attached to the page.
    if (!gekozen) {
        if (isAangewezen(tab))
            tekenVlak(p, tab->rect.adjusted(2, 4, -2, -4), Kleur::dunneLijn, QColor());
        return;
    }
    // Open towards the page: the bottom line falls outside.
    const Penseel behoud(p);
    // The shape is drawn 6 pixels longer than the tab on the side of the page, which is more than
    // its corner radius of 4. The clip cuts off both the line and the rounding there. Penseel
    // takes the clip away again.
    p->setClipRect(tab->rect);
    const bool onder = tab->shape == QTabBar::RoundedSouth || tab->shape == QTabBar::TriangularSouth;
    tekenVlak(p, onder ? tab->rect.adjusted(0, -6, 0, 0) : tab->rect.adjusted(0, 0, 0, 6), Kleur::paneel,
              heeftFocus(tab) ? Kleur::accent : Kleur::lijn);
}

void tekenKopvak(const QStyleOptionHeader* kop, QPainter* p)
{
    p->fillRect(kop->rect, isAangewezen(kop) && heeft(kop, QStyle::State_Raised) ? Kleur::dunneLijn : Kleur::kop);
    p->setPen(Kleur::lijn);
    if (kop->orientation == Qt::Horizontal) {
        p->drawLine(kop->rect.bottomLeft(), kop->rect.bottomRight());
        // The line between two columns stays 5 pixels clear of the top and the bottom. The last
        // column has no neighbour and goes without.
        if (kop->position != QStyleOptionHeader::End && kop->position != QStyleOptionHeader::OnlyOneSection)
            p->drawLine(kop->rect.right(), kop->rect.top() + 5, kop->rect.right(), kop->rect.bottom() - 5);
    } else {
        p->drawLine(kop->rect.topRight(), kop->rect.bottomRight());
    }
}

bool heeftEigenKleuren(const QWidget* control)
{
    // Qt sets this attribute on a widget that was given a palette itself. Colours that it merely
    // inherits from its parent don't count.
    return control && control->testAttribute(Qt::WA_SetPalette);
}

// A bar with colours of its own shows how far it is in the one for what is selected.
void tekenVoortgang(const QStyleOptionProgressBar* balk, bool eigenKleuren, QPainter* p)
{
    // In 64 bits, because the difference between two ints can be too large for an int.
    const qint64 stappen = qint64(balk->maximum) - balk->minimum;
    QRect r = balk->rect.adjusted(1, 1, -1, -1);
    // The progress is held between the ends, so a value below the minimum, as a bar has before it
    // starts, gives no width. In a bar from 0 to 200 with progress 50, an area 100 wide is filled
    // for 25. With equal ends there is nothing to divide by, and the bar is filled completely.
    if (stappen > 0)
        r.setWidth(int(r.width() * std::clamp<qint64>(qint64(balk->progress) - balk->minimum, 0, stappen) / stappen));
    if (r.width() > 0)
        tekenVlak(p, r, eigenKleuren ? balk->palette.highlight() : QBrush(Kleur::voortgang), QColor(),
                  std::min(hoek - 1, r.width() / 2.0));
}

// An item of the menu bar stands out, in bold, while its action has the colours "achtergrond" and "tekstkleur".
bool tekenOpvallendeMenukop(QPainter* p, const QStyleOptionMenuItem* regel, const QMenuBar* balk)
{
    // The option carries no action, so it is looked up by the middle of the item. When false comes
    // back nothing has been drawn, and the caller goes on with the ordinary item.
    const QAction* actie = balk ? balk->actionAt(regel->rect.center()) : nullptr;
    if (!actie || !actie->property("achtergrond").isValid())
        return false;
    tekenVlak(p, regel->rect.adjusted(1, 2, -1, -2), actie->property("achtergrond").value<QColor>(), QColor());
    p->save();
    p->setFont(NsStyle::kopLettertype());
    p->setPen(actie->property("tekstkleur").value<QColor>());
    // The item was measured in the font of the bar, and this one can be wider. So the text may run
    // past the rectangle.
    p->drawText(regel->rect, Qt::AlignCenter | Qt::TextDontClip, regel->text);
    p->restore();
    return true;
}
} // namespace

KwistelStijl::KwistelStijl() : QProxyStyle(QStringLiteral("fusion")) {}

void KwistelStijl::polish(QWidget* control)
{
    QProxyStyle::polish(control);
    // With this attribute Qt repaints a widget when the mouse enters or leaves it. Without it the
    // colours for a control under the mouse would come or go only at some other repaint.
    if (qobject_cast<QAbstractButton*>(control) || qobject_cast<QComboBox*>(control) ||
        qobject_cast<QAbstractSpinBox*>(control) || qobject_cast<QLineEdit*>(control) ||
        qobject_cast<QTabBar*>(control) || qobject_cast<QScrollBar*>(control) || qobject_cast<QSlider*>(control) ||
        qobject_cast<QHeaderView*>(control))
        control->setAttribute(Qt::WA_Hover);
    if (qobject_cast<QHeaderView*>(control)) {
        control->setFont(vet(control->font()));
    }
}

QPalette KwistelStijl::standardPalette() const
{
    // The constructor fills all roles with colours derived from these two; the list then replaces
    // those that the program sets itself.
    QPalette p(Kleur::tekst, Kleur::venster);
    const std::pair<QPalette::ColorRole, QColor> rollen[] = {
        {QPalette::Window, Kleur::venster},
        {QPalette::WindowText, Kleur::tekst},
        {QPalette::Base, Kleur::paneel},
        {QPalette::AlternateBase, Kleur::kop},
        {QPalette::Text, Kleur::tekst},
        {QPalette::PlaceholderText, Kleur::zachteTekst},
        {QPalette::Button, Kleur::balk},
        {QPalette::ButtonText, Kleur::tekst},
        {QPalette::BrightText, Kleur::fout},
        {QPalette::Highlight, Kleur::gekozen},
        {QPalette::HighlightedText, Kleur::tekst},
        {QPalette::Link, Kleur::link},
        {QPalette::LinkVisited, Kleur::link},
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
    // This has to follow the loop: setColor without a group writes the active, inactive and
    // disabled colours alike, and would wipe out these.
    for (const auto rol : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText, QPalette::HighlightedText})
        p.setColor(QPalette::Disabled, rol, Kleur::uitTekst);
    return p;
}

// The toolkit's own dialogs get icons of the same family.
QIcon KwistelStijl::standardIcon(StandardPixmap beeld, const QStyleOption* optie, const QWidget* control) const
{
    const auto pijl = [](Qt::ArrowType richting) {
        // The arrow is drawn in a space of 16 by 16 on twice as many pixels, which leaves enough
        // of them for a larger icon or a dense screen. A new pixmap has undefined content, hence
        // the fill.
        QPixmap vlak(32, 32);
        vlak.fill(Qt::transparent);
        QPainter p(&vlak);
        p.scale(2, 2);
        tekenPijl(&p, QRect(0, 0, 16, 16), richting, Kleur::zachteTekst);
        return QIcon(vlak);
    };
    switch (beeld) {
    case SP_ArrowLeft:
    case SP_ArrowBack:
        return pijl(Qt::LeftArrow);
    case SP_ArrowRight:
    case SP_ArrowForward:
    case SP_ToolBarHorizontalExtensionButton: // the toolkit's own is a picture, and reading one costs start-up time
        return pijl(Qt::RightArrow);
    case SP_ArrowUp:
    case SP_FileDialogToParent:
        return pijl(Qt::UpArrow);
    case SP_ArrowDown:
    case SP_ToolBarVerticalExtensionButton:
        return pijl(Qt::DownArrow);
    case SP_LineEditClearButton: // likewise
        return pictogram("wissen");
    case SP_DirIcon:
    case SP_DirClosedIcon:
    case SP_DirOpenIcon:
        return pictogram("map");
    case SP_FileIcon:
        return pictogram("bestand");
    case SP_MessageBoxCritical:
    case SP_MessageBoxWarning:
        return pictogram("fout");
    case SP_MessageBoxInformation:
        return pictogram("informatie");
    case SP_MessageBoxQuestion:
        return pictogram("vraag");
    default:
        return QProxyStyle::standardIcon(beeld, optie, control);
    }
}

// Distances that have to grow with the font go through NsStyle::schaal; thin lines and overlaps
// stay in pixels. Layouts made in Designer take their margins and spacing from here.
int KwistelStijl::pixelMetric(PixelMetric maat, const QStyleOption* optie, const QWidget* control) const
{
    switch (maat) {
    case PM_LayoutLeftMargin:
    case PM_LayoutRightMargin:
    case PM_LayoutTopMargin:
    case PM_LayoutBottomMargin:
        return NsStyle::schaal(8);
    case PM_LayoutHorizontalSpacing:
    case PM_LayoutVerticalSpacing:
        return NsStyle::schaal(5);
    case PM_DefaultFrameWidth:
        // The drop-down list of a combo box lies in a class that is private to Qt, so it can only
        // be recognised by its name.
        return control && control->inherits("QComboBoxPrivateContainer") ? 1 : 2;
    case PM_IndicatorWidth:
    case PM_IndicatorHeight:
    case PM_ExclusiveIndicatorWidth:
    case PM_ExclusiveIndicatorHeight:
        // Width and height must stay equal: tekenKeuzevak derives the circle, the dot and the
        // check mark from the width alone.
        return NsStyle::schaal(12);
    case PM_CheckBoxLabelSpacing:
    case PM_RadioButtonLabelSpacing:
        return NsStyle::schaal(5);
    case PM_ScrollBarExtent:
        return NsStyle::schaal(9);
    case PM_ScrollBarSliderMin:
        return NsStyle::schaal(22);
    case PM_ScrollView_ScrollBarSpacing:
        return 0;
    case PM_SliderThickness:
    case PM_SliderLength:
        // The same value for both makes the handle a square, in which tekenSchuif centres its
        // round knob.
        return NsStyle::schaal(13.4);
    case PM_SplitterWidth:
        return NsStyle::schaal(5);
    case PM_SmallIconSize:
    case PM_ButtonIconSize:
    case PM_ListViewIconSize:
        return NsStyle::schaal(13.4);
    case PM_ToolBarIconSize:
        return NsStyle::schaal(16.7);
    case PM_ButtonShiftHorizontal:
    case PM_ButtonShiftVertical:
        // The label stays in place when a button is pressed; the change of colour shows it.
        return 0;
    case PM_TabBarTabHSpace:
        return NsStyle::schaal(14);
    case PM_TabBarTabVSpace:
        return NsStyle::schaal(10);
    case PM_TabBarTabShiftVertical:
        return 0;
    case PM_TabBarTabOverlap:
    case PM_TabBarBaseOverlap:
        // Neighbouring tabs share one line instead of showing two. The overlap with the base lets
        // the chosen tab, whose side towards the page is open, cover the line of the page.
        return 1;
    case PM_HeaderMargin:
        return NsStyle::schaal(5);
    case PM_MenuPanelWidth:
        return 1;
    case PM_MenuHMargin:
    case PM_MenuVMargin:
        return 3;
    default:
        return QProxyStyle::pixelMetric(maat, optie, control);
    }
}

int KwistelStijl::styleHint(StyleHint vraag, const QStyleOption* optie, const QWidget* control,
                            QStyleHintReturn* uitvoerig) const
{
    switch (vraag) {
    case SH_DialogButtonBox_ButtonsHaveIcons:
    case SH_EtchDisabledText:
    case SH_ItemView_ShowDecorationSelected:
    case SH_ComboBox_Popup: // a list below the field, not a menu over it
    case SH_UnderlineShortcut:
        // One answer for five questions: yes for marking the whole row of a list and for
        // underlined shortcuts, no for icons in dialog buttons, etched text and a combo box that
        // opens as a menu.
        return vraag == SH_ItemView_ShowDecorationSelected || vraag == SH_UnderlineShortcut;
    case SH_TabBar_ElideMode:
        // A tab doesn't shorten its text to dots. sizeFromContents and subElementRect see to the
        // room for it.
        return Qt::ElideNone;
    default:
        return QProxyStyle::styleHint(vraag, optie, control, uitvoerig);
    }
}

QSize KwistelStijl::sizeFromContents(ContentsType soort, const QStyleOption* optie, const QSize& inhoud,
                                     const QWidget* control) const
{
    // Fusion's size is the starting point. Most cases only enlarge it, but the height of buttons
    // and input fields is worked out anew from the content, so that they line up when they stand
    // in a row.
    QSize maat = QProxyStyle::sizeFromContents(soort, optie, inhoud, control);
    const int hoogte = NsStyle::schaal(21.7); // 26 at the default size
    switch (soort) {
    case CT_PushButton:
        // A button with text gets extra room and a least width, so that short words such as "OK"
        // don't make narrow buttons. One with only an icon keeps Fusion's width.
        if (const auto* knop = qstyleoption_cast<const QStyleOptionButton*>(optie); knop && !knop->text.isEmpty())
            maat.setWidth(std::max(maat.width() + NsStyle::schaal(8), NsStyle::schaal(68)));
        maat.setHeight(std::max(inhoud.height() + NsStyle::schaal(6), hoogte));
        break;
    case CT_ComboBox:
    case CT_SpinBox:
        // The same amount by which subControlRect moves the edit field to the right. Without it
        // the longest choice would lose its end.
        maat.rwidth() += tekstmarge();
        [[fallthrough]];
    case CT_LineEdit:
        maat.setHeight(std::max(inhoud.height() + 4, hoogte));
        break;
    case CT_TabBarTab: // room for the bold text of the chosen tab
        if (const auto* tab = qstyleoption_cast<const QStyleOptionTab*>(optie)) {
            // The tab was measured in its ordinary font. Adding the difference for each tab,
            // chosen or not, keeps the others from shifting when the choice changes: a text of 40
            // that is 44 in bold gets 4 more.
            const QFont gewoon = control ? control->font() : QApplication::font();
            maat.rwidth() += QFontMetrics(vet(gewoon)).horizontalAdvance(tab->text) -
                             QFontMetrics(gewoon).horizontalAdvance(tab->text);
        }
        break;
    case CT_MenuItem:
        // A separator is left out, or it would become as high as an item.
        if (const auto* regel = qstyleoption_cast<const QStyleOptionMenuItem*>(optie);
            regel && regel->menuItemType != QStyleOptionMenuItem::Separator)
            maat.setHeight(std::max(maat.height(), NsStyle::schaal(19)));
        break;
    case CT_MenuBarItem:
        maat += QSize(NsStyle::schaal(4), NsStyle::schaal(5));
        break;
    case CT_ItemViewItem:
        maat.setHeight(std::max(maat.height(), NsStyle::rijhoogte()));
        break;
    case CT_HeaderSection:
        maat.setHeight(std::max(maat.height(), NsStyle::schaal(20)));
        break;
    default:
        break;
    }
    return maat;
}

QRect KwistelStijl::subElementRect(SubElement deel, const QStyleOption* optie, const QWidget* control) const
{
    const QRect r = QProxyStyle::subElementRect(deel, optie, control);
    const auto* rand = qstyleoption_cast<const QStyleOptionFrame*>(optie);
    // Only for a field with a frame. The one inside a combo or spin box has none, and its place
    // was already moved by subControlRect; here it would get the margin twice.
    if (deel == SE_LineEditContents && rand && rand->lineWidth > 0)
        return r.adjusted(tekstmarge(), 0, -tekstmarge(), 0);
    // pixelMetric gives a tab 14 units of spare width, and this lets the text use 10 of them when
    // it has to.
    if (deel == SE_TabBarTabText) // tabs that are short of room come closer together before they lose a letter
        return r.adjusted(-NsStyle::schaal(5), 0, NsStyle::schaal(5), 0);
    return r;
}

QRect KwistelStijl::subControlRect(ComplexControl soort, const QStyleOptionComplex* optie, SubControl deel,
                                   const QWidget* control) const
{
    const QRect r = optie->rect;
    // QScrollBar uses these rectangles for clicks and dragging as well as for drawing, so what the
    // user sees is also what he takes hold of.
    if (soort == CC_ScrollBar) { // no buttons at the ends
        const auto* balk = qstyleoption_cast<const QStyleOptionSlider*>(optie);
        if (!balk)
            return {};
        const bool liggend = balk->orientation == Qt::Horizontal;
        const int lengte = liggend ? r.width() : r.height();
        const qint64 bereik = qint64(balk->maximum) - balk->minimum;
        // When there is nothing to scroll, the slider fills the whole bar.
        int greep = lengte;
        // The slider is to the bar as one page is to the whole content: with a range of 300, a
        // page of 100 and a length of 200 it becomes 50. It doesn't get shorter than the least
        // length, unless the bar itself is; taking the smaller of the two keeps the limits of
        // std::clamp in order, which it requires.
        if (bereik > 0)
            greep =
                int(std::clamp<qint64>(qint64(balk->pageStep) * lengte / (bereik + balk->pageStep),
                                       std::min(lengte, pixelMetric(PM_ScrollBarSliderMin, optie, control)), lengte));
        // The slider travels over the length that it leaves free. In the same example that is 150,
        // so position 150 of 300 puts it at 75, and it ends at 125.
        const int begin = sliderPositionFromValue(balk->minimum, balk->maximum, balk->sliderPosition, lengte - greep,
                                                  balk->upsideDown);
        const auto stuk = [&](int van, int tot) {
            return liggend ? QRect(r.left() + van, r.top(), tot - van, r.height())
                           : QRect(r.left(), r.top() + van, r.width(), tot - van);
        };
        // The part before the slider, the slider and the part after it join without a gap or
        // overlap, so each point of the bar belongs to one of them.
        switch (deel) {
        case SC_ScrollBarGroove:
            return r;
        case SC_ScrollBarSlider:
            return stuk(begin, begin + greep);
        case SC_ScrollBarSubPage:
            return stuk(0, begin);
        case SC_ScrollBarAddPage:
            return stuk(begin + greep, lengte);
        default:
            return {};
        }
    }
    if (soort == CC_GroupBox) {
        const auto* groep = qstyleoption_cast<const QStyleOptionGroupBox*>(optie);
        if (!groep)
            return {};
        // A group without a title still has a header when it can be switched on and off, for the
        // check box stands in it. Without either, the header and thus the label have height 0, by
        // which tekenGroep knows to leave it out.
        const bool metKop = !groep->text.isEmpty() || groep->subControls & SC_GroupBoxCheckBox;
        const int kop = metKop ? NsStyle::schaal(22) : 0, marge = NsStyle::schaal(7);
        const int vak = groep->subControls & SC_GroupBoxCheckBox ? pixelMetric(PM_IndicatorWidth, optie, control) : 0;
        switch (deel) {
        case SC_GroupBoxFrame:
            return r;
        case SC_GroupBoxContents:
            // One pixel on each side is kept for the line of the frame, and the header comes off
            // the top.
            return r.adjusted(1, 1 + kop, -1, -1);
        case SC_GroupBoxCheckBox:
            // Centred in the height of the header: with a header of 26 and a box of 14 it starts 6
            // below the top.
            return {r.left() + marge, r.top() + (kop - vak) / 2, vak, vak};
        case SC_GroupBoxLabel:
            return {r.left() + marge + (vak ? vak + marge / 2 : 0), r.top(), r.width() - 2 * marge - vak, kop};
        default:
            return {};
        }
    }
    const QRect uit = QProxyStyle::subControlRect(soort, optie, deel, control);
    // Only the left side moves. On the right the arrow already separates the text from the edge.
    if ((soort == CC_ComboBox && deel == SC_ComboBoxEditField) || (soort == CC_SpinBox && deel == SC_SpinBoxEditField))
        return uit.adjusted(tekstmarge(), 0, 0, 0);
    return uit;
}

void KwistelStijl::drawPrimitive(PrimitiveElement deel, const QStyleOption* optie, QPainter* p,
                                 const QWidget* control) const
{
    switch (deel) {
    case PE_PanelButtonCommand:
        return tekenKnop(optie, p);
    case PE_PanelButtonTool:
        return tekenWerkbalkknop(optie, p);
    case PE_PanelLineEdit: {
        const auto* rand = qstyleoption_cast<const QStyleOptionFrame*>(optie);
        if (!rand || rand->lineWidth <= 0) // inside a combo box or spin box, which draws the field
            return;
        return tekenVlak(p, optie->rect, veldvulling(optie, heeft(optie, State_ReadOnly)), veldrand(optie));
    }
    case PE_FrameFocusRect: // the line around any other control, or its row, tells where the focus is
        // A list with a frame is passed over here, because tekenRand already gives that frame the
        // accent colour. Without a frame, the line around the row is the only sign of focus.
        if (qobject_cast<const QToolButton*>(control)) // which has no line of its own
            tekenVlak(p, control->rect(), Qt::NoBrush, Kleur::accent);
        else if (const auto* lijst = qobject_cast<const QAbstractItemView*>(control); lijst && !lijst->frameWidth())
            tekenVlak(p, optie->rect, Qt::NoBrush, Kleur::accent);
        return;
    // Drawing nothing is deliberate for these: the line of an input field, for one, is drawn
    // together with its fill under PE_PanelLineEdit.
    case PE_FrameLineEdit:
    case PE_FrameStatusBarItem:
    case PE_FrameTabBarBase:
        return;
    case PE_Frame:
        return tekenRand(optie, p, control);
    case PE_PanelScrollAreaCorner:
        return p->fillRect(optie->rect, Kleur::kop);
    case PE_FrameMenu:
        return tekenVlak(p, optie->rect, Qt::NoBrush, Kleur::veldlijn, 0);
    case PE_PanelMenu:
        return p->fillRect(optie->rect, Kleur::paneel);
    case PE_PanelTipLabel:
        return tekenVlak(p, optie->rect, Kleur::paneel, Kleur::veldlijn, 0);
    case PE_FrameTabWidget:
        return tekenVlak(p, optie->rect, Kleur::paneel, Kleur::lijn);
    case PE_FrameGroupBox:
        return tekenVlak(p, optie->rect, Kleur::paneel, Kleur::lijn);
    case PE_PanelStatusBar:
        p->setPen(Kleur::lijn);
        return p->drawLine(optie->rect.topLeft(), optie->rect.topRight());
    case PE_IndicatorCheckBox:
    case PE_IndicatorItemViewItemCheck:
        return tekenKeuzevak(optie, p, false);
    case PE_IndicatorRadioButton:
        return tekenKeuzevak(optie, p, true);
    case PE_IndicatorArrowDown:
        return tekenPijl(p, optie->rect, Qt::DownArrow, optie->palette.color(QPalette::ButtonText));
    case PE_IndicatorArrowUp:
        return tekenPijl(p, optie->rect, Qt::UpArrow, optie->palette.color(QPalette::ButtonText));
    case PE_IndicatorArrowLeft:
        return tekenPijl(p, optie->rect, Qt::LeftArrow, optie->palette.color(QPalette::ButtonText));
    case PE_IndicatorArrowRight:
        return tekenPijl(p, optie->rect, Qt::RightArrow, optie->palette.color(QPalette::ButtonText));
    case PE_IndicatorHeaderArrow:
        if (const auto* kop = qstyleoption_cast<const QStyleOptionHeader*>(optie))
            tekenPijl(p, kop->rect, kop->sortIndicator == QStyleOptionHeader::SortUp ? Qt::UpArrow : Qt::DownArrow,
                      Kleur::zachteTekst);
        return;
    case PE_IndicatorBranch:
        // Only a row with something below it gets an arrow. The lines that connect the rows of a
        // tree are not drawn.
        if (heeft(optie, State_Children))
            tekenPijl(p, optie->rect, heeft(optie, State_Open) ? Qt::DownArrow : Qt::RightArrow, Kleur::zachteTekst);
        return;
    case PE_IndicatorToolBarHandle: // looks like a line between groups of buttons
        // A toolbar whose x is less than its own height stands at the left edge: one of 30 high at
        // x = 0 gets no line, one that starts at 200 does.
        if (control && control->x() < control->height())
            return; // nothing stands before it
        [[fallthrough]];
    case PE_IndicatorToolBarSeparator: {
        p->setPen(Kleur::lijn);
        const QRect r = optie->rect;
        // The state tells how the bar lies, and the line stands across it: upright in a horizontal
        // bar.
        if (heeft(optie, State_Horizontal))
            return p->drawLine(r.center().x(), r.top() + 4, r.center().x(), r.bottom() - 4);
        return p->drawLine(r.left() + 4, r.center().y(), r.right() - 4, r.center().y());
    }
    default:
        QProxyStyle::drawPrimitive(deel, optie, p, control);
    }
}

void KwistelStijl::drawControl(ControlElement deel, const QStyleOption* optie, QPainter* p,
                               const QWidget* control) const
{
    // A case that ends with break, for instance because the option is of another type than
    // expected, comes out at Fusion's drawing at the bottom. One that returns has done all the
    // work.
    switch (deel) {
    case CE_PushButtonLabel:
        if (const auto* knop = qstyleoption_cast<const QStyleOptionButton*>(optie);
            knop && knop->features & QStyleOptionButton::DefaultButton && isBruikbaar(knop)) {
            // The option belongs to the caller and is const, so the colour is changed in a copy.
            // The same goes for the header and the menu item below.
            QStyleOptionButton wit = *knop;
            wit.palette.setColor(QPalette::ButtonText, Qt::white);
            return QProxyStyle::drawControl(deel, &wit, p, control);
        }
        break;
    case CE_CheckBoxLabel:
    case CE_RadioButtonLabel: { // the text tells of the focus; the box alone is too little
        QProxyStyle::drawControl(deel, optie, p, control);
        // Shown only when the focus is being moved by keyboard; after a mouse click the user knows
        // where he is.
        if (heeftFocus(optie) && heeft(optie, State_KeyboardFocusChange)) {
            p->setPen(Kleur::accent);
            p->drawLine(optie->rect.bottomLeft(), optie->rect.bottomRight());
        }
        return;
    }
    case CE_TabBarTabShape:
        if (const auto* tab = qstyleoption_cast<const QStyleOptionTab*>(optie))
            return tekenTab(tab, p);
        break;
    case CE_TabBarTabLabel:
        if (heeft(optie, State_Selected)) {
            // Fusion draws the text with the font of the painter. The room for the bold letters
            // was reserved in sizeFromContents, and the old font returns when this object goes.
            const Penseel behoud(p);
            p->setFont(vet(p->font()));
            return QProxyStyle::drawControl(deel, optie, p, control);
        }
        break;
    case CE_HeaderSection:
    case CE_HeaderEmptyArea:
        if (const auto* kop = qstyleoption_cast<const QStyleOptionHeader*>(optie))
            return tekenKopvak(kop, p);
        // An area without a header option gets the same ground and bottom line, so that the header
        // runs on past the last column.
        p->fillRect(optie->rect, Kleur::kop);
        p->setPen(Kleur::lijn);
        return p->drawLine(optie->rect.bottomLeft(), optie->rect.bottomRight());
    case CE_HeaderLabel:
        if (const auto* kop = qstyleoption_cast<const QStyleOptionHeader*>(optie)) {
            QStyleOptionHeader zacht = *kop;
            zacht.palette.setColor(QPalette::ButtonText, Kleur::zachteTekst);
            return QProxyStyle::drawControl(deel, &zacht, p, control);
        }
        break;
    case CE_ProgressBarGroove:
        return tekenVlak(p, optie->rect, heeftEigenKleuren(control) ? optie->palette.base() : QBrush(Kleur::kop),
                         Kleur::veldlijn);
    case CE_ProgressBarContents:
        if (const auto* balk = qstyleoption_cast<const QStyleOptionProgressBar*>(optie))
            return tekenVoortgang(balk, heeftEigenKleuren(control), p);
        break;
    case CE_Splitter: { // a short grip in the middle shows that it can be dragged
        // A horizontal splitter has its parts side by side, so the grip stands upright: 3 wide and
        // 36 high.
        const QSize maat = heeft(optie, State_Horizontal) ? QSize(3, 36) : QSize(36, 3);
        return tekenVlak(p, alignedRect(Qt::LeftToRight, Qt::AlignCenter, maat, optie->rect),
                         isAangewezen(optie) ? Kleur::accent : Kleur::veldlijn, QColor(), 1.5);
    }
    case CE_ToolBar:
        p->fillRect(optie->rect, Kleur::balk);
        return;
    case CE_MenuBarEmptyArea:
        return p->fillRect(optie->rect, Kleur::venster);
    case CE_MenuBarItem:
        if (const auto* regel = qstyleoption_cast<const QStyleOptionMenuItem*>(optie)) {
            // The ground comes first, since both the striking item and the chosen one are drawn
            // slightly smaller than the item, and would otherwise leave old pixels around them.
            p->fillRect(regel->rect, Kleur::venster);
            if (tekenOpvallendeMenukop(p, regel, qobject_cast<const QMenuBar*>(control)))
                return;
            if (isBruikbaar(regel) && heeft(regel, State_Selected))
                tekenVlak(p, regel->rect.adjusted(1, 2, -1, -2), Kleur::gekozen, QColor());
            return drawItemText(p, regel->rect, Qt::AlignCenter | Qt::TextShowMnemonic, regel->palette,
                                isBruikbaar(regel), regel->text, QPalette::WindowText);
        }
        break;
    case CE_MenuItem:
        if (const auto* regel = qstyleoption_cast<const QStyleOptionMenuItem*>(optie)) {
            QStyleOptionMenuItem vlak = *regel; // without the line around the chosen one
            if (heeft(regel, State_Selected) && isBruikbaar(regel))
                p->fillRect(regel->rect, Kleur::gekozen);
            // The fill has been drawn by now. With the state still on, Fusion would put its own
            // marking over it.
            vlak.state &= ~State_Selected;
            return QProxyStyle::drawControl(deel, &vlak, p, control);
        }
        break;
    case CE_ShapedFrame:
        if (const auto* rand = qstyleoption_cast<const QStyleOptionFrame*>(optie)) {
            if (rand->frameShape == QFrame::HLine || rand->frameShape == QFrame::VLine) {
                // A separator is drawn through the middle of its widget, whatever size the layout
                // gave it.
                const QPoint m = rand->rect.center();
                p->setPen(Kleur::lijn);
                return rand->frameShape == QFrame::HLine
                           ? p->drawLine(rand->rect.left(), m.y(), rand->rect.right(), m.y())
                           : p->drawLine(m.x(), rand->rect.top(), m.x(), rand->rect.bottom());
            }
            if (rand->frameShape == QFrame::Box || rand->frameShape == QFrame::Panel)
                return tekenRand(optie, p, control);
        }
        break;
    default:
        break;
    }
    QProxyStyle::drawControl(deel, optie, p, control);
}

void KwistelStijl::tekenSchuif(const QStyleOptionSlider* schuif, QPainter* p, const QWidget* control) const
{
    // subControlRect has no case for sliders, so these are Fusion's own places. Only the shapes in
    // them differ.
    const QRect baan = subControlRect(CC_Slider, schuif, SC_SliderGroove, control);
    const QRect greep = subControlRect(CC_Slider, schuif, SC_SliderHandle, control);
    const bool liggend = schuif->orientation == Qt::Horizontal;
    tekenVlak(p,
              liggend ? QRect(baan.left(), baan.center().y() - 1, baan.width(), 3)
                      : QRect(baan.center().x() - 1, baan.top(), 3, baan.height()),
              Kleur::veldlijn, QColor(), 1.5);
    // Five less than the handle: one of 16 gives a knob of 11, so a margin stays around it within
    // the part that can be dragged.
    const int m = std::min(greep.width(), greep.height()) - 5;
    QRect knop(0, 0, m, m);
    knop.moveCenter(greep.center());
    if (schuif->tickPosition != QSlider::NoTicks) {
        QStyleOptionSlider streepjes = *schuif;
        // Fusion is asked for the tick marks alone, or it would draw its own groove and handle
        // too. They come before the knob, which then lies on top of them.
        streepjes.subControls = SC_SliderTickmarks;
        QProxyStyle::drawComplexControl(CC_Slider, &streepjes, p, control);
    }
    tekenVlak(p, knop, heeftFocus(schuif) ? Kleur::accent : Kleur::paneel,
              isBruikbaar(schuif) ? Kleur::accent : Kleur::veldlijn, m / 2.0);
}

void KwistelStijl::tekenGroep(const QStyleOptionGroupBox* groep, QPainter* p, const QWidget* control) const
{
    if (!(groep->features & QStyleOptionFrame::Flat))
        tekenVlak(p, groep->rect, Kleur::paneel, Kleur::lijn);
    const QRect naam = subControlRect(CC_GroupBox, groep, SC_GroupBoxLabel, control);
    if (naam.height() > 0) {
        // Inside the line of the frame: one pixel in from the left, the top and the right.
        const QRect kop(groep->rect.left() + 1, groep->rect.top() + 1, groep->rect.width() - 2, naam.height() - 1);
        const Penseel behoud(p);
        p->setClipRect(kop);
        // The shape is 8 longer than the header and the clip cuts that off, so only the upper
        // corners are round. Their radius is one less than that of the frame, because they lie one
        // pixel inside it.
        tekenVlak(p, kop.adjusted(0, 0, 0, 8), Kleur::kop, QColor(), hoek - 1);
        p->setPen(Kleur::dunneLijn);
        p->drawLine(kop.bottomLeft(), kop.bottomRight());
        // Before the text is shortened below: fontMetrics measures with the font of the painter at
        // that moment, and the bold letters are the ones that have to fit.
        p->setFont(vet(p->font()));
        QPalette palet = groep->palette;
        // The dynamic property "kopkleur" gives one group a title in its own colour. A control
        // without it yields an invalid colour, and the palette stays as it was.
        if (const QColor eigen = control ? control->property("kopkleur").value<QColor>() : QColor(); eigen.isValid())
            palet.setColor(QPalette::WindowText, eigen);
        drawItemText(p, naam, Qt::AlignVCenter | Qt::AlignLeft | Qt::TextShowMnemonic, palet, isBruikbaar(groep),
                     p->fontMetrics().elidedText(groep->text, Qt::ElideRight, naam.width()), QPalette::WindowText);
    }
    if (groep->subControls & SC_GroupBoxCheckBox) {
        QStyleOptionButton vak;
        // Copies only the general part, such as state and palette. That is enough, since
        // tekenKeuzevak reads nothing else but the rectangle, which is set next.
        vak.QStyleOption::operator=(*groep);
        vak.rect = subControlRect(CC_GroupBox, groep, SC_GroupBoxCheckBox, control);
        tekenKeuzevak(&vak, p, false);
    }
}

void KwistelStijl::drawComplexControl(ComplexControl soort, const QStyleOptionComplex* optie, QPainter* p,
                                      const QWidget* control) const
{
    switch (soort) {
    case CC_ComboBox: {
        const auto* keuze = qstyleoption_cast<const QStyleOptionComboBox*>(optie);
        // Only the field and the arrow are drawn here; Qt asks for the text of the current choice
        // separately. A combo box without a frame keeps its fill but loses the line.
        tekenVlak(p, optie->rect, veldvulling(optie), keuze && !keuze->frame ? QColor() : veldrand(optie));
        return tekenPijl(p, subControlRect(soort, optie, SC_ComboBoxArrow, control), Qt::DownArrow,
                         isBruikbaar(optie) ? Kleur::zachteTekst : Kleur::uitTekst);
    }
    case CC_SpinBox: {
        const auto* getal = qstyleoption_cast<const QStyleOptionSpinBox*>(optie);
        tekenVlak(p, optie->rect, veldvulling(optie), veldrand(optie));
        if (!getal || getal->buttonSymbols == QAbstractSpinBox::NoButtons)
            return;
        for (const auto& [deel, richting, vlag] :
             {std::tuple(SC_SpinBoxUp, Qt::UpArrow, QAbstractSpinBox::StepUpEnabled),
              std::tuple(SC_SpinBoxDown, Qt::DownArrow, QAbstractSpinBox::StepDownEnabled)}) {
            // At the highest value the upward step is not enabled, so that arrow turns pale while
            // the other stays usable.
            const bool kan = isBruikbaar(optie) && getal->stepEnabled & vlag;
            // Only the arrow that the mouse is on lights up, not both.
            const bool nu = kan && getal->activeSubControls == deel && isAangewezen(optie);
            tekenPijl(p, subControlRect(soort, optie, deel, control), richting,
                      nu    ? Kleur::accent
                      : kan ? Kleur::zachteTekst
                            : Kleur::uitTekst);
        }
        return;
    }
    case CC_ScrollBar: {
        const QRect greep = subControlRect(soort, optie, SC_ScrollBarSlider, control);
        p->fillRect(optie->rect, Kleur::kop);
        // Sunken alone is not enough, as a press beside the slider gives it too; the slider must
        // be the part that is held.
        const bool vast = optie->activeSubControls & SC_ScrollBarSlider && heeft(optie, State_Sunken);
        // A disabled bar shows only its track. Otherwise the slider is drawn 2 pixels smaller on
        // each side than the area that can be grabbed: 11 wide becomes 7, with a radius of 3.5, so
        // that its ends are half circles.
        if (isBruikbaar(optie))
            tekenVlak(p, greep.adjusted(2, 2, -2, -2),
                      vast                  ? Kleur::zachteTekst
                      : isAangewezen(optie) ? Kleur::veldlijn.darker(120)
                                            : Kleur::veldlijn,
                      QColor(), std::min(greep.width(), greep.height()) / 2.0 - 2);
        return;
    }
    case CC_Slider:
        if (const auto* schuif = qstyleoption_cast<const QStyleOptionSlider*>(optie))
            return tekenSchuif(schuif, p, control);
        break;
    case CC_GroupBox:
        if (const auto* groep = qstyleoption_cast<const QStyleOptionGroupBox*>(optie))
            return tekenGroep(groep, p, control);
        break;
    default:
        break;
    }
    QProxyStyle::drawComplexControl(soort, optie, p, control);
}
