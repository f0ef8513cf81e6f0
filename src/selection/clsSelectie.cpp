/*
 * Decides whether persons satisfy a list of rules, and gathers the persons whom person conditions
 * bring in. The constructors divide the conditions over two lists, and each rule looks up its
 * field once, which may give null. A rule then follows one of two paths: texts are judged part by
 * part, other values are fetched from the person, his relations, his facts or a calculation and
 * compared as numbers or dates. The searches run this over everybody with the privacy filter off.
 * Verdicts on texts are remembered in the rule, so even const calls change it.
 */
#include "selection/clsSelectie.h"
#include "database/recordbestanden.h"
#include "dates/nsDatum.h"
#include "platform/nsTekst.h"
#include "selection/rubrieken.h"
#include "selection/samenstelling.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "services/voortgang.h"
#include "services/zoeknaam.h"
#include "templates/eSjabloon.h"
#include <bit>

namespace
{
using Soort = Regelrubriek::Soort;

// The functions that look at the values of a person stop at the first for which `past` is true, and answer whether
// there was one.

template <class Past> bool eenFeit(const ClsDatabase& boom, std::uint32_t persoonId, Past past)
{
    std::vector<ClsFeitJoinRecord> koppelingen;
    boom.feitkoppelingen.leesKoppelingen(persoonId, itemPersoon, koppelingen);
    return std::any_of(koppelingen.begin(), koppelingen.end(), [&](const ClsFeitJoinRecord& koppeling) {
        return past(boom.feitenlijst.geefKopie(koppeling.id2));
    });
}

template <class Past> bool eenRelatie(const ClsDatabase& boom, std::uint32_t persoonId, Past past)
{
    for (const ClsKoppelingRecord& koppeling : boom.koppelingenVan(persoonId)) {
        // A relation counts only where the link says that the person is a partner in it; links of
        // other types are passed over.
        if (koppeling.type != ktPartner)
            continue;
        ClsRelatieRecord relatie;
        boom.leesRelatie(koppeling.relatieId, koppeling.id1, koppeling.id2, relatie, true);
        if (past(relatie))
            return true;
    }
    return false;
}

std::uint32_t berekendeWaarde(const ClsDatabase& boom, const ClsConditieData& regel, const ClsPersoon& persoon)
{
    // The rule asks for an exact number, so a count need not go beyond one more: for 3 generations
    // the limit is 4, enough to tell 3 from more. Capping before adding 1 keeps the largest 32-bit
    // value from wrapping round to 0.
    constexpr std::uint32_t meesteGeneraties = 9998;
    const std::uint32_t id = persoon.idGet(), genoeg = std::min(regel.waarde, meesteGeneraties) + 1;
    std::uint32_t aantal = 0;
    switch (regel.rubriekGet()) {
    case tkSEX:
        // Any stored number above gsOnbekend is judged as gsOnbekend.
        return std::min<std::uint32_t>(persoon.geslachtGet(), gsOnbekend);
    case tkFACTAMOU:
        return std::uint32_t(boom.feitkoppelingen.telKoppelingen(id, itemPersoon));
    case tkMHSMRT:
        return std::uint32_t(boom.leesMatchRecord(id, dienstMyHeritage).aantalSmartMatches());
    case tkMHRCRD:
        return std::uint32_t(boom.leesMatchRecord(id, dienstMyHeritage).aantalRecordMatches());
    case ClsSelectie::generatiesVoorgeslacht:
        boom.telGeneratiesVoorouders(id, genoeg, aantal);
        return aantal;
    case ClsSelectie::generatiesNageslacht:
        boom.telGeneratiesNakomelingen(id, genoeg, aantal);
        return aantal;
    default:
        // The searches switch the filter off, but this rule asks about the filter itself, so it is
        // on for this one question. The answer becomes 1 or 0.
        const Privacystatus::Wacht wacht(pfsToepassen);
        return boom.magPersoonPubliceren(id);
    }
}

// Numbers, dates and text ids: one, or one for each relation or fact.
template <class Past>
bool eenWaarde(const ClsDatabase& boom, const Regelrubriek& rubriek, const ClsConditieData& regel,
               const ClsPersoon& persoon, Past past)
{
    // The first source that the field has filled in is used; a field without any of the three is
    // calculated. The value is always handed on as a bare number, whose meaning `past` has to
    // know.
    if (rubriek.persoon)
        return past((persoon.*rubriek.persoon)());
    if (rubriek.relatie)
        return eenRelatie(boom, persoon.idGet(),
                          [&](const ClsRelatieRecord& relatie) { return past(rubriek.relatie(relatie)); });
    if (rubriek.feit)
        return eenFeit(boom, persoon.idGet(), [&](const ClsFeitRecord& feit) {
            return (rubriek.feitsoort == Regelrubriek::elkFeit || feit.soort == rubriek.feitsoort) &&
                   past(feit.*rubriek.feit);
        });
    return past(berekendeWaarde(boom, regel, persoon));
}

// A date of which the rule names only the year or the month is every date in it.
bool valtIn(ClsDatum datum, ClsDatum gevraagd)
{
    // The year and the era must agree; month and day only where the rule names them. So 12 May
    // 1900 lies in 1900, but 1900 does not lie in May 1900, because its month is 0.
    return datum.jaartal() == gevraagd.jaartal() && datum.isVoorChristus() == gevraagd.isVoorChristus() &&
           (!gevraagd.maandOfNul() || datum.maandOfNul() == gevraagd.maandOfNul()) &&
           (!gevraagd.dagOfNul() || datum.dagOfNul() == gevraagd.dagOfNul());
}

bool vergelijkDatum(ClsDatum datum, ClsDatum gevraagd, int vergelijking)
{
    // Equal means the same date, or one inside the period asked for with the same precision. An
    // empty date can only equal another empty one.
    if (vergelijking == ClsSelectie::isGelijkAan)
        return datum == gevraagd ||
               (!datum.isLeeg() && valtIn(datum, gevraagd) && datum.nauwkeurigheid() == gevraagd.nauwkeurigheid());
    if (datum.jaartal() == 0)
        return false;
    // The sign gives the order, after which the containment test drops dates too vague to be
    // called earlier or later. A date marked dnVoor or dnNa carries its own direction, so there
    // the sign is enough.
    const int orde = NsDatum::vergelijkDatums(datum.waarde(), gevraagd.waarde());
    if (vergelijking == ClsSelectie::voor) // 1900 is not before May 1900
        return orde < 0 && (datum.nauwkeurigheid() == dnVoor || !valtIn(gevraagd, datum));
    return orde > 0 && (datum.nauwkeurigheid() == dnNa || !valtIn(datum, gevraagd)); // May 1900 is not after 1900
}
} // namespace

