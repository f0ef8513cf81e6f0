#pragma once
#include <cstddef>
#include <cstdint>

// Raw byte blocks that know their own size, and arrays of equal elements kept in them. Blocks of up to 512 bytes are
// used again through free lists. Safe from every thread. New code is better off with std::vector or std::string.
//
// A block's capacity is at least what was asked, rounded up: 8 below a power of two, and 1 MiB to spare for large ones.
// The operations that may replace a block take the caller's pointer by reference; when they answer false, nothing has
// changed.
namespace NsGeheugen
{
void* NieuwGeheugenblok(std::uint32_t grootte);       // null for 0 and when there is no memory
void* NieuwGewistGeheugenblok(std::uint32_t grootte); // the asked bytes are zero
std::nullptr_t GeefGeheugenblokVrij(void* blok);      // the answer goes back into the caller's pointer
std::uint32_t capaciteit(const void* blok);

void KopieerGeheugen(const void* bron, void* doel, std::size_t aantal); // the ranges may overlap
void WisGeheugen(void* doel, std::size_t aantal);

bool WijzigGrootte(void*& blok, std::int32_t grootte); // never shrinks
// Moves the bytes from `bron` up to `gebruikt` down to `doel`; removing everything releases the block.
bool VerschuifGeheugen(void*& blok, std::int32_t doel, std::int32_t bron, std::int32_t gebruikt);
// The caller keeps the count, and writes a new element into its slot.
bool VerwijderElement(void*& blok, std::int32_t index, std::int32_t aantal, std::int32_t elementgrootte);
bool VoegElementIn(void*& blok, std::int32_t index, std::int32_t aantal, std::int32_t elementgrootte);
bool MaakRuimte(void*& blok, std::int32_t index, std::int32_t elementgrootte);

template <typename T> bool WijzigGrootte(T*& blok, std::int32_t grootte)
{
    void* p = blok;
    const bool gelukt = WijzigGrootte(p, grootte);
    blok = static_cast<T*>(p);
    return gelukt;
}
} // namespace NsGeheugen
