/*
 * Operates the windows for plug-ins and updates as a user would, with a local server that supplies
 * version files and packages. Messages are announced to meldingscript() before the click that
 * brings them up, in the order in which they are to appear. Buttons and labels are looked up by
 * name in the open window, and results are checked both there and on disk. The later tests cover
 * the waiting box, the donation item and the view of stored links that appears with extensive
 * logging.
 */
#include "dates/clsDatum.h"
#include "hulp/pakketserver.h"
#include "hulp/persoonvenster.h"
#include "hulp/wachten.h"
#include "platform/vensters/webweergave.h"
#include "plugins/mapmigratie.h"
#include "plugins/pakketten.h"
#include "plugins/sDlgAutoUpdate.h"
#include "plugins/sDlgWachtOpPlugin.h"
#include "plugins/sFrmPluginNieuw.h"
#include "settings/nsKwistelFolder.h"

namespace
{
// The answer given to a scripted question that must be accepted.
constexpr int ja = 6;

struct Versiebeheer : Persoonvenster {
    // uitgebreidLoggen is global and would otherwise stay on for the next test.
    ~Versiebeheer() override { uitgebreidLoggen = false; }
    // The window must have been opened first: the result of the outer findChild is used without a
    // check.
    template <class Control = QAbstractButton> Control* vind(const char* naam) const
    {
        return venster->findChild<TFrmPluginNieuw*>()->findChild<Control*>(QLatin1String(naam));
    }
    // Shows the update dialog and presses a button; answers its text.
    QString biedAan(bool bonus, const Pakketlijst& lijst, const char* knop)
    {
        // Instead of restarting, the callback counts and reports success.
        TDlgAutoUpdate dialoog(nullptr, bonus, lijst, [this](const QStringList&) { return ++herstarts > 0; });
        // The click is queued and only handled once ShowModal runs its event loop; a direct click
        // would come before the dialog is shown.
        QTimer::singleShot(0, dialoog.findChild<QPushButton*>(QLatin1String(knop)), &QPushButton::click);
        dialoog.ShowModal();
        return dialoog.findChild<QTextEdit*>()->toPlainText();
    }
    Pakketserver server;
    const QString map = NsKwistelFolder::geefInvoegtoepassingenFolder();
    int herstarts = 0;
};
} // namespace

TEST_F(Versiebeheer, APlugInIsInstalledUpdatedAndRemoved)
{
    const QByteArray kop = "checkautoupdate=true\nversionfile=" + server.adres(u"/v"_s).toLatin1();
    const QString pakket =
        maakPakket(u"Mijn lijst.kplg"_s, {{u"Lijst.kplg"_s, kop + "\nversion=1"}, {u"a.ksj"_s, "1"}});
    start();
    venster->actie("MitPluginNieuw")->trigger();
    // The local path of the package follows the [plugin] mark in the link.
    const QUrl link(u"http://127.0.0.1/x/[plugin]"_s + pakket);
    // False keeps the browser from following the link; the window takes the package from it
    // instead.
    EXPECT_FALSE(vind<Webweergave>("Browser")->voorNavigatie(link, link.toString()));
    // The button becomes available only after the package has been examined, so the test has to
    // wait.
    ASSERT_TRUE(wachtTot([&] { return vind("ButToevoegen")->isEnabled(); }));
    meldingscript().verwacht(u"Mijn lijst is geïnstalleerd."_s);
    vind("ButToevoegen")->click();
    EXPECT_EQ(leesProefbestand(map + u"Mijn lijst/a.ksj"_s), u"1"_s);
    // Nothing has been placed at /v yet, so there is no newer version to show and nothing to
    // update to.
    EXPECT_EQ(vind<QLabel>("LblNieuwsteVersie")->text(), u"Onbekend"_s);
    EXPECT_FALSE(vind("ButBijwerken")->isEnabled());

    // The version file already points to /p, where no package exists yet. The first click on the
    // update button therefore fails, and the second succeeds once the package is there.
    server.zet(u"/v"_s, "currentversion=2.1\nkwistelversion=7\ndownload=" + server.adres(u"/p"_s).toLatin1());
    venster->actie("MitPluginNieuw")->trigger();
    EXPECT_EQ(vind<QLabel>("LblNieuwsteVersie")->text(), u"2.1 (vanaf 7)"_s);
    meldingscript().verwacht(u"Downloaden is niet gelukt"_s);
    vind("ButBijwerken")->click();
    server.zet(u"/p"_s, bytesVan(maakPakket(u"2"_s, {{u"Lijst.kplg"_s, kop + "\nversion=2.1"}, {u"a.ksj"_s, "2"}})));
    vind("ButBijwerken")->click();
    EXPECT_EQ(vind<QLabel>("LblGeinstalleerd")->text(), u"2.1"_s);
    EXPECT_EQ(leesProefbestand(map + u"Mijn lijst/a.ksj"_s), u"2"_s);

    meldingscript().verwacht(u"Invoegtoepassing verwijderen?"_s, ja);
    vind("ButPluginDelete")->click();
    EXPECT_EQ(vind<QTreeWidget>("Tree")->topLevelItemCount(), 0);
    EXPECT_FALSE(QFile::exists(map + u"Mijn lijst"_s));
}

