/*
 * Checks the web client against small servers on the local machine. The servers live on the thread
 * of the test itself, so they can answer only because the client lets events run while it waits.
 * The tests cover what comes back for several statuses, what error texts may show, the limits on
 * size and time, and downloads that leave the old file alone until the new one is complete.
 */
#include "platform/webclient.h"
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include <QElapsedTimer>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTimer>
#include <thread>

using namespace Qt::StringLiterals;

namespace
{
// Answers every request with the same bytes and keeps what was asked.
class Server : public QTcpServer
{
public:
    // Listens on a free port that the system picks. An empty reactie makes a server that takes the
    // request and never answers; with sluit false the connection stays open after the answer.
    explicit Server(QByteArray reactie, bool sluit = true)
    {
        listen(QHostAddress::LocalHost);
        QObject::connect(this, &QTcpServer::newConnection, this, [this, reactie, sluit] {
            QTcpSocket* verbinding = nextPendingConnection();
            QObject::connect(verbinding, &QTcpSocket::readyRead, verbinding, [=, this] {
                gevraagd += verbinding->readAll();
                // A request may arrive in pieces, so nothing is sent before the blank line that
                // ends its headers.
                if (!gevraagd.contains("\r\n\r\n") || reactie.isEmpty())
                    return;
                verbinding->write(reactie);
                if (sluit)
                    verbinding->disconnectFromHost();
            });
        });
    }
    QUrl adres(const QString& rest) const { return QUrl(u"http://127.0.0.1:%1"_s.arg(serverPort()) + rest); }
    // Never emptied, so it also shows whether a later test step came by again.
    QByteArray gevraagd;
};
} // namespace

TEST(Webclient, AnswersWhateverTheStatusAndFollowsNoRedirect)
{
    Server goed("HTTP/1.1 200 OK\r\nX-Rate: 1\r\nx-rate: 2\r\nContent-Length: 2\r\n\r\nok");
    const auto antwoord = Webclient(5).stuur(goed.adres(u"/a"_s), "{\"a\":1}", "UTF-8");
    EXPECT_EQ(antwoord.status, 200);
    EXPECT_EQ(antwoord.inhoud, "ok");
    // Header names ignore case, and of two with the same name the first comes first.
    EXPECT_TRUE(antwoord.kop("X-RATE").startsWith('1'));
    EXPECT_TRUE(goed.gevraagd.contains("Content-Type: UTF-8\r\n") && goed.gevraagd.endsWith("{\"a\":1}"));

    Server druk("HTTP/1.1 429 Too Many\r\nRetry-After: 7\r\nContent-Length: 4\r\n\r\ndruk");
    const auto te = Webclient(5).haal(druk.adres(u"/?bearer_token=geheim"_s));
    EXPECT_EQ(te.status, 429);
    EXPECT_EQ(te.inhoud, "druk");
    EXPECT_EQ(te.kop("retry-after"), "7");

    // The redirect points to the first server, whose record would show the visit if it were
    // followed.
    Server elders("HTTP/1.1 302 Found\r\nLocation: " + goed.adres(u"/gestolen"_s).toEncoded() +
                  "\r\nContent-Length: 0\r\n\r\n");
    EXPECT_EQ(Webclient(5).haal(elders.adres(u"/?bearer_token=geheim"_s)).status, 302);
    EXPECT_FALSE(goed.gevraagd.contains("gestolen"));
}

TEST(Webclient, ErrorTextsHoldNoSecrets)
{
    Server fout("HTTP/1.1 500 Stuk\r\nContent-Length: 0\r\n\r\n");
    Server dicht("");
    // The address needs the port, so it is made before the server closes. After that the
    // connection is refused.
    const QUrl weg = dicht.adres(u"/x?bearer_token=geheim%20woord&a=1"_s);
    dicht.close();
    QUrl metNaam = fout.adres(u"/x?bearer_token=geheim%20woord&a=1#geheim"_s);
    metNaam.setUserInfo(u"piet:geheim"_s);
    // Four ways to fail: an error status, a closed port, a scheme that is not for the web and an
    // address that cannot be parsed. The secret stands in the query, the fragment, the password,
    // the path and the host, and "woord" finds it when only half is removed.
    for (const QUrl& adres : {metNaam, weg, QUrl(u"file:///etc/passwd?geheim"_s), QUrl(u"http://[geheim"_s)}) {
        const QString text = Webclient(5).haal(adres).fout;
        EXPECT_FALSE(text.isEmpty());
        EXPECT_FALSE(text.contains(u"geheim"_s) || text.contains(u"woord"_s)) << text.toStdString();
    }
}

