/*
 * Holds the one registered object without owning it; null until somebody sets it.
 */
#include "instellingentoepasser.h"

namespace
{
IInstellingentoepasser* gekozen = nullptr;
}

void zetInstellingentoepasser(IInstellingentoepasser* toepasser)
{
    gekozen = toepasser;
}

IInstellingentoepasser* instellingentoepasser()
{
    return gekozen;
}
