/*
 * Keeps records of one fixed size in order, spread over blocks, so that putting one in or taking
 * one out shifts bytes within a block and not through the whole row. Each block knows the position
 * of its first record, and a binary search over those finds the block of a position. Between calls
 * no block is empty, the positions join up without gaps and `totaal` is their sum; the searches
 * count on this, so each change restores it.
 */
#include "recordrij.h"
#include <algorithm>
#include <cstring>

// Large enough that a million records make few blocks, small enough that moving half of one takes no time.
constexpr std::size_t blokbytes = 16 * 1024;

// Records of 100 bytes go 163 to a block. Records of 10000 bytes would go one to a block, which
// cannot be halved, hence at least 2. `recordbytes` must be above zero.
Recordrij::Recordrij(int recordbytes)
    : lengte(std::size_t(recordbytes)), perBlok(std::uint32_t(std::max<std::size_t>(blokbytes / lengte, 2)))
{
}

// Always has room for `perBlok` records, whatever `aantal` says, so voegIn can grow it in place.
// The bytes are not initialised; the caller fills them.
Recordrij::Blok Recordrij::nieuwBlok(std::uint32_t begin, std::uint32_t aantal) const
{
    return {std::make_unique_for_overwrite<std::byte[]>(perBlok * lengte), begin, aantal};
}

// Takes the block before the first one that begins past `positie`: with begins 0, 163 and 326,
// position 200 gives block 1. Position `totaal` gives the last block, which voegIn needs for
// adding at the end. There must be at least one block.
std::size_t Recordrij::blokVan(std::uint32_t positie) const
{
    const auto na = std::upper_bound(blokken.begin(), blokken.end(), positie,
                                     [](std::uint32_t p, const Blok& blok) { return p < blok.begin; });
    return std::size_t(na - blokken.begin()) - 1;
}

// Points into the block itself; putting in or removing records may shift others under it.
void* Recordrij::operator[](std::uint32_t positie) const
{
    const Blok& blok = blokken[blokVan(positie)];
    return in(blok, positie - blok.begin);
}

// `positie` runs up to and including `totaal`.
void Recordrij::voegIn(std::uint32_t positie, const void* record)
{
    if (blokken.empty())
        blokken.push_back(nieuwBlok(0, 0));
    std::size_t b = blokVan(positie);
    if (blokken[b].aantal == perBlok) {
        // A full block is halved; one that grows at its end stays full, so that sorted input packs well.
        const bool aanEinde = positie - blokken[b].begin == perBlok;
        // With 163 to a block, a full one keeps 81 and passes on 82. At its end it keeps all 163,
        // and the new record starts the empty block behind it.
        const std::uint32_t blijft = aanEinde ? perBlok : perBlok / 2;
        Blok rest = nieuwBlok(blokken[b].begin + blijft, perBlok - blijft);
        std::memcpy(rest.bytes.get(), in(blokken[b], blijft), rest.aantal * lengte);
        blokken.insert(blokken.begin() + std::ptrdiff_t(b) + 1, std::move(rest));
        blokken[b].aantal = blijft;
        if (positie >= blokken[b + 1].begin)
            ++b;
    }
    Blok& blok = blokken[b];
    const std::uint32_t plaats = positie - blok.begin;
    std::memmove(in(blok, plaats + 1), in(blok, plaats), (blok.aantal - plaats) * lengte);
    std::memcpy(in(blok, plaats), record, lengte);
    ++blok.aantal;
    ++totaal;
    // Only blocks behind the grown one move up, including the second half when the record went
    // into the first.
    for (++b; b < blokken.size(); ++b)
        ++blokken[b].begin;
}

