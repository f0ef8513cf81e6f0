#pragma once
#include "lists/clsAantekeningen.h"
#include "services/vensters/clsVensterbasis.h"
#include <QTimer>
#include <memory>

class QTreeWidgetItem;

namespace Ui
{
class FrmAantekening;
}

// The free notes of the open tree: their titles at the left, the chosen one at the right. What is typed is stored after
// a pause, and whenever the user or the program turns to something else. It serves one tree; the main window owns it.
class TFrmAantekening : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TFrmAantekening(QWidget* eigenaar);
    ~TFrmAantekening() override;

    void toon(); // raises when the notes can't be read; the window stays away then

    void pasLettertypeAan() override;
    void pasAlleenLezenAan(QObject* component) override;

Q_SIGNALS:
    void gewijzigd(); // there is something to save

protected:
    void FormShow() override;
    void FormHide() override;
    void FormDeactivate() override;
    void FormKeyDown(QKeyEvent* gebeurtenis) override;

private:
    void bindKnoppen();
    void volgStamboom();
    void laad();
    void vulBoom(int teKiezen);
    void toonAantekening(int positie);
    void zetKnoppen();
    void kies(QTreeWidgetItem* item);
    void klap(QTreeWidgetItem* item);

    void getypt();
    bool legVast();         // false: it is still only in the fields, and the user has been told
    void legVastOnderweg(); // tells of a failure only once

    // Stores what was typed, makes the change, and shows the note at the position that it answers.
    bool wijzigBoom(const std::function<int()>& wijziging);
    void nieuweAantekening(bool eronder);
    void hernoem();
    void butVerwijderClick();
    void butDatumClick();
    void butImportClick();

    std::unique_ptr<Ui::FrmAantekening> ui;
    std::unique_ptr<ClsAantekeningen> aantekeningen; // null when they could not be read, and once the tree closes
    std::vector<QTreeWidgetItem*> items;             // by position
    int huidige = ClsAantekeningen::geen;
    QTimer pauze;
    bool onbewaard = false, mislukt = false;
    bool bezig = false; // filling the controls, or storing: their signals and a message box mean nothing then
};
