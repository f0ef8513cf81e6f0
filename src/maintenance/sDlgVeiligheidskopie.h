#pragma once
#include "services/vensters/clsVensterbasis.h"
#include "services/vensters/lopendWerk.h"
#include <memory>

class ClsDatabase;
class ClsThreadVeiligheidskopie;
namespace Ui
{
class DlgVeiligheidskopie;
}

// Shows a backup that is being written, lets the user stop it, and owns its thread. It is modeless and frees itself.
class TDlgVeiligheidskopie : public ClsVensterbasis, public ILopendWerk
{
    Q_OBJECT
public:
    // `gereed` is called once, when the dialog has closed: with the path of the archive, empty when there is none.
    TDlgVeiligheidskopie(QWidget* eigenaar, ClsDatabase& boom, const QString& bestandsnaam, bool metMateriaal,
                         std::function<void(const QString&)> gereed);
    ~TDlgVeiligheidskopie() override;

    void start(bool magOudeOpruimen); // see ClsThreadVeiligheidskopie
    void wacht();                     // returns when the backup has ended and `gereed` was called

protected:
    void FormClose(Sluitactie& actie) override { actie = Sluitactie::geefVrij; }
    bool stopWerk() override;

private:
    void ButStopClick();

    std::unique_ptr<Ui::DlgVeiligheidskopie> ui;
    std::function<void(const QString&)> gereed;
    std::unique_ptr<ClsThreadVeiligheidskopie> thread; // null once the run is over
    bool wachten = false;
};
