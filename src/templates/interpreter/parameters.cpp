/*
 * Reads the bracketed list behind a token into parameters, skips such a list when the token isn't
 * executed, and turns parameters into numbers. leesParameters handles the brackets and leaves the
 * items to Parameterlezer, where the first character decides: a quote starts a text, a digit or
 * minus a number, and the rest is a word or a [: :] group that runs at once as a block.
 * slaParametersOver follows the same grammar without making values, so a change in the syntax has
 * to be made in both. Both put back `identifiers.laatsteIndex`, so that it still points to the
 * token that the list belongs to.
 */
#include "clsSjabloonParser.h"
#include "platform/nsTekst.h"
#include "templates/clsSjabloonParserPreprocessor.h"
#include "templates/waardetekens.h"

using namespace Qt::StringLiterals;

namespace
{
// Reads what stands between the brackets of one parameter list.
struct Parameterlezer {
    ClsSjabloonParser& parser;
    ClsSjabloonBestand& sjabloon;
    // Null when the template is only being checked: a group is then examined instead of run.
    ClsSjabloonPersoonData* persoon;
    ClsSjabloonParserData& data;
    // True keeps values in the form that the output needs; false turns them into plain text, for
    // use as a name or an operand.
    bool voorUitvoer;

    void stap(QStringView tekst) const { parser.debuggerStap(sjabloon, data, tekst); }

    // Takes the white space but not the character it answers, which is 0 at the end of the
    // template.
    char16_t kijkNaWitruimte() const
    {
        while (ClsSjabloonBestand::isWitruimte(sjabloon.kijkTeken()))
            sjabloon.leesTeken();
        return sjabloon.kijkTeken();
    }

    // There is no escape character: the text runs to the next quote and can't contain one.
    void leesTekst(ClsSjabloonParameter& parameter) const
    {
        sjabloon.leesTeken();
        const auto begin = sjabloon.markeerpunt();
        stap(u"\"");
        while (sjabloon.kijkTeken() != u'"' && sjabloon.kijkTeken() != 0)
            sjabloon.leesTeken();
        parameter.zetTekst(sjabloon.gelezenSinds(begin).toString());
        if (sjabloon.kijkTeken() == 0) {
            const auto einde = sjabloon.markeerpunt();
            // Back to the start for a moment, so that the message names the line where the text
            // begins and not the last line of the template. Afterwards reading goes on at the end,
            // and leesLijst stops there.
            sjabloon.herstelMarkeerpunt(begin);
            parser.meld(u"String niet afgesloten met een \""_s, msFout, sjabloon, data);
            sjabloon.herstelMarkeerpunt(einde);
        } else {
            sjabloon.leesTeken();
        }
        stap(parameter.tekst);
        stap(u"\"");
    }

    void leesGetal(ClsSjabloonParameter& parameter) const
    {
        const bool negatief = sjabloon.kijkTeken() == u'-';
        if (negatief)
            sjabloon.leesTeken();
        std::uint32_t waarde = 0; // wraps around
        while (NsTekst::isCijfer(sjabloon.kijkTeken()))
            waarde = waarde * 10 + (sjabloon.leesTeken() - u'0');
        // The subtraction is unsigned, so it can't overflow: 5 becomes 4294967291, which as an int
        // is -5. A minus without digits gives 0.
        parameter.zetGetal(int(negatief ? 0 - waarde : waarde));
        if (parser.debuggen)
            stap(QString::number(parameter.getal));
    }

    // A bracket word is the bracket and one character more, enough to recognise [: without reading
    // into the group. With any other sign in front the name is empty and nothing is read.
    QStringView leesNaam() const
    {
        const auto begin = sjabloon.markeerpunt();
        if (sjabloon.kijkTeken() == u'[') {
            sjabloon.leesTeken();
            if (sjabloon.kijkTeken() != 0)
                sjabloon.leesTeken();
        } else {
            while (QChar::isLetterOrNumber(sjabloon.kijkTeken()) || sjabloon.kijkTeken() == u'_')
                sjabloon.leesTeken();
        }
        return sjabloon.gelezenSinds(begin);
    }

