/*
 * Runs GEDCOM text through ClsGedcomLezer and checks the lines, record lists, numbers and log
 * messages that come out, with separate table checks for tag lookup, ANSEL conversion and date
 * phrases. The tests that need the reader share one fixture: it loads the text, has the character
 * set and then the whole text checked, and collects what the reader logs. After that a test looks
 * records up or positions the reader with gaNaar and steps through the lines. A refused text
 * surfaces as an Exception, so nothing can be walked until loading has succeeded.
 */
#include "dates/clsDatum.h"
#include "gedcom/ansel.h"
#include "gedcom/clsGedcomLezer.h"
#include "gedcom/gedcomDatum.h"
#include "hulp/echtebestanden.h"
#include "hulp/testomgeving.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"
#include "services/nsTekstbestand.h"
#include <QFile>
#include <QRegularExpression>
#include <random>

namespace
{
struct Gedcom : testing::Test {
    Gedcom()
    {
        // The flag sorts each message into one of two lists, so a test can require that fouten is
        // empty while regels still holds the ordinary progress lines.
        lezer.opLog = [this](const QString& text, bool fout) { (fout ? fouten : regels) << text; };
    }
    // The three calls build on each other, and an exception from one skips the rest. The encoding
    // is a plain int so that a test can also pass a value outside the enumeration, such as -1.
    void lees(const QString& tekst, int codering = tcUtf8)
    {
        lezer.zetTekst(tekst, codering);
        lezer.controleerKarakterset();
        lezer.controleerBestand();
    }
    void leesBestand(const QString& pad)
    {
        eTekstcodering codering{};
        const QString tekst = NsBestand::LeesTekstBestandInBuffer(pad, codering);
        lees(tekst, codering);
    }
    void leesRegels(const QString& tekst) { lees(QStringLiteral("0 HEAD\n1 CHAR UTF-8\n") + tekst); }
    // The message with which the character set is refused, empty when it is not.
    QString weigering(const QString& headChar, int codering, const QString& rest = {})
    {
        try {
            lees(QStringLiteral("0 HEAD\r\n1 CHAR %1\r\n").arg(headChar) + rest, codering);
        } catch (const Exception& fout) {
            return fout.Message;
        }
        return {};
    }
    // Every line from the third on, as "level tag[ pointer][ =value]".
    QStringList wandel()
    {
        QStringList uit;
        // gaNaar takes the number of lines to skip, so the next volgendeRegel reads the third
        // line, just past HEAD and CHAR.
        lezer.gaNaar(2);
        while (lezer.volgendeRegel()) {
            const ClsGedcomLine& r = lezer.regel();
            // A null value and an empty one print differently: a bare "1 BIRT" has no "=", while a
            // line holding just a pointer ends in " =".
            uit << QString::number(r.niveau) + u' ' + r.tagtekst.toString() +
                       (r.wijzer.isEmpty() ? QString() : u' ' + r.wijzer.toString()) +
                       (r.waarde.isNull() ? QString() : QStringLiteral(" =") + r.waarde);
        }
        return uit;
    }

    ClsGedcomLezer lezer;
    QStringList regels, fouten;
};

// Turns a date in the notation of ClsDatum, such as "±1900" or "<3-5-1850", into its packed value,
// so the expected dates can be written readably.
std::uint32_t datum(const char* text)
{
    return ClsDatum(0u).tekstNaarDatum(text, true).waarde();
}
} // namespace

TEST_F(Gedcom, TagsInElkeSchrijfwijze)
{
    using ClsGedcomTagList::zoek;
    EXPECT_EQ(zoek(u"EMAIL"), 54);
    EXPECT_EQ(zoek(u"EMAI"), 54);
    EXPECT_EQ(zoek(u"_TITL3"), gtTITL);
    EXPECT_EQ(zoek(u"_COMM"), gtNOTE);
    EXPECT_EQ(zoek(u"_DATE"), 45);
    EXPECT_EQ(zoek(u"_OBJE"), 204);
    EXPECT_EQ(zoek(u"_KWISTEL_ID"), 148);
    EXPECT_EQ(zoek(u"_ANDERS"), gtOnbekend);
    // The tag comes back in capitals but not shortened to its four-letter form, and the doubled @
    // in the value becomes a single one.
    leesRegels(QStringLiteral("1 Email a@@b.nl"));
    EXPECT_EQ(wandel(), QStringList("1 EMAIL =a@b.nl"));
}

