/*
 * Checks which texts and persons satisfy the rules of a selection, and how a composition is
 * described in words. The comparison of texts is tried by itself first. Then a father, mother and
 * child get dates, a marriage with a divorce, a photo and a publication mark, and a table lists
 * for each rule the letters of those who answer it. Rules that cannot be judged are told apart
 * from rules that nobody meets through kanOordelen.
 */
#include "dates/clsDatum.h"
#include "dates/clsTijd.h"
#include "hulp/testboom.h"
#include "selection/clsSelectie.h"
#include "settings/nsInstellingen.h"

using namespace Qt::StringLiterals;

namespace
{
ClsConditie regel(int rubriek, int vergelijking, const QString& tekst = {}, std::uint32_t waarde = 0)
{
    ClsConditieData data;
    data.rubriek = static_cast<std::uint32_t>(rubriek);
    data.vergelijking = static_cast<std::int16_t>(vergelijking);
    data.waardeTekstSet(tekst);
    data.waarde = waarde;
    ClsConditie conditie;
    conditie.maakRegel(data);
    return conditie;
}
} // namespace

TEST(Selectie, Teksten)
{
    // woorden asks for whole words. In "Hoop op Zoom" the first op is inside Hoop, so the search
    // has to go on after a hit that fails; in "Hoop, Zoom" there is no other. An empty reeks
    // counts as contained. An unknown comparison such as -1990 doesn't hold, even between equal
    // texts.
    const struct {
        QString text, reeks;
        int vergelijking;
        bool hoofdletters, woorden, past;
    } gevallen[] = {{u"Utrecht"_s, u"utrecht"_s, ClsSelectie::isGelijkAan, false, false, true},
                    {u"Utrecht"_s, u"utrecht"_s, ClsSelectie::isGelijkAan, true, false, false},
                    {u"Bergen op Zoom"_s, u"berg"_s, ClsSelectie::begintMet, false, false, true},
                    {u"Bergen op Zoom"_s, u"berg"_s, ClsSelectie::begintMet, false, true, false},
                    {u"Bergen op Zoom"_s, u"bergen"_s, ClsSelectie::begintMet, false, true, true},
                    {u"Bergen op Zoom"_s, u"zoo"_s, ClsSelectie::bevatReeks, false, false, true},
                    {u"Hoop op Zoom"_s, u"op"_s, ClsSelectie::bevatReeks, false, true, true},
                    {u"Hoop, Zoom"_s, u"op"_s, ClsSelectie::bevatReeks, false, true, false},
                    {u"Zoom"_s, {}, ClsSelectie::bevatReeks, false, true, true},
                    {{}, {}, ClsSelectie::isLeeg, false, false, true},
                    {u"x"_s, {}, ClsSelectie::isNietLeeg, false, false, true},
                    {u"x"_s, u"x"_s, -1990, false, false, false}};
    for (const auto& geval : gevallen)
        EXPECT_EQ(
            ClsSelectie::vergelijkTekst(geval.text, geval.reeks, geval.vergelijking, geval.hoofdletters, geval.woorden),
            geval.past)
            << geval.text.toStdString() << " " << geval.vergelijking;
}

