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
// A text that the disk refuses stays in its field, and the window with its person, until a command stores it. Moving
// about never tries that again.
//
// What a click is for must not move away under the mouse: a field that is left by clicking elsewhere is stored, and the
// person shown anew, when the button is up and the click has done its work.
class Persoonvelden : public QObject
{
    Q_OBJECT
public:
    explicit Persoonvelden(QWidget* venster); // binds the controls that it has now

    void vul(); // from the current person
    // Stores the text that is being edited. A date that is only half there waits, while the user is in its field.
    void legVast();
    void legVastOnderweg(); // the same while the user looks elsewhere
    void rondAf(); // stores it and shows the person anew, at once; for whoever is about to show what can be done
    void zetVlag(const QString& code, bool waarde);
    bool heeftMislukte() const { return !mislukt.empty(); } // texts that the disk refused are still in their fields
    void probeerOpnieuw();                                  // tells the user when it still does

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
        std::uint32_t persoonId = 0, relatieId = 0, materiaalId = 0;
        QString opgeslagen = {}; // as the person has it since it was typed
    };
    static Bewerking vanHuidige(QWidget* veld);
    bool isVanHuidige(const Bewerking& bewerking) const;
    bool isMislukt(const QWidget* veld) const;
    bool slaOp(Bewerking& bewerking); // false: the disk refuses

    Bewerking bewerkt;
    Bewerking getoond; // of whom the texts in the fields are
    std::vector<Bewerking> mislukt;
    bool bezig = false;        // storing; a message about it takes the focus away
    bool teVernieuwen = false; // something was stored that the window does not show yet
    QTimer straks;
};
