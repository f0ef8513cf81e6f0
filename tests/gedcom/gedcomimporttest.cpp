/*
 * Feeds small GEDCOM texts to the importer and compares the resulting tree, and the messages it
 * logs, with what each test expects. A text is written to a file and parsed, and a second call
 * puts the result into the open tree or into a new one, so reading has to succeed before anything
 * is imported. The open tree is the global Database, which the tests swap out, delete and reopen
 * to see what really reached the disk. Messages pile up in two lists of the fixture, and a test
 * that imports more than once clears them where it counts them. Later tests break off imports, cut
 * the power and feed randomly damaged files.
 */
#include "gedcom/gedcomImport.h"
#include "database/groepsleden.h"
#include "database/nsEigenschappen.h"
#include "dates/clsDatum.h"
#include "hulp/echtebestanden.h"
#include "hulp/testboom.h"
#include "platform/bestandssysteem.h"
#include "selection/clsSelectie.h"
#include "selection/nsGroepen.h"
#include "storage/nsDeelbestanden.h"
#include <QCryptographicHash>
#include <QDir>
#include <QRandomGenerator>

using namespace Qt::StringLiterals;

namespace
{
// Complete family file shared by several tests. The random test leaves its first six lines alone,
// so the header has to keep that length if lines are added.
const char* const gezin = R"(0 HEAD
1 SOUR TESTPROG
2 VERS 1.2
1 GEDC
2 VERS 5.5.1
1 CHAR UTF-8
0 @I1@ INDI
1 NAME Jan /Jansen/
1 SEX M
1 BIRT
2 DATE ABT 1850
2 PLAC Ede
0 @I2@ INDI
1 NAME Anna /Bakker/
1 SEX F
0 @I3@ INDI
1 NAME Piet /Jansen/
1 SEX M
1 OCCU Smid
2 DATE FROM 1900 TO 1910
2 PLAC Leiden
1 FAMC @F1@
2 PEDI adopted
0 @F1@ FAM
1 HUSB @I1@
1 WIFE @I2@
1 CHIL @I3@
1 MARR
2 TYPE religious
2 DATE 3 JUN 1875
0 TRLR
)";

// GoogleTest builds a new fixture for each test, so the importer, its options and the message
// lists start fresh every time. Within one test they carry over from one import to the next.
class Gedcomimport : public ::testing::Test
{
protected:
    Gedcomimport()
    {
        // The conditional picks a list by reference and the text is appended to it: errors land in
        // fouten, all other messages in regels.
        invoer.gedcom.opLog = [this](const QString& text, bool fout) { (fout ? fouten : regels) << text; };
    }
    // Writes the bytes unchanged, so a test can supply broken UTF-8 or its own line ends. The same
    // path is truncated on each call, which lets one test read many files in a row.
    bool lees(const QByteArray& inhoud)
    {
        const QString pad = testmap() + u"in.ged"_s;
        QFile bestand(pad);
        EXPECT_TRUE(bestand.open(QIODevice::WriteOnly | QIODevice::Truncate));
        bestand.write(inhoud);
        // Closing flushes the buffer. The importer opens the file by its path, and without this it
        // could find it empty or cut short.
        bestand.close();
        return invoer.lees(pad);
    }
    // The records of a file around them, imported into the open tree.
    bool importeer(const QByteArray& records)
    {
        return lees("0 HEAD\n1 SOUR " + programma + "\n1 CHAR UTF-8\n" + records + "0 TRLR\n") &&
               invoer.naarHuidigeStamboom();
    }
    // Id 0 stands for no text and isn't looked up. The null string returned then compares equal to
    // an empty one, so a test can simply expect "".
    static QString tekst(const ClsTekstlijst& lijst, std::uint32_t id) { return id ? lijst.leesTekst(id) : QString(); }
    static std::vector<ClsFeitRecord> feiten(std::uint32_t id)
    {
        std::vector<ClsFeitRecord> uit;
        Database->leesFeiten(id, itemPersoon, uit, -1, false);
        return uit;
    }
    // Takes a position in the relation index, not a relation id. The default fetches the first
    // relation, which is enough for tests whose file yields one couple.
    static ClsRelatieRecord relatie(std::uint32_t positie = 0)
    {
        ClsRelatieRecord uit;
        Database->leesRelatie(Database->relatieIndex[positie].relatieId, 0, 0, uit, false);
        return uit;
    }
    // What the record files hold, byte for byte.
    static QMap<QString, QByteArray> inhoud(const QString& map)
    {
        // Keyed by file name, so two snapshots can be compared for files that came or went as well
        // as for changed bytes. Hidden files count too; HK and the logs are left out, and
        // subfolders aren't entered.
        QMap<QString, QByteArray> uit;
        for (const QFileInfo& info : QDir(map).entryInfoList(QDir::Files | QDir::Hidden)) {
            QFile bestand(info.filePath());
            if (info.fileName() != u"HK" && !info.fileName().endsWith(u".log") && bestand.open(QIODevice::ReadOnly))
                uit[info.fileName()] = bestand.readAll();
        }
        return uit;
    }

    GedcomImport invoer;
    QStringList regels, fouten;
    // Goes behind SOUR in the header that importeer writes. A test changes it before importing to
    // let the file pass for one made by another program.
    QByteArray programma = "TEST";
}; // namespace
} // namespace

// Everything in the file goes into the tree that is given, and its lists, orders and groups follow from that tree.
// Whoever asks the open tree instead finds none here.
TEST_F(Gedcomimport, ATreeIsFilledAndReadWithoutBeingTheOpenOne)
{
    Testboom boom;
    ClsConditieData regel;
    // The group has a rule instead of a list of members: the name must contain "ller". It is made
    // while the tree has no imported persons yet, so the members found later must come from the
    // import.
    regel.rubriek = ClsSelectie::naam;
    regel.vergelijking = ClsSelectie::bevatReeks;
    regel.waardeTekstSet(u"ller"_s);
    const auto groep = NsGroepen::maakGroep(*boom, u"Molenaars"_s, grRegels, {NsGroepen::alsConditie(regel)});
    ASSERT_TRUE(invoer.lees(bontGedcombestand()));
    // Takes the tree away from the global pointer, and the unique_ptr owns it from here on. Any
    // code in the import that still reached for Database would now meet a null pointer instead of
    // quietly using the right tree.
    const std::unique_ptr<ClsDatabase> gegeven(std::exchange(Database, nullptr));
    ASSERT_TRUE(invoer.gedcom.Import(*gegeven, 1));
    const auto ids = gegeven->personenlijst.alleIds();
    // These ids are in the order of the list, not in numerical order. Comparing them again after
    // reopening therefore tests that the order was stored along with the persons.
    EXPECT_EQ(ids, (std::vector<std::uint32_t>{1, 5, 4, 2, 3, 6, 7}));
    EXPECT_EQ(geefPersonenInGroep(*gegeven, groep), (std::vector<std::uint32_t>{2, 4, 5}));
    const auto feiten = gegeven->feitenlijst.geefKopieen();
    // Saving, closing and reopening forces the lists to be built from disk. The facts copied just
    // before serve as the reference, so a difference between memory and file shows up.
    ASSERT_TRUE(gegeven->bewaar());
    gegeven->sluitStamboom();
    ASSERT_TRUE(gegeven->openStamboombestand(false));
    EXPECT_EQ(gegeven->personenlijst.alleIds(), ids);
    EXPECT_EQ(gegeven->feitenlijst.geefKopieen(), feiten);
}

