#pragma once
#include "storage/bestandsoorten.h"
#include <QString>
#include <functional>
#include <vector>

// How an open tree lies on disk: a work folder beside the tree file, with the per-tree INI file, the 48 record files
// and the lock file "HK", which the program that has the tree open holds locked.

struct KwistelbestandInformatie {
    QString pad;
    std::uint32_t grootte; // expected, in bytes
};

namespace NsBestand
{
// The work folder of a tree file, without closing separator. Opening, closing and the in-use test all ask it here.
QString werkmapVanStamboom(const QString& stamboompad);
QString slotbestandVanWerkmap(const QString& werkmap);

bool mapBestaat(const QString& pad);
// Some running copy of the program, perhaps this one, has the tree open.
bool stamboomInGebruik(const QString& stamboompad);
// The same, but not when it is the tree that this program has open; `eigenStamboompad` is empty when there is none.
bool stamboomInAndereSessieGeopend(const QString& eigenStamboompad, const QString& stamboompad);

// For every place that writes a file under a name that somebody chose: true when the name leads to a tree that some
// copy of the program has open, also through another spelling or a symbolic link. The user has been told then.
bool weigerOpenStamboom(const QString& pad);
// What it tells; empty when the file may be written.
QString bezwaarOpenStamboom(const QString& pad);

// The path of a record file; `basispad` is the work folder, a separator and the tree's name.
QString deelbestand(const QString& basispad, eKwistelbestand soort);

// The 49 files of a tree in the order of the tree file, the INI file first, each with the size that the open tree
// expects; `grootteVan` asks the record file of a kind for it. Raises when the INI file cannot be read.
std::vector<KwistelbestandInformatie>
geefDeelbestanden(const QString& map, const QString& naam,
                  const std::function<std::uint32_t(eKwistelbestand)>& grootteVan);
bool alleDeelbestandenAanwezig(const QString& map, const QString& naam);
} // namespace NsBestand
