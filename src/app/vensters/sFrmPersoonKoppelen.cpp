/*
 * Adds, links, unlinks and deletes persons around the one at hand. The menu commands pass a role,
 * a sex and whether the person is new to koppel, which opens a dialog and has verbind store the
 * outcome. Unlinking goes by the chosen row of a family grid. Deleting lets go of huidigePersoon
 * first and then moves to a neighbour in the list. The work runs on the global Database and
 * huidigePersoon, and text in an edited field is settled before either changes.
 */
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/gezinnen.h"
#include "database/koppelen.h"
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
#include <QMenu>

using namespace Qt::StringLiterals;

// The commands that add, link, unlink and delete. Dialogs show the window anew while they are open, so nothing here
// holds on to an entry of the model across one.

namespace
{
// Roles that are no link type: a person on its own, and a brother or sister.
constexpr int losPersoon = -1, inGezin = -2;

// Turns a list of witnesses into the link type to store. Any list other than birth or death counts
// as that of the relation, where the _REGI flag decides between partnership and marriage; that
// case reads huidigePersoon, which must be there.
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

// Returns true only on a yes. Both ways of deleting ask through here, so the warning that it can't
// be undone is the same for one person and for several.
bool vraagVerwijderen(const QString& wie)
{
    return vraagJaNee(ClsVertaler::vertaal(u"Bent u zeker dat u %1 uit uw bestand wilt verwijderen? Dit kan niet "
                                           "ongedaan gemaakt worden."_s)
                          .arg(wie));
}

// The name that a child gets: that of the father, else of the parent at hand.
const ClsPersoon& naamgever()
{
    // An id of 0 means that there is no partner. A woman with a male partner yields him; with a
    // female partner, or none, she yields herself, and a man always yields himself.
    const ClsPersoon& partner = huidigePersoon->huidigePartner().persoon;
    return huidigePersoon->persoon.geslachtGet() != gsMan && partner.idGet() && partner.geslachtGet() == gsMan
               ? partner
               : huidigePersoon->persoon;
}

// Fills the dialog beforehand with role, sex and, for a new person, a likely surname. Nothing is
// stored yet.
ClsPersoonNieuw beginwaarden(int rol, bool nieuw, unsigned geslacht)
{
    ClsPersoonNieuw begin;
    begin.rol = rol;
    begin.nieuw = nieuw;
    begin.soort = rol == ktPartner ? unsigned(rvOnbekend) : 0;
    begin.persoon.geslachtSet(geslacht);
    // The surname is passed on to a child, a brother or sister and a father. A new mother, a
    // partner or a witness starts without one.
    const bool mannelijkeLijn = rol == ktKind || rol == inGezin || (rol == ktOuder && geslacht == gsMan);
    if (nieuw && mannelijkeLijn) {
        // A child takes the name from naamgever. For a father, brother or sister the current
        // person's own name is used, prefix included.
        const ClsPersoon& van = rol == ktKind ? naamgever() : huidigePersoon->persoon;
        begin.persoon.achternaamSet(van.achternaamGet());
        begin.persoon.tussenvoegselSet(van.geefTussenvoegselId());
    }
    return begin;
}

// Who can't be linked in this role: the current person, to a marriage neither of the two, and nobody who would become
// his own ancestor.
std::vector<std::uint32_t> betrokkenen(int rol)
{
    if (rol == ktOuder || rol == ktKind || rol == inGezin) {
        // The search goes the opposite way to the new link: a parent may not be among the
        // descendants of the current person, a child, brother or sister not among the ancestors.
        const auto lijn = bloedlijn(*Database, huidigePersoon->persoonId, rol == ktOuder ? ktKind : ktOuder);
        return {lijn.begin(), lijn.end()};
    }
    if (rol == ktGetuigeHuwelijk || rol == ktGetuigePartnerschap)
        return {huidigePersoon->persoonId, huidigePersoon->huidigePartner().persoon.idGet()};
    return {huidigePersoon->persoonId};
}

// Stores a new person and makes the link with the current one. The tree knows the rules and asks what it must know.
// False: refused, and nothing has changed.
bool verbind(ClsPersoonNieuw& nieuw)
{
    // It is 0 when no tree person is at hand, which koppel allows only for a person on its own;
    // the other roles use it as one end of the link.
    const std::uint32_t huidige = huidigePersoon ? huidigePersoon->persoonId : 0;
    const auto soort = static_cast<int>(nieuw.soort);
    switch (nieuw.rol) {
    case ktOuder:
        return koppelOuderEnKind(*Database, nieuw.persoon, 0, 0, huidige, soort, true);
    case ktKind: {
        // A copy, because the tree may ask the user something during the linking, and the window
        // can be shown anew meanwhile.
        const ClsPersoon partner = huidigePersoon->huidigePartner().persoon;
        // The second parent is 0 when there is no partner, and also when the partner is marked
        // childless, so that the child goes to the current person alone.
        return koppelOuderEnKind(*Database, huidige, partner.kinderloosGet() ? 0 : partner.idGet(),
                                 huidigePersoon->partnerIndex, nieuw.persoon, soort, false);
    }
    case inGezin: { // a child of the parents, who are asked about each other
        const ClsPersoonKoppelingen ouders = huidigePersoon->ouders;
        // The first parent must exist; the commands for a brother or sister are enabled only when
        // a father or mother is known. With one parent the other stays 0.
        const std::uint32_t ouder = ouders[0].persoon.idGet(),
                            ander = ouders.aantal() > 1 ? ouders[1].persoon.idGet() : 0;
        // The row of the couple is needed as seen from the first parent, so that parent's family
        // is read separately from the current one.
        const ClsPersoonHoofdvenster gezin(ouder);
        int rij = -1; // parents who are no couple any more: a new partner of one is no parent of this child
        // The first match with the other parent is kept, and a later one replaces it only if its
        // relation is the one in the child's own link. If the two are listed in rows 0 and 2 and
        // row 2 has that relation, 2 is passed; without a match it stays -1.
        for (int i = 0; i < gezin.partners.aantal(); ++i)
            if (gezin.partners[i].persoon.idGet() == ander &&
                (rij < 0 || gezin.partners[i].koppeling.relatieId == ouders[0].koppeling.relatieId))
                rij = i;
        return koppelOuderEnKind(*Database, ouder, ander, rij, nieuw.persoon, ksBiologisch, false);
    }
    default:
        break;
    }
    // A person picked from the tree already has an id. A new one is stored now, before the link,
    // because the link needs the id.
    if (!nieuw.persoon.idGet())
        nieuw.persoon.idSet(Database->voegPersoonToe(nieuw.persoon));
    // Id 0 means that storing failed. For a person on its own, having an id is all there is to do.
    const std::uint32_t id = nieuw.persoon.idGet();
    if (id == 0 || nieuw.rol == losPersoon)
        return id != 0;
    if (nieuw.rol == ktPartner) {
        Database->koppelPartner(huidige, nieuw);
        return true;
    }
    // For a witness of birth or death the link runs from the current person to the witness, with
    // relation 0.
    ClsKoppelingRecord getuige(huidige, id, nieuw.rol, 0, soort);
    // A witness of a relation is stored under the first person of the relation record, whichever
    // of the two partners is on screen, and carries the relation's id. This needs a valid
    // partnerIndex.
    if (nieuw.rol == ktGetuigeHuwelijk || nieuw.rol == ktGetuigePartnerschap) {
        const ClsRelatieRecord& relatie = huidigePersoon->relaties[std::size_t(huidigePersoon->partnerIndex)].record;
        getuige.id1 = relatie.persoon1;
        getuige.relatieId = relatie.relatieId;
    }
    Database->voegKoppelingToe(getuige);
    return true;
}
} // namespace

