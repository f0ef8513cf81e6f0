#pragma once
#include <cstdint>

// In grams and centimetres. A higher stored number is a mistake: the main window and reports take it as 0.
constexpr std::uint32_t hoogsteGeboortegewicht = 30000, hoogsteGeboortelengte = 1000;
