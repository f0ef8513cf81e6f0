#pragma once
#include "database/records/recordvelden.h"
#include <QString>

class ClsDatabase;

enum eFeitsoort : std::int32_t {
    fsAdres = 0,
    fsBeroep = 1,
    fsReligie = 2,
    fsOverig = 3, // a category of the user
    fsFunctie = 4,
    fsHeerlijkheid = 5,
    fsOnderscheiding = 6,
    fsOpleiding = 7,
    fsPredikaat = 8,
    fsTitel = 9,
    fsVermelding = 10
};

// A dated statement about a person ("_sf"). Texts come from the open tree's text lists and are empty without a tree.
struct ClsFeitRecord {
    explicit ClsFeitRecord(std::uint32_t id = 0) : id(id) {}

    std::uint32_t idGet() const { return id; }
    QString postcodeGet() const;
    void postcodeSet(const QString& text); // at most 15 characters

    QString soortTekst() const;
    static QString jaarTekst(std::uint32_t datum);
    QString periodeTekst() const;
    QString inhoudTekst() const;
    QString bronTekst() const;
    QString notitieTekst() const;
    bool isAdresBeroepReligieHeerlijkheidOfOpleiding() const;
    bool operator==(const ClsFeitRecord& ander) const; // postcodes up to their terminators

    std::uint32_t id;
    std::int32_t soort = -1; // eFeitsoort
    std::uint32_t begindatum = 0;
    char postcode[16] = {}; // Windows-1252, ends in a zero byte
    std::uint32_t recordnummer = 0;
    std::uint32_t einddatum = 0;
    std::uint32_t bron = 0;    // "Bron"
    std::uint32_t waarde = 0;  // the list depends on the kind: "Straat", "Categorie", "Functie" ...
    std::uint32_t plaats = 0;  // "Plaats", addresses only, as the country
    std::uint32_t land = 0;    // "Land"
    std::uint32_t beroep = 0;  // "Beroep"
    std::uint32_t religie = 0; // "Religie"
    std::uint32_t notitie = 0; // "Notitie"
};
static_assert(sizeof(ClsFeitRecord) == 64 && offsetof(ClsFeitRecord, recordnummer) == 28 &&
              offsetof(ClsFeitRecord, notitie) == 60);

// By begin date, end date and record number.
struct ClsFeitVergelijkDatum {
    bool operator()(const ClsFeitRecord& a, const ClsFeitRecord& b) const;
    bool operator()(const ClsFeitRecord* a, const ClsFeitRecord* b) const { return (*this)(*a, *b); }
};

// By kind, category, dates and texts; the order of a tree's fact list.
struct ClsFeitVergelijkRecord {
    explicit ClsFeitVergelijkRecord(const ClsDatabase& stamboom) : boom(stamboom) {}
    const ClsDatabase& boom;
    bool opRecordnummer = true;        // decides between facts that are equal otherwise
    mutable std::uint32_t vandaag = 0; // asked once for each sort or look-up
    bool operator()(const ClsFeitRecord& a, const ClsFeitRecord& b) const;
    bool operator()(const ClsFeitRecord* a, const ClsFeitRecord* b) const { return (*this)(*a, *b); }
};
