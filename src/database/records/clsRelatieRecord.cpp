/*
 * Counts and compares relation records by copying everything from the first event to the note into
 * one array of 32-bit words, so that both methods share one helper. The persons, id, form and
 * flags lie before that block and are handled apart.
 */
#include "database/records/clsRelatieRecord.h"

namespace
{
// The words from the first event to the note lie one after the other.
constexpr std::size_t eersteGebeurtenis = offsetof(ClsRelatieRecord, ondertrouwDatum);
// (72 - 16) / 4 = 14 words.
constexpr int aantalWoorden = (sizeof(ClsRelatieRecord) - eersteGebeurtenis) / 4;

std::array<std::uint32_t, aantalWoorden> gebeurtenissen(const ClsRelatieRecord& relatie)
{
    std::array<std::uint32_t, aantalWoorden> woorden;
    std::memcpy(woorden.data(), reinterpret_cast<const char*>(&relatie) + eersteGebeurtenis, sizeof woorden);
    return woorden;
}
} // namespace

int ClsRelatieRecord::aantalIngevuldeVelden() const
{
    const auto woorden = gebeurtenissen(*this);
    // At most 14 nonzero words, plus one for a divorce type of whatever value and one for
    // childlessness: 16.
    return static_cast<int>(woorden.size() - std::count(woorden.begin(), woorden.end(), 0u)) +
           (scheidingstypeGet() ? 1 : 0) + static_cast<int>(kinderloosGet());
}

bool ClsRelatieRecord::operator==(const ClsRelatieRecord& ander) const
{
    return persoon1 == ander.persoon1 && persoon2 == ander.persoon2 && relatieId == ander.relatieId &&
           vorm == ander.vorm && scheidingstypeGet() == ander.scheidingstypeGet() &&
           kinderloosGet() == ander.kinderloosGet() && gebeurtenissen(*this) == gebeurtenissen(ander);
}
