/*
 * Tests the model behind the person window on a small family tree that is built afresh for each
 * test. Edits go in through wijzigVeld, zetVlag, zetKleur and wijzigRelatievorm, and come back out
 * through veldTekst, veldVlag and rijtekst. Many checks read them from a second object, or after
 * the tree has been reopened, so that they show what was stored and not what the first object
 * remembers. Relation fields belong to the partner who is chosen at that moment, so tests choose
 * one before they touch those fields. Children and partners are addressed by row, and a row is
 * only right for the order that was last loaded.
 */
#include "database/clsPersonenLijst.h"
#include "hulp/testboom.h"
#include "persons/clsPersoonHoofdvenster.h"
#include "platform/uitzondering.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "templates/sjabloontokens.h"

using namespace Qt::StringLiterals;
using M = ClsPersoonHoofdvenster;

namespace
{
// Jan and Anna with a daughter; Jan has a second partner, Els.
struct Persoonmodel : testing::Test {
    Persoonmodel()
    {
        jan = boom.persoon(u"Jan"_s, u"Berg"_s, 1, 1850);
        anna = boom.persoon(u"Anna"_s, u"Bakker"_s, 0, 1853);
        els = boom.persoon(u"Els"_s, u"Vos"_s, 0, 1860);
        trijn = boom.persoon(u"Trijn"_s, u"Berg"_s, 0, 1876);
        // The fourth value ties a child to a relation: Trijn carries 1, as Jan and Anna do, and so
        // does not belong to the relation with Els, which has 2.
        boom->voegKoppelingToe({jan, anna, ktPartner, 1, 0, 0, 1});
        boom->voegKoppelingToe({jan, els, ktPartner, 2, 0, 0, 2});
        for (const auto ouder : {jan, anna})
            boom->voegKoppelingToe({ouder, trijn, ktKind, 1});
    }
    // Declared before boom, so it is made first and goes last: the tree is built, used and taken
    // down while this setting holds.
    const Privacystatus::Wacht alles{pfsNietToepassen};
    Testboom boom;
    std::uint32_t jan, anna, els, trijn;
};
} // namespace

TEST(Sjabloontokens, FindsNamesAndTheirTwins)
{
    // The case of a name counts, so _surn gives 0, as an unknown name does. Text behind a known
    // name does no harm: _SURNx still gives 3. _FACTNOTE and _FACTREMA are twins that share 144.
    struct {
        QString naam;
        int id;
    } const gevallen[] = {{u"_SURN"_s, 3},      {u"_SURNx"_s, 3}, {u"_surn"_s, 0},       {u""_s, 0},
                          {u"x"_s, 0},          {u"[&"_s, 227},   {u"_FACTNOTE"_s, 144}, {u"_FACTREMA"_s, 144},
                          {u"_BAPTDATE2"_s, 17}};
    for (const auto& geval : gevallen)
        EXPECT_EQ(ClsSjabloonTokens::zoekToken(geval.naam), geval.id) << geval.naam.toStdString();
}

