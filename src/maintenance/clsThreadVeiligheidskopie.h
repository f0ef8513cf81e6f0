#pragma once
#include "platform/clsThread.h"
#include <QSet>
#include <QStringList>
#include <map>

class ClsDatabase;

// Writes a backup archive of the tree file as it was last saved, with the tree's log and perhaps its media. It is made
// on the main thread and copies there what it needs of the tree, so the user may go on working. An archive of the same
// name stays until the new one is whole. It stays for good, and the new one gets another name, when that lacks pictures
// or holds a damaged tree, and when the two are of different trees.
class ClsThreadVeiligheidskopie : public ClsThread
{
public:
    // Closes the tree's log, which goes into the archive; `rondAf` opens it again.
    ClsThreadVeiligheidskopie(ClsDatabase& boom, const QString& bestandsnaam, bool metMateriaal);
    ~ClsThreadVeiligheidskopie() override;

    std::function<void(int positie, int maximum)> opVoortgang; // called on the main thread; set it before the start
    // On a full disk the oldest automatic copies of this tree may give way. Set it before the start too.
    bool magOudeOpruimen = false;
    void stop() { Terminate(); }

    // On the main thread, once the thread has ended. After a whole archive the log begins anew; otherwise it goes on,
    // and the user hears of a failure.
    void rondAf();
    bool isGelukt() const { return gelukt; }
    QString archief() const { return bestandsnaam; }

private:
    void Execute() override;
    void schrijfArchief(const std::map<QString, QString>& mee);
    bool ruimOudsteOp() const;
    std::map<QString, QString> kiesMateriaal(); // the files by their names in the archive
    void kiesNaam();
    void toonVoortgang(double deel);

    const QString gevraagd, stamboomnaam, stamboompad, logpad;
    const QByteArray stamboom; // see Archiefindeling::stamboomIn
    const bool isBeschadigd, metMateriaal;
    bool isVanAnder = false; // the archive that was there already
    QString bestandsnaam;    // the one asked for, unless that archive has to stay
    QStringList eigenMappen;
    std::vector<std::pair<QString, bool>> materiaal; // the stored paths, and whether the tree still shows them
    QSet<QString> gemist;                            // the names in the archive that files of them would have had
    QStringList overgeslagen;                        // why they are not in it
    int maximum = 2;
    std::chrono::steady_clock::time_point getoond;
    bool gelukt = false;
    QString fout;
};

// The archive that is made when a tree is closed: in the backup folder, with date and time behind the tree's name.
QString automatischeKopienaam(const QString& stamboomnaam);
// Deletes the oldest of those of the same tree, until as many are left as the user wants to keep; never `nieuwste`.
void ruimAutomatischeKopieenOp(const QString& nieuwste, const QString& stamboomnaam);
