/*
 * Puts facts about persons through the database and reads them back: adding, changing, sharing and
 * unlinking them, their order and wording, the privacy filter, refused writes and an import.
 * Nearly all checks go through two helpers that use the global tree, one that makes an occupation
 * and one that joins what a person has into a single string. A fact holds numbers of texts instead
 * of the texts themselves, so both helpers need an open tree. Reopening the tree in between shows
 * what reached the disk rather than only the lists in memory.
 */
#include "database/bulkwijziging.h"
#include "dates/clsDatum.h"
#include "hulp/testboom.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"

using namespace Qt::StringLiterals;

namespace
{
// Year 0 stands for no date and gives 0; a year alone means 1 January, so datum(1850) is 1-1-1850.
std::uint32_t datum(int jaar, int maand = 1, int dag = 1)
{
    return jaar ? ClsDatum(dag, maand, jaar).waarde() : 0;
}

// The name goes into the occupation list first, because the record keeps only its number there.
// The fact itself is not stored yet and has no id until voegFeitToe gives it one.
ClsFeitRecord beroep(const QString& naam, int van = 0, int tot = 0)
{
    ClsFeitRecord feit;
    feit.soort = fsBeroep;
    feit.beroep = Database->beroepen.voegTekstToe(naam, true);
    feit.begindatum = datum(van);
    feit.einddatum = datum(tot);
    return feit;
}

// Joins the facts in the order in which leesFeiten returns them, so one comparison checks both
// content and order. With soort -1 all kinds are read. An fsOverig fact is shown by its category,
// since that is where these tests put its name.
QString inhoud(std::uint32_t persoon, int soort = -1, bool opRecord = true)
{
    std::vector<ClsFeitRecord> feiten;
    Database->leesFeiten(persoon, itemPersoon, feiten, soort, opRecord);
    QStringList uit;
    for (const ClsFeitRecord& feit : feiten)
        uit << (feit.soort == fsOverig ? feit.soortTekst() : feit.inhoudTekst());
    return uit.join(u", "_s);
}
} // namespace

TEST(Feiten, ToevoegenWijzigenEnOntkoppelen)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s), els = boom.persoon(u"Els"_s, {}, 0);
    ClsFeitRecord bakker = beroep(u"bakker"_s, 1850), smid = beroep(u"smid"_s, 1840);
    EXPECT_EQ(boom->voegFeitToe(jan, itemPersoon, bakker, true), 1u);
    // Added second but shown first: 1840 comes before 1850. The new id is also filled in in the
    // record that was passed, which the changes below rely on.
    EXPECT_EQ(boom->voegFeitToe(jan, itemPersoon, smid, false), 2u);
    EXPECT_EQ(smid.id, 2u);
    EXPECT_EQ(inhoud(jan), u"smid, bakker");
    EXPECT_TRUE(boom->heeftFeiten(boom->geefPersoon(jan)));
    EXPECT_FALSE(boom->heeftFeiten(boom->geefPersoon(els)));
    EXPECT_NE(boom->geefPersoon(jan).wijzigingsdatumGet(), 0u);

    // The record number of who changes a fact doesn't count: the fact stays where it is.
    smid.beroep = boom->beroepen.voegTekstToe(u"hoefsmid"_s, true);
    // From 1840 to 1860 moves it behind the baker of 1850, so the list must be put in order again
    // after a change.
    smid.begindatum = datum(1860);
    smid.recordnummer = 0;
    EXPECT_TRUE(boom->schrijfFeit(smid));
    // Only ids 1 and 2 exist, so there is no fact 7 to overwrite.
    EXPECT_FALSE(boom->schrijfFeit(ClsFeitRecord(7)));

    // Shared by two persons, it goes when the last one loses it.
    boom->feitkoppelingen.voegToe({{els, itemPersoon, 2, itemFeit}});
    boom.heropen();
    EXPECT_EQ(inhoud(jan), u"bakker, hoefsmid");
    // Writing back an identical record succeeds but must not mark the tree as changed. This has to
    // follow the reopening, or the earlier changes would still count.
    EXPECT_TRUE(boom->schrijfFeit(boom->feitenlijst.geefKopie(2)));
    EXPECT_FALSE(boom->isGewijzigd()) << "nothing had changed";
    // Els still has a link to fact 2, so only Jan's link goes and the record stays.
    boom->ontkoppelFeit(jan, itemPersoon, 2);
    EXPECT_EQ(inhoud(jan), u"bakker");
    EXPECT_EQ(inhoud(els), u"hoefsmid");
    boom->ontkoppelFeit(els, itemPersoon, 2);
    EXPECT_EQ(inhoud(els), u"");
    boom.heropen();
    EXPECT_EQ(boom->feitenlijst.aantal(), 1u);
    EXPECT_EQ(boom->feiten.leesAantalVerwijderd(), 1u);

    // The highest id is given out again, the place in the file is not.
    ClsFeitRecord nieuw = beroep(u"dominee"_s);
    EXPECT_EQ(boom->voegFeitToe(els, itemPersoon, nieuw, true), 2u);
    // Places count from 0: the baker has 0, the deleted smith keeps 1, and the clergyman gets 2,
    // although his id is the smith's old one.
    EXPECT_EQ(boom->feitenlijst.geefKopie(2).recordnummer, 2u);
    EXPECT_EQ(boom->voegFeitToe(0, itemPersoon, nieuw, true), 0u) << "nobody's";
}

