/*
 * Builds the list of events that a picture of a person can belong to, finds the event of a picture
 * in that list, and moves pictures whose event has gone. An event exists when the model has data
 * for it: a date, a place or a source for those of the person, a row in the table of relation
 * events for those of a partner. Repairing uses the same tests to choose a wider event, changes
 * the model and then, unless the tree is read-only, the stored link.
 */
#include "fotogebeurtenissen.h"
#include "database/clsDatabase.h"
#include "lists/materiaalbeheer.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include <QStringList>

using namespace Qt::StringLiterals;

namespace
{
using Model = ClsPersoonHoofdvenster;

// A date or a source alone is enough to make the registration an event of its own.
bool heeftGeboorteaangifte(const Model& m)
{
    return m.geboorte.aangiftedatum || m.geboorte.bronAangifte;
}
bool heeftDoop(const Model& m)
{
    return m.persoon.doopplaatsGet() || m.persoon.doopdatumGet() || m.geboorte.bronDoop;
}
bool heeftOverlijdensaangifte(const Model& m)
{
    return m.overlijden.aangiftedatum || m.overlijden.bronAangifte;
}
bool heeftLijkbezorging(const Model& m)
{
    return m.persoon.begrafenisplaatsGet() || m.persoon.begrafenisdatumGet() || m.overlijden.bronBegrafenis;
}
// The events that each form of relation has, in the order in which they are offered. The window has fields for all of
// them, whatever the form.
const struct Relatiegebeurtenis {
    // Must equal the `relatievorm` of the partner. A relation that becomes rvGeenRelatie thus
    // loses its fgKerkelijk event, as that form has only a row for fgRelatie.
    unsigned vorm;
    eFotogebeurtenis soort;
    const char16_t* naam;
    bool (ClsRelatieRecord::*aanwezig)() const = nullptr; // null: always
} relatiegebeurtenissen[] = {
    {rvHuwelijk, fgOndertrouw, u"Ondertrouw", &ClsRelatieRecord::heeftOndertrouw},
    {rvHuwelijk, fgRelatie, u"Huwelijk"},
    {rvHuwelijk, fgKerkelijk, u"Kerkelijk huwelijk", &ClsRelatieRecord::heeftKerkelijkHuwelijk},
    {rvHuwelijk, fgScheiding, u"Scheiding", &ClsRelatieRecord::heeftScheiding},
    {rvGeregistreerdPartnerschap, fgOndertrouw, u"Melding voorgenomen partnerschapsregistratie",
     &ClsRelatieRecord::heeftOndertrouw},
    {rvGeregistreerdPartnerschap, fgRelatie, u"Geregistreerd partnerschap"},
    {rvGeregistreerdPartnerschap, fgKerkelijk, u"Kerkelijk huwelijk", &ClsRelatieRecord::heeftKerkelijkHuwelijk},
    {rvGeregistreerdPartnerschap, fgScheiding, u"Beëindiging geregistreerd partnerschap",
     &ClsRelatieRecord::heeftScheiding},
    {rvSamenleven, fgOndertrouw, u"Ondertrouw", &ClsRelatieRecord::heeftOndertrouw},
    {rvSamenleven, fgKerkelijk, u"Contract", &ClsRelatieRecord::heeftKerkelijkHuwelijk},
    {rvSamenleven, fgRelatie, u"Samenleven"},
    {rvSamenleven, fgScheiding, u"Beëindiging samenleven", &ClsRelatieRecord::heeftScheiding},
    {rvOverig, fgOndertrouw, u"Ondertrouw", &ClsRelatieRecord::heeftOndertrouw},
    {rvOverig, fgRelatie, u"Relatie"},
    {rvOverig, fgKerkelijk, u"Kerkelijk huwelijk", &ClsRelatieRecord::heeftKerkelijkHuwelijk},
    {rvOverig, fgScheiding, u"Beëindiging relatie", &ClsRelatieRecord::heeftScheiding},
    {rvGeenRelatie, fgRelatie, u"Geen relatie"},
    {rvOnbekend, fgOndertrouw, u"Ondertrouw", &ClsRelatieRecord::heeftOndertrouw},
    {rvOnbekend, fgRelatie, u"Onbekende relatie"},
    {rvOnbekend, fgKerkelijk, u"Kerkelijk huwelijk", &ClsRelatieRecord::heeftKerkelijkHuwelijk},
    {rvOnbekend, fgScheiding, u"Beëindiging onbekende relatie", &ClsRelatieRecord::heeftScheiding},
};

// Both must hold: the row is for this form of relation, and the record has the data. A null
// `aanwezig` is tested first, since calling through it is undefined.
bool heeft(const ClsPersoonKoppeling& partner, const ClsRelatieRecord& relatie, const Relatiegebeurtenis& gebeurtenis)
{
    return gebeurtenis.vorm == partner.relatievorm && (!gebeurtenis.aanwezig || (relatie.*gebeurtenis.aanwezig)());
}

// The value is an index: 1 gives "Begrafenis", and 5 or higher the general word. The names are not
// translated yet; `voegToe` does that.
const char16_t* lijkbezorging(unsigned soort)
{
    constexpr const char16_t* namen[] = {u"Crematie", u"Begrafenis", u"Ter beschikking stelling aan wetenschap",
                                         u"Vermist", u"Onbekend"};
    return soort < std::size(namen) ? namen[soort] : u"Lijkbezorging";
}

// Empty parts go first, and `simplified` turns the line breaks of a note into single spaces, so
// that the description stays on one line.
QString feitomschrijving(const ClsFeitRecord& feit)
{
    QStringList delen = {vertaald(u"Feit") + u':', feit.soortTekst(), feit.periodeTekst(),
                         ClsVertaler::vertaal(feit.soort == fsOverig ? feit.notitieTekst() : feit.inhoudTekst())};
    delen.removeAll(QString());
    return delen.join(u' ').simplified();
}

// The relation is read without the privacy filter: an event that is only hidden still exists.
bool isRelatiegebeurtenisWeg(const Model& m, const ClsMateriaalHoofdvenster& item)
{
    // The item holds only the id of the relation; the partner row supplies the two persons needed
    // to read it. If no partner has that id, the answer is false and the item stays as it is.
    for (const ClsPersoonKoppeling& partner : m.partners) {
        if (partner.koppeling.relatieId != item.GebeurtenisId)
            continue;
        ClsRelatieRecord relatie;
        Database->leesRelatie(item.GebeurtenisId, partner.koppeling.id1, partner.koppeling.id2, relatie, false);
        return std::none_of(std::begin(relatiegebeurtenissen), std::end(relatiegebeurtenissen), [&](const auto& rij) {
            return rij.soort == item.MateriaalGebeurtenis && heeft(partner, relatie, rij);
        });
    }
    return false;
}

// Answers the kind that the item should have, which is its own kind when nothing has to change. A
// picture of a burial without place, date or source goes to fgOverlijden, or to fgPersoon when the
// person is not marked as deceased.
std::uint32_t geldigeSoort(const Model& m, const ClsMateriaalHoofdvenster& item)
{
    const auto overlijden = m.persoon.overledenGet() ? fgOverlijden : fgPersoon;
    switch (item.MateriaalGebeurtenis) {
    case fgGeboorteaangifte:
        return heeftGeboorteaangifte(m) ? fgGeboorteaangifte : fgGeboorte;
    case fgDoop:
        return heeftDoop(m) ? fgDoop : fgGeboorte;
    case fgOverlijden:
        return overlijden;
    case fgOverlijdensaangifte:
        return heeftOverlijdensaangifte(m) ? fgOverlijdensaangifte : overlijden;
    case fgLijkbezorging:
        return heeftLijkbezorging(m) ? fgLijkbezorging : overlijden;
    case fgOndertrouw:
    case fgKerkelijk:
    case fgScheiding:
        return isRelatiegebeurtenisWeg(m, item) ? std::uint32_t(fgRelatie) : item.MateriaalGebeurtenis;
    // Facts come here too and are not checked: `verwijderFeit` moves their pictures when it
    // removes the fact.
    default:
        return item.MateriaalGebeurtenis;
    }
}
} // namespace

