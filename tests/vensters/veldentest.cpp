/*
 * Drives the main window with keys, clicks, drops and menus, and checks that what was typed ends
 * up with the person it was typed for. Nearly every test builds a small family tree, opens the
 * window on it and leaves a field unfinished, so that the next action must store it first. That
 * storing can sort the list of persons or partners again in the middle of a click. Results are
 * read from the field, from huidigePersoon or from Database. Messages are announced to the script
 * before the input that causes them, and menus and dialogs that block are handled from a zero
 * timer set beforehand.
 */
#include "database/clsPersonenLijst.h"
#include "database/nsEigenschappen.h"
#include "database/records/clsRelatieRecord.h"
#include "hulp/persoonvenster.h"
#include "lists/personenkolommen.h"
#include "lists/sFrmPersonenlijst.h"
#include "platform/vensters/rooster.h"
#include <set>

// What is typed and pointed at in the main window, by a user who doesn't wait for anything.
namespace
{
struct Velden : Persoonvenster {
    // Takes the first person with exactly this first name, so the first names in one tree must
    // differ. Without a match the test fails and 0 comes back.
    std::uint32_t id(const QString& voornaam) const
    {
        for (const ClsPersoon* p : Database->personenlijst.allePersonen())
            if (Database->voornamen.leesTekst(p->voornaamGet()) == voornaam)
                return p->idGet();
        ADD_FAILURE() << voornaam.toStdString();
        return 0;
    }
    // Read from the database and not from the window, so it shows what was really stored.
    static QString achternaam(std::uint32_t id)
    {
        return Database->achternamen.leesTekst(Database->personenlijst.geefKopie(id).achternaamGet());
    }
    // Where in a list a text stands now.
    static QPoint plaats(Rooster* rooster, const QString& text)
    {
        // Fixed rows are headings and columns of width 0 are hidden, so neither is searched. A
        // part of the cell's text is enough. The point is in coordinates of the viewport, as the
        // clicks below need it.
        for (int rij = rooster->vasteRijen(); rij < rooster->aantalRijen(); ++rij)
            for (int kolom = 0; kolom < rooster->aantalKolommen(); ++kolom)
                if (rooster->kolombreedte(kolom) > 0 && rooster->tekstVan(kolom, rij).contains(text))
                    return rooster->celRechthoek(kolom, rij).center();
        ADD_FAILURE() << text.toStdString();
        return {};
    }
    static void klik(Rooster* rooster, const QPoint& plaats, Qt::MouseButton knop = Qt::LeftButton)
    {
        QTest::mouseClick(rooster->viewport(), knop, {}, plaats);
    }
    static void dubbelklik(Rooster* rooster, const QPoint& plaats)
    {
        // The first click may store a field and sort the list again. The second press comes at the
        // same point, as with a real mouse, even if another row is there by now.
        klik(rooster, plaats);
        QCoreApplication::processEvents();
        QTest::mouseDClick(rooster->viewport(), Qt::LeftButton, {}, plaats);
    }
};
} // namespace

TEST_F(Velden, AClickInThePersonListIsForWhoWasUnderTheMouse)
{
    start(maakBoom([](Testboom& boom) {
        for (const auto& [voornaam, achternaam] :
             {std::pair{u"Aad"_s, u"Aalders"_s}, std::pair{u"Ben"_s, u"Berg"_s}, std::pair{u"Cor"_s, u"Cohen"_s},
              std::pair{u"Dik"_s, u"Dijk"_s}, std::pair{u"Eef"_s, u"Evers"_s}})
            boom.persoon(voornaam, achternaam);
    }));
    auto* lijst = venster->findChild<Rooster*>(u"GrdPersonen"_s);
    venster->gaNaarPersoon(id(u"Aad"_s));
    typ(u"_SURN"_s, u"Zwart"_s, false);
    // The place is looked up before the click makes the window store Zwart. Cohen is in row 3
    // then; once Aalders has become Zwart and has gone to row 5, Cohen is in row 2 and Dijk in row
    // 3. The click still has to give Cor.
    klik(lijst, plaats(lijst, u"Cohen"_s));
    EXPECT_EQ(naam(), u"Cor Cohen"_s);
    EXPECT_EQ(achternaam(id(u"Aad"_s)), u"Zwart"_s);
    EXPECT_EQ(lijst->tekstVan(1, 5).contains(u"Zwart"_s), true);
    EXPECT_EQ(lijst->tekstVan(1, lijst->huidigeRij()).contains(u"Cohen"_s), true);

    typ(u"_SURN"_s, u"Ypma"_s, false);
    // Cohen becomes Ypma, so Dijk moves from row 3 to row 2 between the two clicks. The second one
    // lands where Evers is now and must not open Eef.
    dubbelklik(lijst, plaats(lijst, u"Dijk"_s));
    EXPECT_EQ(naam(), u"Dik Dijk"_s);
    EXPECT_EQ(achternaam(id(u"Cor"_s)), u"Ypma"_s);

    // Enter goes to a person too, and doesn't begin to change the date in the column that was clicked.
    klik(lijst, lijst->celRechthoek(Personenkolom::geboren, 1).center());
    QTest::keyClick(lijst, Qt::Key_Down);
    // Down goes from the clicked row 1 to row 2. The name there is read before Enter, to compare
    // it with the person who is shown afterwards.
    const QString tweedeInLijst = lijst->tekstVan(Personenkolom::voornaam, 2);
    QTest::keyClick(lijst, Qt::Key_Return);
    EXPECT_TRUE(tweedeInLijst.contains(tekst(u"_NAMEFIRS"_s)));
    venster->gaNaarPersoon(id(u"Dik"_s));

    // The list in a window of its own, which the click brings forward.
    venster->actie("ActVensterPersonenlijst")->trigger();
    auto* los = venster->findChild<TFrmPersonenlijst*>();
    auto* tweede = los->findChild<Rooster*>(u"GrdPersonen"_s);
    typ(u"_SURN"_s, u"Xander"_s, false);
    QCoreApplication::processEvents();
    // Taken before the other window becomes active. Once Dijk is stored as Xander, Evers stands
    // one row higher, and a click on the old place must still be for Eef.
    const QPoint evers = plaats(tweede, u"Evers"_s);
    QApplication::setActiveWindow(los);
    tweede->setFocus();
    QCoreApplication::processEvents();
    klik(tweede, evers);
    EXPECT_EQ(naam(), u"Eef Evers"_s);
    EXPECT_EQ(achternaam(id(u"Dik"_s)), u"Xander"_s);

    // Keys and buttons too mean what the user sees: the next one in the list is Xander, not who follows Zzz.
    typ(u"_SURN"_s, u"Zzz"_s, false);
    venster->actie("ActGotoVolgendePersoon")->trigger();
    EXPECT_EQ(naam(), u"Dik Xander"_s);
}

