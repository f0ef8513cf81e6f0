#include "hulp/testboom.h"
#include <new>

using namespace Qt::StringLiterals;

namespace
{
thread_local std::size_t teWeigeren = 0; // the next block of this size is refused, once
}

// Replaces the library's function in the whole test program, and does the same until a test asks for a refusal.
void* operator new(std::size_t grootte, const std::nothrow_t&) noexcept
{
    if (teWeigeren != 0 && grootte == teWeigeren) {
        teWeigeren = 0;
        return nullptr;
    }
    try {
        return ::operator new(grootte);
    } catch (const std::bad_alloc&) {
        return nullptr;
    }
}

TEST(Geheugentekort, ToevoegenMeldtHetEnSchrijftNiets)
{
    Testboom boom;
    const std::uint32_t jan = boom.persoon(u"Jan"_s, u"Berg"_s);
    const auto weiger = [](std::size_t grootte) {
        teWeigeren = grootte;
        meldingscript().verwacht(u"Te weinig geheugen."_s);
    };

    weiger(sizeof(ClsPersoon));
    EXPECT_EQ(boom->voegPersoonToe(ClsPersoon()), 0u);
    EXPECT_EQ(boom->personen.aantalRecords(), 1u);

    ClsFeitRecord feit;
    weiger(sizeof feit);
    EXPECT_EQ(boom->voegFeitToe(jan, itemPersoon, feit, true), 0u);
    EXPECT_EQ(boom->feiten.aantalRecords(), 0u);
    EXPECT_EQ(boom->feitkoppelingen.aantal(), 0u);

    ClsMateriaalJoinRecord koppeling;
    weiger(sizeof(ClsMateriaalRecord));
    EXPECT_FALSE(boom->voegMateriaalToe(jan, itemPersoon, ClsMateriaalRecord(1), koppeling, true));
    EXPECT_EQ(boom->materiaal.aantalRecords(), 0u);
    EXPECT_EQ(boom->materiaalkoppelingen.aantal(), 0u);
    teWeigeren = 0;
}
