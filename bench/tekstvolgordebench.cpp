// How quick long lists of names are sorted: `tekstvolgordebench [names]`. Times in milliseconds.
#include "platform/tekstvolgorde.h"
#include <QElapsedTimer>
#include <QStringList>
#include <algorithm>
#include <cstdio>
#include <random>
#include <vector>

namespace
{
std::vector<QString> namen(int aantal, const QStringList& lettergrepen)
{
    // The generator starts again in each call, and both lists in main have eight syllables. So the
    // plain and the accented names are built from the same positions, and differ only in their
    // accents.
    std::mt19937 toeval(1);
    std::vector<QString> uit;
    for (int i = 0; i < aantal; ++i) {
        // All names share these eight characters, so a difference is found only after them. Four
        // of eight syllables and 30 numbers give at most 122880 names, so 200000 names contain
        // duplicates.
        QString naam = QStringLiteral("van der ");
        for (int n = 0; n < 4; ++n)
            naam += lettergrepen[int(toeval() % unsigned(lettergrepen.size()))];
        uit.push_back(naam + QString::number(toeval() % 30));
    }
    return uit;
}

// The list comes by value: sorting changes only this copy, which is ready before the clock starts.
template <typename Kleiner> void meet(const char* naam, std::vector<QString> lijst, Kleiner kleiner)
{
    QElapsedTimer klok;
    klok.start();
    std::sort(lijst.begin(), lijst.end(), kleiner);
    std::printf("%s: %.1f\n", naam, double(klok.nsecsElapsed()) / 1e6);
}
} // namespace

int main(int argc, char** argv)
{
    const int aantal = argc > 1 ? std::atoi(argv[1]) : 200'000;
    // Equal names must give false, since std::sort needs a strict order; hence < 0 and not <= 0.
    const auto kleiner = [](const QString& a, const QString& b) {
        return Tekstvolgorde::vergelijk(a, b, Tekstvolgorde::negeerHoofdletters) < 0;
    };
    meet("plain names", namen(aantal, {"jan", "de", "wit", "ber", "ten", "hof", "Sch", "aar"}), kleiner);
    meet("accented names", namen(aantal, {"jän", "dé", "wit", "ber", "tën", "hof", "Sch", "aár"}), kleiner);
    return 0;
}
