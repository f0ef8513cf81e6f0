/*
 * Builds pieces of JSON that the caller joins in order, and the digest by which a text is
 * recognised. Nothing checks nesting or commas: the caller must pass false for komma at the last
 * member.
 */
#include "online/libjson.h"
#include "services/nsStringtool.h"
#include <cstring>
#include <md5.h>

using namespace Qt::StringLiterals;

namespace
{
QString metKomma(const QString& text, bool komma)
{
    return komma ? text + u',' : text;
}

QString lid(QStringView sleutel)
{
    return u'"' + sleutel.toString() + u"\" : "_s;
}
} // namespace

QString JsonEscape(const QString& text)
{
    return NsStringtool::voegBackslashesToe(text);
}

QString JsonArrayBegin(QStringView sleutel)
{
    return lid(sleutel) + u'[';
}

QString JsonArrayEnd(bool komma)
{
    return metKomma(u"]"_s, komma);
}

QString JsonObjectBegin()
{
    return u"{"_s;
}

QString JsonObjectEnd(bool komma)
{
    return metKomma(u"}"_s, komma);
}

QString JsonStringPair(QStringView sleutel, const QString& waarde, bool komma)
{
    return metKomma(lid(sleutel) + u'"' + JsonEscape(waarde) + u'"', komma);
}

QString JsonIntPair(QStringView sleutel, int waarde, bool komma)
{
    return metKomma(lid(sleutel) + QString::number(waarde), komma);
}

QString md5Hex(const char* text)
{
    // Has room for the digits and a closing null byte. The text may not be null, and strlen()
    // stops at its first null byte.
    char cijfers[MD5_DIGEST_STRING_LENGTH];
    return QString::fromLatin1(MD5Data(reinterpret_cast<const std::uint8_t*>(text), std::strlen(text), cijfers));
}
