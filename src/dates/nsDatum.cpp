/*
 * Works out Easter and the feasts that hang on it, orders two dates and measures the time between
 * them, and holds the words by which dates are read and named. geefFeestdag compares the day of a
 * packed date with the Easter Sunday from berekenPaasdatum. verschilTussenDatums first orders its
 * dates and then subtracts them field by field, borrowing from the larger unit.
 */
#include "dates/nsDatum.h"
#include "services/clsVertaler.h"
#include <algorithm>
#include <array>
#include <utility>

// Days are counted from 1 March: volleMaan is the full moon that Easter follows, 31 is 31 March
// and 32 is 1 April. A method other than 1 and 3 leaves month and day as they were.
void NsDatum::berekenPaasdatumMetMethode(int jaar, int& maand, int& dag, std::int16_t methode)
{
    // The dating method of the Astronomical Society of South Australia.
    const int eeuw = jaar / 100, gulden = jaar % 19, rest = jaar % 100;
    int volleMaan = 0, k = 0;
    if (methode == 1) {
        volleMaan = (225 - 11 * gulden) % 30 + 21;
        k = (40 - eeuw) % 7;
    } else if (methode == 3) {
        int t = (eeuw - 15) / 2 + 202 - 11 * gulden;
        constexpr std::array eenMinder{21, 24, 25, 27, 28, 29, 30, 31, 32, 34, 35, 38};
        constexpr std::array tweeMinder{33, 36, 37, 39, 40};
        if (std::ranges::find(eenMinder, eeuw) != eenMinder.end())
            t -= 1;
        else if (std::ranges::find(tweeMinder, eeuw) != tweeMinder.end())
            t -= 2;
        t %= 30;
        // Keeps the full moon at 18 April at the latest: t = 29 gives 49, not 50, and t = 28 gives
        // 48 when gulden is above 10.
        volleMaan = t + 21 - (t == 29) - (t == 28 && gulden > 10);
        constexpr int eeuwverschuiving[4] = {0, 1, 3, 5};
        k = eeuwverschuiving[(40 - eeuw) % 4];
    } else {
        return;
    }
    const int b = (volleMaan - 19) % 7;
    const int d = (rest + rest / 4) % 7;
    // The remainder plus 1 lies between 1 and 7, so a full moon on a Sunday puts Easter a week
    // later. For 1991 with method 3 the full moon is 30, b is 4, k and d are 1: 30 + 14 % 7 + 1
    // makes 31 March.
    const int naFebruari = volleMaan + (20 - b - k - d) % 7 + 1;
    maand = naFebruari > 31 ? 4 : 3;
    dag = naFebruari > 31 ? naFebruari - 31 : naFebruari;
}

void NsDatum::berekenPaasdatum(int jaar, int& maand, int& dag)
{
    if (jaar >= 326 && jaar <= 4099)
        berekenPaasdatumMetMethode(jaar, maand, dag, jaar <= 1583 ? 1 : 3);
}

NsDatum::eFeestdag NsDatum::geefFeestdag(std::uint32_t datum)
{
    const ClsDatum d(datum);
    if (d.isVoorChristus() || d.jaarveld() < 1583 || d.jaarveld() > 4099)
        return fdGeen;

    const int maand = d.maandveld(), dag = d.dagveld();
    if (maand == 1 && dag == 1)
        return fdNieuwjaarsdag;
    if (maand == 12)
        return dag == 31 ? fdOudejaarsdag : dag == 25 ? fdEersteKerstdag : dag == 26 ? fdTweedeKerstdag : fdGeen;
    // Without the check on the day, 31 April would count as 1 May below. An unknown month or day
    // lies above these ranges and ends here too.
    if (maand < 3 || maand > 6 || dag < 1 || dag > dagenInMaand(maand, d.jaarveld(), false))
        return fdGeen;

    // All movable days lie in March to June, whose lengths don't change.
    constexpr int naFebruari[7] = {0, 0, 0, 0, 31, 61, 92};
    int paasmaand = 0, paasdag = 0;
    berekenPaasdatum(d.jaarveld(), paasmaand, paasdag);
    // The difference is the number of days after Easter. In 1991 Easter is day 31 and 9 May is 61
    // + 9, which makes 39, Hemelvaart.
    switch (naFebruari[maand] + dag - naFebruari[paasmaand] - paasdag) {
    case -2:
        return fdGoedeVrijdag;
    case 0:
        return fdPaaszondag;
    case 1:
        return fdPaasmaandag;
    case 39:
        return fdHemelvaart;
    case 49:
        return fdPinksterzondag;
    case 50:
        return fdPinkstermaandag;
    default:
        return fdGeen;
    }
}

