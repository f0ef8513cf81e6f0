// The whole road of online matching through the main window.
#include "hulp/matchserver.h"
#include "hulp/persoonvenster.h"
#include "hulp/wachten.h"
#include "platform/vensters/rooster.h"

namespace
{
// Combines the test server with the real main window, so a result can be followed from the request
// to the button, the grids and the tree of results. A test starts with a saved couple, lets the
// server answer a number of requests and then reads the window. The request count runs over the
// whole test, token included.
struct Onlinevenster : Matchserver, Persoonvenster {
    void startMetEchtpaar()
    {
        start(maakBoom([](Testboom& boom) {
            const auto jan = boom.persoon(u"Jan"_s, u"Berg"_s, gsMan, 1850);
            boom->voegKoppelingToe({jan, boom.persoon(u"Els"_s, u"Vos"_s, gsVrouw, 1852), ktPartner, 1});
        }));
    }
    void laatAntwoorden(std::size_t totaal)
    {
        // Requests leave only when the clock moves, so each failed look adds two seconds. With 26
        // looks at most, a request that never comes fails the test after 52 seconds of test time.
        for (std::size_t n = verzoeken.size() + 1; n <= totaal; ++n) {
            const auto isGestart = [&] {
                if (!wachtTot([&] { return verzoeken.size() >= n; }, 200))
                    verstrijk(2);
                return verzoeken.size() >= n;
            };
            for (int poging = 0; !isGestart(); ++poging)
                ASSERT_LT(poging, 25);
        }
        // The last request has been received by now, but its answer may still have to be stored.
        // Both persons must have left the queue, and the events then bring the result to the
        // window.
        EXPECT_TRUE(
            wachtTot([&] { return !Database->positieInOnlineWachtrij(1) && !Database->positieInOnlineWachtrij(2); }));
        QCoreApplication::processEvents();
    }
    bool paginaZichtbaar() const
    {
        const auto* boek = venster->findChild<QTabWidget*>(u"PageMain"_s);
        return boek->isTabVisible(boek->indexOf(veld(u"TabOnlineInformatie")));
    }
};
} // namespace

TEST_F(Onlinevenster, TwoPersonsAreMatchedAndTheirResultsSurviveARestart)
{
    uitgebreidLoggen = myHeritageMonitor = true;
    startMetEchtpaar();
    EXPECT_TRUE(paginaZichtbaar());
    // The question mark means that a request is due. It disappears before any answer is there.
    EXPECT_EQ(tekst(u"ButOnlineResult"), u"?"_s);
    EXPECT_TRUE(wachtTot([&] { return tekst(u"ButOnlineResult").isEmpty(); }));
    // One request for the token and one for each of the two persons.
    laatAntwoorden(3);
    EXPECT_EQ(tekst(u"ButOnlineResult"), u"5"_s);
    EXPECT_TRUE(venster->findChild<Rooster*>(u"GrdPartner"_s)->tekstVan(0, 0).contains(u"<a href=\"2\">5</a>"));
    EXPECT_TRUE(venster->findChild<Rooster*>(u"GrdPersonen"_s)->tekstVan(18, 1).contains(u">5</a>"));
    const QString monitor =
        venster->findChild<QWidget*>(u"FrmMyHeritageMonitor"_s)->findChild<QPlainTextEdit*>()->toPlainText();
    EXPECT_EQ(monitor.count(u" -> Matches found: 5"_s), 2);
    EXPECT_TRUE(monitor.contains(u"Start request matches for spouse: 2 "));
    venster->actie("MitMyHeritageMonitor")->trigger();
    // The token is valid for a day from noon on 15-06-2026. The window fills in its labels a
    // little later, hence the longer wait.
    EXPECT_TRUE(wachtTot([&] { return tekst(u"LblAccessToken").startsWith(u"16-06-2026 12:00"); }, 5000));
    EXPECT_EQ(tekst(u"LblQueued"), u"0"_s);

    ASSERT_TRUE(venster->bewaarBestand());
    ASSERT_TRUE(venster->sluitBestandMetVraag(false));
    venster.reset();
    start(QString(pad));
    EXPECT_EQ(tekst(u"ButOnlineResult"), u"5"_s); // and no question mark: nothing is due
    // Puts the whole tree in one line, parents before children. The totals add up: 2 record and 3
    // smart matches make 5, and scores of 40 and 30 make 70.
    QStringList takken;
    for (QTreeWidgetItemIterator tak(venster->findChild<QTreeWidget*>(u"ListResult"_s)); *tak; ++tak)
        takken += (*tak)->text(0);
    EXPECT_EQ(takken.join(u'|'), u"Matches (minimal confidence: 10)|All (score: 70)|Pending: 5|"
                                 "Record matches (score: 40)|Pending: 2|Details|nieuw Geboortedatum|"
                                 "Smart matches (score: 30)|Pending: 3|Details|aanvulling Extra foto|"
                                 "aanvulling Echtgeno(o)t(e)"_s);

    // Coming back from the browser asks for the person again.
    venster->actie("MenuPersoonOnlineZoekresultaat")->trigger();
    EXPECT_EQ(testwereld().geopend.size(), 1);
    // Taking the focus away and giving it back imitates the return from the browser.
    QApplication::setActiveWindow(nullptr);
    QApplication::setActiveWindow(venster.get());
    EXPECT_EQ(Database->positieInOnlineWachtrij(1), 1u);

    // Without the command-line switch the stored result is shown, but nobody is asked for, although it has expired.
    ASSERT_TRUE(venster->sluitBestandMetVraag(false));
    venster.reset();
    onlineSchakelaar = false;
    // Forty days is well past the thirty after which a result expires.
    verstrijk(40 * 24 * 3600);
    start(QString(pad));
    EXPECT_FALSE(paginaZichtbaar() || Database->positieInOnlineWachtrij(1));
    EXPECT_EQ(tekst(u"ButOnlineResult"), u"5"_s);
}

TEST_F(Onlinevenster, AFailedRequestIsRepeatedByTheButton)
{
    // The error comes with status 200, so only the content tells that the request failed.
    opMatches = http(200, R"({"error": 403})");
    startMetEchtpaar();
    laatAntwoorden(3);
    EXPECT_EQ(tekst(u"ButOnlineResult"), u"0"_s);
    opMatches.reset();
    QTest::mouseClick(veld(u"ButOnlineResult"), Qt::LeftButton);
    // Two requests more than before: the button asks again for Jan and for his wife, with the
    // token that is already there.
    laatAntwoorden(5);
    EXPECT_EQ(tekst(u"ButOnlineResult"), u"5"_s);
}

TEST_F(Onlinevenster, SwitchedOffNothingIsShownOrSent)
{
    PreferencesOnlineServices.UseOnlineServices = false;
    startMetEchtpaar();
    EXPECT_FALSE(paginaZichtbaar() || veld(u"ButOnlineResult")->isVisible());
    EXPECT_FALSE(venster->actie("MitPrivacyFilterMH")->isVisible() || Database->isGewijzigd());
    // Column 18 shows the matches in the list of persons. It stays in place with width 0, so the
    // other columns keep their numbers.
    EXPECT_EQ(NsProgrammaSettings::PersonsList.ColumnVWidth[18], 0);

    PreferencesOnlineServices.UseOnlineServices = true;
    // Applying the settings must bring everything back in the open window, without a restart.
    venster->instellingenToepassen(PreferencesMain.FontSize, true);
    EXPECT_TRUE(paginaZichtbaar() && veld(u"ButOnlineResult")->isVisible());
    EXPECT_EQ(NsProgrammaSettings::PersonsList.ColumnVWidth[18], 50);
}
