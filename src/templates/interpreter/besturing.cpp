/*
 * Runs the control flow of a template straight from its text: conditions, groups, comparisons,
 * loops, swaps of person and function calls. A handler either runs the block behind its token
 * through interpreteerBlok or skips it by searching for the end token. Both ways read past that
 * end token, which is what lets loops and calls save a read position, jump and come back. Handlers
 * change a copy of the block data, so nothing leaks to the code around the block. The flags
 * stoppen and terugkeren carry a _BRK or _RETU outward through the nested blocks.
 */
#include "platform/nsTekst.h"
#include "services/sorteer.h"
#include "templates/nsSjabloonParserHelper.h"
#include "templates/waardetekens.h"
#include "tokenaanroep.h"
#include <algorithm>

using namespace Qt::StringLiterals;

// ---- Skipping

int ClsSjabloonParser::zoekEindtoken(ClsSjabloonBestand& sjabloon, const ClsSjabloonParserData& data)
{
    // Each nested block costs a recursion, so each call holds a guard that raises before the stack
    // runs out.
    const Dieptewacht wacht(*this, sjabloon, data);
    auto prullenbak = ClsSjabloonBestand::prullenbak();
    for (;;) {
        int index = 0;
        const int token = identifiers.leesToken(sjabloon, prullenbak, index, {});
        const ClsSjabloonIdentifier& woord = identifiers.element(index);
        // Every end token stops the search, fitting or not; the caller compares. It has been read
        // by then, so the position stands behind it.
        if (token == tkGeen || woord.heeft(tvEindeBlok))
            return token;
        if (woord.neemtParameters())
            slaParametersOver(sjabloon, data); // a quoted text in them may look like the end of the block
        if (!woord.opentBlok() && woord.type != ttOudBlok && woord.type != ttOudeLus)
            continue;
        // eindtokenVan answers tkGeen for _BEGI and _FUNCBEGI, so their ends are named here.
        const int verwacht = token == tkBEGI ? tkEND : token == tkFUNCBEGI ? tkFUNCEND : eindtokenVan(token);
        if (verwacht == tkGeen)
            continue;
        // A _BEGI block may have two halves: the first search then stops at _ELSE and a second one
        // goes on to _END.
        int gevonden = zoekEindtoken(sjabloon, data);
        if (token == tkBEGI && gevonden == tkELSE)
            gevonden = zoekEindtoken(sjabloon, data);
        // A wrong end token is handed outward, since it may belong to an enclosing block. In
        // "_LOOPBEGI _BEGI _LOOPEND" the inner search reports the missing _END and returns
        // _LOOPEND, which is just what the search for the loop expects.
        if (gevonden != verwacht) {
            meldVerwacht(verwacht, gevonden, msFout, sjabloon, data);
            return gevonden;
        }
    }
}

void ClsSjabloonParser::slaBlokOver(ClsSjabloonBestand& sjabloon, const ClsSjabloonParserData& data, bool slaRegelOver)
{
    zoekEindtoken(sjabloon, data);
    if (slaRegelOver)
        sjabloon.slaLegeRestregelOver();
}

// Also the second half of a condition.
void ClsSjabloonParser::slaHeelBlokOver(int begintoken, ClsSjabloonBestand& sjabloon, const ClsSjabloonParserData& data)
{
    if (zoekEindtoken(sjabloon, data) == tkELSE && begintoken == tkBEGI)
        zoekEindtoken(sjabloon, data);
}

// ---- Conditions

void ClsSjabloonParser::verwerkVoorwaarde(Tokenaanroep& t, bool waar)
{
    // The "?" has been read by the caller; white space may stand between it and _BEGI.
    while (ClsSjabloonBestand::isWitruimte(t.sjabloon.kijkTeken()))
        t.sjabloon.leesTeken();
    int index = 0;
    if (identifiers.leesTokenEenvoudig(t.sjabloon, t.uitvoer, index) != tkBEGI)
        t.fout(u"_BEGI verwacht"_s);
    debuggerStap(t.sjabloon, t.data, identifiers.element(index).naam);
    t.sjabloon.slaLegeRestregelOver();

    // Runs or skips one half, and answers the token that ended it.
    const auto helft = [&](bool doen) {
        if (doen)
            t.interpreteerBlok(t.persoon, t.data);
        else
            t.slaBlokOver();
        return identifiers.huidigToken();
    };
    // At most one half runs. With `waar` false, "_BEGI a _ELSE b _END" skips a, ends on _ELSE and
    // then runs b; without _ELSE the first half ends on _END and nothing is written.
    const int einde = helft(waar);
    if (einde == tkELSE ? helft(!waar) != tkEND : einde != tkEND)
        t.fout(waar || einde == tkELSE ? u"_END verwacht"_s : u"_ELSE of _END verwacht"_s);
}

