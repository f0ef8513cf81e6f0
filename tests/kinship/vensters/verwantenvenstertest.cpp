/*
 * Drives the main window with a small family through the parts that deal with relatives: the page
 * with relatives and life story, the relationship window and the calendar. SetUp saves the family
 * to a file and opens that, and the tests use the ids from before the saving. Searches run on
 * while the window stays usable, so a test acts on widgets by name, waits with `klaar` and then
 * reads grids and labels. Some steps skip that wait on purpose, to switch, stop or close in the
 * middle of a search.
 */
#include "hulp/familieboom.h"
#include "hulp/overzichtvanger.h"
#include "hulp/persoonvenster.h"
#include "kinship/sCmpVerwanten.h"
#include "kinship/sFrmVerwantschap.h"
#include "lists/sFrmKalender.h"
#include "platform/vensters/rooster.h"
#include "settings/sDlgPrivacyFilter.h"

namespace
{
struct Verwantenvenster : Persoonvenster {
    void SetUp() override
    {
        PreferencesPrivacy.Active = false;
        DlgPrivacyFilter = &vraag;
        // The path has to outlive the tree, which ends with the braces, before the window opens
        // the file.
        QString boompad;
        {
            Familieboom boom;
            vader = boom.man("Kees", boom.man("Opa"), 0, 1920);
            moeder = boom.vrouw("Mien");
            ik = boom.man("Ik", vader, moeder, 1950);
            zus = boom.vrouw("Zus", vader, moeder);
            boom.wijzig(zus, [](ClsPersoon& p) { p.geboortedatumSet(ClsDatum(15, 6, 1952).waarde()); });
            inteelt = boom.inteelt(40);
            EXPECT_TRUE(boom->bewaar());
            boompad = boom.pad;
        }
        start(boompad);
        gaNaar(ik);
    }
    // `vraag` goes with the fixture, so the global pointer must not keep pointing to it.
    void TearDown() override { DlgPrivacyFilter = nullptr; }

    // The window must already have a Deel, as the pointer is used at once. The wait goes on
    // handling events, so that a result sent to the window can come in.
    template <class Deel> Deel* klaar()
    {
        auto* deel = venster->findChild<Deel*>();
        EXPECT_TRUE(QTest::qWaitFor([deel] { return !deel->isBezig(); }, 60000));
        return deel;
    }
    // Waits for the page with relatives alone; another part needs its own `klaar`.
    void gaNaar(std::uint32_t id)
    {
        venster->gaNaarPersoon(id);
        klaar<TCmpVerwanten>();
    }
    // The cast is not checked: the name has to be that of a grid.
    Rooster* rooster(const char* naam) const { return static_cast<Rooster*>(veld(naam)); }
    void klik(const char* naam) const { static_cast<QAbstractButton*>(veld(naam))->click(); }
    QString kolom(const char* naam, int nummer) const
    {
        QStringList uit;
        // Row 0 is the heading, so a grid with nothing else gives an empty text.
        for (int rij = 1; rij < rooster(naam)->aantalRijen(); ++rij)
            uit << MiniHtml::kaal(rooster(naam)->tekstVan(nummer, rij));
        return uit.join(u'|');
    }

    TDlgPrivacyFilter vraag;
    std::uint32_t vader = 0, moeder = 0, ik = 0, zus = 0;
    std::pair<std::uint32_t, std::uint32_t> inteelt;
};
} // namespace

TEST_F(Verwantenvenster, PaginaEnLevensloopVolgenDePersoon)
{
    EXPECT_EQ(veld("PnlVerwantschap")->property("title").toString(), "Verwanten (5)");
    // Zus has two numbers because she shares both parents: 2.02 by the father and 3.03 by the
    // mother.
    EXPECT_EQ(kolom("GrdVerwanten", 0), "1|2|3|2.02  3.03|4");
    EXPECT_EQ(kolom("GrdLevensloop", 0) + kolom("GrdLevensloop", 1), "2 zus Zus geboren");
    rooster("GrdVerwanten")->zetHuidigeRij(5, true);
    gaNaar(ik); // the same person again keeps the selection
    EXPECT_EQ(veld("PnlVerwantschapslijn")->property("title").toString(),
              "Verwantschapslijn: grootvader (vaders vader)");
    // The left side runs from the grandfather down to Ik, 4, 2, 1; the right side has just the
    // grandfather himself.
    EXPECT_EQ(kolom("GrdVerwantenLeft", 0) + u' ' + kolom("GrdVerwantenRight", 0), "4|2|1 1");
    QTest::keyClick(rooster("GrdLevensloop"), Qt::Key_Down);
    QTest::keyClick(rooster("GrdLevensloop"), Qt::Key_Return);
    EXPECT_EQ(wie(), zus);

    // On Linux each thread of the process has a directory here. The count may take in more than
    // those, but it does so before and after.
    const auto threads = [] { return QDir(u"/proc/self/task"_s).count(); };
    const auto vooraf = threads();
    // Without waiting, so that a search is overtaken by the next. Round 29 is odd and ends at the
    // mother: the grid must show her with her two children, and nothing of the earlier searches.
    for (int i = 0; i < 30; ++i)
        venster->gaNaarPersoon(i % 2 ? moeder : inteelt.first);
    EXPECT_LE(threads(), vooraf + 2);
    klaar<TCmpVerwanten>();
    EXPECT_EQ(kolom("GrdVerwanten", 0), "1|1.03|1.03");

    venster->actie("MitToonLeeftijdoverzicht")->trigger();
    EXPECT_TRUE(veld("pnlChronologie")->isHidden());
    EXPECT_TRUE(venster->sluitBestandMetVraag(false)); // while the relatives are being sought
    // Gives a late result the chance to come in; the grid must stay empty all the same.
    QCoreApplication::processEvents();
    EXPECT_EQ(kolom("GrdVerwanten", 0), "");
}

