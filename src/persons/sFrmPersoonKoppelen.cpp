/*
 * Links persons to the current person, undoes such links and deletes a person from the tree, by
 * commands, list menus and the delete key. Adding runs through koppel: beginwaarden fills in a
 * start, TFrmKoppelen lets the user complete it, and verbind writes the link. Unlinking runs
 * through ontkoppel, which takes the marked row of a list. These paths share the global
 * huidigePersoon, whose lists give rows, texts and menu marks, so after a change to the Database
 * the window has to be renewed before a row number is used again. bindLijst ties a list to this
 * model, and its menu is built afresh at each popup.
 */
#include "app/vensters/sFrmPersoon.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/nsEigenschappen.h"
#include "database/records/clsPersoonNieuw.h"
#include "database/records/clsRelatieRecord.h"
#include "lists/vensters/lijstbeelden.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include "sFrmKoppelen.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "services/vensters/nsStyle.h"
#include "settings/nsInstellingen.h"
#include "ui_sFrmPersoon.h"
#include <QMenu>

using namespace Qt::StringLiterals;

// The family of the current person: its lists, and the commands that add, link and unlink. Dialogs show the window
// anew while they are open, so nothing here holds on to an entry of the model across one.

namespace
{
// Roles that are no link type: a person on its own, and a brother or sister.
constexpr int losPersoon = -1, inGezin = -2;

int getuigetype(Familielijst lijst)
{
    // The two lists that hang on a person have a type of their own. What is left counts as a
    // witness to the relation, and there the _REGI flag decides between partnership and marriage.
    if (lijst == Familielijst::geboortegetuigen)
        return ktGetuigeGeboorte;
    if (lijst == Familielijst::overlijdensgetuigen)
        return ktGetuigeOverlijden;
    return huidigePersoon->veldVlag(u"_REGI") ? ktGetuigePartnerschap : ktGetuigeHuwelijk;
}

bool isGetuigenlijst(Familielijst lijst)
{
    return lijst == Familielijst::geboortegetuigen || lijst == Familielijst::relatiegetuigen ||
           lijst == Familielijst::overlijdensgetuigen;
}

QString naam(const ClsPersoon& persoon)
{
    return Database->naamVanPersoon(persoon, 3, 1, false);
}

// The name that a child gets: that of the father, else of the parent at hand.
const ClsPersoon& naamgever()
{
    // The partner gives the name only if the current person isn't of sex 1, and a partner with an
    // id exists who is. A woman (0) with a husband (1) yields the husband; two women, or a woman
    // alone, yield the current person.
    const ClsPersoon& partner = huidigePersoon->huidigePartner().persoon;
    return huidigePersoon->persoon.geslachtGet() != 1 && partner.idGet() && partner.geslachtGet() == 1
               ? partner
               : huidigePersoon->persoon;
}

// The start for the dialog. Role and sex are filled in for new and existing persons alike, but a
// surname only for a new one, since an existing person brings its own.
ClsPersoonNieuw beginwaarden(int rol, bool nieuw, unsigned geslacht)
{
    ClsPersoonNieuw begin;
    begin.rol = rol;
    begin.nieuw = nieuw;
    // For a partner this holds the relation form, for the other roles the kind of link, so the
    // start depends on the role.
    begin.soort = rol == ktPartner ? unsigned(rvOnbekend) : 0;
    begin.persoon.geslachtSet(geslacht);
    // Those who are expected to share the surname: a child, a brother or sister, and a father. A
    // new mother (ktOuder with sex 0) and a new partner start without one.
    const bool mannelijkeLijn = rol == ktKind || rol == inGezin || (rol == ktOuder && geslacht == 1);
    if (nieuw && mannelijkeLijn) {
        // Only a child can take the name of the partner. For a father, brother or sister the
        // current person is the example.
        const ClsPersoon& van = rol == ktKind ? naamgever() : huidigePersoon->persoon;
        begin.persoon.achternaamSet(van.achternaamGet());
        begin.persoon.tussenvoegselSet(van.geefTussenvoegselId());
    }
    return begin;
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
        // The direction turns round here: the added person comes first, as the parent, and the
        // current person is the child.
        Database->koppelOuder(id, 0, huidige, soort);
        break;
    case ktKind: {
        const ClsPersoon partner = huidigePersoon->huidigePartner().persoon;
        // A partner marked as childless is passed as 0, just as when there is no partner, so the
        // child is then linked to the current person alone. The partner index goes along to tell
        // which relation is meant.
        Database->koppelKind(huidige, partner.kinderloosGet() ? 0 : partner.idGet(), huidigePersoon->partnerIndex, id,
                             soort);
        break;
    }
    case inGezin: { // a child of the parents, who are asked about each other
        const ClsPersoonKoppelingen ouders = huidigePersoon->ouders;
        // With one known parent the other is 0. Ids are taken here instead of entries, because the
        // search below works in the model of another person.
        const std::uint32_t ouder = ouders[0].persoon.idGet(),
                            ander = ouders.aantal() > 1 ? ouders[1].persoon.idGet() : 0;
        // koppelKind wants the row of the relation as seen from the first parent, so that parent
        // gets a model of its own for a moment. If its partners are A and B and the other parent
        // is B, rij becomes 1; without a match it stays 0.
        const ClsPersoonHoofdvenster gezin(ouder);
        int rij = 0;
        for (int i = 0; i < gezin.partners.aantal(); ++i)
            if (gezin.partners[i].persoon.idGet() == ander)
                rij = i;
        Database->koppelKind(ouder, ander, rij, id, 0);
        break;
    }
    case ktGetuigeHuwelijk:
    case ktGetuigePartnerschap: {
        // A witness to a relation hangs on the relation record, not on the person in the window.
        // The link takes persoon1 and relatieId from that record, so it is the same whichever of
        // the two partners is current.
        const ClsRelatieRecord relatie = huidigePersoon->relaties[std::size_t(huidigePersoon->partnerIndex)].record;
        Database->voegKoppelingToe({relatie.persoon1, id, nieuw.rol, relatie.relatieId, soort});
        break;
    }
    default:
        // Witnesses to a birth or death belong to the current person, without a relation: hence
        // the 0.
        Database->voegKoppelingToe({huidige, id, nieuw.rol, 0, soort});
    }
}
} // namespace