// ---- adding and linking

void TFrmPersoon::koppel(int rol, bool nieuw, unsigned geslacht)
{
    // Nothing happens while a field holds on to its text, without a tree, in read-only mode, or
    // without a current person when the role needs one.
    if (houdtVast() || !Database || alleenLezenModus || (rol != losPersoon && !huidigePersoon))
        return;
    // The id of the last person who was added or linked, over all rounds of the dialog; 0 means
    // that nothing came of it.
    std::uint32_t laatste = 0;
    std::set<std::uint32_t> eerdereRelaties; // a couple that marries again stands in the list twice
    // The relations that exist before the dialog opens, so that the new one can be told apart at
    // the end.
    if (rol == ktPartner)
        for (const ClsPersoonKoppeling& partner : huidigePersoon->partners)
            eerdereRelaties.insert(partner.koppeling.relatieId);
    int antwoord = mrAnnuleer;
    // One round for each person. The dialog is built anew every time, with starting values and
    // excluded persons worked out from the family as it is then.
    do {
        TFrmKoppelen FrmKoppelen(this, [&](ClsPersoonNieuw& wie) {
            bool gelukt = false;
            // Runs when the function is left, also by an exception. An existing person counts only
            // after a successful link, a new one as soon as there is an id.
            const auto onthoud = qScopeGuard([&] { // a new person is in the tree also when his link failed
                if ((gelukt || nieuw) && wie.persoon.idGet())
                    laatste = wie.persoon.idGet();
            });
            return gelukt = verbind(wie);
        });
        FrmKoppelen.toonKoppeling(beginwaarden(rol, nieuw, geslacht),
                                  rol == losPersoon ? std::vector<std::uint32_t>() : betrokkenen(rol));
        antwoord = FrmKoppelen.ShowModal();
        // Cancelling ends the rounds but not the method: what earlier rounds stored is still in
        // laatste and is handled below.
        if (antwoord != mrOk && antwoord != TFrmKoppelen::mrVolgende)
            break;
        if (rol != losPersoon)
            vensterVernieuwen(); // the next one meets the family as it is now, and so does the user
        // When the last one is a man the next round proposes a woman, otherwise a man.
        if (rol == ktOuder)      // after a father comes a mother; the user may have begun with her
            geslacht = Database->geefPersoon(laatste).geslachtGet() == gsMan ? gsVrouw : gsMan;
    } while (antwoord == TFrmKoppelen::mrVolgende);
    if (laatste == 0)
        return;
    herstelReferentiepersoon();
    if (rol == losPersoon)
        return gaNaarPersoon(laatste);
    // Makes the new partner the chosen one. If a couple had relation 5 and now also gets relation
    // 9, both entries carry the same person, and only the one with 9 passes the test.
    for (int i = 0; rol == ktPartner && i < huidigePersoon->partners.aantal(); ++i)
        if (const ClsPersoonKoppeling& partner = huidigePersoon->partners[i];
            partner.persoon.idGet() == laatste && !eerdereRelaties.contains(partner.koppeling.relatieId))
            huidigePersoon->kiesPartner(i);
    vensterVernieuwen();
}

