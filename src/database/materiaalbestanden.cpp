#include "materiaalbestanden.h"
#include "database/itemfamilie.h"
#include "database/padmacros.h"
#include "database/recordbestanden.h"
#include "services/nsBestand.h"
#include <QDirIterator>

bool Materiaalbestanden::bestaat(const QString& opgeslagen)
{
    const QString pad = vervangPadMacros(opgeslagen, markeringenLaten), map = NsBestand::mapUitPad(pad);
    auto namen = namenPerMap.find(map);
    if (namen == namenPerMap.end()) {
        namen = namenPerMap.insert(map, {});
        for (QDirIterator inhoud(materiaalpad(map + u'.'), QDir::Files | QDir::Hidden); inhoud.hasNext();)
            namen->insert(inhoud.nextFileInfo().fileName().toLower());
    }
    return namen->contains(NsBestand::bestandsnaamUitPad(pad).toLower());
}

std::uint32_t materiaalIdVoor(const ClsDatabase& boom, std::uint32_t pad)
{
    const auto inGebruik = [&](std::uint32_t id) {
        return boom.materiaalkoppelingen.telKoppelingen(id, itemMateriaal) > 0;
    };
    if (boom.materiaallijst.geefKopie(pad).pad == pad || !inGebruik(pad))
        return pad;
    for (const ClsMateriaalRecord* item : boom.materiaallijst)
        if (item->pad == pad && inGebruik(item->id))
            return item->id;
    return boom.vrijNummer(itemMateriaal, boom.materiaallijst.volgendeId());
}
