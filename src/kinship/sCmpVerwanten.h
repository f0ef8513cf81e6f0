#pragma once
#include "kinship/clsAfstammingsLijst.h"
#include "kinship/clsLevensloop.h"
#include "kinship/clsThreadVerwanten.h"
#include <QElapsedTimer>
#include <QWidget>
#include <optional>

class Rooster;
namespace Ui
{
class CmpVerwanten;
}

// The page "Verwanten" of the main window: the relatives of the current person, and for the selected one both lines to
// the common ancestor. It also fills the grid of the life course, which comes from the same relatives but lies on
// another page. The relatives are sought in the background.
class TCmpVerwanten : public QWidget
{
    Q_OBJECT
public:
    TCmpVerwanten(QWidget* ouder, Rooster* GrdLevensloop);
    ~TCmpVerwanten() override;

    // Starts the search; 0 empties the page. The rows of the person already shown stay until the new ones are there.
    void toonVerwantenTab(std::uint32_t persoonId);
    void deelIn(); // splitters and columns as the settings have them
    bool isBezig() const { return !thread.isGestopt(); }
    std::uint32_t gekozenVerwant() const; // 0: none

Q_SIGNALS:
    void voortgang(int maximum, int positie); // only of a search that takes a while
    void voortgangKlaar();

protected:
    void showEvent(QShowEvent* gebeurtenis) override;

private:
    void bindRoosters();
    void zetKolommen();
    void stopZoeken(bool klaar);
    void verwantenGereed();
    void toonVerwantenEnLevensloop();
    void toonVerwantschapslijn();
    const ClsLevensloop* levensloopregel(int rij) const;
    QString GrdVerwantenGetDisplText(int kolom, int rij) const;
    QString GrdLevensloopGetDisplText(int kolom, int rij) const;

    std::unique_ptr<Ui::CmpVerwanten> ui;
    Rooster* const GrdLevensloop;
    std::uint32_t persoonId = 0;
    ClsVerwantenLijst verwanten;
    std::optional<Verwantschapswoorden> woorden; // of these relatives
    std::vector<ClsLevensloop> levensloop;
    ClsAfstammingsLijst lijnLinks, lijnRechts;
    ClsVerwantenLijst gevonden; // what the worker has so far
    QElapsedTimer zoektijd;
    bool voortgangGemeld = false;
    ClsThreadOndersteuningVerwanten thread; // the last member: it stops before the others go
};
