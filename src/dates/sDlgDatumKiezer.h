#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <QDate>
#include <memory>

namespace Ui
{
class DlgDatumKiezer;
}

// Picks a day from a month calendar or from a date field. Make it with new and show it modally: it frees itself. Only
// mrOk means that the user chose; the day shown last is written through the pointer in any case.
class TDlgDatumKiezer : public ClsVensterbasis
{
    Q_OBJECT
public:
    TDlgDatumKiezer(QWidget* eigenaar, QDate* gekozenDatum);
    ~TDlgDatumKiezer() override;

protected:
    void FormClose(Sluitactie& actie) override;
    void FormKeyDown(QKeyEvent* gebeurtenis) override;

private:
    void CalenderDblClick();

    std::unique_ptr<Ui::DlgDatumKiezer> ui;
    QDate* gekozenDatum;
};
