#pragma once

// Long work on the main thread lets the program breathe with these. They do nothing on a worker.

// Repaints and timers; no keys and no mouse, so that no second command starts inside the first.
void verwerkBerichten();

// The same for inner loops: does its work at most fifty times a second, so that it may be called for every line or
// record. With input only from a modal window, whose Cancel button must work.
void verwerkBerichtenSoms(bool metInvoer = false);
