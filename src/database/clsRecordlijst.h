#pragma once
#include "services/nsKwistel.h"
#include "storage/clsGenericList.h"
#include <memory>
#include <mutex>
#include <shared_mutex>

class ClsDatabase;

// All facts or all media of a tree in memory, by id and in the order of their comparer, which looks up texts in the
// tree. The list owns them. Every thread may ask for copies and counts; pointers and changes are for the thread that
// changes the tree.
template <class T, class Vergelijk> class ClsRecordlijst : private ClsGenericList<T>
{
    using Lijst = ClsGenericList<T>;

public:
    explicit ClsRecordlijst(const ClsDatabase& stamboom) : boom(stamboom) {}
    ~ClsRecordlijst() { Lijst::leegmaken(true); }

    // ---- for every thread

    T geefKopie(std::uint32_t id) const
    {
        const std::shared_lock vast(slot);
        return Lijst::geefKopie(id);
    }
    std::vector<T> geefKopieen() const // in the order of the list
    {
        const std::shared_lock vast(slot);
        std::vector<T> kopieen;
        kopieen.reserve(Lijst::aantal());
        for (auto record = Lijst::begin(); record != Lijst::end(); ++record)
            kopieen.push_back(**record);
        return kopieen;
    }
    bool bevat(std::uint32_t id) const
    {
        const std::shared_lock vast(slot);
        return Lijst::bevat(id);
    }
    std::uint32_t aantal() const
    {
        const std::shared_lock vast(slot);
        return Lijst::aantal();
    }

    // ---- for the thread that changes the tree; a pointer is valid until the next change

    const T* zoek(std::uint32_t id) const { return eigen().zoek(id); }
    const T* operator[](std::uint32_t positie) const { return eigen()[positie]; }
    auto begin() const { return eigen().begin(); }
    auto end() const { return eigen().end(); }
    std::uint32_t volgendeId() const { return eigen().volgendeId(); }

    // The whole content in one step. Of two records with one id the later stays: a full disk may have kept an earlier
    // one that was taken back.
    void vervang(const std::vector<T>& records)
    {
        const std::unique_lock vast(slot);
        Lijst::leegmaken(true);
        Lijst::reserveer(std::uint32_t(records.size()));
        for (const T& record : records) {
            if (T* eerder = Lijst::zoek(record.idGet()))
                *eerder = record;
            else
                Lijst::voegToe(new T(record));
        }
        Lijst::sorteer(Vergelijk(boom));
    }
    // At its place in the order, instead of the one that has its id.
    void plaats(const T& record) { plaats(std::make_unique<T>(record)); }
    void plaats(std::unique_ptr<T> nieuw)
    {
        const std::unique_lock vast(slot);
        if (const T* oud = Lijst::zoek(nieuw->idGet()))
            Lijst::remove(oud, Vergelijk(boom), true);
        if (ordeUitgesteld)
            Lijst::voegToe(nieuw.release());
        else
            Lijst::insert(nieuw.release(), Vergelijk(boom));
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
            Lijst::remove(oud, Vergelijk(boom), true);
    }

    // While the order is put off new records go to the end. See Bulkwijziging.
    void stelOrdeUit() { ordeUitgesteld = true; }
    void herstelOrde() // also after a change of what the comparer sorts by
    {
        const std::unique_lock vast(slot);
        ordeUitgesteld = false;
        Lijst::sorteer(Vergelijk(boom));
    }

private:
    const Lijst& eigen() const
    {
        Q_ASSERT(isEigenaarthread());
        return *this;
    }

    const ClsDatabase& boom;
    mutable std::shared_mutex slot;
    bool ordeUitgesteld = false;
};
