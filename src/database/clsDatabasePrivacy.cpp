/*
 * Judges whether a person may be shown under PreferencesPrivacy, and strips the person if not.
 * magPubliceren leads to privacyfilterRegels, which tries exclusion, consent, the person's own
 * dates and then the family; the first rule that can decide gives the verdict and its translated
 * reason. The filter status of the calling thread matters as much as the setting: the rules switch
 * it off while they read, because the readers of births and deaths ask for a verdict themselves.
 * schermPersoonAf decides what remains of a refused person.
 */
#include "database/recordbestanden.h"
#include "dates/clsDatum.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"

using namespace Qt::StringLiterals;

namespace
{
// The verdict of one rule. The reason is stored in the person by privacyfilterRegels, unless the
// person is stripped.
struct Oordeel {
    bool publiceren;
    QString reden; // translated
};

// Callers take 0 as a sign to look at the next date, so a year must be tested against 0 and not
// for being positive.
int jaarVan(std::uint32_t datum) // before Christ negative; 0 when it gives no usable year
{
    const ClsDatum d(datum);
    return d.jaartal() ? d.jaar() : 0;
}

int ditJaar()
{
    return ClsDatum(ClsDatum::vandaag()).jaar();
}

// Whether something that happened in a year is long enough ago.
Oordeel naJaren(const QString& gebeurtenis, int jaar, int grens)
{
    // Counts calendar years, not birthdays. With a limit of 100, the year 1924 passes from 1
    // January 2024 on (2024 - 1924 = 100), while 1925 gives 99 and fails.
    const bool publiceren = ditJaar() - jaar >= grens;
    // The event is joined in before translating, so vertaal gets the whole phrase; only the number
    // stays outside it.
    const QString begin = publiceren ? u"Publiceren: "_s + gebeurtenis + u" is "_s
                                     : u"Niet publiceren: "_s + gebeurtenis + u" is nog geen "_s;
    const QString eind = publiceren ? u" jaar of langer geleden"_s : u" jaar geleden"_s;
    return {publiceren, ClsVertaler::vertaal(begin) + QString::number(grens) + ClsVertaler::vertaal(eind)};
}

Oordeel publiceer(const QString& reden)
{
    return {true, ClsVertaler::vertaal(reden)};
}

// Partners without a usable year are passed over. The test on !laatste is needed for years before
// Christ: -50 is not above the starting value 0 and would otherwise be lost.
int laatsteRelatiejaar(const ClsPersoonKoppelingen& partners)
{
    int laatste = 0;
    for (const ClsPersoonKoppeling& partner : partners)
        if (const int jaar = jaarVan(partner.relatieDatum); jaar && (!laatste || jaar > laatste))
            laatste = jaar;
    return laatste;
}

// Takes the first fact with a usable year in the order leesFeiten delivers, which need not be the
// earliest. The end date counts only where the begin date is 0.
int jaarVanEersteFeit(const ClsDatabase& boom, std::uint32_t persoonId)
{
    std::vector<ClsFeitRecord> feiten;
    boom.leesFeiten(persoonId, itemPersoon, feiten, -1, false);
    for (const ClsFeitRecord& feit : feiten)
        if (const int jaar = jaarVan(feit.begindatum ? feit.begindatum : feit.einddatum))
            return jaar;
    return 0;
}

// Looks for the smallest year, as the earliest testimony puts the birth furthest back. It returns
// 0 when no testimony has a usable year.
int jaarVanEersteGetuigenis(const ClsDatabase& boom, std::uint32_t persoonId)
{
    ClsPersoonKoppelingen getuigenissen;
    boom.zoekGetuigenissen(persoonId, getuigenissen);
    int eerste = 0;
    for (const ClsPersoonKoppeling& getuigenis : getuigenissen) {
        const int jaar = jaarVan(getuigenis.gebeurtenisdatum(boom));
        if (jaar && (!eerste || jaar < eerste))
            eerste = jaar;
    }
    return eerste;
}

// What the years of a close relative make likely: how much older the person is, and how long he outlives him at most.
bool langGeledenVolgens(const ClsDatabase& boom, const ClsPersoonKoppelingen& verwanten, int naGeboorte,
                        int naOverlijden)
{
    // One relative is enough. With naGeboorte -25, a child born in 1930 puts the person's birth at
    // 1905, so a limit of 100 years is met from 2005 on. A relative without known years proves
    // nothing and counts as no.
    return std::any_of(verwanten.begin(), verwanten.end(), [&](const ClsPersoonKoppeling& verwant) {
        const int geboren = boom.geboortejaar(verwant.persoon), overleden = boom.overlijdensjaar(verwant.persoon);
        return (geboren && ditJaar() - (geboren + naGeboorte) >= PreferencesPrivacy.YearsAfterBirth) ||
               (overleden && ditJaar() - (overleden + naOverlijden) >= PreferencesPrivacy.YearsAfterDeath);
    });
}

// For somebody who left no date of his own.
Oordeel oordeelNaarFamilie(const ClsDatabase& boom, const ClsPersoon& persoon, const ClsPersoonKoppelingen& partners)
{
    constexpr std::uint32_t genoegGeneraties = 4;
    std::uint32_t generaties = 0;
    boom.telGeneratiesNakomelingen(persoon.idGet(), genoegGeneraties, generaties);
    // Four generations of descendants settle it without any date, so this comes before the
    // estimates.
    if (generaties >= genoegGeneraties)
        return publiceer(u"Publiceren: nageslacht bestaat uit minstens 4 generaties"_s);
    ClsPersoonKoppelingen verwanten;
    boom.zoekGekoppeldePersonen(persoon.idGet(), ktKind, false, verwanten);
    if (langGeledenVolgens(boom, verwanten, -25, 75))
        return publiceer(u"Publiceren: op basis van de gegevens van de kinderen."_s);
    // A partner may be the older one: a partner born in 1890 puts the person's birth at 1920, the
    // cautious side.
    if (langGeledenVolgens(boom, partners, 30, 75))
        return publiceer(u"Publiceren: op basis van de gegevens van de partner."_s);
    boom.zoekGekoppeldePersonen(persoon.idGet(), ktOuder, false, verwanten);
    if (langGeledenVolgens(boom, verwanten, 30, 100))
        return publiceer(u"Publiceren: op basis van de gegevens van de ouders."_s);
    // With nothing to go by, the person stays hidden.
    return {false, ClsVertaler::vertaal(u"Niet publiceren: geboorte-, relatie- en overlijdensdatum niet bekend"_s)};
}

// By what is known of the person's life, the surest first. The calling thread reads without the filter here.
Oordeel oordeelNaarLeven(const ClsDatabase& boom, const ClsPersoon& persoon)
{
    // The first step that finds a year decides, also when it says no: for somebody who died 5
    // years ago under a limit of 10, an early birth year no longer counts. A step without a usable
    // year passes on to the next.
    const auto& grens = PreferencesPrivacy;
    if (persoon.overledenGet()) {
        // A limit of 0 needs no year, so it also covers a deceased person whose date is unknown.
        if (grens.YearsAfterDeath == 0)
            return publiceer(u"Publiceren: persoon is overleden"_s);
        if (const int jaar = boom.overlijdensjaar(persoon))
            return naJaren(u"(aangifte) overlijden"_s, jaar, grens.YearsAfterDeath);
    }
    ClsPersoonKoppelingen partners;
    boom.zoekGekoppeldePersonen(persoon.idGet(), ktPartner, persoon.partnersGesorteerdGet(), partners);
    if (!partners.isLeeg()) {
        if (grens.YearsAfterRelation == 0)
            return publiceer(u"Publiceren: laatste relatie is 0 jaar of langer geleden"_s);
        if (const int jaar = laatsteRelatiejaar(partners))
            return naJaren(u"laatste relatie"_s, jaar, grens.YearsAfterRelation);
    }
    if (const int jaar = boom.geboortejaar(persoon))
        return naJaren(u"(aangifte) geboorte"_s, jaar, grens.YearsAfterBirth);
    if (const int jaar = jaarVanEersteFeit(boom, persoon.idGet()))
        return naJaren(u"geschatte (aangifte) geboorte op basis van een feit"_s, jaar, grens.YearsAfterBirth);
    // A witness is taken to be at least 18. A first testimony in 1900 gives birth in 1882, which
    // meets a limit of 100 years from 1982 on.
    constexpr int leeftijdVanGetuige = 18;
    if (const int jaar = jaarVanEersteGetuigenis(boom, persoon.idGet()))
        return naJaren(u"geschatte geboorte (op basis van een getuigenis)"_s, jaar - leeftijdVanGetuige,
                       grens.YearsAfterBirth);
    return oordeelNaarFamilie(boom, persoon, partners);
}

bool filterGeldt()
{
    return Privacystatus::huidige() == pfsToepassen;
}
} // namespace

