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
