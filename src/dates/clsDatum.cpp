/*
 * Does the calendar arithmetic of a date: weekday, ISO week, adding a duration, comparing, and
 * turning "before" or "after" into an exact date. Dates up to 4 October 1582 are Julian and from
 * 15 October Gregorian, and day counts leave out the ten days between. Week numbers rest on the
 * weekday of 4 January, which comes from Zeller's formula. `telOp`, `telDagenOp`, `verschil` and
 * `naarExacteDatum` overwrite the date they are called on, while `vergelijk` works on copies.
 */
#include "dates/clsDatum.h"
#include "dates/nsDatum.h"
#include "platform/buitenwereld.h"

namespace
{
bool isGregoriaans(int jaar, int maand, int dag)
{
    return jaar > 1582 || (jaar == 1582 && (maand > 10 || (maand == 10 && dag >= 15)));
}

bool isHervormingsmaand(int maand, int jaar)
{
    return maand == 10 && jaar == 1582;
}

// The how-manieth day of its year, without the ten days that October 1582 skipped.
int dagVanHetJaar(int jaar, int maand, int dag)
{
    // 15 October 1582 becomes 5 and 31 October 21; a day from 5 to 14, which never existed, counts
    // as the 4th.
    if (isHervormingsmaand(maand, jaar))
        dag = dag < 5 ? dag : dag < 15 ? 4 : dag - 10;
    for (int m = 1; m < maand; ++m)
        dag += NsDatum::dagenInMaand(m, jaar, false);
    return dag;
}

int dagenInJaar(int jaar)
{
    return dagVanHetJaar(jaar, 12, 31);
}

// The Monday of week 1 as a day of its year: 1 is 1 January, 0 the last day of December before it.
int maandagVanWeekEen(int jaar)
{
    // 4 January is in week 1 by definition. In 2020 it was a Saturday: 7 - 1 = 6, so the answer is
    // -1, which is 30 December 2019. Sunday gives 0 and has to count as 7, the last day of the
    // week.
    const int weekdag = ClsDatum::dagVanDeWeek(jaar, 1, 4) - 1;
    return 5 - (weekdag == 0 ? 7 : weekdag);
}
} // namespace

ClsDatum::ClsDatum() : woord(vandaag()) {}

std::uint32_t ClsDatum::vandaag()
{
    const QDate datum = buitenwereld().vandaag();
    return ClsDatum(datum.day(), datum.month(), datum.year()).waarde();
}

QString ClsDatum::kwalificatieSymbool() const
{
    static const QString symbolen[] = {QString(), QStringLiteral("<"), QStringLiteral("±"), QStringLiteral(">")};
    return symbolen[nauwkeurigheid()];
}

int ClsDatum::weekdag() const
{
    return isVolledig() ? dagVanDeWeek(isVoorChristus() ? -1 : jaarveld(), maandveld(), dagveld()) : 0;
}

int ClsDatum::dagVanDeWeek(int jaar, int maand, int dag)
{
    return jaar < 1 ? -1 : weekdagZeller(jaar, maand, dag, !isGregoriaans(jaar, maand, dag));
}

int ClsDatum::weekdagZeller(int jaar, int maand, int dag, bool juliaans)
{
    if (jaar < 0 || maand < 1 || maand > 12 || dag < 1 || dag > 31)
        return -1;
    int eeuw = jaar / 100, rest = jaar % 100;
    if (maand < 3) { // they count with the year before
        maand += 12;
        if (--rest < 0) {
            rest = 99;
            --eeuw;
        }
    }
    // 15 March 1900, Gregorian: 15 + 10 + 0 + 0 + 4 - 38 = -9. The next line turns that into 5,
    // Thursday; a plain % would leave -2.
    int h = dag + 26 * (maand + 1) / 10 + rest + rest / 4 + (juliaans ? 5 - eeuw : eeuw / 4 - 2 * eeuw);
    h = (h % 7 + 7) % 7;
    return h == 0 ? 7 : h;
}

