/*
 * Pins down how settings are read from and written to an ini file, byte for byte where layout
 * matters. The fixture puts raw bytes on disk, TIniFile reads or changes them, and inhoud()
 * fetches the bytes again for comparison. Changes are held by the object until UpdateFile() or
 * until a temporary has gone, so the tests look at the disk only after one of these. The last test
 * does the same round trip for a value kept through TRegistry.
 */
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "platform/stroom.h"
#include "platform/tIniFile.h"
#include "platform/tRegistry.h"
#include "platform/uitzondering.h"

using namespace Qt::StringLiterals;

namespace
{
class Ini : public ::testing::Test
{
protected:
    const QString pad = testmap() + u"proef.ini"_s;
    void schrijf(const QByteArray& bytes) { Bestandssysteem::vervangBestand(pad, bytes); }
    QByteArray inhoud() const
    {
        Geheugenstroom uit;
        uit.laadUitBestand(pad);
        return uit.bytes();
    }
};
} // namespace

TEST_F(Ini, ValuesReadAsTheyWereAlwaysWritten)
{
    // Section and key names ignore case, and spaces around a value are dropped unless quotes hold
    // them. "0x1F" gives 31 and "$ff" gives 255, but "0x" without digits, a word, an empty value
    // and a commented key all give the default 99. Of two sections with one name only the first
    // counts, so B in the second [Dubbel] does not exist.
    schrijf("[GEDCOM import]\r\nGetal= -12 \r\nHex=0x1F\r\nDollar=$ff\r\nKort=0x\r\nWoord=abc\r\nLeeg=\r\n"
            "Waar=2\r\nTekst=  a b  \r\nCitaat=\" a "
            "\"\r\nIs=a=b\r\n;Uit=1\r\n[Dubbel]\r\nA=1\r\n[Dubbel]\r\nA=2\r\nB=3\r\n");
    const TIniFile ini(pad);
    const auto getal = [&](const QString& sleutel) { return ini.ReadInteger(u"gedcom IMPORT"_s, sleutel, 99); };
    EXPECT_EQ(getal(u"getal"_s), -12);
    EXPECT_EQ(getal(u"Hex"_s), 31);
    EXPECT_EQ(getal(u"Dollar"_s), 255);
    for (const QString& sleutel : {u"Kort"_s, u"Woord"_s, u"Leeg"_s, u"Weg"_s, u"Uit"_s})
        EXPECT_EQ(getal(sleutel), 99) << sleutel.toStdString();
    const auto tekst = [&](const QString& sleutel) { return ini.ReadString(u"GEDCOM import"_s, sleutel, u"std"_s); };
    EXPECT_TRUE(ini.ReadBool(u"GEDCOM import"_s, u"Waar"_s, false));
    EXPECT_EQ(tekst(u"Leeg"_s), "");
    EXPECT_EQ(tekst(u"Weg"_s), "std");
    EXPECT_EQ(tekst(u"Tekst"_s), "a b");
    EXPECT_EQ(tekst(u"Citaat"_s), " a ");
    EXPECT_EQ(tekst(u"Is"_s), "a=b");
    EXPECT_EQ(ini.ReadInteger(u"Dubbel"_s, u"A"_s, 0), 1);
    EXPECT_FALSE(ini.ValueExists(u"Dubbel"_s, u"B"_s));
}

TEST_F(Ini, WritingLeavesTheRestAsItWas)
{
    // An existing key keeps its place and spelling: "A" finds "a=2" and makes it "a=5". A new key
    // comes after the last filled line of its section, before the blank one, and a new section at
    // the end. The comment and the line without "=" stay.
    schrijf("; kop\r\n[Een]\r\nB=1\r\nonzin\r\na=2\r\n\r\n[Twee]\r\nC=3");
    {
        TIniFile ini(pad);
        ini.WriteInteger(u"een"_s, u"A"_s, 5);
        ini.WriteString(u"Een"_s, u"Nieuw"_s, u"x"_s);
        ini.WriteBool(u"Drie"_s, u"D"_s, true);
        ini.DeleteKey(u"Twee"_s, u"c"_s);
        ini.UpdateFile();
    }
    EXPECT_EQ(inhoud(), "; kop\r\n[Een]\r\nB=1\r\nonzin\r\na=5\r\nNieuw=x\r\n\r\n[Twee]\r\n[Drie]\r\nD=1\r\n");
    // There is no UpdateFile() here: the change must be on disk once the temporary is gone. The
    // blank line goes with its section, the comment above it stays.
    TIniFile(pad).EraseSection(u"EEN"_s);
    EXPECT_EQ(inhoud(), "; kop\r\n[Twee]\r\n[Drie]\r\nD=1\r\n");
}

