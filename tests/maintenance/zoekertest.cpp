/*
 * Checks how a search through folders describes the trees, backups and program files that it
 * finds, and what goes along when such a find is deleted. The search runs in a thread that hands
 * over one GevondenBestand for each find; its verwijder() asks the questions and removes the file.
 * The tests build their own small disk below map, with files of hardly more than a header.
 * Deletion looks at the other trees around, including the open one, before a shared file may go.
 */
#include "database/nsEigenschappen.h"
#include "hulp/proefbestanden.h"
#include "hulp/testboom.h"
#include "maintenance/clsThreadStamboomzoeker.h"
#include "platform/bestandssysteem.h"
#include "platform/stroom.h"
#include "platform/zipArchief.h"
#include "services/nsBestand.h"
#include "storage/clsDatabaseHeader.h"
#include <QFile>
#include <sys/stat.h>

using namespace Qt::StringLiterals;

namespace
{
struct Zoeker : testing::Test {
    void schrijf(const QString& naam, const QByteArray& inhoud = "x") const
    {
        Bestandssysteem::maakMappen(NsBestand::mapUitPad(map + naam));
        Bestandssysteem::vervangBestand(map + naam, inhoud);
    }
    // Nothing but a header, which is enough for the description. The version is read in pairs of
    // digits from the right: 10010000 is shown as 10.1 and 8020300 as 8.2 RC 3.
    static QByteArray stamboom(std::uint32_t versie, std::uint32_t personen = 0)
    {
        ClsDatabaseHeader header;
        header.magic = ClsDatabaseHeader::magicHuidig;
        header.programmaversie = versie;
        header.persoonsaantal = personen;
        return {reinterpret_cast<const char*>(&header), sizeof header};
    }
    void archief(const QString& naam, const QString& ingang) const
    {
        ZipSchrijver zip(map + naam);
        zip.voegToe(ingang, stamboom(8000000, 7), testwereld().tijd);
        zip.sluit();
    }
    bool bestaat(const QString& naam) const { return QFile::exists(map + naam); }
    // Scripts an answer for each question in the order given, then deletes a row filled in by
    // hand, as if the search had found it.
    bool verwijder(const QString& naam, const QStringList& vragen) const
    {
        for (const QString& vraag : vragen)
            meldingscript().verwacht(vraag, 6);
        return GevondenBestand{
            map + naam, GevondenBestand::stamboom, NsBestand::bestandsnaamUitPad(naam), u"3.0"_s, {}, {}, {}}
            .verwijder();
    }

    const QString map = testmap() + u"schijf/"_s;
};
} // namespace

TEST_F(Zoeker, BeschrijftWatVanHetProgrammaIs)
{
    schrijf(u"a bezet.kwsb"_s, stamboom(8000000));
    // Keeps the file open for itself alone until the end of the test. The search can't read it
    // then and leaves it out.
    const Bestandsstroom bezet(map + u"a bezet.kwsb"_s, Bestandsstroom::alleen);
    schrijf(u"boom.KWSB"_s, stamboom(10010000, 12));
    schrijf(u"diep/test.kwsb"_s, stamboom(8020300, 1));
    schrijf(u"diep/oud.kwb"_s, stamboom(3040000));
    // The number of people in oud.kwb comes from this file beside it: 3. For zonder.kwb there is
    // none, and it is listed as Fout with a dash.
    schrijf(u"diep/genealogie/oud_sp.kwr"_s, QByteArray(50, 0).replace(8, 1, "\x0A"));
    schrijf(u"diep/zonder.kwb"_s, stamboom(3040000));
    // A single x as content. As a .kwsb without a header it is left out, but a .kwx that can't be
    // read is still listed, with dashes.
    for (const QString& naam : {u"geen.kwsb"_s, u"stuk.kwx"_s, u"kwistel.exe"_s, u"kwistel3006.exe"_s,
                                u"Kwistel.iniprogram"_s, u"kwistel.txt"_s, u"kwistel9.exe"_s, u"kwistel.chm"_s})
        schrijf(naam);
    schrijf(u".verborgen/x.kwsb"_s, stamboom(8000000));
    schrijf(u"andere schijf/x.kwsb"_s, stamboom(8000000));
    // A link back to the folder itself: followed, it would give the same files again and again.
    QFile::link(map, map + u"kring"_s);
    ::mkfifo(qPrintable(map + u"pijp.kwsb"_s), 0600);
    archief(u"goed.kwx"_s, u"in\\Familie.kwsb"_s);
    // A readable archive without a tree isn't a backup and stays out of the list.
    archief(u"leeg.kwx"_s, u"foto.jpg"_s);
    // The entry points outside the folder in which it would be unpacked, so the archive is listed
    // like an unreadable one, under its own name.
    archief(u"vijandig.kwx"_s, u"..\\x.kwsb"_s);

    const QTemporaryDir klad;
    ClsThreadStamboomzoeker thread({true, true, true, {map}, {map + u"andere schijf"_s}, klad.path()});
    QString gevonden;
    thread.opGevonden = [&](const GevondenBestand& rij) {
        gevonden +=
            QStringList{rij.pad.mid(map.size()), rij.naam, rij.tekst(1), rij.versie, rij.personen}.join(u'|') + u'\n';
    };
    thread.wacht();
    // The finds come in the order of their character codes, capitals first, so Kwistel.iniprogram
    // stands before boom.KWSB.
    EXPECT_EQ(gevonden, u"Kwistel.iniprogram|Kwistel.iniprogram|Configuratie||-\n"
                        "boom.KWSB|boom.KWSB|Stamboom|10.1|12\n"
                        "diep/oud.kwb|oud.kwb|Stamboom|3.4|3\n"
                        "diep/test.kwsb|test.kwsb|TEST-Stamboom|8.2 RC 3|1\n"
                        "diep/zonder.kwb|zonder.kwb|Fout|3.4|-\n"
                        "goed.kwx|Familie.kwsb|Veiligh.Kopie|8.0|7\n"
                        "kwistel.chm|kwistel.chm|Helpbestand||-\n"
                        "kwistel.exe|kwistel.exe|Programma|-|-\n"
                        "kwistel3006.exe|kwistel3006.exe|Installatie|3.0.0.6|-\n"
                        "stuk.kwx|stuk|Veiligh.Kopie|-|-\n"
                        "vijandig.kwx|vijandig|Veiligh.Kopie|-|-\n"_s);
    // What was unpacked to read the backups has been cleared away again.
    EXPECT_TRUE(Bestandssysteem::inhoudVanMap(klad.path()).empty());
}