TEST_F(Gedcomimport, MaaktEenStamboomVanEenGezin)
{
    ASSERT_TRUE(lees(gezin));
    ASSERT_TRUE(invoer.naarNieuweStamboom(testmap() + u"Nieuw.kwsb"_s));
    // The log speaks of 3 links, while the tree holds 6 link records further on, because there
    // each link is stored from both sides.
    for (const char* regel : {"Personen: 3", "Families: 1", "Notities: 0", "Bronnen: 1", "Materiaal: 0",
                              "Koppelingen: 3", "GEDCOM gemaakt met TESTPROG 1.2", "GEDCOM-versie 5.5.1"})
        EXPECT_TRUE(regels.contains(QLatin1String(regel))) << regel;
    EXPECT_EQ(fouten, QStringList());

    ClsDatabase& boom = *Database;
    ASSERT_EQ(boom.personenlijst.aantalPersonen(), 3);
    EXPECT_EQ(boom.personenlijst.aantal(), 3);
    EXPECT_EQ(tekst(boom.achternamen, boom.geefPersoon(1).achternaamGet()), "Jansen");
    EXPECT_EQ(boom.geefPersoon(1).geboortedatumGet(), ClsDatum(0u).tekstNaarDatum(u"ABT 1850"_s, false).waarde());
    ASSERT_EQ(boom.relatieIndex.aantal(), 1u);
    EXPECT_EQ(relatie().typeGet(), rvHuwelijk);
    // The marriage has TYPE religious, so its date belongs in the church field and the civil date
    // must stay 0.
    EXPECT_EQ(relatie().kerkelijkDatum, ClsDatum(3, 6, 1875).waarde());
    EXPECT_EQ(relatie().burgerlijkDatum, 0u);
    EXPECT_EQ(boom.zoekKoppeling(1, 2, ktPartner).relatieId, relatie().relatieId);
    EXPECT_EQ(boom.zoekKoppeling(2, 1, ktPartner).relatieId, relatie().relatieId);
    // Two records join the couple, one in each direction, and the child has two with each parent:
    // 2 + 2 * 2 = 6.
    ASSERT_EQ(boom.koppelingen.aantal(), 6u);
    // PEDI adopted gives both parents a link of subsoort 1. Such a link has a relation id of its
    // own, neither 0 nor that of the marriage, so the child doesn't pass for one born to the
    // couple.
    for (const std::uint32_t ouder : {1u, 2u})
        for (const ClsKoppelingRecord& koppeling :
             {boom.zoekKoppeling(ouder, 3, ktKind), boom.zoekKoppeling(3, ouder, ktOuder)}) {
            EXPECT_EQ(koppeling.subsoort, 1);
            EXPECT_NE(koppeling.relatieId, relatie().relatieId);
            EXPECT_NE(koppeling.relatieId, 0u);
        }
    ASSERT_EQ(feiten(3).size(), 1u);
    const ClsFeitRecord beroep = feiten(3)[0];
    EXPECT_EQ(beroep.soort, fsBeroep);
    EXPECT_EQ(tekst(boom.beroepen, beroep.beroep), "Smid");
    EXPECT_EQ(ClsDatum(beroep.begindatum).jaartal(), 1900);
    EXPECT_EQ(ClsDatum(beroep.einddatum).jaartal(), 1910);
    // The place of an occupation isn't put in the place field but kept in the note, with a word in
    // front that tells what it was.
    EXPECT_EQ(tekst(boom.notities, beroep.notitie), "Plaats: Leiden");
    EXPECT_EQ(beroep.plaats, 0u);

    // It is in the tree file without anybody saving it.
    EXPECT_FALSE(boom.isGewijzigd());
    // The exchange clears the global pointer before the destructor runs, so nobody can reach the
    // tree while it is being torn down. Nothing was saved here, so what the reopened tree shows
    // was written by the import itself.
    delete std::exchange(Database, nullptr);
    Database = new ClsDatabase(testmap() + u"Nieuw.kwsb"_s);
    ASSERT_TRUE(Database->openStamboombestand());
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 3);
    delete std::exchange(Database, nullptr);
}

TEST_F(Gedcomimport, LeestNamen)
{
    // Each row gives the lines of one person, the three name parts expected and two options. With
    // apart off "van der Berg" stays whole as a surname, but a prefix that the file names in SPFX
    // is still split off. With omzetten on JAN becomes Jan and IJSSELSTEIN becomes IJsselstein,
    // while mixed forms such as McCorquodale and numerals such as III stay. Without slashes the
    // surname is what GIVN leaves over: "Henri de Wit" minus Henri gives "de" and "Wit".
    const struct {
        const char *regels, *voornaam, *tussenvoegsel, *achternaam;
        bool apart = true, omzetten = false;
    } gevallen[] = {
        {"1 NAME Jan /Jansen/\n1 NAME Piet/Pietersen/\n", "Jan", "", "Jansen"},
        {"1 NAME Jansen\n", "", "", "Jansen"},
        {"1 NAME /Jansen\n", "", "", "Jansen"},
        {"1 NAME /Jansen/ Jan\n", "Jan", "", "Jansen"},
        {"1 NAME Jan/Jansen\n", "Jan", "", "Jansen"},
        {"1 NAME Jan /v/d Berg/ sr.\n", "Jan", "", "v/d Berg"},
        {"1 NAME Henri\n2 GIVN Henri\n", "Henri", "", ""},
        {"1 NAME Henri de Wit\n2 GIVN Henri\n", "Henri", "de", "Wit"},
        {"1 NAME Truus /van Dijk van Dam/\n2 SURN van Dijk van Dam\n", "Truus", "van", "Dijk van Dam"},
        {"1 NAME NN /NN/\n", "NN", "", "NN", true, true},
        {"1 NAME Piet /van der Berg/\n", "Piet", "van der", "Berg"},
        {"1 NAME Piet /van der Berg/\n", "Piet", "", "van der Berg", false},
        {"1 NAME JAN /VAN DEN BOS/\n", "Jan", "", "Van Den Bos", false, true},
        {"1 NAME JAN /VAN DEN BOS/\n", "Jan", "van den", "Bos", true, true},
        {"1 NAME JAN /IJSSELSTEIN/\n2 SPFX de\n", "Jan", "de", "IJsselstein", true, true},
        {"1 NAME Jan /de Vries/\n2 SPFX de\n2 SURN de Vries\n", "Jan", "de", "Vries"},
        {"1 NAME Jan /van Dam/\n2 SPFX van\n2 SURN Dam\n", "Jan", "van", "Dam"},
        {"1 NAME Jan /van Dam/\n2 SPFX van\n2 SURN van Dam\n", "Jan", "van", "Dam", false},
        {"1 NAME Jan /van der Berg/\n2 SPFX van\n", "Jan", "van", "der Berg"},
        {"1 NAME Jan /d'Ancona/\n2 SPFX d'\n", "Jan", "d'", "Ancona", false},
        {"1 NAME Jan /D'ANCONA-SMIT/\n", "Jan", "", "d'Ancona-Smit", false, true},
        {"1 NAME SEAN /O'BRIEN/\n", "Sean", "", "O'Brien", true, true},
        {"1 NAME SEAN /O’BRIEN-D’ANCONA/\n", "Sean", "", "O’Brien-d’Ancona", true, true},
        {"1 NAME William III /McCorquodale/\n", "William III", "", "McCorquodale", true, true},
        {"1 NAME WILLIAM XIV, DI /MIX/\n", "William XIV, Di", "", "Mix", true, true},
        {"1 NAME J.P. /van den BERG/\n", "J.P.", "van den", "Berg", true, true},
        {"1 NAME jan /de vries-bakker/\n", "Jan", "de", "Vries-Bakker", true, true},
        {"1 NAME Jan /van der Berg/\n2 SPFX van\n2 SURN der Berg\n", "Jan", "van", "der Berg"},
        {"1 NAME Jan /Berg/\n2 SPFX van der\n2 SURN Van Der Berg\n", "Jan", "van der", "Berg"},
        {"1 NAME Jan /d'Ancona/\n2 SURN Ancona\n2 SPFX d'\n", "Jan", "d'", "Ancona"},
    };
    Testboom boom;
    // The tree isn't emptied between the cases. Each import adds one person, so the id simply
    // counts along with the rows, and a case that added none or two would upset all that follow.
    std::uint32_t id = 0;
    for (const auto& geval : gevallen) {
        SCOPED_TRACE(geval.regels);
        invoer.gedcom.opties = {geval.apart, geval.omzetten, false};
        // Every case uses the pointer @I@ again. Pointers have meaning within one file only, so a
        // later file must make a new person and not touch the earlier one.
        ASSERT_TRUE(importeer(QByteArray("0 @I@ INDI\n") + geval.regels));
        const ClsPersoon persoon = boom->geefPersoon(++id);
        EXPECT_EQ(tekst(boom->voornamen, persoon.voornaamGet()).toStdString(), geval.voornaam);
        EXPECT_EQ(tekst(boom->tussenvoegsels, persoon.geefTussenvoegselId()).toStdString(), geval.tussenvoegsel);
        EXPECT_EQ(tekst(boom->achternamen, persoon.achternaamGet()).toStdString(), geval.achternaam);
    }
    // Converting the names of a file changes nobody who was there.
    const std::uint32_t ann = boom.persoon(u"Ann"_s, u"McDonald"_s);
    invoer.gedcom.opties = {true, true, false};
    // The surname differs from Ann's in nothing but its capitals. Ann's text has to survive
    // although the two could easily be taken for the same entry.
    ASSERT_TRUE(importeer("0 @I@ INDI\n1 NAME RON /MCDONALD/\n"));
    EXPECT_EQ(tekst(boom->achternamen, boom->geefPersoon(ann).achternaamGet()), "McDonald");
    // A second name isn't the person's, but it isn't lost either.
    ASSERT_EQ(feiten(1).size(), 1u);
    // Person 1 comes from the first row of the table, whose second NAME line was
    // "Piet/Pietersen/". It is kept as the note of a fact, with a space where the slash was.
    EXPECT_EQ(tekst(boom->notities, feiten(1)[0].notitie), "Piet Pietersen");
}

