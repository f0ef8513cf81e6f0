/*
 * Lets the user look after the parts of the program and its plug-ins, and looks for updates at the
 * start. The worker, the waiting dialog and the window all use one list of packages, so the worker
 * is stopped before another round begins. When the check is done it only sets a flag; the offer
 * itself follows in a call of biedUpdatesAan at which the main window is free. TFrmPersoon owns
 * the object and passes its calls on, so bouwVersiebeheer has to come first.
 */
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/uitzondering.h"
#include "platform/vensters/veilig.h"
#include "plugins/mapmigratie.h"
#include "plugins/pakketten.h"
#include "plugins/sDlgAutoUpdate.h"
#include "plugins/sDlgWachtOpPlugin.h"
#include "plugins/sFrmPluginNieuw.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "services/meldingen.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/websites.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

class TFrmPersoon::Versiebeheer
{
public:
    // The restart asks about unsaved changes without offering Cancel. It can still return false,
    // for instance when saving fails, and then the program keeps running.
    explicit Versiebeheer(TFrmPersoon& hoofdvenster)
        : hoofdvenster(hoofdvenster),
          herstart([&hoofdvenster](const QStringList& argumenten) { return hoofdvenster.herstart(false, argumenten); })
    {
    }
    void toonVersiebeheer(ClsThreadPlugin::Modus modus);
    void biedBonusrapportenAan();
    void startUpdateControle();
    void biedUpdatesAan();

private:
    void updateControleKlaar();

    TFrmPersoon& hoofdvenster;
    const Herstart herstart;
    Pakketlijst lijst;
    ClsThreadOndersteuningPlugin ondersteuning; // after the list, so that its worker ends first
    QPointer<TFrmPluginNieuw> venster;          // of one mode at a time: they would share the list
    // Set when the check finds something, and cleared as soon as an offer is made or the window
    // with versions is asked for.
    bool updateBeschikbaar = false;
};

void TFrmPersoon::bouwVersiebeheer()
{
    versiebeheer = std::make_shared<Versiebeheer>(*this);
    // Makes a handler for each menu item that differs only in the mode. It finds the object
    // through the main window that it is given.
    const auto toon = [](ClsThreadPlugin::Modus modus) {
        return [modus](TFrmPersoon& hoofdvenster) { hoofdvenster.versiebeheer->toonVersiebeheer(modus); };
    };
    voegOpdrachtenToe("MenuHelp", "ActInformatie",
                      {{"MitPluginBeheer", u"Versiebeheer &Kwistel...", nullptr, nullptr,
                        toon(ClsThreadPlugin::programmadelen), nullptr},
                       {"MitPluginNieuw", u"&Versiebeheer invoegtoepassingen...", nullptr, "invoegtoepassing",
                        toon(ClsThreadPlugin::invoegtoepassingen), nullptr},
                       lijn});
}

// What happens at the start.

void TFrmPersoon::biedBonusrapportenAan()
{
    versiebeheer->biedBonusrapportenAan();
}

void TFrmPersoon::startUpdateControle()
{
    versiebeheer->startUpdateControle();
}

void TFrmPersoon::biedUpdatesAan()
{
    versiebeheer->biedUpdatesAan();
}

void TFrmPersoon::Versiebeheer::toonVersiebeheer(ClsThreadPlugin::Modus modus)
{
    // A check from the start may still be busy with the same list that the dialog below is going
    // to use.
    ondersteuning.stop(false);
    updateBeschikbaar = false;
    // Deleting the window sets the QPointer to null, so that the test further down makes a new one
    // for the other mode. A window of the same mode is kept.
    if (venster && venster->modus != modus) {
        venster->hide();
        delete venster;
    }
    TDlgWachtOpPlugin(&hoofdvenster, lijst, modus, ondersteuning).ShowModal();

    if (!venster) {
        venster = new TFrmPluginNieuw(&hoofdvenster, lijst, modus, herstart);
        QObject::connect(venster, &TFrmPluginNieuw::talenVeranderd, &hoofdvenster,
                         veilig("TFrmPersoon::MenuTaalClick", [this](bool verwijderd) {
                             // After a removal the language in use may be gone, so the default one
                             // is chosen. Without FrmVensters, or when nothing was removed,
                             // MenuTaalClick handles the change.
                             if (verwijderd && FrmVensters)
                                 hoofdvenster.kiesTaal(NsProgrammaSettings::Main.Language.standaardwaarde());
                             else
                                 hoofdvenster.MenuTaalClick();
                         }));
    } else if (venster->isVisible()) {
        // The window was already on the screen before the dialog ran, so its tree is filled again
        // from the list.
        venster->vulBoom();
    }
    haalNaarVoren(venster);
    const auto zonderAdres = [](const ClsPlugin& onderdeel) { return onderdeel.versiebestand.isEmpty(); };
    // One part without a version file is enough for the message, which comes after the window has
    // been brought forward.
    if (modus == ClsThreadPlugin::programmadelen && std::any_of(lijst.begin(), lijst.end(), zonderAdres))
        toonInformatie(geenAdresTekst());
}

// At every start for as long as the old ones wait, but only when the new ones can be fetched.
void TFrmPersoon::Versiebeheer::biedBonusrapportenAan()
{
    const ClsPlugin pakket = bonuspakket();
    if (Bestandssysteem::mapBestaat(oudeBonusmap()) && !pakket.download.isEmpty() && ClsWwwWrapper::isVerbonden())
        TDlgAutoUpdate(&hoofdvenster, true, {pakket}, herstart).ShowModal();
}

// ---- the check at start-up: a worker looks, and the offer waits until the main window has nothing else to do

void TFrmPersoon::Versiebeheer::startUpdateControle()
{
    // This stands before the test of the preference, so the descriptions are put in place for
    // those who switched the check off as well.
    try {
        plaatsProgrammabeschrijvingen();
    } catch (const Exception& fout) { // the program works without them
        Diagnose::uitzondering(u"plaatsProgrammabeschrijvingen"_s, fout);
    }
    if (!PreferencesMain.CheckForUpdates)
        return;
    ondersteuning.stop(false);
    ondersteuning.start(lijst, ClsThreadPlugin::alles, [this] { updateControleKlaar(); });
}

void TFrmPersoon::Versiebeheer::updateControleKlaar()
{
    // The worker is stopped before its list is read. If updates are postponed, both the setting
    // and the flag stay as they were.
    ondersteuning.stop(true);
    if (zijnUpdatesUitgesteld())
        return;
    NsProgrammaSettings::Main.ShowAutoUpdate = 0;
    updateBeschikbaar = std::any_of(lijst.begin(), lijst.end(), std::mem_fn(&ClsPlugin::kanBijwerken));
}

void TFrmPersoon::Versiebeheer::biedUpdatesAan()
{
    // Not in the middle of other work, which a restart would cut short.
    if (!updateBeschikbaar || QApplication::activeModalWidget() || QApplication::activePopupWidget() ||
        !hoofdvenster.isEnabled())
        return;
    // The flag goes down before the dialog opens, so one check leads to one offer at most. The
    // return above leaves it up, and a later call can then still make the offer.
    updateBeschikbaar = false;
    TDlgAutoUpdate(&hoofdvenster, false, lijst, herstart).ShowModal();
}
