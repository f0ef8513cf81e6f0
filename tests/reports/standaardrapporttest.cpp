// The standard templates, run on a small family: the text that the reader gets.
#include "hulp/rapportproef.h"
#include "services/clsVertaler.h"
#include <QImage>

using namespace Qt::StringLiterals;
using namespace std::string_literals;

namespace
{
// Paths below the template folder without an extension, since both the template (.ksj) and its
// information page (.html) are found through them.
const QString kwartierstaat = u"Kwistel-rapporten/Kwartierstaat"_s, parenteel = u"Kwistel-rapporten/Parenteel"_s,
              persoonskaart = u"Kwistel-rapporten/Persoonskaart"_s,
              voorouderschema = u"Grafische rapporten/Kwartierstaat (Grafisch)"_s,
              nakomelingenschema = u"Grafische rapporten/Parenteel (Grafisch)"_s;
// Copies the names above, so it has to come after them: within one file, globals are initialised
// in the order in which they are written.
const QStringList alleRapporten{kwartierstaat, parenteel, persoonskaart, voorouderschema, nakomelingenschema};

// Joins the test fixture with the family and the report run of Rapportproef. A test sets
// preferences, html runs a template for one person and returns the raw page, tekst makes that
// readable, and verwacht looks for pieces in it. Each of these calls runs the report again, so a
// changed preference or person counts from the next call on.
struct Standaardrapport : testing::Test, Rapportproef {
    static QString pad(const QString& rapport) { return NsKwistelFolder::geefSjablonenFolder() + rapport + u".ksj"_s; }
    QString html(const QString& rapport, Id wie)
    {
        start = wie;
        draaiBestand(pad(rapport));
        // The loop is kept after the run, which lets a test read the last page again through the
        // same result file without a new run.
        return bestand(loop->rapportResultaatbestand);
    }
    std::string tekst(const QString& rapport, Id wie) { return leesbaar(html(rapport, wie)).toStdString(); }
    // Looks for loose pieces, so other text may stand around them. A newline at the start and end
    // of a piece pins it to whole lines. On failure the complete text is printed along with the
    // missing piece.
    void verwacht(const QString& rapport, Id wie, std::initializer_list<const char*> delen)
    {
        const std::string geheel = tekst(rapport, wie);
        for (const char* deel : delen)
            EXPECT_NE(geheel.find(deel), std::string::npos) << deel << "\nis not in\n" << geheel;
    }
    std::uint32_t plaats(const QString& naam) { return boom->plaatsen.voegTekstToe(naam, false); }

