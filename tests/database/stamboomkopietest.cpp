/*
 * Checks kopieerNaarNieuweStamboom, which writes the selected and publishable people of the open
 * tree to a second tree file and takes their media to another folder. A test fills the tree
 * through boom and announces the messages it expects with meldingscript() before it makes the
 * copy. Afterwards the source must be the open tree again, so checks on it come first; open(doel)
 * then swaps the global Database, and from there boom reads the copy. VolleSchijf makes a save
 * fail halfway.
 */
#include "database/stamboomkopie.h"
#include "database/nsEigenschappen.h"
#include "hulp/proefbestanden.h"
#include "hulp/volleboom.h"
#include "platform/bestandssysteem.h"
#include "services/logboek.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include <QDir>
#include <QFile>
#include <QTextStream>

using namespace Qt::StringLiterals;

namespace
{
// The privacy state is global, so it is put back on both sides of a test: one that turns the
// filter on and stops at a failed ASSERT would otherwise pass it on to the next.
struct Kopietest : testing::Test {
    Kopietest() { Privacystatus::zet(pfsNietToepassen); }
    ~Kopietest() override { Privacystatus::zet(pfsNietToepassen); }
    // Closes the source before the copy takes its place in Database, so whatever is asked through
    // boom afterwards concerns the copy. False means the file would not open.
    bool open(const QString& pad)
    {
        boom.sluit();
        Database = new ClsDatabase(pad);
        return Database->openStamboombestand();
    }
    Testboom boom;
    const QString doel = testmap() + u"tak/Tak.kwsb"_s, fotos = testmap() + u"fotos/"_s;
};

// Lets the empty tree through, and refuses the filled one.
struct VolleSchijf : Testwereld {
    VolleSchijf() : Testwereld(testwereld()) {}
    int hernoem(const QByteArray& oud, const QByteArray& nieuw, bool vervang) override
    {
        errno = ENOSPC;
        // The && counts just the renames that end on Tak.kwsb itself; a file set aside as
        // Tak.kwsb.something does not add to keren. The first such rename passes, the second
        // returns -1 with ENOSPC, later ones pass again. Setting keren to 0 arms the failure anew.
        return nieuw.endsWith("Tak.kwsb") && ++keren == 2 ? -1 : Testwereld::hernoem(oud, nieuw, vervang);
    }
    int keren = 0;
};
} // namespace

