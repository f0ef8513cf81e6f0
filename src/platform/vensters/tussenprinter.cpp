#include "platform/vensters/tussenprinter.h"
#include <QPaintEngine>
#include <QPainter>

namespace
{
class Doorgever : public QPaintEngine
{
public:
    explicit Doorgever(QPrinter& printer) : QPaintEngine(AllFeatures), printer(printer) {}

    bool begin(QPaintDevice*) override { return schilder.begin(&printer); }
    bool end() override { return schilder.end(); }
    void updateState(const QPaintEngineState&) override {}
    Type type() const override { return User; }

    void drawImage(const QRectF&, const QImage& blad, const QRectF&, Qt::ImageConversionFlags) override
    {
        schilder.drawImage(QRect({}, blad.size().scaled(schilder.viewport().size(), Qt::KeepAspectRatio)), blad);
    }
    void drawPixmap(const QRectF& doel, const QPixmap& blad, const QRectF& bron) override
    {
        drawImage(doel, blad.toImage(), bron, {});
    }

private:
    QPrinter& printer;
    QPainter schilder;
};
} // namespace

Tussenprinter::Tussenprinter(QPrinter& echte) : echte(echte), doorgever(std::make_unique<Doorgever>(echte))
{
    setOutputFormat(PdfFormat); // which takes any paper and margins
}

Tussenprinter::~Tussenprinter() = default;

void Tussenprinter::neemInstellingenOver()
{
    setResolution(echte.resolution());
    setPageLayout(echte.pageLayout());
    setPageRanges(echte.pageRanges());
    setPageOrder(echte.pageOrder());
    setColorMode(echte.colorMode());
    setCollateCopies(echte.collateCopies());
    setCopyCount(echte.supportsMultipleCopies() ? 1 : echte.copyCount());
}
