/*
 * Moves files into place in a way that can be undone. New files wait in nieuweMap, inside a
 * temporary working folder; plaatsIn moves them to their targets and shifts what stood there into
 * that same working folder. Successful moves are logged in verplaatst, and the destructor plays
 * the log back unless bevestig has emptied it first.
 */
#include "bestandswissel.h"
#include "platform/bestandssysteem.h"
#include "platform/uitzondering.h"
#include "services/eigenmap.h"
#include "services/logboek.h"
#include "services/nsBestand.h"
#include <cerrno>

using namespace Qt::StringLiterals;
using namespace Bestandssysteem;

namespace
{
[[noreturn]] void meld(const QString& pad)
{
    // Read first, since building the text may change errno.
    const int fout = errno;
    throw EBestandsfout(u"Kan %1 niet schrijven: %2"_s.arg(pad, reden(fout)));
}

const QString begin = u".installatie-"_s, slotnaam = u'/' + Eigenmap::merk;

// What was moved there has no names any more, so that nobody can put it back.
void ruimRestenOp(const QString& map)
{
    for (const Ingang& ingang : inhoudVanMap(map)) {
        const QString rest = map + u'/' + ingang.naam;
        // A leftover has a lock file that nobody holds. The destructor removes the lock file from
        // a folder that must stay, so this passes it by.
        if (ingang.isMap && ingang.naam.startsWith(begin) && bestaat(rest + slotnaam) && !inGebruik(rest + slotnaam))
            Eigenmap::verwijder(rest);
    }
}

QString sjabloonIn(const QString& map)
{
    maakMappen(map);
    ruimRestenOp(canoniek(map));
    return canoniek(map) + u'/' + begin + u"XXXXXX"_s;
}
} // namespace

Bestandswissel::Bestandswissel(const QString& map) : werkmap(sjabloonIn(map))
{
    if (!werkmap.isValid() || !slot.neem(slotbestand()) || !maakMap(nieuweMap()))
        meld(map);
}

Bestandswissel::~Bestandswissel()
{
    // Backwards, for a place must be free again: the new file at a target goes back to nieuweMap
    // before the old one returns there.
    for (auto stap = verplaatst.rbegin(); stap != verplaatst.rend(); ++stap) {
        verwijderMap(stap->first); // an empty folder of the package may stand where an old file was
        maakMappen(NsBestand::mapUitPad(stap->first));
        if (!hernoem(stap->second, stap->first)) {
            werkmap.setAutoRemove(false); // it may hold the only copy
            Bestandssysteem::verwijder(slotbestand());
            Logboek::schrijfLogregel(u"[FOUT] %1 is niet teruggezet naar %2"_s.arg(stap->second, stap->first));
        }
    }
    for (auto map = gemaakt.crbegin(); map != gemaakt.crend(); ++map)
        verwijderMap(*map);
}

QString Bestandswissel::slotbestand() const
{
    return werkmap.path() + slotnaam;
}

QString Bestandswissel::nieuweMap() const
{
    return werkmap.filePath(u"nieuw/"_s);
}

void Bestandswissel::verplaats(const QString& van, const QString& naar)
{
    if (!hernoem(van, naar))
        meld(naar);
    verplaatst.emplace_back(van, naar);
}

void Bestandswissel::verwijder(const QString& pad)
{
    if (!bestaat(pad) && !isKoppeling(pad))
        return;
    // Each move lengthens the log, so its length is an unused name: one old file gets 0, its
    // successor is logged, the next old file gets 2.
    verplaats(pad, werkmap.filePath(QString::number(verplaatst.size())));
    for (QString map = pad; verwijderMap(map = NsBestand::zonderScheider(NsBestand::mapUitPad(map)));) {
    }
}

void Bestandswissel::plaatsIn(const QString& map)
{
    plaatsMap(nieuweMap(), NsBestand::zonderScheider(map));
}

void Bestandswissel::plaatsMap(const QString& van, const QString& naar)
{
    if (!mapBestaat(naar)) {
        if (!maakMappen(naar))
            meld(naar);
        gemaakt << naar;
    }
    for (const Ingang& ingang : inhoudVanMap(van)) {
        const QString doel = zoekBestand(naar + u'/' + ingang.naam);
        if (ingang.isMap) {
            plaatsMap(van + ingang.naam + u'/', doel);
        } else {
            // The user's file lives on under a free name; that move is logged too, so undoing
            // brings it back.
            if (isVanGebruiker && bestaat(doel) && isVanGebruiker(doel, van + ingang.naam))
                verplaats(doel, NsBestand::vrijeNaam(doel));
            verwijder(doel);
            maakMappen(naar); // which may have held nothing else
            verplaats(van + ingang.naam, doel);
        }
    }
}

void Bestandswissel::bevestig()
{
    // With empty lists the destructor undoes nothing, and the replaced files go with the working
    // folder.
    verplaatst.clear();
    gemaakt.clear();
}
