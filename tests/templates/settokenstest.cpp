/*
 * Checks the set tokens of the template language, and at the end the set class on its own. Most
 * tests build a Sjabloonfamilie, change some relations or persons, and give controleer pairs of a
 * template and its expected output. The second argument of controleer is text that goes in front
 * of the templates, such as helper functions or a set that is already filled. The last test
 * compares ClsSjabloonSetEvents with a std::set over a fixed random sequence.
 */
#include "hulp/sjabloonfamilie.h"
#include "templates/eSjabloon.h"
#include "templates/sets/clsSjabloonSet.h"
#include <random>

namespace
{
// Toon(set) prints the persons of a set, Teksten(set) its texts.
const char* const functies = R"(_FUNCBEGI(Toon,welke)_SETBEGI(welke)_NAME,_SETEND;_FUNCEND)"
                             "\n"
                             R"(_FUNCBEGI(Teksten,welke)_SETBEGI(welke)_SETSTRI,_SETEND;_FUNCEND)"
                             "\n";
const char* const kwartieren = "_SETDEF(k)_SETFILL(k,_ASCE)_SETBEGI(k)_ASCENUM _NAME,_SETEND";
} // namespace

TEST(Settokens, DefinierenToevoegenEnVerwijderen)
{
    Sjabloonfamilie().controleer(
        {{"_SETDEF(s,b,a,b,3)Teksten(s)_SETDEF(d,_SETDUPL,b,a,b)Teksten(d)_SETSUB(d,b)Teksten(d)", "b,a,3,;b,a,b,;a,;"},
         {"_SETDEF(s)_SETADD(s)_CHILBEGI _SETADD(s)_SETADD(s)_CHILEND _SETSUB(s)Toon(s)", "    Kees,Lot,Tom,;"},
         {"_SETDEF(s,a)_SETDEF(s,b)Teksten(s)",
          "<Waarschuwing: Set s is al gedefinieerd in bestand proef.ksj op regel 3>a,;"},
         {"_SETDEF(s,a)_SETADD(s)_SETCLRALL _SETADD(s)Toon(s)", "<Fout: _SETADD s niet gedefinieerd> Jan,;"},
         {"_SETDEF(s)_SETSUB(s)", "<Waarschuwing: Het element bestaat niet in set s>"},
         {"_SETSUB(s,a,_BIRTDATE)_SETBEGI(s)x _SETEND-",
          "<Fout: Set s niet gedefinieerd><Fout: _SETBEGI s niet gedefinieerd>-"},
         {R"(_SETDEF(s)_SETEXIS(s)_SETAMOU(s,"leeg")_SETDEL(s)_SETEXIS(s,"weg")_SETDEF(s))", "1leegweg"},
         {"_SETDEF(s,a,b,c)_SETBEGI(s)_NUMB/_AMOU[&<_FIRS>&][&!_LAST&]_SETADD(s,x)_SETDEL(s)_SETDEF(s),_SETEND",
          "1/3<1>,2/3,3/3!1,"},
         {"_SETDEF(s,a,b)_SETBEGI(s)_SETSTRI _BRK _SETEND-_NUMB",
          "a -<Fout: _NUMB kan alleen bij het doorlopen van een set gebruikt worden.>"},
         {"_ASCE", "<Waarschuwing: _ASCE kan niet zelfstandig gebruikt worden.>"}},
        functies);
}

