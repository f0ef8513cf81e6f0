/*
 * Makes, changes, combines and describes groups. A change of conditions goes through one function,
 * which works out the new members and has a transaction-like object store the differences; a new
 * group is added first and removed again if filling it fails. Failed writes become exceptions, and
 * guards and catch blocks put things back. Conditions are compared by content, so those that did
 * not change keep their records.
 */
#include "selection/nsGroepen.h"
#include "database/boomsignalen.h"
#include "database/boomvensters.h"
#include "database/groepBezig.h"
#include "database/groepsleden.h"
#include "database/recordbestanden.h"
#include "platform/latervast.h"
#include "platform/metreden.h"
#include "platform/uitzondering.h"
#include "selection/rubrieken.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "services/nsStringtool.h"
#include <QScopeGuard>
#include <QStringBuilder>

using namespace Qt::StringLiterals;
using Ids = std::vector<std::uint32_t>;

namespace
{
// With an index the message carries its write error as the reason; without one the reason is 0.
void eis(bool gelukt, const ClsIndexbestand* index = nullptr)
{
    if (!gelukt)
        throw Exception(
            metReden(ClsVertaler::vertaal(u"De groep kon niet worden bewaard."_s), index ? index->schrijffout() : 0));
}

std::vector<ClsConditie> conditiesVan(const ClsDatabase& boom, std::uint32_t groepId)
{
    std::vector<ClsConditie> condities;
    boom.leesCondities(groepId, condities);
    return condities;
}

bool voegConditiesToe(ClsDatabase& boom, std::uint32_t groepId, std::vector<ClsConditie> condities)
{
    auto& index = boom.conditieIndex;
    index.zetModus(ClsBestandbasis::inGeheugen); // one write and one flush, however many there are
    LaterVast later({boom.werkmap});
    // Puts the mode of the tree back on every way out, also when adding raises.
    const auto terug = qScopeGuard([&] { index.zetModus(boom.modus); });
    // Stops at the first condition that is refused. The list is a copy, because each condition
    // gets the number of this group.
    const bool toegevoegd = std::all_of(condities.begin(), condities.end(), [&](ClsConditie& conditie) {
        conditie.groepId = groepId;
        return boom.voegConditieToe(conditie);
    });
    // `toegevoegd` comes last on purpose: what was added before a refusal is saved as well, and
    // the caller takes it back after the false answer. The index is saved only when legVast
    // succeeded.
    return later.legVast() && index.bewaarIndexbestand(true) && toegevoegd;
}

// Null when the members are to stay as they are.
std::optional<Ids> berekenLeden(const ClsDatabase& boom, const ClsGroepRecord& groep,
                                const std::vector<ClsConditie>& condities)
{
    const ClsSelectie selectie(boom, condities);
    Ids leden;
    // One rule that cannot be judged is enough to get no answer, rather than members based on the
    // other rules.
    if (groep.groepsoort() == grRegels && selectie.kanOordelen())
        leden = selectie.zoek(ClsVertaler::vertaal(u"Groep vernieuwen"_s));
    else if (groep.groepsoort() == grSamengesteld && selectie.heeftSamenstellingen())
        leden = selectie.voerUit();
    else
        return {};
    // voerUit gives its persons in no order, so both kinds are brought to ascending ids here.
    std::sort(leden.begin(), leden.end());
    return leden;
}

// One change of a group, which either succeeds as a whole or is taken back. New conditions are stored beside the old
// ones, which go only at the end: bringing them back would need the disk that has just failed.
class Wijziging
{
public:
    Wijziging(ClsDatabase& boom, std::uint32_t groepId)
        : boom(boom), groep(boom.leesGroep(groepId)), condities(conditiesVan(boom, groepId)),
          leden(bewaardeGroepsleden(boom, groepId))
    {
        // A group that does not exist has id 0. This raises before anything is written.
        eis(groep.id != 0 && magWijzigen());
    }

