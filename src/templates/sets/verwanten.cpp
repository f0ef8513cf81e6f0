/*
 * Fills a set of persons with somebody's relatives and witnesses. The public functions have the
 * database look up the links of one type and hand them to the local voegToe, which makes an
 * element of each link. A small function per kind of relative then fills in the token for the kind
 * of link, where there is one, and decides whether the element is wanted. Finding nobody is no
 * error: the answer is srToegevoegd then too.
 */
#include "templates/sets/verwanten.h"
#include "database/recordbestanden.h"
#include "templates/nsSjabloonParserHelper.h"

namespace NsSjabloonParserHelper
{
namespace
{
// `neem` completes an element and tells whether it is wanted.
template <class Neem>
eSetresultaat voegToe(const ClsPersoonKoppelingen& gevonden, ClsSjabloonSetPersonen& set, Neem neem)
{
    for (const ClsPersoonKoppeling& ingang : gevonden) {
        ClsSjabloonPersoonData element(ingang.persoon);
        element.koppeling = ingang.koppeling;
        // Links without a person are dropped before `neem` sees them, so `neem` can count on a
        // real id.
        if (element.idGet() == 0 || !neem(ingang, element))
            continue;
        // The first refusal by the set ends the work and is passed on; the persons added before it
        // stay in the set.
        if (const eSetresultaat resultaat = set.voegToe(std::move(element)); resultaat != srToegevoegd)
            return resultaat;
    }
    return srToegevoegd;
}

// A filter of 0 lets all kinds through; another value lets only that token through.
bool past(int token, int filter)
{
    return filter == 0 || token == filter;
}

// Looks up all parents and keeps those of the given sex, so fathers and mothers share one search.
// The kind of parenthood is stored before the filter is applied, because the filter compares that
// token.
eSetresultaat voegOudersToe(const ClsDatabase& boom, const ClsPersoon& persoon, unsigned geslacht,
                            ClsSjabloonSetPersonen& set, int filter)
{
    ClsPersoonKoppelingen ouders;
    boom.zoekGekoppeldePersonen(persoon.idGet(), ktOuder, false, ouders);
    return voegToe(ouders, set, [&](const ClsPersoonKoppeling&, ClsSjabloonPersoonData& ouder) {
        ouder.ouderSoort = kindsoortToken(ouder.koppeling.subsoort);
        return ouder.geslachtGet() == geslacht && past(ouder.ouderSoort, filter);
    });
}

// `kind` is a child link of the first person of the relation.
bool hoortBijRelatie(const ClsDatabase& boom, const ClsKoppelingRecord& kind, const ClsKoppelingRecord& relatie)
{
    // The child has to be linked to the partner as well. An id1 of 0 means that there is no such
    // link, so it is a child of the first person only.
    const ClsKoppelingRecord vanPartner = boom.zoekKoppeling(relatie.id2, kind.id2, ktKind);
    if (vanPartner.id1 == 0)
        return false;
    // For relation 7, a child link with relation 0 or 7 is accepted at once. With relation 5 it
    // depends on the test below: at least one of the two links must be other than biological, and
    // 7 must be the relation that the look-up of the couple answers. Since that look-up gives one
    // relation, a couple that also has relation 9 does not get the child there again.
    if (kind.relatieId == 0 || kind.relatieId == relatie.relatieId)
        return true;
    // It was born in another family. A stepchild or its like goes with the first relation of the two.
    return (kind.subsoort != ksBiologisch || vanPartner.subsoort != ksBiologisch) &&
           boom.zoekKoppeling(relatie.id1, relatie.id2, ktPartner).relatieId == relatie.relatieId;
}
} // namespace

eSetresultaat voegPartnersToe(const ClsDatabase& boom, const ClsPersoon& persoon, ClsSjabloonSetPersonen& set,
                              int filter)
{
    ClsPersoonKoppelingen partners;
    boom.zoekGekoppeldePersonen(persoon.idGet(), ktPartner, persoon.partnersGesorteerdGet(), partners);
    return voegToe(partners, set, [&](const ClsPersoonKoppeling& ingang, ClsSjabloonPersoonData& partner) {
        partner.relatieSoort = relatievormToken(int(ingang.relatievorm));
        // This is the date by which the key tkRELASTAR sorts the set.
        partner.relatieDatum = ingang.relatieGebeurtenis == 0 ? ingang.relatieDatum : 0; // not that of church or banns
        return past(partner.relatieSoort, filter);
    });
}

// Works in two ways. If `relatie` has relatieId 0, it adds all children of `persoon` that pass the
// filter. Otherwise it adds the children of that couple, whichever partner `persoon` is.
eSetresultaat voegKinderenVanRelatieToe(const ClsDatabase& boom, const ClsPersoon& persoon,
                                        const ClsKoppelingRecord& relatie, ClsSjabloonSetPersonen& set, int filter)
{
    const bool vanPaar = relatie.relatieId != 0;
    // hoortBijRelatie needs child links that start at the first person of the relation, so for a
    // couple the search starts at relatie.id1 and uses that person's own setting for the order of
    // the children.
    const ClsPersoon& ouder = vanPaar ? boom.personenlijst.geefKopie(relatie.id1) : persoon;
    ClsPersoonKoppelingen kinderen;
    boom.zoekGekoppeldePersonen(ouder.idGet(), ktKind, ouder.kinderenGesorteerdGet(), kinderen);
    return voegToe(kinderen, set, [&](const ClsPersoonKoppeling&, ClsSjabloonPersoonData& kind) {
        kind.ouderSoort = kindsoortToken(kind.koppeling.subsoort);
        // For a couple, a child that is already in the set is skipped, even if the set accepts
        // duplicates. So calls for several relations into one set add a child once.
        return past(kind.ouderSoort, filter) &&
               (!vanPaar || (hoortBijRelatie(boom, kind.koppeling, relatie) && !set.zoek(kind)));
    });
}

eSetresultaat voegVadersToe(const ClsDatabase& boom, const ClsPersoon& persoon, ClsSjabloonSetPersonen& set, int filter)
{
    return voegOudersToe(boom, persoon, gsMan, set, filter);
}

eSetresultaat voegMoedersToe(const ClsDatabase& boom, const ClsPersoon& persoon, ClsSjabloonSetPersonen& set,
                             int filter)
{
    return voegOudersToe(boom, persoon, gsVrouw, set, filter);
}

// The look-ups of witnesses leave out by themselves whom the privacy filter refuses.

eSetresultaat voegEvenementGetuigenToe(const ClsDatabase& boom, const ClsPersoon& persoon, eKoppelingtype type,
                                       int soort, ClsSjabloonSetPersonen& set)
{
    ClsPersoonKoppelingen getuigen;
    boom.zoekKoppelingenVanSubsoort(persoon.idGet(), type, soort, getuigen);
    // Accepts everybody found, since `soort` has already narrowed the search.
    return voegToe(getuigen, set, [](const ClsPersoonKoppeling&, ClsSjabloonPersoonData&) { return true; });
}

eSetresultaat voegRelatieGetuigenToe(const ClsDatabase& boom, const ClsPersoon& persoon,
                                     const ClsKoppelingRecord& relatie, eKoppelingtype type,
                                     ClsSjabloonSetPersonen& set, int filter)
{
    // Without a relation, for somebody outside it, or when either partner may not be published,
    // nothing is added. The answer is still srToegevoegd, so the caller sees an empty result and
    // no error.
    if (relatie.relatieId == 0 || (persoon.idGet() != relatie.id1 && persoon.idGet() != relatie.id2) ||
        !boom.magPersoonPubliceren(relatie.id1) || !boom.magPersoonPubliceren(relatie.id2))
        return srToegevoegd;
    ClsRelatieRecord record(relatie.relatieId);
    boom.leesRelatieRecord(record);
    ClsPersoonKoppelingen getuigen;
    // Starts from persoon1 of the stored record and not from `persoon`, so the same witnesses are
    // found whichever partner the template is at.
    boom.zoekKoppelingenVanSoort(record.persoon1, type, relatie.relatieId, getuigen);
    return voegToe(getuigen, set, [&](const ClsPersoonKoppeling&, ClsSjabloonPersoonData& getuige) {
        getuige.getuigeSoort = feitsoortToken(getuige.koppeling.subsoort);
        return past(getuige.getuigeSoort, filter);
    });
}

// The reverse of the functions above: finds the persons for whom `persoon` was a witness. The
// links can be of different types here, so the token is made from both type and subsoort, whereas
// voegRelatieGetuigenToe has one type given by its caller.
eSetresultaat voegGetuigenissenToe(const ClsDatabase& boom, const ClsPersoon& persoon, ClsSjabloonSetPersonen& set,
                                   int filter)
{
    ClsPersoonKoppelingen getuigenissen;
    boom.zoekGetuigenissen(persoon.idGet(), getuigenissen);
    return voegToe(getuigenissen, set, [&](const ClsPersoonKoppeling&, ClsSjabloonPersoonData& hoofdpersoon) {
        hoofdpersoon.getuigenisSoort = getuigeToken(hoofdpersoon.koppeling.type, hoofdpersoon.koppeling.subsoort);
        return past(hoofdpersoon.getuigenisSoort, filter);
    });
}
} // namespace NsSjabloonParserHelper
