/*
 * Works out how two persons are related as a list of codes, each pairing the number of a common
 * ancestor seen from person 1 with the number seen from person 2. The constructor takes a fixed
 * code for a person with himself, the nearest ancestor out of two ancestor lists, or a search over
 * every pair of paths. The full search enters both ancestries in one graph, links it and then
 * walks it, in that order. rangschik() completes the list, and the descriptions rely on the order
 * it leaves.
 */
#include "kinship/clsVerwantschapsLijn.h"
#include "kinship/clsVerwantschapsBeschrijvingsLijst.h"
#include "kinship/clsVooroudersLijst.h"
#include "platform/buitenwereld.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include <QLocale>
#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace
{
// The nearest common ancestor, and his wife when she is one in the same way.
std::vector<ClsKinCode> dichtstbijzijndeCodes(const ClsOuders& ouders, std::uint32_t persoon1, std::uint32_t persoon2,
                                              unsigned generaties)
{
    const ClsVooroudersLijst lijst1(ouders, persoon1, generaties, false), lijst2(ouders, persoon2, generaties, false);
    std::vector<ClsKinCode> codes;
    const auto afstand = [](std::uint64_t a, std::uint64_t b) { return generatieVanNummer(a) + generatieVanNummer(b); };
    for (const auto& [b, voorouder] : lijst2.personen()) {
        const std::uint64_t a = lijst1.nummer(voorouder);
        if (!a)
            continue;
        const ClsKinCode code(a, b, voorouder, false, std::max(lijst1.zekerheid(a), lijst2.zekerheid(b)));
        // Only a strictly shorter way replaces what was found. Numbers b come in ascending order,
        // so a man is there before his wife is compared with him: for two sisters the father (2,
        // 2) and the mother (3, 3) both have distance 2, and she is added beside him.
        if (codes.empty() || afstand(a, b) < afstand(codes[0].primairGet(), codes[0].secundairGet()))
            codes = {code};
        else if (code.isVrouwVan(codes[0]))
            codes.push_back(code);
    }
    return codes;
}

// Finds every pair of paths, one from each person, that meet in a common ancestor and nowhere else. It climbs along
// each path of person 2, and from every ancestor of person 1 that it meets it descends to person 1 around the persons
// on that path. The paths themselves are never stored: their number can double with each generation.
class AlleLijnen
{
public:
    // The person himself is generation 0, so a limit of 3 gives hoogste 2, the grandparents. No
    // limit, or one above 64, gives 63, the last generation whose numbers fit in 64 bits.
    AlleLijnen(const ClsOuders& ouders, unsigned generaties, const std::function<bool()>& gestopt)
        : ouders(ouders), hoogste(generaties ? std::min(generaties - 1, diepsteGeneratie) : diepsteGeneratie),
          gestopt(gestopt)
    {
    }

    std::vector<ClsKinCode> zoek(std::uint32_t persoon1, std::uint32_t persoon2)
    {
        // proband points into the map while the second call still adds persons. That holds because
        // an unordered_map leaves its elements in place when it grows.
        proband = &verken(persoon1, &Knoop::afstand1);
        Knoop& verwant = verken(persoon2, &Knoop::afstand2);
        verbind();
        klim(verwant, 1, 0);
        return afgebroken ? std::vector<ClsKinCode>() : std::move(codes);
    }

private:
    // onbereikbaar is larger than any generation, so a sum with it exceeds hoogste and the tests
    // in klim() and daal() need no separate case for it.
    static constexpr unsigned onbereikbaar = 1000, stappenPerStopvraag = 4096;
    struct Knoop;
    struct Tak {
        Knoop* naar;
        bool moeder; // the upper one of the two persons
        std::uint32_t zekerheid;
    };
    struct Knoop {
        std::uint32_t id = 0;
        unsigned afstand1 = onbereikbaar, afstand2 = onbereikbaar; // the fewest generations above either person
        unsigned totGedeeld = onbereikbaar;                        // and below an ancestor of person 1
        bool opPad = false;
        std::vector<Tak> ouders, kinderen;
    };

    // Enters the ancestors of a person, one generation at a time.
    Knoop& verken(std::uint32_t persoonId, unsigned Knoop::*afstand)
    {
        std::vector<std::uint32_t> laag = {persoonId};
        for (unsigned generatie = 0; generatie <= hoogste; ++generatie) {
            std::vector<std::uint32_t> volgende;
            for (const std::uint32_t id : laag) {
                Knoop& knoop = knopen[id];
                // The first visit came along the shortest way, so its distance stands. Skipping
                // later visits also ends the walk when somebody turns up among his own ancestors.
                if (knoop.*afstand != onbereikbaar)
                    continue;
                knoop.id = id;
                knoop.*afstand = generatie;
                for (const bool moeder : {false, true})
                    if (const ClsOuders::Ouder* ouder = ouders.eerste(id, moeder))
                        volgende.push_back(ouder->id);
            }
            laag = std::move(volgende);
        }
        return knopen[persoonId];
    }

    void verbind()
    {
        std::vector<Knoop*> rij;
        for (auto& [id, knoop] : knopen) {
            for (const bool moeder : {false, true}) {
                const ClsOuders::Ouder* ouder = ouders.eerste(id, moeder);
                if (const auto boven = ouder ? knopen.find(ouder->id) : knopen.end(); boven != knopen.end()) {
                    knoop.ouders.push_back({&boven->second, moeder, ouder->zekerheid});
                    boven->second.kinderen.push_back({&knoop, moeder, ouder->zekerheid});
                }
            }
            if (knoop.afstand1 != onbereikbaar) {
                knoop.totGedeeld = 0;
                rij.push_back(&knoop);
            }
        }
        // Walks down breadth first from person 1 and his ancestors, who stand at 0, so the first
        // distance a person gets is his smallest. The row grows during the loop, hence the index
        // instead of an iterator.
        for (std::size_t i = 0; i < rij.size(); ++i)
            for (const Tak& kind : rij[i]->kinderen)
                if (kind.naar->totGedeeld == onbereikbaar) {
                    kind.naar->totGedeeld = rij[i]->totGedeeld + 1;
                    rij.push_back(kind.naar);
                }
    }

    bool moetStoppen()
    {
        // Once the answer was yes, each later call gives true as well, so the whole recursion
        // unwinds and zoek() returns an empty list.
        if (++stappen % stappenPerStopvraag == 0 && gestopt && gestopt())
            afgebroken = true;
        return afgebroken;
    }

    void klim(Knoop& knoop, std::uint64_t b, std::uint32_t zekerheid)
    {
        // Drops a branch that cannot reach an ancestor of person 1 within the limit: with hoogste
        // 4, somebody in generation 3 who is 2 below the nearest one is passed over, since 3 + 2 =
        // 5.
        if (knoop.opPad || generatieVanNummer(b) + knoop.totGedeeld > hoogste || moetStoppen())
            return;
        // The descent comes before the marking, because daal() turns back at a marked person.
        // Those below him on the path of person 2 are still marked, so the two paths meet in him
        // alone. The primary number is not known yet and stands at 0.
        daal(knoop, ClsKinCode(0, b, knoop.id), 0, 0, zekerheid);
        // From above person 1 a descent would have to end at somebody who is on the path already.
        // In generation 63, 2 * b would need a 65th bit.
        if (&knoop == proband || generatieVanNummer(b) == hoogste)
            return;
        knoop.opPad = true;
        for (const Tak& ouder : knoop.ouders)
            klim(*ouder.naar, 2 * b + ouder.moeder, std::max(zekerheid, ouder.zekerheid));
        knoop.opPad = false;
    }

    // `cijfers` are the last `diepte` binary digits of the primary number.
    void daal(Knoop& knoop, const ClsKinCode& top, unsigned diepte, std::uint64_t cijfers, std::uint32_t zekerheid)
    {
        // A child who is no ancestor of person 1 has afstand1 at onbereikbaar and falls out here.
        if (knoop.opPad || diepte + knoop.afstand1 > hoogste || moetStoppen())
            return;
        if (&knoop == proband) {
            if (codes.size() == ClsVerwantschapsLijn::maximumAantalLijnen)
                throw Exception(
                    ClsVertaler::vertaal(u"De personen zijn langs te veel lijnen verwant. Kies minder generaties."_s));
            // The digits come in lowest first, and the leading 1 is set on arrival. Down from the
            // father's mother, the first step puts 1 at place 0 and the second puts 0 at place 1;
            // at depth 2 that makes 4 + 1 = 5, the mother of 2.
            codes.emplace_back(std::uint64_t(1) << diepte | cijfers, top.secundairGet(), top.persoonGet(), false,
                               zekerheid);
            return;
        }
        knoop.opPad = true;
        for (const Tak& kind : knoop.kinderen)
            daal(*kind.naar, top, diepte + 1, cijfers | std::uint64_t(kind.moeder) << diepte,
                 std::max(zekerheid, kind.zekerheid));
        knoop.opPad = false;
    }

    const ClsOuders& ouders;
    const unsigned hoogste; // the last generation that counts
    const std::function<bool()>& gestopt;
    std::unordered_map<std::uint32_t, Knoop> knopen;
    Knoop* proband = nullptr;
    std::vector<ClsKinCode> codes;
    unsigned stappen = 0;
    bool afgebroken = false;
};
} // namespace

