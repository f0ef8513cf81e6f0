#pragma once
#include "settings/personenkolom.h"
#include <QString>
#include <cstdint>
#include <vector>

class ClsDatabase;
class ClsPersoon;

// What the columns of a person list say, on the screen and in its report, and how a person is found in it by typing.
// For the main thread.
namespace Personenkolom
{
QString kop(int kolom); // untranslated; empty for a column that only keeps its place in the settings
// Plain text. `metTussenvoegsel` puts the particle behind the surname, "Berg, van den", for a list without its column.
QString tekst(const ClsDatabase& boom, int kolom, const ClsPersoon& persoon, bool metTussenvoegsel = false);

// The position of the first person whose text in the column begins so, or -1. A surname may be typed with its particle
// before or behind it, and may be followed by the first name, with or without a comma. Who has no such surname is found
// by his first names, or by the beginnings of his names in any order.
int zoek(const ClsDatabase& boom, const std::vector<std::uint32_t>& personen, int kolom, const QString& getypt);

// Stores a date typed in the column `geboren` or `overleden`: the date of baptism or burial when the cell showed that.
// Raises for a text that is no date. False: it could not be stored, as the user has been told.
bool schrijfDatum(ClsDatabase& boom, std::uint32_t persoonId, int kolom, const QString& text);

// These persons as a table for an overview, as the privacy filter of this thread lets them through.
QString overzichtHtml(const ClsDatabase& boom, const QString& titel, const std::vector<std::uint32_t>& personen,
                      std::vector<int> kolommen);
} // namespace Personenkolom
