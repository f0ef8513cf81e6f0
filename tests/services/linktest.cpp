/*
 * Tests how ResolveShortCut() finds the target of two kinds of link file: a text file with a path
 * on its first line, and a binary Windows shortcut that snelkoppeling() builds byte by byte. The
 * targets are real files in the test folder, because the answer depends on what exists there.
 */
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "services/nsLink.h"
#include <QDir>
#include <QtEndian>

namespace
{
// Makes no folders, so a test that writes into a subfolder has to create it first.
QString maak(const QString& naam, const QByteArray& inhoud)
{
    const QString pad = testmap() + naam;
    Bestandssysteem::vervangBestand(pad, inhoud, false);
    return pad;
}

// What Windows writes, as far as it is read: a header, an item list, the place on a disk, a name and a relative path.
QByteArray snelkoppeling(const QByteArray& opSchijf, const QString& relatief)
{
    QByteArray uit(0x4C, '\0');
    uit[0] = 0x4C;
    // The flags announce the parts that follow: item list, place on disk, name and relative path,
    // with the texts in UTF-16.
    uit[0x14] = char(1 | 2 | 4 | 8 | 0x80);
    // The type of the argument decides how many bytes are added, which is why the callers spell
    // out quint16 and quint32.
    const auto getal = [&uit](auto waarde) {
        waarde = qToLittleEndian(waarde);
        uit.append(reinterpret_cast<const char*>(&waarde), sizeof waarde);
    };
    // The length of the item list comes before its three bytes.
    getal(quint16(3));
    uit += "xyz";
    const quint32 kop = 0x1C;
    // Seven numbers of four bytes make up the 0x1C bytes of kop. The first is the size of the
    // whole part, including the path and two zero bytes; the last points at the second zero, an
    // empty text.
    for (const quint32 g :
         {kop + quint32(opSchijf.size()) + 2, kop, 1u, 0u, kop, 0u, kop + quint32(opSchijf.size()) + 1})
        getal(g);
    uit += opSchijf + '\0' + '\0';
    for (const QString& text : {QStringLiteral("een naam"), relatief}) {
        // Each text is preceded by its number of characters, not bytes, and has no zero at the
        // end.
        getal(quint16(text.size()));
        for (const QChar c : text)
            getal(c.unicode());
    }
    return uit;
}
} // namespace

TEST(Link, EigenLinkbestand)
{
    QDir(testmap()).mkpath(QStringLiteral("Sjablonen/Info"));
    const QString doel = maak("Sjablonen/Info/Uitleg é.html", "x");
    // Paths count from the folder of the link file, also with a backslash or a drive in front, and
    // just the first line is read. The byte E9 is é in the Windows character set. An empty first
    // line gives the folder itself.
    struct {
        const char* inhoud;
        QString uit;
    } gevallen[] = {
        {"Info\\Uitleg \xE9.html\r\nrest", doel},
        {"\\info\\UITLEG \xE9.html", doel}, // Windows did not mind the letter case
        {"..\\Sjablonen\\Info\\.\\Uitleg \xE9.html\n", doel},
        {"..\\weg.html", testmap() + QStringLiteral("weg.html")},
        {"\nx", testmap() + QStringLiteral("Sjablonen/")},
        {"C:\\map\\x.html", testmap() + QStringLiteral("Sjablonen/C:/map/x.html")},
    };
    for (const auto& geval : gevallen)
        EXPECT_EQ(NsBestand::ResolveShortCut(maak("Sjablonen/Informatie.KLNK", geval.inhoud)).toStdString(),
                  geval.uit.toStdString());
    // A file that is no link, or a link file without content, is its own answer; a missing link
    // file gives an empty text.
    EXPECT_EQ(NsBestand::ResolveShortCut(doel), doel);
    const QString leeg = maak("leeg.klnk", "");
    EXPECT_EQ(NsBestand::ResolveShortCut(leeg), leeg);
    EXPECT_EQ(NsBestand::ResolveShortCut(testmap() + "weg.klnk"), QString());
}

TEST(Link, SnelkoppelingVanWindows)
{
    const QString doel = maak("rapport.ksj", "x");
    const QByteArray inhoud = snelkoppeling("C:\\Rapporten\\rapport.ksj", QStringLiteral(".\\Rapport.ksj"));
    // The relative path leads to an existing file, in another letter case, and goes before the
    // path on C:. Below, weg.ksj doesn't exist, so the path on the disk comes out.
    EXPECT_EQ(NsBestand::ResolveShortCut(maak("a.lnk", inhoud)), doel);
    EXPECT_EQ(NsBestand::ResolveShortCut(maak("a.lnk", snelkoppeling("C:\\x.ksj", QStringLiteral("weg.ksj")))),
              u"C:\\x.ksj");
    // Whatever is cut off or made up ends in an answer.
    for (qsizetype n = 1; n < inhoud.size(); ++n)
        NsBestand::ResolveShortCut(maak("a.lnk", inhoud.left(n)));
    // Starts behind the header, so that the damage hits the lengths and offsets. There is no
    // expected answer: it is enough that each call returns.
    for (qsizetype n = 0x4C; n < inhoud.size(); ++n)
        NsBestand::ResolveShortCut(maak("a.lnk", QByteArray(inhoud).replace(n, 4, "\xFF\xFF\xFF\xFF")));
    EXPECT_EQ(NsBestand::ResolveShortCut(maak("a.lnk", "geen snelkoppeling")), QString());
}
