/*
 * Checks the list widget Rooster and the small HTML renderer MiniHtml, both by what they answer
 * and by what they draw. The fixture gives a list its texts through the callback onTekst, and
 * several tests add onSleutel, which gives the key of the entry in a row. Tests change the data
 * behind those callbacks, with or without telling the list through ververs or vernieuw, and then
 * ask which row is chosen. Row 0 is the heading, so entry n of the data stands in row n. Mouse
 * tests need a list that has been shown, because they take their points from celRechthoek.
 */
#include "platform/vensters/rooster.h"
#include "hulp/testomgeving.h"
#include "hulp/wachten.h"
#include <QAccessible>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>
#include <numeric>

TEST(MiniHtml, KaleTekstEnMaten)
{
    // Tags vanish, entities are decoded, and the "<" before " 6" stays because no tag starts
    // there.
    EXPECT_EQ(
        MiniHtml::kaal(
            QStringLiteral("<FONT color=\"#FF0000\"><b>Jan</b></FONT><IMG src=\"idx:4\"> &lt;1900&nbsp;&amp; 5 < 6"))
            .toStdString(),
        "Jan <1900 & 5 < 6");
    const QFont font;
    EXPECT_GT(MiniHtml(QStringLiteral("<b>Jan</b>"), font).grootte().width(),
              MiniHtml(QStringLiteral("Jan"), font).grootte().width());
    EXPECT_EQ(MiniHtml(QStringLiteral("a<br />b"), font).grootte().height(),
              2 * MiniHtml(QStringLiteral("a"), font).grootte().height());
}

TEST(MiniHtml, EenLinkAanHetEindBlijftInEenSmalleCelBereikbaar)
{
    // Eighty letters m are far wider than the cell of 200 pixels, yet the link at the end must be
    // found at x = 195. At x = 100 there is ordinary text and so no address.
    const MiniHtml regel(QString(80, u'm') + QStringLiteral("<IMG src=\"idx:4\"> <a href=\"12\">345</a>"), QFont());
    const QRect vak(0, 0, 200, regel.grootte().height());
    EXPECT_EQ(regel.ankerOp(vak, {195, vak.center().y()}).toStdString(), "12");
    EXPECT_TRUE(regel.ankerOp(vak, {100, vak.center().y()}).isEmpty());
}

class RoosterTest : public ::testing::Test
{
protected:
    // Two columns and one fixed row. Column 1 holds links and column 0 coloured bold names, so
    // that row 2 reads "Persoon 2" and 1802. The counter gevraagd goes up with each text that the
    // list asks for.
    RoosterTest()
    {
        rooster.resize(400, 300);
        rooster.zetVorm(2, 1);
        rooster.onTekst = [this](int kolom, int rij) {
            ++gevraagd;
            return rij == 0 ? (kolom ? QStringLiteral("Jaar") : QStringLiteral("Naam"))
                   : kolom  ? QStringLiteral("<a href=\"12\">%1</a>").arg(1800 + rij)
                            : QStringLiteral("<FONT color=\"#FF0000\"><b>Persoon %1</b></FONT>").arg(rij);
        };
        rooster.show();
    }
    Rooster rooster;
    int gevraagd = 0;
};

TEST_F(RoosterTest, VraagtAlleenZichtbareTeksten)
{
    // The count includes the heading, so the last entry is in row 200000.
    rooster.zetAantalRijen(200001);
    rooster.zetBovensteRij(150000);
    QCoreApplication::processEvents();
    // Showing and scrolling have asked for texts already. Setting the counter to zero here leaves
    // just the drawing by grab, which may ask for what fits in the window but not for 200001 rows.
    gevraagd = 0;
    rooster.grab();
    EXPECT_GT(gevraagd, 10);
    EXPECT_LT(gevraagd, 200);
    EXPECT_EQ(rooster.bovensteRij(), 150000);
    EXPECT_EQ(rooster.aantalRijen(), 200001);
}

