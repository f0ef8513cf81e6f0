/*
 * Brings a work folder into memory and settles how the tree may be used: writable, view only, or
 * not opened. openStamboom first runs bereidWerkmapVoor, and a failure there goes to
 * herstelOpenen, which can start again from the tree file. After that leesIndexenEnLijsten fills
 * the indexes and lists, and Schadeonderzoek examines the result. The error text that remains,
 * empty or not, sets onvolledig and with it alleenLezenModus. The steps share overgenomen: while
 * it is set the folder holds unsaved work, so its marks of change are left alone.
 */
#include "database/clsWerkmap.h"
#include "database/nsEigenschappen.h"
#include "database/recordbestanden.h"
#include "database/schadeonderzoek.h"
#include "platform/diagnose.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "services/voortgang.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QUuid>
#include <QtEndian>

namespace
{
using namespace Qt::StringLiterals;

// Zero and negative numbers become 3 and large ones are cut to meesteGeneraties; whatever lies
// between passes unchanged.
int binnenGrenzen(int generaties)
{
    return generaties <= 0 ? 3 : std::min(generaties, NsEigenschappen::meesteGeneraties);
}
} // namespace

// True doesn't mean undamaged: a tree with errors that can still be shown opens too, with
// onvolledig set. An exception in the second try block gets no new attempt; the tree is closed and
// the answer is false.
bool ClsDatabase::openStamboom()
{
    try {
        toonVoortgang();
        bereidWerkmapVoor();
    } catch (const std::exception& fout) {
        Diagnose::uitzondering(u"ClsDatabase::openStamboom"_s, fout);
        return herstelOpenen(QString::fromUtf8(fout.what()));
    }
    try {
        QString fout = leesIndexenEnLijsten();
        Schadeonderzoek schade(*this, *map, overgenomen);
        // An error from reading is kept as it is and skips the search. Otherwise melding is asked
        // last, after zoek and herbouwIndexen, and an empty text from it lets the tree open for
        // writing.
        if (fout.isEmpty()) {
            schade.zoek();
            schade.herbouwIndexen();
            fout = schade.melding();
        }
        // The last save is whole, and what came after it is not.
        if (!fout.isEmpty() && schade.kanTerugNaarStamboombestand())
            return herstelOpenen(fout);
        // Called on success as well, because an earlier attempt on this object may have left
        // onvolledig set.
        zetOnvolledig(!fout.isEmpty());
        if (onvolledig && !overgenomen) { // the user changed nothing: an index may have been made again
            NsBestand::zetAttribuutRecursief(werkmap, Bestandssysteem::alleenLezen);
            for (const auto& [soort, bestand] : bestanden)
                bestand->gewijzigd = false;
        }
        if (onvolledig)
            toonFout(vertaald(u"Bij het openen van de stamboom is de volgende fout opgetreden:"_s) + u"\r\n"_s + fout +
                     u"\r\n\r\n"_s +
                     vertaald(u"U kunt de stamboom bekijken, maar niet wijzigen of bewaren. Zet een recente "
                              "veiligheidskopie terug."_s) +
                     Schadeonderzoek::laatsteKopie(*this));
        else if (overgenomen)
            ruimHalveWijzigingenOp();
        // pakUit takes gekeurd from the unpacking report, and a folder marked that way skips this
        // sweep. So does a view-only tree, which must not be written to.
        if (!onvolledig && !map->gekeurd)
            schade.ruimLegeRecordsOp();
        // The first eight bytes are enough to see that no GUID was set. One from maakGuid never
        // has them all zero, since a random UUID carries its version number in data3, which lies
        // in bytes 6 and 7.
        if (std::all_of(header.stamboomGuid, header.stamboomGuid + 8, [](std::uint8_t byte) { return byte == 0; }))
            maakGuid();
        // After maakGuid, so that the remembered header has the new GUID. leesHeader falls back on
        // this copy when the header of the tree file can't be used.
        map->onthoudKop(header);
        zetAutoAanvullen(!NsProgrammaSettings::Main.NotAutoComplete);
        if (!onvolledig)
            for (const auto& [soort, bestand] : bestanden)
                bestand->bestandsgrootte(); // opens it: see herstelWerkmap
        schijf = Bestandssysteem::schijf(werkmap);
    } catch (const std::exception& fout) {
        Diagnose::uitzondering(u"ClsDatabase::openStamboom"_s, fout);
        verbergVoortgang();
        toonFout(vertaald(u"Bij het openen van de stamboom is de volgende fout opgetreden:"_s) + u"\r\n"_s +
                 QString::fromUtf8(fout.what()));
        // A half-loaded tree must not stay behind, so what was opened so far is closed before the
        // caller hears of the failure.
        sluitStamboom();
        return false;
    }
    geopend = true;
    verbergVoortgang();
    // Until this is set voegOnlineVerzoekToe answers false and queues nothing, so loading the
    // persons causes no online requests.
    onlineActief = true;
    Logboek::schrijfLogregel(naam + u" geopend."_s);
    return true;
}

