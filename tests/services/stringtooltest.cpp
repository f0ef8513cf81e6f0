/*
 * Pins the results of the text helpers: comparing, replacing, cutting, converting to HTML and XML,
 * and building raw char16_t blocks. Most cases are a plain call with a literal outcome. Comparing
 * also depends on the global gebruikCompareStringW, which the first test switches off and on
 * again. The raw blocks are owned by the caller, who has to keep the pointer each call returns and
 * release the last one.
 */
#include "services/nsGeheugen.h"
#include "services/nsKwistel.h"
#include "services/nsStringtool.h"
#include <gtest/gtest.h>

using namespace NsStringtool;

TEST(Stringtool, Vergelijken)
{
    // Null sorts before an empty text here, although gelijk treats a null and an empty QString as
    // equal.
    EXPECT_EQ(vergelijkTekst(nullptr, nullptr, exact), 0);
    EXPECT_EQ(vergelijkTekst(nullptr, u"", exact), -1);
    EXPECT_EQ(vergelijkTekst(u"", nullptr, exact), 1);
    // The digits count as a number, so 9 comes before 10. With the switch off below, the same pair
    // gives 1, because the character 9 comes after 1.
    EXPECT_EQ(vergelijkTekst(u"item9", u"ITEM10", zonderHoofdletters), -1);
    EXPECT_EQ(vergelijkTekst(u"jan", u"JAN", zonderHoofdletters), 0);
    EXPECT_TRUE(gelijk(u"José", u"jose", zonderAccenten));
    EXPECT_TRUE(gelijk(QString(), QStringLiteral(""), exact));
    // The first four characters are the same apart from case; the fifth is e against s.
    EXPECT_TRUE(gelijkBegin(u"Jansen", u"janssen", 4, zonderHoofdletters));
    EXPECT_FALSE(gelijkBegin(u"Jansen", u"janssen", 5, zonderHoofdletters));

    gebruikCompareStringW = false;
    EXPECT_EQ(vergelijkTekst(u"item9", u"ITEM10", zonderHoofdletters), 1);
    EXPECT_EQ(vergelijkTekst(u"jan", u"JAN", zonderHoofdletters), 0);
    // The switch is global and would otherwise stay off for the tests that run after this one.
    gebruikCompareStringW = true;
}

TEST(Stringtool, Vervangen)
{
    // Worked through: "abaaba" becomes "ababa" and then "abba", and "aabbc" becomes "abc" and then
    // "c".
    struct {
        const char *text, *zoek, *door, *uit;
    } gevallen[] = {
        {"a    b", "  ", " ", "a b"},                        // the replacement is searched again
        {"aabbc", "ab", "", "c"},                            // also what a deletion brings together
        {"abaaba", "aba", "ab", "abba"},                     // always the first occurrence first
        {"$M en $M", "$M", "/map/$M", "/map/$M en /map/$M"}, // ends, though it holds the searched text
        {"aabb", "ab", "bbaa", "abbaab"},
        {"tekst", "", "x", "tekst"},
        {"tekst", "t", "t", "tekst"},
        {"een", "een", "", ""},
    };
    for (const auto& g : gevallen)
        EXPECT_EQ(vervangTekst(g.text, g.zoek, g.door).toStdString(), g.uit) << g.text;
    // A long run is no reason to wait.
    EXPECT_EQ(vervangTekst(QString(300'000, u' '), QStringLiteral("  "), QStringLiteral(" ")).size(), 1);
}

TEST(Stringtool, Delen)
{
    const QString abc = QStringLiteral("abc");
    // A count of 0 gives the whole text, not an empty one. So do a count beyond the length and,
    // for rechts, a negative count.
    EXPECT_EQ(links(abc, 0), abc);
    EXPECT_EQ(links(abc, 2), u"ab");
    EXPECT_EQ(links(abc, 5), abc);
    EXPECT_EQ(rechts(abc, 2), u"bc");
    EXPECT_EQ(rechts(abc, 5), abc);
    EXPECT_EQ(rechts(abc, -1), abc);
    // An empty text passes as digits only, so a caller that needs a number must test for empty
    // itself.
    EXPECT_TRUE(alleenCijfers(u""));
    EXPECT_TRUE(alleenCijfers(u"0129"));
    EXPECT_FALSE(alleenCijfers(u"12a"));
    EXPECT_FALSE(alleenCijfers(u"\u0663")); // a digit, but not of ours
    EXPECT_EQ(alleenLettersEnCijfers(u"UTF-8 (é)"), u"UTF8");
    EXPECT_EQ(vulLinksAan(7, u'0', 2), u"07");
    EXPECT_EQ(vulLinksAan(123, u'0', 2), u"123");
    EXPECT_EQ(voegBackslashesToe(QStringLiteral("a\"b\\c")), u"a\\\"b\\\\c");
}

TEST(Stringtool, NaarHtmlEnXml)
{
    EXPECT_EQ(naarHtml(u"<a & \"b\">\r\n© c"), u"&lt;a &amp; &quot;b&quot;&gt;<br />&copy; c");
    EXPECT_EQ(naarHtml(u"a b", spatieProcent20), u"a%20b");
    EXPECT_EQ(naarHtml(u"a b", spatiePlus), u"a+b");
    EXPECT_EQ(naarHtml(u"a b", spatieStreepje), u"a-b");
    EXPECT_EQ(naarXmlEntiteiten(u"\"&<>©±€†\r\né"), u"&#34;&#38;&#60;&#62;&#169;&#177;&#8364;&#8224;&#60;br/&#62;é");
    // A single ampersand stays as it is here, whereas naarHtml turns it into an entity.
    EXPECT_EQ(htmlEntiteit(u'&'), u"&");
    EXPECT_EQ(htmlEntiteit(u'\''), u"&rsquo;");
    EXPECT_EQ(htmlEntiteit(u'\r'), u"");
    EXPECT_EQ(kleurNaarHtml(255), u"#FF0000");
    // Red is in the lowest byte: 0x00CC8811 has red 11, green 88 and blue CC, and HTML wants them
    // in the opposite order.
    EXPECT_EQ(kleurNaarHtml(0x00CC8811), u"#1188CC");
}

TEST(Stringtool, TekstenInBlokken)
{
    // Either argument may be null. Three characters doubled eight times make 3 * 256, and the size
    // in bytes is twice that, without the terminating zero.
    char16_t* text = voegSamen(nullptr, u"Jan");
    text = voegSamen(text, nullptr);
    for (int i = 0; i < 8; ++i)
        text = voegSamen(text, text); // the source moves along with the block
    EXPECT_EQ(tekstlengte(text), 3 * 256);
    EXPECT_EQ(tekstgrootte(text), 6 * 256);
    EXPECT_EQ(zoekTekst(text, u"nJ"), text + 2);
    EXPECT_EQ(zoekTekst(text, u"x"), nullptr);
    NsGeheugen::GeefGeheugenblokVrij(text);
    EXPECT_EQ(kopieerNieuw(nullptr), nullptr);

    // The nines show what is written: a count of 4 fills up with zeros after "ab" and leaves the
    // last two places alone.
    char16_t vak[6] = {9, 9, 9, 9, 9, 9};
    kopieerTekst(vak, u"ab", 4);
    EXPECT_EQ(std::u16string(vak, 6), std::u16string(u"ab\0\0\x9\x9", 6));
    // This source has no terminating zero, so reading has to stop at the count.
    const char16_t zonderEinde[] = {u'a', u'b', u'c'};
    kopieerTekst(vak, zonderEinde, 3);
    EXPECT_EQ(std::u16string(vak, 4), std::u16string(u"abc\0", 4));
}
