/*
 * Keeps at most one worker in `thread` and offers several ways to part from it: after its own end,
 * by stopping it, by waiting for it, or by letting it go. Where the worker is cut off from its
 * window, OnTerminate is cleared first, so that it can't call back. `begonnen` serves only the
 * times in the log.
 */
#include "threadOndersteuning.h"
#include "logboek.h"
#include "meldingen.h"
#include "nsKwistel.h"
#include "platform/buitenwereld.h"

ThreadOndersteuning::~ThreadOndersteuning()
{
    if (thread)
        stop(false);
}

QString ThreadOndersteuning::nummer() const
{
    return QString::asprintf("[%08X]", thread ? thread->threadId() : 0u);
}

// Hours, minutes, seconds and hundredths since the start; the time of day when nothing was ever started.
QString ThreadOndersteuning::verstreken() const
{
    const QDateTime nu = buitenwereld().nu();
    // A clock that was set back gives 0, not a negative time.
    const qint64 duur =
        begonnen.isValid() ? std::max<qint64>(begonnen.msecsTo(nu), 0) : nu.time().msecsSinceStartOfDay();
    // 3725450 ms becomes 01:02:05:45; the hours start again at 0 after 99.
    return QString::asprintf("%02d:%02d:%02d:%02d", int(duur / 3600000 % 100), int(duur / 60000 % 60),
                             int(duur / 1000 % 60), int(duur / 10 % 100));
}

void ThreadOndersteuning::schrijfStop(const char* afloop) const
{
    if (uitgebreidLoggen)
        Logboek::schrijfLogregel(verstreken() + QStringLiteral(" stop %1-thread %2: ").arg(woord, nummer()) +
                                 QLatin1String(afloop));
}

bool ThreadOndersteuning::start(const std::function<std::unique_ptr<ClsThread>()>& maak)
{
    const bool vrij = !thread;
    if (vrij) {
        thread = maak();
        thread->start();
    }
    if (uitgebreidLoggen) {
        Logboek::schrijfLogregel({});
        Logboek::schrijfLogregel(QStringLiteral("00:00:00:00 start %1-thread %2").arg(woord, nummer()) +
                                 (vrij ? QString() : QStringLiteral(": [FOUT] thread loopt nog")));
        if (vrij)
            begonnen = buitenwereld().nu();
    }
    return vrij;
}

void ThreadOndersteuning::stop(bool normaal)
{
    schrijfStop(normaal ? "normaal gestopt" : thread ? "afgebroken" : "thread was niet gestart");
    if (normaal) {
        // Copied first, because the next line hands the worker away.
        const QString fout = thread ? thread->afgebrokenDoor : QString();
        // The worker's OnTerminate may still be running here, so the worker isn't destroyed on the
        // spot. `thread` is empty at once, which lets start accept a new one.
        ClsThread::ruimLaterOp(std::move(thread));
        if (!fout.isEmpty()) // half a list would pass for the whole
            toonFout(fout);
    } else if (thread) {
        thread->OnTerminate = nullptr;
        thread->stopEnWacht();
        thread.reset();
    }
}

void ThreadOndersteuning::wacht(bool metLogregel)
{
    if (!thread)
        return;
    thread->OnTerminate = nullptr;
    thread->wacht();
    thread.reset();
    // The worker is already gone, so this line carries no number; nummer() would give zeros.
    if (metLogregel && uitgebreidLoggen)
        Logboek::schrijfLogregel(verstreken() + QStringLiteral(" stop %1-thread: normaal gestopt").arg(woord));
}

void ThreadOndersteuning::laatLos()
{
    // Written while the worker is still held, since the line contains its number.
    schrijfStop(thread ? "afgebroken" : "thread was niet gestart");
    if (!thread)
        return;
    thread->OnTerminate = nullptr;
    thread->Terminate();
    // Passes on the ownership, so the window needn't wait for the worker to end.
    ClsThread::ruimLaterOp(std::move(thread));
}
