/*
 * Makes blocking HTTP requests out of Qt's asynchronous ones. The requests go through vraag, which
 * runs a local event loop until the reply finishes or is aborted, then gathers status, headers,
 * body and error text in one Antwoord. haal and stuur let the body collect in the reply up to a
 * limit, while download hands over a receiver that writes each piece to a file. Network errors
 * return as text in fout; what a receiver raises is kept until the loop has ended and then raised
 * again.
 */
#include "webclient.h"
#include "bestandssysteem.h"
#include "buitenwereld.h"
#include "stroom.h"
#include "uitzondering.h"
#include <QElapsedTimer>
#include <QEventLoop>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QRegularExpression>
#include <QTimer>

QByteArray Webclient::Antwoord::kop(const QByteArray& naam) const
{
    for (const auto& [k, waarde] : koppen)
        if (k.compare(naam, Qt::CaseInsensitive) == 0)
            return waarde;
    return {};
}

Webclient::Webclient(int hoogstens) : seconden(hoogstens) {}

QString Webclient::zonderGeheimen(const QUrl& adres)
{
    return adres.toString(QUrl::RemoveQuery | QUrl::RemoveUserInfo | QUrl::RemoveFragment);
}

bool Webclient::isVerbonden()
{
    return buitenwereld().isVerbonden();
}

namespace
{
constexpr qint64 kleinsteDeel = 32 << 10; // of a download, in the time that a whole page may take

// The toolkit's text holds the whole address, as it was given or made readable.
QString zonderAdres(QString fout, const QUrl& adres)
{
    // The known spellings go first: a readable address can hold a space, where the pattern below
    // would stop and leave the rest of the query standing.
    for (const QString& geheim : {adres.toString(), adres.toString(QUrl::FullyEncoded), adres.toDisplayString()})
        fout.replace(geheim, QStringLiteral("..."));
    static const QRegularExpression anderAdres(QStringLiteral("\\bhttps?://\\S+"));
    return Webclient::zonderGeheimen(adres) + QStringLiteral(": ") + fout.replace(anderAdres, QStringLiteral("..."));
}
} // namespace

