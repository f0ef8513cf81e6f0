// The tokens for what the record of the current person holds: names, flags, events and notes.
#include "database/records/geboortematen.h"
#include "settings/nsInstellingen.h"
#include "templates/tokens/gegevens.h"

using namespace Qt::StringLiterals;

namespace
{
using A = Tokenaanroep;
using P = ClsPersoonRecord;
using Veld = std::uint32_t (P::*)() const;

// One row links a token to a getter for an id and to the list in which that id is looked up. The
// form decides how the text found goes out, and is voorbereid when a row leaves it out.
struct Tekstveld {
    int token;
    eKwistelbestand lijst;
    Veld veld;
    eTekstvorm vorm = voorbereid;
};
// Tokens may share a getter: burial and cremation read the same place, and each secret note reads
// the same id as its plain partner, differing only in the form geheim. A change to one getter here
// therefore often needs the same change in its partner.
const Tekstveld tekstvelden[] = {{tkNAMEPREF, kbTussenvoegsel, &P::geefTussenvoegselId},
                                 {tkNAMEFIRS, kbVoornaam, &P::voornaamGet},
                                 {tkNAMENICK, kbVoornaam, &P::roepnaamGet},
                                 {tkCODE, kbCode, &P::geefCodeId},
                                 {tkBIRTPLAC, kbPlaats, &P::geboorteplaatsGet},
                                 {tkBAPTPLAC, kbPlaats, &P::doopplaatsGet},
                                 {tkDEATPLAC, kbPlaats, &P::overlijdensplaatsGet},
                                 {tkBURIPLAC, kbPlaats, &P::begrafenisplaatsGet},
                                 {tkCREMPLAC, kbPlaats, &P::begrafenisplaatsGet},
                                 {tkNOTE, kbNotitie, &P::geefNotitieId1},
                                 {tkNOTESECRET, kbNotitie, &P::geefNotitieId1, geheim},
                                 {tkBIRTNOTE, kbNotitie, &P::geefNotitieId2},
                                 {tkBIRTNOTESECRET, kbNotitie, &P::geefNotitieId2, geheim},
                                 {tkDEATNOTE, kbNotitie, &P::geefNotitieId3},
                                 {tkDEATNOTESECRET, kbNotitie, &P::geefNotitieId3, geheim},
                                 {tkINQUVAR1CAT, kbUitzoeken, &P::geefUitzoekenId1},
                                 {tkINQUVAR2CAT, kbUitzoeken, &P::geefUitzoekenId2},
                                 {tkINQUVAR3CAT, kbUitzoeken, &P::geefUitzoekenId3}};

// The number from the getter goes out as it is, without a lookup. Whether it counts as a date or
// as a flag depends on the loop in vulVelden that registers the row.
struct Getalveld {
    int token;
    Veld veld;
};
const Getalveld datumvelden[] = {{tkBIRTDATE, &P::geboortedatumGet},
                                 {tkBAPTDATE, &P::doopdatumGet},
                                 {tkDEATDATE, &P::overlijdensdatumGet},
                                 {tkBURIDATE, &P::begrafenisdatumGet},
                                 {tkCREMDATE, &P::begrafenisdatumGet}};
const Getalveld vlaggen[] = {{tkSTIL, &P::levenloosGeborenGet},
                             {tkCHILLESS, &P::kinderloosGet},
                             {tkRELALESS, &P::geenPartnerGet},
                             {tkEXCLVERI, &P::nietControlerenGet},
                             {tkEXCLPUBL, &P::uitsluitenVanPublicatieGet},
                             {tkDEAT, &P::overledenGet},
                             {tkPERMCHCK, &P::toestemmingTotPublicatieGet}};
// Used twice: vulVelden makes a token of each row, and ietsUitTeZoeken walks the same rows. A flag
// added here thus counts for tkINQU as well.
const Getalveld uitzoekvlaggen[] = {{tkINQUBIRT, &P::uitzoekenGeboorteGet},   {tkINQURELA, &P::uitzoekenRelatieGet},
                                    {tkINQUCHIL, &P::uitzoekenKinderenGet},   {tkINQUDEAT, &P::uitzoekenOverlijdenGet},
                                    {tkINQUVAR1, &P::uitzoekenVariabele1Get}, {tkINQUVAR2, &P::uitzoekenVariabele2Get},
                                    {tkINQUVAR3, &P::uitzoekenVariabele3Get}};

void achternaam(A& a)
{
    // The privacy label is a marker in place of an id and must be caught before the lookup. The
    // text from the settings replaces the name, for the sorting token too.
    if (a.persoon.achternaamGet() == P::privacylabel)
        a.tekst = PreferencesPrivacy.TextToPublish.tekst();
    else
        geefOpgeslagenTekst(a, a.database().achternamen, a.persoon.achternaamGet(),
                            a.token == tkNAMESORT ? sorteervorm : voorbereid);
}

// Without a parameter this gives the age as the database words it; with one, the age on the date
// that the parameter evaluates to. A parameter that yields date 0 leaves the answer empty.
void leeftijd(A& a)
{
    if (a.parameters.empty())
        a.tekst = a.database().leeftijdTekst(a.persoon, true);
    else if (const std::uint32_t datum = a.evalueer(a.neemParameter()).datum)
        a.tekst = a.database().leeftijdOpDatumTekst(a.persoon, datum, false, true);
}

void isPrive(A& a)
{
    using Parser = ClsSjabloonParser;
    // Any one of these three bits means that the run's privacy rule is about living persons.
    constexpr int levendbits =
        Parser::pbUitvoerAlleenOverleden | Parser::pbVullingAlleenOverleden | Parser::pbMeldLevend;
    // Under a rule about the living, being alive makes a person private, and the exclusion flag is
    // not looked at. Under another rule only that flag counts: a living person without it gives 0.
    a.getal =
        a.parser.privacymodus & levendbits ? !a.persoon.overledenGet() : a.persoon.uitsluitenVanPublicatieGet() != 0;
}

// As a condition it is the permission itself, otherwise the note about it.
void toestemming(A& a)
{
    // The question mark is only peeked at, so it stays in the template for the condition itself.
    // When a closing bracket follows it, the mark is ordinary text and the note is given.
    if (a.sjabloon.kijkTeken() == u'?' && a.sjabloon.kijkTeken(1) != u']')
        return a.geefGetal(int(a.persoon.toestemmingTotPublicatieGet()));
    geefOpgeslagenTekst(a, a.database().notities, a.persoon.geefNotitieId4(),
                        a.token == tkPERMNOTE ? voorbereid : geheim);
}

void ietsUitTeZoeken(A& a)
{
    const P& p = a.persoon;
    // An id for one of the three free categories is enough, even when none of the flags is set.
    a.getal = p.geefUitzoekenId1() || p.geefUitzoekenId2() || p.geefUitzoekenId3() ||
              std::any_of(std::begin(uitzoekvlaggen), std::end(uitzoekvlaggen),
                          [&](const Getalveld& vlag) { return (p.*vlag.veld)(); });
}

void zekerheid(A& a)
{
    a.getal = a.data.betrouwbaarheid;
    // A comparison needs the bare number; the words are built only for output.
    if (a.data.aanroepsoort == asVergelijking)
        return;
    QStringList woorden;
    // The words are joined in the order of the grades 0 to 3, so that the place of a word in the
    // list equals the number in getal.
    for (int graad = 0; graad < 4; ++graad)
        woorden += PreferencesReport.ReliabilityText[graad].tekst();
    zetWoordenlijst(a, woorden.join(u';'));
}

// Reads the record anew for each token that asks, and keeps nothing between calls. The record is
// passed by value, so a caller may hold it as long as it likes.
ClsGeboorteRecord geboorte(const A& a)
{
    ClsGeboorteRecord record;
    a.database().leesGeboorte(a.persoon, record);
    return record;
}

ClsOverlijdenRecord overlijden(const A& a)
{
    ClsOverlijdenRecord record;
    a.database().leesOverlijden(a.persoon, record);
    return record;
}

void geboorteTekst(A& a)
{
    const ClsGeboorteRecord g = geboorte(a);
    // The last branch takes whatever token is left, at present tkBAPTSOUR. A token added to this
    // handler needs its own branch, or it gets the source of the baptism.
    geefOpgeslagenTekst(a, a.database().bronnen,
                        a.token == tkBIRRSOUR   ? g.bronAangifte
                        : a.token == tkBIRTSOUR ? g.bronGeboorte
                                                : g.bronDoop);
}

void overlijdenTekst(A& a)
{
    const ClsOverlijdenRecord o = overlijden(a);
    // The cause is looked up in a list of its own, so it has to leave before the sources are
    // chosen.
    if (a.token == tkDEATCAUS)
        return geefOpgeslagenTekst(a, a.database().oorzakenOverlijden, o.oorzaak);
    // tkBURISOUR and tkCREMSOUR both end in the last branch, because the record has one source for
    // either.
    geefOpgeslagenTekst(a, a.database().bronnen,
                        a.token == tkDEARSOUR   ? o.bronAangifte
                        : a.token == tkDEATSOUR ? o.bronOverlijden
                                                : o.bronBegrafenis);
}

// A measure out of range counts as not recorded.
QString maatTekst(std::uint32_t maat, std::uint32_t hoogste)
{
    // The limit itself still counts as valid: with a highest value of 100, 100 gives the text
    // "100" and 101 gives "0".
    return QString::number(maat <= hoogste ? maat : 0);
}

void vulVelden(Tokenhandlers& tabel)
{
    // The handlers keep a reference to their row, not a copy. That works because the tables live
    // as long as the program; a table local to this function would be gone when a handler runs.
    for (const Tekstveld& t : tekstvelden)
        tabel.zet(t.token, [&t](A& a) {
            geefOpgeslagenTekst(a, a.database().tekstlijst(t.lijst), (a.persoon.*t.veld)(), t.vorm);
        });
    for (const Getalveld& datum : datumvelden)
        tabel.zet(datum.token, [&datum](A& a) { a.datum = (a.persoon.*datum.veld)(); });
    // The spans are temporary, but vlag refers to the row in the table behind them, so the
    // captured reference stays valid.
    for (const auto& reeks : {std::span<const Getalveld>(vlaggen), std::span<const Getalveld>(uitzoekvlaggen)})
        for (const Getalveld& vlag : reeks)
            tabel.zet(vlag.token, [&vlag](A& a) { a.getal = int((a.persoon.*vlag.veld)()); });
}

void vulGebeurtenissen(Tokenhandlers& tabel)
{
    tabel.zet({tkBIRRSOUR, tkBIRTSOUR, tkBAPTSOUR}, geboorteTekst);
    tabel.zet(tkBIRTTIME, [](A& a) { a.tijd = geboorte(a).tijd; });
    tabel.zet(tkBIRRDATE, [](A& a) { a.datum = geboorte(a).aangiftedatum; });
    tabel.zet(tkBIRTWEIG, [](A& a) { a.tekst = maatTekst(geboorte(a).gewicht, hoogsteGeboortegewicht); });
    tabel.zet(tkBIRTLENG, [](A& a) { a.tekst = maatTekst(geboorte(a).lengte, hoogsteGeboortelengte); });
    tabel.zet({tkDEATCAUS, tkDEARSOUR, tkDEATSOUR, tkBURISOUR, tkCREMSOUR}, overlijdenTekst);
    tabel.zet(tkDEATTIME, [](A& a) { a.tijd = overlijden(a).tijd; });
    tabel.zet(tkDEARDATE, [](A& a) { a.datum = overlijden(a).aangiftedatum; });
    // There is no flag for a baptism: a date or a place is taken as proof, while a source alone is
    // not enough.
    tabel.zet(tkBAPT, [](A& a) { a.getal = a.persoon.doopdatumGet() || a.persoon.doopplaatsGet(); });
    // The type is raised by one to keep 0 for persons who have not died. A stored type of 0 thus
    // becomes 1.
    tabel.zet(tkBURITYPE,
              [](A& a) { a.getal = a.persoon.overledenGet() ? int(a.persoon.begrafenistypeGet()) + 1 : 0; });
    // Counts along with the tokens below, from 0 for tkCREM to 4 for tkUNBU. The order of that
    // list must match the stored burial types, or every token after the shift answers for the
    // wrong type.
    unsigned soort = 0;
    for (const int token : {tkCREM, tkBURI, tkSCIE, tkLOST, tkUNBU})
        tabel.zet(token, [eigen = soort++](A& a) {
            // Without the check on death, a living person with type 0 would count as cremated.
            a.getal = a.persoon.overledenGet() && a.persoon.begrafenistypeGet() == eigen;
        });
}
} // namespace

