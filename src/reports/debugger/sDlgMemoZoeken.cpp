/*
 * Finds and replaces text in the memo that is active at that moment. The memo is asked for again
 * at each action, since another one may have become active while this dialog stood open. All
 * searching goes through zoek, which leaves the found text selected, and replacing works on that
 * selection.
 */
#include "reports/debugger/sDlgMemoZoeken.h"
#include "platform/vensters/veilig.h"
#include "reports/debugger/vensters/sjabloonmemo.h"
#include "services/clsVertaler.h"
#include "services/meldingen.h"
#include "ui_sDlgMemoZoeken.h"

using namespace Qt::StringLiterals;

namespace
{
void meldNietGevonden()
{
    toonInformatie(ClsVertaler::vertaal(u"Niet gevonden"_s));
}
} // namespace

TDlgMemoZoeken::TDlgMemoZoeken(QWidget* eigenaar, std::function<Sjabloonmemo*()> actieveMemo)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(new Ui::DlgMemoZoeken), actieveMemo(std::move(actieveMemo))
{
    // This must come before the connections, which need the controls it sets up.
    bouw(*ui);
    connect(ui->ButZoek, &QPushButton::clicked, this, veilig("TDlgMemoZoeken::zoek", [this] { zoekVolgende(); }));
    connect(ui->ButVervang, &QPushButton::clicked, this, veilig("TDlgMemoZoeken::vervang", [this] { vervang(); }));
    connect(ui->ButVervangAlles, &QPushButton::clicked, this,
            veilig("TDlgMemoZoeken::vervangAlles", [this] { vervangAlles(); }));
    connect(ui->ButSluit, &QPushButton::clicked, this, &QWidget::close);
    connect(ui->EdtZoek, &QLineEdit::textChanged, this, &TDlgMemoZoeken::zoektekstGewijzigd);
}

TDlgMemoZoeken::~TDlgMemoZoeken() = default;

void TDlgMemoZoeken::toon(bool metVervangen)
{
    setWindowTitle(ClsVertaler::vertaal(metVervangen ? u"Vervangen"_s : u"Zoeken"_s));
    for (QWidget* control : QWidgetList{ui->LblVervang, ui->EdtVervang, ui->ButVervang, ui->ButVervangAlles})
        control->setVisible(metVervangen);
    // Without a word at the cursor the previous search text stays.
    if (const QString woord = actieveMemo()->woordBijCursor(); !woord.isEmpty())
        ui->EdtZoek->setText(woord);
    // Selected as a whole, so that typing replaces it at once.
    ui->EdtZoek->selectAll();
    ui->EdtZoek->setFocus();
    show();
    activateWindow();
}

bool TDlgMemoZoeken::heeftZoektekst() const
{
    return !ui->EdtZoek->text().isEmpty();
}

// Begins beside the selection, and selects what it finds.
bool TDlgMemoZoeken::zoek(Sjabloonmemo& memo, bool rond, bool omlaag)
{
    int regel = 0, kolom = 0;
    // For a hit at positions 10 to 14, searching down begins at 14 and searching up at 10.
    // Beginning at the other side would find the same hit again.
    const long begin = memo.SendScintilla(omlaag ? memo.SCI_GETSELECTIONEND : memo.SCI_GETSELECTIONSTART);
    memo.lineIndexFromPosition(int(begin), &regel, &kolom);
    // The first false switches regular expressions off, so characters such as "." and "*" are
    // searched for literally.
    return memo.findFirst(ui->EdtZoek->text(), false, ui->chkHoofdletters->isChecked(), ui->chkHeleWoorden->isChecked(),
                          rond, omlaag, regel, kolom);
}

void TDlgMemoZoeken::zoekVolgende()
{
    Sjabloonmemo* memo = actieveMemo();
    if (memo && heeftZoektekst() && !zoek(*memo, true, ui->chkOmlaag->isChecked()))
        meldNietGevonden();
}

// The first click only finds, so that the user sees what will be replaced.
void TDlgMemoZoeken::vervang()
{
    Sjabloonmemo* memo = actieveMemo();
    const auto hoofdletters = ui->chkHoofdletters->isChecked() ? Qt::CaseSensitive : Qt::CaseInsensitive;
    // Replacing requires that the selection equals the search text, with case counting only if its
    // box is ticked. In other cases zoekVolgende takes over, which also copes with a missing memo
    // or an empty search text.
    if (!memo || memo->isReadOnly() || !heeftZoektekst() ||
        memo->selectedText().compare(ui->EdtZoek->text(), hoofdletters) != 0)
        return zoekVolgende();
    memo->replaceSelectedText(ui->EdtVervang->text());
    // Moves on to the next hit. No message follows when there is none, because the replacement
    // itself succeeded.
    zoek(*memo, true, ui->chkOmlaag->isChecked());
}

void TDlgMemoZoeken::vervangAlles()
{
    Sjabloonmemo* memo = actieveMemo();
    if (!memo || memo->isReadOnly() || !heeftZoektekst())
        return;
    // Remembered because the search moves the cursor.
    const int regel = memo->cursorregel();
    bool gevonden = false;
    memo->setCursorPosition(0, 0);
    // Groups all replacements, so that the user can undo them in one step.
    memo->beginUndoAction();
    // The search does not wrap round, and each round begins after the text just inserted.
    // Otherwise replacing "a" by "aa" would keep finding its own result and never end.
    for (; zoek(*memo, false, true); gevonden = true)
        memo->replaceSelectedText(ui->EdtVervang->text());
    memo->endUndoAction();
    memo->gaNaarRegel(regel);
    if (!gevonden)
        meldNietGevonden();
}
