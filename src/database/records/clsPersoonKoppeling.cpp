/*
 * Puts the link between two persons into words and keeps a growing list of such links searchable
 * by person id. The kinship word is chosen by link type first, then by sex, with the divorce date
 * and relation form deciding for partners and the number of generations for parents and children.
 * Relation names come from tables with a verb and a noun form; marriages pass from
 * relatievormTekst to relatiegebeurtenisTekst, and both pick and translate through kies. The list
 * methods share one condition: voegGesorteerdToe keeps the order by id on which bevatPersoon
 * relies.
 */
#include "database/records/clsPersoonKoppeling.h"
#include "database/clsDatabase.h"
#include "database/records/clsPersoonKoppelingVergelijk.h"
#include "database/records/clsRelatieRecord.h"
#include "kinship/clsVerwantschapsBeschrijvingsLijst.h"
#include "services/clsVertaler.h"

using namespace Qt::StringLiterals;

namespace
{
struct Woordvorm {
    QStringView werkwoord, naamwoord; // with a capital
};

// The first letter is lowered before translation, so the translator receives "Getrouwd" and
// "getrouwd" as two different source texts.
QString kies(const Woordvorm& woorden, bool werkwoord, bool hoofdletter)
{
    QString woord = (werkwoord ? woorden.werkwoord : woorden.naamwoord).toString();
    if (!hoofdletter)
        woord[0] = woord[0].toLower();
    return ClsVertaler::vertaal(woord);
}
} // namespace

QString ClsPersoonKoppeling::soortTekst() const
{
    static constexpr QStringView soorten[] = {u"", u"[adoptie]", u"[pleeg]", u"[stief]", u"[wettig]"};
    const int soort = koppeling.subsoort;
    // Kinds outside 1 to 4 give an empty text. Kind 3 gives the translated "[stief]" plus a space,
    // so the caller can put the kinship word straight after it.
    return soort > 0 && soort < int(std::size(soorten)) ? vertaald(soorten[soort]) + u' ' : QString();
}

QString ClsPersoonKoppeling::verwantschapswoord(unsigned diepte, bool metSoort) const
{
    const int geslacht = int(persoon.geslachtGet());
    // By sex: woman, man, not known; no word for any other value.
    const auto woord = [&](const std::array<QStringView, 3>& woorden) {
        // The value of eGeslacht is the index, so the three words must stay in the order of that
        // enum.
        return geslacht <= int(gsOnbekend) ? vertaald(woorden[std::size_t(geslacht)]) : QString();
    };
    switch (koppeling.type) {
    case ktPartner: {
        const bool gehuwd = relatievorm == rvHuwelijk;
        // One non-zero divorce date is enough for the "ex" words. When the sex is not known, a
        // former spouse is also called "ex-partner".
        if (scheidingsDatum)
            return woord(
                {gehuwd ? u"ex-echtgenote" : u"ex-partner", gehuwd ? u"ex-echtgenoot" : u"ex-partner", u"ex-partner"});
        return woord({gehuwd ? u"echtgenote" : u"partner", gehuwd ? u"echtgenoot" : u"partner", u"partner"});
    }
    case ktOuder:
    case 4:
    case 5:
        return (metSoort ? soortTekst() : QString()) +
               ClsVerwantschapsBeschrijvingsLijst::generatieVoorvoegsel(diepte + 1) +
               woord({u"moeder", u"vader", u"ouder"});
    case ktKind: {
        static constexpr std::array<QStringView, 3> woorden[] = {
            {u"dochter", u"zoon", u"kind"},
            {u"kleindochter", u"kleinzoon", u"kleinkind"},
            {u"achterkleindochter", u"achterkleinzoon", u"achterkleinkind"},
            {u"achterachterkleindochter", u"achterachterkleinzoon", u"achterachterkleinkind"}};
        // The table reaches four generations. Depths 0 and 1 both give "dochter" or "zoon", 2
        // gives "kleindochter", 4 the last row, and 5 only "...", without kind or sex.
        if (diepte > std::size(woorden))
            return u"..."_s;
        return (metSoort ? soortTekst() : QString()) + woord(woorden[diepte ? diepte - 1 : 0]);
    }
    default:
        return {};
    }
}

QString ClsPersoonKoppeling::relatievormTekst(bool werkwoord, bool hoofdletter) const
{
    static constexpr Woordvorm vormen[] = {{},
                                           {u"Partnerschap geregistreerd", u"Geregistreerd partnerschap"},
                                           {u"Samen gaan leven", u"Samenleven"},
                                           {u"Relatie", u"Relatie"},
                                           {u"Geen relatie", u"Geen relatie"},
                                           {u"Onbekende relatievorm", u"Onbekende relatievorm"}};
    // Marriages are named after their event. A registered partnership stays with the fixed table
    // entry, even when its event is 1.
    if (relatievorm == rvHuwelijk)
        return relatiegebeurtenisTekst(werkwoord, hoofdletter);
    return relatievorm < std::size(vormen) ? kies(vormen[relatievorm], werkwoord, hoofdletter) : QString();
}

QString ClsPersoonKoppeling::relatiegebeurtenisTekst(bool werkwoord, bool hoofdletter) const
{
    static constexpr Woordvorm huwelijk[] = {{u"Getrouwd", u"Huwelijk"},
                                             {u"Voor de kerk getrouwd", u"Kerkelijk huwelijk"},
                                             {u"In ondertrouw gegaan", u"Ondertrouw"}};
    static constexpr Woordvorm partnerschap[] = {
        {u"Partnerschap geregistreerd", u"Geregistreerd partnerschap"},
        {u"Voorgenomen partnerschapsregistratie gemeld", u"Melding voorgenomen partnerschapsregistratie"}};
    // An event outside 0 to 2 is named as event 0, which also keeps the index inside the table.
    if (relatievorm == rvHuwelijk)
        return kies(huwelijk[relatieGebeurtenis < 3 ? relatieGebeurtenis : 0], werkwoord, hoofdletter);
    // Only event 1 has its own wording here; 0, 2 and higher all give the registration itself.
    if (relatievorm == rvGeregistreerdPartnerschap)
        return kies(partnerschap[relatieGebeurtenis == 1 ? 1 : 0], werkwoord, hoofdletter);
    return {};
}

std::uint32_t ClsPersoonKoppeling::gebeurtenisdatum(const ClsDatabase& boom) const
{
    return boom.geefDatumGetuigdeGebeurtenis(persoon, koppeling.type, koppeling.subsoort, koppeling.relatieId);
}

void ClsPersoonKoppelingen::voegGesorteerdToe(const ClsPersoonKoppeling& element)
{
    // Inserts before the first entry whose id is not lower, so no sort is needed afterwards. An id
    // that is already present is not refused; the new entry lands before the old one.
    lijst.insert(std::lower_bound(lijst.begin(), lijst.end(), element, ClsPersoonKoppelingVergelijkPersoon()), element);
}

bool ClsPersoonKoppelingen::bevatPersoon(std::uint32_t persoonId) const
{
    // Binary search for the first id that is not lower. With ids 3, 7 and 9, a search for 8 stops
    // at 9 and the comparison below answers false; a search for 10 stops at the end, which must be
    // tested before it is read.
    const auto plaats = std::partition_point(lijst.begin(), lijst.end(), [&](const ClsPersoonKoppeling& ingang) {
        return ingang.persoon.idGet() < persoonId;
    });
    return plaats != lijst.end() && plaats->persoon.idGet() == persoonId;
}
