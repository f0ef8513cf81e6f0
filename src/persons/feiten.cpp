/*
 * Adds a fact to a person and the chosen relatives, removes one after handing its pictures to that
 * person, and turns facts into grid cells or an address line. Adding first gathers the ids of the
 * relatives from the model of the main window, then stores the fact for the person and, once that
 * has worked, for the relatives.
 */
#include "persons/feiten.h"
#include "database/onlineWachtrij.h"
#include "database/recordbestanden.h"
#include "database/records/itemsoorten.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "persons/fotogebeurtenissen.h"
#include "platform/metreden.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"

using namespace Qt::StringLiterals;

namespace
{
// Somebody who is related in two ways stands in it once.
std::set<std::uint32_t> gekozenFamilie(const ClsPersoonHoofdvenster& persoon, const ClsFeitInvoer& invoer)
{
    std::set<std::uint32_t> familie;
    for (const auto& [gekozen, lijst] :
         {std::pair{invoer.ouders, &persoon.ouders}, std::pair{invoer.broersEnZusters, &persoon.gezin},
          std::pair{invoer.kinderen, &persoon.kinderen}})
        if (gekozen)
            for (const ClsPersoonKoppeling& verwant : *lijst)
                familie.insert(verwant.persoon.idGet());
    if (invoer.partner)
        familie.insert(persoon.huidigePartner().persoon.idGet());
    // The person must not stay in the set: the caller stores his fact separately, and he would get
    // it twice.
    familie.erase(0);
    familie.erase(persoon.persoonId);
    return familie;
}

// Record text must be escaped before it comes here, or the tags added here would be escaped with
// it. "\r\n" is reduced first, so that it gives one <br>.
QString alsCel(QString html)
{
    return u"<FONT>"_s + html.replace(u"\r\n"_s, u"\n"_s).replace(u'\n', u"<br>"_s) + u"</FONT>"_s;
}
} // namespace

std::uint32_t voegFeitToeMetFamilie(ClsDatabase& stamboom, const ClsPersoonHoofdvenster& persoon,
                                    const ClsFeitInvoer& invoer)
{
    const std::uint32_t persoonId = persoon.persoonId;
    const std::set<std::uint32_t> familie = gekozenFamilie(persoon, invoer);
    ClsFeitRecord feit = invoer.feit;
    const std::uint32_t id = stamboom.voegFeitToe(persoonId, itemPersoon, feit, true);
    // After a 0 for the person no relative is tried. A failure at a relative stops the loop, but
    // the person keeps his fact and its id is still the answer.
    if (id)
        for (const std::uint32_t verwant : familie)
            if (!stamboom.voegFeitToe(verwant, itemPersoon, feit, true))
                break;
    return id;
}

void verwijderFeit(ClsDatabase& stamboom, std::uint32_t persoonId, const ClsFeitRecord& feit)
{
    // The id of the fact is given out again: pictures that kept it would turn up with the next new fact.
    std::vector<ClsMateriaalJoinRecord> media;
    stamboom.materiaalkoppelingen.leesKoppelingen(persoonId, itemPersoon, media);
    for (ClsMateriaalJoinRecord& koppeling : media) {
        if (koppeling.MateriaalGebeurtenis != fgFeit || koppeling.GebeurtenisId != feit.id)
            continue;
        koppeling.MateriaalGebeurtenis = fgPersoon;
        koppeling.GebeurtenisId = persoonId;
        // The throw comes before the fact is unlinked, so a picture that cannot be moved leaves
        // the fact in place.
        if (!stamboom.materiaalkoppelingen.wijzigJoinrecord(koppeling) || !stamboom.materiaalkoppelingen.isBewaard())
            throw Exception(
                metReden(u"Kwistel kan record niet schrijven"_s, stamboom.materiaalkoppelingen.schrijffout()));
    }
    stamboom.ontkoppelFeit(persoonId, itemPersoon, feit.id);
    if (feit.isAdresBeroepReligieHeerlijkheidOfOpleiding())
        stamboom.voegOnlineVerzoekToeMetFamilie(persoonId, orGewijzigd);
}

QString feitcel(const std::vector<ClsFeitRecord>& feiten, int kolom, int rij)
{
    static constexpr QStringView koppen[] = {u"Feit", u"Periode", u"Bron", u"Inhoud", u"Notitie"};
    // Row n + 1 holds fact n, so `rij` may equal the size: with 3 facts the rows 0 to 3 exist.
    if (kolom < 0 || kolom >= aantalFeitkolommen || rij < 0 || rij > std::ssize(feiten))
        return {};
    if (rij == 0)
        return alsCel(ClsVertaler::vertaal(koppen[kolom].toString()));
    const ClsFeitRecord& feit = feiten[std::size_t(rij - 1)];
    const ClsFeitRecord* vorige = rij > 1 ? &feit - 1 : nullptr;
    const bool eigen = feit.soort == fsOverig;
    switch (kolom) {
    case fkSoort:
        // A run of one kind names it once. For fsOverig `waarde` must match too: with the values
        // 5, 5 and 8 the first and third row show a name.
        if (vorige && vorige->soort == feit.soort && (!eigen || vorige->waarde == feit.waarde))
            return {};
        return alsCel(u"<b>"_s + feit.soortTekst().toHtmlEscaped() + u"</b>"_s);
    case fkPeriode:
        return feit.periodeTekst().toHtmlEscaped();
    case fkBron:
        return alsCel(feit.bronTekst().toHtmlEscaped());
    case fkInhoud:
        return alsCel((eigen ? feit.notitieTekst() : feit.inhoudTekst()).toHtmlEscaped());
    default:
        return eigen ? QString() : alsCel(feit.notitieTekst().toHtmlEscaped());
    }
}

QString adresVoorKaart(const ClsDatabase& stamboom, const ClsFeitRecord& feit)
{
    if (feit.soort != fsAdres) // its `waarde` is no street
        return {};
    QStringList delen = {stamboom.straten.leesTekst(feit.waarde), feit.postcodeGet(),
                         stamboom.plaatsen.leesTekst(feit.plaats), stamboom.landen.leesTekst(feit.land)};
    // Without a postcode this gives "Dorpsstraat 1,Ede,Nederland", with no double comma.
    delen.removeAll(QString());
    return delen.join(u',');
}
