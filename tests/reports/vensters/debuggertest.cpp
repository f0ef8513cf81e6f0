/*
 * Drives the template debugger through its real window: tests open templates, trigger actions by
 * object name and read the editor, grids and memos back as text. A run goes on by itself after it
 * is started, so the fixture waits until it ends or stands still before anything is compared.
 * Questions to the user are answered from a script that must be filled before the action that asks
 * them. The files lie in the test folder, where tests also change them behind the editor's back.
 * The last tests cover tabs, parameter hints and the colouring of lines.
 */
#include "database/boomsignalen.h"
#include "hulp/persoonvenster.h"
#include "hulp/proefbestanden.h"
#include "hulp/wachten.h"
#include "platform/bestandssysteem.h"
#include "platform/vensters/rooster.h"
#include "reports/debugger/sFrmSjabloonDebugger.h"
#include "reports/debugger/sjabloonkleuring.h"
#include "reports/debugger/vensters/sjabloonmemo.h"
#include "reports/debugger/vensters/tabrijen.h"
#include "settings/nsKwistelFolder.h"

using NsProgrammaSettings::Debugger;

namespace
{
constexpr int ja = 6, nee = 7, annuleer = 2;

// The tests count on these line numbers: 2 sets teller to 1, 3 collects the family, 4 is a
// comment, 5 subtracts 4, 6 calls a function from hulp.ksjl, 7 removes a variable that does not
// exist and so gives a message, and 8 is plain text. A line put in between shifts all
// expectations.
const QByteArray proefsjabloon = "_USES(\"hulp\")\n"
                                 "_VARDEF(teller,1)\n"
                                 "_SETDEF(Allen) _SETFILL(Allen,_FAMIFILE)\n"
                                 ":. _SURN\n"
                                 "_VARSUB(teller,4)\n"
                                 "Naam\n"
                                 "_VARDEL(nergens)\n"
                                 "klaar\n";

// Starts with a tree of two people and an open debugger. The helpers look up widgets by object
// name, so renaming one in the window makes vind return null here.
struct Sjabloondebugger : Persoonvenster {
    void SetUp() override
    {
        Mystery.ShowDebugger = true;
        Debugger.DetailedSteps = false;
        start(maakBoom([](Testboom& boom) {
            boom.persoon(u"Jan"_s, u"Berg"_s, gsMan, 1850);
            boom.persoon(u"Els"_s, u"Vos"_s, gsVrouw, 1852);
        }));
        PreferencesPrivacy.Active = false;
        venster->actie("MitDebugvenster")->trigger();
        debugger = venster->findChild<TFrmSjabloonDebugger*>();
        ASSERT_TRUE(debugger);
        schrijfProefbestand(testmap() + u"hulp.ksjl"_s, "_FUNCBEGI(Naam)\n_SURN\n_FUNCEND\n");
    }
    QString open(const QString& naam, const QByteArray& inhoud)
    {
        const QString bestand = schrijfProefbestand(testmap() + naam, inhoud);
        debugger->openEnOnthoud(bestand);
        return bestand;
    }
    template <class T> T* vind(const char* naam) const { return debugger->findChild<T*>(QLatin1String(naam)); }
    bool kan(const char* opdracht) const { return vind<QAction>(opdracht)->isEnabled(); }
    // A disabled action ignores trigger() without a word, so the test would go on as if something
    // had happened. Hence the check beforehand.
    void doe(const char* opdracht)
    {
        ASSERT_TRUE(kan(opdracht)) << opdracht;
        vind<QAction>(opdracht)->trigger();
    }
    Sjabloonmemo* memo() const
    {
        return static_cast<Sjabloonmemo*>(vind<QTabWidget>("MultiFileMemo")->currentWidget());
    }
    void doeOp(int regel, int kolom, const char* opdracht)
    {
        memo()->setCursorPosition(regel - 1, kolom);
        doe(opdracht);
    }
    QString plaats() const
    {
        return QFileInfo(memo()->bestandsnaam()).fileName() + u":%1"_s.arg(memo()->cursorregel());
    }
    // Answers where the run then stands still, or "einde".
    QString wacht()
    {
        // Stop is disabled when the run is over; the progress circle is disabled while the run is
        // held. Either one ends the waiting, and Stop then tells which it was.
        EXPECT_TRUE(wachtTot([&] { return !kan("ActDebugStop") || !vind<QWidget>("CircularProgress")->isEnabled(); }));
        return kan("ActDebugStop") ? plaats() : u"einde"_s;
    }
    QString loop(const char* opdracht = "ActDebugUitvoeren")
    {
        doe(opdracht);
        return wacht();
    }
    // Skips row 0, the heading, and joins the cells row by row: two rows of three columns give
    // "PSet|Allen|2|Var|teller|1". A grid without rows gives an empty text.
    QString rijen(const char* naam, int eersteKolom, int laatsteKolom) const
    {
        const auto* rooster = vind<Rooster>(naam);
        QStringList alle;
        for (int rij = 1; rij < rooster->aantalRijen(); ++rij)
            for (int kolom = eersteKolom; kolom <= laatsteKolom; ++kolom)
                alle << MiniHtml::kaal(rooster->tekstVan(kolom, rij));
        return alle.join(u'|');
    }
    // A run keeps its output in a folder here, so an empty list means that it has been cleared
    // away.
    static QStringList loopmappen()
    {
        return QDir(NsKwistelFolder::geefRapportuitvoerFolder()).entryList(QDir::AllEntries | QDir::NoDotAndDotDot);
    }

