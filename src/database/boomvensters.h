#pragma once
#include <QString>
#include <QStringList>
#include <vector>

// The one question that the open tree asks through a window of its own. The program puts that window behind this;
// without it, as in tests and bench programs, nothing is chosen. What the tree tells goes through Boomsignalen.
class IBoomvensters
{
public:
    virtual ~IBoomvensters() = default;
    // The user ticks some of the names; answers their positions, none after a cancel.
    virtual std::vector<int> kiesPersonen(const QString& /*titel*/, const QStringList& /*namen*/) { return {}; }
};

// Answers the former one. Null: none.
IBoomvensters* zetBoomvensters(IBoomvensters* vensters);
IBoomvensters& boomvensters();

// Sends Boomsignalen::groepenGewijzigd, unless a Groepsrust exists.
void vernieuwGroepsvenster();

// Holds that signal back while it lives: a deletion changes many groups and refreshes the window once, at its end.
class Groepsrust
{
public:
    Groepsrust();
    ~Groepsrust();
    Groepsrust(const Groepsrust&) = delete;
    Groepsrust& operator=(const Groepsrust&) = delete;
};
