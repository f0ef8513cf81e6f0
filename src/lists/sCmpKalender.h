#pragma once
#include "lists/kalender.h"
#include <QTimer>
#include <QWidget>
#include <memory>

class Rooster;
namespace Ui
{
class CmpKalender;
}

// The content of the calendar window: the anniversaries of the open tree on one page and the feast days on another.
// The rows stay as they are until the next `ververs`.
class TCmpKalender : public QWidget
{
    Q_OBJECT
public:
    explicit TCmpKalender(QWidget* ouder);
    ~TCmpKalender() override;

    // Reads the tree again. The first time it selects the next anniversary, later whichever is selected stays so.
    void ververs();
    // The same after another person is shown. A large tree is read when the user pauses, not at each of his steps.
    void volgHoofdvenster();
    Rooster* rooster() const;                  // of the anniversaries
    std::uint32_t persoonOpRij(int rij) const; // 0: none

protected:
    bool eventFilter(QObject* object, QEvent* gebeurtenis) override;

private:
    void bindKalender();
    void vulKalender();
    const StructKalenderRecord* recordOpRij(int rij) const;
    QString GrdKalenderGetDisplText(int kolom, int rij) const;
    void GrdKalenderClick(); // the feast days go to the year of the selected row
    void gaNaarPersoonZonderVerversen(std::uint32_t persoonId);
    void butUitvoerClick();

    std::unique_ptr<Ui::CmpKalender> ui;
    std::vector<StructKalenderRecord> kalenderRecords;
    QTimer pauze;
    bool vastgezet = false; // the rows are in use, and `ververs` leaves them alone
};
