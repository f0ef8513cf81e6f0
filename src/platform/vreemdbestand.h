#pragma once
#include <QString>
#include <QStringList>

// The judge of every path that somebody else may have written: in a tree, a GEDCOM file, a page or an archive, or by
// putting a file in a folder that he sent. Such a path may name any file of this computer.
namespace Vreemdbestand
{
// True: a regular file, no link, not hidden, that lies in one of these folders. Only then may the program copy it, pack
// it or show it to others. For a tree the folders are those of database/eigenMappen.h.
bool magMee(const QString& pad, const QStringList& mappen);

// A name in it begins with a dot: keys, settings, and what the system runs by itself.
bool heeftVerborgenDeel(const QString& pad);
} // namespace Vreemdbestand
