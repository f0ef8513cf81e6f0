/*
 * Puts a small dialog through the ways a user can answer, close or leave it, and checks the number
 * that its modal loop returns and the order in which its handlers ran. Proefvenster writes its
 * handler calls to a log, verloop, and the tests compare that log with the expected sequence.
 * Actions are queued before the modal loop starts, so that they run inside it. The later tests
 * cover scaling with the font size, the read-only look and the help. The font size and the
 * read-only mode are globals shared by the tests, so the fixture puts them back afterwards.
 */
#include "hulp/testomgeving.h"
#include "services/nsKwistel.h"
#include "services/vensters/clsKwistelHelp.h"
#include "services/vensters/clsVensterbasis.h"
#include "services/vensters/lopendWerk.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QtTest>
#include <QtWidgets>

namespace
{
// A dialog as the program has them: a field, a box, Ja, Nee and Annuleer.
class Proefvenster : public ClsVensterbasis
{
public:
    explicit Proefvenster(Rand rand = Rand::dialoog, QWidget* eigenaar = nullptr) : ClsVensterbasis(eigenaar, rand)
    {
        // The size is set before werkAf, since a test expects a dialog of 300 by 200 to come out
        // larger at font size 12.
        resize(300, 200);
        auto* indeling = new QVBoxLayout(this);
        for (QWidget* control : std::initializer_list<QWidget*>{veld, vak, label, ja, nee, annuleer})
            indeling->addWidget(control);
        ja->setProperty("modalResult", mrJa);
        ja->setDefault(true);
        nee->setProperty("modalResult", mrNee);
        annuleer->setProperty("modalResult", mrAnnuleer);
        werkAf();
    }
    // Carries an action out once the window waits for the user.
    int toonEnDoe(const std::function<void()>& actie)
    {
        // A zero timer fires once an event loop runs, here the one inside ShowModal. Calling the
        // action directly would act on a window that is not shown yet.
        QTimer::singleShot(0, this, actie);
        return ShowModal();
    }
    // The key is delivered at once and straight to the control, so the result does not depend on
    // which window the desktop made active. Without a control the window itself gets it.
    void toets(int toets, QWidget* control = nullptr)
    {
        QKeyEvent druk(QEvent::KeyPress, toets, Qt::NoModifier);
        QCoreApplication::sendEvent(control ? control : this, &druk);
    }

    void FormShow() override { verloop << "toon"; }
    void FormHide() override { verloop << "weg"; }
    void FormClose(Sluitactie& actie) override
    {
        verloop << "sluit";
        actie = sluitactie;
    }
    void FormKeyDown(QKeyEvent* gebeurtenis) override
    {
        // Of the keys logged here F9 alone is accepted, so that both outcomes occur.
        if (gebeurtenis->key() == Qt::Key_F9)
            gebeurtenis->accept();
        // Counts from F1, so F2 gives "toets 2". Keys outside the F row give some other number,
        // and tests that send those leave these entries out of the comparison.
        verloop << QStringLiteral("toets %1").arg(gebeurtenis->key() - Qt::Key_F1 + 1);
    }

    // The controls exist before the constructor body runs, which puts them in the layout. The
    // window is their parent and deletes them.
    QLineEdit* veld = new QLineEdit(this);
    QCheckBox* vak = new QCheckBox(QStringLiteral("Vak"), this);
    QLabel* label = new QLabel(QStringLiteral("Label"), this);
    QPushButton *ja = new QPushButton(QStringLiteral("Ja"), this), *nee = new QPushButton(QStringLiteral("Nee"), this),
                *annuleer = new QPushButton(QStringLiteral("Annuleer"), this);
    Sluitactie sluitactie = Sluitactie::verberg;
    QStringList verloop;
};

struct Vensterbasis : testing::Test {
    // Runs after a failed ASSERT too, so a changed global does not leak into the next test.
    ~Vensterbasis() override
    {
        PreferencesMain.FontSize = 12;
        alleenLezenModus = false;
    }
};
} // namespace

