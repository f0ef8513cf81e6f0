#pragma once
#include "templates/eSjabloon.h"
#include <QString>
#include <vector>

class ClsSjabloonParser;
struct RapportLoop;

// The folders that a running template reads from and writes to. Every folder here has "/" and ends in one. Report
// thread only.
namespace Sjabloonmappen
{
QString alsMap(const QString& pad);
QString rapportuitvoer(); // the report output folder of the settings

struct Zoekmap {
    QString pad;
    eSjabloonReturnwaardeUses soort;
};
// Where a template's libraries and other files are looked for, in order; its own folder comes first.
std::vector<Zoekmap> zoekmappen(const RapportLoop& loop, const QString& sjabloonpad);

// The folder that the template has named, else the run's own; it is made when it is missing and becomes the output
// folder of the run.
QString neemUitvoermap(ClsSjabloonParser& parser);

// Puts a file of the user in the report, where one that is there stays. Answers what to tell him when the disk refused
// it: the report lacks it. Nothing is told of a file that is missing.
QString kopieerInRapport(const QString& bron, const QString& doel);

bool heeftSchijf(QStringView pad);     // "C:…"
bool begintBijWortel(QStringView pad); // with "/" or "\", perhaps behind white space
} // namespace Sjabloonmappen
