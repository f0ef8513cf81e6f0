#pragma once
#include "platform/tColor.h"
#include "services/instelling.h"
#include "services/vensters/clsVensterbasis.h"
#include <QHash>
#include <memory>

class QAbstractButton;
class QCheckBox;
class QLineEdit;
class QToolButton;
namespace Ui
{
class DlgInstellingen;
}

// The dialog in which the user edits the preferences of the profile in use, page by page. It changes nothing itself:
// its caller fills it, shows it, and stores it after OK; laatWijzigen does all that on one page.
class TDlgInstellingen : public ClsVensterbasis
{
    Q_OBJECT
public:
    // As [PreferencesMain] Tab counts them.
    enum Pagina {
        TabKwistelAlgemeen,
        TabOverzichtAlgemeen,
        TabOverzichtBestanden,
        TabOverzichtGrafisch,
        TabOverzichtTekst,
        TabSchermAlgemeen,
        TabSchermHoofdscherm,
        TabSchermKalender,
        tabPrivacy,
        TabUitvoer,
        TabVeiligheidskopie,
        TabGebruiker,
        TabOnline,
        TabVusko,
        TabSchermBronnen, // has no place in the menu
        TabTest           // in a test build only
    };

    explicit TDlgInstellingen(QWidget* eigenaar = nullptr);
    ~TDlgInstellingen() override;

    void instellingenNaarScherm();
    // Raises when a number, date or folder is impossible; the preferences are then as they were.
    void schermNaarInstellingen();

    // What follows on OK, after storing.
    enum class Daarna { niets, toepassen, bewarenEnToepassen };
    // A dialog of its own on the given page; false after Cancel. `herbouw` goes to the main window.
    static bool laatWijzigen(QWidget* eigenaar, Pagina pagina, Daarna daarna, bool herbouw = false);

protected:
    void FormShow() override;
    void FormClose(Sluitactie& actie) override;
    bool eventFilter(QObject* object, QEvent* gebeurtenis) override;

private:
    // The controls with their preferences (sDlgInstellingenParen.cpp).
    struct Vakje {
        QAbstractButton* vak;
        Instellingen::Waarde<bool>* waarde;
    };
    struct Keuze {
        class QComboBox* lijst;
        Instellingen::Waarde<int>* waarde;
    };
    struct Tekstveld {
        QLineEdit* veld;
        Instellingen::Waarde<QString>* waarde;
    };
    struct Getalveld {
        QLineEdit* veld;
        Instellingen::Waarde<int>* waarde;
        int (*pasAan)(int); // into the limits of the setting
    };
    struct Kleurknop {
        QPushButton* knop;
        Instellingen::Waarde<int>* waarde;
    };
    struct Datumveld {
        QLineEdit* veld;
        Instellingen::Waarde<int>* waarde;
    };
    std::vector<Vakje> vakjes() const;
    std::vector<Keuze> keuzes() const;
    std::vector<Tekstveld> tekstvelden() const;
    std::vector<Getalveld> getalvelden() const;
    std::vector<Kleurknop> kleurknoppen() const;
    std::vector<Datumveld> datumvelden() const;
    struct Sjabloon {
        QLineEdit* veld;
        QToolButton* knop;
        Instellingen::Tekst* waarde;
    };
    std::vector<Sjabloon> sjablonen() const;
    struct Map {
        QLineEdit* veld;
        QToolButton* knop;
        Instellingen::Waarde<QString>* waarde;
        QString (*inGebruik)(); // the folder as the program uses it
    };
    std::vector<Map> mappen() const;
    void vulOverige();
    void bewaarOverige();
    void controleerInvoer();
    void maakMappen() const;
    bool magOpslaan();

    // Boxes that follow a click with Shift held (sDlgInstellingenActies.cpp).
    struct Groep {
        std::vector<QCheckBox*> klik, mee;
        void (TDlgInstellingen::*afhankelijk)();
    };
    std::vector<Groep> groepen() const;
    void bindGroepen();
    void bindKnoppen();
    void bindGetalvelden();
    void klikInGroep(const Groep& groep, const QCheckBox* vak);
    void zetAfhankelijkTekst();
    void zetAfhankelijkGedcom();
    void zetAfhankelijkOnline();
    void zetAfhankelijkTest();
    void zetAfhankelijkOverig();
    void zetCursors();

    void vulLettertypen();
    void pasPaneelAan();
    void toonPaginaVan(const QWidget* veld);
    void selecteerMenuknoop(int pagina);
    void menuknoopGekozen();
    void focusVerplaatst(const QWidget* oud, QWidget* nieuw);
    void alleenCijfers(QLineEdit* veld);
    void magNietLeeg(QLineEdit* veld);
    void kiesSjabloon(QLineEdit* veld);
    void kiesKleur(QPushButton* knop);
    void toonKleur(QPushButton* knop, TColor kleur);
    void standaardkleuren();
    void standaardPrivacy();
    void standaardMyHeritage();
    void toonAlleDialogen();
    void bewaarProfiel();
    void toonPrivacypagina() const;
    void zoekAdresOpKaart() const;

    std::unique_ptr<Ui::DlgInstellingen> ui;
    QHash<QPushButton*, TColor> werkkleuren;       // chosen, not stored yet
    QHash<QObject*, std::function<void()>> opKlik; // labels and fields that answer a click
    QString vorigeTekst;                           // of the numeric field that has the focus
};
