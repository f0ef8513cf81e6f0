/*
 * Answers questions about the machine through Qt and hands disk work to Linux system calls.
 * Callers reach it through buitenwereld(), which follows one shared pointer; a Buitenwereldwissel
 * points it elsewhere and puts the earlier value back, so nested ones must end in reverse order.
 * The folder answers build on each other: programmamap asks programmabestand, and both keep their
 * first answer for the rest of the run. The disk methods leave the reason for a failure in errno,
 * to be read before another call changes it.
 */
#include "buitenwereld.h"
#include <QCoreApplication>
#include <QDesktopServices>
#include <QDir>
#include <QFileInfo>
#include <QGuiApplication>
#include <QNetworkInterface>
#include <QProcess>
#include <QStandardPaths>
#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <unistd.h>

namespace
{
Buitenwereld echte;
// No lock guards this pointer, so switch it only while no other thread is asking for the world.
Buitenwereld* gekozen = &echte;
} // namespace

Buitenwereld& buitenwereld()
{
    return *gekozen;
}

Buitenwereldwissel::Buitenwereldwissel(Buitenwereld& wereld) : vorige(gekozen)
{
    gekozen = &wereld;
}
Buitenwereldwissel::~Buitenwereldwissel()
{
    gekozen = vorige;
}

QDateTime Buitenwereld::nu() const
{
    return QDateTime::currentDateTime();
}
QLocale Buitenwereld::locale() const
{
    return QLocale::system();
}

QString Buitenwereld::datumscheider() const
{
    // The text between the first two fields, such as "-" in "dd-MM-yyyy". The locale C has "d MMM yyyy", which has
    // none.
    const QString vorm = locale().dateFormat(QLocale::ShortFormat);
    qsizetype begin = 0;
    while (begin < vorm.size() && vorm[begin].isLetter())
        ++begin;
    // With "M/d/yy", begin stops at 1 and einde at 2, which gives "/". With "d. M. yyyy" the
    // result is ". ", its space included.
    qsizetype einde = begin;
    while (einde < vorm.size() && !vorm[einde].isLetter())
        ++einde;
    const QString scheider = vorm.mid(begin, einde - begin).left(5);
    return scheider.trimmed().isEmpty() ? QStringLiteral("-") : scheider;
}

Qt::KeyboardModifiers Buitenwereld::toetsen() const
{
    // Qt can query the keyboard only in a program with a GUI application object; without one, no
    // key counts as held.
    return qobject_cast<QGuiApplication*>(QCoreApplication::instance()) ? QGuiApplication::queryKeyboardModifiers()
                                                                        : Qt::KeyboardModifiers();
}

QString Buitenwereld::programmabestand() const
{
    // Asked once: after an update the running file has another name.
    static const QString bestand = [] {
        char doel[4096];
        // readlink puts no zero at the end, so n is what tells where the path stops.
        const ssize_t n = ::readlink("/proc/self/exe", doel, sizeof doel);
        return n > 0 ? QString::fromUtf8(doel, n) : QStringLiteral("/kwistel");
    }();
    return bestand;
}

namespace
{
// A system folder is no place for settings, even when root may write there, and a build folder may be thrown away.
bool isBlijvendeMap(const QString& map)
{
    return QFileInfo(map).isWritable() && !map.startsWith(QLatin1String("/usr/")) &&
           !map.startsWith(QLatin1String("/opt/")) && !QFileInfo::exists(map + QStringLiteral("/CMakeCache.txt"));
}
} // namespace

QString Buitenwereld::programmamap() const
{
    // The static is shared by all objects of the class: the first one asked settles the folder,
    // and a later change of KWISTEL_MAP has no effect.
    static const QString map = [this] {
        QString gekozenMap = qEnvironmentVariable("KWISTEL_MAP");
        const QString naast = QFileInfo(programmabestand()).absolutePath();
        if (gekozenMap.isEmpty())
            gekozenMap = isBlijvendeMap(naast) ? naast
                                               : QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) +
                                                     QStringLiteral("/Kwistel");
        // A relative folder is resolved against the current one: "x/../data/" in "/home/u" becomes
        // "/home/u/data", and the return adds the closing slash again.
        gekozenMap = QDir::cleanPath(QDir(gekozenMap).absolutePath());
        QDir().mkpath(gekozenMap);
        return gekozenMap + QLatin1Char('/');
    }();
    return map;
}

QString Buitenwereld::documentenmap() const
{
    return QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
}

QString Buitenwereld::gebruikersinstellingenmap() const
{
    return QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + QStringLiteral("/Kwistel/");
}

QString Buitenwereld::looptijdmap() const
{
    const QString map = QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation);
    return map.isEmpty() ? QStandardPaths::writableLocation(QStandardPaths::GenericCacheLocation) : map;
}

