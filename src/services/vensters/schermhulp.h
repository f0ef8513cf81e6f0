#pragma once
#include <QPoint>
#include <QSize>
#include <QString>
#include <optional>

class QPlainTextEdit;
class QSplitter;
class QTreeWidget;
class QTreeWidgetItem;
class QVariant;
class QWidget;

// The mouse as a window or control sees it; nothing while it is elsewhere.
std::optional<QPoint> cursorpositieInVenster(const QWidget* venster);

// Of the primary screen.
QSize schermgrootte();

// Gives the first of a splitter's two parts a size, and the second what is left of `totaal`.
void verdeelSplitter(QSplitter* splitter, int eerste, int totaal);

// Shows a window above the others and gives it the keyboard: at once, or as soon as the dialog that is open has closed.
// A message that follows at once lies above it. Every window that isn't modal comes up this way, and not by `show`.
void haalNaarVoren(QWidget* venster);

// A tree that is filled anew finds the chosen item again by what it keeps in Qt::UserRole. Null when it is gone.
QTreeWidgetItem* zoekItem(QTreeWidget* boom, const QVariant& sleutel);

// A text for a menu, tab or button that shows as it is: "&" would underline the next letter.
QString alsBijschrift(QString text);

// With the line ends of stored texts, "\r\n".
QString memotekst(const QPlainTextEdit* memo);
