/*
 * Reads a template through before it runs and reports what is wrong with it. Each pass builds on
 * what the earlier ones left in the text and the parser: joined libraries supply functions, and
 * registered functions supply the parameter counts for the last pass. Nesting is followed by
 * recursion: one call of verzamelFuncties or controleerTokens covers one level and answers the
 * token that ended it, which the caller compares with the one it expects. The open blocks are also
 * kept in the parser's `lussen`, so that an end token can be matched with its beginning.
 */
#include "templates/clsSjabloonParserPreprocessor.h"
#include "platform/bestandssysteem.h"
#include "platform/vreemdbestand.h"
#include "services/nsBestand.h"
#include "settings/nsKwistelFolder.h"
#include "templates/interpreter/clsSjabloonParser.h"
#include "templates/sjabloonmappen.h"
#include <algorithm>

using namespace Qt::StringLiterals;
using namespace ClsSjabloonParserPreprocessor;

namespace
{
// What follows the name of a token that no longer does anything; empty for every other token.
QString waarschuwingVoor(const ClsSjabloonIdentifier& woord)
{
    switch (woord.id) {
    case tkSJABBEGI:
    case tkSJABINC:
        return u" is verouderd en wordt niet meer verwerkt. Gebruik de mogelijkheden met sets (verzamelingen)."_s;
    case tkFACTDES2:
    case tkFACTDES3:
    case tkFACTDES4:
    case tkHIDENOTE:
    case tkMETAINFO:
    case tkMETAEND:
    case tkMETAHOST:
    case tkMETAHOSTID:
    case tkMETAHOSTPW:
    case tkON:
    case tkOFF:
        return u" is verouderd en wordt niet meer verwerkt."_s;
    default:
        return woord.type == ttOudWoord ? u" wordt niet verwerkt."_s : QString();
    }
}

// The four passes over one template.
struct Doorloop {
    ClsSjabloonParser& parser;
    ClsSjabloonBestand& sjabloon;
    ClsSjabloonBestand& klad;
    ClsSjabloonParserData& data;

    void verwerkUses();
    eSjabloonReturnwaardeUses zoekBibliotheek(const QString& naam);
    int verzamelFuncties();
    void definieerFunctie(const Sjabloonparameters& parameters);
    int controleerTokens();
    bool openBlok(int token);
    void sluitBlok(int token);
    bool controleerLosToken(const ClsSjabloonIdentifier& woord, const Sjabloonparameters& parameters);
    void controleerBegiBlok();
    void controleerTest();
    void controleerFunctieaanroepen();

