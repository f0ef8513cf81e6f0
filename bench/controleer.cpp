// Runs every data check but the marking as deceased on a tree: controleer TREE
// With a place it measures text maintenance instead, and saves nothing: controleer TREE PLACE NEWNAME
#include "check/controleAllePersonen.h"
#include "check/overzichten.h"
#include "database/clsDatabase.h"
#include "meting.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include "storage/clsBestandMetTekstrecords.h"
#include <QElapsedTimer>
#include <QFileInfo>
#include <QGuiApplication>
#include <cstdio>

namespace
{
// Runs the work once and answers the wall time in seconds. The clock counts whole milliseconds, so
// 1234 becomes 1.234 and work shorter than one millisecond gives 0.
template <class Werk> double seconden(Werk werk)
{
    QElapsedTimer klok;
    klok.start();
    werk();
    return double(klok.elapsed()) / 1000;
}

void controleer(ClsDatabase& boom)
{
    // This is a reference into the program-wide settings, so the switches set here stay as they
    // are until the process ends.
    auto& c = NsProgrammaSettings::Check;
    for (auto* keuze : {&c.NoRelation, &c.Double, &c.Loop, &c.Database, &c.Age, &c.Gender, &c.Stillborn, &c.DateOrder,
                        &c.Person, &c.Partner, &c.Child, &c.Parent, &c.Fact, &c.Excluded, &c.DoubleMaterial})
        *keuze = true;
    c.Mark = false;
    ControleAllePersonen controle(boom);
    // Set before voerUit, so that each finding is printed as it comes in; that printing is
    // therefore part of the measured time.
    controle.opBevinding = [](const QString& regel) { std::puts(regel.trimmed().remove(u'\r').toUtf8().constData()); };
    const double duur = seconden([&] { controle.voerUit(); });
    std::printf("bevindingen: %zu\nseconden: %.2f\n", controle.regels.size(), duur);
}

void vervangPlaats(ClsDatabase& boom, const QString& oud, const QString& nieuw)
{
    Tekstonderhoud plaatsen(boom, kbPlaats);
    // The id is looked up once, outside the measurements, and serves both the search and the
    // rename.
    const std::uint32_t id = plaatsen.lijst.zoekTekst(oud);
    std::printf("zoeken: %.2f\n", seconden([&] { plaatsen.vulResultaat(id); }));
    std::printf("totaaloverzicht: %.2f\n",
                seconden([&] { Overzichten::personenPerTekst(plaatsen, {}, 0, plaatsen.lijst.aantal()); }));
    // The rename comes last, so that the two measurements above see the tree as it was opened.
    std::printf("vervangen: %.2f\n", seconden([&] { plaatsen.wijzigTekst(id, nieuw); }));
}
} // namespace

int main(int argc, char** argv)
{
    // Qt reads this variable when the application object is made, so it has to be set before the
    // next line.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication toepassing(argc, argv);
    const QStringList argumenten = QGuiApplication::arguments();
    // The program name counts too: 2 is a tree alone, 4 is a tree with a place and a new name. A
    // place without a new name, 3, is refused.
    if (argumenten.size() != 2 && argumenten.size() != 4) {
        std::fputs("gebruik: controleer STAMBOOM [PLAATS NIEUWE-NAAM]\n", stderr);
        return 2;
    }
    zetStandaardinstellingen();
    try {
        ClsDatabase boom(QFileInfo(argumenten[1]).absoluteFilePath());
        Database = &boom;
        if (!boom.openStamboombestand(false))
            return 1;
        argumenten.size() == 2 ? controleer(boom) : vervangPlaats(boom, argumenten[2], argumenten[3]);
    } catch (const std::exception& fout) {
        std::fprintf(stderr, "%s\n", fout.what());
        return 1;
    }
    return 0;
}