// One window is shown again and again, so a result left over from an earlier round would show up
// as a wrong number in the next.
TEST_F(Vensterbasis, ModalResultsComeFromButtonsKeysAndTheCloseBox)
{
    Proefvenster v;
    EXPECT_EQ(v.toonEnDoe([&] { v.ja->click(); }), 6);
    EXPECT_EQ(v.verloop, QStringList({"toon", "sluit", "weg"}));
    EXPECT_EQ(v.toonEnDoe([&] { v.nee->click(); }), 7);
    EXPECT_EQ(v.toonEnDoe([&] { v.toets(Qt::Key_Return, v.veld); }), 6);
    EXPECT_EQ(v.toonEnDoe([&] {
        // With the focus on Nee, Enter belongs to that button and not to the default one: 7
        // instead of 6.
        v.nee->setFocus();
        v.toets(Qt::Key_Return, v.nee);
    }),
              7);
    EXPECT_EQ(v.toonEnDoe([&] { v.toets(Qt::Key_Escape, v.veld); }), 2);
    EXPECT_EQ(v.toonEnDoe([&] { v.close(); }), 2);
    // The Escape arrives when Ja has already given its result. The first answer must stand, with
    // Annuleer visible and with it hidden.
    const auto escapeNaJa = [&] {
        v.ja->click();
        v.toets(Qt::Key_Escape, v.veld);
    };
    EXPECT_EQ(v.toonEnDoe(escapeNaJa), 6);
    v.annuleer->hide();
    EXPECT_EQ(v.toonEnDoe(escapeNaJa), 6);
    EXPECT_EQ(v.toonEnDoe([&] { v.toets(Qt::Key_Escape); }), 2);
    EXPECT_EQ(v.toonEnDoe([&] { v.hide(); }), 2);
}

// On some desktops a group box takes the key for itself.
TEST_F(Vensterbasis, EnterInAGroupIsForTheWindow)
{
    // Reports each key press as handled, so Qt does not pass it on to the parent. Enter in the
    // field must still reach the default button.
    struct Groep : QGroupBox {
        using QGroupBox::QGroupBox;
        bool event(QEvent* gebeurtenis) override
        {
            return gebeurtenis->type() == QEvent::KeyPress || QGroupBox::event(gebeurtenis);
        }
    };
    Proefvenster v;
    auto* groep = new Groep(&v);
    v.layout()->addWidget(groep);
    auto* veld = new QLineEdit(groep);
    EXPECT_EQ(v.toonEnDoe([&] {
        v.toets(Qt::Key_Return, veld);
        // Without a result the loop would wait forever. Clicking Nee ends it with 7, so the test
        // fails instead of hanging.
        if (v.modaalResultaat() == ClsVensterbasis::mrGeen)
            v.nee->click();
    }),
              6);
}

// What the user does to another window in the instant after OK could take the tree away from whoever asked.
TEST_F(Vensterbasis, ADialogHoldsTheOtherWindowsUntilNothingIsHandledAnyMore)
{
    struct Antwoord : Proefvenster {
        void FormHide() override
        {
            // The level at the moment of hiding must equal the level outside ShowModal, which
            // means that the modal loop has ended before the window disappears.
            lusBijVerbergen = thread()->loopLevel();
            zetModaalResultaat(mrAnnuleer); // as an Escape that comes too late
        }
        // No loop level is negative, so the comparison also fails if FormHide is not called.
        int lusBijVerbergen = -1;
    } venster;
    EXPECT_EQ(venster.toonEnDoe([&] { venster.ja->click(); }), 6);
    EXPECT_EQ(venster.lusBijVerbergen, QThread::currentThread()->loopLevel());
    EXPECT_FALSE(QApplication::activeModalWidget());
}

TEST_F(Vensterbasis, AMenuClosesBeforeItsWindow)
{
    Proefvenster venster(ClsVensterbasis::Rand::sizeable);
    venster.show();
    // Imitates the close box: the event is marked as coming from the window system. The return
    // value tells whether the window agreed to close.
    const auto sluitkruis = [&] {
        QCloseEvent sluit;
        QSpontaneKeyEvent::setSpontaneous(&sluit);
        QCoreApplication::instance()->notify(&venster, &sluit); // sendEvent would make it the program's own
        return sluit.isAccepted();
    };
    QMenu menu(&venster);
    menu.addAction(QStringLiteral("Keuze"));
    // Starts as true, so the check below also fails when the timer has not run.
    bool ging = true;
    QTimer::singleShot(0, &venster, [&] { ging = sluitkruis(); });
    EXPECT_FALSE(menu.exec());
    EXPECT_FALSE(ging);
    EXPECT_TRUE(sluitkruis());
    venster.hide();
}

