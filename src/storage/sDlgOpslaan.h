#pragma once
#include "services/vensters/clsVensterbasis.h"
#include "services/voortgang.h"
#include <memory>

namespace Ui
{
class DlgOpslaan;
}

// The small window that tells which tree is being packed or unpacked, and how far it is. It lives for one run, which
// owns it, and the user can't close it.
class TDlgOpslaan : public ClsVensterbasis, public IVoortgang
{
    Q_OBJECT
public:
    static void registreer(); // from then on packing shows it

    explicit TDlgOpslaan(const QString& titel);
    ~TDlgOpslaan() override;

    void zetMaximum(int maximum) override;
    void zetPositie(int positie) override;
    int positie() const override { return stappen; }

protected:
    void FormClose(Sluitactie& actie) override { actie = Sluitactie::weiger; }

private:
    std::unique_ptr<Ui::DlgOpslaan> ui;
    int stappen = 0; // may pass the maximum, at which the bar is full
};
