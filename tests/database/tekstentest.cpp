#include "dates/clsDatum.h"
#include "hulp/testboom.h"
#include "settings/nsInstellingen.h"

using namespace Qt::StringLiterals;

namespace
{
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
        EXPECT_EQ(boom->naamVanPersoon(persoon, 3, 1, false), geval.natuurlijk);
        EXPECT_EQ(boom->naamVanPersoon(persoon, 3, 1, true), geval.andersom);
    }
}

TEST(Persoonteksten, LeeftijdTussenDatums)
{
    Testboom boom;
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
    EXPECT_EQ(omschrijving(man), u"Berg, 73, 1850-1923 (x1875-±1890, 3k) "_s);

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
    for (const auto kind : {zoon, dochter})
        for (const auto ouder : {vader, moeder})
            boom->voegKoppelingToe({ouder, kind, ktKind, 1});
    boom->voegKoppelingToe({vader, halfzus, ktKind, 2});
    boom->voegKoppelingToe({vader, pleegzoon, ktKind, 1, 2});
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
