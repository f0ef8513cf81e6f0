/*
 * Finds, replaces and deletes the uses of texts in one text list of a tree. Records hold a text by
 * its id, and a table of text fields tells which fields of which records belong to the list, so a
 * search and a replacement are both a walk along those fields. A replacement first collects
 * changed copies, then writes them file by file, then deletes the old text and last restores the
 * order of the lists in memory. A search gathers the uses per person, describes the persons and
 * then turns the result round into lines per text.
 */
#include "check/tekstonderhoud.h"
#include "database/groepBezig.h"
#include "database/groepsleden.h"
#include "database/recordbestanden.h"
#include "database/tekstvelden.h"
#include "platform/parallel.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/nsKwistel.h"
#include "services/nsStringtool.h"
#include "services/voortgang.h"

using namespace Qt::StringLiterals;

std::span<const Onderhoudssoort> onderhoudssoorten()
{
    // Static, because the returned span points into it and outlives the call.
    static constexpr Onderhoudssoort soorten[] = {
        {u"Code", kbCode, true, true},
        {u"Voor- en roepnaam", kbVoornaam, true},
        {u"Tussenvoegsel", kbTussenvoegsel, true, true},
        {u"Achternaam", kbAchternaam, true, true},
        {u"Vermeld", kbVermeld, true},
        {u"Straat", kbStraat, true},
        {u"Plaats", kbPlaats, true},
        {u"Land", kbLand, true},
        {u"Heerlijkheid", kbHeerlijkheid, true},
        {u"Onderscheiding", kbOnderscheiding, true},
        {u"Predikaat", kbPredikaat, true},
        {u"Titel", kbTitel, true},
        {u"Opleiding", kbOpleiding, true},
        {u"Beroep", kbBeroep, true},
        {u"Functie", kbFunctie, true},
        {u"Religie", kbReligie, true},
        {u"Oorzaak overlijden", kbOorzaakOverlijden, true},
        {u"Reden scheiding", kbRedenScheiding, true},
        {u"Uitzoeken", kbUitzoeken, false},
        {u"Bronnen", kbBron, false},
        {u"Notities", kbNotitie, false},
        {u"Categorie", kbCategorie, false},
        {u"Materiaal", kbMateriaalTekst, false},
        {u"Groepen", kbGroepTekst, false},
    };
    return soorten;
}

Tekstonderhoud::Tekstonderhoud(ClsDatabase& stamboom, eKwistelbestand lijstsoort, IVoortgang* voortgang)
    : boom(stamboom), soort(lijstsoort), lijst(stamboom.tekstlijst(lijstsoort)), balk(voortgang)
{
}

void Tekstonderhoud::beginVoortgang(std::size_t stappen) const
{
    if (!balk)
        return;
    balk->zetMaximum(int(stappen));
    balk->zetPositie(0);
}

void Tekstonderhoud::stap() const
{
    if (balk)
        balk->stap();
}

// ---- finding the uses

