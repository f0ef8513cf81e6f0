#pragma once
#include <QStringList>

class ClsDatabase;
class ClsPersoonHoofdvenster;

// For testers: the media of the person in the main window and the links around that person, as they are stored. The
// lines are laid out for a font of fixed width.
QStringList dumpVenster(const ClsDatabase& stamboom, const ClsPersoonHoofdvenster& getoond);
