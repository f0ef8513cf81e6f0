/*
 * Plays a user who enters and corrects a family with keys and menus, then checks what the window
 * shows and what the tree holds. The fixture first builds a tree on disk, then opens it in a main
 * window and ties a keyboard to that window, so maakBoom() has to come before start(). Input goes
 * in as text, with special keys in angle brackets, or through the popup menu of a list. Results
 * are read from huidigePersoon, the person shown, from Database and from the fields. Questions
 * that a step will raise are put in the message script before the keys that raise them.
 */
#include "database/clsPersonenLijst.h"
#include "hulp/persoonvenster.h"
#include "platform/vensters/rooster.h"
#include "toetsenbord.h"

// A family, from an empty tree to the next day, by somebody who never touches the mouse.

namespace
{
// Every test goes through pad: maakBoom() fills it and start() opens it. Persons in the tree need
// ids that the filler hands out through captured variables, because the filler runs and ends
// before the window exists.
struct Gezin : Persoonvenster {
    Gezin() { PreferencesScreenMain.ShowPersons = false; }
    // The double colon reaches the free function of the same name, which this member hides.
    // Without a filler no test person is added; the tests that begin with Ctrl+N use it that way.
    void maakBoom(const std::function<void(Testboom&)>& vul = [](Testboom&) {}) { pad = ::maakBoom(vul); }
    void start()
    {
        Persoonvenster::start(pad);
        // The keyboard works on the window that was just made, so it can't be created earlier. A
        // second start() in one test replaces it together with the window.
        toetsen = std::make_unique<Toetsenbord>(venster.get());
    }
    void typ(const QString& reeks) { (*toetsen)(reeks); }
    // The text may hold keys too, so one call can go on past its field: "3 nov 1922<Tab>Utrecht"
    // fills the date and then the place behind it.
    void vul(const QString& veld, const QString& text)
    {
        toetsen->naar(veld);
        typ(text);
    }

    // Opens the menu of a list, chooses in it or in one of its groups, and answers what was ticked in that group.
    QString kies(const char* lijst, const QString& groep, const QString& keuze = {})
    {
        auto* rooster = venster->findChild<Rooster*>(QLatin1String(lijst));
        QStringList stond;
        // Queued before the menu is asked for, because it has to run while sendEvent() below is
        // still busy with the open menu. It writes into stond, a local of this call, which is read
        // as soon as sendEvent() returns.
        QTimer::singleShot(0, rooster, [&] {
            auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
            // A failed ASSERT leaves only this lambda. The test goes on and kies() answers an
            // empty string.
            ASSERT_TRUE(menu) << lijst;
            // Menu texts carry an ampersand for their shortcut letter; without it a test can name
            // a choice as the user reads it.
            const auto kaal = [](const QAction* punt) { return punt->text().remove(u'&'); };
            // An entry without a submenu is a command and is triggered at once, such as "Omlaag".
            // An entry with one is a group, in which the ticks are read and the choice is looked
            // up.
            for (QAction* deel : menu->actions())
                if (kaal(deel) == groep && !deel->menu())
                    deel->trigger();
                else if (kaal(deel) == groep)
                    for (QAction* punt : deel->menu()->actions()) {
                        // The tick is read before the choice is triggered, so the answer is the
                        // state from before it. To see what a choice did, call again without one.
                        if (punt->isChecked())
                            stond << kaal(punt);
                        if (kaal(punt) == keuze)
                            punt->trigger();
                    }
            // Triggering an action from code doesn't close the popup, and until it closes
            // sendEvent() doesn't come back.
            menu->close();
        });
        // The reason is Keyboard, as for the menu key, so the tests set the row they mean with
        // zetHuidigeRij() and not with this point.
        QContextMenuEvent menutoets(QContextMenuEvent::Keyboard, QPoint(5, 5), rooster->mapToGlobal(QPoint(5, 5)));
        QCoreApplication::sendEvent(rooster, &menutoets);
        return stond.join(u',');
    }

