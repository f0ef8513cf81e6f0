/*
 * Builds the lines that tell the user about errors, warnings and information, and passes steps and
 * messages to the debugger. A message usually goes through wordtGemeld, gets its place from
 * positie and ends in schrijfMelding, which counts errors and writes the line into the report
 * output itself. meldStap is a separate route that reaches only the debugger.
 */
#include "clsSjabloonParser.h"
#include "services/nsBestand.h"
#include "templates/waardetekens.h"

using namespace Qt::StringLiterals;

namespace
{
// Brings its own leading space and the line feed, so it has to be the last part of a message.
QString opRegelVan(const Sjabloonpositie& plaats)
{
    return u" op regel %1 van %2\n"_s.arg(QString::number(plaats.regel),
                                          NsBestand::bestandsnaamUitPad(plaats.bestandsnaam));
}

// A kind that is neither an error nor information is called a warning.
QString soortwoord(int soort)
{
    return soort == msFout ? u"Fout"_s : soort == msInformatie ? u"Informatie"_s : u"Waarschuwing"_s;
}

// More than one word can have the same number; the lowest index wins. The pointer points into
// `lijst`, and is null when no word has the number.
const ClsSjabloonIdentifier* eersteMetId(const ClsSjabloonTokens& lijst, int token)
{
    for (int i = 0; i < lijst.aantal(); ++i)
        if (lijst.element(i).id == token)
            return &lijst.element(i);
    return nullptr;
}
} // namespace

// A text in memory has no file, so its place is that of the main template, if there is one. A
// `regel` other than -1 replaces only the line number; the file name still follows from where the
// template stands.
Sjabloonpositie ClsSjabloonParser::positie(ClsSjabloonBestand& sjabloon, int regel) const
{
    const ClsSjabloonBestand& bron = sjabloon.inGeheugen() && hoofdsjabloon ? *hoofdsjabloon : sjabloon;
    // A token that ended its line has taken the line feed with it, and behind the last line there is no other.
    int geheel = bron.regel();
    if (geheel > 1 && (bron.opNieuweRegel() || bron.bronregelVanRegel(geheel) < 0))
        --geheel;
    // The name is asked per line, because the lines of one template can come from different files.
    // The line number is at least 1, also when the line has no source line.
    const QString naam = bron.bestandsnaamVanRegel(geheel);
    return {naam.isEmpty() ? bron.naam() : naam, regel != -1 ? regel : std::max(bron.bronregelVanRegel(geheel), 1)};
}

// Errors have no switch of their own: only an abort silences them.
bool ClsSjabloonParser::wordtGemeld(int soort) const
{
    return !afgebroken() && (soort != msInformatie || informatieAan) && (soort != msWaarschuwing || waarschuwingenAan);
}

void ClsSjabloonParser::schrijfMelding(const QString& regel, int soort, ClsSjabloonBestand& sjabloon,
                                       const ClsSjabloonParserData& data)
{
    // The count must not move once it holds gestoptDoorToken, since that value marks a stop and
    // isn't a number of errors. The upper bound keeps the addition from overflowing.
    if (soort == msFout && aantalFouten != gestoptDoorToken && aantalFouten < std::numeric_limits<int>::max() - 1)
        ++aantalFouten;
    if (uitvoer)
        uitvoer->schrijfTekst(regel);
    // The debugger gets the message even when there is no output to write it to.
    if (debuggen && thread.debugstand().wilMeldingen) {
        const Sjabloonpositie plaats = positie(sjabloon);
        thread.debuggerMelding({plaats.bestandsnaam, plaats.regel, false, this, &sjabloon, &data, regel, soort});
    }
}

void ClsSjabloonParser::meld(const QString& tekst, int soort, ClsSjabloonBestand& sjabloon,
                             const ClsSjabloonParserData& data, int regel)
{
    if (!wordtGemeld(soort))
        return;
    const Sjabloonpositie plaats = positie(sjabloon, regel);
    schrijfMelding(u"%1 - %2 [%3]: %4\n"_s.arg(soortwoord(soort), NsBestand::bestandsnaamUitPad(plaats.bestandsnaam),
                                               QString::number(plaats.regel), tekst),
                   soort, sjabloon, data);
}

// Asks wordtGemeld before building the text, which saves two searches through the word list when
// nothing is to be written.
void ClsSjabloonParser::meldVerwacht(int verwacht, int gevonden, int soort, ClsSjabloonBestand& sjabloon,
                                     const ClsSjabloonParserData& data)
{
    if (!wordtGemeld(soort))
        return;
    QString regel = u"Verwacht "_s + tokenNaam(verwacht);
    if (const QString naam = tokenNaam(gevonden); !naam.isEmpty())
        regel += u" in plaats van "_s + naam;
    schrijfMelding(regel + opRegelVan(positie(sjabloon)), soort, sjabloon, data);
}

// Goes straight to schrijfMelding, so neither the switches nor an abort hold this one back.
void ClsSjabloonParser::meldBegintokenFout(int eindtoken, int begintoken, int soort, ClsSjabloonBestand& sjabloon,
                                           const ClsSjabloonParserData& data)
{
    schrijfMelding(tokenNaam(eindtoken) + u" matched niet met begintoken "_s + tokenNaam(begintoken) +
                       opRegelVan(positie(sjabloon)),
                   soort, sjabloon, data);
}

void ClsSjabloonParser::meldBestandNietGeopend(const QString& naam, int resultaat, ClsSjabloonBestand& sjabloon,
                                               const ClsSjabloonParserData& data)
{
    // Only geenTekst has an explanation; after any other result the message just says that the
    // file isn't open.
    const QString reden =
        resultaat == ClsSjabloonBestand::geenTekst ? u", omdat er onvoldoende geheugen is"_s : QString();
    meld(u"Bestand "_s + naam + u" is niet geopend"_s + reden + u'.', msFout, sjabloon, data);
}

// A number without a word still gives a usable text, so callers can put the answer in a message
// unchecked.
QString ClsSjabloonParser::tokenNaam(int token) const
{
    const ClsSjabloonIdentifier* woord = eersteMetId(identifiers, token);
    return woord ? woord->naam : u"onbekende token"_s;
}

int ClsSjabloonParser::tokenType(int token) const
{
    const ClsSjabloonIdentifier* woord = eersteMetId(identifiers, token);
    return woord ? woord->type : ttOngedefinieerd;
}

void ClsSjabloonParser::meldStap(ClsSjabloonBestand& sjabloon, const ClsSjabloonParserData& data, QStringView ruw)
{
    const IRapportvenster::Debugstand stand = thread.debugstand();
    if (fase != uitvoeren || stand.stoppenUit)
        return;
    // A text that runs as a template has no lines of its own: it belongs to the token that runs it.
    const ClsSjabloonBestand& bron = sjabloon.inGeheugen() ? *hoofdsjabloon : sjabloon;
    // Without a trace, successive tokens on one line count as a single step; with a trace each
    // token is reported. The number compared is the line in the whole template, not in its source
    // file, so equal line numbers in two files don't get mixed up.
    if (!stand.traceActief && bron.regel() == laatsteStapregel)
        return;
    laatsteStapregel = bron.regel();
    const QString tekst = Waardetekens::alsTekst(ruw.toString());
    const QString bestand = bron.huidigeBestandsnaam();
    const int regel = bron.huidigeBronregel();
    if (stand.traceActief)
        thread.debuggerStapregel(
            u"%1[%2]%3"_s.arg(NsBestand::bestandsnaamUitPad(bestand), QString::number(regel), tekst));
    thread.debuggerPositie({bestand, regel, false, this, &bron, &data, tekst, 0});
}
