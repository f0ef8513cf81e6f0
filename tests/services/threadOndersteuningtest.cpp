#include "services/threadOndersteuning.h"
#include "hulp/testomgeving.h"
#include <QCoreApplication>

namespace
{
class Teller : public ClsThread
{
public:
    explicit Teller(std::atomic<int>& stand) : ClsThread(QStringLiteral("Teller")), stand(stand) {}
    ~Teller() override { stopEnWacht(); }

private:
    void Execute() override
    {
        ++stand;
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
    while (!beeindigd)
        QCoreApplication::processEvents(QEventLoop::AllEvents, 10);
    EXPECT_TRUE(steun.start(maak)); // free again, although the former may still be on its way out
    steun.wacht();
    EXPECT_EQ(stand, 102);
    EXPECT_EQ(beeindigd, 1);
}
