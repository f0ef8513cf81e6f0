/*
 * Tests the page with a person's facts in the real window, by adding, changing and deleting facts
 * through the window's own actions. Feitenpagina builds a family of four, goes to Jan and opens
 * his page; metDialoog then runs an action while a timer fills in the modal dialog and presses its
 * buttons. What is shown is read from the grid with rij, and what is stored with feitenVan. A fact
 * written straight to Database is not on the page until the window has been refreshed.
 */
#include "check/tekstonderhoud.h"
#include "database/boomsignalen.h"
#include "dates/clsDatum.h"
#include "hulp/persoonvenster.h"
#include "persons/fotogebeurtenissen.h"
#include "persons/sDlgFeit.h"
#include "platform/vensters/rooster.h"

namespace
{
struct Feitenpagina : Persoonvenster {
    // These numbers follow from the order in which SetUp adds the persons to an empty tree. A
    // person added in between would shift them.
    static constexpr std::uint32_t jan = 1, els = 2, piet = 3, opa = 4;
    void SetUp() override
    {
        start(maakBoom([](Testboom& boom) {
            for (const QString& voornaam : {u"Jan"_s, u"Els"_s, u"Piet"_s, u"Opa"_s})
                boom.persoon(voornaam);
            boom->voegKoppelingToe({jan, els, ktPartner, 1});
            boom->voegKoppelingToe({jan, piet, ktKind, 1});
            boom->voegKoppelingToe({opa, jan, ktKind, 2});
        }));
        venster->gaNaarPersoon(jan);
        static_cast<QTabWidget*>(veld(u"PageMain"))->setCurrentWidget(veld(u"TabFeit"));
    }
    // Runs the command; each step fills in the dialog and presses one of its buttons.
    void metDialoog(const char* opdracht, std::deque<std::function<void()>> stappen)
    {
        // trigger does not return before the dialog has closed, so the steps have to come from a
        // timer that fires while the dialog runs its own event loop.
        QTimer beurt;
        QObject::connect(&beurt, &QTimer::timeout, [&] {
            auto* dialoog = qobject_cast<TDlgFeit*>(QApplication::activeModalWidget());
            // Either there is no dialog yet or it is already closing. A step taken now would be
            // wasted, so it waits for the next tick.
            if (!dialoog || dialoog->modaalResultaat() != TDlgFeit::mrGeen)
                return;
            // Without steps nobody would close the dialog and the test would hang. Rejecting it
            // turns that into a failure.
            if (stappen.empty()) {
                ADD_FAILURE() << "the dialog stays open";
                return dialoog->reject();
            }
            // Removed only after it has run: popping first would destroy the function before its
            // call.
            stappen.front()();
            stappen.pop_front();
        });
        beurt.start(5);
        venster->actie(opdracht)->trigger();
        EXPECT_TRUE(stappen.empty());
    }
    // Fields that velden does not name are left alone. The tests rely on this when a refused date
    // is corrected without typing the profession again.
    void vul(int soort, std::map<QString, QString> velden, QAnyStringView knop)
    {
        static_cast<QListWidget*>(veld(u"LstSoort"))->setCurrentRow(soort);
        for (const auto& [code, text] : velden)
            veld(code)->setProperty(code == u"MemNotitie"_s     ? "plainText"
                                    : code == u"CmbCategorie"_s ? "currentText"
                                                                : "text",
                                    text);
        klik(knop);
    }
    void klik(QAnyStringView knop) { static_cast<QAbstractButton*>(veld(knop))->click(); }
    static std::vector<ClsFeitRecord> feitenVan(std::uint32_t id) { return ClsPersoonHoofdvenster(id).feiten; }
    // Row 0 holds no fact; the facts start at row 1. Markup is stripped, so only the plain text is
    // compared.
    QString rij(int nummer) const
    {
        QStringList cellen;
        for (int kolom = 0; kolom < aantalFeitkolommen; ++kolom)
            cellen << MiniHtml::kaal(static_cast<Rooster*>(veld(u"GrdFeit"))->tekstVan(kolom, nummer));
        return cellen.join(u'|');
    }
};
} // namespace

