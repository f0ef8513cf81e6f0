/*
 * Checks that magWijzigen() says yes in both threads while alleenLezenModus is off, and while it
 * is on says yes just in the thread recorded in eigenaarThreadId.
 */
#include "platform/clsThread.h"
#include "services/nsKwistel.h"
#include <gtest/gtest.h>
#include <thread>

TEST(Bewaking, AlleenDeEigenaarWijzigt)
{
    const auto inAndereDraad = [] {
        bool mag = false;
        // The join makes sure that mag has been written before it is read.
        std::thread([&] { mag = magWijzigen(); }).join();
        return mag;
    };
    EXPECT_TRUE(magWijzigen());
    alleenLezenModus = true;
    EXPECT_FALSE(magWijzigen()); // no owner: nobody, the main thread included
    EXPECT_FALSE(inAndereDraad());
    eigenaarThreadId = huidigeThreadId();
    EXPECT_TRUE(magWijzigen());
    EXPECT_FALSE(inAndereDraad());
    alleenLezenModus = false;
    EXPECT_TRUE(inAndereDraad()); // whatever owner is recorded
    // The owner is a global, so later tests would inherit it.
    eigenaarThreadId = 0;
}
