#pragma once
#include "platform/bestandssysteem.h"
#include <QStringList>
#include <QTemporaryDir>
#include <functional>
#include <vector>

// Puts a set of new files in the place of old ones, all of them or none. The new files are gathered in a hidden folder
// on the same disk, so that the exchange itself needs no room. Whatever was moved goes back when the object ends
// without `bevestig`. Every step raises when the disk refuses.
class Bestandswissel
{
public:
    explicit Bestandswissel(const QString& map); // the hidden folder comes in this one
    ~Bestandswissel();

    QString nieuweMap() const;                               // for the caller to fill; ends in "/"
    void verwijder(const QString& pad);                      // with the folders that become empty
    void verplaats(const QString& van, const QString& naar); // refuses an existing target
    void plaatsIn(const QString& map);                       // all that is in `nieuweMap`, over files of the same name
    void bevestig();

    // Asked about a file that is in the way of a new one. True: it stays, under a free name.
    std::function<bool(const QString& pad, const QString& nieuw)> isVanGebruiker;

private:
    void plaatsMap(const QString& van, const QString& naar);
    QString slotbestand() const;

    QTemporaryDir werkmap;
    Bestandssysteem::Slot slot;                          // a folder that nobody holds was left by a run that was killed
    std::vector<std::pair<QString, QString>> verplaatst; // from, to
    QStringList gemaakt;                                 // folders, the outer ones first
};
