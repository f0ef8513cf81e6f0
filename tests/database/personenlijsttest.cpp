/*
 * Checks that the list of persons keeps its order, its selection and its highest id right while
 * persons, texts and links change. The tests build a small tree in a Testboom, change it through
 * the database and compare names, counts and positions with what they should be. They rely on ids
 * being handed out as 1, 2, 3 in the order of adding. sorteerOp works on the global Database and
 * on shared sort settings, so a Testboom has to exist before it is called.
 */
#include "database/bulkwijziging.h"
#include "dates/clsDatum.h"
#include "hulp/testboom.h"
#include "settings/nsProgrammaInstellingen.h"

using namespace Qt::StringLiterals;

namespace
{
void sorteerOp(std::initializer_list<int> sleutels)
{
    auto& kolommen = NsProgrammaSettings::PersonsList.ColumnSort;
    std::size_t i = 0;
    for (const int sleutel : sleutels)
        kolommen[i++] = sleutel;
    // The 0 ends the row of keys: {2, 3} is stored as 2, 3, 0, which cuts off what a longer
    // earlier row left behind. An empty list puts the 0 in front, so that no key counts.
    kolommen[i] = 0;
    Database->personenlijst.sorteer(true);
}
} // namespace

TEST(Personenlijst, LijstEnSelectie)
{
    Testboom boom;
    ClsPersonenLijst& lijst = boom->personenlijst;
    EXPECT_EQ(lijst.volgendeId(), 1u);
    EXPECT_EQ(lijst.positie(ClsPersoon()), -1);
    for (const QString& naam : {u"Aad"_s, u"Bob"_s, u"Cor"_s, u"Dik"_s, u"Ed"_s})
        boom.persoon(naam);
    lijst.leegSelectie();
    // Person 2 is offered twice and must count once, which makes three selected out of five.
    for (const std::uint32_t id : {4u, 2u, 3u, 2u})
        lijst.zorgInSelectie(boom->geefPersoon(id));
    lijst.sorteer(true); // three persons that were selected stay a selection
    EXPECT_EQ(lijst.aantal(), 3);
    EXPECT_EQ(lijst.aantalPersonen(), 5);
    EXPECT_EQ(boom->positieInPersonenlijst(3), 1);
    EXPECT_EQ(boom->positieInPersonenlijst(5), -1);
    EXPECT_EQ(lijst.positie(boom->geefPersoon(5)), 2); // behind everybody: the last
    EXPECT_FALSE(lijst.positieVanId(1));

    // Who is changed stands in the selection from then on.
    ClsPersoon ed = boom->geefPersoon(5);
    // "Aa" sorts before Bob, so Ed has to move from outside the selection to position 0 as the
    // fourth member.
    ed.voornaamSet(boom->voornamen.voegTekstToe(u"Aa"_s, true));
    EXPECT_TRUE(boom->schrijfPersoon(boom->geefPersoon(5), ed, true));
    EXPECT_EQ(lijst.aantal(), 4);
    EXPECT_EQ(boom->positieInPersonenlijst(5), 0);
    lijst.verwijderUitSelectie(ed);
    EXPECT_EQ(lijst.aantal(), 3);
    // Leaving the selection does not take the person out of the tree, so he can still be found by
    // id.
    EXPECT_NE(lijst.zoek(5), nullptr);

    // Neither 1 nor 5 is selected here, and reloading them must not bring them in.
    boom->herlaadPersonen({{1, boom->geefPersoon(1)}}, {{5, ed}});
    EXPECT_EQ(lijst.aantal(), 3);
    EXPECT_TRUE(boom->verwijderPersoon(boom->geefPersoon(5)));
    EXPECT_EQ(lijst.volgendeId(), 5u);

    // The highest id is known again after somebody with a lower one came back.
    for (const std::uint32_t id : {2u, 4u})
        EXPECT_TRUE(boom->verwijderPersoon(boom->geefPersoon(id)));
    ClsPersoon terug;
    // After the deletions 1 and 3 are left. Person 2 comes back under his own id during a bulk
    // change, and the next id must then be 3 + 1 = 4, not 2 + 1.
    terug.idSet(2);
    {
        const Bulkwijziging bulk(*boom);
        EXPECT_EQ(boom->voegPersoonToe(terug), 2u);
    }
    EXPECT_EQ(lijst.volgendeId(), 4u);
}

// The order rests on texts and links. Who is taken out after one of those changed must leave no pointer behind.
TEST(Personenlijst, VerouderdeVolgorde)
{
    Testboom boom;
    for (const QString& naam : {u"Aad"_s, u"Bob"_s, u"Cor"_s, u"Dik"_s})
        boom.persoon(naam);
    // Aad's name now sorts like Dik's while Aad still stands in front in the list. A search by the
    // current order would look for him near Dik, so the deletion must find him in another way.
    boom->voornamen.zetSorteerId(boom->geefPersoon(1).voornaamGet(), boom->geefPersoon(4).voornaamGet(), true);
    EXPECT_TRUE(boom->verwijderPersoon(boom->geefPersoon(1)));
    EXPECT_EQ(boom.namen(), "Bob, Cor, Dik");
    EXPECT_EQ(boom->personenlijst.aantal(), 3);
}

