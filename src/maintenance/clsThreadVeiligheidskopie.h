#pragma once
#include "platform/clsThread.h"
#include <QStringList>

class ClsDatabase;
class ZipSchrijver;

// Writes a backup archive of the tree file as it was last saved, with the tree's log and perhaps its media. It is made
// on the main thread and copies there what it needs of the tree, so the user may go on working. An archive of the same
// name stays until the new one is whole.
class ClsThreadVeiligheidskopie : public ClsThread
{
public:
    // Closes the tree's log, which goes into the archive; `rondAf` opens it again.
    ClsThreadVeiligheidskopie(ClsDatabase& boom, const QString& bestandsnaam, bool metMateriaal);
    ~ClsThreadVeiligheidskopie() override;

    std::function<void(int positie, int maximum)> opVoortgang; // called on the main thread; set it before the start
    void stop() { Terminate(); }

    // On the main thread, once the thread has ended. After a whole archive the log begins anew; otherwise it goes on,
    // and the user hears of a failure.
    void rondAf();
    bool isGelukt() const { return gelukt; }

private:
    void Execute() override;
    void voegMateriaalToe(ZipSchrijver& zip);
    void toonVoortgang(double deel);

    const QString bestandsnaam, stamboomnaam, stamboompad, logpad;
    QString materiaalmap;
    QStringList eigenMappen;
    QStringList materiaal;    // the stored paths
    QStringList overgeslagen; // why files of them are not in the archive
    int maximum = 2;
    std::chrono::steady_clock::time_point getoond;
    bool gelukt = false;
    QString fout;
};

// The archive that is made when a tree is closed: in the backup folder, with date and time behind the tree's name.
QString automatischeKopienaam(const QString& stamboomnaam);
// Deletes the oldest of those of the same tree, until as many are left as the user wants to keep; never `nieuwste`.
void ruimAutomatischeKopieenOp(const QString& nieuwste, const QString& stamboomnaam);
