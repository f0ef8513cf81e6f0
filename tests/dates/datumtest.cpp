/*
 * Checks how dates and times are read, written, compared and calculated with, mostly by tables of
 * input and expected result. A date is one packed number, built here with pak: day 32 and month 13
 * stand for a question mark, 33 and 14 for a part that was not given, and 16381 for an unknown
 * year. There are two readers: tekstNaarDatum makes what it can of a text, while
 * probeerGetypteDatum gives 0 for a text it does not fully accept and leesGetypteDatum throws. The
 * tests that depend on the present moment use the fixed clock of the test world.
 */
#include "dates/clsDatumEnTijd.h"
#include "dates/datuminvoer.h"
#include "dates/nsDatum.h"
#include "hulp/testomgeving.h"
#include "platform/uitzondering.h"

namespace
{
// The parts go in as they are, so the expected values can also hold days and months that no
// calendar has, such as 33 and 14 for a year alone.
constexpr std::uint32_t pak(int dag, int maand, int jaar, int nauwkeurigheid = dnExact, bool voorChristus = false)
{
    ClsDatum d(dag, maand, jaar);
    d.zetNauwkeurigheid(nauwkeurigheid);
    d.zetVoorChristus(voorChristus);
    return d.waarde();
}
constexpr std::uint32_t jaar(int j, int nauwkeurigheid = dnExact, bool vC = false)
{
    return pak(33, 14, j, nauwkeurigheid, vC);
}
constexpr std::uint32_t maand(int m, int j, int nauwkeurigheid = dnExact)
{
    return pak(33, m, j, nauwkeurigheid);
}
constexpr std::uint32_t vC(int dag, int maand, int jaar)
{
    return pak(dag, maand, jaar, dnExact, true);
}

// Starts from the value 0 because a ClsDatum without arguments is the date of today, which would
// hide a text that was not read.
std::uint32_t lees(const QString& text, bool omgekeerd = true)
{
    return ClsDatum(0u).tekstNaarDatum(text, omgekeerd).waarde();
}
// Shows the raw fields in a failure message, where the normal text would hide the difference
// between 32 and 33: a year alone starts with [33-14-1900.
std::string toon(std::uint32_t datum)
{
    const ClsDatum d(datum);
    return QString::asprintf("[%s%d-%d-%d q%d]", d.isVoorChristus() ? "-" : "", d.dagveld(), d.maandveld(),
                             d.jaarveld(), d.nauwkeurigheid())
        .toStdString();
}
} // namespace

// The lenient reader keeps what it recognises: words after a full date are ignored, and "mai 1900"
// leaves just the year. A day that its month does not have is dropped, so "31-02-1900" becomes
// February 1900. When the year comes first in figures the last number is tried as the year, which
// makes "1900-02-30" February of the year 30. With no usable year or question mark for it the
// result is 0.
TEST(Datum, LeestWatMensenTypen)
{
    const struct {
        const char* text;
        std::uint32_t datum;
    } rijen[] = {
        {"15 maart 1900", pak(15, 3, 1900)},
        {"15-3-1900", pak(15, 3, 1900)},
        {" 15/03/1900 ", pak(15, 3, 1900)},
        {"15.3.1900", pak(15, 3, 1900)},
        {"15 MAR 1900", pak(15, 3, 1900)},
        {"15031900", pak(15, 3, 1900)},
        {"1900-03-15", pak(15, 3, 1900)},
        {"15\u00A0maart\u00A01900", pak(15, 3, 1900)},
        {"15 maart 1900 extra words", pak(15, 3, 1900)},
        {"maart 1900", maand(3, 1900)},
        {"mrt 1900", maand(3, 1900)},
        {"3 1900", maand(3, 1900)},
        {"1900 maart", maand(3, 1900)},
        {"septembre 1900", maand(9, 1900)},
        {"Ju 1900", maand(7, 1900)},
        {"mai 1900", jaar(1900)},
        {"1900", jaar(1900)},
        {"0", jaar(0)},
        {"voor 1900", jaar(1900, dnVoor)},
        {"Voor 1900", jaar(1900, dnVoor)},
        {"<1900", jaar(1900, dnVoor)},
        {"ca. 1900", jaar(1900, dnOmstreeks)},
        {"± 1900", jaar(1900, dnOmstreeks)},
        {"~1900", jaar(1900, dnOmstreeks)},
        {"abt 1900", jaar(1900, dnOmstreeks)},
        {"cal 1900", jaar(1900, dnOmstreeks)},
        {"ongeveer 1900", jaar(1900, dnOmstreeks)},
        {"na 1900", jaar(1900, dnNa)},
        {">1900", jaar(1900, dnNa)},
        {"aft 1900", jaar(1900, dnNa)},
        {"from 1900", jaar(1900)},
        {"voor 15 maart 1900", pak(15, 3, 1900, dnVoor)},
        {"-500", jaar(500, dnExact, true)},
        {"-\t500", jaar(500, dnExact, true)},
        {"500 BC", jaar(500, dnExact, true)},
        {"500 B.C.", jaar(500, dnExact, true)},
        {"500 bc", jaar(500, dnExact, true)},
        {"500 VC", jaar(500, dnExact, true)},
        {"<-15-03-50", pak(15, 3, 50, dnVoor, true)},
        {"500 v.C.", jaar(500)},
        {"? 1900", maand(13, 1900)},
        {"?-?-1900", pak(32, 13, 1900)},
        {"15 maart ?", pak(15, 3, 16381)},
        {"31-02-1900", maand(2, 1900)},
        {"1900-02-30", maand(2, 30)},
        {"32-1-1900", pak(32, 1, 1900)},
        {"0-0-1900", pak(32, 13, 1900)},
        {"15 maart", maand(3, 15)},
        // Days that existed: after the reform of 1582, and in a leap year that is not known.
        {"25-10-1582", pak(25, 10, 1582)},
        {"29-02-?", pak(29, 2, 16381)},
        // Refused.
        {"", 0},
        {"maart", 0},
        {"?", 0},
        {"abc", 0},
        {"voor", 0},
        {"-", 0},
        {"12345678901234567890", 0},
    };
    for (const auto& rij : rijen) {
        const std::uint32_t datum = lees(rij.text);
        EXPECT_EQ(datum, rij.datum) << rij.text << " read as " << toon(datum);
    }
    // Without omgekeerd a year may not stand in front of the month. "1900 maart" is then refused,
    // and "15 maart" is no longer taken for March of the year 15, as it is in the table.
    EXPECT_EQ(lees("1900 maart", false), 0u);
    EXPECT_EQ(lees("15 maart", false), 0u);
    EXPECT_EQ(lees("3 JUN 1875", false), pak(3, 6, 1875));
}

