/*
 * Tests the checks on persons by building small families in a Testboom and comparing the findings
 * with exact Dutch texts. A case goes from a line of words through Gezin, which stores the
 * persons, links and records, to bevindingen for one person or controleerAlles for the whole tree.
 * Both keep the findings in the order in which they come, so that order is tested too. Which
 * checks run depends on the shared settings in Check, which have to be set before a check starts.
 * Expected ages and future dates are fixed texts, so the tests rely on a fixed today.
 */
#include "check/controleAllePersonen.h"
#include "check/overzichten.h"
#include "dates/clsDatum.h"
#include "hulp/testboom.h"
#include "services/logboek.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"

using namespace Qt::StringLiterals;
using NsProgrammaSettings::Check;

namespace
{
// Leaves out Mark and Excluded. They don't add a check but change what is done with a finding or
// who is checked, so the tests that need them set them on their own.
void kiesAlles()
{
    for (auto* keuze : {&Check.NoRelation, &Check.Double, &Check.Loop, &Check.Database, &Check.Age, &Check.Gender,
                        &Check.Stillborn, &Check.DateOrder, &Check.Person, &Check.Partner, &Check.Child, &Check.Parent,
                        &Check.Fact, &Check.DoubleMaterial})
        *keuze = true;
}

// Writes the signs out first: "<1840" is read as "voor 1840" and ">1840" as "na 1840". An empty
// text gives 0, for no date, without being parsed, so a place in a word can be left open.
std::uint32_t datum(const QString& tekst)
{
    const QString voluit = QString(tekst).replace(u'<', u"voor "_s).replace(u'>', u"na "_s);
    return tekst.isEmpty() ? 0 : ClsDatum(0u).tekstNaarDatum(voluit, false).waarde();
}

// Makes a person with family from a few words. Each word is a letter, then values behind ":", separated by ",".
// Dates of a life: birth, baptism, death, burial.
//   i:life      the person        x  stillborn     ?  sex unknown     a:b,d  registration of birth and of death
//   p:life      a wife            m:life  a husband                   k:life  a child      o:life  a parent
//   z:life      a namesake with the same parent    f:begin,end  a fact    g:date  witness at a birth
//   r:form,banns,civil,church,end   a wife with that relation         w:type  a link to somebody who is gone
struct Gezin {
    // The number is filled through the member boom, which therefore has to be declared before id.
    // The words are handled from left to right and that decides the numbers of the relatives: in
    // "r:0 o" the partner is made before the parent.
    Gezin(Testboom& stamboom, const QString& woorden) : boom(stamboom), id(boom.persoon(u"Jan"_s, u"Berg"_s))
    {
        // Position 2 is behind the letter and the colon. A bare letter such as "k" still gives a
        // list with one empty text, so w[0] exists in each branch. Later places are read with
        // value, which gives an empty text if they are missing.
        for (const QString& woord : woorden.split(u' ', Qt::SkipEmptyParts))
            voegToe(woord[0].toLatin1(), woord.mid(2).split(u','));
    }
    // Starts from the stored person, so changes add up: in "x i:1900" the dates don't undo the
    // mark for stillborn. The stored person is read a second time for the write, because the first
    // copy has been changed by then.
    void wijzig(std::uint32_t wie, const std::function<void(ClsPersoon&)>& hoe)
    {
        ClsPersoon persoon = boom->geefPersoon(wie);
        hoe(persoon);
        boom->schrijfPersoon(boom->geefPersoon(wie), persoon, false);
    }
    // Sets all four dates, so one that is missing from the word becomes 0 and doesn't keep an
    // earlier value. It returns the number it was given, so that a new person can get a life
    // inside another call.
    std::uint32_t leef(std::uint32_t wie, const QStringList& d)
    {
        wijzig(wie, [&](ClsPersoon& p) {
            p.geboortedatumSet(datum(d.value(0)));
            p.doopdatumSet(datum(d.value(1)));
            p.overlijdensdatumSet(datum(d.value(2)));
            p.begrafenisdatumSet(datum(d.value(3)));
        });
        return wie;
    }
    // The link runs from id to the new person, and the type says what the new person is to id:
    // with ktKind the new one is the child. A parent or child made by a word keeps relation number
    // 0.
    std::uint32_t verwant(int type, unsigned geslacht, const QStringList& d, std::uint32_t relatie = 0)
    {
        const std::uint32_t ander = leef(boom.persoon(u"Ander"_s, {}, geslacht), d);
        boom->voegKoppelingToe({id, ander, type, relatie});
        return ander;
    }
    void voegToe(char letter, const QStringList& w)
    {
        if (letter == 'i') {
            leef(id, w);
        } else if (letter == 'x' || letter == '?') {
            // Sex is 0 for a woman, 1 for a man and 2 for unknown in all of these tests.
            wijzig(id, [&](ClsPersoon& p) { letter == 'x' ? p.levenloosGeborenSet(1) : p.geslachtSet(2); });
        } else if (letter == 'a') {
            // Both records are made even if a date is left open: "a:,1900" also gives a birth
            // record, with date 0.
            ClsGeboorteRecord geboorte(id);
            geboorte.aangiftedatum = datum(w.value(0));
            boom->voegGeboorteToe(geboorte);
            ClsOverlijdenRecord overlijden(id);
            overlijden.aangiftedatum = datum(w.value(1));
            boom->voegOverlijdenToe(overlijden);
        } else if (letter == 'p' || letter == 'm') {
            // The comparison with 'm' is at the same time the sex, 1 for a husband. Each partner
            // gets a new relation number, so "p p" makes two relations.
            verwant(ktPartner, letter == 'm', w, boom->nieuwRelatieId());
        } else if (letter == 'k' || letter == 'o') {
            verwant(letter == 'k' ? ktKind : ktOuder, 1, w);
        } else if (letter == 'z') {
            // A list in braces is evaluated from left to right: first a parent for id, then the
            // namesake, and then the link that makes the namesake a child of that parent. The
            // first name has to be the same as that of id, since the finding is about equal names.
            boom->voegKoppelingToe({verwant(ktOuder, 1, {}), leef(boom.persoon(u"Jan"_s), w), ktKind});
        } else if (letter == 'g') {
            // The person whose birth was witnessed is the last one added, so their number is the
            // next number minus 1; nobody may be added between these two lines. "g:1940" gives
            // that person 1940 both as date of birth and as date of registration.
            verwant(ktGeboorteGetuigd, 1, w);
            ClsGeboorteRecord geboorte(boom->personenlijst.volgendeId() - 1);
            geboorte.aangiftedatum = datum(w[0]);
            boom->voegGeboorteToe(geboorte);
        } else if (letter == 'w') {
            // Nobody in these trees has number 99999. The word gives the link type as a number;
            // the expected texts show 1 for a partner, 2 for a parent and 3 for a child.
            boom->voegKoppelingToe({id, 99999, w[0].toInt()});
        } else if (letter == 'f') {
            // Either date can be left open: "f:,1900" makes a fact with only an end.
            ClsFeitRecord feit;
            feit.soort = fsBeroep;
            feit.begindatum = datum(w.value(0));
            feit.einddatum = datum(w.value(1));
            boom->voegFeitToe(id, itemPersoon, feit, false);
        } else if (letter == 'r') {
            // The number is taken first, because the link to the partner and the relation record
            // must carry the same one. The wife gets no dates, so a finding about dates comes from
            // the relation and the life of id.
            ClsRelatieRecord relatie(boom->nieuwRelatieId());
            relatie.persoon1 = id;
            relatie.persoon2 = verwant(ktPartner, 0, {}, relatie.relatieId);
            relatie.typeSet(w[0].toUInt());
            relatie.ondertrouwDatum = datum(w.value(1));
            relatie.burgerlijkDatum = datum(w.value(2));
            relatie.kerkelijkDatum = datum(w.value(3));
            relatie.scheidingDatum = datum(w.value(4));
            boom->voegRelatieToe(relatie, false);
        }
    }
    Testboom& boom;
    const std::uint32_t id;
};

// The findings without the description in front, separated by "|".
QString bevindingen(Testboom& boom, std::uint32_t id)
{
    // Checks only this person, so other families in the same tree add nothing. Without findings
    // only the description is there, and the result is empty.
    return Overzichten::tekstregels({id, 0, 0, ClsControleerGegevens(*boom).controleerPersoon(id)}).mid(1).join(u'|');
}

// Gives for each finding the two person numbers and the last line of its text; the second number
// is 0 if the finding is about one person. A finding of more lines, such as a possible double, is
// thus known by its last line only.
QStringList controleerAlles(Testboom& boom)
{
    ControleAllePersonen controle(*boom);
    // True means that the run came to its end; a run that is stopped gives false.
    EXPECT_TRUE(controle.voerUit());
    QStringList uit;
    for (const ClsControleRegel& regel : controle.regels)
        uit << u"%1 %2 %3"_s.arg(regel.persoon1).arg(regel.persoon2).arg(Overzichten::tekstregels(regel).last());
    return uit;
}

using Geval = std::pair<const char*, const char*>;
// All cases share one tree, so the person numbers go up with each case and can't be part of an
// expected text. What erachter holds is put once behind the whole text, which suits cases with one
// finding; an empty expectation stays empty.
void verwacht(std::initializer_list<Geval> gevallen, const QString& erachter = {})
{
    Testboom boom;
    for (const auto& [woorden, tekst] : gevallen)
        EXPECT_EQ(bevindingen(boom, Gezin(boom, QString::fromUtf8(woorden)).id),
                  QString::fromUtf8(tekst) + (*tekst ? erachter : QString()))
            << woorden;
}
} // namespace