TEST(Settokens, PersonenSorterenZoekenEnKnippen)
{
    Sjabloonfamilie familie;
    familie.wijzig(familie.mia, [](ClsPersoon& p) { p.codeSet(Database->codes.nieuweTekst("A", true)); });
    familie.wijzig(familie.tom, [](ClsPersoon& p) { p.codeSet(Database->codes.nieuweTekst("B", true)); });
    // Persons without a code keep their order behind Tom (B) and Mia (A). Truncating keeps the
    // current person, so Jan stays in both directions. In this set of eight, positions -8 and 9
    // both fall outside and print nothing. Filling t from s makes a copy: clearing s leaves 8 in
    // t.
    familie.controleer(
        {{"Toon(s)", "Jan,Piet,Ans,Els,Mia,Lot,Kees,Tom,;"},
         {"_SETSORT(s,_SURN,_BIRTDATE,1)Toon(s)", "Ans,Tom,Mia,Els,Lot,Kees,Jan,Piet,;"},
         {"_SETREVSORT(s,_SURN,0,_NAMEFIRS)Toon(s)_SETORDESORT(s)", "Ans,Tom,Mia,Els,Piet,Lot,Kees,Jan,;8"},
         {"_SETREVSORT(s,_CODE)Toon(s)", "Tom,Mia,Jan,Piet,Ans,Els,Lot,Kees,;"},
         {"_SETSORT(s,_BIRTDATE)_SETTRUNNEXT(s)Toon(s)_SETTRUNPREV(s)Toon(s)", "Piet,Ans,Jan,;Jan,;"},
         {"_SETEXP(s,2,_NAME)/_SETEXP(s,0,_SEX)/_SETEXP(s,-7,_BIRTDATE)(\"YYYY\")/"
          "_SETEXP(s,-8,_NAME)_SETEXP(s,9,_NAME)",
          "Piet/?/1850/"},
         {"_SETDEF(t)_SETFILL(t,s)_SETCLR(s)_SETAMOU(t)", "8"}},
        (functies + "_SETDEF(s)_SETFILL(s,_FAMIFILE)"_qba).constData());
}

TEST(Settokens, TekstenSorterenEnVervangen)
{
    // Under _SORTNUM the texts C and b come before 9 and 10. In 43, the 4 is the place of 9 in the
    // order of adding (b,10,C,9) and the 3 its sorted place. Truncating at an absent x keeps
    // everything after _SETTRUNNEXT but empties the set after _SETTRUNPREV. Without _SETDUPL three
    // equal empty elements shrink to 1.
    Sjabloonfamilie().controleer(
        {{"_SETDEF(s,b,10,C,9)_SETSORT(s,_SORTCASE)Teksten(s)_SETREVSORT(s,_SORTNOCA)Teksten(s)_SETSORT(s,_SORTNUM)"
          "Teksten(s)_SETORDE(s,\"9\")_SETORDESORT(s,\"9\")",
          "10,9,C,b,;C,b,9,10,;C,b,9,10,;43"},
         {"_SETDEF(s)_CHILBEGI[?_SETADD(s,[:_NAME:],_BIRTDATE)?]_CHILEND _SETREVSORT(s,_SORTDATE)"
          "_SETBEGI(s)_SETDATE(\"YY\")_SETSTRI,_SETEND",
          " 90Tom,78Lot,76Kees,"},
         {"_SETDEF(s,c,a,b)_SETTRUNNEXT(s,x)_SETTRUNNEXT(s,a)Teksten(s)_SETTRUNPREV(s,x)Teksten(s)", "c,a,;;"},
         {"_SETDEF(s,_SETDUPL)_SETSIZE(s,3,x)_SETIN(s,2,7)Teksten(s)_SETDEF(u)_SETSIZE(u,3)_SETAMOU(u)", "x,7,x,;1"},
         {"_SETDEF(s,b,a)_SETIN(s,1,c)_SETIN(s,1,a)Teksten(s)",
          "<Waarschuwing: Element in _SETIN 's' is niet gewijzigd: er bestaat al een element met dezelfde "
          "waarde.>c,a,;"},
         {"_SETDEF(s,a)_SETBEGI(s)_SETIN(s,1,b)_SETEND",
          "<Fout: _SETIN 's' kan niet binnen een loop van de eigen set gebruikt worden.>"},
         {"_SETDEF(s,_SETDUPL)_SETSIZE(s,2000000000)", "<Waarschuwing: Operatie geeft probleem met geheugen in set s>"},
         {R"(_SETDEF(s)_SETFILL(s,"a;b;;c",";")Teksten(s)_SETSPLICE(s,"a;b;;c",";")Teksten(s)_SETFILL(s,"abcdefg",3))"
          R"(Teksten(s)_SETSPLICE(s,"ab cdefg",0,3," ")Teksten(s))",
          "a;,b;,;,c,;a,b,c,;abc,def,g,;ab,cde,fg,;"}},
        functies);
}

