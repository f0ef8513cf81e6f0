/*
 * Keeps the links between persons in an index where a link stands twice, once seen from each
 * person, and answers questions about parents, children, partners and witnesses from it. Changes
 * go through voegIn, haalUit and vervang, which handle the two halves as a pair. After a change
 * the persons around the link get their place in the person list again, a failed write is shown
 * and the group window is renewed; while bulkdiepte is not 0, the replacing and the renewing are
 * left out. Lookups start from koppelingenVan, which hands out one person's links, and filter
 * those; the list methods then fetch the person at the other end and sort the result.
 */
#include "database/boomvensters.h"
#include "database/onlineWachtrij.h"
#include "database/recordbestanden.h"
#include "database/records/clsPersoonKoppelingVergelijk.h"
#include "database/stappen.h"
#include "platform/metreden.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "services/sorteer.h"
#include <tuple>

namespace
{
// No subsoort may get this value: wijzigKoppeling would then leave subsoort as it is and write
// only betrouwbaarheid.
constexpr int alleenBetrouwbaarheid = 99; // for wijzigKoppeling, in place of a new kind

using Koppelingindex = ClsBestandMetIndexrecords<ClsKoppelingRecord>;

void meldNietGeschreven(const Koppelingindex& index)
{
    toonFout(metReden(vertaald(u"Kwistel kan het record niet schrijven."), index.schrijffout()));
}

// Works on its own copy, so the caller's half stays as it was and both can be used side by side.
ClsKoppelingRecord omgekeerde(ClsKoppelingRecord koppeling)
{
    draaiKoppelingOm(koppeling);
    return koppeling;
}

bool isOuderEnKind(const ClsKoppelingRecord& koppeling)
{
    return koppeling.type == ktOuder || koppeling.type == ktKind;
}

// A negative result means that this half is not in the index; the halves of one link each have
// their own position.
std::int32_t plaatsVan(const Koppelingindex& index, const ClsKoppelingRecord& koppeling)
{
    return index.bepaalPositieInIndexbestand(koppeling, ClsDatabase::vergelijkKoppelingrecords);
}

// Both directions go in and out together, in one save: half a link is never on disk.

bool voegIn(Koppelingindex& index, const ClsKoppelingRecord& koppeling, const ClsKoppelingRecord& terug)
{
    const ClsIndexbestand::Bundel samen(index);
    // False means more than failure here: the forward half was there already, it could not be
    // added, or only the reverse half was there. In that last case the forward half has been added
    // all the same.
    if (plaatsVan(index, koppeling) >= 0 ||
        index.voegIndexRecordToe(koppeling, ClsDatabase::vergelijkKoppelingrecords) < 0)
        return false;
    if (plaatsVan(index, terug) >= 0)
        return false; // it stood there alone; now the link is whole
    if (index.voegIndexRecordToe(terug, ClsDatabase::vergelijkKoppelingrecords) >= 0)
        return true;
    // The reverse half could not be added, so the forward half from the step above goes out again
    // and the index holds neither.
    index.verwijderRecordUitIndexbestand(plaatsVan(index, koppeling), true);
    return false;
}

void haalUit(Koppelingindex& index, const ClsKoppelingRecord& koppeling)
{
    const ClsIndexbestand::Bundel samen(index);
    index.verwijderRecordUitIndexbestand(plaatsVan(index, koppeling), true);
    // This position is looked up after the first removal, because a removal can shift the entries
    // behind it.
    index.verwijderRecordUitIndexbestand(plaatsVan(index, omgekeerde(koppeling)), true);
}

// A list that is ordered by generations follows a link of these persons. Only they and those up to four generations
// away, which is as far as the order looks, can have another place.
void herplaatsRond(ClsDatabase& boom, const std::unordered_set<std::uint32_t>& personen)
{
    if (!ClsPersoonVergelijk::rustOpGeneraties())
        return;
    // The persons themselves count as touched too, even if they have no parents or children.
    std::unordered_set<std::uint32_t> geraakt = personen;
    // Parents and children are followed in separate passes, so the walk goes straight up and
    // straight down and does not turn off to brothers, sisters or cousins. If 5 has parent 3 and 3
    // has parent 1, the first pass for 5 gives {3}, then {1}, then two empty rounds. The fixed
    // number of rounds also ends the walk if links form a circle.
    for (const int type : {ktOuder, ktKind}) {
        std::unordered_set<std::uint32_t> generatie = personen;
        for (int i = 0; i < 4; ++i) {
            std::unordered_set<std::uint32_t> volgende;
            for (const std::uint32_t id : generatie)
                for (const ClsKoppelingRecord& koppeling : boom.koppelingenVan(id))
                    if (koppeling.type == type)
                        volgende.insert(koppeling.id2);
            geraakt.insert(volgende.begin(), volgende.end());
            // The next round starts from the newly found persons only; geraakt keeps the earlier
            // ones.
            generatie = std::move(volgende);
        }
    }
    boom.personenlijst.herplaats(geraakt);
}

// Each person keeps his own order of partners or children: the place that his half of the link has.
void vervang(Koppelingindex& index, const ClsKoppelingRecord& oud, ClsKoppelingRecord nieuw)
{
    const ClsIndexbestand::Bundel samen(index);
    ClsKoppelingRecord terug = omgekeerde(nieuw);
    const auto behoudPlaats = [&](ClsKoppelingRecord& helft, const ClsKoppelingRecord& was) {
        // If the old half is not in the index, volgorde stays as the new record brought it.
        if (const auto eigen = index.zoekIngang(was, ClsDatabase::vergelijkKoppelingrecords))
            helft.volgorde = eigen->volgorde;
    };
    // Both places must be read before haalUit, which removes the entries that hold them. If the
    // old halves have volgorde 2 and 5, the new ones get 2 and 5 as well, each on its own side.
    behoudPlaats(nieuw, oud);
    behoudPlaats(terug, omgekeerde(oud));
    haalUit(index, oud);
    voegIn(index, nieuw, terug);
}
} // namespace