// Of several values one is enough; empty, or "no", is what none of them contradicts.
bool ClsSelectie::Regel::voldoet(const ClsDatabase& boom, const ClsPersoon& persoon) const
{
    const int vergelijking = data.vergelijkingGet();
    // For isLeeg the text test answers whether something is filled in, so its answer is turned
    // round here; for other comparisons it stands.
    if (rubriek->soort == Soort::tekst)
        return heeftTekst(boom, persoon) != (vergelijking == isLeeg);
    if (rubriek->soort == Soort::jaNee || !heeftWaarde(vergelijking)) {
        // Only asks whether some value is not 0, and compares that with what is wanted. For "no",
        // values 0 and 0 pass, while 0 and 1 fail. Testing each value for 0 instead would let the
        // second case through.
        const bool gevraagd = rubriek->soort == Soort::jaNee ? data.waarde != 0 : vergelijking == isNietLeeg;
        return eenWaarde(boom, *rubriek, data, persoon, [](std::uint32_t waarde) { return waarde != 0; }) == gevraagd;
    }
    return eenWaarde(boom, *rubriek, data, persoon, [&](std::uint32_t waarde) {
        return rubriek->soort == Soort::datum ? vergelijkDatum(waarde, data.waarde, vergelijking)
                                              : waarde == data.waarde;
    });
}

// A name may be typed as the program shows it, as in "Jan van den Berg" or "Berg, Jan van den", and without its
// accents.
ClsSelectie::Regel::Regel(const ClsConditieData& regel) : data(regel), rubriek(rubriekVan(regel))
{
    const bool isNaam = rubriek && rubriek->code == naam;
    const QString waarde =
        isNaam && !data.vlag1Get() ? Zoeknaam::zonderAccenten(data.waardeTekst()) : data.waardeTekst();
    // With isGelijkAan the name stays in one piece, since its words must then stand together and
    // in order.
    if (isNaam && data.vergelijkingGet() != isGelijkAan)
        delen = Zoeknaam::woorden(waarde);
    // There must be at least one part: heeftTekst reads the first, and with none a count of 0
    // satisfied parts would equal the size and let everybody through.
    if (delen.isEmpty())
        delen = {waarde};
}

