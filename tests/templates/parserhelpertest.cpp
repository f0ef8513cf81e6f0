/*
 * Tests the helper functions of the template language directly, without running a template. Most
 * tests are tables of input and expected output, for filters, date patterns and the splitting of
 * text into set elements. The ancestor numbers are handled as text of any length. The last test
 * works with real folders and puts back the global path settings that it changes.
 */
#include "database/nsEigenschappen.h"
#include "dates/clsDatum.h"
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "templates/nsSjabloonParserHelper.h"
#include "templates/sets/clsSjabloonSet.h"
#include "templates/sjabloonmappen.h"
#include <QDir>

using namespace Qt::StringLiterals;
using namespace NsSjabloonParserHelper;

TEST(Parserhelper, FiltersBewerkenEenWaarde)
{
    using Filter = std::function<void(QString&)>;
    // These three fix the extra arguments, so that every filter fits the same table.
    const auto deel = [](int a, int b) -> Filter { return [=](QString& w) { filterDeeltekst(a, b, w); }; };
    const Filter links = [](QString& w) { filterVulLinks(u'0', 4, w); };
    const Filter rechts = [](QString& w) { filterVulRechts(u'.', 4, w); };
    // In deel(2,4) the leading space is dropped before counting, and both ends are included:
    // "bcd". Negative positions count back from the end, with 0 as the last character, so -1 to 0
    // gives "ef". A reversed range is empty, and the extreme ints must not overflow. Filling to
    // four also cuts longer text down to four.
    const std::tuple<Filter, const char*, const char*> gevallen[] = {
        {filterSpatie, "  Jan ,\t\n Piet ! ", "Jan, Piet!"},
        {filterAfkorting, " Jan  pieter.", "J.p."},
        {filterAfkorting, "J. Pieter", "J. Pieter"},
        {filterAfkorting, "J", "J"},
        {deel(2, 4), " abcdef", "bcd"},
        {deel(-1, 0), "abcdef", "ef"},
        {deel(5, 2), "abcdef", ""},
        {deel(INT_MIN, INT_MAX), "abc", "abc"},
        {links, "7", "0007"},
        {links, "abcdef", "abcd"},
        {rechts, "ab", "ab.."},
        {filterPad, "De Vries (1)/É.x", "de_vries__1__é.x"}};
    for (const auto& [filter, voor, na] : gevallen) {
        // A filter changes its argument in place, hence a new string for each row.
        QString waarde = QString::fromUtf8(voor);
        filter(waarde);
        EXPECT_EQ(waarde, QString::fromUtf8(na)) << voor;
    }
}

// The father of n is 2n, the mother 2n + 1 and the child n / 2 rounded down. The number of twenty
// nines fits no built-in integer, and its mother is a 1 followed by twenty nines. Empty input
// gives an empty father, but 1 for the mother.
TEST(Parserhelper, KwartiernummersHebbenElkeLengte)
{
    EXPECT_EQ(filterKwartierKind(u" 13"_s), "6");
    EXPECT_EQ(filterKwartierKind(u"1"_s), "0");
    EXPECT_EQ(filterKwartierVader(u"6"_s), "12");
    EXPECT_EQ(filterKwartierVader({}), "");
    EXPECT_EQ(filterKwartierMoeder({}), "1");
    EXPECT_EQ(filterKwartierMoeder(QString(20, u'9')), u'1' + QString(20, u'9'));
    // The longer text counts as the larger number, so 9 comes before 10. Leading zeros add to the
    // length, which puts "0010" above "999".
    EXPECT_EQ(vergelijkGetalteksten(u"9"_s, u"10"_s), -1);
    EXPECT_EQ(vergelijkGetalteksten(u"0010"_s, u"999"_s), 1);
}

