#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

// A row of records of one length that is reached by position and stays quick to insert into when it is large: it lies
// in blocks, so that an insertion moves one block and not everything behind it.
class Recordrij
{
public:
    explicit Recordrij(int recordbytes);

    std::uint32_t aantal() const { return totaal; }
    void* operator[](std::uint32_t positie) const; // no bounds check
    void voegIn(std::uint32_t positie, const void* record);
    void verwijder(std::uint32_t eerste, std::uint32_t einde);
    std::uint32_t verwijderAls(const std::function<bool(const void*)>& weg); // answers how many went
    void leeg();

    // The first record for which `vanaf` holds, or the end; it must hold for every record after that one too.
    std::uint32_t zoek(const std::function<bool(const void*)>& vanaf) const;

    // The whole row, piece by piece: `geef` gets the bytes in order, `lees` fills them.
    void voorElkDeel(const std::function<void(const std::byte* bytes, std::size_t aantal)>& geef) const;
    void vul(std::uint32_t aantal, const std::function<void(std::byte* bytes, std::size_t aantal)>& lees);
    std::vector<std::byte> bytes() const;
    void zet(const std::byte* bron, std::uint32_t aantal);

    const std::size_t lengte;

private:
    struct Blok {
        std::unique_ptr<std::byte[]> bytes;
        std::uint32_t begin = 0; // position of its first record
        std::uint32_t aantal = 0;
    };
    Blok nieuwBlok(std::uint32_t begin, std::uint32_t aantal) const;
    std::byte* in(const Blok& blok, std::uint32_t plaats) const { return blok.bytes.get() + plaats * lengte; }
    std::size_t blokVan(std::uint32_t positie) const;
    void telOpnieuw(); // after removals

    std::vector<Blok> blokken; // none is empty
    const std::uint32_t perBlok;
    std::uint32_t totaal = 0;
};
