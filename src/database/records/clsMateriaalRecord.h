#pragma once
#include "database/records/recordvelden.h"
#include <memory>

class ClsDatabase;

enum eMateriaaltype : std::uint32_t { mtFoto = 0, mtOverig = 1, mtVideo = 2, mtGeluid = 3, mtOnbepaald = 4 };

// The event of a person that a media item belongs to. The stored numbers are those of the same words in the template
// language.
enum eFotogebeurtenis : std::uint32_t {
    fgPersoon = 81,
    fgGeboorte = 590,
    fgGeboorteaangifte = 589,
    fgDoop = 15,
    fgOverlijden = 73,
    fgOverlijdensaangifte = 591,
    fgLijkbezorging = 592,
    fgOndertrouw = 130,
    fgRelatie = 123,
    fgKerkelijk = 277, // or the contract of those who live together
    fgScheiding = 278,
    fgFeit = 164
};

// The media link then has the number of the relation.
constexpr bool isRelatiegebeurtenis(std::uint32_t gebeurtenis)
{
    return gebeurtenis == fgOndertrouw || gebeurtenis == fgRelatie || gebeurtenis == fgKerkelijk ||
           gebeurtenis == fgScheiding;
}

// A media file of the tree ("_ma"). Its id is that of its path text, so one file is one item, whatever the number of
// owners.
struct ClsMateriaalRecord {
    explicit ClsMateriaalRecord(std::uint32_t id = 0) : id(id) {}

    std::uint32_t idGet() const { return id; }
    bool operator==(const ClsMateriaalRecord&) const = default;

    std::uint32_t id;
    std::uint32_t pad = 0;          // "Materiaal"; relative to the media folder when the file lies in it
    std::uint32_t omschrijving = 0; // "Materiaal"
    std::uint8_t publiceren = 0;
    Opvulling<3> opvulling13;
    std::uint32_t type = mtOnbepaald;
    std::uint32_t recordnummer = 0;
};
static_assert(sizeof(ClsMateriaalRecord) == 24 && offsetof(ClsMateriaalRecord, type) == 16);

// A media item as one owner has it: description and publish flag are those of the link. In memory only.
struct ClsMateriaalHoofdvenster : ClsMateriaalRecord {
    using ClsMateriaalRecord::ClsMateriaalRecord;

    std::uint32_t Volgorde = 0;
    std::uint32_t MateriaalGebeurtenis = 0;
    std::uint32_t GebeurtenisId = 0;
};

// The order of a tree's media list, by the sort keys of the media window's settings. Make one for each sort or
// look-up: it remembers which files exist.
class ClsMateriaalVergelijkRecords
{
public:
    explicit ClsMateriaalVergelijkRecords(const ClsDatabase& stamboom);
    bool operator()(const ClsMateriaalRecord& a, const ClsMateriaalRecord& b) const;
    bool operator()(const ClsMateriaalRecord* a, const ClsMateriaalRecord* b) const { return (*this)(*a, *b); }

private:
    int vergelijkKolom(int sleutel, const ClsMateriaalRecord& a, const ClsMateriaalRecord& b) const;
    bool bestaat(const ClsMateriaalRecord& materiaal) const;
    QString tekst(std::uint32_t id) const;

    const ClsDatabase& boom;
    struct Bekend;
    std::shared_ptr<Bekend> bekend;
};
