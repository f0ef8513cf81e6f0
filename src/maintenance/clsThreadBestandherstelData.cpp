/*
 * Packs the record files of the open tree: a file is read whole, its live records are moved
 * together in memory, and the result takes the place of the old file. A pack gives records new
 * numbers, so whatever refers to them by number has to follow: an index is built anew, a list in
 * memory is renumbered on the main thread. The path is packDataFile, then vervang, then the index
 * or the list, with ClsPackedFile carrying the table from old to new numbers. Packing itself
 * leaves the disk alone until vervang, so a stop or an error before that keeps file and references
 * in step. Facts and media first lose the records that no link refers to.
 */
#include "database/boomsignalen.h"
#include "database/indexingangen.h"
#include "maintenance/clsThreadBestandherstel.h"
#include "platform/diagnose.h"
#include "platform/uitzondering.h"
#include "services/nsKwistel.h"
#include <cstring>
#include <unordered_set>

using namespace Qt::StringLiterals;

namespace
{
constexpr int levend = 1;                          // what reading a record answers
constexpr std::uint32_t geenNummer = 0xFFFFFFFF;   // of a record that a pack has dropped
constexpr std::uint32_t venstertekst = 0xFF000008; // the system's colour for text
// A file is a header followed by records of equal length, each with a number of informatiebytes in
// front of it that is 0 while the record is live.
constexpr std::size_t kopbytes = sizeof(ClsBestandHeader), informatiebytes = sizeof(std::uint32_t);

// Three kinds of record store their own number. Persons and facts get theirs each time they are read.
template <class T> void zetEigenNummer(T& record, [[maybe_unused]] std::uint32_t nummer)
{
    // The stored number has to equal the place in the file, so a pack must rewrite it for each
    // record that moves. For these groups the field is called reserve.
    if constexpr (std::is_same_v<T, ClsGroepRecord>)
        record.reserve = nummer;
    else if constexpr (std::is_same_v<T, ClsConditie> || std::is_same_v<T, ClsMateriaalRecord>)
        record.recordnummer = nummer;
}
} // namespace

// A data file without its deleted records, not yet on disk.
template <class T> struct ClsThreadBestandherstel::ClsPackedFile {
    // With a T of 100 bytes this is 104, and the data of record 2 begin at 2 * 104 + 4 = 212 bytes
    // past the header.
    static constexpr std::size_t lengte = informatiebytes + sizeof(T);

    // A number beyond the end of the old file, as a damaged index may hold, counts as dropped too.
    std::uint32_t nieuwNummer(std::uint32_t oud) const { return oud < nummers.size() ? nummers[oud] : geenNummer; }
    // The number is a place in `bytes` as they are at that moment: an old number while
    // packDataFile is still moving records, a new one once it has finished.
    T record(std::uint32_t nummer) const
    {
        T uit;
        std::memcpy(&uit, bytes.constData() + kopbytes + nummer * lengte + informatiebytes, sizeof uit);
        // Only types that have this method are cleaned. As packDataFile reads through here as
        // well, the cleaned record is also what gets written.
        if constexpr (requires { uit.wisVerouderd(); })
            uit.wisVerouderd();
        return uit;
    }

    // The entries that the index has keep their order. A live record without one gets one, unless the index knows its
    // key: then it is what a deletion left behind, and would come in front of the record that took its place.
    template <class Ingang> std::vector<Ingang> maakIndex(const ClsBestandMetIndexrecords<Ingang>& index) const
    {
        std::vector<Ingang> uit;
        std::vector<bool> genoemd(aantal);
        // The entry is made from the record itself and not copied from the old index, so that its
        // key and its number both fit the packed file.
        const auto neem = [&](std::uint32_t nummer) {
            uit.push_back(ingangVan(record(nummer), nummer));
            genoemd[nummer] = true;
        };
        // Entries for dropped records go, and `genoemd` lets only the first of two entries for one
        // record through.
        for (const Ingang& ingang : index.leesAlle())
            if (const std::uint32_t nummer = nieuwNummer(ingang.recordnummer); nummer != geenNummer && !genoemd[nummer])
                neem(nummer);
        for (std::uint32_t nummer = aantal; nummer-- > 0;) { // of two with one key the later comes first, and is found
            if (genoemd[nummer])
                continue;
            // Looks in the old index for the key of this record, and then for the record that this
            // entry stands for now.
            const auto bekend = index.zoekIngang(ingangVan(record(nummer), nummer));
            const std::uint32_t ander = bekend ? nieuwNummer(bekend->recordnummer) : geenNummer;
            // The record gets an entry when the key is unknown, when the entry found belongs to a
            // dropped record, or when the record behind that entry has another key by now.
            // Otherwise the key is properly taken: this record stays in the file but out of the
            // index.
            if (ander == geenNummer || index.zoekPositie(ingangVan(record(ander), ander)) != index.zoekPositie(*bekend))
                neem(nummer);
        }
        return uit;
    }

    QByteArray bytes;
    std::uint32_t aantal = 0;           // of live records
    std::vector<std::uint32_t> nummers; // the new number of each old record
};

