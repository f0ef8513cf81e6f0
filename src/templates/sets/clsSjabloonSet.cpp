/*
 * Implements a set that keeps its elements in one row: a front part that stands in order, and
 * behind it what was added since. Searching and removing go by identity, through a scan of the row
 * or a hash index. Whatever asks for positions calls sorteer first, which merges the tail into the
 * front. The count gesorteerd ties this together: a change that may disturb the order lowers it,
 * and sorteer starts from there. The index must follow the row too, so a change either updates it
 * or drops it.
 */
#include "templates/sets/clsSjabloonSet.h"
#include "templates/eSjabloon.h"
#include <algorithm>

Setvolgorde::Setvolgorde() : sleutels{tkSORTORDE, 0, 0} {}

void ClsSjabloonSetBasis::zetSorteerSleutel(int sleutel)
{
    // Starts from a copy, so that the other keys and the reversal mask stay, and goes through the
    // virtual zetVolgorde, so that the set learns that its order has lapsed.
    Setvolgorde nieuw = orde;
    nieuw.sleutels[0] = sleutel;
    zetVolgorde(nieuw);
}

// ---- changing

template <class T> void ClsSjabloonSet<T>::maakLeeg()
{
    rij = {};
    index.reset();
    gesorteerd = 0;
}

template <class T> void ClsSjabloonSet<T>::zetVolgorde(const Setvolgorde& nieuw)
{
    // Setting the same keys again costs no new sort.
    if (nieuw.sleutels != orde.sleutels || nieuw.omgekeerd != orde.omgekeerd)
        gesorteerd = 0;
    orde = nieuw;
    verouderd = true;
}

template <class T> void ClsSjabloonSet<T>::neemOver(const ClsSjabloonSet& ander)
{
    if (&ander == this)
        return;
    // Both rows now share their elements, so a change made through zoekOmTeWijzigen shows in both
    // sets.
    rij = ander.rij;
    index.reset();
    orde = ander.orde;
    // Unique and other sets break ties differently in komtVoor, so an order made by one kind does
    // not hold for the other.
    gesorteerd = uniek == ander.uniek ? ander.gesorteerd : 0;
    verouderd = ander.verouderd;
}

template <class T> eSetresultaat ClsSjabloonSet<T>::voegToe(T element)
{
    if (uniek && vind(element))
        return srAlAanwezig;
    if (aantal() >= maximumAantal)
        return srGeheugen;
    // Taken before the element is moved from. The sorted front stays valid, because the new
    // element goes behind it.
    const std::size_t kenmerk = kenmerkVan(element);
    rij.append({std::make_shared<T>(std::move(element)), std::uint32_t(rij.size() + 1), kenmerk});
    if (index)
        neemOpInIndex(rij.constLast());
    verouderd = !uniek;
    return srToegevoegd;
}

template <class T> eSetresultaat ClsSjabloonSet<T>::verwijder(const T& element)
{
    const Plaats* gevonden = vind(element);
    if (!gevonden)
        return srNietAanwezig;
    const Plaats weg = *gevonden; // `element` may be the set's own
    const auto gelijk = [&](const Plaats& plaats) {
        return plaats.kenmerk == weg.kenmerk && vergelijkNatuurlijk(*plaats.element, *weg.element) == 0;
    };
    if (index &&
        index->aantal() == std::size_t(rij.size())) { // there are no duplicates, so the search can stop at the first
        const qsizetype positie = std::find_if(rij.cbegin(), rij.cend(), gelijk) - rij.cbegin();
        // Only an element from the sorted front shortens it: with 5 in order, removing position 2
        // leaves 4, and removing position 6 leaves 5.
        gesorteerd -= positie < gesorteerd;
        rij.remove(positie);
    } else {
        // Counted before the removal, while the front still has its old bounds.
        gesorteerd -= std::count_if(rij.cbegin(), rij.cbegin() + gesorteerd, gelijk);
        rij.removeIf(gelijk);
    }
    if (index)
        index->verwijder(gevonden);
    return srVerwijderd;
}

