/*
 * Puts a kinship code, the two numbers of a common ancestor, into Dutch words. Lijn reads the
 * sexes along a line out of the binary digits of a number, and the functions after it build a
 * short name and a longer description of the way. The public function picks the means: a prefix
 * for distant ancestors, these phrases for closer family, a degree for others, or nothing. Phrases
 * are composed in Dutch first and translated whole at the end.
 */
#include "kinship/clsVerwantschapsBeschrijvingsLijst.h"
#include "database/records/clsPersoonRecord.h"
#include "services/clsVertaler.h"
#include <bit>
#include <optional>

using namespace Qt::StringLiterals;

namespace
{
// By sex, as records keep it.
using Woorden = std::array<QStringView, 3>;

constexpr Woorden ouder = {u"moeder", u"vader", u"ouder"};
// The third word is empty where the sex comes from a digit of the number, which knows only man and
// woman.
constexpr Woorden ouders = {u"moeders", u"vaders", {}}; // "vaders broer"
constexpr Woorden bezittelijk = {u"haar", u"zijn", {}}; // "vaders broer zijn zoon"
constexpr Woorden kind = {u"dochter", u"zoon", u"kind"};
constexpr Woorden kinds = {u"dochters", u"zoons", {}};
constexpr Woorden broerOfZus = {u"zus", u"broer", u"broer of zus"};
constexpr Woorden halfbroerOfZus = {u"halfzus", u"halfbroer", u"halfbroer of halfzus"};
constexpr Woorden broersOfZusters = {u"zusters", u"broers", {}};
constexpr Woorden broerOfZuster = {u"zuster", u"broer", {}}; // before a pronoun

QString uit(const Woorden& woorden, unsigned geslacht)
{
    return woorden[geslacht].toString();
}

// The line from a person to one of his ancestors, read from the ancestor's number. A parent of unknown sex has the
// number of a father or mother, so the sex of the ancestor himself is used where it is known.
struct Lijn {
    // Numbers 2 and 3 have length 1, 4 to 7 have length 2. Zero would wrap round, and omschrijving
    // keeps it out.
    explicit Lijn(std::uint64_t nummer, std::optional<unsigned> laatste = {})
        : nummer(nummer), lengte(unsigned(std::bit_width(nummer)) - 1), laatste(laatste)
    {
    }
    unsigned geslacht(unsigned generatie) const // 1: the parent
    {
        if (laatste && generatie == lengte)
            return *laatste;
        // The digits after the leading 1 run from the parent upwards, 1 for a woman. Number 5,
        // binary 101, is father and then mother: "vaders moeder".
        return (nummer >> (lengte - generatie)) & 1 ? gsVrouw : gsMan;
    }
    // "vaders moeder haar vader": the ancestor of a generation up to the fourth.
    QString voorouder(unsigned generatie) const
    {
        switch (generatie) {
        case 1:
            return uit(ouder, geslacht(1));
        case 2:
            return uit(ouders, geslacht(1)) + u' ' + uit(ouder, geslacht(2));
        case 3:
            return voorouder(2) + u' ' + uit(bezittelijk, geslacht(2)) + u' ' + uit(ouder, geslacht(3));
        default:
            return uit(ouder, geslacht(4)) + u" van "_s + voorouder(3);
        }
    }
    // The same way to a brother or sister of the ancestor of that generation; 0: of the person itself.
    QString zijtak(unsigned generatie, const QString& woord) const
    {
        switch (generatie) {
        case 0:
            return woord;
        case 1:
            return uit(ouders, geslacht(1)) + u' ' + woord;
        case 2:
            return voorouder(2) + u' ' + uit(bezittelijk, geslacht(2)) + u' ' + woord;
        default:
            return woord + u" van "_s + voorouder(3);
        }
    }

