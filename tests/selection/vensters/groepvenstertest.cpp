/*
 * Drives the windows for searching and grouping persons as a user would, on a tree of Jan, his son
 * Piet and Els, who has no link to them. Commands and buttons open modal dialogs, which hold up
 * the test until they are closed; metStappen answers them from a timer meanwhile. The tests then
 * wait until the grids have the expected number of rows and look at the state that the program
 * shares: the open tree, its selection, the privacy status and groepBezig.
 */
#include "database/groepBezig.h"
#include "database/groepsleden.h"
#include "hulp/persoonvenster.h"
#include "platform/vensters/rooster.h"
#include "selection/nsGroepen.h"
#include "selection/rubrieken.h"
#include "selection/sDlgWijzigGroepEigenschappen.h"
#include "selection/sFrmGroep.h"
#include "selection/sFrmZoekresultaat.h"

namespace
{
struct Groepvenster : Persoonvenster {
    Groepvenster()
    {
        // Made in this order the persons get the numbers 1 for Jan, 2 for Piet and 3 for Els,
        // which the tests use.
        start(maakBoom([](Testboom& boom) {
            const auto jan = boom.persoon(u"Jan"_s, u"Berg"_s, gsMan, 1850);
            boom->voegKoppelingToe({jan, boom.persoon(u"Piet"_s, u"Berg"_s, gsMan, 1880), ktKind, 1});
            boom.persoon(u"Els"_s, u"Vos"_s, gsVrouw, 1855);
        }));
        venster->gaNaarPersoon(1);
    }
    // Each step gets the next modal dialog that `begin` opens.
    void metStappen(const std::function<void()>& begin, std::deque<std::function<void(QWidget&)>> stappen)
    {
        QTimer beurt;
        QObject::connect(&beurt, &QTimer::timeout, [&] {
            QWidget* dialoog = QApplication::activeModalWidget();
            // A dialog that has its result can still be the active one at the next tick, and would
            // otherwise use up the step meant for its successor.
            if (auto* venster = qobject_cast<ClsVensterbasis*>(dialoog); venster && venster->modaalResultaat())
                return; // it has its answer
            // An unexpected dialog is closed, so the test fails instead of waiting for ever.
            if (dialoog && stappen.empty()) {
                ADD_FAILURE() << dialoog->metaObject()->className() << " was not expected";
                dialoog->close();
            } else if (dialoog) {
                // Copied before it is taken off the list, since pop_front destroys the stored
                // function.
                const auto stap = stappen.front();
                stappen.pop_front();
                stap(*dialoog);
            }
        });
        beurt.start(5);
        begin();
        // A step left over means a dialog that never came.
        EXPECT_TRUE(stappen.empty());
    }
    static void klik(const QWidget& in, const QString& knop) { in.findChild<QAbstractButton*>(knop)->click(); }
    static void vul(const QWidget& in, const QString& veld, const QString& tekst)
    {
        in.findChild<QLineEdit*>(veld)->setText(tekst);
    }
    static bool krijgtRijen(const QWidget& in, const QString& rooster, int aantal)
    {
        // Lets events run and polls until the number is right or the waiting time of Qt is over,
        // so the rows needn't be there at once.
        return QTest::qWaitFor([&] { return in.findChild<Rooster*>(rooster)->aantalRijen() == aantal; });
    }
    // With Jan as the current person, the group of descendants holds him and Piet.
    TFrmGroep& maakTak()
    {
        metStappen([&] { venster->actie("MitSelectieAanNieuweGroep")->trigger(); }, {[](QWidget& dialoog) {
                       vul(dialoog, u"EdtNaam"_s, u"Tak"_s);
                       klik(dialoog, u"RadParenteel"_s);
                       klik(dialoog, u"ButOK"_s);
                   }});
        return *venster->findChild<TFrmGroep*>();
    }
};
} // namespace

TEST_F(Groepvenster, ASearchBecomesAGroupThatFollowsEdits)
{
    metStappen([&] { venster->actie("ActStamboomZoeken")->trigger(); }, {[](QWidget& dialoog) {
                   vul(dialoog, u"EdtWaarde"_s, u"ber"_s);
                   klik(dialoog, u"ButOK"_s);
               }});
    auto* resultaat = venster->findChild<TFrmZoekresultaat*>();
    ASSERT_TRUE(resultaat);
    EXPECT_TRUE(krijgtRijen(*resultaat, u"GrdPersonen"_s, 2));
    metStappen([&] { klik(*resultaat, u"ButGroep"_s); }, {[](QWidget& vraag) {
                   vraag.findChild<QLineEdit*>()->setText(u"Berg"_s);
                   QTest::keyClick(vraag.findChild<QLineEdit*>(), Qt::Key_Return);
               }});
    const auto* groepen = venster->findChild<TFrmGroep*>();
    ASSERT_TRUE(groepen);
    EXPECT_TRUE(krijgtRijen(*groepen, u"GrdPersonen"_s, 2));

    venster->gaNaarPersoon(3);
    // Bergsma contains "ber" as well, so Els joins the group without a command to recompute it.
    typ(u"_SURN"_s, u"Bergsma"_s);
    EXPECT_TRUE(krijgtRijen(*groepen, u"GrdPersonen"_s, 3));
    auto* boek = venster->findChild<QTabWidget*>(u"PageMain"_s);
    boek->setCurrentWidget(veld(u"TabGroep"_s));
    EXPECT_EQ(boek->tabText(boek->currentIndex()), u"Groepen 1"_s);
    EXPECT_TRUE(krijgtRijen(*venster, u"GrdGroepPersonen"_s, 3));

    // The search result loses Piet and goes from two to one. It hasn't taken in Els, who would fit
    // by now: unlike the group, it doesn't follow edits.
    Database->verwijderPersoon(Database->geefPersoon(2));
    EXPECT_TRUE(krijgtRijen(*resultaat, u"GrdPersonen"_s, 1));
}

