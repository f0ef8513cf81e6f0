#pragma once
#include "clsThreadPlugin.h"
#include "services/vensters/clsVensterbasis.h"
#include <memory>

namespace Ui
{
class DlgWachtOpPlugin;
}

// Stands while the plug-in worker fills the list for the manager, and closes itself. Show it modally: the result is
// mrOk when the worker came to its end. List and support object are the opener's.
class TDlgWachtOpPlugin : public ClsVensterbasis
{
    Q_OBJECT
public:
    TDlgWachtOpPlugin(QWidget* eigenaar, Pakketlijst& lijst, ClsThreadPlugin::Modus modus,
                      ClsThreadOndersteuningPlugin& ondersteuning);
    ~TDlgWachtOpPlugin() override;

protected:
    void FormShow() override;
    void FormHide() override;

private:
    void klaar();

    std::unique_ptr<Ui::DlgWachtOpPlugin> ui;
    Pakketlijst& lijst;
    const ClsThreadPlugin::Modus modus;
    ClsThreadOndersteuningPlugin& ondersteuning;
};
