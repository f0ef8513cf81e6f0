/*
 * Checks the layer through which the program reaches the operating system, and the helpers that
 * stand in for it during tests. The first tests ask a real or partly overridden Buitenwereld for
 * the date separator and disk space, and count running copies with the help of a second process.
 * The last two make the helpers fail on purpose: a message that no script expects, and a power cut
 * after a set number of changes.
 */
#include "platform/buitenwereld.h"
#include "hulp/anderproces.h"
#include "hulp/testomgeving.h"
#include "platform/programmakopieen.h"
#include <fcntl.h>
#include <gtest/gtest-spi.h>
#include <unistd.h>

using namespace Qt::StringLiterals;

TEST(Buitenwereld, DateSeparatorOfTheUser)
{
    struct Land : Buitenwereld {
        explicit Land(const QString& naam) : taal(naam) {}
        QLocale locale() const override { return taal; }
        QLocale taal;
    };
    struct {
        const char* land;
        const char* scheider;
    } rijen[] = {{"nl_NL", "-"}, {"en_US", "/"}, {"de_DE", "."}, {"C", "-"}};
    for (const auto& rij : rijen)
        EXPECT_EQ(Land(QString::fromLatin1(rij.land)).datumscheider(), QLatin1String(rij.scheider)) << rij.land;
}

TEST(Buitenwereld, FreeSpaceIsThatOfTheDiskWhereTheFileWillCome)
{
    const Buitenwereld echt;
    EXPECT_GT(echt.vrijeRuimte(testmap()), 0);
    // Neither folder exists yet, so the answer has to come from a part of the path that does.
    EXPECT_GT(echt.vrijeRuimte(testmap() + u"nog/niet/x.kwsb"_s), 0);
    EXPECT_EQ(echt.vrijeRuimte({}), -1);
}

TEST(Buitenwereld, CountsLivingCopiesOnly)
{
    const Programmakopieen deze;
    EXPECT_EQ(deze.aantal(), 1);
    // Declared outside the lambda, so that the copy lives on in the other process until that is
    // killed.
    std::unique_ptr<Programmakopieen> andere;
    AnderProces ander([&] { andere = std::make_unique<Programmakopieen>(); });
    EXPECT_EQ(deze.aantal(), 2);
    ander.vermoord();
    EXPECT_EQ(deze.aantal(), 1);
}

TEST(Testomgeving, UnexpectedMessageFailsTheTest)
{
    EXPECT_NONFATAL_FAILURE(toonFout(u"onverwacht"_s), "unexpected message: onverwacht");
    meldingscript().verwacht(u"zeker"_s, 6);
    EXPECT_EQ(stelVraag(u"Weet u het zeker?"_s), Antwoord::ja);
    EXPECT_NONFATAL_FAILURE(EXPECT_EQ(stelVraag(u"Nog iets?"_s), Antwoord::nee), "unexpected message: Nog iets?");
}

TEST(Testomgeving, PowerCutStopsEveryChange)
{
    const QByteArray pad = (testmap() + u"x"_s).toUtf8();
    // Two changes succeed: the open that creates the file and the write of "a". The write of "b"
    // is the third and is refused, and only then does isUitgevallen() turn true.
    Stroomuitval uitval(2);
    Buitenwereld& wereld = buitenwereld();
    const int fd = wereld.openBestand(pad, O_CREAT | O_WRONLY, 0600);
    EXPECT_EQ(wereld.schrijf(fd, "a", 1), 1);
    EXPECT_FALSE(uitval.isUitgevallen());
    EXPECT_EQ(wereld.schrijf(fd, "b", 1), -1);
    EXPECT_TRUE(uitval.isUitgevallen());
    EXPECT_EQ(wereld.kapAf(fd, 0), -1);
    EXPECT_EQ(wereld.hernoem(pad, pad + "2", true), -1);
    EXPECT_EQ(wereld.verwijder(pad), -1);
    EXPECT_EQ(wereld.maakMap(pad + "map"), -1);
    EXPECT_EQ(wereld.zetRechten(pad, 0700), -1);
    EXPECT_EQ(QFileInfo(testmap() + u"x"_s).size(), 1);
    ::close(fd);
}
