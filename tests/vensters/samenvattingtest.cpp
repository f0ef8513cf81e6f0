/*
 * Drives the person summary through a real main window with a family of three generations in a
 * test tree. There are two kinds of summary: the floating one in the global FrmSamenvatting, and
 * the separate ones that stay, which apart() finds among the main window's children. The tests
 * read their text, point the mouse at rows with or without Ctrl, and check position, size and the
 * privacy filter. Held keys are set in testwereld().ingedrukt, which has to happen before the
 * mouse is moved.
 */
#include "hulp/persoonvenster.h"
#include "persons/sFrmSamenvatting.h"
#include "platform/vensters/rooster.h"

namespace
{
// The main window with a family, and a mouse over it.
struct Samenvatting : Persoonvenster {
    Samenvatting()
    {
        start(maakBoom([this](Testboom& boom) {
            jan = boom.persoon(u"Jan Willem"_s, u"Berg"_s, 1, 1850);
            anna = boom.persoon(u"Anna"_s, u"Bakker"_s, 0, 1853);
            hendrik = boom.persoon(u"Hendrik"_s, u"Berg"_s, 1, 1818);
            pieter = boom.persoon(u"Pieter"_s, u"Berg"_s, 1, 1876);
            // schrijfPersoon wants both the old and the new state, so the record is changed in a
            // copy. Texts first go into their own table, and the record gets what voegTekstToe
            // returns.
            const ClsPersoon oud = boom->geefPersoon(jan);
            ClsPersoon nieuw = oud;
            nieuw.roepnaamSet(boom->voornamen.voegTekstToe(u"Jan"_s, true));
            nieuw.geboorteplaatsSet(boom->plaatsen.voegTekstToe(u"Ede"_s, true));
            nieuw.overledenSet(1);
            // Day, month, year. Born on 01-01-1850 he had his birthday that year, so the summary
            // must say 1922 - 1850 = 72.
            nieuw.overlijdensdatumSet(ClsDatum(3, 11, 1922).waarde());
            nieuw.overlijdensplaatsSet(boom->plaatsen.voegTekstToe(u"Utrecht"_s, true));
            // Twenty repeats are too long to be shown whole, and the angle brackets would vanish
            // if the note were taken for markup.
            nieuw.notitieSet(boom->notities.voegTekstToe(u"Landbouwer op de hoeve <Nieuw Erf>. "_s.repeated(20), true));
            boom->schrijfPersoon(oud, nieuw, true);
            boom->voegKoppelingToe({jan, anna, ktPartner, 1});
            ClsRelatieRecord relatie(1);
            relatie.persoon1 = jan;
            relatie.persoon2 = anna;
            relatie.typeSet(rvHuwelijk);
            relatie.burgerlijkDatum = ClsDatum(3, 6, 1875).waarde();
            boom->schrijfRelatie(relatie, true);
            // The parent comes first and the child second: Hendrik has to appear under Jan's
            // parents, Pieter under his children.
            boom->voegKoppelingToe({hendrik, jan, ktKind, 0});
            boom->voegKoppelingToe({jan, pieter, ktKind, 1});
            boom->voegKoppelingToe({anna, pieter, ktKind, 1});
        }));
        // Needs the main window as its parent, so it can only be made after start().
        FrmSamenvatting = new TFrmSamenvatting(venster.get(), false);
        venster->gaNaarPersoon(jan);
    }
    QList<TFrmSamenvatting*> apart() const // the windows that stay
    {
        // The floating window is a child of the main window too, so it is taken out of the list.
        QList<TFrmSamenvatting*> uit = venster->findChildren<TFrmSamenvatting*>();
        uit.removeOne(FrmSamenvatting.data());
        return uit;
    }
    static QString tekst(const QWidget* samenvatting)
    {
        return samenvatting->findChild<QTextBrowser*>()->toPlainText();
    }
    std::uint32_t jan, anna, hendrik, pieter;
};

TEST_F(Samenvatting, TellsWhoSomebodyIs)
{
    venster->actie("ActVensterSamenvatting")->trigger();
    ASSERT_EQ(apart().size(), 1);
    TFrmSamenvatting* samenvatting = apart()[0];
    EXPECT_EQ(samenvatting->windowTitle(), u"Jan Willem Berg"_s);
    const QString text = tekst(samenvatting);
    // Each search starts just after the former hit, so the order is tested as well. That is why
    // the loose "Jan" must be the call name after "72 jaar" and can't be the start of "Jan
    // Willem".
    qsizetype vorige = -1;
    for (const char* deel :
         {"Jan Willem Berg", "72 jaar", "Jan", "01-01-1850 Ede", "03-11-1922 Utrecht", "Ouders", "Hendrik Berg",
          "Huwelijk 03-06-1875", "Anna Bakker", "Kinderen (1)", "Pieter Berg", "Landbouwer op de hoeve <Nieuw Erf>."}) {
        const auto plaats = text.indexOf(QString::fromUtf8(deel), vorige + 1);
        EXPECT_GT(plaats, vorige) << deel << " in " << text.toStdString();
        vorige = plaats;
    }
    EXPECT_TRUE(text.endsWith(u"..."_s)); // of a long note only the first lines

    // It follows a correction, and goes with its person or with the tree.
    const ClsPersoon oud = Database->geefPersoon(jan);
    ClsPersoon nieuw = oud;
    nieuw.voornaamSet(Database->voornamen.voegTekstToe(u"Johan"_s, true));
    Database->schrijfPersoon(oud, nieuw, true);
    venster->vensterVernieuwen();
    EXPECT_TRUE(tekst(samenvatting).contains(u"Johan Berg"_s));
    FrmVensters->CloseAll();
    // A window that is deleted through deleteLater stays among the children until that event is
    // handled, so it is handled here before counting.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_TRUE(apart().isEmpty());
}

TEST_F(Samenvatting, CtrlShowsThePersonUnderTheMouse)
{
    // Half-typed text in the field with the focus: the summaries below may neither take the focus
    // nor touch or store this text, which is checked further on.
    auto* naam = venster->findChild<QLineEdit*>(u"_SURN"_s);
    naam->setFocus();
    naam->selectAll();
    QTest::keyClicks(naam, u"half get"_s);
    const auto wijs = [&](const char* rooster) { // at the person in its first row
        auto* lijst = venster->findChild<Rooster*>(QLatin1String(rooster));
        const QPoint doel = lijst->viewport()->mapToGlobal(lijst->celRechthoek(0, 0).topLeft() + QPoint(20, 5));
        QCursor::setPos(doel + QPoint(QCursor::pos() == doel ? 1 : 0, 0)); // a mouse that stands still tells nothing
    };
    // A hidden window counts as person 0, so one number tells both whether something shows and
    // who. toont returns as soon as the right person is there; blijftWeg must sit out its 400 ms
    // to prove that nobody comes.
    const auto zwevend = [] { return FrmSamenvatting->isVisible() ? FrmSamenvatting->persoonId() : 0; };
    const auto toont = [&](std::uint32_t wie) { return QTest::qWaitFor([&] { return zwevend() == wie; }, 2000); };
    const auto blijftWeg = [&] { return !QTest::qWaitFor([&] { return zwevend() != 0; }, 400); };
    wijs("GrdPartner");
    EXPECT_TRUE(blijftWeg());
    testwereld().ingedrukt = Qt::ControlModifier;
    wijs("GrdPartner");
    EXPECT_TRUE(toont(anna));
    wijs("GrdKind");
    EXPECT_TRUE(toont(pieter));

    // A shortcut is not a question.
    QTest::keyClick(naam, Qt::Key_C, Qt::ControlModifier);
    // Ctrl+C must also have taken away Pieter, who was still showing, as blijftWeg fails at once
    // on a visible window. While the same Ctrl stays down nothing returns; the move without a key
    // lets the release be noticed, and the next press asks anew.
    wijs("GrdOuder");
    EXPECT_TRUE(blijftWeg());
    testwereld().ingedrukt = {};
    wijs("GrdOuder");
    EXPECT_TRUE(blijftWeg());
    testwereld().ingedrukt = Qt::ControlModifier;
    wijs("GrdOuder");
    EXPECT_TRUE(toont(hendrik));

    // All this time the user was typing.
    EXPECT_EQ(naam->text(), u"half get"_s);
    EXPECT_EQ(QApplication::focusWidget(), naam);
    EXPECT_EQ(Database->naamVanPersoon(Database->geefPersoon(jan)), u"Jan Willem Berg"_s);

    // A click keeps it; so does Shift, once for each time that Ctrl is held.
    QTest::mouseClick(FrmSamenvatting, Qt::LeftButton, Qt::ControlModifier);
    EXPECT_EQ(zwevend(), 0u);
    ASSERT_EQ(apart().size(), 1);
    EXPECT_EQ(apart()[0]->persoonId(), hendrik);
    testwereld().ingedrukt = Qt::ControlModifier | Qt::ShiftModifier;
    wijs("GrdKind");
    EXPECT_TRUE(QTest::qWaitFor([&] { return apart().size() == 2; }, 2000));
    EXPECT_EQ(apart().back()->persoonId(), pieter);
    // Still the same hold of Ctrl and Shift, which has already given its window: the count has to
    // stay at two.
    wijs("GrdPartner");
    EXPECT_TRUE(blijftWeg());
    testwereld().ingedrukt = {};
    wijs("GrdPartner");
    EXPECT_TRUE(blijftWeg());
    EXPECT_EQ(apart().size(), 2);
}

TEST_F(Samenvatting, StaysOnTheScreenAtEveryLetterSize)
{
    const QRect scherm = QGuiApplication::primaryScreen()->availableGeometry();
    const int gewoon = PreferencesMain.FontSize;
    for (const int grootte : {8, 12, 15}) {
        // The size is applied before the window is made, so that it is built and measured with
        // this font.
        PreferencesMain.FontSize = grootte;
        NsStyle::pasUiterlijkToe();
        TFrmSamenvatting samenvatting(venster.get(), false);
        samenvatting.vulSamenvatting(0, 0, hendrik); // less to tell: its size is not that of the next
        QCoreApplication::processEvents();
        for (const QPoint hoek : {scherm.topLeft(), scherm.topRight(), scherm.bottomLeft(), scherm.bottomRight()}) {
            // The corner is where the mouse would be, and naastMuis the distance kept from it. In
            // the bottom right corner that point lies off the screen, so the window has to move
            // back without ending up under the mouse.
            samenvatting.vulSamenvatting(hoek.x() + TFrmSamenvatting::naastMuis, hoek.y() + TFrmSamenvatting::naastMuis,
                                         jan);
            const QRect plaats(samenvatting.pos(), samenvatting.size());
            EXPECT_TRUE(scherm.contains(plaats));
            EXPECT_FALSE(plaats.contains(hoek)); // nor under the mouse
        }
        QCoreApplication::processEvents();
        auto* text = samenvatting.findChild<QTextBrowser*>();
        // A maximum of 0 means there is nothing to scroll: the whole text fits.
        EXPECT_EQ(text->verticalScrollBar()->maximum(), 0) << grootte;
        EXPECT_EQ(text->horizontalScrollBar()->maximum(), 0) << grootte;
        if (const QString map = qEnvironmentVariable("KWISTEL_BEELDEN"); !map.isEmpty())
            samenvatting.grab().save(map + u"/samenvatting%1.png"_s.arg(grootte));
        samenvatting.hide();
    }
    // The font size is shared by the whole program, so it is put back and applied again.
    PreferencesMain.FontSize = gewoon;
    NsStyle::pasUiterlijkToe();
}

TEST_F(Samenvatting, RespectsThePrivacyFilter)
{
    const ClsPersoon oud = Database->geefPersoon(anna);
    ClsPersoon nieuw = oud;
    nieuw.uitsluitenVanPublicatieSet(1);
    Database->schrijfPersoon(oud, nieuw, true);
    PreferencesPrivacy.Active = true;
    {
        // Holds until the end of this block, and the checks have to stay inside it. Anna herself
        // gets no window; Jan does get one, but without the name of his wife.
        const Privacystatus::Wacht filter(pfsToepassen);
        FrmSamenvatting->vulSamenvatting(100, 100, anna);
        EXPECT_FALSE(FrmSamenvatting->isVisible());
        FrmSamenvatting->vulSamenvatting(100, 100, jan);
        EXPECT_FALSE(tekst(FrmSamenvatting).contains(u"Anna"_s)) << tekst(FrmSamenvatting).toStdString();
    }
    PreferencesPrivacy.Active = false;
}
} // namespace
