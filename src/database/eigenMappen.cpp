#include "database/eigenMappen.h"
#include "database/nsEigenschappen.h"
#include "database/padmacros.h"
#include "database/recordbestanden.h"
#include "platform/bestandssysteem.h"
#include "platform/vreemdbestand.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "settings/sectieOwnFolders.h"
#include <QStandardPaths>

using namespace Qt::StringLiterals;
using Bestandssysteem::canoniek;

namespace
{
// The setting holds trees and folders in turns, with a mark between them that no path on disk contains. A folder that
// the user refused has a "-" in front.
const QString grens = u"//"_s;
constexpr QChar geweigerd = u'-';

// The folders about which the user said Yes for this tree, or those about which he said No.
QStringList beantwoord(const QString& stamboompad, bool mag)
{
    const QString boom = canoniek(stamboompad);
    const QStringList alles = NsProgrammaSettings::OwnFolders.Answers.tekst().split(grens);
    QStringList uit;
    for (qsizetype i = 0; i + 1 < alles.size(); i += 2)
        if (alles[i] == boom && alles[i + 1].startsWith(geweigerd) != mag)
            uit << alles[i + 1].mid(mag ? 0 : 1);
    return uit;
}

void onthoud(const QString& stamboompad, const QString& map, bool mag)
{
    const QString boom = canoniek(stamboompad), pad = canoniek(map);
    // A setting ends at a line end: the name of a received file would cut off all other answers.
    if (pad == u"/" || (boom + pad).contains(u'\n') || (boom + pad).contains(u'\r'))
        return;
    const QStringList oud = NsProgrammaSettings::OwnFolders.Answers.tekst().split(grens);
    QStringList nieuw{boom, mag ? pad : geweigerd + pad};
    for (qsizetype i = 0; i + 1 < oud.size(); i += 2)
        if (oud[i] != boom || (oud[i + 1] != pad && oud[i + 1] != geweigerd + pad))
            nieuw << oud[i] << oud[i + 1];
    NsProgrammaSettings::OwnFolders.Answers = nieuw.join(grens);
}

// Where people put everything: what lies beside a file there did not come with it.
const QStringList& persoonlijkeMappen()
{
    static const QStringList mappen = [] {
        QStringList uit;
        for (const auto soort :
             {QStandardPaths::HomeLocation, QStandardPaths::DocumentsLocation, QStandardPaths::DownloadLocation,
              QStandardPaths::PicturesLocation, QStandardPaths::DesktopLocation})
            uit << canoniek(QStandardPaths::writableLocation(soort));
        return uit;
    }();
    return mappen;
}

bool ligtInEen(const QString& map, const QStringList& mappen)
{
    return std::any_of(mappen.begin(), mappen.end(), [&](const QString& buiten) {
        return !buiten.isEmpty() && (canoniek(buiten) == map || Bestandssysteem::ligtIn(map, buiten));
    });
}

// The folder of this file, with all that came along; empty when it is one where the user keeps everything.
QString eigenMapVan(const QString& bestand)
{
    const QString map = canoniek(NsBestand::mapUitPad(NsBestand::volledigPad(bestand)));
    const QStringList& persoonlijk = persoonlijkeMappen();
    return std::any_of(persoonlijk.begin(), persoonlijk.end(),
                       [&](const QString& eigen) { return ligtInEen(eigen, {map}); })
               ? QString()
               : map;
}

// The folders in which media of the tree were found, as the disk knows them.
QStringList mappenMetMateriaal(const ClsDatabase& boom, const QStringList& bekend)
{
    QHash<QString, QString> mappen; // of the folders as they are stored; empty once a file was found there
    QStringList uit;
    for (const ClsMateriaalRecord* item : boom.materiaallijst) {
        const QString opgeslagen = boom.materiaalteksten.leesTekst(item->pad), deel = NsBestand::mapUitPad(opgeslagen);
        auto map = mappen.find(deel);
        if (map == mappen.end()) {
            const QString pad = materiaalpad(deel + u'.');
            const QString echt = pad.startsWith(u'/') && Bestandssysteem::mapBestaat(pad) ? canoniek(pad) : QString();
            map = mappen.insert(deel, ligtInEen(echt, bekend) ? QString() : echt);
        }
        if (map->isEmpty() || !Bestandssysteem::bestaat(materiaalpad(opgeslagen)))
            continue;
        uit << *map;
        map->clear();
    }
    return uit;
}

// So few that the user can read their names: where there are many, the folders that hold them.
QStringList samengevat(QStringList mappen)
{
    constexpr int leesbaar = 8;
    const qsizetype ondiepst = persoonlijkeMappen().constFirst().count(u'/') + 1;
    mappen.removeDuplicates();
    for (qsizetype diepte = 20; mappen.size() > leesbaar && diepte >= ondiepst; --diepte) {
        for (QString& map : mappen)
            map = map.section(u'/', 0, diepte);
        mappen.removeDuplicates();
    }
    mappen.sort();
    return mappen;
}
} // namespace

QStringList EigenMappen::van(const ClsDatabase& boom)
{
    return beantwoord(boom.stamboompad, true) << eigenMapVan(boom.stamboompad);
}

bool EigenMappen::isGeweigerd(const ClsDatabase& boom, const QString& map)
{
    const QString pad = canoniek(map);
    return ligtInEen(pad, beantwoord(boom.stamboompad, false)) && !ligtInEen(pad, van(boom));
}

bool EigenMappen::kwamMee(const QString& map, const QString& bestand)
{
    return map.startsWith(u'/') && ligtInEen(canoniek(map), {eigenMapVan(bestand)});
}

void EigenMappen::kies(const QString& stamboompad, const QString& map)
{
    if (map.startsWith(u'/') && !kwamMee(map, stamboompad))
        onthoud(stamboompad, map, true);
}

void EigenMappen::vraagVreemde(const ClsDatabase& boom)
{
    const NsEigenschappen::Waarden& eigen = NsEigenschappen::waarden;
    const QStringList bekend = van(boom) + beantwoord(boom.stamboompad, false);
    QStringList vreemd;
    for (const QString& map : {eigen.Files, eigen.Kwistel[0], eigen.Kwistel[1], eigen.Kwistel[2], eigen.Kwistel[3]})
        if (Bestandssysteem::mapBestaat(map) && !ligtInEen(canoniek(map), bekend))
            vreemd << canoniek(map);
    vreemd << mappenMetMateriaal(boom, bekend + vreemd);
    vreemd.removeIf(Vreemdbestand::heeftVerborgenDeel); // keys and settings, and never pictures
    vreemd = samengevat(vreemd);
    if (vreemd.isEmpty())
        return;
    const bool mag =
        vraagJaNee(vertaald(u"Deze stamboom gebruikt foto's of andere bestanden uit mappen die niet bij de "
                            "stamboom liggen:"_s) +
                   u"\r\n\r\n"_s + vreemd.join(u"\r\n"_s) + u"\r\n\r\n"_s +
                   vertaald(u"Ja: ze gaan mee in veiligheidskopieën, rapporten en exports. Kies dit alleen als u deze "
                            "mappen zelf voor uw stamboom hebt gekozen."_s) +
                   u"\r\n\r\n"_s +
                   vertaald(u"Nee: u ziet ze alleen hier. U kunt een map later nog kiezen bij Stamboom - "
                            "Eigenschappen."_s) +
                   u"\r\n\r\n"_s + vertaald(u"Bestanden uit deze mappen laten meegaan?"_s));
    if (Database != &boom) // the program ended: nobody answered
        return;
    for (const QString& map : std::as_const(vreemd))
        onthoud(boom.stamboompad, map, mag);
}
