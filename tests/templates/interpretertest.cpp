/*
 * Runs small templates through the interpreter and compares everything that draai returns, written
 * text and messages alike, with one expected string. Most tests are tables of Geval rows that
 * controleer runs one by one, with nul empty and n at 14 at the start. The test for messages works
 * with its own Sjabloonproef, since it also needs a library file, the status and a changed
 * setting.
 */
#include "hulp/sjabloonproef.h"
#include "settings/nsInstellingen.h"
#include "templates/interpreter/tokenaanroep.h"

using namespace Qt::StringLiterals;

namespace
{
struct Geval {
    const char* sjabloon;
    // Compared character by character, so the spaces and line ends count.
    const char* log;
};

// `_VAROUT(nul)` is an empty value and `_VAROUT(n)` a filled one.
void controleer(std::initializer_list<Geval> gevallen)
{
    // All rows share this object, yet variables may not carry over: one row counts nul up to 3,
    // and a later one counts it from nothing again.
    Sjabloonproef proef;
    for (const Geval& geval : gevallen)
        EXPECT_EQ(proef.draai(u"_VARDEF(nul)_VARDEF(n,14)"_s + QString::fromUtf8(geval.sjabloon)),
                  QString::fromUtf8(geval.log))
            << geval.sjabloon;
}
} // namespace

// The part after a bar is run when the value before it is empty. In the fourth row _VARADD stands
// in an alternative that is not needed, so n still prints as 14. Before plain text the bar itself
// is printed after a filled value and vanishes after an empty one. The last row shows that a line
// with nothing but a silent token disappears along with its line end.
TEST(Interpreter, WaardenEnAlternatieven)
{
    controleer({
        {"a _VAROUT(nul) b _VAROUT(n)!", "a  b 14!"},
        {R"x(_VAROUT(nul,"nul;een") _VAROUT(n,"a;b") _VAREXIS(n,"a\;b;c") _VAREXIS(x,"a\;b;c"))x", "nul 14 c a;b"},
        {R"x(<_VAREXIS(n,"a;")>)x", "<>"},
        {"_VAROUT(nul)|_VAROUT(n)", "14"},
        {"_VAROUT(n)|_VAROUT(nul)|[&x _VARADD(n,1)&] _VAROUT(n)", "14 14"},
        {"_VAROUT(n)|tekst _VAROUT(nul)|tekst", "14|tekst tekst"},
        {R"x(_CURRDATE _CURRDATE("D MMMM") _CURRDATE([:_D/_M:]) _CURRDATE([:_S BC:])|[&?&])x",
         "15-06-2026 15 juni 15/6 ?"},
        {"_VAROUT(n)\n  a\n_VARADD(n,1)  \n   b", "14\na\nb"},
    });
}

// A [& &] group prints nothing once a value in it is empty, and what follows that value is not
// run: n stays 14 in the first row. A [: :] group prints regardless, and [? ?] runs its content
// silently, which makes n 15 in the last row. Comparison is by number if both sides are numbers,
// so 5 > 10 fails, and by text otherwise, so 10 < abc holds. An empty side equals 0.
TEST(Interpreter, GroepenEnVoorwaarden)
{
    controleer({
        {"[&(_VAROUT(n))&][&(_VAROUT(nul) _VARADD(n,1))&]_VAROUT(n)", "(14)14"},
        {"[:a:][:<_VAROUT(nul),_VAROUT(n)>:][&c&]", "<,14>c"},
        {"[&a [&_VAROUT(nul)&] b&]|[&anders&]", "anders"},
        {"_VAROUT(n)?_BEGI ja _ELSE nee _END;_VAROUT(nul)?_BEGI ja _ELSE nee _END", " ja ; nee "},
        {"_VAROUT(nul)?\n_BEGI\n_VAROUT(n)?_BEGI a _ELSE b _END\n_ELSE\nc\n_END\nd", "c\nd"},
        {"[? 5 > 10 ?]?_BEGI 1 _END[? b > a ?]?_BEGI 2 _END[? = 0 ?]?_BEGI 3 _END[?10<abc?]?_BEGI 4 _END", " 2  3  4 "},
        {"[?_VAROUT(n)>=14?]?_BEGI 1 _END[?_VAROUT(n)!=14?]?_BEGI 2 _END[??]?_BEGI 3 _END[?x?]?_BEGI 4 _END", " 1  4 "},
        {"[?stil _VARADD(n,1)?]_VAROUT(n)[?_CALLTYPE(a)=3?]?_BEGI!_END", "15!"},
    });
}

