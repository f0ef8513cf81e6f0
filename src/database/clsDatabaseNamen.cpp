/*
 * Makes names, ages and life dates out of a person's record and links. Names are stored as ids
 * into text lists and dates as numbers, and in both 0 means that there is none. An age runs from
 * leeftijdTekst, which picks the end date, through leeftijdOpDatumTekst, which picks the start and
 * marks estimates, to leeftijdTussenDatums, which words the difference. For a dead person without
 * a date of death or burial, laatsteLevensdatum derives the latest known sign of life from
 * children, partners, facts and witnessed events.
 */
#include "database/recordbestanden.h"
#include "database/records/clsPersoonKoppelingVergelijk.h"
#include "dates/nsDatum.h"
#include "services/clsVertaler.h"
#include "settings/nsInstellingen.h"

using namespace Qt::StringLiterals;

namespace
{
// Id 0 is never looked up in the list.
QString tekstOfLeeg(const ClsTekstlijst& lijst, std::uint32_t id)
{
    return id ? lijst.leesTekst(id) : QString();
}

// Takes the first number that isn't 0. naamVanPersoon uses it for name ids as well, to fall back
// from first name to roepnaam.
std::uint32_t eersteDatum(std::uint32_t datum, std::uint32_t anders)
{
    return datum ? datum : anders;
}

bool isLater(std::uint32_t datum, std::uint32_t dan)
{
    return NsDatum::vergelijkDatums(datum, dan) > 0;
}
} // namespace

// ---- names

QString ClsDatabase::naamVanPersoon(const ClsPersoon& persoon, bool achternaamEerst) const
{
    const std::uint32_t achternaamId = persoon.achternaamGet();
    // The privacy label isn't an id in the list, so it has to be recognised before the lookup.
    const QString achternaam = achternaamId == ClsPersoonRecord::privacylabel ? PreferencesPrivacy.TextToPublish.tekst()
                                                                              : tekstOfLeeg(achternamen, achternaamId);
    const QString tussenvoegsel = tekstOfLeeg(tussenvoegsels, persoon.geefTussenvoegselId());
    const QString voornaam = tekstOfLeeg(voornamen, eersteDatum(persoon.voornaamGet(), persoon.roepnaamGet()));

    // Puts the separator only between two filled parts, so a missing name leaves no loose comma or
    // space.
    const auto samen = [](const QString& a, const QString& scheiding, const QString& b) {
        return a.isEmpty() ? b : b.isEmpty() ? a : a + scheiding + b;
    };
    // Anna, d' and Aumale give "Aumale, Anna d'" here and "Anna d'Aumale" below.
    if (achternaamEerst)
        return samen(achternaam, u", "_s, samen(voornaam, u" "_s, tussenvoegsel));
    // Only a prefix of two characters that ends in an apostrophe is joined without a space. In 't
    // the apostrophe comes first, so that one keeps its space.
    const bool vast = tussenvoegsel.size() == 2 && tussenvoegsel[1] == u'\''; // d'Aumale
    return samen(voornaam, u" "_s, samen(tussenvoegsel, vast ? QString() : u" "_s, achternaam));
}

// With Johanna as first name and Anna as roepnaam, 1 gives "Johanna", 2 "Anna", 3 "Johanna (Anna)"
// and 4 "Johanna". Any other number gives an empty text.
QString ClsDatabase::voornaamVolgensWeergave(const ClsPersoon& persoon, int weergave) const
{
    const QString voornaam = tekstOfLeeg(voornamen, persoon.voornaamGet());
    const QString roepnaam = tekstOfLeeg(voornamen, persoon.roepnaamGet());
    switch (weergave) {
    case 1:
        return voornaam;
    case 2:
        return roepnaam.isEmpty() ? voornaam : roepnaam;
    case 3:
        // Brackets make sense only for two different names; otherwise 3 does the same as 4.
        if (!voornaam.isEmpty() && !roepnaam.isEmpty() && voornaam != roepnaam)
            return voornaam + u" ("_s + roepnaam + u')';
        [[fallthrough]];
    case 4:
        return voornaam.isEmpty() ? roepnaam : voornaam;
    default:
        return {};
    }
}

