#include "bestandsslot.h"
#include "buitenwereld.h"
#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

namespace
{
bool neemSlot(int fd, Bestandsslot::Soort soort)
{
    // A reader gives a writer that is just putting a new file in place a moment to let go.
    for (int poging = 0;; ++poging) {
        // Some network disks know no locks; then there is nobody to ask.
        if (::flock(fd, (soort == Bestandsslot::gedeeld ? LOCK_SH : LOCK_EX) | LOCK_NB) == 0 || errno != EWOULDBLOCK)
            return true;
        if (soort == Bestandsslot::alleen || poging == 5)
            return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
}
} // namespace

int Bestandsslot::open(const QByteArray& pad, int vlaggen, Soort soort)
{
    for (int poging = 0;; ++poging) {
        // Without waiting: a named pipe among a user's files would hold the program up for ever.
        const int fd = buitenwereld().openBestand(pad, vlaggen | O_NONBLOCK, 0666);
        if (fd < 0)
            return -1;
        if (!neemSlot(fd, soort)) {
            ::close(fd);
            errno = EWOULDBLOCK;
            return -1;
        }
        if (staatOp(fd, pad) || poging == 100)
            return fd;
        ::close(fd);
    }
}

bool Bestandsslot::staatOp(int fd, const QByteArray& pad)
{
    struct stat vast {
    }, genoemd{};
    return ::fstat(fd, &vast) == 0 && ::stat(pad.constData(), &genoemd) == 0 && vast.st_dev == genoemd.st_dev &&
           vast.st_ino == genoemd.st_ino;
}
