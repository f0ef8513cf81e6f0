/*
 * Puts a newly prepared tree file in the place of an old one and clears away what a killed session
 * left beside it. The replacement is prepared in a `Kladmap`, tried there by `eisHeleStamboom` and
 * only then moved over the old file by `zetOpZijnPlaats`; each of these raises when it fails.
 * `AchtergeblevenWerkmap` takes hold of a work folder that would get in the way, and
 * `heeftAlleenWerkmap` tells when such a folder has more than the tree file itself.
 */
#include "database/vervanging.h"
#include "database/bestandsversie.h"
#include "database/clsDatabase.h"
#include "database/nsEigenschappen.h"
#include "platform/latervast.h"
#include "platform/metreden.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/clsDatabaseHeader.h"
#include "storage/nsDeelbestanden.h"
#include "storage/nsInpakken.h"
#include <QScopeGuard>
#include <QScopedValueRollback>

using namespace Qt::StringLiterals;

// `pad` is declared before `map`, so it is complete when `map` takes it without the closing
// separator.
Kladmap::Kladmap(const QString& stamboompad)
    : pad(NsBestand::werkmapVanStamboom(stamboompad) + u'/'), map(pad.chopped(1))
{
    if (map.bestaat() && map.neem()) // of a run that was cut off
        map.verwijder();
    if (map.maak() != ClsWerkmap::Gemaakt::ja)
        throw EBestandsfout(metReden(ClsVertaler::vertaal(u"Kan de volgende map niet maken: "_s) + pad));
}

namespace
{
void eisTeOpenen(const QString& pad)
{
    const auto eigenschappen = NsEigenschappen::waarden;
    const bool bladwijzersGewijzigd = NsEigenschappen::bladwijzersGewijzigd;
    const int volgorde = NsProgrammaSettings::PersonsList.Sort;
    // Declared before `boom`, so it runs after the trial tree is destroyed, also when an exception
    // leaves here. The globals then get the values of the session back and the log goes.
    const auto herstel = qScopeGuard([&] {
        NsEigenschappen::vervang(eigenschappen);
        NsEigenschappen::bladwijzersGewijzigd = bladwijzersGewijzigd;
        NsProgrammaSettings::PersonsList.Sort = volgorde;
        NsBestand::verwijderBestand(NsBestand::zonderExtensie(pad) + u".log"_s);
    });
    const QScopedValueRollback hoorbaar(stilleModus, false);
    const Meldingvanger meldingen;
    ClsDatabase boom(pad);
    // A tree that opens but is `onvolledig` is refused too. The first message that was caught
    // becomes the reason.
    if (!boom.openStamboombestand() || boom.onvolledig)
        throw Exception(meldingen.gezien.value(0));
}
} // namespace

void eisHeleStamboom(const QString& pad)
{
    const LaterVast nooit({NsBestand::mapUitPad(pad)}); // nothing of the trial is kept
    // Version 0 gets the full trial. Any other is only unpacked, into the work folder that belongs
    // to `pad` itself, and must then have all its parts.
    if (ClsDatabase::controleerBestandsversie(pad) == 0)
        return eisTeOpenen(pad);
    const Kladmap klad(pad);
    const QString naam = NsBestand::zonderExtensie(NsBestand::bestandsnaamUitPad(pad));
    ClsDatabaseHeader record;
    NsBestand::Uitpakverslag verslag;
    if (!NsBestand::pakStamboomUit(record, pad, naam, klad.pad, &verslag) ||
        !NsBestand::alleDeelbestandenAanwezig(klad.pad, naam))
        throw Exception((ClsVertaler::vertaal(u"Het stamboombestand is beschadigd"_s) + u' ' + verslag.fout).trimmed());
}

void zetOpZijnPlaats(const QString& doel, const QString& nieuw)
{
    // The rights are set while the new file still has its own name, so it has them from the moment
    // it takes the place of `doel`.
    if (Bestandssysteem::kopieerRechten(doel, nieuw)) // as private as its owner had made it
        Bestandssysteem::zetAttributen(nieuw, Bestandssysteem::normaal);
    if (!Bestandssysteem::vervangDoor(doel, nieuw))
        throw EBestandsfout(metReden(ClsVertaler::vertaal(u"Kan bestand niet vervangen: "_s) + doel));
}

void ruimRestenOp(const QString& map)
{
    // An empty path leaves just the fixed front of a work folder's name, to compare the entries
    // with.
    const QString begin = NsBestand::bestandsnaamUitPad(NsBestand::werkmapVanStamboom({}));
    for (const Bestandssysteem::Ingang& ingang : Bestandssysteem::leesbareInhoud(map)) {
        const QString pad = NsBestand::metScheider(map) + ingang.naam;
        if (!ingang.isMap) {
            if (ingang.naam.endsWith(u".kwx~nieuw") && !Bestandssysteem::inGebruik(pad))
                NsBestand::verwijderBestand(pad);
            continue;
        }
        const bool isWeg = ingang.naam.startsWith(u"_weg"_s + begin);
        // A folder for "X - nieuw" is kept when "X - nieuw.kwsb" lies beside it, for then it is
        // the work folder of a real tree.
        const bool isKlad =
            ingang.naam.startsWith(begin) && (ingang.naam.endsWith(kladTerugzetten) ||
                                              ingang.naam.endsWith(kladConversie) || ingang.naam.endsWith(kladKopie));
        // Somebody may have given his tree such a name.
        if (!isWeg && (!isKlad || Bestandssysteem::bestaat(NsBestand::metScheider(map) + ingang.naam.mid(begin.size()) +
                                                           u".kwsb"_s)))
            continue;
        if (ClsWerkmap rest(pad); rest.neem())
            rest.verwijder();
    }
}

bool heeftAlleenWerkmap(const QString& stamboompad)
{
    if (!stamboompad.endsWith(u".kwsb", Qt::CaseInsensitive) ||
        !NsBestand::alleDeelbestandenAanwezig(NsBestand::werkmapVanStamboom(stamboompad),
                                              NsBestand::zonderExtensie(NsBestand::bestandsnaamUitPad(stamboompad))))
        return false;
    if (!Bestandssysteem::bestaat(stamboompad))
        return true;
    // Flags without `vvNietHerkend` mean a recognised other version, and such a file is not called
    // lost. One that is not recognised may be, if no fingerprint can be made of it.
    const std::uint32_t vlaggen = ClsDatabase::controleerBestandsversie(stamboompad);
    const bool isVanAndereVersie = vlaggen != 0 && !(vlaggen & vvNietHerkend); // whose files are not ours
    return !isVanAndereVersie && NsBestand::vingerafdruk(stamboompad).isEmpty();
}

AchtergeblevenWerkmap::AchtergeblevenWerkmap(const QString& stamboompad)
    : pad(NsBestand::werkmapVanStamboom(Bestandssysteem::canoniek(stamboompad))), map(pad)
{
    if (map.bestaat() && !map.neem())
        throw EInGebruik(stamboompad +
                         ClsVertaler::vertaal(u" is momenteel geopend en kan niet overschreven worden."_s));
}

QString AchtergeblevenWerkmap::ruimOp()
{
    if (!map.isEigen())
        return {};
    QString terzijde;
    // Unsaved changes are renamed, not deleted. The check below looks at the folder itself, so it
    // catches a failed rename and a failed removal alike.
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
