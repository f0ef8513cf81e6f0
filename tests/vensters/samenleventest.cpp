// The whole program, started as `main` does it, with every tool window open: what happens to all of them, and to a
// worker that is under way, when the tree goes, a setting changes or the program ends. And that none of them changes
// the tree in read-only mode.
#include "check/sFrmControle.h"
#include "check/sFrmOnderhoud.h"
#include "database/nsEigenschappen.h"
#include "hulp/matchserver.h"
#include "hulp/persoonvenster.h"
#include "hulp/proefbestanden.h"
#include "hulp/volleboom.h"
#include "hulp/wachten.h"
#include "lists/sFrmViewerFoto.h"
#include "persons/fotogebeurtenissen.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include "plugins/sFrmPluginNieuw.h"
#include "reports/debugger/sFrmSjabloonDebugger.h"
#include "reports/debugger/vensters/sjabloonmemo.h"
#include "reports/vensters/rapportstart.h"
#include "selection/nsGroepen.h"
#include "selection/sFrmZoekresultaat.h"
#include "services/clsVertaler.h"
#include "services/nsBestand.h"
#include "services/sFrmLog.h"
#include "settings/nsKwistelFolder.h"
#include "storage/nsDeelbestanden.h"
#include "versie.h"

namespace
{
constexpr std::uint32_t metFoto = 3; // a person of the first tree
// The constructor writes these pairs to a language file. After the switch to English no window
// title may start with one of the Dutch words.
const std::pair<QString, QString> vertalingen[] = {
    {u"Kalender"_s, u"Calendar"_s}, {u"Groepen"_s, u"Groups"_s},        {u"Vensters"_s, u"Windows"_s},
    {u"Zoeken"_s, u"Search"_s},     {u"Verwantschap"_s, u"Kinship"_s},  {u"Onderhoud"_s, u"Maintenance"_s},
    {u"Rapporten"_s, u"Reports"_s}, {u"Personenlijst"_s, u"Persons"_s}, {u"Materiaal"_s, u"Media"_s}};

// A worker has a thread of that name until the main thread has heard of its end, however little it had to do. So
// whoever lets no event through after starting one is sure to find it running.
bool loopt(const char* worker)
{
    // The names are compared in full after this cut: "Verwantschapslijn" becomes
    // "Verwantschapsli", which still differs from the thread "Verwantschap".
    constexpr int langsteNaam = 15; // the system keeps no more
    const QString taken = u"/proc/self/task/"_s;
    for (const QString& taak : QDir(taken).entryList(QDir::Dirs | QDir::NoDotAndDotDot))
        if (leesProefbestand(taken + taak + u"/comm"_s).trimmed() == QString::fromLatin1(worker).left(langsteNaam))
            return true;
    return false;
}

QList<QWidget*> openVensters()
{
    // Qt also lists hidden top-level widgets, and these don't count as open.
    QList<QWidget*> alle = QApplication::topLevelWidgets();
    alle.removeIf([](const QWidget* venster) { return !venster->isVisible(); });
    return alle;
}

// Draws the window, and answers all that can be read in it.
QString lees(QWidget* venster)
{
    // Drawing makes the window fetch its texts, so a reference to something deleted shows itself
    // here and not just on a real screen.
    venster->grab();
    QStringList teksten = {venster->windowTitle()};
    for (const QWidget* control : venster->findChildren<QWidget*>()) {
        // The tool windows are children of the main window, so findChildren comes upon their
        // controls too. Each window answers for its own.
        if (control->window() != venster || !control->isVisible())
            continue;
        // A control without such a property gives an empty text, so the type of the control
        // doesn't matter.
        teksten << control->property("text").toString() << control->property("plainText").toString();
        if (const auto* rooster = qobject_cast<const Rooster*>(control))
            for (int rij = 0; rij < rooster->aantalRijen(); ++rij)
                for (int kolom = 0; kolom < rooster->aantalKolommen(); ++kolom)
                    teksten << rooster->tekstVan(kolom, rij);
    }
    return teksten.join(u'|');
}

void straks(const std::function<void()>& werk) // before whatever a worker that starts after this call sends
{
    // The function itself is copied into the event, but not what it refers to. Whoever captures
    // local variables must stay in its own call until the event has run, as terwijlModaal does by
    // waiting in a dialog.
    QMetaObject::invokeMethod(qApp, werk, Qt::QueuedConnection);
}

// Fixture that runs the real program inside the test. The constructor makes two tree files, a
// picture and a language file, draai starts the program and feeds it steps, and the destructor
// puts the global settings back. It also takes the place of the message dialogs: each question
// gets Yes, and an error message fails the test.
struct Programma : testing::Test, IMeldingen {
    Programma()
    {
        // Person 3 becomes a child of 1 and 2 and gets the picture, so that there are relatives to
        // calculate and a photo to load. The tree opens at person 1, which makes going to another
        // person a real change.
        eerste = maakBoom([this](Testboom& boom) {
            Volleboom::vul(4);
            for (const std::uint32_t ouder : {1, 2})
                boom->voegKoppelingToe({ouder, metFoto, ktKind, 1002});
            QImage beeld(600, 400, QImage::Format_RGB32);
            beeld.fill(Qt::gray);
            beeld.save(foto);
            ClsMateriaalRecord item(boom->materiaalteksten.bewaarInvoer(foto));
            item.pad = item.id;
            item.type = mtFoto;
            ClsMateriaalJoinRecord koppeling;
            boom->voegMateriaalToe(metFoto, itemPersoon, item, koppeling, false);
            boom->plaatsen.voegTekstToe(u"Aa, door niemand gebruikt"_s, true);
            zoekbaar = boom.persoon(u"Jan"_s, u"Berg"_s, gsMan, 1850);
            boom->voegKoppelingToe({zoekbaar, boom.persoon(u"Anna"_s, u"Smit"_s, gsVrouw, 1852), ktPartner, 2000});
            boom->header.huidigePersoon = 1;
        });
        // The second tree holds one person, by whose name Vos a test can tell that this tree is
        // the one shown.
        Testboom boom(u"Tweede"_s);
        boom.persoon(u"Els"_s, u"Vos"_s, gsVrouw, 1852);
        EXPECT_TRUE(boom->bewaar());
        tweede = boom.pad;

        QString tabel;
        // One line for each pair, such as "Kalender" "Calendar", both words between quotes.
        for (const auto& [nederlands, engels] : vertalingen)
            tabel += u"\"%1\" \"%2\"\r\n"_s.arg(nederlands, engels);
        schrijfProefbestand(NsKwistelFolder::geefBonusTaalFolder() + u"english.atr"_s, tabel.toLatin1());
        PreferencesPrivacy.Active = PreferencesBackup.Reindex = PreferencesBackup.BackupOnExit = false;
        PreferencesMain.CheckForUpdates = false;
        PreferencesScreenMain.ShowPersons = true;
    }
    ~Programma() override
    {
        // These are globals of the process, which goes on to the next test after the program has
        // ended. A programmaSluit left true would make draai stop after its first turn.
        programmaSluit = alleenLezenModus = onlineSchakelaar = false;
        eigenaarThreadId = 0;
        programmaIniNaam = u"Kwistel.ini"_s;
        DlgPrivacyFilter = nullptr;
        zetFoutmelder({});
        ClsVertaler::laadVertaaltabel({}, {});
    }