namespace
{
// Nothing checks the type here: the caller has to derive Record from the carrier that goes with
// the record.
template <class Record> const Record& als(const void* record)
{
    return *static_cast<const Record*>(record);
}

// Calls `noem` with the id of everybody to whom a record belongs.
template <class Noem> void eigenaars(const ClsDatabase& boom, Tekstdrager drager, const void* record, Noem noem)
{
    // A linked record can have several owners: a fact linked to 12 and 15 makes two calls of
    // `noem`. Without links there is no call, and the use then yields no line.
    const auto gekoppeld = [&]<class Link>(const ClsBestandMetJoinrecords<Link>& bestand, std::uint32_t id, int soort) {
        std::vector<Link> links;
        bestand.leesKoppelingen(id, soort, links);
        for (const Link& link : links)
            noem(link.id2);
    };
    switch (drager) {
    case Tekstdrager::persoon:
        return noem(als<ClsPersoonRecord>(record).idGet());
    case Tekstdrager::geboorte:
        return noem(als<ClsGeboorteRecord>(record).persoonId);
    case Tekstdrager::relatie:
        // Only the first partner is named, so a text of a relation gives one line and not one for
        // each partner.
        return noem(als<ClsRelatieRecord>(record).persoon1);
    case Tekstdrager::overlijden:
        return noem(als<ClsOverlijdenRecord>(record).persoonId);
    case Tekstdrager::feit:
        return gekoppeld(boom.feitkoppelingen, als<ClsFeitRecord>(record).id, itemFeit);
    case Tekstdrager::materiaal:
        return gekoppeld(boom.materiaalkoppelingen, als<ClsMateriaalRecord>(record).id, itemMateriaal);
    case Tekstdrager::materiaalkoppeling:
        // A link can also start at something other than a person; such a link has no owner here.
        if (const auto& link = als<ClsMateriaalJoinRecord>(record); link.soort1 == itemPersoon)
            noem(link.id1);
        return;
    case Tekstdrager::groep:
        for (const std::uint32_t id : geefPersonenInGroep(boom, als<ClsGroepRecord>(record).id))
            noem(id);
        return;
    case Tekstdrager::match:
        return;
    }
}

// Whether the calling thread may see that this owner's record has this text there. Of a person of whom the privacy
// filter leaves the name, only the name may be seen.
bool isToonbaar(const ClsDatabase& boom, const Tekstveld& veld, const void* record, std::uint32_t id)
{
    // Looks for the item among those that leesMateriaal gives for this person, so a link in the
    // file is not enough by itself.
    const auto heeftItem = [&](std::uint32_t item) {
        std::vector<ClsMateriaalHoofdvenster> items;
        boom.leesMateriaal(id, itemPersoon, items);
        return std::any_of(items.begin(), items.end(), [&](const auto& eigen) { return eigen.id == item; });
    };
    switch (veld.plek.drager) {
    case Tekstdrager::persoon: {
        ClsPersoon persoon = boom.geefPersoon(id);
        // The person is fetched as the calling thread may see him and his text id is compared with
        // the one in the record. If the record holds 40 and the fetched person 0, the text was
        // left out for this viewer and the use is not shown.
        return persoon.idGet() && veld.plek.lees(static_cast<ClsPersoonRecord*>(&persoon)) == veld.plek.lees(record);
    }
    case Tekstdrager::relatie:
        // A relation tells something about both partners, so both must be publishable.
        return boom.magPersoonPubliceren(id) && boom.magPersoonPubliceren(als<ClsRelatieRecord>(record).persoon2);
    case Tekstdrager::materiaal:
        return heeftItem(als<ClsMateriaalRecord>(record).id);
    case Tekstdrager::materiaalkoppeling:
        return heeftItem(als<ClsMateriaalJoinRecord>(record).id2);
    default:
        return boom.magPersoonPubliceren(id);
    }
}

// One person with all his uses, so that he is described once however many texts he has.
struct Eigenaar {
    std::uint32_t id;
    bool gevonden = false;
    QString omschrijving = {};
    std::vector<std::pair<std::uint32_t, const Tekstveld*>> gebruik = {}; // text id and field
};

// Describing the persons takes most of the time of a search.
void beschrijf(const ClsDatabase& boom, std::vector<Eigenaar>& personen)
{
    constexpr std::size_t minstensPerThread = 5000;
    // Read on the calling thread and set again within each worker, which would otherwise describe
    // persons under a status of its own.
    const int status = Privacystatus::huidige();
    Parallel::verdeel(personen.size(), minstensPerThread, [&](std::size_t begin, std::size_t einde) {
        const Privacystatus::Wacht alsAanroeper(status);
        // Each worker fills only the elements of its own range, and the vector keeps its size
        // meanwhile, so no lock is needed.
        for (std::size_t i = begin; i < einde; ++i) {
            const ClsPersoon persoon = boom.geefPersoon(personen[i].id);
            personen[i].gevonden = persoon.idGet() != 0;
            personen[i].omschrijving = boom.geefPersoonOmschrijving(persoon, true, false);
        }
    });
}
} // namespace