// Everything up to the record files being ready for use. What it raises, another try may mend.
void ClsDatabase::bereidWerkmapVoor()
{
    auto& sortering = NsProgrammaSettings::PersonsList.Sort;
    constexpr int buitenBereik = 0x10000; // far more than there are orders
    if (const auto woord = static_cast<int>(header.persoonslijstSortering);
        woord >= buitenBereik || woord <= -buitenBereik) {
        toonInformatie(u"De volgorde van de personenlijst is in dit bestand beschadigd. Kwistel gebruikt de "
                       "standaardvolgorde."_s);
        header.persoonslijstSortering = 0;
    }
    // The header holds the order one higher than the setting, which leaves 0 free for no order. A
    // damaged value was just made 0, becomes 2 here and ends as Sort 1; a stored 5 gives Sort 4.
    if (header.persoonslijstSortering == 0)
        header.persoonslijstSortering = 2;
    sortering = static_cast<int>(header.persoonslijstSortering) - 1;

    NsEigenschappen::lees(basispad + u".ini"_s);
    auto& eigenschappen = NsEigenschappen::waarden;
    // The .ini file can hold any number, so both values are limited right after reading, before a
    // screen uses them.
    eigenschappen.MaxMainScreen = binnenGrenzen(eigenschappen.MaxMainScreen);
    eigenschappen.MaxRelationScreen = binnenGrenzen(eigenschappen.MaxRelationScreen);

    Logboek::openLogbestand(stamboommap + naam + u".log"_s);
    Logboek::schrijfLogregel({});
    Logboek::schrijfLogregel(u"=== OPEN ClsDatabaseHeader "_s + naam + u" ==="_s);
    zetBestandsnamen();
}

// A failure while the work folder was set up: once the tree is opened again from its tree file.
bool ClsDatabase::herstelOpenen(const QString& fout)
{
    verbergVoortgang();
    // Allows a single retry. The first failure clears the flag and calls openStamboombestand,
    // which may fail and come back here. The second pass finds the flag cleared, sets it again for
    // a later opening and gives up, so the two methods can't keep calling each other.
    if (!herstelToegestaan) {
        herstelToegestaan = true;
        toonFout(vertaald(u"Kwistel heeft de fout helaas niet kunnen herstellen."_s) + u"\r\n"_s +
                 vertaald(u"Verwijder de verborgen map"_s) + u" \""_s + werkmap + u"\" "_s +
                 vertaald(u"en open de stamboom dan opnieuw, of zet een recente veiligheidskopie terug."_s));
        sluitStamboom();
        return false;
    }
    herstelToegestaan = false;
    toonInformatie(vertaald(u"Bij het openen van de stamboom is de volgende fout opgetreden:"_s) + u"\r\n\r\n"_s +
                   fout + u"\r\n\r\n"_s + vertaald(u"Kwistel probeert deze fout te herstellen."_s));
    // With the folder out of the way the retry finds no unsaved work to take over and unpacks the
    // tree file instead. If it can't be moved, overgenomen stays set.
    if (overgenomen && zetWerkmapTerzijde()) {
        // Must follow zetWerkmapTerzijde, since the message names the place in map->terzijde.
        meldNietGoedAfgesloten();
        overgenomen = false;
    }
    sluitStamboom();
    return openStamboombestand();
}

