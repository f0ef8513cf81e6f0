/*
 * Tests how parents, children and partners are linked and unlinked, and which questions and
 * refusals go with it. The fixture holds a small tree and acts as its queue for online matching,
 * so that it sees who is reported. Answers have to be scripted before the call that asks for them.
 * Much turns on the relation number in a link: children and a couple with the same number form one
 * family, and linking or unlinking can move a child to another number.
 */
#include "database/koppelen.h"
#include "database/boomvensters.h"
#include "database/clsPersonenLijst.h"
#include "database/onlineWachtrij.h"
#include "database/records/clsPersoonNieuw.h"
#include "hulp/testboom.h"

using namespace Qt::StringLiterals;

namespace
{
// The answers given to scripted questions, and by the observer in the test on the order of asking
// and writing.
constexpr int ja = 6, nee = 7;

// Stands in for the window in which persons are picked. It returns the positions set in `gekozen`
// and keeps what it was shown: the title first, then the names.
struct Keuzevenster : IBoomvensters {
    std::vector<int> kiesPersonen(const QString& titel, const QStringList& namen) override
    {
        getoond << titel << namen;
        return gekozen;
    }
    std::vector<int> gekozen;
    QStringList getoond;
};

// Els with her child An; Jan, who has nobody.
class Koppelen : public ::testing::Test, IOnlineWachtrij
{
protected:
    Testboom boom;
    std::uint32_t jan = boom.persoon(u"Jan"_s), els = boom.persoon(u"Els"_s, {}, 0), an = boom.persoon(u"An"_s, {}, 0);

    // Linking An may itself report persons to the queue, so the list is cleared last and each test
    // begins with an empty one.
    void SetUp() override
    {
        boom->onlineActief = true;
        boom->onlineWachtrij = this;
        boom->koppelKind(els, 0, 0, an, 0);
        aangemeld.clear();
    }

    std::vector<ClsKoppelingRecord> links(std::uint32_t id, int type)
    {
        auto alle = boom->koppelingenVan(id);
        std::erase_if(alle, [&](const auto& link) { return link.type != type; });
        return alle;
    }
    // The family of a child is the relation number in the link from parent to child, so one child
    // can be in different families for its two parents.
    std::uint32_t gezin(std::uint32_t ouder, std::uint32_t kind)
    {
        return boom->zoekKoppeling(ouder, kind, ktKind).relatieId;
    }
    // Makes partners of two persons who are both stored already. Questions about children without
    // a second parent come up during this call, so script them first.
    void maakPaar(std::uint32_t a, std::uint32_t b, unsigned vorm = rvHuwelijk)
    {
        ClsPersoonNieuw nieuw;
        nieuw.persoon = boom->geefPersoon(b);
        nieuw.soort = vorm;
        boom->koppelPartner(a, nieuw);
    }

    std::vector<std::uint32_t> aangemeld; // for online matching

private:
    // Only reports made together with the family are recorded. The other two functions merely give
    // the interface an answer.
    bool voegToe(std::uint32_t, int, int, bool) override { return true; }
    void voegToeMetFamilie(std::uint32_t id, int, bool) override { aangemeld.push_back(id); }
    std::uint32_t positie(std::uint32_t) const override { return 0; }
};
using Ids = std::vector<std::uint32_t>;
} // namespace

TEST_F(Koppelen, EenTweedeOuderWordtPartner)
{
    const std::uint32_t familie = gezin(els, an);
    boom->koppelOuder(jan, 0, an, 0);
    // Jan doesn't get a number of his own: he joins the one that Els and An had, and the partner
    // link and the relation record use it too.
    EXPECT_EQ(gezin(jan, an), familie);
    ASSERT_EQ(links(jan, ktPartner).size(), 1u);
    EXPECT_EQ(links(jan, ktPartner)[0].relatieId, familie);
    ClsRelatieRecord relatie(familie);
    boom->leesRelatieRecord(relatie);
    EXPECT_EQ(relatie.persoon1, jan);
    EXPECT_EQ(relatie.persoon2, els);
    EXPECT_EQ(relatie.typeGet(), unsigned(rvOnbekend));
    EXPECT_EQ(aangemeld, (Ids{jan, els, an}));

    // A second child of theirs joins the same relation.
    const auto bo = boom.persoon(u"Bo"_s);
    // Els gets Bo under a fresh number, with certainty 2. Linking Jan must move her link to the
    // number of the couple, and the certainty has to survive that move.
    boom->voegKoppelingToe({els, bo, ktKind, boom->nieuwRelatieId(), 0, 2, bo});
    boom->koppelOuder(jan, 0, bo, 0);
    EXPECT_EQ(links(jan, ktPartner).size(), 1u);
    EXPECT_EQ(gezin(jan, bo), familie);
    EXPECT_EQ(gezin(els, bo), familie);
    EXPECT_EQ(boom->zoekKoppeling(els, bo, ktKind).betrouwbaarheid, 2u);
}

