#pragma once
#include "services/instelling.h"
#include <QWidget>
#include <cstdint>
#include <span>
#include <vector>

class QHBoxLayout;
class QLineEdit;
class QToolButton;
class Rooster;

// A sortable list of records as a frame: a search field, a sort lock, and a grid whose columns the user can move, size,
// hide and sort by. The layout lives in the settings; frames that share those settings follow each other. A derived
// class says what the columns and rows are, and calls schaalKolommen at the end of its constructor. Main thread only.
class TCmpGeneriekeTekstenLijst : public QWidget
{
    Q_OBJECT
public:
    ~TCmpGeneriekeTekstenLijst() override;

    void schaalKolommen(); // takes order and widths from the settings
    void verbergBalk();    // a window that shows more than the list has no room for its search field and buttons
    Rooster* rooster() const { return Grd; }
    std::uint32_t idOpRij(int rij) const; // 0: none
    std::uint32_t huidigId() const;
    std::vector<std::uint32_t> gekozenIds() const;

protected:
    // The arrays of a list's section in the settings, each with one entry for every column.
    struct Indeling {
        std::span<Instellingen::Waarde<int>> volgorde, breedte, zichtbareBreedte, sortering;
        Instellingen::Vlag& slot;
    };
    TCmpGeneriekeTekstenLijst(QWidget* ouder, const char* roosternaam, const Indeling& indeling);

    virtual QString kop(int kolom) const = 0; // untranslated; empty for a column that is never shown or offered
    virtual QString celHtml(int kolom, std::uint32_t id) const = 0;
    virtual bool isSorteerbaar(int) const { return true; }
    virtual int standaardbreedte(int kolom) const = 0;
    virtual int inhoudsbreedte(int) const { return 0; } // in pixels: what its cells need at least
    virtual int breedteOpScherm(int kolom) const;
    virtual int zoekRij(const QString& begin) const = 0; // -1: none
    virtual void sorteer() = 0;                          // the sort keys have changed
    virtual void standaardKolommen() = 0;                // resets the settings

    void zetRijen(std::vector<std::uint32_t> ids); // whoever is chosen stays so
    QToolButton* voegKnopToe(const char* naam, const char* beeld, const QString& hint);
    std::vector<TCmpGeneriekeTekstenLijst*> gelijkeLijsten() const; // with the same settings, this one included
    std::vector<int> getoondeKolommen() const;                      // by the settings, from the left
    bool isKolomGetoond(int kolom) const;

    Rooster* const Grd;
    QLineEdit* const EdtZoek;
    std::vector<std::uint32_t> rijen; // the record of each row, without the heading

private:
    void bouwBalk();
    void bindKolommen();
    void zetSlot();
    int zoekEnToon(const QString& begin);
    int aantalKolommen() const { return int(indeling.volgorde.size()); }
    QString koptekst(int kolom, int breedte) const;
    void schaalAlleLijsten();
    void sorteerOp(int kolom);
    void kolommenmenu(const QPoint& plaats);

    const Indeling indeling;
    QWidget* const PnlBalk;
    QToolButton* ButSorteerslot = nullptr;
};
