/*
 * Builds a set of person ids in steps that each start from the result of the one before. The
 * bloodlines and the wider kin of one person come first; `inclusief` then looks up the direct
 * links of everybody found so far, if asked a second time from its own result. Sets keep out
 * duplicates, and ids without a person are dropped at the end.
 */
#include "selection/samenstelling.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/gezinnen.h"
#include "kinship/clsThreadVerwanten.h"
#include "services/nsKwistel.h"

namespace
{
using Personen = std::unordered_set<std::uint32_t>;
using enum ClsConditiePersoon::Keuze;

// A choice may have several rows, and every row that matches is walked: voorEnNageslacht goes up
// by ktOuder and down by ktKind. An empty geslacht sets no limit.
constexpr struct Lijn {
    ClsConditiePersoon::Keuze keuze;
    eKoppelingtype richting;
    std::optional<unsigned> geslacht;
} lijnen[] = {{voorgeslacht, ktOuder, {}},    {voorEnNageslacht, ktOuder, {}},
              {voorEnNageslacht, ktKind, {}}, {nageslacht, ktKind, {}},
              {stamreeks, ktOuder, gsMan},    {matrilineaireReeks, ktOuder, gsVrouw},
              {genealogie, ktKind, gsMan},    {nageslachtVrouwelijkeLijn, ktKind, gsVrouw}};

// Everybody who is linked to one of these persons by a link with a type in this range.
Personen gekoppeld(const ClsDatabase& boom, const Personen& personen, int eersteType, int laatsteType)
{
    Personen uit;
    for (const std::uint32_t id : personen)
        for (const ClsKoppelingRecord& koppeling : boom.koppelingenVan(id))
            if (koppeling.type >= eersteType && koppeling.type <= laatsteType)
                uit.insert(koppeling.id2);
    return uit;
}

Personen inclusief(const ClsDatabase& boom, const Personen& personen, const ClsConditiePersoon& keuzes)
{
    Personen uit;
    const auto van = [&](const Personen& wie, int type) { return gekoppeld(boom, wie, type, type); };
    // Takes `wie` by value because merge moves the ids out of its source. For the same reason the
    // parents are looked up before `hunPartners` is merged. Partners are also looked up when just
    // their parents are wanted.
    const auto metSchoonfamilie = [&](Personen wie, bool metPartners, bool metHunOuders) {
        Personen hunPartners = metPartners || metHunOuders ? van(wie, ktPartner) : Personen();
        if (metHunOuders)
            uit.merge(van(hunPartners, ktOuder));
        if (metPartners)
            uit.merge(hunPartners);
        uit.merge(wie);
    };
    if (keuzes.heeft(ouders))
        uit.merge(van(personen, ktOuder));
    if (keuzes.heeft(broersEnZusters)) {
        Personen gezin; // nobody is his own brother: his partners are another choice
        // One person at a time, so that brothers who are both in `personen` still find each other:
        // for 1 and 2 with the same parent, 1 yields 2 and 2 yields 1. Erasing all of `personen`
        // at once would lose both.
        for (const std::uint32_t id : personen) {
            Personen anderen = van(van({id}, ktOuder), ktKind);
            anderen.erase(id);
            gezin.merge(anderen);
        }
        metSchoonfamilie(std::move(gezin), keuzes.heeft(broersPlusPartners), keuzes.heeft(broersOudersVanPartners));
    }
    if (keuzes.heeft(partners))
        metSchoonfamilie(personen, true, keuzes.heeft(partnersPlusOuders));
    if (keuzes.heeft(kinderen))
        metSchoonfamilie(van(personen, ktKind), keuzes.heeft(kinderenPlusPartners),
                         keuzes.heeft(kinderenOudersVanPartners));
    if (keuzes.heeft(getuigen))
        uit.merge(gekoppeld(boom, personen, ktGetuigeHuwelijk, ktGetuigeOverlijden));
    return uit;
}
} // namespace

Personen stelSamen(const ClsDatabase& boom, std::uint32_t persoonId, const ClsConditiePersoon& keuzes)
{
    if (!boom.personenlijst.bevat(persoonId))
        return {};
    // Needs a name: an unnamed guard would end on this line, not at the return.
    const Privacystatus::Wacht ongefilterd(pfsNietToepassen);
    Personen personen{persoonId};
    for (const Lijn& lijn : lijnen)
        if (keuzes.heeft(lijn.keuze))
            personen.merge(bloedlijn(boom, persoonId, lijn.richting, lijn.geslacht));
    if (keuzes.heeft(verwanten)) {
        ClsVerwantenLijst lijst;
        zoekVerwanten(boom, persoonId, keuzes.graad, lijst);
        for (int i = 0; i < lijst.aantal(); ++i)
            personen.insert(lijst.geefPersoon(i).idGet());
    }
    Personen erbij = inclusief(boom, personen, keuzes);
    // The second round starts from `erbij`, not from the whole selection: with parents chosen, it
    // adds the parents of the parents found in the first.
    if (keuzes.heeft(koppelingenVanGekoppelden))
        erbij.merge(inclusief(boom, erbij, keuzes));
    personen.merge(erbij);
    std::erase_if(personen, [&](std::uint32_t id) { return !boom.personenlijst.bevat(id); }); // a damaged link
    return personen;
}
