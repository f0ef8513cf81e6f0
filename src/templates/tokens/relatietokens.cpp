// The tokens that go from the current person to partners, children, parents and witnesses, those for the current
// relation, and those that tell how two persons are related.
#include "kinship/clsVerwantschapsLijn.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "templates/sets/verwanten.h"
#include "templates/tokens/gegevens.h"
#include <bit>

using namespace Qt::StringLiterals;
using namespace NsSjabloonParserHelper;

namespace
{
using A = Tokenaanroep;
using R = ClsRelatieRecord;
using Set = ClsSjabloonSetPersonen;
using Tokens = std::initializer_list<int>;

// Each in the order of the numbers that templates see.
const Tokens relatievormen = {tkMARR, tkREGI, tkTOGE, tkOTHE, tkNORE, tkUNRE};
// The place in this list is the number that tkCHILTYPE and tkPARETYPE give, from 0 for tkBIOL to 4
// for tkLEGA. Inserting a token in the middle changes the numbers that existing templates compare
// with.
const Tokens kindsoorten = {tkBIOL, tkADOP, tkFOST, tkSTEP, tkLEGA};
// tkWITNTYPE gives the place in this list plus one, so new kinds belong at the end.
const Tokens getuigenissen = {tkWITNBIRT, tkWITNBAPT, tkWITNCIVI, tkWITNRELI,
                              tkWITNREGI, tkWITNDEAT, tkWITNBURI, tkWITNMARL};
// These serve as filter words for the witnesses of a relation, and each is also a token with a
// handler of its own further down.
const Tokens plechtigheden = {tkCIVI, tkRELI, tkMARL};

// ---- the current relation

// A template asks for many fields of one relation in a row; the run keeps the record that it read last.
const R& huidigeRelatie(const A& a)
{
    // The initial state, id 0 with an empty record, is already the right answer for a person
    // without a current relation.
    struct Gelezen {
        std::uint32_t id = 0;
        R relatie;
    };
    Gelezen& laatste = a.parser.toestand<Gelezen>();
    const ClsKoppelingRecord& koppeling = a.data.koppeling;
    if (laatste.id != koppeling.relatieId) {
        // The old record is wiped before reading, so nothing of the previous relation shows
        // through when the new id is 0 and no read follows.
        laatste = {koppeling.relatieId, R()};
        if (koppeling.relatieId != 0)
            a.database().leesRelatie(koppeling.relatieId, koppeling.id1, koppeling.id2, laatste.relatie, true);
    }
    // The reference points into the state of the run and its contents change as soon as another
    // relation is asked for. Take the needed field at once, as the handlers below do.
    return laatste.relatie;
}

void vulRelatievelden(Tokenhandlers& tabel)
{
    // The helper uses the table by reference only while registering. The handler that stays behind
    // copies the member pointer, since veld is gone by then.
    const auto datum = [&](Tokens tokens, std::uint32_t R::*veld) {
        tabel.zet(tokens, [veld](A& a) { a.datum = huidigeRelatie(a).*veld; });
    };
    const auto tekst = [&](Tokens tokens, eKwistelbestand lijst, std::uint32_t R::*veld, eTekstvorm vorm = voorbereid) {
        tabel.zet(tokens,
                  [=](A& a) { geefOpgeslagenTekst(a, a.database().tekstlijst(lijst), huidigeRelatie(a).*veld, vorm); });
    };
    // Tokens with different names share one field here, and the kind of relation is not checked:
    // tkMARLDATE and tkREREDATE give the same date for any relation.
    datum({tkMARLDATE, tkREREDATE}, &R::ondertrouwDatum);
    tekst({tkMARLPLAC, tkREREPLAC}, kbPlaats, &R::ondertrouwPlaats);
    tekst({tkMARLSOUR, tkRERESOUR}, kbBron, &R::ondertrouwBron);
    tekst({tkRELAPLAC}, kbPlaats, &R::burgerlijkPlaats);
    tekst({tkRELASOUR}, kbBron, &R::burgerlijkBron);
    // The church fields also hold the contract of a relation, which is why the MARC and CONT
    // tokens read the same date, place and source.
    datum({tkMARCDATE, tkCONTDATE}, &R::kerkelijkDatum);
    tekst({tkMARCPLAC, tkCONTPLAC}, kbPlaats, &R::kerkelijkPlaats);
    tekst({tkMARCSOUR, tkCONTSOUR}, kbBron, &R::kerkelijkBron);
    datum({tkDIVDATE, tkREDIDATE, tkCODIDATE, tkOTDIDATE}, &R::scheidingDatum);
    tekst({tkDIVPLAC, tkREDIPLAC, tkCODIPLAC, tkOTDIPLAC}, kbPlaats, &R::scheidingPlaats);
    tekst({tkDIVSOUR, tkREDISOUR, tkCODISOUR, tkOTDISOUR}, kbBron, &R::scheidingBron);
    tekst({tkDIVREAS, tkREDIREAS, tkCODIREAS, tkOTDIREAS}, kbRedenScheiding, &R::scheidingReden);
    tekst({tkRELANOTE}, kbNotitie, &R::notitie);
    tekst({tkRELANOTESECRET}, kbNotitie, &R::notitie, geheim);

    // The answers are plain function pointers, so the lambdas passed in can't capture anything and
    // must work from the record alone.
    const auto vraag = [&](Tokens tokens, bool (*antwoord)(const R&)) {
        tabel.zet(tokens, [antwoord](A& a) { a.getal = antwoord(huidigeRelatie(a)); });
    };
    vraag({tkRERE}, [](const R& r) { return r.heeftOndertrouw(); });
    // One filled field out of the three is enough, so a relation with only a source recorded
    // counts too.
    vraag({tkMARC, tkRELACONT}, [](const R& r) { return r.kerkelijkDatum || r.kerkelijkPlaats || r.kerkelijkBron; });
    vraag({tkDIV}, [](const R& r) { return r.heeftScheiding(); });
    vraag({tkDIVSPOK}, [](const R& r) { return r.scheidingstypeGet() == stUitgesproken; });
    vraag({tkDIVREG}, [](const R& r) { return r.scheidingstypeGet() == stIngeschreven; });
}

void relatievorm(A& a)
{
    // The place in relatievormen is both the number and the choice of word: tkTOGE gives 2, which
    // is the word "samenleven". A kind that is not in the list gives a negative place.
    const int vorm = plaatsVanToken(a.data.relatieSoort, relatievormen);
    if (vorm < 0)
        return a.geefTekst({}); // as a number it would be a marriage
    a.getal = vorm;
    if (a.data.aanroepsoort != asVergelijking)
        zetWoordenlijst(a, u"huwelijk;geregistreerd partnerschap;samenleven;relatie;geen relatie"_s);
}

void vulFamilie(Tokenhandlers& tabel)
{
    // One filling function serves the three tokens of a group, so block, single token and count
    // work from the same choice of persons. The filter is taken off the parameters while filling.
    zetPersonentokens(tabel, {tkRELABEGI, tkRELA, tkRELAAMOU}, [](A& a, Set& set) {
        return voegPartnersToe(a.database(), a.persoon, set, neemFilter(a, relatievormen));
    });
    // Unlike parents, children depend on the current link as well as on the person, so the same
    // person can give other children inside another relation.
    zetPersonentokens(tabel, {tkCHILBEGI, tkCHIL, tkCHILAMOU}, [](A& a, Set& set) {
        return voegKinderenVanRelatieToe(a.database(), a.persoon, a.data.koppeling, set, neemFilter(a, kindsoorten));
    });
    zetPersonentokens(tabel, {tkFATHBEGI, tkFATH, tkFATHAMOU}, [](A& a, Set& set) {
        return voegVadersToe(a.database(), a.persoon, set, neemFilter(a, kindsoorten));
    });
    zetPersonentokens(tabel, {tkMOTHBEGI, tkMOTH, tkMOTHAMOU}, [](A& a, Set& set) {
        return voegMoedersToe(a.database(), a.persoon, set, neemFilter(a, kindsoorten));
    });
    tabel.zet(tkRELATYPE, relatievorm);
    tabel.zet(relatievormen, [](A& a) { a.getal = a.data.relatieSoort == a.token; });
    tabel.zet(tkRELAINTE, [](A& a) { a.getal = int(a.data.koppeling.relatieId); });
    tabel.zet(tkRELASTAR, [](A& a) { a.datum = a.persoon.relatieDatum; });
    // A kind that is not in the list counts as the first one, tkBIOL, where relatievorm would give
    // empty text.
    tabel.zet({tkCHILTYPE, tkPARETYPE},
              [](A& a) { a.getal = std::max(plaatsVanToken(a.data.ouderSoort, kindsoorten), 0); });
    tabel.zet(kindsoorten, [](A& a) { a.getal = a.data.ouderSoort == a.token; });
}

// ---- witnesses

eSetresultaat vulPartnerschapsgetuigen(A& a, Set& set)
{
    // The token table says that this block has no parameters, so the block loop left them in the text.
    if (a.token == tkRERWBEGI && a.sjabloon.kijkTeken() == u'(') {
        // Reading moves the template past the closing bracket. It must come before neemFilter,
        // which would otherwise find no parameter to take.
        a.parser.leesParameters(a.sjabloon, a.parameters, &a.persoon, a.data);
        a.sjabloon.slaLegeRestregelOver();
    }
    // Only the block token takes a filter; the other two pass 0.
    const int filter = a.token == tkRERWBEGI ? neemFilter(a, plechtigheden) : 0;
    return voegRelatieGetuigenToe(a.database(), a.persoon, a.data.koppeling, ktGetuigePartnerschap, set, filter);
}

// Witness kinds are known in these two loops only: the one over marriage witnesses and the one
// over a named set, which may hold such witnesses.
bool bijHuwelijksgetuige(const A& a)
{
    return a.parser.bevatLus(tkMARWBEGI) || a.parser.bevatLus(tkSETBEGI);
}

void burgerlijk(A& a)
{
    if (bijHuwelijksgetuige(a))
        a.getal = a.data.getuigeSoort == tkCIVI;
    else
        a.fout(u"_CIVI kan alleen binnen een _MARWBEGI/END of _SETBEGI/END aangeroepen worden."_s);
}

void religieus(A& a)
{
    // A current fact goes first, because a block of facts may stand inside a loop over witnesses,
    // whose kind would then answer for the fact.
    if (a.data.feit.id != 0)
        a.getal = a.data.feit.soort == fsReligie;
    else if (bijHuwelijksgetuige(a))
        a.getal = a.data.getuigeSoort == tkRELI;
    else
        a.fout(u"_RELI kan alleen binnen een _FACTBEGI/END, _MARWBEGI/END of _SETBEGI/END aangeroepen worden."_s);
}

void ondertrouw(A& a)
{
    // The inner meaning is tested first. A loop over witnesses usually stands inside one over
    // relations, so both are open, and the question is then about the witness and not about the
    // relation.
    if (a.parser.bevatLus(tkMARWBEGI))
        a.getal = a.data.getuigeSoort == tkMARL;
    else if (a.parser.bevatLus(tkRELABEGI) || a.parser.bevatLus(tkSETBEGI))
        a.getal = huidigeRelatie(a).heeftOndertrouw();
    else
        a.fout(u"_MARL kan niet zelfstandig gebruikt worden."_s);
}

void vulGetuigen(Tokenhandlers& tabel)
{
    // Two link types cover four events: the civil kind stands for birth and death, the church kind
    // for baptism and burial.
    const auto gebeurtenis = [&](Personentokens tokens, eKoppelingtype type, int soort) {
        zetPersonentokens(tabel, tokens, [=](A& a, Set& set) {
            return voegEvenementGetuigenToe(a.database(), a.persoon, type, soort, set);
        });
    };
    gebeurtenis({tkBIRWBEGI, tkBIRW, tkBIRWAMOU}, ktGetuigeGeboorte, gtBurgerlijk);
    gebeurtenis({tkBAPWBEGI, tkBAPW, tkBAPWAMOU}, ktGetuigeGeboorte, gtKerkelijk);
    gebeurtenis({tkDERWBEGI, tkDERW, tkDERWAMOU}, ktGetuigeOverlijden, gtBurgerlijk);
    gebeurtenis({tkBURWBEGI, tkBURW, tkBURWAMOU}, ktGetuigeOverlijden, gtKerkelijk);
    zetPersonentokens(tabel, {tkMARWBEGI, tkMARW, tkMARWAMOU}, [](A& a, Set& set) {
        return voegRelatieGetuigenToe(a.database(), a.persoon, a.data.koppeling, ktGetuigeHuwelijk, set,
                                      neemFilter(a, plechtigheden));
    });
    zetPersonentokens(tabel, {tkRERWBEGI, tkRERW, tkRERWAMOU}, vulPartnerschapsgetuigen);
    // Without a token as first parameter the filter is 0.
    zetPersonentokens(tabel, {tkWITNBEGI, tkWITN, tkWITNAMOU}, [](A& a, Set& set) {
        return voegGetuigenissenToe(a.database(), a.persoon, set,
                                    a.parameter().isToken() ? a.neemParameter().tokenId : 0);
    });
    // The place of an absent kind is -1, so the added one makes it 0, and tkWITNBIRT gives 1.
    tabel.zet(tkWITNTYPE, [](A& a) { a.getal = plaatsVanToken(a.persoon.getuigenisSoort, getuigenissen) + 1; });
    tabel.zet(getuigenissen, [](A& a) { a.getal = a.persoon.getuigenisSoort == a.token; });
    tabel.zet(tkCIVI, burgerlijk);
    tabel.zet(tkRELI, religieus);
    tabel.zet(tkMARL, ondertrouw);
}

// ---- kinship

// The generations from each of the two persons up to the common ancestor of one line.
std::pair<int, int> generatieafstanden(const ClsVerwantschapsLijn& lijn, int index)
{
    // The callers here test for kinship beforehand, so this guards against a later caller that
    // forgets to.
    if (!lijn.heeftVerwantschap())
        throw Exception(ClsVertaler::vertaal(u"Geen verwantschap tussen de personen."_s));
    // Each binary digit of an ancestor number after the first is a generation.
    return {int(std::bit_width(lijn.kinCodePrimair(index))) - 1, int(std::bit_width(lijn.kinCodeSecundair(index))) - 1};
}

// With ancestor numbers 5 (binary 101) and 2 (binary 10) the distances are 2 and 1, so the sum is
// 3. Number 1 is the person as own ancestor, at distance 0.
int verwantschapsgraadSom(const ClsVerwantschapsLijn& lijn, int index)
{
    const auto [eerste, tweede] = generatieafstanden(lijn, index);
    return eerste + tweede;
}

// Takes the longer side only: the distances 2 and 1 give 2.
int verwantschapsgraadMax(const ClsVerwantschapsLijn& lijn, int index)
{
    const auto [eerste, tweede] = generatieafstanden(lijn, index);
    return std::max(eerste, tweede);
}

void verwantschap(A& a)
{
    std::array<int, 2> ids = {int(a.persoon.idGet()), 0};
    // With one parameter the loop starts at the second id and the current person stays the first;
    // with two, both ids are read. The start is fixed before the loop takes parameters off.
    for (std::size_t i = a.aantalParameters() > 1 ? 0 : 1; i < ids.size(); ++i) {
        if (const QString fout = a.numeriekeParameter(ids[i]); !fout.isEmpty()) {
            // Parameters left behind would be taken for the word list of the token.
            a.parameters.clear();
            return a.fout(fout);
        }
        // numeriekeParameter only looks at the parameter, so it must be taken off before the next
        // round reads the following one.
        a.neemParameter();
    }
    constexpr unsigned generaties = 6;
    const ClsVerwantschapsLijn lijn(a.database(), std::uint32_t(ids[0]), std::uint32_t(ids[1]), generaties, true);
    // Being unrelated is no error: the token simply stays without an answer. This also keeps the
    // exception in generatieafstanden from being thrown.
    if (!lijn.heeftVerwantschap())
        return;
    // Only the first line of descent found, index 0, is used for all three tokens.
    if (a.token == tkKINCODE)
        a.tekst = lijn.kinCodeTekst(0);
    else
        a.getal = a.token == tkKINSDEGRCIVI ? verwantschapsgraadSom(lijn, 0) : verwantschapsgraadMax(lijn, 0);
}
} // namespace

void vulRelatietokens(Tokenhandlers& tabel)
{
    vulFamilie(tabel);
    vulRelatievelden(tabel);
    vulGetuigen(tabel);
    tabel.zet({tkKINCODE, tkKINSDEGRCIVI, tkKINSDEGRCANO}, verwantschap);
}
