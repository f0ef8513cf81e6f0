#pragma once
#include "database/records/clsKoppelingRecord.h"
#include <optional>
#include <set>
#include <unordered_set>
#include <vector>

class ClsDatabase;

// A biological child of two partners belongs to their relation: its links to both have the number of that relation.
// A child can end up outside it when a relation is removed and made again, and in trees of earlier versions.

// The children who stand outside it, of those with this id or a higher one. For every thread.
std::vector<std::uint32_t> kinderenBuitenRelatie(const ClsDatabase& boom, std::uint32_t vanaf = 1);
void voegBijRelatieVanOuders(ClsDatabase& boom, const std::vector<std::uint32_t>& kinderen);
void voegGezamenlijkeKinderenBijRelatie(ClsDatabase& boom, std::uint32_t ouderA, std::uint32_t ouderB);

// Those from `vanaf` on that links or pictures have. They may outlive their relation.
std::set<std::uint32_t> relatienummersInGebruik(const ClsDatabase& boom, std::uint32_t vanaf);

// Everybody above (ktOuder) or below (ktKind) somebody by birth, he himself included. With a sex only parents of that
// sex are on the line; children of the other sex are on it, but it ends with them.
std::unordered_set<std::uint32_t> bloedlijn(const ClsDatabase& boom, std::uint32_t persoonId, eKoppelingtype richting,
                                            std::optional<unsigned> geslacht = {});
