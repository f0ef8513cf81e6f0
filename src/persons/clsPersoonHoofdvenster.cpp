/*
 * Reads a person with relatives, witnesses, facts and material from the open tree, and keeps track
 * of which partner and which picture are shown. `laadPersoon` does this in steps that lean on each
 * other: partners come before children and relations, parents before brothers and sisters. The
 * choice of partner is held twice, as a row and as a relation id, so that it can be found again
 * after a reload. Rows are brought within their list before they are kept, and -1 stands for an
 * empty list.
 */
#include "clsPersoonHoofdvenster.h"
#include "database/clsDatabase.h"
#include "database/records/geboortematen.h"
#include "database/stappen.h"
#include "dates/clsDatum.h"
#include "services/clsVertaler.h"
#include "storage/clsBestandMetTekstrecords.h"
#include <algorithm>

std::unique_ptr<ClsPersoonHoofdvenster> huidigePersoon;

namespace
{
using namespace Qt::StringLiterals;

// A place in a list that may have become shorter; -1 for an empty one.
int binnen(int index, std::size_t aantal)
{
    // For a list of 3, index 5 becomes 2 and -1 becomes 0.
    return aantal == 0 ? -1 : std::clamp(index, 0, static_cast<int>(aantal) - 1);
}
} // namespace

ClsPersoonHoofdvenster::ClsPersoonHoofdvenster(std::uint32_t persoonId) : persoonId(persoonId)
{
    // Without an open tree or with id 0 the object stays empty, with -1 for both rows.
    if (Database && persoonId)
        laadPersoon();
}

// What can be read is shown, also when a part of it can't: the window is the way to the rest of the tree.
void ClsPersoonHoofdvenster::laadPersoon()
{
    Stappen stappen;
    persoon = Database->geefPersoon(persoonId);
    // Emptied before reading, here and for the lists below, so that a step that fails leaves
    // nothing of the previous load.
    geboorte = ClsGeboorteRecord();
    stappen.doe([&] { Database->leesGeboorte(persoon, geboorte); });
    // Only the copy for the window loses an impossible value; nothing is written to the tree.
    if (geboorte.gewicht > hoogsteGeboortegewicht)
        geboorte.gewicht = 0;
    if (geboorte.lengte > hoogsteGeboortelengte)
        geboorte.lengte = 0;
    overlijden = ClsOverlijdenRecord();
    stappen.doe([&] { Database->leesOverlijden(persoon, overlijden); });
    // Set after both reads, so the records carry the id also when nothing was read into them.
    geboorte.persoonId = overlijden.persoonId = persoon.idGet();
    stappen.doe([&] { laadMateriaal(); });
    groepen.clear();
    stappen.doe([&] { Database->leesGroepenVanPersoon(persoonId, groepen); });
    feiten.clear();
    stappen.doe([&] { Database->leesFeiten(persoonId, 1, feiten, -1, true); });

    stappen.doe([&] { laadPartners(); });
    ouders.clear();
    stappen.doe([&] { Database->zoekGekoppeldePersonen(persoonId, ktOuder, false, ouders); });
    stappen.doe([&] { laadKinderen(); });
    gezin.clear();
    stappen.doe([&] {
        // The first parent decides whether the order of the user applies; the test for an empty
        // list must precede ouders[0].
        Database->zoekBroersEnZusters(ouders, gezin, !ouders.isLeeg() && ouders[0].persoon.kinderenGesorteerdGet());
    });
    geboortegetuigen.clear();
    overlijdensgetuigen.clear();
    getuigenissen.clear();
    stappen.doe([&] {
        Database->zoekKoppelingenVanSoort(persoonId, ktGetuigeGeboorte, 0, geboortegetuigen);
        Database->zoekKoppelingenVanSoort(persoonId, ktGetuigeOverlijden, 0, overlijdensgetuigen);
        Database->zoekGetuigenissen(persoonId, getuigenissen);
    });
    relaties.clear();
    // The entry is added before its relation is read, so a failed read leaves an empty one. That
    // keeps the rows of `relaties` equal to those of `partners`, on which `huidigeRelatieGetuigen`
    // relies.
    for (const ClsPersoonKoppeling& partner : partners) // as many as there are partners
        stappen.doe([&] { laadRelatie(partner.koppeling, relaties.emplace_back()); });
    leesfout = stappen.reden();
}

