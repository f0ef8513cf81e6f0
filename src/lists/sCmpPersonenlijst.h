#pragma once
#include "sCmpGeneriekeTekstenLijst.h"

class QMenu;

// The persons of the open tree in the order of their list, as a frame for several windows. All of them show the same
// columns: what the user does to those of one, the others follow.
//
// The rows stay as they are until the list is loaded again, whatever happens in the tree: a click opens the person that
// the user sees.
class TCmpPersonenlijst : public TCmpGeneriekeTekstenLijst
{
    Q_OBJECT
public:
    explicit TCmpPersonenlijst(QWidget* ouder = nullptr);

    void laadLijst(std::uint32_t persoonId); // and stands on this person
    void vernieuwLijst() { laadLijst(0); }
    // The main window shows this person. The list stands on him when he is another; else what the user chose stays.
    void volgPersoon(std::uint32_t persoonId);
    std::uint32_t persoonOpRij(int rij) const; // 0: none

Q_SIGNALS:
    void persoonGekozen(std::uint32_t persoonId); // by the user
    void verwijderenGevraagd(const std::vector<std::uint32_t>& personen);
    void lijstmenuOpent(QMenu* menu, const std::vector<std::uint32_t>& personen); // others may add their commands

protected:
    QString kop(int kolom) const override;
    QString celHtml(int kolom, std::uint32_t id) const override;
    bool isSorteerbaar(int kolom) const override;
    int standaardbreedte(int kolom) const override;
    int inhoudsbreedte(int kolom) const override;
    int breedteOpScherm(int kolom) const override;
    int zoekRij(const QString& begin) const override;
    void sorteer() override;
    void standaardKolommen() override;
    bool eventFilter(QObject* object, QEvent* gebeurtenis) override;

private:
    void bindRijen();
    void kies(int rij);
    void lijstmenu(QMenu& menu);
    void ButLijstClick();
    void bindDatumveld();
    void bewerkDatum(int kolom, int rij);
    void sluitDatum(bool bewaren);
    void plaatsDatumveld();

    std::uint32_t gevolgd = 0;
    QLineEdit* const EdtDatum;         // lies over the cell that is being edited
    std::uint32_t bewerktePersoon = 0; // 0: no cell is
    int bewerkteKolom = 0;
};
