#pragma once
#include "miniHtml.h"
#include <QElapsedTimer>
#include <QHash>
#include <QTableView>
#include <optional>

// The one list grid of the program. It keeps no texts: each visible cell asks for its own, as mini-HTML. Rows count
// from 0 with the heading, when there is one, as row 0. Whole rows are selected. Long lists stay quick because nothing
// is done per row.
class Rooster : public QTableView
{
    Q_OBJECT
public:
    explicit Rooster(QWidget* ouder = nullptr);
    ~Rooster() override;

    std::function<QString(int kolom, int rij)> onTekst;
    // Letters typed in the list: the row that they mean, or -1. Without it the first column's texts are compared, which
    // takes long in a long list.
    std::function<int(const QString& begin)> onZoek;
    // What a cell's hint says, below the cell's own text when that does not fit.
    std::function<QString(int kolom, int rij)> onHint;
    // What a list without rows says, in grey: how to fill it.
    std::function<QString()> onLeeg;

    void zetVorm(int kolommen, int vasteRijen);
    int aantalKolommen() const;
    int vasteRijen() const { return koprijen; }
    void zetAantalRijen(int rijen); // the heading included
    int aantalRijen() const;
    void vernieuw(); // every text is asked anew

    // A number that belongs to a cell, such as the person of a row; gone when the number of rows is set.
    void zetGetal(int kolom, int rij, qint64 getal);
    qint64 getal(int kolom, int rij) const;

    int huidigeRij() const; // -1: none
    int huidigeKolom() const;
    void zetHuidigeRij(int rij, bool metGebeurtenis = false);
    std::pair<int, int> selectie() const; // first and last row, {-1, -1} when nothing is selected
    QList<int> gekozenRijen() const;
    void zetMeerkeuze(bool meer);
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
    void leegDubbelGeklikt();               // in a list without rows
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
    QModelIndex moveCursor(CursorAction stap, Qt::KeyboardModifiers met) override;
    void resizeEvent(QResizeEvent* gebeurtenis) override;
    bool viewportEvent(QEvent* gebeurtenis) override;
    bool eventFilter(QObject* object, QEvent* gebeurtenis) override;
    void keyboardSearch(const QString& letter) override;
    void currentChanged(const QModelIndex& nu, const QModelIndex& vorige) override;
    int sizeHintForRow(int rij) const override;

private:
    class Model;
    class Tekenaar;
    QString ankerOnder(QPoint punt, Cel& cel) const;
    void wijsAnkerAan(const QString& adres);
    void rek();
    void meetRijen();
    void meetRijenRond(int modelrij);

    Model* inhoud;
    MiniHtml::Beelden beeldbron;
    QHash<quint64, qint64> getallen;
    QHash<int, Qt::Alignment> uitlijningen;
    QColor lijnkleur;
    Cel ingedrukt; // where the button went down
    QRect indrukplaats;
    std::optional<QCursor> naastAnker; // what the mouse looked like before it came on a link
    QString aangewezenAnker;
    QString gezocht;
    QElapsedTimer laatsteLetter;
    int koprijen = 0, rekkolom = -1, hoogstensHoog = 0, gewijzigdeKolom = -1, rijOnderMuis = -1;
    bool stil = false, alleenZichtbareMeten = false, meet = false;
};
