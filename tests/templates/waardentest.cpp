// What becomes of a value on its way from the tree to a page.
#include "hulp/sjabloonfamilie.h"
#include "services/nsStringtool.h"
#include "templates/waardetekens.h"

using namespace Qt::StringLiterals;

namespace
{
struct Waarden : testing::Test, Sjabloonfamilie {
    // The texts live in lists of the tree, and the person keeps what voegTekstToe answers. That is
    // why the text is added first, inside the change of the person.
    void noem(const QString& achternaam, const QString& plaats)
    {
        wijzig(jan, [&](ClsPersoon& persoon) {
            persoon.achternaamSet(boom->achternamen.voegTekstToe(achternaam, true));
            persoon.geboorteplaatsSet(boom->plaatsen.voegTekstToe(plaats, true));
        });
    }
};

// Goes in front of the templates below. Naam gives markup with a value in it, Toon shows the set S
// with a ; behind its text, and Groet adds a ! when its argument equals the plain O'Brien. Door
// passes its argument on through a call, the set and _TRAN; Geef returns it.
constexpr char begin[] = "[?_FILEMODE(html,overwrite)_SETDEF(S)?]"
                         "_FUNCBEGI(Naam)<b>_SURN</b>_FUNCEND[&&]"
                         "_FUNCBEGI(Toon)_SETBEGI(S)_SETSTRI;_SETEND[&&]_FUNCEND[&&]"
                         "_FUNCBEGI(Groet,wie)Dag wie[? wie = O'Brien ?]?_BEGI[&!&]_END[&&]_FUNCEND[&&]"
                         "_FUNCBEGI(Door,wie)Groet(wie)_SETADD(S,wie)_TRAN(wie)_FUNCEND[&&]"
                         "_FUNCBEGI(Geef,wat)_RETU(wat)_FUNCEND[&&]";
} // namespace

TEST_F(Waarden, AreComparedKeptAndCutAsPlainTextAndConvertedOnThePage)
{
    // Both names hold an apostrophe, which HTML writes as &rsquo;. A value converted too early
    // then fails a comparison or is cut in the wrong place.
    noem(u"O'Brien"_s, u"'s-Gravenhage"_s);
    // _SUBS(2,3) of O'Brien gives 'B, counted in plain characters; on converted text the second
    // one would be an &. Markup within a value is escaped when it comes out of the set, unless
    // <NT> and </NT> enclose it. In the last case the { is compared as it is, but reaches the rtf
    // page as \{.
    controleer(
        {
            {"_SURN [:_SURN:] Naam [:[&_SURN&]|[&x&]:]",
             "O&rsquo;Brien O&rsquo;Brien <b>O&rsquo;Brien</b> O&rsquo;Brien"},
            {"[? _BIRTPLAC = 's-Gravenhage ?]?_BEGI[&ja&]_ELSE[&nee&]_END", "ja"},
            {"[? [:_SURN:] = O'Brien ?]?_BEGI[&ja&]_ELSE[&nee&]_END", "ja"},
            {"_SETADD(S,[:_SURN:])Toon", "O&rsquo;Brien;"},
            {"_SETADD(S,[:Naam:])Toon", "&lt;b&gt;O&rsquo;Brien&lt;/b&gt;;"},
            {"_SETADD(S,[:<NT>Naam</NT>:])Toon", "<b>O&rsquo;Brien</b>;"},
            {"[&_SURN&]._UPPE Naam._UPPE [&_SURN&]._SUBS(2,3) [&_SURN&]._SUBS(-1) [&_SURN&]._FILL(3,x)",
             "O&rsquo;BRIEN <B>O&rsquo;BRIEN</B> &rsquo;B en O&rsquo;B"},
            {"[&_SURN&]._PATH _SURN._PATH _BIRTPLAC._ABBR [:_BIRTPLAC:]._ABBR", "o_brien o_brien &rsquo;. &rsquo;."},
            {"Groet([:_SURN:]) Groet([:Naam:])", "Dag O&rsquo;Brien! Dag <b>O&rsquo;Brien</b>"},
            {"Door([:_SURN:]) Toon", "Dag O&rsquo;Brien!O&rsquo;Brien O&rsquo;Brien;"},
            {"Geef([:_SURN:]) Geef(\"a'b\")", "O&rsquo;Brien a&rsquo;b"},
            {"_BIRTDATE([:_Y _SURN:])", "1850 O&rsquo;Brien"},
            {"_UNICODE(34)._QUOT [&_UNICODE(34)&]._QUOT [&\"&]._QUOT", "\\&quot; \\&quot; \\\""},
            {"_FILEMODE(rtf)[&_UNICODE(123)_SURN&]._UPPE[? [&_UNICODE(123)&] = { ?]?_BEGI[& ja&]_END", "\\{O'BRIEN ja"},
        },
        begin);
}

