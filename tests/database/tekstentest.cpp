/*
 * Checks what the database works out from its records: names, ages, descriptions, words of
 * kinship, generation counts, ancestor numbers and the last sign of life. The helpers store and
 * read through the global Database, so a Testboom has to exist before voegToe or omschrijving is
 * called; boom-> reaches the same tree. Tables of cases pair the input with the exact text
 * expected. Several results depend on today, which is 15-06-2026 in the expected values.
 */
#include "dates/clsDatum.h"
#include "hulp/testboom.h"
#include "services/nsKwistel.h"

using namespace Qt::StringLiterals;

namespace
{
// Gives the number in which records keep a date. The ClsDatum made from 0 is there merely to call
// tekstNaarDatum on; besides full dates it takes a year alone and words such as "ca." and "na".
std::uint32_t datum(const QString& tekst) // as people type it
{
    return ClsDatum(0u).tekstNaarDatum(tekst, false).waarde();
}

std::uint32_t voegToe(const std::function<void(ClsPersoon&)>& vul)
{
    ClsPersoon persoon;
    persoon.achternaamSet(Database->achternamen.voegTekstToe(u"Berg"_s, true));
    vul(persoon);
    return Database->voegPersoonToe(persoon);
}

QString omschrijving(std::uint32_t id)
{
    return Database->geefPersoonOmschrijving(Database->geefPersoon(id), false, false);
}
} // namespace

TEST(Persoonteksten, Namen)
{
    Testboom boom;
    // The calling name counts only when there is no first name: Henri wins from Riet, but Kees is
    // used. A prefix ending in an apostrophe joins the surname without a space, and an empty part
    // leaves no stray space or comma behind.
    const struct {
        QString voornaam, roepnaam, tussenvoegsel, achternaam, natuurlijk, andersom;
    } gevallen[] = {
        {u"Jan"_s, u""_s, u"van der"_s, u"Berg"_s, u"Jan van der Berg"_s, u"Berg, Jan van der"_s},
        {u"Henri"_s, u"Riet"_s, u"d'"_s, u"Aumale"_s, u"Henri d'Aumale"_s, u"Aumale, Henri d'"_s},
        {u""_s, u"Kees"_s, u"in 't"_s, u"Veld"_s, u"Kees in 't Veld"_s, u"Veld, Kees in 't"_s},
        {u""_s, u""_s, u""_s, u"Vos"_s, u"Vos"_s, u"Vos"_s},
        {u""_s, u""_s, u"de"_s, u""_s, u"de"_s, u"de"_s},
        {u"An"_s, u""_s, u""_s, u""_s, u"An"_s, u"An"_s},
        {u""_s, u""_s, u""_s, u""_s, u""_s, u""_s},
    };
    for (const auto& geval : gevallen) {
        ClsPersoon persoon;
        persoon.voornaamSet(boom->voornamen.voegTekstToe(geval.voornaam, true));
        persoon.roepnaamSet(boom->voornamen.voegTekstToe(geval.roepnaam, true));
        persoon.tussenvoegselSet(boom->tussenvoegsels.voegTekstToe(geval.tussenvoegsel, true));
        persoon.achternaamSet(boom->achternamen.voegTekstToe(geval.achternaam, true));
        EXPECT_EQ(boom->naamVanPersoon(persoon), geval.natuurlijk);
        EXPECT_EQ(boom->naamVanPersoon(persoon, true), geval.andersom);
    }
}

TEST(Persoonteksten, LeeftijdTussenDatums)
{
    Testboom boom;
    // The unit grows with the span and the rest is dropped: 10 March to 20 April is 1 maand. From
    // a year on the number stands alone. Two bare years leave open whether the birthday has
    // passed, so 1900 to 1942 is 41 of 42. The end earlier in the same year gives 0, the one in
    // the year before gives nothing.
    const struct {
        QString van, tot, tekst;
    } gevallen[] = {
        {u"10-3-2000"_s, u"12-3-2000"_s, u"2 dagen"_s}, {u"10-3-2000"_s, u"11-3-2000"_s, u"1 dag"_s},
        {u"10-3-2000"_s, u"20-4-2000"_s, u"1 maand"_s}, {u"10-3-2000"_s, u"10-5-2003"_s, u"3"_s},
        {u"ca. 1900"_s, u"1942"_s, u"±42"_s},           {u"1900"_s, u"1942"_s, u"41 of 42"_s},
        {u"10-3-2000"_s, u"1-1-2000"_s, u"0"_s},        {u"10-3-2000"_s, u"1-1-1999"_s, u""_s},
        {u"16-6-2026"_s, u"17-6-2026"_s, u""_s}, // after today
    };
    for (const auto& geval : gevallen)
        EXPECT_EQ(boom->leeftijdTussenDatums(datum(geval.van), datum(geval.tot), false), geval.tekst);
    // True asks for years alone, so two days come out as 0.
    EXPECT_EQ(boom->leeftijdTussenDatums(datum(u"10-3-2000"_s), datum(u"12-3-2000"_s), true), u"0"_s);
}

