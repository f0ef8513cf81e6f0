/*
 * Checks the lines of a life story: what happened to someone and his relatives between his birth
 * and his death, with his age in front. A test builds a family, and `levensloop` gathers the
 * relatives, has the story made of them and joins it to texts that can be compared in one go.
 */
#include "hulp/familieboom.h"
#include "kinship/clsLevensloop.h"
#include "kinship/clsThreadVerwanten.h"

using namespace Qt::StringLiterals;

namespace
{
QStringList levensloop(const ClsDatabase& boom, std::uint32_t id)
{
    // Both calls work on the same list: first the blood relatives up to four steps away, then
    // those by marriage, who are added to it. The story is made from the two together.
    ClsVerwantenLijst verwanten;
    zoekVerwanten(boom, id, 4, verwanten);
    voegAanverwantenToe(boom, id, 3, verwanten);
    QStringList uit;
    for (const ClsLevensloop& regel : maakLevensloop(boom, boom.geefPersoon(id), verwanten))
        uit << QStringList{regel.leeftijd + u':', regel.tekst1, regel.tekst2, regel.tekst3}.join(u' ');
    return uit;
}

// Year 0 means dead on an unknown date; otherwise he dies on 1 January of that year.
void overlijdt(Familieboom& boom, std::uint32_t id, int jaar)
{
    boom.wijzig(id, [=](ClsPersoon& persoon) {
        persoon.overledenSet(1);
        persoon.overlijdensdatumSet(jaar ? ClsDatum(1, 1, jaar).waarde() : 0);
    });
}
} // namespace

TEST(Levensloop, GebeurtenissenTijdensHetLeven)
{
    Familieboom boom;
    const auto opa = boom.man("Opa"), vader = boom.man("Kees", opa, 0, 1870), moeder = boom.vrouw("Mien"),
               ik = boom.man("Ik", vader, moeder, 1900), broer = boom.man("Jan", vader, moeder, 1902),
               nicht = boom.vrouw("Aal", boom.man("Oom", opa)), baby = boom.vrouw("Lies", vader, moeder, 1904),
               els = boom.vrouw("Els", 0, 0, 1905), ans = boom.vrouw("Ans");
    // Born after the death of Ik, so he must not appear.
    boom.man("Laat", ik, 0, 1981);
    overlijdt(boom, ik, 1980);
    overlijdt(boom, baby, 1904);
    // The day on which Ik dies too. That day still counts, unlike the day of his birth, on which
    // his parents marry.
    overlijdt(boom, els, 1980);
    boom.trouw(vader, moeder, ClsDatum(1, 1, 1900));                 // on the first day
    boom.trouw(ik, ans, ClsDatum(1, 1, 1921), ClsDatum(1, 1, 1922)); // ended
    boom.trouw(ik, els, ClsDatum(1, 1, 1925));
    boom.trouw(els, boom.man("Ander"), ClsDatum(1, 1, 1923));             // a partner's own affair
    boom.trouw(broer, nicht, ClsDatum(1, 1, 1930), ClsDatum(1, 1, 1930)); // both relatives
    // Ages count from 1900. Jan and Aal are both relatives, yet their wedding and their divorce
    // give one line each and not one for each of them.
    EXPECT_EQ(levensloop(*boom, ik).join(u'\n'), "2: broer Jan geboren\n"
                                                 "4: zus Lies geboren\n"
                                                 "4: zus Lies overleden\n"
                                                 "21: getrouwd met Ans\n"
                                                 "22: huwelijk met Ans beëindigd\n"
                                                 "25: getrouwd met Els\n"
                                                 "30: broer Jan en nicht Aal getrouwd\n"
                                                 "30: broer Jan en nicht Aal gescheiden\n"
                                                 "80: echtgenote Els overleden");
    EXPECT_TRUE(levensloop(*boom, moeder).isEmpty()) << "no birth date";
    // The others were born after him, but without a date of death his life has no known end, and
    // nothing is listed.
    const auto zonderEinde = boom.man("Onbekend", vader, moeder, 1899);
    overlijdt(boom, zonderEinde, 0);
    EXPECT_TRUE(levensloop(*boom, zonderEinde).isEmpty());
}

TEST(Levensloop, StiefEnAdoptiefamilie)
{
    constexpr int adoptie = 1, pleeg = 2, stief = 3;
    Familieboom boom;
    const auto moeder = boom.vrouw("Moeder"), stiefvader = boom.man("Stief"), ik = boom.man("Ik", 0, moeder, 1950),
               zoon = boom.man("Zoon", ik, 0, 1970), klein = boom.vrouw("Klein", 0, 0, 1990);
    boom.ouder(ik, stiefvader, stief);
    // The stepfather's own child: the step link alone gives A his label.
    boom.man("A", stiefvader, 0, 1951);
    boom.ouder(boom.vrouw("B", 0, 0, 1952), moeder, adoptie);
    // A step link followed by a foster link: two different kinds on one path, which gives [...].
    boom.ouder(boom.vrouw("C", 0, 0, 1953), stiefvader, pleeg);
    boom.ouder(klein, zoon, adoptie);
    // Adopted by a woman who was adopted herself, so D keeps the label of adoption. E is born to
    // her, and that mixture gives [...] again.
    boom.ouder(boom.man("D", 0, 0, 2010), klein, adoptie);
    boom.man("E", 0, klein, 2011);
    EXPECT_EQ(levensloop(*boom, ik).join(u'\n'), "1: [stief] broer A geboren\n"
                                                 "2: [adoptie] zus B geboren\n"
                                                 "3: [...] zus C geboren\n"
                                                 "20: zoon Zoon geboren\n"
                                                 "40: [adoptie] kleindochter Klein geboren\n"
                                                 "60: [adoptie] achterkleinzoon D geboren\n"
                                                 "61: [...] achterkleinzoon E geboren");
}
