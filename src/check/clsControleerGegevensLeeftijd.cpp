/*
 * Decides who must have died by now though not yet marked as deceased, and sets that mark if the
 * settings allow. With a date of birth or baptism the age itself is held against Check.AgeLimit;
 * without one, schatUitOmgeving tries relations, facts, testimonies and family in a fixed order
 * until one rule holds. Both ways end in markeerAlsOverleden, which writes the mark and words the
 * finding.
 */
#include "check/clsControleerGegevens.h"
#include "database/recordbestanden.h"
#include "dates/clsDatum.h"
#include "dates/nsDatum.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/nsKwistel.h"
#include "settings/nsProgrammaInstellingen.h"

using namespace Qt::StringLiterals;
using NsProgrammaSettings::Check;

namespace
{
constexpr int geenJaar = 16380; // a year field from here on is a marker
constexpr std::uint32_t generatiesVanEenOverledene = 4;
// How old a person is taken to be at these moments, in years.
constexpr int bijRelatie = 25, alsGetuige = 18, bijGeboorteKind = 30;

// Of the years that `jaarVan` gives, 0 left aside; 0 when there is none.
template <class Jaar> int vroegste(const ClsPersoonKoppelingen& lijst, Jaar jaarVan)
{
    int uit = 0;
    for (const ClsPersoonKoppeling& ingang : lijst)
        if (const int jaar = jaarVan(ingang); jaar && (!uit || jaar < uit))
            uit = jaar;
    return uit;
}

template <class Jaar> int laatste(const ClsPersoonKoppelingen& lijst, Jaar jaarVan)
{
    int uit = 0;
    for (const ClsPersoonKoppeling& ingang : lijst)
        uit = std::max(uit, jaarVan(ingang));
    return uit;
}

int jaarVanEersteFeit(const ClsDatabase& boom, std::uint32_t id)
{
    std::vector<ClsFeitRecord> feiten;
    boom.leesFeiten(id, itemPersoon, feiten, -1, false);
    // Takes the first fact with a year in the order of leesFeiten, which need not be the earliest.
    // The end date is used only where the begin date is 0.
    for (const ClsFeitRecord& feit : feiten)
        if (const int jaar = ClsDatum(feit.begindatum ? feit.begindatum : feit.einddatum).jaar())
            return jaar;
    return 0;
}

// A limit below 0 is never reached.
bool isTeLangGeleden(int jaren, int afwijking)
{
    // A negative setting turns into a huge number that no age reaches: -1 becomes 4294967295. The
    // 64 bits leave room to add afwijking, so a limit of 110 with -25 becomes 85.
    const std::int64_t grens = std::int64_t(std::uint32_t(int(Check.AgeLimit))) + afwijking;
    return grens >= 0 && jaren < geenJaar && jaren >= grens;
}

struct Reden {
    QString label, jaren;
};

// Why somebody without a date of birth must have died: the first rule that says so.
std::optional<Reden> schatUitOmgeving(const ClsDatabase& boom, const ClsPersoon& persoon)
{
    const std::uint32_t id = persoon.idGet();
    const int ditJaar = ClsDatum().jaar();
    std::optional<Reden> reden;
    // Fills reden as a side effect, so the || chains below must stop at the first rule that holds.
    // Year 0 means unknown and does not count; the number reported is the years passed, not an
    // estimated age.
    const auto geldt = [&](QStringView label, int jaar, int afwijking) {
        if (jaar > 0 && isTeLangGeleden(ditJaar - jaar, afwijking))
            reden = Reden{label.toString(), QString::number(ditJaar - jaar)};
        return reden.has_value();
    };
    const auto verwanten = [&](int type) {
        ClsPersoonKoppelingen lijst;
        boom.zoekGekoppeldePersonen(id, type, false, lijst);
        return lijst;
    };
    const auto geboren = [&](const ClsPersoonKoppeling& ingang) { return boom.geboortejaar(ingang.persoon); };
    const auto begonnen = [](const ClsPersoonKoppeling& ingang) { return ClsDatum(ingang.relatieDatum).jaar(); };
    const auto getuigd = [&](const ClsPersoonKoppeling& ingang) {
        return ClsDatum(ingang.gebeurtenisdatum(boom)).jaar();
    };

    const ClsPersoonKoppelingen partners = verwanten(ktPartner);
    ClsPersoonKoppelingen getuigenissen;
    boom.zoekGetuigenissen(id, getuigenissen);
    // At a limit of 110, a relation begun 85 years ago is enough, as the person is taken to have
    // been 25 then. The latest relation decides, but the earliest testimony: one recent relation
    // blocks its rule, one recent testimony beside an old one does not.
    if (geldt(u"Aantal jaar sinds start relatie", laatste(partners, begonnen), -bijRelatie) ||
        geldt(u"Aantal jaar sinds feit", jaarVanEersteFeit(boom, id), 0) ||
        geldt(u"Aantal jaar sinds getuige", vroegste(getuigenissen, getuigd), -alsGetuige))
        return reden;
    std::uint32_t generaties = 0;
    // This rule does not look at the age limit, and it has no number of years to report.
    boom.telGeneratiesNakomelingen(id, generatiesVanEenOverledene, generaties);
    if (generaties == generatiesVanEenOverledene)
        return Reden{u"4 of meer generaties nageslacht"_s, {}};
    // The birth of the last child lowers a limit of 110 to 80 years; the birth of a parent raises
    // it to 140, because the parent is taken to be 30 years older.
    if (geldt(u"Aantal jaar sinds geboorte kind", laatste(verwanten(ktKind), geboren), -bijGeboorteKind) ||
        geldt(u"Aantal jaar sinds geboorte partner", vroegste(partners, geboren), 0) ||
        geldt(u"Aantal jaar sinds geboorte ouder", vroegste(verwanten(ktOuder), geboren), bijGeboorteKind))
        return reden;
    return std::nullopt;
}
} // namespace

