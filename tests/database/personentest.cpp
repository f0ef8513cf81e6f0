/*
 * Checks that persons and their birth and death records are added, changed and found again, also
 * after the tree has been closed and opened. Writes go through the database with the old and the
 * new person or with a record that carries the person's id, and the results are read back through
 * it. The date stamps are compared with 15 June 2026, the day the tests take as today.
 */
#include "dates/clsDatum.h"
#include "hulp/testboom.h"

using namespace Qt::StringLiterals;

TEST(Personen, ToevoegenWijzigenEnTerugvinden)
{
    Testboom boom;
    EXPECT_EQ(boom.persoon(u"Jan"_s, u"Berg"_s), 1u);
    ClsPersoon persoon;
    persoon.idSet(57);
    persoon.aanmaaksoortSet(3); // brings its own stamp, also an empty one
    EXPECT_EQ(boom->voegPersoonToe(persoon), 57u);
    // The next id follows the highest one in use, so the gap between 1 and 57 is not filled.
    EXPECT_EQ(boom.persoon(u"Els"_s, u"Vos"_s), 58u);
    EXPECT_EQ(boom->geefPersoon(57).aanmaakdatumGet(), 0u);
    EXPECT_EQ(boom->geefPersoon(58).aanmaaksoortGet(), 1u);
    EXPECT_EQ(boom->geefPersoon(58).aanmaakdatumGet(), ClsDatum(15, 6, 2026).waarde());

    // The message has to be announced before the call that raises it. Adding id 57 a second time
    // gives 0 instead of an id.
    meldingscript().verwacht(u"Intern nummer is niet uniek."_s);
    EXPECT_EQ(boom->voegPersoonToe(persoon), 0u);

    // A changed name moves the person in the list.
    const ClsPersoon jan = boom->geefPersoon(1);
    // The write needs both the old state and the new one, so the change is made in a copy.
    ClsPersoon nieuw = jan;
    nieuw.achternaamSet(boom->achternamen.voegTekstToe(u"Zwart"_s, true));
    EXPECT_TRUE(boom->schrijfPersoon(jan, nieuw, true));
    // Person 57 has no name and sorts first, which is why the text begins with a comma. Jan goes
    // from before Els to behind her.
    EXPECT_EQ(boom.namen(), ", Els Vos, Jan Zwart");
    EXPECT_EQ(boom->geefPersoon(1).wijzigingsdatumGet(), ClsDatum(15, 6, 2026).waarde());
    // An empty person as the old state matches nobody stored, and the write is refused.
    EXPECT_FALSE(boom->schrijfPersoon(ClsPersoon(), nieuw, true));

    boom.heropen();
    EXPECT_EQ(boom.namen(), ", Els Vos, Jan Zwart");
    // Writing a person over himself and these two calls for a stamp must leave the freshly opened
    // tree unchanged.
    boom->schrijfPersoon(boom->geefPersoon(1), boom->geefPersoon(1), true);
    boom->zetWijzigingsstempel(1, itemPersoon, false);
    boom->zetWijzigingsstempel(1, itemFeit, true);
    EXPECT_FALSE(boom->isGewijzigd());
}

TEST(Personen, GeboorteEnOverlijden)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s);
    ClsGeboorteRecord geboorte(jan);
    geboorte.gewicht = 3500;
    // There is no birth record yet, so writing also creates one.
    EXPECT_TRUE(boom->schrijfGeboorte(geboorte));
    geboorte.gewicht = 3600;
    // Adding reports success but keeps what is there: the weight stays 3500 and becomes 3600 with
    // the write below.
    EXPECT_TRUE(boom->voegGeboorteToe(geboorte)); // has one already
    ClsGeboorteRecord gelezen(jan);
    boom->leesGeboorte(boom->geefPersoon(jan), gelezen);
    EXPECT_EQ(gelezen.gewicht, 3500u);
    EXPECT_TRUE(boom->schrijfGeboorte(geboorte));

    ClsOverlijdenRecord overlijden(jan);
    overlijden.oorzaak = 5;
    EXPECT_TRUE(boom->voegOverlijdenToe(overlijden));
    // Unlike a birth, a second death record is refused with false.
    EXPECT_FALSE(boom->voegOverlijdenToe(overlijden));
    boom.heropen();
    boom->leesGeboorte(boom->geefPersoon(jan), gelezen);
    EXPECT_EQ(gelezen, geboorte);
    ClsOverlijdenRecord ander(jan);
    boom->leesOverlijden(boom->geefPersoon(jan), ander);
    EXPECT_EQ(ander, overlijden);
    // Two writes and one add for the same person must still come to a single record.
    EXPECT_EQ(boom->geboorten.aantalRecords(), 1u);
}