ClsVerwantschapsLijn::ClsVerwantschapsLijn(const ClsOuders& ouders, std::uint32_t persoon1, std::uint32_t persoon2,
                                           unsigned generaties, bool dichtstbij, const std::function<bool()>& gestopt)
    : persoon1(persoon1), persoon2(persoon2), geslacht2(ouders.geslacht(persoon2))
{
    if (persoon1 == persoon2)
        codes.emplace_back(1, 1, persoon1);
    else if (dichtstbij)
        codes = dichtstbijzijndeCodes(ouders, persoon1, persoon2, generaties);
    else if (persoon1 && persoon2)
        codes = AlleLijnen(ouders, generaties, gestopt).zoek(persoon1, persoon2);
    rangschik();
}

// Sets the mate flags, the sum and the widths, and puts the codes in display order.
void ClsVerwantschapsLijn::rangschik()
{
    // lower_bound() in the loop needs this order, so the display order can follow only after it.
    std::sort(codes.begin(), codes.end(), ClsKinCodeVergelijken());
    std::uint64_t vorige = 0;
    int breedte = 0;
    for (ClsKinCode& code : codes) {
        const std::uint64_t a = code.primairGet(), b = code.secundairGet();
        if (a % 2 == 1) {
            // A mother's number is one above that of her husband from both sides, so (5, 3) looks
            // for (4, 2).
            const ClsKinCode man(a - 1, b - 1);
            const auto plaats = std::lower_bound(codes.begin(), codes.end(), man, ClsKinCodeVergelijken());
            code.mateSet(plaats != codes.end() && *plaats == man);
        }
        som += code.coefficient();
        // Codes with the same primary number share the width of the first one among them, at least
        // 2. vorige starts at 0, which is no ancestor number, so the first code sets a width too.
        if (std::exchange(vorige, a) != a)
            breedte = std::max(2, int(QString::number(b).size()));
        code.breedteSet(breedte);
    }
    std::sort(codes.begin(), codes.end(), ClsKinCodeMateVergelijken());
}