    Antwoord toon(const Vraag& vraag) override
    {
        EXPECT_NE(vraag.soort, Soort::fout) << vraag.text.toStdString();
        meldingen << vraag.text;
        return {ClsVensterbasis::mrJa, false};
    }

    // Runs the program with the first tree. Each step is an event of its own, so that what was let go of in one is
    // deleted before the next. A step that ends the program is the last.
    void draai(std::deque<std::function<void()>> stappen)
    {
        NsProgrammaSettings::bewaarSettings();
        NsInstellingen::schrijfVoorkeuren(NsProgrammaSettings::profielpad());
        // The same preferences under a second name, so that there is a profile Ander to switch to.
        NsInstellingen::schrijfVoorkeuren(buitenwereld().programmamap() + u"Ander.ini"_s);
        QTimer beurt;
        // The timer is started again only after a step has returned. A step that waits in a dialog
        // or lets events through is therefore not interrupted by the next one.
        beurt.setSingleShot(true);
        QObject::connect(&beurt, &QTimer::timeout, [&] {
            if (!programmaStart) { // opening the tree lets events through
                zetMeldingen(this);
                // When all steps are done, closing the main window ends the program. Nothing
                // starts the timer again after that.
                if (stappen.empty()) {
                    EXPECT_TRUE(FrmPersoon->close());
                    return;
                }
                // The step is removed after it has run, because its function and all that it
                // captured must live until then.
                EXPECT_NO_THROW(stappen.front()());
                stappen.pop_front();
            }
            if (!programmaSluit)
                beurt.start(0);
        });
        beurt.start(0);
        // Returns when the program has ended, so the whole run, steps included, takes place inside
        // this call.
        EXPECT_EQ(startKwistel({eerste, QLatin1String(KWISTEL_ONLINE_SCHAKELAAR)}), 0);
        EXPECT_FALSE(Database);
        // The program's messages went to this fixture, which is about to be destroyed.
        zetMeldingen(&meldingscript());
    }

