/*
 * Tests the file functions on real files in the test folder, and brings about failures by changing
 * what the system calls answer: a power cut, a full disk, or a disk that refuses certain rights.
 * vervangBestand has to leave either the old or the new content, whatever happens on the way. A
 * refused copy, move or deletion has to leave the files alone and the cause in errno. The
 * attributes alleenLezen and archief must survive replacing, copying and moving, also on disks
 * that can't store them in the usual way.
 */
#include "platform/bestandssysteem.h"
#include "hulp/testomgeving.h"
#include "hulp/volleschijf.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include <QDir>
#include <QFile>
#include <cerrno>
#include <fcntl.h>
#include <sys/stat.h>
#include <thread>

using namespace Bestandssysteem;

namespace
{
// With a filter on the result, the tests use this to show that no temporary file was left behind.
QStringList namen(const QString& map)
{
    QStringList uit;
    for (const Ingang& ingang : inhoudVanMap(map))
        uit << ingang.naam;
    return uit;
}
} // namespace

TEST(Bestandssysteem, ReplacingLeavesOldOrNewWhereverThePowerFails)
{
    const QString pad = testmap() + QStringLiteral("boom.kwsb");
    const QByteArray oud(3000, 'o'), nieuw(5000, 'n');
    for (const auto telling : {Stroomuitval::aanroepen, Stroomuitval::bytes}) {
        bool uitgevallen = true, ooitOud = false;
        // Cuts one call later each time, or 700 bytes later: after 0, 700, 1400 and so on. The
        // loop ends with the first run that gets through without a cut.
        for (int na = 0; uitgevallen; na += telling == Stroomuitval::bytes ? 700 : 1) {
            // Written before the outage begins, so that each round starts from the old content.
            vervangBestand(pad, oud);
            bool gelukt = true;
            {
                Stroomuitval uitval(na, telling);
                uitval.verliesWatNietVastligt();
                try {
                    vervangBestand(pad, [&](Bestandsstroom& uit) {
                        // Two writes, 2000 and 3000 bytes, so that a cut can also fall between
                        // them. Both may start at the same address, as all bytes of nieuw are
                        // equal.
                        uit.schrijfPrecies(nieuw.constData(), 2000);
                        uit.schrijfPrecies(nieuw.constData(), 3000);
                    });
                } catch (const EBestandsfout&) {
                    gelukt = false;
                }
                uitgevallen = uitval.isUitgevallen();
            }
            const QByteArray gevonden = Bestandssysteem::inhoudVanBestand(pad);
            // The old content is right only if the call also reported a failure; success with the
            // old content would be a silent loss. The new content may go with a failure, since the
            // cut can come after the replacement itself.
            EXPECT_TRUE(gevonden == nieuw || (!gelukt && gevonden == oud))
                << "cut after " << na << ": " << gevonden.size();
            ooitOud = ooitOud || gevonden == oud;
        }
        // Shows that some cut did come in time. Otherwise the loop might have tested nothing but
        // successful runs.
        EXPECT_TRUE(ooitOud);
    }
    // After all those outages just the file itself may be left, with no half-written copy beside
    // it.
    EXPECT_EQ(namen(testmap()).filter(QStringLiteral("boom")), QStringList("boom.kwsb"));
}

TEST(Bestandssysteem, ReplacingKeepsLinkAttributesAndOldFileOnFailure)
{
    const QString echt = testmap() + QStringLiteral("echt"), link = testmap() + QStringLiteral("link");
    vervangBestand(echt, "oud");
    zetAttributen(echt, alleenLezen | archief);
    QFile::link(echt, link);
    // The writer fails halfway, after four bytes. The exception has to reach the caller, and the
    // file behind the link must still hold its old content.
    EXPECT_THROW(vervangBestand(link,
                                [](Bestandsstroom& uit) {
                                    uit.schrijfPrecies("half", 4);
                                    throw Exception(QStringLiteral("bedacht"));
                                }),
                 Exception);
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(echt), "oud");
    // Goes through the link to a read-only file. The content of the target changes, while the link
    // stays a link and the target keeps its attributes.
    vervangBestand(link, "nieuw");
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(echt), "nieuw");
    EXPECT_TRUE(QFileInfo(link).isSymLink());
    EXPECT_EQ(attributen(echt), alleenLezen | archief);
    EXPECT_EQ(namen(testmap()).filter(QStringLiteral("~")), QStringList());
}

