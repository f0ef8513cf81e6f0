/*
 * Decides whether a path from elsewhere may be used, by comparing its canonical form with that of
 * the permitted folders; with no folders the answer is no.
 */
#include "platform/vreemdbestand.h"
#include "platform/bestandssysteem.h"
#include <algorithm>
#include <sys/stat.h>

bool Vreemdbestand::heeftVerborgenDeel(const QString& pad)
{
    const QStringList delen = Bestandssysteem::metSchuineStrepen(pad).split(u'/');
    return std::any_of(delen.begin(), delen.end(),
                       [](const QString& deel) { return deel.startsWith(u'.') && deel != u"." && deel != u".."; });
}

bool Vreemdbestand::magMee(const QString& pad, const QStringList& mappen)
{
    struct stat info {
    };
    // A path without a root would be looked up in the folder where the program was started.
    if (!pad.startsWith(u'/') || ::lstat(Bestandssysteem::systeempad(pad).constData(), &info) != 0 ||
        !S_ISREG(info.st_mode))
        return false;
    // lstat refused only a link at the end of the path; links among its folders are resolved here.
    const QString echt = Bestandssysteem::canoniek(pad);
    return std::any_of(mappen.begin(), mappen.end(), [&](const QString& map) {
        const QString begin = map.startsWith(u'/') ? Bestandssysteem::canoniek(map) : QString();
        // Only the part below the folder is searched for dots: with /a/.b permitted, /a/.b/c
        // passes and /a/.b/.d/c doesn't.
        return !begin.isEmpty() && Bestandssysteem::ligtIn(echt, begin) && !heeftVerborgenDeel(echt.mid(begin.size()));
    });
}
