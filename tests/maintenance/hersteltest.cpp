/*
 * Runs the maintenance threads on trees that are filled and damaged on purpose, and checks that
 * what a user can see survives. A test mostly takes beeld() as the visible content, runs
 * opschonen() or repareren(), and compares again, often after reopening the tree so that the files
 * are judged and not just the memory. Both go through draai(), which waits for the thread and
 * returns its success and log; packNodig() asks for advice without packing. The last test repeats
 * complete runs on a disk that fails ever later, and accepts nothing between the old tree and the
 * new one.
 */
#include "database/nsEigenschappen.h"
#include "dates/clsDatum.h"
#include "hulp/volleboom.h"
#include "hulp/volleschijf.h"
#include "maintenance/clsThreadBestandherstel.h"
#include "maintenance/clsThreadBestandreparatie.h"
#include "platform/bestandssysteem.h"
#include "services/nsKwistel.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QCoreApplication>
#include <QRegularExpression>
#include <QScopedValueRollback>

using namespace Qt::StringLiterals;
using Volleboom::beeld;

namespace
{
struct Uitslag {
    bool gelukt = false;
    QStringList log;
    // Looks for deel as a part of a line and minds capitals, so a test can quote just the piece
    // that matters.
    bool zegt(const QString& deel) const { return !log.filter(deel).isEmpty(); }
};

// Takes a temporary, since a thread object serves for one run. With stopBij the run is asked to
// stop from within its own log call, which makes the moment of stopping the same each time.
Uitslag draai(ClsThreadOnderhoud&& thread, const QString& stopBij = {})
{
    Uitslag uit;
    // The callback refers to uit and to the thread; both still exist when wacht() returns.
    thread.opLog = [&](const QString& regel) {
        uit.log << regel;
        if (regel == stopBij)
            thread.stop();
    };
    alleenLezenModus = true;
    thread.wacht();
    // Not simply false: a tree that was read in part has to stay read-only after the run.
    alleenLezenModus = Database->onvolledig;
    uit.gelukt = !thread.isMislukt();
    // Checked for each run, so also for one that was stopped or has failed.
    EXPECT_EQ(eigenaarThreadId, 0u);
    return uit;
}
Uitslag opschonen(const QString& stopBij = {})
{
    return draai(ClsThreadBestandherstel(*Database, nullptr, false), stopBij);
}
Uitslag repareren()
{
    return draai(ClsThreadBestandreparatie(*Database, nullptr));
}
// The same thread with true as last argument only gives advice and does not pack. It isn't without
// effect, though: it removes orphaned records, as DodeKoppelingenEnWezen shows.
bool packNodig()
{
    ClsThreadBestandherstel controle(*Database, nullptr, true);
    controle.wacht();
    return controle.packNodig;
}

// Adds the record to the data file and leaves the index alone, which is how several tests create a
// record without an entry. Numbers start at 0, so the new record has the count minus 1; the first
// in an empty file gets 0.
template <class T> std::uint32_t voegAchteraan(ClsBestandMetDatarecords<T>& bestand, const T& record)
{
    bestand.voegNieuwRecordToeAanHetEindeVanHetDatabestand(record, true);
    return bestand.aantalRecords() - 1;
}

// Builds the bytes of one text record as they stand in the file: the head, then the text in UTF-16
// with its closing zero. The length counts bytes, zero included: "Berg" gives 4 * 2 + 2 = 10.
QByteArray tekstrecord(std::uint32_t tag, std::uint32_t id, const QString& tekst)
{
    const ClsTekstrecordKop kop{tag, id, 0, std::uint32_t(tekst.size()) * 2 + 2};
    return QByteArray(reinterpret_cast<const char*>(&kop), sizeof kop) +
           QByteArray(reinterpret_cast<const char*>(tekst.utf16()), kop.lengte);
}
} // namespace

// ---- clean-up