// Our own file says itself where a surname begins, and its names are as the user wrote them.
TEST_F(Gedcomimport, LaatNamenUitEenEigenBestandHeel)
{
    Testboom boom;
    // With this program name the options set below have no effect on the names: capitals stay as
    // they are, and a prefix is split off only where SPFX gives one.
    programma = "KWISTEL";
    invoer.gedcom.opties = {true, true, false};
    ASSERT_TRUE(
        importeer("0 @I1@ INDI\n1 NAME JAN/De Smet/\n0 @I2@ INDI\n1 NAME els/van Dam/\n2 SPFX van\n2 SURN Dam\n"));
    // The bars keep the parts apart, so a prefix that ended up in the wrong field is visible.
    // "JAN||De Smet" means that there is no prefix and that "De" is part of the surname.
    const auto naam = [&](std::uint32_t id) {
        const ClsPersoon p = boom->geefPersoon(id);
        return tekst(boom->voornamen, p.voornaamGet()) + u'|' + tekst(boom->tussenvoegsels, p.geefTussenvoegselId()) +
               u'|' + tekst(boom->achternamen, p.achternaamGet());
    };
    EXPECT_EQ(naam(1), "JAN||De Smet");
    EXPECT_EQ(naam(2), "els|van|Dam");
}

// A cousin sorts his names in another way.
TEST_F(Gedcomimport, LaatDeSorteringVanEigenNamenStaan)
{
    Testboom boom;
    // Puts the surname Vos in the tree before the import. Its empty sort text must then withstand
    // _SURNAS Fox, whereas Bos is new and takes Wood from the file.
    boom.persoon(u"Els"_s, u"Vos"_s);
    ASSERT_TRUE(
        importeer("0 @I1@ INDI\n1 NAME Jan /Vos/\n2 _SURNAS Fox\n0 @I2@ INDI\n1 NAME Piet /Bos/\n2 _SURNAS Wood\n"));
    ClsTekstlijst& namen = boom->achternamen;
    EXPECT_EQ(namen.leesSorteerTekst(namen.zoekTekst(u"Vos"_s)), "");
    EXPECT_EQ(namen.leesSorteerTekst(namen.zoekTekst(u"Bos"_s)), "Wood");
}

TEST_F(Gedcomimport, EenBeschadigdTekenVerandertNietsAnders)
{
    const QByteArray begin = "0 HEAD\n1 CHAR UTF-8\n0 @I1@ INDI\n";
    const struct {
        QByteArray regels;
        const char* notitie;
        QStringList gemeld; // the lines
    } gevallen[] = {
        {"1 NOTE Zo\xC3\xAB dronk caf\xC3\r\n2 CONC \xA9 in Dor\xC3 en\n2 CONC  Ede\xA9\n",
         "Zoë dronk café in Dor\uFFFD en Ede\uFFFD",
         {"Regel 5", "Regel 6"}},
        {"1 NOTE Dor\xC3\n", "Dor\uFFFD", {"Regel 4"}},
        {"1 NOTE Zo\xEB en Ren\xE9\n", "Zoë en René", {}}, // ANSI, whatever it says
    };
    Testboom boom;
    std::uint32_t id = 0;
    for (const auto& geval : gevallen) {
        for (const QByteArray& merk : {QByteArray(), QByteArray("\xEF\xBB\xBF")}) {
            // A byte order mark declares the file to be UTF-8, which would contradict the case
            // that must be read as ANSI. That case, the one without messages, runs without the
            // mark only.
            if (!merk.isEmpty() && geval.gemeld.isEmpty())
                continue;
            fouten.clear();
            ASSERT_TRUE(lees(merk + begin + geval.regels + "0 TRLR\n") && invoer.naarHuidigeStamboom());
            EXPECT_EQ(tekst(boom->notities, boom->geefPersoon(++id).geefNotitieId1()), geval.notitie);
            // Asserted, not just expected, because the loop below uses the same index in both
            // lists. The colon in its comparison keeps "Regel 5" from matching a line such as 50.
            ASSERT_EQ(fouten.size(), geval.gemeld.size()) << fouten.join(u"\n"_s).toStdString();
            for (int i = 0; i < fouten.size(); ++i)
                EXPECT_TRUE(fouten[i].startsWith(geval.gemeld[i] + u':')) << fouten[i].toStdString();
        }
    }
    // Half a file, too, looks like a whole one.
    ASSERT_TRUE(lees(begin + "1 NAME Jan /Vos/\n") && invoer.naarHuidigeStamboom());
    EXPECT_EQ(fouten.filter(u"niet compleet"_s).size(), 1);
}

// By the words of other programs, in the family or with the child, for both parents or for each.
TEST_F(Gedcomimport, LeestSoortenKinderen)
{
    // The first text goes under CHIL in the family, the second under FAMC with the child. A _FREL
    // or _MREL with the child beats PEDI for that parent only: foster with _FREL Natural gives a
    // biological father and a foster mother. In the family two Naturals yield to PEDI adopted, but
    // if one of the two is something else, both values of the family stand.
    const struct {
        const char *bijGezin, *bijKind;
        int vader, moeder;
    } gevallen[] = {{"", "", ksBiologisch, ksBiologisch},
                    {"", "2 PEDI stepchild\n", ksStief, ksStief},
                    {"", "2 PEDI step\n2 _PEDI steph\n", ksStief, ksStief},
                    {"", "2 _FREL Adopted\n2 _MREL Natural\n", ksAdoptief, ksBiologisch},
                    {"", "2 PEDI foster\n2 _FREL Natural\n", ksBiologisch, ksPleeg},
                    {"2 _FREL Step\n2 _MREL Natural\n", "2 PEDI birth\n", ksStief, ksBiologisch},
                    {"2 _FREL Natural\n2 _MREL Natural\n", "2 PEDI adopted\n", ksAdoptief, ksAdoptief},
                    {"2 _FREL Natural\n2 _MREL Adopted\n", "2 PEDI adopted\n", ksBiologisch, ksAdoptief},
                    {"", "2 PEDI adopted\n1 ADOP Y\n2 FAMC @F@\n3 ADOP BOTH\n", ksAdoptief, ksAdoptief},
                    {"", "1 ADOP\n2 FAMC @F@\n3 ADOP HUSB\n", ksAdoptief, ksBiologisch}};
    // All children belong to one family, so its CHIL lines and the person records grow side by
    // side in two texts. The persons go first in the file: the parents get ids 1 and 2 and the
    // children follow from 3.
    QByteArray gezinsregels = "0 @F@ FAM\n1 HUSB @V@\n1 WIFE @M@\n", kinderen;
    for (const auto& geval : gevallen) {
        // The loop variable refers to the array element itself, so subtracting the start of the
        // array gives its index. That number makes the pointer of each child unique.
        const QByteArray nummer = QByteArray::number(qsizetype(&geval - gevallen));
        gezinsregels += "1 CHIL @K" + nummer + "@\n" + geval.bijGezin;
        kinderen += "0 @K" + nummer + "@ INDI\n1 FAMC @F@\n" + geval.bijKind;
    }
    Testboom boom;
    ASSERT_TRUE(importeer("0 @V@ INDI\n0 @M@ INDI\n" + kinderen + gezinsregels));
    EXPECT_EQ(fouten, QStringList());
    // Two links for the couple and four for each child, being two parents in two directions. With
    // the ten cases in the table that makes 2 + 4 * 10 = 42.
    EXPECT_EQ(boom->koppelingen.aantal(), 2 + 4 * std::size(gevallen));
    std::uint32_t kind = 2;
    for (const auto& geval : gevallen) {
        // The first declarator is finished before the second starts, so the increment happens once
        // and both lookups concern the same child.
        const ClsKoppelingRecord vader = boom->zoekKoppeling(++kind, 1, ktOuder),
                                 moeder = boom->zoekKoppeling(kind, 2, ktOuder);
        EXPECT_EQ(vader.subsoort, geval.vader) << geval.bijGezin << geval.bijKind;
        EXPECT_EQ(moeder.subsoort, geval.moeder) << geval.bijGezin << geval.bijKind;
        // Biological is 0, so the sum is 0 only if both parents are. Then they share one relation;
        // in every other case each parent has a separate one.
        EXPECT_EQ(vader.relatieId == moeder.relatieId, geval.vader + geval.moeder == 0);
    }

    // A mother who married again is no stepmother of her own child.
    ASSERT_TRUE(
        importeer("0 @V@ INDI\n0 @M@ INDI\n0 @S@ INDI\n0 @K@ INDI\n1 FAMC @F1@\n1 FAMC @F2@\n2 PEDI step\n"
                  "0 @F1@ FAM\n1 HUSB @V@\n1 WIFE @M@\n1 CHIL @K@\n0 @F2@ FAM\n1 HUSB @S@\n1 WIFE @M@\n1 CHIL @K@\n"));
    // Gives each parent as "distance:kind". The distance is the id of the child minus that of the
    // parent, so the expected texts don't depend on how many persons are in the tree already. This
    // needs parents that come before the child in the file. Sorting makes the order of the links
    // irrelevant.
    const auto ouders = [&](std::uint32_t wie) {
        QStringList uit;
        for (const ClsKoppelingRecord& koppeling : boom->koppelingenVan(wie))
            uit << u"%1:%2"_s.arg(wie - koppeling.id2).arg(koppeling.subsoort);
        uit.sort();
        return uit;
    };
    // After the ten cases kind is 12, so the new persons are 13 to 16 and the child is 16. The
    // stepfather is at distance 1 with kind 3; the mother at 2 and the father at 3 are biological.
    // The mother is in both families but has one link.
    EXPECT_EQ(ouders(kind + 4), QStringList({"1:3", "2:0", "3:0"}));

    // A stepfather who later adopted the child is no father by birth.
    ASSERT_TRUE(importeer("0 @S@ INDI\n0 @K@ INDI\n1 FAMC @F1@\n2 PEDI step\n1 FAMC @F2@\n2 PEDI adopted\n"
                          "0 @F1@ FAM\n1 HUSB @S@\n1 CHIL @K@\n0 @F2@ FAM\n1 HUSB @S@\n1 CHIL @K@\n"));
    // Persons 17 and 18 were added. The father keeps two links, one as adoptive and one as
    // stepparent, and neither of them is biological.
    EXPECT_EQ(ouders(kind + 6), QStringList({"1:1", "1:3"}));

    // Nor is an adoptive father who married again a stepfather or foster father, whichever family comes first.
    const QByteArray adoptie = "1 FAMC @F1@\n2 PEDI adopted\n", stief = "1 FAMC @F2@\n2 PEDI step\n",
                     pleeg = "1 FAMC @F2@\n2 PEDI foster\n";
    // Moves on to the last child made above, so that adding 4 in the loop lands on the child of
    // each new file.
    kind += 6;
    // Both orders of the two families are tried, because the result must not depend on which the
    // importer meets first. The father has to come out with one adoptive link, and the new wife
    // alone as step or foster parent.
    for (const QByteArray& gezinnen : {adoptie + stief, stief + adoptie, adoptie + pleeg, pleeg + adoptie}) {
        ASSERT_TRUE(importeer("0 @V@ INDI\n0 @M@ INDI\n0 @S@ INDI\n0 @K@ INDI\n" + gezinnen +
                              "1 SEX M\n0 @F1@ FAM\n1 HUSB @V@\n1 WIFE @M@\n1 CHIL @K@\n"
                              "0 @F2@ FAM\n1 HUSB @V@\n1 WIFE @S@\n1 CHIL @K@\n"));
        kind += 4;
        EXPECT_EQ(ouders(kind), QStringList({gezinnen.contains("step") ? "1:3" : "1:2", "2:1", "3:1"}))
            << gezinnen.constData();
        EXPECT_EQ(boom->geefPersoon(kind).geslachtGet(), unsigned(gsMan)) << "the lines after it are read";
    }
}