// The whole text is compared, so a finding too many fails just like one too few. Two cases lie on
// either side of the fixed today: a birth on the day itself is accepted, a birth one day later is
// reported.
TEST(Controle, ElkeBevindingOverEenPersoon)
{
    kiesAlles();
    // Has to come after kiesAlles. The man of "i:1901 a:1900" is very old without a death and has
    // no relatives, so this check and the next would each add a finding to his case.
    Check.Age = false;
    Check.NoRelation = false;
    // A date can stand for a span, and the spans decide. Baptism "<1900" is over before a birth in
    // 1900 can be, but a birth on 1-5-1900 falls inside a baptism in 1900, so that pair gives
    // nothing. Death ">1840" may still be after the birth of a child in 1846, "<1840" can't. A
    // partner is numbered only if there are more, as in "partner 2", while a child or parent has a
    // number even when alone.
    verwacht({
        {"?", "Geslacht niet bekend"},
        {"x i:1-5-1900,,2-5-1900", "Levenloos geboren, maar geboorte- en overlijdensdatum verschillen"},
        {"x i:1-5-1900,,1-5-1900", ""},
        {"x i:,1901,1900",
         "Levenloos geboren, maar doop- en overlijdensdatum verschillen|Datum doop na datum overlijden"},
        {"x p k", "Levenloos geboren, maar er is wel een partner ingevoerd|Levenloos geboren, maar er is wel een kind "
                  "ingevoerd"},
        {"x p p k k", "Levenloos geboren, maar er zijn wel partners ingevoerd|Levenloos geboren, maar er zijn wel "
                      "kinderen ingevoerd"},
        {"i:16-6-2026,2030,2031,2032", "Datum geboorte na vandaag|Datum overlijden na vandaag"},
        {"i:15-6-2026,2030,,2032", "Datum doop na vandaag|Datum begrafenis na vandaag"},
        {"i:1904,1903,1902,1901",
         "Datum geboorte na datum doop|Datum geboorte na datum overlijden|Datum geboorte na datum begrafenis|Datum "
         "doop na datum overlijden|Datum doop na datum begrafenis|Datum overlijden na datum begrafenis"},
        {"i:1900,<1900", "Datum geboorte na datum doop"},
        {"i:1-5-1900,1900", ""},
        {"i:1800,,>1840 k:1846", ""}, // what can be true is not reported
        {"i:1800,,<1840 k:1846", "Datum overlijden voor datum geboorte van kind 1"},
        {"i:1901 a:1900", "Datum geboorte na datum aangifte geboorte"},
        {"i:,,1901,1901 a:1902", "Datum overlijden voor datum aangifte geboorte"},
        {"i:,,,1901 a:1902", "Datum begrafenis voor datum aangifte geboorte"},
        {"i:1901,1901,1902 a:,1900",
         "Datum geboorte na datum aangifte overlijden|Datum overlijden na datum aangifte overlijden"},
        {"i:,1901 a:,1900", "Datum doop na datum aangifte overlijden"},
        {"i:1900,,1950 z:1910", "Broer of zus met dezelfde voornaam tegelijkertijd in leven 2"},
        {"i:1910 z:1900,,1950", "Broer of zus met dezelfde voornaam tegelijkertijd in leven 1"},
        {"i:1900,,1901 z:1902,,1950", ""},
        {"i:,,1900 z:1900,,1950", ""},
        {"i:1900 z:1900", ""},
        {"i:1900,,1950 p:1960", "Datum overlijden voor datum geboorte van partner"},
        {"i:1900,,1950 p p:,,1890", "Datum geboorte na datum overlijden van partner 2"},
        {"m", "Van hetzelfde geslacht als partner"},
        {"w:1", "Controle personen: partner niet gevonden: voer bestandscontrole en -reparatie uit"},
        {"k w:3", "Controle personen: kind 2 niet gevonden: voer bestandscontrole en -reparatie uit"},
        {"w:2", "Controle personen: ouder 1 niet gevonden: voer bestandscontrole en -reparatie uit"},
        {"i:1900,,1950 k:1890,,1895 k:1951", "Datum geboorte na datum geboorte van kind 1|Datum geboorte na datum "
                                             "overlijden van kind 1|Datum overlijden voor datum geboorte van kind 2"},
        {"i:1900,,1950 o:1960",
         "Datum geboorte voor datum geboorte van ouder 1|Datum overlijden voor datum geboorte van ouder 1"},
        {"i:,1900 o:,,,1890", "Datum geboorte na datum overlijden van ouder 1"},
        {"o o o", "Meer dan 2 biologische ouders"},
        {"i:1900,,1950 f:1880,1890", "Datum geboorte na datum begin feit 1|Datum geboorte na datum einde feit 1"},
        {"i:1900,,1950 f:1970,1960", "Datum overlijden voor datum begin feit 1|Datum overlijden voor datum einde feit "
                                     "1|Datum begin feit 1 na datum eind feit"},
    });
}

