#include "database/clsDatabase.h"
#include "database/onlineWachtrij.h"

// Without a queue there is no online matching and nobody misses the requests.

bool ClsDatabase::voegOnlineVerzoekToe(std::uint32_t persoonId, int reden, int soort, bool forceer)
{
    return onlineActief && onlineWachtrij && onlineWachtrij->voegToe(persoonId, reden, soort, forceer);
}

void ClsDatabase::voegOnlineVerzoekToeMetFamilie(std::uint32_t persoonId, int reden, bool forceer)
{
    if (onlineActief && onlineWachtrij)
        onlineWachtrij->voegToeMetFamilie(persoonId, reden, forceer);
}

std::uint32_t ClsDatabase::positieInOnlineWachtrij(std::uint32_t persoonId) const
{
    return onlineWachtrij ? onlineWachtrij->positie(persoonId) : 0;
}
