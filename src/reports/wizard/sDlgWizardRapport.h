#pragma once
#include "reports/wizard/wizardsjabloon.h"
#include "services/vensters/clsVensterbasis.h"
#include <memory>

namespace Ui
{
class DlgWizardRapport;
}

// The six steps in which the user describes a web site of his tree; the last one writes its template. Show it with
// ShowModal: it frees itself. For the main thread.
class TDlgWizardRapport : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TDlgWizardRapport(QWidget* eigenaar);
    ~TDlgWizardRapport() override;

protected:
    void FormShow() override;
    void FormClose(Sluitactie& actie) override { actie = Sluitactie::geefVrij; }

private:
    enum Stap { stapSoort = 1, stapMap, stapBereik, stapExtra, stapStijl, stapNaam };

    void bindStijlknoppen();
    void WizzardVolgendClick();
    void PlaatsMapKnopClick();
    void StijlTekstClick();
    bool mapIsGoed();
    bool magNaamGebruiken();
    void genereerRapportbeschrijving();

    void toonStap(int nummer);
    void zetVolgendeKnop();
    void zetBereikOpties();
    void zetIndexOpties();
    void toonVoorbeeld();

    const std::unique_ptr<Ui::DlgWizardRapport> ui;
    int stapNummer = stapSoort;
    QFont letterstijl;   // bold and italic, which only the preview shows
    Wizardkeuzes keuzes; // font and colours; the rest is read from the controls at the end
};
