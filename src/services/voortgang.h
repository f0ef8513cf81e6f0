#pragma once
#include <QString>

// What long work tells of itself. A window shows it as a bar, a bench program not at all. Called on the main thread.
class IVoortgang
{
public:
    virtual ~IVoortgang() = default;
    virtual void zetMaximum(int maximum) = 0;
    virtual void zetPositie(int positie) = 0;
    virtual int positie() const = 0;
    virtual void zetTekst(const QString&) {}
    void stap() { zetPositie(positie() + 1); }
};