QString ClsControleerGegevens::controleerLeeftijd(const ClsPersoon& persoon)
{
    const std::uint32_t geboren = persoon.geboortedatumGet() ? persoon.geboortedatumGet() : persoon.doopdatumGet();
    const bool heeftEinde = persoon.overlijdensdatumGet() || persoon.begrafenisdatumGet();
    // Somebody with an end date but no birth or baptism goes on to the estimate; only both
    // together settle the matter.
    if (persoon.overledenGet() || (geboren && heeftEinde))
        return {};
    // Lives until the method returns, so it also covers the reading of relatives and the writing
    // of the mark.
    const Privacystatus::Wacht ongefilterd(pfsNietToepassen);
    if (!geboren) {
        const std::optional<Reden> reden = schatUitOmgeving(boom, persoon);
        return reden ? markeerAlsOverleden(persoon, reden->label, reden->jaren) : QString();
    }
    const ClsDatum vandaag;
    // The difference is itself handled as a date, whose year field holds the number of years.
    const int leeftijd = ClsDatum(NsDatum::verschilTussenDatums(geboren, vandaag.waarde())).jaarveld();
    if (ClsDatum(geboren) < vandaag && isTeLangGeleden(leeftijd, 0))
        return markeerAlsOverleden(persoon, u"Leeftijd"_s, QString::number(leeftijd));
    return {};
}

QString ClsControleerGegevens::markeerAlsOverleden(const ClsPersoon& persoon, const QString& label,
                                                   const QString& waarde)
{
    bool gemarkeerd = false;
    if (Check.Mark) {
        const ClsPersoon oud = boom.personenlijst.geefKopie(persoon.idGet()); // never a copy that a filter has reduced
        ClsPersoon nieuw = oud;
        nieuw.overledenSet(1);
        // The finding says "marked" only when this write answers true, not merely because the
        // setting is on.
        gemarkeerd = boom.schrijfPersoon(oud, nieuw, true);
    }
    const QString midden = waarde.isEmpty() ? u" "_s : u' ' + waarde + u' ';
    const QString afloop =
        gemarkeerd ? u"(automatisch gemarkeerd als overleden)"_s : u"(niet gemarkeerd als overleden)"_s;
    if (gemarkeerd)
        Logboek::schrijfLogregel(u"Controle personen: "_s + label + midden + afloop + regeleinde);
    return ClsVertaler::vertaal(label) + midden + ClsVertaler::vertaal(afloop) + regeleinde;
}