    // The entry is valid until the next function is registered.
    const ClsSjabloonIdentifier& leesToken()
    {
        int index = 0;
        // Once the parser has been broken off nothing more is read, and entry 0 is answered.
        if (!parser.afgebroken())
            parser.identifiers.leesToken(sjabloon, klad, index, data.parameters);
        return parser.identifiers.element(index);
    }
    Sjabloonparameters leesParameters()
    {
        Sjabloonparameters parameters;
        parser.leesParameters(sjabloon, parameters, nullptr, data);
        return parameters;
    }
    void fout(const QString& tekst) { parser.meld(tekst, msFout, sjabloon, data); }
    bool verwacht(int verwacht, int gevonden)
    {
        if (gevonden != verwacht)
            parser.meldVerwacht(verwacht, gevonden, msFout, sjabloon, data);
        return gevonden == verwacht;
    }
};

// A library is joined to the end of the text that is being read, so its own _USES come by as well.
void Doorloop::verwerkUses()
{
    while (const int token = leesToken().id) {
        if (token != tkUSES)
            continue;
        const Sjabloonparameters parameters = leesParameters();
        // parameters[0] may only be read after controleerUses has said that a library is named.
        // The result is kept for a library that wasn't found as well.
        if (controleerUses(parser, sjabloon, data, parameters))
            parser.inclusieresultaten.push_back(zoekBibliotheek(parameters[0].tekst));
    }
}

eSjabloonReturnwaardeUses Doorloop::zoekBibliotheek(const QString& naam)
{
    const auto voegToe = [&](const QString& map, const QString& extensie) {
        const QString pad = Bestandssysteem::zoekBestand(map + naam + extensie);
        // With ".." a name may reach a neighbouring template's library, but no other file of the user.
        const bool toegestaan = Bestandssysteem::ligtIn(pad, Bestandssysteem::zoekBestand(map)) ||
                                Bestandssysteem::ligtIn(pad, NsKwistelFolder::geefInvoegtoepassingenFolder()) ||
                                Bestandssysteem::ligtIn(pad, NsKwistelFolder::geefSjablonenFolder());
        // Join changes the text, so it stands last and runs only for a path that passed the tests
        // before it.
        return toegestaan && !Vreemdbestand::heeftVerborgenDeel(naam) && sjabloon.Join(pad);
    };
    // The first library that can be joined ends the search; one with the same name in a later
    // folder is not read. For usesSjabloonmap .cfg is a second choice after .ksjl.
    for (const Sjabloonmappen::Zoekmap& zoekmap : Sjabloonmappen::zoekmappen(parser.loop, sjabloon.naam())) {
        if (zoekmap.soort == usesLibUser && parser.loop.rapportZonderLibUser)
            continue;
        if (voegToe(zoekmap.pad, u".ksjl"_s) || (zoekmap.soort == usesSjabloonmap && voegToe(zoekmap.pad, u".cfg"_s)))
            return zoekmap.soort;
    }
    return usesNietGevonden;
}

int Doorloop::verzamelFuncties()
{
    const ClsSjabloonParser::Dieptewacht dieper(parser, sjabloon, data);
    for (;;) {
        const ClsSjabloonIdentifier& woord = leesToken();
        if (woord.id == tkGeen || woord.id == tkFUNCEND)
            return woord.id;
        // `woord` may not be used after this call, because definieerFunctie registers a function
        // and that can move the entries.
        if (woord.id == tkFUNCBEGI)
            definieerFunctie(leesParameters());
        else if (woord.neemtParameters())
            parser.slaParametersOver(sjabloon, data);
    }
}

void Doorloop::definieerFunctie(const Sjabloonparameters& parameters)
{
    if (parameters.empty())
        return fout(u" Functie zonder naam."_s);
    // This has to come before markeerpunt() is taken below, since that mark is where the body of
    // the function begins.
    sjabloon.slaLegeRestregelOver();
    // The first parameter is the function's own name, the others are its formal parameters: "f",
    // "a", "b" gives a function f with a and b.
    Sjabloonparameters formeel(parameters.begin() + 1, parameters.end());
    for (ClsSjabloonParameter& parameter : formeel)
        parameter.naam = parameter.tekst;
    // A library that is named twice defines its functions twice; the first definition holds.
    const QString& naam = parameters[0].tekst;
    if (parser.identifiers.voegFunctieToe(naam, sjabloon.markeerpunt(), formeel) && parser.debuggen)
        parser.thread.debuggerFunctieregel(naam);

    // The body is read with a copy of the data, so the formal parameters are known inside it and
    // are gone after its _FUNCEND. A function defined within the body sees those of the outer one
    // too.
    ClsSjabloonParserData binnen = data;
    binnen.parameters.insert(binnen.parameters.end(), formeel.begin(), formeel.end());
    verwacht(tkFUNCEND, Doorloop{parser, sjabloon, klad, binnen}.verzamelFuncties());
}

int Doorloop::controleerTokens()
{
    const ClsSjabloonParser::Dieptewacht dieper(parser, sjabloon, data);
    for (;;) {
        const ClsSjabloonIdentifier& woord = leesToken();
        // A refused block answers its own opening token. That is no end token, so the caller
        // reports it as unexpected.
        if (woord.id == tkGeen || (woord.opentBlok() && !openBlok(woord.id)))
            return woord.id;
        if (woord.heeft(tvEindeBlok)) {
            // _ELSE ends this level but not the block: the entry in `lussen` stays until the _END
            // that follows.
            if (woord.id != tkELSE)
                sluitBlok(woord.id);
            return woord.id;
        }
        // The flag is about the program's own tokens; a function of the template says itself what it takes.
        const bool geen = woord.heeft(tvGeenParameters) && woord.parameters.empty();
        const Sjabloonparameters parameters = geen ? Sjabloonparameters() : leesParameters();
        if (parameters.empty() && woord.heeft(tvParametersNodig))
            fout(woord.naam + u": parameters ontbreken"_s);

        if (const int eindtoken = ClsSjabloonParser::eindtokenVan(woord.id)) {
            controleerParameters(parser, sjabloon, data, woord.id, parameters);
            // A wrong end token is reported here and then handed to the level above, which may be
            // waiting for it. If a loop is left open inside _BEGI … _END, the loop reports the
            // _END, and controleerBegiBlok still receives it as its own.
            if (const int gevonden = controleerTokens(); !verwacht(eindtoken, gevonden))
                return gevonden;
            controleerTest();
        } else if (woord.type == ttDatum) {
            controleerParameters(parser, sjabloon, data, woord.id, parameters);
        } else if (controleerLosToken(woord, parameters)) {
            controleerTest();
        }
    }
}

// False: the block stands inside one of its own kind, and may not.
bool Doorloop::openBlok(int token)
{
    // This has to be determined before the push below, or the token would find itself among the
    // open blocks.
    const bool isGenestInZichzelf = !ClsSjabloonParser::inCodeblok(token) && parser.bevatLus(token);
    parser.lussen.push_back({token});
    if (isGenestInZichzelf)
        fout(parser.tokenNaam(token) + u" kan niet in een codeblok gedefinieerd worden"_s);
    return !isGenestInZichzelf;
}

void Doorloop::sluitBlok(int token)
{
    // With no block open this stays tkGeen, which is then compared like any other token. An entry
    // is removed even when it doesn't match, so that one mistake uses up one block.
    int open = tkGeen;
    if (!parser.lussen.empty()) {
        open = parser.lussen.back().token;
        parser.lussen.pop_back();
    }
    if (ClsSjabloonParser::begintokenVan(token) != open)
        parser.meldBegintokenFout(token, open, msFout, sjabloon, data);
}

// False: the token needs no check, and neither does a test behind it.
bool Doorloop::controleerLosToken(const ClsSjabloonIdentifier& woord, const Sjabloonparameters& parameters)
{
    // This is set during the check, so it already holds when the template runs.
    if (woord.id == tkMETAPATH)
        parser.loop.rapportMapNieuw = rmVanSjabloon;

    if (woord.id == tkBEGI)
        controleerBegiBlok();
    else if (woord.id == tkFUNCBEGI)
        verwacht(tkFUNCEND, controleerTokens());
    else if (const QString waarschuwing = waarschuwingVoor(woord); !waarschuwing.isEmpty())
        parser.meld(woord.naam + waarschuwing, msWaarschuwing, sjabloon, data);
    else
        return controleerParameters(parser, sjabloon, data, woord.id, parameters);
    return true;
}

void Doorloop::controleerBegiBlok()
{
    // A block has one or two parts. _BEGI … _ELSE … _END takes two calls, which answer tkELSE and
    // tkEND; a second _ELSE is reported, because after the first only tkEND will do.
    const int einde = controleerTokens();
    verwacht(tkEND, einde == tkELSE ? controleerTokens() : einde);
}

void Doorloop::controleerTest()
{
    // A question mark directly behind the token starts a test, but "?]" does not. Peeking leaves
    // the text where it is for the caller.
    if (sjabloon.kijkTeken() != u'?' || sjabloon.kijkTeken(1) == u']')
        return;
    ClsSjabloonTokens& tokens = parser.identifiers;
    if (tokens.element(tokens.laatsteIndex).heeft(tvGeenTest))
        return fout(parser.tokenNaam(tokens.huidigToken()) + u" kan niet gevolgd worden door een test."_s);
    const int volgende = leesToken().id;
    // The token behind the test was only read to look at it. Putting it back lets controleerTokens
    // read the _BEGI itself and open its block; without this the matching _END would find no
    // beginning.
    tokens.teruggelegdeIndex = tokens.laatsteIndex;
    if (volgende != tkBEGI)
        fout(u" Geen _BEGI achter een test."_s);
}

void Doorloop::controleerFunctieaanroepen()
{
    // All functions are registered by now, so a call may stand before the definition. Only names
    // with formal parameters and directly followed by a parenthesis are counted: a function with
    // two that is called with one gives a message.
    for (;;) {
        const ClsSjabloonIdentifier& woord = leesToken();
        if (woord.id == tkGeen)
            return;
        const std::size_t nodig = woord.parameters.size();
        if (nodig > 0 && sjabloon.kijkTeken() == u'(' && leesParameters().size() != nodig)
            fout(u"Functie "_s + woord.naam + u" heeft "_s + QString::number(nodig) +
                 (nodig == 1 ? u" parameter"_s : u" parameters"_s) + u" nodig."_s);
    }
}
} // namespace

void ClsSjabloonParserPreprocessor::verwerk(ClsSjabloonParser& parser, ClsSjabloonBestand& sjabloon,
                                            ClsSjabloonBestand& klad)
{
    // The phase is set before the first token is read and is still `controleren` when this
    // returns.
    parser.fase = ClsSjabloonParser::controleren;
    ClsSjabloonParserData data;
    Doorloop doorloop{parser, sjabloon, klad, data};
    doorloop.verwerkUses();
    sjabloon.naarBegin();
    // A function that is defined further on isn't known yet, so an _FUNCEND in its quoted parameter ends nothing.
    while (doorloop.verzamelFuncties() != tkGeen)
        continue;
    sjabloon.naarBegin();
    doorloop.controleerTokens();
    sjabloon.naarBegin();
    doorloop.controleerFunctieaanroepen();
}

int ClsSjabloonParserPreprocessor::controleerTokens(ClsSjabloonParser& parser, ClsSjabloonBestand& sjabloon,
                                                    ClsSjabloonBestand& klad, ClsSjabloonParserData& data)
{
    // Starts at the current place in the text, without going back to the beginning, and uses the
    // caller's data.
    return Doorloop{parser, sjabloon, klad, data}.controleerTokens();
}