TEST_F(RoosterTest, KiezenMetEnZonderGebeurtenis)
{
    rooster.zetAantalRijen(11);
    QSignalSpy gekozen(&rooster, &Rooster::rijGekozen);
    // A choice made by code is silent. The key press below moves from row 4 to 5 and does send
    // rijGekozen, as it comes from the user.
    rooster.zetHuidigeRij(4);
    EXPECT_EQ(gekozen.count(), 0);
    EXPECT_EQ(rooster.huidigeRij(), 4);
    QKeyEvent omlaag(QEvent::KeyPress, Qt::Key_Down, Qt::NoModifier);
    QCoreApplication::sendEvent(&rooster, &omlaag);
    ASSERT_EQ(gekozen.count(), 1);
    EXPECT_EQ(gekozen[0][0].toInt(), 5);
    QSignalSpy open(&rooster, &Rooster::dubbelGeklikt);
    QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
    QCoreApplication::sendEvent(&rooster, &enter);
    EXPECT_EQ(open.count(), 1);
    // Row 99 doesn't exist among 11 rows, so the choice becomes -1, again without a signal: the
    // count stays at 1.
    rooster.zetHuidigeRij(99);
    EXPECT_EQ(rooster.huidigeRij(), -1);
    EXPECT_EQ(gekozen.count(), 1);
}

