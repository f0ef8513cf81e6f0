// _SETFILL and _SETSPLICE, which fill a set in one step, and the tokens that print the numbers that a fill with
// ancestors or descendants gives to the persons.
#include "database/groepsleden.h"
#include "database/recordbestanden.h"
#include "platform/nsTekst.h"
#include "settings/nsInstellingen.h"
#include "templates/nsSjabloonParserHelper.h"
#include "templates/sets/doorlopen.h"
#include "templates/sets/verwanten.h"
#include <unordered_set>

using namespace Qt::StringLiterals;
using namespace NsSjabloonParserHelper;

namespace
{
using Persoon = ClsSjabloonPersoonData;

// How many persons the last fill with descendants met in each generation.
struct ClsSjabloonLaatstUitgegevenVolgnummerVanGeneratie {
    // The index is the generation itself and the starting person is generation 1, so place 0 stays
    // unused. After the fill a place holds the total of its generation, which is why 1 means that
    // someone is alone in it.
    std::array<std::uint32_t, Sjabloonnummering::niveaus> volgnummers{};
    bool isEnigeInGeneratie(std::uint32_t generatie) const
    {
        // A fill with ancestors hands out generations without this limit, so the index is checked
        // before it is used.
        return generatie < volgnummers.size() && volgnummers[generatie] == 1;
    }
};

// One fill of a set with persons. It remembers by itself whom it has met: the privacy choice of the template keeps
// persons out of the set, and a filter function may do to the set what it likes. So a loop in the ancestry always ends.
class Vulling
{
public:
    // The caller, vul, has already taken off the name of the set: parameter 0 says what to fill
    // with and parameter 1 is the filter. The counts live in the parser, because afstammingsnummer
    // reads them when this object is gone.
    Vulling(Tokenaanroep& a, ClsSjabloonSetPersonen& set)
        : a(a), boom(a.database()), set(set), filter(a.parameter(1)),
          generaties(a.parser.toestand<ClsSjabloonLaatstUitgegevenVolgnummerVanGeneratie>())
    {
        // This assigns through the reference, so each new fill counts from 1 again and the counts
        // of the previous fill are lost.
        generaties = {};
    }
    void vulSet();

private:
    void vulMetNummer();
    void vulGroep(const QString& naam);
    void vulAllen();
    void vulNakomelingen(Persoon& persoon);
    void vulVoorouders(Persoon& persoon, const QString& nummer, std::uint32_t generatie);
    void hernummerOuder(const Persoon& ouder, const QString& nummer);
    std::optional<Persoon> zoekOuder(const Persoon& persoon, bool vader) const;
    bool pastBijGeslacht(const Persoon& persoon) const;
    bool pastBijFunctie(Persoon& persoon) const;
    void voegToe(const Persoon& persoon);

