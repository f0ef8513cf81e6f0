#pragma once
#include "kinship/clsKinCode.h"
#include "kinship/ouders.h"
#include <functional>

// How two persons are related: their common ancestors as kinship codes in display order, and the coefficient of
// relationship. A value, computed whole by its constructor on the thread that calls it.
class ClsVerwantschapsLijn
{
public:
    // Above this many lines the computation raises an exception instead of filling the memory.
    static constexpr std::size_t maximumAantalLijnen = 1'000'000;

    ClsVerwantschapsLijn() = default;
    // `generaties` counts the persons themselves; 0 is no limit. `dichtstbij` gives only the nearest common ancestor
    // and his partner; otherwise every way of descent counts, which can take very long where families intermarry. Then
    // `gestopt` is asked now and again; when it answers true the line is left empty.
    ClsVerwantschapsLijn(const ClsOuders& ouders, std::uint32_t persoon1, std::uint32_t persoon2, unsigned generaties,
                         bool dichtstbij, const std::function<bool()>& gestopt = {});
    ClsVerwantschapsLijn(const ClsDatabase& stamboom, std::uint32_t persoon1, std::uint32_t persoon2,
                         unsigned generaties, bool dichtstbij)
        : ClsVerwantschapsLijn(ClsOuders(stamboom), persoon1, persoon2, generaties, dichtstbij)
    {
    }

    std::uint32_t proband() const { return persoon1; }
    std::uint32_t verwant() const { return persoon2; }
    bool heeftVerwantschap() const { return !codes.empty(); }
    int aantalKinCodes() const { return int(codes.size()); }
    double coefficient() const { return som; }

    // These raise an exception when the persons are not related.
    const ClsKinCode& kinCode(int i) const;
    std::uint64_t kinCodePrimair(int i) const { return kinCode(i).primairGet(); }
    std::uint64_t kinCodeSecundair(int i) const { return kinCode(i).secundairGet(); }
    std::uint32_t kinCodeGetal(int i) const { return kinCode(i).zekerheidGet(); }
    std::uint32_t kinCodePersoon(int i) const { return kinCode(i).persoonGet(); }
    bool kinCodeMate(int i) const { return kinCode(i).mateGet(); }
    double kinCodeCoefficient(int i) const { return kinCode(i).coefficient(); }
    QString kinCodeTekst(int i, bool metPartner = false) const { return kinCode(i).tekst(metPartner); }
    // What person 2 is of person 1, in a mode of ClsVerwantschapsBeschrijvingsLijst.
    QString omschrijving(int i, int modus) const;
    QString omschrijvingKortEnLang(int i) const;

private:
    void rangschik();

    std::uint32_t persoon1 = 0, persoon2 = 0;
    unsigned geslacht2 = 0;
    std::vector<ClsKinCode> codes;
    double som = 0;
};

// A coefficient as a percentage without the sign: at most four decimals, with the user's decimal separator.
QString percentageTekst(double coefficient);
