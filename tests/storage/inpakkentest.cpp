/*
 * Tests that pack the part files of a family tree into one file and unpack them again. The fixture
 * fills a work folder, pakIn turns it into `stamboom`, and pakUit spreads a tree file over the
 * folder uit, leaving the header in `gelezen` and the findings in `verslag`. One group of tests
 * disturbs the packing, by a power cut, a full disk or input that does not tally, and demands that
 * the old tree file survives. Another feeds hand-made bytes to the unpacking and looks at which
 * files come out.
 */
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/logboek.h"
#include "services/nsKwistel.h"
#include "storage/clsDatabaseHeader.h"
#include "storage/clsKwistelVersie.h"
#include "storage/nsDeelbestanden.h"
#include "storage/nsInpakken.h"
#include <QFile>
#include <QtEndian>
#include <cerrno>
#include <sys/stat.h>

using namespace NsBestand;

namespace
{
// Gives a number as it lies in the tree file, low byte first: getal(25) is 19 00 00 00. QByteArray
// copies the bytes, so the address of the parameter may be used here.
QByteArray getal(quint32 waarde)
{
    waarde = qToLittleEndian(waarde);
    return QByteArray(reinterpret_cast<const char*>(&waarde), 4);
}

// The code units without a closing zero, since the tree file puts a length in front instead:
// file.ini becomes 16 bytes.
QByteArray utf16(const QString& tekst)
{
    return QByteArray(reinterpret_cast<const char*>(tekst.utf16()), tekst.size() * 2);
}

// A disk on which so many bytes still fit; everything else goes on working.
class VolleSchijf : public Testwereld
{
public:
    explicit VolleSchijf(qint64 past) : rest(past)
    {
        // Copies the test world into its own base part before it takes over as the outside world,
        // so that it starts from the same state.
        static_cast<Testwereld&>(*this) = testwereld();
        wissel = std::make_unique<Buitenwereldwissel>(*this);
    }
    // Lets a write that does not fit go through in part and fails on the next one. With `rest`
    // 1000 and a write of 1956 bytes, 1000 are passed on and `rest` becomes 0; the following call
    // ends in ENOSPC.
    qint64 schrijf(int fd, const void* bytes, qint64 aantal) override
    {
        const qint64 n = std::min(aantal, rest);
        rest -= n;
        if (n > 0)
            return Buitenwereld::schrijf(fd, bytes, n);
        errno = ENOSPC;
        return -1;
    }

private:
    qint64 rest;
    // Declared last, so it is destroyed first, while `rest` and the base part still exist.
    std::unique_ptr<Buitenwereldwissel> wissel;
};

// A work folder with the 49 files of a tree. What the record files would say of their size stands in `groottes`.
class Inpakken : public ::testing::Test
{
protected:
    Inpakken() : werkmap(testmap() + QStringLiteral("werk")), stamboom(testmap() + QStringLiteral("Familie.kwsb"))
    {
        Bestandssysteem::maakMap(werkmap);
        Bestandssysteem::maakMap(testmap() + QStringLiteral("uit"));
        vul(1);
    }
    // This mode is global, so a test that stops halfway would otherwise pass it on to the next
    // one.
    ~Inpakken() override { alleenLezenModus = false; }

    // The content depends on the edition and the length on the kind: kind 3 of edition 2 is 21
    // times the digit 2. A part in another's place then shows by its length, an old one by its
    // digit. The sizes go into `groottes`, which must agree with the disk or packing refuses.
    void vul(int uitgave)
    {
        // Packing leaves part files read-only, and a later call has to replace them.
        Bestandssysteem::zetAttributen(basis() + QStringLiteral(".ini"), Bestandssysteem::normaal);
        Bestandssysteem::vervangBestand(basis() + QStringLiteral(".ini"), QByteArray("[Path]\r\nFiles=materiaal\r\n"));
        for (const Bestandsoort& soort : bestandsoorten) {
            const QString pad = deelbestand(basis(), soort.soort);
            const QByteArray inhoud = QByteArray::number(uitgave).repeated(soort.soort * 7); // the first one is empty
            Bestandssysteem::zetAttributen(pad, Bestandssysteem::normaal);
            Bestandssysteem::vervangBestand(pad, inhoud, false);
            groottes[soort.soort] = quint32(inhoud.size());
        }
    }
    QString basis() const { return werkmap + QStringLiteral("/Familie"); }
    Inpakgegevens gegevens()
    {
        // The callback reads `groottes` when it is asked, so a test can change an entry between
        // vul and pakIn. The 12 comes back as the number of persons in the header.
        return {record, 12, [this](eKwistelbestand soort) { return groottes[soort]; }};
    }
    bool pakIn() { return pakStamboomIn(gegevens(), werkmap, QStringLiteral("Familie"), stamboom); }
    bool pakUit(const QString& naam, const QString& bron)
    {
        return pakStamboomUit(gelezen, bron, naam, testmap() + QStringLiteral("uit/"), &verslag);
    }
    // ASSERT leaves this function only, not the test that called it, so it belongs at the end of a
    // test.
    void verwachtUitgave(int uitgave)
    {
        ASSERT_TRUE(pakUit(QStringLiteral("Familie"), stamboom));
        for (const Bestandsoort& soort : bestandsoorten)
            ASSERT_EQ(
                Bestandssysteem::inhoudVanBestand(deelbestand(testmap() + QStringLiteral("uit/Familie"), soort.soort)),
                QByteArray::number(uitgave).repeated(soort.soort * 7));
    }
    // A tree file with one entry, or a part of one, of somebody else's making.
    QString maakStamboom(const QByteArray& ingangen, quint32 magic = ClsDatabaseHeader::magicHuidig) const
    {
        ClsDatabaseHeader kop;
        kop.magic = magic;
        // One fixed path, so a second call replaces the first file.
        const QString pad = testmap() + QStringLiteral("ander.kwsb");
        Bestandssysteem::vervangBestand(pad, QByteArray(reinterpret_cast<const char*>(&kop), sizeof kop) + ingangen);
        return pad;
    }