qint64 Buitenwereld::vrijeRuimte(const QString& pad) const
{
    if (pad.isEmpty())
        return -1;
    // A folder that doesn't exist yet will come on the disk of its parent.
    QString bestaand = QDir::cleanPath(QFileInfo(pad).absoluteFilePath());
    struct statvfs schijf {
    };
    // When only "/data" exists, "/data/nieuw/a" takes two steps up before the call succeeds. The
    // path was made absolute, so the climb ends at "/" at the latest; an error other than ENOENT
    // stops it at once.
    while (::statvfs(bestaand.toUtf8().constData(), &schijf) != 0) {
        if (errno != ENOENT || bestaand == u"/")
            return -1;
        bestaand = QFileInfo(bestaand).path();
    }
    // f_bavail leaves out the blocks reserved for root, and counts in units of f_frsize: 1000
    // blocks of 4096 bytes give 4096000.
    return qint64(schijf.f_bavail) * qint64(schijf.f_frsize);
}

bool Buitenwereld::isVerbonden() const
{
    const auto kaarten = QNetworkInterface::allInterfaces();
    return std::any_of(kaarten.begin(), kaarten.end(), [](const QNetworkInterface& kaart) {
        return kaart.flags().testFlag(QNetworkInterface::IsUp) &&
               kaart.flags().testFlag(QNetworkInterface::IsRunning) &&
               !kaart.flags().testFlag(QNetworkInterface::IsLoopBack);
    });
}

bool Buitenwereld::open(const QUrl& adres)
{
    return QDesktopServices::openUrl(adres);
}

bool Buitenwereld::startProgramma(const QString& bestand, const QStringList& argumenten)
{
    return QProcess::startDetached(bestand, argumenten);
}

int Buitenwereld::openBestand(const QByteArray& pad, int vlaggen, int rechten)
{
    // O_CLOEXEC keeps the descriptor out of programs started later. The system looks at rechten
    // only when the flags can create a file.
    return ::open(pad.constData(), vlaggen | O_CLOEXEC, rechten);
}

DIR* Buitenwereld::openMap(const QByteArray& pad)
{
    return ::opendir(pad.constData());
}

qint64 Buitenwereld::lees(int fd, void* bytes, qint64 aantal)
{
    auto* p = static_cast<char*>(bytes);
    qint64 klaar = 0;
    while (klaar < aantal) {
        // One read may bring less than was asked: of 100 bytes first 60, then 40 at p + 60. An
        // error after the first 60 still gives -1, so the caller can't tell how much of the buffer
        // was filled.
        const ssize_t n = ::read(fd, p + klaar, size_t(aantal - klaar));
        if (n < 0 && errno == EINTR)
            continue;
        if (n < 0)
            return -1;
        if (n == 0)
            break;
        klaar += n;
    }
    return klaar;
}

qint64 Buitenwereld::schrijf(int fd, const void* bytes, qint64 aantal)
{
    const auto* p = static_cast<const char*>(bytes);
    qint64 klaar = 0;
    while (klaar < aantal) {
        const ssize_t n = ::write(fd, p + klaar, size_t(aantal - klaar));
        if (n < 0 && errno == EINTR)
            continue;
        // Unlike lees, this reports what was written before the failure: 60 of 100 bytes on a disk
        // that fills up gives 60. Callers must therefore compare the result with aantal, not just
        // look for -1.
        if (n <= 0)
            return klaar ? klaar : -1;
        klaar += n;
    }
    return klaar;
}

int Buitenwereld::kapAf(int fd, qint64 grootte)
{
    return ::ftruncate(fd, grootte);
}
int Buitenwereld::naarSchijf(int fd)
{
    // This covers the file's contents; a new or changed name is flushed through its folder, as
    // LaterVast::legVast does.
    return ::fsync(fd);
}
int Buitenwereld::sluit(int fd)
{
    return ::close(fd);
}

int Buitenwereld::hernoem(const QByteArray& oud, const QByteArray& nieuw, bool vervang)
{
    if (vervang)
        return ::rename(oud.constData(), nieuw.constData());
    // The system checks for an existing nieuw and renames in one step, failing with EEXIST when
    // the name is taken.
    const int uit = ::renameat2(AT_FDCWD, oud.constData(), AT_FDCWD, nieuw.constData(), RENAME_NOREPLACE);
    if (uit == 0 || (errno != EINVAL && errno != ENOSYS))
        return uit;
    // Some network disks don't know the flag.
    struct stat info {
    };
    // lstat doesn't follow links, so a link that points nowhere also counts as a taken name.
    // Setting EEXIST makes this path answer as the flag would have.
    if (::lstat(nieuw.constData(), &info) == 0) {
        errno = EEXIST;
        return -1;
    }
    return ::rename(oud.constData(), nieuw.constData());
}

int Buitenwereld::verwijder(const QByteArray& pad)
{
    return ::unlink(pad.constData());
}
int Buitenwereld::maakMap(const QByteArray& pad)
{
    // The process's umask takes its bits off: with 022 the folder gets 0755.
    return ::mkdir(pad.constData(), 0777);
}
int Buitenwereld::verwijderMap(const QByteArray& pad)
{
    return ::rmdir(pad.constData());
}
int Buitenwereld::zetRechten(const QByteArray& pad, unsigned rechten)
{
    return ::chmod(pad.constData(), rechten);
}
