/*
 * Restores a tree, its log and its media from a backup archive, and afterwards ties the restored
 * media to the tree that is open. The checks and the space calculation come first; then one worker
 * object unpacks each entry into a scratch folder and moves it from there to its place. The tree
 * goes first and raises when it fails, while failures of other entries are collected and told at
 * the end. The map of placed media, filled during unpacking, is what the last two functions use to
 * change the paths in the tree.
 */
#include "maintenance/terugzetten.h"
#include "database/bestandsversie.h"
#include "database/clsDatabase.h"
#include "database/eigenMappen.h"
#include "database/materiaalbestanden.h"
#include "database/nsEigenschappen.h"
#include "database/padmacros.h"
#include "database/recordbestanden.h"
#include "database/vervanging.h"
#include "lists/materiaalbeheer.h"
#include "platform/metreden.h"
#include "platform/neerleggen.h"
#include "platform/stroom.h"
#include "platform/uitzondering.h"
#include "platform/vreemdbestand.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "services/voortgang.h"
#include "settings/nsKwistelFolder.h"
#include "storage/archiefindeling.h"
#include "storage/nsDeelbestanden.h"
#include "storage/nsInpakken.h"
#include <QDir>
#include <QScopeGuard>
#include <QSet>

using namespace Qt::StringLiterals;

namespace
{
constexpr qint64 megabyte = 1048576, kleinsteRuimte = 5 * megabyte;

// Sizes may be made up. The sum stops at a number that no disk holds and that can still be doubled.
qint64 totaleGrootte(const ZipLezer& zip, const std::vector<int>& ingangen)
{
    // Both the sum and each size stop at 2^60, so one addition yields at most 2^61 and can't
    // overflow. A negative size counts as the limit, which makes the space check refuse it. An
    // index of -1 means that the archive lacks that entry, and adds nothing.
    constexpr qint64 grens = qint64(1) << 60;
    qint64 totaal = 0;
    for (const int i : ingangen)
        if (i >= 0) {
            const qint64 grootte = zip.ingangen()[std::size_t(i)].grootte;
            totaal = std::min(grens, totaal + (grootte < 0 ? grens : std::min(grootte, grens)));
        }
    return totaal;
}

bool maakMap(const QString& map)
{
    // The reason comes from the last system error, so nothing may come between the failed call and
    // the message.
    if (Bestandssysteem::maakMappen(map))
        return true;
    toonFout(metReden(vertaald(u"Kan map "_s) + map + vertaald(u" niet maken"_s)));
    return false;
}

// One restore.
class Uitpakker
{
public:
    Uitpakker(Terugzetting& opdracht, const std::function<void(const QString&)>& opLog)
        : opdracht(opdracht), opLog(opLog), zip(opdracht.archief), indeling(zip)
    {
    }

    void log(const QString& regel, bool altijd = false) const
    {
        // The log file gets a detailed line only when detailed logging is on; `altijd` overrides
        // that. The callback gets both kinds.
        if (altijd || uitgebreidLoggen)
            Logboek::schrijfLogregel(regel);
        if (opLog)
            opLog(regel);
    }
    void zetStamboomTerug();
    void zetMateriaalTerug();

    QStringList overgeslagen, andereNaam;
    QString terzijde; // where unsaved changes of the replaced tree went

private:
    QString naam(int ingang) const { return zip.ingangen()[std::size_t(ingang)].naam; }
    QString kaleNaam(int ingang) const { return NsBestand::bestandsnaamUitPad(naam(ingang)); }
    QString pakUit(int ingang, const Kladmap& klad) const;
    void keur(const QString& stamboombestand) const;
    void probeer(int ingang, const std::function<void()>& werk);