    static void doe(const char* opdracht)
    {
        // A command that is greyed out would otherwise pass for one that did its work.
        EXPECT_TRUE(FrmPersoon->actie(opdracht)->isEnabled()) << opdracht;
        FrmPersoon->actie(opdracht)->trigger();
    }
    // Searches through all levels below the main window, and so in the tool windows as well.
    // Answers null when there is none of that name and type. A name that occurs in more than one
    // window needs the second argument.
    template <class T = QWidget> static T* vind(const char* naam, const QObject* in = FrmPersoon)
    {
        return in->findChild<T*>(QLatin1String(naam));
    }
    static void kies(const char* menunaam, const QString& rij)
    {
        auto* menu = vind<QMenu>(menunaam);
        // The menu isn't shown, but one that fills itself on opening needs this signal to have its
        // rows.
        Q_EMIT menu->aboutToShow();
        for (QAction* keuze : menu->actions())
            if (keuze->text() == rij)
                return keuze->trigger();
        ADD_FAILURE() << menunaam << " lacks " << rij.toStdString();
    }

    void openAlleVensters()
    {
        // Both switches are on while the menus are brought up to date, so that the commands for
        // these windows can be used. The monitor is switched off again once its window is open.
        myHeritageMonitor = true;
        Mystery.ShowDebugger = true;
        FrmPersoon->menuStatusBijwerken();
        for (const char* opdracht :
             {"ActVensterPersonenlijst", "ActVensterSamenvatting", "ActVensterKalender", "ActVensterVerwantschap",
              "ActVensterGroep", "ActVensterMateriaal", "ActVensterRapporten", "MenuExtraNotities", "Plaats1",
              "Huidigeveld1", "MitDebugvenster", "MitMyHeritageMonitor", "ActVensterVenster",
              "ActBestandZoekStambomen"})
            doe(opdracht);
        myHeritageMonitor = false;
        auto* resultaat = new TFrmZoekresultaat(FrmPersoon);
        resultaat->vulLijst({1, 2});
        resultaat->show();
        (new TFrmControle(FrmPersoon, {{1, 0, 0, u"t0-0-0\r\nGeslacht niet bekend"_s}}))->show();
        (new TFrmViewerFoto(FrmPersoon, foto))->show();
        (new TFrmPluginNieuw(FrmPersoon, onderdelen, ClsThreadPlugin::invoegtoepassingen, {}))->show();
        FrmLog->show();
        FrmPersoon->openOverzicht(schrijfProefbestand(testmap() + u"overzicht.html"_s, "<p>Overzicht</p>"));
        // The main window, 14 from commands, 4 made here directly, the log and the overview: 21. A
        // new tool window should be added above, or it stays outside these tests.
        EXPECT_EQ(openVensters().size(), 21);
    }

