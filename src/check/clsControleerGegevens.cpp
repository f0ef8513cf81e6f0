/*
 * Checks the data of one person and returns the findings as lines of text. controleerPersoon reads
 * the person, hands it to a Persoonscontrole and runs the groups of checks that the settings in
 * Check switch on; the groups append to one shared text in a fixed order. In most checks dates are
 * compared as ranges of days, so that an incomplete date leads to a finding only when the order is
 * certain. Relatives are read at the first request and then shared by the groups. No findings
 * gives an empty string.
 */
#include "check/clsControleerGegevens.h"
#include "database/recordbestanden.h"
#include "dates/clsDatum.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "settings/nsProgrammaInstellingen.h"

using namespace Qt::StringLiterals;
using NsProgrammaSettings::Check;

namespace
{
// The first and the last day that a date may mean, as numbers in the order of the calendar.
std::pair<int, int> grenzen(ClsDatum datum)
{
    // Lies outside the numbers of years with four digits: 31 December 9999 gives 9,999,631.
    constexpr int altijd = 100'000'000;
    // Without a year the date may mean any day, so it overlaps with every other range and leads to
    // no finding.
    if (datum.jaartal() == 0)
        return {-altijd, altijd};
    // Gives 15 March 2024 the number 2024 * 1000 + 3 * 50 + 15 = 2,024,165. Days stay below 50 and
    // months with days below 1000, so the numbers sort like the calendar. For a year before Christ
    // only the year is negative, and the months still count upwards within it. The arguments fill
    // in for a missing month or day.
    const auto dag = [&](int maand, int dag) {
        return (datum.isVoorChristus() ? -datum.jaartal() : datum.jaartal()) * 1000 +
               (datum.maandOfNul() ? datum.maandOfNul() : maand) * 50 + (datum.dagOfNul() ? datum.dagOfNul() : dag);
    };
    // The year 1850 alone runs from 1,850,051 to 1,850,631. Day 31 is used for short months too;
    // for the order that makes no difference.
    const int eerste = dag(1, 1), laatste = dag(12, 31);
    // The date itself is left out: "before 1850" ends at 1,850,050 and "after 1850" begins at
    // 1,850,632.
    if (datum.nauwkeurigheid() == dnVoor)
        return {-altijd, eerste - 1};
    if (datum.nauwkeurigheid() == dnNa)
        return {laatste + 1, altijd};
    return {eerste, laatste};
}

// Above 0 when a lies after b, below 0 when before. 0 too when one of them is missing or the order is not certain.
int volgorde(std::uint32_t a, std::uint32_t b)
{
    if (!a || !b)
        return 0;
    const auto [eersteA, laatsteA] = grenzen(a);
    const auto [eersteB, laatsteB] = grenzen(b);
    // Ranges that overlap give 0: 1850 against 1 June 1850 (1,850,301) is undecided. 1851 begins
    // at 1,851,051, after that day, and gives 1. The two comparisons can't both be true, because a
    // range doesn't end before it begins.
    return (eersteA > laatsteB) - (laatsteA < eersteB);
}

// Both this and voor are false when a date is missing or the order is uncertain, so !na(a, b)
// doesn't mean that a comes first.
bool na(std::uint32_t a, std::uint32_t b)
{
    return volgorde(a, b) > 0;
}

bool voor(std::uint32_t a, std::uint32_t b)
{
    return volgorde(a, b) < 0;
}

// Baptism and burial stand in for a missing birth and death.
struct Leven {
    explicit Leven(const ClsPersoon& p)
        : begin(p.geboortedatumGet() ? p.geboortedatumGet() : p.doopdatumGet()),
          einde(p.overlijdensdatumGet() ? p.overlijdensdatumGet() : p.begrafenisdatumGet())
    {
    }
    std::uint32_t begin, einde;
};

// Works on its own copy, so the date of the caller keeps its accuracy.
ClsDatum exact(ClsDatum datum)
{
    datum.naarExacteDatum();
    return datum;
}

// Needs three of the four dates.
bool leefdenTegelijk(const Leven& een, const Leven& ander)
{
    const ClsDatum a = exact(een.begin), b = exact(een.einde), c = exact(ander.begin), d = exact(ander.einde);
    // Adds up the empty dates. With two or more missing the answer is no, as nothing can be
    // proved.
    if (a.isLeeg() + b.isLeeg() + c.isLeeg() + d.isLeeg() > 1)
        return false;
    // The first person has no end, so the birth has to fall within the life of the other. The next
    // three cases do the same for the date that is missing there.
    if (b.isLeeg())
        return !(a < c) && !(a > d);
    if (d.isLeeg())
        return !(c < a) && !(c > b);
    if (a.isLeeg())
        return b > c && b < d;
    if (c.isLeeg())
        return d > a && d < b;
    // Two lives overlap when each begins no later than the other ends. Someone who died on 1 March
    // 1852 and a namesake born on 1 June 1852 don't, so a name that was given again after a death
    // isn't reported.
    return !(a > d) && !(c > b);
}

// ---- the dates of a relation

// The four events have the names of a marriage; the other forms use the same fields for their own events.
enum Moment { ondertrouw, burgerlijk, kerkelijk, scheiding, levensbegin, levenseinde };

// One row is one comparison. relatie uses both moments as an index in its array of dates.
struct Relatieregel {
    Moment gebeurtenis;
    Moment grens;                         // the event is wrong before the start of life, and after every other moment
    std::array<const char16_t*, 6> tekst; // by eRelatievorm; null where the form has no such event
};

// A row may have fewer than six texts; the rest become null and relatie skips the row for those
// forms. A nullptr in the middle keeps the later texts at their index. Index 4 has no text in any
// row, so that form gets no findings here.
constexpr Relatieregel relatieregels[] = {
    {ondertrouw,
     levensbegin,
     {u"Datum ondertrouw voor datum geboorte", u"Datum aangifte registratie partnerschap voor datum geboorte"}},
    {ondertrouw,
     levenseinde,
     {u"Datum ondertrouw na datum overlijden", u"Datum aangifte registratie partnerschap na datum overlijden"}},
    {burgerlijk,
     levensbegin,
     {u"Datum burgerlijk huwelijk voor datum geboorte", u"Datum registratie partnerschap voor datum geboorte",
      u"Datum begin samenleven voor datum geboorte", u"Datum begin relatie voor datum geboorte", nullptr,
      u"Datum begin onbekende relatie voor datum geboorte"}},
    {burgerlijk,
     levenseinde,
     {u"Datum burgerlijk huwelijk na datum overlijden", u"Datum registratie partnerschap na datum overlijden",
      u"Datum begin samenleven na datum overlijden", u"Datum begin relatie na datum overlijden", nullptr,
      u"Datum begin onbekende relatie na datum overlijden"}},
    {kerkelijk,
     levensbegin,
     {u"Datum kerkelijk huwelijk voor datum geboorte", nullptr, u"Datum samenlevingscontract voor datum geboorte"}},
    {kerkelijk,
     levenseinde,
     {u"Datum kerkelijk huwelijk na datum overlijden", nullptr, u"Datum samenlevingscontract na datum overlijden"}},
    {scheiding,
     levensbegin,
     {u"Datum scheiding voor datum geboorte", u"Datum ontbinding geregistreerd partnerschap voor datum geboorte",
      u"Datum einde samenleven voor datum geboorte", u"Datum einde relatie voor datum geboorte", nullptr,
      u"Datum einde onbekende relatie voor datum geboorte"}},
    {scheiding,
     levenseinde,
     {u"Datum scheiding na datum overlijden", u"Datum ontbinding geregistreerd partnerschap na datum overlijden",
      u"Datum einde samenleven na datum overlijden", u"Datum einde relatie na datum overlijden", nullptr,
      u"Datum einde onbekende relatie na datum overlijden"}},
    {ondertrouw,
     burgerlijk,
     {u"Datum ondertrouw na datum burgerlijk huwelijk",
      u"Datum aangifte geregistreerd partnerschap na datum registratie partnerschap"}},
    {ondertrouw, kerkelijk, {u"Datum ondertrouw na datum kerkelijk huwelijk"}},
    {ondertrouw,
     scheiding,
     {u"Datum ondertrouw na datum scheiding",
      u"Datum aangifte geregistreerd partnerschap na datum ontbintenis geregistreerd partnerschap"}},
    {burgerlijk, kerkelijk, {u"Datum huwelijk na datum kerkelijk huwelijk"}},
    {burgerlijk,
     scheiding,
     {u"Datum huwelijk na datum scheiding",
      u"Datum geregistreerd partnerschap na datum ontbintenis geregistreerd partnerschap",
      u"Datum begin samenleven na datum einde samenleven", u"Datum begin relatie na datum einde relatie", nullptr,
      u"Datum begin onbekende relatie na datum einde onbekende relatie"}},
    {kerkelijk,
     scheiding,
     {u"Datum kerkelijk huwelijk na datum scheiding", nullptr,
      u"Datum samenlevingscontract na datum einde samenleven"}},
};

QString nummer(int n)
{
    return u' ' + QString::number(n);
}

// The groups of checks for one person. Each appends its lines to `bevindingen`.
class Persoonscontrole
{
public:
    // Keeps references to the tree and the person, which must both outlive this object.
    Persoonscontrole(const ClsDatabase& boom, const ClsPersoon& persoon)
        : boom(boom), persoon(persoon), leven(persoon), geboorte(persoon.geboortedatumGet()),
          doop(persoon.doopdatumGet()), overlijden(persoon.overlijdensdatumGet()),
          begrafenis(persoon.begrafenisdatumGet())
    {
    }

