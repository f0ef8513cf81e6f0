/*
 * Drives the person window with keys, clicks, actions and events, and checks what ends up in its
 * fields, its focus and the open tree. A test builds a small tree with maakBoom, opens it with
 * start, types through typ, and compares what tekst and veld give with the globals Database and
 * huidigePersoon. A message or question is announced with meldingscript().verwacht before the step
 * that raises it, so the order of those calls is part of each test. Dialogs and menus that block
 * are driven by timers set beforehand, or by the keys given to metDialogen. Preferences and the
 * error reporter are global and outlive a test, so a changed value has to be put back.
 */
#include "hulp/persoonvenster.h"
#include "database/clsPersonenLijst.h"
#include "hulp/volleschijf.h"
#include "lists/personenkolommen.h"
#include "persons/sFrmPersoonSelecteren.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include "services/meldingen.h"

// A word still being typed must be stored with the person it was typed for, whatever interrupts
// it: another window, removal of that person, or closing the tree. The ids are kept so that the
// database can be asked directly, apart from what the window shows.
TEST_F(Persoonvenster, WhatIsTypedStaysWithItsPerson)
{
    std::uint32_t jan = 0, piet = 0;
    start(maakBoom([&](Testboom& boom) {
        jan = boom.persoon(u"Jan"_s, u"Berg"_s);
        piet = boom.persoon(u"Piet"_s, u"Vos"_s);
    }));
    venster->gaNaarPersoon(jan);
    const auto achternaam = [](std::uint32_t id) {
        return Database->achternamen.leesTekst(Database->geefPersoon(id).achternaamGet());
    };

    // Another window in between, then the old name back.
    typ(u"_SURN"_s, u"Dijk"_s, false);
    // The events are sent straight to the window, so no real second window is needed. Deactivation
    // alone must store Dijk, before the focus has gone to another field.
    QEvent weg(QEvent::WindowDeactivate), terug(QEvent::WindowActivate);
    QCoreApplication::sendEvent(venster.get(), &weg);
    EXPECT_EQ(achternaam(jan), u"Dijk"_s);
    QCoreApplication::sendEvent(venster.get(), &terug);
    // Berg is also what stood here when the field was first entered. If the field compared with
    // that older text instead of the stored Dijk, it would see no change and the database would
    // keep Dijk.
    typ(u"_SURN"_s, u"Berg"_s);
    EXPECT_EQ(achternaam(jan), u"Berg"_s);

    // Deleted in the middle of a word.
    typ(u"_SURN"_s, u"Weg"_s, false);
    meldingscript().verwacht(u"uit uw bestand wilt verwijderen"_s, 6);
    venster->actie("ActPersoonVerwijder")->trigger();
    EXPECT_EQ(wie(), piet);
    EXPECT_EQ(tekst(u"_SURN"_s), u"Vos"_s);
    // Moving the focus makes the surname field finish its edit. By now Piet is shown, so a
    // leftover Weg would be written over his Vos; the database is asked, since the field alone
    // would not reveal it.
    veld(u"_NAMEFIRS"_s)->setFocus();
    EXPECT_EQ(achternaam(piet), u"Vos"_s);

    // The last word before the tree closes.
    typ(u"_NAMENICK"_s, u"Pietje"_s, false);
    meldingscript().verwacht(u"Wijzigingen opslaan?"_s, 6);
    // Answer 6 lets the close go on and keeps the nickname, although the field was never left.
    // Opening the file again proves that it reached the disk and not just the window.
    EXPECT_TRUE(venster->sluitBestandMetVraag(true));
    venster->openBestand(pad);
    EXPECT_EQ(tekst(u"_NAMENICK"_s), u"Pietje"_s);

    meldingscript().verwacht(u"uit uw bestand wilt verwijderen"_s, 6);
    venster->actie("ActPersoonVerwijder")->trigger();
    // With the last person gone the window has no current person, which wie() reports as 0.
    EXPECT_EQ(wie(), 0u);
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 0);
}