TEST_F(Koppelen, Weigeringen)
{
    boom->koppelOuder(jan, 0, an, 0);
    // Lou has 2 as sex, neither the 1 of a man nor the 0 of a woman.
    const auto wim = boom.persoon(u"Wim"_s), ria = boom.persoon(u"Ria"_s, {}, 0), mv = boom.persoon(u"Lou"_s, {}, 2);
    const std::size_t eerst = boom->koppelingen.aantal();
    // An has both biological parents by now, so another one is refused whatever the sex, and the
    // message for Lou is the one for a father. Number 99 belongs to nobody.
    const struct {
        std::uint32_t ouder, kind;
        QString melding;
    } gevallen[] = {{99, an, u"Ouder niet gevonden"_s},
                    {jan, 99, u"Kind niet gevonden"_s},
                    {jan, jan, u"Ouder en kind zijn gelijk"_s},
                    {wim, an, u"Er is al een biologische vader aanwezig."_s},
                    {mv, an, u"Er is al een biologische vader aanwezig."_s},
                    {ria, an, u"Er is al een biologische moeder aanwezig."_s}};
    for (const auto& geval : gevallen) {
        meldingscript().verwacht(geval.melding);
        boom->koppelOuder(geval.ouder, 0, geval.kind, 0);
    }
    // A refusal may not leave even half a link, so the number of stored links is the same after
    // all six cases.
    EXPECT_EQ(boom->koppelingen.aantal(), eerst);
    for (int keer = 0; keer < 2; ++keer)
        boom->koppelOuder(wim, 0, an, 1); // adoptive parents may be added, each once
    EXPECT_EQ(boom->telOudersVanSoort(an, 1), 1);

    const auto bo = boom.persoon(u"Bo"_s);
    // As the first biological parent Lou is accepted and takes the father's place. The second
    // attempt with the same person is therefore refused with the message about a father, and the
    // count stays at 1.
    boom->koppelOuder(mv, 0, bo, 0);
    meldingscript().verwacht(u"Er is al een biologische vader aanwezig."_s);
    boom->koppelOuder(mv, 0, bo, 0);
    EXPECT_EQ(boom->telOudersVanSoort(bo, 0), 1);
}

