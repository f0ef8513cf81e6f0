#include "templates/sets/clsSjabloonSet.h"
#include <gtest/gtest.h>
#include <random>
#include <set>

// The index grows, collides and closes its gaps many times over; a plain set tells what must be found.
TEST(Setindex, EenGroteSetVindtWatErinZitNaToevoegenEnVerwijderen)
{
    ClsSjabloonSetEvents set(true);
    std::set<unsigned> model;
    std::mt19937 toeval(1);
    for (int stap = 0; stap < 20000; ++stap) {
        const unsigned nummer = toeval() % 500;
        const ClsSjabloonEvent event{0, QString::number(nummer)};
        if (toeval() % 2)
            ASSERT_EQ(set.voegToe(event), model.insert(nummer).second ? srToegevoegd : srAlAanwezig) << stap;
        else
            ASSERT_EQ(set.verwijder(event), model.erase(nummer) ? srVerwijderd : srNietAanwezig) << stap;
    }
    EXPECT_EQ(set.aantal(), int(model.size()));
}
