/*
 * Checks a file of numbered records of fixed length: adding, deleting, reading, the two modes
 * (straight to disk or an image in memory), and what survives full disks, cuts and locks. The
 * tests act through one file object and then judge by the raw bytes, by the attributes, or by a
 * second object that opens the same path as after a restart. The file has a header of 20 bytes and
 * 24 bytes for each record, so three records make 92, a number that returns throughout.
 * initialiseer comes before other use, and two globals, alleenLezenModus and eigenaarThreadId,
 * decide who may write.
 */
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "platform/clsThread.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/logboek.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "storage/clsBestandMetDatarecords.h"
#include <QFile>
#include <thread>
#include <unistd.h>

namespace
{
struct Groep {
    // 20 bytes in memory. On disk a record takes 24, as four bytes that tell whether it is live
    // stand before it.
    std::uint32_t id = 0, velden[4] = {};
    bool operator==(const Groep&) const = default;
};
using Bestand = ClsBestandMetDatarecords<Groep>;

// Read-only is the normal state of a file at rest; the archive attribute on top of it marks
// changes that the user has not saved yet.
constexpr unsigned vast = Bestandssysteem::alleenLezen, vastEnGewijzigd = vast | Bestandssysteem::archief;

class Databestand : public ::testing::Test
{
protected:
    QString pad = testmap() + QStringLiteral("Familie_gr.kwr");
    Bestand bestand{QStringLiteral("Groep"), kbGroep, ClsBestandbasis::opSchijf};
    Groep groep;

    // Both are global, so a test that stops halfway would otherwise leave the next one unable to
    // write.
    void TearDown() override { alleenLezenModus = false, eigenaarThreadId = 0; }
    // Reads past the file object, so that what it still holds in memory can't hide what is missing
    // on disk. A file that won't open gives 7 bytes, which matches none of the sizes expected
    // here.
    QByteArray opSchijf() const
    {
        QFile f(pad);
        return f.open(QIODevice::ReadOnly) ? f.readAll() : QByteArray("missing");
    }
    void schrijf(const QString& achtervoegsel, const QByteArray& inhoud)
    {
        Bestandssysteem::zetAttributen(pad + achtervoegsel, Bestandssysteem::normaal);
        Bestandssysteem::vervangBestand(pad + achtervoegsel, inhoud);
    }
    // Records 0, 1 and 2 get the ids 7, 8 and 9, so a number taken for an id shows up at once. The
    // last argument says whether the change counts as unsaved work.
    void voegDrieToe()
    {
        for (std::uint32_t id : {7, 8, 9})
            EXPECT_TRUE(bestand.voegNieuwRecordToeAanHetEindeVanHetDatabestand({id, {id}}, true));
    }
    // One answer for each of the numbers 0 to 3: 1 is a live record, 0 a deleted one, 2 a number
    // past the end. With three records the last is therefore 2. groep keeps the last record that
    // was read, which a later check relies on.
    std::vector<int> uitkomsten()
    {
        std::vector<int> uit;
        for (std::uint32_t i = 0; i < 4; ++i)
            uit.push_back(bestand.leesRecordUitDataBestand(groep, i));
        return uit;
    }
};
} // namespace

