#pragma once
#include "storage/clsBestandbasis.h"
#include "storage/recordrij.h"
#include <functional>
#include <optional>
#include <type_traits>
#include <vector>

// A sorted look-up file, held whole in memory and written whole: after each change in mode 1, by `bewaar` in mode 0.
// The file on disk is always the old one or the new one, complete. Every operation takes the file's mutex; who walks
// over entries while other threads may change them holds it with a clsLock. This base does the work for every type.
class ClsIndexbestand : public ClsBestandbasis
{
public:
    std::uint32_t aantal() const;
    bool leesIndexbestand(); // false: unreadable; a failing disk raises
    // False when refused or when the disk fails: the file then stays the old one, and memory keeps the change until a
    // later save. Without force nothing is written in mode 0.
    bool bewaarIndexbestand(bool gedwongen);
    bool isBewaard() const; // in mode 1; false after a save that failed
    // Why the last save that failed did, for `metReden`. Taking the change back doesn't wipe it.
    int schrijffout() const { return foutnummer; }

    bool maakAan() override;
    std::uint32_t bestandsgrootte() override;
    void sluit() override; // the entries stay in memory
    void bewaar() override { bewaarIndexbestand(true); }
    void zetModus(int nieuweModus) override;
    void zetTerug() override;
    void initialiseer(const QString& pad) override; // no entries until `leesIndexbestand`

    // Removing: position -1 (a key that was not found) and positions past the end answer false.
    bool verwijderRecordUitIndexbestand(std::int32_t positie, bool opslaan);
    bool verwijderRecordUitIndexbestand(std::uint32_t eerste, std::uint32_t einde, bool opslaan); // without `einde`
    bool verwijderRecordOpPositie(std::int32_t positie, bool opslaan)
    {
        return verwijderRecordUitIndexbestand(positie, opslaan);
    }
    bool verwijderBereik(std::uint32_t eerste, std::uint32_t einde, bool opslaan)
    {
        return verwijderRecordUitIndexbestand(eerste, einde, opslaan);
    }

    // For rebuilding: room for this many entries, new ones zero, to be filled by position and then sorted. Not 0.
    bool zetAantal(std::uint32_t aantal);

    // Changes made while it lives are written once, when the last one ends: one save for a link and its reverse.
    class Bundel
    {
    public:
        explicit Bundel(ClsIndexbestand& bestand);
        ~Bundel();
        Bundel(const Bundel&) = delete;
        Bundel& operator=(const Bundel&) = delete;

    private:
        ClsIndexbestand& bestand;
        clsLock vast;
    };

    // Like a bundle, but it holds no mutex and the changes count as saved meanwhile, so that records can be added to
    // the data file under it. Only for entries that a failing disk may keep in memory until the next save.
    class Uitstel
    {
    public:
        explicit Uitstel(ClsIndexbestand& bestand);
        ~Uitstel();
        Uitstel(const Uitstel&) = delete;
        Uitstel& operator=(const Uitstel&) = delete;

    private:
        ClsIndexbestand& bestand;
        const bool actief;
    };

    mutable std::recursive_mutex bestandsmutex;

protected:
    // Positive when the first sorts after the second, negative when before, 0 when equal.
    using Vergelijking = std::function<int(const void*, const void*)>;
    ClsIndexbestand(const QString& naam, eKwistelbestand soort, int modus, int recordbytes, Vergelijking volgorde);

    void* ingang(std::uint32_t positie) const; // raises past the end
    void* ingangZonderControle(std::uint32_t positie) const { return records[positie]; }
    std::int32_t zoekEerste(const void* sleutel, const Vergelijking& vergelijk) const;
    std::uint32_t zoekPlaats(const void* sleutel, const Vergelijking& vergelijk) const;
    std::int32_t voegIn(const void* record, const Vergelijking& vergelijk);
    void zetOpPlaats(const void* record, std::uint32_t positie);
    bool voegVeelToe(const void* nieuwe, std::size_t aantal);
    bool vervangDoor(const void* nieuwe, std::size_t aantal);
    bool verwijderAls(const std::function<bool(const void*)>& weg); // one save, also when nothing went
    void sorteer(const Vergelijking& vergelijk);
    const Vergelijking volgorde; // of the file

private:
    void schrijfBestand();

    Recordrij records;
    int bundels = 0;
    bool wachtOpBundel = false; // a save that a bundle holds back
    std::atomic<int> foutnummer = 0;
    bool achterstallig = false; // the file on disk lacks changes: in mode 0, and after a save that failed
};

