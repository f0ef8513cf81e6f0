/*
 * Builds a small tree in which one person, weg, has a birth, a death, facts, a picture, a group,
 * conditions, a partner, a witness and a child, and then deletes that person. After the tree is
 * reopened it counts what is left in each index, and checks that things shared with others are
 * still there.
 */
#include "hulp/testboom.h"

using namespace Qt::StringLiterals;

// Nothing may name the person afterwards: its id is given out again.
TEST(Personen, VerwijderenMetAllesWatEraanHangt)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s), els = boom.persoon(u"Els"_s, {}, 0), getuige = boom.persoon(u"Ger"_s);
    const auto kind = boom.persoon(u"Kind"_s), weg = boom.persoon(u"Weg"_s);
    ClsDatabase& db = *boom;
    db.voegGeboorteToe(ClsGeboorteRecord(weg));
    db.voegOverlijdenToe(ClsOverlijdenRecord(weg));
    db.voegGeboorteToe(ClsGeboorteRecord(jan));

    ClsFeitRecord eigen, gedeeld;
    eigen.soort = gedeeld.soort = fsBeroep;
    const auto feit1 = db.voegFeitToe(weg, itemPersoon, eigen, true);
    // Gives the second fact other contents than the first, so that one belongs to weg alone and
    // the other can be shared with Jan.
    gedeeld.beroep = 1;
    const auto feit2 = db.voegFeitToe(weg, itemPersoon, gedeeld, true);
    db.feitkoppelingen.voegToe({{jan, itemPersoon, feit2, itemFeit}});
    ClsMateriaalRecord foto;
    foto.id = 1;
    ClsMateriaalJoinRecord join;
    EXPECT_TRUE(db.voegMateriaalToe(weg, itemPersoon, foto, join, true));

    ClsGroepRecord groep;
    EXPECT_TRUE(db.voegGroepToe(groep));
    db.voegGroepkoppelingenToe({{{weg, itemPersoon, groep.id, itemGroep}}});
    // The person is named twice, with Jan in between: a deletion that stops at the first match, or
    // takes its neighbour along, does not leave exactly one condition.
    for (const auto id : {weg, jan, weg})
        EXPECT_TRUE(db.voegPersoonConditieToe(groep.id, id, {}));

    ClsRelatieRecord relatie(db.nieuwRelatieId());
    relatie.persoon1 = weg;
    relatie.persoon2 = els;
    EXPECT_TRUE(db.voegRelatieToe(relatie, true));
    db.voegKoppelingToe({weg, els, ktPartner, relatie.relatieId});
    db.voegKoppelingToe({weg, getuige, ktGetuigeHuwelijk, relatie.relatieId});
    db.voegKoppelingToe({els, getuige, ktGetuigeHuwelijk, relatie.relatieId});
    db.voegKoppelingToe({kind, weg, ktOuder, relatie.relatieId});
    db.voegKoppelingToe({kind, els, ktOuder, relatie.relatieId});

    // An empty person is refused, and the tree stays as it is.
    EXPECT_FALSE(boom->verwijderPersoon(ClsPersoon()));
    EXPECT_TRUE(boom->verwijderPersoon(boom->geefPersoon(weg)));
    boom.heropen();
    EXPECT_EQ(boom.namen(), "Els, Ger, Jan, Kind");
    EXPECT_EQ(boom->geboorteIndex.aantal(), 1u);
    EXPECT_EQ(boom->overlijdenIndex.aantal(), 0u);
    EXPECT_EQ(boom->relatieIndex.aantal(), 0u);
    // Of the five links made above one survives, counted from both sides. The link between Els and
    // the witness does not name the deleted person, but it belongs to the marriage and goes with
    // it.
    EXPECT_EQ(boom->koppelingen.aantal(), 2u); // the child and Els
    EXPECT_FALSE(boom->feitenlijst.bevat(feit1));
    EXPECT_TRUE(boom->feitenlijst.bevat(feit2)); // Jan has it too
    EXPECT_EQ(boom->feitkoppelingen.aantal(), 2u);
    EXPECT_EQ(boom->materiaalkoppelingen.aantal(), 0u);
    EXPECT_FALSE(boom->materiaallijst.bevat(1));
    EXPECT_EQ(boom->groepkoppelingen.aantal(), 0u);
    EXPECT_EQ(boom->conditieIndex.aantal(), 1u);
    EXPECT_EQ(boom.persoon(u"Nieuw"_s), weg);
    EXPECT_FALSE(boom->heeftKoppelingen(boom->geefPersoon(weg)));
}