TEST_F(Vensterbasis, ADialogCanBeAnsweredWhileItsOwnerRests)
{
    QWidget eigenaar;
    Proefvenster venster(ClsVensterbasis::Rand::dialoog, &eigenaar);
    // The owner is disabled after the dialog was made. Its buttons must work all the same, and
    // showing it may not enable the owner in passing.
    eigenaar.setEnabled(false);
    venster.toonEnDoe([&] {
        EXPECT_TRUE(venster.ja->isEnabled());
        venster.reject();
    });
    EXPECT_FALSE(eigenaar.isEnabled());
}

// The desktop needs a moment to make a window active, and the message does not wait for that.
TEST_F(Vensterbasis, AMessageLiesAboveTheWindowThatWasJustBroughtToTheFront)
{
    // The owner is declared first and so destroyed last. The other way round it would delete
    // windows that live on the stack.
    Proefvenster hoofdvenster, hulpvenster(ClsVensterbasis::Rand::sizeable, &hoofdvenster);
    Proefvenster bericht(ClsVensterbasis::Rand::dialoog, &hoofdvenster);
    hoofdvenster.show();
    for (int keer = 0; keer < 2; ++keer) { // also when it was open already
        hoofdvenster.activateWindow();
        QCoreApplication::processEvents();
        // No events are handled between this call and the message, so the desktop has had no
        // chance to make the window active.
        haalNaarVoren(&hulpvenster);
        const QWindow* onder = nullptr;
        bericht.toonEnDoe([&] {
            onder = bericht.windowHandle()->transientParent();
            bericht.ja->click();
        });
        EXPECT_EQ(onder, hulpvenster.windowHandle());
    }
    hulpvenster.hide();
    hoofdvenster.hide();
}

TEST_F(Vensterbasis, AHandlerAndTheCloseEventCanKeepTheWindowOpen)
{
    Proefvenster v;
    int geklikt = 0;
    // The first click takes its own result back, so the loop must go on. The second click, queued
    // from here, gives the 6.
    QObject::connect(v.ja, &QPushButton::clicked, &v, [&] {
        if (++geklikt == 1) { // as after an empty answer
            v.zetModaalResultaat(ClsVensterbasis::mrGeen);
            QTimer::singleShot(0, v.ja, &QPushButton::click);
        }
    });
    EXPECT_EQ(v.toonEnDoe([&] { v.ja->click(); }), 6);
    EXPECT_EQ(geklikt, 2);

    // A refused close must leave no result behind: the window is still there after 20 ms, and Nee
    // then returns 7 and not the 2 of the close box.
    v.sluitactie = ClsVensterbasis::Sluitactie::weiger;
    EXPECT_EQ(v.toonEnDoe([&] {
        v.close();
        QTimer::singleShot(20, &v, [&] {
            EXPECT_TRUE(v.isVisible());
            v.sluitactie = ClsVensterbasis::Sluitactie::verberg;
            v.nee->click();
        });
    }),
              7);
}

TEST_F(Vensterbasis, EveryWayOutStopsRunningWorkFirst)
{
    struct Werkvenster : Proefvenster, ILopendWerk {
        bool stopWerk() override
        {
            verloop << "stop";
            // Returns whether there was work and clears the flag in one go: true on the first
            // call, which keeps the window open, and false on the second, which lets it close.
            return std::exchange(bezig, false);
        }
        bool bezig = false;
    } v;
    const std::function<void()> uitwegen[] = {[&] { v.toets(Qt::Key_Escape, v.veld); }, [&] { v.close(); },
                                              [&] { v.reject(); }, [&] { v.annuleer->click(); }};
    for (const bool modaal : {true, false})
        for (const auto& uitweg : uitwegen) {
            // Functions cannot be compared, so the address in the array tells which one this is.
            // That needs the loop variable to be a reference.
            if (!modaal && &uitweg != &uitwegen[1])
                continue; // a tool window closes by its box only
            v.bezig = true;
            v.verloop.clear();
            // The first attempt stops the work. The second, 20 ms later, finds the window still
            // open and closes it.
            const auto tweemaal = [&] {
                uitweg();
                QTimer::singleShot(20, &v, [&] {
                    EXPECT_TRUE(v.isVisible());
                    uitweg();
                });
            };
            if (modaal) {
                EXPECT_EQ(v.toonEnDoe(tweemaal), 2);
            } else {
                v.show();
                tweemaal();
                // Without a modal loop the test must wait itself, longer than the 20 ms of the
                // second attempt.
                QTest::qWait(50);
            }
            v.verloop.removeIf([](const QString& regel) { return regel.startsWith("toets"); });
            EXPECT_EQ(v.verloop, QStringList({"toon", "stop", "stop", "sluit", "weg"})) << modaal;
        }
}

