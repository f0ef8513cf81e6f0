#pragma once
#include <QStringView>
#include <cstdint>

// The value of a DATE line as two packed dates, the begin and the end of a period. A plain date is both; 0 is what the
// value does not give or what cannot be read.
struct GedcomDatum {
    std::uint32_t begin = 0, einde = 0;
    bool zegtMeer = false;     // than the two dates hold: an explanation, the Julian calendar, a word that is no month
    bool nietBegrepen = false; // one of the two has words left over, as "1030 or 36" has, and is 0 for that
};

// `eigenVorm`: the value of a _DATE line, in which the program itself names the parts that are not known.
GedcomDatum leesGedcomDatum(QStringView waarde, bool eigenVorm = false);
