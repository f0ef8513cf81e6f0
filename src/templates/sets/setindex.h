#pragma once
#include <bit>
#include <cstdint>
#include <vector>

// The hash table by which a large set finds its elements. The entries lie in one array (open addressing), because every
// pass of every walk looks somebody up, and each pointer followed costs a cache miss. An entry has a hash `kenmerk` and
// a pointer `element`, which is null in a free slot. The set owns it; only the report thread uses it.
template <class Plaats> class Setindex
{
public:
    explicit Setindex(std::size_t verwacht) : vakken(std::bit_ceil(2 * verwacht + 2)) {}
    std::size_t aantal() const { return gevuld; }

    // The entry with this hash of which `gelijk` says that it is the one, or null.
    template <class Gelijk> const Plaats* zoek(std::size_t kenmerk, Gelijk gelijk) const
    {
        for (std::size_t i = thuis(kenmerk); vakken[i].element; i = volgende(i))
            if (vakken[i].kenmerk == kenmerk && gelijk(vakken[i]))
                return &vakken[i];
        return nullptr;
    }

    void voegToe(Plaats plaats)
    {
        if (2 * ++gevuld > vakken.size()) {
            std::vector<Plaats> oud(2 * vakken.size());
            oud.swap(vakken);
            for (Plaats& ander : oud)
                if (ander.element)
                    zet(std::move(ander));
        }
        zet(std::move(plaats));
    }

    // Takes an entry that `zoek` answered. A search ends at a free slot, so the entries behind it close the gap.
    void verwijder(const Plaats* plaats)
    {
        auto gat = std::size_t(plaats - vakken.data());
        for (std::size_t i = volgende(gat); vakken[i].element; i = volgende(i)) {
            if (((i - thuis(vakken[i].kenmerk)) & masker()) >= ((i - gat) & masker())) {
                vakken[gat] = std::move(vakken[i]);
                gat = i;
            }
        }
        vakken[gat] = {};
        --gevuld;
    }

private:
    std::size_t masker() const { return vakken.size() - 1; }
    std::size_t volgende(std::size_t i) const { return (i + 1) & masker(); }
    std::size_t thuis(std::size_t kenmerk) const
    {
        constexpr std::uint64_t guldenSnede = 0x9E3779B97F4A7C15; // spreads consecutive numbers evenly
        return (kenmerk * guldenSnede) >> std::countl_zero(std::uint64_t(masker()));
    }
    void zet(Plaats&& plaats)
    {
        std::size_t i = thuis(plaats.kenmerk);
        while (vakken[i].element)
            i = volgende(i);
        vakken[i] = std::move(plaats);
    }

    std::vector<Plaats> vakken; // a power of two, at most half of them filled
    std::size_t gevuld = 0;
};
