#pragma once
#include "database/recordbestanden.h"
#include "templates/sets/doorlopen.h"

// What the tokens share that print the data of the tree. Report thread only.

// A stored text as a report may show it: without its secret parts, unless the settings publish those, and without path
// macros. The files that the macros name are copied beside the report.
QString bereidTekstVoor(const Tokenaanroep& a, const QString& tekst);
// The same without copying.
QString filterTekst(const QString& tekst);
// Without copying, and published secret parts keep their markers.
QString geheimeVorm(const QString& tekst);

enum eTekstvorm { voorbereid, sorteervorm, geheim };
// Makes a text of the tree the value of the token.
void geefOpgeslagenTekst(Tokenaanroep& a, const ClsTekstlijst& lijst, std::uint32_t id, eTekstvorm vorm = voorbereid);

// The words that a number prints as when the template gives none, separated by ";".
void zetWoordenlijst(Tokenaanroep& a, const QString& woorden);

// Takes a token off the front of the parameters and answers it when it is one of `soorten`; else 0.
int neemFilter(Tokenaanroep& a, std::initializer_list<int> soorten);
// Where a token stands among others, from 0; -1 when it doesn't.
int plaatsVanToken(int token, std::initializer_list<int> tokens);

// The three tokens about a group of persons: the block that walks them, whether there are any, and how many.
struct Personentokens {
    int blok, aanwezig, aantal;
};
using Personenvuller = std::function<eSetresultaat(Tokenaanroep&, ClsSjabloonSetPersonen&)>;
void zetPersonentokens(Tokenhandlers& tabel, Personentokens tokens, const Personenvuller& vul);
