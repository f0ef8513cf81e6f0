/*
 * Puts a template's question on screen as one frame of items and brings the answers back. vraag
 * turns away unsuitable kinds before a window is made; the constructor then lets Dialoogvelden
 * build the items and fits the window to them and to the screen. The answers reach dialoog only
 * through leesTerug, after OK.
 */
#include "reports/sFrmSjabDialog.h"
#include "reports/vensters/dialoogvelden.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include "ui_sFrmSjabDialog.h"
#include <QScrollBar>

namespace
{
constexpr int randbreedte = 30;    // around the frame, at font size 10
constexpr QSize schermrand(0, 80); // for the window's title and the desktop's panel
} // namespace

TFrmSjabDialog::TFrmSjabDialog(QWidget* eigenaar, Sjabloondialoog& dialoog)
    : ClsVensterbasis(eigenaar), ui(new Ui::FrmSjabDialog)
{
    setWindowFlags(Qt::Dialog);
    bouw(*ui);
    setWindowTitle(dialoog.titel);
    ui->GroupBox->setTitle(alsBijschrift(dialoog.tekst));
    velden = std::make_unique<Dialoogvelden>(dialoog, ui->items, Dialoogvelden::Vorm::los);
    pasOmInhoud();

    // As wide as the template asks or its texts need; what is higher than the screen scrolls.
    const QSize ruimte = schermgrootte() - schermrand;
    const int nodig = ui->Inhoud->minimumSizeHint().width() + ui->ScrollBox1->verticalScrollBar()->sizeHint().width();
    // Limited before scaling: at scale 1 a requested 200 becomes 230 with the border, or more if
    // the texts need it.
    const int breedte = std::max(NsStyle::schaal(std::clamp(dialoog.breedte, 0, ruimte.width()) + randbreedte), nodig);
    const int hoogte = std::max(ui->Inhoud->heightForWidth(breedte), ui->Inhoud->minimumSizeHint().height());
    resize(QSize(breedte, hoogte + ui->PnlBottom->sizeHint().height()).boundedTo(ruimte));
    setMinimumWidth(std::min(nodig, ruimte.width()));

    // The items come before the button.
    QWidget* laatste = ui->OkKnop;
    for (QWidget* veld : ui->GroupBox->findChildren<QWidget*>(Qt::FindDirectChildrenOnly))
        if (veld->focusPolicy() & Qt::TabFocus)
            setTabOrder(std::exchange(laatste, veld), veld);
    ui->ScrollBox1->setFocusPolicy(Qt::NoFocus);
    ui->OkKnop->setFocus();
    // OkKnop heads the chain, so one step on from it lands on the first item.
    focusNextChild();
}

TFrmSjabDialog::~TFrmSjabDialog() = default;

bool TFrmSjabDialog::vraag(QWidget* eigenaar, Sjabloondialoog& dialoog)
{
    if (dialoog.dialoogSoort < dsRadio || dialoog.dialoogSoort > dsGetal)
        return false;
    TFrmSjabDialog venster(eigenaar, dialoog);
    if (venster.ShowModal() != mrOk)
        return false;
    venster.velden->leesTerug();
    return true;
}
