#pragma once
#include "database/materiaalbestanden.h"
#include "sCmpGeneriekeTekstenLijst.h"

// The media of the open tree in the order of their list: the left half of the media window.
class TCmpMateriaallijst : public TCmpGeneriekeTekstenLijst
{
    Q_OBJECT
public:
    explicit TCmpMateriaallijst(QWidget* ouder = nullptr);

    void laadLijst(); // keeps the top row, and the selected item as long as it exists
    void selecteer(std::uint32_t materiaalId);
    void vergeetBestanden(); // looks again which files exist

protected:
    QString kop(int kolom) const override;
    QString celHtml(int kolom, std::uint32_t id) const override;
    int standaardbreedte(int kolom) const override;
    int zoekRij(const QString& begin) const override;
    void sorteer() override;
    void standaardKolommen() override;

private:
    QString celtekst(int kolom, std::uint32_t id) const;
    int rijVan(std::uint32_t id) const; // 0: none

    mutable Materiaalbestanden bestanden;
};