TEST_F(Kopietest, TakesThePersonsShownWithTheirFamilyFactsAndMedia)
{
    const auto jan = boom.persoon(u"Jan"_s, u"Berg"_s), els = boom.persoon(u"Els"_s, u"Vos"_s, 0),
               piet = boom.persoon(u"Piet"_s, u"Berg"_s), buur = boom.persoon(u"Kees"_s, u"Alders"_s);
    // Case sensitivity goes on after A1 and before a1 is stored, so the tree holds two codes that
    // differ in case alone. A copy that looked texts up without regard to case would merge them.
    for (const auto& [id, code] : {std::pair{jan, u"A1"_s}, {piet, u"a1"_s}}) {
        ClsPersoon persoon = boom->geefPersoon(id);
        persoon.codeSet(boom->codes.nieuweTekst(code, true));
        boom->schrijfPersoon(boom->geefPersoon(id), persoon, false);
        boom->codes.zetHoofdlettergevoeligheid(true);
    }
    ClsRelatieRecord relatie;
    relatie.relatieId = 7;
    relatie.persoon1 = jan;
    relatie.persoon2 = els;
    relatie.burgerlijkPlaats = boom->plaatsen.nieuweTekst(u"Ede"_s, true);
    boom->voegRelatieToe(relatie, false);
    boom->voegKoppelingToe({jan, els, ktPartner, 7});
    boom->voegKoppelingToe({jan, piet, ktKind, 7});
    // Buur is taken out of the selection below, so this link has no second person in the copy.
    // That is why Jan ends with two links there and not three.
    boom->voegKoppelingToe({jan, buur, ktGetuigeGeboorte});
    ClsFeitRecord beroep;
    beroep.soort = fsBeroep;
    beroep.beroep = boom->beroepen.nieuweTekst(u"smid"_s, true);
    boom->voegFeitToe(jan, itemPersoon, beroep, false);

    Bestandssysteem::maakMappen(fotos + u"oud"_s);
    Bestandssysteem::maakMappen(testmap() + u"tak"_s);
    Bestandssysteem::vervangBestand(fotos + u"oud/jan.jpg"_s, "beeld");
    Bestandssysteem::vervangBestand(testmap() + u"geheim.txt"_s, "geheim");
    // The stored names have backslashes where the disk has slashes. The second one climbs out of
    // fotos to geheim.txt; followed from tak/fotos it would land on tak/geheim.txt, hence the last
    // check.
    for (const QString& naam : {u"oud\\jan.jpg"_s, u"..\\geheim.txt"_s}) {
        ClsMateriaalRecord item(boom->materiaalteksten.nieuweTekst(naam, true));
        item.pad = item.id;
        ClsMateriaalJoinRecord koppeling;
        boom->voegMateriaalToe(jan, itemPersoon, item, koppeling, false);
    }
    NsEigenschappen::waarden.Files = fotos;
    NsEigenschappen::waarden.Reference = int(jan);
    boom->personenlijst.verwijderUitSelectie(boom->geefPersoon(buur));

    meldingscript().verwacht(u"Aantal: 1"_s); // the path that leaves the media folder
    ASSERT_TRUE(kopieerNaarNieuweStamboom(doel, testmap() + u"tak/fotos"_s));
    EXPECT_EQ(Database->stamboompad, boom.pad);
    EXPECT_EQ(NsEigenschappen::waarden.Files, fotos);
    EXPECT_EQ(Database->personenlijst.aantalPersonen(), 4);
    EXPECT_TRUE(Logboek::isOpen());
    EXPECT_EQ(Logboek::logbestandPad(), boom->stamboommap + boom->naam + u".log"_s);

    ASSERT_TRUE(open(doel));
    EXPECT_EQ(boom.namen(), "Jan Berg, Piet Berg, Els Vos");
    EXPECT_EQ(NsEigenschappen::waarden.Reference, int(jan));
    // Text numbers may differ between the two trees, person and relation numbers may not: jan,
    // piet and 7 are used unchanged here, while texts are compared after looking them up.
    EXPECT_EQ(boom->codes.leesTekst(boom->geefPersoon(jan).geefCodeId()), u"A1"_s);
    EXPECT_EQ(boom->codes.leesTekst(boom->geefPersoon(piet).geefCodeId()), u"a1"_s);
    EXPECT_EQ(boom->koppelingenVan(jan).size(), 2u);
    EXPECT_EQ(boom->koppelingenVan(piet).size(), 1u);
    ClsRelatieRecord gelezen;
    boom->leesRelatie(7, jan, els, gelezen, false);
    EXPECT_EQ(boom->plaatsen.leesTekst(gelezen.burgerlijkPlaats), u"Ede"_s);
    std::vector<ClsFeitRecord> feiten;
    boom->leesFeiten(jan, itemPersoon, feiten, -1, false);
    ASSERT_EQ(feiten.size(), 1u);
    EXPECT_EQ(boom->beroepen.leesTekst(feiten[0].beroep), u"smid"_s);
    EXPECT_EQ(boom->telMateriaal(jan, itemPersoon) + boom->telFotos(jan), 0); // not marked for publication
    EXPECT_EQ(boom->materiaallijst.aantal(), 1u);
    EXPECT_TRUE(Bestandssysteem::bestaat(testmap() + u"tak/fotos/oud/jan.jpg"_s));
    EXPECT_FALSE(Bestandssysteem::bestaat(testmap() + u"tak/geheim.txt"_s));
}

