#include "groteBladen.h"
#include "platform/parallel.h"
#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <limits>
#include <malloc.h>
#include <sys/mman.h>

namespace
{
constexpr std::uintptr_t blad = 2 << 20;

// For the whole pages of 2 MB in the buffer. A refusal does no harm.
void adviseer(const void* buffer, std::size_t bytes, int advies)
{
    const auto plaats = reinterpret_cast<std::uintptr_t>(buffer);
    const std::uintptr_t begin = (plaats + blad - 1) / blad * blad, einde = (plaats + bytes) / blad * blad;
    if (begin < einde)
        ::madvise(reinterpret_cast<void*>(begin), einde - begin, advies);
}
} // namespace

void vraagGroteBladen(const void* buffer, std::size_t bytes)
{
    adviseer(buffer, bytes, MADV_HUGEPAGE);
}

// Each part takes a page more, so that none is left between two.
void maakGroteBladen(const void* buffer, std::size_t bytes)
{
    vraagGroteBladen(buffer, bytes);
    Parallel::verdeel(bytes, 4 * blad, [buffer, bytes](std::size_t begin, std::size_t einde) {
        adviseer(static_cast<const char*>(buffer) + begin, std::min(einde + blad, bytes) - begin, MADV_POPULATE_WRITE);
    });
}

// Blocks are cut from one stretch of memory, the heap, that grows at its end. Here it grows at one go, and then keeps
// what becomes free.
GroteBladenVoorBlokken::GroteBladenVoorBlokken(std::size_t bytes)
{
    ::mallopt(M_MMAP_MAX, 0); // large blocks come from the heap too
    ::mallopt(M_TRIM_THRESHOLD, std::numeric_limits<int>::max());
    void* const ruimte = std::malloc(bytes);
    if (!ruimte)
        return;
    vraagGroteBladen(ruimte, bytes);
    // The system clears a page when it is first used, which takes a quarter of a large import. This does it ahead of
    // the job, and changes nothing in what is in use already.
    constexpr std::size_t hoogstens = 256 << 20; // not all may be needed
    vooruit = std::async(std::launch::async, adviseer, ruimte, std::min(bytes, hoogstens), MADV_POPULATE_WRITE);
    std::free(ruimte);
}

// The C library ends with these values by itself, once a program has freed a block of 32 MB.
GroteBladenVoorBlokken::~GroteBladenVoorBlokken()
{
    ::mallopt(M_MMAP_MAX, 65536);
    ::mallopt(M_MMAP_THRESHOLD, 32 << 20);
    ::mallopt(M_TRIM_THRESHOLD, 64 << 20);
}
