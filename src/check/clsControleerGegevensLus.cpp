#include "check/clsControleerGegevens.h"
#include "database/clsDatabase.h"
#include "database/gezinnen.h"
#include "services/clsVertaler.h"
#include "storage/clsBestandMetIndexrecords.h"
#include <unordered_map>

using namespace Qt::StringLiterals;

// The walks keep their own stack: a line of parents may be longer than the call stack allows.

std::map<std::uint32_t, std::int32_t> ClsControleerGegevens::zoekVoorouders(std::uint32_t id) const
{
    constexpr std::int32_t hoogsteNummer = 0x3FFFFFFF; // doubling stops here
    std::map<std::uint32_t, std::int32_t> nummers;
    std::vector<std::pair<std::uint32_t, std::int32_t>> stapel = {{id, 1}};
    ClsPersoonKoppelingen ouders;
    while (!stapel.empty()) {
        const auto [persoon, nummer] = stapel.back();
        stapel.pop_back();
        if (!nummers.emplace(persoon, nummer).second)
            continue; // the number of the first line that reached him stays
        const std::int32_t vader = nummer >= hoogsteNummer ? hoogsteNummer : 2 * nummer;
        boom.zoekGekoppeldePersonen(persoon, ktOuder, false, ouders);
        for (int i = ouders.size() - 1; i >= 0; --i)
            if (ouders[i].koppeling.subsoort == ksBiologisch)
                stapel.emplace_back(ouders[i].persoon.idGet(), vader + (ouders[i].persoon.geslachtGet() == gsVrouw));
    }
    return nummers;
}

std::unordered_set<std::uint32_t> ClsControleerGegevens::zoekNakomelingen(std::uint32_t id) const
{
    return bloedlijn(boom, id, ktKind);
}

// Takes away everybody without parents, then everybody whose parents are all gone, and so on. Those who stay lie on a
// loop or descend from one.
std::unordered_set<std::uint32_t> ClsControleerGegevens::zoekVerdachtenVanLus() const
{
    struct Knoop {
        int ouders = 0;
        std::vector<Knoop*> kinderen;
    };
    std::unordered_map<std::uint32_t, Knoop> knopen;
    for (const ClsKoppelingRecord& link : boom.koppelingen.leesAlle()) {
        if ((link.type != ktOuder && link.type != ktKind) || link.subsoort != ksBiologisch)
            continue;
        // Both directions count: in a damaged tree a link may lack its reverse.
        Knoop& kind = knopen[link.type == ktKind ? link.id2 : link.id1];
        ++kind.ouders;
        knopen[link.type == ktKind ? link.id1 : link.id2].kinderen.push_back(&kind);
    }
    std::vector<const Knoop*> vrij;
    for (const auto& [id, knoop] : knopen)
        if (knoop.ouders == 0)
            vrij.push_back(&knoop);
    for (std::size_t i = 0; i < vrij.size(); ++i)
        for (Knoop* kind : vrij[i]->kinderen)
            if (--kind->ouders == 0)
                vrij.push_back(kind);
    std::unordered_set<std::uint32_t> over;
    for (const auto& [id, knoop] : knopen)
        if (knoop.ouders > 0)
            over.insert(id);
    return over;
}

QString ClsControleerGegevens::controleerKwartierlus(std::uint32_t id)
{
    ClsPersoonKoppelingen kinderen;
    boom.zoekGekoppeldePersonen(id, ktKind, false, kinderen);
    if (kinderen.isLeeg())
        return {};
    const auto voorouders = zoekVoorouders(id);
    if (std::none_of(kinderen.begin(), kinderen.end(),
                     [&](const ClsPersoonKoppeling& kind) { return voorouders.contains(kind.persoon.idGet()); }))
        return {};
    const auto nakomelingen = zoekNakomelingen(id);
    std::map<std::int32_t, std::uint32_t> lus; // by pedigree number
    for (const auto& [voorouder, nummer] : voorouders)
        if (voorouder != id && nakomelingen.contains(voorouder))
            lus[nummer] = voorouder;
    if (lus.empty())
        return {};

    const QString zelf = omschrijving(boom.geefPersoon(id)) + regeleinde;
    QString verslag = ClsVertaler::vertaal(u"Kwartierlus "_s) + zelf + u"1 "_s + zelf;
    for (const auto& [nummer, lid] : lus) {
        lusPersonen.insert(lid);
        verslag += QString::number(nummer) + u' ' + omschrijving(boom.geefPersoon(lid)) + regeleinde;
    }
    return verslag + u"1 "_s + zelf;
}