TEST_F(Velden, AClickInTheFamilyIsForWhoWasUnderTheMouse)
{
    start(maakBoom([](Testboom& boom) {
        const auto jan = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1850);
        int relatie = 0;
        for (const auto& voornaam : {u"Anna"_s, u"Bet"_s, u"Cor"_s})
            boom->voegKoppelingToe({jan, boom.persoon(voornaam, u"Vos"_s, 0), ktPartner, std::uint32_t(++relatie)});
    }));
    venster->gaNaarPersoon(id(u"Jan"_s));
    auto* partners = venster->findChild<Rooster*>(u"GrdPartner"_s);
    venster->findChild<QTabWidget*>(u"PageMain"_s)->setCurrentIndex(2);
    // The ids are noted in the order before any date is typed, because the indexes mean other
    // partners afterwards.
    const std::uint32_t eerste = huidigePersoon->partners[0].persoon.idGet(),
                        tweede = huidigePersoon->partners[1].persoon.idGet();
    const QString derde = Database->voornamen.leesTekst(huidigePersoon->partners[2].persoon.voornaamGet());

    // The first partner gets a date and goes to the end: a menu for the second is still about her.
    typ(u"_RELASTAR"_s, u"1880"_s, false);
    // The point of the second row as the user sees it. When the first partner moves to the end,
    // the third comes to stand there.
    const QPoint opTweede = partners->celRechthoek(0, 1).center();
    QTimer::singleShot(0, partners, [&] {
        QWidget* menu = QApplication::activePopupWidget();
        ASSERT_TRUE(menu);
        EXPECT_EQ(huidigePersoon->huidigePartner().persoon.idGet(), tweede);
        EXPECT_EQ(partners->gekozen().id, tweede);
        menu->close();
    });
    // A press from QTest brings no context menu by itself, so that event is sent separately,
    // between press and release. The press is what takes the user out of the date field.
    QTest::mousePress(partners->viewport(), Qt::RightButton, {}, opTweede);
    QContextMenuEvent rechts(QContextMenuEvent::Mouse, opTweede, partners->viewport()->mapToGlobal(opTweede));
    QCoreApplication::sendEvent(partners->viewport(), &rechts);
    QTest::mouseRelease(partners->viewport(), Qt::RightButton, {}, opTweede);
    EXPECT_EQ(huidigePersoon->partners[2].persoon.idGet(), eerste);

    typ(u"_RELASTAR"_s, u"1890"_s, false);
    // The second partner is the current one now, and her 1890 puts her behind the first with 1880.
    // That moves the third up a row during the double-click, which must open her all the same.
    dubbelklik(partners, plaats(partners, derde));
    EXPECT_EQ(naam(), derde + u" Vos"_s);
}

