#pragma once
#include "database/records/clsConditieRecord.h"
#include "storage/bestandsoorten.h"
#include <span>
#include <vector>

class ClsPersoonRecord;
struct ClsFeitRecord;
struct ClsRelatieRecord;

// The vocabulary of selection rules: what a rule can look at, how it can compare, and how it reads. Constant tables,
// for every thread. Names are untranslated.

struct Regelwoord {
    int code;
    const char16_t* naam;
};

// The sections in which the rule editor offers the rubrics. A rule stores its section, but only its rubric counts.
enum eRegelsectie : std::int32_t {
    rsPersoon = -980,
    rsGeboorte = -2101,
    rsRelatie = -2102,
    rsOverlijden = -2103,
    rsFeiten = -2104,
    rsMateriaal = -2105,
    rsOnline = -2106
};

// A field of the person, of each of his relations or of each of his facts. One without any of these is computed.
struct Regelrubriek {
    enum class Soort { tekst, datum, tijd, getal, relatievorm, geslacht, jaNee };
    static constexpr int elkFeit = -1;

    int code;
    eRegelsectie sectie;
    const char16_t* naam;
    Soort soort;
    eKwistelbestand lijst = kbPlaats; // in which a text stands
    std::uint32_t (ClsPersoonRecord::*persoon)() const = nullptr;
    std::uint32_t (*relatie)(const ClsRelatieRecord&) = nullptr;
    std::uint32_t ClsFeitRecord::*feit = nullptr;
    int feitsoort = elkFeit;

    std::span<const Regelwoord> vergelijkingen() const; // none where the value is a choice
    std::span<const Regelwoord> keuzes() const;
};

std::span<const Regelwoord> regelsecties();
std::span<const Regelrubriek> regelrubrieken();
// Null when this program doesn't know the rubric, or the comparison or choice that goes with it.
const Regelrubriek* rubriekVan(const ClsConditieData& regel);

ClsConditieData standaardZoekregel(); // the name begins with
bool heeftWaarde(int vergelijking);   // all but "is leeg" and "is niet leeg"

// Translated: the text of a rule or of a composition, or "Onbekend".
QString regelTekst(const ClsConditieData& regel);
QString groepDefinitieTekst(const ClsConditieRecord<char16_t>& conditie);
