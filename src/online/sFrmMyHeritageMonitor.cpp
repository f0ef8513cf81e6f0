/*
 * Shows the state of the matching object in labels and appends monitor lines to a log field. The
 * lines arrive through the function that the constructor registers; the labels change only when
 * `toonGegevens` is called.
 */
#include "online/sFrmMyHeritageMonitor.h"
#include "database/clsDatabase.h"
#include "online/clsOnlineMatching.h"
#include "services/nsKwistel.h"
#include "services/sFrmLog.h"
#include "ui_sFrmMyHeritageMonitor.h"

using namespace Qt::StringLiterals;

TFrmMyHeritageMonitor::TFrmMyHeritageMonitor(QWidget* eigenaar)
    : ClsVensterbasis(eigenaar), ui(new Ui::FrmMyHeritageMonitor)
{
    bouw(*ui);
    zetVenstersoort(eVenstersoort::onlineMonitor);
    maakLogmemo(ui->MemoLog);
    zetMonitorvenster([memo = QPointer(ui->MemoLog)](const QString& regel) {
        // The registered function can outlive the window. The QPointer becomes null when the field
        // is destroyed, and later lines are then dropped.
        if (memo)
            memo->appendPlainText(regel);
    });
}

TFrmMyHeritageMonitor::~TFrmMyHeritageMonitor() = default;

void TFrmMyHeritageMonitor::toonGegevens(const ClsOnlineMatching& matching)
{
    const ClsMyHeritageRateLimitingRecord& limieten = matching.limieten;
    const QStringList statussen = {u"Online"_s, u"Wait %1 sec"_s.arg(limieten.retryAfter), u"Offline"_s,
                                   u"Switched off"_s, u"Offline"_s};
    // The status is the index in the list, so its order must follow the enum. A value beyond the
    // list leaves the label as it was.
    ui->LblStatus->setText(statussen.value(onlineServerStatus, ui->LblStatus->text()));
    ui->LblStatusVusko->setText(onlineServerStatus == osFoutToken ? u"Bad token"_s : u"Online"_s);
    ui->LblStatusRequestQueue->setText(Database && Database->onlineActief ? u"Opened"_s : u"Closed"_s);
    ui->LblQueued->setNum(int(matching.wachtrij.aantal()));
    // In the other states the limits are shown as 0 instead of the last known numbers.
    const bool bekend = onlineServerStatus == osOnline || onlineServerStatus == osWachten;
    ui->LblWindowsSeconds->setNum(bekend ? limieten.window : 0);
    ui->LblMaxPerWindow->setNum(bekend ? limieten.limit : 0);
    ui->LblLeftWindow->setNum(bekend ? limieten.remaining : 0);
    // Shows when the token expires, not the token itself.
    ui->LblAccessToken->setText(matching.token.vervalstempel().alsTekst());
}