// A date puts the partner in another place, in the middle of the click that leaves its field.
TEST_F(Velden, TheMarkedPartnerIsTheOneOnThePage)
{
    start(maakBoom([](Testboom& boom) {
        const auto jan = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1850);
        int relatie = 0;
        for (const auto& voornaam : {u"Anna"_s, u"Bet"_s})
            boom->voegKoppelingToe({jan, boom.persoon(voornaam, u"Vos"_s, 0), ktPartner, std::uint32_t(++relatie)});
    }));
    venster->gaNaarPersoon(id(u"Jan"_s));
    auto* partners = venster->findChild<Rooster*>(u"GrdPartner"_s);
    venster->findChild<QTabWidget*>(u"PageMain"_s)->setCurrentIndex(2);
    // The first partner, with 1880, goes behind the other, who has no date yet; that one, with
    // 1890, goes behind 1880; and 1870 leaves the order as it is. So the click is tried on a list
    // that changes and on one that doesn't.
    for (const auto& datum : {u"1880"_s, u"1890"_s, u"1870"_s}) {
        // There are two partners, in rows 0 and 1, so 1 minus the current row is the other one.
        const int andere = 1 - partners->huidigeRij();
        const std::uint32_t zij = huidigePersoon->partners[andere].persoon.idGet();
        typ(u"_RELASTAR"_s, datum, false);
        partners->grab();
        QTest::mouseClick(partners->viewport(), Qt::LeftButton, {}, partners->celRechthoek(0, andere).center());
        QCoreApplication::processEvents();
        EXPECT_EQ(huidigePersoon->huidigePartner().persoon.idGet(), zij);
        EXPECT_EQ(partners->gekozen().id, zij);
        // Just one row is marked, and it is the one of the partner on the page.
        EXPECT_EQ(partners->gekozenRijen(), QList{huidigePersoon->partnerIndex});
    }

    // What was typed about one partner can't be undone at another, who has the same text.
    typ(u"_RELAPLAC"_s, u"Ede"_s);
    partners->zetHuidigeRij(1 - partners->huidigeRij(), true);
    EXPECT_EQ(tekst(u"_RELAPLAC"_s), QString());
    typ(u"_RELAPLAC"_s, u"Delft"_s);
    typ(u"_RELAPLAC"_s, u"Ede"_s);
    EXPECT_TRUE(qobject_cast<QLineEdit*>(veld(u"_RELAPLAC"_s))->isUndoAvailable());
    // Both partners have Ede now, so the text in the field doesn't change with the partner. The
    // undo history must go nevertheless, or undoing would give this partner the Delft of the
    // other.
    partners->zetHuidigeRij(1 - partners->huidigeRij(), true);
    EXPECT_EQ(tekst(u"_RELAPLAC"_s), u"Ede"_s);
    EXPECT_FALSE(qobject_cast<QLineEdit*>(veld(u"_RELAPLAC"_s))->isUndoAvailable());
}

TEST_F(Velden, WhatIsTypedIsWhatIsStored)
{
    start(maakBoom([](Testboom& boom) {
        const auto jan = boom.persoon(u"jan"_s, u"jansen"_s);
        boom.persoon(u"Piet"_s, u"jansen"_s);
        boom->voegKoppelingToe({jan, boom.persoon(u"Anna"_s, u"Vos"_s, 0), ktPartner, 1});
    }));
    venster->gaNaarPersoon(id(u"jan"_s));
    struct Geval {
        QString code, getypt, gezien;
    };
    // The order counts: "ed" in the last case becomes Ede because the case before it stored that
    // place, without the spaces around it.
    for (const Geval& g :
         {Geval{u"_SURN"_s, u"Jansen"_s, u"Jansen"_s}, // capitals are corrected, for the whole family
          Geval{u"_NAMEFIRS"_s, u"Jan"_s, u"Jan"_s}, Geval{u"_BIRTDATE"_s, u"1850-03-15"_s, u"15-03-1850"_s},
          Geval{u"_BIRTWEIG"_s, u"3500"_s, u"3500"_s}, Geval{u"_BIRTPLAC"_s, u" Ede "_s, u"Ede"_s},
          Geval{u"_BAPTPLAC"_s, u"ed"_s, u"Ede"_s}}) {
        typ(g.code, g.getypt);
        EXPECT_EQ(tekst(g.code), g.gezien);
    }
    // Nothing was typed at Piet. He shares the surname, so the corrected capital reaches him too.
    EXPECT_EQ(achternaam(id(u"Piet"_s)), u"Jansen"_s);

    // Wrong input: told, and it stays to be corrected. The person keeps his old value, and so does its other place.
    for (const Geval& g :
         {Geval{u"_BIRTWEIG"_s, u"zwaar"_s, u"3500"_s}, Geval{u"_BIRTDATE"_s, u"ooit"_s, u"15-03-1850"_s},
          Geval{u"_DEATTIME"_s, u"laat"_s, QString()}, Geval{u"_BAPTDATE2"_s, u"x"_s, QString()}}) {
        // In this loop gezien is the value from before the wrong input. The field keeps the wrong
        // text, while huidigePersoon must still give the old value.
        meldingscript().verwacht(u"'%1' is geen geldig"_s.arg(g.getypt));
        typ(g.code, g.getypt);
        EXPECT_EQ(tekst(g.code), g.getypt);
        EXPECT_EQ(huidigePersoon->veldTekst(g.code), g.gezien) << g.code.toStdString();
        EXPECT_EQ(tekst(u"_BAPTDATE"_s), QString());
        // The old value is typed back, so that the refused text isn't refused again during the
        // next case. Where the old value is empty, deleting is all there is to do.
        QTest::keySequence(veld(g.code), QKeySequence::SelectAll);
        QTest::keyClick(veld(g.code), Qt::Key_Delete);
        QTest::keyClicks(veld(g.code), g.gezien);
        QTest::keyClick(veld(g.code), Qt::Key_Tab);
        EXPECT_EQ(tekst(g.code), g.gezien);
    }

    // To another window in the middle of a date, and back: nobody complains about a half date, and nothing is gone.
    const auto evenWeg = [&] {
        QEvent weg(QEvent::WindowDeactivate), terug(QEvent::WindowActivate);
        QCoreApplication::sendEvent(venster.get(), &weg);
        QTest::qWait(350); // the window catches up
        QCoreApplication::sendEvent(venster.get(), &terug);
    };
    typ(u"_DEATDATE"_s, u"12-"_s, false);
    evenWeg();
    // These keys continue the "12-" that must still be in the field, and together they make
    // 12-05-1900.
    QTest::keyClicks(veld(u"_DEATDATE"_s), u"5-1900"_s);
    QTest::keyClick(veld(u"_DEATDATE"_s), Qt::Key_Tab);
    EXPECT_EQ(tekst(u"_DEATDATE"_s), u"12-05-1900"_s);
    typ(u"_NAMEFIRS"_s, u"Jan "_s, false);
    evenWeg();
    // The name is stored without the space at its end, but the field must keep that space.
    // Otherwise Willem would be typed straight after it and give JanWillem.
    EXPECT_EQ(Database->voornamen.leesTekst(Database->personenlijst.geefKopie(wie()).voornaamGet()), u"Jan"_s);
    QTest::keyClicks(veld(u"_NAMEFIRS"_s), u"Willem"_s);
    QTest::keyClick(veld(u"_NAMEFIRS"_s), Qt::Key_Tab);
    EXPECT_EQ(tekst(u"_NAMEFIRS"_s), u"Jan Willem"_s);

    // How a marriage ended says nothing about another kind of relation.
    huidigePersoon->wijzigRelatievorm(rvHuwelijk);
    huidigePersoon->zetVlag(u"_DIVSPOK", true);
    // Choosing the same form again counts as no change and leaves the flag alone. Only a really
    // different form returns true and clears it.
    EXPECT_FALSE(huidigePersoon->wijzigRelatievorm(rvHuwelijk));
    EXPECT_TRUE(huidigePersoon->veldVlag(u"_DIVSPOK"));
    EXPECT_TRUE(huidigePersoon->wijzigRelatievorm(rvGeregistreerdPartnerschap));
    EXPECT_FALSE(huidigePersoon->veldVlag(u"_DIVSPOK"));
}

