/*
 * Checks the sorted index file, the links between items built on top of it, and the row in blocks,
 * Recordrij. An index keeps its entries in order in memory and on disk, after a header of 20
 * bytes; a plain entry takes 8 bytes and a link entry 16. A link is stored as two entries, one
 * from each side, and much of the checking is that the two come and go together, also through a
 * power cut, a killed process or a second thread. Changes go to disk at once or wait for bewaar,
 * depending on the mode.
 */
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/uitzondering.h"
#include "services/nsKwistel.h"
#include "storage/clsBestandMetJoinrecords.h"
#include <QFile>
#include <csignal>
#include <random>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace
{
struct Ingang {
    std::uint32_t groep = 0, nummer = 0;
    // Compares the group alone, so entries with the same groep are equals and nummer shows in
    // which order they ended up.
    static int opGroep(const Ingang& a, const Ingang& b) { return a.groep < b.groep ? -1 : a.groep > b.groep; }
};
using Index = ClsBestandMetIndexrecords<Ingang>;
using Groepkoppelingen = ClsBestandMetJoinrecords<ClsGroepJoinRecord>;

class Indexbestand : public ::testing::Test
{
protected:
    QString pad = testmap() + QStringLiteral("Familie_cii.kwr");
    Index index{QStringLiteral("Conditie index"), kbConditieIndex, &Ingang::opGroep, &Ingang::opGroep,
                ClsBestandbasis::opSchijf};
    Groepkoppelingen groepen{QStringLiteral("Groepkoppelingen"), kbGroepKoppelingen, ClsBestandbasis::opSchijf};
    std::vector<ClsGroepJoinRecord> gevonden;

    void TearDown() override { alleenLezenModus = false, eigenaarThreadId = 0; }
    // 0 until the first save, as opening an index writes no header.
    qint64 opSchijf() const { return Bestandssysteem::grootte(pad); }
    std::vector<std::uint32_t> nummers() const
    {
        std::vector<std::uint32_t> uit;
        for (std::uint32_t i = 0; i < index.aantal(); ++i)
            uit.push_back(index[i].nummer);
        return uit;
    }
    // An item is an id with its kind: 1 for a person, 6 for a group. The same id can occur in both
    // kinds.
    static ClsGroepJoinRecord lid(std::uint32_t persoon, std::uint32_t groep) { return {{persoon, 1, groep, 6}}; }
};
} // namespace

TEST_F(Indexbestand, HoudtDeVolgordeEnSchrijftElkeWijziging)
{
    index.initialiseer(pad);
    EXPECT_EQ(opSchijf(), 0);
    EXPECT_TRUE(index.leesIndexbestand());
    EXPECT_EQ(index.zoekPositie({5}), -1);
    EXPECT_EQ(index.bepaalInTeVoegenPositieInIndexbestand({5}, &Ingang::opGroep), 0u);

    // 5 goes in, 3 before it, the second 5 before the first, and 9 at the end: 3, 5, 5, 9 with the
    // numbers 2, 3, 1, 4.
    for (const Ingang& ingang : {Ingang{5, 1}, {3, 2}, {5, 3}, {9, 4}})
        EXPECT_GE(index.voegIndexRecordToe(ingang), 0);
    EXPECT_EQ(nummers(), (std::vector<std::uint32_t>{2, 3, 1, 4})) << "a new entry stands before its equals";
    EXPECT_EQ(opSchijf(), 20 + 4 * 8);
    EXPECT_TRUE(index.gewijzigd);
    EXPECT_EQ(Bestandssysteem::attributen(pad), Bestandssysteem::alleenLezen | Bestandssysteem::archief);

    // The first of the equals; 6, which isn't there, would go in at 3, just after them.
    EXPECT_EQ(index.zoekPositie({5}), 1);
    EXPECT_EQ(index.leesGelijke({5}, &Ingang::opGroep).size(), 2u);
    EXPECT_EQ(index.bepaalInTeVoegenPositieInIndexbestand({6}, &Ingang::opGroep), 3u);
    EXPECT_THROW(index[4], Exception);
    EXPECT_FALSE(index.verwijderRecord({6}, true));
    EXPECT_TRUE(index.verwijderRecord({5}, true));
    // The end is not included: of the three entries left, 1 and 2 go. With false the file is not
    // written, so it still has three entries until the next removal saves.
    EXPECT_TRUE(index.verwijderBereik(1, 3, false));
    EXPECT_FALSE(index.verwijderBereik(1, 3, true));
    EXPECT_EQ(opSchijf(), 20 + 3 * 8);
    EXPECT_TRUE(index.verwijderRecordOpPositie(0, true));
    EXPECT_EQ(opSchijf(), 20);
}

