/*
 * Imports a GEDCOM file into the open tree or into a new one, and undoes the work when that fails.
 * lees comes first: it loads and repairs the text, asks about files elsewhere on the computer and
 * gives gedcom the rule for linking them. naarHuidigeStamboom and naarNieuweStamboom then prepare
 * the global Database, and both use importeer for the reading itself. The linking rule collects
 * folders in bestandsmappen while importeer runs. Results are returned as a bool, and the reasons
 * go to the log callback of gedcom.
 */
#include "gedcomImport.h"
#include "database/eigenMappen.h"
#include "database/nsEigenschappen.h"
#include "database/recordbestanden.h"
#include "database/vervanging.h"
#include "gedcom/utf8herstel.h"
#include "platform/diagnose.h"
#include "platform/latervast.h"
#include "platform/metreden.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsTekstbestand.h"
#include "storage/clsKwistelVersie.h"
#include "storage/nsDeelbestanden.h"
#include <QDir>

using namespace Qt::StringLiterals;

namespace
{
// Without a log callback the message is dropped; the caller still learns of the failure from its
// own result.
void meldFout(const ClsGedcom& gedcom, const QString& text)
{
    if (gedcom.opLog)
        gedcom.opLog(text, true);
}

// Keeps a badly damaged file from flooding the log: 40 damaged lines give 25 messages and one
// total of 40, while 25 lines give no total.
void meldBeschadigd(const ClsGedcom& gedcom, const std::vector<std::uint32_t>& regels)
{
    constexpr std::size_t meesteGenoemd = 25;
    for (std::size_t i = 0; i < std::min(regels.size(), meesteGenoemd); ++i)
        meldFout(gedcom, u"Regel %1: een beschadigd teken is vervangen door \uFFFD"_s.arg(regels[i]));
    if (regels.size() > meesteGenoemd)
        meldFout(gedcom, u"Beschadigde tekens in het hele bestand: %1"_s.arg(regels.size()));
}

// Database must not hold a tree on entry, since the pointer is overwritten. After a failure it is
// null.
bool maakEnOpen(const QString& pad, bool inGeheugen)
{
    NsEigenschappen::standaardwaarden();
    // The tree is made through a temporary object, which is gone before the lasting one opens the
    // same path.
    if (!ClsDatabase(pad).nieuweStamboom())
        return false;
    Database = new ClsDatabase(pad, nullptr, inGeheugen ? 0 : 1);
    if (Database->openStamboombestand())
        return true;
    delete std::exchange(Database, nullptr);
    return false;
}

// Limits how far vraagBestanden looks for a line end, so that a text without line ends is not
// scanned to its end at each hit.
constexpr qsizetype langstePad = 4096;

bool isRegeleinde(QChar c)
{
    return c == u'\r' || c == u'\n';
}

// The file that a FILE line names; empty when this computer has none under that full path.
QString opDezeComputer(QStringView waarde)
{
    // The slashes are made uniform before the path is cleaned and tested. A relative value such as
    // "foto/a.jpg" gives an empty result, whether or not such a file exists.
    const QString pad = QDir::cleanPath(Bestandssysteem::metSchuineStrepen(waarde.trimmed().toString()));
    return pad.startsWith(u'/') && Bestandssysteem::bestaat(pad) ? pad : QString();
}

QString logpad(const QString& stamboompad)
{
    return NsBestand::zonderExtensie(stamboompad) + u".log"_s;
}

// The changed mark is cleared first, so that closing finds nothing to save.
void sluitZonderBewaren()
{
    Database->zetGewijzigd(false);
    delete std::exchange(Database, nullptr);
}
} // namespace

