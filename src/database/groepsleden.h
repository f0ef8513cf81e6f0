#pragma once
#include "database/records/clsGroepRecord.h"
#include <QString>
#include <vector>

class ClsDatabase;

// The groups of a tree and their members as whole lists. Every thread may read; the privacy filter plays no part.

std::vector<ClsGroepRecord> leesGroepen(const ClsDatabase& boom);                               // in record order
std::vector<std::uint32_t> geefPersonenInGroep(const ClsDatabase& boom, std::uint32_t groepId); // ids, ascending
QString groepsnaam(const ClsDatabase& boom, const ClsGroepRecord& groep);

// These persons, by ascending id, become the only members, with one write. False: the members are as they were.
bool vervangGroepsleden(ClsDatabase& boom, std::uint32_t groepId, const std::vector<std::uint32_t>& leden);

// Judges everybody for a rule group. False, with the members as they were, when that can't be done or may take long:
// for rules on relations and generations.
bool vulRegelgroep(ClsDatabase& boom, std::uint32_t groepId);

// Sorts in the order of ClsPersonenInGroepVergelijk, but compares each different name only a few times.
void sorteerGroepsleden(const ClsDatabase& boom, std::vector<const ClsPersoon*>& personen);
