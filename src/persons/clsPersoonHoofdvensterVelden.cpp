/*
 * Reads, checks and stores the fields and flags of the window by their code name. Tables tie a
 * code to the way its value is written and to the accessor or member that holds it, so the same
 * lookup serves showing and editing. A typed text becomes a number, and that change is applied
 * first to a freshly read stored record and, after a successful write, to the copy the window
 * shows. The flag opgeslagen is shared by all these steps: a failed write clears it, and slaVeldOp
 * sets it beforehand and returns it. Relation fields work on the partner that is selected.
 */
#include "clsPersoonHoofdvenster.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "database/records/geboortematen.h"
#include "database/tekstinvoer.h"
#include "dates/clsDatum.h"
#include "dates/clsTijd.h"
#include "dates/datuminvoer.h"
#include "lists/materiaalbeheer.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "storage/bestandsoorten.h"
#include "storage/clsBestandMetIndexrecords.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "templates/sjabloontokens.h"
#include <algorithm>

using namespace Qt::StringLiterals;

// What each field of the window stands for.
namespace
{
// The code of a field, by its number among the template words; "_BAPTDATE2" is "_BAPTDATE" too.
struct Veldcode {
    // Comparing goes by token, so names without a code are all equal to each other. The codes in
    // the tables must therefore be known words. The tables are filled during static
    // initialisation, so zoekToken has to work that early.
    Veldcode(QStringView naam) : token(ClsSjabloonTokens::zoekToken(naam)) {}
    // Lets the tables start a row with a plain literal. Through QStringView alone that would take
    // two user-defined conversions, which the language does not do implicitly.
    Veldcode(const char16_t* naam) : Veldcode(QStringView(naam)) {}
    bool operator==(const Veldcode&) const = default;
    int token; // 0: no code at all
};

using P = ClsPersoonRecord;
using G = ClsGeboorteRecord;
using O = ClsOverlijdenRecord;
using R = ClsRelatieRecord;

// How a stored word is written: a date, a time, a number, or a text of one of the tree's lists.
struct Vorm {
    // The members after it matter for one kind each: lijst for a text, hoogstens for a number. A
    // number without its own maximum would accept nothing above 0.
    enum Soort { datum, tijd, getal, tekst } soort;
    eKwistelbestand lijst = kbPersoon; // of a text
    std::uint32_t hoogstens = 0;       // of a number; a higher one is a mistake
};
constexpr Vorm datum{Vorm::datum}, tijd{Vorm::tijd}, gram{Vorm::getal, {}, hoogsteGeboortegewicht},
    centimeter{Vorm::getal, {}, hoogsteGeboortelengte}, plaats{Vorm::tekst, kbPlaats}, bron{Vorm::tekst, kbBron},
    notitie{Vorm::tekst, kbNotitie}, naam{Vorm::tekst, kbVoornaam}, uitzoeken{Vorm::tekst, kbUitzoeken};

struct Persoonveld {
    Veldcode code;
    Vorm vorm;
    // Getter and setter are pointers to member functions, called on the shown person or on a copy
    // of the stored one. They must belong to the same property, which the compiler cannot check.
    std::uint32_t (P::*lees)() const;
    void (P::*zet)(std::uint32_t);
    // Filling such a field also sets the deceased flag; emptying it leaves that flag alone.
    bool vanOverlijden = false; // whoever has it is dead
};
// The numbers in the note getters do not follow the order of the rows: 2 goes with the birth note,
// 1 with the general note, 4 with the permission note and 3 with the death note. First name and
// nickname share one text list.
const Persoonveld persoonvelden[] = {
    {u"_CODE", {Vorm::tekst, kbCode}, &P::geefCodeId, &P::codeSet},
    {u"_SURN", {Vorm::tekst, kbAchternaam}, &P::achternaamGet, &P::achternaamSet},
    {u"_NAMEPREF", {Vorm::tekst, kbTussenvoegsel}, &P::geefTussenvoegselId, &P::tussenvoegselSet},
    {u"_NAMEFIRS", naam, &P::voornaamGet, &P::voornaamSet},
    {u"_NAMENICK", naam, &P::roepnaamGet, &P::roepnaamSet},
    {u"_BIRTDATE", datum, &P::geboortedatumGet, &P::geboortedatumSet},
    {u"_BIRTPLAC", plaats, &P::geboorteplaatsGet, &P::geboorteplaatsSet},
    {u"_BAPTDATE", datum, &P::doopdatumGet, &P::doopdatumSet},
    {u"_BAPTPLAC", plaats, &P::doopplaatsGet, &P::doopplaatsSet},
    {u"_BIRTNOTE", notitie, &P::geefNotitieId2, &P::geboortenotitieSet},
    {u"_NOTE", notitie, &P::geefNotitieId1, &P::notitieSet},
    {u"_PERMNOTE", notitie, &P::geefNotitieId4, &P::toestemmingsnotitieSet},
    {u"_INQUVAR1CAT", uitzoeken, &P::geefUitzoekenId1, &P::uitzoekenVariabele1CategorieSet},
    {u"_INQUVAR2CAT", uitzoeken, &P::geefUitzoekenId2, &P::uitzoekenVariabele2CategorieSet},
    {u"_INQUVAR3CAT", uitzoeken, &P::geefUitzoekenId3, &P::uitzoekenVariabele3CategorieSet},
    {u"_MHVLAD", {Vorm::getal, {}, 255}, &P::aantalOnlineAanvullingenGet, &P::aantalOnlineAanvullingenSet},
    {u"_DEATDATE", datum, &P::overlijdensdatumGet, &P::overlijdensdatumSet, true},
    {u"_DEATPLAC", plaats, &P::overlijdensplaatsGet, &P::overlijdensplaatsSet, true},
    {u"_BURIDATE", datum, &P::begrafenisdatumGet, &P::begrafenisdatumSet, true},
    {u"_BURIPLAC", plaats, &P::begrafenisplaatsGet, &P::begrafenisplaatsSet, true},
    {u"_DEATNOTE", notitie, &P::geefNotitieId3, &P::overlijdensnotitieSet, true},
};

template <class Record> struct Recordveld {
    Veldcode code;
    Vorm vorm;
    // These records have plain data members, so one member pointer serves both reading and
    // writing.
    std::uint32_t Record::*waarde;
};
const Recordveld<G> geboortevelden[] = {
    {u"_BIRTTIME", tijd, &G::tijd},         {u"_BIRTWEIG", gram, &G::gewicht},
    {u"_BIRTLENG", centimeter, &G::lengte}, {u"_BIRRDATE", datum, &G::aangiftedatum},
    {u"_BIRRSOUR", bron, &G::bronAangifte}, {u"_BIRTSOUR", bron, &G::bronGeboorte},
    {u"_BAPTSOUR", bron, &G::bronDoop},
};
// A value other than 0 in one of these also marks the person as deceased, see slaVeldOp. That is
// why this table needs no separate column for it.
const Recordveld<O> overlijdensvelden[] = {
    {u"_DEATTIME", tijd, &O::tijd},           {u"_DEATCAUS", {Vorm::tekst, kbOorzaakOverlijden}, &O::oorzaak},
    {u"_DEATSOUR", bron, &O::bronOverlijden}, {u"_BURISOUR", bron, &O::bronBegrafenis},
    {u"_DEARDATE", datum, &O::aangiftedatum}, {u"_DEARSOUR", bron, &O::bronAangifte},
};
// These fields belong to the selected partner's relation. Without a selected partner they read as
// empty and a change is skipped.
const Recordveld<R> relatievelden[] = {
    {u"_RELASTAR", datum, &R::burgerlijkDatum},
    {u"_RELAPLAC", plaats, &R::burgerlijkPlaats},
    {u"_RELASOUR", bron, &R::burgerlijkBron},
    {u"_MARLDATE", datum, &R::ondertrouwDatum},
    {u"_MARLPLAC", plaats, &R::ondertrouwPlaats},
    {u"_MARLSOUR", bron, &R::ondertrouwBron},
    {u"_MARCDATE", datum, &R::kerkelijkDatum},
    {u"_MARCPLAC", plaats, &R::kerkelijkPlaats},
    {u"_MARCSOUR", bron, &R::kerkelijkBron},
    {u"_DIVDATE", datum, &R::scheidingDatum},
    {u"_DIVPLAC", plaats, &R::scheidingPlaats},
    {u"_DIVSOUR", bron, &R::scheidingBron},
    {u"_DIVREAS", {Vorm::tekst, kbRedenScheiding}, &R::scheidingReden},
    {u"_RELANOTE", notitie, &R::notitie},
};

struct Persoonvlag {
    Veldcode code;
    // Read as an unsigned number, where 0 is unticked. The setters receive a bool turned into 0 or
    // 1.
    unsigned (P::*lees)() const;
    void (P::*zet)(unsigned);
};
// Unlike the choices below, these flags stand on their own, apart from the extra rules zetVlag has
// for death, stillbirth and the two toggles.
const Persoonvlag persoonvlaggen[] = {
    {u"_INQUBIRT", &P::uitzoekenGeboorteGet, &P::uitzoekenGeboorteSet},
    {u"_INQURELA", &P::uitzoekenRelatieGet, &P::uitzoekenRelatieSet},
    {u"_INQUCHIL", &P::uitzoekenKinderenGet, &P::uitzoekenKinderenSet},
    {u"_INQUDEAT", &P::uitzoekenOverlijdenGet, &P::uitzoekenOverlijdenSet},
    {u"_INQUVAR1", &P::uitzoekenVariabele1Get, &P::uitzoekenVariabele1Set},
    {u"_INQUVAR2", &P::uitzoekenVariabele2Get, &P::uitzoekenVariabele2Set},
    {u"_INQUVAR3", &P::uitzoekenVariabele3Get, &P::uitzoekenVariabele3Set},
    {u"_PRIV", &P::uitsluitenVanPublicatieGet, &P::uitsluitenVanPublicatieSet},
    {u"_PERMCHCK", &P::toestemmingTotPublicatieGet, &P::toestemmingTotPublicatieSet},
    {u"_EXCLVERI", &P::nietControlerenGet, &P::nietControlerenSet},
    {u"_PERSBOLD", &P::vetGet, &P::vetSet},
    {u"_PERSITAL", &P::cursiefGet, &P::cursiefSet},
    {u"_PERSUNDE", &P::onderstreeptGet, &P::onderstreeptSet},
    {u"_PERSCOLO", &P::gebruikKleurGet, &P::gebruikKleurSet},
    {u"_CHILSORT", &P::kinderenGesorteerdGet, &P::kinderenGesorteerdSet},
    {u"_RELASORT", &P::partnersGesorteerdGet, &P::partnersGesorteerdSet},
    {u"_MHSRCH", &P::onlineGezochtGet, &P::onlineGezochtSet},
    {u"_MHSRCHERR", &P::heeftOnlineFout, &P::onlineFoutSet},
    {u"_MHALL", &P::geefOnlineMatchstatus, &P::onlineMatchstatusSet},
    {u"_DEAT", &P::overledenGet, &P::overledenSet},
    {u"_STIL", &P::levenloosGeborenGet, &P::levenloosGeborenSet},
    {u"_CHILLESS", &P::kinderloosGet, &P::kinderloosSet},
    {u"_RELALESS", &P::geenPartnerGet, &P::geenPartnerSet},
};

// Flags that each stand for one value of a field: ticking one unticks the others.
struct Keuzevlag {
    Veldcode code;
    unsigned waarde;
};
const Keuzevlag geslachten[] = {{u"_FEMA", gsVrouw}, {u"_MALE", gsMan}, {u"_SEXUN", gsOnbekend}};
const Keuzevlag lijkbezorgingen[] = {{u"_CREM", btGecremeerd},
                                     {u"_BURI", btBegraven},
                                     {u"_SCIE", btWetenschap},
                                     {u"_LOST", btVermist},
                                     {u"_UNBU", btOnbekend}};
const Keuzevlag relatievormen[] = {{u"_MARR", rvHuwelijk},   {u"_REGI", rvGeregistreerdPartnerschap},
                                   {u"_TOGE", rvSamenleven}, {u"_OTHE", rvOverig},
                                   {u"_UNRE", rvOnbekend},   {u"_NORE", rvGeenRelatie}};
// Unticking one of these stores 0, which neither row has. The choices above have no such way back.
const Keuzevlag scheidingssoorten[] = {{u"_DIVSPOK", 1}, {u"_DIVREG", 2}};

const Veldcode geboortetijd(u"_BIRTTIME"), geslachtstekst(u"_SEX"), leeftijd(u"_AGE"), nummer(u"_CODEINTE"),
    privacyreden(u"_PRIVREAS"), overleden(u"_DEAT"), levenloos(u"_STIL"), kinderloos(u"_CHILLESS"),
    geenPartner(u"_RELALESS"), fototitel(u"_PHOTTITL"), fotoPubliceren(u"_PHOTPRIV");

// Gives a pointer to the first row with this code, or null. The tables must stay plain arrays,
// because the iterator has to be a pointer that can be compared with null.
template <class Tabel> auto zoek(const Tabel& tabel, Veldcode code) -> decltype(std::begin(tabel))
{
    const auto gevonden =
        std::find_if(std::begin(tabel), std::end(tabel), [&](const auto& rij) { return rij.code == code; });
    return gevonden == std::end(tabel) ? nullptr : gevonden;
}

QString alsTekst(const Vorm& vorm, std::uint32_t waarde)
{
    // Value 0 means "not filled in" for each kind, so it never reaches the date, the time or the
    // text list.
    if (waarde == 0)
        return {};
    switch (vorm.soort) {
    case Vorm::datum:
        return ClsDatum(waarde).datumNaarTekst();
    case Vorm::tijd:
        return ClsTijd(waarde).tijdNaarTekst(tfMinuten);
    case Vorm::getal:
        // A stored number above the maximum is shown as empty. With a maximum of 255, 255 is shown
        // and 256 is not.
        return waarde <= vorm.hoogstens ? QString::number(waarde) : QString();
    case Vorm::tekst:
        break;
    }
    return Database->tekstlijst(vorm.lijst).leesTekst(waarde);
}

// The reverse of alsTekst. For a text, vorige is the number stored until now, which goes along to
// the text list; the other kinds ignore it. Input that is no valid time or number ends in
// EConvertError, so callers must convert before they change anything.
std::uint32_t alsWaarde(const Vorm& vorm, const QString& text, std::uint32_t vorige)
{
    // Emptying a field is valid for each kind and stores 0.
    if (text.isEmpty())
        return 0;
    std::uint32_t waarde = 0;
    switch (vorm.soort) {
    case Vorm::datum:
        return leesGetypteDatum(text);
    case Vorm::tijd:
        // The result 0 is taken as a failed conversion, because 0 already stands for an empty
        // field.
        waarde = ClsTijd(0u).tekstNaarTijd(text).waarde();
        if (waarde == 0)
            throw EConvertError(u"'%1' is geen geldige tijd"_s.arg(text));
        return waarde;
    case Vorm::getal:
        // With a maximum of 255, "255" is stored and "256" throws. A typed "0" is accepted but
        // reads back as an empty field.
        if (const int getal = NsTekst::strToInt(text); getal >= 0 && std::uint32_t(getal) <= vorm.hoogstens)
            return static_cast<std::uint32_t>(getal);
        throw EConvertError(u"'%1' is geen geldig getal"_s.arg(text));
    case Vorm::tekst:
        break;
    }
    return bewaarGetypteTekst(*Database, vorm.lijst, text, vorige);
}

// Null for what is typed nowhere, or is no field of the person's records.
const Vorm* vormVan(Veldcode code)
{
    // The tables are searched in the same order as in veldTekst and slaVeldOp, so a code leads to
    // the same field in all three.
    if (const auto* veld = zoek(persoonvelden, code))
        return &veld->vorm;
    if (const auto* veld = zoek(geboortevelden, code))
        return &veld->vorm;
    if (const auto* veld = zoek(overlijdensvelden, code))
        return &veld->vorm;
    const auto* veld = zoek(relatievelden, code);
    return veld ? &veld->vorm : nullptr;
}

void zetVorm(R& relatie, unsigned vorm)
{
    if (vorm == rvGeenRelatie) { // nothing but the two persons stays
        // The copy must be taken first, since the next line overwrites the relation with an empty
        // one.
        const R oud = relatie;
        relatie = R(oud.relatieId);
        relatie.persoon1 = oud.persoon1;
        relatie.persoon2 = oud.persoon2;
    }
    // Comes after the clearing, which would otherwise wipe the new type.
    relatie.typeSet(vorm);
}
} // namespace

