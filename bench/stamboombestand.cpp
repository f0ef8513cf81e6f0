// How long it takes to pack, unpack and load the files of a large tree, and how quick a long text list answers:
// `stamboombestand [persons] [folder]`. Times in milliseconds, of one call in microseconds.
#include "platform/bestandssysteem.h"
#include "platform/stroom.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "storage/clsDatabaseHeader.h"
#include "storage/nsDeelbestanden.h"
#include "storage/nsInpakken.h"
#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTemporaryDir>
#include <algorithm>
#include <cstdio>
#include <random>

namespace
{
// The fixed seed gives the same texts and the same lookups in every run, so that times can be
// compared. All draws share this generator: one extra draw changes every text after it.
std::mt19937 toeval(1);

// The median of some runs.
template <class F> double duur(F doe, int keer = 5)
{
    // keer must be at least 1, for the last line reads an element. Five runs give the third
    // fastest time, 51 runs the 26th; an even number gives the higher of the two in the middle.
    std::vector<double> tijden;
    for (int i = 0; i < keer; ++i) {
        QElapsedTimer klok;
        klok.start();
        doe();
        tijden.push_back(double(klok.nsecsElapsed()) / 1e6);
    }
    std::sort(tijden.begin(), tijden.end());
    return tijden[tijden.size() / 2];
}

double meld(const char* naam, double waarde)
{
    std::printf("%s: %.2f\n", naam, waarde);
    return waarde;
}

// Names and sentences of syllables that Dutch texts are full of.
QString tekst(int lettergrepen)
{
    // The number of syllables is repeated as 20 in both draws below. A longer list without a
    // larger 20 would leave the new ones unused, a shorter one would be read past its end.
    static const char* const delen[] = {"van ", "der ", "jan", "sen", "ma",  "ria", "hen", "drik", "wil", "lem",
                                        "de ",  "wit",  "boe", "ren", "ber", "gen", "dam", "huis", "en ", "ste"};
    // The first syllable counts too, so the loop adds one less than asked: 4 gives this one and
    // three more. Zero still gives one.
    QString uit = QString::fromLatin1(delen[toeval() % 20]);
    uit[0] = uit[0].toUpper();
    while (--lettergrepen > 0)
        uit += QString::fromLatin1(delen[toeval() % 20]);
    return uit;
}

// One row says how full a file becomes. With 100000 persons, 0.7 per person makes 70000 records or
// texts.
struct Vulling {
    eKwistelbestand soort;
    double perPersoon; // records or texts
    int lengte;        // bytes of a record, syllables of a text
};
// Whether the length means bytes or syllables isn't in the table: main asks bestandsoort for the
// family of each kind.
constexpr Vulling vullingen[] = {
    {kbPersoon, 1, 148},         {kbGeboorte, 1, 44},        {kbOverlijden, 0.7, 44},
    {kbRelatie, 0.4, 76},        {kbFeit, 1.5, 68},          {kbMateriaal, 0.2, 28},
    {kbKoppelingenIndex, 6, 32}, {kbGeboorteIndex, 1, 8},    {kbOverlijdenIndex, 0.7, 8},
    {kbRelatieIndex, 0.8, 20},   {kbFeitKoppelingen, 3, 16}, {kbMateriaalKoppelingen, 0.4, 36},
    {kbAchternaam, 0.3, 4},      {kbVoornaam, 0.4, 6},       {kbPlaats, 0.1, 4},
    {kbBron, 0.5, 12},           {kbNotitie, 0.8, 60},       {kbStraat, 0.2, 6},
    {kbBeroep, 0.05, 4},         {kbUitzoeken, 0.05, 8}};
} // namespace

