/*
 * Builds the HTML text for the rows of the window's lists of linked persons. A list kind selects
 * one of the window's collections, the row number selects a link in it, and the text is put
 * together from symbols, an optional family number, an optional bracketed mark and the person.
 * Testimonies take another path: they show the event that was witnessed. Nothing here changes the
 * window, but the collections, the relations and the index of the selected partner must belong
 * together before a row is asked for.
 */
#include "clsPersoonHoofdvenster.h"
#include "database/clsDatabase.h"
#include "database/nsLijstHelper.h"
#include "dates/clsDatum.h"
#include "services/clsVertaler.h"
#include <algorithm>
#include <array>

using namespace Qt::StringLiterals;

namespace
{
// What a witness link says of its event.
constexpr int aangifte = 0, kerkelijk = 1, ondertrouw = 2;

// An empty word gives an empty string instead of "[] ", so callers can append the result without
// testing it. The trailing space separates the mark from what follows.
QString merk(const QString& woord)
{
    return woord.isEmpty() ? QString() : u'[' + ClsVertaler::vertaal(woord) + u"] "_s;
}

// The name is escaped because it ends up inside HTML. The closing tag here belongs to the colour
// prefix, so the two must stay together.
QString gekleurdeNaam(const ClsPersoon& persoon)
{
    return NsLijstHelper::kleurHtml(persoon) + Database->naamVanPersoon(persoon).toHtmlEscaped() + u"</FONT>"_s;
}
} // namespace

// Returns a reference into the window, so a row text always sees the present contents. The
// witnesses of a relation depend on which partner is selected.
const ClsPersoonKoppelingen& ClsPersoonHoofdvenster::koppelingen(Familielijst soort) const
{
    switch (soort) {
    case Familielijst::ouders:
        return ouders;
    case Familielijst::partners:
        return partners;
    case Familielijst::kinderen:
        return kinderen;
    case Familielijst::gezin:
        return gezin;
    case Familielijst::geboortegetuigen:
        return geboortegetuigen;
    case Familielijst::relatiegetuigen:
        return huidigeRelatieGetuigen();
    case Familielijst::overlijdensgetuigen:
        return overlijdensgetuigen;
    // Breaks out so that the return below serves this list and also gives the function a result
    // after the switch.
    case Familielijst::getuigenissen:
        break;
    }
    return getuigenissen;
}

QString ClsPersoonHoofdvenster::rijtekst(Familielijst soort, int rij) const
{
    const ClsPersoonKoppelingen& lijst = koppelingen(soort);
    // A row outside the list gives an empty text.
    if (rij < 0 || rij >= lijst.aantal())
        return {};
    const ClsPersoonKoppeling& ingang = lijst[rij];
    const QString voor = NsLijstHelper::koppelingSymbolenHtml(ingang.persoon, ingang.koppeling);
    if (soort == Familielijst::getuigenissen)
        return voor + gebeurtenismerk(ingang) + gebeurtenisCel(ingang) +
               NsLijstHelper::symbolenHtml(ingang.persoon, false);

    // The value for the family list, which reaches the default branch below.
    int modus = NsLijstHelper::gezin;
    QString extra;
    switch (soort) {
    case Familielijst::ouders:
        modus = NsLijstHelper::ouder;
        break;
    case Familielijst::partners:
        modus = NsLijstHelper::partner;
        // Numbers partners only when there are children whose marks refer to them. Row 0 becomes
        // "(1) ", the same count from one that gezinsmerk uses.
        if (!kinderen.isLeeg() && !eenGezin())
            extra = u"(%1) "_s.arg(rij + 1);
        break;
    case Familielijst::kinderen:
        modus = NsLijstHelper::kind;
        if (!eenGezin())
            extra = gezinsmerk(ingang);
        break;
    case Familielijst::geboortegetuigen:
        modus = NsLijstHelper::getuigeGeboorte;
        break;
    case Familielijst::relatiegetuigen:
        modus = NsLijstHelper::getuigeRelatie;
        break;
    case Familielijst::overlijdensgetuigen:
        modus = NsLijstHelper::getuigeOverlijden;
        break;
    default:
        break;
    }
    // For lists without witnesses getuigemerk returns an empty string, so it can be added for all
    // of them.
    return voor + NsLijstHelper::persoonHtml(persoon, ingang.persoon, ingang.koppeling, modus,
                                             extra + getuigemerk(soort, ingang.koppeling.subsoort), -1);
}

// The children need no mark: they are all of this person and one partner.
bool ClsPersoonHoofdvenster::eenGezin() const
{
    // No partners counts as one family, two or more never do. With exactly one, each child must
    // have that partner as other parent, in the same kind of parenthood as this person; without
    // children that holds too.
    if (partners.aantal() != 1)
        return partners.isLeeg();
    return std::all_of(kinderen.begin(), kinderen.end(), [&](const ClsPersoonKoppeling& kind) {
        return kind.andereOuder == partners[0].persoon.idGet() &&
               kind.andereOuderSoort == static_cast<std::uint32_t>(kind.koppeling.subsoort);
    });
}

