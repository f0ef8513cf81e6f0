/*
 * Runs report templates through the main window and checks what the user is left with: the outcome
 * and log in the run window, a preview, and the files in the output folder. The fixture writes a
 * template where the person card command looks for it, and `draai` triggers that command while a
 * timer plays the user in the modal windows. What the run window showed is kept in `afloop` and
 * `log`, which the tests read once `draai` has returned. Some tests go round `draai`: they call
 * NsRapportHelper themselves, or start reports from the menus and the overview window.
 */
#include "hulp/persoonvenster.h"
#include "hulp/proefbestanden.h"
#include "hulp/wachten.h"
#include "platform/uitzondering.h"
#include "platform/vensters/webweergave.h"
#include "reports/sFrmPreview.h"
#include "reports/sFrmRapport.h"
#include "reports/sFrmRapporten.h"
#include "reports/sFrmSjabDialog.h"
#include "reports/sFrmSjabTabbladDialoog.h"
#include "reports/vensters/rapportstart.h"
#include "settings/nsKwistelFolder.h"

using namespace NsKwistelFolder;

namespace
{
// Yields one small HTML page. Tests append text to it to let a run fail or loop after a page has
// already been written.
const QByteArray pagina = R"(_FILEMODE("html","overwrite")_WRITBEGI <p>Pagina _WRITEND )";

struct Rapportvenster : Persoonvenster {
    void SetUp() override
    {
        start(maakBoom([](Testboom& boom) { boom.persoon(u"Jan"_s, u"Berg"_s, 1, 2001); }));
        // Without this the privacy filter could put its question in the middle of a run. The test
        // about that question turns it on again.
        PreferencesPrivacy.Active = false;
    }

    // Runs a template through the command for the person card. `gebruiker` sees each modal window again and again.
    // A run window that waits for OK is read and confirmed.
    void draai(const QByteArray& sjabloon, const std::function<void(QWidget*)>& gebruiker = {})
    {
        schrijfProefbestand(PreferencesReportPath.TextTreeRoot, sjabloon);
        // Only `afloop` is reset. After a run whose window closed by itself, `log` still holds the
        // text of an earlier run, so it says something only where the window waited for OK.
        afloop.clear();
        QTimer beurt;
        // The command below does not return while a modal window is open, so the answers have to
        // come from a timer that fires in the nested event loop. The timer is a local, which ends
        // the polling when `draai` returns and makes capturing by reference possible.
        QObject::connect(&beurt, &QTimer::timeout, [&] {
            auto* modaal = qobject_cast<ClsVensterbasis*>(QApplication::activeModalWidget());
            // A window that already has a result is on its way out. Without this check a later
            // tick would answer it a second time.
            if (!modaal || modaal->modaalResultaat())
                return;
            // One button serves as cancel during the run and as OK after it, so its text tells
            // whether the run has ended. The texts are read before the click, because the click
            // closes the window.
            auto* knop = modaal->findChild<QPushButton*>(u"Afbreken"_s);
            if (knop && knop->text() == u"OK") {
                afloop = modaal->findChild<QLabel*>(u"Naam"_s)->text();
                log = modaal->findChild<QPlainTextEdit*>(u"Log"_s)->toPlainText();
                knop->click();
            } else if (gebruiker) {
                gebruiker(modaal);
            }
        });
        beurt.start(5);
        QAction* opdracht = venster->actie("ActOvzPRS");
        // An action that receives this event fires as if its keys were pressed, while trigger()
        // resembles a choice from the menu. The test with Alt depends on that difference.
        QShortcutEvent toets(opdracht->shortcut(), 0);
        if (metSneltoets)
            QCoreApplication::sendEvent(opdracht, &toets);
        else
            opdracht->trigger();
    }
    // Null as long as no preview is open, so tests also use it to check that a run opened none.
    TFrmPreview* voorbeeld() const { return venster->findChild<TFrmPreview*>(); }
    static QStringList uitvoer()
    {
        return QDir(geefRapportuitvoerFolder()).entryList(QDir::AllEntries | QDir::NoDotAndDotDot);
    }