    std::unique_ptr<Toetsenbord> toetsen;
};
} // namespace

// One long story in which each part builds on the one before. Checks that later steps lean on are
// ASSERTs, the others EXPECTs.
TEST_F(Gezin, IsEnteredCorrectedAndFoundAgainByKeyboardAlone)
{
    maakBoom();
    start();
    // The sex by its letter; the cursor then is where the name goes.
    typ(u"<Ctrl+N>mBerg<Tab>van den<Tab>Jan<Tab><Tab>12-5-1850<Tab>Ede<Return>"_s);
    // The prefix "van den" is not part of this text; it is read from its own field after the tree
    // is opened again.
    ASSERT_EQ(naam(), u"Jan Berg"_s);
    // The day and month are filled up to two digits: 12-5-1850 becomes 12-05-1850.
    EXPECT_EQ(tekst("_BIRTDATE"), u"12-05-1850"_s);
    typ(u"<Alt+P>gppBakker<Tab><Tab>Anna<Tab><Tab>3-2-1853<Alt+S>h<Return>"_s);
    ASSERT_EQ(huidigePersoon->partners.aantal(), 1);

    // The entry below raises this question once for each of the three children, so three answers
    // have to be ready. The answer gives each child Anna as its other parent, which is checked at
    // the end.
    for (int kind = 0; kind < 3; ++kind)
        meldingscript().verwacht(u"Ook koppelen aan Anna Bakker?"_s, 6);
    typ(u"<Alt+P>gkzPieter<Tab><Tab>1876<Alt+O>Klaas<Tab><Tab>1879<Alt+O><Alt+V>Mina<Tab><Tab>1881<Return>"_s);
    ASSERT_EQ(huidigePersoon->kinderen.aantal(), 3);
    // Pieter, Klaas and Mina stand in this order, so index 2 is Mina. Alt+V before her name made
    // her a woman, which is stored as 0.
    EXPECT_EQ(huidigePersoon->kinderen[2].persoon.geslachtGet(), 0u);

    // His death, the marriage with its witnesses, and her death.
    vul(u"_DEATDATE"_s, u"3 nov 1922<Tab>Utrecht"_s);
    // "ed" is enough because Ede is already in the tree as Jan's place of birth.
    typ(u"<Ctrl+Tab><Ctrl+Tab>3-6-1875<Tab>ed<Tab>"_s); // the place is completed
    typ(u"<Alt+P>gghmSmit<Tab><Tab>Gijs<Alt+O>mMulder<Tab><Tab>Teun<Return>"_s);
    // Alt+O stored Smit and cleared the way for Mulder, so one visit to the dialog gives two
    // witnesses.
    EXPECT_EQ(huidigePersoon->huidigeRelatieGetuigen().aantal(), 2);
    EXPECT_EQ(venster->findChild<QGroupBox*>(u"PnlPartner"_s)->title(), u"Huwelijk 03-06-1875 Ede"_s);
    // Goes to the partner, so the date that follows is entered on Anna's own page.
    typ(u"<Ctrl+F1>"_s);
    ASSERT_EQ(naam(), u"Anna Bakker"_s);
    // A year alone is a valid date and comes back as just "1890". The Tab leaves the field before
    // Esc goes back to Jan.
    vul(u"_DEATDATE"_s, u"1890<Tab>"_s);
    typ(u"<Esc>"_s);
    ASSERT_EQ(naam(), u"Jan Berg"_s);

    // A second wife, and her child that he adopts.
    typ(u"<Alt+P>gppVos<Tab><Tab>Els<Return>"_s);
    // The relation with Els is the one shown now. Its date is empty, so that of the marriage with
    // Anna was not carried over.
    EXPECT_EQ(tekst("_RELASTAR"), QString());
    typ(u"<Alt+P>gkdTrijn<Tab><Tab>1895<Alt+S>a<Return>"_s);
    ASSERT_EQ(huidigePersoon->kinderen.aantal(), 4);

    // From person to person; a name and a date put right on the way.
    typ(u"<Shift+F1>"_s);
    ASSERT_EQ(naam(), u"Pieter Berg"_s);
    vul(u"_NAMEFIRS"_s, u"Pieter Jan"_s);
    // No Tab has left the field, so the key itself has to get "Pieter Jan" stored. That name is
    // looked for again after the restart.
    typ(u"<F2>"_s); // to his father, in the middle of the field
    ASSERT_EQ(naam(), u"Jan Berg"_s);
    vul(u"_BIRTDATE"_s, u"13-5-1850<Ctrl+S>"_s);
    // Ctrl+S also came from inside a field. The date must be taken over before the tree is
    // written, or 13-05-1850 would be missing after the restart.
    EXPECT_FALSE(Database->isGewijzigd());
    meldingscript().verwacht(u"Kwistel afsluiten?"_s, 6);
    // exec() below doesn't return until the program ends, so the key that ends it has to be
    // waiting in the queue.
    QTimer::singleShot(0, venster.get(), [this] { typ(u"<Ctrl+Q>"_s); });
    QCoreApplication::exec(); // as long as the program runs
    EXPECT_FALSE(venster->isVisible());

    venster.reset();
    // Closing the window leaves this global set. It is cleared so that the second window begins as
    // in a fresh run.
    programmaSluit = false;
    start();
    ASSERT_EQ(naam(), u"Jan Berg"_s);
    // Jan, Anna, Pieter, Klaas, Mina, the witnesses Gijs and Teun, Els and Trijn.
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 9);
    EXPECT_EQ(tekst("_NAMEPREF"), u"van den"_s);
    EXPECT_EQ(tekst("_BIRTDATE"), u"13-05-1850"_s);
    EXPECT_EQ(tekst("_DEATDATE"), u"03-11-1922"_s);
    EXPECT_EQ(tekst("_DEATPLAC"), u"Utrecht"_s);
    EXPECT_EQ(huidigePersoon->partners.aantal(), 2);
    ASSERT_EQ(huidigePersoon->kinderen.aantal(), 4);
    for (const ClsPersoonKoppeling& kind : huidigePersoon->kinderen) {
        const bool geadopteerd = Database->voornamen.leesTekst(kind.persoon.voornaamGet()) == u"Trijn";
        // Trijn was adopted by Jan alone, so she has kind 1 and no other parent. Pieter, Klaas and
        // Mina have kind 0 and Anna.
        EXPECT_EQ(kind.koppeling.subsoort, geadopteerd ? 1 : 0);
        EXPECT_EQ(kind.andereOuder != 0, !geadopteerd);
    }
    typ(u"<Shift+F1>"_s);
    EXPECT_EQ(naam(), u"Pieter Jan Berg"_s);
    // From Pieter to his mother.
    typ(u"<F3>"_s);
    EXPECT_EQ(naam(), u"Anna Bakker"_s);
    EXPECT_EQ(tekst("_DEATDATE"), u"1890"_s);
    // The witnesses were entered on Jan's page, but belong to the marriage and so appear on Anna's
    // too.
    EXPECT_EQ(huidigePersoon->huidigeRelatieGetuigen().aantal(), 2);
    EXPECT_EQ(tekst("_RELAPLAC"), u"Ede"_s);
}