    const std::uint64_t nummer;
    const unsigned lengte;
    const std::optional<unsigned> laatste;
};

struct Beschrijving {
    QString kort, lang; // not translated
};

Beschrijving voorouder(const Lijn& op)
{
    if (op.lengte == 0)
        return {u"proband"_s, {}};
    static constexpr QStringView voorvoegsels[] = {u"", u"groot", u"overgroot", u"betovergroot"};
    // The index fits lengths 1 to 4, which beschrijf guarantees by refusing numbers above 31.
    return {voorvoegsels[op.lengte - 1].toString() + uit(ouder, op.geslacht(op.lengte)),
            op.lengte == 1 ? QString() : op.voorouder(op.lengte)};
}

// The number is the descendant's, so generation 1 is his own parent and the reading goes back
// towards the person. For a man with 12, binary 1100, the long text is "zoon van zoons dochter".
Beschrijving nakomeling(const Lijn& neer, unsigned geslacht)
{
    const QString woord = uit(kind, geslacht);
    if (neer.lengte == 1)
        return {woord, {}};
    if (neer.lengte == 2)
        return {u"klein"_s + woord, woord + u" van "_s + uit(kind, neer.geslacht(1))};
    return {u"achterklein"_s + woord,
            woord + u" van "_s + uit(kinds, neer.geslacht(2)) + u' ' + uit(kind, neer.geslacht(1))};
}

QString naamInZijlijn(const Lijn& op, const Lijn& neer, unsigned geslacht, bool half)
{
    static constexpr Woorden halve = {u"[half] zus", u"[half] broer", u"[half] broer of -zus"};
    static constexpr Woorden ooms[] = {broerOfZus,
                                       {u"tante", u"oom", u"oom of tante"},
                                       {u"oudtante", u"oudoom", u"oudoom of oudtante"},
                                       {u"overoudtante", u"overoudoom", u"overoudoom of overoudtante"}};
    static constexpr Woorden neven = {u"nicht", u"neef", u"neef of nicht"};
    static constexpr Woorden achterneven = {u"achternicht", u"achterneef", u"achterneef of achternicht"};
    // Only with a brother or sister does the name itself show a half relation; for others
    // wegInZijlijn tells it.
    if (neer.lengte == 1)
        return uit(half && op.lengte == 1 ? halve : ooms[op.lengte - 1], geslacht);
    return uit(neer.lengte == 2 && op.lengte <= 2 ? neven : achterneven, geslacht);
}

QString wegInZijlijn(const Lijn& op, const Lijn& neer, unsigned geslacht, bool half)
{
    const unsigned tak = op.lengte - 1;
    // The last digit is the sex of the common ancestor. A father's half-brother with number 5
    // shares the father's mother: "vaders halfbroer van moederskant".
    const QString kant = op.nummer % 2 ? u" van moederskant"_s : u" van vaderskant"_s;
    const Woorden& broer = half ? halfbroerOfZus : broerOfZus;
    if (neer.lengte == 1) {
        if (tak == 0 && !half)
            return {};
        if (tak == 0)
            return (geslacht == gsOnbekend ? u"halfbroer of -zus"_s : uit(broer, geslacht)) + kant;
        return op.zijtak(tak, uit(broer, geslacht)) + (half && tak == 1 ? kant : QString());
    }
    // With 4 and 6 a male relative becomes "zoon van vaders zus": the first digit after the
    // leading 1 of 6 makes his parent a woman.
    const unsigned vanBroer = neer.geslacht(neer.lengte - 1); // the brother or sister from whom the relative descends
    const QString begin = uit(kind, geslacht) + u" van "_s;
    if (neer.lengte == 2)
        return begin + (tak == 3 ? u"de "_s : QString()) + op.zijtak(tak, uit(broer, vanBroer)) +
               (half && tak == 0 ? kant : QString());
    const QString halve = half ? u"half"_s : QString(), eind = u' ' + uit(kind, neer.geslacht(1));
    if (tak == 1)
        return begin + op.zijtak(1, halve + uit(broerOfZuster, vanBroer)) + u' ' + uit(bezittelijk, vanBroer) + eind;
    return begin + op.zijtak(tak, halve + uit(broersOfZusters, vanBroer)) + eind;
}

// Nothing for relatives who have no word of their own.
std::optional<Beschrijving> beschrijf(std::uint64_t a, std::uint64_t b, unsigned geslacht, bool volleLijn)
{
    // These limits keep the table indexes and phrases in range: at most 4 generations up and 3
    // down, and no more than 2 down when it is 4 up.
    if (a > 31 || b > 15 || (a > 15 && b > 7))
        return std::nullopt;
    const Lijn op(a), neer(b);
    if (geslacht > gsOnbekend) {
        geslacht = gsVrouw;
        volleLijn = false;
    }
    // Comes before the test on a, so that 1 and 1 becomes "proband"; nakomeling needs a length of
    // at least 1.
    if (b == 1)
        return voorouder(Lijn(a, geslacht));
    if (a == 1)
        return nakomeling(neer, geslacht);
    if (a % 2 != b % 2) // the common ancestor would be a man on one side and a woman on the other
        return std::nullopt;
    return Beschrijving{naamInZijlijn(op, neer, geslacht, !volleLijn), wegInZijlijn(op, neer, geslacht, !volleLijn)};
}

QString graad(unsigned d, bool kort)
{
    const QString getal =
        QString::number(d) + ClsVertaler::vertaal(d == 1 || d == 8 || d > 19 ? u"ste"_s : u"de"_s) + u' ';
    return kort ? getal + ClsVertaler::vertaal(u"gr."_s)
                : ClsVertaler::vertaal(u"verwant in"_s) + u' ' + getal + ClsVertaler::vertaal(u"graad"_s);
}
} // namespace

