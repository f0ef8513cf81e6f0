/*
 * Shows the steps and progress of converting one tree. registreer() fills a hook with a function
 * that makes a window for each call; Execute() shows it, returns when the conversion has ended,
 * and is called back meanwhile through the toon methods.
 */
#include "maintenance/sDlgConversieNaar8.h"
#include "database/conversie.h"
#include "platform/berichten.h"
#include "ui_sDlgConversieNaar8.h"

TDlgConversieNaar8::TDlgConversieNaar8()
    : ClsVensterbasis(nullptr, Rand::dialoog), ui(std::make_unique<Ui::DlgConversieNaar8>())
{
    setWindowFlag(Qt::WindowCloseButtonHint, false);
    bouw(*ui);
    // One tree is converted, so the total only goes from 0 to 1.
    ui->ProgressTotaal->setMaximum(1);
}

TDlgConversieNaar8::~TDlgConversieNaar8() = default;

void TDlgConversieNaar8::registreer()
{
    converteerOudeStamboom = [](const QString& pad) { return TDlgConversieNaar8().Execute(pad); };
}

bool TDlgConversieNaar8::Execute(const QString& stamboompad)
{
    show();
    const bool gelukt = ClsConversieNaar8(stamboompad, this).Execute();
    hide();
    return gelukt;
}

void TDlgConversieNaar8::toonStap(const QString& stap)
{
    ui->LblLog->setText(stap);
    // Execute() holds up the event loop, so messages are handled here.
    verwerkBerichten();
}

void TDlgConversieNaar8::toonBestand(const QString& bestand)
{
    ui->lblBestand->setText(bestand);
    ui->ProgressBestand->setValue(0);
    verwerkBerichten();
}

void TDlgConversieNaar8::toonVoortgang(int positie, int maximum)
{
    ui->ProgressBestand->setMaximum(maximum);
    ui->ProgressBestand->setValue(positie);
    verwerkBerichtenSoms();
}

void TDlgConversieNaar8::bestandGereed()
{
    ui->ProgressTotaal->setValue(1);
}
