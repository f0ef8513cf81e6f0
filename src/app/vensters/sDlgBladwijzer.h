#pragma once
#include "platform/tColor.h"
#include "services/vensters/clsVensterbasis.h"
#include <memory>

struct ClsBladwijzer;
namespace Ui
{
class DlgBladwijzer;
}

// Caption, colour and lock of a bookmark.
class TDlgBladwijzer : public ClsVensterbasis
{
    Q_OBJECT
public:
    TDlgBladwijzer(QWidget* eigenaar, const ClsBladwijzer& bladwijzer);
    ~TDlgBladwijzer() override;
    void geefBladwijzer(ClsBladwijzer& bladwijzer) const; // what the user made of it

private:
    void toonKleur();

    std::unique_ptr<Ui::DlgBladwijzer> ui;
    TColor kleur;
};
