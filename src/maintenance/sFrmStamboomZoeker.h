#pragma once
#include "maintenance/gevondenBestand.h"
#include "maintenance/schijven.h"
#include "services/vensters/clsVensterbasis.h"
#include "services/vensters/lopendWerk.h"
#include <QTemporaryDir>
#include <array>
#include <memory>

class ClsThreadStamboomzoeker;
class QCheckBox;
class QLabel;
namespace Ui
{
class FrmStamboomZoeker;
}

// The tree finder: searches drives for trees, backups and files of the program, and lets the user open or delete them.
// It is modeless, stays when the tree is closed, and frees itself; there may be several.
class TFrmStamboomZoeker : public ClsVensterbasis, public ILopendWerk
{
    Q_OBJECT
public:
    explicit TFrmStamboomZoeker(QWidget* eigenaar, std::vector<Schijf> schijven = Schijf::alle());
    ~TFrmStamboomZoeker() override;

Q_SIGNALS:
    void openGevraagd(const QString& pad); // of a tree file or a backup archive

protected:
    void FormShow() override;
    void FormDeactivate() override;
    void FormClose(Sluitactie& actie) override;
    void FormKeyDown(QKeyEvent* gebeurtenis) override;
    bool stopWerk() override; // what was found stays; the next time the window closes

private:
    void bouwSchijven();
    void bouwLijst();
    QStringList gekozenMappen() const;
    void Button1Click();
    void Button2Click();
    void Button3Click();
    void Button5Click();
    void ListView1ColumnClick(int kolom);
    void zoekenKlaar();
    void zetZoekend(bool zoekend);
    void sorteer();
    void toonRijen();
    void verwijderGekozen();
    const GevondenBestand* gekozen() const; // null: none

    std::unique_ptr<Ui::FrmStamboomZoeker> ui;
    const std::vector<Schijf> schijven;
    std::array<std::vector<std::pair<QCheckBox*, QString>>, Schijf::geen> groepen; // each box with its drive
    QLabel *paneelStatus, *paneelVolgorde, *paneelMap;
    std::vector<GevondenBestand> rijen;
    int sorteerkolom = GevondenBestand::kolomMap, richting = 1;
    QTemporaryDir tijdelijkeMap;
    std::unique_ptr<ClsThreadStamboomzoeker> thread; // last, so that it ends before what it reports to
};
