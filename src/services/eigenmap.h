#pragma once
#include <QString>

// Folders that the program makes for itself. They alone may be deleted with everything in them. What lies anywhere else
// goes by a list of what the program wrote there: see leverlijst.h.
namespace Eigenmap
{
// A file of this name in a folder tells that it is the program's own, also to a later run. It is the lock of whoever
// works in that folder.
inline const QString merk = QStringLiteral("HK");

// One level. False when the disk refuses, or when there is something of that name: errno is EEXIST then.
bool maak(const QString& map);

// This run made it or it bears the mark, or it lies directly in such a folder.
bool isEigen(const QString& map);

// Deletes such a folder. Of a link only the link goes. Any other folder stays as it is, and the answer is false.
bool verwijder(const QString& map);

// The user chose this path to save something there. When that is a folder of ours, or lies in one, it is his from now
// on.
void geefAanGebruiker(const QString& pad);
} // namespace Eigenmap