// Removes from `eerste` up to but not including `einde`, one block a round. After each round the
// rest has moved up to `eerste`: taking 100 to 300 from blocks of 163 removes 63, then 137 from
// the next block, which now begins at 100.
void Recordrij::verwijder(std::uint32_t eerste, std::uint32_t einde)
{
    for (std::uint32_t rest = einde - eerste; rest > 0;) {
        Blok& blok = blokken[blokVan(eerste)];
        const std::uint32_t plaats = eerste - blok.begin;
        const std::uint32_t weg = std::min(rest, blok.aantal - plaats);
        std::memmove(in(blok, plaats), in(blok, plaats + weg), (blok.aantal - plaats - weg) * lengte);
        blok.aantal -= weg;
        rest -= weg;
        telOpnieuw();
    }
}

// Until the recount at the end the positions and `totaal` are out of date, so `weg` must not
// consult this row.
std::uint32_t Recordrij::verwijderAls(const std::function<bool(const void*)>& weg)
{
    const std::uint32_t was = totaal;
    for (Blok& blok : blokken) {
        std::uint32_t blijft = 0;
        for (std::uint32_t i = 0; i < blok.aantal; ++i) {
            if (weg(in(blok, i)))
                continue;
            if (blijft != i)
                std::memcpy(in(blok, blijft), in(blok, i), lengte);
            ++blijft;
        }
        blok.aantal = blijft;
    }
    telOpnieuw();
    return was - totaal;
}

void Recordrij::leeg()
{
    blokken.clear();
    totaal = 0;
}

// `vanaf` must be false up to some place and true from there on; the answer is that place, or
// `totaal` when it is never true. Looking at the last record of each block finds the block, and
// halving finds the record.
std::uint32_t Recordrij::zoek(const std::function<bool(const void*)>& vanaf) const
{
    const auto blok = std::partition_point(blokken.begin(), blokken.end(),
                                           [&](const Blok& b) { return !vanaf(in(b, b.aantal - 1)); });
    if (blok == blokken.end())
        return totaal;
    std::uint32_t laag = 0, hoog = blok->aantal - 1; // the last record of this block is at or past the place
    while (laag < hoog) {
        const std::uint32_t midden = (laag + hoog) / 2;
        if (vanaf(in(*blok, midden)))
            hoog = midden;
        else
            laag = midden + 1;
    }
    return blok->begin + laag;
}

void Recordrij::voorElkDeel(const std::function<void(const std::byte*, std::size_t)>& geef) const
{
    for (const Blok& blok : blokken)
        geef(in(blok, 0), blok.aantal * lengte);
}

// Builds the new blocks apart, so that the old records are still there when `lees` raises. 400
// records at 163 to a block give 163, 163 and 74.
void Recordrij::vul(std::uint32_t aantal, const std::function<void(std::byte*, std::size_t)>& lees)
{
    std::vector<Blok> nieuw;
    nieuw.reserve(aantal / perBlok + 1);
    for (std::uint32_t begin = 0; begin < aantal; begin += perBlok) {
        nieuw.push_back(nieuwBlok(begin, std::min(perBlok, aantal - begin)));
        lees(in(nieuw.back(), 0), nieuw.back().aantal * lengte);
    }
    blokken = std::move(nieuw);
    totaal = aantal;
}

std::vector<std::byte> Recordrij::bytes() const
{
    std::vector<std::byte> uit;
    uit.reserve(totaal * lengte);
    voorElkDeel([&](const std::byte* bytes, std::size_t aantal) { uit.insert(uit.end(), bytes, bytes + aantal); });
    return uit;
}

void Recordrij::zet(const std::byte* bron, std::uint32_t aantal)
{
    vul(aantal, [&](std::byte* doel, std::size_t bytes) {
        std::memcpy(doel, bron, bytes);
        bron += bytes;
    });
}

// Empty blocks must go: zoek looks at the last record of a block, and an empty one has none.
void Recordrij::telOpnieuw()
{
    std::erase_if(blokken, [](const Blok& blok) { return blok.aantal == 0; });
    totaal = 0;
    for (Blok& blok : blokken) {
        blok.begin = totaal;
        totaal += blok.aantal;
    }
}
