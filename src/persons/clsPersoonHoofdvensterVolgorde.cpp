#include "clsPersoonHoofdvenster.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/records/clsPersoonKoppelingVergelijk.h"
#include "platform/metreden.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "storage/clsBestandMetIndexrecords.h"
#include <algorithm>

// The place of a child or partner is a number on the link. Of a child both parents have it, so that the family has one
// order.

namespace
{
// All places with one save.
template <class Zet> void bewaarVolgorde(Zet zet)
{
    auto& index = Database->koppelingen;
    {
        const ClsIndexbestand::Bundel samen(index);
        zet();
        index.bewaarIndexbestand(false);
    }
    if (!index.isBewaard())
        toonFout(metReden(vertaald(u"Kwistel kan het record niet schrijven."), index.schrijffout()));
}
} // namespace

void ClsPersoonHoofdvenster::bewaarKindvolgorde()
{
    zetVlag(u"_CHILSORT", true);
    kinderen.sorteer(ClsPersoonKoppelingVergelijkPersoon());
    nummerKinderen();
}

void ClsPersoonHoofdvenster::vergeetKindvolgorde()
{
    zetVlag(u"_CHILSORT", false);
    for (int i = 0; i < kinderen.aantal(); ++i)
        zetKindvolgordeAndereOuder(i, false);
}

void ClsPersoonHoofdvenster::bewaarPartnervolgorde()
{
    zetVlag(u"_RELASORT", true);
    bewaarVolgorde([this] {
        for (int i = 0; i < partners.aantal(); ++i)
            zetVolgorde(partners[i], static_cast<std::uint32_t>(i + 1));
    });
}

void ClsPersoonHoofdvenster::verplaatsKind(int positie, int richting)
{
    const int buur = positie + richting;
    if (positie < 0 || positie >= kinderen.aantal() || buur < 0 || buur >= kinderen.aantal())
        return;
    std::swap(kinderen[positie], kinderen[buur]);
    nummerKinderen();
    laadKinderen();
}

// The places are the numbers of the children themselves, so that one who is added later has a place of its own. All are
// given anew: a parent who joined the family later has other ones.
void ClsPersoonHoofdvenster::nummerKinderen()
{
    std::vector<std::uint32_t> nummers;
    for (const ClsPersoonKoppeling& kind : kinderen)
        nummers.push_back(kind.persoon.idGet());
    std::sort(nummers.begin(), nummers.end());
    bewaarVolgorde([&] {
        for (int i = 0; i < kinderen.aantal(); ++i) {
            zetVolgorde(kinderen[i], nummers[std::size_t(i)]);
            kopieerKindvolgorde(i);
        }
    });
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
    return Database->geefOuder(kind.persoon.idGet(), kind.koppeling.subsoort, persoon.geslachtGet() == gsMan ? 0 : 1,
                               0);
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