TEST_F(Databestand, VerwijderdRecordHoudtZijnPlaats)
{
    bestand.initialiseer(pad);
    EXPECT_EQ(opSchijf(), QByteArray(20, 0));
    EXPECT_TRUE(bestand.controleerBestandsgrootte());
    voegDrieToe();
    // Deleting changes the mark and moves nothing: the file stays 92 bytes and record 2 keeps its
    // number.
    EXPECT_TRUE(bestand.verwijderRecordUitDatabestand(1, true));
    EXPECT_FALSE(bestand.verwijderRecordUitDatabestand(3, true)) << "no such record: nothing is written";
    EXPECT_FALSE(bestand.Write({1}, 3, true));
    bestand.sluit();

    Bestand opnieuw(QStringLiteral("Groep"), kbGroep, ClsBestandbasis::opSchijf);
    opnieuw.initialiseer(pad);
    EXPECT_EQ(opnieuw.aantalRecords(), 3u);
    EXPECT_EQ(opnieuw.leesRecordUitDataBestand(groep, 0), 1);
    EXPECT_EQ(opnieuw.leesRecordUitDataBestand(groep, 1), 0);
    EXPECT_EQ(groep, (Groep{8, {8}})) << "a deleted record is still read";
    EXPECT_EQ(opnieuw.leesRecordUitDataBestand(groep, 2), 1);
    EXPECT_EQ(opnieuw.leesRecordUitDataBestand(groep, 3), 2);
    EXPECT_EQ(groep.id, 9u) << "left alone";
    EXPECT_EQ(opnieuw.bestandsgrootte(), 92u);
    EXPECT_EQ(opnieuw.leesAantalVerwijderd(), 1u);

    EXPECT_TRUE(opnieuw.Write({5}, 1, true)) << "writing makes it live again";
    EXPECT_EQ(opnieuw.leesRecordUitDataBestand(groep, 1), 1);
    opnieuw.zetAantalVerwijderd(0);
    // The header and the mark of record 0, which is 0 for a live record. The id 7 begins right
    // after these 24 bytes.
    EXPECT_EQ(opSchijf().left(24), QByteArray(24, 0));
    EXPECT_EQ(opSchijf().size(), 92);
}

TEST_F(Databestand, InGeheugenKomtPasBijBewarenOpSchijf)
{
    bestand.initialiseer(pad);
    bestand.zetModus(ClsBestandbasis::inGeheugen);
    voegDrieToe();
    EXPECT_EQ(bestand.aantalRecords(), 3u);
    EXPECT_EQ(opSchijf().size(), 20);
    bestand.bewaar();
    EXPECT_EQ(opSchijf().size(), 92);
    EXPECT_EQ(Bestandssysteem::attributen(pad), vastEnGewijzigd);

    bestand.verwijderRecordUitDatabestand(0, true);
    bestand.sluit();
    // Reading after sluit loads the image from disk again, where record 0 was never deleted.
    EXPECT_EQ(uitkomsten(), (std::vector{1, 1, 1, 2})) << "closing drops what was not saved";

    // The switch to read-only during a bulk job refuses the save, and then the image may not go either.
    bestand.verwijderRecordUitDatabestand(0, true);
    alleenLezenModus = true;
    // Leaving the memory mode means saving first. As that is refused, the mode has to stay what it
    // was, or the deletion of record 0 would be lost.
    bestand.zetModus(ClsBestandbasis::opSchijf);
    EXPECT_EQ(bestand.modus, ClsBestandbasis::inGeheugen);
    alleenLezenModus = false;
    bestand.zetModus(ClsBestandbasis::opSchijf);
    EXPECT_EQ(bestand.modus, ClsBestandbasis::opSchijf);
    EXPECT_EQ(uitkomsten(), (std::vector{0, 1, 1, 2}));
}

TEST_F(Databestand, BeeldDatNietLaadtWordtNooitTeruggeschreven)
{
    bestand.initialiseer(pad);
    voegDrieToe();
    bestand.zetModus(ClsBestandbasis::inGeheugen);
    {
        // Holds the file for itself, so loading the image fails. The object may not keep an empty
        // image from that: the next read has to try again, and bewaar would otherwise write a file
        // without records.
        Bestandsstroom bezet(pad, Bestandsstroom::alleen);
        EXPECT_THROW(bestand.leesRecordUitDataBestand(groep, 0), Exception);
    }
    EXPECT_EQ(uitkomsten(), (std::vector{1, 1, 1, 2}));
    bestand.bewaar();
    EXPECT_EQ(opSchijf().size(), 92);
}