    void bewaar(const ClsGroepRecord& nieuw, const std::vector<ClsConditie>& erbij, const std::vector<ClsConditie>& weg,
                const std::optional<Ids>& nieuweLeden)
    {
        // Runs on success and on failure, since the window may have to show the restored state
        // too.
        const auto meld = qScopeGuard(vernieuwGroepsvenster);
        try {
            if (!erbij.empty())
                eis(voegConditiesToe(boom, groep.id, erbij), &boom.conditieIndex);
            if (nieuweLeden)
                eis(vervangGroepsleden(boom, groep.id, *nieuweLeden), &boom.groepkoppelingen);
            eis(boom.schrijfGroep(nieuw));
        } catch (...) {
            // Read anew, because storing worked on copies and may have stopped halfway. Whatever
            // is there now and was not there before must have come from this change.
            verwijder(zonder(conditiesVan(boom, groep.id), condities));
            vervangGroepsleden(boom, groep.id, leden);
            throw;
        }
        // Only once the group record is written. From here on nothing is taken back.
        verwijder(weg);
    }

    static std::vector<ClsConditie> zonder(std::vector<ClsConditie> alle, const std::vector<ClsConditie>& deze)
    {
        // Sorted by person, so each condition is compared only with those of the same person.
        // Every equal one goes, duplicates included: A, A, B without A leaves B.
        std::multimap<std::uint32_t, const ClsConditie*> perPersoon; // a group may have thousands
        for (const ClsConditie& conditie : deze)
            perPersoon.emplace(conditie.persoonGet(), &conditie);
        std::erase_if(alle, [&](const ClsConditie& conditie) {
            const auto [begin, einde] = perPersoon.equal_range(conditie.persoonGet());
            return std::any_of(begin, einde,
                               [&](const auto& ander) { return NsGroepen::zijnGelijk(conditie, *ander.second); });
        });
        return alle;
    }

    ClsDatabase& boom;
    const ClsGroepRecord groep; // these three as they were
    const std::vector<ClsConditie> condities;
    const Ids leden;

private:
    void verwijder(const std::vector<ClsConditie>& weg)
    {
        // Goes by record number, so the list must come from conditions read from the tree, not
        // from ones that were just put together.
        for (const ClsConditie& conditie : weg)
            boom.verwijderConditie(groep.id, conditie.recordnummer);
    }
    const Groepswerk bezig;
};

void herschrijf(ClsDatabase& boom, ClsGroepRecord groep, const std::vector<ClsConditie>& condities)
{
    // Made before the calculation, so the old conditions and members are captured first and a
    // group that may not be changed stops here.
    Wijziging wijziging(boom, groep.id);
    std::optional<Ids> leden = berekenLeden(boom, groep, condities);
    // Taking away the last condition empties the group. A group that had none, such as a fixed one
    // that is only renamed, falls through to the next case and keeps its members.
    if (condities.empty() && !wijziging.condities.empty())
        leden = Ids();
    else if (!leden) // nothing tells who they are from now on
        leden = geefPersonenInGroep(boom, groep.id);
    groep.zetHerberekenen(!condities.empty()); // for earlier versions, which show the stored members
    // Only differences are written: from A, B to B, C means that C is added, A is removed and B
    // keeps its record.
    wijziging.bewaar(groep, Wijziging::zonder(condities, wijziging.condities),
                     Wijziging::zonder(wijziging.condities, condities), leden);
}

std::uint32_t bewaarNaam(ClsDatabase& boom, const QString& naam)
{
    const std::uint32_t id = boom.groepsnamen.nieuweTekst(naam, true);
    eis(id != 0);
    Q_EMIT boomsignalen().tekstenGewijzigd();
    return id;
}

// The group goes again when `vul` raises.
std::uint32_t maak(ClsDatabase& boom, const QString& naam, eGroepsoort soort,
                   const std::function<void(const ClsGroepRecord&)>& vul)
{
    ClsGroepRecord groep;
    groep.naam = bewaarNaam(boom, naam);
    groep.soort = std::uint32_t(soort);
    // Outside the try: when the group was not added there is nothing to remove.
    eis(boom.voegGroepToe(groep));
    const auto meld = qScopeGuard(vernieuwGroepsvenster);
    try {
        vul(groep);
    } catch (...) {
        boom.verwijderGroep(groep.id);
        throw;
    }
    return groep.id;
}
} // namespace

