/*
 * Tests the log file and the log window together. The file is UTF-16 with a byte order mark, and
 * tekst() checks that form each time it reads one. The fixture catches window lines in venster and
 * puts the global logging state back afterwards. The tests cover the layout of a line, reopening,
 * files that may not be touched, writing from several threads, and failures of the disk.
 */
#include "services/logboek.h"
#include "hulp/proefbestanden.h"
#include "hulp/testomgeving.h"
#include "platform/bestandssysteem.h"
#include "platform/clsThread.h"
#include "platform/stroom.h"
#include "services/nsKwistel.h"
#include <QCoreApplication>
#include <QFile>
#include <QRegularExpression>
#include <thread>

namespace
{
QString tekst(const QString& pad)
{
    const QByteArray inhoud = leesProefbytes(pad);
    EXPECT_EQ(inhoud.left(2), QByteArray("\xFF\xFE"));
    EXPECT_EQ(inhoud.size() % 2, 0);
    // The two bytes of the mark are skipped and so count for one character less. A log with
    // nothing but the mark gives an empty text.
    return QString::fromUtf16(reinterpret_cast<const char16_t*>(inhoud.constData() + 2), inhoud.size() / 2 - 1);
}

struct LogboekTest : testing::Test {
    LogboekTest()
    {
        versieTekst = QStringLiteral("versie 8.0");
        // The callback keeps this pointer, so the destructor has to take it away before venster
        // disappears.
        Logboek::zetVenster([this](const QString& regel) { venster << regel; });
    }
    ~LogboekTest() override
    {
        Logboek::zetVenster({});
        // The log stays open across calls, so without this the next test would go on in this one's
        // file.
        Logboek::sluitLogbestand();
        uitgebreidLoggen = false;
        eigenaarThreadId = 0;
        versieTekst.clear();
    }
    const QString pad = testmap() + QStringLiteral("Familie.log");
    QStringList venster;
};
} // namespace

TEST_F(LogboekTest, LinesReachTheFileBesideTheTree)
{
    // No log is open yet: the line is lost without an error and doesn't turn up in the file later.
    Logboek::schrijfLogregel(QStringLiteral("nergens heen"));
    Logboek::openLogbestand(pad);
    // The last part of the time is in hundredths: 60 milliseconds become 06.
    testwereld().tijd = QDateTime(QDate(2026, 6, 5), QTime(9, 8, 7, 60));
    // The %1 belongs to the message and must reach the file as it is, not be filled in as a
    // placeholder.
    Logboek::schrijfLogregel(QStringLiteral("100 %1 é"));
    // An empty line gets no time or version, just the line end.
    Logboek::schrijfLogregel({});
    const QString id = QString::asprintf("%08X", huidigeThreadId());
    // The id replaces "0x%1" as a whole, so that the %1 in the message stays.
    EXPECT_EQ(tekst(pad).toStdString(), QStringLiteral("05-06-2026 09:08:07:06 versie 8.0[0x%1]  -> 100 %1 é\r\n\r\n")
                                            .replace(QStringLiteral("0x%1"), QStringLiteral("0x") + id)
                                            .toStdString());

    // Reopening goes on at the end, also for the next opening of the tree; beginning anew does not.
    Logboek::heropenLogbestanden();
    Logboek::sluitLogbestand();
    Logboek::openLogbestand(pad);
    // Opening a second log while one is open changes nothing: the first stays in use.
    Logboek::openLogbestand(testmap() + QStringLiteral("ander.log"));
    EXPECT_EQ(Logboek::logbestandPad(), pad);
    Logboek::schrijfLogregel({});
    EXPECT_TRUE(tekst(pad).endsWith(QStringLiteral("é\r\n\r\n\r\n")));
    Logboek::leegLogbestand();
    // Emptying leaves the byte order mark, without which tekst() would fail, and keeps the log
    // open.
    EXPECT_EQ(tekst(pad), QString());
    EXPECT_TRUE(Logboek::isOpen());
}

