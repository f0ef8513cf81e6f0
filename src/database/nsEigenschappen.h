#pragma once
#include <QString>
#include <cstdint>
#include <vector>

// A bookmark: a person shown as a tab of the main window.
struct ClsBladwijzer {
    static constexpr std::int32_t vensterkleur = -16777208; // the system's colour for window text

    std::int32_t persoonId = 0;
    QString titel;
    std::int32_t kleur = vensterkleur; // 0x00BBGGRR, or a system colour with the top byte set
    bool vast = false;                 // marked not to be removed
    bool isNaamregel = true;

    bool operator==(const ClsBladwijzer&) const = default;
};

// What a tree carries beside its records: one set, that of the tree whose properties were read or reset last. It
// travels in an INI file inside the tree file. Main thread only; whoever changes a value also tells the open tree that
// it changed (ClsDatabase::gewijzigd, or bladwijzersGewijzigd for the bookmarks).
namespace NsEigenschappen
{
constexpr int aantalEigenMappen = 4;
constexpr int meesteGeneraties = 62; // the numbers of their ancestors still fit in 64 bits

struct Waarden {
    int MaxMainScreen = 3;              // highest degree of the relatives that the main window shows
    int MaxRelationScreen = 3;          // generations of the kinship window
    QString Files;                      // the media folder, "$MATERIAAL"; a full path, or empty
    QString FilesElders;                // what stands there when it is none on this computer, as "C:\Foto's"
    QString Kwistel[aantalEigenMappen]; // "$KWISTEL1" to "$KWISTEL4"
    int Reference = 0;                  // id of the reference person, 0 for none
    std::vector<ClsBladwijzer> bladwijzers;

    bool operator==(const Waarden&) const = default;
};
extern Waarden waarden;
extern bool bladwijzersGewijzigd;

// Worker threads read the folders, and nothing else, through `mappen`. The folders are therefore only changed through
// `vervang`, which takes the same mutex.
Waarden mappen(); // with Files and Kwistel filled
void vervang(Waarden nieuwe);

void bewaar(const QString& pad); // replaces the file in one step and leaves it read-only; raises when that fails
void lees(const QString& pad);   // a missing file or key gives the default
void standaardwaarden();
} // namespace NsEigenschappen
