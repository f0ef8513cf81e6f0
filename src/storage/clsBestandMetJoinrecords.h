#pragma once
#include "storage/clsBestandMetIndexrecords.h"

// A link between two items of the tree: a person (1), a fact (4), a media item (5), a group (6).
struct ClsJoinRecord {
    std::uint32_t id1 = 0; // the item it is filed under
    std::int32_t soort1 = 0;
    std::uint32_t id2 = 0;
    std::int32_t soort2 = 0;

    static void draaiOm(ClsJoinRecord& record);
    bool operator==(const ClsJoinRecord&) const = default;
};

struct ClsFeitJoinRecord : ClsJoinRecord { // (owner, its kind, fact, 4)
};
struct ClsGroepJoinRecord : ClsJoinRecord { // (person, 1, group, 6)
};
struct ClsMateriaalJoinRecord : ClsJoinRecord { // (owner, its kind, media item, 5)
    std::uint32_t Volgorde = 0;                 // among the owner's media, from 0
    std::uint32_t omschrijving = 0;             // text id: what the item is to this owner
    std::uint8_t publiceren = 0;
    std::uint8_t vulling[3] = {};
    std::uint32_t MateriaalGebeurtenis = 0; // the part of the owner it belongs to, 0 when none
    std::uint32_t GebeurtenisId = 0;        // and that part's id
};
static_assert(sizeof(ClsFeitJoinRecord) == 16 && sizeof(ClsGroepJoinRecord) == 16);
static_assert(sizeof(ClsMateriaalJoinRecord) == 36);

// An index file of links. Each link stands in it twice, as written and reversed, so that it is found from either end;
// the operations here keep the two halves together and write them in one save.
template <class T> class ClsBestandMetJoinrecords : public ClsBestandMetIndexrecords<T>
{
public:
    ClsBestandMetJoinrecords(const QString& naam, eKwistelbestand soort, int modus);

    // Orders for keys: the whole link, and the item it is filed under.
    static int vergelijk(const T& sleutel, const T& record);
    static int eigenaarVergelijker(const T& sleutel, const T& record);

    // False when one of the four words is 0 and when memory fails. Refused by the read-only switch it answers true.
    bool voegToe(const T& record);
    void voegMeerdereToe(const std::vector<T>& koppelingen); // one sort, one save
    bool Del(const T& record, bool opslaan = true);
    bool verwijderJoinrecord(const T& record, bool opslaan) // this half only
    {
        return this->verwijderRecord(record, opslaan);
    }
    bool wijzigJoinrecord(const T& record); // the link's own fields

    std::int32_t zoek(const T& sleutel, int (*vergelijker)(const T&, const T&) = &vergelijk) const
    {
        return this->bepaalPositieInIndexbestand(sleutel, vergelijker);
    }
    bool zoekJoinrecord(std::uint32_t id1, std::int32_t soort1, std::uint32_t id2, std::int32_t soort2,
                        T& gevonden) const;
    bool bestaatKoppeling(std::uint32_t id1, std::int32_t soort1, std::uint32_t id2, std::int32_t soort2) const;
    bool bevatOmgekeerde(const T& record) const;

    // All links of an item, in file order. False when there are none and when `stop`, asked after each, answers true.
    bool leesKoppelingen(std::uint32_t id, std::int32_t soort, std::vector<T>& gevonden,
                         const std::function<bool()>& stop = {}) const;
    std::int32_t telKoppelingen(std::uint32_t id, std::int32_t soort) const;
    // Removes every link that has the item at either end, and saves.
    bool verwijderKoppelingenVan(std::uint32_t id, std::int32_t soort);

private:
    static T sleutel(std::uint32_t id1, std::int32_t soort1, std::uint32_t id2 = 0, std::int32_t soort2 = 0);
    bool meldOntbreekt(const char16_t* waar) const;
};

extern template class ClsBestandMetJoinrecords<ClsFeitJoinRecord>;
extern template class ClsBestandMetJoinrecords<ClsGroepJoinRecord>;
extern template class ClsBestandMetJoinrecords<ClsMateriaalJoinRecord>;
