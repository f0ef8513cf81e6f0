/*
 * Checks how version numbers are converted, compared and read from different kinds of files, and
 * how a plugin description is parsed line by line. The helpers write small files into the test
 * folder, after which a version object is built from the path alone. The plugin test reuses one
 * object, so later checks depend on what earlier calls left in it.
 */
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "platform/uitzondering.h"
#include "plugins/clsPlugin.h"
#include "services/nsKwistel.h"
#include "storage/clsDatabaseHeader.h"
#include <QtEndian>
#include <cstring>
#include <utime.h>

namespace
{
using Versie = ClsKwistelVersie;

QString maak(const char* naam, const QByteArray& inhoud)
{
    const QString pad = testmap() + QString::fromLatin1(naam);
    Bestandssysteem::vervangBestand(pad, inhoud);
    return pad;
}

// A tree file of an age, with its program version where that age keeps it.
QByteArray stamboom(quint32 magic, qsizetype lengte, qsizetype positie, quint32 getal)
{
    // Both numbers are written little endian into a zeroed buffer. The position plus four bytes
    // may not pass the length: in the 844-byte case below, the number at 840 exactly fills the
    // end.
    QByteArray bytes(lengte, '\0');
    qToLittleEndian(magic, bytes.data());
    qToLittleEndian(getal, bytes.data() + positie);
    return bytes;
}
} // namespace

TEST(KwistelVersie, GetallenTekstenEnVolgorde)
{
    const struct {
        Versie versie;
        quint32 getal;
        const char *nummer, *tekst;
    } gevallen[] = {
        {{7, 2, 0, 5}, 7020005, "7.2.0.5", "7.2.0.5 (Beta)"},
        {{3, 0, 1, 0}, 3010, "3.0.1", "3.0 RC 1"},
        {{3, 0, 1, 5}, 3015, "3.0.1.5", "3.0 RC 1"},
        {{3, 0, 2, 0}, 3000200, "3.0.2", "3.0 RC 2"},
        {{7, 2, 3, 0}, 7020300, "7.2.3", "7.2 RC 3"},
        {{7, 2, 0, 0}, 7020000, "7.2", "7.2"},
        {{2, 5, 0, 7}, 2507, "2.5.0.7", "2.5"},
        {{7, 0, 0, 0}, 7000000, "7", "7.0"},
    };
    for (const auto& geval : gevallen) {
        SCOPED_TRACE(geval.nummer);
        EXPECT_EQ(geval.versie.alsGetal(), geval.getal);
        EXPECT_EQ(geval.versie.alsVersienummer(), QString::fromLatin1(geval.nummer));
        EXPECT_EQ(geval.versie.alsTekst({}), QString::fromLatin1(geval.tekst));
        Versie terug(0, 0, 0, 0);
        terug.zetVersiegetal(geval.getal);
        EXPECT_TRUE(terug == geval.versie);
        EXPECT_TRUE(Versie::uitTekst(geval.versie.alsVersienummer()) == geval.versie);
    }
    for (const auto& [versie, isTest, isRc] : {std::tuple{Versie(8, 1, 0, 0), false, false},
                                               {Versie(8, 1, 0, 5), true, false},
                                               {Versie(8, 1, 2, 0), false, true},
                                               {Versie(3, 0, 0, 5), false, false}}) {
        // The outcome lands in isTestversie and isRcVersie, which are not local to the loop, so
        // each case has to overwrite what the previous one left.
        bepaalVersiesoort(versie);
        EXPECT_EQ(std::pair(isTestversie, isRcVersie), std::pair(isTest, isRc)) << versie.alsGetal();
    }
    // With the flag of a program the final version comes after its betas, without it the numbers decide.
    const Versie uit(7, 2, 0, 0), beta(7, 2, 0, 5);
    EXPECT_TRUE(uit > beta && beta < uit && beta <= uit && !(beta >= uit));
    EXPECT_TRUE(Versie::uitTekst(QStringLiteral("7.2.0.5")) > Versie::uitTekst(QStringLiteral("7.2")));

    Versie onbekend(1, 2, 3, 4);
    onbekend.zetVersiegetal(0);
    EXPECT_EQ(onbekend.alsTekst(QStringLiteral("-")), u"-");
    EXPECT_EQ(onbekend.alsVersienummer(), QString());
    for (const char16_t* fout : {u"2.1 beta", u"2..1", u"1.2.3.4.5"})
        EXPECT_THROW(Versie::uitTekst(QString::fromUtf16(fout)), EConvertError);
}

