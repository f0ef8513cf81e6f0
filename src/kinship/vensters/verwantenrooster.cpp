/*
 * Gives grids a common look and turns persons and entries of a line into the text or HTML of a
 * cell. The functions for persons read through lees(), which falls back on an empty person when no
 * tree is open, so a grid can still be drawn then.
 */
#include "kinship/vensters/verwantenrooster.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "database/nsLijstHelper.h"
#include "kinship/clsAfstammingsLijst.h"
#include "lists/vensters/lijstbeelden.h"
#include "persons/vensters/zweefsamenvatting.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/veilig.h"
#include "services/nsStringtool.h"
#include "services/vensters/nsStyle.h"

using namespace Qt::StringLiterals;

namespace
{
ClsPersoon lees(std::uint32_t persoonId)
{
    return Database ? Database->geefPersoon(persoonId) : ClsPersoon();
}
} // namespace

void Verwantenrooster::richtIn(Rooster* rooster, int kolommen)
{
    // The single row is the heading; callers add the others once they know how many there are.
    rooster->zetVorm(kolommen, 1);
    rooster->zetRekkolom(kolommen - 1);
    rooster->zetRijhoogte(NsStyle::rijhoogte());
    rooster->zetBeelden(lijstbeeld);
}

void Verwantenrooster::metPersonen(Rooster* rooster, const std::function<std::uint32_t(int)>& persoonOp)
{
    metSamenvatting(rooster, persoonOp);
    // The lambda keeps its own copy of `persoonOp`, because the connection lasts as long as the
    // grid.
    QObject::connect(rooster, &Rooster::dubbelGeklikt, rooster,
                     veilig("Verwantenrooster::dubbelGeklikt", [persoonOp](int, int rij) {
                         if (const std::uint32_t id = persoonOp(rij))
                             Q_EMIT boomsignalen().toonPersoonGevraagd(id);
                     }));
}

QString Verwantenrooster::lijnbeeld(const ClsAfstammingsLijst& lijn, int i)
{
    return NsLijstHelper::beeldHtml(i == 0 ? lbReferentie : lijn.kwartierLijstIcoon(i));
}

QString Verwantenrooster::omschrijving(std::uint32_t persoonId)
{
    const ClsPersoon persoon = lees(persoonId);
    // The id is tested first: Database may be used only when a person was really found.
    return persoon.idGet() ? Database->geefPersoonOmschrijving(persoon, false, false) : QString();
}

QString Verwantenrooster::persoonHtml(std::uint32_t persoonId)
{
    const ClsPersoon persoon = lees(persoonId);
    if (persoon.idGet() == 0)
        return {};
    // Only the description is escaped; the symbols are HTML already.
    return NsStringtool::naarHtml(Database->geefPersoonOmschrijving(persoon, false, false)) +
           NsLijstHelper::symbolenHtml(persoon, false);
}

QString Verwantenrooster::kleurHtml(std::uint32_t persoonId)
{
    return NsLijstHelper::kleurHtml(lees(persoonId));
}
