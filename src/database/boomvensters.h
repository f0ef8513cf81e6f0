#pragma once
#include <QString>
#include <QStringList>
#include <vector>

class ClsPersoon;

// What the open tree asks of the windows around it. The program puts its windows behind this; without them, as in tests
// and bench programs, nothing is shown and nothing is chosen.
class IBoomvensters
{
public:
    virtual ~IBoomvensters() = default;
    virtual void toonPersonenVanGroep() {}            // see vernieuwGroepsvenster
    virtual void vernieuwMateriaal() {}               // the media window reads its list anew
    virtual void vergeetPersoon(const ClsPersoon&) {} // a person is about to be deleted
    // The user ticks some of the names; answers their positions, none after a cancel.
    virtual std::vector<int> kiesPersonen(const QString& /*titel*/, const QStringList& /*namen*/) { return {}; }
};

// Answers the former one. Null: none.
IBoomvensters* zetBoomvensters(IBoomvensters* vensters);
IBoomvensters& boomvensters();

// The groups window shows the members of its group anew, unless somebody asked for rest.
void vernieuwGroepsvenster();

// Rest for the groups window while it lives: a deletion changes many groups and refreshes the window once, at its end.
class Groepsrust
{
public:
    Groepsrust();
    ~Groepsrust();
    Groepsrust(const Groepsrust&) = delete;
    Groepsrust& operator=(const Groepsrust&) = delete;
};
