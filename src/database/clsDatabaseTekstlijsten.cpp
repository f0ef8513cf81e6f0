#include "database/recordbestanden.h"
#include "platform/diagnose.h"

using namespace Qt::StringLiterals;

// ---- which texts of a list are in use

namespace
{
// Puts the given fields or getters of records into the set.
class Verzamelaar
{
public:
    Verzamelaar(ClsDatabase& boom, std::set<std::uint32_t>& ids) : boom(boom), ids(ids) {}

    template <class... Velden> void personen(Velden... velden)
    {
        for (const ClsPersoon* persoon : boom.personenlijst.allePersonen())
            (ids.insert(std::invoke(velden, *persoon)), ...);
    }
    template <class... Velden> void feiten(int soort, Velden... velden) // -1: of every kind
    {
        for (const ClsFeitRecord* feit : boom.feitenlijst)
            if (soort == -1 || feit->soort == soort)
                (ids.insert(std::invoke(velden, *feit)), ...);
    }
    template <class T, class... Velden> void records(ClsBestandMetDatarecords<T>& bestand, Velden... velden)
    {
        T record;
        for (std::uint32_t nummer = 0, aantal = bestand.aantalRecords(); nummer < aantal; ++nummer)
            if (bestand.leesRecordUitDataBestand(record, nummer) == 1)
                (ids.insert(std::invoke(velden, record)), ...);
    }
    void materiaal()
    {
        for (const ClsMateriaalRecord* item : boom.materiaallijst)
            ids.insert({item->pad, item->omschrijving});
        for (std::uint32_t i = 0, aantal = boom.materiaalkoppelingen.aantal(); i < aantal; ++i)
            ids.insert(boom.materiaalkoppelingen[i].omschrijving);
    }

private:
    ClsDatabase& boom;
    std::set<std::uint32_t>& ids;
};
} // namespace

// Maintenance deletes every text that is not in the set.
const std::set<std::uint32_t>& ClsDatabase::verzamelGebruikteTekstIds(int soort)
{
    using Persoon = ClsPersoonRecord;
    using Geboorte = ClsGeboorteRecord;
    using Overlijden = ClsOverlijdenRecord;
    using Relatie = ClsRelatieRecord;
    using Feit = ClsFeitRecord;
    gebruikteTekstIds.clear();
    Verzamelaar uit(*this, gebruikteTekstIds);
    switch (soort) {
    case kbAantekening:
        aantekeningNodes.tekstSet(gebruikteTekstIds);
        break;
    case kbAchternaam:
        uit.personen(&Persoon::achternaamGet);
        break;
    case kbBeroep:
        uit.feiten(fsBeroep, &Feit::beroep);
        break;
    case kbBron:
        uit.records(geboorten, &Geboorte::bronAangifte, &Geboorte::bronGeboorte, &Geboorte::bronDoop);
        uit.records(relaties, &Relatie::ondertrouwBron, &Relatie::burgerlijkBron, &Relatie::kerkelijkBron,
                    &Relatie::scheidingBron);
        uit.records(overlijdens, &Overlijden::bronOverlijden, &Overlijden::bronBegrafenis, &Overlijden::bronAangifte);
        uit.feiten(-1, &Feit::bron);
        break;
    case kbCategorie:
        uit.feiten(fsOverig, &Feit::waarde);
        break;
    case kbCode:
        uit.personen(&Persoon::geefCodeId);
        break;
    case kbFunctie:
        uit.feiten(fsFunctie, &Feit::waarde);
        break;
    case kbGroep: // the list of their names carries the number of the groups themselves
    case kbGroepTekst:
        uit.records(groepen, &ClsGroepRecord::naam);
        break;
    case kbHeerlijkheid:
        uit.feiten(fsHeerlijkheid, &Feit::waarde);
        break;
    case kbLand:
        uit.feiten(fsAdres, &Feit::land);
        break;
    case kbMyHeritageMatchUrlPrefix:
        uit.records(matches, &ClsMyHeritageMatchRecord::urlPrefixId);
        break;
    case kbNotitie:
        uit.personen(&Persoon::geefNotitieId1, &Persoon::geefNotitieId2, &Persoon::geefNotitieId3,
                     &Persoon::geefNotitieId4);
        uit.records(relaties, &Relatie::notitie);
        uit.feiten(-1, &Feit::notitie);
        break;
    case kbOnderscheiding:
        uit.feiten(fsOnderscheiding, &Feit::waarde);
        break;
    case kbOpleiding:
        uit.feiten(fsOpleiding, &Feit::waarde);
        break;
    case kbMateriaalTekst:
        uit.materiaal();
        break;
    case kbOorzaakOverlijden:
        uit.records(overlijdens, &Overlijden::oorzaak);
        break;
    case kbPlaats:
        uit.personen(&Persoon::geboorteplaatsGet, &Persoon::doopplaatsGet, &Persoon::overlijdensplaatsGet,
                     &Persoon::begrafenisplaatsGet);
        uit.records(relaties, &Relatie::ondertrouwPlaats, &Relatie::burgerlijkPlaats, &Relatie::kerkelijkPlaats,
                    &Relatie::scheidingPlaats);
        uit.feiten(fsAdres, &Feit::plaats);
        break;
    case kbPredikaat:
        uit.feiten(fsPredikaat, &Feit::waarde);
        break;
    case kbRedenScheiding:
        uit.records(relaties, &Relatie::scheidingReden);
        break;
    case kbReligie:
        uit.feiten(fsReligie, &Feit::religie);
        break;
    case kbStraat:
        uit.feiten(fsAdres, &Feit::waarde);
        break;
    case kbTitel:
        uit.feiten(fsTitel, &Feit::waarde);
        break;
    case kbUitzoeken:
        uit.personen(&Persoon::geefUitzoekenId1, &Persoon::geefUitzoekenId2, &Persoon::geefUitzoekenId3);
        break;
    case kbVermeld:
        uit.feiten(fsVermelding, &Feit::waarde);
        break;
    case kbVoornaam:
        uit.personen(&Persoon::voornaamGet, &Persoon::roepnaamGet);
        break;
    case kbTussenvoegsel:
        uit.personen(&Persoon::geefTussenvoegselId);
        break;
    }
    return gebruikteTekstIds;
}