    const QString foto = testmap() + u"foto.jpg"_s;
    QString eerste, tweede;
    std::uint32_t zoekbaar = 0; // online matching may ask about this person
    QStringList meldingen;
    Pakketlijst onderdelen;
    std::optional<Matchserver> server;
};

// ---- workers and events

using Daarna = const std::function<void()>&;

// A way to get one worker going. The start function has to arrange that its second argument is
// called while the thread is alive, which the test checks by the thread's name.
struct Werk {
    const char* naam;
    const char* worker;                // the name of its thread
    void (*start)(Programma&, Daarna); // calls its second argument while the worker runs
    bool metServer = false;            // one that never answers
};

QString eindeloosSjabloon()
{
    // The loop has nothing to end it, so the report can't be ready before the event comes.
    return schrijfProefbestand(testmap() + u"eindeloos.ksj"_s,
                               "_VARDEF(naam,\"\")\n_LOOPBEGI\n_SETDEF(Allen)_SETFILL(Allen,_FAMIFILE)_SETDEL(Allen)\n"
                               "_LOOPEND\n");
}

void terwijlModaal(Daarna daarna, const std::function<void()>& start)
{
    // The start call doesn't return while its dialog is open. The check is therefore queued first
    // and runs from the dialog's own event loop.
    straks([&] {
        // The event may delete the dialog, and then the pointer becomes null and the closing below
        // is skipped.
        const QPointer<QWidget> modaal = QApplication::activeModalWidget();
        ASSERT_TRUE(modaal);
        daarna();
        for (int keer = 0; keer < 2 && modaal; ++keer) // the first time stops the work
            modaal->close();
    });
    start();
}

const Werk werken[] = {
    {"Rapport", "Rapport",
     [](Programma&, Daarna daarna) {
         terwijlModaal(
             daarna, [] { NsRapportHelper::startRapport(FrmPersoon, Database->geefPersoon(1), eindeloosSjabloon()); });
     }},
    {"Debugger", "Rapport",
     [](Programma& p, Daarna daarna) {
         auto* debugger = FrmPersoon->findChild<TFrmSjabloonDebugger*>();
         debugger->openEnOnthoud(eindeloosSjabloon());
         static_cast<Sjabloonmemo*>(p.vind<QTabWidget>("MultiFileMemo")->currentWidget())->setCursorPosition(2, 0);
         p.vind<QAction>("ActDebugBreekpuntSchakelen")->trigger();
         p.vind<QAction>("ActDebugUitvoeren")->trigger();
         EXPECT_TRUE(wachtTot([&] { return !p.vind("CircularProgress", debugger)->isEnabled(); }));
         daarna();
     }},
    {"Verwantschap", "Verwantschapslijn",
     [](Programma& p, Daarna daarna) {
         // A click on a disabled button does nothing, and no persons have been picked here to
         // enable it.
         p.vind("butBereken")->setEnabled(true);
         p.vind<QAbstractButton>("butBereken")->click();
         daarna();
     }},
    {"Verwanten", "Verwantschap",
     [](Programma&, Daarna daarna) {
         FrmPersoon->gaNaarPersoon(2);
         daarna();
     }},
    {"Groep", "PersonenInGroep",
     [](Programma& p, Daarna daarna) {
         p.vind<Rooster>("GrdGroepen", p.vind("FrmGroep"))->zetHuidigeRij(2);
         FrmPersoon->vensterVernieuwen();
         daarna();
     }},
    {"Online", "Vusko",
     [](Programma& p, Daarna daarna) {
         // This person is the one that online matching may ask about. The wait lasts until a
         // request has arrived at the server, which leaves it without an answer.
         FrmPersoon->gaNaarPersoon(p.zoekbaar);
         EXPECT_TRUE(wachtTot([&] {
             QApplication::setActiveWindow(FrmPersoon); // nothing is sent while the person list is active
             p.server->verstrijk(1);
             return !p.server->verzoeken.empty();
         }));
         daarna();
     },
     true},
    {"Opschonen", "Bestandherstel",
     [](Programma& p, Daarna daarna) {
         p.doe("MenuStamboomIntegriteit");
         daarna();
     }},
    {"Reparatie", "Bestandsreparatie",
     [](Programma& p, Daarna daarna) {
         p.doe("MenuStamboomReparatie");
         daarna();
     }},
    {"ControleNaOpenen", "Bestandherstel",
     [](Programma& p, Daarna daarna) {
         // Opening a tree starts the same check as the start of the program did. That first one
         // has been waited for, so the thread found now belongs to this opening.
         EXPECT_TRUE(FrmPersoon->sluitBestandMetVraag(true));
         FrmPersoon->openBestand(p.eerste); // the tool windows come back
         daarna();
     }},
    {"Veiligheidskopie", "Veiligheidskopie",
     [](Programma& p, Daarna daarna) {
         // The command waits in the file dialog, so the answer is queued beforehand. QFileDialog
         // keeps accept protected while QDialog has it public, hence the cast.
         straks([&p] { static_cast<QDialog*>(p.vind<QFileDialog>("DlgBewaren"))->accept(); });
         p.doe("ActBestandVeiligheidskopie");
         daarna();
     }},
    {"Zoeker", "Stamboomzoeker",
     [](Programma& p, Daarna daarna) {
         p.vind<QCheckBox>("ChkStandaardlocatie")->setChecked(true);
         p.vind<QAbstractButton>("Button1", p.vind("FrmStamboomZoeker"))->click();
         daarna();
     }},
    {"Versiebeheer", "Invoegtoepassing",
     [](Programma& p, Daarna daarna) { terwijlModaal(daarna, [&] { p.doe("MitPluginBeheer"); }); }, true},
    {"Foto", "Thread (pooled)",
     [](Programma&, Daarna daarna) {
         // Person 3 has the picture. It is loaded on a thread of Qt's pool, and those all carry
         // the name "Thread (pooled)".
         FrmPersoon->gaNaarPersoon(metFoto);
         FrmPersoon->actie("ToonVolgendGekoppeldBestand")->trigger();
         FrmPersoon->grab(); // a picture is asked for when its size on the screen is known
         daarna();
     }},
};

void niemandToontDeEersteBoom()
{
    // Finds texts such as "t0-0-0", which the check window was given, and the word Familie. The
    // captured text is empty when nothing matches, and otherwise it tells in the failure what was
    // left behind.
    static const QRegularExpression tekstVanDeEerste(uR"([tT]\d+-\d+-\d+|Familie\b)"_s);
    for (QWidget* venster : openVensters())
        EXPECT_EQ(tekstVanDeEerste.match(lees(venster)).captured(), QString()) << venster->metaObject()->className();
}

void alleVenstersLeven(Programma&)
{
    ASSERT_TRUE(Database);
    // The texts themselves don't matter here. Reading them draws every window and goes through all
    // rows of its lists, which is where a window that holds on to something deleted would crash.
    for (QWidget* venster : openVensters())
        lees(venster);
}

// Something that happens while a worker runs, and what must be true once it is over.
struct Voorval {
    const char* naam;
    void (*doe)(Programma&);
    void (*keur)(Programma&); // null: the program ends
};

const Voorval voorvallen[] = {
    {"Sluiten", [](Programma& p) { p.doe("menuBestandSluiten"); },
     [](Programma&) {
         EXPECT_FALSE(Database);
         niemandToontDeEersteBoom();
         // These can be used without a tree. The rest of the windows must have gone along with it.
         const QByteArrayList zonderBoom = {"TFrmPersoon", "TFrmVensters", "TFrmStamboomZoeker", "TFrmPluginNieuw"};
         for (const QWidget* venster : openVensters())
             EXPECT_TRUE(zonderBoom.contains(venster->metaObject()->className())) << venster->metaObject()->className();
     }},
    {"AndereBoom", [](Programma& p) { FrmPersoon->openBestand(p.tweede); },
     [](Programma& p) {
         ASSERT_TRUE(Database);
         EXPECT_FALSE(alleenLezenModus);
         niemandToontDeEersteBoom();
         EXPECT_TRUE(lees(p.vind("FrmPersonenlijst")).contains(u"Vos"));
     }},
    {"Taal", [](Programma& p) { p.kies("MenuTaal", u"english"_s); },
     [](Programma& p) {
         alleVenstersLeven(p);
         for (const QWidget* venster : openVensters())
             for (const auto& [nederlands, engels] : vertalingen)
                 EXPECT_NE(venster->windowTitle().section(u' ', 0, 0), nederlands);
     }},
    {"Profiel", [](Programma& p) { p.kies("PupIniFile", u"Ander"_s); },
     [](Programma& p) {
         alleVenstersLeven(p);
         EXPECT_TRUE(FrmPersoon->windowTitle().startsWith(u"[Ander]"));
     }},
    {"Lettergrootte",
     [](Programma&) {
         // The old size goes along with the call, so that the program can see that it changed.
         // Where the test just applies settings, it passes the current size and nothing restarts.
         const int vorige = PreferencesMain.FontSize;
         PreferencesMain.FontSize = vorige + 2;
         FrmPersoon->instellingenToepassen(vorige, true); // starts the program anew
     },
     nullptr},
    {"Afsluiten", [](Programma& p) { p.doe("ActBestandAfsluiten"); }, nullptr},
};

struct Samenleven : Programma, testing::WithParamInterface<std::tuple<Werk, Voorval>> {
};
} // namespace

