#pragma once
#include "persons/feiten.h"
#include "services/vensters/clsVensterbasis.h"
#include "storage/bestandsoorten.h"
#include <QHash>
#include <memory>

class QComboBox;
class QLineEdit;

namespace Ui
{
class DlgFeit;
}

// Enters or changes one fact of the open tree; modal. Its texts are stored in the tree when the user accepts, the fact
// itself by the caller. It can be filled and shown again for the next fact.
class TDlgFeit : public ClsVensterbasis
{
    Q_OBJECT
public:
    static constexpr int mrVolgende = 4; // accepted, and the user wants to add another

    explicit TDlgFeit(QWidget* eigenaar);
    ~TDlgFeit() override;

    void toonFeit(const ClsFeitInvoer& gegeven); // a new fact with its own category leaves `CmbCategorie` as it is
    void leesFeit(ClsFeitInvoer& uit) const;     // as it was accepted

    QComboBox* CmbCategorie;

protected:
    void FormShow() override;
    void FormHide() override;

private:
    int soort() const;
    void toonSoort();
    void vulCategorieen();
    void toonTekst(QWidget* veld, const QString& text);
    void accepteer(int modaalResultaat);
    std::uint32_t leesDatum(QLineEdit* veld, std::uint32_t vorige) const;
    std::uint32_t bewaarTekst(QWidget* veld, eKwistelbestand lijst, std::uint32_t vorige) const;
    ClsFeitRecord bewaarVelden() const;

    std::unique_ptr<Ui::DlgFeit> ui;
    ClsFeitInvoer invoer;
    QRect vorigePlaats; // for the next fact its buttons come back under the mouse
    // What each field said when it was filled. One that still says so keeps its stored value, which may hold more than
    // the field can show.
    QHash<const QWidget*, QString> getoond;
};
