/*
 * Mends the open tree on a worker thread by running a fixed row of checks one after another inside
 * the frame of `voerUit`. The checks gather what is double or has lost its person, rewrite the
 * index or link file without it, and give records that lack an index entry a new one. Changes to
 * the person list go through `wijzigOpHoofdthread`. A write that fails raises an exception, which
 * ends the run and brings the kept state back, while a stop keeps what was done.
 */
#include "maintenance/clsThreadBestandreparatie.h"
#include "database/bulkwijziging.h"
#include "database/gezinnen.h"
#include "database/indexingangen.h"
#include "database/nsEigenschappen.h"
#include "dates/clsDatumEnTijd.h"
#include "dates/nsDatum.h"
#include <unordered_map>

using namespace Qt::StringLiterals;

namespace
{
// Sizes the table in `Execute` and is the total of the progress bar. A table with more entries
// doesn't compile; with fewer, the rest would be null pointers that the loop calls.
constexpr int aantalControles = 11;
constexpr int levend = 1; // what reading a record answers

// Judges by the dates alone; the time comes along with the date that was chosen. Unless the
// comparison puts the creation date ahead, the change stamp is taken.
ClsDatumEnTijd stempel(const ClsPersoonRecord& persoon)
{
    if (NsDatum::vergelijkDatums(persoon.aanmaakdatumGet(), persoon.wijzigingsdatumGet()) >= 1)
        return {persoon.aanmaakdatumGet(), persoon.aanmaaktijdGet()};
    return {persoon.wijzigingsdatumGet(), persoon.wijzigingstijdGet()};
}
} // namespace

ClsThreadBestandreparatie::ClsThreadBestandreparatie(ClsDatabase& stamboom, IHerstelvenster* toon)
    : ClsThreadOnderhoud(u"Bestandsreparatie"_s, stamboom, toon, aantalControles),
      materiaalmap(NsEigenschappen::waarden.Files)
{
}

void ClsThreadBestandreparatie::Execute()
{
    using Zelf = ClsThreadBestandreparatie;
    // Relations come before links, so that `herenigGezinnen` places children at relations that
    // have already lost their duplicates and orphans.
    static constexpr void (Zelf::*controles[aantalControles])() = {&Zelf::controleerPersonen,
                                                                   &Zelf::controleerGeboorte,
                                                                   &Zelf::controleerRelaties,
                                                                   &Zelf::controleerOverlijden,
                                                                   &Zelf::controleerMateriaal,
                                                                   &Zelf::controleerMateriaalkoppelingen,
                                                                   &Zelf::controleerKoppelingen,
                                                                   &Zelf::controleerMatches,
                                                                   &Zelf::controleerMatchValues,
                                                                   &Zelf::controleerGroepkoppelingen,
                                                                   &Zelf::controleerHoofdlettergevoeligheid};
    // A stop breaks off the first loop only; the index files are still looked at. If one holds a
    // change that didn't reach the disk, the exception makes `voerUit` put the old state back,
    // even after a stop.
    const auto alles = [this] {
        for (const auto controle : controles) {
            if (moetStoppen())
                break;
            (this->*controle)();
            syncVoortgangTotaal();
        }
        // The tree's own operations leave a change in memory when the disk refuses it.
        for (const auto& [soort, bestand] : boom.bestanden)
            if (const auto* index = dynamic_cast<const ClsIndexbestand*>(bestand))
                eisGeschreven(index->isBewaard(), *index);
    };
    voerUit(alles, true, u"ClsThreadBestandreparatie::Execute"_s,
            u"Tijdens de bestandscontrole en -reparatie is de volgende fout opgetreden:"_s);
}

// ---- persons

