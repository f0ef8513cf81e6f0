#include "bestandssysteem.h"
#include "buitenwereld.h"
#include "diagnose.h"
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

namespace
{
QString gedraaid(const QString& pad) { return pad.contains(u'\\') ? QString(pad).replace(u'\\', u'/') : pad; }
QByteArray systeem(const QString& pad) { return gedraaid(pad).toUtf8(); }

bool bekijk(const QString& pad, struct stat& info) { return ::stat(systeem(pad).constData(), &info) == 0; }

bool isKoppeling(const QString& pad)
{
    struct stat info {};
    return ::lstat(systeem(pad).constData(), &info) == 0 && S_ISLNK(info.st_mode);
}

QDateTime tijdVan(const struct stat& info)
{
    return QDateTime::fromMSecsSinceEpoch(info.st_mtim.tv_sec * 1000 + info.st_mtim.tv_nsec / 1000000);
}

// A rename is on disk only when its folder is.
void legMapVast(const QString& bestand)
{
    const int fd = ::open(systeem(QFileInfo(gedraaid(bestand)).absolutePath()).constData(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (fd >= 0) {
        buitenwereld().naarSchijf(fd);
        ::close(fd);
    }
}
} // namespace

QString Bestandssysteem::zoekBestand(const QString& gevraagd)
{
    const QString pad = gedraaid(gevraagd);
    struct stat info {};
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
        for (const Ingang& ingang : inhoudVanMap(gevonden.isEmpty() ? QStringLiteral(".") : gevonden)) {
            if (ingang.naam.compare(deel, Qt::CaseInsensitive) == 0) {
                treffer = ingang.naam;
                break;
            }
        }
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
    // The part that exists is resolved by the system, the rest is taken as written.
    QString pad = QDir::cleanPath(QFileInfo(gedraaid(gevraagd)).absoluteFilePath());
    QString rest;
    for (;;) {
        const QString bestaand = QFileInfo(pad).canonicalFilePath();
        if (!bestaand.isEmpty())
            return rest.isEmpty() ? bestaand : QDir::cleanPath(bestaand + rest);
        const qsizetype streep = pad.lastIndexOf(u'/');
        if (streep < 0)
            return pad + rest;
        rest = pad.mid(streep) + rest;
        pad = streep == 0 ? QStringLiteral("/") : pad.left(streep);
        if (pad == u"/")
            return rest;
    }
}

bool Bestandssysteem::zelfdeBestand(const QString& a, const QString& b)
{
    struct stat infoA {}, infoB {};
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
    struct stat info {};
    return !pad.isEmpty() && bekijk(pad, info) && !S_ISDIR(info.st_mode);
}

bool Bestandssysteem::mapBestaat(const QString& pad)
{
    struct stat info {};
    return !pad.isEmpty() && bekijk(pad, info) && S_ISDIR(info.st_mode);
}

qint64 Bestandssysteem::grootte(const QString& pad)
{
    struct stat info {};
    return bekijk(pad, info) && !S_ISDIR(info.st_mode) ? info.st_size : -1;
}

QDateTime Bestandssysteem::gewijzigdOp(const QString& pad)
{
    struct stat info {};
    return bekijk(pad, info) ? tijdVan(info) : QDateTime();
}

unsigned Bestandssysteem::attributen(const QString& pad)
{
    struct stat info {};
    if (!bekijk(pad, info))
        return 0xFFFFFFFF;
    if (S_ISDIR(info.st_mode))
        return 0x10;
    const unsigned bits = (info.st_mode & S_IWUSR ? 0 : alleenLezen) | (info.st_mode & S_IXUSR ? archief : 0);
    return bits ? bits : normaal;
}

bool Bestandssysteem::zetAttributen(const QString& pad, unsigned nieuw)
{
    struct stat info {};
    if (!bekijk(pad, info))
        return true;
    if (S_ISDIR(info.st_mode))
        return true; // taking write permission from a folder would forbid making files in it
    unsigned rechten = info.st_mode & 07777 & ~unsigned(S_IWUSR | S_IWGRP | S_IWOTH | S_IXUSR);
    if (!(nieuw & alleenLezen))
        rechten |= S_IWUSR;
    if (nieuw & archief)
        rechten |= S_IXUSR;
    return rechten == (info.st_mode & 07777) || buitenwereld().zetRechten(systeem(pad), rechten) == 0;
}

bool Bestandssysteem::verwijder(const QString& pad)
{
    const unsigned nu = attributen(pad);
    if (nu != 0xFFFFFFFF && (nu & alleenLezen) && !isKoppeling(pad)) { // a link's target stays
        errno = EACCES;
        return false;
    }
    return buitenwereld().verwijder(systeem(pad)) == 0;
}

bool Bestandssysteem::hernoem(const QString& oud, const QString& nieuw)
{
    if (buitenwereld().hernoem(systeem(oud), systeem(nieuw), false) == 0)
        return true;
    if (errno != EXDEV || !bestaat(oud))
        return false;
    if (!kopieer(oud, nieuw, true))
        return false;
    return buitenwereld().verwijder(systeem(oud)) == 0;
}

bool Bestandssysteem::kopieer(const QString& bron, const QString& doel, bool nietOverschrijven)
{
    if (zelfdeBestand(bron, doel) || (nietOverschrijven && bestaat(doel)))
        return false;
    struct stat info {};
    if (!bekijk(bron, info))
        return false;
    if (S_ISDIR(info.st_mode))
        return isKoppeling(bron) && ::symlink(canoniek(bron).toUtf8().constData(), systeem(doel).constData()) == 0;
    try {
        vervangBestand(
            doel,
            [&](Bestandsstroom& uit) {
                Bestandsstroom in(bron, Bestandsstroom::lezen);
                uit.kopieerVan(in);
            },
            false);
    } catch (const Exception& e) {
        Diagnose::uitzondering(QStringLiteral("Bestandssysteem::kopieer"), e);
        return false;
    }
    const timespec tijden[2] = {info.st_atim, info.st_mtim};
    ::utimensat(AT_FDCWD, systeem(doel).constData(), tijden, 0);
    buitenwereld().zetRechten(systeem(doel), info.st_mode & 0777);
    return true;
}

bool Bestandssysteem::maakMap(const QString& pad) { return buitenwereld().maakMap(systeem(pad)) == 0; }

bool Bestandssysteem::maakMappen(const QString& gevraagd)
{
    const QString pad = QDir::cleanPath(gedraaid(gevraagd));
    if (pad.isEmpty() || mapBestaat(pad))
        return !pad.isEmpty();
    const qsizetype streep = pad.lastIndexOf(u'/');
    if (streep > 0 && !maakMappen(pad.left(streep)))
        return false;
    return maakMap(pad) || mapBestaat(pad);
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
    const int fd = ::open(systeem(nieuw).constData(), O_RDONLY | O_CLOEXEC);
    if (fd < 0)
        return false;
    const bool vast = buitenwereld().naarSchijf(fd) == 0;
    ::close(fd);
    // A link stays a link: what it points to is replaced.
    const QString doel = bestaat(pad) ? canoniek(pad) : pad;
    if (!vast || buitenwereld().hernoem(systeem(nieuw), systeem(doel), true) != 0)
        return false;
    legMapVast(doel);
    return true;
}

void Bestandssysteem::vervangBestand(const QString& pad, const std::function<void(Bestandsstroom&)>& schrijf,
                                     bool meteenVast)
{
    const QString doel = bestaat(pad) ? canoniek(pad) : gedraaid(pad);
    const QString naast = doel + QStringLiteral("~nieuw");
    struct stat info {};
    const bool bestond = bekijk(doel, info);

    // Another copy of the program may be writing the same file; it is done in a moment.
    std::unique_ptr<Bestandsstroom> uit;
    for (int poging = 0; !uit; ++poging) {
        try {
            zetAttributen(naast, normaal);
            uit = std::make_unique<Bestandsstroom>(naast, Bestandsstroom::maken);
        } catch (const EBestandsfout&) {
            if (errno != EWOULDBLOCK || poging >= 50)
                throw;
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
    }
    try {
        schrijf(*uit);
        if (meteenVast)
            uit->naarSchijf();
        if (bestond)
            buitenwereld().zetRechten(systeem(naast), info.st_mode & 0777);
        if (buitenwereld().hernoem(systeem(naast), systeem(doel), true) != 0)
            throw EBestandsfout(QStringLiteral("Kan bestand niet vervangen: %1 (%2)")
                                    .arg(doel, QString::fromLocal8Bit(std::strerror(errno))));
    } catch (...) {
        buitenwereld().verwijder(systeem(naast));
        throw;
    }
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
    const int fd = ::open(systeem(pad).constData(), O_RDONLY | O_CLOEXEC);
    if (fd < 0)
        return true;
    const bool vrij = ::flock(fd, LOCK_EX | LOCK_NB) == 0;
    ::close(fd);
    return !vrij;
}

std::vector<Bestandssysteem::Ingang> Bestandssysteem::inhoudVanMap(const QString& map)
{
    std::vector<Ingang> uit;
    DIR* lijst = ::opendir(systeem(map.isEmpty() ? QStringLiteral(".") : map).constData());
    if (!lijst)
        return uit;
    while (const dirent* naam = ::readdir(lijst)) {
        const QByteArray bytes(naam->d_name);
        if (bytes == "." || bytes == "..")
            continue;
        Ingang ingang;
        ingang.naam = QString::fromUtf8(bytes);
        ingang.isVerborgen = bytes.startsWith('.');
        struct stat info {};
        if (::fstatat(::dirfd(lijst), naam->d_name, &info, AT_SYMLINK_NOFOLLOW) == 0) {
            ingang.isMap = S_ISDIR(info.st_mode);
            ingang.isKoppeling = S_ISLNK(info.st_mode);
            if (ingang.isKoppeling)
                ::fstatat(::dirfd(lijst), naam->d_name, &info, 0);
            ingang.grootte = info.st_size;
            ingang.gewijzigd = tijdVan(info);
        }
        uit.push_back(std::move(ingang));
    }
    ::closedir(lijst);
    std::sort(uit.begin(), uit.end(), [](const Ingang& a, const Ingang& b) { return a.naam < b.naam; });
    return uit;
}

bool Bestandssysteem::Slot::neem(const QString& pad)
{
    geefVrij();
    for (;;) {
        const int nieuw = buitenwereld().openBestand(systeem(pad), O_RDWR | O_CREAT, 0644);
        if (nieuw < 0)
            return false;
        if (::flock(nieuw, LOCK_EX | LOCK_NB) != 0) {
            ::close(nieuw);
            return false;
        }
        // The former holder may have deleted the file between the two calls: then this one guards nothing.
        struct stat inHand {}, opSchijf {};
        if (::fstat(nieuw, &inHand) == 0 && bekijk(pad, opSchijf) && inHand.st_ino == opSchijf.st_ino &&
            inHand.st_dev == opSchijf.st_dev) {
            fd = nieuw;
            return true;
        }
        ::close(nieuw);
    }
}

void Bestandssysteem::Slot::geefVrij()
{
    if (fd >= 0)
        ::close(std::exchange(fd, -1));
}
