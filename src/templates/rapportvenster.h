#pragma once
#include <QString>
#include <limits>
#include <map>
#include <utility>
#include <vector>

class ClsSjabloonBestand;
class ClsSjabloonParser;
struct ClsSjabloonParserData;

// The kinds of items in a dialog of a template. The numbers are those of the tokens that name them.
enum eDialoogsoort : int {
    dsRadio = 221,
    dsVinkje = 222,
    dsTekst = 223,
    dsGetal = 224,
    dsMemo = 573, // this one and the next three only in a dialog with tabs
    dsAfbeelding = 574,
    dsKleur = 575,
    dsMeerRegels = 576
};

// A dialog that a template asks for, or one box of a dialog with tabs. It is a copy: the window writes the user's
// answers into it, and the interpreter takes them over when the dialog was confirmed.
struct Sjabloondialoog {
    static constexpr int geenWaarde = std::numeric_limits<int>::min();
    struct Item {
        bool actief = true;
        int waarde = geenWaarde; // ticked or not, a number, or the height of a memo or picture
        int positie = 0;         // indentation
        QString label;
        QString tekst;
    };
    QString titel;
    int breedte = 0;
    QString tekst;        // the caption of the frame
    int dialoogSoort = 0; // eDialoogsoort, or any other token that the template gave
    std::vector<Item> items;
};

struct Sjabloontabbladdialoog {
    struct Tabblad {
        QString titel;
        int rijen = 1;
        int kolommen = 1;
        std::map<std::pair<int, int>, Sjabloondialoog> vakken; // by column and row, from 1; a cell may have none
    };
    QString titel;
    int breedte = 0;
    QString sjabloonmap; // where the pictures are; ends in "/"
    std::vector<Tabblad> tabbladen;
};

enum eMeldingsoort : int { msFout = 1, msInformatie = 2, msWaarschuwing = 3 };

// A position or a message for the debugger. What it points at may be read for as long as the run is held.
struct ClsSjabloonDebuggerInformatie {
    QString bestandsnaam; // of the source file, which may be a library
    int regel = 0;        // in that file
    bool einde = false;   // the run has ended
    const ClsSjabloonParser* parser = nullptr;
    const ClsSjabloonBestand* sjabloon = nullptr;
    const ClsSjabloonParserData* data = nullptr;
    QString tekst;
    int soort = 0; // eMeldingsoort of a message
};

// All that a running report wants of the screen: log, progress, message boxes, dialogs and the debugger. The run window
// implements it. As it stands it is a run that nobody watches, whose dialogs are confirmed as they are. Calls come on
// the main thread while the report thread waits, except where a comment says otherwise.
class IRapportvenster
{
public:
    virtual ~IRapportvenster() = default;

    // More text for the end of the log. It may hold many lines, or part of one; lines end in a line feed only.
    virtual void toonUitvoer(const QString& /*tekst*/) {}
    virtual void toonFout(const QString& /*tekst*/) {}
    virtual void toonInformatie(const QString& /*tekst*/) {}
    virtual void toonVoortgang(int /*positie*/, int /*maximum*/) {}

    // False: cancelled, which stops the run.
    virtual bool gebruikersDialoog(Sjabloondialoog& /*dialoog*/) { return true; }
    virtual bool gebruikersTabbladDialoog(Sjabloontabbladdialoog& /*dialoog*/) { return true; }

    // Asked on the report thread, and often: answer from an atomic. The rest is called only with a debugger.
    struct Debugstand {
        bool aanwezig = false;
        bool stoppenUit = false;  // wants no positions
        bool traceActief = false; // wants every token, not only the first of each line
        bool wilMeldingen = true;
        bool wilUitvoer = true; // wants what the template writes
    };
    virtual Debugstand debugstand() const { return {}; }
    virtual void debuggerStapregel(const QString& /*tekst*/) {}
    virtual void debuggerFlowregel(const QString& /*tekst*/) {}
    virtual void debuggerFunctieregel(const QString& /*naam*/) {}
    virtual void debuggerTekst(const QString& /*tekst*/) {}
    // To hold the run here, call `pauzeer` of the report thread before returning.
    virtual void debuggerMelding(const ClsSjabloonDebuggerInformatie& /*melding*/) {}
    virtual void debuggerPositie(const ClsSjabloonDebuggerInformatie& /*positie*/) {}
};
