/*
 * Numbers the ancestors of a person generation by generation, keeping the weakest link on the way
 * to each number and the lowest number of each person.
 */
#include "kinship/clsVooroudersLijst.h"
#include <algorithm>

ClsVooroudersLijst::ClsVooroudersLijst(const ClsOuders& ouders, std::uint32_t persoonId, unsigned generaties,
                                       bool allePaden)
{
    struct Ingang {
        std::uint64_t nummer;
        std::uint32_t persoonId, zekerheid;
    };
    std::vector<Ingang> laag = {{1, persoonId, 0}}; // one generation, by ascending number
    for (unsigned generatie = 0; !laag.empty() && (generaties == 0 || generatie < generaties); ++generatie) {
        std::vector<Ingang> volgende;
        for (const auto& [n, id, zwakste] : laag) {
            // A number taken by an earlier parent stays his. With all paths a person may return
            // under other numbers, but not above himself, which would go round in a circle.
            if (id == 0 || bevatNummer(n) || (allePaden ? isEigenVoorouder(id, n) : bevatPersoon(id)))
                continue;
            persoonVanNummer[n] = id;
            zekerheidVanNummer[n] = zwakste;
            // Numbers come in ascending order, so the first one kept is the lowest.
            nummerVanPersoon.try_emplace(id, n);
            if (generatie < diepsteGeneratie)
                for (const ClsOuders::Ouder& ouder : ouders.van(id))
                    volgende.push_back({2 * n + ouder.moeder, ouder.id, std::max(zwakste, ouder.zekerheid)});
        }
        laag = std::move(volgende);
    }
}

// He is on the path to this number already.
bool ClsVooroudersLijst::isEigenVoorouder(std::uint32_t persoonId, std::uint64_t nummer) const
{
    // Halving steps down towards the person: 13, 6, 3, 1. It starts below the number itself, which
    // is not entered yet.
    while (nummer /= 2)
        if (persoonVanNummer.at(nummer) == persoonId)
            return true;
    return false;
}

std::uint32_t ClsVooroudersLijst::zekerheid(std::uint64_t nummer) const
{
    const auto gevonden = zekerheidVanNummer.find(nummer);
    return gevonden == zekerheidVanNummer.end() ? 0 : gevonden->second;
}

std::uint64_t ClsVooroudersLijst::nummer(std::uint32_t persoonId) const
{
    const auto gevonden = nummerVanPersoon.find(persoonId);
    return gevonden == nummerVanPersoon.end() ? 0 : gevonden->second;
}
