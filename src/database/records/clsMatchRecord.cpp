#include "database/records/clsMatchRecord.h"
#include <cstring>

// The numbers before the request id, and those behind it, lie side by side without padding.
bool ClsMyHeritageMatchRecord::operator==(const ClsMyHeritageMatchRecord& ander) const
{
    using Record = ClsMyHeritageMatchRecord;
    constexpr std::size_t kop = offsetof(Record, verzoekId), staart = offsetof(Record, matchConfidence);
    const auto *a = reinterpret_cast<const char*>(this), *b = reinterpret_cast<const char*>(&ander);
    return std::memcmp(a, b, kop) == 0 && std::strncmp(verzoekId, ander.verzoekId, sizeof verzoekId) == 0 &&
           std::memcmp(a + staart, b + staart, sizeof(Record) - staart) == 0;
}
