/*
 * Builds the paths that belong to a tree, which are its work folder, the lock file in there and
 * its record files, and tells from them whether the tree is open and whether its files are
 * present. The work folder follows from the tree's path alone, so another session arrives at the
 * same folder and can test the lock file. The refusal to overwrite an open tree rests on that
 * test. The list of files to pack has a fixed order, with the .ini file in front.
 */
#include "nsDeelbestanden.h"
#include "platform/bestandssysteem.h"
#include "platform/nsTekst.h"
#include "services/clsVertaler.h"
#include "services/eigenmap.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"

namespace
{
// The order in a tree file: by file name ending, except that the links of the groups stand before the groups.
constexpr eKwistelbestand pakvolgorde[] = {kbAantekening,
                                           kbAchternaam,
                                           kbAantekeningNodes,
                                           kbBeroep,
                                           kbBron,
                                           kbCode,
                                           kbConditie,
                                           kbConditieIndex,
                                           kbCategorie,
                                           kbFunctie,
                                           kbGroepKoppelingen,
                                           kbGroep,
                                           kbGroepIndex,
                                           kbGroepTekst,
                                           kbHeerlijkheid,
                                           kbKoppelingenIndex,
                                           kbLand,
                                           kbMateriaal,
                                           kbMateriaalKoppelingen,
                                           kbMyHeritageMatch,
                                           kbMyHeritageMatchIndex,
                                           kbVermeld,
                                           kbMyHeritageMatchUrlPrefix,
                                           kbMyHeritageValueAdd,
                                           kbMyHeritageValueAddIndex,
                                           kbNotitie,
                                           kbOpleiding,
                                           kbMateriaalTekst,
                                           kbOnderscheiding,
                                           kbOorzaakOverlijden,
                                           kbPredikaat,
                                           kbPlaats,
                                           kbRedenScheiding,
                                           kbReligie,
                                           kbFeit,
                                           kbFeitKoppelingen,
                                           kbRelatie,
                                           kbOverlijden,
                                           kbPersoon,
                                           kbGeboorte,
                                           kbStraat,
                                           kbTitel,
                                           kbUitzoeken,
                                           kbVoornaam,
                                           kbTussenvoegsel,
                                           kbRelatieIndex,
                                           kbOverlijdenIndex,
                                           kbGeboorteIndex};
// Compares the counts: a new kind in bestandsoorten needs its place in this order too, or the
// build stops here.
static_assert(std::size(pakvolgorde) == bestandsoorten.size());
} // namespace

QString NsBestand::werkmapVanStamboom(const QString& stamboompad)
{
    // An empty folder part counts as the root folder below.
    const QString map = mapUitPad(stamboompad);
    // Trimmed, because the folder of a tree whose name ends in a blank has always lost it.
    return NsTekst::trim((map.isEmpty() ? QStringLiteral("/") : map) + QStringLiteral("_0xB7C3E350_") +
                         zonderExtensie(bestandsnaamUitPad(stamboompad)));
}

QString NsBestand::slotbestandVanWerkmap(const QString& werkmap)
{
    return metScheider(werkmap) + Eigenmap::merk;
}

bool NsBestand::mapBestaat(const QString& pad)
{
    return Bestandssysteem::mapBestaat(pad);
}

bool NsBestand::stamboomInGebruik(const QString& stamboompad)
{
    // Resolved first, because a link to a tree would otherwise lead to another work folder than
    // the tree itself does.
    const QString werkmap = werkmapVanStamboom(Bestandssysteem::canoniek(stamboompad)); // as ClsDatabase does
    // The folder alone proves nothing: one that was left behind, with nobody holding its lock
    // file, does not count as open.
    return mapBestaat(werkmap) && bestandInGebruik(slotbestandVanWerkmap(werkmap));
}

bool NsBestand::stamboomInAndereSessieGeopend(const QString& eigenStamboompad, const QString& stamboompad)
{
    // The tree of this session is in use as well, so it is taken out by comparing the files
    // themselves, not the two texts.
    return stamboomInGebruik(stamboompad) && !Bestandssysteem::zelfdeBestand(eigenStamboompad, stamboompad);
}

QString NsBestand::bezwaarOpenStamboom(const QString& pad)
{
    // Looks at the extension behind a link, and .KWSB counts like .kwsb. For another extension
    // there is no objection, and no lock file is tested.
    const bool isStamboom =
        extensieUitPad(Bestandssysteem::canoniek(pad)).compare(QStringLiteral(".kwsb"), Qt::CaseInsensitive) == 0;
    return !isStamboom || !stamboomInGebruik(pad)
               ? QString()
               : pad + ClsVertaler::vertaal(QStringLiteral(" is momenteel geopend en kan niet overschreven worden."));
}

bool NsBestand::weigerOpenStamboom(const QString& pad)
{
    // An empty text means no objection. When the answer is true the user has been told why
    // already, and the caller must not write.
    const QString bezwaar = bezwaarOpenStamboom(pad);
    if (!bezwaar.isEmpty())
        toonFout(bezwaar);
    return !bezwaar.isEmpty();
}

QString NsBestand::deelbestand(const QString& basispad, eKwistelbestand soort)
{
    // The base path is folder and name together, without an ending; the suffix of the kind and
    // .kwr come straight behind it.
    return basispad + QStringView(bestandsoort(soort).achtervoegsel).toString() + QStringLiteral(".kwr");
}

std::vector<KwistelbestandInformatie>
NsBestand::geefDeelbestanden(const QString& map, const QString& naam,
                             const std::function<std::uint32_t(eKwistelbestand)>& grootteVan)
{
    const QString basis = metScheider(map) + naam;
    const QString ini = basis + QStringLiteral(".ini");
    // The size of the .ini file comes from disk, those of the record files from the caller's
    // function, which is asked once for each kind in packing order. With 48 kinds that gives 49
    // entries. An empty grootteVan raises at the first call.
    std::vector<KwistelbestandInformatie> uit = {{ini, std::uint32_t(bestandsgrootte(ini))}};
    for (const eKwistelbestand soort : pakvolgorde)
        uit.push_back({deelbestand(basis, soort), grootteVan(soort)});
    return uit;
}

bool NsBestand::alleDeelbestandenAanwezig(const QString& map, const QString& naam)
{
    const QString basis = metScheider(map) + naam;
    // Tests presence, not length or content, and stops at the first file that is missing. The
    // paths are made as in geefDeelbestanden, so both speak of the same files.
    return Bestandssysteem::bestaat(basis + QStringLiteral(".ini")) &&
           std::all_of(std::begin(pakvolgorde), std::end(pakvolgorde),
                       [&](eKwistelbestand soort) { return Bestandssysteem::bestaat(deelbestand(basis, soort)); });
}
