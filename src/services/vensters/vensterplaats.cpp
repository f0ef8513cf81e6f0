#include "vensterplaats.h"
#include "clsVensterbasis.h"
#include "services/instelling.h"
#include <QtWidgets>

namespace
{
constexpr char beginplaats[] = "_beginplaats"; // where a dialog stood when it appeared
}

void zetOpPlaats(QWidget* venster, const Instellingen::Vensterplaats& plaats, Plaatsvolgorde volgorde)
{
    QPoint hoek(plaats.ScreenLeft, plaats.ScreenTop);
    if (volgorde == Plaatsvolgorde::linksBoven)
        hoek = hoek.transposed();
    // Its content, as it was stored: a window that was shown before has a frame, another not yet.
    venster->setGeometry(QRect(hoek, QSize(plaats.ScreenWidth, plaats.ScreenHeight).expandedTo({150, 150})));
    corrigeerVensterpositie(venster);
}

void onthoudPlaats(const QWidget* venster, Instellingen::Vensterplaats& plaats, Plaatsvolgorde volgorde)
{
    if (venster->windowState() & (Qt::WindowMaximized | Qt::WindowMinimized | Qt::WindowFullScreen))
        return;
    // Of its content: a window that is placed while it is being shown has no frame yet, and would move up by the height
    // of its title each time.
    QPoint hoek = venster->geometry().topLeft();
    if (volgorde == Plaatsvolgorde::linksBoven)
        hoek = hoek.transposed();
    plaats.ScreenTop = hoek.y();
    plaats.ScreenLeft = hoek.x();
    // The content's size, for every window: how thick the frame is shows only after the window does.
    plaats.ScreenHeight = venster->height();
    plaats.ScreenWidth = venster->width();
}

void zetOpPlaats(QWidget* dialoog, const Instellingen::Dialoogplaats& plaats)
{
    if (plaats.ScreenLeft != plaats.ScreenLeft.standaardwaarde() ||
        plaats.ScreenTop != plaats.ScreenTop.standaardwaarde()) {
        dialoog->move(plaats.ScreenLeft, plaats.ScreenTop);
    } else {
        const QWidget* eigenaar = QApplication::activeWindow();
        if (!eigenaar || eigenaar == dialoog)
            eigenaar = dialoog->parentWidget() ? dialoog->parentWidget()->window() : nullptr;
        const QRect over =
            eigenaar && eigenaar->isVisible() ? eigenaar->geometry() : dialoog->screen()->availableGeometry();
        dialoog->setGeometry(QStyle::alignedRect(Qt::LeftToRight, Qt::AlignCenter, dialoog->size(), over));
    }
    corrigeerVensterpositie(dialoog);
    dialoog->setProperty(beginplaats, dialoog->geometry().topLeft());
}

void onthoudPlaats(const QWidget* dialoog, Instellingen::Dialoogplaats& plaats)
{
    constexpr int speling = 40; // some window managers shift a new window by its title bar
    if ((dialoog->geometry().topLeft() - dialoog->property(beginplaats).toPoint()).manhattanLength() <= speling)
        return;
    plaats.ScreenLeft = dialoog->x();
    plaats.ScreenTop = dialoog->y();
}
