/*
 * Brings in the family that is linked by other than blood and turns a list of relatives into the
 * dated rows of one life. Aanverwanten walks the links around the person and adds whoever the list
 * lacks. Levensloopbouwer reads such a list, looks up dates and relations in the database and
 * collects rows. These are sorted before couples are merged, because the merge compares neighbours
 * only.
 */
#include "kinship/clsLevensloop.h"
#include "database/clsDatabase.h"
#include "database/nsLijstHelper.h"
#include "database/records/clsPersoonKoppeling.h"
#include "database/records/clsRelatieRecord.h"
#include "dates/nsDatum.h"
#include "kinship/clsVerwantenLijst.h"
#include "services/clsVertaler.h"
#include "settings/nsInstellingen.h"
#include <algorithm>
#include <set>

using namespace Qt::StringLiterals;

namespace
{
ClsPersoonKoppelingen gekoppeld(const ClsDatabase& stamboom, std::uint32_t persoonId, int type)
{
    ClsPersoonKoppelingen lijst;
    stamboom.zoekGekoppeldePersonen(persoonId, type, false, lijst);
    return lijst;
}

bool isBiologisch(const ClsPersoonKoppeling& ingang)
{
    return ingang.koppeling.subsoort == ksBiologisch;
}

// The mark, such as "[stief] ", of a line that has `merk` so far and goes on through this link.
QString vervolgmerk(const QString& merk, const ClsPersoonKoppeling& ingang)
{
    const QString eigen = ingang.soortTekst();
    // After "[stief] " another "[stief] " link keeps that mark, while a link with a different text
    // gives "[...] ", which then stays for the rest of the line.
    return merk.isEmpty() || merk == eigen ? eigen : u"[...] "_s;
}

class Aanverwanten
{
public:
    Aanverwanten(const ClsDatabase& stamboom, unsigned generaties, ClsVerwantenLijst& verwanten)
        : stamboom(stamboom), generaties(generaties), verwanten(verwanten)
    {
    }

    // The first word a person gets stays, so the order of these loops decides for somebody who is
    // linked in two ways. The blood relatives and the person himself must be in the list
    // beforehand, or he could turn up among the children of his own parents.
    void toonVerwanten(std::uint32_t persoonId)
    {
        for (const ClsPersoonKoppeling& ouder : gekoppeld(stamboom, persoonId, ktOuder)) {
            if (!isBiologisch(ouder) && neemOp(ouder, ouder.verwantschapswoord(1, true)))
                toonBroersEnZussen(ouder, true);
            toonBroersEnZussen(ouder, false);
        }
        for (const ClsPersoonKoppeling& kind : gekoppeld(stamboom, persoonId, ktKind)) {
            if (!isBiologisch(kind))
                neemOp(kind, kind.verwantschapswoord(1, true));
            toonVerwantenRecursief(kind.persoon.idGet(), kind.soortTekst(), 2);
        }
        for (const ClsPersoonKoppeling& partner : gekoppeld(stamboom, persoonId, ktPartner))
            neemOp(partner, partner.verwantschapswoord(1, true));
    }

private:
    // False when the person is listed already, and keeps the word he has.
    bool neemOp(const ClsPersoonKoppeling& ingang, const QString& woord)
    {
        if (verwanten.bevat(ingang.persoon.idGet()))
            return false;
        ClsPersoon persoon = ingang.persoon;
        // Codes belong to blood relatives, so the copy gets empty ones, with a word and the link
        // in their place. verwijderZonderNummering recognises entries by a primary number of 0.
        persoon.zetNummering({}, {});
        persoon.verwantschapSet(woord);
        persoon.koppelingSet(ingang.koppeling);
        verwanten.voegToe(persoon);
        return true;
    }

    // Either the parent's own children or all the others.
    void toonBroersEnZussen(const ClsPersoonKoppeling& ouder, bool eigenKinderen)
    {
        static const QString woorden[] = {u"zus"_s, u"broer"_s, u"broer of zus"_s}; // by sex
        const QString merk = ouder.soortTekst();
        for (const ClsPersoonKoppeling& kind : gekoppeld(stamboom, ouder.persoon.idGet(), ktKind))
            if (isBiologisch(kind) == eigenKinderen)
                neemOp(kind, (eigenKinderen ? merk : vervolgmerk(merk, kind)) +
                                 vertaald(woorden[std::min(kind.persoon.geslachtGet(), 2u)]));
    }

    void toonVerwantenRecursief(std::uint32_t ouderId, const QString& merk, unsigned diepte)
    {
        // With 3 generations the calls at depth 2 and 3 list children and a call at depth 4
        // returns at once. Depth 1, the person's own children, is handled by toonVerwanten.
        if (diepte > generaties)
            return;
        for (const ClsPersoonKoppeling& kind : gekoppeld(stamboom, ouderId, ktKind)) {
            const QString eigenMerk = vervolgmerk(merk, kind);
            if (neemOp(kind, eigenMerk + kind.verwantschapswoord(diepte, false)))
                toonVerwantenRecursief(kind.persoon.idGet(), eigenMerk, diepte + 1);
        }
    }