// Whoever leaves a field with a text that is no date, time or number is told, and back in it. When he leaves it once
// more with that text, what was there comes back, and he goes where he wanted.
TEST_F(Persoonvenster, AFieldHoldsWhatWasTypedOrWhatWasThere)
{
    // The steps below use fixed ids: Jan is 1 and Piet is 2, in the order in which they are made.
    start(maakBoom([&](Testboom& boom) {
        boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1880);
        boom.persoon(u"Piet"_s, u"Vos"_s);
    }));
    zetFoutmelder(toonFout);
    // The reporter is a global hook. The guard clears it however the test ends, so that the next
    // test does not inherit it.
    const auto terug = qScopeGuard([] { zetFoutmelder({}); });
    venster->gaNaarPersoon(1);
    auto* boek = venster->findChild<QTabWidget*>(u"PageMain"_s);
    auto* lijst = venster->findChild<Rooster*>(u"GrdPersonen"_s);
    // Gives back a function instead of pressing at once, because a step leaves its field twice.
    // The focus widget is looked up at the moment of pressing, so the key goes to whichever field
    // has the focus then.
    const auto toets = [](int toets, Qt::KeyboardModifiers met = {}) {
        return [=] { QTest::keyClick(QApplication::focusWidget(), Qt::Key(toets), met); };
    };
    // Without a place the click lands in the middle of the widget, which is how QTest treats a
    // null point.
    const auto klik = [](QWidget* op, QPoint plaats = {}) {
        return [=] { QTest::mouseClick(op, Qt::LeftButton, {}, plaats); };
    };
    const auto opdracht = [this](const char* naam) { return [=, this] { venster->actie(naam)->trigger(); }; };
    const auto isPagina = [=](int pagina) { return [=] { return boek->currentIndex() == pagina; }; };
    const auto isPiet = [this] { return wie() == 2; };
    // One way of leaving a field: verlaat is run twice, first to be held back and then to get
    // through. Where gelukt is not given, losing the focus is proof enough.
    struct Stap {
        const char* naam;
        QString code, fout;
        std::function<void()> verlaat;
        std::function<bool()> gelukt = [] { return true; };
    };
    const Stap stappen[] = {
        {"date, Tab", u"_BIRTDATE"_s, u"5 mei '65"_s, toets(Qt::Key_Tab)},
        {"date, Enter", u"_BURIDATE"_s, u"abc"_s, toets(Qt::Key_Return)},
        {"the same date in its other place", u"_BURIDATE2"_s, u"onbekend"_s, toets(Qt::Key_Backtab)},
        {"time", u"_DEATTIME"_s, u"laat"_s, klik(veld(u"_SURN"_s)), [this] { return veld(u"_SURN"_s)->hasFocus(); }},
        {"number", u"_BIRTWEIG"_s, u"zwaar"_s, klik(veld(u"_DEAT"_s)),
         [] { return bool(huidigePersoon->persoon.overledenGet()); }},
        {"a page, clicked", u"_BIRTDATE"_s, u"ergens"_s, klik(boek->tabBar(), boek->tabBar()->tabRect(4).center()),
         isPagina(4)},
        {"a page, by key", u"_BIRTDATE"_s, u"ooit"_s, toets(Qt::Key_Tab, Qt::ControlModifier), isPagina(1)},
        {"a command", u"_BIRTDATE"_s, u"ooit"_s, opdracht("mitReadOnly"),
         [=] {
             const bool aan = alleenLezenModus;
             opdracht("mitReadOnly")();
             return aan;
         }},
        {"the next person", u"_BIRTDATE"_s, u"ooit"_s, opdracht("ActGotoVolgendePersoon"), isPiet},
        {"a row", u"_BIRTDATE"_s, u"ooit"_s, klik(lijst->viewport(), lijst->celRechthoek(1, 2).center()), isPiet},
    };
    for (const Stap& stap : stappen) {
        SCOPED_TRACE(stap.naam);
        // An earlier step may have ended at Piet or on another page, so each one starts again from
        // Jan and page 0. The text that stands there now is what has to come back at the end.
        venster->gaNaarPersoon(1);
        boek->setCurrentIndex(0);
        const QString stond = tekst(stap.code);
        typ(stap.code, stap.fout, false);
        // Taken after typing rather than assumed to be 0, since getting to the field may itself
        // have turned to another page.
        const int pagina = boek->currentIndex();
        // The expected text stops at "geldig", so that one line serves the messages for a date, a
        // time and a number. For the second step it reads 'abc' is geen geldig.
        meldingscript().verwacht(u'\'' + stap.fout + u"' is geen geldig"_s);
        stap.verlaat();
        // An empty script means that the message did come. The checks after it show that nothing
        // else happened: same person, same page, and the wrong text selected so that typing
        // replaces it.
        EXPECT_TRUE(meldingscript().isLeeg());
        auto* regel = static_cast<QLineEdit*>(veld(stap.code));
        EXPECT_TRUE(regel->hasFocus());
        EXPECT_EQ(regel->selectedText(), stap.fout);
        EXPECT_EQ(wie(), 1u);
        EXPECT_EQ(boek->currentIndex(), pagina);
        // No message is announced for the second attempt, because the wrong text has to give way
        // without another word.
        stap.verlaat();
        QCoreApplication::processEvents();
        // The field may rightly keep the focus when it now shows Piet or has become read-only.
        // Only focus in the same field, with the same person and still open to typing, means that
        // he was held back again.
        EXPECT_FALSE(regel->hasFocus() && wie() == 1 && !regel->isReadOnly());
        EXPECT_TRUE(stap.gelukt());
        venster->gaNaarPersoon(1);
        // Both are asked, since the window could show the old text while the wrong one was stored
        // in the person, or the other way round.
        EXPECT_EQ(tekst(stap.code), stond);
        EXPECT_EQ(huidigePersoon->veldTekst(stap.code), stond);
    }

    // Escape: first the old text, then the person before.
    venster->gaNaarPersoon(2);
    venster->gaNaarPersoon(1);
    typ(u"_SURN"_s, u"V"_s, false); // which is completed
    toets(Qt::Key_Escape)();
    EXPECT_EQ(tekst(u"_SURN"_s), u"Berg"_s);
    toets(Qt::Key_Escape)();
    EXPECT_EQ(wie(), 2u);
    // Coming back reads the surname anew, so neither the V nor its completion can have been stored
    // on the way out.
    venster->gaNaarPersoon(1);
    EXPECT_EQ(tekst(u"_SURN"_s), u"Berg"_s);

    // Nor does the window close the first time.
    typ(u"_DEATDATE"_s, u"voorjaar 1490"_s, false);
    meldingscript().verwacht(u"' is geen geldige datum"_s);
    EXPECT_FALSE(venster->close());
    // The second attempt gets past the field and reaches the question about saving. Answer 2 keeps
    // the window open, and the field is empty again because Jan had no date of death.
    meldingscript().verwacht(u"Wijzigingen opslaan?"_s, 2);
    EXPECT_FALSE(venster->close());
    EXPECT_EQ(tekst(u"_DEATDATE"_s), QString());
}