// Needs no current person, so it can also add the first one to an empty tree.
void TFrmPersoon::nieuwePersoon()
{
    koppel(losPersoon, true, TFrmKoppelen::geslachtNietGekozen);
}

void TFrmPersoon::RelatieNieuw()
{
    const unsigned eigen = huidigePersoon->persoon.geslachtGet();
    // Proposes the other sex: 0 becomes 1 and 1 becomes 0. For a higher value the unsigned
    // subtraction would wrap round to a huge number, so the choice is left open then.
    koppel(ktPartner, true, eigen > 1 ? TFrmKoppelen::geslachtNietGekozen : 1 - eigen);
}

// With nieuw false the dialog links somebody who is already in the tree.
void TFrmPersoon::GetuigeNieuw(Familielijst lijst, bool nieuw)
{
    koppel(getuigetype(lijst), nieuw, TFrmKoppelen::geslachtNietGekozen);
}

// ---- unlinking

void TFrmPersoon::ontkoppel(Familielijst lijst)
{
    // Storing the edited field comes first, since it can change the family that the row is looked
    // up in.
    veldVastleggen();
    Rooster* rooster = familierooster(lijst);
    const int rij = rooster->huidigeRij();
    // The row comes from the grid and the entry from the model, so the number is checked against
    // the list before it is used.
    if (alleenLezenModus || !huidigePersoon || rij < 0 || rij >= huidigePersoon->koppelingen(lijst).aantal())
        return;
    const std::uint32_t huidige = huidigePersoon->persoonId;
    // A copy: the question below can make the window show its model anew, and a reference would
    // then point to an entry that is gone.
    const ClsPersoonKoppeling ingang = huidigePersoon->koppelingen(lijst)[rij];
    if (lijst == Familielijst::kinderen) {
        Database->ontkoppelOuderEnKind(huidige, rij, ingang.persoon.idGet(), ingang);
    } else if (lijst == Familielijst::ouders) {
        // The roles are reversed here: the entry is the parent and the current person the child.
        // The row counts in the child's list of parents and says nothing about the parent's own
        // family, hence -1.
        Database->ontkoppelOuderEnKind(ingang.persoon.idGet(), -1, huidige, ingang);
    } else {
        QString vraag = ClsVertaler::vertaal(u"Koppeling opheffen tussen"_s) + u' ' + naam(huidigePersoon->persoon) +
                        u' ' + ClsVertaler::vertaal(u"en"_s) + u' ' + naam(ingang.persoon) + u'?';
        // relaties runs parallel to the list of partners, so the same row fits both. The extra
        // warning appears only when the relation has fields filled in or witnesses.
        if (lijst == Familielijst::partners)
            if (const auto& [relatie, getuigen] = huidigePersoon->relaties[std::size_t(rij)];
                relatie.aantalIngevuldeVelden() || !getuigen.isLeeg())
                vraag += u'\n' + ClsVertaler::vertaal(u"De gegevens en getuigen van deze relatie vervallen dan."_s);
        if (!vraagJaNee(vraag))
            return;
        // Ending a relation is more than removing one link record, as its data and witnesses go
        // too; a witness link is removed by itself.
        if (lijst == Familielijst::partners)
            Database->ontkoppelPartner(ingang.koppeling);
        else
            Database->verwijderKoppeling(ingang.koppeling);
    }
    herstelReferentiepersoon();
    vensterVernieuwen();
}

