#pragma once
#include "storage/bestandsoorten.h"

// Counts the changes to the record files, of whichever tree. What was worked out from a tree is still true when these
// numbers are the same.
namespace Boomstand
{
std::uint64_t nu(); // of all files but those of groups, which follow from the rest, and of notes
std::uint64_t van(eKwistelbestand bestand);
void telWijziging(eKwistelbestand bestand); // right after it
} // namespace Boomstand
