/*
 * Lays a flat button over the title of a group box and paints it as a bold heading with an arrow.
 * The group box keeps a blank title, while the style is asked where the real text would have
 * stood. That place is worked out again when the text changes, and when the filter sees the panel
 * change its size or font.
 */
#include "kopkeuze.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include <QEvent>
#include <QGroupBox>
#include <QMenu>
#include <QStyleOptionGroupBox>
#include <QStylePainter>

Kopkeuze::Kopkeuze(QGroupBox* paneel, const char* naam, QMenu* menu) : QPushButton(paneel), paneel(paneel)
{
    setObjectName(QLatin1String(naam));
    setMenu(menu);
    setAutoDefault(false);
    setFocusPolicy(Qt::TabFocus);          // the mouse leaves the keyboard where it was
    paneel->setTitle(QStringLiteral(" ")); // a heading, but the text is here
    paneel->installEventFilter(this);
    setContextMenuPolicy(Qt::CustomContextMenu); // any mouse button opens it
    connect(this, &QWidget::customContextMenuRequested, this, &QPushButton::showMenu);
}

void Kopkeuze::zet(const QString& text)
{
    // Comes first, because zetOpPlaats measures the text that the button has.
    setText(text);
    paneel->setAccessibleName(text);
    zetOpPlaats();
}

QFont Kopkeuze::letter() const
{
    QFont vet = font();
    vet.setBold(true);
    return vet;
}

QSize Kopkeuze::sizeHint() const
{
    const QFontMetrics maat(letter());
    // Unscaled, the arrow starts 14 from the right edge and is 10 wide, so 18 leaves 4 on either
    // side of it.
    return {maat.horizontalAdvance(text()) + NsStyle::schaal(18), maat.height()};
}

void Kopkeuze::zetOpPlaats()
{
    QStyleOptionGroupBox optie;
    optie.initFrom(paneel);
    optie.text = text();
    optie.subControls = QStyle::SC_GroupBoxLabel;
    QRect kop = style()->subControlRect(QStyle::CC_GroupBox, &optie, QStyle::SC_GroupBoxLabel, paneel);
    kop.setWidth(std::min(kop.width(), sizeHint().width()));
    setGeometry(kop.adjusted(0, 2, 0, -2));
}

void Kopkeuze::paintEvent(QPaintEvent*)
{
    QStylePainter p(this);
    QStyleOption pijl;
    pijl.initFrom(this);
    // Not underMouse(): nobody tells the button that the mouse went away with the menu.
    const bool actief = isEnabled() && (cursorpositieInVenster(this) || hasFocus());
    // The text is drawn with WindowText; setting both roles gives the arrow the same colour if the
    // style draws it with ButtonText.
    if (actief)
        for (const auto rol : {QPalette::WindowText, QPalette::ButtonText})
            pijl.palette.setColor(rol, Kleur::accent);
    p.setFont(letter());
    p.drawItemText(rect(), Qt::AlignVCenter | Qt::AlignLeft, pijl.palette, isEnabled(), text(), QPalette::WindowText);
    pijl.rect = QRect(width() - NsStyle::schaal(14), 0, NsStyle::schaal(10), height());
    p.drawPrimitive(QStyle::PE_IndicatorArrowDown, pijl);
}

bool Kopkeuze::eventFilter(QObject* object, QEvent* gebeurtenis)
{
    if (gebeurtenis->type() == QEvent::Resize || gebeurtenis->type() == QEvent::FontChange)
        zetOpPlaats();
    // The event is only watched: the panel must still handle it to lay itself out.
    return QPushButton::eventFilter(object, gebeurtenis);
}