    void leesGroep(ClsSjabloonParameter& parameter) const
    {
        // A copy, so that the changes for the group don't reach the block in which the list
        // stands.
        ClsSjabloonParserData groep = data;
        const bool vanDatum = data.aanroepsoort == asDatumparameter;
        // Only an ordinary call becomes asParameter; a block that already runs in a special way
        // passes its kind on to its groups.
        if (data.aanroepsoort == asGewoon)
            groep.aanroepsoort = asParameter;
        if (vanDatum)
            groep.modus = bmIets;
        parameter.zetToken(tkWaardeBegin, ClsSjabloonParameter::groepIndex);
        parameter.isUitkomst = true;
        if (persoon) {
            auto doel = ClsSjabloonBestand::schrijfIn(parameter.tekst);
            // The block writes directly into the text of the parameter. For a date, a group
            // without any filled value leaves nothing behind, not even its fixed text; elsewhere
            // that text stays.
            if (!parser.interpreteerBlok(sjabloon, doel, *persoon, groep) && vanDatum)
                parameter.tekst.clear();
            if (!voorUitvoer)
                parameter.tekst = Waardetekens::alsTekst(parameter.tekst);
            else if (!vanDatum && !Waardetekens::isFormaat(parser.uitvoerformaat))
                Waardetekens::maakVeilig(parameter.tekst);
        } else {
            // Checking only: the output is thrown away. The begin token has been read here
            // already, so it has to be put on `lussen` by hand before the check goes on inside the
            // group.
            auto klad = ClsSjabloonBestand::prullenbak();
            parser.lussen.push_back({tkWaardeBegin});
            ClsSjabloonParserPreprocessor::controleerTokens(parser, sjabloon, klad, groep);
        }
        stap(parameter.tekst);
    }

    void leesWoord(ClsSjabloonParameter& parameter) const
    {
        const QStringView naam = leesNaam();
        if (naam.startsWith(u'['))
            stap(u"[");
        const int index = parser.identifiers.zoek(naam);
        const int token = parser.identifiers.element(index).id;
        // Known words go first, so a formal parameter with the same name as one can't be reached.
        // Next come the parameters of the running template function, and a name found in neither
        // stands for itself as text.
        if (index < 0) {
            const ClsSjabloonParameter* eigen = ClsSjabloonTokens::zoekParameter(data.parameters, naam);
            const QString tekst = eigen ? eigen->waarde() : naam.toString();
            parameter.zetTekst(voorUitvoer ? tekst : Waardetekens::alsTekst(tekst));
            // The mark travels along when a function passes its parameter on, so
            // bestandsnaamsjabloon still recognises the result of a group there.
            parameter.isUitkomst = eigen && eigen->isUitkomst;
        } else if (token == tkWaardeBegin) {
            leesGroep(parameter);
        } else {
            // The token is only noted, not executed; Tokenaanroep::evalueer does that when a
            // handler wants its value.
            parameter.zetToken(token, index);
            parameter.tekst = parser.identifiers.element(index).naam;
            stap(parameter.tekst);
        }
    }

    // Answers the character that ended the list, which is not read.
    char16_t leesLijst(Sjabloonparameters& parameters) const
    {
        // The closing bracket is tested again after a comma, so (1,) gives one parameter. In (1 2)
        // reading stops at the 2, which becomes the answer.
        for (char16_t teken = kijkNaWitruimte(); teken != u')'; teken = kijkNaWitruimte()) {
            ClsSjabloonParameter parameter;
            if (teken == u'"')
                leesTekst(parameter);
            else if (NsTekst::isCijfer(teken) || teken == u'-')
                leesGetal(parameter);
            else
                leesWoord(parameter);
            parameters.push_back(std::move(parameter));
            if (kijkNaWitruimte() != u',')
                break;
            sjabloon.leesTeken();
            stap(u",");
        }
        return sjabloon.kijkTeken();
    }
};
} // namespace

// A token without a list is no error: the white space is given back too and `parameters` stays as
// it was. New items are added behind those already in it.
void ClsSjabloonParser::leesParameters(ClsSjabloonBestand& sjabloon, Sjabloonparameters& parameters,
                                       ClsSjabloonPersoonData* persoon, ClsSjabloonParserData& data, bool voorUitvoer)
{
    const auto begin = sjabloon.markeerpunt();
    if (sjabloon.leesTekenNaWitruimte() != u'(')
        return sjabloon.herstelMarkeerpunt(begin);
    const int tokenIndex = identifiers.laatsteIndex;
    const int haakjesregel = sjabloon.regel();
    debuggerStap(sjabloon, data, u"(");

    const char16_t slot = Parameterlezer{*this, sjabloon, persoon, data, voorUitvoer}.leesLijst(parameters);
    identifiers.laatsteIndex = tokenIndex; // a group among the parameters has read other tokens
    const auto voorSlot = sjabloon.markeerpunt();
    sjabloon.leesTeken();
    if (slot == u')')
        return debuggerStap(sjabloon, data, u")");
    // A text in memory has no source lines, so the line of the main template is used for the
    // bracket.
    const int regel = sjabloon.inGeheugen() ? positie(sjabloon).regel : sjabloon.bronregelVanRegel(haakjesregel);
    meld(u"Verwacht ) in plaats van %1. Het openingshaakje staat op regel %2 na token %3"_s.arg(
             slot ? QString(QChar(slot)) : QString(), QString::number(regel), identifiers.element(tokenIndex).naam),
         msWaarschuwing, sjabloon, data);
    // The character that stood in place of the bracket was read only for the message; it belongs
    // to the text behind the list and must be read again.
    sjabloon.herstelMarkeerpunt(voorSlot);
}

