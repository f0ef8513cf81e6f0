#pragma once
#include "online/onlineGegevens.h"
#include <optional>

// Reads the answers of the matching services, on any thread. An answer is not parsed into a tree: a member is found by
// searching for its name, and the first occurrence counts.
namespace Antwoordlezer
{
using Resultaat = std::optional<ClsMyHeritageMatchCompleteRecord>;

// The JSON that answers a match request. None when it is neither a result nor an error, such as a proxy's web page.
Resultaat JsonParseResponse(const QByteArray& json, ClsMyHeritageRateLimitingRecord& limieten);
ClsMyHeritageMatchCompleteRecord JsonParseToken(const QByteArray& json);
// The XML in which the maker's server wraps either. Raises when its message type is no number.
Resultaat pakEnvelopUit(const QByteArray& antwoord, ClsMyHeritageRateLimitingRecord& limieten);

std::optional<int> JsonElementInt(const QByteArray& text, const char* sleutel);        // bare digits only
std::optional<QString> JsonElementString(const QByteArray& text, const char* sleutel); // escapes stay as they are
} // namespace Antwoordlezer