Ids NsGroepen::zoekPersonen(ClsDatabase& boom, const ClsConditieData& regel)
{
    const Groepswerk bezig;
    Ids ids = ClsSelectie(boom, {alsConditie(regel)}).zoek(ClsVertaler::vertaal(u"Zoeken"_s));
    std::vector<const ClsPersoon*> personen;
    // The search lets windows work, so persons are looked up again by id and those who are gone
    // drop out.
    for (const std::uint32_t id : ids)
        if (const ClsPersoon* persoon = boom.geefPersoonPointer(id))
            personen.push_back(persoon);
    sorteerGroepsleden(boom, personen);
    ids.clear();
    for (const ClsPersoon* persoon : personen)
        ids.push_back(persoon->idGet());
    return ids;
}

std::uint32_t NsGroepen::maakGroep(ClsDatabase& boom, const QString& naam, eGroepsoort soort,
                                   const std::vector<ClsConditie>& condities)
{
    return maak(boom, naam, soort, [&](const ClsGroepRecord& groep) { herschrijf(boom, groep, condities); });
}

std::uint32_t NsGroepen::combineer(ClsDatabase& boom, const QString& naam, std::uint32_t eerste, Bewerking bewerking,
                                   std::uint32_t tweede)
{
    // The set functions need ascending ids. With 1, 2, 5 and 2, 7 the union is 1, 2, 5, 7, the
    // intersection 2 and the difference 1, 5; only for the last does the order of the groups
    // matter.
    const Ids a = geefPersonenInGroep(boom, eerste), b = geefPersonenInGroep(boom, tweede);
    Ids leden;
    if (bewerking == Bewerking::vereniging)
        std::set_union(a.begin(), a.end(), b.begin(), b.end(), std::back_inserter(leden));
    else if (bewerking == Bewerking::doorsnede)
        std::set_intersection(a.begin(), a.end(), b.begin(), b.end(), std::back_inserter(leden));
    else
        std::set_difference(a.begin(), a.end(), b.begin(), b.end(), std::back_inserter(leden));
    // Stored as a fixed group without conditions, so later changes in the two groups do not reach
    // it.
    return maak(boom, naam, grVast, [&](const ClsGroepRecord& groep) {
        eis(vervangGroepsleden(boom, groep.id, leden), &boom.groepkoppelingen);
    });
}

void NsGroepen::wijzigGroep(ClsDatabase& boom, std::uint32_t groepId, const QString& naam,
                            const std::vector<ClsConditie>& condities)
{
    ClsGroepRecord groep = boom.leesGroep(groepId);
    const std::uint32_t vorigeNaam = groep.naam;
    groep.naam = bewaarNaam(boom, naam);
    herschrijf(boom, groep, condities);
    // The same text id although the text differs: the stored text itself is then rewritten. This
    // comes after herschrijf, so a change that fails does not get this far.
    if (groep.naam == vorigeNaam && groepsnaam(boom, groep) != naam) // only its capitals differ
        boom.groepsnamen.wijzigTekstrecord(naam, true);
}

void NsGroepen::herberekenGroep(ClsDatabase& boom, std::uint32_t groepId)
{
    // Old and new conditions are the same, so no condition is added or removed; only the members
    // and the group record are written.
    herschrijf(boom, boom.leesGroep(groepId), conditiesVan(boom, groepId));
}

void NsGroepen::voegPersonenToe(ClsDatabase& boom, std::uint32_t groepId, const Ids& personen,
                                const ClsConditiePersoon& keuzes)
{
    std::vector<ClsConditie> condities = conditiesVan(boom, groepId);
    // Otherwise the calculation would know only the new persons and drop the present members. Each
    // of them gets a condition with the default choices.
    if (condities.empty()) // whoever is in it without a condition stays
        for (const std::uint32_t id : geefPersonenInGroep(boom, groepId))
            condities.emplace_back(groepId, id, ClsConditiePersoon());
    // A person who already has a condition with the same choices gets no second one, because
    // herschrijf leaves out what is already stored.
    for (const std::uint32_t id : personen)
        condities.emplace_back(groepId, id, keuzes);
    herschrijf(boom, boom.leesGroep(groepId), condities);
}