namespace
{
// Below 0, 0 or above 0. Two numbers compare as numbers, and beside a number nothing counts as 0.
int vergelijkOperanden(const QString& links, const QString& rechts)
{
    using namespace NsSjabloonParserHelper;
    int a = 0, b = 0;
    int soortA = tekstNaarGetal(a, links), soortB = tekstNaarGetal(b, rechts);
    // This brings both operands to one kind, so soortA then speaks for both. The kind matters: as
    // a number 9 comes before 10, as a text after it.
    maakOperandenGelijk(a, links, soortA, b, rechts, soortB);
    return soortA == osTekst ? links.compare(rechts) : oplopend(a, b);
}
} // namespace

// The lexer has written the operator as a group of its own: "a [&<=&] b".
bool ClsSjabloonParser::vergelijkVoorwaarde(QStringView voorwaarde)
{
    const QString tekst = NsTekst::trim(voorwaarde);
    const qsizetype begin = tekst.indexOf(u"[&");
    // Without an operator the condition holds when any text is left after trimming. The size test
    // also guarantees that `rest` has a first character for the code below.
    if (begin < 0 || begin + 2 == tekst.size())
        return !tekst.isEmpty();
    const QStringView rest = QStringView(tekst).sliced(begin + 2);
    const bool ofGelijk = rest.sliced(1).startsWith(u'=');
    // For "a [&<=&] b" `rest` is "<=&] b", `einde` is 2 and the right operand starts at 4. Without
    // a closing "&]" the right operand is empty.
    const qsizetype einde = rest.indexOf(u"&]");
    QString rechts = einde < 0 ? QString() : rest.sliced(einde + 2).toString();
    // Later group marks are dropped, so a second operator becomes plain text: "a [&=&] b [&=&] c"
    // compares "a" with "b = c".
    rechts.remove(u"[&"_s).remove(u"&]"_s);

    const auto alsOperand = [](const QString& deel) { return NsTekst::trim(Waardetekens::alsTekst(deel)); };
    const int orde = vergelijkOperanden(alsOperand(tekst.first(begin)), alsOperand(rechts));
    // The first character alone chooses the comparison; a "=" behind it matters only for "<" and
    // ">". So "3 [&<=&] 3" has order 0 and holds through ofGelijk, and an unknown operator holds
    // whatever the operands are.
    switch (rest.front().unicode()) {
    case u'=':
        return orde == 0;
    case u'!':
        return orde != 0;
    case u'<':
        return orde < 0 || (ofGelijk && orde == 0);
    case u'>':
        return orde > 0 || (ofGelijk && orde == 0);
    default:
        return true;
    }
}

// ---- Functions

