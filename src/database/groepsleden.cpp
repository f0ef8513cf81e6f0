/*
 * Reads the groups and their stored members, replaces those members as a whole, and sorts persons
 * by name. Replacing keeps the earlier list at hand until the new one is known to be stored.
 * Sorting turns the names into numbers first, so that most of the work is comparing integers.
 */
#include "database/groepsleden.h"
#include "database/recordbestanden.h"
#include "services/nsKwistel.h"
#include "services/nsStringtool.h"
#include <array>
#include <unordered_map>

std::vector<ClsGroepRecord> leesGroepen(const ClsDatabase& boom)
{
    std::vector<ClsGroepRecord> groepen;
    for (std::uint32_t i = 0, aantal = boom.groepen.aantalLeesbaar(); i < aantal; ++i)
        if (ClsGroepRecord groep; boom.groepen.leesRecordUitDataBestand(groep, i) == lrLevend)
            groepen.push_back(groep);
    return groepen;
}

std::vector<std::uint32_t> bewaardeGroepsleden(const ClsDatabase& boom, std::uint32_t groepId)
{
    std::vector<ClsGroepJoinRecord> koppelingen;
    boom.groepkoppelingen.leesKoppelingen(groepId, itemGroep, koppelingen);
    std::vector<std::uint32_t> leden;
    leden.reserve(koppelingen.size());
    for (const ClsGroepJoinRecord& koppeling : koppelingen)
        leden.push_back(koppeling.id2);
    return leden;
}

QString groepsnaam(const ClsDatabase& boom, const ClsGroepRecord& groep)
{
    return boom.groepsnamen.leesTekst(groep.naam);
}

bool vervangGroepsleden(ClsDatabase& boom, std::uint32_t groepId, const std::vector<std::uint32_t>& leden)
{
    const auto schrijf = [&](const std::vector<std::uint32_t>& ids) {
        std::vector<ClsGroepJoinRecord> koppelingen;
        for (const std::uint32_t id : ids)
            koppelingen.push_back({{id, itemPersoon, groepId, itemGroep}});
        // Holds the removal and the addition together; it ends with this lambda, before the caller
        // asks isBewaard.
        const ClsIndexbestand::Bundel bundel(boom.groepkoppelingen);
        boom.verwijderGroepsleden(groepId);
        boom.voegGroepkoppelingenToe(koppelingen);
    };
    if (!magWijzigen())
        return false;
    const std::vector<std::uint32_t> vorige = bewaardeGroepsleden(boom, groepId);
    // The order counts too: the same members in another order are written again.
    if (vorige == leden)
        return true;
    schrijf(leden);
    if (boom.groepkoppelingen.isBewaard())
        return true;
    // The disk did not take the new members, so the earlier ones are put back by the same route.
    schrijf(vorige);
    return false;
}

namespace
{
using Rangen = std::unordered_map<std::uint32_t, std::uint32_t>; // text id to place in the order; equal texts share one

// Expects every rank to be 0 on entry. The pointers lead into the map, which gets no new entries
// meanwhile. A rank rises by one only where the text differs from the one before: "Bakker" under
// ids 7 and 31 and then "Visser" get 0, 0 and 1.
void bepaalRangen(const ClsTekstlijst& lijst, Rangen& rangen)
{
    std::vector<std::pair<QString, std::uint32_t*>> teksten;
    for (auto& [id, rang] : rangen)
        teksten.emplace_back(lijst.leesTekst(id), &rang);
    const auto eerder = [](const auto& a, const auto& b) {
        return NsStringtool::vergelijk(a.first, b.first, NsStringtool::zonderAccenten) < 0;
    };
    std::sort(teksten.begin(), teksten.end(), eerder);
    for (std::size_t i = 1; i < teksten.size(); ++i)
        *teksten[i].second = *teksten[i - 1].second + eerder(teksten[i - 1], teksten[i]);
}
} // namespace

void sorteerGroepsleden(const ClsDatabase& boom, std::vector<const ClsPersoon*>& personen)
{
    struct Ingang {
        std::array<std::uint32_t, 3> namen; // first text ids, then their ranks
        const ClsPersoon* persoon;
    };
    std::vector<Ingang> rij;
    rij.reserve(personen.size());
    // Without a first name the roepnaam takes its place, which is looked up in the same list,
    // voornamen.
    for (const ClsPersoon* p : personen)
        rij.push_back(
            {{p->achternaamGet(), p->geefTussenvoegselId(), p->voornaamGet() ? p->voornaamGet() : p->roepnaamGet()},
             p});
    const ClsTekstlijst* const lijsten[] = {&boom.achternamen, &boom.tussenvoegsels, &boom.voornamen};
    for (std::size_t deel = 0; deel < std::size(lijsten); ++deel) {
        Rangen rangen;
        for (const Ingang& ingang : rij)
            rangen.try_emplace(ingang.namen[deel], 0);
        bepaalRangen(*lijsten[deel], rangen);
        for (Ingang& ingang : rij)
            ingang.namen[deel] = rangen[ingang.namen[deel]];
    }
    // Ranks compare from left to right: 2, 0, 5 comes before 2, 1, 0. Only persons with three
    // equal ranks need the full comparison, so the order of the name parts here has to stay that
    // of ClsPersonenInGroepVergelijk.
    std::sort(rij.begin(), rij.end(), [&](const Ingang& a, const Ingang& b) {
        const auto orde = a.namen <=> b.namen;
        return orde != 0 ? orde < 0 : ClsPersonenInGroepVergelijk(boom)(*a.persoon, *b.persoon);
    });
    std::transform(rij.begin(), rij.end(), personen.begin(), [](const Ingang& ingang) { return ingang.persoon; });
}
