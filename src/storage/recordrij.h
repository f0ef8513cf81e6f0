#pragma once
#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

// A row of records of one length that is reached by position and stays quick to insert into when it is large: it lies
// in blocks, so that an insertion moves one block and not everything behind it.
class Recordrij
{
public:
    explicit Recordrij(int recordbytes) : lengte(recordbytes) {}

    std::uint32_t aantal() const { return totaal; }
    void* operator[](std::uint32_t positie) const; // no bounds check
    void voegIn(std::uint32_t positie, const void* record);
    void verwijder(std::uint32_t eerste, std::uint32_t einde);
    void leeg();

    // The whole row at once.
    std::vector<std::byte> bytes() const;
    void zet(const std::byte* bron, std::uint32_t aantal);
    const int lengte;

private:
    struct Blok {
        std::unique_ptr<std::byte[]> bytes;
        std::uint32_t aantal = 0;
    };
    std::size_t blokVan(std::uint32_t positie) const;
    void telVanaf(std::size_t blok);
    std::uint32_t perBlok() const;

    std::vector<Blok> blokken;
    std::vector<std::uint32_t> begin; // position of the first record of each block
    std::uint32_t totaal = 0;
};
