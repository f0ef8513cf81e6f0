/*
 * Runs templates through the report thread and checks how a run ends: finished, with template
 * errors, or stopped halfway. Ongeduldig stops the run from the progress callback and Debugger
 * records what the parser passes to its callbacks; both call a std::function that a test can set
 * before draai. A stop comes from a flag on the loop or from the thread's Terminate, and shows in
 * status() as rsAfgebroken.
 */
#include "hulp/sjabloonproef.h"
#include "platform/uitzondering.h"
#include "templates/interpreter/clsSjabloonParser.h"

using namespace Qt::StringLiterals;

namespace
{
struct Ongeduldig : Sjabloonproef {
    void toonVoortgang(int positie, int) override
    {
        if (positie > 0)
            stop();
    }
    // Looks up loop when it is called, so it uses the loop that exists at that moment. The lambda
    // holds this, so a copy of the struct would still stop the original.
    std::function<void()> stop = [this] { loop->rapportAfbreken = true; };
};

struct Debugger : Sjabloonproef {
    Debugstand debugstand() const override { return {true, false, trace, true}; }
    void debuggerStapregel(const QString& tekst) override { stappen << tekst; }
    void debuggerTekst(const QString& tekst) override { uitvoer += tekst; }
    void debuggerMelding(const ClsSjabloonDebuggerInformatie& melding) override { meldingen << melding.soort; }
    void debuggerPositie(const ClsSjabloonDebuggerInformatie& positie) override
    {
        regels << (positie.einde ? 0 : positie.regel);
        if (bijPositie)
            bijPositie(positie);
    }
    bool trace = false;
    QStringList stappen;
    QString uitvoer;
    QList<int> regels, meldingen;
    std::function<void(const ClsSjabloonDebuggerInformatie&)> bijPositie;
};
} // namespace

TEST(Rapportthread, EindelozeRecursieEindigtMetEenFout)
{
    Sjabloonproef proef;
    // F calls itself, _LINK expands to itself, and four openings are repeated 50000 times; each
    // must end in an error instead of using up the stack.
    for (const QString& sjabloon :
         QStringList{u"F _FUNCBEGI(F) F F _FUNCEND"_s, u"F(1) _FUNCBEGI(F,a) F([:F(a):]) _FUNCEND"_s,
                     uR"(_METALINK("_LINK")_LINK)"_s, u"[&"_s.repeated(50000), u"_SEX([:"_s.repeated(50000),
                     u"_BEGI "_s.repeated(50000), u"_FUNCBEGI(F)"_s.repeated(50000)}) {
        EXPECT_TRUE(proef.draai(sjabloon).contains(u"te diep genest"_s)) << sjabloon.left(40).toStdString();
        EXPECT_EQ(proef.status(), rsSjabloonfouten);
    }
    // F adds 1 to n and calls itself while n is below 2000, so nesting this deep must still work.
    EXPECT_EQ(
        proef.draai(u"_VARDEF(n)[?F?]_VAROUT(n)_FUNCBEGI(F)_VARADD(n,1)[?_VAROUT(n)<2000?]?_BEGI F _END _FUNCEND"_s),
        u"2000"_s);
}

TEST(Rapportthread, EenEindelozeLusKanGestoptWorden)
{
    Ongeduldig proef;
    EXPECT_TRUE(proef.draai(u"_VARDEL(n)_VARIN(n,1)_LOOPBEGI _LOOPEND"_s).endsWith(u"\nExport afgebroken\n\n"_s));
    EXPECT_EQ(proef.status(), rsAfgebroken);

    // As when the tree is closed; the file that was under way is not written.
    proef.stop = [&] { proef.thread->Terminate(); };
    proef.draai(uR"(_FILENAME("a.txt")_WRITBEGI a _LOOPBEGI _LOOPEND _WRITEND)"_s);
    EXPECT_EQ(proef.status(), rsAfgebroken);
    EXPECT_TRUE(proef.bestanden().isEmpty());
}

TEST(Rapportthread, EenTekstInHetGeheugenGroeitNietEindeloos)
{
    QString tekst;
    auto doel = ClsSjabloonBestand::schrijfIn(tekst);
    // 2^29 - 2 plus the two characters of ab is exactly 2^29, still accepted; the c goes over it
    // and throws.
    doel.herstelMarkeerpunt({(1u << 29) - 2, 1}); // as if so much had been written
    doel.schrijfTekst(u"ab");
    EXPECT_THROW(doel.schrijfTekst(u"c"), EBestandsfout);
}

TEST(Rapportthread, EenSjabloonDatOntbreektIsEenFout)
{
    Sjabloonproef proef;
    EXPECT_EQ(proef.draai({}), QString());
    EXPECT_EQ(proef.status(), rsKlaar);
    proef.vooraf = [](RapportLoop& loop) { loop.rapportSjabloonnaam += u'x'; };
    EXPECT_TRUE(proef.draai({}).contains(u"proef.ksjx is niet geopend.\n"_s));
    EXPECT_EQ(proef.status(), rsSjabloonfouten);
}

TEST(Rapportthread, DeDebuggerVolgtRegelsOfElkeStap)
{
    Debugger proef;
    proef.draai(u"_VARDEF(n,1)_VARADD(n,1) a\n_VAROUT(n) _VAROUT(n)\n_VARDEL(x) _DIALINFO(\"i\")"_s);
    EXPECT_EQ(proef.regels, QList<int>({1, 2, 3, 0}));
    EXPECT_EQ(proef.meldingen, QList<int>({msWaarschuwing}));
    EXPECT_EQ(proef.uitvoer, proef.log + u'i');

    proef.trace = true;
    proef.draai(u"\n_VARDEF(\"n\",7)"_s);
    EXPECT_EQ(proef.stappen.join(u' ').remove(u"proef.ksj[2]"_s), u"_VARDEF ( \" n \" , 7 )"_s);
}

TEST(Rapportthread, EenVastgehoudenRapportStaatStilEnKanStoppen)
{
    Debugger proef;
    std::jthread knop;
    int gezien = 0;
    proef.bijPositie = [&](const ClsSjabloonDebuggerInformatie& positie) {
        if (positie.regel != 2 || positie.einde)
            return;
        proef.thread->pauzeer();
        knop = std::jthread([&, parser = positie.parser] {
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
            ClsSjabloonVariabele n;
            parser->variabelen.geef(u"n"_s, n);
            gezien = n.getal;
            proef.loop->rapportAfbreken = true;
        });
    };
    proef.draai(u"_VARDEF(n,1)\n_VARIN(n,2)"_s);
    EXPECT_EQ(gezien, 1);
    EXPECT_EQ(proef.status(), rsAfgebroken);
}
