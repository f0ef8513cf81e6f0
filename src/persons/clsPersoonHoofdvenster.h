#pragma once
#include "database/records/clsFeitRecord.h"
#include "database/records/clsGroepRecord.h"
#include "database/records/clsMateriaalRecord.h"
#include "database/records/clsPersoonKoppeling.h"
#include "database/records/clsRelatieRecord.h"
#include <memory>

// A person with everything that the main window shows of it, read from the open tree in one pass. The main window has
// one for the current person; others make their own for a person whose family they need.
class ClsPersoonHoofdvenster
{
public:
    explicit ClsPersoonHoofdvenster(std::uint32_t persoonId);

    void laadPersoon(); // everything anew; the partner and the picture that were shown stay, when they are still there
    void laadKinderen();
    void laadMateriaal();

    const ClsPersoonKoppeling& huidigePartner() const; // an empty one when there is none
    const ClsPersoonKoppelingen& huidigeRelatieGetuigen() const;
    // The row of the partner becomes the current one; `laadPersoon` follows.
    void kiesPartner(int rij);
    void kiesPartnerVanKind(int rij); // the other parent of the child in this row
    QString partnerTekst() const;     // heads the partners: "Huwelijk 03-06-1875 Ede"

    const ClsMateriaalHoofdvenster& huidigMateriaal() const; // an empty one when there is none
    std::uint32_t huidigMateriaalId() const { return huidigMateriaal().id; }
    int zetFotoIndex(int index);

    const std::uint32_t persoonId;
    ClsPersoon persoon;    // changed and written by the fields of the window
    ClsPersoon opgeslagen; // as last read or written
    ClsGeboorteRecord geboorte;
    ClsOverlijdenRecord overlijden;

    ClsPersoonKoppelingen ouders, partners, kinderen;
    ClsPersoonKoppelingen gezin; // brothers and sisters, the person itself among them
    ClsPersoonKoppelingen geboortegetuigen, overlijdensgetuigen;
    ClsPersoonKoppelingen getuigenissen; // what this person witnessed
    struct Relatie {
        ClsRelatieRecord record;
        ClsPersoonKoppelingen getuigen;
    };
    std::vector<Relatie> relaties; // one for each partner, in their order
    int partnerIndex = -1;         // of the partner shown
    std::uint32_t relatieId = 0;   // of that partner

    std::vector<ClsFeitRecord> feiten;
    std::vector<ClsGroepRecord> groepen;
    std::vector<ClsMateriaalHoofdvenster> materiaal;
    int fotoIndex = -1; // of the picture shown

private:
    void laadPartners();
    void laadRelaties();
};

// The person that the main window shows; null without one.
extern std::unique_ptr<ClsPersoonHoofdvenster> huidigePersoon;
