#pragma once
#include "database/records/clsConditieRecord.h"
#include <vector>

class ClsPersoon;

// The rules of a group: a person belongs to it when every rule holds.
class ClsSelectie
{
public:
    explicit ClsSelectie(std::uint32_t groepId); // reads the stored conditions of the group
    explicit ClsSelectie(std::vector<ClsConditieRecord<char16_t>> condities);

    bool voldoetPersoon(const ClsPersoon& persoon) const;
    // Some rule looks at relations or generations, so that a change of one person may reach others.
    bool gebruiktRubriek() const;
    // The text test of a rule.
    static bool vergelijkTekst(const QString& text, const QString& regeltekst, int vergelijking,
                               bool hoofdlettergevoelig, bool heleWoorden);

private:
    std::vector<ClsConditieRecord<char16_t>> condities;
};