// The user must be able to find whom it concerns.
TEST_F(Gedcomimport, MeldtBijWieIetsOntbreekt)
{
    Testboom boom;
    ASSERT_TRUE(
        importeer("0 @I1@ INDI\n1 NAME Jan /Vos/\n1 DSCR Lang\n1 ASSO @I2@\n2 RELA Godfather\n1 CHR\n2 WITN @I2@\n"
                  "0 @I2@ INDI\n1 NAME Piet /Bos/\n1 DSCR Mager\n"
                  "0 @F1@ FAM\n1 HUSB @I1@\n1 WIFE @I2@\n1 ENGA\n2 DATE 1900\n2 PLAC Ede\n"));
    EXPECT_EQ(fouten,
              QStringList(
                  {"Niet overgenomen: verloving (ENGA), 1 keer: Jan Vos en Piet Bos: regel 17, 1900 (regel 18), Ede "
                   "(regel 19)",
                   "Niet overgenomen: band met een bekende, wiens naam in de notitie staat (ASSO), 1 keer: Jan Vos: "
                   "Piet Bos (regel 7)",
                   "Niet overgenomen: uiterlijk (DSCR), 2 keer: Jan Vos: Lang (regel 6); Piet Bos: Mager (regel 13)"}));
    // A person has separate notes. The friend from ASSO goes into the first, the general one; the
    // witness at the baptism goes into the second, which holds what belongs to birth and baptism.
    EXPECT_EQ(tekst(boom->notities, boom->geefPersoon(1).geefNotitieId1()), "Godfather: Piet Bos");
    EXPECT_EQ(tekst(boom->notities, boom->geefPersoon(1).geefNotitieId2()), "Getuige: Piet Bos");
}

// A file can have the marriage in one family, and the children in a family of each parent.
TEST_F(Gedcomimport, HerenigtGezinnen)
{
    Testboom boom;
    // No family here has both the marriage and the child. The child's links to father and mother
    // must nevertheless carry the relation id of the marriage in the first family.
    ASSERT_TRUE(importeer("0 @I1@ INDI\n0 @I2@ INDI\n0 @I3@ INDI\n0 @F1@ FAM\n1 HUSB @I1@\n1 WIFE @I2@\n1 MARR\n"
                          "0 @F2@ FAM\n1 HUSB @I1@\n1 CHIL @I3@\n0 @F3@ FAM\n1 WIFE @I2@\n1 CHIL @I3@\n"));
    for (const std::uint32_t ouder : {1u, 2u})
        EXPECT_EQ(boom->zoekKoppeling(ouder, 3, ktKind).relatieId, relatie().relatieId);
}

TEST_F(Gedcomimport, LeestGeboorteEnOverlijden)
{
    Testboom boom;
    // Of the two birth dates the first fills the field and the second moves to the note. The event
    // with TYPE birth registration fills the registration fields of the birth and so leaves no
    // separate fact behind.
    ASSERT_TRUE(importeer("0 @I1@ INDI\n1 BIRT\n2 DATE 1 MAY 1900\n2 DATE 1901\n2 PLAC Ede\n2 TYPE Stillborn\n"
                          "2 _KWISTEL_TIME 12:30\n2 _WEIGHT zwaar\n2 _LENGTH 51\n2 SOUR akte 1\n2 SOUR akte 2\n"
                          "1 CHR\n2 DATE 5 MAY 1900\n2 WITN Oom Piet\n2 WITN @I2@\n"
                          "1 EVEN\n2 DATE 2 MAY 1900\n2 TYPE birth registration\n2 SOUR register\n"
                          "1 CREM\n2 DATE 1980\n1 _COLOR rood\n1 _REFERENCE\n"
                          "0 @I2@ INDI\n1 DEAT Y\n1 ASSO @I1@\n2 RELA baptize\n2 _QUAY 2\n"
                          "1 ASSO @I1@\n2 RELA vriend\n1 _REFERENCE\n"));
    const ClsPersoon persoon = boom->geefPersoon(1);
    ClsGeboorteRecord geboorte;
    boom->leesGeboorte(persoon, geboorte);
    EXPECT_EQ(persoon.geboortedatumGet(), ClsDatum(1, 5, 1900).waarde());
    EXPECT_EQ(tekst(boom->plaatsen, persoon.geboorteplaatsGet()), "Ede");
    EXPECT_TRUE(persoon.levenloosGeborenGet());
    EXPECT_NE(geboorte.tijd, 0u);
    EXPECT_EQ(persoon.geboortetijdGet(), geboorte.tijd);
    EXPECT_EQ(geboorte.gewicht, 0u);
    EXPECT_EQ(geboorte.lengte, 51u);
    EXPECT_EQ(geboorte.aangiftedatum, ClsDatum(2, 5, 1900).waarde());
    EXPECT_EQ(tekst(boom->bronnen, geboorte.bronAangifte), "register");
    EXPECT_EQ(tekst(boom->bronnen, geboorte.bronGeboorte), "akte 1\r\nakte 2");
    // Person 2 has no NAME line, so the witness who is given by pointer is written as somebody
    // without a name, next to the one given in plain text.
    EXPECT_EQ(tekst(boom->notities, persoon.geefNotitieId2()),
              "Datum: 1901\r\nGetuige: Oom Piet\r\nGetuige: iemand zonder naam");
    EXPECT_EQ(persoon.begrafenistypeGet(), 0u);
    // There is no DEAT in this record; the cremation alone is enough to mark the person as
    // deceased.
    EXPECT_TRUE(persoon.overledenGet());
    EXPECT_EQ(persoon.gebruikKleurGet(), 0u);
    EXPECT_EQ(NsEigenschappen::waarden.Reference, 1);
    EXPECT_TRUE(feiten(1).empty());

    EXPECT_TRUE(boom->geefPersoon(2).overledenGet());
    // The ASSO line is in the record of person 2, the witness, and points to person 1. It becomes
    // a pair of links, one from each side, and these are the two records counted below. The
    // reliability comes from _QUAY.
    const ClsKoppelingRecord getuige = boom->zoekKoppeling(1, 2, ktGetuigeGeboorte);
    EXPECT_EQ(getuige.subsoort, 1);
    EXPECT_EQ(getuige.betrouwbaarheid, 2u);
    EXPECT_EQ(boom->zoekKoppeling(2, 1, ktGeboorteGetuigd).id1, 2u);
    EXPECT_EQ(boom->koppelingen.aantal(), 2u);
    // What was not understood is told: a number, a colour, a friend.
    EXPECT_EQ(fouten.filter(u"getal verwacht"_s).size(), 2);
    EXPECT_EQ(fouten.filter(u"Niet overgenomen"_s).size(), 1) << fouten.join(u"\n").toStdString();
}

