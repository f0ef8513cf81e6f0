#pragma once
#include "templates/sets/clsSjabloonPersoonData.h"
#include "templates/sets/setindex.h"
#include <array>
#include <memory>
#include <optional>
#include <vector>

// The sets that a template defines, fills, sorts and walks. A run keeps them by name in a ClsSjabloonSetContainer; only
// its report thread uses them.

enum eSetsoort : int { setAlgemeen = 0, setDialoogitems = 3, setDialoogTabbladen = 4, setEvents = 5, setPersonen = 6 };

enum eSetresultaat : int {
    srNaamBestaatAl = -1,
    srAlAanwezig = 0,
    srNietAanwezig = 1,
    srToegevoegd = 2,
    srOnbekendeNaam = 3,
    srSetVerwijderd = 4,
    srVervangen = 5,
    srGeweigerd = 6,
    srVerwijderd = 7,
    srGeheugen = 8
};

// Up to three keys, each a token id and 0 for none. Bit n of the mask reverses key n.
struct Setvolgorde {
    Setvolgorde(); // the order of insertion
    std::array<int, 3> sleutels{};
    unsigned omgekeerd = 0;
};

class ClsSjabloonSetBasis
{
public:
    virtual ~ClsSjabloonSetBasis() = default;
    virtual int aantal() const = 0;
    virtual void maakLeeg() = 0; // the keys stay

    const Setvolgorde& volgorde() const { return orde; }
    virtual void zetVolgorde(const Setvolgorde& nieuw) { orde = nieuw; }
    void zetSorteerSleutel(int sleutel); // the first key only

    const eSetsoort soort;
    const bool uniek;

protected:
    ClsSjabloonSetBasis(eSetsoort soort, bool uniek) : soort(soort), uniek(uniek) {}
    Setvolgorde orde;
};

// A dated text in a set.
struct ClsSjabloonEvent {
    std::uint32_t datum = 0;
    QString tekst;
};

// A set that is sorted by keys and searched by identity. It sorts only when somebody asks for positions, and then only
// what was added since; searching goes through a hash table and leaves the order alone.
template <class T> class ClsSjabloonSet : public ClsSjabloonSetBasis
{
public:
    // Far more than any report needs; a template that goes on adding must not use up the memory.
    static constexpr int maximumAantal = 4'000'000;

    struct Plaats {
        std::shared_ptr<T> element;
        std::uint32_t volgnummer; // how many elements the set had once this one was in
        std::size_t kenmerk;      // hash of the element's identity
    };

    int aantal() const override { return int(rij.size()); }
    void maakLeeg() override;
    void zetVolgorde(const Setvolgorde& nieuw) override;
    // Elements, insertion numbers and keys of another set; whether this one is unique stays as it is.
    void neemOver(const ClsSjabloonSet& ander);

    eSetresultaat voegToe(T element);
    eSetresultaat verwijder(const T& element); // every equal one
    const T* zoek(const T& element);           // null when absent
    T* zoekOmTeWijzigen(const T& element);     // its identity must stay
    int volgnummerVan(const T& element);       // the insertion number; 0 when absent
    int ordenummerVan(const T& element);       // the position from 1; 0 when absent

    // These see the set in the order of its keys. Indexes count from 0.
    void sorteer();
    const T* element(int index); // null when out of range
    eSetresultaat vervangOp(int index, T element);
    int knipNa(const T& element); // both answer the number of elements removed
    int knipVoor(const T& element);
    // The elements as they are now, for a walk; what happens to the set later doesn't reach it. Nothing is copied.
    QList<Plaats> momentopname();

    // By the keys: below 0, 0 or above 0.
    virtual int vergelijkElementen(const T& a, const T& b) const = 0;

protected:
    using ClsSjabloonSetBasis::ClsSjabloonSetBasis;
    virtual int vergelijkNatuurlijk(const T& a, const T& b) const = 0; // 0: the same element
    virtual std::size_t kenmerkVan(const T& element) const = 0;
    void vergeetIndex() { index.reset(); }

    QList<Plaats> rij;

private:
    bool opInvoegvolgorde() const;
    bool komtVoor(const Plaats& a, const Plaats& b) const;
    const Plaats* vind(const T& element);
    const Plaats* vindInIndex(std::size_t kenmerk, const T& element) const;
    void neemOpInIndex(const Plaats& plaats);
    int knip(qsizetype van, qsizetype tot);

    qsizetype gesorteerd = 0;              // so many at the front of `rij` stand in order
    bool verouderd = false;                // keys changed or a duplicate may have come in, and nobody has looked since
    std::optional<Setindex<Plaats>> index; // made by the first search in a larger set
};
extern template class ClsSjabloonSet<ClsSjabloonPersoonData>;
extern template class ClsSjabloonSet<ClsSjabloonEvent>;

class ClsDatabase;

class ClsSjabloonSetPersonen : public ClsSjabloonSet<ClsSjabloonPersoonData>
{
public:
    // The tree has the texts that the set is sorted by.
    explicit ClsSjabloonSetPersonen(const ClsDatabase& boom, bool uniek = false)
        : ClsSjabloonSet(setPersonen, uniek), boom(boom)
    {
    }
    int vergelijkElementen(const ClsSjabloonPersoonData& a, const ClsSjabloonPersoonData& b) const override;
    void nummerOpVolgorde(); // each element's position becomes its `volgnummer`

protected:
    virtual std::uint32_t identiteit(const ClsSjabloonPersoonData& persoon) const { return persoon.idGet(); }

private:
    int vergelijkNatuurlijk(const ClsSjabloonPersoonData& a, const ClsSjabloonPersoonData& b) const override;
    std::size_t kenmerkVan(const ClsSjabloonPersoonData& persoon) const override { return identiteit(persoon); }
    int vergelijkOp(int sleutel, const ClsSjabloonPersoonData& a, const ClsSjabloonPersoonData& b) const;

    const ClsDatabase& boom;
};

// Partners: the same person in another relation is another element.
class ClsSjabloonSetRelaties : public ClsSjabloonSetPersonen
{
public:
    using ClsSjabloonSetPersonen::ClsSjabloonSetPersonen;

private:
    std::uint32_t identiteit(const ClsSjabloonPersoonData& partner) const override
    {
        return partner.koppeling.relatieId;
    }
};

class ClsSjabloonSetEvents : public ClsSjabloonSet<ClsSjabloonEvent>
{
public:
    explicit ClsSjabloonSetEvents(bool uniek = false) : ClsSjabloonSet(setEvents, uniek) {}
    int vergelijkElementen(const ClsSjabloonEvent& a, const ClsSjabloonEvent& b) const override;

private:
    int vergelijkNatuurlijk(const ClsSjabloonEvent& a, const ClsSjabloonEvent& b) const override;
    std::size_t kenmerkVan(const ClsSjabloonEvent& event) const override;
};
