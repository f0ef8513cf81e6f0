/*
 * Decides which files a template may write, replace or delete below the report output folder and
 * the GEDCOM export folder, and keeps the record of them. A path is split into one of these two
 * roots and a name below it; each root has a lasting list and a set of what this run wrote.
 * magSchrijven only answers, onthoud fills the set, and rondAf moves the set into the list and
 * saves it. So begin comes first, then question and note for each file, and rondAf last.
 */
#include "templates/rapportbestanden.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/uitzondering.h"
#include "services/eigenmap.h"
#include "services/leverlijst.h"
#include "services/nsBestand.h"
#include "settings/nsKwistelFolder.h"
#include "templates/sjabloonmappen.h"
#include <optional>

using namespace Qt::StringLiterals;

namespace
{
// One of the two folders below which templates write.
struct Wortel {
    explicit Wortel(const QString& pad) : map(pad), lijst(pad) {}

    const QString map;
    Leverlijst lijst;
    std::set<QString> geschreven; // by this run
};
// Held by pointer, so that a Plaats still points at its Wortel when a second root makes the vector
// grow. Clearing the vector ends that.
thread_local std::vector<std::unique_ptr<Wortel>> wortels;

struct Plaats {
    Wortel* wortel = nullptr; // null: somewhere else
    QString naam;             // below it
};

// The name is what follows the root: with /r/uit/ as root, /r/uit/site/index.html gives
// site/index.html. The report output folder is tried first and wins when both match. A Wortel is
// made the first time a path falls below its folder.
Plaats plaatsVan(const QString& gevraagd)
{
    const QString pad = Bestandssysteem::canoniek(gevraagd);
    for (const QString& gekozen : {Sjabloonmappen::rapportuitvoer(), NsKwistelFolder::geefGedcomExportFolder()}) {
        const QString map = Sjabloonmappen::alsMap(Bestandssysteem::canoniek(gekozen));
        if (!pad.startsWith(map))
            continue;
        for (const auto& wortel : wortels)
            if (wortel->map == map)
                return {wortel.get(), pad.mid(map.size())};
        return {wortels.emplace_back(std::make_unique<Wortel>(map)).get(), pad.mid(map.size())};
    }
    return {};
}

bool isPagina(const QString& naam)
{
    static const QStringList soorten = {u".html"_s, u".htm"_s, u".shtml"_s, u".shtm"_s, u".css"_s, u".js"_s,
                                        u".txt"_s,  u".csv"_s, u".rtf"_s,   u".xml"_s,  u".json"_s};
    return soorten.contains(NsBestand::extensieUitPad(naam), Qt::CaseInsensitive);
}

// Of the folders in which this run wrote a start page: what the former run wrote there, and this one did not.
void ruimVorigeSiteOp(Wortel& wortel)
{
    constexpr QStringView startpagina = u"index.html";
    for (const QString& start : wortel.geschreven) {
        const QString map = NsBestand::mapUitPad(start);
        // A start page site/index.html clears site/: an old site/p7.html that this run did not
        // write goes, and a folder without a start page is left alone.
        if (start.mid(map.size()).compare(startpagina, Qt::CaseInsensitive) != 0)
            continue;
        for (const QString& naam : wortel.lijst.namen())
            // Loose in the output folder only the files beside it: the folders there are other sites.
            if (naam.startsWith(map) && (!map.isEmpty() || !naam.contains(u'/')) && !wortel.geschreven.contains(naam))
                wortel.lijst.verwijder(naam);
    }
}
} // namespace

void Rapportbestanden::begin()
{
    wortels.clear();
}

bool Rapportbestanden::magSchrijven(const QString& pad)
{
    const auto [wortel, naam] = plaatsVan(pad);
    if (!wortel)
        return true; // whoever started the run chose another folder
    // Refuses a hidden folder on the way as well as a hidden file: both .x and a/.b/c.html.
    if (naam.startsWith(u'.') || naam.contains(u"/."))
        return false;
    // The added letter only makes a path below the output folder, so that plaatsVan gives the root
    // to compare with.
    const bool isUitvoermap = wortel == plaatsVan(Sjabloonmappen::rapportuitvoer() + u'x').wortel;
    return !Bestandssysteem::bestaat(pad) || wortel->geschreven.contains(naam) || wortel->lijst.kent(naam) ||
           (isUitvoermap && isPagina(naam));
}

void Rapportbestanden::onthoud(const QString& pad, bool stondEr)
{
    // A file that stood there already counts as written only when the list knows it from an
    // earlier run.
    if (const auto [wortel, naam] = plaatsVan(pad); wortel && (!stondEr || wortel->lijst.kent(naam)))
        wortel->geschreven.insert(naam);
}

void Rapportbestanden::wis(const QString& map)
{
    const auto [wortel, naam] = plaatsVan(map);
    if (!wortel || Eigenmap::isEigen(map)) {
        Eigenmap::verwijder(map);
        return;
    }
    // The slash keeps site from matching site2/a.html.
    const QString begin = naam + u'/';
    // Loops over a copy, because erasing from the set itself would invalidate the iterator. What
    // this run wrote moves to the list first, so that the next loop deletes it together with the
    // files of earlier runs.
    for (const QString& bestand : std::set(wortel->geschreven))
        if (bestand.startsWith(begin)) {
            wortel->geschreven.erase(bestand);
            wortel->lijst.neemOp(bestand);
        }
    for (const QString& bestand : wortel->lijst.namen())
        if (bestand.startsWith(begin))
            wortel->lijst.verwijder(bestand);
    wortel->lijst.bewaar();
    Bestandssysteem::verwijderMap(map);
}

void Rapportbestanden::rondAf(bool gelukt)
{
    for (const auto& wortel : wortels) {
        // What lies in the run's own folder goes with that folder.
        std::erase_if(wortel->geschreven,
                      [&](const QString& naam) { return Eigenmap::isEigen(wortel->map + naam.section(u'/', 0, 0)); });
        if (wortel->geschreven.empty())
            continue;
        // Caught for each root, so that a failure in one does not keep the other from being
        // recorded.
        try {
            // After a failed run the former site stays, and its files stay in the list.
            if (gelukt)
                ruimVorigeSiteOp(*wortel);
            for (const QString& naam : wortel->geschreven) {
                wortel->lijst.vergeet(naam);
                // A file that has disappeared since it was written is not taken into the list
                // again.
                if (Bestandssysteem::bestaat(wortel->map + naam))
                    wortel->lijst.neemOp(naam);
            }
            wortel->lijst.bewaar();
        } catch (const Exception& fout) { // a later run then takes these files for the user's
            Diagnose::uitzondering(u"Rapportbestanden::rondAf"_s, fout);
        }
    }
    wortels.clear();
}
