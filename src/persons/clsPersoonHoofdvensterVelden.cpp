#include "clsPersoonHoofdvenster.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "dates/clsDatum.h"
#include "dates/clsTijd.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "storage/bestandsoorten.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "templates/sjabloontokens.h"
#include <algorithm>

using namespace Qt::StringLiterals;

// What each field of the window stands for. The numbers are those of the field codes among the template words.
namespace
{
using P = ClsPersoonRecord;
using G = ClsGeboorteRecord;
using O = ClsOverlijdenRecord;
using R = ClsRelatieRecord;

// How a stored word is written: a date, a time, a number, or a text of one of the tree's lists.
struct Vorm {
    enum Soort { datum, tijd, getal, tekst } soort;
    eKwistelbestand lijst = kbPersoon; // of a text
};
constexpr Vorm datum{Vorm::datum}, tijd{Vorm::tijd}, getal{Vorm::getal}, plaats{Vorm::tekst, kbPlaats},
    bron{Vorm::tekst, kbBron}, notitie{Vorm::tekst, kbNotitie}, naam{Vorm::tekst, kbVoornaam},
    uitzoeken{Vorm::tekst, kbUitzoeken};

struct Persoonveld {
    int token;
    Vorm vorm;
    std::uint32_t (P::*lees)() const;
    void (P::*zet)(std::uint32_t);
    bool vanOverlijden = false; // whoever has it is dead
};
constexpr Persoonveld persoonvelden[] = {
    {106, {Vorm::tekst, kbCode}, &P::geefCodeId, &P::codeSet},
    {3, {Vorm::tekst, kbAchternaam}, &P::achternaamGet, &P::achternaamSet},
    {104, {Vorm::tekst, kbTussenvoegsel}, &P::geefTussenvoegselId, &P::tussenvoegselSet},
    {105, naam, &P::voornaamGet, &P::voornaamSet},
    {96, naam, &P::roepnaamGet, &P::roepnaamSet},
    {35, datum, &P::geboortedatumGet, &P::geboortedatumSet},
    {38, plaats, &P::geboorteplaatsGet, &P::geboorteplaatsSet},
    {17, datum, &P::doopdatumGet, &P::doopdatumSet},
    {18, plaats, &P::doopplaatsGet, &P::doopplaatsSet},
    {70, notitie, &P::geefNotitieId2, &P::geboortenotitieSet},
    {69, notitie, &P::geefNotitieId1, &P::notitieSet},
    {263, notitie, &P::geefNotitieId4, &P::toestemmingsnotitieSet},
    {259, uitzoeken, &P::geefUitzoekenId1, &P::uitzoekenVariabele1CategorieSet},
    {260, uitzoeken, &P::geefUitzoekenId2, &P::uitzoekenVariabele2CategorieSet},
    {261, uitzoeken, &P::geefUitzoekenId3, &P::uitzoekenVariabele3CategorieSet},
    {75, datum, &P::overlijdensdatumGet, &P::overlijdensdatumSet, true},
    {77, plaats, &P::overlijdensplaatsGet, &P::overlijdensplaatsSet, true},
    {9, datum, &P::begrafenisdatumGet, &P::begrafenisdatumSet, true},
    {10, plaats, &P::begrafenisplaatsGet, &P::begrafenisplaatsSet, true},
    {72, notitie, &P::geefNotitieId3, &P::overlijdensnotitieSet, true},
};

template <class Record> struct Recordveld {
    int token;
    Vorm vorm;
    std::uint32_t Record::*waarde;
};
constexpr int tokenGeboortetijd = 39;
constexpr Recordveld<G> geboortevelden[] = {
    {tokenGeboortetijd, tijd, &G::tijd},
    {36, getal, &G::gewicht},
    {37, getal, &G::lengte},
    {2, datum, &G::aangiftedatum},
    {1, bron, &G::bronAangifte},
    {34, bron, &G::bronGeboorte},
    {16, bron, &G::bronDoop},
};
constexpr Recordveld<O> overlijdensvelden[] = {
    {78, tijd, &O::tijd},
    {76, {Vorm::tekst, kbOorzaakOverlijden}, &O::oorzaak},
    {74, bron, &O::bronOverlijden},
    {8, bron, &O::bronBegrafenis},
    {114, datum, &O::aangiftedatum},
    {115, bron, &O::bronAangifte},
};
constexpr Recordveld<R> relatievelden[] = {
    {89, datum, &R::burgerlijkDatum},
    {93, plaats, &R::burgerlijkPlaats},
    {273, bron, &R::burgerlijkBron},
    {274, datum, &R::ondertrouwDatum},
    {275, plaats, &R::ondertrouwPlaats},
    {276, bron, &R::ondertrouwBron},
    {131, datum, &R::kerkelijkDatum},
    {132, plaats, &R::kerkelijkPlaats},
    {133, bron, &R::kerkelijkBron},
    {283, datum, &R::scheidingDatum},
    {284, plaats, &R::scheidingPlaats},
    {280, bron, &R::scheidingBron},
    {279, {Vorm::tekst, kbRedenScheiding}, &R::scheidingReden},
    {71, notitie, &R::notitie},
};

struct Persoonvlag {
    int token;
    unsigned (P::*lees)() const;
    void (P::*zet)(unsigned);
};
constexpr Persoonvlag persoonvlaggen[] = {
    {252, &P::uitzoekenGeboorteGet, &P::uitzoekenGeboorteSet},
    {253, &P::uitzoekenRelatieGet, &P::uitzoekenRelatieSet},
    {254, &P::uitzoekenKinderenGet, &P::uitzoekenKinderenSet},
    {255, &P::uitzoekenOverlijdenGet, &P::uitzoekenOverlijdenSet},
    {256, &P::uitzoekenVariabele1Get, &P::uitzoekenVariabele1Set},
    {257, &P::uitzoekenVariabele2Get, &P::uitzoekenVariabele2Set},
    {258, &P::uitzoekenVariabele3Get, &P::uitzoekenVariabele3Set},
    {84, &P::uitsluitenVanPublicatieGet, &P::uitsluitenVanPublicatieSet},
    {262, &P::toestemmingTotPublicatieGet, &P::toestemmingTotPublicatieSet},
    {458, &P::nietControlerenGet, &P::nietControlerenSet},
    {459, &P::vetGet, &P::vetSet},
    {460, &P::cursiefGet, &P::cursiefSet},
    {461, &P::onderstreeptGet, &P::onderstreeptSet},
    {462, &P::gebruikKleurGet, &P::gebruikKleurSet},
    {464, &P::kinderenGesorteerdGet, &P::kinderenGesorteerdSet},
    {465, &P::partnersGesorteerdGet, &P::partnersGesorteerdSet},
    {73, &P::overledenGet, &P::overledenSet},
    {107, &P::levenloosGeborenGet, &P::levenloosGeborenSet},
    {61, &P::kinderloosGet, &P::kinderloosSet},
    {62, &P::geenPartnerGet, &P::geenPartnerSet},
};
constexpr int tokenOverleden = 73, tokenLevenloos = 107, tokenKinderloos = 61, tokenGeenPartner = 62;

// Flags that each stand for one value of a field: ticking one unticks the others.
struct Keuzevlag {
    int token;
    unsigned waarde;
};
constexpr Keuzevlag geslachten[] = {{63, 0}, {79, 1}, {490, 2}};
constexpr Keuzevlag lijkbezorgingen[] = {{14, 0}, {7, 1}, {112, 2}, {113, 3}, {468, 4}};
constexpr Keuzevlag relatievormen[] = {{123, rvHuwelijk},   {124, rvGeregistreerdPartnerschap},
                                       {125, rvSamenleven}, {126, rvOverig},
                                       {127, rvOnbekend},   {128, rvGeenRelatie}};
constexpr Keuzevlag scheidingssoorten[] = {{281, 1}, {282, 2}};

constexpr int tokenGeslacht = 46, tokenLeeftijd = 57, tokenNummer = 179, tokenPrivacyreden = 463;

template <class Tabel> auto zoek(const Tabel& tabel, int token) -> decltype(std::begin(tabel))
{
    const auto gevonden =
        std::find_if(std::begin(tabel), std::end(tabel), [&](const auto& rij) { return rij.token == token; });
    return gevonden == std::end(tabel) ? nullptr : gevonden;
}

QString alsTekst(const Vorm& vorm, std::uint32_t waarde)
{
    if (waarde == 0)
        return {};
    switch (vorm.soort) {
    case Vorm::datum:
        return ClsDatum(waarde).datumNaarTekst();
    case Vorm::tijd:
        return ClsTijd(waarde).tijdNaarTekst(1);
    case Vorm::getal:
        return QString::number(waarde);
    case Vorm::tekst:
        break;
    }
    return Database->tekstlijst(vorm.lijst).leesTekst(waarde);
}

std::uint32_t alsWaarde(const Vorm& vorm, const QString& text)
{
    if (text.isEmpty())
        return 0;
    std::uint32_t waarde = 0;
    switch (vorm.soort) {
    case Vorm::datum:
        waarde = ClsDatum(0u).tekstNaarDatum(text, false).waarde();
        if (waarde == 0)
            throw EConvertError(u"'%1' is geen geldige datum"_s.arg(text));
        return waarde;
    case Vorm::tijd:
        waarde = ClsTijd(0u).tekstNaarTijd(text).waarde();
        if (waarde == 0)
            throw EConvertError(u"'%1' is geen geldige tijd"_s.arg(text));
        return waarde;
    case Vorm::getal:
        if (const int getal = NsTekst::strToInt(text); getal >= 0)
            return static_cast<std::uint32_t>(getal);
        throw EConvertError(u"'%1' is geen geldig getal"_s.arg(text));
    case Vorm::tekst:
        break;
    }
    return Database->tekstlijst(vorm.lijst).nieuweTekst(text, true);
}

int tokenVan(QStringView code)
{
    return ClsSjabloonTokens::zoekToken(code);
}
} // namespace

