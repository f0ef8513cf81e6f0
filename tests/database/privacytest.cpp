/*
 * Checks the privacy filter: first the reason for which a person may or may not be published, then
 * that no read operation gives away a hidden person. The filter state belongs to a thread and is
 * set for a scope by Privacystatus::Wacht; the main thread reads unfiltered unless such a guard is
 * alive. The helpers store persons and relations in the global Database, so they need a living
 * Testboom. In the last test Verklikker hands out secret values while the tree is filled,
 * leesAlles reads it in many ways, and Verklikker looks for those values in the results.
 */
#include "dates/clsDatum.h"
#include "hulp/testboom.h"
#include "platform/clsThread.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include <cstring>

using namespace Qt::StringLiterals;
using namespace NsInstellingen;

namespace
{
std::uint32_t datum(const QString& tekst)
{
    // Turns a text such as "2000" or "3-4-2001" into the number in which dates are stored.
    return ClsDatum(0u).tekstNaarDatum(tekst, false).waarde();
}

enum Publicatie { niets, naam, aanduiding };
void kies(Publicatie keuze)
{
    // One choice switches on one flag and clears the other two, so nothing of an earlier choice
    // remains.
    PreferencesPrivacy.PublishNothing = keuze == niets;
    PreferencesPrivacy.PublishName = keuze == naam;
    PreferencesPrivacy.PublishText = keuze == aanduiding;
}

// The person is filled before he is stored, and without a filler he has no data at all. Returns
// his id.
std::uint32_t persoon(const std::function<void(ClsPersoon&)>& vul = [](ClsPersoon&) {})
{
    ClsPersoon nieuw;
    vul(nieuw);
    return Database->voegPersoonToe(nieuw);
}

// How the stored person is judged in a thread where the filter applies.
QString oordeel(std::uint32_t id, bool* mag = nullptr)
{
    // The guard puts the filter on until the function returns, after which the thread has its
    // former state again.
    const Privacystatus::Wacht filter(pfsToepassen);
    ClsPersoon eigen = Database->personenlijst.geefKopie(id);
    // Judging also writes the reason into the copy. The answer must agree with that text, which
    // starts with "Publiceren" exactly when publishing is allowed, and with the judgement by id.
    const bool uitkomst = Database->magPubliceren(eigen, false);
    EXPECT_EQ(uitkomst, eigen.privacyReden().startsWith(u"Publiceren"_s));
    EXPECT_EQ(uitkomst, Database->magPersoonPubliceren(id));
    if (mag)
        *mag = uitkomst;
    return eigen.privacyReden();
}

std::uint32_t paar(std::uint32_t a, std::uint32_t b, const QString& wanneer)
{
    ClsRelatieRecord relatie(Database->nieuwRelatieId());
    relatie.persoon1 = a;
    relatie.persoon2 = b;
    relatie.burgerlijkDatum = datum(wanneer);
    Database->voegRelatieToe(relatie, true);
    // The link carries the relation's id, and through it the date of the relation can be found
    // from either partner.
    Database->voegKoppelingToe({a, b, ktPartner, relatie.relatieId});
    return relatie.relatieId;
}
} // namespace

