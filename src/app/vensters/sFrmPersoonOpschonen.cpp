/*
 * Runs the maintenance of the open tree: a quiet check in a thread after opening, and the cleaning
 * and repair commands in a dialog of their own. The thread and the dialog both work on Database,
 * so the thread is stopped before the dialog starts or the program closes. A run begins only when
 * the tree equals its file, which bewaarVoorBestandsherstel sees to. When the dialog is done it
 * calls back, and bestandsherstelGereed saves if asked and brings the windows up to date.
 */
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "lists/sCmpPersonenlijst.h"
#include "maintenance/clsThreadBestandherstel.h"
#include "maintenance/sDlgBestandherstel.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include <QTimer>

using namespace Qt::StringLiterals;

namespace
{
// Joins the reason to the title of the command, so one text serves both commands: the reason, a
// full stop, then the title followed by "kan niet uitgevoerd worden".
void meldNietMogelijk(const QString& reden, bool opschonen)
{
    toonInformatie(vertaald(reden) + u". "_s + vertaald(TDlgBestandherstel::titel(opschonen)) + u' ' +
                   vertaald(u"kan niet uitgevoerd worden"_s) + u'.');
}

// The field being edited is stored first, so that its text is converted too. The inner block
// enables the window again before it is refreshed, also when the conversion throws.
void converteerTussenvoegsels(TFrmPersoon& venster)
{
    venster.veldVastleggen();
    if (stelVraagOnthoud(Onthoudvraag::tussenvoegselsConverteren,
                         vertaald(u"Tussenvoegsels converteren? Dit kan niet ongedaan gemaakt worden."_s)) !=
        Antwoord::ja)
        return;
    {
        const auto herstel =
            qScopeGuard([&venster, bruikbaar = venster.isEnabled()] { venster.setEnabled(bruikbaar); });
        venster.setEnabled(false);
        Database->converteerTussenvoegsels();
    }
    venster.vensterVernieuwen();
}

// True when the open tree is the one that its file holds.
bool bewaarVoorBestandsherstel(TFrmPersoon& venster)
{
    venster.veldVastleggen();
    if (!venster.isGewijzigd())
        return true;
    const Antwoord antwoord =
        stelVraag(vertaald(u"Voor het uitvoeren van deze actie dient u eerst de wijzigingen op te "
                           "slaan. Als u dit niet doet verliest u de wijzigingen."_s) +
                      u"\r\n\r\n"_s + vertaald(u"Wijzigingen opslaan?"_s),
                  true);
    // Any answer but yes or no stops the command. Yes goes on only if the saving succeeds.
    if (antwoord != Antwoord::nee)
        return antwoord == Antwoord::ja && venster.bewaarBestand();
    // The user gives up his changes, so the tree is read again from its file. The path is copied
    // because Database goes away with the closing. Clearing the changed mark first keeps
    // sluitBestandMetVraag from finding those changes in Database.
    const QString pad = Database->stamboompad;
    Database->zetGewijzigd(false);
    if (!venster.sluitBestandMetVraag(true))
        return false;
    venster.openBestand(pad);
    // openBestand has just started the check after opening, which may not run beside the repair
    // that follows.
    venster.stopBestandherstelThread();
    return Database && !Database->onvolledig;
}

// After every run, also one that was stopped or has failed: the windows may show what it took away.
void bestandsherstelGereed(TFrmPersoon& venster, bool bewaren, const std::function<void()>& daarna)
{
    if (FrmVensters)
        FrmVensters->pasAlleenLezenToe();
    if (!Database)
        return;
    // Saving comes before the windows are refreshed, and its result decides whether daarna may
    // run.
    const bool bewaard = bewaren && venster.bewaarBestand();
    const ClsPersonenLijst& personen = Database->personenlijst;
    venster.herstelReferentiepersoon();
    venster.personenlijst->vernieuwLijst();
    // The run may have removed the person on screen. Then the first person takes his place, and if
    // nobody is left, neither branch does anything.
    if (huidigePersoon && personen.bevat(huidigePersoon->persoon.idGet()))
        venster.vensterVernieuwen();
    else if (personen.aantal() > 0)
        venster.gaNaarPersoon(personen[0]->idGet());
    Q_EMIT boomsignalen().bestandenHersteld();
    venster.menuStatusBijwerken();
    if (bewaard && daarna)
        daarna();
}
} // namespace