// Null means there is nothing to complete: no database, an unknown code, a field that is no text,
// or a note. The list stays the property of the database, so the caller must not delete it.
ClsTekstlijst* ClsPersoonHoofdvenster::tekstlijstVan(QStringView naamVanVeld)
{
    const Vorm* vorm = vormVan(naamVanVeld);
    // Nobody wants his notes completed.
    return Database && vorm && vorm->soort == Vorm::tekst && vorm->lijst != kbNotitie
               ? &Database->tekstlijst(vorm->lijst)
               : nullptr;
}

// Checks by converting and dropping the result, so a wrong time or number reaches the caller as an
// exception. Texts are skipped, because converting them goes through bewaarGetypteTekst and the
// database. Nothing is changed here, and the previous value can be 0 since only texts use it.
void ClsPersoonHoofdvenster::keurVeld(QStringView naamVanVeld, const QString& text)
{
    if (const Vorm* vorm = vormVan(naamVanVeld); vorm && vorm->soort != Vorm::tekst)
        alsWaarde(*vorm, NsTekst::trim(text), 0);
}

QString ClsPersoonHoofdvenster::veldTekst(QStringView naamVanVeld) const
{
    // Without a database or a person there is nothing to show, and the text lists below need the
    // database.
    if (!Database || persoon.idGet() == 0)
        return {};
    const Veldcode code(naamVanVeld);
    if (const auto* veld = zoek(persoonvelden, code))
        return alsTekst(veld->vorm, (persoon.*veld->lees)());
    if (const auto* veld = zoek(geboortevelden, code))
        return alsTekst(veld->vorm, geboorte.*veld->waarde);
    if (const auto* veld = zoek(overlijdensvelden, code))
        return alsTekst(veld->vorm, overlijden.*veld->waarde);
    if (const auto* veld = zoek(relatievelden, code))
        return partnerIndex < 0 ? QString()
                                : alsTekst(veld->vorm, relaties[std::size_t(partnerIndex)].record.*veld->waarde);
    // From here on the codes have no row in the tables: their text is worked out on the spot.
    if (code == geslachtstekst)
        return ClsVertaler::vertaal(persoon.geslachtGet() == gsOnbekend ? u"M/V"_s
                                    : persoon.geslachtGet() == gsMan    ? u"Man"_s
                                                                        : u"Vrouw"_s);
    if (code == fototitel)
        return Database->materiaalteksten.leesTekst(huidigMateriaal().omschrijving);
    if (code == leeftijd)
        return Database->leeftijdTekst(persoon, false);
    if (code == nummer)
        return QString::number(persoonId);
    if (code == privacyreden) {
        // The judgement runs on a fresh copy, with the filter set for this block, and the reason
        // is read from that same copy. The shown person is not touched.
        const Privacystatus::Wacht filter(pfsToepassen);
        ClsPersoon beoordeeld = Database->personenlijst.geefKopie(persoonId);
        Database->magPubliceren(beoordeeld, false);
        return beoordeeld.privacyReden();
    }
    return {};
}

