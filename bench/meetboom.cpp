// How quick a whole tree is: `meetboom TREE [persons]`. With a number the tree is made first, of families over five
// generations. Times in seconds, memory in megabytes.
#include "database/recordbestanden.h"
#include "dates/clsDatum.h"
#include "meting.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QDateTime>
#include <QElapsedTimer>
#include <QFile>
#include <QGuiApplication>
#include <cstdio>
#include <random>

namespace
{
using namespace Qt::StringLiterals;

// Prints the average of the repeats. A read takes far less than a microsecond, hence the nine
// decimals: a million reads in 0.25 seconds give 0.000000250.
template <class F> void meet(const char* naam, F doe, int keer = 1)
{
    QElapsedTimer klok;
    klok.start();
    for (int i = 0; i < keer; ++i)
        doe();
    std::printf("%s: %.9f\n", naam, double(klok.nsecsElapsed()) / 1e9 / keer);
}

// The global pointer is set before the tree is opened and stays set when that fails. The tree
// belongs to Database until sluit deletes it.
bool open(const QString& pad, int modus = 1)
{
    Database = new ClsDatabase(pad, nullptr, modus);
    return Database->openStamboombestand();
}

void sluit()
{
    delete std::exchange(Database, nullptr);
}

// Makes the tree in one pass over the ids, writing records straight into the files, and gathers
// the links to add them in bulk afterwards. A failure ends the process at once.
void maak(const QString& pad, std::uint32_t aantal)
{
    if (!ClsDatabase(pad).nieuweStamboom() || !open(pad, 0))
        std::exit(1);
    ClsDatabase& boom = *Database;
    std::mt19937 toeval(1);
    // With 1000 persons a generation has 200 ids. The minimum of 2 keeps the divisions below from
    // dividing by zero and leaves room for one pair of parents in a very small tree.
    const std::uint32_t generatie = std::max(2u, aantal / 5);
    std::vector<ClsKoppelingRecord> koppelingen;
    std::vector<ClsFeitJoinRecord> feitkoppelingen;
    // Each link is stored from both sides. The parameter is a copy, so it can be turned round
    // after the first side was added.
    const auto koppel = [&](ClsKoppelingRecord koppeling) {
        koppelingen.push_back(koppeling);
        draaiKoppelingOm(koppeling);
        koppelingen.push_back(koppeling);
    };
    for (std::uint32_t id = 1; id <= aantal; ++id) {
        ClsPersoonRecord persoon;
        persoon.idSet(id);
        // Odd ids get 1 and even ids 0. The links below count on this: a father has an odd id and
        // the mother is the even id after it.
        persoon.geslachtSet(id % 2);
        persoon.achternaamSet(boom.achternamen.voegTekstToe(u"Achternaam %1"_s.arg(toeval() % 20000), true));
        persoon.voornaamSet(boom.voornamen.voegTekstToe(u"Voornaam %1"_s.arg(toeval() % 5000), true));
        persoon.geboorteplaatsSet(boom.plaatsen.voegTekstToe(u"Plaats %1"_s.arg(toeval() % 3000), true));
        // With 200 ids in a generation, id 450 falls in the third one: 449 / 200 is 2, so the year
        // is 1760 plus 0 to 19.
        const int jaar = static_cast<int>(1700 + 30 * ((id - 1) / generatie) + toeval() % 20);
        persoon.geboortedatumSet(ClsDatum(int(toeval() % 28) + 1, int(toeval() % 12) + 1, jaar).waarde());
        persoon.overlijdensdatumSet(ClsDatum(1, 1, jaar + 60).waarde());
        persoon.overledenSet(1);
        boom.personen.voegNieuwRecordToeAanHetEindeVanHetDatabestand(persoon, true);

        ClsFeitRecord feit(id);
        feit.soort = fsBeroep;
        feit.beroep = boom.beroepen.voegTekstToe(u"Beroep %1"_s.arg(toeval() % 500), true);
        boom.feiten.voegNieuwRecordToeAanHetEindeVanHetDatabestand(feit, true);
        feitkoppelingen.push_back({{id, itemPersoon, id, itemFeit}});
        if (id > generatie) {
            // Rounds down to an odd id one generation back. With 200 in a generation, ids 449 and
            // 450 both get 249 as father and 250 as mother.
            const std::uint32_t vader = (id - generatie - 1) / 2 * 2 + 1;
            koppel({id, vader, ktOuder, vader});
            koppel({id, vader + 1, ktOuder, vader});
        }
        // The last person of an odd number gets no partner, because the next id does not exist.
        if (id % 2 && id < aantal)
            koppel({id, id + 1, ktPartner, id});
    }
    boom.koppelingen.voegIndexrecordsToe(koppelingen);
    boom.feitkoppelingen.voegMeerdereToe(feitkoppelingen);
    // The persons did not pass through personenlijst, so the tree is loaded again from its records
    // before it is saved.
    boom.zetBestandsmodus(1, true);
    if (!boom.herlaad() || !boom.bewaar())
        std::exit(1);
    sluit();
}

// Any person, as a window or a report asks for it; a name that the tree didn't have yet; a link; a person less.
void meetLezenEnWijzigen()
{
    ClsDatabase& boom = *Database;
    std::vector<std::uint32_t> ids;
    for (const ClsPersoon* persoon : boom.personenlijst.allePersonen())
        ids.push_back(persoon->idGet());
    std::mt19937 toeval(1);
    // The shuffle makes the reads jump through the tree instead of following the order of the
    // list; the fixed seed keeps that order the same in each run.
    std::shuffle(ids.begin(), ids.end(), toeval);
    std::size_t volgende = 0, gevonden = 0;
    // Goes on where the previous measurement stopped and begins again at the end of the list. In a
    // tree of 100,000 persons the million reads visit everyone ten times.
    const auto id = [&] { return ids[volgende++ % ids.size()]; };
    meet(
        "lezen", [&] { gevonden += boom.geefPersoon(id()).idGet() != 0; }, 1'000'000);
    qsizetype tekens = 0;
    meet(
        "lijstregel",
        [&] {
            const ClsPersoon persoon = boom.geefPersoon(id());
            tekens += boom.geefPersoonOmschrijving(persoon, false, false).size() + boom.heeftNotitie(persoon);
        },
        20'000);
    {
        // The block bounds the life of this guard to the one measurement that needs the filter.
        const Privacystatus::Wacht filter(pfsToepassen);
        meet(
            "lezen met privacyfilter", [&] { tekens += boom.geefPersoon(id()).idGet() != 0; }, 20'000);
    }
    if (tekens == 0)
        std::exit(1);
    // Counting on from the current time gives each of the 200 changes a new surname, so adding the
    // text is part of what is timed.
    qint64 nummer = QDateTime::currentMSecsSinceEpoch();
    meet(
        "wijzigen",
        [&] {
            const ClsPersoon oud = boom.geefPersoon(id());
            ClsPersoon nieuw = oud;
            nieuw.achternaamSet(boom.achternamen.voegTekstToe(u"Nieuwenaam %1"_s.arg(++nummer), true));
            gevonden += boom.schrijfPersoon(oud, nieuw, true);
        },
        200);
    meet(
        "koppelen",
        [&] {
            gevonden += boom.voegKoppelingToe({id(), id(), ktGetuigeGeboorte}, true);
        },
        20);
    // Removing comes last, so that the measurements before it still find everybody in ids.
    meet(
        "verwijderen", [&] { gevonden += boom.verwijderPersoon(boom.geefPersoon(id())); }, 5);
    // The sum of 1,000,000 reads, 200 changes, 20 links and 5 removals. One that fails makes the
    // total differ, and the run ends with exit code 1.
    if (gevonden != 1'000'225)
        std::exit(1);
}

// Reads the memory in use now from the status that Linux keeps of the process. A line with 204800
// kB gives 200; without that file the answer is 0.
double megabytes()
{
    QFile status(u"/proc/self/status"_s);
    if (status.open(QIODevice::ReadOnly))
        for (const QByteArray& regel : status.readAll().split('\n'))
            if (regel.startsWith("VmRSS:"))
                return regel.mid(6).trimmed().split(' ').first().toDouble() / 1024;
    return 0;
}
} // namespace

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication toepassing(argc, argv);
    if (argc < 2) {
        std::puts("meetboom TREE [persons]");
        return 1;
    }
    zetStandaardinstellingen();
    const QString pad = QString::fromLocal8Bit(argv[1]);
    if (argc > 2)
        maak(pad, QByteArray(argv[2]).toUInt());

    // Taken after maak, so that memory left over from making the tree is not counted as memory of
    // the opened one.
    const double vooraf = megabytes();
    bool gelukt = false;
    meet("openen", [&] { gelukt = open(pad); });
    if (!gelukt)
        return 1;
    std::printf("personen: %d\n", Database->personenlijst.aantalPersonen());
    std::printf("geheugen: %.0f\n", megabytes() - vooraf);
    // Saving is timed before the changes below, and its result decides the exit code.
    meet("bewaren", [&] { gelukt = Database->bewaar(); });
    meetLezenEnWijzigen(); // not saved
    meet("sluiten", [&] { sluit(); });
    return gelukt ? 0 : 1;
}
