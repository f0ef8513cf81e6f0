#pragma once
#include <cstdint>
#include <vector>

class ClsDatabase;

// Deletes persons with everything that hangs from them, under a progress window. Each index file is written once, at
// the end; after a crash before that, the next start takes out the entries of those who are gone. Stops at the first
// person who can't be deleted: raises when the disk refuses it, and else answers false.
bool verwijderPersonenUit(ClsDatabase& stamboom, const std::vector<std::uint32_t>& personen);