QString ClsDatabase::roepnaamOfVoornaam(const ClsPersoon& persoon) const
{
    // Chooses by id and not by text, unlike display 2 of voornaamVolgensWeergave.
    return tekstOfLeeg(voornamen, persoon.roepnaamGet() ? persoon.roepnaamGet() : persoon.voornaamGet());
}

// ---- what follows from the person's links

std::uint32_t ClsDatabase::aantalKinderen(std::uint32_t persoonId) const
{
    const auto lijst = koppelingenVan(persoonId);
    return static_cast<std::uint32_t>(std::count_if(
        lijst.begin(), lijst.end(), [](const ClsKoppelingRecord& koppeling) { return koppeling.type == ktKind; }));
}

// False means that the person has no links at all. With true, uit can still be empty. The test on
// type relies on the order of the values: everything from ktHuwelijkGetuigd up is taken as a
// witness link.
bool ClsDatabase::zoekGetuigenissen(std::uint32_t persoonId, ClsPersoonKoppelingen& uit) const
{
    uit.clear();
    const auto lijst = koppelingenVan(persoonId);
    if (lijst.empty())
        return false;
    for (const ClsKoppelingRecord& koppeling : lijst)
        // That somebody was a witness tells of both persons.
        if (koppeling.type >= ktHuwelijkGetuigd && magPersoonPubliceren(persoonId) &&
            magPersoonPubliceren(koppeling.id2))
            uit.voegToe({koppeling, geefPersoon(koppeling.id2)});
    uit.sorteer(ClsPersoonKoppelingVergelijkGebeurtenisdatum(*this));
    return true;
}

// ---- ages

std::uint32_t ClsDatabase::geboortedatumOfDoopdatum(const ClsPersoon& persoon) const
{
    return eersteDatum(persoon.geboortedatumGet(), persoon.doopdatumGet());
}

QString ClsDatabase::leeftijdTussenDatums(std::uint32_t van, std::uint32_t tot, bool nulAlsCijfer) const
{
    if (isLater(van, ClsDatum::vandaag()))
        return {};
    // A start after the end gives "0" when both fall in the same year, and no age when the years
    // differ.
    if (isLater(van, tot))
        return ClsDatum(van).jaarveld() == ClsDatum(tot).jaarveld() ? u"0"_s : QString();
    // The difference comes packed as a date, so its year, month and day fields hold numbers of
    // years, months and days.
    const ClsDatum duur(NsDatum::verschilTussenDatums(van, tot));
    const int jaren = duur.jaarveld(), maanden = duur.maandveld(), dagen = duur.dagveld();
    if (jaren >= ClsDatum::jaarVraagteken)
        return {};
    const QString ongeveer = duur.kwalificatieSymbool();
    const auto aantal = [&](int n, const QString& een, const QString& meer) {
        return ongeveer + QString::number(n) + u' ' + ClsVertaler::vertaal(n == 1 ? een : meer);
    };
    if (jaren == 0) {
        if (nulAlsCijfer)
            return u"0"_s;
        // Under a month the age is in days, such as "12 dagen", and above that in months, such as
        // "1 maand". A month field over 12 isn't a number of months and gives 0.
        if (maanden == 0 && dagen <= 31)
            return aantal(dagen, u"dag"_s, u"dagen"_s);
        return maanden <= 12 ? aantal(maanden, u"maand"_s, u"maanden"_s) : ongeveer + u'0';
    }
    // Month or day values beyond the calendar mean that the exact year isn't certain. With 35 in
    // the year field the text is then "34 of 35", unless a qualifier already shows the doubt.
    const bool jaarOnzeker = maanden > 12 || (maanden == 0 && dagen > 31);
    if (jaarOnzeker && ongeveer.isEmpty())
        return u"%1 %2 %3"_s.arg(jaren - 1).arg(ClsVertaler::vertaal(u"of"_s)).arg(jaren);
    return ongeveer + QString::number(jaren);
}

