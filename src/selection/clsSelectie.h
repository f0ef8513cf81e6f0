#pragma once
#include "database/records/clsConditieRecord.h"
#include <vector>

class ClsPersoon;

// The rules of a group: a person belongs to it when every rule holds. It looks at the open tree.
class ClsSelectie
{
public:
    // How a rule compares. A rule whose value is a choice has no comparison.
    enum Vergelijking : std::int16_t {
        geenVergelijking = -2000,
        isGelijkAan = -1997,
        begintMet = -1991,
        isLeeg = -1989,
        isNietLeeg = -1988,
        bevatReeks = -1979
    };
    // What a rule looks at: the number of the field, as templates number them, or one of these.
    enum Rubriek : std::int32_t {
        volgensPrivacyfilter = -999,
        generatiesVoorgeslacht = -985,
        generatiesNageslacht = -984
    };

    explicit ClsSelectie(std::uint32_t groepId); // reads the stored conditions of the group
    explicit ClsSelectie(std::vector<ClsConditieRecord<char16_t>> condities);

    // There are rules, and all of them can be judged here. Without that nobody may enter or leave a group because of
    // them: a later version may know what they mean.
    bool kanOordelen() const;
    bool voldoetPersoon(const ClsPersoon& persoon) const;
    // Some rule looks at relations or generations, so that a change of one person may reach others.
    bool gebruiktRubriek() const;
    // The text test of a rule.
    static bool vergelijkTekst(const QString& text, const QString& regeltekst, int vergelijking,
                               bool hoofdlettergevoelig, bool heleWoorden);

private:
    std::vector<ClsConditieRecord<char16_t>> regels;
};
