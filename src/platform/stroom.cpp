/*
 * Reads and writes bytes through one interface, in a file or in memory. The Precies functions and
 * kopieerVan build on the virtual lees and schrijf and turn a short count into an exception.
 * Bestandsstroom locks its file while opening it and holds the handle until it is destroyed; its
 * failures go through meld, which reads errno, so nothing that changes errno may come between a
 * failed call and meld. Geheugenstroom keeps a byte array and a position that may lie beyond its
 * end.
 */
#include "stroom.h"
#include "bestandsslot.h"
#include "bestandssysteem.h"
#include "buitenwereld.h"
#include "groteBladen.h"
#include "latervast.h"
#include "platform/bestandssysteem.h"
#include "uitzondering.h"
#include <cerrno>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace
{
// For the system call that has just failed.
[[noreturn]] void meld(const QString& wat, const QString& pad)
{
    // Taken first, because composing the text can change errno.
    const int fout = errno;
    const QString text = QStringLiteral("%1 %2 (%3)").arg(wat, pad, Bestandssysteem::reden(fout));
    if (fout == EWOULDBLOCK)
        throw EInGebruik(text);
    throw EBestandsfout(text);
}
} // namespace

void Stroom::leesPrecies(void* doel, qint64 aantal)
{
    if (lees(doel, aantal) != aantal)
        throw EBestandsfout(QStringLiteral("Onverwacht einde van ") + naam());
}

void Stroom::schrijfPrecies(const void* bron, qint64 aantal)
{
    if (schrijf(bron, aantal) != aantal)
        meld(QStringLiteral("Kan niet schrijven naar"), naam());
}

void Stroom::kopieerVan(Stroom& bron)
{
    bron.zoek(0);
    // The size is asked once: a source that shrinks meanwhile makes leesPrecies raise, and what is
    // added later is not copied. An empty source gives an empty block and no round of the loop.
    qint64 rest = bron.grootte();
    QByteArray blok(std::min<qint64>(rest, 1 << 20), Qt::Uninitialized);
    while (rest > 0) {
        const qint64 n = std::min<qint64>(rest, blok.size());
        bron.leesPrecies(blok.data(), n);
        schrijfPrecies(blok.constData(), n);
        rest -= n;
    }
}

Bestandsstroom::Bestandsstroom(const QString& bestand, Wijze wijze) : pad(bestand)
{
    const QByteArray naam = Bestandssysteem::metSchuineStrepen(bestand).toUtf8();
    const bool maakt = wijze == maken || wijze == eigen;
    const bool schrijft = wijze == schrijven || maakt;
    const QString mislukt =
        maakt ? QStringLiteral("Kan bestand niet maken:") : QStringLiteral("Kan bestand niet openen:");
    if (wijze == eigen) {
        struct stat info {
        };
        // lstat looks at the link itself, not at its target. A file with more than one hard link
        // counts too: emptying it would empty it under its other names, while removing this name
        // leaves those alone.
        const bool isNaamVanAnder = ::lstat(naam.constData(), &info) == 0 &&
                                    (S_ISLNK(info.st_mode) || (S_ISREG(info.st_mode) && info.st_nlink > 1));
        if (isNaamVanAnder && buitenwereld().verwijder(naam) != 0)
            meld(mislukt, pad);
        // A read-only mark would make the test below refuse the file.
        Bestandssysteem::zetAttributen(bestand, Bestandssysteem::normaal); // left behind by a crash
    }
    const unsigned nu = schrijft ? Bestandssysteem::attributen(bestand) : Bestandssysteem::normaal;
    if (nu != Bestandssysteem::ontbreekt && (nu & Bestandssysteem::alleenLezen)) {
        // access sets errno only when it fails. Where it succeeds despite the mark, the reason for
        // meld has to be filled in by hand.
        if (::access(naam.constData(), W_OK) == 0) // root would be let through
            errno = EACCES;
        meld(mislukt, pad);
    }
    // Whoever replaces a file has followed its links. One that stands there now was put there to have us write
    // elsewhere.
    fd = Bestandsslot::open(naam,
                            maakt      ? O_RDWR | O_CREAT | O_NOFOLLOW
                            : schrijft ? O_RDWR | O_NOFOLLOW
                                       : O_RDONLY,
                            wijze == lezen ? Bestandsslot::gedeeld : Bestandsslot::alleen);
    if (fd < 0)
        meld(mislukt, pad);

    // Emptied only now that nobody else has it.
    struct stat info {
    };
    // Opening for reading also succeeds on folders and devices; only a regular file passes.
    int fout = ::fstat(fd, &info) != 0 ? errno : S_ISDIR(info.st_mode) ? EISDIR : S_ISREG(info.st_mode) ? 0 : ENODEV;
    if (!fout && maakt && info.st_size > 0 && buitenwereld().kapAf(fd, 0) != 0)
        fout = errno;
    // The destructor does not run for a constructor that raises, so the handle is closed here.
    // errno is set afterwards, since close can change it.
    if (fout) {
        ::close(std::exchange(fd, -1));
        errno = fout;
        meld(mislukt, pad);
    }
}

