/*
 * Starts the program and ends it again. startKwistel sets the global state, loads the settings,
 * builds the main window with its tool windows and runs the event loop; a guard undoes this in a
 * fixed order, also after an exception. In between, opstarten connects the main window to
 * messages, settings, language and session, and opens the tree from the arguments or the last one
 * used. The order matters: messages need a simple form before the window exists and again when it
 * is about to go.
 */
#include "database/clsDatabase.h"
#include "database/sDlgSluiten.h"
#include "database/vervanging.h"
#include "maintenance/sDlgConversieNaar8.h"
#include "online/onlineGegevens.h"
#include "persons/sFrmSamenvatting.h"
#include "platform/bestandssysteem.h"
#include "platform/buitenwereld.h"
#include "platform/clsThread.h"
#include "platform/diagnose.h"
#include "platform/uitzondering.h"
#include "platform/vensters/toepassing.h"
#include "platform/vensters/veilig.h"
#include "plugins/mapmigratie.h"
#include "plugins/programmasite.h"
#include "sFrmPersoon.h"
#include "sFrmVensters.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "services/programmahulp.h"
#include "services/sFrmHint.h"
#include "services/sFrmLog.h"
#include "services/sFrmVoortgangsbalk.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsInstellingen.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/sDlgPrivacyFilter.h"
#include "settings/sDlgVraag.h"
#include "settings/websites.h"
#include "storage/clsKwistelVersie.h"
#include "storage/nsDeelbestanden.h"
#include "storage/sDlgOpslaan.h"
#include "versie.h"
#include <QKeyEvent>
#include <QtWidgets>

using namespace Qt::StringLiterals;

namespace
{
// Tells who runs a test version that the final one has come. Looks while the program goes on starting.
class Versiecontrole : public ClsThread
{
public:
    Versiecontrole() : ClsThread(u"Kwistel - versie"_s, Bereik::programma)
    {
        // Execute only leaves its answer in nieuwer; the message waits for OnTerminate, when the
        // search is over.
        OnTerminate = [this] {
            if (nieuwer)
                toonInformatie(
                    ClsVertaler::vertaal(
                        isRcVersie ? u"Van deze RC-versie is inmiddels een definitieve versie uitgebracht."_s
                                   : u"Van deze testversie is inmiddels een definitieve versie uitgebracht."_s) +
                    u' ' + ClsVertaler::vertaal(u"Download de nieuwste versie van Kwistel van "_s) + downloadadres());
        };
    }
    // Waiting must happen here and not later in the base class: Execute and nieuwer belong to this
    // class, and they are gone once this destructor has finished.
    ~Versiecontrole() override { stopEnWacht(); }

private:
    void Execute() override
    {
        // The search gets a way to ask whether it should give up, so that closing the program need
        // not wait for the full answer.
        nieuwer = nieuwereVersieBeschikbaar([this] { return Terminated(); });
    }
    bool nieuwer = false;
};
} // namespace

int startKwistel(const QStringList& argumenten)
{
    programmaStart = true;
    Privacystatus::zet(pfsNietToepassen); // the user sees his own tree
    bepaalVersiesoort(ClsKwistelVersie::vanProgramma());
    onlineSchakelaar = argumenten.contains(QLatin1String(KWISTEL_ONLINE_SCHAKELAAR));
    QGuiApplication::setApplicationDisplayName({}); // captions say it themselves
    // Until opstarten installs the message box of the main window, errors in loading the settings
    // must be shown without it.
    zetMeldingen(&eenvoudigeMeldingen());
    zetFoutmelder(toonFout);
    onlineServerStatus = osUitgeschakeld;
    try {
        NsProgrammaSettings::laadSettings();
        NsInstellingen::leidDiagnoseAf(true);
        NsStyle::pasUiterlijkToe();

        // Deleted in reverse: the main window goes last.
        const auto venster = std::make_unique<TFrmPersoon>();
        FrmPersoon = venster.get();
        // The pointer is read at the moment of the call, since the application object outlives the
        // main window.
        Toepassing::huidige()->zetAfbreken([] {
            if (FrmPersoon)
                FrmPersoon->breekAf();
        });
        FrmHint = new TFrmHint(venster.get());
        FrmLog = new TFrmLog(venster.get());
        FrmVensters = new TFrmVensters(venster.get());
        FrmSamenvatting = new TFrmSamenvatting(venster.get(), false);
        auto* voortgang = new TFrmVoortgangsbalk(venster.get());
        voortgangsvenster = voortgang;
        TDlgOpslaan::registreer();
        TDlgSluiten::registreer();
        TDlgConversieNaar8::registreer();
        // Declared after the main window, so it runs before that window is deleted. Threads stop
        // first, because they may still use what follows. Then the pointers to the progress
        // window, the message box and the settings handler are dropped while their objects still
        // exist, and the tree is closed.
        const auto einde = qScopeGuard([&] {
            programmaSluit = true;
            ClsThread::stopAlle(ClsThread::Bereik::programma);
            if (Database) // an exception ended the program
                Database->laatWerkmapStaan();
            voortgangsvenster = nullptr;
            zetMeldingen(&eenvoudigeMeldingen());
            zetInstellingentoepasser(nullptr);
            sluitOpenStamboom();
            zetVensterlijst(nullptr);
        });
        venster->opstarten(argumenten);
        haalNaarVoren(venster.get()); // the tool windows that came back with the tree lie around it
        return QCoreApplication::exec();
    } catch (const std::exception& fout) {
        Diagnose::uitzondering(u"startKwistel"_s, fout);
        // The program's own exceptions carry their text as a QString in Message. Others offer only
        // what(), which is read as UTF-8.
        const auto* eigen = dynamic_cast<const Exception*>(&fout);
        toonFout(eigen ? eigen->Message : QString::fromUtf8(fout.what()));
        return 0;
    }
}

