#pragma once
#include "templates/eSjabloon.h"
#include <QHash>
#include <QSet>
#include <QString>
#include <functional>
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

bool heeftSchijf(QStringView pad);     // "C:…"
bool begintBijWortel(QStringView pad); // with "/" or "\", perhaps behind white space
} // namespace Sjabloonmappen

// The files of the user that one run has put in its report.
class Exportbestanden
{
public:
    // Answers the name that the report must use, for another file may have the wanted one. `zetOm` makes, under the
    // path that it gets, what the report shows in place of the file; false when it can't. `fout`: what to tell the user
    // when the disk refused: the report lacks the file. Nothing is told of one that is missing or can't be read, and
    // its name stays unused: a report never shows somebody else's picture.
    QString legNeer(const QString& bron, const QString& doel, QString& fout,
                    const std::function<bool(const QString& pad)>& zetOm = {});

    // The name of a file that is in this folder of the report already; else empty.
    QString naamVan(const QString& bron, const QString& map) const;

private:
    QHash<QString, QString> plekken; // of each source with the folder that it went to
    QSet<QString> zonderBestand;
};
