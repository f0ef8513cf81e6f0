/*
 * Fills the tree of the template runner with a fixed family of eight and compares what templates
 * log about it. People and relations are made by member initializers, after the base class has
 * opened the tree, and the constructor body then links the children. Tests can change a person
 * with wijzig() and run a row of templates with controleer(), each a full run of its own.
 */
#pragma once
#include "dates/clsDatum.h"
#include "hulp/sjabloonproef.h"
#include "settings/nsInstellingen.h"
#include <QRegularExpression>

// A family to run templates over, starting with Jan.
//
//     Piet Vries x Ans Bakker
//                |
//     Els Vos x Jan Vries (living with) Mia Smit
//             |                    |
//         Kees, Lot          Tom (adopted)
class Sjabloonfamilie : public Sjabloonproef
{
public:
    using Id = std::uint32_t;
    // Members are initialized in the order of declaration, so that order decides who gets which
    // number.
    const Id jan = boom.persoon("Jan", "Vries", gsMan, 1850), piet = boom.persoon("Piet", "Vries", gsMan, 1820),
             ans = boom.persoon("Ans", "Bakker", gsVrouw, 1822), els = boom.persoon("Els", "Vos", gsVrouw, 1852),
             mia = boom.persoon("Mia", "Smit", gsVrouw, 1860), lot = boom.persoon("Lot", "Vries", gsVrouw, 1878),
             kees = boom.persoon("Kees", "Vries", gsMan, 1876), tom = boom.persoon("Tom", "Smit", gsOnbekend, 1890);
    // Must stay below the persons, whose numbers it uses.
    const Id huwelijk = relatie(jan, els, rvHuwelijk, ClsDatum(1, 5, 1875)),
             samen = relatie(jan, mia, rvSamenleven, ClsDatum(2, 6, 1888));

    // Kees carries the number of the marriage and Lot does not, so templates meet children with
    // and without a known family.
    Sjabloonfamilie()
    {
        start = jan;
        kind(jan, {piet, ans});
        kind(kees, {jan, els}, huwelijk);
        kind(lot, {jan, els});
        kind(tom, {jan, mia}, samen, ksAdoptief);
    }

    void kind(Id wie, std::initializer_list<Id> ouders, Id gezin = 0, int soort = ksBiologisch)
    {
        // One link for each parent: Kees gets one from Jan and one from Els, both with the same
        // family number.
        for (const Id ouder : ouders)
            boom->voegKoppelingToe({ouder, wie, ktKind, gezin, soort}, true);
    }
    Id relatie(Id a, Id b, eRelatievorm vorm, ClsDatum datum)
    {
        ClsRelatieRecord nieuw(boom->nieuwRelatieId());
        nieuw.persoon1 = a;
        nieuw.persoon2 = b;
        nieuw.typeSet(vorm);
        nieuw.burgerlijkDatum = datum.waarde();
        // Link and record share the number taken from the tree above; that is how the one leads to
        // the other.
        boom->voegKoppelingToe({a, b, ktPartner, nieuw.relatieId}, true);
        boom->voegRelatieToe(nieuw, false);
        return nieuw.relatieId;
    }
    void wijzig(Id id, const std::function<void(ClsPersoon&)>& wijziging)
    {
        // The old state is kept apart because schrijfPersoon() is given both.
        const ClsPersoon oud = boom->personenlijst.geefKopie(id);
        ClsPersoon nieuw = oud;
        wijziging(nieuw);
        boom->schrijfPersoon(oud, nieuw, false);
    }

    struct Geval {
        const char* sjabloon;
        const char* log; // a message as "<Fout: text>", without file and line
    };
    void controleer(std::initializer_list<Geval> gevallen, const char* begin = "")
    {
        static const QRegularExpression melding(R"((Fout|Waarschuwing) - proef.ksj \[\d+\]: (.*)\n)");
        for (const Geval& geval : gevallen) {
            draai(QString::fromUtf8(begin) + geval.sjabloon);
            // "Fout - proef.ksj [3]: tekst" with its line end becomes "<Fout: tekst>", so several
            // messages stand directly behind each other. The file name is the one that draai()
            // gives each template.
            log.replace(melding, R"(<\1: \2>)").remove("Afgebroken wegens fouten in het sjabloon\n");
            EXPECT_EQ(log, QString(geval.log)) << geval.sjabloon;
        }
    }

private:
    const Privacystatus::Wacht zonderFilter{pfsNietToepassen}; // for the test's own thread
};