// Each of the 13 kinds of work meets each of the 6 events, 78 runs in all. A run opens the
// windows, starts the worker, lets the event happen while it is busy, waits for read-only mode to
// be over and then checks the windows.
TEST_P(Samenleven, NothingCrashesHangsOrStaysBehind)
{
    const Werk werk = std::get<Werk>(GetParam());
    const Voorval voorval = std::get<Voorval>(GetParam());
    bool gebeurd = false;
    // The check that comes with opening a tree uses the thread "Bestandherstel", and so do two of
    // the kinds of work. Without this wait its thread could be taken for theirs.
    draai({[&] { openAlleVensters(); }, [&] { EXPECT_TRUE(wachtTot([] { return !loopt("Bestandherstel"); })); },
           [&] {
               if (werk.metServer) {
                   server.emplace();
                   server->opToken = server->opMatches = QByteArray();
                   FrmPersoon->instellingenToepassen(PreferencesMain.FontSize, false);
               }
               werk.start(*this, [&] {
                   // Looked at right before the event. If the worker had finished already, the run
                   // would prove nothing about the two together.
                   EXPECT_TRUE(loopt(werk.worker));
                   voorval.doe(*this);
                   gebeurd = true;
               });
               // An event without a check must have ended the program, and another one must not.
               // In the first case draai takes no further step, so the missing check isn't called.
               EXPECT_EQ(programmaSluit, !voorval.keur);
           },
           [&] { EXPECT_TRUE(wachtTot([] { return !alleenLezenModus; })); }, // a clean-up goes on to its end
           [&] { voorval.keur(*this); }});
    // A start function that never called back would otherwise let the test pass without any event.
    EXPECT_TRUE(gebeurd);
    // The work folder of the first tree has to be cleared away on every road out of the program.
    EXPECT_FALSE(QFileInfo::exists(NsBestand::werkmapVanStamboom(eerste)));
    for (const QWidget* venster : openVensters())
        ADD_FAILURE() << venster->metaObject()->className() << " outlives the program";
}

