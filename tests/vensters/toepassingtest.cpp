/*
 * Checks what the application does around Qt's own event handling: exceptions that end as one
 * message, idle work, selections that survive a menu, Alt keys, the mouse wheel and work that
 * waits for a dialog. Tests feed events to real widgets and then look at those widgets, at
 * counters or at the list of messages in the fixture. The fixture sets a reporter before each test
 * and afterwards removes it together with the idle handler, since both live outside the fixture
 * and refer to things that end with the test.
 */
#include "platform/vensters/toepassing.h"
#include "hulp/testomgeving.h"
#include "platform/clsThread.h"
#include "platform/uitzondering.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include <QElapsedTimer>
#include <QTest>
#include <QTimer>
#include <QtWidgets>

namespace
{
// Keeps delivering events until the time is up. The clock is read between rounds, so a slow
// handler makes it last longer.
void draai(int ms)
{
    QElapsedTimer klok;
    klok.start();
    while (!klok.hasExpired(ms))
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 5);
}

class Toepassingtest : public ::testing::Test
{
protected:
    QStringList getoond;
    void SetUp() override
    {
        zetFoutmelder([this](const QString& text) { getoond << text; });
    }
    void TearDown() override
    {
        zetFoutmelder({});
        // The idle handler is registered under the address of the fixture. Tests that never set
        // one come through here as well.
        Toepassing::huidige()->wisIdle(this);
    }
};
} // namespace

TEST_F(Toepassingtest, ExceptionOfAHandlerIsShownAndTheProgramGoesOn)
{
    QPushButton gebonden, los;
    // The wrapper stops the exception before it leaves the signal, so click() returns normally.
    // The timer further down has no wrapper and depends on the application itself.
    QObject::connect(&gebonden, &QPushButton::clicked,
                     veilig("gebonden", [] { throw Exception(QStringLiteral("geen getal")); }));
    gebonden.click();
    // Not bound: the last net, on the way back to the event loop.
    QTimer::singleShot(0, &los, [] { throw std::runtime_error("los"); });
    draai(20);
    // A message that fails to be shown, or brings up others, stays one message.
    zetFoutmelder([this](const QString& text) {
        getoond << text;
        voerVeiligUit("binnen", [] { throw Exception(QStringLiteral("nog een")); });
        throw Exception(QStringLiteral("melder stuk"));
    });
    // Only "eerste" is added to the list: "nog een", raised while the reporter is busy, doesn't
    // enter it a second time, and the exception of the reporter itself ends here.
    voerVeiligUit("buiten", [] { throw Exception(QStringLiteral("eerste")); });
    EXPECT_EQ(getoond, QStringList({"geen getal", "los", "eerste"}));
}

TEST_F(Toepassingtest, AMessageNeverStandsInTheMiddleOfDrawing)
{
    struct Vlak : QWidget {
        void paintEvent(QPaintEvent*) override { throw Exception(QStringLiteral("schijf weg")); }
    } vlak;
    // grab() draws at once, so the exception is thrown in the middle of painting, where a message
    // box would start an event loop of its own.
    vlak.grab();
    Rooster lijst;
    lijst.zetVorm(1, 1);
    lijst.onTekst = [](int, int) -> QString { throw Exception(QStringLiteral("a < b")); };
    lijst.zetAantalRijen(2);
    lijst.grab();
    EXPECT_EQ(getoond, QStringList());
    // The message of the exception becomes the text of the cell, with < written as &lt;.
    EXPECT_EQ(lijst.tekstVan(0, 1), QStringLiteral("a &lt; b")) << "the user sees the reason in the cell";
}

