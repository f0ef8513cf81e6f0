/*
 * Stores the persons of the tree and gives them out by id, by position or as a copy. opId owns the
 * objects, while lijst and weergave hold bare pointers to the same ones, so a pointer must be out
 * of both before its owner lets go. What changes persons here locks `slot` and then `persoonslot`;
 * the same order everywhere keeps two threads from waiting for each other.
 */
#include "database/clsPersonenLijst.h"
#include "database/records/clsPersoon.h"
#include "platform/diagnose.h"
#include "platform/uitzondering.h"
#include "services/nsKwistel.h"
#include <algorithm>

namespace
{
std::vector<std::uint32_t> idsVan(const std::vector<ClsPersoon*>& personen)
{
    std::vector<std::uint32_t> ids(personen.size());
    std::transform(personen.begin(), personen.end(), ids.begin(), [](const ClsPersoon* p) { return p->idGet(); });
    return ids;
}
} // namespace

ClsPersonenLijst::ClsPersonenLijst(const ClsDatabase& stamboom) : boom(stamboom), volgorde(stamboom) {}
ClsPersonenLijst::~ClsPersonenLijst() = default;

void ClsPersonenLijst::reserveer(std::size_t aantal)
{
    const std::scoped_lock lijsten(slot);
    const std::unique_lock vast(persoonslot);
    lijst.reserve(aantal);
    opId.reserve(aantal);
}

bool ClsPersonenLijst::voegToe(std::unique_ptr<ClsPersoon> persoon)
{
    const std::uint32_t id = persoon->idGet();
    const std::scoped_lock lijsten(slot);
    const std::unique_lock vast(persoonslot);
    // With a known id nothing is moved: the listed person stays, and the new one is freed when
    // this function returns.
    const auto [plaats, isNieuw] = opId.try_emplace(id, std::move(persoon));
    if (!isNieuw)
        return false;
    lijst.push_back(plaats->second.get());
    // Raised only when it is known. A 0 stays 0, since somebody already listed may have a higher
    // id than the new person. From 12, id 9 leaves 12 and id 15 makes it 15.
    hoogsteId = hoogsteId ? std::max(hoogsteId, id) : 0;
    return true;
}

void ClsPersonenLijst::wijzig(const ClsPersoon& persoon)
{
    const std::scoped_lock lijsten(slot);
    const std::unique_lock vast(persoonslot);
    // Written into the existing object, so that the pointers in both lists remain good. An unknown
    // id is ignored.
    if (const auto gevonden = opId.find(persoon.idGet()); gevonden != opId.end())
        *gevonden->second = persoon;
}

void ClsPersonenLijst::wis()
{
    const std::scoped_lock vast(slot);
    // The pointers go first, then the persons they point to.
    weergave.clear();
    lijst.clear();
    const std::unique_lock vasteKaart(persoonslot);
    opId.clear();
    hoogsteId = 0;
}

// Takes `persoonslot` itself, so it may be called with `slot` held but not with `persoonslot`
// held: that mutex can't be locked twice by one thread.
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
    // Copied while the lock is held, so no reader gets a person who is half changed.
    return gevonden == opId.end() ? ClsPersoon() : *gevonden->second;
}

bool ClsPersonenLijst::bevat(std::uint32_t id) const
{
    const std::shared_lock vast(persoonslot);
    return opId.contains(id);
}

int ClsPersonenLijst::aantalPersonen() const
{
    const std::shared_lock vast(persoonslot);
    return static_cast<int>(opId.size());
}

std::vector<std::uint32_t> ClsPersonenLijst::alleIds() const
{
    const std::scoped_lock vast(slot);
    return idsVan(lijst);
}

const std::vector<ClsPersoon*>& ClsPersonenLijst::allePersonen() const
{
    // The caller gets the list itself, which a lock released on return wouldn't protect; hence the
    // demand on the thread.
    Q_ASSERT(isEigenaarthread());
    return lijst;
}

std::uint32_t ClsPersonenLijst::volgendeId() const
{
    // With ids 3, 8 and 5 this finds 8 and the answer is 9; an empty list gives 1.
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
    Q_ASSERT(isEigenaarthread());
    const std::scoped_lock vast(slot);
    // The position is unsigned, so a -1 arrives as a very high number and is stopped here too.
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
    ids = idsVan(weergave);
}

void ClsPersonenLijst::kopieerLijst()
{
    const std::scoped_lock vast(slot);
    // Copies pointers, not persons, and takes over the order of the list.
    weergave = lijst;
}

void ClsPersonenLijst::wisNummers()
{
    const std::scoped_lock lijsten(slot);
    const std::unique_lock vast(persoonslot);
    for (ClsPersoon* persoon : lijst)
        persoon->wisNummering();
}

void ClsPersonenLijst::zetNummer(const ClsPersoon& persoon, std::int64_t nummer)
{
    const std::scoped_lock lijsten(slot);
    const std::unique_lock vast(persoonslot);
    if (const auto gevonden = opId.find(persoon.idGet()); gevonden != opId.end())
        gevonden->second->zetNummer(nummer);
}
