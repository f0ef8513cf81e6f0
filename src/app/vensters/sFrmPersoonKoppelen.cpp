#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/nsEigenschappen.h"
#include "database/personenVerwijderen.h"
#include "database/records/clsPersoonNieuw.h"
#include "database/records/clsRelatieRecord.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "persons/sFrmKoppelen.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include "sFrmPersoon.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"

using namespace Qt::StringLiterals;

// The commands that add, link, unlink and delete. Dialogs show the window anew while they are open, so nothing here
// holds on to an entry of the model across one.

namespace
{
// Roles that are no link type: a person on its own, and a brother or sister.
constexpr int losPersoon = -1, inGezin = -2;

int getuigetype(Familielijst lijst)
{
    if (lijst == Familielijst::geboortegetuigen)
        return ktGetuigeGeboorte;
    if (lijst == Familielijst::overlijdensgetuigen)
        return ktGetuigeOverlijden;
    return huidigePersoon->veldVlag(u"_REGI") ? ktGetuigePartnerschap : ktGetuigeHuwelijk;
}

QString naam(const ClsPersoon& persoon)
{
    return Database->naamVanPersoon(persoon);
}

// The name that a child gets: that of the father, else of the parent at hand.
const ClsPersoon& naamgever()
{
    const ClsPersoon& partner = huidigePersoon->huidigePartner().persoon;
    return huidigePersoon->persoon.geslachtGet() != gsMan && partner.idGet() && partner.geslachtGet() == gsMan
               ? partner
               : huidigePersoon->persoon;
}

ClsPersoonNieuw beginwaarden(int rol, bool nieuw, unsigned geslacht)
{
    ClsPersoonNieuw begin;
    begin.rol = rol;
    begin.nieuw = nieuw;
    begin.soort = rol == ktPartner ? unsigned(rvOnbekend) : 0;
    begin.persoon.geslachtSet(geslacht);
    const bool mannelijkeLijn = rol == ktKind || rol == inGezin || (rol == ktOuder && geslacht == gsMan);
    if (nieuw && mannelijkeLijn) {
        const ClsPersoon& van = rol == ktKind ? naamgever() : huidigePersoon->persoon;
        begin.persoon.achternaamSet(van.achternaamGet());
        begin.persoon.tussenvoegselSet(van.geefTussenvoegselId());
    }
    return begin;
}

// Who can't be linked in this role: the current person, and to a marriage neither of the two.
std::vector<std::uint32_t> betrokkenen(int rol)
{
    if (rol == ktGetuigeHuwelijk || rol == ktGetuigePartnerschap)
        return {huidigePersoon->persoonId, huidigePersoon->huidigePartner().persoon.idGet()};
    return {huidigePersoon->persoonId};
}

// Makes the link with the current person. The tree knows the rules and asks what it must know.
void verbind(const ClsPersoonNieuw& nieuw, std::uint32_t id)
{
    const std::uint32_t huidige = huidigePersoon->persoonId;
    const auto soort = static_cast<int>(nieuw.soort);
    switch (nieuw.rol) {
    case ktPartner:
        Database->koppelPartner(huidige, nieuw);
        break;
    case ktOuder:
        Database->koppelOuder(id, 0, huidige, soort);
        break;
    case ktKind: {
        const ClsPersoon partner = huidigePersoon->huidigePartner().persoon;
        Database->koppelKind(huidige, partner.kinderloosGet() ? 0 : partner.idGet(), huidigePersoon->partnerIndex, id,
                             soort);
        break;
    }
    case inGezin: { // a child of the parents, who are asked about each other
        const ClsPersoonKoppelingen ouders = huidigePersoon->ouders;
        const std::uint32_t ouder = ouders[0].persoon.idGet(),
                            ander = ouders.aantal() > 1 ? ouders[1].persoon.idGet() : 0;
        const ClsPersoonHoofdvenster gezin(ouder);
        int rij = -1; // parents who are no couple any more: a new partner of one is no parent of this child
        for (int i = 0; i < gezin.partners.aantal(); ++i)
            if (gezin.partners[i].persoon.idGet() == ander)
                rij = i;
        Database->koppelKind(ouder, ander, rij, id, 0);
        break;
    }
    case ktGetuigeHuwelijk:
    case ktGetuigePartnerschap: {
        const ClsRelatieRecord relatie = huidigePersoon->relaties[std::size_t(huidigePersoon->partnerIndex)].record;
        Database->voegKoppelingToe({relatie.persoon1, id, nieuw.rol, relatie.relatieId, soort});
        break;
    }
    default:
        Database->voegKoppelingToe({huidige, id, nieuw.rol, 0, soort});
    }
}
} // namespace