// The forms are, by number: figures with dashes, words, figures without separators, and the same
// with the year first. A full date pads a year after Christ to four figures, 50 to 0050, but not
// one before Christ, where the minus sign already settles it. Bit 28 marks a doubtful date and
// shows in the first two forms only. The last row has a qualifier but no known part of a date, and
// gives no text.
TEST(Datum, SchrijftZijnVormen)
{
    const struct {
        std::uint32_t datum;
        const char* vormen[4];
    } rijen[] = {
        {pak(15, 3, 1900), {"15-03-1900", "op 15 maart 1900", "15031900", "19000315"}},
        {jaar(1900), {"1900", "in 1900", "1900", "1900"}},
        {maand(3, 1900), {"?-03-1900", "in maart 1900", "?031900", "190003?"}},
        {pak(15, 3, 1900, dnVoor), {"<15-03-1900", "voor 15 maart 1900", "<15031900", "<19000315"}},
        {jaar(1900, dnOmstreeks), {"±1900", "omstreeks 1900", "±1900", "±1900"}},
        {maand(3, 1900, dnNa), {">?-03-1900", "na maart 1900", ">?031900", ">190003?"}},
        {vC(15, 3, 50), {"-15-03-50", "op 15 maart 50 VC", "-150350", "-500315"}},
        {pak(15, 3, 50), {"15-03-0050", "op 15 maart 50", "15030050", "00500315"}},
        {pak(32, 3, 1900), {"?-03-1900", "in ? maart 1900", "?031900", "190003?"}},
        {pak(15, 13, 1900), {"15-?-1900", "in 15 ? 1900", "15?1900", "1900?15"}},
        {pak(15, 3, 16381), {"15-03-?", "in 15 maart ?", "1503?", "?0315"}},
        {pak(15, 3, 1900) | 1u << 28, {"? 15-03-1900", "op 15 maart 1900?", "15031900", "19000315"}},
        {0, {"", "", "", ""}},
        {std::uint32_t(dnNa) << 26 | 1, {"", "", "", ""}},
    };
    for (const auto& rij : rijen)
        for (int modus = 0; modus < 4; ++modus) {
            EXPECT_EQ(ClsDatum(rij.datum).datumNaarTekst(modus), rij.vormen[modus]) << toon(rij.datum);
            EXPECT_EQ(ClsDatum(rij.datum).datumNaarTekstOnvertaald(modus), rij.vormen[modus]);
        }

    // The second argument asks for the name of the day. A feast takes the place of "op"; Easter
    // Sunday needs no weekday after it, Christmas and Ascension Day do get one. The year 300 and a
    // date with "voor" get neither.
    const auto metDag = [](int dag, int maand, int jaar) { return ClsDatum(dag, maand, jaar).datumNaarTekst(1, true); };
    EXPECT_EQ(metDag(18, 12, 1991), "op woensdag 18 december 1991");
    EXPECT_EQ(metDag(31, 3, 1991), "paaszondag 31 maart 1991");
    EXPECT_EQ(metDag(25, 12, 1991), "Eerste Kerstdag woensdag 25 december 1991");
    EXPECT_EQ(metDag(9, 5, 2024), "Hemelvaart donderdag 9 mei 2024");
    EXPECT_EQ(metDag(15, 3, 300), "op 15 maart 300");
    EXPECT_EQ(ClsDatum(pak(18, 12, 1991, dnVoor)).datumNaarTekst(1, true), "voor 18 december 1991");
    // The sign for "voor" would open a tag in HTML, so it has to be escaped.
    EXPECT_EQ(ClsDatum(jaar(1900, dnVoor)).datumNaarHtml(), "&lt;1900");
}