// Whoever links the wrong person has not made it a parent of itself.
TEST_F(Koppelen, NiemandIsZijnEigenOuder)
{
    const auto ben = boom.persoon(u"Ben"_s), wim = boom.persoon(u"Wim"_s), ria = boom.persoon(u"Ria"_s, {}, 0);
    // Ben is now a child of Els without a father, just as An is. When he becomes her partner and
    // the question is answered with yes, he must become the father of An but be passed over
    // himself.
    boom->koppelKind(els, 0, 0, ben, 0);
    meldingscript().verwacht(u"Is Ben de biologische vader"_s, ja); // of An
    maakPaar(els, ben);
    EXPECT_EQ(boom->geefBiologischeVader(an), ben);
    maakPaar(wim, ria);
    // Ria is given both as the selected partner and as the child.
    boom->koppelKind(wim, ria, 0, ria, 0);
    for (const ClsKoppelingRecord& link : boom->koppelingen.leesAlle())
        EXPECT_NE(link.id1, link.id2) << link.id1;

    // Nor anybody his own ancestor, whichever way the link is made.
    const auto kim = boom.persoon(u"Kim"_s), oud = boom.persoon(u"Oud"_s, {}, 0);
    // Els is the mother of An and An the parent of Kim, so Kim descends from Els. Making Kim a
    // parent of Els would close the circle.
    boom->koppelKind(an, 0, -1, kim, 0);
    // voegKoppelingToe stores the link without looking at descent, which is how the circle can be
    // there as a foster link.
    boom->voegKoppelingToe({kim, els, ktKind, 9, ksPleeg}); // from a file
    const std::size_t eerst = boom->koppelingen.aantal();
    const auto geweigerd = u"De ouder stamt af van het kind."_s;
    meldingscript().verwacht(geweigerd);
    boom->koppelOuder(kim, 0, els, 0);
    meldingscript().verwacht(geweigerd);
    boom->koppelKind(kim, 0, -1, els, 0);
    meldingscript().verwacht(geweigerd);
    // The foster link may stay, but it can't be turned into a biological one: the change is held
    // to the same rule as a new link.
    EXPECT_FALSE(boom->wijzigOuderschap(boom->zoekKoppeling(kim, els, ktKind), ksBiologisch));
    EXPECT_EQ(boom->koppelingen.aantal(), eerst);
    // Taken away so that Els has no parent left when Oud is linked to her.
    EXPECT_TRUE(boom->verwijderKoppeling(boom->zoekKoppeling(kim, els, ktKind)));
    // Kim is now the partner of Oud and would be the obvious father for her child Els, but he is a
    // grandchild of Els. So he is not offered, and Els ends up with a mother only.
    maakPaar(oud, kim);
    boom->koppelOuder(oud, 0, els, 0); // without the question whether her partner is the father
    EXPECT_EQ(boom->geefBiologischeMoeder(els), oud);
    EXPECT_EQ(boom->geefBiologischeVader(els), 0u);
}

TEST_F(Koppelen, AdoptieoudersDieTrouwenZijnHetEenKeer)
{
    const auto bo = boom.persoon(u"Bo"_s);
    for (const auto ouder : {jan, els})
        boom->koppelKind(ouder, 0, 0, bo, 1);
    // This question concerns Jan's children, and Bo is one of them. Els has adopted Bo already, so
    // her yes may not add a second link: Bo keeps two parent links, one for each.
    meldingscript().verwacht(u"Is Els de biologische moeder"_s, ja);
    meldingscript().verwacht(u"Is Jan de biologische vader"_s, nee); // of An
    maakPaar(jan, els);
    EXPECT_EQ(links(bo, ktOuder).size(), 2u);
}

// The children and the wedding picture of a couple that was unlinked don't move to the next one.
TEST_F(Koppelen, HetNummerVanEenVerwijderdeRelatie)
{
    const auto wim = boom.persoon(u"Wim"_s), ria = boom.persoon(u"Ria"_s, {}, 0), bo = boom.persoon(u"Bo"_s);
    maakPaar(wim, ria);
    meldingscript().verwacht(u"Ook koppelen aan Ria?"_s, ja);
    boom->koppelKind(wim, ria, 0, bo, 0);
    const ClsKoppelingRecord paar = boom->zoekKoppeling(wim, ria, ktPartner);
    EXPECT_EQ(paar.relatieId, 1u);
    // The relation record and the partner link go, but the links of Bo with both parents still
    // carry number 1. A new couple that got this number would take over the child.
    boom->verwijderRelatie(wim, ria, 1);
    boom->verwijderKoppeling(paar);
    maakPaar(wim, boom.persoon(u"Lia"_s, {}, 0));
    EXPECT_NE(links(wim, ktPartner).at(0).relatieId, gezin(wim, bo));

    // With this couple unlinked and Bo removed, no link holds number 1 any more. The picture added
    // below is then the only thing that refers to it.
    boom->ontkoppelPartner(links(wim, ktPartner).at(0));
    boom->verwijderPersoon(boom->geefPersoon(bo));
    ClsMateriaalRecord foto;
    foto.id = foto.pad = boom->materiaalteksten.voegTekstToe(u"bruiloft.jpg"_s, true);
    ClsMateriaalJoinRecord join;
    join.MateriaalGebeurtenis = fgRelatie;
    // The picture points to the relation by its number alone, so the next couple must be given
    // another one although no link uses it.
    join.GebeurtenisId = 1;
    boom->voegMateriaalToe(wim, itemPersoon, foto, join, false);
    maakPaar(wim, ria);
    EXPECT_NE(links(wim, ktPartner).at(0).relatieId, 1u);
}

