#pragma once
#include "reports/vensters/dialoogvelden.h"
#include "services/vensters/clsVensterbasis.h"
#include <memory>

namespace Ui
{
class FrmSjabTabbladDialoog;
}

// The larger form of a running template: tabs, each with columns of framed boxes. It is made for one showing, on the
// main thread while the report thread waits, and opens where the last one was confirmed.
class TFrmSjabTabbladDialoog : public ClsVensterbasis
{
    Q_OBJECT
public:
    TFrmSjabTabbladDialoog(QWidget* eigenaar, Sjabloontabbladdialoog& dialoog);
    ~TFrmSjabTabbladDialoog() override;

    // Shows the form, and after OK writes the answers into its items. False when the user cancelled.
    static bool vraag(QWidget* eigenaar, Sjabloontabbladdialoog& dialoog);

    void pasAlleenLezenAan(QObject*) override {} // the answers don't change the tree

private:
    QWidget* bouwTabblad(Sjabloontabbladdialoog::Tabblad& tabblad, const QString& sjabloonmap);
    void kiesMaatEnPlaats(int breedte, const std::vector<QWidget*>& bladen);

    std::unique_ptr<Ui::FrmSjabTabbladDialoog> ui;
    std::vector<Dialoogvelden> vakken;
};