// Every date that can be stored, written and read again. An unknown part may come back as one given as "?", and what
// holds no known part at all has no text.
TEST(Datum, ElkeDatumLeestTerug)
{
    // Makes 32 into 33 and month 13 into 14, so that two dates which differ only in the kind of
    // unknown compare as equal.
    const auto zonderSoortOnbekend = [](std::uint32_t datum) {
        ClsDatum d(datum);
        if (d.maandveld() == ClsDatum::maandVraagteken)
            d.zetMaandveld(ClsDatum::maandOnbekend);
        if (d.dagveld() == ClsDatum::dagVraagteken)
            d.zetDagveld(ClsDatum::dagOnbekend);
        return d.waarde();
    };
    // Years at the edges: where the number of digits changes, around the reform of 1582, centuries
    // with and without a leap day, and 16380, the last value below the one for an unknown year.
    QList<int> jaren{1,    4,    5,    12,   99,   100,  999,   1000,  1500, 1582,
                     1583, 1700, 1899, 1900, 2000, 9999, 10000, 16380, 16381};
    for (int j = 1901; j < 1930; ++j)
        jaren << j;
    int geteld = 0;
    for (const int j : std::as_const(jaren))
        for (int vooraf = 0; vooraf < 8; ++vooraf)
            for (int m = 1; m <= 14; ++m)
                for (int dag = 1; dag <= 33; ++dag) {
                    // The lowest bit of vooraf chooses before Christ and the two above it the
                    // qualifier: 5 is before Christ with qualifier 2.
                    const bool voorChristus = vooraf & 1;
                    // An unknown year is tried as the year 4, a leap year, because 29 February may
                    // stand in a date without a year.
                    if (m >= 1 && m <= 12 && dag <= 31 && dag > NsDatum::laatsteDag(m, j == 16381 ? 4 : j, false))
                        continue; // never stored: the reader drops such a day
                    if (m > 12 && dag > 31 && (j > 9999))
                        continue; // a year alone of five digits is read as day, month and year
                    const std::uint32_t datum = pak(dag, m, j, vooraf >> 1, voorChristus);
                    const QString text = ClsDatum(datum).datumNaarTekst();
                    const std::uint32_t terug = probeerGetypteDatum(text);
                    ASSERT_EQ(zonderSoortOnbekend(terug), zonderSoortOnbekend(datum))
                        << text.toStdString() << ' ' << toon(datum) << toon(terug);
                    // The comparison above lets a question mark pass for a part left out. This one
                    // makes sure that such a difference does not show when the date is written
                    // again.
                    ASSERT_EQ(ClsDatum(terug).datumNaarTekst(), text);
                    ++geteld;
                }
    // Guards against a skip that swallows too much: 48 years, 8 values of vooraf, 14 months and 33
    // days make 177408 combinations, of which fewer than 27408 may be left out.
    EXPECT_GT(geteld, 150000);

    // The words of a report, with or without the name of the day. "12 mei 65" may mean 1965, and "in 9 1900" says no
    // more that 9 was a day.
    for (const int j : {44, 800, 1583, 1991, 16381})
        for (int vooraf = 0; vooraf < 8; ++vooraf)
            for (int m = 1; m <= 14; ++m)
                for (const int dag : {1, 9, 25, 26, 31, 32, 33})
                    for (const bool metDag : {false, true}) {
                        const bool vC = vooraf & 1;
                        // Besides the cases named above, this skips a date without any known part,
                        // which has no text, and days past the end of their month, again with year
                        // 4 for the unknown year.
                        if ((j < 100 && !vC) || (m == 14 && dag <= 31) || (m > 12 && dag > 31 && j == 16381) ||

                            (m <= 12 && dag <= 31 && dag > NsDatum::laatsteDag(m, j == 16381 ? 4 : j, false)))
                            continue;
                        const std::uint32_t datum = pak(dag, m, j, vooraf >> 1, vC);
                        // With metDag the text can start with a feast and a weekday, as in "Eerste
                        // Kerstdag woensdag 25 december 1991". The strict reader has to accept
                        // those words when they fit the date.
                        const QString text = ClsDatum(datum).datumNaarTekst(dtmWoorden, metDag);
                        const std::uint32_t terug = probeerGetypteDatum(text);
                        ASSERT_EQ(zonderSoortOnbekend(terug), zonderSoortOnbekend(datum))
                            << text.toStdString() << ' ' << toon(datum) << toon(terug);
                    }
}

