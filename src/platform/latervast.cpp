#include "latervast.h"
#include "bestandssysteem.h"
#include "buitenwereld.h"
#include <QFileInfo>
#include <cerrno>
#include <fcntl.h>
#include <unistd.h>
#include <utility>
#include <vector>

namespace
{
thread_local LaterVast* actief = nullptr;

// Files are replaced under their real name.
QStringList ookCanoniek(QStringList paden)
{
    for (const QString& pad : QStringList(paden))
        paden << Bestandssysteem::canoniek(pad);
    return paden;
}
} // namespace

LaterVast::LaterVast(const QStringList& begin) : begin(ookCanoniek(begin)), vorige(std::exchange(actief, this)) {}

LaterVast::~LaterVast()
{
    if (actief == this)
        actief = vorige;
}

bool LaterVast::neemOver(const QString& pad)
{
    if (!actief || std::none_of(actief->begin.begin(), actief->begin.end(),
                                [&pad](const QString& deel) { return pad.startsWith(deel); }))
        return false;
    actief->paden.insert(pad);
    return true;
}

bool LaterVast::legVast()
{
    if (actief == this)
        actief = vorige;
    const auto open = [](const QString& pad) {
        return ::open(Bestandssysteem::systeempad(pad).constData(), O_RDONLY | O_CLOEXEC);
    };
    std::set<QString> mappen;
    std::vector<int> bestanden;
    for (const QString& pad : std::exchange(paden, {})) {
        if (Bestandssysteem::grootte(pad) < 0)
            continue; // it was renamed or deleted
        mappen.insert(QFileInfo(pad).path());
        if (Bestandssysteem::grootte(pad) > 0)
            bestanden.push_back(open(pad));
    }
    for (const int fd : bestanden) // all of them on their way before the first is waited for
        ::sync_file_range(fd, 0, 0, SYNC_FILE_RANGE_WRITE);
    int fout = 0;
    for (const int fd : bestanden) {
        if (fd < 0)
            fout = EIO;
        else if (buitenwereld().naarSchijf(fd) != 0)
            fout = errno;
        ::close(fd);
    }
    for (const QString& map : mappen) { // the names of the files. Some network disks can't flush a folder.
        const int fd = open(map);
        buitenwereld().naarSchijf(fd);
        ::close(fd);
    }
    errno = fout; // for the caller
    return fout == 0;
}