    bool metSneltoets = false;
    QString afloop, log; // `afloop` stays empty when the window closed by itself
};

void klik(QWidget* venster, const QString& knop)
{
    venster->findChild<QPushButton*>(knop)->click();
}
} // namespace

TEST_F(Rapportvenster, EenPaginaOpentInHetVoorbeeldDatZijnMapOpruimt)
{
    draai(pagina);
    ASSERT_TRUE(voorbeeld());
    EXPECT_EQ(afloop, QString());
    // The title of the preview is the path of its page, so the file can be read back through it.
    EXPECT_TRUE(leesProefbestand(voorbeeld()->windowTitle()).contains(u"<p>Pagina"));
    EXPECT_EQ(NsProgrammaSettings::Path.RecentReports[0].tekst(), PreferencesReportPath.TextTreeRoot.tekst());
    EXPECT_EQ(Privacystatus::huidige(), pfsNietToepassen);
    voorbeeld()->close();
    EXPECT_EQ(uitvoer(), QStringList());
}

TEST_F(Rapportvenster, ZonderResultaatBlijftHetVensterStaanEnErBlijftNietsAchter)
{
    // Three ways to end without a page: loose text that only reaches the log, a file that gets no
    // content, and an unknown variable after a page was written, in which case that page has to
    // disappear again.
    const struct {
        QByteArray sjabloon;
        QString afloop, log;
    } gevallen[] = {
        {"alleen tekst", u"Gereed"_s, u"alleen tekst"_s},
        {R"(_FILENAME("leeg.html")_WRITBEGI[&&]_WRITEND)", u"Gereed"_s, {}},
        {pagina + "_VAROUT(onbekend)", u"Afgebroken wegens fouten in het sjabloon"_s, u"onbekend"_s},
    };
    for (const auto& geval : gevallen) {
        draai(geval.sjabloon);
        EXPECT_EQ(afloop, geval.afloop) << log.toStdString();
        EXPECT_TRUE(log.contains(geval.log)) << log.toStdString();
        EXPECT_FALSE(voorbeeld());
        EXPECT_EQ(uitvoer(), QStringList());
    }
}

TEST_F(Rapportvenster, EenMapVanDeGebruikerWordtNooitGewist)
{
    // The user's folder lies inside the output folder, within reach of the cleaning up after a
    // run.
    const QString eigen = schrijfProefbestand(geefRapportuitvoerFolder() + u"site/oud.html"_s);
    const QByteArray sjabloon =
        "_METAPATH(\"" + QFileInfo(eigen).path().toUtf8() + "\")_FILENAME(\"index.html\")" + pagina;
    // First a run that fails, then one that succeeds and whose preview is closed. Neither may take
    // `oud.html` along, and `index.html` stays too, since the folder was not made for the run.
    draai(sjabloon + "_VAROUT(onbekend)");
    draai(sjabloon);
    ASSERT_TRUE(voorbeeld()) << log.toStdString();
    voorbeeld()->close();
    EXPECT_EQ(uitvoer(), QStringList{u"site"_s});
    EXPECT_EQ(QFileInfo(eigen).dir().entryList(QDir::Files), (QStringList{u"index.html"_s, u"oud.html"_s}));
}

TEST_F(Rapportvenster, AnnulerenEnSluitenStoppenEenEindelozeLoop)
{
    const QByteArray eindeloos = pagina + "_LOOPBEGI x _LOOPEND";
    // The loop writes text on each pass, so a log with content shows that it is really going.
    // Stopping earlier would not test the loop.
    const auto loopt = [](QWidget* modaal) { return !modaal->findChild<QPlainTextEdit*>()->document()->isEmpty(); };
    draai(eindeloos, [&](QWidget* modaal) {
        if (loopt(modaal))
            klik(modaal, u"Afbreken"_s);
    });
    EXPECT_EQ(afloop, u"Export afgebroken"_s);
    // This time the window itself is closed, so there is no outcome to confirm; what counts is
    // that no preview and no files remain.
    draai(eindeloos, [&](QWidget* modaal) {
        if (loopt(modaal))
            modaal->close();
    });
    EXPECT_FALSE(voorbeeld());
    EXPECT_EQ(uitvoer(), QStringList());
}

