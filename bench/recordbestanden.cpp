// How quick the record files of a large tree are: `recordbestanden [persons] [folder]`. Times in milliseconds; those of
// one change are the median of many, with the slowest beside it.
#include "storage/clsBestandMetDatarecords.h"
#include "storage/clsBestandMetJoinrecords.h"
#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTemporaryDir>
#include <algorithm>
#include <cstdio>
#include <random>

namespace
{
// Four bytes of id and 140 of filling make a record of 144 bytes.
struct Persoon {
    std::uint32_t id = 0;
    char rest[140] = {};
};
struct Koppeling { // as large as a link between persons, and in the same order
    std::uint32_t id1 = 0, id2 = 0, rest[6] = {};
    // Looks at the first person only, so all links of one person count as equal. That lets
    // leesGelijke ask for them with a record that holds nothing but id1.
    static int opPersoon(const Koppeling& a, const Koppeling& b) { return a.id1 < b.id1 ? -1 : a.id1 > b.id1; }
    // Refines opPersoon and must keep id1 first, so that the links of one person stand next to
    // each other: 5-2, 5-9, 6-1.
    static int volledig(const Koppeling& a, const Koppeling& b)
    {
        return a.id1 != b.id1 ? opPersoon(a, b) : a.id2 < b.id2 ? -1 : a.id2 > b.id2;
    }
};

template <class F> double duur(F doe)
{
    QElapsedTimer klok;
    klok.start();
    doe();
    return double(klok.nsecsElapsed()) / 1e6;
}

template <class F> void meet(const char* naam, F doe)
{
    std::printf("%s: %.1f\n", naam, duur(doe));
}

// Calls the work with the number of the round, so that each round can take another record, and
// sorts the times. Of 101 times, place 50 is the median, with 50 on either side. At least one
// round is needed, because the last time is read without a check.
template <class F> void meetEen(const char* naam, F doe, int keer = 101)
{
    std::vector<double> tijden;
    for (int i = 0; i < keer; ++i)
        tijden.push_back(duur([&] { doe(std::uint32_t(i)); }));
    std::sort(tijden.begin(), tijden.end());
    std::printf("%s: %.3f\n%s_slowest: %.3f\n", naam, tijden[tijden.size() / 2], naam, tijden.back());
}
} // namespace

int main(int argc, char** argv)
{
    const QCoreApplication toepassing(argc, argv);
    const std::uint32_t personen = argc > 1 ? QString::fromLocal8Bit(argv[1]).toUInt() : 100000;
    // The folder lies in the working directory or the given one, so the times are those of that
    // disk. It is declared before the files, so it is removed only after they are closed.
    const QTemporaryDir map((argc > 2 ? QString::fromLocal8Bit(argv[2]) : QDir::currentPath()) + "/bench-XXXXXX");
    std::mt19937 toeval(1);
    // Answers a person number from 1 to personen; record numbers start at 0, which is why
    // person_change takes one off.
    const auto iemand = [&] { return toeval() % personen + 1; };
    std::printf("persons: %u\n", personen);

    ClsBestandMetDatarecords<Persoon> data("Persoon", kbPersoon, ClsBestandbasis::inGeheugen);
    data.initialiseer(map.filePath("x_sp.kwr"));
    meet("persons_append_in_memory", [&] {
        for (std::uint32_t id = 1; id <= personen; ++id)
            data.voegNieuwRecordToeAanHetEindeVanHetDatabestand({id}, true);
    });
    // The records were appended in memory, and changing the mode to disk is the step that is timed
    // as saving.
    meet("persons_save", [&] { data.zetModus(ClsBestandbasis::opSchijf); });
    meet("persons_read_all", [&] {
        Persoon persoon;
        for (std::uint32_t n = 0; n < personen; ++n)
            data.leesRecordUitDataBestand(persoon, n);
    });
    meetEen("person_change", [&](std::uint32_t i) { data.Write({i}, iemand() - 1, true); });
    meetEen("person_add",
            [&](std::uint32_t i) { data.voegNieuwRecordToeAanHetEindeVanHetDatabestand({personen + i}, true); });

    // Two parents and a partner each, from both sides.
    ClsBestandMetIndexrecords<Koppeling> links("Koppelingen index", kbKoppelingenIndex, &Koppeling::opPersoon,
                                               &Koppeling::volledig, ClsBestandbasis::inGeheugen);
    links.initialiseer(map.filePath("x_kp.kwr"));
    // Adds the link from both sides, with one Bundel alive over both additions. In the order of
    // volledig the two records usually lie far apart.
    const auto koppel = [&](std::uint32_t a, std::uint32_t b) {
        const ClsIndexbestand::Bundel bundel(links);
        links.voegIndexRecordToe({a, b}, &Koppeling::volledig);
        links.voegIndexRecordToe({b, a}, &Koppeling::volledig);
    };
    // Each person starts three links of two records each, so 100,000 persons give 600,000
    // additions.
    meet("links_add_one_by_one_in_memory", [&] {
        for (std::uint32_t id = 1; id <= personen; ++id)
            for (int i = 0; i < 3; ++i)
                koppel(id, iemand());
    });
    std::printf("links: %u\n", links.aantal());
    meet("links_save", [&] { links.bewaar(); });
    // The mode changes after the timed save, so that loading, reading and single additions below
    // are measured on disk.
    links.zetModus(ClsBestandbasis::opSchijf);
    meet("links_load", [&] { links.leesIndexbestand(); });
    meet("links_of_every_person", [&] {
        // The second id of the search record stays 0, which does not matter because opPersoon
        // ignores it.
        for (std::uint32_t id = 1; id <= personen; ++id)
            links.leesGelijke({id}, &Koppeling::opPersoon);
    });
    meetEen("link_add", [&](std::uint32_t) { koppel(iemand(), iemand()); });

    ClsBestandMetJoinrecords<ClsGroepJoinRecord> groepen("Groepkoppelingen", kbGroepKoppelingen,
                                                         ClsBestandbasis::opSchijf);
    groepen.initialiseer(map.filePath("x_grkp.kwr"));
    // One record for each person. The list is built inside the measured calls below, so its making
    // is part of their time.
    const auto leden = [&](std::uint32_t groep) {
        std::vector<ClsGroepJoinRecord> uit;
        for (std::uint32_t id = 1; id <= personen; ++id)
            uit.push_back({{id, 1, groep, 6}});
        return uit;
    };
    meet("group_of_everybody_first", [&] { groepen.voegMeerdereToe(leden(1)); });
    // The file now holds a record for every person already, so beside the first group this shows
    // what existing records cost.
    meet("group_of_everybody_second", [&] { groepen.voegMeerdereToe(leden(2)); });
    // Persons 1 to 101 go one by one into group 3, which had no members yet.
    meetEen("group_member_add", [&](std::uint32_t i) { groepen.voegToe({{i + 1, 1, 3, 6}}); });
    // The 1 and 6 are the last two values that leden(1) gave its records, so this empties the
    // first group while the file still holds the second.
    meet("group_empty", [&] { groepen.verwijderKoppelingenVan(1, 6); });
}