// A bit for each part of the value that this text satisfies.
std::uint64_t ClsSelectie::Regel::oordeel(const QString& text) const
{
    // Judged as its opposite, because `voldoet` turns the answer round.
    const int vergelijking = data.vergelijkingGet() == isLeeg ? int(isNietLeeg) : data.vergelijkingGet();
    const bool isNaam = rubriek->code == naam;
    const QString in = isNaam && !data.vlag1Get() ? Zoeknaam::zonderAccenten(text) : text;
    // A part may begin any word of a name: "Mar" finds the first names "Anna Maria". Other texts
    // are tested from their very start.
    const QStringList woorden = isNaam && vergelijking == begintMet ? Zoeknaam::woorden(in) : QStringList(in);
    std::uint64_t uit = 0;
    // Bit i belongs to part i. With the parts "jan" and "berg", the surname "Berg" gives 2 when
    // capitals do not count.
    for (qsizetype i = 0; i < delen.size(); ++i)
        if (std::any_of(woorden.begin(), woorden.end(), [&](const QString& woord) {
                return vergelijkTekst(woord, delen[i], vergelijking, data.vlag1Get(), data.vlag2Get());
            }))
            uit |= std::uint64_t(1) << i;
    return uit;
}

// One of the person's texts passes the test; for "is leeg", one of them is filled in.
bool ClsSelectie::Regel::heeftTekst(const ClsDatabase& boom, const ClsPersoon& persoon) const
{
    const auto past = [this](const QString& text) { return oordeel(text) != 0; };
    const auto pastId = [&](eKwistelbestand lijst, std::uint32_t id) {
        // The list goes in the upper 32 bits and the id in the lower, so equal ids in two lists
        // stay apart. A text that many persons share is judged once for each rule.
        const auto [bekend, nieuw] = oordelen.try_emplace(std::uint64_t(lijst) << 32 | id);
        if (nieuw)
            bekend->second = oordeel(boom.tekstlijst(lijst).leesTekst(id));
        return bekend->second;
    };
    if (rubriek->code == naam) {
        // The parts may be spread over the fields: "jan" in the first names gives 1, "berg" in the
        // surname gives 2, together 3, which has two bits for two parts.
        std::uint64_t gevonden = pastId(kbAchternaam, persoon.achternaamGet()) |
                                 pastId(kbVoornaam, persoon.voornaamGet()) | pastId(kbVoornaam, persoon.roepnaamGet());
        // A single word is not looked for here, or "van" would bring in everybody with that
        // prefix.
        if (delen.size() > 1)
            gevonden |= pastId(kbTussenvoegsel, persoon.geefTussenvoegselId());
        if (std::popcount(gevonden) == delen.size())
            return true;
        // Only a full name of two or more words needs the composed forms; one word has already
        // been compared with the separate fields.
        if (data.vergelijkingGet() != isGelijkAan || Zoeknaam::woorden(delen[0]).size() < 2)
            return false;
        // A copy without first names and call name, so that a typed surname with its prefix can
        // match too. The person himself stays as he was.
        ClsPersoon familie = persoon;
        familie.voornaamSet(0);
        familie.roepnaamSet(0);
        return past(boom.naamVanPersoon(persoon)) || past(boom.naamVanPersoon(persoon, true)) ||
               past(boom.naamVanPersoon(familie));
    }
    if (rubriek->code == tkFACTZIP)
        return eenFeit(boom, persoon.idGet(),
                       [&](const ClsFeitRecord& feit) { return feit.soort == fsAdres && past(feit.postcodeGet()); });
    if (rubriek->code == tkFILENAME) {
        std::vector<ClsMateriaalHoofdvenster> lijst;
        boom.leesMateriaal(persoon.idGet(), itemPersoon, lijst);
        return std::any_of(lijst.begin(), lijst.end(), [&](const ClsMateriaalHoofdvenster& item) {
            // Only the name of the file is tested; a match in its folders does not count.
            return past(NsBestand::bestandsnaamUitPad(boom.materiaalteksten.leesTekst(item.pad)));
        });
    }
    return eenWaarde(boom, *rubriek, data, persoon, [&](std::uint32_t id) { return pastId(rubriek->lijst, id) != 0; });
}