TEST_F(Rapportvenster, EenVolleSchijfOfOntbrekendeMapGeeftEenMelding)
{
    struct VolleSchijf : Testwereld {
        explicit VolleSchijf(const Testwereld& gewoon) : Testwereld(gewoon) {}
        // The comma expression sets errno and then yields -1, which is how a failed write presents
        // itself.
        qint64 schrijf(int, const void*, qint64) override { return errno = ENOSPC, -1; }
    } vol(testwereld());
    {
        // The full disk lasts for this block only, because the steps after it need the ordinary
        // world again.
        const Buitenwereldwissel wissel(vol);
        draai(pagina);
    }
    EXPECT_TRUE(afloop.startsWith(u"Afgebroken")) << afloop.toStdString();
    EXPECT_TRUE(log.contains(u"Fout tijdens het wegschrijven")) << log.toStdString();

    // /dev/null is not a folder, so nothing can be created below it, whatever rights the user has.
    // This failure arrives as an exception, while a template that does not exist gives a message
    // and false.
    PreferencesReportPath.Report = u"/dev/null/uitvoer"_s;
    EXPECT_THROW(NsRapportHelper::startRapport(venster.get(), {}, PreferencesReportPath.TextTreeRoot), EBestandsfout);
    meldingscript().verwacht(u"Rapport niet gevonden: /weg.ksj"_s);
    EXPECT_FALSE(NsRapportHelper::startRapport(venster.get(), {}, u"/weg.ksj"_s));
    EXPECT_FALSE(voorbeeld());
}

TEST_F(Rapportvenster, ToetsenBijDeStart)
{
    const QByteArray rtf = R"(_FILENAME("a.rtf")_WRITBEGI tekst _WRITEND)";
    // With Ctrl and Shift the template itself is opened instead of run: the list of recent reports
    // stays empty, and the first opened path is that of the template.
    testwereld().ingedrukt = Qt::ControlModifier | Qt::ShiftModifier;
    draai(rtf);
    EXPECT_TRUE(NsProgrammaSettings::Path.RecentReports[0].isEmpty());
    testwereld().ingedrukt = {};
    // Without keys an RTF file has no preview, so a message names its folder. Nothing further is
    // opened, which is why the count below is still 1.
    meldingscript().verwacht(u"Het rapport staat in "_s + geefRapportuitvoerFolder());
    draai(rtf);
    ASSERT_EQ(testwereld().geopend.size(), 1);
    EXPECT_TRUE(testwereld().geopend[0].endsWith(u"Persoonskaart.ksj"));

    // Ctrl alone opens the result, as the second entry in `geopend`. With value(1) a missing entry
    // gives an empty string and a failed check instead of a crash.
    testwereld().ingedrukt = Qt::ControlModifier;
    draai(rtf);
    EXPECT_EQ(afloop, u"Gereed"_s);
    EXPECT_TRUE(QFile::exists(QUrl(testwereld().geopend.value(1)).toLocalFile()));
}

TEST_F(Rapportvenster, DeAltVanEenSneltoetsLaatDeEigenBibliotheekMeedoen)
{
    schrijfProefbestand(geefInvoegtoepassingenFolder() + u"lib User/eigen.ksjl"_s,
                        "_FUNCBEGI(Wie)gebruiker[&&]_FUNCEND");
    testwereld().ingedrukt = Qt::AltModifier;
    // Alt is held down in both rounds. With the shortcut it counts as part of the key combination,
    // so the user's library takes part and `Wie` becomes "gebruiker". With trigger() it is a key
    // held on purpose, and the library stays out.
    for (const bool sneltoets : {true, false}) {
        metSneltoets = sneltoets;
        draai(R"(_USES("eigen") Wie)");
        EXPECT_EQ(log.contains(u"gebruiker"), sneltoets) << log.toStdString();
    }
}