TEST_F(Versiebeheer, TheProgramIsReplacedButDoesNotRestartOverUnsavedWork)
{
    schrijfProefbestand(testwereld().programmabestand(), "oud");
    plaatsProgrammabeschrijvingen();
    start(maakBoom([](Testboom& boom) { boom.persoon(u"Jan"_s, u"Berg"_s, gsMan, 1850); }));
    meldingscript().verwacht(u"geen adres ingesteld"_s);
    venster->actie("MitPluginBeheer")->trigger();

    const QByteArray pakket = bytesVan(maakPakket(u"k"_s, {{u"Kwistel"_s, "nieuw"}}));
    NsProgrammaSettings::WebAddress.Program = server.adres();
    // Program code from a server needs its checksum, so the version file carries it along with the
    // address.
    server.zet(u"/site/files/downloads/kwistel.html"_s, "currentversion=99\nsha256=" + sha256Van(pakket) +
                                                            "\ndownload=" + server.zet(u"/k"_s, pakket).toLatin1());
    venster->actie("MitPluginBeheer")->trigger();
    typ(u"_SURN"_s, u"Dal"_s);
    // Moves the saved tree away and puts a filled folder in its place, so that saving the typed
    // change must fail.
    QFile::rename(pad, pad + u'_');
    QDir().mkpath(pad + u"/in de weg"_s); // the tree cannot be saved
    // These four follow one another: the restart is accepted, saving is accepted, the file name
    // comes up, and then saving fails.
    meldingscript().verwacht(u"Kwistel (99) is geïnstalleerd. Kwistel opnieuw opstarten?"_s, ja);
    meldingscript().verwacht(u"De stamboom daar opnieuw opslaan?"_s, ja);
    meldingscript().verwacht(QFileInfo(pad).baseName());
    meldingscript().verwacht(u"tijdens het bewaren"_s);
    vind("ButBijwerken")->click();
    EXPECT_EQ(leesProefbestand(testwereld().programmabestand()), u"nieuw"_s);
    // The program has been replaced, but the tree is still open and no restart has taken place.
    EXPECT_TRUE(Database && testwereld().geopend.isEmpty());
    QDir(pad).removeRecursively();
    QFile::rename(pad + u'_', pad);

    meldingscript().verwacht(u"kan niet automatisch geïnstalleerd worden"_s); // the former one is still set aside
    vind("ButBijwerken")->click();
}