// ---- deleting

void TFrmPersoon::verwijderPersoonUitVenster(const ClsPersoon& persoon)
{
    // Clears what the window remembers about a deleted person: reference person, history and
    // bookmarks. An id left behind in one of them could later point to somebody else.
    if (std::uint32_t(NsEigenschappen::waarden.Reference) == persoon.idGet()) {
        wisReferentiepersoon();
        Database->bewaarEigenschappen(); // his number may be given to somebody else
    }
    vergeetInHistorie(persoon.idGet());
    // erase_if returns how many were removed, so the bookmarks are only renewed when there was one
    // of this person.
    if (std::erase_if(NsEigenschappen::waarden.bladwijzers, [&](const ClsBladwijzer& bladwijzer) {
            return std::uint32_t(bladwijzer.persoonId) == persoon.idGet();
        }))
        bladwijzersVeranderd();
}

// Deletes a selection after one question for the whole. The current person need not be in it, and
// stays on screen when still in the tree afterwards.
void TFrmPersoon::verwijderPersonen(const std::vector<std::uint32_t>& personen)
{
    if (houdtVast() || !Database || alleenLezenModus || personen.empty())
        return;
    // One person is asked about by name, several by number, as in "3 personen".
    const QString wie = personen.size() == 1 ? naam(Database->geefPersoon(personen.front()))
                                             : u"%1 "_s.arg(personen.size()) + ClsVertaler::vertaal(u"personen"_s);
    if (!vraagVerwijderen(wie))
        return;
    // The id and the place in the list are noted before the deletion, because neither can be
    // looked up once the persons are gone.
    const std::uint32_t huidige = huidigePersoon ? huidigePersoon->persoonId : 0;
    const int positie = Database->positieInPersonenlijst(personen.front());
    huidigePersoon.reset();
    const auto toon = qScopeGuard([&] { // also after a failure: a window without its person takes texts for nobody
        // This runs inside a destructor, which an exception may not leave; voerVeiligUit keeps a
        // failure within.
        voerVeiligUit("TFrmPersoon::verwijderPersonen", [&] {
            herstelReferentiepersoon();
            if (Database->personenlijst.aantal() == 0) // a whole selection has gone
                Database->personenlijst.kopieerLijst();
            // Keeps the place within what is left: place 7 with 5 persons left becomes 4, and an
            // unknown place of -1 becomes 0. With nobody left it is -1, and id 0 is gone to.
            const int plaats = std::min(std::max(positie, 0), Database->personenlijst.aantal() - 1);
            gaNaarPersoon(Database->geefPersoonPointer(huidige) ? huidige
                          : plaats < 0                          ? 0
                                       : Database->personenlijst[std::uint32_t(plaats)]->idGet(),
                          false);
        });
    });
    // Comes last, after the guard has been set up, so that the window gets a person again however
    // this ends.
    verwijderPersonenUit(*Database, personen);
}

