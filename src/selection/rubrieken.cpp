/*
 * Holds the constant tables of what a selection rule can look at and how it can compare, and turns
 * a stored rule into a readable sentence. A row in the rubric table has a kind, and that kind
 * decides whether a rule about it carries a comparison with a value or a pick from fixed choices.
 * rubriekVan checks a rule against the tables, and regelTekst relies on that check before it looks
 * up the words. Names stand here in Dutch and are translated when a text is built. Nothing here
 * changes after compilation, so pointers and spans into the tables stay valid.
 */
#include "selection/rubrieken.h"
#include "database/records/clsFeitRecord.h"
#include "database/records/clsPersoonRecord.h"
#include "database/records/clsRelatieRecord.h"
#include "dates/clsDatum.h"
#include "dates/clsTijd.h"
#include "selection/clsSelectie.h"
#include "services/clsVertaler.h"
#include "templates/eSjabloon.h"
#include <QStringList>

using namespace Qt::StringLiterals;

namespace
{
using enum Regelrubriek::Soort;
using P = ClsPersoonRecord;
using F = ClsFeitRecord;
using Relatie = const ClsRelatieRecord&;

// The section list of the rule editor follows this order. A section needs at least one row in
// rubrieken, because the editor takes a rubric from the chosen section without testing whether
// there is one.
constexpr Regelwoord secties[] = {{rsPersoon, u"Persoon"},       {rsGeboorte, u"Geboorte"}, {rsRelatie, u"Relatie"},
                                  {rsOverlijden, u"Overlijden"}, {rsFeiten, u"Feiten"},     {rsMateriaal, u"Materiaal"},
                                  {rsOnline, u"Online matches"}};

// Codes must be unique, since zoek stops at the first match. A row has at most one way to reach
// its value: a getter of the person, a function on a relation, or a member of a fact. Facts can be
// narrowed to one kind: "Straat" reads waarde of fsAdres facts, while "Bron feit" leaves feitsoort
// at elkFeit. The {} in date and time rows merely fills the place of lijst. The yes/no functions
// cast to std::uint32_t because a lambda converts only to a function pointer with the same return
// type.
constexpr Regelrubriek rubrieken[] = {
    {ClsSelectie::naam, rsPersoon, u"Naam", tekst},
    {tkSURN, rsPersoon, u"Achternaam", tekst, kbAchternaam, &P::achternaamGet},
    {tkNAMEPREF, rsPersoon, u"Tussenvoegsel", tekst, kbTussenvoegsel, &P::geefTussenvoegselId},
    {tkNAMEFIRS, rsPersoon, u"Voornamen", tekst, kbVoornaam, &P::voornaamGet},
    {tkNAMENICK, rsPersoon, u"Roepnaam", tekst, kbVoornaam, &P::roepnaamGet},
    {tkCODE, rsPersoon, u"Code", tekst, kbCode, &P::geefCodeId},
    {tkSEX, rsPersoon, u"Geslacht", geslacht},
    {tkNOTE, rsPersoon, u"Notitie", tekst, kbNotitie, &P::geefNotitieId1},
    {ClsSelectie::generatiesVoorgeslacht, rsPersoon, u"Aantal generaties voorgeslacht", getal},
    {ClsSelectie::generatiesNageslacht, rsPersoon, u"Aantal generaties nageslacht", getal},
    {ClsSelectie::volgensPrivacyfilter, rsPersoon, u"Publiceren volgens privacyfilter", jaNee},

    {tkBIRTPLAC, rsGeboorte, u"Plaats geboorte", tekst, kbPlaats, &P::geboorteplaatsGet},
    {tkBIRTDATE, rsGeboorte, u"Datum geboorte", datum, {}, &P::geboortedatumGet},
    {tkBIRTTIME, rsGeboorte, u"Tijdstip geboorte", tijd, {}, &P::geboortetijdGet},
    {tkBAPTPLAC, rsGeboorte, u"Plaats doop", tekst, kbPlaats, &P::doopplaatsGet},
    {tkBAPTDATE, rsGeboorte, u"Datum doop", datum, {}, &P::doopdatumGet},

    {tkRELAPLAC, rsRelatie, u"Plaats relatie", tekst, kbPlaats, nullptr, [](Relatie r) { return r.burgerlijkPlaats; }},
    {tkRELASTAR, rsRelatie, u"Datum begin relatie", datum, {}, nullptr, [](Relatie r) { return r.burgerlijkDatum; }},
    {tkRELATYPE, rsRelatie, u"Soort relatie", relatievorm, {}, nullptr, [](Relatie r) { return r.typeGet(); }},
    {tkRELASOUR, rsRelatie, u"Bron relatie", tekst, kbBron, nullptr, [](Relatie r) { return r.burgerlijkBron; }},
    {tkRELANOTE, rsRelatie, u"Notitie", tekst, kbNotitie, nullptr, [](Relatie r) { return r.notitie; }},
    {tkDIV,
     rsRelatie,
     u"Relatie beëindigd",
     jaNee,
     {},
     nullptr,
     [](Relatie r) { return std::uint32_t(r.heeftScheiding()); }},
    {tkDIVDATE, rsRelatie, u"Datum einde relatie", datum, {}, nullptr, [](Relatie r) { return r.scheidingDatum; }},
    {tkDIVPLAC, rsRelatie, u"Plaats einde relatie", tekst, kbPlaats, nullptr,
     [](Relatie r) { return r.scheidingPlaats; }},
    {tkDIVREAS, rsRelatie, u"Reden einde relatie", tekst, kbRedenScheiding, nullptr,
     [](Relatie r) { return r.scheidingReden; }},
    {tkDIVSOUR, rsRelatie, u"Bron einde relatie", tekst, kbBron, nullptr, [](Relatie r) { return r.scheidingBron; }},
    {tkDIVSPOK,
     rsRelatie,
     u"Einde relatie uitgesproken",
     jaNee,
     {},
     nullptr,
     [](Relatie r) { return std::uint32_t(r.scheidingstypeGet() == stUitgesproken); }},
    {tkDIVREG,
     rsRelatie,
     u"Einde relatie geregistreerd",
     jaNee,
     {},
     nullptr,
     [](Relatie r) { return std::uint32_t(r.scheidingstypeGet() == stIngeschreven); }},

    {tkDEATPLAC, rsOverlijden, u"Plaats overlijden", tekst, kbPlaats, &P::overlijdensplaatsGet},
    {tkDEATDATE, rsOverlijden, u"Datum overlijden", datum, {}, &P::overlijdensdatumGet},
    {tkBURIPLAC, rsOverlijden, u"Plaats begrafenis", tekst, kbPlaats, &P::begrafenisplaatsGet},
    {tkBURIDATE, rsOverlijden, u"Datum begrafenis", datum, {}, &P::begrafenisdatumGet},

    {tkFACTOCCU, rsFeiten, u"Beroep", tekst, kbBeroep, nullptr, nullptr, &F::beroep, fsBeroep},
    {tkFACTSTRE, rsFeiten, u"Straat", tekst, kbStraat, nullptr, nullptr, &F::waarde, fsAdres},
    {tkFACTZIP, rsFeiten, u"Postcode", tekst},
    {tkFACTCITY, rsFeiten, u"Woonplaats", tekst, kbPlaats, nullptr, nullptr, &F::plaats, fsAdres},
    {tkFACTCOUN, rsFeiten, u"Land", tekst, kbLand, nullptr, nullptr, &F::land, fsAdres},
    {tkFACTRELI, rsFeiten, u"Religie", tekst, kbReligie, nullptr, nullptr, &F::religie, fsReligie},
    {tkFACTTITL, rsFeiten, u"Titel", tekst, kbTitel, nullptr, nullptr, &F::waarde, fsTitel},
    {tkFACTPROM, rsFeiten, u"Onderscheiding", tekst, kbOnderscheiding, nullptr, nullptr, &F::waarde, fsOnderscheiding},
    {tkFACTPRED, rsFeiten, u"Predikaat", tekst, kbPredikaat, nullptr, nullptr, &F::waarde, fsPredikaat},
    {tkFACTMENT, rsFeiten, u"Vermeld", tekst, kbVermeld, nullptr, nullptr, &F::waarde, fsVermelding},
    {tkFACTEDUC, rsFeiten, u"Opleiding", tekst, kbOpleiding, nullptr, nullptr, &F::waarde, fsOpleiding},
    {tkFACTSOCF, rsFeiten, u"Functie", tekst, kbFunctie, nullptr, nullptr, &F::waarde, fsFunctie},
    {tkFACTESTA, rsFeiten, u"Heerlijkheid", tekst, kbHeerlijkheid, nullptr, nullptr, &F::waarde, fsHeerlijkheid},
    {tkFACTCAT, rsFeiten, u"Categorie", tekst, kbCategorie, nullptr, nullptr, &F::waarde, fsOverig},
    {tkFACTSOUR, rsFeiten, u"Bron feit", tekst, kbBron, nullptr, nullptr, &F::bron},
    {tkFACTNOTE, rsFeiten, u"Notitie feit", tekst, kbNotitie, nullptr, nullptr, &F::notitie},
    {tkFACTAMOU, rsFeiten, u"Aantal feiten", getal},

    {tkFILENAME, rsMateriaal, u"Bestandsnaam", tekst},
    {tkMHSMRT, rsOnline, u"Smart", getal},
    {tkMHRCRD, rsOnline, u"Record", getal},
};

// Shared by the tables below, so that these comparisons have the same code and wording for texts,
// dates and numbers.
constexpr Regelwoord gelijk{ClsSelectie::isGelijkAan, u"is gelijk aan"}, leeg{ClsSelectie::isLeeg, u"is leeg"},
    nietLeeg{ClsSelectie::isNietLeeg, u"is niet leeg"};
// The first entry matters: the editor falls back on it when the comparison chosen before is not in
// the new list. For texts that is "begint met".
constexpr Regelwoord voorTeksten[] = {
    {ClsSelectie::begintMet, u"begint met"}, gelijk, {ClsSelectie::bevatReeks, u"bevat reeks"}, leeg, nietLeeg};
// Leaving a text rubric with "begint met" for a date therefore gives "is gelijk aan", while "is
// leeg" stays as it was.
constexpr Regelwoord voorDatums[] = {gelijk, {ClsSelectie::voor, u"voor"}, {ClsSelectie::na, u"na"}, leeg, nietLeeg};
// Serves times as well as numbers; neither has an earlier or later.
constexpr Regelwoord voorGetallen[] = {gelijk, leeg, nietLeeg};

// The codes equal what the yes/no functions in rubrieken return: std::uint32_t(true) is 1 and
// std::uint32_t(false) is 0.
constexpr Regelwoord jaOfNee[] = {{1, u"ja"}, {0, u"nee"}};
// For choices the code is itself the value that a rule stores in waarde, not a comparison.
constexpr Regelwoord geslachten[] = {{gsMan, u"Man"}, {gsVrouw, u"Vrouw"}, {gsOnbekend, u"M/V"}};
constexpr Regelwoord relatievormen[] = {
    {rvHuwelijk, u"Huwelijk"},        {rvGeregistreerdPartnerschap, u"Geregistreerd partnerschap"},
    {rvSamenleven, u"Samenleven"},    {rvOverig, u"Relatie"},
    {rvGeenRelatie, u"Geen relatie"}, {rvOnbekend, u"Onbekende relatievorm"}};

// Works on arrays and on spans, also empty ones: tabel[0] stands inside decltype and is not
// evaluated. The answer points into the underlying table, so it outlives a temporary span passed
// as tabel. Null when no row has the code.
template <class Tabel> auto zoek(const Tabel& tabel, int code) -> decltype(&tabel[0])
{
    for (const auto& rij : tabel)
        if (rij.code == code)
            return &rij;
    return nullptr;
}

// Expects a rule that compares with a value; choices are worded by regelTekst. What is no date,
// time or number is taken as text and put in quotes, with the options behind it: Jansen with both
// flags gives "Jansen" (hoofdlettergevoelig, hele woorden) before translation.
QString waardeAlsTekst(const Regelrubriek& rubriek, const ClsConditieData& regel)
{
    if (rubriek.soort == datum)
        return ClsDatum(regel.waarde).datumNaarTekst(dtmCijfers);
    if (rubriek.soort == tijd)
        return ClsTijd(regel.waarde).tijdNaarTekst(tfMinuten);
    if (rubriek.soort == getal)
        return QString::number(regel.waarde);
    // Stays empty when neither flag is set, and then the brackets are left out too.
    QStringList opties;
    if (regel.vlag1Get())
        opties << vertaald(u"Hoofdlettergevoelig").toLower();
    if (regel.vlag2Get())
        opties << vertaald(u"Hele woorden").toLower();
    return u'"' + regel.waardeTekst() + u'"' + (opties.isEmpty() ? QString() : u" ("_s + opties.join(u", "_s) + u')');
}
} // namespace