TEST_F(Indexbestand, InGeheugenWachtOpBewaren)
{
    index.initialiseer(pad);
    index.zetModus(ClsBestandbasis::inGeheugen);
    index.voegIndexrecordsToe({{9, 1}, {3, 2}, {9, 3}, {1, 4}});
    index.voegIndexrecordsToe({{4, 5}});
    // Entries added together keep their own order among equals: 9/1 stays before 9/3, where one
    // added by itself goes in front.
    EXPECT_EQ(nummers(), (std::vector<std::uint32_t>{4, 2, 5, 1, 3}));
    EXPECT_EQ(opSchijf(), 0);
    index.bewaar();
    EXPECT_EQ(opSchijf(), 20 + 5 * 8);
    index.verwijderRecordOpPositie(0, true);
    EXPECT_EQ(opSchijf(), 20 + 5 * 8);
    index.zetModus(ClsBestandbasis::opSchijf);
    EXPECT_EQ(opSchijf(), 20 + 4 * 8) << "leaving the mode loses nothing";

    // Rebuilding: entries by position, then one sort.
    EXPECT_FALSE(index.zetAantal(0));
    // Makes room for two entries, which are then filled by position and in whatever order. The
    // index can't be searched until sorteerIndex has run.
    EXPECT_TRUE(index.zetAantal(2));
    index.voegIndexRecordToe({8, 10}, 0u);
    index.voegIndexRecordToe({2, 11}, 1u);
    EXPECT_THROW(index.voegIndexRecordToe({2, 11}, 2u), Exception);
    index.sorteerIndex();
    EXPECT_EQ(nummers(), (std::vector<std::uint32_t>{11, 10}));
}

TEST_F(Indexbestand, LeestWatErStaat)
{
    const auto zet = [&](const QString& achtervoegsel, int bytes) {
        Bestandssysteem::zetAttributen(pad + achtervoegsel, Bestandssysteem::normaal);
        Bestandssysteem::vervangBestand(pad + achtervoegsel, QByteArray(bytes, 0));
    };
    // 43 bytes: the header, two entries and 7 bytes of a third.
    zet({}, 20 + 2 * 8 + 7);
    index.initialiseer(pad);
    EXPECT_TRUE(index.leesIndexbestand());
    EXPECT_EQ(index.aantal(), 2u) << "a cut entry doesn't count";
    // One byte short of a header, so nothing in it can be used.
    zet({}, 19);
    EXPECT_FALSE(index.leesIndexbestand());
    EXPECT_EQ(index.aantal(), 0u);

    // An earlier version was cut short with the old file aside; it comes back only when the file itself is no good.
    zet(QStringLiteral("old"), 20 + 3 * 8);
    index.initialiseer(pad);
    EXPECT_EQ(opSchijf(), 20 + 3 * 8);
    // The file itself is good now, so this old one is thrown away and not put back.
    zet(QStringLiteral("old"), 20);
    index.initialiseer(pad);
    EXPECT_EQ(opSchijf(), 20 + 3 * 8);
    EXPECT_FALSE(QFile::exists(pad + QStringLiteral("old")));

    // An empty tree of links in its place would be saved as the real one.
    zet({}, 0);
    zet(QStringLiteral("old"), 20 + 8);
    {
        // No change on disk succeeds here, so the old file can't be put back. initialiseer has to
        // throw and leave it there, for the next try to find.
        const Stroomuitval kapot(0);
        EXPECT_THROW(index.initialiseer(pad), Exception);
    }
    index.initialiseer(pad);
    EXPECT_EQ(opSchijf(), 20 + 8);
}