TEST(Feiten, Volgorde)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s);
    // Takes a copy, because voegFeitToe fills in the record it is given.
    const auto voegToe = [&](ClsFeitRecord feit) { boom->voegFeitToe(jan, itemPersoon, feit, false); };
    const auto categorie = [&](const QString& naam, int jaar) {
        ClsFeitRecord feit;
        feit.soort = fsOverig;
        feit.waarde = boom->categorieen.voegTekstToe(naam, true);
        feit.begindatum = datum(jaar);
        return feit;
    };
    // Added in an order that matches neither expectation below, so the order of adding can't pass
    // for a sorted list.
    voegToe(categorie(u"Zeereis"_s, 1800));
    voegToe(categorie(u"Duel"_s, 1820));
    voegToe(beroep(u"nog steeds"_s, 1850));
    voegToe(beroep(u"van 1850 tot 1860"_s, 1850, 1860));
    voegToe(beroep(u"tot 1849"_s, 0, 1849));
    // By kind, category and period; what has no begin counts by its end, what has no end lasts until today.
    EXPECT_EQ(inhoud(jan), u"tot 1849, van 1850 tot 1860, nog steeds, Duel, Zeereis");
    EXPECT_EQ(inhoud(jan, fsOverig), u"Duel, Zeereis");
    // Without grouping by kind the begin date decides. A missing begin is 0 here and comes first,
    // so "tot 1849" stands before the voyage of 1800.
    EXPECT_EQ(inhoud(jan, -1, false), u"tot 1849, Zeereis, Duel, nog steeds, van 1850 tot 1860");
}

TEST(Feiten, WatErStaat)
{
    Testboom boom;
    ClsFeitRecord adres;
    adres.soort = fsAdres;
    adres.plaats = boom->plaatsen.voegTekstToe(u"Utrecht"_s, true);
    EXPECT_EQ(adres.inhoudTekst(), u"Utrecht");
    // Street, postcode and place appear in that order, and a part that is missing leaves no stray
    // comma, as the bare "Utrecht" above shows.
    adres.waarde = boom->straten.voegTekstToe(u"Singel 1"_s, true);
    adres.postcodeSet(u"3511 AB"_s);
    EXPECT_EQ(adres.inhoudTekst(), u"Singel 1, 3511 AB, Utrecht");
    EXPECT_EQ(adres.soortTekst(), u"Adres");
    ClsFeitRecord titel;
    titel.soort = fsTitel;
    titel.waarde = boom->titels.voegTekstToe(u"baron"_s, true);
    EXPECT_EQ(titel.soortTekst() + u' ' + titel.inhoudTekst(), u"Titel baron");
    // No kind has this number: both texts stay empty instead of failing.
    titel.soort = 11;
    EXPECT_EQ(titel.soortTekst() + titel.inhoudTekst(), u"");

    // Day and month 0 mean that only the year is known.
    ClsDatum omstreeks1850(0, 0, 1850), voorChristus(0, 0, 50);
    omstreeks1850.zetNauwkeurigheid(dnOmstreeks);
    voorChristus.zetVoorChristus(true);
    // Only years are shown, and a begin and end in the same year are shown once: 3 March to 7
    // December 1850 gives "1850". A year before Christ gets a minus sign.
    const struct {
        std::uint32_t begin, einde;
        QString tekst;
    } perioden[] = {{datum(1850, 3, 3), datum(1850, 12, 7), u"1850"_s},
                    {omstreeks1850.waarde(), datum(1862), u"±1850 - 1862"_s},
                    {datum(1850), 0, u"vanaf 1850"_s},
                    {0, datum(1900), u"tot 1900"_s},
                    {voorChristus.waarde(), datum(50), u"-50 - 50"_s},
                    {0, 0, u""_s}};
    for (const auto& periode : perioden) {
        ClsFeitRecord feit;
        feit.begindatum = periode.begin;
        feit.einddatum = periode.einde;
        EXPECT_EQ(feit.periodeTekst(), periode.tekst);
    }
    boom.sluit();
    // The kind is put back first; with 11 the text would be empty anyway and the check would prove
    // nothing.
    titel.soort = fsTitel;
    EXPECT_EQ(titel.inhoudTekst(), u"") << "no tree, no texts";
}

