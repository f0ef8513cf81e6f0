#pragma once
#include "services/meldingen.h"
#include "services/vensters/clsVensterbasis.h"
#include "services/vensters/lopendWerk.h"
#include "templates/rapportLoop.h"
#include "templates/rapportvenster.h"
#include <memory>

class ClsThreadRapport;
class TFrmRapport;
namespace Ui
{
class FrmRapport;
}

// What a run wants of the template debugger. Of IRapportvenster it gets `debugstand` and the calls named debugger...;
// log, progress, messages and dialogs stay with the run window.
class IRapportdebugger : public IRapportvenster
{
public:
    // A prepared run, which is the debugger's from now on: to start, and to delete (with deleteLater while one of its
    // calls is under way). Deleting it stops the run.
    virtual void neemRapportvenster(TFrmRapport* venster) = 0;
    virtual void rapportKlaar(int status) = 0; // eRapportstatus
    virtual bool controleertMap() const = 0;   // a whole folder of templates: no result is shown
};

// Runs one template: starts the report thread, shows its progress and log, lets the user stop it, and opens the result.
// NsRapportHelper::startRapport makes one for each run. With a debugger it is not shown, and the debugger drives it.
class TFrmRapport : public ClsVensterbasis, public ILopendWerk, private IRapportvenster
{
    Q_OBJECT
public:
    TFrmRapport(QWidget* eigenaar, IRapportdebugger* debugger, int privacyModus, const QString& invoegtoepassingsmap);
    ~TFrmRapport() override;

    // Prepares the run on the open tree. Without a debugger it also runs it, and returns when the window has closed.
    void genereer(const QString& sjabloon, bool zonderLibUser, bool openHouden, std::vector<ClsPersoon> personen);

    void start(); // or go on after `pauzeer`
    void startEnWacht();
    // Holds the worker once its present or next call to the main thread has returned, until `start` or `stop`.
    void pauzeer();
    void stop(); // also of a held run; waits for the worker and clears the run's folder

    int status() const { return loop.rapportStatus; }

    void pasLettertypeAan() override;
    void pasAlleenLezenAan(QObject*) override {}

protected:
    void FormShow() override;
    void FormHide() override;
    void FormDeactivate() override;
    void FormClose(Sluitactie& actie) override;
    bool stopWerk() override;

private:
    enum class Stand { voorbereid, bezig, afgelopen };

    void AfbrekenClick();
    void DetailsClick();
    void toonDetails(bool tonen);
    void rapportKlaar();
    void wachtOpOk(const QString& afloop);
    void toonResultaat();
    void toonVoorbeeld();
    void ruimOp();

    // What the report thread asks.
    void toonUitvoer(const QString& tekst) override;
    void toonFout(const QString& tekst) override;
    void toonInformatie(const QString& tekst) override;
    void toonBericht(const QString& tekst, const QString& titel, IMeldingen::Soort soort);
    void toonVoortgang(int positie, int maximum) override;
    bool gebruikersDialoog(Sjabloondialoog& dialoog) override;
    bool gebruikersTabbladDialoog(Sjabloontabbladdialoog& dialoog) override;
    Debugstand debugstand() const override { return debugger ? debugger->debugstand() : Debugstand(); }
    void debuggerStapregel(const QString& tekst) override { debugger->debuggerStapregel(tekst); }
    void debuggerFlowregel(const QString& tekst) override { debugger->debuggerFlowregel(tekst); }
    void debuggerFunctieregel(const QString& naam) override { debugger->debuggerFunctieregel(naam); }
    void debuggerTekst(const QString& tekst) override { debugger->debuggerTekst(tekst); }
    void debuggerMelding(const ClsSjabloonDebuggerInformatie& melding) override { debugger->debuggerMelding(melding); }
    void debuggerPositie(const ClsSjabloonDebuggerInformatie& positie) override { debugger->debuggerPositie(positie); }

    std::unique_ptr<Ui::FrmRapport> ui;
    IRapportdebugger* const debugger;
    const int privacyModus;
    bool openHouden = false;
    int berichten = 0;               // of the template, so far
    bool voorbeeldNaSluiten = false; // a preview that opens under a modal window would not get the focus
    Stand stand = Stand::voorbereid;
    // The folder made for this run, until it is deleted or handed on. The only one that is ever deleted: the template
    // may send its output to a folder of the user.
    QString eigenMap;
    QString resultaatbestand; // empty when there is none
    RapportLoop loop;
    std::unique_ptr<ClsThreadRapport> worker;
};