// ---- adding and linking

void TFrmPersoon::koppel(int rol, bool nieuw, unsigned geslacht)
{
    veldVastleggen();
    if (!Database || alleenLezenModus || (rol != losPersoon && !huidigePersoon) ||
        (rol == losPersoon ? houdtVast() : houdtPartnerVast()))
        return;
    std::uint32_t laatste = 0;
    int antwoord = mrAnnuleer;
    do {
        ClsPersoonNieuw persoon = beginwaarden(rol, nieuw, geslacht);
        {
            TFrmKoppelen FrmKoppelen(this);
            FrmKoppelen.toonKoppeling(persoon, rol == losPersoon ? std::vector<std::uint32_t>() : betrokkenen(rol));
            antwoord = FrmKoppelen.ShowModal();
            if (antwoord != mrOk && antwoord != TFrmKoppelen::mrVolgende)
                break;
            FrmKoppelen.leesKoppeling(persoon);
            laatste = persoon.persoon.idGet();
        }
        if (rol == losPersoon)
            continue;
        verbind(persoon, laatste);
        vensterVernieuwen(); // the next one meets the family as it is now, and so does the user
    } while (antwoord == TFrmKoppelen::mrVolgende);
    if (laatste == 0)
        return;
    herstelReferentiepersoon();
    if (rol == losPersoon)
        return gaNaarPersoon(laatste);
    for (int i = 0; rol == ktPartner && i < huidigePersoon->partners.aantal(); ++i)
        if (huidigePersoon->partners[i].persoon.idGet() == laatste)
            huidigePersoon->kiesPartner(i);
    vensterVernieuwen();
}

void TFrmPersoon::nieuwePersoon()
{
    koppel(losPersoon, true, TFrmKoppelen::geslachtNietGekozen);
}

void TFrmPersoon::RelatieNieuw()
{
    const unsigned eigen = huidigePersoon->persoon.geslachtGet();
    koppel(ktPartner, true, eigen > 1 ? TFrmKoppelen::geslachtNietGekozen : 1 - eigen);
}

void TFrmPersoon::GezinNieuw(unsigned geslacht)
{
    koppel(inGezin, true, geslacht);
}

void TFrmPersoon::GetuigeNieuw(Familielijst lijst, bool nieuw)
{
    koppel(getuigetype(lijst), nieuw, TFrmKoppelen::geslachtNietGekozen);
}

// ---- unlinking

void TFrmPersoon::ontkoppel(Familielijst lijst)
{
    veldVastleggen();
    Rooster* rooster = familierooster(lijst);
    const int rij = rooster->huidigeRij();
    if (alleenLezenModus || !huidigePersoon || rij < 0 || rij >= huidigePersoon->koppelingen(lijst).aantal())
        return;
    const std::uint32_t huidige = huidigePersoon->persoonId;
    const ClsPersoonKoppeling ingang = huidigePersoon->koppelingen(lijst)[rij];
    if (lijst == Familielijst::kinderen) {
        Database->ontkoppelOuderEnKind(huidige, rij, ingang.persoon.idGet(), ingang);
    } else if (lijst == Familielijst::ouders) {
        Database->ontkoppelOuderEnKind(ingang.persoon.idGet(), -1, huidige, ingang);
    } else {
        const QString vraag = ClsVertaler::vertaal(u"Koppeling opheffen tussen"_s) + u' ' +
                              naam(huidigePersoon->persoon) + u' ' + ClsVertaler::vertaal(u"en"_s) + u' ' +
                              naam(ingang.persoon) + u'?';
        if (!vraagJaNee(vraag))
            return;
        if (lijst == Familielijst::partners)
            Database->ontkoppelPartner(ingang.koppeling);
        else
            Database->verwijderKoppeling(ingang.koppeling);
    }
    herstelReferentiepersoon();
    vensterVernieuwen();
}