TEST(Opschonen, AllesWatZichtbaarIsBlijft)
{
    Testboom boom;
    Volleboom::vul(28);
    // Persons 1 to 24 go and 25 to 28 stay, hence the 4 records after the pack.
    Volleboom::verwijderTot(24);
    const ClsPersoon laatste = boom->geefPersoon(28);
    // No person carries this text; a surname merely points to it for its place in the sorting. It
    // counts as used all the same, which makes 5 surnames: 4 of persons and this one.
    boom->achternamen.zetSorteerId(laatste.achternaamGet(), boom->achternamen.voegTekstToe(u"Alleen sortering"_s, true),
                                   true);
    boom->plaatsen.zetHoofdlettergevoeligheid(true); // in the first record, which goes
    Aantekeningenboom notities{{u"Titel"_s, boom->aantekeningen.voegTekstToe(u"Blijft"_s, true)}};
    // schrijfBoom() writes what hangs here, so the pointer is set first and notities has to live
    // on until then.
    boom->aantekeningNodes.boomweergave = &notities;
    boom->aantekeningNodes.schrijfBoom();
    boom.heropen();
    const QString voor = beeld();
    EXPECT_TRUE(packNodig());
    // Advice on a tree without orphans is no change, and may not lead to a question about saving.
    EXPECT_FALSE(boom->isGewijzigd());

    const Uitslag eerste = opschonen();
    EXPECT_TRUE(eerste.gelukt);
    EXPECT_EQ(eerste.log.filter(u": pack bestand"_s).size(), 10);
    EXPECT_TRUE(eerste.zegt(u"Tekst (1) verwijderd (wordt niet meer gebruikt)."_s));
    EXPECT_EQ(beeld(), voor);
    // The comparison above was with the tree in memory; this one is with what is read back from
    // the disk.
    boom.heropen();
    EXPECT_EQ(beeld(), voor);
    EXPECT_EQ(boom->personen.aantalRecords(), 4u);
    EXPECT_EQ(boom->achternamen.aantal(), 5u);
    EXPECT_EQ(boom->aantekeningen.leesTekst(1), u"Blijft"_s);
    EXPECT_TRUE(boom->plaatsen.isHoofdlettergevoelig());
    EXPECT_FALSE(packNodig());
    // A second run finds nothing to pack, and neither it nor a repair may alter a healthy tree.
    EXPECT_TRUE(opschonen().gelukt);
    EXPECT_EQ(beeld(), voor);

    EXPECT_TRUE(repareren().gelukt);
    EXPECT_EQ(beeld(), voor);
}

// Whoever deletes somebody before he gives the tree away wants nothing of him in the file, nor in the log beside it.
TEST(Opschonen, WatVerwijderdIsStaatNergensMeer)
{
    Testboom boom;
    Volleboom::vul(20);
    // A date that is put on person 1 alone, so its four bytes can be searched for in the file once
    // he is deleted.
    const std::uint32_t geboren = ClsDatum(13, 7, 2013).waarde();
    ClsPersoon kind = boom->geefPersoon(1);
    kind.geboortedatumSet(geboren);
    EXPECT_TRUE(boom->schrijfPersoon(boom->geefPersoon(1), kind, false));
    Volleboom::verwijderTot(1);
    const QString log = opschonen().log.join(u'\n');
    EXPECT_TRUE(boom->bewaar());
    const QByteArray bytes = Bestandssysteem::inhoudVanBestand(boom.pad);
    EXPECT_FALSE(bytes.contains(QByteArray(reinterpret_cast<const char*>(&geboren), sizeof geboren)));
    for (const Tekstveld& veld : tekstvelden()) {
        const QString tekst = u"t%1-%2-1"_s.arg(int(veld.plek.drager)).arg(veld.code);
        // The closing zero is part of the search. Without it the text of person 1, ending in -1,
        // would also be found in those of persons 10 to 19, who are still there. The quote after
        // the text does the same for the log.
        const QByteArray opgeslagen(reinterpret_cast<const char*>(tekst.utf16()), (tekst.size() + 1) * 2);
        EXPECT_FALSE(bytes.contains(opgeslagen) || log.contains(tekst + u'"')) << tekst.toStdString();
    }
}

// Packing is advised from 11 deleted records on, if they are at least a tenth of the file. So 10
// of 100 are too few, 11 of 110 are just enough, and 11 of 111 fall below a tenth. A file without
// records needs no pack, whatever its counter says.
TEST(Opschonen, Pakregel)
{
    for (const auto& [verwijderd, totaal, nodig] :
         {std::tuple{10, 100, false}, {11, 110, true}, {11, 111, false}, {11, 0, false}}) {
        Testboom boom(u"Boom%1"_s.arg(totaal));
        for (int i = 0; i < totaal; ++i)
            voegAchteraan(boom->geboorten, ClsGeboorteRecord(1));
        // Sets the counter only; the records themselves stay, because the advice goes by the
        // number.
        boom->geboorten.zetAantalVerwijderd(std::uint32_t(verwijderd));
        EXPECT_EQ(packNodig(), nodig) << verwijderd << " of " << totaal;
    }
}