int main(int argc, char** argv)
{
    const QCoreApplication toepassing(argc, argv);
    const int personen = argc > 1 ? std::atoi(argv[1]) : 100000;
    // The folder lies in the current directory unless another is given, so the caller chooses
    // which disk is measured. Qt replaces the X's to get a unique name, and removes the folder
    // with its contents when main ends.
    const QTemporaryDir map((argc > 2 ? QString::fromLocal8Bit(argv[2]) : QDir::currentPath()) + "/bench-XXXXXX");
    const QString werkmap = map.filePath("werk"), uit = map.filePath("uit"), doel = map.filePath("Familie.kwsb");
    Bestandssysteem::maakMap(werkmap);
    Bestandssysteem::maakMap(uit);
    const QString basis = werkmap + "/Familie";
    std::printf("persons: %d\n", personen);

    Bestandssysteem::vervangBestand(basis + ".ini", QByteArray("[Tree]\r\n"), false);
    // Each kind of file first exists empty, also those that vullingen doesn't name; the loop after
    // this fills the others.
    for (const Bestandsoort& soort : bestandsoorten)
        Bestandssysteem::vervangBestand(NsBestand::deelbestand(basis, soort.soort), QByteArray(), false);
    for (const Vulling& vulling : vullingen) {
        // Fractions are cut off: 0.05 per person gives no texts at all for 10 persons.
        const int aantal = int(vulling.perPersoon * personen);
        const QString pad = NsBestand::deelbestand(basis, vulling.soort);
        if (bestandsoort(vulling.soort).familie != Bestandsfamilie::tekst) {
            // Records are only bulk of the right size: 100000 persons of 148 bytes make 14.8
            // million bytes. The count is widened before multiplying, because an int would
            // overflow above some 14.5 million persons.
            Bestandssysteem::vervangBestand(pad, QByteArray(qsizetype(aantal) * vulling.lengte, 'x'), false);
            continue;
        }
        // Filled in memory and stored once by bewaar after the loop, instead of working on disk
        // for each text.
        ClsTekstlijst lijst("", vulling.soort, false, ClsBestandbasis::inGeheugen);
        lijst.initialiseer(pad);
        for (int i = 0; i < aantal; ++i)
            lijst.voegTekstToe(tekst(vulling.lengte), true);
        lijst.bewaar();
    }

    // The same bytes, copied one after the other and flushed, are the least that packing can cost.
    const auto grootteVan = [&](eKwistelbestand soort) {
        // Sizes are passed on in 32 bits, so each file has to stay below 4 GiB.
        return std::uint32_t(Bestandssysteem::grootte(NsBestand::deelbestand(basis, soort)));
    };
    const auto delen = NsBestand::geefDeelbestanden(werkmap, "Familie", grootteVan);
    const double kopie = duur([&] {
        Bestandssysteem::vervangBestand(map.filePath("kopie"), [&](Bestandsstroom& naar) {
            for (const KwistelbestandInformatie& deel : delen) {
                Bestandsstroom bron(deel.pad, Bestandsstroom::lezen);
                naar.kopieerVan(bron);
            }
        });
    });
    ClsDatabaseHeader record;
    // Each run packs to the same target. The file that remains is the one whose size is told and
    // that the unpacking below reads.
    const double pak = duur([&] {
        NsBestand::pakStamboomIn({record, std::uint32_t(personen), grootteVan}, werkmap, "Familie", doel);
    });
    meld("tree_file_megabytes", double(Bestandssysteem::grootte(doel)) / 1e6);
    meld("copy_and_flush", kopie);
    meld("pack", pak);
    // A ratio says more than the time alone on another disk: 150 ms against a copy of 100 ms gives
    // 1.50.
    meld("pack_to_copy", pak / kopie);
    // Unpacked beside the working folder and not over it. The next measurement loads its text
    // lists from here, so this has to run first.
    meld("unpack", duur([&] { NsBestand::pakStamboomUit(record, doel, "Familie", uit); }));
    meld("load_all_text_lists", duur([&] {
             for (const Bestandsoort& soort : bestandsoorten)
                 if (soort.familie == Bestandsfamilie::tekst) {
                     // A new object for each file and each run, so nothing loaded earlier is
                     // reused; clearing it away is part of the time.
                     ClsTekstlijst lijst("", soort.soort, false, ClsBestandbasis::opSchijf);
                     lijst.initialiseer(NsBestand::deelbestand(uit + "/Familie", soort.soort));
                 }
         }));

    ClsTekstlijst lijst("", kbVoornaam, false, ClsBestandbasis::inGeheugen);
    lijst.initialiseer(map.filePath("lang.kwr"));
    lijst.zetAutoAanvullen(true);
    QElapsedTimer klok;
    klok.start();
    // Counts what the list holds and not the calls, so it ends with 200000 texts even if a text
    // that is already there adds nothing. The lookups below rely on that number.
    while (lijst.aantal() < 200000)
        lijst.voegTekstToe(tekst(6), true);
    meld("texts_200000_add_in_memory", double(klok.nsecsElapsed()) / 1e6);
    // The loading that is measured next reads this file, so the list has to be stored first.
    lijst.bewaar();
    meld("texts_200000_load", duur([&] { lijst.initialiseer(map.filePath("lang.kwr")); }));
    QStringList gezocht;
    // Text numbers start at 1, hence the + 1: the draw gives 1 to 200000. The texts are collected
    // beforehand, so reading them isn't counted as searching.
    for (int i = 0; i < 10000; ++i)
        gezocht << lijst.leesTekst(toeval() % 200000 + 1);
    // duur gives milliseconds for 10000 searches, so dividing by 10 gives microseconds for one: 25
    // ms becomes 2.5.
    meld("text_find_us", duur([&] {
                             for (const QString& t : gezocht)
                                 lijst.zoekTekst(t);
                         }) / 10);
    // Looks up the first three characters of texts that are in the list, as after typing three
    // letters. The division is the same as above.
    meld("text_complete_us", duur([&] {
                                 for (const QString& t : gezocht)
                                     lijst.zoekVanaf(t.left(3));
                             }) / 10);
    // Here one run makes 200000 calls, so the divisor is 200: 40 ms is 0.2 microseconds for each.
    meld("text_read_us", duur([&] {
                             for (std::uint32_t id = 1; id <= 200000; ++id)
                                 lijst.leesTekst(id);
                         }) / 200);
    // Switched only now, so that the measurements above work on the list in memory.
    lijst.zetModus(ClsBestandbasis::opSchijf);
    // A run is a single call here, so many runs are needed for a steady median, and the time stays
    // in milliseconds. Every run adds another text, and making that text is included.
    meld("text_add_on_disk", duur([&] { lijst.voegTekstToe(tekst(9), true); }, 51));
}
