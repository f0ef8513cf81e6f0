/*
 * Runs the path, name, content, copy and file-in-use functions of NsBestand against tables of
 * cases and against real files below testmap(). Two helpers carry the disk tests: maak() puts a
 * file there and hands back its full path, and inhoud() turns a folder tree into one text that can
 * be compared at once. The last test collects log lines through a callback and changes global
 * logging state, which it puts back before it ends.
 */
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/logboek.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include <QDir>
#include <QFile>
#include <utime.h>

using namespace NsBestand;

namespace
{
// Overwrites a file that is already there, so a test can reuse one name for several contents. The
// folders come first, because naam may hold subfolders that don't exist yet, as in
// "bron/sub/.verborgen".
QString maak(const QString& naam, const QByteArray& inhoud = "x")
{
    // Nothing is put between the two parts, so the separator has to come from testmap().
    const QString pad = testmap() + naam;
    Bestandssysteem::maakMappen(mapUitPad(pad));
    Bestandssysteem::vervangBestand(pad, inhoud, false);
    return pad;
}

// All files and folders below a folder, in one text.
std::string inhoud(const QString& map, const QString& voor = {})
{
    QString uit;
    // Nothing is sorted here: the expected texts rely on the order in which inhoudVanMap() gives
    // its entries.
    for (const auto& ingang : Bestandssysteem::inhoudVanMap(map)) {
        // Each entry ends in a space, the last one too, so the expected texts also end in one.
        uit += voor + ingang.naam + (ingang.isMap ? "/ " : " ");
        // The prefix grows with the depth, which makes nested names relative to the top folder:
        // "sub/" is followed by "sub/.verborgen".
        if (ingang.isMap)
            uit += QString::fromStdString(inhoud(map + u'/' + ingang.naam, voor + ingang.naam + u'/'));
    }
    return uit.toStdString();
}
} // namespace

// Both kinds of separator count, whatever the platform. Note that zonderExtensie and
// extensieUitPad don't complement each other: for C:\map.oud\naam the first cuts at the dot in the
// folder name and gives C:\map, while the second finds no extension. Roots such as "/" and "C:\"
// keep their separator in zonderScheider, and metScheider adds the kind that the path already
// uses, or a slash if it has none.
TEST(Bestand, PadenOntleden)
{
    using Functie = QString (*)(const QString&);
    struct {
        Functie functie;
        const char *pad, *uit;
    } gevallen[] = {
        {bovenliggendeMap, "C:\\a\\b\\", "C:\\a\\"},
        {bovenliggendeMap, "C:\\a\\b", "C:\\a\\"},
        {bovenliggendeMap, "C:\\", ""},
        {bovenliggendeMap, "naam", ""},
        {bovenliggendeMap, "/home/jan/", "/home/"},
        {zonderExtensie, ".abc", ""},
        {zonderExtensie, "naam.", "naam."},
        {zonderExtensie, "naam", "naam"},
        {zonderExtensie, "C:\\map.oud\\naam", "C:\\map"},
        {zonderExtensie, "Familie.oud.kwsb", "Familie.oud"},
        {extensieUitPad, "C:\\map.oud\\naam", ""},
        {extensieUitPad, "/a/Naam.KWSB", ".KWSB"},
        {bestandsnaamUitPad, "C:\\a/b\\c.jpg", "c.jpg"},
        {bestandsnaamUitPad, "/foto's/12:30.jpg", "12:30.jpg"},
        {bestandsnaamUitPad, "C:", ""},
        {bestandsnaamUitPad, "B: oma.jpg", "B: oma.jpg"},
        {mapUitPad, "C:\\a/b\\c.jpg", "C:\\a/b\\"},
        {mapUitPad, "/x.kwsb", "/"},
        {mapUitPad, "x.kwsb", ""},
        {naarBackslash, "a/b\\c", "a\\b\\c"},
        {metScheider, "C:\\a", "C:\\a\\"},
        {metScheider, "/a/b/", "/a/b/"},
        {metScheider, "a", "a/"},
        {zonderScheider, "/a/", "/a"},
        {zonderScheider, "/", "/"},
        {zonderScheider, "C:\\", "C:\\"},
        {volledigPad, "C:\\werk\\a", "C:\\werk\\a"},
        {volledigPad, "\\\\server\\map\\a", "\\\\server\\map\\a"},
        {volledigPad, "/home/a", "/home/a"},
    };
    for (const auto& geval : gevallen)
        EXPECT_EQ(geval.functie(geval.pad).toStdString(), geval.uit) << geval.pad;
    // Stands outside the table because the answer depends on the folder in which the test runs.
    EXPECT_EQ(volledigPad(QStringLiteral("a.kwsb")), QDir::currentPath() + "/a.kwsb");
}