bool NsGroepen::zijnGelijk(const ClsConditie& a, const ClsConditie& b)
{
    // Leaves out the record number and the group, so a condition that was just typed can equal a
    // stored one.
    const auto inhoud = [](const ClsConditieData& regel) {
        return std::tuple(regel.rubriek, regel.vergelijking, regel.waardeTekst(), regel.waarde, regel.opties);
    };
    if (a.soortGet() != b.soortGet() || a.persoonGet() != b.persoonGet())
        return false;
    return a.soortGet() == csPersoon ? a.samenstelling == b.samenstelling : inhoud(a.data()) == inhoud(b.data());
}

ClsConditie NsGroepen::alsConditie(const ClsConditieData& regel)
{
    ClsConditie conditie;
    conditie.maakRegel(regel);
    return conditie;
}

QString NsGroepen::conditieTekst(const ClsDatabase& boom, const ClsConditie& conditie)
{
    const QString tekst = groepDefinitieTekst(conditie);
    if (conditie.soortGet() != csPersoon)
        return tekst;
    return tekst + u": "_s + boom.geefPersoonOmschrijving(boom.geefPersoon(conditie.persoonGet()), true, false);
}

QStringList NsGroepen::definitie(const ClsDatabase& boom, std::uint32_t groepId, int hoogstens)
{
    QStringList regels;
    for (const ClsConditie& conditie : groepId ? conditiesVan(boom, groepId) : std::vector<ClsConditie>()) {
        // With `hoogstens` 3, five conditions give three lines and "...", while exactly three give
        // no dots. A negative number sets no limit. Group 0 gives an empty list.
        if (regels.size() == hoogstens)
            return regels << u"..."_s;
        regels << conditieTekst(boom, conditie);
    }
    return regels;
}

QString NsGroepen::overzichtHtml(const ClsDatabase& boom, const QString& titel, const Ids& personen)
{
    std::vector<ClsPersoon> kopieen;
    for (const std::uint32_t id : personen)
        if (ClsPersoon persoon = boom.geefPersoon(id); persoon.idGet() != 0)
            kopieen.push_back(std::move(persoon));
    // A second loop, because `kopieen` may move its elements while it grows and pointers taken
    // earlier would then be invalid.
    std::vector<const ClsPersoon*> rij;
    for (const ClsPersoon& persoon : kopieen)
        rij.push_back(&persoon);
    sorteerGroepsleden(boom, rij); // by what is shown: a place in the list must not tell a hidden name
    // Counts the persons who were found, which may be fewer than the ids that were asked for.
    QString html = u"<p><b>" % NsStringtool::naarHtml(titel) % u" (" % QString::number(rij.size()) % u")</b></p><p>";
    for (const ClsPersoon* persoon : rij)
        html += u"<a href=\"[JUMP]" % QString::number(persoon->idGet()) % u"\">" %
                NsStringtool::naarHtml(boom.geefPersoonOmschrijving(*persoon, true, false)) % u"</a><br />\n";
    return html + u"</p>"_s;
}

NsGroepen::TijdelijkeSelectie::TijdelijkeSelectie(ClsPersonenLijst& lijst, const Ids& personen) : lijst(lijst)
{
    // The old order must be read before the new selection replaces it. Nested objects therefore
    // have to end in reverse order.
    lijst.leesVolgorde(vorige);
    lijst.selecteer(personen);
}

NsGroepen::TijdelijkeSelectie::~TijdelijkeSelectie()
{
    // Compares addresses only, so `lijst` is not used unless it still belongs to the open tree.
    if (Database && &Database->personenlijst == &lijst) // another font size, chosen in a dialog, closes the tree
        lijst.selecteer(vorige);
}
