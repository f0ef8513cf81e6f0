/*
 * Checks the HTML reports on a relationship: the total of the lines between two people, the detail
 * of one line and the list of descriptions. They are compared by fragments in their order, so that
 * the layout in between may change.
 */
#include "hulp/familieboom.h"
#include "kinship/clsVerwantschapsLijn.h"
#include "kinship/verwantschapsoverzicht.h"
#include "services/nsKwistel.h"

using namespace Qt::StringLiterals;

namespace
{
void bevatOpVolgorde(const QString& html, const QStringList& delen)
{
    // The search goes on from the start of the last find, not from its end, so two equal parts in
    // a row would match the same place. A miss ends this helper, not the test that called it.
    qsizetype plaats = 0;
    for (const QString& deel : delen)
        ASSERT_GE(plaats = html.indexOf(deel, plaats), 0) << deel.toStdString() << " in " << html.toStdString();
}
} // namespace

TEST(Verwantschapsoverzicht, TotaalEnDetail)
{
    Familieboom boom;
    const auto opa = boom.man("<Opa>"), oma = boom.vrouw("Oma"), moeder = boom.vrouw("Moeder"),
               vader = boom.man("Vader", opa, oma), ik = boom.man("Ik", vader, moeder),
               tante = boom.vrouw("Tante", opa, oma), nicht = boom.vrouw("Nicht", boom.man("Half", 0, moeder));
    // Nicht is now related twice: through Half as 3.05, in 1 + 2 steps, and through Tante as 4.06
    // and 5.07, in 2 + 2 steps each. That makes 1/8 + 1/16 + 1/16 = 25%. The last argument gives
    // the lines through Tante their question mark.
    boom.ouder(nicht, tante, 0, 1);
    const ClsVerwantschapsLijn lijn(*boom, ik, nicht, 9, false);
    bevatOpVolgorde(Verwantschapsoverzicht::totaal(*boom, lijn),
                    {"(totaaloverzicht)", "Verwante:", "Nicht", "3 (1 + 2)", ">25%<", "Primair", ">3.05<", "Secundair",
                     ">?&nbsp;4.06<", "&lt;Opa&gt;", "&nbsp;&nbsp;?&nbsp;5.07<", "Knot System", "2026"});
    bevatOpVolgorde(Verwantschapsoverzicht::detail(*boom, lijn, 1),
                    {"(detailoverzicht)", "nicht (dochter van vaders zus)", ">4.06<", "6,25% (totaal 25%)", "<b>4</b>",
                     "<b>&lt;Opa&gt;", "<b>?&nbsp;6</b>", "Vader", "Tante", "Ik", "Nicht"});
    bevatOpVolgorde(Verwantschapsoverzicht::detail(*boom, ClsVerwantschapsLijn(*boom, vader, ik, 9, false), 0),
                    {"(totaaloverzicht)", "Graad:</td><td valign=\"top\">1<", ">50%<", "<tr><td></td><td></td>"});

    boom.wijzig(tante, [](ClsPersoon& persoon) { persoon.uitsluitenVanPublicatieSet(1); });
    boom.wijzig(opa, [](ClsPersoon& persoon) { persoon.toestemmingTotPublicatieSet(1); });
    // A named object lasts until the end of the test; a temporary would be gone before the report
    // is made.
    const Privacystatus::Wacht filter(pfsToepassen);
    const QString gefilterd = Verwantschapsoverzicht::detail(*boom, lijn, 1);
    EXPECT_FALSE(gefilterd.contains("Tante"));
    EXPECT_EQ(gefilterd.count("&lt;Opa&gt;"), 2);
}

TEST(Verwantschapsoverzicht, AlleBeschrijvingen)
{
    const QString html = Verwantschapsoverzicht::beschrijvingen();
    bevatOpVolgorde(html, {">7&nbsp;&nbsp;&nbsp;</td><td>grootmoeder (moeders moeder)",
                           ">2.02 (M)&nbsp;</td><td>[half] broer", ">2.02&nbsp;&nbsp; (V)&nbsp;</td><td>zus<",
                           ">4.10 (M/V)", ">31.07 (V)"});
    // 2 and 3 would make the shared ancestor man and woman at once, and 16.08 has no word of its
    // own.
    EXPECT_FALSE(html.contains(">2.03 ") || html.contains(">16.08 "));
}
