#include "database/clsPersonenLijst.h"
#include "database/records/clsPersoon.h"
#include "platform/diagnose.h"
#include "platform/uitzondering.h"
#include <algorithm>

ClsPersonenLijst::ClsPersonenLijst() = default;
ClsPersonenLijst::~ClsPersonenLijst() = default;

void ClsPersonenLijst::reserveer(std::size_t aantal)
{
    lijst.reserve(aantal);
    opId.reserve(aantal);
}

bool ClsPersonenLijst::voegToe(std::unique_ptr<ClsPersoon> persoon)
{
    const std::uint32_t id = persoon->idGet();
    const std::unique_lock vast(persoonslot);
    const auto [plaats, isNieuw] = opId.try_emplace(id, std::move(persoon));
    if (!isNieuw)
        return false;
    lijst.push_back(plaats->second.get());
    hoogsteId = hoogsteId ? std::max(hoogsteId, id) : 0;
    return true;
}

void ClsPersonenLijst::wijzig(const ClsPersoon& persoon)
{
    const std::unique_lock vast(persoonslot);
    if (const auto gevonden = opId.find(persoon.idGet()); gevonden != opId.end())
        *gevonden->second = persoon;
}

void ClsPersonenLijst::wis()
{
    const std::scoped_lock vast(slot);
    weergave.clear();
    lijst.clear();
    const std::unique_lock vasteKaart(persoonslot);
    opId.clear();
    hoogsteId = 0;
}

ClsPersoon* ClsPersonenLijst::zoek(std::uint32_t id) const
{
    const std::shared_lock vast(persoonslot);
    const auto gevonden = opId.find(id);
    return gevonden == opId.end() ? nullptr : gevonden->second.get();
}

ClsPersoon ClsPersonenLijst::geefKopie(std::uint32_t id) const
{
    const std::shared_lock vast(persoonslot);
    const auto gevonden = opId.find(id);
    return gevonden == opId.end() ? ClsPersoon() : *gevonden->second;
}

std::uint32_t ClsPersonenLijst::volgendeId() const
{
    if (hoogsteId == 0)
        for (const ClsPersoon* persoon : lijst)
            hoogsteId = std::max(hoogsteId, persoon->idGet());
    return hoogsteId + 1;
}

int ClsPersonenLijst::aantal() const
{
    const std::scoped_lock vast(slot);
    return static_cast<int>(weergave.size());
}

ClsPersoon* ClsPersonenLijst::operator[](std::uint32_t positie) const
{
    const std::scoped_lock vast(slot);
    if (positie >= weergave.size()) {
        const QString fout = QStringLiteral("Onjuiste positie in ClsGenericList[]");
        Diagnose::fout(fout);
        throw Exception(fout);
    }
    return weergave[positie];
}

void ClsPersonenLijst::leesVolgorde(std::vector<std::uint32_t>& ids) const
{
    const std::scoped_lock vast(slot);
    ids.resize(weergave.size());
    std::transform(weergave.begin(), weergave.end(), ids.begin(), [](const ClsPersoon* p) { return p->idGet(); });
}

void ClsPersonenLijst::kopieerLijst()
{
    const std::scoped_lock vast(slot);
    weergave = lijst;
}

void ClsPersonenLijst::wisNummers()
{
    const std::unique_lock vast(persoonslot);
    for (ClsPersoon* persoon : lijst)
        persoon->wisNummering();
}

void ClsPersonenLijst::zetNummer(const ClsPersoon& persoon, std::int64_t nummer)
{
    const std::unique_lock vast(persoonslot);
    if (const auto gevonden = opId.find(persoon.idGet()); gevonden != opId.end())
        gevonden->second->zetNummer(nummer);
}
