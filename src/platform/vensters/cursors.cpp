/*
 * Draws the cursor at the first call and hands out copies of that one afterwards. A QPixmap needs
 * the running QGuiApplication, so no static object may ask for it earlier.
 */
#include "cursors.h"
#include <QPainter>
#include <QPainterPath>
#include <QPixmap>

QCursor cursorRechterknop()
{
    static const QCursor cursor = [] {
        QPixmap beeld(32, 32);
        beeld.fill(Qt::transparent);
        QPainter schilder(&beeld);
        schilder.setRenderHint(QPainter::Antialiasing);
        schilder.setPen(QPen(Qt::black, 1));
        schilder.setBrush(Qt::white);
        const QPointF pijl[] = {{1, 1}, {1, 16}, {4.5, 12.5}, {7, 18}, {9.5, 17}, {7, 11.5}, {12, 11.5}};
        schilder.drawPolygon(pijl, int(std::size(pijl)));

        const QRectF muis(17, 8, 12, 17);
        QPainterPath vorm;
        vorm.addRoundedRect(muis, 5, 5);
        schilder.drawPath(vorm);
        schilder.save();
        schilder.setClipPath(vorm);
        // The clip keeps this square patch inside the rounded corner.
        schilder.fillRect(QRectF(23, 8, 6, 7), QColor(0x2F7D66));
        schilder.restore();
        schilder.setBrush(Qt::NoBrush);
        // The patch has covered part of the outline.
        schilder.drawPath(vorm);
        schilder.drawLine(QPointF(17, 15), QPointF(29, 15));
        schilder.drawLine(QPointF(23, 8), QPointF(23, 15));
        // The hot spot is the tip of the arrow.
        return QCursor(beeld, 1, 1);
    }();
    return cursor;
}
