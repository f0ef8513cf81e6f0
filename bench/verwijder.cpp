// Deletes persons that are spread evenly over the person list, and saves nothing: verwijder TREE NUMBER
#include "database/personenVerwijderen.h"
#include "database/recordbestanden.h"
#include "meting.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QElapsedTimer>
#include <QFileInfo>
#include <QGuiApplication>
#include <cstdio>
#include <ctime>

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication toepassing(argc, argv);
    const QStringList argumenten = QGuiApplication::arguments();
    // A missing, unreadable or zero number all end as 0 and get the usage text. A valid one proves
    // that argument 1 is there too.
    const std::size_t aantal = argumenten.value(2).toUInt();
    if (aantal == 0) {
        std::fputs("gebruik: verwijder STAMBOOM AANTAL\n", stderr);
        return 2;
    }
    zetStandaardinstellingen();
    try {
        ClsDatabase boom(QFileInfo(argumenten[1]).absoluteFilePath());
        Database = &boom;
        if (!boom.openStamboombestand(false))
            return 1;
        const std::vector<std::uint32_t> allen = boom.personenlijst.alleIds();
        std::vector<std::uint32_t> gekozen;
        // Multiplying before dividing spreads the choice: 4 out of 10 persons gives positions 0,
        // 2, 5 and 7. As n is never more than there are persons, no position comes twice; asking
        // for too many takes everybody. In an empty tree n is 0, and the loop ends before it would
        // divide by it.
        for (std::size_t i = 0, n = std::min(aantal, allen.size()); i < n; ++i)
            gekozen.push_back(allen[i * allen.size() / n]);
        QElapsedTimer klok;
        klok.start();
        // Processor time beside the time on the clock: much less of it means that the deletion was
        // waiting, for the disk for instance.
        const std::clock_t begin = std::clock();
        const bool gelukt = verwijderPersonenUit(boom, gekozen);
        std::printf("over: %d\nseconden: %.2f\nprocessor: %.2f\n", boom.personenlijst.aantalPersonen(),
                    double(klok.elapsed()) / 1000, double(std::clock() - begin) / CLOCKS_PER_SEC);
        // Takes away the mark of unsaved changes before the tree is closed at the end of this
        // block, also if the deletion failed.
        boom.zetGewijzigd(false);
        return gelukt ? 0 : 1;
    } catch (const std::exception& fout) {
        std::fprintf(stderr, "%s\n", fout.what());
        return 1;
    }
}
