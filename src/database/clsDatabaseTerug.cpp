#include "database/clsDatabase.h"
#include "database/clsDatabaseStand.h"
#include "database/clsPersonenLijst.h"
#include "database/clsWerkmap.h"
#include "database/schadeonderzoek.h"
#include "platform/clsThread.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "storage/clsBestandbasis.h"

namespace
{
using namespace Qt::StringLiterals;

// The files that differ from the last save, as the disk tells it.
std::set<eKwistelbestand> gemerkteBestanden(const std::map<eKwistelbestand, ClsBestandbasis*>& bestanden)
{
    std::set<eKwistelbestand> uit;
    for (const auto& [soort, bestand] : bestanden)
        if (Bestandssysteem::attributen(bestand->bestandspad) & Bestandssysteem::archief)
            uit.insert(soort);
    return uit;
}
} // namespace

bool ClsDatabase::herlaad()
{
    ClsThread::stopAlle(ClsThread::Bereik::stamboom);
    const std::set<eKwistelbestand> gemerkt = gemerkteBestanden(bestanden);
    QString fout;
    try {
        for (const auto& [soort, bestand] : bestanden)
            bestand->sluit();
        zetBestandsnamen();
        fout = leesIndexenEnLijsten();
    } catch (const std::exception& uitzondering) {
        Diagnose::uitzondering(u"ClsDatabase::herlaad"_s, uitzondering);
        fout = QString::fromUtf8(uitzondering.what());
    }
    for (const auto& [soort, bestand] : bestanden) {
        bestand->gewijzigd = gemerkt.contains(soort);
        // Closing the file and making it ready have marked it by what it was before.
        Bestandssysteem::zetAttributen(bestand->bestandspad, Bestandssysteem::alleenLezen |
                                                                 (bestand->gewijzigd ? Bestandssysteem::archief : 0));
    }
    if (fout.isEmpty())
        Schadeonderzoek(*this, *map, false).herbouwIndexen();
    zetOnvolledig(!fout.isEmpty());
    if (onvolledig)
        toonFout(ClsVertaler::vertaal(u"Bij het openen van de stamboom is de volgende fout opgetreden:"_s) + u"\r\n"_s +
                 fout);
    return !onvolledig;
}

bool ClsDatabase::onthoudStand()
{
    if (modus == ClsBestandbasis::inGeheugen)
        bewaarAlleBestanden();
    if (!map->onthoudStand())
        return false;
    stand = std::make_unique<Stand>(Stand{modus, header, NsEigenschappen::waarden, gewijzigd,
                                          NsEigenschappen::bladwijzersGewijzigd, gemerkteBestanden(bestanden)});
    return true;
}

void ClsDatabase::vergeetStand()
{
    map->vergeetStand();
    stand.reset();
}

bool ClsDatabase::herstelStand()
{
    if (!stand)
        return false;
    for (const auto& [soort, bestand] : bestanden)
        bestand->sluit(); // drops what is in memory
    if (!map->zetStandTerug()) {
        // Part of the files may be back already. The next start finishes it; until then nothing may build on this.
        const QString melding = metReden(vertaald(u"De stand van voor de bewerking kan nu niet worden teruggezet. "
                                                  "Sluit de stamboom en open hem opnieuw."_s));
        zetOnvolledig(true);
        toonFout(melding);
        return false;
    }
    modus = stand->modus;
    for (const auto& [soort, bestand] : bestanden)
        bestand->modus = modus; // zetModus would save what an index still has in memory
    header = stand->header;
    NsEigenschappen::vervang(stand->eigenschappen);
    NsEigenschappen::bladwijzersGewijzigd = stand->bladwijzersGewijzigd;
    gewijzigd = stand->gewijzigd;
    stand.reset();
    return herlaad();
}
