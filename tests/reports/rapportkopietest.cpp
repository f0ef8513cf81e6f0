// What a family gets that opens a saved report, also when it lies beside others.
#include "reports/rapportkopie.h"
#include "hulp/proefbestanden.h"
#include <QUrl>

using namespace Qt::StringLiterals;

namespace
{
// Both paths are set before SetUp runs. The letter in the target folder belongs to nobody's
// report: it makes sure the folder already exists, and it must still be there after saving.
struct Kopieproef : testing::Test {
    const QString map = testmap() + u"1/"_s, doel = testmap() + u"familie/"_s;
    void SetUp() override { schrijfProefbestand(doel + u"brief.txt"_s); }
    void bewaar(const QString& naam) const { Rapportkopie(map, doel, u"KwistelTmp.html"_s, naam).schrijf(); }
    static QByteArray zonderSprongen(const char* pagina) { return Rapportkopie::zonderSprongen(pagina); }
};

TEST_F(Kopieproef, DeBestandenVanEenAnderRapportBlijvenStaan)
{
    // The three pictures each meet another situation. jan.png is taken by other content and
    // jan_2.png is in use by the report itself, so Jan moves on to jan_3.png. els.png has the same
    // content and is shared. zoë.png is taken and becomes zoë_2.png.
    schrijfProefbestand(doel + u"jan.png"_s, "een andere Jan");
    schrijfProefbestand(doel + u"els.png"_s, "Els");
    schrijfProefbestand(map + u"jan.png"_s, "Jan");
    schrijfProefbestand(map + u"jan_2.png"_s, "neef Jan");
    schrijfProefbestand(map + u"els.png"_s, "Els");
    schrijfProefbestand(map + u"zoë.png"_s, "Zoë");
    schrijfProefbestand(doel + u"zoë.png"_s, "andere Zoë");
    // The name jan.png also stands in an alt text and in an anchor. Those don't refer to a file
    // and must stay as they are when the picture is renamed.
    schrijfProefbestand(map + u"KwistelTmp.html"_s,
                        "<a href=\"[JUMP]16\">Jan</a><img src=\"jan.png\" alt=\"jan.png\"><img src='jan_2.png'>"
                        "<img src=els.png><img src=\"zo&euml;.png\"><a href=\"#jan.png\">1</a>");
    // The second time the report meets its own files. Equal content must be recognised, or each
    // save would add another set of numbered copies.
    for (int keer = 1; keer <= 2; ++keer)
        bewaar(u"Opa Jan.html"_s);
    EXPECT_EQ(leesProefbestand(doel + u"Opa Jan.html"_s),
              u"Jan<img src=\"jan_3.png\" alt=\"jan.png\"><img src='jan_2.png'><img src=els.png>"
              "<img src=\"zo%C3%AB_2.png\"><a href=\"#jan.png\">1</a>"_s);
    const std::pair<const char16_t*, const char*> inhoud[] = {
        {u"jan.png", "een andere Jan"}, {u"jan_2.png", "neef Jan"}, {u"jan_3.png", "Jan"}, {u"els.png", "Els"},
        {u"zoë.png", "andere Zoë"},     {u"zoë_2.png", "Zoë"},      {u"brief.txt", "x"}};
    for (const auto& [naam, verwacht] : inhoud)
        EXPECT_EQ(leesProefbytes(doel + QString::fromUtf16(naam)), verwacht);
    // The seven files of the list plus the page itself make eight; a stray copy would raise the
    // count.
    EXPECT_EQ(QDir(doel).entryList(QDir::Files).size(), std::ssize(inhoud) + 1);
}

TEST_F(Kopieproef, EenWebsiteHoudtZijnNamenEnMeldtWatHijZouVervangen)
{
    // Pages keep their names here, because the links between them count on it, while a picture may
    // still be renamed: bos.jpg is taken, so the stylesheet has to point to bos_2.jpg.
    schrijfProefbestand(map + u"index.html"_s, "<a href=\"p1.html#jan\">Jan</a><link href=\"stijl.css\">");
    schrijfProefbestand(map + u"p1.html"_s, "nieuw");
    schrijfProefbestand(map + u"stijl.css"_s, "body { background: url(bos.jpg) }");
    schrijfProefbestand(map + u"bos.jpg"_s, "bos");
    schrijfProefbestand(doel + u"bos.jpg"_s, "een ander bos");
    schrijfProefbestand(doel + u"p1.html"_s, "oud");
    const Rapportkopie kopie(map, doel, u"index.html"_s, u"index.html"_s);
    EXPECT_EQ(kopie.zouVervangen(), QStringList{u"p1.html"_s});
    // Asking what would be replaced must not write anything yet.
    EXPECT_EQ(leesProefbestand(doel + u"p1.html"_s), u"oud"_s);
    kopie.schrijf();
    // After saving, the target page equals the source, so there is nothing left to report.
    EXPECT_TRUE(Rapportkopie(map, doel, u"index.html"_s, u"index.html"_s).zouVervangen().isEmpty());
    EXPECT_EQ(leesProefbestand(doel + u"stijl.css"_s), u"body { background: url(bos_2.jpg) }"_s);
    EXPECT_EQ(leesProefbestand(doel + u"index.html"_s), leesProefbestand(map + u"index.html"_s));
}

TEST_F(Kopieproef, EenLinkDieNergensHeenLeidtWordtTekst)
{
    // Covers the ways to write a link: capitals, spaces around the equals sign, single or no
    // quotes, a > inside a quoted title and a percent-coded jump. A link with other attributes
    // becomes a span that keeps them; one with only the jump leaves just its text. The lone byte
    // E9 isn't valid UTF-8 and must pass unchanged, and abbr only starts like a link.
    const std::pair<const char*, const char*> gevallen[] = {
        {"<a class='x' HREF = '[JUMP]3' id=\"p-3\"><b>Jan\n</b></A>", "<span class='x' id=\"p-3\"><b>Jan\n</b></span>"},
        {"<a title=\"a > b\" href=[JUMP]3>Els</a><a href=\"#p-3\">2</a>",
         "<span title=\"a > b\">Els</span><a href=\"#p-3\">2</a>"},
        {"<a name=\"kop\"></a><a href=\"file:///tmp/%5BJUMP%5D3\">\xE9</a>", "<a name=\"kop\"></a>\xE9"},
        {"<abbr>[JUMP]</abbr>", "<abbr>[JUMP]</abbr>"}};
    for (const auto& [pagina, verwacht] : gevallen)
        EXPECT_EQ(zonderSprongen(pagina), verwacht);
    // Only the link to a neighbouring page turns into text; an anchor in the page and a web
    // address stay. The base address is percent-coded, so é is written as its UTF-8 bytes C3 A9.
    EXPECT_EQ(Rapportkopie::zonderBuren("<!DOCTYPE html><head><title>Jan</title></head><a href=\"p2.html\">Els</a>"
                                        "<a href=\"#jan\">1</a><a href=\"https://example.org/\">web</a>",
                                        QUrl(u"file:///map/één.html"_s)),
              "<!DOCTYPE html><head><base href=\"file:///map/%C3%A9%C3%A9n.html\"><title>Jan</title></head>Els"
              "<a href=\"#jan\">1</a><a href=\"https://example.org/\">web</a>");
}
} // namespace