// ---- adding and linking

void TFrmPersoon::koppel(int rol, bool nieuw, unsigned geslacht)
{
    veldVastleggen();
    // A person on its own can be added while no one is current. The other roles need someone to
    // link to.
    if (!Database || alleenLezenModus || (rol != losPersoon && !huidigePersoon))
        return;
    // The last person that was added, or 0. It decides after the loop whether there is anything to
    // show.
    std::uint32_t laatste = 0;
    int antwoord = mrAnnuleer;
    do {
        ClsPersoonNieuw persoon = beginwaarden(rol, nieuw, geslacht);
        {
            // The dialog lives in its own block, so it is gone before verbind starts, which may
            // ask questions itself.
            TFrmKoppelen FrmKoppelen(this);
            FrmKoppelen.toonKoppeling(persoon, rol == losPersoon ? 0 : huidigePersoon->persoonId);
            antwoord = FrmKoppelen.ShowModal();
            // Cancelling leaves laatste as it is. If child 12 was added with mrVolgende and the
            // next dialog is cancelled, laatste is still 12 and the window is renewed for that
            // child.
            if (antwoord != mrOk && antwoord != TFrmKoppelen::mrVolgende)
                break;
            laatste = FrmKoppelen.voegPersoonToe(persoon);
        }
        if (laatste == 0)
            break;
        // In a do-while loop this jumps to the condition, so mrVolgende still opens the next
        // dialog; only the linking is skipped.
        if (rol == losPersoon)
            continue;
        verbind(persoon, laatste);
        huidigePersoon->laadPersoon(); // the next one meets the family as it is now
    } while (antwoord == TFrmKoppelen::mrVolgende);
    if (laatste == 0)
        return;
    herstelReferentiepersoon();
    if (rol == losPersoon)
        return gaNaarPersoon(laatste);
    // A new partner becomes the chosen one. It is sought by id, because its place among the
    // partners is known only after loading. For other roles the condition ends the loop at once.
    for (int i = 0; rol == ktPartner && i < huidigePersoon->partners.aantal(); ++i)
        if (huidigePersoon->partners[i].persoon.idGet() == laatste)
            huidigePersoon->kiesPartner(i);
    vensterVernieuwen(true, true);
}