TEST(Personenlijst, InEenLangeTaak)
{
    Testboom boom;
    boom.persoon(u"Aad"_s);
    {
        const Bulkwijziging bulk(*boom);
        for (const QString& naam : {u"Dik"_s, u"Bob"_s})
            boom.persoon(naam);
        const ClsPersoon aad = boom->geefPersoon(1);
        ClsPersoon cor = aad;
        cor.voornaamSet(boom->voornamen.voegTekstToe(u"Cor"_s, true));
        EXPECT_TRUE(boom->schrijfPersoon(aad, cor, true));
    }
    // Read after the block has ended the bulk change. Person 1 was Aad and became Cor in between,
    // so he belongs between the two who were added, at position 1.
    EXPECT_EQ(boom.namen(), "Bob, Cor, Dik");
    EXPECT_EQ(boom->positieInPersonenlijst(1), 1);
}

TEST(Personenlijst, VolgordeNaarKolommen)
{
    Testboom boom;
    const auto oud = boom.persoon(u"Oud"_s, u"B"_s, 1, 1800), jong = boom.persoon(u"Jong"_s, u"B"_s, 0, 1900);
    const auto los = boom.persoon(u"Los"_s, u"A"_s, 2);
    ClsPersoon persoon = boom->geefPersoon(jong);
    persoon.codeSet(boom->codes.voegTekstToe(u"7"_s, true));
    persoon.uitzoekenGeboorteSet(1);
    persoon.onlineMatchstatusSet(3);
    boom->schrijfPersoon(boom->geefPersoon(jong), persoon, true);
    // Oud becomes the parent of Jong, which gives the sorting by generations something to work on;
    // Los has no links yet.
    boom->voegKoppelingToe({jong, oud, ktOuder, 1});

    const struct {
        std::initializer_list<int> sleutels;
        std::string namen;
    } gevallen[] = {{{}, "Oud B, Jong B, Los A"},          {{2, 3}, "Los A, Jong B, Oud B"},
                    {{5}, "Los A, Oud B, Jong B"},         {{12}, "Jong B, Oud B, Los A"},
                    {{13}, "Jong B, Oud B, Los A"},        {{2, 13}, "Los A, Oud B, Jong B"},
                    {{11}, "Jong B, Oud B, Los A"},        {{18}, "Los A, Oud B, Jong B"},
                    {{7, 10, 19}, "Jong B, Oud B, Los A"}, {{16, 2}, "Oud B, Jong B, Los A"}};
    for (const auto& geval : gevallen) {
        sorteerOp(geval.sleutels);
        // The first key tells which case failed. An empty list has no element to dereference, so 0
        // is shown for it.
        EXPECT_EQ(boom.namen(), geval.namen) << (geval.sleutels.size() ? *geval.sleutels.begin() : 0);
        // One by one the persons land where sorting puts them.
        EXPECT_EQ(boom->personenlijst.positie(boom->geefPersoon(los)), boom->positieInPersonenlijst(los));
    }

    // Links change the order by generations at once.
    sorteerOp({18});
    // Jong becomes the parent of Los, so Los goes from the front to the back of the line Oud,
    // Jong, Los. No sorting is asked for between the link and the check.
    boom->voegKoppelingToe({los, jong, ktOuder, 2}, true);
    EXPECT_EQ(boom.namen(), "Oud B, Jong B, Los A");
}

// By generations: each link and each person puts everybody whom it concerns where sorting would put him.
TEST(Personenlijst, VolgtDeGeneraties)
{
    Testboom boom;
    sorteerOp({18, 3});
    // Takes the order as the last change left it, sorts everything anew and expects no difference.
    // The full sort also gives the next step a correct order to start from, so a failure points at
    // one change.
    const auto klopt = [&](const char* na) {
        const std::string nu = boom.namen();
        boom->personenlijst.sorteer(true);
        EXPECT_EQ(nu, boom.namen()) << na;
    };
    // The names run against the line of descent: person 1 is F and his last descendant, person 6,
    // is A. An order by name alone would therefore show up as wrong.
    for (const QChar naam : u"FEDCBAXYZ"_s) // 1 to 9
        boom.persoon(naam);
    // The first three links make the pairs 3-4, 5-6 and 1-2. Then 4-5 joins two of them, and 2-3
    // puts 1-2 above the other four, so whole branches have to move and not just the two persons
    // linked.
    for (const std::uint32_t ouder : {3u, 5u, 1u, 4u, 2u}) { // pieces of one line of six, joined in the middle
        boom->voegKoppelingToe({ouder, ouder + 1, ktKind, ouder});
        klopt("a child");
    }
    boom->voegKoppelingToe({7, 8, ktPartner, 7});
    klopt("a partner");
    // Cuts the line of six into 1-2-3 and 4-5-6, so the descendants of 4 are concerned as well.
    boom->verwijderKoppeling({3, 4, ktKind, 3});
    klopt("a child that was unlinked");
    // Person 5 was the link between 4 and 6, who now both stand alone.
    boom->verwijderPersoon(boom->geefPersoon(5));
    klopt("somebody deleted");
    boom.persoon(u"G"_s);
    klopt("somebody new");
}
