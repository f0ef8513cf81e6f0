/*
 * Manages media items and the links that tie them to owners. An item is stored once, while each
 * link in materiaalkoppelingen has its own description, order, event and publish flag. The list in
 * memory is the quick way to an item, but only the data file tells whether it still exists;
 * opgeslagen asks it. leesMateriaal applies the privacy rules, and the counts and selections
 * further down build on its result. After an item loses an owner, ruimMateriaalOp either updates
 * its publish flag or deletes it.
 */
#include "database/boomsignalen.h"
#include "database/itemfamilie.h"
#include "database/recordbestanden.h"
#include "services/logboek.h"
#include "services/nsBestand.h"

using namespace Qt::StringLiterals;

namespace
{
// The item as the data file has it; empty when it has been deleted there.
ClsMateriaalRecord opgeslagen(const ClsDatabase& stamboom, const ClsMateriaalRecord& item)
{
    ClsMateriaalRecord record;
    // The id is compared because a record number alone proves nothing: another item may stand
    // there by now. On a mismatch a fresh record is returned, not the one that was just filled.
    if (!item.id || stamboom.materiaal.leesRecordUitDataBestand(record, item.recordnummer) != lrLevend ||
        record.id != item.id)
        return ClsMateriaalRecord();
    return record;
}

// A picture of a marriage tells about both partners. Where the privacy filter hides one of them it goes with the
// marriage.
bool toontVerborgenPartner(const ClsDatabase& stamboom, const ClsMateriaalJoinRecord& koppeling)
{
    // Other owners and events pass at once, which saves reading the links of the person.
    if (koppeling.soort1 != itemPersoon || !isRelatiegebeurtenis(koppeling.MateriaalGebeurtenis))
        return false;
    // An event id of 7 is matched with the partner link whose relatieId is 7, and id2 of that link
    // is the partner to test. Other marriages of the same person don't count.
    const std::vector<ClsKoppelingRecord> koppelingen = stamboom.koppelingenVan(koppeling.id1);
    return std::any_of(koppelingen.begin(), koppelingen.end(), [&](const ClsKoppelingRecord& link) {
        return link.typeGet() == ktPartner && link.relatieId == koppeling.GebeurtenisId &&
               !stamboom.magPersoonPubliceren(link.id2);
    });
}
} // namespace

bool ClsDatabase::voegMateriaalToe(std::uint32_t eigenaarId, int eigenaarSoort, const ClsMateriaalRecord& gegeven,
                                   ClsMateriaalJoinRecord& koppeling, bool stempel)
{
    if (gegeven.id == 0) {
        toonFout(u"Materiaalbestand heeft geen ID"_s);
        return false;
    }
    bool geschreven = true;
    // There are three cases. An unknown item is added to the file and the list, one that is in the
    // list but deleted from the file is written back in its old place, and one that is in both
    // only gets a link.
    if (!materiaallijst.bevat(gegeven.id)) {
        std::unique_ptr<ClsMateriaalRecord> nieuw(new (std::nothrow) ClsMateriaalRecord(gegeven));
        if (!nieuw) {
            Logboek::schrijfLogregel(u"Materiaal toevoegen: [FOUT] Te weinig geheugen."_s);
            toonFout(u"Te weinig geheugen."_s);
            return false;
        }
        // Records are numbered from 0, so the count before adding is the number the new one gets:
        // with 12 records the last is 11 and this becomes 12.
        nieuw->recordnummer = materiaal.aantalRecords();
        geschreven = materiaal.voegNieuwRecordToeAanHetEindeVanHetDatabestand(*nieuw, true);
        // Only after a successful write, so that the list holds no item the file never had.
        if (geschreven)
            materiaallijst.plaats(std::move(nieuw));
    } else if (const ClsMateriaalRecord item = materiaallijst.geefKopie(gegeven.id); !opgeslagen(*this, item).id) {
        // A clean-up deleted it, while the list kept it until the tree is opened again.
        geschreven = materiaal.Write(item, item.recordnummer, true);
    }
    if (!geschreven) {
        Logboek::schrijfLogregel(u"Materiaal toevoegen: [FOUT] Kwistel kan record niet schrijven."_s);
        toonFout(u"Kwistel kan record niet schrijven"_s);
        return false;
    }
    // Assigns the base part alone, the two ends of the link. Description, order, event and publish
    // flag stay as the caller filled them in.
    static_cast<ClsJoinRecord&>(koppeling) = {eigenaarId, eigenaarSoort, gegeven.id, itemMateriaal};
    if (!koppelItem(materiaalkoppelingen, koppeling))
        return false;
    meldEigenaarGewijzigd(eigenaarId, eigenaarSoort, stempel);
    return true;
}

