#include "kinship/clsVerwantschapsBeschrijvingsLijst.h"
#include "services/clsVertaler.h"

using namespace Qt::StringLiterals;

QString ClsVerwantschapsBeschrijvingsLijst::generatieVoorvoegsel(unsigned cijfers)
{
    if (cijfers < 3 || cijfers > 65)
        return {};
    const unsigned i = cijfers - 2;
    static constexpr std::pair<unsigned, QStringView> vaste[] = {
        {32, u"voor"}, {16, u"edel"}, {8, u"stam"}, {4, u"oud"}};
    static constexpr QStringView laatste[] = {u"", u"groot", u"overgroot", u"betovergroot"};
    QString woord;
    for (const auto& [bit, deel] : vaste)
        if (i & bit)
            woord.append(deel);
    return ClsVertaler::vertaal(woord + laatste[i & 3].toString());
}
