#pragma once
#include "database/records/recordvelden.h"

class ClsPersoon;

// A named set of persons ("_gr"): kept by rules (kind 1) or composed of persons and their relatives (kind 2).
struct ClsGroepRecord {
    std::uint32_t idGet() const { return id; }
    int groepsoort() const // 1, 2 or 0 for neither
    {
        const std::uint32_t waarde = soort & 15u;
        return waarde == 1 || waarde == 2 ? static_cast<int>(waarde) : 0;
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
    int vergelijk(const ClsGroepRecord& a, const ClsGroepRecord& b) const;
    bool operator()(const ClsGroepRecord& a, const ClsGroepRecord& b) const { return vergelijk(a, b) < 0; }
};

// The order in which the members of a group are shown.
struct ClsPersonenInGroepVergelijk {
    bool operator()(const ClsPersoon& a, const ClsPersoon& b) const;
};

// By id, as the set operations on groups need it.
struct ClsPersonenInGroepVergelijkVoorJuisteVerzameling {
    bool operator()(const ClsPersoon& a, const ClsPersoon& b) const;
};