    // Becomes null by itself when the window is destroyed, which a test below waits for.
    QPointer<TFrmSjabloonDebugger> debugger;
};
} // namespace

TEST_F(Sjabloondebugger, VraagtVoorHetOverschrijvenVanAndermansWijziging)
{
    const QString bestand = open(u"a.ksj"_s, "eerst");
    const auto wijzigEnBewaar = [&](const QString& text) {
        memo()->append(text);
        doe("ActBestandOpslaan");
        return Bestandssysteem::inhoudVanBestand(bestand);
    };
    EXPECT_EQ(wijzigEnBewaar(u"1"_s), "eerst1");
    EXPECT_EQ(wijzigEnBewaar(u"2"_s), "eerst12");
    schrijfProefbestand(bestand, "van een ander");
    // Cancel leaves the other program's text on the disk and the editor marked as changed. The
    // answer No further down writes the editor's text, with both added characters: "eerst1234".
    meldingscript().verwacht(u"met een ander programma gewijzigd"_s, IMeldingen::knopAnnuleer);
    EXPECT_EQ(wijzigEnBewaar(u"3"_s), "van een ander");
    EXPECT_TRUE(memo()->isGewijzigd());
    meldingscript().verwacht(u"met een ander programma gewijzigd"_s, IMeldingen::knopNee);
    EXPECT_EQ(wijzigEnBewaar(u"4"_s), "eerst1234");
}

// Elsewhere the reports window would not list it.
TEST_F(Sjabloondebugger, EenNieuwSjabloonKomtInDeMapMetEigenSjablonen)
{
    // Saving has to create the folder again when it is missing.
    QDir(NsKwistelFolder::geefInvoegtoepassingenFolder()).removeRecursively();
    doe("ActBestandNieuw");
    memo()->append(u"_SURN"_s);
    // The file dialog blocks doe() until it is closed, so the answer is queued beforehand and runs
    // inside the dialog's own event loop. The name is typed without an extension, which saving
    // must add.
    QTimer::singleShot(0, [] {
        auto* dialoog = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
        dialoog->findChild<QLineEdit*>()->setText(u"Mijn lijst"_s);
        // accept() is protected in QFileDialog but public in QDialog, hence the cast.
        static_cast<QDialog*>(dialoog)->accept();
    });
    doe("ActBestandOpslaan");
    EXPECT_EQ(memo()->bestandsnaam(), NsKwistelFolder::geefInvoegtoepassingenFolder() + u"Mijn lijst.ksj"_s);
    EXPECT_TRUE(kan("ActDebugUitvoeren"));
}

TEST_F(Sjabloondebugger, ToontWatHijUitvoertOokAlsEenAnderHetSchreef)
{
    const QString bestand = open(u"a.ksj"_s, "_SURN\n_SURN\n_SURN\n");
    doeOp(3, 0, "ActDebugBreekpuntSchakelen");
    schrijfProefbestand(bestand, "_NAMEFIRS\n_NAMEFIRS\n_NAMEFIRS\n_NAMEFIRS\n");
    EXPECT_EQ(loop(), u"a.ksj:3"_s);
    EXPECT_EQ(memo()->text(2), u"_NAMEFIRS\n"_s);
    EXPECT_EQ(rijen("gridBreekpunten", 0, 1), u"a.ksj|3"_s);
    doe("ActDebugStop");
}

