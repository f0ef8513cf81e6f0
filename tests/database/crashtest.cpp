#include "database/clsWerkmap.h"
#include "database/nsEigenschappen.h"
#include "hulp/crashproef.h"
#include "hulp/testboom.h"
#include "hulp/volleschijf.h"
#include "platform/bestandssysteem.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "storage/nsDeelbestanden.h"
#include <QDir>

using namespace Qt::StringLiterals;

// A crash costs nothing: what had been reported as stored is there again, and nothing is half.

namespace
{
void verwachtHeel()
{
    const ClsDatabase& boom = *Database;
    EXPECT_FALSE(boom.onvolledig);
    for (std::uint32_t i = 0; i < boom.koppelingen.aantal(); ++i) {
        ClsKoppelingRecord koppeling = boom.koppelingen[i];
        EXPECT_TRUE(boom.geefPersoonPointer(koppeling.id1) && boom.geefPersoonPointer(koppeling.id2));
        draaiKoppelingOm(koppeling);
        EXPECT_GE(boom.koppelingen.bepaalPositieInIndexbestand(koppeling, ClsDatabase::vergelijkKoppelingrecords), 0);
    }
    for (const ClsPersoon* persoon : boom.personenlijst.allePersonen())
        EXPECT_FALSE(boom.voornamen.leesTekst(persoon->voornaamGet()).isEmpty()) << persoon->idGet();
}
} // namespace

TEST(Crash, TweedeSessieEnEenGedodeEerste)
{
    Testboom boom;
    boom.sluit();
    Werkproces eerste([&](int pijp) {
        boom.open();
        const std::uint32_t id = boom.persoon(u"Jan"_s);
        EXPECT_EQ(::write(pijp, &id, sizeof id), ssize_t(sizeof id));
        ::pause();
    });
    std::uint32_t jan = 0;
    ASSERT_TRUE(eerste.lees(jan));
    EXPECT_EQ(jan, 1u);
    meldingscript().verwacht(u"kan niet exclusief geopend worden"_s);
    EXPECT_FALSE(boom.open());
    EXPECT_TRUE(NsBestand::alleDeelbestandenAanwezig(boom.werkmap(), u"Familie"_s));

    eerste.dood();
    EXPECT_TRUE(boom.open());
    EXPECT_EQ(boom.namen(), "Jan");
    EXPECT_TRUE(boom->isGewijzigd());
    EXPECT_TRUE(boom->bewaar());
    boom.sluit();
    EXPECT_FALSE(Bestandssysteem::mapBestaat(boom.werkmap()));
}