TEST(Parserhelper, DatumVolgtHetPatroon)
{
    const ClsDatum dag(5, 3, 2024), jaar(ClsDatum::dagOnbekend, ClsDatum::maandOnbekend, 1900);
    // Unknown day and month give empty text while the separators stay, as in "--1900". In "DDDD"
    // the first three letters become the weekday and the fourth the day number. An empty pattern
    // falls back on DD-MM-YYYY, and an empty date gives no text at all.
    const std::tuple<ClsDatum, const char*, const char*> gevallen[] = {
        {dag, "DD-MM-YYYY", "05-03-2024"}, {dag, "DDD D MMM YY", "dinsdag 5 maart 24"},
        {dag, "Year YYYY", "Year 2024"},   {dag, "DDDD YYYMM", "dinsdag5 24YMM"},
        {jaar, "DD-MM-YYYY", "--1900"},    {ClsDatum(0, 0, 800), "DDD MMMM YYYY", " ? 0800"},
        {ClsDatum(0u), "D MMMM YYYY", ""}, {dag, "", "05-03-2024"}};
    for (const auto& [datum, patroon, tekst] : gevallen)
        EXPECT_EQ(datumTijdTekst(datum.waarde(), QString::fromUtf8(patroon)), tekst) << patroon;
}

TEST(Parserhelper, SplitsenEindigtEnVerliestNiets)
{
    // The columns are text, smallest and largest length, separators, whether these are kept, and
    // the pieces. With a smallest length of 3, "a b c d" is not cut at its first space but at the
    // second. A largest length of 0 still takes one character at a time, so the splitting moves
    // on.
    const std::tuple<const char*, int, int, const char*, bool, const char*> gevallen[] = {
        {"aa;bb;;cc", 0, -1, ";", false, "aa|bb|cc"}, {"aa;bb;;cc", 0, -1, ";", true, "aa;|bb;|;|cc"},
        {"aa;bb;", 0, -1, ";", false, "aa|bb"},       {"abcdefg", 3, -1, "", false, "abc|def|g"},
        {"abcdefgh", 0, 3, ";", false, "abc|def|gh"}, {"abc", -4, 0, ";", true, "a|b|c"},
        {"a b c d", 3, -1, " ", false, "a b|c d"},    {"abc", 0, -1, "", false, "abc"}};
    for (const auto& [tekst, kleinste, grootste, tekens, behoud, verwacht] : gevallen) {
        // A new set for each row, or the pieces of earlier rows would be joined in.
        ClsSjabloonSetEvents set;
        splitsTekstInEvents(set, QString::fromUtf8(tekst), kleinste, grootste, QString::fromUtf8(tekens), behoud);
        QStringList stukken;
        for (const auto& plaats : set.momentopname())
            stukken += plaats.element->tekst;
        EXPECT_EQ(stukken.join(u'|'), verwacht) << tekst;
    }
}

TEST(Parserhelper, PadmacrosKopierenAlleenUitHunEigenMap)
{
    const QString media = testmap() + "media", uit = testmap() + "uit";
    Bestandssysteem::maakMappen(media + "/oud");
    Bestandssysteem::maakMappen(uit);
    for (const char* naam : {"media/oud/a.jpg", "media/b.jpg", "media/c.jpg", "geheim.txt"})
        Bestandssysteem::vervangBestand(testmap() + naam, QByteArray("x"));
    NsEigenschappen::Waarden mappen;
    mappen.Files = media;
    NsEigenschappen::vervang(mappen);
    // The target already holds another c.jpg with different content, so the copy has to take a new
    // name.
    Bestandssysteem::vervangBestand(uit + "/c.jpg", QByteArray("ander"));
    // Neither file in this part may be copied: the first lies outside media and the second has no
    // quotes around it. The text must come back unchanged.
    const QString rest = u"$KWISTEL1"_s + testmap() + uR"(geheim.txt" $MATERIAAL\b.jpg)"_s;
    QString tekst = uR"("$MATERIAAL\Oud\A.JPG" "$MATERIAAL\..\geheim.txt" "$MATERIAAL\c.jpg" ")"_s + rest;
    Exportbestanden bestanden;
    kopieerPadMacroBestanden(tekst, uit, {media}, bestanden);
    // Restored before the expectations, since the settings are global.
    NsEigenschappen::standaardwaarden();
    // The name A.JPG finds a.jpg on disk, and the copy is spelled as in the text.
    EXPECT_EQ(QDir(uit).entryList(QDir::Files).join(u' '), "A.JPG c.jpg c_2.jpg");
    // Of all references, just the one to the renamed file is adapted.
    EXPECT_EQ(tekst, uR"("$MATERIAAL\Oud\A.JPG" "$MATERIAAL\..\geheim.txt" "$MATERIAAL\c_2.jpg" ")"_s + rest);
}