int ClsDatum::weeknummer() const
{
    return isVolledig() ? weeknummerVan(isVoorChristus() ? -1 : jaarveld(), maandveld(), dagveld()) : 0;
}

int ClsDatum::weeknummerVan(int jaar, int maand, int dag)
{
    if (jaar < 1)
        return -1;
    const int dagnummer = dagVanHetJaar(jaar, maand, dag);
    int begin = maandagVanWeekEen(jaar);
    // Only 29 to 31 December can fall in week 1 of the next year. 30 December 2019 is day 364, and
    // that week starts on day 365 - 1 = 364, so it gets 1.
    if (maand == 12 && dag >= 29) {
        const int volgendBegin = dagenInJaar(jaar) + maandagVanWeekEen(jaar + 1);
        if (dagnummer >= volgendBegin)
            begin = volgendBegin;
    } else if (dagnummer < begin) {
        // Days before week 1 belong to the last week of the year before, whose start is moved to
        // this year's count. 1 January 2021: -1 - 366 = -367, and 368 / 7 + 1 = 53.
        begin = maandagVanWeekEen(jaar - 1) - dagenInJaar(jaar - 1);
    }
    return (dagnummer - begin) / 7 + 1;
}

std::uint32_t ClsDatum::beginWeekEen(int jaar)
{
    const int dag = maandagVanWeekEen(jaar);
    return (dag > 0 ? ClsDatum(dag, 1, jaar) : ClsDatum(31 + dag, 12, jaar - 1)).waarde();
}

// Years and months go first, days last. 31 January 1900 plus a month is 31 February for a moment,
// and `telDagenOp` makes that 3 March, also when there are no days to add. Accuracy and doubt are
// not carried over.
std::uint32_t ClsDatum::telOp(std::uint32_t duur)
{
    const ClsDatum d(duur);
    int maanden = maandveld() + d.maandveld(), jaren = jaarveld() + d.jaarveld();
    for (; maanden > 12; maanden -= 12)
        ++jaren;
    *this = ClsDatum(dagveld(), maanden, jaren);
    return telDagenOp(d.dagveld());
}

std::uint32_t ClsDatum::telDagenOp(int dagen)
{
    int jaren = jaarveld(), maanden = maandveld();
    qint64 dag = qint64(dagveld()) + dagen;
    const auto volgendeMaand = [&] {
        if (++maanden > 12) {
            maanden = 1;
            ++jaren;
        }
    };
    for (; maanden > 12; maanden -= 12) // a month that is not known
        ++jaren;
    // October 1582 is counted by its 21 days, which are not numbered 1 to 21.
    if (isHervormingsmaand(maanden, jaren) && dagveld() >= 15)
        dag -= 10;
    // 20 October 1582 plus 15 days: the 20th counts as 10, and 25 - 21 leaves 4 November.
    for (int lengte; dag > (lengte = NsDatum::dagenInMaand(maanden, jaren, false)); volgendeMaand())
        dag -= lengte;
    if (isHervormingsmaand(maanden, jaren) && dag > 4)
        dag += 10;
    return woord = ClsDatum(int(dag), maanden, jaren).waarde();
}

std::uint32_t ClsDatum::verschil(ClsDatum ander)
{
    return woord = NsDatum::verschilTussenDatums(woord, ander.woord);
}