ClsTekstlijst* ClsPersoonHoofdvenster::tekstlijstVan(QStringView code)
{
    const int token = tokenVan(code);
    Vorm vorm = datum;
    if (const auto* veld = zoek(persoonvelden, token))
        vorm = veld->vorm;
    else if (const auto* geboorteveld = zoek(geboortevelden, token))
        vorm = geboorteveld->vorm;
    else if (const auto* overlijdensveld = zoek(overlijdensvelden, token))
        vorm = overlijdensveld->vorm;
    else if (const auto* relatieveld = zoek(relatievelden, token))
        vorm = relatieveld->vorm;
    // Nobody wants his notes completed.
    return Database && vorm.soort == Vorm::tekst && vorm.lijst != kbNotitie ? &Database->tekstlijst(vorm.lijst)
                                                                            : nullptr;
}

QString ClsPersoonHoofdvenster::veldTekst(QStringView code) const
{
    if (!Database || persoon.idGet() == 0)
        return {};
    const int token = tokenVan(code);
    if (const auto* veld = zoek(persoonvelden, token))
        return alsTekst(veld->vorm, (persoon.*veld->lees)());
    if (const auto* veld = zoek(geboortevelden, token))
        return alsTekst(veld->vorm, geboorte.*veld->waarde);
    if (const auto* veld = zoek(overlijdensvelden, token))
        return alsTekst(veld->vorm, overlijden.*veld->waarde);
    if (const auto* veld = zoek(relatievelden, token))
        return partnerIndex < 0 ? QString()
                                : alsTekst(veld->vorm, relaties[std::size_t(partnerIndex)].record.*veld->waarde);
    switch (token) {
    case tokenGeslacht:
        return ClsVertaler::vertaal(persoon.geslachtGet() == 2   ? u"M/V"_s
                                    : persoon.geslachtGet() == 1 ? u"Man"_s
                                                                 : u"Vrouw"_s);
    case tokenLeeftijd:
        return Database->leeftijdTekst(persoon, false);
    case tokenNummer:
        return QString::number(persoonId);
    case tokenPrivacyreden: {
        const Privacystatus::Wacht filter(pfsToepassen);
        ClsPersoon beoordeeld = Database->personenlijst.geefKopie(persoonId);
        Database->magPubliceren(beoordeeld, false);
        return beoordeeld.privacyReden();
    }
    default:
        return {};
    }
}

