#pragma once
#include "database/records/clsConditieRecord.h"
#include "services/vensters/clsVensterbasis.h"
#include <memory>

namespace Ui
{
class DlgSelectie;
}

// Asks for one rule, to search with or for a group. Modal; it holds the rule after OK.
class TDlgSelectie : public ClsVensterbasis
{
    Q_OBJECT
public:
    TDlgSelectie(QWidget* eigenaar, const ClsConditieData& begin);
    ~TDlgSelectie() override;

    ClsConditieData conditie;

protected:
    void FormShow() override;

private:
    std::unique_ptr<Ui::DlgSelectie> ui;
};
