#pragma once
#include "kinship/ouders.h"
#include <map>

// The ancestors of one person under their ancestor numbers. A value, built whole by its constructor; after that it
// does not look at the tree.
class ClsVooroudersLijst
{
public:
    ClsVooroudersLijst() = default;
    // `generaties` counts the person too; 0 is no limit. Without `allePaden` everybody has one number, the lowest: that
    // of the shortest path to him.
    ClsVooroudersLijst(const ClsOuders& ouders, std::uint32_t persoonId, unsigned generaties, bool allePaden);

    const std::map<std::uint64_t, std::uint32_t>& personen() const { return persoonVanNummer; } // by ascending number
    bool bevatNummer(std::uint64_t nummer) const { return persoonVanNummer.contains(nummer); }
    bool bevatPersoon(std::uint32_t persoonId) const { return nummerVanPersoon.contains(persoonId); }
    std::uint32_t zekerheid(std::uint64_t nummer) const; // the weakest link on the path; 0 when not listed
    std::uint64_t nummer(std::uint32_t persoonId) const; // the lowest; 0 when not listed

private:
    bool isEigenVoorouder(std::uint32_t persoonId, std::uint64_t nummer) const;

    std::map<std::uint64_t, std::uint32_t> zekerheidVanNummer, persoonVanNummer;
    std::map<std::uint32_t, std::uint64_t> nummerVanPersoon;
};
