#include "tekstvolgorde.h"
#include "nsTekst.h"
#include <QByteArray>
#include <QtEndian>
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
} // namespace

int Tekstvolgorde::vergelijk(QStringView a, QStringView b, unsigned vlaggen)
{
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
