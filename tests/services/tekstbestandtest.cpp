/*
 * Writes chosen bytes to one file in the test folder and checks which encoding NsBestand sees in
 * them, which text it makes of them and which error it raises. Detecting and reading are separate
 * calls that must agree on readable files. The reader hands back the encoding through a reference
 * parameter, so the tests give that a starting value that would show if it were left untouched.
 */
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "services/nsTekstbestand.h"

namespace
{
// Each call overwrites the same file, so a path from an earlier call also names the newest
// content.
QString bestandMet(const QByteArray& inhoud)
{
    const QString pad = testmap() + QStringLiteral("tekst.txt");
    Bestandssysteem::vervangBestand(pad, inhoud, false);
    return pad;
}

// Gives the message of the exception, or "-" if reading succeeds.
std::string foutBij(const QString& pad)
{
    try {
        eTekstcodering codering = tcAscii;
        NsBestand::LeesTekstBestandInBuffer(pad, codering);
        return "-";
    } catch (const Exception& e) {
        return e.Message.toStdString();
    }
}
} // namespace

// A reader gets the same text from every encoding, and the number of the encoding with it.
TEST(Tekstbestand, LeestElkeCodering)
{
    // Plain ASCII counts as tcUtf8, and a file with nothing but a mark is tcAnsi. One invalid byte
    // makes the whole file tcAnsi: in "Jos\xC3\xA9 \x80" the é is valid UTF-8, but the loose \x80
    // turns it into two characters. A mark further on in the text becomes U+2060.
    struct {
        QByteArray inhoud;
        int codering;
        const char16_t* text;
    } gevallen[] = {
        {"", tcAnsi, u""},
        {"\xEF\xBB\xBF", tcAnsi, u"ï»¿"},
        {"\xFF\xFE", tcAnsi, u"ÿþ"},
        {"Jan\r\n", tcUtf8, u"Jan\r\n"},
        {"Jos\xE9 X", tcAnsi, u"José X"},
        {"Jos\xC3\xA9 \x80", tcAnsi, u"JosÃ© €"},
        {"Jos\xC3\xA9 \xF0\x9F\x98\x80", tcUtf8, u"José 😀"},
        {"\xEF\xBB\xBF"
         "a\n\xEF\xBB\xBF"
         "b",
         tcUtf8MetMerk, u"a\n\u2060b"},
        {"\xEF\xBB\xBF\xEF\xBB\xBF"
         "b",
         tcUtf8MetMerk, u"\u2060b"},
        {QByteArray("\xFF\xFE\x41\x00\xAC\x20\x42", 7), tcUtf16le, u"A€"}, // the odd last byte does not count
        {QByteArray("\xFE\xFF\x00\x41\x20\xAC", 6), tcUtf16be, u"A€"},
        {"\xED\xA0\x80 x", tcAnsi, u"í\u00A0€ x"}, // surrogates, overlong forms and too large are no UTF-8
        {"\xE0\x9F\xBF x", tcAnsi, u"àŸ¿ x"},
        {"\xF4\x90\x80\x80", tcAnsi, u"ô\u0090€€"},
        {"\xC1\xBF x", tcAnsi, u"Á¿ x"},
    };
    for (const auto& geval : gevallen) {
        const QString pad = bestandMet(geval.inhoud);
        eTekstcodering codering = tcAscii;
        const QString text = NsBestand::LeesTekstBestandInBuffer(pad, codering);
        EXPECT_EQ(text.toStdString(), QStringView(geval.text).toString().toStdString());
        EXPECT_EQ(codering, geval.codering) << geval.inhoud.toStdString();
        EXPECT_EQ(NsBestand::bepaalTekstcodering(pad), geval.codering);
    }
}

TEST(Tekstbestand, ZegtWaaromHetNietKan)
{
    const QString pad = bestandMet("abcd\xC3"); // valid up to the character that the end cuts off
    EXPECT_EQ(NsBestand::bepaalTekstcodering(pad), tcUtf8);
    EXPECT_EQ(foutBij(pad), "Fout 1113 tijdens inlezen bestand " + pad.toStdString());
    EXPECT_EQ(foutBij(bestandMet("\xEF\xBB\xBF\xFFx")), "Fout 1113 tijdens inlezen bestand " + pad.toStdString());
    // The first two bytes are also the UTF-16 little-endian mark; the two zeros after them make
    // the difference.
    EXPECT_EQ(foutBij(bestandMet(QByteArray("\xFF\xFE\0\0", 4))), "Kwistel kan geen UTF32-bestanden lezen");

    eTekstcodering codering = tcAnsel;
    // A missing file is no exception: the text is null and the encoding keeps the value it had.
    EXPECT_TRUE(NsBestand::LeesTekstBestandInBuffer(testmap() + "weg.txt", codering).isNull());
    EXPECT_EQ(codering, tcAnsel);

    // The stream stays open for writing until the end of the test, so foutBij meets a file that is
    // in use.
    const Bestandsstroom vast(bestandMet("abc"), Bestandsstroom::schrijven);
    EXPECT_NE(foutBij(pad), "-");
}
