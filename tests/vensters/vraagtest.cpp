/*
 * Runs the question and message functions against a real dialog instead of the scripted one. Such
 * a call blocks until the box closes, so a test first plans with zodra or druk what must happen in
 * the box, then asks, and then checks the answer that comes back. Remembered answers go through
 * the settings file, which the tests read directly to see what was stored. The last test goes the
 * other way: it opens an input box and leaves its message to the script.
 */
#include "hulp/testomgeving.h"
#include "platform/clsThread.h"
#include "platform/tIniFile.h"
#include "services/vensters/nsStyle.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/sDlgVraag.h"
#include <QTest>
#include <QtWidgets>
#include <thread>

namespace
{
// Uses the real box, and lets a test look at it and press its buttons.
struct VraagTest : testing::Test {
    // The box is a member, so it exists before this body runs and is destroyed only after the
    // destructor body has put the script back.
    VraagTest() { zetMeldingen(&doos); }
    ~VraagTest() override { zetMeldingen(&meldingscript()); }

    template <typename T> T* vind(const char* naam) { return doos.findChild<T*>(QString::fromLatin1(naam)); }
    QPushButton* knop(const char* naam) { return vind<QPushButton>(naam); }
    // Call this before the question, since the question blocks. While the box is hidden the timer
    // plans itself again every 5 ms; once it is visible the action runs from the box's own event
    // loop. The lambda keeps a copy of the action, but what the action itself captures by
    // reference must live until the question returns.
    void zodra(const std::function<void()>& actie) // the box is there
    {
        QTimer::singleShot(doos.isVisible() ? 0 : 5, &doos, [=, this] {
            if (!doos.isVisible())
                return zodra(actie);
            ++getoond;
            actie();
        });
    }
    void druk(const char* naam)
    {
        zodra([=, this] { knop(naam)->click(); });
    }
    // The key is the number of the question, and -1 means that nothing was stored for it. Reading
    // the file itself shows that the answer really reached the disk.
    static int bewaard(int nummer)
    {
        return TIniFile(testmap() + QStringLiteral("programma/Kwistel.ini"))
            .ReadInteger(QStringLiteral("DefaultAnswer"), QString::number(nummer), -1);
    }
    void sluitMet(int toets)
    {
        QKeyEvent esc(QEvent::KeyPress, toets, Qt::NoModifier);
        QCoreApplication::sendEvent(&doos, &esc);
    }

    TDlgVraag doos;
    int getoond = 0;
    const QString tekst = QStringLiteral("Veiligheidskopie maken?");
};
} // namespace

TEST_F(VraagTest, ARememberedAnswerIsGivenWithoutTheBox)
{
    zodra([&] {
        EXPECT_EQ(vind<QCheckBox>("chkRememberAnswer")->text(), QStringLiteral("Onthoud het antwoord"));
        EXPECT_EQ(vind<QPlainTextEdit>("memContent")->toPlainText(), tekst);
        vind<QCheckBox>("chkRememberAnswer")->click();
        knop("butNo")->click();
    });
    EXPECT_EQ(stelVraagOnthoud(Onthoudvraag::veiligheidskopie, tekst), Antwoord::nee);
    EXPECT_EQ(bewaard(2), 7);
    EXPECT_EQ(stelVraagOnthoud(Onthoudvraag::veiligheidskopie, tekst), Antwoord::nee);
    // Only the first question showed the box. The second was answered from the stored 7, which
    // stands for No.
    EXPECT_EQ(getoond, 1);
    EXPECT_EQ(stelVraagOnthoud(Onthoudvraag::veiligheidskopie, tekst, Antwoord::ja), Antwoord::ja)
        << "a preset goes before a remembered answer";

    // The box is cleared for the next question that has one.
    zodra([&] {
        EXPECT_FALSE(vind<QCheckBox>("chkRememberAnswer")->isChecked());
        knop("butYes")->click();
    });
    EXPECT_EQ(stelVraagOnthoud(Onthoudvraag::tussenvoegselsConverteren, tekst), Antwoord::ja);
    // The check box was left alone this time, so the Yes counts once and is not stored.
    EXPECT_EQ(bewaard(8), -1);
}

