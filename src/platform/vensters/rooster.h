#pragma once
#include "miniHtml.h"
#include <QElapsedTimer>
#include <QHash>
#include <QTableView>
#include <optional>

class QMenu;

// The one list grid of the program. It keeps no texts: each visible cell asks for its own, as mini-HTML. Rows count
// from 0 with the heading, when there is one, as row 0. Whole rows are selected. Long lists stay quick because hardly
// anything is done per row.
//
// Rows come, go and move under the hands of the user. A list with `onSleutel` therefore remembers what he chose and not
// where it stood: every refresh finds it again, and when it is gone, nothing is chosen. Call `ververs` for that.
//
// A command is about what is marked: ask `huidigeRij`, `gekozen` or `gekozenRijen`, never where the mouse is.
class Rooster : public QTableView
{
    Q_OBJECT
public:
    explicit Rooster(QWidget* ouder = nullptr);
    ~Rooster() override;

    std::function<QString(int kolom, int rij)> onTekst;
    // What tells an entry from all others, wherever it stands: the id of its record, or a text, or both.
    struct Sleutel {
        Sleutel(qint64 nummer = 0, QString naam = {}) : id(nummer), tekst(std::move(naam)) {}
        bool operator==(const Sleutel&) const = default;
        bool isLeeg() const { return id == 0 && tekst.isEmpty(); }
        friend std::size_t qHash(const Sleutel& sleutel, std::size_t zaad)
        {
            return qHashMulti(zaad, sleutel.id, sleutel.tekst);
        }
        qint64 id;
        QString tekst;
    };
    std::function<Sleutel(int rij)> onSleutel; // an empty one where there is no entry
    // Letters typed in the list: the row that they mean, or -1. Without it the first column's texts are compared, which
    // takes long in a long list.
    std::function<int(const QString& begin)> onZoek;
    // What a cell's hint says, below the cell's own text when that does not fit.
    std::function<QString(int kolom, int rij)> onHint;
    // Fills the menu of the list, by key and by mouse. The right mouse button has marked the row under it by then.
    // Where nothing is marked, the commands are grey.
    std::function<void(QMenu& menu)> onMenu;
    // What a list without rows says, in grey: how to fill it.
    std::function<QString()> onLeeg;

    // False: the marked row shows only while the keys work here. For lists of which several stand together.
    bool merktAltijd = true;

    void zetVorm(int kolommen, int vasteRijen);
    int aantalKolommen() const;
    int vasteRijen() const { return koprijen; }
    void zetAantalRijen(int rijen); // the heading included
    int aantalRijen() const;
    void vernieuw(); // every text is asked anew
    // Shows so many entries. A list that was empty, or is about somebody else now (`anders`), chooses its first.
    void ververs(std::size_t ingangen, bool anders = false);

    Sleutel gekozen() const { return huidigeRij() < 0 ? Sleutel() : gekozenSleutel; }
    bool kies(const Sleutel& sleutel, bool metGebeurtenis = false); // false, and nothing changes, when it isn't there
    int rijVan(const Sleutel& sleutel) const { return rijVan(sleutel, gekozenStond); } // -1: none
    int huidigeRij() const; // where the chosen entry stands now, which is always marked; -1: none
    int huidigeKolom() const;
    void zetHuidigeRij(int rij, bool metGebeurtenis = false);
    std::pair<int, int> selectie() const; // first and last row, {-1, -1} when nothing is selected
    QList<int> gekozenRijen() const;
    void zetMeerkeuze(bool meer);
    void toonMenu(const QPoint& opScherm); // also for the panel around the list
    int bovensteRij() const;
    void zetBovensteRij(int rij);

    struct Cel {
        int kolom = -1, rij = -1;
    };
    Cel celOp(QPoint inVenster) const; // a point of the viewport
    QRect celRechthoek(int kolom, int rij) const;

    int kolombreedte(int kolom) const;
    void zetKolombreedte(int kolom, int breedte); // 0 hides
    void zetRekkolom(int kolom);                  // takes the width that is left; -1: none
    void zetKolommenVerplaatsbaar(bool mag);
    void zetKolomuitlijning(int kolom, Qt::Alignment uitlijning);

    void zetRijhoogte(int hoogte);
    // Rows as high as their texts need, up to a limit. For short lists only.
    void zetRijhoogteNaarTekst(int hoogstens);
    // The same for long lists: a row is measured when it is about to come into view.
    void zetRijhoogteNaarZichtbareTekst();
    int onderkantVanTekst(int kolom, const QString& html) const; // in such a row, from its top

