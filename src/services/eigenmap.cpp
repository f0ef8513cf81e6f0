/*
 * Keeps track of which folders are the program's own, and deletes no others. Ownership rests on
 * two things: a mark file on disk, and the set `gemaakt` with the folders made in this run. Paths
 * go into the set in canonical form and are compared in that form. `verwijder` checks ownership
 * before it empties anything.
 */
#include "eigenmap.h"
#include "logboek.h"
#include "nsBestand.h"
#include "platform/bestandssysteem.h"
#include <cerrno>
#include <mutex>
#include <set>

using namespace Qt::StringLiterals;

namespace
{
std::mutex slot; // guards `gemaakt`
std::set<QString> gemaakt;

bool isZelfEigen(const QString& map)
{
    if (Bestandssysteem::bestaat(map + u'/' + Eigenmap::merk))
        return true;
    const std::scoped_lock vast(slot);
    return gemaakt.contains(map);
}

// The mark goes last: what ends this halfway leaves a folder that is still known as ours. A folder that can't be read
// stays, and never raises: destructors call this.
void leeg(const QString& map)
{
    const auto inhoud = Bestandssysteem::leesbareInhoud(map);
    // Two rounds over the same listing: everything else first, then the mark.
    for (const bool isMerk : {false, true})
        for (const Bestandssysteem::Ingang& ingang : inhoud) {
            if ((ingang.naam == Eigenmap::merk) != isMerk)
                continue;
            const QString pad = map + u'/' + ingang.naam;
            if (ingang.isMap) {
                leeg(pad);
                Bestandssysteem::verwijderMap(pad);
                continue;
            }
            if (!ingang.isKoppeling)
                Bestandssysteem::zetAttributen(pad, Bestandssysteem::normaal);
            NsBestand::verwijderBestand(pad);
        }
}
} // namespace

bool Eigenmap::maak(const QString& map)
{
    if (!Bestandssysteem::maakMap(map))
        return false;
    const std::scoped_lock vast(slot);
    gemaakt.insert(Bestandssysteem::canoniek(map));
    return true;
}

bool Eigenmap::isEigen(const QString& map)
{
    const QString pad = Bestandssysteem::canoniek(map);
    // The parent counts too, but no higher: if just /t/a is ours, /t/a/b may go and /t/a/b/c may
    // not.
    return isZelfEigen(pad) || isZelfEigen(NsBestand::zonderScheider(NsBestand::mapUitPad(pad)));
}

bool Eigenmap::verwijder(const QString& map)
{
    // Must come before `canoniek`, which would lead to the folder behind the link.
    if (Bestandssysteem::isKoppeling(map))
        return NsBestand::verwijderBestand(NsBestand::zonderScheider(map));
    if (map.isEmpty() || !Bestandssysteem::mapBestaat(map))
        return true;
    const QString pad = Bestandssysteem::canoniek(map);
    if (!isEigen(pad)) {
        Logboek::schrijfLogregel(u"Map blijft staan, want hij is niet door Kwistel gemaakt: "_s + pad);
        // Set after logging, which may change errno itself.
        errno = EPERM;
        return false;
    }
    Logboek::schrijfUitgebreid(u"Verwijder map "_s + pad);
    leeg(pad);
    if (!Bestandssysteem::verwijderMap(pad))
        return false;
    // Locked this late because `isEigen` takes the same mutex, which is not recursive. A folder
    // that could not be removed stays in the set, so a new attempt is possible.
    const std::scoped_lock vast(slot);
    gemaakt.erase(pad);
    return true;
}

void Eigenmap::geefAanGebruiker(const QString& pad)
{
    const std::scoped_lock vast(slot);
    std::erase_if(gemaakt, [&](const QString& map) {
        return Bestandssysteem::zelfdeBestand(pad, map) || Bestandssysteem::ligtIn(pad, map);
    });
}
