/*
 * Small helpers for windows and controls: where the mouse is, how large the screen is, dividing a
 * splitter, finding a tree item and preparing texts. They share no state.
 */
#include "schermhulp.h"
#include <QCursor>
#include <QGuiApplication>
#include <QPlainTextEdit>
#include <QScreen>
#include <QSplitter>
#include <QTreeWidget>
#include <QTreeWidgetItemIterator>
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

void verdeelSplitter(QSplitter* splitter, int eerste, int totaal)
{
    // At least 1, because a size of 0 hides the part. With 200 of 800 and a handle of 5, the
    // second gets 595.
    splitter->setSizes({eerste, std::max(1, totaal - eerste - splitter->handleWidth())});
}

// Goes through the whole tree, children included; of items with equal keys the first is returned.
QTreeWidgetItem* zoekItem(QTreeWidget* boom, const QVariant& sleutel)
{
    for (QTreeWidgetItemIterator item(boom); *item; ++item)
        if ((*item)->data(0, Qt::UserRole) == sleutel)
            return *item;
    return nullptr;
}

// "R&D" becomes "R&&D"; doing it twice would show two signs.
QString alsBijschrift(QString text)
{
    return text.replace(u'&', QLatin1String("&&"));
}

QString memotekst(const QPlainTextEdit* memo)
{
    // The raw text keeps no-break spaces.
    return memo->document()
        ->toRawText()
        .replace(QChar::ParagraphSeparator, QLatin1String("\r\n"))
        .replace(QChar::LineSeparator, QLatin1String("\r\n"));
}