// Whole words get no further words, a number no further digits, a man no woman's name, and the user's letters are his
// own.
TEST_F(Velden, CompletionHelpsAndNeverDecides)
{
    start(maakBoom([](Testboom& boom) {
        // Made without gsVrouw, so this name may be offered to Jan as well. Hendrika may not.
        boom.persoon(u"Maria Catharina"_s, u"visser"_s);
        boom.persoon(u"Jan"_s, u"Vos"_s);
        boom.persoon(u"Hendrika"_s, u"Vos"_s, gsVrouw);
        boom.persoon(u"An"_s, u"Vos"_s, gsVrouw);
        boom->plaatsen.bewaarInvoer(u"Zutphen"_s);
        boom->achternamen.bewaarInvoer(u"bakker"_s); // used by nobody
        boom->tussenvoegsels.bewaarInvoer(u"van der"_s);
        boom->bronnen.bewaarInvoer(u"akte 44"_s);
    }));
    venster->gaNaarPersoon(id(u"An"_s));
    // An is a woman, so Hendrika is offered to her. The same name must not be added to the
    // "Hendrik" that is typed at Jan below.
    typ(u"_NAMEFIRS"_s, u"Hendr"_s);
    EXPECT_EQ(tekst(u"_NAMEFIRS"_s), u"Hendrika"_s);
    venster->gaNaarPersoon(id(u"Jan"_s));
    struct Geval {
        QString code, getypt, wordt;
    };
    // "Maria" is a whole word and stays, but with a space after it more is wanted and Catharina
    // follows. "akte 4" doesn't grow into the known "akte 44", and "Akte 44" and "Bakker" keep
    // their capital although the lists have them in small letters.
    for (const Geval& g :
         {Geval{u"_NAMEPREF"_s, u"van"_s, u"van"_s}, Geval{u"_NAMEFIRS"_s, u"Maria"_s, u"Maria"_s},
          Geval{u"_NAMEFIRS"_s, u"Hendrik"_s, u"Hendrik"_s}, Geval{u"_NAMEFIRS"_s, u"Maria "_s, u"Maria Catharina"_s},
          Geval{u"_BIRTPLAC"_s, u"zut"_s, u"Zutphen"_s}, Geval{u"_BIRTSOUR"_s, u"akte 4"_s, u"akte 4"_s},
          Geval{u"_BIRTSOUR"_s, u"Akte 44"_s, u"Akte 44"_s}, Geval{u"_SURN"_s, u"Visscher"_s, u"Visscher"_s},
          Geval{u"_SURN"_s, u"Bakker"_s, u"Bakker"_s}}) {
        typ(g.code, g.getypt);
        EXPECT_EQ(tekst(g.code), g.wordt);
    }
    // Of a source of several lines a word is added to one.
    huidigePersoon->wijzigVeld(u"_BIRTSOUR", u"akte\r\nblad 3"_s);
    // The source was changed outside the field, so the window must first show it before typing can
    // go on at its end.
    venster->vensterVernieuwen();
    veld(u"_BIRTSOUR"_s)->setFocus();
    QTest::keyClick(veld(u"_BIRTSOUR"_s), Qt::Key_End);
    QTest::keyClicks(veld(u"_BIRTSOUR"_s), u" en 4"_s);
    QTest::keyClick(veld(u"_BIRTSOUR"_s), Qt::Key_Tab);
    // The line break comes out of the field as the same \r\n, and the first line is untouched.
    EXPECT_EQ(huidigePersoon->veldTekst(u"_BIRTSOUR"), u"akte\r\nblad 3 en 4"_s);
}

