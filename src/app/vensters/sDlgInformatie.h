#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <memory>

namespace Ui
{
class DlgInformatie;
}

// The about box: versions, and the projects on which the program is built. Made for each showing; it frees itself.
class TDlgInformatie : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TDlgInformatie(QWidget* eigenaar = nullptr);
    ~TDlgInformatie() override;

protected:
    void FormShow() override;
    void FormClose(Sluitactie& actie) override { actie = Sluitactie::geefVrij; }
    bool eventFilter(QObject* object, QEvent* gebeurtenis) override;

private:
    std::unique_ptr<Ui::DlgInformatie> ui;
};
