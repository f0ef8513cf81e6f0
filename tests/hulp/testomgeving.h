#pragma once
#include "platform/buitenwereld.h"
#include "services/meldingen.h"
#include <QStringList>
#include <QTemporaryDir>
#include <deque>
#include <gtest/gtest.h>

// How a failed comparison shows a text.
inline void PrintTo(const QString& text, std::ostream* uit)
{
    *uit << '"' << text.toStdString() << '"';
}

// What every test stands in: no screen, a fixed clock, a Dutch locale, folders of its own and the settings of a first
// start. A message box that no
// script expects fails the test instead of waiting.

// Before the application object exists.
void bereidTestprocesVoor();

class Testwereld : public Buitenwereld
{
public:
    QDateTime nu() const override { return tijd; }
    QLocale locale() const override { return QLocale(QLocale::Dutch, QLocale::Netherlands); }
    QString datumscheider() const override { return QStringLiteral("-"); }
    Qt::KeyboardModifiers toetsen() const override { return ingedrukt; }
    QString programmamap() const override { return map + QStringLiteral("/programma/"); }
    QString programmabestand() const override { return map + QStringLiteral("/programma/Kwistel"); }
    QString documentenmap() const override { return map + QStringLiteral("/documenten"); }
    QString gebruikersinstellingenmap() const override { return map + QStringLiteral("/instellingen/"); }
    QString looptijdmap() const override { return map + QStringLiteral("/looptijd"); }
    qint64 vrijeRuimte(const QString& pad) const override
    {
        return ruimte >= 0 ? ruimte : Buitenwereld::vrijeRuimte(pad);
    }
    bool open(const QUrl& adres) override
    {
        geopend << adres.toString();
        return true;
    }
    bool startProgramma(const QString& bestand, const QStringList&) override
    {
        geopend << bestand;
        return true;
    }

    int naarSchijf(int) override { return 0; } // a test's folder need not outlive the computer

    bool isVerbonden() const override { return verbonden; }

    bool verbonden = true;
    QDateTime tijd = QDateTime(QDate(2026, 6, 15), QTime(12, 0));
    Qt::KeyboardModifiers ingedrukt;
    qint64 ruimte = -1; // -1: as the disk says
    QString map;
    QStringList geopend; // what would have been shown in other programs
};

// The world of the running test; each test begins with a fresh one and an empty folder.
Testwereld& testwereld();
QString testmap();      // ends in "/"
QString testgegevens(); // the sample files of the tests, ends in "/"

// Answers in order. A question without an answer, and an answer without a question, fail the test.
class Meldingscript : public IMeldingen
{
public:
    Antwoord toon(const Vraag& vraag) override;
    void verwacht(const QString& deelVanText, int resultaat = 7, bool onthouden = false);
    QStringList gezien;
    bool isLeeg() const { return stappen.empty(); }
    void leeg() { stappen.clear(); }

private:
    struct Stap {
        QString deel;
        Antwoord antwoord;
    };
    std::deque<Stap> stappen;
};
Meldingscript& meldingscript();

// Stops the program's writing after a number of changes on disk (or bytes): from then on the disk stays as it is and
// every change is refused, as after a power cut. Build it, work, throw the objects away, let it end, and look at what a
// new start finds.
class Stroomuitval : public Testwereld
{
public:
    enum Telling { aanroepen, bytes };
    Stroomuitval(qint64 na, Telling telling = aanroepen);
    ~Stroomuitval() override;
    bool isUitgevallen() const { return uit; }
    qint64 geteld() const { return teller; }
    // A real disk has not yet stored what nobody has flushed: take that away as well at the end. For files that must
    // survive a power cut and not only the end of the program.
    void verliesWatNietVastligt() { streng = true; }

    int openBestand(const QByteArray& pad, int vlaggen, int rechten) override;
    qint64 schrijf(int fd, const void* bytes, qint64 aantal) override;
    int kapAf(int fd, qint64 grootte) override;
    int naarSchijf(int fd) override;
    int hernoem(const QByteArray& oud, const QByteArray& nieuw, bool vervang) override;
    int verwijder(const QByteArray& pad) override;
    int maakMap(const QByteArray& pad) override;
    int verwijderMap(const QByteArray& pad) override;
    int zetRechten(const QByteArray& pad, unsigned rechten) override;

private:
    bool mag(qint64 aantalBytes = 0);
    void onthoudVast(int fd, bool schrijft);
    qint64 grens, teller = 0;
    Telling soort;
    bool uit = false, streng = false;
    struct Geschreven {
        int fd = -1; // an opening of its own, which outlives that of the program and holds no lock
        qint64 vast = 0;
    };
    std::map<std::pair<quint64, quint64>, Geschreven> geschreven;
    std::unique_ptr<Buitenwereldwissel> wissel;
};

class Testomgeving : public ::testing::Environment
{
public:
    void SetUp() override;
};