TEST_F(Sjabloondebugger, StoptStaptEnKijktInEenLoop)
{
    EXPECT_FALSE(kan("ActDebugUitvoeren"));
    open(u"a.ksj"_s, proefsjabloon);
    for (const int regel : {4, 8, 5}) // a comment and plain text take none
        doeOp(regel, 0, "ActDebugBreekpuntSchakelen");
    EXPECT_EQ(rijen("gridBreekpunten", 0, 1), u"a.ksj|5"_s);

    ASSERT_EQ(loop(), u"a.ksj:5"_s);
    EXPECT_TRUE(memo()->isReadOnly());
    // Column 10 lies inside the name on both lines, since "_VARDEF(" and "_SETDEF(" each take 8
    // characters. Allen holds 2 people, Jan and Els.
    doeOp(2, 10, "ActDebugInspecteer");
    doeOp(3, 10, "ActDebugInspecteer");
    EXPECT_EQ(rijen("gridIdentifiers", 0, 2), u"PSet|Allen|2|Var|teller|1"_s);
    EXPECT_TRUE(rijen("gridInhoud", 0, 1).contains(QRegularExpression(u"^1.Berg.*Jan.*2.Vos"_s)));

    doeOp(6, 1, "ActDebugGaNaarDefinitie");
    EXPECT_EQ(plaats(), u"hulp.ksjl:2"_s);
    doe("ActKruimelpadTerug");
    EXPECT_EQ(plaats(), u"a.ksj:6"_s);

    EXPECT_EQ(loop("ActDebugStap"), u"a.ksj:6"_s);
    EXPECT_EQ(rijen("gridIdentifiers", 2, 2), u"2|-3"_s);
    EXPECT_EQ(loop("ActDebugStap"), u"hulp.ksjl:2"_s);
    EXPECT_EQ(vind<QPlainTextEdit>("MemoTrace")->toPlainText(), u"a.ksj [6]\nhulp.ksjl [2]"_s);

    EXPECT_EQ(loop(), u"einde"_s);
    EXPECT_FALSE(memo()->isReadOnly());
    // Inspected values belong to a run and disappear with it, while messages and output stay to be
    // read.
    EXPECT_EQ(rijen("gridIdentifiers", 0, 2) + rijen("gridInhoud", 0, 1), QString());
    EXPECT_EQ(rijen("gridMeldingen", 1, 2), u"a.ksj|7"_s);
    EXPECT_TRUE(vind<QPlainTextEdit>("MemoUitvoer")->toPlainText().contains(u"Berg"));
    EXPECT_EQ(vind<QPlainTextEdit>("MemoFlowParser")->toPlainText(), u"Naam"_s);
}

TEST_F(Sjabloondebugger, EenBreekpuntVolgtZijnRegelEnKanOpEenMeldingWachten)
{
    open(u"a.ksj"_s, proefsjabloon);
    doeOp(5, 0, "ActDebugBreekpuntSchakelen");
    doeOp(7, 0, "ActDebugBreekpuntSchakelen");
    memo()->insertAt(u"\n"_s, 1, 0);
    EXPECT_EQ(rijen("gridBreekpunten", 1, 1), u"6|8"_s);

    vind<QCheckBox>("chkBreekpuntBijMelding")->setChecked(true);
    EXPECT_EQ(loop(), u"a.ksj:8"_s);
    EXPECT_EQ(loop(), u"einde"_s);

    vind<QCheckBox>("chkWaarschuwingen")->setChecked(false);
    vind<QCheckBox>("chkUitvoer")->setChecked(false);
    EXPECT_EQ(loop(), u"einde"_s);
    EXPECT_EQ(rijen("gridMeldingen", 1, 2) + vind<QPlainTextEdit>("MemoUitvoer")->toPlainText(), QString());
}

