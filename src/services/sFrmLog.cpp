/*
 * Shows log lines in green on black while the log writes them. The constructor gives Logboek a
 * function that appends each line to the memo, and the destructor takes it back. maakLogmemo
 * stands apart from the window, so other memos can get the same font and edit menu.
 */
#include "sFrmLog.h"
#include "logboek.h"
#include "services/vensters/nsStyle.h"
#include "services/vensters/schermhulp.h"
#include "ui_sFrmLog.h"
#include <QtWidgets>

TFrmLog::TFrmLog(QWidget* eigenaar) : ClsVensterbasis(eigenaar), ui(new Ui::FrmLog)
{
    bouw(*ui);
    zetVenstersoort(eVenstersoort::log);
    maakLogmemo(ui->MemoLog);
    QPalette kleuren = ui->MemoLog->palette();
    kleuren.setColor(QPalette::Base, Qt::black);
    kleuren.setColor(QPalette::Text, Qt::green);
    kleuren.setColor(QPalette::Highlight, Qt::darkGreen);
    kleuren.setColor(QPalette::HighlightedText, Qt::white);
    ui->MemoLog->setPalette(kleuren);
    // Holds a bare `this`, so it may not outlive the window.
    Logboek::zetVenster([this](const QString& regel) { ui->MemoLog->appendPlainText(regel); });
}

TFrmLog::~TFrmLog()
{
    // Runs before `ui` is destroyed, so no later line is sent to a memo that is gone.
    Logboek::zetVenster({});
}

void maakLogmemo(QPlainTextEdit* memo)
{
    QFont font = NsStyle::lettertype(NsStyle::geefLettergrootte());
    font.setFamilies({QStringLiteral("Courier New"), QStringLiteral("DejaVu Sans Mono"), QStringLiteral("monospace")});
    memo->setFont(font);
    // A child of the memo, and deleted with it.
    auto* menu = new QMenu(memo);
    menu->setObjectName(QStringLiteral("EditMenu"));
    const auto voegToe = [&](const char* naam, const char16_t* tekst, auto handeling, QKeySequence toets = {}) {
        QAction* item = menu->addAction(QString::fromUtf16(tekst), memo, handeling);
        item->setObjectName(QString::fromLatin1(naam));
        item->setShortcut(toets); // the memo knows these keys itself
        // Limits the key to the menu itself, so that it doesn't compete with the memo for the same
        // key.
        item->setShortcutContext(Qt::WidgetShortcut);
    };
    voegToe("MitKnippen", u"Knippen", &QPlainTextEdit::cut, QKeySequence::Cut);
    voegToe("MitKopieren", u"Kopiëren", &QPlainTextEdit::copy, QKeySequence::Copy);
    voegToe("MitPlakken", u"Plakken", &QPlainTextEdit::paste, QKeySequence::Paste);
    // textCursor() returns a copy, but the copy works on the memo's own document.
    voegToe("MitVerwijderen", u"Verwijderen", [memo] { memo->textCursor().removeSelectedText(); });
    menu->addSeparator();
    voegToe("MitSelecteren", u"Alles selecteren", &QPlainTextEdit::selectAll, QKeySequence::SelectAll);
    // Qt sends this signal only under the policy Qt::CustomContextMenu, which the memo has to
    // bring along.
    QObject::connect(memo, &QWidget::customContextMenuRequested, menu,
                     [=](QPoint plaats) { menu->popup(memo->mapToGlobal(plaats)); });
}

void TFrmLog::toon()
{
    haalNaarVoren(this);
}