void ClsDatabase::leesMateriaal(std::uint32_t eigenaarId, int eigenaarSoort,
                                std::vector<ClsMateriaalHoofdvenster>& uit) const
{
    // Emptied before the privacy test, so that a hidden owner gives an empty list and not the
    // caller's old contents.
    uit.clear();
    if (!magPersoonPubliceren(eigenaarId))
        return;
    std::vector<ClsMateriaalJoinRecord> koppelingenVanEigenaar;
    materiaalkoppelingen.leesKoppelingen(eigenaarId, eigenaarSoort, koppelingenVanEigenaar);
    for (const ClsMateriaalJoinRecord& koppeling : koppelingenVanEigenaar) {
        if (Privacystatus::huidige() == pfsToepassen && toontVerborgenPartner(*this, koppeling))
            continue;
        ClsMateriaalHoofdvenster item;
        // The item comes first and the values of the link go over it. That makes publiceren the
        // choice for this owner: the same photo can be public with one person and not with
        // another.
        static_cast<ClsMateriaalRecord&>(item) = materiaallijst.geefKopie(koppeling.id2);
        item.omschrijving = koppeling.omschrijving;
        item.publiceren = koppeling.publiceren;
        item.Volgorde = koppeling.Volgorde;
        item.MateriaalGebeurtenis = koppeling.MateriaalGebeurtenis;
        item.GebeurtenisId = koppeling.GebeurtenisId;
        uit.push_back(item);
    }
    // Stable, so items with an equal Volgorde stay in the order of their links: 2, 1, 1 becomes
    // both ones as they were read, then the 2.
    std::stable_sort(uit.begin(), uit.end(), [](const ClsMateriaalHoofdvenster& a, const ClsMateriaalHoofdvenster& b) {
        return a.Volgorde < b.Volgorde;
    });
}

int ClsDatabase::schrijfMateriaal(const ClsMateriaalRecord& item)
{
    const Schrijfresultaat uitkomst = schrijfItem(materiaal, materiaallijst, item);
    // An unchanged item leaves its owners alone. The links are asked for from the item's side
    // here, so the owner is in id2 and soort2, while voegMateriaalToe puts it at the other end.
    if (uitkomst == Schrijfresultaat::geschreven)
        for (const ClsMateriaalJoinRecord& eigenaar : eigenaarsVan(materiaalkoppelingen, item.id, itemMateriaal))
            meldEigenaarGewijzigd(eigenaar.id2, eigenaar.soort2, true);
    return static_cast<int>(uitkomst);
}

// Removes the link and stamps the owner; the item itself stays. Deleting an item that nobody has
// any more is left to ruimMateriaalOp.
void ClsDatabase::ontkoppelMateriaal(std::uint32_t eigenaarId, int eigenaarSoort, std::uint32_t materiaalId)
{
    ClsMateriaalJoinRecord koppeling;
    static_cast<ClsJoinRecord&>(koppeling) = {eigenaarId, eigenaarSoort, materiaalId, itemMateriaal};
    materiaalkoppelingen.Del(koppeling);
    zetWijzigingsstempel(eigenaarId, eigenaarSoort, true);
}

void ClsDatabase::ruimMateriaalOp(std::uint32_t materiaalId)
{
    std::vector<ClsMateriaalJoinRecord> eigenaars;
    if (materiaalkoppelingen.leesKoppelingen(materiaalId, itemMateriaal, eigenaars)) {
        ClsMateriaalRecord item = materiaallijst.geefKopie(materiaalId);
        // The item is public only if all its owners' links are: true, true and false give false.
        item.publiceren = std::all_of(eigenaars.begin(), eigenaars.end(),
                                      [](const ClsMateriaalJoinRecord& koppeling) { return koppeling.publiceren; });
        schrijfMateriaal(item);
        return;
    }
    // Everything that nobody has any more goes from the file. The list is the way to it: every live record is in it.
    const auto ruimOp = [this](const ClsMateriaalRecord& item) {
        // The check with opgeslagen passes over items that were deleted before but are still in
        // the list, and so spares a record that may have taken over the number.
        if (materiaalkoppelingen.telKoppelingen(item.id, itemMateriaal) == 0 && opgeslagen(*this, item).id)
            materiaal.verwijderRecordUitDatabestand(item.recordnummer, true);
    };
    // In a bulk job only the given item is looked at; otherwise the whole list is searched, which
    // also catches items left ownerless earlier.
    if (bulkdiepte > 0) // too slow for each of many deleted persons
        ruimOp(materiaallijst.geefKopie(materiaalId));
    else
        for (const ClsMateriaalRecord* item : materiaallijst)
            ruimOp(*item);
    // Just this one leaves the list. Others deleted by the sweep stay in it, where opgeslagen
    // keeps them from being deleted twice and voegMateriaalToe can write them back.
    materiaallijst.verwijder(materiaalId);
    Q_EMIT boomsignalen().materiaalGewijzigd();
}