QString ClsDatabase::leeftijdOpDatumTekst(const ClsPersoon& persoon, std::uint32_t datum, bool ongeveer,
                                          bool nulAlsCijfer) const
{
    const std::uint32_t begin = geboortedatumOfDoopdatum(persoon);
    if (begin == 0)
        return {};
    const QString leeftijd = leeftijdTussenDatums(begin, datum, nulAlsCijfer);
    // The mark ~ also appears when the start is a baptism date: 40 years after a baptism gives
    // "~40". An empty age stays empty.
    return !leeftijd.isEmpty() && (ongeveer || persoon.geboortedatumGet() == 0) ? u'~' + leeftijd : leeftijd;
}

QString ClsDatabase::leeftijdTekst(const ClsPersoon& persoon, bool nulAlsCijfer) const
{
    if (persoon.levenloosGeborenGet())
        return u"0"_s;
    if (!persoon.overledenGet())
        return leeftijdOpDatumTekst(persoon, ClsDatum::vandaag(), false, nulAlsCijfer);
    const std::uint32_t einde = eersteDatum(persoon.overlijdensdatumGet(), persoon.begrafenisdatumGet());
    // An age at burial is passed on as approximate. Without either date no age is given, although
    // the person is known to be dead.
    return einde ? leeftijdOpDatumTekst(persoon, einde, persoon.overlijdensdatumGet() == 0, nulAlsCijfer) : QString();
}

std::uint32_t ClsDatabase::laatsteLevensdatum(const ClsPersoon& persoon) const
{
    if (!persoon.overledenGet())
        return ClsDatum::vandaag();
    if (const std::uint32_t einde = eersteDatum(persoon.overlijdensdatumGet(), persoon.begrafenisdatumGet()))
        return einde;

    std::uint32_t laatste = 0;
    const auto leefdeNogNa = [&](std::uint32_t datum) {
        // Somebody who took part in an event was alive that day, so the earliest end is a day
        // later.
        if (isLater(datum, laatste))
            laatste = ClsDatum(datum).telDagenOp(1);
    };
    ClsPersoonKoppelingen lijst;
    zoekGekoppeldePersonen(persoon.idGet(), ktKind, persoon.kinderenGesorteerdGet(), lijst);
    if (!lijst.isLeeg()) {
        ClsDatum geboorte(geboortedatumOfDoopdatum(lijst[lijst.size() - 1].persoon));
        if (!geboorte.isLeeg() && persoon.geslachtGet() == gsMan) { // a father lived nine months earlier
            // A year back and 91 days on comes to nine months: a child of 1 October 1900 gives 1
            // October 1899 and then 31 December 1899.
            geboorte.jaarTerug();
            constexpr int drieMaanden = 91;
            geboorte.telDagenOp(drieMaanden);
        }
        // No extra day here, as a mother can die on the day of the birth.
        if (isLater(geboorte.waarde(), laatste))
            laatste = geboorte.waarde();
    }
    zoekGekoppeldePersonen(persoon.idGet(), ktPartner, persoon.partnersGesorteerdGet(), lijst);
    if (!lijst.isLeeg())
        leefdeNogNa(lijst[lijst.size() - 1].relatieDatum);

    std::vector<ClsFeitRecord> feiten;
    leesFeiten(persoon.idGet(), itemPersoon, feiten, -1, false);
    for (const ClsFeitRecord& feit : feiten) {
        leefdeNogNa(feit.begindatum);
        leefdeNogNa(feit.einddatum);
    }
    // The answer can be ignored: the method empties lijst before anything else, so no partners
    // from the search above are left in it.
    zoekGetuigenissen(persoon.idGet(), lijst);
    for (const ClsPersoonKoppeling& getuigenis : lijst)
        leefdeNogNa(getuigenis.gebeurtenisdatum(*this));
    // Still 0 when nothing about the person has a usable date.
    return laatste;
}
