/*
 * Runs a clean-up or a repair of a tree on a thread, behind a window with progress bars and a stop
 * button. The constructor makes the thread and start() lets it run; its end comes back through
 * OnTerminate to rondAf(), which frees the thread, sets the read-only switch anew, closes the
 * window and reports the result. A null `thread` marks that the run is over.
 */
#include "maintenance/sDlgBestandherstel.h"
#include "database/boomsignalen.h"
#include "database/clsDatabase.h"
#include "maintenance/clsThreadBestandherstel.h"
#include "maintenance/clsThreadBestandreparatie.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/nsKwistel.h"
#include "ui_sDlgBestandherstel.h"
#include <QTimer>

using namespace Qt::StringLiterals;

TDlgBestandherstel::TDlgBestandherstel(QWidget* eigenaar, ClsDatabase& stamboom, bool opschonen,
                                       std::function<void(bool)> einde)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(std::make_unique<Ui::DlgBestandherstel>()), boom(stamboom),
      afgelopen(std::move(einde))
{
    setWindowFlag(Qt::WindowCloseButtonHint, false);
    bouw(*ui);
    setWindowTitle(titel(opschonen));
    connect(ui->butStop, &QPushButton::clicked, this,
            veilig("TDlgBestandherstel::butStopClick", [this] { butStopClick(); }));
    // The base is private, so the conversion has to be made here, inside the class; make_unique
    // could not do it.
    IHerstelvenster* const venster = this;
    if (opschonen)
        thread = std::make_unique<ClsThreadBestandherstel>(boom, venster, false);
    else
        thread = std::make_unique<ClsThreadBestandreparatie>(boom, venster);
    // The thread waits for this call, so it can't be freed from inside it.
    thread->OnTerminate = [this] {
        // With `this` as its context the call is dropped when the window is destroyed before the
        // event loop gets to it.
        QTimer::singleShot(0, this, veilig("TDlgBestandherstel::rondAf", [this] { rondAf(true); }));
    };
    alleenLezenModus = true;
}

TDlgBestandherstel::~TDlgBestandherstel()
{
    // After rondAf() the switch has been set already and is left alone.
    if (!thread)
        return;
    thread.reset();
    alleenLezenModus = Database && Database->onvolledig;
}

QString TDlgBestandherstel::titel(bool opschonen)
{
    return opschonen ? u"Bestand opschonen"_s : u"Bestandscontrole en -reparatie"_s;
}

void TDlgBestandherstel::start()
{
    thread->start();
}

void TDlgBestandherstel::butStopClick()
{
    if (!thread)
        return;
    ui->butStop->setText(ClsVertaler::vertaal(u"Moment"_s));
    ui->butStop->setEnabled(false);
    thread->stop(); // the dialog closes when it has ended
}

void TDlgBestandherstel::breekAf()
{
    rondAf(false);
}

void TDlgBestandherstel::rondAf(bool magSlagen)
{
    // breekAf() may come first while the call that OnTerminate queued is still pending; that one
    // then finds no thread and does nothing.
    if (!thread)
        return;
    thread->OnTerminate = {};
    thread->stopEnWacht();
    // Both results are read before the reset frees the thread.
    const bool gelukt = magSlagen && gereed && !thread->isMislukt();
    const std::size_t hersteld = thread->aantalHersteld();
    thread.reset();
    alleenLezenModus = Database == &boom && boom.onvolledig; // when taking a failed run back has failed too
    const auto meld = std::move(afgelopen); // saving lets events in, and this window may be freed by one
    const QString naam = windowTitle();
    close();
    if (gelukt)
        Q_EMIT boomsignalen().meldAfgerond(
            naam + u": "_s +
            (hersteld ? ClsVertaler::vertaal(u"gereed, %1 gegevens hersteld of opgeruimd"_s).arg(hersteld)
                      : ClsVertaler::vertaal(u"gereed, er was niets te herstellen"_s)));
    meld(gelukt);
}

bool TDlgBestandherstel::stopWerk()
{
    ui->butStop->click(); // disabled during steps that can't be stopped
    // Tells whether a run is still there, not whether the click had an effect.
    return thread != nullptr;
}

void TDlgBestandherstel::toonBestandsnaam(const QString& naam)
{
    ui->lblBestand->setText(naam);
}

void TDlgBestandherstel::toonVoortgangBestand(int positie, int maximum)
{
    ui->pb->setMaximum(std::max(maximum, 1)); // 0 would make it a bar without an end
    ui->pb->setValue(positie);
}

void TDlgBestandherstel::toonVoortgangTotaal(int positie, int maximum)
{
    ui->total->setMaximum(maximum);
    ui->total->setValue(positie);
}

void TDlgBestandherstel::zetStopAan(bool aan)
{
    // Stays off once the thread is marked as terminated, even when the next step could be stopped.
    ui->butStop->setEnabled(aan && thread && !thread->Terminated());
}

void TDlgBestandherstel::toonGereed()
{
    // rondAf() requires this for success, so a thread that ends without getting here counts as not
    // succeeded.
    gereed = true;
    ui->lblBestand->clear();
    ui->butStop->setText(ClsVertaler::vertaal(u"Gereed"_s));
}
