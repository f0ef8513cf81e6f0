/*
 * Manages working folders around the replacement of a tree file: a scratch folder that is made
 * anew, and a leftover one that is claimed first and cleared after the replacement.
 */
#include "maintenance/vervanging.h"
#include "database/clsDatabase.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "storage/nsDeelbestanden.h"

using namespace Qt::StringLiterals;

// `pad` ends with a slash for joining names, `map` gets it without; `map` is built from `pad`,
// which must therefore be initialised first.
Kladmap::Kladmap(const QString& stamboompad)
    : pad(NsBestand::werkmapVanStamboom(stamboompad) + u'/'), map(pad.chopped(1))
{
    if (map.bestaat() && map.neem()) // of a run that was cut off
        map.verwijder();
    if (map.maak() != ClsWerkmap::Gemaakt::ja)
        throw EBestandsfout(ClsVertaler::vertaal(u"Kan de volgende map niet maken: "_s) + pad);
}

AchtergeblevenWerkmap::AchtergeblevenWerkmap(const QString& stamboompad)
    : pad(NsBestand::werkmapVanStamboom(stamboompad)), map(pad)
{
    if (map.bestaat() && !map.neem())
        throw EInGebruik(stamboompad +
                         ClsVertaler::vertaal(u" is momenteel geopend en kan niet overschreven worden."_s));
}

QString AchtergeblevenWerkmap::ruimOp()
{
    // Without a claim there was no leftover folder.
    if (!map.isEigen())
        return {};
    QString terzijde;
    // Unsaved changes are moved aside instead of deleted, and the caller gets their new place to
    // pass to `meld`.
    if (ClsDatabase::bevatGewijzigdBestand(pad, true))
        terzijde = map.zetTerzijde();
    else
        map.verwijder();
    if (map.bestaat())
        throw EBestandsfout(ClsVertaler::vertaal(u"Kan tijdelijke map niet verwijderen: "_s) + pad);
    return terzijde;
}

void AchtergeblevenWerkmap::meld(const QString& terzijde)
{
    if (!terzijde.isEmpty())
        toonInformatie(ClsVertaler::vertaal(u"Kwistel is de vorige keer niet goed afgesloten."_s) + u"\r\n\r\n"_s +
                       ClsVertaler::vertaal(u"De niet bewaarde wijzigingen staan in "_s) + terzijde);
}
