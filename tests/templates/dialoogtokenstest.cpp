/*
 * Runs small templates with dialogs and forms and answers them in code instead of in a window. The
 * overridden methods keep a copy of what was offered, let vulIn change it and return whether the
 * user confirms. The tests then compare the report text with the kept copies, so both the
 * questions and the use of the answers are checked.
 */
#include "hulp/sjabloonproef.h"

using namespace Qt::StringLiterals;

namespace
{
struct Gebruiker : Sjabloonproef {
    bool gebruikersDialoog(Sjabloondialoog& dialoog) override
    {
        // The copy is made before vulIn runs, so the list shows the dialog as it was offered and
        // not as it was answered.
        dialogen.push_back(dialoog);
        if (vulIn)
            vulIn(dialoog);
        return bevestigt;
    }
    bool gebruikersTabbladDialoog(Sjabloontabbladdialoog& formulier) override
    {
        formulieren.push_back(formulier);
        for (auto& tabblad : formulier.tabbladen)
            for (auto& vak : tabblad.vakken)
                if (vulIn)
                    vulIn(vak.second);
        return bevestigt;
    }

    std::function<void(Sjabloondialoog&)> vulIn;
    bool bevestigt = true;
    std::vector<Sjabloondialoog> dialogen;
    std::vector<Sjabloontabbladdialoog> formulieren;
};

// The last number of each _DIALADD is the starting value, so "twee" is chosen at first.
const QString keuze = uR"(_DIALDEF("D",_DIALRADIO)_DIALADD("D","een",0)_DIALADD("D","twee",1)_DIALADD("D","drie",0))"_s;
const QString formulier =
    uR"(_FORMDEF("F","Titel",400)_FORMTAB("F","Blad",2,1)_FORMBOX("F",1,2,1,_DIALCHECK,"Kop"))"
    uR"(_FORMITEM("F",1,2,1,"a",1,0,8)_FORMBOX("F",1,1,1,_DIALCOLOR)_FORMITEM("F",1,1,1,"kleur","#FF0000"))"_s;
} // namespace

TEST(Dialoogtokens, EenDialoogKomtEenKeerTotHijOpnieuwGevraagdWordt)
{
    Gebruiker proef;
    // Swapping moves the choice from the second item to the third, hence 3. The second _DIALEXP
    // asks nothing. After _DIALCLR the dialog returns with the earlier answer, and swapping again
    // gives 2; starting from the defaults it would have been 3 once more.
    proef.vulIn = [](Sjabloondialoog& d) { std::swap(d.items[1].waarde, d.items[2].waarde); };
    EXPECT_EQ(proef.draai(keuze + uR"(_DIALEXP("D") _DIALEXP("D",0,"nee;ja") _DIALCLR("D")_DIALEXP("D"))"_s),
              u"3 ja 2"_s);
    ASSERT_EQ(proef.dialogen.size(), 2u);
    EXPECT_EQ(proef.dialogen[0].titel, u"Sjabloon dialoog"_s);
    EXPECT_EQ(proef.dialogen[0].breedte, 170);
    EXPECT_EQ(proef.dialogen[0].items[2].label, u"drie"_s);
}