TEST_F(Gedcomimport, LeestGezinnenZoalsZeZijn)
{
    Testboom boom;
    // Appended after the families, so every HUSB, WIFE and CHIL names a person the reader hasn't
    // met yet. @I9@ is never defined.
    const QByteArray personen = "0 @I1@ INDI\n0 @I2@ INDI\n0 @I3@ INDI\n0 @I4@ INDI\n1 FAMC @F3@\n2 PEDI foster\n";
    ASSERT_TRUE(importeer("0 @F1@ FAM\n1 HUSB @I1@\n2 _QUAY 3\n1 HUSB @I2@\n1 CHIL @I3@\n2 _QUAY 33\n1 CHIL @I3@\n"
                          "1 CHIL @I9@\n1 DIV Y\n1 MARR\n2 DATE 1900\n2 PLAC Ede\n1 MARR\n2 TYPE civil\n"
                          "1 DIV\n2 TYPE uitgesproken\n1 OCCU Smid\n2 DATE 1900\n"
                          "0 @F2@ FAM\n1 WIFE @I2@\n1 CHIL @I2@\n1 NOTE Alleen\n1 MARR\n2 PLAC Delft\n"
                          "0 @F3@ FAM\n1 WIFE @I3@\n1 CHIL @I4@\n" +
                          personen));
    const ClsKoppelingRecord paar = boom->zoekKoppeling(1, 2, ktPartner);
    EXPECT_EQ(paar.betrouwbaarheid, 3u);
    // One _QUAY on the CHIL line serves both parents: 33 comes out as 1 for the first parent and 0
    // for the second. The repeated CHIL line for the same child changes neither.
    EXPECT_EQ(boom->zoekKoppeling(1, 3, ktKind).betrouwbaarheid, 1u);
    EXPECT_EQ(boom->zoekKoppeling(2, 3, ktKind).betrouwbaarheid, 0u);
    // Two for the couple, four between child 3 and its parents, two between child 4 and its foster
    // parent. The repeated child, the unknown @I9@ and the person named as her own child add
    // nothing.
    EXPECT_EQ(boom->koppelingen.aantal(), 8u);
    ClsRelatieRecord eerste;
    boom->leesRelatie(paar.relatieId, 1, 2, eerste, false);
    EXPECT_EQ(ClsDatum(eerste.burgerlijkDatum).jaartal(), 1900);
    EXPECT_EQ(tekst(boom->plaatsen, eerste.burgerlijkPlaats), "Ede");
    EXPECT_EQ(eerste.scheidingstypeGet(), 1u);
    // The second family has only one parent, so there is no relation to hold its marriage or its
    // note. Both move to that person, and the marriage place gets a word in front that says what
    // it is.
    EXPECT_EQ(tekst(boom->notities, boom->geefPersoon(2).geefNotitieId1()), "Huwelijk: Delft\r\nAlleen");
    EXPECT_EQ(boom->zoekKoppeling(4, 3, ktOuder).subsoort, 2);
    EXPECT_EQ(fouten.filter(u"eigen ouder"_s).size(), 1);
    EXPECT_EQ(fouten.filter(u"(OCCU)"_s).size(), 1);
    EXPECT_EQ(fouten.filter(u"@I9@"_s).size(), 1);
}

// Only a parent joins brothers and sisters, and only the family's own record makes a couple.
TEST_F(Gedcomimport, MeldtVerlorenFamiliebanden)
{
    Testboom boom;
    ASSERT_TRUE(importeer("0 @I1@ INDI\n1 FAMC @F1@\n0 @I2@ INDI\n1 FAMC @F1@\n1 FAMS @F2@\n0 @I3@ INDI\n"
                          "1 FAMS @F2@\n0 @F1@ FAM\n1 CHIL @I1@\n1 CHIL @I2@\n0 @F2@ FAM\n1 HUSB @I2@\n"
                          "0 @F3@ FAM\n1 CHIL @I3@\n"));
    // The third family has a child without parents as well, but it joins nobody to anybody, so
    // nothing is lost and no message is due. That is why there are exactly two.
    ASSERT_EQ(fouten.size(), 2) << fouten.join(u"\n").toStdString();
    EXPECT_TRUE(fouten[0].contains(u"gezin zonder ouders"_s));
    EXPECT_TRUE(fouten[1].contains(u"@F2@ noemt deze persoon niet"_s));
}

// A stranger's file must not bring markup into the user's web site.
TEST_F(Gedcomimport, HaaltOpmaakcodesWeg)
{
    Testboom boom;
    // The code goes in capitals or small letters, and also when it is cut in two by CONC, even
    // with a SOUR line in between. Taking <NT> out of "<N<NT>T>" creates a new one, so removal has
    // to go on until none is left. Other tags remain as plain text.
    ASSERT_TRUE(importeer("0 @I@ INDI\n1 NAME <NT>Jan /<nt>Vos</NT>/\n1 RESI\n2 POST <NT><img src=x>\n"
                          "1 NOTE a <N\n2 CONC T><script>\n1 NOTE <N<NT>T><b>\n1 NOTE <N\n2 SOUR x\n2 CONC T><i>\n"));
    const ClsPersoon jan = boom->geefPersoon(1);
    EXPECT_EQ(tekst(boom->voornamen, jan.voornaamGet()) + tekst(boom->achternamen, jan.achternaamGet()), "JanVos");
    EXPECT_EQ(feiten(1).at(0).postcodeGet(), "<img src=x>");
    EXPECT_EQ(tekst(boom->notities, jan.geefNotitieId1()), "a <script>\r\n<b>\r\n<i>\r\nBron: x");
    EXPECT_EQ(fouten.filter(u"<NT>"_s).size(), 1);
}

TEST_F(Gedcomimport, LeestFeitenNotitiesBronnenEnMateriaal)
{
    Testboom boom;
    // Lines with an unknown tag, here _EIGEN and the NAME below it, now go into the note of the
    // person.
    invoer.gedcom.opties.onbekendInNotitie = true;
    ASSERT_TRUE(importeer(
        "0 @I1@ INDI\n1 NOTE @N1@\n1 FACT 182 cm\n2 TYPE Lengte\n1 FACT graaf\n2 TYPE titel\n"
        "1 RESI\n2 ADDR Kerkstraat 1\n3 CONT 1234 AB Dorp\n3 CITY Dorp\n3 POST 12345678901234567890\n"
        "1 OBJE\n2 FILE foto.jpg\n2 FORM JPG\n2 TITL Jan\n2 _PRIVATE\n"
        "1 OBJE @M1@\n1 BIRT\n2 _OBJE\n3 FILE foto.jpg\n2 SOUR @S1@\n3 PAGE blz. 3\n1 OBJE\n2 TITL zonder bestand\n"
        "1 _EIGEN iets\n2 NAME geen naam\n"
        "0 @I2@ INDI\n1 NOTE @N1@\n1 OBJE @M1@\n1 NOTE @N2@\n"
        "0 @N3@ NOTE los\n0 @N1@ NOTE eerste\n1 CONT tweede\n0 @N2@ NOTE @N2@\n"
        "0 @S1@ SOUR\n1 TITL Doopboek\n1 AUTH Kerk\n1 NOTE @N2@\n0 @M1@ OBJE\n1 FILE kaart.png\n2 FORM png\n"));
    const ClsPersoon eerste = boom->geefPersoon(1), tweede = boom->geefPersoon(2);
    EXPECT_EQ(tekst(boom->notities, eerste.geefNotitieId1()), "eerste\r\ntweede\r\n_EIGEN iets\r\nNAME geen naam");
    // Both persons refer to the same note, but the unknown lines of the first must not show up
    // with the second. Person 2 also refers to @N2@, whose text is a pointer to itself; it has to
    // end without adding anything.
    EXPECT_EQ(tekst(boom->notities, tweede.geefNotitieId1()), "eerste\r\ntweede");
    // The only NAME in this record is below _EIGEN. It belongs to that line and must not be taken
    // for the name of the person.
    EXPECT_EQ(eerste.achternaamGet(), 0u);

    // Arranged by kind, so the checks don't depend on the order in which the facts were stored.
    std::map<int, ClsFeitRecord> perSoort;
    for (const ClsFeitRecord& feit : feiten(1))
        perSoort[feit.soort] = feit;
    ASSERT_EQ(perSoort.size(), 3u);
    EXPECT_EQ(tekst(boom->categorieen, perSoort[fsOverig].waarde), "Lengte");
    EXPECT_EQ(tekst(boom->notities, perSoort[fsOverig].notitie), "182 cm");
    EXPECT_EQ(tekst(boom->titels, perSoort[fsTitel].waarde), "graaf");
    EXPECT_EQ(tekst(boom->straten, perSoort[fsAdres].waarde), "Kerkstraat 1");
    EXPECT_EQ(tekst(boom->plaatsen, perSoort[fsAdres].plaats), "Dorp");
    EXPECT_EQ(perSoort[fsAdres].postcodeGet(), ""); // it can't hold the whole
    EXPECT_EQ(tekst(boom->notities, perSoort[fsAdres].notitie), "Postcode: 12345678901234567890");

    ClsGeboorteRecord geboorte;
    boom->leesGeboorte(eerste, geboorte);
    // The source record is written out as text, title and author first, with the page from the
    // place that cites it behind them.
    EXPECT_EQ(tekst(boom->bronnen, geboorte.bronGeboorte), "Doopboek Kerk blz. 3");
    std::vector<ClsMateriaalHoofdvenster> media;
    boom->leesMateriaal(1, itemPersoon, media);
    // foto.jpg occurs twice, with the person and under the birth, and becomes one item; kaart.png
    // is the other. The OBJE without a file name makes no item and is reported.
    ASSERT_EQ(media.size(), 2u);
    EXPECT_EQ(tekst(boom->materiaalteksten, media[0].pad), "foto.jpg");
    EXPECT_EQ(tekst(boom->materiaalteksten, media[0].omschrijving), "Jan");
    EXPECT_EQ(media[0].type, mtFoto);
    EXPECT_EQ(media[0].publiceren, 0);
    EXPECT_EQ(media[0].MateriaalGebeurtenis, 590u);
    boom->leesMateriaal(2, itemPersoon, media);
    ASSERT_EQ(media.size(), 1u);
    EXPECT_EQ(tekst(boom->materiaalteksten, media[0].pad), "kaart.png");
    EXPECT_EQ(fouten.filter(u"materiaal zonder bestandsnaam"_s).size(), 1);
    EXPECT_EQ(fouten.filter(u"niets ernaar verwijst: 1 "_s).size(), 1);
}

