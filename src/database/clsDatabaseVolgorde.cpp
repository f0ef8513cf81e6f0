#include "database/clsDatabase.h"
#include "database/records/clsConditieRecord.h"
#include "database/records/clsGroepRecord.h"
#include "database/records/clsMatchRecord.h"
#include "database/records/clsRelatieRecord.h"
#include <tuple>

namespace
{
// Field by field; unsigned and signed fields each in their own way.
template <class... T> int vergelijk(const std::tuple<T...>& a, const std::tuple<T...>& b)
{
    return a < b ? -1 : b < a ? 1 : 0;
}
} // namespace

int ClsDatabase::vergelijkGeboorteSleutel(const ClsGeboorteIndexRecord& a, const ClsGeboorteIndexRecord& b)
{
    return vergelijk(std::tuple(a.persoonId), std::tuple(b.persoonId));
}

int ClsDatabase::vergelijkOverlijdenSleutel(const ClsOverlijdenIndexRecord& a, const ClsOverlijdenIndexRecord& b)
{
    return vergelijk(std::tuple(a.persoonId), std::tuple(b.persoonId));
}

int ClsDatabase::vergelijkRelatieSleutel(const ClsRelatieIndexRecord& a, const ClsRelatieIndexRecord& b)
{
    return vergelijk(std::tuple(a.relatieId), std::tuple(b.relatieId));
}

int ClsDatabase::vergelijkKoppelingrecords(const ClsKoppelingRecord& a, const ClsKoppelingRecord& b)
{
    return vergelijk(std::tuple(a.id1, a.id2, a.type, a.subsoort, a.relatieId),
                     std::tuple(b.id1, b.id2, b.type, b.subsoort, b.relatieId));
}

int ClsDatabase::vergelijkKoppelingSleutel(const ClsKoppelingRecord& a, const ClsKoppelingRecord& b)
{
    return vergelijk(std::tuple(a.id1), std::tuple(b.id1));
}

int ClsDatabase::vergelijkGroepSleutel(const ClsGroepIndexRecord& a, const ClsGroepIndexRecord& b)
{
    return vergelijk(std::tuple(a.groepId), std::tuple(b.groepId));
}

int ClsDatabase::vergelijkConditieSleutel(const ClsConditieIndexRecord& a, const ClsConditieIndexRecord& b)
{
    return vergelijk(std::tuple(a.groepId), std::tuple(b.groepId));
}

int ClsDatabase::vergelijkCondities(const ClsConditieIndexRecord& a, const ClsConditieIndexRecord& b)
{
    return vergelijk(std::tuple(a.groepId, a.recordnummer), std::tuple(b.groepId, b.recordnummer));
}

int ClsDatabase::vergelijkMatchSleutel(const ClsMyHeritageMatchIndexRecord& a, const ClsMyHeritageMatchIndexRecord& b)
{
    return vergelijk(std::tuple(a.persoonId, a.dienst), std::tuple(b.persoonId, b.dienst));
}

int ClsDatabase::vergelijkValueAddSleutel(const ClsMyHeritageValueAddIndexRecord& a,
                                          const ClsMyHeritageValueAddIndexRecord& b)
{
    return vergelijk(std::tuple(a.persoonId, a.dienst, a.matchType), std::tuple(b.persoonId, b.dienst, b.matchType));
}

int ClsDatabase::vergelijkValueAddEigenaar(const ClsMyHeritageValueAddIndexRecord& a,
                                           const ClsMyHeritageValueAddIndexRecord& b)
{
    return vergelijk(std::tuple(a.persoonId, a.dienst), std::tuple(b.persoonId, b.dienst));
}