bool ClsPersoonHoofdvenster::wijzigVeld(QStringView code, const QString& text)
{
    const int token = tokenVan(code);
    opgeslagen = true;
    if (const auto* veld = zoek(persoonvelden, token)) {
        const std::uint32_t waarde = alsWaarde(veld->vorm, text);
        wijzigPersoon([&](P& p) {
            (p.*veld->zet)(waarde);
            if (veld->vanOverlijden && waarde)
                p.overledenSet(1);
        });
    } else if (const auto* geboorteveld = zoek(geboortevelden, token)) {
        const std::uint32_t waarde = alsWaarde(geboorteveld->vorm, text);
        wijzigGeboorte([&](G& g) { g.*geboorteveld->waarde = waarde; });
        if (token == tokenGeboortetijd)
            wijzigPersoon([&](P& p) { p.geboortetijdSet(waarde); });
    } else if (const auto* overlijdensveld = zoek(overlijdensvelden, token)) {
        const std::uint32_t waarde = alsWaarde(overlijdensveld->vorm, text);
        wijzigOverlijden([&](O& o) { o.*overlijdensveld->waarde = waarde; });
        if (waarde)
            wijzigPersoon([](P& p) { p.overledenSet(1); });
    } else if (const auto* relatieveld = zoek(relatievelden, token)) {
        if (partnerIndex < 0)
            return true;
        const std::uint32_t waarde = alsWaarde(relatieveld->vorm, text);
        wijzigRelatie([&](R& r) { r.*relatieveld->waarde = waarde; });
    } else if (token == tokenGeslacht) {
        const unsigned geslacht = text == ClsVertaler::vertaal(u"Vrouw"_s) ? 0
                                  : text == ClsVertaler::vertaal(u"Man"_s) ? 1
                                                                           : 2;
        wijzigPersoon([&](P& p) { p.geslachtSet(geslacht); });
    }
    return opgeslagen;
}

