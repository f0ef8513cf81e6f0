/*
 * Writes time-stamped lines to a log file and hands the bare text to a log window. schrijfLogregel
 * builds the line before it takes `slot`, appends it under that lock and queues the text;
 * brengNaarVenster empties the queue and calls the window after the lock is released. The
 * functions that open, flush or empty the file take the same lock and share open(), which expects
 * it to be held. `pad` outlives the open file, so leegLogbestand can begin again after
 * sluitLogbestand.
 */
#include "logboek.h"
#include "nsKwistel.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/clsThread.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
#include "platform/stroom.h"
#include "services/nsKwistel.h"
#include <QCoreApplication>
#include <optional>

// The file is UTF-16 little-endian text after a byte-order mark, one line a call.
namespace
{
std::mutex slot; // guards everything below; nothing that logs is called while it is held
std::optional<Bestandsstroom> logbestand;
QString pad;
std::function<void(const QString&)> venster;
QStringList voorVenster; // what workers wrote and the window hasn't got yet

const QByteArray merk("\xFF\xFE", 2); // what every log begins with

QString maakRegel(const QString& text)
{
    // Date and time, down to the hundredths of a second.
    const QDateTime moment = buitenwereld().nu();
    // Only the date gets the other separator, and the last digit of the milliseconds is dropped:
    // 14:03:07:128 becomes 14:03:07:12.
    const QString nu = moment.toString(QStringLiteral("dd-MM-yyyy")).replace(u'-', buitenwereld().datumscheider()) +
                       moment.toString(QStringLiteral(" HH:mm:ss:zzz")).chopped(1);
    // The text is joined on afterwards, so a "%1" in it is not taken for a place to fill in.
    return QStringLiteral("%1 %2[0x%3]  -> ").arg(nu, versieTekst, QString::asprintf("%08X", huidigeThreadId())) + text;
}

// A line that the disk takes only in part is taken back, or every later one would be unreadable.
void voegToe(const QString& regel)
{
    // Two bytes a character: "abc" with its line end is 5 characters and 10 bytes.
    const qint64 einde = logbestand->positie(), aantal = regel.size() * 2;
    if (logbestand->schrijf(regel.utf16(), aantal) != aantal) {
        logbestand->zetGrootte(einde);
        logbestand->zoek(einde);
    }
}

void brengNaarVenster()
{
    // Window and queue are taken under the lock but the calls come after it, because a window that
    // logs would otherwise lock `slot` twice. Of several waiting calls the first takes all lines
    // and the rest find none.
    std::unique_lock vast(slot);
    const auto doel = venster;
    const QStringList regels = std::exchange(voorVenster, {});
    vast.unlock();
    if (doel)
        for (const QString& regel : regels)
            doel(regel);
}

// A log call never raises and never shows a message.
template <typename Werk> void inStilte(const char* plaats, Werk werk)
{
    try {
        werk();
    } catch (const std::exception& e) {
        Diagnose::uitzondering(QString::fromLatin1(plaats), e);
    }
}

void open()
{
    // A link counts as something that is there, and isLogbestand then refuses it, so nothing is
    // written through it.
    const bool isNieuw = !Bestandssysteem::bestaat(pad) && !Bestandssysteem::isKoppeling(pad);
    if (!isNieuw && !Logboek::isLogbestand(pad))
        return;
    Bestandssysteem::zetAttributen(pad, Bestandssysteem::normaal);
    logbestand.emplace(pad, isNieuw ? Bestandsstroom::maken : Bestandsstroom::schrijven);
    if (logbestand->grootte() == 0)
        logbestand->schrijfPrecies(merk.constData(), merk.size());
    if (logbestand->grootte() % 2) // half a character, after a crash
        logbestand->zetGrootte(logbestand->grootte() - 1);
    logbestand->naarEinde();
}
} // namespace

void Logboek::schrijfLogregel(const QString& text)
{
    inStilte("Logboek::schrijfLogregel", [&] {
        const QString regel = text.isEmpty() ? QString() : maakRegel(text);
        const bool toon = !text.isEmpty() && uitgebreidLoggen && eigenaarThreadId == 0;
        {
            const std::scoped_lock vast(slot);
            if (logbestand)
                voegToe(regel + QStringLiteral("\r\n"));
            if (!toon || !venster)
                return;
            // The main thread queues its line too, so what workers queued earlier is shown first.
            voorVenster << text;
        }
        if (isHoofdthread())
            brengNaarVenster();
        else if (QCoreApplication* toepassing = QCoreApplication::instance())
            QMetaObject::invokeMethod(toepassing, brengNaarVenster, Qt::QueuedConnection);
    });
}

void Logboek::openLogbestand(const QString& nieuwPad)
{
    const std::scoped_lock vast(slot);
    if (logbestand)
        return;
    pad = nieuwPad;
    inStilte("Logboek::openLogbestand", open);
}

bool Logboek::isLogbestand(const QString& bestand)
{
    if (!Bestandssysteem::bestaat(bestand) || Bestandssysteem::isKoppeling(bestand))
        return false;
    QByteArray begin(merk.size(), 0);
    begin.truncate(Bestandsstroom(bestand, Bestandsstroom::lezen).lees(begin.data(), begin.size()));
    // An empty file is accepted, and open() then gives it its mark. A file of one byte is refused.
    return begin.isEmpty() || begin == merk;
}

void Logboek::verplaatsLogbestand(const QString& van, const QString& naar)
{
    if (isLogbestand(van) && (!Bestandssysteem::bestaat(naar) || isLogbestand(naar)) &&
        !Bestandssysteem::vervangDoor(naar, van))
        Diagnose::fout(metReden(QStringLiteral("Logboek::verplaatsLogbestand: ") + naar));
}

void Logboek::sluitLogbestand()
{
    const std::scoped_lock vast(slot);
    logbestand.reset();
}

void Logboek::heropenLogbestanden()
{
    const std::scoped_lock vast(slot);
    if (!logbestand)
        return;
    inStilte("Logboek::heropenLogbestanden", [] {
        // If this raises, the stream is not reset and logging goes on with it.
        logbestand->naarSchijf();
        logbestand.reset();
        open();
    });
}

void Logboek::leegLogbestand()
{
    const std::scoped_lock vast(slot);
    if (pad.isEmpty())
        return;
    // Closed before it is deleted. What lies there and is no log stays, and open() refuses it too,
    // which leaves the log closed.
    logbestand.reset();
    inStilte("Logboek::leegLogbestand", [] {
        if (isLogbestand(pad))
            Bestandssysteem::verwijder(pad);
        open();
    });
}

bool Logboek::isOpen()
{
    const std::scoped_lock vast(slot);
    return logbestand.has_value();
}

QString Logboek::logbestandPad()
{
    const std::scoped_lock vast(slot);
    return pad;
}

void Logboek::zetVenster(std::function<void(const QString&)> nieuw)
{
    const std::scoped_lock vast(slot);
    venster = std::move(nieuw);
}

void Logboek::schrijfUitgebreid(const QString& text)
{
    if (uitgebreidLoggen)
        schrijfLogregel(text);
}
