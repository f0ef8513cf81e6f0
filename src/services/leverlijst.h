#pragma once
#include <QByteArray>
#include <QStringList>
#include <map>
#include <set>

// What the program put in a folder where a user has files too: a hidden file in that folder, with a checksum for each.
// Only what is on the list, and still is as it was written, may be replaced or deleted later.
class Leverlijst
{
public:
    // `naam` tells apart several lists in one folder.
    explicit Leverlijst(const QString& map, const QString& naam = {});

    // Names are relative to the folder, with "/". A file may be on the list in several versions.
    void neemOp(const QString& naam, const QByteArray& inhoud);
    void neemOp(const QString& naam); // as it is on disk; raises when it can't be read
    void vergeet(const QString& naam) { regels.erase(naam); }
    bool kent(const QString& naam) const { return regels.contains(naam); }
    bool heeft(const QString& naam, const QByteArray& inhoud) const;
    bool isOngewijzigd(const QString& naam) const; // the file that is there now
    QStringList namen() const;

    // Deletes a file that is ours and unchanged, and the folders that become empty. What somebody changed is his.
    // Either way it is off the list.
    void verwijder(const QString& naam);

    void bewaar(); // raises when the disk refuses

private:
    const QString map, pad;
    std::map<QString, std::set<QByteArray>> regels, opgeslagen; // checksums by name
};
