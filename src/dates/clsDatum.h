#pragma once
#include <QString>
#include <cstdint>

// How exactly a date is known: on, before, about or after it.
enum DatumNauwkeurigheid : int { dnExact = 0, dnVoor = 1, dnOmstreeks = 2, dnNa = 3 };

// The forms of a date text: "15-03-1900", "op 15 maart 1900", "15031900" and "19000315".
enum datumtekstModus : int { dtmCijfers = 0, dtmWoorden = 1, dtmDagMaandJaar = 2, dtmJaarMaandDag = 3 };

// A date as a genealogist knows it, complete or in part, in one 32-bit word: the word that every tree file stores. The
// same layout also carries a duration (years, months, days). Records hold the bare word; this class is a view of it.
//
//   bit 0 before Christ | 1-15 year | 16-19 month | 20-25 day | 26-27 DatumNauwkeurigheid | 28-29 doubt | 30-31 zero
//
// For sorting use NsDatum::vergelijkDatums (nsDatum.h): the operators < and > here call dates equal that only may be
// so.
class ClsDatum
{
public:
    // Parts that the text gave as "?", and parts that it did not give.
    static constexpr int jaarVraagteken = 16381, jaarOnbekend = 16382;
    static constexpr int maandVraagteken = 13, maandOnbekend = 14;
    static constexpr int dagVraagteken = 32, dagOnbekend = 33;

    ClsDatum(); // today! The empty date is ClsDatum(0u)
    constexpr ClsDatum(std::uint32_t waarde) noexcept : woord(waarde) {}
    constexpr ClsDatum(int dag, int maand, int jaar) noexcept
        : woord((std::uint32_t(jaar) & 0x7FFF) << 1 | (std::uint32_t(maand) & 0xF) << 16 |
                (std::uint32_t(dag) & 0x3F) << 20)
    {
    }
    static std::uint32_t vandaag();
    std::uint32_t zetVandaag() { return woord = vandaag(); }

    constexpr std::uint32_t waarde() const { return woord; }
    constexpr bool isLeeg() const { return woord == 0; }
    constexpr bool isVoorChristus() const { return woord & 1; }
    // Without sign, 0 for a year that is not known.
    constexpr int jaartal() const { return jaarveld() < jaarVraagteken ? jaarveld() : 0; }
    // Negative before Christ, 0 for "?" and for a date after some year.
    constexpr int jaar() const
    {
        if (jaarveld() == jaarVraagteken || nauwkeurigheid() == dnNa)
            return 0;
        return isVoorChristus() ? -jaarveld() : jaarveld();
    }
    constexpr int maandOfNul() const { return maandveld() > 12 ? 0 : maandveld(); }
    constexpr int dagOfNul() const { return dagveld() > 31 ? 0 : dagveld(); }
    QString kwalificatieSymbool() const; // "<", "±", ">" or nothing

    // The fields as they are stored, markers included.
    constexpr int jaarveld() const { return int(woord >> 1 & 0x7FFF); }
    constexpr int maandveld() const { return int(woord >> 16 & 0xF); }
    constexpr int dagveld() const { return int(woord >> 20 & 0x3F); }
    constexpr int nauwkeurigheid() const { return int(woord >> 26 & 3); }
    constexpr int twijfel() const { return int(woord >> 28 & 3); }
    constexpr void zetVoorChristus(bool ja) { zetVeld(0, 1, ja); }
    constexpr void zetJaarveld(int jaar) { zetVeld(1, 0x7FFF, jaar); }
    constexpr void zetMaandveld(int maand) { zetVeld(16, 0xF, maand); }
    constexpr void zetDagveld(int dag) { zetVeld(20, 0x3F, dag); }
    constexpr void zetNauwkeurigheid(int nauwkeurigheid) { zetVeld(26, 3, nauwkeurigheid); }

    // Year, month and day are all known.
    constexpr bool isVolledig() const { return jaartal() && maandOfNul() && dagOfNul(); }

    // 1 Sunday to 7 Saturday; 0 for an incomplete date, -1 before Christ.
    int weekdag() const;
    static int dagVanDeWeek(int jaar, int maand, int dag);
    static int weekdagZeller(int jaar, int maand, int dag, bool juliaans);
    // The ISO week, 1 to 53; 0 for an incomplete date, -1 before Christ.
    int weeknummer() const;
    static int weeknummerVan(int jaar, int maand, int dag);
    static std::uint32_t beginWeekEen(int jaar); // the Monday of week 1

    // These change the date and return its new word.
    std::uint32_t telOp(std::uint32_t duur);
    std::uint32_t telDagenOp(int dagen);
    std::uint32_t verschil(ClsDatum ander); // becomes the duration between the two

    // -1, 0 or 1. Dates that may be the same count as equal, so this is no order to sort by. `zeker` becomes false when
    // the answer rests on an unknown year.
    std::int16_t vergelijk(ClsDatum ander, bool* zeker = nullptr) const;
    friend bool operator<(ClsDatum a, ClsDatum b) { return a.vergelijk(b) < 0; }
    friend bool operator>(ClsDatum a, ClsDatum b) { return a.vergelijk(b) > 0; }
    friend constexpr bool operator==(ClsDatum a, ClsDatum b) { return a.woord == b.woord; }

    void naarExacteDatum(); // before or after a date becomes the nearest exact one
    void jaarTerug();

    QString datumNaarTekst(int modus = dtmCijfers, bool metWeekdag = false) const;
    QString datumNaarTekstOnvertaald(int modus = dtmCijfers, bool metWeekdag = false) const;
    QString datumNaarHtml() const;

    // Reads what people type: "15 maart 1900", "1900-03-15", "voor 1900", "ca. 1900", "500 BC". The empty date when no
    // year is found. `omgekeerd` also allows the year in front.
    ClsDatum& tekstNaarDatum(const QString& text, bool omgekeerd);

private:
    constexpr void zetVeld(int bit, std::uint32_t masker, int inhoud)
    {
        woord = (woord & ~(masker << bit)) | (std::uint32_t(inhoud) & masker) << bit;
    }

    std::uint32_t woord;
};
static_assert(sizeof(ClsDatum) == 4);