// Which partner the child is of, and how, when that differs.
QString ClsPersoonHoofdvenster::gezinsmerk(const ClsPersoonKoppeling& kind) const
{
    // Indexed by the number in andereOuderSoort, so the order matters: 1 gives " adoptie". The
    // leading space separates the word from the partner number.
    static constexpr std::array soorten = {u" biologisch", u" adoptie", u" pleeg", u" stief", u" wettig"};
    const int partner = partnerVanKind(kind);
    QString soort;
    // The kind is added only if the child hangs on another relation than the partner's and the two
    // parenthoods differ. The last test keeps the index inside the array.
    if (partner >= 0 && partners[partner].koppeling.relatieId != kind.koppeling.relatieId &&
        kind.andereOuderSoort != static_cast<std::uint32_t>(kind.koppeling.subsoort) &&
        kind.andereOuderSoort < soorten.size())
        soort = vertaald(soorten[kind.andereOuderSoort]);
    return u'(' + QString::number(partner + 1) + soort + u") "_s;
}

// The meaning of soort depends on the list: 0 is a registration, or the civil ceremony for a
// relation; other values are read per list.
QString ClsPersoonHoofdvenster::getuigemerk(Familielijst lijst, int soort) const
{
    switch (lijst) {
    case Familielijst::geboortegetuigen:
        return merk(soort == aangifte ? u"aangifte"_s : u"doop"_s);
    case Familielijst::overlijdensgetuigen:
        return merk(soort == aangifte                             ? u"aangifte"_s
                    : persoon.begrafenistypeGet() == btGecremeerd ? u"crematie"_s
                                                                  : u"begrafenis"_s);
    case Familielijst::relatiegetuigen:
        // Needs partnerIndex to point at a loaded relation. A registered partnership gets no mark
        // here.
        if (soort == aangifte)
            return relaties[std::size_t(partnerIndex)].record.typeGet() == rvGeregistreerdPartnerschap
                       ? QString()
                       : merk(u"burgerlijk"_s);
        return merk(soort == kerkelijk ? u"kerkelijk"_s : soort == ondertrouw ? u"ondertrouw"_s : QString());
    default:
        return {};
    }
}

QString ClsPersoonHoofdvenster::gebeurtenismerk(const ClsPersoonKoppeling& getuigenis) const
{
    const int soort = getuigenis.koppeling.subsoort;
    switch (getuigenis.koppeling.typeGet()) {
    case ktHuwelijkGetuigd:
        return merk(soort == aangifte    ? u"burgerlijk huwelijk"_s
                    : soort == kerkelijk ? u"kerkelijk huwelijk"_s
                                         : u"ondertrouw"_s);
    case ktPartnerschapGetuigd:
        return merk(u"geregistreerd partner"_s);
    case ktGeboorteGetuigd:
        return merk(soort == aangifte ? u"geboorte-aangifte"_s : u"doop"_s);
    // Looks at the burial type of the person in the testimony, whereas getuigemerk looks at the
    // person shown in the window.
    case ktOverlijdenGetuigd:
        return merk(soort == aangifte                                        ? u"overlijdensaangifte"_s
                    : getuigenis.persoon.begrafenistypeGet() == btGecremeerd ? u"crematie"_s
                                                                             : u"begrafenis"_s);
    default:
        return {};
    }
}

// "Jan Berg en Anna Bakker, 03-06-1875"
QString ClsPersoonHoofdvenster::gebeurtenisCel(const ClsPersoonKoppeling& getuigenis) const
{
    const ClsPersoon& wie = getuigenis.persoon;
    // Without a known person there is no name to show, and the date is left out too.
    if (wie.idGet() == 0)
        return ClsVertaler::vertaal(u"Onbekend"_s);
    QString cel = gekleurdeNaam(wie);
    const int type = getuigenis.koppeling.typeGet();
    // The testimony holds one of the two partners. The other is found among that person's partners
    // by the same relation number, and is left out if unknown.
    if (type == ktHuwelijkGetuigd || type == ktPartnerschapGetuigd) {
        ClsPersoonKoppelingen vanWie;
        Database->zoekGekoppeldePersonen(wie.idGet(), ktPartner, wie.partnersGesorteerdGet(), vanWie);
        for (const ClsPersoonKoppeling& partner : vanWie)
            if (partner.koppeling.relatieId == getuigenis.koppeling.relatieId && partner.persoon.idGet()) {
                cel += u' ' + ClsVertaler::vertaal(u"en"_s) + u' ' + gekleurdeNaam(partner.persoon);
                break;
            }
    }
    // Date 0 means no date, and then the comma is dropped as well.
    const std::uint32_t datum = getuigenis.gebeurtenisdatum(*Database);
    return datum ? cel + u", "_s + ClsDatum(datum).datumNaarHtml() : cel;
}