    Terugzetting& opdracht;
    const std::function<void(const QString&)>& opLog;
    // The layout is built from the reader, and members are initialised in the order of
    // declaration, so `zip` has to stay above `indeling`. A damaged archive thus raises in the
    // constructor, before anything on disk has changed.
    const ZipLezer zip;
    const Archiefindeling indeling;
};

// Unpacks without the folders of the archive, so the entry lands directly in the scratch folder
// under its bare name. `klad.pad` ends with a slash.
QString Uitpakker::pakUit(int ingang, const Kladmap& klad) const
{
    zip.pakUit(ingang, klad.pad, false);
    return klad.pad + kaleNaam(ingang);
}

// A tree that this program can't open may still be of use to another version, but not at the cost of one that is there.
void Uitpakker::keur(const QString& bestand) const
{
    // An unrecognised file is refused in both cases. When a tree is about to be replaced, the only
    // flag let through is the one for a file that can be converted, and the content is checked as
    // a whole too.
    const std::uint32_t vlaggen = ClsDatabase::controleerBestandsversie(bestand);
    const bool vervangt = Bestandssysteem::bestaat(opdracht.stamboompad);
    if (vlaggen & vvNietHerkend || (vervangt && (vlaggen & ~vvConverteerbaar) != 0))
        throw Exception(vertaald(u"De stamboom in de veiligheidskopie is beschadigd of van een andere versie."_s));
    if (vervangt)
        eisHeleStamboom(bestand);
}

// One file that fails does not keep the user from the others.
void Uitpakker::probeer(int ingang, const std::function<void()>& werk)
{
    // The reason goes into `overgeslagen`, which is logged and shown when the restore is over.
    // Exceptions of other types pass through and end the restore.
    try {
        werk();
        log(u"    unzipped : "_s + kaleNaam(ingang));
    } catch (const Exception& fout) {
        overgeslagen << fout.Message;
    }
}

void Uitpakker::zetStamboomTerug()
{
    log({});
    log(u"    Hoofdbestanden:"_s);
    if (indeling.stamboom < 0)
        throw Exception(vertaald(u"De veiligheidskopie bevat geen stamboom."_s));
    // The scratch folder belongs to a name derived from that of the tree, so that it differs from
    // the working folder of the tree itself, which is claimed below.
    const QString basis = NsBestand::zonderExtensie(opdracht.stamboompad);
    const Kladmap klad(basis + kladTerugzetten + u".kwsb"_s);
    const QString nieuw = pakUit(indeling.stamboom, klad);
    // Checked while the old tree is still untouched: a refusal here leaves it and its working
    // folder as they were.
    keur(nieuw);
    // Until the tree file is replaced, what a crash left behind still belongs to it.
    AchtergeblevenWerkmap werkmap(opdracht.stamboompad);
    // The order matters. Claiming the working folder raises when the tree is open elsewhere, so
    // that an open tree isn't overwritten. When the replacement raises, `ruimOp` isn't reached and
    // the unsaved changes stay with the old tree.
    zetOpZijnPlaats(opdracht.stamboompad, nieuw);
    terzijde = werkmap.ruimOp();
    log(u"    unzipped : "_s + kaleNaam(indeling.stamboom));
    log(u"----"_s);

    if (indeling.log >= 0)
        probeer(indeling.log, [&] {
            // A file with this name that isn't a log of the program belongs to the user and is
            // kept; the log in the archive is then reported as left out.
            const QString log = basis + u".log"_s;
            if (Bestandssysteem::bestaat(log) && !Logboek::isLogbestand(log))
                throw EBestandsfout(log + vertaald(u" bestaat al."_s));
            zetOpZijnPlaats(log, pakUit(indeling.log, klad));
        });
    for (const int ingang : indeling.overige)
        probeer(ingang, [&] {
            const QString doel = NsBestand::mapUitPad(opdracht.stamboompad) + kaleNaam(ingang);
            // The scratch file is unpacked before the rename, and `errno` is looked at before a
            // message is put together, since other calls could change it.
            if (!Bestandssysteem::hernoem(pakUit(ingang, klad), doel)) // nobody was asked about replacing this one
                throw EBestandsfout(errno == EEXIST ? doel + vertaald(u" bestaat al."_s) : metReden(doel));
        });
    NsBestand::zetBestandsattribuut(opdracht.archief, Bestandssysteem::normaal);
    log(u"----"_s);
}

void Uitpakker::zetMateriaalTerug()
{
    log({});
    log(u"    Materiaal:"_s);
    const Kladmap klad(opdracht.materiaalmap + kladTerugzetten + u".kwsb"_s); // on the same disk
    // The next opening of a tree would take what lies in one for unsaved changes.
    const QString beginVanElkeWerkmap = NsBestand::werkmapVanStamboom({});
    std::size_t gedaan = 0;
    QStringList geplaatst;
    for (const int ingang : indeling.materiaal) {
        // Media keep their folders, unlike the tree and its companions, so two pictures with the
        // same name in different folders don't collide in the scratch folder.
        probeer(ingang, [&] {
            // Older archives have a folder "$MATERIAAL" where the media folder itself is meant.
            const QString uitgepakt = zip.pakUit(ingang, klad.pad, true),
                          plaats = Bestandssysteem::metSchuineStrepen(Archiefindeling::zonderMacro(uitgepakt)),
                          doel = opdracht.materiaalmap + plaats;
            // Nothing is left of the name once the macro is gone, so there is nothing to place.
            // This doesn't count as a failure.
            if (plaats.isEmpty())
                return;
            // A hidden file may be one that the system runs, and is never a picture.
            if (doel.contains(beginVanElkeWerkmap, Qt::CaseInsensitive) || Vreemdbestand::heeftVerborgenDeel(plaats) ||
                !Bestandssysteem::ligtIn(doel, opdracht.materiaalmap))
                throw EBestandsfout(vertaald(u"Het archief bevat een ongeldige bestandsnaam: "_s) + naam(ingang));
            // `legNeer` answers where the file has really come, which may be another name than the
            // one asked for when that was taken; empty means that it failed.
            const QString gelegd = legNeer(klad.pad + uitgepakt, doel, Neerleggen::verplaats);
            if (gelegd.isEmpty())
                throw EBestandsfout(metReden(doel));
            geplaatst << gelegd;
            // The key is normalised in the same way as in `plaatsVan`, otherwise the paths in the
            // tree wouldn't find their entry. The value is in the form in which a tree stores
            // paths, relative to the media folder of the restore.
            opdracht.geplaatst[Archiefindeling::materiaalnaam(naam(ingang))] =
                opgeslagenPad(gelegd, opdracht.materiaalmap);
            // Compared with the cleaned path, so that a doubled slash or a dot in the archive
            // isn't taken for a new name.
            if (gelegd != QDir::cleanPath(doel))
                andereNaam << gelegd;
        });
        // Failed entries count too, so the bar reaches the end: after 3 of 8 entries it stands at
        // 300 / 8 = 37.
        if (voortgangsvenster)
            voortgangsvenster->zetPositie(int(++gedaan * 100 / indeling.materiaal.size()));
    }
    // What is told as restored must survive a power cut. Only now, because the disk has been writing all the while.
    for (const QString& pad : std::as_const(geplaatst))
        try {
            // A file that can't be flushed is reported among those left out, although it stays
            // where it was placed.
            Bestandsstroom(pad, Bestandsstroom::lezen).naarSchijf();
        } catch (const Exception& fout) {
            overgeslagen << fout.Message;
        }
}

constexpr qsizetype hoogstens = 5; // in a message; the log has them all

// The number in brackets is the total: with 12 paths the text says (12) above the first five.
void meldAndereNamen(const QStringList& paden)
{
    if (!paden.isEmpty())
        toonInformatie(vertaald(u"Er stonden al andere bestanden met dezelfde naam. Die zijn gebleven. Uit de "
                                "veiligheidskopie kwamen:"_s) +
                       u" (%1)\r\n\r\n"_s.arg(paden.size()) + paden.mid(0, hoogstens).join(u"\r\n"_s));
}

void meldOvergeslagen(const QStringList& redenen)
{
    if (!redenen.isEmpty())
        toonFout(vertaald(u"Niet alle bestanden uit de veiligheidskopie zijn teruggezet."_s) +
                 u" (%1)\r\n\r\n"_s.arg(redenen.size()) + redenen.mid(0, hoogstens).join(u"\r\n"_s));
}
} // namespace

