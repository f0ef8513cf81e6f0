#pragma once
#include "vensterlijst.h"
#include <QDialog>
#include <functional>

class QEventLoop;
class QPushButton;

// The base of every window and dialog: font size and look, the events of a form, modal results, help on F1, the
// read-only look, translation and the window list. A window is a form made in Designer:
//
//     TDlgFeit::TDlgFeit(QWidget* eigenaar) : ClsVensterbasis(eigenaar, Rand::dialoog), ui(new Ui::DlgFeit)
//     {
//         bouw(*ui); // connect handlers after this, through veilig()
//     }
//
// The form is drawn for font size 10 and uses layouts, with margins and spacing left to the style. Dynamic properties
// of its controls: "modalResult" on a button ends the dialog with that number after its own handlers; "HelpContext" is
// the help topic of the control and what lies in it.
class ClsVensterbasis : public QDialog
{
    Q_OBJECT
public:
    enum class Rand {
        sizeable, // the user sets its size
        dialoog,  // as large as its content, in the middle of its owner
        geen      // no frame, as large as its content
    };
    enum ModaalResultaat { mrGeen = 0, mrOk = 1, mrAnnuleer = 2, mrJa = 6, mrNee = 7 };
    // What becomes of a window that closes. A window that hides keeps its content for the next time.
    enum class Sluitactie { verberg, geefVrij, weiger };

    explicit ClsVensterbasis(QWidget* eigenaar = nullptr, Rand rand = Rand::sizeable);
    ~ClsVensterbasis() override;

    // Shows the window and returns its modal result: that of the button, or mrAnnuleer after Escape and the close box.
    int ShowModal();
    int modaalResultaat() const { return resultaat; }
    // Ends a modal window once the running handler is through; mrGeen keeps it open.
    void zetModaalResultaat(int nieuw) { resultaat = nieuw; }

    // The three steps that fit a window to the user's settings.
    virtual void pasLettertypeAan();
    virtual void pasAfmetingAan();
    virtual void pasAlleenLezenAan(QObject* component);

    // The inner size at which a window without a border to drag is shown; it grows where its content needs more.
    void zetClientmaat(QSize maat);
    Rand rand() const { return randsoort; }

    void done(int r) override;

protected:
    template <typename Formulier> void bouw(Formulier& formulier)
    {
        formulier.setupUi(this);
        werkAf();
    }
    void werkAf();      // what bouw does after the form, for a window that is made in code
    void pasOmInhoud(); // to be called when the size must be known before the window is shown
    void zetVenstersoort(eVenstersoort nieuw) { soort = nieuw; }

    // The events of the form. An exception in one shows its message. The texts are translated after FormShow and
    // turned back after FormHide. FormHide and FormClose have run when ShowModal returns. Hide a window before deleting
    // it: its own part is gone by the time this base could call FormHide.
    virtual void FormShow() {}
    virtual void FormHide() {}
    virtual void FormActivate() {}
    virtual void FormDeactivate() {}
    virtual void FormResize() {}
    virtual void FormClose(Sluitactie&) {}
    // Sees each key before the control that has the focus; accept the event to keep it from that control.
    virtual void FormKeyDown(QKeyEvent*) {}

    bool event(QEvent* gebeurtenis) override;
    void showEvent(QShowEvent* gebeurtenis) override;
    void hideEvent(QHideEvent* gebeurtenis) override;
    void closeEvent(QCloseEvent* gebeurtenis) override;
    void resizeEvent(QResizeEvent* gebeurtenis) override;
    void keyPressEvent(QKeyEvent* gebeurtenis) override;

private:
    friend bool vensterInvoerVooraf(QWidget* ontvanger, QEvent* gebeurtenis);
    Sluitactie vraagSluitactie();
    void besluitModaal();
    void verwerkToetsVooraf(QKeyEvent* gebeurtenis);
    void bindKnoppen();
    void volgInhoud();
    QPushButton* knop(const std::function<bool(QPushButton*)>& past) const;

    Rand randsoort;
    eVenstersoort soort = eVenstersoort::geen;
    int ontwerpgrootte = 10; // the font size for which the present layout is measured
    QSize clientmaat;
    int resultaat = mrGeen;
    QEventLoop* modaleLus = nullptr; // while ShowModal waits
    bool modaal = false, besloten = false, vrijNaModaal = false, getoond = false, afgewerkt = false;
};

// Moves a window, with its frame, wholly onto a visible screen, and makes it smaller where it would not fit. Every
// ClsVensterbasis does this by itself when it is shown.
void corrigeerVensterpositie(QWidget* venster);
