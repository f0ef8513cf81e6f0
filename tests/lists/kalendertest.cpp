/*
 * Checks which births and deaths the calendar collects, how it orders and limits them, what its
 * report shows under the privacy filter, and the table of feast days. Records come from
 * Kalender::verzamel and are then handed on, either to find the first one from today or to make
 * the HTML. The test clock and the preference globals steer the outcome, so a changed setting
 * keeps working on the checks after it within a test.
 */
#include "lists/kalender.h"
#include "hulp/familieboom.h"
#include "hulp/overzichtvanger.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"

using namespace Qt::StringLiterals;

namespace
{
void voegToe(Familieboom& boom, const char* naam, const QString& geboren, const QString& overleden = {})
{
    // The person counts as deceased only when a date of death is given; an empty text goes through
    // the same date parser.
    boom.wijzig(boom.man(naam), [&](ClsPersoon& persoon) {
        persoon.geboortedatumSet(ClsDatum(0u).tekstNaarDatum(geboren, false).waarde());
        persoon.overlijdensdatumSet(ClsDatum(0u).tekstNaarDatum(overleden, false).waarde());
        persoon.overledenSet(!overleden.isEmpty());
    });
}

// "+A" is a birth, "-A" a death; today's have an exclamation mark.
QString kalender(const ClsDatabase& boom)
{
    QStringList uit;
    for (const StructKalenderRecord& record : Kalender::verzamel(boom))
        uit << (record.reden == krGeboorte ? u'+' : u'-') +
                   boom.roepnaamOfVoornaam(boom.geefPersoon(record.persoonId)) +
                   (record.isVandaag ? u"!"_s : QString());
    return uit.join(u' ');
}
} // namespace

TEST(Kalender, VolgordeEnGrenzen)
{
    Familieboom boom; // today is 15 June
    voegToe(boom, "A", "15-06-1850", "05-05-1900");
    voegToe(boom, "B", "ca. 05-05-1900");
    voegToe(boom, "C", "1901", "29-02-1960");
    voegToe(boom, "D", "05-1902");
    voegToe(boom, "E", "05-05-1880");
    voegToe(boom, "F", "", "01-11-1990");
    // The order is by day and month, then by year: on 5 May come E (1880), B (1900) and the death
    // of A (1900). The births of C and D are absent because "1901" and "05-1902" have no day. An
    // approximate date with a day, as B has, does count.
    EXPECT_EQ(kalender(*boom), "-C +E +B -A +A! -F");
    EXPECT_EQ(Kalender::eersteVanafVandaag(Kalender::verzamel(*boom)), 4);
    // After the last anniversary of the year the result is the number of records, 6, one past the
    // last index.
    testwereld().tijd.setDate({2026, 12, 31});
    EXPECT_EQ(Kalender::eersteVanafVandaag(Kalender::verzamel(*boom)), 6);
    // The limit looks at the birth of the person, also for a death: A (1850) loses both records,
    // and F, without a date of birth, drops out too.
    PreferencesScreenCalendar.BornAfter = int(ClsDatum(1, 1, 1900).waarde());
    EXPECT_EQ(kalender(*boom), "-C +B");
    // Now B goes as well, having no date of death; C, born in 1901 and died in 1960, meets both
    // limits.
    PreferencesScreenCalendar.DiedAfter = int(ClsDatum(1, 1, 1900).waarde());
    EXPECT_EQ(kalender(*boom), "-C");
}

TEST(Kalender, OverzichtVerraadtGeenAfgeschermdeDatum)
{
    Familieboom boom;
    voegToe(boom, "Oud & <wijs>", "03-04-1850", "05-06-1900");
    voegToe(boom, "Jong", "07-08-1999");
    // Collected before the filter is switched on, so the records still hold Jong and the report
    // itself has to leave that person out.
    const auto records = Kalender::verzamel(*boom);
    EXPECT_TRUE(
        Kalender::overzichtHtml(*boom, records).contains("<nobr>07-08-1999</nobr></td><td>Geboorte</td><td>Jong"));

    const Privacystatus::Wacht filter(pfsToepassen);
    for (const bool metNaam : {false, true}) {
        PreferencesPrivacy.PublishNothing = !metNaam;
        PreferencesPrivacy.PublishName = metNaam;
        const QString html = Kalender::overzichtHtml(*boom, records);
        // Twice, for the birth and the death, and with the name escaped for HTML.
        EXPECT_EQ(html.count("Oud &amp; &lt;wijs&gt;"), 2);
        EXPECT_FALSE(html.contains("1999") || html.contains("Jong"));
    }
}

TEST(Kalender, Feestdagen)
{
    using namespace Feestdagen;
    QStringList cellen;
    for (int kolom = 0; kolom < aantalKolommen; ++kolom)
        cellen << celtekst(kolom, rijVanJaar(2000), true);
    // The last argument asks for cells padded to line up; with false the same day reads "21
    // april", as in the report further down.
    EXPECT_EQ(cellen.join(u'|'), "2000|zaterdag|21    april|23   april|1  juni|11 juni|maandag|zondag");
    EXPECT_EQ(celtekst(3, rijVanJaar(1583), false), "31 maart");
    // The rows run from late to early: the first is 4098 and the last 326.
    EXPECT_EQ(celtekst(0, 1, false) + u' ' + celtekst(0, aantalJaren, false), "4098 326");

    const Overzichtvanger vanger;
    // Because a later year has a lower row, 2001 is passed first. Both ends belong to the report,
    // and 1999 falls just outside it.
    toonOverzicht(rijVanJaar(2001), rijVanJaar(2000));
    EXPECT_TRUE(vanger.paginas.last().contains("<tr><td>2000</td><td>zaterdag</td><td>21 april</td>"));
    EXPECT_FALSE(vanger.paginas.last().contains("<td>1999"));
}