TEST_F(Groepvenster, ACommandForARuleIsGreyWhenNoneIsMarked)
{
    ClsConditieData een = standaardZoekregel(), ander = een;
    een.waardeTekstSet(u"a"_s);
    ander.waardeTekstSet(u"b"_s);
    TDlgWijzigGroepEigenschappen dialoog(venster.get(), grRegels, u"Groep"_s,
                                         {NsGroepen::alsConditie(een), NsGroepen::alsConditie(ander)});
    auto* regels = dialoog.findChild<Rooster*>(u"GrdCondities"_s);
    const auto* verwijderen = dialoog.findChild<QPushButton*>(u"ButVerwijderen"_s);
    // A row is marked at the start. Deleting leaves none marked and the button grey, until the
    // Down key marks the one that is left; after the second deletion no row remains.
    for (const int over : {1, 0}) {
        EXPECT_TRUE(verwijderen->isEnabled());
        QTest::keyClick(regels, Qt::Key_Delete);
        EXPECT_EQ(regels->aantalRijen(), over);
        EXPECT_FALSE(verwijderen->isEnabled());
        QTest::keyClick(regels, Qt::Key_Down);
    }
}

TEST_F(Groepvenster, ACancelledExportOrSplitLeavesTheSelectionAndThePrivacyState)
{
    const TFrmGroep& groepen = maakTak();
    EXPECT_TRUE(NsProgrammaSettings::GroupSelection.Descendant);
    ASSERT_TRUE(krijgtRijen(groepen, u"GrdPersonen"_s, 2));
    PreferencesPrivacy.Active = true;
    // Els isn't in the group, so a selection left behind by the export or the split would show
    // other numbers than 3.
    Database->personenlijst.selecteer({3});
    const auto ja = [](QWidget& vraag) { static_cast<QDialog&>(vraag).done(ClsVensterbasis::mrJa); };
    const auto annuleer = [](QWidget& dialoog) { dialoog.close(); };
    for (const QString& knop : {u"ButGedcom"_s, u"ButSplitst"_s}) {
        // With the privacy filter on, a question comes first. This round stops at that question;
        // the next one answers yes and stops at the dialog behind it.
        metStappen([&] { klik(groepen, knop); }, {annuleer});
        metStappen([&] { klik(groepen, knop); }, {ja, annuleer});
        std::vector<std::uint32_t> getoond;
        Database->personenlijst.leesVolgorde(getoond);
        EXPECT_EQ(getoond, std::vector<std::uint32_t>{3});
        EXPECT_EQ(Privacystatus::huidige(), pfsNietToepassen);
        EXPECT_FALSE(groepBezig);
    }
}

TEST_F(Groepvenster, DeletingTheLastPersonOfASelectionBringsEverybodyBack)
{
    // Deleting her leaves this selection empty. The list then goes back to the two others and Jan
    // becomes current.
    Database->personenlijst.selecteer({3});
    venster->gaNaarPersoon(3);
    meldingscript().verwacht(u"uit uw bestand wilt verwijderen"_s, ClsVensterbasis::mrJa);
    venster->actie("ActPersoonVerwijder")->trigger();
    EXPECT_EQ(Database->personenlijst.aantal(), 2);
    ASSERT_TRUE(huidigePersoon);
    EXPECT_EQ(huidigePersoon->persoonId, 1u);
}

TEST_F(Groepvenster, TheSplitMakesATreeOfTheGroupAlone)
{
    const TFrmGroep& groepen = maakTak();
    ASSERT_TRUE(krijgtRijen(groepen, u"GrdPersonen"_s, 2));
    // Without the filter no question comes before the dialog of the split, so one step is enough.
    PreferencesPrivacy.Active = false;
    // With this little room the split reports the shortage and the open tree keeps its three
    // persons; with -1 it goes through.
    testwereld().ruimte = 1;
    meldingscript().verwacht(u"onvoldoende ruimte"_s);
    metStappen([&] { klik(groepen, u"ButSplitst"_s); }, {[](QWidget& dialoog) { klik(dialoog, u"Button1"_s); }});
    EXPECT_EQ(Database->personenlijst.aantal(), 3);

    testwereld().ruimte = -1;
    metStappen([&] { klik(groepen, u"ButSplitst"_s); }, {[](QWidget& dialoog) { klik(dialoog, u"Button1"_s); }});
    // The split writes a file of its own, named after the group, and the old tree stays open.
    EXPECT_EQ(Database->stamboompad, pad);
    EXPECT_EQ(Database->personenlijst.aantal(), 3);
    Database->zetGewijzigd(false);
    venster->openBestand(Database->stamboommap + u"Tak.kwsb"_s);
    EXPECT_EQ(Database->personenlijst.alleIds(), (std::vector<std::uint32_t>{1, 2}));
    // The groups don't come along to the new tree.
    EXPECT_TRUE(leesGroepen(*Database).empty());
}
