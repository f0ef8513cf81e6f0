#include "schermhulp.h"
#include <QCursor>
#include <QGuiApplication>
#include <QScreen>
#include <QWidget>

std::optional<QPoint> cursorpositieInVenster(const QWidget* venster)
{
    if (!venster || !venster->isVisible())
        return std::nullopt;
    const QPoint plaats = venster->mapFromGlobal(QCursor::pos());
    return venster->rect().contains(plaats) ? std::optional(plaats) : std::nullopt;
}

QSize schermgrootte()
{
    const QScreen* scherm = QGuiApplication::primaryScreen();
    return scherm ? scherm->size() : QSize();
}
