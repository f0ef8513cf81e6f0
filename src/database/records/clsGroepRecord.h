#pragma once
#include "database/records/recordvelden.h"

class ClsDatabase;
class ClsPersoon;

// A group keeps the members that it was made with, follows rules, or is composed of persons and their relatives.
enum eGroepsoort : int { grVast = 0, grRegels = 1, grSamengesteld = 2 };

// A named set of persons ("_gr").
struct ClsGroepRecord {
    std::uint32_t idGet() const { return id; }
    int groepsoort() const // an eGroepsoort
    {
        const std::uint32_t waarde = soort & 15u;
        return waarde == grRegels || waarde == grSamengesteld ? static_cast<int>(waarde) : grVast;
    }
    bool moetHerberekend() const { return vlaggen & 1u; }
    void zetHerberekenen(bool aan) { vlaggen = (vlaggen & ~1u) | (aan ? 1u : 0u); }
    bool operator==(const ClsGroepRecord& ander) const
    {
        return id == ander.id && naam == ander.naam && moetHerberekend() == ander.moetHerberekend() &&
               soort == ander.soort && reserve == ander.reserve;
    }

    std::uint32_t id = 0;
    std::uint32_t naam = 0; // text in "Groep"
    std::uint32_t vlaggen = 0;
    std::uint32_t soort = 0;
    std::uint32_t reserve = 0;
};
static_assert(sizeof(ClsGroepRecord) == 20);

struct ClsGroepIndexRecord { // "_gri"
    std::uint32_t groepId = 0;
    std::uint32_t recordnummer = 0;
    bool operator==(const ClsGroepIndexRecord&) const = default;
};
static_assert(sizeof(ClsGroepIndexRecord) == 8);

// By name, number of members and id: -1, 0 or 1.
struct ClsGroepVergelijkRecord {
    explicit ClsGroepVergelijkRecord(const ClsDatabase& stamboom) : boom(stamboom) {}
    const ClsDatabase& boom;
    int vergelijk(const ClsGroepRecord& a, const ClsGroepRecord& b) const;
    bool operator()(const ClsGroepRecord& a, const ClsGroepRecord& b) const { return vergelijk(a, b) < 0; }
};

// The order in which the members of a group are shown.
struct ClsPersonenInGroepVergelijk {
    explicit ClsPersonenInGroepVergelijk(const ClsDatabase& stamboom) : boom(stamboom) {}
    const ClsDatabase& boom;
    bool operator()(const ClsPersoon& a, const ClsPersoon& b) const;
};

// By id, as the set operations on groups need it.
struct ClsPersonenInGroepVergelijkVoorJuisteVerzameling {
    bool operator()(const ClsPersoon& a, const ClsPersoon& b) const;
};