// ---- switches

// The lists whose texts the windows complete while the user types. Notes and the names of groups are not among them.
void ClsDatabase::zetAutoAanvullen(bool aan)
{
    for (ClsTekstlijst* lijst : {&codes,
                                 &achternamen,
                                 &voornamen,
                                 &tussenvoegsels,
                                 &straten,
                                 &plaatsen,
                                 &landen,
                                 &beroepen,
                                 &religies,
                                 &bronnen,
                                 &redenenScheiding,
                                 &oorzakenOverlijden,
                                 &materiaalteksten,
                                 &uitzoekteksten,
                                 &functies,
                                 &heerlijkheden,
                                 &onderscheidingen,
                                 &opleidingen,
                                 &predikaten,
                                 &titels,
                                 &vermeldingen})
        lijst->zetAutoAanvullen(aan);
}

// ---- for the developers

void ClsDatabase::dumpAantallen() const
{
    Diagnose::regel(u"> Aantallen"_s);
    const std::pair<QString, std::uint32_t> aantallen[] = {
        {u"Personen"_s, static_cast<std::uint32_t>(personenlijst.aantalPersonen())},
        {u"Persoonkoppelingen"_s, koppelingen.aantal()},
        {u"Feiten"_s, feiten.aantalRecords()},
        {u"Feitkoppelingen"_s, feitkoppelingen.aantal()},
        {u"Groepen"_s, groepen.aantalRecords()},
        {u"Groepkoppelingen"_s, groepkoppelingen.aantal()},
        {u"Materiaal"_s, materiaal.aantalRecords()},
        {u"Materiaalkoppelingen"_s, materiaalkoppelingen.aantal()}};
    for (const auto& [wat, aantal] : aantallen)
        Diagnose::regel(wat + u": "_s + QString::number(aantal));
    Diagnose::regel(u"< Aantallen"_s);
}

void ClsDatabase::dumpKoppelingBestand() const
{
    Diagnose::regel(u"> KoppelingBestand"_s);
    for (std::uint32_t i = 0, aantal = koppelingen.aantal(); i < aantal; ++i) {
        const ClsKoppelingRecord& link = koppelingen[i];
        QString regel = QString::number(i);
        for (const std::uint32_t waarde : {link.id1, link.id2, link.relatieId, std::uint32_t(link.typeGet()),
                                           link.betrouwbaarheid, std::uint32_t(link.subsoort), link.volgorde})
            regel += u' ' + QString::number(std::int32_t(waarde));
        Diagnose::regel(regel);
    }
    Diagnose::regel(u"< KoppelingBestand"_s);
}
