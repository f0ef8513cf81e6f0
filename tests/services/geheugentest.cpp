/*
 * Tests an allocator that hands out blocks in fixed size classes, and the array functions that
 * keep their elements in such a block. The array calls take the block pointer by reference, since
 * growing may move the block and removing the last element sets it to null. Contents are compared
 * with a std::vector that undergoes the same steps, and a last test lets four threads allocate and
 * free at once.
 */
#include "services/nsGeheugen.h"
#include <cstring>
#include <gtest/gtest.h>
#include <thread>
#include <vector>

using namespace NsGeheugen;

TEST(Geheugen, BlokkenPerKlasse)
{
    // Apart from the request, a block needs 8 bytes of header and 1 in reserve, and the total goes
    // up to the next class. So 7 makes 16, which leaves 8, but 8 makes 17, which goes up to 32 and
    // leaves 24. Beyond 1048576 the total grows here by that same amount.
    struct {
        std::uint32_t gevraagd, capaciteit;
    } gevallen[] = {{7, 8}, {8, 24}, {503, 504}, {504, 1016}, {1048567, 1048568}, {1048568, 1048568 + 1048576}};
    for (const auto& geval : gevallen) {
        void* blok = NieuwGeheugenblok(geval.gevraagd);
        EXPECT_EQ(capaciteit(blok), geval.capaciteit);
        std::memset(blok, 0xAB, geval.capaciteit); // the sanitizer watches the edge
        GeefGeheugenblokVrij(blok);
    }
    EXPECT_EQ(NieuwGeheugenblok(0), nullptr);
    // With its header and reserve it no longer fits in 32 bits: refused, not cut down to a tiny block.
    EXPECT_EQ(NieuwGeheugenblok(0xFFFFFFFA), nullptr);

    void* oud = NieuwGeheugenblok(100);
    GeefGeheugenblokVrij(oud);
    // Requests of 100 and 60 both end up in the class of 128 bytes, so the block that was just
    // freed comes back.
    EXPECT_EQ(NieuwGeheugenblok(60), oud);
    EXPECT_EQ(GeefGeheugenblokVrij(oud), nullptr);
}

TEST(Geheugen, ReeksVanElementen)
{
    void* blok = nullptr;
    std::vector<std::int32_t> verwacht;
    // The value is stored after the insertion, through the pointer as it is then, because the call
    // opens the gap and may have moved the block.
    const auto zet = [&](int index, std::int32_t waarde) {
        ASSERT_TRUE(VoegElementIn(blok, index, int(verwacht.size()), 4));
        static_cast<std::int32_t*>(blok)[index] = waarde;
        verwacht.insert(verwacht.begin() + index, waarde);
    };
    // The index stays between 0 and i, so it is valid each time. For i = 1 it is 1, at the end;
    // for i = 3 it is 21 % 4 = 1, in the middle.
    for (int i = 0; i < 300; ++i)
        zet(i * 7 % (i + 1), i);
    EXPECT_EQ(std::memcmp(blok, verwacht.data(), verwacht.size() * 4), 0);

    // With 300 elements, inserting at 300 would be appending, so 301 is the first index refused;
    // for removal that is 300.
    EXPECT_FALSE(VoegElementIn(blok, 301, 300, 4));
    EXPECT_FALSE(VerwijderElement(blok, 300, 300, 4));
    EXPECT_FALSE(VerwijderElement(blok, -1, 300, 4));
    // The product passes 32 bits; nothing may be taken for a small block.
    EXPECT_FALSE(MaakRuimte(blok, 0x7FFFFFFF, 0x7FFFFFFF));
    // The refused calls must leave the block as it was, since the loop below goes on with it.
    EXPECT_FALSE(WijzigGrootte(blok, 0));
    while (!verwacht.empty()) {
        const int index = int(verwacht.size()) / 2;
        ASSERT_TRUE(VerwijderElement(blok, index, int(verwacht.size()), 4));
        verwacht.erase(verwacht.begin() + index);
        ASSERT_TRUE(verwacht.empty() || std::memcmp(blok, verwacht.data(), verwacht.size() * 4) == 0);
    }
    EXPECT_EQ(blok, nullptr);
}

TEST(Geheugen, GroeienBehoudtDeInhoudEnWistDeRest)
{
    char* blok = static_cast<char*>(NieuwGeheugenblok(8));
    std::memcpy(blok, "abcdefg", 8);
    ASSERT_TRUE(WijzigGrootte(blok, 5000));
    EXPECT_STREQ(blok, "abcdefg");
    // The old block had room for 24 bytes although 8 were asked for. Zeros are expected from byte
    // 24 on, where the growth begins.
    EXPECT_EQ(std::count(blok + 24, blok + 5000, '\0'), 5000 - 24);
    void* los = GeefGeheugenblokVrij(blok);
    EXPECT_TRUE(MaakRuimte(los, 3, 100)); // room for four, also when there was nothing yet
    // Index 3 needs four elements of 100 bytes.
    EXPECT_GE(capaciteit(los), 400u);
    GeefGeheugenblokVrij(los);
}

TEST(Geheugen, DradenGevenElkaarsBlokkenDoor)
{
    // The jthreads join when the vector is destroyed, so the test doesn't end before they do.
    std::vector<std::jthread> draden;
    for (int d = 0; d < 4; ++d)
        draden.emplace_back([d] {
            for (int i = 0; i < 20000; ++i) {
                auto* blok = static_cast<int*>(NieuwGeheugenblok(16));
                *blok = d;
                // Gives the other threads a turn while this block is in use. If one of them got
                // the same block, its number would replace d.
                std::this_thread::yield();
                ASSERT_EQ(*blok, d);
                GeefGeheugenblokVrij(blok);
            }
        });
}
