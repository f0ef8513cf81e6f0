/*
 * Drives a run of a template from start to finish. startOfVervolg begins a run or lets a held one
 * go on; startLoop has the report made with this window as the one it reports to. The run then
 * delivers positions, messages, steps and output, which are ignored once debugActief is off. At a
 * stop houdVast pauses the report and fills vastgehouden, and laatLos empties it again before the
 * run goes on. Checking a folder uses the same path for one template after another, without stops,
 * and debugrunBeeindigd brings everything back to rest.
 */
#include "platform/vensters/veilig.h"
#include "reports/debugger/sFrmSjabloonDebugger.h"
#include "reports/debugger/vensters/sjabloonmemo.h"
#include "reports/vensters/logvak.h"
#include "reports/vensters/rapportstart.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/nsBestand.h"
#include "services/vensters/kiesMap.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sFrmSjabloonDebugger.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

// ---- starting and going on

void TFrmSjabloonDebugger::MitUitvoerenClick()
{
    startOfVervolg(false);
}

void TFrmSjabloonDebugger::MitStapClick()
{
    startOfVervolg(true);
}

void TFrmSjabloonDebugger::startOfVervolg(bool stap)
{
    // A run is already under way, so it only has to go on. The hold is released before the report
    // starts again, so that no name is looked up in a run that is moving.
    if (debugActief) {
        stapModus = stap;
        laatLos();
        zetDebugModus();
        toonBezig(true);
        if (rapportVenster)
            rapportVenster->start();
        return;
    }
    Sjabloonmemo* pagina = actieveMemo();
    if (!bewaarBestand(pagina) || !NsSjabloonDebugger::isSjabloon(pagina->bestandsnaam()))
        return;
    // The run reads from the disk and may include files from other pages, so those have to be
    // saved as well. Refusing or cancelling means that no run starts.
    if (isErGewijzigd() &&
        (stelVraag(ClsVertaler::vertaal(u"Wijzigingen opslaan?"_s)) != Antwoord::ja || !bewaarAlles()))
        return;
    herlaadVervangen();
    stapModus = stap;
    wisLijsten();
    functies.clear();
    zetDebugModus();
    // Has to be set before the two calls below: vergrendelPaginas takes the lock from it, and
    // startLoop drops the report when it is off.
    debugActief = true;
    vergrendelPaginas();
    if (!startLoop(pagina->bestandsnaam()))
        debugrunBeeindigd();
}

// False means that no report was made; the caller then ends the run or tries the next template.
bool TFrmSjabloonDebugger::startLoop(const QString& sjabloon)
{
    voerVeiligUit("TFrmSjabloonDebugger::startLoop",
                  [&] { NsRapportHelper::startRapport(this, persoon, sjabloon, this, false, false, false); });
    if (!debugActief) // stopped while the privacy question stood open
        rapportVenster.reset();
    if (!rapportVenster)
        return false;
    toonBezig(true);
    rapportVenster->start();
    return true;
}

void TFrmSjabloonDebugger::ActDebugUitvoerenZonderDebuggerExecute()
{
    // The null pointer takes the place of this window, so the report has no debugger to report to
    // and runs without stops.
    NsRapportHelper::startRapport(this, persoon, actieveMemo()->bestandsnaam(), nullptr, false, false, false);
}

void TFrmSjabloonDebugger::wisLijsten()
{
    meldingen.clear();
    toonMeldingen();
    statuspaneel->clear();
    for (QPlainTextEdit* vak : {ui->MemoTrace, ui->MemoUitvoer, ui->MemoFlowParser})
        vak->clear();
}

// Works out the modes from the boxes, the breakpoints and stapModus, and must be called again when
// one of those changes. With two breakpoints, the active box on and the message box off, a normal
// run can stop, so stoppenUit is false; switching the active box off makes it true. Breakpoints on
// messages don't count here, because voegMeldingToe handles their stops.
void TFrmSjabloonDebugger::zetDebugModus()
{
    const bool metBreekpunten = !breekpunten.empty() && ui->chkBreekpuntActief->isChecked() &&
                                !ui->chkBreekpuntBijMelding->isChecked() && !mapcontroleBezig;
    traceActief = stapModus && ui->chkGedetailleerdeStappen->isChecked();
    stoppenUit = !stapModus && !metBreekpunten;
    if (stapModus)
        ui->PageControl->setCurrentWidget(ui->TabStappen);
    else if (stoppenUit)
        ui->PageControl->setCurrentWidget(ui->TabMeldingen);
}

