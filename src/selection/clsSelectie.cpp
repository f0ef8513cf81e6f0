#include "selection/clsSelectie.h"
#include "database/recordbestanden.h"
#include "dates/clsDatum.h"
#include "platform/nsTekst.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "templates/eSjabloon.h"

namespace
{
enum class Soort { tekst, bestandsnaam, datum, getal, relatievorm, jaNee };

// What the rules know: a field of the person, or one of each of his relations. A text has the list it stands in.
const struct Rubriek {
    int code;
    Soort soort;
    eKwistelbestand lijst = kbPlaats;
    std::uint32_t (ClsPersoonRecord::*persoon)() const = nullptr;
    std::uint32_t (*relatie)(const ClsRelatieRecord&) = nullptr;
} rubrieken[] = {
    {ClsSelectie::volgensPrivacyfilter, Soort::jaNee},
    {ClsSelectie::generatiesVoorgeslacht, Soort::getal},
    {ClsSelectie::generatiesNageslacht, Soort::getal},
    {tkFILENAME, Soort::bestandsnaam},

    {tkCODE, Soort::tekst, kbCode, &ClsPersoonRecord::geefCodeId},
    {tkSURN, Soort::tekst, kbAchternaam, &ClsPersoonRecord::achternaamGet},
    {tkNAMEPREF, Soort::tekst, kbTussenvoegsel, &ClsPersoonRecord::geefTussenvoegselId},
    {tkNAMEFIRS, Soort::tekst, kbVoornaam, &ClsPersoonRecord::voornaamGet},
    {tkNAMENICK, Soort::tekst, kbVoornaam, &ClsPersoonRecord::roepnaamGet},
    {tkNOTE, Soort::tekst, kbNotitie, &ClsPersoonRecord::geefNotitieId1},
    {tkBIRTDATE, Soort::datum, kbPlaats, &ClsPersoonRecord::geboortedatumGet},
    {tkBIRTPLAC, Soort::tekst, kbPlaats, &ClsPersoonRecord::geboorteplaatsGet},
    {tkBIRTTIME, Soort::getal, kbPlaats, &ClsPersoonRecord::geboortetijdGet},
    {tkBAPTDATE, Soort::datum, kbPlaats, &ClsPersoonRecord::doopdatumGet},
    {tkBAPTPLAC, Soort::tekst, kbPlaats, &ClsPersoonRecord::doopplaatsGet},
    {tkDEATDATE, Soort::datum, kbPlaats, &ClsPersoonRecord::overlijdensdatumGet},
    {tkDEATPLAC, Soort::tekst, kbPlaats, &ClsPersoonRecord::overlijdensplaatsGet},
    {tkBURIDATE, Soort::datum, kbPlaats, &ClsPersoonRecord::begrafenisdatumGet},
    {tkBURIPLAC, Soort::tekst, kbPlaats, &ClsPersoonRecord::begrafenisplaatsGet},

    {tkRELANOTE, Soort::tekst, kbNotitie, nullptr, [](const ClsRelatieRecord& r) { return r.notitie; }},
    {tkRELASTAR, Soort::datum, kbPlaats, nullptr, [](const ClsRelatieRecord& r) { return r.burgerlijkDatum; }},
    {tkRELAPLAC, Soort::tekst, kbPlaats, nullptr, [](const ClsRelatieRecord& r) { return r.burgerlijkPlaats; }},
    {tkRELATYPE, Soort::relatievorm, kbPlaats, nullptr, [](const ClsRelatieRecord& r) { return r.typeGet(); }},
    {tkRELASOUR, Soort::tekst, kbBron, nullptr, [](const ClsRelatieRecord& r) { return r.burgerlijkBron; }},
    {tkDIV, Soort::jaNee, kbPlaats, nullptr,
     [](const ClsRelatieRecord& r) {
         return std::uint32_t(r.scheidingstypeGet() || r.scheidingDatum || r.scheidingPlaats || r.scheidingReden ||
                              r.scheidingBron);
     }},
    {tkDIVREAS, Soort::tekst, kbRedenScheiding, nullptr, [](const ClsRelatieRecord& r) { return r.scheidingReden; }},
    {tkDIVSOUR, Soort::tekst, kbBron, nullptr, [](const ClsRelatieRecord& r) { return r.scheidingBron; }},
    {tkDIVSPOK, Soort::jaNee, kbPlaats, nullptr,
     [](const ClsRelatieRecord& r) { return std::uint32_t(r.scheidingstypeGet() == 1); }},
    {tkDIVREG, Soort::jaNee, kbPlaats, nullptr,
     [](const ClsRelatieRecord& r) { return std::uint32_t(r.scheidingstypeGet() == 2); }},
    {tkDIVDATE, Soort::datum, kbPlaats, nullptr, [](const ClsRelatieRecord& r) { return r.scheidingDatum; }},
    {tkDIVPLAC, Soort::tekst, kbPlaats, nullptr, [](const ClsRelatieRecord& r) { return r.scheidingPlaats; }},
};

const Rubriek* zoekRubriek(const ClsConditieData& regel)
{
    const auto gevonden = std::find_if(std::begin(rubrieken), std::end(rubrieken),
                                       [&](const Rubriek& rubriek) { return rubriek.code == regel.rubriekGet(); });
    return gevonden == std::end(rubrieken) ? nullptr : gevonden;
}

bool isTeBeoordelen(const ClsConditieData& regel)
{
    const Rubriek* const rubriek = zoekRubriek(regel);
    if (!rubriek)
        return false;
    const bool isKeuze = rubriek->soort == Soort::jaNee || rubriek->soort == Soort::relatievorm;
    const bool isTekst = rubriek->soort == Soort::tekst || rubriek->soort == Soort::bestandsnaam;
    switch (regel.vergelijkingGet()) {
    case ClsSelectie::geenVergelijking:
        return isKeuze && regel.waarde <= (rubriek->soort == Soort::jaNee ? 1u : unsigned(rvOnbekend));
    case ClsSelectie::isGelijkAan:
    case ClsSelectie::isLeeg:
    case ClsSelectie::isNietLeeg:
        return !isKeuze;
    case ClsSelectie::begintMet:
    case ClsSelectie::bevatReeks:
        return isTekst;
    default:
        return false;
    }
}

// The numbers that the rule looks at: one, or one for each relation of the person.
std::vector<std::uint32_t> waarden(const Rubriek& rubriek, const ClsConditieData& regel, const ClsPersoon& persoon)
{
    const std::uint32_t id = persoon.idGet();
    if (rubriek.persoon)
        return {(persoon.*rubriek.persoon)()};
    if (rubriek.relatie) {
        std::vector<std::uint32_t> uit;
        for (const ClsKoppelingRecord& koppeling : Database->koppelingenVan(id)) {
            if (koppeling.type != ktPartner)
                continue;
            ClsRelatieRecord relatie;
            Database->leesRelatie(koppeling.relatieId, koppeling.id1, koppeling.id2, relatie, true);
            uit.push_back(rubriek.relatie(relatie));
        }
        return uit;
    }
    if (rubriek.code == ClsSelectie::volgensPrivacyfilter) {
        const Privacystatus::Wacht wacht(pfsToepassen);
        return {Database->magPersoonPubliceren(id)};
    }
    std::uint32_t aantal = 0;
    const std::uint32_t genoeg = std::min(regel.waarde, 9998u) + 1;
    if (rubriek.code == ClsSelectie::generatiesVoorgeslacht)
        Database->telGeneratiesVoorouders(id, genoeg, aantal);
    else
        Database->telGeneratiesNakomelingen(id, genoeg, aantal);
    return {aantal};
}

QStringList teksten(const Rubriek& rubriek, const ClsConditieData& regel, const ClsPersoon& persoon)
{
    QStringList uit;
    if (rubriek.soort == Soort::bestandsnaam) {
        std::vector<ClsMateriaalHoofdvenster> lijst;
        Database->leesMateriaal(persoon.idGet(), itemPersoon, lijst);
        for (const ClsMateriaalHoofdvenster& item : lijst)
            uit << NsBestand::bestandsnaamUitPad(Database->materiaalteksten.leesTekst(item.pad));
        return uit;
    }
    const ClsTekstlijst& lijst = Database->tekstlijst(rubriek.lijst);
    for (const std::uint32_t id : waarden(rubriek, regel, persoon))
        uit << lijst.leesTekst(id);
    return uit;
}

// A date of which the rule names only the year or the month is every date in it.
bool valtIn(ClsDatum datum, ClsDatum gevraagd)
{
    return datum.jaartal() == gevraagd.jaartal() && datum.isVoorChristus() == gevraagd.isVoorChristus() &&
           datum.nauwkeurigheid() == gevraagd.nauwkeurigheid() &&
           (!gevraagd.maandOfNul() || datum.maandOfNul() == gevraagd.maandOfNul()) &&
           (!gevraagd.dagOfNul() || datum.dagOfNul() == gevraagd.dagOfNul());
}

// Of several values one is enough; empty, or "no", is what none of them contradicts.
bool voldoet(const ClsConditieData& regel, const ClsPersoon& persoon)
{
    const Rubriek& rubriek = *zoekRubriek(regel);
    const int vergelijking = regel.vergelijkingGet();
    const auto een = [](const auto& lijst, auto&& past) { return std::any_of(lijst.begin(), lijst.end(), past); };

    if (rubriek.soort == Soort::tekst || rubriek.soort == Soort::bestandsnaam) {
        const QStringList lijst = teksten(rubriek, regel, persoon);
        if (vergelijking == ClsSelectie::isLeeg)
            return !een(lijst, [](const QString& text) { return !text.isEmpty(); });
        return een(lijst, [&, gevraagd = regel.waardeTekst()](const QString& text) {
            return ClsSelectie::vergelijkTekst(text, gevraagd, vergelijking, regel.vlag1Get(), regel.vlag2Get());
        });
    }

    const std::vector<std::uint32_t> lijst = waarden(rubriek, regel, persoon);
    const bool isGevuld = een(lijst, [](std::uint32_t waarde) { return waarde != 0; });
    if (rubriek.soort == Soort::jaNee)
        return isGevuld == (regel.waarde != 0);
    if (vergelijking == ClsSelectie::isLeeg || vergelijking == ClsSelectie::isNietLeeg)
        return isGevuld == (vergelijking == ClsSelectie::isNietLeeg);
    return een(lijst, [&](std::uint32_t waarde) {
        return waarde == regel.waarde || (rubriek.soort == Soort::datum && waarde && valtIn(waarde, regel.waarde));
    });
}
} // namespace

