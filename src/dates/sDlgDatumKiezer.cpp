/*
 * Lets the user pick one day in a calendar or a date field that are kept equal, and hands that day
 * back when the window closes. The constructor puts today in both before it connects them, so that
 * first filling sets off no handler. FormClose then reads the calendar alone, which is enough
 * because a change in the field has already reached it.
 */
#include "dates/sDlgDatumKiezer.h"
#include "platform/buitenwereld.h"
#include "platform/vensters/veilig.h"
#include "ui_sDlgDatumKiezer.h"
#include <QSignalBlocker>

TDlgDatumKiezer::TDlgDatumKiezer(QWidget* eigenaar, QDate* gekozenDatum)
    : ClsVensterbasis(eigenaar, Rand::dialoog), ui(std::make_unique<Ui::DlgDatumKiezer>()), gekozenDatum(gekozenDatum)
{
    bouw(*ui);
    const QLocale taal = buitenwereld().locale();
    const QDate vandaag = buitenwereld().vandaag();
    ui->Calender->setLocale(taal);
    ui->Calender->setFirstDayOfWeek(Qt::Monday); // the week numbers are ISO's
    ui->Calender->setSelectedDate(vandaag);
    ui->DateTimePicker->setLocale(taal);
    ui->DateTimePicker->setDisplayFormat(taal.dateFormat(QLocale::LongFormat));
    ui->DateTimePicker->setDate(vandaag);

    // Each follows the other without an echo.
    connect(ui->DateTimePicker, &QDateEdit::dateChanged, this, [this](QDate datum) {
        // Without the blocker the calendar would report this change and set the field again. It
        // lasts until the lambda ends.
        const QSignalBlocker stil(ui->Calender);
        ui->Calender->setSelectedDate(datum);
    });
    connect(ui->Calender, &QCalendarWidget::selectionChanged, this, [this] {
        const QSignalBlocker stil(ui->DateTimePicker);
        ui->DateTimePicker->setDate(ui->Calender->selectedDate());
    });
    connect(ui->Calender, &QCalendarWidget::activated, this, &TDlgDatumKiezer::CalenderDblClick);
}

TDlgDatumKiezer::~TDlgDatumKiezer() = default;

// A double-click on the title with the month and its arrows only leafs through the months.
void TDlgDatumKiezer::CalenderDblClick()
{
    constexpr int titelhoogte = 40;
    const QPoint plaats = ui->Calender->mapFromGlobal(QCursor::pos());
    // The height counts from the calendar's own top edge: at 39 nothing happens, at 40 the window
    // closes with mrOk.
    if (!ui->Calender->rect().contains(plaats) || plaats.y() >= titelhoogte)
        zetModaalResultaat(mrOk);
}

void TDlgDatumKiezer::FormKeyDown(QKeyEvent* gebeurtenis)
{
    if (gebeurtenis->key() == Qt::Key_Return || gebeurtenis->key() == Qt::Key_Enter) {
        gebeurtenis->accept();
        CalenderDblClick();
    }
}

// The pointer is written without a test, so the caller's date must exist until the window has
// closed.
void TDlgDatumKiezer::FormClose(Sluitactie& actie)
{
    *gekozenDatum = ui->Calender->selectedDate();
    actie = Sluitactie::geefVrij;
}
