#include "database/records/clsKoppelingRecord.h"

void draaiKoppelingOm(ClsKoppelingRecord& koppeling)
{
    std::swap(koppeling.id1, koppeling.id2);
    const int type = koppeling.typeGet();
    if (type == ktOuder || type == ktKind)
        koppeling.typeSet(ktOuder + ktKind - type);
    else if (type >= 7 && type <= 12) // a witness becomes the person at whose event there was one
        koppeling.typeSet(type + 6);
    else if (type >= 13 && type <= 18)
        koppeling.typeSet(type - 6);
}
