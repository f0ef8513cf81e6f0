/*
 * Works the maintenance and check windows through the main window, by menus, buttons and keys, and
 * compares what they show with the database. Each test starts with three people: two equal Jan
 * Bergs born in 1850, and Kim, whose gender is unknown and whose surname contains an ampersand.
 * Modal windows are operated from a timer that is set before they open, and a message is announced
 * to meldingscript() before the action that brings it up. Several tests change a text while other
 * windows or a half-typed field still show it, since those have to follow.
 */
#include "check/sDlgWizardControle.h"
#include "check/sFrmControle.h"
#include "check/sFrmOnderhoud.h"
#include "check/sFrmTekstEdit.h"
#include "database/boomsignalen.h"
#include "database/groepBezig.h"
#include "database/nsEigenschappen.h"
#include "hulp/overzichtvanger.h"
#include "hulp/persoonvenster.h"
#include "lists/materiaalbeheer.h"
#include "platform/vensters/rooster.h"
#include "selection/nsGroepen.h"
#include "selection/sFrmGroep.h"
#include "services/voortgang.h"
#include "settings/sDlgPrivacyFilter.h"

using NsProgrammaSettings::Check;

namespace
{
template <class T = QAbstractButton> T* deel(const QWidget* venster, const char* naam)
{
    return venster->findChild<T*>(QLatin1String(naam));
}

// Does `werk` in the modal window that `open` shows.
void inDialoog(const std::function<void()>& open, const std::function<void(QWidget*)>& werk)
{
    // open() does not return before the modal window closes, so the work is queued first and runs
    // inside that window's event loop. It must close the window itself, or the test hangs. The
    // captured references are valid only until this function returns.
    QTimer::singleShot(0, [&] { werk(QApplication::activeModalWidget()); });
    open();
}

struct Controlevensters : Persoonvenster {
    void SetUp() override
    {
        start(maakBoom([](Testboom& boom) {
            boom.persoon(u"Jan"_s, u"Berg"_s, gsMan, 1850);
            boom.persoon(u"Jan"_s, u"Berg"_s, gsMan, 1850);
            boom.persoon(u"Kim"_s, u"A & B"_s, gsOnbekend);
        }));
        DlgPrivacyFilter = new TDlgPrivacyFilter(venster.get());
        venster->gaNaarPersoon(1);
    }
    TFrmOnderhoud* onderhoudVan(const char* menukeuze, int rij)
    {
        venster->actie(menukeuze)->trigger();
        auto* onderhoud = venster->findChild<TFrmOnderhoud*>();
        deel<Rooster>(onderhoud, "GrdLijst")->zetHuidigeRij(rij);
        return onderhoud;
    }
    static void wijzigIn(TFrmOnderhoud* onderhoud, const QString& nieuw)
    {
        inDialoog([&] { deel(onderhoud, "ButModify")->click(); },
                  [&](QWidget* dialoog) {
                      deel<QPlainTextEdit>(dialoog, "edtTekst")->setPlainText(nieuw);
                      deel(dialoog, "Button1")->click();
                  });
    }
    // The main window is the parent and would delete the dialog too, but the global pointer would
    // then be left dangling for the next test.
    void TearDown() override { delete std::exchange(DlgPrivacyFilter, nullptr); }
};
} // namespace