std::unordered_map<std::uint32_t, ClsPersoonRegels>
Tekstonderhoud::zoekGebruik(const std::vector<std::uint32_t>& tekstIds) const
{
    std::vector<std::uint32_t> gezocht = tekstIds;
    // The binary search in the walk below needs this order.
    std::sort(gezocht.begin(), gezocht.end());
    std::vector<Eigenaar> personen;
    // From person id to index in `personen`. An index stays right when the vector grows, a pointer
    // would not. If 7 is found first and then 9, they get 0 and 1, and a later use by 7 is added
    // at 0.
    std::unordered_map<std::uint32_t, std::size_t> plaatsVan;
    const bool gefilterd = Privacystatus::huidige() == pfsToepassen;
    beginVoortgang(aantalTekstdragers(boom, soort));
    loopLangsTekstvelden(boom, soort, [&](auto velden, const void* record, std::uint32_t) {
        stap();
        for (const Tekstveld* veld : velden) {
            const std::uint32_t tekstId = veld->plek.lees(record);
            // Passes over empty fields, fields without a code to show in a line, fields that mean
            // something else in this record, and texts that were not asked for.
            if (tekstId == 0 || veld->code == Tekstveld::zonderCode || !veld->geldtVoor(record) ||
                !std::binary_search(gezocht.begin(), gezocht.end(), tekstId))
                continue;
            eigenaars(boom, veld->plek.drager, record, [&](std::uint32_t id) {
                // Tested only when the filter applies, as it fetches a person or his media for a
                // single use.
                if (gefilterd && !isToonbaar(boom, *veld, record, id))
                    return;
                const auto [plaats, isNieuw] = plaatsVan.try_emplace(id, personen.size());
                if (isNieuw)
                    personen.push_back({id});
                personen[plaats->second].gebruik.emplace_back(tekstId, veld);
            });
        }
    });
    if (balk)
        balk->zetTekst(ClsVertaler::vertaal(u"Lijst sorteren..."_s));
    beschrijf(boom, personen);
    // The descriptions must be there before sorting. Persons with equal descriptions stay in the
    // order in which they were found. Sorting moves the elements, so the indexes in plaatsVan no
    // longer hold after this.
    std::stable_sort(personen.begin(), personen.end(),
                     [](const Eigenaar& a, const Eigenaar& b) { return a.omschrijving < b.omschrijving; });

    std::unordered_map<std::uint32_t, ClsPersoonRegels> uit;
    for (const Eigenaar& persoon : personen)
        for (const auto& [tekstId, veld] : persoon.gebruik) {
            // The owner of a fact or a media file is named as the link has it; he need not be a person.
            const bool alsGekoppeld =
                veld->plek.drager == Tekstdrager::feit || veld->plek.drager == Tekstdrager::materiaal;
            // Id 0 marks a line without a person to go to. The lines of each text come out in the
            // order of the sorted persons, because the outer loop follows that order.
            uit[tekstId].voegToe(persoon.gevonden || alsGekoppeld ? persoon.id : 0, veld->code, persoon.omschrijving);
        }
    return uit;
}

ClsPersoonRegels Tekstonderhoud::vulResultaat(std::uint32_t tekstId) const
{
    // The index operator makes an empty entry for a text without uses, so the result is then an
    // empty list and no error.
    return std::move(zoekGebruik({tekstId})[tekstId]);
}

// ---- replacing