TEST_F(Koppelen, EenPartnerWordtOuder)
{
    const auto ben = boom.persoon(u"Ben"_s), vader = boom.persoon(u"Wim"_s);
    boom->koppelKind(els, 0, 0, ben, 0);
    EXPECT_EQ(gezin(els, ben), gezin(els, an)); // the children whom she has alone are one family
    const auto bo = boom.persoon(u"Bo"_s);
    boom->koppelKind(els, 0, 0, bo, 0);
    // Only Bo moves to a family with this father. An and Ben stay together in the one that Els has
    // alone.
    boom->koppelOuder(vader, 0, bo, 0);
    EXPECT_EQ(gezin(vader, bo), gezin(els, bo));
    EXPECT_NE(gezin(els, an), gezin(els, bo)); // those of whom he is not the father stay out

    meldingscript().verwacht(
        u"Is Jan de biologische vader van die kinderen van Els aan wie nog geen biologische vader is gekoppeld?"_s, ja);
    maakPaar(jan, els);
    const std::uint32_t relatie = gezin(jan, an);
    EXPECT_NE(relatie, 0u);
    // The yes adds Jan to An and Ben and moves the links of Els along, so that all four carry the
    // number of the couple. Bo has a father already and is left out.
    for (const auto kind : {an, ben})
        for (const auto ouder : {jan, els})
            EXPECT_EQ(gezin(ouder, kind), relatie);
    EXPECT_EQ(boom->geefBiologischeVader(bo), vader);

    // A child of one of them is offered to the selected partner.
    const auto piet = boom.persoon(u"Piet"_s), kees = boom.persoon(u"Kees"_s);
    meldingscript().verwacht(u"Ook koppelen aan Els?"_s, ja);
    boom->koppelKind(jan, els, 0, piet, 0);
    EXPECT_EQ(gezin(els, piet), relatie);
    EXPECT_EQ(gezin(jan, piet), relatie);
    meldingscript().verwacht(u"Ook koppelen aan Els?"_s, nee);
    boom->koppelKind(jan, els, 0, kees, 0);
    EXPECT_EQ(boom->geefBiologischeMoeder(kees), 0u);
    // After the no Kees is Jan's child alone. Under the number of the couple he would count as a
    // child of both.
    EXPECT_NE(gezin(jan, kees), relatie);
}

TEST_F(Koppelen, KiesEenVanDePartners)
{
    Keuzevenster keuze;
    // The window set before is kept and put back before the first assertion that can leave the
    // test. Otherwise a pointer to the local `keuze` would remain after it is gone.
    IBoomvensters* const vorige = zetBoomvensters(&keuze);
    const auto wim = boom.persoon(u"Wim"_s), ria = boom.persoon(u"Ria"_s, {}, 0), lia = boom.persoon(u"Lia"_s, {}, 0),
               kind = boom.persoon(u"Bo"_s);
    maakPaar(wim, ria);
    maakPaar(wim, lia);
    meldingscript().verwacht(u"Ook koppelen aan een van de partners van Wim?"_s, ja);
    // Position 1 among the names is entry 2 of `getoond`, because the title comes first. The test
    // compares names and so doesn't depend on which partner is listed first.
    keuze.gekozen = {1};
    boom->koppelOuder(wim, 0, kind, 0);
    zetBoomvensters(vorige);
    ASSERT_EQ(keuze.getoond.size(), 3);
    EXPECT_EQ(keuze.getoond[0], u"Tweede ouder selecteren"_s);
    const auto moeder = boom->geefBiologischeMoeder(kind);
    EXPECT_EQ(boom->naamVanPersoon(boom->geefPersoon(moeder)), keuze.getoond[2]);
    EXPECT_EQ(gezin(moeder, kind), gezin(wim, kind));
}

