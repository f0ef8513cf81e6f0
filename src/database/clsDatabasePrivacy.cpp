#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"

bool ClsDatabase::magPubliceren(ClsPersoon& persoon, bool reduceer) const
{
    if (!PreferencesPrivacy.Active || Privacystatus::huidige() != pfsToepassen)
        return true;
    // Until the rules judge who may be shown, the filter hides everybody.
    if (reduceer)
        persoon = ClsPersoon();
    return false;
}

bool ClsDatabase::magPersoonPubliceren(std::uint32_t id) const
{
    ClsPersoon persoon = personenlijst.geefKopie(id);
    return persoon.idGet() != 0 && magPubliceren(persoon, false);
}