QString stamboombestandInVeiligheidskopie(const QString& archief)
{
    const ZipLezer zip(archief);
    const int ingang = Archiefindeling(zip).stamboom;
    return ingang < 0 ? QString() : NsBestand::bestandsnaamUitPad(zip.ingangen()[std::size_t(ingang)].naam);
}

bool bevatMateriaal(const QString& archief)
{
    // Media are recognised by the layout alone; nothing is unpacked for this answer.
    return !Archiefindeling(ZipLezer(archief)).materiaal.empty();
}

// Compares the identity in the header of the existing tree with that in the archive. When both are
// known and differ, a free name is proposed; when they are equal, or the archive gives none, the
// existing tree is the one to be replaced.
QString voorgesteldeStamboom(const QString& archief)
{
    const QString pad = NsKwistelFolder::geefStambomenFolder() +
                        NsBestand::zonderExtensie(NsBestand::bestandsnaamUitPad(archief)) + u".kwsb"_s;
    try {
        ClsDatabaseHeader kop;
        Bestandsstroom(pad, Bestandsstroom::lezen).leesPrecies(&kop, sizeof kop);
        const QByteArray terug = Archiefindeling::stamboomIn(archief);
        if (!terug.isEmpty() && terug != Archiefindeling::stamboomVan(kop))
            return NsBestand::vrijeNaam(pad);
    } catch (const Exception&) { // there is none, or it is so damaged that this may be its backup
    }
    return pad;
}