ClsSelectie::ClsSelectie(const ClsDatabase& stamboom, std::uint32_t groepId) : boom(stamboom)
{
    std::vector<ClsConditie> condities;
    boom.leesCondities(groepId, condities);
    neem(condities);
}

ClsSelectie::ClsSelectie(const ClsDatabase& stamboom, const std::vector<ClsConditie>& condities) : boom(stamboom)
{
    neem(condities);
}

void ClsSelectie::neem(const std::vector<ClsConditie>& condities)
{
    // Both kinds may be mixed in one group. A condition of another kind is left out of both lists,
    // so it does not influence kanOordelen.
    for (const ClsConditie& conditie : condities)
        if (conditie.soortGet() == csRegel)
            regels.emplace_back(conditie.data());
        else if (conditie.soortGet() == csPersoon)
            samenstellingen.push_back(conditie);
}

bool ClsSelectie::kanOordelen() const
{
    // The test for empty is needed because all_of answers true for no rules at all.
    return !regels.empty() &&
           std::all_of(regels.begin(), regels.end(), [](const Regel& regel) { return regel.rubriek; });
}

bool ClsSelectie::voldoetPersoon(const ClsPersoon& persoon) const
{
    // Without rules everybody passes, so ask kanOordelen first. A rule with an unknown field fails
    // everybody, and the null test must come before `voldoet`, which uses the field unchecked.
    return std::all_of(regels.begin(), regels.end(),
                       [&](const Regel& regel) { return regel.rubriek && regel.voldoet(boom, persoon); });
}

std::vector<std::uint32_t> ClsSelectie::zoek() const
{
    const Privacystatus::Wacht ongefilterd(pfsNietToepassen);
    std::vector<std::uint32_t> gevonden;
    // Goes by id and copy instead of by pointer; a copy without an id is no person and is skipped.
    for (const std::uint32_t id : boom.personenlijst.alleIds())
        if (const ClsPersoon persoon = boom.personenlijst.geefKopie(id); persoon.idGet() && voldoetPersoon(persoon))
            gevonden.push_back(id);
    return gevonden;
}

std::vector<std::uint32_t> ClsSelectie::zoek(const QString& titel) const
{
    constexpr std::size_t perStap = 256;
    const std::vector<ClsPersoon*>& personen = boom.personenlijst.allePersonen();
    // 1000 persons make 3 steps, matching the loop, which steps after numbers 255, 511 and 767.
    const Voortgangstaak voortgang(titel, int(personen.size() / perStap));
    const Privacystatus::Wacht ongefilterd(pfsNietToepassen);
    std::vector<std::uint32_t> gevonden;
    for (std::size_t i = 0; i < personen.size(); ++i) { // a step lets windows work, so no pointer is kept over it
        if (voldoetPersoon(*personen[i]))
            gevonden.push_back(personen[i]->idGet());
        if (i % perStap == perStap - 1)
            voortgang.stap();
    }
    return gevonden;
}

std::vector<std::uint32_t> ClsSelectie::voerUit() const
{
    std::unordered_set<std::uint32_t> personen;
    // The set keeps a person once, however many conditions bring him in.
    for (const ClsConditie& conditie : samenstellingen)
        personen.merge(stelSamen(boom, conditie.persoonGet(), conditie.samenstelling));
    return {personen.begin(), personen.end()};
}

bool ClsSelectie::vergelijkTekst(const QString& text, const QString& regeltekst, int vergelijking,
                                 bool hoofdlettergevoelig, bool heleWoorden)
{
    const QString in = hoofdlettergevoelig ? text : NsTekst::kleineLetters(text);
    const QString reeks = hoofdlettergevoelig ? regeltekst : NsTekst::kleineLetters(regeltekst);
    // A place is a border at either end of the text, or where one of its two neighbours is no
    // letter or digit. In "Bergen" place 4 lies between "g" and "e", so "Berg" is no whole word
    // there.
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
        // Goes on after a hit inside a word: for whole words, "Berg" in "Bergen Berg" fails at 0
        // and passes at 7. An empty value is found at once in any text.
        for (qsizetype plaats = in.indexOf(reeks); plaats >= 0; plaats = in.indexOf(reeks, plaats + 1))
            if (isGrens(plaats) && isGrens(plaats + reeks.size()))
                return true;
        return false;
    default:
        return false;
    }
}
