/*
 * Checks worker threads that hand calls to the main thread and wait for them. Such a call is
 * served while the main thread waits for a worker or runs its event loop; without that, both sides
 * would wait for each other. The tests follow a worker through its start, its calls, its ending
 * through OnTerminate and its stop, alone or together with others.
 */
#include "hulp/testomgeving.h"
#include "platform/clsThread.h"
#include "platform/diagnose.h"
#include "platform/uitzondering.h"
#include <QCoreApplication>
#include <QElapsedTimer>

using namespace std::chrono_literals;

namespace
{
class Werker : public ClsThread
{
public:
    explicit Werker(std::function<void(Werker&)> taak) : ClsThread(QStringLiteral("Proefthread")), werk(std::move(taak))
    {
    }
    // The thread must have stopped before werk is destroyed, as Execute() is still using it. A
    // base class destructor would be too late.
    ~Werker() override { stopEnWacht(); }
    using ClsThread::slaap;
    using ClsThread::synchroniseer;

private:
    void Execute() override { werk(*this); }
    std::function<void(Werker&)> werk;
};

// Lets the event loop run until something is so; false after ten seconds.
bool totdat(const std::function<bool()>& klaar)
{
    QElapsedTimer klok;
    klok.start();
    while (!klaar() && klok.elapsed() < 10000)
        QCoreApplication::processEvents(QEventLoop::AllEvents, 10);
    return klaar();
}
} // namespace

TEST(Thread, WaitingServesCallsAndBringsExceptionsBack)
{
    QStringList gebeurd;
    const auto opHoofd = [&](const QString& wat) {
        EXPECT_TRUE(isHoofdthread()) << wat.toStdString();
        gebeurd << wat;
    };
    // Each call is finished before synchroniseer() returns, so the list needs no lock and its
    // order is fixed. What a call throws on the main thread comes out in the worker, which catches
    // it here.
    Werker werker([&](Werker& w) {
        EXPECT_FALSE(isHoofdthread());
        EXPECT_EQ(huidigeThreadId(), w.threadId());
        w.synchroniseer([&] { opHoofd(QStringLiteral("eerst")); });
        try {
            w.synchroniseer([] { throw EBestandsfout(QStringLiteral("schijf vol")); });
        } catch (const EBestandsfout& e) {
            const QString text = e.Message;
            w.synchroniseer([&] { opHoofd(text); });
        }
    });
    werker.OnTerminate = [&] { opHoofd(QStringLiteral("einde")); };
    EXPECT_NE(werker.threadId(), 0u); // known before the start
    EXPECT_NE(werker.threadId(), huidigeThreadId());
    werker.wacht(); // a thread that nobody started is started
    EXPECT_EQ(gebeurd, QStringList({"eerst", "schijf vol", "einde"}));
}

TEST(Thread, CallsArriveThroughTheEventLoopToo)
{
    int som = 0;
    Werker een([&](Werker& w) {
        // Both workers add to som without a lock, because the additions themselves all run on the
        // main thread.
        for (int i = 0; i < 100; ++i)
            w.synchroniseer([&] { ++som; });
    });
    Werker twee([&](Werker& w) {
        for (int i = 0; i < 100; ++i)
            w.synchroniseer([&] { ++som; });
    });
    een.start();
    twee.start();
    EXPECT_TRUE(totdat([&] { return een.isKlaar() && twee.isKlaar(); }));
    EXPECT_EQ(som, 200);
}

TEST(Thread, NeverStartedNeverRuns)
{
    bool gedraaid = false;
    {
        Werker weg([&](Werker&) { gedraaid = true; });
        weg.OnTerminate = [&] { gedraaid = true; };
    }
    EXPECT_FALSE(gedraaid);
}

TEST(Thread, FailureIsNotedAndStillEnds)
{
    QStringList notities;
    Diagnose::luister([&](const QString& regel) { notities << regel; });
    bool geeindigd = false;
    Werker werker([](Werker&) { throw Exception(QStringLiteral("stuk")); });
    werker.OnTerminate = [&] { geeindigd = true; };
    werker.wacht();
    // The listener refers to a local list and must be taken away before that is gone.
    Diagnose::luister({});
    EXPECT_TRUE(geeindigd);
    EXPECT_EQ(notities, QStringList("Proefthread: stuk"));
}

TEST(Thread, StopEndsSleepAndTakesBackTheEnding)
{
    QElapsedTimer klok;
    klok.start();
    bool geeindigd = false, uitgeslapen = true;
    // slaap() gives false when it was cut short. The stop may even come before the sleep begins,
    // and then the sleep must end at once as well.
    Werker werker([&](Werker& w) { uitgeslapen = w.slaap(60s); });
    werker.OnTerminate = [&] { geeindigd = true; };
    werker.start();
    // Cleared after the start: an ending that has not been delivered yet must no longer arrive.
    werker.OnTerminate = nullptr;
    werker.stopEnWacht();
    EXPECT_FALSE(uitgeslapen);
    EXPECT_FALSE(geeindigd);
    EXPECT_LT(klok.elapsed(), 30000);
}

TEST(Thread, CanBeLetGoInItsOwnEnding)
{
    std::atomic<int> bestaand = 0;
    struct Getelde : Werker {
        Getelde(std::atomic<int>& t) : Werker([](Werker&) {}), teller(t) { ++teller; }
        ~Getelde() override
        {
            stopEnWacht();
            --teller;
        }
        std::atomic<int>& teller;
    };
    std::unique_ptr<ClsThread> werker = std::make_unique<Getelde>(bestaand);
    // The handler belongs to the worker that it lets go. Destroying the worker right here would
    // destroy the function that is running, so it is handed over to be cleared away later.
    werker->OnTerminate = [&] { ClsThread::ruimLaterOp(std::move(werker)); };
    werker->start();
    EXPECT_TRUE(totdat([&] { return bestaand == 0; }));
}

TEST(Thread, StoppingAllJoinsTheWorkersOfTheTreeAndLeavesTheOthers)
{
    struct Zoeker : ClsThread {
        Zoeker() : ClsThread(QStringLiteral("Zoeker"), Bereik::programma) {}
        ~Zoeker() override { stopEnWacht(); }
        void Execute() override { slaap(1h); }
    } zoeker;
    // Keeps calling the main thread until it is stopped, so stopAlle() has to serve calls while it
    // waits.
    const auto praat = [](Werker& w) {
        while (!w.Terminated())
            w.synchroniseer([] {});
    };
    Werker eerste(praat), opvolger(praat);
    // The successor may start while stopAlle() is already waiting for the first, and must then be
    // stopped too.
    eerste.OnTerminate = [&] { opvolger.start(); };
    zoeker.start();
    eerste.start();

    ClsThread::stopAlle(ClsThread::Bereik::stamboom);
    EXPECT_TRUE(eerste.isKlaar() && opvolger.isKlaar());
    EXPECT_FALSE(zoeker.Terminated());
    ClsThread::stopAlle(ClsThread::Bereik::programma);
    EXPECT_TRUE(zoeker.isKlaar());
}

TEST(Thread, StoppingAllFromAWorkersOwnCallDoesNotWaitForThatWorker)
{
    // The worker waits for this call to return, so waiting for the worker inside it would never
    // end. stopAlle() only marks it as terminated here, and wacht() joins it.
    Werker werker([](Werker& w) { w.synchroniseer([] { ClsThread::stopAlle(ClsThread::Bereik::stamboom); }); });
    werker.wacht();
    EXPECT_TRUE(werker.Terminated());
}
