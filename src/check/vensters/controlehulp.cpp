/*
 * Helps windows with a grid and a status bar: it turns a selection into a range of indexes,
 * colours the grid and shows progress without repainting at every step.
 */
#include "check/vensters/controlehulp.h"
#include "platform/tColor.h"
#include "platform/vensters/rooster.h"
#include "platform/vensters/toepassing.h"
#include "settings/nsInstellingen.h"
#include <QtWidgets>

std::pair<std::size_t, std::size_t> gekozenBereik(const Rooster& rooster, std::size_t aantal)
{
    const auto [eerste, laatste] = rooster.selectie();
    // One selected row counts as no choice, so the range is then everything.
    if (eerste == laatste)
        return {0, aantal};
    const auto regel = [&](int rij) { return std::min(std::size_t(rij - rooster.vasteRijen()), aantal); };
    // The end is exclusive. With 1 fixed row, rows 3 to 5 give 2 up to 5.
    return {regel(eerste), regel(laatste + 1)};
}

void zetRoosterkleuren(Rooster& rooster)
{
    rooster.zetKleuren(naarQColor(TColor(PreferencesScreen.ColorSelection)),
                       naarQColor(TColor(PreferencesScreen.ColorFrame)));
}

Statusvoortgang::Statusvoortgang(QProgressBar* statusbalk, QLabel* statuspaneel)
    : balk(statusbalk), paneel(statuspaneel), rusttekst(statuspaneel->text())
{
    balk->setValue(0);
    balk->show();
    balk->window()->layout()->activate();
    balk->window()->repaint();
    getekend.start();
}

Statusvoortgang::~Statusvoortgang()
{
    // Puts back the text that the panel had at construction.
    balk->hide();
    paneel->setText(rusttekst);
}

void Statusvoortgang::zetMaximum(int maximum)
{
    balk->setMaximum(std::max(maximum, 1)); // 0 would mean "busy"
}

void Statusvoortgang::zetPositie(int positie)
{
    constexpr int tussenpoos = 40; // milliseconds
    stand = positie;
    // Calls within 40 ms of the last drawing only store the position.
    if (!getekend.hasExpired(tussenpoos))
        return;
    balk->setValue(stand);
    getekend.start();
}

void Statusvoortgang::zetTekst(const QString& tekst)
{
    paneel->setText(tekst);
    paneel->repaint();
}