TEST_F(LogboekTest, AFileOfAnotherKindIsLeftAlone)
{
    // The lengths are given where the content holds zero bytes, since the text would otherwise end
    // at the first one. In the last case 5 bytes become 4: half a character at the end is dropped,
    // so that whatever is added later stays aligned.
    const struct {
        QByteArray eerst, dan;
    } gevallen[] = {
        {"gewone tekst", "gewone tekst"},
        {"", "\xFF\xFE"},
        {"\xFF\xFE", "\xFF\xFE"},
        {QByteArray("\xFF\xFE"
                    "a\0b\0",
                    6),
         QByteArray("\xFF\xFE"
                    "a\0b\0",
                    6)},
        {QByteArray("\xFF\xFE"
                    "a\0b",
                    5),
         QByteArray("\xFF\xFE"
                    "a\0",
                    4)}, // cut off by a crash
    };
    for (const auto& [eerst, dan] : gevallen) {
        schrijfProefbestand(pad, eerst);
        Logboek::openLogbestand(pad);
        // Nothing is written in between, so any change comes from the opening.
        Logboek::sluitLogbestand();
        EXPECT_EQ(leesProefbytes(pad), dan);
    }
    // Nor is what a link leads to, also when there is nothing yet.
    QFile::remove(pad);
    // The link leads to a file that doesn't exist. Opening through it would create that file, so
    // the log has to stay closed.
    QFile::link(testmap() + QStringLiteral("nieuw"), pad);
    Logboek::openLogbestand(pad);
    EXPECT_FALSE(Logboek::isOpen() || QFile::exists(testmap() + QStringLiteral("nieuw")));
}

TEST_F(LogboekTest, TheWindowFollowsOnlyDetailedLoggingWithoutAnOwnerThread)
{
    Logboek::schrijfLogregel(QStringLiteral("stil"));
    uitgebreidLoggen = true;
    Logboek::schrijfLogregel(QStringLiteral("een"));
    Logboek::schrijfLogregel({});
    // While an owner thread is recorded, the window gets nothing, even with detailed logging on.
    eigenaarThreadId = 7;
    Logboek::schrijfLogregel(QStringLiteral("tijdens herstel"));
    eigenaarThreadId = 0;
    std::thread([] { Logboek::schrijfLogregel(QStringLiteral("twee")); }).join();
    // The line from the other thread is waiting for the event loop, and the empty line from before
    // doesn't come at all.
    EXPECT_EQ(venster, QStringList("een"));
    QCoreApplication::processEvents();
    EXPECT_EQ(venster, QStringList({"een", "twee"}));
}

TEST_F(LogboekTest, WorkersKeepEachOthersLinesWhole)
{
    Logboek::openLogbestand(pad);
    std::vector<std::thread> werkers;
    for (int i = 0; i < 4; ++i)
        werkers.emplace_back([i] {
            for (int j = 0; j < 200; ++j)
                Logboek::schrijfLogregel(QString(40, QChar(u'a' + i)));
        });
    for (auto& werker : werkers)
        werker.join();
    const QStringList regels = tekst(pad).split(QStringLiteral("\r\n"));
    // Four workers write 200 lines each; the split adds an empty piece after the last line end.
    ASSERT_EQ(regels.size(), 801);
    // Forty equal letters up to the end: a line in which two workers got mixed doesn't match.
    const QRegularExpression heel(QStringLiteral("  -> (a{40}|b{40}|c{40}|d{40})$"));
    for (const QString& regel : regels.first(800))
        EXPECT_TRUE(heel.match(regel).hasMatch()) << regel.toStdString();
}

TEST_F(LogboekTest, ALogThatCannotBeWrittenStopsNobody)
{
    // Keeps the file occupied for the whole test, so opening it as a log fails.
    const Bestandsstroom bezet(pad, Bestandsstroom::maken);
    Logboek::openLogbestand(pad);
    EXPECT_FALSE(Logboek::isOpen());
    Logboek::schrijfLogregel(QStringLiteral("x"));

    const QString vol = testmap() + QStringLiteral("vol.log");
    Logboek::openLogbestand(vol);
    Logboek::schrijfLogregel(QStringLiteral("past"));
    const QString eerst = tekst(vol);
    {
        // After 30 bytes the disk is full, which is less than the time alone takes in UTF-16, so
        // the line breaks off halfway.
        Stroomuitval schijf(30, Stroomuitval::bytes);
        Logboek::schrijfLogregel(QStringLiteral("past niet"));
    }
    Logboek::schrijfLogregel(QStringLiteral("past weer"));
    // What was there before the failure must still be there, and logging must work again. What is
    // left of the broken line is not checked.
    EXPECT_TRUE(tekst(vol).startsWith(eerst));
    EXPECT_TRUE(tekst(vol).endsWith(QStringLiteral("-> past weer\r\n")));
}
