/*
 * Fetches text and files over the web for the worker, and passes progress on to a window. Both
 * kinds of request go through `volg`, which follows redirections and puts each address through
 * `veiligAdres` before it is asked. Reading text ignores the error of an answer, while a download
 * raises it.
 */
#include "clsWwwWrapper.h"
#include "platform/clsThread.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"
#include "platform/webclient.h"
#include "services/beschrijvingsregels.h"
#include <QHostAddress>
#include <limits>

using namespace Qt::StringLiterals;

namespace
{
constexpr int wachtseconden = 15, meesteOmleidingen = 5;
constexpr qsizetype blokgrootte = 1023;

// Asks an address, and those that the server sends us on to.
Webclient::Antwoord volg(const QString& begin, const std::function<bool()>& moetStoppen,
                         const std::function<Webclient::Antwoord(Webclient&, const QUrl&)>& vraag)
{
    Webclient client(wachtseconden);
    client.agent = "InetURL/1.0";
    client.moetStoppen = moetStoppen;
    QUrl adres = ClsWwwWrapper::veiligAdres(begin);
    for (int omleiding = 0;; ++omleiding) {
        const Webclient::Antwoord antwoord = vraag(client, adres);
        const QByteArray elders = antwoord.kop("Location");
        // Five redirections are followed, so at most six requests are made; the sixth answer is
        // returned even if it points elsewhere again.
        if (antwoord.status / 100 != 3 || elders.isEmpty() || omleiding == meesteOmleidingen)
            return antwoord;
        // `Location` may be relative and is resolved against the address just asked. The check is
        // repeated, or a server could lead from https back to http.
        adres = ClsWwwWrapper::veiligAdres(adres.resolved(QUrl::fromEncoded(elders)).toString(QUrl::FullyEncoded));
    }
}
} // namespace

void ClsPluginCallback::OnProgress(qint64 positie, qint64 maximum) const
{
    if (!balk || maximum < 0)
        return;
    // The bar takes `int`, so large sizes are divided: a maximum of 5,000,000,000 gives 2 + 1 = 3
    // and a bar of 1,666,666,666. Below the limit the divisor is 1.
    const qint64 deler = maximum / std::numeric_limits<int>::max() + 1;
    opHoofdthread([&] { balk(int(maximum / deler), int(std::min(positie, maximum) / deler)); });
}

bool ClsWwwWrapper::isVerbonden()
{
    return Webclient::isVerbonden();
}

QUrl ClsWwwWrapper::veiligAdres(const QString& adres)
{
    const bool metSchema =
        adres.startsWith(u"http://", Qt::CaseInsensitive) || adres.startsWith(u"https://", Qt::CaseInsensitive);
    QUrl url(metSchema ? adres : u"http://"_s + adres);
    if (url.scheme() == u"http" && url.host() != u"localhost" && !QHostAddress(url.host()).isLoopback()) {
        url.setScheme(u"https"_s);
        constexpr int httpPoort = 80;
        // An explicit port 80 would be kept after the change to https, so it is cleared to the
        // default. Any other port stays.
        if (url.port() == httpPoort)
            url.setPort(-1);
    }
    return url;
}

QString ClsWwwWrapper::leesUrl(const QString& adres) const
{
    const QByteArray inhoud =
        volg(adres, moetStoppen, [](Webclient& client, const QUrl& url) { return client.haal(url); }).inhoud;
    QString tekst;
    // With 2000 bytes and a zero at index 10, the first chunk gives 10 characters and the second,
    // from 1023, gives the other 977.
    for (qsizetype begin = 0; begin < inhoud.size(); begin += blokgrootte)
        tekst += NsTekst::vanAnsi(inhoud.mid(begin, blokgrootte).constData()); // a zero byte ends its chunk
    return tekst;
}

QStringList ClsWwwWrapper::leesRegels(const QString& adres) const
{
    return regelsUitBytes(NsTekst::naarAnsi(leesUrl(adres)));
}

void ClsWwwWrapper::downloadBestand(const QString& adres, const QString& pad, const ClsPluginCallback& voortgang) const
{
    const QString fout = volg(adres, moetStoppen, [&](Webclient& client, const QUrl& url) {
                             return client.download(url, pad, [&](qint64 ontvangen, qint64 totaal) {
                                 voortgang.OnProgress(ontvangen, totaal);
                             });
                         }).fout;
    if (!fout.isEmpty())
        throw Exception(fout);
}
