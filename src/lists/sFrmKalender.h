#pragma once
#include "services/vensters/clsVensterbasis.h"

class TCmpKalender;

// The tool window with the anniversaries and the feast days. The main window owns it; while it is visible it reads the
// tree again whenever the main window is filled.
class TFrmKalender : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TFrmKalender(QWidget* eigenaar);
    void verversKalender();

    TCmpKalender* const cmpKalender;

protected:
    void FormShow() override;
    void FormHide() override;
    void FormDeactivate() override;
};