// The person list takes only the first of each id, so it is the file that shows who is there twice.
void ClsThreadBestandreparatie::controleerPersonen()
{
    const std::uint32_t aantal = boom.personen.aantalLeesbaar();
    beginStap(u"Personen"_s, aantal);
    log(u"Bestandsreparatie persoon: controleer op dubbelen"_s);
    std::unordered_map<std::uint32_t, std::pair<std::uint32_t, ClsDatumEnTijd>> blijft; // by id: number and stamp
    std::map<std::uint32_t, ClsPersoonRecord> nieuwer;                                  // than the one in the list
    std::vector<std::uint32_t> dubbelen;
    // Say id 7 stands at records 3, 10 and 12, and 10 has the latest stamp. Record 3 holds the
    // place until 10 wins it, and 12 then loses, so `dubbelen` becomes 3, 12 and `nieuwer` holds
    // record 10.
    for (std::uint32_t nummer = 0; nummer < aantal; ++nummer) {
        if (moetStoppen())
            return;
        syncVoortgangBestand(nummer + 1);
        ClsPersoonRecord record;
        if (boom.personen.leesRecordUitDataBestand(record, nummer) != levend)
            continue;
        const auto [plaats, isEerste] = blijft.try_emplace(record.idGet(), nummer, stempel(record));
        if (isEerste)
            continue;
        // Strictly later: with equal stamps the lower record number stays, and the list needs no
        // change.
        const bool wint = stempel(record).vergelijk(plaats->second.second) > 0;
        dubbelen.push_back(wint ? plaats->second.first : nummer);
        if (wint) {
            plaats->second = {nummer, stempel(record)};
            record.recordnummerSet(nummer);
            nieuwer[record.idGet()] = record;
        }
    }
    // Deleting waits until the whole file has been read, so a stop in the loop returns with
    // nothing changed.
    for (const std::uint32_t nummer : dubbelen)
        verwijderRecord(boom.personen, nummer);

    // `blijft` counts different ids, so there must be a person with another id before the one with
    // id 0 goes. A tree with nobody but id 0 keeps that person.
    const bool zonderId = blijft.contains(0) && blijft.size() > 1;
    wijzigOpHoofdthread([&] {
        // These ids had a later winner. Without this the list would go on using a record that was
        // deleted above.
        for (const auto& [id, record] : nieuwer) {
            auto persoon = std::make_unique<ClsPersoon>();
            static_cast<ClsPersoonRecord&>(*persoon) = record;
            boom.personenlijst.plaatsInSortering(std::move(persoon));
        }
        if (zonderId) {
            boom.verwijderPersoonsgegevens(ClsPersoon());
            eisGeschreven(!boom.personenlijst.bevat(0), boom.personen.weergavenaam);
        }
    });
    logHersteld(
        u"Bestandsreparatie persoon: %1 dubbelen verwijderd en %2 verweesde records verwijderd"_s.arg(dubbelen.size())
            .arg(int(zonderId)),
        dubbelen.size() + zonderId);
}

// ---- records of persons who are gone, and records that their index has lost

template <class T, class Ingang>
void ClsThreadBestandreparatie::vulIndexAan(ClsBestandMetDatarecords<T>& bestand,
                                            ClsBestandMetIndexrecords<Ingang>& index)
{
    // `verwijderVerweesde` gets here too when a stop has cut its loop short.
    if (moetStoppen())
        return;
    std::vector<Ingang> ingangen = index.leesAlle();
    const std::vector<Ingang> nieuw = ontbrekendeIngangen(boom, bestand, ingangen);
    if (nieuw.empty())
        return;
    ingangen.insert(ingangen.end(), nieuw.begin(), nieuw.end());
    eisGeschreven(index.vervangAlle(ingangen), index);
    logHersteld(u"Bestandsreparatie %1: %2 records teruggevonden"_s.arg(index.weergavenaam).arg(nieuw.size()),
                nieuw.size());
}

// Collects the record numbers first, then rewrites the index without them, and deletes the records
// last: when the index can't be written, no record has gone yet. Both ways out pass through
// `vulIndexAan`, so lost entries are looked for even when there are no orphans.
template <class T, class Ingang>
std::size_t ClsThreadBestandreparatie::verwijderVerweesde(ClsBestandMetDatarecords<T>& bestand,
                                                          ClsBestandMetIndexrecords<Ingang>& index)
{
    // The record type decides what is asked: a relation needs an id of its own and both persons,
    // the other kinds their one person. A person id of 0 counts as missing, because
    // `bestaatPersoon` refuses it.
    const auto isVerweesd = [this](const T& record) {
        if constexpr (std::is_same_v<T, ClsRelatieRecord>)
            return record.relatieId == 0 || !bestaatPersoon(record.persoon1) || !bestaatPersoon(record.persoon2);
        else
            return !bestaatPersoon(record.persoonId);
    };
    std::set<std::uint32_t> weg;
    // A stop ends the search, but the orphans found until then are still deleted below.
    for (std::uint32_t nummer = 0, aantal = bestand.aantalLeesbaar(); nummer < aantal && !moetStoppen(); ++nummer) {
        if (T record; bestand.leesRecordUitDataBestand(record, nummer) == levend && isVerweesd(record))
            weg.insert(nummer);
        syncVoortgangBestand(nummer + 1);
    }
    if (weg.empty()) {
        vulIndexAan(bestand, index);
        return 0;
    }
    // An entry that stayed would keep the next person with this id from ever getting a record.
    std::vector<Ingang> ingangen = index.leesAlle();
    // Goes by record number, not by person, so an entry that points to a record that stays is left
    // alone.
    std::erase_if(ingangen, [&](const Ingang& ingang) { return weg.contains(ingang.recordnummer); });
    eisGeschreven(index.vervangAlle(ingangen), index);
    for (const std::uint32_t nummer : weg)
        verwijderRecord(bestand, nummer);
    vulIndexAan(bestand, index);
    return weg.size();
}