TEST_F(Versiebeheer, TheOfferInstallsWhatItListsAndTellsWhatFailed)
{
    const QString programma = schrijfProefbestand(testwereld().programmabestand(), "oud");
    // Builds an entry as if its version file had been read; meer adds one extra line.
    const auto deel = [&](const QString& naam, const QString& bron, const QByteArray& meer = {}) {
        ClsPlugin onderdeel(naam, map + naam + u'/');
        onderdeel.leesBeschrijving({u"currentversion=2"_s, u"download="_s + bron, QString::fromLatin1(meer)});
        return onderdeel;
    };
    const QString pakket = maakPakket(u"k"_s, {{u"Kwistel"_s, "nieuw"}});
    // Only the first and last belong in the offer: Help already has version 2 and Later needs
    // program version 99. The name <b> must appear as text and not act as markup.
    Pakketlijst lijst = {deel(u"Kwistel"_s, pakket), deel(u"Help"_s, pakket, "version=2"),
                         deel(u"Later"_s, pakket, "kwistelversion=99"), deel(u"<b>"_s, server.adres(u"/weg"_s))};
    lijst[0].soort = ClsPlugin::programma;
    lijst[0].installatiemap = testwereld().programmamap();

    const QString tekst = biedAan(false, lijst, "ButAnnuleer").simplified();
    EXPECT_TRUE(tekst.startsWith(u"Nieuwe versies beschikbaar"_s) && tekst.contains(u"LET OP!"_s));
    EXPECT_TRUE(tekst.endsWith(u"Nieuwe versie Kwistel: Kwistel: 2 Nieuwe versie invoegtoepassing: <b>: 2"_s))
        << qPrintable(tekst);
    // The dialog records a date even when it is cancelled.
    EXPECT_EQ(NsProgrammaSettings::Main.ShowAutoUpdate, int(ClsDatum(16, 6, 2026).waarde()));
    EXPECT_EQ(leesProefbestand(programma), u"oud"_s);

    // One failed part is reported by name and does not keep the program from being installed.
    meldingscript().verwacht(u"<b>: Downloaden is niet gelukt"_s);
    meldingscript().verwacht(u"opnieuw opstarten?"_s, ja);
    biedAan(false, lijst, "ButBijwerken");
    EXPECT_EQ(herstarts, 1);
    EXPECT_EQ(leesProefbestand(programma), u"nieuw"_s);
    // Neither the failed part nor the two that were not offered may leave a folder behind.
    EXPECT_EQ(beeldVan(map), QString());
}

TEST_F(Versiebeheer, OldBonusReportsGoOnlyWhenTheNewOnesHaveCome)
{
    const QString oud = schrijfProefbestand(oudeBonusmap() + u"/oud"_s);
    NsProgrammaSettings::WebAddress.Program = server.adres();
    // The server has no bonus.zip yet, so the first attempt fails and the old reports must stay.
    meldingscript().verwacht(u"Downloaden is niet gelukt"_s);
    biedAan(true, {bonuspakket()}, "ButBijwerken");
    EXPECT_TRUE(QFile::exists(oud));
    server.zet(u"/site/files/downloads/bonus.zip"_s, bytesVan(maakPakket(u"b"_s, {{u"bonus.kplg"_s, "b"}})));
    biedAan(true, {bonuspakket()}, "ButBijwerken");
    EXPECT_EQ(beeldVan(map), u"Bonus rapporten/bonus.kplg=b"_s);
    EXPECT_FALSE(QFile::exists(oudeBonusmap()));
}