TEST_F(Kopietest, TakesTheTextOfEveryField)
{
    for (const Tekstveld& veld : tekstvelden()) // a number that isn't translated must not find the same text there
        boom->tekstlijst(veld.lijst).nieuweTekst(u"nergens gebruikt"_s, true);
    Volleboom::vul(4);
    Bestandssysteem::maakMappen(fotos);
    Bestandssysteem::maakMappen(testmap() + u"tak"_s);
    // No message is announced in this test, so the first media item of each person gets a file on
    // disk. A person without media makes at(0) throw, which fails the test.
    for (const std::uint32_t id : boom->personenlijst.alleIds()) {
        std::vector<ClsMateriaalHoofdvenster> materiaal;
        boom->leesMateriaal(id, itemPersoon, materiaal);
        Bestandssysteem::vervangBestand(fotos + boom->materiaalteksten.leesTekst(materiaal.at(0).pad), "beeld");
    }
    NsEigenschappen::waarden.Files = fotos;
    const QString beeld = Volleboom::beeld(Volleboom::Blik::teksten);
    ASSERT_TRUE(kopieerNaarNieuweStamboom(doel, testmap() + u"tak/fotos"_s));
    ASSERT_TRUE(open(doel));
    EXPECT_EQ(Volleboom::beeld(Volleboom::Blik::teksten), beeld);
}

// Whoever hands out one folder with all of it is not warned of the tree itself.
TEST_F(Kopietest, ATreeMayLieAmongItsPictures)
{
    boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1800);
    Privacystatus::zet(pfsToepassen);
    Bestandssysteem::maakMappen(testmap() + u"tak"_s);
    // The media folder is the folder of Tak.kwsb itself. With the filter on, a file already lying
    // there can call up a warning, as the next test shows; none is announced here, so the new tree
    // file must not count as one.
    ASSERT_TRUE(kopieerNaarNieuweStamboom(doel, testmap() + u"tak"_s));
}

TEST_F(Kopietest, LeavesOutWhoMayNotBePublished)
{
    const std::uint32_t jan = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1800);
    boom.persoon(u"Kind"_s, u"Berg"_s, 1, 2020);
    NsEigenschappen::waarden.Files = fotos;
    for (const QString& naam : {u"open.jpg"_s, u"besloten.jpg"_s}) {
        schrijfProefbestand(fotos + naam, naam.toUtf8());
        ClsMateriaalRecord item(boom->materiaalteksten.nieuweTekst(naam, true));
        item.pad = item.id;
        ClsMateriaalJoinRecord koppeling;
        koppeling.publiceren = naam == u"open.jpg"_s;
        boom->voegMateriaalToe(jan, itemPersoon, item, koppeling, false);
    }
    PreferencesPrivacy.Active = true;
    Privacystatus::zet(pfsToepassen);
    // A file from before, in a subfolder of the target. The message has to name the folder and
    // then the file relative to it. It is no more than a warning, as the copy still succeeds.
    schrijfProefbestand(testmap() + u"tak/fotos/oud/kind.jpg"_s, "of an earlier copy, with everybody");
    meldingscript().verwacht(u"tak/fotos/\r\noud/kind.jpg"_s);
    ASSERT_TRUE(kopieerNaarNieuweStamboom(doel, testmap() + u"tak/fotos"_s));
    // With the filter off again a Kind that had been written to the copy would turn up in namen().
    Privacystatus::zet(pfsNietToepassen);
    EXPECT_EQ(QDir(testmap() + u"tak/fotos"_s).entryList(QDir::Files), QStringList{u"open.jpg"_s});
    ASSERT_TRUE(open(doel));
    EXPECT_EQ(boom.namen(), "Jan Berg");
    EXPECT_EQ(boom->materiaallijst.aantal(), 1u);
}