bool ClsThreadBestandherstel::moetPacken(ClsDatabestand& bestand)
{
    const std::uint32_t verwijderd = bestand.leesAantalVerwijderd();
    return moetPacken(bestand.weergavenaam, verwijderd, bestand.aantalLeesbaar());
}

// Nothing when no pack is due, in a check, after a stop and when the file can't be read.
template <class T>
auto ClsThreadBestandherstel::packDataFile(ClsBestandMetDatarecords<T>& bestand, const QString& logregel)
    -> std::optional<ClsPackedFile<T>>
{
    // In a check this always ends here: either no pack is due, or moetPacken has just set
    // packNodig, which makes moetStoppen true. A clean-up passes unless the user stops it.
    if (!moetPacken(bestand) || moetStoppen())
        return {};
    log(logregel);
    try {
        ClsPackedFile<T> uit;
        uit.bytes = bestand.inhoud();
        char* const begin = uit.bytes.data();
        // The division leaves out a last record that is cut short. Each number starts as dropped,
        // and only live records get another one below.
        uit.nummers.resize((std::size_t(uit.bytes.size()) - kopbytes) / uit.lengte, geenNummer);
        if (uitgebreidLoggen)
            log(bestand.weergavenaam + u": start packing #%1"_s.arg(uit.nummers.size()));
        // Records move within the same buffer, which works because the target never lies past the
        // record being read. Of five records with 1 and 3 deleted, 0, 2 and 4 become 0, 1 and 2;
        // `nummers` then holds 0, none, 1, none, 2, and `aantal` is 3.
        for (std::uint32_t oud = 0; oud < uit.nummers.size(); ++oud) {
            if (stopGevraagd()) {
                log(u"Bestandsherstel is onderbroken: "_s + bestand.weergavenaam);
                return {};
            }
            syncVoortgangBestand(oud + 1);
            std::uint32_t informatie;
            std::memcpy(&informatie, begin + kopbytes + oud * uit.lengte, informatiebytes);
            if (informatie != 0)
                continue;
            T record = uit.record(oud);
            zetEigenNummer(record, uit.aantal);
            char* const doel = begin + kopbytes + uit.aantal * uit.lengte;
            // The target may be the place of a deleted record, whose mark would otherwise stay and
            // make the moved record look deleted.
            std::memset(doel, 0, informatiebytes);
            std::memcpy(doel + informatiebytes, &record, sizeof record);
            uit.nummers[oud] = uit.aantal++;
        }
        // The header came along from the old file, and its count of deleted records no longer
        // holds.
        std::memset(begin + offsetof(ClsBestandHeader, aantalVerwijderd), 0, sizeof(std::uint32_t));
        uit.bytes.truncate(qsizetype(kopbytes + uit.aantal * uit.lengte));
        return uit;
    } catch (const std::exception& fout) {
        Diagnose::uitzondering(u"ClsThreadBestandherstel::packDataFile"_s, fout);
        onthoudFout(fout);
        return {};
    }
}

// False: the old file still stands.
template <class T>
bool ClsThreadBestandherstel::vervang(ClsBestandMetDatarecords<T>& bestand, const ClsPackedFile<T>& gepakt)
{
    // After a failure the caller must leave its index or list alone, since those still fit the old
    // numbers.
    try {
        bestand.vervangInhoud(gepakt.bytes);
    } catch (const Exception& fout) {
        Diagnose::uitzondering(u"ClsThreadBestandherstel::packDataFile"_s, fout);
        onthoudFout(fout);
        return false;
    }
    if (uitgebreidLoggen)
        log(bestand.weergavenaam + u": end packing. Deleted %1"_s.arg(gepakt.nummers.size() - gepakt.aantal));
    return true;
}