    QString werkmap, stamboom;
    ClsDatabaseHeader record, gelezen;
    Uitpakverslag verslag;
    std::map<eKwistelbestand, quint32> groottes;
};
} // namespace

TEST_F(Inpakken, StamboomKomtByteVoorByteTerugOnderZijnNieuweNaam)
{
    // Packing has to replace this attribute by read-only.
    Bestandssysteem::zetAttributen(basis() + QStringLiteral("_sp.kwr"), Bestandssysteem::archief);
    // Values in two header fields, one of them reserved, that must come back in `gelezen`.
    record.huidigePersoon = 7;
    record.gereserveerd40[5] = 9;
    const QString log = testmap() + QStringLiteral("Familie.log");
    Logboek::openLogbestand(log);
    ASSERT_TRUE(pakIn());
    EXPECT_EQ(Bestandssysteem::attributen(basis() + QStringLiteral("_sp.kwr")), Bestandssysteem::alleenLezen);
    EXPECT_FALSE(Bestandssysteem::bestaat(stamboom + QStringLiteral("_tmp")));
    const QByteArray bytes = Bestandssysteem::inhoudVanBestand(stamboom);
    // The first entry starts right behind the 1956 bytes of the header: name length in characters
    // (8), the name in 16 bytes, content length in bytes (25, the ini text of vul). The name
    // begins with file instead of Familie; unpacking puts the wanted name there.
    EXPECT_EQ(bytes.mid(1956, 4 + 16 + 4), getal(8) + utf16(QStringLiteral("file.ini")) + getal(25));

    const QString nieuw = testmap() + QStringLiteral("Profile.kwsb");
    ASSERT_TRUE(Bestandssysteem::kopieer(stamboom, nieuw, true));
    ASSERT_TRUE(pakUit(QStringLiteral("Profile"), nieuw));
    EXPECT_TRUE(verslag.gekeurd && verslag.beschadigd.empty());
    EXPECT_EQ(verslag.vingerafdruk, vingerafdruk(nieuw));
    // Closed before it is read. One line break in the log means that packing wrote one line and
    // unpacking none.
    Logboek::sluitLogbestand();
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(log).count(utf16(QStringLiteral("\r\n"))), 1);
    EXPECT_TRUE(
        Bestandssysteem::inhoudVanBestand(log).endsWith(utf16(QStringLiteral(" -> Stamboombestand bewaard.\r\n"))));
    EXPECT_EQ(gelezen.magic, 0xB7C3E800);
    EXPECT_EQ(gelezen.persoonsaantal, 12u);
    EXPECT_EQ(gelezen.programmaversie, ClsKwistelVersie::vanProgramma().alsGetal());
    EXPECT_EQ(gelezen.huidigePersoon, 7u);
    EXPECT_EQ(gelezen.gereserveerd40[5], 9);
    EXPECT_EQ(Bestandssysteem::inhoudVanMap(testmap() + QStringLiteral("uit")).size(), 49u);
    for (const Bestandsoort& soort : bestandsoorten) {
        const QString pad = deelbestand(testmap() + QStringLiteral("uit/Profile"), soort.soort);
        EXPECT_EQ(Bestandssysteem::inhoudVanBestand(pad),
                  Bestandssysteem::inhoudVanBestand(deelbestand(basis(), soort.soort)));
        EXPECT_EQ(Bestandssysteem::attributen(pad), Bestandssysteem::alleenLezen);
    }
}

