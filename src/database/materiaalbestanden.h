#pragma once
#include <QHash>
#include <QSet>
#include <QString>
#include <set>

class ClsDatabase;

// Tells of many media files whether they exist, without regard to case, and reads each folder only once for that. It
// remembers what it saw: make a new one to look again. Each object is for one thread.
class Materiaalbestanden
{
public:
    bool bestaat(const QString& opgeslagen); // the path as the tree stores it

private:
    QHash<QString, QSet<QString>> namenPerMap;
};

// Tells what else lies in a folder with copies that may go to somebody else. Pictures of an earlier time may show who
// has to stay out of it now. They are not deleted: a tree may use them, as after an import from that folder.
void meldOverigMateriaal(const QString& map, const std::set<QString>& kopieen);

// The number of the media item for a stored path, given by the id of its text: that of the item that has the path, or a
// free one. Text ids are given out again, so the item whose number is this id may be about another file.
std::uint32_t materiaalIdVoor(const ClsDatabase& boom, std::uint32_t pad);
