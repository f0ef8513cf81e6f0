#pragma once
#include <QString>
#include <cstdint>

// Says through which common ancestor two persons are related: his ancestor number seen from the proband (primary) and
// from the relative (secondary). "4.06" is the proband's father's father and the relative's mother's father. A value.
class ClsKinCode
{
public:
    ClsKinCode(std::uint64_t primair, std::uint64_t secundair, std::uint32_t persoon = 0, bool mate = false,
               std::uint32_t zekerheid = 0)
        : primair(primair), secundair(secundair), zekerheid(zekerheid), persoon(persoon), mate(mate)
    {
    }

    std::uint64_t primairGet() const { return primair; }
    std::uint64_t secundairGet() const { return secundair; }
    std::uint32_t zekerheidGet() const { return zekerheid; } // the weakest link on both paths
    std::uint32_t persoonGet() const { return persoon; }     // the common ancestor
    bool mateGet() const { return mate; }                    // a mother whose partner is a common ancestor too
    void mateSet(bool waarde) { mate = waarde; }
    void breedteSet(int cijfers) { breedte = std::uint8_t(cijfers); } // of the secondary number; 0: at least two

    double coefficient() const; // what this ancestor adds to the coefficient of relationship
    QString tekst(bool metPartner = false) const;
    // The numbers of `ander` are those of the husband of this code's ancestor.
    bool isVrouwVan(const ClsKinCode& ander) const
    {
        return primair % 2 == 1 && primair - 1 == ander.primair && secundair - 1 == ander.secundair;
    }

    bool operator==(const ClsKinCode& ander) const
    {
        return primair == ander.primair && secundair == ander.secundair && mate == ander.mate;
    }

private:
    std::uint64_t primair, secundair;
    std::uint32_t zekerheid, persoon;
    bool mate;
    std::uint8_t breedte = 0;
};

// By primary and secondary number, but the proband's own ancestors in couples, ahead of their descendants.
struct ClsKinCodeVergelijken {
    bool operator()(const ClsKinCode& x, const ClsKinCode& y) const;
};

// The order for display: a mother with the mate flag follows her partner directly.
struct ClsKinCodeMateVergelijken {
    bool operator()(const ClsKinCode& x, const ClsKinCode& y) const;
};
