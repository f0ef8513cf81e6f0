#include "database/recordbestanden.h"

bool ClsDatabase::heeftMateriaal(const ClsPersoon& persoon) const
{
    return magPersoonPubliceren(persoon.idGet()) &&
           materiaalkoppelingen.telKoppelingen(persoon.idGet(), itemPersoon) > 0;
}