// A text is stored as it was meant, or refused with the forms that are allowed.
TEST(Datum, NeemtAanWatHeelBegrepenIs)
{
    // The strict reader refuses what can be meant in two ways or is understood in part. "12-5-65"
    // leaves the century open, but "12-5-0065" is the year 65, and so is "65" alone. "31-2-1900"
    // is refused instead of losing its day, and "15 maart" is not read as the year 15. A weekday
    // must agree with the date. Unknown parts may be tidied up: "?-?-1900" is shown as 1900.
    const struct {
        const char *text, *datum; // as it is shown then; empty: refused
    } rijen[] = {
        {"15 maart 1900", "15-03-1900"},
        {"15-3-1900", "15-03-1900"},
        {" 15/03/1900 ", "15-03-1900"},
        {"03.05.1900", "03-05-1900"},
        {"15 MAR 1900", "15-03-1900"},
        {"1 sept. 1900", "01-09-1900"},
        {"1 September, 1900", "01-09-1900"},
        {"op 3 mrt 1900", "03-03-1900"},
        {"15031900", "15-03-1900"},
        {"15031200", "15-03-1200"},
        {"1900-03-15", "15-03-1900"},
        {"maart 1900", "?-03-1900"},
        {"in mrt 1900", "?-03-1900"},
        {"3 1900", "?-03-1900"},
        {"1900 maart", "?-03-1900"},
        {"septembre 1900", "?-09-1900"},
        {"d\u00E9cembre 1900", "?-12-1900"},
        {"1900", "1900"},
        {"65", "65"},
        {"0", "0"},
        {"12-5-0065", "12-05-0065"},
        {"12 mei 0065", "12-05-0065"},
        {"v\u00F3\u00F3r 1900", "<1900"},
        {"V\u00D3\u00D3R 1900", "<1900"},
        {"n\u00E1 15 maart 1900", ">15-03-1900"},
        {"voor 1900", "<1900"},
        {"Voor 1900", "<1900"},
        {"<1900", "<1900"},
        {"before 1900", "<1900"},
        {"After 1900", ">1900"},
        {"ca. 1700", "±1700"},
        {"ca1700", "±1700"},
        {"± 1900", "±1900"},
        {"~1900", "±1900"},
        {"rond 1900", "±1900"},
        {"omstreeks mei 1900", "±?-05-1900"},
        {"cal 1900", "±1900"},
        {"na 1900", ">1900"},
        {"from 1900", "1900"},
        {"-500", "-500"},
        {"500 BC", "-500"},
        {"500 b.c.", "-500"},
        {"15 maart 44 vc", "-15-03-44"},
        {"? 1900", "1900"},
        {"?-?-1900", "1900"},
        {"?-3-1900", "?-03-1900"},
        {"?\?-?\?-1900", "1900"},
        {"?\?-03-1900", "?-03-1900"},
        {"15-?-1900", "15-?-1900"},
        {"15 maart ?", "15-03-?"},
        {"0-0-1900", "1900"},
        {"00-3-1900", "?-03-1900"},
        {"? -500", "? -500"},
        {"12 januarij 1811", "12-01-1811"},
        {"martii 1650", "?-03-1650"},
        {"? 15-03-1900", "? 15-03-1900"}, // the mark of a doubtful date

        {"5 mei '65", ""},
        {"5 mei 65", ""},
        {"12-5-65", ""},
        {"120565", ""},
        {"mei 65", ""},
        {"15 maart", ""},
        {"1890/1891", ""},
        {"1890/91", ""},
        {"1711/12", ""},
        {"voor 1708/9", ""},
        {"1699/00", ""},
        {"jansdag 1650", ""},
        {"maandag 1900", ""},
        {"1900 ±", ""},
        {"12-5-1900 <", ""},
        {"32-13-2050", ""},
        {"13-13-1900", ""},
        {"31-2-1900", ""},
        {"1900-02-30", ""},
        {"19000315", ""},
        {"20121225", ""}, // 25 December 2012 or 20 December 1225
        {"12-5-1965 of 1966", ""},
        {"15 maart 1900 te Delft", ""},
        {"voorjaar 1490", ""},
        {"najaar 1900", ""},
        {"tot 1900", ""},
        {"begin 1900", ""},
        {"12 mai 1900", ""},
        {"ju 1900", ""}, // June or July
        {"May 12, 1965", ""},
        {"12de mei 1965", ""},
        {"tussen 1900 en 1905", ""},
        {"1900?", ""},
        {"18..", ""},
        {"186-", ""},
        {"18__", ""},
        {"1900-", ""},
        {"+/- 1900", ""},
        {"-3-1900", ""}, // the day is left open; this is not before Christ
        {"--1900", ""},
        {"500 v.Chr.", ""},
        {"op maandag 18 december 1991", ""}, // a Wednesday
        {"ooit", ""},
        {"?", ""},
        {"?-?-?", ""},
        {"-", ""},
    };
    for (const auto& rij : rijen) {
        // A refused text gives 0, and 0 is written as an empty text, so one comparison serves both
        // kinds of row.
        EXPECT_EQ(ClsDatum(probeerGetypteDatum(rij.text)).datumNaarTekst(), rij.datum) << rij.text;
        if (!*rij.datum) {
            // The same refusal must reach the caller of leesGetypteDatum as an exception, or a
            // mistyped date would look like a field left empty.
            EXPECT_THROW(leesGetypteDatum(rij.text), EConvertError) << rij.text;
        }
    }
    // A blank text is no mistake: it means that there is no date, and gives 0 without an
    // exception.
    EXPECT_EQ(leesGetypteDatum(" "), 0u);
}