TEST(Bestand, NamenKeuren)
{
    // These lie just beside refused names: lpt10 is no device name although LPT1 is, and
    // con.tar.gz passes where con.txt doesn't.
    for (const char* goed : {"C:\\map\\naam.kwsb", "/home/jan/naam.kwsb", "naam.kwsb", "lpt10.kwsb", "con.tar.gz",
                             "é.kwsb", "\\\\server\\map\\naam.kwsb"})
        EXPECT_TRUE(isGeldigeBestandsnaam(goed)) << goed;
    // A name needs something before its extension, may not end in a dot or space, and may not be a
    // device name in either letter case. A folder without a root, as in a/b.kwsb, is refused too.
    for (const char* fout : {"", " ", "C:\\", "/", "naam.", "naam ", "map\\", "wat?.kwsb", "a/b.kwsb", "ab:c.kwsb",
                             "a\tb", "C:\\map\\.kwsb", "/home/jan/.kwsb", "LPT1.kwsb", "con.txt", "nul"})
        EXPECT_FALSE(isGeldigeBestandsnaam(fout)) << fout;
    // Builds a path of lengte characters whose last naam characters are the file name, extension
    // included. For (200, 39) the folder part is "/" filled up with m to 161 characters, of which
    // the last, at index 160, becomes the second slash; then come 34 times n and ".kwsb".
    const auto pad = [](int lengte, int naam) {
        return QStringLiteral("/").leftJustified(lengte - naam, u'm').replace(lengte - naam - 1, 1, "/") +
               QStringLiteral(".kwsb").rightJustified(naam, u'n');
    };
    // Both paths are 200 characters long, so the different answers come from the division between
    // folder and name: 39 characters still fit, 40 don't.
    EXPECT_TRUE(padLengteGeldig(pad(200, 39)));
    EXPECT_FALSE(padLengteGeldig(pad(200, 40)));
}

TEST(Bestand, InhoudHerkennen)
{
    EXPECT_TRUE(isAfbeelding(QStringLiteral("a/b.JPEG")));
    // A dot in a folder name doesn't make an extension.
    EXPECT_FALSE(isAfbeelding(QStringLiteral("a.jpg/b")));
    // The bytes 21 FF 0B open an application block in a GIF, with 11 as the length of the name
    // that follows. The name may be in either letter case, but an extra 21 just before the block
    // hides it, and when another application block comes first the later one no longer counts.
    // Texts that stop halfway must give false without reading past the end.
    struct {
        const char* inhoud;
        bool beweegt;
    } gevallen[] = {{"GIF89a\x21\xFF\x0BNETSCAPE2.0...", true},
                    {"..\x21\xFF\x0Bnetscape2.0", true},
                    {"\x21\x21\xFF\x0BNETSCAPE2.0", false},
                    {"\x21\xFF\x0BXMP DataXMP\x21\xFF\x0BNETSCAPE2.0", false},
                    {"\x21\xFF\x0BNETSCAPE2.", false},
                    {"\x21\xFF", false},
                    {"", false}};
    for (const auto& geval : gevallen)
        EXPECT_EQ(isGeanimeerdeGif(maak(QStringLiteral("a.gif"), geval.inhoud)), geval.beweegt) << geval.inhoud;
    // A missing file is simply not animated, whereas isZipBestand() throws for one below.
    EXPECT_FALSE(isGeanimeerdeGif(testmap() + "weg.gif"));
    EXPECT_TRUE(isZipBestand(maak(QStringLiteral("a.zip"), "PK\3\4rest")));
    EXPECT_FALSE(isZipBestand(maak(QStringLiteral("a.zip"), "PK\3")));
    EXPECT_THROW(isZipBestand(testmap() + "weg.zip"), EBestandsfout);
}

