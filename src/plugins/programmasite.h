#pragma once
#include <QString>

// Whether the download page of the program tells of a version newer than the running one. Asks the web: not on the
// main thread.
bool nieuwereVersieBeschikbaar();