// ---- the commands

namespace
{
// Deletes the person on screen. Unlike verwijderPersonen it can be refused by the tree, and then
// it returns to the same person.
void MenuPersoonVerwijderClick(TFrmPersoon& venster)
{
    venster.veldVastleggen();
    if (!huidigePersoon || alleenLezenModus)
        return;
    // A copy from the list, as huidigePersoon is let go before the deletion while the person is
    // still needed for it and for the way back.
    const ClsPersoon persoon = Database->personenlijst.geefKopie(huidigePersoon->persoonId);
    if (!vraagVerwijderen(naam(persoon)))
        return;
    // Looked up beforehand: afterwards the person is no longer in the list.
    const int positie = Database->positieInPersonenlijst(persoon.idGet());
    huidigePersoon.reset();
    try {
        if (!Database->verwijderPersoon(persoon))
            return venster.gaNaarPersoon(persoon.idGet(), false);
    } catch (...) { // a window without its person would take texts that nobody stores
        venster.gaNaarPersoon(persoon.idGet(), false);
        throw;
    }
    if (Database->personenlijst.aantal() == 0) // the last one of a selection
        Database->personenlijst.kopieerLijst();
    const int over = Database->personenlijst.aantal();
    // The next person has moved up into the freed place, so the same number shows that one. After
    // deleting number 9 of 0 to 9 there are 9 left, and the result is 8, the new last one.
    const int volgende = std::min(std::max(positie, 0), over - 1);
    venster.herstelReferentiepersoon();
    venster.gaNaarPersoon(volgende < 0 ? 0 : Database->personenlijst[std::uint32_t(volgende)]->idGet(), false);
}
} // namespace

// Builds the person menu. The submenu Gezin1 must exist before the two methods at the end, which
// hang their own menus under it.
void TFrmPersoon::bouwKoppelen()
{
    using Stand = const Toestand&;
    constexpr auto wijzigbaar = [](Stand s) { return s.huidig && !s.alleenLezen; };
    voegOpdrachtenToe(
        "MenuPersoon", nullptr,
        {{"ActPersoonNieuw", u"&Nieuw... ", "Ctrl+N", "persoonnieuw", &TFrmPersoon::nieuwePersoon,
          [](Stand s) { return s.boom && !s.alleenLezen; }, u"Nieuwe persoon..."},
         {"ActPersoonVerwijder", u"&Verwijder...", nullptr, "persoonweg", MenuPersoonVerwijderClick, wijzigbaar,
          u"Verwijder persoon..."},
         {"ActGeslacht", u"Geslacht &wijzigen", "Ctrl+G", nullptr, &TFrmPersoon::wisselGeslacht, wijzigbaar},
         lijn});
    voegMenuToe("Gezin1", u"&Gezin", "MenuPersoon", nullptr);
    bouwFamilieopdrachten();
    bouwGetuigeopdrachten();
}

