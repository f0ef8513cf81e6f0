#pragma once
#include "storage/keursommen.h"
#include <set>

class ClsDatabase;
class ClsWerkmap;

// Finds what happened to the record files outside the program, when a tree has just been read: a disk that gave zeros,
// an older file that was put back. A tree file says itself what its parts should be. The files of an interrupted
// session, and of a tree that an earlier version saved, are judged by what they say of each other.
class Schadeonderzoek
{
public:
    Schadeonderzoek(ClsDatabase& boom, ClsWerkmap& map, bool isAfgebroken);

    void zoek();
    void herbouwIndexen(); // those that are damaged and follow from their records
    static bool volgtUitRecords(eKwistelbestand index);

    // After an interrupted session only. A tree that was never saved has nothing to go back to.
    bool kanTerugNaarStamboombestand() const;
    QString melding() const;                                  // empty when nothing is missing
    static QString laatsteKopie(const QString& stamboomnaam); // to put behind such a message; may be empty

private:
    std::set<eKwistelbestand> vergelijkMetStamboombestand() const;
    void zoekInRecords();
    void zoekInKoppelingen();
    void zoekInTeksten(const std::set<eKwistelbestand>& zoalsBewaard);
    void zoekInAantekeningen();

    ClsDatabase& boom;
    const bool isAfgebroken;
    std::optional<NsBestand::Stamboomkeuring> keuring; // of the tree file beside it
    const bool isGekeurd;
    std::set<eKwistelbestand>& beschadigd;
};
