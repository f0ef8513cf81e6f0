/*
 * Gives a maintenance run its frame: claim the record files, keep the state of the tree, do the
 * steps, then drop that state or bring it back. The claim is `eigenaarThreadId`, which the
 * constructor sets to the worker, `wijzigOpHoofdthread` lends to the main thread, and `voerUit` or
 * the destructor gives up. The helpers at the end turn a false answer into an exception, which
 * `voerUit` catches. Calls to the window go through `synchroniseer`.
 */
#include "maintenance/clsThreadOnderhoud.h"
#include "database/clsDatabase.h"
#include "database/clsPersonenLijst.h"
#include "platform/diagnose.h"
#include "platform/metreden.h"
#include "platform/uitzondering.h"
#include "services/clsVertaler.h"
#include "services/logboek.h"
#include "services/meldingen.h"
#include "services/nsKwistel.h"
#include "storage/clsBestandMetDatarecords.h"
#include "storage/clsBestandMetIndexrecords.h"
#include <QScopeGuard>

using namespace Qt::StringLiterals;

ClsThreadOnderhoud::ClsThreadOnderhoud(const QString& naam, ClsDatabase& stamboom, IHerstelvenster* toon,
                                       int aantalStappen)
    : ClsThread(naam), boom(stamboom), venster(toon), totaalMaximum(aantalStappen)
{
    eigenaarThreadId = threadId();
}

ClsThreadOnderhoud::~ClsThreadOnderhoud()
{
    geefEigendomOp(); // when it never ran
}

// The system gives the ids of threads out again.
void ClsThreadOnderhoud::geefEigendomOp()
{
    // A failed exchange writes the value it found into its first argument, which is why that is a
    // local copy. If another thread owns the files by now, its claim stays.
    std::uint32_t eigen = threadId();
    eigenaarThreadId.compare_exchange_strong(eigen, 0);
}

void ClsThreadOnderhoud::voerUit(const std::function<void()>& stappen, bool metTerugweg, const QString& plaats,
                                 const QString& foutkop)
{
    const Privacystatus::Wacht alles(pfsNietToepassen);
    bool standOnthouden = false, gestopt = false;
    try {
        // An exception from here, or from the failed keeping below, finds `standOnthouden` still
        // false, so the catch restores nothing.
        if (boom.onvolledig) // what was not read would look unused, and be deleted
            throw Exception(ClsVertaler::vertaal(u"De stamboom is niet volledig gelezen."_s));
        if (metTerugweg) {
            int reden = 0;
            wijzigOpHoofdthread([&] {
                standOnthouden = boom.onthoudStand();
                reden = errno; // each thread has its own
            });
            if (!standOnthouden)
                throw Exception(metReden(ClsVertaler::vertaal(u"Er kan niet op de schijf geschreven worden. Controleer "
                                                              "of de schijf vol is."_s),
                                         reden));
        }
        stappen();
        // A stopped run comes here too: its finished steps stay, and the kept state is dropped
        // just as after a full run.
        gestopt = moetStoppen();
        if (standOnthouden)
            synchroniseer([&] { boom.vergeetStand(); });
    } catch (const std::exception& fout) {
        Diagnose::uitzondering(plaats, fout);
        onthoudFout(fout);
        gestopt = moetStoppen(); // reading the tree anew asks every worker to end, this one too
        if (standOnthouden)
            synchroniseer([&] {
                // Other workers on the tree are told to stop before the state beneath them is put
                // back.
                stopAlle(Bereik::stamboom);
                boom.herstelStand();
            });
    }
    // Done after success, stop and failure alike, and before the error message, so the claim
    // doesn't last while that is shown.
    geefEigendomOp();
    // Asks the flag and not the catch, because `onthoudFout` can also be called for a failure that
    // let the run go on. A run with a way back reports its failure even after a stop.
    if (mislukt && (metTerugweg || !gestopt)) // nobody waits for the word of a check that was called off
        toonFout(ClsVertaler::vertaal(foutkop) + u"\r\n\r\n"_s + eersteFout + u"\r\n\r\n"_s +
                 ClsVertaler::vertaal(u"Herstart Kwistel om het probleem op te lossen. Zet een recente "
                                      "veiligheidskopie terug als het probleem zich dan nog steeds voordoet."_s));
    if (!gestopt)
        syncGereed();
}