TEST_F(Indexbestand, MerktWatErOntbreekt)
{
    index.initialiseer(pad);
    for (std::uint32_t i = 1; i < 5; ++i)
        index.voegIndexRecordToe({i, i});
    EXPECT_TRUE(index.leesIndexbestand());
    const QByteArray goed = Bestandssysteem::inhoudVanBestand(pad);
    QByteArray gat = goed;
    // Wipes the second entry, at 20 + 8, and leaves the size as it was. The two cut files end on a
    // whole entry, so in none of the three does the length give the damage away.
    gat.replace(28, 8, QByteArray(8, '\0'));
    for (const QByteArray& stuk : {goed.left(20 + 3 * 8), goed.left(20), gat}) {
        Bestandssysteem::vervangBestand(pad, stuk);
        EXPECT_FALSE(index.leesIndexbestand());
    }
    EXPECT_EQ(index.aantal(), 4u) << "what is there can still be shown";
}

TEST_F(Indexbestand, MislukteSchrijfactieWordtIngehaald)
{
    index.initialiseer(pad);
    index.voegIndexRecordToe({1, 1});
    {
        Stroomuitval vol(2);
        // The entry gets its position 1 in memory although the save fails; the change stays
        // waiting.
        EXPECT_EQ(index.voegIndexRecordToe({2, 2}), 1);
        EXPECT_FALSE(index.bewaarIndexbestand(true));
        EXPECT_THROW(index.bestandsgrootte(), Exception) << "nobody may copy a file that lacks a change";
    }
    // Look at the disk first: bestandsgrootte writes the waiting entry before it answers, and the
    // file goes from 28 to 36.
    EXPECT_EQ(opSchijf(), 28);
    EXPECT_EQ(index.bestandsgrootte(), 36u);
}

TEST_F(Indexbestand, KoppelingStaatErVanuitBeideKanten)
{
    groepen.initialiseer(pad);
    EXPECT_TRUE(groepen.voegToe(lid(7, 9)));
    // The same link with a 0 for the kind of the second item is refused.
    EXPECT_FALSE(groepen.voegToe({{7, 1, 9, 0}}));
    EXPECT_TRUE(groepen.leesKoppelingen(9, 6, gevonden));
    ASSERT_EQ(gevonden.size(), 1u);
    // Seen from the group, the person is the second item: the entry found is 9, 6, 7, 1.
    EXPECT_EQ(gevonden[0].id2, 7u);
    EXPECT_TRUE(groepen.bestaatKoppeling(7, 1, 9, 6) && groepen.bestaatKoppeling(9, 6, 7, 1));
    EXPECT_EQ(opSchijf(), 20 + 2 * 16);

    groepen.voegToe(lid(7, 9)); // twice, and one removal takes one
    EXPECT_EQ(groepen.telKoppelingen(9, 6), 2);
    EXPECT_TRUE(groepen.Del(lid(7, 9)));
    // The argument lies within the row from which it is removed, so Del may not depend on it after
    // the first of the two entries has gone.
    EXPECT_TRUE(groepen.Del(groepen[0])) << "also when the entry itself is given";
    EXPECT_EQ(opSchijf(), 20);

    QStringList fouten;
    Diagnose::luister([&](const QString& text) { fouten << text; });
    EXPECT_FALSE(groepen.Del(lid(7, 9)));
    groepen.voegToe(lid(7, 9));
    // Takes away one side on purpose. What is left is 9, 6, 7, 1 without its counterpart.
    EXPECT_TRUE(groepen.verwijderJoinrecord(lid(7, 9), true));
    EXPECT_FALSE(groepen.bevatOmgekeerde({{9, 6, 7, 1}}));
    // The remaining half is removed, but the answer is false because the other side was missing.
    // (1) in the message stands for the given entry, (2) for its reverse.
    EXPECT_FALSE(groepen.Del({{9, 6, 7, 1}}));
    Diagnose::luister({});
    ASSERT_EQ(fouten.size(), 2);
    EXPECT_TRUE(fouten[0].endsWith(u"objJoin::Del (1) Groepkoppelingen record niet gevonden"));
    EXPECT_TRUE(fouten[1].endsWith(u"objJoin::Del (2) Groepkoppelingen record niet gevonden"));
    EXPECT_EQ(groepen.aantal(), 0u);
}

