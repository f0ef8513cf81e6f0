#pragma once
#include "database/records/recordvelden.h"

constexpr int dienstMyHeritage = 1; // the second key word of every stored result

// Stored results of online matching: one record for each person ("_mm") and one for each single fact that the service
// offers in addition ("_mv"), with their indexes.
struct ClsMyHeritageMatchRecord {
    std::uint32_t geefUrlPrefixId() const { return urlPrefixId; }
    int aantal() const { return aantalMatches; }
    int aantalRecordOnbevestigd() const { return recordOnbevestigd; }
    int aantalRecordBevestigd() const { return recordBevestigd; }
    int aantalRecordAfgewezen() const { return recordAfgewezen; }
    int aantalSmartOnbevestigd() const { return smartOnbevestigd; }
    int aantalSmartBevestigd() const { return smartBevestigd; }
    int aantalSmartAfgewezen() const { return smartAfgewezen; }
    int aantalRecordMatches() const { return recordOnbevestigd + recordBevestigd + recordAfgewezen; }
    int aantalSmartMatches() const { return smartOnbevestigd + smartBevestigd + smartAfgewezen; }
    int aantalSmartEnRecordMatches() const { return aantalSmartMatches() + aantalRecordMatches(); }
    bool operator==(const ClsMyHeritageMatchRecord& ander) const; // request ids up to their terminators

    std::uint32_t persoonId = 0;       // 0: no result stored
    std::int32_t dienst = 0;           // always 1 in a stored record
    std::uint32_t wijzigingsdatum = 0; // packed date and time at which the result was set
    std::uint32_t wijzigingstijd = 0;
    std::uint32_t vernieuwdatum = 0; // a new request is due after this day
    std::uint32_t vernieuwtijd = 0;
    std::uint32_t urlPrefixId = 0; // text in "MyHeritage Match Url Prefix"
    char verzoekId[33] = {};       // ends in a zero byte
    Opvulling<3> opvulling61;
    std::int32_t matchConfidence = 0;
    std::int32_t aantalMatches = 0;
    std::int32_t recordOnbevestigd = 0;
    std::int32_t recordBevestigd = 0;
    std::int32_t recordAfgewezen = 0;
    std::int32_t recordScore = 0;
    std::int32_t smartOnbevestigd = 0;
    std::int32_t smartBevestigd = 0;
    std::int32_t smartAfgewezen = 0;
    std::int32_t smartScore = 0;
    std::int32_t alleOnbevestigd = 0;
    std::int32_t alleBevestigd = 0;
    std::int32_t alleAfgewezen = 0;
    std::int32_t alleScore = 0;
    std::uint32_t instellingen = 0; // bits 0-1 type, 2-4 statuses, 5-11 least certainty
};
static_assert(sizeof(ClsMyHeritageMatchRecord) == 124 && offsetof(ClsMyHeritageMatchRecord, matchConfidence) == 64);

struct ClsMyHeritageValueAddRecord {
    unsigned geefSoort() const { return soort; }
    int geefModifier() const { return modifier; }
    bool operator==(const ClsMyHeritageValueAddRecord&) const = default;

    std::uint32_t persoonId = 0;
    std::int32_t dienst = 0;
    std::int32_t matchType = -1; // 0 "all", 1 record matches, 2 smart matches
    std::uint32_t soort = 0;
    std::int32_t modifier = -1;
    std::uint32_t reserve = 0;
    std::uint32_t vlaggen = 0;
};
static_assert(sizeof(ClsMyHeritageValueAddRecord) == 28);

struct ClsMyHeritageMatchIndexRecord { // "_mmi"
    std::uint32_t persoonId = 0;
    std::int32_t dienst = 0;
    std::uint32_t recordnummer = 0;
};
struct ClsMyHeritageValueAddIndexRecord { // "_mvi"
    std::uint32_t persoonId = 0;
    std::int32_t dienst = 0;
    std::int32_t matchType = -1;
    std::uint32_t recordnummer = 0;
};
static_assert(sizeof(ClsMyHeritageMatchIndexRecord) == 12 && sizeof(ClsMyHeritageValueAddIndexRecord) == 16);