void TFrmPersoon::nieuwePersoon()
{
    koppel(losPersoon, true, TFrmKoppelen::geslachtNietGekozen);
}

void TFrmPersoon::RelatieNieuw()
{
    // The other sex is proposed: 1 - 0 gives 1 and 1 - 1 gives 0. For a value above 1 there is no
    // opposite, and the user has to choose.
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
    // The row comes from the grid and the entries from the model, so the row is checked against
    // the model before it is used.
    if (alleenLezenModus || !huidigePersoon || rij < 0 || rij >= huidigePersoon->koppelingen(lijst).aantal())
        return;
    const std::uint32_t huidige = huidigePersoon->persoonId;
    // A copy, since the question and the changes below can replace the model from which it comes.
    const ClsPersoonKoppeling ingang = huidigePersoon->koppelingen(lijst)[rij];
    if (lijst == Familielijst::kinderen) {
        // The current person is the parent here, and rij is the place of the child in its list.
        Database->ontkoppelOuderEnKind(huidige, rij, ingang.persoon.idGet(), ingang);
    } else if (lijst == Familielijst::ouders) {
        // Now the listed person is the parent and the current person the child. The row belongs to
        // the list of parents and says nothing about the children of that parent, hence -1.
        Database->ontkoppelOuderEnKind(ingang.persoon.idGet(), -1, huidige, ingang);
    } else {
        // This branch serves partners and witnesses, and asks before it removes anything.
        const QString vraag = ClsVertaler::vertaal(u"Koppeling opheffen tussen"_s) + u' ' +
                              naam(huidigePersoon->persoon) + u' ' + ClsVertaler::vertaal(u"en"_s) + u' ' +
                              naam(ingang.persoon) + u'?';
        if (!vraagJaNee(vraag))
            return;
        if (lijst == Familielijst::partners) {
            // With the relation go its data and its witnesses.
            const ClsPersoonHoofdvenster::Relatie relatie = huidigePersoon->relaties[std::size_t(rij)];
            for (const ClsPersoonKoppeling& getuige : relatie.getuigen)
                Database->verwijderKoppeling(getuige.koppeling);
            Database->verwijderRelatie(huidige, ingang.persoon.idGet(), ingang.koppeling.relatieId);
        }
        // For a witness this is the whole job. For a partner it comes last, after the witnesses
        // and the relation record.
        Database->verwijderKoppeling(ingang.koppeling);
    }
    herstelReferentiepersoon();
    vensterVernieuwen(true, true);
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
    vergeetInHistorie(persoon.idGet());
    // std::erase_if returns how many bookmarks it removed, so the change is reported only when
    // there was one for this person.
    if (std::erase_if(NsEigenschappen::waarden.bladwijzers, [&](const ClsBladwijzer& bladwijzer) {
            return std::uint32_t(bladwijzer.persoonId) == persoon.idGet();
        }))
        bladwijzersVeranderd();
}

