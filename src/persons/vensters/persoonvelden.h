#pragma once
#include <QObject>
#include <QPointer>
#include <QTimer>
#include <QWidget>
#include <vector>

class QAbstractButton;
class QLineEdit;

// The fields of the main window: every control whose name is a field code, such as "_SURN", shows that field of the
// current person and changes it. A text is stored when the user leaves it, a tick at once. What was typed can't reach
// another person: a text that was not stored before the window shows somebody else is given up.
//
// What a click is for must not move away under the mouse: a field that is left by clicking elsewhere is stored, and the
// person shown anew, when the button is up and the click has done its work.
class Persoonvelden : public QObject
{
    Q_OBJECT
public:
    explicit Persoonvelden(QWidget* venster); // binds the controls that it has now

    void vul();     // from the current person
    bool legVast(); // stores the text that is being edited; false: nothing changed
    // The same while the user only looks elsewhere: a date that is half there may wait.
    void legVastOnderweg();
    void rondAf(); // stores it and shows the person anew, at once; for whoever is about to show what can be done
    void zetVlag(const QString& code, bool waarde);
    bool heeftMislukte() const { return !mislukt.empty(); } // texts that could not be stored are still in their fields
    bool heeftMislukteVanRelatie() const;
    bool heeftMislukteVanFoto() const;
    // What the user asks for can't be done while such a text is there: says why, unless the last storing did.
    void meldMislukte();
    bool weigerdeZojuist() const { return gemeld && isGeweigerd(); } // a text that is no date, no time or no number

Q_SIGNALS:
    void gewijzigd(); // the window must show the person anew
    void betreden(const QString& code);
    void getypt(); // there is something to save, though it is not stored yet

private:
    void bindTekst(QWidget* veld);
    void bindVlag(QAbstractButton* vak);
    void bindTweelingen();
    void bindOpzoeken(QLineEdit* veld);
    bool eventFilter(QObject* object, QEvent* gebeurtenis) override;
    void focusGewijzigd(QWidget* nu);
    void muisLosgelaten();
    void vernieuw();
    bool isTekstveld(const QWidget* veld) const;
    void betreed(QWidget* veld);
    void zoekOp(const QLineEdit* veld, bool selectie) const;

    QWidget* venster;
    std::vector<QWidget*> tekstvelden; // those that are edited
    std::vector<QWidget*> labels;
    std::vector<QAbstractButton*> vlaggen;

    // A text being edited, and of whom it is.
    struct Bewerking {
        QPointer<QWidget> veld;
        QString tekst; // as it was typed when it was stored last
        std::uint32_t persoonId = 0, relatieId = 0, materiaalId = 0;
        QString opgeslagen = {}; // as the person has it since
        QString geweigerd = {};  // no date, no time or no number, as the user has been told
    };
    enum class Uitkomst { opgeslagen, geweigerd, mislukt };
    bool isVanHuidige(const Bewerking& bewerking) const;
    bool isMislukt(const QWidget* veld) const;
    bool isGeweigerd() const;
    Uitkomst slaOp(Bewerking& bewerking);
    Uitkomst weiger(Bewerking& bewerking, const QString& text, const QString& reden);
    void meld(const QString& text);

    Bewerking bewerkt;
    std::uint32_t getoond = 0; // the person in the fields
    // Refused, or not taken by the disk. They stay in their fields, and are tried again at every next storing.
    std::vector<Bewerking> mislukt;
    bool gemeld = false;       // the last storing said that something was wrong
    bool bezig = false;        // storing; a message about it takes the focus away
    bool teVernieuwen = false; // something was stored that the window does not show yet
    bool magWachten = false;   // a text that is no date yet, or no number
    QTimer straks;
};
