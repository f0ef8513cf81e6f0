#pragma once
#include "database/records/clsConditieRecord.h"
#include "database/records/clsGroepRecord.h"
#include <QStringList>
#include <unordered_map>
#include <vector>

class ClsDatabase;
class ClsPersoon;
struct Regelrubriek;

// The conditions of a group or a search: rules that must all hold, or persons with their relatives. It
// caches what it decided about texts, so it serves one job on one thread.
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
        bevatReeks = -1979,
        voor = -2201,
        na = -2202
    };
    // What a rule looks at: the number of the field, as templates number them, or one of these.
    enum Rubriek : std::int32_t {
        volgensPrivacyfilter = -999,
        generatiesVoorgeslacht = -985,
        generatiesNageslacht = -984,
        naam = -983 // surname, first names or call name
    };

    ClsSelectie(const ClsDatabase& stamboom, std::uint32_t groepId); // reads the stored conditions of the group
    ClsSelectie(const ClsDatabase& stamboom, const std::vector<ClsConditieRecord<char16_t>>& condities);

    // There are rules, and all of them can be judged here. Without that nobody may enter or leave a group because of
    // them: a later version may know what they mean.
    bool kanOordelen() const;
    bool voldoetPersoon(const ClsPersoon& persoon) const;
    // Everybody in the tree who satisfies the rules. With a title it shows progress, for the main thread.
    std::vector<std::uint32_t> zoek() const;
    std::vector<std::uint32_t> zoek(const QString& titel) const;
    bool heeftSamenstellingen() const { return !samenstellingen.empty(); }
    std::vector<std::uint32_t> voerUit() const; // whom the person conditions take in, in no order
    // The text test of a rule.
    static bool vergelijkTekst(const QString& text, const QString& regeltekst, int vergelijking,
                               bool hoofdlettergevoelig, bool heleWoorden);

private:
    struct Regel {
        explicit Regel(const ClsConditieData& data);
        bool voldoet(const ClsDatabase& boom, const ClsPersoon& persoon) const;
        bool heeftTekst(const ClsDatabase& boom, const ClsPersoon& persoon) const;
        std::uint64_t oordeel(const QString& text) const;

        ClsConditieData data;
        const Regelrubriek* rubriek; // null: not known here
        QStringList delen;           // of the value that is looked for: the words of a name
        mutable std::unordered_map<std::uint64_t, std::uint64_t> oordelen; // by text list and text id
    };
    void neem(const std::vector<ClsConditieRecord<char16_t>>& condities);

    const ClsDatabase& boom;
    std::vector<Regel> regels;
    std::vector<ClsConditieRecord<char16_t>> samenstellingen;
};
