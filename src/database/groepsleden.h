#pragma once
#include "database/records/clsGroepRecord.h"
#include <QString>
#include <functional>
#include <optional>
#include <vector>

class ClsDatabase;

// The groups of a tree and their members as whole lists. Every thread may read; the privacy filter plays no part.

std::vector<ClsGroepRecord> leesGroepen(const ClsDatabase& boom); // in record order
QString groepsnaam(const ClsDatabase& boom, const ClsGroepRecord& groep);

// Who is in the group as the tree is now: ids, ascending. Rules and composed groups are worked out again after every
// change of the tree.
std::vector<std::uint32_t> geefPersonenInGroep(const ClsDatabase& boom, std::uint32_t groepId);
// The same, or nothing when they have to be worked out first, which takes long in a large tree.
std::optional<std::vector<std::uint32_t>> bekendePersonenInGroep(const ClsDatabase& boom, std::uint32_t groepId);
// For a worker that works them out for the main thread. That calls this before the worker starts, and gives what the
// worker found to the answer: if the tree didn't change meanwhile, the members are known from then on.
std::function<void(const std::vector<std::uint32_t>&)> onthouderVanLeden(const ClsDatabase& boom,
                                                                         std::uint32_t groepId);

// The stored members count only where nothing else tells who they are: of a fixed group, and of one with rules that are
// not known here. These persons, by ascending id, become the only ones, with one write. False: they are as they were.
bool vervangGroepsleden(ClsDatabase& boom, std::uint32_t groepId, const std::vector<std::uint32_t>& leden);
std::vector<std::uint32_t> bewaardeGroepsleden(const ClsDatabase& boom, std::uint32_t groepId);

// Sorts in the order of ClsPersonenInGroepVergelijk, but compares each different name only a few times.
void sorteerGroepsleden(const ClsDatabase& boom, std::vector<const ClsPersoon*>& personen);
