// Runs a report template without a window: sjabloonrun TREE TEMPLATE PERSON-ID OUTFOLDER [--privacy]
// The log goes to the standard output, time and memory to the standard error. Dialogs keep their defaults.
#include "database/clsDatabase.h"
#include "meting.h"
#include "reports/clsThreadRapport.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QDir>
#include <QElapsedTimer>
#include <QGuiApplication>
#include <cstdio>
#include <sys/resource.h>

namespace
{
// The log has the standard output to itself: information joins the errors on the standard error,
// where draai also writes its figures.
class Terminal : public IRapportvenster
{
    void toonUitvoer(const QString& tekst) override { std::fputs(tekst.toUtf8().constData(), stdout); }
    void toonFout(const QString& tekst) override { std::fprintf(stderr, "%s\n", tekst.toUtf8().constData()); }
    void toonInformatie(const QString& tekst) override { toonFout(tekst); }
};

QString volledig(const char* pad)
{
    // A relative path is taken from the current directory. A slash at its end is dropped, so that
    // main can add one itself: "uit" and "uit/" both end as ".../uit/".
    return QDir::cleanPath(QDir().absoluteFilePath(QString::fromLocal8Bit(pad)));
}

int faal(const char* reden)
{
    std::fprintf(stderr, "%s\n", reden);
    return 1;
}

int draai(RapportLoop& loop, int privacy)
{
    Terminal terminal;
    ClsThreadRapport thread(loop, *Database, terminal);
    // The status is kept per thread number, so the thread object has to exist first, and it is set
    // before the wait for the report begins.
    Privacystatus::zetVan(thread.threadId(), privacy);
    QElapsedTimer klok;
    klok.start();
    thread.wacht();
    rusage verbruik{};
    ::getrusage(RUSAGE_SELF, &verbruik);
    // Linux gives ru_maxrss in kilobytes, so 204800 prints as 200. It is the peak of the whole
    // process, opening the tree included, while the seconds cover only the wait.
    std::fprintf(stderr, "seconden: %.2f\ngeheugen: %ld\n", double(klok.elapsed()) / 1000, verbruik.ru_maxrss / 1024);
    return loop.rapportStatus == rsKlaar ? 0 : 1;
}
} // namespace

int main(int argc, char** argv)
{
    // Qt picks its platform when the application object is made, so this has to come before it.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication toepassing(argc, argv);
    // The count is tested first, so argv[5] is read only if it is there. A fifth argument other
    // than --privacy leads to the usage text.
    const bool privacy = argc == 6 && qstrcmp(argv[5], "--privacy") == 0;
    if (argc != 5 && !privacy)
        return faal("gebruik: sjabloonrun STAMBOOM SJABLOON PERSOON-ID UITVOERMAP [--privacy]");
    zetStandaardinstellingen();

    RapportLoop loop;
    loop.rapportSjabloonnaam = volledig(argv[2]);
    loop.rapportUitvoermap = volledig(argv[4]) + u'/';
    PreferencesReportPath.Report = loop.rapportUitvoermap; // a folder that the template names lies in it too
    if (!QDir().mkpath(loop.rapportUitvoermap))
        return faal("de uitvoermap kan niet gemaakt worden");

    // Database is a bare pointer; boom owns the tree and lives until main returns, which is after
    // draai has finished with the report.
    const auto boom = std::make_unique<ClsDatabase>(volledig(argv[1]));
    Database = boom.get();
    if (!boom->openStamboombestand(false))
        return faal("de stamboom kan niet geopend worden");
    // An argument that is no number becomes 0 here. The list gets exactly one person, so front()
    // below has something to return.
    loop.rapportPersonen = {boom->geefPersoon(QByteArray(argv[3]).toUInt())};
    if (loop.rapportPersonen.front().idGet() == 0)
        return faal("die persoon bestaat niet");
    return draai(loop, privacy ? pfsToepassen : pfsNietToepassen);
}
