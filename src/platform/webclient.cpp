#include "webclient.h"
#include "bestandssysteem.h"
#include "stroom.h"
#include "uitzondering.h"
#include <QEventLoop>
#include <QNetworkAccessManager>
#include <QNetworkInterface>
#include <QNetworkReply>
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
    const auto kaarten = QNetworkInterface::allInterfaces();
    return std::any_of(kaarten.begin(), kaarten.end(), [](const QNetworkInterface& kaart) {
        return kaart.flags().testFlag(QNetworkInterface::IsUp) && kaart.flags().testFlag(QNetworkInterface::IsRunning) &&
               !kaart.flags().testFlag(QNetworkInterface::IsLoopBack);
    });
}

Webclient::Antwoord Webclient::vraag(const QUrl& adres, const QByteArray* inhoud, const QByteArray& inhoudstype,
                                     const std::function<void(QNetworkReply&)>& ontvangst)
{
    Antwoord antwoord;
    if (adres.scheme() != u"http" && adres.scheme() != u"https") {
        antwoord.fout = QStringLiteral("Ongeldig adres: ") + zonderGeheimen(adres);
        return antwoord;
    }
    QNetworkAccessManager netwerk; // of this thread
    QNetworkRequest verzoek(adres);
    verzoek.setAttribute(QNetworkRequest::RedirectPolicyAttribute, QNetworkRequest::ManualRedirectPolicy);
    verzoek.setTransferTimeout(seconden * 1000);
    if (inhoud)
        verzoek.setHeader(QNetworkRequest::ContentTypeHeader, inhoudstype);
    const std::unique_ptr<QNetworkReply> reactie(inhoud ? netwerk.post(verzoek, *inhoud) : netwerk.get(verzoek));
    QEventLoop lus;
    QTimer wekker; // for afbreken from another thread
    QObject::connect(&wekker, &QTimer::timeout, &lus, [&] {
        if (stop)
            reactie->abort();
    });
    QObject::connect(reactie.get(), &QNetworkReply::finished, &lus, &QEventLoop::quit);
    if (ontvangst)
        QObject::connect(reactie.get(), &QNetworkReply::readyRead, &lus, [&] { ontvangst(*reactie); });
    wekker.start(100);
    if (!reactie->isFinished())
        lus.exec();
    antwoord.status = reactie->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    for (const auto& paar : reactie->rawHeaderPairs())
        antwoord.koppen.append({paar.first, paar.second});
    if (ontvangst)
        ontvangst(*reactie);
    else
        antwoord.inhoud = reactie->readAll();
    if (reactie->error() != QNetworkReply::NoError) {
        // The toolkit's text holds the whole address.
        antwoord.fout = reactie->errorString();
        for (const QString& geheim : {adres.toString(), adres.toString(QUrl::FullyEncoded), adres.query()})
            if (!geheim.isEmpty())
                antwoord.fout.replace(geheim, QStringLiteral("..."));
        antwoord.fout = zonderGeheimen(adres) + QStringLiteral(": ") + antwoord.fout;
    }
    return antwoord;
}

Webclient::Antwoord Webclient::haal(const QUrl& adres) { return vraag(adres, nullptr, {}, {}); }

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
            QString schijffout; // an exception may not pass through the event loop
            antwoord = vraag(adres, nullptr, {}, [&](QNetworkReply& reactie) {
                const QByteArray deel = reactie.readAll();
                if (schijffout.isEmpty() && uit.schrijf(deel.constData(), deel.size()) != deel.size()) {
                    schijffout = QStringLiteral("Kan niet schrijven naar ") + pad;
                    reactie.abort();
                }
                if (voortgang)
                    voortgang(uit.grootte(), reactie.header(QNetworkRequest::ContentLengthHeader).toLongLong());
            });
            if (!schijffout.isEmpty())
                throw EBestandsfout(schijffout);
            if (antwoord.status != 200 || !antwoord.fout.isEmpty())
                throw EBestandsfout(antwoord.fout.isEmpty() ? QStringLiteral("Geen bestand op ") + zonderGeheimen(adres)
                                                            : antwoord.fout);
        });
    } catch (const Exception& e) {
        antwoord.fout = e.Message;
    }
    return antwoord;
}