void ClsThreadBestandreparatie::controleerGeboorte()
{
    beginStap(u"Geboorte"_s, boom.geboorten.aantalLeesbaar());
    log(u"Bestandsreparatie geboorte: controleer op verweesde records"_s);
    log(u"Bestandsreparatie geboorte: %1 verweesde records verwijderd"_s.arg(
        verwijderVerweesde(boom.geboorten, boom.geboorteIndex)));
}

void ClsThreadBestandreparatie::controleerOverlijden()
{
    beginStap(u"Overlijden"_s, boom.overlijdens.aantalLeesbaar());
    log(u"Bestandsreparatie overlijden: controleer op verweesde records"_s);
    log(u"Bestandsreparatie overlijden: %1 verweesde records verwijderd"_s.arg(
        verwijderVerweesde(boom.overlijdens, boom.overlijdenIndex)));
}

void ClsThreadBestandreparatie::controleerMatches()
{
    beginStap(u"Matches"_s, boom.matches.aantalLeesbaar());
    verwijderVerweesde(boom.matches, boom.matchIndex);
}

void ClsThreadBestandreparatie::controleerMatchValues()
{
    beginStap(u"Match values"_s, boom.valueAdds.aantalLeesbaar());
    verwijderVerweesde(boom.valueAdds, boom.valueAddIndex);
}

// ---- relations and links

void ClsThreadBestandreparatie::controleerRelaties()
{
    beginStap(u"Relatie"_s, boom.relaties.aantalLeesbaar());
    log(u"Bestandsreparatie relatie: controleer op dubbele identieke records"_s);
    // Only the second pass moves the progress bar: this one holds a record file's mutex, under
    // which the window may not be called.
    verwijderDubbeleRelaties();
    log(u"Bestandsreparatie relatie: controleer op verweesde records"_s);
    log(u"Bestandsreparatie relatie: %1 verweesde records verwijderd"_s.arg(
        verwijderVerweesde(boom.relaties, boom.relatieIndex)));
}

void ClsThreadBestandreparatie::verwijderDubbeleRelaties()
{
    auto& index = boom.relatieIndex;
    const clsLock vast(boom.relaties.bestandsmutex); // before that of the index, as everywhere
    const ClsIndexbestand::Bundel samen(index);

    // An entry that stands there twice names one record, which has to stay.
    std::vector<ClsRelatieIndexRecord> ingangen = index.leesAlle();
    // Looks at id and record number together. Of (5,1), (5,1) and (5,8) the second goes here,
    // while (5,8) names another record and is left to the loop below.
    std::set<std::pair<std::uint32_t, std::uint32_t>> gezien;
    std::size_t verwijderd = std::erase_if(ingangen, [&](const ClsRelatieIndexRecord& ingang) {
        return !gezien.emplace(ingang.relatieId, ingang.recordnummer).second;
    });
    if (verwijderd)
        eisGeschreven(index.vervangAlle(ingangen), index);

    std::size_t gevonden = verwijderd;
    // Compares neighbours, so it counts on equal relation ids standing side by side. The size is
    // asked anew each round because a removal shrinks the index; with fewer than two entries the
    // loop doesn't start.
    for (std::uint32_t i = 1; i < index.aantal() && !moetStoppen(); ++i) {
        if (index[i - 1].relatieId != index[i].relatieId)
            continue;
        ++gevonden;
        const std::uint32_t was = index.aantal();
        // The index must really have become smaller. Otherwise the step back would offer the same
        // pair again without end.
        if (boom.herstelDubbeleRelatie(i - 1, i) && index.aantal() < was) {
            ++verwijderd;
            // Cancels the `++i`, so the same place is compared again. With one id at 4, 5 and 6, a
            // removal at i = 5 leaves the pair 4 and 5, which going on to 6 would pass by.
            --i;
        }
    }
    logHersteld(
        u"Bestandsreparatie relatie: %1 dubbele identieke records gevonden en %2 verwijderd"_s.arg(gevonden).arg(
            verwijderd),
        verwijderd);
}

