#pragma once
#include <QString>
#include <cstdint>
#include <span>
#include <vector>

class ClsDatabase;

// The anniversaries of a tree in the order of the year, the table of feast days, and the overviews of both. For the
// main thread.

enum eKalenderReden : std::int32_t { krGeboorte = 0, krOverlijden = 1 };

struct StructKalenderRecord {
    std::uint32_t datum;
    std::uint32_t persoonId;
    eKalenderReden reden;
    bool isVandaag;
};

namespace Kalender
{
// Every birth and death with a year, a month and a day, of the persons in the person list that the settings let in.
std::vector<StructKalenderRecord> verzamel(const ClsDatabase& stamboom);
// The position of the first anniversary on or after today; the number of records when there is none.
int eersteVanafVandaag(std::span<const StructKalenderRecord> records);
QString redenTekst(eKalenderReden reden);
// The date that the tree has for the event now; 0 when there is none, or the calling thread may not see it.
std::uint32_t huidigeDatum(const ClsDatabase& stamboom, const StructKalenderRecord& record);
// Shows the page in the preview, with the persons as the calling thread may see them.
QString overzichtHtml(const ClsDatabase& stamboom, std::span<const StructKalenderRecord> records);
} // namespace Kalender

// Nothing of this table is stored. Row 0 is the heading, row 1 the highest year.
namespace Feestdagen
{
constexpr int hoogsteJaar = 4098, laagsteJaar = 326;
constexpr int aantalJaren = hoogsteJaar - laagsteJaar + 1, aantalKolommen = 8;
constexpr int rijVanJaar(int jaar)
{
    return hoogsteJaar + 1 - jaar;
}
// `opScherm`: with the runs of blanks of the grid between day and month, instead of one.
QString celtekst(int kolom, int rij, bool opScherm);
void toonOverzicht(int eersteRij, int laatsteRij);
} // namespace Feestdagen
