/*
 * Checks how relationships are computed: the numbers of ancestors, the lines between two people
 * and the search for relatives around one person. The father of number n is 2n and the mother 2n +
 * 1; a line is a pair of such numbers for one shared ancestor. Small families have their outcome
 * written out. For large ones `vergelijkMetSom` sets the lines found against the plain enumeration
 * of `somOp`, in a made-up village and, where the file is there, in a real pedigree.
 */
#include "gedcom/gedcomImport.h"
#include "hulp/echtebestanden.h"
#include "hulp/familieboom.h"
#include "kinship/clsAfstammingsLijst.h"
#include "kinship/clsThreadVerwanten.h"
#include "kinship/clsVerwantschapsLijn.h"
#include "kinship/clsVooroudersLijst.h"
#include "platform/uitzondering.h"
#include <random>

using namespace Qt::StringLiterals;

namespace
{
// "2.02 +3.03": a plus marks a mate.
QString codes(const ClsVerwantschapsLijn& lijn)
{
    QStringList uit;
    for (int i = 0; i < lijn.aantalKinCodes(); ++i)
        uit << (lijn.kinCodeMate(i) ? u"+"_s : QString()) + lijn.kinCodeTekst(i);
    return uit.join(u' ');
}

using Nummers = std::set<std::pair<std::uint64_t, std::uint64_t>>;

// The plain, slow way: every pair of paths to the same person, kept when they share nobody else.
Nummers somOp(const ClsOuders& ouders, std::uint32_t persoon1, std::uint32_t persoon2, unsigned generaties)
{
    // With true a person is kept at every number he has. The walk below relies on that: `at`
    // throws when a number on a path is missing.
    const ClsVooroudersLijst lijst1(ouders, persoon1, generaties, true), lijst2(ouders, persoon2, generaties, true);
    // Where relatives have married, one person has several numbers, each of which may give a line.
    std::multimap<std::uint32_t, std::uint64_t> nummers1;
    for (const auto& [a, id] : lijst1.personen())
        nummers1.emplace(id, a);
    Nummers uit;
    for (const auto& [b, id] : lijst2.personen())
        for (auto [plaats, einde] = nummers1.equal_range(id); plaats != einde; ++plaats) {
            bool los = true;
            // Halving a number gives the child on the path, down to 1, the person himself;
            // starting at half leaves out the shared ancestor. For a brother and sister 2/2
            // compares only the two themselves and is kept, while 4/4 meets the same father at 2
            // and 2 and is dropped. From 1 there is nothing to walk, so a direct line stays.
            for (std::uint64_t x = plaats->second / 2; x && los; x /= 2)
                for (std::uint64_t y = b / 2; y && los; y /= 2)
                    los = lijst1.personen().at(x) != lijst2.personen().at(y);
            if (los)
                uit.emplace(plaats->second, b);
        }
    return uit;
}

// Six generations of ten sons and ten daughters, who all marry within the village.
void vulDorp(Familieboom& dorp)
{
    // The fixed seed makes a failure repeatable.
    std::mt19937 lot(7);
    std::vector<std::uint32_t> vaders{0}, moeders{0}; // those of the first are not known
    const auto een = [&lot](const std::vector<std::uint32_t>& ouders) { return ouders[lot() % ouders.size()]; };
    for (int generatie = 0; generatie < 6; ++generatie) {
        std::vector<std::uint32_t> zonen, dochters;
        for (int n = 0; n < 10; ++n) {
            zonen.push_back(dorp.man("Zoon", een(vaders), een(moeders)));
            dochters.push_back(dorp.vrouw("Dochter", een(vaders), een(moeders)));
        }
        // Only after the whole generation, so that nobody gets a parent from among his own
        // brothers and sisters.
        vaders = zonen;
        moeders = dochters;
    }
}

// Ids have to run from 1 to `aantalPersonen` without gaps, as the pairs are drawn from that range.
// One person may be drawn twice, which must give the single pair 1/1.
void vergelijkMetSom(const ClsOuders& ouders, std::uint32_t aantalPersonen, unsigned generaties)
{
    std::mt19937 lot(92);
    int verwant = 0;
    for (int i = 0; i < 300; ++i) {
        const auto a = std::uint32_t(lot() % aantalPersonen + 1), b = std::uint32_t(lot() % aantalPersonen + 1);
        const ClsVerwantschapsLijn lijn(ouders, a, b, generaties, false);
        Nummers gevonden;
        // A set would hide a line that is listed twice, so the result of `emplace` is checked as
        // well.
        for (int j = 0; j < lijn.aantalKinCodes(); ++j)
            EXPECT_TRUE(gevonden.emplace(lijn.kinCodePrimair(j), lijn.kinCodeSecundair(j)).second);
        ASSERT_EQ(gevonden, somOp(ouders, a, b, generaties)) << a << " " << b;
        verwant += lijn.heeftVerwantschap();
    }
    // Two empty sets are equal too; this makes sure that enough pairs had something to compare.
    EXPECT_GT(verwant, 50);
}
} // namespace

