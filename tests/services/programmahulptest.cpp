/*
 * Tests the filling in of path macros and optional parts, the fitting of sizes into a frame, and
 * the web addresses opened for a surname or a place. The settings are globals that each test fills
 * itself, and testwereld().geopend collects the addresses.
 */
#include "services/programmahulp.h"
#include "database/nsEigenschappen.h"
#include "database/padmacros.h"
#include "hulp/testomgeving.h"
#include "plugins/programmasite.h"
#include "settings/nsProgrammaInstellingen.h"
#include "settings/websites.h"

TEST(Programmahulp, PadmacrosEnFacultatieveDelen)
{
    NsEigenschappen::waarden.Files = QStringLiteral("/foto/$MATERIAAL"); // a received tree may hold this
    // The array counts from 0 and the macros from 1: this is the value for $KWISTEL2.
    NsEigenschappen::waarden.Kwistel[1] = QStringLiteral("/twee");
    const QString text = QStringLiteral("a[*b[*c*]d*]$KWISTEL2*]");
    // Optional parts may be nested, and the loose end mark at the back goes too. With the last
    // argument true, further on, the macro becomes empty; an unknown mode such as 9 gives an empty
    // text.
    EXPECT_EQ(vervangPadMacros(text, markeringenWeg).toStdString(), "a/twee");
    EXPECT_EQ(vervangPadMacros(text, markeringenTonen).toStdString(), "abcd/twee");
    EXPECT_EQ(vervangPadMacros(text, markeringenLaten, true).toStdString(), "a[*b[*c*]d*]*]");
    EXPECT_EQ(vervangPadMacros(text, 9).toStdString(), "");
    // A macro inside a filled-in value is not filled in again, which would never end here.
    EXPECT_EQ(vervangPadMacros(QStringLiteral("$MATERIAAL/x"), 2).toStdString(), "/foto/$MATERIAAL/x");
    NsEigenschappen::standaardwaarden();
}

TEST(Programmahulp, MatenPassenInHunKader)
{
    // An invalid size takes the whole frame. A size that is too large shrinks in proportion, so
    // 300 by 100 becomes 100 by 33, and one that fits is not enlarged.
    EXPECT_EQ(pasInKader({-1, 5}, {10, 20}), QSize(10, 20));
    EXPECT_EQ(pasInKader({300, 100}, {100, 100}), QSize(100, 33));
    EXPECT_EQ(pasInKader({50, 60}, {100, 100}), QSize(50, 60));
}

TEST(Programmahulp, NaamUitDeBoomBlijftEenWaardeVanHetAdres)
{
    NsProgrammaSettings::WebAddress.Surnames = QStringLiteral("https://namen.invalid");
    zoekAchternaam(QStringLiteral("Berg&operator=x#"), QStringLiteral("Van den"));
    zoekAchternaam({}, {});
    // The second call, without any name, opened nothing.
    ASSERT_EQ(testwereld().geopend.size(), 1);
    // The & and = from the name are encoded, so they can't start a parameter of their own; the one
    // real operator follows after them.
    EXPECT_TRUE(testwereld().geopend[0].contains(QStringLiteral("%26operator%3Dx%23&operator=eq")))
        << testwereld().geopend[0].toStdString();
    NsProgrammaSettings::WebAddress.Map = QStringLiteral("https://kaart.invalid");
    zoekPlaatsOpKaart(QStringLiteral("Leiden [*2300 ZZ*]")); // a secret part stays here
    EXPECT_TRUE(testwereld().geopend.at(1).endsWith(QStringLiteral("query=Leiden")));
    zoekPlaatsOpKaart(QStringLiteral("[*2300 ZZ*]"));
    // With the secret part removed nothing is left to search for, so no address is opened.
    EXPECT_EQ(testwereld().geopend.size(), 2);
}