// The same in a cell of the person list, and in a dialog.
TEST_F(Persoonvenster, CellsAndDialogsHoldWhatWasTypedOrWhatWasThere)
{
    start(maakBoom([&](Testboom& boom) { boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1880); }));
    zetFoutmelder(toonFout);
    const auto terug = qScopeGuard([] { zetFoutmelder({}); });
    auto* rooster = venster->findChild<Rooster*>(u"GrdPersonen"_s);
    auto* cel = venster->findChild<QLineEdit*>(u"EdtDatum"_s);
    // The cell's editor stays open after a refusal, and then it is not opened a second time.
    // Everything is selected first, so that the new text replaces the old instead of being added
    // to it.
    const auto typInCel = [&](const QString& text) {
        if (!cel->isVisible())
            Q_EMIT rooster->dubbelGeklikt(Personenkolom::geboren, 1);
        cel->selectAll();
        QTest::keyClicks(cel, text);
    };
    // Read from the database and not from the grid, so that a date that is merely shown does not
    // count as stored.
    const auto geboren = [] { return ClsDatum(Database->geefPersoon(1).geboortedatumGet()).datumNaarTekst(); };
    // Moving the focus and pressing Enter must behave alike: the first time the cell holds on to
    // the text, the second time it closes with the old date. A year of two digits is refused here,
    // while 12-5-1965 further on is taken and becomes 12-05-1965.
    for (const auto& verlaat : std::initializer_list<std::function<void()>>{
             [&] { veld(u"_SURN"_s)->setFocus(); }, [&] { QTest::keyClick(cel, Qt::Key_Return); }}) {
        typInCel(u"12-5-65"_s);
        meldingscript().verwacht(u"'12-5-65' is geen geldige datum"_s);
        verlaat();
        EXPECT_TRUE(cel->isVisible() && cel->hasFocus());
        EXPECT_EQ(cel->selectedText(), u"12-5-65"_s);
        verlaat();
        EXPECT_FALSE(cel->isVisible());
        EXPECT_EQ(geboren(), u"01-01-1880"_s);
    }
    typInCel(u"12-5-1965"_s);
    QTest::keyClick(cel, Qt::Key_Return);
    EXPECT_FALSE(cel->isVisible());
    EXPECT_EQ(geboren(), u"12-05-1965"_s);
    typInCel(u"ooit"_s);
    // Escape works in two stages: the first brings the stored date back and leaves the cell open,
    // the second closes it.
    QTest::keyClick(cel, Qt::Key_Escape);
    EXPECT_EQ(cel->text(), u"12-05-1965"_s);
    QTest::keyClick(cel, Qt::Key_Escape);
    EXPECT_FALSE(cel->isVisible());

    // What the disk refuses stays, and is stored as soon as a command can.
    {
        // The disk refuses for as long as this object lives, so the braces decide when storing can
        // succeed again.
        const VollopendeSchijf schijf(0);
        typInCel(u"1-2-1903"_s);
        meldingscript().verwacht(u"(de schijf is vol)"_s);
        QTest::keyClick(cel, Qt::Key_Return);
        EXPECT_TRUE(cel->isVisible());
        EXPECT_EQ(cel->text(), u"1-2-1903"_s);
        // No second message is announced, so leaving the cell must not report the full disk again.
        // The date that could not be stored still counts as a change, or it could be lost without
        // a question.
        veld(u"_SURN"_s)->setFocus();
        EXPECT_TRUE(venster->isGewijzigd());
    }
    // Room on the disk does not store anything by itself. The old date stands until the save
    // command, which first stores what the cell still holds and then closes it.
    EXPECT_EQ(geboren(), u"12-05-1965"_s);
    venster->bewaarBestand();
    EXPECT_EQ(geboren(), u"01-02-1903"_s);
    EXPECT_FALSE(cel->isVisible() || venster->isGewijzigd());

    TFrmKoppelen dialoog(venster.get(), [](ClsPersoonNieuw& wie) { return Database->voegPersoonToe(wie.persoon); });
    dialoog.toonKoppeling({}, {});
    dialoog.show();
    // Focus and key handling depend on the active window, so the dialog is made active before its
    // field is given the focus.
    QApplication::setActiveWindow(&dialoog);
    auto* datum = dialoog.findChild<QLineEdit*>(u"EdtDoopdatum"_s);
    datum->setFocus();
    QTest::keyClicks(datum, u"ooit"_s);
    meldingscript().verwacht(u"'ooit' is geen geldige datum"_s);
    // The click on OK takes the focus from the date, so the wrong text is reported and the dialog
    // does not go through with OK.
    QTest::mouseClick(dialoog.findChild<QPushButton*>(u"ButOk"_s), Qt::LeftButton);
    EXPECT_EQ(datum->selectedText(), u"ooit"_s);
    // This Escape is used up by the field, which becomes empty again. The dialog itself must stay
    // open.
    QTest::keyClick(datum, Qt::Key_Escape);
    EXPECT_TRUE(dialoog.isVisible());
    EXPECT_EQ(datum->text(), QString());
    dialoog.hide();
}

TEST_F(Persoonvenster, EveryFieldComesBack)
{
    // With this on, baptism and burial are shown beside birth and death. Otherwise some of those
    // fields would be hidden and could not be typed in.
    PreferencesScreenMain.ShowBaptismAndBurialDate = true;
    const auto terug = qScopeGuard([] { PreferencesScreenMain.ShowBaptismAndBurialDate = false; });
    start(maakBoom([&](Testboom& boom) {
        const auto jan = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1850);
        boom->voegKoppelingToe({jan, boom.persoon(u"Anna"_s, u"Zwart"_s, 0), ktPartner, 1});
        ClsMateriaalJoinRecord koppeling; // the fields of a picture need one
        boom->voegMateriaalToe(jan, itemPersoon, ClsMateriaalRecord(1), koppeling, false);
    }));
    // The fields of a relation need a partner, so there is no use in going on without one.
    ASSERT_EQ(huidigePersoon->partners.aantal(), 1);
    const auto inhoud = [](const QWidget* control) {
        const auto* memo = qobject_cast<const QPlainTextEdit*>(control);
        // A QPlainTextEdit has no property named text, so its contents are asked for separately.
        return memo ? memo->toPlainText() : control->property("text").toString();
    };

    QMap<QString, QString> teksten; // by the control's name
    QStringList vakken;
    auto* boek = venster->findChild<QTabWidget*>(u"PageMain"_s);
    const auto controls = venster->findChildren<QWidget*>(QRegularExpression(u"^_[A-Z]"_s));
    for (QWidget* control : controls) {
        // A field on a page that is not in front cannot take the focus, so its page is turned to
        // first.
        for (int pagina = 0; pagina < boek->count(); ++pagina)
            if (boek->widget(pagina)->isAncestorOf(control))
                boek->setCurrentIndex(pagina);
        const QString code = control->objectName();
        if (auto* vak = qobject_cast<QAbstractButton*>(control); vak && vak->isCheckable()) {
            // Only a box that is still off is clicked, as a second click would clear one that is
            // on already.
            if (!vak->isChecked())
                vak->click();
            vakken << code;
        } else if (qobject_cast<QLineEdit*>(control) || qobject_cast<QPlainTextEdit*>(control)) {
            control->setFocus();
            EXPECT_FALSE(QAccessible::queryAccessibleInterface(control)->text(QAccessible::Name).isEmpty())
                << code.toStdString() << " has no name to be read out";
            // The number grows with the texts so far, which tells the fields apart. The first gets
            // 10, giving 20-05-1875 for a date (10 + 10 % 18) and 04:20 for a time (10 % 50 + 10).
            // Days stay within 10 to 27 and minutes within 10 to 59, so every value is valid.
            const int nummer = 10 + int(teksten.size());
            const bool isDatum = code.contains(u"DATE"_s) || code == u"_RELASTAR"_s;
            const QString nieuw = isDatum                    ? u"%1-05-1875"_s.arg(10 + nummer % 18)
                                  : code.endsWith(u"TIME"_s) ? u"04:%1"_s.arg(nummer % 50 + 10)
                                  : code == u"_BIRTWEIG"_s || code == u"_BIRTLENG"_s ? QString::number(nummer)
                                                                                     : u"%1 tekst"_s.arg(nummer);
            typ(code, nieuw);
            teksten[code] = nieuw;
            // Two controls for one field overwrite each other, so both are expected to hold what
            // was typed last. This works in either order: the one ending in 2 sets the other, and
            // the plain one updates its twin if that came first.
            if (code.endsWith(u'2')) // the same field in another place
                teksten[code.chopped(1)] = nieuw;
            else if (teksten.contains(code + u'2'))
                teksten[code + u'2'] = nieuw;
        }
    }
    // Without these lower bounds a search that finds few controls, or none, would let the test
    // pass with hardly anything checked.
    EXPECT_GE(teksten.size(), 48);
    EXPECT_GE(vakken.size(), 18);
    venster->actie("ActBestandSave")->trigger();
    ASSERT_TRUE(venster->sluitBestandMetVraag(false));
    venster->openBestand(pad);
    for (const auto& [code, text] : teksten.asKeyValueRange())
        EXPECT_EQ(inhoud(veld(code)), text) << code.toStdString();
    // All boxes were clicked, but _DIVSPOK and _DIVREG exclude each other and the latter is the
    // one that stays on.
    for (const QString& code : vakken)
        EXPECT_EQ(static_cast<QAbstractButton*>(veld(code))->isChecked(), code != u"_DIVSPOK"_s) << code.toStdString();
}

