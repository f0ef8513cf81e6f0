#pragma once
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"

// The settings of a first start, and no privacy filter on this thread.
inline void zetStandaardinstellingen()
{
    NsProgrammaSettings::leesIni({});
    NsInstellingen::leesIni({});
    Privacystatus::zet(pfsNietToepassen);
}
