/*
 * Fills a dialog with the folders, the degree and the case switches of the open tree. The
 * constructor wires the buttons and already reads the text lists through Database, so a tree must
 * be open by then; the folders and the degree are filled in when the window is shown. Edits to
 * those stay in the fields until the caller asks for them, whereas a click on a switch changes its
 * list at once.
 */
#include "sDlgEigenschappen.h"
#include "clsDatabase.h"
#include "nsEigenschappen.h"
#include "platform/nsTekst.h"
#include "platform/uitzondering.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/veilig.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "services/vensters/kiesMap.h"
#include "storage/clsBestandMetTekstrecords.h"
#include "ui_sDlgEigenschappen.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

TDlgEigenschappen::TDlgEigenschappen(QWidget* eigenaar)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(std::make_unique<Ui::DlgEigenschappen>())
{
    // The rows below copy widget pointers out of ui, so the widgets must exist first.
    bouw(*ui);
    struct Rij {
        QToolButton* knop;
        QLineEdit* veld;
    };
    const Rij rijen[] = {{ui->ButMapMateriaal, ui->EdtMapMateriaal},
                         {ui->ButMapKWISTEL1, ui->EdtKwistel1},
                         {ui->ButMapKWISTEL2, ui->EdtKwistel2},
                         {ui->ButMapKWISTEL3, ui->EdtKwistel3},
                         {ui->ButMapKWISTEL4, ui->EdtKwistel4}};
    for (const Rij& rij : rijen) {
        rij.knop->setIcon(pictogram("map"));
        // The row is captured by value, since the array is gone once the constructor returns.
        connect(rij.knop, &QToolButton::clicked, this, veilig("TDlgEigenschappen::ButMapClick", [this, rij] {
                    const bool isMateriaal = rij.veld == ui->EdtMapMateriaal;
                    // The media picker starts from the stored folder, the others from the text in
                    // their field.
                    QString map = isMateriaal ? NsEigenschappen::waarden.Files : rij.veld->text();
                    if (NsBestand::kiesMap(this, map))
                        rij.veld->setText(map);
                }));
    }
    struct Schakelaar {
        QCheckBox* vak;
        ClsTekstlijst* lijst;
        const char16_t* melding;
    };
    for (const Schakelaar& s :
         {Schakelaar{ui->chkAchternaam, &Database->achternamen, u"Er zijn dubbele achternamen gevonden"},
          Schakelaar{ui->chkTussenvoegsel, &Database->tussenvoegsels, u"Er zijn dubbele tussenvoegsels gevonden"},
          Schakelaar{ui->chkCode, &Database->codes, u"Er zijn dubbele codes gevonden"}}) {
        s.vak->setChecked(s.lijst->isHoofdlettergevoelig());
        // A list with an empty file has nothing to switch.
        s.vak->setEnabled(s.lijst->bestandsgrootte() != 0);
        // Listens to clicked, which comes only from the user: the setChecked calls here and in
        // schakel don't set off another switch.
        connect(s.vak, &QCheckBox::clicked, this, veilig("TDlgEigenschappen::chkClick", [this, s] {
                    schakel(s.vak, *s.lijst, QString::fromUtf16(s.melding));
                }));
    }
}

// Defined here because unique_ptr needs the complete Ui class to delete it, and the header only
// declares that.
TDlgEigenschappen::~TDlgEigenschappen() = default;

void TDlgEigenschappen::FormShow()
{
    setWindowTitle(ClsVertaler::vertaal(u"Eigenschappen"_s) + u' ' + Database->stamboompad);
    const auto& waarden = NsEigenschappen::waarden;
    ui->EdtMapMateriaal->setText(waarden.Files);
    ui->edtVerwantschapGeneraties->setText(QString::number(waarden.MaxMainScreen));
    QLineEdit* const verwijzingen[] = {ui->EdtKwistel1, ui->EdtKwistel2, ui->EdtKwistel3, ui->EdtKwistel4};
    for (int i = 0; i < NsEigenschappen::aantalEigenMappen; ++i)
        verwijzingen[i]->setText(waarden.Kwistel[i]);
}

void TDlgEigenschappen::schakel(QCheckBox* vak, ClsTekstlijst& lijst, const QString& melding)
{
    // Switching on needs no check for duplicates. Switching off does, as texts that differ only in
    // case would then be the same.
    if (!lijst.isHoofdlettergevoelig()) {
        lijst.zetHoofdlettergevoeligheid(true);
        return;
    }
    QString dubbele;
    // A true result means that duplicates stand in the way; their text is then in dubbele.
    if (!lijst.schakelHoofdlettergevoeligheidUit(dubbele))
        return;
    toonInformatie(ClsVertaler::vertaal(melding) + u" ("_s + dubbele + u"). "_s +
                   ClsVertaler::vertaal(u"Het uitschakelen van de hoofdlettergevoeligheid is nog niet mogelijk"_s));
    // The click had already cleared the box, while the list is still case-sensitive.
    vak->setChecked(true);
}

TDlgEigenschappen::Mappen TDlgEigenschappen::mappen() const
{
    return {ui->EdtMapMateriaal->text(),
            {ui->EdtKwistel1->text(), ui->EdtKwistel2->text(), ui->EdtKwistel3->text(), ui->EdtKwistel4->text()}};
}

int TDlgEigenschappen::verwantschapsgraad() const
{
    return NsTekst::strToInt(ui->edtVerwantschapGeneraties->text());
}
