#pragma once
#include "maintenance/clsThreadOnderhoud.h"
#include "services/vensters/clsVensterbasis.h"
#include "services/vensters/lopendWerk.h"

namespace Ui
{
class DlgBestandherstel;
}

// Shows a clean-up or a repair and owns its thread. The read-only switch is on from its construction until it closes,
// so that the user can go on looking at the tree. It is modeless and frees itself.
class TDlgBestandherstel : public ClsVensterbasis, public ILopendWerk, private IHerstelvenster
{
    Q_OBJECT
public:
    // `afgelopen` is called once, when the dialog has closed: with true after a whole run without a failure.
    TDlgBestandherstel(QWidget* eigenaar, ClsDatabase& boom, bool opschonen, std::function<void(bool)> afgelopen);
    ~TDlgBestandherstel() override;

    static QString titel(bool opschonen); // not translated
    void start();
    void breekAf(); // ends the run and the dialog now; it never counts as a whole run

protected:
    void FormClose(Sluitactie& actie) override { actie = Sluitactie::geefVrij; }
    bool stopWerk() override;

private:
    void toonBestandsnaam(const QString& naam) override;
    void toonVoortgangBestand(int positie, int maximum) override;
    void toonVoortgangTotaal(int positie, int maximum) override;
    void zetStopAan(bool aan) override;
    void toonGereed() override;
    void butStopClick();
    void rondAf(bool magSlagen);

    std::unique_ptr<Ui::DlgBestandherstel> ui;
    ClsDatabase& boom;
    std::function<void(bool)> afgelopen;
    std::unique_ptr<ClsThreadOnderhoud> thread; // null once the run is over
    bool gereed = false;
};