// The same steps as above without a result or a message, for a token that is not executed.
void ClsSjabloonParser::slaParametersOver(ClsSjabloonBestand& sjabloon, const ClsSjabloonParserData& data)
{
    const auto begin = sjabloon.markeerpunt();
    if (sjabloon.leesTekenNaWitruimte() != u'(')
        return sjabloon.herstelMarkeerpunt(begin);
    const int tokenIndex = identifiers.laatsteIndex;
    // Also stops at the end of the template, so an unclosed quote or list can't keep these loops
    // going.
    const auto slaOverTot = [&](auto isEinde) {
        while (sjabloon.kijkTeken() != 0 && !isEinde(sjabloon.kijkTeken()))
            sjabloon.leesTeken();
        return sjabloon.kijkTeken();
    };
    const auto naarTeken = [&] { return slaOverTot([](char16_t c) { return !ClsSjabloonBestand::isWitruimte(c); }); };
    // Goes round once per item and takes the comma in the condition. A missing closing bracket
    // ends the loop without a message.
    do {
        const char16_t teken = naarTeken();
        if (teken == u')')
            break;
        // Texts and groups are skipped whole, because a comma or bracket inside them doesn't
        // separate anything.
        if (teken == u'"') {
            sjabloon.leesTeken();
            slaOverTot([](char16_t c) { return c == u'"'; });
            sjabloon.leesTeken();
        } else if (teken == u'[' && sjabloon.kijkTeken(1) == u':') {
            sjabloon.leesTeken();
            sjabloon.leesTeken();
            zoekEindtoken(sjabloon, data);
        } else {
            slaOverTot([](char16_t c) { return c != u'-' && !ClsSjabloonTokens::isIdentifierteken(c); });
        }
    } while (naarTeken() == u',' && sjabloon.leesTeken());
    if (sjabloon.kijkTeken() == u')')
        sjabloon.leesTeken();
    identifiers.laatsteIndex = tokenIndex;
}

// Answers an error text, or an empty one when there is nothing to report. An empty text or a token
// as first parameter is no error and leaves `getal` alone, so the caller's starting value serves
// as the default.
QString ClsSjabloonParser::numeriekeParameter(const Sjabloonparameters& parameters, int& getal) const
{
    if (parameters.empty())
        return u"Geen numerieke parameter gevonden"_s;
    const ClsSjabloonParameter& parameter = parameters.front();
    if (parameter.isGetal())
        getal = parameter.getal;
    if (!parameter.isTekst() || parameter.tekst.isEmpty())
        return {};

    // A text that starts with a digit has to be a number. The largest int doubles as the sign of
    // failure and is therefore refused as well. Any other first character, a minus too, makes it
    // the name of a variable.
    if (NsTekst::isCijfer(parameter.tekst.front().unicode())) {
        constexpr int geenGetal = std::numeric_limits<int>::max();
        const int waarde = NsTekst::strToIntDef(parameter.tekst, geenGetal);
        if (waarde == geenGetal)
            return u"Operand '"_s + parameter.tekst + u"' is niet numeriek."_s;
        getal = waarde;
        return {};
    }
    ClsSjabloonVariabele variabele;
    if (variabelen.geef(parameter.tekst, variabele) != ClsSjabloonVariabelen::gelezen)
        return u"Variabele '"_s + parameter.tekst + u"' onbekend."_s;
    getal = variabele.getal;
    return {};
}

// Reports a problem itself, unlike numeriekeParameter, and takes any parameter instead of the
// first. One that is neither text nor number counts as 0.
int ClsSjabloonParser::geefGetalParameter(const ClsSjabloonParameter& parameter, ClsSjabloonBestand& sjabloon,
                                          const ClsSjabloonParserData& data)
{
    if (!parameter.isTekst())
        return parameter.isGetal() ? parameter.getal : 0;
    if (const auto getal = NsTekst::probeerGetal(parameter.tekst))
        return *getal;
    ClsSjabloonVariabele variabele;
    if (parameter.tekst.isEmpty())
        meld(u"De parameter in '' ontbreekt."_s, msFout, sjabloon, data);
    else if (variabelen.geef(parameter.tekst, variabele) != ClsSjabloonVariabelen::gelezen)
        meld(u"De parameter in '"_s + parameter.tekst + u"' moet een nummer zijn."_s, msFout, sjabloon, data);
    return variabele.getal;
}

// Compares exactly, capitals included: Append is not append, and every unknown word gives
// bmIfNewer.
int ClsSjabloonParser::schrijfmodusVanWoord(const QString& woord)
{
    return woord == u"overwrite"    ? bmOverwrite
           : woord == u"ifNotExist" ? bmIfNotExist
           : woord == u"append"     ? bmAppend
                                    : bmIfNewer;
}
