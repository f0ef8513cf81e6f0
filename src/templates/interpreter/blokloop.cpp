/*
 * Reads a block token by token, runs the handler of each token, turns its outcome into text and
 * writes that. Text between tokens goes straight to the output while it is being read. Per block
 * it keeps whether all or some of the values were filled, and its answer decides whether a group
 * survives. After a value come its alternatives, then its filters, then a "?", and the code must
 * take them in that order. Once stoppen or terugkeren is set, tokens are still read but only to
 * find the end of the block.
 */
#include "dates/clsTijd.h"
#include "templates/nsSjabloonParserHelper.h"
#include "templates/waardetekens.h"
#include "tokenaanroep.h"
#include <QScopeGuard>

using namespace Qt::StringLiterals;

namespace
{
constexpr unsigned tokensPerVoortgangsstap = 5000;

// Item `nummer` of "a;b;c", where a backslash takes the next character as it is.
QString kiesUitLijst(QStringView lijst, int nummer)
{
    QString item;
    int huidig = 0;
    // With "a;b;c" number 1 gives "b". An empty item is a valid choice: number 1 of "a;;c" gives
    // an empty text.
    for (qsizetype i = 0; i < lijst.size() && huidig <= nummer; ++i) {
        if (lijst[i] == u';') {
            ++huidig;
            continue;
        }
        // Done for items that are not wanted as well, or an escaped ";" in them would shift the
        // count: "a\;b;c" has "a;b" as item 0. A backslash at the very end is dropped.
        if (lijst[i] == u'\\' && ++i == lijst.size())
            break;
        if (huidig == nummer)
            item += lijst[i];
    }
    // A number outside the list is written as a number: 5 with "a;b;c" gives "5", and -1 gives
    // "-1".
    return nummer < 0 || huidig < nummer ? QString::number(nummer) : item;
}

void getalNaarTekst(Tokenaanroep& t)
{
    // A text parameter is a list to choose from. Otherwise 0 counts as no value and leaves t.tekst
    // alone, unless a parameter was given: then "0" is written.
    if (t.parameter().isTekst())
        t.tekst = kiesUitLijst(t.parameter().tekst, t.getal);
    else if (t.getal != 0 || !t.parameters.empty())
        t.tekst = QString::number(t.getal);
}

void datumNaarTekst(Tokenaanroep& t)
{
    const ClsSjabloonParameter& vorm = t.parameter();
    // A parameter that came from a token is finished text; any other is the format for the date.
    t.tekst = vorm.isToken() ? vorm.tekst : NsSjabloonParserHelper::datumTijdTekst(t.datum, vorm.tekst);
    if (!t.parameters.empty())
        t.converteer = false;
}

void waardeNaarTekst(Tokenaanroep& t)
{
    // Any other form leaves t.tekst as the handler filled it.
    switch (t.uitvoervorm) {
    case uvGetal:
        return getalNaarTekst(t);
    case uvDatum:
        return datumNaarTekst(t);
    case uvTijd:
        t.tekst = ClsTijd(t.tijd).tijdNaarTekst(tfMinuten);
        break;
    case uvTijdSeconden:
        t.tekst = ClsTijd(t.tijd).tijdNaarTekst(tfSeconden);
        break;
    case uvTijdHonderdsten:
        t.tekst = ClsTijd(t.tijd).tijdNaarTekst(tfHonderdsten);
        break;
    }
}

// The parameters of a date are read after the token has run, so that the date parts among them can see its value.
void leesDatumparameters(Tokenaanroep& t)
{
    constexpr std::uint32_t jaarbits = 0xFFFE, jaarEenVoorChristus = 3;
    ClsSjabloonParserData data = t.data;
    // Only the copy for the parameters is changed: with none of the jaarbits set, 0x05120000
    // becomes 0x05120003. Date 0 stays 0, so no date remains no date.
    data.huidigeDatum = t.datum != 0 && (t.datum & jaarbits) == 0 ? t.datum | jaarEenVoorChristus : t.datum;
    data.aanroepsoort = asDatumparameter;
    t.parser.leesParameters(t.sjabloon, t.parameters, &t.persoon, data, true);
}

// One pass through one block.
class Blokloop
{
public:
    Blokloop(ClsSjabloonParser& parser, ClsSjabloonBestand& sjabloon, ClsSjabloonBestand& uitvoer,
             ClsSjabloonPersoonData& persoon, ClsSjabloonParserData& data)
        : parser(parser), sjabloon(sjabloon), uitvoer(uitvoer), persoon(persoon), data(data), blokmodus(data.modus)
    {
    }
    bool draai();

private:
    // Nothing is run or written in this state, but reading goes on so that the position ends up
    // behind the block.
    bool slaatOver() const { return parser.stoppen || parser.terugkeren; }
    bool slaRestVanGroepOver(int index);
    void voerUit(Tokenaanroep& t);
    void schrijfWaarde(Tokenaanroep& t);
    bool leesAlternatiefteken();
    void slaAlternatievenOver();

