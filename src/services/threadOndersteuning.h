#pragma once
#include "platform/clsThread.h"
#include <QDateTime>

// Owns one worker for a window: starts it, ends it or waits for it, and writes that to the log while detailed logging
// is on. A second start is refused while a worker is held. For the main thread only.
class ThreadOndersteuning
{
public:
    // The word of the log lines: "verwanten" gives "start verwanten-thread [...]".
    explicit ThreadOndersteuning(const QString& threadwoord) : woord(threadwoord) {}
    ~ThreadOndersteuning();
    ThreadOndersteuning(const ThreadOndersteuning&) = delete;
    ThreadOndersteuning& operator=(const ThreadOndersteuning&) = delete;

    // `maak` builds the worker with its OnTerminate; it is called only when none is held. False: refused.
    bool start(const std::function<std::unique_ptr<ClsThread>()>& maak);
    // `normaal`: called by the worker's own OnTerminate; lets go of it, so that the next can start at once. Otherwise
    // asks it to end and waits; its OnTerminate doesn't come any more.
    void stop(bool normaal);
    // Lets the worker finish its work and waits; its OnTerminate doesn't come any more.
    void wacht(bool metLogregel = false);
    // Asks the worker to end and forgets it without waiting, for one that hangs on the network.
    void laatLos();

    bool isGestopt() const { return !thread; }
    ClsThread* worker() const { return thread.get(); }

private:
    void schrijfStop(const char* afloop) const;
    QString verstreken() const;
    QString nummer() const;

    QString woord;
    std::unique_ptr<ClsThread> thread;
    QDateTime begonnen;
};
