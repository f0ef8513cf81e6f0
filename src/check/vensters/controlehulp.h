#pragma once
#include "lists/vensters/personenoverzicht.h"
#include "platform/vensters/toepassing.h"
#include "services/voortgang.h"
#include <QElapsedTimer>
#include <QString>
#include <utility>

class QLabel;
class QProgressBar;
class Rooster;

// What the windows of the data check and of text maintenance do alike. For the main thread.

// The rows that an overview covers, counted from the first data row and without the second: the selected range, or all
// `aantal` of them while at most one row is selected.
std::pair<std::size_t, std::size_t> gekozenBereik(const Rooster& rooster, std::size_t aantal);

void zetRoosterkleuren(Rooster& rooster); // from the settings

// Shows a job in the status bar of a window, under an hourglass, for as long as it lives. It only repaints, so no other
// work can run in the middle of the job.
class Statusvoortgang : public IVoortgang
{
public:
    Statusvoortgang(QProgressBar* balk, QLabel* paneel);
    ~Statusvoortgang() override;
    void zetMaximum(int maximum) override;
    void zetPositie(int positie) override;
    int positie() const override { return stand; }
    void zetTekst(const QString& tekst) override;

private:
    const Zandloper zandloper;
    QProgressBar* const balk;
    QLabel* const paneel;
    const QString rusttekst;
    QElapsedTimer getekend;
    int stand = 0;
};
