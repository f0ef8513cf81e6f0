/*
 * Keeps the replaceable window hook, with `geen` standing in for null, and counts the guards that
 * silence the group signal.
 */
#include "database/boomvensters.h"
#include "database/boomsignalen.h"

namespace
{
IBoomvensters geen;
IBoomvensters* vensters = nullptr;
// A count rather than a flag, so that guards may overlap.
std::atomic<int> rust = 0;
} // namespace

IBoomvensters* zetBoomvensters(IBoomvensters* nieuwe)
{
    return std::exchange(vensters, nieuwe);
}

IBoomvensters& boomvensters()
{
    return vensters ? *vensters : geen;
}

void vernieuwGroepsvenster()
{
    if (rust == 0)
        Q_EMIT boomsignalen().groepenGewijzigd();
}

Groepsrust::Groepsrust()
{
    ++rust;
}

Groepsrust::~Groepsrust()
{
    --rust;
}