TEST_F(Databestand, MerktAlleenWatGewijzigdIs)
{
    bestand.initialiseer(pad);
    // With false as last argument the record is written all the same, but neither the flag nor the
    // archive attribute is set.
    bestand.voegNieuwRecordToeAanHetEindeVanHetDatabestand({1}, false);
    EXPECT_FALSE(bestand.gewijzigd);
    EXPECT_EQ(Bestandssysteem::attributen(pad), vast);
    bestand.Write({2}, 0, true);
    EXPECT_TRUE(bestand.gewijzigd);
    EXPECT_EQ(Bestandssysteem::attributen(pad), vastEnGewijzigd);

    // After a crash the mark is all that tells of unsaved work; opening and reading may not wipe it.
    Bestand naCrash(QStringLiteral("Groep"), kbGroep, ClsBestandbasis::opSchijf);
    naCrash.initialiseer(pad);
    naCrash.aantalRecords();
    EXPECT_EQ(Bestandssysteem::attributen(pad), vastEnGewijzigd);
}

TEST_F(Databestand, VolleSchijfLaatGeenSpookrecord)
{
    bestand.initialiseer(pad);
    voegDrieToe();
    struct VolleSchijf : Testwereld {
        explicit VolleSchijf(int over) : ruimte(over) {}
        // The limit is for each call and does not run down. 0 writes nothing, 3 stops within the
        // mark, 17 within the record, and 100 lets all 24 bytes through, so that there just the
        // flush fails.
        qint64 schrijf(int fd, const void* bytes, qint64 aantal) override
        {
            return Buitenwereld::schrijf(fd, bytes, std::min<qint64>(aantal, ruimte));
        }
        int naarSchijf(int) override { return -1; }
        int ruimte;
    };
    for (const int over : {0, 3, 17, 100}) {
        VolleSchijf vol(over);
        const Buitenwereldwissel wissel(vol);
        EXPECT_THROW(bestand.voegNieuwRecordToeAanHetEindeVanHetDatabestand({10}, true), Exception);
        // Asked while the disk is still full: the failed record must be gone from the count before
        // there is room again.
        EXPECT_EQ(bestand.bestandsgrootte(), 92u);
    }
    EXPECT_EQ(uitkomsten(), (std::vector{1, 1, 1, 2}));
}

// The disk has the record, says that it hasn't, and won't let it be cut off.
TEST_F(Databestand, GeweigerdRecordWintNooitVanDeVolgende)
{
    bestand.initialiseer(pad);
    voegDrieToe();
    {
        struct Stuk : Testwereld {
            int naarSchijf(int) override { return -1; }
            int kapAf(int, qint64) override { return -1; }
        } stuk;
        const Buitenwereldwissel wissel(stuk);
        // The field 1 tells this refused record from the one with field 2 that takes its number
        // below; both have id 10.
        EXPECT_THROW(bestand.voegNieuwRecordToeAanHetEindeVanHetDatabestand({10, {1}}, true), Exception);
    }
    EXPECT_EQ(uitkomsten(), (std::vector{1, 1, 1, 2}));
    Bestand opnieuw(QStringLiteral("Groep"), kbGroep, ClsBestandbasis::opSchijf); // after a crash
    opnieuw.initialiseer(pad);
    // Either answer will do, deleted (0) or not there (2), as long as the refused record does not
    // come back as a live one.
    EXPECT_NE(opnieuw.leesRecordUitDataBestand(groep, 3), 1);
    opnieuw.sluit();
    EXPECT_EQ(bestand.aantalRecords(), 3u);
    EXPECT_TRUE(bestand.voegNieuwRecordToeAanHetEindeVanHetDatabestand({10, {2}}, true));
    EXPECT_EQ(uitkomsten(), (std::vector{1, 1, 1, 1}));
    // uitkomsten read record 3 last, so groep now holds it: the second record 10, written over the
    // refused one.
    EXPECT_EQ(groep, (Groep{10, {2}}));
    EXPECT_EQ(bestand.bestandsgrootte(), 20u + 4 * 24);
}