    void zetBeelden(MiniHtml::Beelden beelden);
    const MiniHtml::Beelden& beelden() const { return beeldbron; }
    void zetKleuren(const QColor& selectie, const QColor& lijn);
    QString tekstVan(int kolom, int rij) const;

Q_SIGNALS:
    void rijGekozen(int rij); // by the user, or by zetHuidigeRij with an event
    // Both tell the row that was under the mouse when the button went down, or for the second click of two where that
    // row stands now: the list may have been put in another order since.
    void geklikt(int kolom, int rij, Qt::MouseButton knop);
    void dubbelGeklikt(int kolom, int rij); // Enter on a row too
    void leegDubbelGeklikt();               // beside the rows
    void kopGeklikt(int kolom);
    void kolombreedteGewijzigd(int kolom, int breedte); // by the user, when the mouse lets go
    void kolomVerplaatst(int van, int naar);
    void ankerGeklikt(int kolom, int rij, const QString& adres);
    void ankerAangewezen(const QString& adres); // the mouse has come on a link; empty when it has left it
    void verwijderToets();

protected:
    void paintEvent(QPaintEvent* gebeurtenis) override;
    void mousePressEvent(QMouseEvent* gebeurtenis) override;
    void mouseReleaseEvent(QMouseEvent* gebeurtenis) override;
    void mouseMoveEvent(QMouseEvent* gebeurtenis) override;
    void mouseDoubleClickEvent(QMouseEvent* gebeurtenis) override;
    void leaveEvent(QEvent* gebeurtenis) override;
    void keyPressEvent(QKeyEvent* gebeurtenis) override;
    void contextMenuEvent(QContextMenuEvent* gebeurtenis) override;
    QModelIndex moveCursor(CursorAction stap, Qt::KeyboardModifiers met) override;
    QItemSelectionModel::SelectionFlags selectionCommand(const QModelIndex& cel,
                                                         const QEvent* gebeurtenis) const override;
    void resizeEvent(QResizeEvent* gebeurtenis) override;
    bool viewportEvent(QEvent* gebeurtenis) override;
    bool eventFilter(QObject* object, QEvent* gebeurtenis) override;
    void keyboardSearch(const QString& letter) override;
    void currentChanged(const QModelIndex& nu, const QModelIndex& vorige) override;
    void selectionChanged(const QItemSelection& erbij, const QItemSelection& eraf) override;
    int sizeHintForRow(int rij) const override;

private:
    class Model;
    class Tekenaar;
    QString ankerOnder(QPoint punt, Cel& cel) const;
    void wijsAnkerAan(const QString& adres);
    void rek();
    void meetRijen();
    void meetRijenRond(int modelrij);

    // roosterkeuze.cpp: what is chosen, through every change of the rows
    Sleutel sleutelVan(int rij) const;
    QList<Sleutel> sleutelsVan(const QList<int>& rijen) const;
    int laatsteRij() const;
    int rijVan(const Sleutel& sleutel, int bij) const;
    QList<int> rijenVan(const QList<Sleutel>& sleutels) const;
    QList<int> gemarkeerdeRijen() const;
    int gemarkeerdeRij() const;
    QModelIndex keuzecel(int rij) const;
    bool keuzeKlopt() const;
    void onthoudKeuze();
    void laatKiezen(const std::function<void()>& gebeurtenis);
    int ingedrukteRij(const Cel& cel) const;
    void herstelKeuze(int bovenste);
    void onthoudBeeld();
    int bovensteNaWijziging() const;

    Model* inhoud;
    MiniHtml::Beelden beeldbron;
    Sleutel gekozenSleutel;
    QList<Sleutel> gekozenSleutels; // of every selected row
    QList<Sleutel> getekend;        // the rows that the user sees, from the top; empty after scrolling
    int gekozenStond = -1, getekendVanaf = -1;
    QHash<int, Qt::Alignment> uitlijningen;
    QColor lijnkleur;
    Cel ingedrukt; // where the button went down
    Sleutel ingedrukteSleutel;
    QRect indrukplaats;
    std::optional<QCursor> naastAnker; // what the mouse looked like before it came on a link
    QString aangewezenAnker;
    QString gezocht;
    QElapsedTimer laatsteLetter;
    int koprijen = 0, rekkolom = -1, hoogstensHoog = 0, gewijzigdeKolom = -1, rijOnderMuis = -1;
    bool stil = false, alleenZichtbareMeten = false, meet = false, herstelt = false;
};
