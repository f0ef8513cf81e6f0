#pragma once
#include <QString>

// The standard templates travel inside the program: everything under resources/sjablonen, laid out as the folder
// "Kwistel-sjablonen". At each start this puts them there. A missing file is written; an older one is renewed only when
// it still is what the program once wrote, so that a file which the user changed or made is never overwritten.
// Raises when the disk refuses.
void plaatsStandaardsjablonen(const QString& bron = QStringLiteral(":/sjablonen"));