TEST(KinCode, TekstEnVolgorde)
{
    EXPECT_EQ(ClsKinCode(1, 1).tekst(), "1");
    EXPECT_EQ(ClsKinCode(1, 2).tekst(), "1.02");
    EXPECT_EQ(ClsKinCode(12, 100).tekst(), "12.100");
    ClsKinCode moeder(5, 7, 0, true);
    moeder.breedteSet(3);
    // Width 3 pads the second number with zeros. The argument adds the partner of a mate: 5 and 7
    // become 4 and 6.
    EXPECT_EQ(moeder.tekst(true), "5.007 4.006");
    // Fewer steps come first: 3/1 takes one and 2/2 takes two. In the other order a mate stands
    // right behind its partner, 5/7 after 4/6 and before 4/8.
    EXPECT_TRUE(ClsKinCodeVergelijken()({2, 1}, {3, 1}) && ClsKinCodeVergelijken()({3, 1}, {2, 2}));
    EXPECT_TRUE(ClsKinCodeMateVergelijken()({4, 6}, moeder) && ClsKinCodeMateVergelijken()(moeder, {4, 8}));
    EXPECT_EQ(percentageTekst(1.0 / 128), "0,7812");
    EXPECT_EQ(percentageTekst(1.0 / 32), "3,125");
    EXPECT_EQ(percentageTekst(1), "100");
}

TEST(Verwantschap, LijnenInEenFamilie)
{
    Familieboom boom;
    const auto opa = boom.man("Opa", boom.man("Oud")), oma = boom.vrouw("Oma", boom.man("Ouder")),
               vader = boom.man("Vader", opa, oma), oom = boom.man("Oom", opa, oma), moeder = boom.vrouw("Moeder"),
               ik = boom.man("Ik", vader, moeder), zus = boom.vrouw("Zus", vader, moeder),
               half = boom.vrouw("Half", vader), neef = boom.man("Neef"), pleeg = boom.man("Pleeg");
    boom.ouder(neef, oom, 0, 2);
    boom.ouder(pleeg, vader, 1);
    // The limit counts the person himself, so parent and child need 2 generations; 0 leaves the
    // limit out. Ik and Neef share two grandparents, each in 2 + 2 steps: 2 times 1/16 is 0.125.
    // Oud adds no line, since both reach him through the shared Opa. Pleeg hangs on a link of kind
    // 1, which makes no relative here.
    const struct {
        std::uint32_t a, b;
        unsigned generaties;
        const char *codes, *woord;
        double coefficient;
    } gevallen[] = {{ik, ik, 1, "1", "proband", 1},
                    {ik, zus, 0, "2.02 +3.03", "zus", 0.5},
                    {ik, half, 9, "2.02", "[half] zus", 0.25},
                    {vader, ik, 2, "1.02", "zoon", 0.5},
                    {vader, ik, 1, "", "", 0},
                    {ik, oma, 9, "5", "grootmoeder", 0.25},
                    {ik, neef, 9, "4.04 +5.05", "neef", 0.125},
                    {ik, neef, 2, "", "", 0},
                    {ik, pleeg, 9, "", "", 0}};
    // Nobody occurs twice in these pedigrees, so both ways of searching must give the same.
    for (const auto& geval : gevallen)
        for (const bool dichtstbij : {false, true}) {
            const ClsVerwantschapsLijn lijn(*boom, geval.a, geval.b, geval.generaties, dichtstbij);
            EXPECT_EQ(codes(lijn), geval.codes);
            EXPECT_EQ(lijn.coefficient(), geval.coefficient) << geval.codes;
            if (lijn.heeftVerwantschap())
                EXPECT_EQ(lijn.omschrijving(0, 0), geval.woord);
            else
                EXPECT_THROW(lijn.kinCodeTekst(0), Exception);
        }
    EXPECT_EQ(ClsVerwantschapsLijn(*boom, ik, neef, 9, false).kinCodeGetal(1), 2u);

    // The path follows from the number: 5 halves to 2 and then to 1, which makes three people from
    // Neef up to Oma.
    const ClsAfstammingsLijst lijn(ClsOuders(*boom), neef, 5);
    ASSERT_EQ(lijn.kwartierLijstAantal(), 3);
    EXPECT_EQ(std::tuple(lijn.kwartierLijstId(2), lijn.kwartierLijstNummer(1), lijn.kwartierLijstIcoon(2)),
              std::tuple(oma, 2u, 2));
    // 6 is the mother's father, and Neef has no known mother, so he alone is left.
    EXPECT_EQ(ClsAfstammingsLijst(ClsOuders(*boom), neef, 6).kwartierLijstAantal(), 1);
}

