/*
 * Converts and examines text: numbers, upper and lower case, positions that count from 1,
 * Windows-1252 and UTF-8. The functions keep no state between calls. The number functions all rest
 * on probeerGetal, the case functions on perTeken, and both directions of Windows-1252 on the
 * table ansi80, so a change to one of these reaches each function built on it.
 */
#include "nsTekst.h"
#include "uitzondering.h"
#include <QChar>

namespace
{
// The bytes 0x80 to 0x9F of Windows-1252.
constexpr char16_t ansi80[32] = {0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021, 0x02C6, 0x2030, 0x0160,
                                 0x2039, 0x0152, 0x008D, 0x017D, 0x008F, 0x0090, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022,
                                 0x2013, 0x2014, 0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178};

// The byte for a character, or -1 when the page lacks it. U+20AC is found at index 0 and gives
// 0x80; U+0080 itself is not in the table and gives -1.
int ansiByte(char16_t teken)
{
    if (teken < 0x80 || (teken >= 0xA0 && teken <= 0xFF))
        return teken;
    for (int i = 0; i < 32; ++i)
        if (ansi80[i] == teken)
            return 0x80 + i;
    return -1;
}

// Works on single UTF-16 units and fills a text of the same length, which keeps every position
// valid.
template <typename Zet> QString perTeken(QStringView text, Zet zet)
{
    QString uit(text.size(), Qt::Uninitialized);
    for (qsizetype i = 0; i < text.size(); ++i)
        uit[i] = QChar(zet(text[i].unicode()));
    return uit;
}
} // namespace

QString NsTekst::trim(QStringView text)
{
    qsizetype begin = 0, einde = text.size();
    while (begin < einde && text[begin].unicode() <= 0x20)
        ++begin;
    while (einde > begin && text[einde - 1].unicode() <= 0x20)
        --einde;
    return text.mid(begin, einde - begin).toString();
}

// Collects the digits as a positive number in 64 bits and applies the sign last. The whole text
// must be used up: a blank or letter after the digits gives nothing, as does a sign or prefix
// without digits.
std::optional<int> NsTekst::probeerGetal(QStringView text)
{
    qsizetype i = 0;
    while (i < text.size() && text[i] == u' ')
        ++i;
    bool min = false;
    if (i < text.size() && (text[i] == u'-' || text[i] == u'+'))
        min = text[i++] == u'-';
    int basis = 10;
    if (i < text.size() && text[i] == u'$') {
        basis = 16;
        ++i;
    } else if (i + 1 < text.size() && text[i] == u'0' && (text[i + 1] == u'x' || text[i + 1] == u'X')) {
        basis = 16;
        i += 2;
    }
    if (i >= text.size())
        return {};
    qint64 waarde = 0;
    for (; i < text.size(); ++i) {
        const char16_t c = text[i].unicode();
        int cijfer = -1;
        // Setting bit 0x20 makes a capital letter small, so one range serves both.
        if (c >= u'0' && c <= u'9')
            cijfer = c - u'0';
        else if (basis == 16 && ((c | 0x20) >= u'a' && (c | 0x20) <= u'f'))
            cijfer = (c | 0x20) - u'a' + 10;
        if (cijfer < 0)
            return {};
        waarde = waarde * basis + cijfer;
        // Stops long before 64 bits can overflow, however many digits follow, yet lets eight
        // hexadecimal digits through.
        if (waarde > 0xFFFFFFFFll)
            return {};
    }
    // "$FFFFFFFF" becomes 4294967295 and then -1.
    if (basis == 16 && waarde > 0x7FFFFFFFll)
        waarde -= 0x100000000ll; // eight hexadecimal digits name a 32-bit pattern
    if (min)
        waarde = -waarde;
    // Tested after the sign: "-2147483648" fits, "2147483648" does not.
    if (waarde > 0x7FFFFFFFll || waarde < -0x80000000ll)
        return {};
    return int(waarde);
}

int NsTekst::strToInt(QStringView text)
{
    if (const auto getal = probeerGetal(text))
        return *getal;
    throw EConvertError(QStringLiteral("'%1' is geen geldig getal").arg(text));
}

int NsTekst::strToIntDef(QStringView text, int standaard)
{
    return probeerGetal(text).value_or(standaard);
}

char16_t NsTekst::hoofdletter(char16_t teken)
{
    if (teken < 0x80)
        return teken >= u'a' && teken <= u'z' ? char16_t(teken - 32) : teken;
    return QChar(teken).toUpper().unicode();
}