INSTANTIATE_TEST_SUITE_P(Tijdens, Samenleven,
                         testing::Combine(testing::ValuesIn(werken), testing::ValuesIn(voorvallen)),
                         [](const auto& geval) {
                             // Gives names such as Rapport_Sluiten. The brackets make the
                             // underscore join a std::string first; added straight to the C string
                             // it would move the pointer.
                             return std::get<Werk>(geval.param).naam +
                                    ('_' + std::string(std::get<Voorval>(geval.param).naam));
                         });

// ---- read-only mode

namespace
{
// Somebody who uses whatever can be used, and says Yes to everything.
struct AlleenLezen : Programma {
    // Queued, because a timer is silent while its own handler waits for a dialog.
    AlleenLezen()
    {
        QObject::connect(
            &antwoorder, &QTimer::timeout, &antwoorder, [this] { beantwoord(); }, Qt::QueuedConnection);
    }

    // Deals with whatever waits for the user. A popup comes before a dialog because it lies on
    // top. In a menu it chooses row menurij, or closes the menu if that row can't be chosen.
    void beantwoord()
    {
        if (auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget())) {
            const QList<QAction*> rijen = menu->actions();
            const QPointer<QAction> keuze = rijen.value(menurij);
            // Tells probeerRooster whether another round is worth it: with three rows this is true
            // for 0 and 1 and false for 2.
            meerRijen = menurij + 1 < rijen.size();
            if (keuze && keuze->isEnabled() && !keuze->isSeparator() && !keuze->menu()) {
                menu->setActiveAction(keuze);
                QTest::keyClick(menu, Qt::Key_Return);
            } else {
                menu->close();
            }
        } else if (QWidget* ander = QApplication::activePopupWidget()) {
            ander->close();
        } else if (QWidget* dialoog = QApplication::activeModalWidget()) {
            dialoog->close();
        }
    }
    void probeer(const QString& wat, const std::function<void()>& handeling)
    {
        SCOPED_TRACE(wat.toStdString());
        handeling();
        // Typed text may still be waiting in its field. Recording it first makes the change, if
        // there is one, visible to the check below.
        FrmPersoon->veldVastleggen();
        ++pogingen;
        EXPECT_FALSE(FrmPersoon->isGewijzigd());
        // Otherwise one control that changes the tree would have all later attempts fail along
        // with it.
        Database->zetGewijzigd(false);
    }
    void probeerRooster(const QString& naam, Rooster* rooster)
    {
        // The first row under the heading. With a heading alone this comes to row 0, and with no
        // rows at all to -1, for which the clicks are skipped.
        const int rij = std::min(rooster->vasteRijen(), rooster->aantalRijen() - 1);
        rooster->zetHuidigeRij(rij);
        for (const auto toets : {Qt::Key_Delete, Qt::Key_Insert, Qt::Key_Space, Qt::Key_F2})
            for (const auto erbij : {Qt::NoModifier, Qt::ShiftModifier})
                probeer(naam + u" key"_s, [&] { QTest::keyClick(rooster, toets, erbij); });
        for (int kolom = 0; kolom < rooster->aantalKolommen() && rij >= 0; ++kolom)
            probeer(naam + u" click"_s, [&] {
                // The signals are sent directly, so columns that are out of sight get their turn
                // too.
                Q_EMIT rooster->geklikt(kolom, rij, Qt::LeftButton);
                Q_EMIT rooster->dubbelGeklikt(kolom, rij);
            });
        // The menu is opened again for each of its rows, since a choice closes it. A list without
        // a menu leaves meerRijen false and ends after one round.
        menurij = 0;
        do {
            meerRijen = false;
            probeer(naam + u" menu"_s, [&] {
                QContextMenuEvent menutoets(QContextMenuEvent::Keyboard, QPoint(), QPoint());
                QCoreApplication::sendEvent(rooster, &menutoets);
                // A menu that doesn't wait for its answer is still open here. One that does wait
                // has been answered by the timer meanwhile.
                if (QApplication::activePopupWidget())
                    beantwoord();
            });
            ++menurij;
        } while (meerRijen);
    }
    void probeerControls(QWidget* venster)
    {
        // The list is made beforehand, and an attempt may delete controls that are still to come.
        // Their pointers then become null.
        QList<QPointer<QWidget>> controls;
        for (QWidget* control : venster->findChildren<QWidget*>())
            if (control->window() == venster)
                controls << control;
        for (const QPointer<QWidget>& control : controls) {
            // What is hidden or disabled now isn't noted as tried, so a later call for another
            // page can still reach it. What was tried before isn't repeated.
            if (!control || !control->isVisible() || !control->isEnabled() || geprobeerd.contains(control))
                continue;
            geprobeerd << control;
            const QString naam = venster->objectName() + u'.' + control->objectName();
            if (auto* rooster = qobject_cast<Rooster*>(control))
                probeerRooster(naam, rooster);
            else if (auto* knop = qobject_cast<QAbstractButton*>(control); knop && knop->actions().isEmpty())
                probeer(naam, [&] { knop->click(); });
            else if (qobject_cast<QLineEdit*>(control) || qobject_cast<QPlainTextEdit*>(control))
                probeer(naam, [&] {
                    QApplication::setActiveWindow(venster);
                    control->setFocus();
                    QTest::keyClicks(control, u"1"_s);
                });
        }
    }