TEST(Verwantschap, BijKwartierherhalingTeltHetKortstePad)
{
    Familieboom boom;
    const auto oud = boom.man("Oud"), opa = boom.man("Opa", oud), vader = boom.man("Vader", opa),
               ik = boom.man("Ik", vader, boom.vrouw("Moeder", oud));
    const auto stam = boom.man("Stam");
    boom.ouder(oud, stam);
    // Oud is 6 by the mother and 8 by the father. The first list keeps only the 6, and his father
    // Stam follows from there as 12 and not as 16; the second list keeps both places.
    const ClsVooroudersLijst eerste(ClsOuders(*boom), ik, 0, false), alle(ClsOuders(*boom), ik, 0, true);
    EXPECT_EQ(eerste.nummer(oud), 6u);
    EXPECT_TRUE(eerste.bevatNummer(12) && !eerste.bevatNummer(8) && !eerste.bevatNummer(16));
    EXPECT_TRUE(alle.bevatNummer(16) && alle.bevatNummer(12));
}

TEST(Verwantschap, EigenVoorouderEnDiepeLijnenEindigen)
{
    Familieboom boom;
    const auto a = boom.man("A"), b = boom.vrouw("B", a), kind = boom.man("Kind", a, b), ander = boom.man("Ander");
    // Makes loops: A and B become each other's parent, A also the child of his own child, and B
    // her own mother. Searches without a limit still have to end.
    boom.ouder(a, b);
    boom.ouder(a, kind);
    boom.ouder(b, b);
    const ClsOuders ouders(*boom);
    for (const bool vlag : {false, true}) {
        EXPECT_TRUE(ClsVooroudersLijst(ouders, kind, 0, vlag).bevatPersoon(b));
        EXPECT_TRUE(ClsVerwantschapsLijn(ouders, kind, b, 0, vlag).heeftVerwantschap());
        EXPECT_FALSE(ClsVerwantschapsLijn(ouders, ander, kind, 0, vlag).heeftVerwantschap());
    }
    ClsVerwantenLijst verwanten;
    zoekVerwanten(*boom, kind, 62, verwanten);
    // A, B and Kind, each once, however often the loops pass them.
    EXPECT_EQ(verwanten.aantal(), 3);

    // rij[0] is the unknown mother and rij[70] the youngest. Along mothers the numbers are 1, 3, 7
    // and so on, so the 64th generation, rij[7], has all 64 bits set. For rij[6] no number is
    // left, and she is not found.
    std::vector<std::uint32_t> rij = {0};
    while (rij.size() <= 70)
        rij.push_back(boom.vrouw("Dochter", 0, rij.back()));
    const ClsOuders diep(*boom);
    EXPECT_EQ(ClsVooroudersLijst(diep, rij[70], 0, true).personen().size(), 64u);
    EXPECT_EQ(ClsVerwantschapsLijn(diep, rij[70], rij[7], 0, false).kinCodePrimair(0), ~std::uint64_t(0));
    EXPECT_FALSE(ClsVerwantschapsLijn(diep, rij[70], rij[6], 0, false).heeftVerwantschap());
    EXPECT_EQ(ClsAfstammingsLijst(diep, rij[70], ~std::uint64_t(0)).kwartierLijstId(63), rij[7]);
}

