#pragma once
#include <QByteArray>
#include <QList>
#include <QPair>
#include <QString>
#include <QUrl>
#include <atomic>
#include <functional>

class QNetworkReply;

// Blocking requests for worker threads. No redirect is followed, every request ends in time, an answer that is too
// large is broken off, and an error text never shows the query of an address.
class Webclient
{
public:
    struct Antwoord {
        int status = 0; // 0: no answer at all
        QByteArray inhoud;
        QList<QPair<QByteArray, QByteArray>> koppen;
        QString fout;
        QByteArray kop(const QByteArray& naam) const; // first of that name, without case
    };
    static constexpr qint64 hoogsteAntwoord = 32 << 20;        // bytes; a list of all versions takes some thousands
    static constexpr qint64 hoogsteDownload = qint64(2) << 30; // the largest package takes some hundred millions

    explicit Webclient(int seconden = 30);
    void afbreken() { stop = true; }   // from any thread
    std::function<bool()> moetStoppen; // asked now and then during a request; true ends it
    QByteArray agent;                  // what the client calls itself; empty: the toolkit's name

    Antwoord haal(const QUrl& adres);
    Antwoord stuur(const QUrl& adres, const QByteArray& inhoud, const QByteArray& inhoudstype);
    // Writes beside the target and renames when complete. `voortgang` gets received and total (0: unknown); what it
    // raises ends the download and goes on to the caller.
    Antwoord download(const QUrl& adres, const QString& pad, const std::function<void(qint64, qint64)>& voortgang = {});

    static QString zonderGeheimen(const QUrl& adres);
    static bool isVerbonden();

private:
    Antwoord vraag(const QUrl& adres, const QByteArray* inhoud, const QByteArray& inhoudstype,
                   const std::function<void(QNetworkReply&)>& ontvangst);
    int seconden;
    std::atomic<bool> stop = false;
};