TEST_F(Kopietest, ACopyThatCannotBeSavedLeavesWhatWasThere)
{
    VolleSchijf schijf;
    boom.persoon(u"Jan"_s, u"Berg"_s);
    Bestandssysteem::maakMappen(testmap() + u"tak"_s);
    NsEigenschappen::waarden.Files = fotos;
    const Buitenwereldwissel wissel(schijf);
    meldingscript().verwacht(u"Tak.kwsb"_s);
    meldingscript().verwacht(u"fout opgetreden tijdens het bewaren"_s);
    EXPECT_FALSE(kopieerNaarNieuweStamboom(doel, {}));
    // The empty tree had already come through the first rename; after the second one fails it has
    // to be gone again.
    EXPECT_FALSE(Bestandssysteem::bestaat(doel));
    EXPECT_EQ(Database->stamboompad, boom.pad);
    EXPECT_EQ(NsEigenschappen::waarden.Files, fotos);

    ASSERT_TRUE(kopieerNaarNieuweStamboom(doel, {}));
    ASSERT_TRUE(kopieerNaarNieuweStamboom(doel, {})); // takes the place of the first
    // Piet is in the source but not in the earlier copy. Reading Jan alone from doel at the end
    // proves that the old copy is still there and not a new one.
    boom.persoon(u"Piet"_s, u"Berg"_s);
    schijf.keren = 0;
    meldingscript().verwacht(u"Tak.kwsb"_s);
    meldingscript().verwacht(u"fout opgetreden tijdens het bewaren"_s);
    EXPECT_FALSE(kopieerNaarNieuweStamboom(doel, {}));
    for (const auto& ingang : Bestandssysteem::inhoudVanMap(testmap() + u"tak"_s))
        EXPECT_FALSE(ingang.naam.startsWith(u"Tak.kwsb."_s)); // what was kept aside has gone
    ASSERT_TRUE(open(doel));
    EXPECT_EQ(boom.namen(), "Jan Berg");
    boom.sluit();
}

TEST_F(Kopietest, BehindAMessageStandsTheTreeThatIsOpen)
{
    // Stands in front of the message script: the constructor takes its place and remembers it,
    // toon looks at the open tree before passing the question on, and the destructor puts the
    // script back.
    struct Toeschouwer : IMeldingen {
        explicit Toeschouwer(const Testboom& boom) : boom(boom), script(zetMeldingen(this)) {}
        ~Toeschouwer() override { zetMeldingen(script); }
        Antwoord toon(const Vraag& vraag) override
        {
            EXPECT_EQ(boom.namen(), "Jan Berg, Piet Berg") << vraag.text.toStdString();
            return script->toon(vraag);
        }
        const Testboom& boom;
        IMeldingen* const script;
    };
    boom.persoon(u"Piet"_s, u"Berg"_s);
    // With Jan alone selected the copy would read "Jan Berg", so a message shown while the copy is
    // still open fails against the two names that toon expects.
    boom->personenlijst.selecteer({boom.persoon(u"Jan"_s, u"Berg"_s)});
    Bestandssysteem::maakMappen(testmap() + u"tak"_s);
    VolleSchijf schijf;
    const Buitenwereldwissel wissel(schijf);
    const Toeschouwer toeschouwer(boom);
    meldingscript().verwacht(u"Tak.kwsb"_s);
    meldingscript().verwacht(u"fout opgetreden tijdens het bewaren"_s);
    EXPECT_FALSE(kopieerNaarNieuweStamboom(doel, {}));
}

