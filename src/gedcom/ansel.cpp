#include "ansel.h"
#include "platform/nsTekst.h"
#include <algorithm>
#include <array>
#include <unicode/unorm2.h>

namespace
{
// The bytes A0 to FF. Those from E0 on are diacritics; 0 is not in use and stays as it is.
constexpr std::array<char16_t, 96> tekens = {
    0,      0x0141, 0x00D8, 0x00D0, 0x00DE, 0x00C6, 0x0152, 0x02B9, // A0
    0x00B7, 0x266D, 0x00AE, 0x00B1, 0x01A0, 0x01AF, 0x02BC, 0,      // A8
    0x02BB, 0x0142, 0x00F8, 0x0111, 0x00FE, 0x00E6, 0x0153, 0x02BA, // B0
    0x0131, 0x00A3, 0x00F0, 0,      0x01A1, 0x01B0, 0x25A1, 0x25A0, // B8
    0x00B0, 0x2113, 0x2117, 0x00A9, 0x266F, 0x00BF, 0x00A1, 0x00DF, // C0
    0x20AC, 0,      0,      0,      0,      0,      0,      0x00DF, // C8
    0,      0,      0,      0,      0,      0,      0,      0,      // D0
    0,      0,      0,      0,      0,      0,      0,      0,      // D8
    0x0309, 0x0300, 0x0301, 0x0302, 0x0303, 0x0304, 0x0306, 0x0307, // E0
    0x0308, 0x030C, 0x030A, 0xFE20, 0xFE21, 0x0315, 0x030B, 0x0310, // E8
    0x0327, 0x0328, 0x0323, 0x0324, 0x0325, 0x0333, 0x0332, 0x0326, // F0
    0x031C, 0x032E, 0xFE22, 0xFE23, 0x0338, 0,      0x0313, 0,      // F8
};

char16_t vanAnsel(char16_t c)
{
    return c >= 0xA0 && c <= 0xFF && tekens[c - 0xA0] ? tekens[c - 0xA0] : c;
}

bool isDiacriet(char16_t c)
{
    return c >= 0xE0 && c <= 0xFF && tekens[c - 0xA0];
}

const UNormalizer2* samensteller()
{
    static const UNormalizer2* const nfc = [] {
        UErrorCode fout = U_ZERO_ERROR;
        return unorm2_getNFCInstance(&fout);
    }();
    return nfc;
}

// 0 when ANSEL has no byte of its own for the character.
char anselByte(char16_t teken)
{
    if (teken < 0x80)
        return char(teken);
    const auto* gevonden = std::find(tekens.begin(), tekens.end(), teken);
    return gevonden == tekens.end() ? 0 : char(0xA0 + (gevonden - tekens.begin()));
}

// The diacritics of a character and then its letter; empty when ANSEL lacks one of them.
QByteArray anselBytes(QChar teken)
{
    if (const char byte = anselByte(teken.unicode()))
        return QByteArray(1, byte);
    if (teken.decompositionTag() != QChar::Canonical)
        return {};
    const QString delen = teken.decomposition(); // a letter, perhaps composed itself, and at most one diacritic
    QByteArray bytes = anselBytes(delen.front());
    if (bytes.isEmpty() || delen.size() == 1)
        return bytes;
    const char diacriet = anselByte(delen.back().unicode());
    return diacriet ? bytes.insert(bytes.size() - 1, diacriet) : QByteArray();
}
} // namespace

QByteArray NsAnsel::vanTekst(QStringView text)
{
    QByteArray uit;
    uit.reserve(text.size());
    for (const QChar teken : text) {
        if (teken.unicode() < 0x80) {
            uit += char(teken.unicode());
            continue;
        }
        if (teken.isLowSurrogate()) // its first half has become a question mark
            continue;
        const QByteArray bytes = anselBytes(teken);
        if (bytes.isEmpty())
            uit += '?';
        else if (!teken.isMark())
            uit += bytes;
        else if (!uit.isEmpty() && uchar(uit.back()) > 0x20) // without a letter it has nothing to stand on
            uit.insert(uit.size() - 1, bytes);
    }
    return uit;
}

void NsAnsel::naarTekst(QString& text)
{
    const qsizetype aantal = text.size();
    auto* const begin = reinterpret_cast<char16_t*>(text.data());
    qsizetype gelezen = 0;
    while (gelezen < aantal && begin[gelezen] < 0x80)
        ++gelezen;

    char16_t* uit = begin + gelezen; // never passes the place of reading
    while (gelezen < aantal) {
        const qsizetype eersteDiacriet = gelezen;
        while (gelezen < aantal && isDiacriet(begin[gelezen]))
            ++gelezen;
        const qsizetype aantalDiacrieten = gelezen - eersteDiacriet;
        if (aantalDiacrieten == 0) {
            *uit++ = vanAnsel(begin[gelezen++]);
            continue;
        }
        if (gelezen == aantal || begin[gelezen] <= 0x20)
            continue; // nothing to stand on

        // What has no single character stays a letter followed by its diacritics.
        std::u16string diacrieten(begin + eersteDiacriet, std::size_t(aantalDiacrieten));
        char16_t letter = vanAnsel(begin[gelezen++]);
        std::u16string los;
        for (const char16_t teken : diacrieten) {
            const UChar32 samen = unorm2_composePair(samensteller(), letter, vanAnsel(teken));
            if (samen > 0 && samen <= 0xFFFF && los.empty())
                letter = char16_t(samen);
            else
                los += vanAnsel(teken);
        }
        *uit++ = letter;
        uit = std::copy(los.begin(), los.end(), uit);
    }
    text.truncate(uit - begin);
}
