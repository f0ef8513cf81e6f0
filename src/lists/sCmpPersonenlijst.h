#pragma once
#include <QWidget>
#include <cstdint>
#include <vector>

class ClsPersoon;
class QLineEdit;
class QToolButton;
class Rooster;

// The persons of the open tree in the order of their list, as a frame for several windows. All of them show the same
// columns: what the user does to those of one, the others follow.
//
// The rows stay as they are until the list is loaded again, whatever happens in the tree: a click opens the person that
// the user sees.
class TCmpPersonenlijst : public QWidget
{
    Q_OBJECT
public:
    explicit TCmpPersonenlijst(QWidget* ouder = nullptr);
    ~TCmpPersonenlijst() override;

    void laadLijst(std::uint32_t persoonId); // and stands on this person
    void vernieuwLijst() { laadLijst(0); }
    void verbergBalk(); // a window that shows more than the list has no room for its search field and lock
    std::uint32_t persoonOpRij(int rij) const; // 0: none
    Rooster* rooster() const { return GrdPersonen; }

Q_SIGNALS:
    void persoonGekozen(std::uint32_t persoonId); // by the user
    void verwijderenGevraagd(const std::vector<std::uint32_t>& personen);

private:
    void bouwBalk();
    void zetSlot();
    int zoekRij(const QString& begin) const;
    void lijstmenu(const QPoint& plaats);
    std::vector<std::uint32_t> gekozenPersonen() const;
    void toonNamen();
    void pasKolommenToe();
    void onthoudKolomvolgorde();
    void sorteerOp(int kolom);
    void sorteer();
    void kolommenmenu(const QPoint& plaats);

    Rooster* GrdPersonen;
    QLineEdit* EdtZoek;
    QToolButton* ButSorteerslot;
    std::vector<std::uint32_t> rijen; // the person of each row, without the heading
};