TEST_F(Verwantenvenster, VerwantschapVanDeGekozenVerwant)
{
    static_cast<QTabWidget*>(veld("PageMain"))->setCurrentWidget(veld("TabVerwanten"));
    // Row 4 is Zus, and the relationship window must take her over from this selection.
    rooster("GrdVerwanten")->zetHuidigeRij(4, true);
    venster->actie("ActVensterVerwantschap")->trigger();
    klik("butBereken");
    klaar<TFrmVerwantschap>();
    EXPECT_EQ(tekst("lblVerwantschap"), "Verwantschap (2 lijnen) consanguïniteit: 50%");
    EXPECT_EQ(kolom("GrdLinks", 0) + u' ' + kolom("GrdLinks", 1), "2.02|3.03 25|25");
    rooster("GrdLinks")->zetHuidigeRij(2, true);
    EXPECT_EQ(kolom("GrdRechts", 0), "1|3|3|1");
    klik("butDetail");
    // The same grid now holds one side of the chosen line, the ancestor first, instead of the list
    // of lines.
    EXPECT_EQ(kolom("GrdLinks", 0), "3|1");

    const Overzichtvanger vanger;
    klik("butUitvoer");
    // With Shift the button gives the list of descriptions. The key is held down in the test world
    // and has to be let go again, or later steps would see it too.
    testwereld().ingedrukt = Qt::ShiftModifier;
    klik("butUitvoer");
    testwereld().ingedrukt = {};
    ASSERT_EQ(vanger.paginas.size(), 2);
    EXPECT_TRUE(vanger.paginas[0].contains("25% (totaal 50%)") && vanger.paginas[1].contains("overoudtante"));
    EXPECT_EQ(Privacystatus::huidige(), pfsNietToepassen);

    QTest::keyClick(rooster("GrdLinks"), Qt::Key_Return);
    EXPECT_EQ(wie(), moeder);
}

TEST_F(Verwantenvenster, HetAntwoordVolgtDeStamboom)
{
    venster->actie("ActVensterVerwantschap")->trigger();
    auto* verwantschap = venster->findChild<TFrmVerwantschap*>();
    verwantschap->kiesPersonen(ik, zus);
    klik("chkAutomatisch");
    // Takes the last word of one label and the first of the other, such as "50%" and "zus".
    const auto antwoord = [&] {
        QCoreApplication::processEvents(); // the window looks once after all signals of an edit
        klaar<TFrmVerwantschap>();
        return tekst("lblVerwantschap").section(u' ', -1) + u' ' + tekst("lblOmschrijving").section(u' ', 0, 0);
    };
    EXPECT_EQ(antwoord(), "50% zus");
    typ(u"_NAMEFIRS"_s, u"Jan"_s);
    EXPECT_TRUE(tekst("lblNaamLinks").contains(u"Ik"_s)); // until the signals have been seen
    EXPECT_EQ(antwoord(), "50% zus");
    EXPECT_TRUE(tekst("lblNaamLinks").contains(u"Jan"_s));
    gaNaar(zus);
    static_cast<QAbstractButton*>(veld(u"_SEX"))->click(); // unknown
    static_cast<QAbstractButton*>(veld(u"_SEX"))->click();
    EXPECT_NE(antwoord(), "50% zus");
    // Without the mother only the shared father is left: one line of 25%. This edit goes straight
    // to the tree, so the window is told to renew itself.
    Database->verwijderKoppeling({moeder, zus, ktKind, Database->zoekKoppeling(moeder, zus, ktKind).relatieId});
    venster->vensterVernieuwen();
    EXPECT_TRUE(antwoord().startsWith(u"25%"_s));
    // The answer has to be ready beforehand, since the question comes up during the call below.
    meldingscript().verwacht(u"uit uw bestand wilt verwijderen"_s, 6);
    venster->verwijderPersonen({inteelt.first}); // somebody else
    EXPECT_TRUE(antwoord().startsWith(u"25%"_s));

    verwantschap->kiesPersonen(vader, moeder);
    EXPECT_EQ(antwoord(), "generaties. Verhoog"); // not found is an answer too
    static_cast<QSpinBox*>(veld("edtGeneraties"))->setValue(63);
    EXPECT_EQ(antwoord(), "generaties. "); // further it can't go
}

