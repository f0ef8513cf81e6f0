/*
 * Keeps names in sorted order and finds them by hash. One vector holds the entries, the other
 * holds their positions by hash slot, so an insertion, which shifts positions, has to rebuild the
 * slots before the next lookup.
 */
#include "clsSjabloonIdentifier.h"
#include <algorithm>
#include <bit>

ClsSjabloonIdentifierLijst::ClsSjabloonIdentifierLijst(std::vector<ClsSjabloonIdentifier> gesorteerd)
    : elementen(std::move(gesorteerd))
{
    bouwIndex();
}

const ClsSjabloonIdentifier& ClsSjabloonIdentifierLijst::foutelement()
{
    static const ClsSjabloonIdentifier fout = [] {
        ClsSjabloonIdentifier uit;
        uit.naam = QStringLiteral("error");
        uit.id = -1;
        return uit;
    }();
    return fout;
}

// The slot that holds the name, or the empty one where it would go.
std::size_t ClsSjabloonIdentifierLijst::vakVan(QStringView naam) const
{
    std::uint32_t hash = 2166136261u; // FNV-1a
    for (const char16_t *teken = naam.utf16(), *einde = teken + naam.size(); teken != einde; ++teken)
        hash = (hash ^ *teken) * 16777619u;
    const std::size_t masker = vakken.size() - 1;
    std::size_t vak = hash & masker;
    while (vakken[vak] >= 0 && elementen[std::size_t(vakken[vak])].naam != naam)
        vak = (vak + 1) & masker;
    return vak;
}

void ClsSjabloonIdentifierLijst::bouwIndex()
{
    // Less than a quarter of the slots gets filled, so the probing in vakVan meets an empty one
    // and stops. Three names give 13, rounded up to 16 slots; an empty list still gets one slot,
    // with mask 0.
    vakken.assign(std::bit_ceil(elementen.size() * 4 + 1), -1);
    for (int positie = aantal() - 1; positie >= 0; --positie) // backwards, so that the first of equal names stays
        vakken[vakVan(element(positie).naam)] = positie;
}

bool ClsSjabloonIdentifierLijst::voegToe(const ClsSjabloonIdentifier& identifier)
{
    // lower_bound puts the new entry before its equals, and the index keeps the first of them.
    elementen.insert(std::lower_bound(elementen.begin(), elementen.end(), identifier, ClsSjabloonIdentifierVergelijk()),
                     identifier);
    bouwIndex();
    return true;
}

int ClsSjabloonIdentifierLijst::zoek(QStringView naam) const
{
    return vakken[vakVan(naam)];
}