// Every text field of the window: stored, shown in its own form, and still there in the saved tree.
TEST_F(Persoonmodel, KeepsEveryField)
{
    // An empty getoond means that the text comes back exactly as typed. The other rows are
    // rewritten: 12 mei 1850 becomes 12-05-1850, 4.30 becomes 04:30 and na 1920 becomes >1920.
    struct {
        QString code, text, getoond;
    } const velden[] = {
        {u"_CODE"_s, u"B-1"_s, {}},
        {u"_SURN"_s, u"Bergh"_s, {}},
        {u"_NAMEPREF"_s, u"van den"_s, {}},
        {u"_NAMEFIRS"_s, u"Jan Willem"_s, {}},
        {u"_NAMENICK"_s, u"Jan"_s, {}},
        {u"_BIRTDATE"_s, u"12 mei 1850"_s, u"12-05-1850"_s},
        {u"_BIRTPLAC"_s, u"Ede"_s, {}},
        {u"_BAPTDATE2"_s, u"19-5-1850"_s, u"19-05-1850"_s},
        {u"_BAPTPLAC"_s, u"Lunteren"_s, {}},
        {u"_BIRTTIME"_s, u"4.30"_s, u"04:30"_s},
        {u"_BIRTWEIG"_s, u"3250"_s, {}},
        {u"_BIRTLENG"_s, u"52"_s, {}},
        {u"_BIRRDATE"_s, u"13-05-1850"_s, {}},
        {u"_BIRRSOUR"_s, u"Akte 1"_s, {}},
        {u"_BIRTSOUR"_s, u"Akte 2"_s, {}},
        {u"_BAPTSOUR"_s, u"Doopboek"_s, {}},
        {u"_BIRTNOTE"_s, u"Eerste regel\nTweede"_s, {}},
        {u"_NOTE"_s, u"Landbouwer"_s, {}},
        {u"_PERMNOTE"_s, u"Gevraagd"_s, {}},
        {u"_INQUVAR1CAT"_s, u"Militair"_s, {}},
        {u"_INQUVAR2CAT"_s, u"School"_s, {}},
        {u"_INQUVAR3CAT"_s, u"Huis"_s, {}},
        {u"_DEATDATE"_s, u"na 1920"_s, u">1920"_s},
        {u"_DEATPLAC"_s, u"Utrecht"_s, {}},
        {u"_BURIDATE"_s, u"07-11-1922"_s, {}},
        {u"_BURIPLAC2"_s, u"Utrecht"_s, {}},
        {u"_DEATTIME"_s, u"12:00"_s, {}},
        {u"_DEATCAUS"_s, u"Ouderdom"_s, {}},
        {u"_DEATSOUR"_s, u"Akte 3"_s, {}},
        {u"_DEARDATE"_s, u"04-11-1922"_s, {}},
        {u"_DEARSOUR"_s, u"Akte 4"_s, {}},
        {u"_BURISOUR"_s, u"Krant"_s, {}},
        {u"_DEATNOTE"_s, u"Thuis"_s, {}},
        {u"_RELASTAR"_s, u"03-06-1875"_s, {}},
        {u"_RELAPLAC"_s, u"Ede"_s, {}},
        {u"_RELASOUR"_s, u"Akte 5"_s, {}},
        {u"_MARLDATE"_s, u"20-05-1875"_s, {}},
        {u"_MARLPLAC"_s, u"Ede"_s, {}},
        {u"_MARLSOUR"_s, u"Akte 6"_s, {}},
        {u"_MARCDATE"_s, u"04-06-1875"_s, {}},
        {u"_MARCPLAC"_s, u"Ede"_s, {}},
        {u"_MARCSOUR"_s, u"Trouwboek"_s, {}},
        {u"_DIVDATE"_s, u"01-01-1890"_s, {}},
        {u"_DIVPLAC"_s, u"Arnhem"_s, {}},
        {u"_DIVSOUR"_s, u"Vonnis"_s, {}},
        {u"_DIVREAS"_s, u"Verlating"_s, {}},
        {u"_RELANOTE"_s, u"Ging niet"_s, {}},
    };
    {
        // This object is gone before the tree is reopened, so the one below can only know what was
        // stored.
        M persoon(jan);
        for (const auto& veld : velden)
            persoon.wijzigVeld(veld.code, veld.text);
        // A loop of its own, after all fields have been written: a field that overwrites an
        // earlier one is then noticed too.
        for (const auto& veld : velden)
            EXPECT_EQ(persoon.veldTekst(veld.code), veld.getoond.isEmpty() ? veld.text : veld.getoond)
                << veld.code.toStdString();
    }
    boom.heropen();
    M persoon(jan);
    // Child 0 is Trijn, from the relation with Anna, so this finds the partner whose fields were
    // filled in, wherever she stands in the list.
    persoon.kiesPartnerVanKind(0); // the partner without a date now comes first
    for (const auto& veld : velden)
        EXPECT_EQ(persoon.veldTekst(veld.code), veld.getoond.isEmpty() ? veld.text : veld.getoond)
            << veld.code.toStdString();
    // The text is put together from _RELASTAR, _RELAPLAC, _DIVDATE and _DIVPLAC. The dates of the
    // _MARL and _MARC fields play no part in it, and as no form of relation was set it is called
    // unknown.
    EXPECT_EQ(persoon.partnerTekst(), u"Onbekende relatievorm 03-06-1875 Ede (tot 01-01-1890 Arnhem)"_s);
    EXPECT_EQ(persoon.veldTekst(u"_CODEINTE"), QString::number(jan));
}

