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
    // Of a window that is there all the time and shown for each job.
    virtual void toon(const QString& /*titel*/) {}
    virtual void verberg() {}
    void stap() { zetPositie(positie() + 1); }
};

// The program-wide progress window; null where there is none, as in tests and bench programs.
extern IVoortgang* voortgangsvenster;

// Shows one job in that window for as long as it lives.
class Voortgangstaak
{
public:
    Voortgangstaak(const QString& titel, int maximum);
    ~Voortgangstaak();
    Voortgangstaak(const Voortgangstaak&) = delete;
    Voortgangstaak& operator=(const Voortgangstaak&) = delete;
    void stap() const;
    void zetTekst(const QString& tekst) const; // above the bar, which starts without one
};