    // Answers the condition, so that a weaker check can be skipped after a finding.
    bool meld(bool fout, QStringView tekst, const QString& erachter = {})
    {
        // `erachter` stays outside the translation, so that the table needs one text and not one
        // for each number.
        if (fout)
            bevindingen += vertaald(tekst) + erachter + ClsControleerGegevens::regeleinde;
        return fout;
    }

    void levenloos()
    {
        // Asks for a difference in either direction. Birth in 1900 and death on 3 May 1900 overlap
        // and are not reported.
        meld(volgorde(geboorte, overlijden) != 0, u"Levenloos geboren, maar geboorte- en overlijdensdatum verschillen");
        meld(na(doop, overlijden), u"Levenloos geboren, maar doop- en overlijdensdatum verschillen");
        // The counts include links to persons who can't be found, because verwanten adds those as
        // well.
        const int aantalPartners = verwanten(ktPartner).size(), aantalKinderen = verwanten(ktKind).size();
        meld(aantalPartners == 1, u"Levenloos geboren, maar er is wel een partner ingevoerd");
        meld(aantalPartners > 1, u"Levenloos geboren, maar er zijn wel partners ingevoerd");
        meld(aantalKinderen == 1, u"Levenloos geboren, maar er is wel een kind ingevoerd");
        meld(aantalKinderen > 1, u"Levenloos geboren, maar er zijn wel kinderen ingevoerd");
    }

