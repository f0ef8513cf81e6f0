#pragma once
#include "database/clsDatabase.h"
#include "database/records/clsConditieRecord.h"
#include "services/vensters/clsVensterbasis.h"
#include <memory>

namespace Ui
{
class DlgWijzigGroepEigenschappen;
}

// Edits the name and the conditions of a group. Modal; the caller stores them after OK.
class TDlgWijzigGroepEigenschappen : public ClsVensterbasis
{
    Q_OBJECT
public:
    TDlgWijzigGroepEigenschappen(QWidget* eigenaar, int groepsoort, const QString& naam,
                                 std::vector<ClsConditie> condities);
    ~TDlgWijzigGroepEigenschappen() override;

    QString naam() const;
    std::vector<ClsConditie> condities;

private:
    void bewerkRegel(int rij); // -1: a new one
    void ButVerwijderenClick();
    void toonCondities(int rij);
    void zetStatus();

    std::unique_ptr<Ui::DlgWijzigGroepEigenschappen> ui;
    const bool metRegels;
};