// ---- files with an index

template <class T, class Ingang>
void ClsThreadBestandherstel::herstelMetIndex(const QString& label, const QString& logwoord,
                                              ClsBestandMetDatarecords<T>& bestand,
                                              ClsBestandMetIndexrecords<Ingang>& index)
{
    const QString kop = u"Bestandsherstel "_s + logwoord;
    beginStap(label, bestand.aantalLeesbaar());
    const auto gepakt = packDataFile(bestand, kop + u": pack bestand."_s);
    if (!gepakt)
        return;
    // The index is made before the file is touched, so running out of memory here leaves both as
    // they were.
    std::vector<Ingang> ingangen;
    try {
        ingangen = gepakt->maakIndex(index);
    } catch (const std::bad_alloc&) {
        return onthoudFout(Exception(kop + u": onvoldoende geheugen voor index."_s));
    }
    log(kop + u": maak index."_s);
    syncStopUit();
    // The lock lasts to the end of this block, so it covers the new data file as well as the index
    // that goes with it.
    if (const clsLock vast(bestand.bestandsmutex); vervang(bestand, *gepakt)) { // nobody reads between the two
        log(kop + u": sorteer index."_s);
        log(kop + u": schrijf index."_s);
        eisGeschreven(index.vervangAlle(ingangen), index);
    }
    syncStopAan();
}

void ClsThreadBestandherstel::herstelGeboorte()
{
    herstelMetIndex(u"Geboorte"_s, u"geboorte"_s, boom.geboorten, boom.geboorteIndex);
}

void ClsThreadBestandherstel::herstelOverlijden()
{
    herstelMetIndex(u"Overlijden"_s, u"overlijden"_s, boom.overlijdens, boom.overlijdenIndex);
}

void ClsThreadBestandherstel::herstelRelaties()
{
    herstelMetIndex(u"Relatie"_s, u"huwelijk"_s, boom.relaties, boom.relatieIndex);
}

void ClsThreadBestandherstel::herstelGroepen()
{
    herstelMetIndex(u"Groepen"_s, u"groep"_s, boom.groepen, boom.groepIndex);
}

void ClsThreadBestandherstel::herstelCondities()
{
    herstelMetIndex(u"Condities"_s, u"conditie"_s, boom.condities, boom.conditieIndex);
}

void ClsThreadBestandherstel::herstelMatches()
{
    herstelMetIndex(u"Matches"_s, u"match"_s, boom.matches, boom.matchIndex);
}

void ClsThreadBestandherstel::herstelMatchValues()
{
    herstelMetIndex(u"Match values"_s, u"value add"_s, boom.valueAdds, boom.valueAddIndex);
}

// ---- files with a list in memory. Windows go on reading those, so the main thread gives them their new numbers.

void ClsThreadBestandherstel::herstelPersonen()
{
    beginStap(u"Personen"_s, boom.personen.aantalLeesbaar());
    const auto gepakt = packDataFile(boom.personen, u"Bestandsherstel persoon: pack bestand"_s);
    if (!gepakt)
        return;
    syncStopUit();
    wijzigOpHoofdthread([&] {
        if (!vervang(boom.personen, *gepakt))
            return;
        // The list gives read-only persons, so each is copied, renumbered and handed back through
        // wijzig.
        for (const ClsPersoon* eigen : boom.personenlijst.allePersonen()) {
            ClsPersoon persoon = *eigen;
            persoon.recordnummerSet(gepakt->nieuwNummer(persoon.geefRecordnummer()));
            // A person in the list must have a live record. Unlike herstelMetLijst, which drops
            // such an entry, this ends the step with an error.
            if (persoon.geefRecordnummer() == geenNummer)
                throw Exception(u"Pack persoon: onverwachte eof."_s);
            // A colour that is 0 or the system's own for text is no choice of its own, so the
            // person is set not to use one.
            if (persoon.kleurGet() == 0 || persoon.kleurGet() == venstertekst)
                persoon.gebruikKleurSet(0);
            boom.personenlijst.wijzig(persoon);
        }
        boom.personenlijst.sorteer(true);
    });
    syncStopAan();
}