    // Kees marries the daughter of his father's sister, so that their son descends from Piet and Ans twice.
    Id trouwMetNicht()
    {
        // Seen from Bram, Kees is 2 and Nel 3, Jan is 4 and Truus 7. Piet and Ans are therefore
        // both 8 and 9, as parents of Jan, and 14 and 15, as parents of Truus.
        const Id tante = boom.persoon("Truus", "Vries", gsVrouw, 1855), nicht = boom.persoon("Nel", "Kok", gsVrouw),
                 zoon = boom.persoon("Bram", "Vries", gsMan);
        kind(tante, {piet, ans});
        kind(nicht, {tante});
        kind(zoon, {kees, nicht}, relatie(kees, nicht, rvHuwelijk, ClsDatum(3, 4, 1900)));
        // Gives Bram a child of his own, so that the report on descendants has to go on below
        // someone who is reached along two lines.
        kind(boom.persoon("Evert", "Vries", gsMan), {zoon});
        return zoon;
    }
};

TEST_F(Standaardrapport, DeKwartierstaatNummertDeVooroudersEnNoemtElkeRelatieEenKeer)
{
    // A father has twice the number of his child and a mother one more: Jan is 2, so his parents
    // are 4 and 5. The marriage is told in full with Jan and only referred to with Els. The whole
    // text is compared, so a line too many fails as well.
    EXPECT_EQ(tekst(kwartierstaat, kees), R"(Kwartierstaat van Kees Vries
geb. 1876
Generatie I
1 Kees Vries, geboren op 01-01-1876, zoon van Jan Vries (2) en Els Vos (3).
Generatie II ouders
2 Jan Vries, geboren op 01-01-1850, zoon van Piet Vries (4) en Ans Bakker (5).
Hij trouwde (1) op 01-05-1875 met Els Vos (3).
Hij ging (2) op 02-06-1888 samenwonen met Mia Smit, geboren op 01-01-1860.
3 Els Vos, geboren op 01-01-1852.
Zij trouwde met Jan Vries; zie 2.
Generatie III grootouders
4 Piet Vries, geboren op 01-01-1820.
5 Ans Bakker, geboren op 01-01-1822.
)");
}

TEST_F(Standaardrapport, HetParenteelZetDeKinderenBijHunRelatie)
{
    // Without sub-numbering a person has the Roman number of his generation, with a letter only
    // where there are more: Jan is II, his children are III-a to III-c. Piet and Ans have no
    // relation on record, so their child stands under "Kind van Piet Vries". Tom is adopted, and
    // his own paragraph names no parents.
    PreferencesReport.NumberingSub = false;
    EXPECT_EQ(tekst(parenteel, piet), R"(Parenteel van Piet Vries
geb. 1820
I Piet Vries, geboren op 01-01-1820.
Kind van Piet Vries:
Jan Vries (geb. 1850), zie II.
II Jan Vries, geboren op 01-01-1850, zoon van Piet Vries (I) en Ans Bakker.
Hij trouwde (1) op 01-05-1875 met Els Vos, geboren op 01-01-1852.
Kinderen uit dit huwelijk:
Kees Vries (geb. 1876), zie III-a.
Lot Vries (geb. 1878), zie III-b.
Hij ging (2) op 02-06-1888 samenwonen met Mia Smit, geboren op 01-01-1860.
Kind uit deze relatie:
Tom Smit (geb. 1890), geadopteerd, zie III-c.
III-a Kees Vries, geboren op 01-01-1876, zoon van Jan Vries (II) en Els Vos.
III-b Lot Vries, geboren op 01-01-1878, dochter van Jan Vries (II) en Els Vos.
III-c Tom Smit, geboren op 01-01-1890.
)");
}

TEST_F(Standaardrapport, DePersoonskaartToontDeNaasteFamilie)
{
    // Wim gets Piet as his only parent. He shares just the father with Jan, hence "van
    // vaderszijde".
    kind(boom.persoon("Wim", "Vries", gsMan, 1860), {piet});
    EXPECT_EQ(tekst(persoonskaart, jan), R"(Persoonskaart van Jan Vries
geb. 1850
Geboren: op 01-01-1850
Ouders
Vader: Piet Vries (geb. 1820)
Moeder: Ans Bakker (geb. 1822)
Broers en zussen
Wim Vries (geb. 1860), van vaderszijde
Gezin
Hij trouwde (1) op 01-05-1875 met Els Vos, geboren op 01-01-1852.
Kinderen uit dit huwelijk:
Kees Vries, geboren op 01-01-1876.
Lot Vries, geboren op 01-01-1878.
Hij ging (2) op 02-06-1888 samenwonen met Mia Smit, geboren op 01-01-1860.
Kind uit deze relatie:
Tom Smit, geadopteerd, geboren op 01-01-1890.
)");
}

TEST_F(Standaardrapport, DeSchemasHebbenEenKaderVoorIeder)
{
    PreferencesReportGraphic.PublishPedigreeNumber = true;
    // Three generations make 1 + 2 + 4 = 7 boxes. The text follows the father's line to its end
    // before it turns to the mother, so the order is 1, 2, 4, 5, 3, 6, 7. Els has no known
    // parents, which leaves 6 and 7 with only a number.
    PreferencesReportGraphic.AncestorsGenerations = 3;
    EXPECT_EQ(tekst(voorouderschema, kees), R"(Kwartierstaat van Kees Vries
geb. 1876
1 Kees Vries
* 01-01-1876
2 Jan Vries
* 01-01-1850
4 Piet Vries
geb. 1820
5 Ans Bakker
geb. 1822
3 Els Vos
* 01-01-1852
6
7
)");
    // With only registered ancestors, boxes 6 and 7 must disappear from the page. This is checked
    // in the raw page, because an empty box has hardly any text to look for.
    PreferencesReportGraphic.PublishRegisteredAncestors = true;
    EXPECT_FALSE(html(voorouderschema, kees).contains(u"kader leeg"));
    EXPECT_EQ(tekst(nakomelingenschema, jan), R"(Parenteel van Jan Vries
geb. 1850
Jan Vries
geb. 1850
× Els Vos (1875)
met Mia Smit (1888)
Kees Vries
geb. 1876
moeder: Els Vos
Lot Vries
geb. 1878
moeder: Els Vos
Tom Smit
geb. 1890
)");
}

TEST_F(Standaardrapport, WieTweeKeerVoorkomtKrijgtEenVerwijzing)
{
    const Id zoon = trouwMetNicht();
    verwacht(kwartierstaat, zoon,
             {"\n7 Truus Vries, geboren op 01-01-1855, dochter van Piet Vries (8) en Ans Bakker (9).\n",
              "\n14 Piet Vries; zie 8.\n15 Ans Bakker; zie 9.\n"});
    // Nel is III-d, after Kees, Lot and Tom. The marriage and its child are told with Kees, who
    // comes first, and Nel's own paragraph only refers to III-a.
    verwacht(parenteel, piet,
             {"met Nel Kok (III-d).\nKind uit dit huwelijk:\nBram Vries, zie IV.\n",
              "Zij trouwde met Kees Vries; zie III-a.\n"});
    // Two lines of descent lead to Bram, yet he may have a paragraph of his own only once.
    EXPECT_EQ(html(parenteel, piet).count(u"<b><a href=\"[JUMP]%1\">"_s.arg(zoon)), 1);
    verwacht(voorouderschema, zoon, {"Piet Vries\nzie elders in dit schema\n"});
    verwacht(nakomelingenschema, piet, {"Bram Vries\nzie hierboven\n"});

    // Piet is now a child of his own great-grandson, so both ancestors and descendants run in a
    // circle. A report that kept following them would never end; the closing tag shows that the
    // page was completed.
    kind(piet, {zoon}); // his own ancestor
    for (const QString& rapport : alleRapporten)
        EXPECT_TRUE(html(rapport, jan).contains(u"</html>"));
}

TEST_F(Standaardrapport, DeZinnenKloppenBijElkeSoortDatumEnZonderGegevens)
{
    // No names and no known sex: the sentence has to manage with NN and nothing else.
    const Id wie = boom.persoon("", "", gsOnbekend);
    verwacht(kwartierstaat, wie, {"\n1 NN.\n"});

    // The precision of a date sits above bit 25 of its value. It is added with a bitwise or, which
    // only works on a date whose precision bits are still zero, as with the plain dates used here.
    const auto met = [](ClsDatum datum, DatumNauwkeurigheid hoe) { return datum.waarde() | std::uint32_t(hoe) << 26; };
    wijzig(wie, [&](ClsPersoon& p) {
        p.geboortedatumSet(ClsDatum(3, 4, 1801).waarde());
        // The empty parts before the commas must drop out of the place name, while & and < must
        // reach the reader as plain characters instead of markup.
        p.doopplaatsSet(plaats(u",,Oud & <Nieuw>"_s));
        p.overledenSet(true);
        // One day before the birthday: from 03-04-1801 to 02-04-1871 is 69 years, where a
        // subtraction of the years alone would give 70.
        p.overlijdensdatumSet(ClsDatum(2, 4, 1871).waarde());
    });
    verwacht(kwartierstaat, wie,
             {"\n1 NN, geboren op 03-04-1801, gedoopt te Oud & <Nieuw>, overleden op 02-04-1871, 69 jaar oud.\n"});
    // With dates that are only approximate no age can be given, so the sentence now ends right
    // after the date of death.
    wijzig(wie, [&](ClsPersoon& p) {
        p.geboortedatumSet(met(ClsDatum(3, 4, 1801), dnOmstreeks));
        p.overlijdensdatumSet(met(ClsDatum(2, 4, 1871), dnVoor));
    });
    verwacht(kwartierstaat, wie,
             {"ca. 1801–voor 1871\n", "geboren omstreeks 03-04-1801, ", "overleden voor 02-04-1871.\n"});
    PreferencesReportText.NameOfMonth = true;
    verwacht(kwartierstaat, wie, {"geboren omstreeks 3 april 1801, "});
}

TEST_F(Standaardrapport, NederlandseNamenEnAfkortingenHoudenDeZinHeel)
{
    // The name ends in a full stop itself, so a sentence that closes with it must not get a second
    // one, and inside a sentence that stop must not be taken for the end.
    const Id vader = boom.persoon("Cornelis Jansz.", "", gsMan), zoon = boom.persoon("", "Ancona", gsMan),
             dochter = boom.persoon("Aaltje", "Berg", gsVrouw), jongste = boom.persoon("Dirk Cz.", "", gsMan);
    for (const Id wie : {zoon, dochter, jongste})
        kind(wie, {vader});
    // This prefix is joined to the surname without a space and gets a curly apostrophe, whereas
    // "van den" keeps its space.
    wijzig(zoon, [&](ClsPersoon& p) { p.tussenvoegselSet(boom->tussenvoegsels.voegTekstToe(u"d'"_s, false)); });
    wijzig(dochter, [&](ClsPersoon& p) {
        p.tussenvoegselSet(boom->tussenvoegsels.voegTekstToe(u"van den"_s, false));
        p.doopplaatsSet(plaats(u"Bergen N.H."_s));
    });
    verwacht(kwartierstaat, zoon, {"\n1 NN d’Ancona, zoon van Cornelis Jansz. (2).\n", "\n2 Cornelis Jansz.\n"});
    verwacht(parenteel, zoon, {"\nI NN d’Ancona, zoon van Cornelis Jansz.\n"});
    verwacht(persoonskaart, vader,
             {"\nNN d’Ancona.\n", "\nAaltje van den Berg, gedoopt te Bergen N.H.\n", "\nDirk Cz.\n"});

    wijzig(jongste, [&](ClsPersoon& p) {
        constexpr unsigned aanDeWetenschap = 2;
        p.overledenSet(true);
        // The type of burial changes the wording, and the place joins on to it. On the card the
        // phrase opens a line and gets a capital; in the pedigree it stands in the middle of a
        // sentence.
        p.begrafenistypeSet(aanDeWetenschap);
        p.begrafenisplaatsSet(plaats(u"Leiden"_s));
    });
    verwacht(kwartierstaat, jongste, {"Dirk Cz., ter beschikking van de wetenschap gesteld te Leiden, zoon van"});
    verwacht(persoonskaart, jongste, {"\nTer beschikking van de wetenschap gesteld: te Leiden\n"});
}

TEST_F(Standaardrapport, DePeriodeVanEenFeitStaatErZoalsInHetProgramma)
{
    PreferencesReportText.PublishOccupation = true;
    // An empty date is 0u, and a date with day and month 0 knows only its year. Two different days
    // in 1960 give the year once, (1960). Equal full dates give "op 03-03-1960" and equal bare
    // years give "in 1960".
    const struct {
        ClsDatum begin, einde;
        const char* tekst;
    } gevallen[] = {{{0, 0, 1960}, 0u, "koster vanaf 1960"},
                    {0u, {0, 0, 1965}, "koster tot 1965"},
                    {{3, 3, 1960}, {5, 5, 1960}, "koster (1960)"},
                    {{3, 3, 1960}, {5, 5, 1962}, "koster (1960–1962)"},
                    {{3, 3, 1960}, {3, 3, 1960}, "koster op 03-03-1960"},
                    {{0, 0, 1960}, {0, 0, 1960}, "koster in 1960"}};
    for (const auto& [begin, einde, tekst] : gevallen) {
        ClsFeitRecord beroep;
        beroep.soort = fsBeroep;
        beroep.beroep = boom->beroepen.voegTekstToe(u"koster"_s, false);
        beroep.begindatum = begin.waarde();
        beroep.einddatum = einde.waarde();
        // A new person for each case, so that the occupation under test is the only one in his
        // report.
        const Id wie = boom.persoon("Koos", "", gsMan);
        boom->voegFeitToe(wie, itemPersoon, beroep, false);
        // The joined string is a temporary that lives until the end of the whole statement, so the
        // pointer stays valid during the call.
        verwacht(persoonskaart, wie, {("\nBeroep: "s + tekst + "\n").c_str()});
        verwacht(kwartierstaat, wie, {(" Beroep: "s + tekst + ".\n").c_str()});
    }
}

TEST_F(Standaardrapport, EenZinHeeftGeenLegeDelenEnEenPunt)
{
    const Id caesar = boom.persoon("Gaius", "", gsMan);
    ClsDatum iden(15, 3, 44);
    // The year is stored as 44 and the era is set apart from it; waarde() has to be read after
    // this, or the death would land in the year 44 of our era.
    iden.zetVoorChristus(true);
    wijzig(caesar, [&](ClsPersoon& p) {
        // Empty parts may lie in the middle, at the start or at the end of a place name. None of
        // them may leave a loose comma or space: the results are "Frogmore, England" and "Rome".
        p.geboorteplaatsSet(plaats(u"Frogmore,,,England"_s));
        p.doopplaatsSet(plaats(u", Rome , ,"_s));
        p.overledenSet(true);
        p.overlijdensdatumSet(iden.waarde());
    });
    verwacht(kwartierstaat, caesar,
             {"\n1 Gaius, geboren te Frogmore, England, gedoopt te Rome, overleden op 15-03-44 v.Chr.\n"});
    kind(boom.persoon("Octavius", "", gsMan), {caesar});
    verwacht(persoonskaart, caesar, {"\nKind van Gaius:\nOctavius.\n"});
    // Wim is linked to Jan without a relation. Jan's other children already stand under theirs, so
    // the heading says "Ander kind", where Gaius, who has no relation at all, got "Kind van".
    kind(boom.persoon("Wim", "Vries", gsMan), {jan});
    verwacht(persoonskaart, jan, {"\nAnder kind van Jan Vries:\nWim Vries.\n"});
    // The text is typed with a capital, but appears in small letters because it stands between
    // brackets within a line.
    PreferencesReport.ReliabilityText[0] = u"Zeker"_s;
    verwacht(persoonskaart, jan, {"\nVader: Piet Vries (geb. 1820) (zeker)\n"});
}

TEST_F(Standaardrapport, DeInstellingenBepalenWatErinKomt)
{
    // The note and the witness are put in the tree before the first run. That run must leave them
    // out, which shows that the preferences keep them away and not a lack of data.
    wijzig(jan, [&](ClsPersoon& p) { p.notitieSet(boom->notities.voegTekstToe(u"Speelde viool."_s, false)); });
    const Id getuige = boom.persoon("Gijs", "Pol", gsMan, 1800);
    boom->voegKoppelingToe({jan, getuige, ktGetuigeGeboorte, 0, 0}, true);
    EXPECT_FALSE(html(kwartierstaat, kees).contains(QRegularExpression("viool|Gijs|Lot|Index")));

    PreferencesReport.Font = u"Georgia"_s;
    // Two generations from the past to the present: Jan and Els come before Kees, and Piet and Ans
    // fall outside, so they are named as parents without a number to refer to.
    PreferencesReport.GenerationLimit = PreferencesReport.PublishIndex = PreferencesReport.PastToPresent = true;
    PreferencesReport.GenerationAmount = 2;
    PreferencesReportText.PublishNotePerson = PreferencesReportText.PublishWitness = true;
    // With CheckDeath a person without a date of death is still said to have died, as happens here
    // to Jan and Lot.
    PreferencesReportText.PublishChildren = PreferencesReportText.CheckDeath = true;
    verwacht(
        kwartierstaat, kees,
        {"\nGeneratie II ouders\n2 Jan Vries, geboren op 01-01-1850 (getuige: Gijs Pol), is overleden, zoon van Piet "
         "Vries en Ans Bakker.\nSpeelde viool.\n",
         "\nLot Vries, geboren op 01-01-1878, is overleden.\n", "zie 2.\nGeneratie I\n",
         "\nIndex\nVos, Els 3\nVries, Jan 2\nVries, Kees 1\n"});
    EXPECT_TRUE(bestand(loop->rapportResultaatbestand).contains(u"font-family: \"Georgia\""));

    // The limit of two generations has to go again, as the next report is checked on its third.
    // Lot is a daughter, and with the female line off she is named without a number of her own.
    PreferencesReport.GenerationLimit = PreferencesReport.LineFemale = false;
    PreferencesReportText.DescendentsGeneration = true;
    verwacht(parenteel, piet,
             {"\nGeneratie III kleinkinderen\n1.1.1\nIII Kees Vries, ", "\nLot Vries, geboren op 01-01-1878"});
}

TEST_F(Standaardrapport, FeitenBronnenFotosEnHetVerloopVanEenHuwelijk)
{
    // The occupation has a period and a source and the address only a place, so the sentences are
    // tried both with and without additions.
    ClsFeitRecord beroep, adres;
    beroep.soort = fsBeroep;
    beroep.beroep = boom->beroepen.voegTekstToe(u"timmerman"_s, false);
    beroep.begindatum = ClsDatum(1, 1, 1870).waarde();
    beroep.einddatum = ClsDatum(1, 1, 1880).waarde();
    beroep.bron = boom->bronnen.voegTekstToe(u"Gildeboek"_s, false);
    adres.soort = fsAdres;
    adres.plaats = plaats(u"Leiden"_s);
    for (ClsFeitRecord* feit : {&beroep, &adres})
        boom->voegFeitToe(piet, itemPersoon, *feit, false);

    ClsRelatieRecord trouw(boom->nieuwRelatieId());
    trouw.persoon1 = piet;
    trouw.persoon2 = ans;
    trouw.ondertrouwDatum = ClsDatum(2, 3, 1848).waarde();
    trouw.kerkelijkPlaats = plaats(u"Delft"_s);
    trouw.scheidingDatum = ClsDatum(4, 5, 1860).waarde();
    // The link between the partners and the relation record belong together through one relation
    // number, so the same relatieId goes into both.
    boom->voegKoppelingToe({piet, ans, ktPartner, trouw.relatieId}, true);
    boom->voegRelatieToe(trouw, false);

    // The capital is deliberate: in the output the picture is expected as portret.png, both in the
    // page and among the files.
    const QString foto = testmap() + u"Portret.png"_s;
    ASSERT_TRUE(QImage(4, 4, QImage::Format_Mono).save(foto));
    ClsMateriaalRecord item(boom->materiaalteksten.voegTekstToe(foto, false));
    item.pad = item.id;
    ClsMateriaalJoinRecord koppeling;
    item.publiceren = koppeling.publiceren = true;
    boom->voegMateriaalToe(piet, itemPersoon, item, koppeling, false);
    // Everything is in the tree by now, but nothing of it may show until the preferences below are
    // switched on.
    EXPECT_FALSE(html(parenteel, piet).contains(QRegularExpression("timmerman|Leiden|<img")));

    auto& keuze = PreferencesReportText;
    keuze.PublishOccupation = keuze.PublishAddress = keuze.PublishSource = keuze.PublishImage = true;
    verwacht(parenteel, piet,
             {" Adres: Leiden.", " Beroep: timmerman (1870–1880) (bron: Gildeboek).",
              "\nHij trouwde met Ans Bakker, geboren op 01-01-1822. De ondertrouw vond plaats op 02-03-1848. Het "
              "kerkelijk huwelijk werd gesloten te Delft. Het huwelijk is ontbonden op 04-05-1860.\n"});
    for (const auto& [vorm, zin] :
         {std::pair(rvOnbekend,
                    ". De ondertrouw vond plaats op 02-03-1848. Het kerkelijk huwelijk werd gesloten te Delft."),
          std::pair(rvSamenleven, " Het contract werd gesloten te Delft.")}) {
        // The same record is written again with another form, so there is still one relation and
        // only the wording differs: a marriage becomes a contract when the couple lives together.
        trouw.typeSet(vorm);
        boom->schrijfRelatie(trouw, false);
        verwacht(parenteel, piet, {zin});
    }
    verwacht(persoonskaart, piet, {"\nBeroep: timmerman (1870–1880) (bron: Gildeboek)\n"});
    EXPECT_TRUE(bestand(loop->rapportResultaatbestand).contains(u"<img src=\"portret.png\""));
    EXPECT_TRUE(bestanden().contains(u"portret.png"));

    // The tree still refers to the picture, but without its file the next page must not contain an
    // image element.
    QFile::remove(foto);
    // Begin and end are now equal, so the period shrinks to a single day. The record is reused and
    // added as a further fact; the earlier occupation stays with Piet.
    beroep.einddatum = beroep.begindatum;
    beroep.beroep = boom->beroepen.voegTekstToe(u"koster"_s, false);
    boom->voegFeitToe(piet, itemPersoon, beroep, false);
    verwacht(persoonskaart, piet, {"\nBeroep: koster op 01-01-1870 (bron"});
    EXPECT_FALSE(bestand(loop->rapportResultaatbestand).contains(u"<img"));
}

TEST_F(Standaardrapport, KopjesEnOpschriftenVolgenDeTaal)
{
    // The translation tables outlast the test. The guard is made before loading, so that they are
    // wiped as well when the ASSERT below leaves the test early.
    const auto herstel = qScopeGuard(ClsVertaler::wisTabellen);
    ASSERT_TRUE(ClsVertaler::laadVertaaltabel(
        schrijf(u"en.atr"_s,
                u"_LANG(2)\r\n\"Persoonskaart\"=\"Family card\"\r\n\"van\"=\"of\"\r\n\"Geboren\"=\"Born\"\r\n"
                "\"Ouders\"=\"Parents\"\r\n\"Generatie\"=\"Generation\"\r\n"_s),
        {}));
    // Words that the table lacks stay Dutch, such as "op". Capitals count: "Ouders" is translated
    // as a heading, while "ouders" after the number of the generation is not.
    verwacht(persoonskaart, jan, {"Family card of Jan Vries\n", "\nBorn: op 01-01-1850\nParents\n"});
    verwacht(kwartierstaat, jan, {"\nGeneration II ouders\n"});
}

TEST_F(Standaardrapport, HetPrivacyfilterVerbergtOokDeHuidigePersoon)
{
    // Counted back from today, so that the child is about five years old whenever the test runs; a
    // fixed year would in time fall outside the protection.
    const int jaar = ClsDatum(ClsDatum::vandaag()).jaartal() - 5;
    const Id jong = boom.persoon("Saartje", "Geheim", gsVrouw, jaar);
    kind(jong, {jan, els}, huwelijk);
    privacy = pfsToepassen;
    PreferencesPrivacy.Active = PreferencesReportText.PublishChildren = true;
    // Finds either name, or the year of birth after "geb" with anything but digits in between, or
    // after an asterisk. The year alone wouldn't do, as it could stand in the page for another
    // reason.
    const QRegularExpression geheim(u"Saartje|Geheim|geb\\D*%1|\\* %1"_s.arg(jaar));

    for (const QString& rapport : alleRapporten) {
        SCOPED_TRACE(rapport.toStdString());
        PreferencesPrivacy.PublishNothing = true;
        PreferencesPrivacy.PublishText = false;
        EXPECT_FALSE(html(rapport, jan).contains(geheim));
        // With nothing to be published, a report about the child herself has no subject. It must
        // stop with a line in the log and leave no file behind, not even one from the run for Jan
        // just before.
        start = jong;
        draaiBestand(pad(rapport), false);
        EXPECT_TRUE(log.contains(u"Huidige persoon niet geldig ivm privacy"));
        EXPECT_TRUE(bestanden().isEmpty());

        PreferencesPrivacy.PublishNothing = false;
        PreferencesPrivacy.PublishText = true;
        EXPECT_FALSE(html(rapport, jan).contains(geheim));
        // With text allowed the report is made, but a fixed phrase takes the place of her name and
        // her year stays out.
        const QString eigen = html(rapport, jong);
        EXPECT_TRUE(eigen.contains(u">Niet publiceren<"));
        EXPECT_FALSE(eigen.contains(geheim));
    }
}

TEST_F(Standaardrapport, ElkeLinkLeidtErgensHeen)
{
    const Id zoon = trouwMetNicht();
    for (const QString& rapport : alleRapporten) {
        // Piet has the double line among his descendants and Bram among his ancestors, so
        // references to a paragraph elsewhere occur in both directions.
        for (const Id wie : {piet, zoon}) {
            const QString pagina = html(rapport, wie);
            EXPECT_TRUE(pagina.contains(u"href=\"[JUMP]%1\""_s.arg(wie)));
            // Each anchor must occur exactly once: with none the link leads nowhere, and with two
            // it may lead to the wrong person.
            for (const auto& link : QRegularExpression("href=\"#([^\"]*)").globalMatch(pagina))
                EXPECT_EQ(pagina.count(u"id=\"%1\""_s.arg(link.captured(1))), 1) << rapport.toStdString();
        }
        EXPECT_TRUE(QFile::exists(NsKwistelFolder::geefSjablonenFolder() + rapport + u".html"_s));
    }
}
} // namespace
