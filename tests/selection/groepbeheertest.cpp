/*
 * Checks how groups of persons are found, put together, stored and kept up to date in a small
 * family tree. A rule or a composition goes in, a set of person numbers comes out, and the fixture
 * turns those back into names so that the expected sets can be read as text. Groups made from such
 * conditions are then changed, recomputed, reopened and compared, also when the disk refuses a
 * write. The tests share no state, because the fixture builds a new tree for each of them.
 */
#include "database/groepBezig.h"
#include "database/groepsleden.h"
#include "dates/clsDatum.h"
#include "hulp/testboom.h"
#include "platform/uitzondering.h"
#include "selection/nsGroepen.h"
#include "selection/rubrieken.h"
#include "selection/samenstelling.h"
#include "services/nsKwistel.h"
#include "templates/eSjabloon.h"

using namespace Qt::StringLiterals;
using namespace NsGroepen;
using enum ClsConditiePersoon::Keuze;

namespace
{
ClsConditieData regel(int rubriek, int vergelijking, const QString& tekst = {}, std::uint32_t waarde = 0)
{
    ClsConditieData data;
    data.rubriek = std::uint32_t(rubriek);
    data.vergelijking = std::int16_t(vergelijking);
    data.waardeTekstSet(tekst);
    data.waarde = waarde;
    return data;
}

ClsConditiePersoon keuzes(std::initializer_list<ClsConditiePersoon::Keuze> aan, std::uint32_t graad = 3)
{
    ClsConditiePersoon uit{0, graad};
    for (const auto keuze : aan)
        uit.zet(keuze, true);
    return uit;
}

// Four generations around "ik"; everybody is named after what he is to him.
struct Groepbeheer : testing::Test {
    Groepbeheer()
    {
        // The size is read before the new name is added, because the right side of an assignment
        // is evaluated first: opa is born in 1800, pa in 1810, ik in 1820 and so on to buur in
        // 1890. The date rules below count on these years.
        for (const QString& naam : u"opa pa ik broer schoonpa zoon kleinzoon dochterszoon pleegzoon buur"_s.split(u' '))
            id[naam] = boom.persoon(naam, u"Berg"_s, gsMan, 1800 + 10 * int(id.size()));
        // The women get no year of birth and are the ones with the surname Vos, so a rule on that
        // surname finds exactly these five.
        for (const QString& naam : u"oma ma vrouw schoonzus dochter"_s.split(u' '))
            id[naam] = boom.persoon(naam, u"Vos"_s, gsVrouw);
        for (
            const QString& paar :
            u"opa>pa oma>ma pa>ik ma>ik pa>broer schoonpa>vrouw ik>zoon ik>dochter zoon>kleinzoon dochter>dochterszoon"_s
                .split(u' '))
            koppel(paar.section(u'>', 0, 0), paar.section(u'>', 1), ktKind);
        koppel(u"ik"_s, u"pleegzoon"_s, ktKind, ksPleeg);
        koppel(u"ik"_s, u"vrouw"_s, ktPartner);
        koppel(u"broer"_s, u"schoonzus"_s, ktPartner);
        koppel(u"ik"_s, u"buur"_s, ktGetuigeGeboorte);
    }
    void koppel(const QString& a, const QString& b, int type, int subsoort = 0)
    {
        // at() throws for an unknown name, where [] would add it with number 0 and spoil the
        // lists.
        EXPECT_TRUE(boom->voegKoppelingToe({id.at(a), id.at(b), type, type == ktPartner ? id.at(a) : 0, subsoort}));
    }
    template <class Ids> QString namen(const Ids& ids) const
    {
        QStringList uit;
        // Goes through the map and not through ids, so the names come out in alphabetical order
        // whatever order was found. A person who isn't in the map is left out without notice.
        for (const auto& [naam, nummer] : id)
            if (std::find(ids.begin(), ids.end(), nummer) != ids.end())
                uit << naam;
        return uit.join(u' ');
    }
    QString leden(std::uint32_t groep) const { return namen(geefPersonenInGroep(*boom, groep)); }
    QString staat() const
    {
        QString uit;
        for (const ClsGroepRecord& groep : leesGroepen(*boom))
            uit += groepsnaam(*boom, groep) + definitie(*boom, groep.id, 9).join(u';') + leden(groep.id);
        return uit;
    }

