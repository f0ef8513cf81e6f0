/*
 * Rewrites the text of a token by the filters written behind it, each after a dot, as in a chain
 * where every filter gets what the one before it left in `t.tekst`. pasFiltersToe finds the next
 * filter word, pasFilterToe carries it out, and the two filters with parameters read their own
 * list from the template at that moment. Conversion to the output format comes last. A new filter
 * needs both a case in pasFilterToe and an entry in vulFiltertokens.
 */
#include "platform/nsTekst.h"
#include "services/nsStringtool.h"
#include "templates/nsSjabloonParserHelper.h"
#include "templates/waardetekens.h"
#include "tokenaanroep.h"

using namespace Qt::StringLiterals;
namespace Helper = NsSjabloonParserHelper;

namespace
{
constexpr int grootsteBreedte = 1 << 24; // a slip of the pen must not take all memory

// Reads the list behind the filter word, not the one behind the token, which stays in
// `t.parameters`. Without an opening bracket the result is empty and the template stands where it
// stood.
Sjabloonparameters leesFilterparameters(Tokenaanroep& t)
{
    Sjabloonparameters parameters;
    t.parser.leesParameters(t.sjabloon, parameters, &t.persoon, t.data);
    return parameters;
}

void deeltekst(Tokenaanroep& t)
{
    const Sjabloonparameters p = leesFilterparameters(t);
    // With one parameter front and back are the same element, so this test covers both sizes. Any
    // other list leaves the text as it is, without a message.
    if ((p.size() == 1 || p.size() == 2) && p.front().isGetal() && p.back().isGetal())
        Helper::filterDeeltekst(p[0].getal, p.size() == 2 ? p[1].getal : 0, t.tekst);
}

void vulAan(Tokenaanroep& t)
{
    const Sjabloonparameters p = leesFilterparameters(t);
    if (p.size() != 2)
        return;
    // The order of the parameters chooses the side: ("0", 5) fills on the left, (5, "0") on the
    // right. Only the first character of the fill text counts.
    const bool links = p[0].isTekst();
    const ClsSjabloonParameter &vulling = p[links ? 0 : 1], &breedte = p[links ? 1 : 0];
    if (!vulling.isTekst() || vulling.tekst.isEmpty() || !breedte.isGetal() || breedte.getal > grootsteBreedte)
        t.fout(u"Onjuiste parameters in_FILL "_s);
    else if (links)
        Helper::filterVulLinks(vulling.tekst.front(), breedte.getal, t.tekst);
    else
        Helper::filterVulRechts(vulling.tekst.front(), breedte.getal, t.tekst);
}

// Tests the plain form of each character but puts the backslash before the character itself, so a
// character in value form isn't turned into plain text on the way.
QString metBackslashes(const QString& tekst)
{
    QString uit;
    for (const QChar teken : tekst)
        uit += NsStringtool::voegBackslashesToe(Waardetekens::alsTekst(teken)).startsWith(u'\\')
                   ? u'\\' + QString(teken)
                   : QString(teken);
    return uit;
}

void pasFilterToe(int filter, Tokenaanroep& t)
{
    QString& tekst = t.tekst;
    switch (filter) {
    case tkQUOT:
        tekst = metBackslashes(tekst);
        break;
    case tkUPPE:
        tekst = NsTekst::hoofdletters(tekst);
        break;
    case tkLOWE:
        tekst = NsTekst::kleineLetters(tekst);
        break;
    case tkABBR:
        Helper::filterAfkorting(tekst);
        break;
    case tkSPAC:
        Helper::filterSpatie(tekst);
        break;
    case tkPATH:
        Helper::filterPad(tekst);
        break;
    case tkSUBS:
        deeltekst(t);
        break;
    case tkFILL:
        vulAan(t);
        break;
    case tkASCECHIL:
        tekst = Helper::filterKwartierKind(tekst);
        break;
    case tkASCEFATH:
        tekst = Helper::filterKwartierVader(tekst);
        break;
    case tkASCEMOTH:
        tekst = Helper::filterKwartierMoeder(tekst);
        break;
    case tkROMA:
        // Text that isn't a number falls back to 0 and so stays unchanged, just like zero and
        // negative numbers.
        if (const int getal = NsTekst::strToIntDef(tekst, 0); getal > 0)
            tekst = ClsSjabloonParser::romeinsGetal(getal);
        break;
    }
}
} // namespace

void ClsSjabloonParser::pasFiltersToe(Tokenaanroep& t, bool converteer)
{
    while (t.sjabloon.kijkTeken() == u'.') {
        // The dot may simply end a sentence. Then the template goes back to before it, so that the
        // dot and the word behind it are read again as ordinary text.
        const auto punt = t.sjabloon.markeerpunt();
        t.sjabloon.leesTeken();
        int index = 0;
        const int filter = identifiers.leesTokenEenvoudig(t.sjabloon, t.uitvoer, index);
        if (identifiers.element(index).type != ttFilter) {
            t.sjabloon.herstelMarkeerpunt(punt);
            break;
        }
        debuggerStap(t.sjabloon, t.data, identifiers.element(index).naam);
        if (!t.converteer)
            Waardetekens::wisOpmaakgrenzen(t.tekst);
        pasFilterToe(filter, t);
    }
    // The argument decides here, not `t.converteer`. Converting after the loop lets the filters
    // work on characters that have not yet been rewritten for the output format.
    if (converteer)
        Waardetekens::zet(t.tekst, uitvoerformaat);
}

QString ClsSjabloonParser::romeinsGetal(int getal, int volgnummer, const QString& scheiding, bool kaal)
{
    // Must run from high to low with the subtractive pairs in between: 1994 takes M, CM, XC and IV
    // in turn and gives MCMXCIV.
    static constexpr std::pair<int, QStringView> cijfers[] = {
        {1000, u"M"}, {900, u"CM"}, {500, u"D"}, {400, u"CD"}, {100, u"C"}, {90, u"XC"}, {50, u"L"},
        {40, u"XL"},  {10, u"X"},   {9, u"IX"},  {5, u"V"},    {4, u"IV"},  {1, u"I"}};
    if (getal == 0 && volgnummer == 0)
        return {};
    QString tekst;
    for (const auto& [waarde, cijfer] : cijfers)
        for (; getal >= waarde; getal -= waarde)
            tekst += cijfer;
    if (kaal)
        return tekst;
    QString letters; // a to z, then aa
    // There is no letter for zero, hence the minus one: 28 gives b (27 % 26 = 1), leaves 27 / 26 =
    // 1, which puts an a in front: ab.
    for (; volgnummer > 0; volgnummer = (volgnummer - 1) / 26)
        letters.prepend(QChar(u'a' + (volgnummer - 1) % 26));
    return tekst + scheiding + letters;
}

void vulFiltertokens(Tokenhandlers& tabel)
{
    tabel.zetNietZelfstandig(
        {tkQUOT, tkUPPE, tkABBR, tkSUBS, tkROMA, tkLOWE, tkSPAC, tkFILL, tkPATH, tkASCECHIL, tkASCEFATH, tkASCEMOTH});
}
