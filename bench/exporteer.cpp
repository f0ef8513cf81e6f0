// Writes a tree as GEDCOM, with the default settings and without the privacy filter: exporteer TREE GEDCOM
// [CHARACTERSET]
#include "database/clsDatabase.h"
#include "gedcom/gedcomExport.h"
#include "meting.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QElapsedTimer>
#include <QGuiApplication>
#include <cstdio>
#include <sys/resource.h>

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication toepassing(argc, argv);
    if (argc < 3) {
        std::fputs("gebruik: exporteer STAMBOOM GEDCOM [KARAKTERSET]\n", stderr);
        return 2;
    }
    zetStandaardinstellingen();
    // This has to follow the default settings, which could otherwise replace the chosen value.
    // Text that is not a number becomes 0.
    if (argc > 3)
        PreferencesGedcom.CharacterSet = std::atoi(argv[3]);

    ClsDatabase boom(NsBestand::volledigPad(QString::fromLocal8Bit(argv[1])));
    Database = &boom;
    if (!boom.openStamboombestand())
        return 1;
    // Both clocks start after the tree is open, so the times are those of the export alone.
    QElapsedTimer klok;
    klok.start();
    // Processor time is that of all threads together and can be more than the elapsed time.
    const std::clock_t begin = std::clock();
    GedcomExport uitvoer(boom);
    if (uitvoer.exporteer(NsBestand::volledigPad(QString::fromLocal8Bit(argv[2])), Antwoord::ja) !=
        GedcomExport::geschreven)
        return 1;
    // ru_maxrss is the peak of the whole process, with the opened tree in it. Linux gives it in
    // kilobytes, so 204800 is printed as 200 megabytes.
    rusage verbruik{};
    ::getrusage(RUSAGE_SELF, &verbruik);
    std::printf("personen: %d\nfamilies: %d\nseconden: %.2f\nprocessortijd: %.2f\ngeheugen: %ld\n",
                uitvoer.aantalPersonen, uitvoer.aantalFamilies, double(klok.elapsed()) / 1000,
                double(std::clock() - begin) / CLOCKS_PER_SEC, verbruik.ru_maxrss / 1024);
}
