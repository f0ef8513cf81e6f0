#include "pictogram.h"
#include <QApplication>
#include <QIconEngine>
#include <QPainter>
#include <QStyle>
#include <QStyleOption>
#include <QSvgRenderer>
#include <map>

// The icons lie in a library, which brings them in only when asked. Q_INIT_RESOURCE may not stand in a namespace.
static void openIconen()
{
    Q_INIT_RESOURCE(kwistel); // a second time changes nothing
}

namespace
{
QPixmap teken(const char* naam, int pixels)
{
    openIconen();
    QSvgRenderer tekening(QStringLiteral(":/iconen/%1.svg").arg(QLatin1String(naam)));
    Q_ASSERT_X(tekening.isValid(), "pictogram", naam);
    QPixmap beeld(pixels, pixels);
    beeld.fill(Qt::transparent);
    QPainter schilder(&beeld);
    tekening.render(&schilder);
    return beeld;
}

// Drawn when it is shown, in the size that is asked for: the program starts with many icons that nobody sees yet.
class Pictogram : public QIconEngine
{
public:
    explicit Pictogram(const char* naam) : naam(naam) {}
    void paint(QPainter* schilder, const QRect& vlak, QIcon::Mode stand, QIcon::State aan) override
    {
        QRect vierkant(QPoint(), QSize(1, 1).scaled(vlak.size(), Qt::KeepAspectRatio));
        vierkant.moveCenter(vlak.center());
        const qreal dichtheid = schilder->device()->devicePixelRatio();
        schilder->drawPixmap(vierkant, scaledPixmap(vierkant.size() * dichtheid, stand, aan, dichtheid));
    }
    QPixmap pixmap(const QSize& maat, QIcon::Mode stand, QIcon::State aan) override
    {
        return scaledPixmap(maat, stand, aan, 1);
    }
    QPixmap scaledPixmap(const QSize& maat, QIcon::Mode stand, QIcon::State, qreal) override
    {
        const int pixels = std::max(1, std::min(maat.width(), maat.height()));
        QPixmap& beeld = beelden[{pixels, stand}];
        if (beeld.isNull()) {
            beeld = teken(naam, pixels);
            if (stand != QIcon::Normal) {
                QStyleOption optie;
                optie.palette = QApplication::palette();
                beeld = QApplication::style()->generatedIconPixmap(stand, beeld, &optie);
            }
        }
        return beeld;
    }
    QIconEngine* clone() const override { return new Pictogram(*this); }

private:
    const char* naam;
    std::map<std::pair<int, QIcon::Mode>, QPixmap> beelden;
};
} // namespace

QPixmap pictogram(const char* naam, int grootte)
{
    const qreal dichtheid = qGuiApp->devicePixelRatio();
    QPixmap beeld = teken(naam, qRound(grootte * dichtheid));
    beeld.setDevicePixelRatio(dichtheid);
    return beeld;
}

QIcon pictogram(const char* naam)
{
    return QIcon(new Pictogram(naam));
}
