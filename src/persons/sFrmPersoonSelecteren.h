#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <memory>
#include <vector>

namespace Ui
{
class FrmPersoonSelecteren;
}

// Lets the user tick some of a few persons.
class TFrmPersoonSelecteren : public ClsVensterbasis
{
    Q_OBJECT
public:
    TFrmPersoonSelecteren(QWidget* eigenaar, const QString& titel, const QStringList& namen);
    ~TFrmPersoonSelecteren() override;
    std::vector<int> gekozen() const; // their positions

private:
    std::unique_ptr<Ui::FrmPersoonSelecteren> ui;
};