TEST(KwistelVersie, UitElkSoortBestand)
{
    const auto versie = [](const QString& pad) { return Versie(pad).alsVersienummer(); };
    EXPECT_EQ(versie(maak("a.kwsb", stamboom(0xB7C3E800, 1956, 916, 8010000))), u"8.1");
    EXPECT_EQ(versie(maak("b.kwb", stamboom(0xB7C3E350, 1964, 916, 3010))), u"3.0.1");
    EXPECT_EQ(versie(maak("c.KWB", stamboom(0xB7C3E2FF, 844, 840, 2500))), u"2.5");
    // One byte less than the 1956 of the first case is enough to refuse the file, although its
    // first bytes and its version number are the same.
    EXPECT_EQ(Versie(maak("d.kwsb", stamboom(0xB7C3E800, 1955, 916, 8010000))).status, Versie::onbekend);
    EXPECT_EQ(Versie(maak("e.kwsb", "abc")).status, Versie::onbekend);
    EXPECT_EQ(Versie(testmap() + QStringLiteral("geen.kwsb")).status, Versie::onbekend);
    // A byte order mark, a capital, spaces around the equals sign and a Windows line end may not
    // get in the way. The escape stops before the V, which is no hexadecimal digit.
    EXPECT_EQ(versie(maak("f.kplg", "\xEF\xBB\xBFVersion = 2.1\r\nauthor=Jan")), u"2.1");

    EXPECT_EQ(Versie(maak("h.kplg", "version=2.1 beta")).status, Versie::onbekend);

    const QString sjabloon = maak("g.ksj", "x");
    // The second field is the modification time, from which a template takes its version. This
    // moment is 11:00 UTC, so it is the 29th in any zone from UTC-11 to UTC+12.
    const utimbuf tijden{0, 1709204400}; // 29 February 2024, noon
    ASSERT_EQ(::utime(qPrintable(sjabloon), &tijden), 0);
    EXPECT_EQ(versie(sjabloon), u"2024.2.29");
    EXPECT_TRUE(Versie(testwereld().programmabestand()) == Versie::vanProgramma());
}

TEST(Plugin, BeschrijvingRegelVoorRegel)
{
    ClsPlugin plugin(QStringLiteral("naam"), QStringLiteral("map/"));
    EXPECT_FALSE(plugin.leesBeschrijving({}));
    EXPECT_FALSE(plugin.leesBeschrijving({QStringLiteral("<html>"), QStringLiteral("version=3")}));
    EXPECT_TRUE(plugin.versie == Versie(0, 0, 0, 0));
    // Spaces, capitals and an empty line do no harm. Only the first equals sign separates key and
    // value, so the address keeps its own, and the last of two equal keys wins.
    EXPECT_TRUE(plugin.leesBeschrijving({QStringLiteral(" Version = 3 "), QString(),
                                         QStringLiteral("versionfile=http://x/?a=b&c=d"), QStringLiteral("download=1"),
                                         QStringLiteral("DOWNLOAD=2"), QStringLiteral("checkautoupdate= TRUE ")}));
    EXPECT_TRUE(plugin.versie == Versie(3, 0, 0, 0));
    EXPECT_EQ(plugin.versiebestand, u"http://x/?a=b&c=d");
    EXPECT_EQ(plugin.download, u"2");
    EXPECT_EQ(plugin.naam, u"naam");
    EXPECT_TRUE(plugin.automatischBijwerken);
    EXPECT_TRUE(plugin.leesBeschrijving({QStringLiteral("currentversion=3.0.1")}));
    EXPECT_TRUE(plugin.nieuwsteVersie > plugin.versie);
    // A version that cannot be read ends in an exception, and the version already stored stays as
    // it was.
    EXPECT_THROW(plugin.leesBeschrijving({QStringLiteral("download=3"), QStringLiteral("version=x")}), EConvertError);
    EXPECT_TRUE(plugin.versie == Versie(3, 0, 0, 0));
}