// Today is in 2026.
TEST(Privacy, WatIemandZelfNaliet)
{
    Testboom boom;
    PreferencesPrivacy.YearsAfterDeath = 50;
    const struct {
        std::function<void(ClsPersoon&)> vul;
        QString reden;
    } gevallen[] = {
        {[](ClsPersoon& p) {
             // Permission outweighs age: somebody born in 2000 is far from the 100 years.
             p.toestemmingTotPublicatieSet(1);
             p.geboortedatumSet(datum(u"2000"_s));
         },
         u"Publiceren: toestemming tot publicatie verleend"_s},
        {[](ClsPersoon& p) {
             p.toestemmingTotPublicatieSet(1);
             // Exclusion in turn outweighs permission, though both are ticked.
             p.uitsluitenVanPublicatieSet(1);
         },
         u"Uitsluiten van publicatie: optie 'uitsluiten van publicatie' is aangevinkt"_s},
        {[](ClsPersoon& p) {
             // A death ten years ago decides against publishing, even though the birth in 1900
             // would be long enough ago. So the death is looked at before the birth.
             p.overledenSet(1);
             p.overlijdensdatumSet(datum(u"2016"_s));
             p.geboortedatumSet(datum(u"1900"_s));
         },
         u"Niet publiceren: (aangifte) overlijden is nog geen 50 jaar geleden"_s},
        {[](ClsPersoon& p) {
             p.overledenSet(1);
             // A burial date serves when the date of death is missing. From 1976 to 2026 is
             // exactly 50 years, and that is enough; for births below, 1927 gives 99 years and
             // falls just short of 100.
             p.begrafenisdatumSet(datum(u"1976"_s));
         },
         u"Publiceren: (aangifte) overlijden is 50 jaar of langer geleden"_s},
        {[](ClsPersoon& p) { p.geboortedatumSet(datum(u"1906"_s)); },
         u"Publiceren: (aangifte) geboorte is 100 jaar of langer geleden"_s},
        {[](ClsPersoon& p) { p.doopdatumSet(datum(u"1927"_s)); },
         u"Niet publiceren: (aangifte) geboorte is nog geen 100 jaar geleden"_s},
        {[](ClsPersoon& p) { p.geboortedatumSet(datum(u"na 1800"_s)); }, // gives no year
         u"Niet publiceren: geboorte-, relatie- en overlijdensdatum niet bekend"_s},
    };
    // Every case gets a person of its own, without links, so the cases cannot influence each
    // other.
    for (const auto& geval : gevallen)
        EXPECT_EQ(oordeel(persoon(geval.vul)), geval.reden);

    // With a term of 0 years the mark "deceased" is enough, and no date is needed.
    PreferencesPrivacy.YearsAfterDeath = 0;
    EXPECT_EQ(oordeel(persoon([](ClsPersoon& p) { p.overledenSet(1); })), u"Publiceren: persoon is overleden"_s);
    const auto jong = persoon([](ClsPersoon& p) { p.geboortedatumSet(datum(u"2000"_s)); });
    PreferencesPrivacy.YearsAfterBirth = 0;
    EXPECT_EQ(oordeel(jong), u"Publiceren: geboorte is 0 jaar of langer geleden"_s);
    // Switching the filter off overrules the judgement even in a thread where it applies.
    PreferencesPrivacy.Active = false;
    EXPECT_EQ(oordeel(jong), u"Publiceren: privacyfilter staat uit"_s);
    PreferencesPrivacy.Active = true;
    ClsPersoon eigen = boom->geefPersoon(jong); // on the main thread
    EXPECT_EQ(eigen.privacyReden(), u"Publiceren: geen controle op privacyfilter"_s);
}

TEST(Privacy, WatAnderenVertellen)
{
    Testboom boom;
    const auto metJaar = [](int jaar) {
        return persoon([&](ClsPersoon& p) { p.geboortedatumSet(ClsDatum(1, 1, jaar).waarde()); });
    };

    // The person has no dates himself, so the verdict has to come from the date in the birth
    // record, 106 years ago.
    const auto aangifte = persoon();
    ClsGeboorteRecord geboorte(aangifte);
    geboorte.aangiftedatum = datum(u"1920"_s);
    boom->voegGeboorteToe(geboorte);
    EXPECT_EQ(oordeel(aangifte), u"Publiceren: (aangifte) geboorte is 100 jaar of langer geleden"_s);

    // The relation goes before the birth.
    const auto gehuwd = metJaar(1880), partner = persoon();
    // Born in 1880, but the relation of 1966 is 60 years old and 75 are asked.
    paar(gehuwd, partner, u"1966"_s);
    EXPECT_EQ(oordeel(gehuwd), u"Niet publiceren: laatste relatie is nog geen 75 jaar geleden"_s);
    // The second relation is 80 years old, but the latest one counts, not the one added last, so
    // 1966 still keeps the partner hidden.
    paar(persoon(), partner, u"1946"_s);
    EXPECT_EQ(oordeel(partner), u"Niet publiceren: laatste relatie is nog geen 75 jaar geleden"_s);

    const auto metFeit = persoon();
    ClsFeitRecord feit;
    feit.soort = fsBeroep;
    // A fact of 1910 shows that the person was alive then, so the birth was at least 116 years
    // ago.
    feit.einddatum = datum(u"1910"_s);
    boom->voegFeitToe(metFeit, itemPersoon, feit, true);
    EXPECT_EQ(oordeel(metFeit),
              u"Publiceren: geschatte (aangifte) geboorte op basis van een feit is 100 jaar of langer geleden"_s);

    // A witness was 18 at least.
    const auto getuige = persoon();
    // The witnessed birth was reported in 1920. Less 18 years, the witness was born in 1902 or
    // earlier, which is more than 100 years ago.
    boom->voegKoppelingToe({aangifte, getuige, ktGetuigeGeboorte});
    EXPECT_EQ(oordeel(getuige),
              u"Publiceren: geschatte geboorte (op basis van een getuigenis) is 100 jaar of langer geleden"_s);

    // Three persons without any dates, so that whatever is decided about them comes from their
    // relatives.
    const auto kind = persoon(), ouder = persoon(), wees = persoon();
    boom->voegKoppelingToe({metJaar(1886), kind, ktKind});
    EXPECT_EQ(oordeel(kind), u"Publiceren: op basis van de gegevens van de ouders."_s);
    // The child is 75, which is less than the 100 years asked for its own birth but enough to
    // settle that of its parent.
    boom->voegKoppelingToe({ouder, metJaar(1951), ktKind});
    EXPECT_EQ(oordeel(ouder), u"Publiceren: op basis van de gegevens van de kinderen."_s);
    std::uint32_t vorige = wees;
    // Each round first judges with i generations of offspring and then adds one below the last.
    // With 0 to 3 generations the answer stays no; the fourth changes it, although nobody in the
    // chain has a date.
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(oordeel(wees), u"Niet publiceren: geboorte-, relatie- en overlijdensdatum niet bekend"_s);
        const auto volgende = persoon();
        boom->voegKoppelingToe({vorige, volgende, ktKind});
        vorige = volgende;
    }
    EXPECT_EQ(oordeel(wees), u"Publiceren: nageslacht bestaat uit minstens 4 generaties"_s);
}

