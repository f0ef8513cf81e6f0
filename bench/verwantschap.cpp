// Prints every line along which two persons are related: verwantschap TREE ID1 ID2 GENERATIONS
#include "database/clsDatabase.h"
#include "kinship/clsVerwantschapsLijn.h"
#include "meting.h"
#include "platform/uitzondering.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QElapsedTimer>
#include <QFileInfo>
#include <QGuiApplication>
#include <cstdio>

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication toepassing(argc, argv);
    if (argc != 5) {
        std::fputs("gebruik: verwantschap STAMBOOM ID1 ID2 GENERATIES\n", stderr);
        return 2;
    }
    zetStandaardinstellingen();
    // Text that is no number, or a negative number, gives 0 instead of an error.
    const auto getal = [&](int i) { return QByteArray(argv[i]).toUInt(); };
    try {
        ClsDatabase stamboom(QFileInfo(QString::fromLocal8Bit(argv[1])).absoluteFilePath());
        // The tree lives only until the end of the try block, so everything that works through
        // Database has to happen inside it.
        Database = &stamboom;
        // Failures from here on are thrown, so that they share one way out with exit code 1; a
        // wrong number of arguments gives 2.
        if (!stamboom.openStamboombestand(false))
            throw Exception(QStringLiteral("De stamboom kan niet worden geopend."));
        // A person without a number is one that doesn't exist. Both are looked up before the clock
        // starts, so the search gets only existing persons.
        if (!stamboom.geefPersoon(getal(2)).idGet() || !stamboom.geefPersoon(getal(3)).idGet())
            throw Exception(QStringLiteral("De persoon staat niet in de stamboom."));
        QElapsedTimer klok;
        klok.start();
        // Only this constructor is timed. The clock is read right after it, so that composing and
        // printing the lines doesn't count.
        const ClsVerwantschapsLijn lijn(stamboom, getal(2), getal(3), getal(4), false);
        const double seconden = double(klok.nsecsElapsed()) / 1e9;
        for (int i = 0; i < lijn.aantalKinCodes(); ++i)
            std::printf("lijn: %s %s\n", qUtf8Printable(lijn.kinCodeTekst(i)),
                        qUtf8Printable(lijn.omschrijvingKortEnLang(i)));
        // Not through printf, which would use the decimal separator of the locale.
        std::printf("coefficient: %s\nseconden: %s\n", QByteArray::number(lijn.coefficient(), 'f', 10).constData(),
                    QByteArray::number(seconden, 'f', 4).constData());
    } catch (const Exception& fout) {
        std::fprintf(stderr, "%s\n", fout.what());
        return 1;
    }
}