// ---- changing. The groups and the person list follow when the index has been released: they look at other files.

void ClsDatabase::meldKoppelingGewijzigd(bool meld)
{
    // A failed write is shown, but the steps below still run, since the index in memory has
    // changed.
    if (!koppelingen.isBewaard())
        meldNietGeschreven(koppelingen);
    if (meld)
        meldPersonenlijstGewijzigd();
    if (bulkdiepte == 0)
        vernieuwGroepsvenster();
}

bool ClsDatabase::voegKoppelingToe(const ClsKoppelingRecord& koppeling, bool meld)
{
    if (!voegIn(koppelingen, koppeling, omgekeerde(koppeling)))
        return false;
    // The write is judged only after both halves are in. If it failed, the link is taken out
    // again, so that false also means the index does not go on with a link that was not stored.
    if (!koppelingen.isBewaard()) {
        haalUit(koppelingen, koppeling);
        meldNietGeschreven(koppelingen);
        return false;
    }
    if (bulkdiepte == 0)
        herplaatsRond(*this, {koppeling.id1, koppeling.id2});
    meldKoppelingGewijzigd(meld);
    return true;
}

// The result is true in each case; a write that failed reaches the user through
// meldKoppelingGewijzigd.
bool ClsDatabase::verwijderKoppeling(const ClsKoppelingRecord& koppeling, bool meld)
{
    const ClsKoppelingRecord eigen = koppeling; // the caller's may be an entry of the index
    haalUit(koppelingen, eigen);
    if (bulkdiepte == 0)
        herplaatsRond(*this, {eigen.id1, eigen.id2});
    meldKoppelingGewijzigd(meld);
    return true;
}

bool ClsDatabase::wijzigKoppeling(ClsKoppelingRecord& koppeling, int waarde)
{
    if (waarde != alleenBetrouwbaarheid) {
        // The old values are needed to find the entries that must go, so they are copied before
        // subsoort changes. The caller's record keeps the new value.
        const ClsKoppelingRecord oud = koppeling;
        koppeling.subsoort = waarde;
        return vervangKoppeling(oud, koppeling);
    }
    if (magWijzigen()) {
        // Only betrouwbaarheid is overwritten, in the entries themselves, so nothing is removed or
        // added and both halves keep their place. A half that is not found is passed over.
        const ClsIndexbestand::Bundel samen(koppelingen);
        for (const ClsKoppelingRecord& kant : {koppeling, omgekeerde(koppeling)})
            if (const std::int32_t positie = plaatsVan(koppelingen, kant); positie >= 0)
                koppelingen[static_cast<std::uint32_t>(positie)].betrouwbaarheid = koppeling.betrouwbaarheid;
        koppelingen.bewaarIndexbestand(false);
    }
    if (!koppelingen.isBewaard())
        meldNietGeschreven(koppelingen);
    return true;
}