TEST_F(Persoonvenster, LinksAndUnlinksWhoIsInTheTree)
{
    std::uint32_t jan = 0, piet = 0, anna = 0;
    start(maakBoom([&](Testboom& boom) {
        jan = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1850);
        piet = boom.persoon(u"Piet"_s, u"Berg"_s, 1, 1876);
        anna = boom.persoon(u"Anna"_s, u"Bakker"_s, 0, 1853);
        for (int i = 0; i < 20; ++i)
            boom.persoon(u"Kees"_s, u"Vos%1"_s.arg(i));
    }));
    venster->gaNaarPersoon(jan);
    // The search takes the surname and the start of the first name, in that order. With "berg"
    // alone both Jan and Piet would fit.
    metDialogen("KindKoppelen", {u"berg pie\n"_s}, u"koppelen"_s);
    ASSERT_EQ(huidigePersoon->kinderen.aantal(), 1);
    EXPECT_EQ(huidigePersoon->kinderen[0].persoon.idGet(), piet);

    // Answer 6 makes Anna a parent of Jan's child as well, which is why Piet has two parents two
    // steps further on.
    meldingscript().verwacht(u"Is Anna Bakker de biologische moeder"_s, 6);
    metDialogen("RelatieKoppelen", {u"anna\n"_s});
    venster->gaNaarPersoon(piet);
    ASSERT_EQ(huidigePersoon->ouders.aantal(), 2);
    meldingscript().verwacht(u"Ook koppelen aan"_s, 6);
    // Trijn is linked to the second parent too, because of the answer. The family counts Piet
    // himself, so it has two members, and Anna has two children.
    metDialogen("GezinZuster", {u"Trijn\n"_s});
    EXPECT_EQ(huidigePersoon->gezin.aantal(), 2);
    EXPECT_EQ(ClsPersoonHoofdvenster(anna).kinderen.aantal(), 2);

    // What the list of parents offers, and that there can be no third one by birth.
    auto* ouders = venster->findChild<Rooster*>(u"GrdOuder"_s);
    ouders->zetHuidigeRij(0);
    // Set before the event is sent, since an open menu keeps control until it closes. The timer
    // fires while the menu is open, looks at it and closes it.
    QTimer::singleShot(0, [&] {
        QWidget* menu = QApplication::activePopupWidget();
        ASSERT_TRUE(menu);
        if (const QString map = qEnvironmentVariable("KWISTEL_BEELDEN"); !map.isEmpty())
            menu->grab().save(map + u"/menu.png"_s);
        menu->close();
    });
    QContextMenuEvent rechts(QContextMenuEvent::Keyboard, QPoint(5, 5), ouders->mapToGlobal(QPoint(5, 5)));
    QCoreApplication::sendEvent(ouders, &rechts);
    meldingscript().verwacht(u"Er is al een biologische vader aanwezig."_s);
    metDialogen("VaderKoppelen", {u"kees\n"_s, u"\x1b"_s}); // the dialog stays, for somebody else
    EXPECT_EQ(huidigePersoon->ouders.aantal(), 2);
    meldingscript().verwacht(u"Er is al een biologische vader aanwezig."_s);
    // Counted beforehand, because Vader1 makes a new person. When the link is refused, Wim must be
    // gone from the tree again.
    const int personen = Database->personenlijst.aantalPersonen();
    metDialogen("Vader1", {u"Wim\n"_s, u"\x1b"_s});
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), personen); // nobody stays behind

    // Removing one parent asks about that link first and then about the other parent. Both are
    // answered with 6, so none is left.
    meldingscript().verwacht(u"Koppeling opheffen tussen kind"_s, 6);
    meldingscript().verwacht(u"Ook de koppeling opheffen"_s, 6);
    venster->actie("Ouderverwijderen1")->trigger();
    EXPECT_EQ(huidigePersoon->ouders.aantal(), 0);
}