// What the window is busy with may have asked it, and waits for the answer.
TEST_F(Vensterbasis, AWindowDoesNotCloseBelowAQuestion)
{
    Proefvenster v, vraag;
    // The question comes after the result, in the moment before the window decides.
    const auto vlakervoor =
        QObject::connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::aboutToBlock, &v, [&] {
            if (v.modaalResultaat() && vraag.verloop.isEmpty()) {
                // Marks the question as asked before it is queued. The signal comes again each
                // time a loop goes idle, also in the question's own loop, and would otherwise ask
                // it repeatedly.
                vraag.verloop << "gesteld";
                QMetaObject::invokeMethod(
                    &v,
                    [&] {
                        // Holds a nested loop for 50 ms while the window below already has its
                        // result. "antwoord" must come before "sluit" in the log.
                        vraag.toonEnDoe([&] { QTimer::singleShot(50, vraag.nee, &QPushButton::click); });
                        v.verloop << "antwoord";
                    },
                    Qt::QueuedConnection);
            }
        });
    EXPECT_EQ(v.toonEnDoe([&] { v.ja->click(); }), 6);
    QObject::disconnect(vlakervoor);
    EXPECT_EQ(v.verloop, QStringList({"toon", "antwoord", "sluit", "weg"}));
}

TEST_F(Vensterbasis, AToolWindowHidesOrGoesWhenItCloses)
{
    QPointer<Proefvenster> v = new Proefvenster(ClsVensterbasis::Rand::sizeable);
    v->show();
    v->toets(Qt::Key_F2, v->veld);
    v->toets(Qt::Key_F9, v->veld);
    v->sluitactie = ClsVensterbasis::Sluitactie::weiger;
    EXPECT_FALSE(v->close());
    EXPECT_TRUE(v->isVisible());
    v->sluitactie = ClsVensterbasis::Sluitactie::verberg;
    EXPECT_TRUE(v->close());
    // The refused close logs "sluit" without "weg"; the second one logs both.
    EXPECT_EQ(v->verloop, QStringList({"toon", "toets 2", "toets 9", "sluit", "sluit", "weg"}));
    v->show();
    v->sluitactie = ClsVensterbasis::Sluitactie::geefVrij;
    v->close();
    // Deferred deletion waits for an event loop and none is running here, so it is carried out by
    // hand.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_TRUE(v.isNull());
}

TEST_F(Vensterbasis, FixedWindowsGrowWithTheFontSize)
{
    PreferencesMain.FontSize = 12;
    // The design size belongs to font size 10: 300 * 12 / 10 = 360 and 200 * 12 / 10 = 240. A
    // sizeable window keeps its own size.
    EXPECT_EQ(Proefvenster().size(), QSize(360, 240));
    EXPECT_EQ(Proefvenster(ClsVensterbasis::Rand::sizeable).size(), QSize(300, 200));
    PreferencesMain.FontSize = 10;
    Proefvenster v;
    EXPECT_EQ(v.size(), QSize(300, 200));
    // A longer text, for instance in another language, is never cut off.
    v.show();
    v.label->setText(QString(200, QLatin1Char('m')));
    QCoreApplication::processEvents();
    EXPECT_GE(v.width(), v.label->sizeHint().width());
}

TEST_F(Vensterbasis, ControlsGrowOnceWithTheFontSize)
{
    PreferencesMain.FontSize = 12;
    QWidget frame;
    QLabel label(&frame);
    label.setGeometry(10, 21, 100, 13);
    NsStyle::schaalComponenten(&frame, 0);
    EXPECT_EQ(label.geometry(), QRect(10, 21, 100, 13));
    for (int i = 0; i < 2; ++i) { // by the frame itself and by its window
        NsStyle::schaalComponenten(&frame, 10);
        // Fractions go up: 21 * 1.2 = 25.2 becomes 26 and 13 * 1.2 = 15.6 becomes 16. A second
        // pass that scaled again would make the 12 on the left larger.
        EXPECT_EQ(label.geometry(), QRect(12, 26, 120, 16));
    }
    // The style replaces the size of 40 but must keep the bold.
    label.setFont(QFont(QStringLiteral("Courier"), 40, QFont::Bold));
    NsStyle::pasStijlToe(&frame);
    EXPECT_EQ(label.font().pointSizeF(), NsStyle::lettertype(12).pointSizeF());
    EXPECT_TRUE(label.font().bold());
}

