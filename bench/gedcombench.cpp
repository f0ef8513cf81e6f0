// Reads a GEDCOM file into lines: gedcombench FILE
#include "gedcom/clsGedcomLezer.h"
#include "platform/uitzondering.h"
#include "services/nsTekstbestand.h"
#include <QElapsedTimer>
#include <cstdio>

int main(int argc, char** argv)
{
    if (argc != 2) {
        std::fputs("gebruik: gedcombench BESTAND\n", stderr);
        return 2;
    }
    try {
        QElapsedTimer klok;
        klok.start();
        // Prints the time since the previous call and starts the clock again, so each step gets
        // its own time and the printing stays out of the next one.
        const auto meld = [&klok](const char* naam) {
            std::printf("%s: %.3f\n", naam, double(klok.nsecsElapsed()) / 1e9);
            klok.restart();
        };
        eTekstcodering codering = tcAnsi;
        ClsGedcomLezer lezer;
        QString tekst = NsBestand::LeesTekstBestandInBuffer(QString::fromLocal8Bit(argv[1]), codering);
        // The text is moved into the reader, so tekst must not be used after this line.
        lezer.zetTekst(std::move(tekst), codering);
        meld("seconden bestand");
        lezer.controleerKarakterset();
        meld("seconden karakterset");
        lezer.controleerBestand();
        meld("seconden controle");
        // Only the lengths of the values are added up, in UTF-16 units. The total makes the walk
        // use each line and gives a figure to compare between runs.
        qsizetype tekens = 0;
        while (lezer.volgendeRegel())
            tekens += lezer.regel().waarde.size();
        meld("seconden wandeling");
        std::printf("regels: %u\npersonen: %zu\ntekens: %lld\n", lezer.aantalRegels(), lezer.indirecords().size(),
                    static_cast<long long>(tekens));
    } catch (const Exception& fout) {
        std::fprintf(stderr, "%s\n", fout.what());
        return 1;
    }
}
