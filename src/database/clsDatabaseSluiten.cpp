#include "database/clsWerkmap.h"
#include "database/nsEigenschappen.h"
#include "database/recordbestanden.h"
#include "platform/diagnose.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/nsKwistel.h"
#include "services/voortgang.h"

namespace
{
using namespace Qt::StringLiterals;

ClsDatabase::Sluitvenster maakSluitvenster;
} // namespace

void ClsDatabase::zetSluitvenster(Sluitvenster maker)
{
    maakSluitvenster = std::move(maker);
}

bool ClsDatabase::sluitStamboom()
{
    // Without the lock nothing was opened here, and a work folder is somebody else's.
    const bool wasOpen = map->isEigen();
    // Changes that could not be saved wait for the next start: those of an interrupted session, when the tree was not
    // opened or is read-only, those of a tree that could not be read again, and those of which nobody was asked.
    const bool blijftStaan = wasOpen && !map->isWeg() &&
                             (eindeZonderVraag || (overgenomen && (alleenLezenModus || !geopend)) ||
                              (onvolledig && (map->heeftStand() || bevatGewijzigdBestand(werkmap, false))));
    std::unique_ptr<IVoortgang> venster;
    if (wasOpen) {
        Logboek::schrijfLogregel(u"Sluit stamboom "_s + naam);
        if (maakSluitvenster)
            venster = maakSluitvenster(ClsVertaler::vertaal(u"Sluit"_s) + u' ' + naam);
        if (venster)
            venster->zetMaximum(7);
    }
    const auto stap = [&](const QString& logregel = {}) {
        if (venster)
            venster->stap();
        if (wasOpen && !logregel.isEmpty())
            Logboek::schrijfLogregel(logregel);
    };

    zetGewijzigd(false);
    stap(u"Sluit bestanden"_s);
    for (const auto& [soort, bestand] : bestanden) {
        try {
            bestand->sluit();
        } catch (const std::exception& fout) { // nobody could do anything about it, and the others have to close too
            Diagnose::uitzondering(u"ClsDatabase::sluitStamboom"_s, fout);
        }
    }
    stap(u"Verwijder indexen uit geheugen"_s);
    personenlijst.wis();
    materiaallijst.vervang({});
    feitenlijst.vervang({});
    geopend = false;
    onlineActief = false;
    zetOnvolledig(false);
    stap();
    if (!wasOpen)
        return true;

    stap();
    if (blijftStaan) {
        // The mark tells the next start of them; closing the files has taken theirs away.
        Bestandssysteem::zetAttributen(basispad + u".ini"_s, Bestandssysteem::alleenLezen | Bestandssysteem::archief);
        map->laatLos();
    } else {
        map->verwijder();
    }
    stap();
    Logboek::schrijfLogregel(u"=== ClsDatabaseHeader "_s + naam + u" IS GESLOTEN ==="_s);
    Logboek::schrijfLogregel({});
    Logboek::sluitLogbestand();
    return true;
}

void ClsDatabase::zetGewijzigd(bool waarde)
{
    if (!geopend)
        return;
    for (const auto& [soort, bestand] : bestanden)
        bestand->gewijzigd = waarde;
    gewijzigd = waarde;
    NsEigenschappen::bladwijzersGewijzigd = waarde;
}

bool ClsDatabase::isGewijzigd() const
{
    return geopend && (NsEigenschappen::bladwijzersGewijzigd || gewijzigd || isBestandGewijzigd());
}

bool ClsDatabase::isBestandGewijzigd() const
{
    return geopend && std::any_of(bestanden.begin(), bestanden.end(),
                                  [](const auto& ingang) { return ingang.second->gewijzigd.load(); });
}

QString ClsDatabase::geefGewijzigdeOnderdelen() const
{
    QString uit;
    if (!geopend)
        return uit;
    for (const auto& [soort, bestand] : bestanden)
        if (bestand->gewijzigd)
            uit += bestand->weergavenaam + u' ';
    if (gewijzigd)
        uit += u"ClsDatabase "_s;
    if (NsEigenschappen::bladwijzersGewijzigd)
        uit += u"Bladwijzer "_s;
    return uit;
}
