#pragma once
#include "database/recordbestanden.h"

// What stands in a record's index follows from the record and its number, so that an index that was lost can be made
// again. The links between persons, facts, media and groups exist only in their own files.

inline ClsGeboorteIndexRecord ingangVan(const ClsGeboorteRecord& record, std::uint32_t nummer)
{
    return {record.persoonId, nummer};
}
inline ClsOverlijdenIndexRecord ingangVan(const ClsOverlijdenRecord& record, std::uint32_t nummer)
{
    return {record.persoonId, nummer};
}
inline ClsRelatieIndexRecord ingangVan(const ClsRelatieRecord& record, std::uint32_t nummer)
{
    ClsRelatieIndexRecord ingang(record.relatieId);
    ingang.persoon1 = record.persoon1;
    ingang.persoon2 = record.persoon2;
    ingang.recordnummer = nummer;
    return ingang;
}
inline ClsGroepIndexRecord ingangVan(const ClsGroepRecord& record, std::uint32_t nummer)
{
    return {record.id, nummer};
}
inline ClsConditieIndexRecord ingangVan(const ClsConditie& record, std::uint32_t nummer)
{
    return {record.groepId, nummer};
}
inline ClsMyHeritageMatchIndexRecord ingangVan(const ClsMyHeritageMatchRecord& record, std::uint32_t nummer)
{
    return {record.persoonId, record.dienst, nummer};
}
inline ClsMyHeritageValueAddIndexRecord ingangVan(const ClsMyHeritageValueAddRecord& record, std::uint32_t nummer)
{
    return {record.persoonId, record.dienst, record.matchType, nummer};
}

// Calls `werk` with each data file that has such an index, and the index.
template <class Werk> void voorElkeIndex(const ClsDatabase& boom, Werk&& werk)
{
    werk(boom.geboorten, boom.geboorteIndex);
    werk(boom.overlijdens, boom.overlijdenIndex);
    werk(boom.relaties, boom.relatieIndex);
    werk(boom.groepen, boom.groepIndex);
    werk(boom.condities, boom.conditieIndex);
    werk(boom.matches, boom.matchIndex);
    werk(boom.valueAdds, boom.valueAddIndex);
}

// The entries of the live records that `ingangen` doesn't name. One whose key it does know is what a deletion left
// behind, and so is one without its person: they get none.
template <class T, class Ingang>
std::vector<Ingang> ontbrekendeIngangen(const ClsDatabase& boom, ClsBestandMetDatarecords<T>& bestand,
                                        const std::vector<Ingang>& ingangen)
{
    const auto sleutel = [](Ingang ingang) {
        ingang.recordnummer = 0;
        return QByteArray(reinterpret_cast<const char*>(&ingang), sizeof ingang);
    };
    std::set<std::uint32_t> genoemd;
    std::set<QByteArray> bekend;
    for (const Ingang& ingang : ingangen) {
        genoemd.insert(ingang.recordnummer);
        bekend.insert(sleutel(ingang));
    }
    std::vector<Ingang> uit;
    for (std::uint32_t nummer = bestand.aantalLeesbaar(); nummer-- > 0;) { // of two with one key the later is found
        T record;
        if (genoemd.contains(nummer) || bestand.leesRecordUitDataBestand(record, nummer) != lrLevend)
            continue;
        if constexpr (requires { record.persoonId; } && !std::is_same_v<T, ClsConditie>)
            if (!boom.personenlijst.bevat(record.persoonId))
                continue;
        if (const Ingang ingang = ingangVan(record, nummer); !bekend.contains(sleutel(ingang)))
            uit.push_back(ingang);
    }
    return uit;
}