namespace
{
Exception nietGeschreven(const ClsBestandbasis& bestand)
{
    return Exception(u"Kan record niet schrijven naar "_s + bestand.weergavenaam);
}

// The changed records of one data file, waiting to be written.
template <class Record> struct Wijzigingen {
    std::vector<std::pair<std::uint32_t, Record>> records; // with their numbers

    void voegToe(std::uint32_t nummer, const void* record) { records.emplace_back(nummer, als<Record>(record)); }

    // Changes the file in memory and replaces it on disk in one step, so it has all the changes or none. `volg` then
    // gets each record as the file has it, also after a failure, to keep the lists in memory equal to the file.
    template <class Volg> void schrijf(ClsBestandMetDatarecords<Record>& bestand, Volg volg)
    {
        if (records.empty())
            return;
        // Remembered because the file has to return to this mode, both after success and after a
        // failure.
        const int modus = bestand.modus;
        try {
            // From here on Write changes the copy in memory; the disk still has the old records.
            bestand.zetModus(ClsBestandbasis::inGeheugen);
            for (const auto& [nummer, record] : records)
                if (!bestand.Write(record, nummer, true))
                    throw nietGeschreven(bestand);
            // Going back to the old mode is what saves the file. If the mode has not changed back,
            // saving failed, and that is treated like a failed Write.
            bestand.zetModus(modus);
            if (bestand.modus != modus)
                throw nietGeschreven(bestand);
        } catch (const std::exception&) {
            // Only a file that was on disk can go back to its old contents. In another mode
            // nothing is undone, and the loop below finds the records as far as they were written.
            if (modus == ClsBestandbasis::opSchijf) {
                bestand.sluit(); // drops what could not be saved
                bestand.zetModus(modus);
            }
            // Overwrites the collected copies with what the file holds now, so `volg` never gets a
            // change that was not kept. A record that cannot be read as a living one is passed
            // over.
            for (auto& [nummer, record] : records)
                if (bestand.leesRecordUitDataBestand(record, nummer) == lrLevend)
                    volg(record, nummer);
            // Raised again so that the caller does not go on to delete the old text.
            throw;
        }
        for (const auto& [nummer, record] : records)
            volg(record, nummer);
    }
    // For the files of which no list in memory has to follow the change.
    void schrijf(ClsBestandMetDatarecords<Record>& bestand)
    {
        schrijf(bestand, [](const Record&, std::uint32_t) {});
    }
};

// Every record that holds the old id, with the new one in its place. Making it changes nothing in the tree.
struct Vervanging {
    Vervanging(const ClsDatabase& boom, eKwistelbestand soort, std::uint32_t oud, std::uint32_t nieuw)
    {
        loopLangsTekstvelden(boom, soort, [&](auto velden, void* record, std::uint32_t nummer) {
            // A record can hold the old id in more than one field. With the old id in two fields
            // of record 5, both are replaced and record 5 is still stored once, with both changes.
            bool gewijzigd = false;
            for (const Tekstveld* veld : velden)
                // The place of a fact never means anything else, so it follows in facts of every kind.
                if (veld->plek.lees(record) == oud && (veld->geldtVoor(record) || soort == kbPlaats)) {
                    veld->plek.zet(record, nieuw);
                    gewijzigd = true;
                }
            if (gewijzigd)
                onthoud(velden.front()->plek.drager, nummer, record);
        });
    }

    // Puts a copy of the record with the others of its data file. An exception from here comes
    // while the replacement is being collected, before anything is written.
    void onthoud(Tekstdrager drager, std::uint32_t nummer, const void* record)
    {
        switch (drager) {
        case Tekstdrager::persoon:
            return personen.voegToe(nummer, record);
        case Tekstdrager::geboorte:
            return geboorten.voegToe(nummer, record);
        case Tekstdrager::relatie:
            return relaties.voegToe(nummer, record);
        case Tekstdrager::overlijden:
            return overlijdens.voegToe(nummer, record);
        case Tekstdrager::feit:
            return feiten.voegToe(nummer, record);
        case Tekstdrager::groep:
            return groepen.voegToe(nummer, record);
        case Tekstdrager::materiaal:
        case Tekstdrager::materiaalkoppeling:
        case Tekstdrager::match:
            throw Exception(u"Deze teksten kunnen niet worden vervangen"_s);
        }
    }