TEST_F(Feitenpagina, ASeriesOfFactsIsAddedWithACopyForEachChosenRelative)
{
    metDialoog("ActPersoonFeitNieuw",
               {[&] {
                    // A click flips a tick. Both are on for the address, which therefore also goes
                    // to Els and Piet, and are flipped off in the next step, so the other facts
                    // are Jan's alone.
                    klik(u"ChkPartner");
                    klik(u"ChkKinderen");
                    vul(fsAdres, {{u"EdtStraat"_s, u"Dijk 1"_s}, {u"EdtPlaats"_s, u"Ede"_s}}, u"ButVolgende");
                },
                [&] {
                    klik(u"ChkPartner"); // both were still ticked
                    klik(u"ChkKinderen");
                    vul(fsBeroep, {{u"EdtWaarde"_s, u"smid"_s}, {u"EdtBegindatum"_s, u"ooit"_s}}, u"ButVolgende");
                    EXPECT_EQ(Database->beroepen.aantal(), 0u); // refused: the dialog stays, nothing is stored
                },
                [&] {
                    vul(fsBeroep, {{u"EdtBegindatum"_s, u"1880-03-15"_s}}, u"ButVolgende");
                },
                [&] {
                    vul(fsBeroep, {{u"EdtWaarde"_s, u"boer"_s}, {u"EdtBegindatum"_s, u"1890"_s}}, u"ButVolgende");
                },
                [&] {
                    vul(fsOverig, {{u"CmbCategorie"_s, u"Hobby"_s}, {u"MemNotitie"_s, u"vissen"_s}}, u"ButVolgende");
                },
                [&] {
                    // An untouched form stores nothing when ButOk is pressed, so the tab counts
                    // four facts and not five.
                    vul(fsBeroep, {}, u"ButOk"); // there was no next one
                }});
    // The kind is named only at the first of a run: boer is a profession too, but its first cell
    // stays empty below smid. Of 1880-03-15 the grid shows just the year.
    EXPECT_EQ(rij(1), u"Adres|||Dijk 1, Ede|"_s);
    EXPECT_EQ(rij(2), u"Beroep|vanaf 1880||smid|"_s);
    EXPECT_EQ(rij(3), u"|vanaf 1890||boer|"_s);
    EXPECT_EQ(rij(4), u"Hobby|||vissen|"_s);
    EXPECT_EQ(static_cast<QTabWidget*>(veld(u"PageMain"))->tabText(4), u"Feiten 4"_s);
    ASSERT_EQ(feitenVan(els).size(), 1u);
    ASSERT_EQ(feitenVan(piet).size(), 1u);
    // Each relative has a fact of its own. With a shared id, changing one would change the other.
    EXPECT_NE(feitenVan(els)[0].id, feitenVan(piet)[0].id);
    EXPECT_TRUE(feitenVan(opa).empty());
}

TEST_F(Feitenpagina, AnotherKindTakesItsTextAlongAndAnUntouchedDateStays)
{
    ClsFeitRecord feit;
    feit.soort = fsFunctie;
    feit.waarde = Database->functies.bewaarInvoer(u"baron"_s);
    // The shift comes before the |, so bit 28 is added to the date. If the dialog read the date
    // back from its text, that bit would be lost.
    feit.begindatum = ClsDatum(1, 2, 1880).waarde() | 1u << 28; // with a doubt, which no text can say
    // With drs. already among the titles, a form that fell back on a known title would show that
    // instead of baron.
    Database->titels.bewaarInvoer(u"drs."_s);
    Database->voegFeitToe(jan, itemPersoon, feit, true);
    venster->vensterVernieuwen();
    metDialoog("ActPersoonFeitWijzig", {[&] { vul(fsTitel, {}, u"ButOk"); }});
    EXPECT_EQ(feitenVan(jan).at(0).inhoudTekst(), u"baron"_s);
    metDialoog("ActPersoonFeitWijzig", {[&] { vul(fsBeroep, {}, u"ButOk"); }});
    metDialoog("ActPersoonFeitWijzig", {[&] { vul(fsBeroep, {{u"EdtWaarde"_s, u"smid"_s}}, u"ButAnnuleer"); }});
    const ClsFeitRecord nu = feitenVan(jan).at(0);
    EXPECT_EQ(nu.inhoudTekst(), u"baron"_s);
    // A profession is kept in beroep, so the text has left waarde, and the reference of the former
    // kind must not linger there.
    EXPECT_EQ(nu.waarde, 0u);
    EXPECT_EQ(nu.begindatum, feit.begindatum);
    // Cancelling must leave nothing behind in the list of professions either; 0 means that the
    // text was not found.
    EXPECT_EQ(Database->beroepen.zoekTekst(u"smid"_s), 0u);
}