TEST_F(Persoonvenster, ACoupleThatMarriesAgainHasTwoRelations)
{
    std::uint32_t jan = 0, piet = 0;
    start(maakBoom([&](Testboom& boom) {
        jan = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1850);
        piet = boom.persoon(u"Piet"_s, u"Berg"_s, 1, 1876);
        const auto anna = boom.persoon(u"Anna"_s, u"Bakker"_s, 0);
        boom->voegKoppelingToe({jan, anna, ktPartner, 1});
        // Piet is linked to both parents under relation 1. That number has to stay with the
        // children when the couple gets a second relation.
        for (const std::uint32_t ouder : {jan, anna})
            boom->voegKoppelingToe({ouder, piet, ktKind, 1});
    }));
    venster->gaNaarPersoon(jan);
    typ(u"_RELASTAR"_s, u"1875"_s);
    metDialogen("RelatieKoppelen", {u"anna\n"_s});
    ASSERT_EQ(huidigePersoon->partners.aantal(), 2);
    EXPECT_EQ(tekst(u"_RELASTAR"_s), QString()); // what is typed now is about the new one
    typ(u"_RELASTAR"_s, u"1885"_s);
    // Relation 1, dated 1875, comes first and the new one of 1885 second. The new one is still the
    // current partner, so typing its date has not moved the window to the old relation.
    EXPECT_EQ(huidigePersoon->relaties[0].record.relatieId, 1u);
    EXPECT_EQ(huidigePersoon->partnerIndex, 1);

    venster->gaNaarPersoon(piet);
    meldingscript().verwacht(u"Ook koppelen aan"_s, 6);
    metDialogen("GezinZuster", {u"Trijn\n"_s});
    for (const ClsPersoonKoppeling& kind : ClsPersoonHoofdvenster(jan).kinderen)
        EXPECT_EQ(kind.koppeling.relatieId, 1u);

    venster->gaNaarPersoon(jan);
    // The expected text runs on past the line break, so the question must also go on to speak of
    // the data. The pattern of the first line alone would not show that.
    meldingscript().verwacht(u"Koppeling opheffen tussen Jan Berg en Anna Bakker?\nDe gegevens"_s, 7);
    venster->actie("RelatieVerwijderen")->trigger();
}

TEST_F(Persoonvenster, AsksWhichWifeIsTheMother)
{
    std::uint32_t piet = 0;
    start(maakBoom([&](Testboom& boom) {
        const auto jan = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1850);
        piet = boom.persoon(u"Piet"_s, u"Berg"_s, 1, 1876);
        boom->voegKoppelingToe({jan, boom.persoon(u"Anna"_s, u"Bakker"_s, 0), ktPartner, 1});
        boom->voegKoppelingToe({jan, boom.persoon(u"Els"_s, u"Vos"_s, 0), ktPartner, 2});
    }));
    venster->gaNaarPersoon(piet);
    QString moeder;
    QTimer keuze;
    // The selection dialog opens while metDialogen is still at work, so a timer looks for it every
    // 5 ms. It leaves other windows alone, and also a dialog that already has its result, which
    // would otherwise be answered twice.
    QObject::connect(&keuze, &QTimer::timeout, [&] {
        auto* dialoog = qobject_cast<TFrmPersoonSelecteren*>(QApplication::activeModalWidget());
        if (!dialoog || dialoog->modaalResultaat())
            return;
        auto* lijst = dialoog->findChild<QListWidget*>();
        QTest::keyClick(lijst, Qt::Key_Down);
        QTest::keyClick(lijst, Qt::Key_Space);
        // The name is read from the row that was ticked, so the test does not depend on the order
        // in which Anna and Els are listed.
        moeder = lijst->currentItem()->text();
        beeld(u"selecteren"_s);
        dialoog->findChild<QPushButton*>(u"ButOk"_s)->click();
    });
    keuze.start(5);
    meldingscript().verwacht(u"Ook koppelen aan een van de partners van Jan Berg?"_s, 6);
    metDialogen("VaderKoppelen", {u"jan\n"_s});
    ASSERT_EQ(huidigePersoon->ouders.aantal(), 2);
    EXPECT_EQ(Database->naamVanPersoon(huidigePersoon->ouders[1].persoon), moeder);
}

TEST_F(Persoonvenster, WhatTheDiskRefusesStaysInItsField)
{
    start(maakBoom([&](Testboom& boom) {
        boom.persoon(u"Jan"_s, u"Berg"_s);
        boom.persoon(u"Piet"_s, u"Bos"_s);
    }));
    {
        const Stroomuitval schijf(0);
        // Announces one refusal. It is called before each step that tries to store the surname, so
        // an attempt too many or too few shows up.
        const auto weigering = [] { meldingscript().verwacht(u"niet geopend worden"_s); };
        weigering();
        typ(u"_SURN"_s, u"Dijk"_s);
        EXPECT_EQ(tekst(u"_SURN"_s), u"Dijk"_s);
        weigering();
        venster->gaNaarPersoon(2);
        // The window must stay with Jan while his surname cannot be stored, or Dijk would be lost
        // or shown with Piet.
        EXPECT_EQ(huidigePersoon->persoonId, 1u);
        EXPECT_EQ(tekst(u"_SURN"_s), u"Dijk"_s);
        for (const auto& code : {u"_NAMENICK"_s, u"_SURN"_s, u"_NAMEFIRS"_s})
            veld(code)->setFocus(); // moving about never tries it again
        weigering();
        // Saving brings two messages in this order: the field that cannot be stored, and then the
        // save that failed because of it.
        meldingscript().verwacht(u"fout opgetreden tijdens het bewaren"_s);
        venster->actie("ActBestandSave")->trigger();
        meldingscript().verwacht(u"Wijzigingen opslaan?"_s, 2);
        EXPECT_FALSE(venster->close());
        EXPECT_TRUE(venster->isVisible());
    }
    // The disk works again from here. Dijk is not typed anew: going to Piet has to succeed now and
    // take along both the waiting surname and the new nickname.
    typ(u"_NAMENICK"_s, u"Janneman"_s);
    venster->gaNaarPersoon(2);
    EXPECT_EQ(huidigePersoon->persoonId, 2u);
    venster->gaNaarPersoon(1);
    EXPECT_EQ(huidigePersoon->persoonId, 1u);
    meldingscript().verwacht(u"Wijzigingen opslaan?"_s, 6);
    EXPECT_TRUE(venster->sluitBestandMetVraag(true));
    venster->openBestand(pad);
    EXPECT_EQ(tekst(u"_SURN"_s), u"Dijk"_s);
    EXPECT_EQ(tekst(u"_NAMENICK"_s), u"Janneman"_s);
}