// Together with keuzes this splits the kinds in two: for each Soort exactly one of both answers a
// filled list. A new kind has to be added to one of them, or rubriekVan will reject all rules
// about it.
std::span<const Regelwoord> Regelrubriek::vergelijkingen() const
{
    if (soort == tekst)
        return voorTeksten;
    if (soort == datum)
        return voorDatums;
    if (soort == tijd || soort == getal)
        return voorGetallen;
    return {};
}

// Empty for the kinds that compare. The editor uses this emptiness to tell whether it must show a
// list of choices or a field for a value.
std::span<const Regelwoord> Regelrubriek::keuzes() const
{
    if (soort == jaNee)
        return jaOfNee;
    if (soort == geslacht)
        return geslachten;
    if (soort == relatievorm)
        return relatievormen;
    return {};
}

std::span<const Regelwoord> regelsecties()
{
    return secties;
}

std::span<const Regelrubriek> regelrubrieken()
{
    return rubrieken;
}

// Ignores the stored section, so a rule with a known rubric but another section still passes.
const Regelrubriek* rubriekVan(const ClsConditieData& regel)
{
    const Regelrubriek* const rubriek = zoek(rubrieken, regel.rubriekGet());
    if (!rubriek)
        return nullptr;
    // Without a comparison the value has to be one of the choices; with one, the comparison has to
    // suit the kind. Geslacht with gsMan and no comparison passes, a date with "begint met"
    // doesn't, and neither does a text without a comparison, as its list of choices is empty.
    const bool bekend = regel.vergelijkingGet() == ClsSelectie::geenVergelijking
                            ? zoek(rubriek->keuzes(), int(regel.waarde))
                            : zoek(rubriek->vergelijkingen(), regel.vergelijkingGet());
    return bekend ? rubriek : nullptr;
}