TEST_F(Rapportvenster, HetAntwoordOpDePrivacyvraagGeldtVoorDeLoop)
{
    PreferencesPrivacy.Active = true;
    const auto antwoord = [](int resultaat) {
        // The result is captured by value, because the parameter no longer exists when `draai`
        // calls the inner function. The comparison below is needed since the run window passes
        // through here as well.
        return [resultaat](QWidget* modaal) {
            if (modaal == DlgPrivacyFilter)
                DlgPrivacyFilter->zetModaalResultaat(resultaat);
        };
    };
    // No lets the report continue, so its text reaches the log. Yes ends it with a message, after
    // which the window closes by itself and the privacy state is back to not applied.
    draai(R"(_METAPRIVATE("filter","") open)", antwoord(ClsVensterbasis::mrNee));
    EXPECT_TRUE(log.contains(u"open")) << log.toStdString();
    meldingscript().verwacht(u"Huidige persoon mag niet gepubliceerd worden"_s);
    draai(R"(_METAPRIVATE("filter","") open)", antwoord(ClsVensterbasis::mrJa));
    EXPECT_EQ(afloop, QString());
    EXPECT_EQ(Privacystatus::huidige(), pfsNietToepassen);
}

TEST_F(Rapportvenster, DialogenGevenDeAntwoordenAanHetSjabloon)
{
    // The field accepts only a number, so the default "abc42def7" starts as 42. Home puts the
    // cursor in front, and of "-x+1" only the minus and the 1 are accepted: -1 before 42 gives
    // -142.
    const QByteArray getal = R"(_DIALDEF("N",_DIALNEDI)_DIALADD("N","Aantal","abc42def7")_DIALEXP("N",1))";
    draai(getal, [](QWidget* modaal) {
        if (qobject_cast<TFrmSjabDialog*>(modaal)) {
            QTest::keyClick(modaal->focusWidget(), Qt::Key_Home);
            QTest::keyClicks(modaal->focusWidget(), u"-x+1"_s);
            klik(modaal, u"OkKnop"_s);
        }
    });
    EXPECT_EQ(log, u"-142"_s);
    draai(getal, [](QWidget* modaal) {
        if (qobject_cast<TFrmSjabDialog*>(modaal))
            modaal->close();
    });
    EXPECT_EQ(afloop, u"Export afgebroken"_s);
}

TEST_F(Rapportvenster, EscapeVlakVoorEenVraagStoptHetRapport)
{
    const auto escape = [](QWidget* modaal) {
        EXPECT_TRUE(qobject_cast<TFrmRapport*>(modaal)) << "a stopped report asks nothing";
        // The sleep holds up the windows while the run goes on, so the question is already waiting
        // when Escape arrives. If it were still shown, a later tick would find another modal
        // window and the check above would fail.
        QThread::msleep(400); // the question is on its way by now
        QTest::keyClick(modaal, Qt::Key_Escape);
    };
    for (const char* vraag :
         {R"(_DIALDEF("N",_DIALNEDI)_DIALADD("N","Aantal","1")_DIALEXP("N",1))", R"(_DIALINFO("gelezen"))"}) {
        // It counts first, so that its window is there before it asks.
        draai(QByteArray("_VARDEF(i)_LOOPBEGI _VARADD(i,1)[?_VAROUT(i)=3000?]?_BEGI _BRK _END _LOOPEND ") + vraag,
              escape);
        EXPECT_EQ(afloop, u"Export afgebroken"_s) << log.toStdString();
    }
}