void ClsThreadBestandreparatie::controleerKoppelingen()
{
    const std::vector<ClsKoppelingRecord> alle = boom.koppelingen.leesAlle();
    beginStap(u"Koppelingen"_s, alle.size());
    log(u"Bestandsreparatie koppeling: controleer op verweesde records."_s);
    std::vector<ClsKoppelingRecord> goed;
    for (std::size_t i = 0; i < alle.size(); ++i) {
        if (moetStoppen())
            return; // before anything went: the two halves of a link go together
        if (bestaatPersoon(alle[i].id1) && bestaatPersoon(alle[i].id2))
            goed.push_back(alle[i]);
        syncVoortgangBestand(i + 1);
    }
    // With nothing orphaned the file isn't written. Otherwise the person list has to hear of it,
    // since the links were replaced without its knowledge.
    if (goed.size() < alle.size()) {
        eisGeschreven(boom.koppelingen.vervangAlle(goed), boom.koppelingen);
        wijzigOpHoofdthread([&] { boom.meldPersonenlijstGewijzigd(); });
    }
    logHersteld(u"Bestandsreparatie koppeling: %1 koppelingen verweesd"_s.arg(alle.size() - goed.size()),
                alle.size() - goed.size());
    // Comes after the rewrite, so the links of missing persons are gone before families are put
    // together.
    herenigGezinnen();
}

// Earlier versions left children beside the relation of their own two parents.
void ClsThreadBestandreparatie::herenigGezinnen()
{
    const std::vector<std::uint32_t> kinderen = kinderenBuitenRelatie(boom);
    if (!kinderen.empty())
        wijzigOpHoofdthread([&] {
            const Bulkwijziging bulk(boom);
            voegBijRelatieVanOuders(boom, kinderen);
        });
    for (const std::uint32_t kind : kinderen)
        logHersteld(u"Bestandsreparatie koppeling: kind [%1] geplaatst bij de relatie van zijn ouders"_s.arg(kind));
}

void ClsThreadBestandreparatie::controleerGroepkoppelingen()
{
    std::vector<ClsGroepJoinRecord> koppelingen = boom.groepkoppelingen.leesAlle();
    const std::size_t was = koppelingen.size();
    beginStap(u"Groepkoppelingen"_s, was);
    // Groups and conditions don't pass through `verwijderVerweesde`, so their indexes are
    // completed here.
    vulIndexAan(boom.groepen, boom.groepIndex);
    vulIndexAan(boom.condities, boom.conditieIndex);
    log(u"Bestandsreparatie groepkoppeling: verwijder dubbele regels."_s);
    // `std::unique` drops equal neighbours only: a, a, b becomes a, b, but a, b, a stays as it is.
    // The result therefore depends on the order that `leesAlle` gives.
    koppelingen.erase(std::unique(koppelingen.begin(), koppelingen.end()), koppelingen.end());
    if (koppelingen.size() < was)
        eisGeschreven(boom.groepkoppelingen.vervangAlle(koppelingen), boom.groepkoppelingen);
    syncVoortgangBestand(was);
    logHersteld(u"Bestandsreparatie Groepkoppeling: %1 dubbele koppelingen verwijderd"_s.arg(was - koppelingen.size()),
                was - koppelingen.size());
}

// ---- texts

// A list that ignores capitals can't find both of two texts that differ only in them.
void ClsThreadBestandreparatie::controleerHoofdlettergevoeligheid()
{
    const std::array lijsten{&boom.achternamen, &boom.codes, &boom.tussenvoegsels};
    beginStap(u"Hoofdlettergevoeligheid"_s, lijsten.size());
    for (std::size_t i = 0; i < lijsten.size() && !moetStoppen(); ++i) {
        ClsTekstlijst& lijst = *lijsten[i];
        // A list that already minds capitals is passed over without a search.
        if (QString dubbele; !lijst.isHoofdlettergevoelig() && lijst.zoekDubbeleTeksten(dubbele)) {
            lijst.zetHoofdlettergevoeligheid(true);
            eisGeschreven(lijst.isHoofdlettergevoelig(), lijst.weergavenaam);
            // Texts now compare differently, so the persons are sorted anew for each list that was
            // switched.
            wijzigOpHoofdthread([&] { boom.personenlijst.sorteer(true); });
        }
        syncVoortgangBestand(i + 1);
    }
}