// Gives the relation types 0 to 5 the same four dates, because the type decides the wording and
// which dates take part. Type 0 reports on all four, types 1 and 2 on three, types 3 and 5 on a
// begin and an end, and type 4 on none, even with its dates reversed.
TEST(Controle, ElkeBevindingOverEenRelatie)
{
    Check.DateOrder = true;
    Check.Partner = true;
    // A birth in 1900 or a death in 1700 puts each date outside the life. The rows from 1804 down
    // to 1801 have no life and compare the dates with each other: the four of type 0 make six
    // pairs, all wrong. For type 2 begin and contract aren't compared, which leaves two. In the
    // last case the fault is in the second relation, so the text names the partner's number.
    verwacht({
        {"i:1900 r:0,1801,1802,1803,1804",
         "Datum ondertrouw voor datum geboorte|Datum burgerlijk huwelijk voor datum geboorte|Datum kerkelijk huwelijk "
         "voor datum geboorte|Datum scheiding voor datum geboorte"},
        {"i:1900 r:1,1801,1802,1803,1804",
         "Datum aangifte registratie partnerschap voor datum geboorte|Datum registratie partnerschap voor datum "
         "geboorte|Datum ontbinding geregistreerd partnerschap voor datum geboorte"},
        {"i:1900 r:2,1801,1802,1803,1804", "Datum begin samenleven voor datum geboorte|Datum samenlevingscontract voor "
                                           "datum geboorte|Datum einde samenleven voor datum geboorte"},
        {"i:1900 r:3,1801,1802,1803,1804",
         "Datum begin relatie voor datum geboorte|Datum einde relatie voor datum geboorte"},
        {"i:1900 r:4,1804,1803,1802,1801", ""},
        {"i:1900 r:5,1801,1802,1803,1804",
         "Datum begin onbekende relatie voor datum geboorte|Datum einde onbekende relatie voor datum geboorte"},
        {"i:,,1700 r:0,1801,1802,1803,1804",
         "Datum ondertrouw na datum overlijden|Datum burgerlijk huwelijk na datum overlijden|Datum kerkelijk huwelijk "
         "na datum overlijden|Datum scheiding na datum overlijden"},
        {"i:,,1700 r:1,1801,1802,1803,1804",
         "Datum aangifte registratie partnerschap na datum overlijden|Datum registratie partnerschap na datum "
         "overlijden|Datum ontbinding geregistreerd partnerschap na datum overlijden"},
        {"i:,,1700 r:2,1801,1802,1803,1804", "Datum begin samenleven na datum overlijden|Datum samenlevingscontract na "
                                             "datum overlijden|Datum einde samenleven na datum overlijden"},
        {"i:,,1700 r:3,1801,1802,1803,1804",
         "Datum begin relatie na datum overlijden|Datum einde relatie na datum overlijden"},
        {"i:,,1700 r:5,1801,1802,1803,1804",
         "Datum begin onbekende relatie na datum overlijden|Datum einde onbekende relatie na datum overlijden"},
        {"r:0,1804,1803,1802,1801",
         "Datum ondertrouw na datum burgerlijk huwelijk|Datum ondertrouw na datum kerkelijk huwelijk|Datum ondertrouw "
         "na datum scheiding|Datum huwelijk na datum kerkelijk huwelijk|Datum huwelijk na datum scheiding|Datum "
         "kerkelijk huwelijk na datum scheiding"},
        {"r:1,1804,1803,1802,1801",
         "Datum aangifte geregistreerd partnerschap na datum registratie partnerschap|Datum aangifte geregistreerd "
         "partnerschap na datum ontbintenis geregistreerd partnerschap|Datum geregistreerd partnerschap na datum "
         "ontbintenis geregistreerd partnerschap"},
        {"r:2,1804,1803,1802,1801",
         "Datum begin samenleven na datum einde samenleven|Datum samenlevingscontract na datum einde samenleven"},
        {"r:3,1804,1803,1802,1801", "Datum begin relatie na datum einde relatie"},
        {"r:5,1804,1803,1802,1801", "Datum begin onbekende relatie na datum einde onbekende relatie"},
        {"r:0,,1801 r:0,1804,1803", "Datum ondertrouw na datum burgerlijk huwelijk (partner 2)"},
    });
}

