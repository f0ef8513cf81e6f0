#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <memory>

struct ClsGroepRecord;

namespace Ui
{
class DlgGroepenCombineren;
}

// Asks for two groups, a set operation and the name of the group that is to hold the result. Modal.
class TDlgGroepenCombineren : public ClsVensterbasis
{
    Q_OBJECT
public:
    TDlgGroepenCombineren(QWidget* eigenaar, const std::vector<ClsGroepRecord>& groepen, int eerste);
    ~TDlgGroepenCombineren() override;

    std::uint32_t maakGroep() const; // after OK; answers its id

private:
    std::unique_ptr<Ui::DlgGroepenCombineren> ui;
};