TEST(Bestand, MapKopieren)
{
    maak(QStringLiteral("bron/a.txt"), "nieuw");
    maak(QStringLiteral("bron/sub/.verborgen"));
    // The target starts out read-only with three bytes of old content, so the size of 5 further on
    // proves that the copy replaced it in spite of the attribute.
    zetBestandsattribuut(maak(QStringLiteral("doel/a.txt"), "oud"), Bestandssysteem::alleenLezen);
    const QString bron = testmap() + "bron", doel = testmap() + "doel";
    EXPECT_TRUE(kopieerMap(bron, doel));
    EXPECT_EQ(inhoud(doel), "a.txt sub/ sub/.verborgen ");
    EXPECT_EQ(bestandsgrootte(doel + "/a.txt"), 5);
    // Whoever moves a folder deletes the source after the copy.
    EXPECT_FALSE(kopieerMap(bron, bron + "/sub/kopie"));
    EXPECT_FALSE(kopieerMap(bron, bron));
    // The refused copies may leave nothing behind either: a half-made sub/kopie would show up in
    // this list.
    EXPECT_EQ(inhoud(bron), "a.txt sub/ sub/.verborgen ");
}

TEST(Bestand, InGebruik)
{
    const QString map = testmap() + "map", pad = maak(QStringLiteral("map/sub/a.txt"));
    EXPECT_FALSE(bestandInGebruikInMap(map));
    {
        // The open stream is what makes the file count as in use; the end of the block closes it,
        // and the checks after that rely on this.
        const Bestandsstroom lezer(pad, Bestandsstroom::lezen);
        EXPECT_TRUE(bestandInGebruikInMap(map));
        EXPECT_EQ(foutmeldingBestandOpenen(pad, {}, {}),
                  QStringLiteral("Het bestand ") + pad + " wordt door een ander proces gebruikt.");
        // A given name moves the path into brackets, and a given folder adds the advice about
        // backup processes. With both empty, as above, just the first sentence is left.
        EXPECT_EQ(foutmeldingBestandOpenen(pad, QStringLiteral("Persoon"), map),
                  QStringLiteral("Het bestand Persoon (") + pad + ") wordt door een ander proces gebruikt.\r\n\r\n" +
                      "Schakel automatische backup- en synchronisatieprocessen uit voor de map " + map);
        // An error code that is passed in goes before the finding that the file is in use, which
        // at this point is still true.
        EXPECT_TRUE(foutmeldingBestandOpenen(pad, {}, map, EIO).endsWith(u"geopend worden (de schijf geeft een fout)"));
    }
    EXPECT_FALSE(bestandInGebruik(pad));
    // The file can be opened again by now, so no cause is found and the general text comes out.
    EXPECT_TRUE(foutmeldingBestandOpenen(pad, {}, map).endsWith(u" kan om een onbekende reden niet geopend worden."));
    EXPECT_TRUE(foutmeldingBestandOpenen(pad + "x", {}, map).endsWith(u" bestaat niet."));
    // A size of 0 therefore doesn't tell an empty file from a missing one.
    EXPECT_EQ(bestandsgrootte(pad + "x"), 0);
    EXPECT_EQ(vrijeSchijfruimte(QString()), -1);
    EXPECT_TRUE(zetBestandsattribuut(pad + "x", Bestandssysteem::alleenLezen));
}

TEST(Bestand, LogboekVerteltWatErVerdwijnt)
{
    QStringList regels;
    uitgebreidLoggen = true;
    // The callback holds a reference to regels, so it has to be taken away before this function
    // returns.
    Logboek::zetVenster([&](const QString& regel) { regels << regel; });
    const QString pad = maak(QStringLiteral("a.txt"));
    zetBestandsattribuut(pad + "x", Bestandssysteem::alleenLezen); // not there: nothing to tell
    {
        // Makes the first attempt on the existing file fail, which gives the line with code 5. The
        // block ends before the next attempt, which has to succeed.
        const Stroomuitval uitval(0);
        zetBestandsattribuut(pad, Bestandssysteem::alleenLezen);
    }
    zetBestandsattribuut(pad, Bestandssysteem::alleenLezen | Bestandssysteem::archief);
    // Refused because the file is still read-only; after the attribute is lifted the same call
    // succeeds.
    verwijderBestand(pad);
    zetBestandsattribuut(pad, Bestandssysteem::normaal);
    verwijderBestand(pad);
    uitgebreidLoggen = false;
    Logboek::zetVenster({});
    // The test folder is cut out of the lines so that the expected text is the same wherever the
    // test runs. Each attribute name brings its own trailing space, hence the double space before
    // "is niet gelukt".
    EXPECT_EQ(regels.join(u'\n').replace(testmap(), QString()).toStdString(),
              "FOUT: Zet attribuut a.txt op alleen-lezen  is niet gelukt (5)\n"
              "Zet attribuut a.txt op alleen-lezen archief \n"
              "FOUT: Verwijderen bestand a.txt is niet gelukt (geen toegang)\n"
              "Zet attribuut a.txt op lezen-schrijven \n"
              "Verwijder bestand a.txt");
}