    const ClsDatabase& stamboom;
    const unsigned generaties;
    ClsVerwantenLijst& verwanten;
};

// Collects rows in the order of the calls to voegToe, unsorted. It refers to the database and the
// person, so both must outlive it. The dates are compared with begin and einde, so isLevenBekend
// has to be asked first.
class Levensloopbouwer
{
public:
    Levensloopbouwer(const ClsDatabase& stamboom, const ClsPersoon& persoon)
        : stamboom(stamboom), persoon(persoon), woorden(stamboom, persoon.idGet()),
          begin(stamboom.geboortedatumOfDoopdatum(persoon)), einde(stamboom.laatsteLevensdatum(persoon))
    {
        for (const ClsKoppelingRecord& koppeling : stamboom.koppelingenVan(persoon.idGet()))
            if (koppeling.type == ktPartner)
                partners.insert(koppeling.id2);
    }

    bool isLevenBekend() const { return !persoon.levenloosGeborenGet() && begin && einde; }

    void voegToe(const ClsPersoon& verwant)
    {
        // The person's own entry gives no birth or death, but it does give his relations. Skipping
        // those of his partners prevents a second row for the same marriage.
        if (verwant.idGet() != persoon.idGet())
            voegGeboorteEnOverlijdenToe(verwant);
        if (!partners.contains(verwant.idGet())) // of a partner only the relation with the person counts
            voegRelatiesToe(verwant);
    }

    std::vector<ClsLevensloop> regels;

private:
    bool tijdensLeven(std::uint32_t datum, bool metGrenzen) const
    {
        // A comparison below 1 admits equal dates, one below 0 does not. A twin born on the
        // person's own day of birth therefore counts, a wedding on that day does not.
        const int speling = metGrenzen ? 1 : 0;
        return NsDatum::vergelijkDatums(begin, datum) < speling && NsDatum::vergelijkDatums(datum, einde) < speling;
    }

    // The reference points into regels and ends with the next row added, so callers fill in one
    // row before they ask for another.
    ClsLevensloop& nieuweRegel(const ClsPersoon& verwant, std::uint32_t datum)
    {
        ClsLevensloop& regel = regels.emplace_back();
        regel.persoonId = verwant.idGet();
        regel.datum = datum;
        regel.leeftijd = stamboom.leeftijdOpDatumTekst(persoon, datum, false, false);
        regel.tekst1 = woorden.van(verwant);
        regel.tekst2 = stamboom.roepnaamOfVoornaam(verwant);
        regel.zekerheid = verwant.zekerheid();
        return regel;
    }

    void voegGeboorteEnOverlijdenToe(const ClsPersoon& verwant)
    {
        const std::uint32_t geboren = stamboom.geboortedatumOfDoopdatum(verwant);
        const std::uint32_t overleden =
            verwant.overlijdensdatumGet() ? verwant.overlijdensdatumGet() : verwant.begrafenisdatumGet();
        if (verwant.koppelingSoort() != ktPartner && tijdensLeven(geboren, true)) {
            ClsLevensloop& regel = nieuweRegel(verwant, geboren);
            regel.tijdvolgorde = std::int32_t(verwant.geboortetijdGet());
            regel.tekst3 = vertaald(verwant.geboorteWoord());
        }
        // A stillborn child with a date of birth has one event, told by the birth row. Without
        // that date the death may still give a row.
        if (!(verwant.levenloosGeborenGet() && geboren) && tijdensLeven(overleden, true)) {
            ClsLevensloop& regel = nieuweRegel(verwant, overleden);
            regel.tijdvolgorde = std::int32_t(verwant.geboortetijdGet() + 1); // after a birth on the same day
            regel.tekst3 = vertaald(verwant.overlijdensWoord());
        }
    }

    void voegRelatiesToe(const ClsPersoon& verwant)
    {
        for (const ClsPersoonKoppeling& relatie : gekoppeld(stamboom, verwant.idGet(), ktPartner)) {
            if (relatie.relatievorm == rvGeenRelatie)
                continue;
            if (tijdensLeven(relatie.relatieDatum, false))
                voegRelatieregelToe(verwant, relatie, false);
            // A relation that ends on the day the partner died is taken as ended by that death, so
            // no end is shown. Two unknown dates, both 0, are equal as well and also give nothing.
            if (relatie.scheidingsDatum != relatie.persoon.overlijdensdatumGet() &&
                tijdensLeven(relatie.scheidingsDatum, false))
                voegRelatieregelToe(verwant, relatie, true);
        }
    }