// Each field stores its text before the person has it.
TEST_F(Gezin, ANewPersonHasEachTextThatIsNewToTheTree)
{
    maakBoom();
    start();
    // Zutphen is new to the tree and typed twice in one dialog, the second time with a small
    // letter. Five Tabs lie between the place of birth and that of death.
    typ(u"<Ctrl+N>mBerg<Tab><Tab>Jan<Tab><Tab><Tab>Zutphen<Tab><Tab><Tab><Tab><Tab>zutphen<Return>"_s);
    EXPECT_EQ(tekst("_BIRTPLAC"), u"Zutphen"_s);
    EXPECT_EQ(tekst("_DEATPLAC"), u"Zutphen"_s) << "the first spelling holds, as in the main window";
    // Jo goes in the fourth field, the nickname. Seven Tabs further, two to the place of birth and
    // five more, is the place of death, the same field as for the first person.
    typ(u"<Ctrl+N>mBerg<Tab><Tab><Tab>Jo<Tab><Tab><Tab><Tab><Tab><Tab><Tab>Ede<Return>"_s);
    EXPECT_EQ(tekst("_NAMENICK"), u"Jo"_s);
    EXPECT_EQ(tekst("_DEATPLAC"), u"Ede"_s) << "behind a field that was left empty";
}