template <class T, class Lijst, class Koppeling>
void ClsThreadBestandherstel::verwijderWezen(ClsBestandMetDatarecords<T>& bestand, std::uint32_t aantal, Lijst& lijst,
                                             const ClsBestandMetJoinrecords<Koppeling>& koppelingen, std::int32_t soort)
{
    std::unordered_set<std::uint32_t> gekoppeld;
    for (const Koppeling& koppeling : koppelingen.leesAlle()) { // half a link still shows the item to its owner
        if (koppeling.soort1 == soort)
            gekoppeld.insert(koppeling.id1);
        if (koppeling.soort2 == soort)
            gekoppeld.insert(koppeling.id2);
    }
    std::vector<std::pair<std::uint32_t, std::uint32_t>> wezen; // record number and id
    // `aantal` was counted when the run was set up, so records added behind it since then are
    // passed over. The id is looked at only after the record proved live.
    for (std::uint32_t nummer = 0; nummer < aantal && !moetStoppen(); ++nummer)
        if (T record; bestand.leesRecordUitDataBestand(record, nummer) == levend && !gekoppeld.contains(record.id))
            wezen.emplace_back(nummer, record.id);

    // The main thread looks again, between two things that the user does, and takes few at a time.
    constexpr std::size_t perKeer = 100;
    // With 250 records this makes three calls, for 0 to 99, 100 to 199 and 200 to 249, and a stop
    // is noticed between them.
    for (std::size_t i = 0; i < wezen.size() && !moetStoppen(); i += perKeer) {
        const auto verwijder = [&] {
            for (std::size_t w = i; w < std::min(i + perKeer, wezen.size()) && magWijzigen(); ++w) {
                const auto [nummer, id] = wezen[w];
                T record;
                // Since the scan the record may have been deleted, its place may hold another id,
                // or the user may have linked it. In each case it stays as it is.
                if (bestand.leesRecordUitDataBestand(record, nummer) != levend || record.id != id ||
                    koppelingen.telKoppelingen(id, soort) > 0)
                    continue;
                verwijderRecord(bestand, nummer, false);
                // If two records share an id, the list may hold the other one, and that must
                // remain.
                if (lijst.geefKopie(id).recordnummer == nummer)
                    lijst.verwijder(id);
            }
            if (soort == itemMateriaal)
                Q_EMIT boomsignalen().materiaalGewijzigd();
        };
        alleenControle ? synchroniseer(verwijder) : wijzigOpHoofdthread(verwijder);
    }
}

template <class T, class Lijst>
void ClsThreadBestandherstel::herstelMetLijst(const QString& logwoord, ClsBestandMetDatarecords<T>& bestand,
                                              Lijst& lijst)
{
    // Packing runs on this thread; only replacing the file and renumbering the list are left to
    // the main thread.
    const auto gepakt = packDataFile(bestand, u"Bestandsherstel "_s + logwoord + u": pack bestand."_s);
    if (!gepakt)
        return;
    syncStopUit();
    wijzigOpHoofdthread([&] {
        if (!vervang(bestand, *gepakt))
            return;
        std::vector<T> records = lijst.geefKopieen();
        // Number and file must change in the same call, or a window would read another record
        // under an old number.
        for (T& record : records)
            record.recordnummer = gepakt->nieuwNummer(record.recordnummer);
        std::erase_if(records,
                      [](const T& record) { return record.recordnummer == geenNummer; }); // the pack dropped them
        log(u"Bestandsherstel "_s + logwoord + u": sorteer index."_s);
        lijst.vervang(records);
        if (std::is_same_v<T, ClsMateriaalRecord>)
            Q_EMIT boomsignalen().materiaalGewijzigd();
    });
    syncStopAan();
}

void ClsThreadBestandherstel::herstelFeiten()
{
    beginStap(u"Feiten"_s, aantalFeiten);
    // This goes before the pack, so that a clean-up also removes the space of the facts deleted
    // here.
    verwijderWezen(boom.feiten, aantalFeiten, boom.feitenlijst, boom.feitkoppelingen, itemFeit);
    herstelMetLijst(u"feiten"_s, boom.feiten, boom.feitenlijst);
}

void ClsThreadBestandherstel::herstelMateriaal()
{
    beginStap(u"Materiaal"_s, aantalMateriaal);
    verwijderWezen(boom.materiaal, aantalMateriaal, boom.materiaallijst, boom.materiaalkoppelingen, itemMateriaal);
    herstelMetLijst(u"materiaal"_s, boom.materiaal, boom.materiaallijst);
}
