#pragma once
#include "clsPlugin.h"

// What every start does with folders, on the main thread and before a tree is opened. Nothing here shows a message; a
// file that is missing or cannot be deleted is passed over.

// Tidies away what an update and older versions left beside the program, and moves what is still needed. Raises only
// when the changed preferences cannot be written.
void migreerMappen();
void maakGebruikersmappen();

// Moves a file or folder to where the reports of older versions are kept. They aren't deleted: a user's own may be
// among them.
void bergSjablonenOp(const QString& pad);

// Outdated bonus reports wait here until the new ones are installed.
QString oudeBonusmap();
ClsPlugin bonuspakket(); // without a `download` while the program's web site is not set
