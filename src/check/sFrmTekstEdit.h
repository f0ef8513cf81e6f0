#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <memory>

namespace Ui
{
class FrmTekstEdit;
}

// The small modal window in which one text of a text list is edited. Text maintenance makes one for each edit.
class TFrmTekstEdit : public ClsVensterbasis
{
    Q_OBJECT
public:
    // `over`: the stored text that the edit is about, when the editor need not hold it.
    TFrmTekstEdit(QWidget* eigenaar, const QString& titel, const QString& tekst, const QString& over = {});
    ~TFrmTekstEdit() override;

    // Exactly the given text while the user has not changed it, whatever the editor makes of its line ends.
    QString tekst() const;

protected:
    void FormKeyDown(QKeyEvent* gebeurtenis) override;

private:
    std::unique_ptr<Ui::FrmTekstEdit> ui;
    const QString gegeven;
    QString getoond; // the same as the editor holds it
};