    ClsSjabloonParser& parser;
    ClsSjabloonBestand& sjabloon;
    ClsSjabloonBestand& uitvoer;
    ClsSjabloonPersoonData& persoon;
    ClsSjabloonParserData& data;
    // Copied at the start, because interpreteerBlok may change data.modus for a block that is run
    // with the same data.
    const int blokmodus;
    // A block without any value thus counts as filled, except under bmIets, where at least one
    // filled value is needed.
    bool allesGevuld = true, ietsGevuld = false;
    ClsSjabloonBestand prullenbak = ClsSjabloonBestand::prullenbak();
};

bool Blokloop::draai()
{
    // True for the condition itself only; blocks nested in it share the mode but lie deeper.
    const bool vergelijkNiveau = blokmodus == bmVergelijking && data.vergelijkDiepte == parser.blokdiepte;
    for (;;) {
        int index = 0;
        const int token = parser.identifiers.leesToken(sjabloon, slaatOver() ? prullenbak : uitvoer, index,
                                                       data.parameters, ClsSjabloonTokens::kopieren, vergelijkNiveau);
        // The end of the text also ends the block and counts as filled, as a text in memory has no
        // end token.
        if (token == tkGeen)
            return true;
        const ClsSjabloonIdentifier& woord = parser.identifiers.element(index);
        if (token != tkStilEinde)
            parser.debuggerStap(sjabloon, data, woord.naam);
        // Returns without looking for the end token; the blocks around this one make the same test
        // and leave too.
        if (parser.afgebroken()) {
            parser.stoppen = true;
            return false;
        }
        if (token == tkBRK)
            parser.stoppen = true;
        parser.tik();

        const bool isEinde = woord.heeft(tvEindeBlok);
        // One empty value has decided the fate of this [& &], so the rest is not run. An end token
        // is left to the normal path below.
        if (!allesGevuld && blokmodus == bmAlles && !isEinde && slaRestVanGroepOver(index))
            return false;

        Tokenaanroep t{parser, sjabloon, uitvoer, persoon, data, {}, token, index};
        t.uitvoervorm = woord.uitvoervorm;
        t.type = woord.type;
        // Those of a date wait until voerUit, when its value is known.
        if (!woord.heeft(tvGeenParameters) && woord.type != ttDatum)
            parser.leesParameters(sjabloon, t.parameters, &persoon, data);
        if (NsSjabloonParserHelper::isStuurtokentype(woord.type))
            sjabloon.slaLegeRestregelOver();

        if (isEinde)
            return blokmodus == bmIets ? ietsGevuld : allesGevuld;
        // While skipping, a block that opens here is passed over whole; otherwise its end token
        // would be taken for the end of this block.
        if (!slaatOver())
            voerUit(t);
        else if (woord.opentBlok())
            parser.slaHeelBlokOver(token, sjabloon, data);
    }
}

bool Blokloop::slaRestVanGroepOver(int index)
{
    // The token just read is handed back, so that the search meets it first. If it opens a block,
    // that block is then skipped as one and its end is not mistaken for that of the group.
    parser.identifiers.teruggelegdeIndex = index;
    if (parser.zoekEindtoken(sjabloon, data) != tkGroepEinde) {
        parser.meld(u"Geen &] gevonden"_s, msFout, sjabloon, data);
        return false;
    }
    sjabloon.slaLegeRestregelOver();
    return true;
}

void Blokloop::voerUit(Tokenaanroep& t)
{
    // roepFunctieAan jumps within the source that is being read, so in any other source than the
    // main template the name is written as plain text.
    if (t.token == tkFunctie && &sjabloon != parser.hoofdsjabloon)
        return uitvoer.schrijfTekst(t.naam());
    parser.verwerkToken(t);
    if (t.resultaat == Tokenaanroep::geenUitvoer || t.type == ttGeenWaarde)
        return;
    if (t.type == ttDatum || (t.token == tkSETEXP && t.uitvoervorm == uvDatum))
        leesDatumparameters(t);
    waardeNaarTekst(t);
    schrijfWaarde(t);
}

void Blokloop::schrijfWaarde(Tokenaanroep& t)
{
    const bool gevuld = !t.tekst.isEmpty() || t.resultaat == Tokenaanroep::gevuld;
    if (gevuld) {
        ietsGevuld = true;
        // Comes before the filters and the "?", which stand behind the last alternative and hold
        // for whichever one was filled.
        slaAlternatievenOver();
    } else if (leesAlternatiefteken()) {
        // An empty value with a "|" behind it leaves allesGevuld alone: the loop goes on with the
        // next alternative, and that one decides.
        return;
    }
    parser.pasFiltersToe(t, gevuld && t.converteer);
    // "?]" closes a comparison and is no condition. For a real one the value only chooses a half;
    // it is not written and does not touch allesGevuld.
    if (sjabloon.kijkTeken() == u'?' && sjabloon.kijkTeken(1) != u']') {
        sjabloon.leesTeken();
        return parser.verwerkVoorwaarde(t, gevuld);
    }
    allesGevuld &= gevuld;
    uitvoer.schrijfTekst(t.tekst);
}

bool Blokloop::leesAlternatiefteken()
{
    const auto begin = sjabloon.markeerpunt();
    if (sjabloon.leesTekenNaWitruimte() == u'|')
        return true;
    // The white space goes back too, as it belongs to the text when no "|" follows.
    sjabloon.herstelMarkeerpunt(begin);
    return false;
}

void Blokloop::slaAlternatievenOver()
{
    // `einde` stands before the "|" being tried. When an end token or nothing follows it, the
    // position returns there, so the block loop still meets that end.
    for (auto einde = sjabloon.markeerpunt(); leesAlternatiefteken(); einde = sjabloon.markeerpunt()) {
        int index = 0;
        const int token = parser.identifiers.leesTokenEenvoudig(sjabloon, prullenbak, index);
        const ClsSjabloonIdentifier& woord = parser.identifiers.element(index);
        if (token == tkGeen || woord.heeft(tvEindeBlok))
            return sjabloon.herstelMarkeerpunt(einde);
        parser.debuggerStap(sjabloon, data, woord.naam);
        if (woord.neemtParameters())
            parser.slaParametersOver(sjabloon, data);
        // _BEGI and _FUNCBEGI are named because eindtokenVan gives no end for them. A block that
        // is an alternative is skipped with all it holds, except after _WRITBEGI.
        if (token == tkBEGI || token == tkFUNCBEGI || (token != tkWRITBEGI && parser.eindtokenVan(token)))
            parser.slaHeelBlokOver(token, sjabloon, data);
    }
}
} // namespace