    void eigenDatums()
    {
        const std::uint32_t vandaag = ClsDatum::vandaag();
        // The baptism is looked at only when the birth gave no finding, so that one wrong year
        // doesn't show up twice. Death and burial go the same way.
        if (!meld(na(geboorte, vandaag), u"Datum geboorte na vandaag"))
            meld(na(doop, vandaag), u"Datum doop na vandaag");
        if (!meld(na(overlijden, vandaag), u"Datum overlijden na vandaag"))
            meld(na(begrafenis, vandaag), u"Datum begrafenis na vandaag");
        meld(na(geboorte, doop), u"Datum geboorte na datum doop");
        meld(na(geboorte, overlijden), u"Datum geboorte na datum overlijden");
        meld(na(geboorte, begrafenis), u"Datum geboorte na datum begrafenis");
        meld(na(doop, overlijden), u"Datum doop na datum overlijden");
        meld(na(doop, begrafenis), u"Datum doop na datum begrafenis");
        meld(na(overlijden, begrafenis), u"Datum overlijden na datum begrafenis");
    }

    void aangiften()
    {
        ClsGeboorteRecord geboorteakte;
        boom.leesGeboorte(persoon, geboorteakte);
        // A certificate without a date gives 0, and then none of the comparisons reports anything.
        std::uint32_t aangifte = geboorteakte.aangiftedatum;
        meld(na(geboorte, aangifte), u"Datum geboorte na datum aangifte geboorte");
        if (!meld(voor(overlijden, aangifte), u"Datum overlijden voor datum aangifte geboorte"))
            meld(voor(begrafenis, aangifte), u"Datum begrafenis voor datum aangifte geboorte");

        ClsOverlijdenRecord overlijdensakte;
        boom.leesOverlijden(persoon, overlijdensakte);
        // From here on the same variable holds the date on which the death was declared.
        aangifte = overlijdensakte.aangiftedatum;
        if (!meld(na(geboorte, aangifte), u"Datum geboorte na datum aangifte overlijden"))
            meld(na(doop, aangifte), u"Datum doop na datum aangifte overlijden");
        meld(na(overlijden, aangifte), u"Datum overlijden na datum aangifte overlijden");
    }