void ClsPersoonHoofdvenster::laadPartners()
{
    // Read into a separate list first: when reading fails, the partners and the current row remain
    // as they were.
    ClsPersoonKoppelingen gelezen;
    Database->zoekGekoppeldePersonen(persoonId, ktPartner, persoon.partnersGesorteerdGet(), gelezen);
    partners = std::move(gelezen);
    // In another order the same partner stays current; one who is no longer there leaves the place to the next.
    const auto isHuidige = [this](const ClsPersoonKoppeling& p) { return p.koppeling.relatieId == relatieId; };
    const int plaats = binnen(partnerIndex, static_cast<std::size_t>(partners.size()));
    // The present row is tried before the search, so it stays put when it still fits. If relation
    // 7 moved from row 0 to row 2, the search gives 2; if it is gone from the last row 2 of 3, row
    // 1 takes over.
    if (plaats < 0 || plaats != partnerIndex || !isHuidige(partners[plaats])) {
        const auto zelfde = std::find_if(partners.begin(), partners.end(), isHuidige);
        partnerIndex = zelfde == partners.end() ? plaats : static_cast<int>(zelfde - partners.begin());
    }
    relatieId = partnerIndex < 0 ? 0 : partners[partnerIndex].koppeling.relatieId;
}

void ClsPersoonHoofdvenster::laadKinderen()
{
    const bool volgordeGebruiker = persoon.kinderenGesorteerdGet();
    kinderen.clear();
    Database->zoekGekoppeldePersonen(persoonId, ktKind, volgordeGebruiker, kinderen);
    if (kinderen.isLeeg())
        return;
    // Finds the other parent by comparison: a child that is also in a partner's list gets that
    // partner, with the kind of link it has to them. A child in no such list keeps the values it
    // was read with. When two partners share the child, the later one stays.
    for (const ClsPersoonKoppeling& partner : partners) {
        ClsPersoonKoppelingen vanPartner;
        Database->zoekGekoppeldePersonen(partner.persoon.idGet(), ktKind, volgordeGebruiker, vanPartner);
        for (const ClsPersoonKoppeling& kind : vanPartner) {
            const auto gezamenlijk = std::find_if(kinderen.begin(), kinderen.end(), [&](const auto& k) {
                return k.persoon.idGet() == kind.persoon.idGet();
            });
            if (gezamenlijk == kinderen.end())
                continue;
            gezamenlijk->andereOuder = partner.persoon.idGet();
            gezamenlijk->andereOuderSoort = static_cast<std::uint32_t>(kind.koppeling.subsoort);
        }
    }
}

void ClsPersoonHoofdvenster::laadRelatie(const ClsKoppelingRecord& koppeling, Relatie& relatie) const
{
    Database->leesRelatie(koppeling.relatieId, koppeling.id1, koppeling.id2, relatie.record, true);
    // Only these two forms have witnesses. They are looked up under the first person of the
    // relation record, who may be the partner, and by relation id, which keeps the witnesses of
    // another marriage out.
    if (relatie.record.vorm == rvHuwelijk || relatie.record.vorm == rvGeregistreerdPartnerschap)
        Database->zoekKoppelingenVanSoort(relatie.record.persoon1,
                                          relatie.record.vorm == rvHuwelijk ? ktGetuigeHuwelijk : ktGetuigePartnerschap,
                                          relatie.record.relatieId, relatie.getuigen);
}

void ClsPersoonHoofdvenster::laadMateriaal()
{
    // Must be asked before the list is cleared, because it is read from that list.
    const std::uint32_t getoond = huidigMateriaalId();
    materiaal.clear();
    Database->leesMateriaal(persoonId, 1, materiaal);
    // In another order the same item is shown; one that is gone leaves the place to the next.
    const auto zelfde = std::ranges::find(materiaal, getoond, &ClsMateriaalHoofdvenster::id);
    // If the shown item moved from row 1 to row 3, the row becomes 3. If it was the last of 4 and
    // is gone, row 3 becomes 2.
    fotoIndex =
        getoond && zelfde != materiaal.end() ? int(zelfde - materiaal.begin()) : binnen(fotoIndex, materiaal.size());
}

