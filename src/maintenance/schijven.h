#pragma once
#include <QString>
#include <vector>

// The drives that the tree finder offers: every mounted file system that can hold a user's files. For every thread.
struct Schijf {
    enum Groep { vast, verwisselbaar, cdrom, netwerk, geen }; // in the order in which they are searched

    QString pad; // where it is mounted
    Groep groep = geen;

    static Groep groepVan(const QString& bestandssysteem, const QString& pad);
    static std::vector<Schijf> alle(); // also those of no group: a search stays out of them
};
