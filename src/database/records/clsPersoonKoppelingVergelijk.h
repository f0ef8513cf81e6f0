#pragma once
#include "database/records/clsPersoonKoppeling.h"
#include <algorithm>

// The orders of linked persons. Each is true when a comes before b; equal keys give false both ways.

// The general one: partners by relation date, parents by kind and sex, children by birth, others by dates and name.
struct ClsPersoonKoppelingVergelijk {
    explicit ClsPersoonKoppelingVergelijk(const ClsDatabase& stamboom) : boom(stamboom) {}
    bool vergelijk(const ClsPersoonKoppeling& a, const ClsPersoonKoppeling& b) const;
    bool operator()(const ClsPersoonKoppeling& a, const ClsPersoonKoppeling& b) const { return vergelijk(a, b); }
    const ClsDatabase& boom;
};

// By the date of the event that was witnessed.
struct ClsPersoonKoppelingVergelijkGebeurtenisdatum {
    explicit ClsPersoonKoppelingVergelijkGebeurtenisdatum(const ClsDatabase& stamboom) : boom(stamboom) {}
    bool vergelijk(const ClsPersoonKoppeling& a, const ClsPersoonKoppeling& b) const;
    bool operator()(const ClsPersoonKoppeling& a, const ClsPersoonKoppeling& b) const { return vergelijk(a, b); }
    const ClsDatabase& boom;
};

// The order of the user; it has ties.
struct ClsPersoonKoppelingVergelijkGebruiker {
    static bool vergelijk(const ClsPersoonKoppeling& a, const ClsPersoonKoppeling& b);
    bool operator()(const ClsPersoonKoppeling& a, const ClsPersoonKoppeling& b) const { return vergelijk(a, b); }
};

// Brothers and sisters, by birth.
struct ClsPersoonKoppelingVergelijkGezin {
    static bool vergelijk(const ClsPersoonKoppeling& a, const ClsPersoonKoppeling& b);
    bool operator()(const ClsPersoonKoppeling& a, const ClsPersoonKoppeling& b) const { return vergelijk(a, b); }
};

// By person id; lists stand in this order while a look-up fills them.
struct ClsPersoonKoppelingVergelijkPersoon {
    static bool vergelijk(const ClsPersoonKoppeling& a, const ClsPersoonKoppeling& b)
    {
        return a.persoon.idGet() < b.persoon.idGet();
    }
    bool operator()(const ClsPersoonKoppeling& a, const ClsPersoonKoppeling& b) const { return vergelijk(a, b); }
};

// By relation, link type, person and kind.
struct ClsPersoonKoppelingVergelijkRelatie {
    static bool vergelijk(const ClsPersoonKoppeling& a, const ClsPersoonKoppeling& b);
    bool operator()(const ClsPersoonKoppeling& a, const ClsPersoonKoppeling& b) const { return vergelijk(a, b); }
};

// Ties keep the order in which they stood.
template <class Vergelijker> void ClsPersoonKoppelingen::sorteer(Vergelijker vergelijker)
{
    std::stable_sort(lijst.begin(), lijst.end(), vergelijker);
}
