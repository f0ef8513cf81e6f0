#pragma once
#include <cstdint>
#include <span>
#include <vector>

class ClsPersoon;

// The order of persons that the user chose by the columns of the person list. It rests on texts, on links and on the
// settings: after a change of those the lists have to be sorted again before anybody looks something up in them.
struct ClsPersoonVergelijk {
    static std::int16_t vergelijk(const ClsPersoon& a, const ClsPersoon& b); // -1, 0 or 1; 0 only for one person

    // Sorts many persons in this order. What a comparison has to look up is looked up once for each person.
    static void sorteer(std::vector<ClsPersoon*>& personen);
    static void sorteer(std::vector<ClsPersoon*>& personen, std::span<const int> sleutels); // by other columns
};

// The same as a "comes before"; the order of both lists of ClsPersonenLijst.
struct ClsPersoonVergelijkId {
    bool operator()(const ClsPersoon* a, const ClsPersoon* b) const
    {
        return ClsPersoonVergelijk::vergelijk(*a, *b) < 0;
    }
};
