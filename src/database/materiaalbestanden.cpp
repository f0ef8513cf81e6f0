/*
 * Finds out which media files are there and which item number belongs to a path. The existence
 * check fills in the macros, splits the path into folder and name, and looks the lowercased name
 * up in a set per folder, filled at the first question about that folder. The two free functions
 * keep no state: one compares a folder on disk with a set of copies, the other reads the media
 * list and its links.
 */
#include "materiaalbestanden.h"
#include "database/itemfamilie.h"
#include "database/padmacros.h"
#include "database/recordbestanden.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include <QDirIterator>

using namespace Qt::StringLiterals;

bool Materiaalbestanden::bestaat(const QString& opgeslagen)
{
    const QString pad = vervangPadMacros(opgeslagen, markeringenLaten), map = NsBestand::mapUitPad(pad);
    auto namen = namenPerMap.find(map);
    // The empty set goes in before the folder is read, so a folder that is absent or empty is
    // remembered too.
    if (namen == namenPerMap.end()) {
        namen = namenPerMap.insert(map, {});
        // With an empty folder part the dot stands for the media folder itself; materiaalpad would
        // hand an empty string back unchanged.
        for (QDirIterator inhoud(materiaalpad(map + u'.'), QDir::Files | QDir::Hidden); inhoud.hasNext();)
            namen->insert(inhoud.nextFileInfo().fileName().toLower());
    }
    return namen->contains(NsBestand::bestandsnaamUitPad(pad).toLower());
}

void meldOverigMateriaal(const QString& map, const std::set<QString>& kopieen)
{
    // The copies must be named in this same form, cleaned folder, one slash and exact letter case,
    // or they are reported as strangers.
    const QString begin = QDir::cleanPath(map) + u'/';
    QStringList overig;
    for (QDirIterator inhoud(begin, QDir::Files, QDirIterator::Subdirectories); inhoud.hasNext();)
        if (const QString pad = inhoud.next(); !kopieen.contains(pad))
            overig << pad.mid(begin.size());
    if (overig.isEmpty())
        return;
    overig.sort();
    toonInformatie(ClsVertaler::vertaal(u"In de map met materiaal staan ook bestanden die er nu niet bij horen, "
                                        u"bijvoorbeeld van een vorige keer. Wilt u de map aan iemand geven, begin dan "
                                        u"opnieuw met een andere naam of een lege map."_s) +
                   u"\r\n\r\n"_s + begin + u"\r\n"_s + eersteRegels(overig));
}

std::uint32_t materiaalIdVoor(const ClsDatabase& boom, std::uint32_t pad)
{
    const auto inGebruik = [&](std::uint32_t id) {
        return boom.materiaalkoppelingen.telKoppelingen(id, itemMateriaal) > 0;
    };
    // Say the text id is 12. Number 12 will do if item 12 has this path, or if nothing links to
    // item 12, whatever file it was about.
    if (boom.materiaallijst.geefKopie(pad).pad == pad || !inGebruik(pad))
        return pad;
    // Number 12 belongs to another file that is in use, so a linked item with this path, say 30,
    // is taken; unlinked ones are passed over.
    for (const ClsMateriaalRecord* item : boom.materiaallijst)
        if (item->pad == pad && inGebruik(item->id))
            return item->id;
    return boom.vrijNummer(itemMateriaal, boom.materiaallijst.volgendeId());
}