TEST_F(Rapportvenster, EenFormulierHoudtWatGetyptIsEnMeldtEenOngeldigeKleur)
{
    Sjabloontabbladdialoog formulier{u"Keuze"_s, 500, {}, {{u"Blad"_s, 2, 2, {}}}};
    // A reference into `formulier`, so each round starts with what the previous one stored and the
    // checks at the end see the result.
    auto& vakken = formulier.tabbladen[0].vakken;
    vakken[{1, 1}] = {
        {}, 0, u"Vak"_s, dsKleur, {{true, 0, 0, u"a"_s, u"#1a2b3c"_s}, {true, 0, 0, u"b"_s, u"FF0000"_s}}};
    vakken[{2, 1}] = {{}, 0, {}, dsMeerRegels, {{true, 60, 0, u"begin"_s, {}}}};
    vakken[{2, 2}] = {{}, 0, {}, dsRadio, {{true, 5, 0, u"een"_s, {}}, {true, 0, 0, u"twee"_s, {}}}};
    // Expected once for three openings: the invalid colour becomes #FFFFFF in the first round, and
    // the later rounds find a valid one.
    meldingscript().verwacht(u"Vak, b: FF0000 is geen geldige kleur"_s);
    for (const QString& knop : {u"OkKnop"_s, u"OkKnop"_s, u"AnnuleerKnop"_s}) {
        // Fires inside the event loop of `vraag`, which blocks until the click. That also keeps
        // the captured `knop` alive.
        QTimer::singleShot(0, [&] {
            QWidget* modaal = QApplication::activeModalWidget();
            modaal->findChild<QPlainTextEdit*>()->insertPlainText(u"!"_s);
            klik(modaal, knop);
        });
        EXPECT_EQ(TFrmSjabTabbladDialoog::vraag(venster.get(), formulier), knop == u"OkKnop");
    }
    // The extra parentheses stop the macro from splitting its arguments at the commas within the
    // braces. Two rounds with OK each put a "!" in front of "begin"; the third was typed before
    // cancelling and is dropped.
    EXPECT_EQ((vakken[{1, 1}].items[0].tekst + vakken[{1, 1}].items[1].tekst), u"#1A2B3C#FFFFFF"_s);
    EXPECT_EQ((vakken[{2, 1}].items[0].tekst), u"!!begin"_s);
    EXPECT_EQ((vakken[{2, 2}].items[0].waarde), 1);
}

TEST_F(Rapportvenster, EenDebuggerHoudtDeLoopVastEnKanHemDaarStoppen)
{
    // Owns the run window and pauses it at each position that is reported, apart from the end,
    // which is no line to stop at.
    struct Debugger : IRapportdebugger {
        void neemRapportvenster(TFrmRapport* nieuw) override { loop.reset(nieuw); }
        void rapportKlaar(int status) override { afloop = status; }
        bool controleertMap() const override { return false; }
        Debugstand debugstand() const override { return {.aanwezig = true}; }
        void debuggerPositie(const ClsSjabloonDebuggerInformatie& positie) override
        {
            if (positie.einde)
                return;
            regels.push_back(positie.regel);
            loop->pauzeer();
        }
        std::unique_ptr<TFrmRapport> loop;
        std::vector<int> regels;
        int afloop = -1;
    } debugger;
    const QString sjabloon = schrijfProefbestand(testmap() + u"a.ksj"_s, "_VARDEF(a,1)\n_VARDEF(b,1)\n_VARDEF(c,1)\n");
    ASSERT_TRUE(NsRapportHelper::startRapport(venster.get(), {}, sjabloon, &debugger, false, false, false));
    for (const size_t stappen : {1, 2}) {
        debugger.loop->start();
        ASSERT_TRUE(wachtTot([&] { return debugger.regels.size() >= stappen; }));
        EXPECT_EQ(debugger.loop->status(), rsGepauzeerd);
    }
    debugger.loop->stop();
    EXPECT_EQ(debugger.regels, (std::vector{1, 2}));
    EXPECT_EQ(debugger.afloop, rsAfgebroken);
    EXPECT_EQ(uitvoer(), QStringList());
}

