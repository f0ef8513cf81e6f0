// Prints the time of a million date comparisons for sorting, a million date texts and a million texts read.
#include "dates/clsDatum.h"
#include "dates/nsDatum.h"
#include <QElapsedTimer>
#include <cstdio>
#include <random>
#include <vector>

namespace
{
// Times one call of the work, which has to answer a sum of its results. The time goes to stdout
// and the sum to stderr, so the timings can be collected apart from it. 250,000,000 nanoseconds is
// printed as 0.250.
template <typename Werk> void meet(const char* naam, Werk werk)
{
    QElapsedTimer klok;
    klok.start();
    const qint64 som = werk(); // printed, so that the work can't be left out
    std::printf("%s: %.3f\n", naam, double(klok.nsecsElapsed()) / 1e9);
    std::fprintf(stderr, "(%lld)\n", static_cast<long long>(som));
}
} // namespace

int main()
{
    constexpr int aantal = 1'000'000;
    // The fixed seed gives the same row of numbers in each run, so that times can be compared.
    std::mt19937 toeval(1);
    std::vector<std::uint32_t> datums(aantal);
    for (auto& datum : datums) {
        // A day from 1 to 28 exists in every month, so no draw gives an impossible date. Years run
        // from 1500 to 1999.
        ClsDatum d(int(toeval() % 28 + 1), int(toeval() % 12 + 1), int(toeval() % 500 + 1500));
        // About a quarter of the dates keep only their year.
        if (toeval() % 4 == 0)
            d = ClsDatum(ClsDatum::dagOnbekend, ClsDatum::maandOnbekend, d.jaarveld());
        // A quarter draws a value from 0 to 3, of which 0 changes nothing, so about 3 in 16 dates
        // end with another value than 0.
        d.zetNauwkeurigheid(toeval() % 4 == 0 ? int(toeval() % 4) : 0);
        datum = d.waarde();
    }

    meet("seconden per miljoen vergelijkingen", [&] {
        qint64 som = 0;
        for (int i = 1; i < aantal; ++i)
            som += NsDatum::vergelijkDatums(datums[std::size_t(i - 1)], datums[std::size_t(i)]);
        return som;
    });
    meet("seconden per miljoen datumteksten", [&] {
        qint64 som = 0;
        for (const std::uint32_t datum : datums)
            som += ClsDatum(datum).datumNaarTekst().size();
        return som;
    });
    meet("seconden per miljoen datums in woorden", [&] {
        qint64 som = 0;
        for (const std::uint32_t datum : datums)
            som += ClsDatum(datum).datumNaarTekst(dtmWoorden, true).size();
        return som;
    });
    // The texts are made outside the measurement, so that only the reading of them is timed below.
    std::vector<QString> teksten;
    for (const std::uint32_t datum : datums)
        teksten.push_back(ClsDatum(datum).datumNaarTekst());
    meet("seconden per miljoen gelezen datums", [&] {
        qint64 som = 0;
        for (const QString& text : teksten)
            som += ClsDatum(0u).tekstNaarDatum(text, true).jaartal();
        return som;
    });
}
