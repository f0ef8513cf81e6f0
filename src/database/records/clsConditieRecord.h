#pragma once
#include "database/records/recordvelden.h"
#include <QString>
#include <type_traits>

enum eConditiesoort : unsigned { csRegel = 1, csPersoon = 2 };

// One selection rule: a rubric, an operator and a value.
struct ClsConditieData {
    static constexpr int maximumTekst = 64;

    QString waardeTekst() const;
    void waardeTekstSet(const QString& text); // cut to 64 characters
    int vergelijkingGet() const { return vergelijking; }
    int rubriekGet() const { return static_cast<int>(rubriek); }
    bool vlag1Get() const { return opties & 1u; } // case-sensitive
    bool vlag2Get() const { return opties & 2u; } // whole words only
    void vlaggenSet(bool hoofdlettergevoelig, bool heleWoorden)
    {
        opties = (opties & ~3u) | (hoofdlettergevoelig ? 1u : 0u) | (heleWoorden ? 2u : 0u);
    }

    std::uint32_t sectie = 0;
    std::uint32_t rubriek = 0; // signed in meaning
    std::int16_t vergelijking = -2000;
    char16_t tekst[maximumTekst + 1] = {};
    std::uint32_t waarde = 0;
    std::uint32_t opties = 0;
};
static_assert(sizeof(ClsConditieData) == 148 && offsetof(ClsConditieData, tekst) == 10 &&
              offsetof(ClsConditieData, waarde) == 140);

// The relatives around a person that a condition takes in. One main choice is set; the rest adds to it.
struct ClsConditiePersoon {
    enum Keuze : unsigned { // the bit in `keuzes`
        persoon = 0,
        voorgeslacht = 1,
        voorEnNageslacht = 2,
        nageslacht = 3,
        verwanten = 4, // up to `graad`
        partnersPlusOuders = 5,
        ouders = 6,
        broersEnZusters = 7,
        partners = 8,
        kinderen = 9,
        kinderenPlusPartners = 10,
        kinderenOudersVanPartners = 11,
        broersPlusPartners = 12,
        broersOudersVanPartners = 13,
        getuigen = 14,
        koppelingenVanGekoppelden = 15,
        stamreeks = 16,
        matrilineaireReeks = 17,
        genealogie = 18,
        nageslachtVrouwelijkeLijn = 19
    };
    bool heeft(Keuze keuze) const { return (keuzes >> keuze) & 1u; }
    void zet(Keuze keuze, bool aan) { keuzes = (keuzes & ~(1u << keuze)) | ((aan ? 1u : 0u) << keuze); }
    QString omschrijving() const;
    bool operator==(const ClsConditiePersoon&) const = default;

    std::uint32_t keuzes = 1;
    std::uint32_t graad = 3;
};
static_assert(sizeof(ClsConditiePersoon) == 8);

// A condition of a group ("_ci"): a rule (kind 1) or a person with relatives (kind 2).
template <class Teken> struct ClsConditieRecord {
    static_assert(std::is_same_v<Teken, char16_t>);
    explicit ClsConditieRecord(std::uint32_t groepId = 0, std::uint32_t persoonId = 0)
        : groepId(groepId), persoonId(persoonId)
    {
    }
    ClsConditieRecord(std::uint32_t groepId, std::uint32_t persoonId, const ClsConditiePersoon& samenstelling)
        : groepId(groepId), persoonId(persoonId), soort(2), samenstelling(samenstelling)
    {
    }

    std::uint32_t groepIdGet() const { return groepId; }
    std::uint32_t persoonGet() const { return persoonId; }
    unsigned soortGet() const { return soort; }
    ClsConditieData& data() { return regel; }
    const ClsConditieData& data() const { return regel; }
    void maakRegel(const ClsConditieData& nieuw)
    {
        soort = csRegel;
        regel = nieuw;
    }

    std::uint32_t groepId;
    std::uint32_t persoonId;
    std::uint32_t recordnummer = 0;
    std::uint8_t soort = 0;
    Opvulling<3> opvulling13;
    ClsConditieData regel;
    ClsConditiePersoon samenstelling;
};
static_assert(sizeof(ClsConditieRecord<char16_t>) == 172);

struct ClsConditieIndexRecord { // "_cii": several entries share a group
    std::uint32_t groepId = 0;
    std::uint32_t recordnummer = 0;
    bool operator==(const ClsConditieIndexRecord&) const = default;
};
static_assert(sizeof(ClsConditieIndexRecord) == 8);