TEST_F(Rapportvenster, EenRapportLangsEenLijnVraagtEenPersoonVanDatGeslacht)
{
    for (const QString& naam : {u"Kwistel-rapporten/Genealogie"_s, u"Kwistel-rapporten/Nageslacht vrouwelijke lijn"_s,
                                u"Grafische rapporten/Nageslacht vrouwelijke lijn (Grafisch)"_s})
        schrijfProefbestand(geefSjablonenFolder() + naam + u".ksj"_s, pagina);
    schrijfProefbestand(geefInvoegtoepassingenFolder() + u"Nageslacht vrouwelijke lijn.ksj"_s, pagina);
    for (const QString& naam : {u"PupRapport"_s, u"Rapporten2"_s}) {
        auto* menu = venster->findChild<QMenu*>(naam);
        // The entries are read after this signal, which an opening menu would send. Both menus
        // have to give the same answer.
        Q_EMIT menu->aboutToShow();
        QStringList voorEenMan;
        // Only entries that carry data stand for a report. Jan counts as a man, so both supplied
        // reports along the female line are disabled, the graphical one included.
        for (const QAction* ingang : menu->findChildren<QAction*>())
            if (ingang->data().isValid() && ingang->isEnabled())
                voorEenMan << ingang->data().toString();
        // The last is the user's own report, of which the name says nothing.
        EXPECT_EQ(voorEenMan.join(u'|'), u"Kwistel-rapporten/Genealogie|Nageslacht vrouwelijke lijn"_s);
    }
}

TEST_F(Rapportvenster, MenuEnOverzichtStartenHetGekozenRapport)
{
    const QByteArray sjabloon = R"(_FILENAME("a.txt")_WRITBEGI a _WRITEND)";
    const QString bestand = schrijfProefbestand(geefInvoegtoepassingenFolder() + u"Mijn map/R&D.ksj"_s, sjabloon);
    schrijfProefbestand(geefInvoegtoepassingenFolder() + u"Mijn map/leeg.ksj"_s, "");
    // One message for each of the four starts below: the user's menu, the recent reports, the
    // button in the overview and the link in its page.
    for (int i = 0; i < 4; ++i)
        meldingscript().verwacht(u"Het rapport staat in"_s);

    auto* menu = venster->findChild<QMenu*>(u"PupRapport"_s);
    Q_EMIT menu->aboutToShow();
    EXPECT_FALSE(menu->findChild<QMenu*>(u"MenuOverzichtenTekst"_s)->isEnabled());
    // The first entry is the folder `Mijn map`; within it `leeg` comes before `R&D`, hence index
    // 1.
    menu->findChild<QMenu*>(u"MenuGebruiker"_s)->actions().at(0)->menu()->actions().at(1)->trigger();
    Q_EMIT menu->aboutToShow();
    menu->findChild<QMenu*>(u"MenuRecenteRapporten"_s)->actions().at(0)->trigger();

    venster->actie("ActVensterRapporten")->trigger();
    auto* overzicht = venster->findChild<TFrmRapporten*>();
    auto* boom = overzicht->findChild<QTreeWidget*>();
    auto* knop = overzicht->findChild<QPushButton*>(u"ButRapport"_s);
    QStringList gezien;
    // A plus marks the rows for which the button is enabled, which leaves out the folders and the
    // empty template. The walk ends on R&D, so that row remains the current one.
    for (QTreeWidgetItemIterator i(boom); *i; ++i) {
        boom->setCurrentItem(*i);
        gezien << (*i)->text(0) + (knop->isEnabled() ? u"+"_s : QString());
    }
    EXPECT_EQ(gezien.join(u'|'), u"Overige rapporten...|Mijn map...|leeg|R&D+"_s);
    // The bottom right corner lies below the rows. A click on that empty space may not clear the
    // selection while the button still has a report to start.
    QTest::mouseClick(boom->viewport(), Qt::LeftButton, {}, boom->viewport()->rect().bottomRight() - QPoint(5, 5));
    QCoreApplication::processEvents();
    EXPECT_EQ(boom->selectedItems(), QList{boom->currentItem()}); // what the button starts
    knop->click();

    // The marker comes right before the file name, as in `Mijn map/[report]R&D.ksj`. The page may
    // not navigate there, since the program starts the report itself; the wait below covers a
    // start that comes after the call returns.
    const QUrl link = QUrl::fromLocalFile(QString(bestand).replace(u"R&D"_s, u"[report]R&D"_s));
    EXPECT_FALSE(overzicht->findChild<Webweergave*>()->voorNavigatie(link, link.toLocalFile()));
    EXPECT_TRUE(wachtTot([] { return meldingscript().isLeeg() && !QApplication::activeModalWidget(); }));
}
