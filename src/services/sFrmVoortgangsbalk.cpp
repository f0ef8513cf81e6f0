/*
 * Shows progress without an event loop of its own: the work calls toon, then zetPositie again and
 * again, and verberg at the end. One timer serves both the delay before showing and the pace of
 * repainting.
 */
#include "sFrmVoortgangsbalk.h"
#include "platform/vensters/toepassing.h"
#include "ui_sFrmVoortgangsbalk.h"
#include <QtWidgets>

TFrmVoortgangsbalk::TFrmVoortgangsbalk(QWidget* eigenaar)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(new Ui::FrmVoortgangsbalk)
{
    bouw(*ui);
    setWindowFlag(Qt::WindowCloseButtonHint, false);
    // The first one made keeps the role; the destructor gives it up only if this window holds it.
    if (!voortgangsvenster)
        voortgangsvenster = this;
}

TFrmVoortgangsbalk::~TFrmVoortgangsbalk()
{
    if (voortgangsvenster == this)
        voortgangsvenster = nullptr;
}

void TFrmVoortgangsbalk::toon(const QString& titel)
{
    setWindowTitle(titel);
    ui->pbTotaal->setValue(0);
    wacht = !isVisible();
    getekend.start();
}

void TFrmVoortgangsbalk::verberg()
{
    // Otherwise a later zetPositie could still bring the window up.
    wacht = false;
    hide();
}

void TFrmVoortgangsbalk::zetMaximum(int maximum)
{
    ui->pbTotaal->setMaximum(std::max(maximum, 1)); // 0 would mean "busy"
}

void TFrmVoortgangsbalk::zetPositie(int positie)
{
    // QProgressBar ignores a value outside its range, so without the clamp the bar would stay
    // where it was.
    ui->pbTotaal->setValue(std::clamp(positie, 0, ui->pbTotaal->maximum()));
    constexpr int tonenNa = 250, tekenenNa = 40; // milliseconds
    if (wacht && getekend.elapsed() >= tonenNa) {
        wacht = false;
        show();
    }
    if (isVisible() && getekend.elapsed() >= tekenenNa) {
        verwerkBerichten();
        // Restarted after the messages, so that the time they took doesn't count.
        getekend.start();
    }
}

int TFrmVoortgangsbalk::positie() const
{
    return ui->pbTotaal->value();
}

void TFrmVoortgangsbalk::zetTekst(const QString& tekst)
{
    ui->Label->setText(tekst);
}
