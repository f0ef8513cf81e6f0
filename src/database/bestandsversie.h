#pragma once
#include <cstdint>

// What ClsDatabase::controleerBestandsversie tells of a tree file, in the order in which it counts. 0: it has the
// current version.
enum Versievlag : std::uint32_t { vvNietHerkend = 1, vvNieuwer = 2, vvTeOud = 4, vvConverteerbaar = 8 };