// Every tick and every choice of the window and its menus, on and off.
TEST_F(Persoonmodel, KeepsEveryFlagAndChoice)
{
    // Of a choice one is ticked, the others are not.
    const std::vector<QStringList> keuzen = {
        {u"_FEMA"_s, u"_MALE"_s, u"_SEXUN"_s},
        {u"_CREM"_s, u"_BURI"_s, u"_SCIE"_s, u"_LOST"_s, u"_UNBU"_s},
        {u"_MARR"_s, u"_REGI"_s, u"_TOGE"_s, u"_OTHE"_s, u"_UNRE"_s, u"_NORE"_s},
        {u"_DIVSPOK"_s, u"_DIVREG"_s},
    };
    // The order matters: _STIL has to go off before _DEAT, because _DEAT refuses to go off while
    // _STIL is on.
    const QStringList vlaggen = {u"_STIL"_s,     u"_DEAT"_s,     u"_CHILLESS"_s, u"_RELALESS"_s, u"_INQUBIRT"_s,
                                 u"_INQURELA"_s, u"_INQUCHIL"_s, u"_INQUDEAT"_s, u"_INQUVAR1"_s, u"_INQUVAR2"_s,
                                 u"_INQUVAR3"_s, u"_PRIV"_s,     u"_PERMCHCK"_s, u"_EXCLVERI"_s, u"_PERSBOLD"_s,
                                 u"_PERSITAL"_s, u"_PERSUNDE"_s, u"_PERSCOLO"_s, u"_CHILSORT"_s, u"_RELASORT"_s};
    // Six rounds, since the longest choice has six entries and each must have its turn. The flags
    // alternate between on and off, which also suits _CHILLESS: that one flips at each call,
    // whatever value is asked for.
    for (int ronde = 0; ronde < 6; ++ronde) {
        const bool aan = ronde % 2 == 0;
        // Another colour in each round, so that one left over from the round before cannot pass.
        const std::uint32_t kleur = 0x102030u + std::uint32_t(ronde);
        const auto controleer = [&](const M& persoon, const char* wanneer) {
            for (const QString& vlag : vlaggen)
                EXPECT_EQ(persoon.veldVlag(vlag), aan) << wanneer << ' ' << vlag.toStdString();
            // Just one of each group may be ticked. In round 4 these are _MALE (4 % 3 = 1), _UNBU
            // (4 % 5 = 4), _UNRE (4 % 6 = 4) and _DIVSPOK (4 % 2 = 0).
            for (const QStringList& keuze : keuzen)
                for (int i = 0; i < keuze.size(); ++i)
                    EXPECT_EQ(persoon.veldVlag(keuze[i]), i == ronde % keuze.size())
                        << wanneer << ' ' << keuze[i].toStdString();
            EXPECT_EQ(persoon.persoon.kleurGet(), kleur);
        };
        {
            M persoon(jan);
            // The relation flags go to the chosen partner, so the same one has to be chosen here
            // and again after reopening.
            persoon.kiesPartnerVanKind(0);
            for (const QString& vlag : vlaggen)
                EXPECT_EQ(persoon.zetVlag(vlag, aan), aan) << vlag.toStdString();
            for (const QStringList& keuze : keuzen)
                EXPECT_TRUE(persoon.zetVlag(keuze[ronde % keuze.size()], true));
            // Also done in the odd rounds, in which _PERSCOLO is off: the colour must be kept
            // then, and must not switch that flag on.
            persoon.zetKleur(kleur);
            controleer(persoon, "set");
        }
        boom.heropen();
        M persoon(jan);
        persoon.kiesPartnerVanKind(0);
        controleer(persoon, "reopened");
    }
}

