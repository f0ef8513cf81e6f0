// A worker thread reads the tree while the main thread changes it. The address sanitizer of ./test finds freed memory
// that is read; data races show in a build with -DKWISTEL_SANITIZE_THREADS=ON.
#include "database/nsEigenschappen.h"
#include "database/padmacros.h"
#include "database/records/clsPersoonKoppeling.h"
#include "hulp/testboom.h"
#include "platform/clsThread.h"
#include "services/nsKwistel.h"

using namespace Qt::StringLiterals;

namespace
{
// Reads persons, families, facts and media over and over until it is told to stop. The counters
// are atomic because the main thread looks at them while this one runs.
class Lezer : public ClsThread
{
public:
    explicit Lezer(std::uint32_t blijver) : ClsThread(u"Lezer"_s), blijver(blijver) {}
    // The thread must have ended before the members are destroyed. The destructor of the base
    // class runs after that, too late for an Execute that still uses ronden and blijver.
    ~Lezer() override { stopEnWacht(); }
    std::atomic<int> ronden = 0, keerGemist = 0;

private:
    void Execute() override
    {
        const Privacystatus::Wacht status(pfsNietToepassen);
        for (; !Terminated(); ++ronden) {
            // The ids are a list of one moment. The main thread may delete a person before his
            // turn comes, so the calls in lees also have to cope with an id that is gone.
            for (const std::uint32_t id : Database->personenlijst.alleIds())
                lees(*Database, id);
            Database->feitenlijst.geefKopieen();
            Database->materiaallijst.geefKopieen();
            vervangPadMacros(u"$MATERIAAL/foto.jpg"_s, markeringenWeg);
        }
    }
    void lees(const ClsDatabase& boom, std::uint32_t id)
    {
        const ClsPersoon persoon = boom.geefPersoon(id);
        boom.geefPersoonOmschrijving(persoon, true, false);
        ClsPersoonKoppelingen familie;
        boom.zoekAlleGekoppeldePersonen(id, familie);
        for (const ClsPersoonKoppeling& koppeling : familie)
            boom.magGetuigenisPubliceren(koppeling);
        ClsGeboorteRecord geboorte;
        boom.leesGeboorte(persoon, geboorte);
        std::vector<ClsFeitRecord> feiten;
        boom.leesFeiten(id, itemPersoon, feiten, -1, true);
        std::vector<ClsMateriaalHoofdvenster> media;
        boom.leesMateriaal(id, itemPersoon, media);
        boom.personenlijst.positieVan(id);
        // Adds 1 when the person who stays cannot be found or the list looks empty, as would
        // happen if a reader saw a list halfway through a change.
        keerGemist += !boom.personenlijst.positieVanId(blijver) || boom.personenlijst.aantalPersonen() == 0;
    }
    const std::uint32_t blijver; // is rewritten all the time, and must be found all the time
};

// The id is part of both texts, so persons with different ids get a note and a picture name of
// their own.
void geefFeitEnFoto(Testboom& boom, std::uint32_t id)
{
    ClsFeitRecord feit;
    feit.notitie = boom->notities.bewaarInvoer(u"Feit %1"_s.arg(id));
    boom->voegFeitToe(id, itemPersoon, feit, true);
    ClsMateriaalRecord foto;
    foto.id = boom->materiaalteksten.bewaarInvoer(u"foto%1.jpg"_s.arg(id));
    ClsMateriaalJoinRecord koppeling;
    boom->voegMateriaalToe(id, itemPersoon, foto, koppeling, true);
}
} // namespace

TEST(Werkers, ReadWhileTheUserEditsDeletesAndSaves)
{
    Testboom boom;
    const std::uint32_t jan = boom.persoon(u"Jan"_s, u"Berg"_s);
    Lezer lezer(jan);
    lezer.start();
    std::deque<std::uint32_t> kinderen;
    // Goes on after 150 rounds until the reader has made 20, so that a slow reader has also worked
    // beside the changes.
    for (int ronde = 0; ronde < 150 || lezer.ronden < 20; ++ronde) {
        kinderen.push_back(boom.persoon(u"Kind %1"_s.arg(ronde), u"Berg"_s, gsVrouw, 1900 + ronde % 50));
        boom->voegKoppelingToe({jan, kinderen.back(), ktKind, 1});
        boom->voegKoppelingToe({kinderen.back(), jan, ktGetuigeGeboorte});
        geefFeitEnFoto(boom, kinderen.back());
        const ClsPersoon oud = boom->geefPersoon(jan);
        ClsPersoon nieuw = oud;
        // The surname goes from before the Berg children in the alphabet to after them and back,
        // which changes the place where Jan belongs.
        nieuw.achternaamSet(boom->achternamen.bewaarInvoer(ronde % 2 ? u"Aal"_s : u"Zwart"_s));
        ASSERT_TRUE(boom->schrijfPersoon(oud, nieuw, true));
        boom->personenlijst.zetNummer(nieuw, ronde);
        NsEigenschappen::Waarden eigenschappen;
        eigenschappen.Files = u"/media/%1/"_s.arg(ronde);
        NsEigenschappen::vervang(eigenschappen);
        // The ninth round is the first to delete, and from then on a round adds one child and
        // removes the oldest, leaving eight.
        if (kinderen.size() > 8) {
            ASSERT_TRUE(boom->verwijderPersoon(boom->geefPersoon(kinderen.front())));
            kinderen.pop_front();
        }
        // Rounds 0, 40, 80 and so on also sort, refill and save the lists while they are being
        // read.
        if (ronde % 40 == 0) {
            boom->personenlijst.sorteer(true);
            boom->vulFeitenlijst();
            boom->vulMateriaallijst();
            ASSERT_TRUE(boom->bewaar());
        }
        // Nobody has asked the reader to stop yet, so it can have ended only by an exception.
        ASSERT_FALSE(lezer.isKlaar()) << "an exception ended the reader";
    }
    EXPECT_EQ(lezer.keerGemist, 0);

    EXPECT_TRUE(boom->herlaad());
    EXPECT_TRUE(lezer.isKlaar()) << "reloading stops the workers first";
    // The first reader has ended by now, so closing the tree needs a new one to stop.
    Lezer volgende(jan);
    volgende.start();
    sluitOpenStamboom();
    EXPECT_TRUE(volgende.isKlaar()) << "and so does closing";
}