// A new thread is filtered, whatever other threads do.
TEST(Privacy, PerThread)
{
    Testboom boom;
    const auto jan = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 2000);
    kies(niets);
    // The start values are the opposite of what is expected, so a thread that did not do its
    // reading would fail the test.
    std::uint32_t elders = jan, daarna = 0;
    std::thread([&] {
        elders = boom->geefPersoon(jan).idGet();
        // From here to the end of the thread the filter is off, and the same call gives the
        // person.
        const Privacystatus::Wacht vrij(pfsNietToepassen);
        daarna = boom->geefPersoon(jan).idGet();
    }).join();
    // A hidden person comes back empty, with id 0. The results are compared after join, when the
    // thread can no longer write them.
    EXPECT_EQ(elders, 0u);
    EXPECT_EQ(daarna, jan);
    EXPECT_EQ(boom->geefPersoon(jan).idGet(), jan);
}

// ---- nothing of a hidden person comes out, by whatever operation

namespace
{
// Knows the secrets and looks at everything that is read.
class Verklikker
{
public:
    std::uint32_t datum(const QString& tekst) { return geheim(::datum(tekst)); }
    // The set grows with every text id, so the next one gets another number. These ids stand for
    // no stored text; they are recognisable values to look for.
    std::uint32_t tekst() { return geheim(0x5EC00000 + std::uint32_t(woorden.size())); } // a text id
    std::uint32_t geheim(std::uint32_t woord)
    {
        woorden.insert(woord);
        return woord;
    }