TEST(Persoonteksten, Omschrijving)
{
    Testboom boom;
    const auto man = voegToe([](ClsPersoon& p) {
        p.geslachtSet(1);
        p.geboortedatumSet(datum(u"1-2-1850"_s));
        p.overlijdensdatumSet(datum(u"3-4-1923"_s));
        p.overledenSet(1);
    });
    const auto vrouw = boom.persoon(u"Els"_s, {}, 0);
    ClsRelatieRecord relatie(boom->nieuwRelatieId());
    relatie.persoon1 = man;
    relatie.persoon2 = vrouw;
    relatie.burgerlijkDatum = datum(u"1875"_s);
    relatie.scheidingDatum = datum(u"ca. 1890"_s);
    boom->voegRelatieToe(relatie, true);
    boom->voegKoppelingToe({man, vrouw, ktPartner, relatie.relatieId});
    for (int i = 0; i < 3; ++i)
        boom->voegKoppelingToe({man, boom.persoon(u"K"_s), ktKind, relatie.relatieId});
    // The birthday of 1 February had passed by 3 April 1923, hence 73. Marriage and divorce follow
    // the x, then the number of children. The blank at the end belongs to the text.
    EXPECT_EQ(omschrijving(man), u"Berg, 73, 1850-1923 (x1875-±1890, 3k) "_s);

    // Shows what stands in for a missing date: baptism with ~ and burial with [], so 1801 to 1860
    // is ~59. A death without a date gives ? after a known birth, and nothing when no date is
    // known at all. Somebody living gets "geb." and the age today: born 14-6-2016, he turned 10
    // yesterday.
    const struct {
        std::function<void(ClsPersoon&)> vul;
        QString tekst;
    } gevallen[] = {
        {[](ClsPersoon& p) {
             p.doopdatumSet(datum(u"1-1-1801"_s));
             p.begrafenisdatumSet(datum(u"1-1-1860"_s));
             p.overledenSet(1);
         },
         u"Berg, ~59, ~1801-[]1860"_s},
        {[](ClsPersoon& p) { p.overledenSet(1); }, u"Berg"_s},
        {[](ClsPersoon& p) {
             p.overledenSet(1);
             p.overlijdensdatumSet(datum(u"1860"_s));
         },
         u"Berg, ovl. 1860"_s},
        {[](ClsPersoon& p) {
             p.overledenSet(1);
             p.geboortedatumSet(datum(u"na 1860"_s));
         },
         u"Berg, >1860-?"_s},
        {[](ClsPersoon& p) {
             p.levenloosGeborenSet(1);
             p.begrafenisdatumSet(datum(u"1900"_s));
         },
         u"Berg, 0, 1900 levenloos"_s},
        {[](ClsPersoon& p) { p.geboortedatumSet(datum(u"14-6-2016"_s)); }, u"Berg, 10, geb. 2016"_s},
    };
    for (const auto& geval : gevallen)
        EXPECT_EQ(omschrijving(voegToe(geval.vul)), geval.tekst);
    EXPECT_EQ(omschrijving(999), u""_s);
}

