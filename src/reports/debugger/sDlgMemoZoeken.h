#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <memory>

class Sjabloonmemo;
namespace Ui
{
class DlgMemoZoeken;
}

// Search and replace in the template editor. The debugger window owns it; it is not modal, and works on whichever page
// is active.
class TDlgMemoZoeken : public ClsVensterbasis
{
    Q_OBJECT
public:
    TDlgMemoZoeken(QWidget* eigenaar, std::function<Sjabloonmemo*()> actieveMemo);
    ~TDlgMemoZoeken() override;

    void toon(bool metVervangen); // begins with the word at the cursor
    void zoekVolgende();
    bool heeftZoektekst() const;

    void pasAlleenLezenAan(QObject*) override {}

Q_SIGNALS:
    void zoektekstGewijzigd();

private:
    bool zoek(Sjabloonmemo& memo, bool rond, bool omlaag);
    void vervang();
    void vervangAlles();

    std::unique_ptr<Ui::DlgMemoZoeken> ui;
    const std::function<Sjabloonmemo*()> actieveMemo; // answers null without a page
};