// The caller puts the new betrouwbaarheid in the record beforehand; from there it is copied to
// both halves.
bool ClsDatabase::wijzigBetrouwbaarheid(ClsKoppelingRecord& koppeling)
{
    return wijzigKoppeling(koppeling, alleenBetrouwbaarheid);
}

bool ClsDatabase::wijzigKoppelingType(ClsKoppelingRecord& koppeling, int type)
{
    const ClsKoppelingRecord oud = koppeling;
    koppeling.typeSet(type);
    return vervangKoppeling(oud, koppeling);
}

bool ClsDatabase::vervangKoppeling(const ClsKoppelingRecord& oud, const ClsKoppelingRecord& nieuw)
{
    vervang(koppelingen, oud, nieuw);
    // The two persons are the same in the old and the new record, so placing around the new one is
    // enough as long as a caller changes only type, subsoort or the like.
    if (bulkdiepte == 0)
        herplaatsRond(*this, {nieuw.id1, nieuw.id2});
    meldKoppelingGewijzigd(false);
    return true;
}

bool ClsDatabase::wijzigGezinVanKind(const ClsKoppelingRecord& kindkoppeling, std::uint32_t relatieId)
{
    ClsKoppelingRecord nieuw = kindkoppeling;
    nieuw.relatieId = relatieId;
    {
        const ClsIndexbestand::Bundel samen(koppelingen);
        // The loop runs over a list of its own, so vervang can change the index meanwhile.
        // Relation ids are not compared: for parent 3 and child 8, a link with relatieId 2 is
        // replaced by one with the new relatieId, while a link with another subsoort stays.
        for (const ClsKoppelingRecord& oud : koppelingenVan(nieuw.id1))
            if (oud.id2 == nieuw.id2 && oud.type == ktKind && oud.subsoort == nieuw.subsoort)
                vervang(koppelingen, oud, nieuw);
        voegIn(koppelingen, nieuw, omgekeerde(nieuw)); // there may have been none
    }
    if (bulkdiepte == 0)
        herplaatsRond(*this, {nieuw.id1, nieuw.id2});
    meldKoppelingGewijzigd(false);
    return true;
}

// With the relations behind them and the witnesses of those, who are linked to the partners too.
void ClsDatabase::verwijderKoppelingenVan(std::uint32_t persoonId)
{
    // Taken before anything is removed: the relations and online requests further down still need
    // these links when the index no longer has them.
    const std::vector<ClsKoppelingRecord> eigen = koppelingenVan(persoonId);
    std::vector<ClsKoppelingRecord> weg = eigen;
    // If person 4 has partner 7 in relation 2, a witness linked to 7 for relation 2 goes too, but
    // a witness of 7 for relation 3 stays.
    for (const ClsKoppelingRecord& partner : eigen)
        if (partner.type == ktPartner)
            for (const ClsKoppelingRecord& getuige : koppelingenVan(partner.id2))
                if ((getuige.type == ktGetuigeHuwelijk || getuige.type == ktGetuigePartnerschap) &&
                    getuige.relatieId == partner.relatieId)
                    weg.push_back(getuige);
    {
        const ClsIndexbestand::Bundel samen(koppelingen);
        for (const ClsKoppelingRecord& koppeling : weg)
            haalUit(koppelingen, koppeling);
    }
    if (bulkdiepte == 0) {
        // With the links gone, herplaatsRond can no longer reach the relatives by way of this
        // person. Both ends of each removed link are therefore given to it as starting points.
        std::unordered_set<std::uint32_t> verwanten;
        for (const ClsKoppelingRecord& koppeling : weg)
            verwanten.insert({koppeling.id1, koppeling.id2});
        herplaatsRond(*this, verwanten);
    }
    if (!koppelingen.isBewaard())
        meldNietGeschreven(koppelingen);
    Stappen stappen;
    for (const ClsKoppelingRecord& koppeling : eigen)
        if (koppeling.type == ktPartner)
            stappen.doe([&] { verwijderRelatie(persoonId, koppeling.id2, koppeling.relatieId); });
    stappen.doe([&] {
        // Partners and biological parents and children get a request; witnesses and links of
        // another subsoort do not.
        for (const ClsKoppelingRecord& koppeling : eigen)
            if (koppeling.type == ktPartner || (isOuderEnKind(koppeling) && koppeling.subsoort == ksBiologisch))
                voegOnlineVerzoekToe(koppeling.id2, orGewijzigd, koppeling.type);
    });
    stappen.rondAf();
}

