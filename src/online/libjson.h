#pragma once
#include <QString>

// Pieces of JSON text for a match request. They keep no state; `komma` asks for a comma behind the piece. Keys are
// fixed words and are not escaped.

QString JsonEscape(const QString& text); // only double quotes and backslashes
QString JsonArrayBegin(QStringView sleutel);
QString JsonArrayEnd(bool komma);
QString JsonObjectBegin();
QString JsonObjectEnd(bool komma);
QString JsonStringPair(QStringView sleutel, const QString& waarde, bool komma);
QString JsonIntPair(QStringView sleutel, int waarde, bool komma);

QString md5Hex(const char* text); // 32 lowercase hexadecimal digits