// Cuts the power later and later until a run gets through without a cut. After each run the tree
// file must be the complete old or the complete new one, and a pakIn that returned true must have
// left the new one. New content with a false result is allowed.
TEST_F(Inpakken, StroomuitvalLaatDeOudeOfDeNieuweStamboom)
{
    ASSERT_TRUE(pakIn());
    const QByteArray oud = Bestandssysteem::inhoudVanBestand(stamboom);
    vul(2);
    ASSERT_TRUE(pakIn());
    // Both editions are equally long, so whole contents are compared. Packing the same parts again
    // must also give the same bytes, or the comparison with `nieuw` fails.
    const QByteArray nieuw = Bestandssysteem::inhoudVanBestand(stamboom);
    int vernieuwd = 0;
    bool uitgevallen = true;
    stilleModus = true;
    for (qint64 na = 0; uitgevallen; ++na) {
        Bestandssysteem::vervangBestand(stamboom, oud, false);
        bool gelukt = false;
        {
            // The block makes sure that `uitval` is gone before the file is read below.
            Stroomuitval uitval(na);
            uitval.verliesWatNietVastligt();
            gelukt = pakIn();
            uitgevallen = uitval.isUitgevallen();
        }
        const QByteArray nu = Bestandssysteem::inhoudVanBestand(stamboom);
        ASSERT_TRUE(nu == nieuw || (nu == oud && !gelukt)) << na;
        vernieuwd += nu == nieuw;
    }
    stilleModus = false;
    // Without this, a packing that fails in every round would pass, because old content with a
    // false result is accepted above.
    EXPECT_GT(vernieuwd, 0);
    verwachtUitgave(2);
}

TEST_F(Inpakken, VolleSchijfLaatDeOudeStamboomEnMeldtHet)
{
    ASSERT_TRUE(pakIn());
    const QByteArray oud = Bestandssysteem::inhoudVanBestand(stamboom);
    vul(2);
    // Where the space runs out: at once, within the header, right behind its 1956 bytes, in the
    // first name length (1956 to 1959), in the first name (from 1960), further on, and one byte
    // short of the whole. Both editions have the same size, so that of `oud` also holds for the
    // new file.
    for (const qint64 past : {0ll, 1000ll, 1956ll, 1958ll, 1965ll, 3000ll, qint64(oud.size()) - 1}) {
        const VolleSchijf vol(past);
        meldingscript().verwacht(QStringLiteral("Stamboombestand bewaren: [FOUT] Kan "));
        EXPECT_FALSE(pakIn());
        EXPECT_EQ(Bestandssysteem::inhoudVanBestand(stamboom), oud);
        EXPECT_FALSE(Bestandssysteem::bestaat(stamboom + QStringLiteral("_tmp")));
    }
}

TEST_F(Inpakken, WeigertWatNietVolledigIs)
{
    ASSERT_TRUE(pakIn());
    const QByteArray oud = Bestandssysteem::inhoudVanBestand(stamboom);
    // The record now claims one byte more than the part on disk has.
    ++groottes[kbPersoon];
    meldingscript().verwacht(QStringLiteral("Kan inhoud bestand niet naar tijdelijk bestand schrijven file_sp.kwr"));
    EXPECT_FALSE(pakIn());
    --groottes[kbPersoon];

    alleenLezenModus = true;
    meldingscript().verwacht(QStringLiteral("alleen-lezen-modus"));
    EXPECT_FALSE(pakIn());
    alleenLezenModus = false;

    const QString ini = basis() + QStringLiteral(".ini");
    // Packing has made the part files read-only, so the attributes are reset before deleting.
    Bestandssysteem::zetAttributen(ini, Bestandssysteem::normaal);
    Bestandssysteem::verwijder(ini);
    meldingscript().verwacht(QStringLiteral("Kan bestand niet openen ") + ini);
    EXPECT_FALSE(pakIn());
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(stamboom), oud);
}

TEST_F(Inpakken, VervangtAchterEenKoppelingEnHoudtDeRechten)
{
    ASSERT_TRUE(pakIn());
    const QString echt = testmap() + QStringLiteral("uit/echt.kwsb");
    ASSERT_TRUE(Bestandssysteem::hernoem(stamboom, echt));
    // From here on the tree file is a symbolic link to a file that its owner may only read.
    ASSERT_TRUE(QFile::link(echt, stamboom));
    ASSERT_EQ(::chmod(qPrintable(echt), 0400), 0);
    // A temporary file left by an earlier run, read-only as well, must not stand in the way.
    Bestandssysteem::vervangBestand(stamboom + QStringLiteral("_tmp"), QByteArray("left behind"));
    Bestandssysteem::zetAttributen(stamboom + QStringLiteral("_tmp"), Bestandssysteem::alleenLezen);
    vul(3);
    ASSERT_TRUE(pakIn());
    struct stat info {
    };
    ASSERT_EQ(::lstat(qPrintable(echt), &info), 0);
    // lstat does not follow links, so this is the mode of the real file. The owner gets write
    // access back (0400 becomes 0600), while group and others still get nothing.
    EXPECT_EQ(info.st_mode & 0777, 0600u);
    // Had the new file taken the place of the link, echt.kwsb would still hold edition 1.
    EXPECT_TRUE(QFileInfo(stamboom).isSymLink());
    verwachtUitgave(3);
}