template <class T> class ClsBestandMetIndexrecords : public ClsIndexbestand
{
    static_assert(std::is_trivially_copyable_v<T>, "entries are stored as they lie in memory");

public:
    // A key is an entry of which only the compared fields are filled.
    using Vergelijker = int (*)(const T& sleutel, const T& ingang);

    // `sleutel` finds entries by key; `records` is the order of the file.
    ClsBestandMetIndexrecords(const QString& naam, eKwistelbestand soort, Vergelijker sleutel, Vergelijker records,
                              int modus)
        : ClsIndexbestand(naam, soort, modus, sizeof(T), los(records)), vergelijkSleutel(sleutel)
    {
    }

    // The reference is good until the next insertion or removal. What is changed through it is saved by
    // `bewaarIndexbestand(false)`.
    T& operator[](std::uint32_t positie) { return *static_cast<T*>(ingang(positie)); }
    const T& operator[](std::uint32_t positie) const { return *static_cast<const T*>(ingang(positie)); }
    T* geefRecord(std::uint32_t positie) { return static_cast<T*>(ingangZonderControle(positie)); } // no bounds check

    // The first entry equal to the key, or -1.
    std::int32_t bepaalPositieInIndexbestand(const T& sleutel, Vergelijker vergelijk) const
    {
        return zoekEerste(&sleutel, los(vergelijk));
    }
    std::int32_t zoekPositie(const T& sleutel) const { return bepaalPositieInIndexbestand(sleutel, vergelijkSleutel); }
    // The first equal entry, or else the place where the key belongs.
    std::uint32_t bepaalInTeVoegenPositieInIndexbestand(const T& sleutel, Vergelijker vergelijk) const
    {
        return zoekPlaats(&sleutel, los(vergelijk));
    }
    // A copy of the first entry equal to the key; safe while other threads change the file.
    std::optional<T> zoekIngang(const T& sleutel, Vergelijker vergelijk) const
    {
        const clsLock vast(bestandsmutex);
        const std::int32_t positie = bepaalPositieInIndexbestand(sleutel, vergelijk);
        if (positie < 0)
            return std::nullopt;
        return *static_cast<const T*>(ingangZonderControle(static_cast<std::uint32_t>(positie)));
    }
    std::optional<T> zoekIngang(const T& sleutel) const { return zoekIngang(sleutel, vergelijkSleutel); }
    // Copies of all entries equal to the key, in file order; safe while other threads change the file.
    std::vector<T> leesGelijke(const T& sleutel, Vergelijker vergelijk) const
    {
        const clsLock vast(bestandsmutex);
        std::vector<T> gevonden;
        for (std::uint32_t i = zoekPlaats(&sleutel, los(vergelijk)), n = aantal(); i < n; ++i) {
            const T& record = *static_cast<const T*>(ingangZonderControle(i));
            if (vergelijk(sleutel, record) != 0)
                break;
            gevonden.push_back(record);
        }
        return gevonden;
    }

    std::vector<T> leesAlle() const
    {
        return leesGelijke(T(), [](const T&, const T&) { return 0; });
    }

    // Inserts the entry at its place, before its equals, and saves; answers its position, or -1 when refused.
    std::int32_t voegIndexRecordToe(const T& record, Vergelijker vergelijk) { return voegIn(&record, los(vergelijk)); }
    std::int32_t voegIndexRecordToe(const T& record) { return voegIndexRecordToe(record, vergelijkSleutel); }
    // Stores the entry in the place of another; nothing moves and nothing is saved. See `zetAantal`.
    void voegIndexRecordToe(const T& record, std::uint32_t positie) { zetOpPlaats(&record, positie); }
    // Adds many entries with one sort and one save.
    bool voegIndexrecordsToe(const std::vector<T>& nieuwe) { return voegVeelToe(nieuwe.data(), nieuwe.size()); }
    // These entries in place of all there are, with one sort and one save. Equal ones keep their order.
    bool vervangAlle(const std::vector<T>& nieuwe) { return vervangDoor(nieuwe.data(), nieuwe.size()); }

    bool verwijderRecord(const T& sleutel, bool opslaan)
    {
        const clsLock vast(bestandsmutex);
        return verwijderRecordUitIndexbestand(zoekPositie(sleutel), opslaan);
    }

    // Without an order the file's own is restored. Saves nothing.
    void sorteerIndex() { sorteer(volgorde); }
    void sorteerIndex(Vergelijker vergelijk) { sorteer(los(vergelijk)); }

protected:
    static Vergelijking los(Vergelijker vergelijk)
    {
        return [vergelijk](const void* a, const void* b) {
            return vergelijk(*static_cast<const T*>(a), *static_cast<const T*>(b));
        };
    }

    const Vergelijker vergelijkSleutel;
};