void ClsSjabloonParser::roepFunctieAan(Tokenaanroep& t)
{
    const ClsSjabloonIdentifier& functie = identifiers.element(t.tokenIndex);
    const std::size_t nodig = functie.parameters.size();
    Sjabloonparameters actueel;
    // A function without parameters does not look for any, so a "(" behind its name stays ordinary
    // text.
    if (nodig > 0)
        leesParameters(t.sjabloon, actueel, &t.persoon, t.data, true);
    if (actueel.size() != nodig)
        t.fout(u"Functie %1 heeft %2 parameter%3 nodig."_s.arg(functie.naam, QString::number(nodig),
                                                               nodig == 1 ? QString() : u"s"_s));
    // Surplus values are dropped; when there are too few, the last names simply get no value. The
    // loop below pairs names and values by position.
    actueel.resize(std::min(nodig, actueel.size()));
    for (std::size_t i = 0; i < actueel.size(); ++i)
        actueel[i].naam = functie.parameters[i].tekst;
    if (stoppen || terugkeren) // a group among the parameters has ended what the call stands in
        return t.geenWaarde();

    constexpr int meesteFlowregels = 10'000, diepsteInspringing = 40;
    if (debuggen && flowregels.size() < meesteFlowregels)
        flowregels << QString(2 * std::min(functiediepte, diepsteInspringing), u' ') + functie.naam;

    // The body gets a copy with its own parameters, so those of the caller are back as soon as the
    // call ends.
    ClsSjabloonParserData data = t.data;
    data.parameters = std::move(actueel);
    auto doel = ClsSjabloonBestand::schrijfIn(t.tekst);
    // A call is a jump in the same source: remember the place behind the call, read the body at
    // its definition, and return. The body writes into t.tekst, not into the output.
    const auto terug = t.sjabloon.markeerpunt();
    t.sjabloon.herstelMarkeerpunt(functie.definitiepunt);
    ++functiediepte;
    interpreteerBlok(t.sjabloon, doel, t.persoon, data);
    --functiediepte;
    // While the rest of a function is skipped after a _RETU, a _BRK met there still sets stoppen.
    // It was false at the start of the call, so clearing it undoes only that. Without a _RETU a
    // _BRK stays in force for the caller.
    if (std::exchange(terugkeren, false))
        stoppen = false;
    t.sjabloon.herstelMarkeerpunt(terug);

    // The text has been written by a template already and must not be converted again as a value.
    // When it holds nothing but white space it is emptied, so that alternatives and conditions
    // behind the call see an empty value.
    t.converteer = false;
    if (std::all_of(t.tekst.cbegin(), t.tekst.cend(),
                    [](QChar c) { return ClsSjabloonBestand::isWitruimte(c.unicode()); }))
        t.tekst.clear();
}

// ---- The open loops

const StructBegintoken* ClsSjabloonParser::zoekLus(int token) const
{
    // Searched from the back, as the innermost loop stands last. The pointer leads into the
    // vector, so it must not be kept while loops open or close.
    const auto lus = std::find_if(lussen.rbegin(), lussen.rend(), [&](const auto& l) { return l.token == token; });
    return lus == lussen.rend() ? nullptr : &*lus;
}

bool ClsSjabloonParser::setNietInLus(const QString& setnaam) const
{
    for (const StructBegintoken& lus : lussen)
        for (const int token : {tkRELABEGI, tkCHILBEGI, tkFATHBEGI, tkMOTHBEGI, tkPHOTBEGI, tkMATBEGI, tkSETBEGI})
            if (lus.token == token)
                return lus.tekst != setnaam;
    // No walk is open; a plain _LOOPBEGI does not count as one.
    return true;
}

// ---- The tokens

