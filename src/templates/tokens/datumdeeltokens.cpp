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
    const auto deel = [&](int token, std::function<int(ClsDatum)> van) {
        handlers.zet(token, [van](Tokenaanroep& a) { a.getal = van(a.data.huidigeDatum); });
    };
    deel(tkD, [](ClsDatum datum) { return datum.dagOfNul(); });
    deel(tkWD, [](ClsDatum datum) { return datum.weekdag(); });
    deel(tkW, [](ClsDatum datum) { return datum.weeknummer(); });
    deel(tkM, [](ClsDatum datum) { return datum.maandOfNul(); });
    deel(tkY, [](ClsDatum datum) { return datum.jaartal(); });
    deel(tkE, nauwkeurigheid);
    deel(tkS, [](ClsDatum datum) { return datum.isVoorChristus(); });
    handlers.zet(tkDIFFDATE, diffDate);
}
