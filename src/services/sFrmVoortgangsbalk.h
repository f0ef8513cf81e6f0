#pragma once
#include "services/vensters/clsVensterbasis.h"
#include "voortgang.h"
#include <QElapsedTimer>
#include <memory>

namespace Ui
{
class FrmVoortgangsbalk;
}

// Tells how far long work on the main thread has come; the one that start-up makes is the program's voortgangsvenster.
// The user can't close it: the work hides it when it is done. Work that is done in a moment never shows it.
class TFrmVoortgangsbalk : public ClsVensterbasis, public IVoortgang
{
    Q_OBJECT
public:
    explicit TFrmVoortgangsbalk(QWidget* eigenaar = nullptr);
    ~TFrmVoortgangsbalk() override;

    void zetMaximum(int maximum) override;
    void zetPositie(int positie) override; // repaints now and then
    int positie() const override;
    void zetTekst(const QString& tekst) override;
    void toon(const QString& titel) override;
    void verberg() override;

protected:
    void FormClose(Sluitactie& actie) override { actie = Sluitactie::weiger; }

private:
    std::unique_ptr<Ui::FrmVoortgangsbalk> ui;
    QElapsedTimer getekend; // or begun, while it waits
    bool wacht = false;     // with showing itself
};
