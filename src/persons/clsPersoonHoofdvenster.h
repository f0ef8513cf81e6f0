#pragma once
#include "database/records/clsFeitRecord.h"
#include "database/records/clsGroepRecord.h"
#include "database/records/clsMateriaalRecord.h"
#include "database/records/clsPersoonKoppeling.h"
#include "database/records/clsRelatieRecord.h"
#include <functional>
#include <memory>

class ClsDatabase;
class QStringView;
template <class Teken> class ClsBestandMetTekstrecords;

// The lists of relatives and witnesses that the main window shows.
enum class Familielijst : int {
    ouders,
    partners,
    kinderen,
    gezin,
    geboortegetuigen,
    relatiegetuigen,
    overlijdensgetuigen,
    getuigenissen
};

// A person with everything that the main window shows of it, read from the open tree in one pass. The main window has
// one for the current person; others make their own for a person whose family they need.
class ClsPersoonHoofdvenster
{
public:
    explicit ClsPersoonHoofdvenster(std::uint32_t persoonId);

    void laadPersoon(); // everything anew; the partner and the picture that were shown stay, when they are still there
    QString leesfout;   // why a part of the person could not be read; for who shows it
    void laadKinderen();
    void laadMateriaal();

    const ClsPersoonKoppeling& huidigePartner() const; // an empty one when there is none
    const ClsPersoonKoppelingen& huidigeRelatieGetuigen() const;
    // The row of the partner becomes the current one; `laadPersoon` follows.
    void kiesPartner(int rij);
    void kiesPartnerVanKind(int rij); // the other parent of the child in this row
    // The row of a child to show with the current partner: this one, unless it is another partner's; then their first.
    // -1: no children.
    int kindVanPartner(int rij) const;
    QString partnerTekst() const; // heads the partners: "Huwelijk 03-06-1875 Ede"

    const ClsMateriaalHoofdvenster& huidigMateriaal() const; // an empty one when there is none
    std::uint32_t huidigMateriaalId() const { return huidigMateriaal().id; }
    int zetFotoIndex(int index);

    // ---- clsPersoonHoofdvensterVelden.cpp: fields by their code, such as "_SURN"; a code of another kind answers
    // nothing. A change goes onto the record as it is stored, which may say more than the window may show.

    QString veldTekst(QStringView code) const;
    static void keurVeld(QStringView code, const QString& text); // raises for what is no date, time or number
    // Raises likewise; the old value stays. False: it could not be stored, as the user has been told.
    bool wijzigVeld(QStringView code, const QString& text);
    bool veldVlag(QStringView code) const;
    bool zetVlag(QStringView code, bool waarde); // answers the flag as it is now: some can't be cleared
    void zetKleur(std::uint32_t kleur);
    // The list that a field takes its texts from; null for the others.
    static ClsBestandMetTekstrecords<char16_t>* tekstlijstVan(QStringView code);
    // Changes the form of the current relation, with what that means for its witnesses and data. Asks first when
    // something would be lost; false: the user doesn't want it.
    bool wijzigRelatievorm(unsigned vorm);

    // ---- clsPersoonHoofdvensterVolgorde.cpp: children and partners in the order of the user

    void bewaarKindvolgorde();
    void vergeetKindvolgorde(); // back to the general order
    void bewaarPartnervolgorde();
    void verplaatsKind(int positie, int richting); // -1 up, 1 down

    // ---- clsPersoonHoofdvensterRasters.cpp: the rows of the lists of relatives and witnesses, as mini-HTML

    const ClsPersoonKoppelingen& koppelingen(Familielijst soort) const;
    QString rijtekst(Familielijst soort, int rij) const;

    const std::uint32_t persoonId;
    ClsPersoon persoon;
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
    void laadRelatie(const ClsKoppelingRecord& koppeling, Relatie& relatie) const;

    bool opgeslagen = true; // by the last change of a field
    bool slaVeldOp(QStringView code, const QString& text);
    void wijzigPersoon(const std::function<void(ClsPersoonRecord&)>& wijziging);
    template <class Record>
    void wijzigRecord(Record& getoond, const std::function<void(Record&)>& wijziging,
                      void (ClsDatabase::*lees)(const ClsPersoon&, Record&) const,
                      bool (ClsDatabase::*schrijf)(const Record&));
    void wijzigGeboorte(const std::function<void(ClsGeboorteRecord&)>& wijziging);
    void wijzigOverlijden(const std::function<void(ClsOverlijdenRecord&)>& wijziging);
    void wijzigRelatie(const std::function<void(ClsRelatieRecord&)>& wijziging);
    bool heeftOverlijdensgegevens() const;

    void nummerKinderen();
    std::uint32_t andereOuderVan(const ClsPersoonKoppeling& kind) const;
    void zetVolgorde(ClsPersoonKoppeling& ingang, std::uint32_t volgorde);
    void zetKindvolgordeAndereOuder(int positie, bool aan);
    void kopieerKindvolgorde(int positie);

    // The row of the partner with whom this person has the child: whose relation it is of, else the other parent; or
    // -1.
    int partnerVanKind(const ClsPersoonKoppeling& kind) const;
    bool eenGezin() const;
    QString gezinsmerk(const ClsPersoonKoppeling& kind) const;
    QString getuigemerk(Familielijst lijst, int soort) const;
    QString gebeurtenismerk(const ClsPersoonKoppeling& getuigenis) const;
    QString gebeurtenisCel(const ClsPersoonKoppeling& getuigenis) const;
};

// The person that the main window shows; null without one.
extern std::unique_ptr<ClsPersoonHoofdvenster> huidigePersoon;