// Answers what went wrong first. The rest is read all the same: it is what the user can still see of his tree.
QString ClsDatabase::leesIndexenEnLijsten()
{
    QString fout;
    // Keeps the first message only; later ones are often the result of it.
    const auto meld = [&](const QString& foutmelding) {
        if (fout.isEmpty())
            fout = foutmelding;
    };
    // Runs one step and turns an exception into a message, so that the next step still gets its
    // turn. Progress moves on after a failed step too: eleven indexes and three lists make
    // fourteen steps.
    const auto stap = [&](const QString& foutmelding, auto&& lees) {
        try {
            lees();
        } catch (const std::exception& uitzondering) {
            Diagnose::uitzondering(u"ClsDatabase::openStamboom"_s, uitzondering);
            meld(foutmelding + u" ("_s + QString::fromUtf8(uitzondering.what()) + u')');
        }
        stapVoortgang();
    };
    for (ClsIndexbestand* index : std::initializer_list<ClsIndexbestand*>{
             &materiaalkoppelingen, &feitkoppelingen, &groepkoppelingen, &koppelingen, &geboorteIndex, &relatieIndex,
             &overlijdenIndex, &groepIndex, &conditieIndex, &matchIndex, &valueAddIndex}) {
        const QString leesfout = vertaald(u"Leesfout in bestand "_s) + index->weergavenaam;
        stap(leesfout, [&] {
            if (index->leesIndexbestand())
                return;
            // An index that can be made again from the records is only noted as damaged. Since
            // fout then stays empty, openStamboom goes on to herbouwIndexen. For other indexes the
            // error is reported, and the tree can't open as complete. An exception from the read
            // goes to stap and is reported in either case.
            map->beschadigd.insert(index->bestandsoort);
            if (!Schadeonderzoek::volgtUitRecords(index->bestandsoort))
                meld(leesfout);
        });
    }
    stap(vertaald(u"Fout in vullen materiaallijst"_s), [&] { vulMateriaallijst(); });
    stap(vertaald(u"Fout in vullen feitenlijst"_s), [&] { vulFeitenlijst(); });
    stap(vertaald(u"Fout in vullen personenlijst"_s), [&] { vulPersonenlijst(nullptr); });
    return fout;
}

namespace
{
// Hands every live record of the file to `neem`, with its number. Answers what keeps it from reading on: the caller
// raises it once the user can see the records that came before.
template <class T, class Neem>
std::exception_ptr leesLevende(ClsBestandMetDatarecords<T>& bestand, std::uint32_t aantal, Neem&& neem)
{
    for (std::uint32_t nummer = 0; nummer < aantal; ++nummer) {
        T record;
        try {
            // Deleted records are passed over but keep their number, so the numbers handed to neem
            // can have gaps.
            if (bestand.leesRecordUitDataBestand(record, nummer) != lrLevend)
                continue;
        } catch (const Exception&) {
            return std::current_exception();
        }
        // Outside the try block, so that an exception from neem isn't mistaken for a record that
        // can't be read.
        neem(record, nummer);
    }
    return nullptr;
}

// Fills a list in one go from the live records. If record 6 of 10 can't be read, the list gets the
// live ones among 0 to 5 and the exception follows after that.
template <class Lijst, class T> void vulLijst(Lijst& lijst, ClsBestandMetDatarecords<T>& bestand)
{
    const std::uint32_t aantal = bestand.aantalLeesbaar();
    std::vector<T> records;
    records.reserve(aantal);
    const std::exception_ptr fout = leesLevende(bestand, aantal, [&](T& record, std::uint32_t nummer) {
        // The position in the file is the record's number; later writes and deletions use it to
        // find the record again.
        record.recordnummer = nummer;
        records.push_back(record);
    });
    lijst.vervang(records);
    if (fout)
        std::rethrow_exception(fout);
}
} // namespace

