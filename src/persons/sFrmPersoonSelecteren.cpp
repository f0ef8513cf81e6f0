/*
 * Shows a list of names with check boxes and returns the chosen positions, which count in the
 * order of the names passed in.
 */
#include "sFrmPersoonSelecteren.h"
#include "ui_sFrmPersoonSelecteren.h"

TFrmPersoonSelecteren::TFrmPersoonSelecteren(QWidget* eigenaar, const QString& titel, const QStringList& namen)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(std::make_unique<Ui::FrmPersoonSelecteren>())
{
    ui->setupUi(this);
    setWindowTitle(titel);
    ui->ButOk->setProperty("modalResult", int(mrOk));
    ui->ButAnnuleer->setProperty("modalResult", int(mrAnnuleer));
    for (const QString& naam : namen) {
        auto* rij = new QListWidgetItem(naam, ui->LstPersonen);
        // setFlags replaces the former flags, so selecting has to be named again beside ticking.
        rij->setFlags(Qt::ItemIsEnabled | Qt::ItemIsSelectable | Qt::ItemIsUserCheckable);
        rij->setCheckState(Qt::Unchecked);
    }
    // The first row is marked from the start, so gekozen has something to fall back on. With an
    // empty list there is no current row and its result is empty.
    ui->LstPersonen->setCurrentRow(0);
    ui->LstPersonen->setFocus();
    resize(340, 220);
    werkAf();
}

TFrmPersoonSelecteren::~TFrmPersoonSelecteren() = default;

std::vector<int> TFrmPersoonSelecteren::gekozen() const
{
    std::vector<int> posities;
    for (int i = 0; i < ui->LstPersonen->count(); ++i)
        if (ui->LstPersonen->item(i)->checkState() == Qt::Checked)
            posities.push_back(i);
    if (posities.empty() && ui->LstPersonen->currentRow() >= 0) // nothing ticked: the marked row
        posities.push_back(ui->LstPersonen->currentRow());
    return posities;
}