    void zie(const char* waar, std::uint32_t woord) const { EXPECT_FALSE(woorden.contains(woord)) << waar; }
    // Names and file names are looked for as parts of a text, because operations may put them in
    // the middle of a longer one. Upper and lower case count as different.
    void zie(const char* waar, const QString& gelezen) const
    {
        for (const QString& deel : teksten)
            EXPECT_FALSE(gelezen.contains(deel)) << waar << ": " << gelezen.toStdString();
    }
    template <class T>
    requires std::is_trivially_copyable_v<T>
    void zie(const char* waar, const T& record) const
    {
        // Looks at the record as a row of 32-bit words, so a secret in any aligned 32-bit field is
        // found without naming the field, and a new field of that kind is covered too. A field
        // narrower than that is compared together with its neighbours and would not be recognised.
        std::uint32_t inhoud[sizeof(T) / 4];
        std::memcpy(inhoud, &record, sizeof inhoud);
        for (const std::uint32_t woord : inhoud)
            zie(waar, woord);
    }
    void zie(const char* waar, const ClsPersoon& persoon) const
    {
        // The cast picks the base record, which can be read word by word. Without it this overload
        // would call itself forever.
        zie(waar, static_cast<const ClsPersoonRecord&>(persoon));
    }
    void zie(const char* waar, const ClsMateriaalHoofdvenster& item) const
    {
        zie(waar, item.omschrijving);
        // The path is stored as a text id, so it is looked up first; a file name can be recognised
        // only as text.
        zie(waar, Database->materiaalteksten.leesTekst(item.pad));
    }
    void zie(const char* waar, const ClsPersoonKoppelingen& lijst) const
    {
        for (const ClsPersoonKoppeling& element : lijst) {
            zie(waar, element.persoon);
            // Besides the person found, an element carries data of the relation, which belongs to
            // the hidden partner as much as to the other one.
            for (const std::uint32_t woord : {element.relatieDatum, element.scheidingsDatum, element.relatieNotitie,
                                              element.relatiePlaats, element.scheidingsPlaats})
                zie(waar, woord);
            // Witness links may not even mention the hidden id, on either side. In other links the
            // bare id may appear. The test relies on the kinds of witness links following
            // ktGetuigeHuwelijk in the enumeration.
            const bool isGetuigenis = element.koppeling.type >= ktGetuigeHuwelijk;
            EXPECT_FALSE(isGetuigenis && (element.koppeling.id1 == verborgen || element.koppeling.id2 == verborgen))
                << waar;
        }
    }
    template <class T> void zie(const char* waar, const std::vector<T>& lijst) const
    {
        for (const T& record : lijst)
            zie(waar, record);
    }

    // The id itself is not among the secret words, since ids in ordinary links are allowed.
    std::uint32_t verborgen = 0;
    // Open to the test, which takes the name out of it once the name may be shown.
    QStringList teksten;

private:
    std::set<std::uint32_t> woorden;
};

// Every operation that reads, save those that say that they give what is stored: geefPersoonPointer, koppelingenVan
// (ids only) and leesRelatie without its filter.
void leesAlles(const ClsDatabase& boom, const ClsPersoon& persoon, std::uint32_t id, const Verklikker& v)
{
    // Gives each search an empty list and looks at what it has put in, so results of an earlier
    // search do not mix in.
    const auto lijst = [&](const char* waar, auto&& zoek) {
        ClsPersoonKoppelingen uit;
        zoek(uit);
        v.zie(waar, uit);
    };
    v.zie("naam",
          boom.naamVanPersoon(persoon) + boom.roepnaamOfVoornaam(persoon) + boom.voornaamVolgensWeergave(persoon, 3));
    v.zie("omschrijving", boom.geefPersoonOmschrijving(persoon, false, false));
    v.zie("leeftijd", boom.leeftijdTekst(persoon, false) + boom.generatiesTekst(persoon, true));
    v.zie("geboortedatum", boom.geboortedatumOfDoopdatum(persoon));
    v.zie("laatsteLevensdatum", boom.laatsteLevensdatum(persoon));
    ClsGeboorteRecord geboorte;
    boom.leesGeboorte(persoon, geboorte);
    v.zie("leesGeboorte", geboorte);
    ClsOverlijdenRecord overlijden;
    boom.leesOverlijden(persoon, overlijden);
    v.zie("leesOverlijden", overlijden);

    // Tries all kinds of links with all three subkinds, also combinations that do not occur in the
    // tree, since an odd question may not give an answer that a normal one withholds.
    for (int type = ktPartner; type <= ktOverlijdenGetuigd; ++type) {
        lijst("zoekGekoppeldePersonen", [&](auto& uit) { boom.zoekGekoppeldePersonen(id, type, false, uit); });
        for (int soort = 0; soort < 3; ++soort) {
            lijst("zoekKoppelingenVanSubsoort",
                  [&](auto& uit) { boom.zoekKoppelingenVanSubsoort(id, type, soort, uit); });
            // These ids come unfiltered on purpose: somebody who knows the number of a hidden
            // relation must still get none of its dates, places or notes.
            for (const ClsKoppelingRecord& link : boom.koppelingenVan(id)) {
                v.zie("geefDatumGetuigdeGebeurtenis",
                      boom.geefDatumGetuigdeGebeurtenis(persoon, type, soort, link.relatieId));
                lijst("zoekKoppelingenVanSoort",
                      [&](auto& uit) { boom.zoekKoppelingenVanSoort(id, type, link.relatieId, uit); });
                ClsRelatieRecord relatie(link.relatieId);
                boom.leesRelatieRecord(relatie);
                v.zie("leesRelatieRecord", relatie);
                lijst("gemeenschappelijke kinderen",
                      [&](auto& uit) { boom.zoekGemeenschappelijkeKinderen(id, link.id2, uit, false); });
            }
        }
    }
    lijst("zoekAlleGekoppeldePersonen", [&](auto& uit) { boom.zoekAlleGekoppeldePersonen(id, uit); });
    lijst("zoekOudersVanSoort", [&](auto& uit) { boom.zoekOudersVanSoort(id, uit, 0); });
    lijst("zoekGetuigenissen", [&](auto& uit) { boom.zoekGetuigenissen(id, uit); });
    lijst("zoekBroersEnZusters", [&](auto& uit) {
        // The parents are needed first, because the search for brothers and sisters starts from
        // them. The same list is then both input and output.
        boom.zoekOudersVanSoort(id, uit, 0);
        boom.zoekBroersEnZusters(uit, uit, false);
    });

    std::vector<ClsFeitRecord> feiten;
    boom.leesFeiten(id, itemPersoon, feiten, -1, true);
    v.zie("leesFeiten", feiten);
    std::vector<ClsMateriaalHoofdvenster> materiaal;
    boom.leesMateriaal(id, itemPersoon, materiaal);
    v.zie("leesMateriaal", materiaal);
    // 81 and the id are the same event under which the test stores its photo, so for the hidden
    // person the search would find something without the filter.
    boom.leesMateriaalBijGebeurtenis(id, itemPersoon, 81, id, materiaal);
    v.zie("leesMateriaalBijGebeurtenis", materiaal);
    ClsMateriaalHoofdvenster foto;
    boom.geefJpegFoto(id, foto);
    v.zie("geefJpegFoto", foto);
    // The others may have data of their own to show. What follows is demanded of the hidden person
    // alone.
    if (id != v.verborgen)
        return;
    // Even the existence or the number of facts, notes and photos tells something, so these have
    // to be denied and the counts have to be zero.
    EXPECT_FALSE(boom.heeftFeiten(persoon) || boom.heeftMateriaal(persoon) || boom.heeftNotitie(persoon));
    EXPECT_EQ(boom.telMateriaal(id, itemPersoon) + boom.telFotos(id) + boom.aantalMateriaal(id, itemPersoon, 81, id),
              0);
    EXPECT_EQ(boom.geboortejaar(persoon) + boom.overlijdensjaar(persoon), 0);
}
} // namespace

