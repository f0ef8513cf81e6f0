#pragma once
#include "check/tekstonderhoud.h"
#include "services/vensters/clsVensterbasis.h"
#include <memory>

class Rooster;
namespace Ui
{
class FrmOnderhoud;
}

// Text maintenance: at the left every text of one kind, at the right who uses the chosen one. The main window owns
// these windows; the work itself is done by Tekstonderhoud. The lists keep no texts and read the open tree by position.
class TFrmOnderhoud : public ClsVensterbasis
{
    Q_OBJECT
public:
    explicit TFrmOnderhoud(QWidget* eigenaar);
    ~TFrmOnderhoud() override;

    void kiesSoort(int index); // in onderhoudssoorten()
    void zetZoektekst(const QString& tekst);
    void vulLijst();
    void pasAlleenLezenAan(QObject* component) override;

    Sluitactie naSluiten = Sluitactie::verberg;

Q_SIGNALS:
    // Texts are about to change or go. Whoever holds an edit of a record stores it now: it has the old ids.
    void vastleggenGevraagd();
    void veldGevraagd(std::uint32_t persoonId, std::uint32_t veldcode);
    void titelGewijzigd();

protected:
    void FormShow() override;
    void FormHide() override;
    void FormActivate() override;
    void FormClose(Sluitactie& actie) override { actie = naSluiten; }
    bool eventFilter(QObject* object, QEvent* gebeurtenis) override;

private:
    // sFrmOnderhoud.cpp: the window and its lists
    void bouwRoosters();
    void bindKnoppen();
    void vulLijstmenu(QMenu& menu);
    void toonZoekmenu(QPoint plaats);
    const Onderhoudssoort& soort() const;
    Tekstonderhoud teksten(IVoortgang* balk = nullptr) const;
    std::uint32_t tekstIdOpRij(int rij) const; // 0: none
    std::uint32_t gekozenTekstId() const;      // 0: none
    void kiesPositie(std::uint32_t positie);
    int kiesVanaf(const QString& getypt);
    void zetTekstknoppen();
    void volgLijst();
    void toonAantalTeksten();
    void toonHoofdletterkeuze();
    void zetWisknoppen();
    void toonResultaat(std::uint32_t tekstId = 0, ClsPersoonRegels regels = {});
    void PnlClientResize();
    QString GrdLijstGetDisplText(int kolom, int rij) const;
    QString grdResultaatGetDisplText(int kolom, int rij) const;
    void EdtZoekChange();
    void zoekTekst();
    void butZoekClick();
    void gaNaarResultaat(bool naarVoren);
    void zoekOpWeb(int kolom, int rij) const;

    // sFrmOnderhoudOpdrachten.cpp: changing the texts, and the overviews
    std::optional<QString> vraagTekst(const QString& titel, std::uint32_t id, const QString& tekst);
    void wijzigTekst();
    void sorteerAls();
    void verwijderTekst();
    void ButOnderhoudClick();
    void ButDelClick();
    void chkCaseClick();
    void rapportPersonen();
    void rapportTeksten();
    void butRapportClick();

    std::unique_ptr<Ui::FrmOnderhoud> ui;
    QString titel;
    int getoondeSoort = -1;
    std::uint32_t getoondeStand = 0; // the write counter of the list when its rows were counted
    ClsPersoonRegels resultaat;
    std::uint32_t resultaatTekstId = 0; // whose uses they are; 0: nothing was looked for
};