TEST(Bestandssysteem, ReplacersOfOneFileTakeTurns)
{
    // Each adds one to the number that it finds: none may be lost.
    const QString pad = testmap() + QStringLiteral("teller");
    vervangBestand(pad, "0");
    std::vector<std::thread> rij;
    for (int i = 0; i < 4; ++i)
        rij.emplace_back([&] {
            for (int j = 0; j < 10; ++j)
                vervangBestand(
                    pad,
                    [&](Bestandsstroom& uit) {
                        // Read inside the writer, while this call has its turn. Read before the
                        // call, two threads could find the same number, and the total would stay
                        // below 4 x 10 = 40.
                        const QByteArray meer = QByteArray::number(Bestandssysteem::inhoudVanBestand(pad).toInt() + 1);
                        uit.schrijfPrecies(meer.constData(), meer.size());
                    },
                    false);
        });
    for (std::thread& thread : rij)
        thread.join();
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(pad), "40");
}

TEST(Bestandssysteem, RenameAndCopyNeverOverwriteByAccident)
{
    const QString a = testmap() + QStringLiteral("a"), b = testmap() + QStringLiteral("b");
    vervangBestand(a, "a");
    vervangBestand(b, "b");
    EXPECT_FALSE(hernoem(a, b));
    // With true as the third argument an existing target is refused. With false it may be
    // overwritten, but not while it is read-only, as the next lines show.
    EXPECT_FALSE(kopieer(a, b, true));
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(b), "b");
    zetAttributen(b, alleenLezen);
    EXPECT_FALSE(kopieer(a, b, false));
    EXPECT_FALSE(verwijder(b));
    zetAttributen(b, normaal);

    ::utimensat(AT_FDCWD, a.toUtf8().constData(), std::array<timespec, 2>{{{1000, 0}, {1000, 0}}}.data(), 0);
    zetAttributen(a, alleenLezen);
    // A copy takes the time and the attributes along with the content, hence the 1000 seconds and
    // alleenLezen below.
    EXPECT_TRUE(kopieer(a, b, false));
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(b), "a");
    EXPECT_EQ(gewijzigdOp(b).toSecsSinceEpoch(), 1000);
    EXPECT_EQ(attributen(b), alleenLezen);
    // Refused even though overwriting is allowed: opening the target for writing would empty the
    // source.
    EXPECT_FALSE(kopieer(a, a, false));
    EXPECT_TRUE(hernoem(a, testmap() + QStringLiteral("c"))); // a read-only file may move
    EXPECT_FALSE(bestaat(a));
}

TEST(Bestandssysteem, RenameAndReplaceReachAnotherDisk)
{
    struct stat hier {
    }, daar{};
    ::stat(testmap().toUtf8().constData(), &hier);
    // Two different devices are needed, because a plain rename can't cross from one to the other
    // and hernoem must then get the content there in another way.
    if (::stat("/dev/shm", &daar) != 0 || hier.st_dev == daar.st_dev)
        GTEST_SKIP() << "one disk only";
    const QTemporaryDir elders(QStringLiteral("/dev/shm/kw-XXXXXX"));
    const QString ver = elders.filePath(QStringLiteral("x")), dichtbij = testmap() + QStringLiteral("x");
    vervangBestand(dichtbij, "inhoud");
    EXPECT_TRUE(hernoem(dichtbij, ver));
    EXPECT_FALSE(bestaat(dichtbij));
    // dichtbij is now a link to the file on the other disk. vervangDoor must change that file, not
    // the link, and use up the file it takes the content from.
    QFile::link(ver, dichtbij);
    vervangBestand(testmap() + QStringLiteral("nieuw"), "beter");
    EXPECT_TRUE(vervangDoor(dichtbij, testmap() + QStringLiteral("nieuw")));
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(ver), "beter");
    EXPECT_EQ(namen(testmap()).filter(QStringLiteral("nieuw")), QStringList());
}