// The media file is left with deleted records only, and its list of texts with unused texts only.
TEST(Opschonen, AdviesNaHetLaatsteMateriaalDuurtTotHetOpschonen)
{
    Testboom boom;
    boom.persoon(u"Els"_s);
    const auto jan = boom.persoon(u"Jan"_s);
    for (int n = 0; n < 11; ++n) {
        ClsMateriaalRecord item;
        // One text serves as path and lends its id to the record. Eleven pictures are needed, as
        // ten deleted records give no advice yet.
        item.id = item.pad = boom->materiaalteksten.voegTekstToe(u"foto%1.jpg"_s.arg(n), true);
        ClsMateriaalJoinRecord koppeling;
        boom->voegMateriaalToe(jan, itemPersoon, item, koppeling, false);
    }
    EXPECT_FALSE(packNodig());
    boom->verwijderPersoon(boom->geefPersoon(jan));
    // Opened twice, since the advice must come back at each start until somebody cleans up, and
    // not just after the deletion.
    for (int start = 0; start < 2; ++start) {
        boom.heropen();
        EXPECT_TRUE(packNodig());
    }

    const Uitslag uitslag = opschonen();
    EXPECT_TRUE(uitslag.gelukt);
    EXPECT_TRUE(uitslag.zegt(u"Bestandsherstel materiaal: pack bestand."_s));
    boom.heropen();
    EXPECT_EQ(boom->materiaal.aantalRecords(), 0u);
    EXPECT_EQ(boom->materiaalteksten.aantal(), 0u);
    EXPECT_FALSE(packNodig());
}

// Four ways in which index and file can disagree. After the clean-up the entries must lead to the
// right records, although packing has given these other numbers.
TEST(Opschonen, IndexVolgtHetBestand)
{
    // With 0 the smallest amount of waste is already enough for a pack.
    NsProgrammaSettings::Main.PackMinimum = 0;
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s), els = boom.persoon(u"Els"_s);
    const auto geboorte = [](std::uint32_t id, std::uint32_t gewicht) {
        ClsGeboorteRecord record(id);
        record.gewicht = gewicht;
        return record;
    };
    // A deleted record in front, so that the pack moves up what stands behind it and old record
    // numbers no longer fit.
    boom->geboorten.verwijderRecordUitDatabestand(voegAchteraan(boom->geboorten, geboorte(9, 0)), true);
    // It stands before the real birth of Jan but has no entry. The entry decides, so 3500 has to
    // win from 1111.
    voegAchteraan(boom->geboorten, geboorte(jan, 1111)); // of an earlier person with this id
    boom->voegGeboorteToe(geboorte(jan, 3500));
    voegAchteraan(boom->geboorten, geboorte(els, 3000)); // its entry was lost
    boom->voegOverlijdenToe(ClsOverlijdenRecord(jan));
    // The record goes by its number and the index isn't told, so the entry now leads to a deleted
    // record and has to disappear.
    boom->overlijdens.verwijderRecordUitDatabestand(0, true); // and here the entry stayed
    EXPECT_TRUE(opschonen().gelukt);
    for (const auto& [id, gewicht] : {std::pair{jan, 3500u}, {els, 3000u}}) {
        ClsGeboorteRecord gelezen;
        boom->leesGeboorte(boom->geefPersoon(id), gelezen);
        EXPECT_EQ(gelezen.gewicht, gewicht);
    }
    EXPECT_EQ(boom->geboorteIndex.aantal(), 2u);
    EXPECT_EQ(boom->overlijdenIndex.aantal(), 0u);
}

TEST(Opschonen, DodeKoppelingenEnWezen)
{
    Testboom boom;
    Volleboom::vul(2);
    const QString voor = beeld();
    ClsFeitRecord vanNiemand, half;
    // There are two persons, so this fact hangs on somebody who doesn't exist.
    boom->voegFeitToe(77, itemPersoon, vanNiemand, false);
    boom->voegFeitToe(1, itemPersoon, half, false);
    // Links are kept in two directions. Here the way from the fact to the person is taken out and
    // the way back stays, which makes half a link.
    boom->feitkoppelingen.verwijderJoinrecord({{half.id, itemFeit, 1, itemPersoon}}, true);
    boom->feitkoppelingen.voegToe({{5, 2, 1, itemFeit}}); // a kind that isn't ours
    // Material 999 and, below, group 9 don't exist: these links have a good owner and point to
    // nothing.
    boom->materiaalkoppelingen.voegToe({{1, itemPersoon, 999, itemMateriaal}});
    boom->groepkoppelingen.voegMeerdereToe({{{1, itemPersoon, 9, itemGroep}}, {{2, itemPersoon, 9, itemGroep}}});
    ClsFeitRecord wees;
    boom->voegFeitToe(2, itemPersoon, wees, false);
    // The link goes and the record stays, so nobody can reach this fact any more.
    boom->feitkoppelingen.Del({{2, itemPersoon, wees.id, itemFeit}});

    packNodig(); // the check takes the orphan, and nothing that somebody can still see
    EXPECT_FALSE(boom->feitenlijst.bevat(wees.id));
    // Exactly one: the facts with a wrong or half link are left for the real clean-up.
    EXPECT_EQ(boom->feiten.leesAantalVerwijderd(), 1u);

    EXPECT_EQ(opschonen().log.filter(u": record verwijderd"_s).size(), 3);
    boom.heropen();
    EXPECT_EQ(beeld(), voor);
    // Each person gets 11 facts from vul(), so 22 means that the three added here are gone and
    // nothing else is.
    EXPECT_EQ(boom->feitenlijst.aantal(), 22u);
    EXPECT_TRUE(boom->feitkoppelingen.bestaatKoppeling(5, 2, 1, itemFeit));
    EXPECT_EQ(boom->groepkoppelingen.aantal(), 4u);
}