TEST(Dialoogtokens, IndexenEnFouten)
{
    Gebruiker proef;
    const QString velden = uR"(_DIALDEF("T",_DIALEDIT)_DIALADD("T","","a")_DIALADD("T","","b")_DIALADD("T","","c"))"_s;
    // There are three items, and an index outside them wraps around: 4 gives a, as 1 would, -1
    // gives b, as 2 would, and -3 gives a, the first item.
    EXPECT_EQ(proef.draai(velden + uR"(_DIALEXP("T",2)_DIALEXP("T",-1)_DIALEXP("T",4)_DIALEXP("T",-3))"_s), u"bbaa"_s);
    // Each pair holds a template and a part of the message it must produce. A form box is reported
    // under the form name followed by its three numbers, as in F_1_2_1.
    const std::pair<QString, QString> fouten[] = {
        {velden + uR"(_DIALEXP("T"))"_s, u"Dialoog T: Geen index opgegeven"_s},
        {velden + uR"(_DIALEXP("T",x))"_s, u"Variabele 'x' onbekend."_s},
        {velden + uR"(_DIALDEL("T")_DIALCLR("T"))"_s, u"Dialoog T niet gedefinieerd"_s},
        {velden + velden, u"Dialoogset T is al gedefinieerd in bestand proef.ksj op regel 1"_s},
        {uR"(_SETDEF("S")_DIALDEL("S"))"_s, u"Dialoog S niet gedefinieerd"_s},
        {formulier + uR"(_FORMEXP("F",1,1,2))"_s, u"Dialoog aanroep met onjuiste of geen parameters"_s},
        {formulier + uR"(_FORMITEM("F",1,2,1,"b",x))"_s, u"(FORMITEM) met onjuiste of geen parameters"_s},
        {formulier + uR"(_FORMDEL("F")_FORMITEM("F",1,2,1,"b",1))"_s, u"Dialoog F_1_2_1 niet gedefinieerd"_s},
    };
    for (const auto& geval : fouten)
        EXPECT_TRUE(proef.draai(geval.first).contains(geval.second)) << proef.log.toStdString();
}

TEST(Dialoogtokens, AnnulerenStoptHetRapport)
{
    Gebruiker proef;
    proef.bevestigt = false;
    for (const QString& vraag : QStringList{keuze + uR"(_DIALEXP("D"))"_s, formulier + uR"(_FORMEXP("F",1,2,1))"_s}) {
        EXPECT_EQ(proef.draai(uR"(_DIALINFO("i")_DIALERR("f"))"_s + vraag + uR"(_DIALINFO("te laat"))"_s),
                  u"\nExport afgebroken\n\n"_s);
        EXPECT_EQ(proef.status(), rsAfgebroken);
        // Both rounds expect the same two boxes from one object, so a run starts with an empty
        // list; the message after the cancelled question never shows up.
        EXPECT_EQ(proef.dozen, QStringList({u"informatie: i"_s, u"fout: f"_s}));
    }
}

TEST(Dialoogtokens, EenFormulierGaatMetZijnVakkenNaarHetVenster)
{
    Gebruiker proef;
    proef.vulIn = [](Sjabloondialoog& vak) { vak.items[0].tekst = u"#00FF00"_s; };
    const QString tweede = QString(formulier).replace(u"\"F\""_s, u"\"G\""_s);
    // Form G gives its default #FF0000 without being shown as long as F, already answered, exists.
    // After _FORMDEL of F it is shown too and gives #00FF00, which makes two forms in all.
    EXPECT_EQ(proef.draai(formulier + tweede +
                          uR"(_FORMEXP("F",1,1,1,1) _FORMEXP("F",1,2,1) _FORMEXP("G",1,1,1,1))"
                          uR"( _FORMDEL("F")_FORMEXP("G",1,1,1,1))"_s),
              u"#00FF00 1 #FF0000 #00FF00"_s);
    ASSERT_EQ(proef.formulieren.size(), 2u);
    const Sjabloontabbladdialoog& getoond = proef.formulieren[0];
    EXPECT_EQ(getoond.breedte, 400);
    EXPECT_EQ(getoond.sjabloonmap, proef.sjabloonmap);
    // The first number of _FORMBOX picks the tab, counted from 1, and the other two form the key
    // within it. The check box 1,2,1 is therefore found under tab index 0 and key {2, 1}.
    ASSERT_EQ(getoond.tabbladen.at(0).vakken.size(), 2u);
    const Sjabloondialoog& vak = getoond.tabbladen[0].vakken.at({2, 1});
    EXPECT_EQ(vak.tekst, u"Kop"_s);
    EXPECT_FALSE(vak.items.at(0).actief);
    EXPECT_EQ(vak.items[0].positie, 8);
}
