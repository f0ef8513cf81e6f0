#pragma once
#include <QString>

class ClsDatabase;
class ClsVerwantschapsLijn;

// The HTML of the overviews of the kinship window, to be put in an internal report. The line has at least one code.
// Persons are described as the calling thread may see them.
namespace Verwantschapsoverzicht
{
QString totaal(const ClsDatabase& stamboom, const ClsVerwantschapsLijn& lijn);           // every code
QString detail(const ClsDatabase& stamboom, const ClsVerwantschapsLijn& lijn, int code); // both lines of descent
QString beschrijvingen(); // all kinship words that the program knows
} // namespace Verwantschapsoverzicht