TEST_F(Kopietest, AFullPathGoesAlongOnlyFromInsideTheMediaFolder)
{
    const auto jan = boom.persoon(u"Jan"_s, u"Berg"_s);
    Bestandssysteem::maakMappen(fotos + u"oud"_s);
    Bestandssysteem::maakMappen(testmap() + u"tak"_s);
    // Two full paths, one below fotos and one beside it. The first must come out relative to the
    // media folder, as oud\jan.jpg; the second stays behind and is reported.
    for (const QString& pad : {fotos + u"oud/jan.jpg"_s, testmap() + u"geheim.txt"_s}) {
        Bestandssysteem::vervangBestand(pad, "inhoud");
        ClsMateriaalRecord item(boom->materiaalteksten.nieuweTekst(pad, true));
        item.pad = item.id;
        ClsMateriaalJoinRecord koppeling;
        boom->voegMateriaalToe(jan, itemPersoon, item, koppeling, false);
    }
    NsEigenschappen::waarden.Files = fotos;

    meldingscript().verwacht(u"Aantal: 1"_s);
    ASSERT_TRUE(kopieerNaarNieuweStamboom(doel, testmap() + u"tak/fotos"_s));
    Logboek::heropenLogbestanden();
    // Comes before open(doel), as the log path goes with the open tree. The message gives a
    // number; the log has to give the path.
    QFile log(Logboek::logbestandPad());
    ASSERT_TRUE(log.open(QIODevice::ReadOnly));
    EXPECT_TRUE(QTextStream(&log).readAll().contains(u"buiten de materiaalmap: "_s + testmap() + u"geheim.txt"_s));
    ASSERT_TRUE(open(doel));
    std::vector<ClsMateriaalHoofdvenster> materiaal;
    boom->leesMateriaal(jan, itemPersoon, materiaal);
    ASSERT_EQ(materiaal.size(), 1u);
    EXPECT_EQ(boom->materiaalteksten.leesTekst(materiaal[0].pad), u"oud\\jan.jpg"_s);
    EXPECT_TRUE(Bestandssysteem::bestaat(testmap() + u"tak/fotos/oud/jan.jpg"_s));
}

TEST_F(Kopietest, APictureStaysWithItsFactAndAFailedFileIsReported)
{
    constexpr std::uint32_t bijFeit = 164;
    const auto buur = boom.persoon(u"Kees"_s, u"Alders"_s), jan = boom.persoon(u"Jan"_s, u"Berg"_s);
    ClsFeitRecord beroep;
    beroep.soort = fsBeroep;
    // The facts are numbered 1 boer, 2 smid, 3 waard across all people, and the pictures refer to
    // 2. Kees is not selected, so boer stays behind and the numbers can move up; a 2 taken over as
    // it was would then point to waard.
    for (const auto& [wie, naam] :
         {std::pair(buur, u"boer"_s), std::pair(jan, u"smid"_s), std::pair(jan, u"waard"_s)}) {
        beroep.beroep = boom->beroepen.nieuweTekst(naam, true);
        boom->voegFeitToe(wie, itemPersoon, beroep, false);
    }
    Bestandssysteem::maakMappen(fotos + u"bezet"_s);
    Bestandssysteem::maakMappen(testmap() + u"tak/fotos"_s);
    // This file has the name of the folder that bezet\huis.jpg needs, so that picture cannot be
    // written. It is reported, the copy goes on, and one link of the two remains.
    Bestandssysteem::vervangBestand(testmap() + u"tak/fotos/bezet"_s, "a file where a folder should come");
    for (const QString& naam : {u"smidse.jpg"_s, u"bezet\\huis.jpg"_s}) {
        Bestandssysteem::vervangBestand(fotos + naam, "beeld");
        ClsMateriaalRecord item(boom->materiaalteksten.nieuweTekst(naam, true));
        item.pad = item.id;
        ClsMateriaalJoinRecord koppeling;
        koppeling.MateriaalGebeurtenis = bijFeit;
        koppeling.GebeurtenisId = 2;
        boom->voegMateriaalToe(jan, itemPersoon, item, koppeling, false);
    }
    NsEigenschappen::waarden.Files = fotos;
    boom->personenlijst.selecteer({jan});

    meldingscript().verwacht(u"Aantal: 1"_s);
    ASSERT_TRUE(kopieerNaarNieuweStamboom(doel, testmap() + u"tak/fotos"_s));
    ASSERT_TRUE(open(doel));
    std::vector<ClsMateriaalJoinRecord> koppelingen;
    boom->materiaalkoppelingen.leesKoppelingen(jan, itemPersoon, koppelingen);
    ASSERT_EQ(koppelingen.size(), 1u);
    EXPECT_EQ(boom->beroepen.leesTekst(boom->feitenlijst.geefKopie(koppelingen[0].GebeurtenisId).beroep), u"smid"_s);
}
