#pragma once
#include "database/records/clsConditieRecord.h"
#include "services/vensters/clsVensterbasis.h"
#include <memory>

class Ledenlijst;

namespace Ui
{
class FrmZoekresultaat;
}

// The persons that one search found. Every search makes a new one with the main window as its owner; it frees itself
// when it is closed.
class TFrmZoekresultaat : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TFrmZoekresultaat(QWidget* eigenaar);
    ~TFrmZoekresultaat() override;

    void zetConditie(const ClsConditieData& regel);
    void vulLijst(std::vector<std::uint32_t> personen);
    void pasAlleenLezenAan(QObject* component) override;

Q_SIGNALS:
    void groepGemaakt(std::uint32_t groepId);

protected:
    void FormClose(Sluitactie& actie) override { actie = Sluitactie::geefVrij; }

private:
    void ButGroepClick();

    std::unique_ptr<Ui::FrmZoekresultaat> ui;
    Ledenlijst* lijst = nullptr;
    ClsConditieData conditie;
};
