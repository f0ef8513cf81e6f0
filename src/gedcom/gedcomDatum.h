#pragma once
#include <QStringView>
#include <cstdint>

// The value of a DATE line as two packed dates, the begin and the end of a period. A plain date is both; 0 is what the
// value does not give or what cannot be read.
struct GedcomDatum {
    std::uint32_t begin = 0, einde = 0;
    bool zegtMeer = false; // than the two dates hold: an explanation, the Julian calendar, a word that is no month
};

GedcomDatum leesGedcomDatum(QStringView waarde);
