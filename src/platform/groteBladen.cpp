#include "groteBladen.h"
#include <cstdint>
#include <sys/mman.h>

void vraagGroteBladen(const void* buffer, std::size_t bytes)
{
    constexpr std::uintptr_t blad = 2 << 20;
    const auto plaats = reinterpret_cast<std::uintptr_t>(buffer);
    const std::uintptr_t begin = (plaats + blad - 1) / blad * blad, einde = (plaats + bytes) / blad * blad;
    if (begin < einde) // a refusal does no harm
        ::madvise(reinterpret_cast<void*>(begin), einde - begin, MADV_HUGEPAGE);
}
