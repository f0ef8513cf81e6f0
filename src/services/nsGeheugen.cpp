/*
 * Hands out byte blocks with a header in front that records the block size, so that releasing,
 * measuring and growing need only the pointer. Released small blocks go onto a list per size and
 * are taken from there again before malloc is asked. The array operations build on this: removal
 * shifts bytes within the block, growth goes through vervang. The free lists are shared by the
 * threads under one mutex; the contents of a block have no lock.
 */
#include "nsGeheugen.h"
#include "platform/diagnose.h"
#include <bit>
#include <cstdlib>
#include <cstring>
#include <mutex>

namespace
{
// Before the bytes of every block. Sizes count 8 bytes of it, the header of older versions, so that the classes and
// capacities stay as they were; 16 bytes keep the block aligned.
struct alignas(16) Kop {
    // Written once, when malloc delivers the block, and kept while it waits in a free list,
    // because release derives the list from it.
    std::uint32_t blokgrootte;
    Kop* volgende;
};
static_assert(sizeof(Kop) == 16);

constexpr std::int64_t kopgrootte = 8, reserve = 1 << 20;
constexpr int hoogsteLijst = 9, hoogsteMacht = 20;

std::mutex lijstslot;
Kop* vrijeLijsten[hoogsteLijst + 1];

Kop* kopVan(void* blok)
{
    return static_cast<Kop*>(blok) - 1;
}
const Kop* kopVan(const void* blok)
{
    return static_cast<const Kop*>(blok) - 1;
}

// A product of caller's numbers as a block size; 0, for which there is no block, when it does not fit.
std::uint32_t alsGrootte(std::int64_t grootte)
{
    return grootte > 0 && grootte <= UINT32_MAX ? std::uint32_t(grootte) : 0;
}

// A larger, zeroed block in place of the old one; `vul` copies what must stay.
template <typename Vul> bool vervang(void*& blok, std::int64_t grootte, Vul vul)
{
    // The old block stays until the new one exists, so a failed allocation leaves the caller's
    // pointer and contents as they were.
    void* nieuw = NsGeheugen::NieuwGewistGeheugenblok(alsGrootte(grootte));
    if (!nieuw)
        return false;
    if (blok)
        vul(static_cast<char*>(nieuw), static_cast<const char*>(blok));
    NsGeheugen::GeefGeheugenblokVrij(blok);
    blok = nieuw;
    return true;
}

bool verschuif(void*& blok, std::int64_t doel, std::int64_t bron, std::int64_t gebruikt)
{
    // Also turns away an empty array, since doel can't be below a gebruikt of 0. With bron equal
    // to gebruikt and doel above 0 the tail is dropped: nothing moves, and the caller just counts
    // less.
    if (!blok || doel < 0 || doel >= gebruikt || bron < doel || bron > gebruikt)
        return false;
    if (doel == 0 && bron == gebruikt) {
        blok = NsGeheugen::GeefGeheugenblokVrij(blok);
        return true;
    }
    char* bytes = static_cast<char*>(blok);
    std::memmove(bytes + doel, bytes + bron, std::size_t(gebruikt - bron));
    return true;
}
} // namespace

void* NsGeheugen::NieuwGeheugenblok(std::uint32_t grootte)
{
    if (grootte == 0)
        return nullptr;
    // Added in 64 bits, so that the sum can't wrap. A request of 100 becomes 108, class 7, a block
    // of 128; one of 120 becomes exactly 128, class 8, and gets 256.
    const std::uint64_t metKop = std::uint64_t(grootte) + kopgrootte;
    const int klasse = std::bit_width(metKop);
    if (klasse <= hoogsteLijst) {
        const std::scoped_lock vast(lijstslot);
        if (Kop* kop = vrijeLijsten[klasse]) {
            vrijeLijsten[klasse] = kop->volgende;
            kop->volgende = nullptr;
            // A block from the list still holds its old bytes; only NieuwGewistGeheugenblok clears
            // them.
            return kop + 1;
        }
    }
    const std::uint64_t blokgrootte = klasse <= hoogsteMacht ? std::uint64_t(1) << klasse : metKop + reserve;
    void* ruw = blokgrootte <= UINT32_MAX ? std::malloc(sizeof(Kop) + blokgrootte - kopgrootte) : nullptr;
    if (!ruw) {
        Diagnose::fout(QStringLiteral("libMemory::NieuwGeheugenblok te weinig geheugen"));
        return nullptr;
    }
    return new (ruw) Kop{std::uint32_t(blokgrootte), nullptr} + 1;
}