TEST(Opschonen, TekstenAchterEenBeschadigingBlijven)
{
    NsProgrammaSettings::Main.PackMinimum = 1;
    Testboom boom;
    boom.persoon(u"Jan"_s, u"Berg"_s);
    boom.persoon(u"Els"_s, u"Vos"_s);
    const QByteArray berg = tekstrecord(ClsTekstrecordKop::eersteZonderHoofdletters, 1, u"Berg"_s),
                     vos = tekstrecord(ClsTekstrecordKop::volgende, 2, u"Vos"_s);
    // Its head promises 500 * 2 + 2 = 1002 bytes of text, but the whole record is cut off at 21.
    // Whoever believed that length would skip Vos, who comes after it.
    const QByteArray teLang = tekstrecord(ClsTekstrecordKop::volgende, 3, QString(500, u'x')).left(21);
    // Loose bytes stand between and behind the records, so the reader must look for the next head
    // itself. Exactly the two whole records may remain.
    boom->achternamen.vervangInhoud(berg + "abc" + teLang + "d" + vos + "e");
    EXPECT_TRUE(opschonen().gelukt);
    EXPECT_EQ(boom->achternamen.inhoud(), berg + vos);
    EXPECT_EQ(boom.namen(), "Jan Berg, Els Vos");
}

TEST(Opschonen, StopLaatEenHeleBoomAchter)
{
    NsProgrammaSettings::Main.PackMinimum = 0;
    Testboom boom;
    Volleboom::vul(4);
    Volleboom::verwijderTot(2);
    const QString voor = beeld();
    // The stop comes on the line that announces the pack of the deaths. The births are done by
    // then and have 2 records; the deaths still have their 4.
    const Uitslag uitslag = opschonen(u"Bestandsherstel overlijden: pack bestand."_s);
    // Being stopped is no failure.
    EXPECT_TRUE(uitslag.gelukt);
    EXPECT_EQ(boom->geboorten.aantalRecords(), 2u);
    EXPECT_EQ(boom->overlijdens.aantalRecords(), 4u);
    boom.persoon(u"Later"_s); // a crash doesn't bring the state from before the run back
    boom.valUit();
    EXPECT_TRUE(boom.open());
    // Takes Later, who got id 5, out again, so that the rest can be compared with the tree from
    // before the run.
    EXPECT_TRUE(boom->verwijderPersoon(boom->geefPersoon(5)));
    EXPECT_EQ(beeld(), voor);
}

TEST(Opschonen, NietInEenBoomDieNietHelemaalGelezenIs)
{
    Testboom boom;
    Volleboom::vul(1);
    EXPECT_TRUE(boom->bewaar());
    boom.sluit();
    const QString naam = u"t0-105-1"_s; // in the list of first names
    QByteArray stamboom = Bestandssysteem::inhoudVanBestand(boom.pad);
    // The name has 8 characters, so 16 bytes are replaced by 16 others and whatever follows keeps
    // its place in the file.
    stamboom.replace(QByteArray(reinterpret_cast<const char*>(naam.utf16()), naam.size() * 2), QByteArray(16, 'x'));
    Bestandssysteem::vervangBestand(boom.pad, stamboom);
    meldingscript().verwacht(u"beschadigd of ontbreekt: Voornaam"_s);
    EXPECT_TRUE(boom.open());
    // Each message has to be announced before the call that shows it.
    meldingscript().verwacht(u"niet volledig gelezen"_s);
    EXPECT_FALSE(opschonen().gelukt);
    meldingscript().verwacht(u"niet volledig gelezen"_s);
    EXPECT_FALSE(repareren().gelukt);
    // With a part of the tree unread, good records could look like orphans. Both runs must
    // therefore refuse before they delete anything.
    EXPECT_EQ(boom->feiten.leesAantalVerwijderd() + boom->geboorten.leesAantalVerwijderd(), 0u);
}

