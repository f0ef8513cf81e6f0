// Queues everybody for online matching and times what a window asks of that queue: onlinewachtrij TREE
// Nothing is sent and nothing is saved.
#include "database/recordbestanden.h"
#include "meting.h"
#include "online/clsOnlineMatching.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QElapsedTimer>
#include <QFileInfo>
#include <QGuiApplication>
#include <cstdio>

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication toepassing(argc, argv);
    if (argc != 2) {
        std::fputs("gebruik: onlinewachtrij STAMBOOM\n", stderr);
        return 2;
    }
    zetStandaardinstellingen();
    // These switches are set after the defaults, which could otherwise turn them back.
    onlineSchakelaar = true;
    PreferencesOnlineServices.UseOnlineServices = true;
    PreferencesOnlineServices.UseMyHeritage = true;
    PreferencesOnlineServices.PrivacyFilter = false;
    ClsDatabase stamboom(QFileInfo(QString::fromLocal8Bit(argv[1])).absoluteFilePath());
    Database = &stamboom;
    if (!stamboom.openStamboombestand(false))
        return 1;
    ClsOnlineMatching matching;
    matching.onlineDienstenInstellen();

    const std::vector<std::uint32_t> ids = stamboom.personenlijst.alleIds();
    // Does the work for the ids from van up to but not including tot. The answer is cut down to
    // whole microseconds: 900 persons in 4,500,000 nanoseconds give 5. An empty range is divided
    // by 1 instead of 0.
    const auto meet = [&](const char* wat, std::size_t van, std::size_t tot, const auto& werk) {
        QElapsedTimer klok;
        klok.start();
        for (std::size_t i = van; i < tot; ++i)
            werk(ids[i]);
        std::printf("%s: %lld microseconden per persoon\n", wat,
                    klok.nsecsElapsed() / 1000 / qint64(std::max<std::size_t>(tot - van, 1)));
    };
    const auto voegToe = [&](std::uint32_t id) { stamboom.voegOnlineVerzoekToe(id, orGewijzigd, ovZelf); };
    // The first 100 persons are kept apart for the measurement on disk. With 1000 persons, 900 are
    // added in memory first and the other 100 then meet a queue that is already long. A tree of
    // 100 or fewer leaves the first measurement empty.
    const std::size_t laatste = std::min<std::size_t>(ids.size(), 100);
    stamboom.zetBestandsmodus(ClsBestandbasis::inGeheugen, false);
    meet("toevoegen, bestanden in het geheugen", laatste, ids.size(), voegToe);
    stamboom.zetBestandsmodus(ClsBestandbasis::opSchijf, true);
    meet("toevoegen aan de volle wachtrij, op schijf", 0, laatste, voegToe);
    // These persons from the middle are in the queue already, so adding them again measures a
    // move. With 1000 persons they are places 500 to 549.
    meet("naar achteren verplaatsen", ids.size() / 2, ids.size() / 2 + laatste / 2, voegToe);
    // The found place is not used; only the time of looking it up counts.
    meet("positie zoeken", 0, ids.size(), [&](std::uint32_t id) { stamboom.positieInOnlineWachtrij(id); });
    std::printf("in de wachtrij: %zu\n", matching.wachtrij.aantal());
}