void* NsGeheugen::NieuwGewistGeheugenblok(std::uint32_t grootte)
{
    void* blok = NieuwGeheugenblok(grootte);
    if (blok)
        std::memset(blok, 0, grootte);
    return blok;
}

std::nullptr_t NsGeheugen::GeefGeheugenblokVrij(void* blok)
{
    if (!blok)
        return nullptr;
    Kop* kop = kopVan(blok);
    // A block of 128 has bit width 8; one less gives class 7, the list where requests of 56 to 119
    // look.
    const int klasse = std::bit_width(kop->blokgrootte) - 1;
    if (klasse <= hoogsteLijst) {
        const std::scoped_lock vast(lijstslot);
        kop->volgende = vrijeLijsten[klasse];
        vrijeLijsten[klasse] = kop;
    } else {
        std::free(kop);
    }
    return nullptr;
}

std::uint32_t NsGeheugen::capaciteit(const void* blok)
{
    return blok ? kopVan(blok)->blokgrootte - kopgrootte : 0;
}

void NsGeheugen::KopieerGeheugen(const void* bron, void* doel, std::size_t aantal)
{
    if (aantal && bron && doel)
        std::memmove(doel, bron, aantal);
}

void NsGeheugen::WisGeheugen(void* doel, std::size_t aantal)
{
    if (aantal)
        std::memset(doel, 0, aantal);
}

bool NsGeheugen::WijzigGrootte(void*& blok, std::int32_t grootte)
{
    if (grootte < 1)
        return false;
    const std::uint32_t oud = capaciteit(blok);
    if (blok && oud >= std::uint32_t(grootte))
        return true;
    // The whole old capacity is copied, as the block doesn't know how much of it is in use. It
    // fits, because the new size is larger.
    return vervang(blok, grootte, [=](char* naar, const char* van) { std::memcpy(naar, van, oud); });
}

bool NsGeheugen::VerschuifGeheugen(void*& blok, std::int32_t doel, std::int32_t bron, std::int32_t gebruikt)
{
    return verschuif(blok, doel, bron, gebruikt);
}

bool NsGeheugen::VerwijderElement(void*& blok, std::int32_t index, std::int32_t aantal, std::int32_t elementgrootte)
{
    const std::int64_t e = elementgrootte;
    // Removing index 1 of 3 elements of 4 bytes moves bytes 8 up to 12 down to 4.
    return verschuif(blok, index * e, (index + std::int64_t(1)) * e, aantal * e);
}

bool NsGeheugen::VoegElementIn(void*& blok, std::int32_t index, std::int32_t aantal, std::int32_t elementgrootte)
{
    const std::int64_t e = elementgrootte;
    if (index < 0 || index > aantal || e <= 0)
        return false;
    // For index 1 of 3 elements of 4 bytes, 4 bytes stay in front, 8 move behind the gap and 16
    // are needed.
    const std::int64_t voor = index * e, na = (aantal - index) * e, nodig = (aantal + std::int64_t(1)) * e;
    if (capaciteit(blok) < nodig)
        return vervang(blok, nodig, [=](char* naar, const char* van) {
            std::memcpy(naar, van, std::size_t(voor));
            std::memcpy(naar + voor + e, van + voor, std::size_t(na));
        });
    char* plaats = static_cast<char*>(blok) + voor;
    std::memmove(plaats + e, plaats, std::size_t(na));
    return true;
}

bool NsGeheugen::MaakRuimte(void*& blok, std::int32_t index, std::int32_t elementgrootte)
{
    const std::int64_t e = elementgrootte;
    if (index < 0 || e <= 0)
        return false;
    // Index 30 with elements of 4 bytes needs 124 bytes: a block with a capacity of 120 is
    // replaced, and the 120 bytes before the slot are copied.
    const std::int64_t nodig = (index + std::int64_t(1)) * e;
    return capaciteit(blok) >= nodig ||
           vervang(blok, nodig, [=](char* naar, const char* van) { std::memcpy(naar, van, std::size_t(index * e)); });
}
