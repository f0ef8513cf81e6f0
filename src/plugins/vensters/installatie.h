#pragma once
#include "plugins/clsPlugin.h"
#include <functional>

class QLabel;
class QProgressBar;

// What the manager and the update dialog share of an installation.

// Closes the tree, starts the program anew with these arguments and ends this run; false when the tree stays open.
using Herstart = std::function<bool(const QStringList& argumenten)>;

// Returns when every package has been tried. Meanwhile the controls follow the work and the user can do nothing.
// `totaal` may be null.
void installeerEnWacht(Pakketlijst& lijst, QLabel* naam, QProgressBar* download, QProgressBar* uitpakken,
                       QProgressBar* totaal);

void meldProgrammaNietVervangen(const QString& reden = {});
// `opmerking` ends the question; it is translated here.
bool vraagOmHerstart(const ClsPlugin& programma, const QString& opmerking);
