/*
 * Keeps facts in a data file, in a list in memory and in links that tie them to their owners.
 * Adding goes through these in that order and takes the earlier steps back when the link fails;
 * reading starts at the links of the owner and takes the facts from the list. A fact can have
 * several owners and goes away with its last link. Changes are passed on to the owners, of whom
 * persons get a new stamp.
 */
#include "database/itemfamilie.h"
#include "database/recordbestanden.h"
#include "services/logboek.h"

using namespace Qt::StringLiterals;

// Somebody's fact, picture or membership changed: he changed with it.
void ClsDatabase::meldEigenaarGewijzigd(std::uint32_t eigenaarId, int eigenaarSoort, bool stempel)
{
    if (eigenaarSoort != itemPersoon)
        return;
    zetWijzigingsstempel(eigenaarId, eigenaarSoort, stempel);
}

std::uint32_t ClsDatabase::voegFeitToe(std::uint32_t eigenaarId, int eigenaarSoort, ClsFeitRecord& gegeven,
                                       bool stempel)
{
    // The caller's record gets the id as well, even when adding fails further on. The record
    // number is set in the copy alone.
    gegeven.id = vrijNummer(itemFeit, feitenlijst.volgendeId());
    ClsFeitRecord feit = gegeven;
    feit.recordnummer = feiten.aantalRecords();
    // The memory is taken first, so that nothing is written that the list cannot hold.
    std::unique_ptr<ClsFeitRecord> inLijst(new (std::nothrow) ClsFeitRecord(feit));
    if (!inLijst) {
        Logboek::schrijfLogregel(u"Feit toevoegen: [FOUT] Te weinig geheugen."_s);
        toonFout(u"Te weinig geheugen."_s);
        return 0;
    }
    if (!feiten.voegNieuwRecordToeAanHetEindeVanHetDatabestand(feit, true)) {
        Logboek::schrijfLogregel(u"Feit toevoegen: [FOUT] Kwistel kan record niet schrijven."_s);
        toonFout(u"Kwistel kan record niet schrijven"_s);
        return 0;
    }
    // Placed before it is linked, so that no link names a fact that the list lacks.
    feitenlijst.plaats(std::move(inLijst));
    if (!koppelItem(feitkoppelingen, {{eigenaarId, eigenaarSoort, feit.id, itemFeit}})) {
        feitenlijst.verwijder(feit.id); // nobody would find it
        feiten.verwijderRecordUitDatabestand(feit.recordnummer, false);
        return 0;
    }
    meldEigenaarGewijzigd(eigenaarId, eigenaarSoort, stempel);
    return feit.id;
}

void ClsDatabase::leesFeiten(std::uint32_t eigenaarId, int eigenaarSoort, std::vector<ClsFeitRecord>& uit, int soort,
                             bool opRecord) const
{
    // Emptied before the test, so that a person who may not be published yields no facts instead
    // of those of an earlier call.
    uit.clear();
    if (!magPersoonPubliceren(eigenaarId))
        return;
    std::vector<ClsFeitJoinRecord> koppelingenVanEigenaar;
    feitkoppelingen.leesKoppelingen(eigenaarId, eigenaarSoort, koppelingenVanEigenaar);
    for (const ClsFeitJoinRecord& koppeling : koppelingenVanEigenaar) {
        const ClsFeitRecord feit = feitenlijst.geefKopie(koppeling.id2);
        // -1 takes facts of any kind.
        if (soort == -1 || feit.soort == soort)
            uit.push_back(feit);
    }
    if (opRecord)
        std::sort(uit.begin(), uit.end(), ClsFeitVergelijkRecord(*this));
    else
        std::sort(uit.begin(), uit.end(), ClsFeitVergelijkDatum());
}

bool ClsDatabase::heeftFeiten(const ClsPersoon& persoon) const
{
    return magPersoonPubliceren(persoon.idGet()) && feitkoppelingen.telKoppelingen(persoon.idGet(), itemPersoon) > 0;
}

bool ClsDatabase::schrijfFeit(const ClsFeitRecord& feit)
{
    const Schrijfresultaat uitkomst = schrijfItem(feiten, feitenlijst, feit);
    // A fact that was the same already counts as success, but leaves the stamps of its owners
    // alone.
    if (uitkomst == Schrijfresultaat::geschreven)
        for (const ClsFeitJoinRecord& eigenaar : eigenaarsVan(feitkoppelingen, feit.id, itemFeit))
            meldEigenaarGewijzigd(eigenaar.id2, eigenaar.soort2, true);
    return uitkomst != Schrijfresultaat::mislukt;
}

void ClsDatabase::ontkoppelFeit(std::uint32_t eigenaarId, int eigenaarSoort, std::uint32_t feitId)
{
    feitkoppelingen.Del({{eigenaarId, eigenaarSoort, feitId, itemFeit}});
    // The fact itself goes when no owner is left: of two owners the first that lets go leaves a
    // count of 1 and the fact stays. The file comes before the list; when it refuses, the fact
    // stays in both.
    if (feitenlijst.bevat(feitId) && feitkoppelingen.telKoppelingen(feitId, itemFeit) == 0 &&
        feiten.verwijderRecordUitDatabestand(feitenlijst.geefKopie(feitId).recordnummer, true))
        feitenlijst.verwijder(feitId);
    meldEigenaarGewijzigd(eigenaarId, eigenaarSoort, true);
}
