#pragma once
#include "services/meldingen.h"
#include <QString>
#include <functional>

class ClsDatabase;

// An export from tree to file: completes the name, asks before it replaces a file, and sees to it that a failed export
// leaves an earlier file whole. Works without a window, on the main thread; the dialog and the bench program use it.
//
// It writes the persons in the view of the tree's person list, as far as the calling thread may see them.
class GedcomExport
{
public:
    enum Uitkomst { geschreven, afgebroken, mislukt };

    explicit GedcomExport(ClsDatabase& boom) : boom(boom) {}

    std::function<void(int maximum, int positie)> opVoortgang; // also the moment to let a window work

    // Set while it runs, it ends the export: an earlier file stays as it was.
    bool stoppen = false;

    // When it fails the user has been told why. `vooraf` answers the question whether to replace.
    Uitkomst exporteer(const QString& naam, Vooraf vooraf = {});

    int aantalPersonen = 0, aantalFamilies = 0; // in the written file
    int aantalVerminkt = 0;                     // texts in it that lost characters

private:
    void toonVoortgang(int maximum, int positie);
    void schrijfBestand(const QString& pad, const QString& kopiemap); // with a folder for them the media are copied too

    ClsDatabase& boom;
};
