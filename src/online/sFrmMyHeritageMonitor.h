#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <memory>

class ClsOnlineMatching;
namespace Ui
{
class FrmMyHeritageMonitor;
}

// Shows developers the state of online matching and collects its monitor lines, also while it is hidden. The main
// window owns it.
class TFrmMyHeritageMonitor : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TFrmMyHeritageMonitor(QWidget* eigenaar = nullptr);
    ~TFrmMyHeritageMonitor() override;
    void toonGegevens(const ClsOnlineMatching& matching);

private:
    std::unique_ptr<Ui::FrmMyHeritageMonitor> ui;
};
