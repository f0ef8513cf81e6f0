#pragma once
#include "database/records/clsPersoon.h"
#include <vector>

class ClsDatabase;

// A person as seen from another person: the link, a copy of the person, and for partners the main data of the relation.
class ClsPersoonKoppeling
{
public:
    ClsPersoonKoppeling() = default;
    ClsPersoonKoppeling(const ClsKoppelingRecord& koppeling, const ClsPersoon& persoon)
        : koppeling(koppeling), persoon(persoon)
    {
    }

    QString soortTekst() const; // "[adoptie] " and its like, empty for a biological link
    QString verwantschapswoord(unsigned diepte, bool metSoort) const;
    QString relatievormTekst(bool werkwoord, bool hoofdletter) const;
    QString relatiegebeurtenisTekst(bool werkwoord, bool hoofdletter) const;
    std::uint32_t gebeurtenisdatum(const ClsDatabase& boom) const; // of the event that a witness link points at

    ClsKoppelingRecord koppeling;
    ClsPersoon persoon; // the linked person, as the calling thread may see it

    // Partners only.
    std::uint32_t relatieDatum = 0;
    std::uint32_t scheidingsDatum = 0;
    std::uint32_t relatievorm = 0;        // eRelatievorm
    std::uint32_t relatieGebeurtenis = 0; // whose date and place are given: 0 civil, 1 church, 2 banns
    std::uint32_t redenScheidingGegeven = 0;
    std::uint32_t relatieNotitie = 0;

    // Children of the current person of the main window only.
    std::uint32_t andereOuder = 0;
    std::uint32_t andereOuderSoort = 0;

    std::uint32_t relatiePlaats = 0;
    std::uint32_t scheidingsPlaats = 0;
};

// The persons linked to a person, in the order that the look-up gave them.
class ClsPersoonKoppelingen
{
public:
    int size() const { return static_cast<int>(lijst.size()); }
    int aantal() const { return size(); }
    bool isLeeg() const { return lijst.empty(); }
    void clear() { lijst.clear(); }
    ClsPersoonKoppeling& operator[](int index) { return lijst[static_cast<std::size_t>(index)]; }
    const ClsPersoonKoppeling& operator[](int index) const { return lijst[static_cast<std::size_t>(index)]; }
    void voegToe(const ClsPersoonKoppeling& element) { lijst.push_back(element); }

    // While a look-up fills the list it stands in order of person id; only then do these two work.
    void voegGesorteerdToe(const ClsPersoonKoppeling& element);
    bool bevatPersoon(std::uint32_t persoonId) const;

    template <class Vergelijker> void sorteer(Vergelijker vergelijker);

    auto begin() { return lijst.begin(); }
    auto end() { return lijst.end(); }
    auto begin() const { return lijst.begin(); }
    auto end() const { return lijst.end(); }

private:
    std::vector<ClsPersoonKoppeling> lijst;
};