// Without a birth or baptism of their own, a person is judged by records and relatives. Of two
// children the later birth counts, 2026 - 1955 = 71, but partners of 1920 and 1990 give 106 and
// not 36. A relation of 1952, 74 years ago, silences the one of 1950, which alone gives 76.
TEST(Controle, WieOverledenMoetZijn)
{
    Check.Age = true;
    // Years are full years: born on 15-6-1926 is just 100, and one day later is still 99 and under
    // the limit. Baptism serves if birth is missing, a burial counts as a death, and a birth in
    // 2200 gives no age. Somebody's own birth goes before that of a child: 1950 with a child of
    // 1900 gives nothing.
    verwacht({{"i:1-1-1900", "Leeftijd 126"},
              {"i:,15-6-1925", "Leeftijd 101"},
              {"i:15-6-1926", "Leeftijd 100"},
              {"i:16-6-1926", ""},
              {"i:1800,,,1850", ""},
              {"i:2200", ""},
              {"i:1950 k:1900", ""},
              {"r:0,,1950", "Aantal jaar sinds start relatie 76"},
              {"r:0,,1950 r:0,,1952", ""},
              {"f:,1900", "Aantal jaar sinds feit 126"},
              {"g:1940 g:1990", "Aantal jaar sinds getuige 86"},
              {"k:1900 k:1955", "Aantal jaar sinds geboorte kind 71"},
              {"p:1920 p:1990", "Aantal jaar sinds geboorte partner 106"},
              {"k:1960 o:1890", "Aantal jaar sinds geboorte ouder 136"}},
             u" (niet gemarkeerd als overleden)"_s);
}