TEST_F(Gezin, AfterAFatherComesAMotherWithANameOfHerOwn)
{
    maakBoom([](Testboom& boom) { boom.persoon(u"Jan"_s, u"Berg"_s); });
    start();
    // Only "Klaas" is typed for the father, who gets Berg from his child. After Alt+O the surname
    // is typed first, and the next person is a woman without a key for it.
    typ(u"<Alt+P>govKlaas<Alt+O>Vos<Tab><Tab>Anna<Return>"_s);
    ASSERT_EQ(huidigePersoon->ouders.aantal(), 2);
    EXPECT_EQ(Database->naamVanPersoon(huidigePersoon->ouders[0].persoon), u"Klaas Berg"_s);
    EXPECT_EQ(Database->naamVanPersoon(huidigePersoon->ouders[1].persoon), u"Anna Vos"_s);
    EXPECT_EQ(huidigePersoon->ouders[1].persoon.geslachtGet(), gsVrouw);
}

TEST_F(Gezin, WhoBeginsWithTheMotherIsAskedForTheFather)
{
    maakBoom([](Testboom& boom) { boom.persoon(u"Jan"_s, u"Berg"_s); });
    start();
    // Alt+V turns the first parent into the mother, so Alt+O has to go on with a man. The father
    // still ends up at index 0: the sex decides the place, not the order of entry.
    typ(u"<Alt+P>gov<Alt+V>Anna<Alt+O>Klaas<Return>"_s);
    ASSERT_EQ(huidigePersoon->ouders.aantal(), 2);
    EXPECT_EQ(Database->naamVanPersoon(huidigePersoon->ouders[0].persoon), u"Klaas Berg"_s);
    EXPECT_EQ(huidigePersoon->ouders[0].persoon.geslachtGet(), gsMan);
    EXPECT_EQ(huidigePersoon->ouders[1].persoon.geslachtGet(), gsVrouw);
}

