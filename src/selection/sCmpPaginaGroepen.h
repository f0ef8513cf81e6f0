#pragma once
#include "database/records/clsGroepRecord.h"
#include <QWidget>
#include <memory>

class Ledenlijst;
class QMenu;
class QTabWidget;

namespace Ui
{
class CmpPaginaGroepen;
}

// The page of the main window with the groups of the current person, and the members of the one that is selected.
class TCmpPaginaGroepen : public QWidget
{
    Q_OBJECT
public:
    TCmpPaginaGroepen(QTabWidget* boek, QWidget* pagina); // fills that page, and keeps its tab up to date
    ~TCmpPaginaGroepen() override;

    ClsGroepRecord gekozenGroep() const; // id 0: the person has none

Q_SIGNALS:
    // To be filled. It is about this person: the chosen member, or in the list of groups the current person.
    void menuOpent(QMenu& menu, std::uint32_t persoonId);

protected:
    void showEvent(QShowEvent* gebeurtenis) override;

private:
    void toonGroepen();
    void toonGroepPersonen();

    std::unique_ptr<Ui::CmpPaginaGroepen> ui;
    QTabWidget* const boek;
    std::vector<ClsGroepRecord> groepen;
    std::uint32_t persoonId = 0; // whose groups they are
    Ledenlijst* leden = nullptr;
};
