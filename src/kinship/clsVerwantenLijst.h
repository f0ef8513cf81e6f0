#pragma once
#include "database/records/clsPersoon.h"
#include <unordered_map>
#include <vector>

// The relatives of one person: copies of them that carry their kinship codes, or for family that is not related by
// blood a kinship word and a link. Owned by whoever asks for the relatives; for one thread at a time.
class ClsVerwantenLijst
{
public:
    int aantal() const { return int(ids.size()); }
    bool bevat(std::uint32_t id) const { return personen.contains(id); }
    // Both give an empty person with id 0 when there is none.
    const ClsPersoon& geefPersoon(int positie) const;
    const ClsPersoon& geefPersoonMetId(std::uint32_t id) const;
    ClsPersoon* zoek(std::uint32_t id);

    void voegToe(const ClsPersoon& persoon); // at the end, unless the id is there already
    void verwijderZonderNummering();         // keeps the blood relatives
    void sorteer();
    void leegmaken();

private:
    std::vector<std::uint32_t> ids;
    std::unordered_map<std::uint32_t, ClsPersoon> personen;
    ClsPersoon niemand;
};

// The order of a list of relatives: by kinship codes, then by birth.
struct ClsVerwantschapVergelijken {
    bool operator()(const ClsPersoon* x, const ClsPersoon* y) const;
};