// The birth field still holds a name whose text is merged away. It must take over Leiden,
// otherwise the next save of the person would bring Leyden back.
TEST_F(Controlevensters, HetVeldWaarinGetyptWordtVolgtEenSamenvoeging)
{
    Database->plaatsen.nieuweTekst(u"Leiden"_s, true);
    typ(u"_BIRTPLAC"_s, u"Leyden"_s, false);
    venster->actie("Huidigeveld1")->trigger();
    auto* onderhoud = venster->findChild<TFrmOnderhoud*>();
    ASSERT_TRUE(onderhoud);
    auto* lijst = deel<Rooster>(onderhoud, "GrdLijst");
    EXPECT_EQ(lijst->tekstVan(0, lijst->huidigeRij()), u"<b>Leyden</b>"_s);
    inDialoog([&] { deel(onderhoud, "ButModify")->click(); },
              [](QWidget* dialoog) {
                  deel<QPlainTextEdit>(dialoog, "edtTekst")->setPlainText(u" Leiden\n"_s);
                  deel(dialoog, "Button1")->click();
              });
    // One row more than there are texts: only Leiden is left here, and Ede makes it 3 further
    // down.
    EXPECT_EQ(lijst->aantalRijen(), 2);
    EXPECT_TRUE(deel(onderhoud, "ButModify")->isEnabled()); // for the text that is marked now
    EXPECT_EQ(tekst(u"_BIRTPLAC"), u"Leiden"_s);
    typ(u"_DEATPLAC"_s, u"Ede"_s); // writes the whole person again
    EXPECT_EQ(Database->plaatsen.leesTekst(Database->geefPersoon(1).geboorteplaatsGet()), u"Leiden"_s);
    EXPECT_EQ(lijst->aantalRijen(), 3);

    // Going to a use shows its page and keeps the result.
    venster->gaNaarPersoon(2);
    lijst->zetHuidigeRij(1);
    deel(onderhoud, "butZoek")->click();
    auto* gebruik = deel<Rooster>(onderhoud, "grdResultaat");
    gebruik->zetHuidigeRij(1);
    QTest::keyClick(gebruik, Qt::Key_Return);
    EXPECT_EQ(wie(), 1u);
    EXPECT_TRUE(veld(u"TabOverlijden")->isVisible());
    EXPECT_EQ(gebruik->tekstVan(1, 1), u"Plaats overlijden"_s);
    meldingscript().verwacht(u"De tekst is in gebruik"_s);
    QTest::keyClick(lijst, Qt::Key_Delete, Qt::ShiftModifier);
}

TEST_F(Controlevensters, EenOpdrachtGaatOverDeTekstDieGekozenWas)
{
    const std::uint32_t vorden = Database->plaatsen.nieuweTekst(u"Vorden"_s, true),
                        zutphen = Database->plaatsen.nieuweTekst(u"Zutphen"_s, true);
    auto* onderhoud = onderhoudVan("Plaats1", 2);
    // Row 2 is Zutphen so far. Storing Assen, which sorts first, puts Vorden in row 2, so a
    // command that went by row number would change the wrong text.
    typ(u"_BIRTPLAC"_s, u"Assen"_s, false);
    onderhoud->activateWindow(); // the field is left, and everything moves down a row
    deel(onderhoud, "butSort")->setFocus();
    inDialoog([&] { deel(onderhoud, "butSort")->click(); },
              [](QWidget* dialoog) {
                  EXPECT_TRUE(deel<QLabel>(dialoog, "lblTekst")->text().contains(u"Zutphen"_s));
                  deel<QPlainTextEdit>(dialoog, "edtTekst")->setPlainText(u"Sutphen"_s);
                  deel(dialoog, "Button1")->click();
              });
    EXPECT_EQ(Database->plaatsen.aantal(), 4u);
    EXPECT_EQ(Database->plaatsen.leesSorteerTekst(zutphen), u"Sutphen"_s);
    EXPECT_TRUE(Database->plaatsen.leesSorteerTekst(vorden).isEmpty());

    // Of a text that is gone nothing can be changed.
    Database->plaatsen.verwijderTekst(zutphen, true);
    // Zutphen may still be marked in the window, but no dialog may open for it, and the command
    // may not fall on its neighbour Vorden either.
    deel(onderhoud, "ButModify")->click();
    EXPECT_FALSE(QApplication::activeModalWidget());
    EXPECT_EQ(Database->plaatsen.leesTekst(vorden), u"Vorden"_s);
}

TEST_F(Controlevensters, ZoektekstEnOngewijzigdeTekstBlijvenHeel)
{
    venster->actie("Achternaam1")->trigger();
    auto* onderhoud = venster->findChild<TFrmOnderhoud*>();
    QTest::keyClicks(deel<QLineEdit>(onderhoud, "EdtZoek"), u"a"_s);
    EXPECT_EQ(deel<Rooster>(onderhoud, "GrdLijst")->tekstVan(0, 1), u"<b>A</b> &amp; B"_s);
    // A QPlainTextEdit gives back a plain line feed for a carriage return with line feed, and an
    // ordinary space for a no-break space. An untouched text can therefore only stay whole if it
    // is not read back from the widget.
    const QString vreemd = u"een\ntwee\r\ndrie\u00A0vier"_s;
    EXPECT_EQ(TFrmTekstEdit(onderhoud, {}, vreemd).tekst(), vreemd);
}