// A message at that moment would cut the menu off while it opens.
TEST_F(Velden, AMenuOpensBesideATextThatIsRefusedLater)
{
    start(maakBoom([](Testboom& boom) { boom.persoon(u"Jan"_s, u"Vos"_s); }));
    typ(u"_DEATDATE"_s, u"ooit"_s, false);
    // Alt+S takes the user out of the field with the wrong date. The message about it is announced
    // to the script only further down, after the menu has closed.
    QTest::keyClick(veld(u"_DEATDATE"_s), Qt::Key_S, Qt::AltModifier);
    auto* open = venster->findChild<QMenu*>(u"MenuStamboom"_s);
    EXPECT_EQ(QApplication::activePopupWidget(), open);
    QApplication::setActiveWindow(open); // as on a screen: the menu has the focus once a row is chosen
    QTest::keyClick(open, Qt::Key_Down);
    EXPECT_EQ(QApplication::focusWidget(), open);
    EXPECT_EQ(QApplication::activePopupWidget(), open);
    // Closing one menu can leave another below it active, so this goes on until none is open.
    while (QWidget* menu = QApplication::activePopupWidget())
        menu->close();
    meldingscript().verwacht(u"'ooit' is geen geldig"_s);
    QApplication::setActiveWindow(venster.get());
    veld(u"_DEATDATE"_s)->setFocus();
    QTest::keyClick(veld(u"_DEATDATE"_s), Qt::Key_Tab);
    // The message came at the Tab, so the script has nothing left to wait for.
    EXPECT_TRUE(meldingscript().isLeeg());
    typ(u"_DEATDATE"_s, u" "_s);
}

TEST_F(Velden, ABookmarkGetsTheNameAsItIsTypedAndFollowsIt)
{
    start(maakBoom([](Testboom& boom) { boom.persoon(u"Jan"_s, u"Vos"_s); }));
    typ(u"_SURN"_s, u"Haas"_s, false);
    // Set before the action is triggered, because a dialog would hold that call until OK is
    // clicked.
    QTimer::singleShot(0, venster.get(), [] {
        if (QWidget* dialoog = QApplication::activeModalWidget())
            dialoog->findChild<QPushButton*>(u"ButOK"_s)->click();
    });
    venster->actie("MenuPersoonMaakTab")->trigger();
    ASSERT_EQ(NsEigenschappen::waarden.bladwijzers.size(), 1u);
    // Haas was not yet stored when the bookmark was asked for, so the action had to store it
    // before it made the title.
    EXPECT_TRUE(NsEigenschappen::waarden.bladwijzers[0].titel.contains(u"Haas"_s));
    EXPECT_TRUE(NsEigenschappen::waarden.bladwijzers[0].isNaamregel);
}

TEST_F(Velden, ATextStaysWithItsPersonHoweverItCame)
{
    start(maakBoom([](Testboom& boom) {
        boom.persoon(u"Jan"_s, u"Vos"_s);
        boom.persoon(u"Piet"_s, u"Berg"_s);
    }));
    venster->gaNaarPersoon(id(u"Jan"_s));
    // Jan gets the surname that Piet has. The text of the field is then the same for both, which
    // makes the check on undo below a real one.
    typ(u"_SURN"_s, u"Berg"_s);
    typ(u"_NAMENICK"_s, u"Jo"_s, false);
    QMimeData bestand, sleep; // dropped on a field while the user is in another
    bestand.setUrls({QUrl(u"file:///foto.jpg"_s)});
    sleep.setText(u"Ede"_s);
    // First a file, then a text. Only the text may end up in the field for the place, which is Ede
    // at the end.
    for (const QMimeData* wat : {&bestand, &sleep}) {
        // Qt offers a drop only after the drag has entered the widget, so both events are sent.
        QDragEnterEvent erboven({5, 5}, Qt::CopyAction, wat, Qt::LeftButton, {});
        QDropEvent laatVallen({5, 5}, Qt::CopyAction, wat, Qt::LeftButton, {});
        QCoreApplication::sendEvent(veld(u"_BIRTPLAC"_s), &erboven);
        QCoreApplication::sendEvent(veld(u"_BIRTPLAC"_s), &laatVallen);
    }
    EXPECT_TRUE(veld(u"_BIRTPLAC"_s)->hasFocus());
    veld(u"_NAMENICK"_s)->setFocus();
    // "Jo" was left unfinished by the drop in another field. The p must be added to it, giving
    // Jop, and not replace it.
    QTest::keyClicks(veld(u"_NAMENICK"_s), u"p"_s);

    venster->gaNaarPersoon(id(u"Piet"_s));
    EXPECT_EQ(tekst(u"_BIRTPLAC"_s), QString());
    EXPECT_FALSE(qobject_cast<QLineEdit*>(veld(u"_SURN"_s))->isUndoAvailable()); // it would bring Vos
    venster->gaNaarPersoon(id(u"Jan"_s));
    EXPECT_EQ(tekst(u"_BIRTPLAC"_s), u"Ede"_s);
    EXPECT_EQ(tekst(u"_NAMENICK"_s), u"Jop"_s);
}