Webclient::Antwoord Webclient::vraag(const QUrl& adres, const QByteArray* inhoud, const QByteArray& inhoudstype,
                                     const std::function<void(QNetworkReply&)>& ontvangst)
{
    Antwoord antwoord;
    // Qt could open other schemes too, such as local files. A refused address returns with status
    // 0 and nothing is sent.
    if (adres.scheme() != u"http" && adres.scheme() != u"https") {
        antwoord.fout = QStringLiteral("Ongeldig adres: ") + zonderGeheimen(adres);
        return antwoord;
    }
    QNetworkAccessManager netwerk; // of this thread
    QNetworkRequest verzoek(adres);
    verzoek.setAttribute(QNetworkRequest::RedirectPolicyAttribute, QNetworkRequest::ManualRedirectPolicy);
    verzoek.setTransferTimeout(seconden * 1000); // without any progress
    if (!agent.isEmpty())
        verzoek.setHeader(QNetworkRequest::UserAgentHeader, agent);
    if (inhoud)
        verzoek.setHeader(QNetworkRequest::ContentTypeHeader, inhoudstype);
    // A null inhoud makes a GET, an empty one is still a POST.
    const std::unique_ptr<QNetworkReply> reactie(inhoud ? netwerk.post(verzoek, *inhoud) : netwerk.get(verzoek));

    QEventLoop lus;
    QElapsedTimer klok; // for a server that sends drop by drop
    klok.start();
    qint64 sindsStart = 0;
    std::exception_ptr fout; // may not pass through the event loop
    const auto ontvang = [&] {
        try {
            if (fout || !reactie->isOpen()) // after abort
                return;
            // Counted before ontvangst empties the buffer. Three pieces of 12000 bytes give 36000,
            // past the 32768 of kleinsteDeel, so the third restarts the clock.
            sindsStart += reactie->bytesAvailable();
            ontvangst(*reactie);
            if (sindsStart >= kleinsteDeel) {
                klok.start();
                sindsStart = 0;
            }
        } catch (...) {
            fout = std::current_exception();
            reactie->abort();
        }
    };
    QTimer wekker; // for afbreken from another thread, and for the clock
    QObject::connect(&wekker, &QTimer::timeout, &lus, [&] {
        // With 30 seconds the clock runs out after 60000 ms. Only a receiver restarts it, so an
        // answer without one must be complete within that time. stop is not cleared, so it ends
        // later requests of this client as well.
        if (stop || (moetStoppen && moetStoppen()) || klok.hasExpired(seconden * 2000))
            reactie->abort();
    });
    QObject::connect(reactie.get(), &QNetworkReply::finished, &lus, &QEventLoop::quit);
    bool teGroot = false;
    if (ontvangst) {
        QObject::connect(reactie.get(), &QNetworkReply::readyRead, &lus, ontvang);
    } else {
        // The one byte extra makes an excess visible: 33554432 bytes are accepted, 33554433 are
        // not.
        reactie->setReadBufferSize(hoogsteAntwoord + 1); // the toolkit reads no further ahead
        QObject::connect(reactie.get(), &QNetworkReply::readyRead, &lus, [&] {
            teGroot = teGroot || reactie->bytesAvailable() > hoogsteAntwoord;
            if (teGroot)
                reactie->abort();
        });
    }
    wekker.start(100);
    // A finished signal that came before exec would be lost, and the loop would then wait for
    // nothing.
    if (!reactie->isFinished())
        lus.exec();

    antwoord.status = reactie->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    for (const auto& paar : reactie->rawHeaderPairs())
        antwoord.koppen.append({paar.first, paar.second});
    if (ontvangst)
        ontvang();
    else if (reactie->isOpen())
        antwoord.inhoud = reactie->readAll();
    if (fout)
        std::rethrow_exception(fout);
    // Tested first, as the abort leaves an error of its own. An HTTP error such as 404 fills fout
    // too, beside the status.
    if (teGroot)
        antwoord.fout = QStringLiteral("Het antwoord is te groot: ") + zonderGeheimen(adres);
    else if (reactie->error() != QNetworkReply::NoError)
        antwoord.fout = zonderAdres(reactie->errorString(), adres);
    return antwoord;
}

Webclient::Antwoord Webclient::haal(const QUrl& adres)
{
    return vraag(adres, nullptr, {}, {});
}

Webclient::Antwoord Webclient::stuur(const QUrl& adres, const QByteArray& inhoud, const QByteArray& inhoudstype)
{
    return vraag(adres, &inhoud, inhoudstype, {});
}

Webclient::Antwoord Webclient::download(const QUrl& adres, const QString& pad,
                                        const std::function<void(qint64, qint64)>& voortgang)
{
    Antwoord antwoord;
    try {
        Bestandssysteem::vervangBestand(pad, [&](Bestandsstroom& uit) {
            antwoord = vraag(adres, nullptr, {}, [&](QNetworkReply& reactie) {
                const QByteArray deel = reactie.readAll();
                if (uit.grootte() + deel.size() > hoogsteDownload)
                    throw EBestandsfout(QStringLiteral("Het bestand is te groot: ") + zonderGeheimen(adres));
                uit.schrijfPrecies(deel.constData(), deel.size());
                if (voortgang)
                    voortgang(uit.grootte(), reactie.header(QNetworkRequest::ContentLengthHeader).toLongLong());
            });
            // A redirect is no error to Qt under the manual policy, so only status 200 counts as a
            // file. Raising here keeps vervangBestand from putting a wrong or partial body in
            // place.
            if (antwoord.status != 200 || !antwoord.fout.isEmpty())
                throw EBestandsfout(antwoord.fout.isEmpty() ? QStringLiteral("Geen bestand op ") + zonderGeheimen(adres)
                                                            : antwoord.fout);
        });
    } catch (const EBestandsfout& e) {
        // If the receiver raised, vraag returned nothing and status is still 0.
        antwoord.fout = e.Message;
    }
    return antwoord;
}