TEST_F(Persoonmodel, RefusesWhatIsNoDateTimeOrNumber)
{
    M persoon(jan);
    // Each row has a good text and a bad one. A refused text throws and leaves the stored value as
    // it was, while an empty text is no error but clears the field. 32500 is a proper number, yet
    // too large for a weight.
    for (const auto& [code, goed, fout] :
         {std::tuple{u"_DEATDATE"_s, u"03-11-1922"_s, u"ergens"_s}, std::tuple{u"_BIRTWEIG"_s, u"3250"_s, u"3 kilo"_s},
          std::tuple{u"_BIRTWEIG"_s, u"3250"_s, u"32500"_s}, std::tuple{u"_BIRTLENG"_s, u"52"_s, u"-4"_s},
          std::tuple{u"_BIRTTIME"_s, u"04:30"_s, u"ochtend"_s}}) {
        persoon.wijzigVeld(code, goed);
        EXPECT_THROW(persoon.wijzigVeld(code, fout), EConvertError) << code.toStdString();
        EXPECT_EQ(persoon.veldTekst(code), goed);
        persoon.wijzigVeld(code, {});
        EXPECT_EQ(persoon.veldTekst(code), QString()) << code.toStdString();
    }
}

TEST_F(Persoonmodel, DeathFollowsFromItsData)
{
    M persoon(jan);
    EXPECT_FALSE(persoon.veldVlag(u"_DEAT"));
    // A burial place is enough to set _DEAT, and holds it there. zetVlag returns the state that
    // results, not whether the request was met: asked for false, it answers true here.
    persoon.wijzigVeld(u"_BURIPLAC", u"Utrecht"_s);
    EXPECT_TRUE(persoon.veldVlag(u"_DEAT"));
    EXPECT_TRUE(persoon.zetVlag(u"_DEAT", false)); // there is a burial
    // Taking the place away ends the hold, but does not undo the flag. That takes a call of its
    // own.
    persoon.wijzigVeld(u"_BURIPLAC", {});
    EXPECT_TRUE(persoon.veldVlag(u"_DEAT"));
    EXPECT_FALSE(persoon.zetVlag(u"_DEAT", false));
    // _STIL brings _DEAT with it and holds it just as a burial does. Switching _STIL off again
    // leaves _DEAT on.
    EXPECT_TRUE(persoon.zetVlag(u"_STIL", true));
    EXPECT_TRUE(persoon.zetVlag(u"_DEAT", false));
    EXPECT_FALSE(persoon.zetVlag(u"_STIL", false));
    EXPECT_TRUE(persoon.veldVlag(u"_DEAT"));

    EXPECT_TRUE(persoon.zetVlag(u"_CHILLESS", false)); // the other way, whatever is asked
    EXPECT_FALSE(persoon.zetVlag(u"_CHILLESS", false));
    EXPECT_TRUE(persoon.zetVlag(u"_CREM", true));
    EXPECT_FALSE(persoon.veldVlag(u"_BURI"));
    persoon.wijzigVeld(u"_SEX", u"Vrouw"_s);
    EXPECT_TRUE(persoon.veldVlag(u"_FEMA"));
    // A word that is not recognised does not leave the old value standing: the sex goes from _FEMA
    // to _SEXUN.
    persoon.wijzigVeld(u"_SEX", u"man"_s); // not the word
    EXPECT_TRUE(persoon.veldVlag(u"_SEXUN"));
    // An unknown code gives false and does not throw.
    EXPECT_FALSE(persoon.zetVlag(u"_ONBEKEND", true));
}

