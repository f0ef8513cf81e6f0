#include "bestandssysteem.h"
#include "bestandsslot.h"
#include "buitenwereld.h"
#include "diagnose.h"
#include "latervast.h"
#include "stroom.h"
#include "uitzondering.h"
#include <QDir>
#include <QFileInfo>
#include <cerrno>
#include <dirent.h>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

using Bestandssysteem::metSchuineStrepen;

namespace
{
QByteArray systeem(const QString& pad)
{
    return metSchuineStrepen(pad).toUtf8();
}

bool bekijk(const QString& pad, struct stat& info)
{
    return ::stat(systeem(pad).constData(), &info) == 0;
}

// In UTC: for a local time the system looks at the time zone file, several times for each file of a folder.
QDateTime tijdVan(const struct stat& info)
{
    return QDateTime::fromMSecsSinceEpoch(info.st_mtim.tv_sec * 1000 + info.st_mtim.tv_nsec / 1000000, Qt::UTC);
}

// Flushes a file or folder to disk.
bool legVast(const QString& pad)
{
    if (LaterVast::neemOver(metSchuineStrepen(pad)))
        return true;
    const int fd = ::open(systeem(pad).constData(), O_RDONLY | O_CLOEXEC);
    if (fd < 0)
        return false;
    const bool gelukt = buitenwereld().naarSchijf(fd) == 0;
    ::close(fd);
    return gelukt;
}

// A rename is on disk only when its folder is. Some network disks can't flush a folder; nothing is lost by trying.
void legMapVast(const QString& bestand)
{
    if (!LaterVast::neemOver(metSchuineStrepen(bestand)))
        legVast(QFileInfo(metSchuineStrepen(bestand)).absolutePath());
}

// Bears the archive mark on disks that have no execute bit.
QByteArray merkbestand(const QString& pad)
{
    const QFileInfo info(metSchuineStrepen(pad));
    return (info.path() + QStringLiteral("/.") + info.fileName() + QStringLiteral(".gewijzigd")).toUtf8();
}

void verhuisMerk(const QString& van, const QString& naar)
{
    ::rename(merkbestand(van).constData(), merkbestand(naar).constData());
}

// Some disks of other systems (exFAT, NTFS) give every file the execute bits of everybody and take none of them back.
// There the owner's bit tells nothing.
bool kentMerkbit(const struct stat& info)
{
    return !(info.st_mode & (S_IXGRP | S_IXOTH));
}

// Answers the error number when the folder can't be read to its end; 0 also when there is none.
int voorElkeNaam(const QString& map, const std::function<void(const QString&)>& functie)
{
    const std::unique_ptr<DIR, int (*)(DIR*)> lijst(
        buitenwereld().openMap(systeem(map.isEmpty() ? QStringLiteral(".") : map)), ::closedir);
    if (!lijst)
        return errno == ENOENT || errno == ENOTDIR ? 0 : errno;
    for (;;) {
        errno = 0;
        const dirent* const ingang = ::readdir(lijst.get());
        if (!ingang)
            return errno;
        if (std::strcmp(ingang->d_name, ".") != 0 && std::strcmp(ingang->d_name, "..") != 0)
            functie(QString::fromUtf8(ingang->d_name));
    }
}
} // namespace

QString Bestandssysteem::metSchuineStrepen(const QString& pad)
{
    return pad.contains(u'\\') ? QString(pad).replace(u'\\', u'/') : pad;
}

QByteArray Bestandssysteem::inhoudVanBestand(const QString& pad)
{
    Geheugenstroom inhoud;
    inhoud.laadUitBestand(pad);
    return inhoud.bytes();
}

QByteArray Bestandssysteem::systeempad(const QString& pad)
{
    return systeem(pad);
}

QString Bestandssysteem::reden(int fout)
{
    switch (fout) {
    case EWOULDBLOCK:
        return QStringLiteral("in gebruik");
    case ENOENT:
        return QStringLiteral("bestaat niet");
    case EEXIST:
        return QStringLiteral("bestaat al");
    case EACCES:
    case EPERM:
        return QStringLiteral("geen toegang");
    case EROFS:
        return QStringLiteral("de schijf is alleen-lezen");
    case ENOSPC:
    case EDQUOT:
        return QStringLiteral("de schijf is vol");
    case EISDIR:
        return QStringLiteral("is een map");
    case ENODEV:
        return QStringLiteral("is geen gewoon bestand");
    case ELOOP:
        return QStringLiteral("is een koppeling");
    case ENAMETOOLONG:
        return QStringLiteral("de naam is te lang");
    case EIO:
        return QStringLiteral("de schijf geeft een fout");
    default:
        return QString::fromLocal8Bit(std::strerror(fout));
    }
}

