/*
 * Decides which of two linked persons comes first, for the sort orders that need more than a
 * person id. Most orders build a row of signed differences, the most important first, and eerder
 * turns that row into a yes or no. The small helpers each yield one such difference, and several
 * orders share them. The whole row is worked out before eerder looks at it, so later keys cost
 * their database reads even when the first one already decides.
 */
#include "database/records/clsPersoonKoppelingVergelijk.h"
#include "database/clsDatabase.h"
#include "database/records/clsRelatieRecord.h"
#include "dates/nsDatum.h"
#include "services/nsKwistel.h"
#include "services/nsStringtool.h"
#include "services/sorteer.h"
#include "storage/clsBestandMetTekstrecords.h"

namespace
{
// The first difference decides.
bool eerder(std::initializer_list<int> verschillen)
{
    // Zero means equal and passes the decision on: {0, -1, 5} gives true, {0, 2, -1} gives false,
    // and a row of zeros gives false, as a sort requires for equal elements.
    const auto eerste =
        std::find_if(verschillen.begin(), verschillen.end(), [](int verschil) { return verschil != 0; });
    return eerste != verschillen.end() && *eerste < 0;
}

int vergelijkGeboorte(const ClsPersoon& a, const ClsPersoon& b)
{
    return NsDatum::vergelijkDatums(a.geboortevolgorde(), b.geboortevolgorde());
}

int vergelijkGeboortetijd(const ClsPersoon& a, const ClsPersoon& b)
{
    // The packed times are compared as signed numbers, so a value with the top bit set counts as
    // negative.
    return oplopend(std::int32_t(a.geboortetijdGet()), std::int32_t(b.geboortetijdGet()));
}

int vergelijkOverlijden(const ClsPersoon& a, const ClsPersoon& b)
{
    return NsDatum::vergelijkDatums(a.overlijdensvolgorde(), b.overlijdensvolgorde());
}

int vergelijkId(const ClsPersoon& a, const ClsPersoon& b)
{
    return oplopend(a.idGet(), b.idGet());
}

int vergelijkAchternaam(const ClsDatabase& boom, const ClsPersoon& a, const ClsPersoon& b)
{
    const auto naam = [&](const ClsPersoon& persoon) { return boom.achternamen.leesTekst(persoon.achternaamGet()); };
    // The same text number means the same surname, which saves reading two texts.
    return a.achternaamGet() == b.achternaamGet()
               ? 0
               : NsStringtool::vergelijk(naam(a), naam(b), NsStringtool::zonderHoofdletters);
}

// Where the filter applies, dates are hidden; partners still stand in their true order.
std::uint32_t relatiedatum(const ClsDatabase& boom, const ClsPersoonKoppeling& partner)
{
    if (Privacystatus::huidige() != pfsToepassen)
        return partner.relatieDatum;
    ClsRelatieRecord relatie;
    boom.leesRelatie(partner.koppeling.relatieId, partner.koppeling.id1, partner.koppeling.id2, relatie, false);
    // The civil date goes before the church date, and the banns count only when both are 0. With
    // no date at all the result is 0.
    for (const std::uint32_t datum : {relatie.burgerlijkDatum, relatie.kerkelijkDatum})
        if (datum)
            return datum;
    return relatie.ondertrouwDatum;
}
} // namespace

bool ClsPersoonKoppelingVergelijk::vergelijk(const ClsPersoonKoppeling& a, const ClsPersoonKoppeling& b) const
{
    const ClsPersoon &p = a.persoon, &q = b.persoon;
    // Only the type of a selects the keys, so a list must hold links of one type; with mixed types
    // the answers for (a, b) and (b, a) could rest on different keys. Types 4 and 5 use the
    // default order, although verwantschapswoord names them as parents.
    switch (a.koppeling.type) {
    case ktPartner:
        return eerder({NsDatum::vergelijkDatums(relatiedatum(boom, a), relatiedatum(boom, b)),
                       oplopend(a.koppeling.relatieId, b.koppeling.relatieId)});
    case ktOuder:
        // The sexes are passed in reverse, which makes that key descending: within one kind, not
        // known (2) comes first, then man (1), then woman (0).
        return eerder(
            {oplopend(a.koppeling.subsoort, b.koppeling.subsoort), oplopend(q.geslachtGet(), p.geslachtGet())});
    case ktKind:
        // The id comes last, so two different children never tie, even twins without a birth time.
        return eerder({vergelijkGeboorte(p, q), vergelijkGeboortetijd(p, q), vergelijkId(p, q)});
    default:
        return eerder({vergelijkGeboorte(p, q), vergelijkGeboortetijd(p, q), vergelijkOverlijden(p, q),
                       vergelijkAchternaam(boom, p, q), vergelijkId(p, q)});
    }
}

bool ClsPersoonKoppelingVergelijkGebeurtenisdatum::vergelijk(const ClsPersoonKoppeling& a,
                                                             const ClsPersoonKoppeling& b) const
{
    // Both event dates are looked up in the database again at every comparison; they are not kept
    // in the link.
    return eerder({NsDatum::vergelijkDatums(a.gebeurtenisdatum(boom), b.gebeurtenisdatum(boom)),
                   vergelijkGeboorte(a.persoon, b.persoon), vergelijkOverlijden(a.persoon, b.persoon),
                   vergelijkId(a.persoon, b.persoon)});
}

bool ClsPersoonKoppelingVergelijkGebruiker::vergelijk(const ClsPersoonKoppeling& a, const ClsPersoonKoppeling& b)
{
    return a.koppeling.volgorde < b.koppeling.volgorde;
}

bool ClsPersoonKoppelingVergelijkGezin::vergelijk(const ClsPersoonKoppeling& a, const ClsPersoonKoppeling& b)
{
    // The same keys as for children in the general order, but without looking at the link type or
    // needing the database.
    return eerder({NsDatum::vergelijkDatums(a.persoon.geboortevolgorde(), b.persoon.geboortevolgorde()),
                   vergelijkGeboortetijd(a.persoon, b.persoon), vergelijkId(a.persoon, b.persoon)});
}

bool ClsPersoonKoppelingVergelijkRelatie::vergelijk(const ClsPersoonKoppeling& a, const ClsPersoonKoppeling& b)
{
    const ClsKoppelingRecord &k = a.koppeling, &l = b.koppeling;
    // id1 is no key, so links that differ only there count as equal.
    return eerder({oplopend(k.relatieId, l.relatieId), oplopend(k.type, l.type), oplopend(k.id2, l.id2),
                   oplopend(k.subsoort, l.subsoort)});
}