// Builds the menus for partner, child, parent, brother and sister. The small functions on Stand
// decide when a command can be used; the others make a handler with the role, sex or list already
// filled in.
void TFrmPersoon::bouwFamilieopdrachten()
{
    using Stand = const Toestand&;
    constexpr auto wijzigbaar = [](Stand s) { return s.huidig && !s.alleenLezen; };
    constexpr auto partnerErbij = [](Stand s) { return s.huidig && !s.alleenLezen && !s.ongehuwd; };
    // Whoever is marked so by mistake can get a family from the other side, and lose the mark then.
    constexpr auto ongehuwd = [](Stand s) { return s.huidig && !s.alleenLezen && (!s.partner || s.ongehuwd); };
    // The mark can be set only while there are no children, but once set it can still be taken off
    // when there are.
    constexpr auto kinderloos = [](Stand s) { return s.huidig && !s.alleenLezen && (!s.kind || s.kinderloos); };
    constexpr auto kindErbij = [](Stand s) { return s.huidig && !s.alleenLezen && !s.kinderloos; };
    // A brother or sister is linked through the parents, so at least one of them must be known.
    constexpr auto ouders = [](Stand s) { return (s.vader || s.moeder) && !s.alleenLezen; };
    const auto nieuw = [](int rol, unsigned geslacht) {
        // Role and sex are captured by value, because these parameters no longer exist when the
        // command is used. The handler works on the window that it is given.
        return [=](TFrmPersoon& venster) { venster.koppel(rol, true, geslacht); };
    };
    const auto bestaand = [](int rol, unsigned geslacht = gsOnbekend) {
        return [=](TFrmPersoon& venster) { venster.koppel(rol, false, geslacht); };
    };
    const auto los = [](Familielijst lijst) { return [=](TFrmPersoon& venster) { venster.ontkoppel(lijst); }; };

    voegMenuToe("MenuPartner", u"&Partner", "Gezin1", nullptr);
    voegOpdrachtenToe(
        "MenuPartner", nullptr,
        {{"RelatieNieuw", u"&Partner toevoegen...", nullptr, "partner", &TFrmPersoon::RelatieNieuw, partnerErbij},
         {"RelatieKoppelen", u"Partner &koppelen...", nullptr, nullptr, bestaand(ktPartner), partnerErbij},
         {"RelatieVerwijderen", u"Partner &ontkoppelen...", nullptr, nullptr, los(Familielijst::partners),
          [](Stand s) { return s.partner && !s.alleenLezen; }},
         lijn,
         {"_RELALESS", u"Ongeh&uwd", nullptr, nullptr, &TFrmPersoon::OngehuwdClick, ongehuwd}});
    QMenu* relatievorm = voegMenuToe("MenuRelatievorm", u"&Relatievorm", "MenuPartner", nullptr);
    // The relation forms are filled in on opening, so that they suit the partner chosen at that
    // moment.
    connect(relatievorm, &QMenu::aboutToShow, this,
            veilig("TFrmPersoon::PupPartnerPopup", [this, relatievorm] { vulRelatievormen(relatievorm); }));

    voegMenuToe("MenuKind", u"&Kind", "Gezin1", nullptr);
    voegOpdrachtenToe("MenuKind", nullptr,
                      {{"Zoontoevoegen1", u"&Zoon toevoegen...", nullptr, "kind", nieuw(ktKind, gsMan), kindErbij},
                       {"Dochter1", u"&Dochter toevoegen...", nullptr, nullptr, nieuw(ktKind, gsVrouw), kindErbij},
                       {"KindKoppelen", u"Kind &koppelen...", nullptr, nullptr, bestaand(ktKind), kindErbij},
                       {"KindVerwijderen", u"Kind &ontkoppelen...", nullptr, nullptr, los(Familielijst::kinderen),
                        [](Stand s) { return s.gekozenKind && !s.alleenLezen; }},
                       lijn,
                       {"_CHILLESS", u"K&inderloos", nullptr, nullptr, &TFrmPersoon::KinderloosClick, kinderloos}});
    voegMenuToe("MenuOuder", u"&Ouder", "Gezin1", nullptr);
    voegOpdrachtenToe(
        "MenuOuder", nullptr,
        {{"Vader1", u"&Vader toevoegen...", nullptr, "vader", nieuw(ktOuder, gsMan), wijzigbaar},
         {"Moeder1", u"&Moeder toevoegen...", nullptr, "moeder", nieuw(ktOuder, gsVrouw), wijzigbaar},
         {"VaderKoppelen", u"Vader &koppelen...", nullptr, nullptr, bestaand(ktOuder, gsMan), wijzigbaar},
         {"MoederKoppelen", u"Moeder k&oppelen...", nullptr, nullptr, bestaand(ktOuder, gsVrouw), wijzigbaar},
         {"Ouderverwijderen1", u"Ouder on&tkoppelen...", nullptr, nullptr, los(Familielijst::ouders),
          [](Stand s) { return s.gekozenOuder && !s.alleenLezen; }}});
    voegOpdrachtenToe("Gezin1", nullptr,
                      {lijn,
                       {"GezinBroer", u"&Broer toevoegen...", nullptr, "gezin", nieuw(inGezin, gsMan), ouders},
                       {"GezinZuster", u"&Zuster toevoegen...", nullptr, nullptr, nieuw(inGezin, gsVrouw), ouders},
                       lijn});
}

