/*
 * Exports the tree to a GEDCOM file and, when the settings ask for it, copies the media into a
 * folder beside it. exporteer settles the path and the questions first, so that every refusal
 * comes before anything is written to the file. schrijfBestand then lets the writer fill a stream
 * inside vervangBestand, with callbacks for progress and media. A stop or an error travels as an
 * exception out of the writer and becomes an Uitkomst in exporteer.
 */
#include "gedcomExport.h"
#include "database/clsPersonenLijst.h"
#include "database/eigenMappen.h"
#include "database/materiaalbestanden.h"
#include "database/nsEigenschappen.h"
#include "database/padmacros.h"
#include "gedcom/clsGedcomSchrijver.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
#include "platform/neerleggen.h"
#include "platform/stroom.h"
#include "platform/vreemdbestand.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsKwistelFolder.h"
#include "storage/nsDeelbestanden.h"
#include <QScopedValueRollback>

using namespace Qt::StringLiterals;

namespace
{
// Thrown to end a running export. It does not derive from std::exception, so a stop by the user is
// not reported as a failure.
struct Gestopt {
};

// Logs and shows the text, and returns mislukt so that a caller can report and leave in one
// statement.
GedcomExport::Uitkomst meldMislukt(const QString& text)
{
    Logboek::schrijfLogregel(u"GEDCOM-export: [FOUT] "_s + text);
    toonFout(text);
    return GedcomExport::mislukt;
}

// The media that go along, in a folder beside the file.
class Materiaalkopie
{
public:
    // An empty map means that no media are copied: schrijfBestand then does not connect legNeer,
    // and meld has nothing to say.
    Materiaalkopie(const QString& map, const ClsDatabase& boom) : map(map), eigenMappen(EigenMappen::van(boom)) {}

    // Answers the path of the copy as the file names it; the stored one when there is no copy.
    QString legNeer(const QString& opgeslagen)
    {
        // A path that several lines name is handled once. A failure is remembered too, so it is
        // listed once and not tried again.
        const auto eerder = genoemd.find(opgeslagen);
        if (eerder != genoemd.end())
            return eerder->second;
        // The stored path goes in first and is the answer if the copy fails. The reference stays
        // valid because a std::map does not move its elements.
        QString& naam = genoemd[opgeslagen] = opgeslagen;
        const QString kopie = kopieer(opgeslagen);
        if (!kopie.isEmpty()) {
            kopieen.insert(kopie);
            // Relies on the copy lying under map. With map "/x/tree (M)" and copy "/x/tree
            // (M)/a.jpg" the file names "tree (M)/a.jpg", which still holds when both are moved
            // together.
            return naam = NsBestand::bestandsnaamUitPad(map) + kopie.mid(map.size());
        }
        nietGekopieerd << metReden(opgeslagen);
        Logboek::schrijfLogregel(u"GEDCOM-export: [FOUT] Niet gekopieerd: "_s + nietGekopieerd.back());
        return naam;
    }

    void meld() const
    {
        if (!nietGekopieerd.isEmpty())
            toonFout(ClsVertaler::vertaal(
                         u"Het GEDCOM-bestand is geschreven, maar niet al het materiaal is gekopieerd. Deze "
                         u"bestanden ontbreken, staan niet in de materiaalmap die u hebt gekozen, of "
                         u"konden niet worden geschreven:"_s) +
                     u"\r\n"_s + eersteRegels(nietGekopieerd));
        // kopieen tells the files of this export from what was already in the folder.
        if (!map.isEmpty())
            meldOverigMateriaal(map, kopieen);
    }

private:
    // Nothing outside the media folder is copied, so that no stored path decides where a copy lands. Empty with an
    // error number: the system refused.
    QString kopieer(const QString& opgeslagen) const
    {
        const QString materiaalmap = NsEigenschappen::waarden.Files, bron = materiaalpad(opgeslagen);
        // A missing file passes this test without the magMee check. The second look below, after
        // errno is cleared, then turns it down and can leave the system's reason.
        const bool isEigen = !materiaalmap.isEmpty() && Bestandssysteem::ligtIn(bron, materiaalmap) &&
                             (!Bestandssysteem::bestaat(bron) || Vreemdbestand::magMee(bron, eigenMappen));
        // Cleared so that an error from earlier work is not given as the reason for this file.
        errno = 0;
        if (!isEigen || !Bestandssysteem::bestaat(bron))
            return {};
        return ::legNeer(bron, map + u'/' + Bestandssysteem::metSchuineStrepen(opgeslagenPad(bron, materiaalmap)));
    }

    const QString map;
    const QStringList eigenMappen;
    std::map<QString, QString> genoemd;
    std::set<QString> kopieen;
    QStringList nietGekopieerd;
};
} // namespace

