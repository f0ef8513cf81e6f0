#pragma once
#include "templates/clsRapportbrug.h"
#include "templates/clsSjabloonVariabelen.h"
#include "templates/interpreter/clsSjabloonParserData.h"
#include "templates/rapportLoop.h"
#include "templates/sjabloontokens.h"
#include <QStringList>
#include <deque>
#include <map>
#include <memory>
#include <typeindex>

class ClsDatabase;
struct Tokenaanroep;

// A block that is open: while the template is checked any block, while it runs a loop or a walk.
struct StructBegintoken {
    int token = 0;
    QString tekst = {}; // the name of the set that is walked
    int getal = 0;
};

struct Sjabloonpositie {
    QString bestandsnaam; // with its folder
    int regel = 0;
};

// The interpreter of one run of a template, with all that lives as long as the run. There is no syntax tree: it reads
// the text token by token, calls itself for each nested block, and loops by moving the read position back. The report
// thread owns it and is its only user; the debugger looks at it while that thread is held.
//
// Each group of operations names the source file that holds it.
class ClsSjabloonParser
{
public:
    // ---- clsSjabloonParser.cpp: the run

    ClsSjabloonParser(RapportLoop& loop, ClsDatabase& database, ClsRapportbrug& thread);
    ~ClsSjabloonParser();
    ClsSjabloonParser(const ClsSjabloonParser&) = delete;
    ClsSjabloonParser& operator=(const ClsSjabloonParser&) = delete;

    bool controleer(ClsSjabloonBestand& sjabloon, ClsSjabloonBestand& console); // true: it may run
    bool voerUit(ClsSjabloonBestand& sjabloon, ClsSjabloonBestand& console, const ClsPersoon& startpersoon);
    ClsSjabloonParserData nieuweBlokdata(); // empty but for the sets of the run
    int geefAantalFouten() const;           // 0 while the settings say that errors are warnings
    bool afgebroken() const { return loop.rapportAfbreken.load(std::memory_order_relaxed); }

    // The pairs of begin and end tokens; 0 when there is none. _BEGI and _FUNCBEGI are known only from their ends.
    static int eindtokenVan(int begintoken);
    static int begintokenVan(int eindtoken);
    static bool inCodeblok(int begintoken); // it may stand inside a block of its own kind

    // What a family of tokens remembers during a run: a struct of its own, made when it is first asked for.
    template <class T> T& toestand()
    {
        auto& plaats = toestanden[typeid(T)];
        if (!plaats)
            plaats = std::make_shared<T>();
        return *static_cast<T*>(plaats.get());
    }

    // ---- blokloop.cpp

    // Runs the template up to and including the token that ends the block. Answers whether the block counts as filled
    // (eBlokmodus); `isGroep` is for [& &] only.
    bool interpreteerBlok(ClsSjabloonBestand& sjabloon, ClsSjabloonBestand& doel, ClsSjabloonPersoonData& persoon,
                          ClsSjabloonParserData& data, bool isGroep = false);
    void verwerkToken(Tokenaanroep& aanroep);
    void tik(); // counts a step; now and then it moves the progress bar and lets the window catch up
    // Runs a text as a template and answers what it wrote, with the stand-ins of Waardetekens.
    QString interpreteerTekst(const QString& tekst, ClsSjabloonPersoonData& persoon, ClsSjabloonParserData& data);
    // The same with fresh block data, and the outcome made fit for a file name.
    QString tekstAlsSjabloon(const QString& tekst, ClsSjabloonPersoonData& persoon);

    // One level deeper, for as long as it lives. Whatever calls itself as deep as a template wants holds one: at the
    // limit it reports an error and raises, which ends the run before the stack does.
    class Dieptewacht
    {
    public:
        Dieptewacht(ClsSjabloonParser& parser, ClsSjabloonBestand& sjabloon, const ClsSjabloonParserData& data);
        ~Dieptewacht() { --parser.stapeldiepte; }
        Dieptewacht(const Dieptewacht&) = delete;

    private:
        ClsSjabloonParser& parser;
    };

    // ---- parameters.cpp

    // Reads "(…)" when it follows. Without a person the template is being checked, and groups are not run.
    // `voorUitvoer`: what groups give is going to be written, so it keeps its stand-ins (Waardetekens).
    void leesParameters(ClsSjabloonBestand& sjabloon, Sjabloonparameters& parameters, ClsSjabloonPersoonData* persoon,
                        ClsSjabloonParserData& data, bool voorUitvoer = false);
    void slaParametersOver(ClsSjabloonBestand& sjabloon, const ClsSjabloonParserData& data);
    // The first parameter as a number; a text that starts with no digit names a variable. Answers the error, if any.
    QString numeriekeParameter(const Sjabloonparameters& parameters, int& getal) const;
    // Here "-5" is a number too; reports its own errors and answers 0 then.
    int geefGetalParameter(const ClsSjabloonParameter& parameter, ClsSjabloonBestand& sjabloon,
                           const ClsSjabloonParserData& data);
    static int schrijfmodusVanWoord(const QString& woord);

    // ---- filters.cpp

    // Those that follow in the template, to its text. `converteer`: the text is a value, not yet part of a page.
    void pasFiltersToe(Tokenaanroep& aanroep, bool converteer);
    // "XIV", or when it is not `kaal` "XIV-c" for the third of that generation.
    static QString romeinsGetal(int getal, int volgnummer = 0, const QString& scheiding = {}, bool kaal = true);

    // ---- besturing.cpp: conditions, groups, loops and functions