    // Declared before the tree, so it is in force while the tree is built and until after it is
    // destroyed.
    const Privacystatus::Wacht ongefilterd{pfsNietToepassen};
    Testboom boom;
    std::map<QString, std::uint32_t> id;
    const ClsConditie vossen = alsConditie(regel(tkSURN, ClsSelectie::isGelijkAan, u"vos"_s));
};
} // namespace

TEST_F(Groepbeheer, CompositionsTakeInTheirRelatives)
{
    // The sets differ in where the walk stops. genealogie takes in dochter but not her son; the
    // female line takes in zoon but not his. The foster son isn't a descendant, yet he does come
    // along with kinderen. verwanten with degree 1 goes one parent or child away from ik.
    const std::pair<ClsConditiePersoon, QString> gevallen[] = {
        {keuzes({persoon}), u"ik"_s},
        {keuzes({voorgeslacht}), u"ik ma oma opa pa"_s},
        {keuzes({nageslacht}), u"dochter dochterszoon ik kleinzoon zoon"_s},
        {keuzes({voorEnNageslacht}), u"dochter dochterszoon ik kleinzoon ma oma opa pa zoon"_s},
        {keuzes({stamreeks}), u"ik opa pa"_s},
        {keuzes({matrilineaireReeks}), u"ik ma oma"_s},
        {keuzes({genealogie}), u"dochter ik kleinzoon zoon"_s},
        {keuzes({nageslachtVrouwelijkeLijn}), u"dochter dochterszoon ik zoon"_s},
        {keuzes({verwanten}, 1), u"dochter ik ma pa zoon"_s},
        {keuzes({persoon, broersEnZusters, broersPlusPartners}), u"broer ik schoonzus"_s},
        {keuzes({persoon, partners, partnersPlusOuders}), u"ik schoonpa vrouw"_s},
        {keuzes({persoon, kinderen, getuigen}), u"buur dochter ik pleegzoon zoon"_s},
        {keuzes({persoon, ouders, koppelingenVanGekoppelden}), u"ik ma oma opa pa"_s}};
    for (const auto& [keuze, verwacht] : gevallen)
        EXPECT_EQ(namen(stelSamen(*boom, id[u"ik"_s], keuze)), verwacht) << qPrintable(keuze.omschrijving());
}

TEST_F(Groepbeheer, ALoopInTheAncestryEnds)
{
    // Closes the circle opa, pa, ik, zoon, kleinzoon, opa. The next link adds a shorter one
    // through dochter, so a walk along every path would split at opa in each round and grow far
    // beyond the few persons there are.
    koppel(u"kleinzoon"_s, u"opa"_s, ktKind);
    koppel(u"dochter"_s, u"opa"_s, ktKind);
    for (const auto keuze : {voorgeslacht, nageslacht, stamreeks, genealogie, verwanten})
        EXPECT_TRUE(stelSamen(*boom, id[u"ik"_s], keuzes({keuze}, 62)).contains(id[u"kleinzoon"_s]));
    // Asks for 500 generations in the circle; what counts is that the search returns, not whom it
    // finds.
    EXPECT_NO_THROW(zoekPersonen(*boom, regel(ClsSelectie::generatiesVoorgeslacht, ClsSelectie::isGelijkAan, {}, 500)));
}

