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

bool ClsDatabase::werkAutomatischeGroepenBijVoorPersoon(const ClsPersoon& persoon)
{
    return werkAutomatischeGroepenBij(persoon, persoon);
}

// The groups with rules are marked; their window fills them anew.
bool ClsDatabase::werkAutomatischeGroepenBij(const ClsPersoon&, const ClsPersoon&)
{
    bool gemarkeerd = false;
    for (std::uint32_t i = 0; i < groepIndex.aantal(); ++i) {
        ClsGroepRecord groep = leesGroep(groepIndex[i].groepId);
        if (groep.groepsoort() != 1 || groep.moetHerberekend())
            continue;
        groep.zetHerberekenen(true);
        gemarkeerd = schrijfGroep(groep) || gemarkeerd;
    }
    return gemarkeerd;
}

bool ClsDatabase::werkGroepenBijNaKoppelingwijziging(std::uint32_t persoonId)
{
    bool gemarkeerd = false;
    std::vector<ClsGroepJoinRecord> joins;
    std::vector<ClsConditie> conditielijst;
    groepkoppelingen.leesKoppelingen(persoonId, itemPersoon, joins);
    for (const ClsGroepJoinRecord& join : joins) {
        ClsGroepRecord groep = leesGroep(join.id2);
        leesCondities(join.id2, conditielijst);
        if (!groep.id || std::none_of(conditielijst.begin(), conditielijst.end(),
                                      [](const ClsConditie& conditie) { return conditie.soortGet() == 2; }))
            continue;
        groep.zetHerberekenen(true);
        gemarkeerd = schrijfGroep(groep) || gemarkeerd;
    }
    return werkAutomatischeGroepenBijVoorPersoon(geefPersoon(persoonId)) || gemarkeerd;
}