char16_t NsTekst::kleineLetter(char16_t teken)
{
    if (teken < 0x80)
        return teken >= u'A' && teken <= u'Z' ? char16_t(teken + 32) : teken;
    return QChar(teken).toLower().unicode();
}

QString NsTekst::hoofdletters(QStringView text)
{
    return perTeken(text, hoofdletter);
}
QString NsTekst::kleineLetters(QStringView text)
{
    return perTeken(text, kleineLetter);
}

int NsTekst::positie(QStringView deel, QStringView text)
{
    // indexOf counts from 0 and answers -1 for nothing found, so adding 1 gives both the position
    // and the 0. An empty part counts as not found.
    return deel.isEmpty() ? 0 : int(text.indexOf(deel)) + 1;
}

QString NsTekst::kopieer(QStringView text, qsizetype positie, qsizetype aantal)
{
    // A position below 1 counts as 1 and does not shorten the piece: from "abc", position -1 and
    // count 2 give "ab".
    const qsizetype begin = std::max<qsizetype>(positie, 1) - 1;
    if (begin >= text.size() || aantal <= 0)
        return {};
    return text.mid(begin, std::min(aantal, text.size() - begin)).toString();
}

QString NsTekst::vanAnsi(QByteArrayView bytes)
{
    QString uit(bytes.size(), Qt::Uninitialized);
    for (qsizetype i = 0; i < bytes.size(); ++i) {
        const auto b = static_cast<unsigned char>(bytes[i]);
        uit[i] = QChar(b >= 0x80 && b < 0xA0 ? ansi80[b - 0x80] : char16_t(b));
    }
    return uit;
}

QByteArray NsTekst::naarAnsi(QStringView text)
{
    QByteArray uit;
    uit.reserve(text.size());
    for (qsizetype i = 0; i < text.size(); ++i) {
        const int b = ansiByte(text[i].unicode());
        uit.append(b < 0 ? '?' : char(b));
        // Both halves of a surrogate pair together become one "?", not two.
        if (text[i].isHighSurrogate() && i + 1 < text.size() && text[i + 1].isLowSurrogate())
            ++i;
    }
    return uit;
}

bool NsTekst::pastInAnsi(QStringView text)
{
    return std::all_of(text.begin(), text.end(), [](QChar c) { return ansiByte(c.unicode()) >= 0; });
}

std::optional<QString> NsTekst::vanUtf8(QByteArrayView bytes)
{
    QString uit(bytes.size(), Qt::Uninitialized); // a character never takes fewer bytes than units
    QChar* doel = uit.data();
    const auto* p = reinterpret_cast<const unsigned char*>(bytes.data());
    const auto* einde = p + bytes.size();
    while (p < einde) {
        char32_t c = *p++;
        if (c < 0x80) {
            *doel++ = QChar(char16_t(c));
            continue;
        }
        // The first byte tells how many follow. 0xC0 and 0xC1 could only begin a needlessly long
        // form and bytes above 0xF4 a number beyond Unicode; like a stray continuation byte they
        // get 0 and are refused.
        const int extra = c >= 0xC2 && c <= 0xDF ? 1 : (c & 0xF0) == 0xE0 ? 2 : c >= 0xF0 && c <= 0xF4 ? 3 : 0;
        if (!extra || einde - p < extra)
            return {};
        // Keeps the payload of the first byte: 5, 4 or 3 bits for 1, 2 or 3 further bytes. E2 82
        // AC gives 0x2, then 0x82, then 0x20AC.
        c &= 0x3F >> extra;
        for (int i = 0; i < extra; ++i) {
            if ((*p & 0xC0) != 0x80)
                return {};
            c = c << 6 | (*p++ & 0x3F);
        }
        // Refuses what a shorter form could hold, surrogates written as characters, and numbers
        // above U+10FFFF.
        if ((extra == 2 && (c < 0x800 || (c >= 0xD800 && c < 0xE000))) || (extra == 3 && (c < 0x10000 || c > 0x10FFFF)))
            return {};
        if (c >= 0x10000) {
            *doel++ = QChar(QChar::highSurrogate(c));
            c = QChar::lowSurrogate(c);
        }
        *doel++ = QChar(char16_t(c));
    }
    // The text was made as long as the bytes; what longer sequences left unused is cut off.
    uit.truncate(doel - uit.constData());
    return uit;
}

QString NsTekst::vanTekens(const char16_t* tekens, qsizetype maximum)
{
    qsizetype n = 0;
    // The limit is tested before the character is read, so nothing beyond `maximum` is touched.
    while (n < maximum && tekens[n])
        ++n;
    return QString(reinterpret_cast<const QChar*>(tekens), n);
}