TEST_F(Indexbestand, AlleKoppelingenVanEenItem)
{
    groepen.initialiseer(pad);
    groepen.voegMeerdereToe({lid(3, 9), lid(1, 9), lid(2, 8), lid(9, 8), lid(3, 8)});
    groepen.voegIndexRecordToe({{5, 1, 9, 6}}); // half a link, from a damaged file
    int gevraagd = 0;
    // The question comes between links, and a yes ends the reading. Two of the three links of
    // group 8 are in the result by then, and false tells that it isn't complete.
    EXPECT_FALSE(groepen.leesKoppelingen(8, 6, gevonden, [&] { return ++gevraagd == 2; }));
    EXPECT_EQ(gevonden.size(), 2u);
    EXPECT_TRUE(groepen.verwijderKoppelingenVan(9, 6));
    // Five links and the half one made 11 entries. Group 9 takes two links with it, so four
    // entries, and the half one: 6 are left.
    EXPECT_EQ(groepen.aantal(), 6u);
    EXPECT_FALSE(groepen.leesKoppelingen(9, 6, gevonden));
    EXPECT_TRUE(groepen.leesKoppelingen(9, 1, gevonden)) << "person 9 is not group 9";
    EXPECT_EQ(groepen.telKoppelingen(3, 1), 1);
    EXPECT_EQ(opSchijf(), 20 + 6 * 16);
}

TEST_F(Indexbestand, EigenVeldenVanEenMateriaalkoppeling)
{
    ClsBestandMetJoinrecords<ClsMateriaalJoinRecord> media(QStringLiteral("Materiaalkoppelingen"),
                                                           kbMateriaalKoppelingen, ClsBestandbasis::opSchijf);
    media.initialiseer(pad);
    ClsMateriaalJoinRecord koppeling{{7, 1, 40, 5}, 2, 33}, terug;
    EXPECT_TRUE(media.voegToe(koppeling));
    koppeling.Volgorde = 4;
    EXPECT_TRUE(media.wijzigJoinrecord(koppeling));
    // Asked from the other side, so this finds the new Volgorde only if wijzigJoinrecord changed
    // both entries. The four key values find the link; the rest is carried along.
    EXPECT_TRUE(media.zoekJoinrecord(40, 5, 7, 1, terug));
    EXPECT_EQ(terug.Volgorde, 4u);
    EXPECT_EQ(terug.omschrijving, 33u);
    koppeling.id2 = 41;
    EXPECT_FALSE(media.wijzigJoinrecord(koppeling));
    EXPECT_FALSE(media.zoekJoinrecord(41, 5, 7, 1, terug));
}

TEST_F(Indexbestand, AlleenDeEigenaarWijzigt)
{
    index.initialiseer(pad);
    groepen.initialiseer(testmap() + QStringLiteral("Familie_grkp.kwr"));
    index.voegIndexRecordToe({1, 1});
    alleenLezenModus = true;
    EXPECT_EQ(index.voegIndexRecordToe({2, 2}), -1);
    EXPECT_FALSE(index.verwijderRecordUitIndexbestand(0, true));
    EXPECT_FALSE(index.voegIndexrecordsToe({{3, 3}}));
    EXPECT_FALSE(index.bewaarIndexbestand(true));
    EXPECT_EQ(nummers(), std::vector<std::uint32_t>{1});
    EXPECT_TRUE(groepen.voegToe(lid(7, 9)));
    EXPECT_FALSE(groepen.Del(lid(7, 9)));
    // For a link the refusal shows in the count, not in the answer of voegToe.
    EXPECT_EQ(groepen.aantal(), 0u);
}