TEST_F(Inpakken, VerzonnenStamboombestandKomtNietBuitenDeMap)
{
    // Builds one entry: name length in characters, name, content length in bytes, content.
    const auto ingang = [](const QString& naam, const QByteArray& inhoud) {
        return getal(quint32(naam.size())) + utf16(naam) + getal(quint32(inhoud.size())) + inhoud;
    };
    // These 33 bytes are 4 for the name length, 22 for 11 characters, 4 for the content length and
    // 3 for abc. So first(9) stops inside the name, first(26) right behind it and first(28)
    // halfway the content length.
    const QByteArray goed = ingang(QStringLiteral("file_sp.kwr"), "abc");
    const struct {
        const char* wat;
        QByteArray ingangen;
        bool gelukt;
        // Files expected in the folder afterwards, also after a failure: an entry that came before
        // the damage stays, and a content cut short still leaves its file.
        size_t bestanden;
    } gevallen[] = {
        {"nothing behind the record", {}, true, 0},
        {"one file", goed, true, 1},
        {"up a folder", ingang(QStringLiteral("..\\x.kwr"), "x"), false, 0},
        {"up a folder, other way", ingang(QStringLiteral("../x.kwr"), "x"), false, 0},
        {"a path", ingang(QStringLiteral("/tmp/x.kwr"), "x"), false, 0},
        {"a drive", ingang(QStringLiteral("C:x.kwr"), "x"), false, 0},
        {"the folder itself", ingang(QStringLiteral("."), "x"), false, 0},
        {"no name", ingang({}, "x"), false, 0},
        {"a zero in the name", ingang(QString(QChar(0)) + QStringLiteral("x"), "x"), false, 0},
        {"a name of 260", ingang(QString(260, u'x'), "x"), false, 0},
        {"a name of 4 GiB", goed + getal(0xFFFFFFFF) + "x", false, 1},
        {"cut in a name", goed + goed.first(9), false, 1},
        {"cut in a content length", goed + goed.first(28), false, 1},
        {"cut in the content", goed.chopped(1), false, 1},
        {"a content of 4 GiB", goed.first(26) + getal(0xFFFFFFFF) + "x", false, 1},
    };
    for (const auto& geval : gevallen) {
        SCOPED_TRACE(geval.wat);
        const QString uit = testmap() + QStringLiteral("uit");
        // Counted before the source file is made and compared after it is removed, so a file that
        // lands beside the folder raises the number.
        const size_t buiten = Bestandssysteem::inhoudVanMap(testmap()).size();
        const QString bron = maakStamboom(geval.ingangen);
        EXPECT_EQ(pakUit(QStringLiteral("Oma"), bron), geval.gelukt);
        const auto gemaakt = Bestandssysteem::inhoudVanMap(uit);
        EXPECT_EQ(gemaakt.size(), geval.bestanden);
        for (const auto& bestand : gemaakt) {
            const QString pad = uit + u'/' + bestand.naam;
            EXPECT_EQ(bestand.naam, u"Oma_sp.kwr");
            // Unpacked files are read-only, and the next case must start with an empty folder.
            Bestandssysteem::zetAttributen(pad, Bestandssysteem::normaal);
            Bestandssysteem::verwijder(pad);
        }
        Bestandssysteem::verwijder(bron);
        EXPECT_LE(Bestandssysteem::inhoudVanMap(testmap()).size(), buiten);
    }
    // Two loose bytes are neither an end nor a length. This ends in an exception where the cases
    // above return false, as a missing file does too.
    EXPECT_THROW(pakUit(QStringLiteral("Oma"), maakStamboom(goed + "xy")), Exception); // cut in a name length
    EXPECT_FALSE(pakUit(QStringLiteral("Oma"), testmap() + QStringLiteral("geen.kwsb")));
}

TEST_F(Inpakken, OudereStamboomHeeftNamenVanEnkeleBytes)
{
    // With this magic a name takes one byte per character, 8 here instead of 16. The prefix is
    // recognised in capitals too: FILE.ini becomes Oma.ini.
    const QByteArray oud = getal(8) + "FILE.ini" + getal(2) + "ab";
    ASSERT_TRUE(pakUit(QStringLiteral("Oma"), maakStamboom(oud, 0xB7C3E6FF)));
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(testmap() + QStringLiteral("uit/Oma.ini")), "ab");
}
