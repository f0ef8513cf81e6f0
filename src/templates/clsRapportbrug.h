#pragma once
#include "templates/clsSjabloonBestand.h"
#include "templates/rapportvenster.h"
#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>

struct RapportLoop;

// The interpreter's only road to the screen: each call is carried to the window on the main thread while the caller
// waits. The report thread is one. Only the thread that runs the template uses it, except `pauzeer` and `hervat`.
class ClsRapportbrug : public ISjabloonEigenaar
{
public:
    ClsRapportbrug(RapportLoop& loop, IRapportvenster& venster) : rapportloop(loop), venster(venster) {}

    // Text for the log. It is gathered, and crosses before every other call and when it has waited a moment.
    void toonUitvoer(QStringView tekst) override;
    void spoelUitvoer();

    void toonFout(const QString& tekst);
    void toonInformatie(const QString& tekst);

    void zetVoortgangBereik(int maximum);
    void zetVoortgang(int positie);
    void voortgangStap(); // ten further; from the end back to the beginning
    void houdBij();       // brings waiting text and progress to the window when it is time, and honours a pause

    // Writes a whole report file in a write mode of ClsSjabloonBestand. False: somebody else has the file.
    bool maakBestand(const QString& pad, const QString& tekst, int schrijfmodus);

    bool gebruikersDialoog(Sjabloondialoog& dialoog);
    bool gebruikersTabbladDialoog(Sjabloontabbladdialoog& dialoog);

    IRapportvenster::Debugstand debugstand() const { return venster.debugstand(); }
    bool debuggerActief() const override { return debuggen && debugstand().wilUitvoer; }
    void debuggerStapregel(const QString& tekst);
    void debuggerFlowregel(const QString& tekst);
    void debuggerFunctieregel(const QString& naam);
    void debuggerTekst(QStringView tekst) override; // gathered, as text for the log is
    void debuggerMelding(const ClsSjabloonDebuggerInformatie& melding);
    void debuggerPositie(const ClsSjabloonDebuggerInformatie& positie);
    bool debuggen = false; // a debugger follows the run; not yet while the template is checked

    // The run stands still after its present or next call to the window, until `hervat` or an abort.
    void pauzeer();
    void hervat();

protected:
    virtual bool moetEindigen() const { return false; } // counts as an abort

    RapportLoop& rapportloop;

private:
    void naarVenster(const std::function<void()>& aanroep);

    IRapportvenster& venster;
    QString wachtendeUitvoer, wachtendeDebugtekst;
    int voortgang = 0, voortgangsbereik = 0;
    bool voortgangGewijzigd = false;
    std::chrono::steady_clock::time_point laatsteOversteek;

    std::mutex pauzeslot;
    std::condition_variable pauzeVoorbij;
    bool gepauzeerd = false;
};