TEST(Crash, GedoodOpWillekeurigeMomenten) // bench/crashproef does it hundreds of times
{
    Testboom boom;
    boom.sluit();
    Crashproef proef(boom.pad, 7);
    for (int ronde = 0; ronde < 12; ++ronde)
        ASSERT_EQ(proef.ronde(40'000), QString()) << ronde;
}

// The power fails somewhere in the changes on disk that a save and the closing behind it make.
TEST(Crash, StroomuitvalTijdensHetBewaren)
{
    Testboom boom;
    boom.persoon(u"Jan"_s);
    EXPECT_TRUE(boom->bewaar());
    boom.sluit();
    const int stap = qEnvironmentVariableIsSet("KWISTEL_RONDEN") ? 1 : 7;
    bool klaar = false;
    for (int na = 0; !klaar; na += stap) {
        ASSERT_TRUE(boom.open()) << na;
        const QString naam = u"P%1"_s.arg(na);
        const std::uint32_t id = boom.persoon(naam);
        {
            const Stroomuitval stroom(na);
            stilleModus = true;
            klaar = Database->bewaar();
            boom.sluit();
            stilleModus = false;
            klaar = klaar && !stroom.isUitgevallen();
        }
        ASSERT_TRUE(boom.open()) << na;
        ASSERT_TRUE(boom->geefPersoonPointer(id)) << na;
        verwachtHeel();
        stilleModus = true;
        boom.sluit(); // the next round starts from the last save
        stilleModus = false;
        ASSERT_LT(na, 2000);
    }
}

// The disk has taken only what was flushed: the unpacked tree is whole, and so is what was stored in it.
TEST(Crash, StroomuitvalNaEenWijziging)
{
    Testboom boom;
    boom.persoon(u"Jan"_s, u"Berg"_s);
    boom.heropen();
    boom.sluit();
    qint64 na = 1'000'000;
    for (int keer = 0; keer < 2; ++keer) { // the first time only counts
        EXPECT_TRUE(QDir(boom.werkmap()).removeRecursively() || keer == 0);
        Stroomuitval stroom(na);
        stroom.verliesWatNietVastligt();
        ASSERT_TRUE(boom.open());
        boom.persoon(u"Els"_s, u"Vos"_s);
        na = stroom.geteld();
        boom.valUit();
        EXPECT_TRUE(keer == 0 || !Bestandssysteem::maakMap(testmap() + u"later"_s)); // the power is off
    }
    EXPECT_TRUE(boom.open()); // without a message
    EXPECT_EQ(boom.namen(), "Jan Berg, Els Vos");
    verwachtHeel();
}

// A save that fails leaves the changes unsaved, also for the next start.
TEST(Crash, VolleSchijfBijHetBewarenEnDanGedood)
{
    Testboom boom;
    boom.persoon(u"Jan"_s);
    for (int na = 0, vol = true; vol; na += 29) {
        const std::string verwacht = boom.namen() + ", P" + std::to_string(na + 100);
        boom.persoon(u"P%1"_s.arg(na + 100));
        {
            const VollopendeSchijf schijf(na);
            stilleModus = true;
            const bool gelukt = boom->bewaar();
            stilleModus = false;
            vol = schijf.over < 0;
            ASSERT_EQ(gelukt, !vol) << na;
        }
        boom.valUit();
        ASSERT_TRUE(boom.open()) << na;
        ASSERT_EQ(boom.namen(), verwacht) << na;
    }
}

// Nobody can be asked: the changes wait for the next start.
TEST(Crash, EindeZonderVraagHoudtDeWijzigingen)
{
    Testboom boom;
    boom.persoon(u"Jan"_s);
    boom->laatWerkmapStaan();
    boom.sluit();
    ASSERT_TRUE(boom.open());
    EXPECT_EQ(boom.namen(), "Jan");
}

// The first change to a file since the save is not lost when the second is cut off.
TEST(Crash, GedoodTijdensDeTweedeWijzigingVanEenBestand)
{
    Testboom boom;
    const std::uint32_t jan = boom.persoon(u"Jan"_s);
    const auto wijzig = [&](unsigned geslacht) {
        const ClsPersoon oud = boom->geefPersoon(jan);
        ClsPersoon nieuw = oud;
        nieuw.geslachtSet(geslacht);
        return boom->schrijfPersoon(oud, nieuw, true);
    };
    for (int na = 0, uitgevallen = true; uitgevallen; ++na) {
        ASSERT_TRUE(wijzig(1));
        ASSERT_TRUE(boom->bewaar());
        ASSERT_TRUE(wijzig(0));
        {
            const Stroomuitval stroom(na);
            stilleModus = true;
            try {
                wijzig(2);
            } catch (const Exception&) {
            }
            uitgevallen = stroom.isUitgevallen();
            boom.valUit();
            stilleModus = false;
        }
        ASSERT_TRUE(boom.open()) << na;
        ASSERT_NE(boom->geefPersoon(jan).geslachtGet(), 1u) << na;
    }
}

// Half changes that a crash left: an entry without its record, half a link, what hung from a deleted person.
TEST(Crash, HalveWijzigingenOpgeruimd)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s), els = boom.persoon(u"Els"_s), piet = boom.persoon(u"Piet"_s);
    boom->voegKoppelingToe({jan, els, ktOuder, 1});
    boom->voegKoppelingToe({piet, els, ktOuder, 1});
    ClsDatabase& db = *boom;
    db.geboorteIndex.voegIndexRecordToe({jan, 0});
    db.geboorten.voegNieuwRecordToeAanHetEindeVanHetDatabestand(ClsGeboorteRecord(jan), true);
    db.geboorteIndex.voegIndexRecordToe({els, 1}); // its record never came
    db.koppelingen.voegIndexRecordToe({els, jan, ktPartner, 4}, ClsDatabase::vergelijkKoppelingrecords);
    db.groepkoppelingen.voegToe({{jan, itemPersoon, 9, itemGroep}}); // a group that doesn't exist
    db.personen.verwijderRecordUitDatabestand(db.geefPersoonPointer(piet)->geefRecordnummer(), false);
    boom.valUit();

    EXPECT_TRUE(boom.open());
    verwachtHeel();
    EXPECT_EQ(boom->koppelingen.aantal(), 2u); // Jan and Els, from both sides
    EXPECT_EQ(boom->geboorteIndex.aantal(), 1u);
    EXPECT_EQ(boom->groepkoppelingen.aantal(), 0u);
    EXPECT_EQ(boom.persoon(u"Nieuw"_s), piet); // the id is given out again, and nobody is linked to it
    EXPECT_LT(boom->koppelingen.zoekPositie(ClsKoppelingRecord(piet)), 0);
}