// The steps build on each other in one tree: first a finding in read-only mode, then the same
// finding with the person marked, then a lower limit with marking switched off along the way.
TEST(Controle, MarkerenAlsOverleden)
{
    Testboom boom;
    // The condition also makes the person. It holds from the second one on, who becomes a child of
    // the one before, so person 1 has four generations below and person 2 only three. Person 5
    // alone has a year of birth.
    for (std::uint32_t id = 1; id <= 5; ++id)
        if (boom.persoon(u"Jan"_s, u"Berg"_s, 1, id == 5 ? 1940 : 0) > 1)
            boom->voegKoppelingToe({id - 1, id, ktKind});
    Check.Age = true;
    Check.Mark = true;
    Check.AgeLimit = -1; // from a settings file; it must not wrap round to a low limit
    alleenLezenModus = true;
    // The script has to know a message before the check that shows it. The finding says that the
    // person is not marked, although Mark is on.
    meldingscript().verwacht(u"niet schrijven"_s);
    EXPECT_EQ(bevindingen(boom, 1), u"4 of meer generaties nageslacht (niet gemarkeerd als overleden)"_s);
    alleenLezenModus = false;
    // One finding in the whole tree also tests the limit of -1: read as a low limit it would
    // report person 5, born in 1940, as well.
    EXPECT_EQ(controleerAlles(boom),
              QStringList{u"1 0 4 of meer generaties nageslacht (automatisch gemarkeerd als overleden)"_s});

    // Person 5 is 86 and now comes above the limit. Mark is still on when this run starts and off
    // when it ends, and person 5 stays unmarked.
    Check.AgeLimit = 80;
    meldingscript().verwacht(u"van 80 jaar en ouder"_s, 7);
    EXPECT_EQ(controleerAlles(boom).size(), 2);
    EXPECT_FALSE(Check.Mark);
    boom.heropen();
    // The mark from the earlier run is still there after heropen, and the last run has added none
    // for person 5.
    EXPECT_TRUE(boom->geefPersoon(1).overledenGet());
    EXPECT_FALSE(boom->geefPersoon(5).overledenGet());
}