TEST_F(Versiebeheer, TheWaitBoxCanBeLeftWhileAServerKeepsSilent)
{
    schrijfProefbestand(map + u"P/p.kplg"_s,
                        "checkautoupdate=true\nversionfile=" + server.zetAntwoord(u"/v"_s, {}).toLatin1());
    // The list and the support object are declared before the dialog, so they outlive it while the
    // search uses them.
    Pakketlijst lijst;
    ClsThreadOndersteuningPlugin ondersteuning;
    TDlgWachtOpPlugin dialoog(nullptr, lijst, ClsThreadPlugin::invoegtoepassingen, ondersteuning);
    QTimer gebruiker;
    // Presses the button only after the request has reached the server, so that leaving happens
    // during the wait and not before it.
    QObject::connect(&gebruiker, &QTimer::timeout, [&] {
        if (server.verzoeken > 0)
            dialoog.findChild<QPushButton*>()->click();
    });
    gebruiker.start(5);
    EXPECT_EQ(dialoog.ShowModal(), ClsVensterbasis::mrAnnuleer);
    EXPECT_TRUE(ondersteuning.isGestopt());
    // The plug-in found on disk stays in the list although its version was not learned.
    EXPECT_EQ(lijst.size(), 1u);
}

TEST_F(Versiebeheer, TheDonationItemStandsOutAfterMoreThanAWeek)
{
    // From 28 December to 4 January is seven days, not yet more than a week; 5 January is the
    // eighth. Standing out starts the count afresh, so the day after is quiet again.
    const std::pair<QDate, bool> starts[] = {
        {{2026, 12, 28}, false}, {{2027, 1, 4}, false}, {{2027, 1, 5}, true}, {{2027, 1, 6}, false}};
    for (const auto& [dag, valtOp] : starts) {
        testwereld().tijd.setDate(dag);
        // The old window must be gone before start() makes a new one, because the item is judged
        // at a start.
        venster.reset();
        start();
        EXPECT_EQ(venster->actie("MenuDoneer")->property("achtergrond").isValid(), valtOp) << dag.day();
    }
    NsProgrammaSettings::WebAddress.Forum = u"https://forum.invalid"_s;
    NsProgrammaSettings::WebAddress.TestForum = u"https://test.invalid"_s;
    venster->actie("MenuHelpOnlineSupport")->trigger();
    venster->actie("MenuDoneer")->trigger();
    // With Shift held down, the donation page comes from the test forum.
    testwereld().ingedrukt = Qt::ShiftModifier;
    venster->actie("MenuDoneer")->trigger();
    EXPECT_EQ(testwereld().geopend.join(u' '),
              u"https://forum.invalid/forum https://forum.invalid/doneer.html https://test.invalid/doneer.html"_s);
}

TEST_F(Versiebeheer, TestersSeeTheStoredLinks)
{
    start(maakBoom([](Testboom& boom) {
        const auto jan = boom.persoon(u"Jan"_s, u"Berg"_s, gsMan, 1850);
        boom->voegKoppelingToe({jan, boom.persoon(u"Els"_s, u"Vos"_s, gsVrouw, 1850), ktPartner, 7});
    }));
    const auto* memo = venster->findChild<QPlainTextEdit*>(u"DebugMemo"_s);
    EXPECT_TRUE(memo->document()->isEmpty());
    EXPECT_FALSE(venster->actie("menuKwistelActie")->isVisible());
    // The flag shows its effect when another person is selected, hence the move to 2 and back to
    // 1.
    uitgebreidLoggen = true;
    venster->gaNaarPersoon(2);
    venster->gaNaarPersoon(1);
    EXPECT_TRUE(venster->actie("menuKwistelActie")->isVisible());
    const QString dubbel(80, u'='), enkel(80, u'-');
    // Relation 7 is stored with both partners: first the links of person 1, then those of person 2
    // pointing back. %1 and %2 stand for the double and single rules.
    EXPECT_EQ(memo->toPlainText(), u"Materiaal\n---------\nHuidige: -1\n\n\n%1\nKOPPELINGEN         1 (Jan Berg)\n"
                                   "record              0\nNiet privacygevoelig\n%2\nPersoon             1\n"
                                   "PARTNER             2, RELATIE ID 7\n\n%1\n"
                                   "PARTNER             2 (Els Vos), RELATIE ID 7, HUWELIJK\n%2\n"
                                   "Persoon             2\nPARTNER             1, RELATIE ID 7"_s.arg(dubbel, enkel));
}