// A _BRK leaves the innermost loop. Functions may be called before their definition, and one
// without parameters leaves a following (x) as plain text. In the row with Af(3), _VARSUB(n,k,1)
// sets n to 3 - 1 = 2, so G calls Af(1), which prints 1 and stops: two functions that call each
// other keep their own k.
TEST(Interpreter, LussenEnFuncties)
{
    controleer({
        {"_LOOPBEGI _VARADD(nul,1)_VAROUT(nul)[?_VAROUT(nul)=3?]?_BEGI _BRK _END,_LOOPEND.", " 1, 2, 3 ."},
        {"_LOOPBEGI a _BRK _VAROUT(n)?_BEGI b _ELSE c _END d _LOOPEND e", " a  e"},
        {"_LOOPBEGI(_LOOPBEGI x _BRK _LOOPEND)_BRK _LOOPEND", "( x )"},
        {"_FUNCBEGI(Groet,wie,keer)\nDag wie keer\n_FUNCEND\nGroet(\"Jan\",2)._UPPE", "DAG JAN 2\n"},
        {"Leeg|_VAROUT(n)_FUNCBEGI(Leeg) \n \n_FUNCEND", "14"},
        {"F(x)_FUNCBEGI(F)a _RETU(\"b\") c _VARADD(n,1)_FUNCEND", "a b(x)"},
        {"_FUNCBEGI(Af,k)k[?k>1?]?_BEGI _VARSUB(n,k,1)G _END _FUNCEND _FUNCBEGI(G)[?_VAROUT(n)=2?]?_BEGI Af(1)_END "
         "_FUNCEND Af(3).",
         "  3  1    ."},
        // A return from a nested block ends the function, and no loop around its call.
        {"_FUNCBEGI(F)_LOOPBEGI _VAROUT(n)?_BEGI _RETU(\"7\")_ELSE a _END b _LOOPEND c _FUNCEND"
         "[&&]_LOOPBEGI F;_VARADD(nul,1)[?_VAROUT(nul)=2?]?_BEGI _BRK _END[&&]_LOOPEND.",
         "   7;   7; ."},
    });
}

// A block that is not run is skipped by looking for its end token, and an end token inside a
// string or group must not count. In the first row the skip has to pass the quoted "_END";
// stopping there would print the a.
TEST(Interpreter, WatInEenParameterStaatEindigtGeenBlok)
{
    controleer({
        {"_VAROUT(nul)?_BEGI _VARDEF(\"_END\") a _END b", " b"},
        {"_SETDEF(S)_VAROUT(n)?_BEGI a _ELSE _SETADD (S, [:x _VAROUT(n,\":]\"):]) _VARDEF(\"_END :. [#\") b _END c",
         " a  c"},
        {"[&_VAROUT(nul)_VAROUT(nul,\"&]\") x&]d", "d"},
        {"_FUNCBEGI(F,x)x[&&]_FUNCEND[&&]_VAROUT(n)|F(\":. &]\")", "14"},
        {"_SETDEF(S)_VAROUT(nul)?_BEGI _SETBEGI(\"_SETEND\") e _SETEND _END f", " f"},
        {"_LOOPBEGI a _BRK _VARDEF(\"_LOOPEND\") _LOOPEND b", " a  b"},
        {"_FUNCBEGI(F)_VAROUT(n,\"_FUNCEND;_FUNCBEGI(F)\")[&&]_FUNCEND[&&]F", "14"},
    });
}