// ---- single facts

std::vector<ClsKoppelingRecord> ClsDatabase::koppelingenVan(std::uint32_t persoonId) const
{
    // The search record has only the person's id filled in, and the comparison looks at the key,
    // so all links with this person as id1 come back. Callers rely on having a separate list while
    // they change the index.
    return koppelingen.leesGelijke(ClsKoppelingRecord(persoonId), vergelijkKoppelingSleutel);
}

// Subsoort and relatieId are not compared, so the first of several links between the same two
// persons is given. If there is none, the result is an empty record, which callers recognise by
// id1 being 0.
ClsKoppelingRecord ClsDatabase::zoekKoppeling(std::uint32_t id1, std::uint32_t id2, int type) const
{
    const auto zelfdePaar = [](const ClsKoppelingRecord& a, const ClsKoppelingRecord& b) {
        const auto sleutelA = std::tuple(a.id1, a.id2, a.type), sleutelB = std::tuple(b.id1, b.id2, b.type);
        return oplopend(sleutelA, sleutelB);
    };
    return koppelingen.zoekIngang(ClsKoppelingRecord(id1, id2, type), zelfdePaar).value_or(ClsKoppelingRecord());
}

bool ClsDatabase::isBiologischKind(std::uint32_t ouderId, std::uint32_t kindId) const
{
    // Looking at one entry is enough only while ksBiologisch sorts before the other kinds.
    const ClsKoppelingRecord eerste = zoekKoppeling(ouderId, kindId, ktKind); // the smallest kind comes first
    return eerste.id1 != 0 && eerste.subsoort == ksBiologisch;
}

// Gives the first parent that fits, in the order of the links, or 0 if none does. With alleenId 0
// each parent may qualify; otherwise only that one.
std::uint32_t ClsDatabase::geefOuder(std::uint32_t persoonId, int soort, unsigned geslacht,
                                     std::uint32_t alleenId) const
{
    for (const ClsKoppelingRecord& koppeling : koppelingenVan(persoonId)) {
        if (koppeling.type != ktOuder || koppeling.subsoort != soort || (alleenId && koppeling.id2 != alleenId))
            continue;
        // A parent who cannot be fetched has id 0 and is passed over, so a later link can still
        // give the answer.
        if (const ClsPersoon ouder = geefPersoon(koppeling.id2); ouder.idGet() && ouder.geslachtGet() == geslacht)
            return ouder.idGet();
    }
    return 0;
}

std::uint32_t ClsDatabase::geefBiologischeVader(std::uint32_t persoonId) const
{
    // The first 0 is the biological kind, the second means that the father may be anyone.
    return geefVaderVanSoort(persoonId, 0, 0);
}

std::uint32_t ClsDatabase::geefBiologischeMoeder(std::uint32_t persoonId) const
{
    return geefMoederVanSoort(persoonId, 0, 0);
}

// Geslacht 1 selects the father; geefMoederVanSoort does the same with 0.
std::uint32_t ClsDatabase::geefVaderVanSoort(std::uint32_t persoonId, int soort, std::uint32_t alleenId) const
{
    return geefOuder(persoonId, soort, 1, alleenId);
}

std::uint32_t ClsDatabase::geefMoederVanSoort(std::uint32_t persoonId, int soort, std::uint32_t alleenId) const
{
    return geefOuder(persoonId, soort, 0, alleenId);
}

// Counts links without fetching the persons, so the number can be higher than that of the parents
// geefOuder is able to find.
int ClsDatabase::telOudersVanSoort(std::uint32_t persoonId, int soort) const
{
    const auto lijst = koppelingenVan(persoonId);
    return static_cast<int>(std::count_if(lijst.begin(), lijst.end(), [&](const ClsKoppelingRecord& koppeling) {
        return koppeling.type == ktOuder && koppeling.subsoort == soort;
    }));
}

// ---- lists

