#include "vensterplaats.h"
#include "clsVensterbasis.h"
#include "services/instelling.h"

void zetOpPlaats(QWidget* venster, const Instellingen::Vensterplaats& plaats, Plaatsvolgorde volgorde)
{
    QPoint hoek(plaats.ScreenLeft, plaats.ScreenTop);
    if (volgorde == Plaatsvolgorde::linksBoven)
        hoek = hoek.transposed();
    // Its content, as it was stored: a window that was shown before has a frame, another not yet.
    venster->setGeometry(QRect(hoek, QSize(plaats.ScreenWidth, plaats.ScreenHeight)));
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