TEST_F(Controlevensters, VanWizardNaarResultaatEnOverzicht)
{
    inDialoog([&] { venster->actie("MenuStamboomControleer")->trigger(); },
              [](QWidget* wizard) {
                  QAbstractButton* volgende = deel(wizard, "ButVolgende");
                  deel(wizard, "ChkData")->click();
                  EXPECT_TRUE(volgende->isEnabled()); // it brings what it checks
                  for (const char* keuze : {"ChkPersoon", "ChkPartner", "ChkKinderen", "ChkOuders", "ChkFeit"})
                      deel(wizard, keuze)->click();
                  EXPECT_FALSE(volgende->isEnabled());
                  for (const char* keuze : {"ChkDubbel", "ChkGeslacht", "ChkLeeftijd"})
                      deel(wizard, keuze)->click();
                  volgende->click();
                  // A refused age keeps the wizard on its page. Check.Double is still false at
                  // that point although its box is ticked, so the choices are not taken over
                  // before the wizard finishes.
                  deel<QLineEdit>(wizard, "EdtLeeftijd")->setText(u"-1"_s);
                  meldingscript().verwacht(u"geheel getal"_s);
                  volgende->click();
                  EXPECT_FALSE(Check.Double);
                  deel(wizard, "ButVorige")->click();
                  // Without the age check the field no longer matters: the wizard can finish with
                  // -1 still in it, and AgeLimit must stay 100.
                  deel(wizard, "ChkLeeftijd")->click();
                  volgende->click();
              });
    EXPECT_EQ(int(Check.AgeLimit), 100);
    auto* resultaat = venster->findChild<TFrmControle*>();
    ASSERT_TRUE(resultaat && QTest::qWaitFor([&] { return resultaat->isVisible(); })); // when the wizard has gone
    // Beside the fields of the person that a double click shows, as far as the screen has room.
    const int velden = deel<QWidget>(venster.get(), "PnlRechts")->mapToGlobal(QPoint()).x();
    // right() is the last pixel inside the screen, hence the + 1. With a screen from 0 to 1919 and
    // a window 600 wide this gives 1320: fields that begin at 1500 put the window at 1320, fields
    // at 900 put it at 900.
    const int ruimte = resultaat->screen()->availableGeometry().right() + 1 - resultaat->width();
    EXPECT_NEAR(resultaat->x(), std::min(velden, ruimte), 2);
    auto* lijst = deel<Rooster>(resultaat, "List");
    // Kim's gender is in row 0, and the two Jan Bergs share row 1, with two bold parts. End goes
    // to row 1 and Up to row 0, which brings up person 3.
    ASSERT_EQ(lijst->aantalRijen(), 2);
    EXPECT_EQ(lijst->tekstVan(0, 1).count(u"<b>"_s), 2);
    QTest::keyClick(lijst, Qt::Key_End);
    QTest::keyClick(lijst, Qt::Key_Up);
    EXPECT_EQ(wie(), 3u);

    const Overzichtvanger vanger;
    // With the filter active the button asks first. The answer No must give an overview of all 3
    // people and leave the status at not applying the filter.
    PreferencesPrivacy.Active = true;
    inDialoog([&] { deel(resultaat, "ButInstelling")->click(); },
              [](QWidget* vraag) { static_cast<QDialog*>(vraag)->done(ClsVensterbasis::mrNee); });
    ASSERT_EQ(vanger.paginas.size(), 1);
    EXPECT_EQ(vanger.paginas[0].count(u"[JUMP]"_s), 3);
    EXPECT_EQ(Privacystatus::huidige(), pfsNietToepassen);
}

TEST_F(Controlevensters, DeHuidigePersoon)
{
    meldingscript().verwacht(u"nog niet gekozen wat Kwistel moet controleren"_s);
    venster->actie("MenuPersoonControleer")->trigger();
    Check.Gender = true;
    meldingscript().verwacht(u"Er zijn geen fouten gevonden."_s);
    venster->actie("MenuPersoonControleer")->trigger();
    EXPECT_FALSE(venster->findChild<TFrmControle*>());
    // Born in 1850, Jan passed the age of 100 in 1950, so unlike the gender check this one has
    // something to report and opens the window.
    Check.Age = true;
    Check.Mark = true;
    venster->actie("MenuPersoonControleer")->trigger();
    EXPECT_TRUE(venster->findChild<TFrmControle*>());
    EXPECT_TRUE(huidigePersoon->persoon.overledenGet()); // a later edit must not write the old copy back
}