void TFrmSjabloonDebugger::toonBezig(bool beweegt)
{
    ui->CircularProgress->setRange(0, beweegt ? 0 : 1);
    ui->CircularProgress->setEnabled(beweegt);
    ui->CircularProgress->show();
}

// ---- a whole folder

void TFrmSjabloonDebugger::ActControleerMapExecute()
{
    QString map = NsProgrammaSettings::Debugger.LastChecked;
    if (NsBestand::kiesMap(this, map))
        controleerMap(map);
}

void TFrmSjabloonDebugger::controleerMap(const QString& map)
{
    NsProgrammaSettings::Debugger.LastChecked = map;
    wisLijsten();
    NsSjabloonDebugger::verzamelSjablonen(map, nogTeControleren);
    // Both flags come before zetDebugModus, which turns the line stops off for a folder check.
    mapcontroleBezig = debugActief = true;
    zetDebugModus();
    vergrendelPaginas();
    controleerVolgende();
}

void TFrmSjabloonDebugger::controleerVolgende()
{
    if (!mapcontroleBezig || rapportVenster) // the user stopped it between two templates
        return;
    // Templates for which no report starts are passed over. If the first of three fails and the
    // second starts, the third waits until rapportKlaar calls again. With nothing left the whole
    // check ends.
    while (!nogTeControleren.isEmpty())
        if (startLoop(nogTeControleren.takeFirst()))
            return;
    debugrunBeeindigd();
}

// ---- holding a run

void TFrmSjabloonDebugger::toonPositie(const ClsSjabloonDebuggerInformatie& positie)
{
    if (!debugActief || mapcontroleBezig)
        return;
    // At the end the run is held once more, so the watched names can still be looked at. The
    // progress ring is hidden afterwards because houdVast shows it.
    if (positie.einde && !ui->chkStopDebuggerAutomatisch->isChecked()) {
        houdVast(positie);
        return ui->CircularProgress->hide();
    }
    // In step mode every position is a stop. Otherwise stoppenUit is tested first, which saves
    // searching the breakpoints at each position.
    if (!stapModus && (stoppenUit || !isBreekpunt(positie.bestandsnaam, positie.regel, bpRegel)))
        return;
    houdVast(positie);
    toonLoopregel(positie);
    if (stapModus && !traceActief) {
        voegStapToe(NsBestand::bestandsnaamUitPad(positie.bestandsnaam) + u" [%1]"_s.arg(positie.regel));
        ui->PageControl->setCurrentWidget(ui->TabStappen);
    }
}

void TFrmSjabloonDebugger::voegMeldingToe(const ClsSjabloonDebuggerInformatie& melding)
{
    const QCheckBox* filter = melding.soort == msFout           ? ui->chkFouten
                              : melding.soort == msInformatie   ? ui->chkInformatie
                              : melding.soort == msWaarschuwing ? ui->chkWaarschuwingen
                                                                : nullptr;
    // A message whose box is off is dropped here, so it can't stop the run on a breakpoint either.
    // Kinds without a box are let through.
    if (!debugActief || (filter && !filter->isChecked()))
        return;
    meldingen.push_back({melding.bestandsnaam, melding.tekst.trimmed(), melding.soort, melding.regel});
    toonNieuwsStraks();
    if (!mapcontroleBezig && isBreekpunt(melding.bestandsnaam, melding.regel, bpMelding)) {
        houdVast(melding);
        toonLoopregel(melding);
    }
}

// The order matters: the report pauses before its state is taken, waiting output is written so
// that the screen is up to date at the stop, and toonIdentifiers comes last because it reads
// vastgehouden.
void TFrmSjabloonDebugger::houdVast(const ClsSjabloonDebuggerInformatie& plaats)
{
    rapportVenster->pauzeer();
    vastgehouden.emplace(VastgehoudenLoop{*plaats.parser, *plaats.data});
    toonBezig(false);
    toonNieuws();
    toonIdentifiers();
}

void TFrmSjabloonDebugger::toonLoopregel(const ClsSjabloonDebuggerInformatie& plaats)
{
    statuspaneel->setText(plaats.bestandsnaam + u": "_s + QString::number(plaats.regel));
    // A file that can't be read any more is no reason to end the run.
    voerVeiligUit("TFrmSjabloonDebugger::toonLoopregel", [&] {
        if (Sjabloonmemo* pagina = openBestand(plaats.bestandsnaam)) {
            gaNaarRegel(pagina, plaats.regel);
            pagina->zetLoopregel(plaats.regel);
        }
    });
}

