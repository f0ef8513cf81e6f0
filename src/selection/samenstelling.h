#pragma once
#include "database/records/clsConditieRecord.h"
#include <unordered_set>

class ClsDatabase;

// The person with the relatives that a composition takes in; nobody when there is no such person. Lines follow birth
// links, inclusions every kind of link. The privacy filter plays no part, and a loop in the tree does no harm.
std::unordered_set<std::uint32_t> stelSamen(const ClsDatabase& boom, std::uint32_t persoonId,
                                            const ClsConditiePersoon& keuzes);
