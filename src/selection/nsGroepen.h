#pragma once
#include "database/clsDatabase.h"
#include "selection/clsSelectie.h"

// Searching, and what the user does with groups, without windows. For the main thread, on the open tree. An operation
// that cannot store its result raises an Exception and leaves the groups as they were.
namespace NsGroepen
{
// Everybody who satisfies the rule, in the order in which members are shown.
std::vector<std::uint32_t> zoekPersonen(ClsDatabase& boom, const ClsConditieData& regel);

// Both answer the id of the new group.
std::uint32_t maakGroep(ClsDatabase& boom, const QString& naam, eGroepsoort soort,
                        const std::vector<ClsConditie>& condities = {});
enum class Bewerking { vereniging, doorsnede, verschil };
std::uint32_t combineer(ClsDatabase& boom, const QString& naam, std::uint32_t eerste, Bewerking bewerking,
                        std::uint32_t tweede);

// Gives the group this name and these conditions, and the members that follow from them.
void wijzigGroep(ClsDatabase& boom, std::uint32_t groepId, const QString& naam,
                 const std::vector<ClsConditie>& condities);
// The members stay when the conditions say nothing, or something that can't be judged here.
void herberekenGroep(ClsDatabase& boom, std::uint32_t groepId);
// Stores a person condition for each of them, unless the group has an equal one, and adds whom they take in.
void voegPersonenToe(ClsDatabase& boom, std::uint32_t groepId, const std::vector<std::uint32_t>& personen,
                     const ClsConditiePersoon& keuzes);

bool zijnGelijk(const ClsConditie& a, const ClsConditie& b); // wherever they are stored
ClsConditie alsConditie(const ClsConditieData& regel);
QString conditieTekst(const ClsDatabase& boom, const ClsConditie& conditie); // with the person, where it has one
QStringList definitie(const ClsDatabase& boom, std::uint32_t groepId, int hoogstens); // of its first conditions
// The body of an overview page: these persons as the calling thread may publish them.
QString overzichtHtml(const ClsDatabase& boom, const QString& titel, const std::vector<std::uint32_t>& personen);

// Narrows the person list to some persons for as long as it lives, and then brings back the view that it found.
class TijdelijkeSelectie
{
public:
    TijdelijkeSelectie(ClsPersonenLijst& lijst, const std::vector<std::uint32_t>& personen);
    ~TijdelijkeSelectie();
    TijdelijkeSelectie(const TijdelijkeSelectie&) = delete;
    TijdelijkeSelectie& operator=(const TijdelijkeSelectie&) = delete;

private:
    ClsPersonenLijst& lijst;
    std::vector<std::uint32_t> vorige;
};
} // namespace NsGroepen