// What the tree has no field for, or only one, is kept in a note or told by the log.
TEST_F(Gedcomimport, LaatNietsStilVerdwijnen)
{
    Testboom boom;
    ASSERT_TRUE(
        importeer("0 @I1@ INDI\n1 NAME Piet //\n1 NAME Jan /Vos/\n1 REFN A1\n1 REFN B2\n"
                  "1 FAMS @F1@\n2 NOTE Bij het gezin\n1 NOTE een\n2 SOUR Akte\n2 CONT twee\n"
                  "1 BIRT\n2 DATE INT 1900 (met Kerst)\n"
                  "1 RESI Huurder\n2 PLAC Delft, Holland\n2 ADDR Markt 1\n3 CONT Achterhuis\n3 CONT 2611 Delft\n"
                  "3 CITY Delft\n"
                  "0 @F1@ FAM\n1 HUSB @I1@\n1 WIFE Els Bos\n1 CHIL Kees\n1 MARR\n2 TYPE Common Law\n"
                  "0 INDI\n1 NAME Kees /Vos/\n1 FAMC @F1@\n2 PEDI onbekend\n0 @I1@ INDI\n1 NAME Ria /Vos/\n"));
    const ClsPersoon piet = boom->geefPersoon(1);
    // The first NAME has an empty surname, so the complete second one is preferred and "Piet" ends
    // up in a fact. Where both have a surname, as in the first row of LeestNamen, the first one
    // wins.
    EXPECT_EQ(tekst(boom->voornamen, piet.voornaamGet()), "Jan");
    EXPECT_EQ(tekst(boom->codes, piet.geefCodeId()), "A1");
    // The CONT line comes after SOUR but still continues the note, so "twee" precedes the source.
    // The note below FAMS is kept with the person.
    EXPECT_EQ(tekst(boom->notities, piet.geefNotitieId1()), "Bij het gezin\r\neen\r\ntwee\r\nBron: Akte");
    EXPECT_EQ(tekst(boom->notities, piet.geefNotitieId2()), "Datum: INT 1900 (met Kerst)");
    ASSERT_EQ(feiten(1).size(), 2u);
    // Two facts: the address and the name that wasn't chosen. Of the extra address lines only
    // "Achterhuis" remains for the note; the line with postcode and city isn't repeated there.
    for (const ClsFeitRecord& feit : feiten(1))
        EXPECT_EQ(tekst(boom->notities, feit.notitie),
                  feit.soort == fsAdres ? "Huurder\r\nPlaats: Delft, Holland\r\nAchterhuis" : "Piet");
    // An INDI without a pointer still becomes a person, and so does the second record with pointer
    // @I1@. That record doesn't overwrite the first; the doubled pointer is reported.
    EXPECT_EQ(boom->personenlijst.aantalPersonen(), 3);
    EXPECT_EQ(tekst(boom->voornamen, boom->geefPersoon(2).voornaamGet()), "Kees");
    for (const char* tag : {"REFN", "WIFE", "CHIL", "TYPE", "PEDI"})
        EXPECT_EQ(fouten.filter(u'(' + QLatin1String(tag) + u')').size(), 1) << tag;
    EXPECT_EQ(fouten.filter(u"@I1@ staat twee keer"_s).size(), 1);
}

TEST_F(Gedcomimport, BewaartWatGeenPlaatsHeeftInDeNotitie)
{
    Testboom boom;
    ASSERT_TRUE(
        importeer("0 @I1@ INDI\n1 NAME Jan Pieter /Smit-Vos/\n2 GIVN Jan\n2 SURN Smit\n2 NICK Jantje\n2 NICK JP\n"
                  "1 BIRT thuis\n1 CHR in de kerk\n2 DATE BET 1001 AND 1003\n1 DEAT Whitesides Cemetery\n2 CAUS griep\n"
                  "1 DEAT Y\n2 CAUS val\n2 DATE 1030 or 36\n1 BURI vak 3\n2 PLAC Ede\n1 BURI\n2 PLAC Epe\n"
                  "0 @I2@ INDI\n1 NAME Dr. Els Ria /van Dam/\n2 NPFX Dr.\n2 GIVN Els, Ria\n2 SURN Dam\n"
                  "2 SPFX van\n1 BIRT Y\n"
                  "0 @F1@ FAM\n1 HUSB @I1@\n1 WIFE @I2@\n1 MARR met de handschoen\n2 DATE BET 1001 AND 1003\n"
                  "1 MARB\n2 DATE BET 1000 AND 1001\n1 MARR\n2 DATE BET 1002 AND 1003\n2 TYPE religious\n"
                  "1 MARR\n2 TYPE religious\n2 DATE 1004\n1 DIV na een jaar\n2 PLAC Ede\n2 PLAC Epe\n"));
    const ClsPersoon jan = boom->geefPersoon(1), els = boom->geefPersoon(2);
    // GIVN and SURN are more precise than the NAME line, so they fill the fields. The longer forms
    // from NAME go into the note instead of vanishing.
    EXPECT_EQ(tekst(boom->notities, jan.geefNotitieId1()), "Naam: Jan Pieter\r\nNaam: Smit-Vos\r\nNaam: Jantje");
    EXPECT_EQ(tekst(boom->notities, jan.geefNotitieId2()), "thuis\r\nin de kerk\r\nDoop: Datum: BET 1001 AND 1003");
    // Everything about death and burial gathers in the third note. "1030 or 36" isn't a date the
    // importer understands, so the date field stays 0, the text is kept here and one message is
    // logged.
    EXPECT_EQ(tekst(boom->notities, jan.geefNotitieId3()),
              "Whitesides Cemetery\r\nOorzaak: griep\r\nDatum: 1030 or 36\r\nvak 3\r\nLijkbezorging: Plaats: Epe");
    EXPECT_EQ(jan.overlijdensdatumGet(), 0u);
    EXPECT_EQ(fouten.filter(u"Datum niet begrepen"_s).size(), 1);
    EXPECT_EQ(fouten.filter(u", bij Jan"_s).size(), 1);
    // A period doesn't fit the date field, so the note gets its full text while 1002, where it
    // begins, is stored. When the next religious marriage brings 1004, the stored 1002 is moved to
    // the note as well, which is why it appears after the period.
    EXPECT_EQ(tekst(boom->notities, relatie().notitie),
              "met de handschoen\r\nDatum: BET 1001 AND 1003\r\nOndertrouw: Datum: BET 1000 AND 1001\r\n"
              "Kerkelijk huwelijk: Datum: BET 1002 AND 1003\r\nKerkelijk huwelijk: Datum: 1002\r\n"
              "na een jaar\r\nScheiding: Plaats: Epe");
    EXPECT_EQ(els.geefNotitieId1() + els.geefNotitieId2(), 0u); // only said twice
}

