#include "database/boomvensters.h"
#include "database/recordbestanden.h"

ClsGroepRecord ClsDatabase::leesGroep(std::uint32_t id) const
{
    const std::int32_t positie = groepIndex.zoekPositie({id, 0});
    ClsGroepRecord groep;
    if (positie < 0 || groepen.leesRecordUitDataBestand(groep, groepIndex[positie].recordnummer) != 1)
        return {};
    return groep;
}

bool ClsDatabase::schrijfGroep(const ClsGroepRecord& groep)
{
    const std::int32_t positie = groepIndex.zoekPositie({groep.id, 0});
    if (positie < 0)
        return false;
    const std::uint32_t nummer = groepIndex[positie].recordnummer;
    ClsGroepRecord opgeslagen;
    if (groepen.leesRecordUitDataBestand(opgeslagen, nummer) != 1)
        return false;
    return opgeslagen == groep || groepen.Write(groep, nummer, true);
}

// Groups with a rule on the privacy filter follow its settings, which may have changed since they were filled.
bool ClsDatabase::markeerGroepenVoorHerberekening()
{
    constexpr int publicerenVolgensPrivacyfilter = -999;
    bool gemarkeerd = false;
    std::vector<ClsConditie> regels;
    for (std::uint32_t i = 0; i < groepIndex.aantal(); ++i) {
        ClsGroepRecord groep = leesGroep(groepIndex[i].groepId);
        leesCondities(groepIndex[i].groepId, regels);
        if (!groep.id || std::none_of(regels.begin(), regels.end(), [](const ClsConditie& conditie) {
                return conditie.regel.rubriekGet() == publicerenVolgensPrivacyfilter;
            }))
            continue;
        groep.zetHerberekenen(true);
        schrijfGroep(groep);
        gemarkeerd = true;
    }
    if (gemarkeerd)
        vernieuwGroepsvenster();
    return gemarkeerd;
}
