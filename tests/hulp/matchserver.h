/*
 * Runs a small HTTP server inside the test and points the addresses in the settings at it. lees
 * gathers a request, keeps it in verzoeken and sends either the prepared bytes or a proper answer
 * built by the static functions. Those same functions let a test put together its own opToken and
 * opMatches. The server works through signals, so it answers only while the event loop of its
 * thread runs.
 */
#pragma once
#include "hulp/testomgeving.h"
#include "platform/clsThread.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QRegularExpression>
#include <QTcpServer>
#include <QTcpSocket>

// Stands in for both matching services on the loopback address, and switches online matching on. It brings a clock that
// the test can move while a worker reads it.
class Matchserver
{
public:
    static constexpr const char *token = "GeheimToken42", *sleutel = "0123456789abcdef0123456789abcdef";
    struct Verzoek {
        QByteArray kop, inhoud;
        // The second word of the request line: "POST /a HTTP/1.1" gives "/a".
        QByteArray pad() const { return kop.split(' ').value(1); }
        bool omToken() const { return inhoud.contains("<MessageType>5<"); }
    };

    Matchserver()
    {
        // The system picks a free port, so serverPort means something only after this.
        EXPECT_TRUE(server.listen(QHostAddress::LocalHost));
        QObject::connect(&server, &QTcpServer::newConnection, [this] {
            while (QTcpSocket* lijn = server.nextPendingConnection())
                QObject::connect(lijn, &QTcpSocket::readyRead, [this, lijn] { lees(lijn); });
        });
        auto& adressen = NsProgrammaSettings::WebAddress;
        const QString adres = QStringLiteral("http://127.0.0.1:%1").arg(server.serverPort());
        adressen.Program = adres;
        adressen.LocalService = adres;
        adressen.MyHeritage = adres;
        adressen.MyHeritageKey = QString::fromLatin1(sleutel);
        onlineSchakelaar = true;
        PreferencesOnlineServices.UseOnlineServices = true;
        PreferencesOnlineServices.UseMyHeritage = true;
    }
    // The threads stop first: they may still read the switches, and the clock, which goes away
    // after this body.
    ~Matchserver()
    {
        ClsThread::stopAlle(ClsThread::Bereik::programma);
        uitgebreidLoggen = myHeritageMonitor = onlineSchakelaar = alleenLezenModus = false;
        onlineServerStatus = 0;
    }

    void verstrijk(qint64 seconden) { klok.verzet += seconden; }

    // Each line in koppen must bring its own line ending, as Content-Length follows directly after
    // it.
    static QByteArray http(int status, const QByteArray& inhoud = {}, const QByteArray& koppen = {})
    {
        return "HTTP/1.1 " + QByteArray::number(status) + " X\r\nConnection: close\r\n" + koppen +
               "Content-Length: " + QByteArray::number(inhoud.size()) + "\r\n\r\n" + inhoud;
    }
    static QByteArray envelop(int type, const QByteArray& json)
    {
        return "<Message a=\"b\"><MessageType>" + QByteArray::number(type) + "</MessageType><JSON>" + json +
               "</JSON></Message>";
    }
    static QByteArray tokenantwoord(int minuten)
    {
        return http(200, envelop(5, R"({"bearer_token": ")" + QByteArray(token) + R"(", "life_time": )" +
                                        QByteArray::number(minuten) + '}'));
    }
    // The id comes back in both request_id and the link. The counts agree with each other: 2
    // pending records and 3 smart matches make 5.
    static QByteArray matches(const QByteArray& id)
    {
        return R"({"request_id": ")" + id + R"(", "link": "https:\/\/matches.example\/m?id=)" + id + R"(",
            "match_confidence": 10, "count": 5,
            "record_matches": {"pending": 2, "confirmed": 0, "rejected": 0},
            "smart_matches": {"pending": 3}, "all": {"pending": 5},
            "aggregate_value_add": {"all": {"score": 70, "factors": [{"name": "father", "modifier": "adds"}]},
              "record_matches": {"score": 40, "factors": [{"name": "BirthDate", "modifier": "adds"}]},
              "smart_matches": {"score": 30, "factors": [{"name": "spouse", "modifier": "improves"},
                                                         {"name": "additionalphoto", "modifier": "other"}]}}})";
    }

    // In order of arrival, those for a token included; a request is added once it is complete.
    std::vector<Verzoek> verzoeken;
    // The bytes that go back; none keeps the line open in silence. Without these the server answers as it should.
    std::optional<QByteArray> opToken, opMatches;
    std::function<void()> voorAntwoord; // happens once, between the next request and its answer

private:
    void lees(QTcpSocket* lijn)
    {
        // readyRead may come for each piece of a request. Peeking leaves the bytes where they are,
        // so the next call sees the request from its start again.
        const QByteArray alles = lijn->peek(lijn->bytesAvailable());
        const qsizetype begin = alles.indexOf("\r\n\r\n") + 4;
        const QRegularExpression lengte(QStringLiteral("(?i)content-length: (\\d+)"));
        // Without a blank line indexOf gives -1 and begin is 3. A request without a length counts
        // as one with 0 bytes of content.
        if (begin < 4 || alles.size() - begin < lengte.match(QString::fromLatin1(alles)).captured(1).toInt())
            return;
        lijn->readAll();
        const Verzoek& verzoek = verzoeken.emplace_back(Verzoek{alles.left(begin), alles.mid(begin)});
        // A request in XML gets its answer in an envelope, with "server" as id. Any other gets
        // bare JSON with the id from its own path, the 32 characters after "/matchingrequest-".
        const QByteArray goed = verzoek.inhoud.startsWith("<?xml")
                                    ? envelop(4, matches("server"))
                                    : matches(verzoek.pad().mid(qstrlen("/matchingrequest-"), 32));
        // Made up before voorAntwoord runs, so what that changes in opToken or opMatches counts
        // from the next request on.
        const QByteArray antwoord =
            verzoek.omToken() ? opToken.value_or(tokenantwoord(1440)) : opMatches.value_or(http(200, goed));
        // Emptied before it is called, so a request that arrives during the call does not start it
        // again.
        if (voorAntwoord)
            std::exchange(voorAntwoord, {})();
        if (antwoord.isEmpty())
            return;
        lijn->write(antwoord);
        // Closes only after the waiting bytes have been sent.
        lijn->disconnectFromHost();
    }

    // Starts as a copy of the test world and differs in its time: tijd plus the seconds added so
    // far. Opening an address goes to testwereld() itself, so it is noted there and not in the
    // copy.
    struct Klok : Testwereld {
        Klok() : Testwereld(testwereld()) {}
        QDateTime nu() const override { return tijd.addSecs(verzet); }
        bool open(const QUrl& adres) override { return testwereld().open(adres); }
        std::atomic<qint64> verzet = 0;
    } klok;
    // Must stay below klok: it is made later and destroyed earlier, so the clock exists as long as
    // it is in use.
    Buitenwereldwissel wissel{klok};
    QTcpServer server;
};