QString Bestandssysteem::zoekBestand(const QString& gevraagd)
{
    const QString pad = metSchuineStrepen(gevraagd);
    struct stat info {
    };
    if (pad.isEmpty() || bekijk(pad, info))
        return pad;
    QString gevonden = pad.startsWith(u'/') ? QStringLiteral("/") : QString();
    for (const QString& deel : pad.split(u'/', Qt::SkipEmptyParts)) {
        const QString exact = gevonden + deel;
        if (bekijk(exact, info)) {
            gevonden = exact + u'/';
            continue;
        }
        QString treffer;
        voorElkeNaam(gevonden, [&](const QString& naam) {
            // Of several that differ in case the first by name, so that the answer is always the same.
            if (naam.compare(deel, Qt::CaseInsensitive) == 0 && (treffer.isEmpty() || naam < treffer))
                treffer = naam;
        });
        if (treffer.isEmpty())
            return pad;
        gevonden += treffer + u'/';
    }
    if (!pad.endsWith(u'/'))
        gevonden.chop(1);
    return gevonden;
}

QString Bestandssysteem::canoniek(const QString& gevraagd)
{
    // The part that exists is resolved by the system, the rest is taken as written. ".." is left to the system too:
    // behind a link it means the parent of what the link points to.
    QString pad = metSchuineStrepen(gevraagd);
    if (!pad.startsWith(u'/'))
        pad = QDir::currentPath() + u'/' + pad;
    QString rest;
    for (int stappen = 0; stappen < 1000; ++stappen) {
        if (char* bestaand = ::realpath(pad.toUtf8().constData(), nullptr)) {
            const QString gevonden = QString::fromUtf8(bestaand);
            std::free(bestaand);
            return rest.isEmpty() ? gevonden : QDir::cleanPath(gevonden + rest);
        }
        while (pad.size() > 1 && pad.endsWith(u'/'))
            pad.chop(1);
        const qsizetype streep = pad.lastIndexOf(u'/');
        char doel[4096];
        const ssize_t lengte = ::readlink(pad.toUtf8().constData(), doel, sizeof doel);
        if (lengte > 0) { // a link to what does not exist yet: that is where a new file would come
            const QString wijzer = QString::fromUtf8(doel, lengte);
            pad = wijzer.startsWith(u'/') ? wijzer : pad.left(streep + 1) + wijzer;
            continue;
        }
        rest = pad.mid(streep) + rest;
        pad = streep <= 0 ? QStringLiteral("/") : pad.left(streep);
    }
    return QDir::cleanPath(pad + rest); // links in a circle
}

bool Bestandssysteem::zelfdeBestand(const QString& a, const QString& b)
{
    struct stat infoA {
    }, infoB{};
    if (bekijk(a, infoA) && bekijk(b, infoB))
        return infoA.st_dev == infoB.st_dev && infoA.st_ino == infoB.st_ino;
    return canoniek(a) == canoniek(b);
}

bool Bestandssysteem::ligtIn(const QString& pad, const QString& map)
{
    QString buiten = canoniek(map);
    if (!buiten.endsWith(u'/'))
        buiten += u'/';
    return canoniek(pad).startsWith(buiten);
}

bool Bestandssysteem::bestaat(const QString& pad)
{
    struct stat info {
    };
    return !pad.isEmpty() && bekijk(pad, info) && S_ISREG(info.st_mode);
}

bool Bestandssysteem::mapBestaat(const QString& pad)
{
    struct stat info {
    };
    return !pad.isEmpty() && bekijk(pad, info) && S_ISDIR(info.st_mode);
}

