#include "stroom.h"
#include "bestandssysteem.h"
#include "buitenwereld.h"
#include "uitzondering.h"
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace
{
[[noreturn]] void meld(const QString& wat, const QString& pad)
{
    throw EBestandsfout(QStringLiteral("%1 %2 (%3)").arg(wat, pad, QString::fromLocal8Bit(std::strerror(errno))));
}
} // namespace

void Stroom::leesPrecies(void* doel, qint64 aantal)
{
    if (lees(doel, aantal) != aantal)
        throw EBestandsfout(QStringLiteral("Onverwacht einde van het bestand"));
}

void Stroom::schrijfPrecies(const void* bron, qint64 aantal)
{
    if (schrijf(bron, aantal) != aantal)
        throw EBestandsfout(QStringLiteral("Kan niet naar het bestand schrijven"));
}

void Stroom::kopieerVan(Stroom& bron)
{
    bron.zoek(0);
    QByteArray blok(1 << 20, Qt::Uninitialized);
    for (qint64 rest = bron.grootte(); rest > 0;) {
        const qint64 n = std::min<qint64>(rest, blok.size());
        bron.leesPrecies(blok.data(), n);
        schrijfPrecies(blok.constData(), n);
        rest -= n;
    }
}

Bestandsstroom::Bestandsstroom(const QString& bestand, Wijze wijze) : pad(bestand)
{
    const QByteArray naam = QString(bestand).replace(u'\\', u'/').toUtf8();
    const bool schrijft = wijze == schrijven || wijze == maken;
    const unsigned nu = Bestandssysteem::attributen(bestand);
    if (schrijft && nu != 0xFFFFFFFF && (nu & Bestandssysteem::alleenLezen)) {
        errno = EACCES; // root would be let through
        meld(QStringLiteral("Kan bestand niet openen:"), pad);
    }
    int vlaggen = schrijft ? O_RDWR : O_RDONLY;
    if (wijze == maken)
        vlaggen |= O_CREAT; // emptied only once the lock is held
    fd = buitenwereld().openBestand(naam, vlaggen, 0644);
    struct stat info {};
    if (fd >= 0 && (::fstat(fd, &info) != 0 || S_ISDIR(info.st_mode))) {
        ::close(std::exchange(fd, -1));
        errno = EISDIR;
    }
    if (fd < 0)
        meld(wijze == maken ? QStringLiteral("Kan bestand niet maken:") : QStringLiteral("Kan bestand niet openen:"),
             pad);
    if (::flock(fd, (wijze == lezen ? LOCK_SH : LOCK_EX) | LOCK_NB) != 0) {
        ::close(std::exchange(fd, -1));
        meld(QStringLiteral("Het bestand is in gebruik:"), pad);
    }
    if (wijze == maken && info.st_size > 0 && buitenwereld().kapAf(fd, 0) != 0) {
        ::close(std::exchange(fd, -1));
        meld(QStringLiteral("Kan bestand niet maken:"), pad);
    }
}

Bestandsstroom::~Bestandsstroom()
{
    if (fd >= 0)
        ::close(fd);
}

qint64 Bestandsstroom::lees(void* doel, qint64 aantal)
{
    qint64 klaar = 0;
    while (klaar < aantal) {
        const ssize_t n = ::read(fd, static_cast<char*>(doel) + klaar, size_t(aantal - klaar));
        if (n < 0 && errno == EINTR)
            continue;
        if (n <= 0)
            break;
        klaar += n;
    }
    return klaar;
}

qint64 Bestandsstroom::schrijf(const void* bron, qint64 aantal)
{
    return aantal > 0 ? std::max<qint64>(buitenwereld().schrijf(fd, bron, aantal), 0) : 0;
}

qint64 Bestandsstroom::zoek(qint64 plaats) { return ::lseek(fd, plaats, SEEK_SET); }
qint64 Bestandsstroom::positie() const { return ::lseek(fd, 0, SEEK_CUR); }

qint64 Bestandsstroom::grootte() const
{
    struct stat info {};
    return ::fstat(fd, &info) == 0 ? info.st_size : 0;
}

void Bestandsstroom::zetGrootte(qint64 nieuw)
{
    if (buitenwereld().kapAf(fd, nieuw) != 0)
        meld(QStringLiteral("Kan de grootte niet wijzigen van"), pad);
}

void Bestandsstroom::naarSchijf()
{
    if (buitenwereld().naarSchijf(fd) != 0)
        meld(QStringLiteral("Kan niet schrijven naar"), pad);
}

qint64 Geheugenstroom::lees(void* doel, qint64 aantal)
{
    const qint64 n = std::clamp<qint64>(inhoud.size() - plaats, 0, std::max<qint64>(aantal, 0));
    if (n > 0)
        std::memcpy(doel, inhoud.constData() + plaats, size_t(n));
    plaats += n;
    return n;
}

qint64 Geheugenstroom::schrijf(const void* bron, qint64 aantal)
{
    if (aantal <= 0)
        return 0;
    if (plaats + aantal > inhoud.size()) {
        if (plaats + aantal > inhoud.capacity())
            inhoud.reserve(std::max(plaats + aantal, inhoud.capacity() * 3 / 2));
        inhoud.resize(plaats + aantal);
    }
    std::memcpy(inhoud.data() + plaats, bron, size_t(aantal));
    plaats += aantal;
    return aantal;
}

qint64 Geheugenstroom::zoek(qint64 nieuw) { return plaats = std::max<qint64>(nieuw, 0); }

void Geheugenstroom::zetGrootte(qint64 nieuw)
{
    const qint64 oud = inhoud.size();
    inhoud.resize(nieuw);
    if (nieuw > oud)
        std::memset(inhoud.data() + oud, 0, size_t(nieuw - oud));
    plaats = std::min(plaats, nieuw);
}

void Geheugenstroom::laadUitBestand(const QString& pad)
{
    Bestandsstroom bron(pad, Bestandsstroom::lezen);
    QByteArray nieuw(bron.grootte(), Qt::Uninitialized);
    bron.leesPrecies(nieuw.data(), nieuw.size());
    inhoud = std::move(nieuw);
    plaats = 0;
}

void Geheugenstroom::bewaarNaarBestand(const QString& pad) { Bestandssysteem::vervangBestand(pad, inhoud); }
