#include "database/boomvensters.h"
#include "database/groepsleden.h"
#include "database/indexfamilie.h"
#include "database/recordbestanden.h"
#include "platform/nsTekst.h"
#include "selection/clsSelectie.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"

bool ClsDatabase::voegGroepToe(ClsGroepRecord& groep)
{
    const clsLock vast(groepen.bestandsmutex);
    const std::uint32_t aantal = groepIndex.aantal();
    groep.id = vrijNummer(itemGroep, aantal ? groepIndex[aantal - 1].groepId + 1 : 1);
    return voegToeMetIngang(groepen, groep, groepIndex, {groep.id, 0}, vergelijkGroepSleutel);
}

ClsGroepRecord ClsDatabase::leesGroep(std::uint32_t id) const
{
    ClsGroepRecord groep;
    leesViaIndex(groepen, groepIndex, {id, 0}, groep);
    return groep;
}

bool ClsDatabase::bestaatGroep(std::uint32_t id) const
{
    return groepIndex.zoekPositie({id, 0}) >= 0;
}

bool ClsDatabase::schrijfGroep(const ClsGroepRecord& groep)
{
    const Schrijfresultaat uitkomst = schrijfViaIndex(groepen, groepIndex, {groep.id, 0}, groep);
    return uitkomst == Schrijfresultaat::geschreven || uitkomst == Schrijfresultaat::onveranderd;
}

bool ClsDatabase::verwijderGroep(std::uint32_t id)
{
    if (!verwijderViaIndex(groepen, groepIndex, ClsGroepIndexRecord{id, 0}))
        return false;
    verwijderCondities(id);
    verwijderGroepsleden(id);
    return true;
}

ClsGroepRecord ClsDatabase::zoekGroepMetNaamId(std::uint32_t naamId) const
{
    for (const ClsGroepRecord& groep : leesGroepen(*this))
        if (groep.naam == naamId)
            return groep;
    return {};
}

std::vector<ClsGroepRecord> ClsDatabase::alleGroepen() const
{
    std::vector<ClsGroepRecord> uit;
    for (const ClsGroepIndexRecord& ingang : groepIndex.leesAlle())
        if (const ClsGroepRecord groep = leesGroep(ingang.groepId); groep.id)
            uit.push_back(groep);
    return uit;
}

// ---- members

bool ClsDatabase::isGroepslid(std::uint32_t persoonId, std::uint32_t groepId) const
{
    return groepkoppelingen.bestaatKoppeling(persoonId, itemPersoon, groepId, itemGroep);
}

void ClsDatabase::leesGroepenVanPersoon(std::uint32_t persoonId, std::vector<ClsGroepRecord>& uit) const
{
    uit.clear();
    if (!magPersoonPubliceren(persoonId))
        return;
    std::vector<ClsGroepJoinRecord> lidmaatschappen;
    groepkoppelingen.leesKoppelingen(persoonId, itemPersoon, lidmaatschappen);
    for (const ClsGroepJoinRecord& lidmaatschap : lidmaatschappen)
        if (const ClsGroepRecord groep = leesGroep(lidmaatschap.id2); groep.id)
            uit.push_back(groep);
    std::sort(uit.begin(), uit.end(), ClsGroepVergelijkRecord(*this));
}

void ClsDatabase::voegGroepkoppelingenToe(const std::vector<ClsGroepJoinRecord>& gegeven)
{
    using Bestand = ClsBestandMetJoinrecords<ClsGroepJoinRecord>;
    std::vector<ClsGroepJoinRecord> nieuw;
    for (const ClsGroepJoinRecord& lid : gegeven)
        if (lid.id1 && lid.soort1 && lid.id2 && lid.soort1 < lid.soort2 && groepkoppelingen.zoek(lid) < 0)
            nieuw.push_back(lid);
    std::sort(nieuw.begin(), nieuw.end(), [](const auto& a, const auto& b) { return Bestand::vergelijk(a, b) < 0; });
    nieuw.erase(std::unique(nieuw.begin(), nieuw.end()), nieuw.end());
    if (!nieuw.empty())
        groepkoppelingen.voegMeerdereToe(nieuw);
}

void ClsDatabase::verwijderGroepsleden(std::uint32_t groepId)
{
    groepkoppelingen.verwijderKoppelingenVan(groepId, itemGroep);
}

// ---- what follows a change

bool ClsDatabase::markeerGroep(ClsGroepRecord groep)
{
    groep.zetHerberekenen(true);
    return schrijfGroep(groep);
}

bool ClsDatabase::werkAutomatischeGroepenBijVoorPersoon(const ClsPersoon& persoon)
{
    return werkAutomatischeGroepenBij(persoon, persoon);
}

bool ClsDatabase::werkAutomatischeGroepenBij(const ClsPersoon& oud, const ClsPersoon& nieuw)
{
    const std::uint32_t persoonId = oud.idGet();
    if (persoonId == 0)
        return false;
    if (bulkdiepte > 0) {
        groepenVerouderd = true;
        return false;
    }
    std::vector<std::pair<ClsGroepJoinRecord, bool>> wissels; // each with whether the person is a member now
    for (const ClsGroepRecord& groep : alleGroepen()) {
        if (groep.groepsoort() != grRegels)
            continue;
        const ClsSelectie selectie(*this, groep.id);
        const bool isLid = isGroepslid(persoonId, groep.id);
        if (!selectie.kanOordelen() || selectie.voldoetPersoon(nieuw) == isLid)
            continue;
        if (selectie.gebruiktRubriek())
            markeerGroep(groep);
        wissels.push_back({{{persoonId, itemPersoon, groep.id, itemGroep}}, isLid});
    }
    if (wissels.empty())
        return false;
    {
        const ClsIndexbestand::Bundel bundel(groepkoppelingen); // one write for all groups
        for (const auto& [lidmaatschap, isLid] : wissels)
            if (isLid)
                groepkoppelingen.Del(lidmaatschap);
            else
                groepkoppelingen.voegToe(lidmaatschap);
    }
    vernieuwGroepsvenster();
    return true;
}