ClsSelectie::ClsSelectie(std::uint32_t groepId)
{
    std::vector<ClsConditie> gelezen;
    Database->leesCondities(groepId, gelezen);
    *this = ClsSelectie(std::move(gelezen));
}

ClsSelectie::ClsSelectie(std::vector<ClsConditie> condities) : regels(std::move(condities))
{
    std::erase_if(regels, [](const ClsConditie& conditie) { return conditie.soortGet() != 1; });
}

bool ClsSelectie::kanOordelen() const
{
    return !regels.empty() && std::all_of(regels.begin(), regels.end(),
                                          [](const ClsConditie& conditie) { return isTeBeoordelen(conditie.data()); });
}

bool ClsSelectie::voldoetPersoon(const ClsPersoon& persoon) const
{
    return std::all_of(regels.begin(), regels.end(), [&](const ClsConditie& conditie) {
        return isTeBeoordelen(conditie.data()) && voldoet(conditie.data(), persoon);
    });
}

bool ClsSelectie::gebruiktRubriek() const
{
    static constexpr int reikenVerder[] = {generatiesVoorgeslacht,
                                           generatiesNageslacht,
                                           tkRELANOTE,
                                           tkRELASTAR,
                                           tkRELAPLAC,
                                           tkRELATYPE,
                                           tkRELASOUR,
                                           tkDIV,
                                           tkDIVREAS,
                                           tkDIVSOUR,
                                           tkDIVSPOK,
                                           tkDIVREG,
                                           tkDIVDATE,
                                           tkDIVPLAC};
    return std::any_of(regels.begin(), regels.end(), [](const ClsConditie& conditie) {
        return std::find(std::begin(reikenVerder), std::end(reikenVerder), conditie.data().rubriekGet()) !=
               std::end(reikenVerder);
    });
}

bool ClsSelectie::vergelijkTekst(const QString& text, const QString& regeltekst, int vergelijking,
                                 bool hoofdlettergevoelig, bool heleWoorden)
{
    const QString in = hoofdlettergevoelig ? text : NsTekst::kleineLetters(text);
    const QString reeks = hoofdlettergevoelig ? regeltekst : NsTekst::kleineLetters(regeltekst);
    const auto isGrens = [&](qsizetype plaats) {
        return !heleWoorden || plaats == 0 || plaats >= in.size() || !in[plaats - 1].isLetterOrNumber() ||
               !in[plaats].isLetterOrNumber();
    };
    switch (vergelijking) {
    case isLeeg:
        return text.isEmpty();
    case isNietLeeg:
        return !text.isEmpty();
    case isGelijkAan:
        return in == reeks;
    case begintMet:
        return in.startsWith(reeks) && isGrens(reeks.size());
    case bevatReeks:
        for (qsizetype plaats = in.indexOf(reeks); plaats >= 0; plaats = in.indexOf(reeks, plaats + 1))
            if (isGrens(plaats) && isGrens(plaats + reeks.size()))
                return true;
        return false;
    default:
        return false;
    }
}
