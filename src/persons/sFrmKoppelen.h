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
// linked. OK has the caller store and link the person, with the questions that this brings. When it is refused, the
// dialog stays open with what was typed.
//
//     TFrmKoppelen dialoog(this, [](ClsPersoonNieuw& wie) { return ...; });
//     dialoog.toonKoppeling(nieuw);
//     if (const int antwoord = dialoog.ShowModal(); antwoord == mrOk || antwoord == TFrmKoppelen::mrVolgende)
class TFrmKoppelen : public ClsVensterbasis
{
    Q_OBJECT
public:
    static constexpr int mrVolgende = 4; // accepted, and another one follows
    static constexpr unsigned geslachtNietGekozen = 4;

    // Links the person, who is new while he has no id, and gives him one. False: refused.
    using Verbind = std::function<bool(ClsPersoonNieuw& wie)>;

    TFrmKoppelen(QWidget* eigenaar, Verbind verbind);
    ~TFrmKoppelen() override;

    // The values to begin with. `nooit` are not offered to choose: nobody is his own father.
    void toonKoppeling(const ClsPersoonNieuw& nieuw, const std::vector<std::uint32_t>& nooit = {});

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
    unsigned gekozenGeslacht() const;
    ClsPersoon ingevoerd() const;
    std::uint32_t gekozen() const;

    std::unique_ptr<Ui::FrmKoppelen> ui;
    const Verbind verbind;
    ClsPersoonNieuw begin;
    std::vector<std::uint32_t> nooit;
    bool klaar = false;                  // or busy with it
    std::vector<std::uint32_t> gevonden; // whom the list shows
    bool opDeRij = false;                // the sex is being chosen with the keys that go from one to the next
};