Bestandsstroom::~Bestandsstroom()
{
    if (fd >= 0)
        ::close(fd);
}

qint64 Bestandsstroom::lees(void* doel, qint64 aantal)
{
    const qint64 gelezen = buitenwereld().lees(fd, doel, aantal);
    if (gelezen < 0)
        meld(QStringLiteral("Kan niet lezen uit"), pad);
    return gelezen;
}

qint64 Bestandsstroom::schrijf(const void* bron, qint64 aantal)
{
    errno = 0; // for who asks why it took fewer
    // A failure counts as 0 bytes written; schrijfPrecies sees the difference and raises with the
    // errno of this call.
    return aantal > 0 ? std::max<qint64>(buitenwereld().schrijf(fd, bron, aantal), 0) : 0;
}

qint64 Bestandsstroom::zoek(qint64 plaats)
{
    return ::lseek(fd, plaats, SEEK_SET);
}
qint64 Bestandsstroom::positie() const
{
    return ::lseek(fd, 0, SEEK_CUR);
}

qint64 Bestandsstroom::grootte() const
{
    struct stat info {
    };
    if (::fstat(fd, &info) != 0)
        meld(QStringLiteral("Kan niet lezen uit"), pad);
    return info.st_size;
}

void Bestandsstroom::zetGrootte(qint64 nieuw)
{
    if (buitenwereld().kapAf(fd, nieuw) != 0)
        meld(QStringLiteral("Kan de grootte niet wijzigen van"), pad);
}

// Starts the writing of the whole file, as length 0 means up to its end. It gives no certainty
// that the data has arrived; naarSchijf is still needed for that.
void Bestandsstroom::beginNaarSchijf()
{
    ::sync_file_range(fd, 0, 0, SYNC_FILE_RANGE_WRITE);
}

void Bestandsstroom::naarSchijf()
{
    // When neemOver answers true, this only does rondAf and makes no sync call of its own.
    if (LaterVast::neemOver(pad))
        rondAf();
    else if (buitenwereld().naarSchijf(fd) != 0)
        meld(QStringLiteral("Kan niet schrijven naar"), pad);
}

// Closing a second handle hands everything over, and leaves this one open with its lock.
void Bestandsstroom::rondAf()
{
    const int tweede = ::fcntl(fd, F_DUPFD_CLOEXEC, 0);
    if (tweede < 0 || buitenwereld().sluit(tweede) != 0)
        meld(QStringLiteral("Kan niet schrijven naar"), pad);
}

qint64 Geheugenstroom::lees(void* doel, qint64 aantal)
{
    // With 10 bytes and position 8, a request for 5 gives 2. From position 12 the difference is
    // negative and the answer 0.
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
        if (plaats + aantal > inhoud.capacity()) {
            // Growing fourfold keeps many small writes from copying the content each time.
            inhoud.reserve(std::max(plaats + aantal, inhoud.capacity() * 4)); // room is no memory yet
            vraagGroteBladen(inhoud.constData(), std::size_t(inhoud.capacity()));
        }
        const qint64 oud = inhoud.size();
        inhoud.resize(plaats + aantal);
        // With 3 bytes and position 5, writing 2 makes the size 7 and clears bytes 3 and 4, which
        // resize leaves undefined.
        if (plaats > oud) // the gap that a seek beyond the end has left
            std::memset(inhoud.data() + oud, 0, size_t(plaats - oud));
    }
    std::memcpy(inhoud.data() + plaats, bron, size_t(aantal));
    plaats += aantal;
    return aantal;
}

qint64 Geheugenstroom::zoek(qint64 nieuw)
{
    // A position beyond the end is allowed: reading there gives nothing, writing fills the gap.
    return plaats = std::max<qint64>(nieuw, 0);
}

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
    // Replaced only after everything has been read, so a failure leaves the old content and
    // position.
    inhoud = std::move(nieuw);
    plaats = 0;
}

void Geheugenstroom::bewaarNaarBestand(const QString& pad)
{
    Bestandssysteem::vervangBestand(pad, inhoud);
}