// What the rules of the privacy filter hide, its facts and pictures don't give away.
TEST(Feiten, EnMateriaalVanWieVerborgenIs)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s);
    ClsPersoon verborgen = boom->geefPersoon(jan);
    verborgen.uitsluitenVanPublicatieSet(1);
    boom->schrijfPersoon(boom->geefPersoon(jan), verborgen, true);
    ClsFeitRecord feit = beroep(u"spion"_s);
    boom->voegFeitToe(jan, itemPersoon, feit, true);
    ClsMateriaalJoinRecord koppeling;
    boom->voegMateriaalToe(jan, itemPersoon, ClsMateriaalRecord(5), koppeling, true);
    std::vector<ClsMateriaalHoofdvenster> materiaal;

    PreferencesPrivacy.Active = true;
    const Privacystatus::Wacht wacht(pfsToepassen);
    EXPECT_EQ(inhoud(jan), u"");
    boom->leesMateriaal(jan, itemPersoon, materiaal);
    EXPECT_TRUE(materiaal.empty());
    // The fact reads back once the filter is not applied, so it was left out while reading and not
    // removed.
    Privacystatus::zet(pfsNietToepassen);
    EXPECT_EQ(inhoud(jan), u"spion");
}

// A refused change looks refused, in memory too.
TEST(Feiten, Geweigerd)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s);
    ClsFeitRecord feit = beroep(u"bakker"_s);
    boom->voegFeitToe(jan, itemPersoon, feit, true);
    alleenLezenModus = true;
    meldingscript().verwacht(u"Kwistel kan het record niet schrijven."_s);
    // The copy has the same id, so a change that stuck in memory would show up as source 3 in the
    // last check.
    ClsFeitRecord ander = feit;
    ander.bron = 3;
    EXPECT_FALSE(boom->schrijfFeit(ander));
    meldingscript().verwacht(u"Kwistel kan record niet schrijven"_s);
    EXPECT_EQ(boom->voegFeitToe(jan, itemPersoon, ander, true), 0u);
    boom->ontkoppelFeit(jan, itemPersoon, 1);
    // The flag is global and must be cleared before the test ends, or later tests could not write.
    alleenLezenModus = false;
    EXPECT_EQ(boom->feitenlijst.aantal(), 1u);
    EXPECT_EQ(boom->feitenlijst.geefKopie(1).bron, 0u);
}

// What a full disk refuses is told, and taken back.
TEST(Feiten, VolleSchijf)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s);
    ClsFeitRecord feit = beroep(u"bakker"_s);
    // Each round lets one more change reach the disk, so the failure falls on every step of the
    // adding in turn, until all of them fit.
    for (int na = 0, gelukt = 0; !gelukt; ++na) {
        const Stroomuitval vol(na);
        stilleModus = true;
        try {
            // A refusal may come as 0 or as an exception; both leave gelukt at 0 and lead to
            // another round.
            gelukt = boom->voegFeitToe(jan, itemPersoon, feit, false) != 0;
        } catch (const std::exception&) {
        }
        stilleModus = false;
        // Checked while the disk still refuses: after a failure the person must have no fact, not
        // even in memory.
        EXPECT_EQ(inhoud(jan), gelukt ? u"bakker"_s : QString()) << na;
    }
    boom.valUit();
    EXPECT_TRUE(boom.open());
    EXPECT_EQ(inhoud(jan), u"bakker");
}

// An import: nothing is kept in order until it is over.
TEST(Feiten, InBulk)
{
    Testboom boom;
    boom.sluit();
    ASSERT_TRUE(boom.open(0));
    {
        // The block matters: order is restored when bulk is destroyed, so the checks on sorting
        // stand behind it.
        const Bulkwijziging bulk(*boom);
        for (const QString& naam : {u"Zwart"_s, u"Berg"_s, u"Vos"_s}) {
            const auto persoon = boom.persoon(u"Jan"_s, naam);
            ClsFeitRecord feit = beroep(u"beroep van "_s + naam);
            boom->voegFeitToe(persoon, itemPersoon, feit, false);
            feit.bron = 1;
            // A fact must be found by its id while the list is still unsorted.
            EXPECT_TRUE(boom->schrijfFeit(feit));
            EXPECT_EQ(inhoud(persoon), u"beroep van "_s + naam);
        }
        // Writing a person back unchanged during the import must not list him twice; the count of
        // 3 below checks that.
        boom->schrijfPersoon(boom->geefPersoon(1), boom->geefPersoon(1), true);
    }
    EXPECT_EQ(boom.namen(), "Jan Berg, Jan Vos, Jan Zwart");
    EXPECT_EQ(boom->personenlijst.aantal(), 3);
    EXPECT_TRUE(std::is_sorted(boom->feitenlijst.begin(), boom->feitenlijst.end(), ClsFeitVergelijkRecord(*boom)));
    boom->zetBestandsmodus(1, true);
    boom.heropen();
    // Ids follow the order of adding, so Berg is 2, although she comes first by name.
    EXPECT_EQ(inhoud(2), u"beroep van Berg");
}
