#pragma once
#include "gedcom/clsGedcom.h"
#include <QSet>

class LaterVast;

// An import from file to tree: reads the GEDCOM file, makes or takes the tree, and sees to it that a stopped or failed
// import changes nothing. Works without a window; the dialog and the bench program use it.
//
//     GedcomImport invoer;
//     invoer.gedcom.opLog = ...;
//     if (invoer.lees(gedcompad)) // fails before anything has changed
//         invoer.naarNieuweStamboom(stamboompad);
class GedcomImport
{
public:
    ClsGedcom gedcom;     // its callbacks tell how it goes; its options last for one import
    bool gestopt = false; // the last import ended because its status was set to that

    // False: the log tells why.
    bool lees(const QString& gedcompad);
    // Into a new tree file, which is saved and becomes the open tree; call it while there is none. When it fails there
    // is still none, and a file that was there stays as it was. `inGeheugen` false: the record files are on disk all
    // the time.
    bool naarNieuweStamboom(const QString& stamboompad, bool inGeheugen = true);
    bool naarHuidigeStamboom(bool inGeheugen = true);

private:
    void vraagBestanden(const QString& text, const QString& gedcompad);
    bool importeer(std::uint32_t eerstePersoonId, bool inGeheugen);
    bool legVast(LaterVast& later); // the log tells when the disk refuses
    bool vervang(const QString& stamboompad);

    QSet<QString> bestandsmappen; // of the files that were linked
};
