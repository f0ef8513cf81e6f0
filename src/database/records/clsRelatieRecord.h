/*
 * Lays down the stored form of a relation and of its index entry, in which a zero word means that
 * nothing was filled in. Divorce type and childlessness share one flag field and are reached
 * through their getters and setters, which leave the other bits alone. The sizes and offsets are
 * asserted, because the records lie in a file exactly as in memory.
 */
#pragma once
#include "database/records/recordvelden.h"

enum eRelatievorm : unsigned {
    rvHuwelijk = 0,
    rvGeregistreerdPartnerschap = 1,
    rvSamenleven = 2,
    rvOverig = 3,
    rvGeenRelatie = 4,
    rvOnbekend = 5
};
// Has to fit in two bits: a value of 4 would be stored as 4 & 3 = 0, no divorce.
enum eScheidingstype : unsigned { stGeenScheiding = 0, stUitgesproken = 1, stIngeschreven = 2 };

// A relation between two partners ("_sh"): its form, events, end and note. Dates are packed values; places are texts in
// "Plaats", sources in "Bron".
struct ClsRelatieRecord {
    explicit ClsRelatieRecord(std::uint32_t relatieId = 0) : relatieId(relatieId) {}

    unsigned typeGet() const { return vorm; }
    void typeSet(unsigned waarde) { vorm = static_cast<std::uint16_t>(waarde); }
    unsigned scheidingstypeGet() const { return vlaggen & 3u; }
    // Clears bits 0 and 1 before filling them: flags 5 with type 2 become (5 & ~3) | 2 = 6, so
    // childlessness in bit 2 survives.
    void scheidingstypeSet(unsigned waarde) { vlaggen = static_cast<std::uint16_t>((vlaggen & ~3u) | (waarde & 3u)); }
    // Whether anything is known of the event.
    bool heeftOndertrouw() const { return ondertrouwDatum || ondertrouwPlaats || ondertrouwBron; }
    bool heeftKerkelijkHuwelijk() const { return kerkelijkDatum || kerkelijkPlaats || kerkelijkBron; }
    bool heeftScheiding() const
    {
        // A divorce type alone is enough, without date, place, reason or source.
        return scheidingDatum || scheidingPlaats || scheidingBron || scheidingReden || scheidingstypeGet();
    }
    unsigned kinderloosGet() const { return (vlaggen >> 2) & 1u; }
    void kinderloosSet(unsigned waarde)
    {
        vlaggen = static_cast<std::uint16_t>((vlaggen & ~4u) | ((waarde & 1u) << 2));
    }

    int aantalIngevuldeVelden() const;                    // 0 to 16
    bool operator==(const ClsRelatieRecord& ander) const; // without the reserved flags

    std::uint32_t persoon1 = 0;
    std::uint32_t persoon2 = 0;
    std::uint32_t relatieId;
    std::uint16_t vorm = 0; // eRelatievorm
    // Bits 0 and 1 hold the divorce type, bit 2 childlessness. The rest is kept by the setters but
    // not compared.
    std::uint16_t vlaggen = 0;
    std::uint32_t ondertrouwDatum = 0;
    std::uint32_t ondertrouwPlaats = 0;
    std::uint32_t ondertrouwBron = 0;
    std::uint32_t burgerlijkDatum = 0;
    std::uint32_t burgerlijkPlaats = 0;
    std::uint32_t burgerlijkBron = 0;
    std::uint32_t kerkelijkDatum = 0;
    std::uint32_t kerkelijkPlaats = 0;
    std::uint32_t kerkelijkBron = 0;
    std::uint32_t scheidingDatum = 0;
    std::uint32_t scheidingPlaats = 0;
    std::uint32_t scheidingReden = 0; // "Reden scheiding"
    std::uint32_t scheidingBron = 0;
    std::uint32_t notitie = 0; // "Notitie"
};
// Counting and comparing read all from ondertrouwDatum to the end as whole words, so a field added
// there joins in both.
static_assert(sizeof(ClsRelatieRecord) == 72 && offsetof(ClsRelatieRecord, ondertrouwDatum) == 16 &&
              offsetof(ClsRelatieRecord, notitie) == 68);

// Entry of the relation index ("_xhi"), in order of relation id.
struct ClsRelatieIndexRecord {
    explicit ClsRelatieIndexRecord(std::uint32_t relatieId = 0) : relatieId(relatieId) {}

    std::uint32_t persoon1 = 0;
    std::uint32_t persoon2 = 0;
    std::uint32_t recordnummer = 0;
    std::uint32_t relatieId;
    std::uint32_t reserve = 0;

    // Compares the reserve too, unlike the relation record, which skips its unused flags.
    bool operator==(const ClsRelatieIndexRecord&) const = default;
};
static_assert(sizeof(ClsRelatieIndexRecord) == 20 && offsetof(ClsRelatieIndexRecord, relatieId) == 12);
