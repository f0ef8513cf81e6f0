/*
 * Fills and serves the grids of relatives and witnesses. bindLijst gives a grid callbacks that
 * read huidigePersoon at the moment they are called, so the grid keeps no data of its own and
 * follows a change of person. Choosing a partner or a child can change the current partner, after
 * which the window is refreshed. The context menu is built anew at each opening by vulLijstmenu
 * and its helpers; their handlers change the link through huidigePersoon or Database and then
 * refresh the window.
 */
#include "database/clsDatabase.h"
#include "database/records/clsRelatieRecord.h"
#include "lists/vensters/lijstbeelden.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "persons/vensters/zweefsamenvatting.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include "sFrmPersoon.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "services/vensters/nsStyle.h"
#include "settings/nsInstellingen.h"
#include "ui_sFrmPersoon.h"
#include <QMenu>

using namespace Qt::StringLiterals;

// The lists of relatives and witnesses, and what their menus say and change of a link.

namespace
{
// Familielijst::getuigenissen is not one of these: it gives false.
bool isGetuigenlijst(Familielijst lijst)
{
    return lijst == Familielijst::geboortegetuigen || lijst == Familielijst::relatiegetuigen ||
           lijst == Familielijst::overlijdensgetuigen;
}

// The flags _RELALESS and _CHILLESS each block their own list only: a person marked with _RELALESS
// can still get children here.
bool kanToevoegen(Familielijst lijst)
{
    return huidigePersoon && !alleenLezenModus &&
           !(lijst == Familielijst::partners && huidigePersoon->veldVlag(u"_RELALESS")) &&
           !(lijst == Familielijst::kinderen && huidigePersoon->veldVlag(u"_CHILLESS"));
}

// A witness of two events stands twice in a list, as does a partner after a second wedding.
Rooster::Sleutel sleutelVan(Familielijst lijst, std::uint32_t persoon, const ClsKoppelingRecord& koppeling)
{
    // The key must tell rows of the same person apart, or the grid could not find the right one
    // back. Partner 12 in relations 5 and 8 gives {12, "5"} and {12, "8"}. As a witness the same
    // person gets a text such as "5 2 1", from relation, type and subsoort. In the lists of
    // children, parents and family the person alone is enough.
    if (lijst == Familielijst::partners)
        return {persoon, QString::number(koppeling.relatieId)};
    if (lijst == Familielijst::kinderen || lijst == Familielijst::ouders || lijst == Familielijst::gezin)
        return persoon;
    return {persoon, u"%1 %2 %3"_s.arg(koppeling.relatieId).arg(koppeling.type).arg(koppeling.subsoort)};
}
} // namespace