// With reduceer, a refused person is stripped in place, and true then means that something is left
// to show, not that the person is complete. Without it, the person keeps its data and only gets
// the reason.
bool ClsDatabase::magPubliceren(ClsPersoon& persoon, bool reduceer) const
{
    if (PreferencesPrivacy.Active)
        return privacyfilterRegels(persoon, reduceer);
    persoon.privacyRedenSet(ClsVertaler::vertaal(u"Publiceren: privacyfilter staat uit"_s));
    return true;
}

// Asks without reduceer, so a person who would be shown stripped counts as not publishable. An
// unknown id gives false whether or not the filter applies.
bool ClsDatabase::magPersoonPubliceren(std::uint32_t id) const
{
    if (!PreferencesPrivacy.Active || !filterGeldt())
        return personenlijst.zoek(id) != nullptr;
    ClsPersoon persoon = personenlijst.geefKopie(id);
    return persoon.idGet() != 0 && magPubliceren(persoon, false);
}

bool ClsDatabase::privacyfilterRegels(ClsPersoon& persoon, bool reduceer) const
{
    if (!filterGeldt()) {
        persoon.privacyRedenSet(ClsVertaler::vertaal(u"Publiceren: geen controle op privacyfilter"_s));
        return true;
    }
    // Exclusion goes before consent and before all limits, and leaves nothing, whatever the
    // settings allow for other hidden persons.
    if (persoon.uitsluitenVanPublicatieGet()) {
        if (reduceer)
            persoon = ClsPersoon();
        else
            persoon.privacyRedenSet(
                ClsVertaler::vertaal(u"Uitsluiten van publicatie: optie 'uitsluiten van publicatie' is aangevinkt"_s));
        return false;
    }
    Oordeel oordeel;
    if (persoon.toestemmingTotPublicatieGet()) {
        oordeel = publiceer(u"Publiceren: toestemming tot publicatie verleend"_s);
    } else if (PreferencesPrivacy.YearsAfterBirth == 0) {
        oordeel = publiceer(u"Publiceren: geboorte is 0 jaar of langer geleden"_s);
    } else {
        // Holds for this block only. With the filter on, a person without dates would run in a
        // circle: geboortejaar calls leesGeboorte, that calls magPersoonPubliceren, and that comes
        // back here for the same person.
        const Privacystatus::Wacht zonderFilter(pfsNietToepassen);
        oordeel = oordeelNaarLeven(*this, persoon);
    }
    if (!oordeel.publiceren && reduceer)
        return schermPersoonAf(persoon);
    persoon.privacyRedenSet(oordeel.reden);
    return oordeel.publiceren;
}

