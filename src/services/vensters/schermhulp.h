#pragma once
#include <QPoint>
#include <QSize>
#include <optional>

class QWidget;

// The mouse as a window or control sees it; nothing while it is elsewhere.
std::optional<QPoint> cursorpositieInVenster(const QWidget* venster);

// Of the primary screen.
QSize schermgrootte();
