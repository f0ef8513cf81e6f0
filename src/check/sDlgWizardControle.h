#pragma once
#include "services/instelling.h"
#include "services/vensters/clsVensterbasis.h"
#include <memory>
#include <optional>
#include <vector>

class QCheckBox;
namespace Ui
{
class DlgWizardControle;
}

// The modal wizard in which the user chooses what the data check looks at. Its last page checks the whole tree, on the
// main thread, and leaves the findings in a result window that belongs to the wizard's owner.
class TDlgWizardControle : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TDlgWizardControle(QWidget* eigenaar);
    ~TDlgWizardControle() override;

    void instellingenNaarScherm();

private:
    std::vector<std::pair<QCheckBox*, Instellingen::Vlag*>> keuzen() const;
    QList<QCheckBox*> datumkeuzen() const; // those under "Logische volgorde data"
    void bewaarInstellingen();
    void kiesDatums();
    void volgKeuzen();
    void kiesAllesMetShift(bool aan);
    std::optional<int> leeftijd() const; // none unless the field holds a whole number from 0 up
    void toonPagina(QWidget* pagina);
    void ButVolgendeClick();
    void TabStap4Show();

    std::unique_ptr<Ui::DlgWizardControle> ui;
};
