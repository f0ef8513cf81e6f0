/*
 * Lays out two records of 28 bytes, each with its publish flag in the lowest bit of a byte. The
 * second adds 12 bytes to its base and is ordered by the two ends that it links.
 */
#pragma once
#include "storage/clsBestandMetJoinrecords.h"
#include <tuple>

// The two records that trees of version 7.2 store in another way: a media item, and its link to an owner. Only the
// conversion reads them.

struct ClsMateriaalRecordVersie72 {
    explicit ClsMateriaalRecordVersie72(std::uint32_t id = 0) : id(id) {}
    bool geefPubliceren() const { return vlaggen & 1; }
    // Clears bit 0 before setting it, so the other seven bits survive: 7 with false gives 6.
    void zetPubliceren(bool aan) { vlaggen = std::uint8_t((vlaggen & ~1) | aan); }

    std::uint32_t id;
    std::uint32_t pad = 0;
    std::uint32_t omschrijving = 0;
    std::uint8_t vlaggen = 0;
    // Spells out the padding, so these bytes are zero rather than undefined.
    std::uint8_t vulling[3] = {};
    std::uint32_t type = 4;
    std::uint32_t vervallen = 0;
    std::uint32_t recordnummer = 0;
};
static_assert(sizeof(ClsMateriaalRecordVersie72) == 28);

struct ClsMateriaalJoinRecordVersie72 : ClsJoinRecord {
    bool geefPubliceren() const { return vlaggen & 1; }
    void zetPubliceren(bool aan) { vlaggen = std::uint8_t((vlaggen & ~1) | aan); }
    static int vergelijk(const ClsMateriaalJoinRecordVersie72& a, const ClsMateriaalJoinRecordVersie72& b)
    {
        // Volgorde takes no part: links that differ only there compare as 0.
        const auto orde = std::tie(a.id1, a.soort1, a.id2, a.soort2) <=> std::tie(b.id1, b.soort1, b.id2, b.soort2);
        return (orde > 0) - (orde < 0);
    }

    std::uint32_t Volgorde = 0;
    std::uint32_t omschrijving = 0;
    std::uint8_t vlaggen = 0;
    std::uint8_t vulling[3] = {};
};
static_assert(sizeof(ClsMateriaalJoinRecordVersie72) == 28);
