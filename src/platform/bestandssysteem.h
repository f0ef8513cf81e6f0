#pragma once
#include <QByteArray>
#include <QDateTime>
#include <QString>
#include <functional>
#include <vector>

class Bestandsstroom;

// The one place that talks to the disk about files as a whole. Paths are native ("/"); a "\" is turned here, just
// before the system is asked. Names are taken exactly: a name that comes from a tree, a template or a package and may
// differ in letter case goes through zoekBestand first.
namespace Bestandssysteem
{
QString metSchuineStrepen(const QString& pad); // every "\" turned
// The path for libraries that open files themselves.
QByteArray systeempad(const QString& pad);
// The path as it stands on disk: exactly, or else folder by folder without regard to case; unchanged when absent.
QString zoekBestand(const QString& pad);
// Absolute, without "..", "//" and symbolic links, also for a file that does not exist yet.
QString canoniek(const QString& pad);
bool zelfdeBestand(const QString& a, const QString& b);
bool ligtIn(const QString& pad, const QString& map);

bool bestaat(const QString& pad); // a file, links followed
bool mapBestaat(const QString& pad);
bool isKoppeling(const QString& pad); // a symbolic link, also one that leads nowhere
qint64 grootte(const QString& pad);   // -1 when there is none
// The disk that a path lies on, or would lie on; 0 when nobody knows.
quint64 schijf(const QString& pad);
QDateTime gewijzigdOp(const QString& pad);
void zetGewijzigdOp(const QString& pad, const QDateTime& tijd);

// File attributes: 0x80 normal, 0x01 read-only, 0x20 archive ("changed since the last save"), 0x02 hidden. Setting
// replaces all of them. Read-only is the owner's write bit, on files only; the archive mark is the owner's execute bit,
// so that it survives a crash, or a hidden file beside it on disks that keep no such bit (USB sticks). Only the writers
// of a tree's record files set that mark.
constexpr unsigned normaal = 0x80, alleenLezen = 0x01, archief = 0x20, verborgen = 0x02, ontbreekt = 0xFFFFFFFF;
unsigned attributen(const QString& pad); // `ontbreekt` when there is no such file
bool zetAttributen(const QString& pad, unsigned attributen);

// Lets the same people read a file as another one.
bool kopieerRechten(const QString& van, const QString& naar);

bool verwijder(const QString& pad);                                   // refuses a read-only file
[[nodiscard]] bool hernoem(const QString& oud, const QString& nieuw); // refuses an existing target; may cross disks
// Keeps time and attributes; never leaves half a file. Refuses a read-only target. A link to a folder stays a link.
[[nodiscard]] bool kopieer(const QString& bron, const QString& doel, bool nietOverschrijven);
bool maakMap(const QString& pad);      // one level
bool maakMappen(const QString& pad);   // with all parents
bool verwijderMap(const QString& pad); // only when empty

QByteArray inhoudVanBestand(const QString& pad); // all of it; raises when it cannot be read

// Puts a complete new file in place of another in one step. `schrijf` fills the new file; when it raises or the disk
// refuses, the old file stays as it was, the half-written one is removed, and the exception goes on. The new file keeps
// the attributes of the old one, a read-only file is replaced too, and what a link points to is replaced, not the link.
// Others who replace the same file wait for their turn: what `schrijf` reads from the old file is not overtaken.
// Without `meteenVast` the disk may take its time: enough for files that a crash of the program may not harm but that
// are made anew from others after a power cut.
void vervangBestand(const QString& pad, const std::function<void(Bestandsstroom&)>& schrijf, bool meteenVast = true);
void vervangBestand(const QString& pad, const QByteArray& inhoud, bool meteenVast = true);
// The last step alone: `nieuw` is complete; it is flushed and takes the name of `pad`, with its own attributes.
[[nodiscard]] bool vervangDoor(const QString& pad, const QString& nieuw);

// Why the system refused, from its error number: "de schijf is vol".
QString reden(int fout);

// True when another opener, in this process or another, holds the file. A missing file is free.
bool inGebruik(const QString& pad);

struct Ingang {
    QString naam;
    bool isMap = false;
    bool isVerborgen = false;
    bool isKoppeling = false; // a symbolic link
    qint64 grootte = 0;
    QDateTime gewijzigd; // in UTC
};
// Everything in a folder, hidden entries too, without "." and "..", by name. Links to folders count as files, so that a
// walk never leaves the folder. Raises when the folder can't be read; one that isn't there is empty.
std::vector<Ingang> inhoudVanMap(const QString& map);
// The same for who only looks around, or cleans up what he can: a folder that is closed to him holds nothing for him.
std::vector<Ingang> leesbareInhoud(const QString& map);

// Holds a file locked for as long as it lives; the system lets go when the process dies.
class Slot
{
public:
    ~Slot() { geefVrij(); }
    bool neem(const QString& pad); // creates the file when it is missing; false when somebody has it
    void geefVrij();
    bool vast() const { return fd >= 0; }
    bool isOp(const QString& pad) const; // the file under this name is still the one that is held
    Slot() = default;
    Slot(const Slot&) = delete;
    Slot& operator=(const Slot&) = delete;

private:
    int fd = -1;
};
} // namespace Bestandssysteem