namespace
{
void groep(Tokenaanroep& t)
{
    ClsSjabloonParserData data = t.data;
    if (t.token == tkWaardeBegin)
        data.modus = bmIets;
    auto doel = ClsSjabloonBestand::schrijfIn(t.tekst);
    t.converteer = false;
    // When the block does not count as filled, its literal text goes too: one empty value in [& &]
    // makes the whole group vanish.
    if (t.parser.interpreteerBlok(t.sjabloon, doel, t.persoon, data, t.token == tkGroepBegin))
        t.resultaat = Tokenaanroep::gevuld;
    else
        t.tekst.clear();
}

void vergelijking(Tokenaanroep& t)
{
    ClsSjabloonParserData data = t.data;
    data.aanroepsoort = asVergelijking;
    data.modus = bmVergelijking;
    // interpreteerBlok raises blokdiepte before it reads, so this number fits the condition itself
    // and no block nested in it. At depth 3 it becomes 4, while a group inside the condition runs
    // at 5.
    data.vergelijkDiepte = t.parser.blokdiepte + 1;
    QString voorwaarde;
    auto doel = ClsSjabloonBestand::schrijfIn(voorwaarde);
    t.parser.interpreteerBlok(t.sjabloon, doel, t.persoon, data);
    // The condition is known only now that it has run. That is why Blokloop::draai leaves out the
    // step for the closing token and both steps are given here.
    t.parser.debuggerStap(t.sjabloon, data, voorwaarde);
    t.parser.debuggerStap(t.sjabloon, data, u"?]");
    // The text of the condition is never written; t.resultaat alone tells a following "?" which
    // half to run.
    if (ClsSjabloonParser::vergelijkVoorwaarde(voorwaarde))
        t.resultaat = Tokenaanroep::gevuld;
}

void lus(Tokenaanroep& t)
{
    const auto begin = t.sjabloon.markeerpunt();
    const ClsSjabloonParser::Lus open(t.parser, tkLOOPBEGI);
    std::uint32_t ronde = 0;
    // The body runs at least once. Each round starts from the same position and a new copy of the
    // data; volgnummer counts from 1, and `eerste` stays true in later rounds if it was true
    // outside the loop.
    do {
        t.sjabloon.herstelMarkeerpunt(begin);
        ClsSjabloonParserData data = t.data;
        data.eerste |= ronde == 0;
        data.volgnummer = int(++ronde);
        t.interpreteerBlok(t.persoon, data);
    } while (!t.lusOnderbroken());
}

void wissel(Tokenaanroep& t)
{
    t.geenWaarde();
    if (!t.data.anderePersoon)
        return t.slaBlokOver();
    ClsSjabloonParserData data = t.data;
    // The two persons change places, so a swap nested in this block leads back to the first one.
    data.anderePersoon = &t.persoon;
    t.interpreteerBlok(*t.data.anderePersoon, data);
}

void keerTerug(Tokenaanroep& t)
{
    // Copied before the parameters are cleared. They must go, because getalNaarTekst and
    // datumNaarTekst would take them for a list or a date format.
    const ClsSjabloonParameter waarde = t.parameter();
    t.parameters.clear();
    if (waarde.isTekst())
        t.geefTekst(waarde.tekst);
    else
        t.geefGetal(waarde.getal);

    // The block loop must still meet the end of its block; from a nested one the way leads on to that of the function.
    const int einde = t.parser.zoekEindtoken(t.sjabloon, t.data);
    // Moved back to before the end token, so that the block loop reads it again and ends in the
    // normal way.
    if (einde != tkGeen)
        t.sjabloon.herstelMarkeerpunt(t.parser.identifiers.tokenbegin);
    // At _FUNCEND the block loop ends the function by itself. A text that runs from memory does
    // not set the flag either.
    if (einde != tkFUNCEND && t.parser.functiediepte > 0 && !t.sjabloon.inGeheugen())
        t.parser.terugkeren = true;
}
} // namespace

void vulBesturingstokens(Tokenhandlers& tabel)
{
    tabel.zet({tkGroepBegin, tkWaardeBegin}, groep);
    tabel.zet(tkStilBegin, vergelijking);
    tabel.zet(tkLOOPBEGI, lus);
    tabel.zet(tkSWAPBEGI, wissel);
    // These give no value of their own; Blokloop::draai acts on _BRK before any handler is called.
    tabel.zet({tkBEGI, tkELSE, tkEND, tkBRK}, [](Tokenaanroep& t) { t.geenWaarde(); });

    tabel.zet(tkFunctie, [](Tokenaanroep& t) { t.parser.roepFunctieAan(t); });
    // A definition met on the way is skipped; its body runs only through roepFunctieAan.
    tabel.zet(tkFUNCBEGI, [](Tokenaanroep& t) {
        t.slaBlokOver();
        t.geenWaarde();
    });
    tabel.zet(tkRETU, keerTerug);
    // Tells a template from where it is run: vergelijking, leesDatumparameters and
    // tekstAlsSjabloon each set their own aanroepsoort.
    tabel.zet(tkCALLTYPE, [](Tokenaanroep& t) { t.getal = t.data.aanroepsoort; });

    tabel.zet({tkINFOON, tkINFOOFF}, [](Tokenaanroep& t) { t.parser.informatieAan = t.token == tkINFOON; });
    tabel.zet({tkWARNON, tkWARNOFF}, [](Tokenaanroep& t) { t.parser.waarschuwingenAan = t.token == tkWARNON; });
    tabel.zetZonderWerking({tkRECO, tkLIST, tkLISTEND, tkPERSBEGI, tkPERSEND, tkON, tkOFF});
}