TEST(Verwantschap, OntelbareLijnenZijnTeStoppenEnVullenHetGeheugenNiet)
{
    Familieboom boom;
    const auto [broer, zus] = boom.inteelt(40);
    const ClsOuders kopie(*boom, {broer, zus}, 63);
    boom.sluit(); // the copy does without the tree
    // Two lines over the parents and four over the grandparents.
    EXPECT_EQ(ClsVerwantschapsLijn(kopie, broer, zus, 3, false).aantalKinCodes(), 6);
    // A callback that asks to stop gives an empty answer and no exception. Without it the same
    // question has too many lines and does throw.
    EXPECT_FALSE(ClsVerwantschapsLijn(kopie, broer, zus, 63, false, [] { return true; }).heeftVerwantschap());
    EXPECT_THROW(ClsVerwantschapsLijn(kopie, broer, zus, 63, false), Exception);
}

TEST(Verwantschap, DorpEnKoningshuizenZoalsDeTrageOpsomming)
{
    {
        Familieboom dorp;
        vulDorp(dorp);
        vergelijkMetSom(ClsOuders(*dorp), 120, 6);
    }
    // Without the real files the village is the whole test.
    const QString map = mapMetEchteBestanden();
    if (map.isEmpty())
        return;
    const QString pad = map + u"royal92.ged"_s;
    GedcomImport invoer;
    ASSERT_TRUE(invoer.lees(pad) && invoer.naarNieuweStamboom(testmap() + u"Royal.kwsb"_s));
    // The import leaves its tree in the global Database. The deleter ignores its argument: it
    // empties that pointer first and then deletes the tree, at whatever point the test is left.
    const std::unique_ptr<ClsDatabase, void (*)(ClsDatabase*)> boom(
        Database, [](ClsDatabase*) { delete std::exchange(Database, nullptr); });
    const ClsOuders ouders(*boom);
    vergelijkMetSom(ouders, 700, 12);
    vergelijkMetSom(ouders, 700, 20);
}

// Whoever is related in two ways is found and named along the shortest, and so are his relatives.
TEST(Verwanten, GaanNaarNabijheid)
{
    Familieboom boom;
    const auto oud = boom.man("Oud"), opa = boom.man("Opa", oud), vader = boom.man("Vader", opa),
               tante = boom.vrouw("Tante", oud), ik = boom.man("Ik", vader, tante),
               nicht = boom.vrouw("Nicht", 0, tante);
    boom.vrouw("Achternicht", 0, nicht);
    ClsVerwantenLijst verwanten;
    // This limit counts steps, up and down together, without the person himself: Achternicht is
    // one step up and two down.
    zoekVerwanten(*boom, ik, 3, verwanten);
    const auto code = [&](std::uint32_t id) {
        const StructPersoonNummering gevonden = verwanten.geefPersoonMetId(id).referentieNummering();
        return std::pair(gevonden.primair, gevonden.secundair);
    };
    EXPECT_EQ(verwanten.aantal(), 7);
    EXPECT_EQ(code(tante), std::pair(std::uint64_t(3), std::uint64_t(1))) << "his mother, before his father's aunt";
    EXPECT_EQ(code(oud), std::pair(std::uint64_t(6), std::uint64_t(1)));
    // Counted from his mother she is a half-sister; by way of the father the same woman would be
    // much further off.
    EXPECT_EQ(code(nicht), std::pair(std::uint64_t(3), std::uint64_t(3)));
    const ClsVerwantschapsLijn lijn(*boom, ik, tante, 9, true);
    EXPECT_EQ(lijn.omschrijving(0, 0), "moeder");
}

