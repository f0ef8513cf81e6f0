#include "gedcomExport.h"
#include "database/clsPersonenLijst.h"
#include "database/eigenMappen.h"
#include "database/nsEigenschappen.h"
#include "database/padmacros.h"
#include "gedcom/clsGedcomSchrijver.h"
#include "platform/bestandssysteem.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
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
struct Gestopt {
};

GedcomExport::Uitkomst meldMislukt(const QString& text)
{
    Logboek::schrijfLogregel(u"GEDCOM-export: [FOUT] "_s + text);
    toonFout(text);
    return GedcomExport::mislukt;
}

// Nothing outside the media folder is copied, so that no stored path decides where a copy lands. False with an error
// number: the system refused.
bool kopieerUitMateriaalmap(const QString& opgeslagenPad, const QString& kopiemap, const QStringList& eigenMappen)
{
    using namespace Bestandssysteem;
    const QString materiaalmap = NsEigenschappen::waarden.Files;
    const QString map = NsBestand::metScheider(canoniek(materiaalmap));
    const QString pad = vervangPadMacros(opgeslagenPad, markeringenLaten);
    const QString gevonden = zoekBestand(pad.startsWith(u'/') ? pad : map + pad), bron = canoniek(gevonden);
    errno = 0;
    if (materiaalmap.isEmpty() || !bron.startsWith(map) || !bestaat(bron))
        return false;
    if (!Vreemdbestand::magMee(gevonden, eigenMappen)) {
        errno = 0;
        return false;
    }
    const QString doel = kopiemap + u'/' + bron.mid(map.size());
    return bestaat(doel) || (maakMappen(NsBestand::mapUitPad(doel)) && NsBestand::kopieerBestand(bron, doel, true));
}

void meldNietGekopieerd(const QStringList& nietGekopieerd)
{
    if (nietGekopieerd.isEmpty())
        return;
    toonFout(
        ClsVertaler::vertaal(u"Het GEDCOM-bestand is geschreven, maar niet al het materiaal is gekopieerd. Deze "
                             u"bestanden ontbreken, staan buiten de materiaalmap of konden niet worden geschreven:"_s) +
        u"\r\n"_s + eersteRegels(nietGekopieerd));
}
} // namespace

GedcomExport::Uitkomst GedcomExport::exporteer(const QString& naam, Vooraf vooraf)
{
    const QString getypt = NsBestand::mapUitPad(naam).isEmpty()
                               ? NsBestand::metScheider(NsKwistelFolder::geefGedcomExportFolder()) + naam
                               : naam;
    const bool heeftExtensie = NsBestand::extensieUitPad(getypt).compare(u".ged", Qt::CaseInsensitive) == 0;
    const QString pad = heeftExtensie ? getypt : getypt + u".ged"_s;
    const QString map = NsBestand::mapUitPad(pad);
    const bool alleenMap = NsBestand::bestandsnaamUitPad(getypt).isEmpty(); // would give the hidden file ".ged"
    const QString onjuist = ClsVertaler::vertaal(u"De opgegeven padnaam is niet correct."_s);
    if (alleenMap)
        return meldMislukt(onjuist);
    if (!Bestandssysteem::mapBestaat(map) && !Bestandssysteem::maakMappen(map))
        return meldMislukt(metReden(onjuist));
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
        const QString kopiemap = getypt + u" ("_s + ClsVertaler::vertaal(u"Materiaal"_s) + u')';
        meldNietGekopieerd(schrijfBestand(pad, PreferencesGedcom.ImageCopy ? kopiemap : QString()));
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

void GedcomExport::toonVoortgang(int maximum, int positie)
{
    if (opVoortgang)
        opVoortgang(maximum, positie);
    if (stoppen)
        throw Gestopt();
}

QStringList GedcomExport::schrijfBestand(const QString& pad, const QString& kopiemap)
{
    std::vector<std::uint32_t> ids;
    boom.personenlijst.leesVolgorde(ids);
    if (Privacystatus::huidige() != pfsNietToepassen) // a place in the list would give away a hidden name or date
        std::sort(ids.begin(), ids.end());
    QStringList nietGekopieerd;
    Bestandssysteem::vervangBestand(pad, [&](Bestandsstroom& stroom) {
        ClsGedcomSchrijver schrijver(boom, stroom);
        schrijver.opVoortgang = [this](int maximum, int positie) { toonVoortgang(maximum, positie); };
        schrijver.schrijf(ids);
        aantalPersonen = schrijver.aantalPersonen();
        aantalFamilies = schrijver.aantalFamilies();
        aantalVerminkt = schrijver.aantalVerminkt();
        if (!kopiemap.isEmpty()) // before the earlier file is replaced: the user may still stop
            nietGekopieerd = kopieerMateriaal(schrijver.materiaalpaden(), kopiemap);
    });
    return nietGekopieerd;
}

QStringList GedcomExport::kopieerMateriaal(const std::set<QString>& paden, const QString& kopiemap)
{
    const QStringList eigenMappen = EigenMappen::van(boom);
    QStringList nietGekopieerd;
    int gedaan = 0;
    for (const QString& pad : paden) {
        if (!kopieerUitMateriaalmap(pad, kopiemap, eigenMappen)) {
            nietGekopieerd << metReden(pad);
            Logboek::schrijfLogregel(u"GEDCOM-export: [FOUT] Niet gekopieerd: "_s + nietGekopieerd.back());
        }
        toonVoortgang(int(paden.size()), ++gedaan);
    }
    return nietGekopieerd;
}