TEST(Controle, KoppelingenMateriaalEnUitsluiting)
{
    kiesAlles();
    Testboom boom;
    // Without words this is a person with no dates or relatives, for whom one finding remains with
    // all these checks on.
    Gezin jan(boom, {});
    EXPECT_EQ(bevindingen(boom, jan.id), u"Geen relatie met een ander persoon"_s);
    // The father gets relation number 1 here and 2 in the link below, so that one man fills the
    // places of both parents. The path is stored as one text, which the photos share.
    const std::uint32_t vader = jan.verwant(ktOuder, 1, {}, 1),
                        pad = boom->materiaalteksten.nieuweTekst(u"a.jpg"_s, true);
    boom->voegKoppelingToe({jan.id, vader, ktOuder, 2});
    // Three photos with the same path have to give one finding, not one for each repeated link.
    for (std::uint32_t id = 1; id <= 3; ++id) {
        ClsMateriaalRecord foto(id);
        foto.pad = pad;
        ClsMateriaalJoinRecord koppeling;
        boom->voegMateriaalToe(jan.id, itemPersoon, foto, koppeling, false);
    }
    const QString beide = u"Beide biologische ouders zijn dezelfde persoon|a.jpg meer dan een keer gekoppeld"_s;
    EXPECT_EQ(bevindingen(boom, jan.id), beide);
    // The mark on the person silences all findings. Excluded has to bring back the same ones, in
    // the same order.
    jan.wijzig(jan.id, [](ClsPersoon& p) { p.nietControlerenSet(1); });
    EXPECT_EQ(bevindingen(boom, jan.id), QString());
    Check.Excluded = true;
    EXPECT_EQ(bevindingen(boom, jan.id), beide);
}

TEST(Controle, EenGezondGezinGeeftNiets)
{
    kiesAlles();
    Testboom boom;
    // Equal dates are no wrong order: the civil and the church wedding are both in 1975. The words
    // also fix the numbers, because only "r" and "o" add somebody: the wife is person 2 and the
    // parent person 3.
    Gezin jan(
        boom,
        u"i:1-3-1950,8-3-1950,1-5-2010,5-5-2010 a:2-3-1950,2-5-2010 r:0,1974,1975,1975 o:1920,,1990 f:1970,2000"_s);
    // The child is linked to both partners under the number of their own relation. Any other
    // number there is something that Check.Database reports.
    const std::uint32_t relatie = boom->zoekKoppeling(1, 2, ktPartner).relatieId;
    boom->voegKoppelingToe({2, jan.verwant(ktKind, 0, {u"1980"_s}, relatie), ktKind, relatie});
    // Checks all four persons, so the wife, the parent and the child must be without findings too.
    EXPECT_EQ(controleerAlles(boom), QStringList());
}

