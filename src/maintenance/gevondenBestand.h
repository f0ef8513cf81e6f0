#pragma once
#include <QStringList>

// One row of the tree finder: a file that belongs to the program, as a plain value that any thread may hold.
struct GevondenBestand {
    enum Soort {
        stamboom,
        testStamboom,
        kopie,
        testKopie,
        programma,
        testProgramma,
        helpbestand,
        configuratie,
        installatie,
        fout
    };
    enum Kolom { kolomNaam, kolomSoort, kolomVersie, kolomPersonen, kolomDatum, kolomMap, aantalKolommen };

    QString pad; // of the file on disk: for a tree in a backup that is the archive
    Soort soort = fout;
    QString naam, versie, personen, datum, map; // as they are shown

    bool kanOpenen() const { return soort <= testKopie; }
    QString tekst(int kolom) const;
    static int vergelijk(const GevondenBestand& a, const GevondenBestand& b, int kolom); // below 0, 0 or above 0

    // On the main thread: asks the user, and deletes the file with what belongs to it. True when it is gone.
    bool verwijder() const;
};