    void naamgenoten()
    {
        // The first name counts, and the name used in daily life only where that is missing. Texts
        // are compared, not their numbers.
        const auto naamVan = [&](const ClsPersoon& p) {
            return boom.voornamen.leesTekst(p.voornaamGet() ? p.voornaamGet() : p.roepnaamGet());
        };
        const QString naam = naamVan(persoon);
        // Without a begin and an end leefdenTegelijk would miss two dates and answer no, so the
        // family needn't be read.
        if (naam.isEmpty() || (!leven.begin && !leven.einde))
            return;
        ClsPersoonKoppelingen gezin;
        boom.zoekBroersEnZusters(verwanten(ktOuder), gezin, false);
        for (int i = 0; i < gezin.size(); ++i) {
            const ClsPersoon& ander = gezin[i].persoon;
            // The person's own id is skipped. The number in the finding is the place in this list
            // from 1, in which passed-over entries count too.
            if (ander.idGet() != persoon.idGet() && naamVan(ander) == naam && leefdenTegelijk(leven, Leven(ander)))
                meld(true, u"Broer of zus met dezelfde voornaam tegelijkertijd in leven", nummer(i + 1));
        }
    }

    void partners()
    {
        const ClsPersoonKoppelingen& lijst = verwanten(ktPartner);
        for (int i = 0; i < lijst.size(); ++i) {
            const ClsPersoon& partner = lijst[i].persoon;
            // A single partner gets no number.
            const QString n = lijst.size() > 1 ? nummer(i + 1) : QString();
            if (ontbreekt(partner, u"partner", n))
                continue;
            // controleerPersoon comes here for Check.Gender too, so the setting for the partner is
            // asked again.
            if (Check.Partner) {
                meld(na(Leven(partner).begin, leven.einde), u"Datum overlijden voor datum geboorte van partner", n);
                meld(voor(Leven(partner).einde, leven.begin), u"Datum geboorte na datum overlijden van partner", n);
            }
            // An unknown sex of the partner is left out, otherwise two unknowns would count as
            // equal.
            if (Check.Gender && partner.geslachtGet() != gsOnbekend)
                meld(partner.geslachtGet() == persoon.geslachtGet(), u"Van hetzelfde geslacht als partner", n);
            // With more partners the finding ends in, for example, " (partner 2)"; with one
            // partner nothing is added.
            if (Check.Partner)
                relatie(lijst[i].koppeling, n.isEmpty() ? n : u" ("_s + vertaald(u"partner") + n + u')');
        }
    }

