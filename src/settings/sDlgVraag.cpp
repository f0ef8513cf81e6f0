/*
 * Shows the program's messages and questions in one reusable modal box, beside plain QMessageBox
 * messages and a box for one line of input. `toon` copies the question into `vraag` and runs
 * ShowModal; `FormShow` then sets up buttons, check box and height from that copy, and `FormClose`
 * marks it as answered. Back in `toon`, the modal result and the check box become the answer,
 * judged by the same `vraag`, which `FormShow` may have changed. An event filter keeps the typing
 * of a user who is not looking at the screen from pressing a button.
 */
#include "sDlgVraag.h"
#include "platform/vensters/pictogram.h"
#include "platform/vensters/veilig.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/vensterplaats.h"
#include "settings/nsProgrammaInstellingen.h"
#include "ui_sDlgVraag.h"
#include "ui_sDlgVraagInvoer.h"
#include <QtWidgets>

namespace
{
using NsProgrammaSettings::QuestionDialog;

// The caption of the check box, by remember mode. Ticked, it leaves only the answer that it names.
QString onthoudBijschrift(int modus)
{
    switch (modus) {
    case omAntwoord:
        return QStringLiteral("Onthoud het antwoord");
    case omAltijdNee:
        return QStringLiteral("Deze vraag altijd met 'Nee' beantwoorden");
    default: // not asking again means Yes
        return QStringLiteral("Deze vraag altijd met 'Ja' beantwoorden");
    }
}

void maakTekstvlak(QWidget* vlak, QPlainTextEdit* tekst)
{
    vlak->setBackgroundRole(QPalette::Base);
    if (tekst)
        tekst->document()->setDocumentMargin(0);
}
} // namespace

TDlgVraag::TDlgVraag(QWidget* eigenaar) : ClsVensterbasis(eigenaar, Rand::dialoog), ui(new Ui::DlgVraag)
{
    bouw(*ui);
    setWindowFlag(Qt::WindowCloseButtonHint, false);
    maakTekstvlak(ui->PnlTekst, ui->memContent);
    const int grootte = ui->imgQuestion->maximumWidth();
    ui->imgQuestion->setPixmap(pictogram("vraag", grootte));
    ui->imgInfo->setPixmap(pictogram("informatie", grootte));
    ui->imgError->setPixmap(pictogram("fout", grootte));
    // Keys go to whichever part has the focus, and clicks in the text go to its viewport, so the
    // filter has to sit on each of them.
    for (QObject* deel : std::initializer_list<QObject*>{ui->memContent->viewport(), ui->butYes, ui->butNo,
                                                         ui->butAnnuleer, ui->chkRememberAnswer})
        deel->installEventFilter(this);
    connect(ui->chkRememberAnswer, &QCheckBox::toggled, this,
            veilig("chkRememberAnswerClick", [this](bool aan) { chkRememberAnswerClick(aan); }));
}

TDlgVraag::~TDlgVraag()
{
    // The only way to learn who is behind the messages is to take him away. A temporary box made
    // by `toon` finds another one there and puts it back; otherwise its end would silence the main
    // box.
    IMeldingen* deur = zetMeldingen(nullptr);
    if (deur != this)
        zetMeldingen(deur);
}

IMeldingen::Antwoord TDlgVraag::toon(const Vraag& nieuw)
{
    // Using this box again would overwrite `vraag` while the first question still needs it. The
    // temporary box lives just as long as its own question.
    if (isVisible()) // a second message while the first waits for the user
        return TDlgVraag(this).toon(nieuw);
    vraag = nieuw;
    beantwoord = typt = false;
    int gekozen = ShowModal();
    // Closing the box is the answer that changes nothing. A question that the end of the program cut short has none.
    if (gekozen == mrAnnuleer && !vraag.metAnnuleer && beantwoord)
        gekozen = mrNee;
    // With "always Yes" ticked, No is disabled, yet closing the box still gives mrNee. That answer
    // counts this once and is not remembered, or the tick would store the opposite of its caption.
    const bool kon = gekozen != mrNee || ui->butNo->isEnabled();
    return {gekozen, kon && ui->chkRememberAnswer->isChecked()};
}