TEST(Settokens, VullenMetPersonen)
{
    Sjabloonfamilie familie;
    ClsGroepRecord groep;
    groep.naam = familie.boom->groepsnamen.nieuweTekst("Dames", true);
    groep.soort = 2;
    familie.boom->voegGroepToe(groep);
    familie.boom->voegGroepkoppelingenToe(
        {{{familie.els, itemPersoon, groep.id, itemGroep}}, {{familie.ans, itemPersoon, groep.id, itemGroep}}});
    // Being excluded keeps Kees out of the _DESC case with priv set to 2, but not out of the
    // _FAMIFILE cases.
    familie.wijzig(familie.kees, [](ClsPersoon& p) { p.uitsluitenVanPublicatieSet(1); });
    // A fill replaces what was in the set: Jan, then Ans by number 3, Piet through n, and nobody
    // for 99. A function works as a filter by whether it prints something. Weg deletes and
    // redefines the very set being filled, which must end in an empty set.
    familie.controleer(
        {{"_SETFILL(s,_PERS)Toon(s)_SETFILL(s,3)Toon(s)_VARDEF(n,2)_SETFILL(s,n)Toon(s)_SETFILL(s,99)Toon(s)",
          "Jan,;Ans,;Piet,;;"},
         {"_SETFILL(s,_GROUP,Dames)Toon(s)_SETCLR(s)_SETFILL(s,_GROUPNAMES)Teksten(s)", "Ans,Els,;Dames,;"},
         {"_SETFILL(s,_FAMIFILE,_FEMA)Toon(s)_SETFILL(s,_FAMIFILE,_FAMI)Toon(s)",
          "Ans,Els,Mia,Lot,;Jan,Piet,Ans,Lot,Kees,Tom,;"},
         {"_SETFILL(s,_FAMITREE)Toon(s)", "Jan,Piet,Ans,Kees,Lot,Tom,;"},
         {"_FUNCBEGI(Dame)_FEMA _FUNCEND\n_SETFILL(s,_FAMIFILE,Dame)Toon(s)", "Ans,Els,Mia,Lot,;"},
         {"_FUNCBEGI(Weg)_SETDEL(s)_SETDEF(s)1 _FUNCEND\n_SETFILL(s,_DESC,Weg)Toon(s)", ";"},
         {R"(_METAPRIVATE("priv","2")_SETFILL(s,_DESC)Toon(s))", "Jan,Lot,Tom,;"},
         {R"(_SETFILL(s,""))", "<Fout: _SETFILL  niet gedefinieerd>"},
         {"_SETFILL(s,onbekend)", "<Fout: _SETFILL onbekend niet gedefinieerd>"}},
        (functies + "_SETDEF(s)"_qba).constData());
}

TEST(Settokens, NakomelingenKrijgenHunNummers)
{
    Sjabloonfamilie familie;
    // Both parents of Bas are children of Jan, so Bas is reached along two ways but may be listed
    // only once.
    familie.kind(familie.boom.persoon("Bas"), {familie.kees, familie.lot});
    // Bas keeps 1.1.1 from the way through Kees. The Roman number is the generation, with a letter
    // only if it holds more than one person: II-a, II-b, II-c, but plain III. Under _FEMA the
    // starting person Jan stays in, and Lot moves up from 1.2 to 1.1.
    familie.controleer(
        {{"_SETBEGI(s)_DESCNUM _DESCNUM(_DESCORDE) _DESCNUM(_DESCROMA) _NAME,_SETEND",
          "1 1 I Jan,1.1 2 II-a Kees,1.1.1 3 III Bas,1.2 4 II-b Lot,1.3 5 II-c Tom,"},
         {R"(_SETSORT(s,_DESCGENE)_SETBEGI(s)_GENENUM,_SETEND _CHILBEGI _DESCNUM(_DESCORDE)_DESCNUM(_DESCROMA,"/")_CHILEND)",
          "1,2,2,2,3,  2II/a 3II/b 4II/c"},
         {"_FATHBEGI<_GENENUM _DESCNUM>_FATHEND _SETDEL(s)_CHILBEGI<_DESCNUM>_CHILEND", "< > <><><>"},
         {"_SETFILL(s,_DESC,_FEMA)_SETBEGI(s)_DESCNUM _NAME,_SETEND", "1 Jan,1.1 Lot,"},
         {"_SETDEF(t)_CHILBEGI[?_SETFILL(t,_DESC)?]_SETBEGI(t)_DESCNUM,_SETEND;_CHILEND", "1,1.1,;1,1.1,;1,;"}},
        "_SETDEF(s)_SETFILL(s,_DESC)");
}

