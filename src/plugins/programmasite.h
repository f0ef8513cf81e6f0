#pragma once
#include <functional>

// Whether the download page of the program tells of a version newer than the running one. Asks the web: not on the
// main thread. `moetStoppen` ends the request early.
bool nieuwereVersieBeschikbaar(const std::function<bool()>& moetStoppen);