void TDlgVraag::FormShow()
{
    const bool isVraag = vraag.soort == Soort::vraag, onthoudbaar = isVraag && vraag.onthoudModus != omGeen;
    // A question that can be remembered loses its Cancel button. `toon` reads this changed value
    // afterwards, so closing such a box means No.
    vraag.metAnnuleer = vraag.metAnnuleer && !onthoudbaar;
    setWindowTitle(vraag.titel);
    ui->imgQuestion->setVisible(isVraag);
    ui->imgInfo->setVisible(vraag.soort == Soort::informatie);
    ui->imgError->setVisible(vraag.soort == Soort::fout);

    ui->chkRememberAnswer->setChecked(false);
    ui->chkRememberAnswer->setVisible(onthoudbaar);
    ui->chkRememberAnswer->setText(onthoudBijschrift(vraag.onthoudModus));

    ui->butYes->setVisible(isVraag);
    ui->butYes->setEnabled(true);
    ui->butNo->setEnabled(true);
    ui->butNo->setText(isVraag ? QStringLiteral("Nee") : QStringLiteral("OK"));
    ui->butAnnuleer->setVisible(vraag.metAnnuleer);
    QPushButton* eerste = isVraag && !vraag.neeFocus ? ui->butYes : ui->butNo;
    eerste->setDefault(true);
    eerste->setFocus();

    pasOmInhoud(); // the width, on which the height of the text depends
    vulTekst();
    pasOmInhoud();
    zetOpPlaats(this, QuestionDialog);
    QApplication::beep();
}

// The box is as high as its text, up to half the screen.
void TDlgVraag::vulTekst()
{
    ui->memContent->setPlainText(vraag.text);
    const QMargins marge = ui->tekstindeling->contentsMargins();
    // Measures with the scroll bar's width already taken off, so the lines break the same with or
    // without it. For example, a minimum width of 400 with margins of 10 and 10, an icon of 32, a
    // spacing of 8 and a bar of 16 leaves 324.
    const int breedte = minimumWidth() - marge.left() - marge.right() - ui->imgQuestion->maximumWidth() -
                        ui->tekstindeling->horizontalSpacing() -
                        ui->memContent->verticalScrollBar()->sizeHint().width(); // once it is there it keeps itself
    QTextDocument maat(vraag.text);
    QTextOption afbreking;
    afbreking.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    maat.setDefaultTextOption(afbreking);
    maat.setDefaultFont(ui->memContent->font());
    maat.setDocumentMargin(0);
    maat.setTextWidth(breedte);
    // The cast drops a fraction of a pixel, which the 2 more than makes up for: 96.8 becomes 98.
    const int hoogte = int(maat.size().height()) + 2;
    ui->memContent->setFixedHeight(std::min(hoogte, screen()->availableSize().height() / 2));
}

void TDlgVraag::FormClose(Sluitactie&)
{
    onthoudPlaats(this, QuestionDialog);
    beantwoord = true;
}

// An "always" answer can only be given with its own button.
void TDlgVraag::chkRememberAnswerClick(bool aangevinkt)
{
    // Ticked with omAltijdNee, only No is left; with omAntwoord both stay, since either answer can
    // be remembered; in the other modes only Yes is left. Unticking enables both again.
    ui->butYes->setEnabled(!aangevinkt || vraag.onthoudModus != omAltijdNee);
    ui->butNo->setEnabled(!aangevinkt || vraag.onthoudModus == omAntwoord || vraag.onthoudModus == omAltijdNee);
    if (vraag.neeFocus)
        (ui->butNo->isEnabled() ? ui->butNo : ui->butYes)->setDefault(true); // Enter answers
}

void TDlgVraag::memContentClick()
{
    (ui->butYes->isVisible() && ui->butYes->isEnabled() ? ui->butYes : ui->butNo)->setFocus();
}

