/*
 * Gives each test a folder, a world and a message script of its own, and can cut off writing to
 * disk at a chosen moment. bereidTestprocesVoor() sets the process up, Testomgeving then registers
 * a listener, and that listener renews the shared objects before a test and checks the script
 * after it. Stroomuitval puts itself in the place of the test's world and counts each change
 * before letting it through.
 */
#include "testomgeving.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QDir>
#include <QLocale>
#include <QStorageInfo>
#include <cerrno>
#include <clocale>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace
{
std::unique_ptr<QTemporaryDir> map;
std::unique_ptr<Testwereld> wereld;
// Holds on to the world it was given, so it is dropped before `wereld` is replaced.
std::unique_ptr<Buitenwereldwissel> wissel;
Meldingscript script;

// As after a first start. Folders that are set would be taken as the new defaults.
void standaardInstellingen()
{
    for (Instellingen::Tekst* map :
         {&PreferencesReportPath.Report, &PreferencesReportPath.ReportAndPlugin, &PreferencesBackup.BackupFolder})
        *map = QString();
    NsProgrammaSettings::Debugger.FileHistory.clear();
    NsProgrammaSettings::leesIni({});
    // The new folder has no such file. This needs `map`, so the folder must have been made first.
    NsInstellingen::leesIni(testmap() + QStringLiteral("geen.ini"));
}

// A test that lets the disk fail at write after write makes and deletes thousands of files, and on a real disk it
// spends most of its time waiting. It has "Storing" in its name, and gets a folder in memory where there is room for
// one.
QString ouderVanTestmap(const ::testing::TestInfo& test)
{
    // 32 MiB, or 33,554,432 bytes.
    constexpr qint64 ruimGenoeg = 32 << 20;
    const QString geheugen = QStringLiteral("/dev/shm");
    // The names of suite and test are joined, so the word may stand in either.
    const bool isStoring = (QByteArray(test.test_suite_name()) + test.name()).contains("Storing");
    return isStoring && QFileInfo(geheugen).isWritable() && QStorageInfo(geheugen).bytesAvailable() > ruimGenoeg
               ? geheugen
               : QDir::tempPath();
}

// Google Test calls the start before it builds the fixture and the end after it has destroyed it.
// A tree that is a member of a fixture therefore finds its folder ready and is closed before the
// folder goes.
class PerTest : public ::testing::EmptyTestEventListener
{
    void OnTestStart(const ::testing::TestInfo& test) override
    {
        wissel.reset();
        map = std::make_unique<QTemporaryDir>(ouderVanTestmap(test) + QStringLiteral("/kw-XXXXXX"));
        wereld = std::make_unique<Testwereld>();
        wereld->map = map->path();
        for (const char* sub : {"programma", "documenten", "looptijd"})
            QDir(map->path()).mkpath(QString::fromLatin1(sub));
        wissel = std::make_unique<Buitenwereldwissel>(*wereld);
        // leeg() drops only the answers that are waiting; the messages seen are a list apart.
        script.leeg();
        script.gezien.clear();
        zetMeldingen(&script);
        Privacystatus::zet(pfsNietToepassen);
        standaardInstellingen();
    }
    void OnTestEnd(const ::testing::TestInfo&) override
    {
        // An answer that nobody asked for stays in the script and shows up here.
        if (!script.isLeeg())
            ADD_FAILURE() << "an expected message did not come";
        wissel.reset();
        map.reset();
    }
};
} // namespace

void bereidTestprocesVoor()
{
    // Static, because the folder must last as long as the process: the variables below point into
    // it.
    static const QTemporaryDir looptijd;
    // Qt reads its platform when the application object is built, so this has no effect later. A
    // value in KWISTEL_TESTSCHERM leaves the platform as the environment has it.
    if (qEnvironmentVariableIsEmpty("KWISTEL_TESTSCHERM")) { // the smallest screen that the program is made for
        QFile scherm(looptijd.filePath(QStringLiteral("scherm.json")));
        scherm.open(QIODevice::WriteOnly);
        scherm.write(R"({"windowFrameMargins": false, "screens": [{"name": "klein", "width": 1366, "height": 768,
                         "logicalDpi": 96, "logicalBaseDpi": 96, "dpr": 1}]})");
        qputenv("QT_QPA_PLATFORM", "offscreen:configfile=" + scherm.fileName().toUtf8());
    }
    qputenv("XDG_RUNTIME_DIR", looptijd.path().toUtf8());
    // Fixed, so that local times come out the same on each computer.
    qputenv("TZ", "Europe/Amsterdam");
    QLocale::setDefault(QLocale(QLocale::Dutch, QLocale::Netherlands));
}

void Testomgeving::SetUp()
{
    // A Qt application takes over the number format of the environment. With a decimal comma, C
    // functions such as strtod would read "3.5" as 3. The listener added below belongs to Google
    // Test from then on.
    std::setlocale(LC_NUMERIC, "C");
    ::testing::UnitTest::GetInstance()->listeners().Append(new PerTest);
}

Testwereld& testwereld()
{
    return *wereld;
}
QString testmap()
{
    // Usable only during a test, as the end of a test empties `map`.
    return map->path() + QLatin1Char('/');
}
QString testgegevens()
{
    return QStringLiteral(TESTGEGEVENS);
}
Meldingscript& meldingscript()
{
    return script;
}

