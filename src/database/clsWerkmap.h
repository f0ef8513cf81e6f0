#pragma once
#include "platform/bestandssysteem.h"
#include "storage/bestandsoorten.h"
#include <QString>
#include <set>

struct ClsDatabaseHeader;

// The folder into which a tree is unpacked while it is open. Whoever works in it holds its lock file "HK" for as long
// as he does; the folder of another session is never touched.
class ClsWerkmap
{
public:
    explicit ClsWerkmap(const QString& map) : map(map) {}

    // A link is no folder of ours, whatever it leads to.
    bool bestaat() const { return Bestandssysteem::mapBestaat(map) && !Bestandssysteem::isKoppeling(map); }
    bool neem(); // the folder as it was left behind; false when another session has it
    // A folder that somebody sent may hold links, and working in it would change the files that they lead to. It gets a
    // name under which nobody takes it for a work folder; the path, empty when that failed.
    bool heeftKoppelingen() const;
    QString weerVreemde() const;
    // Programs that keep snapshots give our files a second name elsewhere. Those become files of their own before we
    // write, so that the snapshot stays as it was. False, with an error number, when the disk refuses.
    [[nodiscard]] bool maakLos() const;
    enum class Gemaakt { ja, bezet, nee };
    Gemaakt maak(); // a new one
    bool isEigen() const { return slot.vast(); }
    // Somebody deleted the folder, or its lock, while we work in it.
    bool isWeg() const;
    bool maakOpnieuw(); // false when it can't be made, or another session was first

    // All of these ask that the folder is ours, and do nothing otherwise.
    void laatLos() { slot.geefVrij(); } // the folder stays
    void verwijder();                   // with everything in it, unless another program still reads there
    // Makes room, and a tree file of what is in the folder, which the user can open. Its path, or that of the folder
    // when the disk has no room for it; empty when the folder had to stay.
    QString zetTerzijde();
    QString terzijde; // its last answer

    // The user gives up what he changed since the last save. When this run is cut off, the next start finds nothing.
    static void vergeetWijzigingen(const QString& map);

    // The fingerprint of the tree file that this folder was unpacked from or last saved to; empty when not known.
    // During a save two, on two lines: that of the file that stands there, and that of the one that takes its place.
    QByteArray herkomst() const;
    void zetHerkomst(const QByteArray& vingerafdruk);

    // The tree record, for who has to do without the tree file: with another identity the tree would not know its own
    // backups. False: there is none.
    void onthoudKop(const ClsDatabaseHeader& kop) const;
    bool leesKop(ClsDatabaseHeader& kop) const;

    // The state before a long job, kept in a folder inside this one. A copy that was still there when a session ended
    // tells that the job never did.
    [[nodiscard]] bool onthoudStand(); // false: errno tells why, here and below
    bool heeftStand() const { return Bestandssysteem::mapBestaat(stand()); }
    void vergeetStand();
    [[nodiscard]] bool zetStandTerug();

    // Another tree file stands there now, perhaps one that is still arriving. Everybody may ask, and let the next save
    // replace that file because the user wants it. `alleenHele`: one that is cut short doesn't count, because this
    // folder may be the last good copy.
    bool isVervangen(const QString& stamboompad, bool alleenHele = false) const;
    void laatVervangen() const;

    // Before the files of an interrupted session are read: those without the mark of changes are those of the last
    // save. Where such a file is another one, that comes back.
    void zetOngewijzigdeTerug(const QString& stamboompad, const QString& basispad);

    // What is known of damage to the record files in it: see Schadeonderzoek.
    bool gekeurd = false; // the tree file told what they should be
    std::set<eKwistelbestand> beschadigd;

private:
    bool anderenLezen() const;
    bool isVanAnder() const;
    QString stand() const { return map + QStringLiteral("/vooraf"); }

    const QString map;
    QByteArray laatsteHerkomst; // for a folder that is made again
    Bestandssysteem::Slot slot;
};