// Meant to run once for each grid, as it also makes the connections. What it sets up falls in two
// parts: reading and navigating for every list, and changing for the lists that get past the
// return halfway.
void TFrmPersoon::bindLijst(Rooster* rooster, Familielijst lijst)
{
    rooster->zetVorm(1, 0);
    rooster->zetRekkolom(0);
    rooster->zetAantalRijen(0);
    rooster->zetRijhoogte(NsStyle::rijhoogte());
    rooster->zetBeelden(lijstbeeld);
    rooster->merktAltijd = lijst == Familielijst::partners; // the page beside it is about that partner
    rooster->onTekst = [lijst](int, int rij) {
        return huidigePersoon ? huidigePersoon->rijtekst(lijst, rij) : QString();
    };
    rooster->onSleutel = [lijst](int rij) {
        // The grid may still ask for a row that the present person no longer has; it then gets an
        // empty key.
        if (!huidigePersoon || rij >= huidigePersoon->koppelingen(lijst).aantal())
            return Rooster::Sleutel();
        const ClsPersoonKoppeling& ingang = huidigePersoon->koppelingen(lijst)[rij];
        return sleutelVan(lijst, ingang.persoon.idGet(), ingang.koppeling);
    };
    if (lijst == Familielijst::partners || lijst == Familielijst::kinderen || lijst == Familielijst::ouders)
        rooster->onHint = [lijst](int, int rij) {
            if (!huidigePersoon || alleenLezenModus || rij >= huidigePersoon->koppelingen(lijst).aantal())
                return QString();
            return ClsVertaler::vertaal(u"Gebruik rechtermuisknop voor het ontkoppelen van "_s) +
                   Database->naamVanPersoon(huidigePersoon->koppelingen(lijst)[rij].persoon);
        };
    // Gives 0 when the row holds no person.
    metSamenvatting(rooster, [lijst](int rij) {
        return huidigePersoon && rij < huidigePersoon->koppelingen(lijst).aantal()
                   ? huidigePersoon->koppelingen(lijst)[rij].persoon.idGet()
                   : 0;
    });
    connect(rooster, &Rooster::dubbelGeklikt, this, veilig("TFrmPersoon::GrdDblClick", [this, lijst](int, int rij) {
                if (huidigePersoon && rij >= 0 && rij < huidigePersoon->koppelingen(lijst).aantal())
                    gaNaarPersoon(huidigePersoon->koppelingen(lijst)[rij].persoon.idGet());
            }));
    if (lijst == Familielijst::partners || lijst == Familielijst::kinderen)
        connect(rooster, &Rooster::rijGekozen, this, veilig("TFrmPersoon::GrdSelectCell", [this, lijst](int rij) {
                    // A refresh can itself select rows; without this test that would start a new
                    // choice of partner in the middle of it.
                    if (!huidigePersoon || bezigMetBijwerken)
                        return;
                    // When houdtVast() holds on to the present state, the choice is dropped. The
                    // grid has already moved its selection by then, hence the rebuild.
                    if (houdtVast())
                        return vensterOpbouwen(); // the lists point at the present partner again
                    // Compared afterwards, so that going from one child to another of the same
                    // partner costs no refresh.
                    const int vorige = huidigePersoon->partnerIndex;
                    if (lijst == Familielijst::partners)
                        huidigePersoon->kiesPartner(rij);
                    else
                        huidigePersoon->kiesPartnerVanKind(rij);
                    if (huidigePersoon->partnerIndex != vorige)
                        vensterVernieuwen();
                }));
    // The family and the testimonies can only be viewed and followed: no adding, no delete key and
    // no menu.
    if (lijst == Familielijst::gezin || lijst == Familielijst::getuigenissen)
        return;
    // The invitation appears only if a double click would really add something, by the same test
    // that voegEersteToe makes.
    rooster->onLeeg = [lijst] {
        if (!kanToevoegen(lijst))
            return QString();
        return ClsVertaler::vertaal(lijst == Familielijst::partners   ? u"Dubbelklik om een partner toe te voegen"_s
                                    : lijst == Familielijst::kinderen ? u"Dubbelklik om een kind toe te voegen"_s
                                    : lijst == Familielijst::ouders   ? u"Dubbelklik om een ouder toe te voegen"_s
                                                                      : u"Dubbelklik om een getuige toe te voegen"_s);
    };
    connect(rooster, &Rooster::leegDubbelGeklikt, this,
            veilig("TFrmPersoon::GrdDblClick", [this, lijst] { voegEersteToe(lijst); }));
    connect(rooster, &Rooster::verwijderToets, this,
            veilig("TFrmPersoon::GrdDelete", [this, lijst] { ontkoppel(lijst); }));
    // Connected after the handler for partners and children, and Qt calls handlers in the order of
    // connection. The menu status is thus worked out when the new partner has already been chosen.
    connect(rooster, &Rooster::rijGekozen, this, &TFrmPersoon::menuStatusBijwerken);
    rooster->onMenu = [this, lijst](QMenu& menu) {
        if (!huidigePersoon)
            return;
        veldAfronden(); // the menu is about the rows as they are then
        menuStatusBijwerken();
        vulLijstmenu(&menu, lijst);
    };
}

// The dialog that opens lets the user choose the sex. Beside a father it begins with a mother.
void TFrmPersoon::voegEersteToe(Familielijst lijst)
{
    // Tested again because a double click on the empty grid arrives here even when no invitation
    // was shown.
    if (!kanToevoegen(lijst))
        return;
    if (lijst == Familielijst::partners)
        RelatieNieuw();
    else if (lijst == Familielijst::kinderen)
        koppel(ktKind, true, gsMan);
    else if (lijst == Familielijst::ouders)
        koppel(ktOuder, true, Database->geefBiologischeVader(huidigePersoon->persoonId) ? gsVrouw : gsMan);
    else
        GetuigeNieuw(lijst, true);
}

