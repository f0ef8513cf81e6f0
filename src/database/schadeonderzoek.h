#pragma once
#include "storage/keursommen.h"
#include <set>

class ClsDatabase;
class ClsWerkmap;

// Finds what happened to the record files outside the program, when a tree has just been read: a disk that gave zeros,
// an older file that was put back. A tree file says itself what its parts should be. Elsewhere the files are judged by
// one question: how many of the entries that other files name can a file not give?
class Schadeonderzoek
{
public:
    Schadeonderzoek(ClsDatabase& boom, ClsWerkmap& map, bool isAfgebroken);

    void zoek();
    void herbouwIndexen();    // those that are damaged and follow from their records
    void ruimLegeRecordsOp(); // see clsDatabaseHerstel.cpp
    static bool volgtUitRecords(eKwistelbestand index);

    // After an interrupted session only. A tree that was never saved has nothing to go back to.
    bool kanTerugNaarStamboombestand() const;
    QString melding() const;                              // empty when nothing is missing
    static QString laatsteKopie(const ClsDatabase& boom); // to put behind such a message; may be empty

private:
    ClsDatabase& boom;
    const bool isAfgebroken, isGekeurd;
    std::set<eKwistelbestand>& beschadigd;
};
