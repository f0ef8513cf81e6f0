#pragma once
#include "database/records/clsPersoonNieuw.h"
#include "services/vensters/clsVensterbasis.h"
#include <memory>
#include <vector>

class QLineEdit;

namespace Ui
{
class FrmKoppelen;
}

// The link dialog: enters a new person, or lets the user choose one from the tree, and asks as what the person is
// linked. OK stores the person; the link is up to the caller.
//
//     TFrmKoppelen dialoog(this);
//     dialoog.toonKoppeling(nieuw);
//     if (const int antwoord = dialoog.ShowModal(); antwoord == mrOk || antwoord == TFrmKoppelen::mrVolgende)
//         dialoog.leesKoppeling(nieuw);
class TFrmKoppelen : public ClsVensterbasis
{
    Q_OBJECT
public:
    static constexpr int mrVolgende = 4; // accepted, and another one follows
    static constexpr unsigned geslachtNietGekozen = 4;

    explicit TFrmKoppelen(QWidget* eigenaar);
    ~TFrmKoppelen() override;

    // The values to begin with. `nooit` are not offered to choose: nobody is his own father.
    void toonKoppeling(const ClsPersoonNieuw& nieuw, const std::vector<std::uint32_t>& nooit = {});
    // Fills in person and kind: the person entered, now part of the tree, or the one chosen.
    void leesKoppeling(ClsPersoonNieuw& uit) const;

protected:
    void FormShow() override;
    void FormHide() override;
    void FormKeyDown(QKeyEvent* gebeurtenis) override;

private:
    QString titel() const;
    void vulSoorten();
    QLineEdit* eersteLegeNaam() const;
    void kiesGeslacht(QKeyEvent* gebeurtenis);
    void zoekPersonen();
    void accepteer(int antwoord);
    void controleerInvoer(); // raises with what is wrong, and goes there
    ClsPersoon ingevoerd() const;
    std::uint32_t gekozen() const;

    std::unique_ptr<Ui::FrmKoppelen> ui;
    ClsPersoonNieuw begin;
    std::vector<std::uint32_t> nooit;
    std::uint32_t persoonId = 0;         // entered or chosen
    std::vector<std::uint32_t> gevonden; // whom the list shows
    bool opDeRij = false;                // the sex is being chosen with the keys that go from one to the next
};