TEST(Persoonteksten, Verwantschapswoord)
{
    Testboom boom;
    const auto vader = boom.persoon(u"Jan"_s), moeder = boom.persoon(u"Els"_s, {}, 0);
    const auto zoon = boom.persoon(u"Kees"_s), dochter = boom.persoon(u"An"_s, {}, 0),
               halfzus = boom.persoon(u"Bo"_s, {}, 0), pleegzoon = boom.persoon(u"Piet"_s),
               vreemde = boom.persoon(u"Wim"_s);
    // Zoon and dochter share both parents. Bo has just the father, which makes her half; the fifth
    // value 2 on Piet's link makes him pleeg.
    for (const auto kind : {zoon, dochter})
        for (const auto ouder : {vader, moeder})
            boom->voegKoppelingToe({ouder, kind, ktKind, 1});
    boom->voegKoppelingToe({vader, halfzus, ktKind, 2});
    boom->voegKoppelingToe({vader, pleegzoon, ktKind, 1, 2});
    // The word says what b is to a, and follows the sex of b. The two parents are no kin to each
    // other and give nothing, and neither do a person compared with himself or numbers that do not
    // exist.
    const struct {
        std::uint32_t a, b;
        QString woord;
    } gevallen[] = {
        {zoon, vader, u"vader"_s},
        {zoon, moeder, u"moeder"_s},
        {vader, zoon, u"zoon"_s},
        {vader, dochter, u"dochter"_s},
        {zoon, dochter, u"zus"_s},
        {dochter, halfzus, u"[half] zus"_s},
        {vader, pleegzoon, u"[pleeg] zoon"_s},
        {pleegzoon, vader, u"[pleeg] vader"_s},
        {dochter, pleegzoon, u"[pleeg] broer"_s},
        {vader, moeder, u""_s},
        {vader, vreemde, u""_s},
        {vader, vader, u""_s},
        {998, 999, u""_s},
    };
    for (const auto& geval : gevallen) {
        ClsPersoon a = boom->geefPersoon(geval.a), b = boom->geefPersoon(geval.b);
        EXPECT_EQ(boom->geefVerwantschapswoord(a, b, 6, {}, false, true), geval.woord);
    }
    EXPECT_EQ(
        boom->geefVerwantschapswoord(boom->geefPersoon(dochter), boom->geefPersoon(halfzus), 6, u" en "_s, true, true),
        u"<FONT color=\"#000000\">[half]</font> en <FONT color=\"#000000\">zus"_s);
}

TEST(Persoonteksten, GeneratiesEnNummers)
{
    Testboom boom;
    const auto ik = boom.persoon(u"Ik"_s), vader = boom.persoon(u"V"_s), moeder = boom.persoon(u"M"_s, {}, 0),
               opa = boom.persoon(u"VV"_s), oma = boom.persoon(u"VM"_s, {}, 0), kind = boom.persoon(u"K"_s),
               kleinkind = boom.persoon(u"KK"_s), alleen = boom.persoon(u"A"_s), pleegkind = boom.persoon(u"P"_s);
    // Each pair is a parent and then a child. Opa is reached through both vader and moeder,
    // kleinkind through both kind and oma, so people can be met twice.
    const std::pair<std::uint32_t, std::uint32_t> ouders[] = {{vader, ik},     {moeder, ik}, {opa, vader},
                                                              {oma, vader},    {ik, kind},   {kind, kleinkind},
                                                              {opa, moeder}, // two lines lead to him
                                                              {oma, kleinkind}};
    for (const auto& [ouder, jongere] : ouders)
        boom->voegKoppelingToe({ouder, jongere, ktKind, 1});
    boom->voegKoppelingToe({ik, pleegkind, ktKind, 2, 2});

    const auto generaties = [&](std::uint32_t id, bool onbeperkt) {
        return boom->generatiesTekst(boom->geefPersoon(id), onbeperkt);
    };
    // Ancestor generations stand left and descendant ones right, with dots between to a width of
    // nine in these cases. Limited counting stops at 3: below opa come vader, ik, kind and
    // kleinkind, so 3+ becomes 4 once onbeperkt is true.
    EXPECT_EQ(generaties(alleen, false), u"GR"_s);
    EXPECT_EQ(generaties(ik, false), u"2.......2"_s);
    EXPECT_EQ(generaties(opa, false), u"0......3+"_s);
    EXPECT_EQ(generaties(opa, true), u"0.......4"_s);

    // Read before the numbering, so this record still has no number, and both calls can start from
    // it. Read again afterwards, ik has -1 and nummerNakomelingen refuses.
    const ClsPersoon referentie = boom->geefPersoon(ik);
    EXPECT_TRUE(boom->nummerVoorouders(referentie, -1));
    EXPECT_TRUE(boom->nummerNakomelingen(referentie, -1));
    // Ancestors count negative: the father of n gets 2n and the mother 2n+1, so vader 2, moeder 3,
    // opa 4, oma 5. As moeder's father opa would also be 6, but he keeps the 4. Descendants count
    // up from 1, and the foster child gets no number.
    const std::pair<std::uint32_t, int> nummers[] = {{ik, -1},  {vader, -2}, {moeder, -3},   {opa, -4},
                                                     {oma, -5}, {kind, 1},   {kleinkind, 2}, {pleegkind, 0}};
    for (const auto& [id, nummer] : nummers)
        EXPECT_EQ(boom->geefPersoon(id).geefNummer(), nummer) << id;
    EXPECT_FALSE(boom->nummerNakomelingen(boom->geefPersoon(ik), -1)); // has a number now

    // Somebody who is his own ancestor doesn't hold up the program.
    boom->voegKoppelingToe({kleinkind, opa, ktKind, 1});
    boom->personenlijst.wisNummers();
    EXPECT_TRUE(boom->nummerVoorouders(referentie, -1));
    EXPECT_TRUE(boom->nummerNakomelingen(referentie, -1));
    // As father of opa, number 4, kleinkind gets 8. The round of descendants comes later and
    // leaves a number already given alone.
    EXPECT_EQ(boom->geefPersoon(kleinkind).geefNummer(), -8);
    EXPECT_EQ(generaties(ik, false), u"3+.....3+"_s);
    // In a circle the count has no end of its own, so even the unlimited one is cut off at 9998.
    EXPECT_EQ(generaties(ik, true), u"9998+.9998+"_s);
}

