#pragma once
#include "maintenance/clsConversieNaar8.h"
#include "services/vensters/clsVensterbasis.h"

namespace Ui
{
class DlgConversieNaar8;
}

// Shows the conversion of an older tree while it is being opened. It lives for one conversion, which can't be stopped.
class TDlgConversieNaar8 : public ClsVensterbasis, private IConversievenster
{
    Q_OBJECT
public:
    TDlgConversieNaar8();
    ~TDlgConversieNaar8() override;

    static void registreer(); // from now on opening an older tree converts it
    bool Execute(const QString& stamboompad);

protected:
    void FormClose(Sluitactie& actie) override { actie = Sluitactie::weiger; }

private:
    void toonStap(const QString& stap) override;
    void toonBestand(const QString& bestand) override;
    void toonVoortgang(int positie, int maximum) override;
    void bestandGereed() override;

    std::unique_ptr<Ui::DlgConversieNaar8> ui;
};
