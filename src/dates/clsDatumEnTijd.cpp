/*
 * Takes a moment from the clock, moves it by an amount of time and compares it with another, the
 * date before the time.
 */
#include "dates/clsDatumEnTijd.h"
#include "platform/buitenwereld.h"

ClsDatumEnTijd::ClsDatumEnTijd() : datum(0u), tijd(0u)
{
    // Both from one look at the clock, or midnight could fall between them.
    const QDateTime nu = buitenwereld().nu();
    datum = ClsDatum(nu.date().day(), nu.date().month(), nu.date().year());
    tijd = ClsTijd::vanKlok(nu.time());
}

void ClsDatumEnTijd::telTijdOp(std::int16_t uren, std::int16_t minuten, std::int16_t seconden, std::int16_t honderdsten)
{
    const QDate dag(datum.jaartal(), datum.maandOfNul(), datum.dagOfNul());
    if (datum.jaartal() <= 1899 || datum.jaartal() > 9999 || !dag.isValid())
        return;

    constexpr qint64 perDag = 24 * 60 * 60 * 100;
    const auto totaal = [](qint64 u, qint64 m, qint64 s, qint64 h) { return ((u * 60 + m) * 60 + s) * 100 + h; };
    const qint64 som = totaal(tijd.uur(), tijd.minuut(), tijd.seconde(), tijd.honderdsten()) +
                       totaal(uren, minuten, seconden, honderdsten);
    // Brought between 0 and a whole day, so that the rest is a time of day and the difference a
    // whole number of days. 00:10 minus 20 minutes is -60000; that leaves 8580000, which is 23:50,
    // and one day back.
    const qint64 rest = (som % perDag + perDag) % perDag;
    const QDate nieuw = dag.addDays((som - rest) / perDag);
    datum.zetJaarveld(nieuw.year());
    datum.zetMaandveld(nieuw.month());
    datum.zetDagveld(nieuw.day());
    tijd = ClsTijd::vanKlok(QTime::fromMSecsSinceStartOfDay(int(rest * 10)));
}

std::int16_t ClsDatumEnTijd::vergelijk(const ClsDatumEnTijd& ander) const
{
    const std::int16_t uitslag = datum.vergelijk(ander.datum);
    // Dates that only may be equal give 0 as well, and then the time decides.
    return uitslag ? uitslag : tijd.vergelijk(ander.tijd);
}

QString ClsDatumEnTijd::alsTekst() const
{
    return datum.datumNaarTekst() + QLatin1Char(' ') + tijd.tijdNaarTekst(tfHonderdsten);
}
