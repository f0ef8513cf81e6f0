#include "database/recordbestanden.h"
#include "database/schadeonderzoek.h"
#include "services/logboek.h"
#include <cstring>

// A change of the tree takes several writes. When a session ended between two of them, what is left is taken out here:
// entries without their record, links without their other half, and whatever belongs to a person who was being deleted.
// The highest person id is given out again, so that these would otherwise come back with a stranger.

namespace
{
template <class Index, class Houd> int zeef(Index& index, Houd&& houd)
{
    const ClsIndexbestand::Bundel samen(index);
    int weg = 0;
    for (std::uint32_t i = index.aantal(); i-- > 0;)
        if (!houd(std::as_const(index)[i]))
            weg += index.verwijderRecordUitIndexbestand(static_cast<std::int32_t>(i), true);
    return weg;
}

// The live record that an entry names.
template <class T> std::optional<T> recordVan(ClsBestandMetDatarecords<T>& bestand, std::uint32_t nummer)
{
    T record;
    return bestand.leesRecordUitDataBestand(record, nummer) == lrLevend ? std::optional(record) : std::nullopt;
}

template <class T> int verwijderLegeRecords(ClsBestandMetDatarecords<T>& bestand)
{
    static constexpr char nullen[sizeof(T)] = {};
    int weg = 0;
    for (std::uint32_t nummer = 0, aantal = bestand.aantalLeesbaar(); nummer < aantal; ++nummer)
        if (const std::optional<T> record = recordVan(bestand, nummer);
            record && std::memcmp(static_cast<const void*>(&*record), nullen, sizeof nullen) == 0)
            weg += bestand.verwijderRecordUitDatabestand(nummer, false); // nobody sees a difference
    return weg;
}
} // namespace

void ClsDatabase::ruimHalveWijzigingenOp()
{
    const auto persoon = [&](std::uint32_t id) { return personenlijst.zoek(id) != nullptr; };
    const auto groep = [&](std::uint32_t id) { return groepIndex.zoekPositie({id, 0}) >= 0; };
    const auto item = [&](std::int32_t soort, std::uint32_t id) {
        return soort == itemFeit        ? feitenlijst.bevat(id)
               : soort == itemMateriaal ? materiaallijst.bevat(id)
               : soort == itemGroep     ? groep(id)
               : soort == itemPersoon   ? persoon(id)
                                        : true; // of another program: not ours to judge
    };
    const auto partner = [&](std::uint32_t id) { return id == 0 || persoon(id); }; // one may never have been known
    const auto heel = [&](const auto& bestand) {
        return [&](const auto& join) {
            return item(join.soort1, join.id1) && item(join.soort2, join.id2) && bestand.bevatOmgekeerde(join);
        };
    };

    int weg = zeef(geboorteIndex, [&](const ClsGeboorteIndexRecord& ingang) {
        const auto record = recordVan(geboorten, ingang.recordnummer);
        return record && record->persoonId == ingang.persoonId && persoon(ingang.persoonId);
    });
    weg += zeef(overlijdenIndex, [&](const ClsOverlijdenIndexRecord& ingang) {
        const auto record = recordVan(overlijdens, ingang.recordnummer);
        return record && record->persoonId == ingang.persoonId && persoon(ingang.persoonId);
    });
    weg += zeef(relatieIndex, [&](const ClsRelatieIndexRecord& ingang) {
        const auto record = recordVan(relaties, ingang.recordnummer);
        return record && record->relatieId == ingang.relatieId && partner(record->persoon1) &&
               partner(record->persoon2);
    });
    weg += zeef(koppelingen, [&](const ClsKoppelingRecord& koppeling) {
        ClsKoppelingRecord omgekeerd = koppeling;
        draaiKoppelingOm(omgekeerd);
        return persoon(koppeling.id1) && persoon(koppeling.id2) &&
               koppelingen.bepaalPositieInIndexbestand(omgekeerd, vergelijkKoppelingrecords) >= 0;
    });
    weg += zeef(groepIndex, [&](const ClsGroepIndexRecord& ingang) {
        const auto record = recordVan(groepen, ingang.recordnummer);
        return record && record->id == ingang.groepId;
    });
    weg += zeef(conditieIndex, [&](const ClsConditieIndexRecord& ingang) {
        const auto record = recordVan(condities, ingang.recordnummer);
        return record && record->groepId == ingang.groepId && groep(ingang.groepId) &&
               (record->soort != csPersoon || persoon(record->persoonId));
    });
    weg += zeef(feitkoppelingen, heel(feitkoppelingen));
    weg += zeef(materiaalkoppelingen, heel(materiaalkoppelingen));
    weg += zeef(groepkoppelingen, heel(groepkoppelingen));
    weg += zeef(matchIndex, [&](const ClsMyHeritageMatchIndexRecord& ingang) {
        const auto record = recordVan(matches, ingang.recordnummer);
        return record && record->persoonId == ingang.persoonId && persoon(ingang.persoonId);
    });
    weg += zeef(valueAddIndex, [&](const ClsMyHeritageValueAddIndexRecord& ingang) {
        const auto record = recordVan(valueAdds, ingang.recordnummer);
        return record && record->persoonId == ingang.persoonId && persoon(ingang.persoonId);
    });
    if (weg)
        Logboek::schrijfLogregel(
            QStringLiteral("De vorige sessie is onderbroken; onvoltooide wijzigingen verwijderd: %1").arg(weg));
}

// A power cut can leave the room of a record without its contents, and earlier versions saved that with the tree.
void Schadeonderzoek::ruimLegeRecordsOp()
{
    const int weg = std::apply([&](auto&... bestand) { return (verwijderLegeRecords(bestand) + ...); },
                               std::tie(boom.personen, boom.geboorten, boom.overlijdens, boom.relaties, boom.feiten,
                                        boom.materiaal, boom.groepen, boom.condities, boom.matches, boom.valueAdds));
    if (weg)
        Logboek::schrijfLogregel(QStringLiteral("Lege records verwijderd: %1").arg(weg));
}