TEST_F(Gedcom, RegelsEnWaarden)
{
    // The text mixes CRLF, a lone CR and LF, all of which end a line. After CONT one space is the
    // separator and further spaces belong to the text, so three spaces leave an indent of two. A
    // value is joined before @@ is reduced: "ingesprongen@" plus "@b" first gives "@@b" and then
    // "@b".
    leesRegels(QStringLiteral("0 @i1@ indi\r\n"
                              "1 NAME   Jan  /Jansen/  \r\n"
                              "   \r\n\r\n"
                              "1 BIRT\r\n"
                              "\t2 PLAC Ede\r"
                              "1 NOTE @N1@\n"
                              "1 NOTE @@N1@@ is tekst\n"
                              "1 NOTE @home is tekst\n"
                              "1 NOTE Eerste \n"
                              "2 CONC regel\n"
                              "2 CONT\n"
                              "2 CONT   ingesprongen@\n"
                              "3 CONC @b\n"
                              "2 SOUR x\n"
                              "0 @N1@ NOTE\n"
                              "1 CONC tekst\n"
                              "0 TRLR\n"
                              "1 NOTE nooit gelezen"));
    // For a record line the tag text is the cross-reference itself, in capitals. CONC and CONT
    // lines do not appear separately because they are merged into the line above, and nothing
    // after TRLR is returned.
    EXPECT_EQ(wandel(),
              QStringList({"0 @I1@", "1 NAME =Jan  /Jansen/", "1 BIRT", "2 PLAC =Ede",
                           "1 NOTE @N1@ =", "1 NOTE =@N1@ is tekst", "1 NOTE =@home is tekst",
                           "1 NOTE =Eerste regel\r\n\r\n  ingesprongen@b", "2 SOUR =x", "0 @N1@ =tekst", "0 TRLR"}));
    EXPECT_EQ(fouten, QStringList());
}

TEST_F(Gedcom, RecordsMetHunNummers)
{
    lezer.volgendePersoonId = 41;
    // The counter lives inside the mutable lambda, so the first family gets 7 and the second 8.
    // Persons are numbered by the reader itself, from 41 upwards.
    lezer.nieuwRelatieId = [id = 7u]() mutable { return id++; };
    leesRegels(QStringLiteral("0 @F1@ FAM\n1 HUSB @I1@\n1 WIFE @I2@\n1 CHIL @I3@\n"
                              "0 @F2@ FAM\n1 HUSB @I1@\n1 CHIL @I2@\n1 CHIL @I3@\n"
                              "0 @I1@ INDI\n1 NOTE a\n1 SOUR b\n1 OBJE\n0 @I2@ INDI\n0 @I2@ INDI\n0 @N1@ NOTE n\n"));
    EXPECT_EQ(lezer.zoekXreference(u"@F2@")->id, 8u);
    EXPECT_EQ(lezer.zoekXreference(u"@I1@")->id, 41u);
    EXPECT_EQ(lezer.zoekXreference(u"@N1@")->id, 0u);
    EXPECT_EQ(lezer.zoekXreference(u"@X@"), nullptr);
    // Two records with one cross-reference are two persons; pointers mean the last.
    ASSERT_EQ(lezer.indirecords().size(), 3u);
    EXPECT_EQ(lezer.indirecords()[1].id, 42u);
    EXPECT_EQ(lezer.zoekXreference(u"@I2@")->id, 43u);
    EXPECT_EQ(regels.mid(regels.size() - 7),
              QStringList({"GEDCOM-bestand controleren gereed", "Personen: 3", "Families: 2", "Notities: 1",
                           "Bronnen: 1", "Materiaal: 1", "Koppelingen: 5"}));

    // The stored line number is that of the record line, so one volgendeRegel is needed to stand
    // on it before volgendeOnder(0) can walk the lines beneath.
    lezer.gaNaar(lezer.famrecords()[1].regel);
    ASSERT_TRUE(lezer.volgendeRegel());
    QStringList onder;
    while (lezer.volgendeOnder(0))
        onder << lezer.regel().wijzer.toString();
    EXPECT_EQ(onder, QStringList({"@I1@", "@I2@", "@I3@"}));
    // The failed volgendeOnder did not consume the line that ended its loop, so this call still
    // gets @I1@. slaRegelOver then passes the three lines below it, and the next line read is
    // @I2@.
    ASSERT_TRUE(lezer.volgendeRegel());
    lezer.slaRegelOver();
    ASSERT_TRUE(lezer.volgendeRegel());
    EXPECT_EQ(lezer.regel().tagtekst.toString(), "@I2@");
}