void TFrmPersoon::MenuPersoonVerwijderClick()
{
    veldVastleggen();
    // The question stands last in the condition, so it doesn't appear without a current person or
    // in read-only mode.
    if (!huidigePersoon || alleenLezenModus ||
        !vraagJaNee(u"Bent u zeker dat u de persoon in het hoofdvenster uit uw bestand wilt verwijderen? Dit kan niet "
                    "ongedaan gemaakt worden."_s))
        return;
    // Copy and position are taken first: after the deletion neither can be looked up any more.
    const ClsPersoon persoon = Database->personenlijst.geefKopie(huidigePersoon->persoonId);
    const int positie = Database->positieInPersonenlijst(persoon.idGet());
    // The model is dropped before its person is deleted. If the deletion fails, gaNaarPersoon goes
    // back to that same person.
    huidigePersoon.reset();
    if (!Database->verwijderPersoon(persoon))
        return gaNaarPersoon(persoon.idGet(), false);
    const int over = Database->personenlijst.aantal();
    // The one who followed has moved up to the old position. When the last of five (position 4)
    // goes, over is 4 and min(4, 3) gives 3, the new last one. With nobody left, min(0, -1) gives
    // -1, and 0 is passed on below. A position of -1 becomes 0.
    const int volgende = std::min(std::max(positie, 0), over - 1);
    herstelReferentiepersoon();
    gaNaarPersoon(volgende < 0 ? 0 : Database->personenlijst[std::uint32_t(volgende)]->idGet(), false);
}

void TFrmPersoon::MenuPersoonMaakReferentiepersoonClick()
{
    veldVastleggen();
    maakReferentiepersoon(Database->personenlijst.geefKopie(huidigePersoon->persoonId));
    vensterVernieuwen(false, true);
}

// ---- the lists

void TFrmPersoon::bindLijst(Rooster* rooster, Familielijst lijst)
{
    rooster->zetVorm(1, 0);
    rooster->zetRekkolom(0);
    rooster->zetAantalRijen(0);
    rooster->zetRijhoogte(NsStyle::rijhoogte());
    rooster->zetBeelden(lijstbeeld);
    // The grid keeps no texts but asks for them by row, from the person who is current at that
    // moment. During a deletion there is none, and the cells stay empty.
    rooster->onTekst = [lijst](int, int rij) {
        return huidigePersoon ? huidigePersoon->rijtekst(lijst, rij) : QString();
    };
    connect(rooster, &Rooster::dubbelGeklikt, this, veilig("TFrmPersoon::GrdDblClick", [this, lijst](int, int rij) {
                if (huidigePersoon && rij >= 0 && rij < huidigePersoon->koppelingen(lijst).aantal())
                    gaNaarPersoon(huidigePersoon->koppelingen(lijst)[rij].persoon.idGet());
            }));
    // A choice in these two lists also determines the current partner: directly, or by way of the
    // child.
    if (lijst == Familielijst::partners || lijst == Familielijst::kinderen)
        connect(rooster, &Rooster::rijGekozen, this, veilig("TFrmPersoon::GrdSelectCell", [this, lijst](int rij) {
                    // While the window is being filled, rows can be chosen without the user.
                    // Reacting to those would start a new refresh within the running one.
                    if (!huidigePersoon || bezigMetBijwerken)
                        return;
                    veldVastleggen();
                    const int vorige = huidigePersoon->partnerIndex;
                    if (lijst == Familielijst::partners)
                        huidigePersoon->kiesPartner(rij);
                    else
                        huidigePersoon->kiesPartnerVanKind(rij);
                    // Walking through children of the same partner changes nothing, so the window
                    // is renewed only when another partner has become current.
                    if (huidigePersoon->partnerIndex != vorige)
                        vensterVernieuwen(false, true);
                }));
    // These two lists can be read and double-clicked, but offer no unlinking and no menu.
    if (lijst == Familielijst::gezin || lijst == Familielijst::getuigenissen)
        return;
    connect(rooster, &Rooster::verwijderToets, this,
            veilig("TFrmPersoon::GrdDelete", [this, lijst] { ontkoppel(lijst); }));
    // Qt sends customContextMenuRequested only under this policy.
    rooster->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(rooster, &QWidget::customContextMenuRequested, this,
            veilig("TFrmPersoon::PupPopup", [this, rooster, lijst](const QPoint& plaats) {
                if (!huidigePersoon)
                    return;
                // The menu lives as long as exec runs, so its marks and enabled items reflect the
                // state at the moment of opening.
                QMenu menu(this);
                vulLijstmenu(&menu, lijst);
                menu.exec(rooster->mapToGlobal(plaats));
            }));
}