// Whoever wrote the file may have named private files of the user: he only had to guess their names. Those beside the
// GEDCOM file came with it; for others the user decides.
void GedcomImport::vraagBestanden(const QString& text, const QString& gedcompad)
{
    const QString merk = u" FILE "_s;
    // A set, so that a photo named by ten persons counts once in the question.
    QSet<QString> elders;
    for (qsizetype i = text.indexOf(merk); i >= 0; i = text.indexOf(merk, i + 1)) {
        const QStringView rest = QStringView(text).mid(i + merk.size(), langstePad);
        const QStringView waarde = rest.left(std::ranges::find_if(rest, isRegeleinde) - rest.begin());
        const QString pad = opDezeComputer(gedcom.bestandVan(waarde.trimmed().toString()));
        if (!pad.isEmpty() && !EigenMappen::kwamMee(NsBestand::mapUitPad(pad), gedcompad))
            elders << pad;
    }
    // With no files elsewhere mag stays false and no question is asked; the same test keeps
    // elders.begin() from being read on an empty set.
    const bool mag =
        !elders.isEmpty() &&
        vraagJaNee(vertaald(u"Dit GEDCOM-bestand noemt foto's of andere bestanden op deze computer die er niet bij "
                            "liggen. Aantal: "_s) +
                   QString::number(elders.size()) + u"\r\n"_s + vertaald(u"Eén ervan is: "_s) + *elders.begin() +
                   u"\r\n\r\n"_s +
                   vertaald(u"Ze kunnen meegaan in rapporten, exports en veiligheidskopieën. Kies alleen Ja als deze "
                            "bestanden bij uw stamboom horen."_s) +
                   u"\r\n\r\n"_s + vertaald(u"Deze bestanden koppelen?"_s));
    bestandsmappen.clear();
    // Runs later, during the import, and therefore holds its own copies of mag and gedcompad.
    gedcom.magKoppelen = [this, mag, gedcompad](const QString& waarde) {
        const QString pad = opDezeComputer(waarde), map = NsBestand::mapUitPad(pad);
        // Names no existing file under a full path here, so there is nothing to ask permission
        // for.
        if (pad.isEmpty())
            return true;
        // A No from the user still lets through the files that came with the GEDCOM file.
        if (!mag && !EigenMappen::kwamMee(map, gedcompad))
            return false;
        // importeer hands these folders to EigenMappen once the reading is done.
        bestandsmappen << map;
        return true;
    };
}

bool GedcomImport::lees(const QString& gedcompad)
{
    try {
        eTekstcodering codering = tcAnsi;
        std::vector<std::uint32_t> beschadigd;
        // The repair works on the raw bytes, before they become text. The damaged line numbers are
        // kept until the text is loaded, and reported then.
        QString text = NsBestand::LeesTekstBestandInBuffer(gedcompad, codering,
                                                           [&](QByteArray& bytes) { beschadigd = herstelUtf8(bytes); });
        gedcom.map = NsBestand::mapUitPad(NsBestand::volledigPad(gedcompad));
        // Must come before zetTekst, which takes the text over by move.
        vraagBestanden(text, gedcompad);
        gedcom.zetTekst(std::move(text), codering);
        meldBeschadigd(gedcom, beschadigd);
        return true;
    } catch (const std::exception& fout) {
        Diagnose::uitzondering(u"GedcomImport::lees"_s, fout);
        meldFout(gedcom, QString::fromUtf8(fout.what()));
        return false;
    }
}

bool GedcomImport::legVast(LaterVast& later)
{
    if (later.legVast())
        return true;
    meldFout(gedcom, metReden(vertaald(u"De stamboom kan niet naar de schijf worden geschreven."_s)));
    return false;
}

// Works on the global Database, which must be open. An import that succeeded can still turn into a
// failure here, when the files or settings can't be written.
bool GedcomImport::importeer(std::uint32_t eerstePersoonId, bool inGeheugen)
{
    Logboek::schrijfLogregel({});
    Logboek::schrijfLogregel(u"START GEDCOM-IMPORT"_s);
    gedcom.status = ClsGedcom::bezig;
    bool gelukt = gedcom.Import(*Database, eerstePersoonId);
    // Read before the status goes back to rust, which would wipe out the sign that the user
    // stopped.
    gestopt = gedcom.status == ClsGedcom::stoppen;
    gedcom.status = ClsGedcom::rust;
    // Has to follow Import, because the linking rule fills the list during it.
    for (const QString& map : std::as_const(bestandsmappen))
        EigenMappen::kies(Database->stamboompad, map);
    if (gelukt) {
        try {
            // The tree was built in memory; from here on its data belong on disk, before the
            // settings are written.
            if (inGeheugen)
                Database->zetBestandsmodus(ClsBestandbasis::opSchijf, true);
            Database->header.programmaversie = ClsKwistelVersie::vanProgramma().alsGetal();
            NsEigenschappen::bewaar(Database->basispad + u".ini"_s); // the reference person is one of them
        } catch (const std::exception& fout) {                       // a full disk
            Diagnose::uitzondering(u"GedcomImport::importeer"_s, fout);
            meldFout(gedcom, QString::fromUtf8(fout.what()));
            gelukt = false;
        }
    }
    Logboek::schrijfLogregel(gelukt ? u"EINDE GEDCOM-IMPORT"_s : u"GEDCOM-IMPORT AFGEBROKEN"_s);
    Logboek::schrijfLogregel({});
    return gelukt;
}