TEST_F(Toepassingtest, IdleRunsAfterEventsAndDoesNotPoll)
{
    int beurten = 0;
    Toepassing* toepassing = Toepassing::huidige();
    toepassing->zetIdle(this, [&] { ++beurten; });
    draai(100); // what was still waiting
    beurten = 0;
    draai(200);
    EXPECT_EQ(beurten, 0); // nothing happened
    QObject iets;
    QTimer::singleShot(0, &iets, [] {});
    draai(100);
    // One event gives one idle turn, however many empty rounds the event loop makes in those 100
    // ms.
    EXPECT_EQ(beurten, 1);

    // A handler that always causes events must leave the processor alone.
    toepassing->zetIdle(this, [&] {
        ++beurten;
        QTimer::singleShot(0, &iets, [] {});
    });
    // The handler runs only after an event, so this one starts the chain; after that every turn
    // causes the next.
    QTimer::singleShot(0, &iets, [] {});
    beurten = 0;
    draai(500);
    EXPECT_GT(beurten, 1);
    // At most 14 turns in 500 ms is one in about 35 ms, so the turns are spaced and don't follow
    // each other at once.
    EXPECT_LT(beurten, 15);

    const int ander = 0;
    toepassing->wisIdle(&ander); // somebody else's
    beurten = 0;
    draai(100);
    EXPECT_GT(beurten, 0);
}

TEST_F(Toepassingtest, ASelectionOutlivesTheWayToTheMenu)
{
    QMainWindow venster;
    auto* midden = new QWidget;
    auto* indeling = new QVBoxLayout(midden);
    auto* keuze = new QComboBox;
    keuze->setEditable(true);
    auto *regel = new QLineEdit, *ander = new QLineEdit;
    auto* teller = new QSpinBox;
    // The order counts: further down Backtab goes from ander to regel, and Tab back again.
    for (QWidget* veld : std::initializer_list<QWidget*>{regel, ander, keuze, teller})
        indeling->addWidget(veld);
    venster.setCentralWidget(midden);
    QString gekopieerd;
    const QLineEdit* bron = nullptr;
    venster.menuBar()->addMenu(QStringLiteral("B&ewerken"))->addAction(QStringLiteral("&Kopiëren"), [&] {
        gekopieerd = bron->selectedText();
    });
    venster.show();
    venster.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&venster));
    // In the combo box and the spin box the outer widget gets the keys, while the selection is in
    // the line edit inside it.
    for (const auto& [veld, tekst] : {std::pair<QWidget*, QLineEdit*>{regel, regel},
                                      {keuze, keuze->lineEdit()},
                                      {teller, teller->findChild<QLineEdit*>()}}) {
        bron = tekst;
        tekst->setText(QStringLiteral("12"));
        veld->setFocus();
        tekst->selectAll();
        // Alt+E opens the menu and K chooses the copy action, which reads the selection only then.
        // It must have survived the loss of focus to the menu.
        QTest::keyClick(veld, Qt::Key_E, Qt::AltModifier);
        ASSERT_TRUE(QApplication::activePopupWidget());
        QTest::keyClick(QApplication::activePopupWidget(), Qt::Key_K);
        // The text is taken out at once, because every field holds the same "12" and a leftover
        // would let the next one pass.
        EXPECT_EQ(std::exchange(gekopieerd, {}), QStringLiteral("12")) << veld->metaObject()->className();
        EXPECT_TRUE(veld->hasFocus());
    }
    regel->selectAll();
    regel->setFocus();
    ander->setFocus();
    EXPECT_FALSE(regel->hasSelectedText()) << "another field has the word now";

    // A long name is read from its beginning.
    regel->setText(QString(200, u'x'));
    QTest::keyClick(ander, Qt::Key_Backtab);
    // selectAll() of Qt leaves the cursor at the end, where only the tail of a long text is in
    // sight. Here everything is selected with the cursor at 0.
    EXPECT_EQ(regel->selectionLength(), 200);
    EXPECT_EQ(regel->cursorPosition(), 0);
    // Puts the cursor at 200 without a selection, so that the 0 after Tab can only come from
    // leaving the field.
    regel->end(false);
    QTest::keyClick(regel, Qt::Key_Tab);
    EXPECT_EQ(regel->cursorPosition(), 0);

    // A message that sent the user back to his field has gone, and the window isn't the active one yet.
    struct : QObject {
        bool eventFilter(QObject*, QEvent* gebeurtenis) override { return gebeurtenis->type() == QEvent::FocusOut; }
    } wacht;
    // QLineEdit drops its selection itself when it loses the focus by Tab. The filter keeps that
    // out, so what is tested is the application's own handling.
    regel->installEventFilter(&wacht);
    regel->setFocus();
    regel->selectAll();
    QApplication::setActiveWindow(nullptr);
    QFocusEvent weg(QEvent::FocusOut, Qt::TabFocusReason);
    QCoreApplication::sendEvent(regel, &weg);
    EXPECT_TRUE(regel->hasSelectedText());
}