std::int16_t ClsDatum::vergelijk(ClsDatum b, bool* zeker) const
{
    ClsDatum a = *this;
    if (zeker)
        *zeker = true;
    // Decides when the known parts agree: the row is this date, the column the other. "Before
    // 1900" against 1900 gives -1, and "about" counts as exact.
    constexpr int nauwkeurigheden[4][4] = {{0, 1, 0, -1}, {-1, 0, -1, -1}, {0, 1, 0, -1}, {1, 1, 1, 0}};
    const int gelijk = nauwkeurigheden[a.nauwkeurigheid()][b.nauwkeurigheid()];
    for (ClsDatum* d : {&a, &b}) {
        if (d->woord && d->jaarveld() == 0) { // there is no year 0
            d->zetJaarveld(1);
            d->zetVoorChristus(true);
        }
    }
    // Between two dates before Christ everything is mirrored.
    const int richting = a.isVoorChristus() ? -1 : 1;
    if (a.isVoorChristus() != b.isVoorChristus())
        return std::int16_t(richting);

    const auto jaarOnzeker = [](ClsDatum d) { return d.jaarveld() == jaarVraagteken || d.jaarveld() == jaarOnbekend; };
    if (jaarOnzeker(a) || jaarOnzeker(b)) {
        if (zeker)
            *zeker = false;
        return std::int16_t(int(jaarOnzeker(b)) - int(jaarOnzeker(a)));
    }
    const auto uitslag = [richting](int x, int y) { return std::int16_t(x > y ? richting : -richting); };
    if (a.jaarveld() != b.jaarveld())
        return uitslag(a.jaarveld(), b.jaarveld());

    const auto maandOnzeker = [](ClsDatum d) {
        return d.maandveld() == maandVraagteken || d.maandveld() == maandOnbekend;
    };
    // One unknown month makes the dates possibly equal; with both unknown only the accuracy is
    // left to tell them apart.
    if (maandOnzeker(a) || maandOnzeker(b))
        return std::int16_t(maandOnzeker(a) && maandOnzeker(b) ? gelijk * richting : 0);
    if (a.maandveld() != b.maandveld())
        return uitslag(a.maandveld(), b.maandveld());

    const auto dagOnzeker = [](ClsDatum d) { return d.dagveld() == dagVraagteken || d.dagveld() == dagOnbekend; };
    if (dagOnzeker(a) || dagOnzeker(b))
        return std::int16_t(dagOnzeker(a) && dagOnzeker(b) ? gelijk * richting : 0);
    if (a.dagveld() != b.dagveld())
        return uitslag(a.dagveld(), b.dagveld());
    return std::int16_t(gelijk * richting);
}

void ClsDatum::naarExacteDatum()
{
    const int soort = nauwkeurigheid();
    if ((soort != dnVoor && soort != dnNa) || jaarveld() >= jaarVraagteken)
        return;
    const auto maandVerder = [this] {
        zetMaandveld(maandveld() + 1);
        if (maandveld() > 12) {
            zetMaandveld(1);
            zetJaarveld(jaarveld() + 1);
        }
    };
    const auto maandTerug = [this] {
        if (maandveld() > 1) {
            zetMaandveld(maandveld() - 1);
        } else {
            zetMaandveld(12);
            jaarTerug();
        }
    };
    const auto maandeinde = [this] { return NsDatum::laatsteDag(maandveld(), jaarveld(), false); };

    // The step is taken in the smallest part that is known: after 1900 becomes 1901, before March
    // 1900 becomes February 1900.
    if (maandveld() > 12) {
        if (soort == dnNa)
            zetJaarveld(jaarveld() + 1);
        else
            jaarTerug();
    } else if (dagveld() > 31) {
        soort == dnNa ? maandVerder() : maandTerug();
    } else if (soort == dnNa) {
        zetDagveld(dagveld() + 1);
        if (dagveld() > maandeinde()) {
            maandVerder();
            zetDagveld(1);
        }
    } else if (dagveld() > 1) {
        zetDagveld(dagveld() - 1);
    } else {
        // The month goes back first, because `maandeinde` looks at the month that is set: before 1
        // March 1900 becomes 28 February.
        maandTerug();
        zetDagveld(maandeinde());
    }
    zetNauwkeurigheid(dnExact);
}

void ClsDatum::jaarTerug()
{
    // Stepping a marker would turn it into a year: 16381 - 1 is 16380.
    if (jaarveld() >= jaarVraagteken)
        return;
    if (!isVoorChristus() && jaarveld() > 0) {
        zetJaarveld(jaarveld() - 1);
    } else {
        zetJaarveld(jaarveld() + 1);
        zetVoorChristus(true);
    }
}