TEST_F(Velden, AFieldOpensItsPageAndLooksThingsUp)
{
    start(maakBoom([](Testboom& boom) { boom.persoon(u"Jan"_s, u"Berg"_s); }));
    const auto* boek = venster->findChild<QTabWidget*>(u"PageMain"_s);
    typ(u"_BIRTPLAC"_s, u"Den Haag"_s);
    // The place of birth is on page 1, but without AutomaticTab the book stays where it was.
    EXPECT_EQ(boek->currentIndex(), 0);
    PreferencesScreenMain.AutomaticTab = true;
    // The preference is shared with other tests, so it is put back however this one ends.
    const auto terug = qScopeGuard([] { PreferencesScreenMain.AutomaticTab = false; });
    for (const auto& [code, pagina] : {std::pair{u"_BIRTPLAC"_s, 1}, std::pair{u"_NAMENICK"_s, 0},
                                       std::pair{u"_DEATDATE"_s, 3}, std::pair{u"_CODE"_s, 0}}) {
        veld(code)->setFocus();
        EXPECT_EQ(boek->currentIndex(), pagina) << code.toStdString();
        // Turning the page must not take the focus away from the field that caused it.
        EXPECT_TRUE(veld(code)->hasFocus()) << code.toStdString();
    }

    typ(u"_NAMEPREF"_s, u"van den"_s);
    const auto opgezocht = [&](const QString& code) {
        testwereld().geopend.clear();
        QTest::keyClick(veld(code), Qt::Key_I, Qt::AltModifier);
        EXPECT_EQ(testwereld().geopend.size(), 1) << code.toStdString();
        return testwereld().geopend.join(u' ').toStdString();
    };
    EXPECT_NE(opgezocht(u"_BIRTPLAC"_s).find("query=Den Haag"), std::string::npos);
    // Four characters from position 4 of "Den Haag" are "Haag". A selection is looked up instead
    // of the whole text.
    static_cast<QLineEdit*>(veld(u"_BIRTPLAC"_s))->setSelection(4, 4);
    EXPECT_NE(opgezocht(u"_BIRTPLAC"_s).find("query=Haag"), std::string::npos);
    // The prefix belongs to the surname that is looked up, although it has a field of its own.
    EXPECT_NE(opgezocht(u"_SURN"_s).find("gba_naam=van den Berg"), std::string::npos);
    EXPECT_NE(opgezocht(u"_NAMEFIRS"_s).find("/Jan"), std::string::npos);
    testwereld().geopend.clear();
    QTest::keyClick(veld(u"_DEATPLAC"_s), Qt::Key_I, Qt::AltModifier); // there is nothing in it
    EXPECT_TRUE(testwereld().geopend.isEmpty());
    EXPECT_EQ(tekst(u"_BIRTPLAC"_s), u"Den Haag"_s);
}

