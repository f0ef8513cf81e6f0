/*
 * Drives the commands, menus and pages of the main window through one fixture, which writes a
 * small tree to disk and opens it in the window. From then on the globals Database, huidigePersoon
 * and alleenLezenModus carry the state, and the tests look up actions and widgets by object name.
 * A message that a command will raise has to be announced to meldingscript() before the command is
 * triggered. In the family tree the persons are numbered in order of creation: Piet 1, Jan 2, Anna
 * 3, Klaas 4.
 */
#include "database/clsWerkmap.h"
#include "hulp/persoonvenster.h"
#include "services/nsBestand.h"
#include "services/vensters/clsKwistelHelp.h"
#include "storage/nsDeelbestanden.h"

// Every command of the main window, in every state that it can be in.

namespace
{
struct Opdrachten : Persoonvenster {
    Opdrachten() { start(); }
    ~Opdrachten() override
    {
        ClsKwistelHelp::sluit(); // as the end of the program does
        // This is a global, so a read-only test would otherwise pass its mode on to the next one.
        alleenLezenModus = false;
    }
    void sluit()
    {
        // Drops the edits of a test, so that closing finds no changes to keep. Database is null
        // when no tree is open.
        if (Database)
            Database->zetGewijzigd(false);
        venster->sluitBestandMetVraag(false);
    }
    // Writes a new tree and opens it in place of the present one. 0 gives an empty tree, 1 gives
    // Piet alone, and a higher number gives the whole family: Jan and Anna as partners, Piet and
    // Klaas as their children. So open(2) and open(4) differ in file name, not in persons.
    void open(int personen)
    {
        sluit();
        {
            // The inner block ends the builder before the window opens the same file; only pad is
            // kept.
            Testboom boom(u"Boom%1"_s.arg(personen));
            // Piet is made first, so he has the same number in every tree that is not empty. In an
            // empty tree the current person becomes 0.
            const auto piet = personen > 0 ? boom.persoon(u"Piet"_s, u"Berg"_s, 1, 1876) : 0;
            if (personen > 1) {
                const auto jan = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1850),
                           anna = boom.persoon(u"Anna"_s, u"Bakker"_s, 0, 1853),
                           klaas = boom.persoon(u"Klaas"_s, u"Berg"_s, 1, 1879);
                for (const auto kind : {piet, klaas})
                    for (const auto ouder : {jan, anna})
                        boom->voegKoppelingToe({ouder, kind, ktKind});
                boom->voegKoppelingToe({jan, anna, ktPartner, 1});
            }
            boom->header.huidigePersoon = piet;
            EXPECT_TRUE(boom->bewaar());
            pad = boom.pad;
        }
        venster->openBestand(pad);
        ASSERT_TRUE(Database);
    }
    // Gives null when no child of the window has both this name and this type.
    template <class Control> Control* vind(const char* naam) const
    {
        return venster->findChild<Control*>(QLatin1String(naam));
    }
};
} // namespace

TEST_F(Opdrachten, EveryKeyBelongsToOneCommandAndReachesIt)
{
    open(4);
    QMap<QKeySequence, QString> toetsen;
    for (const QAction* opdracht : venster->findChildren<QAction*>())
        for (const QKeySequence& toets : opdracht->shortcuts()) {
            // On a clash the map still holds the first owner, so the message can name both
            // commands.
            EXPECT_FALSE(toetsen.contains(toets))
                << toets.toString().toStdString() << ": " << toetsen[toets].toStdString() << " and "
                << opdracht->objectName().toStdString();
            toetsen[toets] = opdracht->objectName();
        }
    // What fields do with a key themselves: moving and editing.
    const QStringList vanVelden = {u"Ctrl+Z"_s,  u"Ctrl+X"_s,    u"Ctrl+C"_s,     u"Ctrl+V"_s,
                                   u"Ctrl+A"_s,  u"Ctrl+Left"_s, u"Ctrl+Right"_s, u"Ctrl+Home"_s,
                                   u"Ctrl+Up"_s, u"Ctrl+Down"_s, u"Left"_s,       u"Right"_s};
    for (QWidget* veld : {vind<QWidget>("_SURN"), vind<QWidget>("_NOTE"), vind<QWidget>("GrdKind")})
        for (auto toets = toetsen.cbegin(); toets != toetsen.cend(); ++toets) {
            const QKeyCombination druk = toets.key()[0];
            // Qt sends ShortcutOverride to the field before it fires a shortcut. A field that
            // accepts it keeps the key for itself, and the command would not be reached while that
            // field has the focus.
            QKeyEvent vraag(QEvent::ShortcutOverride, druk.key(), druk.keyboardModifiers());
            vraag.ignore();
            QCoreApplication::sendEvent(veld, &vraag);
            EXPECT_TRUE(!vraag.isAccepted() || vanVelden.contains(toets.key().toString()))
                << veld->objectName().toStdString() << " takes " << toets.key().toString().toStdString() << " from "
                << toets->toStdString();
        }
}