// The examples of the help, with a name that HTML writes in another way.
TEST_F(Waarden, GiveForEveryNameWhatTheHelpSays)
{
    QFile help(testgegevens() + u"../../resources/help/sjabloontaal.html"_s);
    ASSERT_TRUE(help.open(QIODevice::ReadOnly));
    QString pagina = QString::fromUtf8(help.readAll());
    // The &amp; goes last: otherwise &amp;lt; would first become &lt; and then a bare <.
    pagina.replace(u"&lt;"_s, u"<"_s).replace(u"&gt;"_s, u">"_s).replace(u"&amp;"_s, u"&"_s);
    QStringList sjablonen;
    // The class [^\0] also matches line ends, which a dot does not, and the lazy *? stops at the
    // first </pre>.
    for (const auto& voorbeeld : QRegularExpression("<pre class=\"voorbeeld\">([^\\0]*?)</pre>").globalMatch(pagina))
        sjablonen << u"[?_FILEMODE(html,overwrite)?]"_s + voorbeeld.captured(1);
    // Without examples the comparison below would succeed on nothing.
    ASSERT_GE(sjablonen.size(), 5);

    // Takes sjablonen by reference, so the second call runs the changed templates. It joins what a
    // run shows and the files it writes.
    const auto uitkomsten = [&] {
        QString alles;
        for (const QString& sjabloon : sjablonen) {
            alles += draai(sjabloon);
            for (const QString& naam : bestanden())
                alles += bestand(naam);
        }
        return alles;
    };
    // Has to be worked out before the persons are renamed: it is the outcome for Vries with the
    // new name filled in as HTML writes it.
    const QString verwacht =
        uitkomsten().replace(u"Vries"_s, u"O&rsquo;Brien"_s).replace(u"VRIES"_s, u"O&rsquo;BRIEN"_s);
    for (const Id id : {jan, piet, lot, kees})
        wijzig(id, [&](ClsPersoon& p) { p.achternaamSet(boom->achternamen.voegTekstToe(u"O'Brien"_s, true)); });
    // Comparisons come first and get the plain name, since values are compared as plain text. What
    // is left of Vries is page text and gets the entity. In the other order no "= Vries" would
    // remain to be found.
    sjablonen.replaceInStrings(u"= Vries"_s, u"= O'Brien"_s).replaceInStrings(u"Vries"_s, u"O&rsquo;Brien"_s);
    EXPECT_EQ(uitkomsten(), verwacht);
    // Makes sure that the examples do contain the name in capitals, so that this replacement is
    // tested too.
    EXPECT_TRUE(verwacht.contains(u"O&rsquo;BRIEN"_s));
}

TEST_F(Waarden, NameFilesAsThePathFilterDoes)
{
    noem(u"O'Brien"_s, u"'s-Gravenhage"_s);
    // The name reaches _FILENAME once as quoted text and once as a value. Both must give the
    // o_brien that _PATH writes on the page.
    for (const char* naam : {"\"[&_SURN&].html\"", "[:_SURN.html:]"}) {
        draai(QString::fromUtf8(begin) + u"_FILENAME(%1)_WRITBEGI _SURN._PATH _WRITEND"_s.arg(naam));
        EXPECT_EQ(bestanden(), QStringList{u"o_brien.html"_s}) << naam;
        EXPECT_EQ(bestand(u"o_brien.html"_s), u" o_brien "_s);
    }
}