std::vector<Fotogebeurtenis> fotoGebeurtenissen(const Model& m)
{
    std::vector<Fotogebeurtenis> lijst;
    // For events of the person only, as the id is his. Those of relations and facts are added
    // below with ids of their own.
    const auto voegToe = [&](bool aanwezig, const char16_t* naam, eFotogebeurtenis soort) {
        if (aanwezig)
            lijst.push_back({vertaald(naam), soort, m.persoonId});
    };
    const bool overleden = m.persoon.overledenGet();
    voegToe(true, u"Persoon", fgPersoon);
    voegToe(true, u"Geboorte", fgGeboorte);
    voegToe(heeftGeboorteaangifte(m), u"Geboorteaangifte", fgGeboorteaangifte);
    voegToe(heeftDoop(m), u"Doop", fgDoop);
    voegToe(overleden, u"Overlijden", fgOverlijden);
    voegToe(overleden && heeftOverlijdensaangifte(m), u"Overlijdensaangifte", fgOverlijdensaangifte);
    voegToe(overleden && heeftLijkbezorging(m), lijkbezorging(m.persoon.begrafenistypeGet()), fgLijkbezorging);
    // `partners` and `relaties` run parallel: position i in both is the same relation. A partner
    // gives as many entries as there are matching rows, such as "Huwelijk met" and "Scheiding
    // van", each followed by the name.
    for (int i = 0; i < m.partners.aantal(); ++i)
        for (const Relatiegebeurtenis& rij : relatiegebeurtenissen)
            if (heeft(m.partners[i], m.relaties[std::size_t(i)].record, rij))
                lijst.push_back({vertaald(rij.naam) + u' ' + vertaald(rij.soort == fgScheiding ? u"van" : u"met") +
                                     u' ' + Database->naamVanPersoon(m.partners[i].persoon),
                                 rij.soort, m.partners[i].koppeling.relatieId});
    for (const ClsFeitRecord& feit : m.feiten)
        lijst.push_back({feitomschrijving(feit), fgFeit, feit.id});
    return lijst;
}

