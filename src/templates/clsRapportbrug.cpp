/*
 * Carries log text, messages, progress, dialogs and debugger calls from the thread that runs a
 * template to the window on the main thread. Text and progress wait in members; a call that needs
 * the window at once goes through naarVenster, which first delivers what waits. The same function
 * then holds a paused run and turns a request to end into the abort flag, so a trip to the window
 * is also a point where the run can stand still.
 */
#include "clsRapportbrug.h"
#include "platform/clsThread.h"
#include "services/nsBestand.h"
#include "templates/rapportLoop.h"

namespace
{
// How long log text and progress wait for more. A crossing for each piece would cost more than the report.
constexpr std::chrono::milliseconds wachttijd(50);
constexpr qsizetype meesteWachtendeTekens = 1 << 18;
constexpr int voortgangsstap = 10;
} // namespace

void ClsRapportbrug::naarVenster(const std::function<void()>& aanroep)
{
    const QString tekst = std::exchange(wachtendeUitvoer, {});
    const QString debugtekst = std::exchange(wachtendeDebugtekst, {});
    const bool metVoortgang = std::exchange(voortgangGewijzigd, false);
    if (aanroep || metVoortgang || !tekst.isEmpty() || !debugtekst.isEmpty())
        opHoofdthread([&] {
            // What was gathered goes first, so that an error message lands below the log text
            // written before it.
            if (!tekst.isEmpty())
                venster.toonUitvoer(tekst);
            if (!debugtekst.isEmpty())
                venster.debuggerTekst(debugtekst);
            if (metVoortgang)
                venster.toonVoortgang(voortgang, voortgangsbereik);
            if (aanroep)
                aanroep();
        });
    // The abort is a plain flag that wakes nobody, so a paused run looks at it now and then.
    std::unique_lock vast(pauzeslot);
    // wait_for lets go of pauzeslot while it waits, so that pauzeer and hervat can take it from
    // another thread.
    while (gepauzeerd && !rapportloop.rapportAfbreken && !moetEindigen())
        pauzeVoorbij.wait_for(vast, wachttijd);
    if (moetEindigen())
        rapportloop.rapportAfbreken = true;
    // Taken after the pause, so that time spent standing still does not count as waiting.
    laatsteOversteek = std::chrono::steady_clock::now();
}

void ClsRapportbrug::pauzeer()
{
    const std::scoped_lock vast(pauzeslot);
    gepauzeerd = true;
}

void ClsRapportbrug::hervat()
{
    const std::scoped_lock vast(pauzeslot);
    gepauzeerd = false;
    pauzeVoorbij.notify_all();
}

void ClsRapportbrug::houdBij()
{
    if (std::chrono::steady_clock::now() - laatsteOversteek >= wachttijd)
        spoelUitvoer();
}

void ClsRapportbrug::spoelUitvoer()
{
    // With no call and nothing waiting there is no crossing, but a pause or a request to end is
    // still looked at.
    naarVenster({});
}

void ClsRapportbrug::toonUitvoer(QStringView tekst)
{
    if (tekst.contains(u'\r'))
        wachtendeUitvoer += tekst.toString().remove(u'\r');
    else
        wachtendeUitvoer += tekst;
    // Only a line end asks the clock here; a piece of a line waits for its rest, the limit or
    // another call.
    if (wachtendeUitvoer.size() >= meesteWachtendeTekens)
        spoelUitvoer();
    else if (tekst.endsWith(u'\n'))
        houdBij();
}

void ClsRapportbrug::toonFout(const QString& tekst)
{
    naarVenster([&] { venster.toonFout(tekst); });
}

void ClsRapportbrug::toonInformatie(const QString& tekst)
{
    naarVenster([&] { venster.toonInformatie(tekst); });
}

void ClsRapportbrug::zetVoortgangBereik(int maximum)
{
    voortgangsbereik = maximum;
    zetVoortgang(0);
}

void ClsRapportbrug::zetVoortgang(int positie)
{
    voortgang = positie;
    voortgangGewijzigd = true;
    houdBij();
}

void ClsRapportbrug::voortgangStap()
{
    // With a range of 25 the bar goes 0, 10, 20, 30 and then back to 0.
    zetVoortgang(voortgang < voortgangsbereik ? voortgang + voortgangsstap : 0);
}

// A file needs no window, so it is written right here and the main thread stays free.
bool ClsRapportbrug::maakBestand(const QString& pad, const QString& tekst, int schrijfmodus)
{
    if (NsBestand::bestandInGebruik(pad))
        return false;
    // True means here only that nobody else holds the file: after an abort or with empty text
    // nothing is written.
    if (rapportloop.rapportAfbreken || tekst.isEmpty())
        return true;
    ClsSjabloonBestand bestand(this, pad, eSjabloonbestandsmodus(schrijfmodus));
    bestand.Open(ClsSjabloonBestand::voorSchrijven);
    bestand.schrijfTekst(tekst);
    // Closed by hand, because the destructor would log a failure and not raise it.
    bestand.sluit();
    houdBij();
    return true;
}

bool ClsRapportbrug::gebruikersDialoog(Sjabloondialoog& dialoog)
{
    bool bevestigd = false;
    // The abort is tested on the main thread, just before the dialog would open; the dialog then
    // stays away and the answer is false.
    naarVenster([&] { bevestigd = !rapportloop.rapportAfbreken && venster.gebruikersDialoog(dialoog); });
    return bevestigd;
}

bool ClsRapportbrug::gebruikersTabbladDialoog(Sjabloontabbladdialoog& dialoog)
{
    bool bevestigd = false;
    naarVenster([&] { bevestigd = !rapportloop.rapportAfbreken && venster.gebruikersTabbladDialoog(dialoog); });
    return bevestigd;
}

void ClsRapportbrug::debuggerStapregel(const QString& tekst)
{
    naarVenster([&] { venster.debuggerStapregel(tekst); });
}

void ClsRapportbrug::debuggerFlowregel(const QString& tekst)
{
    naarVenster([&] { venster.debuggerFlowregel(tekst); });
}

void ClsRapportbrug::debuggerFunctieregel(const QString& naam)
{
    naarVenster([&] { venster.debuggerFunctieregel(naam); });
}

void ClsRapportbrug::debuggerTekst(QStringView tekst)
{
    wachtendeDebugtekst += tekst;
    if (wachtendeDebugtekst.size() >= meesteWachtendeTekens)
        spoelUitvoer();
}

void ClsRapportbrug::debuggerMelding(const ClsSjabloonDebuggerInformatie& melding)
{
    naarVenster([&] { venster.debuggerMelding(melding); });
}

void ClsRapportbrug::debuggerPositie(const ClsSjabloonDebuggerInformatie& positie)
{
    naarVenster([&] { venster.debuggerPositie(positie); });
}