TEST(Controle, MogelijkDubbelePersonen)
{
    // Each row is compared with Maria Jansen, born in 1850. At 85 a difference of one year passes
    // and two years don't, nor does a place of death that only one of them has. At 70 "Mina" or an
    // empty first name still passes, but "Anna" or "Janssen" doesn't.
    const struct {
        const char16_t *voornaam, *achternaam;
        int jaar;
        bool metPlaats;
        // A percentage, as the setting has it; controleerMogelijkGelijk takes its threshold as a
        // fraction, such as 0.85.
        int drempel;
        bool gelijk;
    } gevallen[] = {{u"Maria", u"Jansen", 1850, false, 100, true}, {u"Maria", u"Jansen", 1851, false, 85, true},
                    {u"Maria", u"Jansen", 1852, false, 85, false}, {u"Maria", u"Jansen", 1850, true, 85, false},
                    {u"Mina", u"Jansen", 1850, false, 70, true},   {u"Anna", u"Jansen", 1850, false, 70, false},
                    {u"", u"Jansen", 1850, false, 70, true},       {u"Maria", u"Janssen", 1850, false, 70, false}};
    Check.Double = true;
    int nummer = 0;
    for (const auto& geval : gevallen) {
        // Each row has a tree of its own, because persons left from an earlier row would be
        // compared as well.
        Testboom boom(u"Boom%1"_s.arg(++nummer));
        boom.persoon(u"Maria"_s, u"Jansen"_s, 0, 1850);
        ClsPersoon ander = boom->geefPersoon(
            boom.persoon(QString::fromUtf16(geval.voornaam), QString::fromUtf16(geval.achternaam), 0, geval.jaar));
        if (geval.metPlaats)
            ander.overlijdensplaatsSet(boom->plaatsen.nieuweTekst(u"Ede"_s, true));
        // The place was set on a copy, so it reaches the tree only through this write.
        boom->schrijfPersoon(boom->geefPersoon(2), ander, false);
        boom->personenlijst.leegSelectie();
        Check.MinimalSimilarity = geval.drempel;
        // Both persons are checked but the pair may be reported only once, hence 1 or 0. The
        // filter leaves out what other checks find.
        EXPECT_EQ(controleerAlles(boom).filter(u"Personen mogelijk gelijk."_s).size(), int(geval.gelijk)) << nummer;
    }
}

TEST(Controle, GelijkeVerwantenGevenDeDoorslag)
{
    Testboom boom;
    boom.persoon(u"Maria"_s, u"Jansen"_s, 0, 1850);
    boom.persoon(u"Maria"_s, u"Jansen"_s, 0, 1852);
    const ClsControleerGegevens controle(*boom);
    // The two years of difference are too much at 0.85. The pair is tested before each new
    // relative, so none, one or two in common are still too few, and the third decides after the
    // loop. The checker is made once and has to see links that are added later.
    for (const int type : {ktPartner, ktOuder, ktKind}) {
        EXPECT_EQ(controle.controleerMogelijkGelijk(1, 2, 0.85), QString());
        const std::uint32_t verwant = boom.persoon(u"Piet"_s);
        boom->voegKoppelingToe({1, verwant, type});
        boom->voegKoppelingToe({2, verwant, type});
    }
    EXPECT_TRUE(controle.controleerMogelijkGelijk(1, 2, 0.85).endsWith(u"\r\nPersonen mogelijk gelijk."_s));
}

TEST(Controle, EenLusWordtEenKeerGemeld)
{
    Testboom boom;
    // C is the only woman, which decides the numbers expected below.
    for (const QString& naam : {u"A"_s, u"B"_s, u"C"_s, u"D"_s, u"E"_s})
        boom.persoon(naam, {}, naam != u"C");
    // Persons 1, 2 and 3 form the circle. Persons 4 and 5 descend from it: their ancestors lead
    // into the circle, but they are no part of it and must not give a second finding.
    for (const auto& [ouder, kind] : {std::pair{1u, 2u}, {2u, 3u}, {3u, 1u}, {3u, 4u}, {4u, 5u}})
        boom->voegKoppelingToe({ouder, kind, ktKind});
    boom->voegKoppelingToe({5, 4, ktKind, 0, 1}); // a circle through an adoption is none
    Check.Loop = true;
    ControleAllePersonen controle(*boom);
    controle.voerUit();
    // Ends the test if the number is wrong, because regels[0] is read next.
    ASSERT_EQ(controle.regels.size(), 1u);
    QStringList regels = Overzichten::tekstregels(controle.regels[0]);
    for (QString& regel : regels)
        regel = regel.section(u' ', 0, 1);
    // The numbers are those of a pedigree: a father has twice the number of the child, a mother
    // one more. From A as 1, the mother C is 2 * 1 + 1 = 3 and her father B is 2 * 3 = 6. His
    // father is A again, who is shown as 1 and not as 12.
    EXPECT_EQ(regels.join(u'|'), u"Kwartierlus A|1 A|3 C|6 B|1 A"_s);

    // The other members can't be described anew for the privacy filter, so it leaves them out.
    EXPECT_TRUE(Overzichten::controlelijst(*boom, controle.regels).contains(u"6 B"_s));
    // Applies from here until the test ends, so the unfiltered list has to be tested before it.
    const Privacystatus::Wacht gefilterd(pfsToepassen);
    EXPECT_FALSE(Overzichten::controlelijst(*boom, controle.regels).contains(u"6 B"_s));
}

