// A sheet that the web engine draws too large must come out whole.
#include "platform/vensters/tussenprinter.h"
#include <QPaintEngine>
#include <QPainter>
#include <gtest/gtest.h>

namespace
{
// Notes where pictures land.
struct Proefprinter : QPrinter {
    // Claims every feature, so that the painter hands pictures over as they are. Only the target
    // rectangle is kept, as the test is about place and size.
    struct Motor : QPaintEngine {
        Motor() : QPaintEngine(AllFeatures) {}
        bool begin(QPaintDevice*) override { return true; }
        bool end() override { return true; }
        void updateState(const QPaintEngineState&) override {}
        Type type() const override { return User; }
        void drawPixmap(const QRectF& doel, const QPixmap&, const QRectF&) override { plaatsen << doel.toRect(); }
        QList<QRect> plaatsen;
    };
    QPaintEngine* paintEngine() const override { return &motor; }
    // The first sheet needs no call, so counting starts at one and the result is always true.
    bool newPage() override { return ++bladen; }
    mutable Motor motor;
    int bladen = 1;
};

TEST(Tussenprinter, ElkBladKomtBinnenDeMarges)
{
    Proefprinter echte;
    echte.setOutputFormat(QPrinter::PdfFormat);
    echte.setPageLayout({QPageSize(QPageSize::A4), QPageLayout::Landscape, {20, 20, 20, 20}, QPageLayout::Millimeter});
    Tussenprinter tussen(echte);
    // Takes over paper, direction and margins; it has to happen before the painter starts.
    tussen.neemInstellingenOver();
    EXPECT_TRUE(tussen.pageLayout().isEquivalentTo(echte.pageLayout()));

    const QRect ruimte(0, 0, echte.width(), echte.height());
    // Twice too large both ways, so each sheet must be halved to land exactly on the printable
    // area.
    QImage teGroot(ruimte.size() * 2, QImage::Format_RGB32);
    teGroot.fill(Qt::white);
    QPainter schilder(&tussen);
    schilder.drawImage(0, 0, teGroot);
    tussen.newPage();
    schilder.drawImage(0, 0, teGroot);
    schilder.end();
    EXPECT_EQ(echte.motor.plaatsen, QList<QRect>(2, ruimte));
    EXPECT_EQ(echte.bladen, 2);
}
} // namespace
