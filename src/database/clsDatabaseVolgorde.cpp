/*
 * Defines the orders for index and link records, as three-way comparisons of tuples. A tuple is
 * compared from the left, so its first field weighs most. Some record types have a short
 * comparison on the leading fields and a longer one that also tells records with the same key
 * apart. The short one must remain the beginning of the longer one, or records with the same key
 * would no longer stand together.
 */
#include "database/clsDatabase.h"
#include "database/records/clsConditieRecord.h"
#include "database/records/clsGroepRecord.h"
#include "database/records/clsMatchRecord.h"
#include "database/records/clsRelatieRecord.h"
#include "services/sorteer.h"
#include <tuple>

int ClsDatabase::vergelijkGeboorteSleutel(const ClsGeboorteIndexRecord& a, const ClsGeboorteIndexRecord& b)
{
    return oplopend(std::tuple(a.persoonId), std::tuple(b.persoonId));
}

int ClsDatabase::vergelijkOverlijdenSleutel(const ClsOverlijdenIndexRecord& a, const ClsOverlijdenIndexRecord& b)
{
    return oplopend(std::tuple(a.persoonId), std::tuple(b.persoonId));
}

int ClsDatabase::vergelijkRelatieSleutel(const ClsRelatieIndexRecord& a, const ClsRelatieIndexRecord& b)
{
    return oplopend(std::tuple(a.relatieId), std::tuple(b.relatieId));
}

int ClsDatabase::vergelijkKoppelingrecords(const ClsKoppelingRecord& a, const ClsKoppelingRecord& b)
{
    // The type decides before the relatieId: (3, 8, 1, 0, 5) comes before (3, 8, 2, 0, 1).
    return oplopend(std::tuple(a.id1, a.id2, a.type, a.subsoort, a.relatieId),
                    std::tuple(b.id1, b.id2, b.type, b.subsoort, b.relatieId));
}

int ClsDatabase::vergelijkKoppelingSleutel(const ClsKoppelingRecord& a, const ClsKoppelingRecord& b)
{
    // Only id1 counts, so the links 3 to 8 and 3 to 9 are equal here.
    return oplopend(std::tuple(a.id1), std::tuple(b.id1));
}

int ClsDatabase::vergelijkGroepSleutel(const ClsGroepIndexRecord& a, const ClsGroepIndexRecord& b)
{
    return oplopend(std::tuple(a.groepId), std::tuple(b.groepId));
}

int ClsDatabase::vergelijkConditieSleutel(const ClsConditieIndexRecord& a, const ClsConditieIndexRecord& b)
{
    return oplopend(std::tuple(a.groepId), std::tuple(b.groepId));
}

int ClsDatabase::vergelijkCondities(const ClsConditieIndexRecord& a, const ClsConditieIndexRecord& b)
{
    // The record number keeps the conditions of one group apart: (4, 10) comes before (4, 12),
    // while vergelijkConditieSleutel calls them equal.
    return oplopend(std::tuple(a.groepId, a.recordnummer), std::tuple(b.groepId, b.recordnummer));
}

int ClsDatabase::vergelijkMatchSleutel(const ClsMyHeritageMatchIndexRecord& a, const ClsMyHeritageMatchIndexRecord& b)
{
    return oplopend(std::tuple(a.persoonId, a.dienst), std::tuple(b.persoonId, b.dienst));
}

int ClsDatabase::vergelijkValueAddSleutel(const ClsMyHeritageValueAddIndexRecord& a,
                                          const ClsMyHeritageValueAddIndexRecord& b)
{
    return oplopend(std::tuple(a.persoonId, a.dienst, a.matchType), std::tuple(b.persoonId, b.dienst, b.matchType));
}

int ClsDatabase::vergelijkValueAddEigenaar(const ClsMyHeritageValueAddIndexRecord& a,
                                           const ClsMyHeritageValueAddIndexRecord& b)
{
    // Leaves out matchType, so that the records of one person and dienst are equal whatever their
    // type.
    return oplopend(std::tuple(a.persoonId, a.dienst), std::tuple(b.persoonId, b.dienst));
}
