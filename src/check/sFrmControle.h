#pragma once
#include "check/clsControleRegel.h"
#include "services/vensters/clsVensterbasis.h"
#include <memory>
#include <vector>

namespace Ui
{
class FrmControle;
}

// The findings of one data check, a row for each, from which the user goes to the persons. Every check makes a new one
// with the main window as its owner; it frees itself when it is closed.
class TFrmControle : public ClsVensterbasis
{
    Q_OBJECT
public:
    TFrmControle(QWidget* eigenaar, std::vector<ClsControleRegel> regels);
    ~TFrmControle() override;

protected:
    void FormShow() override;
    void FormHide() override;
    void FormClose(Sluitactie& actie) override;
    bool eventFilter(QObject* object, QEvent* gebeurtenis) override;

private:
    QStringList celregels(int rij) const;         // as mini-HTML, the persons in bold
    int tekstregelOp(int rij, QPoint punt) const; // 0 or 1: the line of that person; 2: elsewhere
    std::uint32_t kiesPersoon(int rij, int tekstregel);
    QPoint muis() const; // in the list
    void ListClickCell(int rij);
    void popActiePopup(QMenu& popActie);
    void mitUitsluitenClick(std::uint32_t id);
    void ButInstellingClick();

    std::unique_ptr<Ui::FrmControle> ui;
    std::vector<ClsControleRegel> regels;
};
