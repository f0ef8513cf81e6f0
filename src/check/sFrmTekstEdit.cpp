/*
 * Lets the user edit one text and hands back the result. The constructor keeps the text as given
 * and also the raw text that the editor made of it. tekst() compares the editor with the second to
 * choose between returning the first and building the line ends anew.
 */
#include "check/sFrmTekstEdit.h"
#include "services/clsVertaler.h"
#include "services/vensters/nsStyle.h"
#include "ui_sFrmTekstEdit.h"
#include <QtWidgets>

using namespace Qt::StringLiterals;

TFrmTekstEdit::TFrmTekstEdit(QWidget* eigenaar, const QString& titel, const QString& tekst, const QString& over)
    : ClsVensterbasis(eigenaar), ui(new Ui::FrmTekstEdit), gegeven(tekst)
{
    setWindowFlags(Qt::Dialog); // in the middle of its owner
    bouw(*ui);
    resize(NsStyle::schaal(width()), NsStyle::schaal(height()));
    setWindowTitle(titel);
    constexpr int langste = 60; // a note can be a whole story
    const QString regel = over.simplified();
    ui->lblTekst->setTextFormat(Qt::PlainText);
    ui->lblTekst->setText((regel.isEmpty() ? QString() : regel.left(langste)) +
                          (regel.size() > langste ? u"..."_s : QString()) + (regel.isEmpty() ? u""_s : u"\n"_s) +
                          ClsVertaler::vertaal(titel));
    ui->edtTekst->setPlainText(tekst);
    ui->edtTekst->moveCursor(QTextCursor::End);
    // Must be read back after setPlainText: the editor stores line ends as separators, so a text
    // of several lines would seem changed if compared with the original.
    getoond = ui->edtTekst->document()->toRawText();
}

TFrmTekstEdit::~TFrmTekstEdit() = default;

QString TFrmTekstEdit::tekst() const
{
    QString nu = ui->edtTekst->document()->toRawText();
    if (nu == getoond)
        return gegeven;
    const QString regeleinde = QStringLiteral("\r\n");
    // "a", U+2029, "b" becomes "a\r\nb".
    return nu.replace(QChar::ParagraphSeparator, regeleinde).replace(QChar::LineSeparator, regeleinde);
}

void TFrmTekstEdit::FormKeyDown(QKeyEvent* gebeurtenis)
{
    const bool enter = gebeurtenis->key() == Qt::Key_Return || gebeurtenis->key() == Qt::Key_Enter;
    if (enter && gebeurtenis->modifiers() & Qt::ControlModifier) {
        gebeurtenis->accept();
        zetModaalResultaat(mrOk);
    }
}