TEST_F(Sjabloondebugger, EenFoutLeidtNaarHaarRegelInEenBestandDatNogNietOpenIs)
{
    const QString hulp = schrijfProefbestand(testmap() + u"hulp.ksjl"_s, "_FUNCBEGI(Naam)\n\n_SETEND\n_FUNCEND\n");
    open(u"a.ksj"_s, proefsjabloon);
    ASSERT_EQ(loop(), u"einde"_s);
    Q_EMIT vind<Rooster>("gridMeldingen")->dubbelGeklikt(3, 1);
    ASSERT_EQ(plaats(), u"hulp.ksjl:3"_s);
    // Selects the seven characters of _SETEND on the third line. Once deleted, the change exists
    // only in the editor.
    memo()->setSelection(2, 0, 2, 7);
    doe("ActEditVerwijderen");
    doe("ActKruimelpadTerug");

    meldingscript().verwacht(u"Wijzigingen opslaan?"_s, nee);
    loop();
    EXPECT_TRUE(leesProefbestand(hulp).contains(u"_SETEND"));
    meldingscript().verwacht(u"Wijzigingen opslaan?"_s, ja);
    loop();
    EXPECT_EQ(rijen("gridMeldingen", 1, 2), u"a.ksj|7"_s);
}

TEST_F(Sjabloondebugger, ElkeManierVanStoppenBeeindigtDeLoopEnRuimtOp)
{
    // The loop has no end of its own, so a run that is let go can finish only by being stopped.
    open(u"a.ksj"_s, "_SURN\n_LOOPBEGI x\n_LOOPEND\n");
    // The second way asks for the person who is not shown at that moment, so that it is a real
    // change.
    const std::function<void()> manieren[] = {[&] { doe("ActDebugStop"); },
                                              [&] { Q_EMIT boomsignalen().toonPersoonGevraagd(wie() == 1 ? 2 : 1); },
                                              [&] { debugger->close(); }};
    for (const auto& stop : manieren)
        for (const bool vastgehouden : {true, false}) {
            debugger->show();
            ASSERT_EQ(loop("ActDebugStap"), u"a.ksj:1"_s);
            if (!vastgehouden)
                doe("ActDebugUitvoeren");
            stop();
            EXPECT_TRUE(wachtTot([&] { return !kan("ActDebugStop"); }, 5000));
            EXPECT_EQ(loopmappen(), QStringList());
        }

    debugger->show();
    loop("ActDebugStap");
    // Closing the tree while a run is held must end that run, clear its folder and destroy the
    // window.
    EXPECT_TRUE(venster->sluitBestandMetVraag(true));
    EXPECT_EQ(loopmappen(), QStringList());
    EXPECT_TRUE(wachtTot([&] { return !debugger; }));
    venster->openBestand(pad);
    EXPECT_TRUE(venster->findChild<Sjabloonmemo*>()) << "the window comes back with the last template";
}

TEST_F(Sjabloondebugger, EenMapcontroleVerzameltAlleMeldingenEnHoudtNietsVast)
{
    vind<QCheckBox>("chkStopDebuggerAutomatisch")->setChecked(false);
    open(u"map/a.ksj"_s, "_VARDEL(x)\n");
    doeOp(1, 0, "ActDebugBreekpuntSchakelen");
    vind<QCheckBox>("chkBreekpuntBijMelding")->setChecked(true);
    // A hidden file in a subfolder with its extension in capitals takes part in the check. The
    // .ksjl file beside it has the same faulty line but yields no message of its own.
    schrijfProefbestand(testmap() + u"map/b/.c.KSJ"_s, "\n_VARDEL(x)");
    schrijfProefbestand(testmap() + u"map/d.ksjl"_s, "_VARDEL(x)");
    debugger->controleerMap(testmap() + u"map"_s);
    EXPECT_EQ(wacht(), u"einde"_s);
    EXPECT_EQ(rijen("gridMeldingen", 1, 2), u"a.ksj|1|.c.KSJ|2"_s);
    EXPECT_EQ(loopmappen(), QStringList());

    // An ordinary run does stop at the message, and once more behind its last line.
    for (const bool klaar : {false, false, true})
        EXPECT_EQ(loop() == u"einde", klaar);
}

TEST_F(Sjabloondebugger, GeenWijzigingGaatOngevraagdVerloren)
{
    const QString a = open(u"a.ksj"_s, "a");
    memo()->append(u"1"_s);
    const QString b = open(u"b.css"_s, "b");
    memo()->append(u"2"_s);
    const QString c = open(u"c.html"_s, "c");
    memo()->append(u"3"_s);
    // The questions come in the order of the tabs: a is saved and becomes "a1", b keeps its old
    // contents. The current tab, c, stays open with its change.
    meldingscript().verwacht(u"Bestand opslaan?"_s, ja);
    meldingscript().verwacht(u"Bestand opslaan?"_s, nee);
    doe("ActSluitDeAndereTabbladen");
    EXPECT_EQ(leesProefbestand(a) + leesProefbestand(b), u"a1b"_s);
    EXPECT_EQ(vind<QTabWidget>("MultiFileMemo")->count(), 1);
    EXPECT_EQ(QStringList(Debugger.FileHistory).mid(0, 3), (QStringList{c, b, a}));

    // Closing the debugger asks nothing; the question about c comes when the tree is closed.
    // Cancel then keeps the tree open, and Yes writes "c3".
    debugger->close();
    meldingscript().verwacht(c, annuleer);
    EXPECT_FALSE(venster->sluitBestandMetVraag(true));
    meldingscript().verwacht(c, ja);
    EXPECT_TRUE(venster->sluitBestandMetVraag(true));
    EXPECT_EQ(leesProefbestand(c), u"c3"_s);
}