namespace
{
// Adds the persons at the other end of the links that `past` takes, in order of their ids; those whom the calling
// thread may not see stay out.
template <class Past, class Vul>
void verzamel(const ClsDatabase& boom, const std::vector<ClsKoppelingRecord>& lijst, ClsPersoonKoppelingen& uit,
              Past&& past, Vul&& vul)
{
    // The publishing test below covers each type numbered from ktGetuigeHuwelijk up, so a new type
    // with a higher number falls under it as well.
    for (const ClsKoppelingRecord& koppeling : lijst) {
        if (!past(koppeling))
            continue;
        // That somebody was a witness tells of both persons.
        if (koppeling.type >= ktGetuigeHuwelijk &&
            !(boom.magPersoonPubliceren(koppeling.id1) && boom.magPersoonPubliceren(koppeling.id2)))
            continue;
        const ClsPersoon persoon = boom.geefPersoon(koppeling.id2);
        if (persoon.idGet() == 0)
            continue;
        ClsPersoonKoppeling element(koppeling, persoon);
        vul(element);
        uit.voegGesorteerdToe(element);
    }
}

constexpr auto niets = [](ClsPersoonKoppeling&) {};

void vulRelatie(const ClsDatabase& boom, ClsPersoonKoppeling& partner)
{
    ClsRelatieRecord relatie;
    boom.leesRelatie(partner.koppeling.relatieId, partner.koppeling.id1, partner.koppeling.id2, relatie, true);
    partner.relatievorm = relatie.typeGet();
    // Without a relation the fields for event, divorce and note keep the values the element was
    // made with.
    if (relatie.typeGet() == rvGeenRelatie)
        return;
    const struct {
        std::uint32_t datum, plaats;
    } gebeurtenissen[] = {{relatie.burgerlijkDatum, relatie.burgerlijkPlaats},
                          {relatie.kerkelijkDatum, relatie.kerkelijkPlaats},
                          {relatie.ondertrouwDatum, relatie.ondertrouwPlaats}};
    // The first event with a date or a place wins, in the order civil, church, ondertrouw. If the
    // civil fields are both 0 and the church has only a place, relatieGebeurtenis becomes 1 with
    // date 0 and that place, even if the ondertrouw has a full date.
    for (std::uint32_t i = 0; i < std::size(gebeurtenissen); ++i) {
        if (!gebeurtenissen[i].datum && !gebeurtenissen[i].plaats)
            continue;
        partner.relatieGebeurtenis = i;
        partner.relatieDatum = gebeurtenissen[i].datum;
        partner.relatiePlaats = gebeurtenissen[i].plaats;
        break;
    }
    partner.scheidingsDatum = relatie.scheidingDatum;
    partner.scheidingsPlaats = relatie.scheidingPlaats;
    partner.redenScheidingGegeven = relatie.scheidingReden != 0;
    partner.relatieNotitie = relatie.notitie;
}

void sorteer(const ClsDatabase& boom, ClsPersoonKoppelingen& lijst, bool volgordeGebruiker)
{
    if (volgordeGebruiker)
        lijst.sorteer(ClsPersoonKoppelingVergelijkGebruiker());
    else
        lijst.sorteer(ClsPersoonKoppelingVergelijk(boom));
}
} // namespace

bool ClsDatabase::zoekGekoppeldePersonen(std::uint32_t persoonId, int type, bool volgordeGebruiker,
                                         ClsPersoonKoppelingen& uit) const
{
    uit.clear();
    const auto lijst = koppelingenVan(persoonId);
    verzamel(
        *this, lijst, uit, [&](const ClsKoppelingRecord& koppeling) { return koppeling.type == type; },
        [&](ClsPersoonKoppeling& element) {
            if (type == ktPartner)
                vulRelatie(*this, element);
        });
    sorteer(*this, uit, volgordeGebruiker);
    // Tells whether the person has links of whatever type, not whether something was found.
    // Someone with only parents, asked for partners, gives an empty list and true.
    return !lijst.empty();
}

bool ClsDatabase::zoekAlleGekoppeldePersonen(std::uint32_t persoonId, ClsPersoonKoppelingen& uit) const
{
    uit.clear();
    const auto lijst = koppelingenVan(persoonId);
    verzamel(
        *this, lijst, uit, [](const ClsKoppelingRecord&) { return true; }, niets);
    uit.sorteer(ClsPersoonKoppelingVergelijkRelatie());
    return !lijst.empty();
}

void ClsDatabase::zoekKoppelingenVanSoort(std::uint32_t persoonId, int type, std::uint32_t relatieId,
                                          ClsPersoonKoppelingen& uit) const
{
    uit.clear();
    verzamel(
        *this, koppelingenVan(persoonId), uit,
        [&](const ClsKoppelingRecord& koppeling) { return koppeling.type == type && koppeling.relatieId == relatieId; },
        niets);
    uit.sorteer(ClsPersoonKoppelingVergelijk(*this));
}