// What can be done with a list, and what can be said of the link in its current row.
void TFrmPersoon::vulLijstmenu(QMenu* menu, Familielijst lijst)
{
    // A null pointer in the list stands for a separator. The names are those of existing commands,
    // so their state comes from menuStatusBijwerken, which onMenu calls first.
    const auto opdrachten = [&](std::initializer_list<const char*> namen) {
        for (const char* opdracht : namen) {
            if (opdracht)
                menu->addAction(actie(opdracht));
            else
                menu->addSeparator();
        }
    };
    const int rij = familierooster(lijst)->huidigeRij();
    // False for an empty list and when no row is current, for which huidigeRij may be -1.
    const bool heeftRij = rij >= 0 && rij < huidigePersoon->koppelingen(lijst).aantal();
    switch (lijst) {
    case Familielijst::partners:
        opdrachten({"RelatieNieuw", "RelatieKoppelen", "RelatieVerwijderen", nullptr, "_RELALESS"});
        break;
    case Familielijst::kinderen:
        opdrachten({"Zoontoevoegen1", "Dochter1", "KindKoppelen", "KindVerwijderen", nullptr, "_CHILLESS"});
        break;
    case Familielijst::ouders:
        opdrachten({"Vader1", "Moeder1", "VaderKoppelen", "MoederKoppelen", "Ouderverwijderen1"});
        break;
    default: {
        // These items exist only in this menu, which owns them. They set their own enabled state,
        // since no registered command does it for them.
        const auto getuige = [&](const QString& text, bool kan, std::function<void()> doe) {
            QAction* keuze = menu->addAction(ClsVertaler::vertaal(text));
            keuze->setEnabled(kan && !alleenLezenModus);
            connect(keuze, &QAction::triggered, this, veilig("TFrmPersoon::GetuigeNieuw", std::move(doe)));
        };
        getuige(u"Getuige &toevoegen..."_s, true, [this, lijst] { GetuigeNieuw(lijst, true); });
        getuige(u"Getuige &koppelen..."_s, true, [this, lijst] { GetuigeNieuw(lijst, false); });
        getuige(u"Getuige &ontkoppelen..."_s, heeftRij, [this, lijst] { ontkoppel(lijst); });
    }
    }
    // Everything below changes the link in the current row, so it needs a row and the right to
    // write.
    if (!heeftRij || alleenLezenModus)
        return;
    if (lijst == Familielijst::partners)
        vulRelatievormen(menu->addMenu(ClsVertaler::vertaal(u"&Relatievorm"_s)));
    if (lijst == Familielijst::kinderen || lijst == Familielijst::partners)
        vulVolgorde(menu, lijst, rij);
    vulKwalificaties(menu, lijst, rij);
}

namespace
{
// A group of choices of which one holds. Each has its first letter for a key, unless it marks another.
template <class Kies> void vulKeuzen(QMenu* keuzen, const QStringList& teksten, int huidige, Kies kies)
{
    // The position of a text is also its stored value: kies gets i, and huidige is compared with
    // it. Changing the order of the texts would therefore change the meaning of saved data. A
    // huidige outside the range leaves all choices unchecked.
    for (int i = 0; i < teksten.size(); ++i) {
        QAction* keuze =
            keuzen->addAction((teksten[i].contains(u'&') ? QString() : u"&"_s) + ClsVertaler::vertaal(teksten[i]));
        keuze->setCheckable(true);
        keuze->setChecked(i == huidige);
        keuze->setEnabled(!alleenLezenModus);
        // Not to the menu: that forgets a choice which gets another place in it.
        QObject::connect(keuze, &QAction::triggered, keuze, veilig("TFrmPersoon::KeuzeClick", [kies, i] { kies(i); }));
    }
}
} // namespace

void TFrmPersoon::vulRelatievormen(QMenu* menu)
{
    // Emptied first, so that the same menu can be filled again for another partner.
    menu->clear();
    if (!huidigePersoon || huidigePersoon->partnerIndex < 0)
        return;
    const int vorm = int(huidigePersoon->relaties[std::size_t(huidigePersoon->partnerIndex)].record.typeGet());
    vulKeuzen(menu,
              {u"Huwelijk"_s, u"Geregistreerd &partnerschap"_s, u"Samenleven"_s, u"Relatie"_s, u"Geen relatie"_s,
               u"Onbekende relatievorm"_s},
              vorm, [this](int nieuw) {
                  // Pending input is stored before the form of the relation changes, because the
                  // refresh afterwards reloads the fields.
                  veldVastleggen();
                  // False means that the form was not changed, so neither a refresh nor a change
                  // of tab follows.
                  if (!huidigePersoon->wijzigRelatievorm(unsigned(nieuw)))
                      return;
                  vensterVernieuwen();
                  if (PreferencesScreenMain.AutomaticTab && nieuw != rvGeenRelatie)
                      ui->PageMain->setCurrentWidget(ui->TabPersHuwelijk);
              });
    // Looking it up by number works only here, while the order of the menu still equals the order
    // of the texts. Moving the row afterwards does no harm, as each choice carries its own number.
    QAction* geen = menu->actions().at(rvGeenRelatie); // this row is set apart from the real forms
    menu->removeAction(geen);
    menu->addSeparator();
    menu->addAction(geen);
}