TEST_F(Toepassingtest, AltWithALetterNeverTypes)
{
    QWidget venster;
    auto* indeling = new QVBoxLayout(&venster);
    auto* regel = new QLineEdit(QStringLiteral("Vries"));
    auto* vak = new QPlainTextEdit(QStringLiteral("Vries"));
    indeling->addWidget(regel);
    indeling->addWidget(vak);
    venster.show();
    regel->selectAll();
    vak->selectAll();
    // Both texts are selected entirely, so a letter that got through would replace them. The plain
    // W afterwards does just that and leaves "w".
    for (QWidget* veld : std::initializer_list<QWidget*>{regel, vak})
        QTest::keyClick(veld, Qt::Key_W, Qt::AltModifier);
    EXPECT_EQ(regel->text(), QStringLiteral("Vries"));
    EXPECT_EQ(vak->toPlainText(), QStringLiteral("Vries"));
    QTest::keyClick(regel, Qt::Key_W);
    EXPECT_EQ(regel->text(), QStringLiteral("w"));
}

TEST_F(Toepassingtest, TheWheelTurnsOnlyTheChoiceThatTheUserIsIn)
{
    QScrollArea pagina;
    auto* inhoud = new QWidget;
    auto* indeling = new QVBoxLayout(inhoud);
    auto* keuze = new QComboBox;
    keuze->addItems({QStringLiteral("a"), QStringLiteral("b")});
    auto* teller = new QSpinBox;
    auto* regel = new QLineEdit;
    for (QWidget* deel : std::initializer_list<QWidget*>{regel, keuze, teller})
        indeling->addWidget(deel);
    teller->setValue(5);
    inhoud->setMinimumHeight(2000);
    pagina.setWidget(inhoud);
    pagina.resize(300, 200);
    pagina.show();
    pagina.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&pagina));
    // Turns one notch down. The event goes through notify() of the application, so that its
    // handling of the wheel takes part.
    const auto draaiAan = [](QWidget* control) {
        QWheelEvent wiel({5, 5}, control->mapToGlobal(QPointF(5, 5)), {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
        QSpontaneKeyEvent::setSpontaneous(&wiel); // else it stays with that control
        QCoreApplication::instance()->notify(control, &wiel);
    };
    regel->setFocus();
    draaiAan(keuze);
    // Over a spin box the mouse is on the line edit inside it, so the application has to look
    // further up for the control. A turn would have made the 5 a 4.
    draaiAan(teller->findChild<QLineEdit*>());
    EXPECT_EQ(keuze->currentIndex(), 0);
    EXPECT_EQ(teller->value(), 5);
    EXPECT_GT(pagina.verticalScrollBar()->value(), 0); // the page moves instead
    keuze->setFocus();
    draaiAan(keuze);
    EXPECT_EQ(keuze->currentIndex(), 1);
}

// A dialog is about what the user saw when he opened it.
TEST_F(Toepassingtest, WhatComesLateWaitsForTheDialogAndForgetsAClosedTree)
{
    QObject bij;
    int gedaan = 0;
    {
        QDialog dialoog;
        dialoog.setModal(true);
        dialoog.show();
        // While the modal dialog is open the work stays waiting, even though events are delivered
        // for 120 ms. It runs once the dialog is gone.
        Toepassing::zodraVrij(&bij, "test", [&] { ++gedaan; });
        draai(120);
        EXPECT_EQ(gedaan, 0);
    }
    EXPECT_TRUE(QTest::qWaitFor([&] { return gedaan == 1; }));
    Toepassing::zodraVrij(&bij, "test", [&] { ++gedaan; });
    Toepassing::vergeetWachtend();
    Toepassing::zodraVrij(&bij, "test", [&] { gedaan += 10; });
    // The forgotten work would have added 1. Only the 10 of the later request arrives, so 1
    // becomes 11 and not 12.
    EXPECT_TRUE(QTest::qWaitFor([&] { return gedaan == 11; }));
    // Nothing that was made for the waiting stays behind as a child of its owner.
    EXPECT_TRUE(bij.children().isEmpty() || QTest::qWaitFor([&] { return bij.children().isEmpty(); }));
}