TEST_F(Indexbestand, StroomuitvalLaatHetOudeOfHetNieuweBestand)
{
    const std::vector<ClsGroepJoinRecord> oud = {lid(1, 9), lid(2, 9)};
    for (const auto telling : {Stroomuitval::aanroepen, Stroomuitval::bytes}) {
        bool uitgevallen = true;
        for (int na = 0; uitgevallen; na += telling == Stroomuitval::bytes ? 7 : 1) {
            // A read-only file is left from the round before; each round starts anew with two
            // links.
            Bestandssysteem::zetAttributen(pad, Bestandssysteem::normaal);
            Bestandssysteem::verwijder(pad);
            groepen.initialiseer(pad);
            groepen.voegMeerdereToe(oud);
            std::uint32_t klaar = 2;
            {
                Stroomuitval stroom(na, telling);
                stroom.verliesWatNietVastligt();
                for (const std::uint32_t persoon : {3, 4}) {
                    groepen.voegToe(lid(persoon, 9));
                    // Counts an addition only if the power was still on when it returned.
                    klaar += !stroom.isUitgevallen();
                }
                uitgevallen = stroom.isUitgevallen();
            }
            Groepkoppelingen hierna(QStringLiteral("Groepkoppelingen"), kbGroepKoppelingen, ClsBestandbasis::opSchijf);
            hierna.initialiseer(pad);
            ASSERT_TRUE(hierna.leesIndexbestand());
            const std::uint32_t leden = std::uint32_t(hierna.telKoppelingen(9, 6));
            // One more is allowed: the cut can fall after the new file is in place and before
            // voegToe returns. A cut during person 3 thus leaves 2 or 3 links.
            ASSERT_TRUE(leden == klaar || leden == klaar + 1) << na;
            ASSERT_EQ(hierna.aantal(), 2 * leden) << "never half a link";
            ASSERT_TRUE(Bestandssysteem::attributen(pad) & Bestandssysteem::archief) << "unsaved work stays marked";
        }
    }
}

TEST_F(Indexbestand, GedoodMiddenInDuizendBewaringen)
{
    for (int ronde = 0; ronde < 8; ++ronde) {
        // The size tells the parent that the child has begun to save, so the kill doesn't come
        // before there is something to interrupt.
        const qint64 vorige = Bestandssysteem::grootte(pad);
        const pid_t kind = ::fork();
        ASSERT_GE(kind, 0);
        if (kind == 0) {
            groepen.initialiseer(pad);
            groepen.leesIndexbestand();
            // Each round has ids of its own, 1 to 1000, then 1001 to 2000, so the file grows from
            // round to round.
            for (std::uint32_t i = 1; i <= 1000; ++i)
                groepen.voegToe(lid(1000u * std::uint32_t(ronde) + i, 9));
            ::_exit(0);
        }
        while (Bestandssysteem::grootte(pad) == vorige) // a busy computer lets it begin late
            ::usleep(200);
        ::usleep(useconds_t(3000 + 7919 * ronde));
        ::kill(kind, SIGKILL);
        ::waitpid(kind, nullptr, 0);
        // The child wrote with its own copy of the object. This one has to open the file afresh to
        // see what that left.
        groepen.initialiseer(pad);
        ASSERT_TRUE(groepen.leesIndexbestand());
        // The size must fit the number of entries exactly; an index without entries is compared
        // with itself and passes.
        ASSERT_EQ(Bestandssysteem::grootte(pad), groepen.aantal() ? 20 + 16 * qint64(groepen.aantal()) : opSchijf());
        groepen.leesKoppelingen(9, 6, gevonden);
        ASSERT_EQ(groepen.aantal(), 2 * gevonden.size());
        for (const ClsGroepJoinRecord& koppeling : gevonden)
            ASSERT_TRUE(groepen.bevatOmgekeerde(koppeling));
    }
    EXPECT_GT(gevonden.size(), 0u);
}