// ---- questions about an owner's media

bool ClsDatabase::heeftMateriaal(const ClsPersoon& persoon) const
{
    // Counts links without reading items, so it is quick but coarser than leesMateriaal: a picture
    // that is hidden because of a partner counts here.
    return magPersoonPubliceren(persoon.idGet()) &&
           materiaalkoppelingen.telKoppelingen(persoon.idGet(), itemPersoon) > 0;
}

// Counts published photos only, whatever the name suggests. The flag is that of the stored item,
// which overrides the link's: a photo public for this owner but not for another isn't counted.
int ClsDatabase::telMateriaal(std::uint32_t eigenaarId, int eigenaarSoort) const
{
    std::vector<ClsMateriaalHoofdvenster> lijst;
    leesMateriaal(eigenaarId, eigenaarSoort, lijst);
    return static_cast<int>(std::count_if(lijst.begin(), lijst.end(), [this](const ClsMateriaalRecord& item) {
        const ClsMateriaalRecord record = opgeslagen(*this, item);
        return record.publiceren && record.type == mtFoto;
    }));
}

// Counts photos whether they are published or not, unlike telMateriaal.
int ClsDatabase::telFotos(std::uint32_t persoonId) const
{
    std::vector<ClsMateriaalHoofdvenster> lijst;
    leesMateriaal(persoonId, itemPersoon, lijst);
    return static_cast<int>(std::count_if(lijst.begin(), lijst.end(), [this](const ClsMateriaalRecord& item) {
        return opgeslagen(*this, item).type == mtFoto;
    }));
}

// Gives the first suitable photo in the owner's order. When there is none, uit stays untouched and
// the answer is false.
bool ClsDatabase::geefJpegFoto(std::uint32_t persoonId, ClsMateriaalHoofdvenster& uit) const
{
    std::vector<ClsMateriaalHoofdvenster> lijst;
    leesMateriaal(persoonId, itemPersoon, lijst);
    for (const ClsMateriaalHoofdvenster& item : lijst) {
        // This is the flag of the owner's link, put there by leesMateriaal, not that of the stored
        // item.
        if (!item.publiceren || item.type != mtFoto)
            continue;
        const QString extensie = NsBestand::extensieUitPad(materiaalteksten.leesTekst(item.pad)).toUpper();
        if (extensie != u".JPG" && extensie != u".JPEG")
            continue;
        uit = item;
        return true;
    }
    return false;
}

void ClsDatabase::leesMateriaalBijGebeurtenis(std::uint32_t eigenaarId, int eigenaarSoort, std::uint32_t code,
                                              std::uint32_t id, std::vector<ClsMateriaalHoofdvenster>& uit) const
{
    leesMateriaal(eigenaarId, eigenaarSoort, uit);
    // Code and id must both match, as an id alone may belong to another kind of event. The order
    // from leesMateriaal is kept.
    std::erase_if(uit, [&](const ClsMateriaalHoofdvenster& item) {
        return item.MateriaalGebeurtenis != code || item.GebeurtenisId != id;
    });
}

// Counts media of every type, after the privacy rules have been applied.
int ClsDatabase::aantalMateriaal(std::uint32_t eigenaarId, int eigenaarSoort, std::uint32_t code,
                                 std::uint32_t id) const
{
    std::vector<ClsMateriaalHoofdvenster> lijst;
    leesMateriaalBijGebeurtenis(eigenaarId, eigenaarSoort, code, id, lijst);
    return static_cast<int>(lijst.size());
}
