#pragma once
#include "kinship/ouders.h"

// The line of descent from a person (entry 0) up to the ancestor with a given number. It is shorter when a parent on
// the way is not recorded. A value, built whole by its constructor.
class ClsAfstammingsLijst
{
public:
    ClsAfstammingsLijst() = default;
    ClsAfstammingsLijst(const ClsOuders& ouders, std::uint32_t persoonId, std::uint64_t doelnummer);

    int kwartierLijstAantal() const { return int(stappen.size()); }
    std::uint32_t kwartierLijstId(int i) const { return stappen.at(std::size_t(i)).id; }
    std::uint64_t kwartierLijstNummer(int i) const { return stappen.at(std::size_t(i)).nummer; }
    int kwartierLijstIcoon(int i) const { return int(stappen.at(std::size_t(i)).zekerheid); } // the weakest link so far

private:
    struct Stap {
        std::uint32_t id;
        std::uint64_t nummer;
        std::uint32_t zekerheid;
    };
    std::vector<Stap> stappen;
};