// Picks each choice of each list through its menu and reads it back in three places: the tick in
// the menu, the link as Jan has it and the link as the other person has it.
TEST_F(Gezin, EveryLinkHasACertaintyAndAKind)
{
    std::uint32_t jan = 0;
    maakBoom([&](Testboom& boom) {
        jan = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1850);
        boom->voegKoppelingToe({jan, boom.persoon(u"Anna"_s, u"Bakker"_s, 0), ktPartner, 1});
        boom->voegKoppelingToe({jan, boom.persoon(u"Piet"_s, u"Berg"_s), ktKind, 1});
        // The parent comes first in a link of type ktKind and the child second, so Klaas is a
        // father of Jan here.
        boom->voegKoppelingToe({boom.persoon(u"Klaas"_s, u"Berg"_s), jan, ktKind, 2});
        ClsPersoonHoofdvenster(jan).zetVlag(u"_MARR", true);
        // The fourth value of the marriage witness is the same 1 as in the link with Anna; the
        // witnesses of birth and death have 0.
        for (const int type : {ktGetuigeGeboorte, ktGetuigeHuwelijk, ktGetuigeOverlijden})
            boom->voegKoppelingToe(
                {jan, boom.persoon(u"Gijs"_s, u"Smit"_s), type, type == ktGetuigeHuwelijk ? 1u : 0u});
    });
    start();
    venster->gaNaarPersoon(jan);
    // The position of a word is the number that is stored: "Twijfelachtig" is at index 2 and gives
    // betrouwbaarheid 2.
    const QStringList zekerheden = {u"Zeker"_s, u"Waarschijnlijk"_s, u"Twijfelachtig"_s, u"Onbetrouwbaar"_s},
                      ouderschap = {u"Biologisch"_s, u"Adoptie"_s, u"Pleeg"_s, u"Stief"_s, u"Wettig"_s};
    // Partners have no kinds. Their empty list makes the loop over "Soort" run zero times.
    const struct {
        const char* rooster;
        Familielijst lijst;
        QStringList soorten;
    } lijsten[] = {
        {"GrdPartner", Familielijst::partners, {}},
        {"GrdKind", Familielijst::kinderen, ouderschap},
        {"GrdOuder", Familielijst::ouders, ouderschap},
        {"GrdGetuigen", Familielijst::geboortegetuigen, {u"Aangifte"_s, u"Doop"_s}},
        {"GrdHuwGetuigen", Familielijst::relatiegetuigen, {u"Burgerlijk"_s, u"Kerkelijk"_s, u"Ondertrouw"_s}},
        {"GrdOvlGetuigen", Familielijst::overlijdensgetuigen, {u"Aangifte"_s, u"Begrafenis"_s}},
    };
    for (const auto& [rooster, lijst, soorten] : lijsten) {
        ASSERT_EQ(huidigePersoon->koppelingen(lijst).aantal(), 1) << rooster;
        // Fetches the link anew at every call, so that it shows the state after a choice and not
        // an old copy. The name is captured with an initializer because before C++20 a structured
        // binding can't be captured directly.
        const auto koppeling = [lijst = lijst] { return huidigePersoon->koppelingen(lijst)[0].koppeling; };
        for (const auto& [groep, keuzen] :
             {std::pair(u"Betrouwbaarheid"_s, zekerheden), std::pair(u"Soort"_s, soorten)})
            for (qsizetype i = keuzen.size() - 1; i >= 0; --i) { // ends with the first, where it began
                // Counts down because a new link starts at 0. For the certainties the order is 3,
                // 2, 1, 0, so each choice really changes something.
                kies(rooster, groep, keuzen[i]);
                EXPECT_EQ(kies(rooster, groep), keuzen[i]) << rooster;
                const auto waarde = [groep = groep](const ClsKoppelingRecord& k) {
                    return groep == u"Soort" ? qsizetype(k.subsoort) : qsizetype(k.betrouwbaarheid);
                };
                EXPECT_EQ(waarde(koppeling()), i) << rooster;
                // All links of the other person may be compared, because each of them has only the
                // one with Jan.
                for (const ClsKoppelingRecord& terug :
                     Database->koppelingenVan(koppeling().id2)) // as the other sees it
                    EXPECT_EQ(waarde(terug), i) << rooster;
            }
    }
}