TEST_F(Persoonvenster, ADialogLeavesTheOrderOfThePartnersAlone)
{
    std::uint32_t jan = 0, anna = 0, bet = 0, cor = 0;
    start(maakBoom([&](Testboom& boom) {
        jan = boom.persoon(u"Jan"_s, u"Berg"_s);
        anna = boom.persoon(u"Anna"_s, u"Bakker"_s, 0);
        bet = boom.persoon(u"Bet"_s, u"Smit"_s, 0);
        cor = boom.persoon(u"Cor"_s, u"Vos"_s, 0);
        int relatie = 0;
        // The number is raised before it is used, so Anna, Bet and Cor get relations 1, 2 and 3.
        for (const std::uint32_t partner : {anna, bet, cor})
            boom->voegKoppelingToe({jan, partner, ktPartner, std::uint32_t(++relatie)});
    }));
    venster->gaNaarPersoon(jan);
    const auto partner = [] { return huidigePersoon->huidigePartner().persoon.idGet(); };
    // Whoever is first is taken as found, so the test does not rely on how partners without a date
    // are ordered.
    const std::uint32_t eerste = partner();
    venster->findChild<QTabWidget*>(u"PageMain"_s)->setCurrentIndex(2);
    EXPECT_FALSE(venster->actie("ActBestandSave")->isEnabled());
    typ(u"_RELASTAR"_s, u"1880"_s, false); // dated partners come after the others
    EXPECT_TRUE(venster->actie("ActBestandSave")->isEnabled());
    // Stores the date without leaving the field, so the new order is due but not yet carried out
    // when the dialog opens.
    venster->veldVastleggen();
    QDialog vraag(venster.get());
    auto* knop = new QPushButton(&vraag);
    // Runs inside exec, after the dialog has taken over the focus. Reordering the partners then
    // would pull the focus back to the window or change the list under an open dialog.
    QTimer::singleShot(20, &vraag, [&] {
        QApplication::setActiveWindow(&vraag);
        knop->setFocus();
        EXPECT_EQ(QApplication::focusWidget(), knop);
        EXPECT_EQ(huidigePersoon->partners[0].persoon.idGet(), eerste);
        vraag.accept();
    });
    vraag.exec();
    typ(u"_RELASOUR"_s, u"Akte"_s);
    // The order changes only now that there is work in the window again. The same partner stays
    // current but is no longer at index 0, so the choice follows the person and not the place in
    // the list.
    EXPECT_EQ(partner(), eerste);
    EXPECT_NE(huidigePersoon->partners[0].persoon.idGet(), eerste);

    // The partner shown goes; the next one stays current wherever his date puts him.
    meldingscript().verwacht(u"Koppeling opheffen tussen"_s, 6);
    huidigePersoon->kiesPartner(0);
    venster->vensterVernieuwen();
    venster->actie("RelatieVerwijderen")->trigger();
    // After the removal another partner is current, whoever that is. The date of 1890 may move her
    // in the list, and she must still be the one shown.
    const std::uint32_t volgende = partner();
    typ(u"_RELASTAR"_s, u"1890"_s);
    EXPECT_EQ(partner(), volgende);
}

TEST_F(Persoonvenster, TicksTwinsAndPagesFollowThePerson)
{
    std::uint32_t jan = 0;
    start(maakBoom([&](Testboom& boom) {
        jan = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1850);
        boom->voegKoppelingToe({jan, boom.persoon(u"Anna"_s, u"Bakker"_s, 0), ktPartner, 1});
    }));
    venster->gaNaarPersoon(jan);
    auto* boek = venster->findChild<QTabWidget*>(u"PageMain"_s);
    EXPECT_TRUE(boek->isTabEnabled(2));
    boek->setCurrentIndex(1);
    typ(u"_BAPTDATE2"_s, u"19-5-1850"_s, false);
    // Typed in one place as 19-5-1850, the date appears in the other with two digits for the
    // month.
    EXPECT_EQ(tekst(u"_BAPTDATE"_s), u"19-05-1850"_s);
    auto* levenloos = qobject_cast<QCheckBox*>(veld(u"_STIL"_s));
    // Ticking this box copies the date of birth to the date of death, and that date is what keeps
    // the next box ticked.
    levenloos->click();
    EXPECT_EQ(tekst(u"_DEATDATE"_s), tekst(u"_BIRTDATE"_s));
    auto* overleden = qobject_cast<QCheckBox*>(veld(u"_DEAT"_s));
    overleden->click(); // there is a date of death
    EXPECT_TRUE(overleden->isChecked());

    venster->actie("ActGeslacht")->trigger();
    EXPECT_EQ(tekst(u"_SEX"_s), u"Vrouw"_s);
    boek->setCurrentIndex(2);
    auto* uitgesproken = qobject_cast<QRadioButton*>(veld(u"_DIVSPOK"_s));
    auto* geregistreerd = qobject_cast<QRadioButton*>(veld(u"_DIVREG"_s));
    uitgesproken->click();
    geregistreerd->click();
    EXPECT_TRUE(geregistreerd->isChecked() && !uitgesproken->isChecked());
    // Radio buttons that exclude each other cannot normally be cleared by a click. With Shift held
    // down the chosen one does go off, leaving none chosen.
    testwereld().ingedrukt = Qt::ShiftModifier;
    geregistreerd->click();
    EXPECT_FALSE(geregistreerd->isChecked());

    meldingscript().verwacht(u"Koppeling opheffen tussen Jan Berg en Anna Bakker?"_s, 6);
    venster->actie("RelatieVerwijderen")->trigger();
    // Without a partner the page of the relation has nothing to show, so it is disabled and the
    // window falls back to the first page.
    EXPECT_FALSE(boek->isTabEnabled(2));
    EXPECT_EQ(boek->currentIndex(), 0);
}