// The window may show less than there is, and later than somebody else wrote.
TEST_F(Persoonmodel, ChangesOnlyTheFieldThatWasEdited)
{
    M een(jan), ander(jan);
    een.wijzigVeld(u"_BIRTPLAC", u"Ede"_s);
    een.wijzigVeld(u"_BIRTSOUR", u"Akte"_s);
    // ander was loaded before the two edits of een and still holds Jan without them. If an edit
    // wrote back everything the object holds, Ede and Akte would be lost here, so it has to start
    // from what is stored now.
    ander.wijzigVeld(u"_SURN", u"Bergh"_s);
    ander.wijzigVeld(u"_BIRTLENG", u"50"_s);
    EXPECT_EQ(M(jan).veldTekst(u"_BIRTPLAC"), u"Ede"_s);
    EXPECT_EQ(M(jan).veldTekst(u"_BIRTSOUR"), u"Akte"_s);
}

// A network disk that fails for a moment: what can't be read is not written over.
TEST_F(Persoonmodel, KeepsWhatCannotBeReadForAMoment)
{
    // Makes the first attempt to open one file fail and lets later attempts through, like a disk
    // that recovers at once.
    class Hapering : public Testwereld
    {
    public:
        // Takes over the state of the test world in force, so that apart from the one failure it
        // behaves the same.
        explicit Hapering(const QString& pad) : pad(pad.toUtf8()) { static_cast<Testwereld&>(*this) = testwereld(); }
        int openBestand(const QByteArray& welk, int vlaggen, int rechten) override
        {
            // The value only counts when -1 is returned. Because && stops at another path, opening
            // some other file does not use up the failure.
            errno = EIO;
            return welk == pad && std::exchange(hapert, false) ? -1 : Testwereld::openBestand(welk, vlaggen, rechten);
        }

    private:
        QByteArray pad;
        bool hapert = true;
    };
    M persoon(jan);
    persoon.wijzigVeld(u"_BIRTSOUR", u"Akte"_s);
    persoon.wijzigVeld(u"_RELASOUR", u"Register"_s);
    // The file has to be closed first. While it is open there is no need to open it, and the
    // failure would not come up.
    const auto wijzig = [&](ClsDatabestand& bestand, QStringView code) {
        bestand.zetModus(bestand.modus); // closes it
        Hapering wereld(bestand.bestandspad);
        const Buitenwereldwissel wissel(wereld);
        // The edit must fail as a whole. If the unreadable record were taken for an empty one, the
        // new value would be stored and the source that stood beside it would be gone.
        EXPECT_THROW(persoon.wijzigVeld(code, u"50"_s), Exception);
    };
    wijzig(boom->geboorten, u"_BIRTLENG");
    wijzig(boom->relaties, u"_RELANOTE");
    EXPECT_EQ(M(jan).veldTekst(u"_BIRTSOUR"), u"Akte"_s);
    EXPECT_EQ(M(jan).veldTekst(u"_RELASOUR"), u"Register"_s);
}