TEST_F(Groepbeheer, ASearchLooksAtEverybodyAndSortsAsMembersAreShown)
{
    ClsFeitRecord beroep;
    beroep.soort = fsBeroep;
    beroep.beroep = boom->beroepen.nieuweTekst(u"hoefsmid"_s, true);
    boom->voegFeitToe(id[u"pa"_s], itemPersoon, beroep, false);
    // Narrows the list of persons to buur. The searches below still find others, so they don't
    // depend on this selection.
    boom->personenlijst.selecteer({id[u"buur"_s]});
    const auto datum = [](const QString& tekst) { return ClsDatum(0u).tekstNaarDatum(tekst, true).waarde(); };
    ClsPersoon oma = boom->geefPersoon(id[u"oma"_s]);
    // A full date within 1880 isn't after the year 1880, so that rule finds buur of 1890 and not
    // oma.
    oma.geboortedatumSet(datum(u"5-5-1880"_s));
    boom->schrijfPersoon(boom->geefPersoon(oma.idGet()), oma, false);

    // A comparison that isn't known, such as -1990, gives the text Onbekend and finds nobody.
    const std::tuple<ClsConditieData, QString, QString> gevallen[] = {
        {regel(ClsSelectie::naam, ClsSelectie::begintMet, u"schoon"_s), u"Naam begint met \"schoon\""_s,
         u"schoonpa schoonzus"_s},
        {regel(tkFACTOCCU, ClsSelectie::bevatReeks, u"smid"_s), u"Beroep bevat reeks \"smid\""_s, u"pa"_s},
        {regel(tkFACTTITL, ClsSelectie::isNietLeeg), u"Titel is niet leeg"_s, {}},
        {regel(tkBIRTDATE, ClsSelectie::voor, {}, datum(u"1820"_s)), u"Datum geboorte voor 1820"_s, u"opa pa"_s},
        {regel(tkBIRTDATE, ClsSelectie::na, {}, datum(u"1880"_s)), u"Datum geboorte na 1880"_s, u"buur"_s},
        {regel(tkSEX, ClsSelectie::geenVergelijking, {}, gsVrouw), u"Geslacht: Vrouw"_s,
         u"dochter ma oma schoonzus vrouw"_s},
        {regel(tkSURN, -1990, u"Vos"_s), u"Onbekend"_s, {}}};
    for (const auto& [gezocht, tekst, verwacht] : gevallen) {
        EXPECT_EQ(regelTekst(gezocht), tekst);
        EXPECT_EQ(namen(zoekPersonen(*boom, gezocht)), verwacht) << qPrintable(tekst);
    }

    // A second ik, with an accent in his surname and an earlier year, puts near-equal names in the
    // sort. He isn't in id, hence the one more.
    boom.persoon(u"ik"_s, u"Bérg"_s, gsMan, 1700);
    const auto alle = zoekPersonen(*boom, regel(ClsSelectie::naam, ClsSelectie::isNietLeeg));
    EXPECT_EQ(alle.size(), id.size() + 1);
    EXPECT_TRUE(std::is_sorted(alle.begin(), alle.end(), [&](auto a, auto b) {
        return ClsPersonenInGroepVergelijk(*boom)(boom->geefPersoon(a), boom->geefPersoon(b));
    }));
}

TEST_F(Groepbeheer, ANameIsSearchedAsTheProgramShowsIt)
{
    const auto maak = [&](const QString& voornaam, const QString& tussenvoegsel, const QString& achternaam) {
        ClsPersoon persoon = boom->geefPersoon(id[voornaam] = boom.persoon(voornaam, achternaam));
        persoon.tussenvoegselSet(boom->tussenvoegsels.nieuweTekst(tussenvoegsel, true));
        boom->schrijfPersoon(boom->geefPersoon(persoon.idGet()), persoon, false);
    };
    maak(u"Zoë"_s, u"d'"_s, u"Hondt"_s);
    maak(u"Dirk"_s, u"van"_s, u"Hondt"_s);
    maak(u"Piet"_s, u""_s, u"O'Brien"_s);
    // A prefix that ends in an apostrophe is written against the surname, another gets a space.
    // The name may be typed either way round, without accents or capitals, and the surname alone
    // counts as equal too. O'Brien has no prefix; its apostrophe belongs to the surname.
    const std::tuple<int, QString, QString> gevallen[] = {{ClsSelectie::begintMet, u"d'Hondt"_s, u"Zoë"_s},
                                                          {ClsSelectie::begintMet, u"Hondt, Zoe d'"_s, u"Zoë"_s},
                                                          {ClsSelectie::begintMet, u"O'Brien"_s, u"Piet"_s},
                                                          {ClsSelectie::bevatReeks, u"d'Hond"_s, u"Zoë"_s},
                                                          {ClsSelectie::isGelijkAan, u"van Hondt"_s, u"Dirk"_s},
                                                          {ClsSelectie::isGelijkAan, u"Hondt, Dirk van"_s, u"Dirk"_s},
                                                          {ClsSelectie::isGelijkAan, u"zoe d'hondt"_s, u"Zoë"_s},
                                                          {ClsSelectie::isGelijkAan, u"Hondt"_s, u"Dirk Zoë"_s}};
    for (const auto& [vergelijking, getypt, verwacht] : gevallen)
        EXPECT_EQ(namen(zoekPersonen(*boom, regel(ClsSelectie::naam, vergelijking, getypt))), verwacht)
            << qPrintable(getypt);
}

