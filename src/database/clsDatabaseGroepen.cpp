/*
 * Stores groups and tells who belongs to them. The members of a fixed group are stored links;
 * those of other groups are worked out by ClsSelectie and kept in memory for as long as the tree,
 * the privacy settings and the year stay the same. bekendePersonenInGroep gives what can be had
 * without a search, geefPersonenInGroep searches when that yields nothing, and isGroepslid tries
 * to judge one person before it asks for the whole list.
 */
#include "database/groepsleden.h"
#include "database/indexfamilie.h"
#include "database/recordbestanden.h"
#include "dates/clsDatum.h"
#include "platform/clsThread.h"
#include "platform/nsTekst.h"
#include "selection/clsSelectie.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "storage/boomstand.h"
#include <array>

bool ClsDatabase::voegGroepToe(ClsGroepRecord& groep)
{
    const clsLock vast(groepen.bestandsmutex);
    const std::uint32_t aantal = groepIndex.aantal();
    // The last entry has the highest id: after groups 1, 2 and 7 the search for a free number
    // starts at 8, in a tree without groups at 1.
    groep.id = vrijNummer(itemGroep, aantal ? groepIndex[aantal - 1].groepId + 1 : 1);
    return voegToeMetIngang(groepen, groep, groepIndex, {groep.id, 0}, vergelijkGroepSleutel);
}

ClsGroepRecord ClsDatabase::leesGroep(std::uint32_t id) const
{
    ClsGroepRecord groep;
    leesViaIndex(groepen, groepIndex, {id, 0}, groep);
    return groep;
}

bool ClsDatabase::bestaatGroep(std::uint32_t id) const
{
    return groepIndex.zoekPositie({id, 0}) >= 0;
}

bool ClsDatabase::schrijfGroep(const ClsGroepRecord& groep)
{
    const Schrijfresultaat uitkomst = schrijfViaIndex(groepen, groepIndex, {groep.id, 0}, groep);
    return uitkomst == Schrijfresultaat::geschreven || uitkomst == Schrijfresultaat::onveranderd;
}

bool ClsDatabase::verwijderGroep(std::uint32_t id)
{
    // When the group can't be removed, its conditions and members are left as they are.
    if (!verwijderViaIndex(groepen, groepIndex, ClsGroepIndexRecord{id, 0}))
        return false;
    verwijderCondities(id);
    verwijderGroepsleden(id);
    return true;
}

// The first group with this name, or an empty record when there is none.
ClsGroepRecord ClsDatabase::zoekGroepMetNaamId(std::uint32_t naamId) const
{
    for (const ClsGroepRecord& groep : leesGroepen(*this))
        if (groep.naam == naamId)
            return groep;
    return {};
}

std::vector<ClsGroepRecord> ClsDatabase::alleGroepen() const
{
    std::vector<ClsGroepRecord> uit;
    // An entry whose record can't be read gives a group with id 0, which is left out.
    for (const ClsGroepIndexRecord& ingang : groepIndex.leesAlle())
        if (const ClsGroepRecord groep = leesGroep(ingang.groepId); groep.id)
            uit.push_back(groep);
    return uit;
}

// ---- members

namespace
{
// All that the members of a group follow from.
struct Grondslag {
    // The fields fill themselves when the object is made, so `Grondslag()` is a picture of this
    // moment and comparing it with an older one tells whether an answer still holds. The year is
    // in it because the privacy terms are counted in years: an answer of December is dropped in
    // January.
    std::uint64_t boom = Boomstand::nu();
    std::array<int, 5> privacy = {PreferencesPrivacy.Active, PreferencesPrivacy.YearsAfterDeath,
                                  PreferencesPrivacy.YearsAfterRelation, PreferencesPrivacy.YearsAfterBirth,
                                  ClsDatum(ClsDatum::vandaag()).jaar()};
    bool operator==(const Grondslag&) const = default;
};

// The members are of use only while `grondslag` equals the present one.
struct Vulling {
    Grondslag grondslag;
    std::vector<std::uint32_t> leden;
};

// Held for every use of `vullingen`.
std::mutex vullingenmutex;
std::map<std::pair<const ClsDatabase*, std::uint32_t>, Vulling> vullingen; // by tree and group

// Those of other states of the tree are of no use any more.
void onthoudLeden(const ClsDatabase& boom, std::uint32_t groepId, const Grondslag& nu,
                  const std::vector<std::uint32_t>& leden)
{
    // The sweep covers all trees and groups, not just this one, so what remains in the map belongs
    // to a single state.
    const std::scoped_lock vast(vullingenmutex);
    std::erase_if(vullingen, [&](const auto& vulling) { return vulling.second.grondslag != nu; });
    vullingen[{&boom, groepId}] = {nu, leden};
}
} // namespace

// No value means that a search is needed; an empty list means that the group has no members. A
// kept answer goes first, then the stored members of groups that ClsSelectie has nothing to work
// out for.
std::optional<std::vector<std::uint32_t>> bekendePersonenInGroep(const ClsDatabase& boom, std::uint32_t groepId)
{
    {
        const std::scoped_lock vast(vullingenmutex);
        const auto bekend = vullingen.find({&boom, groepId});
        if (bekend != vullingen.end() && bekend->second.grondslag == Grondslag())
            return bekend->second.leden;
    }
    const int soort = boom.leesGroep(groepId).groepsoort();
    const ClsSelectie selectie(boom, groepId);
    // Reads as two cases: a group of rules needs a search when its rules can be judged, a composed
    // one when it has compositions. What is left falls back on the stored members.
    if (soort == grRegels ? selectie.kanOordelen() : soort == grSamengesteld && selectie.heeftSamenstellingen())
        return {};
    return bewaardeGroepsleden(boom, groepId);
}