int zoekFotoGebeurtenis(const std::vector<Fotogebeurtenis>& gebeurtenissen, const ClsMateriaalHoofdvenster& item)
{
    // Kind and id must both match, since a relation and a fact can have the same number. Counting
    // down lets `i` end at -1 when nothing matches, also for an empty list.
    int i = int(gebeurtenissen.size()) - 1;
    while (i >= 0 && (gebeurtenissen[std::size_t(i)].soort != item.MateriaalGebeurtenis ||
                      gebeurtenissen[std::size_t(i)].id != item.GebeurtenisId))
        --i;
    return i;
}

void herstelFotoGebeurtenissen(Model& m)
{
    for (ClsMateriaalHoofdvenster& item : m.materiaal) {
        const std::uint32_t soort = geldigeSoort(m, item);
        if (soort == item.MateriaalGebeurtenis)
            continue;
        item.MateriaalGebeurtenis = soort;
        // An event of a relation falls back to the relation itself, whose id the item already has.
        // The other fallbacks are events of the person and need his id.
        if (soort != fgRelatie)
            item.GebeurtenisId = m.persoonId;
        // In read-only mode just the model is corrected, so the picture is shown at a valid event
        // while the stored link stays.
        if (!alleenLezenModus)
            Materiaalbeheer::zetGebeurtenis(*Database, m.persoonId, item.id, soort, item.GebeurtenisId);
    }
}
