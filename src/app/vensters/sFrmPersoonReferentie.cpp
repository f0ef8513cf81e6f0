/*
 * Numbers the tree from one reference person, whose id is kept in the tree's properties, with 0
 * for nobody. Choosing somebody and clearing the choice both wipe the numbers in the list and then
 * report the list as changed. Restoring takes the stored id and goes through one of those same two
 * paths, unless the id is 0. The menu commands record the field being edited before they do their
 * work.
 */
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/nsEigenschappen.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "sFrmPersoon.h"

void TFrmPersoon::maakReferentiepersoon(const ClsPersoon& persoon)
{
    auto& referentie = NsEigenschappen::waarden.Reference;
    // Only another person marks the tree as changed and saves the properties. When the stored
    // reference is restored the ids are equal, so the numbers are worked out anew without a change
    // to save.
    if (referentie != static_cast<int>(persoon.idGet())) {
        referentie = static_cast<int>(persoon.idGet());
        Database->gewijzigd = true;
        Database->bewaarEigenschappen();
    }
    Database->personenlijst.wisNummers();
    ClsPersoon zonderNummer = persoon; // whoever has a number already is passed over
    // The argument may have been copied before wisNummers ran and still hold its old number, and
    // then the walk would pass over its own starting point.
    zonderNummer.wisNummering();
    Database->nummerVoorouders(zonderNummer, -1);
    Database->nummerNakomelingen(zonderNummer, -1);
    Database->meldPersonenlijstGewijzigd();
}

void TFrmPersoon::herstelReferentiepersoon()
{
    const auto id = static_cast<std::uint32_t>(NsEigenschappen::waarden.Reference);
    const ClsPersoon persoon = Database->geefPersoon(id);
    // An id of 0 in the answer means that the stored person was not found.
    if (persoon.idGet() != 0) {
        maakReferentiepersoon(persoon);
        return;
    }
    if (id == 0)
        return; // nobody has a number
    // The stored id belongs to nobody any more, so it goes back to 0 and no number stays behind.
    wisReferentiepersoon();
}

void TFrmPersoon::wisReferentiepersoon()
{
    NsEigenschappen::waarden.Reference = 0;
    Database->personenlijst.wisNummers();
    Database->meldPersonenlijstGewijzigd();
}

void TFrmPersoon::bouwReferentie()
{
    const auto maak = [](TFrmPersoon& venster) {
        // This comes before geefKopie, so that the copy is taken after the typed text has been
        // recorded.
        venster.veldVastleggen();
        venster.maakReferentiepersoon(Database->personenlijst.geefKopie(huidigePersoon->persoonId));
        venster.vensterVernieuwen();
    };
    const auto hefOp = [](TFrmPersoon& venster) {
        venster.veldVastleggen();
        venster.wisReferentiepersoon();
        // Marking and saving happen here and not in wisReferentiepersoon, because
        // herstelReferentiepersoon calls that too.
        Database->gewijzigd = true;
        Database->bewaarEigenschappen();
        venster.vensterVernieuwen();
    };
    voegMenuToe("Referentiepersoon2", u"&Referentiepersoon", "MenuPersoon", nullptr);
    voegOpdrachtenToe("Referentiepersoon2", nullptr,
                      {{"ActPersoonReferentieSet", u"&Maak referentiepersoon", "Ctrl+R", "referentie", maak,
                        [](const Toestand& s) { return s.huidig && !s.alleenLezen; }},
                       {"ActReferentieOpheffen", u"&Referentie opheffen", "Ctrl+Alt+R", nullptr, hefOp,
                        [](const Toestand& s) { return s.referentie && !s.alleenLezen; }}});
}
