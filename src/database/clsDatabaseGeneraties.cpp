#include "database/recordbestanden.h"
#include <unordered_set>

namespace
{
// How many generations of parents or children a person has, at most `diepte`. One generation at a time: persons who are
// reached along several lines count once. Who is recorded as an ancestor of himself has generations without end: as
// soon as the same persons come back that has been seen.
std::uint32_t telGeneraties(const ClsDatabase& stamboom, std::uint32_t persoonId, int type, std::uint32_t diepte)
{
    std::unordered_set<std::uint32_t> generatie = {persoonId}, eerder;
    std::uint32_t onthoudBij = 16;
    for (std::uint32_t aantal = 0; aantal < diepte; ++aantal) {
        std::unordered_set<std::uint32_t> volgende;
        for (const std::uint32_t id : generatie)
            for (const ClsKoppelingRecord& koppeling :
                 stamboom.koppelingen.leesGelijke(ClsKoppelingRecord(id), ClsDatabase::vergelijkKoppelingSleutel))
                if (koppeling.type == type)
                    volgende.insert(koppeling.id2);
        if (volgende.empty())
            return aantal;
        if (volgende == eerder)
            return diepte;
        if (aantal == onthoudBij) {
            eerder = volgende;
            onthoudBij *= 2;
        }
        generatie = std::move(volgende);
    }
    return diepte;
}
} // namespace

void ClsDatabase::telGeneratiesVoorouders(std::uint32_t persoonId, std::uint32_t diepte, std::uint32_t& aantal) const
{
    aantal += telGeneraties(*this, persoonId, ktOuder, diepte);
}

void ClsDatabase::telGeneratiesNakomelingen(std::uint32_t persoonId, std::uint32_t diepte, std::uint32_t& aantal) const
{
    aantal += telGeneraties(*this, persoonId, ktKind, diepte);
}
