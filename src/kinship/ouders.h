#pragma once
#include <bit>
#include <cstdint>
#include <unordered_map>
#include <vector>

class ClsDatabase;

// Ancestor numbers: 1 is the person, 2n the father of n and 2n + 1 the mother. The parents of a number in this
// generation would not fit in 64 bits, so no walk goes beyond it.
constexpr unsigned diepsteGeneratie = 63;

constexpr unsigned generatieVanNummer(std::uint64_t nummer)
{
    return nummer ? unsigned(std::bit_width(nummer)) - 1 : 0;
}

// All that the computation of kinship asks of a tree: the biological parents of a person. Each answer is read once and
// cached, so an object serves one computation and is not kept while the tree changes. For one thread at a time.
class ClsOuders
{
public:
    struct Ouder {
        std::uint32_t id;
        bool moeder;             // the place in the ancestor numbers
        std::uint32_t zekerheid; // of the link: 0 certain to 3 unreliable
        bool operator==(const Ouder&) const = default;
    };

    explicit ClsOuders(const ClsDatabase& stamboom) : stamboom(&stamboom) {}
    // A copy of the ancestry of these persons, for a worker thread. It never looks at the tree again.
    ClsOuders(const ClsDatabase& stamboom, std::vector<std::uint32_t> personen, unsigned generaties);
    bool operator==(const ClsOuders&) const = default; // two such copies that are equal give the same kinship

    // Fathers before mothers. A parent of unknown sex, or the second of two mothers or fathers, takes the place that is
    // left. The reference stays valid as long as this object.
    const std::vector<Ouder>& van(std::uint32_t persoonId) const;
    // Who takes the ancestor number; null when there is nobody.
    const Ouder* eerste(std::uint32_t persoonId, bool moeder) const;
    unsigned geslacht(std::uint32_t persoonId) const;

private:
    const ClsDatabase* stamboom;
    mutable std::unordered_map<std::uint32_t, std::vector<Ouder>> ouders;
    mutable std::unordered_map<std::uint32_t, unsigned> geslachten;
};