TEST(Controle, HetLogNoemtNummersEnGeenNamen) // it goes along with every backup
{
    Testboom boom;
    // The shared name and year can be searched for in the log. The first two persons become each
    // other's parent and the third has an unknown sex, so there is a circle as well as a plain
    // finding to log.
    for (const int geslacht : {1, 1, 2})
        boom.persoon(u"Saartje"_s, u"Berg"_s, unsigned(geslacht), 2013);
    for (const auto& [ouder, kind] : {std::pair{1u, 2u}, {2u, 1u}})
        boom->voegKoppelingToe({ouder, kind, ktKind});
    kiesAlles();
    QString log;
    uitgebreidLoggen = true; // the log window gets the same lines as the file
    Logboek::zetVenster([&](const QString& regel) { log += regel + u'\n'; });
    const QStringList gevonden = controleerAlles(boom);
    // The function writes to log, a local variable, so it has to be taken away before that is
    // gone.
    Logboek::zetVenster({});
    uitgebreidLoggen = false;
    // Each finding has to give one line with a person number, so no finding is missing from the
    // log or written twice.
    EXPECT_EQ(log.count(u"Controle persoon ["), gevonden.size());
    EXPECT_TRUE(log.contains(u"Controle persoon [3]: Geslacht niet bekend")) << log.toStdString();
    EXPECT_TRUE(log.contains(u"Kwartierlus")) << log.toStdString();
    EXPECT_FALSE(log.contains(u"Saartje") || log.contains(u"Berg") || log.contains(u"2013")) << log.toStdString();
}

TEST(Controle, FoutenInDeDatabase)
{
    Testboom boom;
    for (int i = 0; i < 8; ++i)
        boom.persoon(u"P"_s);
    // The last fields are the relation number and a 1 for a link that isn't biological. The
    // couples 1-2 and 7-8 share number 7. Person 3 has parents under 7 and 8, and person 4 has 9
    // for both, though they are a couple under 7. Person 5 has three biological parents, and
    // person 6 has a relation number on a link that isn't biological.
    for (const ClsKoppelingRecord& link : std::initializer_list<ClsKoppelingRecord>{{1, 2, ktPartner, 7},
                                                                                    {7, 8, ktPartner, 7},
                                                                                    {3, 1, ktOuder, 7},
                                                                                    {3, 2, ktOuder, 8},
                                                                                    {4, 1, ktOuder, 9},
                                                                                    {4, 2, ktOuder, 9},
                                                                                    {5, 1, ktOuder, 7},
                                                                                    {5, 2, ktOuder, 7},
                                                                                    {5, 7, ktOuder, 7},
                                                                                    {6, 1, ktOuder, 7, 1}})
        boom->voegKoppelingToe(link);
    // Stores person 6 a second time under the same number, which gives the finding "6 6" at the
    // end.
    boom->personen.voegNieuwRecordToeAanHetEindeVanHetDatabestand(boom->geefPersoon(6), true);
    Check.Database = true;
    // The order of the findings is part of the test. Person 5 is in it twice, with two different
    // texts about too many parents.
    EXPECT_EQ(controleerAlles(boom).join(u'|'),
              u"5 0 Meer dan 2 biologische ouders|3 0 Relatiecodes met ouders inconsistent|"
              "4 0 Relatiecode tussen de ouders inconsistent|5 0 Te veel biologische ouders|"
              "1 6 Relatiecode ouder met niet-biologisch kind onjuist|1 2 Relatiecode niet uniek|"
              "7 8 Relatiecode niet uniek|1 2 Relatiecode niet uniek|8 7 Relatiecode niet uniek|"
              "6 6 Intern nummer niet uniek: 6"_s);

    // Stopped at any step of any pass, it stays stopped.
    kiesAlles();
    // The number of steps isn't known before a run, so it starts at 1 and the first call of opStap
    // replaces it. With a total of 20 there are 20 runs, stopped at steps 0 to 19.
    for (int laatste = 0, stappen = 1; laatste < stappen; ++laatste) {
        ControleAllePersonen controle(*boom);
        controle.opStap = [&](int gedaan, int totaal) {
            stappen = totaal;
            // Fails if a later step is still announced after the stop, as when the next pass
            // begins although the one before was broken off.
            EXPECT_LE(gedaan, laatste);
            return gedaan != laatste;
        };
        // Each stop has to reach the caller as false, whichever pass it came in.
        EXPECT_FALSE(controle.voerUit()) << laatste;
    }
}