// Room for a record without the record, as a power cut leaves it: in nobody's way, now and at the next start.
TEST(Crash, LeegRecordAanHetEinde)
{
    Testboom boom;
    boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1900);
    boom.valUit();
    for (const Bestandsoort& soort : bestandsoorten) {
        if (soort.familie != Bestandsfamilie::data)
            continue;
        const QString pad = NsBestand::deelbestand(boom.werkmap() + u"/Familie"_s, soort.soort);
        Bestandssysteem::zetAttributen(pad, Bestandssysteem::archief);
        QFile bestand(pad);
        ASSERT_TRUE(bestand.open(QIODevice::ReadWrite));
        if (bestand.size() > 0) {
            EXPECT_TRUE(bestand.resize(bestand.size() + soort.lengte));
        }
    }
    ASSERT_TRUE(boom.open());
    EXPECT_EQ(boom.namen(), "Jan Berg");
    boom.persoon(u"Els"_s, u"Vos"_s, 0, 1901);
    boom.heropen(); // an unexpected message fails the test
    EXPECT_FALSE(boom->onvolledig);
    EXPECT_EQ(boom.namen(), "Jan Berg, Els Vos");
}

class Terug : public ::testing::TestWithParam<int>
{
};
INSTANTIATE_TEST_SUITE_P(, Terug, ::testing::Values(0, 1)); // files in memory during the job, or on disk

// A long job that is cancelled, and one that ends with the process.
TEST_P(Terug, StandVanVoorEenLangeTaak)
{
    Testboom boom;
    boom.persoon(u"Jan"_s);
    EXPECT_TRUE(boom->bewaar());
    NsEigenschappen::waarden.Reference = 1;
    const auto taak = [&] {
        EXPECT_TRUE(boom->onthoudStand());
        boom->zetBestandsmodus(GetParam(), true);
        for (int i = 0; i < 50; ++i)
            boom.persoon(u"Import %1"_s.arg(i), u"Vreemd"_s);
        NsEigenschappen::standaardwaarden();
    };
    taak();
    EXPECT_TRUE(boom->herstelStand());
    EXPECT_EQ(boom.namen(), "Jan");
    EXPECT_EQ(boom->achternamen.aantal(), 0u);
    EXPECT_EQ(boom->modus, 1);
    EXPECT_EQ(NsEigenschappen::waarden.Reference, 1);
    EXPECT_FALSE(boom->isBestandGewijzigd());

    // Unsaved changes from before the job are still there, and still count as unsaved.
    boom.persoon(u"Els"_s);
    taak();
    boom->zetBestandsmodus(1, true);
    boom.valUit();
    EXPECT_TRUE(boom.open());
    EXPECT_EQ(boom.namen(), "Els, Jan");
    EXPECT_TRUE(boom->isGewijzigd());

    taak();
    boom->zetBestandsmodus(1, true);
    boom->vergeetStand();
    boom.valUit();
    EXPECT_TRUE(boom.open());
    EXPECT_EQ(boom->personenlijst.aantalPersonen(), 52);
}

