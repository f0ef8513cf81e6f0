/*
 * Reads persons through the privacy filter: magPubliceren works on a copy, never on the listed
 * person himself.
 */
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"

ClsPersoon ClsPersonenLijst::leesPersoon(std::uint32_t id) const
{
    ClsPersoon persoon = geefKopie(id);
    boom.magPubliceren(persoon, true);
    return persoon;
}

bool ClsPersonenLijst::positieVanId(std::uint32_t id) const
{
    return leesPersoon(id).idGet() != 0 && positieVan(id) >= 0;
}
