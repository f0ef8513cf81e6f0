#include "database/records/clsPersoonKoppelingVergelijk.h"
#include "dates/clsDatum.h"
#include "hulp/testboom.h"

using namespace Qt::StringLiterals;

namespace
{
// Jan and Els with two children, and Jan's son of before.
struct Gezin : Testboom {
    std::uint32_t jan = persoon(u"Jan"_s, u"Berg"_s, 1, 1900), els = persoon(u"Els"_s, u"Vos"_s, 0, 1902);
    std::uint32_t kees = persoon(u"Kees"_s, u"Berg"_s, 1, 1930), an = persoon(u"An"_s, u"Berg"_s, 0, 1928);
    std::uint32_t piet = persoon(u"Piet"_s, u"Berg"_s, 1, 1920);
    std::uint32_t relatie = (*this)->nieuwRelatieId(), eerder = (*this)->nieuwRelatieId();

    Gezin()
    {
        ClsRelatieRecord record(relatie);
        record.persoon1 = jan;
        record.persoon2 = els;
        record.burgerlijkPlaats = 1;
        record.kerkelijkDatum = ClsDatum(1, 5, 1925).waarde();
        EXPECT_TRUE((*this)->voegRelatieToe(record, true));
        EXPECT_TRUE((*this)->voegKoppelingToe({jan, els, ktPartner, relatie}));
        for (const auto ouder : {jan, els})
            for (const auto kind : {kees, an})
                EXPECT_TRUE((*this)->voegKoppelingToe({ouder, kind, ktKind, relatie, 0, 0, kind}));
        EXPECT_TRUE((*this)->voegKoppelingToe({jan, piet, ktKind, eerder, 0, 0, piet}));
    }
    std::vector<std::uint32_t> bij(std::uint32_t id, int type, bool volgordeGebruiker = false)
    {
        ClsPersoonKoppelingen lijst;
        (*this)->zoekGekoppeldePersonen(id, type, volgordeGebruiker, lijst);
        return ids(lijst);
    }
    static std::vector<std::uint32_t> ids(const ClsPersoonKoppelingen& lijst)
    {
        std::vector<std::uint32_t> uit;
        for (const ClsPersoonKoppeling& ingang : lijst)
            uit.push_back(ingang.persoon.idGet());
        return uit;
    }
};
using Ids = std::vector<std::uint32_t>;
} // namespace

TEST(Koppelingen, EenGezin)
{
    Gezin g;
    g.heropen();
    EXPECT_EQ(g.bij(g.jan, ktKind), (Ids{g.piet, g.an, g.kees})); // by birth
    EXPECT_EQ(g.bij(g.jan, ktKind, true), (Ids{g.kees, g.an, g.piet}));
    EXPECT_EQ(g.bij(g.an, ktOuder), (Ids{g.jan, g.els}));
    ClsPersoonKoppelingen ouders, lijst;
    EXPECT_TRUE(g->zoekGekoppeldePersonen(g.an, ktOuder, false, ouders));
    g->zoekBroersEnZusters(ouders, lijst, false);
    EXPECT_EQ(g.ids(lijst), (Ids{g.piet, g.an, g.kees}));
    ClsPersoonKoppelingen samen;
    g->zoekGemeenschappelijkeKinderen(g.els, g.jan, samen, false);
    EXPECT_EQ(g.ids(samen), (Ids{g.an, g.kees}));
    EXPECT_EQ(g->geefBiologischeVader(g.an), g.jan);
    EXPECT_EQ(g->geefBiologischeMoeder(g.an), g.els);
    EXPECT_EQ(g->geefBiologischeMoeder(g.piet), 0u);
    EXPECT_EQ(g->telOudersVanSoort(g.an, 0), 2);
    EXPECT_TRUE(g->isBiologischKind(g.els, g.an));
    EXPECT_FALSE(g->isBiologischKind(g.els, g.piet));

    // The civil place counts as the event, though only the church's date is known.
    EXPECT_TRUE(g->zoekGekoppeldePersonen(g.jan, ktPartner, false, lijst));
    ASSERT_EQ(lijst.size(), 1);
    EXPECT_EQ(lijst[0].relatieGebeurtenis, 0u);
    EXPECT_EQ(lijst[0].relatieDatum, 0u);
    EXPECT_EQ(lijst[0].relatiePlaats, 1u);
    EXPECT_FALSE(g->zoekGekoppeldePersonen(99, ktPartner, false, lijst));
    EXPECT_TRUE(lijst.isLeeg());
}
