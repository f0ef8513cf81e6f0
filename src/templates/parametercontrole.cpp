/*
 * Checks the parameters of a template token before the template runs, and reports what is wrong
 * through the parser. Most tokens follow a rule with a minimum, a maximum and a kind for each
 * position; tokens whose parameters depend on each other have a function of their own. Both sorts
 * end up in one map from token to check, built at the first use. A call first gets the chance to
 * match a wider form that the token also accepts, and only then meets its check. The checks change
 * nothing: they read the parameters and send messages.
 */
#include "templates/clsSjabloonParserPreprocessor.h"
#include "templates/interpreter/clsSjabloonParser.h"
#include "templates/nsSjabloonParserHelper.h"
#include <algorithm>
#include <functional>
#include <map>

using namespace Qt::StringLiterals;
using NsSjabloonParserHelper::hoofdtelwoord;
using NsSjabloonParserHelper::rangtelwoord;

// How many parameters each token takes, and of which kinds.
namespace
{
using Tokens = std::vector<int>;

// The same token may stand in several lists, as its meaning depends on where it is used: tkRELI is
// a fact here and a church wedding among the marriage kinds. A new kind has to be added to each
// list that should accept it.
const Tokens feitsoorten = {tkOCCU, tkRELI, tkADDR, tkTITL, tkPROM, tkPRED, tkEDUC, tkSOCF, tkESTA, tkMENT, tkMISC};
const Tokens kindsoorten = {tkADOP, tkFOST, tkBIOL, tkSTEP, tkLEGA};
const Tokens huwelijksgetuigen = {tkMARL, tkRELI, tkCIVI};
const Tokens relatiesoorten = {tkMARR, tkREGI, tkTOGE, tkOTHE, tkUNRE, tkNORE};
const Tokens getuigen = {tkWITNBIRT, tkWITNBAPT, tkWITNCIVI, tkWITNRELI,
                         tkWITNREGI, tkWITNDEAT, tkWITNBURI, tkWITNMARL};
const Tokens persoonsgebeurtenissen = {tkBAPT, tkDEAT, tkPERS, tkBIRR, tkBIRT, tkDEAR, tkDISP};
const Tokens relatiegebeurtenissen = {tkMARR, tkMARL, tkMARC, tkDIV};
const Tokens dialoogsoorten = {tkDIALRADIO, tkDIALCHECK, tkDIALEDIT, tkDIALNEDI};

Tokens operator+(Tokens a, const Tokens& b)
{
    // The left list comes in by value, so adding to it leaves the constant lists untouched.
    a.insert(a.end(), b.begin(), b.end());
    return a;
}
// Globals in one source file are initialised from top to bottom. These sums must therefore stay
// below the lists that they read, or they would be built from empty ones.
const Tokens feitwoorden = feitsoorten + Tokens{tkFACT};
const Tokens gebeurtenissen = persoonsgebeurtenissen + relatiegebeurtenissen + Tokens{tkFACT};

// clang-format off
const Tokens metWoordenlijst = {
    tkBURITYPE, tkBURI, tkCREM, tkBAPT, tkPHOTHEIG, tkPHOTWIDT, tkSEX, tkLAST, tkCHILLESS, tkRELALESS, tkFEMA,
    tkDEAT, tkMALE, tkPRIV, tkPREFPROT, tkRELATYPE, tkSTIL, tkSCIE, tkLOST, tkADOP, tkFOST, tkBIOL, tkMARR,
    tkREGI, tkTOGE, tkOTHE, tkUNRE, tkNORE, tkQUAY, tkMARL, tkRELACONT, tkOCCU, tkRELI, tkCIVI, tkADDR, tkTITL,
    tkPROM, tkPRED, tkEDUC, tkSOCF, tkESTA, tkMENT, tkMISC, tkNUMB, tkLEVL, tkGENENUM, tkINQU, tkINQUBIRT,
    tkINQURELA, tkINQUCHIL, tkINQUDEAT, tkINQUVAR1, tkINQUVAR2, tkINQUVAR3, tkPERMCHCK, tkBIRWAMOU, tkBAPW,
    tkBAPWAMOU, tkDERW, tkDERWAMOU, tkBURW, tkBURWAMOU, tkMARC, tkDIV, tkDIVSPOK, tkDIVREG, tkRERE, tkAMOU,
    tkANNO, tkANNOAMOU, tkPREFMALE, tkPREFFEMA, tkPREFDESCSUBN, tkPREFDESCORDE, tkPREFDESCROMA, tkPREFDESCGENE,
    tkPREFDESCBRAN, tkPREFNOTEPERS, tkPREFNOTEBIRT, tkPREFNOTERELA, tkPREFNOTEDEAT, tkPREFFACTADDR,
    tkPREFFACTRELI, tkPREFFACTOCCU, tkPREFFACTMISC, tkPREFWITN, tkPREFSOUR, tkPREFCHIL, tkPREFPHOT,
    tkPREFDAYNAME, tkPREFMONTNAME, tkPREFDEAT, tkPREFDEATAGE, tkPREFDEATTEXT, tkPREFQUAY, tkPRIVFILT,
    tkPREFNOTEPERM, tkPREFFACTSOCF, tkPREFFACTTITL, tkPREFFACTPROM, tkPREFFACTPRED, tkPREFFACTEDUC,
    tkPREFFACTESTA, tkPREFFACTMENT, tkPREFASCEASCE, tkPREFASCEDESC, tkPREFPHOTPART, tkSTEP, tkLEGA,
    tkPREFKINSDEGR, tkPREFGEDCFACTADDR, tkPREFGEDCFACTOCCU, tkPREFGEDCFACTSOCF, tkPREFGEDCFACTESTA,
    tkPREFGEDCFACTPROM, tkPREFGEDCFACTEDUC, tkPREFGEDCFACTPRED, tkPREFGEDCFACTRELI, tkPREFGEDCFACTTITL,
    tkPREFGEDCFACTMENT, tkPREFGEDCFACTMISC, tkPREFGEDCPROT, tkPREFGEDCSOUR, tkPREFGEDCCODE, tkPREFGEDCWITN,
    tkPREFGEDCCHIL, tkPREFGEDCPHOT, tkPREFGEDCNOTEPERM, tkPREFGEDCNOTEBIRT, tkPREFGEDCNOTEDEAT,
    tkPREFGEDCNOTEPERS, tkPREFGEDCNOTERELA, tkPREFGEDCEXT, tkEXCLVERI, tkUNBU, tkPREFNGRDESCGENA,
    tkPREFNGRASCEGENA, tkPREFGRAPWIDT, tkPREFASCEREGI, tkPREFREPE, tkPREFNUMB, tkPREFSEX, tkPREFGNDX,
    tkPREFDATA, tkPREFTEXTREPE, tkSEXUN, tkEXCLPUBL, tkPREFPRIVBIRT, tkPREFPRIVRELA, tkPREFPRIVDEAT,
    tkPREFPRIVEXCL, tkPREFPRIVINDI, tkPREFPRIVINDITEXT, tkPREFPRIVNAME, tkMHSRCH, tkMHSRCHERR, tkRETU, tkWWWCNCT};
// clang-format on

bool bevat(const Tokens& tokens, const ClsSjabloonParameter& parameter)
{
    // The kind is tested first, so a text or a number never matches, whatever its tokenId holds.
    return parameter.isToken() && std::find(tokens.begin(), tokens.end(), parameter.tokenId) != tokens.end();
}

// One past the last kind that parametertypeTekst has a word for. That word is never needed,
// because past() accepts every parameter for this kind.
constexpr auto ptAlles = eSjabloonparametertype(6);

// The number of parameters may lie anywhere from minimum up to and including maximum. Positions in
// `soorten` and `datumpositie` count from 0, and -1 means that no date is asked for.
struct Regel {
    Tokens tokens;
    int minimum, maximum;
    std::vector<eSjabloonparametertype> soorten; // by position; further ones are free
    int datumpositie = -1;                       // where a token must be a date
};

std::vector<Regel> maakRegels()
{
    constexpr auto s = ptString, n = ptNummer, t = ptToken;
    constexpr auto sn = ptStringOfNummer, st = ptStringOfToken, nt = ptNummerOfToken;
    Tokens datums;
    // Taken from the token table itself, so a new date token gets its rule without a change here.
    for (const ClsSjabloonIdentifier& woord : ClsSjabloonTokens::tabel())
        if (woord.type == ttDatum)
            datums.push_back(woord.id);
    // Each row reads as tokens, minimum, maximum, kinds and, where needed, the position of a date.
    // The row of tkVARDEF asks for one or two parameters: a string, then a string or a number. The
    // row of tkSETSORT allows seven but names six kinds, so its seventh is free. Kinds that a row
    // leaves out aren't checked at all, as in the row of tkSETFILL, where only the first must be a
    // string.
    return {
        {datums, 0, 1, {s}},
        {metWoordenlijst + Tokens{tkPROGRESS}, 0, 1, {s}},
        {{tkWITNTYPE, tkRERW, tkRERWAMOU, tkFILENAME}, 0, 1, {st}},
        {{tkMETALINK}, 1, 1, {st}},
        {{tkDIALERR, tkDIALINFO, tkDIALCLR, tkDIALDEL, tkFORMCLR, tkFORMDEL}, 1, 1, {s}},
        {{tkSETDEL, tkSETCLR, tkSETBEGI, tkTRAN, tkCALLTYPE, tkVARDEL, tkCLEAPATH}, 1, 1, {s}},
        {{tkUNICODE}, 1, 1, {n}},
        {{tkVARDEF}, 1, 2, {s, sn}},
        {{tkVARABS, tkVAROUT, tkVAREXIS}, 1, 2, {s}},
        {{tkSETAMOU, tkSETEXIS, tkMETAPATH}, 1, 2, {s, s}},
        {{tkSUBS}, 1, 2, {n, n}},
        {{tkFILEMODE}, 0, 2, {s, s}},
        {{tkFILECOPY, tkFILECOPYBACK, tkMETAPRIVATE}, 2, 2, {s, s}},
        {{tkDIALADD}, 1, 4, {s, sn, sn, n}},
        {{tkDIALEXP}, 1, 3, {s, sn}},
        {{tkFORMDEF}, 1, 3, {s}},
        {{tkSETORDE, tkSETORDESORT}, 1, 3, {s, s, s}},
        {{tkKINCODE, tkKINSDEGRCIVI, tkKINSDEGRCANO}, 2, 3, {s, s, s}},
        {{tkVARADD, tkVARSUB, tkVARMUL, tkVARDIV, tkVARMOD, tkVARMIN, tkVARMAX}, 2, 3, {s}},
        {{tkVARIN}, 2, 3, {sn, sn, sn}},
        {{tkSETSIZE}, 2, 3, {s, sn, sn}},
        {{tkSETIN}, 3, 3, {s, sn, sn}},
        {{tkSETEXP}, 3, 3, {s, sn, t}},
        {{tkSETSORT, tkSETREVSORT}, 2, 7, {s, t, nt, nt, nt, nt}},
        {{tkSETFILL, tkSETSPLICE}, 2, 5, {s}},
        {{tkFORMTAB}, 1, 4, {s}},
        {{tkFORMEXP}, 4, 6, {s}},
        {{tkFORMBOX}, 5, 6, {s, sn, sn, sn, t, s}},
        {{tkFORMITEM}, 6, 8, {s}},
        {{tkWITNBEGI}, 0, 1, {t}},
        {{tkDIFFDATE}, 1, 1, {t}, 0},
        {{tkSETADD}, 1, 3, {s, ptAlles, t}, 2},
        {{tkSETSUB, tkSETTRUNPREV, tkSETTRUNNEXT}, 1, 3, {s, sn, t}, 2},
    };
}

bool past(const ClsSjabloonParameter& parameter, eSjabloonparametertype soort)
{
    // Must come first, since none of the tests below knows this kind.
    if (soort == ptAlles)
        return true;
    if (parameter.isTekst())
        return soort == ptString || soort == ptStringOfNummer || soort == ptStringOfToken;
    if (parameter.isGetal())
        return soort == ptNummer || soort == ptStringOfNummer || soort == ptNummerOfToken;
    // Whatever is neither text nor number is judged as a token.
    return soort == ptToken || soort == ptStringOfToken || soort == ptNummerOfToken;
}

// One token with its parameters.
struct Aanroep {
    // Apart from the token's number these are references, so an Aanroep is valid only during the
    // call that made it. The checks get it as an argument and must not keep it.
    ClsSjabloonParser& parser;
    ClsSjabloonBestand& sjabloon;
    const ClsSjabloonParserData& data;
    int token;
    const Sjabloonparameters& p;

