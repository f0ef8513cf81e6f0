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
    virtual void toonPersonenVanGroep() {}            // the groups window shows its members anew
    virtual void vernieuwMateriaal() {}               // the media window reads its list anew
    virtual void vergeetPersoon(const ClsPersoon&) {} // a person is about to be deleted
    virtual std::vector<int> kiesPersonen(const QString& /*titel*/, const QStringList& /*namen*/) { return {}; }
};

// Answers the former one. Null: none.
IBoomvensters* zetBoomvensters(IBoomvensters* vensters);
IBoomvensters& boomvensters();

// While one of these lives, the groups window isn't refreshed: a deletion does that once, at its end.
class Groepsrust
{
public:
    Groepsrust();
    ~Groepsrust();
    Groepsrust(const Groepsrust&) = delete;
    Groepsrust& operator=(const Groepsrust&) = delete;
};
