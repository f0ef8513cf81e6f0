/*
 * Shows a borderless hint that is sized to its text. toonHint keeps the idle handler, measures the
 * lines and shows the window; FormActivate then hands the handler to the program, so it has to be
 * stored before the window is shown.
 */
#include "sFrmHint.h"
#include "platform/vensters/toepassing.h"
#include "services/vensters/nsStyle.h"
#include "ui_sFrmHint.h"
#include <QtWidgets>

TFrmHint::TFrmHint(QWidget* eigenaar) : ClsVensterbasis(eigenaar, Rand::geen), ui(new Ui::FrmHint)
{
    bouw(*ui);
    // A black line of one pixel shows around the text.
    QPalette zwart = palette();
    zwart.setColor(QPalette::Window, Qt::black);
    setPalette(zwart);
    QPalette papier = ui->Memo->palette();
    papier.setColor(QPalette::Base, Kleur::veld);
    ui->Memo->setPalette(papier);
}

TFrmHint::~TFrmHint() = default;

void TFrmHint::toonHint(int links, int boven, std::function<void()> nieuweIdle, const QString& tekst)
{
    idle = std::move(nieuweIdle);
    ui->Memo->setPlainText(tekst);
    const QFontMetrics maten = ui->Memo->fontMetrics();
    int breedste = 0;
    const QStringList regels = tekst.split(u'\n');
    for (const QString& regel : regels)
        breedste = std::max(breedste, maten.horizontalAdvance(regel));
    const int letter = NsStyle::geefLettergrootte();
    // Sixteen pixels a line at letter size 10, scaled with the size: three lines at size 12 give 3
    // * 16 * 12 / 10 = 57.
    const int hoogte = int(regels.size()) * 16 * letter / 10;
    // Half of the height that the lines leave over, less 2 for the black edge, centres the text.
    // With a line spacing of 17 that is (57 - 2 - 51) / 2 = 2.
    ui->Memo->document()->setDocumentMargin(
        std::clamp((hoogte - 2 - int(regels.size()) * maten.lineSpacing()) / 2, 0, 4));
    zetClientmaat({breedste + 10 * letter / 10, hoogte});
    move(links, boven);
    show();
}

void TFrmHint::FormActivate()
{
    setFocus();
    if (auto* toepassing = Toepassing::huidige())
        toepassing->zetIdle(this, idle);
}
