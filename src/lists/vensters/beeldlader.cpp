/*
 * Answers a request for a picture at once from the cache, or hands it to a worker that decodes it
 * and posts the result back to the thread of the loader. The cache is used on that thread only, so
 * it needs no lock. The caller holds the receiver alive and the tasks keep weak pointers to it.
 */
#include "beeldlader.h"
#include "platform/diagnose.h"
#include <QCoreApplication>
#include <QDateTime>
#include <QFileInfo>
#include <QImageReader>
#include <QPointer>

using namespace Qt::StringLiterals;

namespace
{
constexpr int cacheKilobytes = 64 * 1024;
constexpr int aantalWerkers = 2;
// A decoder may need memory for the full picture, however small the result is.
constexpr qint64 meestePixels = 250'000'000;
constexpr int meesteMegabytes = 512;

QImage decodeer(const QString& pad, QSize hoogstens)
{
    QImageReader lezer(pad);
    lezer.setDecideFormatFromContent(true);
    lezer.setAutoTransform(true);
    const QSize vol = lezer.size();
    // The product is taken in 64 bits, as two int sides can overflow. An unknown size is -1 by -1,
    // which gives 1 and passes.
    if (qint64(vol.width()) * vol.height() > meestePixels)
        return {};
    if (lezer.transformation() & QImageIOHandler::TransformationRotate90) // it is scaled before it is turned
        hoogstens.transpose();
    // Pictures are only scaled down. A strip of 10000 by 20 within 64 by 64 would become 64 by 0,
    // hence the minimum of one pixel.
    if (vol.width() > hoogstens.width() || vol.height() > hoogstens.height())
        lezer.setScaledSize(vol.scaled(hoogstens, Qt::KeepAspectRatio).expandedTo({1, 1}));
    const QImage beeld = lezer.read();
    if (beeld.isNull())
        Diagnose::fout(u"TFrmPersoon::ShowFoto: "_s + lezer.errorString());
    return beeld;
}
} // namespace

QSize beeldmaat(const QString& pad)
{
    QImageReader lezer(pad);
    lezer.setDecideFormatFromContent(true);
    const QSize maat = lezer.size();
    return lezer.transformation() & QImageIOHandler::TransformationRotate90 ? maat.transposed() : maat;
}

Beeldlader::Beeldlader(QObject* ouder) : QObject(ouder), cache(cacheKilobytes)
{
    QImageReader::setAllocationLimit(meesteMegabytes);
    werkers.setMaxThreadCount(aantalWerkers);
    werkers.setThreadPriority(QThread::LowPriority);
}

Beeldlader::~Beeldlader()
{
    // Waiting tasks are dropped and running ones awaited, since they use this object.
    werkers.clear();
    werkers.waitForDone();
}

Beeldlader& Beeldlader::instantie()
{
    static QPointer<Beeldlader> lader;
    if (!lader)
        lader = new Beeldlader(QCoreApplication::instance());
    return *lader;
}

Beeldlader::Verzoek Beeldlader::laad(const QString& pad, QSize hoogstens, Ontvanger ontvanger)
{
    const QFileInfo bestand(pad);
    // Size and time of the file are part of the key, so a replaced file isn't served from the
    // cache.
    const QString sleutel = u"%1 %2 %3 %4 "_s.arg(hoogstens.width())
                                .arg(hoogstens.height())
                                .arg(bestand.size())
                                .arg(bestand.lastModified().toMSecsSinceEpoch()) +
                            pad;
    if (const QImage* bekend = cache.object(sleutel)) {
        ontvanger(*bekend);
        return {};
    }
    const Verzoek verzoek = std::make_shared<Ontvanger>(std::move(ontvanger));
    werkers.start([this, pad, hoogstens, sleutel, gevraagd = std::weak_ptr(verzoek)] {
        if (gevraagd.expired())
            return;
        const QImage beeld = decodeer(pad, hoogstens);
        QMetaObject::invokeMethod(this, [this, beeld, sleutel, gevraagd] {
            // The result is kept even if nobody waits for it any more. The 1 gives tiny pictures a
            // cost too.
            if (!beeld.isNull())
                cache.insert(sleutel, new QImage(beeld), 1 + beeld.sizeInBytes() / 1024);
            if (const Verzoek wachtend = gevraagd.lock())
                (*wachtend)(beeld);
        });
    });
    return verzoek;
}
