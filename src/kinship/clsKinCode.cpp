/*
 * Turns a pair of ancestor numbers into text, a share of relationship and two sort orders.
 */
#include "kinship/clsKinCode.h"
#include "kinship/ouders.h"
#include <cmath>
#include <tuple>

namespace
{
// A primary number 0 and a secondary number 0 or 1 are left out: 4 and 1 give "4", 0 and 6 give
// ".06".
QString codetekst(std::uint64_t primair, std::uint64_t secundair, int breedte)
{
    QString tekst = primair ? QString::number(primair) : QString();
    if (secundair > 1)
        tekst += u'.' + QString::number(secundair).rightJustified(breedte ? breedte : 2, u'0');
    return tekst;
}
} // namespace

double ClsKinCode::coefficient() const
{
    // Each generation halves the share: 4.06 has two on both sides, so 1/16.
    return std::ldexp(1.0, -int(generatieVanNummer(primair) + generatieVanNummer(secundair)));
}

QString ClsKinCode::tekst(bool metPartner) const
{
    const QString eigen = codetekst(primair, secundair, breedte);
    return metPartner && mate ? eigen + u' ' + codetekst(primair - 1, secundair - 1, breedte) : eigen;
}

bool ClsKinCodeVergelijken::operator()(const ClsKinCode& x, const ClsKinCode& y) const
{
    const auto sleutel = [](const ClsKinCode& code) {
        const std::uint64_t a = code.primairGet(), b = code.secundairGet();
        // Numbers 4 and 5 become (4, 0) and (4, 1), ahead of 4.02 with (4, 2).
        return b == 1 ? std::tuple(a - a % 2, a % 2, code.mateGet()) : std::tuple(a, b, code.mateGet());
    };
    return sleutel(x) < sleutel(y);
}

// A mate takes her partner's numbers against every other code. Doing so only against even codes would not be a
// consistent order, which sorting needs.
bool ClsKinCodeMateVergelijken::operator()(const ClsKinCode& x, const ClsKinCode& y) const
{
    const auto sleutel = [](const ClsKinCode& code) {
        const std::uint64_t a = code.primairGet(), terug = code.mateGet() ? a % 2 : 0;
        // Mate 5.07 gets 4, 6, 1 and follows 4.06 with 4, 6, 0. Primary number 0 comes last.
        return std::tuple(a == 0, a - terug, code.secundairGet() - terug, terug);
    };
    return sleutel(x) < sleutel(y);
}
