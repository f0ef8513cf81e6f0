#pragma once
#include "services/vensters/clsVensterbasis.h"
#include <QPointer>
#include <map>
#include <optional>
#include <vector>

class QMenu;
class QToolButton;
class Rooster;

// The list of open windows: a small window that stays on top, and the menu "Venster" of the main window. Every window
// with a kind enters and leaves by itself. What concerns all open windows at once is done here too.
class TFrmVensters : public ClsVensterbasis, public IVensterlijst
{
    Q_OBJECT
public:
    explicit TFrmVensters(QWidget* eigenaar);
    ~TFrmVensters() override;

    void voegVensterToe(ClsVensterbasis* venster, eVenstersoort soort) override;
    void selecteerVenster(ClsVensterbasis* venster) override;
    void verwijderVenster(ClsVensterbasis* venster) override;

    void brengVensterNaarVoren() override;
    void CloseAll();          // when the tree closes: all but the main window and the search for trees
    void sluitAlleVensters(); // at the user's wish; what can be hidden keeps its content

    // ".atr" and ".utr"; see ClsVertaler.
    void wisselTaal(const QString& vertaling, const QString& eigenVertaling);
    void pasAlleenLezenToe();
    static void vernieuwVensters(eVenstersoort soort); // after a change of the tree; only text maintenance reads anew
    void verversLijstvensters();                       // repaints the windows that list persons
    void FormHide() override;                          // remembers its place, also for the end of the program
    void zetTitels(bool metStamboom);                  // two copies of the program each tell which tree they have

protected:
    bool event(QEvent* gebeurtenis) override;
    bool eventFilter(QObject* object, QEvent* gebeurtenis) override;
    void FormShow() override;
    void FormActivate() override;
    void FormDeactivate() override;
    void FormClose(Sluitactie& actie) override;

private:
    struct StructVenster {
        ClsVensterbasis* venster;
        eVenstersoort soort;
    };
    QString titel(const StructVenster& ingang) const;
    void zetTitel(const StructVenster& ingang, bool metStamboom);
    void vernieuw();
    void zetUitDeWeg();
    bool zouIetsBedekken() const;
    void volgPunaise();
    void bouwVenstermenu();
    void activeer(ClsVensterbasis* venster);
    void activeerRij(int rij);
    void sluit(const StructVenster& ingang);
    void GrdVensterMenu(QMenu& menu);
    bool bevat(const ClsVensterbasis* venster) const;

    std::vector<StructVenster> vensters; // the main window is the first
    Rooster* GrdVenster;
    QToolButton* ButPuspin;
    std::optional<QPoint> vanzelf; // where it stands as long as nobody has moved it
    bool gevraagd = false;         // the user wants to choose in the list
};

inline QPointer<TFrmVensters> FrmVensters; // made at start-up

// The one window of a kind that commands open again and again; it is hidden, not closed, until the tree closes.
class ClsVensterverwijzingen
{
public:
    ClsVensterbasis* zoek(eVenstersoort soort) const { return vensters.contains(soort) ? vensters.at(soort) : nullptr; }
    // Made at the first call, with `eigenaar` as its owner.
    template <class Venster> Venster* zoekOfMaak(eVenstersoort soort, QWidget* eigenaar)
    {
        auto& plaats = vensters[soort];
        if (!plaats)
            plaats = new Venster(eigenaar);
        return static_cast<Venster*>(plaats.data());
    }
    void leegmaken(); // with the windows, which still show the old tree

private:
    std::map<eVenstersoort, QPointer<ClsVensterbasis>> vensters;
};
inline ClsVensterverwijzingen vensterverwijzingen;