TEST_F(Gedcom, MeldtWatNietTeLezenIs)
{
    leesRegels(QStringLiteral("1 _VREEMD a\n1 _VREEMD b\n\nlosse tekst\n1\n0 @L1@ _LOC\n0 @D1@ DATE\n"
                              "1 DATE ergens in mei\n1 _DATE EMPTY\n99999999999 NAME\n\x1A"));
    EXPECT_EQ(fouten, QStringList({"GEDCOM-structuur onjuist op regel 6", "Regel 7 is leeg",
                                   "GEDCOM-structuur onjuist op regel 9", "GEDCOM-structuur onjuist op regel 12",
                                   "Niet overgenomen: records van de soort _LOC, die Kwistel niet kent (1)"}));

    // A converter may walk over a line twice.
    fouten.clear();
    wandel();
    wandel();
    EXPECT_EQ(fouten, QStringList("Datum niet begrepen op regel 10: ergens in mei"));
}

TEST_F(Gedcom, StoptOpVerzoek)
{
    // The stop request comes from within the progress callback, so it takes effect only if the
    // reader reports progress and looks at status again while it is still counting lines.
    lezer.opVoortgang = [this](int, int positie) {
        if (positie > 0)
            lezer.status = ClsGedcomLezer::stoppen;
    };
    leesRegels(QStringLiteral("1 NOTE x\n").repeated(100'000));
    EXPECT_LT(lezer.aantalRegels(), 10'000u);
    // The closing "gereed" line and the totals must be absent after a stop.
    EXPECT_EQ(regels.last(), "GEDCOM-bestand controleren");
}

TEST_F(Gedcom, KaraktersetMoetKloppen)
{
    // Plain ASCII is every encoding at once.
    for (const char* naam : {"ANSEL", "ASCII", "ANSI", "UTF-8", "utf8"})
        EXPECT_EQ(weigering(naam, tcUtf8), "") << naam;
    EXPECT_EQ(weigering("UNICODE", tcUtf16le), "");
    // The text was decoded as ANSI, so U+00E2 stands for byte E2, the ANSEL acute accent, which
    // precedes its letter. The walk below shows that the reader converted it to é.
    EXPECT_EQ(weigering("ANSEL", tcAnsi, QStringLiteral("0 @I1@ INDI\r\n1 NAME Ren\u00E2e")), "");
    EXPECT_EQ(wandel(), QStringList({"0 @I1@", "1 NAME =René"}));

    const QString advies = " Maak het bestand in het andere programma opnieuw, als GEDCOM 5.5.1 met de tekenset UTF-8.";
    const QString ongelijk =
        "Encoding van het bestand (%1) komt niet overeen met de encoding in tag HEAD.CHAR (%2)." + advies;
    // One letter outside ASCII is enough for a refusal here, whereas the same header with pure
    // ASCII text was accepted above.
    EXPECT_EQ(weigering("ANSEL", tcUtf8, "1 NOTE é"), ongelijk.arg("UTF-8 (geen BOM)", "ANSEL"));
    EXPECT_EQ(weigering("UTF-16", tcAnsi), ongelijk.arg("ANSI", "UTF16"));
    EXPECT_EQ(weigering("IBMPC", tcAnsi),
              "Kwistel ondersteunt encoding IBMPC niet. De GEDCOM kan niet geïmporteerd worden." + advies);
    EXPECT_EQ(weigering("UTF-8", -1), "Karakterset ontbreekt.");
    EXPECT_THROW(lees("", tcUtf8), Exception);
    // Two spaces before CHAR are enough to make loading fail.
    EXPECT_THROW(lees("0 HEAD\n1  CHAR UTF-8\n"), Exception);
}

TEST_F(Gedcom, AnselHoudtElkeLetter)
{
    // The literals are split because a hex escape takes in every hex digit that follows: "\xE2e"
    // would be one escape. An accent before a space, a line end or the end of the text is dropped,
    // and doubled @ signs pass through untouched.
    const struct {
        const char* bytes;
        const char16_t* text;
    } rijen[] = {
        {"\xE2"
         "e \xE8"
         "y\xE8"
         "Y",
         u"é ÿŸ"},
        {"\xE9"
         "s\xA1\xB1\xA3\xB3",
         u"šŁłÐđ"},
        {"\xE3\xE2"
         "a",
         u"ấ"},
        {"\xE4"
         "q",
         u"q\u0303"}, // no character of its own
        {"\xE2 a\xE2\r\nb\xE2", u" a\r\nb"},
        {"\xA2\xA5\xA6\xB2\xB5\xB6\xB9\xC3\xC7\xC8\xCF@@", u"ØÆŒøæœ£©ß€ß@@"},
    };
    for (const auto& rij : rijen) {
        QString text = NsTekst::vanAnsi(rij.bytes);
        NsAnsel::naarTekst(text);
        EXPECT_EQ(text, QStringView(rij.text).toString());
    }
}

TEST_F(Gedcom, Datumwaarden)
{
    // An empty string means that side of the period is not known. In double years the second year
    // counts when it directly follows the first: 1731/32 gives 1732 and 1699/00 gives 1700, but
    // 1712/15 stays 1712.
    const struct {
        const char *waarde, *begin, *einde;
    } rijen[] = {
        {"12 MAY 1900", "12-5-1900", "12-5-1900"},
        {"12 OCTOBER 1900", "12-10-1900", "12-10-1900"},
        {"12 oktober 1900", "12-10-1900", "12-10-1900"},
        {"abt 1900", "±1900", "±1900"},
        {"FROM 1900 TO 1910", "1900", "1910"},
        {"FROM 1900", "1900", ""},
        {"TO 1910", "", "1910"},
        {"BET 1850 AND 1860", "1850", "1860"},
        {"BETWEEN 1850 AND 1860", "1850", "1860"},
        {"BET OCT 1850 AND 3 OCT 1860", "10-1850", "3-10-1860"},
        {"5 AUG 1100 B.C.", "-5-8-1100", "-5-8-1100"},
        {"1900-03-15", "15-3-1900", "15-3-1900"},
        {"11 FEB 1731/32", "11-2-1732", "11-2-1732"},
        {"13 JAN 1699/00", "13-1-1700", "13-1-1700"},
        {"13 JAN 1712/15", "13-1-1712", "13-1-1712"}, // a slip of the pen
        {"BET 5 APR 1712/13 AND 1714/15", "5-4-1713", "1715"},
        {"@#DJULIAN@ 5 MAR 1600", "5-3-1600", "5-3-1600"},
        {"@#DHEBREW@ 2 TVT 5758", "", ""},
        {"12 MAY 1900 (2 to 3 hours)", "12-5-1900", "12-5-1900"},
        {"INT 31 DEC 1997 (old year's day)", "31-12-1997", "31-12-1997"},
        {"(unknown)", "", ""},
        {"12 mai 1900", "12-?-1900", "12-?-1900"},
        {"1900 OR 1901", "", ""},
        {"1030 or 36", "", ""},
        {"918 or 19", "", ""},
        {"10 or 112", "", ""},
        {"soon bef. 4 March 1304", "", ""},
        {"1 or 2 MAY 1900", "", ""},
        {"BEFORE 1900", "", ""},
        {"1056/1060", "", ""},
        {"12 MAR 1637/1638", "12-3-1638", "12-3-1638"},
        {"FROM ABT 1850", "±1850", ""},
        {"TO BEF 3 MAY 1850", "", "<3-5-1850"},
        {"FROM 1900 TO 1910 OR 11", "1900", ""},
        {"31-2-1853", "31-2-1853", "31-2-1853"},
        {"ABT 00-00-1853", "±0-0-1853", "±0-0-1853"},
        {"1900 MAY", "", ""},
        {"5 AUG 17__", "", ""},
        {"18..", "", ""},
        {"186-", "", ""},
        {"-3-1900", "", ""},
        {"12/5/50", "", ""},
        {"19000512", "", ""},
        {"12051900", "12-5-1900", "12-5-1900"},
        {"12 MAY 50", "12-5-50", "12-5-50"},
        {"BET 5 AND 10 MAY 1900", "", "10-5-1900"},
        {"5 VEND 0010", "", ""},
        {"18 to 26 BC", "-18", "-26"},
        {"", "", ""},
    };
    for (const auto& rij : rijen) {
        const GedcomDatum gelezen = leesGedcomDatum(QString(rij.waarde));
        // Both sides go through datumNaarTekst, so the comparison is of the dates as displayed and
        // a failure prints readable text.
        EXPECT_EQ(ClsDatum(gelezen.begin).datumNaarTekst(), ClsDatum(datum(rij.begin)).datumNaarTekst()) << rij.waarde;
        EXPECT_EQ(ClsDatum(gelezen.einde).datumNaarTekst(), ClsDatum(datum(rij.einde)).datumNaarTekst()) << rij.waarde;
        // Marks the inputs that hold more than the parsed dates can express, such as a remark in
        // brackets or an unrecognised month. A new row of that kind must match this pattern, or
        // the zegtMeer check fails.
        static const QRegularExpression meer(QStringLiteral("[(/]|JULIAN|mai|OR |^31-2|00-00"));
        // Without a begin date the flag is not checked, so a row like "TO BEF 3 MAY 1850" tests
        // its dates alone.
        if (gelezen.begin) {
            EXPECT_EQ(gelezen.zegtMeer, QString(rij.waarde).contains(meer)) << rij.waarde;
        }
    }
}

TEST_F(Gedcom, EchteBestanden)
{
    leesBestand(bontGedcombestand());
    EXPECT_EQ(lezer.indirecords().size(), 7u);
    // One past the record line, so that the next read gives the first line beneath it.
    lezer.gaNaar(lezer.zoekXreference(u"@I6@")->regel + 1);
    ASSERT_TRUE(lezer.volgendeRegel());
    EXPECT_EQ(lezer.regel().waarde, "Pål /Sørensen/");

    // Without the folder the test ends here and still passes, having covered just the first file.
    const QString map = mapMetEchteBestanden();
    if (map.isEmpty())
        return;
    leesBestand(map + "royal92.ged");
    EXPECT_EQ(lezer.indirecords().size(), 3010u);
    EXPECT_EQ(lezer.famrecords().size(), 1422u);

    // This file says of each diacritic which character it is, and shows it on every letter.
    leesBestand(map + "torture551.ged");
    lezer.gaNaar(lezer.zoekXreference(u"@N24@")->regel);
    ASSERT_TRUE(lezer.volgendeRegel());
    const QRegularExpression uitleg("^code: .*, ([0-9A-F]{4})\\)");
    int letters = 0;
    QChar diacriet;
    for (const QString& regel : lezer.regel().waarde.split("\r\n")) {
        // A heading line carries the code point as four hex digits and sets the mark expected on
        // the lines after it. Lines before the first heading are ignored, as diacriet is then
        // still null.
        if (const auto treffer = uitleg.match(regel); treffer.hasMatch()) {
            diacriet = QChar(treffer.captured(1).toUShort(nullptr, 16));
        } else if (!diacriet.isNull()) {
            // Decomposition splits an accented letter into its base letter and its mark, so
            // anything that is neither ASCII nor the announced mark was converted wrongly.
            for (const QChar c : regel.trimmed().normalized(QString::NormalizationForm_D)) {
                ASSERT_TRUE(c.unicode() < 0x80 || c == diacriet) << regel.toStdString();
                letters += c == diacriet;
            }
        }
    }
    // 29 marks, each on 26 letters in both cases, make 1508.
    EXPECT_EQ(letters, 29 * 52);
}

// Whatever bytes come in, every line can be walked.
TEST_F(Gedcom, OverleeftElkBestand)
{
    const QString goed = QStringLiteral("0 HEAD\r\n1 CHAR UTF-8\r\n0 @I1@ INDI\r\n1 NAME Jan /Jansen/\r\n2 CONC x\r\n"
                                        "1 BIRT\r\n2 DATE BET 1 OCT 1900 AND @#DJULIAN@ 1910/11\r\n1 FAMC @F1@\r\n"
                                        "0 @F1@ FAM\r\n1 CHIL @I1@\r\n0 TRLR\r\n");
    const QString stukken[] = {"@",      "@@", "\r", "\n", "\r\n", " ", "\t", "0 ",
                               "1 CONT", "@#", "/",  "(",  "TO",   "9", "é"};
    // The fixed seed makes the rounds identical on each run, so a failing one can be reproduced.
    std::mt19937 toeval(4);
    lezer.opLog = nullptr;
    for (int ronde = 0; ronde < 3000; ++ronde) {
        QString text = goed;
        // Counting from a value of 0 to 7 down to 0 gives one to eight edits, each removing up to
        // five characters or inserting one fragment.
        for (int n = int(toeval() % 8); n >= 0; --n) {
            const auto plaats = qsizetype(toeval() % std::size_t(text.size()));
            if (toeval() % 2)
                text.remove(plaats, qsizetype(toeval() % 6));
            else
                text.insert(plaats, stukken[toeval() % std::size(stukken)]);
            // An empty text would make the next modulo divide by zero.
            if (text.isEmpty())
                break;
        }
        try {
            // A refusal by exception is an acceptable outcome, since edits can damage the header.
            // Only texts that load go on to the walk.
            lees(text);
        } catch (const Exception&) {
            continue;
        }
        lezer.gaNaar(0);
        std::uint32_t aantal = 0;
        while (lezer.volgendeRegel())
            ++aantal;
        // The walk must end and may return fewer lines than were counted, because continuation and
        // blank lines are not returned separately.
        ASSERT_LE(aantal, lezer.aantalRegels());
    }
}