    // Writes one data file after another. Each file is replaced as a whole, but there is no step
    // that covers them together: if the relations fail, persons, groups and births already have
    // the new id.
    void schrijf(ClsDatabase& boom, const Voortgangstaak& voortgang)
    {
        // Only the stored part of a listed person changes: his numbering and the selection stay.
        personen.schrijf(boom.personen, [&](const ClsPersoonRecord& record, std::uint32_t nummer) {
            ClsPersoon persoon = boom.personenlijst.geefKopie(record.idGet());
            if (persoon.geefRecordnummer() != nummer)
                return; // a second record with this id, which the list doesn't hold
            static_cast<ClsPersoonRecord&>(persoon) = record;
            // The number is set again after the stored part has been copied over it, so the list
            // keeps pointing at the right record.
            persoon.recordnummerSet(nummer);
            boom.personenlijst.wijzig(persoon);
        });
        groepen.schrijf(boom.groepen);
        // A step may run what workers have queued, and they write persons and groups: those copies had to go first.
        voortgang.stap();
        geboorten.schrijf(boom.geboorten);
        relaties.schrijf(boom.relaties);
        overlijdens.schrijf(boom.overlijdens);
        voortgang.stap();
        // Taken by value, because the record number has to be filled in for the list. As with
        // persons, a fact that the list holds under another record number is left alone.
        feiten.schrijf(boom.feiten, [&](ClsFeitRecord feit, std::uint32_t nummer) {
            feit.recordnummer = nummer;
            if (boom.feitenlijst.geefKopie(feit.id).recordnummer == nummer)
                boom.feitenlijst.wijzig(feit);
        });
    }
    // Equals the number of calls of stap() in schrijf; change them together.
    static constexpr int stappen = 2;

    Wijzigingen<ClsPersoonRecord> personen;
    Wijzigingen<ClsGeboorteRecord> geboorten;
    Wijzigingen<ClsRelatieRecord> relaties;
    Wijzigingen<ClsOverlijdenRecord> overlijdens;
    Wijzigingen<ClsFeitRecord> feiten;
    Wijzigingen<ClsGroepRecord> groepen;
};

// Gives the texts that sort under the text `doel`. The first call, with true, yields the id that a
// text sorts by, the second the id of the text itself. The ids are gathered before any sort id
// changes, because positions follow the sorted order.
std::vector<std::uint32_t> tekstenDieSorterenAls(const ClsTekstlijst& lijst, std::uint32_t doel)
{
    std::vector<std::uint32_t> ids;
    for (std::uint32_t positie = 0, aantal = lijst.aantal(); positie < aantal; ++positie) {
        std::uint32_t id = 0;
        lijst.geefTekstOpPositie(positie, &id, true);
        if (id != doel)
            continue;
        lijst.geefTekstOpPositie(positie, &id);
        ids.push_back(id);
    }
    return ids;
}
} // namespace

// The old text goes last, when every record is safely on disk: whenever the power fails, no record points at a text
// that is gone.
void Tekstonderhoud::vervangTekstId(std::uint32_t oud, std::uint32_t nieuw)
{
    // Equal ids must be refused: the records would keep their id and the text behind it would then
    // be deleted. Both texts must exist before anything is collected.
    if (oud == nieuw || lijst.leesTekst(oud).isNull() || lijst.leesTekst(nieuw).isNull())
        throw Exception(u"Tekst niet gevonden in "_s + lijst.weergavenaam);
    // Timers run while the progress is shown. The group windows and online requests must not see half of the change.
    const Groepswerk groepenWachten;
    const Voortgangstaak voortgang(u"Bestanden aanpassen"_s, Vervanging::stappen + 2);
    Vervanging vervanging(boom, soort, oud, nieuw);
    // Has to be known before the old text goes, since these texts refer to it for their place in
    // the order.
    const std::vector<std::uint32_t> volgers = tekstenDieSorterenAls(lijst, oud);
    // Texts that sorted as the old one get another place, which can move persons and facts whose
    // own records did not change. Otherwise only a changed person or fact makes sorting necessary.
    const auto herorden = [&] {
        herstelVolgorde(!volgers.empty() || !vervanging.personen.records.empty(),
                        !volgers.empty() || !vervanging.feiten.records.empty());
    };
    try {
        vervanging.schrijf(boom, voortgang);
        for (const std::uint32_t id : volgers)
            if (!lijst.zetSorteerId(id, id == nieuw ? 0 : nieuw, true))
                throw nietGeschreven(lijst);
        if (!vervanging.personen.records.empty())
            voortgang.zetTekst(ClsVertaler::vertaal(u"Bestand inlezen en sorteren"_s));
        voortgang.stap();
        // Reached only when all the writes above succeeded.
        verwijder(oud);
    } catch (const std::exception&) {
        // Some files may have been changed before the failure, and the lists have followed them,
        // so they need sorting here too.
        herorden();
        throw;
    }
    herorden();
}

