#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <memory>

class Dialoogvelden;
struct Sjabloondialoog;
namespace Ui
{
class FrmSjabDialog;
}

// The dialog in which a running template asks for choices, texts or numbers: one frame with items of one kind. It is
// made for one showing, on the main thread while the report thread waits.
class TFrmSjabDialog : public ClsVensterbasis
{
    Q_OBJECT
public:
    TFrmSjabDialog(QWidget* eigenaar, Sjabloondialoog& dialoog);
    ~TFrmSjabDialog() override;

    // Shows the dialog, and after OK writes the answers into its items. False when the user closed it otherwise, and
    // for a kind of item that only a dialog with tabs has.
    static bool vraag(QWidget* eigenaar, Sjabloondialoog& dialoog);

    void pasAlleenLezenAan(QObject*) override {} // the answers don't change the tree

private:
    std::unique_ptr<Ui::FrmSjabDialog> ui;
    std::unique_ptr<Dialoogvelden> velden;
};