TEST_F(Groepbeheer, GroupsAreMadeCombinedAndRecomputed)
{
    const auto vos = maakGroep(*boom, u"Vos"_s, grRegels, {vossen}), tak = maakGroep(*boom, u"Tak"_s, grSamengesteld);
    // The second round adds a condition that is already there, and the definition keeps one line.
    for (int keer = 0; keer < 2; ++keer)
        voegPersonenToe(*boom, tak, {id[u"ik"_s]}, keuzes({voorgeslacht}));
    EXPECT_EQ(definitie(*boom, tak, 9).size(), 1);
    // tak holds ik, ma, oma, opa and pa, and vos the five women, so they share ma and oma.
    const auto beide = combineer(*boom, u"Beide"_s, tak, Bewerking::doorsnede, vos);
    EXPECT_EQ(leden(combineer(*boom, u"Min"_s, tak, Bewerking::verschil, vos)), u"ik opa pa"_s);
    EXPECT_EQ(leden(combineer(*boom, u"Plus"_s, tak, Bewerking::vereniging, vos)),
              u"dochter ik ma oma opa pa schoonzus vrouw"_s);

    // schoonpa becomes the father of ma and so an ancestor of ik. That puts him in tak, but beide
    // keeps ma and oma because he is no Vos.
    koppel(u"schoonpa"_s, u"ma"_s, ktKind);
    wijzigGroep(*boom, vos, u"Later"_s, {alsConditie(regel(9999, ClsSelectie::isLeeg))});
    boom.heropen();
    EXPECT_EQ(leden(tak), u"ik ma oma opa pa schoonpa"_s);
    EXPECT_EQ(leden(beide), u"ma oma"_s);
    EXPECT_EQ(definitie(*boom, vos, 9), QStringList(u"Onbekend"_s));
    EXPECT_EQ(leden(vos), u"dochter ma oma schoonzus vrouw"_s); // a rule of a later version changes nobody

    wijzigGroep(*boom, tak, u"Tak"_s, {});
    EXPECT_EQ(leden(tak), QString()) << "without conditions nobody is left";
}

TEST_F(Groepbeheer, AChangeThatTheDiskRefusesLeavesTheGroupAsItWas)
{
    // Refuses to put the file of the members in its place.
    struct VolleSchijf : Testwereld {
        VolleSchijf() : Testwereld(testwereld()) {}
        int hernoem(const QByteArray& oud, const QByteArray& nieuw, bool vervang) override
        {
            errno = ENOSPC;
            return nieuw.contains("_grkp") ? -1 : Testwereld::hernoem(oud, nieuw, vervang);
        }
    } schijf;
    const auto vos = maakGroep(*boom, u"Vos"_s, grRegels, {vossen});
    const auto tak = maakGroep(*boom, u"Tak"_s, grSamengesteld, {ClsConditie(0, id[u"ik"_s], keuzes({voorgeslacht}))});
    // Comes before the state is noted, so whatever this link changes in the groups belongs to what
    // has to be kept.
    koppel(u"schoonpa"_s, u"ma"_s, ktKind);
    const QString was = staat();
    {
        // The full disk lasts as long as this block; the reopening below is done in the normal
        // test world again.
        const Buitenwereldwissel wissel(schijf);
        EXPECT_THROW(herberekenGroep(*boom, tak), Exception);
        EXPECT_THROW(
            wijzigGroep(*boom, vos, u"Opa"_s, {alsConditie(regel(tkNAMEFIRS, ClsSelectie::begintMet, u"opa"_s))}),
            Exception);
        EXPECT_THROW(voegPersonenToe(*boom, tak, {id[u"buur"_s]}, {}), Exception);
        EXPECT_THROW(maakGroep(*boom, u"Nog een"_s, grRegels, {vossen}), Exception);
    }
    EXPECT_EQ(staat(), was);
    // Has to be off after an exception as well, not just after a success.
    EXPECT_FALSE(groepBezig);
    boom.heropen();
    // Compared once more after reopening, since the first comparison could have been answered from
    // memory.
    EXPECT_EQ(staat(), was);
}
