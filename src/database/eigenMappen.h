#pragma once
#include <QStringList>

class ClsDatabase;

// A tree may come from anybody, and the folders and files that it names may then be private ones of the user. So this
// computer remembers, for each tree, which folders the user chose. The tree itself can't say it.
namespace EigenMappen
{
// Those from which files may go along in a backup, an export, a report or a tree that is split off: the folders that
// the user chose, and the one in which the tree lies, unless he keeps everything there. For Vreemdbestand::magMee,
// which everything asks that lets files out. Every thread may ask.
QStringList van(const ClsDatabase& boom);

// The folder came with this file: it lies beside it, and not in a folder where the user keeps everything.
bool kwamMee(const QString& map, const QString& bestand);

// The user chose this folder for the tree.
void kies(const QString& stamboompad, const QString& map);

// For a tree that has just been opened or imported: asks once about other folders from which it takes files. Those that
// the user refuses stay the tree's, and he sees the files in them; he may still choose them later. On the main thread.
void vraagVreemde(const ClsDatabase& boom);
bool isGeweigerd(const ClsDatabase& boom, const QString& map);
} // namespace EigenMappen