// Delete and Enter take nothing away.
TEST_F(VraagTest, NoComesFirstWhereSomethingIsTakenAway)
{
    for (const auto vraag :
         {Onthoudvraag::feitVerwijderen, Onthoudvraag::bestandOntkoppelen, Onthoudvraag::afsluiten}) {
        // Closing the program takes nothing away, so there No is not the default button.
        const bool neemtWeg = vraag != Onthoudvraag::afsluiten;
        zodra([&] {
            EXPECT_EQ(knop("butNo")->isDefault(), neemtWeg);
            knop("butNo")->click();
        });
        EXPECT_EQ(stelVraagOnthoudVast(vraag, omAltijdJa, tekst), Antwoord::nee);
    }
}

TEST_F(VraagTest, AnAlwaysAnswerComesFromItsOwnButton)
{
    // For each mode: which buttons stay enabled once the check box is ticked, the button to press,
    // and the answer expected. Mode 2 leaves only No, modes 1 and 6 leave only Yes, and mode 0
    // leaves both.
    const struct {
        int modus;
        bool ja, nee;
        const char* kies;
        Antwoord uitkomst;
    } gevallen[] = {{0, true, true, "butYes", Antwoord::ja},
                    {1, true, false, "butYes", Antwoord::ja},
                    {2, false, true, "butNo", Antwoord::nee},
                    {6, true, false, "butYes", Antwoord::ja}};
    for (const auto& geval : gevallen) {
        // Each mode gets a question number of its own, 100 to 106, so that no case finds the
        // answer stored by another.
        const int nummer = 100 + geval.modus;
        zodra([&] {
            vind<QCheckBox>("chkRememberAnswer")->click();
            EXPECT_EQ(knop("butYes")->isEnabled(), geval.ja) << geval.modus;
            EXPECT_EQ(knop("butNo")->isEnabled(), geval.nee) << geval.modus;
            knop(geval.kies)->click();
        });
        EXPECT_EQ(stelVraagOnthoudVast(Onthoudvraag(nummer), geval.modus, tekst), geval.uitkomst);
        // A mode other than 0 is stored as itself, so question 102 holds 2. Mode 0 stores the
        // button pressed, here 6 for Yes.
        EXPECT_EQ(bewaard(nummer), geval.modus ? geval.modus : 6);
        // Nothing is planned to press a button here, so this call returns only if the stored
        // answer is used.
        EXPECT_EQ(stelVraagOnthoudVast(Onthoudvraag(nummer), geval.modus, tekst), geval.uitkomst);
    }
    // Closing the box is No, and "always Yes" is not remembered by it.
    zodra([&] {
        vind<QCheckBox>("chkRememberAnswer")->click();
        sluitMet(Qt::Key_Escape);
    });
    EXPECT_EQ(stelVraagOnthoudVast(Onthoudvraag::feitVerwijderen, omNietWeerVragen, tekst), Antwoord::nee);
    EXPECT_EQ(bewaard(3), -1);
}

// The user looks at the paper, and finds the box when his record is done.
TEST_F(VraagTest, ATextThatIsTypedOnIsNoAnswer)
{
    int antwoorden = 0;
    QObject::connect(knop("butYes"), &QPushButton::clicked, &doos, [&] { ++antwoorden; });
    for (const Qt::Key einde : {Qt::Key_Tab, Qt::Key_Right, Qt::Key_Return}) {
        zodra([&] {
            // Both texts contain spaces, and a space normally presses the button that has the
            // focus. Neither these nor the key that ends the text may count as a click.
            for (const char* veld : {"Den Haag", "12 mei 1920"}) {
                QTest::keyClicks(knop("butYes"), QString::fromLatin1(veld));
                QTest::keyClick(knop("butYes"), einde);
            }
            EXPECT_EQ(antwoorden, 0);
            // After the text has ended, a single key does count. In the Return round the same key
            // first closes the text and then gives the answer.
            QTest::keyClick(knop("butYes"), einde == Qt::Key_Return ? Qt::Key_Return : Qt::Key_Space);
        });
        EXPECT_EQ(stelVraag(tekst), Antwoord::ja);
        // Reads the count and sets it back to 0 for the next closing key.
        EXPECT_EQ(std::exchange(antwoorden, 0), 1);
    }
}