TEST(Settokens, EenVoorouderHoudtZijnKleinsteNummer)
{
    Sjabloonfamilie familie;
    familie.controleer({{kwartieren, "1 Jan,2 Piet,3 Ans,"}});

    // Piet is met first as the father of Jan's father (8), then as the father of the mother (6).
    familie.start = familie.boom.persoon("Bas");
    familie.kind(familie.start, {familie.kees, familie.mia});
    familie.kind(familie.mia, {familie.piet});
    // A father has twice the number of his child, a mother one more. Piet would be 8 as father of
    // Jan (4) but stands under 6 as father of Mia (3), hence the (6) behind Jan. With _MALE the
    // way through Mia is gone and Piet gets 8.
    familie.controleer({{"_SETDEF(k)_SETFILL(k,_ASCE)_SETBEGI(k)_ASCENUM/_GENENUM _NAME[& (_ASCENUM(_MALE))&],_SETEND",
                         "1/1 Bas,2/2 Kees,3/2 Mia,4/3 Jan (6),5/3 Els,6/3 Piet,9/4 Ans,"},
                        {"_SETDEF(k)_SETFILL(k,_ASCE,_MALE)_SETBEGI(k)_ASCENUM,_SETEND", "1,2,4,8,"}});
}

TEST(Settokens, WieZijnEigenVoorouderIsLaatHetVullenEindigen)
{
    Sjabloonfamilie familie;
    // Makes Jan's parents children of his own children, so going up or down comes back to Jan.
    // Each walk must count a person once: down gives Jan, Kees, Lot, Tom, Piet and Ans, so 6.
    familie.kind(familie.piet, {familie.kees, familie.lot});
    familie.kind(familie.ans, {familie.kees, familie.lot});
    familie.controleer(
        {{"_SETFILL(s,_ASCE)_SETAMOU(s),_SETFILL(s,_DESC)_SETAMOU(s),_SETFILL(s,_FAMITREE)_SETAMOU(s)", "6,6,6"},
         // Nobody has died, so nobody gets into the set.
         {R"(_METAPRIVATE("levend","2")_SETFILL(s,_DESC)_SETFILL(s,_ASCE)_SETAMOU(s,"leeg"))", "leeg"}},
        "_SETDEF(s)");
}

// Large enough for the hash table, and sorted again between the changes.
TEST(Sjabloonset, BlijftOpVolgordeBijAfwisselendWijzigenEnVragen)
{
    ClsSjabloonSetEvents set(true);
    set.zetSorteerSleutel(tkSORTNUM);
    std::set<int> model;
    std::mt19937 toeval(1);
    for (int stap = 0; stap < 3000; ++stap) {
        const int getal = int(toeval() % 100);
        const ClsSjabloonEvent event{0, QString::number(getal)};
        // Two in five steps add, one removes, one replaces and one asks for a place. A replacement
        // that would make a duplicate, or finds the model empty, becomes a question instead.
        const auto keuze = toeval() % 5;
        if (keuze < 2) {
            ASSERT_EQ(set.voegToe(event) == srToegevoegd, model.insert(getal).second);
        } else if (keuze == 2) {
            ASSERT_EQ(set.verwijder(event) == srVerwijderd, model.erase(getal) == 1);
        } else if (keuze == 3 && !model.empty() && !model.contains(getal)) {
            const int positie = int(toeval() % model.size());
            // The position counts from 0 in sorted order: in 3, 7, 40, replacing position 1 by 12
            // gives 3, 12, 40.
            ASSERT_EQ(set.vervangOp(positie, event), srVervangen);
            model.erase(std::next(model.begin(), positie));
            model.insert(getal);
        } else {
            // Places count from 1, and 0 means absent.
            ASSERT_EQ(set.ordenummerVan(event),
                      model.contains(getal) ? std::distance(model.begin(), model.find(getal)) + 1 : 0);
        }
    }
}
