/*
 * Drives sorteer, which reaches its elements only through a compare and a swap callback on
 * indices, and checks the resulting order, the number of swaps and the number of comparisons. A
 * separate test runs zoekBinair over a plain int array with a comparison on raw pointers. The
 * string helper returns its own sorted copy, so each case starts from the literal it names.
 */
#include "services/sorteer.h"
#include <algorithm>
#include <gtest/gtest.h>
#include <random>
#include <string>
#include <vector>

namespace
{
// Sorts by the first character only; the rest tells equal elements apart.
std::vector<std::string> gesorteerd(std::vector<std::string> rij, int* wisselingen = nullptr)
{
    sorteer(
        0, int(rij.size()), [&](int i, int j) { return int(rij[i][0]) - int(rij[j][0]); },
        [&](int i, int j) {
            std::swap(rij[i], rij[j]);
            if (wisselingen)
                ++*wisselingen;
        });
    return rij;
}
} // namespace

TEST(Sorteer, GelijkeElementenKomenOveralInDezelfdeVolgordeUit)
{
    using Rij = std::vector<std::string>;
    // The sort is not stable: "2b" comes out before "2a" here, yet a fourth element puts them back
    // in input order. The exact outcome is pinned, so another algorithm fails here even if it
    // sorts correctly.
    EXPECT_EQ(gesorteerd({"2a", "2b", "1"}), (Rij{"1", "2b", "2a"}));
    EXPECT_EQ(gesorteerd({"2a", "2b", "1", "2c"}), (Rij{"1", "2a", "2b", "2c"}));
    int wisselingen = 0;
    gesorteerd({"2", "1"}, &wisselingen);
    EXPECT_EQ(wisselingen, 1);
    // The counter is not reset, so staying at 1 means that equal elements were not swapped.
    gesorteerd({"1a", "1b"}, &wisselingen);
    EXPECT_EQ(wisselingen, 1);
}

TEST(Sorteer, LangeRijenInElkeBeginvolgorde)
{
    std::mt19937 toeval(7);
    for (const int soort : {0, 1, 2, 3}) {
        std::vector<int> rij(200000);
        for (int i = 0; i < int(rij.size()); ++i)
            rij[i] = soort == 0 ? i : soort == 1 ? -i : soort == 2 ? 5 : int(toeval() % 1000);
        std::vector<int> verwacht = rij;
        std::sort(verwacht.begin(), verwacht.end());
        long vergelijkingen = 0;
        sorteer(
            0, int(rij.size()),
            [&](int i, int j) {
                ++vergelijkingen;
                return rij[i] < rij[j] ? -1 : rij[i] > rij[j];
            },
            [&](int i, int j) { std::swap(rij[i], rij[j]); });
        EXPECT_EQ(rij, verwacht);
        // For 200000 elements n log n is about 3.5 million, while a quadratic sort would need
        // billions of comparisons.
        EXPECT_LT(vergelijkingen, 12'000'000) << soort;
    }
}

TEST(Sorteer, BinairZoeken)
{
    // Of equal keys the leftmost counts: 20 gives 1. A missing key gives the place where it would
    // be inserted, so 25 gives 4 and 40 gives 5, the size.
    const std::vector<int> rij = {10, 20, 20, 20, 30};
    struct {
        int sleutel;
        bool gevonden;
        int positie;
    } gevallen[] = {{20, true, 1}, {25, false, 4}, {5, false, 0}, {40, false, 5}, {10, true, 0}, {30, true, 4}};
    const auto vergelijk = [](const void* a, const void* b) {
        return *static_cast<const int*>(a) - *static_cast<const int*>(b);
    };
    int positie = 99;
    for (const auto& geval : gevallen) {
        EXPECT_EQ(zoekBinair(&geval.sleutel, positie, rij.data(), sizeof(int), int(rij.size()), vergelijk),
                  geval.gevonden);
        EXPECT_EQ(positie, geval.positie) << geval.sleutel;
    }
    EXPECT_FALSE(zoekBinair(&positie, positie, nullptr, sizeof(int), 5, vergelijk));
    EXPECT_EQ(positie, 0);
}