IMeldingen::Antwoord Meldingscript::toon(const Vraag& vraag)
{
    // Only the first waiting answer is compared, so the order of the script counts. A scripted
    // backup question is answered from the script and does not reach the exception below.
    const bool verwacht = !stappen.empty() && vraag.text.contains(stappen.front().deel);
    if (!verwacht && vraag.text == u"Veiligheidskopie maken?")
        return {}; // asked whenever a tree is closed after a save; only the tests of backups care
    gezien << vraag.text;
    if (!verwacht) {
        // The waiting answer is not used up by a message that does not fit it.
        ADD_FAILURE() << "unexpected message: " << vraag.text.toStdString();
        return {vraag.metAnnuleer ? 2 : 7, false};
    }
    // A copy, as pop_front() destroys the original.
    const Antwoord antwoord = stappen.front().antwoord;
    stappen.pop_front();
    return antwoord;
}

void Meldingscript::verwacht(const QString& deelVanText, int resultaat, bool onthouden)
{
    stappen.push_back({deelVanText, {resultaat, onthouden}});
}

Stroomuitval::Stroomuitval(qint64 na, Telling telling) : grens(na), soort(telling)
{
    // Takes over clock, folder and other values of the test's world as they are now. testwereld()
    // still gives the original, so later changes there do not arrive here.
    static_cast<Testwereld&>(*this) = testwereld();
    wissel = std::make_unique<Buitenwereldwissel>(*this);
}

Stroomuitval::~Stroomuitval()
{
    for (const auto& [bestand, stand] : geschreven) {
        struct stat info {
        };
        // Only after a cut. With 100 bytes flushed and 40 written since, the file goes back to
        // 100. These are direct system calls, which the counter does not refuse.
        if (uit && ::fstat(stand.fd, &info) == 0 && info.st_size > stand.vast) {
            EXPECT_EQ(::ftruncate(stand.fd, stand.vast), 0);
        }
        ::close(stand.fd);
    }
}

// Notes how much of a file is surely on disk.
void Stroomuitval::onthoudVast(int fd, bool schrijft)
{
    struct stat info {
    };
    if (!streng || ::fstat(fd, &info) != 0 || !S_ISREG(info.st_mode))
        return;
    // Device and inode name the file, so it stays the same entry after a rename or a second
    // opening.
    Geschreven& stand = geschreven[{info.st_dev, info.st_ino}];
    if (stand.fd < 0) {
        // Opens the same file once more through its descriptor, without needing its path.
        stand.fd = ::open(("/proc/self/fd/" + std::to_string(fd)).c_str(), O_WRONLY | O_CLOEXEC);
        // What was there at first sight counts as stored. schrijf() therefore calls this before it
        // writes.
        stand.vast = info.st_size;
    }
    if (!schrijft)
        stand.vast = info.st_size;
}

bool Stroomuitval::mag(qint64 aantalBytes)
{
    // With a limit of 2 calls, the first two pass and the third gives 2 + 1 > 2 and is refused, as
    // is each later one. When bytes are counted, other changes weigh 0 and pass until a write has
    // gone over the limit.
    if (uit || teller + (soort == bytes ? aantalBytes : 1) > grens) {
        uit = true;
        errno = EIO;
        return false;
    }
    teller += soort == bytes ? aantalBytes : 1;
    return true;
}

int Stroomuitval::openBestand(const QByteArray& pad, int vlaggen, int rechten)
{
    // Opening counts as a change only when it may create or empty a file; plain reading goes on
    // after the cut.
    if ((vlaggen & (O_CREAT | O_TRUNC)) && !mag())
        return -1;
    return Buitenwereld::openBestand(pad, vlaggen, rechten);
}

qint64 Stroomuitval::schrijf(int fd, const void* inhoud, qint64 aantal)
{
    onthoudVast(fd, true);
    if (uit || soort == aanroepen)
        return mag() ? Buitenwereld::schrijf(fd, inhoud, aantal) : -1;
    // The last write before the cut arrives in part.
    const qint64 deel = std::min(aantal, grens - teller);
    // With a limit of 10 and 7 counted, a write of 5 puts 3 bytes on disk. mag(5) then finds 12 >
    // 10, and the caller gets -1.
    if (deel > 0)
        Buitenwereld::schrijf(fd, inhoud, deel);
    return mag(aantal) ? aantal : -1;
}

int Stroomuitval::kapAf(int fd, qint64 grootte)
{
    return mag() ? Buitenwereld::kapAf(fd, grootte) : -1;
}
int Stroomuitval::naarSchijf(int fd)
{
    if (!mag())
        return -1;
    // Nothing is really flushed; the present size is noted as stored.
    onthoudVast(fd, false);
    return 0;
}
int Stroomuitval::hernoem(const QByteArray& oud, const QByteArray& nieuw, bool vervang)
{
    return mag() ? Buitenwereld::hernoem(oud, nieuw, vervang) : -1;
}
int Stroomuitval::verwijder(const QByteArray& pad)
{
    return mag() ? Buitenwereld::verwijder(pad) : -1;
}
int Stroomuitval::maakMap(const QByteArray& pad)
{
    return mag() ? Buitenwereld::maakMap(pad) : -1;
}
int Stroomuitval::verwijderMap(const QByteArray& pad)
{
    return mag() ? Buitenwereld::verwijderMap(pad) : -1;
}
int Stroomuitval::zetRechten(const QByteArray& pad, unsigned rechten)
{
    return mag() ? Buitenwereld::zetRechten(pad, rechten) : -1;
}