// Builds the commands for witnesses, three for a new person and three for one from the tree. They
// differ only in the list and the flag passed to GetuigeNieuw.
void TFrmPersoon::bouwGetuigeopdrachten()
{
    using Stand = const Toestand&;
    using enum Familielijst;
    constexpr auto wijzigbaar = [](Stand s) { return s.huidig && !s.alleenLezen; };
    // A witness of a relation needs more than a current person: verbind reads the relation of the
    // chosen partner, so there has to be one.
    constexpr auto huwelijk = [](Stand s) { return s.huwelijk && !s.alleenLezen; };
    const auto getuige = [](Familielijst lijst, bool nieuw) {
        return [=](TFrmPersoon& venster) { venster.GetuigeNieuw(lijst, nieuw); };
    };
    voegMenuToe("MenuGetuige", u"&Getuige", "Gezin1", nullptr);
    voegOpdrachtenToe(
        "MenuGetuige", nullptr,
        {{"GetuigeGNieuw", u"Toevoegen bij &geboorte...", nullptr, nullptr, getuige(geboortegetuigen, true),
          wijzigbaar},
         {"GetuigeHNieuw", u"Toevoegen bij &huwelijk...", nullptr, nullptr, getuige(relatiegetuigen, true), huwelijk},
         {"GetuigeONieuw", u"Toevoegen bij &overlijden...", nullptr, nullptr, getuige(overlijdensgetuigen, true),
          wijzigbaar},
         lijn,
         {"GetuigeGKoppelen", u"Koppelen bij g&eboorte...", nullptr, nullptr, getuige(geboortegetuigen, false),
          wijzigbaar},
         {"GetuigeHKoppelen", u"Koppelen bij h&uwelijk...", nullptr, nullptr, getuige(relatiegetuigen, false),
          huwelijk},
         {"GetuigeOKoppelen", u"Koppelen bij o&verlijden...", nullptr, nullptr, getuige(overlijdensgetuigen, false),
          wijzigbaar}});
}