void NsDatum::ordenDatums(std::uint32_t& a, std::uint32_t& b)
{
    if (vergelijkDatums(a, b) > 0)
        std::swap(a, b);
}

std::uint32_t NsDatum::verschilTussenDatums(std::uint32_t a, std::uint32_t b)
{
    for (std::uint32_t* datum : {&a, &b}) {
        ClsDatum d(*datum);
        // There is no year 0, so it is taken as 1 before Christ. Only the local copies change, not
        // the caller's dates.
        if (d.jaarveld() == 0) {
            d.zetJaarveld(1);
            d.zetVoorChristus(true);
            *datum = d.waarde();
        }
    }
    ordenDatums(a, b);
    const ClsDatum vroeg(a), laat(b);

    // Rows: how the earlier date is known; columns: the later one.
    constexpr int geen = -1;
    // The result tells how the length is bounded. From "voor 1900" to 1910 is at least ten years,
    // so dnNa. With "voor" on both sides, or "na" on both, there is no bound.
    constexpr int nauwkeurigheden[4][4] = {{dnExact, dnVoor, dnOmstreeks, dnNa},
                                           {dnNa, geen, dnNa, dnNa},
                                           {dnOmstreeks, dnVoor, dnOmstreeks, dnNa},
                                           {dnVoor, dnVoor, dnVoor, geen}};
    const int nauwkeurigheid = nauwkeurigheden[vroeg.nauwkeurigheid()][laat.nauwkeurigheid()];
    ClsDatum duur(0u);
    if (nauwkeurigheid == geen) {
        duur.zetJaarveld(ClsDatum::jaarVraagteken);
        return duur.waarde();
    }

    const bool jarenBekend = vroeg.jaarveld() < ClsDatum::jaarVraagteken && laat.jaarveld() < ClsDatum::jaarVraagteken;
    const bool maandenBekend = vroeg.maandveld() <= 12 && laat.maandveld() <= 12;
    const bool dagenBekend = maandenBekend && vroeg.dagveld() <= 31 && laat.dagveld() <= 31;
    // Lets the years run on without a gap: 1 before Christ counts as 0, so from 5 before Christ to
    // the year 3 is 3 - (-4), or 7 years.
    const auto telling = [](ClsDatum d) { return d.isVoorChristus() ? 1 - d.jaarveld() : d.jaarveld(); };
    int jaren = telling(laat) - telling(vroeg);
    int maanden = laat.maandveld() - vroeg.maandveld();
    int dagen = laat.dagveld() - vroeg.dagveld();
    if (maandenBekend && maanden < 0) {
        maanden += 12;
        --jaren;
    }
    if (dagenBekend && dagen < 0) {
        // With no whole month to borrow from, a year is broken up: 15 March 1900 to 10 March 1901
        // becomes 0 years, 11 months and -5 + 31 = 26 days.
        if (maanden == 0) {
            maanden = 11;
            --jaren;
        } else {
            --maanden;
        }
        // From 15 October 1582 on that month still runs to the 31st.
        const bool naHervorming = vroeg.dagveld() >= 15;
        // The borrowed month is that of the earlier date. From 4 October 1582 to 3 November is -1
        // + 21, or 20 days; from 20 October it is -17 + 31, or 14.
        dagen += naHervorming ? laatsteDag(vroeg.maandveld(), vroeg.jaarveld(), vroeg.isVoorChristus())
                              : dagenInMaand(vroeg.maandveld(), vroeg.jaarveld(), vroeg.isVoorChristus());
    }
    duur.zetJaarveld(jarenBekend ? std::abs(jaren) : ClsDatum::jaarOnbekend);
    duur.zetMaandveld(maandenBekend ? maanden : ClsDatum::maandOnbekend);
    // A day that its month doesn't have can leave a negative rest: 31-2-1853 to 1-3-1853 gives -30
    // + 28, which is stored as 0.
    duur.zetDagveld(dagenBekend ? std::max(dagen, 0) : ClsDatum::dagOnbekend);
    duur.zetNauwkeurigheid(nauwkeurigheid);
    return duur.waarde();
}

