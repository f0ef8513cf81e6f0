/*
 * Keeps one atomic counter per kind of file and one overall, both starting at zero and only going
 * up.
 */
#include "storage/boomstand.h"
#include <atomic>

namespace
{
std::atomic<std::uint64_t> alle = 0;
std::array<std::atomic<std::uint64_t>, kbTussenvoegsel + 1> perBestand = {};
} // namespace

std::uint64_t Boomstand::nu()
{
    return alle;
}

std::uint64_t Boomstand::van(eKwistelbestand bestand)
{
    return perBestand.at(std::size_t(bestand));
}

void Boomstand::telWijziging(eKwistelbestand bestand)
{
    ++perBestand.at(std::size_t(bestand));
    switch (bestand) {
    case kbGroep:
    case kbGroepTekst:
    case kbGroepIndex:
    case kbGroepKoppelingen:
    case kbAantekening:
    case kbAantekeningNodes:
        return;
    // A kind that is not listed above counts in the total too.
    default:
        ++alle;
    }
}