void TFrmPersoon::RelatieVerwijderen()
{
    ontkoppel(Familielijst::partners);
}

void TFrmPersoon::KindVerwijderen()
{
    ontkoppel(Familielijst::kinderen);
}

void TFrmPersoon::Ouderverwijderen1()
{
    ontkoppel(Familielijst::ouders);
}

// ---- deleting the current person

void TFrmPersoon::verwijderPersoonUitVenster(const ClsPersoon& persoon)
{
    if (std::uint32_t(NsEigenschappen::waarden.Reference) == persoon.idGet()) {
        wisReferentiepersoon();
        Database->bewaarEigenschappen(); // his number may be given to somebody else
    }
    vergeetInHistorie(persoon.idGet());
    if (std::erase_if(NsEigenschappen::waarden.bladwijzers, [&](const ClsBladwijzer& bladwijzer) {
            return std::uint32_t(bladwijzer.persoonId) == persoon.idGet();
        }))
        bladwijzersVeranderd();
}

void TFrmPersoon::MenuPersoonVerwijderClick()
{
    veldVastleggen();
    if (!huidigePersoon || alleenLezenModus ||
        !vraagJaNee(u"Bent u zeker dat u de persoon in het hoofdvenster uit uw bestand wilt verwijderen? Dit kan niet "
                    "ongedaan gemaakt worden."_s))
        return;
    const ClsPersoon persoon = Database->personenlijst.geefKopie(huidigePersoon->persoonId);
    const int positie = Database->positieInPersonenlijst(persoon.idGet());
    huidigePersoon.reset();
    try {
        if (!Database->verwijderPersoon(persoon))
            return gaNaarPersoon(persoon.idGet(), false);
    } catch (...) { // a window without its person would take texts that nobody stores
        gaNaarPersoon(persoon.idGet(), false);
        throw;
    }
    if (Database->personenlijst.aantal() == 0) // the last one of a selection
        Database->personenlijst.kopieerLijst();
    const int over = Database->personenlijst.aantal();
    const int volgende = std::min(std::max(positie, 0), over - 1);
    herstelReferentiepersoon();
    gaNaarPersoon(volgende < 0 ? 0 : Database->personenlijst[std::uint32_t(volgende)]->idGet(), false);
}

void TFrmPersoon::verwijderPersonen(const std::vector<std::uint32_t>& personen)
{
    veldVastleggen();
    if (!Database || alleenLezenModus || personen.empty() || houdtVast())
        return;
    const QString wie = personen.size() == 1 ? naam(Database->geefPersoon(personen.front()))
                                             : u"%1 "_s.arg(personen.size()) + ClsVertaler::vertaal(u"personen"_s);
    if (!vraagJaNee(ClsVertaler::vertaal(u"Bent u zeker dat u %1 uit uw bestand wilt verwijderen? Dit kan niet "
                                         "ongedaan gemaakt worden."_s)
                        .arg(wie)))
        return;
    const std::uint32_t huidige = huidigePersoon ? huidigePersoon->persoonId : 0;
    const int positie = Database->positieInPersonenlijst(personen.front());
    huidigePersoon.reset();
    const auto toon = qScopeGuard([&] { // also after a failure: a window without its person takes texts for nobody
        voerVeiligUit("TFrmPersoon::verwijderPersonen", [&] {
            herstelReferentiepersoon();
            if (Database->personenlijst.aantal() == 0) // a whole selection has gone
                Database->personenlijst.kopieerLijst();
            const int plaats = std::min(std::max(positie, 0), Database->personenlijst.aantal() - 1);
            gaNaarPersoon(Database->geefPersoonPointer(huidige) ? huidige
                          : plaats < 0                          ? 0
                                       : Database->personenlijst[std::uint32_t(plaats)]->idGet(),
                          false);
        });
    });
    verwijderPersonenUit(*Database, personen);
}

void TFrmPersoon::MenuPersoonMaakReferentiepersoonClick()
{
    veldVastleggen();
    maakReferentiepersoon(Database->personenlijst.geefKopie(huidigePersoon->persoonId));
    vensterVernieuwen();
}