// The disk refuses to take a job back, and then to open the tree. Nothing is lost, and nothing is half.
TEST(Crash, StandKanNietTerug)
{
    Testboom boom;
    boom.persoon(u"Jan"_s); // not saved
    EXPECT_TRUE(boom->onthoudStand());
    boom.persoon(u"Import"_s);
    {
        const Stroomuitval weigert(0);
        meldingscript().verwacht(u"kan nu niet worden teruggezet"_s);
        EXPECT_FALSE(boom->herstelStand());
    }
    meldingscript().verwacht(u"niet volledig gelezen"_s);
    meldingscript().verwacht(u"fout opgetreden tijdens het bewaren"_s);
    EXPECT_FALSE(boom->bewaar());
    boom.sluit();
    {
        const Stroomuitval weigert(1); // the lock is still taken
        meldingscript().verwacht(u"De stamboom kan niet worden geopend"_s);
        EXPECT_FALSE(boom.open());
    }
    EXPECT_TRUE(boom.open());
    EXPECT_EQ(boom.namen(), "Jan");
    EXPECT_TRUE(boom->isGewijzigd());
}

// The power goes at each write of a long job in turn; then the next start puts back what the job found.
static void valUitTijdens(const std::function<void(ClsWerkmap& map, const QString& bestand)>& taak,
                          const QList<QByteArray>& magErNaStaan)
{
    ClsWerkmap map(testmap() + u"werk"_s);
    ASSERT_EQ(map.maak(), ClsWerkmap::Gemaakt::ja);
    const QString bestand = testmap() + u"werk/x.kwr"_s;
    bool uitgevallen = true;
    for (int na = 0; uitgevallen; ++na) {
        Bestandssysteem::vervangBestand(bestand, "before the job");
        {
            Stroomuitval stroom(na);
            stroom.verliesWatNietVastligt();
            taak(map, bestand);
            uitgevallen = stroom.isUitgevallen();
        }
        std::ignore = map.zetStandTerug();
        const QByteArray nu = Bestandssysteem::inhoudVanBestand(bestand);
        ASSERT_TRUE(magErNaStaan.contains(nu)) << na << nu.toStdString();
    }
}

TEST(Crash, StandIsHeelNaStroomuitval)
{
    const auto taak = [](ClsWerkmap& map, const QString& bestand) {
        std::ignore = map.onthoudStand();
        try {
            Bestandssysteem::vervangBestand(bestand, "during the job");
        } catch (const Exception&) {
        }
    };
    valUitTijdens(taak, {"before the job"});
}

// The way back goes only when the disk has what the job wrote.
TEST(Crash, StroomuitvalAanHetEindeVanEenLangeTaak)
{
    const auto taak = [](ClsWerkmap& map, const QString& bestand) {
        if (map.onthoudStand()) {
            try {
                Bestandssysteem::vervangBestand(bestand, "after the job", false);
            } catch (const Exception&) {
            }
            map.vergeetStand();
        }
        Bestandssysteem::verwijder(testmap() + u"later"_s);
    };
    valUitTijdens(taak, {"before the job", "after the job"});
}

// Whichever file holds the only change since the last save: a second crash doesn't make it pass for saved.
TEST(Crash, TweeKeerGedoodNaEenWijziging)
{
    Testboom boom;
    boom.persoon(u"Jan"_s, u"Berg"_s);
    EXPECT_TRUE(boom->bewaar());
    boom.valUit();
    const auto bestanden = Bestandssysteem::inhoudVanMap(boom.werkmap());
    for (const auto& gewijzigd : bestanden) {
        if (!gewijzigd.naam.endsWith(u".kwr") && !gewijzigd.naam.endsWith(u".ini"))
            continue;
        for (const auto& ingang : bestanden)
            Bestandssysteem::zetAttributen(boom.werkmap() + u'/' + ingang.naam,
                                           Bestandssysteem::alleenLezen |
                                               (ingang.naam == gewijzigd.naam ? Bestandssysteem::archief : 0));
        for (int keer = 0; keer < 2; ++keer) {
            ASSERT_TRUE(boom.open());
            ASSERT_TRUE(boom->isGewijzigd()) << gewijzigd.naam.toStdString();
            ASSERT_EQ(boom.namen(), "Jan Berg");
            boom.valUit();
        }
    }
}

TEST(Boom, HerlezenUitDeWerkmap)
{
    Testboom boom;
    boom.persoon(u"Jan"_s);
    boom->zetBestandsmodus(0, false);
    boom.persoon(u"Els"_s); // in memory only
    EXPECT_TRUE(boom->herlaad());
    EXPECT_EQ(boom.namen(), "Jan");
    EXPECT_TRUE(boom->isBestandGewijzigd()); // Jan was not saved
}
