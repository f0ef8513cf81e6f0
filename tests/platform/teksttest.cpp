#include "platform/nsTekst.h"
#include "platform/tekstvolgorde.h"
#include "platform/uitzondering.h"
#include <gtest/gtest.h>

TEST(Tekst, GetallenZoalsMensenZeSchrijven)
{
    struct {
        const char16_t* text;
        int waarde;
    } rijen[] = {
        {u"12", 12}, {u"  -7", -7}, {u"+3", 3},   {u"$1F", 31},         {u"0xff", 255},           {u"$FFFFFFFF", -1},
        {u"", 99},   {u"12a", 99},  {u"12 ", 99}, {u"99999999999", 99}, {u"-2147483648", INT_MIN}};
    for (const auto& rij : rijen)
        EXPECT_EQ(NsTekst::strToIntDef(rij.text, 99), rij.waarde) << QStringView(rij.text).toString().toStdString();
    EXPECT_THROW(NsTekst::strToInt(u"x"), EConvertError);
}

TEST(Tekst, VolgordeIsTotaal)
{
    using namespace Tekstvolgorde;
    EXPECT_EQ(vergelijk(u"item9", u"item10", negeerHoofdletters), -1);
    EXPECT_EQ(vergelijk(u"Van", u"van", negeerHoofdletters), 0);
    EXPECT_NE(vergelijk(u"Van", u"van", exact), 0);
    EXPECT_NE(vergelijk(u"007", u"7", negeerHoofdletters), 0);
    EXPECT_EQ(vergelijk(u"Café", u"cafe", negeerHoofdletters | negeerAccenten), 0);
}