// The order of the user. Children move in it one place at a time.
void TFrmPersoon::vulVolgorde(QMenu* menu, Familielijst lijst, int rij)
{
    const bool vanKinderen = lijst == Familielijst::kinderen;
    const QString code = vanKinderen ? u"_CHILSORT"_s : u"_RELASORT"_s;
    const bool eigen = huidigePersoon->veldVlag(code);
    QAction* keuze = menu->addAction(ClsVertaler::vertaal(u"&Eigen volgorde"_s));
    keuze->setCheckable(true);
    keuze->setChecked(eigen);
    connect(keuze, &QAction::triggered, this, veilig("TFrmPersoon::VolgordeClick", [this, code, vanKinderen](bool aan) {
                // The two lists differ when the choice is switched off: for children
                // vergeetKindvolgorde is called, for partners only the flag is cleared. Switching
                // on saves an order in both cases.
                if (vanKinderen)
                    aan ? huidigePersoon->bewaarKindvolgorde() : huidigePersoon->vergeetKindvolgorde();
                else if (aan)
                    huidigePersoon->bewaarPartnervolgorde();
                else
                    huidigePersoon->zetVlag(code, false);
                vensterVernieuwen();
            }));
    // Moving makes sense only within an order of the user's own; partners have no such commands.
    if (!vanKinderen || !eigen)
        return;
    for (const auto& [text, stap] : {std::pair{u"Om&hoog"_s, -1}, std::pair{u"Om&laag"_s, 1}}) {
        QAction* verplaats = menu->addAction(ClsVertaler::vertaal(text));
        // Keeps the target within the list. With three children, row 0 cannot go up (-1) and row 2
        // cannot go down (3), while row 1 can do both.
        verplaats->setEnabled(rij + stap >= 0 && rij + stap < huidigePersoon->kinderen.aantal());
        connect(verplaats, &QAction::triggered, this, veilig("TFrmPersoon::VerplaatsClick", [this, rij, stap = stap] {
                    huidigePersoon->verplaatsKind(rij, stap);
                    vensterVernieuwen();
                }));
    }
}

void TFrmPersoon::vulKwalificaties(QMenu* menu, Familielijst lijst, int rij)
{
    // A copy, because the handlers run later and the lists may have been rebuilt by then. The
    // caller guarantees that rij exists.
    const ClsKoppelingRecord koppeling = huidigePersoon->koppelingen(lijst)[rij].koppeling;
    menu->addSeparator();
    vulKeuzen(menu->addMenu(ClsVertaler::vertaal(u"&Betrouwbaarheid"_s)),
              {u"Zeker"_s, u"Waarschijnlijk"_s, u"Twijfelachtig"_s, u"Onbetrouwbaar"_s}, int(koppeling.betrouwbaarheid),
              [this, koppeling](int nieuw) {
                  // The captured link stays as it was; only the copy gets the new value, which is
                  // the position in the four texts above.
                  ClsKoppelingRecord gewijzigd = koppeling;
                  gewijzigd.betrouwbaarheid = std::uint32_t(nieuw);
                  Database->wijzigBetrouwbaarheid(gewijzigd);
                  vensterVernieuwen();
              });
    // The kinds below are for parenthood and witnesses, so a partner has reliability only.
    if (lijst == Familielijst::partners)
        return;
    // The position in the chosen list is the value of subsoort. The same number thus means
    // something else in each list: 1 is Adoptie for a parent or child, Doop for a witness of a
    // birth and Begrafenis for a witness of a death.
    const QStringList soorten =
        !isGetuigenlijst(lijst) ? QStringList{u"Biologisch"_s, u"Adoptie"_s, u"Pleeg"_s, u"Stief"_s, u"Wettig"_s}
        : lijst == Familielijst::geboortegetuigen    ? QStringList{u"Aangifte"_s, u"Doop"_s}
        : lijst == Familielijst::overlijdensgetuigen ? QStringList{u"Aangifte"_s, u"Begrafenis"_s}
                                                     : QStringList{u"Burgerlijk"_s, u"Kerkelijk"_s, u"Ondertrouw"_s};
    vulKeuzen(menu->addMenu(ClsVertaler::vertaal(u"&Soort"_s)), soorten, koppeling.subsoort,
              [this, koppeling, lijst](int nieuw) {
                  // Choosing the present kind again would only cause a needless write and refresh.
                  if (nieuw == koppeling.subsoort)
                      return;
                  ClsKoppelingRecord gewijzigd = koppeling;
                  // The record still carries the old subsoort here, and the new one goes along
                  // separately. A change of parenthood can be refused, and then nothing is
                  // refreshed.
                  if (isGetuigenlijst(lijst))
                      Database->wijzigKoppeling(gewijzigd, nieuw);
                  else if (!Database->wijzigOuderschap(koppeling, nieuw))
                      return;
                  herstelReferentiepersoon(); // ancestors are parents by birth
                  vensterVernieuwen();
                  // For a witness the subsoort is part of the key. After a change from 0 to 1 the
                  // row is no longer "5 2 0" but "5 2 1", so the selection can only be put back
                  // with the new value, and only after the refresh has filled the list.
                  gewijzigd.subsoort = nieuw;
                  familierooster(lijst)->kies(sleutelVan(lijst, koppeling.id2, gewijzigd));
              });
}
