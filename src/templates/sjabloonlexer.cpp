/*
 * Cuts a template into tokens. leesToken takes a character, skips comments, and looks up whole
 * words and bracket pairs in the list that the object itself is. Text that is no token is copied
 * to the output or put back, depending on the reading mode, and a parameter's name is replaced by
 * its value on the way. A token put back in teruggelegdeIndex is answered before anything is read,
 * and tokenbegin then keeps its former value.
 */
#include "platform/nsTekst.h"
#include "sjabloontokens.h"

namespace
{
void slaRegelcommentaarOver(ClsSjabloonBestand& bron)
{
    while (bron.kijkTeken() != 0)
        if (bron.leesTeken() == u'\n')
            return bron.slaInspringingOver();
}

void slaBlokcommentaarOver(ClsSjabloonBestand& bron)
{
    // Takes the "#" of the opening pair first; otherwise "[#]" would count as opened and closed at
    // once.
    bron.leesTeken();
    for (int diepte = 1; diepte > 0 && bron.kijkTeken() != 0;) {
        const char16_t teken = bron.leesTeken();
        // Comments nest: "[# a [# b #] c #]" takes the depth through 1, 2, 1 and 0. One that is
        // never closed runs to the end of the text.
        if ((teken == u'#' && bron.kijkTeken() == u']') || (teken == u'[' && bron.kijkTeken() == u'#')) {
            bron.leesTeken();
            diepte += teken == u'[' ? 1 : -1;
        }
    }
}

// `teken` has just been read.
bool slaCommentaarOver(ClsSjabloonBestand& bron, char16_t teken)
{
    if (teken == u':' && bron.kijkTeken() == u'.')
        slaRegelcommentaarOver(bron);
    else if (teken == u'[' && bron.kijkTeken() == u'#')
        slaBlokcommentaarOver(bron);
    else
        return false;
    return true;
}

void leesOperator(ClsSjabloonBestand& bron, ClsSjabloonBestand& uitvoer, char16_t teken)
{
    uitvoer.schrijfTekens(u"[&");
    uitvoer.schrijfTeken(teken);
    // Only "=" is taken along, so "<>" comes out as two groups, "[&<&][&>&]".
    if (bron.kijkTeken() == u'=')
        uitvoer.schrijfTeken(bron.leesTeken());
    uitvoer.schrijfTekens(u"&]");
}

bool begintHaakje(char16_t teken)
{
    // Has to cover the first character of each bracket pair in the token table, because leesToken
    // looks up no other pairs and leesLeestekens reads past other punctuation.
    return teken == u'[' || teken == u':' || teken == u'&' || teken == u'?';
}

bool begintOperator(char16_t teken)
{
    return teken == u'<' || teken == u'>' || teken == u'!' || teken == u'=';
}

bool isAsciiWoordteken(char16_t teken)
{
    return NsTekst::isLetterOfCijfer(teken) || teken == u'_';
}

// The same as `isIdentifierteken`, without a call for the common characters.
bool isWoordteken(char16_t teken)
{
    return teken < 0x80 ? isAsciiWoordteken(teken) : ClsSjabloonTokens::isIdentifierteken(teken);
}

// Reads on over blanks and punctuation that can begin nothing, so that they are written in one piece with what
// precedes.
void leesLeestekens(ClsSjabloonBestand& bron, bool operatoren)
{
    for (char16_t teken = bron.kijkTeken(); teken >= u' ' && teken < 0x80; teken = bron.kijkTeken()) {
        if (isAsciiWoordteken(teken) || begintHaakje(teken) || (operatoren && begintOperator(teken)))
            return;
        bron.leesTeken();
    }
}
} // namespace

bool ClsSjabloonTokens::isIdentifierteken(char16_t teken)
{
    if (teken < 0x80)
        return isAsciiWoordteken(teken);
    // Only the low byte is compared, so "×" (0xD7) counts as part of a word too, and so does a
    // character above 0xFF whose low byte lies in the range.
    const int laag = teken & 0xFF; // templates rely on the accented letters of the old code page
    return (laag >= 0xC0 && laag <= 0xFE) || QChar::isLetter(teken) || QChar::isDigit(teken);
}

const ClsSjabloonParameter* ClsSjabloonTokens::zoekParameter(std::span<const ClsSjabloonParameter> parameters,
                                                             QStringView woord)
{
    const auto gevonden =
        std::find_if(parameters.begin(), parameters.end(), [&](const auto& p) { return p.naam == woord; });
    return gevonden == parameters.end() ? nullptr : &*gevonden;
}

int ClsSjabloonTokens::leesToken(ClsSjabloonBestand& bron, ClsSjabloonBestand& uitvoer, int& index,
                                 std::span<const ClsSjabloonParameter> parameters, Leeswijze wijze, bool operatoren)
{
    const auto gevonden = [&](int positie) { return element(index = laatsteIndex = positie).id; };
    if (teruggelegdeIndex != -1)
        return gevonden(std::exchange(teruggelegdeIndex, -1));

    for (;;) {
        const char16_t teken = wijze == kopieren ? bron.kopieerWitruimte(uitvoer) : bron.leesTeken();
        if (teken == 0)
            return gevonden(0);
        if (slaCommentaarOver(bron, teken))
            continue;
        // The character has been read already, so its place is one back. After a line break the
        // line count has moved on as well, hence the 1 that is taken off.
        const ClsSjabloonbestandMarkeerpunt begin{bron.markeerpunt().positie - 1, bron.regel() - (teken == u'\n')};

        int positie = -1;
        const bool isWoord = isWoordteken(teken);
        if (isWoord) {
            // The word is read to its end before the lookup, so "_NAMEPREF" is never taken for
            // "_NAME".
            while (isWoordteken(bron.kijkTeken()))
                bron.leesTeken();
            positie = zoek(bron.gelezenSinds(begin));
        } else if (begintHaakje(teken)) {
            const char16_t paar[] = {teken, bron.kijkTeken()};
            positie = zoek(QStringView(paar, 2));
            if (positie >= 0)
                bron.leesTeken();
        }
        if (positie >= 0) {
            tokenbegin = begin;
            return gevonden(positie);
        }

        // Comes after the table, so a parameter that bears the name of a token is not reached.
        if (const auto* parameter = isWoord ? zoekParameter(parameters, bron.gelezenSinds(begin)) : nullptr) {
            uitvoer.schrijfTekst(parameter->waarde());
        } else if (operatoren && begintOperator(teken)) {
            leesOperator(bron, uitvoer, teken);
        } else if (wijze == kopieren) {
            leesLeestekens(bron, operatoren);
            uitvoer.schrijfTekens(bron.gelezenSinds(begin));
        } else {
            bron.herstelMarkeerpunt(begin);
        }
        // A parameter's value or an operator may have been written by now, and comments stay
        // skipped, yet the answer is 0.
        if (wijze == eenStap)
            return gevonden(0);
    }
}

int ClsSjabloonTokens::leesTokenEenvoudig(ClsSjabloonBestand& bron, ClsSjabloonBestand& uitvoer, int& index)
{
    return leesToken(bron, uitvoer, index, {}, eenStap);
}

bool ClsSjabloonTokens::voegFunctieToe(const QString& naam, ClsSjabloonbestandMarkeerpunt definitiepunt,
                                       Sjabloonparameters formeel)
{
    // One lookup covers the built-in words and the functions added before, so a template can
    // redefine neither.
    return zoek(naam) < 0 && voegToe({naam, tkFunctie, ttOngedefinieerd, tvGeenParameters, uvTekst,
                                      ClsSjabloonIdentifier::uitSjabloon, definitiepunt, std::move(formeel)});
}