TEST_F(Zoeker, VerwijderenSpaartWatAndereBomenGebruiken)
{
    for (const QString& naam : {u"a.kwb"_s, u"a.kwsb"_s, u"a.log"_s, u"b.kwsb"_s, u"Materiaal/x.jpg"_s,
                                u"archief/y.jpg"_s, u"Genealogie/a.sp"_s, u"Genealogie/b.sp"_s})
        schrijf(naam, naam == u"a.log" ? "\xFF\xFE" : "x");
    const QStringList vragen = {u"Stamboom verwijderen?"_s, u"voorgoed verloren"_s};
    EXPECT_TRUE(verwijder(u"a.kwb"_s, vragen));
    // The log goes by the name without extension, so a.kwsb still has a use for it. It disappears
    // with the last of the two.
    EXPECT_TRUE(bestaat(u"a.kwsb"_s) && bestaat(u"a.log"_s));
    EXPECT_TRUE(verwijder(u"a.kwsb"_s, vragen));
    EXPECT_FALSE(bestaat(u"a.log"_s) || bestaat(u"Genealogie/a.sp"_s));
    EXPECT_TRUE(bestaat(u"Materiaal/x.jpg"_s) && bestaat(u"archief/y.jpg"_s) && bestaat(u"Genealogie/b.sp"_s));
    {
        // The deletion fails once and says so. The tree is still there for the attempt after it.
        const Stroomuitval weigert(0);
        EXPECT_FALSE(verwijder(u"b.kwsb"_s, vragen + QStringList{u"Kan bestand niet verwijderen"_s}));
    }
    EXPECT_TRUE(verwijder(u"b.kwsb"_s, vragen));
    EXPECT_TRUE(bestaat(u"Materiaal/x.jpg"_s) && bestaat(u"archief/y.jpg"_s));

    // An old copy of the open tree takes only the picture that nobody else has.
    Testboom open;
    // Puts a picture on the disk and names it in the open tree, without saving that tree yet.
    const auto noem = [&](const QString& naam) {
        schrijf(u"Materiaal/"_s + naam);
        open->materiaalteksten.nieuweTekst(naam, true);
    };
    NsEigenschappen::waarden.Files = map + u"Materiaal/"_s;
    noem(u"gedeeld.jpg"_s);
    ASSERT_TRUE(open->bewaar());
    schrijf(u"oud.kwsb"_s, leesProefbytes(open.pad));
    // Both trees name gedeeld.jpg, so no question about pictures is scripted, and none may be
    // removed.
    ASSERT_TRUE(verwijder(u"oud.kwsb"_s, vragen));
    noem(u"alleen.jpg"_s);
    ASSERT_TRUE(open->bewaar());
    schrijf(u"oud.kwsb"_s, leesProefbytes(open.pad));
    // From here on only the old copy still names alleen.jpg, which makes the one picture in the
    // extra question. x.jpg is named by neither tree and stays as well.
    open->materiaalteksten.verwijderTekst(open->materiaalteksten.zoekTekst(u"alleen.jpg"_s), true);
    EXPECT_TRUE(verwijder(u"oud.kwsb"_s, vragen + QStringList{u"alleen deze stamboom gebruikt: 1"_s}));
    EXPECT_TRUE(bestaat(u"Materiaal/gedeeld.jpg"_s) && bestaat(u"Materiaal/x.jpg"_s));
    EXPECT_FALSE(bestaat(u"Materiaal/alleen.jpg"_s));
    // The open tree still has the path of the computer that it came from.
    noem(u"verhuisd.jpg"_s);
    ASSERT_TRUE(open->bewaar());
    schrijf(u"oud.kwsb"_s, leesProefbytes(open.pad));
    // The copy and the open tree now give different folders for the same picture. Compared by full
    // path it would seem to belong to the copy alone, and it would be lost.
    NsEigenschappen::waarden.Files = u"/vorige computer/Materiaal/"_s;
    ASSERT_TRUE(open->bewaar());
    EXPECT_TRUE(verwijder(u"oud.kwsb"_s, vragen));
    EXPECT_TRUE(bestaat(u"Materiaal/verhuisd.jpg"_s));
    meldingscript().verwacht(u"Deze stamboom is in gebruik"_s);
    EXPECT_FALSE((GevondenBestand{open.pad, GevondenBestand::stamboom, {}, {}, {}, {}, {}}.verwijder()));
}