// A scroll bar would hide the question, and by making the text narrower keep itself.
TEST_F(VraagTest, TheWholeTextIsInSight)
{
    NsStyle::pasUiterlijkToe();
    // Each step makes the file name one letter longer, so the place where the line breaks is
    // passed somewhere on the way.
    for (int lengte = 20; lengte < 60; ++lengte) {
        TDlgVraag eerste; // a box that was shown before knows its width
        QTimer kijk;
        QObject::connect(&kijk, &QTimer::timeout, [&] {
            if (!eerste.isVisible())
                return;
            EXPECT_FALSE(eerste.findChild<QPlainTextEdit*>()->verticalScrollBar()->isVisible()) << lengte;
            eerste.reject();
        });
        // The timer must run before toon, which blocks until the check above has rejected the box.
        kijk.start(5);
        IMeldingen::Vraag vraag;
        vraag.text = QStringLiteral("Bestand %1 is aangepast.\r\n\r\nWijzigingen opslaan?").arg(QString(lengte, u'i'));
        eerste.toon(vraag);
    }
}

TEST_F(VraagTest, ClosingIsNoUnlessCancelIsOffered)
{
    zodra([&] {
        EXPECT_FALSE(knop("butAnnuleer")->isVisible());
        doos.close();
    });
    EXPECT_EQ(stelVraag(tekst), Antwoord::nee);
    zodra([&] { sluitMet(Qt::Key_Escape); });
    EXPECT_EQ(stelVraag(tekst), Antwoord::nee);
    zodra([&] {
        EXPECT_TRUE(knop("butAnnuleer")->isVisible());
        EXPECT_FALSE(vind<QCheckBox>("chkRememberAnswer")->isVisible());
        sluitMet(Qt::Key_Escape);
    });
    EXPECT_EQ(stelVraag(tekst, true), Antwoord::annuleer);
    zodra([&] {
        // vraagJaNee starts on No, so a Return pressed without looking gives false.
        EXPECT_EQ(doos.focusWidget(), knop("butNo"));
        sluitMet(Qt::Key_Return);
    });
    EXPECT_FALSE(vraagJaNee(tekst));
    druk("butYes");
    EXPECT_TRUE(vraagJaNee(tekst));
}

// The tree may be gone by then, so neither Yes nor No holds, and no change is thrown away.
TEST_F(VraagTest, TheEndOfTheProgramIsNoAnswer)
{
    QList<Antwoord> antwoorden;
    QTimer::singleShot(0, &doos, [&] {
        // In the first round No is clicked and the program ends at once, and the answer must still
        // be annuleer. The second round plans no click, so it has to return without anyone closing
        // a box.
        for (int i = 0; i < 2; ++i) { // open at that moment, and asked after it
            if (i == 0)
                zodra([&] {
                    knop("butNo")->click();
                    QCoreApplication::exit();
                });
            antwoorden << stelVraag(tekst);
        }
    });
    QCoreApplication::exec();
    EXPECT_EQ(antwoorden, QList<Antwoord>({Antwoord::annuleer, Antwoord::annuleer}));
    EXPECT_FALSE(QApplication::activeModalWidget());
}

