/*
 * Makes sure the report output folder exists, then tries fresh numbers beneath it until one is not
 * taken yet.
 */
#include "settings/rapportmap.h"
#include "platform/bestandssysteem.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/eigenmap.h"
#include "services/programmahulp.h"
#include "settings/nsKwistelFolder.h"
#include <cerrno>

using namespace Qt::StringLiterals;

QString maakVerseRapportmap()
{
    const QString uitvoer = Bestandssysteem::metSchuineStrepen(NsKwistelFolder::geefRapportuitvoerFolder());
    if (Bestandssysteem::maakMappen(uitvoer))
        do {
            const QString map = uitvoer + QString::number(volgendUniekNummer());
            // Only EEXIST earns another try; any other errno, also that of maakMappen, becomes the
            // exception, so no call may come between.
            if (Eigenmap::maak(map))
                return map + u'/';
        } while (errno == EEXIST);
    const QString reden = Bestandssysteem::reden(errno);
    throw EBestandsfout(ClsVertaler::vertaal(u"Kan geen map maken in"_s) + u' ' + uitvoer + u": "_s + reden);
}
