#pragma once
#include <cstdint>
#include <span>
#include <vector>

class ClsDatabase;
class ClsPersoon;

// The order of a tree's persons that the user chose by the columns of the person list. It rests on texts, on links and
// on the settings: after a change of those the lists have to be sorted again before anybody looks something up in them.
class ClsPersoonVergelijk
{
public:
    explicit ClsPersoonVergelijk(const ClsDatabase& stamboom) : boom(stamboom) {}

    std::int16_t vergelijk(const ClsPersoon& a, const ClsPersoon& b) const; // -1, 0 or 1; 0 only for one person
    bool operator()(const ClsPersoon* a, const ClsPersoon* b) const { return vergelijk(*a, *b) < 0; }

    static bool rustOpGeneraties(); // links change the order

    // Sorts many persons in this order. What a comparison has to look up is looked up once for each person.
    void sorteer(std::vector<ClsPersoon*>& personen) const;
    void sorteer(std::vector<ClsPersoon*>& personen, std::span<const int> sleutels) const; // by other columns

private:
    const ClsDatabase& boom;
};