const ClsKinCode& ClsVerwantschapsLijn::kinCode(int i) const
{
    if (codes.empty())
        throw Exception(ClsVertaler::vertaal(u"Geen verwantschap tussen de personen."_s));
    return codes.at(std::size_t(i));
}

QString ClsVerwantschapsLijn::omschrijving(int i, int modus) const
{
    using Beschrijving = ClsVerwantschapsBeschrijvingsLijst;
    // Tested before kinCode(), so an unknown mode gives an empty text even when the persons are
    // not related.
    if (modus < Beschrijving::mdKort || modus > Beschrijving::mdKortEnLang)
        return {};
    const ClsKinCode& code = kinCode(i);
    // A couple stands as two codes, the wife directly after her husband. Looking one place back
    // and one ahead therefore finds the partner from either of them.
    const bool volleLijn =
        (i > 0 && code.isVrouwVan(kinCode(i - 1))) || (i + 1 < aantalKinCodes() && kinCode(i + 1).isVrouwVan(code));
    return Beschrijving::omschrijving(code.primairGet(), code.secundairGet(), geslacht2, volleLijn, modus, true);
}

QString ClsVerwantschapsLijn::omschrijvingKortEnLang(int i) const
{
    return omschrijving(i, ClsVerwantschapsBeschrijvingsLijst::mdKortEnLang);
}

QString percentageTekst(double coefficient)
{
    // For example, 1/128 is 0.78125 percent, scaled 7812.5, which becomes 7812 and so 0.7812.
    constexpr long double vierDecimalen = 10000;
    // nearbyint rounds a half to the even neighbour.
    const auto afgerond = double(std::nearbyint(coefficient * 100.0L * vierDecimalen) / vierDecimalen);
    // The 'g' format drops trailing zeros, so 0.125 gives 12.5.
    return QString::number(afgerond, 'g', 15).replace(u'.', buitenwereld().locale().decimalPoint());
}
