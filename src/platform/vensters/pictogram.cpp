#include "pictogram.h"
#include <QGuiApplication>
#include <QPainter>
#include <QSvgRenderer>

// The icons lie in a library, which brings them in only when asked. Q_INIT_RESOURCE may not stand in a namespace.
static void openIconen()
{
    Q_INIT_RESOURCE(kwistel); // a second time changes nothing
}

QPixmap pictogram(const char* naam, int grootte)
{
    openIconen();
    QSvgRenderer tekening(QStringLiteral(":/iconen/%1.svg").arg(QLatin1String(naam)));
    Q_ASSERT_X(tekening.isValid(), "pictogram", naam);
    const qreal dichtheid = qGuiApp->devicePixelRatio();
    QPixmap beeld(QSize(grootte, grootte) * dichtheid);
    beeld.fill(Qt::transparent);
    QPainter schilder(&beeld);
    tekening.render(&schilder);
    schilder.end();
    beeld.setDevicePixelRatio(dichtheid);
    return beeld;
}

QIcon pictogram(const char* naam)
{
    QIcon icoon;
    for (const int grootte : {16, 20, 24, 32, 48})
        icoon.addPixmap(pictogram(naam, grootte));
    return icoon;
}
