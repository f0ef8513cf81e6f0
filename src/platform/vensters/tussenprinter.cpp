/*
 * Stands in for a printer through a paint engine whose own painter draws on the real one. Settings
 * are copied before a job; then each sheet arrives as a picture and is drawn to fit. What the
 * print queue objects to is kept until it is collected.
 */
#include "platform/vensters/tussenprinter.h"
#include <QLibrary>
#include <QPaintEngine>
#include <QPainter>

namespace
{
// Qt hands a job to the print queue when its last sheet is drawn, and keeps silent when the queue refuses it. The
// library of the queue knows it still, in the thread that did it.
QString bezwaarVanWachtrij()
{
    constexpr int laatsteGoede = 0xff;
    QLibrary cups(QStringLiteral("cups"), 2);
    const auto fout = reinterpret_cast<int (*)()>(cups.resolve("cupsLastError"));
    const auto tekst = reinterpret_cast<const char* (*)()>(cups.resolve("cupsLastErrorString"));
    // Codes up to 0xff count as accepted. Without the library or either function the answer is
    // empty too.
    return fout && tekst && fout() > laatsteGoede ? QString::fromUtf8(tekst()) : QString();
}
} // namespace

class Tussenprinter::Doorgever : public QPaintEngine
{
public:
    explicit Doorgever(QPrinter& printer) : QPaintEngine(AllFeatures), printer(printer) {}

    bool begin(QPaintDevice*) override { return schilder.begin(&printer); }
    bool end() override
    {
        const bool gelukt = schilder.end();
        // Only ending the painter hands over the job, so the queue is asked afterwards.
        if (printer.outputFormat() == QPrinter::NativeFormat)
            bezwaar = bezwaarVanWachtrij();
        return gelukt;
    }
    void updateState(const QPaintEngineState&) override {}
    Type type() const override { return User; }

    void drawImage(const QRectF&, const QImage& blad, const QRectF&, Qt::ImageConversionFlags) override
    {
        // The asked rectangle is ignored: a picture of 2400 by 3600 in a viewport of 2000 by 2700
        // becomes 1800 by 2700, from the top left.
        schilder.drawImage(QRect({}, blad.size().scaled(schilder.viewport().size(), Qt::KeepAspectRatio)), blad);
    }
    void drawPixmap(const QRectF& doel, const QPixmap& blad, const QRectF& bron) override
    {
        drawImage(doel, blad.toImage(), bron, {});
    }

    QString bezwaar;

private:
    QPrinter& printer;
    QPainter schilder;
};

Tussenprinter::Tussenprinter(QPrinter& echte) : echte(echte), doorgever(std::make_unique<Doorgever>(echte))
{
    setOutputFormat(PdfFormat); // which takes any paper and margins
}

Tussenprinter::~Tussenprinter() = default;

QPaintEngine* Tussenprinter::paintEngine() const
{
    return doorgever.get();
}

QString Tussenprinter::neemBezwaar()
{
    return std::exchange(doorgever->bezwaar, {});
}

void Tussenprinter::neemInstellingenOver()
{
    setResolution(echte.resolution());
    setPageLayout(echte.pageLayout());
    setPageRanges(echte.pageRanges());
    setPageOrder(echte.pageOrder());
    setColorMode(echte.colorMode());
    setCollateCopies(echte.collateCopies());
    // For three copies, a printer that repeats sheets itself keeps the 3 and this one says 1, or
    // there would be nine.
    setCopyCount(echte.supportsMultipleCopies() ? 1 : echte.copyCount());
}