TEST_F(Persoonmodel, RelationKeepsItsPartnerAndLosesItsDataOnlyWhenAsked)
{
    M persoon(jan);
    EXPECT_TRUE(persoon.zetVlag(u"_MARR", true));
    persoon.kiesPartner(1);
    // Loading again keeps the chosen partner. The marriage set above belongs to the relation with
    // Anna, so it does not show with Els.
    persoon.laadPersoon();
    EXPECT_EQ(persoon.huidigePartner().persoon.idGet(), els);
    EXPECT_FALSE(persoon.veldVlag(u"_MARR"));
    persoon.kiesPartnerVanKind(0);
    persoon.laadPersoon();
    EXPECT_EQ(persoon.huidigePartner().persoon.idGet(), anna);

    const auto getuige = boom.persoon(u"Gijs"_s);
    const auto man = persoon.relaties[0].record.persoon1;
    EXPECT_EQ(man, jan);
    // The fourth value is the relation and the fifth gives the word between brackets, which is
    // longer in the witness's own list than in that of the relation.
    boom->voegKoppelingToe({man, getuige, ktGetuigeHuwelijk, 1, 1});
    persoon.laadPersoon();
    EXPECT_EQ(persoon.huidigeRelatieGetuigen().aantal(), 1);
    EXPECT_TRUE(persoon.rijtekst(Familielijst::relatiegetuigen, 0).contains(u"[kerkelijk]"));
    EXPECT_TRUE(M(getuige).rijtekst(Familielijst::getuigenissen, 0).contains(u"[kerkelijk huwelijk]"));

    // Witnesses may stay with a registered partnership, so no question is asked. rvSamenleven
    // below can't keep them, and does ask.
    EXPECT_TRUE(persoon.wijzigRelatievorm(rvGeregistreerdPartnerschap));
    persoon.laadPersoon();
    EXPECT_EQ(persoon.huidigeRelatieGetuigen().aantal(), 1);
    // verwacht names the question that must come and the answer to it. With 7 the change is called
    // off and the form stays as it was; with 6, further on, it goes through.
    meldingscript().verwacht(u"worden de getuigen verwijderd"_s, 7);
    EXPECT_FALSE(persoon.wijzigRelatievorm(rvSamenleven));
    // Gives the step to rvGeenRelatie a date to lose. The date must be gone afterwards.
    persoon.wijzigVeld(u"_RELASTAR", u"1875"_s);
    meldingscript().verwacht(u"in 'Geen relatie'"_s, 6);
    EXPECT_TRUE(persoon.wijzigRelatievorm(rvGeenRelatie));
    persoon.laadPersoon();
    EXPECT_EQ(persoon.veldTekst(u"_RELASTAR"), QString());
    EXPECT_TRUE(persoon.wijzigRelatievorm(rvOnbekend)); // nothing to lose
    // Seen from the other side: the link has also gone from the witness's own list.
    EXPECT_EQ(M(getuige).getuigenissen.aantal(), 0);
}

TEST_F(Persoonmodel, MarksChildrenOnlyWhenTheyDiffer)
{
    // Jan has two relations, so his child is marked with the number of the one it comes from. Anna
    // and Els have one each, and their rows stay without a number.
    EXPECT_TRUE(M(jan).rijtekst(Familielijst::kinderen, 0).contains(u"(1) "));
    EXPECT_FALSE(M(anna).rijtekst(Familielijst::kinderen, 0).contains(u"(1"));
    EXPECT_FALSE(M(els).rijtekst(Familielijst::partners, 0).contains(u"(1"));
    // Anna's own child, whom Jan adopted.
    const auto kees = boom.persoon(u"Kees"_s, u"Bakker"_s, 1, 1870);
    // Kees of 1870 comes before Trijn of 1876, so he is row 0 with Anna. The adoption stands on
    // Jan's link, and yet her row has to show it.
    boom->voegKoppelingToe({anna, kees, ktKind, 7});
    boom->voegKoppelingToe({jan, kees, ktKind, 8, 1});
    EXPECT_TRUE(M(anna).rijtekst(Familielijst::kinderen, 0).contains(u"(1 adoptie) "));

    // A child of the second relation, though Els is not its mother. The row that was chosen stays.
    const auto mina = boom.persoon(u"Mina"_s, u"Berg"_s, 0, 1895);
    boom->voegKoppelingToe({jan, mina, ktKind, 2});
    M persoon(jan);
    ASSERT_EQ(persoon.kinderen[2].persoon.idGet(), mina);
    EXPECT_TRUE(persoon.rijtekst(Familielijst::kinderen, 2).contains(u"(2) "));
    persoon.kiesPartnerVanKind(2);
    EXPECT_EQ(persoon.huidigePartner().persoon.idGet(), els);
    // kindVanPartner keeps the row it is given if that child belongs to the chosen relation, as
    // Mina in row 2 does. Row 0 is Kees, who does not belong to it, so the answer is Mina's row
    // again.
    EXPECT_EQ(persoon.kindVanPartner(2), 2);
    EXPECT_EQ(persoon.kindVanPartner(0), 2);
}