void TFrmPersoon::opstarten(const QStringList& argumenten)
{
    // One box for all messages, which opens where the user left the last one.
    zetMeldingen(new TDlgVraag(this));
    DlgPrivacyFilter = new TDlgPrivacyFilter(this);
    zetInstellingentoepasser(this);
    zetVeldkleuren();
    hintsInstellen();
    voerVeiligUit("migreerMappen", migreerMappen);
    maakGebruikersmappen();
    voerVeiligUit("TFrmPersoon::biedBonusrapportenAan", [this] { biedBonusrapportenAan(); });
    rapportenOpstarten();

    // The language is settled before the version text is made and a tree is opened, since both
    // show translated words.
    if (const QString taal = NsProgrammaSettings::Main.Language; taal != u"nederlands"_s)
        kiesTaal(taal);
    else
        MenuTaalClick();
    versieTekst = ClsVertaler::vertaal(u"versie"_s) + u' ' + ClsKwistelVersie::vanProgramma().alsTekst(u"-"_s);

    // The session manager is valid only during the signal and expects its answer before the signal
    // returns. A queued call would come too late to save anything or to stop the logout.
    connect(
        qApp, &QGuiApplication::commitDataRequest, this, [this](QSessionManager& sessie) { sessieEindigt(sessie); },
        Qt::DirectConnection);
    qApp->installEventFilter(this); // see eventFilter

    // Holding Ctrl during the start leaves out the tree, which helps when the last one gives
    // trouble. Otherwise the last argument that exists as a file wins over the recent tree: with
    // "a.kwsb b.kwsb" both present, b opens. Arguments that are no file, such as a switch, are
    // passed over.
    if (!(buitenwereld().toetsen() & Qt::ControlModifier)) {
        QString pad = NsProgrammaSettings::Main.Recent;
        if (NsBestand::stamboomInGebruik(pad))
            pad.clear(); // a second copy of the program begins with no tree
        for (const QString& argument : argumenten)
            if (Bestandssysteem::bestaat(argument))
                pad = Bestandssysteem::canoniek(argument);
        // This test comes before openBestand so that a recent tree that has been moved or deleted
        // does not greet the user with an error.
        if (Bestandssysteem::bestaat(pad) || heeftAlleenWerkmap(pad))
            voerVeiligUit("TFrmPersoon::openBestand", [&] { openBestand(pad); });
    }
    menuStatusBijwerken();
    programmaStart = false;
    startUpdateControle();
    if (isTestversie || isRcVersie) {
        // The thread is started before its ownership is handed over, because controle is empty
        // after the move.
        auto controle = std::make_unique<Versiecontrole>();
        controle->start();
        ClsThread::ruimLaterOp(std::move(controle));
    }
}

// Hints can be switched off for the whole program.
bool TFrmPersoon::eventFilter(QObject* object, QEvent* gebeurtenis)
{
    // The filter is installed on the application, so it sees the events of every window in it.
    // Returning true swallows the tooltip before its widget hears of it.
    if (gebeurtenis->type() == QEvent::ToolTip && !PreferencesScreenMain.ShowHint)
        return true;
    // Under X11 a field claims Ctrl+E as a second End key, and the command that the menu promises would never run.
    if (gebeurtenis->type() == QEvent::ShortcutOverride && object == focusWidget() &&
        static_cast<QKeyEvent*>(gebeurtenis)->keyCombination() == (Qt::CTRL | Qt::Key_E)) {
        // Ignoring the event and also stopping it here keeps the field from accepting the key,
        // after which Qt treats it as a shortcut.
        gebeurtenis->ignore();
        return true;
    }
    return ClsVensterbasis::eventFilter(object, gebeurtenis);
}