TEST_F(Vensterbasis, TheReadOnlyLookComesAndGoes)
{
    QWidget eigenaar;
    Proefvenster v(ClsVensterbasis::Rand::dialoog, &eigenaar);
    // Leaving read-only mode may enable what that mode disabled, but not this label.
    v.label->setEnabled(false); // of its own accord
    alleenLezenModus = true;
    v.pasAlleenLezenAan(&v);
    EXPECT_TRUE(v.veld->isReadOnly());
    EXPECT_FALSE(v.vak->isEnabled());
    EXPECT_TRUE(v.ja->isEnabled());
    EXPECT_TRUE(Proefvenster(ClsVensterbasis::Rand::dialoog, &eigenaar).veld->isReadOnly());
    EXPECT_FALSE(Proefvenster().veld->isReadOnly()) << "no owner, no read-only look";
    alleenLezenModus = false;
    v.pasAlleenLezenAan(&v);
    EXPECT_FALSE(v.veld->isReadOnly());
    EXPECT_TRUE(v.vak->isEnabled());
    EXPECT_FALSE(v.label->isEnabled());
}

TEST_F(Vensterbasis, F1OpensTheTopicAroundTheControl)
{
    Proefvenster v;
    v.show();
    v.toets(Qt::Key_F1, v.veld);
    EXPECT_TRUE(ClsKwistelHelp::instantie().venster()) << "the program's own help";
    ClsKwistelHelp::sluit();

    // Opening for writing creates the file, and an empty one is enough to make F1 choose it over
    // the program's own help.
    QFile boek(testmap() + QStringLiteral("programma/Kwistel.chm"));
    ASSERT_TRUE(boek.open(QIODevice::WriteOnly));
    v.toets(Qt::Key_F1, v.veld);
    EXPECT_EQ(testwereld().geopend, QStringList(QUrl::fromLocalFile(boek.fileName()).toString()));
}

TEST_F(Vensterbasis, TheHelpWindowReturnsToItsPlace)
{
    auto& plaats = NsProgrammaSettings::Help;
    QFile pagina(testmap() + QStringLiteral("programma/kwistel.html"));
    ASSERT_TRUE(pagina.open(QIODevice::WriteOnly));
    // The paragraphs before the anchor put it far down the page; those after it leave room to
    // scroll it to the top.
    pagina.write("<h1>Kwistel</h1>" + QByteArray("<p>x</p>").repeated(200) + "<h2><a name=\"120\"></a>Personen</h2>" +
                 QByteArray("<p>x</p>").repeated(200));
    pagina.close();

    Proefvenster v;
    // The field has no topic of its own. The nearest parent that has one must win, so 120 of the
    // panel and not 7 of the window.
    v.setProperty("HelpContext", 7);
    QWidget paneel(&v);
    paneel.setProperty("HelpContext", 120);
    QLineEdit veld(&paneel);
    auto& help = ClsKwistelHelp::instantie();
    plaats.ScreenTop = -5; // left on a screen that is gone
    help.toonHelpVoorControl(&veld);
    auto* venster = qobject_cast<QTextBrowser*>(help.venster());
    ASSERT_TRUE(venster && venster->isVisible());
    EXPECT_EQ(venster->size(), QSize(640, 480));
    // Allows 0 to 19 from the left and 20 to 39 from the top.
    EXPECT_TRUE(QRect(0, 20, 20, 20).contains(venster->geometry().topLeft())) << "top left, below its title bar";
    EXPECT_GT(venster->verticalScrollBar()->value(), 500);
    // Without a control there is no topic, and the page goes back to its start.
    help.toonHelpVoorControl(nullptr);
    EXPECT_EQ(venster->verticalScrollBar()->value(), 0);

    venster->resize(500, 400);
    venster->move(60, 70);
    const QRect stond = venster->geometry();
    ClsKwistelHelp::sluit();
    // The instance is asked for anew after closing, and its window must take over the place and
    // size of the previous one.
    ClsKwistelHelp::instantie().toonHelp(0);
    const QWidget* nieuw = ClsKwistelHelp::instantie().venster();
    EXPECT_EQ(nieuw->geometry(), stond);
    ClsKwistelHelp::sluit();
}
