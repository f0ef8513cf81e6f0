/*
 * Walks from the person to the ancestor by the bits of the ancestor number, and stops early at a
 * parent who isn't recorded.
 */
#include "kinship/clsAfstammingsLijst.h"
#include <algorithm>

ClsAfstammingsLijst::ClsAfstammingsLijst(const ClsOuders& ouders, std::uint32_t persoonId, std::uint64_t doelnummer)
{
    if (persoonId == 0)
        return;
    stappen.push_back({persoonId, 1, 0});
    // For number 6 the shifts give 3 (odd, the mother) and then 6 (even, her father). The highest
    // zekerheid on the way is carried along.
    for (unsigned rest = generatieVanNummer(doelnummer); rest-- > 0;) {
        const Stap kind = stappen.back();
        const std::uint64_t nummer = doelnummer >> rest;
        const ClsOuders::Ouder* ouder = ouders.eerste(kind.id, nummer % 2 == 1);
        if (!ouder)
            return;
        stappen.push_back({ouder->id, nummer, std::max(kind.zekerheid, ouder->zekerheid)});
    }
}
