/*
 * Checks that a page made by ClsRapportIntern gets a head, a foot and a folder of its own, and
 * that a page which is broken off or can't be written isn't shown. An Overzichtvanger stands ready
 * before the pages are made and collects them with their file names.
 */
#include "hulp/overzichtvanger.h"
#include "hulp/testomgeving.h"
#include "lists/clsRapportIntern.h"
#include "platform/uitzondering.h"
#include "services/programmahulp.h"
#include "settings/nsInstellingen.h"
#include "settings/rapportmap.h"

using namespace Qt::StringLiterals;

TEST(RapportIntern, ElkOverzichtKrijgtKopVoetEnEenEigenMap)
{
    Overzichtvanger vanger;
    ClsRapportIntern(u"Één"_s).voegToe(u"<p>Zoë</p>"_s);
    // Without a font the list of families starts at Helvetica, and with a user name the foot ends
    // in "door Piet".
    PreferencesReport.Font = QString();
    PreferencesUser.Name = u"Piet"_s;
    ClsRapportIntern(QString()).voegToe(u"twee"_s);

    ASSERT_EQ(vanger.paginas.size(), 2);
    EXPECT_TRUE(vanger.paginas[0].contains(u"font-family: Verdana, Helvetica, sans-serif; font-size: 10pt;}"));
    EXPECT_TRUE(vanger.paginas[0].contains(u"<title>Één</title></head><body><p>Zoë</p><p><small>Gegenereerd met"));
    EXPECT_TRUE(vanger.paginas[0].endsWith(u" 15-06-2026 12:00:00</small></p></body></html>"));
    EXPECT_TRUE(vanger.paginas[1].contains(u"font-family: Helvetica,"));
    EXPECT_TRUE(vanger.paginas[1].contains(u"12:00:00 door Piet</small>"));
    EXPECT_NE(vanger.bestanden[0], vanger.bestanden[1]);
}

TEST(RapportIntern, DeMapVanEenAndereKopieWordtOvergeslagen)
{
    // Asking for a number uses it up: after 7 the next is 8, so folder 8 is occupied beforehand.
    const QString bezet =
        NsKwistelFolder::geefRapportuitvoerFolder() + QString::number(volgendUniekNummer() + 1) + u'/';
    ASSERT_TRUE(QDir().mkpath(bezet));
    EXPECT_NE(maakVerseRapportmap(), bezet);
}

TEST(RapportIntern, EenMislukteOfHalvePaginaWordtNietGetoond)
{
    Overzichtvanger vanger;
    try {
        ClsRapportIntern half(u"Half"_s);
        throw Exception(u"onderbroken"_s);
    } catch (const Exception&) {
    }
    // /dev/null is no folder, so nothing can be made below it.
    PreferencesReportPath.Report = u"/dev/null/uitvoer"_s;
    meldingscript().verwacht(u"Kan geen map maken"_s);
    ClsRapportIntern(u"Nergens"_s).voegToe(u"x"_s);
    EXPECT_TRUE(vanger.paginas.isEmpty());
}