// Who types on after Tab, or presses Enter before he has named anybody, changes nothing unseen.
TEST_F(Velden, NothingIsChangedOrLinkedThatNobodyChose)
{
    start(maakBoom([](Testboom& boom) {
        boom.persoon(u"Jan"_s, u"Berg"_s);
        boom.persoon(u"Ánna"_s, u"Bakker"_s, 0);
        boom.persoon(u"Hendrik Jan"_s, u"Bos"_s);
        boom.persoon(u"Jan Hendrik"_s, u"Bos"_s);
    }));
    venster->gaNaarPersoon(id(u"Jan"_s));
    veld(u"_CODE")->setFocus();
    QTest::keyClick(veld(u"_CODE"), Qt::Key_Tab);
    QTest::keyClicks(venster->focusWidget(), u"de Vries"_s);
    // The letters typed on after Tab haven't changed the sex, and the user ends up in the surname.
    EXPECT_EQ(huidigePersoon->persoon.geslachtGet(), 1u);
    EXPECT_EQ(venster->focusWidget(), veld(u"_SURN"));

    // Set before the action, which comes back only when the dialog for choosing a person has
    // closed.
    QTimer::singleShot(0, [] {
        auto* dialoog = QApplication::activeModalWidget();
        const auto* ok = dialoog->findChild<QPushButton*>(u"ButOk"_s);
        EXPECT_FALSE(ok->isEnabled());
        // With nobody named yet, Return must neither choose nor close: the search below still
        // needs the dialog.
        QTest::keyClick(dialoog, Qt::Key_Return);
        // Finds Ánna, so the accent doesn't count and the beginning of the first name is enough.
        QTest::keyClicks(dialoog->findChild<QLineEdit*>(u"EdtZoek"_s), u"Bakker, Ann"_s); // as lists show it
        EXPECT_TRUE(ok->isEnabled());
        const auto* rooster = dialoog->findChild<Rooster*>(u"GrdPersonen"_s);
        // The first names alone, the surname first, and the names in spoken order. The two persons
        // named Bos differ only in the order of their first names, so that order has to count.
        for (const auto& naam : {u"jan hendrik"_s, u"bos, jan hendrik"_s, u"hendrik jan bos"_s}) {
            dialoog->findChild<QLineEdit*>(u"EdtZoek"_s)->clear();
            QTest::keyClicks(dialoog->findChild<QLineEdit*>(u"EdtZoek"_s), naam);
            EXPECT_TRUE(rooster->tekstVan(0, rooster->huidigeRij())
                            .contains(naam.startsWith(u"hendrik"_s) ? u"Hendrik Jan"_s : u"Jan Hendrik"_s))
                << naam.toStdString();
        }
        QTest::keyClick(dialoog, Qt::Key_Escape);
    });
    venster->actie("RelatieKoppelen")->trigger();
    // Escape after all those searches links nobody, though a row was current in the list.
    EXPECT_EQ(huidigePersoon->partners.aantal(), 0);
}

// Neither another page nor another person moves what the user is about to click on.
TEST_F(Velden, TabsAndButtonsStayInTheirPlace)
{
    start(maakBoom([](Testboom& boom) {
        const std::uint32_t jan = boom.persoon(u"Jan"_s, u"Berg"_s);
        boom->voegKoppelingToe({jan, boom.persoon(u"Anna"_s, u"Bakker"_s, 0), ktPartner, 1});
        boom.persoon(u"Cor"_s, u"Cohen"_s, 2);
    }));
    auto* boek = venster->findChild<QTabWidget*>(u"PageMain"_s);
    // Sets keep every position once, so a single value at the end means that nothing moved.
    std::set<int> tabs, panelen;
    for (const auto& wie : {u"Jan"_s, u"Anna"_s, u"Cor"_s}) {
        venster->gaNaarPersoon(id(wie));
        for (const int pagina : {0, 1, 3, 5}) {
            boek->setCurrentIndex(pagina);
            QCoreApplication::processEvents();
            tabs.insert(boek->tabBar()->tabRect(boek->count() - 1).left());
            panelen.insert(veld(u"_SEX")->geometry().right());
        }
    }
    EXPECT_EQ(tabs.size(), 1u);
    // The smallest and the largest right edge are equal, so they are the same for all twelve
    // combinations of three persons and four pages.
    EXPECT_EQ(*panelen.begin(), *panelen.rbegin());
    EXPECT_GT(veld(u"PnlKinderen")->height(), 2 * veld(u"PnlPartner")->height()); // most of the room
}

TEST_F(Velden, TheDockedPersonListGrowsWithTheWindowUntilItsDividerIsDragged)
{
    start(maakBoom([](Testboom& boom) { boom.persoon(u"Jan"_s); }));
    // The posted events are delivered before measuring, because the layout may get its new size
    // only through them.
    const auto lijstbreedteBij = [&](int vensterbreedte) {
        venster->resize(vensterbreedte, venster->height());
        QCoreApplication::sendPostedEvents();
        return veld(u"PnlLinks")->width();
    };
    // 480 of 1920 and 300 of 1200 are both a quarter of the window.
    EXPECT_EQ(lijstbreedteBij(1920), 480);
    EXPECT_EQ(lijstbreedteBij(1200), 300);
    QCoreApplication::processEvents();
    auto* lijst = veld(u"PnlLinks")->findChild<Rooster*>();
    EXPECT_LE(lijst->columnViewportPosition(Personenkolom::geboren) + lijst->kolombreedte(Personenkolom::geboren),
              lijst->viewport()->width()); // births are in sight
    // Handle 1 lies between the first two parts; handle 0 of a QSplitter is never visible.
    QWidget* greep = static_cast<QSplitter*>(veld(u"Splitter2"))->handle(1);
    const QPoint midden = greep->rect().center();
    QTest::mousePress(greep, Qt::LeftButton, {}, midden);
    QTest::mouseMove(greep, midden + QPoint(30, 0));
    // The divider has moved along with the mouse, so its own middle is again the point under the
    // mouse. The list has gone from 300 to 330.
    QTest::mouseRelease(greep, Qt::LeftButton, {}, midden);
    // From now on the dragged width holds. A quarter would have been 480.
    EXPECT_EQ(lijstbreedteBij(1920), 330);
    EXPECT_EQ(int(NsProgrammaSettings::MainScreen.PanelLeftWidth), 330);
}

