/*
 * Writes archives with ZipSchrijver, reads them back with ZipLezer and checks contents, times,
 * names and refusals. Entries are queued with voegToe and take effect at sluit; extraction goes by
 * the index of an entry. The tests work under testmap(), and a failure must leave the files
 * already there as they were.
 */
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "platform/zipArchief.h"
#include <QFile>

using namespace Qt::StringLiterals;

namespace
{
// Classic zip timestamps count in steps of two seconds, so an even second survives the round trip.
const QDateTime tijd(QDate(2020, 2, 3), QTime(4, 5, 6));

QString archiefMet(const QStringList& namen)
{
    const QString pad = testmap() + u"a.kwx"_s;
    ZipSchrijver zip(pad);
    for (const QString& naam : namen)
        zip.voegToe(naam, naam.endsWith(u'/') ? QByteArray() : naam.toUtf8(), tijd);
    zip.sluit();
    return pad;
}
} // namespace

TEST(Zip, WhatGoesInComesOut)
{
    const QString bron = testmap() + u"groot.kwsb"_s;
    Bestandssysteem::vervangBestand(bron, QByteArray(300000, 'k'));
    Bestandssysteem::zetGewijzigdOp(bron, tijd);
    const QString pad = testmap() + u"b.kwx"_s;
    double voortgang = 0;
    {
        ZipSchrijver zip(pad);
        zip.voegToe(u"groot.kwsb"_s, bron);
        zip.voegToe(u"foto's\\één €.jpg"_s, QByteArray("foto"), tijd);
        zip.sluit([&](double deel) { voortgang = deel; });
    }
    EXPECT_EQ(voortgang, 1.0);
    EXPECT_LT(Bestandssysteem::grootte(pad), 10000);

    const ZipLezer zip(pad);
    ASSERT_EQ(zip.ingangen().size(), 2u);
    EXPECT_EQ(zip.ingangen()[0].grootte, 300000);
    EXPECT_EQ(zip.ingangen()[0].tijd, tijd);
    EXPECT_EQ(zip.ingangen()[1].naam, u"foto's\\één €.jpg"_s);
    EXPECT_EQ(zip.zoek(u"FOTO'S/één €.JPG"_s), 1);
    EXPECT_EQ(zip.lees(1, 4), "foto");
    // The second argument caps the size: 4 admits "foto", while 1000 is too little for the 300000
    // bytes of entry 0.
    EXPECT_THROW(zip.lees(0, 1000), EBestandsfout);
    const QString map = testmap() + u"uit"_s;
    zip.pakUit(0, map, true);
    zip.pakUit(1, map, true);
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(map + u"/groot.kwsb"_s), Bestandssysteem::inhoudVanBestand(bron));
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(map + u"/foto's/één €.jpg"_s), "foto");
    EXPECT_EQ(Bestandssysteem::gewijzigdOp(map + u"/groot.kwsb"_s), tijd);
    // With false, the folder part of the stored name is dropped.
    zip.pakUit(1, map, false);
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(map + u"/één €.jpg"_s), "foto");
}

TEST(Zip, NothingLeavesTheFolder)
{
    // The last two names look plain but run through the links made below; "a/../x/" is refused
    // even though it would end inside the folder.
    const QStringList slecht = {u"../x"_s,    u"..\\x"_s, u"/x"_s, u"\\x"_s,        u"a/../../x"_s, u"C:\\x"_s,
                                u"a/../x/"_s, u".."_s,    u"./"_s, u"weg/geheim"_s, u"los"_s};
    const QStringList goed = {u"./a/x"_s, u"map/"_s, u"a//y"_s, u"..x/z..."_s, u"12:30.jpg"_s};
    const QString map = testmap() + u"doel/uit"_s, buiten = testmap() + u"doel/buiten"_s;
    Bestandssysteem::maakMappen(map);
    Bestandssysteem::maakMappen(buiten);
    QFile::link(buiten, map + u"/weg"_s);
    // The target does not exist, so a write through this link would create a file outside the
    // folder.
    QFile::link(buiten + u"/nieuw"_s, map + u"/los"_s);
    const ZipLezer zip(archiefMet(slecht + goed));
    // The bad names were added first, so an index below slecht.size() belongs to a bad one.
    for (int i = 0; i < int(zip.ingangen().size()); ++i)
        if (i < slecht.size())
            EXPECT_THROW(zip.pakUit(i, map, true), EBestandsfout) << slecht[i].toStdString();
        else
            EXPECT_NO_THROW(zip.pakUit(i, map, true)) << zip.ingangen()[size_t(i)].naam.toStdString();
    EXPECT_TRUE(Bestandssysteem::inhoudVanMap(buiten).empty());
    EXPECT_EQ(Bestandssysteem::inhoudVanMap(testmap() + u"doel"_s).size(), 2u);
    EXPECT_TRUE(Bestandssysteem::bestaat(map + u"/a/x"_s) && Bestandssysteem::bestaat(map + u"/a/y"_s));
    EXPECT_TRUE(Bestandssysteem::mapBestaat(map + u"/map"_s));
    EXPECT_NO_THROW(zip.pakUit(int(slecht.size()) + 1, map, false)); // a folder has no place among bare files
}

TEST(Zip, FailureLeavesTheOldArchiveAndTheOldFile)
{
    const QString pad = archiefMet({u"x"_s});
    const QByteArray oud = Bestandssysteem::inhoudVanBestand(pad);
    {
        ZipSchrijver zip(pad);
        zip.voegToe(u"y"_s, QByteArray(1000, 'y'), tijd);
        EXPECT_THROW(zip.sluit([](double) { throw Exception(u"afgebroken"_s); }), Exception);
        ZipSchrijver zonderBron(pad);
        zonderBron.voegToe(u"y"_s, testmap() + u"bestaat niet"_s);
        EXPECT_THROW(zonderBron.sluit(), EBestandsfout);
        // This writer is not closed, so its destructor must leave the archive alone.
        ZipSchrijver vergeten(pad);
        vergeten.voegToe(u"z"_s, QByteArray("z"), tijd);
    }
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(pad), oud);
    for (const auto& ingang : Bestandssysteem::inhoudVanMap(testmap()))
        EXPECT_FALSE(ingang.naam.contains(u"~"_s)) << ingang.naam.toStdString();

    QByteArray stuk = oud;
    // A local zip header has 30 fixed bytes; searching from there finds the name, not a stray x
    // before it.
    stuk[stuk.indexOf("x", 30) + 1] = stuk[stuk.indexOf("x", 30) + 1] ^ 0x55; // the packed byte behind the name
    Bestandssysteem::vervangBestand(pad, stuk);
    const QString map = testmap() + u"uit"_s;
    Bestandssysteem::maakMappen(map);
    Bestandssysteem::vervangBestand(map + u"/x"_s, "oud");
    // Extraction has to fail before the old x is replaced.
    EXPECT_THROW(ZipLezer(pad).pakUit(0, map, true), EBestandsfout);
    EXPECT_EQ(Bestandssysteem::inhoudVanBestand(map + u"/x"_s), "oud");
    Bestandssysteem::vervangBestand(pad, "geen archief");
    // The braces matter: as a statement, ZipLezer(pad) would declare a variable called pad.
    EXPECT_THROW(ZipLezer{pad}, EBestandsfout);
}
