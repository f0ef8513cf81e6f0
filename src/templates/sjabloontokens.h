#pragma once
#include <QStringView>
#include <cstdint>
#include <vector>

// The words of the report templates, such as "_SURN", with their numbers. The fields of the main window bear the same
// names, so that a field and a word in a template stand for the same thing.
struct Sjabloontoken {
    const char* naam; // empty for the first one, which every failed search answers
    int id;           // two names may share it
    int type;         // what it yields or opens
    std::uint32_t vlaggen;
    int uitvoervorm; // how its value becomes text
};

namespace ClsSjabloonTokens
{
const std::vector<Sjabloontoken>& tabel(); // by name
// The number of a name, or of the name without its last character; 0 when there is neither. Capitals count.
int zoekToken(QStringView naam);
} // namespace ClsSjabloonTokens