template <class T> eSetresultaat ClsSjabloonSet<T>::vervangOp(int positie, T nieuw)
{
    // The call to element sorts first, so the position is one in key order. A unique set refuses
    // an element that it already has at another position, but accepts one with the identity of the
    // old element.
    const T* oud = element(positie);
    if (!oud || (uniek && vergelijkNatuurlijk(*oud, nieuw) != 0 && vind(nieuw)))
        return srGeweigerd;
    Plaats& plaats = rij[positie];
    if (index && index->aantal() == std::size_t(rij.size()))
        index->verwijder(vindInIndex(plaats.kenmerk, *oud));
    else
        index.reset(); // a duplicate may have to take the place of the old element in it
    plaats.kenmerk = kenmerkVan(nieuw);
    // A new shared element instead of an assignment to the old one, so that a snapshot still shows
    // what it held.
    plaats.element = std::make_shared<T>(std::move(nieuw));
    // An equal element is already in the index. Which of the two comes first is not known here, so
    // a later search has to build the index anew.
    if (index && vindInIndex(plaats.kenmerk, *plaats.element))
        index.reset();
    else if (index)
        index->voegToe(plaats);
    // The elements before this position still stand in order. When 40 replaces 20 in 10 20 30, the
    // front becomes 1 long and sorteer places 40 and 30 again. In insertion order the new element
    // keeps the old number, so nothing moves.
    if (!opInvoegvolgorde())
        gesorteerd = positie;
    return srVervangen;
}

// Expects a sorted row. What is left after the cut is then still in order, but the index may hold
// elements that are gone.
template <class T> int ClsSjabloonSet<T>::knip(qsizetype van, qsizetype tot)
{
    if (van < tot) {
        rij.remove(van, tot - van);
        gesorteerd = rij.size();
        index.reset();
    }
    return int(tot - van);
}

// By keys, everything equal to the element stays: cutting 10 20 20 30 after 20 removes only 30 and
// answers 1. In insertion order the cut comes right behind the element itself, and nothing goes
// when it is absent.
template <class T> int ClsSjabloonSet<T>::knipNa(const T& element)
{
    sorteer();
    auto grens = std::find_if(rij.cbegin(), rij.cend(), [&](const Plaats& plaats) {
        return opInvoegvolgorde() ? vergelijkNatuurlijk(*plaats.element, element) == 0
                                  : vergelijkElementen(*plaats.element, element) > 0;
    });
    if (opInvoegvolgorde() && grens != rij.cend())
        ++grens;
    return knip(grens - rij.cbegin(), rij.size());
}

// The element and its equals by the keys stay: cutting 10 20 20 30 before 20 removes only 10.
template <class T> int ClsSjabloonSet<T>::knipVoor(const T& element)
{
    sorteer();
    const auto grens = std::find_if(rij.cbegin(), rij.cend(), [&](const Plaats& plaats) {
        return opInvoegvolgorde() ? vergelijkNatuurlijk(*plaats.element, element) == 0
                                  : vergelijkElementen(*plaats.element, element) >= 0;
    });
    return knip(0, grens - rij.cbegin());
}

// ---- searching

template <class T> auto ClsSjabloonSet<T>::vindInIndex(std::size_t kenmerk, const T& element) const -> const Plaats*
{
    return index->zoek(kenmerk, [&](const Plaats& plaats) {
        // The hash of a person is its number, so the element itself need not be fetched.
        return std::is_same_v<T, ClsSjabloonPersoonData> || vergelijkNatuurlijk(*plaats.element, element) == 0;
    });
}

// The index holds only the first of several equal elements.
template <class T> void ClsSjabloonSet<T>::neemOpInIndex(const Plaats& plaats)
{
    if (!vindInIndex(plaats.kenmerk, *plaats.element))
        index->voegToe(plaats);
}

// Up to 16 elements are scanned, unless there is an index already. The result may point into the
// row or come from the index, so it must not be used after a change or a sort.
template <class T> auto ClsSjabloonSet<T>::vind(const T& element) -> const Plaats*
{
    constexpr qsizetype kleineSet = 16;
    verouderd = false;
    const std::size_t kenmerk = kenmerkVan(element);
    if (!index && rij.size() <= kleineSet) {
        // The hash is compared first because it is cheap; only the natural comparison proves that
        // two elements are the same.
        for (const Plaats& plaats : std::as_const(rij))
            if (plaats.kenmerk == kenmerk && vergelijkNatuurlijk(*plaats.element, element) == 0)
                return &plaats;
        return nullptr;
    }
    if (!index) {
        index.emplace(std::size_t(rij.size()));
        for (const Plaats& plaats : std::as_const(rij))
            neemOpInIndex(plaats);
    }
    return vindInIndex(kenmerk, element);
}