TEST_F(Controlevensters, GroepenVolgenEenSamenvoegingPasAlsDieKlaarIs)
{
    const std::uint32_t groep = NsGroepen::maakGroep(*Database, u"Oud"_s, grVast);
    NsGroepen::maakGroep(*Database, u"Tak"_s, grVast);
    venster->actie("ActVensterGroep")->trigger();
    const auto* groepen = deel<Rooster>(venster->findChild<TFrmGroep*>(), "GrdGroepen");
    ASSERT_TRUE(groepen->tekstVan(0, 0).contains(u"Oud"_s));

    // Looks at groepBezig whenever the progress moves during the merge. It must be set at each of
    // those moments, so that the group window does not refresh from a merge that is only half
    // done.
    struct : IVoortgang {
        void zetMaximum(int) override {}
        void zetPositie(int) override { onbeschermd += !groepBezig; }
        int positie() const override { return 0; }
        int onbeschermd = 0;
    } balk;
    // Declared after `balk` and so undone before it is destroyed, which keeps the global pointer
    // from outliving the bar.
    const QScopedValueRollback<IVoortgang*> eigenBalk(voortgangsvenster, &balk);
    wijzigIn(onderhoudVan("Groepen1", 0), u"Tak"_s);
    EXPECT_EQ(balk.onbeschermd, 0);
    EXPECT_TRUE(groepen->tekstVan(0, 0).contains(u"Tak"_s));
    // If recalculating worked from an old copy of the group, the id of Oud would return. Both
    // groups must go on sharing the one text Tak.
    NsGroepen::herberekenGroep(*Database, groep);
    EXPECT_EQ(Database->groepsnamen.aantal(), 1u);
    EXPECT_EQ(Database->verzamelGebruikteTekstIds(kbGroepTekst), std::set{Database->groepsnamen.zoekTekst(u"Tak"_s)});
}

TEST_F(Controlevensters, HoofdlettersTellenTotDeDubbeleNamenSamengevoegdZijn)
{
    Database->achternamen.zetHoofdlettergevoeligheid(true);
    Database->achternamen.nieuweTekst(u"berg"_s, true);
    TFrmOnderhoud* onderhoud = onderhoudVan("Achternaam1", 1);
    QAbstractButton* vak = deel(onderhoud, "chkCase");
    // Berg and berg can only stand side by side while capitals count, so switching that off is
    // refused and the box stays ticked. Nobody uses berg, so the maintenance button removes it and
    // the second attempt succeeds.
    meldingscript().verwacht(u"Er zijn dubbele namen gevonden"_s);
    vak->click();
    EXPECT_TRUE(vak->isChecked());
    meldingscript().verwacht(u"Er is 1 overbodige tekst verwijderd. Zie"_s);
    deel(onderhoud, "ButOnderhoud")->click();
    vak->click();
    EXPECT_FALSE(vak->isChecked() || Database->achternamen.isHoofdlettergevoelig());

    // Read-only changes nothing, and afterwards the box follows the kind that is shown by then.
    venster->actie("mitReadOnly")->trigger();
    ASSERT_TRUE(alleenLezenModus);
    wijzigIn(onderhoud, u"Anders"_s);
    onderhoud->kiesSoort(1);
    venster->actie("mitReadOnly")->trigger();
    EXPECT_EQ(Database->achternamen.zoekTekst(u"Anders"_s), 0u);
    EXPECT_FALSE(vak->isEnabled());
}