// Record after record, as when a tree opens, with changes in between.
TEST_F(Databestand, LeestVooruitMaarNooitVerouderd)
{
    bestand.initialiseer(pad);
    // The first round makes records 0 to 5999 in memory; the change of mode saves them, and the
    // second round adds 6000 to 11999 on disk.
    for (const int modus : {ClsBestandbasis::inGeheugen, ClsBestandbasis::opSchijf}) {
        bestand.zetModus(modus);
        const std::uint32_t voor = bestand.aantalRecords(), na = voor + 6000;
        for (std::uint32_t i = voor; i < na; ++i)
            bestand.voegNieuwRecordToeAanHetEindeVanHetDatabestand({i}, true);
        for (std::uint32_t i = 0; i < na; ++i) {
            // Record 7 deletes 1007 when it is read, 1007 deletes 2007, and so on. The deletion
            // lies 1000 records ahead of the reader, so a block read beforehand must not give the
            // old mark.
            ASSERT_EQ(bestand.leesRecordUitDataBestand(groep, i), i % 1000 == 7 && i > 7 ? 0 : 1) << i;
            ASSERT_EQ(groep.id, i);
            if (i % 1000 == 7 && i + 1000 < na)
                bestand.verwijderRecordUitDatabestand(i + 1000, true);
        }
        ASSERT_EQ(bestand.leesRecordUitDataBestand(groep, na), 2);
        // Makes the deleted records live again. Otherwise the next round would find them deleted
        // from the start and prove nothing about changes during reading.
        for (std::uint32_t i = 7; i < na; i += 1000)
            bestand.Write({i}, i, true);
    }
}

// Somebody cuts it off while it is open.
TEST_F(Databestand, EenAfgekaptBestandIsGeenKorter)
{
    bestand.initialiseer(pad);
    voegDrieToe();
    EXPECT_EQ(bestand.aantalRecords(), 3u);
    // Leaves the header and one record, behind the back of an object that knows of three.
    ASSERT_EQ(::truncate(pad.toUtf8().constData(), 20 + 24), 0);
    EXPECT_THROW(bestand.leesRecordUitDataBestand(groep, 2), Exception);
    EXPECT_THROW(bestand.aantalRecords(), Exception) << "the next record would get a number that is in use";
    EXPECT_THROW(bestand.bestandsgrootte(), Exception) << "it would be saved";
}

TEST_F(Databestand, HalfRecordVerschuiftNiets)
{
    bestand.initialiseer(pad);
    voegDrieToe();
    bestand.sluit();
    // 13 bytes too many make 105. (105 - 20) / 24 gives 3 whole records, and the next one starts
    // at 92, over the remains, so that the size is right again at 116.
    schrijf({}, opSchijf() + "half a record");
    EXPECT_FALSE(bestand.controleerBestandsgrootte());
    EXPECT_EQ(bestand.aantalRecords(), 3u);
    EXPECT_TRUE(bestand.voegNieuwRecordToeAanHetEindeVanHetDatabestand({10}, true));
    EXPECT_EQ(bestand.leesRecordUitDataBestand(groep, 3), 1);
    EXPECT_EQ(groep, Groep{10});
    EXPECT_TRUE(bestand.controleerBestandsgrootte());
}

TEST_F(Databestand, OnderbrokenPakWordtAfgemaaktOfTeruggedraaid)
{
    // The sizes tell the three apart: no records in the file itself, one in the new version, two
    // in the old one that was put aside.
    const QByteArray oud(20, 0), nieuw(44, 0), bak(68, 0);
    // The file itself wins whenever it is there. If it is gone, the new version takes its place
    // (44), and the old one (68) comes back when there is no new one. With nothing at all an empty
    // file is made (20).
    struct {
        const char* wat;
        bool bestand, nieuw, bak;
        qint64 grootte;
    } gevallen[] = {{"nothing", false, false, false, 20},           {"before the first move", true, true, false, 20},
                    {"between the moves", false, true, true, 44},   {"before the delete", true, false, true, 20},
                    {"both beside the file", true, true, true, 20}, {"only the old one", false, false, true, 68}};
    for (const auto& geval : gevallen) {
        SCOPED_TRACE(geval.wat);
        for (const auto& [erbij, achtervoegsel, inhoud] :
             {std::tuple(geval.bestand, "", oud), {geval.nieuw, "$$$", nieuw}, {geval.bak, "bak", bak}})
            if (erbij)
                schrijf(QString::fromLatin1(achtervoegsel), inhoud);
        bestand.initialiseer(pad);
        EXPECT_EQ(opSchijf().size(), geval.grootte);
        EXPECT_FALSE(QFile::exists(pad + QStringLiteral("$$$")) || QFile::exists(pad + QStringLiteral("bak")));
        EXPECT_TRUE(Bestandssysteem::attributen(pad) & vast);
        // initialiseer left the file read-only. It has to go, or the next case would start with a
        // file that its row says is absent.
        Bestandssysteem::zetAttributen(pad, Bestandssysteem::normaal);
        Bestandssysteem::verwijder(pad);
    }
}

