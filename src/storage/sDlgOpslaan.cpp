#include "sDlgOpslaan.h"
#include "nsInpakken.h"
#include "platform/vensters/toepassing.h"
#include "ui_sDlgOpslaan.h"

void TDlgOpslaan::registreer()
{
    NsBestand::zetInpakvenster([](const QString& titel) {
        auto venster = std::make_unique<TDlgOpslaan>(titel);
        venster->show();
        verwerkBerichten(); // so that it is on the screen before the work begins
        return venster;
    });
}

TDlgOpslaan::TDlgOpslaan(const QString& titel)
    : ClsVensterbasis(QApplication::activeWindow(), Rand::dialoog), ui(std::make_unique<Ui::DlgOpslaan>())
{
    setWindowFlag(Qt::WindowCloseButtonHint, false);
    bouw(*ui);
    setWindowTitle(titel);
}

TDlgOpslaan::~TDlgOpslaan() = default;

void TDlgOpslaan::zetMaximum(int maximum)
{
    ui->pbBestand->setMaximum(maximum);
}

// Paints and lets no other events in: what a worker or a timer would change now, would be in one half of the tree file
// and not in the other.
void TDlgOpslaan::zetPositie(int positie)
{
    stappen = positie;
    ui->pbBestand->setValue(std::min(positie, ui->pbBestand->maximum()));
    ui->pbBestand->repaint();
}