    Tokenaanroep& a;
    const ClsDatabase& boom;
    ClsSjabloonSetPersonen& set;
    const ClsSjabloonParameter filter;
    ClsSjabloonLaatstUitgegevenVolgnummerVanGeneratie& generaties;
    std::unordered_set<std::uint32_t> nakomelingen;
    std::unordered_map<std::uint32_t, QString> voorouders; // each with its smallest number so far
};

void Vulling::vulSet()
{
    // Anything that is not a token is taken as the number of a person.
    if (!a.parameter().isToken())
        return vulMetNummer();
    const int wat = a.parameter().tokenId;
    if (wat == tkPERS)
        meldElementFout(a, set.voegToe(a.persoon));
    else if (wat == tkGROUP && !filter.isTekst())
        return a.fout(u"_SETFILL: achter _GROUP hoort de naam van een groep tussen aanhalingstekens"_s);
    else if (wat == tkGROUP)
        vulGroep(filter.tekst);
    else if (wat == tkFAMIFILE)
        vulAllen();
    if (wat == tkDESC || wat == tkFAMITREE) {
        // The path of the starting person has length 1, which makes it generation 1. The walk also
        // writes the generation and sequence number into a.persoon itself.
        a.persoon.nummering = {1};
        vulNakomelingen(a.persoon);
    }
    // The starting person came in as a descendant. vulVoorouders stops at a new person who is in
    // the set already, so without this removal the walk to the ancestors would end at its first
    // step.
    if (wat == tkFAMITREE)
        meldElementFout(a, set.verwijder(a.persoon));
    if (wat == tkASCE || wat == tkFAMITREE)
        vulVoorouders(a.persoon, u"1"_s, 1);

    // Ancestors alone are always sorted by generation. Other fills follow the settings, where
    // generation goes before branch; if neither is chosen, the sort key is left as it is.
    if (wat == tkASCE || PreferencesReportText.DescendentsGeneration)
        set.zetSorteerSleutel(tkDESCGENE);
    else if (PreferencesReportText.DescendentsBranch)
        set.zetSorteerSleutel(tkDESCBRAN);
}

// Someone kept out here is still walked through by the callers, so relatives behind that person
// can enter the set.
void Vulling::voegToe(const Persoon& persoon)
{
    if (persoon.idGet() != 0 && a.parser.voldoetAanPrivacyVulling(persoon))
        meldElementFout(a, set.voegToe(persoon));
}

void Vulling::vulMetNummer()
{
    int id = 0;
    // numeriekeParameter returns an error text, which is empty on success. An extra parameter or
    // one that is no number leaves the set empty without a message.
    if (a.aantalParameters() != 1 || !a.numeriekeParameter(id).isEmpty())
        return;
    if (const Persoon persoon(boom.geefPersoon(std::uint32_t(id))); persoon.idGet() != 0)
        meldElementFout(a, set.voegToe(persoon));
}

void Vulling::vulGroep(const QString& naam)
{
    // Names are compared exactly, capitals included. If several groups bear the name, the members
    // of all of them are offered to the set.
    for (const ClsGroepRecord& groep : leesGroepen(boom))
        if (groepsnaam(boom, groep) == naam)
            for (const std::uint32_t id : geefPersonenInGroep(boom, groep.id))
                voegToe(Persoon(boom.geefPersoon(id)));
}

void Vulling::vulAllen()
{
    for (const std::uint32_t id : boom.personenlijst.alleIds()) {
        if (a.parser.afgebroken())
            return;
        // The sex is tested before the function, because the function has to interpret a piece of
        // the template for each person.
        if (Persoon persoon(boom.geefPersoon(id));
            persoon.idGet() && pastBijGeslacht(persoon) && pastBijFunctie(persoon))
            voegToe(persoon);
    }
}

bool Vulling::pastBijGeslacht(const Persoon& persoon) const
{
    switch (filter.tokenId) {
    case tkFEMA:
        return persoon.geslachtGet() == gsVrouw;
    case tkMALE:
        return persoon.geslachtGet() == gsMan;
    case tkSEXUN:
        return persoon.geslachtGet() == gsOnbekend;
    case tkFAMI: { // those who keep the family name
        ClsSjabloonSetRelaties partners(boom);
        // For a man the partners are not looked up, so the list stays empty and he passes. Anyone
        // else passes only without a partner.
        if (persoon.geslachtGet() != gsMan)
            voegPartnersToe(boom, persoon, partners);
        return partners.aantal() == 0;
    }
    default:
        return true;
    }
}

// A function of the template keeps those for whom it writes something.
bool Vulling::pastBijFunctie(Persoon& persoon) const
{
    // Other filters are the business of pastBijGeslacht and pass here.
    if (!filter.isToken(tkFunctie))
        return true;
    // The function runs in a call of its own with this person as the current one, so its text
    // lands in aanroep and not in the result of the fill. White space alone counts as writing
    // nothing.
    Tokenaanroep aanroep{a.parser, *a.parser.hoofdsjabloon, a.uitvoer, persoon, a.data};
    aanroep.token = tkFunctie;
    aanroep.tokenIndex = filter.tokenIndex;
    a.parser.roepFunctieAan(aanroep);
    return !NsTekst::trim(aanroep.tekst).isEmpty();
}

// The person has its places in the line of descent already; their number is its generation.
void Vulling::vulNakomelingen(Persoon& persoon)
{
    const auto generatie = std::uint32_t(persoon.nummering.size());
    // The order matters. The limit protects the index into the counts below, and the insertion
    // comes last so that only accepted persons are remembered. Someone reached along two lines
    // keeps the first place, and a person refused by the function cuts off the whole branch.
    if (generatie >= Sjabloonnummering::niveaus || a.parser.afgebroken() || !pastBijFunctie(persoon) ||
        !nakomelingen.insert(persoon.idGet()).second)
        return;
    const ClsSjabloonParser::Dieptewacht wacht(a.parser, a.sjabloon, a.data);
    persoon.generatie = generatie;
    // The count rises before voegToe, so a person whom privacy keeps out still uses a number: if
    // the second of three is kept out, the set shows 1 and 3.
    persoon.volgnummerInGeneratie = ++generaties.volgnummers[generatie];
    voegToe(persoon);

    ClsSjabloonSetPersonen kinderen(boom);
    voegKinderenVanRelatieToe(boom, persoon, {}, kinderen);
    std::uint16_t plaats = 0;
    for (int i = 0; i < kinderen.aantal(); ++i) {
        Persoon kind = *kinderen.element(i);
        if (!pastBijGeslacht(kind))
            continue;
        kind.nummering = persoon.nummering;
        // Children dropped for their sex take no place: below {1, 2}, a daughter and two sons with
        // filter tkMALE give {1, 2, 1} and {1, 2, 2} for the sons. The function is asked only in
        // the call below, so a child that it refuses does leave a gap.
        kind.nummering += ++plaats;
        vulNakomelingen(kind);
    }
}

std::optional<Persoon> Vulling::zoekOuder(const Persoon& persoon, bool vader) const
{
    // The filter chooses the line: tkFEMA leaves out fathers, tkMALE and tkFAMI leave out mothers.
    if (vader ? filter.isToken(tkFEMA) : filter.isToken(tkMALE) || filter.isToken(tkFAMI))
        return {};
    ClsSjabloonSetPersonen ouders(boom);
    (vader ? voegVadersToe : voegMoedersToe)(boom, persoon, ouders, tkBIOL);
    // If more than one biological parent of this sex is found, the first one counts.
    return ouders.aantal() > 0 ? std::optional(*ouders.element(0)) : std::nullopt;
}

// An ancestor gets a smaller number: its children in the set refer to that, unless it follows from their own.
void Vulling::hernummerOuder(const Persoon& ouder, const QString& nummer)
{
    ClsSjabloonSetPersonen kinderen(boom);
    voegKinderenVanRelatieToe(boom, ouder, {}, kinderen, tkBIOL);
    // Say a father was reached as 10 from child 5 and now gets 6 from child 3. Half of 6 is 3, so
    // child 3 needs no reference and its field is cleared, while child 5 gets "6".
    const QString helft = halveerGetaltekst(nummer);
    for (int i = 0; i < kinderen.aantal(); ++i)
        if (Persoon* kind = set.zoekOmTeWijzigen(*kinderen.element(i)))
            (ouder.geslachtGet() == gsMan ? kind->nummerVader : kind->nummerMoeder) =
                kind->nummerTekst == helft ? QString() : nummer;
}

void Vulling::vulVoorouders(Persoon& persoon, const QString& nummer, std::uint32_t generatie)
{
    if (a.parser.afgebroken() || !pastBijFunctie(persoon))
        return;
    // An ancestor can be reached along several lines and keeps the smallest number. Only a smaller
    // number goes on, and then renumbers the ancestors above as well. Numbers grow with each step
    // up, so a loop in the ancestry ends here.
    const auto [bekend, isNieuw] = voorouders.try_emplace(persoon.idGet(), nummer);
    if (!isNieuw && vergelijkGetalteksten(nummer, bekend->second) >= 0)
        return;
    // Finished with the iterator from here on: the recursive calls below insert into the map and
    // may invalidate it.
    bekend->second = nummer;
    const ClsSjabloonParser::Dieptewacht wacht(a.parser, a.sjabloon, a.data);

    // Points into the set, so changes through it reach the element there. It is null for a new
    // person, but also for one whom privacy kept out earlier.
    Persoon* ingang = set.zoekOmTeWijzigen(persoon);
    if (ingang && isNieuw) // also a descendant
        return;
    if (ingang)
        hernummerOuder(persoon, nummer);
    std::optional<Persoon> vader = zoekOuder(persoon, true), moeder = zoekOuder(persoon, false);
    // The parents are visited further on, so a number found now comes from an earlier visit along
    // another line. It stays as a reference unless hernummerOuder replaces or clears it.
    const auto nummerInSet = [&](const std::optional<Persoon>& ouder) {
        const Persoon* gevonden = ouder ? set.zoek(*ouder) : nullptr;
        return gevonden ? gevonden->nummerTekst : QString();
    };
    Persoon& genummerd = ingang ? *ingang : persoon;
    genummerd.generatie = generatie;
    genummerd.nummerTekst = nummer;
    genummerd.nummerVader = nummerInSet(vader);
    genummerd.nummerMoeder = nummerInSet(moeder);
    // The child must be in the set before its parents are visited, since hernummerOuder looks for
    // it there.
    if (!ingang)
        voegToe(persoon);

    // A father gets twice the number of the child and a mother one more: 5 leads to 10 and 11.
    if (vader)
        vulVoorouders(*vader, verdubbelGetaltekst(nummer, 0), generatie + 1);
    if (moeder)
        vulVoorouders(*moeder, verdubbelGetaltekst(nummer, 1), generatie + 1);
}

// ---- the forms of the two tokens

template <class Set> std::shared_ptr<Set> legeSet(const Tokenaanroep& a, const QString& naam)
{
    // When the result is null the error has been reported already, so callers only have to skip
    // their work.
    auto set = geefSetVanSoort<Set>(a, naam);
    if (set)
        set->maakLeeg();
    else
        meldNietGedefinieerd(a, naam);
    return set;
}

// The text is followed by a least length, a greatest length and delimiters, or by some of them.
void vulMetStukken(Tokenaanroep& a, const QString& naam)
{
    const auto set = legeSet<ClsSjabloonSetEvents>(a, naam);
    const QString tekst = a.neemParameter().tekst;
    // Each neemParameter moves the rest forward, so these steps must stay separate and in this
    // order. With 3, 10 and a text, the lengths are 3 and 10. With 3 and a text, the greatest
    // length stays -1. A number left over means that nothing is split.
    const int kleinste = a.parameter().isGetal() ? a.neemParameter().getal : 0;
    const int grootste = a.parameter().isGetal() && a.parameter(1).isTekst() ? a.neemParameter().getal : -1;
    if (set && (a.parameters.empty() || a.parameter().isTekst()))
        splitsTekstInEvents(*set, tekst, kleinste, grootste, a.parameter().tekst, a.token == tkSETFILL);
}

template <class Set> bool kopieerAls(Tokenaanroep& a, const QString& naam, const QString& bronnaam)
{
    const auto bron = geefSetVanSoort<Set>(a, bronnaam);
    if (const auto doel = bron ? legeSet<Set>(a, naam) : nullptr)
        doel->neemOver(*bron);
    // Tells whether the source exists as this kind, not whether it was copied. If only the target
    // is of another kind, legeSet has reported that and the caller must not report the source too.
    return bron != nullptr;
}

void kopieerSet(Tokenaanroep& a, const QString& naam, const QString& bronnaam)
{
    // The target is emptied whatever its kind, so it does not keep its old contents when the
    // source turns out to be unknown.
    if (const auto doel = a.data.sets->geefSet(naam))
        doel->maakLeeg();
    if (!kopieerAls<ClsSjabloonSetEvents>(a, naam, bronnaam) && !kopieerAls<ClsSjabloonSetPersonen>(a, naam, bronnaam))
        meldNietGedefinieerd(a, bronnaam);
}

// A text is the name of a set, unless it gives the number of a person.
bool noemtSet(const Tokenaanroep& a)
{
    const QString& tekst = a.parameter().tekst;
    int getal = 0;
    // A text that is neither a known set nor readable as a number still counts as a name, so that
    // kopieerSet can report it.
    return a.parameter().isTekst() && tekstNaarGetal(getal, tekst) == osTekst &&
           (tekst.isEmpty() || a.data.sets->bestaat(tekst) || !a.numeriekeParameter(getal).isEmpty());
}

void vul(Tokenaanroep& a)
{
    // With the name taken off, parameter() below is what the set is filled with.
    const QString naam = parameterTekst(a.neemParameter());
    if (a.parameter().isTekst() && a.aantalParameters() > 1) {
        vulMetStukken(a, naam);
    } else if (a.token == tkSETFILL && noemtSet(a)) {
        kopieerSet(a, naam, a.parameter().tekst);
    } else if (a.token == tkSETFILL && a.parameter().isToken(tkGROUPNAMES)) {
        if (const auto set = legeSet<ClsSjabloonSetEvents>(a, naam))
            for (const ClsGroepRecord& groep : leesGroepen(a.database()))
                meldElementFout(a, set->voegToe({0, a.database().groepsnamen.leesTekst(groep.naam)}));
    } else if (const auto set = legeSet<ClsSjabloonSetPersonen>(a, naam)) {
        // Set before the fill starts, so a filter function that runs during it already finds this
        // set. persoonslink later looks in it to see who gets a file.
        a.data.sets->koppelset = set;
        Vulling(a, *set).vulSet();
    }
}

// ---- numbers

void kwartiernummer(Tokenaanroep& a)
{
    if (!a.parameters.empty() && !a.parameter().isToken())
        return;
    const int wie = a.neemParameter().tokenId;
    // The number of a parent is empty when it follows from the person's own number.
    a.tekst = wie == tkFEMA ? a.persoon.nummerMoeder : wie == tkMALE ? a.persoon.nummerVader : a.persoon.nummerTekst;
}

void afstammingsnummer(Tokenaanroep& a)
{
    const Persoon& persoon = a.persoon;
    // A style in the template goes before the settings. Taking it off leaves the separator, if
    // there is one, as the only parameter.
    const int stijl = a.parameter().isToken()                  ? a.neemParameter().tokenId
                      : PreferencesReport.NumberingSub         ? tkDESCSUBN
                      : PreferencesReport.NumberingConsecutive ? tkDESCORDE
                                                               : tkDESCROMA;
    if (stijl == tkDESCSUBN) {
        // The path {1, 2, 1} becomes "1.2.1".
        for (const std::uint16_t plaats : persoon.nummering)
            a.tekst += (a.tekst.isEmpty() ? QString() : u"."_s) + QString::number(plaats);
    } else if (stijl == tkDESCORDE) {
        a.tekst = persoon.volgnummer ? QString::number(persoon.volgnummer) : QString();
    } else {
        // These counts belong to the last fill, so a person from an earlier set is judged by them
        // too.
        const auto& generaties = a.parser.toestand<ClsSjabloonLaatstUitgegevenVolgnummerVanGeneratie>();
        const QString scheiding = a.aantalParameters() == 1 && a.parameter().isTekst() ? a.parameter().tekst : u"-"_s;
        a.tekst = ClsSjabloonParser::romeinsGetal(int(persoon.generatie), int(persoon.volgnummerInGeneratie), scheiding,
                                                  generaties.isEnigeInGeneratie(persoon.generatie));
    }
}
} // namespace

void vulSetvullingtokens(Tokenhandlers& tabel)
{
    // Both tokens share one handler, which tells them apart by a.token.
    tabel.zet({tkSETFILL, tkSETSPLICE}, vul);
    tabel.zet(tkASCENUM, kwartiernummer);
    tabel.zet(tkDESCNUM, afstammingsnummer);
    tabel.zet(tkGENENUM, [](Tokenaanroep& a) { a.getal = int(a.persoon.generatie); });
    tabel.zet(tkLEVL, [](Tokenaanroep& a) { a.getal = a.parser.functiediepte; });
    // Outside a loop over a set there is no position, and the answer is 0.
    tabel.zet(tkNUMB, [](Tokenaanroep& a) { a.getal = inSetLus(a) ? a.data.volgnummer : 0; });
}