// Meant for the sanitizers too.
TEST(Opschonen, GebruikerWerktTijdensDeControle)
{
    NsProgrammaSettings::Main.PackMinimum = 100000;
    Testboom boom;
    Volleboom::vul(10);
    std::uint32_t toegevoegd = 0;
    for (int ronde = 0; ronde < 10; ++ronde) {
        // An orphan made by hand: it is in the file and in the list, but has no link. This gives
        // the check something to delete while the user is adding records.
        ClsFeitRecord wees(boom->feitenlijst.volgendeId());
        wees.recordnummer = voegAchteraan(boom->feiten, wees);
        boom->feitenlijst.plaats(wees);
        ClsThreadBestandherstel controle(*boom, nullptr, true);
        // How often this loop runs depends on the speed of the thread, hence the counter instead
        // of a fixed total. processEvents() also handles what the thread sends to this one.
        for (controle.start(); !controle.isKlaar(); QCoreApplication::processEvents()) {
            ClsFeitRecord feit;
            feit.soort = fsBeroep;
            // The fact is stored first and gets its occupation afterwards, and the text of the
            // photo exists before its record does. The check can come by at such a moment and has
            // to leave the unfinished work alone.
            boom->voegFeitToe(1, itemPersoon, feit, true);
            feit.beroep = boom->beroepen.voegTekstToe(u"Beroep %1"_s.arg(++toegevoegd), true);
            EXPECT_TRUE(boom->schrijfFeit(feit));
            ClsMateriaalRecord foto(boom->materiaalteksten.voegTekstToe(u"%1.jpg"_s.arg(toegevoegd), true));
            foto.pad = foto.id;
            ClsMateriaalJoinRecord koppeling;
            EXPECT_TRUE(boom->voegMateriaalToe(2, itemPersoon, foto, koppeling, true));
        }
    }
    boom.heropen();
    // 10 persons with 11 facts make 110. The ten orphans are gone and no addition of the user is
    // lost.
    EXPECT_EQ(boom->feitenlijst.aantal(), 110 + toegevoegd);
    EXPECT_EQ(boom->materiaallijst.aantal(), 10 + toegevoegd);
}

// ---- repair

TEST(Repareren, DubbelePersonen)
{
    Testboom boom;
    // Id, first name and year of the last change. Of equal ids the latest change stays, so Nieuw
    // wins from Oud; with equal dates the first record stays, so Eerste wins from Tweede. That
    // removes three doubles, one of them with id 0. The other record with id 0 goes as an orphan,
    // and two of the six are left.
    for (const auto& [id, naam, jaar] : {std::tuple{0u, u"NulA"_s, 2000},
                                         {0u, u"NulB"_s, 2001},
                                         {5u, u"Oud"_s, 2000},
                                         {5u, u"Nieuw"_s, 2001},
                                         {7u, u"Eerste"_s, 2000},
                                         {7u, u"Tweede"_s, 2000}}) {
        ClsPersoonRecord record;
        record.idSet(id);
        record.voornaamSet(boom->voornamen.voegTekstToe(naam, true));
        record.wijzigingsdatumSet(ClsDatum(1, 1, jaar).waarde());
        voegAchteraan(boom->personen, record);
    }
    boom->voegGeboorteToe(ClsGeboorteRecord(5));
    boom.heropen();
    EXPECT_TRUE(repareren().zegt(u"persoon: 3 dubbelen verwijderd en 1 verweesde records verwijderd"_s));
    EXPECT_EQ(boom.namen(), "Eerste, Nieuw");
    const QString na = beeld();
    boom.heropen();
    EXPECT_EQ(beeld(), na);
    EXPECT_EQ(boom->geboorteIndex.aantal(), 1u);
    // Nothing is left to do for a second run, which must say so.
    EXPECT_TRUE(repareren().zegt(u"persoon: 0 dubbelen verwijderd en 0 verweesde"_s));
}

