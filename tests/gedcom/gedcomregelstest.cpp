/*
 * Holds ClsGedcomRegelschrijver to the exact bytes it writes for a note: where a long text breaks
 * into CONC and CONT lines, and what becomes of letters that a character set lacks. Two tests put
 * their texts through notitie, which writes to a stream in memory. The last one takes ANSEL bytes
 * to text and back without the writer.
 */
#include "gedcom/ansel.h"
#include "gedcom/clsGedcomRegelschrijver.h"
#include "hulp/testomgeving.h"
#include "platform/nsTekst.h"
#include "platform/stroom.h"
#include "services/nsTekstbestand.h"

using namespace Qt::StringLiterals;

namespace
{
// The bytes of the line "1 NOTE text".
QByteArray notitie(const QString& text, int karakterset = tcUtf8, int niveau = 1)
{
    Geheugenstroom stroom;
    ClsGedcomRegelschrijver uit(stroom, karakterset);
    uit.schrijfBom();
    uit.schrijfRegelTekst(niveau, u"NOTE ", text);
    uit.spoel();
    return stroom.bytes();
}

QString x(int aantal)
{
    return QString(aantal, u'x');
}
} // namespace

TEST(Gedcomregels, LangeTekstenEnRegeleinden)
{
    // A "|" stands for a line ending. Of 243 characters 241 stay on the first line, but the cut
    // moves back when it would fall beside a space or inside a surrogate pair: in 238 x's and " a
    // bcd" the last place between two letters is after 237.
    const std::pair<QString, QString> gevallen[] = {
        {x(242), x(242)},
        {x(243), x(241) + "|2 CONC xx"},
        {x(241 + 249), x(241) + "|2 CONC " + x(249)},
        {x(240) + "\r\nb", x(240) + "|2 CONT b"},
        {x(241) + "\r\nb", x(241) + "|2 CONC |2 CONT b"},
        {"a\r\n\r\nb\r\n", "a|2 CONT |2 CONT b"},
        {"a\n0 TRLR\rb", "a|2 CONT 0 TRLR|2 CONT b"},
        {x(240) + "@ b", x(240) + "|2 CONC @@ b"},
        {x(238) + "@@ b", x(238) + "@@|2 CONC @@ b"},
        {x(238) + " a bcd", x(237) + "|2 CONC x a bcd"},
        {x(240) + "😀bc", x(240) + "|2 CONC 😀bc"},
    };
    for (const auto& [text, regels] : gevallen)
        EXPECT_EQ(QString::fromUtf8(notitie(text)).replace("\r\n", "|"), "1 NOTE " + regels + "|");
    EXPECT_EQ(notitie("a\r\nb", tcUtf8, 9), "9 NOTE a\r\n10 CONT b\r\n");
    // A cut after 241 would part the q from its tilde, so both move on. ANSEL has the mark before
    // the letter, hence E4 ahead of q.
    EXPECT_TRUE(notitie(x(240) + u"q\u0303bc"_s, tcAnsel).endsWith("x\r\n2 CONC \xE4qbc\r\n"));
}

TEST(Gedcomregels, Karaktersets)
{
    EXPECT_EQ(notitie(u"éŒßÞøØ±€§ж"_s, tcAscii), "1 NOTE eOEszPoO e??\r\n");
    EXPECT_EQ(notitie(u"é"_s, 9), "1 NOTE e\r\n");
    EXPECT_EQ(notitie(u"ñÆ€ßÐŸšŁж😀"_s, tcAnsel), "1 NOTE \xE4n\xA5\xC8\xC7\xA3\xE8Y\xE9s\xA1??\r\n");
    EXPECT_EQ(notitie(u"§ 2, 20 m²"_s, tcAnsel), "1 NOTE ? 2, 20 m?\r\n");
    EXPECT_EQ(notitie(u"é€"_s, tcAnsi), "1 NOTE \xE9\x80\r\n");
    EXPECT_EQ(notitie(u"é"_s, tcUtf8MetMerk), "\xEF\xBB\xBF"
                                              "1 NOTE é\r\n");
    // U+FEFF inside the text comes out as U+2060; only the mark at the start stays FEFF.
    const QString merk = u"a"_s + QChar(0xFEFF);
    EXPECT_EQ(notitie(merk, tcUtf16be).toHex(), "feff00310020004e004f00540045002000612060000d000a");
    EXPECT_EQ(notitie(merk, tcUtf16le).toHex(), "fffe310020004e004f00540045002000610060200d000a00");
}

// Whatever the reader can make of ANSEL is written so that it reads the same.
TEST(Gedcomregels, AnselHoudtElkTeken)
{
    for (int byte = 0xA1; byte <= 0xFE; ++byte) {
        for (const QByteArray& letter : {"a"_qba, "O"_qba, "q"_qba, "\xBC"_qba,
                                         "\xE2"
                                         "e"_qba}) {
            QString text = NsTekst::vanAnsi(char(byte) + letter);
            NsAnsel::naarTekst(text);
            if (byte < 0xE0 ? text.front() == QChar(byte) && byte > 0xA1 : byte == 0xFD)
                continue; // not in use
            QString terug = NsTekst::vanAnsi(NsAnsel::vanTekst(text));
            NsAnsel::naarTekst(terug);
            // Text is compared, not bytes: another byte sequence will do if it reads the same.
            EXPECT_EQ(terug, text) << byte;
        }
    }
}
