/*
 * Builds the dialog from its form, whose object is needed only during construction and so is a
 * local.
 */
#include "sDlgMateriaalNietInVoorkeurLokatie.h"
#include "ui_sDlgMateriaalNietInVoorkeurLokatie.h"

TDlgMateriaalNietInVoorkeurLokatie::TDlgMateriaalNietInVoorkeurLokatie(QWidget* eigenaar)
    : ClsVensterbasis(eigenaar, Rand::dialoog)
{
    Ui::DlgMateriaalNietInVoorkeurLokatie formulier;
    bouw(formulier);
}
