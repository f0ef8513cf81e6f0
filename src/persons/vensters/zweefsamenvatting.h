#pragma once
#include <QBasicTimer>
#include <QObject>
#include <QPointer>
#include <cstdint>
#include <functional>

class QString;
class QWidget;
class Rooster;

// While the user holds Ctrl with the mouse over a row of this list, the summary of the row's person shows beside the
// mouse. Shift with it, or a click in the summary, makes that a window that stays. `persoonOp` tells whom a row shows;
// 0: nobody. A list says so once, when it is made; the rest works in every window.
void metSamenvatting(Rooster* rooster, std::function<std::uint32_t(int rij)> persoonOp);
// The summary of a row of this list stays when the mouse leaves the list, for as long as Ctrl is held.
void laatSamenvattingStaan(Rooster* rooster);
// The same as metSamenvatting for a list whose rows are no persons: this text shows beside the mouse.
void metToelichting(Rooster* rooster, std::function<QString(int rij)> tekstOp);

// Looks at mouse and keys whenever the program has nothing else to do. Belongs to the shared summary.
class Zweefsamenvatting : public QObject
{
public:
    explicit Zweefsamenvatting(QObject* eigenaar);
    ~Zweefsamenvatting() override;

protected:
    bool eventFilter(QObject* object, QEvent* gebeurtenis) override;
    void timerEvent(QTimerEvent* gebeurtenis) override;

private:
    void kijk();
    void stop();

    bool ctrl = false;      // held since an earlier look
    bool gedaan = false;    // until Ctrl is released: a window was made, or Ctrl was part of a shortcut
    QPointer<QWidget> bron; // the list over which the summary appeared
    QBasicTimer wacht;
};
