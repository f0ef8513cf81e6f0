#pragma once
#include <QWidget>
#include <cstdint>

class ClsPersoon;
class Rooster;

// The persons of the open tree in the order of their list, as a frame for several windows. All of them show the same
// columns: what the user does to those of one, the others follow.
class TCmpPersonenlijst : public QWidget
{
    Q_OBJECT
public:
    explicit TCmpPersonenlijst(QWidget* ouder = nullptr);
    ~TCmpPersonenlijst() override;

    void laadLijst(std::uint32_t persoonId); // and stands on this person
    void vernieuwLijst() { laadLijst(0); }
    std::uint32_t persoonOpRij(int rij) const; // 0: none

Q_SIGNALS:
    void persoonGekozen(std::uint32_t persoonId); // by the user

private:
    void toonNamen();
    void pasKolommenToe();
    void onthoudKolomvolgorde();
    void sorteerOp(int kolom);
    void kolommenmenu(const QPoint& plaats);

    Rooster* GrdPersonen;
};