bool Bestandssysteem::isKoppeling(const QString& pad)
{
    QByteArray naam = systeem(pad);
    while (naam.size() > 1 && naam.endsWith('/')) // which would mean what the link leads to
        naam.chop(1);
    struct stat info {
    };
    return ::lstat(naam.constData(), &info) == 0 && S_ISLNK(info.st_mode);
}

qint64 Bestandssysteem::grootte(const QString& pad)
{
    struct stat info {
    };
    return bekijk(pad, info) && !S_ISDIR(info.st_mode) ? info.st_size : -1;
}

quint64 Bestandssysteem::schijf(const QString& pad)
{
    struct stat info {
    };
    for (QString map = canoniek(pad);; map = QFileInfo(map).path())
        if (bekijk(map, info))
            return info.st_dev;
        else if (map.size() <= 1)
            return 0;
}

QDateTime Bestandssysteem::gewijzigdOp(const QString& pad)
{
    struct stat info {
    };
    return bekijk(pad, info) ? tijdVan(info).toLocalTime() : QDateTime();
}

void Bestandssysteem::zetGewijzigdOp(const QString& pad, const QDateTime& tijd)
{
    const qint64 ms = tijd.toMSecsSinceEpoch();
    const timespec tijden[2] = {{0, UTIME_OMIT}, {time_t(ms / 1000), long(ms % 1000) * 1000000}};
    if (tijd.isValid() && ms >= 0)
        ::utimensat(AT_FDCWD, systeem(pad).constData(), tijden, 0);
}

unsigned Bestandssysteem::attributen(const QString& pad)
{
    struct stat info {
    };
    if (!bekijk(pad, info))
        return ontbreekt;
    if (S_ISDIR(info.st_mode))
        return 0x10;
    const bool gemerkt =
        (kentMerkbit(info) && (info.st_mode & S_IXUSR)) || ::access(merkbestand(pad).constData(), F_OK) == 0;
    const unsigned bits = (info.st_mode & S_IWUSR ? 0 : alleenLezen) | (gemerkt ? archief : 0);
    return bits ? bits : normaal;
}

bool Bestandssysteem::zetAttributen(const QString& pad, unsigned nieuw)
{
    struct stat info {
    };
    if (!bekijk(pad, info))
        return true;
    if (S_ISDIR(info.st_mode))
        return true; // taking write permission from a folder would forbid making files in it
    const bool merkbit = kentMerkbit(info);
    const auto probeer = [&](bool metMerk) {
        // What others may do stays as it is.
        unsigned rechten = info.st_mode & 07777 & ~unsigned(S_IWUSR | (merkbit ? S_IXUSR : 0));
        rechten |= (nieuw & alleenLezen ? 0 : S_IWUSR) | (metMerk ? S_IXUSR : 0);
        return rechten == (info.st_mode & 07777) || buitenwereld().zetRechten(systeem(pad), rechten) == 0;
    };
    if (!(nieuw & archief)) {
        ::unlink(merkbestand(pad).constData());
        return probeer(false);
    }
    if (merkbit && probeer(true))
        return true;
    const int merk = buitenwereld().openBestand(merkbestand(pad), O_WRONLY | O_CREAT, 0666);
    if (merk < 0)
        return false;
    ::close(merk);
    return probeer(false);
}

bool Bestandssysteem::kopieerRechten(const QString& van, const QString& naar)
{
    struct stat info {
    };
    return bekijk(van, info) && buitenwereld().zetRechten(systeem(naar), info.st_mode & 0777) == 0;
}

bool Bestandssysteem::verwijder(const QString& pad)
{
    const unsigned nu = attributen(pad);
    if (nu != ontbreekt && (nu & alleenLezen) && !isKoppeling(pad)) { // a link's target stays
        errno = EACCES;
        return false;
    }
    if (buitenwereld().verwijder(systeem(pad)) != 0)
        return false;
    if (nu != ontbreekt && (nu & archief))
        ::unlink(merkbestand(pad).constData());
    return true;
}