bool ClsDatabase::schermPersoonAf(ClsPersoon& persoon) const
{
    const auto& keuze = PreferencesPrivacy;
    // Emptied first and then refilled field by field, so a field added to ClsPersoon stays hidden
    // until it is copied here. An early return leaves an empty person.
    const ClsPersoon heel = std::exchange(persoon, ClsPersoon());
    // Settings without any choice hide the whole person too.
    if (keuze.PublishNothing || !(keuze.PublishName || keuze.PublishText) || heel.idGet() == 0)
        return false;

    persoon.idSet(heel.idGet());
    persoon.geslachtSet(heel.geslachtGet());
    persoon.partnersGesorteerdSet(heel.partnersGesorteerdGet());
    persoon.kinderenGesorteerdSet(heel.kinderenGesorteerdGet());
    persoon.afgeschermdeDatumsSet(heel.geboortedatumGet() ? heel.geboortedatumGet() : heel.doopdatumGet(),
                                  heel.overlijdensdatumOfVervanger());
    if (keuze.PublishName) {
        persoon.achternaamSet(heel.achternaamGet());
        persoon.tussenvoegselSet(heel.geefTussenvoegselId());
        persoon.voornaamSet(heel.voornaamGet());
        persoon.roepnaamSet(heel.roepnaamGet());
        persoon.uitsluitenVanPublicatieSet(heel.uitsluitenVanPublicatieGet());
        persoon.toestemmingTotPublicatieSet(heel.toestemmingTotPublicatieGet());
    } else {
        // Only the surname gets the label; the other parts of the name stay empty.
        persoon.achternaamSet(ClsPersoonRecord::privacylabel);
    }
    return true;
}

// The dates of the registration are read as the calling thread may see them: the rules above read everything.
int ClsDatabase::geboortejaar(const ClsPersoon& persoon) const
{
    // A date can be filled in and still give no year, so the search goes on to the baptism and
    // then to the registration. If that may not be read, the fresh record stays empty.
    for (const std::uint32_t datum : {persoon.geboortedatumOfVervanger(), persoon.doopdatumGet()})
        if (const int jaar = jaarVan(datum))
            return jaar;
    ClsGeboorteRecord geboorte;
    leesGeboorte(persoon, geboorte);
    return jaarVan(geboorte.aangiftedatum);
}

// Works like geboortejaar and can be a year late: for a death on 30 December 1900 of which only
// the burial on 3 January 1901 is known, the result is 1901.
int ClsDatabase::overlijdensjaar(const ClsPersoon& persoon) const
{
    for (const std::uint32_t datum : {persoon.overlijdensdatumGet(), persoon.begrafenisdatumGet()})
        if (const int jaar = jaarVan(datum))
            return jaar;
    ClsOverlijdenRecord overlijden;
    leesOverlijden(persoon, overlijden);
    return jaarVan(overlijden.aangiftedatum);
}
