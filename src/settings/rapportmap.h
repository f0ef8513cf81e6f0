#pragma once
#include <QString>

// Makes a new, numbered folder in the report output folder and answers it with a closing separator. Nobody else has
// it, not even another running copy of the program, so that it may be deleted whole. Raises when the disk refuses.
QString maakVerseRapportmap();
