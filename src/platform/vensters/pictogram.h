#pragma once
#include <QIcon>

// The program's icons, one family of line drawings: resources/iconen/NAAM.svg, named in kwistel.qrc.
QIcon pictogram(const char* naam);
QPixmap pictogram(const char* naam, int grootte); // sharp on every screen
