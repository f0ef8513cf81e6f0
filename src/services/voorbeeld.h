#pragma once
#include <QString>
#include <functional>

// The door to the preview window for the floors below it. The main window puts its previews behind it, a test its own
// function. For the main thread only.

// Gets an HTML file that the program has just written. The file's folder is the viewer's from then on, to delete.
using Overzichtstoner = std::function<void(const QString& bestand)>;

// Answers the former one. Empty: none.
Overzichtstoner zetOverzichtstoner(Overzichtstoner toner);

// False when there is nobody to show it.
bool toonInternOverzicht(const QString& bestand);