void vulPersoontokens(Tokenhandlers& tabel)
{
    vulVelden(tabel);
    vulGebeurtenissen(tabel);
    tabel.zet({tkSURN, tkNAMESORT}, achternaam);
    tabel.zet(tkNAME, [](A& a) { a.tekst = bereidTekstVoor(a, a.database().roepnaamOfVoornaam(a.persoon)); });
    tabel.zet(tkSEX, [](A& a) {
        // The number is also the place in the word list: 0 gives M, 1 gives V, and any other value
        // gives the question mark.
        a.getal = a.persoon.geslachtGet() == gsMan ? 0 : a.persoon.geslachtGet() == gsVrouw ? 1 : 2;
        zetWoordenlijst(a, u"M;V;?"_s);
    });
    tabel.zet(tkMALE, [](A& a) { a.getal = a.persoon.geslachtGet() == gsMan; });
    tabel.zet(tkFEMA, [](A& a) { a.getal = a.persoon.geslachtGet() == gsVrouw; });
    // Narrower than the 2 of tkSEX, which covers every value other than man and woman.
    tabel.zet(tkSEXUN, [](A& a) { a.getal = a.persoon.geslachtGet() == gsOnbekend; });
    tabel.zet(tkAGE, leeftijd);
    tabel.zet(tkPRIV, isPrive);
    tabel.zet({tkPERMNOTE, tkPERMNOTESECRET}, toestemming);
    tabel.zet(tkINQU, ietsUitTeZoeken);
    tabel.zet(tkQUAY, zekerheid);

    tabel.zet(tkINRELA, [](A& a) { a.getal = a.parser.relatiediepte; });
    // Outside a loop over a set the answer is 0, whatever the data still says about first and
    // last.
    tabel.zet(tkFIRS, [](A& a) { a.getal = inSetLus(a) && a.data.eerste; });
    tabel.zet(tkLAST, [](A& a) { a.getal = inSetLus(a) && a.data.laatste; });
    tabel.zet(tkAMOU, [](A& a) { a.getal = a.data.aantal; });
    tabel.zetZonderWerking({tkPERSBOLD, tkPERSITAL, tkPERSUNDE, tkPERSCOLO, tkPERSUSECOLO, tkPRIVREAS, tkCHILSORT,
                            tkRELASORT, tkGROU, tkPHOTPRIV, tkALLWAMOU, tkHIDENOTE});
}
