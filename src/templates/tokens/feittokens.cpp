// The tokens that walk the facts of the current person and print the current fact.
#include "templates/tokens/gegevens.h"

namespace
{
using A = Tokenaanroep;
using F = ClsFeitRecord;

// In the order of eFeitsoort.
const std::initializer_list<int> feitsoorten = {tkADDR, tkOCCU, tkRELI, tkMISC, tkSOCF, tkESTA,
                                                tkPROM, tkEDUC, tkPRED, tkTITL, tkMENT};
// Lies outside the positions in feitsoorten, which start at 0. It is also what leesFeiten gets
// when there is no filter.
constexpr int alleSoorten = -1;

// One row ties a token to the field of the fact that holds a number, and to the list in which that
// number is looked up. The pointer to a member lets feitTekst serve all the rows.
struct Tekstveld {
    int token;
    eKwistelbestand lijst;
    std::uint32_t F::*veld;
    int soort = alleSoorten; // the value of a fact of another kind is a number in another list
    eTekstvorm vorm = voorbereid;
};
// The rows that read waarde need a kind, since the same number means something else per list: 7 is
// a street for an address but a title for fsTitel.
const Tekstveld tekstvelden[] = {{tkFACTSOUR, kbBron, &F::bron},
                                 {tkFACTNOTE, kbNotitie, &F::notitie},
                                 {tkFACTDES1, kbNotitie, &F::notitie},
                                 {tkFACTNOTESECRET, kbNotitie, &F::notitie, alleSoorten, geheim},
                                 {tkFACTCITY, kbPlaats, &F::plaats},
                                 {tkFACTCITYSORT, kbPlaats, &F::plaats, alleSoorten, sorteervorm},
                                 {tkFACTCOUN, kbLand, &F::land},
                                 {tkFACTOCCU, kbBeroep, &F::beroep},
                                 {tkFACTRELI, kbReligie, &F::religie},
                                 {tkFACTSTRE, kbStraat, &F::waarde, fsAdres},
                                 {tkFACTSTRESORT, kbStraat, &F::waarde, fsAdres, sorteervorm},
                                 {tkFACTTITL, kbTitel, &F::waarde, fsTitel},
                                 {tkFACTPROM, kbOnderscheiding, &F::waarde, fsOnderscheiding},
                                 {tkFACTPRED, kbPredikaat, &F::waarde, fsPredikaat},
                                 {tkFACTMENT, kbVermeld, &F::waarde, fsVermelding},
                                 {tkFACTEDUC, kbOpleiding, &F::waarde, fsOpleiding},
                                 {tkFACTSOCF, kbFunctie, &F::waarde, fsFunctie},
                                 {tkFACTESTA, kbHeerlijkheid, &F::waarde, fsHeerlijkheid},
                                 {tkFACTCAT, kbCategorie, &F::waarde, fsOverig}};

void feitTekst(A& a, const Tekstveld& t)
{
    // For a fact of another kind the token gets no value at all, rather than a text from the wrong
    // list.
    if (t.soort == alleSoorten || t.soort == a.data.feit.soort)
        geefOpgeslagenTekst(a, a.database().tekstlijst(t.lijst), a.data.feit.*t.veld, t.vorm);
}

void feiten(A& a)
{
    // The filter becomes its position in feitsoorten: tkOCCU gives 1, tkTITL gives 9.
    const int filter = a.parameter().isToken() ? a.neemParameter().tokenId : 0;
    const int soort = filter ? plaatsVanToken(filter, feitsoorten) : alleSoorten;
    std::vector<F> lijst;
    // A token that is no kind of fact gives -1, the same number as alleSoorten. Without this test
    // such a filter would fetch all the facts; now the list stays empty.
    if (filter == 0 || soort >= 0)
        a.database().leesFeiten(a.persoon.idGet(), itemPersoon, lijst, soort, false);
    if (a.token != tkFACTBEGI) {
        // tkFACT only tells whether there are any, as 0 or 1, and takes the same filter as the
        // count.
        a.getal = a.token == tkFACTAMOU ? int(lijst.size()) : !lijst.empty();
        return;
    }
    doorloop(a, std::ssize(lijst), [&](int i, ClsSjabloonParserData& data) {
        // The tokens inside the block find their fact here, so it must be set before the block is
        // interpreted.
        data.feit = lijst[std::size_t(i)];
        a.interpreteerBlok(a.persoon, data);
    });
}
} // namespace

void vulFeittokens(Tokenhandlers& tabel)
{
    tabel.zet({tkFACTBEGI, tkFACT, tkFACTAMOU}, feiten);
    tabel.zet(tkFACTSTAR, [](A& a) { a.datum = a.data.feit.begindatum; });
    tabel.zet(tkFACTSTOP, [](A& a) { a.datum = a.data.feit.einddatum; });
    tabel.zet(tkFACTZIP, [](A& a) { a.tekst = filterTekst(a.data.feit.postcodeGet()); });
    // The handlers keep a reference to their row, which is possible because the table is static. A
    // local table would leave them dangling.
    for (const Tekstveld& t : tekstvelden)
        tabel.zet(t.token, [&t](A& a) { feitTekst(a, t); });
    // As a value of its own such a token tells whether the current fact is of that kind: tkEDUC
    // gives 1 when soort is 7. A new kind must take the same place in feitsoorten as in
    // eFeitsoort, or this answer and the filter of feiten both shift.
    for (const int token : feitsoorten)
        if (token != tkRELI) // it also asks about witnesses, and stands with those
            tabel.zet(token,
                      [soort = plaatsVanToken(token, feitsoorten)](A& a) { a.getal = a.data.feit.soort == soort; });
    tabel.zetZonderWerking({tkFACTDES2, tkFACTDES3, tkFACTDES4});
}
