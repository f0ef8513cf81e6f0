/*
 * Lets the user edit the caption, colour and lock of a bookmark, and gives the result back only
 * when asked. The constructor copies the values into the controls and into `kleur`, which the
 * colour button then changes. The record passed in stays as it was until a caller hands one to
 * `geefBladwijzer`.
 */
#include "sDlgBladwijzer.h"
#include "database/nsEigenschappen.h"
#include "platform/vensters/veilig.h"
#include "services/vensters/nsStyle.h"
#include "settings/vensters/kiesKleur.h"
#include "ui_sDlgBladwijzer.h"
#include <QtWidgets>

TDlgBladwijzer::TDlgBladwijzer(QWidget* eigenaar, const ClsBladwijzer& bladwijzer)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(std::make_unique<Ui::DlgBladwijzer>()), kleur(bladwijzer.kleur)
{
    bouw(*ui);
    ui->EdtBeschrijving->setText(bladwijzer.titel);
    // The whole name is in sight, or as much of its beginning as fits.
    ui->EdtBeschrijving->home(false);
    // At a scale of 1, a caption 300 wide asks for 316, and one of 500 stops at 400.
    ui->EdtBeschrijving->setMinimumWidth(
        std::min(ui->EdtBeschrijving->fontMetrics().horizontalAdvance(bladwijzer.titel) + NsStyle::schaal(16),
                 NsStyle::schaal(400)));
    ui->ChkNietVerwijderen->setChecked(bladwijzer.vast);
    toonKleur();
    connect(ui->ButColor, &QPushButton::clicked, this, veilig("TDlgBladwijzer::ButColorClick", [this] {
                // Without a choice `kleur` and the button keep what they had.
                if (const auto gekozen = kiesKleur(this, kleur)) {
                    kleur = *gekozen;
                    toonKleur();
                }
            }));
}

TDlgBladwijzer::~TDlgBladwijzer() = default;

void TDlgBladwijzer::toonKleur()
{
    QPalette palet = ui->ButColor->palette();
    palet.setColor(QPalette::ButtonText, naarQColor(kleur));
    ui->ButColor->setPalette(palet);
}

void TDlgBladwijzer::geefBladwijzer(ClsBladwijzer& bladwijzer) const
{
    bladwijzer.titel = ui->EdtBeschrijving->text();
    bladwijzer.kleur = kleur;
    bladwijzer.vast = ui->ChkNietVerwijderen->isChecked();
}