// Who copies a record looks at the paper and types on when a box appears. The blanks in his text press no button, nor
// does the Enter behind it.
bool TDlgVraag::isDoorgetypt(const QKeyEvent& toets)
{
    switch (toets.key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
        // Swallows one Enter and forgets the typing. After "Jan de Vries" and Enter the box is
        // still open, and a second Enter answers it. A blank or Enter before any other printable
        // character works as usual.
        return std::exchange(typt, false);
    case Qt::Key_Tab: // and the arrows: he chooses a button
    case Qt::Key_Backtab:
    case Qt::Key_Left:
    case Qt::Key_Right:
    case Qt::Key_Up:
    case Qt::Key_Down:
        typt = false;
        return false;
    case Qt::Key_Space:
        return typt;
    default:
        typt = typt || (!toets.text().isEmpty() && toets.text().front().isPrint());
        return false;
    }
}

bool TDlgVraag::eventFilter(QObject* object, QEvent* gebeurtenis)
{
    if (gebeurtenis->type() == QEvent::KeyPress && isDoorgetypt(*static_cast<QKeyEvent*>(gebeurtenis)))
        return true;
    if (gebeurtenis->type() == QEvent::MouseButtonRelease && object == ui->memContent->viewport())
        memContentClick();
    return ClsVensterbasis::eventFilter(object, gebeurtenis);
}

IMeldingen& eenvoudigeMeldingen()
{
    class Eenvoudig : public IMeldingen
    {
        // The comma operator waits for the box to close and then returns a default answer. For a
        // question the remember mode is ignored: nothing given here is ever remembered.
        Antwoord toon(const Vraag& vraag) override
        {
            if (vraag.soort == Soort::fout)
                return QMessageBox::critical(nullptr, vraag.titel, vraag.text), Antwoord();
            if (vraag.soort == Soort::informatie)
                return QMessageBox::information(nullptr, vraag.titel, vraag.text), Antwoord();
            auto knoppen = QMessageBox::Yes | QMessageBox::No;
            if (vraag.metAnnuleer)
                knoppen |= QMessageBox::Cancel;
            const auto gekozen = QMessageBox::question(nullptr, vraag.titel, vraag.text, knoppen);
            return {gekozen == QMessageBox::Yes      ? knopJa
                    : gekozen == QMessageBox::Cancel ? knopAnnuleer
                                                     : knopNee,
                    false};
        }
    };
    static Eenvoudig enige;
    return enige;
}

TDlgVraagInvoer::TDlgVraagInvoer(QWidget* eigenaar, bool alleenCijfers, const QString& vraag, const QString& bijschrift)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(new Ui::DlgVraagInvoer)
{
    bouw(*ui);
    setWindowFlag(Qt::WindowCloseButtonHint, false);
    maakTekstvlak(ui->PnlTekst, nullptr);
    setWindowTitle(bijschrift);
    ui->Vraag->setText(vraag);
    // The pattern accepts an empty text, so that the user can clear the field; `butOKClick` deals
    // with that. It sets no limit to the length, so the digits need not fit in an int.
    if (alleenCijfers)
        ui->Antwoord->setValidator(
            new QRegularExpressionValidator(QRegularExpression(QStringLiteral("[0-9]*")), ui->Antwoord));
    connect(ui->butOK, &QPushButton::clicked, this, veilig("butOKClick", [this] { butOKClick(); }));
}

TDlgVraagInvoer::~TDlgVraagInvoer() = default;

QString TDlgVraagInvoer::antwoord() const
{
    return ui->Antwoord->text();
}

void TDlgVraagInvoer::butOKClick()
{
    if (!ui->Antwoord->text().isEmpty())
        return;
    toonFout(QStringLiteral("Geen antwoord ingevoerd"));
    // Takes back the result of the OK button after the message, so that the input box stays open
    // for another try.
    zetModaalResultaat(mrGeen);
}
