/*
 * Drives the notes window through clicks and key strokes and then asks the database which text has
 * really been stored. The fixture opens a tree with one person and the notes window on it;
 * opgeslagen() reads through a new ClsAantekeningen, so its answer doesn't come from the memo on
 * the screen. Typed text must survive a closing tree and a refused write, and must not arrive
 * while the tree is read-only.
 */
#include "hulp/persoonvenster.h"
#include "lists/sFrmAantekening.h"

namespace
{
struct Aantekeningvenster : Persoonvenster {
    void SetUp() override
    {
        start(maakBoom([](Testboom& boom) { boom.persoon(u"Jan"_s); }));
        venster->actie("MenuExtraNotities")->trigger();
    }
    // The cast is unchecked, so pass the name of a tool button only.
    void klik(QAnyStringView knop) { static_cast<QToolButton*>(veld(knop))->click(); }
    void schrijf(const QString& text) { QTest::keyClicks(veld(u"MemAantekening"), text); }
    static QString opgeslagen(int positie) { return ClsAantekeningen(*Database).tekst(positie); }
};
} // namespace

TEST_F(Aantekeningvenster, HalfAWordIsSavedWhenTheTreeCloses)
{
    EXPECT_FALSE(venster->isGewijzigd());
    klik(u"butNieuw");
    QTest::keyClicks(veld(u"EdtTitel"), u"Archief"_s);
    schrijf(u"Arnhem"_s);
    klik(u"butNieuwEronder");
    // Saved at this point, so that the question on closing can only come from the date and the
    // half word below.
    ASSERT_TRUE(venster->bewaarBestand());
    testwereld().ingedrukt = Qt::ShiftModifier;
    klik(u"butDatum");
    testwereld().ingedrukt = {};
    schrijf(u"doopb"_s);
    meldingscript().verwacht(u"Wijzigingen opslaan?"_s, 6);
    ASSERT_TRUE(venster->sluitBestandMetVraag(true));

    venster->openBestand(pad);
    EXPECT_EQ(ClsAantekeningen(*Database).boom().at(0).titel, u"Archief"_s);
    EXPECT_EQ(opgeslagen(0), u"Arnhem"_s);
    EXPECT_EQ(opgeslagen(1), u"[maandag 15-06-2026]\r\ndoopb"_s);
    EXPECT_TRUE(vensterverwijzingen.zoek(eVenstersoort::aantekeningen)); // it came back with the tree
    EXPECT_FALSE(venster->isGewijzigd());
}

TEST_F(Aantekeningvenster, ATextThatTheDiskRefusesStaysAndCountsAsUnsaved)
{
    klik(u"butNieuw");
    ASSERT_TRUE(venster->bewaarBestand());
    schrijf(u"kostbaar"_s);
    {
        // Both guards end with this block, so the save further down finds a working disk again.
        const QScopedValueRollback stil(stilleModus, true);
        const Stroomuitval vol(0);
        klik(u"butNieuw");
    }
    EXPECT_TRUE(venster->isGewijzigd());
    // Storing the old text comes first and fails, so no second note may be made.
    EXPECT_EQ(ClsAantekeningen(*Database).boom().size(), 1u);
    EXPECT_TRUE(venster->bewaarBestand());
    EXPECT_EQ(opgeslagen(0), u"kostbaar"_s);
}

TEST_F(Aantekeningvenster, ReadOnlyBlocksEveryChange)
{
    klik(u"butNieuw");
    ASSERT_TRUE(venster->bewaarBestand());
    venster->actie("mitReadOnly")->trigger();
    schrijf(u"x"_s);
    for (const char* knop : {"butNieuw", "butNieuwEronder", "butVerwijder", "butDatum", "butImport"})
        EXPECT_FALSE(veld(knop)->isEnabled()) << knop;
    EXPECT_FALSE(venster->isGewijzigd());
    venster->actie("mitReadOnly")->trigger();
    schrijf(u"y"_s);
    // The memo still has the text to itself, so it is stored by hand before the database is asked.
    // The x from the read-only period may not turn up before the y.
    venster->veldVastleggen();
    EXPECT_EQ(opgeslagen(0), u"y"_s);
}

TEST_F(Aantekeningvenster, ReadOnlyIsFollowedAlsoWhenItIsSwitchedWhileTheWindowIsHidden)
{
    klik(u"butNieuw");
    // The action is a toggle: the first round switches read-only on, the second switches it off.
    for (const bool alleenLezen : {true, false}) {
        venster->findChild<TFrmAantekening*>()->close();
        venster->actie("mitReadOnly")->trigger();
        venster->actie("MenuExtraNotities")->trigger();
        EXPECT_EQ(veld(u"MemAantekening")->property("readOnly").toBool(), alleenLezen);
        EXPECT_EQ(veld(u"butVerwijder")->isEnabled(), !alleenLezen);
    }
}
