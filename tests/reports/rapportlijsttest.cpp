/*
 * Checks how report lists are read from folders, how the recent reports shift and drop out, where
 * an add-on has its library, and when standard templates are renewed. The tests put small files in
 * the folders that NsKwistelFolder names and compare what comes back. Lists are folded into one
 * short string first, so that a single comparison covers content, nesting and order.
 */
#include "hulp/proefbestanden.h"
#include "reports/nsRapportHelper.h"
#include "reports/standaardsjablonen.h"
#include "settings/nsKwistelFolder.h"
#include "settings/nsProgrammaInstellingen.h"

using namespace Qt::StringLiterals;
using namespace NsKwistelFolder;
using namespace NsRapportHelper;

namespace
{
// Calls itself for a folder: a report gives caption:kind and a folder gives caption[content], so a
// folder Waaier with one report becomes "Waaier[w:1]".
QString alsTekst(const std::vector<Rapportingang>& ingangen)
{
    QStringList delen;
    for (const Rapportingang& ingang : ingangen)
        delen << (ingang.inhoud.empty() ? ingang.bijschrift + u':' + QString::number(ingang.soort)
                                        : ingang.bijschrift + u'[' + alsTekst(ingang.inhoud) + u']');
    return delen.join(u' ');
}

QString recenteNamen()
{
    // Joined without a separator, as the names in the test are single letters.
    QStringList namen;
    for (const RecentRapport& rapport : geefRecenteRapporten())
        namen << rapport.naam;
    return namen.join(QString());
}
} // namespace

TEST(Rapportlijst, ElkeWortelToontZijnEigenRapportenMappenEerst)
{
    // The names try the limits of the search: extensions in capitals, a page that isn't a
    // template, library folders, a folder without reports and a loose template at the top.
    // Capitals don't count in the order, so A comes before b and a before B.
    for (const char* naam :
         {"Kwistel-rapporten/b.ksj", "Kwistel-rapporten/A.KSJ", "Kwistel-rapporten/A.html", "Bureau-rapporten 2/c.ksj",
          "Grafische rapporten/g.ksj", "Grafische rapporten/Waaier/w.ksj", "lib Kwistel/x.ksj", "los.ksj"})
        schrijfProefbestand(geefSjablonenFolder() + QLatin1String(naam));
    for (const char* naam : {"zeta/R&D.ksj", "-Alle sjablonen/x.ksj", "LIB user/x.ksj", "leeg/lees.txt", "a.klnk",
                             "B.lnk", "c.ksj", "Kwistel-rapporten/x.ksj"})
        schrijfProefbestand(geefInvoegtoepassingenFolder() + QLatin1String(naam), "zeta\\R&D.ksj");

    const auto tekst = leesRapporten(geefSjablonenFolder(), zmTekst, rpTekst);
    const auto grafisch = leesRapporten(geefSjablonenFolder(), zmGrafisch, rpGrafisch);
    const auto overig = leesRapporten(geefInvoegtoepassingenFolder(), zmOverig, rpOverig);
    // ASSERT, because the checks below take elements by index and can't do without these exact
    // lists.
    ASSERT_EQ(alsTekst(tekst), u"Bureau-rapporten 2[c:0] Kwistel-rapporten[A:0 b:0]"_s);
    ASSERT_EQ(alsTekst(grafisch), u"Waaier[w:1] g:1"_s);
    ASSERT_EQ(alsTekst(overig), u"zeta[R&D:2] a:4 B:3 c:2"_s);
    for (const Rapportingang& ingang : {tekst[1].inhoud[0], grafisch[0].inhoud[0], overig[0].inhoud[0], overig[1]})
        EXPECT_TRUE(QFile::exists(geefRapportbestand(ingang.pad, ingang.soort))) << ingang.pad.toStdString();

    // The page of a report lies beside it under the same name. For a folder it lies inside and
    // repeats the folder's name, as in Waaier/Waaier(0).html.
    EXPECT_EQ(geefInformatiepagina(tekst[1].inhoud[0].pad, rpTekst, false), geefRapportenFolder() + u"A.html"_s);
    const QString vertaald = schrijfProefbestand(geefGrafischeRapportenFolder() + u"Waaier/Waaier(0).html"_s);
    EXPECT_EQ(geefInformatiepagina(grafisch[0].pad, rpGrafisch, true), vertaald);
}