// Turns a text that could not be stored into false. Other exceptions, such as EConvertError for a
// wrong time, go on to the caller.
bool ClsPersoonHoofdvenster::wijzigVeld(QStringView naamVanVeld, const QString& text)
{
    try {
        return slaVeldOp(naamVanVeld, text);
    } catch (const TekstNietOpgeslagen&) {
        return false;
    }
}

bool ClsPersoonHoofdvenster::slaVeldOp(QStringView naamVanVeld, const QString& text)
{
    const Veldcode code(naamVanVeld);
    // Must be set before any change, because the functions that write only ever turn it to false.
    // A code that no branch below handles therefore returns true without writing.
    opgeslagen = true;
    if (const auto* veld = zoek(persoonvelden, code)) {
        // Converted outside the change, so an exception leaves the record as it was, and the
        // change can run twice with the same number.
        const std::uint32_t waarde = alsWaarde(veld->vorm, text, (persoon.*veld->lees)());
        wijzigPersoon([&](P& p) {
            (p.*veld->zet)(waarde);
            if (veld->vanOverlijden && waarde)
                p.overledenSet(1);
        });
    } else if (const auto* geboorteveld = zoek(geboortevelden, code)) {
        const std::uint32_t waarde = alsWaarde(geboorteveld->vorm, text, geboorte.*geboorteveld->waarde);
        wijzigGeboorte([&](G& g) { g.*geboorteveld->waarde = waarde; });
        // The birth time is kept in the person as well as in the birth record, so both must be
        // written or they would differ.
        if (code == geboortetijd)
            wijzigPersoon([&](P& p) { p.geboortetijdSet(waarde); });
    } else if (const auto* overlijdensveld = zoek(overlijdensvelden, code)) {
        const std::uint32_t waarde = alsWaarde(overlijdensveld->vorm, text, overlijden.*overlijdensveld->waarde);
        wijzigOverlijden([&](O& o) { o.*overlijdensveld->waarde = waarde; });
        // A filled field of the death record implies death. Emptying one does not make the person
        // alive again, as other facts may remain.
        if (waarde)
            wijzigPersoon([](P& p) { p.overledenSet(1); });
    } else if (const auto* relatieveld = zoek(relatievelden, code)) {
        // No relation to write to; this does not count as a failed save.
        if (partnerIndex < 0)
            return true;
        const std::uint32_t waarde =
            alsWaarde(relatieveld->vorm, text, relaties[std::size_t(partnerIndex)].record.*relatieveld->waarde);
        wijzigRelatie([&](R& r) { r.*relatieveld->waarde = waarde; });
    } else if (code == fototitel && fotoIndex >= 0) {
        opgeslagen = Materiaalbeheer::zetOmschrijving(*Database, persoonId, huidigMateriaalId(), text);
        // Reloads the material, so that the window shows what was stored.
        laadMateriaal();
    } else if (code == geslachtstekst) {
        // Compares with the translated words that veldTekst shows. Any other text, "M/V" or an
        // empty one included, gives 2.
        const unsigned geslacht = text == ClsVertaler::vertaal(u"Vrouw"_s) ? 0
                                  : text == ClsVertaler::vertaal(u"Man"_s) ? 1
                                                                           : 2;
        wijzigPersoon([&](P& p) { p.geslachtSet(geslacht); });
    }
    return opgeslagen;
}

