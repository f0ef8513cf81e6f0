/*
 * Both lists show the same groups and carry the group id as item data, so maakGroep needs no
 * access to the vector the dialog was filled from. The dialog itself changes nothing; the new
 * group is made when the caller calls maakGroep.
 */
#include "selection/sDlgGroepenCombineren.h"
#include "database/groepsleden.h"
#include "selection/nsGroepen.h"
#include "ui_sDlgGroepenCombineren.h"

TDlgGroepenCombineren::TDlgGroepenCombineren(QWidget* eigenaar, const std::vector<ClsGroepRecord>& groepen, int eerste)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(std::make_unique<Ui::DlgGroepenCombineren>())
{
    bouw(*ui);
    for (QComboBox* lijst : {ui->CmbEerste, ui->CmbTweede}) {
        lijst->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon); // a name may be very long
        for (const ClsGroepRecord& groep : groepen)
            lijst->addItem(groepsnaam(*Database, groep), groep.id);
    }
    ui->CmbEerste->setCurrentIndex(eerste);
    // Proposes two different groups: eerste 0 gives 1 as the second, and eerste 3 gives 0. This
    // needs at least two groups.
    ui->CmbTweede->setCurrentIndex(eerste == 0 ? 1 : 0);
    ui->RadVereniging->setChecked(true);
    ui->ButOK->setEnabled(false);
    connect(ui->EdtNaam, &QLineEdit::textChanged, this,
            [this](const QString& naam) { ui->ButOK->setEnabled(!naam.trimmed().isEmpty()); });
}

TDlgGroepenCombineren::~TDlgGroepenCombineren() = default;

std::uint32_t TDlgGroepenCombineren::maakGroep() const
{
    using enum NsGroepen::Bewerking;
    // The difference is what remains when neither of the other two buttons is checked.
    const auto bewerking = ui->RadVereniging->isChecked()  ? vereniging
                           : ui->RadDoorsnede->isChecked() ? doorsnede
                                                           : verschil;
    return NsGroepen::combineer(*Database, ui->EdtNaam->text().trimmed(), ui->CmbEerste->currentData().toUInt(),
                                bewerking, ui->CmbTweede->currentData().toUInt());
}