TEST(Interpreter, MeldingenNoemenBestandEnRegel)
{
    Sjabloonproef proef;
    proef.schrijf(u"hulp.ksjl"_s, u"_FUNCBEGI(Deel)\n_VARDIV(n,0)\n_FUNCEND\n"_s);
    const QString einde = u"Afgebroken wegens fouten in het sjabloon\n"_s;
    EXPECT_EQ(proef.draai(u"[?_USES(\"hulp\")?]_VARDEF(n)\nDeel"_s), u"Fout - hulp.ksjl [2]: Delen door 0\n"_s + einde);
    EXPECT_EQ(proef.status(), rsSjabloonfouten);

    // What the check refuses is not run.
    EXPECT_EQ(proef.draai(u"tekst\n_SETEND"_s),
              u"_SETEND matched niet met begintoken  op regel 2 van proef.ksj\n"_s + einde);
    EXPECT_TRUE(
        proef.draai(u"_VARDEF(n\n\n;"_s)
            .contains(u"[3]: Verwacht ) in plaats van ;. Het openingshaakje staat op regel 1 na token _VARDEF\n"_s));
    EXPECT_TRUE(proef.draai(u"\n_VARDEF(\"n\n\n"_s).startsWith(u"Fout - proef.ksj [2]: String niet afgesloten"_s));

    // The same kind of stray _SETEND that was refused above now leaves the run going, and the text
    // is written after the message.
    Mystery.TreatParserErrorAsWarning = true;
    EXPECT_TRUE(proef.draai(u"tekst _SETEND"_s).endsWith(u"tekst "_s));
    EXPECT_EQ(proef.status(), rsKlaar);
}

// Filters work from left to right: 14 becomes XIV and then xiv. Positions in _SUBS start at 1 and
// include both ends, so 2,4 takes "mst" from Amsterdam, while -1 takes the last two characters.
// For 14 the numbers of mother, father and child are 29, 28 and 7.
TEST(Interpreter, Filters)
{
    controleer({
        {"_VAROUT(n)._ROMA._LOWE. _VAROUT(nul)._ROMA", "xiv. "},
        {"[&Amsterdam&]._SUBS(-1) [&Amsterdam&]._SUBS(2,4)._UPPE [&Jan Piet&]._ABBR", "am MST J.P."},
        {R"x(_VAROUT(n)._FILL("0",5) [&abcdefg&]._FILL(5,".") [&a"b&]._QUOT)x", "00014 abcde a\\\"b"},
        {"_VAROUT(n)._ASCEMOTH _VAROUT(n)._ASCEFATH _VAROUT(n)._ASCECHIL [&A b&]._PATH", "29 28 7 a_b"},
        {"_UPPE", "Waarschuwing - proef.ksj [1]: _UPPE kan niet zelfstandig gebruikt worden.\n"},
        {"_WARNOFF _UPPE _WARNON", "  "},
    });
    // The second number is written in letters, and after z for 26 comes aa for 27.
    EXPECT_EQ(ClsSjabloonParser::romeinsGetal(1949, 27, u"-"_s, false), u"MCMXLIX-aa"_s);
}

// With two values after the name, the result of those two goes into the variable. Division cuts
// off towards zero: -7 by 2 gives -3 with remainder -1. The sum 2147483647 + 1 wraps to the lowest
// value, and dividing that by -1 gives it back. A _VARDEF without a value keeps what n had. After
// a division by zero or a wrong number n stays 14 and the run goes on to its end.
TEST(Interpreter, Variabelen)
{
    controleer({
        {R"x(_VARADD(n,"-4")_VARMUL(n,n)_VARSUB(n,1)_VAROUT(n))x", "99"},
        {"_VARDIV(n,-7,2)_VAROUT(n) _VARMOD(n,-7,2)_VAROUT(n) _VARABS(n)_VAROUT(n)", "-3 -1 1"},
        {"_VARMAX(n,4)_VAROUT(n) _VARMIN(n,4)_VAROUT(n) _VARDEF(n)_VAROUT(n) _VARIN(n,7)_VAROUT(n)", "14 4 4 7"},
        {"_VARADD(n,2147483647,1)_VARDIV(n,-1)_VAROUT(n)", "-2147483648"},
        {"_VARCLRALL _VAREXIS(n)_VAROUT(n)_VARDEL(n)_VAREXIS(n)_VARDEL(n)",
         " 1Waarschuwing - proef.ksj [1]: Variabele 'n' bestaat niet\n"},
        {"\n\n_VARDIV(n,0)\n_VARADD(n,x)\n_VAROUT(n)",
         "\nFout - proef.ksj [3]: Delen door 0\nFout - proef.ksj [4]: De parameter in 'x' moet een nummer zijn.\n"
         "14Afgebroken wegens fouten in het sjabloon\n"},
    });
}
