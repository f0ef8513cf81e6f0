/*
 * Keeps persons in a map by id and their order in a separate vector. Both hold the same ids, so
 * whatever adds or removes a person changes the two together, while sorting touches the vector
 * only.
 */
#include "kinship/clsVerwantenLijst.h"
#include "dates/nsDatum.h"
#include "kinship/clsKinCode.h"
#include <algorithm>

const ClsPersoon& ClsVerwantenLijst::geefPersoon(int positie) const
{
    return positie >= 0 && positie < aantal() ? personen.at(ids[std::size_t(positie)]) : niemand;
}

const ClsPersoon& ClsVerwantenLijst::geefPersoonMetId(std::uint32_t id) const
{
    const auto gevonden = personen.find(id);
    return gevonden == personen.end() ? niemand : gevonden->second;
}

ClsPersoon* ClsVerwantenLijst::zoek(std::uint32_t id)
{
    // Entries of an unordered_map stay where they are when others are added, so the pointer holds
    // until this person is removed. His id must not change, as it is the key.
    const auto gevonden = personen.find(id);
    return gevonden == personen.end() ? nullptr : &gevonden->second;
}

void ClsVerwantenLijst::voegToe(const ClsPersoon& persoon)
{
    if (personen.try_emplace(persoon.idGet(), persoon).second)
        ids.push_back(persoon.idGet());
}

void ClsVerwantenLijst::verwijderZonderNummering()
{
    std::erase_if(personen, [](const auto& paar) { return paar.second.referentieNummering().primair == 0; });
    // The map has to be thinned out first, since bevat looks there.
    std::erase_if(ids, [this](std::uint32_t id) { return !bevat(id); });
}

void ClsVerwantenLijst::sorteer()
{
    std::vector<const ClsPersoon*> volgorde;
    for (const std::uint32_t id : ids)
        volgorde.push_back(&personen.at(id));
    std::stable_sort(volgorde.begin(), volgorde.end(), ClsVerwantschapVergelijken());
    std::transform(volgorde.begin(), volgorde.end(), ids.begin(), [](const ClsPersoon* p) { return p->idGet(); });
}

void ClsVerwantenLijst::leegmaken()
{
    ids.clear();
    personen.clear();
}

bool ClsVerwantschapVergelijken::operator()(const ClsPersoon* x, const ClsPersoon* y) const
{
    for (const auto nummering : {&ClsPersoon::referentieNummering, &ClsPersoon::tweedeNummering}) {
        const StructPersoonNummering &vanX = (x->*nummering)(), &vanY = (y->*nummering)();
        const ClsKinCode codeX(vanX.primair, vanX.secundair), codeY(vanY.primair, vanY.secundair);
        if (codeX != codeY)
            return ClsKinCodeVergelijken()(codeX, codeY);
    }
    if (const int verschil = NsDatum::vergelijkDatums(x->geboortevolgorde(), y->geboortevolgorde()))
        return verschil < 0;
    // Compared as signed numbers, so a value with the highest bit set comes before 0. A full tie
    // gives false both ways, and the stable sort then keeps the list order.
    return std::int32_t(x->geboortetijdGet()) < std::int32_t(y->geboortetijdGet());
}
