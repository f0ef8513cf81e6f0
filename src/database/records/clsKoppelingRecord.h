#pragma once
#include "database/records/recordvelden.h"

// Link types, as seen from the first person. The reverse of a witness link is six higher or lower.
enum eKoppelingtype : std::int16_t {
    ktPartner = 1,
    ktOuder = 2,
    ktKind = 3,
    ktGetuigeHuwelijk = 7,
    ktGetuigePartnerschap = 8,
    ktGetuigeGeboorte = 9,
    ktGetuigeOverlijden = 10,
    ktHuwelijkGetuigd = 13,
    ktPartnerschapGetuigd = 14,
    ktGeboorteGetuigd = 15,
    ktOverlijdenGetuigd = 16
};

// The `subsoort` of a link between parent and child, and that of a witness link.
enum eKindsoort : std::int32_t { ksBiologisch = 0, ksAdoptief = 1, ksPleeg = 2, ksStief = 3, ksGewettigd = 4 };
enum eGetuigesoort : std::int32_t { gtBurgerlijk = 0, gtKerkelijk = 1, gtOndertrouw = 2 };
enum eBetrouwbaarheid : std::uint32_t { bhZeker = 0, bhWaarschijnlijk = 1, bhTwijfelachtig = 2, bhOnbetrouwbaar = 3 };

// A link between two persons, an entry of the file "_kp". Every link is stored twice, once from each side.
struct ClsKoppelingRecord {
    ClsKoppelingRecord() = default;
    explicit ClsKoppelingRecord(std::uint32_t persoonId) : id1(persoonId) {} // the key of a person's links
    ClsKoppelingRecord(std::uint32_t id1, std::uint32_t id2, int type, std::uint32_t relatieId = 0, int subsoort = 0,
                       std::uint32_t betrouwbaarheid = 0, std::uint32_t volgorde = 0)
        : id1(id1), id2(id2), relatieId(relatieId), type(static_cast<std::int16_t>(type)),
          betrouwbaarheid(betrouwbaarheid), subsoort(subsoort), volgorde(volgorde)
    {
    }

    int typeGet() const { return type; }
    void typeSet(int waarde) { type = static_cast<std::int16_t>(waarde); }

    std::uint32_t id1 = 0;
    std::uint32_t id2 = 0;
    std::uint32_t relatieId = 0; // the relation; of a child: the family it belongs to
    std::int16_t type = 0;
    Opvulling<2> opvulling14;
    std::uint32_t betrouwbaarheid = 0; // an eBetrouwbaarheid
    std::int32_t subsoort = 0;         // an eKindsoort or an eGetuigesoort
    std::uint32_t volgorde = 0;        // place among the partners or children in the user's order
    std::uint32_t reserve = 0;

    // Reliability, place and reserve take no part: the index holds no two equal links.
    bool operator==(const ClsKoppelingRecord& ander) const
    {
        return id1 == ander.id1 && id2 == ander.id2 && type == ander.type && subsoort == ander.subsoort &&
               relatieId == ander.relatieId;
    }
};
static_assert(sizeof(ClsKoppelingRecord) == 32 && offsetof(ClsKoppelingRecord, type) == 12 &&
              offsetof(ClsKoppelingRecord, subsoort) == 20);

// The same link seen from the other person.
void draaiKoppelingOm(ClsKoppelingRecord& koppeling);
