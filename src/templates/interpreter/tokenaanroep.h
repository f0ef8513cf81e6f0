#pragma once
#include "templates/interpreter/clsSjabloonParser.h"
#include <functional>
#include <initializer_list>

// One execution of one token: what its handler may look at, and the slots for its value. The block loop makes it, calls
// the handler, and turns the slot that `uitvoervorm` names into text. A parameter that is still in the list then acts
// as the value's word list or format, so handlers take off the ones they have used. Report thread only.
struct Tokenaanroep {
    ClsSjabloonParser& parser;
    ClsSjabloonBestand& sjabloon; // stands just behind the token and its parameters
    ClsSjabloonBestand& uitvoer;
    ClsSjabloonPersoonData& persoon;
    ClsSjabloonParserData& data;
    Sjabloonparameters parameters = {}; // those of a date token are read afterwards
    int token = 0;
    int tokenIndex = 0; // in `parser.identifiers`

    QString tekst = {};
    int getal = 0;
    std::uint32_t datum = 0;
    std::uint32_t tijd = 0;
    int uitvoervorm = 0; // these two start as the token table has them
    int type = 0;
    bool converteer = true; // false: the text is ready for the output format
    enum Resultaat { geenUitvoer = -1, gewoon = 0, gevuld = 1 };
    Resultaat resultaat = gewoon; // `gevuld`: counts as filled even without text

    // For a token whose value is of another kind than the table says.
    void geefTekst(QString waarde);
    void geefGetal(int waarde);
    void geenWaarde() { resultaat = geenUitvoer; } // not even an empty one

    ClsDatabase& database() const { return parser.database; }
    RapportLoop& loop() const { return parser.loop; }
    QString naam() const; // as the template wrote it

    void fout(const QString& melding) const { parser.meld(melding, msFout, sjabloon, data); }
    void waarschuwing(const QString& melding) const { parser.meld(melding, msWaarschuwing, sjabloon, data); }
    void informatie(const QString& melding) const { parser.meld(melding, msInformatie, sjabloon, data); }

    int aantalParameters() const { return int(parameters.size()); }
    // A parameter that is not there is a fresh one: no kind, no text, number 0.
    const ClsSjabloonParameter& parameter(int index = 0) const;
    ClsSjabloonParameter neemParameter(); // takes the first off the list
    // The two ways to read a number, see ClsSjabloonParser. The first is about the first parameter and leaves it there.
    QString numeriekeParameter(int& uit) const { return parser.numeriekeParameter(parameters, uit); }
    int geefGetalParameter(int index) const { return parser.geefGetalParameter(parameter(index), sjabloon, data); }

    // Executes a token that was given as a parameter, for the same person and block, and answers its slots.
    Tokenaanroep evalueer(const ClsSjabloonParameter& ander) const;

    // For the handler of a begin token: runs the block once from where the template stands, or skips it.
    bool interpreteerBlok(ClsSjabloonPersoonData& wie, ClsSjabloonParserData& blokdata) const
    {
        return parser.interpreteerBlok(sjabloon, uitvoer, wie, blokdata);
    }
    void slaBlokOver(bool slaRegelOver = true) const { parser.slaBlokOver(sjabloon, data, slaRegelOver); }
    // After each pass of a walk: true when it must end, because of a _BRK (which this uses up) or an abort.
    bool lusOnderbroken() const;
};

// A file name runs as a template later. What a group gave must not, so it gets the form that this doesn't change.
QString bestandsnaamsjabloon(const ClsSjabloonParameter& parameter);

using Tokenhandler = std::function<void(Tokenaanroep&)>;

// The handler of each token number. There is one table, filled once by the families of tokens, each with a function in
// its own source file that tokenhandlers.cpp calls. Handlers keep no state; see ClsSjabloonParser::toestand.
class Tokenhandlers
{
public:
    static const Tokenhandlers& alle();
    const Tokenhandler* zoek(int token) const; // null: none

    void zet(int token, Tokenhandler handler); // raises when the token has one already
    void zet(std::initializer_list<int> tokens, const Tokenhandler& handler);
    void zetZonderWerking(std::initializer_list<int> tokens);
    // Filters and keywords, which earn a warning when they stand alone.
    void zetNietZelfstandig(std::initializer_list<int> tokens);

private:
    std::vector<Tokenhandler> handlers;
};