void meldTerugzettenMislukt(const QString& reden)
{
    const QString melding = u"Het openen van de veiligheidskopie is niet gelukt."_s;
    // The log gets the text untranslated, with the reason behind it.
    Logboek::schrijfLogregel(u"Bestand openen: [FOUT] "_s + melding + u' ' + reden);
    toonFout(reden.isEmpty() ? melding : vertaald(melding) + u"\r\n\r\n"_s + reden);
}

// The branches that show a message fall through to the false at the end. The old layout is tested
// first, because the advice to use an earlier version is of more use than the message that no tree
// was found. Whether the target may be overwritten matters only when a tree is to be restored.
bool kanTerugzetten(const Terugzetting& opdracht)
{
    if (Archiefindeling(ZipLezer(opdracht.archief)).isOudeIndeling)
        toonFout(u"Open deze veiligheidskopie in Kwistel 6 of een eerdere versie."_s);
    else if (opdracht.stamboom && stamboombestandInVeiligheidskopie(opdracht.archief).isEmpty())
        meldTerugzettenMislukt(vertaald(u"De veiligheidskopie bevat geen stamboom."_s));
    else
        return !opdracht.stamboom || !NsBestand::weigerOpenStamboom(opdracht.stamboompad);
    return false;
}

bool ruimteVoorTerugzetten(const Terugzetting& opdracht)
{
    const QString map = NsBestand::mapUitPad(opdracht.stamboompad);
    // The folders are made first, because the free space and the disk are asked of them below.
    if ((opdracht.stamboom && !maakMap(map)) || (opdracht.materiaal && !maakMap(opdracht.materiaalmap)))
        return false;
    const ZipLezer zip(opdracht.archief);
    const Archiefindeling indeling(zip);
    const qint64 stamboom =
        totaleGrootte(zip, {indeling.stamboom, indeling.log}) + totaleGrootte(zip, indeling.overige);
    const qint64 materiaal = totaleGrootte(zip, indeling.materiaal);
    // On one disk the two needs have to be added. With 100 MB for the tree and 300 MB of media,
    // 800 MB is needed; asked separately, 200 and 600 would both pass on a disk with 700 free. The
    // highest possible sum is 3 * 2^60, and its double still fits in a qint64.
    if (opdracht.stamboom && opdracht.materiaal &&
        Bestandssysteem::schijf(map) == Bestandssysteem::schijf(opdracht.materiaalmap))
        return schijfruimteVoorTerugzetten(map, stamboom + materiaal);
    return (!opdracht.stamboom || schijfruimteVoorTerugzetten(map, stamboom)) &&
           (!opdracht.materiaal || schijfruimteVoorTerugzetten(opdracht.materiaalmap, materiaal));
}