TEST_F(Persoonvenster, BaptismAndBurialStandInForBirthAndDeath)
{
    PreferencesScreenMain.ShowBaptismAndBurialDate = false;
    start(maakBoom([](Testboom& boom) {
        ClsPersoonHoofdvenster jan(boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1850));
        jan.wijzigVeld(u"_BAPTPLAC", u"Ede"_s);
        jan.wijzigVeld(u"_BURIDATE", u"1922"_s);
    }));
    // What counts is the widget's own hidden flag, as isVisible would also be false for a field on
    // a page that is not in front. Baptism has a place but gives way to the known birth, while
    // burial shows because there is no date of death.
    EXPECT_TRUE(veld(u"_BAPTDATE"_s)->isHidden());
    EXPECT_FALSE(veld(u"_BURIDATE"_s)->isHidden());
    // A single space empties the date. Baptism then takes the place of birth, and filling in the
    // death hides the burial again.
    typ(u"_BIRTDATE"_s, u" "_s);
    typ(u"_DEATDATE"_s, u"1922"_s);
    EXPECT_FALSE(veld(u"_BAPTDATE"_s)->isHidden());
    EXPECT_TRUE(veld(u"_BURIDATE"_s)->isHidden());
}

TEST_F(Persoonvenster, PanelsPagesAndMenusSayWhoAndWhat)
{
    std::uint32_t jan = 0, anna = 0;
    start(maakBoom([&](Testboom& boom) {
        jan = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1850);
        anna = boom.persoon(u"Anna"_s, u"Bakker"_s, 0, 1853);
        const auto els = boom.persoon(u"Els"_s, u"Vos"_s, 0, 1855);
        boom->voegKoppelingToe({jan, anna, ktPartner, 1});
        boom->voegKoppelingToe({jan, els, ktPartner, 2});
        for (const auto& kind :
             {boom.persoon(u"Piet"_s, u"Berg"_s, 1, 1876), boom.persoon(u"Mina"_s, u"Berg"_s, 0, 1878)})
            for (const auto ouder : {jan, anna})
                boom->voegKoppelingToe({ouder, kind, ktKind, 1});
    }));
    venster->gaNaarPersoon(jan);
    const auto menu = [&](const char* naam) {
        auto* lijst = venster->findChild<QMenu*>(QLatin1String(naam));
        // The menus are filled at the moment they are about to show. Sending the signal does that
        // without opening them, and from each entry only the part before the first comma is kept.
        Q_EMIT lijst->aboutToShow();
        QStringList regels;
        for (const QAction* keuze : lijst->actions())
            regels << keuze->text().section(u',', 0, 0);
        return regels.join(u"; "_s).toStdString();
    };
    EXPECT_EQ(menu("PupGotoKind2"), "zoon Piet Berg; dochter Mina Berg");
    venster->gaNaarPersoon(huidigePersoon->kinderen[0].persoon.idGet());
    // Piet is in his own family list without a word for the kinship, while Mina is named as his
    // sister.
    EXPECT_EQ(menu("PupGotoGezin2"), "Piet Berg; zus Mina Berg");
    venster->gaNaarPersoon(jan);

    // Each form of relation comes back to its own page, and the page of a relation to whoever was looking at it.
    auto* boek = venster->findChild<QTabWidget*>(u"PageMain"_s);
    auto* meer = venster->findChild<QTabWidget*>(u"PageHuwelijk"_s);
    huidigePersoon->kiesPartner(0);
    huidigePersoon->wijzigRelatievorm(rvHuwelijk);
    venster->vensterVernieuwen();
    boek->setCurrentIndex(2);
    // Leaves the first relation at its second inner page. This is what has to come back when that
    // partner is chosen again at the end.
    meer->setCurrentIndex(1);
    huidigePersoon->kiesPartner(1);
    auto* vormen = venster->findChild<QMenu*>(u"MenuRelatievorm"_s);
    Q_EMIT vormen->aboutToShow();
    EXPECT_EQ(vormen->actions().last()->text(), u"&Geen relatie"_s);
    vormen->actions().last()->trigger();
    EXPECT_FALSE(boek->isTabEnabled(2));
    EXPECT_EQ(boek->currentIndex(), 0);
    huidigePersoon->wijzigRelatievorm(rvSamenleven);
    venster->vensterVernieuwen();
    // The window had dropped to page 0 because there was no relation. Once there is one again it
    // returns to page 2, and to inner page 0, since this relation was never at the other.
    EXPECT_EQ(boek->currentIndex(), 2);
    EXPECT_EQ(meer->currentIndex(), 0);
    EXPECT_EQ(tekst(u"lblHuwelijk"_s), u"Samenleven"_s);
    huidigePersoon->kiesPartner(0);
    venster->vensterVernieuwen();
    EXPECT_EQ(meer->currentIndex(), 1);

    EXPECT_EQ(tekst(u"LblBegraven"_s), u"Bgr"_s);
    huidigePersoon->zetVlag(u"_CREM", true);
    venster->vensterVernieuwen();
    EXPECT_EQ(tekst(u"LblBegraven"_s), u"Crm"_s);
    EXPECT_EQ(tekst(u"lblBegrafenis"_s), u"Crematie"_s);

    // The panel's heading has a colour only while something is still to be looked up, so an
    // invalid colour stands for nothing to do.
    EXPECT_FALSE(veld(u"PnlUitzoeken"_s)->property("kopkleur").value<QColor>().isValid());
    qobject_cast<QCheckBox*>(veld(u"_INQUBIRT"_s))->click();
    EXPECT_TRUE(veld(u"PnlUitzoeken"_s)->property("kopkleur").value<QColor>().isValid());

    venster->actie("MitToonNotitie")->trigger();
    EXPECT_TRUE(veld(u"pnlGeboorteNotitie"_s)->isHidden());
    venster->actie("MitToonNotitie")->trigger();
    EXPECT_FALSE(veld(u"pnlGeboorteNotitie"_s)->isHidden());
}