// Weekdays count from 1 for Sunday to 7 for Saturday. The reform skipped ten dates but no weekday,
// so Thursday 4 October 1582 is followed by Friday 15 October. A date before Christ gives -1, and
// one without a day gives 0.
TEST(Datum, WeekdagEnWeek)
{
    EXPECT_EQ(ClsDatum(15, 10, 1582).weekdag(), 6);
    EXPECT_EQ(ClsDatum(4, 10, 1582).weekdag(), 5);
    EXPECT_EQ(ClsDatum(1, 1, 2000).weekdag(), 7);
    EXPECT_EQ(ClsDatum(vC(15, 3, 50)).weekdag(), -1);
    EXPECT_EQ(ClsDatum(vC(15, 3, 50)).weeknummer(), -1);
    EXPECT_EQ(ClsDatum(maand(3, 1900)).weekdag(), 0);
    EXPECT_EQ(ClsDatum(15, 3, 0).weeknummer(), 0);

    // Two days of 1583 count from a year that had only 355.
    for (QDate dag(1583, 1, 3); dag.year() < 2030; dag = dag.addDays(1)) {
        const ClsDatum d(dag.day(), dag.month(), dag.year());
        // Qt counts from Monday 1 to Sunday 7. The remainder turns Sunday into 0, and adding 1
        // makes it 1, Monday 2 and Saturday 7.
        ASSERT_EQ(d.weekdag(), dag.dayOfWeek() % 7 + 1) << toon(d.waarde());
        ASSERT_EQ(d.weeknummer(), dag.weekNumber()) << toon(d.waarde());
    }
    // This Sunday still belongs to the last week of 1582, and that short year ends with week 51.
    EXPECT_EQ(ClsDatum(2, 1, 1583).weeknummer(), 51);
    // Week one is the week that holds 4 January and starts on its Monday, which can fall in the
    // year before: 29 December 2025 for 2026. In 2024 that Monday is 1 January itself.
    EXPECT_EQ(ClsDatum::beginWeekEen(2026), pak(29, 12, 2025));
    EXPECT_EQ(ClsDatum::beginWeekEen(2024), pak(1, 1, 2024));
}

TEST(Datum, TeltDagenOp)
{
    ClsDatum d(31, 1, 1999);
    EXPECT_EQ(d.telDagenOp(1), pak(1, 2, 1999));
    EXPECT_EQ(ClsDatum(31, 12, 1999).telDagenOp(1), pak(1, 1, 2000));
    EXPECT_EQ(ClsDatum(15, 1, 2001).telDagenOp(30), pak(14, 2, 2001));
    // January, February and March of 2001 have 90 days together. Day 1 plus 91 is day 92, the
    // second of April.
    EXPECT_EQ(ClsDatum(1, 1, 2001).telDagenOp(91), pak(2, 4, 2001));
    EXPECT_EQ(ClsDatum(pak(31, 12, 5, dnNa, true)).telDagenOp(1), pak(1, 1, 6));
    // Adds a duration of 2 days, 3 months and 1 year. The year becomes 2000, month 14 becomes
    // February 2001, and day 32 of that February, which has 28 days, is 4 March.
    EXPECT_EQ(ClsDatum(30, 11, 1999).telOp(pak(2, 3, 1)), pak(4, 3, 2001));
    // The marks for unknown parts are counted as plain numbers here: month 14 of 1999 is February
    // 2000, and day 33 of a month with 29 days is 4 March.
    EXPECT_EQ(ClsDatum(33, 14, 1999).telOp(0), pak(4, 3, 2000));
    // Across the reform, and within its month.
    EXPECT_EQ(ClsDatum(4, 10, 1582).telDagenOp(1), pak(15, 10, 1582));
    EXPECT_EQ(ClsDatum(25, 10, 1582).telDagenOp(1), pak(26, 10, 1582));
    // October 1582 has days 1 to 4 and 15 to 31, which is 4 + 17 = 21 days, so 21 days after the
    // first is the first of November.
    EXPECT_EQ(ClsDatum(1, 10, 1582).telDagenOp(21), pak(1, 11, 1582));
}

