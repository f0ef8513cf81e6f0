#pragma once
#include "database/clsPersoonVergelijk.h"
#include <cstdint>
#include <memory>
#include <mutex>
#include <shared_mutex>
#include <unordered_map>
#include <unordered_set>
#include <vector>

// The persons of a tree. One list owns a ClsPersoon for each of them; beside it stands a view: all persons or
// those that the user selected. Both are kept in the order of ClsPersoonVergelijk. `aantal` and `[]` go over the view;
// whoever needs every person of the tree takes `alleIds` or `allePersonen`.
//
// Ids, counts, positions and copies are for every thread. Pointers, and all changes, are for the thread that changes
// the tree.
class ClsPersonenLijst
{
public:
    explicit ClsPersonenLijst(const ClsDatabase& stamboom);
    ~ClsPersonenLijst();
    ClsPersonenLijst(const ClsPersonenLijst&) = delete;
    ClsPersonenLijst& operator=(const ClsPersonenLijst&) = delete;

    // ---- clsPersonenLijst.cpp: what doesn't rest on the order

    void reserveer(std::size_t aantal);
    // At the end of the list, for filling it; `sorteer` follows. A second person with the same id is not taken: false.
    bool voegToe(std::unique_ptr<ClsPersoon> persoon);
    // The listed person with this id gets new data and stays where he stands, for changing many; `sorteer` follows.
    void wijzig(const ClsPersoon& persoon);
    void wis();
    ClsPersoon* zoek(std::uint32_t id) const;     // the list's own person, or null; void after its next change
    ClsPersoon geefKopie(std::uint32_t id) const; // unfiltered; id 0 when there is none. For every thread
    std::uint32_t volgendeId() const;             // the highest id plus 1
    bool bevat(std::uint32_t id) const;
    int aantalPersonen() const;
    std::vector<std::uint32_t> alleIds() const; // of all persons in the order of the list, as they are at this moment
    const std::vector<ClsPersoon*>& allePersonen() const;
    int aantal() const;                                             // of the view
    ClsPersoon* operator[](std::uint32_t positie) const;            // in the view; raises past its end
    void leesVolgorde(std::vector<std::uint32_t>& ids) const;       // the view, for who shows it
    void kopieerLijst();                                            // the view becomes all persons
    void wisNummers();                                              // of every person, relative to the reference person
    void zetNummer(const ClsPersoon& persoon, std::int64_t nummer); // of the listed person with that id

    // ---- clsPersonenLijstVolgorde.cpp: what does

    void sorteer(bool vernieuwWeergave);
    // In both lists, in place of the one that has its id. Who reads meanwhile finds the old person or the new one.
    void plaatsInSortering(std::unique_ptr<ClsPersoon> persoon);
    // Puts these persons where they belong now that what the order rests on has changed for them.
    void herplaats(const std::unordered_set<std::uint32_t>& ids);
    // Takes the person out of both lists and frees it. The list still has the old values at this moment.
    void verwijder(const ClsPersoon& persoon);
    int positie(const ClsPersoon& persoon) const; // where it belongs in the view; -1 in an empty one
    int positieVan(std::uint32_t id) const;       // -1 when it isn't in the view
    void verwijderUitSelectie(const ClsPersoon& persoon);
    void zorgInSelectie(const ClsPersoon& persoon);
    void leegSelectie();
    void selecteer(const std::vector<std::uint32_t>& ids); // the view becomes these persons

    // ---- clsPersonenLijstLezen.cpp: through the privacy filter

    ClsPersoon leesPersoon(std::uint32_t id) const; // a copy as the calling thread may see it; id 0 when there is none
    bool positieVanId(std::uint32_t id) const;      // the calling thread may see the person and it stands in the view

private:
    void haalUitLijsten(const ClsPersoon* persoon);

    const ClsDatabase& boom;
    const ClsPersoonVergelijk volgorde;

    // A change holds both mutexes, `slot` first; either of them is therefore enough to read a person. Reading by id
    // takes only the shared one, so that readers don't wait for each other or for a sort.
    mutable std::mutex slot; // of the two lists
    std::vector<ClsPersoon*> lijst, weergave;
    mutable std::shared_mutex persoonslot; // of the persons themselves and the way to them
    std::unordered_map<std::uint32_t, std::unique_ptr<ClsPersoon>> opId;
    mutable std::uint32_t hoogsteId = 0; // 0: to be found again
};