    QTimer antwoorder;
    QSet<const QWidget*> geprobeerd;
    int menurij = 0, pogingen = 0;
    bool meerRijen = false;
};
} // namespace

// Saves the tree, switches to read-only mode, tries the controls of the tool windows and of every
// page of the main window, and compares the contents with those from before.
TEST_F(AlleenLezen, NoControlChangesTheTree)
{
    QString vooraf;
    draai({[&] { openAlleVensters(); }, [&] { EXPECT_TRUE(wachtTot([] { return !loopt("Bestandherstel"); })); },
           [&] {
               EXPECT_TRUE(FrmPersoon->bewaarBestand());
               // Taken after saving, so that the saving itself can't make a difference.
               vooraf = Volleboom::beeld();
               doe("mitReadOnly");
               // The record files would refuse a write. Without that last guard, a control that tries gives itself
               // away.
               eigenaarThreadId = huidigeThreadId();
               antwoorder.start(1);
               for (const auto* onderhoud : FrmPersoon->findChildren<TFrmOnderhoud*>())
                   for (const char* knop : {"ButOnderhoud", "butDel", "chkCase"})
                       EXPECT_FALSE(vind(knop, onderhoud)->isEnabled()) << knop;
               for (const char* naam :
                    {"FrmPersonenlijst", "FrmKalender", "FrmVerwantschap", "FrmGroep", "FrmMateriaal", "FrmAantekening",
                     "FrmOnderhoud", "FrmZoekresultaat", "FrmControle"}) {
                   ASSERT_TRUE(vind(naam)) << naam;
                   probeerControls(vind(naam));
               }
               for (QTabWidget* boek : FrmPersoon->findChildren<QTabWidget*>())
                   for (int pagina = 0; pagina < boek->count() && boek->window() == FrmPersoon; ++pagina) {
                       // An earlier attempt may have gone to another person, so each page starts
                       // from person 1.
                       FrmPersoon->gaNaarPersoon(1);
                       auto* buiten = vind<QTabWidget>("PageMain");
                       // A set of pages can lie inside a page of the main one. That page must be
                       // in front, or the controls within would be invisible and be passed over.
                       for (int i = 0; i < buiten->count(); ++i)
                           if (buiten->widget(i)->isAncestorOf(boek))
                               buiten->setCurrentIndex(i);
                       boek->setCurrentIndex(pagina);
                       probeerControls(FrmPersoon);
                   }
               antwoorder.stop();
               // A window that was closed during the switch follows it too.
               vind("FrmOnderhoud")->hide();
               doe("mitReadOnly");
               vind("FrmOnderhoud")->show();
               EXPECT_TRUE(vind("ButOnderhoud", vind("FrmOnderhoud"))->isEnabled());
               // Guards against a run that passes because hardly anything could be tried.
               EXPECT_GT(pogingen, 300);
               EXPECT_EQ(Volleboom::beeld(), vooraf);
           }});
}

// ---- menus of lists