TEST_F(Sjabloondebugger, BewarenHoudtCoderingEnRegeleinden)
{
    // A file keeps its encoding as long as the added text fits. The ł does not fit in the
    // single-byte file, so that one becomes UTF-8 as a whole. The explicit lengths are needed
    // because a literal with a zero byte would otherwise end there.
    const struct {
        QByteArray voor;
        QString erbij;
        QByteArray na;
    } gevallen[] = {{"\xE9\xE9n\r\n", u"ë"_s, "\xE9\xE9n\r\n\xEB"},
                    {"\xE9\xE9n\r\n", u"ł"_s, "één\r\nł"},
                    {QByteArray("aa\0b\r\n\n\r", 8), u"c"_s, QByteArray("aa\0b\r\n\n\rc", 9)},
                    {"\xEF\xBB\xBFx\n", u"ë"_s, "\xEF\xBB\xBFx\në"},
                    {QByteArray("\xFF\xFEx\0", 4), u"y"_s, QByteArray("\xFF\xFEx\0y\0", 6)}};
    for (const auto& geval : gevallen) {
        QFile bestand(open(u"a.ksj"_s, geval.voor));
        EXPECT_FALSE(kan("ActBestandOpslaan"));
        memo()->append(geval.erbij);
        doe("ActBestandOpslaan");
        // Without closing the tab the next case, which has the same file name, would meet the
        // editor of this one.
        doe("ActSluitTabblad");
        ASSERT_TRUE(bestand.open(QIODevice::ReadOnly));
        EXPECT_EQ(bestand.readAll(), geval.na);
    }
}

TEST_F(Sjabloondebugger, ZoektEnVervangt)
{
    // The accented letters take two bytes each in UTF-8, so a mix-up of bytes and characters would
    // shift the places found.
    open(u"a.ksj"_s, "één kat\nkater Kat");
    // Column 5 lies inside "kat", which becomes the search text without being typed. With whole
    // words on, the search passes "kater" and finds "Kat", so capitals do not matter.
    doeOp(1, 5, "ActVervang");
    vind<QCheckBox>("chkHeleWoorden")->setChecked(true);
    doe("ActZoekVolgende");
    EXPECT_EQ(memo()->selectedText(), u"Kat"_s);
    // The replacement contains the search text itself, and what was put in must not be replaced
    // again. One undo takes back both replacements together.
    vind<QLineEdit>("EdtVervang")->setText(u"kat kat"_s);
    vind<QPushButton>("ButVervangAlles")->click();
    EXPECT_EQ(memo()->text(), u"één kat kat\nkater kat kat"_s);
    doe("ActEditOngedaanMaken");
    EXPECT_FALSE(memo()->isModified());
    QTest::keyClick(memo(), Qt::Key_Z, Qt::ControlModifier | Qt::ShiftModifier);
    EXPECT_TRUE(memo()->isModified());
    doe("ActBestandOpslaan");

    vind<QLineEdit>("EdtZoek")->setText(u"hond"_s);
    meldingscript().verwacht(u"Niet gevonden"_s);
    doe("ActZoekVolgende");
}

