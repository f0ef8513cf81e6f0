#pragma once
#include <cstddef>
#include <cstdint>

// Building blocks of stored records. All of them are trivially copyable and lie in a file exactly as in memory.

// Bytes without a meaning: carried along, never compared.
template <std::size_t N> struct Opvulling {
    std::uint8_t bytes[N] = {};
    bool operator==(const Opvulling&) const { return true; }
};

// Eight flags in a byte, bit 0 the lowest. Only the bits of `Telt` take part in equality.
template <unsigned Telt = 0xFF> struct Vlagbyte {
    std::uint8_t bits = 0;
    unsigned lees(unsigned bit) const { return (bits >> bit) & 1u; }
    // Stores the lowest bit of the value and leaves the other flags alone.
    void zet(unsigned bit, unsigned waarde)
    {
        bits = static_cast<std::uint8_t>((bits & ~(1u << bit)) | ((waarde & 1u) << bit));
    }
    bool operator==(const Vlagbyte& ander) const { return ((bits ^ ander.bits) & Telt) == 0; }
};