// A tree may come from anybody: no way through a template brings its texts on a page as markup, or runs them.
TEST_F(Waarden, OfTheTreeAreNeverMarkupOrTemplate)
{
    // The surname holds markup, a word of the template language and its text marks. The birthplace
    // holds <NT>, which would exempt the surname behind it from conversion if it counted as a
    // mark.
    noem(u"<script>_NAMEFIRS[&x&]"_s, u"<NT><i>"_s);
    const QString naam = u"&lt;script&gt;_NAMEFIRS[&amp;x&amp;]"_s;
    for (const char* sjabloon : {"_SURN", "[:_SURN:]", "[&_SURN&]._SPAC", "Groet([:_SURN:])", "Door([:_SURN:])",
                                 "Geef([:_SURN:])", "_SETADD(S,[:_SURN:])Toon", "_SETADD(S,[:<NT>_SURN</NT>:])Toon",
                                 "_SETADD(S,[:_BIRTPLAC _SURN:])Toon", "_BIRTDATE([:_Y _SURN:])", "_TRAN(\"_SURN\")"}) {
        draai(QString::fromUtf8(begin) + QString::fromUtf8(sjabloon));
        EXPECT_FALSE(log.contains(u"<script"_s)) << sjabloon << ": " << qPrintable(log);
        // Also needed next to the check above: a name that was dropped, or whose _NAMEFIRS was
        // carried out, would contain no <script either.
        EXPECT_TRUE(log.contains(naam)) << sjabloon << ": " << qPrintable(log);
    }
    draai(
        u"_FUNCBEGI(Pagina,wie)_FILEMODE(html)_FILENAME(wie)_WRITBEGI<p>wie</p>_WRITEND _FUNCEND[&&]Pagina([:_SURN:])"_s);
    // The marks < > [ & and ] each become an underscore and the letters small: [&x&] turns into
    // __x__.
    EXPECT_EQ(bestanden(), QStringList{u"_script__namefirs__x__.html"_s});
    EXPECT_EQ(bestand(bestanden().value(0)), u"<p>"_s + naam + u"</p>"_s);
}

TEST(Waardetekens, OmzettingVoorHetFormaat)
{
    // The format and the NT marks are recognised in capitals and small letters alike. Within the
    // marks text passes unchanged and outside them it is converted again, as the last < of the
    // second case shows. Plain text keeps even the marks.
    const struct {
        const char *formaat, *waarde, *uit;
    } gevallen[] = {
        {"html", "a<b & c\r\nd", "a&lt;b &amp; c<br />d"},
        {"HTM", "<nt><b></Nt><", "<b>&lt;"},
        {"xml", "<NT><b></NT>", "&#60;b&#62;"},
        {"rtf", "C:\\{a}\r\n<NT>{\\b}</NT>", "C:\\\\\\{a\\}\\par\n{\\b}"},
        {"txt", "<NT>&\n", "<NT>&\n"},
    };
    for (const auto& geval : gevallen) {
        QString tekst = QString::fromUtf8(geval.waarde);
        Waardetekens::zet(tekst, QString::fromUtf8(geval.formaat));
        EXPECT_EQ(Waardetekens::alsUitvoer(tekst), QString::fromUtf8(geval.uit));
    }
    // RTF writes UTF-16 units as signed 16-bit numbers. The first half of the emoji is D83D, or
    // 55357, and becomes 55357 - 65536 = -10179.
    EXPECT_EQ(Waardetekens::alsUitvoer(u"café €😀"_s, u"rtf"), u"caf\\u233? \\u8364?\\u-10179?\\u-8704?"_s);
    // Compares single characters, loose surrogates included, with the two general conversions. The
    // & is skipped here and appears in the html case above. ASSERT stops at the first difference
    // instead of reporting thousands.
    for (char16_t teken = 1; teken < 0xFDD0; ++teken) {
        if (teken == u'&')
            continue;
        QString inHtml(teken), inXml(teken);
        Waardetekens::zet(inHtml, u"html");
        Waardetekens::zet(inXml, u"xml");
        ASSERT_EQ(Waardetekens::alsUitvoer(inHtml), htmlEntiteit(teken));
        ASSERT_EQ(Waardetekens::alsUitvoer(inXml), naarXmlEntiteiten(QStringView(&teken, 1)));
    }
}