    void kinderen()
    {
        int teller = 0;
        for (const ClsPersoonKoppeling& ingang : verwanten(ktKind)) {
            // Counts before the test, so the number is the place in the list even when an earlier
            // entry was skipped.
            const QString n = nummer(++teller);
            if (ontbreekt(ingang.persoon, u"kind", n))
                continue;
            const Leven kind(ingang.persoon);
            meld(na(leven.begin, kind.begin), u"Datum geboorte na datum geboorte van kind", n);
            meld(na(kind.begin, leven.einde), u"Datum overlijden voor datum geboorte van kind", n);
            meld(voor(kind.einde, leven.begin), u"Datum geboorte na datum overlijden van kind", n);
        }
    }

    void ouders()
    {
        int teller = 0;
        for (const ClsPersoonKoppeling& ingang : verwanten(ktOuder)) {
            const QString n = nummer(++teller);
            if (ontbreekt(ingang.persoon, u"ouder", n))
                continue;
            const Leven ouder(ingang.persoon);
            meld(na(ouder.begin, leven.begin), u"Datum geboorte voor datum geboorte van ouder", n);
            meld(na(ouder.begin, leven.einde), u"Datum overlijden voor datum geboorte van ouder", n);
            // Holds for both parents alike: a child born after the death of its father is reported
            // too.
            meld(voor(ouder.einde, leven.begin), u"Datum geboorte na datum overlijden van ouder", n);
        }
    }

    void feiten()
    {
        std::vector<ClsFeitRecord> lijst;
        boom.leesFeiten(persoon.idGet(), itemPersoon, lijst, -1, true);
        int teller = 0;
        for (const ClsFeitRecord& feit : lijst) {
            const QString n = nummer(++teller);
            meld(na(leven.begin, feit.begindatum), u"Datum geboorte na datum begin feit", n);
            meld(na(leven.begin, feit.einddatum), u"Datum geboorte na datum einde feit", n);
            meld(voor(leven.einde, feit.begindatum), u"Datum overlijden voor datum begin feit", n);
            meld(voor(leven.einde, feit.einddatum), u"Datum overlijden voor datum einde feit", n);
            // The number stands between two translated halves, as in "Datum begin feit 2 na datum
            // eind feit". The condition is tested here, so the second half is translated only when
            // there is something to report.
            if (na(feit.begindatum, feit.einddatum))
                meld(true, u"Datum begin feit", n + u' ' + vertaald(u"na datum eind feit"));
        }
    }

    void biologischeOuders()
    {
        std::uint32_t eerste = 0, tweede = 0;
        int aantal = 0;
        for (const ClsPersoonKoppeling& ouder : verwanten(ktOuder)) {
            // Other kinds of parents, whatever their number, don't count for either finding.
            if (ouder.koppeling.subsoort != ksBiologisch)
                continue;
            ++aantal;
            if (!eerste)
                eerste = ouder.koppeling.id2;
            else if (!tweede)
                tweede = ouder.koppeling.id2;
            // Two links to id 7 make both variables 7 and give the finding; clearing them lets the
            // search start again with the next link. The ids come from the links, so a parent who
            // can't be found takes part as well.
            if (meld(eerste && eerste == tweede, u"Beide biologische ouders zijn dezelfde persoon"))
                eerste = tweede = 0;
        }
        // Counts links and not different persons: 7, 7 and 8 give this finding besides the one
        // above.
        meld(aantal > 2, u"Meer dan 2 biologische ouders");
    }