TEST(Privacy, NietsVanEenVerborgenPersoon)
{
    Testboom boom;
    Verklikker v;
    const auto anders = boom.persoon(u"Els"_s, u"Vos"_s, 0, 1850), ouder = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1850),
               kind = boom.persoon(u"An"_s, u"Berg"_s, 0, 1900);
    v.teksten = {u"Geheim"_s, u"Verborgen"_s, u"geheim.jpg"_s};
    // The secrets are registered while the person is filled. Names are real texts, because
    // operations show them as text; places, notes and codes are made-up ids.
    const auto jan = v.verborgen = persoon([&](ClsPersoon& p) {
        p.achternaamSet(Database->achternamen.voegTekstToe(u"Geheim"_s, true));
        p.voornaamSet(Database->voornamen.voegTekstToe(u"Verborgen"_s, true));
        p.geboortedatumSet(v.datum(u"3-4-2001"_s));
        p.doopdatumSet(v.datum(u"4-5-2001"_s));
        p.geboorteplaatsSet(v.tekst());
        p.notitieSet(v.tekst());
        p.codeSet(v.tekst());
    });
    ClsGeboorteRecord geboorte(jan);
    geboorte.aangiftedatum = v.datum(u"5-4-2001"_s);
    geboorte.bronGeboorte = v.tekst();
    boom->voegGeboorteToe(geboorte);
    ClsOverlijdenRecord overlijden(jan);
    overlijden.aangiftedatum = v.datum(u"6-4-2021"_s);
    boom->voegOverlijdenToe(overlijden);
    ClsRelatieRecord relatie(boom->nieuwRelatieId());
    relatie.persoon1 = jan;
    relatie.persoon2 = anders;
    relatie.burgerlijkDatum = v.datum(u"7-7-2020"_s);
    relatie.kerkelijkDatum = v.datum(u"8-7-2020"_s);
    relatie.burgerlijkPlaats = v.tekst();
    relatie.notitie = v.tekst();
    boom->voegRelatieToe(relatie, true);
    boom->voegKoppelingToe({jan, anders, ktPartner, relatie.relatieId});
    boom->voegKoppelingToe({ouder, jan, ktKind, 5});
    // The hidden person and this child share a parent, so searches for children and for brothers
    // and sisters come across him.
    boom->voegKoppelingToe({ouder, kind, ktKind, 5});
    // In the witness links the first person had the event and the second witnessed it. The hidden
    // person takes both parts: his birth and marriage are witnessed, and he witnesses a death.
    boom->voegKoppelingToe({jan, kind, ktGetuigeGeboorte});
    boom->voegKoppelingToe({kind, jan, ktGetuigeOverlijden});
    boom->voegKoppelingToe({jan, kind, ktGetuigeHuwelijk, relatie.relatieId});
    ClsFeitRecord feit;
    feit.soort = fsBeroep;
    feit.begindatum = v.datum(u"9-9-2019"_s);
    feit.beroep = v.tekst();
    boom->voegFeitToe(jan, itemPersoon, feit, true);
    ClsMateriaalRecord foto(boom->materiaalteksten.voegTekstToe(u"geheim.jpg"_s, true));
    foto.pad = foto.id;
    foto.type = mtFoto;
    // Photo and link are both marked for publishing, so nothing but the privacy of the person can
    // hold them back.
    foto.publiceren = 1;
    ClsMateriaalJoinRecord koppeling;
    koppeling.publiceren = 1;
    koppeling.omschrijving = v.tekst();
    koppeling.MateriaalGebeurtenis = 81;
    koppeling.GebeurtenisId = jan;
    boom->voegMateriaalToe(jan, itemPersoon, foto, koppeling, true);

    const auto leesMetFilter = [&] {
        const Privacystatus::Wacht filter(pfsToepassen);
        // Should he be publishable after all, the reading would prove nothing. ASSERT leaves this
        // lambda, not the whole test.
        ASSERT_FALSE(boom->magPersoonPubliceren(jan));
        // Relatives are read too, because his data can come out through a partner, a parent or a
        // witness.
        for (const auto id : {jan, anders, ouder, kind}) {
            v.zie("geefPersoon", boom->geefPersoon(id));
            v.zie("leesPersoon", boom->personenlijst.leesPersoon(id));
            leesAlles(*boom, boom->geefPersoon(id), id, v);
            ClsPersoon kaal; // somebody who only knows the number
            // Operations may not count on the person having been emptied by geefPersoon; with a
            // bare id they have to apply the filter themselves.
            kaal.idSet(id);
            leesAlles(*boom, kaal, id, v);
        }
    };
    for (const Publicatie keuze : {niets, aanduiding}) {
        kies(keuze);
        leesMetFilter();
    }
    // "geheim.jpg" stays on the list. The name shown does not match it, because it is written with
    // a capital.
    v.teksten.removeOne(u"Geheim"_s); // the name may be shown, and nothing else
    v.teksten.removeOne(u"Verborgen"_s);
    kies(naam);
    leesMetFilter();
    {
        const Privacystatus::Wacht filter(pfsToepassen);
        // The name appears, but not the year 2001.
        EXPECT_EQ(boom->geefPersoonOmschrijving(boom->geefPersoon(jan), false, false), u"Verborgen Geheim (x?) "_s);
        // The choice works at once on the next read, without storing or loading the person again.
        kies(aanduiding);
        EXPECT_EQ(boom->naamVanPersoon(boom->geefPersoon(jan)), u"Niet publiceren"_s);
        kies(niets);
        EXPECT_EQ(boom->geefPersoon(jan).idGet(), 0u);
        // With all three flags off the person is withheld just as with PublishNothing.
        PreferencesPrivacy.PublishNothing = false; // no choice at all
        EXPECT_EQ(boom->geefPersoon(jan).idGet(), 0u);
    }
    // The guard ended with the block, so the facts that were denied above are there again.
    EXPECT_TRUE(boom->heeftFeiten(boom->geefPersoon(jan))); // this thread sees everything again
}
