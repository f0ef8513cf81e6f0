#include "maintenance/sDlgVeiligheidskopie.h"
#include "maintenance/clsThreadVeiligheidskopie.h"
#include "platform/berichten.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "ui_sDlgVeiligheidskopie.h"
#include <QTimer>

using namespace Qt::StringLiterals;

TDlgVeiligheidskopie::TDlgVeiligheidskopie(QWidget* eigenaar, ClsDatabase& boom, const QString& bestandsnaam,
                                           bool metMateriaal, std::function<void(const QString&)> einde)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(std::make_unique<Ui::DlgVeiligheidskopie>()),
      gereed(std::move(einde))
{
    setWindowFlag(Qt::WindowCloseButtonHint, false);
    setAttribute(Qt::WA_ShowWithoutActivating); // a space that is typed in a field must not press Stop
    bouw(*ui);
    ui->lblTotaal->setText(metMateriaal ? u"Veiligheidskopie, met foto's en ander materiaal"_s
                                        : u"Veiligheidskopie, zonder foto's en ander materiaal"_s);
    connect(ui->ButStop, &QPushButton::clicked, this,
            veilig("TDlgVeiligheidskopie::ButStopClick", [this] { ButStopClick(); }));
    thread = std::make_unique<ClsThreadVeiligheidskopie>(boom, bestandsnaam, metMateriaal);
    thread->opVoortgang = [this](int positie, int maximum) {
        ui->pbTotaal->setMaximum(std::max(maximum, 1)); // 0 would make it a bar without an end
        ui->pbTotaal->setValue(positie);
        if (wachten)
            repaint();
    };
    // The thread waits for this call, so it can't be freed from inside it.
    thread->OnTerminate = [this] {
        QTimer::singleShot(0, this, veilig("TDlgVeiligheidskopie::wacht", [this] { wacht(); }));
    };
}

TDlgVeiligheidskopie::~TDlgVeiligheidskopie() = default;

void TDlgVeiligheidskopie::start(bool magOudeOpruimen)
{
    thread->magOudeOpruimen = magOudeOpruimen;
    thread->start();
}

void TDlgVeiligheidskopie::wacht()
{
    if (std::exchange(wachten, true))
        return;
    thread->OnTerminate = {};
    ui->ButStop->setEnabled(false);
    if (!thread->isKlaar())
        verwerkBerichten(); // puts the window on the screen
    thread->wacht();
    // A message lets events in, and one of them may free this window.
    const auto afgelopen = std::move(thread);
    const auto meld = std::move(gereed);
    close();
    afgelopen->rondAf();
    meld(afgelopen->isGelukt() ? afgelopen->archief() : QString());
}

void TDlgVeiligheidskopie::ButStopClick()
{
    ui->ButStop->setText(ClsVertaler::vertaal(u"Moment"_s));
    ui->ButStop->setEnabled(false);
    thread->stop(); // the dialog closes when it has ended
}

bool TDlgVeiligheidskopie::stopWerk()
{
    if (thread)
        ui->ButStop->click();
    return thread != nullptr;
}
