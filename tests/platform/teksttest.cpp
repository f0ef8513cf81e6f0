/*
 * Checks the text functions: numbers, positions counted from one, code pages and sort order. The
 * first tests use fixed examples with their edge cases. The last one draws random texts and
 * compares vergelijk() with the sort keys from sorteersleutel(), since lists sorted by the one and
 * the other must come out in the same order.
 */
#include "platform/nsTekst.h"
#include "platform/tekstvolgorde.h"
#include "platform/uitzondering.h"
#include <gtest/gtest.h>
#include <random>

using namespace Qt::StringLiterals;

TEST(Tekst, GetallenZoalsMensenZeSchrijven)
{
    // Spaces are allowed before a number but not after it. Hexadecimal fills all 32 bits, so
    // "$FFFFFFFF" is -1, while a decimal number that does not fit gives the default 99. The
    // smallest int still fits.
    struct {
        const char16_t* text;
        int waarde;
    } rijen[] = {
        {u"12", 12}, {u"  -7", -7}, {u"+3", 3},   {u"$1F", 31},         {u"0xff", 255},           {u"$FFFFFFFF", -1},
        {u"", 99},   {u"12a", 99},  {u"12 ", 99}, {u"99999999999", 99}, {u"-2147483648", INT_MIN}};
    for (const auto& rij : rijen)
        EXPECT_EQ(NsTekst::strToIntDef(rij.text, 99), rij.waarde) << QStringView(rij.text).toString().toStdString();
    EXPECT_THROW(NsTekst::strToInt(u"x"), EConvertError);
}

TEST(Tekst, PositionsCountFromOneAndClip)
{
    using namespace NsTekst;
    // Control characters go together with the spaces, but the no-break space U+00A0 stays.
    EXPECT_EQ(trim(u"\t\x01 a\u00A0 \r\n"), u"a\u00A0"_s);
    EXPECT_EQ(positie(u"b", u"abcb"), 2);
    EXPECT_EQ(positie(u"", u"abc"), 0);
    EXPECT_EQ(positie(u"x", u"abc"), 0);
    EXPECT_EQ(kopieer(u"abcd", 2, 2), "bc");
    // A start before the first character is moved to it without shortening the count, so this
    // gives two characters.
    EXPECT_EQ(kopieer(u"abcd", 0, 2), "ab");
    // Start plus length would overflow an int here; the result must simply end with the text.
    EXPECT_EQ(kopieer(u"abcd", 4, INT_MAX), "d");
    EXPECT_EQ(kopieer(u"abcd", 5, 1), "");
    // A longer form would move every position behind it.
    EXPECT_EQ(hoofdletters(u"straße éĳ"), u"STRAßE ÉĲ"_s);
    EXPECT_EQ(kleineLetters(u"ÉÉN"), u"één"_s);
}

TEST(Tekst, CodePages)
{
    using namespace NsTekst;
    QByteArray alle;
    for (int i = 0; i < 256; ++i)
        alle.append(char(i));
    EXPECT_EQ(naarAnsi(vanAnsi(alle)), alle); // the undefined bytes too
    EXPECT_EQ(vanAnsi("\x80\x81\x9F\xE9"), u"€\u0081Ÿé"_s);
    // Every character that does not fit becomes one question mark, also the last one, which takes
    // two UTF-16 units.
    EXPECT_EQ(naarAnsi(u"a\u0142\U0001F600b"), "a??b");
    EXPECT_FALSE(pastInAnsi(u"\u0142"));

    // U+FFFF is no character for normal use, yet it is valid UTF-8 and must come back.
    const QString text = QStringLiteral("a\u00E9\u20AC\U0001F600\uFFFF");
    EXPECT_EQ(vanUtf8(text.toUtf8()), text);
    // Overlong, surrogate, beyond the last character, cut off, stray.
    for (const char* fout :
         {"\xC0\x80", "\xE0\x80\x80", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\xF5", "a\xE2\x82", "\x80"})
        EXPECT_FALSE(vanUtf8(fout)) << QByteArray(fout).toHex().toStdString();
}

TEST(Tekst, VolgordeIsTotaal)
{
    using namespace Tekstvolgorde;
    // Runs of digits compare by value, so 9 comes before 10. Equal values with other digits, as
    // 007 and 7 below, still differ.
    EXPECT_EQ(vergelijk(u"item9", u"item10", negeerHoofdletters), -1);
    EXPECT_EQ(vergelijk(u"Van", u"van", negeerHoofdletters), 0);
    EXPECT_NE(vergelijk(u"Van", u"van", exact), 0);
    EXPECT_NE(vergelijk(u"007", u"7", negeerHoofdletters), 0);
    EXPECT_EQ(vergelijk(u"Café", u"cafe", negeerHoofdletters | negeerAccenten), 0);
}

TEST(Tekst, OrderIsThatOfTheSortKeys)
{
    // The quick way for plain texts and the collator's own keys must agree on every pair.
    using namespace Tekstvolgorde;
    // The first 29 parts, up to the grave accent, are printable ASCII. The draw below counts on
    // that number, so it must change when a part is added among them.
    const QStringList delen = {"a",      "A",      "b",    "B",          "z", "ij",   "IJ",
                               "0",      "00",     "1",    "7",          "9", "10",   "12345678901234567890",
                               " ",      "  ",     "-",    "'",          ".", ",",    "_",
                               "(",      "/",      "\\",   "@",          "$", "~",    "^",
                               "`",      "\t",     "\x01", "\x7F",       "é", "É",    "e\u0301",
                               "\u0301", "\u0338", "ß",    "ss",         "ø", "l·",   "\u00AD",
                               "٣",      "½",      "€",    "\U0001F600", "ä", "van ", "Van ",
                               "Jansen"};
    // A fixed seed, so that a failing pair comes back on the next run.
    std::mt19937 toeval(1);
    const auto tekst = [&] {
        QString uit;
        for (int n = int(toeval() % 5); n > 0; --n)
            // Mostly ASCII, so that the quick way gets its share.
            uit += delen[int(toeval() % (toeval() % 4 ? 29 : unsigned(delen.size())))];
        return uit;
    };
    for (int i = 0; i < 60000; ++i) {
        // One time in three b is a with something behind it, because random texts seldom share a
        // long beginning.
        const QString a = tekst(), b = toeval() % 3 ? tekst() : a + tekst();
        for (const unsigned vlaggen : {0x00u, 0x01u, 0x21u, 0x101u}) {
            // The key comparison promises no more than a sign, so it is brought back to -1, 0 or 1
            // before it is compared.
            const int sleutels = sorteersleutel(a, vlaggen).compare(sorteersleutel(b, vlaggen));
            ASSERT_EQ(vergelijk(a, b, vlaggen), (sleutels > 0) - (sleutels < 0))
                << a.toStdString() << " | " << b.toStdString() << " flags " << vlaggen;
        }
    }
    // These numbers fit no integer type; the one with 301 digits must still come after the one
    // with 300.
    const QString lang(300, u'1');
    EXPECT_EQ(vergelijk(lang, lang + u'1', exact), -1);
}
