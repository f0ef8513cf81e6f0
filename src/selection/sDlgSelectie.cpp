/*
 * Wraps the rule editor in a dialog and copies its rule to conditie when OK is clicked, provided
 * the value can be read.
 */
#include "selection/sDlgSelectie.h"
#include "platform/vensters/veilig.h"
#include "ui_sDlgSelectie.h"

TDlgSelectie::TDlgSelectie(QWidget* eigenaar, const ClsConditieData& begin)
    : ClsVensterbasis(eigenaar, Rand::dialoog), conditie(begin), ui(std::make_unique<Ui::DlgSelectie>())
{
    bouw(*ui);
    ui->CmpSelectie->zetRegel(begin);
    connect(ui->ButOK, &QPushButton::clicked, this, veilig("TDlgSelectie::ButOKClick", [this] {
                if (const auto regel = ui->CmpSelectie->regel()) {
                    conditie = *regel;
                    return;
                }
                // An unreadable value takes back the result of OK, so the dialog stays open for a
                // correction and conditie keeps its former rule.
                zetModaalResultaat(mrGeen);
                ui->CmpSelectie->meldOnjuisteWaarde();
            }));
}

TDlgSelectie::~TDlgSelectie() = default;

void TDlgSelectie::FormShow()
{
    ui->CmpSelectie->setFocus();
}
