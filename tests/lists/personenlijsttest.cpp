/*
 * Tests the columns of the person list: finding a row by a typed name, writing a typed date into
 * the field that was shown, and building the HTML report. The fixture stores three persons, and
 * the tests pass their ids to Personenkolom, which looks up the rest in the global Database.
 * Results are read from the tree again, so a date must really have been stored.
 */
#include "database/clsPersonenLijst.h"
#include "dates/clsDatum.h"
#include "hulp/overzichtvanger.h"
#include "hulp/testboom.h"
#include "lists/personenkolommen.h"
#include "platform/uitzondering.h"
#include "services/nsKwistel.h"
#include "storage/clsBestandMetTekstrecords.h"

using namespace Qt::StringLiterals;

namespace
{
struct Personenkolommen : testing::Test {
    // The persons are members and exist before this body runs, so the particle can be added to
    // berg here.
    Personenkolommen()
    {
        wijzig(berg, [&](ClsPersoon& p) { p.tussenvoegselSet(boom->tussenvoegsels.bewaarInvoer(u"van den"_s)); });
    }
    void wijzig(std::uint32_t id, const std::function<void(ClsPersoon&)>& hoe)
    {
        // The copy is changed and the stored person is fetched again as the old state, because
        // schrijfPersoon wants both.
        ClsPersoon nieuw = boom->geefPersoon(id);
        hoe(nieuw);
        boom->schrijfPersoon(boom->geefPersoon(id), nieuw, false);
    }
    const Privacystatus::Wacht alles{pfsNietToepassen};
    Testboom boom;
    const std::uint32_t berg = boom.persoon(u"Jan"_s, u"Berg"_s, gsMan, 1850);
    const std::uint32_t adolphus = boom.persoon(u"Adolphus"_s, u"Hanover"_s, gsMan, 1774);
    const std::uint32_t victoria = boom.persoon(u"Victoria <1>"_s, u"Hanover"_s, gsVrouw, 1819);
};
} // namespace

TEST_F(Personenkolommen, ANameIsFoundHoweverItIsTyped)
{
    // The number is the index in the list of ids given to zoek, with -1 for no match. Jan van den
    // Berg is 0 with the particle in front, behind or left out. A comma may be missing, but
    // something must separate the names: "HanoverV" finds nobody. Of several matches the first
    // counts, so "han" gives 1 and not 2.
    const std::pair<const char*, int> gevallen[] = {
        {"han", 1},        {"Hanover, Vic", 2}, {"hanover vic", 2},     {"Hanover,", 1},
        {"Berg, Jan", 0},  {"Berg, van d", 0},  {"Berg van den Ja", 0}, {"van den Berg, J", 0},
        {"HanoverV", -1},  {"Hanover, X", -1},  {"victoria", 2},        {"jan berg", 0},
        {"adolphus h", 1}, {"celik", 3},        {"d'Hondt", 4},         {"Zoe d'h", 4}};
    // These two add a cedilla, a diaeresis and a particle with an apostrophe, all of which may be
    // typed without the accents.
    const std::uint32_t celik = boom.persoon(u"Ayşe"_s, u"Çelik"_s), hondt = boom.persoon(u"Zoë"_s, u"Hondt"_s);
    wijzig(hondt, [&](ClsPersoon& p) { p.tussenvoegselSet(boom->tussenvoegsels.bewaarInvoer(u"d'"_s)); });
    for (const auto& [getypt, positie] : gevallen)
        EXPECT_EQ(Personenkolom::zoek(*Database, {berg, adolphus, victoria, celik, hondt}, Personenkolom::achternaam,
                                      QLatin1String(getypt)),
                  positie)
            << getypt;
}

TEST_F(Personenkolommen, ATypedDateReplacesTheOneThatWasShown)
{
    const auto datum = [](const QString& text) { return ClsDatum(0u).tekstNaarDatum(text, true).waarde(); };
    // Without a date of birth the column shows the baptism instead, so a date typed there must
    // replace the baptism and leave the birth at 0.
    wijzig(berg, [&](ClsPersoon& p) {
        p.geboortedatumSet(0);
        p.doopdatumSet(datum(u"1851"_s));
    });
    EXPECT_TRUE(Personenkolom::schrijfDatum(*Database, berg, Personenkolom::geboren, u"3 mei 1852"_s));
    EXPECT_TRUE(Personenkolom::schrijfDatum(*Database, berg, Personenkolom::overleden, u"1900"_s));
    // Text that is no date throws before anything is written: the 1900 from the previous call is
    // still there below.
    EXPECT_THROW(Personenkolom::schrijfDatum(*Database, berg, Personenkolom::overleden, u"ooit"_s), EConvertError);
    const ClsPersoon jan = boom->geefPersoon(berg);
    EXPECT_EQ(jan.geboortedatumGet(), 0u);
    EXPECT_EQ(jan.doopdatumGet(), datum(u"3-5-1852"_s));
    EXPECT_EQ(jan.overlijdensdatumGet(), datum(u"1900"_s));
    // Entering a date of death also marks the person as deceased.
    EXPECT_TRUE(jan.overledenGet());
}

TEST_F(Personenkolommen, TheReportHasParticlesAndPartnersAndEscapesThem)
{
    // Victoria has <1> in her first name, so her cell as partner shows whether names are escaped.
    boom->voegKoppelingToe({berg, victoria, ktPartner, 1});
    EXPECT_TRUE(
        Personenkolom::overzichtHtml(*Database, u"Lijst"_s, {berg}, {Personenkolom::achternaam, Personenkolom::relatie})
            .contains(u"Berg, van den</a></td><td>Victoria &lt;1&gt; Hanover"_s));
}