// What can be done with a list, and what can be said of the link in its current row.
void TFrmPersoon::vulLijstmenu(QMenu* menu, Familielijst lijst)
{
    const auto opdrachten = [&](std::initializer_list<const char*> namen) {
        // These commands are existing actions of the window, found by name. QMenu doesn't become
        // the owner of an action added in this way, so they survive the menu.
        for (const char* opdracht : namen)
            menu->addAction(actie(opdracht));
    };
    const int rij = familierooster(lijst)->huidigeRij();
    const bool heeftRij = rij >= 0 && rij < huidigePersoon->koppelingen(lijst).aantal();
    switch (lijst) {
    case Familielijst::partners:
        opdrachten({"RelatieNieuw", "RelatieKoppelen", "RelatieVerwijderen"});
        voegVlagToe(menu, u"_RELALESS"_s, u"Ongehuwd"_s);
        break;
    case Familielijst::kinderen:
        opdrachten({"Zoontoevoegen1", "Dochter1", "KindKoppelen", "KindVerwijderen"});
        voegVlagToe(menu, u"_CHILLESS"_s, u"Kinderloos"_s);
        break;
    case Familielijst::ouders:
        opdrachten({"Vader1", "Moeder1", "VaderKoppelen", "MoederKoppelen", "Ouderverwijderen1"});
        break;
    default: {
        // The witness lists share this branch. Their items are made on the spot, because each has
        // to remember for which list it was opened.
        const auto getuige = [&](const QString& text, bool kan, std::function<void()> doe) {
            QAction* keuze = menu->addAction(ClsVertaler::vertaal(text));
            keuze->setEnabled(kan && !alleenLezenModus);
            connect(keuze, &QAction::triggered, this, veilig("TFrmPersoon::GetuigeNieuw", std::move(doe)));
        };
        getuige(u"Getuige toevoegen..."_s, true, [this, lijst] { GetuigeNieuw(lijst, true); });
        getuige(u"Getuige koppelen..."_s, true, [this, lijst] { GetuigeNieuw(lijst, false); });
        getuige(u"Getuige ontkoppelen..."_s, heeftRij, [this, lijst] { ontkoppel(lijst); });
    }
    }
    // What follows changes the link in the current row, so it needs a row and permission to write.
    if (!heeftRij || alleenLezenModus)
        return;
    if (lijst == Familielijst::partners)
        vulRelatievormen(menu->addMenu(ClsVertaler::vertaal(u"Relatievorm"_s)));
    if (lijst == Familielijst::kinderen || lijst == Familielijst::partners)
        vulVolgorde(menu, lijst, rij);
    vulKwalificaties(menu, lijst, rij);
}

void TFrmPersoon::voegVlagToe(QMenu* menu, const QString& code, const QString& text)
{
    // The handler keeps its own copy of the code, since the parameter is gone by the time the user
    // clicks.
    menu->addSeparator();
    QAction* keuze = menu->addAction(ClsVertaler::vertaal(text));
    keuze->setCheckable(true);
    keuze->setChecked(huidigePersoon->veldVlag(code));
    keuze->setEnabled(!alleenLezenModus);
    connect(keuze, &QAction::triggered, this, veilig("TFrmPersoon::_CHILLESSClick", [this, code] {
                veldVastleggen();
                huidigePersoon->zetVlag(code, true);
                vensterVernieuwen(false, true);
            }));
}

