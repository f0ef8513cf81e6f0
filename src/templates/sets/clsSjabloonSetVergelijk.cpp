// How the elements of sets compare, key by key. Each comparison is a strict order, also when a person stands in a set
// more than once: the sorting of the sets relies on that.
#include "database/clsDatabase.h"
#include "dates/clsTijd.h"
#include "dates/nsDatum.h"
#include "platform/nsTekst.h"
#include "services/nsStringtool.h"
#include "services/sorteer.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "templates/eSjabloon.h"
#include "templates/sets/clsSjabloonSet.h"

namespace
{
using Persoon = ClsSjabloonPersoonData;

// Asks `vergelijk` key by key until one decides; a key 0 ends the list early. Bit `niveau` of
// `omgekeerd` reverses that key: with keys {tkSURN, tkBIRTDATE, 0} and omgekeerd 2, surnames
// ascend (2 >> 0 & 1 is 0) and birth dates descend (2 >> 1 & 1 is 1). The direction is handed over
// instead of applied here, so that a comparison can ignore it, as persons without a code need.
template <class Vergelijk> int vergelijkOpSleutels(const Setvolgorde& orde, Vergelijk vergelijk)
{
    for (std::size_t niveau = 0; niveau < orde.sleutels.size() && orde.sleutels[niveau] != 0; ++niveau)
        if (const int uitkomst = vergelijk(orde.sleutels[niveau], (orde.omgekeerd >> niveau & 1) ? -1 : 1))
            return uitkomst;
    return 0;
}

int vergelijkTeksten(const ClsTekstlijst& lijst, std::uint32_t a, std::uint32_t b, bool sorteervorm = false)
{
    // The same record number means the same text, which saves reading it twice.
    if (a == b)
        return 0;
    return NsStringtool::vergelijk(lijst.leesTekst(a, sorteervorm), lijst.leesTekst(b, sorteervorm),
                                   NsStringtool::zonderAccenten);
}

// Ancestors by their number, then descendants by generation (or not) and by their places in the line of descent.
int vergelijkAfstamming(const Persoon& a, const Persoon& b, bool metGeneratie)
{
    if (!a.nummerTekst.isEmpty() && !b.nummerTekst.isEmpty()) {
        // A shorter number comes first, and only equal lengths are compared as text. So "9"
        // precedes "10", which a plain text comparison would turn round.
        const int lengte = oplopend(a.nummerTekst.size(), b.nummerTekst.size());
        return lengte ? lengte : a.nummerTekst.compare(b.nummerTekst);
    }
    if (!a.nummerTekst.isEmpty() || !b.nummerTekst.isEmpty()) {
        // Only somebody who has nothing to be sorted by comes before the ancestors.
        const auto rang = [&](const Persoon& p) {
            // Among non-ancestors without generations, an empty `nummering` sorts before a filled
            // one, so the ancestors can stand between these groups as 0, 1, 2. With generations
            // the empty ones may end up among the others, so they all have to stay on one side of
            // the ancestors; a mixed rank would break the strict order.
            return !p.nummerTekst.isEmpty() ? 1 : metGeneratie || !p.nummering.isEmpty() ? 2 : 0;
        };
        return rang(a) - rang(b);
    }
    if (metGeneratie && a.generatie != b.generatie)
        return oplopend(a.generatie, b.generatie);
    return oplopend(a.nummering, b.nummering);
}
} // namespace

// Compares by one key, in ascending order; the caller applies the direction. An unknown key
// answers 0 and so leaves the decision to the next key.
int ClsSjabloonSetPersonen::vergelijkOp(int sleutel, const Persoon& a, const Persoon& b) const
{
    switch (sleutel) {
    case tkSURN:
    case tkNAMESORT:
        return vergelijkTeksten(boom.achternamen, a.achternaamGet(), b.achternaamGet(), sleutel == tkNAMESORT);
    case tkNAMEFIRS:
        return vergelijkTeksten(boom.voornamen, a.voornaamGet(), b.voornaamGet());
    case tkNAMENICK:
        return vergelijkTeksten(boom.voornamen, a.roepnaamGet(), b.roepnaamGet());
    case tkNAMEPREF:
        return vergelijkTeksten(boom.tussenvoegsels, a.geefTussenvoegselId(), b.geefTussenvoegselId());
    case tkCODE:
        return vergelijkTeksten(boom.codes, a.geefCodeId(), b.geefCodeId(), true);
    case tkCODEINTE:
        return oplopend(a.idGet(), b.idGet());
    case tkBIRTDATE:
        // The time of birth counts only when the dates compare equal.
        if (const int datum = NsDatum::vergelijkDatums(a.geboortevolgorde(), b.geboortevolgorde()))
            return datum;
        return ClsTijd(a.geboortetijdGet()).vergelijk(b.geboortetijdGet());
    case tkBAPTDATE:
        return NsDatum::vergelijkDatums(a.doopvolgorde(), b.doopvolgorde());
    case tkDEATDATE:
        return NsDatum::vergelijkDatums(a.overlijdensvolgorde(), b.overlijdensvolgorde());
    case tkBIRTPLAC:
        return vergelijkTeksten(boom.plaatsen, a.geboorteplaatsGet(), b.geboorteplaatsGet());
    case tkBAPTPLAC:
        return vergelijkTeksten(boom.plaatsen, a.doopplaatsGet(), b.doopplaatsGet());
    case tkDEATPLAC:
        return vergelijkTeksten(boom.plaatsen, a.overlijdensplaatsGet(), b.overlijdensplaatsGet());
    case tkBURIPLAC:
        return vergelijkTeksten(boom.plaatsen, a.begrafenisplaatsGet(), b.begrafenisplaatsGet());
    case tkRELASTAR:
        return NsDatum::vergelijkDatums(a.relatieDatum, b.relatieDatum);
    case tkDESCGENE:
    case tkDESCBRAN:
        return vergelijkAfstamming(a, b, sleutel == tkDESCGENE);
    default:
        return 0;
    }
}