// Many subjects add rows to the same menus.
TEST_F(Opdrachten, EveryRowOfAMenuHasALetterOfItsOwn)
{
    open(4);
    venster->gaNaarPersoon(2); // Jan, with Anna
    // Lists of names are searched by their first letter.
    const QStringList lijsten = {u"Onderhoud1"_s,    u"Rapporten2"_s,      u"Knoppenbalk1"_s, u"MenuVenster"_s,
                                 u"PupGotoGezin2"_s, u"PupGotoPartner2"_s, u"PupGotoKind2"_s, u"menuKwistel"_s};
    // Checks one menu and then, by calling itself, the menus below it. Letters need to be unique
    // within one menu only, so each call starts with an empty set.
    const std::function<void(QWidget*)> bekijk = [&](QWidget* menu) {
        QSet<QKeySequence> letters;
        // Starting as true makes a line in the first row fail, just like two lines in succession.
        // The check below also refuses a line as the last row.
        bool naLijn = true;
        for (const QAction* rij : menu->actions()) {
            SCOPED_TRACE((menu->objectName() + u": "_s + rij->text()).toStdString());
            EXPECT_FALSE(rij->isSeparator() && (naLijn || rij == menu->actions().constLast()));
            naLijn = rij->isSeparator();
            if (const QKeySequence letter = QKeySequence::mnemonic(rij->text()); !letter.isEmpty()) {
                EXPECT_FALSE(letters.contains(letter));
                letters << letter;
            } else {
                EXPECT_TRUE(rij->isSeparator() || lijsten.contains(menu->objectName()) ||
                            qobject_cast<QMenuBar*>(menu));
            }
            if (rij->menu()) {
                // Menus may fill themselves at this signal, so it has to come before their rows
                // are read.
                Q_EMIT rij->menu()->aboutToShow();
                bekijk(rij->menu());
            }
        }
    };
    bekijk(venster->findChild<QMenuBar*>());
}

TEST_F(Opdrachten, RecentTreesAreOfferedWhenTheyCanBeOpened)
{
    QStringList paden;
    for (const int personen : {0, 1, 2, 4}) {
        open(personen);
        paden << pad;
    }
    // Of the four trees, the third is now gone from disk and the second has its working folder
    // held by elders, as another session would do. The fourth is the one still open. That leaves
    // the first as the only one to choose, and as the oldest it stands last.
    ASSERT_TRUE(QFile::remove(paden[2]));
    ASSERT_TRUE(QDir().mkpath(NsBestand::werkmapVanStamboom(paden[1])));
    ClsWerkmap elders(NsBestand::werkmapVanStamboom(paden[1]));
    ASSERT_TRUE(elders.neem());

    auto* menu = vind<QMenu>("PupBestandenlijst");
    Q_EMIT menu->aboutToShow();
    QStringList rijen;
    // A plus marks a row that can be chosen, a minus one that is greyed out.
    for (const QAction* rij : menu->actions())
        rijen << (rij->isEnabled() ? u"+"_s : u"-"_s) + rij->text();
    ASSERT_EQ(rijen,
              (QStringList{u'-' + paden[3], u"-[Geopend in andere Kwistel-sessie] "_s + paden[1], u'+' + paden[0]}));
    menu->actions().constLast()->trigger();
    EXPECT_EQ(Database->stamboompad, paden[0]);
}

