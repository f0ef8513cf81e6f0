/*
 * Checks how the path of a family tree leads to its working folder, how a lock in that folder
 * shows that the tree is open, and which files belong in it. To tell another program from this
 * one, a forked child takes the lock and is then killed, as in a crash. The list of files is
 * checked for its length, its order and the sizes it gives, before and after the files exist.
 */
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "storage/nsDeelbestanden.h"
#include <csignal>
#include <set>
#include <sys/wait.h>
#include <unistd.h>

using namespace NsBestand;

namespace
{
// Another program that holds a file locked until it is killed.
class Houder
{
public:
    explicit Houder(const QString& pad)
    {
        int pijp[2];
        if (::pipe(pijp) != 0)
            return;
        // The child takes the lock, reports j or n through the pipe and sleeps. The parent waits
        // for that letter, so the lock is settled when the constructor returns.
        kind = ::fork();
        if (kind == 0) {
            Bestandssysteem::Slot slot;
            const char uitkomst = slot.neem(pad) ? 'j' : 'n';
            if (::write(pijp[1], &uitkomst, 1) == 1)
                ::pause();
            ::_exit(0);
        }
        char uitkomst = 'n';
        gelukt = ::read(pijp[0], &uitkomst, 1) == 1 && uitkomst == 'j';
        ::close(pijp[0]);
        ::close(pijp[1]);
    }
    ~Houder() { dood(); }
    void dood()
    {
        // 0 or -1 as a process number would make kill hit a whole group of processes. The exchange
        // below makes the call from the destructor harmless after dood() was called by hand, and
        // the wait lets the lock go before the test continues.
        if (kind <= 0)
            return;
        ::kill(kind, SIGKILL);
        ::waitpid(std::exchange(kind, 0), nullptr, 0);
    }
    bool gelukt = false;

private:
    pid_t kind = 0;
};
} // namespace

// Only the last extension goes, so Familie.oud stays whole, and a space at the end of the name is
// dropped.
TEST(Deelbestanden, Werkmap)
{
    struct {
        const char *pad, *werkmap;
    } gevallen[] = {{"C:\\Stambomen\\Familie.kwsb", "C:\\Stambomen\\_0xB7C3E350_Familie"},
                    {"/home/jan/Familie.oud.kwsb", "/home/jan/_0xB7C3E350_Familie.oud"},
                    {"/home/jan/Familie .kwsb", "/home/jan/_0xB7C3E350_Familie"}};
    for (const auto& geval : gevallen)
        EXPECT_EQ(werkmapVanStamboom(geval.pad).toStdString(), geval.werkmap);
}

TEST(Deelbestanden, StamboomInGebruikTotDeAnderVerdwijnt)
{
    const QString pad = testmap() + "Familie.kwsb", werkmap = werkmapVanStamboom(pad);
    EXPECT_FALSE(stamboomInGebruik(pad));
    Bestandssysteem::maakMap(werkmap);
    EXPECT_FALSE(stamboomInGebruik(pad));
    Houder houder(slotbestandVanWerkmap(werkmap));
    ASSERT_TRUE(houder.gelukt);
    EXPECT_TRUE(stamboomInGebruik(pad));
    // An empty path for the own session means that no tree is open here, so the lock must be
    // another's.
    EXPECT_TRUE(stamboomInAndereSessieGeopend(QString(), pad));
    houder.dood();
    EXPECT_FALSE(stamboomInGebruik(pad)); // the lock file is still there

    Bestandssysteem::Slot eigen;
    ASSERT_TRUE(eigen.neem(slotbestandVanWerkmap(werkmap)));
    // The own lock counts as in use too; only the comparison with the path of the own tree tells
    // the two apart.
    EXPECT_TRUE(stamboomInGebruik(pad));
    EXPECT_FALSE(stamboomInAndereSessieGeopend(pad, pad));
    EXPECT_TRUE(stamboomInAndereSessieGeopend(testmap() + "Ander.kwsb", pad));
}

TEST(Deelbestanden, NegenenveertigInVasteVolgorde)
{
    const QString map = testmap() + "werk";
    Bestandssysteem::maakMap(map);
    const auto grootteVan = [](eKwistelbestand soort) { return std::uint32_t(100 + soort); };
    auto bestanden = geefDeelbestanden(map, QStringLiteral("Fam"), grootteVan);
    ASSERT_EQ(bestanden.size(), 49u);
    EXPECT_EQ(bestanden[0].pad, map + "/Fam.ini");
    // The ini file is first in the list and isn't there yet. Once it holds [Path] its size is 6.
    EXPECT_EQ(bestanden[0].grootte, 0u);
    std::set<QString> paden;
    QStringList einden;
    for (const auto& bestand : bestanden) {
        // Asked before each file is made, so one missing file out of 49 is enough for a no.
        EXPECT_FALSE(alleDeelbestandenAanwezig(map, QStringLiteral("Fam")));
        Bestandssysteem::vervangBestand(bestand.pad, QByteArray("[Path]"), false);
        paden.insert(bestand.pad);
        einden << bestand.pad.section(QStringLiteral("/Fam"), -1);
    }
    EXPECT_EQ(paden.size(), 49u);
    EXPECT_TRUE(alleDeelbestandenAanwezig(map, QStringLiteral("Fam")));
    EXPECT_EQ(geefDeelbestanden(map, QStringLiteral("Fam"), grootteVan)[0].grootte, 6u);

    EXPECT_EQ(bestanden[39].pad, map + "/Fam_sp.kwr");
    // 100 + 37: the size comes from the kind of the file, not from its place 39 in the list.
    EXPECT_EQ(bestanden[39].grootte, 137u);
    // Alphabetical, but for the links of the groups.
    einden.removeFirst();
    EXPECT_EQ(einden.indexOf(QStringLiteral("_grkp.kwr")) + 1, einden.indexOf(QStringLiteral("_gr.kwr")));
    einden.removeOne(QStringLiteral("_grkp.kwr"));
    const auto naam = [](const QString& einde) { return einde.chopped(4); };
    EXPECT_TRUE(std::is_sorted(einden.begin(), einden.end(), [&](const QString& a, const QString& b) {
        return naam(a) < naam(b);
    })) << einden.join(u' ').toStdString();
}