bool ClsPersoonHoofdvenster::veldVlag(QStringView naamVanVeld) const
{
    const Veldcode code(naamVanVeld);
    if (const auto* vlag = zoek(persoonvlaggen, code))
        return (persoon.*vlag->lees)();
    if (const auto* keuze = zoek(geslachten, code))
        return persoon.geslachtGet() == keuze->waarde;
    if (const auto* keuze = zoek(lijkbezorgingen, code))
        return persoon.begrafenistypeGet() == keuze->waarde;
    if (code == fotoPubliceren)
        return huidigMateriaal().publiceren;
    // The remaining codes describe the relation, which exists only with a selected partner.
    if (partnerIndex < 0)
        return false;
    const R& relatie = relaties[std::size_t(partnerIndex)].record;
    if (const auto* keuze = zoek(relatievormen, code))
        return relatie.typeGet() == keuze->waarde;
    if (const auto* keuze = zoek(scheidingssoorten, code))
        return relatie.scheidingstypeGet() == keuze->waarde;
    return false;
}

// Returns the state of the flag afterwards, which can differ from what was asked. The caller
// should show that result instead of its own value.
bool ClsPersoonHoofdvenster::zetVlag(QStringView naamVanVeld, bool waarde)
{
    const Veldcode code(naamVanVeld);
    // The deceased flag cannot be unticked as long as there are facts about the death; true tells
    // the caller that it stays ticked.
    if (code == overleden && !waarde && heeftOverlijdensgegevens())
        return true;
    if (const auto* vlag = zoek(persoonvlaggen, code)) {
        // These two are commands: each time the other way.
        if (code == kinderloos || code == geenPartner)
            waarde = !veldVlag(naamVanVeld);
        // The new value is settled before this point. The change runs on the stored and on the
        // shown person, and a toggle inside it could give the two different results. A stillborn
        // child is also marked deceased, and from then on heeftOverlijdensgegevens keeps that flag
        // ticked.
        wijzigPersoon([&](P& p) {
            (p.*vlag->zet)(waarde);
            if (code == levenloos && waarde)
                p.overledenSet(1);
        });
    } else if (const auto* geslacht = zoek(geslachten, code)) {
        // The requested value is not used for a choice: clicking the ticked one stores the same
        // sex again. The burial type and the relation form work likewise.
        wijzigPersoon([&](P& p) { p.geslachtSet(geslacht->waarde); });
    } else if (const auto* bezorging = zoek(lijkbezorgingen, code)) {
        wijzigPersoon([&](P& p) { p.begrafenistypeSet(bezorging->waarde); });
    } else if (const auto* vorm = zoek(relatievormen, code)) {
        wijzigRelatie([&](R& r) { zetVorm(r, vorm->waarde); });
    } else if (const auto* scheiding = zoek(scheidingssoorten, code)) {
        // Here unticking does count and stores 0, so that neither of the two is ticked.
        wijzigRelatie([&](R& r) { r.scheidingstypeSet(waarde ? scheiding->waarde : 0); });
    } else if (code == fotoPubliceren && fotoIndex >= 0) {
        Materiaalbeheer::zetPubliceren(*Database, persoonId, huidigMateriaalId(), waarde);
        laadMateriaal();
    }
    // Read from the shown copy, which changes only after a successful write. After a failed one
    // the old state comes back.
    return veldVlag(naamVanVeld);
}

