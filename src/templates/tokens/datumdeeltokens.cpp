#include "dates/nsDatum.h"
#include "templates/interpreter/tokenaanroep.h"

// The parts of the date in whose parameter list they stand, as in _BIRTDATE([:_Y:]).
namespace
{
// Templates count exact, after, before, about.
int nauwkeurigheid(ClsDatum datum)
{
    constexpr int perOpgeslagenCode[] = {0, 2, 3, 1};
    return perOpgeslagenCode[datum.nauwkeurigheid()];
}

// For the rest of the list the date is the distance to another.
void diffDate(Tokenaanroep& a)
{
    if (a.parameter().isToken() && a.parser.identifiers.element(a.parameter().tokenIndex).type == ttDatum)
        a.data.huidigeDatum = NsDatum::verschilTussenDatums(a.data.huidigeDatum, a.evalueer(a.parameter()).datum);
}
} // namespace

void vulDatumdeeltokens(Tokenhandlers& handlers)
{
    const auto deel = [&](int token, auto van) {
        handlers.zet(token, [van](Tokenaanroep& a) { a.getal = std::invoke(van, ClsDatum(a.data.huidigeDatum)); });
    };
    deel(tkD, &ClsDatum::dagOfNul);
    deel(tkWD, &ClsDatum::weekdag);
    deel(tkW, &ClsDatum::weeknummer);
    deel(tkM, &ClsDatum::maandOfNul);
    deel(tkY, &ClsDatum::jaartal);
    deel(tkE, nauwkeurigheid);
    deel(tkS, &ClsDatum::isVoorChristus);
    handlers.zet(tkDIFFDATE, diffDate);
}
