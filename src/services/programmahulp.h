#pragma once
#include <QSize>
#include <QString>
#include <cstdint>

// Small things that many rooms share.

// Different for every call, and from those of earlier runs. For relation ids and unique names.
std::uint32_t volgendUniekNummer();

// The size fitted into a box, in proportion and truncated; a side of -1 gives the box itself.
QSize pasInKader(QSize maat, QSize kader);

// Settings profiles in the program folder.
int telIniBestanden();

// Paths of media and reports may hold "$MATERIAAL" and "$KWISTEL1" to "$KWISTEL4", and parts between "[*" and "*]".
enum eMarkeringen { markeringenWeg = 0, markeringenTonen = 1, markeringenLaten = 2 };
QString vervangPadMacros(const QString& text, int markeringen, bool leeg = false);

// Where new versions are, as a message names it.
QString downloadadres();

// Whether the download page of the program tells of a version newer than the running one. Asks the web: not on the
// main thread.
bool nieuwereVersieBeschikbaar();
