/*
 * Puts children under the relation that their two biological parents have together, and follows
 * the links to tell which relation numbers are in use and who is on a bloodline. Finding and
 * repairing share one search, zoekVerdwaald, so both go by the same rule. The repair searches
 * again for each child, so a list of ids made earlier brings no outdated links along.
 */
#include "database/gezinnen.h"
#include "database/recordbestanden.h"
#include <algorithm>

namespace
{
using Links = std::vector<ClsKoppelingRecord>;

// Of a couple that married twice both relations; first those that did not come about through a child.
Links relatiesVan(const ClsDatabase& boom, std::uint32_t a, std::uint32_t b)
{
    Links links = boom.koppelingenVan(a);
    std::erase_if(links, [&](const auto& link) { return link.type != ktPartner || link.id2 != b; });
    return links;
}

// The links to the child's parents that name no relation of these two, and the relation that they should name.
struct Verdwaald {
    Links links;
    std::uint32_t relatieId = 0;
};

Verdwaald zoekVerdwaald(const ClsDatabase& boom, std::uint32_t kindId)
{
    Links ouders = boom.koppelingenVan(kindId); // by the id of the parent
    std::erase_if(ouders, [](const auto& link) { return link.type != ktOuder || link.subsoort != ksBiologisch; });
    if (ouders.size() < 2)
        return {};
    // Sorted by parent, the first and the last link name different people as soon as there are two
    // parents. One parent linked twice gives no couple, and with a third biological parent none
    // can be chosen: both end the search.
    const std::uint32_t a = ouders.front().id2, b = ouders.back().id2;
    if (a == b || std::any_of(ouders.begin(), ouders.end(), [&](const auto& l) { return l.id2 != a && l.id2 != b; }))
        return {};
    const Links relaties = relatiesVan(boom, a, b);
    if (relaties.empty())
        return {};
    const auto isVanHen = [&](const ClsKoppelingRecord& ouder) {
        return std::any_of(relaties.begin(), relaties.end(),
                           [&](const auto& relatie) { return relatie.relatieId == ouder.relatieId; });
    };
    // A relation of theirs that a link already names goes before the first in the list. With
    // relations 12 and 15 and links that name 15 and 0, the answer is 15 with only the second
    // link; had neither named one of the two, it would be 12 with both links.
    const auto goed = std::find_if(ouders.begin(), ouders.end(), isVanHen);
    const std::uint32_t relatieId = goed == ouders.end() ? relaties.front().relatieId : goed->relatieId;
    std::erase_if(ouders, [&](const auto& ouder) { return ouder.relatieId == relatieId; });
    return {std::move(ouders), relatieId};
}
} // namespace

std::vector<std::uint32_t> kinderenBuitenRelatie(const ClsDatabase& boom, std::uint32_t vanaf)
{
    std::vector<std::uint32_t> kinderen;
    for (const std::uint32_t id : boom.personenlijst.alleIds())
        if (id >= vanaf && !zoekVerdwaald(boom, id).links.empty())
            kinderen.push_back(id);
    return kinderen;
}

void voegBijRelatieVanOuders(ClsDatabase& boom, const std::vector<std::uint32_t>& kinderen)
{
    if (kinderen.empty())
        return;
    const ClsIndexbestand::Uitstel eenKeerSchrijven(boom.koppelingen);
    for (const std::uint32_t kind : kinderen) {
        const Verdwaald verdwaald = zoekVerdwaald(boom, kind);
        for (ClsKoppelingRecord link : verdwaald.links) {
            draaiKoppelingOm(link); // seen from the parent
            boom.wijzigGezinVanKind(link, verdwaald.relatieId);
        }
    }
}

void voegGezamenlijkeKinderenBijRelatie(ClsDatabase& boom, std::uint32_t ouderA, std::uint32_t ouderB)
{
    std::vector<std::uint32_t> kinderen;
    // Collected first and changed afterwards. The subsoort of the link from ouderA isn't looked at
    // here; zoekVerdwaald weighs only biological links.
    for (const ClsKoppelingRecord& link : boom.koppelingenVan(ouderA))
        if (link.type == ktKind && boom.isBiologischKind(ouderB, link.id2))
            kinderen.push_back(link.id2);
    voegBijRelatieVanOuders(boom, kinderen);
}

std::set<std::uint32_t> relatienummersInGebruik(const ClsDatabase& boom, std::uint32_t vanaf)
{
    std::set<std::uint32_t> nummers;
    const auto voegToe = [&](std::uint32_t nummer) {
        if (nummer >= vanaf)
            nummers.insert(nummer);
    };
    for (const ClsKoppelingRecord& link : boom.koppelingen.leesAlle())
        voegToe(link.relatieId);
    // GebeurtenisId counts as a relation number only for the events of a relation, so other ids
    // stay out of the set.
    for (const ClsMateriaalJoinRecord& link : boom.materiaalkoppelingen.leesAlle())
        if (isRelatiegebeurtenis(link.MateriaalGebeurtenis))
            voegToe(link.GebeurtenisId);
    return nummers;
}

std::unordered_set<std::uint32_t> bloedlijn(const ClsDatabase& boom, std::uint32_t persoonId, eKoppelingtype richting,
                                            std::optional<unsigned> geslacht)
{
    std::unordered_set<std::uint32_t> gezien{persoonId};
    for (std::vector<std::uint32_t> teDoen{persoonId}; !teDoen.empty();) {
        const std::uint32_t id = teDoen.back();
        teDoen.pop_back();
        for (const ClsKoppelingRecord& koppeling : boom.koppelingenVan(id)) {
            if (koppeling.type != richting || koppeling.subsoort != ksBiologisch)
                continue;
            const bool gaatDoor = !geslacht || boom.personenlijst.geefKopie(koppeling.id2).geslachtGet() == *geslacht;
            // The insert comes before the last test, so that a child of the other sex is recorded
            // but not followed. A person already seen isn't queued again, which also ends a circle
            // in the links. The sex of the starting person is never tested.
            if ((gaatDoor || richting == ktKind) && gezien.insert(koppeling.id2).second && gaatDoor)
                teDoen.push_back(koppeling.id2);
        }
    }
    return gezien;
}