TEST_F(Velden, ThePersonListIsSearchedLockedAndCleaned)
{
    start(maakBoom([](Testboom& boom) {
        for (const auto& [voornaam, achternaam] : {std::pair{u"Aad"_s, u"Jansen"_s}, std::pair{u"Ben"_s, u"Jansen"_s},
                                                   std::pair{u"Cor"_s, u"Bos"_s}, std::pair{u"Dik"_s, u"Vos"_s}})
            boom.persoon(voornaam, achternaam);
    }));
    venster->actie("ActVensterPersonenlijst")->trigger();
    auto* los = venster->findChild<TFrmPersonenlijst*>();
    auto* lijst = los->findChild<Rooster*>(u"GrdPersonen"_s);
    auto* zoek = los->findChild<QLineEdit*>(u"EdtZoek"_s);
    QApplication::setActiveWindow(los);
    // Two persons are named Jansen; the b after the space picks Ben by his first name.
    QTest::keyClicks(zoek, u"jansen b"_s);
    QTest::keyClick(zoek, Qt::Key_Return);
    EXPECT_EQ(naam(), u"Ben Jansen"_s);
    // Typed in the list itself and not in the search field: the list looks it up too.
    QTest::keyClicks(lijst, u"vo"_s);
    QTest::keyClick(lijst, Qt::Key_Return);
    EXPECT_EQ(naam(), u"Dik Vos"_s);
    // First names count too. When nothing matches, Enter does not open the hit of fewer letters.
    for (const auto& [getypt, gevonden] :
         {std::pair{u"co"_s, u"Cor Bos"_s}, std::pair{u"vosx"_s, u"Cor Bos"_s},
          std::pair{u"jansen aa"_s, u"Aad Jansen"_s}, std::pair{u"dik"_s, u"Dik Vos"_s}}) {
        zoek->clear();
        QTest::keyClicks(zoek, getypt);
        QTest::keyClick(zoek, Qt::Key_Return);
        EXPECT_EQ(naam(), gevonden) << getypt.toStdString();
    }
    beeld(u"personenlijst"_s);
    if (const QString map = qEnvironmentVariable("KWISTEL_BEELDEN"); !map.isEmpty())
        los->grab().save(map + u"/personenlijstvenster.png"_s);

    EXPECT_EQ(lijst->kolombreedte(6), 0); // nobody fills it

    // What is to be found out, also what the user thought of himself.
    huidigePersoon->zetVlag(u"_INQUBIRT", true);
    huidigePersoon->zetVlag(u"_INQUVAR2", true);
    huidigePersoon->wijzigVeld(u"_INQUVAR2CAT", u"Militair"_s);
    // The second item is the user's own word from _INQUVAR2CAT. The < comes right after it, so the
    // list of items ends there.
    EXPECT_TRUE(lijst->tekstVan(10, lijst->huidigeRij()).contains(u"geboorte, Militair<"));

    auto* slot = los->findChild<QToolButton*>(u"ButSorteerslot"_s);
    const int sleutel = NsProgrammaSettings::PersonsList.ColumnSort[0];
    slot->click();
    // With the lock on, a click on a heading leaves the stored sort key alone. The second click on
    // the lock takes it off again for what follows.
    Q_EMIT lijst->kopGeklikt(2);
    EXPECT_EQ(int(NsProgrammaSettings::PersonsList.ColumnSort[0]), sleutel);
    slot->click();

    // The standard columns come with the standard order.
    Q_EMIT lijst->kopGeklikt(2);
    // Sorted by first name now, Aad comes first. After the standard order is back it is Cor,
    // because Bos is the first surname.
    EXPECT_TRUE(lijst->tekstVan(2, 1).contains(u"Aad"_s));
    // The menu on the heading holds the signal below until a row is chosen, so the choice is
    // queued first. Its last row restores the standard columns.
    QTimer::singleShot(0, lijst, [] {
        auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        ASSERT_TRUE(menu);
        menu->setActiveAction(menu->actions().last());
        QTest::keyClick(menu, Qt::Key_Return);
    });
    Q_EMIT lijst->horizontalHeader()->customContextMenuRequested({5, 5});
    EXPECT_TRUE(lijst->tekstVan(2, 1).contains(u"Cor"_s));

    // Two persons at once, the one shown among them.
    testwereld().ingedrukt = Qt::ControlModifier;
    QTest::mouseClick(lijst->viewport(), Qt::LeftButton, Qt::ControlModifier, plaats(lijst, u"Bos"_s));
    // Ctrl is let go before Delete is pressed, so that it only counts for the click.
    testwereld().ingedrukt = {};
    meldingscript().verwacht(u"2 personen"_s, 6);
    QTest::keyClick(lijst, Qt::Key_Delete);
    // Dik Vos, who was shown, and Cor Bos are gone. Aad and Ben are left, so the person shown next
    // is a Jansen either way.
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 2);
    EXPECT_EQ(tekst(u"_SURN"_s), u"Jansen"_s);
}
