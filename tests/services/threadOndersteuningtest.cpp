/*
 * Checks that ThreadOndersteuning holds one worker at a time, refuses a second start while it
 * runs, and becomes free again after a stop or a normal end. The workers share an atomic counter
 * with the test: each adds one when it starts and runs on while the total is below 100, so the
 * test sets it to 100 to let workers end by themselves. The last test reads the same steps back
 * from the log, with the clock of the test world to fix the times.
 */
#include "services/threadOndersteuning.h"
#include "hulp/testomgeving.h"
#include "services/logboek.h"
#include "services/nsKwistel.h"
#include <QCoreApplication>

namespace
{
class Teller : public ClsThread
{
public:
    explicit Teller(std::atomic<int>& stand) : ClsThread(QStringLiteral("Teller")), stand(stand) {}
    // Has to happen here and not in the base class: Execute uses stand, which is gone once this
    // destructor has finished.
    ~Teller() override { stopEnWacht(); }

private:
    void Execute() override
    {
        ++stand;
        // Ends when the counter reaches 100 or when slaap returns false, which is how a stop gets
        // through within about a millisecond.
        while (stand < 100 && slaap(std::chrono::milliseconds(1)))
            ;
    }
    std::atomic<int>& stand;
};
} // namespace

TEST(ThreadOndersteuning, HoldsOneWorkerAtATime)
{
    std::atomic<int> stand = 0;
    int beeindigd = 0;
    ThreadOndersteuning steun(QStringLiteral("proef"));
    const auto maak = [&] {
        auto thread = std::make_unique<Teller>(stand);
        thread->OnTerminate = [&] {
            // Reports a normal end, after which steun accepts the next start.
            steun.stop(true);
            ++beeindigd;
        };
        return thread;
    };
    steun.stop(false); // nothing to stop
    EXPECT_TRUE(steun.start(maak));
    EXPECT_FALSE(steun.start(maak));
    steun.stop(false); // ends it, and its ending is not told
    EXPECT_TRUE(steun.isGestopt());
    EXPECT_EQ(beeindigd, 0);

    stand = 100; // ends by itself
    EXPECT_TRUE(steun.start(maak));
    // The handler adds to a plain int, so it has to run in this thread. It does so from the event
    // loop, and waiting without processing events would never end.
    while (!beeindigd)
        QCoreApplication::processEvents(QEventLoop::AllEvents, 10);
    EXPECT_TRUE(steun.start(maak)); // free again, although the former may still be on its way out
    steun.wacht();
    // Two workers started from 100. The second was ended by wacht, and beeindigd staying at 1
    // shows that its handler did not run.
    EXPECT_EQ(stand, 102);
    EXPECT_EQ(beeindigd, 1);
}

TEST(ThreadOndersteuning, LogTellsStartAndEnd)
{
    QStringList regels;
    Logboek::zetVenster([&](const QString& regel) { regels << regel; });
    uitgebreidLoggen = true;
    std::atomic<int> stand = 0;
    ThreadOndersteuning steun(QStringLiteral("verwanten"));
    const auto maak = [&] { return std::make_unique<Teller>(stand); };
    steun.stop(false);
    steun.start(maak);
    // Taken now because the worker is no longer held after the stop, while the expected lines need
    // its id.
    const QString id = QString::asprintf("[%08X]", steun.worker()->threadId());
    steun.start(maak);
    testwereld().tijd = testwereld().tijd.addMSecs(3723450); // an hour, two minutes, three seconds and 45 hundredths
    steun.stop(false);
    stand = 100;
    steun.start(maak);
    const QString tweede = QString::asprintf("[%08X]", steun.worker()->threadId());
    steun.stop(true);
    steun.start(maak);
    steun.wacht(true);
    uitgebreidLoggen = false;
    // The callback refers to the local list, so it must be gone before the test returns.
    Logboek::zetVenster({});
    for (QString& regel : regels) // the id of the last worker
        if (regel.startsWith(QStringLiteral("00:00:00:00 start")) && !regel.contains(id) && !regel.contains(tweede))
            regel = QStringLiteral("laatste");
    // The empty lines between them go to the file only.
    const QStringList verwacht = {"12:00:00:00 stop verwanten-thread [00000000]: thread was niet gestart",
                                  "00:00:00:00 start verwanten-thread " + id,
                                  "00:00:00:00 start verwanten-thread " + id + ": [FOUT] thread loopt nog",
                                  "01:02:03:45 stop verwanten-thread " + id + ": afgebroken",
                                  "00:00:00:00 start verwanten-thread " + tweede,
                                  "00:00:00:00 stop verwanten-thread " + tweede + ": normaal gestopt",
                                  "laatste",
                                  "00:00:00:00 stop verwanten-thread: normaal gestopt"};
    EXPECT_EQ(regels.join(u'\n'), verwacht.join(u'\n'));
}
