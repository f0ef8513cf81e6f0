#include "database/personenVerwijderen.h"
#include "database/boomvensters.h"
#include "database/bulkwijziging.h"
#include "database/recordbestanden.h"
#include "database/stappen.h"
#include "platform/metreden.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/voortgang.h"
#include <QScopeGuard>
#include <algorithm>

using namespace Qt::StringLiterals;

namespace
{
// For fewer persons than this it is quicker to keep lists and groups up to date than to put them in order afterwards.
constexpr std::size_t veelPersonen = 20;

// The ids of deleted persons are given out again, so no link may still point at one.
template <class T> void verwijderHalveKoppelingen(const ClsDatabase& stamboom, ClsBestandMetJoinrecords<T>& bestand)
{
    for (const T& koppeling : bestand.leesAlle())
        if (koppeling.soort2 == itemPersoon && !stamboom.personenlijst.bevat(koppeling.id2))
            bestand.verwijderJoinrecord(koppeling, true);
}

bool verwijderEenVoorEen(ClsDatabase& stamboom, const std::vector<std::uint32_t>& personen)
{
    const Voortgangstaak voortgang(u"Personen verwijderen"_s, int(personen.size()));
    const Groepsrust rust;
    std::optional<Bulkwijziging> bulk;
    if (personen.size() >= veelPersonen)
        bulk.emplace(stamboom);
    for (const std::uint32_t id : personen) {
        if (!stamboom.verwijderPersoon(stamboom.personenlijst.geefKopie(id)))
            return false;
        voortgang.stap();
    }
    return true;
}
} // namespace

bool verwijderPersonenUit(ClsDatabase& stamboom, const std::vector<std::uint32_t>& personen)
{
    // A Bundel would hold the files' mutexes while the progress window lets other work run.
    std::vector<ClsIndexbestand*> indexen;
    for (const auto& [soort, bestand] : stamboom.bestanden)
        if (auto* index = dynamic_cast<ClsIndexbestand*>(bestand)) {
            index->zetModus(ClsBestandbasis::inGeheugen);
            indexen.push_back(index);
        }
    bool gelukt = false;
    Stappen stappen;
    {
        const auto schrijf = qScopeGuard([&] {
            for (ClsIndexbestand* index : indexen)
                index->zetModus(stamboom.modus);
        });
        stappen.doe([&] { gelukt = verwijderEenVoorEen(stamboom, personen); });
        verwijderHalveKoppelingen(stamboom, stamboom.feitkoppelingen);
        verwijderHalveKoppelingen(stamboom, stamboom.materiaalkoppelingen);
        verwijderHalveKoppelingen(stamboom, stamboom.groepkoppelingen);
    }
    vernieuwGroepsvenster();
    const auto mislukt = std::find_if_not(indexen.begin(), indexen.end(), std::mem_fn(&ClsIndexbestand::isBewaard));
    if (mislukt != indexen.end())
        toonFout(metReden(vertaald(u"Kwistel kan record niet schrijven"), (*mislukt)->schrijffout()));
    stappen.rondAf();
    return gelukt;
}