bool schijfruimteVoorTerugzetten(const QString& map, qint64 bytes)
{
    // Twice the size is asked, with a minimum of 5 MB. For 10 MB, 20 free passes and 15 is
    // refused. For 1 MB, 3 free is below the minimum but above the double, so the user may choose.
    // A negative answer for the free space also leads to that question instead of a refusal.
    const qint64 vrij = NsBestand::vrijeSchijfruimte(map), nodig = std::max(2 * bytes, kleinsteRuimte);
    if (vrij >= nodig)
        return true;
    const QString nodigMb = QString::number(qRound64(double(nodig) / megabyte));
    if (vrij >= 0 && 2 * bytes > vrij) {
        toonFout(vertaald(u"Er is onvoldoende ruimte om de veiligheidskopie terug te zetten."_s) +
                 vertaald(u" Maak ruimte op deze schijf of open de veiligheidskopie op een schijf met minimaal "_s) +
                 nodigMb + vertaald(u" Mb beschikbare ruimte."_s));
        return false;
    }
    return vraagJaNee(vertaald(u"Er is voldoende ruimte om de veiligheidskopie terug te zetten, maar er is onvoldoende "
                               "ruimte om de stamboom vanaf deze schijf te kunnen openen."_s) +
                      u"\r\n"_s + vertaald(u"Om de stamboom te kunnen openen moet er namelijk minimaal "_s) + nodigMb +
                      vertaald(u" Mb beschikbare ruimte zijn."_s) + u"\r\n"_s +
                      vertaald(u"De veiligheidskopie toch op "_s) + map + vertaald(u" terug zetten?"_s));
}

QStringList veiligheidskopieTerugzetten(Terugzetting& opdracht, const std::function<void(const QString&)>& opLog)
{
    Uitpakker uitpakker(opdracht, opLog);
    const auto waarheid = [](bool waarde) { return waarde ? u"true"_s : u"false"_s; };
    for (const QString& regel :
         {QString(), u"*** VEILIGHEIDSKOPIE ***"_s, u"    Parameters:"_s, u"    Filename : "_s + opdracht.archief,
          u"    Tree : "_s + NsBestand::mapUitPad(opdracht.stamboompad), u"    Archive : "_s + opdracht.materiaalmap,
          u"    RestoreTree : "_s + waarheid(opdracht.stamboom),
          u"    RestoreArchive : "_s + waarheid(opdracht.materiaal)})
        uitpakker.log(regel);
    {
        // The block ends the progress task and closes the log before the messages below are shown.
        const Voortgangstaak taak(NsBestand::bestandsnaamUitPad(opdracht.archief) + u' ' + vertaald(u"terugzetten"_s),
                                  100);
        // When this raises, the media are left alone.
        if (opdracht.stamboom)
            uitpakker.zetStamboomTerug();
        // No tree is open: the rest is told in the log of the one that has come back.
        const bool eigenLog = opdracht.stamboom && !Logboek::isOpen();
        // Opened only after the tree has been restored, because the log from the archive may have
        // been put at this very path.
        if (eigenLog)
            Logboek::openLogbestand(NsBestand::zonderExtensie(opdracht.stamboompad) + u".log"_s);
        // Closes the log when restoring the media raises as well, and leaves alone a log that was
        // already open.
        const auto sluitLog = qScopeGuard([&] {
            if (eigenLog)
                Logboek::sluitLogbestand();
        });
        if (opdracht.materiaal)
            uitpakker.zetMateriaalTerug();
        // These lines are written whatever the logging level, since the messages to the user show
        // only the first few.
        for (const QString& pad : std::as_const(uitpakker.andereNaam))
            uitpakker.log(u"    Er stond al een ander bestand met die naam: "_s + pad, true);
        for (const QString& reden : std::as_const(uitpakker.overgeslagen))
            uitpakker.log(u"    [FOUT] "_s + reden, true);
        uitpakker.log({}, true);
        uitpakker.log(u"*** EINDE VEILIGHEIDSKOPIE ***"_s, true);
    }
    AchtergeblevenWerkmap::meld(uitpakker.terzijde);
    if (!opdracht.stamboom) // a restored tree gets the new names by itself
        meldAndereNamen(uitpakker.andereNaam);
    meldOvergeslagen(uitpakker.overgeslagen);
    return uitpakker.overgeslagen;
}

