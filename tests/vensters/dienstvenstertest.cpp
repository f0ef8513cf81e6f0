/*
 * Exercises the small windows that serve the rest of the program: log, hint, progress and about
 * box, and the helper that finds the mouse. They are driven through the calls that the program
 * uses, and then their text, size or visibility is read back. Some depend on shared globals, which
 * a test sets and puts back itself.
 */
#include "app/vensters/sDlgInformatie.h"
#include "hulp/testomgeving.h"
#include "services/logboek.h"
#include "services/nsKwistel.h"
#include "services/sFrmHint.h"
#include "services/sFrmLog.h"
#include "services/sFrmVoortgangsbalk.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsInstellingen.h"
#include <QtWidgets>

TEST(Dienstvensters, TheLogWindowFollowsTheLog)
{
    TFrmLog venster;
    auto* memo = venster.findChild<QPlainTextEdit*>(QStringLiteral("MemoLog"));
    venster.toon();
    // Written while the flag is still off, so it may not appear in the window.
    Logboek::schrijfLogregel(QStringLiteral("niet uitgebreid"));
    uitgebreidLoggen = true;
    Logboek::schrijfLogregel(QStringLiteral("een\ntwee"));
    Logboek::schrijfLogregel(QStringLiteral("drie"));
    uitgebreidLoggen = false;
    EXPECT_EQ(memo->toPlainText(), QStringLiteral("een\ntwee\ndrie"));
    venster.findChild<QAction*>(QStringLiteral("MitSelecteren"))->trigger();
    venster.findChild<QAction*>(QStringLiteral("MitVerwijderen"))->trigger();
    EXPECT_EQ(memo->toPlainText(), QString());
}

TEST(Dienstvensters, AHintIsAsLargeAsItsText)
{
    TFrmHint hint;
    bool idle = false;
    for (const auto& [letter, hoogte] : {std::pair(10, 48), std::pair(12, 57)}) {
        PreferencesMain.FontSize = letter;
        hint.toonHint(
            40, 50, [&] { idle = true; }, QStringLiteral("een\ntwee\ndrie"));
        EXPECT_EQ(hint.height(), hoogte);
        EXPECT_EQ(hint.pos(), QPoint(40, 50));
        hint.hide();
    }
    // The settings are shared by the whole process, so a fixed size is left behind.
    PreferencesMain.FontSize = 12;
}

TEST(Dienstvensters, OnlyTheWorkEndsTheProgressWindow)
{
    TFrmVoortgangsbalk balk;
    EXPECT_EQ(voortgangsvenster, &balk);
    voortgangsvenster->zetMaximum(0); // nothing to do is not "busy"
    voortgangsvenster->toon(QStringLiteral("Familie"));
    voortgangsvenster->stap();
    EXPECT_FALSE(balk.isVisible()) << "short work does not flash a window";
    // The window does not appear by itself after the delay: no events run here, and it is the next
    // stap() that shows it.
    QThread::msleep(260);
    voortgangsvenster->stap();
    // Two steps after a maximum of 0 give 1, not 2.
    EXPECT_EQ(voortgangsvenster->positie(), 1);
    EXPECT_FALSE(balk.close());
    EXPECT_TRUE(balk.isVisible());
    voortgangsvenster->verberg();
    EXPECT_FALSE(balk.isVisible());
}

TEST(Dienstvensters, TheAboutBoxListsEachProjectOnceAndFreesItself)
{
    QSet<QString> volgordes;
    // The order of the names differs from box to box. Thirty boxes make it very unlikely that
    // chance gives the same order throughout.
    for (int i = 0; i < 30; ++i) {
        QPointer<TDlgInformatie> over = new TDlgInformatie;
        QTimer::singleShot(0, over, [&] {
            QStringList namen = over->findChild<QPlainTextEdit*>(QStringLiteral("Memo"))->toPlainText().split(u'\n');
            volgordes << namen.join(u'|');
            namen.removeDuplicates();
            // Five lines with one name twice would leave 4.
            EXPECT_EQ(namen.size(), 5);
            EXPECT_TRUE(
                over->findChild<QLabel*>(QStringLiteral("lblCopyright"))->text().endsWith(QStringLiteral("2026")));
            over->findChild<QPushButton*>(QStringLiteral("ButOK"))->click();
        });
        EXPECT_EQ(over->ShowModal(), 1);
        ASSERT_TRUE(over) << "the caller may still read it";
        // Deletion was only posted. No event loop is running here to carry it out, so it is done
        // by hand.
        QCoreApplication::sendPostedEvents(over, QEvent::DeferredDelete);
        EXPECT_TRUE(over.isNull());
    }
    EXPECT_GT(volgordes.size(), 1);
}

// A layout that asks for itself again keeps the processor busy without a trace on the screen.
TEST(Dienstvensters, AnOpenWindowRests)
{
    struct Teller : QObject {
        int aantal = 0;
        bool eventFilter(QObject*, QEvent* gebeurtenis) override
        {
            // The comparison counts as 0 or 1; returning false lets the event go on to its
            // receiver.
            aantal += gebeurtenis->type() == QEvent::LayoutRequest;
            return false;
        }
    } teller;
    TDlgInformatie over;
    over.show();
    // Showing a window rightly asks for layout, so that is dealt with before counting starts.
    for (int i = 0; i < 10; ++i)
        QCoreApplication::processEvents();
    qApp->installEventFilter(&teller);
    for (int i = 0; i < 10; ++i)
        QCoreApplication::processEvents();
    EXPECT_EQ(teller.aantal, 0);
}

TEST(Dienstvensters, TheMouseIsSeenWhereItIs)
{
    QWidget venster;
    venster.setGeometry(100, 100, 50, 50);
    EXPECT_FALSE(cursorpositieInVenster(&venster));
    venster.show();
    QCursor::setPos(venster.mapToGlobal(QPoint(10, 20)));
    EXPECT_EQ(cursorpositieInVenster(&venster), QPoint(10, 20));
    // The height is 50, so the rows run from 0 to 49 and 50 is just outside.
    QCursor::setPos(venster.mapToGlobal(QPoint(10, 50)));
    EXPECT_FALSE(cursorpositieInVenster(&venster));
}
