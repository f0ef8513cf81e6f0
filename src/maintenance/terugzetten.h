#pragma once
#include <QStringList>
#include <functional>
#include <map>

class ClsDatabase;

// Restoring a backup archive, on the main thread, in the order of these functions. An archive may be damaged or made
// up: nothing is written outside the two folders, a tree file gives way only to a whole one, in one step, and a media
// file to none.
struct Terugzetting {
    QString archief;
    QString stamboompad;                     // what the restored tree will be called
    QString materiaalmap;                    // with its closing separator
    bool stamboom = true, materiaal = false; // what is to be restored
    // Where in that folder each media file of the archive has come: another picture may have had its name.
    std::map<QString, QString> geplaatst = {};
};

// The name of the tree file in the archive, empty when there is none. Both raise when it can't be read.
QString stamboombestandInVeiligheidskopie(const QString& archief);
bool bevatMateriaal(const QString& archief);

// In the folder for trees, under the name of the archive; another tree that has this name already keeps it.
QString voorgesteldeStamboom(const QString& archief);

// Before the open tree is closed. False: the user has been told why not, or does not want it after all.
bool kanTerugzetten(const Terugzetting& opdracht);
bool ruimteVoorTerugzetten(const Terugzetting& opdracht); // makes the folders too
bool schijfruimteVoorTerugzetten(const QString& map, qint64 bytes);

// Raises when the tree could not be restored. Answers why other files were left out; the user has been told of them.
// `opLog` sees every line for the log, the detailed ones too.
QStringList veiligheidskopieTerugzetten(Terugzetting& opdracht, const std::function<void(const QString&)>& opLog = {});

// Gives the restored tree, which is open now, its media folder with the new names in it, and saves it.
bool bewaarTeruggezet(ClsDatabase& boom, const Terugzetting& opdracht);

// The open tree kept its own file, and got back media only. When the archive is of this very tree, it finds there what
// it missed, and takes that folder when its own is gone. A picture that it still has stays.
void geefTerugWatOntbrak(ClsDatabase& boom, const Terugzetting& opdracht);

// Tells the user that the restore has failed, with the reason when there is one.
void meldTerugzettenMislukt(const QString& reden = {});