TEST_F(VraagTest, MessagesHaveOneButtonAndMayComeFromAnywhere)
{
    const auto bekijk = [&](const char* beeld) {
        EXPECT_TRUE(vind<QLabel>(beeld)->isVisible());
        EXPECT_FALSE(knop("butYes")->isVisible() || knop("butAnnuleer")->isVisible());
        EXPECT_EQ(knop("butNo")->text(), QStringLiteral("OK"));
        // The place is stored when the box closes, and the message from the worker must appear
        // there again.
        doos.move(120, 90);
        knop("butNo")->click();
    };
    zodra([&] { bekijk("imgInfo"); });
    toonInformatie(QStringLiteral("Klaar."));
    EXPECT_EQ(NsProgrammaSettings::QuestionDialog.ScreenLeft, 120);

    // From a worker, while the main thread goes on.
    zodra([&] {
        EXPECT_EQ(doos.pos(), QPoint(120, 90));
        bekijk("imgError");
    });
    std::atomic<bool> klaar = false;
    std::thread werker([&] {
        toonFout(QStringLiteral("Kan bestand niet lezen."));
        klaar = true;
    });
    // The box belongs to this thread, so it has to keep handling events while the worker waits for
    // its message to be closed. Joining before klaar is set would leave both waiting for each
    // other.
    while (!klaar)
        QCoreApplication::processEvents(QEventLoop::AllEvents, 20);
    werker.join();

    // A message over a message.
    zodra([&] {
        // Planned before the second message blocks. That message gets a box of its own, and the
        // first must still show Eerste after it has closed.
        QTimer::singleShot(0, qApp, [] {
            auto* tweede = qobject_cast<TDlgVraag*>(QApplication::activeModalWidget());
            EXPECT_EQ(tweede->findChild<QPlainTextEdit*>()->toPlainText(), QStringLiteral("Tweede"));
            tweede->close();
        });
        toonFout(QStringLiteral("Tweede"));
        EXPECT_EQ(vind<QPlainTextEdit>("memContent")->toPlainText(), QStringLiteral("Eerste"));
        knop("butNo")->click();
    });
    toonFout(QStringLiteral("Eerste"));

    // No click is planned, so the call must return without showing a box. The flag is global and
    // has to be put back for the other tests.
    stilleModus = true;
    toonFout(QStringLiteral("Niemand ziet dit."));
    stilleModus = false;
}

TEST_F(VraagTest, AnUnreadableSettingsFileAsksAgain)
{
    QDir(testmap()).mkpath(QStringLiteral("programma/Kwistel.ini")); // a folder in its place
    druk("butYes");
    EXPECT_EQ(stelVraagOnthoud(Onthoudvraag::veiligheidskopie, tekst), Antwoord::ja);
}

TEST_F(VraagTest, AnInputIsNeverEmpty)
{
    zetMeldingen(&meldingscript());
    // The first OK comes with an empty field, which gives this message and leaves the input box
    // open.
    meldingscript().verwacht(QStringLiteral("Geen antwoord ingevoerd"));
    TDlgVraagInvoer invoer(nullptr, true, QStringLiteral("Regel:"), QStringLiteral("Sjablooncode"));
    auto* veld = invoer.findChild<QLineEdit*>();
    auto* ok = invoer.findChild<QPushButton*>(QStringLiteral("butOK"));
    QTimer::singleShot(0, &invoer, [&] {
        ok->click();
        QTimer::singleShot(20, &invoer, [&] {
            EXPECT_TRUE(invoer.isVisible());
            // For these keys the key code is also the character code, so it can serve as the typed
            // text. The A is refused, which leaves 12.
            for (const int toets : {Qt::Key_A, Qt::Key_1, Qt::Key_2}) {
                QKeyEvent druk(QEvent::KeyPress, toets, Qt::NoModifier, QString(QChar(toets)));
                QCoreApplication::sendEvent(veld, &druk);
            }
            ok->click();
        });
    });
    EXPECT_EQ(invoer.ShowModal(), 1);
    EXPECT_EQ(invoer.antwoord(), QStringLiteral("12"));
}