bool ClsSjabloonParser::interpreteerBlok(ClsSjabloonBestand& sjabloon, ClsSjabloonBestand& doel,
                                         ClsSjabloonPersoonData& persoon, ClsSjabloonParserData& data, bool isGroep)
{
    // The block must still be read past, or the caller would go on in the middle of it.
    if (stoppen || terugkeren) {
        slaBlokOver(sjabloon, data, true);
        return false;
    }
    // bmAlles holds for the [& &] itself and is not inherited: a nested block of another kind gets
    // bmIets. This changes the data of the caller, so callers that need their mode pass a copy.
    if (isGroep)
        data.modus = bmAlles;
    else if (data.modus == bmAlles)
        data.modus = bmIets;
    const Dieptewacht wacht(*this, sjabloon, data);
    ++blokdiepte;
    // Also lowers the depth when a nested block raises.
    const auto terug = qScopeGuard([this] { --blokdiepte; });
    return Blokloop(*this, sjabloon, doel, persoon, data).draai();
}

void ClsSjabloonParser::verwerkToken(Tokenaanroep& aanroep)
{
    static const Tokenhandlers& handlers = Tokenhandlers::alle();
    // After a request to stop, no handler starts any more.
    if (afgebroken())
        aanroep.geenWaarde();
    else if (const Tokenhandler* handler = handlers.zoek(aanroep.token))
        (*handler)(aanroep);
    else
        aanroep.waarschuwing(aanroep.naam() + u" is niet geïmplementeerd."_s);
}

void ClsSjabloonParser::tik()
{
    // Acts on every 5000th token only, so the cost per token stays small.
    if (++tokenteller % tokensPerVoortgangsstap != 0)
        return;
    if (voortgangEigen)
        thread.houdBij();
    else
        thread.voortgangStap();
}

QString ClsSjabloonParser::interpreteerTekst(const QString& tekst, ClsSjabloonPersoonData& persoon,
                                             ClsSjabloonParserData& data)
{
    QString geschreven;
    auto bron = ClsSjabloonBestand::leesUit(tekst);
    auto doel = ClsSjabloonBestand::schrijfIn(geschreven);
    // A _BRK that is under way is not about this text, which may be the name of the file that it ended.
    const bool gestopt = std::exchange(stoppen, false), terug = std::exchange(terugkeren, false);
    interpreteerBlok(bron, doel, persoon, data);
    // A _BRK in the text thus reaches the loop around it, while a _RETU in it goes no further than
    // the text.
    stoppen |= gestopt;
    terugkeren = terug;
    return geschreven;
}

QString ClsSjabloonParser::tekstAlsSjabloon(const QString& tekst, ClsSjabloonPersoonData& persoon)
{
    ClsSjabloonParserData data = nieuweBlokdata();
    data.aanroepsoort = asTekstAlsSjabloon;
    QString naam = Waardetekens::alsTekst(interpreteerTekst(tekst, persoon, data));
    NsSjabloonParserHelper::filterPad(naam);
    return naam;
}