TEST(Datum, Kalenderregels)
{
    using namespace NsDatum;
    // The last argument means before Christ. The days dropped by the reform are missing from
    // October 1582 after Christ, and not from the year 1582 before Christ.
    EXPECT_EQ(dagenInMaand(10, 1582, false), 21);
    EXPECT_EQ(dagenInMaand(10, 1582, true), 31);
    // Up to the reform each fourth year is a leap year, so 1500 has 29 days in February.
    // Afterwards a century must be divisible by 400, which 1600 and 2000 are and 1700 is not.
    for (const int j : {1500, 1600, 2000})
        EXPECT_EQ(dagenInMaand(2, j, false), 29) << j;
    for (const int j : {1700, 1800, 1900, 2023})
        EXPECT_EQ(dagenInMaand(2, j, false), 28) << j;
    // There is no year 0 between 1 before and 1 after Christ, so the leap years before Christ are
    // 1, 5 and 45 instead of 4 and 44.
    for (const int j : {1, 5, 45})
        EXPECT_EQ(dagenInMaand(2, j, true), 29) << j;
    for (const int j : {2, 4, 44})
        EXPECT_EQ(dagenInMaand(2, j, true), 28) << j;
    // The marks for an unknown month, 13 and 14, have no days either, so a caller must not take 0
    // for the length of a real month.
    for (const int m : {0, 13, 14, -1, 15})
        EXPECT_EQ(dagenInMaand(m, 1900, false), 0) << m;

    const struct {
        int jaar, maand, dag;
    } pasen[] = {{2024, 3, 31}, {2025, 4, 20}, {2000, 4, 23}, {1818, 3, 22}, {1943, 4, 25}, {1583, 3, 31},
                 {1584, 4, 1},  {326, 4, 3},   {2100, 3, 28}, {4099, 4, 19}, {325, -7, -7}, {4100, -7, -7}};
    for (const auto& rij : pasen) {
        // The impossible start value shows whether anything was filled in. For 325 and 4100 both
        // must still be -7: outside 326 to 4099 berekenPaasdatum leaves its arguments alone, and a
        // caller has to set them first.
        int m = -7, d = -7;
        berekenPaasdatum(rij.jaar, m, d);
        EXPECT_TRUE(m == rij.maand && d == rij.dag) << rij.jaar << ": " << m << '/' << d;
    }

    // The moving feasts are counted from Easter. In 2024 that is 31 March: Good Friday is 2 days
    // earlier, Easter Monday 1 day later, Ascension Day 39, Whit Sunday 49 and Whit Monday 50 days
    // later. A qualifier does not take a feast away, but a date without a day, or one before
    // Christ, has none.
    const struct {
        std::uint32_t datum;
        eFeestdag feest;
    } feesten[] = {{pak(31, 3, 1582), fdGeen},
                   {pak(1, 1, 4100), fdGeen},
                   {pak(31, 3, 1583), fdPaaszondag},
                   {pak(10, 4, 1583), fdGeen},
                   {pak(29, 3, 2024), fdGoedeVrijdag},
                   {pak(1, 4, 2024), fdPaasmaandag},
                   {pak(9, 5, 2024), fdHemelvaart},
                   {pak(19, 5, 2024), fdPinksterzondag},
                   {pak(20, 5, 2024), fdPinkstermaandag},
                   {pak(25, 12, 1900, dnOmstreeks), fdEersteKerstdag},
                   {pak(31, 12, 1900), fdOudejaarsdag},
                   {maand(3, 2024), fdGeen},
                   {vC(25, 12, 1900), fdGeen},
                   {0, fdGeen}};
    for (const auto& rij : feesten)
        EXPECT_EQ(geefFeestdag(rij.datum), rij.feest) << toon(rij.datum);
}

// This is the order for sorting. No date comes first, then the years before Christ from old to
// young, then dates with an unknown year, then the rest. "Omstreeks" counts as exact. "Na 5 mei"
// and "voor 6 mei" are equal, since both lie between the same two days, and "na 1900" comes after
// the last day of 1900.
TEST(Datum, SorteertInEenVolgorde)
{
    // Each comes before the next; within a row they are equal.
    const std::vector<std::vector<std::uint32_t>> rijen = {
        {0},
        {jaar(100, dnExact, true)},
        {jaar(50, dnExact, true)},
        {vC(1, 1, 50)},
        {vC(1, 3, 50)},
        {pak(33, 14, 16381)},
        {pak(1, 1, 16381)},
        {jaar(1900, dnVoor)},
        {jaar(1900), jaar(1900, dnOmstreeks), pak(0, 0, 1900), maand(13, 1900)},
        {pak(1, 1, 1900)},
        {maand(5, 1900, dnVoor)},
        {maand(5, 1900), maand(5, 1900, dnOmstreeks)},
        {maand(5, 1900, dnNa)},
        {pak(1, 5, 1900)},
        {pak(5, 5, 1900), pak(5, 5, 1900, dnOmstreeks)},
        {pak(5, 5, 1900, dnNa), pak(6, 5, 1900, dnVoor)},
        {pak(6, 5, 1900)},
        {pak(31, 12, 1900)},
        {pak(31, 12, 1900, dnNa)},
        {jaar(1900, dnNa)},
        {jaar(1901)},
    };
    for (std::size_t i = 0; i < rijen.size(); ++i)
        for (std::size_t j = 0; j < rijen.size(); ++j)
            for (const std::uint32_t a : rijen[i])
                for (const std::uint32_t b : rijen[j])
                    EXPECT_EQ(NsDatum::vergelijkDatums(a, b), i < j ? -1 : i > j) << toon(a) << toon(b);
    EXPECT_EQ(NsDatum::vergelijkDatums(pak(25, 10, 1582, dnNa), pak(26, 10, 1582)), -1);
}

// Unlike the sorting order, this comparison treats a year or month as equal to a day within it:
// 1900 and 5 May 1900 give 0. An unknown year makes the answer uncertain, whatever the result. An
// empty date falls between the years before and after Christ here, not in front of both.
TEST(Datum, VergelijktMetZekerheid)
{
    const struct {
        std::uint32_t a, b;
        int uitslag;
        bool zeker;
    } rijen[] = {
        {jaar(1900, dnVoor), jaar(1900, dnNa), -1, true},
        {jaar(1900), jaar(1900, dnOmstreeks), 0, true},
        {jaar(1900, dnNa), jaar(1900), 1, true},
        {jaar(1900), pak(5, 5, 1900), 0, true},
        {maand(5, 1900), pak(5, 5, 1900), 0, true},
        {pak(5, 5, 16381), pak(1, 1, 1900), -1, false},
        {pak(5, 5, 1900), pak(1, 1, 16381), 1, false},
        {pak(5, 5, 16381), pak(1, 1, 16381), 0, false},
        {jaar(100, dnExact, true), jaar(50, dnExact, true), -1, true},
        {vC(1, 3, 100), vC(1, 1, 100), -1, true},
        {jaar(100, dnVoor, true), jaar(100, dnExact, true), 1, true},
        {0, jaar(1900), -1, true},
        {0, jaar(50, dnExact, true), 1, true},
        {pak(5, 5, 0), pak(5, 5, 1), -1, true},
        {pak(5, 5, 1900), pak(6, 5, 1900), -1, true},
    };
    for (const auto& rij : rijen) {
        // Starts as the opposite of what is expected, so the test also fails when vergelijk does
        // not fill it in.
        bool zeker = !rij.zeker;
        EXPECT_EQ(ClsDatum(rij.a).vergelijk(rij.b, &zeker), rij.uitslag) << toon(rij.a) << toon(rij.b);
        EXPECT_EQ(zeker, rij.zeker) << toon(rij.a) << toon(rij.b);
    }
}

