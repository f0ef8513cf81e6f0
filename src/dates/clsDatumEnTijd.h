#pragma once
#include "dates/clsDatum.h"
#include "dates/clsTijd.h"

// A moment: a date followed by a time of day, eight bytes as records store them.
class ClsDatumEnTijd
{
public:
    ClsDatumEnTijd(); // now
    constexpr ClsDatumEnTijd(ClsDatum datum, ClsTijd tijd) : datum(datum), tijd(tijd) {}

    // Negative amounts go back. Only complete dates after 1899 are moved.
    void telTijdOp(std::int16_t uren, std::int16_t minuten, std::int16_t seconden, std::int16_t honderdsten);
    void telDagenOp(int dagen) { datum.telDagenOp(dagen); }
    std::int16_t vergelijk(const ClsDatumEnTijd& ander) const;
    QString alsTekst() const; // "15-03-1900 12:30:00:00"

    ClsDatum datum;
    ClsTijd tijd;
};
static_assert(sizeof(ClsDatumEnTijd) == 8);