GedcomExport::Uitkomst GedcomExport::exporteer(const QString& naam, Vooraf vooraf)
{
    // A bare name goes to the export folder from the settings; a name with a folder is kept.
    const QString getypt = NsBestand::mapUitPad(naam).isEmpty()
                               ? NsBestand::metScheider(NsKwistelFolder::geefGedcomExportFolder()) + naam
                               : naam;
    // Case does not matter: "tree.GED" stays as it is, while "tree.v2" becomes "tree.v2.ged".
    const bool heeftExtensie = NsBestand::extensieUitPad(getypt).compare(u".ged", Qt::CaseInsensitive) == 0;
    const QString pad = heeftExtensie ? getypt : getypt + u".ged"_s;
    const QString map = NsBestand::mapUitPad(pad);
    const bool alleenMap = NsBestand::bestandsnaamUitPad(getypt).isEmpty(); // would give the hidden file ".ged"
    const QString onjuist = ClsVertaler::vertaal(u"De opgegeven padnaam is niet correct."_s);
    if (alleenMap)
        return meldMislukt(onjuist);
    if (!Bestandssysteem::mapBestaat(map) && !Bestandssysteem::maakMappen(map))
        return meldMislukt(metReden(onjuist));
    // Counts as stopped and not as failed, so no error is added here. It comes before the question
    // about replacing.
    if (NsBestand::weigerOpenStamboom(pad))
        return afgebroken;
    if (Bestandssysteem::bestaat(pad)) {
        if (!vraagJaNee(pad + ClsVertaler::vertaal(u" bestaat al."_s) + u"\r\n"_s +
                            ClsVertaler::vertaal(u"Wilt u het vervangen?"_s),
                        vooraf))
            return afgebroken;
        if (Bestandssysteem::inGebruik(pad))
            return meldMislukt(
                pad + u' ' +
                ClsVertaler::vertaal(u"kan niet overschreven worden. Controleer of het bestand in gebruik is."_s));
    }

    // Timers run while the progress is shown; no answer of the online matching may change the tree meanwhile.
    const QScopedValueRollback zonderOnline(boom.onlineActief, false);
    try {
        // Built from the typed name, not from pad: "tree" gives "tree (...)" and "tree.ged" gives
        // "tree.ged (...)", with the translated word between the brackets.
        const QString kopiemap = getypt + u" ("_s + ClsVertaler::vertaal(u"Materiaal"_s) + u')';
        schrijfBestand(pad, PreferencesGedcom.ImageCopy ? kopiemap : QString());
        // Filled in by schrijfBestand. The file is complete by now, so this is information and the
        // result stays geschreven.
        if (aantalVerminkt > 0)
            toonInformatie(
                ClsVertaler::vertaal(u"De gekozen karakterset kent niet alle tekens. In zoveel teksten staat nu "
                                     u"een vraagteken of een andere letter:"_s) +
                u" %1. "_s.arg(aantalVerminkt) + ClsVertaler::vertaal(u"Met UTF-8 blijft alles zoals het is."_s));
        return geschreven;
    } catch (const Gestopt&) {
        return afgebroken;
    } catch (const std::exception& fout) {
        Diagnose::uitzondering(u"GedcomExport::exporteer"_s, fout);
        return meldMislukt(ClsVertaler::vertaal(u"Het GEDCOM-bestand is niet geschreven."_s) + u"\r\n"_s +
                           QString::fromUtf8(fout.what()));
    }
}

// The callback goes first because a window may set stoppen during it; the test after it then acts
// at the same step. Nothing here clears stoppen, so the caller must do that before a next export.
void GedcomExport::toonVoortgang(int maximum, int positie)
{
    if (opVoortgang)
        opVoortgang(maximum, positie);
    if (stoppen)
        throw Gestopt();
}

void GedcomExport::schrijfBestand(const QString& pad, const QString& kopiemap)
{
    std::vector<std::uint32_t> ids;
    boom.personenlijst.leesVolgorde(ids);
    if (Privacystatus::huidige() != pfsNietToepassen) // a place in the list would give away a hidden name or date
        std::sort(ids.begin(), ids.end());
    // Lives outside the lambda, because meld needs its lists after the file has been put in place.
    // When writing throws, meld is skipped and exporteer reports instead.
    Materiaalkopie kopie(kopiemap, boom);
    Bestandssysteem::vervangBestand(pad, [&](Bestandsstroom& stroom) {
        ClsGedcomSchrijver schrijver(boom, stroom);
        schrijver.opVoortgang = [this](int maximum, int positie) { toonVoortgang(maximum, positie); };
        if (!kopiemap.isEmpty())
            schrijver.opMateriaal = [&](const QString& opgeslagen) { return kopie.legNeer(opgeslagen); };
        schrijver.schrijf(ids);
        // The counts are taken here because the writer ends with the lambda.
        aantalPersonen = schrijver.aantalPersonen();
        aantalFamilies = schrijver.aantalFamilies();
        aantalVerminkt = schrijver.aantalVerminkt();
    });
    kopie.meld();
}
