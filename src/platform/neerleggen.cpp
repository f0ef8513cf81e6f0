/*
 * Finds a place for a file and moves or copies it there. plekVoor goes through numbered names
 * until one is free or already holds the same content, and legNeer uses that answer. When the move
 * or copy then fails with EEXIST, legNeer searches again, so a name that was taken in the meantime
 * leads to another round.
 */
#include "neerleggen.h"
#include "bestandssysteem.h"
#include "stroom.h"
#include "uitzondering.h"
#include <QDir>
#include <cerrno>

using namespace Bestandssysteem;

namespace
{
// What can't be read is no reason to use it, and none to replace it.
bool zelfdeInhoud(const QString& a, const QString& b)
try {
    const qint64 totaal = grootte(a);
    if (totaal < 0 || totaal != grootte(b))
        return false;
    Bestandsstroom links(a, Bestandsstroom::lezen), rechts(b, Bestandsstroom::lezen);
    QByteArray van(1 << 20, Qt::Uninitialized), naar = van;
    for (qint64 rest = totaal; rest > 0; rest -= van.size()) {
        // truncate only shortens, so the blocks stay 1 MiB until less is left: 2.5 MiB is compared
        // as 1, 1 and 0.5.
        van.truncate(rest);
        naar.truncate(rest);
        links.leesPrecies(van.data(), van.size());
        rechts.leesPrecies(naar.data(), naar.size());
        if (van != naar)
            return false;
    }
    return true;
} catch (const Exception&) {
    return false;
}

bool kopieerNaar(const QString& plek, const QString& bron, bool meteenVast)
try {
    Bestandsstroom in(bron, Bestandsstroom::lezen);
    vervangBestand(
        plek,
        [&](Bestandsstroom& uit) {
            if (bestaat(plek)) { // another copy of the program was first
                errno = EEXIST;
                throw EBestandsfout(plek);
            }
            uit.kopieerVan(in);
        },
        meteenVast);
    zetGewijzigdOp(plek, gewijzigdOp(bron));
    return true;
} catch (const Exception&) {
    return false;
}
} // namespace

QString plekVoor(const QString& bron, const QString& gevraagd, const std::function<bool(const QString&)>& bezet)
{
    const QString doel = QDir::cleanPath(metSchuineStrepen(gevraagd));
    const qsizetype naam = doel.lastIndexOf(u'/') + 1, punt = doel.lastIndexOf(u'.');
    // The number goes before the extension: "a/foto.jpg" has naam 2 and punt 6, which gives
    // "a/foto_2.jpg". A dot that begins the name, as in "a/.net", starts no extension.
    const qsizetype einde = punt > naam ? punt : doel.size();
    for (int nummer = 1;; ++nummer) {
        const QString nummerdeel = nummer == 1 ? QString() : u'_' + QString::number(nummer);
        const QString plek = zoekBestand(doel.left(einde) + nummerdeel + doel.mid(einde));
        if (bezet && bezet(plek))
            continue;
        // A place that exists is also an answer when it is the source itself or has its content,
        // so the caller must still ask whether something stands there.
        if (bestaat(plek) ? zelfdeBestand(bron, plek) || zelfdeInhoud(bron, plek)
                          : !mapBestaat(plek) && !QFileInfo(plek).isSymLink()) // a link to nowhere
            return plek;
    }
}

QString legNeer(const QString& bron, const QString& doel, Neerleggen wijze)
try {
    while (bestaat(bron)) {
        const QString plek = plekVoor(bron, doel);
        if (bestaat(plek)) {
            // The file found here may not have reached the disk yet, and this mode promises that
            // it has.
            if (wijze == Neerleggen::alsVasteKopie)
                Bestandsstroom(plek, Bestandsstroom::lezen).naarSchijf();
            return plek;
        }
        if (!maakMappen(QFileInfo(plek).path()))
            return {};
        if (wijze == Neerleggen::verplaats ? hernoem(bron, plek)
                                           : kopieerNaar(plek, bron, wijze == Neerleggen::alsVasteKopie))
            return plek;
        // Any error but a taken name ends the search with an empty path.
        if (errno != EEXIST)
            return {};
    }
    return {};
} catch (const Exception&) {
    return {};
}