namespace
{
bool kopieerInhoud(const QString& bron, const QString& doel, bool meteenVast)
{
    struct stat info {
    };
    if (!bekijk(bron, info))
        return false;
    try {
        Bestandsstroom in(bron, Bestandsstroom::lezen);
        Bestandssysteem::vervangBestand(
            doel, [&](Bestandsstroom& uit) { uit.kopieerVan(in); }, meteenVast);
    } catch (const Exception& e) {
        const int fout = errno; // for the caller
        Diagnose::uitzondering(QStringLiteral("Bestandssysteem::kopieer"), e);
        errno = fout;
        return false;
    }
    Bestandssysteem::zetGewijzigdOp(doel, tijdVan(info));
    if (!kentMerkbit(info))
        Bestandssysteem::kopieerRechten(bron, doel); // a program stays one
    Bestandssysteem::zetAttributen(doel, Bestandssysteem::attributen(bron));
    return true;
}
} // namespace

bool Bestandssysteem::hernoem(const QString& oud, const QString& nieuw)
{
    if (buitenwereld().hernoem(systeem(oud), systeem(nieuw), false) == 0) {
        verhuisMerk(oud, nieuw);
        return true;
    }
    if (errno != EXDEV || !bestaat(oud))
        return false;
    // To another disk: the old file goes only when the new one is safe.
    if (bestaat(nieuw)) {
        errno = EEXIST;
        return false;
    }
    if (!kopieerInhoud(oud, nieuw, true))
        return false;
    if (buitenwereld().verwijder(systeem(oud)) == 0)
        return true;
    buitenwereld().verwijder(systeem(nieuw));
    return false;
}

bool Bestandssysteem::kopieer(const QString& bron, const QString& doel, bool nietOverschrijven)
{
    const unsigned bestaand = attributen(doel);
    if (bestaand != ontbreekt && (nietOverschrijven || (bestaand & alleenLezen) || zelfdeBestand(bron, doel))) {
        errno = nietOverschrijven ? EEXIST : EACCES;
        return false;
    }
    if (isKoppeling(bron) && mapBestaat(bron))
        return ::symlink(canoniek(bron).toUtf8().constData(), systeem(doel).constData()) == 0;
    return kopieerInhoud(bron, doel, bestaand != ontbreekt); // an old file is at stake only when there is one
}

bool Bestandssysteem::maakMap(const QString& pad)
{
    return buitenwereld().maakMap(systeem(pad)) == 0;
}

bool Bestandssysteem::maakMappen(const QString& gevraagd)
{
    const QString pad = QDir::cleanPath(metSchuineStrepen(gevraagd));
    if (mapBestaat(pad))
        return true;
    const qsizetype streep = pad.lastIndexOf(u'/');
    if (streep > 0 && !maakMappen(pad.left(streep)))
        return false;
    if (maakMap(pad))
        return true;
    const int fout = errno; // for the caller
    if (mapBestaat(pad))    // somebody else was first
        return true;
    errno = fout;
    return false;
}

bool Bestandssysteem::verwijderMap(const QString& pad)
{
    QByteArray naam = systeem(pad);
    while (naam.size() > 1 && naam.endsWith('/'))
        naam.chop(1);
    return buitenwereld().verwijderMap(naam) == 0;
}

bool Bestandssysteem::vervangDoor(const QString& pad, const QString& nieuw)
{
    // A link stays a link: what it points to is replaced.
    const QString doel = bestaat(pad) ? canoniek(pad) : pad;
    if (!legVast(nieuw))
        return false;
    if (buitenwereld().hernoem(systeem(nieuw), systeem(doel), true) != 0) {
        // The link leads to another disk.
        if (errno != EXDEV || !kopieerInhoud(nieuw, doel, true))
            return false;
        buitenwereld().verwijder(systeem(nieuw));
    }
    verhuisMerk(nieuw, doel);
    legMapVast(doel);
    return true;
}