// "Voor" and "na" become the neighbouring exact date, one step of the smallest part that is known:
// a year, a month or a day. So "na 28 februari 1900" becomes 1 March, as 1900 has no leap day, and
// "voor januari 1900" becomes December 1899. Before Christ an earlier year has a higher number.
// "Omstreeks" and a date with an unknown year stay as they are.
TEST(Datum, WordtDeNaasteExacte)
{
    const struct {
        std::uint32_t van, naar;
    } rijen[] = {
        {jaar(1900, dnNa), jaar(1901)},
        {jaar(1900, dnVoor), jaar(1899)},
        {maand(3, 1900, dnVoor), maand(2, 1900)},
        {maand(1, 1900, dnVoor), maand(12, 1899)},
        {maand(12, 1900, dnNa), maand(1, 1901)},
        {pak(31, 12, 1900, dnNa), pak(1, 1, 1901)},
        {pak(28, 2, 1900, dnNa), pak(1, 3, 1900)},
        {pak(1, 1, 1900, dnVoor), pak(31, 12, 1899)},
        {pak(1, 3, 1900, dnVoor), pak(28, 2, 1900)},
        {pak(1, 11, 1582, dnVoor), pak(31, 10, 1582)},
        {jaar(1, dnVoor), jaar(0)},
        {jaar(0, dnVoor), jaar(1, dnExact, true)},
        {jaar(1, dnVoor, true), jaar(2, dnExact, true)},
        {jaar(1900, dnOmstreeks), jaar(1900, dnOmstreeks)},
        {pak(5, 5, 16381, dnNa), pak(5, 5, 16381, dnNa)},
    };
    for (const auto& rij : rijen) {
        ClsDatum d(rij.van);
        d.naarExacteDatum();
        EXPECT_EQ(d.waarde(), rij.naar) << toon(rij.van) << toon(d.waarde());
    }
}

// A duration is packed like a date, with days, months and years in its fields, and does not depend
// on which date is given first. From 15 June 1900 to 14 June 1950 the days give 14 - 15 + 30 = 29,
// the borrowed month leaves 11 months, and the borrowed year 49 years. From 10 before Christ to 5
// after one year less is counted, as there is no year 0.
TEST(Datum, VerschilInJarenMaandenEnDagen)
{
    // The answer when both dates are "voor" or both are "na": neither end is fixed, so nothing can
    // be said of the time between. With one open end there is still a limit: from "voor 1900" to
    // 1950 is more than 50 years, from "na 15 juni 1900" to 15 June 1950 less than 50.
    constexpr std::uint32_t onbegrensd = pak(0, 0, 16381);
    const struct {
        std::uint32_t a, b, duur;
    } rijen[] = {
        {pak(31, 1, 1900), pak(1, 3, 1900), pak(1, 1, 0)},
        {pak(1, 3, 1900), pak(31, 1, 1900), pak(1, 1, 0)},
        {pak(15, 6, 1900), pak(15, 6, 1900), 0},
        {pak(15, 6, 1900), pak(14, 6, 1950), pak(29, 11, 49)},
        {vC(15, 3, 10), vC(15, 1, 5), pak(0, 10, 4)},
        {vC(15, 3, 10), pak(15, 1, 5), pak(0, 10, 13)},
        {jaar(1900, dnVoor), jaar(1950, dnVoor), onbegrensd},
        {jaar(1900, dnNa), jaar(1950, dnNa), onbegrensd},
        {jaar(1900, dnVoor), jaar(1950), pak(33, 14, 50, dnNa)},
        {pak(15, 6, 1900, dnNa), pak(15, 6, 1950), pak(0, 0, 50, dnVoor)},
        {maand(12, 1900), pak(15, 6, 1950), pak(33, 6, 49)},
        {pak(15, 12, 16381), pak(15, 6, 1950), pak(0, 6, 16382)},
        {pak(0, 0, 1900), pak(15, 6, 1950), pak(15, 6, 50)},
        {pak(25, 10, 1582), pak(5, 11, 1582), pak(11, 0, 0)},
    };
    for (const auto& rij : rijen) {
        const std::uint32_t duur = NsDatum::verschilTussenDatums(rij.a, rij.b);
        EXPECT_EQ(duur, rij.duur) << toon(rij.a) << toon(rij.b) << " gives " << toon(duur);
    }
}