TEST_F(Ini, EveryTextComesBackAndBringsNoKeyOfItsOwn)
{
    const QStringList teksten = {u""_s,      u" a "_s,   u"\"a\""_s,       u"'"_s, u"[x]"_s,
                                 u"a;b=c"_s, u"één €"_s, u"Ł\U0001F600"_s, u"Ã©"_s};
    for (const QString& tekst : teksten) {
        TIniFile(pad).WriteString(u"S"_s, u"K"_s, tekst);
        EXPECT_EQ(TIniFile(pad).ReadString(u"S"_s, u"K"_s, u"weg"_s), tekst) << tekst.toStdString();
    }
    // The value stops at the first line break; otherwise the rest would be read back as a key
    // Kwaad and a section T.
    TIniFile(pad).WriteString(u"S"_s, u"K"_s, u"een\r\nKwaad=1\n[T]"_s);
    EXPECT_EQ(TIniFile(pad).ReadString(u"S"_s, u"K"_s, {}), "een");
    EXPECT_EQ(TIniFile(pad).ReadSection(u"S"_s), QStringList("K"));
    EXPECT_EQ(TIniFile(pad).ReadSections(), QStringList("S"));
}

TEST_F(Ini, OldCodePageStaysWhileItCan)
{
    // E9 is é in the Windows code page but no valid UTF-8 here. Adding a number keeps those bytes;
    // Ł does not fit the code page, and after that the old name must still read as René.
    schrijf("[S]\r\nNaam=Ren\xE9\r\n");
    TIniFile(pad).WriteInteger(u"S"_s, u"N"_s, 1);
    EXPECT_EQ(inhoud(), "[S]\r\nNaam=Ren\xE9\r\nN=1\r\n");
    TIniFile(pad).WriteString(u"S"_s, u"P"_s, u"Łódź"_s);
    EXPECT_EQ(TIniFile(pad).ReadString(u"S"_s, u"Naam"_s, {}), u"René"_s);
    EXPECT_EQ(TIniFile(pad).ReadString(u"S"_s, u"P"_s, {}), u"Łódź"_s);
}

TEST_F(Ini, WritersDoNotUndoEachOther)
{
    // Both objects exist before either one writes, so the second update must add its key to what
    // is on disk by then instead of putting back its own older view.
    TIniFile een(pad), twee(pad);
    een.WriteInteger(u"S"_s, u"A"_s, 1);
    twee.WriteInteger(u"S"_s, u"B"_s, 2);
    een.UpdateFile();
    twee.UpdateFile();
    EXPECT_EQ(inhoud(), "[S]\r\nA=1\r\nB=2\r\n");
    EXPECT_EQ(twee.ReadInteger(u"S"_s, u"A"_s, 0), 1);
}

TEST_F(Ini, RefusedWriteIsTold)
{
    schrijf("[S]\r\nA=1\r\n");
    Bestandssysteem::zetAttributen(pad, Bestandssysteem::alleenLezen);
    TIniFile ini(pad);
    ini.WriteInteger(u"S"_s, u"A"_s, 1); // no change, no write
    EXPECT_NO_THROW(ini.UpdateFile());
    ini.WriteInteger(u"S"_s, u"A"_s, 2);
    EXPECT_THROW(ini.UpdateFile(), EBestandsfout);
    EXPECT_EQ(inhoud(), "[S]\r\nA=1\r\n");
}

TEST_F(Ini, ValuesOfTheUser)
{
    const QString sleutel = u"\\Software\\Stichting Kwistel\\Kwistel"_s;
    EXPECT_EQ(TRegistry::leesTekst(sleutel, u"Language"_s, u"nederlands"_s), "nederlands");
    TRegistry::schrijfTekst(sleutel, u"Language"_s, u"frysk"_s);
    EXPECT_EQ(TRegistry::leesTekst(sleutel, u"Language"_s, u"nederlands"_s), "frysk");
}
