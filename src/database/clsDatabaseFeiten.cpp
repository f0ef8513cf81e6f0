#include "database/recordbestanden.h"
#include "services/logboek.h"
#include "services/meldingen.h"

using namespace Qt::StringLiterals;

// Somebody's fact, picture or membership changed: he changed with it.
void ClsDatabase::meldEigenaarGewijzigd(std::uint32_t eigenaarId, int eigenaarSoort, bool stempel)
{
    if (eigenaarSoort != itemPersoon)
        return;
    werkAutomatischeGroepenBijVoorPersoon(geefPersoon(eigenaarId));
    zetWijzigingsstempel(eigenaarId, eigenaarSoort, stempel);
}

std::uint32_t ClsDatabase::voegFeitToe(std::uint32_t eigenaarId, int eigenaarSoort, ClsFeitRecord& gegeven,
                                       bool stempel)
{
    gegeven.id = feitenlijst.volgendeId();
    ClsFeitRecord feit = gegeven;
    feit.recordnummer = feiten.aantalRecords();
    if (!feiten.voegNieuwRecordToeAanHetEindeVanHetDatabestand(feit, true)) {
        Logboek::schrijfLogregel(u"Feit toevoegen: [FOUT] Kwistel kan record niet schrijven."_s);
        toonFout(u"Kwistel kan record niet schrijven"_s);
        return 0;
    }
    feitenlijst.plaats(feit);
    const ClsFeitJoinRecord koppeling{{eigenaarId, eigenaarSoort, feit.id, itemFeit}};
    if (!feitkoppelingen.voegToe(koppeling))
        return 0;
    if (!feitkoppelingen.isBewaard()) { // a full disk; without its owner the fact is lost
        feitkoppelingen.Del(koppeling);
        feitenlijst.verwijder(feit.id);
        feiten.verwijderRecordUitDatabestand(feit.recordnummer, false);
        toonFout(u"Kwistel kan record niet schrijven"_s);
        return 0;
    }
    meldEigenaarGewijzigd(eigenaarId, eigenaarSoort, stempel);
    return feit.id;
}

void ClsDatabase::leesFeiten(std::uint32_t eigenaarId, int eigenaarSoort, std::vector<ClsFeitRecord>& uit, int soort,
                             bool opRecord) const
{
    uit.clear();
    if (!magPersoonPubliceren(eigenaarId))
        return;
    std::vector<ClsFeitJoinRecord> koppelingenVanEigenaar;
    feitkoppelingen.leesKoppelingen(eigenaarId, eigenaarSoort, koppelingenVanEigenaar);
    for (const ClsFeitJoinRecord& koppeling : koppelingenVanEigenaar) {
        const ClsFeitRecord feit = feitenlijst.geefKopie(koppeling.id2);
        if (soort == -1 || feit.soort == soort)
            uit.push_back(feit);
    }
    if (opRecord)
        std::sort(uit.begin(), uit.end(), ClsFeitVergelijkRecord());
    else
        std::sort(uit.begin(), uit.end(), ClsFeitVergelijkDatum());
}

bool ClsDatabase::heeftFeiten(const ClsPersoon& persoon) const
{
    return magPersoonPubliceren(persoon.idGet()) && feitkoppelingen.telKoppelingen(persoon.idGet(), itemPersoon) > 0;
}

bool ClsDatabase::schrijfFeit(const ClsFeitRecord& gegeven)
{
    if (!feitenlijst.bevat(gegeven.id))
        return false;
    const ClsFeitRecord oud = feitenlijst.geefKopie(gegeven.id);
    ClsFeitRecord feit = gegeven;
    feit.recordnummer = oud.recordnummer;
    if (oud == feit)
        return true;
    // On disk first: what could not be written must not look changed.
    if (!feiten.Write(feit, feit.recordnummer, true)) {
        toonFout(u"Kwistel kan het record niet schrijven."_s);
        return false;
    }
    feitenlijst.plaats(feit);
    std::vector<ClsFeitJoinRecord> eigenaars;
    feitkoppelingen.leesKoppelingen(feit.id, itemFeit, eigenaars);
    for (const ClsFeitJoinRecord& eigenaar : eigenaars)
        meldEigenaarGewijzigd(eigenaar.id2, eigenaar.soort2, true);
    return true;
}

void ClsDatabase::ontkoppelFeit(std::uint32_t eigenaarId, int eigenaarSoort, std::uint32_t feitId)
{
    feitkoppelingen.Del({{eigenaarId, eigenaarSoort, feitId, itemFeit}});
    if (feitenlijst.bevat(feitId) && feitkoppelingen.telKoppelingen(feitId, itemFeit) == 0 &&
        feiten.verwijderRecordUitDatabestand(feitenlijst.geefKopie(feitId).recordnummer, false))
        feitenlijst.verwijder(feitId);
    meldEigenaarGewijzigd(eigenaarId, eigenaarSoort, true);
}