TEST_F(Feitenpagina, TheChosenFactIsDeletedAlsoAfterItsTextMovedIt)
{
    for (const QString& beroep : {u"bakker"_s, u"timmerman"_s}) {
        ClsFeitRecord feit;
        feit.soort = fsBeroep;
        feit.beroep = Database->beroepen.bewaarInvoer(beroep);
        Database->voegFeitToe(jan, itemPersoon, feit, true);
    }
    venster->vensterVernieuwen();
    // Row 2 is timmerman. Once renamed to aannemer it sorts before bakker and moves to row 1. The
    // choice must move along, or bakker, now in row 2, would be deleted.
    static_cast<Rooster*>(veld(u"GrdFeit"))->zetHuidigeRij(2);
    Tekstonderhoud(*Database, kbBeroep).wijzigTekst(Database->beroepen.zoekTekst(u"timmerman"_s), u"aannemer"_s);
    Q_EMIT boomsignalen().vernieuwenGevraagd();
    EXPECT_TRUE(rij(1).contains(u"aannemer"_s));
    meldingscript().verwacht(u"Feit verwijderen?"_s, 6);
    for (int keer = 0; keer < 2; ++keer) // the second finds nothing chosen, and asks nothing
        venster->actie("ActPersoonFeitVerwijder")->trigger();
    ASSERT_EQ(feitenVan(jan).size(), 1u);
    EXPECT_EQ(feitenVan(jan)[0].inhoudTekst(), u"bakker"_s);
}

TEST_F(Feitenpagina, ThePicturesOfADeletedFactGoToThePerson)
{
    ClsFeitRecord feit;
    feit.soort = fsBeroep;
    const QString bestand = testmap() + u"smidse.png"_s;
    // A picture of the window itself serves as the photo, so there is a real image file to show.
    ASSERT_TRUE(venster->grab().save(bestand));
    ClsMateriaalRecord foto(Database->materiaalteksten.bewaarInvoer(bestand));
    foto.type = mtFoto;
    foto.pad = foto.id;
    ClsMateriaalJoinRecord koppeling{{jan, itemPersoon, foto.id, itemMateriaal}};
    koppeling.MateriaalGebeurtenis = fgFeit;
    // The fact has to be stored first, because its id goes into the link that voegMateriaalToe
    // stores below.
    koppeling.GebeurtenisId = Database->voegFeitToe(jan, itemPersoon, feit, true);
    Database->voegKoppelingToe({piet, jan, ktGetuigeGeboorte, 0});
    ASSERT_TRUE(Database->voegMateriaalToe(jan, itemPersoon, foto, koppeling, true));
    venster->vensterVernieuwen();
    EXPECT_EQ(static_cast<QTabWidget*>(veld(u"PageMain"))->tabText(4), u"Feiten 1:1"_s);
    EXPECT_TRUE(veld(u"ThumbnailListFeit")->isVisible());
    meldingscript().verwacht(u"Feit verwijderen?"_s, 6);
    // The key in the grid must ask the same question as the action does.
    QTest::keyClick(veld(u"GrdFeit"), Qt::Key_Delete);
    EXPECT_TRUE(feitenVan(jan).empty());
    // The picture outlives its fact. Its link now points to the person, as the id of the fact
    // would lead nowhere.
    EXPECT_EQ(huidigePersoon->materiaal.at(0).MateriaalGebeurtenis, fgPersoon);
    EXPECT_EQ(huidigePersoon->materiaal.at(0).GebeurtenisId, jan);
    EXPECT_FALSE(veld(u"ThumbnailListFeit")->isVisible());
    EXPECT_FALSE(venster->actie("ActPersoonFeitVerwijder")->isEnabled());
}