namespace
{
// Person 4 of four loses his record and nothing else; and something is wrong for each of the other checks.
void beschadig()
{
    ClsDatabase& boom = *Database;
    // Deleted straight from the file, past the code that would clear up his relations, births and
    // links as well.
    boom.personen.verwijderRecordUitDatabestand(boom.geefPersoon(4).geefRecordnummer(), true);
    ClsRelatieIndexRecord ingang = boom.relatieIndex[0];
    // First an exact copy of an existing entry; further down an entry with the same relation id
    // that leads to another, nearly empty record. Together they are the two doubles in the log.
    boom.relatieIndex.voegIndexRecordToe(ingang);
    ClsRelatieRecord leeg(ingang.relatieId);
    leeg.persoon1 = 1;
    leeg.persoon2 = 2;
    ingang.recordnummer = voegAchteraan(boom.relaties, leeg);
    boom.relatieIndex.voegIndexRecordToe(ingang);
    ClsMateriaalJoinRecord foto = boom.materiaalkoppelingen.leesGelijke(
        {{1, itemPersoon}}, ClsBestandMetJoinrecords<ClsMateriaalJoinRecord>::eigenaarVergelijker)[0];
    // The first picture of a person has place 0, so the repair must number this one back from 7 to
    // 0.
    foto.Volgorde = 7;
    boom.materiaalkoppelingen.wijzigJoinrecord(foto);
    for (int keer = 0; keer < 2; ++keer)
        boom.groepkoppelingen.voegIndexRecordToe({{1, itemPersoon, 1, itemGroep}});
    // The filled texts begin with a small t. This one has a capital, and with it in the list the
    // codes must come out of the repair as case sensitive, while the surnames stay as they were.
    boom.codes.vervangInhoud(boom.codes.inhoud() + tekstrecord(ClsTekstrecordKop::volgende, 50, u"T0-106-1"_s));
}
} // namespace

TEST(Repareren, ElkeSchadeEenKeer)
{
    Testboom boom;
    Volleboom::vul(4);
    // Keeps what comes before the first mention of t0-106-3, the part about persons 1 and 2, whom
    // the loss of person 4 may not touch.
    const QString eersteTwee = beeld().section(u"t0-106-3"_s, 0, 0);
    ClsRelatieRecord metOnbekende(77); // 0 is nobody
    metOnbekende.persoon2 = 1;
    beschadig();
    boom->voegRelatieToe(metOnbekende, false);
    boom.heropen();
    const Uitslag eerste = repareren();
    for (const QString& regel :
         {u"geboorte: 1 verweesde"_s, u"relatie: 2 dubbele identieke records gevonden en 2 verwijderd"_s,
          u"relatie: 2 verweesde"_s, u"overlijden: 1 verweesde"_s, u"Volgorde oud: 7 ; Volgorde nieuw: 0"_s,
          u"koppeling: 2 koppelingen verweesd"_s, u"Groepkoppeling: 2 dubbele"_s})
        EXPECT_TRUE(eerste.zegt(regel)) << regel.toStdString();
    boom.heropen();
    EXPECT_EQ(beeld().section(u"t0-106-3"_s, 0, 0), eersteTwee);
    EXPECT_TRUE(boom->codes.isHoofdlettergevoelig());
    EXPECT_FALSE(boom->achternamen.isHoofdlettergevoelig());
    // Four persons had 12 of these together. The 3 of person 4 are deleted and the 9 of the others
    // are still in the indexes.
    EXPECT_EQ(boom->matchIndex.aantal() + boom->valueAddIndex.aantal(), 9u);
    EXPECT_EQ(boom->matches.leesAantalVerwijderd() + boom->valueAdds.leesAantalVerwijderd(), 3u);
    // The second run may report nothing but zeros, so no digit from 1 to 9 may appear in its log.
    for (const QString& regel : repareren().log)
        EXPECT_FALSE(regel.contains(QRegularExpression(u"[1-9]"_s))) << regel.toStdString();

    // Somebody who is added after the repair must get his own birth back, and nothing that person
    // 4 left behind.
    const std::uint32_t nieuw = boom.persoon(u"Nieuw"_s);
    ClsGeboorteRecord geboorte(nieuw), gelezen;
    geboorte.gewicht = 3500;
    EXPECT_TRUE(boom->voegGeboorteToe(geboorte));
    boom->leesGeboorte(boom->geefPersoon(nieuw), gelezen);
    EXPECT_EQ(gelezen, geboorte);
}

