/*
 * Keeps one replaceable preview callback and tells callers whether there was one to call.
 */
#include "services/voorbeeld.h"

namespace
{
Overzichtstoner toner;
} // namespace

Overzichtstoner zetOverzichtstoner(Overzichtstoner nieuwe)
{
    return std::exchange(toner, std::move(nieuwe));
}

bool toonInternOverzicht(const QString& bestand)
{
    if (toner)
        toner(bestand);
    return bool(toner);
}
