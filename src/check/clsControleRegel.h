#pragma once
#include <QString>
#include <cstdint>

// One result of a data check: a person or a pair of persons, and what was found. The text begins with a line for each
// of the persons. A plain value; the result window keeps a vector of them.
struct ClsControleRegel {
    std::uint32_t persoon1 = 0;
    std::uint32_t persoon2 = 0; // 0 for a line about one person
    std::uint32_t gekozen = 0;  // 0 or 1: to which of the two the user went last
    QString text;               // lines, separated by CR LF
};