namespace
{
// A group of choices of which one holds.
template <class Kies> void vulKeuzen(QMenu* keuzen, const QStringList& teksten, int huidige, Kies kies)
{
    // The position in teksten is also the value that kies receives, so the order of the texts must
    // match the stored numbers. If huidige lies outside the list, nothing is ticked. The menu is
    // the context of the connection, which ends together with it.
    for (int i = 0; i < teksten.size(); ++i) {
        QAction* keuze = keuzen->addAction(ClsVertaler::vertaal(teksten[i]));
        keuze->setCheckable(true);
        keuze->setChecked(i == huidige);
        QObject::connect(keuze, &QAction::triggered, keuzen, veilig("TFrmPersoon::KeuzeClick", [kies, i] { kies(i); }));
    }
}
} // namespace

void TFrmPersoon::vulRelatievormen(QMenu* menu)
{
    // Emptied first, so that filling the same menu again doesn't double the choices.
    menu->clear();
    if (!huidigePersoon || huidigePersoon->partnerIndex < 0 || alleenLezenModus)
        return;
    // The form shown is that of the chosen partner, not of a row that is passed along.
    const int vorm = int(huidigePersoon->relaties[std::size_t(huidigePersoon->partnerIndex)].record.typeGet());
    vulKeuzen(menu,
              {u"Huwelijk"_s, u"Geregistreerd partnerschap"_s, u"Samenleven"_s, u"Relatie"_s, u"Geen relatie"_s,
               u"Onbekende relatievorm"_s},
              vorm, [this](int nieuw) {
                  veldVastleggen();
                  // If the change doesn't go through, the window and the current tab stay as they
                  // are.
                  if (!huidigePersoon->wijzigRelatievorm(unsigned(nieuw)))
                      return;
                  vensterVernieuwen(true, true);
                  if (PreferencesScreenMain.AutomaticTab && nieuw != rvGeenRelatie)
                      ui->PageMain->setCurrentWidget(ui->TabPersHuwelijk);
              });
}

// The order of the user: it begins as the one shown, and then one place at a time.
void TFrmPersoon::vulVolgorde(QMenu* menu, Familielijst lijst, int rij)
{
    const bool vanKinderen = lijst == Familielijst::kinderen;
    const QString code = vanKinderen ? u"_CHILSORT"_s : u"_RELASORT"_s;
    const bool eigen = huidigePersoon->veldVlag(code);
    QAction* keuze = menu->addAction(ClsVertaler::vertaal(u"Eigen volgorde"_s));
    keuze->setCheckable(true);
    keuze->setChecked(eigen);
    // The argument is the new state of the tick. Switching on stores an order, switching off only
    // clears the flag.
    connect(keuze, &QAction::triggered, this, veilig("TFrmPersoon::VolgordeClick", [this, code, vanKinderen](bool aan) {
                if (!aan)
                    huidigePersoon->zetVlag(code, false);
                else if (vanKinderen)
                    huidigePersoon->bewaarKindvolgorde();
                else
                    huidigePersoon->bewaarPartnervolgorde();
                vensterVernieuwen(false, true);
            }));
    // Partners have no moves by one place, and children only once their own order is in use.
    if (!vanKinderen || !eigen)
        return;
    for (const auto& [text, stap] : {std::pair{u"Omhoog"_s, -1}, std::pair{u"Omlaag"_s, 1}}) {
        QAction* verplaats = menu->addAction(ClsVertaler::vertaal(text));
        // A move may not leave the list: with three children, row 0 can't go up (-1) and row 2
        // can't go down (3).
        verplaats->setEnabled(rij + stap >= 0 && rij + stap < huidigePersoon->kinderen.aantal());
        connect(verplaats, &QAction::triggered, this, veilig("TFrmPersoon::VerplaatsClick", [this, rij, stap = stap] {
                    huidigePersoon->verplaatsKind(rij, stap);
                    // The mark moves along with the child, so a second Omhoog or Omlaag concerns
                    // the same child again.
                    familierooster(Familielijst::kinderen)->zetHuidigeRij(rij + stap);
                    vensterVernieuwen(false, true);
                }));
    }
}