namespace
{
void gebruikMateriaalmap(ClsDatabase& boom, const QString& map)
{
    // Works on a copy and replaces the properties only when the folder differs, so that a tree
    // that already uses it isn't marked as changed. The choice of folder is recorded in both
    // cases.
    if (NsEigenschappen::Waarden waarden = NsEigenschappen::waarden; waarden.Files != map) {
        waarden.Files = map;
        NsEigenschappen::vervang(waarden);
        boom.zetGewijzigd(true);
    }
    EigenMappen::kies(boom.stamboompad, map);
}

// Where a file of the tree has come, in the folder of the restore; empty when the archive didn't have it.
QString plaatsVan(const Terugzetting& opdracht, const QString& opgeslagen)
{
    const auto plaats = opdracht.geplaatst.find(Archiefindeling::materiaalnaam(opgeslagen));
    return plaats == opdracht.geplaatst.end() ? QString() : plaats->second;
}
} // namespace

// Expects the tree to have been opened after the restore. False means that it may not be changed,
// that the paths could not be updated or that saving failed.
bool bewaarTeruggezet(ClsDatabase& boom, const Terugzetting& opdracht)
{
    if (!magWijzigen())
        return false;
    if (opdracht.materiaal)
        gebruikMateriaalmap(boom, opdracht.materiaalmap);
    const bool gevolgd = Materiaalbeheer::wijzigPaden(boom, [&](const QString& opgeslagen) {
        const QString plaats = plaatsVan(opdracht, opgeslagen);
        // An empty answer leaves a path as it is. The stored form has backslashes, so the old path
        // is converted before comparing; otherwise one with slashes would count as changed.
        return plaats == NsBestand::naarBackslash(opgeslagen) ? QString() : plaats;
    });
    if (!gevolgd)
        return false;
    if (!boom.isGewijzigd() && boom.controleVlaggen == vvConverteerbaar)
        return true; // the conversion has just written it
    // Also without new paths the tree is marked as changed and written, except in the case above.
    boom.zetGewijzigd(true);
    return boom.bewaar();
}

void geefTerugWatOntbrak(ClsDatabase& boom, const Terugzetting& opdracht)
{
    if (!magWijzigen() || Archiefindeling::stamboomIn(opdracht.archief) != Archiefindeling::stamboomVan(boom.header))
        return;
    // Gathered before the calls below choose another media folder, because whether a file exists
    // depends on the folder in use.
    QSet<QString> gemist; // in the folder of until now: the other may hold a picture of somebody else with that name
    Materiaalbestanden bestanden;
    for (const ClsMateriaalRecord* item : boom.materiaallijst)
        if (const QString pad = boom.materiaalteksten.leesTekst(item->pad); !bestanden.bestaat(pad))
            gemist << pad;
    // When the tree's own folder still exists, its properties keep it and only the choice of
    // folder is recorded. Otherwise the folder of the restore becomes that of the tree.
    if (Bestandssysteem::mapBestaat(NsEigenschappen::waarden.Files))
        EigenMappen::kies(boom.stamboompad, opdracht.materiaalmap);
    else
        gebruikMateriaalmap(boom, opdracht.materiaalmap);
    Materiaalbeheer::wijzigPaden(boom, [&](const QString& opgeslagen) {
        // Only paths that were missing and that the archive supplied are changed. The place is
        // relative to the folder of the restore, so it is made a full path first and then stored
        // as seen from the tree's own folder, which may be another one.
        const QString plaats = Bestandssysteem::metSchuineStrepen(plaatsVan(opdracht, opgeslagen));
        return plaats.isEmpty() || !gemist.contains(opgeslagen)
                   ? QString()
                   : opgeslagenPad(opdracht.materiaalmap + plaats, NsEigenschappen::waarden.Files);
    });
}