void ClsPersoonHoofdvenster::zetKleur(std::uint32_t kleur)
{
    wijzigPersoon([&](P& p) { p.kleurSet(kleur); });
}

// Guards the deceased flag in zetVlag. Stillbirth counts as such a fact, but the deceased flag
// itself and the burial type do not.
bool ClsPersoonHoofdvenster::heeftOverlijdensgegevens() const
{
    const O& o = overlijden;
    return persoon.overlijdensdatumGet() || persoon.overlijdensplaatsGet() || persoon.begrafenisdatumGet() ||
           persoon.begrafenisplaatsGet() || persoon.geefNotitieId3() || persoon.levenloosGeborenGet() || o.tijd ||
           o.oorzaak || o.bronOverlijden || o.aangiftedatum || o.bronAangifte || o.bronBegrafenis;
}

// Changes the form together with the witnesses that hang on it, asking first when something would
// be lost. False means that nothing was changed: no partner, the same form already, or a refusal.
bool ClsPersoonHoofdvenster::wijzigRelatievorm(unsigned vorm)
{
    if (partnerIndex < 0)
        return false;
    Relatie& relatie = relaties[std::size_t(partnerIndex)];
    if (relatie.record.typeGet() == vorm)
        return false;
    // Only these two forms keep witnesses.
    const auto heeftGetuigen = [](unsigned v) { return v == rvHuwelijk || v == rvGeregistreerdPartnerschap; };
    bool getuigenWeg = false;
    if (vorm == rvGeenRelatie) {
        // What would be left of the relation, with the old type put back. Comparing it with the
        // present record shows whether other data would be lost, because a difference in type
        // alone should not lead to a question.
        R leeg(relatie.record.relatieId);
        leeg.persoon1 = relatie.record.persoon1;
        leeg.persoon2 = relatie.record.persoon2;
        leeg.typeSet(relatie.record.typeGet());
        getuigenWeg = true;
        if ((!relatie.getuigen.isLeeg() || !(relatie.record == leeg)) &&
            !vraagJaNee(ClsVertaler::vertaal(u"Door het wijzigen van de relatievorm in 'Geen relatie' worden de "
                                             "gegevens van de huidige relatievorm verwijderd."_s) +
                        u'\n' + ClsVertaler::vertaal(u"Wilt u doorgaan?"_s)))
            return false;
    } else if (!relatie.getuigen.isLeeg() && !heeftGetuigen(vorm)) {
        getuigenWeg = true;
        if (!vraagJaNee(u"Door het wijzigen van de relatievorm worden de getuigen verwijderd. De relatievorm toch "
                        "wijzigen?"_s))
            return false;
    }
    // Runs after the questions, so a refusal leaves the links untouched. From marriage to
    // registered partnership, getuigenWeg is still false and the witnesses stay, with
    // ktGetuigePartnerschap as their new link type.
    for (ClsPersoonKoppeling& getuige : relatie.getuigen)
        if (getuigenWeg)
            Database->verwijderKoppeling(getuige.koppeling);
        else
            Database->wijzigKoppelingType(getuige.koppeling,
                                          vorm == rvHuwelijk ? ktGetuigeHuwelijk : ktGetuigePartnerschap);
    wijzigRelatie([vorm](R& r) {
        zetVorm(r, vorm);
        r.scheidingstypeSet(stGeenScheiding); // each form ends in its own way
    });
    return true;
}