TEST_F(Gedcomimport, BewaartWatEenTweedeRegelVervangt)
{
    Testboom boom;
    ASSERT_TRUE(importeer("0 @I1@ INDI\n1 BIRT\n2 _WEIGHT 3000\n2 _LENGTH 50\n2 _KWISTEL_TIME 12:30\n"
                          "1 BIRT\n2 _WEIGHT 3100\n2 _LENGTH 50\n2 _KWISTEL_TIME 13:30\n"
                          "1 DEAT\n2 _KWISTEL_TIME 23:15\n2 _KWISTEL_TIME laat\n1 CREM\n1 BURI\n"
                          "1 EVEN\n2 TYPE Militie\n2 TYPE Loting\n"
                          "1 OBJE\n2 FILE a.jpg\n2 NOTE vooraf\n2 TITL een\n2 TITL twee\n2 TITL twee\n"
                          "1 OBJE\n2 FILE b.jpg\n2 TITL eerst\n1 OBJE\n2 FILE b.jpg\n2 TITL later\n"));
    const ClsPersoon persoon = boom->geefPersoon(1);
    // The second birth record replaces weight and time, and the old values move to the note. The
    // length is the same in both, so there is nothing to keep.
    EXPECT_EQ(tekst(boom->notities, persoon.geefNotitieId2()), "Gewicht: 3000\r\nTijd: 12:30");
    // "laat" can't be read as a time. It goes to the note and 23:15 stays in the field, as the
    // check on the time below shows. The burial replaces the cremation, which is noted.
    EXPECT_EQ(tekst(boom->notities, persoon.geefNotitieId3()), "Tijd: laat\r\nLijkbezorging: Gecremeerd");
    ClsOverlijdenRecord overlijden;
    boom->leesOverlijden(persoon, overlijden);
    EXPECT_NE(overlijden.tijd, 0u);
    EXPECT_EQ(tekst(boom->notities, feiten(1).at(0).notitie), "Soort: Militie");
    std::vector<ClsMateriaalHoofdvenster> media;
    boom->leesMateriaal(1, itemPersoon, media);
    ASSERT_EQ(media.size(), 2u);
    // The newest title is first, then the one it replaced, then the note. The third TITL line
    // repeats the second and adds nothing. For b.jpg the titles of two separate OBJE records come
    // together in the same way.
    EXPECT_EQ(tekst(boom->materiaalteksten, media[0].omschrijving), "twee\r\neen\r\nvooraf");
    EXPECT_EQ(tekst(boom->materiaalteksten, media[1].omschrijving), "later\r\neerst");
}

TEST_F(Gedcomimport, GeeftElkMateriaalEenEigenPlaats)
{
    Testboom boom;
    ASSERT_TRUE(importeer("0 @I1@ INDI\n1 BIRT\n2 _OBJE\n3 FILE b\n2 OBJE\n3 FILE e\n1 OBJE\n2 FILE a\n"
                          "1 OCCU Smid\n2 OBJE\n3 FILE f\n1 OBJE\n2 FILE b\n"
                          "0 @F1@ FAM\n1 WIFE @I1@\n1 OBJE\n2 FILE c\n1 MARR\n2 OBJE\n3 FILE d\n"));
    std::vector<ClsMateriaalHoofdvenster> media;
    boom->leesMateriaal(1, itemPersoon, media);
    QString gevonden;
    for (const ClsMateriaalHoofdvenster& item : media)
        gevonden += tekst(boom->materiaalteksten, item.pad) + QString::number(item.Volgorde);
    // File b is named under the birth as well as with the person and takes one place, the one
    // among the person's own items. Then follow the family, its marriage, the birth and the
    // occupation. The numbers run from 0 without gaps or doubles.
    EXPECT_EQ(gevonden, "a0b1c2d3e4f5");
}

TEST_F(Gedcomimport, EenOuderAlleenHeeftGeenRelatie)
{
    Testboom boom;
    ASSERT_TRUE(importeer("0 @I1@ INDI\n1 SEX F\n0 @I2@ INDI\n0 @F1@ FAM\n1 WIFE @I1@\n1 CHIL @I2@\n"
                          "0 @F2@ FAM\n1 NOTE van niemand\n"));
    // One parent makes no couple, so the relation index stays empty although the child is linked
    // to her. The second family has nobody to attach its note to and is reported.
    EXPECT_EQ(boom->relatieIndex.aantal(), 0u);
    EXPECT_EQ(fouten.filter(u"zonder ouders"_s).size(), 1);
    // A child that she gets later joins the one from the file.
    const std::uint32_t later = boom.persoon(u"Kees"_s, u"Vos"_s);
    // Children of a lone mother must share one relation id to count as brothers and sisters.
    // Adding a child by hand has to find the id that the import made.
    boom->koppelOuderEnKind(1, 0, -1, later, ksBiologisch, false);
    EXPECT_EQ(boom->zoekKoppeling(1, later, ktKind).relatieId, boom->zoekKoppeling(1, 2, ktKind).relatieId);
}

