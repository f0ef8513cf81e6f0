#pragma once
#include "database/records/clsPersoonKoppeling.h"
#include <map>
#include <unordered_set>

class ClsDatabase;

// How alike two things are: how many values took part, and the sum of their scores, each from 0 to 1.
struct StructOvereenkomst {
    int aantal = 0;
    double score = 0;

    StructOvereenkomst& operator+=(const StructOvereenkomst& ander)
    {
        aantal += ander.aantal;
        score += ander.score;
        return *this;
    }
    // True when the average reaches the threshold, supposing that `nogTeGaan` further values all agree.
    bool haalt(double drempel, int nogTeGaan = 0) const
    {
        return (score + nogTeGaan) / (aantal + nogTeGaan) >= drempel;
    }
};

// Looks for impossible and doubtful data of persons; the settings of the section "Check" choose for which. Its caller
// makes one for each run, on the main thread. It only reads the tree, except that the age rules can mark a person as
// deceased. Every check answers an empty text when all is well.
class ClsControleerGegevens
{
public:
    explicit ClsControleerGegevens(ClsDatabase& boom);

    // ---- clsControleerGegevens.cpp: one person against its own dates and those of its family

    // The description of the person and a line for each finding, all ended by CR LF.
    QString controleerPersoon(std::uint32_t id);
    static bool isIetsGekozen(); // else no finding says nothing about a person

    // ---- clsControleerGegevensLeeftijd.cpp: who must have died by now

    QString controleerLeeftijd(const ClsPersoon& persoon); // one line at most
    QString markeerAlsOverleden(const ClsPersoon& persoon, const QString& label, const QString& waarde);

    // ---- clsControleerGegevensGelijk.cpp: one person entered twice

    // The seven values by which persons are compared. Who compares many pairs looks them up once for each person.
    struct Kenmerken {
        QString achternaam, voornaam, geboorteplaats, overlijdensplaats;
        unsigned geslacht = 0;
        int geboortejaar = 0, overlijdensjaar = 0;
    };
    Kenmerken kenmerken(const ClsPersoon& persoon) const;
    // False when not even equal relatives could lift the pair to the threshold.
    bool kunnenGelijkZijn(const Kenmerken& a, const Kenmerken& b, double drempel) const;
    QString controleerMogelijkGelijk(std::uint32_t id1, std::uint32_t id2, double drempel) const;
    StructOvereenkomst vergelijkPersonen(const Kenmerken& a, const Kenmerken& b) const;
    StructOvereenkomst vergelijkTekst(const QString& a, const QString& b) const;
    static StructOvereenkomst vergelijkWaarde(std::uint32_t a, std::uint32_t b);
    StructOvereenkomst vergelijkDatum(int jaarA, int jaarB) const;
    StructOvereenkomst vergelijkKoppelingen(const ClsPersoonKoppelingen& a, const ClsPersoonKoppelingen& b) const;

    // ---- clsControleerGegevensLus.cpp: persons who are their own ancestors

    QString controleerKwartierlus(std::uint32_t id);
    bool isGemeldInLus(std::uint32_t id) const { return lusPersonen.contains(id); }
    // One walk over all links. Nobody outside the answer lies on a loop; in a sound tree it is empty.
    std::unordered_set<std::uint32_t> zoekVerdachtenVanLus() const;

    QString omschrijving(const ClsPersoon& persoon) const; // as every finding names a person
    static inline const QString regeleinde = QStringLiteral("\r\n");

private:
    static bool isUitgesloten(const ClsPersoon& persoon);
    std::map<std::uint32_t, std::int32_t> zoekVoorouders(std::uint32_t id) const; // with their pedigree numbers
    std::unordered_set<std::uint32_t> zoekNakomelingen(std::uint32_t id) const;

    ClsDatabase& boom;
    std::unordered_set<std::uint32_t> lusPersonen; // named in the report of a loop
    const int jaarbereik;                          // years this far apart score 0
    const double scoreOntbrekend;                  // of a value that only one of the two has
};
