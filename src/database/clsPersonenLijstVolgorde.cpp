/*
 * Keeps the list and the view in order while persons come, go or move. Places are found by binary
 * search, which needs everything else in the list to be in order already. The public methods hold
 * `slot` throughout and take `persoonslot` only briefly around opId, so that reading by id can go
 * on during a sort.
 */
#include "database/clsPersonenLijst.h"
#include "database/records/clsPersoon.h"

namespace
{
using Lijst = std::vector<ClsPersoon*>;

// Where the list has this person, or its end. Found by the order; when a text or link that the order rests on has
// changed since the list was sorted, the whole list is searched, because a pointer that stays behind would be a crash
// later.
template <class L> auto zoekPlaats(L& lijst, const ClsPersoon* persoon, const ClsPersoonVergelijk& volgorde)
{
    const auto plaats = std::lower_bound(lijst.begin(), lijst.end(), persoon, volgorde);
    // lower_bound gives a place where he could stand; only the same pointer proves that he is
    // there.
    return plaats != lijst.end() && *plaats == persoon ? plaats : std::find(lijst.begin(), lijst.end(), persoon);
}

void voegIn(Lijst& lijst, ClsPersoon* persoon, const ClsPersoonVergelijk& volgorde)
{
    lijst.insert(std::lower_bound(lijst.begin(), lijst.end(), persoon, volgorde), persoon);
}

void haalUit(Lijst& lijst, const ClsPersoon* persoon, const ClsPersoonVergelijk& volgorde)
{
    if (const auto plaats = zoekPlaats(lijst, persoon, volgorde); plaats != lijst.end())
        lijst.erase(plaats);
}
} // namespace

void ClsPersonenLijst::sorteer(bool vernieuwWeergave)
{
    const std::scoped_lock vast(slot);
    volgorde.sorteer(lijst);
    // A view that is neither empty nor as long as the list is a selection and keeps its members.
    // Of 10 persons, a view of 4 is only sorted; one of 0 or 10 becomes the whole list when
    // vernieuwWeergave is set.
    const bool isSelectie = !weergave.empty() && weergave.size() != lijst.size();
    if (vernieuwWeergave && !isSelectie)
        weergave = lijst;
    else
        volgorde.sorteer(weergave);
}

// The caller holds `slot`, and the person must still exist, because the search reads his values.
void ClsPersonenLijst::haalUitLijsten(const ClsPersoon* persoon)
{
    haalUit(weergave, persoon, volgorde);
    haalUit(lijst, persoon, volgorde);
}

void ClsPersonenLijst::plaatsInSortering(std::unique_ptr<ClsPersoon> persoon)
{
    const std::scoped_lock lijsten(slot);
    ClsPersoon* const eigen = persoon.get();
    // The old person leaves the lists before opId lets go of him. This also has to come before the
    // exclusive lock below, because zoek takes the same mutex.
    if (const ClsPersoon* oud = zoek(eigen->idGet()))
        haalUitLijsten(oud);
    hoogsteId = hoogsteId ? std::max(hoogsteId, eigen->idGet()) : 0;
    {
        const std::unique_lock vast(persoonslot);
        // For a new id, opId makes an empty place first and `persoon` is null after the swap.
        opId[eigen->idGet()].swap(persoon); // the old one goes at the end of this function
    }
    voegIn(lijst, eigen, volgorde);
    voegIn(weergave, eigen, volgorde);
}

void ClsPersonenLijst::herplaats(const std::unordered_set<std::uint32_t>& ids)
{
    const std::scoped_lock vast(slot);
    // All persons concerned are taken out before the first goes back, because one left at an
    // outdated place could mislead the binary search for the others. Each list gets back only
    // those it had, so a selection doesn't grow.
    for (Lijst* deze : {&lijst, &weergave}) {
        Lijst verplaatst;
        std::erase_if(*deze, [&](ClsPersoon* persoon) {
            const bool gaatMee = ids.contains(persoon->idGet());
            if (gaatMee)
                verplaatst.push_back(persoon);
            return gaatMee;
        });
        for (ClsPersoon* persoon : verplaatst)
            voegIn(*deze, persoon, volgorde);
    }
}

void ClsPersonenLijst::verwijder(const ClsPersoon& persoon)
{
    const std::scoped_lock lijsten(slot);
    const std::uint32_t id = persoon.idGet();
    const ClsPersoon* const eigen = zoek(id);
    if (!eigen)
        return;
    haalUitLijsten(eigen);
    // The next highest isn't known now, so volgendeId has to search: when 15 goes and 12 is the
    // highest left, it gives 13.
    if (id == hoogsteId)
        hoogsteId = 0;
    const std::unique_lock vast(persoonslot);
    opId.erase(id); // `persoon` may be the one that goes here
}

int ClsPersonenLijst::positie(const ClsPersoon& persoon) const
{
    const std::scoped_lock vast(slot);
    if (weergave.empty())
        return -1;
    const auto plaats = std::lower_bound(weergave.begin(), weergave.end(), &persoon, volgorde);
    // Somebody who belongs after everyone gets the last position: 4 in a view of 5, not 5.
    return static_cast<int>(std::min<std::ptrdiff_t>(plaats - weergave.begin(), std::ssize(weergave) - 1));
}

int ClsPersonenLijst::positieVan(std::uint32_t id) const
{
    const std::scoped_lock vast(slot);
    const ClsPersoon* const eigen = zoek(id);
    const auto plaats = eigen ? zoekPlaats(weergave, eigen, volgorde) : weergave.end();
    return plaats == weergave.end() ? -1 : static_cast<int>(plaats - weergave.begin());
}

void ClsPersonenLijst::verwijderUitSelectie(const ClsPersoon& persoon)
{
    const std::scoped_lock vast(slot);
    if (const ClsPersoon* eigen = zoek(persoon.idGet()))
        haalUit(weergave, eigen, volgorde);
}

void ClsPersonenLijst::zorgInSelectie(const ClsPersoon& persoon)
{
    const std::scoped_lock vast(slot);
    ClsPersoon* const eigen = zoek(persoon.idGet());
    // Added only when he isn't there yet, so that he doesn't stand in the view twice.
    if (eigen && zoekPlaats(weergave, eigen, volgorde) == weergave.end())
        voegIn(weergave, eigen, volgorde);
}

void ClsPersonenLijst::leegSelectie()
{
    const std::scoped_lock vast(slot);
    weergave.clear();
}

void ClsPersonenLijst::selecteer(const std::vector<std::uint32_t>& ids)
{
    const std::unordered_set<std::uint32_t> gekozen(ids.begin(), ids.end());
    const std::scoped_lock vast(slot);
    // Striking out from the full list keeps its order without sorting. Double ids and ids that
    // aren't in the list have no effect.
    weergave = lijst;
    std::erase_if(weergave, [&](const ClsPersoon* persoon) { return !gekozen.contains(persoon->idGet()); });
}
