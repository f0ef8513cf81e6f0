// Maintains a tree without a window, and saves it: onderhoud TREE opschonen|repareren|kopie ARCHIVE|terug ARCHIVE
#include "database/clsDatabase.h"
#include "database/conversie.h"
#include "maintenance/clsConversieNaar8.h"
#include "maintenance/clsThreadBestandherstel.h"
#include "maintenance/clsThreadBestandreparatie.h"
#include "maintenance/clsThreadVeiligheidskopie.h"
#include "maintenance/terugzetten.h"
#include "meting.h"
#include "platform/uitzondering.h"
#include "services/nsBestand.h"
#include "services/nsKwistel.h"
#include "settings/nsInstellingen.h"
#include "settings/nsProgrammaInstellingen.h"
#include <QElapsedTimer>
#include <QGuiApplication>
#include <cstdio>

namespace
{
QElapsedTimer klok; // runs from the moment the tree is open

void toon(const QString& regel)
{
    std::puts(regel.toUtf8().constData());
}

// The clock starts again even when opening fails. Database then stays set, and main closes it.
bool open(const QString& pad)
{
    Database = new ClsDatabase(pad);
    const bool gelukt = Database->openStamboombestand();
    klok.restart();
    return gelukt;
}

// Opens the tree, lets one of two maintenance threads work on it and saves only when that thread
// did not fail. An incomplete tree is refused beforehand.
bool herstel(const QString& pad, bool opschonen)
{
    if (!open(pad) || Database->onvolledig)
        return false;
    // Checked before the thread is made, so a badly saved tree is left as it is.
    if (!Database->controleerBestandsgroottes()) {
        std::fputs("Dit bestand is de vorige keer niet goed opgeslagen.\n", stderr);
        return false;
    }
    std::unique_ptr<ClsThreadOnderhoud> thread;
    if (opschonen)
        thread = std::make_unique<ClsThreadBestandherstel>(*Database, nullptr, false);
    else
        thread = std::make_unique<ClsThreadBestandreparatie>(*Database, nullptr);
    thread->opLog = toon;
    // The program is in read-only mode while the thread works. Afterwards the mode follows
    // onvolledig, which the work may have changed, and this has to be done before the tree is
    // saved.
    alleenLezenModus = true;
    thread->wacht();
    alleenLezenModus = Database->onvolledig;
    return !thread->isMislukt() && Database->bewaar();
}

bool kopie(const QString& pad, const QString& archief)
{
    // The tree is saved first; when that fails, no copy is made.
    if (!open(pad) || !Database->bewaar())
        return false;
    toon(QStringLiteral("Veiligheidskopie maken"));
    ClsThreadVeiligheidskopie thread(*Database, archief, PreferencesBackup.Files);
    thread.wacht();
    // Finishing comes after the thread is done and before its result is asked.
    thread.rondAf();
    if (thread.isGelukt())
        toon(QStringLiteral("Handmatige veiligheidskopie maken gereed"));
    return thread.isGelukt();
}

// Media, when the archive holds any, come in the folder "Materiaal" beside the tree.
bool terug(const QString& pad, const QString& archief)
{
    Terugzetting opdracht{archief, pad, NsBestand::mapUitPad(pad) + QStringLiteral("Materiaal/"), true,
                          bevatMateriaal(archief)};
    // Both checks come before anything is put back, so a refusal leaves the tree and its folder
    // alone.
    if (!kanTerugzetten(opdracht) || !ruimteVoorTerugzetten(opdracht))
        return false;
    const QStringList overgeslagen = veiligheidskopieTerugzetten(opdracht, toon);
    Database = new ClsDatabase(pad);
    // Even when files were skipped the tree is opened and saved, but the command then counts as
    // failed.
    return Database->openStamboombestand() && bewaarTeruggezet(*Database, opdracht) && overgeslagen.isEmpty();
}

// Empty when the arguments name no command.
std::optional<bool> voerUit(const QStringList& argumenten)
{
    // The program name is already gone, so place 0 is the tree and place 1 the command. value()
    // gives an empty text when there is no second argument.
    const QString opdracht = argumenten.value(1);
    if (argumenten.size() == 2 && (opdracht == u"opschonen" || opdracht == u"repareren"))
        return herstel(argumenten[0], opdracht == u"opschonen");
    if (argumenten.size() == 3 && (opdracht == u"kopie" || opdracht == u"terug"))
        return (opdracht == u"kopie" ? kopie : terug)(NsBestand::volledigPad(argumenten[0]),
                                                      NsBestand::volledigPad(argumenten[2]));
    return {};
}
} // namespace

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication toepassing(argc, argv);
    zetStandaardinstellingen();
    // This has to be in place before voerUit, which opens the tree.
    converteerOudeStamboom = [](const QString& pad) { return ClsConversieNaar8(pad, nullptr).Execute(); };
    // open() starts this clock again, but terug does not use open(), so its time counts from here
    // and includes putting the files back.
    klok.start();
    // Starts as false and not as empty: after an exception the exit code is then 1, and the usage
    // text with code 2 stays for arguments that name no command.
    std::optional<bool> gelukt = false;
    try {
        gelukt = voerUit(QCoreApplication::arguments().mid(1));
    } catch (const Exception& fout) {
        std::fprintf(stderr, "%s\n", fout.what());
    }
    if (!gelukt.has_value()) {
        std::fputs("gebruik: onderhoud STAMBOOM opschonen|repareren|kopie ARCHIEF|terug ARCHIEF\n", stderr);
        return 2;
    }
    std::printf("seconden: %.2f\n", double(klok.elapsed()) / 1000);
    // Closing comes after the time was printed and is not part of it.
    sluitOpenStamboom();
    return *gelukt ? 0 : 1;
}
