#pragma once
#include "kinship/clsAfstammingsLijst.h"
#include "kinship/clsVerwantschapsLijn.h"
#include "services/threadOndersteuning.h"
#include "services/vensters/clsVensterbasis.h"
#include "services/vensters/lopendWerk.h"
#include <QTimer>
#include <optional>

namespace Ui
{
class FrmVerwantschap;
}

// The tool window in which the user picks two persons and sees every line along which they are related. The main
// window owns it. The lines are computed by a worker thread on a copy of the ancestry, so the user can stop it.
class TFrmVerwantschap : public ClsVensterbasis, public ILopendWerk
{
    Q_OBJECT
public:
    explicit TFrmVerwantschap(QWidget* eigenaar);
    ~TFrmVerwantschap() override;

    void kiesPersonen(std::uint32_t proband, std::uint32_t verwant);
    bool isBezig() const { return !thread.isGestopt(); }
    void pasAlleenLezenAan(QObject*) override {} // nothing here changes the tree

protected:
    void FormShow() override;
    void FormHide() override;
    void FormActivate() override;
    bool stopWerk() override;

private:
    class Codelijst;
    // An entry of one of the two lines of descent, as a row of a grid shows it.
    struct Lijnrij {
        const ClsAfstammingsLijst* lijn = nullptr;
        int ingang = 0;
    };

    // What an answer rests on.
    struct Vraag {
        std::uint32_t proband, verwant;
        unsigned generaties;
        ClsOuders ouders;
        bool operator==(const Vraag&) const = default;
    };
    class Lijnberekening;

    void bindPersonenlijsten();
    void bindRoosters();
    void bindKnoppen();
    void persoonGewijzigd();
    void edtGeneratiesChange();
    void invoerGewijzigd();
    void volgStamboom();
    Vraag vraagNu() const;
    void bereken();
    void berekend();
    void wisUitkomst();
    void toonNamen();
    void toonUitkomst();
    void meldNietVerwant();
    void zetWeergave();
    void kiesCode(int code);
    void deelIn();
    void butUitvoerClick();
    bool isDetail() const;
    Lijnrij lijnrij(bool links, int rij) const;
    QString lijnTekst(bool links, int kolom, int rij) const;
    QString codeTekst(int kolom, int rij) const;

    std::unique_ptr<Ui::FrmVerwantschap> ui;
    Codelijst* codelijst;
    ClsVerwantschapsLijn lijn;
    int gekozenCode = 0;
    ClsAfstammingsLijst lijnLinks, lijnRechts;
    std::optional<Vraag> gevraagd; // last, also when the user stopped the computation
    QTimer duurtLang;              // runs during the first moments of a computation
    ThreadOndersteuning thread;
};