std::vector<std::uint32_t> geefPersonenInGroep(const ClsDatabase& boom, std::uint32_t groepId)
{
    // Taken before the search. When something changes meanwhile, the answer is kept under the old
    // state and the next comparison turns it down, instead of passing it off as new.
    const Grondslag nu;
    if (std::optional<std::vector<std::uint32_t>> bekend = bekendePersonenInGroep(boom, groepId))
        return std::move(*bekend);
    const ClsSelectie selectie(boom, groepId);
    std::vector<std::uint32_t> leden =
        boom.leesGroep(groepId).groepsoort() == grRegels ? selectie.zoek() : selectie.voerUit();
    // isGroepslid looks in this list with a binary search, so the order is part of the result.
    std::sort(leden.begin(), leden.end());
    // While the main thread changes a record the lists in memory may lag behind: a worker can't keep its answer itself.
    if (isHoofdthread())
        onthoudLeden(boom, groepId, nu, leden);
    return leden;
}

// For a search that runs elsewhere. Call it before that search starts: the function it returns
// remembers the state of that moment and keeps the answer only when nothing has changed since and
// no answer is known yet. It refers to the tree, which has to outlive it, and stores the members
// as given, so they must be sorted.
std::function<void(const std::vector<std::uint32_t>&)> onthouderVanLeden(const ClsDatabase& boom, std::uint32_t groepId)
{
    return [&boom, groepId, toen = Grondslag()](const std::vector<std::uint32_t>& leden) {
        if (toen == Grondslag() && !bekendePersonenInGroep(boom, groepId))
            onthoudLeden(boom, groepId, toen, leden);
    };
}

// Judges one person where that is enough.
bool ClsDatabase::isGroepslid(std::uint32_t persoonId, std::uint32_t groepId) const
{
    const int soort = leesGroep(groepId).groepsoort();
    if (soort == grVast)
        return groepkoppelingen.bestaatKoppeling(persoonId, itemPersoon, groepId, itemGroep);
    if (soort == grRegels) {
        const ClsSelectie selectie(*this, groepId);
        // Has to stand before the copy is taken, as the status it sets must hold for both the copy
        // and the judgement. It ends with this block.
        const Privacystatus::Wacht ongefilterd(pfsNietToepassen);
        const ClsPersoon persoon = personenlijst.geefKopie(persoonId);
        // Rules that can't be judged go on to the list below.
        if (selectie.kanOordelen())
            return persoon.idGet() && selectie.voldoetPersoon(persoon);
    }
    const std::vector<std::uint32_t> leden = geefPersonenInGroep(*this, groepId);
    return std::binary_search(leden.begin(), leden.end(), persoonId);
}

void ClsDatabase::leesGroepenVanPersoon(std::uint32_t persoonId, std::vector<ClsGroepRecord>& uit) const
{
    uit.clear();
    if (!magPersoonPubliceren(persoonId))
        return;
    for (const ClsGroepRecord& groep : alleGroepen())
        if (isGroepslid(persoonId, groep.id))
            uit.push_back(groep);
    std::sort(uit.begin(), uit.end(), ClsGroepVergelijkRecord(*this));
}

void ClsDatabase::voegGroepkoppelingenToe(const std::vector<ClsGroepJoinRecord>& gegeven)
{
    using Bestand = ClsBestandMetJoinrecords<ClsGroepJoinRecord>;
    std::vector<ClsGroepJoinRecord> nieuw;
    // Takes a link in one direction, the lower kind of item first, so that a link offered both
    // ways counts once. Links without an id or already stored are passed over.
    for (const ClsGroepJoinRecord& lid : gegeven)
        if (lid.id1 && lid.soort1 && lid.id2 && lid.soort1 < lid.soort2 && groepkoppelingen.zoek(lid) < 0)
            nieuw.push_back(lid);
    // std::unique sees only neighbours as equal, so A, B, A first has to become A, A, B.
    std::sort(nieuw.begin(), nieuw.end(), [](const auto& a, const auto& b) { return Bestand::vergelijk(a, b) < 0; });
    nieuw.erase(std::unique(nieuw.begin(), nieuw.end()), nieuw.end());
    if (!nieuw.empty())
        groepkoppelingen.voegMeerdereToe(nieuw);
}

void ClsDatabase::verwijderGroepsleden(std::uint32_t groepId)
{
    groepkoppelingen.verwijderKoppelingenVan(groepId, itemGroep);
}

// ---- for a menu

std::vector<std::pair<QString, std::uint32_t>> ClsDatabase::vulGroepenMenu(std::uint32_t persoonId, bool leden) const
{
    std::vector<std::pair<QString, std::uint32_t>> uit;
    for (const ClsGroepRecord& groep : leesGroepen(*this)) {
        // Only composed groups come in the menu. With a person, `leden` true gives those he is in
        // and false those he isn't in; person 0 gives them all.
        if (groep.groepsoort() != grSamengesteld || (persoonId && isGroepslid(persoonId, groep.id) != leden))
            continue;
        uit.emplace_back(ClsVertaler::vertaal(groepsnamen.leesTekst(groep.naam)), groep.id);
    }
    // Names that differ only in capitals compare as equal and keep the order in which they were
    // read.
    std::stable_sort(uit.begin(), uit.end(), [](const auto& a, const auto& b) {
        return NsTekst::kleineLetters(a.first) < NsTekst::kleineLetters(b.first);
    });
    return uit;
}