namespace
{
// The row that the menu of a list is about while it is open, and what it offers.
QString menuOver(Rooster* rooster, QContextMenuEvent::Reason reden, int rijOnderMuis)
{
    // Stays the answer if no menu appears. Otherwise the answer is the current row followed by
    // every menu text, with + for enabled and - for disabled.
    QString uit = u"no menu"_s;
    QTimer dicht;
    // A menu can hold up sendEvent until it is closed, so reading and closing it must come from a
    // timer that runs inside that wait.
    QObject::connect(&dicht, &QTimer::timeout, [&] {
        auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        if (!menu)
            return;
        uit = QString::number(rooster->huidigeRij());
        for (const QAction* keuze : menu->actions())
            uit += u'|' + keuze->text() + (keuze->isEnabled() ? u"+"_s : u"-"_s);
        menu->close();
    });
    dicht.start(0);
    // rowViewportPosition doesn't count the fixed rows: with one heading, row 1 of the list is 0
    // here. Five pixels further lies inside the row.
    const QPoint punt(5, rooster->rowViewportPosition(rijOnderMuis - rooster->vasteRijen()) + 5);
    const bool metMuis = reden == QContextMenuEvent::Mouse;
    // As with a real mouse, the button goes down before the menu is asked for, so the list can
    // mark the row under it first.
    if (metMuis)
        QTest::mousePress(rooster->viewport(), Qt::RightButton, {}, punt);
    QContextMenuEvent vraag(reden, punt, rooster->viewport()->mapToGlobal(punt));
    QCoreApplication::sendEvent(metMuis ? rooster->viewport() : rooster, &vraag);
    if (metMuis)
        QTest::mouseRelease(rooster->viewport(), Qt::RightButton, {}, punt);
    return uit;
}
} // namespace

TEST_F(Programma, AMenuIsAboutTheMarkedRowOfEveryList)
{
    QSet<QString> lijsten;
    const auto probeer = [&](QWidget* venster) {
        for (auto* rooster : venster->findChildren<Rooster*>()) {
            const int een = rooster->vasteRijen(), twee = een + 1;
            // Two rows under the heading are needed to tell the marked one from the other, so
            // shorter lists wait for another person or page. Each name is tried once.
            if (rooster->window() != venster || !rooster->isVisible() || !rooster->onMenu ||
                rooster->aantalRijen() <= twee || lijsten.contains(rooster->objectName()))
                continue;
            SCOPED_TRACE(rooster->objectName().toStdString());
            lijsten << rooster->objectName();
            const QString overTwee = menuOver(rooster, QContextMenuEvent::Mouse, twee);
            EXPECT_TRUE(overTwee.startsWith(QString::number(twee) + u'|')) << overTwee.toStdString();
            // The point given is on the first row while the second is marked. With the keyboard
            // the mark decides, so the answer must equal the previous one.
            EXPECT_EQ(menuOver(rooster, QContextMenuEvent::Keyboard, een), overTwee); // the mouse rests elsewhere
            EXPECT_TRUE(menuOver(rooster, QContextMenuEvent::Mouse, een).startsWith(QString::number(een) + u'|'));
        }
    };
    draai({[&] { openAlleVensters(); }, [&] { EXPECT_TRUE(wachtTot([] { return !loopt("Bestandherstel"); })); },
           [&] {
               (new TFrmControle(FrmPersoon, {{1, 0, 0, u"a\r\nb"_s}, {2, 3, 0, u"c\r\nd\r\ne"_s}}))->show();
               // Person 1 gets several partners and children, because a list of relatives with one
               // row would be passed over.
               for (const std::uint32_t partner : {2u, 4u})
                   Database->voegKoppelingToe({1, partner, ktPartner, 3000 + partner});
               for (const std::uint32_t kind : {std::uint32_t(metFoto), zoekbaar})
                   Database->voegKoppelingToe({1, kind, ktKind, 3002});
               auto* boek = vind<QTabWidget>("PageMain");
               for (std::uint32_t persoon = 1; persoon <= 4; ++persoon)
                   for (int pagina = 0; pagina < boek->count(); ++pagina) {
                       FrmPersoon->gaNaarPersoon(persoon);
                       boek->setCurrentIndex(pagina);
                       probeer(FrmPersoon);
                   }
               for (QWidget* venster : openVensters())
                   probeer(venster);
               // Without this, a list that never got its two rows would go untested unnoticed.
               for (const char* naam :
                    {"GrdPersonen", "GrdPartner", "GrdKind", "GrdOuder", "GrdFeit", "GrdLijst", "List", "GrdVenster"})
                   EXPECT_TRUE(lijsten.contains(QLatin1String(naam))) << naam;
               // The added relatives were for this test only, and the program is about to close
               // with the tree marked as unchanged.
               Database->zetGewijzigd(false);
           }});
}
