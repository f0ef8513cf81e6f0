#pragma once
#include "database/records/clsConditieRecord.h"
#include "services/vensters/clsVensterbasis.h"
#include <memory>

namespace Ui
{
class DlgGroepSelectie;
}

// Asks which relatives go with a person into a group, and for a new group its name. Modal; it changes no group, and
// remembers its choices in [GroupSelection].
class TDlgGroepSelectie : public ClsVensterbasis
{
    Q_OBJECT
public:
    TDlgGroepSelectie(QWidget* eigenaar, const QString& persoon, bool nieuweGroep);
    ~TDlgGroepSelectie() override;

    ClsConditiePersoon geefKeuzes() const;
    QString groepsnaam() const;

protected:
    void FormHide() override;

private:
    struct Vak;
    std::vector<Vak> vakken() const;

    std::unique_ptr<Ui::DlgGroepSelectie> ui;
};
