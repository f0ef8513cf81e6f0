#pragma once
#include "database/records/clsGroepRecord.h"
#include "services/vensters/clsVensterbasis.h"
#include <memory>

class Ledenlijst;

namespace Ui
{
class FrmGroep;
}

// The groups of the open tree with their members, and all that can be done with a group. There is one, owned by the
// main window; closing hides it.
class TFrmGroep : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TFrmGroep(QWidget* eigenaar);
    ~TFrmGroep() override;

    void vulGroepen(std::uint32_t groepId); // and selects this one; 0: whichever is selected stays so
    void vernieuw() { vulGroepen(0); }
    void herberekenGroep(std::uint32_t groepId);
    void pasAlleenLezenAan(QObject* component) override;

Q_SIGNALS:
    // The person list is narrowed to the group, and the privacy question is answered, until this returns.
    void splitsenGevraagd(const QString& pad, const QString& materiaalmap);
    void selectieGewijzigd(); // the view of the person list

protected:
    void FormShow() override;
    void FormHide() override;

private:
    ClsGroepRecord gekozenGroep() const; // id 0: none
    void toonPersonenVanGeselecteerdeGroep();
    void zetStatus();
    void ButNieuwClick();
    void ButEigenschappenClick();
    void ButCombinerenClick();
    void ButHerberekenenClick() { herberekenGroep(gekozenGroep().id); }
    void ButVerwijderenClick();
    void ButLijstPersonenClick();
    void ButGedcomClick();
    void ButSplitstClick();
    void ButSelecterenClick();
    void ButAllePersonenClick();
    void metGroepAlsSelectie(const std::function<void()>& werk);

    std::unique_ptr<Ui::FrmGroep> ui;
    std::vector<ClsGroepRecord> groepen; // as listed
    Ledenlijst* leden = nullptr;
};