TEST_F(Koppelen, Ontkoppelen)
{
    boom->koppelOuder(jan, 0, an, 0);
    const std::uint32_t familie = gezin(els, an);
    ClsPersoonKoppelingen ouders, kinderen;
    boom->zoekGekoppeldePersonen(an, ktOuder, false, ouders); // Jan, Els

    meldingscript().verwacht(u"Koppeling opheffen tussen kind An en ouder Jan?"_s, nee);
    // With -1 the question names the child first, with 0, further down, the parent. After the no
    // nothing has changed, so the same list entry can be used again.
    boom->ontkoppelOuderEnKind(jan, -1, an, ouders[0]);
    EXPECT_EQ(boom->geefBiologischeVader(an), jan);

    // The mother keeps her child, in a family of their own.
    meldingscript().verwacht(u"Koppeling opheffen tussen kind An en ouder Jan?"_s, ja);
    meldingscript().verwacht(u"Ook de koppeling opheffen tussen kind An en de andere ouder Els?"_s, nee);
    boom->ontkoppelOuderEnKind(jan, -1, an, ouders[0]);
    EXPECT_EQ(boom->geefBiologischeVader(an), 0u);
    EXPECT_EQ(boom->geefBiologischeMoeder(an), els);
    // Els must leave the old number, since that one belonged to the family with Jan.
    EXPECT_NE(gezin(els, an), familie);

    // From the parent's side; the other parent's link goes although it belongs to another family than the couple.
    meldingscript().verwacht(u"Is Jan de biologische vader"_s, nee);
    maakPaar(jan, els);
    boom->voegKoppelingToe({jan, an, ktKind, familie});
    boom->zoekGekoppeldePersonen(jan, ktKind, false, kinderen);
    meldingscript().verwacht(u"Koppeling opheffen tussen ouder Jan en kind An?"_s, ja);
    meldingscript().verwacht(u"Ook de koppeling opheffen tussen de andere ouder (Els) en kind An?"_s, ja);
    // Both links go although their numbers differ: the other parent is found through the child,
    // not through a shared number.
    boom->ontkoppelOuderEnKind(jan, 0, an, kinderen[0]);
    EXPECT_TRUE(links(an, ktOuder).empty());
}

// A wrong parent, corrected: he was made the partner of the other one, and nothing of that may be left.
TEST_F(Koppelen, DePartnerDoorEenVerkeerdKindVervalt)
{
    // Links Jan to An, runs the given step while the two are partners, unlinks him again and
    // returns how many partner links he has left: 0 when the couple went with the child, 1 when it
    // stayed.
    const auto koppelEnOntkoppel = [&](auto tussendoor) {
        boom->koppelOuder(jan, 0, an, ksBiologisch);
        EXPECT_EQ(links(jan, ktPartner).size(), 1u);
        tussendoor();
        ClsPersoonKoppelingen ouders;
        boom->zoekGekoppeldePersonen(an, ktOuder, false, ouders);
        meldingscript().verwacht(u"Koppeling opheffen"_s, ja);
        meldingscript().verwacht(u"Ook de koppeling opheffen"_s, nee);
        boom->ontkoppelOuderEnKind(jan, -1, an, ouders[0]);
        EXPECT_EQ(boom->geefBiologischeMoeder(an), els);
        return links(jan, ktPartner).size();
    };
    EXPECT_EQ(koppelEnOntkoppel([] {}), 0u);
    EXPECT_TRUE(links(els, ktPartner).empty());
    // The relation record goes with the partner links, or it would remain without a couple.
    EXPECT_EQ(boom->relatieIndex.aantal(), 0u);

    // Something else is known of the two: another child, adopted by both, or when they met.
    const auto bo = boom.persoon(u"Bo"_s);
    boom->koppelOuder(jan, 0, bo, ksAdoptief);
    boom->koppelOuder(els, 0, bo, ksAdoptief);
    EXPECT_EQ(koppelEnOntkoppel([] {}), 1u);
    // The adopted child is taken away again, so that in the next round only the date can keep the
    // couple together.
    for (const std::uint32_t ouder : {jan, els})
        boom->verwijderKoppeling(boom->zoekKoppeling(ouder, bo, ktKind));
    EXPECT_EQ(koppelEnOntkoppel([&] {
                  ClsRelatieRecord relatie(boom->zoekKoppeling(jan, els, ktPartner).relatieId);
                  boom->leesRelatieRecord(relatie);
                  relatie.burgerlijkDatum = ClsDatum(0u).tekstNaarDatum(u"1850"_s, true).waarde();
                  boom->schrijfRelatie(relatie, true);
              }),
              1u);
}