// ---- onto the stored record: the window's copy may be older, or show less than there is

void ClsPersoonHoofdvenster::wijzigPersoon(const std::function<void(ClsPersoonRecord&)>& wijziging)
{
    // The change is made on a fresh copy, so that older values in the window do not overwrite
    // newer ones. Both versions go to schrijfPersoon. After success the same change runs again on
    // the shown person, so it must give the same result twice and not depend on the first run.
    const ClsPersoon oud = Database->personenlijst.geefKopie(persoonId);
    ClsPersoon nieuw = oud;
    wijziging(nieuw);
    if (Database->schrijfPersoon(oud, nieuw, true))
        wijziging(persoon);
    else
        opgeslagen = false;
}

// The shared path for the birth and death records: read, change, write, and then repeat the change
// on the shown record. The member pointers choose the pair of database functions, which must be
// for the same record type.
template <class Record>
void ClsPersoonHoofdvenster::wijzigRecord(Record& getoond, const std::function<void(Record&)>& wijziging,
                                          void (ClsDatabase::*lees)(const ClsPersoon&, Record&) const,
                                          bool (ClsDatabase::*schrijf)(const Record&))
{
    // Has to be in force before the read. With the filter applied, hidden fields could come back
    // empty and the write would then erase them.
    const Privacystatus::Wacht alles(pfsNietToepassen);
    Record record(persoonId);
    (Database->*lees)(Database->personenlijst.geefKopie(persoonId), record);
    // Set again after the read, so the record is written under this person whatever the read left
    // in it.
    record.persoonId = persoonId;
    wijziging(record);
    if ((Database->*schrijf)(record))
        wijziging(getoond);
    else
        opgeslagen = false;
}

