#pragma once
#include <QString>

// Paths of media and reports may hold "$MATERIAAL" and "$KWISTEL1" to "$KWISTEL4", and parts between "[*" and "*]".
// The macros stand for the folders in the properties of the open tree. For every thread.
enum eMarkeringen { markeringenWeg = 0, markeringenTonen = 1, markeringenLaten = 2 };
QString vervangPadMacros(const QString& text, int markeringen, bool leeg = false);
QString zonderFacultatief(const QString& text); // without the marked parts, nested ones too

// Where the file of a media item lies, from the path that the tree stores: macros filled in, a relative path put behind
// the media folder, and the letter case as it is on disk. A path with a drive letter, from another system, stays as it
// is.
QString materiaalpad(const QString& opgeslagen);