TEST(Datum, Jaartallen)
{
    EXPECT_EQ(ClsDatum(jaar(1900, dnNa)).jaar(), 0);
    EXPECT_EQ(ClsDatum(jaar(1900, dnVoor)).jaar(), 1900);
    EXPECT_EQ(ClsDatum(jaar(500, dnExact, true)).jaar(), -500);
    // The mark for an unknown year must not come out as if it were the year 16381.
    EXPECT_EQ(ClsDatum(pak(1, 1, 16381)).jaartal(), 0);
    // Without arguments a date is today by the clock of the test world.
    EXPECT_EQ(ClsDatum().waarde(), pak(15, 6, 2026));
}

// Hours, minutes, seconds and hundredths may be separated by a colon, a point or a space, and a
// part left out counts as zero. Midnight is kept as one hundredth past, so that it differs from no
// time at all. "24:00" is midnight too, but "24:30" is refused.
TEST(Tijd, LeestEnSchrijft)
{
    const struct {
        const char* text;
        const char* vorm; // with hundredths
    } rijen[] = {{"12", "12:00:00:00"},
                 {"12.30", "12:30:00:00"},
                 {"12 30", "12:30:00:00"},
                 {"12:", "12:00:00:00"},
                 {":30", "00:30:00:00"},
                 {"1:2:3:4", "01:02:03:04"},
                 {"0", "00:00:00:01"},
                 {"24:00", "00:00:00:01"},
                 {"0:0:0:0", "00:00:00:01"},
                 {"1230", ""},
                 {"::", ""},
                 {" 12:30", ""},
                 {"24:30", ""},
                 {"23:60", ""},
                 {"12:30:15:100", ""},
                 {"1:2:3:4:5", ""},
                 {"", ""},
                 {"99999999999:00", ""},
                 {"12:half", ""},
                 {"12:-5", ""}};
    for (const auto& rij : rijen)
        EXPECT_EQ(ClsTijd(0u).tekstNaarTijd(rij.text).tijdNaarTekst(3), rij.vorm) << rij.text;

    // The extra hundredth of midnight shows in form 3 only. A form number that does not exist
    // gives an empty text.
    const ClsTijd middernacht = ClsTijd(0u).tekstNaarTijd("00:00");
    const char* vormen[] = {"00", "00:00", "00:00:00", "00:00:00:01", "0000"};
    for (int formaat = 0; formaat < 5; ++formaat)
        EXPECT_EQ(middernacht.tijdNaarTekst(formaat), vormen[formaat]);
    EXPECT_EQ(middernacht.tijdNaarTekst(5), "");
}

TEST(Tijd, Verstreken)
{
    const ClsTijd begin = ClsTijd(0u).tekstNaarTijd("23:59:59:99");
    // Ten milliseconds are one hundredth past midnight. From 23:59:59:99 that is 2 hundredths, so
    // verstreken must count on into the next day and not give a negative time.
    testwereld().tijd = QDateTime(QDate(2026, 6, 15), QTime(0, 0, 0, 10));
    EXPECT_EQ(begin.verstreken().tijdNaarTekst(3), "00:00:00:02");
    // Without a date vergelijk looks at the clock time alone, so the start is later than the
    // present moment.
    EXPECT_EQ(begin.vergelijk(ClsTijd()), 1);
}

TEST(Tijd, MomentSchuiftOverDagenHeen)
{
    const auto moment = [](std::uint32_t datum, const char* tijd) {
        return ClsDatumEnTijd(datum, ClsTijd(0u).tekstNaarTijd(tijd));
    };
    ClsDatumEnTijd a = moment(pak(31, 12, 2019), "23:55");
    a.telTijdOp(0, 10, 0, 0);
    EXPECT_EQ(a.alsTekst(), "01-01-2020 00:05:00:00");
    ClsDatumEnTijd b = moment(pak(1, 3, 2020), "00:10");
    // Ten past twelve minus thirty minutes passes midnight backwards, and the day before 1 March
    // 2020 is a leap day.
    b.telTijdOp(0, -30, 0, 0);
    EXPECT_EQ(b.alsTekst(), "29-02-2020 23:40:00:00");
    // The hundredths must come through the addition unchanged.
    ClsDatumEnTijd c = moment(pak(1, 3, 2020), "12:00:00:57");
    c.telTijdOp(0, 10, 0, 0);
    EXPECT_EQ(c.alsTekst(), "01-03-2020 12:10:00:57");
    // With 1 January 1899, no date or a month without a day, telTijdOp changes nothing: the hour
    // stays 12 instead of becoming 13, and the date keeps its value.
    for (const std::uint32_t datum : {pak(1, 1, 1899), 0u, maand(3, 2020)}) {
        ClsDatumEnTijd d = moment(datum, "12:00");
        d.telTijdOp(1, 0, 0, 0);
        EXPECT_EQ(d.tijd.uur(), 12);
        EXPECT_EQ(d.datum.waarde(), datum);
    }
    EXPECT_EQ(moment(maand(3, 2020), "12:00").vergelijk(moment(pak(5, 3, 2020), "13:00")), -1);
    EXPECT_EQ(ClsDatumEnTijd().alsTekst(), "15-06-2026 12:00:00:00");
}