void ClsPersoonHoofdvenster::wijzigGeboorte(const std::function<void(ClsGeboorteRecord&)>& wijziging)
{
    wijzigRecord(geboorte, wijziging, &ClsDatabase::leesGeboorte, &ClsDatabase::schrijfGeboorte);
}

void ClsPersoonHoofdvenster::wijzigOverlijden(const std::function<void(ClsOverlijdenRecord&)>& wijziging)
{
    wijzigRecord(overlijden, wijziging, &ClsDatabase::leesOverlijden, &ClsDatabase::schrijfOverlijden);
}

void ClsPersoonHoofdvenster::wijzigRelatie(const std::function<void(ClsRelatieRecord&)>& wijziging)
{
    if (partnerIndex < 0)
        return;
    // partners and relaties are both indexed by partnerIndex, so they must keep the same order and
    // length.
    const ClsKoppelingRecord& koppeling = partners[partnerIndex].koppeling;
    R record;
    Database->leesRelatie(koppeling.relatieId, koppeling.id1, koppeling.id2, record, false);
    // For a woman the two numbers of the link are swapped: with id1 7 and id2 9, persoon1 becomes
    // 9 and persoon2 becomes 7. Otherwise they are taken over as they are.
    if (record.relatieId == 0) { // partners without a relation yet: the man comes first
        const bool vrouw = persoon.geslachtGet() == gsVrouw;
        record.relatieId = koppeling.relatieId;
        record.persoon1 = vrouw ? koppeling.id2 : koppeling.id1;
        record.persoon2 = vrouw ? koppeling.id1 : koppeling.id2;
    }
    wijziging(record);
    // The shown relation follows only after a successful write, as with the other records; a
    // failure is reported through opgeslagen.
    if (Database->schrijfRelatie(record, true))
        wijziging(relaties[std::size_t(partnerIndex)].record);
    else
        opgeslagen = false;
}