// Who have children together but are no couple any more: the child that is unlinked leaves their family all the same.
TEST_F(Koppelen, OntkoppelenNaEenScheiding)
{
    const auto bo = boom.persoon(u"Bo"_s);
    boom->koppelOuder(jan, 0, an, 0);
    meldingscript().verwacht(u"Ook koppelen aan Jan?"_s, ja);
    boom->koppelKind(els, jan, 0, bo, 0);
    EXPECT_EQ(gezin(els, an), gezin(jan, bo));
    const ClsKoppelingRecord paar = boom->zoekKoppeling(jan, els, ktPartner);
    // Only the couple is undone. An and Bo keep their links with both parents under the old
    // number.
    boom->verwijderRelatie(jan, els, paar.relatieId);
    boom->verwijderKoppeling(paar);

    ClsPersoonKoppelingen ouders;
    boom->zoekGekoppeldePersonen(an, ktOuder, false, ouders);
    meldingscript().verwacht(u"Koppeling opheffen tussen kind An en ouder Jan?"_s, ja);
    boom->ontkoppelOuderEnKind(jan, -1, an, ouders[0]);
    EXPECT_EQ(boom->geefBiologischeMoeder(an), els);
    // An moves to a new number with Els, while Bo stays behind in the family with Jan.
    EXPECT_NE(gezin(els, an), gezin(jan, bo));
}

// The program may end while a question is open. So nobody is stored, linked or unlinked before the last one is
// answered.
TEST_F(Koppelen, EerstDeVragenDanHetSchrijven)
{
    // Answers every question with yes and checks at that moment that the numbers of persons and
    // links are still those of the last begin(). Call begin() before each action, as the one
    // before has changed them.
    struct Kijker : IMeldingen {
        explicit Kijker(ClsDatabase& boom) : boom(boom) {}
        Antwoord toon(const Vraag& vraag) override
        {
            vragen << vraag.text;
            EXPECT_EQ(boom.personenlijst.aantalPersonen(), personen) << vraag.text.toStdString();
            EXPECT_EQ(boom.koppelingen.aantal(), koppelingen) << vraag.text.toStdString();
            return {ja, false};
        }
        void begin()
        {
            personen = boom.personenlijst.aantalPersonen();
            koppelingen = boom.koppelingen.aantal();
        }
        ClsDatabase& boom;
        int personen = 0;
        decltype(boom.koppelingen.aantal()) koppelingen = 0;
        QStringList vragen;
    } kijker(*boom);
    meldingscript().verwacht(u"Is Jan de biologische vader"_s, nee);
    maakPaar(jan, els);
    IMeldingen* const vorige = zetMeldingen(&kijker);
    // Put back by a guard, because `kijker` is local and must not stay in use once the test ends,
    // however it ends. The guard is made later and so runs first.
    const auto herstel = qScopeGuard([&] { zetMeldingen(vorige); });

    ClsPersoon kind;
    kijker.begin();
    // `kind` is blank at first. The call stores it and gives it the number that is used below.
    EXPECT_TRUE(koppelOuderEnKind(*boom, jan, els, 0, kind, ksBiologisch, false));
    EXPECT_EQ(kijker.vragen.size(), 1);
    EXPECT_EQ(boom->geefBiologischeVader(kind.idGet()), jan);
    EXPECT_EQ(boom->geefBiologischeMoeder(kind.idGet()), els);

    ClsPersoonKoppelingen ouders;
    boom->zoekGekoppeldePersonen(kind.idGet(), ktOuder, false, ouders);
    kijker.begin();
    boom->ontkoppelOuderEnKind(ouders[0].persoon.idGet(), -1, kind.idGet(), ouders[0]);
    // One question from linking and two from unlinking: for the first parent and for the other
    // one.
    EXPECT_EQ(kijker.vragen.size(), 3);
    EXPECT_TRUE(links(kind.idGet(), ktOuder).empty());

    // Who is refused is not stored either.
    kijker.begin();
    ClsPersoon moeder;
    moeder.geslachtSet(gsVrouw);
    // An has Els as biological mother already, so the new mother is refused and may not remain in
    // the list without a link.
    EXPECT_FALSE(koppelOuderEnKind(*boom, moeder, 0, 0, an, ksBiologisch, true));
    EXPECT_EQ(boom->personenlijst.aantalPersonen(), kijker.personen);
}
