/*
 * Checks the numbered lists in which a tree keeps its texts: splitting the prefix from a surname,
 * doing so for a whole tree, also when a list file refuses a write, and gathering the text numbers
 * in use. Records hold numbers and not texts, so a number left out of that set would make a used
 * text look unused. The last test listens to the counts and links printed through Diagnose.
 */
#include "hulp/testboom.h"
#include "platform/diagnose.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"

using namespace Qt::StringLiterals;

TEST(Tekstlijsten, Tussenvoegsels)
{
    Testboom boom;
    // A prefix is found in front or, after a comma, at the back, where the comma stays with the
    // surname; "Dedden de" has no comma and stays whole. Outer spaces go, capitals stay as typed.
    // "van" alone is taken as a surname, "van der" alone as a prefix.
    const struct {
        QString naam, tussenvoegsel, achternaam;
    } gevallen[] = {{u"van der Berg"_s, u"van der"_s, u"Berg"_s},
                    {u"Berg, van der"_s, u"van der"_s, u"Berg,"_s},
                    {u"d'Artagnan"_s, u"d'"_s, u"Artagnan"_s},
                    {u"Van Dijk"_s, u"Van"_s, u"Dijk"_s},
                    {u" Jansen "_s, u""_s, u"Jansen"_s},
                    {u"van"_s, u""_s, u"van"_s},
                    {u"van der"_s, u"van der"_s, u""_s},
                    {u"Dedden de"_s, u""_s, u"Dedden de"_s},
                    {u"Tussenvoegsel Achternaam"_s, u"Tussenvoegsel"_s, u"Achternaam"_s},
                    {u""_s, u""_s, u""_s}};
    for (const auto& geval : gevallen) {
        std::uint32_t achternaam = 99, tussenvoegsel = 99;
        boom->splitsTussenvoegsel(geval.naam, achternaam, tussenvoegsel);
        EXPECT_EQ(boom->tussenvoegsels.leesTekst(tussenvoegsel), geval.tussenvoegsel);
        EXPECT_EQ(boom->achternamen.leesTekst(achternaam), geval.achternaam);
    }
}

TEST(Tekstlijsten, EenHeleBoomKrijgtTussenvoegsels)
{
    Testboom boom;
    boom.persoon(u"Jan"_s, u"van der Zee"_s);
    boom.persoon(u"Els"_s, u"Vos"_s, 0);
    boom.persoon(u"An"_s, u"de Boer"_s, 0);
    boom->personenlijst.leegSelectie(); // a selection leaves nobody out
    boom->converteerTussenvoegsels();
    // Reading the tree back shows that the change reached the disk. namen() leaves the prefix out,
    // so naamVanPersoon has to show that it was kept.
    boom.heropen();
    EXPECT_EQ(boom.namen(), "An Boer, Els Vos, Jan Zee");
    EXPECT_EQ(boom->naamVanPersoon(boom->geefPersoon(1)), u"Jan van der Zee"_s);
}

// A text that can't be stored must not empty the surname.
TEST(Tekstlijsten, TussenvoegselsBijEenWeigerendeSchijf)
{
    Testboom boom;
    boom.persoon(u"Jan"_s, u"van der Zee"_s);
    // One list is held at a time: first the prefix cannot be stored, then the surname. Either way
    // the person must keep the whole surname.
    for (const eKwistelbestand soort : {kbTussenvoegsel, kbAchternaam}) {
        // While this stream has the file open, storing a text in it fails and the conversion
        // throws. The stream closes at the end of each round, so the call after the loop succeeds.
        const Bestandsstroom anderProgramma(boom->tekstlijst(soort).bestandspad, Bestandsstroom::lezen);
        EXPECT_THROW(boom->converteerTussenvoegsels(), EBestandsfout);
        EXPECT_EQ(boom.namen(), "Jan van der Zee");
    }
    boom->converteerTussenvoegsels();
    EXPECT_EQ(boom.namen(), "Jan Zee");
}

