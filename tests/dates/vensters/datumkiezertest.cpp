/*
 * Drives the date picker as a user would and checks what it returns and writes. The fixture queues
 * an action, opens the dialog modally and lets the action run inside that loop; the action must
 * close the dialog, or ShowModal does not return. The tests then compare the result and the shared
 * date.
 */
#include "dates/sDlgDatumKiezer.h"
#include "hulp/testomgeving.h"
#include <QtWidgets>

namespace
{
struct Datumkiezer : testing::Test {
    // Shows the picker, carries the action out and gives its result; `datum` has what it wrote.
    int toonEnDoe(const std::function<void()>& actie)
    {
        kiezer = new TDlgDatumKiezer(nullptr, &datum);
        kalender = kiezer->findChild<QCalendarWidget*>(QStringLiteral("Calender"));
        veld = kiezer->findChild<QDateEdit*>(QStringLiteral("DateTimePicker"));
        // Queued before the dialog opens, because ShowModal blocks until it is closed.
        QTimer::singleShot(0, kiezer, actie);
        const int resultaat = kiezer->ShowModal();
        // Deletion by deleteLater waits for the event loop, so it is forced here for the QPointer
        // to become null.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        EXPECT_FALSE(kiezer) << "the picker frees itself";
        return resultaat;
    }
    void enter(QWidget* control)
    {
        QKeyEvent druk(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
        QCoreApplication::sendEvent(control, &druk);
    }

    QDate datum;
    QPointer<TDlgDatumKiezer> kiezer;
    QCalendarWidget* kalender = nullptr;
    QDateEdit* veld = nullptr;
};
} // namespace

TEST_F(Datumkiezer, KalenderEnVeldVolgenElkaar)
{
    QCursor::setPos(0, 0);
    const int resultaat = toonEnDoe([&] {
        EXPECT_EQ(kalender->selectedDate(), QDate(2026, 6, 15));
        EXPECT_EQ(veld->date(), QDate(2026, 6, 15));
        veld->setDate(QDate(1999, 12, 31));
        EXPECT_EQ(kalender->selectedDate(), QDate(1999, 12, 31));
        kalender->setSelectedDate(QDate(2000, 1, 1));
        EXPECT_EQ(veld->date(), QDate(2000, 1, 1));
        enter(veld);
    });
    EXPECT_EQ(resultaat, ClsVensterbasis::mrOk);
    EXPECT_EQ(datum, QDate(2000, 1, 1));
}

TEST_F(Datumkiezer, AlleenEenDagKiezenSluitMetOk)
{
    QCursor::setPos(0, 0);
    EXPECT_EQ(toonEnDoe([&] { Q_EMIT kalender->activated(kalender->selectedDate()); }), ClsVensterbasis::mrOk);
    EXPECT_EQ(toonEnDoe([&] {
                  QCursor::setPos(kalender->mapToGlobal(QPoint(60, 10))); // the title
                  enter(kalender);
                  // Enter on the title must leave the dialog open; this late close then yields
                  // mrAnnuleer instead of mrOk.
                  QTimer::singleShot(20, kiezer, [&] { kiezer->close(); });
              }),
              ClsVensterbasis::mrAnnuleer);
    EXPECT_EQ(datum, QDate(2026, 6, 15));
}
