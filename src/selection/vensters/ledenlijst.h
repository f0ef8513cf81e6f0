#pragma once
#include "selection/clsThreadPersonenInGroep.h"
#include <QObject>

class Rooster;
struct ClsGroepRecord;

// Makes a grid a list of persons: those that a search found, or the members of a group. A double click goes to the
// person, and a deleted person leaves the list. Owned by the grid.
class Ledenlijst : public QObject
{
    Q_OBJECT
public:
    explicit Ledenlijst(Rooster* rooster);

    void toon(std::vector<std::uint32_t> personen);
    // A worker lists the members, unless the list is still right. 0: no group.
    void toonGroep(std::uint32_t groepId);
    const std::vector<std::uint32_t>& personen() const { return ids; }
    QString kop() const; // "Personen (12)"

Q_SIGNALS:
    void gewijzigd();

private:
    std::uint32_t persoonOp(int rij) const;
    void toonRijen();
    void groepPersonenKlaar(bool volledig);

    Rooster* const rooster;
    std::vector<std::uint32_t> ids;
    std::uint32_t groep = 0;
    bool verouderd = true;
    ClsThreadOndersteuningPersonenInGroep worker;
};

// What the lists of the group windows have in common: one column in the user's colours, with the list pictures.
void richtLijstIn(Rooster* rooster);
// Calls `vernieuw` after groups have changed: once, when the change is complete and no group operation runs.
void volgGroepen(QObject* ontvanger, std::function<void()> vernieuw);
QString metAantal(const QString& kop, std::size_t aantal);                              // translates the heading
void richtGroepenlijstIn(Rooster* rooster, const std::vector<ClsGroepRecord>& groepen); // a row for each of them
