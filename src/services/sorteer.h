#pragma once
#include <cstddef>

// Sorting and searching of tables that are reached by index: every index, text list and translation table uses these
// two, so that equal elements come out in the same order everywhere. Compare results are below 0, 0 or above 0.

// -1, 0 or 1.
template <typename T> constexpr int oplopend(const T& a, const T& b)
{
    return int(b < a) - int(a < b);
}

namespace NsSorteer
{
template <typename Vergelijk, typename Verwissel>
void sorteerDeel(int laag, int hoog, Vergelijk& vergelijk, Verwissel& verwissel)
{
    while (laag < hoog) {
        int spil = (laag + hoog) / 2; // followed when it is exchanged
        int i = laag, j = hoog;
        while (i <= j) {
            while (i <= hoog && i != spil && vergelijk(i, spil) < 0)
                ++i;
            while (j >= 0 && j != spil && vergelijk(j, spil) > 0)
                --j;
            if (i > j)
                break;
            if (i != j && vergelijk(i, j) != 0) {
                verwissel(i, j);
                if (spil == j)
                    spil = i;
                else if (spil == i)
                    spil = j;
            }
            ++i;
            --j;
        }
        // The halves don't touch each other: the smaller one first keeps the stack shallow.
        if (j - laag < hoog - i) {
            sorteerDeel(laag, j, vergelijk, verwissel);
            laag = i;
        } else {
            sorteerDeel(i, hoog, vergelijk, verwissel);
            hoog = j;
        }
    }
}
} // namespace NsSorteer

// Sorts the elements eerste .. aantal-1 in place. vergelijk(i, j) orders two elements, verwissel(i, j) exchanges them.
// Equal elements may change places. Sorts may run in several threads at once.
template <typename Vergelijk, typename Verwissel>
void sorteer(int eerste, int aantal, Vergelijk&& vergelijk, Verwissel&& verwissel)
{
    if (aantal > 1)
        NsSorteer::sorteerDeel(eerste, aantal - 1, vergelijk, verwissel);
}

// Searches `aantal` sorted elements; vergelijk(i) tells where the wanted key belongs: below 0 before element i, above 0
// after it. Found: `positie` is that of the first of several equal elements. Not found: where the key would be put in.
template <typename Vergelijk> bool zoekBinair(int aantal, int& positie, Vergelijk&& vergelijk)
{
    int laag = 0, hoog = aantal - 1;
    bool gevonden = false;
    while (laag <= hoog) {
        const int midden = laag + (hoog - laag) / 2;
        const int uitkomst = vergelijk(midden);
        gevonden = gevonden || uitkomst == 0;
        if (uitkomst > 0)
            laag = midden + 1;
        else
            hoog = midden - 1;
    }
    positie = laag;
    return gevonden;
}

// The same over an array of elements of one size in bytes; vergelijk(sleutel, element) gets the element's address.
template <typename Vergelijk>
bool zoekBinair(const void* sleutel, int& positie, const void* basis, int grootte, int aantal, Vergelijk&& vergelijk)
{
    return zoekBinair(basis ? aantal : 0, positie, [&](int i) {
        return vergelijk(sleutel,
                         static_cast<const void*>(static_cast<const char*>(basis) + std::ptrdiff_t(i) * grootte));
    });
}
