#pragma once
#include <QString>
#include <cstdint>

// The Dutch words for how two persons are related, translated.
//
// Their closest common ancestor has two numbers, as ancestor tables count: one seen from the first person (a) and one
// seen from the relative (b). 1 is the person itself, 2n the father of n and 2n + 1 the mother. Sex is that of the
// relative as records keep it: 0 woman, 1 man, 2 not known. A full line goes through both partners of a couple, a half
// line through one of them.
class ClsVerwantschapsBeschrijvingsLijst
{
public:
    enum Modus { mdKort = 0, mdLang = 1, mdKortEnLang = 2 }; // "oom", "vaders broer", "oom (vaders broer)"

    // Relatives for whom there is no word get their degree, those in a side line only with `graadToegestaan`.
    static QString omschrijving(std::uint64_t a, std::uint64_t b, unsigned geslacht, bool volleLijn, int modus,
                                bool graadToegestaan);
    static QString kort(std::uint64_t a, std::uint64_t b, unsigned geslacht, bool volleLijn, bool graadToegestaan)
    {
        return omschrijving(a, b, geslacht, volleLijn, mdKort, graadToegestaan);
    }
    static QString lang(std::uint64_t a, std::uint64_t b, unsigned geslacht, bool volleLijn, bool graadToegestaan)
    {
        return omschrijving(a, b, geslacht, volleLijn, mdLang, graadToegestaan);
    }
    static QString kortEnLang(std::uint64_t a, std::uint64_t b, unsigned geslacht, bool volleLijn, bool graadToegestaan)
    {
        return omschrijving(a, b, geslacht, volleLijn, mdKortEnLang, graadToegestaan);
    }

    // What stands in front of "vader" or "moeder" for an ancestor whose number has this many binary digits: 3 "groot",
    // 4 "overgroot", up to 65. Empty for others.
    static QString generatieVoorvoegsel(unsigned cijfers);
};