    void dubbelMateriaal()
    {
        std::vector<ClsMateriaalHoofdvenster> lijst;
        boom.leesMateriaal(persoon.idGet(), itemPersoon, lijst);
        std::set<std::uint32_t> gemeld;
        for (auto item = lijst.begin(); item != lijst.end(); ++item) {
            const auto zelfde = [&](const ClsMateriaalRecord& ander) { return ander.pad == item->pad; };
            // Looks just at later items, and the set lets a path through once. With the same path
            // three times the first item reports it, the second is held back by the set and the
            // third finds nothing after it.
            if (std::any_of(item + 1, lijst.end(), zelfde) && gemeld.insert(item->pad).second) {
                // The path goes in front without a line end; meld completes the line.
                bevindingen += boom.materiaalteksten.leesTekst(item->pad) + u' ';
                meld(true, u"meer dan een keer gekoppeld");
            }
        }
    }

    QString bevindingen;

private:
    // Partners, parents or children, in the order in which the main window shows them. It doesn't show links to
    // persons who are gone; here they come last, with an empty person.
    const ClsPersoonKoppelingen& verwanten(int type)
    {
        // Each link type is read once. References into a std::map stay valid when another type is
        // added, so callers can keep the list they got.
        const auto [plaats, isNieuw] = gelezen.try_emplace(type);
        ClsPersoonKoppelingen& lijst = plaats->second;
        if (!isNieuw)
            return lijst;
        // One entry in the map means that this is the first request for this person, the moment to
        // read the links of all types together.
        if (gelezen.size() == 1)
            koppelingen = boom.koppelingenVan(persoon.idGet());
        const auto vanType = [type](const ClsKoppelingRecord& koppeling) { return koppeling.type == type; };
        const auto aantal = std::count_if(koppelingen.begin(), koppelingen.end(), vanType);
        // Partners and children can have an order of their own; for parents this is false.
        const bool eigenVolgorde =
            type == ktPartner ? persoon.partnersGesorteerdGet() : type == ktKind && persoon.kinderenGesorteerdGet();
        if (aantal > 0)
            boom.zoekGekoppeldePersonen(persoon.idGet(), type, eigenVolgorde, lijst);
        // Fewer persons than links means that some links lead to nobody. Those are looked up one
        // by one and added with an empty person, which ontbreekt recognises by id 0.
        if (lijst.size() < aantal)
            for (const ClsKoppelingRecord& koppeling : koppelingen)
                if (vanType(koppeling) && !boom.geefPersoonPointer(koppeling.id2))
                    lijst.voegToe({koppeling, ClsPersoon()});
        return lijst;
    }

    // True tells the caller to go on to the next relative, since an empty person has nothing to
    // compare.
    bool ontbreekt(const ClsPersoon& verwant, QStringView wie, const QString& n)
    {
        if (verwant.idGet() == 0)
            bevindingen += u"Controle personen: "_s + wie.toString() + n +
                           u" niet gevonden: voer bestandscontrole en -reparatie uit\r\n"_s;
        return verwant.idGet() == 0;
    }

    void relatie(const ClsKoppelingRecord& koppeling, const QString& erachter)
    {
        ClsRelatieRecord record;
        boom.leesRelatie(koppeling.relatieId, koppeling.id1, koppeling.id2, record, true);
        // In the order of Moment, whose values are the index; a new moment needs its place in
        // both.
        const std::uint32_t datums[] = {record.ondertrouwDatum,
                                        record.burgerlijkDatum,
                                        record.kerkelijkDatum,
                                        record.scheidingDatum,
                                        leven.begin,
                                        leven.einde};
        for (const Relatieregel& regel : relatieregels) {
            // The first test keeps a form outside the table from reading past its end, and has to
            // come before the second.
            if (record.typeGet() >= regel.tekst.size() || !regel.tekst[record.typeGet()])
                continue;
            const std::uint32_t datum = datums[regel.gebeurtenis], grens = datums[regel.grens];
            // For the row with ondertrouw and kerkelijk, 10 May 1900 (1,900,260) against 1 May
            // 1900 (1,900,251) is reported. The life in these comparisons is that of the person
            // being checked, not that of the partner.
            if (regel.grens == levensbegin ? voor(datum, grens) : na(datum, grens))
                meld(true, regel.tekst[record.typeGet()], erachter);
        }
    }