TEST_F(Verwantenvenster, LangeBerekeningIsTeStoppen)
{
    venster->actie("ActVensterVerwantschap")->trigger();
    auto* verwantschap = venster->findChild<TFrmVerwantschap*>();
    verwantschap->kiesPersonen(inteelt.first, inteelt.second);
    klik("chkAutomatisch");
    auto* generaties = static_cast<QSpinBox*>(veld("edtGeneraties"));
    generaties->selectAll();
    // The field does not stay empty but falls back to 1, and more than 63 becomes 63.
    QTest::keyClick(generaties, Qt::Key_Delete);
    EXPECT_EQ(generaties->text(), "1");
    QTest::keyClicks(generaties, u"99"_s);
    EXPECT_EQ(generaties->text(), "63");
    EXPECT_TRUE(verwantschap->isBezig());
    klik("butStop");
    EXPECT_FALSE(verwantschap->isBezig());
    QTest::keyClicks(generaties, u"3"_s);
    klaar<TFrmVerwantschap>();
    // Three generations are the two themselves, their parents and their grandparents: 2 lines of
    // 25% and 4 of 6,25% make 75%.
    EXPECT_EQ(tekst("lblVerwantschap"), "Verwantschap (6 lijnen) consanguïniteit: 75%");
    generaties->setValue(61);
    // Stopped from outside this time, and not with the button of the window.
    ClsThread::stopAlle(ClsThread::Bereik::stamboom);
    klaar<TFrmVerwantschap>();
    EXPECT_EQ(tekst("lblNaamLinks"), ""); // two names above empty grids would say that they are not related
    generaties->setValue(60);
    EXPECT_TRUE(venster->sluitBestandMetVraag(false));
    EXPECT_TRUE(NsProgrammaSettings::Relationship.Visible && NsProgrammaSettings::Relationship.AutomaticCalculation);
}

TEST_F(Verwantenvenster, KalenderOpentOpVandaagEnStuurtHetHoofdvenster)
{
    venster->actie("ActVensterKalender")->trigger();
    Rooster* kalender = rooster("GrdKalender");
    // In the order of day and month, and only then of year: below, 02-12-1950 comes after
    // 15-06-1952.
    EXPECT_EQ(kolom("GrdKalender", 0), "01-01-1920|01-01-1950|15-06-1952");
    EXPECT_EQ(kalender->huidigeRij(), 3);
    EXPECT_TRUE(kalender->tekstVan(1, 3).startsWith("<b>"));
    EXPECT_EQ(rooster("GrdFeestdagen")->tekstVan(0, rooster("GrdFeestdagen")->huidigeRij()), "1952");
    QTest::keyClick(kalender, Qt::Key_Home);
    EXPECT_EQ(wie(), vader);

    const Overzichtvanger vanger;
    // Selects a second row, and takes the main window along to Ik, whose date of birth is changed
    // below.
    QTest::keyClick(kalender, Qt::Key_Down, Qt::ShiftModifier);
    static_cast<QAbstractButton*>(venster->findChild<TFrmKalender*>()->findChild<QWidget*>("butUitvoer"))->click();
    ASSERT_EQ(vanger.paginas.size(), 1);
    EXPECT_EQ(vanger.paginas[0].count("<nobr>"), 2);

    typ(u"_BIRTDATE"_s, u"2-12-1950"_s);
    EXPECT_TRUE(QTest::qWaitFor([&] { return kolom("GrdKalender", 0) == "01-01-1920|15-06-1952|02-12-1950"; }));

    // Moves this grid away first, so that a click on a row that is already current has to bring it
    // back to 1950.
    rooster("GrdFeestdagen")->zetHuidigeRij(1);
    QTest::mouseClick(kalender->viewport(), Qt::LeftButton, {},
                      kalender->celRechthoek(0, kalender->huidigeRij()).center());
    EXPECT_EQ(rooster("GrdFeestdagen")->tekstVan(0, rooster("GrdFeestdagen")->huidigeRij()),
              "1950"); // he moved, and stayed chosen
}
