/*
 * Deletes thirty children of one father with a single call of verwijderPersonenUit and checks what
 * the reopened tree still holds. The first test runs the deletion under a Stroomuitval, so that it
 * may stop halfway, and then compares the father's links and the number of fact links with the
 * persons who are left. The second lets it finish and looks at pictures that several persons
 * share.
 */
#include "database/personenVerwijderen.h"
#include "hulp/testboom.h"
#include "services/nsKwistel.h"
#include <QScopedValueRollback>

using namespace Qt::StringLiterals;

// Whenever the program ends, the next start finds no link or fact of somebody who is gone.
TEST(VeelVerwijderen, LeavesNothingBehindAlsoWhenItIsCutShort)
{
    for (const qint64 na : {20, 200, 1000000}) {
        Testboom boom(u"Familie%1"_s.arg(na));
        const std::uint32_t ouder = boom.persoon(u"Jan"_s);
        std::vector<std::uint32_t> kinderen;
        for (int i = 0; i < 30; ++i) {
            kinderen.push_back(boom.persoon(u"Kind"_s));
            boom->voegKoppelingToe({ouder, kinderen.back(), ktKind, 1});
            ClsFeitRecord feit;
            feit.soort = fsBeroep;
            boom->voegFeitToe(kinderen.back(), itemPersoon, feit, true);
        }
        boom.heropen();
        // Kept outside the block because uitval has to be gone before the tree is opened again.
        bool uitgevallen = false;
        {
            const QScopedValueRollback stil(stilleModus, true);
            const Stroomuitval uitval(na);
            try {
                verwijderPersonenUit(*boom, kinderen);
            } catch (const std::exception&) {
            }
            uitgevallen = uitval.isUitgevallen();
        }
        boom.valUit();
        const QScopedValueRollback stil(stilleModus, true);
        ASSERT_TRUE(boom.open());
        // The father is not deleted, so he is taken off the count. If 12 children are left, he
        // must have 12 links, and there must be 24 fact links, as a link counts once from each
        // side.
        const auto over = std::size_t(boom->personenlijst.aantalPersonen() - 1);
        EXPECT_TRUE(uitgevallen || over == 0) << na;
        EXPECT_EQ(boom->koppelingenVan(ouder).size(), over) << na;
        EXPECT_EQ(boom->feitkoppelingen.aantal(), 2 * over) << na;
    }
}

TEST(VeelVerwijderen, APictureGoesWithTheLastPersonWhoHasIt)
{
    Testboom boom;
    const auto koppel = [&](std::uint32_t persoonId, const QString& pad) {
        ClsMateriaalRecord item(boom->materiaalteksten.bewaarInvoer(pad));
        // The id of the path text also serves as the id of the picture, so gezin.jpg has to end up
        // as one picture, however many persons it is linked to.
        item.pad = item.id;
        ClsMateriaalJoinRecord koppeling;
        EXPECT_TRUE(boom->voegMateriaalToe(persoonId, itemPersoon, item, koppeling, true));
        return item.id;
    };
    const std::uint32_t gezinsfoto = koppel(boom.persoon(u"Jan"_s), u"gezin.jpg"_s);
    std::vector<std::uint32_t> kinderen;
    for (int i = 0; i < 30; ++i) {
        kinderen.push_back(boom.persoon(u"Kind"_s));
        for (const QString& pad : {u"gezin.jpg"_s, u"school.jpg"_s, u"kind %1.jpg"_s.arg(i)})
            koppel(kinderen.back(), pad);
    }
    ASSERT_TRUE(verwijderPersonenUit(*boom, kinderen));
    boom.heropen();
    // The thirty children shared school.jpg and each had a picture of their own; those go. Jan
    // still has gezin.jpg, by one link that counts from both sides.
    EXPECT_EQ(boom->materiaallijst.aantal(), 1);
    EXPECT_TRUE(boom->materiaallijst.bevat(gezinsfoto));
    EXPECT_EQ(boom->materiaalkoppelingen.aantal(), 2u);
}