TEST_F(Gedcomimport, BegrenstNotitiesDieZichVerdubbelen)
{
    Testboom boom;
    QByteArray records = "0 @N40@ NOTE " + QByteArray(1000, 'x') + "\n";
    // Each note names the next one twice, so its text doubles at every step: written out in full,
    // @N0@ would hold 2 to the power 40 copies of 1000 characters. Every person also has a line of
    // his own, which must survive the cutting.
    for (int i = 0; i < 40; ++i) {
        const QByteArray nummer = QByteArray::number(i), volgende = "1 NOTE @N" + QByteArray::number(i + 1) + "@\n";
        records += "0 @N" + nummer + "@ NOTE\n" + volgende + volgende;
        records += "0 @I" + nummer + "@ INDI\n1 NOTE eigen " + nummer + "\n1 NOTE @N" + nummer + "@\n";
    }
    ASSERT_TRUE(importeer(records));
    EXPECT_EQ(fouten.filter(u"ingekort"_s).size(), 1);
    EXPECT_LT(boom->notities.bestandsgrootte(), 2'000'000u);
    // Pointer @I39@ became person 40, since ids start at 1. The person's own line comes first,
    // followed by the start of the shared text.
    EXPECT_TRUE(tekst(boom->notities, boom->geefPersoon(40).geefNotitieId1()).startsWith(u"eigen 39\r\nxxx"));

    // A long text that many share is stored once, and so stays whole.
    fouten.clear();
    // Copied for each person this would be 300 * 20,000 = 6,000,000 characters. Ids 41 to 340 are
    // added, so person 340 is the last one.
    records = "0 @N@ NOTE " + QByteArray(20'000, 'y') + "\n" + QByteArray("0 INDI\n1 NOTE @N@\n").repeated(300);
    ASSERT_TRUE(importeer(records));
    EXPECT_EQ(fouten, QStringList());
    EXPECT_EQ(tekst(boom->notities, boom->geefPersoon(340).geefNotitieId1()).size(), 20'000);
}

TEST_F(Gedcomimport, WeigertEenKleinBestandDatDeSchijfZouVullen)
{
    const auto genummerd = [](const QByteArray& begin, int aantal) {
        QByteArray uit;
        for (int i = 0; i < aantal; ++i)
            uit += begin + QByteArray::number(i) + '\n';
        return uit;
    };
    // Small files with a large result: 2000 notes on one item, 2000 unknown lines with one person,
    // and 400 persons who share an object with 400 files, which would make 160,000 items.
    const QByteArray gevallen[] = {
        "0 INDI\n1 OBJE\n2 FILE a\n" + genummerd("2 NOTE ", 2000), "0 INDI\n" + genummerd("1 _PATR ", 2000),
        "0 @O@ OBJE\n" + genummerd("1 FILE ", 400) + QByteArray("0 INDI\n1 OBJE @O@\n").repeated(400)};
    Testboom boom;
    for (const QByteArray& records : gevallen) {
        fouten.clear();
        EXPECT_FALSE(importeer(records));
        EXPECT_EQ(fouten.filter(u"te groot zou worden"_s).size(), 1);
        // A refused import leaves nobody behind, so the next case starts from the same empty tree.
        EXPECT_EQ(Database->personenlijst.aantalPersonen(), 0);
    }
}

TEST_F(Gedcomimport, AfgebrokenVerandertDeOpenStamboomNiet)
{
    Testboom boom;
    boom.persoon(u"Els"_s, u"Vos"_s, 0, 1950);
    // Reopening first lets the files settle, so the snapshot taken next shows the tree as it is on
    // disk and a later difference can only come from the import.
    boom.heropen();
    const auto vooraf = inhoud(boom.werkmap());
    invoer.gedcom.opVoortgang = [this](int, int positie) {
        // Els is already in the tree, so more than one person means that the import has begun to
        // add its own. Stopping earlier would leave nothing to take back.
        if (positie == 4 && Database->personenlijst.aantalPersonen() > 1)
            invoer.gedcom.status = ClsGedcom::stoppen;
    };
    ASSERT_TRUE(lees(gezin));
    EXPECT_FALSE(invoer.naarHuidigeStamboom());
    const auto achteraf = inhoud(boom.werkmap());
    // The same names mean that no file was left behind and none is missing; the loop then compares
    // the bytes.
    EXPECT_EQ(achteraf.keys(), vooraf.keys());
    for (auto bestand = vooraf.begin(); bestand != vooraf.end(); ++bestand)
        EXPECT_TRUE(achteraf[bestand.key()] == bestand.value()) << bestand.key().toStdString();
    EXPECT_EQ(boom.namen(), "Els Vos");
    EXPECT_FALSE(boom->isGewijzigd());

    // A disk that fails at any moment does the same.
    invoer.gedcom.opVoortgang = {};
    // A range of limits makes the disk fail in different stages of the import. As soon as one
    // limit is high enough for the import to finish, the larger ones would show nothing new and
    // the loop ends.
    for (const int na : {5, 60, 120, 180, 240, 300}) {
        SCOPED_TRACE(na);
        ASSERT_TRUE(lees(gezin));
        bool gelukt;
        {
            // The failure lasts as long as this block. It has to be over before the tree is opened
            // again, because the recovery needs a working disk.
            Stroomuitval uitval(na);
            uitval.verliesWatNietVastligt();
            stilleModus = true; // once the import has begun, taking it back fails too and says so
            gelukt = invoer.naarHuidigeStamboom();
            stilleModus = false;
            if (!uitval.isUitgevallen())
                break;
        }
        EXPECT_FALSE(gelukt);
        boom.valUit();
        ASSERT_TRUE(boom.open());
        EXPECT_EQ(boom.namen(), "Els Vos");
    }
}

// The power fails at the first edit after it, and the next start finds the record files.
TEST_F(Gedcomimport, GemeldeStamboomStaatOpSchijf)
{
    // Imports into a new tree, makes one edit and returns the count up to there. The count is
    // taken before the tree is closed, so closing isn't included.
    const auto importeerTot = [this](qint64 grens, const QString& pad) {
        Stroomuitval uitval(grens);
        uitval.verliesWatNietVastligt();
        EXPECT_TRUE(lees(gezin));
        EXPECT_TRUE(invoer.naarNieuweStamboom(pad));
        EXPECT_NE(Database->achternamen.voegTekstToe(u"Later"_s, true), 0u);
        const qint64 geteld = uitval.geteld();
        delete std::exchange(Database, nullptr);
        return geteld;
    };
    const QString pad = testmap() + u"Na.kwsb"_s;
    // The inner call runs first, with a limit it doesn't reach, and only counts. Its result is the
    // limit for the outer call, so the power there fails right after the edit. This needs both
    // runs to do the same work, which is why they differ in nothing but the path.
    importeerTot(importeerTot(1'000'000, testmap() + u"Teller.kwsb"_s), pad);
    Database = new ClsDatabase(pad);
    ASSERT_TRUE(Database->openStamboombestand());
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 3);
    EXPECT_EQ(tekst(Database->achternamen, Database->geefPersoon(2).achternaamGet()), "Bakker");
    EXPECT_NE(Database->achternamen.zoekTekst(u"Later"_s), 0u);
    delete std::exchange(Database, nullptr);
}

TEST_F(Gedcomimport, OverschrijftPasAlsDeNieuweStamboomErIs)
{
    QString pad;
    {
        Testboom boom;
        boom.persoon(u"Els"_s, u"Vos"_s);
        ASSERT_TRUE(boom->bewaar());
        // The path is kept outside the block, because the tree has to be closed before an import
        // can replace its file.
        pad = boom.pad;
    }
    invoer.gedcom.opVoortgang = [this](int, int) { invoer.gedcom.status = ClsGedcom::stoppen; };
    ASSERT_TRUE(lees(gezin));
    EXPECT_FALSE(invoer.naarNieuweStamboom(pad));
    // A failed import must not leave a half-filled tree open, nor, as checked below, files under
    // the name of the new tree.
    EXPECT_EQ(Database, nullptr);
    ASSERT_TRUE(lees(gezin));
    EXPECT_FALSE(invoer.naarNieuweStamboom(testmap() + u"Nieuw.kwsb"_s));
    EXPECT_EQ(QDir(testmap()).entryList({u"*Nieuw*"_s}, QDir::AllEntries | QDir::Hidden), QStringList());
    invoer.gedcom.opVoortgang = {};

    // Opens the tree from disk, counts its persons and closes it again. Database must be null
    // beforehand, since the pointer is simply overwritten.
    const auto namen = [&] {
        Database = new ClsDatabase(pad);
        EXPECT_TRUE(Database->openStamboombestand());
        const int aantal = Database->personenlijst.aantalPersonen();
        delete std::exchange(Database, nullptr);
        return aantal;
    };
    EXPECT_EQ(namen(), 1);
    {
        Database = new ClsDatabase(pad);
        ASSERT_TRUE(Database->openStamboombestand());
        Database->achternamen.voegTekstToe(u"Nooit bewaard"_s, true);
        // The failure starts before the tree is closed and lasts until the end of the block, so
        // closing can't tidy up. What remains is a work folder with an edit that was never saved,
        // as after a crash.
        const Stroomuitval nu(0);
        delete std::exchange(Database, nullptr);
    }
    {
        // The real work folder is set aside and replaced by one with a lock in it. The import
        // can't clear that away, so it has to refuse, name the folder in its message and leave the
        // old tree as it was.
        Bestandssysteem::Slot bezet; // the work folder of a crash can't go
        const QString werkmap = NsBestand::werkmapVanStamboom(pad);
        QDir().rename(werkmap, werkmap + u"_later"_s);
        QDir().mkpath(werkmap);
        ASSERT_TRUE(bezet.neem(werkmap + u"/in gebruik"_s));
        fouten.clear();
        ASSERT_TRUE(lees(gezin));
        EXPECT_FALSE(invoer.naarNieuweStamboom(pad));
        EXPECT_EQ(fouten.filter(werkmap).size(), 1);
        EXPECT_EQ(Database, nullptr);
        // The lock is given up before its folder is removed. The tree is counted while the crash
        // folder is still aside, and only then does that folder return for the last part of the
        // test.
        bezet.geefVrij();
        QDir(werkmap).removeRecursively();
        EXPECT_EQ(namen(), 1);
        QDir().rename(werkmap + u"_later"_s, werkmap);
    }
    // Has to be announced before the import that brings up the message. The unsaved edit isn't
    // thrown away: it moves to a recovery folder, which is counted below.
    meldingscript().verwacht(u"De niet bewaarde wijzigingen staan in"_s);
    ASSERT_TRUE(lees(gezin));
    ASSERT_TRUE(invoer.naarNieuweStamboom(pad));
    EXPECT_EQ(QDir(testmap()).entryList({u"_herstel_*"_s}, QDir::Dirs | QDir::Hidden).size(), 1);
    EXPECT_EQ(Database->stamboompad, pad);
    delete std::exchange(Database, nullptr);
    EXPECT_EQ(namen(), 3);
    EXPECT_EQ(QDir(testmap()).entryList({u"*_import_*"_s}, QDir::AllEntries | QDir::Hidden), QStringList());
}

// Made-up files: lines, tags and pointers changed at random. Longer runs: KWISTEL_FUZZ=100000.
TEST_F(Gedcomimport, OverleeftWillekeurigeBestanden)
{
    // The text ends in a line break, so splitting it leaves an empty last element. That is why the
    // change of a character below first checks for an empty line.
    const QList<QByteArray> basis = QByteArray(gezin).split('\n');
    // Lines picked to cause trouble: notes and objects that point to themselves, a family as
    // husband, a person as own child, a second @I1@ and a number too large for an integer.
    const QList<QByteArray> meer = {"1 FAMC @F1@",
                                    "1 ASSO @I1@",
                                    "2 RELA civil",
                                    "1 NOTE @N1@",
                                    "0 @N1@ NOTE @N1@",
                                    "1 EVEN x",
                                    "2 TYPE birth registration",
                                    "2 OBJE @M1@",
                                    "0 @M1@ OBJE @M1@",
                                    "3 FILE a.jpg",
                                    "1 SOUR @N1@",
                                    "2 NAME x /y/",
                                    "1 HUSB @F1@",
                                    "1 CHIL @I1@",
                                    "2 _QUAY 99999999999",
                                    "1 ADDR a",
                                    "2 CONT b",
                                    "0 @I1@ INDI",
                                    "1 DIV",
                                    "1 BIRT"};
    // With a fixed seed every run makes the same files, so a failure can be repeated.
    QRandomGenerator toeval(7);
    Testboom boom;
    // An unset variable counts as 0, which leaves the minimum of 40 rounds.
    const int ronden = std::max(40, qEnvironmentVariableIntValue("KWISTEL_FUZZ"));
    for (int ronde = 0; ronde < ronden; ++ronde) {
        QList<QByteArray> nu = basis;
        for (int keer = toeval.bounded(1, 30); keer-- > 0;) {
            // Starts at index 6, so the six header lines stay whole and the damage is confined to
            // the records. The upper bound is exclusive.
            const int plaats = toeval.bounded(6, int(nu.size()));
            // Of the five outcomes 3 and 4 both fall to the default, so inserting is twice as
            // likely as removing and the files tend to grow.
            switch (toeval.bounded(5)) {
            case 0:
                nu.removeAt(plaats);
                break;
            case 1:
                nu.swapItemsAt(plaats, toeval.bounded(6, int(nu.size())));
                break;
            case 2:
                // Replaces one character by a printable one from 32 to 126. A line break can't
                // arise this way, so the number of lines stays the same.
                if (!nu[plaats].isEmpty())
                    nu[plaats][toeval.bounded(int(nu[plaats].size()))] = char(toeval.bounded(32, 127));
                break;
            default:
                nu.insert(plaats, meer[toeval.bounded(int(meer.size()))]);
            }
            // Keeps the range from 6 to the size from becoming empty: removal stops at seven lines
            // at the latest.
            if (nu.size() < 8)
                break;
        }
        // All rounds go into the same tree, so each file also meets what the earlier ones left
        // there.
        ASSERT_TRUE(lees(nu.join('\n')));
        // Reports the whole file with its messages, so the case can be replayed without running
        // through the earlier rounds.
        if (!invoer.naarHuidigeStamboom())
            FAIL() << nu.join('\n').toStdString() << fouten.join(u"\n"_s).toStdString();
    }
}