template <class T> const T* ClsSjabloonSet<T>::zoek(const T& element)
{
    const Plaats* plaats = vind(element);
    return plaats ? plaats->element.get() : nullptr;
}

template <class T> T* ClsSjabloonSet<T>::zoekOmTeWijzigen(const T& element)
{
    const Plaats* plaats = vind(element);
    if (!plaats)
        return nullptr;
    // The caller may change what the keys look at, so the whole row counts as unsorted. The stored
    // hash is not renewed, which is why the identity has to stay.
    gesorteerd = 0;
    return plaats->element.get();
}

template <class T> int ClsSjabloonSet<T>::volgnummerVan(const T& element)
{
    const Plaats* plaats = vind(element);
    return plaats ? int(plaats->volgnummer) : 0;
}

template <class T> int ClsSjabloonSet<T>::ordenummerVan(const T& element)
{
    if (opInvoegvolgorde() && !verouderd)
        return volgnummerVan(element);
    // Sorts before searching, because vind may answer a pointer into the row, and sorting would
    // put another element there.
    sorteer();
    const Plaats* gezocht = vind(element);
    if (!gezocht)
        return 0;
    auto plaats = std::lower_bound(rij.cbegin(), rij.cend(), *gezocht,
                                   [this](const Plaats& a, const Plaats& b) { return komtVoor(a, b); });
    // The binary search ends at the first element that does not come before the one sought; from
    // there the shared pointer tells it from others that rank the same.
    while (plaats != rij.cend() && plaats->element != gezocht->element)
        ++plaats;
    return int(plaats - rij.cbegin()) + 1;
}

// ---- order

template <class T> bool ClsSjabloonSet<T>::opInvoegvolgorde() const
{
    return orde.sleutels[0] == tkSORTORDE;
}

// What the keys call equal stands in natural order in a unique set, and as it was added in another.
template <class T> bool ClsSjabloonSet<T>::komtVoor(const Plaats& a, const Plaats& b) const
{
    int uitkomst = 0;
    if (!opInvoegvolgorde()) {
        uitkomst = vergelijkElementen(*a.element, *b.element);
        if (uitkomst == 0 && uniek)
            uitkomst = vergelijkNatuurlijk(*a.element, *b.element);
    }
    // The insertion number decides what is still equal, so duplicates keep the order in which they
    // came.
    return uitkomst != 0 ? uitkomst < 0 : a.volgnummer < b.volgnummer;
}

template <class T> void ClsSjabloonSet<T>::sorteer()
{
    verouderd = false;
    if (gesorteerd == rij.size())
        return;
    const auto voor = [this](const Plaats& a, const Plaats& b) { return komtVoor(a, b); };
    // Looks from the last sorted element onwards, so that the seam is checked too. The constant
    // iterators leave a row shared with a snapshot uncopied when it is in order already.
    if (!std::is_sorted(rij.cbegin() + std::max<qsizetype>(gesorteerd - 1, 0), rij.cend(), voor)) {
        const auto nieuw = rij.begin() + gesorteerd;
        if (nieuw + 1 == rij.end()) {
            // A single new element is rotated into place without a full sort: in 10 20 30 with 20
            // added, the upper bound is 30, which gives 10 20 20 30.
            std::rotate(std::upper_bound(rij.begin(), nieuw, *nieuw, voor), nieuw, rij.end());
        } else {
            std::stable_sort(nieuw, rij.end(), voor);
            std::inplace_merge(rij.begin(), nieuw, rij.end(), voor);
        }
    }
    gesorteerd = rij.size();
}

template <class T> const T* ClsSjabloonSet<T>::element(int positie)
{
    sorteer();
    return positie >= 0 && positie < rij.size() ? rij.at(positie).element.get() : nullptr;
}

template <class T> auto ClsSjabloonSet<T>::momentopname() -> QList<Plaats>
{
    sorteer();
    // QList shares its data until one side changes, so the caller's row stays as it is when the
    // set later moves or removes elements.
    return rij;
}

// The header declares these two as extern, so the member bodies are generated here; a set of
// another element type needs its own line.
template class ClsSjabloonSet<ClsSjabloonPersoonData>;
template class ClsSjabloonSet<ClsSjabloonEvent>;
