#include "tekstvolgorde.h"
#include "nsTekst.h"
#include "platform/nsTekst.h"
#include <QByteArray>
#include <QtEndian>
#include <algorithm>
#include <array>
#include <optional>
#include <unicode/ucol.h>

namespace
{
struct Volgordes {
    UCollator* perSterkte[6]; // digits as numbers, then one by one
    Volgordes()
    {
        const UCollationStrength sterktes[3] = {UCOL_TERTIARY, UCOL_SECONDARY, UCOL_PRIMARY};
        for (int i = 0; i < 6; ++i) {
            UErrorCode fout = U_ZERO_ERROR;
            perSterkte[i] = ucol_open("nl", &fout);
            ucol_setStrength(perSterkte[i], sterktes[i % 3]);
            ucol_setAttribute(perSterkte[i], UCOL_NUMERIC_COLLATION, i < 3 ? UCOL_ON : UCOL_OFF, &fout);
        }
    }
};

const UCollator* collator(unsigned vlaggen)
{
    static const Volgordes volgordes; // never freed: static objects may still compare at the end
    const int sterkte = vlaggen & Tekstvolgorde::negeerAccenten ? 2 : vlaggen & Tekstvolgorde::negeerHoofdletters;
    return volgordes.perSterkte[sterkte + (vlaggen & Tekstvolgorde::cijfersLos ? 3 : 0)];
}

int codeOrde(QStringView a, QStringView b, bool zonderHoofdletters)
{
    const qsizetype n = std::min(a.size(), b.size());
    for (qsizetype i = 0; i < n; ++i) {
        char16_t x = a[i].unicode(), y = b[i].unicode();
        if (zonderHoofdletters && x != y) {
            x = NsTekst::kleineLetter(x);
            y = NsTekst::kleineLetter(y);
        }
        if (x != y)
            return x < y ? -1 : 1;
    }
    return a.size() == b.size() ? 0 : a.size() < b.size() ? -1 : 1;
}

// Most texts are plain ASCII. For those the order is that of single characters and of numbers: it is learnt once from
// the collator, which then needn't be asked.
struct Ascii {
    std::array<std::uint8_t, 128> rang{}; // 0: ask the collator
    int kleinEerst = -1;                  // "a" before "A"

    Ascii()
    {
        const auto vergelijk = [](char16_t x, char16_t y, unsigned vlaggen) {
            return ucol_strcoll(collator(vlaggen), reinterpret_cast<const UChar*>(&x), 1,
                                reinterpret_cast<const UChar*>(&y), 1);
        };
        constexpr unsigned los = Tekstvolgorde::negeerAccenten | Tekstvolgorde::cijfersLos;
        std::vector<char16_t> tekens;
        for (char16_t teken = u' '; teken < 127; ++teken)
            tekens.push_back(teken);
        std::sort(tekens.begin(), tekens.end(),
                  [&](char16_t x, char16_t y) { return vergelijk(x, y, los) == UCOL_LESS; });
        for (std::size_t i = 0; i < tekens.size(); ++i) {
            const bool zelfde = i && vergelijk(tekens[i - 1], tekens[i], los) == UCOL_EQUAL;
            rang[tekens[i]] = std::uint8_t(zelfde ? rang[tekens[i - 1]] : i + 1);
            if (zelfde && NsTekst::kleineLetter(tekens[i - 1]) != NsTekst::kleineLetter(tekens[i]))
                rang[tekens[i]] = rang[tekens[i - 1]] = 0;
        }
        kleinEerst = vergelijk(u'a', u'A', Tekstvolgorde::exact) == UCOL_LESS ? -1 : 1;
    }
};

// ASCII and the letters of Latin languages: no accent that belongs to its neighbour.
bool staatAlleen(char16_t c)
{
    return (c >= 0x20 && c < 0x7F) || (c >= 0xC0 && c < 0x180);
}

// Two texts from their first difference on.
struct Verschil {
    const char16_t *a, *b, *eindeA, *eindeB;