TEST_F(Opdrachten, EveryTabCanBeReadAtTheStandardSize)
{
    open(4);
    venster->gaNaarPersoon(2); // Jan, with Anna
    auto* boek = vind<QTabWidget>("PageMain");
    // The share of its text width that a tab must exceed: a title of 100 pixels needs more than 80
    // beside the list, and more than 100 without it.
    const QTabBar* tabs = boek->tabBar();
    // Beside the person list the letters may be smaller.
    for (const auto& [metLijst, deel] : {std::pair{true, 0.8}, std::pair{false, 1.0}}) {
        PreferencesScreenMain.ShowPersons = metLijst;
        venster->actie("ActVensterStandaardInstelling")->trigger();
        QCoreApplication::processEvents();
        // With an icon on every tab there is the least room left for the text.
        for (int i = 0; i < boek->count(); ++i)
            boek->setTabIcon(i, venster->actie("ActHelp")->icon());
        QCoreApplication::processEvents();
        for (int i = 0; i < boek->count(); ++i)
            if (boek->isTabVisible(i)) {
                SCOPED_TRACE(boek->tabText(i).toStdString());
                EXPECT_GT(tabs->tabRect(i).width(), deel * tabs->fontMetrics().horizontalAdvance(boek->tabText(i)));
                // A tab that ends beyond the book would be cut off or scrolled out of sight.
                EXPECT_LE(tabs->tabRect(i).right(), boek->width());
            }
    }
}

TEST_F(Opdrachten, WhatCanBeChosenWorksInEveryState)
{
    // Whoever opens a dialog or a menu is answered with Esc.
    QTimer escape;
    // trigger() does not return while a dialog or menu runs its own event loop. The timer ticks
    // inside that loop and closes what is on top, a menu before a dialog.
    QObject::connect(&escape, &QTimer::timeout, [] {
        if (QWidget* menu = QApplication::activePopupWidget())
            menu->close();
        else if (auto* dialoog = qobject_cast<QDialog*>(QApplication::activeModalWidget()))
            dialoog->reject();
    });
    escape.start(5);
    struct Stand {
        const char* naam;
        int personen; // -1: no tree
        bool alleenLezen;
        int opdrachten; // at least so many; more may come
    };
    for (const Stand& stand :
         {Stand{"no tree", -1, false, 5}, Stand{"empty", 0, false, 9}, Stand{"one person", 1, false, 25},
          Stand{"family", 4, false, 30}, Stand{"read-only", 4, true, 12}}) {
        // Nothing is closed here, so the stand without a tree has to come first.
        if (stand.personen >= 0)
            open(stand.personen);
        alleenLezenModus = stand.alleenLezen;
        venster->menuStatusBijwerken();
        // Collected before anything is triggered, because commands can change what is enabled.
        // Actions with a submenu are left out, as are those that belong to another object than the
        // window.
        QList<QAction*> kan;
        for (QAction* opdracht : venster->findChildren<QAction*>())
            if (opdracht->isEnabled() && opdracht->parent() == venster.get() && !opdracht->menu())
                kan << opdracht;
        EXPECT_GE(kan.size(), stand.opdrachten) << stand.naam;
        for (QAction* opdracht : kan) {
            const QString naam = opdracht->objectName();
            SCOPED_TRACE(stand.naam + (": " + naam.toStdString()));
            // Closing the tree or switching read-only would change the stand for the commands that
            // follow.
            if (naam == u"ActBestandAfsluiten"_s || naam == u"menuBestandSluiten"_s || naam == u"mitReadOnly"_s)
                continue;
            if (naam == u"MenuStamboomIntegriteit"_s || naam == u"MenuStamboomReparatie"_s)
                continue; // they take the tree over for a while, and have tests of their own
            if (naam == u"MenuPersoonControleer"_s)
                meldingscript().verwacht(u"nog niet gekozen"_s);
            // Depends on what earlier commands did to the tree, so it is asked just before the
            // trigger.
            if (naam == u"ActBestandVeiligheidskopie"_s && venster->isGewijzigd())
                meldingscript().verwacht(u"Wijzigingen eerst opslaan?"_s);
            if (naam == u"MenuHelpOnlineSupport"_s || naam == u"MenuDoneer"_s)
                meldingscript().verwacht(u"geen adres"_s);
            if (naam == u"MenuSTamboomTussenvoegselsConverteren"_s)
                meldingscript().verwacht(u"Tussenvoegsels converteren?"_s);
            if (naam.startsWith(u"ActOvz"_s)) // this program folder has no templates
                meldingscript().verwacht(u"Rapport niet gevonden"_s);
            if (naam == u"ActPersoonVerwijder"_s)
                meldingscript().verwacht(u"Bent u zeker"_s, 0);
            opdracht->trigger();
            QCoreApplication::processEvents();
            // An announced message that did not come is still in the script and fails here, under
            // the name of its command.
            EXPECT_TRUE(meldingscript().isLeeg());
            // Database is reached only in the read-only stand, which has a tree.
            EXPECT_FALSE(stand.alleenLezen && Database->isGewijzigd());
        }
    }
}