// Who is neither man nor woman counts as a father, but not when the child says who its parents are.
TEST_F(Gezin, AChildHasTwoParentsByBirth)
{
    std::uint32_t kind = 0, ander = 0;
    maakBoom([&](Testboom& boom) {
        kind = boom.persoon(u"Piet"_s, u"Berg"_s);
        ander = boom.persoon(u"Jo"_s, u"Vos"_s, 2);
        boom->voegKoppelingToe({boom.persoon(u"Klaas"_s, u"Berg"_s), kind, ktKind, 1});
        // The fifth value is the kind of parenthood: 1 is adoption, as for Anna below. Klaas has
        // none and so is a parent by birth.
        boom->voegKoppelingToe({ander, kind, ktKind, 2, 1});
        boom->voegKoppelingToe({boom.persoon(u"Anna"_s, u"Bos"_s, 0), kind, ktKind, 3, 1});
    });
    start();
    venster->gaNaarPersoon(ander);
    // Jo's own page knows nothing but Jo as a parent, who counts as a father. Klaas already has
    // that place, so the choice is refused and the kind stays 1.
    meldingscript().verwacht(u"Er is al een biologische vader aanwezig."_s);
    kies("GrdKind", u"Soort"_s, u"Biologisch"_s);
    EXPECT_EQ(huidigePersoon->kinderen[0].koppeling.subsoort, 1);

    venster->gaNaarPersoon(kind);
    venster->actie("ActPersoonReferentieSet")->trigger();
    // The child is the reference person now. An adoptive parent is no ancestor and keeps number 0.
    EXPECT_EQ(Database->geefPersoon(ander).geefNummer(), 0);
    auto* ouders = venster->findChild<Rooster*>(u"GrdOuder"_s);
    // Rows count from 0 in this list: Klaas, Jo, Anna.
    ouders->zetHuidigeRij(1);
    kies("GrdOuder", u"Soort"_s, u"Biologisch"_s);
    // With the new kind Jo has moved to the front. Anna is still the third, so row 2 below is
    // hers.
    ASSERT_EQ(huidigePersoon->ouders[0].persoon.idGet(), ander);
    EXPECT_EQ(huidigePersoon->ouders[0].koppeling.subsoort, 0);
    EXPECT_LT(Database->geefPersoon(ander).geefNummer(), 0); // an ancestor now
    ouders->zetHuidigeRij(2);
    // Klaas and Jo are both parents by birth by now, which leaves no place for Anna.
    meldingscript().verwacht(u"Er zijn al twee biologische ouders aanwezig."_s);
    kies("GrdOuder", u"Soort"_s, u"Biologisch"_s);
    // The key for the father goes to the first of the two, who is Jo.
    typ(u"<F2>"_s);
    EXPECT_EQ(huidigePersoon->persoonId, ander);
}

TEST_F(Gezin, MenusOfListsLeaveTheirRowChosenAndTheirTicksFree)
{
    std::uint32_t jan = 0;
    maakBoom([&](Testboom& boom) {
        jan = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1850);
        for (int jaar = 1876; jaar < 1879; ++jaar)
            boom->voegKoppelingToe({jan, boom.persoon(u"Kind"_s, u"Berg"_s, 1, jaar), ktKind, 1});
        const auto gijs = boom.persoon(u"Gijs"_s, u"Smit"_s);
        // The same Gijs stands in two rows of one list. Only the row can tell which of his links a
        // choice is about.
        for (const int gebeurtenis : {0, 1}) // told the registrar, and stood in church
            boom->voegKoppelingToe({jan, gijs, ktGetuigeGeboorte, 0, gebeurtenis});
    });
    start();
    venster->gaNaarPersoon(jan);
    auto* kinderen = venster->findChild<Rooster*>(u"GrdKind"_s);
    const std::uint32_t oudste = huidigePersoon->kinderen[0].persoon.idGet();
    // Switches to an order of the user's own, in which a child can be moved.
    kies("GrdKind", u"Eigen volgorde"_s);
    for (int rij = 1; rij < 3; ++rij) {
        // The chosen row has to move along with the child: from 0 to 1, then to 2. If it stayed
        // behind, the second step would move another child.
        kies("GrdKind", u"Omlaag"_s);
        EXPECT_EQ(kinderen->huidigeRij(), rij);
        EXPECT_EQ(huidigePersoon->kinderen[rij].persoon.idGet(), oudste);
    }
    auto* getuigen = venster->findChild<Rooster*>(u"GrdGetuigen"_s);
    for (const int rij : {0, 1}) {
        getuigen->zetHuidigeRij(rij);
        kies("GrdGetuigen", u"Betrouwbaarheid"_s, u"Twijfelachtig"_s);
        EXPECT_EQ(getuigen->huidigeRij(), rij);
        EXPECT_EQ(huidigePersoon->geboortegetuigen[0].koppeling.betrouwbaarheid, 2u);
        // After the first round only the first link is changed, so this one is still 0; after the
        // second both are 2.
        EXPECT_EQ(huidigePersoon->geboortegetuigen[1].koppeling.betrouwbaarheid, rij ? 2u : 0u);
    }
    // Set directly on a person who does have children. The menu must still let the user take the
    // mark away.
    huidigePersoon->zetVlag(u"_CHILLESS", true);
    venster->vensterVernieuwen();
    kies("GrdKind", u"Kinderloos"_s);
    EXPECT_FALSE(huidigePersoon->veldVlag(u"_CHILLESS"));
}

