#pragma once
#include "services/geheimeTekst.h"
#include "storage/clsBestandMetTekstrecords.h"

// Paths of media and reports may hold "$MATERIAAL" and "$KWISTEL1" to "$KWISTEL4", and parts between "[*" and "*]".
// The macros stand for the folders in the properties of the open tree. For every thread.
enum eMarkeringen { markeringenWeg = 0, markeringenTonen = 1, markeringenLaten = 2 };
QString vervangPadMacros(const QString& text, int markeringen, bool leeg = false);

// Where the file of a media item lies, from the path that the tree stores: macros filled in, a relative path put behind
// the media folder, and the letter case as it is on disk. A path with a drive letter, from another system, stays as it
// is.
QString materiaalpad(const QString& opgeslagen);

// The other way: what a tree stores for a file that lies in this media folder.
QString opgeslagenPad(const QString& pad, const QString& materiaalmap);

// Stores such a path and answers its text id, 0 when that failed. The text list may take texts that differ only in case
// for one; two files that do so stay two.
std::uint32_t bewaarMateriaalpad(ClsTekstlijst& teksten, const QString& opgeslagen);
