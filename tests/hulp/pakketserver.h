/*
 * Serves prepared answers by path from a thread of its own, and brings helpers to make packages
 * and to compare folders. A test puts an answer in with zet or zetAntwoord, gets the address for
 * it and hands that to the code under test. The answers are shared between the two threads under
 * slot. bytesVan, sha256Van and beeldVan turn files into values that a test can compare.
 */
#pragma once
#include "hulp/proefbestanden.h"
#include "platform/zipArchief.h"
#include <QCryptographicHash>
#include <QDirIterator>
#include <QMap>
#include <QTcpServer>
#include <QTcpSocket>
#include <future>
#include <mutex>
#include <thread>

// A web server on the loopback address. It has a thread of its own, because the main thread handles no events while
// it waits for an installation.
class Pakketserver
{
public:
    Pakketserver()
    {
        // The server has to be made in the thread that uses it, so the port is known only there.
        // The promise brings it over, and the constructor returns when the server is listening.
        std::promise<quint16> luistert;
        auto gestart = luistert.get_future();
        thread = std::jthread([this, luistert = std::move(luistert)](const std::stop_token& stop) mutable {
            QTcpServer server;
            server.listen(QHostAddress::LocalHost);
            luistert.set_value(server.serverPort());
            while (!stop.stop_requested())
                if (server.waitForNewConnection(10))
                    beantwoord(*server.nextPendingConnection());
        });
        poort = gestart.get();
    }
    QString adres(const QString& pad = {}) const { return QStringLiteral("http://127.0.0.1:%1").arg(poort) + pad; }
    // Each answers the address. `tekort` is the number of bytes that are promised and never sent.
    QString zet(const QString& pad, const QByteArray& inhoud, int tekort = 0)
    {
        // With a tekort the client is told to expect more than it gets before the line closes: a
        // download that breaks off.
        return zetAntwoord(pad, "HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: " +
                                    QByteArray::number(inhoud.size() + tekort) + "\r\n\r\n" + inhoud);
    }
    QString zetAntwoord(const QString& pad, const QByteArray& antwoord) // empty: it keeps silent
    {
        const std::scoped_lock vast(slot);
        antwoorden[pad] = antwoord;
        return adres(pad);
    }
    std::atomic<int> verzoeken = 0;

private:
    void beantwoord(QTcpSocket& verbinding)
    {
        QByteArray verzoek;
        while (!verzoek.contains("\r\n\r\n") && verbinding.waitForReadyRead())
            verzoek += verbinding.readAll();
        // Counts requests for unknown paths and silent ones too.
        ++verzoeken;
        const std::scoped_lock vast(slot);
        const QByteArray antwoord = antwoorden.value(QString::fromLatin1(verzoek.split(' ').value(1)),
                                                     "HTTP/1.1 404 Weg\r\nContent-Length: 3\r\n\r\nweg");
        // The socket belongs to the server, so the line stays open without an answer until the
        // server goes.
        if (antwoord.isEmpty())
            return;
        verbinding.write(antwoord);
        // No event loop runs in this thread, so the bytes leave only while it waits here.
        while (verbinding.bytesToWrite() > 0 && verbinding.waitForBytesWritten()) {
        }
        verbinding.close();
    }

    std::mutex slot;
    QMap<QString, QByteArray> antwoorden;
    quint16 poort = 0;
    // Must stay the last member: it is destroyed first, which stops and joins the thread while
    // slot and antwoorden still exist.
    std::jthread thread;
};

using Bestanden = QMap<QString, QByteArray>; // contents by name

// A file that cannot be opened gives the same as an empty one.
inline QByteArray bytesVan(const QString& pad)
{
    QFile bestand(pad);
    return bestand.open(QIODevice::ReadOnly) ? bestand.readAll() : QByteArray();
}

inline QString maakPakket(const QString& naam, const Bestanden& inhoud)
{
    // Entries go in by sorted name and with the time of the test world, not that of the clock.
    ZipSchrijver zip(testmap() + naam);
    for (auto bestand = inhoud.begin(); bestand != inhoud.end(); ++bestand)
        zip.voegToe(bestand.key(), bestand.value(), testwereld().tijd);
    zip.sluit();
    return testmap() + naam;
}

inline QByteArray sha256Van(const QByteArray& bytes)
{
    return QCryptographicHash::hash(bytes, QCryptographicHash::Sha256).toHex();
}

inline void schrijfBestanden(const QString& map, const Bestanden& inhoud)
{
    for (auto bestand = inhoud.begin(); bestand != inhoud.end(); ++bestand)
        schrijfProefbestand(map + bestand.key(), bestand.value());
}

// Every file below a folder, hidden ones too, as "name=content name=content". The lists of what was delivered are left
// out.
inline QString beeldVan(const QString& map)
{
    QStringList bestanden;
    for (QDirIterator i(map, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories); i.hasNext();) {
        const QString pad = i.next();
        if (i.fileName().startsWith(QStringLiteral(".geleverd")))
            continue;
        bestanden << QDir(map).relativeFilePath(pad) + u'=' + leesProefbestand(pad);
    }
    // The iterator promises no order, so sorting makes two pictures comparable: "a=1 b/c=2".
    bestanden.sort();
    return bestanden.join(u' ');
}
