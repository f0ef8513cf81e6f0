#pragma once
#include <QString>

// The Dutch words for how two persons are related.
class ClsVerwantschapsBeschrijvingsLijst
{
public:
    // What stands in front of "vader" or "moeder" for an ancestor whose number has this many binary digits: 3 "groot",
    // 4 "overgroot", up to 65. Translated; empty for others.
    static QString generatieVoorvoegsel(unsigned cijfers);
};
