#pragma once
#include "templates/interpreter/tokenaanroep.h"
#include "templates/sets/clsSjabloonSetContainer.h"

// What all tokens share that run a block once for each element of something, or work on a set. Report thread only.

// For the handler of a begin token: calls `pas(index, blokdata)` for each pass, with the template at the start of the
// block and fresh block data that tell the position. `pas` completes them and runs the block. Without passes the block
// is skipped.
template <class Pas> void doorloop(Tokenaanroep& a, qsizetype aantal, Pas pas, const QString& setnaam = {})
{
    a.geenWaarde();
    if (aantal == 0)
        return a.slaBlokOver();
    const auto begin = a.sjabloon.markeerpunt();
    const ClsSjabloonParser::Lus lus(a.parser, a.token, setnaam);
    for (int i = 0; i < aantal; ++i) {
        ClsSjabloonParserData blokdata = a.data;
        blokdata.volgnummer = i + 1;
        blokdata.eerste = i == 0;
        blokdata.laatste = i + 1 == aantal;
        a.sjabloon.herstelMarkeerpunt(begin);
        pas(i, blokdata);
        if (a.lusOnderbroken())
            break;
    }
}

// Runs the block with each element as the current person, numbered as the run's numbering set has it.
void geefPersonenSetDoor(Tokenaanroep& a, ClsSjabloonSetPersonen& set, const QString& setnaam = {});

// False, with an error, outside every walk and loop.
bool inSetLus(const Tokenaanroep& a);

// The named set, for ClsSjabloonSetPersonen or ClsSjabloonSetEvents. An empty set of another kind becomes one of this
// kind; otherwise the answer is null.
template <class Set> std::shared_ptr<Set> geefSetVanSoort(const Tokenaanroep& a, const QString& naam);

void meldNietGedefinieerd(const Tokenaanroep& a, const QString& setnaam);
// For a second definition of a name that `sets` has.
void meldSetFout(const Tokenaanroep& a, const ClsSjabloonSetContainer& sets, eSetsoort soort, const QString& naam);
void meldElementFout(const Tokenaanroep& a, eSetresultaat resultaat, const QString& setnaam = {}); // if it is one
Setpositie setpositie(const Tokenaanroep& a);
QString parameterTekst(const ClsSjabloonParameter& parameter); // a number in decimal