namespace
{
// The labels and buttons in sight that have less room than their texts ask for.
QStringList afgekapt(const QWidget* venster)
{
    QStringList uit;
    const auto kijk = [&](const QWidget* deel) {
        // Widgets out of sight are passed over, as their size says nothing until their page has
        // been laid out. Too little room in either direction counts.
        if (deel->isVisible() &&
            (deel->width() < deel->sizeHint().width() || deel->height() < deel->sizeHint().height()))
            uit << deel->objectName() + u" in "_s + deel->parentWidget()->objectName();
    };
    for (const auto* knop : venster->findChildren<QAbstractButton*>())
        if (!qobject_cast<const QTabBar*>(knop->parentWidget()))
            kijk(knop);
    for (const auto* label : venster->findChildren<QLabel*>())
        if (!label->wordWrap() && label->pixmap(Qt::ReturnByValue).isNull())
            kijk(label);
    return uit;
}
} // namespace

// Pictures for the eye: KWISTEL_BEELDEN names the folder, KWISTEL_BOOM another tree than the small one.
TEST_F(Persoonvenster, PagesFitAtEveryFontSize)
{
    std::uint32_t jan = 0;
    QString boom = maakBoom([&](Testboom& boom) {
        jan = boom.persoon(u"Jan Willem"_s, u"Berg"_s, 1, 1850);
        const auto anna = boom.persoon(u"Anna"_s, u"Bakker"_s, 0, 1853);
        boom->voegKoppelingToe({jan, anna, ktPartner, 1});
        const auto zoon = boom.persoon(u"Pieter"_s, u"Berg"_s, 1, 1876);
        for (const auto ouder : {jan, anna})
            boom->voegKoppelingToe({ouder, zoon, ktKind, 1});
        boom->voegKoppelingToe({jan, anna, ktGetuigeGeboorte});
        ClsPersoonHoofdvenster persoon(jan);
        persoon.zetVlag(u"_MARR", true);
        for (const auto& [code, text] :
             {std::pair{u"_NOTE"_s, u"Landbouwer op de hoeve Nieuw Erf."_s}, std::pair{u"_RELASTAR"_s, u"03-06-1875"_s},
              std::pair{u"_RELAPLAC"_s, u"Ede"_s}, std::pair{u"_BIRTPLAC"_s, u"Ede"_s},
              std::pair{u"_DEATDATE"_s, u"03-11-1922"_s}, std::pair{u"_DEATPLAC"_s, u"Utrecht"_s}})
            persoon.wijzigVeld(code, text);
    });
    if (const QString andere = qEnvironmentVariable("KWISTEL_BOOM"); !andere.isEmpty()) {
        boom = testmap() + u"Andere.kwsb"_s;
        // Another tree is copied to the test folder first, so the tests never write in the file
        // that was named. Its first person is then shown instead of Jan.
        ASSERT_TRUE(QFile::copy(andere, boom));
        jan = 1;
    }
    for (const QSize maat : {QSize(1001, 700), QSize(1600, 1000)}) // the standard width grows with the letters
        for (const int letter : {8, 10, 12, 15}) {
            // Letter and screen size are set before start, so that the window is built with them.
            // Two sizes and four letters give eight windows.
            PreferencesMain.FontSize = letter;
            NsStyle::pasUiterlijkToe();
            NsProgrammaSettings::MainScreen.ScreenWidth = maat.width();
            NsProgrammaSettings::MainScreen.ScreenHeight = maat.height();
            start(boom);
            venster->instellingenToepassen(letter, false);
            venster->gaNaarPersoon(jan);
            auto* boek = venster->findChild<QTabWidget*>(u"PageMain"_s);
            for (int pagina = 0; pagina < boek->count(); ++pagina)
                if (boek->isTabVisible(pagina)) {
                    boek->setCurrentIndex(pagina);
                    QCoreApplication::processEvents();
                    // Compared as one string, so that a failure names each widget that is cut off
                    // and its parent.
                    EXPECT_EQ(afgekapt(venster.get()).join(u'\n').toStdString(), "") << letter << " page " << pagina;
                    for (const auto* rol : boek->widget(pagina)->findChildren<QScrollArea*>())
                        EXPECT_FALSE(rol->horizontalScrollBar()->isVisible()) << letter << " page " << pagina;
                    beeld(u"p%1-%2-%3"_s.arg(maat.width()).arg(letter, 2, 10, QChar(u'0')).arg(pagina));
                }
            // Bounding changes the size only when it is too large: 1040 by 700 within 1001 by 700
            // becomes 1001 by 700 and no longer equals itself.
            EXPECT_EQ(venster->size(), venster->size().boundedTo(maat)) << letter << ": the pages made it grow";
            venster->sluitBestandMetVraag(false);
            beeld(u"p%1-%2-leeg"_s.arg(maat.width()).arg(letter, 2, 10, QChar(u'0')));
            // The window goes before the next letter size is set, so that no old window is left to
            // be restyled.
            venster.reset();
        }
    // The size of the letters is global, so later tests would otherwise run with 15.
    PreferencesMain.FontSize = 12;
    NsStyle::pasUiterlijkToe();
}

TEST_F(Persoonvenster, WhereTabStopsShowsIt)
{
    start(maakBoom([](Testboom& boom) { boom.persoon(u"Jan"_s, u"Berg"_s); }));
    // A widget draws its focus only in an active window, and without that every comparison below
    // would fail.
    QApplication::setActiveWindow(venster.get());
    auto* paginas = venster->findChild<QTabWidget*>(u"PageMain"_s);
    for (int pagina = 0; pagina < paginas->count(); ++pagina) {
        if (!paginas->isTabEnabled(pagina) || !paginas->isTabVisible(pagina))
            continue;
        paginas->setCurrentIndex(pagina);
        veld(u"_CODE"_s)->setFocus();
        QWidget* plek = venster->focusWidget();
        for (int stappen = 0; stappen < 60; ++stappen) {
            // The same widget is pictured with the focus and again after Tab has taken it away.
            // Equal pictures mean that nobody can see where he is.
            const QImage hier = plek->grab().toImage();
            QTest::keyClick(plek, Qt::Key_Tab);
            EXPECT_NE(plek->grab().toImage(), hier)
                << pagina << ' ' << plek->metaObject()->className() << ' ' << plek->objectName().toStdString();
            plek = venster->focusWidget();
            // One round ends where it began, at _CODE. The limit of 60 stops a Tab order that
            // never comes back there, and the check after the loop then reports it.
            if (plek == veld(u"_CODE"_s))
                break;
        }
        EXPECT_EQ(plek, veld(u"_CODE"_s));
    }
}
