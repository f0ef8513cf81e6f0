#pragma once
#include "database/records/clsFeitRecord.h"
#include "database/records/clsKoppelingRecord.h"
#include "templates/clsSjabloonIdentifier.h"
#include <QString>
#include <vector>

class ClsSjabloonMemo;
class ClsSjabloonPersoonData;
class ClsSjabloonSetContainer;

// How a block was entered; a template reads it with _CALLTYPE.
enum eAanroepsoort : int {
    asGewoon = 0,
    asDatumparameter = 1,
    asTekstAlsSjabloon = 2,
    asVergelijking = 3,
    asParameter = 4
};

// When a block counts as filled.
enum eBlokmodus : int {
    bmAlles = 0,        // [& &]: every value is, and the first empty one ends it
    bmIets = 1,         // [: :]: some value is
    bmVergelijking = 3, // [? ?]
    bmGewoon = 4
};

// What the tokens of one pass through a block are about, beside the current person. Whoever runs a block copies the
// record of the enclosing block and changes some fields. It owns nothing that it points at. Report thread only.
struct ClsSjabloonParserData {
    // The walk or loop that the block is in.
    int aantal = 0;
    int volgnummer = 0; // from 1
    bool eerste = false;
    bool laatste = false;

    std::uint32_t huidigeDatum = 0; // of the current event, or of the date token whose parameters are being read
    QString gebeurtenistekst;
    ClsFeitRecord feit{0}; // id 0: none
    ClsSjabloonMemo* media = nullptr;
    int aantekening = 0; // the current one of the free notes; 0 is their root
    ClsKoppelingRecord koppeling;
    int betrouwbaarheid = 0; // of the link by which the current person was reached
    int getuigeSoort = 0;    // three token numbers
    int ouderSoort = 0;
    int relatieSoort = 0;
    ClsSjabloonPersoonData* anderePersoon = nullptr; // the current person of the enclosing block

    int aanroepsoort = asGewoon;
    int modus = bmGewoon;
    int vergelijkDiepte = 0;       // the block depth at which <, >, ! and = are operators
    Sjabloonparameters parameters; // of the template function that runs, with their formal names

    // Never null while a template runs.
    ClsSjabloonSetContainer* sets = nullptr; // also holds the dialogs and the boxes of forms
    ClsSjabloonSetContainer* dialoogsets = nullptr;
    ClsSjabloonSetContainer* tabbladDialogen = nullptr;
};