bool vulRegelgroep(ClsDatabase& boom, std::uint32_t groepId)
{
    const ClsSelectie selectie(boom, groepId);
    if (!selectie.kanOordelen() || selectie.gebruiktRubriek())
        return false;
    const Privacystatus::Wacht ongefilterd(pfsNietToepassen);
    std::vector<std::uint32_t> leden;
    for (const ClsPersoon* persoon : boom.personenlijst.allePersonen())
        if (selectie.voldoetPersoon(*persoon))
            leden.push_back(persoon->idGet());
    std::sort(leden.begin(), leden.end());
    return vervangGroepsleden(boom, groepId, leden);
}

bool ClsDatabase::werkGroepenBijNaKoppelingwijziging(std::uint32_t persoonId)
{
    if (bulkdiepte > 0) {
        groepenVerouderd = true;
        return false;
    }
    bool gemarkeerd = false;
    std::vector<ClsGroepRecord> lidVan;
    leesGroepenVanPersoon(persoonId, lidVan);
    for (const ClsGroepRecord& groep : lidVan)
        if (heeftConditie(groep.id, [](const ClsConditie& conditie) { return conditie.soortGet() == csPersoon; }))
            gemarkeerd = markeerGroep(groep) || gemarkeerd;
    return werkAutomatischeGroepenBijVoorPersoon(geefPersoon(persoonId)) || gemarkeerd;
}

bool ClsDatabase::heeftConditie(std::uint32_t groepId, const std::function<bool(const ClsConditie&)>& past) const
{
    std::vector<ClsConditie> lijst;
    leesCondities(groepId, lijst);
    return std::any_of(lijst.begin(), lijst.end(), past);
}

bool ClsDatabase::markeerGroepenWaar(const std::function<bool(const ClsGroepRecord&)>& past)
{
    bool gemarkeerd = false;
    for (const ClsGroepRecord& groep : alleGroepen())
        if (past(groep))
            gemarkeerd = markeerGroep(groep) || gemarkeerd;
    if (gemarkeerd)
        vernieuwGroepsvenster();
    return gemarkeerd;
}

// Groups with a rule on the privacy filter follow its settings, which may have changed since they were filled.
bool ClsDatabase::markeerGroepenVoorHerberekening()
{
    return markeerGroepenWaar([this](const ClsGroepRecord& groep) {
        return heeftConditie(groep.id, [](const ClsConditie& conditie) {
            return conditie.data().rubriekGet() == ClsSelectie::volgensPrivacyfilter;
        });
    });
}

// One link changes the number of generations of everybody above and below it.
bool ClsDatabase::markeerGroepenOpGeneraties()
{
    if (bulkdiepte > 0) {
        groepenVerouderd = true;
        return false;
    }
    return markeerGroepenWaar([this](const ClsGroepRecord& groep) {
        return groep.groepsoort() == grRegels && heeftConditie(groep.id, [](const ClsConditie& conditie) {
                   const std::int32_t rubriek = conditie.data().rubriekGet();
                   return rubriek == ClsSelectie::generatiesVoorgeslacht ||
                          rubriek == ClsSelectie::generatiesNageslacht;
               });
    });
}

bool ClsDatabase::markeerGroepenBijTekstwijziging(const QString& oud, const QString& nieuw)
{
    const auto oordeeltAnders = [&](const ClsConditie& conditie) {
        const ClsConditieData& regel = conditie.data();
        const QString waarde = regel.waardeTekst();
        const auto past = [&](const QString& text) {
            return ClsSelectie::vergelijkTekst(text, waarde, regel.vergelijkingGet(), regel.vlag1Get(),
                                               regel.vlag2Get());
        };
        return !waarde.isEmpty() && past(oud) != past(nieuw);
    };
    return markeerGroepenWaar([&](const ClsGroepRecord& groep) {
        return groep.groepsoort() == grRegels && heeftConditie(groep.id, oordeeltAnders);
    });
}

// ---- for a menu

std::vector<std::pair<QString, std::uint32_t>> ClsDatabase::vulGroepenMenu(std::uint32_t persoonId, bool leden) const
{
    std::vector<std::pair<QString, std::uint32_t>> uit;
    for (const ClsGroepRecord& groep : leesGroepen(*this)) {
        if (groep.groepsoort() != grSamengesteld || (persoonId && isGroepslid(persoonId, groep.id) != leden))
            continue;
        uit.emplace_back(ClsVertaler::vertaal(groepsnamen.leesTekst(groep.naam)), groep.id);
    }
    std::stable_sort(uit.begin(), uit.end(), [](const auto& a, const auto& b) {
        return NsTekst::kleineLetters(a.first) < NsTekst::kleineLetters(b.first);
    });
    return uit;
}