// Must remain a rule that rubriekVan accepts: the editor falls back on it for unknown rules and
// then uses the rubric without testing for null. It does so now because naam is a text rubric and
// begintMet is among voorTeksten.
ClsConditieData standaardZoekregel()
{
    ClsConditieData regel;
    regel.sectie = std::uint32_t(rsPersoon);
    regel.rubriek = std::uint32_t(ClsSelectie::naam);
    regel.vergelijking = ClsSelectie::begintMet;
    return regel;
}

// Looks at the comparison alone and knows nothing of choices, so callers have to deal with those
// first.
bool heeftWaarde(int vergelijking)
{
    return vergelijking != ClsSelectie::isLeeg && vergelijking != ClsSelectie::isNietLeeg;
}

// Gives "Geslacht: Man" for a choice, "Achternaam begint met "Jansen"" for a comparison with a
// value, and "Datum geboorte is leeg" for one without, each before translation.
QString regelTekst(const ClsConditieData& regel)
{
    const Regelrubriek* const rubriek = rubriekVan(regel);
    if (!rubriek)
        return vertaald(u"Onbekend");
    QString text = vertaald(rubriek->naam);
    // The suffix turns this one into "Notitie relatie".
    if (rubriek->code == tkRELANOTE) // the person's own note has the same name
        text += u' ' + vertaald(u"Relatie").toLower();
    // The result of zoek is used without a test, here and below, because rubriekVan has already
    // found the same code in the same list.
    if (regel.vergelijkingGet() == ClsSelectie::geenVergelijking)
        return text + u": "_s + vertaald(zoek(rubriek->keuzes(), int(regel.waarde))->naam);
    text += u' ' + vertaald(zoek(rubriek->vergelijkingen(), regel.vergelijkingGet())->naam);
    return heeftWaarde(regel.vergelijkingGet()) ? text + u' ' + waardeAlsTekst(*rubriek, regel) : text;
}

// The kind of the condition decides which part of the record is read: the composition for a
// person, the data for a rule. Other kinds are not interpreted.
QString groepDefinitieTekst(const ClsConditieRecord<char16_t>& conditie)
{
    if (conditie.soortGet() == csPersoon)
        return conditie.samenstelling.omschrijving();
    return conditie.soortGet() == csRegel ? regelTekst(conditie.data()) : vertaald(u"Onbekend");
}