TEST(Persoonteksten, LaatsteTekenVanLeven)
{
    Testboom boom;
    const auto overleden = [](unsigned geslacht) {
        return voegToe([&](ClsPersoon& p) {
            p.geslachtSet(geslacht);
            p.overledenSet(1);
        });
    };
    // Both parents are dead without a date, so their last day has to come from the child: the
    // birth itself for the mother, a time before it for the father.
    const auto man = overleden(1), vrouw = overleden(0),
               kind = voegToe([](ClsPersoon&p) { p.geboortedatumSet(datum(u"1-7-1900"_s)); });
    for (const auto ouder : {man, vrouw})
        boom->voegKoppelingToe({ouder, kind, ktKind, 1});
    const auto laatste = [&](std::uint32_t id) {
        return ClsDatum(boom->laatsteLevensdatum(boom->geefPersoon(id))).datumNaarTekst();
    };
    EXPECT_EQ(laatste(man), u"30-09-1899"_s); // nine months earlier
    EXPECT_EQ(laatste(vrouw), u"01-07-1900"_s);
    EXPECT_EQ(laatste(kind), u"15-06-2026"_s); // alive today

    ClsFeitRecord feit;
    feit.soort = fsBeroep;
    feit.begindatum = datum(u"1-1-1905"_s);
    feit.notitie = 7;
    EXPECT_FALSE(boom->heeftNotitie(boom->geefPersoon(man)));
    boom->voegFeitToe(man, itemPersoon, feit, true);
    EXPECT_TRUE(boom->heeftNotitie(boom->geefPersoon(man)));
    // The day after the fact of 1-1-1905: a later sign of life replaces an earlier one.
    EXPECT_EQ(laatste(man), u"02-01-1905"_s);

    // He was a witness when the child married in church.
    const auto partner = boom.persoon(u"Els"_s, {}, 0);
    ClsRelatieRecord relatie(boom->nieuwRelatieId());
    relatie.persoon1 = kind;
    relatie.persoon2 = partner;
    relatie.burgerlijkDatum = datum(u"3-3-1925"_s);
    relatie.kerkelijkDatum = datum(u"4-3-1925"_s);
    boom->voegRelatieToe(relatie, true);
    boom->voegKoppelingToe({kind, partner, ktPartner, relatie.relatieId});
    boom->voegKoppelingToe({kind, man, ktGetuigeHuwelijk, relatie.relatieId, 1});
    // One day past the church date of 4-3-1925; going by the civil date of 3-3 would give
    // 04-03-1925.
    EXPECT_EQ(laatste(man), u"05-03-1925"_s);

    ClsPersoonKoppelingen getuigenissen;
    EXPECT_TRUE(boom->zoekGetuigenissen(man, getuigenissen));
    ASSERT_EQ(getuigenissen.size(), 1);
    EXPECT_TRUE(boom->magGetuigenisPubliceren(getuigenissen[0]));
    ClsPersoon verborgen = boom->geefPersoon(partner);
    verborgen.uitsluitenVanPublicatieSet(1);
    boom->schrijfPersoon(boom->geefPersoon(partner), verborgen, true);
    const Privacystatus::Wacht filter(pfsToepassen);
    EXPECT_FALSE(boom->magGetuigenisPubliceren(getuigenissen[0])); // the other one of the couple
}