TEST_F(Sjabloondebugger, TabsBeginnenEenNieuweRijEnLuisterenNaarDeMuis)
{
    auto* tabs = static_cast<Tabrijen*>(vind<QWidget>("MemoTabbladen"));
    const auto* boek = vind<QTabWidget>("MultiFileMemo");
    // Nine long names do not fit on one row, so the last tab must lie lower than the first.
    for (int nummer = 0; nummer < 9; ++nummer)
        open(u"een sjabloon met een lange naam %1.ksj"_s.arg(nummer), "x");
    QCoreApplication::processEvents();
    EXPECT_GT(tabs->tabvak(8).top(), 0);
    for (int tab = 0; tab < 9; ++tab)
        EXPECT_TRUE(tabs->rect().contains(tabs->tabvak(tab))) << tab;

    // Drags the first tab to the last place. Its title and its editor must move together.
    QTest::mousePress(tabs, Qt::LeftButton, {}, tabs->tabvak(0).center());
    QTest::mouseRelease(tabs, Qt::LeftButton, {}, tabs->tabvak(8).center());
    EXPECT_EQ(boek->currentIndex(), 8);
    EXPECT_TRUE(boek->tabText(8).endsWith(u"0.ksj") && memo()->bestandsnaam().endsWith(u"0.ksj"));

    // After the drag, the first tab is number 1. Closing it brings number 2 to the front of the
    // row, while the editor of number 0 stays current.
    QTest::mouseClick(tabs, Qt::LeftButton, {}, tabs->sluitvak(0).center());
    EXPECT_TRUE(boek->tabText(0).endsWith(u"2.ksj") && memo()->bestandsnaam().endsWith(u"0.ksj"));
    doe("ActSluitDeAndereTabbladen");
    EXPECT_EQ(tabs->height(), tabs->tabvak(0).height());
}

TEST_F(Sjabloondebugger, EenHintVolgtDeParameterDieGeschrevenWordt)
{
    // Pairs a line up to the cursor with the parameter that must be marked. Commas between quotes
    // or inside a nested call do not count, so "_SETEXP(a,_F(1,2)," is at its third parameter. An
    // empty text means a hint with nothing marked, "geen" means no hint.
    const std::pair<const char16_t*, const char*> gevallen[] = {{u"_SETEXP(", "set"},
                                                                {u"_SETEXP(\"a,)\", ", "plaats"},
                                                                {u"_SETEXP(a,_AGE(", "datumtoken"},
                                                                {u"_SETEXP(a,_F(1,2),", "token"},
                                                                {u"_FILEMODE(\"a,", "soort"},
                                                                {u"_TRAN(a,", ""},
                                                                {u"_TRAN(a)", "geen"},
                                                                {u":. _TRAN(", "geen"},
                                                                {u") x_TRAN(", "geen"}};
    for (const auto& [regel, verwacht] : gevallen) {
        const auto hint = Sjabloonkleuring::parameterhint(QStringView(regel));
        EXPECT_EQ(hint ? hint->tekst.mid(hint->van, hint->tot - hint->van).toStdString() : "geen", verwacht);
    }

    open(u"a.ksj"_s, "");
    QTest::keyClicks(memo(), u"_SETEXP(a,"_s);
    EXPECT_TRUE(memo()->isCallTipActive());
    // The closing bracket ends the call, and the tip has to go with it.
    QTest::keyClicks(memo(), u"1,_SURN)"_s);
    EXPECT_FALSE(memo()->isCallTipActive());
    doe("ActBestandOpslaan");
}

TEST(Sjabloonkleuring, CommentaarEnBlokkenLopenOverRegelsDoor)
{
    using namespace Sjabloonkleuring;
    // Goes from one line to the next with the open comments and the block depth, so the lines
    // below must be handled in this order.
    Stand stand;
    const auto stijlen = [&](QStringView regel) {
        std::vector<Stijl> alle;
        for (const Stuk& stuk : deelRegelIn(regel, stand, {u"Naam"_s}))
            alle.push_back(stuk.stijl);
        return alle;
    };
    // The quoted _END closes no block, so the depth becomes 1. The line ends with two comments
    // opened inside each other.
    EXPECT_EQ(stijlen(u"_BEGI(\"_END\",12)Naam[#[#"),
              (std::vector{blok, symbool, aangehaald, symbool, getal, symbool, functie, commentaar}));
    // One "#]" closes only the inner comment, so the _END behind it is still commentary and the
    // depth stays 1.
    EXPECT_EQ(stijlen(u"#] _END"), std::vector{commentaar});
    EXPECT_EQ(stand.blokdiepte, 1);
    // The second "#]" ends the comment. _SURNx is plain text because of its extra letter, the real
    // _END brings the depth to 0, and the _BEGI behind ":." does not raise it.
    EXPECT_EQ(stijlen(u"#]_SURN _SURNx _END:. _BEGI"), (std::vector{commentaar, tekstwaarde, tekst, blok, commentaar}));
    EXPECT_EQ(stand.blokdiepte, 0);
}