const ClsPersoonKoppeling& ClsPersoonHoofdvenster::huidigePartner() const
{
    // Static, because the caller gets a reference that must outlive this call.
    static const ClsPersoonKoppeling geen;
    return partnerIndex < 0 ? geen : partners[partnerIndex];
}

const ClsPersoonKoppelingen& ClsPersoonHoofdvenster::huidigeRelatieGetuigen() const
{
    static const ClsPersoonKoppelingen geen;
    return partnerIndex < 0 ? geen : relaties[static_cast<std::size_t>(partnerIndex)].getuigen;
}

void ClsPersoonHoofdvenster::kiesPartner(int rij)
{
    // Also takes the -1 of `partnerVanKind`: a child without a known other parent changes nothing.
    if (rij < 0 || rij >= partners.size())
        return;
    partnerIndex = rij;
    // Must change with the row, or the next `laadPartners` would go back to the relation chosen
    // before.
    relatieId = partners[rij].koppeling.relatieId;
}

int ClsPersoonHoofdvenster::partnerVanKind(const ClsPersoonKoppeling& kind) const
{
    // All relations are tried before any person. With two relations to the same partner, the child
    // thus goes to its own one and not to the first row of that person.
    for (int i = 0; i < partners.aantal(); ++i)
        if (partners[i].koppeling.relatieId == kind.koppeling.relatieId)
            return i;
    // Uses the other parent that `laadKinderen` filled in.
    for (int i = 0; i < partners.aantal(); ++i)
        if (partners[i].persoon.idGet() == kind.andereOuder)
            return i;
    return -1;
}

void ClsPersoonHoofdvenster::kiesPartnerVanKind(int rij)
{
    if (rij >= 0 && rij < kinderen.aantal())
        kiesPartner(partnerVanKind(kinderen[rij]));
}

int ClsPersoonHoofdvenster::kindVanPartner(int rij) const
{
    if (rij >= 0 && rij < kinderen.aantal())
        if (const int partner = partnerVanKind(kinderen[rij]); partner < 0 || partner == partnerIndex)
            return rij;
    for (int kind = 0; kind < kinderen.aantal(); ++kind)
        if (partnerVanKind(kinderen[kind]) == partnerIndex)
            return kind;
    // The current partner has no children here, so the asked row is kept within the list: row 5 of
    // 3 becomes 2.
    return kinderen.isLeeg() ? -1 : std::clamp(rij, 0, kinderen.aantal() - 1);
}

QString ClsPersoonHoofdvenster::partnerTekst() const
{
    if (partnerIndex < 0)
        return ClsVertaler::vertaal(persoon.geenPartnerGet() ? u"Ongehuwd"_s : u"Partner"_s);
    const ClsPersoonKoppeling& partner = partners[partnerIndex];
    // Each part brings its own leading space, so a missing date or place leaves no gap: "
    // 03-06-1875 Ede", " Ede" or nothing.
    const auto gebeurtenis = [](std::uint32_t datum, std::uint32_t plaats) {
        QString text;
        if (datum)
            text += u' ' + ClsDatum(datum).datumNaarTekst();
        if (plaats)
            text += u' ' + Database->plaatsen.leesTekst(plaats);
        return text;
    };
    QString text = ClsVertaler::vertaal(partner.relatievormTekst(false, true)) +
                   gebeurtenis(partner.relatieDatum, partner.relatiePlaats);
    // The end is shown only with a date, as in " (tot 01-02-1880 Ede)"; a place alone is not
    // enough.
    if (partner.scheidingsDatum)
        text += u" ("_s + ClsVertaler::vertaal(u"tot"_s) +
                gebeurtenis(partner.scheidingsDatum, partner.scheidingsPlaats) + u')';
    return text;
}

const ClsMateriaalHoofdvenster& ClsPersoonHoofdvenster::huidigMateriaal() const
{
    static const ClsMateriaalHoofdvenster geen;
    return fotoIndex < 0 ? geen : materiaal[static_cast<std::size_t>(fotoIndex)];
}

int ClsPersoonHoofdvenster::zetFotoIndex(int index)
{
    // Answers the row that was really taken, so a caller may step past either end: 3 in a list of
    // 3 gives 2.
    return fotoIndex = binnen(index, materiaal.size());
}