TEST(Repareren, HerenigtGezinnen)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s), els = boom.persoon(u"Els"_s, {}, gsVrouw), an = boom.persoon(u"An"_s),
               bo = boom.persoon(u"Bo"_s), ria = boom.persoon(u"Ria"_s, {}, gsVrouw);
    ClsRelatieRecord huwelijk(7);
    huwelijk.persoon1 = jan;
    huwelijk.persoon2 = els;
    boom->voegRelatieToe(huwelijk, false);
    // An hangs on Jan by relation 70 and on Els by 71, while those two are a couple in relation 7,
    // so both links must become 7. Jan and Ria share number 72 for Bo without a relation record,
    // and that stays as it is.
    for (const ClsKoppelingRecord& link :
         {ClsKoppelingRecord(jan, els, ktPartner, 7), ClsKoppelingRecord(jan, an, ktKind, 70),
          ClsKoppelingRecord(els, an, ktKind, 71), ClsKoppelingRecord(jan, bo, ktKind, 72),
          ClsKoppelingRecord(ria, bo, ktKind, 72)}) // who were never a couple
        boom->voegKoppelingToe(link);
    EXPECT_TRUE(repareren().zegt(u"kind [%1] geplaatst bij de relatie van zijn ouders"_s.arg(an)));
    boom.heropen();
    for (const std::uint32_t ouder : {jan, els})
        EXPECT_EQ(boom->zoekKoppeling(ouder, an, ktKind).relatieId, 7u);
    EXPECT_EQ(boom->zoekKoppeling(jan, bo, ktKind).relatieId, 72u);
    EXPECT_FALSE(repareren().zegt(u"geplaatst"_s));
}

TEST(Repareren, VerplaatstMateriaal)
{
    Testboom boom;
    const QString map = NsEigenschappen::waarden.Files = testmap() + u"media/"_s;
    // Paths with $KWISTEL1 start from this first folder: the name counts from 1, the array from 0.
    NsEigenschappen::waarden.Kwistel[0] = testmap();
    for (const QString& sub : {u"a"_s, u"oud/dieper"_s, u"oma"_s})
        Bestandssysteem::maakMappen(map + sub);
    for (const QString& pad : {u"a/blijft.jpg"_s, u"a/slash.jpg"_s, u"a/twee.jpg"_s, u"oud/dieper/twee.jpg"_s,
                               u"a/Film.GIF"_s, u"a/heel.jpg"_s, u"a/buiten.jpg"_s, u"../buiten.jpg"_s, u"oma/1.png"_s,
                               u"oud/2.png"_s, u"oud/dieper/verhuisd.jpg"_s})
        Bestandssysteem::vervangBestand(map + pad, QByteArray("x"));
    // The stored path, then the path expected after the repair. A file that is found where its
    // path says, whatever the capitals, keeps its spelling; leading backslashes go, and a full
    // path inside the media folder becomes a relative one. A lost file gets a new place if its
    // name occurs once, as with Film.GIF and verhuisd.jpg. twee.jpg exists twice and stays
    // unsolved, and dieper is a folder and no file.
    const std::pair<QString, QString> gevallen[] = {{u"A\\blijft.jpg"_s, u"A\\blijft.jpg"_s},
                                                    {u"\\\\a\\slash.jpg"_s, u"a\\slash.jpg"_s},
                                                    {u"oud\\twee.jpg"_s, u"oud\\twee.jpg"_s}, // it may be either
                                                    {u"weg\\film.gif"_s, u"a\\Film.GIF"_s},
                                                    {map + u"a/heel.jpg"_s, u"a\\heel.jpg"_s},
                                                    {testmap() + u"buiten.jpg"_s, testmap() + u"buiten.jpg"_s},
                                                    {u"$KWISTEL1\\buiten.jpg"_s, u"$KWISTEL1\\buiten.jpg"_s},
                                                    {u"dieper"_s, u"dieper"_s},
                                                    {u"oud\\verhuisd.jpg"_s, u"oud\\dieper\\verhuisd.jpg"_s},
                                                    // His folder is away for a moment.
                                                    {u"opa\\1.png"_s, u"opa\\1.png"_s},
                                                    {u"oma\\1.png"_s, u"oma\\1.png"_s},
                                                    {u"opa\\2.png"_s, u"opa\\2.png"_s},
                                                    {u"oma\\2.png"_s, u"oma\\2.png"_s}};
    const auto jan = boom.persoon(u"Jan"_s);
    // For the last four, 1.png already belongs to the record of oma, and 2.png could be that of
    // opa or of oma. None of them may be moved to a guess.
    for (const auto& [pad, verwacht] : gevallen) {
        ClsMateriaalRecord item(boom->materiaalteksten.voegTekstToe(pad, true));
        item.pad = item.id;
        ClsMateriaalJoinRecord koppeling;
        koppeling.Volgorde = item.id - 1;
        boom->voegMateriaalToe(jan, itemPersoon, item, koppeling, false);
    }
    EXPECT_TRUE(repareren().zegt(u"oud\\verhuisd.jpg heeft een nieuwe plaats"_s));
    EXPECT_TRUE(opschonen().gelukt);
    boom.heropen();
    // Text ids were handed out from 1 in the order of the table, so id - 1 finds the expected
    // path. This holds as long as no two paths in the table are the same.
    for (std::uint32_t id = 1; id <= std::size(gevallen); ++id) {
        const ClsMateriaalRecord item = boom->materiaallijst.geefKopie(id);
        EXPECT_EQ(boom->materiaalteksten.leesTekst(item.pad), gevallen[id - 1].second);
        EXPECT_EQ(item.type, id == 4 ? mtFoto : mtOnbepaald);
    }
    repareren();
    // A repair that finds nothing more to change may not write to the media file either.
    EXPECT_FALSE(boom->materiaal.gewijzigd);
}