TEST_F(RoosterTest, WatGekozenIsBlijftGekozenWaarHetOokStaat)
{
    std::vector<int> ids(100'000);
    std::iota(ids.begin(), ids.end(), 1);
    const auto plaatsVan = [&](int id) { return std::find(ids.begin(), ids.end(), id); };
    // Row r shows ids[r - 1], and a row past the end has key 0, which stands for no entry. The
    // lookup reads ids at the moment of the call, so it can be ahead of the number of rows that
    // the list was told.
    rooster.onSleutel = [&](int rij) { return std::size_t(rij) <= ids.size() ? ids[std::size_t(rij - 1)] : 0; };
    rooster.ververs(ids.size());
    EXPECT_EQ(rooster.gekozen().id, 1);
    rooster.zetHuidigeRij(50'000);
    rooster.grab(); // the user sees it
    const QRect plek = rooster.celRechthoek(0, 50'000);

    ids.insert(ids.begin(), 200'000); // nobody has told the list yet
    // Entry 50'000 has moved down one row. The list finds it by its key, even before ververs tells
    // it of the new length.
    EXPECT_EQ(rooster.huidigeRij(), 50'001);
    rooster.ververs(ids.size());
    EXPECT_EQ(rooster.selectie(), std::pair(50'001, 50'001));
    EXPECT_EQ(rooster.celRechthoek(0, 50'001), plek); // a click that is on its way hits the same entry
    // The chosen entry trades places with the first one, so it must be found far from its old row:
    // in row 1.
    std::swap(*plaatsVan(50'000), ids.front());
    rooster.vernieuw();
    EXPECT_EQ(rooster.selectie(), std::pair(1, 1));
    rooster.zetBovensteRij(70'000);
    rooster.grab();
    const QRect muis = rooster.celRechthoek(0, 70'005);
    QTest::mouseMove(rooster.viewport(), muis.center());
    // The entry at index 60'000 goes to 79'999 and those between move up one. What was in row
    // 70'005 under the mouse is now in row 70'004, and the list scrolls along to keep it under the
    // mouse, as the chosen row 1 is out of sight.
    std::rotate(ids.begin() + 60'000, ids.begin() + 60'001, ids.begin() + 80'000); // another list of the same length
    rooster.vernieuw();
    EXPECT_EQ(rooster.celRechthoek(0, 70'004), muis);
    // The first entry is the chosen one. Once it is gone nothing is chosen, and the entry that
    // takes its row doesn't inherit the choice.
    ids.erase(ids.begin());
    EXPECT_TRUE(rooster.gekozen().isLeeg());
    rooster.ververs(ids.size());
    EXPECT_EQ(rooster.selectie(), std::pair(-1, -1));
    EXPECT_EQ(rooster.huidigeRij(), -1);

    rooster.zetMeerkeuze(true);
    rooster.zetHuidigeRij(10);
    QTest::keyClick(&rooster, Qt::Key_Down, Qt::ShiftModifier);
    QTest::keyClick(&rooster, Qt::Key_Down, Qt::ShiftModifier);
    const int eerste = ids[9], derde = ids[11];
    // Rows 10, 11 and 12 were marked. The middle one goes and a new entry comes in front, so the
    // first mark moves to row 11 and the third ends in row 12. The unchanged length can't tell the
    // list that anything happened.
    ids.erase(ids.begin() + 10);
    ids.insert(ids.begin(), 300'000);
    rooster.vernieuw(); // as many rows as before
    EXPECT_EQ(rooster.gekozenRijen(), QList({11, 12}));
    EXPECT_EQ((std::pair{ids[10], ids[11]}), (std::pair{eerste, derde}));
}

TEST_F(RoosterTest, EenKlikGaatOverWatDeGebruikerZag)
{
    std::vector<int> ids = {1, 2, 3, 4};
    rooster.onSleutel = [&](int rij) { return std::size_t(rij) <= ids.size() ? ids[std::size_t(rij - 1)] : 0; };
    rooster.ververs(ids.size());
    rooster.grab();
    const QPoint opDrie = rooster.celRechthoek(0, 3).center();
    ids.insert(ids.begin(), 5); // the click itself ends an edit, and the list is too short to scroll
    rooster.ververs(ids.size());
    QSignalSpy geklikt(&rooster, &Rooster::geklikt);
    // Nothing was drawn since the insertion, so the point still shows entry 3 to the user. The
    // click must choose that entry, and the signal gives its present row, 4.
    QTest::mouseClick(rooster.viewport(), Qt::LeftButton, {}, opDrie);
    EXPECT_EQ(rooster.gekozen().id, 3);
    ASSERT_EQ(geklikt.count(), 1);
    EXPECT_EQ(geklikt[0][1].toInt(), 4);
}

TEST_F(RoosterTest, DeLaatsteBlijftGekozenAlsErStilletjesEenBijKomt)
{
    std::vector<int> ids = {1, 2, 3};
    rooster.onSleutel = [&](int rij) { return std::size_t(rij) <= ids.size() ? ids[std::size_t(rij - 1)] : 0; };
    rooster.ververs(ids.size());
    rooster.grab();
    const QPoint opDrie = rooster.celRechthoek(0, 3).center();
    rooster.kies(3);
    ids.insert(ids.begin(), 4); // a command comes before the list is refreshed
    // Entry 3 is now in row 4, while the list knows of rows 0 to 3 only. The search has to look
    // past the old end, and by the end of the test the list counts 5 rows by itself.
    EXPECT_EQ(rooster.gekozen().id, 3);
    QTest::mouseClick(rooster.viewport(), Qt::LeftButton, {}, opDrie);
    EXPECT_EQ(rooster.gekozen().id, 3);
    EXPECT_EQ(rooster.aantalRijen(), 5);
}

TEST_F(RoosterTest, AlsDeGekozeneWegIsKiestDeFocusGeenAndere)
{
    std::vector<int> ids = {1, 2, 3};
    rooster.onSleutel = [&](int rij) { return std::size_t(rij) <= ids.size() ? ids[std::size_t(rij - 1)] : 0; };
    rooster.ververs(ids.size());
    rooster.kies(3);
    ids.pop_back();
    rooster.ververs(ids.size());
    // Getting the focus back may not choose a row in place of the one that has gone, or a command
    // would be about an entry that nobody picked.
    QFocusEvent terug(QEvent::FocusIn, Qt::ActiveWindowFocusReason);
    QCoreApplication::sendEvent(&rooster, &terug);
    EXPECT_TRUE(rooster.gekozen().isLeeg());
}

TEST_F(RoosterTest, WatMetLettersGekozenWordtIsDoorDeGebruikerGekozen)
{
    rooster.zetAantalRijen(6);
    // onZoek turns the typed letters into a row, or -1 when nothing fits.
    rooster.onZoek = [](const QString& begin) { return begin == u"b" ? 4 : -1; };
    QSignalSpy gekozen(&rooster, &Rooster::rijGekozen);
    QTest::keyClicks(&rooster, QStringLiteral("b"));
    ASSERT_EQ(gekozen.count(), 1); // what is shown beside the list follows
    EXPECT_EQ(gekozen[0][0].toInt(), 4);
}

TEST_F(RoosterTest, KopierenUitEenLegeLijstVraagtGeenTekst)
{
    // With just the heading there is no current row. A copy that went ahead regardless would ask
    // for the text of row -1, and the callback would fail the test.
    rooster.zetAantalRijen(1);
    rooster.onTekst = [](int kolom, int rij) {
        EXPECT_TRUE(kolom >= 0 && rij >= 0);
        return QString();
    };
    QTest::keyClick(&rooster, Qt::Key_C, Qt::ControlModifier);
}

TEST_F(RoosterTest, ToetsenGaanDoorDeRijen)
{
    rooster.zetAantalRijen(200001);
    // Twice 350 makes 700 in a window of 400, so 300 is within the reach of the horizontal scroll
    // bar.
    rooster.zetKolombreedte(0, 350);
    rooster.zetKolombreedte(1, 350);
    rooster.zetHuidigeRij(100);
    rooster.horizontalScrollBar()->setValue(300);
    // The steps build on each other: from 100 down to 101, to the last row, up one, and back to
    // the first row under the heading.
    for (const auto& [toets, rij] : {std::pair{Qt::Key_Down, 101}, std::pair{Qt::Key_End, 200000},
                                     std::pair{Qt::Key_Up, 199999}, std::pair{Qt::Key_Home, 1}}) {
        QTest::keyClick(&rooster, toets);
        EXPECT_EQ(rooster.huidigeRij(), rij);
        EXPECT_TRUE(rooster.viewport()->rect().intersects(rooster.celRechthoek(1, rij)));
        EXPECT_EQ(rooster.horizontalScrollBar()->value(), 300); // the user goes on reading the same column
    }
}

// Ctrl takes marks away and walks past the marked rows; a command is never about a row that isn't marked.
TEST_F(RoosterTest, OpdrachtenGaanOverGemarkeerdeRijen)
{
    rooster.onSleutel = [](int rij) { return rij <= 10 ? rij : 0; };
    rooster.zetAantalRijen(11);
    QSignalSpy weg(&rooster, &Rooster::verwijderToets);
    const auto klik = [&](int rij, Qt::KeyboardModifiers met) {
        QTest::mouseClick(rooster.viewport(), Qt::LeftButton, met, rooster.celRechthoek(0, rij).center());
    };
    klik(4, {});
    klik(4, Qt::ControlModifier);
    EXPECT_EQ(rooster.gekozenRijen(), QList{4}); // one row at a time: it stays marked
    // The taller window leaves room under the last row. A click there hits no row and must leave
    // the mark alone.
    rooster.resize(400, 500);
    QTest::mouseClick(rooster.viewport(), Qt::LeftButton, {}, QPoint(20, rooster.viewport()->height() - 5));
    EXPECT_EQ(rooster.gekozenRijen(), QList{4});
    QTest::keyClick(&rooster, Qt::Key_Space, Qt::ControlModifier);
    EXPECT_EQ(rooster.gekozenRijen(), QList{4});

    rooster.zetMeerkeuze(true);
    klik(6, Qt::ControlModifier);
    EXPECT_EQ(rooster.huidigeRij(), 6);
    // Taking the mark from row 6 makes the other marked row, 4, the current one. Ctrl with Down
    // then finds no further marked row and stays there. Without marks there is no current row, and
    // Delete sends nothing.
    klik(6, Qt::ControlModifier);
    EXPECT_EQ(rooster.huidigeRij(), 4);
    QTest::keyClick(&rooster, Qt::Key_Down, Qt::ControlModifier);
    EXPECT_EQ(rooster.huidigeRij(), 4);
    klik(4, Qt::ControlModifier);
    EXPECT_EQ(rooster.huidigeRij(), -1);
    QTest::keyClick(&rooster, Qt::Key_Delete);
    EXPECT_EQ(weg.count(), 0);
}

// Who hears of a choice may put the rows in another order, in the middle of the click.
TEST_F(RoosterTest, DeGekozeneBlijftGemarkeerdAlsDeKlikDeRijenVerzet)
{
    QList<int> ids = {1, 2, 3};
    rooster.onSleutel = [&](int rij) { return ids.value(rij - 1); };
    rooster.zetAantalRijen(4);
    // A second signal would reverse the rows again and bring entry 1 back to row 1, so the refresh
    // inside the handler mustn't send one.
    QObject::connect(&rooster, &Rooster::rijGekozen, [&] {
        std::reverse(ids.begin(), ids.end());
        rooster.vernieuw();
    });
    QTest::mouseClick(rooster.viewport(), Qt::LeftButton, {}, rooster.celRechthoek(0, 1).center());
    EXPECT_EQ(rooster.gekozen().id, 1);
    EXPECT_EQ(rooster.huidigeRij(), 3);
    EXPECT_EQ(rooster.gekozenRijen(), QList{3});
}

TEST_F(RoosterTest, SchermlezerKrijgtKaleTekst)
{
    rooster.zetAantalRijen(200001);
    QAccessibleInterface* lijst = QAccessible::queryAccessibleInterface(&rooster);
    ASSERT_TRUE(lijst && lijst->tableInterface());
    // The screen reader counts entries from zero and without the heading: 200001 rows make 200000,
    // and its row 149999 is row 150000 of the list.
    EXPECT_EQ(lijst->tableInterface()->rowCount(), 200000);
    EXPECT_EQ(lijst->tableInterface()->columnDescription(1).toStdString(), "Jaar");
    EXPECT_EQ(lijst->tableInterface()->cellAt(149999, 0)->text(QAccessible::Name).toStdString(), "Persoon 150000");
}

TEST_F(RoosterTest, AnkerInCelGeeftZijnAdres)
{
    rooster.zetAantalRijen(5);
    rooster.viewport()->setCursor(Qt::WhatsThisCursor); // a list may say what the mouse can do there
    // From plain text to a link and back: the hand has to give way to the cursor that the list had
    // set itself, not to the standard arrow.
    for (const auto& [kolom, vorm] :
         {std::pair{0, Qt::WhatsThisCursor}, std::pair{1, Qt::PointingHandCursor}, std::pair{0, Qt::WhatsThisCursor}}) {
        // Sent straight to the list: QTest::mouseMove moves the real cursor, which reaches only an exposed window.
        const QPoint plek = rooster.celRechthoek(kolom, 2).topLeft() + QPoint(10, 12);
        QMouseEvent beweging(QEvent::MouseMove, plek, rooster.viewport()->mapToGlobal(plek), Qt::NoButton, Qt::NoButton,
                             Qt::NoModifier);
        QCoreApplication::sendEvent(rooster.viewport(), &beweging);
        EXPECT_EQ(rooster.viewport()->cursor().shape(), vorm) << kolom;
    }
    QSignalSpy anker(&rooster, &Rooster::ankerGeklikt);
    const QPoint punt = rooster.celRechthoek(1, 2).topLeft() + QPoint(10, 12);
    QMouseEvent druk(QEvent::MouseButtonPress, punt, rooster.viewport()->mapToGlobal(punt), Qt::LeftButton,
                     Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(rooster.viewport(), &druk);
    ASSERT_EQ(anker.count(), 1);
    EXPECT_EQ(anker[0][2].toString().toStdString(), "12");
}

TEST_F(RoosterTest, RijhoogteVolgtTekstTotEenGrens)
{
    // Row 0 gets no words, row 2 gets 16 and row 7 gets 196, which is cut off at the limit of 100
    // pixels.
    rooster.onTekst = [](int, int rij) { return QStringLiteral("woord ").repeated(rij * rij * 4); };
    rooster.zetAantalRijen(9);
    rooster.zetRijhoogteNaarTekst(100);
    EXPECT_GT(rooster.rowHeight(2), rooster.rowHeight(0));
    EXPECT_EQ(rooster.rowHeight(7), 100);

    // The rest of a longer text comes into sight with a scroll bar in its cell.
    rooster.onTekst = [](int kolom, int rij) {
        return rij == 0 || kolom
                   ? QStringLiteral("Kop")
                   : QStringLiteral("woord<br />").repeated(20) + QStringLiteral("<a href=\"12\">eind</a>");
    };
    rooster.zetAantalRijen(2);
    const QRect cel = rooster.celRechthoek(0, 1);
    // The point lies three pixels left of the top right corner and three below it, where the
    // cell's scroll bar should be.
    auto* const balk = qobject_cast<QScrollBar*>(rooster.viewport()->childAt(cel.topRight() - QPoint(3, -3)));
    ASSERT_TRUE(balk);
    const QSignalSpy anker(&rooster, &Rooster::ankerGeklikt);
    const QPoint laatsteRegel = cel.bottomLeft() + QPoint(10, -8);
    // The same point is clicked twice. The link is in the last line, so it can be hit only after
    // the bar has been moved to its end.
    QTest::mouseClick(rooster.viewport(), Qt::LeftButton, {}, laatsteRegel);
    EXPECT_EQ(anker.count(), 0);
    balk->setValue(balk->maximum());
    QTest::mouseClick(rooster.viewport(), Qt::LeftButton, {}, laatsteRegel);
    EXPECT_EQ(anker.count(), 1);
    rooster.onTekst = [](int, int) { return QStringLiteral("kort"); };
    rooster.vernieuw();
    EXPECT_TRUE(rooster.viewport()->findChildren<QScrollBar*>().isEmpty());
}

TEST_F(RoosterTest, WatGekozenIsBlijftInZichtAlsDeLijstKleinerWordt)
{
    rooster.zetAantalRijen(11);
    rooster.zetHuidigeRij(10);
    rooster.resize(400, 120);
    EXPECT_TRUE(rooster.viewport()->rect().contains(rooster.celRechthoek(0, 10)));
    rooster.zetBovensteRij(1); // the user looks elsewhere
    // The chosen row was already out of sight, so this change of size may not scroll back to it.
    rooster.resize(400, 100);
    EXPECT_EQ(rooster.bovensteRij(), 1);
}

TEST_F(RoosterTest, AlleenDeTekstInBlinkKnippert)
{
    rooster.clearFocus(); // the mark of the focus is no part of the text
    rooster.setFocusPolicy(Qt::NoFocus);
    QString cel = QStringLiteral("Jan <BLINK>?<BLINK> 1850");
    rooster.onTekst = [&](int, int) { return cel; };
    rooster.zetAantalRijen(2);
    const auto beeld = [&] { return rooster.viewport()->grab().toImage(); };
    const QImage aan = beeld();
    // Three changes in a row show that the text goes, comes back in exactly the same picture and
    // goes again.
    ASSERT_TRUE(wachtTot([&] { return beeld() != aan; }));
    ASSERT_TRUE(wachtTot([&] { return beeld() == aan; }));
    ASSERT_TRUE(wachtTot([&] { return beeld() != aan; }));

    // Blinking text is out now, and what follows the second tag must still be drawn.
    cel = QStringLiteral("Jan <BLINK><BLINK> 1850");
    const QImage zonderVraagteken = beeld();
    // The text is asked for at every drawing, so a new value of cel is enough. An empty blinking
    // stretch must take the same room as an empty bold one.
    cel = QStringLiteral("Jan <b></b> 1850");
    EXPECT_EQ(beeld(), zonderVraagteken);
}