    void voegRelatieregelToe(const ClsPersoon& verwant, const ClsPersoonKoppeling& relatie, bool beeindigd)
    {
        ClsLevensloop& regel = nieuweRegel(verwant, beeindigd ? relatie.scheidingsDatum : relatie.relatieDatum);
        regel.relatieId = relatie.koppeling.relatieId;
        regel.eindeRelatie = beeindigd;
        regel.koppelingtype = verwant.koppelingSoort();
        const QString vorm = relatie.relatievormTekst(!beeindigd, false), eindwoord = vertaald(u"beëindigd"_s);
        if (verwant.idGet() != persoon.idGet()) {
            if (!beeindigd)
                regel.tekst3 = vorm;
            else
                regel.tekst3 = relatie.relatievorm == rvHuwelijk ? vertaald(u"gescheiden"_s) : vorm + u' ' + eindwoord;
            return;
        }
        // For the person himself the texts shift: the form of the relation comes first, then "met"
        // and the partner's name. The row now points at the partner, while the age and certainty
        // that nieuweRegel filled in stay.
        const QString naam = stamboom.roepnaamOfVoornaam(relatie.persoon);
        const QString familie =
            stamboom.geefVerwantschapswoord(persoon, relatie.persoon, NsLijstHelper::gezin, {}, false, true);
        const QString met = vertaald(u"met"_s) + (familie.isEmpty() ? QString() : u' ' + familie);
        regel.persoonId = relatie.persoon.idGet();
        regel.tekst1 = vorm;
        regel.tekst2 = beeindigd ? met + u' ' + naam : met;
        regel.tekst3 = beeindigd ? eindwoord : naam;
    }

    const ClsDatabase& stamboom;
    const ClsPersoon& persoon;
    const Verwantschapswoorden woorden;
    const std::uint32_t begin, einde;
    std::set<std::uint32_t> partners;
};

struct ClsLevensloopVergelijk {
    static auto sleutel(const ClsLevensloop& r)
    {
        // Fields count from left to right. Relation rows keep tijdvolgorde 0, so both rows of one
        // relation on one day come together, a start before an end, and a blood relative with type
        // 0 before one with a higher type.
        return std::tuple(NsDatum::sorteerwaarde(r.datum), r.tijdvolgorde, r.relatieId, r.eindeRelatie,
                          r.koppelingtype);
    }
    bool operator()(const ClsLevensloop& a, const ClsLevensloop& b) const { return sleutel(a) < sleutel(b); }
};

// Two relatives who are each other's partner share one row.
std::vector<ClsLevensloop> voegLevensloopRegelsSamen(const std::vector<ClsLevensloop>& regels)
{
    std::vector<ClsLevensloop> uit;
    for (std::size_t i = 0; i < regels.size(); ++i) {
        ClsLevensloop& regel = uit.emplace_back(regels[i]);
        // Births and deaths all have relation 0. Without this test twins, with the same date and
        // the same 0, would melt into one row.
        if (i + 1 == regels.size() || regel.relatieId == 0)
            continue;
        const ClsLevensloop& volgende = regels[i + 1];
        if (volgende.relatieId != regel.relatieId || volgende.datum != regel.datum ||
            volgende.eindeRelatie != regel.eindeRelatie)
            continue;
        // tekst2 is used here before the next line replaces it. "broer", "Jan" and "nicht", "Anna"
        // become "broer Jan en", "nicht Anna", followed by the tekst3 of the first.
        regel.tekst1 += u' ' + regel.tekst2 + u' ' + vertaald(u"en"_s);
        regel.tekst2 = volgende.tekst1 + u' ' + volgende.tekst2;
        ++i;
    }
    return uit;
}
} // namespace

void voegAanverwantenToe(const ClsDatabase& stamboom, std::uint32_t persoonId, unsigned generaties,
                         ClsVerwantenLijst& verwanten)
{
    Aanverwanten(stamboom, generaties, verwanten).toonVerwanten(persoonId);
}

std::vector<ClsLevensloop> maakLevensloop(const ClsDatabase& stamboom, const ClsPersoon& persoon,
                                          const ClsVerwantenLijst& verwanten)
{
    Levensloopbouwer bouwer(stamboom, persoon);
    if (!bouwer.isLevenBekend())
        return {};
    for (int i = 0; i < verwanten.aantal(); ++i)
        bouwer.voegToe(verwanten.geefPersoon(i));
    std::stable_sort(bouwer.regels.begin(), bouwer.regels.end(), ClsLevensloopVergelijk());
    return voegLevensloopRegelsSamen(bouwer.regels);
}

// The parents are counted once, here, so an object made before a parent was added keeps its old
// answer.
Verwantschapswoorden::Verwantschapswoorden(const ClsDatabase& stamboom, std::uint32_t persoonId)
    : ouderOnbekend(stamboom.telOudersVanSoort(persoonId, ksBiologisch) < 2)
{
}

QString Verwantschapswoorden::van(const ClsPersoon& verwant, bool lang) const
{
    return verwant.verwantschapTekst(ouderOnbekend, lang, PreferencesScreenMain.ShowRelationshipWithoutDescription);
}