// Without the mark the next start would take the changes in it for saved.
TEST_F(Databestand, BlijftGemerktWaarHetPakkenOokWordtAfgebroken)
{
    bestand.initialiseer(pad);
    voegDrieToe();
    const QByteArray inhoud = opSchijf();
    // Nothing is put back between the rounds: each starts from what the cut before it left behind,
    // and the mark has to be there each time.
    for (int na = 0, uitgevallen = true; uitgevallen; ++na) {
        {
            const Stroomuitval stroom(na);
            try {
                bestand.vervangInhoud(inhoud);
            } catch (const Exception&) {
            }
            uitgevallen = stroom.isUitgevallen();
        }
        EXPECT_TRUE(Bestandssysteem::attributen(pad) & Bestandssysteem::archief) << na;
    }
}

TEST_F(Databestand, AlleenDeEigenaarWijzigtTijdensOnderhoud)
{
    bestand.initialiseer(pad);
    voegDrieToe();
    alleenLezenModus = true;
    EXPECT_FALSE(bestand.Write({1}, 0, true));
    EXPECT_FALSE(bestand.voegNieuwRecordToeAanHetEindeVanHetDatabestand({1}, true));
    EXPECT_FALSE(bestand.verwijderRecordUitDatabestand(0, true));
    // In this mode 0 means that the answer is refused, not that the file is empty; the three
    // records can still be read.
    EXPECT_EQ(bestand.aantalRecords(), 0u);
    EXPECT_EQ(bestand.bestandsgrootte(), 0u);
    EXPECT_FALSE(bestand.controleerBestandsgrootte());
    EXPECT_EQ(uitkomsten(), (std::vector{1, 1, 1, 2})) << "reading goes on";
    std::thread([&] {
        // The right to write belongs to a thread, not to the file object. The same object serves
        // this thread and refuses the main thread again after the join.
        eigenaarThreadId = huidigeThreadId();
        EXPECT_EQ(bestand.aantalRecords(), 3u);
        EXPECT_TRUE(bestand.Write({1}, 0, true));
    }).join();
    EXPECT_FALSE(bestand.Write({2}, 0, true));
}

TEST_F(Databestand, BezetBestandWordtGemeld)
{
    bestand.initialiseer(pad);
    voegDrieToe();
    bestand.sluit();
    Bestandsstroom bezet(pad, Bestandsstroom::alleen);
    try {
        bestand.leesRecordUitDataBestand(groep, 0);
        ADD_FAILURE() << "a file that can't be read is no empty one";
    } catch (const EBestandsfout& fout) {
        EXPECT_TRUE(fout.Message.contains(u"Groep")) << fout.what();
    }

    // Points the object at a folder that does not exist. The message must then tell the user to
    // save the tree, as the working files are lost.
    bestand.bestandspad = testmap() + QStringLiteral("weg/werkmap/x.kwr");
    try {
        bestand.leesRecordUitDataBestand(groep, 0);
        ADD_FAILURE() << "the folder of the tree is gone";
    } catch (const EBestandsfout& fout) {
        EXPECT_TRUE(fout.Message.contains(u"Sla de stamboom nu op")) << fout.what();
    }
    EXPECT_TRUE(NsBestand::foutmeldingBestandOpenen(pad + u'x', {}, testmap() + QStringLiteral("weg"))
                    .endsWith(u" bestaat niet."))
        << "for a report";

    bestand.bestandspad = testmap() + QStringLiteral("weg/x.kwr");
    EXPECT_FALSE(bestand.maakAan()) << "in a folder that isn't there";
}