// One family and every kind of rule, as father, mother and child answer it.
TEST(Selectie, Rubrieken)
{
    Testboom boom;
    const auto plaats = [&](const QString& naam) { return boom->plaatsen.voegTekstToe(naam, true); };
    const auto vader = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1850), moeder = boom.persoon(u"Els"_s, u"Vos"_s, 0),
               kind = boom.persoon(u"Piet"_s, u"Berg"_s, 1, 1880);
    boom->voegKoppelingToe({vader, moeder, ktPartner, 1}, true);
    for (const std::uint32_t ouder : {vader, moeder})
        boom->voegKoppelingToe({kind, ouder, ktOuder, 1}, true);
    ClsRelatieRecord relatie(1);
    relatie.persoon1 = vader;
    relatie.persoon2 = moeder;
    // Asked below by month and by day: March 1875 covers the 12th, the 13th doesn't match.
    relatie.burgerlijkDatum = ClsDatum(12, 3, 1875).waarde();
    relatie.burgerlijkPlaats = plaats(u"Zwolle"_s);
    relatie.scheidingstypeSet(1);
    relatie.scheidingReden = boom->redenenScheiding.voegTekstToe(u"verlaten"_s, true);
    boom->voegRelatieToe(relatie, true);
    ClsPersoon geboren = boom->geefPersoon(kind);
    geboren.geboortetijdSet(ClsTijd(0u).tekstNaarTijd(u"12:30"_s).waarde());
    // Gives the birth a year without day or month. It counts as before 1881, but not as before 1
    // June 1880.
    geboren.geboortedatumSet(ClsDatum(0, 0, 1880).waarde());
    // With the privacy filter switched on further down, this makes the child the one whom the rule
    // volgensPrivacyfilter picks out with value 0.
    geboren.uitsluitenVanPublicatieSet(1);
    boom->schrijfPersoon(boom->geefPersoon(kind), geboren, true);
    // The folder is part of the text, yet the rule that starts with jan matches, so rubric 383
    // looks at the file name without its folder.
    ClsMateriaalRecord foto(boom->materiaalteksten.voegTekstToe(u"portretten\\jan.jpg"_s, true));
    foto.pad = foto.id;
    ClsMateriaalJoinRecord koppeling;
    boom->voegMateriaalToe(vader, itemPersoon, foto, koppeling, true);
    PreferencesPrivacy.Active = true;

    using S = ClsSelectie;
    // Taken from the record itself, so the rule compares with exactly the value that was stored.
    const std::uint32_t halfEen = geboren.geboortetijdGet();
    // The letters stand in the order v, m, k, because the loop below tries the persons in that
    // order and compares the strings as they are. An empty string means that nobody fits. isLeeg
    // holds for a person without the data, as for the mother without a date of birth. The
    // generation rules count from the person: the child has one generation above him, the parents
    // none.
    const struct {
        ClsConditie regel;
        std::string past; // (v)ader, (m)oeder, (k)ind
    } gevallen[] = {
        {regel(3, S::isGelijkAan, u"berg"_s), "vk"},
        {regel(35, S::isGelijkAan, {}, ClsDatum(0, 0, 1850).waarde()), "v"},
        {regel(35, S::isLeeg), "m"},
        {regel(35, S::voor, {}, ClsDatum(1, 6, 1880).waarde()), "v"}, // of the year alone nobody knows
        {regel(35, S::voor, {}, ClsDatum(0, 0, 1881).waarde()), "vk"},
        {regel(S::naam, S::begintMet, u"piet berg"_s), "k"},
        {regel(S::naam, S::isGelijkAan, u"Els Vos"_s), "m"},
        {regel(S::naam, S::bevatReeks, u"píét"_s), "k"},
        {regel(39, S::isGelijkAan, {}, halfEen), "k"},
        {regel(39, S::isNietLeeg), "k"},
        {regel(383, S::begintMet, u"jan"_s), "v"},
        {regel(383, S::isLeeg), "mk"},
        {regel(71, S::isLeeg), "vmk"},
        {regel(89, S::isGelijkAan, {}, ClsDatum(0, 3, 1875).waarde()), "vm"},
        {regel(89, S::isGelijkAan, {}, ClsDatum(13, 3, 1875).waarde()), ""},
        {regel(93, S::bevatReeks, u"wol"_s), "vm"},
        {regel(95, S::geenVergelijking, {}, rvHuwelijk), "vm"},
        {regel(95, S::geenVergelijking, {}, rvSamenleven), ""},
        {regel(273, S::isNietLeeg), ""},
        {regel(278, S::geenVergelijking, {}, 1), "vm"},
        {regel(278, S::geenVergelijking, {}, 0), "k"},
        {regel(279, S::isGelijkAan, u"verlaten"_s), "vm"},
        {regel(280, S::isNietLeeg), ""},
        {regel(281, S::geenVergelijking, {}, 1), "vm"},
        {regel(282, S::geenVergelijking, {}, 1), ""},
        {regel(283, S::isLeeg), "vmk"},
        {regel(284, S::isLeeg), "vmk"},
        {regel(S::volgensPrivacyfilter, S::geenVergelijking, {}, 0), "k"},
        {regel(S::generatiesVoorgeslacht, S::isGelijkAan, {}, 1), "k"},
        {regel(S::generatiesVoorgeslacht, S::isGelijkAan, {}, 0), "vm"},
        {regel(S::generatiesNageslacht, S::isGelijkAan, {}, 1), "vm"},
    };
    for (const auto& geval : gevallen) {
        const ClsSelectie selectie(*boom, {geval.regel});
        // Checked before the persons, as an expected empty answer could otherwise come from a rule
        // that cannot be judged.
        EXPECT_TRUE(selectie.kanOordelen());
        std::string past;
        for (const auto& [id, letter] : {std::pair{vader, 'v'}, {moeder, 'm'}, {kind, 'k'}})
            if (selectie.voldoetPersoon(boom->geefPersoon(id)))
                past += letter;
        EXPECT_EQ(past, geval.past) << geval.regel.data().rubriekGet() << " " << geval.regel.data().vergelijkingGet();
    }

    // Every rule has to hold, and a comparison that a rubric doesn't know is no answer.
    EXPECT_FALSE(ClsSelectie(*boom, {regel(3, S::isGelijkAan, u"berg"_s), regel(39, S::isNietLeeg)})
                     .voldoetPersoon(boom->geefPersoon(vader)));
    // In turn an unknown comparison, a text comparison on a date, a value that the rubric doesn't
    // have, a text without a comparison, and a condition that was never filled in.
    for (const ClsConditie& onbekend : {regel(3, -1990), regel(35, S::begintMet), regel(95, S::geenVergelijking, {}, 9),
                                        regel(3, S::geenVergelijking), ClsConditie()})
        EXPECT_FALSE(ClsSelectie(*boom, {onbekend}).kanOordelen());
}

TEST(Selectie, OmschrijvingVanEenSamenstelling)
{
    // A new composition has persoon on and degree 3; the degree in the last text comes from there.
    ClsConditiePersoon keuze;
    EXPECT_EQ(keuze.omschrijving(), u"persoon");
    keuze.zet(ClsConditiePersoon::persoon, false);
    keuze.zet(ClsConditiePersoon::verwanten, true);
    keuze.zet(ClsConditiePersoon::broersEnZusters, true);
    // Refinements of the brothers and sisters go in brackets behind them, while that of the
    // children disappears because kinderen itself is off.
    keuze.zet(ClsConditiePersoon::broersPlusPartners, true);
    keuze.zet(ClsConditiePersoon::broersOudersVanPartners, true);
    keuze.zet(ClsConditiePersoon::kinderenPlusPartners, true); // without the children
    keuze.zet(ClsConditiePersoon::getuigen, true);
    EXPECT_EQ(keuze.omschrijving(),
              u"verwanten graad 3 inclusief broers en zusters (plus partners, ouders van partners), getuigen");
}