    int aantal() const { return int(p.size()); }
    QString naam() const { return parser.tokenNaam(token); }
    QString naamVan(const ClsSjabloonParameter& parameter) const { return parser.tokenNaam(parameter.tokenId); }
    void fout(const QString& tekst) const { parser.meld(tekst, msFout, sjabloon, data); }
    // Reports a parameter that is not in the list.
    bool eis(const Tokens& lijst, const ClsSjabloonParameter& parameter) const
    {
        // Tells the user and the caller alike: the message goes out here, and the answer lets a
        // check stop before it reads on.
        if (!bevat(lijst, parameter))
            fout(u"Ongeldige parameter "_s + naamVan(parameter) + u" in "_s + naam() + u'.');
        return bevat(lijst, parameter);
    }
};

void controleerRegel(const Aanroep& a, const Regel& regel)
{
    // Adds the text of the first parameter, often the name of a set or variable, so that the user
    // can find the call among others of the same token.
    const QString wie = a.naam() + (a.p.empty() ? QString() : u" '"_s + a.p[0].tekst + u"' "_s);
    // A wrong number doesn't end the check. The parameters that are there are still compared with
    // their kinds, so one call can give several messages.
    if (a.aantal() < regel.minimum || a.aantal() > regel.maximum) {
        if (regel.minimum == regel.maximum)
            a.fout(wie + u" heeft "_s + hoofdtelwoord(regel.minimum) +
                   (regel.minimum > 1 ? u" parameters"_s : u" parameter"_s) + u" nodig."_s);
        else
            a.fout(wie + u" heeft minimaal "_s + hoofdtelwoord(regel.minimum) + u" en maximaal "_s +
                   hoofdtelwoord(regel.maximum) + u" parameters nodig."_s);
    }
    // Takes a position from 0, while the ordinal words count from 1. Those words stop at the
    // sixth, which is also the longest list of kinds in the rules.
    const auto moet = [&](int positie, const QString& wat) {
        a.fout(u" De "_s + rangtelwoord(positie + 1) + u" parameter in "_s + wie + u" moet "_s + wat + u" zijn."_s);
    };
    // Bounded by both lengths: optional parameters may be absent, and those beyond the list are
    // free.
    for (int i = 0; i < std::min(a.aantal(), int(regel.soorten.size())); ++i)
        if (!past(a.p[i], regel.soorten[i]))
            moet(i, u"een "_s + NsSjabloonParserHelper::parametertypeTekst(regel.soorten[i]));
    // A kind can only ask for some token; this asks for one of the date type. A date that was left
    // out isn't missed here: tkSETADD with two parameters passes.
    if (const int i = regel.datumpositie; i >= 0 && i < a.aantal() && a.parser.tokenType(a.p[i].tokenId) != ttDatum)
        moet(i, u"van het type "_s + NsSjabloonParserHelper::tokentypeTekst(ttDatum));
}

// A kind, a list of words, or both.
void controleerTokenEnString(const Aanroep& a, const Tokens& lijst)
{
    // One chain, so a call gets at most one message, and each branch reads no further than the
    // number it has just tested. A call without parameters passes.
    if (a.aantal() > 2)
        a.fout(a.naam() + u" gebruikt maximaal twee parameters."_s);
    else if (a.aantal() == 2 && !(a.p[0].isToken() && a.p[1].isTekst()))
        a.fout(a.naam() + u": de eerste parameter moet een token zijn en de tweede parameter een string."_s);
    else if (a.aantal() == 1 && a.p[0].isGetal())
        a.fout(a.naam() + u": de parameter moet een token of een string zijn."_s);
    else if (a.aantal() == 1 && a.p[0].isToken())
        a.eis(lijst, a.p[0]);
}

void controleerEenToken(const Aanroep& a, const Tokens& lijst, const QString& alsGeenToken)
{
    // No parameter at all is fine. `alsGeenToken` is put straight behind the name of the token, so
    // it has to begin with a space.
    if (a.aantal() > 1)
        a.fout(a.naam() + u" gebruikt maximaal één parameter."_s);
    else if (a.aantal() == 1 && !a.p[0].isToken())
        a.fout(a.naam() + alsGeenToken);
    else if (a.aantal() == 1)
        a.eis(lijst, a.p[0]);
}

void controleerKindsoort(const Aanroep& a)
{
    // A single text is accepted here and goes no further; everything else is left to the check for
    // one token, which also lets an empty call through.
    if (a.aantal() != 1 || !a.p[0].isTekst())
        controleerEenToken(a, kindsoorten, u" gebruikt een string of token als parameter."_s);
}

void controleerDialdef(const Aanroep& a)
{
    // Stops at the first error, as each step relies on the ones before it: the kind of dialog item
    // is looked up only once the second parameter is known to be a token. The third and later
    // parameters are optional and are tested only when present.
    if (a.aantal() < 2)
        return a.fout(u"_DIALDEF heeft minimaal twee parameters nodig."_s);
    if (!a.p[0].isTekst())
        return a.fout(u"De eerste parameter van _DIALDEF moet een string zijn."_s);
    if (!a.p[1].isToken())
        return a.fout(u"De tweede parameter van _DIALDEF moet een token zijn."_s);
    if (!a.eis(dialoogsoorten, a.p[1]))
        return;
    if (a.aantal() > 2 && !a.p[2].isTekst())
        return a.fout(u"De derde parameter van _DIALDEF moet een string zijn."_s);
    if (a.aantal() > 3 && !a.p[3].isTekst())
        return a.fout(u"De vierde parameter van _DIALDEF moet een string zijn."_s);
    if (a.aantal() > 4 && a.p[4].isToken())
        return a.fout(u"De vijfde parameter van _DIALDEF moet een nummer zijn."_s);
    if (a.aantal() > 5)
        a.fout(u"_DIALDEF heeft maximaal vijf parameters nodig."_s);
}

void controleerSetdef(const Aanroep& a)
{
    if (a.p.empty())
        return a.fout(u"_SETDEF heeft minimaal één parameter nodig."_s);
    if (a.p[0].isToken())
        return a.fout(u"De eerste parameter van _SETDEF moet een string of getal zijn."_s);
    const QString& set = a.p[0].tekst;
    // The second parameter may be left out, or be a value instead of a token; among tokens only
    // tkSETDUPL fits.
    if (a.aantal() > 1 && a.p[1].isToken() && !a.p[1].isToken(tkSETDUPL))
        return a.fout(u"De tweede parameter van _SETDEF '"_s + set + u"' moet _SETDUPL zijn."_s);
    // From the third on they are values without a limit to their number, so the message counts in
    // digits instead of words. The loop goes on after an error and names every token that it
    // finds.
    for (int i = 2; i < a.aantal(); ++i)
        if (a.p[i].isToken())
            a.fout(u"De "_s + QString::number(i + 1) + u"e parameter van _SETDEF '"_s + set +
                   u"' moet een string of getal zijn."_s);
}

void controleerFill(const Aanroep& a)
{
    if (a.aantal() != 2)
        a.fout(u"_FILL heeft twee parameters nodig."_s);
    else if (a.p[0].isTekst() && !a.p[1].isGetal())
        a.fout(u"_FILL: de tweede parameter moet een nummer zijn."_s);
    else if (a.p[0].isGetal() && !a.p[1].isTekst())
        a.fout(u"_FILL: de tweede parameter moet een string zijn."_s);
}

void controleerPhotamou(const Aanroep& a)
{
    // Starts at 1 when the call opens with tkPHOTNOPUB and at 0 otherwise, so any tkPHOTNOPUB that
    // the loop meets stands in the wrong place.
    int i = !a.p.empty() && a.p[0].isToken(tkPHOTNOPUB);
    for (; i < a.aantal() && a.p[i].isToken(); ++i) {
        if (a.p[i].isToken(tkPHOTNOPUB))
            a.fout(u"_PHOTNOPUB moet de eerste parameter zijn in _PHOTAMOU."_s);
        else if (!bevat(gebeurtenissen, a.p[i]))
            a.fout(a.naamVan(a.p[i]) + u" is geen geldige parameter in _PHOTAMOU."_s);
    }
    // The loop stopped at the first parameter that isn't a token. That one may only be a text at
    // the very end: tkPHOTNOPUB, tkBIRT, "x" passes, while "x", tkBIRT does not.
    if (i < a.aantal() && !(i == a.aantal() - 1 && a.p[i].isTekst()))
        a.fout(u"Ongeldige parameters in _PHOTAMOU."_s);
}

// The pictures or media of one block belong to a person's events, to those of a relation, or to facts: never to two.
void controleerMediablok(const Aanroep& a)
{
    if (a.p.empty())
        return;
    const Tokens nietPubliek = {tkPHOTNOPUB, tkMATNOPUB};
    // Each block has its own token for leaving out what isn't public; the one of the other block
    // is refused.
    if (a.p[0].isToken(a.token == tkMATBEGI ? tkPHOTNOPUB : tkMATNOPUB))
        return a.fout(a.naamVan(a.p[0]) + u" kan niet in "_s + a.naam() + u" gebruikt worden."_s);
    // The condition counts as 0 or 1, so exactly that leading token is skipped and the rest must
    // be events.
    const auto soorten = std::span(a.p).subspan(bevat(nietPubliek, a.p[0]));
    for (const ClsSjabloonParameter& soort : soorten) {
        if (!soort.isToken())
            return a.fout(a.naam() + u" kan alleen tokens als parameter hebben."_s);
        // Personal events are passed over for now. If nothing else follows, the block is good.
        if (bevat(persoonsgebeurtenissen, soort))
            continue;
        if (bevat(nietPubliek, soort)) {
            a.fout(a.naamVan(soort) + u" moet de eerste parameter zijn in "_s + a.naam() + u'.');
            continue;
        }
        // The first token that isn't personal settles the group. One that is in neither list is
        // reported just below.
        const Tokens& lijst = bevat(relatiegebeurtenissen, soort) ? relatiegebeurtenissen : feitwoorden;
        if (!bevat(lijst, soort))
            return a.fout(a.naamVan(soort) + u" is geen geldige parameter in "_s + a.naam() + u'.');
        // Goes through the whole block again, including the personal events that were passed over.
        // With tkBIRT, tkMARR the second token picks the relation list, and this round then
        // reports tkBIRT.
        for (const ClsSjabloonParameter& elke : soorten)
            a.eis(lijst, elke);
        return;
    }
}

// [_MATNOPUB], any number of events, [a list of words].
bool isMediakeuze(std::span<const ClsSjabloonParameter> p)
{
    // The span is a copy of the view, so trimming it leaves the caller's parameters alone.
    // Emptiness is tested again for the back, because the front may have been the only one. What
    // remains may be empty too, and then all_of is true.
    if (!p.empty() && p.front().isToken(tkMATNOPUB))
        p = p.subspan(1);
    if (!p.empty() && p.back().isTekst())
        p = p.first(p.size() - 1);
    return std::all_of(p.begin(), p.end(), [](const auto& soort) { return bevat(gebeurtenissen, soort); });
}

// The forms that a token works with although its rule is narrower. They pass; all else gets the rule's messages.
bool isRuimereVorm(const Aanroep& a)
{
    // Each case tests the number before it reads a parameter; keep that order, as a call may have
    // none.
    const bool eenGroep = a.aantal() == 1 && a.p[0].isGroep();
    switch (a.token) {
    case tkCALLTYPE:
        return a.p.empty();
    case tkPROGRESS:
    case tkRETU:
        return a.aantal() == 1 && a.p[0].isGetal();
    case tkKINCODE:
    case tkKINSDEGRCIVI:
    case tkKINSDEGRCANO:
        // The rule wants strings here, but the first two may be numbers as well. A third, when
        // given, must still be a string.
        return (a.aantal() == 2 || (a.aantal() == 3 && a.p[2].isTekst())) && !a.p[0].isToken() && !a.p[1].isToken();
    case tkSETORDE:
    case tkSETORDESORT:
        // The rule asks for three strings; a date token is accepted in the third place too.
        return a.aantal() == 3 && a.p[0].isTekst() && a.p[1].isTekst() && a.parser.tokenType(a.p[2].tokenId) == ttDatum;
    case tkFORMITEM: // a label without a value
        return a.aantal() == 5 && a.p[0].isTekst();
    case tkMATAMOU:
        // The check of tkMATAMOU stops at two parameters, so longer lists of events can pass only
        // through here.
        return isMediakeuze(a.p);
    case tkCLEAPATH:
        return eenGroep;
    default:
        // Any date token may take one group instead of its list of words.
        return eenGroep && a.parser.tokenType(a.token) == ttDatum;
    }
}

using Controle = std::function<void(const Aanroep&)>;

std::map<int, Controle> maakControles()
{
    std::map<int, Controle> controles;
    // Assigning replaces, so a token that is set twice keeps the later check. The special checks
    // below come after the rules and would win from them.
    const auto zet = [&](const Tokens& tokens, const Controle& controle) {
        for (const int token : tokens)
            controles[token] = controle;
    };
    const auto tokenEnString = [](const Tokens& lijst) {
        // The list is captured by value. Some callers pass a sum that is gone after the statement,
        // and a reference to it would dangle.
        return [lijst](const Aanroep& a) { controleerTokenEnString(a, lijst); };
    };
    const auto eenToken = [](const Tokens& lijst, const QString& tekst = u" gebruikt een token als parameter."_s) {
        return [lijst, tekst](const Aanroep& a) { controleerEenToken(a, lijst, tekst); };
    };
    for (const Regel& regel : maakRegels()) {
        // The vector of rules lives only as long as this loop, while the checks stay. Each check
        // therefore holds the rule itself, shared between the tokens of that rule so that its
        // lists aren't copied for every one.
        const auto gedeeld = std::make_shared<const Regel>(regel);
        zet(regel.tokens, [gedeeld](const Aanroep& a) { controleerRegel(a, *gedeeld); });
    }
    zet({tkFACT, tkFACTAMOU}, tokenEnString(feitsoorten));
    zet({tkCHIL, tkCHILAMOU, tkMOTH, tkMOTHAMOU, tkFATH, tkFATHAMOU}, tokenEnString(kindsoorten));
    zet({tkMARW, tkMARWAMOU}, tokenEnString(huwelijksgetuigen));
    zet({tkRELA, tkRELAAMOU}, tokenEnString(relatiesoorten));
    zet({tkWITN, tkWITNAMOU}, tokenEnString(getuigen));
    // Meets only what isMediakeuze has turned down, so in practice this serves to word the
    // message.
    zet({tkMATAMOU}, tokenEnString(gebeurtenissen + Tokens{tkMATNOPUB}));
    zet({tkFACTBEGI}, eenToken(feitsoorten));
    zet({tkMARWBEGI}, eenToken(huwelijksgetuigen));
    zet({tkRELABEGI}, eenToken(relatiesoorten));
    zet({tkCHILBEGI, tkMOTHBEGI, tkFATHBEGI}, eenToken(kindsoorten, u" gebruikt een token-parameter."_s));
    zet({tkCHILTYPE, tkPARETYPE}, controleerKindsoort);
    zet({tkDIALDEF}, controleerDialdef);
    zet({tkSETDEF}, controleerSetdef);
    zet({tkFILL}, controleerFill);
    zet({tkPHOTAMOU}, controleerPhotamou);
    zet({tkMATBEGI, tkPHOTBEGI}, controleerMediablok);
    return controles;
}
} // namespace

