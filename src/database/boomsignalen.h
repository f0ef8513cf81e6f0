#pragma once
#include <QObject>
#include <cstdint>

class ClsPersoon;

// What happens to the open tree and in the main window, for every window that wants to follow it, and what such a
// window may ask of the main window. There is one for the whole program; it lives on the main thread. Connect with a
// window as the receiver: a signal that a worker thread causes then arrives on the main thread.
class Boomsignalen : public QObject
{
    Q_OBJECT
Q_SIGNALS:
    // ---- the tree

    void stamboomGeopend(); // `Database` is the new tree, and its first person is shown
    // The user is about to be asked whether to save, and may still cancel. Long jobs on the tree end now.
    void sluitenGevraagd();
    void stamboomSluit(); // `Database` is still there; after this every worker is stopped and the tree is deleted

    // ---- text that is being typed

    // Store it in the tree now, because the tree is about to be saved, closed or read as a whole.
    void invoerVastleggen();
    // A window that holds text which the tree refused to store sets the flag, so that it counts as unsaved work.
    void zoekOnbewaardeInvoer(bool& gevonden);

    // ---- changes

    void persoonGetoond(std::uint32_t id);   // the main window was filled: with another person, or after an edit
    void persoonGewijzigd(std::uint32_t id); // its record was added or written; not during a Bulkwijziging
    void persoonWordtVerwijderd(const ClsPersoon& persoon);
    void persoonVerwijderd(std::uint32_t id); // forget the id: it may be given to the next new person
    void groepenGewijzigd();                  // groups or their members; see vernieuwGroepsvenster
    void materiaalGewijzigd();                // the list of media
    void bestandenHersteld(); // a clean-up or repair has ended: texts may be gone, and records have other numbers
    void tekstenGewijzigd();  // the text lists, or who uses their texts

    // ---- requests to the main window

    void toonPersoonGevraagd(std::uint32_t id);
    void vernieuwenGevraagd();               // another window changed the tree: read the current person again
    void meldAfgerond(const QString& tekst); // work of some length has ended well: one line in the status bar
};

Boomsignalen& boomsignalen();