QString ClsVerwantschapsBeschrijvingsLijst::omschrijving(std::uint64_t a, std::uint64_t b, unsigned geslacht,
                                                         bool volleLijn, int modus, bool graadToegestaan)
{
    if (a == 0 || b == 0)
        return {};
    // Beyond the fourth generation: 32 has 6 digits and gives "oudvader" for a man, in whatever
    // mode.
    if (a > 31 && b == 1)
        return generatieVoorvoegsel(unsigned(std::bit_width(a))) +
               ClsVertaler::vertaal(uit(ouder, std::min(geslacht, 2u)));
    if (const auto gevonden = beschrijf(a, b, geslacht, volleLijn)) {
        const QString kort = ClsVertaler::vertaal(gevonden->kort), lang = ClsVertaler::vertaal(gevonden->lang);
        if (modus == mdKort)
            return kort;
        // Without a long text, as for a parent, a child or a full brother, the short word stands
        // without brackets.
        return modus == mdLang ? lang : lang.isEmpty() ? kort : kort + u" ("_s + lang + u')';
    }
    // The degree counts the generations up plus those down: 16 and 8 are 4 and 3, so 7.
    if (a == 1 || b == 1 || (graadToegestaan && a % 2 == b % 2))
        return graad(unsigned(std::bit_width(a) + std::bit_width(b)) - 2, modus == mdKort);
    return {};
}

QString ClsVerwantschapsBeschrijvingsLijst::generatieVoorvoegsel(unsigned cijfers)
{
    if (cijfers < 3 || cijfers > 65)
        return {};
    // The bits of this number pick the parts, the largest first: 12 digits give 10, which is 8 +
    // 2, so "stamovergroot". With 65 digits all six bits are in use.
    const unsigned i = cijfers - 2;
    static constexpr std::pair<unsigned, QStringView> vaste[] = {
        {32, u"voor"}, {16, u"edel"}, {8, u"stam"}, {4, u"oud"}};
    static constexpr QStringView laatste[] = {u"", u"groot", u"overgroot", u"betovergroot"};
    QString woord;
    for (const auto& [bit, deel] : vaste)
        if (i & bit)
            woord.append(deel);
    return ClsVertaler::vertaal(woord.append(laatste[i & 3]));
}
