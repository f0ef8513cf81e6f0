#pragma once
#include <QHash>
#include <QSet>
#include <QString>

// Tells of many media files whether they exist, without regard to case, and reads each folder only once for that. It
// remembers what it saw: make a new one to look again. Each object is for one thread.
class Materiaalbestanden
{
public:
    bool bestaat(const QString& opgeslagen); // the path as the tree stores it

private:
    QHash<QString, QSet<QString>> namenPerMap;
};
