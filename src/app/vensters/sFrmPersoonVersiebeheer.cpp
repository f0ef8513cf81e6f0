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

struct TFrmPersoon::Versiebeheer {
    Pakketlijst lijst;
    ClsThreadOndersteuningPlugin ondersteuning; // after the list, so that its worker ends first
    QPointer<TFrmPluginNieuw> venster;          // of one mode at a time: they would share the list
    bool updateBeschikbaar = false;
    Herstart herstart;
};

void TFrmPersoon::bouwVersiebeheer()
{
    versiebeheer = std::make_shared<Versiebeheer>();
    versiebeheer->herstart = [this](const QStringList& argumenten) { return herstart(false, argumenten); };
    voegOpdrachtenToe("MenuHelp", "ActInformatie",
                      {{"MitPluginBeheer", u"Versiebeheer &Kwistel...", nullptr, nullptr,
                        [](TFrmPersoon& f) { f.toonVersiebeheer(ClsThreadPlugin::programmadelen); }, nullptr},
                       {"MitPluginNieuw", u"&Versiebeheer invoegtoepassingen...", nullptr, "invoegtoepassing",
                        [](TFrmPersoon& f) { f.toonVersiebeheer(ClsThreadPlugin::invoegtoepassingen); }, nullptr},
                       lijn});
}

void TFrmPersoon::toonVersiebeheer(int soort)
{
    const auto modus = ClsThreadPlugin::Modus(soort);
    Versiebeheer& beheer = *versiebeheer;
    beheer.ondersteuning.stop(false);
    beheer.updateBeschikbaar = false;
    if (beheer.venster && beheer.venster->modus != modus) {
        beheer.venster->hide();
        delete beheer.venster;
    }
    TDlgWachtOpPlugin(this, beheer.lijst, modus, beheer.ondersteuning).ShowModal();

    if (!beheer.venster) {
        beheer.venster = new TFrmPluginNieuw(this, beheer.lijst, modus, beheer.herstart);
        connect(beheer.venster, &TFrmPluginNieuw::talenVeranderd, this,
                veilig("TFrmPersoon::MenuTaalClick", [this](bool verwijderd) {
                    if (verwijderd && FrmVensters)
                        FrmVensters->wisselTaal({}, {});
                    MenuTaalClick();
                }));
    } else if (beheer.venster->isVisible()) {
        beheer.venster->vulBoom();
    }
    haalNaarVoren(beheer.venster);
    const auto zonderAdres = [](const ClsPlugin& onderdeel) { return onderdeel.versiebestand.isEmpty(); };
    if (modus == ClsThreadPlugin::programmadelen && std::any_of(beheer.lijst.begin(), beheer.lijst.end(), zonderAdres))
        toonInformatie(geenAdresTekst());
}

// At every start for as long as the old ones wait, but only when the new ones can be fetched.
void TFrmPersoon::biedBonusrapportenAan()
{
    const ClsPlugin pakket = bonuspakket();
    if (Bestandssysteem::mapBestaat(oudeBonusmap()) && !pakket.download.isEmpty() && ClsWwwWrapper::isVerbonden())
        TDlgAutoUpdate(this, true, {pakket}, versiebeheer->herstart).ShowModal();
}

// ---- the check at start-up: a worker looks, and the offer waits until the main window has nothing else to do

void TFrmPersoon::startUpdateControle()
{
    try {
        plaatsProgrammabeschrijvingen();
    } catch (const Exception& fout) { // the program works without them
        Diagnose::uitzondering(u"plaatsProgrammabeschrijvingen"_s, fout);
    }
    if (!PreferencesMain.CheckForUpdates)
        return;
    versiebeheer->ondersteuning.stop(false);
    versiebeheer->ondersteuning.start(versiebeheer->lijst, ClsThreadPlugin::alles, [this] { updateControleKlaar(); });
}

void TFrmPersoon::updateControleKlaar()
{
    Versiebeheer& beheer = *versiebeheer;
    beheer.ondersteuning.stop(true);
    if (zijnUpdatesUitgesteld())
        return;
    NsProgrammaSettings::Main.ShowAutoUpdate = 0;
    beheer.updateBeschikbaar =
        std::any_of(beheer.lijst.begin(), beheer.lijst.end(), std::mem_fn(&ClsPlugin::kanBijwerken));
}

void TFrmPersoon::biedUpdatesAan()
{
    // Not in the middle of other work, which a restart would cut short.
    if (!versiebeheer->updateBeschikbaar || QApplication::activeModalWidget() || QApplication::activePopupWidget() ||
        !isEnabled())
        return;
    versiebeheer->updateBeschikbaar = false;
    TDlgAutoUpdate(this, false, versiebeheer->lijst, versiebeheer->herstart).ShowModal();
}