void ClsDatabase::vulMateriaallijst()
{
    vulLijst(materiaallijst, materiaal);
}

void ClsDatabase::vulFeitenlijst()
{
    vulLijst(feitenlijst, feiten);
}

// Fills the list from nothing, so it can be called again on a loaded tree. The window may be null:
// leesIndexenEnLijsten passes none and counts the whole list as one step.
void ClsDatabase::vulPersonenlijst(IVoortgang* venster)
{
    personenlijst.wis();
    const std::uint32_t aantal = personen.aantalLeesbaar();
    personenlijst.reserveer(aantal);
    if (venster) {
        venster->zetMaximum(static_cast<int>(aantal));
        venster->zetPositie(0);
    }
    const std::exception_ptr fout = leesLevende(personen, aantal, [&](ClsPersoonRecord& record, std::uint32_t nummer) {
        if (record.idGet() == 0) // damage, and nobody to show
            return;
        auto persoon = std::make_unique<ClsPersoon>();
        // Copies just the record part; whatever else ClsPersoon holds keeps the value from its
        // constructor.
        static_cast<ClsPersoonRecord&>(*persoon) = record;
        persoon->recordnummerSet(nummer);
        // A refused duplicate is logged and loading goes on. The id comes from record, because
        // persoon has been moved away by then.
        if (!personenlijst.voegToe(std::move(persoon)))
            Logboek::schrijfLogregel(u"[FOUT] Persoon %1 komt dubbel voor"_s.arg(record.idGet()));
        if (venster)
            venster->stap();
    });
    if (fout)
        std::rethrow_exception(fout);
    personenlijst.sorteer(true);
}

// The check stands before && so that every file in the list is examined, even after one has
// failed.
bool ClsDatabase::controleerBestandsgroottes()
{
    bool goed = true;
    for (ClsDatabestand* bestand : std::initializer_list<ClsDatabestand*>{
             &personen, &geboorten, &relaties, &overlijdens, &feiten, &materiaal, &groepen, &condities, &matches})
        goed = bestand->controleerBestandsgrootte() && goed;
    return goed;
}

// Writes the GUID in a fixed byte order, whatever the processor: data1 with value 0x01020304 is
// stored as 04 03 02 01. The last eight bytes have no order to turn round and are copied as they
// are.
void ClsDatabase::maakGuid()
{
    const QUuid guid = QUuid::createUuid();
    qToLittleEndian(guid.data1, header.stamboomGuid);
    qToLittleEndian(guid.data2, header.stamboomGuid + 4);
    qToLittleEndian(guid.data3, header.stamboomGuid + 6);
    std::copy(std::begin(guid.data4), std::end(guid.data4), header.stamboomGuid + 8);
}

// Does nothing when the value stays the same, so an alleenLezenModus set for another reason
// survives. A real change makes alleenLezenModus follow, in both directions, and clears the owner
// thread.
void ClsDatabase::zetOnvolledig(bool waarde)
{
    if (waarde == onvolledig)
        return;
    onvolledig = waarde;
    eigenaarThreadId = 0;
    alleenLezenModus = waarde;
}

void ClsDatabase::toonVoortgang()
{
    if (voortgangsvenster)
        voortgangsvenster->toon(naam);
}

// Bar and window are separate pointers and either may be null; loading then runs without showing
// progress.
void ClsDatabase::stapVoortgang()
{
    if (voortgangsbalk)
        voortgangsbalk->stap();
}

void ClsDatabase::verbergVoortgang()
{
    if (voortgangsvenster)
        voortgangsvenster->verberg();
}