// What was open before has no part in it.
TEST_F(Opdrachten, WhichMenusOpenDependsOnThePresentStateOnly)
{
    const auto menus = [&](int personen) { // -1: no tree
        personen < 0 ? sluit() : open(personen);
        venster->menuStatusBijwerken();
        QStringList uit;
        for (const QMenu* menu : venster->findChildren<QMenu*>())
            if (menu->isEnabled())
                uit << menu->objectName();
        return uit.join(u' ').toStdString();
    };
    // Keeps the enabled menus from the first visit to each stand; later visits must give the same
    // list.
    std::map<int, std::string> eerst;
    for (const int personen : {-1, 0, 1, 4, -1, 4, 0, 1, 0, -1, 1}) {
        const auto [stand, isNieuw] = eerst.try_emplace(personen, menus(personen));
        EXPECT_EQ(isNieuw ? stand->second : menus(personen), stand->second) << personen;
        for (const char* menu : {"MenuBeeld", "MenuHoofdvenster", "MenuExtra", "MenuHelp"})
            EXPECT_TRUE(vind<QMenu>(menu)->isEnabled()) << personen << menu;
        EXPECT_EQ(vind<QMenu>("MenuStamboom")->isEnabled(), personen >= 0) << personen;
    }
}

// Whoever was marked so by mistake gets a family from the other side, and can lose the mark without losing the family.
TEST_F(Opdrachten, AChildlessPersonMayTurnOutToHaveAChild)
{
    open(4);
    constexpr std::uint32_t jan = 2, klaas = 4;
    struct Geval {
        const char *merk, *toevoegen;
        int type;
    };
    // Each mark is paired with the command it switches off and the kind of link that contradicts
    // it.
    for (const Geval& geval :
         {Geval{"_CHILLESS", "Zoontoevoegen1", ktKind}, Geval{"_RELALESS", "RelatieNieuw", ktPartner}}) {
        QAction *merk = venster->actie(geval.merk), *toevoegen = venster->actie(geval.toevoegen);
        venster->gaNaarPersoon(jan); // has both
        EXPECT_FALSE(merk->isEnabled());
        venster->gaNaarPersoon(klaas);
        merk->trigger();
        EXPECT_TRUE(merk->isChecked() && merk->isEnabled());
        EXPECT_FALSE(toevoegen->isEnabled());
        // Links Klaas to Piet directly in the database, since the command for it is off while the
        // mark is set. The window does not know of it until it is refreshed.
        Database->voegKoppelingToe({klaas, 1, geval.type, 7});
        venster->vensterVernieuwen();
        EXPECT_TRUE(merk->isEnabled()) << geval.merk;
        merk->trigger();
        // With the link in place the mark can be taken away but not set again, and the add command
        // returns.
        EXPECT_FALSE(merk->isChecked() || merk->isEnabled());
        EXPECT_TRUE(toevoegen->isEnabled()) << geval.toevoegen;
    }
}

TEST_F(Opdrachten, ParticlesAreTakenOutOfSurnames)
{
    open(1);
    typ(u"_SURN"_s, u"van den Berg"_s, false);
    meldingscript().verwacht(u"Tussenvoegsels converteren?"_s, ClsVensterbasis::mrJa);
    venster->actie("MenuSTamboomTussenvoegselsConverteren")->trigger();
    // The surname is split into "van den" and "Berg". Lower case makes the check indifferent to
    // how the particle is capitalised.
    EXPECT_EQ(tekst(u"_NAMEPREF"_s).toLower() + u'|' + tekst(u"_SURN"_s), u"van den|Berg"_s);
    EXPECT_TRUE(venster->isEnabled());
}

TEST_F(Opdrachten, ReadOnlyIsSwitchedOnAndOff)
{
    open(4);
    for (const bool aan : {true, false}) {
        // One command does both: the first round switches read-only on, the second off again.
        venster->actie("mitReadOnly")->trigger();
        EXPECT_EQ(alleenLezenModus, aan);
        EXPECT_EQ(vind<QLineEdit>("_SURN")->isReadOnly(), aan);
        EXPECT_EQ(venster->actie("ActPersoonNieuw")->isEnabled(), !aan);
        EXPECT_EQ(vind<QTabBar>("pagTabPersoon")->isMovable(), !aan); // bookmarks are part of the tree
        EXPECT_EQ(Database->header.persoonsaantal, 4u);
    }
}

