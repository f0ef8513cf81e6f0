#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <cstdint>
#include <memory>
#include <vector>

namespace Ui
{
class FrmMateriaal;
}

// All media of the open tree: the list at the left, and at the right the selected item with its description and the
// persons who have it. The main window owns it; closing hides it.
class TFrmMateriaal : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TFrmMateriaal(QWidget* eigenaar);
    ~TFrmMateriaal() override;

    void vernieuwVenster(); // reloads the list and shows the selected item
    void vernieuwLijst();   // the same, and looks again which files exist
    void selecteerMateriaal(std::uint32_t materiaalId);
    void pasAlleenLezenAan(QObject* component) override;

Q_SIGNALS:
    void persoonGekozen(std::uint32_t persoonId, std::uint32_t materiaalId);
    void getypt(); // the description has a change that is not stored yet

protected:
    void FormShow() override;
    void FormHide() override;
    void FormActivate() override;
    void FormDeactivate() override;
    bool eventFilter(QObject* object, QEvent* gebeurtenis) override;

private:
    struct Eigenaar {
        std::uint32_t persoonId;
        QString naam, omschrijving, gebeurtenis;
        bool publiceren;
    };
    void bindPersonen();
    void volgStamboom();
    void toonItem();
    const Eigenaar& eigenaarOpRij(int rij);
    QString persooncel(int kolom, int rij);
    void schaalPersonen();
    void wisselPubliceren(int rij);
    bool bewaarOmschrijving(); // false: the disk refused it, and it is still in its field
    void meldWijziging();

    std::unique_ptr<Ui::FrmMateriaal> ui;
    std::uint32_t getoond = 0;       // the item at the right
    std::vector<Eigenaar> eigenaars; // of that item; the texts are filled in when a row is first shown
    bool bezig = false;              // storing; a message about it takes the focus away
};