// Whatever maintenance asks for, a text that a record uses is in the set.
TEST(Tekstlijsten, GebruikteTeksten)
{
    // No texts are stored under the made-up numbers: the set comes from the fields of the records.
    // The hundreds tell where a number came from: 1 person, 2 relation, 3 birth and death, 4
    // facts, 5 media, 6 match and group.
    Testboom boom;
    const std::uint32_t id = boom.persoon(u"Jan"_s, u"Berg"_s);
    ClsPersoon persoon = boom->geefPersoon(id);
    persoon.roepnaamSet(102);
    persoon.tussenvoegselSet(103);
    persoon.codeSet(104);
    persoon.geboorteplaatsSet(105);
    persoon.doopplaatsSet(106);
    persoon.overlijdensplaatsSet(107);
    persoon.begrafenisplaatsSet(108);
    persoon.uitzoekenVariabele2CategorieSet(109);
    persoon.toestemmingsnotitieSet(110);
    boom->schrijfPersoon(boom->geefPersoon(id), persoon, true);
    ClsRelatieRecord relatie(1);
    relatie.ondertrouwPlaats = 201;
    relatie.kerkelijkBron = 202;
    relatie.scheidingReden = 203;
    relatie.notitie = 204;
    boom->voegRelatieToe(relatie, true);
    ClsGeboorteRecord geboorte(id);
    geboorte.bronDoop = 301;
    boom->voegGeboorteToe(geboorte);
    ClsOverlijdenRecord overlijden(id);
    overlijden.oorzaak = 302;
    overlijden.bronBegrafenis = 303;
    boom->voegOverlijdenToe(overlijden);
    // The list a field belongs to can depend on the kind of fact: waarde is a street for fsAdres
    // and a title for fsTitel. The pointer to member lets the loop fill one field per fact.
    const struct {
        int soort;
        std::uint32_t ClsFeitRecord::*veld;
        int lijst;
    } feiten[] = {{fsAdres, &ClsFeitRecord::waarde, kbStraat},
                  {fsAdres, &ClsFeitRecord::plaats, kbPlaats},
                  {fsAdres, &ClsFeitRecord::land, kbLand},
                  {fsBeroep, &ClsFeitRecord::beroep, kbBeroep},
                  {fsReligie, &ClsFeitRecord::religie, kbReligie},
                  {fsOverig, &ClsFeitRecord::waarde, kbCategorie},
                  {fsFunctie, &ClsFeitRecord::waarde, kbFunctie},
                  {fsHeerlijkheid, &ClsFeitRecord::waarde, kbHeerlijkheid},
                  {fsOnderscheiding, &ClsFeitRecord::waarde, kbOnderscheiding},
                  {fsOpleiding, &ClsFeitRecord::waarde, kbOpleiding},
                  {fsPredikaat, &ClsFeitRecord::waarde, kbPredikaat},
                  {fsTitel, &ClsFeitRecord::waarde, kbTitel},
                  {fsVermelding, &ClsFeitRecord::waarde, kbVermeld},
                  {fsVermelding, &ClsFeitRecord::bron, kbBron},
                  {fsTitel, &ClsFeitRecord::notitie, kbNotitie}};
    // The first row gets 401 and the others follow in order, so plaats is 402, bron 414 and
    // notitie 415. Those three return in the table below; inserting or moving a row shifts them.
    std::uint32_t tekst = 400;
    for (const auto& [soort, veld, lijst] : feiten) {
        ClsFeitRecord feit;
        feit.soort = soort;
        feit.*veld = ++tekst;
        boom->voegFeitToe(id, itemPersoon, feit, false);
        EXPECT_TRUE(boom->verzamelGebruikteTekstIds(lijst).contains(tekst)) << tekst;
    }
    ClsMateriaalRecord foto(501);
    foto.pad = 501;
    foto.omschrijving = 502;
    ClsMateriaalJoinRecord koppeling;
    koppeling.omschrijving = 503;
    boom->voegMateriaalToe(id, itemPersoon, foto, koppeling, false);
    ClsMyHeritageMatchRecord match;
    match.persoonId = id;
    match.urlPrefixId = 601;
    boom->matches.voegNieuwRecordToeAanHetEindeVanHetDatabestand(match, true);
    ClsGroepRecord groep;
    groep.naam = 602;
    boom->voegGroepToe(groep);

    boom->personenlijst.leegSelectie();
    // Here the whole set must match, so a number from another list fails too. kbPlaats, for
    // example, takes 105 to 108 from the person, 201 from the relation and 402 from the address.
    // The selection was emptied first, since somebody who is not shown still uses his texts.
    const std::pair<int, std::set<std::uint32_t>> verwacht[] = {{kbAchternaam, {persoon.achternaamGet()}},
                                                                {kbVoornaam, {persoon.voornaamGet(), 102}},
                                                                {kbTussenvoegsel, {103}},
                                                                {kbCode, {104}},
                                                                {kbPlaats, {105, 106, 107, 108, 201, 402}},
                                                                {kbUitzoeken, {109}},
                                                                {kbNotitie, {110, 204, 415}},
                                                                {kbBron, {202, 301, 303, 414}},
                                                                {kbRedenScheiding, {203}},
                                                                {kbOorzaakOverlijden, {302}},
                                                                {kbMateriaalTekst, {501, 502, 503}},
                                                                {kbMyHeritageMatchUrlPrefix, {601}},
                                                                {kbGroep, {602}}};
    for (const auto& [lijst, ids] : verwacht) {
        auto gevonden = boom->verzamelGebruikteTekstIds(lijst);
        // A field left empty holds 0, which stands for no text and may have come into the set.
        gevonden.erase(0);
        EXPECT_EQ(gevonden, ids) << lijst;
    }
    EXPECT_TRUE(boom->verzamelGebruikteTekstIds(kbPersoon).empty());
}

TEST(Tekstlijsten, TellingenVoorOntwikkelaars)
{
    Testboom boom;
    // One link is added and two are counted, as it is stored from both sides. Braces are evaluated
    // from left to right, so Jan is 1 and Els 2, as the expected row needs.
    boom->voegKoppelingToe({boom.persoon(u"Jan"_s), boom.persoon(u"Els"_s, {}, 0), ktPartner, 7, 0, 1, 2});
    QStringList regels;
    Diagnose::luister([&](const QString& regel) { regels << regel; });
    boom->dumpAantallen();
    boom->dumpKoppelingBestand();
    // The listener writes to regels by reference, so it is detached before regels goes out of
    // scope.
    Diagnose::luister({});
    EXPECT_TRUE(regels.contains(u"Personen: 2"_s));
    EXPECT_TRUE(regels.contains(u"Persoonkoppelingen: 2"_s));
    EXPECT_TRUE(regels.contains(u"0 1 2 7 1 1 0 2"_s));
}