TEST_F(Gezin, ASecondClickAddsNobody)
{
    maakBoom();
    start();
    // The function is what the dialog calls to add the person, so the number of persons tells how
    // often that happened.
    TFrmKoppelen dialoog(venster.get(), [](ClsPersoonNieuw& wie) { return Database->voegPersoonToe(wie.persoon); });
    ClsPersoonNieuw nieuw;
    nieuw.nieuw = true;
    dialoog.toonKoppeling(nieuw);
    // Both clicks fall in one event, before the loop of ShowModal() gets a chance to end.
    QTimer::singleShot(0, &dialoog, [&] {
        for (int klik = 0; klik < 2; ++klik)
            dialoog.findChild<QPushButton*>(u"ButOk"_s)->click();
    });
    dialoog.ShowModal();
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 1);
}

// They are no witnesses of their own marriage.
TEST_F(Gezin, ACoupleIsNotOfferedAsWitness)
{
    std::uint32_t jan = 0, anna = 0;
    maakBoom([&](Testboom& boom) {
        jan = boom.persoon(u"Jan"_s, u"Berg"_s);
        anna = boom.persoon(u"Anna"_s, u"Bakker"_s, 0);
        boom.persoon(u"Gijs"_s, u"Smit"_s);
        boom->voegKoppelingToe({jan, anna, ktPartner, 1});
        ClsPersoonHoofdvenster(jan).zetVlag(u"_MARR", true);
    });
    start();
    // The second round is about the same marriage, seen from Anna. One witness after both rounds
    // means that Gijs is not in it twice and that neither Jan nor Anna was taken.
    for (const std::uint32_t wie : {jan, anna}) {
        venster->gaNaarPersoon(wie);
        typ(u"<Alt+P>gguSm<Return>"_s);
    }
    ASSERT_EQ(huidigePersoon->huidigeRelatieGetuigen().aantal(), 1);
    // A person holds only a key to the surname; the text is looked up in the list of the tree.
    EXPECT_EQ(Database->achternamen.leesTekst(huidigePersoon->huidigeRelatieGetuigen()[0].persoon.achternaamGet()),
              u"Smit"_s);
}

TEST_F(Gezin, ANewPartnerOfAParentIsNoParentOfASister)
{
    std::uint32_t jan = 0, an = 0, ria = 0;
    maakBoom([&](Testboom& boom) {
        jan = boom.persoon(u"Jan"_s, u"Berg"_s);
        an = boom.persoon(u"An"_s, u"Berg"_s, 0);
        boom->voegKoppelingToe({jan, an, ktKind, 2});
        boom->voegKoppelingToe({boom.persoon(u"Els"_s, u"Vos"_s, 0), an, ktKind, 2}); // no couple any more
        ria = boom.persoon(u"Ria"_s, u"Mol"_s, 0);
        boom->voegKoppelingToe({jan, ria, ktPartner, 1});
    });
    start();
    venster->gaNaarPersoon(an);
    // Bo becomes a child of An's parents. Ria is Jan's partner now, but not the mother of An.
    typ(u"<Alt+P>gzBo<Return>"_s); // nothing is asked about Ria
    venster->gaNaarPersoon(jan);
    EXPECT_EQ(huidigePersoon->kinderen.aantal(), 2);
    // Her only link is the one with Jan.
    EXPECT_EQ(Database->koppelingenVan(ria).size(), 1u);
}
