#pragma once
#include "dates/clsDatum.h"
#include <span>

// Calendar rules, feast days, the order and difference of dates, and the words of dates. Dates come in as the packed
// word of ClsDatum, so that records are sorted without making objects. Safe from every thread.
//
// The calendar is Julian up to 4 October 1582 and Gregorian from 15 October 1582. Years before Christ are counted
// without a year 0.
namespace NsDatum
{
constexpr bool isSchrikkeljaar(int jaar) // negative before Christ
{
    if (jaar < 0)
        return -jaar % 4 == 1;
    return jaar % 4 == 0 && (jaar < 1582 || jaar % 100 != 0 || jaar % 400 == 0);
}

// 0 for a month that is no month. October 1582 had 21 days.
constexpr int dagenInMaand(int maand, int jaar, bool voorChristus)
{
    constexpr signed char dagen[15] = {0, 31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31, 0, 0};
    if (maand < 0 || maand > 14)
        return 0;
    if (maand == 10 && jaar == 1582 && !voorChristus)
        return 21;
    return dagen[maand] + (maand == 2 && isSchrikkeljaar(voorChristus ? -jaar : jaar));
}

// The number of the month's last day: that of dagenInMaand, but 31 for October 1582.
constexpr int laatsteDag(int maand, int jaar, bool voorChristus)
{
    return maand == 10 ? 31 : dagenInMaand(maand, jaar, voorChristus);
}

// Easter Sunday of the years 326 to 4099; for other years month and day keep their values.
void berekenPaasdatum(int jaar, int& maand, int& dag);
void berekenPaasdatumMetMethode(int jaar, int& maand, int& dag, std::int16_t methode); // 1 Julian, 3 Gregorian

enum eFeestdag : int {
    fdGeen = 0,
    fdOudejaarsdag = 1,
    fdNieuwjaarsdag = 2,
    fdEersteKerstdag = 3,
    fdTweedeKerstdag = 4,
    fdPaaszondag = 5,
    fdPaasmaandag = 6,
    fdGoedeVrijdag = 7,
    fdHemelvaart = 8,
    fdPinksterzondag = 9,
    fdPinkstermaandag = 10
};
eFeestdag geefFeestdag(std::uint32_t datum); // of the years 1583 to 4099

// The date as it is compared: unknown parts are 0, and "after" a day is "before" the next.
constexpr std::uint32_t vergelijkingswaarde(std::uint32_t datum)
{
    ClsDatum d(datum);
    if (d.jaarveld() >= ClsDatum::jaarVraagteken)
        d.zetJaarveld(0);
    if (d.maandveld() > 12)
        d.zetMaandveld(0);
    if (d.dagveld() > 31)
        d.zetDagveld(0);

    const int nauwkeurigheid = d.nauwkeurigheid();
    if (d.dagveld() == 0) {
        if (d.maandveld() == 0 && nauwkeurigheid == dnNa) {
            d.zetDagveld(32);
            d.zetMaandveld(13);
            d.zetNauwkeurigheid(dnExact);
        } else if (nauwkeurigheid == dnOmstreeks) {
            d.zetNauwkeurigheid(dnExact);
        }
    } else if (nauwkeurigheid == dnNa) {
        d.zetDagveld(d.dagveld() + 1);
        if (d.maandveld() && d.dagveld() > laatsteDag(d.maandveld(), d.jaarveld(), d.isVoorChristus())) {
            d.zetMaandveld(d.maandveld() + 1);
            d.zetDagveld(1);
        }
        d.zetNauwkeurigheid(dnVoor);
    }
    return d.waarde();
}

// A number that follows the order of dates: sort long lists by it. The empty date is 0.
constexpr std::uint32_t sorteerwaarde(std::uint32_t datum)
{
    if (datum == 0)
        return 0;
    const ClsDatum d(vergelijkingswaarde(datum));
    const int jaar = d.isVoorChristus() ? 0x7FFF - d.jaarveld() : 0x8000 + d.jaarveld();
    constexpr int rang[4] = {1, 0, 1, 2}; // exact and about sort together
    return std::uint32_t(jaar) << 12 | std::uint32_t(d.maandveld()) << 8 | std::uint32_t(d.dagveld()) << 2 |
           std::uint32_t(rang[d.nauwkeurigheid()]);
}

// The order of dates in every list: -1, 0 or 1. The empty date comes first, a year alone before its days.
constexpr std::int16_t vergelijkDatums(std::uint32_t a, std::uint32_t b)
{
    const std::uint32_t links = sorteerwaarde(a), rechts = sorteerwaarde(b);
    return std::int16_t((links > rechts) - (links < rechts));
}

void ordenDatums(std::uint32_t& a, std::uint32_t& b); // the earlier one first

// The time between two dates, in either order, as a packed duration: years, months and days (16382, 14 and 33 when they
// can't be known) and whether it is exactly, at most or at least that long. Year field 16381: no bound at all.
std::uint32_t verschilTussenDatums(std::uint32_t a, std::uint32_t b);

// The words that date texts are read by, in the order in which they are tried. They are constants: nothing has to fill
// or refresh them.
struct Datumwoord {
    QStringView woord;
    int waarde;
};
extern const std::span<const Datumwoord> maandwoorden;           // with the month
extern const std::span<const Datumwoord> nauwkeurigheidswoorden; // with the DatumNauwkeurigheid
extern const std::span<const QStringView> voorChristusWoorden;

// Translated names: 1 "zondag" to 7 "zaterdag", 1 "januari" to 12 "december"; month 13 is "?".
QString weekdagNaam(int dag);
QString maandNaam(int maand);
} // namespace NsDatum