int ClsSjabloonSetPersonen::vergelijkElementen(const Persoon& a, const Persoon& b) const
{
    const int natuurlijk = vergelijkNatuurlijk(a, b);
    // In a unique set two copies of the same person are one element, even if they differ in a sort
    // key such as relatieDatum. Elsewhere the keys may still put such copies in order.
    if (natuurlijk == 0 && uniek)
        return 0;
    const int uitkomst = vergelijkOpSleutels(orde, [&](int sleutel, int richting) {
        // With a code only in `a` this compares 0 with 1, so `a` comes first, and `richting` is
        // left out on purpose. If both lack one the result is 0 and the next key decides.
        if (sleutel == tkCODE && !(a.geefCodeId() && b.geefCodeId())) // without a code last, in both directions
            return oplopend(a.geefCodeId() == 0, b.geefCodeId() == 0);
        return richting * vergelijkOp(sleutel, a, b);
    });
    // The natural order breaks ties, so persons with a different identity do not compare equal
    // when all keys agree.
    return uitkomst ? uitkomst : natuurlijk;
}

int ClsSjabloonSetPersonen::vergelijkNatuurlijk(const Persoon& a, const Persoon& b) const
{
    return oplopend(identiteit(a), identiteit(b));
}

// Sorts the set and numbers its persons from 1. If C and A, in that order, have the numbers 2 and
// 1, C gets 1 and A gets 2. Persons that already have the right number are not touched, so a
// repeated call on an unchanged set copies nothing.
void ClsSjabloonSetPersonen::nummerOpVolgorde()
{
    sorteer();
    for (int i = 0; i < aantal(); ++i) {
        const auto nummer = std::uint32_t(i + 1);
        if (rij.at(i).element->volgnummer == nummer)
            continue;
        vergeetIndex();
        std::shared_ptr<Persoon>& persoon = rij[i].element;
        // Snapshots share their elements with the set. Writing into a shared person would change
        // its number in the middle of somebody else's walk, so this set first gets a copy of its
        // own.
        if (persoon.use_count() > 1) // a walk or another set has it too
            persoon = std::make_shared<Persoon>(*persoon);
        persoon->volgnummer = nummer;
    }
}

// Events that agree in all sort keys are equal here; unlike with persons, the natural order does
// not break the tie.
int ClsSjabloonSetEvents::vergelijkElementen(const ClsSjabloonEvent& a, const ClsSjabloonEvent& b) const
{
    return vergelijkOpSleutels(orde, [&](int sleutel, int richting) {
        switch (sleutel) {
        case tkSORTCASE:
            return richting * a.tekst.compare(b.tekst);
        case tkSORTNOCA:
            return richting * NsTekst::hoofdletters(a.tekst).compare(NsTekst::hoofdletters(b.tekst));
        case tkSORTNUM:
            // Text that is not a number counts as 0. As numbers 9 precedes 10, while tkSORTCASE
            // puts "10" first.
            return richting * oplopend(NsTekst::strToIntDef(a.tekst, 0), NsTekst::strToIntDef(b.tekst, 0));
        case tkSORTDATE:
            return richting * NsDatum::vergelijkDatums(a.datum, b.datum);
        default:
            return 0;
        }
    });
}

int ClsSjabloonSetEvents::vergelijkNatuurlijk(const ClsSjabloonEvent& a, const ClsSjabloonEvent& b) const
{
    const int datum = NsDatum::vergelijkDatums(a.datum, b.datum);
    return datum ? datum : a.tekst.compare(b.tekst);
}

// Hashes the same two things that vergelijkNatuurlijk compares, with the date as the seed. Events
// that are equal there must get equal hashes, or a search by hash would miss them; a change to one
// needs the same change to the other.
std::size_t ClsSjabloonSetEvents::kenmerkVan(const ClsSjabloonEvent& event) const
{
    return qHash(event.tekst, NsDatum::sorteerwaarde(event.datum));
}
