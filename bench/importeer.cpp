// Brings a GEDCOM file into a new tree file: importeer GEDCOM TREE [log]
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/recordbestanden.h"
#include "gedcom/gedcomImport.h"
#include "meting.h"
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
        std::fputs("gebruik: importeer GEDCOM STAMBOOM [log]\n", stderr);
        return 2;
    }
    zetStandaardinstellingen();
    QElapsedTimer klok;
    klok.start();
    int nietBegrepen = 0;
    GedcomImport invoer;
    // A line marked as fault adds one to the count and is always printed; other lines are printed
    // only with a third argument, whatever its text. The counter is declared before invoer because
    // this function keeps a reference to it.
    invoer.gedcom.opLog = [&](const QString& text, bool fout) {
        nietBegrepen += fout;
        if (fout || argc > 3)
            std::fprintf(stderr, "%s\n", qPrintable(text));
    };
    // The steps stop at the first failure, so Database is used only after the new tree was made. A
    // tree that still has unsaved changes counts as a failure too.
    const bool gelukt = invoer.lees(QString::fromLocal8Bit(argv[1])) &&
                        invoer.naarNieuweStamboom(QString::fromLocal8Bit(argv[2])) && !Database->isGewijzigd();
    if (Database) {
        std::printf("personen: %d\nrelaties: %u\nwaarvan paren: %u\n", Database->personenlijst.aantalPersonen(),
                    invoer.gedcom.aantalGezinnen, Database->relatieIndex.aantal());
        // The global pointer is null before the destructor runs, so nothing can reach the
        // half-closed tree through it.
        delete std::exchange(Database, nullptr);
    }
    rusage verbruik{};
    ::getrusage(RUSAGE_SELF, &verbruik);
    // The clock is read after the tree was closed, so the time includes closing.
    std::printf("niet begrepen: %d\nseconden: %.2f\ngeheugen: %ld\n", nietBegrepen, double(klok.elapsed()) / 1000,
                verbruik.ru_maxrss / 1024);
    return gelukt ? 0 : 1;
}