void TFrmPersoon::bouwOpschonen()
{
    // A tree that could not be read whole is read-only too, but its owner comes here for help and deserves an answer.
    const auto kan = [](const Toestand& s) { return s.boom && (!s.alleenLezen || Database->onvolledig); };
    voegOpdrachtenToe("MenuStamboom", "Alletabsverwijderen1",
                      {{"MenuStamboomIntegriteit", u"&Bestand opschonen", "Ctrl+Shift+S", "bezem",
                        [](TFrmPersoon& venster) { venster.startBestandsherstel(true); }, kan},
                       {"MenuStamboomReparatie", u"Bestandscontrole en -&reparatie", "Ctrl+Shift+T", nullptr,
                        [](TFrmPersoon& venster) { venster.startBestandsherstel(false); }, kan},
                       {"MenuSTamboomTussenvoegselsConverteren", u"&Tussenvoegsels converteren...", nullptr, nullptr,
                        converteerTussenvoegsels, [](const Toestand& s) { return s.personen && !s.alleenLezen; }},
                       lijn});
    // The thread and the dialog hold on to the tree, so both are told to stop as soon as closing
    // is asked for.
    connect(&boomsignalen(), &Boomsignalen::sluitenGevraagd, this, veilig("TFrmPersoon::stopBestandherstel", [this] {
        stopBestandherstelThread();
        if (DlgBestandherstel)
            DlgBestandherstel->breekAf();
    }));
}

// ---- the check after opening

void TFrmPersoon::startControleNaOpenen()
{
    stopBestandherstelThread();
    if (!Database || Database->onvolledig)
        return;
    // The member keeps the thread alive and also tells the delayed message below whether its check
    // still matters.
    controleNaOpenen = std::make_shared<ClsThreadBestandherstel>(*Database, nullptr, true);
    // Not at once: the thread waits for this call, and the message for the user.
    controleNaOpenen->OnTerminate = [this] {
        Toepassing::zodraVrij(this, "TFrmPersoon::pakAdviesNaOpenen", [this] {
            // Time passes before this runs, and the check may have been stopped or replaced by
            // then. exchange takes the advice away as it reads it, so it is shown once.
            if (controleNaOpenen && !controleNaOpenen->Terminated() && controleNaOpenen->packNodig.exchange(false))
                toonInformatie(u"U wordt geadviseerd Stamboom -> Bestand opschonen uit te voeren"_s);
        });
    };
    controleNaOpenen->start();
}

void TFrmPersoon::stopBestandherstelThread()
{
    // The member is emptied first, so a message that is still waiting finds nothing to report. The
    // local pointer keeps the object alive until stopEnWacht returns, and without OnTerminate no
    // new message is queued. Calling this with no thread running does nothing.
    if (const auto thread = std::exchange(controleNaOpenen, nullptr)) {
        thread->OnTerminate = {};
        thread->stopEnWacht();
    }
}

// ---- the two commands

void TFrmPersoon::startBestandsherstel(bool opschonen, std::function<void()> daarna)
{
    if (!Database || DlgBestandherstel)
        return;
    stopBestandherstelThread();
    if (Database->onvolledig)
        return meldNietMogelijk(u"De stamboom is niet volledig gelezen"_s, opschonen);
    if (alleenLezenModus)
        return meldNietMogelijk(u"Kwistel staat in de alleen-lezen-modus"_s, opschonen);
    // The working folder is restored before the sizes are checked. The refusals come before the
    // question about saving, so nobody is asked to save for a run that cannot start.
    Database->herstelWerkmap();
    if (!bestandOCR && !Database->controleerBestandsgroottes())
        return meldNietMogelijk(u"Dit bestand is de vorige keer niet goed opgeslagen"_s, opschonen);
    if (!bewaarVoorBestandsherstel(*this))
        return;

    // The dialog takes a reference to the tree only now, because bewaarVoorBestandsherstel may
    // have closed the old Database and opened another. In the callback the pointer is cleared
    // first; otherwise a daarna that starts a new run would be turned away at the top of this
    // method.
    DlgBestandherstel = new TDlgBestandherstel(this, *Database, opschonen, [this, daarna](bool bewaren) {
        DlgBestandherstel = nullptr;
        bestandsherstelGereed(*this, bewaren, daarna);
    });
    if (FrmVensters)
        FrmVensters->pasAlleenLezenToe();
    menuStatusBijwerken();
    DlgBestandherstel->show();
    DlgBestandherstel->start();
}
