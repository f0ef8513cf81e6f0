#pragma once
#include <cstddef>
#include <cstdint>
#include <type_traits>

// The tree record: the first 1956 bytes of a tree file, and part of the open tree while it is open. Reserved fields are
// carried through as an older program left them.
struct ClsDatabaseHeader {
    // What `magic` tells of a tree file. Below `magicRecord1956` the record itself is laid out differently.
    static constexpr std::uint32_t magicHuidig = 0xB7C3E800, magicUtf16Namen = 0xB7C3E700, magicRecord1956 = 0xB7C3E400,
                                   magicRecord1964 = 0xB7C3E300, magicOudste = 0x000B7C3E;

    std::uint32_t magic = 0;
    std::uint32_t huidigePersoon = 0; // shown when the tree is opened again
    std::uint8_t gereserveerd8[16] = {};
    std::uint8_t stamboomGuid[16] = {}; // u32, u16, u16 and eight bytes; made once
    std::uint8_t gereserveerd40[96] = {};
    std::uint32_t gereserveerd136 = 3;
    std::uint32_t gereserveerd140 = 0;
    char gereserveerd144[252] = {};
    char gereserveerd396[256] = {};
    char gereserveerd652[256] = {};
    std::uint32_t vlaggen = 0; // 1 written by a test version, 2 by a release candidate
    std::uint32_t gereserveerd912 = 0;
    std::uint32_t programmaversie = 0;        // of the program that last wrote the tree
    std::uint32_t persoonslijstSortering = 0; // plus one; 0 when not stored
    char gereserveerd924[256] = {};
    std::uint32_t persoonsaantal = 0; // when the tree was last written
    std::uint32_t gereserveerd1184 = 0;
    char gereserveerd1188[256] = {};
    char gereserveerd1444[256] = {};
    char gereserveerd1700[256] = {};
};
static_assert(sizeof(ClsDatabaseHeader) == 1956 && std::is_trivially_copyable_v<ClsDatabaseHeader>);
static_assert(offsetof(ClsDatabaseHeader, stamboomGuid) == 24 && offsetof(ClsDatabaseHeader, vlaggen) == 908 &&
              offsetof(ClsDatabaseHeader, programmaversie) == 916 &&
              offsetof(ClsDatabaseHeader, persoonsaantal) == 1180);