void ClsDatabase::zoekKoppelingenVanSubsoort(std::uint32_t persoonId, int type, int subsoort,
                                             ClsPersoonKoppelingen& uit) const
{
    // The list is not emptied, so results of several calls can be gathered in it. Since verzamel
    // inserts in order of person, the earlier content must first be back in that order; the last
    // sort below undoes it again.
    uit.sorteer(ClsPersoonKoppelingVergelijkPersoon()); // what is in it already
    verzamel(
        *this, koppelingenVan(persoonId), uit,
        [&](const ClsKoppelingRecord& koppeling) { return koppeling.type == type && koppeling.subsoort == subsoort; },
        niets);
    uit.sorteer(ClsPersoonKoppelingVergelijk(*this));
}

void ClsDatabase::zoekOudersVanSoort(std::uint32_t persoonId, ClsPersoonKoppelingen& uit, int soort) const
{
    uit.clear();
    // Nobody is left out here, so the list is as long as the number telOudersVanSoort gives for
    // the same soort.
    for (const ClsKoppelingRecord& koppeling : koppelingenVan(persoonId)) // in order of the parents' ids
        if (koppeling.type == ktOuder && koppeling.subsoort == soort)
            uit.voegToe({koppeling, geefPersoon(koppeling.id2)});
}

void ClsDatabase::zoekBroersEnZusters(const ClsPersoonKoppelingen& ouders, ClsPersoonKoppelingen& uit,
                                      bool volgordeGebruiker) const
{
    ClsPersoonKoppelingen gevonden, kinderen; // `uit` may be the list of parents
    for (const ClsPersoonKoppeling& ouder : ouders) {
        zoekGekoppeldePersonen(ouder.persoon.idGet(), ktKind, false, kinderen);
        // A child of several of the parents comes in once, with the link from the first. If 3 has
        // children 5 and 6, and 4 has 6 and 7, the result is 5, 6 and 7, with 6 seen from 3. Half
        // brothers and half sisters are thus included, and so is the person whose parents these
        // are.
        for (const ClsPersoonKoppeling& kind : kinderen)
            if (!gevonden.bevatPersoon(kind.persoon.idGet()))
                gevonden.voegGesorteerdToe(kind);
    }
    if (volgordeGebruiker)
        gevonden.sorteer(ClsPersoonKoppelingVergelijkGebruiker());
    else
        gevonden.sorteer(ClsPersoonKoppelingVergelijkGezin());
    uit = std::move(gevonden);
}

void ClsDatabase::zoekGemeenschappelijkeKinderen(std::uint32_t a, std::uint32_t b, ClsPersoonKoppelingen& uit,
                                                 bool volgordeGebruiker) const
{
    // Takes the links from b's side, which the caller did not ask for, and is dropped afterwards.
    ClsPersoonKoppelingen vanB;
    zoekGemeenschappelijkeKinderenPerOuder(a, b, uit, vanB, volgordeGebruiker);
}

void ClsDatabase::zoekGemeenschappelijkeKinderenPerOuder(std::uint32_t a, std::uint32_t b, ClsPersoonKoppelingen& uitA,
                                                         ClsPersoonKoppelingen& uitB, bool volgordeGebruiker) const
{
    ClsPersoonKoppelingen kinderenA, kinderenB;
    zoekGekoppeldePersonen(a, ktKind, volgordeGebruiker, kinderenA);
    zoekGekoppeldePersonen(b, ktKind, volgordeGebruiker, kinderenB);
    // A child counts when it occurs in both lists; uitA then gets the link from a and uitB the one
    // from b. A child can be linked twice to one parent, with different kinds, and would match
    // more than once, so bevatPersoon lets only the first in. What the two lists held before the
    // call stays in them.
    for (const ClsPersoonKoppeling& kindA : kinderenA)
        for (const ClsPersoonKoppeling& kindB : kinderenB) {
            const std::uint32_t id = kindA.persoon.idGet();
            if (id != kindB.persoon.idGet())
                continue;
            if (!uitA.bevatPersoon(id))
                uitA.voegGesorteerdToe(kindA);
            if (!uitB.bevatPersoon(id))
                uitB.voegGesorteerdToe(kindB);
        }
    sorteer(*this, uitA, volgordeGebruiker);
}