TEST_F(Databestand, LogVerteltWatErGebeurt)
{
    QStringList regels;
    // The function keeps a reference to regels, so it is taken away again before that list
    // disappears.
    Logboek::zetVenster([&](const QString& regel) {
        if (!regel.startsWith(u"Zet attribuut"))
            regels << regel;
    });
    uitgebreidLoggen = true;
    bestand.initialiseer(pad);
    bestand.voegNieuwRecordToeAanHetEindeVanHetDatabestand({1}, false);
    bestand.Write({1}, 0, true);
    bestand.leesRecordUitDataBestand(groep, 5);
    bestand.verwijderRecordUitDatabestand(0, false);
    bestand.sluit();
    schrijf({}, QByteArray(30, 0));
    bestand.controleerBestandsgrootte();
    uitgebreidLoggen = false;
    Logboek::zetVenster({});
    EXPECT_EQ(regels.join(u'\n').toStdString(),
              (pad + QStringLiteral(" alias 'Groep': initialized\n"
                                    "Groep: voegNieuwRecordToeAanHetEindeVanHetDatabestand\n"
                                    "Groep: dirty false\n"
                                    "Groep: write #0\n"
                                    "Groep: dirty true\n"
                                    "Recordnummer te hoog bij lezen uit Groep (schrijf record 5, aantal 1)\n"
                                    "Groep: delete #0\n"
                                    "Groep: dirty true\n"
                                    "Groep: realdirty true\n"
                                    "Groep: bestandsgrootte niet correct: 30 ipv 20. Records: 0. Recordlengte: 24"))
                  .toStdString());
}

// A cut at every change on disk: what an operation reported as done is there, and no record is damaged or moved.
TEST_F(Databestand, StroomuitvalLaatHeleRecords)
{
    // Counts the calls, then the bytes, until the cut. Steps of 5 bytes do not divide 24, so the
    // cuts fall at different places within a record.
    for (const auto telling : {Stroomuitval::aanroepen, Stroomuitval::bytes}) {
        bool uitgevallen = true;
        for (int na = 0; uitgevallen; na += telling == Stroomuitval::bytes ? 5 : 1) {
            schrijf({}, QByteArray(20, 0));
            std::uint32_t klaar = 0;
            {
                Stroomuitval stroom(na, telling);
                stroom.verliesWatNietVastligt();
                stilleModus = true;
                Bestand weg(QStringLiteral("Groep"), kbGroep, ClsBestandbasis::opSchijf);
                try {
                    weg.initialiseer(pad);
                    while (klaar < 3 && weg.voegNieuwRecordToeAanHetEindeVanHetDatabestand({klaar + 1}, true))
                        ++klaar;
                } catch (const Exception&) {
                }
                stilleModus = false;
                uitgevallen = stroom.isUitgevallen();
            }
            Bestand hierna(QStringLiteral("Groep"), kbGroep, ClsBestandbasis::opSchijf);
            hierna.initialiseer(pad);
            // More than klaar is allowed: a record can be on disk while the cut came before it was
            // reported. Less would be a loss of something reported as done.
            ASSERT_GE(hierna.aantalRecords(), klaar) << na;
            ASSERT_TRUE(hierna.voegNieuwRecordToeAanHetEindeVanHetDatabestand({99}, true));
            const std::uint32_t aantal = hierna.aantalRecords();
            for (std::uint32_t i = 0; i < aantal; ++i) {
                ASSERT_EQ(hierna.leesRecordUitDataBestand(groep, i), 1);
                // The ids run 1, 2, 3 without a gap, and 99 comes right after them. A half record
                // that kept a place would shift 99 or show up as a wrong id.
                ASSERT_EQ(groep.id, i + 1 < aantal ? i + 1 : 99) << na;
            }
        }
    }
}
