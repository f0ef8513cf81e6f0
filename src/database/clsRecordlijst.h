#pragma once
#include "storage/clsGenericList.h"
#include <memory>
#include <mutex>
#include <shared_mutex>

// All facts or all media of the open tree in memory, by id and in the order of their comparer. The list owns them.
// Other threads may take copies at any time; the rest belongs to the thread that changes the tree.
template <class T, class Vergelijk> class ClsRecordlijst : public ClsGenericList<T>
{
    using Lijst = ClsGenericList<T>;

public:
    ClsRecordlijst() = default;
    ~ClsRecordlijst() { Lijst::leegmaken(true); }

    T geefKopie(std::uint32_t id) const
    {
        const std::shared_lock vast(slot);
        return Lijst::geefKopie(id);
    }
    // At its place in the order, instead of the one that has its id.
    void plaats(const T& record)
    {
        auto nieuw = std::make_unique<T>(record);
        const std::unique_lock vast(slot);
        if (const T* oud = Lijst::zoek(record.idGet()))
            Lijst::remove(oud, Vergelijk(), true);
        if (ordeUitgesteld)
            Lijst::voegToe(nieuw.release());
        else
            Lijst::insert(nieuw.release(), Vergelijk());
    }
    // The record with this id gets new data and stays where it stands, for changing many; `herstelOrde` follows.
    void wijzig(const T& record)
    {
        const std::unique_lock vast(slot);
        if (T* eigen = Lijst::zoek(record.idGet()))
            *eigen = record;
    }
    void verwijder(std::uint32_t id)
    {
        const std::unique_lock vast(slot);
        if (const T* oud = Lijst::zoek(id))
            Lijst::remove(oud, Vergelijk(), true);
    }

    // While the order is put off new records go to the end. See Bulkwijziging.
    void stelOrdeUit() { ordeUitgesteld = true; }
    void herstelOrde()
    {
        const std::unique_lock vast(slot);
        ordeUitgesteld = false;
        Lijst::sorteer(Vergelijk());
    }

private:
    mutable std::shared_mutex slot;
    bool ordeUitgesteld = false;
};
