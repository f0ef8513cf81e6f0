/*
 * Shows the tabs of a `QTabWidget` in as many rows as the width needs, in place of the book's own
 * tab bar. That bar is hidden but still keeps the order and the current tab. `vernieuw` lays out
 * one rectangle per tab in `vakken`, and painting, tooltips and mouse handling all work from
 * those. Clicks go back to the book, whose signals cause a new layout.
 */
#include "reports/debugger/vensters/tabrijen.h"
#include "services/clsVertaler.h"
#include "services/vensters/nsStyle.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
constexpr int kruismaat = 14, kruisrand = 4;
} // namespace

Tabrijen::Tabrijen(QWidget* eigenaar) : QWidget(eigenaar)
{
    // Brings the `HoverMove` events with which `event` repaints the tab and cross under the mouse.
    setAttribute(Qt::WA_Hover);
}

void Tabrijen::toon(QTabWidget* nieuw)
{
    boek = nieuw;
    boek->tabBar()->hide();
    connect(boek, &QTabWidget::currentChanged, this, &Tabrijen::vernieuw);
    connect(boek->tabBar(), &QTabBar::tabMoved, this, &Tabrijen::vernieuw);
    vernieuw();
}

QStyleOptionTab Tabrijen::uiterlijk(int tab) const
{
    QStyleOptionTab optie;
    optie.initFrom(this);
    optie.text = boek->tabText(tab);
    // Reserves room for the cross, so that the style keeps the text clear of it.
    optie.rightButtonSize = QSize(1, 1) * NsStyle::schaal(kruismaat);
    optie.state.setFlag(QStyle::State_Selected, tab == boek->currentIndex());
    return optie;
}

void Tabrijen::vernieuw()
{
    vakken.clear();
    QPoint hoek;
    for (int tab = 0; boek && tab < boek->count(); ++tab) {
        const QStyleOptionTab optie = uiterlijk(tab);
        const QSize ruimte(style()->pixelMetric(QStyle::PM_TabBarTabHSpace) + optie.rightButtonSize.width() + kruisrand,
                           style()->pixelMetric(QStyle::PM_TabBarTabVSpace));
        QSize maat = style()->sizeFromContents(QStyle::CT_TabBarTab, &optie,
                                               fontMetrics().size(Qt::TextShowMnemonic, optie.text) + ruimte, this);
        // With this limit a tab at the left edge always fits, so the wrap below happens only when
        // `vakken` already has an entry. At width 300, three tabs of 120 start at 0, 120 and, on
        // the next row, 0.
        maat.setWidth(std::min(maat.width(), width()));
        if (hoek.x() + maat.width() > width())
            hoek = {0, vakken.back().bottom() + 1};
        vakken.emplace_back(hoek, maat);
        hoek.rx() += maat.width();
    }
    // `bottom` is the last pixel inside the rectangle, so the height is one more.
    setFixedHeight(vakken.empty() ? 0 : vakken.back().bottom() + 1);
    update();
}

QRect Tabrijen::sluitvak(int tab) const
{
    const QRect vak = tabvak(tab);
    const int maat = NsStyle::schaal(kruismaat);
    return {vak.right() - maat - kruisrand, vak.top() + (vak.height() - maat) / 2, maat, maat};
}

int Tabrijen::tabOp(QPoint plaats) const
{
    const auto vak = std::find_if(vakken.begin(), vakken.end(), [&](const QRect& r) { return r.contains(plaats); });
    return vak == vakken.end() ? -1 : int(vak - vakken.begin());
}

void Tabrijen::paintEvent(QPaintEvent*)
{
    QStylePainter schilder(this);
    // The point outside the widget lies in no tab, so nothing lights up when the mouse is
    // elsewhere.
    const QPoint muis = underMouse() ? mapFromGlobal(QCursor::pos()) : QPoint(-1, -1);
    for (int tab = 0; tab < int(vakken.size()); ++tab) {
        QStyleOptionTab optie = uiterlijk(tab);
        optie.rect = tabvak(tab);
        optie.state.setFlag(QStyle::State_MouseOver, optie.rect.contains(muis));
        schilder.drawControl(QStyle::CE_TabBarTab, optie);

        // The lines are shorter than the square that can be clicked: at scale 1, 14 - 2 * 4 = 6
        // pixels.
        const int rand = NsStyle::schaal(kruisrand);
        const QRectF kruis = sluitvak(tab).adjusted(rand, rand, -rand, -rand);
        schilder.setRenderHint(QPainter::Antialiasing);
        schilder.setPen(QPen(sluitvak(tab).contains(muis) ? Kleur::fout : Kleur::zachteTekst, 1.5));
        schilder.drawLine(kruis.topLeft(), kruis.bottomRight());
        schilder.drawLine(kruis.topRight(), kruis.bottomLeft());
    }
}

bool Tabrijen::event(QEvent* gebeurtenis)
{
    if (gebeurtenis->type() == QEvent::HoverMove)
        update();
    if (gebeurtenis->type() != QEvent::ToolTip)
        return QWidget::event(gebeurtenis);
    const auto* vraag = static_cast<QHelpEvent*>(gebeurtenis);
    if (const int tab = tabOp(vraag->pos()); tab >= 0)
        QToolTip::showText(
            vraag->globalPos(),
            sluitvak(tab).contains(vraag->pos()) ? ClsVertaler::vertaal(u"Sluit"_s) : boek->tabToolTip(tab), this);
    return true;
}

// The right button chooses the tab too, so that its menu is about the tab that was clicked.
void Tabrijen::mousePressEvent(QMouseEvent* muis)
{
    const int tab = tabOp(muis->pos());
    // Only the left button can start a move or a close. The test on `ingedrukt` also keeps
    // `sluitvak` from being asked about tab -1.
    ingedrukt = muis->button() == Qt::LeftButton ? tab : -1;
    opKruis = ingedrukt >= 0 && sluitvak(tab).contains(muis->pos());
    if (tab >= 0 && !opKruis)
        boek->setCurrentIndex(tab);
}

void Tabrijen::mouseMoveEvent(QMouseEvent* muis)
{
    const int doel = tabOp(muis->pos());
    setCursor(ingedrukt >= 0 && !opKruis && doel >= 0 && doel != ingedrukt ? Qt::DragMoveCursor : Qt::ArrowCursor);
}

void Tabrijen::mouseReleaseEvent(QMouseEvent* muis)
{
    unsetCursor();
    // Forgets the pressed tab at once, so one press leads to at most one action. Letting go
    // outside the tabs does nothing.
    const int tab = std::exchange(ingedrukt, -1), doel = tabOp(muis->pos());
    if (tab < 0 || doel < 0)
        return;
    // After a plain click both numbers are equal and the order stays as it is.
    if (!opKruis)
        boek->tabBar()->moveTab(tab, doel);
    else if (doel == tab && sluitvak(tab).contains(muis->pos()))
        Q_EMIT boek->tabCloseRequested(tab);
}