TEST(Bestandssysteem, AttributesOfFilesAndFolders)
{
    const QString pad = testmap() + QStringLiteral("x");
    vervangBestand(pad, "x");
    ::chmod(pad.toUtf8().constData(), 0664);
    // normaal comes last, so the rights should then be back at 0664. Write permission that the
    // group lost on the way would show up below.
    for (const unsigned stand : {alleenLezen, archief, alleenLezen | archief, normaal}) {
        EXPECT_TRUE(zetAttributen(pad, stand));
        EXPECT_EQ(attributen(pad), stand);
    }
    struct stat info {
    };
    ::stat(pad.toUtf8().constData(), &info);
    EXPECT_EQ(info.st_mode & 0777, 0664u); // what the group may do has not changed
    // A file that does not exist is no failure here.
    EXPECT_TRUE(zetAttributen(testmap() + QStringLiteral("weg"), alleenLezen));
    EXPECT_TRUE(zetAttributen(testmap(), alleenLezen)); // on a folder it means nothing
    // The folder must still take new files after it was given alleenLezen.
    EXPECT_NO_THROW(vervangBestand(testmap() + QStringLiteral("y"), "y"));
}

TEST(Bestandssysteem, ChangedMarkOnADiskWithoutExecuteBit)
{
    struct Stick : Testwereld {
        // Refuses rights with any execute bit. archief can't be kept in that bit here, yet the
        // functions have to give the same answers as on another disk.
        int zetRechten(const QByteArray& pad, unsigned rechten) override
        {
            errno = EPERM;
            return rechten & 0111 ? -1 : Buitenwereld::zetRechten(pad, rechten);
        }
    } stick;
    const QString pad = testmap() + QStringLiteral("x.kwr");
    vervangBestand(pad, "x");
    const Buitenwereldwissel wissel(stick);
    EXPECT_TRUE(zetAttributen(pad, alleenLezen | archief));
    EXPECT_EQ(attributen(pad), alleenLezen | archief);
    vervangBestand(pad, "y");
    EXPECT_EQ(attributen(pad), alleenLezen | archief);
    EXPECT_TRUE(zetAttributen(pad, normaal));
    EXPECT_EQ(attributen(pad), normaal);
    // The mark has to go when the file is deleted. Otherwise a new file of the same name would
    // start out with archief.
    zetAttributen(pad, archief);
    EXPECT_TRUE(verwijder(pad));
    vervangBestand(pad, "z");
    EXPECT_EQ(attributen(pad), normaal);
}

TEST(Bestandssysteem, ChangedMarkOnADiskWhereEveryFileIsExecutable)
{
    struct Stick : Testwereld {
        int zetRechten(const QByteArray& pad, unsigned rechten) override
        {
            errno = EPERM;
            // Refuses rights unless everyone may read and execute, so the execute bit is on for
            // each file and can't tell whether archief was set. The write bits can still change.
            return (rechten & 0555) != 0555 ? -1 : Buitenwereld::zetRechten(pad, rechten);
        }
    } stick;
    const QString pad = testmap() + QStringLiteral("x.kwr");
    vervangBestand(pad, "x");
    ::chmod(pad.toUtf8().constData(), 0755);
    const Buitenwereldwissel wissel(stick);
    EXPECT_EQ(attributen(pad), normaal) << "or every tree on such a disk would seem to hold unsaved changes";
    for (const unsigned stand : {alleenLezen, archief, alleenLezen | archief, normaal}) {
        EXPECT_TRUE(zetAttributen(pad, stand));
        EXPECT_EQ(attributen(pad), stand);
        // A copy for each state, with its number in the name, since kopieer is told here not to
        // overwrite.
        const QString kopie = pad + QString::number(stand);
        EXPECT_TRUE(kopieer(pad, kopie, true));
        EXPECT_EQ(attributen(kopie), stand);
        EXPECT_EQ(::access(kopie.toUtf8().constData(), X_OK), 0) << "a copied program still runs";
        EXPECT_TRUE(hernoem(kopie, pad + u'_'));
        EXPECT_EQ(attributen(pad + u'_'), stand) << "the mark beside it goes along";
        // This also uses up the file with the underscore. hernoem does not overwrite, so in the
        // next round that name has to be free again.
        EXPECT_TRUE(vervangDoor(pad, pad + u'_'));
        EXPECT_EQ(attributen(pad), stand);
    }
}

