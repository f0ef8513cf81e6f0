#pragma once
#include <QString>

// Paths of media and reports may hold "$MATERIAAL" and "$KWISTEL1" to "$KWISTEL4", and parts between "[*" and "*]".
// The macros stand for the folders in the properties of the open tree. For every thread.
enum eMarkeringen { markeringenWeg = 0, markeringenTonen = 1, markeringenLaten = 2 };
QString vervangPadMacros(const QString& text, int markeringen, bool leeg = false);