TEST(Webclient, BreaksOffAnAnswerThatIsTooLarge)
{
    // Without a Content-Length the size is known only by counting what comes in. The part already
    // received is not passed on.
    Server groot("HTTP/1.1 200 OK\r\n\r\n" + QByteArray(Webclient::hoogsteAntwoord + 2, 'x'));
    const auto antwoord = Webclient(250).haal(groot.adres(u"/?bearer_token=geheim"_s));
    EXPECT_TRUE(antwoord.inhoud.isEmpty());
    EXPECT_TRUE(antwoord.fout.startsWith(u"Het antwoord is te groot"_s)) << antwoord.fout.toStdString();
}

TEST(Webclient, EndsInTime)
{
    Server stil("");
    QElapsedTimer klok;
    klok.start();
    EXPECT_EQ(Webclient(1).haal(stil.adres(u"/"_s)).status, 0);
    EXPECT_LT(klok.elapsed(), 10000);

    // One byte now and then is progress, but never a page or a package.
    Server traag("HTTP/1.1 200 OK\r\nContent-Length: 1000000\r\n\r\n", false);
    QTimer druppel;
    QObject::connect(&druppel, &QTimer::timeout, &traag, [&] {
        for (QTcpSocket* verbinding : traag.findChildren<QTcpSocket*>())
            verbinding->write("x");
    });
    druppel.start(50);
    klok.start();
    EXPECT_FALSE(Webclient(1).haal(traag.adres(u"/"_s)).fout.isEmpty());
    EXPECT_FALSE(Webclient(1).download(traag.adres(u"/"_s), testmap() + u"x.zip"_s).fout.isEmpty());
    EXPECT_LT(klok.elapsed(), 20000);

    Webclient client(60);
    // Breaks off from another thread, long before the limit of sixty seconds. The join comes
    // before the client goes out of scope.
    std::thread ander([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        client.afbreken();
    });
    klok.start();
    EXPECT_FALSE(client.haal(stil.adres(u"/"_s)).fout.isEmpty());
    EXPECT_LT(klok.elapsed(), 30000);
    ander.join();
}

TEST(Webclient, DownloadReplacesOnlyWhenComplete)
{
    const QString pad = testmap() + u"x.kplg"_s;
    const auto inhoud = [&] {
        Geheugenstroom uit;
        uit.laadUitBestand(pad);
        return uit.bytes();
    };
    Bestandssysteem::vervangBestand(pad, "oud");
    // Promises 100 bytes and closes after 4. The next server sends a complete answer, but its 404
    // may not replace the file either.
    Server half("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf");
    Server weg("HTTP/1.1 404 Weg\r\nContent-Length: 3\r\n\r\nweg");
    EXPECT_FALSE(Webclient(5).download(half.adres(u"/x"_s), pad).fout.isEmpty());
    EXPECT_FALSE(Webclient(5).download(weg.adres(u"/x"_s), pad).fout.isEmpty());
    Server goed("HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nnieuw");
    // What the progress function throws must reach the caller, with the old content still in
    // place.
    const auto stop = [](qint64, qint64) { throw Exception(u"genoeg"_s); };
    EXPECT_THROW(Webclient(5).download(goed.adres(u"/x"_s), pad, stop), Exception);
    EXPECT_EQ(inhoud(), "oud");

    qint64 ontvangen = 0, totaal = 0;
    const auto antwoord = Webclient(5).download(goed.adres(u"/x"_s), pad, [&](qint64 n, qint64 van) {
        ontvangen = n;
        totaal = van;
    });
    EXPECT_EQ(antwoord.fout, "");
    EXPECT_EQ(inhoud(), "nieuw");
    EXPECT_EQ(ontvangen, 5);
    EXPECT_EQ(totaal, 5);
}
