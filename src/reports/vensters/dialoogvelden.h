#pragma once
#include "templates/rapportvenster.h"

class QBoxLayout;
class QWidget;

// The controls of the dialogs that a template defines: one for each item, in a plain dialog and in a box of a dialog
// with tabs. For the main thread; the dialog's description must outlive this object.
class Dialoogvelden
{
public:
    enum class Vorm { los, inTabblad };

    // Appends the controls to the layout. `sjabloonmap` is where pictures are found.
    Dialoogvelden(Sjabloondialoog& dialoog, QBoxLayout* indeling, Vorm vorm, const QString& sjabloonmap = {});

    // Writes what the user entered into the items.
    void leesTerug() const;

private:
    QWidget* maakVeld(const Sjabloondialoog::Item& item) const;
    QWidget* maakKleurveld(const Sjabloondialoog::Item& item) const;
    void plaats(QBoxLayout* indeling, QWidget* veld, const Sjabloondialoog::Item& item) const;

    Sjabloondialoog& dialoog;
    Vorm vorm;
    QString sjabloonmap;
    std::vector<QWidget*> velden; // in the order of the items
};
