/*
 * Builds families in a test tree, a call for each person or marriage, and hands out person numbers
 * that later calls take as parents or partners. man and vrouw store the person first and then the
 * links to the parents, so parents have to be made before their children.
 */
#pragma once
#include "dates/clsDatum.h"
#include "hulp/testboom.h"

// A test tree in which families are quick to write down.
class Familieboom : public Testboom
{
public:
    std::uint32_t man(const char* naam, std::uint32_t vader = 0, std::uint32_t moeder = 0, int jaar = 0)
    {
        return kind(persoon(QString::fromUtf8(naam), {}, 1, jaar), vader, moeder);
    }
    std::uint32_t vrouw(const char* naam, std::uint32_t vader = 0, std::uint32_t moeder = 0, int jaar = 0)
    {
        return kind(persoon(QString::fromUtf8(naam), {}, 0, jaar), vader, moeder);
    }
    void ouder(std::uint32_t kindId, std::uint32_t ouderId, int soort = 0, std::uint32_t zekerheid = 0)
    {
        Database->voegKoppelingToe({kindId, ouderId, ktOuder, 0, soort, zekerheid}, true);
    }
    // The number of the relation is drawn first, because the link between the partners carries it
    // as well as the record. An einde of 0 means no divorce.
    void trouw(std::uint32_t a, std::uint32_t b, ClsDatum datum, ClsDatum einde = 0u)
    {
        ClsRelatieRecord relatie(Database->nieuwRelatieId());
        Database->voegKoppelingToe({a, b, ktPartner, relatie.relatieId}, true);
        relatie.persoon1 = a;
        relatie.persoon2 = b;
        relatie.burgerlijkDatum = datum.waarde();
        relatie.scheidingDatum = einde.waarde();
        Database->voegRelatieToe(relatie, false);
    }
    template <class Wijziging> void wijzig(std::uint32_t id, Wijziging wijziging)
    {
        // A copy, since schrijfPersoon wants the person as it was beside the changed one.
        const ClsPersoon oud = *Database->geefPersoonPointer(id);
        ClsPersoon nieuw = oud;
        wijziging(nieuw);
        Database->schrijfPersoon(oud, nieuw, false);
    }
    // Generations of a brother and a sister who have the next two: the paths double with each. Gives the last two.
    std::pair<std::uint32_t, std::uint32_t> inteelt(int generaties)
    {
        // Starts as 0 and 0, so the first two have no parents. Both of the next pair are made from
        // the old one before it is replaced; three generations give six persons.
        std::pair<std::uint32_t, std::uint32_t> paar;
        for (int i = 0; i < generaties; ++i)
            paar = {man("Broer", paar.first, paar.second), vrouw("Zus", paar.first, paar.second)};
        return paar;
    }

private:
    std::uint32_t kind(std::uint32_t id, std::uint32_t vader, std::uint32_t moeder)
    {
        // 0 stands for an unknown parent and gives no link.
        for (const std::uint32_t ouderId : {vader, moeder})
            if (ouderId)
                ouder(id, ouderId);
        return id;
    }
};
