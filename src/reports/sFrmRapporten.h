#pragma once
#include "reports/nsRapportHelper.h"
#include "services/vensters/clsVensterbasis.h"
#include <memory>

class QTreeWidgetItem;
namespace Ui
{
class FrmRapporten;
}

// All reports in one tree, with a page of information about the selected one; from here they are started for the
// current person. The main window keeps one. The folders are read anew each time it is shown.
class TFrmRapporten : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TFrmRapporten(QWidget* eigenaar);
    ~TFrmRapporten() override;

protected:
    void FormShow() override;
    void FormHide() override;
    void FormDeactivate() override;

private:
    void bouwBoom();
    void vulBoom(QTreeWidgetItem* ouder, const std::vector<NsRapportHelper::Rapportingang>& ingangen);
    void TreeViewRapportenChange();
    void ButRapportClick();
    bool BrowserBeforeNavigate2(const QUrl& url, const QString& adres);
    void startRapport(const QString& sjabloon);

    std::unique_ptr<Ui::FrmRapporten> ui;
};
