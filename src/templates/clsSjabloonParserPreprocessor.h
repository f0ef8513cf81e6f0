#pragma once
#include "templates/clsSjabloonIdentifier.h"

class ClsSjabloonParser;
struct ClsSjabloonParserData;

// The check before a template runs. It reads the text four times and executes nothing: it joins the libraries,
// registers the functions, checks blocks and parameters, and counts the parameters of calls. It has no state of its
// own; what it finds becomes messages of the parser. Report thread only. `klad` takes the plain text.
namespace ClsSjabloonParserPreprocessor
{
void verwerk(ClsSjabloonParser& parser, ClsSjabloonBestand& sjabloon, ClsSjabloonBestand& klad);

// Checks one level of blocks and answers the token that ended it; 0 at the end of the text.
int controleerTokens(ClsSjabloonParser& parser, ClsSjabloonBestand& sjabloon, ClsSjabloonBestand& klad,
                     ClsSjabloonParserData& data);

// ---- parametercontrole.cpp

// Reports what is wrong with the parameters of a token. False: nothing is prescribed for this token.
bool controleerParameters(ClsSjabloonParser& parser, ClsSjabloonBestand& sjabloon, const ClsSjabloonParserData& data,
                          int token, const Sjabloonparameters& parameters);
// True when they name a library.
bool controleerUses(ClsSjabloonParser& parser, ClsSjabloonBestand& sjabloon, const ClsSjabloonParserData& data,
                    const Sjabloonparameters& parameters);
} // namespace ClsSjabloonParserPreprocessor
