#pragma once
#include "services/vensters/clsVensterbasis.h"

class TCmpPersonenlijst;

// The persons of the tree in a window of their own. It follows the main window, and a click leads that to a person.
class TFrmPersonenlijst : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TFrmPersonenlijst(QWidget* eigenaar);
    void toonPersoon(std::uint32_t id);

    TCmpPersonenlijst* const lijst;

protected:
    void FormShow() override;
    void FormHide() override;
    void FormActivate() override;
    void FormDeactivate() override;
};
