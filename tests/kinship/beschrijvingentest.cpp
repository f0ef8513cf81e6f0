/*
 * Checks the Dutch words for a relationship, which follow from two numbers: that of the shared
 * ancestor in the pedigree of the proband and that in the pedigree of the relative. The father of
 * number n is 2n and the mother 2n + 1. The first test asks the list of descriptions directly, the
 * second goes through a person who holds such pairs himself.
 */
#include "database/records/clsPersoon.h"
#include "hulp/testomgeving.h"
#include "kinship/clsVerwantschapsBeschrijvingsLijst.h"

using namespace Qt::StringLiterals;

TEST(Verwantschapswoorden, KortEnLang)
{
    // Sex is 1 for a man, 0 for a woman and 2 for unknown; `vol` false makes a half relative. So
    // 4, 2 is a man whose father (2) is the proband's father's father (4): an uncle. An ancestor
    // numbered 16 on one side and 9 on the other would be man and woman at once, which gives an
    // empty text.
    const struct {
        std::uint64_t a, b;
        unsigned geslacht;
        bool vol;
        QString tekst;
    } gevallen[] = {{1, 1, 1, true, u"proband"_s},
                    {2, 1, 1, true, u"vader"_s},
                    {7, 1, 0, false, u"grootmoeder (moeders moeder)"_s},
                    {3, 1, 2, true, u"ouder"_s},
                    {4, 1, 0, true, u"grootmoeder (vaders moeder)"_s},
                    {22, 1, 1, true, u"betovergrootvader (vader van vaders moeder haar moeder)"_s},
                    {32, 1, 1, true, u"oudvader"_s},
                    {64, 1, 0, true, u"oudgrootmoeder"_s},
                    {1, 13, 2, true, u"achterkleinkind (kind van zoons dochter)"_s},
                    {1, 16, 0, true, u"verwant in 4de graad"_s},
                    {2, 2, 0, false, u"[half] zus (halfzus van vaderskant)"_s},
                    {3, 3, 2, false, u"[half] broer of -zus (halfbroer of -zus van moederskant)"_s},
                    {2, 2, 1, true, u"broer"_s},
                    {4, 2, 1, true, u"oom (vaders broer)"_s},
                    {7, 3, 0, false, u"tante (moeders halfzus van moederskant)"_s},
                    {17, 3, 0, true, u"overoudtante (zus van vaders vader zijn vader)"_s},
                    {2, 4, 1, true, u"neef (zoon van broer)"_s},
                    {6, 6, 0, true, u"nicht (dochter van moeders zus)"_s},
                    {4, 10, 0, true, u"achternicht (dochter van vaders zuster haar zoon)"_s},
                    {16, 4, 1, false, u"achterneef (zoon van de halfbroer van vaders vader zijn vader)"_s},
                    {16, 8, 1, true, u"verwant in 7de graad"_s},
                    {16, 9, 1, true, QString()}};
    for (const auto& geval : gevallen)
        EXPECT_EQ(ClsVerwantschapsBeschrijvingsLijst::kortEnLang(geval.a, geval.b, geval.geslacht, geval.vol, true),
                  geval.tekst)
            << geval.a << ", " << geval.b;
    // With false as the last argument these seven steps give no text, while twenty steps straight
    // down still do: 1 << 20 is twenty doublings of 1.
    EXPECT_EQ(ClsVerwantschapsBeschrijvingsLijst::kort(16, 8, 1, true, false), QString());
    EXPECT_EQ(ClsVerwantschapsBeschrijvingsLijst::kort(1, 1u << 20, 1, true, false), u"20ste gr."_s);
}

TEST(Verwantschapswoorden, VanEenPersoon)
{
    ClsPersoon persoon;
    persoon.verwantschapSet(u"broer"_s);
    persoon.geslachtSet(1);
    EXPECT_EQ(persoon.verwantschapTekst(false, true, 0), u"broer"_s); // without a numbering
    // From here the numbers win over the stored word. One pair shares only the grandfather, so the
    // long text says half-brother, unless the first argument is true.
    persoon.zetNummering({4, 2}, {});
    EXPECT_EQ(persoon.verwantschapTekst(false, false, 0), u"oom"_s);
    EXPECT_EQ(persoon.verwantschapTekst(true, true, 0), u"oom (vaders broer)"_s);
    EXPECT_EQ(persoon.verwantschapTekst(false, true, 0), u"oom (vaders halfbroer van vaderskant)"_s);
    // 5 and 3 add the shared grandmother, which makes him a full brother.
    persoon.zetNummering({4, 2}, {5, 3});
    EXPECT_EQ(persoon.verwantschapTekst(false, true, 0), u"oom (vaders broer)"_s);
}