    int zoekEindtoken(ClsSjabloonBestand& sjabloon, const ClsSjabloonParserData& data); // skips up to it; 0: none
    void slaBlokOver(ClsSjabloonBestand& sjabloon, const ClsSjabloonParserData& data, bool slaRegelOver);
    void slaHeelBlokOver(int begintoken, ClsSjabloonBestand& sjabloon, const ClsSjabloonParserData& data);
    void verwerkVoorwaarde(Tokenaanroep& aanroep, bool waar);
    static bool vergelijkVoorwaarde(QStringView tekst);
    void roepFunctieAan(Tokenaanroep& aanroep);

    // Stands in `lussen` for as long as it lives.
    class Lus
    {
    public:
        Lus(ClsSjabloonParser& parser, int token, const QString& setnaam = {}) : parser(parser)
        {
            parser.lussen.push_back({token, setnaam});
        }
        ~Lus() { parser.lussen.pop_back(); }
        Lus(const Lus&) = delete;

    private:
        ClsSjabloonParser& parser;
    };
    bool bevatLus(int token) const { return zoekLus(token); }
    const StructBegintoken* zoekLus(int token) const; // the innermost
    bool setNietInLus(const QString& setnaam) const;

    // ---- meldingen.cpp: messages and the debugger

    // `soort` is an eMeldingsoort; line -1 is the one where the template stands.
    void meld(const QString& tekst, int soort, ClsSjabloonBestand& sjabloon, const ClsSjabloonParserData& data,
              int regel = -1);
    void meldVerwacht(int verwacht, int gevonden, int soort, ClsSjabloonBestand& sjabloon,
                      const ClsSjabloonParserData& data);
    void meldBegintokenFout(int eindtoken, int begintoken, int soort, ClsSjabloonBestand& sjabloon,
                            const ClsSjabloonParserData& data);
    void meldBestandNietGeopend(const QString& naam, int resultaat, ClsSjabloonBestand& sjabloon,
                                const ClsSjabloonParserData& data);
    QString tokenNaam(int token) const;
    int tokenType(int token) const;
    // For a text that runs as a template, where the template file stands.
    Sjabloonpositie positie(ClsSjabloonBestand& sjabloon, int regel = -1) const;
    void debuggerStap(ClsSjabloonBestand& sjabloon, const ClsSjabloonParserData& data, QStringView tekst)
    {
        if (debuggen)
            meldStap(sjabloon, data, tekst);
    }

    // ---- clsSjabloonParser.cpp: what _METAPRIVATE asked for

    enum Privacybit {
        pbUitvoerZonderUitgesloten = 1,
        pbVullingZonderUitgesloten = 2,
        pbMeldUitgesloten = 4,
        pbUitvoerAlleenOverleden = 8,
        pbVullingAlleenOverleden = 16,
        pbMeldLevend = 32,
        pbNooitGezet = 64
    };
    bool voldoetAanPrivacyVulling(const ClsPersoon& persoon) const;
    bool voldoetAanPrivacyUitvoer(const ClsPersoon& persoon) const;

    // ---- the state of the run

    RapportLoop& loop;
    ClsDatabase& database;
    ClsRapportbrug& thread;
    const bool debuggen; // a debugger takes part

    ClsSjabloonTokens identifiers;
    ClsSjabloonVariabelen variabelen;
    ClsSjabloonBestand* hoofdsjabloon = nullptr; // the template file with its libraries
    ClsSjabloonBestand* uitvoer = nullptr;       // the log

    enum Fase { gebouwd, controleren, uitvoeren };
    Fase fase = gebouwd;
    static constexpr int gestoptDoorToken = -1;
    int aantalFouten = 0; // or `gestoptDoorToken`
    bool informatieAan = true;
    bool waarschuwingenAan = true;
    bool stoppen = false;    // after a _BRK: nothing is done or written until the loop has ended
    bool terugkeren = false; // the same after a _RETU in a nested block, until the function has ended
    int blokdiepte = 0;
    int functiediepte = 0;
    int relatiediepte = 0;
    std::vector<StructBegintoken> lussen; // the outermost first
    std::deque<int> inclusieresultaten;   // where each _USES found its library
    int privacymodus = pbNooitGezet;
    QStringList flowregels; // for the debugger: the calls of functions, indented by depth
    bool tabbladDialoogGetoond = false;

    int voortgangMaximum = 1000;
    int voortgangTeller = 0;
    bool voortgangEigen = false; // the template moves the progress bar itself

    QString uitvoermap; // ends in "/" unless it is empty
    QString uitvoerbestandsnaam;
    QString uitvoerformaat;
    int schrijfmodus = 1;
    QString bestandsnaampatroon = QStringLiteral("_SURN[&_&]_NAME[&_&]_CODEINTE[&.&]_FILEMODE");
    bool startpaginaGeschreven = false;

private:
    void meldStap(ClsSjabloonBestand& sjabloon, const ClsSjabloonParserData& data, QStringView tekst);
    bool wordtGemeld(int soort) const;
    void schrijfMelding(const QString& regel, int soort, ClsSjabloonBestand& sjabloon,
                        const ClsSjabloonParserData& data);

    std::map<std::type_index, std::shared_ptr<void>> toestanden;
    struct Setcontainers;
    std::unique_ptr<Setcontainers> containers;
    const char* stapelgrens; // the stack of this thread may grow down to here
    int stapeldiepte = 0;
    unsigned tokenteller = 0;
    int laatsteStapregel = -1;
};
