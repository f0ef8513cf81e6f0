#pragma once
#include "database/records/clsFeitRecord.h"
#include "storage/bestandsoorten.h"

constexpr int aantalFeitsoorten = fsVermelding + 1;

// Where a fact keeps the text that its kind is about: the street of an address, the user's own category, the
// occupation. The kind must be one of eFeitsoort.
struct Feitveld {
    eKwistelbestand lijst;
    std::uint32_t ClsFeitRecord::*veld;
};
Feitveld hoofdveldVanFeit(std::int32_t soort);