void TFrmPersoon::vulKwalificaties(QMenu* menu, Familielijst lijst, int rij)
{
    // The handlers below capture this copy and change a second one, because a value captured by a
    // lambda is const unless the lambda is mutable.
    const ClsKoppelingRecord koppeling = huidigePersoon->koppelingen(lijst)[rij].koppeling;
    menu->addSeparator();
    vulKeuzen(menu->addMenu(ClsVertaler::vertaal(u"Betrouwbaarheid"_s)),
              {u"Zeker"_s, u"Waarschijnlijk"_s, u"Twijfelachtig"_s, u"Onbetrouwbaar"_s}, int(koppeling.betrouwbaarheid),
              [this, koppeling](int nieuw) {
                  ClsKoppelingRecord gewijzigd = koppeling;
                  gewijzigd.betrouwbaarheid = std::uint32_t(nieuw);
                  Database->wijzigBetrouwbaarheid(gewijzigd);
                  vensterVernieuwen(false, true);
              });
    // A partner has a relation form instead of a kind of link.
    if (lijst == Familielijst::partners)
        return;
    // The meaning of subsoort depends on the list. The value 1 stands for Adoptie with a parent or
    // child, for Doop at a birth, for Begrafenis at a death and for Kerkelijk with a relation.
    const QStringList soorten =
        !isGetuigenlijst(lijst) ? QStringList{u"Biologisch"_s, u"Adoptie"_s, u"Pleeg"_s, u"Stief"_s, u"Wettig"_s}
        : lijst == Familielijst::geboortegetuigen    ? QStringList{u"Aangifte"_s, u"Doop"_s}
        : lijst == Familielijst::overlijdensgetuigen ? QStringList{u"Aangifte"_s, u"Begrafenis"_s}
                                                     : QStringList{u"Burgerlijk"_s, u"Kerkelijk"_s, u"Ondertrouw"_s};
    vulKeuzen(menu->addMenu(ClsVertaler::vertaal(u"Soort"_s)), soorten, koppeling.subsoort,
              [this, koppeling](int nieuw) {
                  ClsKoppelingRecord gewijzigd = koppeling;
                  // Choosing the present kind again does nothing. So when magBiologisch is asked,
                  // this link isn't yet of kind 0 and doesn't count itself among the biological
                  // parents.
                  if (nieuw == gewijzigd.subsoort || (nieuw == 0 && !magBiologisch(gewijzigd)))
                      return;
                  // The record still carries the old kind; the new one goes along separately.
                  Database->wijzigKoppeling(gewijzigd, nieuw);
                  vensterVernieuwen(false, true);
              });
}

// One biological father, one biological mother, and two biological parents in all.
bool TFrmPersoon::magBiologisch(const ClsKoppelingRecord& koppeling) const
{
    // For a witness, kind 0 means something other than biological, so no limit applies.
    if (koppeling.type != ktOuder && koppeling.type != ktKind)
        return true;
    const bool vanuitKind = koppeling.type == ktOuder;
    // In a ktOuder link id1 is the child and id2 the parent; in a ktKind link it is the other way
    // round.
    const std::uint32_t kind = vanuitKind ? koppeling.id1 : koppeling.id2;
    const unsigned geslacht = Database->geefPersoon(vanuitKind ? koppeling.id2 : koppeling.id1).geslachtGet();
    // A parent of unknown sex counts as a father when seen from the parent, and only in number when seen from the
    // child.
    const bool alsVader = geslacht == 1 || (geslacht == 2 && !vanuitKind);
    // The message names the first obstacle. For a mother (0) beside one biological father the
    // first two tests pass and the count is 1, so she is allowed. With a father and a parent of
    // unknown sex the count is 2, and she is refused.
    if (alsVader && Database->geefBiologischeVader(kind))
        toonInformatie(u"Er is al een biologische vader aanwezig."_s);
    else if (geslacht == 0 && Database->geefBiologischeMoeder(kind))
        toonInformatie(u"Er is al een biologische moeder aanwezig."_s);
    else if (Database->telOudersVanSoort(kind, 0) >= 2)
        toonInformatie(u"Er zijn al twee biologische ouders aanwezig."_s);
    else
        return true;
    return false;
}