TEST(Bestandssysteem, LookUpWithoutCase)
{
    const QString map = testmap() + QStringLiteral("Lib Kwistel/Sub");
    EXPECT_TRUE(maakMappen(map));
    vervangBestand(map + QStringLiteral("/Één.ksjl"), "x");
    // Finds the file although the case differs in folders and name, in the accented letter too,
    // and although backslashes separate the parts. The answer has the spelling on disk.
    EXPECT_EQ(zoekBestand(testmap() + QStringLiteral("lib kwistel\\SUB\\één.KSJL")), map + QStringLiteral("/Één.ksjl"));
    const QString weg = testmap() + QStringLiteral("lib kwistel/niets");
    // When nothing is found the path comes back as it was given, without the case of the part that
    // does exist being put right.
    EXPECT_EQ(zoekBestand(weg), weg);
    // An exact name wins from one that differs in case.
    vervangBestand(map + QStringLiteral("/A"), "x");
    vervangBestand(map + QStringLiteral("/a"), "x");
    EXPECT_EQ(zoekBestand(map + QStringLiteral("/a")), map + QStringLiteral("/a"));
}

TEST(Bestandssysteem, ContainmentFollowsLinks)
{
    const QString binnen = testmap() + QStringLiteral("binnen"), buiten = testmap() + QStringLiteral("buiten/diep");
    maakMappen(binnen);
    maakMappen(buiten);
    QFile::link(buiten, binnen + QStringLiteral("/link"));
    // Points to something that is not there yet. It has to count as outside all the same, because
    // a file written through it would land there.
    QFile::link(testmap() + QStringLiteral("buiten/nog-niet"), binnen + QStringLiteral("/los"));
    // Links are followed before .. is applied: /link/../a goes to buiten/diep, then up to buiten,
    // and ends at buiten/a. Looking at the text alone would give binnen/a. Parts that don't exist
    // yet, such as nieuw, are simply counted.
    struct {
        const char* pad;
        bool in;
    } rijen[] = {{"/a", true},       {"/nieuw/b", true}, {"/../binnen/a", true}, {"/../buiten/a", false},
                 {"/link/a", false}, {"/los", false},    {"/link/../a", false},  {"/nieuw/../../a", false},
                 {"/..", false},     {"", false},        {"/nieuw/../a", true},  {"\\c\\d", true}};
    for (const auto& rij : rijen)
        EXPECT_EQ(ligtIn(binnen + QLatin1String(rij.pad), binnen), rij.in) << rij.pad;
    // The path begins with the same letters, but it is another folder. Comparing the start of the
    // text is not enough.
    EXPECT_FALSE(ligtIn(binnen + QStringLiteral("-ander/a"), binnen));
    EXPECT_TRUE(zelfdeBestand(binnen + QStringLiteral("/link"), buiten));
    EXPECT_EQ(canoniek(binnen + QStringLiteral("//x/./y/../z")), canoniek(binnen) + QStringLiteral("/x/z"));
    for (const Ingang& ingang : inhoudVanMap(binnen))
        EXPECT_FALSE(ingang.isMap); // a walk doesn't leave the folder
}

// What a message names is errno, which each later look at the disk changes.
TEST(Bestandssysteem, AFailureLeavesTheReasonOfTheSystem)
{
    const QString map = testmap(), bron = map + QStringLiteral("bron"), nieuw = map + QStringLiteral("a/b");
    vervangBestand(bron, "x");
    maakMap(map + QStringLiteral("map"));
    struct Vol : VollopendeSchijf { // for folders too
        using VollopendeSchijf::VollopendeSchijf;
        int maakMap(const QByteArray&) override
        {
            errno = ENOSPC;
            return -1;
        }
    };
    // Made after bron and the folder, since from here on nothing new fits on the disk.
    const Vol vol(0);
    // What is wrong with the request itself goes before the lack of space: copying a folder gives
    // EISDIR, and an existing target EEXIST, though the disk is full as well.
    const struct {
        const char* wat;
        std::function<bool()> werk;
        int reden;
    } rijen[] = {
        {"folders", [&] { return maakMappen(nieuw); }, ENOSPC},
        {"a copy", [&] { return kopieer(bron, map + QStringLiteral("kopie"), true); }, ENOSPC},
        {"a copy over another", [&] { return kopieer(bron, bron, true); }, EEXIST},
        {"a copy of a folder", [&] { return kopieer(map + QStringLiteral("map"), nieuw, true); }, EISDIR},
        {"a move", [&] { return hernoem(bron, map + QStringLiteral("map")); }, EEXIST},
        {"a move of nothing", [&] { return hernoem(nieuw, bron); }, ENOENT},
    };
    for (const auto& [wat, werk, reden] : rijen) {
        // A value that none of the rows expects, so that a function which leaves errno untouched
        // is noticed.
        errno = ELOOP;
        EXPECT_FALSE(werk()) << wat;
        EXPECT_EQ(errno, reden) << wat;
    }
}