// A parent of unknown sex, and the second of two mothers, take the place that is left.
TEST(Verwanten, OudersVanElkGeslacht)
{
    Familieboom boom;
    // The place of the father is given to a mother here, and Ouder is of unknown sex.
    const auto moeder = boom.vrouw("Moeder"), tweede = boom.vrouw("Tweede"), ouder = boom.persoon(u"Ouder"_s, {}, 2),
               zus = boom.vrouw("Zus", moeder, tweede), ik = boom.vrouw("Ik", moeder, tweede),
               kind = boom.man("Kind", ouder, ik);
    const auto woord = [&](std::uint32_t van, std::uint32_t wie) {
        const ClsVerwantschapsLijn lijn(*boom, van, wie, 9, false);
        return lijn.heeftVerwantschap() ? lijn.omschrijving(0, 0) : QString();
    };
    EXPECT_EQ(woord(ik, moeder), "moeder");
    // One of the two mothers has the number of a father, yet the word has to follow her own sex.
    EXPECT_EQ(woord(ik, tweede), "moeder");
    EXPECT_EQ(woord(ik, zus), "zus");
    EXPECT_EQ(woord(kind, ouder), "ouder");
    EXPECT_EQ(woord(ouder, kind), "zoon");
    EXPECT_EQ(woord(kind, tweede), "grootmoeder");
    ClsVerwantenLijst verwanten;
    zoekVerwanten(*boom, ik, 2, verwanten);
    // Ik, her two mothers, Zus and Kind. Ouder is related to Kind but not to Ik.
    EXPECT_EQ(verwanten.aantal(), 5);
    EXPECT_NE(verwanten.geefPersoonMetId(zus).tweedeNummering().primair, 0u) << "a full sister";
}

TEST(Verwanten, CodesPerAantalGeneraties)
{
    Familieboom boom;
    const auto vader = boom.man("Vader", boom.man("Opa")), moeder = boom.vrouw("Moeder"),
               ik = boom.vrouw("Ik", vader, moeder), zus = boom.vrouw("Zus", vader, moeder, 1952),
               broer = boom.man("Broer", vader, moeder, 1950);
    boom.man("Half", 0, moeder);
    boom.man("Zoon", 0, ik);
    boom.vrouw("Nicht", broer);
    boom.man("Neef", 0, zus);
    boom.ouder(boom.man("Pleeg"), ik, 2);
    // The index is the number of steps allowed: Nicht is one up and two down and appears at 3.
    // Broer and Zus have the same numbers, and he comes first as the elder, though he was added
    // later. Pleeg, on a link of kind 2, is in none of them.
    const char* verwacht[] = {"Ik 1", "Ik 1, Zoon 1.03, Vader 2, Moeder 3",
                              "Ik 1, Zoon 1.03, Vader 2, Moeder 3, Broer 2.02 3.03, Zus 2.02 3.03, Half 3.03, Opa 4",
                              ("Ik 1, Zoon 1.03, Vader 2, Moeder 3, Broer 2.02 3.03, Zus 2.02 3.03, Nicht 2.04 3.05, "
                               "Neef 2.06 3.07, Half 3.03, Opa 4")};
    ClsVerwantenLijst verwanten;
    // Declared after the list, so that it is destroyed before the list it fills.
    ClsThreadOndersteuningVerwanten thread;
    for (unsigned generaties = 0; generaties < std::size(verwacht); ++generaties) {
        std::pair<int, int> stand;
        thread.start(*boom, ik, verwanten, generaties, [&](int totaal, int gedaan) { stand = {totaal, gedaan}; }, {});
        // The search may be writing to `stand` and the list until this returns, so they are read
        // only afterwards. The list is used again each round and must hold nothing of the one
        // before.
        thread.wacht();
        EXPECT_TRUE(stand.first > 0 && stand.first == stand.second);
        verwanten.sorteer();
        QStringList uit;
        for (int i = 0; i < verwanten.aantal(); ++i) {
            const ClsPersoon& p = verwanten.geefPersoon(i);
            uit << boom->roepnaamOfVoornaam(p);
            // A first number of 0 means that there is no second pair, as with a half-brother.
            for (const StructPersoonNummering& code : {p.referentieNummering(), p.tweedeNummering()})
                if (code.primair)
                    uit.last() += u' ' + ClsKinCode(code.primair, code.secundair).tekst();
        }
        EXPECT_EQ(uit.join(u", "_s), verwacht[generaties]);
    }
}
