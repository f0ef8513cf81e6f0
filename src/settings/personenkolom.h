#pragma once

// The columns of the person list. Everything that knows a column by its number uses these: its heading and text
// (lists/personenkolommen.h), its place in the sort order (database/clsPersoonVergelijk.cpp) and its width and position
// (nsProgrammaInstellingen.cpp).
namespace Personenkolom
{
// The settings file keeps these numbers, so a new column comes last. Two numbers are no longer used.
enum Nummer : int {
    tussenvoegsel,
    achternaam,
    voornaam,
    roepnaam,
    geboren,
    geborenTe,
    vervallen6,
    overleden,
    overledenTe,
    vervallen9,
    uitzoeken,
    geslacht,
    code,
    symbolen,
    gewijzigd,
    nummer,
    relatie,
    generatie,
    match,
    aantal
};

// How the sort order in the settings names a column; 0 ends that order.
constexpr int sorteersleutel(Nummer kolom)
{
    return kolom + 1;
}
constexpr Nummer gesorteerdeKolom(int sleutel)
{
    return Nummer(sleutel - 1);
}
} // namespace Personenkolom