TEST_F(Opdrachten, CtrlTabGoesRoundThePagesThatAreThere)
{
    open(4);
    auto* boek = vind<QTabWidget>("PageMain");
    // The order in which the pages are reached from index 0. TabPersoon is that first page, so it
    // comes last, when the round is complete.
    QStringList paginas = {u"TabGeboorte"_s,  u"TabPersHuwelijk"_s, u"TabOverlijden"_s, u"TabFeit"_s,
                           u"TabVerwanten"_s, u"TabGroep"_s,        u"TabDiversen"_s,   u"TabPersoon"_s};
    for (const std::uint32_t persoon : {2u, 1u}) {
        venster->gaNaarPersoon(persoon);
        // The page is removed for good, so Piet has to come after Jan. Jan's round takes eight
        // steps, Piet's seven.
        if (persoon == 1) // Piet has no partner
            paginas.removeAt(1);
        boek->setCurrentIndex(0);
        vind<QWidget>("_SURN")->setFocus();
        QStringList gezien;
        for (int i = 0; i < paginas.size(); ++i) {
            // The focus can move along with the page, so the receiver is looked up again for every
            // key.
            QTest::keyClick(venster->focusWidget(), Qt::Key_Tab, Qt::ControlModifier);
            gezien << boek->currentWidget()->objectName();
        }
        EXPECT_EQ(gezien, paginas);
    }
}

TEST_F(Opdrachten, PagesStayAsTheUserLeftThem)
{
    open(4);
    venster->gaNaarPersoon(2); // Jan, with Anna
    auto* boek = vind<QTabWidget>("PageMain");
    boek->setCurrentWidget(vind<QWidget>("TabGeboorte"));
    QCoreApplication::processEvents();
    auto* deling = vind<QSplitter>("splitGeboorteBottom");
    const int hoogte = vind<QWidget>("pnlGeboorteTop")->height();
    QSplitterHandle* greep = deling->handle(1);
    QTest::mousePress(greep, Qt::LeftButton);
    // The press lands in the middle of the handle, so this drags it 20 pixels down and the upper
    // panel grows by as much. The new height must be in the settings at once.
    QTest::mouseMove(greep, greep->rect().center() + QPoint(0, 20));
    QTest::mouseRelease(greep, Qt::LeftButton);
    EXPECT_EQ(vind<QWidget>("pnlGeboorteTop")->height(), hoogte + 20);
    EXPECT_EQ(NsProgrammaSettings::MainScreen.BirthPanelTop, hoogte + 20);

    // Each form of relation has a page of its own.
    auto* relatie = vind<QTabWidget>("PageHuwelijk");
    // Changes the relation of the current person and refreshes, which is when the window picks the
    // page for that form.
    const auto zetVorm = [&](unsigned vorm) {
        huidigePersoon->wijzigRelatievorm(vorm);
        venster->vensterVernieuwen();
    };
    zetVorm(rvHuwelijk);
    relatie->setCurrentIndex(1);
    zetVorm(rvSamenleven);
    // Page 1 was chosen for marriage and must not carry over to living together, which is still at
    // 0. After 2 is chosen there, going back to marriage gives 1 again, and the settings keep the
    // 2.
    EXPECT_EQ(relatie->currentIndex(), 0);
    relatie->setCurrentIndex(2);
    zetVorm(rvHuwelijk);
    EXPECT_EQ(relatie->currentIndex(), 1);
    EXPECT_EQ(NsProgrammaSettings::MainScreen.TabLivingTogether, 2);
}

TEST_F(Opdrachten, TheEditMenuBelongsToTheFieldAlsoAfterAWalkAlongTheMenus)
{
    start(maakBoom([](Testboom& boom) { boom.persoon(u"Jan"_s, u"Berg"_s); }));
    // Keyboard focus takes effect only in an active window, and this test depends on where the
    // focus was.
    ASSERT_TRUE(QTest::qWaitForWindowActive(venster.get()));
    veld(u"_SURN")->setFocus();
    // The field loses the focus to the menu bar here, yet the Edit menu must still offer "select
    // all" for that field.
    venster->findChild<QMenuBar*>()->setFocus(Qt::MenuBarFocusReason); // as Alt does
    Q_EMIT venster->findChild<QMenu*>(u"MenuBewerken"_s)->aboutToShow();
    EXPECT_TRUE(venster->actie("ActEditSelectAll")->isEnabled());
}
