#pragma once
#include "platform/zipArchief.h"
#include "storage/clsDatabaseHeader.h"

// What the entries of a backup archive (".kwx") are: the tree file, its log, and media files under their path in the
// media folder. Whoever writes, restores or describes such an archive asks it here. For every thread.
struct Archiefindeling {
    explicit Archiefindeling(const ZipLezer& archief);

    int stamboom = -1, log = -1; // numbers of entries; -1 when there is none
    std::vector<int> overige;    // other trees and logs beside those two
    std::vector<int> materiaal;  // all the rest
    bool isOudeIndeling = false; // of version 6 and before, with the record files in a folder "genealogie"

    static bool isStamboom(const QString& naam); // by its extension
    // Which tree an archive is of, whatever either is called: two may have the same name. Empty when it can't tell.
    static QByteArray stamboomIn(const QString& archief);
    static QByteArray stamboomVan(const ClsDatabaseHeader& kop);
    // The same path below the media folder, when it begins with one of the names that stand for a folder.
    static QString zonderMacro(const QString& pad);
    // The entry name for a stored media path. A file that lies elsewhere gets one below the media folder, where it
    // comes back.
    static QString materiaalnaam(const QString& pad);
};
