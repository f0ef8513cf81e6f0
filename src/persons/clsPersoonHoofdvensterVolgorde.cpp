#include "clsPersoonHoofdvenster.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "storage/clsBestandMetIndexrecords.h"
#include <utility>

// The place of a child or partner is a number on the link. Of a child both parents have it, so that the family has one
// order.

void ClsPersoonHoofdvenster::bewaarKindvolgorde()
{
    const ClsIndexbestand::Bundel samen(Database->koppelingen);
    zetVlag(u"_CHILSORT", true);
    for (int i = 0; i < kinderen.aantal(); ++i) {
        zetVolgorde(kinderen[i], kinderen[i].persoon.idGet());
        kopieerKindvolgorde(i);
    }
    Database->koppelingen.bewaarIndexbestand(false);
}

void ClsPersoonHoofdvenster::vergeetKindvolgorde()
{
    zetVlag(u"_CHILSORT", false);
    for (int i = 0; i < kinderen.aantal(); ++i)
        zetKindvolgordeAndereOuder(i, false);
}

void ClsPersoonHoofdvenster::bewaarPartnervolgorde()
{
    const ClsIndexbestand::Bundel samen(Database->koppelingen);
    zetVlag(u"_RELASORT", true);
    for (int i = 0; i < partners.aantal(); ++i)
        zetVolgorde(partners[i], static_cast<std::uint32_t>(i + 1));
    Database->koppelingen.bewaarIndexbestand(false);
}

void ClsPersoonHoofdvenster::verplaatsKind(int positie, int richting)
{
    const int buur = positie + richting;
    if (positie < 0 || positie >= kinderen.aantal() || buur < 0 || buur >= kinderen.aantal())
        return;
    {
        const ClsIndexbestand::Bundel samen(Database->koppelingen);
        const std::uint32_t eigen = kinderen[positie].koppeling.volgorde;
        zetVolgorde(kinderen[positie], kinderen[buur].koppeling.volgorde);
        zetVolgorde(kinderen[buur], eigen);
        kopieerKindvolgorde(buur);
        kopieerKindvolgorde(positie);
        Database->koppelingen.bewaarIndexbestand(false);
    }
    laadKinderen();
}

void ClsPersoonHoofdvenster::zetKindvolgordeAndereOuder(int positie, bool aan)
{
    const ClsPersoon oud = Database->personenlijst.geefKopie(andereOuderVan(kinderen[positie]));
    if (oud.idGet() == 0)
        return;
    ClsPersoon nieuw = oud;
    nieuw.kinderenGesorteerdSet(aan);
    Database->schrijfPersoon(oud, nieuw, true);
}

void ClsPersoonHoofdvenster::kopieerKindvolgorde(int positie)
{
    zetKindvolgordeAndereOuder(positie, true);
    const ClsPersoonKoppeling& kind = kinderen[positie];
    ClsPersoonKoppeling vanAnder;
    vanAnder.koppeling = Database->zoekKoppeling(andereOuderVan(kind), kind.persoon.idGet(), ktKind);
    if (vanAnder.koppeling.id1)
        zetVolgorde(vanAnder, kind.koppeling.volgorde);
}

// The parent of the same kind and the other sex; 0 without one.
std::uint32_t ClsPersoonHoofdvenster::andereOuderVan(const ClsPersoonKoppeling& kind) const
{
    return Database->geefOuder(kind.persoon.idGet(), kind.koppeling.subsoort, persoon.geslachtGet() == 1 ? 0 : 1, 0);
}

void ClsPersoonHoofdvenster::zetVolgorde(ClsPersoonKoppeling& ingang, std::uint32_t volgorde)
{
    ingang.koppeling.volgorde = volgorde;
    auto& index = Database->koppelingen;
    const clsLock vast(index.bestandsmutex);
    const std::int32_t plaats =
        index.bepaalPositieInIndexbestand(ingang.koppeling, &ClsDatabase::vergelijkKoppelingrecords);
    if (plaats >= 0)
        index[static_cast<std::uint32_t>(plaats)].volgorde = volgorde;
}
