#pragma once
#include "clsSjabloonIdentifier.h"

// The words of the report templates, such as "_SURN", and the lexer that finds them in a template. Every parser owns
// one list, to which the functions of its template are added. The static functions are safe from every thread; the
// fields of the main window use them, because a field bears the name of the word that stands for the same thing.
class ClsSjabloonTokens : public ClsSjabloonIdentifierLijst
{
public:
    static const std::vector<ClsSjabloonIdentifier>& tabel(); // by name, the empty name first
    // The number of a name, or of the name without its last character; 0 when there is neither. Capitals count.
    static int zoekToken(QStringView naam);

    ClsSjabloonTokens() : ClsSjabloonIdentifierLijst(tabel()) {}

    enum Leeswijze {
        eenStap, // a token must follow at once; else nothing is read
        kopieren // the plain text before the next token goes to the output
    };
    // Answers the id of the token and puts its position in `index`; both are 0 when there is none. A word that names
    // one of `parameters` is written as its value. With `operatoren`, "<=" and its like are written as "[&<=&]".
    int leesToken(ClsSjabloonBestand& bron, ClsSjabloonBestand& uitvoer, int& index,
                  std::span<const ClsSjabloonParameter> parameters, Leeswijze wijze = kopieren,
                  bool operatoren = false);
    int leesTokenEenvoudig(ClsSjabloonBestand& bron, ClsSjabloonBestand& uitvoer, int& index);
    int huidigToken() const { return element(laatsteIndex).id; }

    // False, and nothing changes, when the name exists.
    bool voegFunctieToe(const QString& naam, ClsSjabloonbestandMarkeerpunt definitiepunt,
                        Sjabloonparameters formeel = {});
    // The one that a word names; null: none.
    static const ClsSjabloonParameter* zoekParameter(std::span<const ClsSjabloonParameter> parameters,
                                                     QStringView woord);
    static bool isIdentifierteken(char16_t teken);

    int laatsteIndex = 0;
    int teruggelegdeIndex = -1;               // a token that the next read answers again
    ClsSjabloonbestandMarkeerpunt tokenbegin; // where the last token found begins
};