bool ClsPersoonHoofdvenster::veldVlag(QStringView code) const
{
    const int token = tokenVan(code);
    if (const auto* vlag = zoek(persoonvlaggen, token))
        return (persoon.*vlag->lees)();
    if (const auto* keuze = zoek(geslachten, token))
        return persoon.geslachtGet() == keuze->waarde;
    if (const auto* keuze = zoek(lijkbezorgingen, token))
        return persoon.begrafenistypeGet() == keuze->waarde;
    if (partnerIndex < 0)
        return false;
    const R& relatie = relaties[std::size_t(partnerIndex)].record;
    if (const auto* keuze = zoek(relatievormen, token))
        return relatie.typeGet() == keuze->waarde;
    if (const auto* keuze = zoek(scheidingssoorten, token))
        return relatie.scheidingstypeGet() == keuze->waarde;
    return false;
}

bool ClsPersoonHoofdvenster::zetVlag(QStringView code, bool waarde)
{
    const int token = tokenVan(code);
    if (token == tokenOverleden && !waarde && heeftOverlijdensgegevens())
        return true;
    if (const auto* vlag = zoek(persoonvlaggen, token)) {
        // These two are commands: each time the other way.
        if (token == tokenKinderloos || token == tokenGeenPartner)
            waarde = !veldVlag(code);
        wijzigPersoon([&](P& p) {
            (p.*vlag->zet)(waarde);
            if (token == tokenLevenloos && waarde)
                p.overledenSet(1);
        });
    } else if (const auto* geslacht = zoek(geslachten, token)) {
        wijzigPersoon([&](P& p) { p.geslachtSet(geslacht->waarde); });
    } else if (const auto* bezorging = zoek(lijkbezorgingen, token)) {
        wijzigPersoon([&](P& p) { p.begrafenistypeSet(bezorging->waarde); });
    } else if (const auto* vorm = zoek(relatievormen, token)) {
        bewaarRelatievorm(vorm->waarde);
    } else if (const auto* scheiding = zoek(scheidingssoorten, token)) {
        wijzigRelatie([&](R& r) { r.scheidingstypeSet(waarde ? scheiding->waarde : 0); });
    }
    return veldVlag(code);
}

void ClsPersoonHoofdvenster::zetKleur(std::uint32_t kleur)
{
    wijzigPersoon([&](P& p) { p.kleurSet(kleur); });
}