TEST(Rapportlijst, RecenteRapportenSchuivenOpEnVervallen)
{
    const auto pad = [](QChar naam) {
        return geefInvoegtoepassingenFolder() + u"-Alle sjablonen/map/"_s + naam + u".ksj"_s;
    };
    // Eleven reports go in and ten stay: the newest stands in front and a, the oldest, drops off
    // the end.
    for (const QChar naam : u"abcdefghijk"_s)
        voegToeAanRecent(schrijfProefbestand(pad(naam)));
    EXPECT_EQ(recenteNamen(), u"kjihgfedcb"_s);
    EXPECT_EQ(geefRecenteRapporten()[0].plaats, u"map > k"_s);
    // A report that is already listed moves to the front and isn't added a second time.
    voegToeAanRecent(pad(u'i'));
    EXPECT_EQ(recenteNamen(), u"ikjhgfedcb"_s);

    QFile::remove(pad(u'j'));
    voegToeAanRecent(schrijfProefbestand(testmap() + u"elders.ksj"_s));
    // The stored list is now elders, i, k, j, h, g, f, e, d, c, so place 5 turns g into a second
    // k. Reading skips elders outside the folders, the deleted j and the double k, which leaves
    // ikhfedc.
    NsProgrammaSettings::Path.RecentReports[5] = pad(u'k');
    EXPECT_EQ(recenteNamen(), u"ikhfedc"_s);
    // The index counts in the filtered list: i is 0, k is 1 and h is 2.
    EXPECT_EQ(geefRapportbestand({}, rpRecent, 2), pad(u'h'));
}

TEST(Rapportlijst, DeBibliotheekVanEenInvoegtoepassingLigtBijHaarPakket)
{
    const QString map = geefInvoegtoepassingenFolder();
    schrijfProefbestand(map + u"boven.kplg"_s);
    schrijfProefbestand(map + u"Pakket/p.KPLG"_s);
    EXPECT_EQ(geefInvoegtoepassingsmap(schrijfProefbestand(map + u"Pakket/Rapporten/r.ksj"_s)), map + u"Pakket/Lib"_s);
    // No library for a report that lies in the top folder itself, even beside a package file, nor
    // in a folder without a package, nor outside the add-ons.
    for (const QString& zonder : QStringList{map + u"r.ksj"_s, map + u"Los/r.ksj"_s, testmap() + u"r.ksj"_s})
        EXPECT_EQ(geefInvoegtoepassingsmap(schrijfProefbestand(zonder)), QString());
}

TEST(Standaardsjablonen, WordenVernieuwdMaarNooitOverWerkVanDeGebruiker)
{
    const QString bron = testmap() + u"bron"_s, doel = geefSjablonenFolder();
    const QStringList namen{u"map/gelaten.ksj"_s, u"gewijzigd.ksj"_s, u"gewist.ksj"_s, u"eigen.ksj"_s};
    // Must be written before the first round, so that the file counts as the user's own and not as
    // a template that was placed.
    schrijfProefbestand(doel + namen[3], "van mij");
    for (const QString& naam : namen)
        schrijfProefbestand(bron + u'/' + naam, "1");
    plaatsStandaardsjablonen(bron);
    schrijfProefbestand(doel + namen[1], "aangepast");
    ASSERT_TRUE(QFile::remove(doel + namen[2]));

    // The second version of the source meets four situations: the untouched template is renewed,
    // the changed one stays, the deleted one comes back and the user's own file stays "van mij".
    for (const QString& naam : namen)
        schrijfProefbestand(bron + u'/' + naam, "2");
    plaatsStandaardsjablonen(bron);
    EXPECT_EQ(leesProefbestand(doel + namen[0]), u"2"_s);
    EXPECT_EQ(leesProefbestand(doel + namen[1]), u"aangepast"_s);
    EXPECT_EQ(leesProefbestand(doel + namen[2]), u"2"_s);
    EXPECT_EQ(leesProefbestand(doel + namen[3]), u"van mij"_s);
}