TEST_F(Indexbestand, LezenTerwijlEenAnderWijzigt)
{
    // No path is set: in this mode the links live in memory and nothing here saves them.
    groepen.modus = ClsBestandbasis::inGeheugen;
    groepen.voegMeerdereToe({lid(1, 9), lid(2, 9), lid(3, 9)});
    std::atomic<bool> klaar = false;
    std::thread lezer([&] {
        std::vector<ClsGroepJoinRecord> leden;
        while (!klaar) {
            groepen.leesKoppelingen(9, 6, leden);
            // The writer uses groups 1 to 8 (i % 8 + 1), so group 9 has three links at each
            // moment, however its entries are moved about.
            ASSERT_EQ(leden.size(), 3u);
        }
    });
    for (std::uint32_t i = 10; i < 5000; ++i)
        groepen.voegToe(lid(i, i % 8 + 1));
    for (std::uint32_t groep = 1; groep <= 8; ++groep)
        groepen.verwijderKoppelingenVan(groep, 6);
    // The reader runs until it sees this, so it has to come before the join.
    klaar = true;
    lezer.join();
    EXPECT_EQ(groepen.aantal(), 6u);
}

// The row in blocks behaves as a plain array does.
TEST(Recordrij, IsGelijkAanEenGewoneRij)
{
    // A fixed seed gives the same steps in each run, so a failure can be repeated.
    std::mt19937 toeval(7);
    Recordrij rij(12);
    using Record = std::array<std::uint32_t, 3>;
    std::vector<Record> model;
    const auto vergelijk = [&] {
        ASSERT_EQ(rij.aantal(), model.size());
        const std::vector<std::byte> bytes = rij.bytes();
        ASSERT_EQ(bytes.size(), model.size() * 12);
        ASSERT_TRUE(model.empty() || std::memcmp(bytes.data(), model.data(), bytes.size()) == 0);
        // One in 97 is enough here, as the bytes were compared in full; this is for the way to a
        // single record.
        for (std::uint32_t i = 0; i < model.size(); i += 97)
            ASSERT_EQ(std::memcmp(rij[i], &model[i], 12), 0);
    };
    for (int stap = 0; stap < 12000; ++stap) {
        // One more than the last position is possible: adding at the end, or removing an empty
        // range, which must change nothing.
        const std::uint32_t n = std::uint32_t(model.size()), plaats = toeval() % (n + 1);
        if (toeval() % 8 < 7 || n == 0) {
            // The step number makes each record unique, so two that changed places are noticed.
            const Record record{plaats, std::uint32_t(stap), 0};
            rij.voegIn(stap % 3 ? plaats : n, &record);
            model.insert(model.begin() + (stap % 3 ? plaats : n), record);
        } else {
            // Mostly three records at most, but up to 2000 in a step that is a multiple of 400, to
            // take out long stretches at once.
            const std::uint32_t einde = std::min(n, plaats + (stap % 400 == 0 ? 2000u : 3u));
            rij.verwijder(plaats, einde);
            model.erase(model.begin() + plaats, model.begin() + einde);
        }
        if (stap % 1000 == 0)
            vergelijk();
    }
    const auto even = [](const void* p) { return static_cast<const std::uint32_t*>(p)[1] % 2 == 0; };
    EXPECT_EQ(rij.verwijderAls(even), std::erase_if(model, [&](const Record& r) { return even(&r); }));
    vergelijk();
    // zoek needs a row in which the condition turns from no to yes once, and the random insertions
    // did not keep the places in order.
    std::sort(model.begin(), model.end());
    rij.zet(reinterpret_cast<const std::byte*>(model.data()), std::uint32_t(model.size()));
    vergelijk();
    // The first record that meets the condition, as with lower_bound. No place comes near 100000,
    // so there the answer is the number of records.
    for (std::uint32_t grens : {0u, 1u, 700u, 100000u})
        EXPECT_EQ(rij.zoek([&](const void* p) { return *static_cast<const std::uint32_t*>(p) >= grens; }),
                  std::lower_bound(model.begin(), model.end(), Record{grens}) - model.begin());
}