// Adds to the open tree. onthoudStand comes before any change, so when it fails the tree is simply
// left as it was.
bool GedcomImport::naarHuidigeStamboom(bool inGeheugen)
{
    if (!Database->onthoudStand()) {
        meldFout(gedcom, metReden(ClsVertaler::vertaal(
                             u"De stamboom kan niet worden veiliggesteld. Controleer of de schijf vol is."_s)));
        return false;
    }
    bool gelukt = false;
    {
        // A power cut brings the old tree back, until the new one is on disk as a whole.
        LaterVast later({Database->werkmap});
        if (inGeheugen)
            Database->zetBestandsmodus(ClsBestandbasis::inGeheugen, true);
        // New persons start at a free number, so they don't take the place of those already in the
        // tree. legVast is skipped after a failed import.
        gelukt = importeer(Database->vrijNummer(itemPersoon, Database->personenlijst.volgendeId()), inGeheugen) &&
                 legVast(later);
    }
    // The inner block has ended, so LaterVast is gone before the remembered state is dropped or
    // put back.
    if (gelukt)
        Database->vergeetStand();
    else
        Database->herstelStand();
    return gelukt;
}

bool GedcomImport::naarNieuweStamboom(const QString& stamboompad, bool inGeheugen)
{
    // A tree that is to be replaced stays until the new one is complete.
    const bool vervangt = Bestandssysteem::bestaat(stamboompad);
    // An existing "fam.x" is left alone; the import is built in the same folder under a name based
    // on "_import_fam.x".
    const QString pad = !vervangt ? stamboompad
                                  : NsBestand::vrijeNaam(NsBestand::mapUitPad(stamboompad) + u"_import_"_s +
                                                         NsBestand::bestandsnaamUitPad(stamboompad));
    // There is nothing to lose before it is complete.
    LaterVast later({NsBestand::werkmapVanStamboom(Bestandssysteem::canoniek(pad)), pad});
    // Looked up before the tree is made, so that a log that was already there is not cleaned away
    // below.
    const bool hadLog = Bestandssysteem::bestaat(logpad(pad));
    bool gelukt = maakEnOpen(pad, inGeheugen);
    if (!gelukt)
        meldFout(gedcom, ClsVertaler::vertaal(u"Fout bij maken stamboom"_s));
    // A new tree numbers its persons from 1. When another tree is to be replaced, legVast is
    // skipped, because this path is then only a stopover.
    gelukt = gelukt && importeer(1, inGeheugen) && (vervangt || legVast(later));
    if (gelukt && vervangt)
        gelukt = vervang(stamboompad);
    else if (gelukt && !Database->bewaar()) // the persons are in the open tree, which asks to be saved when it closes
        meldFout(gedcom, ClsVertaler::vertaal(u"Er is een fout opgetreden tijdens het bewaren."_s));
    // Database is already null when maakEnOpen failed or when vervang could not reopen the tree.
    if (!gelukt && Database)
        sluitZonderBewaren();
    QStringList resten{pad};
    if (!hadLog)
        resten << logpad(pad);
    // After a replacement pad is the temporary tree, not stamboompad, so removing it leaves the
    // result in place.
    if (!gelukt || vervangt) // nothing stays of what was made on the way
        for (const QString& rest : std::as_const(resten))
            if (Bestandssysteem::bestaat(rest))
                NsBestand::verwijderBestand(rest);
    return gelukt;
}

// The open tree takes the place of this one.
bool GedcomImport::vervang(const QString& stamboompad)
{
    // What a crash left behind would come back as the tree. As long as that can't go, the old tree stays.
    try {
        AchtergeblevenWerkmap::meld(AchtergeblevenWerkmap(stamboompad).ruimOp());
    } catch (const Exception& fout) {
        Diagnose::uitzondering(u"GedcomImport::vervang"_s, fout);
        meldFout(gedcom, QString::fromUtf8(fout.what()));
        return false;
    }
    // Resets the attributes of the old file before bewaarAls writes to that path.
    NsBestand::zetBestandsattribuut(stamboompad, Bestandssysteem::normaal);
    if (!Database->bewaarAls(stamboompad)) {
        meldFout(gedcom, ClsVertaler::vertaal(u"Er is een fout opgetreden tijdens het bewaren."_s));
        return false;
    }
    // Taken while Database still exists; the next line deletes it. The log is moved after the tree
    // has been closed.
    const QString log = logpad(Database->stamboompad);
    sluitZonderBewaren();
    Logboek::verplaatsLogbestand(log, logpad(stamboompad));
    // Opens the tree again from its final path, so that later work no longer uses the temporary
    // one. If that fails, Database is null and the caller must not close it.
    Database = new ClsDatabase(stamboompad);
    if (Database->openStamboombestand())
        return true;
    delete std::exchange(Database, nullptr);
    return false;
}