    // A number that begins in what both have in common belongs to it as a whole. False when what stands before it may
    // have a say in the order, as half of a character that is written in two.
    bool zoek(QStringView x, QStringView y, bool getallen)
    {
        const char16_t* const begin = a = x.utf16();
        b = y.utf16();
        eindeA = a + x.size();
        eindeB = b + y.size();
        while (a != eindeA && b != eindeB && *a == *b)
            ++a, ++b;
        while (getallen && a != begin && NsTekst::isCijfer(a[-1]))
            --a, --b;
        return a == begin || staatAlleen(a[-1]);
    }
};

// The size of the number at a place, without its leading zeros; the place moves behind it.
qsizetype getalOp(const char16_t*& plaats, const char16_t* einde)
{
    while (plaats != einde && *plaats == u'0')
        ++plaats;
    const char16_t* const begin = plaats;
    while (plaats != einde && NsTekst::isCijfer(*plaats))
        ++plaats;
    return plaats - begin;
}

// The order of two texts when they are plain ASCII from their first difference on; nothing when the collator must be
// asked.
std::optional<int> vergelijkAscii(QStringView x, QStringView y, unsigned vlaggen)
{
    static const Ascii ascii;
    const auto rang = [](const char16_t* plaats) { return *plaats < 128 ? ascii.rang[*plaats] : 0; };
    constexpr qsizetype langGetal = 200; // the collator cuts numbers that are longer
    const bool getallen = !(vlaggen & Tekstvolgorde::cijfersLos);
    Verschil v;
    if (!v.zoek(x, y, getallen))
        return {};
    int hoofdletterverschil = 0;
    while (v.a != v.eindeA && v.b != v.eindeB) {
        const int rangA = rang(v.a), rangB = rang(v.b);
        if (!rangA || !rangB)
            return {};
        int verschil = rangA - rangB;
        if (getallen && NsTekst::isCijfer(*v.a) && NsTekst::isCijfer(*v.b)) {
            const qsizetype lengteA = getalOp(v.a, v.eindeA), lengteB = getalOp(v.b, v.eindeB);
            if (lengteA > langGetal || lengteB > langGetal)
                return {};
            verschil = lengteA != lengteB
                           ? int(lengteA - lengteB)
                           : std::char_traits<char16_t>::compare(v.a - lengteA, v.b - lengteB, std::size_t(lengteA));
        } else {
            if (!hoofdletterverschil && *v.a != *v.b)
                hoofdletterverschil = *v.a > *v.b ? ascii.kleinEerst : -ascii.kleinEerst; // "a" has the higher code
            ++v.a;
            ++v.b;
        }
        if (verschil) {
            if ((v.a != v.eindeA && !staatAlleen(*v.a)) || (v.b != v.eindeB && !staatAlleen(*v.b)))
                return {};
            return verschil < 0 ? -1 : 1;
        }
    }
    if (v.a != v.eindeA)
        return rang(v.a) ? std::optional(1) : std::nullopt;
    if (v.b != v.eindeB)
        return rang(v.b) ? std::optional(-1) : std::nullopt;
    if (vlaggen & Tekstvolgorde::negeerAccenten)
        return 0;
    if (hoofdletterverschil && !(vlaggen & Tekstvolgorde::negeerHoofdletters))
        return hoofdletterverschil;
    return codeOrde(x, y, vlaggen & Tekstvolgorde::negeerHoofdletters);
}
} // namespace

int Tekstvolgorde::vergelijk(QStringView a, QStringView b, unsigned vlaggen)
{
    if (const auto snel = vergelijkAscii(a, b, vlaggen))
        return *snel;
    const auto uitkomst = ucol_strcoll(collator(vlaggen), reinterpret_cast<const UChar*>(a.utf16()), int(a.size()),
                                       reinterpret_cast<const UChar*>(b.utf16()), int(b.size()));
    if (uitkomst != UCOL_EQUAL)
        return uitkomst == UCOL_LESS ? -1 : 1;
    return vlaggen & negeerAccenten ? 0 : codeOrde(a, b, vlaggen & negeerHoofdletters);
}

Tekstvolgorde::Sleutelbegin Tekstvolgorde::sleutelbegin(QStringView text, unsigned vlaggen)
{
    UCharIterator lezer;
    uiter_setString(&lezer, reinterpret_cast<const UChar*>(text.utf16()), int(text.size()));
    uint32_t toestand[2] = {};
    uint8_t bytes[sizeof(Sleutelbegin)] = {};
    UErrorCode fout = U_ZERO_ERROR;
    ucol_nextSortKeyPart(collator(vlaggen), &lezer, toestand, bytes, sizeof bytes, &fout);
    return {qFromBigEndian<quint64>(bytes), qFromBigEndian<quint64>(bytes + 8)};
}

QByteArray Tekstvolgorde::sorteersleutel(QStringView text, unsigned vlaggen)
{
    const auto* tekens = reinterpret_cast<const UChar*>(text.utf16());
    QByteArray sleutel(text.size() * 4 + 16, Qt::Uninitialized);
    int n = ucol_getSortKey(collator(vlaggen), tekens, int(text.size()), reinterpret_cast<uint8_t*>(sleutel.data()),
                            int(sleutel.size()));
    if (n > sleutel.size()) {
        sleutel.resize(n);
        n = ucol_getSortKey(collator(vlaggen), tekens, int(text.size()), reinterpret_cast<uint8_t*>(sleutel.data()), n);
    }
    sleutel.truncate(n); // the closing zero sorts a shorter key first
    if (!(vlaggen & negeerAccenten))
        for (const QChar c : text) {
            const char16_t t = vlaggen & negeerHoofdletters ? NsTekst::kleineLetter(c.unicode()) : c.unicode();
            sleutel.append(char(t >> 8)).append(char(t));
        }
    return sleutel;
}