TEST_F(Persoonmodel, ChildrenStandInTheOrderOfTheUserForBothParents)
{
    const auto klaas = boom.persoon(u"Klaas"_s, u"Berg"_s, 1, 1870);
    for (const auto ouder : {jan, anna})
        boom->voegKoppelingToe({ouder, klaas, ktKind, 1});
    // Opens a new object at each call, so it gives the stored order and not the one that persoon
    // still holds.
    const auto volgorde = [&](std::uint32_t ouder) {
        std::vector<std::uint32_t> ids;
        for (const auto& kind : M(ouder).kinderen)
            ids.push_back(kind.persoon.idGet());
        return ids;
    };
    EXPECT_EQ(volgorde(jan), (std::vector{klaas, trijn})); // by birth
    M persoon(jan);
    persoon.bewaarKindvolgorde();
    EXPECT_EQ(volgorde(jan), (std::vector{trijn, klaas})); // by number
    // Children are moved by row, so the object needs the new order first. In the order by birth
    // row 1 would be Trijn instead of Klaas.
    persoon.laadPersoon();
    persoon.verplaatsKind(1, 1); // there is nothing below
    persoon.verplaatsKind(1, -1);
    boom.heropen();
    EXPECT_EQ(volgorde(jan), (std::vector{klaas, trijn}));
    EXPECT_EQ(volgorde(anna), (std::vector{klaas, trijn}));
    // Moved with Jan and read with Anna, then forgotten with Anna and read with Jan: the order
    // belongs to the children of both and must change for both.
    M(jan).verplaatsKind(0, 1);
    EXPECT_EQ(volgorde(anna), (std::vector{trijn, klaas}));
    M(anna).vergeetKindvolgorde();
    EXPECT_EQ(volgorde(jan), (std::vector{klaas, trijn})); // by birth again
    EXPECT_EQ(volgorde(anna), (std::vector{klaas, trijn}));
    M(jan).bewaarPartnervolgorde();
    EXPECT_EQ(M(jan).partners[1].koppeling.volgorde, 2u);

    // A mother who joins the family later.
    const auto dirk = boom.persoon(u"Dirk"_s);
    const std::vector<std::uint32_t> drie = {boom.persoon(u"A"_s), boom.persoon(u"B"_s), boom.persoon(u"C"_s)};
    for (const auto kind : drie)
        boom->voegKoppelingToe({dirk, kind, ktKind, 3, 0, 0, kind});
    M(dirk).bewaarKindvolgorde();
    M(dirk).verplaatsKind(1, -1); // B A C
    for (const auto kind : drie)
        boom->voegKoppelingToe({els, kind, ktKind, 3, 0, 0, kind});
    // Els joined after Dirk's order was made. This move must give her B C A as well, for only then
    // does moving her row 0 down lead to C B A for both.
    M(dirk).verplaatsKind(2, -1); // B C A
    M(els).verplaatsKind(0, 1);
    EXPECT_EQ(volgorde(dirk), (std::vector{drie[2], drie[1], drie[0]}));
    EXPECT_EQ(volgorde(els), volgorde(dirk));
}

TEST(Geboortematen, AnImpossibleWeightIsLoadedAsZero)
{
    Testboom boom;
    ClsGeboorteRecord geboorte;
    geboorte.persoonId = boom.persoon(u"Jan"_s);
    // schrijfGeboorte takes the record as it is, past the check by which wijzigVeld refuses such a
    // weight, so loading has to deal with it. 30001 comes back as 0, while the length of 1000 is
    // kept.
    geboorte.gewicht = 30001;
    geboorte.lengte = 1000;
    ASSERT_TRUE(boom->schrijfGeboorte(geboorte));
    const ClsPersoonHoofdvenster jan(geboorte.persoonId);
    EXPECT_EQ(jan.geboorte.gewicht, 0u);
    EXPECT_EQ(jan.geboorte.lengte, 1000u);
}