void TFrmSjabloonDebugger::laatLos()
{
    vastgehouden.reset();
    for (Sjabloonmemo* pagina : paginas())
        pagina->zetLoopregel(0);
}

// ---- the end of a run

void TFrmSjabloonDebugger::StopClick()
{
    if (!debugActief)
        return;
    // Switched off first, so anything the report still sends while stopping is ignored and
    // rapportKlaar does not go on to the next template.
    debugActief = false;
    laatLos();
    if (rapportVenster)
        rapportVenster->stop();
    debugrunBeeindigd();
}

void TFrmSjabloonDebugger::rapportKlaar(int status)
{
    vastgehouden.reset();
    rapportVenster.release()->deleteLater(); // this call comes from it
    if (mapcontroleBezig && debugActief) {
        // The next template waits until this call, which comes from the finished report, has
        // returned. rapportVenster is empty by then, as controleerVolgende requires.
        QTimer::singleShot(0, this,
                           veilig("TFrmSjabloonDebugger::controleerVolgende", [this] { controleerVolgende(); }));
        return;
    }
    debugrunBeeindigd();
    // Comes after debugrunBeeindigd, which clears the status panel and would wipe this text.
    if (status == rsSjabloonfouten) { // the run's own window, which would say so, is never shown
        statuspaneel->setText(ClsVertaler::vertaal(u"Afgebroken wegens fouten in het sjabloon"_s));
        ui->PageControl->setCurrentWidget(ui->TabMeldingen);
    }
}

void TFrmSjabloonDebugger::debugrunBeeindigd()
{
    // The flags go down first because vergrendelPaginas reads debugActief to unlock the pages. The
    // names are shown after laatLos, so that their grid comes out empty.
    debugActief = mapcontroleBezig = stapModus = false;
    nogTeControleren.clear();
    toonNieuws();
    laatLos();
    ui->CircularProgress->hide();
    statuspaneel->clear();
    toonIdentifiers();
    vergrendelPaginas();
}

void TFrmSjabloonDebugger::wisDebugInformatie(const ClsPersoon& nieuw)
{
    // The run for the previous person has to end before persoon changes.
    StopClick();
    ui->MemoTrace->clear();
    toonMeldingen(false);
    persoon = nieuw;
}

// ---- what a run tells

void TFrmSjabloonDebugger::voegStapToe(const QString& tekst)
{
    // The line break goes before each step except the first, so steps a and b become "a\nb" with
    // no empty line at the end.
    if (debugActief && !tekst.isEmpty())
        schrijfInLogvak(ui->MemoTrace, QString(ui->MemoTrace->document()->isEmpty() ? tekst : u'\n' + tekst));
}

void TFrmSjabloonDebugger::voegFlowregelToe(const QString& tekst)
{
    if (debugActief && !mapcontroleBezig)
        schrijfInLogvak(ui->MemoFlowParser, tekst);
}

void TFrmSjabloonDebugger::zetUitvoer(const QString& tekst)
{
    if (!debugActief || mapcontroleBezig)
        return;
    wachtendeUitvoer += tekst;
    toonNieuwsStraks();
}

// Painting after every piece of output and every message would take far longer than the run itself.
void TFrmSjabloonDebugger::toonNieuwsStraks()
{
    // exchange gives the old value, so only the first piece of news starts a timer. Whatever
    // arrives in the next 100 ms finds the flag set and is shown along with it.
    if (!std::exchange(nieuwsWacht, true))
        QTimer::singleShot(std::chrono::milliseconds(100), this, [this] { toonNieuws(); });
}

void TFrmSjabloonDebugger::toonNieuws()
{
    // houdVast and debugrunBeeindigd call this without waiting for the timer. When the timer then
    // goes off it finds the flag down and does nothing, unless there is fresh news.
    if (!std::exchange(nieuwsWacht, false))
        return;
    schrijfInLogvak(ui->MemoUitvoer, std::exchange(wachtendeUitvoer, {}));
    toonMeldingen();
}

void TFrmSjabloonDebugger::voegFunctieToe(const QString& naam)
{
    if (!debugActief || mapcontroleBezig)
        return;
    // The pages were made with functies, so a new name calls for colouring the open ones again.
    functies.insert(naam);
    for (Sjabloonmemo* pagina : paginas())
        pagina->kleurOpnieuw();
}
