#include "programmakopieen.h"
#include "bestandssysteem.h"
#include "buitenwereld.h"
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace
{
QString kopieenmap() { return buitenwereld().looptijdmap() + QStringLiteral("/kwistel"); }
} // namespace

Programmakopieen::Programmakopieen()
{
    Bestandssysteem::maakMappen(kopieenmap());
    const QString pad = kopieenmap() + QStringLiteral("/%1").arg(::getpid());
    fd = ::open(pad.toUtf8().constData(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (fd >= 0)
        ::flock(fd, LOCK_EX | LOCK_NB);
}

Programmakopieen::~Programmakopieen()
{
    if (fd >= 0) {
        ::unlink((kopieenmap() + QStringLiteral("/%1").arg(::getpid())).toUtf8().constData());
        ::close(fd);
    }
}

int Programmakopieen::aantal() const
{
    int n = 0;
    for (const auto& ingang : Bestandssysteem::inhoudVanMap(kopieenmap())) {
        const QString pad = kopieenmap() + QLatin1Char('/') + ingang.naam;
        if (Bestandssysteem::inGebruik(pad))
            ++n;
        else
            ::unlink(pad.toUtf8().constData()); // left by a copy that was killed
    }
    return std::max(n, 1);
}