namespace
{
// Holding the file beside the target is the right to replace the target. Another copy of the program that holds it is
// done in a moment.
std::unique_ptr<Bestandsstroom> maakNaast(const QString& naast)
{
    for (int poging = 0;; ++poging) {
        try {
            return std::make_unique<Bestandsstroom>(naast, Bestandsstroom::eigen);
        } catch (const EInGebruik&) {
            if (poging >= 100)
                throw;
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
    }
}
} // namespace

void Bestandssysteem::vervangBestand(const QString& pad, const std::function<void(Bestandsstroom&)>& schrijf,
                                     bool meteenVast)
{
    const QString doel = bestaat(pad) ? canoniek(pad) : metSchuineStrepen(pad);
    const QString naast = doel + QStringLiteral("~nieuw");
    std::unique_ptr<Bestandsstroom> uit = maakNaast(naast);
    try {
        schrijf(*uit);
        struct stat info {
        };
        if (bekijk(doel, info))
            buitenwereld().zetRechten(systeem(naast), info.st_mode & 0777);
        meteenVast ? uit->naarSchijf() : uit->rondAf();
        // A shared lock still keeps other replacers away, and lets readers in from the moment of the rename.
        ::flock(uit->handle(), LOCK_SH | LOCK_NB);
        if (buitenwereld().hernoem(systeem(naast), systeem(doel), true) != 0)
            throw EBestandsfout(QStringLiteral("Kan bestand niet vervangen: %1 (%2)").arg(doel, reden(errno)));
    } catch (...) {
        const int fout = errno; // for the caller
        buitenwereld().verwijder(systeem(naast));
        errno = fout;
        throw;
    }
    uit.reset();
    if (meteenVast)
        legMapVast(doel);
}

void Bestandssysteem::vervangBestand(const QString& pad, const QByteArray& inhoud, bool meteenVast)
{
    vervangBestand(
        pad, [&](Bestandsstroom& uit) { uit.schrijfPrecies(inhoud.constData(), inhoud.size()); }, meteenVast);
}

bool Bestandssysteem::inGebruik(const QString& pad)
{
    if (!bestaat(pad))
        return false;
    // Network disks want a descriptor that may write before they lock.
    int fd = Bestandsslot::open(systeem(pad), O_RDWR, Bestandsslot::alleen);
    if (fd < 0 && errno != EWOULDBLOCK)
        fd = Bestandsslot::open(systeem(pad), O_RDONLY, Bestandsslot::alleen);
    if (fd >= 0)
        ::close(fd);
    return fd < 0 && errno != ENOENT;
}

namespace
{
int leesMap(const QString& map, std::vector<Bestandssysteem::Ingang>& uit)
{
    const QString begin = map.isEmpty() || map.endsWith(u'/') || map.endsWith(u'\\') ? map : map + u'/';
    const int fout = voorElkeNaam(map, [&](const QString& naam) {
        Bestandssysteem::Ingang ingang;
        ingang.naam = naam;
        ingang.isVerborgen = naam.startsWith(u'.');
        const QByteArray pad = systeem(begin + naam);
        struct stat info {
        };
        if (::lstat(pad.constData(), &info) == 0) {
            ingang.isMap = S_ISDIR(info.st_mode);
            ingang.isKoppeling = S_ISLNK(info.st_mode);
            if (ingang.isKoppeling)
                ::stat(pad.constData(), &info);
            ingang.grootte = info.st_size;
            ingang.gewijzigd = tijdVan(info);
        }
        uit.push_back(std::move(ingang));
    });
    std::ranges::sort(uit, {}, &Bestandssysteem::Ingang::naam);
    return fout;
}
} // namespace

std::vector<Bestandssysteem::Ingang> Bestandssysteem::inhoudVanMap(const QString& map)
{
    std::vector<Ingang> uit;
    if (const int fout = leesMap(map, uit)) {
        errno = fout; // for the caller
        throw EBestandsfout(QStringLiteral("Kan map niet lezen: %1 (%2)").arg(map, reden(fout)));
    }
    return uit;
}

std::vector<Bestandssysteem::Ingang> Bestandssysteem::leesbareInhoud(const QString& map)
{
    std::vector<Ingang> uit;
    leesMap(map, uit);
    return uit;
}

bool Bestandssysteem::Slot::neem(const QString& pad)
{
    geefVrij();
    fd = Bestandsslot::open(systeem(pad), O_RDWR | O_CREAT, Bestandsslot::alleen);
    if (fd < 0 && errno == EACCES) // a crash may have left it read-only
        fd = Bestandsslot::open(systeem(pad), O_RDONLY, Bestandsslot::alleen);
    return vast();
}

bool Bestandssysteem::Slot::isOp(const QString& pad) const
{
    return vast() && Bestandsslot::staatOp(fd, systeem(pad));
}

void Bestandssysteem::Slot::geefVrij()
{
    if (fd >= 0)
        ::close(std::exchange(fd, -1));
}