bool ClsSjabloonParserPreprocessor::controleerParameters(ClsSjabloonParser& parser, ClsSjabloonBestand& sjabloon,
                                                         const ClsSjabloonParserData& data, int token,
                                                         const Sjabloonparameters& parameters)
{
    // Built at the first call, when the global lists above are ready, and only read after that.
    static const std::map<int, Controle> controles = maakControles();
    const auto controle = controles.find(token);
    const Aanroep aanroep{parser, sjabloon, data, token, parameters};
    // The wider forms go first: a call that matches one skips its check completely, so nothing is
    // reported for it.
    if (controle != controles.end() && !isRuimereVorm(aanroep))
        controle->second(aanroep);
    // Says whether the token has a check here, not whether its parameters are right. A call with
    // errors also gives true; the errors themselves go out as messages.
    return controle != controles.end();
}

bool ClsSjabloonParserPreprocessor::controleerUses(ClsSjabloonParser& parser, ClsSjabloonBestand& sjabloon,
                                                   const ClsSjabloonParserData& data, const Sjabloonparameters& p)
{
    // At most one message: the first test that fails fills the text, and emptiness is tested
    // before p[0] is read. Unlike controleerParameters, this answers whether the parameters are
    // right, so true means that nothing was reported.
    QString fout;
    if (p.empty())
        fout = u"_USES heeft minimaal één parameter nodig"_s;
    else if (!p[0].isTekst())
        fout = u"De eerste parameter in _USES moet een string zijn"_s;
    else if (p.size() == 2 && !p[1].isTekst())
        fout = u"De tweede parameter in _USES moet een string zijn"_s;
    else if (p.size() > 2)
        fout = u"_USES heeft minimaal één en maximaal twee parameters nodig"_s;
    if (!fout.isEmpty())
        parser.meld(fout, msFout, sjabloon, data);
    return fout.isEmpty();
}
