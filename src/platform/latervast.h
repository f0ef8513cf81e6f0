#pragma once
#include <QString>
#include <QStringList>
#include <set>

// Keeps this thread from flushing some files, for a job of which nothing counts before its end, such as an import. Each
// file that the job leaves is flushed once then, in place of at every step.
//
//     LaterVast later({werkmap});
//     ... everything that writes there ...
//     if (!later.legVast()) ... the disk refused ...
class LaterVast
{
public:
    explicit LaterVast(const QStringList& begin); // of the paths
    ~LaterVast();
    LaterVast(const LaterVast&) = delete;
    LaterVast& operator=(const LaterVast&) = delete;

    [[nodiscard]] bool legVast(); // from here on flushes are done at once again

    // True when the flush of this file can wait; who is about to flush asks it first.
    static bool neemOver(const QString& pad);

private:
    const QStringList begin;
    std::set<QString> paden;
    LaterVast* const vorige;
};
