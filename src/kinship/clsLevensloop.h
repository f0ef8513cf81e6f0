#pragma once
#include <QString>
#include <cstdint>
#include <vector>

class ClsDatabase;
class ClsPersoon;
class ClsVerwantenLijst;

// One row of a life course: something that happened in the family while a person lived. The three texts read as one
// sentence: "broer", "Jan", "getrouwd".
struct ClsLevensloop {
    std::uint32_t persoonId = 0;
    std::uint32_t datum = 0;
    std::int32_t tijdvolgorde = 0;
    std::uint32_t relatieId = 0; // 0: a birth or a death
    bool eindeRelatie = false;
    int koppelingtype = 0; // 0 for a blood relative
    QString leeftijd;      // of the person whose life it is
    QString tekst1, tekst2, tekst3;
    std::uint32_t zekerheid = 0; // of the relationship
};

// Adds to a person's blood relatives the close family that is not: step, adoptive and foster family and the partners,
// each with a kinship word. Descendants are followed for `generaties` generations.
void voegAanverwantenToe(const ClsDatabase& stamboom, std::uint32_t persoonId, unsigned generaties,
                         ClsVerwantenLijst& verwanten);

// The events of these relatives within the person's life, in order of time. None when that life has no known beginning
// or end.
std::vector<ClsLevensloop> maakLevensloop(const ClsDatabase& stamboom, const ClsPersoon& persoon,
                                          const ClsVerwantenLijst& verwanten);

// What the entries of a list of relatives are of the person, in words.
class Verwantschapswoorden
{
public:
    Verwantschapswoorden(const ClsDatabase& stamboom, std::uint32_t persoonId);
    QString van(const ClsPersoon& verwant, bool lang = false) const;

private:
    bool ouderOnbekend; // then nobody can be known to be a half relative
};
