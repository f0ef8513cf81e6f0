#include "groteBladen.h"
#include <cstdint>
#include <cstdlib>
#include <limits>
#include <malloc.h>
#include <sys/mman.h>

void vraagGroteBladen(const void* buffer, std::size_t bytes)
{
    constexpr std::uintptr_t blad = 2 << 20;
    const auto plaats = reinterpret_cast<std::uintptr_t>(buffer);
    const std::uintptr_t begin = (plaats + blad - 1) / blad * blad, einde = (plaats + bytes) / blad * blad;
    if (begin < einde) // a refusal does no harm
        ::madvise(reinterpret_cast<void*>(begin), einde - begin, MADV_HUGEPAGE);
}

// Blocks are cut from one stretch of memory, the heap, that grows at its end. Here it grows at one go, and then keeps
// what becomes free.
GroteBladenVoorBlokken::GroteBladenVoorBlokken(std::size_t bytes)
{
    ::mallopt(M_MMAP_MAX, 0); // large blocks come from the heap too
    ::mallopt(M_TRIM_THRESHOLD, std::numeric_limits<int>::max());
    void* const alles = std::malloc(bytes);
    vraagGroteBladen(alles, bytes);
    std::free(alles);
}

// The C library ends with these values by itself, once a program has freed a block of 32 MB.
GroteBladenVoorBlokken::~GroteBladenVoorBlokken()
{
    ::mallopt(M_MMAP_MAX, 65536);
    ::mallopt(M_MMAP_THRESHOLD, 32 << 20);
    ::mallopt(M_TRIM_THRESHOLD, 64 << 20);
}