// The lists in memory are ordered by texts.
void Tekstonderhoud::herstelVolgorde(bool personen, bool feiten)
{
    // Whether texts of this list occur in that kind of record at all; if not, the order can't
    // depend on them and sorting is left out.
    const auto staatIn = [&](Tekstdrager drager) {
        return std::any_of(tekstvelden().begin(), tekstvelden().end(),
                           [&](const Tekstveld& veld) { return veld.lijst == soort && veld.plek.drager == drager; });
    };
    if (personen && staatIn(Tekstdrager::persoon))
        boom.personenlijst.sorteer(true);
    if (feiten && staatIn(Tekstdrager::feit))
        boom.feitenlijst.herstelOrde();
}

void Tekstonderhoud::wijzigTekst(std::uint32_t id, const QString& nieuw)
{
    const QString oud = lijst.leesTekst(id);
    if (oud.isNull())
        throw Exception(u"Tekst niet gevonden in "_s + lijst.weergavenaam);
    // Gives the id of the new spelling, which may be one that the list already has. A different id
    // means that all uses move to it; the same id means that the list takes both spellings for one
    // text, and the text is then rewritten in place.
    const std::uint32_t nieuwId = lijst.nieuweTekst(nieuw, true);
    if (nieuwId == 0)
        throw nietGeschreven(lijst);
    if (nieuwId != id) {
        vervangTekstId(id, nieuwId);
    } else if (nieuw != oud) {
        lijst.wijzigTekstrecord(nieuw, true);
        // Reading the text back is how a failed write is noticed.
        if (lijst.leesTekst(id) != nieuw)
            throw nietGeschreven(lijst);
    }
    Logboek::schrijfLogregel(u"Tekst (%1) gewijzigd."_s.arg(id)); // the log goes along with every backup
}

void Tekstonderhoud::sorteerAls(std::uint32_t id, const QString& sorteertekst)
{
    const std::uint32_t sorteerId = lijst.nieuweTekst(sorteertekst, true);
    // Id 0 is right for an empty sort text, which takes the sorting away, but for any other text
    // it means that the text could not be stored.
    if ((sorteerId == 0 && !sorteertekst.isEmpty()) || !lijst.zetSorteerId(id, sorteerId, true))
        throw nietGeschreven(lijst);
    Logboek::schrijfLogregel(u"Tekst (%1): sortering gewijzigd."_s.arg(id));
    herstelVolgorde(true, true);
}

// ---- deleting

void Tekstonderhoud::verwijder(std::uint32_t id)
{
    // The call reports nothing that is used here, so the text is read again: a null string means
    // that it has gone.
    lijst.verwijderTekst(id, false);
    if (!lijst.leesTekst(id).isNull())
        throw nietGeschreven(lijst);
}

bool Tekstonderhoud::verwijderOngebruikt(std::uint32_t id)
{
    const std::set<std::uint32_t> gebruikt = boom.verzamelGebruikteTekstIds(soort);
    // A text that no record holds must also stay while it is linked to a text that is in use.
    if (gebruikt.contains(id) || lijst.isGekoppeldAanGebruikteTekst(id, gebruikt))
        return false;
    verwijder(id);
    return true;
}