// ---- a disk that fails, at each of the writes of a run and of the save behind it

class Storing : public ::testing::TestWithParam<std::tuple<bool, bool>>
{
};
// Gives four runs: clean-up and repair, each with a power cut and with a disk that fills up.
INSTANTIATE_TEST_SUITE_P(, Storing, ::testing::Combine(::testing::Bool(), ::testing::Bool()));

TEST_P(Storing, DeOudeOfDeNieuweBoom)
{
    const bool isOpschonen = std::get<0>(GetParam()), isStroomuitval = std::get<1>(GetParam());
    NsProgrammaSettings::Main.PackMinimum = 0;
    Testboom boom;
    Volleboom::vul(4);
    isOpschonen ? Volleboom::verwijderTot(2) : beschadig();
    boom.heropen();
    const QString origineel = testmap() + u"origineel"_s, oud = beeld();
    // This copy is the starting point of each round, so damage done in one round doesn't reach the
    // next.
    EXPECT_TRUE(Bestandssysteem::kopieer(boom.pad, origineel, true));
    const auto werk = [&] { return (isOpschonen ? opschonen() : repareren()).gelukt; };
    // beeld() shows just what is visible, and that can be equal before and after a clean-up. The
    // waste tells whether the work has really been done.
    const auto afval = [&] { return boom->geboorten.leesAantalVerwijderd() + boom->codes.bestandsgrootte(); };
    // One run without trouble gives the result by which the rounds below are measured.
    EXPECT_TRUE(werk());
    const QString nieuw = beeld();
    const std::uint32_t nieuwAfval = afval();
    boom.sluit();

    // Normally the failure moves 17 steps further each round, which keeps the test short. With the
    // variable set it tries them one by one.
    const int stap = qEnvironmentVariableIsSet("KWISTEL_RONDEN") ? 1 : 17;
    // Goes on until a round ends without the failure having struck; from there on, a later failure
    // would change nothing.
    for (int na = 0, klaar = false; !klaar; na += stap) {
        ASSERT_TRUE(Bestandssysteem::kopieer(origineel, boom.pad, false));
        ASSERT_TRUE(boom.open()) << na;
        bool gelukt = false;
        // Declared in the if itself, so the guard covers both branches and is gone before the tree
        // is opened again.
        if (const QScopedValueRollback stil(stilleModus, true); isStroomuitval) {
            Stroomuitval stroom(na);
            stroom.verliesWatNietVastligt();
            // The tree is saved only if the work succeeded, so gelukt stands for both.
            gelukt = werk() && boom->bewaar();
            boom.sluit();
            klaar = !stroom.isUitgevallen();
            QCoreApplication::processEvents(); // the messages that the worker has sent
        } else {
            const VollopendeSchijf schijf(na);
            gelukt = werk() && boom->bewaar();
            klaar = schijf.over >= 0;
            // A full disk doesn't end the program. The tree in memory must therefore be whole too,
            // before valUit() drops it as a crash would.
            const QString nu = beeld(); // the user can work on
            ASSERT_TRUE(nu == oud || nu == nieuw) << na;
            boom.valUit();
        }
        ASSERT_TRUE(boom.open()) << na;
        const QString nu = beeld();
        // A run that reported success must have left the new tree on the disk, with the waste
        // cleared. After a failure the old tree is as good as the new one, but a mixture is not.
        ASSERT_TRUE(gelukt ? nu == nieuw && afval() == nieuwAfval : nu == oud || nu == nieuw) << na;
        // The round in which nothing went wrong must also have succeeded; otherwise the loop could
        // end on a failure that nobody notices.
        ASSERT_TRUE(gelukt || !klaar);
        boom.sluit();
    }
}