    const ClsDatabase& boom;
    const ClsPersoon& persoon;
    const Leven leven;
    const std::uint32_t geboorte, doop, overlijden, begrafenis;
    // Links of all types, filled by the first call of verwanten.
    std::vector<ClsKoppelingRecord> koppelingen;
    std::map<int, ClsPersoonKoppelingen> gelezen; // by link type
};
} // namespace

ClsControleerGegevens::ClsControleerGegevens(ClsDatabase& stamboom)
    : boom(stamboom), jaarbereik(10 - Check.MinimalSimilarity / 10),
      scoreOntbrekend(1.0 - Check.MinimalSimilarity * 0.01)
{
}

QString ClsControleerGegevens::omschrijving(const ClsPersoon& persoon) const
{
    return boom.geefPersoonOmschrijving(persoon, false, false);
}

bool ClsControleerGegevens::isUitgesloten(const ClsPersoon& persoon)
{
    // A person marked as not to be checked is still checked when Check.Excluded is on.
    return persoon.nietControlerenGet() && !Check.Excluded;
}

bool ClsControleerGegevens::isIetsGekozen()
{
    // Check.DateOrder alone chooses nothing; it needs one of the five groups beside it, and those
    // do nothing here without it.
    return Check.Gender || Check.Age || Check.Stillborn || Check.NoRelation || Check.Database || Check.DoubleMaterial ||
           (Check.DateOrder && (Check.Person || Check.Partner || Check.Child || Check.Parent || Check.Fact));
}

QString ClsControleerGegevens::controleerPersoon(std::uint32_t id)
{
    const ClsPersoon persoon = boom.geefPersoon(id);
    // Id 0 means that there is no such person. The caller gets the same empty string as for a
    // person without findings; the difference is in the log.
    if (persoon.idGet() == 0) {
        Logboek::schrijfLogregel(u"Controle personen: persoon %1 niet gevonden\r\n"_s.arg(id));
        return {};
    }
    if (isUitgesloten(persoon))
        return {};

    // The order of the calls below is the order of the lines in the result.
    Persoonscontrole controle(boom, persoon);
    if (Check.Gender)
        controle.meld(persoon.geslachtGet() == gsOnbekend, u"Geslacht niet bekend");
    if (Check.Age)
        controle.bevindingen += controleerLeeftijd(persoon);
    if (Check.Stillborn && persoon.levenloosGeborenGet())
        controle.levenloos();
    if (Check.DateOrder && Check.Person) {
        controle.eigenDatums();
        controle.aangiften();
        controle.naamgenoten();
    }
    // The comparison of sexes is made in partners() too, so Check.Gender is reason enough to call
    // it.
    if ((Check.DateOrder && Check.Partner) || Check.Gender)
        controle.partners();
    if (Check.DateOrder && Check.Child)
        controle.kinderen();
    if (Check.DateOrder && Check.Parent)
        controle.ouders();
    if (Check.DateOrder && Check.Fact)
        controle.feiten();
    if (Check.NoRelation)
        controle.meld(!boom.heeftKoppelingen(persoon), u"Geen relatie met een ander persoon");
    if (Check.Database)
        controle.biologischeOuders();
    if (Check.DoubleMaterial)
        controle.dubbelMateriaal();
    // The description of the person comes first, and only when there are findings, so an empty
    // result keeps its meaning.
    return controle.bevindingen.isEmpty() ? QString() : omschrijving(persoon) + regeleinde + controle.bevindingen;
}
