#pragma once
#include <cstdint>

// What can stand at the ends of a join (clsBestandMetJoinrecords.h).
enum eItemsoort : std::int32_t { itemPersoon = 1, itemFeit = 4, itemMateriaal = 5, itemGroep = 6 };
