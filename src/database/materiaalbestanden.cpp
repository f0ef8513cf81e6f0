#include "materiaalbestanden.h"
#include "database/padmacros.h"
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