namespace
{
// Every table keeps its words in the order of their code units, for the first word that fits decides: "ju" is July and
// "cal" begins with "ca".
constexpr NsDatum::Datumwoord maanden[] = {
    {u"apr", 4},       {u"april", 4},    {u"aug", 8},      {u"august", 8},    {u"augustus", 8}, {u"dec", 12},
    {u"december", 12}, {u"feb", 2},      {u"februari", 2}, {u"february", 2},  {u"jan", 1},      {u"januari", 1},
    {u"january", 1},   {u"jul", 7},      {u"juli", 7},     {u"july", 7},      {u"jun", 6},      {u"june", 6},
    {u"juni", 6},      {u"maa", 3},      {u"maart", 3},    {u"mar", 3},       {u"march", 3},    {u"may", 5},
    {u"mei", 5},       {u"mrt", 3},      {u"nov", 11},     {u"november", 11}, {u"oct", 10},     {u"october", 10},
    {u"okt", 10},      {u"oktober", 10}, {u"sep", 9},      {u"september", 9}};

constexpr NsDatum::Datumwoord nauwkeurigheden[] = {{u"<", dnVoor},
                                                   {u">", dnNa},
                                                   {u"about", dnOmstreeks},
                                                   {u"abt", dnOmstreeks},
                                                   {u"aft", dnNa},
                                                   {u"bef", dnVoor},
                                                   {u"ca", dnOmstreeks},
                                                   {u"cal", dnOmstreeks},
                                                   {u"circa", dnOmstreeks},
                                                   {u"est", dnOmstreeks},
                                                   {u"from", dnExact},
                                                   {u"na", dnNa},
                                                   {u"omstreeks", dnOmstreeks},
                                                   {u"ongeveer", dnOmstreeks},
                                                   {u"rond", dnOmstreeks},
                                                   {u"to", dnExact},
                                                   {u"voor", dnVoor},
                                                   {u"~", dnOmstreeks},
                                                   {u"±", dnOmstreeks}};

constexpr QStringView voorChristus[] = {u"bc", u"bc.", u"b.c.", u"bce", u"bce.", u"b.c.e.", u"vc"};
} // namespace

// The spans only point at the arrays above, which live as long as the program. They are
// constant-initialized, so static objects elsewhere can use them while starting up.
const std::span<const NsDatum::Datumwoord> NsDatum::maandwoorden(maanden);
const std::span<const NsDatum::Datumwoord> NsDatum::nauwkeurigheidswoorden(nauwkeurigheden);
const std::span<const QStringView> NsDatum::voorChristusWoorden(voorChristus);

QString NsDatum::weekdagNaam(int dag)
{
    static const QString namen[] = {"zondag", "maandag", "dinsdag", "woensdag", "donderdag", "vrijdag", "zaterdag"};
    return dag >= 1 && dag <= 7 ? ClsVertaler::vertaal(namen[dag - 1]) : QString();
}

// The static names stay Dutch and are translated at each call. A month field of 0, which Delen
// counts as known, comes out as "0", like every other number outside 1 to 13.
QString NsDatum::maandNaam(int maand)
{
    static const QString namen[] = {"januari",  "februari",  "maart",   "april",    "mei",      "juni", "juli",
                                    "augustus", "september", "oktober", "november", "december", "?"};
    return maand >= 1 && maand <= 13 ? ClsVertaler::vertaal(namen[maand - 1]) : QStringLiteral("0");
}