int Tekstonderhoud::verwijderOverbodige()
{
    const std::set<std::uint32_t> gebruikt = boom.verzamelGebruikteTekstIds(soort);
    // Collected first and deleted afterwards, because a deletion during the walk could shift the
    // positions and make it skip texts.
    std::vector<std::uint32_t> overbodig;
    beginVoortgang(lijst.aantal());
    for (std::uint32_t positie = 0, aantal = lijst.aantal(); positie < aantal; ++positie) {
        stap();
        std::uint32_t id = 0;
        lijst.geefTekstOpPositie(positie, &id);
        if (!gebruikt.contains(id) && !lijst.isGekoppeldAanGebruikteTekst(id, gebruikt))
            overbodig.push_back(id);
    }
    std::sort(overbodig.begin(), overbodig.end());
    // Deleted and logged one by one: when one fails, the exception ends the loop and those before
    // it are gone and in the log.
    for (const std::uint32_t id : overbodig) {
        verwijder(id);
        Logboek::schrijfLogregel(u"Tekst (%1) verwijderd (wordt niet meer gebruikt)."_s.arg(id));
    }
    Logboek::heropenLogbestanden();
    return int(overbodig.size());
}

void Tekstonderhoud::wisVelden(const ClsPersoonRegels& regels)
{
    for (const ClsPersoonRegel& regel : regels) {
        const Tekstveld* const veld = zoekTekstveld(regel.veld);
        const ClsPersoon oud = boom.personenlijst.geefKopie(regel.recordId);
        // Passes over lines with an unknown field, a field that may not be emptied or a person who
        // is not in the list.
        if (!veld || !veld->wisbaar || oud.idGet() == 0)
            continue;
        ClsPersoon nieuw = oud;
        // The field is set in a person record, so `wisbaar` may be true only for fields that lie
        // there. Id 0 means no text.
        veld->plek.zet(static_cast<ClsPersoonRecord*>(&nieuw), 0);
        // Stops at the first refusal; the fields emptied before it stay empty.
        if (!boom.schrijfPersoon(oud, nieuw, true))
            return; // the user has been told
    }
}

// ---- looking for a text

std::uint32_t Tekstonderhoud::positieVanaf(const QString& getypt) const
{
    // The comparison has to follow the order of the list, or the halving below would go the wrong
    // way.
    const unsigned vlaggen = lijst.isHoofdlettergevoelig() ? NsStringtool::exact : NsStringtool::zonderHoofdletters;
    std::uint32_t begin = 0, einde = lijst.aantal();
    // Texts before `begin` come before the typed text, those from `einde` on do not. With A, C, F
    // and "D": C at 1 comes before it, so begin is 2; F at 2 does not, so einde is 2 and the
    // answer is 2.
    while (begin < einde) {
        const std::uint32_t midden = begin + (einde - begin) / 2;
        if (NsStringtool::vergelijk(lijst.geefTekstOpPositie(midden), getypt, vlaggen) < 0)
            begin = midden + 1;
        else
            einde = midden;
    }
    // When all texts come before the typed one, or the list is empty, the answer is 0.
    return begin < lijst.aantal() ? begin : 0;
}

std::optional<std::uint32_t> Tekstonderhoud::zoekTekst(const QString& deel, std::uint32_t vanaf) const
{
    const auto hoofdletters = [](QString tekst) { // of a to z only
        for (QChar& teken : tekst)
            if (teken >= u'a' && teken <= u'z')
                teken = teken.toUpper();
        return tekst;
    };
    // An empty search text is contained in every text, so it finds the starting position itself.
    const QString gezocht = hoofdletters(deel);
    // Each text is tried once: with 5 texts and `vanaf` 3 the order is 3, 4, 0, 1, 2. An empty
    // list never enters the loop, so there is no division by zero.
    for (std::uint32_t i = 0, aantal = lijst.aantal(); i < aantal; ++i)
        if (const std::uint32_t positie = (vanaf + i) % aantal;
            hoofdletters(lijst.geefTekstOpPositie(positie)).contains(gezocht))
            return positie;
    return std::nullopt;
}
