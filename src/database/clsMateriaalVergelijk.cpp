#include "database/materiaalbestanden.h"
#include "database/recordbestanden.h"
#include "platform/nsTekst.h"
#include "services/nsBestand.h"
#include "services/nsStringtool.h"
#include "services/sorteer.h"
#include "settings/nsProgrammaInstellingen.h"
#include <unordered_map>

struct ClsMateriaalVergelijkRecords::Bekend {
    std::unordered_map<std::uint32_t, bool> bestaat;
    Materiaalbestanden bestanden;
};

ClsMateriaalVergelijkRecords::ClsMateriaalVergelijkRecords() : bekend(std::make_shared<Bekend>()) {}

namespace
{
QString tekst(std::uint32_t id)
{
    return Database->materiaalteksten.leesTekst(id);
}

int vergelijkTekst(const QString& a, const QString& b)
{
    return NsStringtool::vergelijk(a, b, NsStringtool::zonderHoofdletters);
}
} // namespace

bool ClsMateriaalVergelijkRecords::bestaat(const ClsMateriaalRecord& materiaal) const
{
    const auto [plaats, isNieuw] = bekend->bestaat.try_emplace(materiaal.id);
    if (isNieuw)
        plaats->second = bekend->bestanden.bestaat(tekst(materiaal.pad));
    return plaats->second;
}

int ClsMateriaalVergelijkRecords::vergelijkKolom(int sleutel, const ClsMateriaalRecord& a,
                                                 const ClsMateriaalRecord& b) const
{
    const auto koppelingen = [](const ClsMateriaalRecord& materiaal) {
        return Database->materiaalkoppelingen.telKoppelingen(materiaal.id, itemMateriaal);
    };
    switch (sleutel) {
    case 2:
        return vergelijkTekst(NsTekst::kleineLetters(NsBestand::extensieUitPad(tekst(a.pad))),
                              NsTekst::kleineLetters(NsBestand::extensieUitPad(tekst(b.pad))));
    case 3:
        return vergelijkTekst(NsBestand::mapUitPad(tekst(a.pad)), NsBestand::mapUitPad(tekst(b.pad)));
    case 4:
        return vergelijkTekst(NsBestand::bestandsnaamUitPad(tekst(a.pad)), NsBestand::bestandsnaamUitPad(tekst(b.pad)));
    case 5:
        return vergelijkTekst(tekst(a.omschrijving), tekst(b.omschrijving));
    case 6:
        return oplopend(a.publiceren, b.publiceren);
    case 7:
        return oplopend(bestaat(a), bestaat(b));
    case 8:
        return oplopend(koppelingen(a), koppelingen(b));
    default:
        return 0;
    }
}

bool ClsMateriaalVergelijkRecords::operator()(const ClsMateriaalRecord& a, const ClsMateriaalRecord& b) const
{
    constexpr int materiaalnummer = 1;
    for (const int sleutel : NsProgrammaSettings::MaterialList.ColumnSort) {
        if (sleutel == 0 || sleutel == materiaalnummer)
            break;
        if (const int uitkomst = vergelijkKolom(sleutel, a, b))
            return uitkomst < 0;
    }
    return a.id < b.id;
}