TEST_F(Controlevensters, OpzoekenOverzichtenEnVeldenWissen)
{
    TFrmOnderhoud* onderhoud = onderhoudVan("Achternaam1", 2);
    auto* lijst = deel<Rooster>(onderhoud, "GrdLijst");
    testwereld().ingedrukt = Qt::AltModifier;
    QTest::mouseClick(lijst->viewport(), Qt::LeftButton, Qt::AltModifier, lijst->celRechthoek(0, 2).center());
    testwereld().ingedrukt = {};
    EXPECT_TRUE(testwereld().geopend.join(u' ').contains(u"naam=Berg"_s));
    // Emptied so that the check after the key press cannot succeed on what the mouse click opened.
    testwereld().geopend.clear();
    lijst->setFocus();
    ASSERT_TRUE(QTest::qWaitForWindowActive(onderhoud));
    QTest::keyClick(lijst, Qt::Key_I, Qt::AltModifier); // many desktops keep Alt with a click for themselves
    EXPECT_TRUE(testwereld().geopend.join(u' ').contains(u"naam=Berg"_s));

    const Overzichtvanger vanger;
    PreferencesPrivacy.Active = false;
    // butZoek fills the result list without making an overview, so four clicks give 3 pages. The
    // privacy filter is off because its question would hold up the clicks.
    for (const char* knop : {"butZoek", "ToolButton1", "ToolButton2", "butRapport"})
        deel(onderhoud, knop)->click();
    ASSERT_EQ(vanger.paginas.size(), 3);
    EXPECT_TRUE(vanger.paginas[1].contains(u"<tr><td>Berg</td><td></td></tr>"_s));
    EXPECT_TRUE(vanger.paginas[2].contains(u"<br />Berg</b>"_s)); // not the last text of the first overview
    EXPECT_EQ(deel<QLabel>(onderhoud, "LblGevonden")->text(), u"Gevonden: 2"_s);
    EXPECT_FALSE(deel<QWidget>(onderhoud, "pbStatus")->isVisible());

    // Beside another text they would seem to be its uses.
    lijst->zetHuidigeRij(1, true);
    EXPECT_EQ(deel<Rooster>(onderhoud, "grdResultaat")->aantalRijen(), 1);
    EXPECT_EQ(deel<QLabel>(onderhoud, "LblGevonden")->text(), QString());
    QTest::keyClicks(deel<QLineEdit>(onderhoud, "EdtZoek"), u"berg"_s);
    QTest::keyClick(deel<QLineEdit>(onderhoud, "EdtZoek"), Qt::Key_Return);
    EXPECT_EQ(deel<QLabel>(onderhoud, "LblGevonden")->text(), u"Gevonden: 2"_s);

    meldingscript().verwacht(u"WAARSCHUWING!"_s, ClsVensterbasis::mrJa);
    // Clears the surname of both Jans, including the one on screen; a stale copy in the main
    // window could write the name back later.
    deel(onderhoud, "butDel")->click();
    EXPECT_EQ(tekst(u"_SURN"), QString());
    EXPECT_EQ(Database->geefPersoon(2).achternaamGet(), 0u);
    EXPECT_EQ(deel<QLabel>(onderhoud, "LblGevonden")->text(), u"Gevonden: 0"_s);
}

TEST_F(Controlevensters, EenBevindingGaatNietOverOpWieHetNummerErft)
{
    TFrmControle resultaat(venster.get(), {{3, 0, 0, u"Kim\r\nGeslacht niet bekend\r\n"_s}});
    resultaat.show();
    Q_EMIT boomsignalen().persoonVerwijderd(3); // whoever has that id now is somebody else
    // Kim is still in the tree, so a jump to id 3 would work. That person 1 stays in view shows
    // that the finding has let go of its person.
    QTest::keyClick(deel<Rooster>(&resultaat, "List"), Qt::Key_End);
    EXPECT_EQ(wie(), 1u);
    const Overzichtvanger vanger;
    PreferencesPrivacy.Active = false;
    deel(&resultaat, "ButInstelling")->click();
    // The fallback value contains the word itself, so the check also fails when no page was made
    // at all.
    EXPECT_FALSE(vanger.paginas.value(0, u"Geslacht"_s).contains(u"Geslacht"_s));
}

TEST_F(Controlevensters, EenGetypteMateriaalomschrijvingIsNietOverbodigEnHetVensterKomtTerug)
{
    NsEigenschappen::waarden.Files = QFileInfo(pad).path();
    const QString bestand = QFileInfo(pad).dir().filePath(u"akte.png"_s);
    ASSERT_TRUE(QPixmap(4, 4).save(bestand));
    ASSERT_TRUE(Materiaalbeheer::koppelBestand(*Database, 1, 0, bestand, {}));
    Database->materiaalteksten.nieuweTekst(u"Doopakte"_s, true);
    venster->vensterVernieuwen();
    TFrmOnderhoud* onderhoud = onderhoudVan("Diversen1", 0);
    venster->actie("ActVensterMateriaal")->trigger();
    auto* memo = deel<QPlainTextEdit>(venster.get(), "MemOmschrijving");
    ASSERT_TRUE(memo);
    memo->selectAll();
    QTest::keyClicks(memo, u"Doopakte"_s);
    meldingscript().verwacht(u"Er is 1 overbodige tekst"_s); // the former description
    // click() does not move the focus, so the memo is not left in the usual way. The typed text
    // has to be stored before the counting, which puts Doopakte in use and frees the former
    // description.
    deel(onderhoud, "ButOnderhoud")->click();

    Database->zetGewijzigd(false);
    venster->sluitBestandMetVraag(false);
    venster->openBestand(pad);
    // Windows of the closed tree may still be waiting for their deferred deletion. Sending those
    // events now keeps findChild from returning an old window instead of the one that came back.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    onderhoud = venster->findChild<TFrmOnderhoud*>();
    ASSERT_TRUE(onderhoud && onderhoud->isVisible());
    EXPECT_EQ(onderhoud->windowTitle(), u"Onderhoud Materiaal"_s);
}