bool ClsPersoonHoofdvenster::heeftOverlijdensgegevens() const
{
    const O& o = overlijden;
    return persoon.overlijdensdatumGet() || persoon.overlijdensplaatsGet() || persoon.begrafenisdatumGet() ||
           persoon.begrafenisplaatsGet() || persoon.geefNotitieId3() || persoon.levenloosGeborenGet() || o.tijd ||
           o.oorzaak || o.bronOverlijden || o.aangiftedatum || o.bronAangifte || o.bronBegrafenis;
}

bool ClsPersoonHoofdvenster::wijzigRelatievorm(unsigned vorm)
{
    if (partnerIndex < 0)
        return false;
    Relatie& relatie = relaties[std::size_t(partnerIndex)];
    const auto heeftGetuigen = [](unsigned v) { return v == rvHuwelijk || v == rvGeregistreerdPartnerschap; };
    bool getuigenWeg = false;
    if (vorm == rvGeenRelatie) {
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
    for (ClsPersoonKoppeling& getuige : relatie.getuigen)
        if (getuigenWeg)
            Database->verwijderKoppeling(getuige.koppeling);
        else
            Database->wijzigKoppelingType(getuige.koppeling,
                                          vorm == rvHuwelijk ? ktGetuigeHuwelijk : ktGetuigePartnerschap);
    bewaarRelatievorm(vorm);
    return true;
}

void ClsPersoonHoofdvenster::bewaarRelatievorm(unsigned vorm)
{
    wijzigRelatie([&](R& r) {
        if (vorm == rvGeenRelatie) { // nothing but the two persons stays
            const R oud = r;
            r = R(oud.relatieId);
            r.persoon1 = oud.persoon1;
            r.persoon2 = oud.persoon2;
        }
        r.typeSet(vorm);
    });
}

// ---- onto the stored record: the window's copy may be older, or show less than there is

void ClsPersoonHoofdvenster::wijzigPersoon(const std::function<void(ClsPersoonRecord&)>& wijziging)
{
    const ClsPersoon oud = Database->personenlijst.geefKopie(persoonId);
    ClsPersoon nieuw = oud;
    wijziging(nieuw);
    if (Database->schrijfPersoon(oud, nieuw, true))
        wijziging(persoon);
    else
        opgeslagen = false;
}

void ClsPersoonHoofdvenster::wijzigGeboorte(const std::function<void(ClsGeboorteRecord&)>& wijziging)
{
    const Privacystatus::Wacht alles(pfsNietToepassen);
    G record(persoonId);
    Database->leesGeboorte(Database->personenlijst.geefKopie(persoonId), record);
    record.persoonId = persoonId;
    wijziging(record);
    if (Database->schrijfGeboorte(record))
        wijziging(geboorte);
    else
        opgeslagen = false;
}

void ClsPersoonHoofdvenster::wijzigOverlijden(const std::function<void(ClsOverlijdenRecord&)>& wijziging)
{
    const Privacystatus::Wacht alles(pfsNietToepassen);
    O record(persoonId);
    Database->leesOverlijden(Database->personenlijst.geefKopie(persoonId), record);
    record.persoonId = persoonId;
    wijziging(record);
    if (Database->schrijfOverlijden(record))
        wijziging(overlijden);
    else
        opgeslagen = false;
}

void ClsPersoonHoofdvenster::wijzigRelatie(const std::function<void(ClsRelatieRecord&)>& wijziging)
{
    if (partnerIndex < 0)
        return;
    const ClsKoppelingRecord& koppeling = partners[partnerIndex].koppeling;
    R record;
    Database->leesRelatie(koppeling.relatieId, koppeling.id1, koppeling.id2, record, false);
    if (record.relatieId == 0) { // partners without a relation yet: the man comes first
        const bool vrouw = persoon.geslachtGet() == 0;
        record.relatieId = koppeling.relatieId;
        record.persoon1 = vrouw ? koppeling.id2 : koppeling.id1;
        record.persoon2 = vrouw ? koppeling.id1 : koppeling.id2;
    }
    wijziging(record);
    if (Database->schrijfRelatie(record, true))
        wijziging(relaties[std::size_t(partnerIndex)].record);
    else
        opgeslagen = false;
}