void ClsThreadOnderhoud::onthoudFout(const std::exception& fout)
{
    log(u"[FOUT] "_s + QString::fromUtf8(fout.what()));
    // `exchange` answers the old value, so later failures are logged but leave the first message
    // in place.
    if (!mislukt.exchange(true))
        eersteFout = QString::fromUtf8(fout.what());
}

void ClsThreadOnderhoud::log(const QString& regel) const
{
    Logboek::schrijfLogregel(regel);
    if (opLog)
        opLog(regel);
}

void ClsThreadOnderhoud::logHersteld(const QString& regel, std::size_t aantal)
{
    hersteld += aantal;
    log(regel);
}

// ---- the window

void ClsThreadOnderhoud::beginStap(const QString& label, std::size_t maximum)
{
    bestandMaximum = maximum;
    // An empty time lies far enough back to let the first position past the 50 ms limit.
    laatstGetoond = {};
    syncBestandsnaam(label);
    syncVoortgangBestand(0);
}

void ClsThreadOnderhoud::syncBestandsnaam(const QString& label)
{
    if (venster)
        synchroniseer([&] { venster->toonBestandsnaam(ClsVertaler::vertaal(label)); });
}

void ClsThreadOnderhoud::syncVoortgangBestand(std::size_t positie)
{
    if (!venster)
        return;
    const auto nu = std::chrono::steady_clock::now();
    // The last position passes whatever the time, so a step that reaches its maximum ends with a
    // full bar.
    if (positie != bestandMaximum && nu - laatstGetoond < std::chrono::milliseconds(50))
        return;
    synchroniseer([&] { venster->toonVoortgangBestand(int(std::min(positie, bestandMaximum)), int(bestandMaximum)); });
    // Read again after the call, so the 50 ms begin when the window is done.
    laatstGetoond = std::chrono::steady_clock::now();
}

void ClsThreadOnderhoud::syncVoortgangTotaal(int stappen)
{
    totaalPositie += stappen;
    if (venster)
        synchroniseer([&] { venster->toonVoortgangTotaal(totaalPositie, totaalMaximum); });
}

void ClsThreadOnderhoud::syncStopUit()
{
    if (venster)
        synchroniseer([&] { venster->zetStopAan(false); });
}

void ClsThreadOnderhoud::syncStopAan()
{
    if (venster)
        synchroniseer([&] { venster->zetStopAan(true); });
}

void ClsThreadOnderhoud::syncGereed()
{
    if (venster)
        synchroniseer([&] {
            venster->toonVoortgangBestand(100, 100);
            venster->toonVoortgangTotaal(100, 100);
            venster->toonGereed();
        });
}

// ---- the tree

void ClsThreadOnderhoud::wijzigOpHoofdthread(const std::function<void()>& werk)
{
    synchroniseer([&] {
        const Privacystatus::Wacht alles(pfsNietToepassen);
        const std::uint32_t eigenaar = eigenaarThreadId.exchange(huidigeThreadId());
        // Puts the earlier owner back even when `werk` raises; otherwise the worker would go on
        // without its claim on the files.
        const auto terug = qScopeGuard([&] { eigenaarThreadId = eigenaar; });
        werk();
    });
}

void ClsThreadOnderhoud::eisGeschreven(bool gelukt, const QString& weergavenaam, int reden)
{
    if (!gelukt)
        throw Exception(metReden(u"Schrijven van record niet gelukt voor "_s + weergavenaam, reden));
}

void ClsThreadOnderhoud::eisGeschreven(bool gelukt, const ClsIndexbestand& index)
{
    eisGeschreven(gelukt, index.weergavenaam, index.schrijffout());
}

void ClsThreadOnderhoud::verwijderRecord(ClsDatabestand& bestand, std::uint32_t nummer, bool markeerGewijzigd)
{
    eisGeschreven(bestand.verwijderRecordUitDatabestand(nummer, markeerGewijzigd), bestand.weergavenaam);
}

// Id 0 is refused before the list is asked, since the list can hold such a person until
// `controleerPersonen` has removed it.
bool ClsThreadOnderhoud::bestaatPersoon(std::uint32_t id) const
{
    return id != 0 && boom.personenlijst.bevat(id);
}
