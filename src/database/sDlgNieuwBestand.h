#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <memory>

namespace Ui
{
class DlgNieuwBestand;
}

// Asks where a tree file is to be written, and perhaps where its media are kept. The caller fills in a proposal, shows
// the dialog and reads the answers; the dialog writes no tree.
class TDlgNieuwBestand : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TDlgNieuwBestand(QWidget* eigenaar);
    ~TDlgNieuwBestand() override;

    void zetMetStamboomKeuze(bool aan); // the user may leave the tree out
    void zetAlleenStamboom(bool aan);   // media are not asked for
    void zetAlleenMateriaal();          // for a tree that has no folder for its media yet

    QString stamboomBestand; // proposed, then chosen
    QString materiaalMap;    // the same, with its closing separator
    bool stamboomGekozen = false, materiaalGekozen = false;
    bool vervangen = false; // the user agreed to replace a file

protected:
    void FormShow() override;

private:
    void zetModus();
    void butStamboomClick();
    void butMateriaalClick();
    void Button1Click();
    bool isGoed();

    std::unique_ptr<Ui::DlgNieuwBestand> ui;
    bool metStamboomKeuze = false, alleenStamboom = false;
};
